/*
 * Turns a line of text into signs by choosing a face for each sign and handing runs of one face to
 * Face::modelar. The first face is the main one and alone sets the line height; the others fill
 * its gaps. Shaped lines are stored without a size and kept in two generations. Re-pointing a
 * Fonte empties them and raises a counter common to all Fontes, by which holders of measures
 * notice the change.
 */
#include "motor/palco/texto/fonte.h"

#include <cstdio>
#include <utility>

#include "motor/palco/texto/face.h"
#include "motor/palco/texto/utf8.h"

namespace {

constexpr size_t GERACAO = 4096;  // shaped lines a Fonte keeps before it begins to forget
uint32_t mudancas_ = 0;

// EM_TEXTO asks for the plain form of the sign it belongs to; the other three ask for the coloured
// one.
constexpr char32_t JUNTA = 0x200D, EM_TEXTO = 0xFE0E, EM_CORES = 0xFE0F, TECLA = 0x20E3;

// Marks that steer other signs and have no picture of their own.
bool invisivel(char32_t c) {
    // Tab falls under this too, so callers that want to keep it must test for it first.
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) ||
           (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
           c == 0xFEFF || (c >= 0xE0000 && c <= 0xE0FFF);
}

}  // namespace

uint32_t Fonte::mudancas() { return mudancas_; }
void Fonte::avisar() { ++mudancas_; }

Fonte::Fonte(Molde molde) : molde_(std::move(molde)) { abrir(); }

void Fonte::apontar(Molde molde) {
    // An equal Molde changes nothing, so nobody has to measure again.
    if (molde == molde_) return;
    molde_ = std::move(molde);
    abrir();
    ++mudancas_;
}

void Fonte::abrir() {
    // Shaped lines name their faces by index into `faces_`, so they cannot outlive the old list.
    faces_.clear(), novos_.clear(), velhos_.clear();
    subida_ = descida_ = 0;
    if (auto face = Face::abrir(molde_.arquivo, molde_.peso)) {
        faces_.push_back(std::move(face));
    } else {
        std::fprintf(stderr, "type face not readable: %s\n", molde_.arquivo.c_str());
        return;
    }
    // A reserve that cannot be opened is skipped without a word.
    for (const auto& reserva : molde_.reservas)
        if (auto face = Face::abrir(reserva, molde_.peso)) faces_.push_back(std::move(face));
    algarismos_ = 0;
    if (!molde_.algarismos.empty())
        if (auto face = Face::abrir(molde_.algarismos, molde_.peso)) {
            // Never 0, because the main face already stands there; so 0 is free to mean none. The
            // digit face also serves as the last reserve.
            algarismos_ = static_cast<uint8_t>(faces_.size());
            faces_.push_back(std::move(face));
        }
    subida_ = faces_[0]->subida();
    descida_ = faces_[0]->descida();
}

float Fonte::subida(float tamanho) const { return subida_ * tamanho; }
float Fonte::altura(float tamanho) const { return (subida_ + descida_) * tamanho; }

float Fonte::largura(std::string_view linha, float tamanho) const {
    const auto m = modelar(linha);
    // The letter spacing is in points and does not grow with the size: width 5.2, ten gaps and
    // espaco 1 at size 13 give 67.6 + 10.
    return m->largura * tamanho + static_cast<float>(m->separacoes) * espaco();
}

std::shared_ptr<const TextoModelado> Fonte::modelar(std::string_view linha) const {
    if (const auto i = novos_.find(linha); i != novos_.end()) return i->second;
    std::shared_ptr<const TextoModelado> m;
    if (const auto i = velhos_.find(linha); i != velhos_.end())
        m = i->second;
    else
        m = modelar_agora(linha);
    // A line found among the old ones is entered anew and so survives the next change. At 4096 new
    // lines they become the old ones, and the former old ones go.
    if (novos_.size() >= GERACAO) velhos_ = std::exchange(novos_, {});
    novos_.emplace(linha, m);
    return m;
}

uint8_t Fonte::face_para(char32_t c, bool em_cores, bool sem_cores) const {
    // A digit that is part of a coloured sign, such as a key, passes by the digit face.
    if (algarismos_ && !em_cores && c >= U'0' && c <= U'9') return algarismos_;
    for (size_t i = 0; em_cores && i < faces_.size(); ++i)
        if (faces_[i]->colorida() && faces_[i]->tem(c)) return static_cast<uint8_t>(i);
    for (size_t i = 0; i < faces_.size(); ++i)
        if (!(sem_cores && faces_[i]->colorida()) && faces_[i]->tem(c)) return static_cast<uint8_t>(i);
    // When only a coloured face has the sign, colour is better than a gap. The second call has
    // `sem_cores` false, so it goes no deeper. Face 0 at the end draws its sign for missing
    // characters.
    return sem_cores ? face_para(c, true, false) : 0;
}

std::shared_ptr<const TextoModelado> Fonte::modelar_agora(std::string_view linha) const {
    auto saida = std::make_shared<TextoModelado>();
    if (faces_.empty()) return saida;

    std::vector<Face::Caractere> corrida;  // neighbours of one face
    corrida.reserve(linha.size());
    uint8_t face = 0;
    const auto fechar = [&] {
        if (corrida.empty()) return;
        const size_t antes = saida->glifos.size();
        faces_[face]->modelar(corrida.data(), corrida.data() + corrida.size(), saida->glifos);
        for (size_t i = antes; i < saida->glifos.size(); ++i) saida->glifos[i].face = face;
        corrida.clear();
    };

    for (size_t i = 0; i < linha.size();) {
        const size_t fim = utf8::fim_do_signo(linha, i);
        size_t j = i;
        const char32_t primeira = utf8::proximo(linha, j);
        // The whole sign is read before a face is chosen, because the marks that decide about
        // colour follow the first character.
        bool em_cores = primeira >= 0x1F1E6 && primeira <= 0x1F1FF, sem_cores = false;
        while (j < fim) {
            const char32_t c = utf8::proximo(linha, j);
            em_cores |= c == EM_CORES || c == TECLA || c == JUNTA || (c >= 0x1F3FB && c <= 0x1F3FF);
            sem_cores |= c == EM_TEXTO;
        }
        if (invisivel(primeira) && primeira != '\t') {
            i = fim;
            continue;
        }
        const uint8_t qual = face_para(primeira, em_cores, sem_cores);
        // `fechar` reads `face`, so the run must be closed before the face changes.
        if (qual != face) fechar(), face = qual;
        const bool figura = faces_[qual]->colorida();
        while (i < fim) {
            const auto onde = static_cast<uint32_t>(i);
            const char32_t c = utf8::proximo(linha, i);
            // Only the coloured face knows what to do with steering marks; elsewhere they would show as
            // boxes.
            if (c == '\t')
                corrida.push_back({U' ', onde});
            else if (figura || !invisivel(c))
                corrida.push_back({c, onde});
        }
    }
    fechar();

    for (const Glifo& g : saida->glifos) {
        saida->largura += g.avanco;
        // Signs without an advance, such as accents set over a letter, get no letter spacing.
        // Escrita::signos steps by the same rule, which keeps drawn and measured widths equal.
        saida->separacoes += g.avanco > 0;
    }
    return saida;
}
