/*
 * Unpacks a grid of the world and answers which land and region a tile belongs to and how to walk
 * or sail between two points. The constructor fills vectors with one entry per cell, found through
 * indice, and nothing changes them afterwards. a_pe and por_mar both end in caminho, which moves
 * the ends to usable cells, searches from cell to cell and has esticado straighten the result.
 * passa is the one rule for a single step, shared by the search and by the straightening.
 */
#include "cliente/jogo/missoes/terras.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <numbers>
#include <queue>
#include <utility>

#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"

namespace {

constexpr size_t BYTES_DO_LUGAR = 6;
constexpr float EVITADA = 20;  // so many steps elsewhere are better than one there

// A number of so many bytes, the lowest first.
uint32_t numero(std::string_view bytes, size_t de, size_t quantos) {
    uint32_t n = 0;
    for (size_t i = 0; i < quantos; ++i)
        n |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[de + i])) << (8 * i);
    return n;
}

Valor ler_guia() {
    const auto bytes = descomprimir_gzip(pacote().ler("mapa/guia.json.gz").value_or(""));
    return bytes ? json_ou_nulo(*bytes) : Valor();
}

}  // namespace

const Terras& Terras::do_mundo() {
    static const Terras todas(ler_guia());
    return todas;
}

Terras::Terras(const Valor& guia)
    : regioes_(guia["terra"]),
      lado_(JS::ou(guia["CELL"], 1.0)),
      largura_(static_cast<int>(guia["tw"].real())),
      altura_(static_cast<int>(guia["th"].real())),
      passagens_(de_base64(guia["passa"].vista()).value_or("")) {
    const std::string bytes = de_base64(guia["comp"].vista()).value_or("");
    const size_t passo = JS::v(guia["comp16"]) ? 2 : 4;
    for (size_t i = 0; i + passo <= bytes.size(); i += passo) terras_.push_back(numero(bytes, i, passo));
    alto_mar_.resize(terras_.size());
    // em needs terras_ and the grid's size, so this can only run after they are filled. At the rim
    // em clamps to the edge cell, so the missing neighbours count like the rim itself.
    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x)
            alto_mar_[indice({x, y})] =
                em(Vec2(x, y) * lado_) == 0 && std::ranges::all_of(VIZINHAS, [&](Casa v) {
                    return em(Vec2(x + v.x, y + v.y) * lado_) == 0;
                });
    de_quem_.resize(terras_.size());
    for (const std::string& id : regioes_.chaves()) {
        // ids_ already holds "" at 0, so the first region gets 1 and a cell nobody claims keeps 0.
        // Where two regions list the same cell, the later one has it.
        for (const Lugar& l : da_regiao(id))
            if (const size_t i = indice(casa(l.tile)); i < de_quem_.size())
                de_quem_[i] = static_cast<uint8_t>(ids_.size());
        ids_.push_back(id);
    }
}

std::string_view Terras::regiao(Vec2 tile) const {
    const size_t i = de_quem_.empty() ? 0 : indice(casa(tile));
    return i < de_quem_.size() ? std::string_view(ids_[de_quem_[i]]) : "";
}

Terras::Casa Terras::casa(Vec2 tile) const {
    const auto em_que = [this](double x, int quantas) {
        // With cells of 4 tiles, x 11.5 falls into column 2. Whatever lies outside the world is
        // taken to the nearest edge cell.
        return static_cast<int>(std::clamp(std::floor(x / lado_), 0.0, quantas - 1.0));
    };
    return {em_que(tile.x, largura_), em_que(tile.y, altura_)};
}

uint32_t Terras::em(Vec2 tile) const {
    // std::clamp needs bounds in the right order, so an empty grid must be answered before casa is
    // called.
    if (largura_ <= 0 || altura_ <= 0) return 0;
    const size_t i = indice(casa(tile));
    return i < terras_.size() ? terras_[i] : 0;
}

bool Terras::alto_mar(Vec2 tile) const { return !alto_mar_.empty() && alto_mar_[indice(casa(tile))]; }

// Each cell knows the way to the right and to the three below it.
bool Terras::passa(Modo modo, Casa de, Casa ate) const {
    if (ate.x < 0 || ate.y < 0 || ate.x >= largura_ || ate.y >= altura_) return false;
    if (modo == Modo::PorMar) return alto_mar_[indice(de)] && alto_mar_[indice(ate)];
    // A way is stored once, in the upper or left cell of the pair, hence the swap. From (5,3) to
    // (4,3) bit 0 of (4,3) is read; from (5,3) to (4,4) it is bit 3 of (5,3).
    if (ate.y < de.y || (ate.y == de.y && ate.x < de.x)) std::swap(de, ate);
    const int bit = ate.y == de.y ? 0 : ate.x == de.x ? 1 : ate.x > de.x ? 2 : 3;
    const size_t i = indice(de);
    return i < passagens_.size() && (passagens_[i] >> bit & 1);
}

bool Terras::aberto(Modo modo, Vec2 de, Vec2 ate, const Pesos& pesos) const {
    // Two samples for each cell's length keep one sample and the next in the same cell or in
    // neighbours, as passa requires. Three cells make 6 samples; equal points make none, so i /
    // passos never divides by zero.
    const double passos = std::ceil(de.distancia(ate) / lado_ * 2);
    Casa antes = casa(de);
    for (double i = 1; i <= passos; ++i) {
        const Casa agora = casa(misturar(de, ate, i / passos));
        // Stepping into a dearer cell blocks the line, stepping out of one does not, so somebody
        // who is already inside can leave straight on.
        if (!(agora == antes) && (!passa(modo, antes, agora) || peso(pesos, agora) > peso(pesos, antes)))
            return false;
        antes = agora;
    }
    return true;
}

// Who stands in a nook, on a doorstep or at a quay begins beside it.
std::optional<Terras::Casa> Terras::com_saida(Modo modo, Casa c) const {
    // The square grows from the cell itself to 2 cells around on foot and 4 at sea, and the first
    // cell with any way out is taken.
    for (int longe = 0; longe <= (modo == Modo::APe ? 2 : 4); ++longe)
        for (int y = -longe; y <= longe; ++y)
            for (int x = -longe; x <= longe; ++x) {
                const Casa la{std::clamp(c.x + x, 0, largura_ - 1), std::clamp(c.y + y, 0, altura_ - 1)};
                for (const Casa& v : VIZINHAS)
                    if (passa(modo, la, {la.x + v.x, la.y + v.y})) return la;
            }
    return {};
}

double Terras::comprimento(const std::vector<Vec2>& pontos) {
    double tiles = 0;
    for (size_t i = 0; i + 1 < pontos.size(); ++i) tiles += pontos[i].distancia(pontos[i + 1]);
    return tiles;
}

std::vector<Vec2> Terras::a_pe(Vec2 de, Vec2 ate, double no_maximo) const {
    return passagens_.empty() || !ligadas(em(de), em(ate)) ? std::vector<Vec2>()
                                                           : caminho(Modo::APe, de, ate, no_maximo, {});
}
std::vector<Vec2> Terras::a_pe(Vec2 de, Vec2 ate, const Evita& evita) const {
    Pesos pesos;
    // The weights stand in the order of ids_, because peso looks them up through de_quem_. The
    // nameless entry at 0 always weighs 1.
    for (const std::string& id : ids_) pesos.push_back(!id.empty() && evita(id) ? EVITADA : 1);
    return passagens_.empty() || !ligadas(em(de), em(ate)) ? std::vector<Vec2>()
                                                           : caminho(Modo::APe, de, ate, SEM_FIM, pesos);
}
std::vector<Vec2> Terras::por_mar(Vec2 de, Vec2 ate) const {
    return caminho(Modo::PorMar, de, ate, SEM_FIM, {});
}

std::vector<Vec2> Terras::caminho(Modo modo, Vec2 de, Vec2 ate, double no_maximo, const Pesos& pesos) const {
    const auto porta = com_saida(modo, casa(de)), chegada = com_saida(modo, casa(ate));
    if (!porta || !chegada) return {};
    const Casa inicio = *porta, fim = *chegada;
    const auto falta = [fim](Casa c) {
        const int x = std::abs(c.x - fim.x), y = std::abs(c.y - fim.y);
        // The cost over open cells, with diagonals at the root of 2: 5 across and 2 down give 5 +
        // 0.41 * 2, about 5.83. As no weight is below 1 it never exceeds the true cost, which the
        // search needs to find the cheapest way.
        return std::max(x, y) + (std::sqrt(2) - 1) * std::min(x, y);
    };
    struct Vez {
        double total;
        Casa onde;
        bool operator>(const Vez& o) const { return total > o.total; }
    };
    std::vector<float> andou(terras_.size(), std::numeric_limits<float>::infinity());
    std::vector<uint8_t> veio(terras_.size());
    std::priority_queue<Vez, std::vector<Vez>, std::greater<>> fila;
    andou[indice(inicio)] = 0;
    fila.push({falta(inicio), inicio});
    while (!fila.empty() && !(fila.top().onde == fim)) {
        const auto [total, aqui] = fila.top();
        // The front of the queue is the least that any remaining way can cost, so none fits the
        // limit. The single point tells the caller "too long", while an empty list means "no way";
        // a way that is found has at least two points.
        if (total * lado_ > no_maximo) return {de};
        fila.pop();
        const float ate_aqui = andou[indice(aqui)];
        // A cell is pushed again whenever a cheaper way to it turns up, and its older entries are
        // dropped here. The small margin covers the rounding of andou to float.
        if (total > ate_aqui + falta(aqui) + 1e-3) continue;
        for (size_t v = 0; v < VIZINHAS.size(); ++v) {
            const Casa la{aqui.x + VIZINHAS[v].x, aqui.y + VIZINHAS[v].y};
            if (!passa(modo, aqui, la)) continue;
            const float passo = VIZINHAS[v].x && VIZINHAS[v].y ? std::numbers::sqrt2_v<float> : 1;
            const float nova = ate_aqui + passo * peso(pesos, la);
            if (nova >= andou[indice(la)]) continue;
            andou[indice(la)] = nova, veio[indice(la)] = static_cast<uint8_t>(v);
            fila.push({nova + falta(la), la});
        }
    }
    // The loop stops with the goal still at the front, so an empty queue means that it was not
    // reached.
    if (fila.empty()) return {};
    std::vector<Vec2> pontos{ate};
    // Walks back from the goal by undoing the step noted in veio. It ends before the first cell,
    // which has no such step; the exact ends de and ate frame the cell centres.
    for (Casa c = fim; !(c == inicio);) {
        pontos.push_back(Vec2(c.x + 0.5, c.y + 0.5) * lado_);
        const Casa& v = VIZINHAS[veio[indice(c)]];
        c = {c.x - v.x, c.y - v.y};
    }
    pontos.push_back(de);
    std::ranges::reverse(pontos);
    return esticado(modo, pontos, pesos);
}

// Without the steps of the cells: straight on as far as one sees.
std::vector<Vec2> Terras::esticado(Modo modo, const std::vector<Vec2>& pontos, const Pesos& pesos) const {
    std::vector<Vec2> r{pontos.front()};
    for (size_t i = 2; i < pontos.size(); ++i)
        if (!aberto(modo, r.back(), pontos[i], pesos)) r.push_back(pontos[i - 1]);
    r.push_back(pontos.back());
    return r;
}

std::vector<Terras::Lugar> Terras::da_regiao(std::string_view id) const {
    const std::string bytes = de_base64(regioes_[id].vista()).value_or("");
    std::vector<Lugar> r;
    // Each record holds column, row and a mark, two bytes each; a cut-off rest is ignored. Column
    // 10 with cells of 4 tiles gives 42, the middle of the cell.
    for (size_t i = 0; i + BYTES_DO_LUGAR <= bytes.size(); i += BYTES_DO_LUGAR)
        r.push_back({Vec2(numero(bytes, i, 2) + 0.5, numero(bytes, i + 2, 2) + 0.5) * lado_,
                     numero(bytes, i + 4, 2) == 1});
    return r;
}
