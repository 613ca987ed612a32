#include "servidor/jogo/habilidades/amparos.h"

#include <algorithm>
#include <utility>

#include "comum/js.h"
#include "comum/regras/habilidades/licencas.h"
#include "servidor/ficha/status_vivo.h"

namespace {

// A heal follows its cast after so long, and a blow is told late.
constexpr double CURA_DEMORA_MS = 1800, GOLPE_ATRASA_MS = 1000;
constexpr double FICA_MS = 300000;  // a shield that lasts until it is used up
// Of his life: all that he may have in store; what luck adds to it, at once and each ms; what others may lend him.
constexpr double JUNTOS_MAX = 3, SORTE = 0.15, SORTE_MS = 1e-6, EMPRESTADO = 0.8, EMPRESTADO_MS = 5e-5;
constexpr double SEMPRE_MS = 30000, CARGAS_MAX = 5, CARGAS_MS = 45000;
// So long it helps him that a monster fell; so late his game may tell a price.
constexpr double QUEDA_MS = 6000, PRECO_ATRASA_MS = 4000;

}  // namespace

void Amparos::abrir(const Conexao::Ref& cx, const Amparo& a) {
    const double soltas = a.por_carga > 0 ? std::min(CARGAS_MAX, 1 + cargas(cx)) : 0;
    if (soltas > 0) cargas_ = 0;
    if (const Valor serie = passiva_do_tipo(cx->ch, "serieGolpes"); !serie.nulo())
        carregar(1 / std::max(1.0, serie["usos"].real()));
    if (a.preco > 0 && deve_ <= 0) deve_desde_ = JS::agora();
    deve_ += a.preco;
    juntar(a.vida + a.por_carga * soltas, a.dura_ms + CURA_DEMORA_MS);
    juntar(a.fica, FICA_MS);
    juntar(0, a.dura_ms + GOLPE_ATRASA_MS, a.reduz, a.bebe);
    regenerar(a.regenera_ms);
}

void Amparos::juntar(double vida, double ms, double reduz, double bebe) {
    if (std::max({vida, reduz, bebe}) <= 0) return;
    const double agora = JS::agora();
    std::erase_if(todos_, [&](const Um& a) {
        return a.ate <= agora || std::max({a.vida, a.reduz, a.bebe}) <= 0;
    });
    double tem = 0;
    for (const Um& a : todos_) tem += a.vida;
    todos_.push_back({agora + ms, std::clamp(JUNTOS_MAX - tem, 0.0, vida), reduz, bebe});
}

// Friends who shield each other do not live for ever either.
void Amparos::emprestar(double vida, double ms) {
    const double agora = JS::agora();
    emprestado_ = std::max(0.0, emprestado_ - (agora - emprestado_em_) * EMPRESTADO_MS);
    emprestado_em_ = agora;
    const double vale = std::clamp(EMPRESTADO - emprestado_, 0.0, vida);
    emprestado_ += vale;
    juntar(vale, ms);
}

// A second one only makes the first last longer.
void Amparos::regenerar(double ms) {
    const double agora = JS::agora(), mais = agora + ms - std::max(regenera_ate_, agora);
    if (mais <= 0) return;
    regenera_ate_ = agora + ms;
    juntar(mais * AmparoConstante::REGENERA, ms + CURA_DEMORA_MS);
}

void Amparos::bateu(double vida, double falta) {
    for (Um& a : todos_)
        if (a.ate > JS::agora() && a.bebe > 0)
            a.vida = std::max(a.vida, std::min(a.vida + vida * a.bebe, falta));
}

void Amparos::derrubou(const Conexao::Ref& cx) { juntar(sempre(cx).queda, QUEDA_MS); }

void Amparos::carregar(double quantas) {
    const double agora = JS::agora();
    cargas_ = std::min(CARGAS_MAX, (cargas_ate_ > agora ? cargas_ : 0) + quantas);
    cargas_ate_ = agora + CARGAS_MS;
}
double Amparos::cargas(const Conexao::Ref& cx) {
    const double agora = JS::agora(), desde = std::exchange(cargas_em_, agora), cada = sempre(cx).carrega_ms;
    if (cada > 0) carregar((agora - desde) / cada);
    return cargas_ate_ > agora ? cargas_ : 0;
}

// Talents and passives are many to read, and change in peace only.
const AmparoConstante& Amparos::sempre(const Conexao::Ref& cx) {
    const Valor& passivas = cx->ch["passBar"];
    const double agora = JS::agora(), ha = agora - sempre_em_;
    if (!sempre_de_.mesmo(passivas) || ha < 0 || ha >= SEMPRE_MS)
        sempre_ = ampara_sempre(cx->ch, status_vivo(cx)), sempre_de_ = passivas, sempre_em_ = agora;
    return sempre_;
}

double Amparos::resta(const Conexao::Ref& cx, double perdida) {
    const AmparoConstante& dele = sempre(cx);
    double parte = (1 - dele.reduz) * (1 - dele.dor * std::clamp(perdida, 0.0, 1.0));
    parte *= 1 - dele.por_carga * cargas(cx);
    for (const Um& a : todos_)
        if (a.ate > JS::agora()) parte *= 1 - a.reduz;
    return parte;
}

double Amparos::pagar(const Conexao::Ref& cx, double pede) {
    const double agora = JS::agora();
    const AmparoConstante& dele = sempre(cx);
    const double cabe = SORTE + dele.cabe,
                 junta = std::max(0.0, agora - folego_em_) * (SORTE_MS + dele.vida_ms);
    folego_ = folego_ < 0 ? cabe : std::min(cabe, folego_ + junta);
    folego_em_ = agora;
    regenerar(dele.regenera_ms);
    // A price that his game keeps quiet about is taken off what would heal him.
    if (deve_ > 0 && agora - deve_desde_ > PRECO_ATRASA_MS) deve_ = gastar(deve_);
    const double falta = gastar(pede);
    negado += falta;
    return falta;
}

// Gives what he did not have.
double Amparos::gastar(double falta) {
    const double agora = JS::agora();
    const auto tirar = [&falta](double& de) {
        const double n = std::clamp(de, 0.0, falta);
        de -= n, falta -= n;
    };
    // What ends first is used first.
    std::ranges::sort(todos_, {}, &Um::ate);
    for (Um& a : todos_)
        if (a.ate > agora) tirar(a.vida);
    tirar(folego_);
    return falta;
}
