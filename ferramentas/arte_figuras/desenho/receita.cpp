/*
 * Reads a person's line of words into the fields of a Receita. Each word is split at its colons,
 * then sorted by its name and by the type the wardrobe gives that name. Colours stay plain names
 * here; cores_ou later turns them into Tinta and fills the gaps.
 */
#include "ferramentas/arte_figuras/desenho/receita.h"

#include <algorithm>
#include <array>
#include <sstream>
#include <stdexcept>

namespace {

// "old" is in both lists. The looks are tested first, so the constructor has to add that mark
// itself.
constexpr std::array OLHARES = {"calm", "bold", "keen", "old", "shut", "hurt", "glow"};
constexpr std::array MARCAS = {"stout", "child", "old",   "tall",    "wide", "shadow",
                               "blush", "smile", "patch", "glasses", "none"};

template <class Lista>
bool contem(const Lista& lista, std::string_view nome) {
    return std::ranges::find(lista, nome) != lista.end();
}

}  // namespace

Peca separar_peca(const std::string& palavra) {
    std::istringstream partes(palavra);
    Peca peca;
    std::getline(partes, peca.nome, ':');
    // An empty colour between two colons keeps its place: "robe::gold" gives "" and "gold", so
    // gold stays second.
    for (std::string cor; std::getline(partes, cor, ':');) peca.cores.push_back(cor);
    return peca;
}

// The result is as long as usuais, and further named colours are dropped. With violet and gold as
// usual, "wizard::teal" gives violet and teal.
std::vector<Tinta> Peca::cores_ou(std::initializer_list<std::string_view> usuais) const {
    std::vector<Tinta> tintas;
    size_t i = 0;
    for (std::string_view usual : usuais) {
        const bool dada = i < cores.size() && !cores[i].empty();
        tintas.push_back(tinta(dada ? std::string_view(cores[i]) : usual));
        ++i;
    }
    return tintas;
}

// The order of the tests matters: a wardrobe part named like a fixed word, such as "calm", would
// not be reached. A repeated word replaces the earlier one, except that hats and held things pile
// up in order, so the first held thing is in the main hand.
Receita::Receita(std::string_view texto, const GuardaRoupa& roupas) {
    std::istringstream palavras{std::string(texto)};
    for (std::string palavra; palavras >> palavra;) {
        Peca peca = separar_peca(palavra);
        const std::string nome = peca.nome;
        const std::string cor = peca.cores.empty() ? "" : peca.cores[0];
        const std::string_view tipo = roupas.tipo_de(nome);
        if (nome.starts_with("skinA") || nome.starts_with("skinB")) {
            pele = nome;
        } else if (nome == "pants") {
            calca = cor;
        } else if (nome == "boots") {
            bota = cor;
        } else if (nome == "sleeve") {
            manga = cor;
        } else if (nome == "hand") {
            luva = cor;
        } else if (contem(OLHARES, nome)) {
            olhos = nome;
            iris = cor.empty() ? "sea" : cor;
            if (nome == "old") marcas.insert(nome);
        } else if (tipo == "hair") {
            cabelo = peca;
        } else if (tipo == "beard") {
            barba = peca;
        } else if (tipo == "hat") {
            chapeus.push_back(peca);
        } else if (tipo == "top" || tipo == "long") {
            roupa = peca;
        } else if (tipo == "held") {
            maos.push_back(peca);
        } else if (tipo == "shield") {
            escudo = peca;
        } else if (tipo == "worn" || nome == "ribbon" || nome == "stripes") {
            vestes[nome] = peca;
        } else if (contem(MARCAS, nome)) {
            marcas.insert(nome);
        } else {
            throw std::invalid_argument("unknown word \"" + palavra + "\"");
        }
    }
    // Only hair without any colour gets wood; "long::gold" already has a list and is left alone.
    if (cabelo && cabelo->cores.empty()) cabelo->cores = {"wood"};
}

bool Receita::usa_chapeu(std::initializer_list<std::string_view> nomes) const {
    return std::ranges::any_of(chapeus, [&](const Peca& c) { return contem(nomes, c.nome); });
}
