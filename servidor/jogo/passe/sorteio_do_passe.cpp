/*
 * Turns a hero, a season and the premium flag into a list of mission slots, and finds the table
 * row behind a mission id. Nothing is stored: each group of draws is seeded by a text made of
 * hero, season, slot type and period, so equal input gives equal missions while the table and the
 * counts stay as they are. The number and order of the draws are part of the result; changing the
 * seed text, the shuffle or the retries changes the missions of a season that is already running.
 */
#include "servidor/jogo/passe/sorteio_do_passe.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>
#include <utility>

#include "comum/ajustes.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "servidor/jogo/passe/temporada.h"

namespace {

constexpr int DE_NOVO = 10;  // so often a mission is drawn again that he has already today

struct Quantas {
    int64_t diarias = 3, diarias_premium = 1, semanais = 5, semanais_premium = 2;
    void campos(auto&& f) {
        f("diariasPorDia", diarias), f("premDiariasPorDia", diarias_premium);
        f("semanaisPorSemana", semanais), f("premSemanaisPorSemana", semanais_premium);
    }
};

using Lista = std::vector<Valor>;

Lista lista_de(const char* qual) {
    const Valor missoes = dados().obter("passe")["missoes"][qual];
    return {missoes.elementos().begin(), missoes.elementos().end()};
}

// Swaps from the end down, each place with one at or before it. Five missions take four shares,
// for i = 4, 3, 2 and 1; an empty list or a single mission takes none.
Lista embaralhada(Lista a, SorteioDoPasse::Sorte sorte) {
    for (size_t i = a.size(); i-- > 1;)
        std::swap(a[i], a[static_cast<size_t>(sorte() * static_cast<double>(i + 1))]);
    return a;
}

// One of fighting, one of gathering or making, one of anything else; where there is none such, any of them.
Lista para_o_lugar(const Lista& todas, int64_t lugar) {
    Lista r;
    for (const Valor& m : todas) {
        const std::string_view tipo = m["tipo"].vista();
        // From place 3 on nothing matches, so r stays empty and the whole list is offered.
        if (lugar == 0   ? tipo == "combate"
            : lugar == 1 ? tipo == "coleta" || tipo == "producao"
                         : lugar == 2 && tipo == "livre")
            r.push_back(m);
    }
    return r.empty() ? todas : r;
}

std::map<std::string, Valor, std::less<>> catalogo() {
    std::map<std::string, Valor, std::less<>> r;
    const Valor missoes = dados().obter("passe")["missoes"];
    // emplace keeps the first entry, so an id that stands in two lists belongs to the earlier one
    // here.
    for (const char* qual : {"diarias", "semanais", "desafios", "diariasP", "semanaisP"})
        for (const Valor& m : missoes[qual].elementos()) r.emplace(JS::texto(m["id"]), m);
    return r;
}

}  // namespace

const Valor& SorteioDoPasse::missao(std::string_view id) {
    static const Valor NADA;
    // One map per thread; the reference handed out points into it, or to NADA.
    static thread_local Derivado<std::map<std::string, Valor, std::less<>>> todas(catalogo);
    const auto& m = todas();
    const auto i = m.find(id);
    return i == m.end() ? NADA : i->second;
}

std::vector<SorteioDoPasse::Vaga> SorteioDoPasse::sortear(int64_t quem, const Temporada& t, bool premium) {
    const Quantas n = ajustes<Quantas>("passe", "sorteio");
    const auto sorte = [&](const char* que, int64_t periodo) {
        // Hero 7 in season "x" on day 12 draws his dailies from "7|x|d12".
        return Sorte(frase("%s|%s|%s%d", quem, t.id, que, periodo));
    };
    std::vector<Vaga> r;
    const auto primeiras = [&](const char* tipo, int64_t periodo, const Lista& todas, int64_t quantas) {
        // The first ones of a shuffled list cannot repeat an entry, and a list shorter than
        // `quantas` simply gives fewer slots.
        const Lista l = embaralhada(todas, sorte(tipo, periodo));
        for (int64_t i = 0; i < std::min<int64_t>(quantas, static_cast<int64_t>(l.size())); ++i)
            r.push_back({tipo, periodo, i, JS::texto(l[static_cast<size_t>(i)]["id"])});
    };

    const int64_t hoje = t.dia();
    const Lista diarias = lista_de("diarias"), semanais = lista_de("semanais"),
                desafios = lista_de("desafios"), semanais_premium = lista_de("semanaisP");
    // All daily places share this one sequence, so a redraw for one place shifts the shares of
    // those after it.
    Sorte do_dia = sorte("d", hoje);
    for (int64_t lugar = 0; lugar < n.diarias && !diarias.empty(); ++lugar) {
        const Lista l = para_o_lugar(diarias, lugar);
        const auto tirar = [&] {
            return JS::texto(l[static_cast<size_t>(do_dia() * static_cast<double>(l.size()))]["id"]);
        };
        std::string id = tirar();
        // The retries are bounded because a list may hold nothing but missions already drawn;
        // after ten the repeated one stays.
        for (int i = 0; i < DE_NOVO && std::ranges::find(r, id, &Vaga::missao) != r.end(); ++i) id = tirar();
        r.push_back({"d", hoje, lugar, id});
    }
    // Premium slots have seeds of their own, so gaining the premium track leaves the other
    // missions as they were.
    if (premium) primeiras("dp", hoje, lista_de("diariasP"), n.diarias_premium);
    // A season shorter than a week has -1 as its last week, and the loop does not run.
    for (int64_t semana = 0; semana <= t.ultima_semana(); ++semana) {
        primeiras("s", semana, semanais, n.semanais);
        // Challenges go by turn and not by luck: with 4 of them, week 5 gets index 1.
        if (!desafios.empty())
            r.push_back(
                {"t", semana, 0, JS::texto(desafios[static_cast<size_t>(semana) % desafios.size()]["id"])});
        if (premium) primeiras("sp", semana, semanais_premium, n.semanais_premium);
    }
    return r;
}

// --- luck that its text decides ---

uint32_t SorteioDoPasse::Sorte::semente(std::string_view texto) {
    uint32_t h = 1779033703U ^ static_cast<uint32_t>(texto.size());
    // The cast makes bytes above 127 count the same whether char is signed or not; the product
    // wraps at 32 bits by design of unsigned arithmetic.
    for (const char c : texto) h = std::rotl((h ^ static_cast<unsigned char>(c)) * 3432918353U, 13);
    return h;
}

double SorteioDoPasse::Sorte::operator()() {
    estado_ += 1831565813U;
    uint32_t t = (estado_ ^ (estado_ >> 15)) * (estado_ | 1U);
    t = (t + (t ^ (t >> 7)) * (t | 61U)) ^ t;
    // The divisor is 2^32, so the result stays below 1 and a share times a list's size stays a
    // valid index.
    return static_cast<double>(t ^ (t >> 14)) / 4294967296.0;
}
