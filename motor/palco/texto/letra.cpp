/*
 * Writes lines and laid-out blocks in up to three passes, each going through Escrita, which moves
 * a pen from sign to sign. Each sign is fetched by `glifo_pronto` from a store of textures, and
 * drawn by its Face only when it is not there yet. Size, place and look are rounded before the
 * lookup, so that nearly equal letters share one texture. The store belongs to the current Gpu.
 * The default types live here too, as pairs of regular and bold.
 */
#include "motor/palco/texto/letra.h"

#include <cmath>
#include <unordered_map>

#include "motor/palco/gpu.h"
#include "motor/palco/pintor.h"
#include "motor/palco/texto/face.h"

namespace {

constexpr size_t GLIFOS_GUARDADOS = 6000;
constexpr float INCLINADO = 0.2f;  // how far [i] leans over

// A letter on the GPU.
struct GlifoPronto {
    // Stays empty for signs without ink, such as a space.
    Textura imagem;
    // From the pen to the upper left corner, with y downwards.
    Vec2 desvio;
    uint32_t epoca = 0;
};

// A letter of a face in one size and look; sizes in eighths of a point, places in quarters.
struct Chave {
    // `que` holds the face number in the upper half and the sign in the lower. `como` packs the
    // look: size from bit 0, outline from 16, blur from 28, slant from 40, quarter from 48.
    uint64_t que, como;
    bool operator==(const Chave&) const = default;
};
struct ResumoDaChave {
    size_t operator()(const Chave& c) const {
        uint64_t h = (c.que ^ (c.como * 0x9E3779B97F4A7C15ull)) * 0xD6E8FEB86659FD93ull;
        // The product mixes best in its upper bits; folding them down lets them count in the lower
        // ones as well.
        return h ^ (h >> 32);
    }
};

struct Letras {
    std::unordered_map<Chave, GlifoPronto, ResumoDaChave> prontos;
    uint32_t epoca = 1;
    size_t limite = GLIFOS_GUARDADOS;
};

// Textures belong to a Gpu, so each Gpu carries its own store and takes it along when it goes. The
// static one serves only while there is no Gpu.
Letras& letras() {
    static Letras sem_janela;
    Gpu* gpu = Gpu::atual();
    if (!gpu) return sem_janela;
    if (!gpu->letras) gpu->letras = std::make_shared<Letras>();
    return *static_cast<Letras*>(gpu->letras.get());
}

uint64_t em_oitavos(float v) { return static_cast<uint64_t>(std::lround(v * 8)); }

// The reference holds until a later call clears out the store, so use it before asking for the
// next sign.
const GlifoPronto& glifo_pronto(Letras& letras, const Face& face, uint32_t glifo, const Talhe& talhe) {
    // The caps keep each value within its bits of the key. Size 16 becomes 128.
    const uint64_t tamanho = std::min<uint64_t>(em_oitavos(talhe.tamanho), 0xFFFF);
    const uint64_t contorno = std::min<uint64_t>(em_oitavos(talhe.contorno), 0xFFF);
    const uint64_t desfoque = std::min<uint64_t>(em_oitavos(talhe.desfoque), 0xFFF);
    // By way of int8_t to uint8_t, so that a slant to the left stays within eight bits: -0.2
    // becomes 236 and does not spill over the quarter.
    const auto inclinacao = static_cast<uint8_t>(static_cast<int8_t>(std::lround(talhe.inclinacao * 100)));
    const auto fase = static_cast<uint64_t>(std::lround(talhe.desvio * 4));
    const Chave chave{uint64_t{face.numero()} << 32 | glifo,
                      tamanho | contorno << 16 | desfoque << 28 | uint64_t{inclinacao} << 40 | fase << 48};
    const auto achado = letras.prontos.find(chave);
    if (achado != letras.prontos.end()) {
        // Marks the letter as used, which carries it through the next clearing.
        achado->second.epoca = letras.epoca;
        return achado->second;
    }
    if (letras.prontos.size() >= letras.limite) {
        // What nobody wrote since the last time goes.
        std::erase_if(letras.prontos, [&](const auto& p) { return p.second.epoca < letras.epoca; });
        ++letras.epoca;
        // Leaves room for as many again as survived, or clearing would come at almost every new
        // letter. The first time, at 6000, all are of epoch 1 and stay, and the limit becomes
        // 12000. At 12000 those not used since then go; if 9000 remain, the next limit is 18000.
        letras.limite = std::max(GLIFOS_GUARDADOS, 2 * letras.prontos.size());
    }
    GlifoPronto novo;
    novo.epoca = letras.epoca;
    // Size, shift, outline and blur are drawn as rounded in the key, not as asked, so the picture
    // suits whoever shares it.
    const Mancha m = face.desenhar(glifo, {.tamanho = static_cast<float>(tamanho) / 8,
                                           .desvio = static_cast<float>(fase) / 4,
                                           .inclinacao = talhe.inclinacao,
                                           .contorno = static_cast<float>(contorno) / 8,
                                           .desfoque = static_cast<float>(desfoque) / 8});
    if (m.largura > 0 && m.altura > 0) {
        Imagem imagem(m.largura, m.altura);
        Cor8* p = imagem.dados();
        // Grey signs become white with the coverage as opacity. The key has no colour, so one
        // texture serves all colours.
        for (size_t i = 0; i < static_cast<size_t>(m.largura) * m.altura; ++i) {
            if (m.colorida)
                p[i] = {m.pontos[4 * i], m.pontos[4 * i + 1], m.pontos[4 * i + 2], m.pontos[4 * i + 3]};
            else
                p[i] = {255, 255, 255, m.pontos[i]};
        }
        novo.imagem = nova_textura(imagem);
        novo.desvio = {static_cast<double>(m.esquerda), static_cast<double>(-m.topo)};
    }
    // Signs without ink are stored as well, so their Face is not asked again.
    return letras.prontos.emplace(chave, std::move(novo)).first->second;
}

// The three times that a text is drawn: shadow, outline, letters.
struct Passada {
    Vec2 desvio;
    float contorno = 0, desfoque = 0;
    std::optional<Cor> cor;  // instead of the colours of the stretches
};

class Escrita {
  public:
    // Keeps references to the painter and the pass, so it must not outlive them.
    Escrita(Pintor& p, const Passada& passada)
        : p_(p), passada_(passada), escala_(p.escala()), reto_(p.estado.t.reta()) {}

    // Writes signs from `pena`, the left end of their base line; gives where the next would stand.
    Vec2 signos(const Trecho& t, const TextoModelado& m, uint32_t de, uint32_t ate, Vec2 pena) {
        const Cor cor = passada_.cor.value_or(t.cor);
        const double tamanho = t.tamanho;
        // Picture lengths are in screen points, hence the scale; the pen below moves in the units
        // of the text.
        Talhe talhe{.tamanho = static_cast<float>(tamanho * escala_),
                    .inclinacao = t.fonte->molde().inclinacao + (t.inclinado ? INCLINADO : 0),
                    .contorno = static_cast<float>(passada_.contorno * escala_),
                    .desfoque = static_cast<float>(passada_.desfoque * escala_)};
        // Taken off again at the return, so the caller gets a pen without the shadow's shift.
        pena += passada_.desvio;
        for (uint32_t i = de; i < ate; ++i) {
            const Glifo& g = m.glifos[i];
            const Face& face = t.fonte->face(g.face);
            Vec2 onde = pena + Vec2(g.dx * tamanho, -g.dy * tamanho);
            pena.x += g.avanco * tamanho + (g.avanco > 0 ? t.fonte->espaco() : 0);
            // A coloured picture throws a shadow but has no outline.
            if (passada_.contorno > 0 && passada_.desvio.nulo() && face.colorida()) continue;
            // The Talhe is used for all signs in turn, so the shift of the one before must go.
            // Under a turned transform it stays 0.
            talhe.desvio = 0;
            if (reto_) {
                // Letters stand on quarters of a screen pixel: the whole part is their place, the rest is
                // drawn into them.
                const double x = (p_.estado.t * onde).x;
                // At x = 10.6 the nearest quarter is 10.5: the letter is placed at 10 and drawn
                // with a shift of 0.5. At 10.9 it is 11 with no shift. So a sign needs at most
                // four pictures per look.
                const double quarto = std::floor(x * 4 + 0.5) / 4, inteiro = std::floor(quarto);
                talhe.desvio = static_cast<float>(quarto - inteiro);
                // The correction is measured on the screen; dividing by the horizontal scale
                // brings it back into the units of `onde`.
                onde.x += (inteiro - x) / p_.estado.t.x.x;
            }
            const GlifoPronto& pronto = glifo_pronto(letras_, face, g.indice, talhe);
            if (pronto.imagem) p_.glifo(pronto.imagem, onde, pronto.desvio, escala_, cor_para(face, cor));
        }
        return pena - passada_.desvio;
    }

  private:
    // Coloured pictures keep their colours and take only the opacity, except as a shadow.
    Cor cor_para(const Face& face, Cor cor) const {
        return face.colorida() && !passada_.cor ? BRANCO.com_alfa(cor.a) : cor;
    }

    Pintor& p_;
    Letras& letras_ = letras();
    const Passada& passada_;
    double escala_;
    bool reto_;
};

// From back to front, since later passes cover earlier ones. The shadow is widened by the outline,
// so that it shows the shape of the outlined letter.
template <class F>
void em_passadas(const Letra& letra, F escrever) {
    if (letra.sombra.a > 0)
        escrever(Passada{letra.sombra_desvio,
                         static_cast<float>(letra.contorno_largura + letra.sombra_cresce),
                         static_cast<float>(letra.sombra_desfoque), letra.sombra});
    if (letra.contorno.a > 0 && letra.contorno_largura > 0)
        escrever(Passada{{}, static_cast<float>(letra.contorno_largura), 0, letra.contorno});
    // Without a colour of its own, this pass lets each stretch keep its colour.
    escrever(Passada{});
}

// With 10 to spare the text moves by 0, 5 or 10. When the text is too wide the rest is negative,
// and a centred text sticks out equally on both sides.
double folga(Alinhar alinhar, double sobra) {
    return alinhar == Alinhar::Inicio ? 0 : alinhar == Alinhar::Centro ? sobra / 2 : sobra;
}

// Reserves without a weight axis end up as the same Face for both weights.
Fonte::Ref nunito(int peso) {
    return Fonte::nova({.arquivo = "assets/fontes/Nunito.ttf",
                        .peso = peso,
                        .reservas = {"assets/fontes/NunitoExt.ttf", "assets/fontes/Simbolos.ttf",
                                     "assets/fontes/NotoColorEmoji.ttf"}});
}

// The last two count. Those before stay, for texts that were laid out in them.
std::vector<Fonte::Ref>& padroes() {
    static std::vector<Fonte::Ref> todas{nunito(600), nunito(800)};
    return todas;
}

}  // namespace

// The list grows in pairs of regular and bold, so the regular one is last but one. The reference
// points into the list and may dangle once por_fonte_padrao has added to it.
const Fonte::Ref& fonte_padrao() { return padroes().end()[-2]; }
const Fonte::Ref& fonte_negrita_padrao() { return padroes().back(); }
void por_fonte_padrao(Fonte::Ref fonte, Fonte::Ref negrita) {
    if (!fonte) return;
    // Must be fetched before the first push_back: after it, the last entry would be the new
    // regular type and no longer the bold one.
    Fonte::Ref outra = negrita ? std::move(negrita) : fonte_negrita_padrao();
    padroes().push_back(std::move(fonte));
    padroes().push_back(std::move(outra));
    // No Fonte was re-pointed, yet texts without a type of their own now have another one and must
    // be measured again.
    Fonte::avisar();
}

const Fonte& Letra::tipo() const { return fonte ? *fonte : *fonte_padrao(); }

// The Trecho only points to the text and the Fonte; both must live as long as it is used.
Trecho Letra::trecho(std::string_view texto) const {
    return {.texto = texto, .fonte = &tipo(), .tamanho = static_cast<float>(tamanho), .cor = cor};
}

Vec2 medir(std::string_view texto, const Letra& letra, double largura) {
    // Kept between calls to reuse its memory; the measures are copied out before the next call
    // lays it out anew.
    static BlocoDeTexto bloco;
    const Trecho t = letra.trecho(texto);
    bloco.dispor({&t, 1}, {.largura = static_cast<float>(largura)});
    return {bloco.largura(), bloco.altura()};
}

void escrever(Pintor& p, std::string_view linha, Vec2 canto, const Letra& letra) {
    const Trecho t = letra.trecho(linha);
    const auto m = t.fonte->modelar(linha);
    // `canto` is the upper left corner, while signs are written from their base line, one ascent
    // lower.
    const Vec2 pena = canto + Vec2(0, t.fonte->subida(t.tamanho));
    em_passadas(letra, [&](const Passada& passada) {
        Escrita(p, passada).signos(t, *m, 0, static_cast<uint32_t>(m->glifos.size()), pena);
    });
}

void escrever(Pintor& p, std::string_view linha, const Ret& caixa, const Letra& letra, Alinhar horizontal,
              Alinhar vertical) {
    // Measured as a single line; text wider than the box is neither broken nor cut.
    const Vec2 sobra = caixa.tamanho() - Vec2(letra.largura(linha), letra.altura());
    escrever(p, linha, caixa.canto() + Vec2(folga(horizontal, sobra.x), folga(vertical, sobra.y)), letra);
}

// `trechos` must be those the block was laid out with, as its pieces refer to them by index.
void escrever(Pintor& p, const BlocoDeTexto& bloco, std::span<const Trecho> trechos, Vec2 canto,
              double largura, const Letra& letra, Alinhar alinhar) {
    em_passadas(letra, [&](const Passada& passada) {
        Escrita escrita(p, passada);
        for (const auto& linha : bloco.linhas()) {
            // A line set to Inicio follows the alignment of the call; Centro or Fim from its
            // stretch prevails.
            const Alinhar como = linha.alinhar == Alinhar::Inicio ? alinhar : linha.alinhar;
            const double x = canto.x + folga(como, largura - linha.largura);
            for (uint32_t i = linha.pedaco_de; i < linha.pedaco_ate; ++i) {
                const auto& pedaco = bloco.pedacos()[i];
                escrita.signos(trechos[pedaco.trecho], *pedaco.modelado, pedaco.de, pedaco.ate,
                               {x + pedaco.x, canto.y + linha.base});
            }
        }
    });
}
