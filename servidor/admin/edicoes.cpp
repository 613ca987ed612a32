/*
 * Carries out an administrator's edits to one character (things, money, level, tester skin) and
 * opens or closes extra dungeon portals. The constructor ties message names to methods, which
 * check the message before they change anything. Edits of a character go through `mex_.mexer`,
 * whose lambda gets the character and may return a text to refuse. What the lambda counted comes
 * out through captured locals. Once the answer is known to hold no `erro`, the edit is logged, and
 * often `com` adds those counts to the answer.
 */
#include "servidor/admin/edicoes.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <optional>
#include <vector>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/ficha/limites_da_ficha.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/banco/banco.h"
#include "servidor/ficha/mexer.h"
#include "servidor/rede/resultado.h"

namespace {

// Limits for one message: units of a plain item, copies of a piece, and the value of one status
// line. The last is a fraction, so 50 means 5000%.
constexpr double DE_UMA_VEZ = 9999, COPIAS_MAX = 20, LINHA_MAX = 50;
constexpr size_t LINHAS_MAX = 12;
// The lists `tirar_item` may reach into. The place comes as text from the message and is used as a
// key of the character, so without this list it could name some other part of him.
constexpr const char* LUGARES[] = {"inventory", "bankItems", "houseChest",
                                   "shipHold",  "boatFish",  "vehicleCargo"};
// An equipped skin sits in none of these; `Skins` looks at `equipment` separately.
constexpr const char* ONDE_HA_SKINS[] = {"inventory", "bankItems", "houseChest"};
constexpr const char* CLASSE = "classe";  // the key of a line that only counts for some classes

// An id that is no whole number becomes 0.
int64_t quem(const Valor& m) { return AdminServidor::inteiro(m["id"]).value_or(0); }

// A whole number from 1 up to that; what is none, or nothing, is 1.
double quantos(const Valor& v, double maximo) {
    // 2.9 gives 2, 0.5 gives 1, -3 gives 1 and 12000 with a maximum of 9999 gives 9999. Infinity
    // gives 1, not the maximum. NaN has to be caught before the clamp, which would let it through.
    const double n = std::trunc(JS::num(v));
    return std::clamp(std::isfinite(n) && n != 0 ? n : 1, 1.0, maximo);
}

bool contem(const Valor& lista, const Valor& v) {
    return std::ranges::any_of(lista.elementos(), [&](const Valor& x) { return x == v; });
}

bool de_classe(const Valor& atributo) {
    // The table maps keys to lists of attributes. The keys don't matter here: being in one of the
    // lists is enough.
    const Valor classes = dados().obter("game")["atributosItem"]["classeAtributos"];
    return std::ranges::any_of(classes.itens(),
                               [&](const Valor::Item& c) { return contem(c.valor, atributo); });
}

// One line of a piece, as pieces keep it; or {erro}.
Valor linha_de(const Valor& l) {
    const std::string chave = JS::texto(l["k"]);
    const double valor = JS::num(l["v"]);
    // Written as a negated range so that NaN, which fails both comparisons, is refused as well.
    if (!(valor >= 0 && valor <= LINHA_MAX))
        return recusa(frase("Valor inválido no status %s (use um número entre 0 e 5000%%).", chave));
    // A class line may arrive in two forms, {k: "classe", c: X} or simply {k: X}; both are kept as
    // the first. This comes before the check against `atributos`, so X need not be listed there.
    if (chave == CLASSE || de_classe(l["k"])) {
        const Valor& atributo = chave == CLASSE ? l["c"] : l["k"];
        if (!de_classe(atributo)) return recusa("Atributo de classe inválido.");
        return dic({{"k", CLASSE}, {"c", atributo}, {"v", valor}});
    }
    // Keys that begin with an underscore are refused even when the table has them.
    if (chave.starts_with('_') || !dados().obter("game")["atributos"].tem(chave))
        return recusa(frase("Status desconhecido: %s.", chave));
    const Valor r = dic({{"k", chave}, {"v", valor}});
    // The mark is written only when set, so that an ordinary line has no `conj` key at all.
    if (JS::v(l["conj"])) r.por("conj", true);
    return r;
}

bool serve_para(const Valor& id, const char* uso) {
    return RegrasItens::def(JS::texto(id))["use"].vista() == uso;
}

// Runes and enchantment; gives a refusal, or "".
std::string encaixar(const Valor& meta, const Valor& m) {
    // Writes into the caller's `meta`. A refusal can come after the runes were set, so a refused
    // `meta` has to be thrown away, as `validar_equip` does.
    const auto lugares = static_cast<size_t>(RegrasItens::encaixes(meta));
    const Valor runas = lista();
    // Empty sockets are dropped before counting, so gaps close up: [a, null, b] counts as two
    // runes and is kept as a, b.
    for (const Valor& runa : m["gemas"].elementos())
        if (JS::v(runa)) runas.juntar(runa);
    if (runas.tamanho() > lugares)
        return frase("Essa raridade (%s) tem %d %{encaixe|encaixes} de runa.", meta["rarity"], lugares);
    for (const Valor& runa : runas.elementos())
        if (!serve_para(runa, "gema")) return frase("Não é uma runa: %s.", runa);
    // After the check above this can only lengthen the list, to one entry for each socket. A piece
    // without sockets gets no `gemas` key.
    if (lugares > 0) {
        runas.redimensionar(lugares);
        meta.por("gemas", runas);
    }
    const Valor& encanto = m["encant"];
    if (!JS::v(encanto)) return "";
    if (!serve_para(encanto, "encantamento")) return frase("Não é um encantamento: %s.", encanto);
    meta.por("encant", encanto);
    return "";
}

double melhoria_max() { return dados().obter("game")["melhoria"]["max"].real(20); }

// For the log: what makes this piece special.
std::string contar_peca(const Valor& meta) {
    // Gives, for example, `R +3 · linhas [["x",0.1]] · runas a,b`; upgrade, runes and enchantment
    // are left out when the piece has none.
    const Valor linhas = lista();
    for (const Valor& l : meta["attrs"].elementos()) linhas.juntar(lista({l["k"], l["v"]}));
    std::string runas;
    for (const Valor& runa : meta["gemas"].elementos())
        if (JS::v(runa)) runas += (runas.empty() ? "" : ",") + JS::texto(runa);
    return meta["rarity"].texto() + (meta.tem("mel") ? frase(" +%d", meta["mel"]) : "") + " · linhas " +
           escrever_json(linhas) + (runas.empty() ? "" : " · runas " + runas) +
           (meta.tem("encant") ? " · encant " + JS::texto(meta["encant"]) : "");
}

// What is special about a thing in its place, without how many there are.
bool mesma_coisa(const Valor& lugar, const Valor& m) {
    // A missing `meta` equals an empty one, so a plain item matches whichever way the two sides
    // write it.
    return lugar["id"] == m["itemId"] && JS::nz(lugar["meta"], dic()) == JS::nz(m["meta"], dic());
}

// The tester skins according to the game's tables, read anew for each command. Finding and taking
// away go by `todas`, so a skin meant for another class counts too; only giving needs `dele`.
struct Skins {
    std::vector<std::string> todas;
    std::string dele;  // the one for this class; "" when there is none

    explicit Skins(const Valor& classe) {
        const Valor grupos = dados().obter("game")["shopping"]["gruposSkin"];
        Valor grupo;
        // The first group that lists the class wins.
        for (const Valor& g : grupos.elementos())
            if (grupo.nulo() && contem(g["classes"], classe)) grupo = g["id"];
        for (const auto& [id, item] : dados().obter("items")["items"].itens()) {
            if (!JS::v(item["skinTestador"])) continue;
            todas.emplace_back(id);
            if (dele.empty() && item["skin"]["grupo"] == grupo) dele = id;
        }
    }
    bool entre(const Valor& posto) const {
        // Takes both a row of a bag, which is a dictionary with an `id`, and a bare id.
        const Valor& id = posto.eh_dic() ? posto["id"] : posto;
        return std::ranges::any_of(todas, [&](const std::string& s) { return id.vista() == s; });
    }
    bool tem(const Valor& ch) const {
        return entre(ch["equipment"]["skin"]) || std::ranges::any_of(ONDE_HA_SKINS, [&](const char* onde) {
                   return std::ranges::any_of(ch[onde].elementos(), [&](const Valor& l) { return entre(l); });
               });
    }
    int tirar(const Valor& ch) const {
        int n = 0;
        // Slots are set to null instead of being cut out, so the other things keep their indexes.
        for (const char* onde : ONDE_HA_SKINS)
            for (size_t i = 0; i < ch[onde].tamanho(); ++i)
                if (entre(ch[onde][i])) ch[onde].por(i, Valor()), ++n;
        if (entre(ch["equipment"]["skin"])) {
            ch["equipment"].por("skin", Valor());
            // The piece's `equipMeta` goes with it, or it would stay behind for a slot that is now
            // empty.
            ch["equipMeta"].tirar("skin");
            ++n;
        }
        return n;
    }
};

// The answer of a change with what else the page wants to know.
Valor com(const Valor& r, std::initializer_list<std::pair<std::string_view, Valor>> mais) {
    // `por` writes into the value itself; the clone leaves `r` as it was. A key that `r` already
    // has is overwritten.
    const Valor resposta = r.clonar();
    for (const auto& [chave, valor] : mais) resposta.por(chave, valor);
    return resposta;
}

}  // namespace

Edicoes::Edicoes(AdminServidor& admin, Banco& banco, Mexer& mex, Acaso& acaso)
    : admin_(admin), banco_(banco), mex_(mex), acaso_(acaso) {
    using Cx = const Conexao::Ref&;
    // Commands that edit a character are registered with `muda_heroi`, the preview and the portal
    // commands with `comando`. The lambdas hold `this`, so this object must live as long as they
    // can be called.
    admin.muda_heroi("admin:darItem", [this](Cx cx, const Valor& m) { return dar_item(cx, m); });
    admin.comando("admin:previaEquip", [this](Cx, const Valor& m) { return previa_equip(m); });
    admin.muda_heroi("admin:darEquip", [this](Cx cx, const Valor& m) { return dar_equip(cx, m); });
    admin.muda_heroi("admin:tirarItem", [this](Cx cx, const Valor& m) { return tirar_item(cx, m); });
    admin.muda_heroi("admin:dinheiro", [this](Cx cx, const Valor& m) { return dinheiro(cx, m); });
    admin.muda_heroi("admin:nivel", [this](Cx cx, const Valor& m) { return nivel(cx, m); });
    admin.muda_heroi("admin:skinTestador", [this](Cx cx, const Valor& m) { return skin_testador(cx, m); });
    admin.comando("admin:masmInfo", [this](Cx, const Valor&) { return masm_info(); });
    admin.comando("admin:masmInvocar", [this](Cx cx, const Valor& m) { return masm_invocar(cx, m); });
    admin.comando("admin:masmRemover", [this](Cx cx, const Valor&) { return masm_remover(cx); });
}

// --- things ---

std::string Edicoes::de_quem(const Valor& m) const {
    // The name is read from the database when the log line is written, after the edit.
    return frase("pers %s (%s)", quem(m),
                 banco_.valor("SELECT nome FROM personagens WHERE id = ?", {quem(m)}));
}

Valor Edicoes::dar_item(const Conexao::Ref& cx, const Valor& m) {
    const std::string item = JS::texto(m["itemId"]);
    if (!RegrasItens::def(item).eh_dic()) return recusa("Item não existe no jogo.");
    const double qtd = quantos(m["qtd"], DE_UMA_VEZ);
    // This lambda returns nothing and so never refuses: with room for 30 of 50, the answer says 30
    // delivered and 20 left over, and a full bag still counts as success with 0.
    double postos = 0;
    const Valor r = mex_.mexer(
        quem(m), [&](const Valor& ch) { postos = RegrasItens::por(ch.lista_em("inventory"), item, qtd); });
    if (r.tem("erro")) return r;
    const double sobrou = qtd - postos;
    admin_.registrar("admin:dar-item", cx,
                     frase("%s: %s ×%d%s", de_quem(m), item, postos,
                           sobrou > 0 ? frase(" (%d não couberam: mochila cheia)", sobrou) : std::string()));
    return com(r, {{"entregues", postos}, {"sobrou", sobrou}});
}

// Gives {meta} or {erro}, without touching a character. A preview ignores lines, runes,
// enchantment and upgrade in the message and stops once `garantir_attrs` has completed the bare
// rarity.
Valor Edicoes::validar_equip(const Valor& m, bool previa) {
    const std::string item = JS::texto(m["itemId"]);
    const Valor def = RegrasItens::def(item);
    if (!def.eh_dic()) return recusa("Item não existe no jogo.");
    // Skins are worn too, but carry neither rarity nor status, hence the separate test.
    if (!RegrasItens::de_vestir(def) || def["slot"].vista() == "skin")
        return recusa("Só equipamento (arma, armadura, acessório) tem raridade e status.");
    if (!contem(RegrasItens::raridades(), m["rarity"])) return recusa("Raridade inválida.");

    const Valor base = dic({{"rarity", m["rarity"]}});
    if (!previa && m["attrs"].eh_lista()) {
        if (m["attrs"].tamanho() > LINHAS_MAX) return recusa("Linhas de status demais (máx. 12).");
        const Valor linhas = lista();
        // One bad line refuses the whole piece.
        for (const Valor& l : m["attrs"].elementos()) {
            const Valor linha = linha_de(l);
            if (linha.tem("erro")) return linha;
            linhas.juntar(linha);
        }
        base.por("attrs", linhas);
    }
    const Valor meta = RegrasItens::garantir_attrs(item, base, acaso_);
    if (previa) return dic({{"meta", meta}});

    // Comes after `garantir_attrs` because the number of sockets is worked out from the finished
    // `meta`.
    if (const std::string nao = encaixar(meta, m); !nao.empty()) return recusa(nao);
    // With a maximum of 20, 25 becomes 20 and 3.7 becomes 3. Zero, negative numbers and what is no
    // finite number leave the piece without a `mel` key.
    const double mel = std::trunc(JS::num(m["mel"]));
    if (std::isfinite(mel) && std::min(mel, melhoria_max()) > 0)
        meta.por("mel", std::min(mel, melhoria_max()));
    return dic({{"meta", meta}});
}

Valor Edicoes::previa_equip(const Valor& m) {
    // `melMax` and `encaixes` go along so that the page knows the limits `validar_equip` will
    // apply to the real piece.
    const Valor peca = validar_equip(m, true);
    if (peca.tem("erro")) return peca;
    const Valor& meta = peca["meta"];
    return feito({{"rarity", meta["rarity"]},
                  {"attrs", JS::nz(meta["attrs"], lista())},
                  {"encaixes", RegrasItens::encaixes(meta)},
                  {"melMax", melhoria_max()}});
}

Valor Edicoes::dar_equip(const Conexao::Ref& cx, const Valor& m) {
    const Valor peca = validar_equip(m, false);
    if (peca.tem("erro")) return peca;
    const Valor& meta = peca["meta"];
    const std::string item = JS::texto(m["itemId"]);
    const double copias = quantos(m["qtd"], COPIAS_MAX);
    double postos = 0;
    const Valor r = mex_.mexer(quem(m), [&](const Valor& ch) -> std::string {
        // All copies get the same `meta`. Unlike in `dar_item`, none placed is a refusal; some
        // placed is a success, so 3 of 20 answers 3 delivered and 17 left over.
        postos = RegrasItens::por(ch.lista_em("inventory"), item, copias, meta);
        return postos > 0 ? "" : "Mochila cheia: libere espaço.";
    });
    if (r.tem("erro")) return r;
    admin_.registrar("admin:dar-equip", cx,
                     frase("%s: %s ×%d · %s", de_quem(m), item, postos, contar_peca(meta)));
    return com(r, {{"entregues", postos}, {"sobrou", copias - postos}, {"meta", meta}});
}

// `itemId` and `meta` name what the administrator saw there: the player may have moved his things since.
Valor Edicoes::tirar_item(const Conexao::Ref& cx, const Valor& m) {
    const std::string lugar = JS::texto(m["lugar"]);
    if (std::ranges::find(LUGARES, lugar) == std::end(LUGARES)) return recusa("Lugar inválido.");
    // -1 rather than 0, so that a missing or malformed slot does not point at the first one.
    const auto slot = AdminServidor::inteiro(m["slot"]).value_or(-1);
    double tirados = 0;
    const Valor r = mex_.mexer(quem(m), [&](const Valor& ch) -> std::string {
        const Valor la = ch[lugar][slot];
        // Tested before the comparison, so that an emptied slot gets its own message.
        if (!JS::v(la["id"])) return "Esse espaço está vazio.";
        if (!mesma_coisa(la, m)) return "Aí agora há outra coisa: olhe de novo.";
        // No amount, or 0, means the whole stack here, unlike in `quantos`. Of a stack of 5, a
        // request for 99 takes 5 and one for -2 takes 1.
        const double tem = RegrasItens::quantos(la), pedidos = std::trunc(JS::num(m["qtd"]));
        tirados = std::isfinite(pedidos) && pedidos != 0 ? std::clamp(pedidos, 1.0, tem) : tem;
        const Valor linha = dic({{"slot", slot}, {"id", la["id"]}, {"qtd", tirados}, {"meta", la["meta"]}});
        return RegrasItens::tirar_linha(ch[lugar], linha) ? "" : "Esse espaço está vazio.";
    });
    if (r.tem("erro")) return r;
    admin_.registrar("admin:tirar-item", cx,
                     frase("%s: %s ×%d de %s", de_quem(m), m["itemId"], tirados, lugar));
    return com(r, {{"tirado", dic({{"id", m["itemId"]}, {"qtd", tirados}})}});
}

// --- money and level ---

Valor Edicoes::dinheiro(const Conexao::Ref& cx, const Valor& m) {
    // The amount replaces what he has and is not added: 500 sent to someone with 2000 leaves 500.
    // Both 0 and the maximum are allowed.
    const auto bronze = AdminServidor::inteiro(m["bronze"]);
    if (!bronze || *bronze < 0 || static_cast<double>(*bronze) > LimitesDaFicha::agora().bronze_max)
        return recusa("Valor inválido.");
    const Valor r =
        mex_.mexer(quem(m), [&](const Valor& ch) { ch.dic_em("currency").por("bronze", *bronze); });
    if (!r.tem("erro")) admin_.registrar("admin:dinheiro", cx, frase("%s: ouro = %s", de_quem(m), *bronze));
    return r;
}

Valor Edicoes::nivel(const Conexao::Ref& cx, const Valor& m) {
    const double maximo = RegrasCombate::nivel_max();
    const auto novo = AdminServidor::inteiro(m["nivel"]);
    if (!novo || *novo < 1 || static_cast<double>(*novo) > maximo)
        return recusa(frase("Nível de 1 a %s.", maximo));
    Valor r;
    // The level is kept in the character and also in the column `nivel`. One transaction covers
    // both, so a failed UPDATE makes the lambda return false and the two cannot drift apart.
    const bool ok = banco_.transacao([&] {
        r = mex_.mexer(quem(m), [&](const Valor& ch) {
            ch.por("level", *novo), ch.por("xp", 0);
            // A lock below the new level is cleared, one at or above it stays: with a lock of 30,
            // level 40 clears it and level 20 keeps it.
            if (ch["nivelTrava"].real() < static_cast<double>(*novo)) ch.por("nivelTrava", Valor());
        });
        return !r.tem("erro") &&
               banco_.executar("UPDATE personagens SET nivel = ? WHERE id = ?", {*novo, quem(m)});
    });
    // The refusal from `mexer` comes first, as it says why; `ok` alone being false means that
    // storing failed.
    if (r.tem("erro")) return r;
    if (!ok) return recusa(NAO_GRAVOU);
    // Called only once the level is stored, and only for a player who is connected.
    if (const Conexao::Ref ele = mex_.conexao_do(quem(m)); ele && deu_nivel) deu_nivel(ele);
    admin_.registrar("admin:nivel", cx, frase("%s: nível %d", de_quem(m), *novo));
    return r;
}

// --- the look that thanks a tester ---

Valor Edicoes::skin_testador(const Conexao::Ref& cx, const Valor& m) {
    const Valor classe = banco_.valor("SELECT classe FROM personagens WHERE id = ?", {quem(m)});
    const Skins skins(classe);
    if (skins.todas.empty()) return recusa("A skin de testador não existe nos dados do jogo.");
    if (classe.nulo()) return recusa("Personagem não encontrado.");
    // Only an explicit false takes the skin away; a message without `dar` gives it.
    const bool dar = m["dar"] != Valor(false);
    int tirados = 0;
    const Valor r = mex_.mexer(quem(m), [&](const Valor& ch) -> std::string {
        // Taking away comes before the test of `dele`, so it also works for a class that no skin
        // group lists.
        if (!dar) {
            tirados = skins.tirar(ch);
            return tirados > 0 ? "" : "Ele não tem a skin de testador.";
        }
        if (skins.dele.empty()) return frase("A classe dele (%s) não está em nenhum grupo de skin.", classe);
        if (skins.tem(ch)) return "Ele já tem a skin de testador.";
        const bool coube = RegrasItens::por(ch.lista_em("inventory"), skins.dele, 1) > 0;
        return coube ? "" : "Mochila cheia: libere um espaço para a skin.";
    });
    if (r.tem("erro")) return r;
    admin_.registrar(dar ? "admin:dar-skin-testador" : "admin:tirar-skin-testador", cx,
                     frase("%s: %s", de_quem(m), dar ? skins.dele : frase("%d retirada(s)", tirados)));
    admin_.dizer(quem(m), dar ? frase("Você recebeu a skin exclusiva de testador \"%s\"! Equipe pelo "
                                      "inventário (espaço Skin da janela Personagem).",
                                      RegrasItens::nome(skins.dele))
                              : "A skin de testador foi retirada.");
    // `item` names the skin for his class even after a removal, and is null when there is none;
    // `tirados` stays 0 when giving.
    return com(
        r, {{"dar", dar}, {"item", skins.dele.empty() ? Valor() : Valor(skins.dele)}, {"tirados", tirados}});
}

// --- extra portals into dungeons ---

Valor Edicoes::masm_info() {
    // `ativas` holds the open extra portals, beside the table's full list of dungeons to choose
    // from.
    const Valor tabela = dados().obter("masmorras"), todas = lista();
    for (const auto& [k, masmorra] : tabela["masmorras"].itens())
        todas.juntar(dic({{"k", k},
                          {"nome", masmorra["nome"]},
                          {"continente", masmorra["continente"]},
                          {"chefe", masmorra["chefe"]}}));
    return dic({{"masmorras", todas},
                {"ativas", portais.lista()},
                {"minutos", tabela["geral"]["abertaMin"].real(10)}});
}

Valor Edicoes::masm_invocar(const Conexao::Ref& cx, const Valor& m) {
    // The message's values go on unchecked here: `abrir` answers with `erro`, or with what it
    // really opened, and the log uses that answer rather than the request.
    const Valor r = portais.abrir(JS::texto(m["k"]), m["qtd"]);
    if (r.tem("erro")) return r;
    admin_.registrar("admin:masm-invocar", cx,
                     frase("%d× %s (%s)", r["criadas"], r["nome"], r["continente"]));
    return com(r, {{"ativas", portais.lista()}});
}

Valor Edicoes::masm_remover(const Conexao::Ref& cx) {
    // Closes the extra portals together, with no choice among them, which is why the answer can
    // give `ativas` as an empty list. It is logged even when there were none.
    const int64_t quantas = portais.fechar();
    admin_.registrar("admin:masm-remover", cx, frase("%d extra(s) removida(s)", quantas));
    return feito({{"removidas", quantas}, {"ativas", lista()}});
}
