/*
 * Reads the map block by block from gzipped JSON and answers questions about single points. A
 * question goes from pixels through celula to a tile, through achar to its chunk and through
 * bloco_de to the block, which is read on the spot if it is not in memory. pre_carregar starts
 * such a read on another thread; recolher or bloco_de later moves the result into blocos_, and
 * only the calling thread touches the maps of blocks. Asking can therefore read files and drop old
 * blocks, which is why most questions are not const.
 */
#include "comum/mapa.h"

#include <chrono>
#include <cmath>
#include <cstring>

#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"

namespace {

constexpr size_t BLOCOS_NA_MEMORIA = 12;  // the player's surroundings, and where he came from

Valor ler_indice(const std::string& pasta) {
    const Valor v = json_ou_nulo(pacote().ler(pasta + "/indice.json").value_or(""));
    return v.eh_dic() ? v : dic();
}

int positivo(const Valor& v, int padrao) {
    // Zero and below count as missing too: CH and bloco are divisors, so they must not become 0.
    const auto n = static_cast<int>(v.inteiro(padrao));
    return n > 0 ? n : padrao;
}

// Numbers of the machine's own byte order, which is the file's.
template <class T>
std::vector<T> numeros(const Valor& texto) {
    const std::string bytes = de_base64(texto.vista()).value_or("");
    // Bytes that do not fill a whole number are dropped: 7 bytes give three uint16_t. Copying
    // avoids reading numbers from text that may not be aligned for them.
    std::vector<T> r(bytes.size() / sizeof(T));
    if (!r.empty()) std::memcpy(r.data(), bytes.data(), r.size() * sizeof(T));
    return r;
}

std::vector<std::string> textos(const Valor& lista) {
    std::vector<std::string> r;
    for (const Valor& v : lista.elementos()) r.push_back(JS::texto(v));
    return r;
}

const std::string& nome_em(const std::vector<std::string>& nomes, const Mapa::Pedaco::Grade& indices,
                           size_t n) {
    static const std::string NENHUM;
    // A cell without an index takes the first name, so a chunk with a single name needs no grid.
    // An index past the names gives the empty text, which is static because a reference to it is
    // returned.
    const size_t i = n < indices.size() ? indices[n] : 0;
    return i < nomes.size() ? nomes[i] : NENHUM;
}

uint8_t valor_em(const Mapa::Pedaco::Grade& grade, size_t n, uint8_t padrao) {
    return n < grade.size() ? grade[n] : padrao;
}

std::shared_ptr<const Mapa::Pedaco> decifrar(const Valor& v, int cx, int cy, int lado, Mapa::Uso uso) {
    auto p = std::make_shared<Mapa::Pedaco>();
    p->cx = cx, p->cy = cy, p->x0 = cx * lado, p->y0 = cy * lado;
    p->COL = numeros<uint8_t>(v["COL"]), p->BCOL = numeros<uint8_t>(v["BCOL"]);
    p->V = numeros<uint8_t>(v["V"]), p->nomob = numeros<uint8_t>(v["nomob"]);
    p->packs = textos(v["packs"]), p->pk = numeros<uint8_t>(v["pk"]);
    p->mobs = v["mobs"].eh_lista() ? v["mobs"] : lista();

    const Valor& sp = v["sp"];
    p->sp.cid = static_cast<int>(sp["cid"].inteiro());
    p->sp.land = numeros<uint16_t>(sp["land"]);
    p->sp.rid = JS::texto(sp["rid"]), p->sp.pack = JS::texto(sp["pack"]);
    p->sp.gl = textos(sp["gl"]), p->sp.rl = textos(sp["rl"]);
    p->sp.rg = numeros<uint8_t>(sp["rg"]), p->sp.rr = numeros<uint8_t>(sp["rr"]);
    p->sp.f4 = numeros<uint8_t>(sp["f4"]);
    p->props = v["props"].eh_lista() ? v["props"] : lista();  // trees and rocks are there to be worked at
    p->npcs = v["npcs"].eh_lista() ? v["npcs"] : lista();     // doors are among them
    // For rules the layers to draw stay empty and est stays null.
    if (uso == Mapa::Uso::REGRAS) return p;

    p->G = numeros<int32_t>(v["G"]), p->G2 = numeros<int32_t>(v["G2"]), p->D = numeros<int32_t>(v["D"]);
    p->BR = numeros<int32_t>(v["BR"]), p->BRV = numeros<int32_t>(v["BRV"]);
    p->R1 = numeros<int32_t>(v["R1"]), p->R2 = numeros<int32_t>(v["R2"]);
    p->est = v["est"].eh_dic() ? v["est"] : dic();
    return p;
}

// Also runs on worker threads: touches nothing but the file.
std::vector<Mapa::PedacoRef> ler_bloco(const std::string& arquivo, int x, int y, int bloco, int lado,
                                       Mapa::Uso uso) {
    // The block has its full size from the start, with null for each chunk not found, so achar can
    // index it even when the file is missing.
    std::vector<Mapa::PedacoRef> r(static_cast<size_t>(bloco) * bloco);
    const auto texto = descomprimir_gzip(pacote().ler(arquivo).value_or(""));
    if (!texto) return r;
    const Valor pedacos = json_ou_nulo(*texto)["pedacos"];
    for (int i = 0; i < bloco * bloco; ++i) {
        // With blocks of 8, entry 10 of block (1, 0) is chunk (10, 1): 8 + 10 % 8 across, 10 / 8
        // down.
        const int cx = x * bloco + i % bloco, cy = y * bloco + i / bloco;
        const Valor& v = pedacos[std::to_string(cx) + "," + std::to_string(cy)];
        if (v.eh_dic()) r[static_cast<size_t>(i)] = decifrar(v, cx, cy, lado, uso);
    }
    return r;
}

}  // namespace

const std::string& Mapa::Pedaco::pack(size_t celula) const { return nome_em(packs, pk, celula); }

// Members are initialised in the order of their declaration: indice comes before what is taken
// from it, and reads pasta before that is moved into pasta_. Without an index the map has no
// columns or rows, so all points lie outside.
Mapa::Mapa(Uso uso, std::string pasta)
    : indice(ler_indice(pasta)),
      CH(positivo(indice["CH"], 32)),
      bloco(positivo(indice["bloco"], 8)),
      pasta_(std::move(pasta)),
      uso_(uso),
      largura_(positivo(indice["larguraTiles"], 0)),
      altura_(positivo(indice["alturaTiles"], 0)),
      colunas_(positivo(indice["pedacosX"], 0)),
      linhas_(positivo(indice["pedacosY"], 0)) {}

std::string Mapa::arquivo_de(int bx, int by) const {
    return pasta_ + "/pedacos/b_" + std::to_string(bx) + "_" + std::to_string(by) + ".json.gz";
}

void Mapa::pre_carregar(int bx, int by) {
    if (bx < 0 || by < 0 || bx * bloco >= colunas_ || by * bloco >= linhas_) return;
    // Counting by columns of chunks leaves gaps but keeps keys unique, since bx stays below
    // colunas_. lido and bloco_de must reckon the same key.
    const int chave = by * colunas_ + bx;
    if (blocos_.contains(chave) || lendo_.contains(chave)) return;
    lendo_.emplace(chave,
                   std::async(std::launch::async, ler_bloco, arquivo_de(bx, by), bx, by, bloco, CH, uso_));
}

bool Mapa::lido(int cx, int cy) const {
    // Outside the map achar answers without a file. A block still in lendo_ counts as not read,
    // even if its thread is done, until it is collected.
    if (cx < 0 || cy < 0 || cx >= colunas_ || cy >= linhas_) return true;
    return blocos_.contains(cy / bloco * colunas_ + cx / bloco);
}

void Mapa::recolher() {
    for (auto it = lendo_.begin(); it != lendo_.end();) {
        // Waiting for zero seconds only asks whether the read is done, so get() below does not
        // hold up the frame.
        if (it->second.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
            ++it;
            continue;
        }
        guardar(it->first, it->second.get());
        it = lendo_.erase(it);
    }
}

void Mapa::ler_tudo() {
    for (int by = 0; by * bloco < linhas_; ++by)
        for (int bx = 0; bx * bloco < colunas_; ++bx) bloco_de(bx, by);
}

const Mapa::Bloco& Mapa::guardar(int chave, Bloco b) {
    ordem_.push_back(chave);
    // The block read first goes first, however recently it was used: the 13th read drops the 1st.
    // References into a dropped block die with it, while a chunk lives on as long as somebody
    // holds its PedacoRef.
    if (uso_ == Uso::DESENHO && ordem_.size() > BLOCOS_NA_MEMORIA) {
        blocos_.erase(ordem_.front());
        ordem_.pop_front();
    }
    return blocos_[chave] = std::move(b);
}

// A missing file is an empty block: it is not looked for again.
const Mapa::Bloco& Mapa::bloco_de(int bx, int by) {
    const int chave = by * colunas_ + bx;
    if (const auto it = blocos_.find(chave); it != blocos_.end()) return it->second;
    // Takes over a read already under way and waits for it. Extracting the entry keeps recolher
    // from storing the block again and listing its key twice in ordem_.
    if (auto no = lendo_.extract(chave)) return guardar(chave, no.mapped().get());
    return guardar(chave, ler_bloco(arquivo_de(bx, by), bx, by, bloco, CH, uso_));
}

const Mapa::PedacoRef& Mapa::achar(int cx, int cy) {
    static const PedacoRef NENHUM;
    if (cx < 0 || cy < 0 || cx >= colunas_ || cy >= linhas_) return NENHUM;
    // With blocks of 8, chunk (10, 3) is entry 3 * 8 + 2 = 26 of block (1, 0).
    return bloco_de(cx / bloco, cy / bloco)[static_cast<size_t>(cy % bloco * bloco + cx % bloco)];
}

// Returns a copy of the pointer, so the chunk outlives its block's removal.
Mapa::PedacoRef Mapa::pedaco(int cx, int cy) { return achar(cx, cy); }

Mapa::Celula Mapa::celula(double px, double py, bool so_dentro) {
    // Rounding down puts -0.5 pixels into tile -1, outside; a plain cast would give tile 0. With
    // CH 32, the point (1100, 100) is tile (34, 3): chunk (1, 0), cell (2, 3). The pointer in the
    // result is good until another block is read.
    const double tx = std::floor(px / TILE), ty = std::floor(py / TILE);
    // Also turns away what is no number.
    if (!(tx >= 0 && ty >= 0 && tx < colunas_ * CH && ty < linhas_ * CH)) return {};
    const int x = static_cast<int>(tx), y = static_cast<int>(ty);
    if (so_dentro && (x >= largura_ || y >= altura_)) return {};
    return {achar(x / CH, y / CH).get(), x % CH, y % CH};
}

bool Mapa::dentro(double px, double py) const {
    return px >= 0 && py >= 0 && px < largura_ * TILE && py < altura_ * TILE;
}

bool Mapa::bloqueado(double px, double py) {
    const Celula c = celula(px, py);
    return !c.pedaco || valor_em(c.pedaco->COL, c.n(CH), 1) != 0;
}

bool Mapa::isolado(double px, double py) {
    const Celula c = celula(px, py);
    return c.pedaco && valor_em(c.pedaco->COL, c.n(CH), 1) == Pedaco::ISOLADO;
}

// The last chunks may reach beyond the map's edge; their water still counts.
bool Mapa::agua(double px, double py) {
    const Celula c = celula(px, py, false);
    // V has CH + 1 columns, so cell (2, 3) is number 3 * 33 + 2 = 101 there, not 98. Without the
    // grid the point is dry.
    return c.pedaco && valor_em(c.pedaco->V, c.n(CH + 1), 1) == 0;
}

bool Mapa::agua_aberta(double px, double py) {
    const Celula c = celula(px, py);
    // Open water with something moored (2) counts here, but not in agua_vazia.
    return c.pedaco && valor_em(c.pedaco->BCOL, c.n(CH), 1) != 1;
}

bool Mapa::agua_vazia(double px, double py) {
    const Celula c = celula(px, py);
    return c.pedaco && valor_em(c.pedaco->BCOL, c.n(CH), 1) == 0;
}

std::string Mapa::regiao_em(double px, double py, bool recursos) {
    const Celula c = celula(px, py);
    if (!c.pedaco) return "";
    const Pedaco::Sp& sp = c.pedaco->sp;
    return recursos ? nome_em(sp.rl, sp.rr, c.n(CH)) : nome_em(sp.gl, sp.rg, c.n(CH));
}

bool Mapa::perto_fazenda(double px, double py) {
    const Celula c = celula(px, py);
    return c.pedaco && valor_em(c.pedaco->sp.f4, c.n(CH), 0) != 0;
}

bool Mapa::livre(int tx, int ty, int r, bool mar) {
    for (int y = ty - r; y <= ty + r; ++y)
        for (int x = tx - r; x <= tx + r; ++x) {
            const Celula c = celula(x * TILE, y * TILE);
            if (!c.pedaco) return false;
            const size_t n = c.n(CH);
            // Afloat, each tile must be 0, so a moored ship refuses the place. On land 0 is
            // refused, and COL and nomob must be clear as well. With r = 1 nine tiles are checked.
            if ((valor_em(c.pedaco->BCOL, n, 1) == 0) != mar) return false;
            if (!mar && (valor_em(c.pedaco->COL, n, 1) != 0 || valor_em(c.pedaco->nomob, n, 0) != 0))
                return false;
        }
    return true;
}

std::string Mapa::pack_em(double px, double py) {
    const Celula c = celula(px, py);
    return c.pedaco ? c.pedaco->pack(c.n(CH)) : "";
}
