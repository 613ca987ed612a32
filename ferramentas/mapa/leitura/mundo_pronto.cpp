/*
 * Loads a whole packaged map into memory once, then answers questions about single tiles from it.
 * The constructor reads the index, walks the block files and decodes each listed chunk into flat
 * grids, held in one row-major vector. Tile queries find the chunk through `do_tile` and read one
 * cell through `celula`, whose fallback value decides the answer where data is lacking.
 */
#include "ferramentas/mapa/leitura/mundo_pronto.h"

#include <cstring>
#include <stdexcept>

#include "ferramentas/mapa/mundo/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"

namespace {

// Text that is not valid base64 counts as empty, so such a grid later reads as its fallback in
// `celula`.
std::string bytes_de(const Valor& v) { return de_base64(v.vista()).value_or(""); }

// Takes four bytes per value in the machine's own byte order; leftover bytes are dropped, so 10
// bytes give 2 values.
std::vector<int32_t> camada(const Valor& v) {
    const std::string bytes = bytes_de(v);
    std::vector<int32_t> c(bytes.size() / 4);
    if (!c.empty()) std::memcpy(c.data(), bytes.data(), c.size() * 4);
    return c;
}

}  // namespace

// `json` already reads `pacote_` here, so `pacote_` must stay declared before `indice_` in the
// class.
MundoPronto::MundoPronto(std::string pacote) : pacote_(std::move(pacote)), indice_(json("mapa/indice.json")) {
    if (!indice_.eh_dic()) throw std::runtime_error("no world in " + pacote_);
    largura_ = static_cast<int>(indice_["larguraTiles"].real()),
    altura_ = static_cast<int>(indice_["alturaTiles"].real());
    colunas_ = static_cast<int>(indice_["pedacosX"].real()),
    linhas_ = static_cast<int>(indice_["pedacosY"].real());
    pedacos_.resize(static_cast<size_t>(colunas_) * linhas_);
    for (int by = 0; by * LADO_BLOCO < linhas_; ++by)
        for (int bx = 0; bx * LADO_BLOCO < colunas_; ++bx) {
            const Valor bloco =
                json("mapa/pedacos/b_" + std::to_string(bx) + "_" + std::to_string(by) + ".json.gz");
            for (const auto& [chave, p] : bloco["pedacos"].itens()) {
                const std::string k(chave);
                // For the key "12,7" the first `stoi` stops at the comma with 12, and the second
                // starts behind it with 7.
                const int cx = std::stoi(k), cy = std::stoi(k.substr(k.find(',') + 1));
                if (cx < 0 || cy < 0 || cx >= colunas_ || cy >= linhas_)
                    throw std::runtime_error("chunk outside the map: " + k);
                auto q = std::make_unique<Pedaco>();
                q->x0 = cx * LADO_PEDACO, q->y0 = cy * LADO_PEDACO;
                constexpr std::array<const char*, 5> nomes = {"G", "G2", "D", "R1", "R2"};
                for (size_t i = 0; i < nomes.size(); ++i) q->camadas[i] = camada(p[nomes[i]]);
                q->fechado = bytes_de(p["COL"]), q->barco = bytes_de(p["BCOL"]);
                q->agua = bytes_de(p["V"]), q->sem_portal = bytes_de(p["nomob"]);
                q->biomas = bytes_de(p["pk"]);
                // Must follow the decoding above; `bruto` then keeps fields such as "sp" and
                // "packs" without a second copy of these grids.
                for (const char* gasto : {"G", "G2", "D", "R1", "R2", "COL", "BCOL", "V", "nomob"})
                    p.tirar(gasto);
                q->bruto = p;
                pedacos_[static_cast<size_t>(cy) * colunas_ + cx] = std::move(q);
            }
        }
}

Valor MundoPronto::json(const std::string& caminho) const {
    auto bytes = ler_arquivo(pacote_ + "/" + caminho);
    if (bytes && caminho.ends_with(".gz")) bytes = descomprimir_gzip(*bytes);
    return bytes ? json_ou_nulo(*bytes) : Valor();
}

Valor MundoPronto::tabela(const std::string& nome) const { return json("dados/" + nome + ".json"); }

const MundoPronto::Pedaco* MundoPronto::pedaco(int cx, int cy) const {
    if (cx < 0 || cy < 0 || cx >= colunas_ || cy >= linhas_) return nullptr;
    return pedacos_[static_cast<size_t>(cy) * colunas_ + cx].get();
}

// Negative tiles are refused before dividing, since -1 / LADO_PEDACO truncates to 0 and would land
// in the first chunk.
const MundoPronto::Pedaco* MundoPronto::do_tile(int tx, int ty) const {
    if (tx < 0 || ty < 0 || tx >= largura_ || ty >= altura_) return nullptr;
    return pedaco(tx / LADO_PEDACO, ty / LADO_PEDACO);
}

namespace {

// `colunas` is the row width of this one grid; `fora` also answers for a grid that is empty or too
// short.
uint8_t celula(const MundoPronto::Pedaco* p, const std::string& grade, int tx, int ty, int colunas,
               uint8_t fora) {
    if (!p) return fora;
    const size_t n = static_cast<size_t>(ty - p->y0) * colunas + (tx - p->x0);
    return n < grade.size() ? static_cast<uint8_t>(grade[n]) : fora;
}

}  // namespace

bool MundoPronto::fechado(int tx, int ty) const {
    const Pedaco* p = do_tile(tx, ty);
    return !p || celula(p, p->fechado, tx, ty, LADO_PEDACO, 1) != 0;
}

bool MundoPronto::mar_aberto(int tx, int ty) const {
    const Pedaco* p = do_tile(tx, ty);
    return p && celula(p, p->barco, tx, ty, LADO_PEDACO, 1) != 1;
}

// Rows here are one cell longer than the chunk: local tile (3, 2) lies at 2 * (LADO_PEDACO + 1) +
// 3. Zero means water, so the fallback 1 reads as dry.
bool MundoPronto::agua(int tx, int ty) const {
    const Pedaco* p = do_tile(tx, ty);
    return p && celula(p, p->agua, tx, ty, LADO_PEDACO + 1, 1) == 0;
}

bool MundoPronto::sem_portal(int tx, int ty) const {
    const Pedaco* p = do_tile(tx, ty);
    return p && celula(p, p->sem_portal, tx, ty, LADO_PEDACO, 0) != 0;
}

// "rg" holds each tile's index into the names in "gl"; without it the whole chunk takes name 0.
// The grid is decoded anew on each call, unlike `biomas`.
std::string MundoPronto::regiao(int tx, int ty) const {
    const Pedaco* p = do_tile(tx, ty);
    if (!p) return "";
    const Valor sp = p->bruto["sp"];
    size_t n = 0;
    if (sp.tem("rg")) n = celula(p, bytes_de(sp["rg"]), tx, ty, LADO_PEDACO, 0);
    return sp["gl"][n].texto();
}

std::string MundoPronto::bioma(int tx, int ty) const {
    const Pedaco* p = do_tile(tx, ty);
    if (!p) return "";
    if (p->biomas.empty()) return p->bruto["packs"][0].texto();
    return p->bruto["packs"][celula(p, p->biomas, tx, ty, LADO_PEDACO, 0)].texto();
}
