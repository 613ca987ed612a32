// "Monstros por nível": which monsters of the levels that the map searches live where. A press shows one of
// them on the map alone, and makes room for it: whoever picks the levels again has the list back.
#include <algorithm>

#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/mapa/mapa_mundo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/monstros/moradores.h"

using namespace kit;

namespace {

// The zoom that mostrar asks for is 1 / (FOLGA * side), where the side is a part of the map's
// width. A region 0.2 wide gives 1 / 0.3 = 3.33; from a third of the map upwards it stays at 2,
// and below a twelfth at 8.
constexpr double FOLGA = 1.5, MENOR_ZOOM = 2, MAIOR_ZOOM = 8;

struct Monstro {
    std::string chave, nome;  // "Goblin Pidão|4", as the map's search names it
    double nivel = 1;
    bool elite = false;
    Valor modelo;
    std::vector<Valor> regioes;
};

// Both ends of the range count. A monster is one entry per name and whole level, however many
// regions it lives in; elite and modelo come from the first one met. No entry leaves here without
// a region, and cartao relies on that when it calls regioes.front().
std::vector<Monstro> entre(double de, double ate) {
    std::vector<Monstro> r;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& la : regioes.elementos())
        for (const Valor& m : Moradores::da_terra(la)) {
            // A level of 4.7 is listed, named and compared as 4; without a level it is 1.
            const double nivel = std::floor(JS::ou(m["level"], 1.0));
            if (nivel < de || nivel > ate) continue;
            const std::string chave = frase("%s|%s", m["name"], nivel);
            auto dele = std::ranges::find(r, chave, &Monstro::chave);
            // An insert may move the whole vector, so dele is taken from its result before the
            // region is added.
            if (dele == r.end())
                dele = r.insert(r.end(),
                                {chave, m["name"].texto(), nivel, m["category"].vista() == "elite", m, {}});
            // Two of the same monster in one region still give a single button for that region.
            if (!std::ranges::count(dele->regioes, la)) dele->regioes.push_back(la);
        }
    std::ranges::stable_sort(r, [](const Monstro& a, const Monstro& b) {
        return a.nivel != b.nivel ? a.nivel < b.nivel : a.nome < b.nome;
    });
    return r;
}

// That monster alone, in a region that fills most of the map.
void mostrar(JanelasHud& janelas, const std::string& monstro, const Valor& regiao) {
    // The same state is read by win_mapa_monstros, which marks the card whose key equals this one.
    janelas.estado<BuscaNoMapa>().monstro = monstro;
    const Valor mundo = dados().obter("world"), &la = mundo["regions"][regiao["id"].vista()];
    if (const Valor& b = la["bbox"]; b.eh_lista()) {
        // An island brings its own middle in its first two numbers and its size in tiles in the
        // third. Only that size is divided by the map's width, since the corners of bbox are
        // already parts of the map.
        const Valor &ilha = la["ilha"], &meio = ilha.eh_lista() ? ilha : la["center"];
        const double lado = ilha.eh_lista() ? ilha[2].real() / mundo["widthTiles"].real(1)
                                            : std::max(b[2].real() - b[0].real(), b[3].real() - b[1].real());
        mapa_em(
            janelas,
            {meio[0].real(0.5) * mundo["widthTiles"].real(), meio[1].real(0.5) * mundo["heightTiles"].real()},
            std::clamp(1 / (FOLGA * lado), MENOR_ZOOM, MAIOR_ZOOM));
    } else {
        // Without a box there is nothing to aim at: the map opens with no place or zoom given.
        janelas.abrir("map");
    }
    janelas.fechar("mapaMonstros");
}

void cartao(JanelasHud& janelas, Coluna& corpo, const Monstro& m, bool escolhido) {
    // The press comes long after the list in win_mapa_monstros is gone, so m is captured whole and
    // not by reference.
    auto& f = ficha(corpo, escolhido, [&janelas, m] { mostrar(janelas, m.chave, m.regioes.front()); });
    f.por_dica("Mostrar todos os lugares dele no mapa");
    f.figura.criar<Retrato>(MonstrosCliente::desenho(m.modelo, m.regioes.front()["id"].vista()).id, 44);
    rot(f.texto, m.nome, 14, escolhido ? OURO : TEXTO, 800).quebrar();
    rot(f.texto, frase("Nv %s%s", m.nivel, m.elite ? " · elite" : ""), 12, APAGADO);
    auto& onde = f.baixo.criar<BtnsBox>();
    for (const Valor& r : m.regioes)
        estilo_btn(onde.botao(frase("%s · %s", JS::ou(r["name"], r["id"]), r["continent"]),
                              [&janelas, chave = m.chave, r] { mostrar(janelas, chave, r); }),
                   11, 1.5, 6);
}

}  // namespace

void win_mapa_monstros(JanelasHud& janelas, Coluna& corpo) {
    auto& busca = janelas.estado<BuscaNoMapa>();
    if (busca.tipo != "monstros" || busca.item.empty())
        return void(vazio(corpo, "No mapa (M), escolha Procurar → Monstros e o nível que você quer ver."));
    // The item is one level or two with a dash: "5-9" searches 5 to 9, and "7" has no dash and
    // searches 7 to 7.
    const double de = JS::parse_int(busca.item);
    const size_t traco = busca.item.find('-');
    const double ate = traco == std::string::npos ? de : JS::parse_int(busca.item.substr(traco + 1));
    const std::vector<Monstro> todos = entre(de, ate);
    texto_rico(
        corpo,
        marcado(
            "[b]Nível %s a %s[/b] — %s %{monstro|monstros}. Toque numa região para ver só os lugares dele "
            "no mapa.",
            de, ate, todos.size()),
        12);
    if (todos.empty()) vazio(corpo, "Nenhum monstro nessa faixa.");
    for (const Monstro& m : todos) cartao(janelas, corpo, m, m.chave == busca.monstro);
    if (busca.monstro.empty()) return;
    // Offered only while one monster is picked. Clearing the key before the map opens gives the
    // whole range back to the search.
    botao(corpo, "Mostrar todas as regiões da faixa", [&janelas, &busca] {
        busca.monstro.clear();
        janelas.abrir("map");
        janelas.fechar("mapaMonstros");
    });
}
