/*
 * Turns a monster's attack into a hit that arrives later. For a player the damage is rolled when
 * the attack begins and then travels with it, either as a waiting function or as something in
 * flight; `tick` runs what is due, moves what flies, and `acertar` settles the hit. Where the
 * player is gets looked up anew on arrival, by character number, so one who has moved away can
 * escape. Decoys take a shorter way, with a plain number and no roll.
 */
#include "servidor/jogo/monstros/golpes.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/alvos.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/jogo/pets/pets_guilda_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

// Milliseconds from the start of a blow to its landing, and between two arrows of a volley.
constexpr double ATE_BATER_MS = 350, ENTRE_FLECHAS_MS = 160;
constexpr Vec2 ABRE{22, 10};  // a volley spreads so much
constexpr double FOLGA_DO_CORPO = 16, ESTICA_O_CORPO = 1.4;
constexpr double CORPO_PX = 22, SOBRA_DE_VOO_MS = 120;

// The pointer leads into the connection's own state, so it is for use at once. Delayed blows keep
// a copy of the spot or the character's number instead. Null if there is no connection, presence
// or position.
const Posicao* lugar(const Conexao::Ref& cx) {
    const auto* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
    return p && p->pos ? &*p->pos : nullptr;
}

// From a point to the stretch between two others.
double ate_o_trecho(Vec2 p, Vec2 a, Vec2 b) {
    const double dx = b.x - a.x, dy = b.y - a.y, q = dx * dx + dy * dy;
    // How far along the stretch the nearest point lies, held between its ends. For p (5,3), a
    // (0,0), b (10,0) it is 0.5, and the distance 3. A stretch of no length counts as the point a,
    // which avoids dividing by zero.
    const double parte = q > 0 ? std::clamp(((p.x - a.x) * dx + (p.y - a.y) * dy) / q, 0.0, 1.0) : 0;
    return p.distancia({a.x + dx * parte, a.y + dy * parte});
}

}  // namespace

void GolpesDeMonstros::atacar(const MobRef& m, const AlvoDeMob& alvo, Tipo tipo, double agora) {
    m->atacou = agora;
    if (alvo.isca) return na_isca(m, alvo.isca, tipo, agora);
    const Conexao::Ref& cx = alvo.jogador;
    const Posicao* p = lugar(cx);
    if (!p) return;
    const char* k = tipo == Tipo::Skill ? "s" : tipo == Tipo::Projetil ? "p" : "m";
    s_.rede.avisar(cx, "mob:ataque",
                   dic({{"id", m->id}, {"k", k}, {"x", JS::round(m->pos.x)}, {"y", JS::round(m->pos.y)}}));
    // All damage is rolled now, with the monster's strength and weakness of this moment; what
    // changes before the landing no longer alters it.
    const std::vector<Rolagem> rolagens = rolar(*m, cx, tipo);
    if (rolagens.empty()) return;

    // A copy of where the target stands now. Arrows and circles are aimed at this spot and do not
    // follow him.
    const Vec2 la = *p;
    const int64_t quem = cx->pers_id();
    if (tipo == Tipo::Skill && JS::v(m->skill["volley"])) {
        for (size_t i = 0; i < rolagens.size(); ++i) {
            // Three arrows get -1, 0 and 1: they go to 22 px left and 10 up of the spot, to the
            // spot, and to 22 right and 10 down, leaving at 0, 160 and 320 ms. Each starts from
            // where the monster is by then.
            const double lado = static_cast<double>(i) - 1;
            depois(agora + static_cast<double>(i) * ENTRE_FLECHAS_MS,
                   [this, m, quem, r = rolagens[i], para = la + ABRE * lado] { voar(m, quem, para, r); });
        }
    } else if (tipo == Tipo::Skill) {
        // The radius is given in metres, 1 if none is set, and turned into pixels with some slack.
        const double raio = JS::ou(m->skill["radius"], 1.0) * METRO + RegrasCombate::FOLGA_DA_AREA;
        depois(agora + JS::ou(m->skill["delay"], 1000.0), [this, m, quem, la, raio, r = rolagens[0]] {
            const Conexao::Ref cx = s_.presentes.do_personagem(quem);
            const Posicao* onde = lugar(cx);
            // Measured from the marked spot, not from the monster: what counts is whether he is
            // still in the circle when the delay is over.
            if (!m->morto && onde && la.distancia(*onde) <= raio) acertar(*m, cx, r, "s", true);
        });
    } else if (tipo == Tipo::Projetil) {
        voar(m, quem, la, rolagens[0]);
    } else {
        // The longer of the monster's reach and what `esticou` gives for the player, with room for
        // a step back: 40 px become 40 * 1.4 + 16 = 72. Distance is measured at the landing, from
        // where both then are.
        const double alcance =
            std::max(m->alcance, HabilidadesServidor::esticou(cx)) * ESTICA_O_CORPO + FOLGA_DO_CORPO;
        depois(agora + ATE_BATER_MS, [this, m, quem, alcance, r = rolagens[0]] {
            const Conexao::Ref cx = s_.presentes.do_personagem(quem);
            const Posicao* onde = lugar(cx);
            if (!m->morto && onde && m->pos.distancia(*onde) <= alcance) acertar(*m, cx, r, "m", false);
        });
    }
}

// Decoys take a plain number; whoever placed them reckons with it.
void GolpesDeMonstros::na_isca(const MobRef& m, const std::shared_ptr<IscaViva>& isca, Tipo tipo, double) {
    const bool skill = tipo == Tipo::Skill;
    // Never below 1. With an attack of 12, a skill without a multiplier of its own does 12 * 1.5 =
    // 18.
    const double dano =
        std::max(1.0, JS::round(JS::ou(m->t["atq"], 10.0) * (skill ? m->skill["mult"].real(1.5) : 1)));
    const bool magico = skill && JS::v(m->skill["magic"]);
    depois(JS::agora() + ATE_BATER_MS, [this, m, isca, dano, magico] {
        const double agora = JS::agora();
        // The function keeps the decoy's record alive, so its end time can still be read here even
        // if it has run out meanwhile.
        if (m->morto || isca->ate <= agora) return;
        const Valor aviso = dic({{"id", m->id}, {"d", dano}});
        if (!isca->k.empty()) aviso.por("k", isca->k);
        s_.rede.avisar(isca->dono, "mob:golpeIsca", aviso);
        // For other decoys the notice to the owner is all; a pet's hit is settled here, and the
        // pet may fall by it.
        if (isca->k != "pet") return;
        const double fn = RegrasCombate::forca_monstro(s_.combate->nivel_ref(isca->dono), m->nivel);
        if (s_.pets->golpe(isca->dono, dano, m->nivel, {.magico = magico, .elite = m->elite, .fn = fn}))
            m_.alvos.acabou_isca(isca, agora);
    });
}

// Gives one roll per hit: as many as the volley has arrows, else one. Without a loaded character
// the list is empty, and `atacar` stops there.
std::vector<GolpesDeMonstros::Rolagem> GolpesDeMonstros::rolar(const MobDoServidor& m, const Conexao::Ref& cx,
                                                               Tipo tipo) {
    if (!cx->ch.eh_dic()) return {};
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    // Each stack takes its share off: 3 stacks at 0.05 leave 0.85 of the attack. The end time
    // decides whether the stacks count at all.
    const double fraco = m.ef.fraco > JS::agora() ? 1 - r.fraqueza * m.ef.fraqueza : 1;
    const double atq = m.atq * fraco * RegrasCombate::forca_monstro(s_.combate->nivel_ref(cx), m.nivel);
    const auto uma = [&](double fator, bool magico, bool nao_bloqueavel = false) -> Rolagem {
        RegrasCombate::Ataque a;
        a.valor = atq * fator;
        a.nivel = m.nivel;
        a.magico = magico;
        a.nao_bloqueavel = nao_bloqueavel;
        return {RegrasCombate::dano_recebido(cx->ch, a, s_.acaso), magico};
    };
    const bool skill = tipo == Tipo::Skill && !m.skill.nulo();
    if (skill && JS::v(m.skill["volley"])) {
        const Valor flecha =
            m.proj.nulo() ? dados().obter("game")["mobAbilities"]["projectiles"]["flecha"] : m.proj;
        const double fator = flecha["mult"].real(1) * m.skill["mult"].real(1);
        std::vector<Rolagem> todas;
        // Each arrow is rolled by itself, so their damage may differ.
        for (int64_t i = 0; i < m.skill["volley"].inteiro(); ++i)
            todas.push_back(uma(fator, JS::v(flecha["magic"])));
        return todas;
    }
    // The last argument makes an elite's skill one that cannot be blocked.
    if (skill) return {uma(m.skill["mult"].real(1), JS::v(m.skill["magic"]), m.elite)};
    if (tipo == Tipo::Projetil && !m.proj.nulo())
        return {uma(m.proj["mult"].real(1), JS::v(m.proj["magic"]))};
    // Also reached by a shot or skill for which the monster has no data: it then counts as a plain
    // blow.
    return {uma(1, false)};
}

void GolpesDeMonstros::acertar(const MobDoServidor& m, const Conexao::Ref& cx, const Rolagem& r,
                               const char* k, bool area) {
    const Posicao* p = lugar(cx);
    // Checked again, because time has passed since the attack began: he may have died or gone to
    // another map.
    if (!p || !cx->ch.eh_dic() || p->mapa != m.mapa || s_.vida->morto(cx)) return;
    const Valor aviso = dic({{"id", s_.vida->golpe(cx, r.dano, m.nome)}, {"de", m.id}});
    aviso.fundir(r.dano);
    aviso.por("k", k);
    if (area) aviso.por("hab", 1);
    if (k[0] != 'm') aviso.por("mag", r.magico ? 1 : 0);
    s_.rede.avisar(cx, "jog:golpe", aviso);
}

void GolpesDeMonstros::voar(const MobRef& m, int64_t quem, Vec2 para, const Rolagem& r) {
    const Valor flecha =
        m->proj.nulo() ? dados().obter("game")["mobAbilities"]["projectiles"]["flecha"] : m->proj;
    if (flecha.nulo()) return;
    // At least 1 px, so that a target on the monster's own spot does not divide by zero. At 150 px
    // and 300 px a second the flight lasts 500 ms, plus 120 to pass a little beyond the spot.
    const double d = std::max(1.0, m->pos.distancia(para)), vel = flecha["speed"].real(300);
    voando_.push_back({m,
                       quem,
                       m->pos,
                       {(para.x - m->pos.x) / d * vel, (para.y - m->pos.y) / d * vel},
                       d / vel * 1000 + SOBRA_DE_VOO_MS,
                       r});
}

void GolpesDeMonstros::tick(double agora, double dt) {
    std::vector<Esperando> agora_e;
    // What is due is moved out before any of it runs: a function that calls `depois` would
    // otherwise change the list while it is being walked. What it adds waits for a later step.
    // Arrows released here already fly in the loop below.
    std::erase_if(esperando_, [&](Esperando& e) {
        if (e.quando > agora) return false;
        agora_e.push_back(std::move(e));
        return true;
    });
    for (const Esperando& e : agora_e) e.f();

    std::erase_if(voando_, [&](Voando& v) {
        const double passo = std::min(dt, v.resta);
        const Vec2 antes = v.pos;
        v.pos.x += v.vel.x * passo / 1000, v.pos.y += v.vel.y * passo / 1000;
        v.resta -= passo;
        const Conexao::Ref cx = s_.presentes.do_personagem(v.quem);
        const Posicao* p = lugar(cx);
        // The whole stretch of this step is tested, not just its end: in 200 ms an arrow at 300 px
        // a second covers 60 px and could leap over a body of 22. Only the player it was meant for
        // is tested; on a miss it flies on until its time is up.
        if (!p || p->mapa != v.m->mapa || ate_o_trecho(*p, antes, v.pos) > CORPO_PX) return v.resta <= 0;
        acertar(*v.m, cx, v.rolagem, "p", false);
        return true;
    });
}
