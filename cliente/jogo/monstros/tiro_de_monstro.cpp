/*
 * Shows a monster's attacks from afar: a single shot, a volley, or a marked circle that fills
 * until the blow lands. The entry points look up the monster's projectile or skill in the "game"
 * table, start the picture and return at once with the length of the gesture in milliseconds. A
 * shot then lives on as a Voo, a circle as an Aviso that frees itself.
 */
#include "cliente/jogo/monstros/tiro_de_monstro.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/habilidades/voo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/monstros/armas_de_monstro.h"
#include "motor/palco/pintor.h"
#include "motor/tempo/cronometro.h"

namespace {

constexpr double ACERTA_PX = 14, ACERTA_BARCO_PX = 26, SOBRA_MS = 120;
constexpr double SOLTA_MS = 60;  // the shot is in the air already
constexpr double ENTRE_TIROS_MS = 160;
constexpr Vec2 ABRE{22, 10};  // a volley spreads so much

Valor habilidades() { return dados().obter("game")["mobAbilities"]; }

// The entry is merged into a fresh dictionary, so that adding "key" leaves the shared table alone;
// lancar needs that key to choose the posture. The result is null when the table has no such
// projectile.
Valor projetil_de(const Mob& m, const char* sem_nenhum = "") {
    std::string qual = ArmasDeMonstro::tiro(m.t);
    if (qual.empty()) qual = sem_nenhum;
    const Valor p = habilidades()["projectiles"][qual];
    if (p.nulo()) return {};
    const Valor r = dic({{"key", qual}});
    r.fundir(p);
    return r;
}

// It flies at the hero, or so far beside him; he may step aside unless shots are guided.
void lancar(Jogo& jogo, const Alvo& m, const Valor& proj, Vec2 ao_lado = {}) {
    // The flight is given this function rather than a fixed point, so the hero's place can be read
    // anew. It yields nothing once he is dead.
    const auto heroi = [&jogo, ao_lado]() -> std::optional<Vec2> {
        if (jogo.vida->morto) return {};
        return jogo.jogador->posicao + ao_lado - Vec2(0, 17);
    };
    const Valor guiado = dados().obter("game")["combat"]["projetilGuiado"];
    const bool segue = guiado.eh_dic() && guiado["ativo"].logico(true);
    const std::string_view k = proj["key"].vista();
    Voo v{
        .de = m->meio(), .para = jogo.jogador->posicao, .segue = heroi, .vel = JS::ou(proj["speed"], 300.0)};
    // At 600 pixels and a speed of 300 the flight may last 2000 + 120 ms; a guided shot with the
    // default factor of 2.5 gets 5000 + 120, since it may have to chase him.
    v.limite_ms =
        v.de.distancia(v.para) / v.vel * 1000 * (segue ? JS::ou(guiado["tempoMais"], 2.5) : 1) + SOBRA_MS;
    v.quadros = Fx::nomes(proj["frames"]), v.ms = JS::ou(proj["frameMs"], 70.0);
    v.escala = JS::ou(proj["scale"], JS::v(proj["cannon"]) ? 0.6 : 1.0) * Fx::PIXEL;
    v.cor = Cor::de(JS::ou(proj["color"], "#ffffff"));
    v.como = k == "pedra" || k == "canhao"           ? Postura::RODA
             : k == "flecha" || JS::v(proj["girar"]) ? Postura::APONTA
                                                     : Postura::DE_PE;
    v.giro = segue ? JS::ou(guiado["giro"], 6.0) : 0;
    v.perto = jogo.barco->dentro ? ACERTA_BARCO_PX : ACERTA_PX;
    // The projectile is captured by value because the flight outlasts this call. Without a hit no
    // impact is drawn.
    v.fim = [&jogo, proj](const Chegada& c) {
        if (c)
            Fx::tocar(jogo, proj["hitFrames"], c.onde,
                      {.camada = CamadaDeFx::FRENTE, .escala = JS::ou(proj["hitScale"], 1.4) * Fx::PIXEL});
    };
    if (Sprite* s = v.lancar(jogo)) s->nome = "VooDeMonstro";
}

double saraivada(Jogo& jogo, const Alvo& m, int quantos) {
    const Valor proj = projetil_de(*m, "flecha");
    // Three shots start at 0, 160 and 320 ms and aim at (-22, -10), (0, 0) and (22, 10) beside the
    // hero. The monster is checked again before each, as it may be gone by then.
    for (int i = 0; i < quantos && !proj.nulo(); ++i)
        jogo.depois(i * ENTRE_TIROS_MS / 1000, [&jogo, m, proj, i] {
            if (m) lancar(jogo, m, proj, ABRE * (i - 1));
        });
    return SOLTA_MS;
}

// Fills until the blow falls.
class Aviso : public Visual {
  public:
    Aviso(double raio, double ms) : raio_(raio), ms_(ms) { adianta = -60; }
    void ao_quadro(double) override {
        // The full circle stays 120 ms longer, with its filling held at 1.
        if (relogio_.ms() > ms_ + 120) liberar();
    }
    void desenhar(Pintor& p) override {
        pintar_area(p, {.raio = raio_}, VAI_DOER, std::min(1.0, relogio_.ms() / ms_));
    }

  private:
    double raio_, ms_;
    Cronometro relogio_;  // the blow falls by the clock
};

}  // namespace

double TiroDeMonstro::atirar(Jogo& jogo, const Alvo& m) {
    const Valor proj = projetil_de(*m);
    // A monster without a projectile shows no shot, yet its gesture lasts as long.
    if (!proj.nulo()) lancar(jogo, m, proj);
    return SOLTA_MS;
}

double TiroDeMonstro::marcar_area(Jogo& jogo, const Alvo& m) {
    const Valor skill = habilidades()["skills"][ArmasDeMonstro::skill(m->t)];
    // An unknown skill falls back to the plain shot, and one with "volley" becomes a series of
    // shots with no circle.
    if (skill.nulo()) return atirar(jogo, m);
    if (JS::v(skill["volley"])) return saraivada(jogo, m, static_cast<int>(skill["volley"].inteiro()));
    const double ms = JS::ou(skill["delay"], 1000.0);
    auto& a = jogo.cena().objetos->criar<Aviso>(
        JS::ou(skill["radius"], 1.0) * METRO + RegrasCombate::FOLGA_DA_AREA, ms);
    // The place is taken once and does not follow him. The delay returned is the one the circle
    // fills by, so gesture and warning end together.
    a.posicao = jogo.jogador->centro();
    return ms;
}
