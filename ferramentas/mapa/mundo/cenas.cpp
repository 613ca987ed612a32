#include "ferramentas/mapa/mundo/cenas.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

std::string maiusculas(std::string_view s) {
    std::string r(s);
    for (char& k : r) k = static_cast<char>(std::toupper(static_cast<unsigned char>(k)));
    return r;
}

bool povo(std::string_view s) { return s == "zavivu" || s == "rerez" || s == "vyrthen"; }

}  // namespace

bool Cena::serve(std::string_view lugar, std::string_view cultura) const {
    bool aqui = false, algum_povo = false, este_povo = false;
    for (const std::string& o : onde) {
        if (o == lugar) aqui = true;
        if (povo(o)) algum_povo = true, este_povo = este_povo || o == cultura;
    }
    return aqui && (!algum_povo || este_povo);
}

std::vector<Cena> ler_cenas(const std::string& arquivo) {
    std::ifstream entrada(arquivo);
    if (!entrada) throw std::runtime_error("cannot read " + arquivo);
    std::vector<Cena> cenas;
    int numero = 0;
    for (std::string linha; std::getline(entrada, linha);) {
        ++numero;
        auto erro = [&](const char* que) {
            return std::runtime_error(arquivo + ":" + std::to_string(numero) + ": " + que);
        };
        if (linha.empty() || linha[0] == '#') continue;
        std::istringstream texto(linha);
        std::string primeira;
        texto >> primeira;
        if (primeira == "cena") {
            Cena c;
            std::string nome, onde;
            std::getline(texto, nome, '|'), std::getline(texto, onde, '|');
            if (!(texto >> c.meia_largura >> c.meia_altura)) throw erro("a scene needs its size");
            c.nome = nome;
            std::istringstream lugares(onde);
            for (std::string o; lugares >> o;) c.onde.push_back(o);
            cenas.push_back(std::move(c));
            continue;
        }
        Cena::Peca p{primeira, 0, 0};
        if (cenas.empty() || !(texto >> p.dx >> p.dy)) throw erro("expected a thing and where it stands");
        const bool de_cada = p.familia.ends_with("*");
        if (!Cenario::um_de(de_cada ? p.familia.substr(0, p.familia.size() - 1) + "ZAVIVU" : p.familia, 0, 0))
            throw erro("unknown thing");
        cenas.back().pecas.push_back(std::move(p));
    }
    return cenas;
}

bool montar_cena(Cenario& c, const Cena& cena, std::string_view cultura, int tx, int ty) {
    std::vector<const arte::Objeto*> coisas;
    for (const Cena::Peca& p : cena.pecas) {
        std::string familia = p.familia;
        if (familia.ends_with("*")) familia = familia.substr(0, familia.size() - 1) + maiusculas(cultura);
        const arte::Objeto* o = Cenario::um_de(familia, tx + p.dx, ty + p.dy);
        if (!o || !c.cabe(*o, tx + p.dx, ty + p.dy)) return false;
        coisas.push_back(o);
    }
    for (size_t i = 0; i < coisas.size(); ++i) {
        const uint32_t s = sorte_do_lugar(tx + cena.pecas[i].dx, ty + cena.pecas[i].dy, 55);
        const bool em_fila =
            cena.pecas[i].familia.starts_with("VIL_CERCA") || coisas[i]->categoria == "construcao";
        c.por(*coisas[i], tx + cena.pecas[i].dx, ty + cena.pecas[i].dy,
              em_fila ? 0 : static_cast<int>(s % 9) - 4, em_fila ? 0 : -static_cast<int>(s / 16 % 8));
    }
    return true;
}
