/*
 * Encodes a two-second stereo sound as Ogg and WAV, decodes it and compares; then checks that the
 * same sound gives the same Ogg bytes and that input without a usable sound is refused.
 */
#include "motor/arquivos/onda.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

// Two seconds: more than the encoder can take in one call.
Onda acorde() {
    Onda onda{44100, 2, {}};
    for (int i = 0; i < 88200; ++i) {
        onda.amostras.push_back(static_cast<float>(0.5 * std::sin(i * 0.0627)));
        onda.amostras.push_back(static_cast<float>(0.25 * std::sin(i * 0.0940)));
    }
    return onda;
}

// Root of the mean square difference. It walks by the length of a, so b must be at least as long;
// the caller asserts equal sizes first.
double diferenca(const Onda& a, const Onda& b) {
    double soma = 0;
    for (size_t i = 0; i < a.amostras.size(); ++i) soma += std::pow(a.amostras[i] - b.amostras[i], 2);
    return std::sqrt(soma / static_cast<double>(a.amostras.size()));
}

TEST(Onda, VoltaDoArquivoComoEntrou) {
    const Onda antes = acorde();
    // Ogg loses some detail and is allowed 0.01; WAV must come back within 0.0001.
    for (const auto& [bytes, ruido] :
         {std::pair{codificar_ogg(antes), 0.01}, {codificar_wav(antes), 0.0001}}) {
        const auto depois = decodificar_onda(bytes);
        ASSERT_TRUE(depois);
        EXPECT_EQ(depois->taxa, 44100);
        EXPECT_EQ(depois->canais, 2);
        ASSERT_EQ(depois->amostras.size(), antes.amostras.size());
        EXPECT_LT(diferenca(antes, *depois), ruido);
    }
}

TEST(Onda, MesmoSomDaMesmoArquivo) { EXPECT_EQ(codificar_ogg(acorde()), codificar_ogg(acorde())); }

TEST(Onda, OQueNaoESomNaoELido) {
    const std::string ogg = codificar_ogg(acorde());
    EXPECT_FALSE(decodificar_onda(""));
    EXPECT_FALSE(decodificar_onda("OggS but nothing more"));
    // 20 bytes end inside the WAV header, before the first sample.
    EXPECT_FALSE(decodificar_onda(std::string_view(codificar_wav(acorde())).substr(0, 20)));
    // A file that ends early still gives what it holds.
    const auto meio = decodificar_onda(std::string_view(ogg).substr(0, ogg.size() / 2));
    ASSERT_TRUE(meio);
    EXPECT_LT(meio->segundos(), 2);
}

}  // namespace
