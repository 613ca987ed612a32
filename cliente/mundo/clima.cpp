/*
 * Turns the clock, the land under the hero and the roof over him into darkness, tint, weather and
 * a list of lights. In each frame `ao_quadro` settles `escuro` first, since the buildings, the
 * lamps and `lumes` read it, then hands colours and lights to the sky and lastly looks whether the
 * weather has changed. `abrigar` and `ao_ar_livre` switch between room and open air, and `esc`
 * overrides the night's colour and strength. With the sky turned off in the settings, `ao_quadro`
 * does nothing at all.
 */
#include "cliente/mundo/clima.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/mundo/ceu.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "motor/palco/palco.h"

namespace {

constexpr double LAMPADAS = 0.35;     // as dark as that, people light their lamps
constexpr double JANELAS = 0.5;       // and houses their windows
constexpr double MINIMO = 0.02;       // nobody sees a light by day
constexpr double PENUMBRA = 0.3;      // under a roof
constexpr double SALA_DE_DIA = 0.12;  // the same in a room with windows
constexpr double SALA_DE_NOITE = 0.42;
constexpr double BRILHO_SOB_TETO = 0.35;  // there people keep their colours
constexpr Cor COR_DA_PENUMBRA{0.11, 0.05, 0.04};
constexpr Cor COR_DA_CHUVA{32 / 255.0, 48 / 255.0, 72 / 255.0};
constexpr double ALFA_DA_CHUVA = 0.15;  // rain darkens even the day
// The ground under a lamp is a little darker than by day, and warmer.
constexpr double LAMPADA_ABRE = 0.78, LAMPADA_BRILHA = 0.17;
constexpr Cor COR_DA_TOCHA{1, 150 / 255.0, 64 / 255.0}, COR_DA_LAMPADA{1, 179 / 255.0, 71 / 255.0};

Valor horas(double a, double b) { return lista({a, b}); }

// From b to a the shorter way round the clock, in (-12, 12].
double desde(double a, double b) {
    // The second `fmod` brings negative differences into 0 to 24. From 23 to 1 o'clock: -22
    // becomes 2; from 1 to 23: 22 becomes -2.
    const double d = std::fmod(std::fmod(a - b, 24.0) + 24, 24.0);
    return d > 12 ? d - 24 : d;
}
double preso(double v) { return std::clamp(v, 0.0, 1.0); }

bool com_tocha() {
    // One that has run out may still be in the list, so its end is compared with the clock.
    for (const Valor& b : estado().character["buffsServidor"].elementos())
        if (b["perg"] == Valor("tocha") && b["until"].real() > JS::agora()) return true;
    return false;
}

}  // namespace

Clima::Clima(Mundo& mundo, Visual* alvo) : mundo_(&mundo), alvo_(alvo) { nome = "Clima"; }

Valor Clima::cfg() {
    const Valor c = dic(
        {{"ligado", true},
         {"minutosDia", 120},
         {"inicio", 8},
         {"noite", dic({{"cor", "#0b1530"}, {"alpha", 0.62}})},
         {"tarde", dic({{"cor", "#ff8a3c"}, {"alpha", 0.18}})},
         {"chuva",
          dic({{"biomas", lista({"floresta", "campo"})}, {"horas", lista({horas(13, 16), horas(1, 3)})}})},
         {"neve", dic({{"biomas", lista({"neve"})}, {"horas", lista({horas(6, 9), horas(18, 21)})}})},
         {"areia", dic({{"biomas", lista({"deserto"})}, {"horas", lista({horas(11, 14)})}})}});
    // An entry of the table replaces the whole default of that name: a `noite` with only a colour
    // has no `alpha` left.
    for (const auto& [chave, valor] : dados().obter("game")["clima"].itens()) c.por(chave, valor);
    return c;
}

double Clima::hora() const {
    if (hora_fixa >= 0) return hora_fixa;
    const Valor c = cfg();
    const double dia = c["minutosDia"].real() * MINUTO_MS;
    // Written this way round it also catches a NaN; without a usable length of day it is noon.
    if (!(dia > 0)) return 12;
    // With 120 minutes a day and a start at 8, an hour lasts five minutes, and 60 minutes into the
    // cycle it is 20 o'clock.
    return std::fmod(std::fmod(JS::agora(), dia) / dia * 24 + c["inicio"].real(), 24);
}

Clima::Luz Clima::luz(double h) {
    const Valor c = dados().obter("game")["clima"]["ciclo"];
    const double noite = c["noiteInicio"].real(18), dia = c["noiteFim"].real(6);
    const double t = std::max(0.01, c["transicaoH"].real(1));
    // Hours since nightfall and since daybreak, negative before them. Each change is centred on
    // its hour: with nightfall at 18 and t = 1, it is 0.25 dark at 17:45 and 0.75 at 18:15.
    const double a = desde(h, noite), b = desde(h, dia);
    Luz l;
    if (std::abs(a) < t / 2)
        l.escuro = preso(0.5 + a / t);
    else if (std::abs(b) < t / 2)
        l.escuro = preso(0.5 - b / t);
    else
        l.escuro = noite > dia ? h >= noite || h < dia : h >= noite && h < dia;
    // With 18, 6 and t = 1 the tint is full at 17:30 and gone an hour to either side; in the
    // morning it reaches 0.6 at 6:15.
    l.tarde = std::min(1.0, preso(1 - std::abs(a + t / 2) / t) + 0.6 * preso(1 - std::abs(b - t / 4) / t));
    return l;
}

bool Clima::na_janela(const Valor& janelas, double h) {
    return std::ranges::any_of(janelas.elementos(), [&](const Valor& j) {
        const double a = j[0].real(), b = j[1].real();
        // A window whose ends are equal holds no hour.
        return a <= b ? h >= a && h < b : h >= a || h < b;
    });
}

std::string Clima::tempo_em(std::string_view bioma, double h) {
    const Valor c = cfg();
    // Where several kinds fit the same land and hour, the first in this order wins.
    for (const char* tipo : {"chuva", "neve", "areia"}) {
        const auto biomas = c[tipo]["biomas"].elementos();
        if (std::ranges::find(biomas, Valor(bioma)) != biomas.end() && na_janela(c[tipo]["horas"], h))
            return tipo;
    }
    return "";
}

std::string Clima::tempo_agora() const {
    if (sob_teto_ || !alvo_) return "";
    const Valor sem = dados().obter("game")["render"]["modoLeve"]["semClima"];
    if (sem.logico(true) && config().get_("modoLeve").logico()) return "";
    const Vec2 onde = alvo_->posicao;
    return tempo_em(mundo_->mapa.pack_em(onde.x, onde.y), hora());
}

void Clima::ao_entrar() {
    if (cfg()["ligado"].logico(true)) ceu_ = &criar<Ceu>();
}

void Clima::abrigar(std::function<Luzes()> quais, bool janelas) {
    sob_teto_ = true, janelas_ = janelas;
    luzes = std::move(quais);
    // The drops vanish at once, but `atual` keeps its word until the next frame, which reports the
    // change.
    if (ceu_) ceu_->limpar();
}

void Clima::ao_ar_livre() {
    sob_teto_ = false, luzes = {};
    // Set right away, so that nobody reads the room's full darkness before the next frame.
    escuro = luz(hora()).escuro;
}

void Clima::ao_quadro(double dt) {
    if (!ceu_) return;
    tempo_ += dt;
    const Valor c = cfg();
    // A roof counts as full night without dusk, so that lamps burn in there; how dark the film
    // gets is decided below.
    const Luz l = sob_teto_ ? Luz{1, 0} : luz(hora());
    escuro = l.escuro;
    mundo_->predios_tick(escuro < JANELAS);

    Cor cor = Cor::de(JS::texto(JS::ou(esc["noite"]["cor"], c["noite"]["cor"])), "#0b1530");
    double alfa = JS::nz(esc["noite"]["alpha"], c["noite"]["alpha"]).real() * escuro;
    // The order matters: half-light replaces the night's colour and strength, windows then correct
    // the strength alone, from 0.12 by day to 0.42 by night, and rain comes last as a lower limit.
    if (penumbra()) cor = COR_DA_PENUMBRA, alfa = PENUMBRA;
    if (penumbra() && janelas_) alfa = std::lerp(SALA_DE_DIA, SALA_DE_NOITE, luz(hora()).escuro);
    if (atual == "chuva" && alfa < ALFA_DA_CHUVA) cor = COR_DA_CHUVA, alfa = ALFA_DA_CHUVA;
    ceu_->tarde(
        Cor::de(JS::texto(c["tarde"]["cor"]), "#ff8a3c").com_alfa(c["tarde"]["alpha"].real() * l.tarde));
    if (const bool acesa = escuro > LAMPADAS; acesa != acesa_) {
        acesa_ = acesa;
        acendeu.emitir(acesa);
    }
    // After `escuro` has its new value, because `lumes` scales its lights by it.
    ceu_->noite(cor.com_alfa(alfa), lumes());

    if (std::string agora = tempo_agora(); agora != atual) {
        atual = std::move(agora);
        ceu_->tempo(atual);
        mudou_clima.emitir(atual);
    }
}

Clima::Lume Clima::do_heroi() const {
    const Valor h = cfg()["luzHeroi"];
    const double t = tempo_ * 1000, zoom = palco().mundo_na_tela().escala();
    // The two sines together stay within -1 and 1, so 0.05 means at most five percent either way.
    const double tremor = 1 + h["tremor"].real(0.05) * (0.6 * std::sin(t / 90) + 0.4 * std::sin(t / 37));
    const double tocha =
        com_tocha() ? 1 + JS::ou(dados().obter("game")["pergaminhosBuff"]["tocha"]["luzMais"], 1.0) : 1;
    // `esc_fator` counts only while `esc` is set, even if it was left in place.
    const double raio =
        h["raio"].real(150) * tocha * tremor * zoom * (!esc.nulo() && esc_fator ? esc_fator() : 1);
    return {palco().para_tela(alvo_->posicao_global() - Vec2(0, 20)),
            raio,
            std::min(1.0, h["clareia"].real(0.95) * escuro),
            raio,
            h["brilho"].real(0.3) * (penumbra() ? BRILHO_SOB_TETO : escuro),
            Cor::de(JS::texto(h["cor"]), "#ffc46b")};
}

std::vector<Clima::Lume> Clima::lumes() const {
    std::vector<Lume> r;
    const double zoom = palco().mundo_na_tela().escala();
    if (escuro > MINIMO && alvo_) r.push_back(do_heroi());
    const Ret tela({}, palco().tamanho());
    if (luzes)
        for (const auto& [x, y, raio, forca] : luzes()) {
            const Vec2 onde = palco().para_tela({x, y});
            // The margin is wider than the light's own reach of 1.1, so a lamp just off the screen
            // still shines in.
            if (!tela.crescido(1.6 * raio * zoom).contem(onde)) continue;
            r.push_back(
                {onde, 1.1 * raio * zoom, forca, 0.9 * raio * zoom, penumbra() ? 0.05 : 0.4, COR_DA_TOCHA});
        }
    // The hero's and the room's lights stand before the lamps of the world and keep their places;
    // only what follows is sorted and cut.
    const size_t primeiros = std::min(r.size(), MAXIMO);
    if (escuro > MINIMO)
        for (const Prop* p : mundo_->luzes) {
            if (!p->visivel) continue;
            const Aparencia& a = p->aparencia();
            // The radius breathes between 0.88 and 1 of its size, and the place in the sine keeps
            // neighbouring lamps out of step.
            const double raio = a.luz_raio * (0.94 + 0.06 * std::sin(tempo_ * 1000 / 180 + p->pe.x)) * zoom;
            const Vec2 onde = palco().para_tela(p->pe + Vec2(0, a.luz_dy));
            if (!tela.crescido(1.6 * raio).contem(onde)) continue;
            r.push_back({onde, 1.1 * raio, std::min(1.0, LAMPADA_ABRE * escuro), raio,
                         LAMPADA_BRILHA * escuro, COR_DA_LAMPADA});
        }
    if (r.size() <= MAXIMO) return r;
    // Of too many lamps those at the edge of the screen are left out.
    std::ranges::stable_sort(r.begin() + static_cast<long>(primeiros), r.end(), {},
                             [&](const Lume& l) { return l.onde.distancia(tela.meio()); });
    r.resize(MAXIMO);
    return r;
}
