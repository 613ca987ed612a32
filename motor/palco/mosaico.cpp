/*
 * Collects textured and plain quads into parts, one for each pair of texture page and material,
 * and passes them to the painter as meshes. Telhas works out ahead, for each tile number, its page
 * coordinates and its group. Laying tiles or rectangles appends four vertices a quad, marks the
 * part as changed and widens the common bounds. `desenhar` first lets `preparar` fill the changed
 * meshes, then draws the parts in the order in which they were created, so a later quad in an
 * early part lies under the later parts.
 */
#include "motor/palco/mosaico.h"

#include "motor/palco/gpu.h"
#include "motor/palco/pintor.h"

namespace {

constexpr uint16_t UM = 8192;  // 1 in a Vertice's colour

Vertice vertice(double x, double y, float u, float v, int camada) {
    return {static_cast<float>(x), static_cast<float>(y),        u,      v,
            {UM, UM, UM, UM},      static_cast<uint8_t>(camada), NITIDO, {}};
}

}  // namespace

struct Mosaico::Parte {
    Malha malha;
    std::vector<Vertice> vertices;  // until they have gone to the GPU
    Textura segura;                 // keeps the page
    bool mudou = true;
};

// Numbers below 1 and textures without a slot are ignored. Growing the list leaves gaps without a
// texture, for which `tem` answers false. Registering a number again affects only tiles laid
// afterwards, because the vertices hold copies of the coordinates.
void Telhas::por(int numero, const Textura& t, const Material& material) {
    const Vaga* v = t.vaga();
    if (numero <= 0 || !v) return;
    if (numero >= static_cast<int>(telhas_.size())) telhas_.resize(static_cast<size_t>(numero) + 1);
    Telha& nova = telhas_[static_cast<size_t>(numero)];
    nova.textura = t;
    nova.material = material;
    if (v->pagina) {
        const auto pw = static_cast<float>(v->pagina->largura), ph = static_cast<float>(v->pagina->altura);
        const Ret& r = t.recorte();
        // Coordinates are fractions of the page: a slot at x 64 with a region starting at 32, on a
        // page 1024 wide, gives 96 / 1024 = 0.09375.
        nova.u0 = static_cast<float>(v->x + r.x) / pw, nova.u1 = static_cast<float>(v->x + r.direita()) / pw;
        nova.v0 = static_cast<float>(v->y + r.y) / ph, nova.v1 = static_cast<float>(v->y + r.baixo()) / ph;
    }
    const std::pair<const void*, Material> grupo{v->pagina.get(), material};
    const auto achado = std::ranges::find(grupos_, grupo);
    // The index stays valid because groups are only ever appended.
    nova.grupo = static_cast<int>(achado - grupos_.begin());
    if (achado == grupos_.end()) grupos_.push_back(grupo);
}

Mosaico::Mosaico() = default;
Mosaico::~Mosaico() = default;

// Finds the part for this page and material or appends a new one. The reference survives growth of
// `partes_`, since each part has its own allocation; `esvaziar` ends it.
Mosaico::Parte& Mosaico::parte(const Textura& t, const Material& material) {
    const auto pagina = t ? t.vaga()->pagina : nullptr;
    for (const auto& p : partes_)
        if (p->malha.pagina == pagina && p->malha.material == material) return *p;
    auto& nova = *partes_.emplace_back(std::make_unique<Parte>());
    nova.malha.pagina = pagina;
    nova.malha.material = material;
    nova.segura = t;
    return nova;
}

void Mosaico::por_telhas(const Telhas& telhas, std::span<const int32_t> numeros, int colunas, Vec2 canto) {
    if (colunas <= 0) return;
    const double lado = telhas.lado();
    // Remembers the part of each group, so `parte` searches once per group and not once per tile.
    std::vector<Parte*> por_grupo(telhas.grupos_.size());
    for (size_t i = 0; i < numeros.size(); ++i) {
        const int32_t n = numeros[i];
        if (!telhas.tem(n)) continue;
        const auto& t = telhas.telhas_[static_cast<size_t>(n)];
        Parte*& p = por_grupo[static_cast<size_t>(t.grupo)];
        if (!p) {
            p = &parte(t.textura, t.material);
            p->mudou = true;
            // Room for the worst case, in which every tile falls into this one part.
            p->vertices.reserve(p->vertices.size() + numeros.size() * 4);
        }
        // With 32 columns and a side of 32, index 70 is column 6 of row 2, which lies 192 right of
        // and 64 below `canto`.
        const double x = canto.x + static_cast<double>(i % static_cast<size_t>(colunas)) * lado;
        const double y = canto.y + static_cast<double>(i / static_cast<size_t>(colunas)) * lado;
        const int c = t.textura.vaga()->camada;
        p->vertices.insert(p->vertices.end(),
                           {vertice(x, y, t.u0, t.v0, c), vertice(x + lado, y, t.u1, t.v0, c),
                            vertice(x + lado, y + lado, t.u1, t.v1, c), vertice(x, y + lado, t.u0, t.v1, c)});
    }
    // Rounded up so that an unfinished last row counts: 70 numbers in 32 columns make 3 rows.
    // Empty places belong to the bounds too.
    const auto linhas = (numeros.size() + static_cast<size_t>(colunas) - 1) / static_cast<size_t>(colunas);
    const Ret r(canto, Vec2(colunas, static_cast<double>(linhas)) * lado);
    limitar(r);
}

void Mosaico::por(const Textura& t, const Ret& onde, const Material& material) {
    if (!t || !t.vaga()->pagina) return;
    // A throwaway list, used only to get the page coordinates; its tile is number 1 because 0 is
    // refused.
    Telhas uma;
    uma.por(1, t, material);
    const auto& q = uma.telhas_[1];
    Parte& p = parte(t, material);
    p.mudou = true;
    const int c = t.vaga()->camada;
    p.vertices.insert(
        p.vertices.end(),
        {vertice(onde.x, onde.y, q.u0, q.v0, c), vertice(onde.direita(), onde.y, q.u1, q.v0, c),
         vertice(onde.direita(), onde.baixo(), q.u1, q.v1, c), vertice(onde.x, onde.baixo(), q.u0, q.v1, c)});
    limitar(onde);
}

void Mosaico::por(const Ret& onde, Cor cor) {
    if (onde.vazio()) return;
    Parte& p = parte({}, {});
    p.mudou = true;
    // Fixed point with 8192 as 1: 0.5 becomes 4096, and brightness up to just under 8 still fits.
    // The clamp keeps larger or negative values from wrapping in 16 bits.
    const auto numero = [](float v) { return static_cast<uint16_t>(std::clamp(v * UM, 0.0F, 65535.0F)); };
    const auto canto = [&](double x, double y) {
        Vertice v = vertice(x, y, 0, 0, 0);
        v.modo = LISO;
        v.cor[0] = numero(cor.r), v.cor[1] = numero(cor.g), v.cor[2] = numero(cor.b),
        v.cor[3] = numero(cor.a);
        return v;
    };
    p.vertices.insert(p.vertices.end(), {canto(onde.x, onde.y), canto(onde.direita(), onde.y),
                                         canto(onde.direita(), onde.baixo()), canto(onde.x, onde.baixo())});
    limitar(onde);
}

void Mosaico::reservar(size_t quantos) {
    // `parte` creates the plain part if there is none, and that fixes its place beneath parts made
    // later.
    if (quantos) parte({}, {}).vertices.reserve(quantos * 4);
}

void Mosaico::esvaziar() {
    partes_.clear();
    // The bounds go with the parts; otherwise new content would be joined to the area of the old.
    limites_ = {};
}

void Mosaico::preparar() {
    for (const auto& parte : partes_) {
        // Reads and clears the mark in one step, so an unchanged part is not sent again.
        if (!std::exchange(parte->mudou, false)) continue;
        parte->malha.limites = limites_;
        parte->malha.encher(parte->vertices);
    }
}

void Mosaico::desenhar(Pintor& p) {
    preparar();
    for (const auto& parte : partes_) p.malha(parte->malha);
}
