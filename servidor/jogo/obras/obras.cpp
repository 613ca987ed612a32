/*
 * Starts a work from a scroll: it checks the item and the place, takes the scroll and stores a
 * record in phase 1. `iniciar` makes the common checks and lets `barco` or `fazenda` answer with a
 * new work or a refusal, told apart by `erro`; until `comecar` runs, neither the bag nor the works
 * have changed. A player's work goes into his own `obras`, which `canteiros_` is then told to
 * follow, while a guild's is saved through `canteiros_` alone and mirrored afterwards. The ground
 * rules are shared between the player's request and `tem_lugar`, which asks them without a player.
 */
#include "servidor/jogo/obras/obras.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/obras/regras_obras.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

// The limit on coordinates keeps them well inside an int, to which `fazenda` casts them.
constexpr double LUGAR_MAX = 1e7, A_VISTA_PX = 6000;
constexpr const char *MUDOU_A_MOCHILA = "A mochila mudou: tente de novo.",
                     *OCUPADO = "Já tem uma fazenda (ou uma construção) aqui. Ande para um espaço livre.";

// How far from the middle of a new work the player may stand: 2600 px unless the setting
// `distanciaObraPx` says otherwise.
struct Alcance {
    double px = 2600;
    void campos(auto&& f) { f.ou("distanciaObraPx", px); }
};

// Takes a work or a scroll's definition alike, since both name their plot in `plot`. An unknown
// plot does not give a dictionary, which `fazenda` tests.
Valor lote_de(const Valor& obra) { return dados().obter("farm")["plots"][obra["plot"].vista()]; }

}  // namespace

Obras::Obras(Servidor& s) : garagem(s), s_(s), canteiros_(s.banco, *s.pers) {}

// --- scrolls and training ground ---

std::string Obras::pergaminho_de(const std::string& tipo) {
    // A scroll named outright in `pergaminhos` wins. Only without one is the item catalogue
    // searched, and there the first item that claims this plot is taken.
    if (const Valor dito = dados().obter("farm")["pergaminhos"][tipo]; JS::v(dito)) return dito.texto();
    const Valor itens = dados().obter("items")["items"];
    for (const auto& [id, d] : itens.itens())
        if (d["use"].vista() == "claimPlot" && d["plot"].vista() == tipo) return std::string(id);
    return {};
}

Valor Obras::treino_de(int x, int y, int n) {
    const Valor areas = Lugares::areas();
    for (const Valor& a : areas.elementos()) {
        const double ax = a["x"].real(), ay = a["y"].real();
        // Squares that only touch do not overlap. With an area at x 10 and w 5, a plot of 4 at x 6
        // ends at 10 and is outside, at x 7 it is inside, and at x 15 it is outside again. Areas
        // without `cadeias` are no training ground.
        if (!a["treino"]["cadeias"].vazio() && x < ax + a["w"].real() && x + n > ax &&
            y < ay + a["h"].real() && y + n > ay)
            return a;
    }
    return {};
}

bool Obras::treino_ativo(const Valor& ch, const Valor& area) {
    const Valor srv = ch["missoesSrv"];
    // The rule asks about quests through these two functions, so it needs to know nothing of how
    // the record keeps the accepted and the paid ones.
    return RegrasObras::aberta(
        area, [&](const std::string& q) { return JS::v(srv["aceitas"][q]); },
        [&](const std::string& q) { return JS::v(srv["pagas"][q]); });
}

// --- a new work ---

Valor Obras::iniciar(const Conexao::Ref& cx, const Valor& m) {
    const std::string item = m["item"].texto();
    // Only a first look, to refuse early. The scroll is taken in `comecar`, which checks again.
    if (RegrasItens::contar(cx->ch["inventory"], item) < 1) return recusa("Você não tem esse pergaminho.");
    const Vec2 onde{JS::round(JS::num(m["x"])), JS::round(JS::num(m["y"]))};
    const auto existe = [](double v) { return std::abs(v) < LUGAR_MAX; };  // no number is not, either
    if (!existe(onde.x) || !existe(onde.y)) return recusa("Lugar inválido.");
    // Any kind other than "barco" is handled as a farm, and `fazenda` then refuses a scroll that
    // claims no plot.
    const Valor obra = m["kind"].vista() == "barco" ? barco(cx, item, onde) : fazenda(cx, item, onde);
    if (obra.tem("erro")) return obra;
    // Distance is measured to the middle of the work, which needs its finished record. Refusing
    // this late costs nothing, as the work is not stored yet.
    if (!perto(cx, obra, ajustes<Alcance>("servidor", "fazendas").px)) return recusa("Longe demais.");
    return comecar(cx, obra, item);
}

Valor Obras::barco(const Conexao::Ref& cx, const std::string& item, Vec2 onde) {
    const std::string tipo = dados().obter("items")["ships"][item]["tipo3"].texto();
    if (tipo.empty()) return recusa("Isso não é pergaminho de barco.");
    // Farms in the same list do not count against a boat.
    if (std::ranges::any_of(cx->ch["obras"].elementos(), RegrasObras::barco))
        return recusa("Você já tem um barco em construção. Termine ele primeiro.");
    // Each tile under the hull has to be free, so a single one on land refuses the place.
    if (!std::ranges::all_of(RegrasObras::casco(*s_.mapa, tipo, onde.x, onde.y), &RegrasObras::Tile::livre))
        return recusa("O barco só pode ficar dentro da água.");
    // The boat's item is also its scroll: `ship` is what `encerrar` gives back when the time runs
    // out.
    return dic({{"id", s_.fazendas->novo_id("obra")},
                {"kind", "barco"},
                {"ship", item},
                {"tipo", tipo},
                {"x", onde.x},
                {"y", onde.y},
                {"fase", 1},
                {"entregue", dic()},
                {"criadaEm", JS::agora()}});
}

// Gives the reason against it, or "" when he may build.
std::string Obras::guilda_nao(const Conexao::Ref& cx) {
    const Valor sua = s_.guildas->guilda_de(cx->pers_id());
    if (sua.nulo() || sua["liderId"].inteiro() != cx->pers_id())
        return "Só o líder da guilda constrói a fazenda da guilda.";
    return s_.fazendas->guilda_tem_terra(sua["guildaId"].inteiro())
               ? "Sua guilda já tem uma fazenda (ou uma em construção)."
               : "";
}

// The whole plot with the fence around it must lie on free, dry farm land that is open to him.
std::string Obras::nao_cabe(const Conexao::Ref& cx, const Valor& pergaminho, int x, int y,
                            const Valor& area) {
    const Valor lote = lote_de(pergaminho);
    const int n = static_cast<int>(lote["size"].real());
    // The order of these tests decides which reason the player reads. This one must stay ahead of
    // those that read fields of the area.
    if (area.nulo()) return "Entre numa área de fazendas e use o pergaminho lá dentro.";
    if (JS::v(area["guilda"]) && !JS::v(lote["guilda"])) return "Esta área é das fazendas de guilda.";
    if (s_.fazendas->encosta(x, y, n)) return OCUPADO;
    if (!treino_ativo(cx->ch, area))
        return "Este terreno é só de treino para quem está nas missões da fazenda. Use o pergaminho numa área "
               "de fazendas.";
    if (!RegrasObras::recebe(area, pergaminho["plot"].vista()))
        return "Terreno de treino é só para o sítio das missões da fazenda. Use este pergaminho em outra área de "
               "fazendas.";
    // The rule gives its reason without a full stop, and "" when the ground serves.
    const std::string nao = RegrasObras::nao_serve(*s_.mapa, area, x, y, n);
    return nao.empty() ? "" : nao + ".";
}

bool Obras::tem_lugar(std::string_view lote, int x, int y, int n) const {
    // The area is the one under the middle of the plot, as in `fazenda`: a plot of 9 looks 4 tiles
    // in from its corner. Whether the quests open the area to somebody is not asked here.
    const Valor area = RegrasObras::area_em(x + n / 2, y + n / 2);
    return !area.nulo() &&
           (!JS::v(area["guilda"]) || JS::v(dados().obter("farm")["plots"][lote]["guilda"])) &&
           RegrasObras::recebe(area, lote) && RegrasObras::nao_serve(*s_.mapa, area, x, y, n).empty();
}

Valor Obras::fazenda(const Conexao::Ref& cx, const std::string& item, Vec2 onde) {
    const Valor def = RegrasItens::def(item), lote = lote_de(def);
    if (def["use"].vista() != "claimPlot" || !lote.eh_dic())
        return recusa("Isso não é pergaminho de fazenda.");
    const bool guilda = JS::v(lote["guilda"]);
    if (const std::string nao = guilda ? guilda_nao(cx) : ""; !nao.empty()) return recusa(nao);

    // Nothing is cut off by the casts, since `iniciar` has rounded both numbers and bounded them.
    const int x = static_cast<int>(onde.x), y = static_cast<int>(onde.y),
              meio = static_cast<int>(lote["size"].real()) / 2;
    const Valor area = RegrasObras::area_em(x + meio, y + meio);
    if (const std::string nao = nao_cabe(cx, def, x, y, area); !nao.empty()) return recusa(nao);
    // `scroll` is kept so that the same item can be given back if the work ends unfinished.
    // `guildId` stays null for a player's own farm, and `comecar` takes that for no guild.
    const Valor obra = dic({{"id", s_.fazendas->novo_id("obra")},
                            {"kind", "fazenda"},
                            {"plot", def["plot"]},
                            {"scroll", item},
                            {"x", x},
                            {"y", y},
                            {"size", lote["size"]},
                            {"area", area["id"]},
                            {"guildId", Valor()},
                            {"fase", 1},
                            {"entregue", dic()},
                            {"criadaEm", JS::agora()}});
    if (guilda)
        obra.por("guildId", s_.guildas->guilda_de(cx->pers_id())["guildaId"]), obra.por("guilda", true);
    return obra;
}

Valor Obras::canteiros(const Conexao::Ref& cx, const Valor&) {
    const Valor l = lista();
    // The small record has the fields that `perto` needs to find the middle, and is at the same
    // time what the game receives. It does not say who is building.
    for (const Quadrado& c : todas())
        if (const Valor obra = dic(
                {{"id", c.obra}, {"plot", c.lote}, {"fase", c.fase}, {"x", c.x}, {"y", c.y}, {"size", c.n}});
            perto(cx, obra, A_VISTA_PX))
            l.juntar(obra);
    return feito({{"l", l}});
}

Valor Obras::comecar(const Conexao::Ref& cx, const Valor& obra, const std::string& item) {
    const int64_t guilda = obra["guildId"].inteiro();
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      // The scroll is paid first, inside the same change that
                                      // stores the work, so neither happens without the other.
                                      if (!RegrasItens::tirar(ch["inventory"], item, 1))
                                          return MUDOU_A_MOCHILA;
                                      // A guild's work is not put into the leader's list here. If
                                      // it cannot be saved, the text refuses the change.
                                      if (guilda) return canteiros_.salvar(obra) ? "" : NAO_GRAVOU;
                                      ch.lista_em("obras").juntar(obra.clonar());
                                      // Comes after the append, because `canteiros_` is given the
                                      // whole list and has to find the new work in it.
                                      canteiros_.seguir(cx->pers_id(), ch["obras"]);
                                      return "";
                                  },
                                  {.motivo = "obra"});
    if (r.tem("erro")) return r;
    // Only once the change has gone through, so that no refused work is mirrored.
    if (guilda) espelhar(guilda);
    const std::string &nome = cx->pers->nome, onde = frase("em %s,%s", obra["x"], obra["y"]);
    s_.banco.registrar(
        cx, "obra:iniciar",
        guilda ? frase("%s: fazenda da guilda %d %s", nome, guilda, onde)
               : frase("%s: %s %s %s", nome, obra["kind"], JS::ou(obra["tipo"], obra["plot"]), onde));
    return feito({{"obra", obra.clonar()}});
}

// --- works in a character's record ---

void Obras::tirar(const Valor& ch, const std::function<bool(const Valor&)>& qual) {
    // The works that stay are gathered in a new list, so nothing is removed from the one being
    // walked.
    const Valor ficam = lista();
    for (const Valor& o : ch["obras"].elementos())
        if (!qual(o)) ficam.juntar(o);
    ch.por("obras", ficam);
}

bool Obras::perto(const Conexao::Ref& cx, const Valor& obra, double px) {
    const auto [x, y] = RegrasObras::centro(obra);
    return MundoServidor::perto_de(cx, Posicao::MUNDO, x, y, px);
}
