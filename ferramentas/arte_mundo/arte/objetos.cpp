// The list of things with their names, sizes and places; the pictures are drawn by the recipes.
#include <algorithm>
#include <cstdio>
#include <map>

#include "ferramentas/arte_mundo/arte/catalogo.h"

namespace arte {

namespace {

// One line a family. Sizes in art pixels.
struct Linha {
    const char* familia;
    int quantos;
    const char* categoria;
    int largura, altura, pe_x, pe_y;
    int pegada_l = 0, pegada_a = 1;  // 0: one walks through it
    bool deitado = false;
};

const Linha LINHAS[] = {
    // trees
    {"ARV_CARVALHO_CAMPO", 8, "arvore", 44, 50, 22, 46, 1},
    {"ARV_CARVALHO_PEQUENO", 5, "arvore", 35, 40, 17, 36, 1},
    {"ARV_CARVALHO_FRESCO", 5, "arvore", 37, 42, 18, 38, 1},
    {"ARV_CARVALHO_FUNDO", 8, "arvore", 44, 50, 22, 46, 1},
    {"ARV_CARVALHO_OUTONO", 3, "arvore", 44, 50, 22, 46, 1},
    {"ARV_CARVALHO_ROSA", 3, "arvore", 44, 50, 22, 46, 1},
    {"ARV_CARVALHO_SANGUE", 6, "arvore", 44, 50, 22, 46, 1},
    {"ARV_CARVALHO_VIOLETA", 3, "arvore", 44, 50, 22, 46, 1},
    {"ARV_CARVALHO_CINZA", 4, "arvore", 44, 50, 22, 46, 1},
    {"ARV_FRUTA", 4, "arvore", 44, 50, 22, 46, 1},
    {"ARV_ALTA_CAMPO", 5, "arvore", 28, 50, 14, 46, 1},
    {"ARV_ALTA_FRESCO", 3, "arvore", 28, 50, 14, 46, 1},
    {"ARV_ALTA_FUNDO", 4, "arvore", 28, 50, 14, 46, 1},
    {"ARV_BETULA", 5, "arvore", 32, 48, 16, 45, 1},
    {"ARV_BETULA_OURO", 3, "arvore", 32, 48, 16, 45, 1},
    {"ARV_PINHEIRO", 6, "arvore", 32, 48, 16, 44, 1},
    {"ARV_PINHEIRO_NEVE", 8, "arvore", 32, 48, 16, 44, 1},
    {"ARV_PINHEIRO_MAR", 4, "arvore", 32, 48, 16, 44, 1},
    {"ARV_PINHEIRO_JOVEM", 4, "arvore", 22, 32, 11, 28, 1},
    {"ARV_PALMEIRA", 8, "arvore", 50, 58, 25, 54, 1},
    {"ARV_SALGUEIRO", 5, "arvore", 44, 48, 22, 45, 1},
    {"ARV_SALGUEIRO_FUNDO", 3, "arvore", 44, 48, 22, 45, 1},
    {"ARV_SECA", 5, "arvore", 40, 48, 20, 44, 1},
    {"ARV_SECA_MUSGO", 4, "arvore", 40, 48, 20, 44, 1},
    {"ARV_SECA_CINZA", 6, "arvore", 40, 48, 20, 44, 1},
    {"ARV_SECA_NEVE", 3, "arvore", 40, 48, 20, 44, 1},
    {"ARV_SECA_SANGUE", 5, "arvore", 40, 48, 20, 44, 1},
    {"ARV_SECA_OLHOS", 4, "arvore", 40, 48, 20, 44, 1},
    {"ARV_BAMBU", 4, "arvore", 30, 52, 15, 48, 1},
    // bushes, grass, herbs for the eye
    {"ARB_CACTO", 6, "arbusto", 22, 32, 11, 29, 1},
    {"ARB_CAMPO", 4, "arbusto", 20, 16, 10, 13},
    {"ARB_FRESCO", 4, "arbusto", 20, 16, 10, 13},
    {"ARB_BAGAS", 3, "arbusto", 22, 16, 11, 13},
    {"ARB_FUNDO", 3, "arbusto", 20, 16, 10, 13},
    {"ARB_MUSGO", 3, "arbusto", 18, 16, 9, 13},
    {"ARB_SANGUE", 3, "arbusto", 20, 16, 10, 13},
    {"ARB_NEVE", 3, "arbusto", 20, 16, 10, 13},
    {"GRA_ALTA", 6, "grama", 14, 11, 7, 9},
    {"GRA_MUSGO", 4, "grama", 14, 11, 7, 9},
    {"GRA_SECA", 4, "grama", 14, 11, 7, 9},
    {"JUN_JUNCO", 6, "junco", 14, 22, 7, 20},
    {"FLO_ERVA", 1, "flor", 11, 10, 5, 8},
    {"FLO_VIOLETA", 1, "flor", 11, 10, 5, 8},
    {"FLO_LOTUS", 1, "flor", 11, 10, 5, 8},
    {"FLO_GELO", 1, "flor", 11, 10, 5, 8},
    {"FLO_RAIZ", 1, "flor", 11, 10, 5, 8},
    {"COG_VERMELHO", 1, "cogumelo", 11, 10, 5, 8},
    // rocks
    {"PED_CINZA_G", 5, "pedra", 30, 23, 15, 20, 1},
    {"PED_CINZA_M", 5, "pedra", 24, 18, 12, 15, 1},
    {"PED_CINZA_P", 5, "pedra", 16, 12, 8, 9},
    {"PED_MUSGO", 4, "pedra", 24, 18, 12, 15, 1},
    {"PED_AREIA_M", 4, "pedra", 24, 18, 12, 15, 1},
    {"PED_AREIA_P", 4, "pedra", 16, 12, 8, 9},
    {"PED_VERMELHA_G", 5, "pedra", 32, 24, 16, 21, 1},
    {"PED_VERMELHA_P", 5, "pedra", 18, 13, 9, 10},
    {"PED_NEVE_G", 5, "pedra", 28, 21, 14, 18, 1},
    {"PED_NEVE_P", 4, "pedra", 18, 14, 9, 11},
    {"PED_BREU_G", 4, "pedra", 28, 21, 14, 18, 1},
    {"PED_BREU_P", 4, "pedra", 18, 13, 9, 10},
    {"PED_PANTANO", 4, "pedra", 22, 16, 11, 13, 1},
    {"MESA_VERMELHA_G", 4, "", 78, 63, 38, 58, 4, 2},
    {"MESA_VERMELHA_P", 3, "", 44, 37, 21, 32, 2, 1},
    // small stories of the wild
    {"OBJ_TOCO", 3, "", 16, 14, 8, 12, 1},
    {"OBJ_TOCO_NEVE", 2, "", 16, 14, 8, 12, 1},
    {"OBJ_TRONCO", 2, "", 26, 12, 13, 9, 1},
    {"OBJ_OSSADA", 3, "", 24, 16, 12, 13},
    {"OBJ_COLUNA_CINZA", 2, "", 18, 36, 9, 32, 1},
    {"OBJ_COLUNA_AREIA", 2, "", 18, 36, 9, 32, 1},
    {"OBJ_COLUNA_BREU", 2, "", 18, 36, 9, 32, 1},
    {"OBJ_ARCO_CINZA", 1, "", 56, 54, 28, 51, 4},
    {"OBJ_ARCO_AREIA", 1, "", 56, 54, 28, 51, 4},
    {"OBJ_ARCO_BREU", 1, "", 56, 54, 28, 51, 4},
    {"OBJ_TUMULO", 3, "", 16, 20, 8, 16, 1},
    {"OBJ_DUNA", 6, "", 120, 26, 60, 20, 0, 1, true},
    {"OBJ_ESCADA_CINZA", 1, "", 32, 30, 16, 29, 0, 1, true},
    {"OBJ_ESCADA_AREIA", 1, "", 32, 30, 16, 29, 0, 1, true},
    {"OBJ_ESCADA_BREU", 1, "", 32, 30, 16, 29, 0, 1, true},
    {"OBJ_FOGUEIRA", 1, "", 24, 24, 12, 20, 1},
    {"OBJ_TENDA", 3, "", 44, 36, 22, 32, 2, 1},
    {"OBJ_ESG_ESGOTO", 1, "", 32, 35, 16, 32, 1},
    // towns
    {"VIL_PLACA", 2, "vila", 26, 28, 12, 25, 1},
    {"VIL_BARRIL", 3, "vila", 14, 17, 7, 14, 1},
    {"VIL_CAIXOTE", 5, "vila", 16, 17, 8, 15, 1},
    {"VIL_BARRACA", 6, "vila", 48, 44, 24, 40, 3},
    {"VIL_ASSENTO", 2, "vila", 26, 14, 13, 12, 1},
    {"VIL_FENO", 2, "vila", 24, 18, 12, 15, 1},
    {"VIL_CARROCA", 2, "vila", 38, 26, 18, 22, 2},
    {"VIL_CANTEIRO_2", 3, "vila", 32, 8, 16, 6},
    {"VIL_CANTEIRO_3", 3, "vila", 46, 8, 23, 6},
    {"VIL_VARAL", 2, "vila", 44, 30, 22, 27, 2},
    {"VIL_REDE", 2, "vila", 40, 24, 20, 20, 2},
    {"VIL_LENHA", 2, "vila", 26, 18, 13, 15, 1},
    {"VIL_VASO", 4, "vila", 14, 18, 7, 15, 1},
    {"VIL_BOTE", 2, "vila", 52, 24, 26, 18, 3},
    {"VIL_VELEIRO", 2, "vila", 52, 50, 26, 44, 3},
    {"VIL_PIER_3", 1, "vila", 32, 58, 16, 48, 0, 1, true},
    {"VIL_PIER_5", 1, "vila", 32, 90, 16, 80, 0, 1, true},
    {"VIL_CERCA_MADEIRA_2", 1, "vila", 32, 17, 16, 14, 2},
    {"VIL_CERCA_MADEIRA_4", 1, "vila", 64, 17, 32, 14, 4},
    {"VIL_CERCA_MADEIRA_V2", 1, "vila", 6, 44, 2, 41, 1, 2},
    {"VIL_CERCA_BRANCA_2", 1, "vila", 32, 17, 16, 14, 2},
    {"VIL_CERCA_BRANCA_4", 1, "vila", 64, 17, 32, 14, 4},
    {"VIL_CERCA_BRANCA_V2", 1, "vila", 6, 44, 2, 41, 1, 2},
    {"VIL_CERCA_PEDRA_2", 1, "vila", 32, 17, 16, 14, 2},
    {"VIL_CERCA_PEDRA_4", 1, "vila", 64, 17, 32, 14, 4},
    {"VIL_CERCA_OSSO_2", 1, "vila", 32, 17, 16, 14, 2},
    {"VIL_CERCA_OSSO_4", 1, "vila", 64, 17, 32, 14, 4},
};

// The same thing in the way of each people: "VIL_LAMPIAO_ZAVIVU" …
const Linha DE_CADA_POVO[] = {
    {"VIL_LAMPIAO", 1, "vila", 16, 38, 8, 34, 1},
    {"VIL_POCO", 1, "vila", 34, 40, 17, 34, 2},
    {"VIL_FONTE", 1, "vila", 62, 52, 31, 47, 4, 2},
    {"VIL_ESTANDARTE", 1, "vila", 16, 48, 8, 45, 1},
    {"VIL_ESTATUA", 1, "vila", 30, 56, 15, 52, 2},
    {"MUR_RETO", 1, "construcao", 32, 46, 16, 43, 2, 1},   // wall, two tiles; repeats
    {"MUR_LADO", 1, "construcao", 16, 32, 8, 31, 1, 2},    // wall that runs north-south, two tiles; repeats
    {"MUR_TORRE", 1, "construcao", 34, 84, 17, 81, 2, 2},  // corners, and both sides of a side gate
    {"MUR_PORTAO", 1, "construcao", 96, 84, 48, 81, 6, 2},
};

struct Casa {
    const char* tipo;
    int largura, altura, paredes, fundo;  // picture in art pixels, wall in tiles, depth in tiles
};
const Casa CASAS[] = {
    {"casa", 96, 92, 5, 3},         {"fazenda", 112, 92, 6, 3},   {"ferraria", 112, 92, 6, 3},
    {"taverna", 128, 112, 7, 4},    {"guilda", 144, 112, 8, 4},   {"templo", 128, 124, 7, 4},
    {"torre", 64, 150, 2, 2},       {"loja", 96, 92, 5, 3},       {"banco", 112, 104, 6, 4},
    {"correio", 96, 92, 5, 3},      {"cura", 96, 92, 5, 3},       {"estabulo", 128, 92, 7, 3},
    {"oficina", 112, 92, 6, 3},     {"armazem", 112, 104, 6, 4},  {"forum", 144, 124, 8, 4},
    {"leilao", 128, 104, 7, 4},     {"joalheria", 96, 92, 5, 3},  {"alquimia", 96, 104, 5, 3},
    {"carpintaria", 112, 92, 6, 3}, {"tecelagem", 112, 92, 6, 3}, {"moinho", 96, 130, 4, 3},
    {"farol", 64, 190, 3, 3},
};

const char* const POVOS[] = {"zavivu", "rerez", "vyrthen"};
constexpr int NIVEIS[] = {1, 7, 13, 20, 26, 33, 40, 46, 53, 60};
const char* const MARCOS[] = {"AER_10", "AER_11", "AER_12", "AER_13", "AER_14", "AER_15", "AER_16",
                              "AER_17", "AER_18", "AER_19", "AER_20", "KAR_28", "KAR_29", "KAR_30",
                              "KAR_31", "KAR_32", "KAR_33", "KAR_34", "KAR_35", "KAR_36", "KAR_37",
                              "KAR_38", "VYR_45", "VYR_46", "VYR_47", "VYR_48", "VYR_49", "VYR_50",
                              "VYR_51", "VYR_52", "TRU_60", "TRU_61", "EMP_62", "SOM_70", "SOM_71"};

std::string maiusculas(std::string_view s) {
    std::string r(s);
    for (char& c : r)
        if (c >= 'a' && c <= 'z') c -= 32;
    return r;
}

std::string da_cultura(std::string familia, std::string_view cultura) {
    familia += '_';
    familia += maiusculas(cultura);
    return familia;
}

std::string numerado(const std::string& familia, int n) {
    char fim[16];
    std::snprintf(fim, sizeof fim, "_%02d_v01", n);
    return familia + fim;
}

void juntar(std::vector<Objeto>& r, const Linha& l, const std::string& familia, const char* cultura) {
    for (int n = 1; n <= l.quantos; ++n) {
        Objeto o;
        o.id = numerado(familia, n);
        o.familia = familia;
        o.categoria = l.categoria;
        o.cultura = cultura;
        o.largura = l.largura * 2, o.altura = l.altura * 2;
        o.pe_x = l.pe_x * 2, o.pe_y = l.pe_y * 2;
        o.colide = l.pegada_l > 0;
        o.pegada_l = std::max(1, l.pegada_l), o.pegada_a = l.pegada_a;
        o.deitado = l.deitado;
        if (familia.starts_with("MUR_PORTAO")) o.vao = 2;
        r.push_back(std::move(o));
    }
}

std::vector<Objeto> fazer_objetos() {
    std::vector<Objeto> r;
    for (const Linha& l : LINHAS) juntar(r, l, l.familia, "");
    for (const char* povo : POVOS) {
        for (const Linha& l : DE_CADA_POVO) juntar(r, l, da_cultura(l.familia, povo), povo);
        for (const Casa& c : CASAS) {
            const Linha l{"",           2,         "construcao", c.largura, c.altura, c.largura / 2,
                          c.altura - 5, c.paredes, c.fundo};
            const size_t antes = r.size();
            juntar(r, l, da_cultura(da_cultura("CAS", c.tipo), povo), povo);
            for (size_t i = antes; i < r.size(); ++i) r[i].portas = {{0, 8}};
        }
    }
    for (int nivel : NIVEIS) {
        char fim[8];
        std::snprintf(fim, sizeof fim, "_N%02d", nivel);
        juntar(r, {"", 3, "pedra", 24, 24, 12, 20, 1}, std::string("MIN") + fim, "");
        juntar(r, {"", 3, "arvore", 44, 50, 22, 46, 1}, std::string("MAD") + fim, "");
        juntar(r, {"", 3, "flor", 16, 14, 8, 12}, std::string("ERV") + fim, "");
    }
    for (const char* m : MARCOS)
        juntar(r, {"", 1, "construcao", 112, 96, 56, 92, 6, 3}, std::string("MARCO_") + m, "");
    return r;
}

const std::map<std::string, const Objeto*, std::less<>>& por_id() {
    static const auto mapa = [] {
        std::map<std::string, const Objeto*, std::less<>> m;
        for (const Objeto& o : objetos()) m[o.id] = &o;
        return m;
    }();
    return mapa;
}

}  // namespace

const std::vector<Objeto>& objetos() {
    static const std::vector<Objeto> todos = fazer_objetos();
    return todos;
}

const Objeto* objeto(std::string_view id) {
    const auto i = por_id().find(id);
    return i == por_id().end() ? nullptr : i->second;
}

std::vector<const Objeto*> familia(std::string_view nome) {
    std::vector<const Objeto*> r;
    for (const Objeto& o : objetos())
        if (o.familia == nome) r.push_back(&o);
    return r;
}

const Objeto* construcao(std::string_view tipo, std::string_view cultura, int variante) {
    return objeto(numerado(da_cultura(da_cultura("CAS", tipo), cultura), 1 + variante % 2));
}

const Objeto* recurso(std::string_view tipo, int nivel, int variante) {
    char nome[24];
    std::snprintf(nome, sizeof nome, "%.*s_N%02d", static_cast<int>(tipo.size()), tipo.data(), nivel);
    return objeto(numerado(nome, 1 + variante % 3));
}

const Objeto* marco(std::string_view lugar) { return objeto(numerado(std::string(lugar), 1)); }

}  // namespace arte
