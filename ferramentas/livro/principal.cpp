// oficina_livro --saida=PACKAGE --dados=TABLES: draws the bestiary's book and, from the monsters as they are
// drawn in the package, the badge and the portrait of each family that `game.mobSystem.families` names.
#include <algorithm>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>

#include "ferramentas/livro/paginas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"
#include "motor/valores/json.h"

namespace {

constexpr int EMBLEMA = 22, RETRATO_L = 60, RETRATO_A = 62, LADOS = 4;

// A monster standing still, seen from the front, without the empty space round it.
Imagem de_frente(const std::string& pacote, const Valor& figura) {
    const Valor& parado = figura["anims"]["idle"];
    const auto folha = ler_imagem(pacote + "/" + parado["image"].texto());
    if (!folha) return {};
    // At least 1, because the sheet's width is divided by it. A sheet has its frames side by side
    // and LADOS rows; only the top left cell is used.
    const int quadros = std::max(1, static_cast<int>(parado["frames"].inteiro(1)));
    const Imagem p = folha->recorte(0, 0, folha->largura() / quadros, folha->altura() / LADOS);
    // The box starts inside out and grows with each visible point; x1 and y1 lie one past the
    // last. A cell without any visible point leaves x1 at 0 and gives an empty picture.
    int x0 = p.largura(), x1 = 0, y0 = p.altura(), y1 = 0;
    for (int y = 0; y < p.altura(); ++y)
        for (int x = 0; x < p.largura(); ++x)
            if (p.em(x, y).a > 0)
                x0 = std::min(x0, x), x1 = std::max(x1, x + 1), y0 = std::min(y0, y),
                y1 = std::max(y1, y + 1);
    return x1 > x0 ? p.recorte(x0, y0, x1 - x0, y1 - y0) : Imagem{};
}

Imagem emblema(const Imagem& bicho) {  // the head, which is where one knows a monster by
    Imagem p(EMBLEMA, EMBLEMA);
    // A monster taller than the badge starts at row 1 and loses its feet, not its head: with 40
    // rows the centred place would be -9, so 1 is taken and its first 21 rows remain.
    p.colar(bicho, (EMBLEMA - bicho.largura()) / 2, std::max(1, (EMBLEMA - bicho.altura()) / 2));
    return p;
}

Imagem retrato(const Imagem& bicho) {
    // The largest whole factor that fits, so the points stay square: 20 by 30 gives min(3, 2) = 2.
    // A bigger monster keeps its size. An empty picture would divide by zero, so main refuses it
    // first.
    const int vezes = std::max(1, std::min(RETRATO_L / bicho.largura(), RETRATO_A / bicho.altura()));
    return bicho.ampliada(vezes);
}

void gravar(const Imagem& p, const std::string& arquivo) {
    if (!gravar_imagem(p, arquivo)) throw std::runtime_error(arquivo + ": cannot be written");
}

Valor tabela(const std::string& arquivo) { return json_ou_nulo(ler_arquivo(arquivo).value_or("")); }

}  // namespace

int main(int argc, char** argv) try {
    std::string saida, dados = "dados";
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        // Both prefixes are 8 characters long; other arguments are passed over.
        if (a.starts_with("--saida=")) saida = a.substr(8);
        if (a.starts_with("--dados=")) dados = a.substr(8);
    }
    const std::string pasta = saida + "/assets/ui/bestiario/";
    for (const auto& [nome, figura] : paginas_do_bestiario())
        gravar(figura, pasta + "UI_BES_" + nome + "_v01.png");

    // The figures are read from the package, the families from the folder of tables.
    const Valor figuras = tabela(saida + "/dados/characters.json")["characters"];
    const Valor familias = tabela(dados + "/game.json")["mobSystem"]["families"];
    for (const auto& [familia, f] : familias.itens()) {
        // A family with the art ORC takes the figure MOB_ORC_01_v01.
        const Imagem bicho = de_frente(saida, figuras["MOB_" + f["art"].texto() + "_01_v01"]);
        if (bicho.vazia())
            throw std::runtime_error(std::string(familia) + ": no figure to take its portrait from");
        // The pictures of the families before one that fails are already written and stay.
        gravar(emblema(bicho), pasta + "icones/UI_BES_ICO_" + std::string(familia) + "_v01.png");
        gravar(retrato(bicho), pasta + "monstros/UI_BES_MON_" + std::string(familia) + "_v01.png");
    }
    return 0;
} catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
}
