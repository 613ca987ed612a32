/*
 * Keeps this client's mirror of the server's monsters. Messages create, change and remove them,
 * while the hero's own hits count here at once, are queued in lotes_ and are later squared with
 * the server's answers. A kill is therefore provisional: matar makes the monster fall, and then
 * either mortes confirms it through morrer or levantar sets it up again. Each frame ao_quadro
 * chooses the places, moves and shows the figures, and last lets lotes_ send. por_id_ finds those
 * known to the server, mobs holds all that are shown.
 */
#include "cliente/jogo/monstros/monstros_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/combate/na_luta.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/monstros/investida.h"
#include "cliente/jogo/monstros/marcas_do_mob.h"
#include "cliente/jogo/monstros/roda.h"
#include "cliente/jogo/monstros/saque.h"
#include "cliente/jogo/monstros/tiro_de_monstro.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double CHEGAR_MS = 220, ATRASADO_MS = 600;  // its place is told each 200 ms
constexpr double SEGUIR_MS = 110, SALTO_PX = 6 * TILE, PERTO_PX = 7 * TILE;
constexpr double SO_MEUS_GOLPES_MS = 800, ESPERA_MORTE_MS = 5000, REVIVER_MS = 6000, PEDIR_MS = 3000;
constexpr double CORPO_S = 1.2, DEPOIS_DO_EMPURRAO_MS = 350;
constexpr double ANTES_DA_AGUA = 4;
constexpr double CORPO_A_CORPO = 56, AFASTA_PX = 22, ALCANCE_PX = 1000;

// A setting of monstrosServidor, or `padrao` where there is none.
double regra(const char* k, double padrao) {
    return dados().obter("game")["monstrosServidor"][k].real(padrao);
}

// The local name and look of an animal depend on the land where it lives.
struct Resolvido {
    Valor t;
    bool elite = false;
    std::string visual, regiao;
};
// Empty when the type is unknown, and then novo makes no monster.
std::optional<Resolvido> resolver(const Valor& d, Mundo& mundo, Vec2 onde) {
    const Valor tipo = RegrasCombate::tipo(d);
    if (!tipo.eh_dic()) return {};
    Resolvido r{tipo["t"], JS::v(tipo["elite"]), {}, tipo["rid"].texto()};
    if (d["f"].eh_texto()) {
        const auto v = RegrasCombate::fauna_visual(dados().obter("animals")["wild"][d["f"].vista()], r.regiao,
                                                   mundo.mapa.pack_em(onde.x, onde.y));
        r.visual = v.sprite.empty() ? d["f"].texto() : v.sprite;
        // Cloned first, because por writes through to the shared value: the animal's local name
        // would otherwise end up in the template that was handed out.
        r.t = r.t.clonar(), r.t.por("fauna", d["f"]);  // which animal, whatever its name is here
        if (!v.nome.empty()) r.t.por("name", v.nome);
    }
    return r;
}

}  // namespace

// What the mirror alone keeps of a monster.
struct MonstrosCliente::Espelho {
    Ref<MarcasDoMob> marcas;
    Ref<AnelDeAlvo> anel;
    std::string dir = "down";  // as the server says
    Vec2 lugar;                // where it is shown, or on its way to
    Vec2 indo;                 // the place for which its pace was reckoned
    double passo = 0;          // px a ms
    Vec2 afastado;             // a large one is drawn farther off, or the hero would vanish behind it
    double morto_em = 0;       // killed by the hero, here
    // How long it has stood still, and its smoothed speed in px a second; mover chooses the
    // pictures by them.
    double parado_ms = 0, vel = 0;
    bool andando = false, correndo = false, na_roda = false;
};

MonstrosCliente::Espelho& MonstrosCliente::de(const Alvo& m) { return m->lembrar<Espelho>(); }

MonstrosCliente::MonstrosCliente(Jogo& jogo) : jogo_(jogo), lotes_(jogo) { nome = "Monstros"; }
MonstrosCliente::~MonstrosCliente() = default;

void MonstrosCliente::ao_entrar() {
    rede().aviso("mobs:v").ligar(vida(), [this](const Valor& m) { ver(m); });
    rede().aviso("mob:hp").ligar(vida(), [this](const Valor& m) { vida_real(m); });
    rede().aviso("mob:recusa").ligar(vida(), [this](const Valor& m) { recusa(m); });
    rede().aviso("mob:mortes").ligar(vida(), [this](const Valor& m) { mortes(m); });
    rede().aviso("mob:ataque").ligar(vida(), [this](const Valor& m) { ataque(m); });
    rede().aviso("mob:golpeIsca").ligar(vida(), [this](const Valor& m) { golpe_isca(m); });
    // Asked only after the listeners are tied, so that the answer finds them.
    pedir_tudo();
}

void MonstrosCliente::pedir_tudo() {
    // ver looks at this time before it asks again; the other callers ask without a limit.
    pedido_em_ = JS::agora();
    rede().mandar("mob:eu", dic({{"reset", 1}}));
}

// Finds the dead too, as long as remover has not taken them out. Callers that need a living one
// must test the Alvo itself, the others existe().
Alvo MonstrosCliente::do_id(std::string_view sid) const {
    const auto m = por_id_.find(sid);
    return m == por_id_.end() ? Alvo() : m->second;
}

// --- one comes into view ---

Alvo MonstrosCliente::criar(const Valor& modelo, Vec2 onde, bool elite, std::string_view visual,
                            std::string_view regiao) {
    // A monster made here belongs to this client alone until conhecer gives it an id and `srv`;
    // without `srv` its hits are not reported and matar kills it at once.
    const auto m = std::make_shared<Mob>();
    m->t = RegrasCombate::efetivo(modelo);
    m->elite = elite, m->regiao = regiao;
    const LookDeMonstro look = visual.empty()
                                   ? desenho(m->t, regiao)
                                   : LookDeMonstro{std::string(visual), {}, JS::ou(m->t["scale"], 1.0)};

    m->grande = JS::ou(Ator::dados_de(look.id)["frame"], 32.0) > 64;
    const double E = elite ? dados().obter("game")["elite"]["tamanho"].real(2) : 1;
    // The body grows with the root of the size, so its area keeps step with it: an elite of size 2
    // gets 20 by 14 instead of 14 by 10, though its figure is drawn twice as large.
    m->bw = JS::round((m->grande ? 22 : 14) * std::sqrt(E)), m->bh = JS::round(10 * std::sqrt(E));
    m->max_hp = m->hp = m->hp_srv = m->t["hp"].real(1);
    m->pos = m->alvo_pos = onde;
    auto& a = jogo_.cena().objetos->criar<Ator>(look.id, 2 * E * look.scale);
    if (elite)
        a.tinta = "#ffd27a";
    else if (look.tint.eh_texto())
        a.tinta = Cor::de(look.tint.vista());
    else if (look.tint.eh_numero())
        a.tinta = Cor::rgb(look.tint.inteiro());
    // The figure stands on the lower edge of the body, half of `bh` below `pos`; mostrar reckons
    // the same way.
    a.posicao = onde + Vec2(0, m->bh / 2);
    a.tocar("idle");
    m->a = a;
    Alvo alvo(m);
    auto& e = de(alvo);
    e.marcas = jogo_.cena().nomes->criar<MarcasDoMob>(*m);
    e.marcas->visivel = false;
    mobs.push_back(alvo);
    return alvo;
}

void MonstrosCliente::conhecer(const Alvo& m, std::string sid, Valor srv) {
    m->sid = std::move(sid), m->srv = std::move(srv);
    por_id_[m->sid] = m;
}

void MonstrosCliente::novo(const Valor& n) {
    const Vec2 onde = ponto_de(n);
    const std::string id = n["id"].texto();
    // A full answer may name monsters that are already here; they keep their record and what the
    // modules remember in it.
    if (por_id_.contains(id)) return;
    const auto r = resolver(n["d"], *jogo_.mundo, onde);
    if (!r) return;
    const Alvo m = criar(r->t, onde, r->elite, r->visual, r->regiao);
    conhecer(m, id, dic({{"sv", 1}}));
    m->max_hp = n["max"].real(1), m->hp = m->hp_srv = n["hp"].real();
    m->st = n["st"].vista().empty() ? 'i' : n["st"].vista()[0];
    de(m).dir = m->a->dir = n["dir"].texto("down");
    // It was dead before it was seen, so it lies there without sound or a count in the bestiary.
    if (m->st == 'x') return morrer(m, false);
    if (!JS::v(n["ch"])) return;
    // It was called here: everybody is to see it.
    Ator& a = *m->a;
    const Vec2 cheia = a.escala;
    // The full scale is read before this, as the growth has to end there.
    a.escala = cheia / 10;
    transicao(a).ate(a.escala, cheia, 0.45, curva::volta_sai);
    jogo_.camera->tremer(250, 0.006);
    const std::string quem = m->t["name"].texto();
    jogo_.dizer("⚠ " + quem + " apareceu!");
    TextoFlutuante::mostrar(*jogo_.cena().nomes, onde - Vec2(0, 90), "♛ " + quem + "!", "#ffd24a");
}

// --- what the server shows ---

void MonstrosCliente::ver(const Valor& m) {
    if (m["mapa"].eh_texto() && m["mapa"].vista() != jogo_.cena().mapa) return;
    // New ones come first, so that a line about them in the same message finds its monster.
    for (const Valor& n : m["n"].elementos()) novo(n);
    bool estranho = false;
    for (const Valor& l : m["l"].elementos()) {
        const auto ele = por_id_.find(l[0].vista());
        if (ele == por_id_.end())
            estranho = true;
        else
            mudou(ele->second, l);
    }
    // existe() and not the plain test, since a dead one has to go as well. Its body lies for
    // another CORPO_S, a living one vanishes at once.
    for (const Valor& id : m["s"].elementos())
        if (const Alvo ele = do_id(id.vista()); ele.existe()) remover(ele, ele->dead ? CORPO_S : 0);
    for (const Valor& id : m["dc"].elementos()) {
        const Alvo ele = do_id(id.vista());
        if (!ele || !jogo_.furtividade->escondido()) continue;
        // The mark of having been discovered lasts just as long as the hiding would have.
        ele->estados.por(Estado::Descoberto, jogo_.furtividade->ate() - JS::agora());
        TextoFlutuante::mostrar(*jogo_.cena().nomes, ele->cabeca() - Vec2(0, 22), "Descobriu você",
                                "#ff6b5a");
    }
    // A line about an unknown id means that this mirror has gaps. Everything is asked for again,
    // but from here at most once in PEDIR_MS.
    if (estranho && JS::agora() - pedido_em_ > PEDIR_MS) pedir_tudo();
}

// [id, x, y, hp, state, facing, attacked]
void MonstrosCliente::mudou(const Alvo& m, const Valor& l) {
    const double agora = JS::agora(), hp = l[3].real();
    auto& e = de(m);
    m->alvo_pos = {l[1].real(), l[2].real()};
    m->st = l[4].vista().empty() ? 'i' : l[4].vista()[0];
    e.dir = l[5].texto("down");
    if (m->st == 'x') return morrer(m, false);
    if (m->dead) {
        // After a kill by the hero, lines that still call it alive are ignored for a while. One
        // that died otherwise has no such time of its own and rises with the next living line,
        // unless he had killed it shortly before.
        if (agora - e.morto_em <= regra("reviverMs", REVIVER_MS)) return;
        m->dead = false;
        m->a->tocar("idle", true);
    }
    // Must be stored before levantar runs, which takes the life from it.
    m->hp_srv = hp;
    if (m->aguardando_morte > 0) {
        if (hp > 0 && agora - m->aguardando_morte > regra("esperaMorteMs", ESPERA_MORTE_MS)) levantar(m);
        // While the death is unconfirmed, the place is followed but neither life nor attack.
        if (m->aguardando_morte > 0) return;
    }
    // Its life rises only when his own hits are through.
    if (hp < m->hp || agora - m->ferido_em > SO_MEUS_GOLPES_MS) m->hp = hp;
    if (!JS::v(l[6]) || !m->a || m->a->tocando("attack")) return;
    // One that shoots only plays its pictures; the others lunge where the server says they face,
    // as the line names no victim.
    if (JS::v(m->t["proj"])) return m->a->tocar("attack", true);
    investir(m, seta_de(e.dir));
}

void MonstrosCliente::vida_real(const Valor& m) {
    const int64_t lote = m["k"].inteiro();
    for (const Valor& par : m["l"].elementos()) {
        const std::string_view id = par[0].vista();
        // Called before the monster is looked up, so that answered batches are cleared even for
        // one that is gone.
        const double resta = lotes_.por_contar(id, lote);
        const Alvo ele = do_id(id);
        if (!ele) continue;
        ele->hp_srv = par[1].real();
        const double hp = JS::round(ele->hp_srv - resta);
        // The hits still on their way would finish it, so nothing is decided here; a later answer
        // does that.
        if (hp <= 0) continue;
        // It has life left after all his hits, so the fall was premature. levantar sets `hp` to
        // the server's value, and only then does the next line put in the one without the
        // unanswered hits.
        if (ele->aguardando_morte > 0) levantar(ele);
        ele->hp = hp;
    }
}

void MonstrosCliente::recusa(const Valor& m) {
    for (const Valor& texto : m["l"].elementos()) {
        const std::string_view t = texto.vista();
        // The id is what stands before the colon, or the whole text when there is none.
        const Alvo ele = do_id(t.substr(0, t.find(':')));
        if (!ele || ele->hp_srv <= 0) continue;
        if (ele->aguardando_morte > 0) levantar(ele);
        // The refused hit was already taken off here; the life goes back up to what the server
        // told last, but is not lowered.
        ele->hp = std::max(ele->hp, ele->hp_srv);
    }
}

void MonstrosCliente::mortes(const Valor& m) {
    // The server has put the loot into its copy of the bag: the same goes into ours. Where there was none, the
    // version is that of another change, a potion perhaps, whose answer is still on its way.
    const auto deixou = [](const Valor& morte) {
        return !morte["itens"].vazio() || morte["bronze"].real() > 0;
    };
    if (std::ranges::any_of(m["l"].elementos(), deixou))
        jogo_.net->espelhar(m["versao"], [&](const Valor& ch) {
            bool coube = true;
            // The call stands before `coube`, or the first loot without room would keep all the
            // later ones from being stored.
            for (const Valor& morte : m["l"].elementos()) coube = guardar_saque(ch, morte) && coube;
            return coube;
        });
    for (const Valor& morte : m["l"].elementos()) {
        const Alvo ele = do_id(morte["id"].vista());
        // For one already dead, morrer does nothing. Everything below runs even if the monster is
        // unknown here, so listeners must be ready for an empty Alvo.
        if (ele.existe()) morrer(ele, true);
        mostrar_saque(jogo_, ele, morte);
        jogo_.evento("matar", morte);
        for (NaLuta* quem : jogo_.na_luta) quem->morreu_monstro(ele, morte);
        matou.emitir(ele, morte);
    }
    const auto cacador = [] { return RegrasOficios::nivel(estado().character, "caca"); };
    // Read before experiencia changes the character; from level 4 to 6 the hunter is told that he
    // rose by 2.
    const double era = cacador();
    jogo_.net->experiencia(m["nivel"], m["xp"], m["profs"]);
    if (const double e = cacador(); e > era && jogo_.coleta)
        jogo_.coleta->subiu(dic({{"id", "caca"}, {"nivel", e}, {"subiu", e - era}}));
}

// --- they strike ---

void MonstrosCliente::ataque(const Valor& m) {
    const Alvo ele = do_id(m["id"].vista());
    if (!ele || ele->aguardando_morte > 0 || jogo_.vida->morto || !ele->a) return;
    const Vec2 para = jogo_.jogador->centro() - ele->pos;
    const std::string_view como = m["k"].vista();
    double ate_bater = ATE_BATER_MS;
    // For an area or a shot, the time until the blow comes from TiroDeMonstro, and the crouch of
    // the lunge is stretched to match it.
    if (como == "s") ate_bater = TiroDeMonstro::marcar_area(jogo_, ele);
    if (como == "p") ate_bater = TiroDeMonstro::atirar(jogo_, ele);
    investir(ele, para, ate_bater);
    if (sorte()() < dados().obter("audio")["vozChance"].real(0.35)) som().voz(ele->t["familia"].vista());
}

void MonstrosCliente::golpe_isca(const Valor& m) {
    if (const Alvo ele = do_id(m["id"].vista()); ele && ele->a && !ele->a->tocando("attack"))
        ele->a->tocar("attack", true);
    // Told even when the monster is not known here or is already striking.
    for (NaLuta* quem : jogo_.na_luta) quem->golpe_isca(m);
}

// --- hurt, fallen, up again ---

void MonstrosCliente::tirar_vida(const Alvo& m, double quanto) {
    if (!m.existe()) return;
    // What burns or bleeds where he has left counts for nothing any more.
    const double alcance = dados().obter("servidor")["combate"]["distanciaMaxPx"].real(ALCANCE_PX);
    if (m->servidor() && m->pos.distancia(jogo_.jogador->centro()) > alcance) return;
    if (quanto > 0) som().efeito("hit");
    const double antes = m->hp;
    // One hit on a monster the server knows takes no more than the hero's greatest possible blow,
    // and that counts as at least 1.
    if (!m->srv.nulo())
        quanto = std::min(quanto, std::max(1.0, std::floor(jogo_.habilidades->maior_golpe())));
    m->hp -= quanto;
    if (m->dead || m->srv.nulo() || quanto <= 0 || antes <= 0) return;
    m->ferido_em = JS::agora();
    // Only what the life really lost is reported: a hit of 50 on 30 left goes out as 30. Reaching
    // 0 does not kill here; that is for matar.
    lotes_.golpe(*m, std::max(1.0, JS::round(antes - std::max(0.0, m->hp))));
}

void MonstrosCliente::matar(const Alvo& m) {
    if (!m || m->aguardando_morte > 0 || jogo_.chefe->morte_especial(m)) return;
    // Nobody else knows of this one, so its death needs no confirmation.
    if (m->srv.nulo()) return morrer(m, true);
    m->hp = 0;
    m->aguardando_morte = JS::agora();
    // Sends the fatal hit now, without waiting for the next batch; it has to be in the queue
    // already.
    lotes_.enviar_golpes();
    cair(m);
}

// Only the look of a death: `dead` stays as it is. matar and the later morrer both come through
// here, so pictures already running are not started again.
void MonstrosCliente::cair(const Alvo& m) {
    if (m->a && !m->a->tocando("death")) m->a->tocar("death", true);
    auto& e = de(m);
    if (e.marcas) e.marcas->visivel = false;
    if (e.anel) e.anel->visivel = false;
    if (selecionado == m) selecionado = {};
}

void MonstrosCliente::morrer(const Alvo& m, bool pelo_heroi) {
    // Keeps a death from being counted twice.
    if (!m) return;
    m->hp = 0, m->aguardando_morte = 0;
    cair(m);
    m->dead = true;
    if (!pelo_heroi) return;
    som().efeito("death");
    som().voz(m->t["familia"].vista(), true);
    de(m).morto_em = JS::agora();
    const Valor livro = estado().character.dic_em("bestiary");
    const std::string quem = m->t["name"].texto();
    // Counted under the name shown here, so an animal with different local names has an entry for
    // each.
    livro.por(quem, livro[quem].real() + 1);
}

void MonstrosCliente::levantar(const Alvo& m) {
    m->aguardando_morte = 0;
    // If the server's last word was 0, the life stays 0 and caido() remains true until a new line
    // brings some.
    if (m->hp_srv > 0) m->hp = m->hp_srv;
    if (m->a) m->a->tocar("idle", true);
}

void MonstrosCliente::remover(const Alvo& m, double espera_s) {
    if (!m.existe()) return;
    // The id is free at once, so the same one may come back as a new monster while the old body
    // still lies there.
    por_id_.erase(m->sid);
    // Holds its own Alvo, which keeps the record alive through the wait.
    const auto tirar = [this, m] {
        m->dead = m->removido = true;
        if (m->a) m->a->liberar();
        auto& e = de(m);
        if (e.marcas) e.marcas->liberar();
        if (e.anel) e.anel->liberar();
        std::erase(mobs, m);
        if (selecionado == m) selecionado = {};
    };
    espera_s > 0 ? void(depois(espera_s, tirar)) : tirar();
}

void MonstrosCliente::limpar_mapa() {
    // Collected first, because remover erases from por_id_, which must not happen while walking
    // it.
    std::vector<Alvo> todos;
    for (const auto& [id, m] : por_id_) todos.push_back(m);
    for (const Alvo& m : todos) remover(m);
    pedir_tudo();
}

void MonstrosCliente::empurrao(const Alvo& m, Vec2 para, double ms) {
    if (!m || m->boss) return;
    // Not into walls or water.
    const Vec2 de_onde = m->pos, rumo = (para - de_onde).normal();
    const double longe = de_onde.distancia(para);
    double ate = 0;
    const bool mundo = jogo_.cena().tipo == Cena::Tipo::Mundo;
    // Feels its way in steps of 4 px and stops before the first that is barred: if the point at 12
    // px is water, `ate` stays 8. In other scenes the full distance counts.
    while (mundo && ate < longe) {
        const Vec2 p = de_onde + rumo * (ate + ANTES_DA_AGUA);
        if (jogo_.mundo->bloqueado(p) || jogo_.mundo->mapa.agua_aberta(p.x, p.y)) break;
        ate += ANTES_DA_AGUA;
    }
    const Vec2 fim = de_onde + rumo * std::min(longe, mundo ? ate : longe);
    // Otherwise it would run back to its old place as soon as the push is over.
    m->alvo_pos = fim;
    m->empurrado_ate = JS::agora() + ms + DEPOIS_DO_EMPURRAO_MS;
    if (m->servidor()) lotes_.empurrao(*m, fim, ms);
    if (!m->a) return;
    // Moves `pos` itself; mover keeps its hands off until empurrado_ate has passed.
    transicao(*m->a).conduzir(ms / 1000, curva::quadrado_sai,
                              [m, de_onde, fim](double t) { m->pos = de_onde + (fim - de_onde) * t; });
}

Alvo MonstrosCliente::no_ponto(Vec2 p) const {
    Alvo melhor;
    for (const Alvo& m : mobs) {
        if (!m || m->caido()) continue;
        // The box is as high as the figure and at least 32 px wide: height 40 gives 32, height 100
        // gives 80. Where boxes overlap, the monster whose place is nearest to the point wins.
        const double h = m->altura(), meia = std::max(16.0, 0.4 * h);
        const Ret r(m->pos.x - meia, m->pos.y + m->bh / 2 - h, 2 * meia, h);
        if (!r.contem(p)) continue;
        if (!melhor.existe() || m->pos.distancia(p) < melhor->pos.distancia(p)) melhor = m;
    }
    return melhor;
}

// --- every frame ---

void MonstrosCliente::mover(const Alvo& m, double dt) {
    auto& e = de(m);
    const double agora = JS::agora();
    if (!m->a || m->dead || m->aguardando_morte > 0 || m->empurrado_ate > agora) return;
    // The share of a gap closed in this frame, the same over time at any frame rate: about 13% in
    // 16 ms.
    const double ms = dt * 1000, k = 1 - std::exp(-ms / SEGUIR_MS);
    const Vec2 falta = e.lugar - m->pos;
    const double d = falta.comprimento();
    // Evenly, so that it gets there when the next place is told; round the hero it follows his steps.
    if (e.indo != e.lugar || e.na_roda) e.indo = e.lugar, e.passo = d / CHEGAR_MS;
    // A pace reckoned for a short way must not leave it behind: the rest is covered at no less
    // than d / 600.
    e.passo = std::max(e.passo, d / ATRASADO_MS);
    const double anda = e.na_roda ? d * k : std::min(d, e.passo * ms);
    // Too far to walk believably, so it is simply put there.
    if (d > SALTO_PX)
        m->pos = m->alvo_pos;
    else if (d > 0.5)
        m->pos += falta * (anda / d);

    const Vec2 heroi = jogo_.jogador->centro() - m->pos;
    const Vec2 longe = e.na_roda && m->elite ? heroi.normal() * -AFASTA_PX : Vec2();
    e.afastado += (longe - e.afastado) * k;

    const double v = d > SALTO_PX ? 0 : anda / std::max(1.0, ms) * 1000;
    // A fighter's small corrections below 4 px count as standing, or it would tread on the spot.
    const bool parado = d <= 0.5 || (m->st == 'a' && d < 4);
    e.parado_ms = parado ? e.parado_ms + ms : 0;
    e.vel = e.parado_ms > 150 ? 0 : e.vel + (v - e.vel) * std::min(1.0, ms / 250);
    // Two thresholds keep the pictures from flickering: it starts to walk above 8 and stops at 3,
    // runs above 75 and falls back at 55.
    e.andando = e.vel > (e.andando ? 3 : 8);
    e.correndo = e.vel > (e.correndo ? 55 : 75);
    Ator& a = *m->a;
    // A blow or a flinch plays to its end, though the place has already moved on.
    if (a.tocando("attack") || a.tocando("hurt")) return;
    if (e.andando) {
        if (v > 4) a.virar(falta.x, falta.y);
        a.tocar(e.correndo ? "run" : "walk");
        a.andar_a(e.vel);
    } else {
        e.na_roda ? a.virar(heroi.x, heroi.y) : void(a.dir = e.dir);
        a.tocar("idle");
    }
}

void MonstrosCliente::mostrar(const Alvo& m, bool perto) {
    auto& e = de(m);
    // `afastado` and the lunge shift only the picture; `pos`, which aiming and distances use,
    // stays untouched. Done before the test below, so that a body keeps its place too.
    if (m->a) m->a->posicao = m->pos + Vec2(0, m->bh / 2) + e.afastado + m->lembrar<Investida>().passo;
    if (m->caido()) return;
    const bool escolhido = selecionado == m;
    if (e.marcas) {
        // Whoever stands before him has his name over the hero's face; the frame above tells the chosen one's.
        const bool cobre = m->pos.y > jogo_.jogador->centro().y;
        e.marcas->mostrar(*m, perto, escolhido, e.na_roda && (cobre || (selecionado && !escolhido)));
        if (jogo_.escuridao->apagado(*m)) e.marcas->visivel = false;
    }
    // The ring is made when the monster is first chosen, and afterwards only shown or hidden.
    if (escolhido && !e.anel) {
        e.anel = jogo_.cena().objetos->criar<AnelDeAlvo>();
        e.anel->adianta = -40;  // under its feet, whoever stands there
    }
    if (e.anel) escolhido ? e.anel->por(*m) : void(e.anel->visivel = false);
}

void MonstrosCliente::ao_quadro(double dt) {
    const double agora = JS::agora();
    const Vec2 eu = jogo_.jogador->centro();
    const bool todos = dados().obter("game")["selecao"]["nomeNaTela"].logico(true);
    std::vector<Alvo> na_roda;
    std::vector<Vec2> onde;
    for (const Alvo& m : mobs) {
        Espelho& e = de(m);
        e.lugar = m->alvo_pos;
        e.na_roda = m->st == 'a' && !m->boss && !m->caido() && m->alvo_pos.distancia(eu) < CORPO_A_CORPO;
        // The two lists must stay in step: lugares[i] below belongs to na_roda[i].
        if (e.na_roda) na_roda.push_back(m), onde.push_back(m->alvo_pos);
    }
    const auto lugares = lugares_na_roda(eu, onde);
    for (size_t i = 0; i < na_roda.size(); ++i) de(na_roda[i]).lugar = lugares[i];
    // Walks a copy, so that a change to mobs on the way cannot upset the loop.
    for (const Alvo& m : std::vector(mobs)) {
        // Catches those of whom no more lines come, as mudou would not be called for them.
        if (m && m->aguardando_morte > 0 &&
            agora - m->aguardando_morte > regra("esperaMorteMs", ESPERA_MORTE_MS)) {
            // With no life known to give back, the server is asked for everything anew.
            if (m->hp_srv <= 0) pedir_tudo();
            levantar(m);
        }
        mover(m, dt);
        mostrar(m, todos || m->pos.distancia(eu) < PERTO_PX);
    }
    jogo_.mundo->alvo = selecionado ? std::optional(selecionado->pos) : std::nullopt;
    // Last, so that what happened in this frame can still go out with it.
    lotes_.quadro(mobs);
}
