// The steps that keep the ground whole, and the texts that people write for the map. The finished world
// itself is read by conferir_pacote.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/cenas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

Mascara mancha(int lado) {
    Mascara m(lado, lado);
    const Ruido r(5, 3);
    for (int y = 0; y < lado; ++y)
        for (int x = 0; x < lado; ++x) m.em(x, y) = r.em(x, y) > 0.05;
    return m;
}

int tamanho(const Mascara& m) {
    int n = 0;
    for (const uint8_t v : m.dados()) n += v;
    return n;
}

// A corner that no square of four holds would show as a spike where two grounds meet.
int espinhos(const Mascara& m) { return tamanho(m) - tamanho(sem_espinhos(m)); }

std::string erro_da_cena(const std::string& texto) {
    const auto arquivo = std::filesystem::temp_directory_path() / "cena_de_teste.txt";
    std::ofstream(arquivo) << texto;
    try {
        ler_cenas(arquivo.string());
    } catch (const std::exception& erro) {
        return erro.what();
    }
    return "";
}

}  // namespace

TEST(Mapa, ChaoLimpoNaoTemEspinhos) {
    const Mascara torta = mancha(90), certa = limpa(torta);
    ASSERT_GT(espinhos(torta), 0);
    EXPECT_EQ(espinhos(certa), 0);
    EXPECT_EQ(espinhos(oposta(certa)), 0);
    EXPECT_GT(tamanho(certa), tamanho(torta) / 2);
}

// A path that steps diagonally falls apart into islands.
TEST(Mapa, TrilhaNuncaSeParte) {
    for (int grau = 0; grau < 180; grau += 7) {
        Mascara m(80, 80);
        const double a = grau * 3.14159265 / 180;
        const Ponto de{40 - 35 * std::cos(a), 40 - 35 * std::sin(a)}, meio{42, 37},
            ate{40 + 35 * std::cos(a), 40 + 35 * std::sin(a)};
        abrir_trilha(m, curva({de, meio, ate}), 1);
        // Flood from one end: everything must be reached by the four sides.
        std::vector<std::pair<int, int>> pilha = {
            {static_cast<int>(std::lround(de.x)), static_cast<int>(std::lround(de.y))}};
        ASSERT_TRUE(m.em(pilha[0].first, pilha[0].second)) << grau;
        int vistos = 0;
        const int todos = tamanho(m);
        while (!pilha.empty()) {
            const auto [x, y] = pilha.back();
            pilha.pop_back();
            if (!m.dentro(x, y) || !m.em(x, y)) continue;
            m.em(x, y) = 0, ++vistos;
            for (auto [i, j] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) pilha.push_back({x + i, y + j});
        }
        EXPECT_EQ(vistos, todos) << grau;
    }
}

TEST(Mapa, CenaErradaDizALinha) {
    EXPECT_THAT(erro_da_cena("cena Fila | neve | 3 2\nVIL_PLACA 0 0\nVIL_DRAGAO 1 0\n"),
                testing::HasSubstr(":3: unknown thing"));
    EXPECT_THAT(erro_da_cena("VIL_PLACA 0 0\n"), testing::HasSubstr(":1: a thing before the first scene"));
    EXPECT_THAT(erro_da_cena("cena Lago | neve | 3 2\npiso veludo 0 0 2 2\n"),
                testing::HasSubstr(":2: unknown paving"));
    EXPECT_EQ(
        erro_da_cena("cena Fila | neve | 3 2\nVIL_ASSENTO -2 0 3 2 0\nagua 0 4 2 1\ngente morador 0 1\n"),
        "");
}

// Two towns share one plan, seen in a mirror: what stands on a line between tiles must not slip by one.
TEST(Mapa, PracaNoEspelhoGuardaOsLugares) {
    const auto arquivo = std::filesystem::temp_directory_path() / "praca_de_teste.txt";
    std::ofstream(arquivo)
        << "cena Rua | praca | 0 0\nVIL_BARRACA 4 1\nVIL_FONTE_ZAVIVU -3 0\nlugar totem -12 2\n";
    const Cena cena = ler_cenas(arquivo.string()).front(), outra = espelhada(cena);
    ASSERT_EQ(outra.pecas.size(), 2U);
    for (size_t i = 0; i < cena.pecas.size(); ++i) {
        const arte::Objeto& o = *Cenario::um_de(cena.pecas[i].familia, 0, 0);
        const auto a = Cenario::pegada(o, cena.pecas[i].dx, 0), b = Cenario::pegada(o, outra.pecas[i].dx, 0);
        EXPECT_EQ(b.x0, -a.x1) << o.id;
        EXPECT_EQ(b.x1, -a.x0) << o.id;
    }
    EXPECT_EQ(outra.postos.front().dx, 12);
}
