/*
 * Holds where each connected character stands and works out which others its player sees. Reports
 * enter through `posicao`, which checks map, step and water before `por_em` stores the place and
 * the square of the neighbourhood grid together. `tick` then photographs these positions, compares
 * what each player sees with what he saw in the step before, and sends cards, departures and the
 * "vis" list. Chat, looks and relayed messages use the same positions to find who should hear
 * them. State per player lives on the connection, in `Presenca`, `Olhar` and `PosicaoSalva`, so
 * `entrar` must come before the rest: without a position the reports are dropped.
 */
#include "servidor/mundo/mundo_servidor.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "comum/a_pe.h"
#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/obras/regras_obras.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/presentes.h"
#include "servidor/rede/rede_servidor.h"

namespace {

constexpr double LONGE_DEMAIS = 1e7;
constexpr double ACIMA_DOS_PES = 5;
constexpr int RELATOS_ATE_AFOGAR = 3;
constexpr int DESVIO_TILES = 6;
constexpr double BRACADA_PX = 64;  // who comes farther through the water at once has swum all that way
constexpr double PASSO_DE_VEICULO_MAX = 900;
constexpr size_t ALVOS_MAX = 20;  // of one message that names who gets it

struct Regras {
    double raio = 1800;
    size_t chat_max = 200, chat_por_segundo = 2, titulo_max = 32, repasse_por_segundo = 15,
           repasse_max = 4096;

    void campos(auto&& f) {
        f("raioVisaoPx", raio), f("chatMax", chat_max), f("chatPorSegundo", chat_por_segundo);
        f("tituloMax", titulo_max), f.ou("repassePorSegundo", repasse_por_segundo);
        f.ou("repasseMaxBytes", repasse_max);
    }
};
const Regras& regras() { return ajustes<Regras>("servidor", "rede"); }

// Messages that go on to who stands near.
struct Repasse {
    std::vector<std::string> tipos;
    void campos(auto&& f) { f("tipos", tipos); }
};

// Compares squares, so no root is needed, and the rim counts as within: with 1800, a distance of
// 1080 by 1440 gives 3240000 on both sides and is in reach.
bool alcanca(double raio, double dx, double dy) { return dx * dx + dy * dy <= raio * raio; }

// Keeps infinities and huge values out of the arithmetic on squares and tiles further on.
bool numero_do_mundo(const Valor& v) { return JS::finito(v) && std::abs(v.real()) <= LONGE_DEMAIS; }

// `minimo` matters because `all_of` is true of an empty text; with 1, a bare "int:" is refused.
template <class F>
bool feito_de(std::string_view t, size_t minimo, size_t maximo, F serve) {
    return t.size() >= minimo && t.size() <= maximo && std::all_of(t.begin(), t.end(), serve);
}
bool minuscula(char c) { return c >= 'a' && c <= 'z'; }
bool digito(char c) { return c >= '0' && c <= '9'; }
bool letra(char c) { return minuscula(c) || (c >= 'A' && c <= 'Z'); }
bool de_masmorra(char c) { return minuscula(c) || digito(c) || c == '_'; }
bool de_nome(char c) { return letra(c) || digito(c) || c == '_'; }
bool de_animacao(char c) { return minuscula(c) || c == '_'; }

// Judges the form of the name alone: "int:casa_12_7" passes even if no such house exists. Whether
// he may go there is for `pode_entrar`.
bool mapa_valido(std::string_view mapa) {
    if (mapa.starts_with("masm:")) return feito_de(mapa.substr(5), 1, 24, de_masmorra);
    if (mapa.starts_with("int:")) return feito_de(mapa.substr(4), 1, 40, de_nome);
    return mapa == Posicao::MUNDO;
}

// A bad coordinate or map name throws away the whole report, while an unknown direction or
// animation just leaves "down" or "idle". Ship and vehicle are not read here; `montar` fills them
// in after asking the other modules.
std::optional<Posicao> ler_posicao(const Valor& m) {
    const Valor &mapa = m["mapa"], &x = m["x"], &y = m["y"];
    const std::string_view anim = m["anim"].vista(), para = m["dir"].vista();
    Posicao pos;
    if (JS::v(mapa)) pos.mapa = JS::texto(mapa);
    if (!numero_do_mundo(x) || !numero_do_mundo(y) || !mapa_valido(pos.mapa)) return {};
    pos.x = x.real(), pos.y = y.real();
    for (const char* dir : {"up", "down", "left", "right"})
        if (para == dir) pos.dir = dir;
    if (feito_de(anim, 1, 16, de_animacao)) pos.anim = anim;
    return pos;
}

template <class F>
std::string sem(std::string_view t, F fora) {
    std::string r;
    std::copy_if(t.begin(), t.end(), std::back_inserter(r), [&](char c) { return !fora(c); });
    return r;
}
// The cast matters where `char` is signed: bytes of accented letters would be negative, count as
// less than 32 and be cut out of names and speech.
bool de_controle(char c) { return static_cast<unsigned char>(c) < 32 || c == 127; }

// Trims before it cuts, so blanks in front do not use up the allowance.
std::string limpo(std::string_view t, size_t maximo) {
    return std::string(texto::primeiros(texto::aparado(t), maximo));
}

// Condition starts at 1 and sinks with the distance, but not under `min`. With `perTile` 0.001,
// ten tiles take 1 down to 0.99. A step over PASSO_DE_VEICULO_MAX wears nothing.
void gastar_veiculo(const Valor& ch, double distancia) {
    const Valor regra = dados().obter("game")["vehicleWear"];
    if (!regra.eh_dic() || !ch.eh_dic() || distancia <= 0 || distancia > PASSO_DE_VEICULO_MAX) return;
    const double gasto = regra["perTile"].real() * distancia / TILE;
    ch.por("vehicleWear", std::max(regra["min"].real(0.6), ch["vehicleWear"].real(1) - gasto));
}

// [who, x, y, direction, animation, ship, whose ship, life, mana, vehicle, whose vehicle]
void escrever_entrada(std::string& t, const std::string& jid, const Presenca& p) {
    const auto juntar = [&t](const Valor& v) {
        t += ',';
        acrescentar_json(t, v);
    };
    // Zero stands for "none", so each value keeps its place in the list. A hero on foot may read
    // ["p7",120,340,"down","idle",0,0,100,80,0,0].
    const auto texto_ou_zero = [&](const std::string& s) { juntar(s.empty() ? Valor(0) : Valor(s)); };
    // The caller must have checked that there is a position; `fotografar` does.
    const Posicao& pos = *p.pos;
    t = "[\"" + jid + "\"";
    juntar(static_cast<int64_t>(JS::round(pos.x)));
    juntar(static_cast<int64_t>(JS::round(pos.y)));
    juntar(pos.dir);
    juntar(pos.anim);
    juntar(pos.barco.nulo() ? Valor(0) : pos.barco);
    texto_ou_zero(pos.bordo);
    juntar(p.vida_pct);
    juntar(p.mana_pct);
    texto_ou_zero(pos.veic);
    texto_ou_zero(pos.carona);
    t += ']';
}

}  // namespace

MundoServidor::MundoServidor(RedeServidor& rede, Seguranca& seg, Presentes& presentes, Mapa& mapa)
    : rede_(rede), seg_(seg), presentes_(presentes), mapa_(mapa) {
    // Squares as wide as the sight radius; `tick` sets the width again when the setting changes.
    vizinhanca_.por_lado(regras().raio);
}

// --- coming and going

bool MundoServidor::no_mapa(double x, double y) const { return !mapa_.pronto() || mapa_.dentro(x, y); }

// A stored position needs both coordinates valid, else he begins at the tile `nascer`, turned into
// pixels. The map is not read from it: `Posicao` starts out as the open world, so that is where he
// enters.
void MundoServidor::entrar(const Conexao::Ref& cx, const Valor& pos, const Valor& nascer) {
    Posicao p;
    if (numero_do_mundo(pos["x"]) && numero_do_mundo(pos["y"]))
        p.x = pos["x"].real(), p.y = pos["y"].real();
    else
        p.x = nascer[0].real() * TILE, p.y = nascer[1].real() * TILE;
    cx->estado<PosicaoSalva>().mundo = {p.x, p.y};
    // With an empty `vendo`, whoever is in sight counts as new in the next step, and the player
    // gets their cards.
    cx->estado<Olhar>() = {};
    // Must stand before the next line, which moves `p` away.
    Seguranca::por_em(*cx, p, laco().agora());
    por_em(cx, std::move(p));
}

void MundoServidor::sair(const Conexao::Ref& cx) {
    // Those near hear of it now; whoever has gone far since the last step, in the next one.
    const auto perto = a_vista(cx);
    // From here on `a_vista` would find nobody for him, which is why the neighbours were gathered
    // first.
    cx->estado<Presenca>().pos.reset();
    vizinhanca_.tirar(cx);
    const Valor quem = dic({{"id", jid(*cx)}});
    for (const Conexao::Ref& outro : perto) {
        auto* olhar = outro->estado_ou_nada<Olhar>();
        // Only those who had him in `vendo` are told. Taking him out of it also keeps the next
        // step from reporting the same departure twice.
        if (olhar && std::erase(olhar->vendo, cx->pers_id())) rede_.avisar(outro, "jog-", quem);
    }
}

// Square and position change together, or searches through the grid would miss him. The square is
// worked out before `pos` is moved. Nothing is checked here; that is up to the callers.
void MundoServidor::por_em(const Conexao::Ref& cx, Posicao pos) {
    vizinhanca_.por(cx, vizinhanca_.quadra_de(pos.mapa, pos.x, pos.y));
    cx->estado<Presenca>().pos = std::move(pos);
}

// There he will stand when he comes back.
void MundoServidor::lembrar(const Conexao::Ref& cx, const Posicao& pos) {
    // Inside a house or dungeon, or off the map, the last place in the open world stays
    // remembered.
    if (!pos.no_mundo() || !no_mapa(pos.x, pos.y)) return;
    auto& salva = cx->estado<PosicaoSalva>();
    salva.mundo = {pos.x, pos.y}, salva.olha = pos.dir;
}

// Replaces the whole position without the checks that a reported step goes through, so a ship or
// vehicle stays only if `la` names it. `Seguranca` and `lembrar` need `la` before it is moved into
// `por_em`. Does nothing for someone who is not in the world.
void MundoServidor::levar(const Conexao::Ref& cx, Posicao la) {
    if (!cx->estado<Presenca>().pos) return;
    Seguranca::levar(*cx, la, laco().agora());
    lembrar(cx, la);
    por_em(cx, std::move(la));
    if (ao_mover) ao_mover(cx);
}

// --- who sees whom

bool MundoServidor::perto(const Conexao& a, const Conexao& b) {
    const auto *pa = a.estado_ou_nada<Presenca>(), *pb = b.estado_ou_nada<Presenca>();
    // Nobody is near himself, nor near someone without a position.
    if (&a == &b || !pa || !pb || !pa->pos || !pb->pos) return false;
    return alcanca(regras().raio, pa->pos->x - pb->pos->x, pa->pos->y - pb->pos->y) &&
           pa->pos->mapa == pb->pos->mapa;
}

std::vector<Conexao::Ref> MundoServidor::a_vista(const Conexao::Ref& cx) const {
    const auto* p = cx->estado_ou_nada<Presenca>();
    if (!p || !p->pos) return {};
    auto r = em_volta(p->pos->mapa, p->pos->x, p->pos->y, regras().raio);
    std::erase(r, cx);
    return r;
}

// The grid supplies candidates by square; the exact distance and the map are then checked against
// each one's present position.
std::vector<Conexao::Ref> MundoServidor::em_volta(const std::string& mapa, double x, double y,
                                                  double px) const {
    auto r = vizinhanca_.em_volta(mapa, x, y, px);
    std::erase_if(r, [&](const Conexao::Ref& cx) { return !perto_de(cx, mapa, x, y, px); });
    return r;
}

bool MundoServidor::perto_de(const Conexao::Ref& cx, const std::string& mapa, double x, double y, double px) {
    const auto* p = cx->estado_ou_nada<Presenca>();
    return p && p->pos && alcanca(px, p->pos->x - x, p->pos->y - y) && p->pos->mapa == mapa;
}

// Goes through everyone present, so it costs more than `em_volta` the more players there are.
std::vector<Conexao::Ref> MundoServidor::todos_em(const std::string& mapa) const {
    std::vector<Conexao::Ref> r;
    for (const Conexao::Ref& cx : presentes_.todos())
        if (const auto* p = cx->estado_ou_nada<Presenca>(); p && p->pos && p->pos->mapa == mapa)
            r.push_back(cx);
    return r;
}

// While `mesmo_grupo` is not set, only an admin sees who hides.
bool MundoServidor::ve_invisivel(const Conexao::Ref& a, const Conexao::Ref& b) const {
    return a->admin() || (mesmo_grupo && mesmo_grupo(a, b));
}

// Thousands look about, ten times a second. So the world is photographed, all look at the picture side by
// side, and then each is told what he saw.
void MundoServidor::tick() {
    const double agora = JS::agora(), raio = regras().raio;
    // Comes before the photograph, since `fotografar` works out squares by this width.
    if (vizinhanca_.lado() != raio) vizinhanca_.por_lado(raio);

    const auto& todos = presentes_.todos();
    // Each task gets its own slot to write to, so the tasks need no lock on the list.
    foto_.resize(todos.size());
    laco().lado_a_lado(todos.size(), [&](size_t i) { foto_[i] = fotografar(todos[i], agora); });
    // Those without a position left an empty slot, marked by a null `cx`.
    std::erase_if(foto_, [](const Vulto& v) { return !v.cx; });
    // `ver` looks up neighbours by square in this list and relies on the order.
    std::ranges::sort(foto_, {}, &Vulto::quadra);
    // The grid is shared, so it is changed here, one at a time, and not in the parallel part. It
    // must be right before `a_vista` is asked below.
    for (const Vulto& v : foto_)
        if (v.mudou) vizinhanca_.por(*v.cx, v.quadra);

    // Pairs of seer and hidden one, rebuilt in each step. They are gathered before the parallel
    // part, which then only reads the set and never calls `mesmo_grupo`.
    descobertos_.clear();
    for (const Vulto& v : foto_) {
        if (!v.oculto) continue;
        for (const Conexao::Ref& outro : a_vista(*v.cx))
            if (ve_invisivel(outro, *v.cx)) descobertos_.emplace(outro->pers_id(), v.id);
    }

    // Each task writes to its own player's `Olhar` and reads the others' `entrada`, which were
    // finished in the photograph.
    laco().lado_a_lado(foto_.size(), [&](size_t i) { ver(foto_[i], raio); });
    // Who comes up to a group comes into view of all of them at once: his card is written once.
    std::map<int64_t, std::vector<Conexao::Ref>> chegam;
    for (const Vulto& v : foto_)
        for (const int64_t id : v.olhar->novos) chegam[id].push_back(*v.cx);
    // Cards are handed over before this step's "vis", so that a game knows who "p7" is when the
    // entry for it arrives. If three players see him come, one card is built and goes to the
    // three.
    for (const auto& [id, quem] : chegam) rede_.avisar(quem, "jog+", pub(presentes_.do_personagem(id)));
    std::vector<PortaWeb::Recado> avisos;
    for (const Vulto& v : foto_) {
        contar(v);
        // Who sees nobody gets no list; that the last one left he has already learnt from the
        // "jog-" in `contar`.
        if (!v.olhar->vendo.empty()) avisos.push_back({v.linha, v.olhar->vis});
    }
    rede_.avisar_escritos(avisos);
}

// Runs side by side with others, so it writes only to this connection's own `Olhar` and leaves a
// change of square as the mark `mudou`. The result holds pointers into the connection's state and
// is meant for the current step alone.
MundoServidor::Vulto MundoServidor::fotografar(const Conexao::Ref& cx, double agora) const {
    const auto& p = cx->estado<Presenca>();
    if (!p.pos) return {};
    auto& o = cx->estado<Olhar>();
    escrever_entrada(o.entrada, jid(*cx), p);
    const auto quadra = vizinhanca_.quadra_de(p.pos->mapa, p.pos->x, p.pos->y);
    return {.cx = &cx,
            .olhar = &o,
            .id = cx->pers_id(),
            .linha = cx->id,
            .quadra = quadra,
            .mudou = !Vizinhanca::esta_em(cx, quadra),
            .mapa = &p.pos->mapa,
            .x = p.pos->x,
            .y = p.pos->y,
            .oculto = p.furtivo_ate > agora};
}

// Builds the list of ids and the text of the message in a single pass, then derives arrivals and
// departures from the list.
void MundoServidor::ver(const Vulto& eu, double raio) const {
    std::vector<int64_t>& vejo = eu.olhar->vejo;
    std::string& vis = eu.olhar->vis;
    vejo.clear();
    vis = R"(["vis",{"j":[)";
    Vizinhanca::cada_em_volta(foto_, eu.quadra, [&](const Vulto& v) {
        // The map must match too: the same x and y exist in each dungeon and house.
        if (v.id == eu.id || !alcanca(raio, v.x - eu.x, v.y - eu.y) || *v.mapa != *eu.mapa) return;
        if (v.oculto && !descobertos_.contains({eu.id, v.id})) return;
        if (!vejo.empty()) vis += ',';
        vis += v.olhar->entrada;
        vejo.push_back(v.id);
    });
    vis += "]}]";
    // `set_difference` below and the binary search in `anunciar` need ascending ids.
    std::ranges::sort(vejo);
    auto &vendo = eu.olhar->vendo, &novos = eu.olhar->novos, &idos = eu.olhar->idos;
    novos.clear(), idos.clear();
    // If he saw 3 and 7 and now sees 7 and 9, `novos` becomes 9 and `idos` becomes 3.
    std::ranges::set_difference(vejo, vendo, std::back_inserter(novos));
    std::ranges::set_difference(vendo, vejo, std::back_inserter(idos));
    // The new list becomes `vendo`; the old one goes to `vejo`, whose memory serves again in the
    // next step.
    std::swap(vendo, vejo);
}

// The name is put together from the id, because whoever went out of view may have no connection
// left to ask `jid` about.
void MundoServidor::contar(const Vulto& eu) {
    for (const int64_t id : eu.olhar->idos)
        rede_.avisar(*eu.cx, "jog-", dic({{"id", "p" + std::to_string(id)}}));
}

// --- what players' games report

void MundoServidor::posicao(const Conexao::Ref& cx, const Valor& m) {
    const auto& atual = cx->estado<Presenca>().pos;
    if (!atual) return;
    // Whoever is carried stands where his carrier takes him, and what his own game reports is
    // ignored. `ao_mover` is not called on this way.
    if (a_bordo)
        if (auto levado = a_bordo(cx)) {
            Seguranca::por_em(*cx, *levado, laco().agora());
            lembrar(cx, *levado);
            return por_em(cx, std::move(*levado));
        }
    auto pos = ler_posicao(m);
    // An unreadable report is dropped without a word. So is one from a game that does not yet know
    // where the server put its hero, unless he is an admin.
    if (!pos || (!cx->admin() && Seguranca::ainda_nao_sabe(*cx, *pos, laco().agora()))) return;
    if (const auto* vida = cx->estado_ou_nada<EstadoVida>(); vida && vida->morto) {
        Posicao caido = *atual;  // he lies where he fell
        caido.anim = pos->anim, caido.dir = pos->dir;
        return por_em(cx, std::move(caido));
    }
    // Asked only when the map changes, so staying inside needs no new permission.
    if (pos->mapa != atual->mapa && !pode_entrar(cx, pos->mapa)) return;

    // Before the check of the step, which allows another speed to those who ride or sail.
    montar(cx, m, *pos);
    if (!cx->admin() && !passo_possivel(cx, *pos)) return;
    // Between two maps the coordinates have no common origin, so such a step wears nothing.
    if (!pos->veic.empty() && atual->mapa == pos->mapa) gastar_veiculo(cx->ch, pos->distancia(*atual));
    // `atual` is still the old position here, so this fires once, on the change from no ship to a
    // ship.
    if (atual->barco.nulo() && !pos->barco.nulo() && ao_embarcar) ao_embarcar(cx);
    // Must run before `por_em`, because it measures the stroke from the position held so far.
    if (pos->no_mundo() && !cx->admin()) conferir_agua(cx, *pos);
    if (!cx->estado<Presenca>().pos) return;  // a drowning may have taken it out of the world

    lembrar(cx, *pos);
    por_em(cx, std::move(*pos));
    if (ao_mover) ao_mover(cx);
}

// Without `barrado` any map is open. `recusado` keeps the name of the refused map, so ten reports
// from the same dungeon count as one violation, until he is let in somewhere or refused at another
// map.
bool MundoServidor::pode_entrar(const Conexao::Ref& cx, const std::string& mapa) {
    std::string& recusado = cx->estado<Olhar>().recusado;
    const char* motivo = barrado ? barrado(cx, mapa) : nullptr;
    if (!motivo) {
        recusado.clear();
        return true;
    }
    // Its game goes on reporting from in there, ten times a second.
    if (std::exchange(recusado, mapa) != mapa)
        seg_.violou(cx, {"masmorra", "entrou em " + mapa + " " + motivo});
    return false;
}

// The map knows nothing of woods that were cleared for farms, nor of trees that are cut. Whoever cuts his way in
// walks between them as well.
bool MundoServidor::barra(double x, double y) const {
    // Clearings are measured in tiles, so the point is divided by TILE before it is compared with
    // them.
    const auto dentro = [tile = Vec2(x, y) / TILE](const Ret& r) { return r.contem(tile); };
    return mapa_.bloqueado(x, y) && !mapa_.isolado(x, y) && !(aberto && aberto(x, y)) &&
           std::ranges::none_of(RegrasObras::clareiras(), dentro);
}

// Over a river or a wall, in one step: skills can, but not with a parcel in his arms. What he could as well have
// walked around is no obstacle.
bool MundoServidor::pulou(const Conexao::Ref& cx, const Posicao& pos) {
    // Two places are used: `antes` tells whether a ship had him, since stepping ashore is no leap,
    // while the distance runs from `ult`, the last place that `Seguranca` holds.
    const Posicao& antes = *cx->estado<Presenca>().pos;
    const auto& ult = cx->estado<Seguranca::Movimento>().ult;
    if (!ult || ult->mapa != pos.mapa || !pos.no_mundo() || !antes.barco.nulo() || !antes.bordo.empty())
        return false;
    // A short step is never a leap. For a longer one the straight line is tried first, and the
    // search for a way round runs only if that is blocked. Over ten tiles the search gets a limit
    // of 16, ten plus DESVIO_TILES.
    const double d = pos.distancia(*ult);
    const auto pode = [&](double x, double y) { return !barra(x, y) && !mapa_.agua_aberta(x, y); };
    return d > BRACADA_PX && !a_pe::em_linha(*ult, pos, 0, pode) &&
           !a_pe::caminho(*ult, pos, TILE, 0, static_cast<int>(d / TILE) + DESVIO_TILES, pode);
}

// Could he come so far since his last report? If not, he stays, and his game hears where he stands.
bool MundoServidor::passo_possivel(const Conexao::Ref& cx, const Posicao& pos) {
    const Monotonico agora = laco().agora();
    const bool levado = !pos.veic.empty() || !pos.barco.nulo();
    // A leap may end in a wall: he stands there once he is out of it.
    if (pos.no_mundo() && !levado && mapa_.dentro(pos.x, pos.y) && barra(pos.x, pos.y) &&
        !mapa_.agua_aberta(pos.x, pos.y))
        return false;
    // The speed of the carrier is asked for only when something carries him, and `pulou`, with its
    // search for a way, runs only for someone on his own feet with a load.
    const auto v = Seguranca::conferir_pos(*cx, pos, agora, levado && rapidez ? rapidez(cx, pos) : 0,
                                           !levado && Seguranca::carrega(*cx) && pulou(cx, pos));
    if (v && !v->calada) seg_.violou(cx, *v);
    // With `fica` the violation may be recorded and the step still stands.
    if (!v || v->fica) return true;
    const auto& fica = *cx->estado<Seguranca::Movimento>().ult;
    if (!v->calada) rede_.avisar(cx, "pos:fica", dic({{"mapa", fica.mapa}, {"x", fica.x}, {"y", fica.y}}));
    // On the same map nothing needs storing, as the refused step never reached `por_em`.
    Posicao& atual = *cx->estado<Presenca>().pos;
    if (atual.mapa != fica.mapa) {  // he came out of a house: at its door
        Posicao porta = atual;
        porta.mapa = fica.mapa, porta.x = fica.x, porta.y = fica.y;
        por_em(cx, std::move(porta));
    }
    return false;
}

// What the hero rides or sails: his game only claims it.
void MundoServidor::montar(const Conexao::Ref& cx, const Valor& m, Posicao& pos) {
    // What counts is the answer of `veic_ok` and `barco_ok`, not the claim. While one of them is
    // not set, the claim is passed over and he is on foot.
    const Valor &veic = m["veic"], &barco = m["barco"];
    if (veic.eh_texto() && veic_ok) pos.veic = veic_ok(cx, veic.texto());
    if (JS::v(barco) && barco_ok) pos.barco = barco_ok(cx, barco, pos);
}

void MundoServidor::conferir_agua(const Conexao::Ref& cx, const Posicao& pos) {
    int& afogando = cx->estado<Olhar>().afogando;
    // Both his point and one a little higher must be open water, so the edge of a shore does not
    // count. A ship, or a moment's rescue, starts the count anew.
    if (!pos.barco.nulo() || !mapa_.agua_aberta(pos.x, pos.y) ||
        !mapa_.agua_aberta(pos.x, pos.y - ACIMA_DOS_PES) || (resgatado && resgatado(cx))) {
        afogando = 0;
        return;
    }
    const Posicao& antes = *cx->estado<Presenca>().pos;
    // Reports in water add 1 each, so the third drowns him: 1, 2, 3. A single step over 64 pixels
    // adds 3 and does so at once.
    afogando += pos.distancia(antes) > BRACADA_PX ? RELATOS_ATE_AFOGAR : 1;
    if (afogando < RELATOS_ATE_AFOGAR) return;
    // Cleared before the call, so that the next drowning again needs the full count.
    afogando = 0;
    if (ao_afogar) ao_afogar(cx);
}

void MundoServidor::aparencia(const Conexao::Ref& cx, const Valor& m) {
    auto& p = cx->estado<Presenca>();
    if (!p.pos) return;
    // Whoever sees him knows the figure of his class; else it is what he wears.
    const Valor &posta = cx->ch["equipment"]["skin"], &skin = posta.eh_dic() ? posta["id"] : posta;
    // The figure comes from the equipment that the server holds, not from the message.
    p.skin = RegrasItens::def(skin.vista())["skin"]["char"].texto();
    // Brackets go along with control characters, and the length is cut last.
    p.titulo = limpo(sem(m["titulo"].vista(), [](char c) { return de_controle(c) || c == '[' || c == ']'; }),
                     regras().titulo_max);
    // Compared in its cleaned form; a title he has not earned is left off the card.
    if (!RegrasMissoes::ganhou_titulo(cx->ch, p.titulo)) p.titulo.clear();
    const Valor como = pub(cx);
    // Games may send their looks again and again; others hear of it only when the card differs
    // from the last one.
    if (std::exchange(cx->estado<Olhar>().dito, como) != como) anunciar(cx);
}

// --- what players tell each other

void MundoServidor::chat(const Conexao::Ref& cx, const Valor& m,
                         const std::function<bool(const Conexao::Ref&)>& aceita) {
    if (!cx->estado<Presenca>().pos) return;
    const std::string fala = limpo(sem(JS::texto(m["texto"]), de_controle), regras().chat_max);
    // The empty text is tested first, so it does not use up the allowance per second.
    if (fala.empty() || !Seguranca::janela(cx, "chat", regras().chat_por_segundo, SEGUNDO_MS)) return;
    auto ouvintes = a_vista(cx);
    if (aceita) std::erase_if(ouvintes, [&](const Conexao::Ref& outro) { return !aceita(outro); });
    // Added after the filter, so the speaker hears himself whatever `aceita` says.
    ouvintes.push_back(cx);
    rede_.avisar(ouvintes, "chat", dic({{"de", jid(*cx)}, {"nome", cx->pers->nome}, {"texto", fala}}));
}

// Those named, at any distance on the same map.
std::vector<Conexao::Ref> MundoServidor::alvos_de(const Conexao::Ref& cx, const Valor& alvos) const {
    std::vector<Conexao::Ref> r;
    // Needs a position; `repassar` has checked it.
    const std::string& mapa = cx->estado<Presenca>().pos->mapa;
    const auto nomes = alvos.elementos();
    // The limit counts names, not hits: of 25, the last five are ignored even if earlier ones were
    // unknown or repeated.
    for (const Valor& alvo : nomes.first(std::min(nomes.size(), ALVOS_MAX))) {
        const auto outro = presentes_.do_jid(alvo.vista());
        if (!outro || outro == cx || std::find(r.begin(), r.end(), outro) != r.end()) continue;
        const auto& pos = outro->estado<Presenca>().pos;
        if (pos && pos->mapa == mapa) r.push_back(outro);
    }
    return r;
}

void MundoServidor::repassar(const Conexao::Ref& cx, const Valor& m) {
    const auto& pos = cx->estado<Presenca>().pos;
    const std::string tipo = JS::texto(m["tipo"]);
    const auto& tipos = ajustes<Repasse>("servidor", "repassar").tipos;
    // Only kinds listed in the settings go on to others.
    if (!pos || std::find(tipos.begin(), tipos.end(), tipo) == tipos.end()) return;
    // Stands before the size check, so a message that is too long also uses up the allowance.
    if (!Seguranca::janela(cx, "rede", regras().repasse_por_segundo, SEGUNDO_MS)) return;
    const Valor dados = m["dados"].eh_dic() ? m["dados"] : dic();
    // Measures what was really sent, even where `dados` became an empty dictionary.
    if (texto::tamanho(escrever_json(m["dados"])) > regras().repasse_max) return;
    // Must run before `alvos` is read, since it may take names out of it.
    if (conferir_repasse && !conferir_repasse(cx, tipo, dados)) return;

    // Named receivers may be anywhere on the map; without a list it goes to those in sight. The
    // sender gets no copy either way.
    const auto quem = dados["alvos"].eh_lista() ? alvos_de(cx, dados["alvos"]) : a_vista(cx);
    rede_.avisar(quem, "rede", dic({{"tipo", tipo}, {"de", jid(*cx)}, {"dados", dados}}));
}

// The level in the character's sheet goes before the one kept in `pers`.
Valor MundoServidor::pub(const Conexao::Ref& cx) const {
    const auto& p = cx->estado<Presenca>();
    const Valor r = dic({{"id", jid(*cx)},
                         {"nome", cx->pers->nome},
                         {"classe", cx->pers->classe},
                         {"nivel", JS::ou(cx->ch["level"], cx->pers->nivel)},
                         {"skin", texto::ou_nulo(p.skin)},
                         {"guilda", texto::ou_nulo(p.guilda)},
                         {"gn", texto::ou_nulo(p.guilda_nome)},
                         {"gc", texto::ou_nulo(p.guilda_cor)},
                         {"titulo", texto::ou_nulo(p.titulo)},
                         {"faccao", texto::ou_nulo(cx->pers->faccao)},
                         {"cor", p.cor}});
    if (terceira_pub) r.fundir(terceira_pub(cx));
    return r;
}

// Goes by what each player was last shown, not by distance, so somebody from whom he hides gets no
// card. The card is built only if there is someone to read it.
void MundoServidor::anunciar(const Conexao::Ref& cx) {
    std::vector<Conexao::Ref> quem;
    for (const Conexao::Ref& outro : presentes_.todos()) {
        const auto& vendo = outro->estado<Olhar>().vendo;
        if (std::binary_search(vendo.begin(), vendo.end(), cx->pers_id())) quem.push_back(outro);
    }
    if (!quem.empty()) rede_.avisar(quem, "jog+", pub(cx));
}
