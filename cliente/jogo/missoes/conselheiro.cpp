#include "cliente/jogo/missoes/conselheiro.h"

#include <algorithm>
#include <limits>
#include <string_view>
#include <utility>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/terras.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

constexpr double AO_LADO = 5, ADIANTADA = 2;                    // levels: offers for him
constexpr int LOGO = 2, CACA = 3, PASSADA = 4, MUITO_CEDO = 5;  // whose turn it is (`vez`)
constexpr double VIZINHO = 20, LONGE = 60;                      // tiles
constexpr double PERTO = 400;                                   // … from the capital to the first harbour
constexpr double CACA_PERTO = 150;                              // … as monsters live everywhere
// Whom he is being led to counts as nearer, or the arrow would turn back and forth.
constexpr double A_CAMINHO = 0.8;

// The level from which he can bear it. Whom its giver trusts with it is old enough.
double suporta(const Valor& q) {
    const double nivel = JS::ou(q["nivel"], 1.0) - 1;
    return std::min(nivel, JS::ou(q["nivelMin"], nivel));
}

// The player himself has put the arrow to it.
bool escolhida(const Valor& q) { return !q.nulo() && q["id"].vista() == config().s["guiaMissao"].vista(); }

bool so_falta_falar(const Valor& q) {
    if (MissoesCliente::pronta(q)) return true;
    const auto passos = MissoesCliente::progresso(q);
    const auto i = std::ranges::find_if_not(passos, &MissoesCliente::Passo::ok) - passos.begin();
    return MissoesCliente::etapa(q)["objetivos"][static_cast<size_t>(i)]["t"].vista() == "falar";
}

// How far he goes for something else to do, in tiles.
double alcance(bool caca = false) {
    if (estado().nivel() >= Conselheiro::VIAJA) return std::numeric_limits<double>::infinity();
    return caca ? CACA_PERTO : PERTO;
}

// It is done by fighting, or ends among monsters that he cannot bear.
bool entre_fortes(const Valor& o) {
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    const Valor& onde = o["onde"];
    if (tipo == "matar" || tipo == "esfolar") return true;
    if (tipo == "ter") return JS::v(onde["monstro"]) || (onde.vazio() && !JS::v(o["entrega"]));
    if (tipo == "regiao") {
        const auto meio = TerraDeCaca::meio(alvo);
        return meio && !Cacada::em_paz(alvo, *meio / TILE);
    }
    if (tipo != "chegar") return false;
    const Vec2 la = ponto_de(onde["ponto"].eh_lista() ? onde["ponto"] : o["ponto"]);
    return !Cacada::em_paz(Terras::do_mundo().regiao(la), la);
}

bool numa_masmorra(const Valor& q) {
    return !MissoesCliente::pronta(q) &&
           std::ranges::any_of(MissoesCliente::etapa(q)["objetivos"].elementos(),
                               [](const Valor& o) { return o["t"].vista() == "chefe"; });
}

}  // namespace

bool Conselheiro::ligado() { return config().s["guiaMissao"].vista() != "off"; }

Valor Conselheiro::seguida() {
    if (!ligado()) return {};
    const std::string quer = config().s["guiaMissao"].texto();
    Valor primeira, historia;
    for (const Valor& id : ficha()["quests"].elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista());
        if (q.nulo()) continue;
        if (id.vista() == quer) return q;
        if (primeira.nulo()) primeira = q;
        if (historia.nulo() && !MissoesCliente::eh_caca(q)) historia = q;
    }
    return historia.nulo() ? primeira : historia;
}

Valor Conselheiro::da_seta(const Rumo& rumo) {
    // What he has just chosen holds, although the arrow has yet to follow.
    if (rumo.pacote && JS::v(config().s["pacoteDestino"])) return {};
    const Valor q = seguida();
    return escolhida(q) || !ligado() ? q : rumo.missao;
}

double Conselheiro::cedo(const Valor& q) {
    const double nivel = suporta(q);
    if (estado().nivel() >= nivel || MissoesCliente::pronta(q)) return 0;
    const auto passos = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    for (size_t i = 0; i < passos.size(); ++i)
        if (!passos[i].ok()) return entre_fortes(objetivos[i]) ? nivel : 0;
    return 0;
}

int Conselheiro::vez(const Valor& q) {
    const double acima = JS::ou(q["nivel"], 1.0) - estado().nivel();
    const bool caca = MissoesCliente::eh_caca(q);
    if (acima > ADIANTADA) return MUITO_CEDO;
    if (!JS::v(q["paralela"]) && !caca) return 0;
    return acima < -AO_LADO ? PASSADA : caca ? CACA : 1;
}

// He does not go far for a story that he is too young for, while somebody else needs him.
int Conselheiro::vez_dela(const Oferta& o) const {
    const bool espera =
        suporta(o.missao) > estado().nivel() && o.quem.pe.distancia(objetivos_.aqui()) > LONGE * TILE;
    const int dela = vez(o.missao);
    return dela == 0 && espera ? LOGO : dela;
}

Conselheiro::Rumo Conselheiro::rumo() {
    ouvir();
    Rumo r = escolher();
    // Before a long way he hears who stands beside him. The few steps to him do not make it a short one. A dungeon
    // does not wait, and who has fallen there goes back.
    const double longe = adiado_ == r.chave ? LONGE - VIZINHO : LONGE;
    adiado_.clear();
    if (r.alvo && r.alvo->pe.distancia(objetivos_.aqui()) > longe * TILE && !escolhida(r.missao) &&
        !numa_masmorra(r.missao))
        if (auto v = outro(r.missao, VIZINHO))
            adiado_ = r.chave, v->ate_nivel = r.ate_nivel, r = std::move(*v);
    ate_oferta_ = r.oferta["id"].texto();
    return r;
}

// Whoever hears of a quest and goes without it is not led there again on the way to something else.
void Conselheiro::ouvir() {
    const Hud* hud = jogo_.hud();
    const std::string npc = RegrasMissoes::missao(ate_oferta_)["npc"].texto();
    if (hud && !npc.empty() && hud->conversa->aberto_com(npc))
        ouve_ = ate_oferta_;
    else if (!ouve_.empty())
        recusadas_.insert(std::exchange(ouve_, {}));
}

Conselheiro::Rumo Conselheiro::escolher() {
    const Valor q = seguida();
    // A hunt goes on beside the story, not before it.
    if (MissoesCliente::eh_caca(q) && !escolhida(q))
        if (const auto o = oferta(); o && vez_dela(*o) == 0) return a_quem_oferece(*o);
    if (q.nulo()) {
        const bool mostra = dados().obter("game")["guiaMissao"]["proximaMissao"].logico(true) && ligado();
        const auto o = mostra ? oferta() : std::optional<Oferta>();
        // Who has been told everything goes on hunting as long as that makes him stronger.
        if (!o)
            return mostra && estado().nivel() < RegrasCombate::nivel_max() ? crescer(estado().nivel() + 1)
                                                                           : Rumo{};
        if (vez(o->missao) == MUITO_CEDO && o->quem.pe.distancia(objetivos_.aqui()) > LONGE * TILE)
            return crescer(o->missao["nivel"].real() - ADIANTADA);
        return a_quem_oferece(*o);
    }
    if (const double ate = cedo(q); ate > 0 && !escolhida(q)) return crescer(ate, q);
    const auto onde = objetivos_.de(q);
    // Nor does he go back far for one, while others live here: it is paid when he comes by.
    if (MissoesCliente::eh_caca(q) && !escolhida(q) && onde &&
        onde->pe.distancia(objetivos_.aqui()) > alcance(true) * TILE)
        return crescer(0, q);
    // Until a dungeon opens its door there are other things to do.
    if (!onde && numa_masmorra(q) && !escolhida(q))
        if (auto r = outro(q, alcance())) return *r;
    return {.missao = q, .alvo = onde, .chave = Objetivos::chave(q)};
}

Conselheiro::Rumo Conselheiro::crescer(double ate, const Valor& q) {
    if (auto r = outro(q, alcance())) return r->ate_nivel = ate, *r;
    const std::string quais = objetivos_.cacada.bando_do_nivel();
    return {.alvo = objetivos_.cacada.monstro(quais),
            .chave = quais,
            .ate_nivel = ate,
            .como = "Cace monstros do seu nível"};
}

std::optional<Conselheiro::Rumo> Conselheiro::outro(const Valor& q, double tiles) {
    for (const bool caca : {false, true}) {
        // Who waits for his word is worth some more steps.
        double menor = std::max(std::min(tiles, alcance(caca)), LONGE) * TILE;
        std::optional<Rumo> r;
        for (const Valor& id : ficha()["quests"].elementos()) {
            const Valor outra = RegrasMissoes::missao(id.vista());
            if (outra.nulo() || outra["id"] == q["id"] || MissoesCliente::eh_caca(outra) != caca ||
                cedo(outra) > 0 || (tiles < LONGE && !so_falta_falar(outra)))
                continue;
            const auto d = objetivos_.de(outra);
            const double longe = d ? d->pe.distancia(objetivos_.aqui()) : menor;
            if (longe >= menor) continue;
            menor = longe;
            r = Rumo{
                .missao = outra, .alvo = d, .chave = Objetivos::chave(outra), .como = outra["nome"].texto()};
        }
        if (r) return r;
    }
    const auto o = oferta(tiles);
    return o ? std::optional(a_quem_oferece(*o)) : std::nullopt;
}

Conselheiro::Rumo Conselheiro::a_quem_oferece(const Oferta& o) {
    return {
        .oferta = o.missao, .alvo = o.quem, .chave = frase("prox|%s", o.missao["id"]), .como = o.quem.nome};
}

std::optional<Conselheiro::Oferta> Conselheiro::oferta(std::optional<double> tiles) {
    if (!std::exchange(ofertas_valem_, true)) {
        ofertas_.clear();
        const Valor todas = dados().obter("quests")["quests"];
        for (const Valor& q : todas.elementos())
            if (jogo_.missoes->liberada(q))
                if (const auto quem = Objetivos::pessoa(q["npc"].vista())) ofertas_.push_back({q, *quem});
    }
    std::optional<Oferta> r;
    for (int qual = 0; qual <= (tiles ? CACA : MUITO_CEDO) && !r; ++qual) {
        double menor =
            tiles ? std::min(*tiles, alcance(qual == CACA)) * TILE : std::numeric_limits<double>::infinity();
        for (const Oferta& o : ofertas_) {
            const std::string id = o.missao["id"].texto();
            if (vez_dela(o) != qual || (tiles && recusadas_.contains(id)) ||
                (tiles && qual > 0 && qual != LOGO && suporta(o.missao) > estado().nivel()))
                continue;
            const double longe = o.quem.pe.distancia(objetivos_.aqui()) * (id == ate_oferta_ ? A_CAMINHO : 1);
            if (longe < menor) menor = longe, r = o;
        }
    }
    if (r) r->quem.nome += " — nova missão";
    return r;
}
