// oficina_arte_mundo --saida=<package folder>    draws the world's pictures into the game package
// oficina_arte_mundo --mostra=<folder>           draws the pictures by which one judges them
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <string_view>

#include "ferramentas/arte_mundo/arte/mostra/mostra.h"
#include "ferramentas/arte_mundo/arte/pacote.h"
#include "ferramentas/base/paralelo.h"

namespace {

// Any workshop may keep a file `assets_catalog.json` in its folder with entries of its own.
std::vector<std::string> acrescimos() {
    std::vector<std::string> r;
    for (const auto& pasta : std::filesystem::directory_iterator("ferramentas"))
        if (const auto f = pasta.path() / "assets_catalog.json"; std::filesystem::exists(f))
            r.push_back(f.string());
    std::sort(r.begin(), r.end());
    return r;
}

}  // namespace

int main(int n, char** argumentos) {
    std::string saida, mostra;
    for (int i = 1; i < n; ++i) {
        const std::string_view a = argumentos[i];
        if (a.starts_with("--saida=")) saida = a.substr(8);
        if (a.starts_with("--mostra=")) mostra = a.substr(9);
    }
    if (saida.empty() && mostra.empty()) {
        std::fprintf(stderr, "usage: oficina_arte_mundo --saida=<folder> | --mostra=<folder>\n");
        return 2;
    }
    if (!mostra.empty()) {
        const auto& pinturas = arte::mostra();
        para_cada_em_paralelo(pinturas.size(), [&](size_t i) {
            gravar_imagem(pinturas[i].pintar().imagem(), mostra + "/" + pinturas[i].nome + ".png");
        });
    }
    return saida.empty() || arte::gravar_pacote(saida, acrescimos()) ? 0 : 1;
}
