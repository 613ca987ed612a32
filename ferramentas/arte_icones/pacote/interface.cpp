// Entry screens, menu, class emblems and the fixed pictures of the interface.
#include <algorithm>
#include <array>
#include <cstdio>
#include <set>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/desenho/emblemas.h"
#include "ferramentas/arte_icones/desenho/sinais.h"
#include "ferramentas/arte_icones/pacote/encomendas.h"
#include "motor/arquivos/arquivos.h"

namespace icones {
namespace {

// The cast matters: std::toupper is undefined for negative values, which a plain char can hold.
// Only used on ASCII names here.
std::string maiusculas(std::string_view s) {
    std::string m(s);
    for (char& c : m) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return m;
}

// A picture of pixels as SVG: one path for each colour, made of the runs of its rows.
std::string em_svg(const Tela& t) {
    std::string s = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + std::to_string(t.largura()) +
                    "\" height=\"" + std::to_string(t.altura()) + "\" shape-rendering=\"crispEdges\">";
    for (const Cor c : std::set<Cor>(t.cores().begin(), t.cores().end())) {
        // Negative values get no path, so those pixels stay transparent in the SVG.
        if (c < 0) continue;
        std::string caminho;
        for (int y = 0; y < t.altura(); ++y)
            for (int x = 0; x < t.largura(); ++x) {
                int n = 0;
                while (x + n < t.largura() && t.em(x + n, y) == c) ++n;
                if (n == 0) continue;
                // A run becomes a rectangle one pixel high: three pixels from x 2 in row 5 give
                // "M2 5h3v1h-3z".
                caminho += "M" + std::to_string(x) + " " + std::to_string(y) + "h" + std::to_string(n) +
                           "v1h-" + std::to_string(n) + "z";
                // Lands on the pixel that ended the run. It is known to have another colour, so
                // the ++x of the loop may skip it.
                x += n;
            }
        const Cor8 q = cor8(c);
        // Exactly "#rrggbb" and the closing zero.
        std::array<char, 8> rgb;
        std::snprintf(rgb.data(), rgb.size(), "#%02x%02x%02x", q.r, q.g, q.b);
        s += "<path fill=\"" + std::string(rgb.data()) + "\" d=\"" + caminho + "\"/>";
    }
    return s + "</svg>\n";
}

// Each line of the file is a row of pixels and "#" is a set one. The first line fixes the width:
// longer rows are cut, shorter ones leave the rest unset. Since ler_receitas() trims lines and
// drops blank ones, empty cells must be written with a visible character, or the rows would shift.
Mascara ler_letreiro() {
    const std::vector<Linha> linhas = ler_receitas("letreiro.txt");
    // A row that begins with "#" would be a comment: the frame of the letters is always empty.
    Mascara m(static_cast<int>(linhas.at(0).antes.size()), static_cast<int>(linhas.size()));
    for (size_t y = 0; y < linhas.size(); ++y)
        for (size_t x = 0; x < linhas[y].antes.size() && x < linhas[0].antes.size(); ++x)
            m[y * linhas[0].antes.size() + x] = linhas[y].antes[x] == '#';
    return m;
}

// Nothing is drawn here; each closure runs on delivery.
void pedir_entrada(Encomendas& e) {
    const std::string pasta = "assets/ui/entrada/";
    e.arquivo(pasta + "entrada_palco.jpg", [] { return codificar_jpeg(palco().imagem(3), 92); });
    e.arquivo("assets/ui/carregamento_fundo.jpg", [] { return codificar_jpeg(acampamento().imagem(3), 92); });
    // The letters are read inside the closure, so a missing recipe file is reported by entregar()
    // as the reason for this one picture and the other orders go on.
    e.png(
        pasta + "entrada_logo.png", [] { return letreiro(ler_letreiro()); }, 2);
    for (const auto& [nome, povo] : {std::pair{"zavivu", Povo::ZAVIVU}, {"rerez", Povo::REREZ}}) {
        e.png(
            pasta + "entrada_emblema_" + nome + ".png", [povo] { return emblema(povo); }, 2);
        e.png(
            pasta + "entrada_bandeira_" + nome + ".png", [povo] { return estandarte(povo); }, 2);
    }
    e.png(pasta + "entrada_medalhao.png", medalhao_dos_povos, 2);
    // `qual` is a plain pointer, so it is compared through a string_view; == between two pointers
    // would compare addresses instead of text. Only the eye gets an ink of its own.
    for (const auto& [arquivo, qual] : {std::pair{"ic_mail", "carta"},
                                        {"ic_lock", "cadeado"},
                                        {"ic_espada", "espadim"},
                                        {"ic_olho", "olho"}})
        e.arquivo(pasta + arquivo + ".svg", [qual] {
            return em_svg(sinal(qual, qual == std::string_view("olho") ? SEA : NENHUMA, NENHUMA, 20));
        });
}

}  // namespace

// Fixed pictures also enter their names in the icon table, while the menu, the emblems and the
// entry screens are ordered by path alone.
void pedir_interface(Encomendas& e) {
    pedir_entrada(e);
    // The names are string literals, which live as long as the program, so the closure may hold
    // the bare pointer.
    for (const char* k : {"personagem", "inventario", "skills", "profissoes", "quests", "bestiario", "mapa",
                          "social", "veiculos", "shop", "config"})
        e.png(
            "assets/ui/menu/ICO_MENU_" + maiusculas(k) + "_v02.png", [k] { return icone_de_menu(k); }, 2);
    for (const std::string_view c : classes_com_emblema())
        e.png(
            "assets/ui/classes/ICO_CLASSE_" + std::string(c) + "_v01.png",
            [c] { return emblema_de_classe(c); }, 2);
    // Fixed pictures, each with its full path.
    for (const Linha& l : ler_receitas("interface.txt")) {
        // The recipe is copied, as the list of lines ends with this loop.
        e.png(
            l.antes, [receita = l.depois] { return compor(receita); }, 2);
        // The name is what lies between the last slash and the last dot. In "assets/ui/moeda.png"
        // these are at 9 and 15, so five characters from 10 on give "moeda".
        const size_t barra = l.antes.rfind('/');
        e.icone(l.antes.substr(barra + 1, l.antes.rfind('.') - barra - 1), l.antes);
    }
}

}  // namespace icones
