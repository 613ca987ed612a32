/*
 * Plays a monster's blow on its figure: investir holds the crouching picture until the blow falls
 * and drives Investida::passo, first away from the victim, then forward and home. It only writes
 * passo; whoever places the figure must add it each frame.
 */
#include "cliente/jogo/monstros/investida.h"

#include <algorithm>

#include "comum/js.h"
#include "motor/palco/transicao.h"

namespace {

constexpr int ENCOLHE = 1;  // the picture in which it crouches; the next one strikes
constexpr double VOLTA_S = 0.2;
constexpr double RECUO = 0.12, SALTO = 0.3;  // parts of its height

}  // namespace

void investir(const Alvo& m, Vec2 rumo, double ate_bater_ms) {
    if (!m || !m->a || JS::agora() < m->lembrar<Investida>().bate_em) return;
    Ator& a = *m->a;
    a.virar(rumo.x, rumo.y);
    a.tocar("attack", true);
    SpriteAnimado* s = a.sprite();
    if (!s || !a.tocando("attack")) return;
    m->lembrar<Investida>().bate_em = JS::agora() + ate_bater_ms;
    const double espera_s = ate_bater_ms / 1000;
    const Sequencia& golpe = s->quadros()->find(a.anim())->second;
    s->por_quadro(ENCOLHE);
    // Stretches one picture over the whole wait: at 10 pictures a second and 390 ms this is 1 /
    // (10 * 0.39), about 0.26, so 0.1 s lasts 0.39 s.
    s->velocidade = 1 / (golpe.por_segundo * espera_s);

    const Vec2 para = rumo.normal();
    // A figure 40 high draws back 4.8 px and leaps 12 px.
    const Vec2 recuo = para * -std::clamp(a.altura() * RECUO, 3.0, 8.0),
               salto = para * std::clamp(a.altura() * SALTO, 7.0, 16.0);
    transicao(*s)
        .conduzir(espera_s, curva::quadrado_sai,
                  [m, recuo](double t) { m->lembrar<Investida>().passo = recuo * t; })
        .chamar([m, s] {
            if (m->a && m->a->tocando("attack")) s->velocidade = 1;
        })
        .conduzir(VOLTA_S, curva::quadrado_entra,
                  [m, salto](double t) { m->lembrar<Investida>().passo = salto * (1 - t); });
}
