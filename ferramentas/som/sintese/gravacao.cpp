/*
 * Plays the voices of a score one by one and mixes them into a finished piece. tocar_voz renders a
 * voice with its place between the ears; gravar_partitura measures it, scales it to its level and
 * adds it to the mix and, by its share of echo, to a second sum for the room. The echo of that sum
 * joins before the fade, so the fade takes it down too.
 */
#include "ferramentas/som/sintese/gravacao.h"

#include <tuple>

#include "ferramentas/som/sintese/medida.h"
#include "ferramentas/som/sintese/sala.h"

namespace {

constexpr double SUMINDO = 0.45;       // the share of its end in which a piece fades away
constexpr double MELODIA_CHEIA = -20;  // LUFS of a voice with v=0

void misturar(Estereo& mistura, const Estereo& som, size_t inicio, float esquerda, float direita) {
    // Sizes are unsigned: without this test the subtraction below would wrap round to a huge
    // length.
    if (inicio >= mistura.tamanho()) return;
    const size_t n = std::min(som.tamanho(), mistura.tamanho() - inicio);
    for (size_t i = 0; i < n; ++i) mistura.e[inicio + i] += som.e[i] * esquerda;
    for (size_t i = 0; i < n; ++i) mistura.d[inicio + i] += som.d[i] * direita;
}

Estereo tocar_voz(const Voz& voz, const Orquestra& orquestra, size_t tamanho) {
    Estereo som(tamanho);
    // Maps `lado` from -1 to 1 onto a quarter turn, so the power of both ears together stays the
    // same: the middle gives 1 and 1, a far side 1.41 and 0.
    const double angulo = (voz.lado + 1) * std::numbers::pi / 4;
    const auto esquerda = static_cast<float>(std::cos(angulo) * std::numbers::sqrt2);
    const auto direita = static_cast<float>(std::sin(angulo) * std::numbers::sqrt2);
    const bool tambor = orquestra.eh_tambor(voz.instrumento);
    // Most notes return: lengths are rounded to 10 ms and strengths to twelfths, so that they do.
    std::map<std::tuple<int, int, int>, Estereo> tocadas;
    int tomada = 0;
    for (const Evento& e : voz.eventos) {
        if (tambor) {
            tomada = (tomada + 1) % Orquestra::TOMADAS;
            // An empty entry is a take not yet played. Strength is no part of the key, since for a
            // drum it just scales the take while mixing.
            auto& batida = tocadas[{e.batida, tomada, 0}];
            if (!batida.tamanho()) batida = Estereo(orquestra.batida(voz.instrumento, e.batida, tomada));
            const auto forca = static_cast<float>(std::pow(e.forca, 1.3));
            misturar(som, batida, instantes(e.segundo), esquerda * forca, direita * forca);
        } else {
            const auto dura = static_cast<int>(std::lround(e.dura * 97));
            const auto forca = static_cast<int>(std::lround(std::min(1.0, e.forca) * 12));
            auto& nota = tocadas[{e.tecla, dura, forca}];
            if (!nota.tamanho()) nota = orquestra.nota(voz.instrumento, e.tecla, dura / 100.0, forca / 12.0);
            misturar(som, nota, instantes(e.segundo), esquerda, direita);
        }
    }
    return som;
}

}  // namespace

Estereo gravar_partitura(const Partitura& peca, const Orquestra& orquestra) {
    const size_t tamanho = instantes(peca.segundos + peca.fim);
    Estereo mistura(tamanho), na_sala(tamanho);
    for (const Voz& voz : peca.vozes) {
        if (voz.eventos.empty()) continue;
        const Estereo som = tocar_voz(voz, orquestra, tamanho);
        const double nivel = de_db(MELODIA_CHEIA + voz.nivel - volume(som));
        misturar(mistura, som, 0, static_cast<float>(nivel), static_cast<float>(nivel));
        const auto eco = static_cast<float>(nivel * voz.eco);
        misturar(na_sala, som, 0, eco, eco);
    }
    const auto sala = static_cast<float>(peca.sala);
    misturar(mistura, eco_da_sala(na_sala, peca.cauda), 0, sala, sala);
    // The fade falls from 1 to 0 along half a cosine; with `fim` at 4 s it covers the last 1.8 s.
    moldar(mistura, tamanho - std::min(tamanho, instantes(SUMINDO * peca.fim)), tamanho,
           [](double x) { return std::cos(std::numbers::pi * x) * 0.5 + 0.5; });
    acabar_mistura(mistura, peca.lufs);
    return mistura;
}
