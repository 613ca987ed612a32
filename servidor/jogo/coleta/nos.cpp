/*
 * Remembers what strokes have taken from each node, and until when an emptied one stays gone.
 * `guardar` writes the charges after each stroke; for an emptied node it also notes the end time,
 * opens the tiles it blocked and tells those near. Readers compare end times with the clock, so a
 * node counts as back even before its old entry is swept out.
 */
#include "servidor/jogo/coleta/nos.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/texto.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr size_t OID_MAX = 80, CARGAS_MAX = 20000, VAZIOS_MAX = 5000;
constexpr double AVISO_CORTE_PX = 2400;
constexpr double ARREDONDOU_PX = 1;  // players' games say the foot in whole pixels

std::pair<int, int> tile(double x, double y) {
    // `floor` sends -0.5 to tile -1; the cast alone would make it 0.
    return {static_cast<int>(std::floor(x / TILE)), static_cast<int>(std::floor(y / TILE))};
}

}  // namespace

NosDeColeta::Peca NosDeColeta::dita(const Valor& m) {
    return {std::string(texto::primeiros(JS::texto(m["oid"]), OID_MAX)), m["asset"].texto(), JS::num(m["x"]),
            JS::num(m["y"])};
}

bool NosDeColeta::no_mapa(const Peca& p) const {
    // Until the map is ready every piece is accepted.
    if (!s_.mapa->pronto()) return true;
    // Must precede the lookup, which turns the coordinates into the indices of one chunk.
    if (!s_.mapa->dentro(p.x, p.y)) return false;
    const double lado = s_.mapa->CH * TILE;
    const auto pedaco = s_.mapa->pedaco(static_cast<int>(p.x / lado), static_cast<int>(p.y / lado));
    return pedaco && std::ranges::any_of(pedaco->props.elementos(), [&](const Valor& e) {
               return e["oid"].vista() == p.oid && e["id"].vista() == p.pid &&
                      std::abs(e["x"].real() - p.x) <= ARREDONDOU_PX &&
                      std::abs(e["y"].real() - p.y) <= ARREDONDOU_PX;
           });
}

RegrasColeta::Carga NosDeColeta::agora(const std::string& oid, const RegrasColeta::Limite& limite) const {
    const auto c = cargas_.find(oid);
    return RegrasColeta::cargas_agora(c == cargas_.end() ? std::nullopt : std::optional(c->second), limite,
                                      JS::agora(), s_.acaso);
}

void NosDeColeta::guardar(const Conexao::Ref& cx, const Peca& p, const RegrasColeta::Carga& carga) {
    cargas_[p.oid] = carga;
    // Over the cap, records with no charge on its way are dropped, since a missing record means
    // full. Those still waiting stay, even if the table remains too large.
    if (cargas_.size() > CARGAS_MAX) std::erase_if(cargas_, [](const auto& c) { return !c.second.prox; });
    if (carga.n > 0) return;

    const double ate = carga.prox.value_or(0);
    vazios_[p.oid] = ate;
    if (const Valor d = dados().obter("assets_catalog")["props"][p.pid]; d["collide"].logico()) {
        const int largura = std::max(1, static_cast<int>(d["footprint"][0].inteiro(1)));
        const auto [x, y] = tile(p.x, p.y);
        // The tiles lie in the row of the foot, centred on it. At tile 10 a width of 3 opens 9 to
        // 11; a width of 2 opens 9 and 10.
        for (int i = 0; i < largura; ++i) abertos_[{x - largura / 2 + i, y}] = ate;
    }
    if (vazios_.size() > VAZIOS_MAX) esquecer_cheios();
    auto outros = s_.mundo->em_volta(Posicao::MUNDO, p.x, p.y, AVISO_CORTE_PX);
    // The gatherer is left out because the answer to his stroke already carries `ate`.
    std::erase(outros, cx);
    s_.rede.avisar(outros, "coleta:cortado", dic({{"oid", p.oid}, {"ate", ate}}));
}

void NosDeColeta::esquecer_cheios() {
    const auto cheio = [agora = JS::agora()](const auto& v) { return v.second <= agora; };
    std::erase_if(vazios_, cheio), std::erase_if(abertos_, cheio);
}

bool NosDeColeta::aberto(double x, double y) const {
    const auto a = abertos_.find(tile(x, y));
    // The time is checked here because ended entries stay in the table until a sweep.
    return a != abertos_.end() && a->second > JS::agora();
}

Valor NosDeColeta::cortados() {
    esquecer_cheios();
    const Valor r = Valor::nova_lista(vazios_.size());
    for (const auto& [oid, ate] : vazios_) r.juntar(lista({oid, ate}));
    return r;
}
