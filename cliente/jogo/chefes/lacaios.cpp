#include "cliente/jogo/chefes/lacaios.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/chefes/golpes_do_chefe.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/investida.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

// A frame counts for at most a quarter of a second, so a stall does not send a helper far across
// the hall. The other two space out the first stings, see `chamar`.
constexpr double PASSO_MAX = 0.25, CHOQUE_MS = 800, ENTRE_CHOQUES_MS = 500;
constexpr int SOBRE_O_VEU = 310;  // lucid eyes see through nightmares
// The swarm circles at this part of its radius, so that one on its circle is near enough to sting.
constexpr double VOLTA = 0.75;
constexpr double ESTOURA_A = 1.6;  // it hurts as much farther than it bursts
constexpr Cor CONFUSO = "#e879f9", ESTOURO = "#7dd3fc", COPIA = "#f0b4ff";
constexpr std::string_view ENXAME = "nuvem", BOLHA = "bolha";

OpcoesDeFx de(double escala) { return {.camada = CamadaDeFx::FRENTE, .escala = escala * Fx::PIXEL}; }

}  // namespace

// Whom lucid eyes see: the true one, and the images.
class Lacaios::Revelacao : public Visual {
  public:
    // Its place in the order puts the signs above the veil of darkness.
    explicit Revelacao(const Lacaios& de) : de_(de) { ordem = SOBRE_O_VEU; }
    void desenhar(Pintor& p) override {
        // It is not freed when the time is up; it just draws nothing until `revelar` sets a new
        // end.
        if (!de_ || JS::agora() >= de_->revela_ate_) return;
        const Vec2 verdade = de_->c_.m->cabeca() - Vec2(0, 34);
        // Drawn twice, black and 10 wide, then green and 6 wide, which leaves a dark rim of 2 px
        // on each side.
        p.linhas({{verdade - Vec2(12, 2)}, {verdade + Vec2(-3, 9)}, {verdade + Vec2(13, -10)}}, PRETO, 10);
        p.linhas({{verdade - Vec2(12, 2)}, {verdade + Vec2(-3, 9)}, {verdade + Vec2(13, -10)}}, "#2ecc71", 6);
        for (const Lacaio& l : de_->todos_) {
            if (!l.copia()) continue;
            const Vec2 x = l.m->cabeca() - Vec2(0, 34);
            for (const auto& [cor, largura] : {std::pair(PRETO, 10.0), {Cor("#ef4444"), 6.0}})
                for (const double lado : {-1.0, 1.0})
                    p.linha(x + Vec2(-10 * lado, -10), x + Vec2(10 * lado, 10), cor, largura);
        }
    }

  private:
    Ref<const Lacaios> de_;
};

void Lacaios::ao_sair() {
    // The list is emptied before the loop, so anything that asked this class about a helper during
    // its removal would find none.
    for (const Lacaio& l : std::exchange(todos_, {})) c_.jogo.monstros->remover(l.m);
    if (revelacao_) revelacao_->liberar();
}

// The new end replaces the old one, even if it comes sooner.
void Lacaios::revelar(double ms) { revela_ate_ = JS::agora() + ms; }

size_t Lacaios::copias() const { return static_cast<size_t>(std::ranges::count_if(todos_, &Lacaio::copia)); }

Alvo Lacaios::criar(const Valor& t, Vec2 onde, std::string_view figura, const char* sid) {
    const Alvo m = c_.jogo.monstros->criar(t, onde, false, figura);
    // With one point of life, the first wound fells it.
    m->max_hp = m->hp = 1;
    // Helpers and copies share the counter, so no two get the same id while this object lives.
    c_.jogo.monstros->conhecer(m, sid + std::to_string(++numero_));
    return m;
}

// --- they come ---

void Lacaios::chamar(const Valor& h, Sementeira& sorte) {
    const std::string_view qual = h["qual"].vista();
    const Valor def = dados().obter("bosses")["ajudantes"][qual];
    const int64_t n = h["n"].inteiro();
    const Ret& a = c_.arena;
    for (int64_t i = 0; i < n; ++i) {
        // A row centred under the boss, 2 tiles apart and 1.5 below him: three stand at -2, 0 and
        // 2.
        Vec2 onde = c_.onde + Vec2((static_cast<double>(i) - static_cast<double>(n - 1) / 2) * 2, 1.5) * TILE;
        if (qual == ENXAME) {
            // Only a swarm draws, and twice for each one, first the side and then the height. The
            // order must stay, or the same seed would place them differently.
            onde.x = sorte() < 0.5 ? a.x + TILE : a.direita() - TILE;
            onde.y = misturar(a.y + 2 * TILE, a.baixo() - 2 * TILE, sorte());
        }
        const Valor t = dic({{"name", def["nome"]},
                             {"level", c_.def["nivel"]},
                             {"hp", 1},
                             {"atq", c_.def["ataque"]},
                             {"def", 0},
                             {"xp", 0},
                             {"scale", JS::ou(def["escala"], 1.0)},
                             {"category", "ajudante"}});
        const double agora = JS::agora();
        const Alvo m = criar(t, onde, def["sprite"].vista(), "aj:");
        // One that cannot be attacked leaves the list of mobs and is kept only here, so `andar`
        // has to move its figure itself.
        const bool so_figura = !def["atacavel"].logico(true);
        if (so_figura) std::erase(c_.jogo.monstros->mobs, m);
        // The first stings come one after another, at 800 ms, 1300 and 1800. The angle shares out
        // the circle: three start at 0, 120 and 240 degrees.
        todos_.push_back({m, h, def, onde, agora,
                          agora + CHOQUE_MS + ENTRE_CHOQUES_MS * static_cast<double>(i),
                          2 * PI * static_cast<double>(i) / static_cast<double>(n), so_figura});
        c_.fx("sumico", onde - Vec2(0, 16), de(1));
    }
}

void Lacaios::tirar_copias() {
    std::erase_if(todos_, [&](const Lacaio& l) {
        if (l.copia()) c_.jogo.monstros->remover(l.m);
        return l.copia();
    });
}

void Lacaios::copiar(const Valor& h, const std::vector<Vec2>& pontos, Sementeira& sorte) {
    // Old copies go first, so two sets never stand side by side; helpers stay.
    tirar_copias();
    const std::string_view efeito = h["efeito"].vista();
    // A clone, because writing life and experience into the boss's own record would change the
    // boss.
    const Valor t = c_.m->t.clonar();
    t.por("hp", 1), t.por("xp", 0), t.por("category", "ajudante");
    // Point 0 is skipped: `ilusoes` has just put the true boss there.
    for (size_t i = 1; i < pontos.size(); ++i) {
        const Alvo m = criar(t, pontos[i], c_.def["sprite"].vista(), "clone:");
        m->boss = true;
        const double agora = JS::agora();
        // Each copy waits between 1500 and 3000 ms before its first shot, drawn in the order of
        // the points.
        todos_.push_back(
            {m, h, {}, pontos[i], agora, agora + std::floor(misturar(1500.0, 3000.0, sorte())), 0});
        c_.fx(efeito, pontos[i] - Vec2(0, 40), de(1.4));
    }
    if (!revelacao_) revelacao_ = c_.jogo.mundo->criar<Revelacao>(*this);
}

// --- they act ---

void Lacaios::ao_quadro(double dt) {
    const double agora = JS::agora();
    // Those that are done are only gathered in the loop and removed after it, so no monster is
    // taken away while the list is being walked. An entry whose monster is already gone is dropped
    // without acting.
    std::vector<Alvo> fim;
    for (Lacaio& l : todos_)
        if (l.m && !(l.copia() ? atirar(l, agora) : andar(l, agora, std::min(dt, PASSO_MAX))))
            fim.push_back(l.m);
    std::erase_if(todos_, [&](const Lacaio& l) { return !l.m || std::ranges::find(fim, l.m) != fim.end(); });
    for (const Alvo& m : fim) c_.jogo.monstros->remover(m);
}

bool Lacaios::andar(Lacaio& l, double agora, double dt) {
    const Valor& h = l.h;
    const std::string_view qual = h["qual"].vista(), efeito = h["efeito"].vista();
    // `alvo` is whom the boss aims at, perhaps another player; `heroi` is the one on this client,
    // and only he is hurt here. Distances are taken from `antes`, the place before this step.
    const Vec2 antes = l.onde, alvo = c_.mira(), heroi = c_.heroi();
    // A swarm flies round him, or nobody would see him any more.
    const bool enxame = qual == ENXAME;
    // A full turn takes about 3770 ms, and `lado` keeps the members of a swarm apart on the
    // circle.
    const Vec2 volta = Vec2::do_angulo(agora / 600 + l.lado, h["raio"].real() * TILE * VOLTA);
    const Vec2 falta = alvo + (enxame ? volta : Vec2()) - antes;
    // The floor of 1 avoids dividing by zero when it has arrived, and shortens the step within the
    // last pixel.
    l.onde += falta / std::max(1.0, falta.comprimento()) * (h["velocidade"].real() * TILE * dt);
    l.m->alvo_pos = l.onde;
    if (l.so_figura) l.m->pos = l.m->a->posicao = l.onde;
    const double raio = h["raio"].real() * TILE;
    const bool velho = agora - l.nasceu > h["dura"].real();
    const GolpeSofrido golpe{.mult = JS::ou(h["dano"], l.def["dano"].real()), .magico = true};
    if (enxame) {
        // A sting does not use the swarm up: it strikes again after `cada` and leaves only when
        // its time is over.
        if (agora >= l.proximo && heroi.distancia(antes) < raio) {
            l.proximo = agora + h["cada"].real();
            c_.fx(efeito, heroi - Vec2(0, 30), de(1.3));
            c_.ferir(golpe);
        }
        return !velho;
    }
    // A bubble bursts within one tile but hurts as far as its radius. The others burst at the
    // radius and hurt up to 1.6 times that.
    const double estoura = qual == BOLHA ? TILE : raio;
    // Either hero sets it off, so a burst on another player is seen here too. Old age also bursts
    // it, and whoever is near is hurt then as well.
    if (!velho && std::min(heroi.distancia(antes), alvo.distancia(antes)) > estoura) return true;
    c_.fx(efeito, antes - Vec2(0, 16), de(qual == BOLHA ? 1.5 : 1.2));
    if (heroi.distancia(antes) <= (qual == BOLHA ? raio : ESTOURA_A * raio)) c_.ferir(golpe);
    return false;
}

bool Lacaios::atirar(Lacaio& l, double agora) {
    Ator& a = *l.m->a;
    const Vec2 para = c_.mira();
    a.tinta = COPIA;
    // It flickers between 0.44 and 0.68; the place shifts the phase, so copies at different places
    // are out of step.
    a.opacidade = 0.56 + 0.12 * std::sin(agora / 70 + l.onde.x);
    a.virar(para.x - l.onde.x, para.y - l.onde.y);
    // A copy that outlives its time vanishes without harm; only felling it brings the punishment
    // in `caiu`.
    if (agora - l.nasceu > l.h["dura"].real()) {
        c_.fx(l.h["efeito"].vista(), l.onde - Vec2(0, 40), de(1.2));
        return false;
    }
    if (agora < l.proximo) return true;
    const Valor& tiro = l.h["tiro"];
    // Counted from this shot and not from when it was due, so a late frame does not lead to a
    // quick second one.
    l.proximo = agora + JS::ou(tiro["cada"], 3000.0);
    investir(l.m, para - l.onde);
    golpes_.atirar(l.m->meio(), para, tiro, {.magico = true});
    return true;
}

// --- they fall ---

bool Lacaios::caiu(const Alvo& m) {
    const auto ele = std::ranges::find(todos_, m, &Lacaio::m);
    // False tells the caller that this monster is none of ours and that nothing was done.
    if (ele == todos_.end()) return false;
    // Copied before the erase, after which `ele` no longer points to anything valid.
    const Lacaio l = *ele;
    todos_.erase(ele);
    const Vec2 onde = m->pos - Vec2(0, 20);
    if (l.copia()) {
        c_.fx(JS::ou(l.h["efeito"], "sumico"), onde, de(1.6));
        // Felling a copy wounds the hero and turns his controls round, for 3000 ms if the record
        // gives no time. A helper felled in time bursts without hurting him.
        c_.ferir({.mult = l.h["dano"].real(), .magico = true});
        golpes_.dominio.inverter(JS::ou(l.h["confusao"], 3000.0));
        c_.escrever(c_.heroi() - Vec2(0, 70), "Confuso!", CONFUSO);
        c_.jogo.dizer("Era uma ilusão! Você ficou confuso: os controles estão invertidos.");
    } else {
        c_.fx(JS::ou(l.h["efeito"], "respingo"), onde, de(1.4));
        c_.escrever(onde - Vec2(0, 20), "Estourou!", ESTOURO);
    }
    c_.jogo.monstros->remover(m);
    return true;
}
