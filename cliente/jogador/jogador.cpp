/*
 * Turns input into one step of the hero per frame and then shows the result. ao_quadro first
 * settles what the handles from prender hide or take away, then picks a direction, makes a speed
 * of it, lets other bodies and walls bend it, and last updates the figure, the breath bar and the
 * names. That order matters: taking the body away empties bate_em and fills batia_em_, and the
 * crowding and the sidestep at corners read these in the same frame.
 */
#include "cliente/jogador/jogador.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/trabalho.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/monstros/regras_colisao.h"
#include "motor/palco/controles/campo.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"

namespace {

constexpr int ANTES_DE_TODOS = -10;
constexpr double QUINA_PX = 9, PESSOA_PX = 20;  // so far it steps aside, for a corner and for a person
constexpr double DE_FRENTE = 0.5;               // who keeps less than this of his speed has run into somebody
constexpr double SUMICO_S = 0.5;                // of the warning, at its end

Vec2 das_teclas() {
    // Who writes in the chat does not walk.
    if (dynamic_cast<Campo*>(palco().foco())) return {};
    const auto t = [](Tecla qual) { return palco().tecla(qual) ? 1.0 : 0.0; };
    // Opposite keys cancel out. An arrow and its letter together give 2, which the clamp below
    // brings back to 1; a diagonal stays longer than 1 until ao_quadro limits it.
    Vec2 v(t(Tecla::Direita) + t(Tecla::D) - t(Tecla::Esquerda) - t(Tecla::A),
           t(Tecla::Baixo) + t(Tecla::S) - t(Tecla::Cima) - t(Tecla::W));
    return {std::clamp(v.x, -1.0, 1.0), std::clamp(v.y, -1.0, 1.0)};
}

// What skills have done to the hero's legs.
struct Pernas {
    bool presas = false, medo = false;
    double fator = 1;
};
// Effects are stored as end times and count while these lie after `agora`. Slows and hastes
// multiply: with the fallback values a slow and a "pressa" together give 0.5 * 1.3 = 0.65.
Pernas pernas(double agora) {
    const Valor ch = estado().character, game = dados().obter("game");
    Pernas p;
    p.presas = ch["rootUntil"].real() > agora || ch["atordAte"].real() > agora;
    if (ch["slowUntil"].real() > agora) p.fator *= game["efeitos"]["desaceleracao"]["velocidade"].real(0.5);
    for (const Valor& b : ch["buffs"].elementos()) {
        const std::string_view id = b["talentBuff"].vista();
        if (b["until"].real() <= agora) continue;
        p.medo |= id == "medo";
        if (id == "pressa" || id == "agilidade")
            p.fator *= 1 + game["buffsTalento"][id]["velocidade"].real(id == "pressa" ? 0.3 : 0.1);
    }
    return p;
}

// Away from the nearest monster, and on that way when there is none any more.
Vec2 fuga(const Jogador& j) {
    const Vec2 eu = j.centro();
    std::optional<Vec2> perto;
    for (const Circulo& c : j.circulos ? j.circulos() : std::vector<Circulo>())
        if (c.monstro && (!perto || c.centro.distancia(eu) < perto->distancia(eu))) perto = c.centro;
    // Within one pixel of the monster the direction would be worthless, so the last way is kept
    // instead.
    if (perto && perto->distancia(eu) > 1) return (eu - *perto).normal();
    // ao_quadro writes velocity only after this call, so it still holds the previous frame's way.
    if (!j.velocity.nulo()) return j.velocity.normal();
    return j.facing == "left" ? Vec2(1, 0) : Vec2(-1, 0);
}

// Who walks straight into a person would stand there for good: he steps aside, to the side on which he
// already is. Monsters hold him up.
Vec2 passar_por(Vec2 quer, Vec2 pode, Vec2 centro, double r, std::span<const Circulo> gente) {
    // Half of the wished speed or less must be left before he steps aside: of 140, a remainder of
    // 60 counts as blocked, one of 80 does not.
    if (quer.nulo() || pode.comprimento() > quer.comprimento() * DE_FRENTE) return {};
    const Vec2 frente = quer.normal();
    for (const Circulo& c : gente) {
        const Vec2 la = c.centro - centro;
        // Only people count who are at most a pixel from touching and lie ahead; the others are
        // not what stops him.
        if (c.monstro || la.comprimento() > r + c.raio + 1 || la.escalar(frente) <= 0) continue;
        // A person towards ao_lado sends him the other way. One exactly ahead gives 0 and so
        // always the same side, which keeps him from trembling between the two.
        const double lado = la.escalar(frente.ao_lado()) > 0 ? -1 : 1;
        return frente.ao_lado() * (lado * quer.comprimento() * DE_FRENTE);
    }
    return {};
}

}  // namespace

// The breath that is left, while it is not full.
class Jogador::Barra : public Visual {
  public:
    double fracao = 1;
    Vec2 tamanho{30, 4};

    Barra() { ordem = 60; }
    void desenhar(Pintor& p) override {
        const Ret toda(-tamanho.x / 2, 0, tamanho.x, tamanho.y);
        p.ret(toda.crescido(1), Cor(0, 0, 0, 0.65));
        p.ret(toda, "#1c2430");
        p.ret({toda.canto(), {std::max(0.001, std::round(tamanho.x * fracao)), tamanho.y}}, cheia);
    }
    Cor cheia;
};

// The hero once more, thinly, over what stands before him: nothing hides him from his player.
class Jogador::Vulto : public Visual {
  public:
    explicit Vulto(const Jogador& de) : de_(de) { ordem = 1; }
    void desenhar(Pintor& p) override {
        const Ator* a = de_.ator;
        if (de_.encoberto <= 0 || de_.em_veic || !a || !a->visivel || !a->sprite()) return;
        // The ghost is a child of the hero, not of the figure, so it must apply the transforms of
        // the figure and its sprite itself to lie exactly on them.
        const auto no_lugar = p.com(a->transforma() * a->sprite()->transforma());
        const auto fino = p.tingido(BRANCO.com_alfa(0.5 * de_.encoberto * a->opacidade));
        a->sprite()->desenhar(p);
    }

  private:
    const Jogador& de_;
};

Jogador::Jogador(const std::string& cid) {
    caixa = CORPO;
    firme = true;
    por_prioridade(ANTES_DE_TODOS);
    if (!cid.empty()) trocar_desenho(cid);
    criar<Vulto>(*this);
    barra_ = &criar<Barra>();
    trabalho = &criar<Trabalho>(*this);
    nomes_ = &criar<Letreiro>();
    nomes_->ordem = 55;
    aviso_ = &criar<Letreiro>();
    aviso_->ordem = 60;
    aviso_->visivel = false;
    // The bonus is read on a timer, so a change in the stats may reach his pace a little later.
    laco().cada(vida(), 1, [this] { veloz_ = 1 + estado().stats()["velocidade"].real(); });
}

Valor Jogador::cfg() { return dados().obter("game")["player"]; }

// The old figure is freed before the new one takes its place, so pointers to it must not be kept.
// The new one takes over the facing and starts idle.
void Jogador::trocar_desenho(const std::string& cid) {
    if (ator) ator->liberar();
    ator = &juntar(std::make_unique<Ator>(cid), 0);
    ator->dir = facing;
    ator->tocar("idle", true);
}

void Jogador::ao_quadro(double dt) {
    mostrar_prisoes();
    const Pernas p = pernas(JS::agora());
    Vec2 dir = comando();
    manual = !dir.nulo();
    // The automatic way gives in to the player's input and to any handle from prender.
    if (!manual && !preso()) dir = seguir;
    // Fear overrules the keys, and with manual false he cannot run either. The root is tested
    // afterwards, so a hero both rooted and afraid stands still.
    if (p.medo) dir = fuga(*this), manual = false;
    const double passos_dele = passos.fator();
    if (passos_dele <= 0 || p.presas) dir = {};
    const bool andando = !dir.nulo();
    // corrida_tick stands first in the condition so that breath is counted on a mount too, where
    // the run adds no speed.
    const bool corre = corrida_tick(manual, dt * 1000) && !em_veic;

    const Valor c = cfg();
    const double passo = c["speedPx"].real(140);
    // With the fallback settings a run makes 140 * 1.6 = 224 pixels a second, before the factors
    // for holds, effects, gear and load.
    double rapidez = passo * (corre ? c["corrida"]["mult"].real(1.6) : 1) * passos_dele * p.fator;
    if (em_veic)
        rapidez *= veic_mult;
    else
        rapidez *= veloz_ * (carrega ? 1 - c["lentidaoCarga"].real(0.3) : 1);
    // The slowing by a boss scales only his own walking; the pull is added after it and acts in
    // full, even on a hero who stands.
    velocity = dir.limitado(1) * rapidez * chefe_lento + chefe_forca;
    // This push replaces everything worked out so far, his own walking included.
    if (chefe_empurra) velocity = *chefe_empurra;
    if (circulos && !batia_em_) velocity = entre_os_outros(velocity, passo, dt);

    const Vec2 antes = posicao;
    // Also when it stands: a skill may have put it into a wall.
    bateu = mover(velocity * dt);
    // The distance really covered, not the one wished for, tells whether he is caught. Someone
    // pushed into a wall without walking is left there.
    if (bateu && andando) dobrar_quina(velocity * dt, posicao - antes);
    // The pace is measured from the positions, after walls and sidestep, so that the legs match
    // the ground covered.
    animar(dir, corre, dt > 0 ? posicao.distancia(antes) / dt : 0);
    if (andando) andou.emitir(posicao);
    mostrar_folego();
    mostrar_nomes();
}

// The list holds weak pointers and the caller has the only lasting owner: dropping the handle ends
// the hold without any call. Expired entries are cleared out here, whenever a new one comes.
Jogador::Amarra Jogador::prender(Prisao p) {
    auto amarra = std::make_shared<const Prisao>(std::move(p));
    std::erase_if(prisoes_, [](const auto& fraca) { return fraca.expired(); });
    prisoes_.push_back(amarra);
    return amarra;
}

std::vector<Jogador::Amarra> Jogador::prisoes() const {
    std::vector<Amarra> vivas;
    for (const auto& fraca : prisoes_)
        if (Amarra a = fraca.lock()) vivas.push_back(std::move(a));
    return vivas;
}

bool Jogador::preso_por(std::string_view por) const {
    return std::ranges::any_of(prisoes(), [por](const Amarra& a) { return a->por == por; });
}

// Who is aboard or in a cart may be neither seen nor bumped into.
void Jogador::mostrar_prisoes() {
    const auto todas = prisoes();
    const bool some = std::ranges::any_of(todas, [](const Amarra& a) { return a->escondido; });
    const bool sem_corpo = std::ranges::any_of(todas, [](const Amarra& a) { return a->sem_corpo; });
    // Written in each frame while hidden, so that a figure swapped meanwhile disappears too, and
    // once more on release. At other times visibility is left to whoever else sets it.
    if (ator && (some || escondido_)) ator->visivel = !some;
    escondido_ = some;
    // The mask is saved once, however many handles take the body, and returns when the last of
    // these is gone. A second save would store the 0 and lose the real mask. The optional itself
    // is tested, so a saved 0 counts as well.
    if (sem_corpo && !batia_em_) batia_em_ = std::exchange(bate_em, 0);
    if (!sem_corpo && batia_em_) bate_em = *std::exchange(batia_em_, {});
}

Vec2 Jogador::direcao() const {
    if (preso_por("queda")) return {};  // nobody would hear where his ship sails
    return joystick.nulo() ? das_teclas() : joystick;
}

Vec2 Jogador::comando() const {
    if (preso()) return {};
    const Vec2 v = direcao();
    return chefe_inverte ? -v : v;
}

// First the push out of overlaps, then the brake before contact, then a sidestep around a person
// who blocks the way.
Vec2 Jogador::entre_os_outros(Vec2 vel, double passo, double dt) const {
    const std::vector<Circulo> lista = circulos();
    if (lista.empty()) return vel;
    const double r = RegrasColisao::agora().personagem;
    // Solid monsters do not push him away, but antecipa still stops him in front of them.
    const Vec2 empurrao =
        ColisaoMacia::empurrao(centro(), r, lista, !RegrasColisao::agora().monstros_solidos);
    // While something pushes, the sum is held to the base pace, so a runner who touches somebody
    // falls to walking speed. Without a push his speed passes unchanged.
    const Vec2 quer = ColisaoMacia::aplicar(vel, empurrao, passo);
    const Vec2 pode = ColisaoMacia::antecipa(quer, centro(), r, lista, dt);
    const Vec2 ao_lado = passar_por(quer, pode, centro(), r, lista);
    // The sidestep goes through the brake again, since it may lead into a third body.
    return ao_lado.nulo() ? pode : ColisaoMacia::antecipa(pode + ao_lado, centro(), r, lista, dt);
}

// Who catches on the corner of a wall by a few pixels goes around it instead of standing there, and who walks
// straight into somebody too.
void Jogador::dobrar_quina(Vec2 queria, Vec2 andou_) {
    const bool deitado = std::abs(queria.x) > std::abs(queria.y);
    const double ao_longo = deitado ? queria.x : queria.y, de_lado = deitado ? queria.y : queria.x;
    // A sideways share above 30 percent means that he steers diagonally, and more than half of the
    // step covered means that he is not caught.
    if (std::abs(de_lado) > std::abs(ao_longo) * 0.3 || andou_.comprimento() > std::abs(ao_longo) / 2) return;
    const Vec2 frente = deitado ? Vec2(std::copysign(1, ao_longo), 0) : Vec2(0, std::copysign(1, ao_longo));
    const bool alguem = Muro::bloqueia(caixa.movido(posicao_global() + frente), PESSOA);
    for (double k = 1; k <= (alguem ? PESSOA_PX : QUINA_PX); ++k)
        for (const Vec2 lado : {frente.ao_lado(), -frente.ao_lado()}) {
            // A place counts as free when the body fits there one pixel further ahead too. The
            // nearest offset on either side wins.
            if (Muro::bloqueia(caixa.movido(posicao_global() + lado * k + frente), bate_em)) continue;
            // He moves aside no faster than he wanted to go ahead: with steps of 2 pixels an
            // opening 6 pixels away takes three frames.
            mover(lado * std::min(k, std::abs(ao_longo)));
            return;
        }
}

void Jogador::animar(Vec2 dir, bool corre, double px_por_s) {
    const bool ocupado = ator && (ator->tocando("attack") || ator->tocando("hurt") || ator->tocando("death"));
    if (dir.nulo()) {
        const bool pisando = ator && (ator->tocando("walk") || ator->tocando("run"));
        // A held hero keeps an animation that somebody else has started on him; only a leftover
        // walk or run is ended.
        if (ator && !ocupado && (!preso() || pisando)) ator->tocar("idle");
        return;
    }
    // While he strikes, the facing stays with the blow although the feet go elsewhere.
    if (!golpeando || !golpeando()) {
        facing = direcao_de(dir);
        if (ator) ator->dir = facing;
    }
    if (!ator || ocupado) return;
    if (em_veic) return ator->tocar("idle");  // he is carried
    ator->tocar(corre ? "run" : "walk");
    ator->andar_a(px_por_s);
}

// Breath is a share from 0 to 1. With the fallbacks a full one lasts 3000 ms and returns in 4000
// ms, so a 30 ms frame costs 0.01 and gives back 0.0075. Who lets go early may run again at once;
// who reaches 0 must wait for a full 1.
bool Jogador::corrida_tick(bool andando, double dt_ms) {
    const Valor c = cfg()["corrida"];
    correndo = false;
    if (!c["ligado"].logico(true)) return false;
    const bool quer = andando && (palco().shift() || correr_toque);
    correndo = quer && !cansado && folego > 0;
    if (correndo) {
        // The lower bound of 1 ms keeps a setting of zero from dividing by zero.
        folego = std::max(0.0, folego - dt_ms / std::max(1.0, c["duracaoMs"].real(3000)));
        if (folego <= 0) cansado = true;
    } else {
        folego = std::min(1.0, folego + dt_ms / std::max(1.0, c["recuperaMs"].real(4000)));
        if (folego >= 1) cansado = false;
    }
    return correndo;
}

void Jogador::mostrar_folego() {
    barra_->visivel = folego < 1 && !preso();
    if (!barra_->visivel) return;
    const Valor b = cfg()["corrida"]["barra"];
    const double alto = ator ? ator->altura_do_quadro() : 64;
    barra_->tamanho = {b["larguraPx"].real(30), b["alturaPx"].real(4)};
    // With a figure 64 high and the fallbacks this is -33.28 - 4, so 37.28 pixels above the feet.
    barra_->posicao = {0, -alto * b["alturaRel"].real(0.52) - b["acimaPx"].real(4)};
    barra_->fracao = folego;
    barra_->cheia = Cor::rgb(cansado ? b["corCansado"].inteiro(0xd0583a) : b["cor"].inteiro(0x7ad0f0));
}

void Jogador::mostrar_nomes() {
    const Valor game = dados().obter("game"), r = game["rotuloProprio"], pvp = game["pvp"];
    const bool tudo = r["ligado"].logico(true);
    Cor do_nome = Cor::de(r["corNome"].vista(), "#bfe3ff");
    if (cor_pvp == "pk")
        do_nome = Cor::de(pvp["corPk"].vista(), "#ff4040");
    else if (!cor_pvp.empty())
        do_nome = Cor::de(pvp["corFlag"].vista(), "#ff7ad9");
    nomes_->espaco = -r["junta"].real(3);
    nomes_->linha(0, nome, Fontes::letra_do_mundo(12, do_nome, "#05070c"));
    nomes_->linha(1, tudo ? guilda : "",
                  Fontes::letra_do_mundo(10, Cor::de(r["corGuilda"].vista(), "#b9c2cc"), "#0b1a2c"));
    nomes_->linha(2, tudo ? titulo : "", Fontes::letra_do_mundo(10, "#ffd27a", "#2a1a05"));
    const double alto = ator && ator->altura() > 0 ? ator->altura() : 40;
    // Up is negative. With the fallbacks the baseline lies at -5 - 40 + 4 = -41, and a mount lifts
    // it by rotulo_sobe.
    nomes_->posicao = {0, -5 - alto - r["altura"].real(-4) - rotulo_sobe};
    if (aviso_->visivel)
        aviso_->posicao =
            nomes_->posicao - Vec2(0, nomes_->altura() + game["avisoMochilaCheia"]["altura"].real(4));
}

Vec2 Jogador::acima_dos_nomes() const { return para_global(nomes_->posicao - Vec2(0, nomes_->altura())); }

void Jogador::cheia_mostrar() {
    const Valor a = dados().obter("game")["avisoMochilaCheia"];
    if (!a["ligado"].logico(true)) return;
    const Monotonico agora = laco().agora();
    // Repeated calls within the pause, 4 seconds by default, are dropped, so a running notice is
    // not restarted by each item.
    if (avisado_ && agora - *avisado_ < a["recarga"].real(4) * 1000) return;
    avisado_ = agora;
    aviso_->linha(0, a["texto"].texto("INVENTÁRIO CHEIO"),
                  Fontes::letra_do_mundo(a["tamanho"].real(12), "#ff3636", "#2a0000", 4));
    aviso_->visivel = true;
    aviso_->opacidade = 1;
    transicao(*aviso_)
        .espera(std::max(0.0, a["segundos"].real(2.5) - SUMICO_S))
        .ate(aviso_->opacidade, 0, SUMICO_S)
        .chamar([this] { aviso_->visivel = false; });
}
