/*
 * Derives the arena from the table `eventos`, one copy per thread, and answers questions of time
 * and place from it. Clock times come from UTC milliseconds, shifted by a fixed number of hours;
 * places are stored in tiles and given in pixels, counted from the middle of the field.
 */
#include "servidor/jogo/eventos/arena.h"

#include <cmath>
#include <cstdio>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/valores/espelho.h"

namespace {

constexpr int HORA = HORA_MS / MINUTO_MS, DIA = DIA_MS / MINUTO_MS;

// Minutes ahead of UTC; summer changes nothing.
int adiante(const std::string& fuso) {
    if (fuso == "UTC") return 0;
    return fuso == "America/Manaus" ? -4 * HORA : -3 * HORA;
}

Arena ler() {
    const Valor tabela = dados().obter("eventos");
    Arena a;
    de_valor(a, tabela);
    // Keys that begin with an underscore do not become games.
    for (const auto& [id, jogo] : tabela["eventos"].itens())
        if (!id.starts_with('_')) de_valor(a.jogos[std::string(id)], jogo);
    return a;
}

}  // namespace

const Arena& Arena::agora() {
    static thread_local Derivado<Arena> a(ler);
    return a();
}

// "20:30" gives 20 * 60 + 30 = 1230. `atoi` stops at the colon, and a text without one counts as
// full hours.
int Arena::Jogo::comeca() const {
    const size_t dois = horario.find(':');
    const auto numero = [](std::string t) { return std::atoi(t.c_str()); };
    return numero(horario) * HORA + (dois == horario.npos ? 0 : numero(horario.substr(dois + 1)));
}

// A result without a prize of its own gets the loser's, or an empty dic if that is missing too.
Valor Arena::Jogo::premio(const std::string& resultado) const {
    const Valor& p = premios[resultado].eh_dic() ? premios[resultado] : premios["perdedor"];
    return p.eh_dic() ? p : dic();
}

Arena::Hora Arena::hora(double ms) const {
    // 23:00 UTC is minute 1380; less 180 that is 1200, so 20:00. The shift comes before the
    // division, so `dia` changes at local midnight.
    const auto minutos = static_cast<int64_t>(std::floor(ms / MINUTO_MS)) + adiante(fuso);
    return {minutos / DIA, static_cast<int>(minutos % DIA)};
}

std::string Arena::relogio(double ms) const {
    const int minuto = hora(ms).minuto;
    char texto[8];
    std::snprintf(texto, sizeof texto, "%02d:%02d", minuto / HORA % 24, minuto % HORA);
    return texto;
}

Vec2 Arena::centro() const {
    const auto em = [&](size_t i) { return campo.centro.size() > i ? campo.centro[i] * TILE + TILE / 2 : 0; };
    return {em(0), em(1)};
}

Vec2 Arena::nascer(const Jogo& jogo, std::string_view lado, size_t qual) const {
    const Valor& pontos = jogo.nascer[lado];
    const Vec2 meio = centro();
    if (pontos.vazio()) return meio;
    // More players than points begin again at the first: of 3 points, `qual` 3 gets point 0.
    const Valor& p = pontos[qual % pontos.tamanho()];
    return {JS::round(meio.x + p[0].real() * TILE), JS::round(meio.y + p[1].real() * TILE)};
}

double Arena::longe(double x, double y) const { return centro().distancia({x, y}) / TILE; }
