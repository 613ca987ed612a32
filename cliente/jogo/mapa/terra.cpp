/*
 * Turns the world's picture into map pieces on the GPU, and the map's blocks into lists of things
 * and faces. Decoding, drawing of borders and reading of blocks run on a worker, which gets copies
 * of what it needs; the results are put into the members after the co_await. From then on
 * trazer_pintura uploads pieces in small portions, first the land that is seen, then its deep
 * water. Everything here can be asked for at any time: what has not arrived yet is simply not
 * drawn, or comes back as null, 0 or an empty string.
 */
#include "cliente/jogo/mapa/terra.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "cliente/jogo/coleta/coleta_cliente.h"
#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"
#include "motor/palco/pintor.h"
#include "motor/tempo/laco.h"

namespace {

constexpr int LADO_DA_PECA = 256;
constexpr double PINTAR_MS = 2;  // of a frame, for pieces on their way to the GPU
constexpr double NA_FRONTEIRA = 0.55;
constexpr int AO_MESMO_TEMPO = 2;  // blocks; more would take the processor from the game
constexpr Cor MAR = "#0d1a2b";

// Darker than the sea looks from above.
bool funda(Cor8 c) { return c.r + c.g + c.b < 300; }

using Tipos = std::unordered_map<std::string, Terra::Tipo>;

std::optional<Terra::Tipo> tipo_de(std::string_view id, const Valor& prop) {
    // What can be gathered is settled first, so the category of such a thing no longer counts. A
    // resource that is neither mining nor herbs is taken for a tree.
    if (const auto r = ColetaCliente::recurso(id))
        return r->tipo == "mining"  ? Terra::Tipo::Minerio
               : r->tipo == "herbs" ? Terra::Tipo::Erva
                                    : Terra::Tipo::ArvoreColeta;
    const std::string_view c = prop["category"].vista();
    if (c == "arvore") return Terra::Tipo::Arvore;
    if (c == "construcao") return Terra::Tipo::Casa;
    if (c == "pedra") return Terra::Tipo::Pedra;
    // Props of other categories get no type and so never come into a block.
    return {};
}

std::shared_ptr<const Tipos> montar_tipos() {
    auto tipos = std::make_shared<Tipos>();
    for (const auto& [id, prop] : dados().obter("assets_catalog")["props"].itens())
        if (const auto t = tipo_de(id, prop)) tipos->emplace(id, *t);
    return tipos;
}
std::shared_ptr<const Tipos> tipos_das_coisas() {
    // buscar_bloco calls this before its worker starts and hands the pointer over, so the table
    // stays alive for as long as the reading lasts.
    static thread_local Derivado<std::shared_ptr<const Tipos>> tipos(montar_tipos);
    return tipos();
}

// Runs on a worker, with a reader of its own: the game's one keeps what lies round the hero.
Terra::Bloco ler(Terra::Chave k, const Tipos& tipos, const std::vector<Ret>& clareiras) {
    Mapa mapa;
    Terra::Bloco b;
    for (int y = 0; y < mapa.bloco; ++y)
        for (int x = 0; x < mapa.bloco; ++x) {
            // A key counts blocks and pedaco wants chunks: with 8 chunks to a block, key (2, 1)
            // covers chunks 16 to 23 across and 8 to 15 down.
            const auto p = mapa.pedaco(k.first * mapa.bloco + x, k.second * mapa.bloco + y);
            if (!p) continue;
            for (const Valor& c : p->props.elementos()) {
                const auto t = tipos.find(c["id"].texto());
                const Vec2 onde = ponto_de(c) / TILE;
                // Clearings are compared in tiles, so the position must have been divided by TILE
                // before. What stands in one is left off the map.
                if (t != tipos.end() &&
                    std::ranges::none_of(clareiras, [&](const Ret& r) { return r.contem(onde); }))
                    b.coisas.push_back({static_cast<float>(onde.x), static_cast<float>(onde.y), t->second});
            }
            for (const Valor& n : p->npcs.elementos())
                if (!JS::v(n["decor"])) b.rostos.emplace(n["id"].texto(), n["cid"].texto());
        }
    // From north to south, so that drawing in this order lets the nearer thing cover the one
    // behind it.
    std::ranges::sort(b.coisas, {}, &Terra::Coisa::y);
    return b;
}

std::optional<Imagem> abrir(const std::string& caminho) {
    const auto bytes = pacote().ler(caminho);
    return bytes ? decodificar_imagem(*bytes) : std::nullopt;
}

// The regions, a cell each: red is its number in the table, blue is water.
class Celulas {
  public:
    // Only a reference is kept: the picture has to outlive this object.
    explicit Celulas(const Imagem& i) : i_(i) {}

    // Looks only to the right and down, so a border is marked on one side and stays thin. Both
    // cells must be land: a coast is no border.
    bool fronteira(int x, int y) const {
        return terra(x, y) && (outra(x, y, x + 1, y) || outra(x, y, x, y + 1));
    }
    // How far each region would reach if it were round, in cells.
    std::vector<double> raios() const {
        std::vector<double> area(256);
        for (int n = 0; n < i_.largura() * i_.altura(); ++n)
            if (const Cor8& c = i_.dados()[n]; c.b == 0) ++area[c.r];
        // The radius of a circle with the same area: 314 cells give about 10. The cap of a sixth
        // of the width holds back very large regions.
        for (double& a : area) a = std::min(i_.largura() / 6.0, std::sqrt(a / PI));
        return area;
    }

  private:
    bool terra(int x, int y) const { return i_.dentro(x, y) && i_.em(x, y).b == 0; }
    bool outra(int x, int y, int x2, int y2) const {
        return terra(x2, y2) && i_.em(x, y).r != i_.em(x2, y2).r;
    }
    const Imagem& i_;
};

}  // namespace

struct Terra::Pintura {
    std::vector<Imagem> pecas;  // row by row, until they have gone to the GPU
    // Its rows are as wide as the whole picture, not as a piece; so_o_fundo counts on that.
    std::vector<bool> fundo;    // where the water is deep, pixel by pixel
    int colunas = 1;
    Vec2 tamanho;               // of the whole picture
    std::vector<double> raios;  // by the region's number, as a share of the world's width
};

Terra::Terra() : lado_(1) {
    const Valor mundo = dados().obter("world");
    tamanho_ = {JS::ou(mundo["widthTiles"], 1.0), JS::ou(mundo["heightTiles"], 1.0)};
    const Valor indice = json_ou_nulo(pacote().ler("mapa/indice.json").value_or(""));
    // The side of a block in tiles, 32 * 8 = 256 if the index says nothing. It has to agree with
    // the chunks that ler takes for a key.
    lado_ = JS::ou(indice["CH"], 32.0) * JS::ou(indice["bloco"], 8.0);
}

// What of a piece is deep water; empty when there is none.
Imagem Terra::so_o_fundo(size_t qual, const Imagem& peca) const {
    const auto colunas = static_cast<size_t>(pintura_->colunas),
               largura = static_cast<size_t>(pintura_->tamanho.x);
    // The index of the piece's first pixel in the whole picture. With a width of 1000 and 4
    // columns, piece 5 lies in row 1, column 1: (1 * 1000 + 1) * 256 = 256256, which is pixel
    // (256, 256).
    const size_t canto = (qual / colunas * largura + qual % colunas) * LADO_DA_PECA;
    Imagem r(peca.largura(), peca.altura());
    bool ha = false;
    for (int y = 0; y < peca.altura(); ++y)
        for (int x = 0; x < peca.largura(); ++x)
            if (pintura_->fundo[canto + static_cast<size_t>(y) * largura + static_cast<size_t>(x)])
                r.em(x, y) = peca.em(x, y), ha = true;
    return ha ? std::move(r) : Imagem();
}

Terra::Pintura Terra::pintar(const std::string& imagem, const std::string& regioes) {
    Pintura r;
    const auto celulas = abrir(regioes);
    auto tela = abrir(imagem);
    // Without the painting the picture of the regions is shown itself. Without either the result
    // has no pieces, and the map stays plain sea.
    if (!tela) tela = celulas;
    if (!tela) return r;
    const int w = tela->largura(), h = tela->altura();
    if (celulas) {
        const Celulas c(*celulas);
        r.raios = c.raios();
        // As a share of the width the radius no longer depends on how fine the cells are; raio
        // multiplies it by the world's tiles.
        for (double& raio : r.raios) raio /= celulas->largura();
        // A thin dark line along the right and lower half of a border's cells.
        const double kx = static_cast<double>(celulas->largura()) / w,
                     ky = static_cast<double>(celulas->altura()) / h;
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) {
                const double cx = (x + 0.5) * kx, cy = (y + 0.5) * ky;
                // Leaves out the upper left quarter of a cell. With four pixels to a cell, cx ends
                // in .125, .375, .625 and .875, so the last two columns are darkened, and the last
                // two rows likewise.
                if (cx - std::floor(cx) < 0.5 && cy - std::floor(cy) < 0.5) continue;
                if (!c.fronteira(static_cast<int>(cx), static_cast<int>(cy))) continue;
                Cor8& cor = tela->em(x, y);
                const auto escura = [](uint8_t v) { return static_cast<uint8_t>(v * NA_FRONTEIRA); };
                cor = {escura(cor.r), escura(cor.g), escura(cor.b), cor.a};
            }
    }
    r.fundo.resize(static_cast<size_t>(w) * h);
    // Borders have been darkened by now and might pass for deep water by their colour; the cell
    // must be water as well, which keeps land out.
    if (celulas)
        for (int y = 0, n = 0; y < h; ++y)
            for (int x = 0; x < w; ++x, ++n)
                r.fundo[static_cast<size_t>(n)] =
                    funda(tela->em(x, y)) &&
                    celulas->em(x * celulas->largura() / w, y * celulas->altura() / h).b != 0;
    r.tamanho = Vec2(w, h);
    // Rounded up: 1000 pixels make 4 columns, the last one 232 wide.
    r.colunas = (w + LADO_DA_PECA - 1) / LADO_DA_PECA;
    for (int y = 0; y < h; y += LADO_DA_PECA)
        for (int x = 0; x < w; x += LADO_DA_PECA)
            r.pecas.push_back(
                tela->recorte(x, y, std::min(LADO_DA_PECA, w - x), std::min(LADO_DA_PECA, h - y)));
    return r;
}

Tarefa<void> Terra::buscar_pintura() {
    const Valor terreno = dados().obter("world")["terrain"];
    // The names are copied into the lambda and pintar is static, so the worker touches nothing of
    // this object.
    const auto pintar_la = [imagem = terreno["detail"]["image"].texto(), regioes = terreno["image"].texto()] {
        return std::make_shared<Pintura>(pintar(imagem, regioes));
    };
    pintura_ = co_await laco().em_fio(pintar_la);
}

Ret Terra::lugar_da_peca(size_t i) const {
    const auto colunas = static_cast<size_t>(pintura_->colunas);
    // A width of 1000 pixels for 2000 tiles makes k 2: a piece in column 3 starts at tile 1536
    // and, cut off at the picture's edge, is 464 tiles wide.
    const Vec2 canto(static_cast<double>(i % colunas), static_cast<double>(i / colunas)),
        de = canto * LADO_DA_PECA, tudo = pintura_->tamanho, k = tamanho_ / tudo;
    const Vec2 ate(std::min(de.x + LADO_DA_PECA, tudo.x), std::min(de.y + LADO_DA_PECA, tudo.y));
    return {de * k, (ate - de) * k};
}

void Terra::preparar(No& dono) {
    // Asked for once only; later calls, from whichever owner, do nothing.
    if (!std::exchange(pediu_, true)) dono.iniciar(buscar_pintura());
}

bool Terra::trazer_pintura(No& dono, const NoMapa& mapa, const Ret& visto) {
    preparar(dono);
    if (!pintura_) return true;
    pecas_.resize(pintura_->pecas.size()), fundo_.resize(pecas_.size());
    const int64_t comeco = monotonico_us();
    for (size_t i = 0; i < pecas_.size(); ++i) {
        if (pecas_[i] || !mapa(lugar_da_peca(i)).cruza(visto)) continue;
        // Looked at before each upload, so the piece that passes the limit is still finished and
        // the next one waits for another frame.
        if (static_cast<double>(monotonico_us() - comeco) / 1000 > PINTAR_MS) return true;
        // On a page of its own: it would fill those that all small pictures share.
        pecas_[i] = nova_textura(pintura_->pecas[i], Feitio::Dados);
    }
    // Then how deep the sea is, a piece in each frame.
    for (size_t i = 0; i < pecas_.size(); ++i) {
        // Reached only when every piece in sight is uploaded. An emptied picture is the sign that
        // its depth has been done, so taking it out both frees the memory and prevents a second
        // time.
        if (!pecas_[i] || pintura_->pecas[i].vazia() || !mapa(lugar_da_peca(i)).cruza(visto)) continue;
        fundo_[i] = nova_textura(so_o_fundo(i, std::exchange(pintura_->pecas[i], {})), Feitio::Dados);
        return true;
    }
    // Speaks only of what is in sight: after the map has moved, the answer may be true again.
    return false;
}

void Terra::desenhar(Pintor& p, const NoMapa& mapa) const {
    p.ret(p.visivel(), MAR);
    por_pecas(p, mapa, pecas_);
}

void Terra::desenhar_fundo(Pintor& p, const NoMapa& mapa, Cor forca) const {
    por_pecas(p, mapa, fundo_, forca);
}

void Terra::por_pecas(Pintor& p, const NoMapa& mapa, const std::vector<Textura>& quais, Cor cor) const {
    for (size_t i = 0; i < quais.size(); ++i)
        // Edges on whole pixels: no gap between two of them.
        if (quais[i]) p.imagem(quais[i], p.em_pixels(mapa(lugar_da_peca(i))), {.cor = cor});
}

double Terra::raio(std::string_view regiao) const {
    if (!pintura_) return 0;
    size_t numero = 0;
    for (const Valor& r : dados().obter("regions")["regions"].elementos()) {
        // Counted from 1, as the red of the cells is: the third region in the table reads
        // raios[3]. A share of 0.1 in a world 2000 tiles wide is 200 tiles.
        ++numero;
        if (r["id"].vista() == regiao)
            return numero < pintura_->raios.size() ? pintura_->raios[numero] * tamanho_.x : 0;
    }
    return 0;
}

// --- what stands on it ---

const Terra::Bloco* Terra::bloco(No& dono, Chave k) {
    const auto achado = blocos_.find(k);
    if (achado != blocos_.end()) return achado->second.get();
    // Nothing is noted down for a key refused here, so one that had to wait for a free place is
    // tried again at the next call.
    if (k.first < 0 || k.second < 0 || k.first * lado_ >= tamanho_.x || k.second * lado_ >= tamanho_.y ||
        lendo_ >= AO_MESMO_TEMPO)
        return nullptr;
    // The empty entry has to be there before the reading starts; otherwise each frame would start
    // the same block again.
    blocos_[k] = nullptr;
    dono.iniciar(buscar_bloco(k));
    return nullptr;
}

Tarefa<void> Terra::buscar_bloco(Chave k) {
    ++lendo_;
    const auto ler_la = [k, tipos = tipos_das_coisas(), clareiras = RegrasObras::clareiras()] {
        return std::make_unique<Bloco>(ler(k, *tipos, clareiras));
    };
    auto lido = co_await laco().em_fio(ler_la);
    blocos_[k] = std::move(lido);
    --lendo_;
}

std::string Terra::rosto(std::string_view pessoa) const {
    // Goes through the blocks read so far, and passes over those still on their way.
    for (const auto& [k, b] : blocos_)
        if (b)
            if (const auto r = b->rostos.find(pessoa); r != b->rostos.end()) return r->second;
    return "";
}
