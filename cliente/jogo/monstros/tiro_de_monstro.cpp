#include "cliente/jogo/monstros/tiro_de_monstro.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double METRO = 29, ACERTA_PX = 14, ACERTA_BARCO_PX = 26, SOBRA_MS = 120;
constexpr double SOLTA_MS = 60;  // the shot is in the air already

Valor habilidades() { return dados().obter("game")["mobAbilities"]; }

// The word of the first rule that fits into the monster's name.
std::string por_palavra(const Valor& regras, const Mob& m, const char* chave) {
    const std::string nome = texto::minusculo(m.t["name"].vista());
    for (const Valor& r : regras.elementos())
        for (const Valor& p : r["words"].elementos())
            if (nome.find(p.vista()) != std::string::npos) return r[chave].texto();
    return {};
}

Valor projetil_de(const Mob& m) {
    const std::string qual =
        JS::v(m.t["proj"]) ? m.t["proj"].texto() : por_palavra(habilidades()["rules"], m, "proj");
    const Valor p = habilidades()["projectiles"][qual];
    if (p.nulo()) return {};
    const Valor r = dic({{"key", qual}});
    r.fundir(p);
    return r;
}

// Fills until the blow falls.
class Aviso : public Visual {
  public:
    Aviso(double raio, double ms) : raio_(raio), ms_(ms) { linha = -60; }
    void ao_quadro(double) override {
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
    if (!proj.nulo()) jogo.cena().nomes->criar<TiroDeMonstro>(jogo, m, proj);
    return SOLTA_MS;
}

double TiroDeMonstro::marcar_area(Jogo& jogo, const Alvo& m) {
    const Valor H = habilidades();
    const std::string qual = por_palavra(H["skillRules"], *m, "skill");
    const Valor skill = H["skills"][qual.empty() ? H["defaultSkill"].vista() : std::string_view(qual)];
    if (skill.nulo() || JS::v(skill["volley"])) return atirar(jogo, m);
    const double ms = JS::ou(skill["delay"], 1000.0);
    auto& a = jogo.cena().objetos->criar<Aviso>(JS::ou(skill["radius"], 1.0) * METRO, ms);
    a.posicao = jogo.jogador->centro();
    return ms;
}

TiroDeMonstro::TiroDeMonstro(Jogo& jogo, const Alvo& m, Valor proj) : jogo_(jogo), proj_(std::move(proj)) {
    for (const Valor& f : proj_["frames"].elementos()) {
        Textura t = f.vista().find('/') != std::string_view::npos ? Ator::textura(f.vista())
                                                                  : Efeitos::textura(f.vista());
        if (t) quadros_.push_back(std::move(t));
    }
    if (!quadros_.empty()) textura = quadros_.front();
    const double escala_dele = JS::ou(proj_["scale"], JS::v(proj_["cannon"]) ? 0.6 : 1.0);
    escala = {escala_dele, escala_dele};
    posicao = m->meio();
    const Vec2 falta = meta() - posicao;
    const double d = std::max(1.0, falta.comprimento()), vel = JS::ou(proj_["speed"], 300.0);
    vel_ = falta / d * vel;
    const Valor guiado = dados().obter("game")["combat"]["projetilGuiado"];
    const bool segue = guiado.eh_dic() && guiado["ativo"].logico(true);
    giro_ = segue ? JS::ou(guiado["giro"], 6.0) : 0;
    resta_ms_ = d / vel * 1000 * (segue ? JS::ou(guiado["tempoMais"], 2.5) : 1) + SOBRA_MS;
    const std::string_view k = proj_["key"].vista();
    aponta_ = JS::v(proj_["girar"]) || k == "flecha" || k == "pedra" || k == "canhao";
    rotacao = aponta_ ? vel_.angulo() : 0;
}

Vec2 TiroDeMonstro::meta() const { return jogo_.jogador->posicao - Vec2(0, 17); }

void TiroDeMonstro::ao_quadro(double) {
    const double dt = relogio_.passo();
    idade_ms_ += dt * 1000, resta_ms_ -= dt * 1000;
    const Vec2 falta = meta() - posicao;
    if (giro_ > 0 && !jogo_.vida->morto) {
        const double quer = std::remainder(falta.angulo() - vel_.angulo(), 2 * M_PI);
        vel_ =
            Vec2::do_angulo(vel_.angulo() + std::clamp(quer, -giro_ * dt, giro_ * dt)) * vel_.comprimento();
    }
    posicao += vel_ * dt;
    const std::string_view k = proj_["key"].vista();
    if (k == "pedra" || k == "canhao")
        rotacao += 10 * dt;
    else if (aponta_)
        rotacao = vel_.angulo() + proj_["rot"].real() * M_PI / 180;
    if (quadros_.size() > 1)
        textura = quadros_[static_cast<size_t>(idade_ms_ / JS::ou(proj_["frameMs"], 70.0)) % quadros_.size()];

    const bool chegou = falta.comprimento() < (jogo_.barco->dentro ? ACERTA_BARCO_PX : ACERTA_PX);
    if (!chegou && resta_ms_ > 0) return;
    if (chegou) Efeitos::tocar(jogo_.mundo, posicao, proj_["hitFrames"], JS::ou(proj_["hitScale"], 1.4));
    liberar();
}
