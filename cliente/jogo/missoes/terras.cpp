#include "cliente/jogo/missoes/terras.h"

#include <algorithm>
#include <cmath>

#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"

namespace {

constexpr size_t BYTES_DO_LUGAR = 6;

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
      altura_(static_cast<int>(guia["th"].real())) {
    const std::string bytes = de_base64(guia["comp"].vista()).value_or("");
    const size_t passo = JS::v(guia["comp16"]) ? 2 : 4;
    for (size_t i = 0; i + passo <= bytes.size(); i += passo) terras_.push_back(numero(bytes, i, passo));
}

uint32_t Terras::em(Vec2 tile) const {
    if (largura_ <= 0 || altura_ <= 0) return 0;
    const auto celula = [this](double x, int quantas) {
        return static_cast<size_t>(std::clamp(std::floor(x / lado_), 0.0, quantas - 1.0));
    };
    const size_t i = celula(tile.y, altura_) * static_cast<size_t>(largura_) + celula(tile.x, largura_);
    return i < terras_.size() ? terras_[i] : 0;
}

std::vector<Terras::Lugar> Terras::da_regiao(std::string_view id) const {
    const std::string bytes = de_base64(regioes_[id].vista()).value_or("");
    std::vector<Lugar> r;
    for (size_t i = 0; i + BYTES_DO_LUGAR <= bytes.size(); i += BYTES_DO_LUGAR)
        r.push_back({Vec2(numero(bytes, i, 2) + 0.5, numero(bytes, i + 2, 2) + 0.5) * lado_,
                     numero(bytes, i + 4, 2) == 1});
    return r;
}
