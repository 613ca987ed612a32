/*
 * Answers the administrator's four queries: the badges, the server summary, the search for
 * characters and the full view of one. The constructor ties each command to a method, and resumo()
 * takes in the result of marcas(). Figures come from the database by SELECT alone, while who is
 * online, and where, comes from the live connections. For a character in play the live sheet is
 * preferred to the saved one.
 */
#include "servidor/admin/consultas.h"

#include <utility>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/texto.h"
#include "motor/valores/espelho.h"
#include "motor/valores/json.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/backup.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/registros.h"
#include "servidor/banco/reserva.h"
#include "servidor/contas/nomes_reservados.h"
#include "servidor/ficha/mexer.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"

namespace {

// Bounds the search text, and with it the two patterns that buscar() builds from it.
constexpr size_t BUSCA_MAX = 60;

// What the page shows of a character. Places for things are there even when the character has none.
constexpr const char* CHAVES[] = {"level",     "xp",         "currency",   "bank",      "inventory",
                                  "bankItems", "houseChest", "vehicle",    "equipment", "equipMeta",
                                  "quests",    "questsDone", "missoesSrv", "fazendaSrv"};
// Grouped by the empty value that stands in for a missing one, a list or a dictionary. A new key
// has to go into the group of its own kind.
constexpr const char *LISTAS[] = {"shipHold", "boatFish", "vehicleCargo", "pkgQueue"},
                     *DICS[] = {"pergaminhos", "professions"};

// Works as a list of what may be shown: a key of the sheet that none of the three arrays names
// does not reach the page. A sheet that is no dictionary gives null.
Valor mostrar_ficha(const Valor& ch) {
    if (!ch.eh_dic()) return {};
    const Valor r = dic();
    for (const char* chave : CHAVES) r.por(chave, ch[chave]);
    for (const char* chave : LISTAS) r.por(chave, JS::nz(ch[chave], lista()));
    for (const char* chave : DICS) r.por(chave, JS::nz(ch[chave], dic()));
    return r;
}

// Sums up all items marked as tester outfits in three flags: whether the game has one, whether the
// character has one and whether one is worn. The flags only ever turn on during the loop, so one
// match among several outfits is enough.
Valor roupas_de_testador(const Valor& ch) {
    bool existe = false, tem = false, vestindo = false;
    for (const auto& [id, item] : dados().obter("items")["items"].itens()) {
        if (!JS::v(item["skinTestador"])) continue;
        existe = true;
        const Valor& skin = ch["equipment"]["skin"];
        // The worn skin may be stored as a dictionary with an id or as the bare id, and both forms
        // are understood.
        vestindo |= (skin.eh_dic() ? skin["id"] : skin).vista() == id;
        for (const char* lugar : {"inventory", "bankItems", "houseChest"})
            for (const Valor& slot : ch[lugar].elementos()) tem |= slot["id"].vista() == id;
    }
    // A worn outfit lies in none of the three places searched above, so wearing it has to count as
    // having it.
    return dic({{"existe", existe}, {"tem", tem || vestindo}, {"vestindo", vestindo}});
}

Valor titulos(const Valor& ch) {
    const Valor r = lista();
    for (const Valor& c : dados().obter("achievements")["conquistas"].elementos()) {
        if (!JS::v(c["admin"])) continue;
        // "usando" first asks whether the achievement has a title at all; otherwise a missing
        // title on both sides could pass for a match. The title shown may be the achievement's
        // name, but that fallback does not count as being in use.
        r.juntar(dic({{"id", c["id"]},
                      {"titulo", JS::ou(c["titulo"], c["nome"])},
                      {"desc", JS::ou(c["tituloDesc"], "")},
                      {"tem", ch["missoesSrv"]["conquistas"].tem(c["id"].vista())},
                      {"usando", JS::v(c["titulo"]) && ch["titulo"] == c["titulo"]}}));
    }
    return r;
}

// Joins the two groups of professions into one list, in which "tipo" keeps them apart.
Valor profissoes() {
    const Valor r = lista(), todas = dados().obter("game")["professions"];
    for (const auto& [chave, tipo] : {std::pair("gathering", "coleta"), std::pair("crafting", "criação")})
        for (const Valor& p : todas[chave].elementos())
            r.juntar(dic({{"id", p["id"]}, {"name", p["name"]}, {"tipo", tipo}}));
    return r;
}

}  // namespace

// The handlers hold on to this object, so it must live at least as long as the commands can be
// called.
Consultas::Consultas(AdminServidor& admin, Banco& banco, const Mexer& mex)
    : admin_(admin), banco_(banco), mex_(mex) {
    admin.comando("admin:marcas", [this](const Conexao::Ref&, const Valor&) { return marcas(); });
    admin.comando("admin:resumo", [this](const Conexao::Ref&, const Valor&) { return resumo(); });
    admin.comando("admin:buscar", [this](const Conexao::Ref&, const Valor& m) { return buscar(m); });
    admin.comando("admin:personagem", [this](const Conexao::Ref&, const Valor& m) { return personagem(m); });
}

Valor Consultas::marcas() {
    const auto n = [&](const char* sql) { return banco_.valor(sql); };
    // "semBackup" has two causes, a failure noted by Backup or a reserve that reserva reports as
    // used up, and either one is enough to raise it.
    return dic({{"denunciasAbertas", n("SELECT COUNT(*) FROM denuncias WHERE estado = 'aberta'")},
                {"reportesAbertos", n("SELECT COUNT(*) FROM reportes WHERE estado = 'aberto'")},
                {"semBackup", !Backup::falha(banco_).nulo() || reserva::gasta(banco_.arquivo())}});
}

Valor Consultas::resumo() {
    const Valor online = lista();
    for (const Conexao::Ref& cx : admin_.online()) {
        // A connection may have no presence or no position yet. It is still listed, with an empty
        // place instead of a map.
        const auto* p = cx->estado_ou_nada<Presenca>();
        const Valor onde = p && p->pos ? p->pos->valor() : Valor();
        const Valor conta = cx->conta && !cx->conta->email.empty() ? Valor(cx->conta->email) : "convidado";
        // The level on the live sheet goes first, since the record in the connection may lag
        // behind it. Coordinates are divided by TILE and rounded, so the page gets tiles: if a
        // tile measured 32, an x of 100 would show as 3.
        online.juntar(dic({{"persId", cx->pers->id},
                           {"nome", cx->pers->nome},
                           {"classe", cx->pers->classe},
                           {"nivel", JS::ou(cx->ch["level"], cx->pers->nivel)},
                           {"mapa", onde["mapa"]},
                           {"x", JS::round(onde["x"].real() / TILE)},
                           {"y", JS::round(onde["y"].real() / TILE)},
                           {"conta", conta},
                           {"ip", cx->ip}}));
    }
    // A window of the last 24 hours counted back from now, not the calendar day.
    const double ontem = JS::agora() - DIA_MS;
    const Valor tipos = lista();
    int64_t avisos = 0;
    // Each line brings a type with its count n. The lines go to the page as they are and their sum
    // becomes the total: counts of 3 and 4 give 7.
    for (const Valor& l : Registros(banco_).contar("seguranca:", ontem)) {
        avisos += l["n"].inteiro();
        tipos.juntar(l);
    }
    const auto n = [&](const char* sql) { return banco_.valor(sql); };
    // A ban counts while it has no end or its end lies ahead, so accounts whose ban has run out
    // are not counted even if still marked. SQLite refuses a statement whose INDEXED BY index it
    // cannot use, so personagens_busca must exist and cover the condition on apagado.
    const Valor r =
        dic({{"online", online},
             {"contas", n("SELECT COUNT(*) FROM contas")},
             {"personagens",
              n("SELECT COUNT(*) FROM personagens INDEXED BY personagens_busca WHERE apagado = 0")},
             {"banidos", banco_.valor("SELECT COUNT(*) FROM contas WHERE bloqueado = 1 AND "
                                      "(banAte IS NULL OR banAte > ?)",
                                      {Banco::agora()})},
             {"itens", static_cast<int64_t>(dados().obter("items")["items"].tamanho())},
             {"seguranca24h", avisos},
             {"seguranca24hTipos", tipos}});
    // Puts the badges into the same answer, so the page can refresh them without a second command.
    r.fundir(marcas());
    return r;
}

// Finds characters by a part of their name or of their account's e-mail. SQLite's LIKE ignores the
// case of ASCII letters but GLOB does not, so only the name goes through em_qualquer_caixa().
// Searching "ana" looks for e-mails like "%ana%".
Valor Consultas::buscar(const Valor& m) {
    const std::string pedido = JS::texto(m["texto"]);
    const std::string achar(texto::primeiros(texto::aparado(pedido), BUSCA_MAX));
    // The inner SELECT picks the 100 most recently updated ids, and the outer one sorts again
    // because IN keeps no order. Deleted characters are found too and carry their mark.
    const Valor r = lista();
    // First who it is, out of the index alone: the records themselves are long.
    for (const Valor& l : banco_.linhas(
             "SELECT p.id, p.nome, p.classe, p.nivel, p.atualizado, p.apagado, p.contaId, c.email, "
             "c.convidado, "
             "c.bloqueado, c.banAte, c.banMotivo FROM personagens p LEFT JOIN contas c ON c.id = p.contaId "
             "WHERE p.id IN (SELECT id FROM personagens INDEXED BY personagens_busca WHERE nome GLOB ? OR "
             "contaId IN (SELECT id FROM contas WHERE email LIKE ?) ORDER BY atualizado DESC LIMIT 100) "
             "ORDER BY p.atualizado DESC",
             {"*" + em_qualquer_caixa(achar) + "*", "%" + achar + "%"})) {
        // Being online is not in the database, so it is asked of the live server for each row.
        l.por("online", admin_.joga(l["id"].inteiro()));
        r.juntar(l);
    }
    return dic({{"personagens", r}});
}

Valor Consultas::personagem(const Valor& m) {
    // The LEFT JOIN keeps a character whose account is gone, with the account's columns null. An
    // id that is no whole number is looked up as 0.
    const Valor p = banco_.linha(
        "SELECT p.id, p.nome, p.classe, p.nivel, p.contaId, p.dados, p.apagado, c.email, c.convidado, c.bloqueado, "
        "c.banAte, "
        "c.banMotivo, c.mudoAte, c.mudoMotivo, c.diamantes FROM personagens p LEFT JOIN contas c ON c.id = p.contaId WHERE p.id = ?",
        {AdminServidor::inteiro(m["id"]).value_or(0)});
    if (p.nulo()) return recusa("Personagem não encontrado.");
    const Conexao::Ref cx = mex_.conexao_do(p["id"].inteiro());
    const Valor guardado = json_ou_nulo(p["dados"].vista());
    // While the character is connected the saved copy may be behind, so the sheet in the
    // connection wins.
    const Valor ch = cx ? cx->ch : guardado["character"];
    const auto* vista = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
    // The position comes from the live presence if there is one, otherwise from the saved data. A
    // connected character without a presence therefore shows its live sheet with its saved place.
    return dic({{"personagem", dic({{"id", p["id"]},
                                    {"nome", p["nome"]},
                                    {"classe", p["classe"]},
                                    {"nivel", JS::nz(ch["level"], p["nivel"])},
                                    {"contaId", p["contaId"]},
                                    {"diamantes", JS::nz(p["diamantes"], 0)},
                                    {"apagado", JS::v(p["apagado"])},
                                    {"email", p["email"]},
                                    {"convidado", JS::v(p["convidado"])},
                                    {"bloqueado", JS::v(p["bloqueado"])},
                                    {"banAte", p["banAte"]},
                                    {"banMotivo", p["banMotivo"]},
                                    {"mudoAte", p["mudoAte"]},
                                    {"mudoMotivo", p["mudoMotivo"]},
                                    {"online", admin_.joga(p["id"].inteiro())},
                                    {"pos", vista ? em_valor(vista->pos) : guardado["position"]}})},
                {"character", mostrar_ficha(ch)},
                {"skinTestador", roupas_de_testador(ch)},
                {"titulosAdmin", titulos(ch)},
                {"profsLista", profissoes()}});
}
