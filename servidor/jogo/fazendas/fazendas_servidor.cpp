/*
 * Keeps the register of farms in step with the players' records and games, and decides who may
 * change or work a piece of land. Reads come from the list in memory. A change clones a farm,
 * saves the clone, rewrites `homes` of the characters concerned and then announces it, in that
 * order, because `homes` are built from the register. Farms of guilds are looked at again on each
 * lookup and each minute, so that they follow a new leader. Entries from older records come in at
 * login, and land without a place on the map is turned back into a scroll.
 */
#include "servidor/jogo/fazendas/fazendas_servidor.h"

#include <algorithm>
#include <iterator>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/banco/migrar_html.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/servidor.h"

namespace {

constexpr int EM_VOLTA = 1;  // tiles around a farm that are nobody's
constexpr size_t ID_MAX = 60;

// Of a farm that an older game kept in its owner's record.
constexpr const char* DE_ANTES[] = {"id",        "kind",    "x",        "y",        "size",
                                    "auth",      "guildId", "area",     "criadaEm", "taxaVence",
                                    "viaLeilao", "quadras", "porteira", "v2"};

// Ids in old records were not made by `novo_id`, so they are checked before one becomes a key of
// the register: 1 to 60 characters, plain letters, digits, `_`, `:` or `-`. Accented letters fail.
bool id_vale(std::string_view id) {
    return !id.empty() && id.size() <= ID_MAX && std::ranges::all_of(id, [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' ||
               c == ':' || c == '-';
    });
}

Retangulo quadrado(const Valor& f) {
    const auto n = static_cast<int>(f["size"].real());
    return {static_cast<int>(f["x"].real()), static_cast<int>(f["y"].real()), n, n};
}

}  // namespace

// Both rectangles grow by a tile on each side, so two free tiles must lie between neighbours. A
// farm at x 10 with width 5 fills 10 to 14: another at x 16 touches it (16 > 15), one at x 17 does
// not (16 > 16 fails). They touch when they overlap on both axes.
bool encostam(const Retangulo& a, const Retangulo& b) {
    constexpr int M = EM_VOLTA;
    return a.x - M < b.x + b.w + M && a.x + a.w + M > b.x - M && a.y - M < b.y + b.h + M &&
           a.y + a.h + M > b.y - M;
}

FazendasServidor::FazendasServidor(Servidor& s) : imposto(s), leiloes(s), treino(s), s_(s), registro_(s.banco) {}

void FazendasServidor::trocaram_jogadores() { registro_.ler(); }

// --- the register ---

Valor FazendasServidor::fazenda(const std::string& fid) { return seguir_lider(registro_.achar(fid)); }

Valor FazendasServidor::publica(const Valor& fazenda) {
    // The clone keeps `donoId` in the register's own value while it is taken out of what players
    // get.
    const Valor r = fazenda.clonar();
    r.tirar("donoId");
    return r;
}

// The owner is known by number, guests by name without regard to case. A null farm gives false, so
// the result of `fazenda` can be passed in unchecked.
bool FazendasServidor::pode_mudar(int64_t id, const Valor& fazenda) {
    if (!fazenda.eh_dic()) return false;
    if (fazenda["donoId"].inteiro() == id) return true;
    if (!fazenda["auth"].vazio()) {
        const Conexao::Ref cx = s_.presentes.do_personagem(id);
        // Who is online has his name at hand in the connection; for others it is looked up.
        const std::string nome = texto::minusculo(cx ? cx->pers->nome : s_.pers->nome(id));
        for (const Valor& convidado : fazenda["auth"].elementos())
            if (texto::minusculo(convidado.vista()) == nome) return true;
    }
    return false;
}

bool FazendasServidor::pode_trabalhar(int64_t id, const Valor& fazenda) {
    if (pode_mudar(id, fazenda)) return true;
    const int64_t guilda = fazenda["guildId"].inteiro();
    // A guild number of 0 is ruled out first. Otherwise a hero without a guild would match a farm
    // without one.
    return guilda && s_.guildas->guilda_de(id)["guildaId"].inteiro() == guilda;
}

// `menos` leaves out one farm by its id, so that a farm already registered is not found to touch
// itself. It has no effect on works.
bool FazendasServidor::encosta(int x, int y, int n, const std::string& menos, bool com_obras) {
    const Retangulo este{x, y, n, n};
    for (const Valor& f : todas())
        if (f["id"].vista() != menos && encostam(este, quadrado(f))) return true;
    return com_obras && std::ranges::any_of(s_.obras->todas(), [&](const Obras::Quadrado& o) {
               return encostam(este, {o.x, o.y, o.n, o.n});
           });
}

// Farms are square: the width of `onde` becomes `size` and its height is not used. The owner
// stands there twice, as a number in `donoId` and as text in `ownerId`, 42 and "p42"; both must
// change together, as `seguir_lider` does.
Valor FazendasServidor::nova(const std::string& fid, const std::string& tipo, const Retangulo& onde,
                             int64_t dono, const std::string& nome) {
    return dic({{"id", fid},
                {"kind", tipo},
                {"x", onde.x},
                {"y", onde.y},
                {"size", onde.w},
                {"donoId", dono},
                {"ownerId", "p" + std::to_string(dono)},
                {"ownerNick", nome},
                {"auth", lista()},
                {"criadaEm", Banco::agora()},
                {"taxaVence", Banco::agora() + static_cast<int64_t>(Imposto::ciclo_ms())},
                {"v2", true}});
}

// The clock in milliseconds, in base 36, then a random number from 0 to 1,679,615 (36 to the
// fourth, less one), which is at most four digits. Two ids of the same millisecond differ unless
// both draw the same number.
std::string FazendasServidor::novo_id(const std::string& prefixo) {
    return prefixo + em_base_36(static_cast<uint64_t>(Banco::agora())) +
           em_base_36(static_cast<uint64_t>(s_.acaso.inteiro(0, 36 * 36 * 36 * 36 - 1)));
}

void FazendasServidor::avisar(const std::string& fid, const Valor& fazenda) {
    // The message is put together now but handed to `depois_de_gravar`, so games are not told of a
    // change before it is stored. Who is present is asked when it goes out.
    const Valor d = dic({{"id", fid}, {"f", fazenda.eh_dic() ? publica(fazenda) : Valor()}});
    s_.banco.depois_de_gravar([this, d] { s_.rede.avisar(s_.presentes.todos(), "fazenda:mudou", d); });
}

std::vector<Retangulo> FazendasServidor::retangulos() {
    std::vector<Retangulo> r;
    const auto por = [&](const Retangulo& q) {
        // Growing by a tile on each side moves the corner back by one and adds two to the size: x
        // 10, width 5 becomes x 9, width 7.
        r.push_back({q.x - EM_VOLTA, q.y - EM_VOLTA, q.w + 2 * EM_VOLTA, q.h + 2 * EM_VOLTA});
    };
    for (const Valor& f : todas()) por(quadrado(f));
    for (const Obras::Quadrado& o : s_.obras->todas()) por({o.x, o.y, o.n, o.n});
    return r;
}

bool FazendasServidor::tem_porta(int x, int y) const {
    const Valor tipos = dados().obter("farm")["plots"];
    return std::ranges::any_of(todas(), [&](const Valor& f) {
        const Retangulo q = quadrado(f);
        // The far edge counts as inside, since a door's place is rounded and may come out equal to
        // the size: on a farm at x 100 with size 20, a door at 19.6 stands on tile 120.
        if (x < q.x || y < q.y || x > q.x + q.w || y > q.y + q.h) return false;
        return std::ranges::any_of(tipos[f["kind"].vista()]["layout"]["predios"].elementos(),
                                   [&](const Valor& predio) {
                                       const Valor& porta = predio["porta"];
                                       return porta.eh_dic() && JS::round(porta["x"].real()) == x - q.x &&
                                              JS::round(porta["y"].real()) == y - q.y;
                                   });
    });
}

// --- what a character's record says of his land ---

Valor FazendasServidor::homes(int64_t id) const {
    const Valor r = lista();
    for (const Valor& f : minhas(id)) r.juntar(publica(f));
    return r;
}

Valor FazendasServidor::sincronizar_homes(int64_t id, const std::function<std::string(const Valor&)>& f,
                                          const std::string& motivo) {
    return s_.mex->mexer(id,
                         [&](const Valor& ch) -> std::string {
                             // In the oldest records plants grow in `homes`.
                             s_.plantas->garantir_fazenda(ch, false, id);
                             // Read from the register at this moment, so a changed farm has to be
                             // saved before this method is called. `f` runs afterwards and sees
                             // the new `homes`.
                             ch.por("homes", homes(id));
                             return f ? f(ch) : "";
                         },
                         {.motivo = motivo, .sem_aviso = !f});
}

void FazendasServidor::reconciliar(const Conexao::Ref& cx, const Valor& novo) {
    novo.por("homes", homes(cx->pers_id()));
}

void FazendasServidor::esvaziar(const Valor& fazenda) {
    const std::string fid = fazenda["id"].texto();
    for (const int64_t quem : s_.plantas->de_quem(fid)) {
        // True for guests and false for the owner, whose animals go with the land.
        const DaFazenda volta{.animais = quem != fazenda["donoId"].inteiro()};
        s_.mex->mexer(quem, [&](const Valor& ch) { s_.plantas->devolver_da_fazenda(ch, fid, volta); },
                      {.motivo = "fazenda"});
    }
}

// --- heroes who go, and new ones ---

void FazendasServidor::foi_apagado(int64_t dono) {
    leiloes.foi_apagado(dono);
    for (const Valor& f : minhas(dono)) {
        // A guild's farm is not ended here. `seguir_lider` hands it on, which works once the
        // guild's row names another leader; until then the farm comes back unchanged.
        if (f["guildId"].nulo())
            devolver(f, {});
        else
            seguir_lider(f);
    }
    s_.plantas->foi_apagado(dono);
}

void FazendasServidor::tomaram_nome(const std::string& nome) {
    // A copy, because `trocar` may alter the register's list while the loop runs.
    const std::vector<Valor> agora = todas();
    for (const Valor& f : agora)
        if (const Valor auth = sem_convidado(f, nome); auth.tamanho() < f["auth"].tamanho()) {
            const Valor nova = f.clonar();
            nova.por("auth", auth);
            trocar(nova, {});
        }
}

// --- farms of guilds ---

// It belongs to whoever leads the guild now.
Valor FazendasServidor::seguir_lider(const Valor& fazenda) {
    if (fazenda["guildId"].nulo()) return fazenda;
    // The join gives no row when the guild or its leader is gone; the farm then stays with the
    // owner it has.
    const Valor lider = s_.banco.linha(
        "SELECT p.id, p.nome FROM guildas g JOIN personagens p ON p.id = g.liderId WHERE g.id = ?",
        {fazenda["guildId"].inteiro()});
    const int64_t antes = fazenda["donoId"].inteiro(), agora = lider["id"].inteiro();
    if (lider.nulo() || antes == agora) return fazenda;

    const Valor f = fazenda.clonar();
    f.por("donoId", agora), f.por("ownerId", "p" + std::to_string(agora)), f.por("ownerNick", lider["nome"]);
    // An auction mark set under the former leader does not pass to the new one.
    f.tirar("leilao");
    // When saving fails the old farm is returned, and the next lookup or the next minute tries
    // again.
    if (!salvar(f)) return fazenda;
    // Two records change: the farm leaves the `homes` of one and enters those of the other.
    sincronizar_homes(antes), sincronizar_homes(agora);
    avisar(f["id"].texto(), f);
    s_.banco.registrar("fazenda:guilda", {}, {},
                       frase("%s: passou para o novo líder %s (%d)", f["id"], lider["nome"], agora));
    return f;
}

bool FazendasServidor::guilda_tem_terra(int64_t guilda) {
    return std::ranges::any_of(todas(), [&](const Valor& f) { return f["guildId"].inteiro() == guilda; }) ||
           !s_.banco.valor("SELECT 1 FROM obras_guilda WHERE guildaId = ?", {guilda}).nulo();
}

// Runs in the transaction that ends the guild: a refusal leaves everything as it was.
Valor FazendasServidor::desfazer_guilda(int64_t guilda, int64_t lider) {
    std::vector<Valor> terras;
    // Collected beforehand, because `apagar` below takes farms out of the list that `todas` refers
    // to. The kinds are needed again for the scrolls once the farms are gone.
    std::ranges::copy_if(todas(), std::back_inserter(terras),
                         [&](const Valor& f) { return f["guildId"].inteiro() == guilda; });
    const std::string da_obra = s_.obras->esquecer_guilda(guilda);
    int64_t pergaminhos = 0;
    const auto voltar = [&](const Valor& ch, const std::string& item) {
        // A kind without a scroll gives an empty text, which is neither handed out nor counted.
        // Two farms and one work that have scrolls make 3.
        if (!item.empty()) RegrasItens::devolver(ch, item), ++pergaminhos;
    };
    for (const Valor& f : terras) {
        esvaziar(f);
        if (!leiloes.cancelar(f)) return recusa(NAO_GRAVOU);
        if (!registro_.apagar(f["id"].texto())) return recusa(NAO_GRAVOU);
        avisar(f["id"].texto(), {});
    }
    if (terras.empty() && da_obra.empty())
        return feito({{"fazendas", 0}, {"obra", false}, {"pergaminhos", 0}});
    // The scrolls reach the leader in one change, together with `homes` that no longer hold the
    // farms.
    const Valor r = sincronizar_homes(
        lider,
        [&](const Valor& ch) {
            for (const Valor& f : terras) voltar(ch, Obras::pergaminho_de(f["kind"].texto()));
            voltar(ch, da_obra);
            return "";
        },
        "guilda");
    if (r.tem("erro")) return r;
    s_.banco.registrar(
        "fazenda:guilda", {}, {},
        frase("guilda %d desfeita: %d fazenda(s)%s removida(s); %d pergaminho(s) de volta para %d", guilda,
              Valor(terras.size()), da_obra.empty() ? "" : " e 1 obra", pergaminhos, lider));
    return feito({{"fazendas", terras.size()}, {"obra", !da_obra.empty()}, {"pergaminhos", pergaminhos}});
}

// --- coming in, and the clock ---

Valor FazendasServidor::lista_de_todas() {
    const Valor l = lista();
    for (const Valor& f : todas()) l.juntar(publica(f));
    return dic({{"l", l}, {"lotes", leiloes.abertos()}});
}

Valor FazendasServidor::pedir_lista(const Conexao::Ref&, const Valor&) {
    const Valor r = feito();
    r.fundir(lista_de_todas());
    return r;
}

// Where farm areas are switched off nobody loses his land.
bool FazendasServidor::tem_lugar(const Valor& fazenda) const {
    const Retangulo q = quadrado(fazenda);
    return Lugares::areas().vazio() || s_.obras->tem_lugar(fazenda["kind"].vista(), q.x, q.y, q.w);
}

bool FazendasServidor::devolver_de_antes(const Valor& f) {
    constexpr const char *ASSUNTO = "Pergaminho da fazenda", *DE = "Mestre de Obras";
    // A kind without a scroll has nothing to be turned into, so its farm is left standing.
    if (Obras::pergaminho_de(f["kind"].texto()).empty()) return false;
    const int64_t dono = f["donoId"].inteiro();
    const std::string voltou = frase(
        "O mapa do mundo mudou, e %s não tem mais lugar nele: os animais e as sementes voltaram (mochila ou banco)",
        f["guildId"].nulo() ? "a sua fazenda" : "a fazenda da sua guilda");
    // The end of the farm and the letter about it stand or fall together.
    const bool ok = s_.banco.transacao([&] {
        // With `Sobra` a full bag is no refusal: the answer says `sobrou`, and the scroll travels
        // by letter.
        const Valor r =
            devolver(f, {.animais = true, .sementes = true, .materiais = true}, "fazenda", Cheia::Sobra);
        if (r.tem("erro")) return false;
        if (!r["sobrou"].logico()) {
            s_.correio->noticia(
                dono, ASSUNTO,
                voltou + ", e o pergaminho está na sua mochila. Use-o em qualquer área de fazendas.", DE);
            return true;
        }
        // A letter that could not be sent gives 0, which undoes the return of the farm too, so the
        // scroll is not lost.
        return s_.correio->sistema(dic({{"id", dono}, {"nome", f["ownerNick"]}}), ASSUNTO,
                                   voltou +
                                       ". O pergaminho vai nesta carta (a mochila estava cheia): use-o em "
                                       "qualquer área de fazendas.",
                                   lista({dic({{"itemId", r["pergaminho"]}, {"qtd", 1}})}), DE) != 0;
    });
    if (ok)
        s_.banco.registrar(
            "fazenda:mapa", {}, {},
            frase("%s: %s %s em %s,%s voltou", f["ownerNick"], f["kind"], f["id"], f["x"], f["y"]));
    return ok;
}

void FazendasServidor::mudar_de_mapa() {
    // Leaves before `uma_vez`, so that the single run is not spent while no areas are set up.
    if (Lugares::areas().vazio()) return;
    MigrarHtml::uma_vez(s_.banco, "fazendas", [&] {
        const std::vector<Valor> antes = todas();
        // Goes through `fazenda` and not the copy at hand, so a guild's farm passes to its present
        // leader first and the scroll reaches him.
        for (const Valor& f : antes)
            if (!tem_lugar(f)) devolver_de_antes(fazenda(f["id"].texto()));
        s_.obras->mudar_de_mapa();
        return true;
    });
}

// An older game kept farms in their owner's record alone: what still stands there and touches nobody's land is
// entered in the register, and all else goes back to him.
void FazendasServidor::entrou(const Conexao::Ref& cx) {
    const int64_t id = cx->pers_id();
    const std::string eu = "p" + std::to_string(id), &nome = cx->pers->nome;
    const Valor tinha = cx->ch["homes"], tipos = dados().obter("farm")["plots"];
    for (const Valor& h : tinha.elementos()) {
        const std::string fid = h["id"].texto(), de = h["ownerId"].texto();
        const bool dele = de.empty() || de == eu || de == nome || de.starts_with("me") ||
                          de.starts_with("eu") || de.starts_with("local");
        const Valor tipo = tipos[h["kind"].vista()];
        // An id already in the register is passed over, so a later login neither enters the farm
        // twice nor overwrites it with the record's copy.
        if (!dele || !id_vale(fid) || !tipo.eh_dic() || !registro_.achar(fid).nulo()) continue;
        const Valor f = dic();
        for (const char* chave : DE_ANTES)
            if (h.tem(chave)) f.por(chave, h[chave]);
        // An entry without a size takes that of its kind.
        f.por("size", static_cast<int64_t>(JS::ou(h["size"], tipo["size"]).real()));
        const Retangulo q = quadrado(f);
        if (q.w <= 0) continue;
        // Must be asked before `salvar`: once registered, the farm would be found to touch itself.
        const bool fica = !encosta(q.x, q.y, q.w) && tem_lugar(f);
        f.por("donoId", id), f.por("ownerId", eu), f.por("ownerNick", nome);
        if (!JS::v(f["taxaVence"])) f.por("taxaVence", JS::agora() + SEMANA_MS);
        // Land that cannot stay is registered as well, so that it can end like other farms. If
        // giving it back fails, the entry in the register is undone with it.
        s_.banco.transacao([&] { return salvar(f) && (fica || devolver_de_antes(f)); });
        if (fica) avisar(fid, f);
    }
    // Also clears entries that were not taken over, since `homes` are written anew from the
    // register.
    if (homes(id) != tinha) sincronizar_homes(id);
    s_.rede.avisar(cx, "fazenda:lista", lista_de_todas());
}

void FazendasServidor::relogio() {
    // Comes first, so that auctions and tax do not deal with farms whose rows are gone.
    esquecer_apagadas();
    leiloes.vencer();
    imposto.cobrar();
    treino.abrir_vagas();
    const std::vector<Valor> agora = todas();
    for (const Valor& f : agora) seguir_lider(f);
}

// Guests who never came back are deleted, and their rows of the register with them.
void FazendasServidor::esquecer_apagadas() {
    // Equal counts are taken to mean that nothing was deleted, which spares reading the table each
    // minute.
    if (s_.banco.valor("SELECT COUNT(*) FROM fazendas").inteiro() == static_cast<int64_t>(todas().size()))
        return;
    // The list as it was is kept before reading anew; what is in it and no longer in the register
    // is announced as gone.
    const std::vector<Valor> antes = todas();
    registro_.ler();
    for (const Valor& f : antes)
        if (registro_.achar(f["id"].vista()).nulo()) avisar(f["id"].texto(), {});
}
