// Plano is the plan of the world: where every land, town, port and person stands. People edit it as small
// tables in ferramentas/mapa/plano/, and everything that the game knows of a place comes from here.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Ponto {
    double x = 0, y = 0;
    bool operator==(const Ponto&) const = default;
};

double distancia(Ponto a, Ponto b);

struct Contorno {  // a coast, islet, lake, river, ridge or bridge
    std::string id, tipo, nome;
    double largura = 0;
    std::vector<Ponto> pontos;
};

struct Monstro {
    std::string nome, familia, categoria, sprite, projetil, bolsa, material;
    int nivel = 1, vida = 0, ataque = 0, defesa = 0, xp = 0;
    int mdef = 0;  // against magic; 0: as the game reckons it from `defesa`
};

struct Regiao {
    std::string id, nome, continente, bioma, zona, marco, clima;
    std::string chao, mancha;  // its own ground, and a second one that shows through in patches
    std::vector<std::string> familias;  // who lives on its land
    int nivel_min = 1, nivel_max = 1;
    Ponto semente;
    double peso = 0;
    std::vector<Monstro> monstros;

    bool mar() const { return id.starts_with("REG_MAR"); }
};

enum class Porte { Posto, Vila, Inicial, Cidade, Capital };

struct Vila {
    std::string id, nome;
    int x = 0, y = 0, metade = 0;
    Porte porte = Porte::Posto;
    int muralha = 0;  // tiles from the town point to the wall, 0: none
    int estilo = 0;   // colours of its roofs and awnings
    std::vector<std::string> estradas;

    bool tem_muralha() const { return muralha > 0; }
    bool contem(int tx, int ty) const { return std::max(std::abs(tx - x), std::abs(ty - y)) <= metade; }
};

struct Lugar {
    std::string id, tipo, nome, nota;
    int x = 0, y = 0, w = 0, h = 0;

    bool fazenda() const { return tipo == "fazenda" || tipo == "treino" || tipo == "guilda"; }
};

struct Pessoa {
    std::string id, nome, oficio, vila, loja;
    bool missoes = false, no_porto = false;
    int dx = 0, dy = 0;
};

struct Faixa {  // what ground and water yield in a band of levels
    int nivel = 1, ate = 1;
    std::string minerio, madeira, erva, cultivo, peixe;
};

struct Plano {
    std::vector<Contorno> contornos;
    std::vector<Regiao> regioes;  // the order is the red value of the region picture: add at the end only
    std::vector<Vila> vilas;
    std::vector<Lugar> lugares;
    std::vector<Pessoa> pessoas;
    std::vector<Faixa> faixas;

    const Regiao* regiao(std::string_view id) const;
    const Vila* vila(std::string_view id) const;
    const Lugar* lugar(std::string_view id) const;
    const Faixa& faixa_do_nivel(int nivel) const;
    // The port of a region, nothing when it has none.
    const Lugar* porto_de(std::string_view regiao) const;
};

// Reads all tables of the folder; throws std::runtime_error that names the file and line of a mistake.
Plano ler_plano(const std::string& pasta);

// A table as text: first line names the columns, fields with a comma or quote stand in quotes.
std::vector<std::map<std::string, std::string>> ler_csv(std::string_view texto);
