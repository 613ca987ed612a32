/*
 * Answers which plants, stones and objects belong to a place, given a biome name or a region code.
 * Biomes are written out in full; a region is written as its base biome plus the lists that
 * differ. The first call to flora() merges both into one table, which later calls search in order.
 * An unknown place gets the first biome, and tem_flora() tells that case apart.
 */
#include "ferramentas/arte_mundo/arte/catalogo.h"

namespace arte {

namespace {

using Familias = std::vector<std::string_view>;

// A record is filled by position, so a list's place within the braces decides its role. Names may
// repeat: with ARV_CARVALHO_FUNDO twice among three entries, an even draw takes it two times in
// three.
std::vector<Flora> biomas() {
    // campo has to stay first, because flora() hands out the front record for a place it doesn't
    // know.
    return {
        {"campo",
         {"ARV_CARVALHO_FUNDO", "ARV_CARVALHO_FUNDO", "ARV_ALTA_FUNDO"},
         {"ARV_CARVALHO_CAMPO", "ARV_CARVALHO_CAMPO", "ARV_ALTA_CAMPO"},
         {"ARV_CARVALHO_FRESCO", "ARV_CARVALHO_PEQUENO", "ARV_BETULA"},
         {"ARV_CARVALHO_ROSA", "ARV_CARVALHO_OUTONO", "ARV_BETULA_OURO", "ARV_FRUTA"},
         {"ARB_CAMPO", "ARB_FRESCO", "ARB_BAGAS"},
         {"GRA_ALTA", "GRA_ALTA", "FLO_VIOLETA", "FLO_ERVA"},
         {"PED_CINZA_M", "PED_MUSGO", "PED_CINZA_P"},
         {"JUN_JUNCO"},
         {"OBJ_TOCO", "OBJ_TRONCO"}},
        {"floresta",
         {"ARV_CARVALHO_FUNDO", "ARV_CARVALHO_FUNDO", "ARV_ALTA_FUNDO"},
         {"ARV_CARVALHO_CAMPO", "ARV_CARVALHO_CAMPO", "ARV_ALTA_CAMPO", "ARV_PINHEIRO"},
         {"ARV_CARVALHO_PEQUENO", "ARV_CARVALHO_FRESCO", "ARV_ALTA_FRESCO", "ARV_BETULA"},
         {"ARV_CARVALHO_OUTONO", "ARV_BETULA_OURO"},
         {"ARB_CAMPO", "ARB_FUNDO", "ARB_FRESCO", "ARB_BAGAS"},
         {"GRA_ALTA", "COG_VERMELHO", "FLO_VIOLETA", "FLO_ERVA"},
         {"PED_MUSGO", "PED_CINZA_M", "PED_CINZA_P"},
         {"JUN_JUNCO"},
         {"OBJ_TOCO", "OBJ_TRONCO", "OBJ_COLUNA_CINZA"}},
        {"praia",
         {"ARV_PALMEIRA"},
         {"ARV_PALMEIRA"},
         {"ARV_PALMEIRA"},
         {"ARV_FRUTA"},
         {"ARB_FRESCO", "ARB_CAMPO"},
         {"GRA_ALTA", "GRA_SECA"},
         {"PED_AREIA_M", "PED_AREIA_P", "PED_AREIA_P"},
         {"JUN_JUNCO"},
         {"OBJ_TRONCO", "VIL_BOTE"}},
        {"deserto",
         {"ARV_PALMEIRA"},
         {"ARB_CACTO", "ARV_SECA"},
         {"ARV_PALMEIRA"},
         {"ARV_SECA"},
         {"ARB_CACTO", "ARB_FRESCO"},
         {"GRA_SECA"},
         {"PED_VERMELHA_G", "PED_VERMELHA_P", "PED_VERMELHA_P"},
         {"JUN_JUNCO", "GRA_ALTA"},
         {"OBJ_OSSADA", "OBJ_COLUNA_AREIA"}},
        {"neve",
         {"ARV_PINHEIRO_NEVE"},
         {"ARV_PINHEIRO_NEVE", "ARV_PINHEIRO_NEVE", "ARV_SECA_NEVE"},
         {"ARV_PINHEIRO_JOVEM"},
         {"ARV_BETULA_OURO"},
         {"ARB_NEVE"},
         {"FLO_GELO"},
         {"PED_NEVE_G", "PED_NEVE_P", "PED_NEVE_P"},
         {"FLO_GELO"},
         {"OBJ_TOCO_NEVE"}},
        {"pantano",
         {"ARV_SALGUEIRO", "ARV_SALGUEIRO_FUNDO"},
         {"ARV_SALGUEIRO", "ARV_SECA_MUSGO"},
         {"ARV_SECA_MUSGO"},
         {"ARV_SALGUEIRO_FUNDO"},
         {"ARB_MUSGO"},
         {"GRA_MUSGO", "COG_VERMELHO"},
         {"PED_PANTANO"},
         {"JUN_JUNCO", "JUN_JUNCO", "FLO_LOTUS"},
         {"OBJ_TRONCO", "OBJ_TOCO"}},
        {"mortos",
         {"ARV_CARVALHO_CINZA", "ARV_SECA_CINZA"},
         {"ARV_SECA_CINZA", "ARV_SECA_CINZA", "ARV_CARVALHO_CINZA"},
         {"ARV_SECA_CINZA"},
         {"ARV_SECA_OLHOS"},
         {"ARB_MUSGO"},
         {"GRA_SECA"},
         {"PED_BREU_G", "PED_BREU_P", "PED_BREU_P"},
         {"JUN_JUNCO"},
         {"OBJ_TUMULO", "OBJ_OSSADA", "OBJ_COLUNA_CINZA"}},
        {"rochoso",
         {"ARV_PINHEIRO", "ARV_PINHEIRO_MAR"},
         {"ARV_PINHEIRO", "ARV_PINHEIRO_MAR"},
         {"ARV_PINHEIRO"},
         {"ARV_BETULA_OURO"},
         {"ARB_MUSGO"},
         {"GRA_MUSGO"},
         {"PED_CINZA_G", "PED_CINZA_M", "PED_CINZA_P", "PED_CINZA_P"},
         {"JUN_JUNCO"},
         {"OBJ_TOCO", "OBJ_COLUNA_CINZA"}},
        {"amaldicoada",
         {"ARV_CARVALHO_SANGUE", "ARV_SECA_SANGUE"},
         {"ARV_CARVALHO_SANGUE", "ARV_SECA_SANGUE", "ARV_SECA_CINZA"},
         {"ARV_SECA_CINZA"},
         {"ARV_CARVALHO_VIOLETA", "ARV_SECA_OLHOS"},
         {"ARB_SANGUE"},
         {"FLO_RAIZ"},
         {"PED_BREU_G", "PED_BREU_P", "PED_BREU_P"},
         {"FLO_RAIZ"},
         {"OBJ_TUMULO", "OBJ_COLUNA_BREU"}},
    };
}

// What grows in one region and hardly elsewhere: by its trees one knows where one is.
struct Propria {
    // bioma must match a name in biomas() exactly; without a match the region gets no record and
    // flora() answers with campo.
    std::string_view regiao, bioma;
    // A filled list replaces the biome's list whole and isn't added to it: KAR_32 gives only
    // GRA_SECA as ervas, so that is its one herb. The lists of Flora that have no field here come
    // from the biome.
    Familias fundo, arvores, claras, destaque, ervas;  // empty: like the biome's
};
// Built once, on the first call. The views point at string literals, which live as long as the
// program, so copies made from these records stay valid.
const std::vector<Propria>& proprias() {
    static const std::vector<Propria> todas = {
        {"AER_10",
         "praia",
         {"ARV_CARVALHO_FUNDO", "ARV_CARVALHO_FUNDO", "ARV_ALTA_FUNDO"},
         {"ARV_CARVALHO_CAMPO", "ARV_CARVALHO_CAMPO", "ARV_FRUTA"},
         {"ARV_CARVALHO_FRESCO", "ARV_CARVALHO_PEQUENO", "ARV_PALMEIRA"},
         {"ARV_CARVALHO_ROSA"},
         {"FLO_VIOLETA", "GRA_ALTA", "FLO_ERVA"}},
        {"KAR_28",
         "praia",
         {"ARV_PALMEIRA", "ARV_FRUTA"},
         {"ARV_PALMEIRA", "ARV_FRUTA", "ARV_CARVALHO_PEQUENO"},
         {"ARV_PALMEIRA", "ARV_CARVALHO_FRESCO"},
         {"ARV_CARVALHO_OUTONO"},
         {"GRA_SECA", "FLO_ERVA", "FLO_VIOLETA"}},
        {"AER_11",
         "campo",
         {},
         {"ARV_CARVALHO_CAMPO", "ARV_CARVALHO_CAMPO", "ARV_FRUTA"},
         {},
         {"ARV_CARVALHO_ROSA", "ARV_BETULA_OURO"},
         {}},
        {"AER_12",
         "campo",
         {"ARV_CARVALHO_FUNDO", "ARV_ALTA_FUNDO"},
         {"ARV_CARVALHO_CAMPO", "ARV_ALTA_CAMPO", "ARV_BAMBU"},
         {"ARV_BAMBU", "ARV_CARVALHO_FRESCO", "ARV_ALTA_FRESCO"},
         {"ARV_BETULA_OURO"},
         {"GRA_ALTA", "GRA_ALTA", "GRA_ALTA", "FLO_ERVA"}},
        {"AER_14",
         "floresta",
         {},
         {"ARV_CARVALHO_CAMPO", "ARV_BETULA_OURO", "ARV_ALTA_CAMPO"},
         {"ARV_BETULA_OURO", "ARV_CARVALHO_FRESCO"},
         {"ARV_CARVALHO_OUTONO"},
         {"FLO_VIOLETA", "FLO_ERVA", "FLO_VIOLETA"}},
        {"AER_16",
         "floresta",
         {},
         {"ARV_CARVALHO_CAMPO", "ARV_CARVALHO_CAMPO", "ARV_CARVALHO_FUNDO"},
         {"ARV_CARVALHO_FRESCO", "ARV_CARVALHO_OUTONO"},
         {"ARV_CARVALHO_ROSA", "ARV_CARVALHO_OUTONO"},
         {"COG_VERMELHO", "FLO_ERVA", "GRA_ALTA"}},
        {"AER_17",
         "praia",
         {"ARV_CARVALHO_FUNDO", "ARV_CARVALHO_CAMPO"},
         {"ARV_CARVALHO_CAMPO", "ARV_CARVALHO_CAMPO", "ARV_PALMEIRA"},
         {"ARV_CARVALHO_FRESCO"},
         {"ARV_CARVALHO_ROSA"},
         {"GRA_SECA", "FLO_VIOLETA"}},
        {"KAR_31",
         "campo",
         {"ARV_CARVALHO_FUNDO", "ARV_FRUTA"},
         {"ARV_FRUTA", "ARV_FRUTA", "ARV_CARVALHO_CAMPO"},
         {"ARV_FRUTA", "ARV_PALMEIRA"},
         {"ARV_CARVALHO_VIOLETA", "ARV_CARVALHO_ROSA"},
         {"FLO_ERVA", "GRA_SECA", "FLO_VIOLETA"}},
        {"KAR_32", "praia", {}, {"ARV_PALMEIRA", "ARV_SECA"}, {"ARV_PALMEIRA"}, {"ARV_SECA"}, {"GRA_SECA"}},
        {"VYR_47",
         "floresta",
         {"ARV_PINHEIRO_MAR", "ARV_PINHEIRO_MAR", "ARV_PINHEIRO"},
         {"ARV_PINHEIRO_MAR", "ARV_PINHEIRO"},
         {"ARV_PINHEIRO_MAR", "ARV_BETULA"},
         {"ARV_CARVALHO_VIOLETA"},
         {"FLO_GELO", "FLO_VIOLETA"}},
        {"VYR_48",
         "neve",
         {},
         {"ARV_PINHEIRO_NEVE", "ARV_PINHEIRO_NEVE", "ARV_BETULA_OURO"},
         {"ARV_PINHEIRO_JOVEM"},
         {"ARV_PINHEIRO_MAR"},
         {}},
        {"VYR_50",
         "neve",
         {},
         {"ARV_PINHEIRO_NEVE", "ARV_SECA_NEVE", "ARV_SECA_NEVE"},
         {"ARV_SECA_NEVE"},
         {"ARV_PINHEIRO_MAR"},
         {}},
        {"TRU_60",
         "praia",
         {},
         {"ARV_PALMEIRA", "ARV_PALMEIRA", "ARV_FRUTA"},
         {},
         {"ARV_CARVALHO_ROSA"},
         {"FLO_VIOLETA", "GRA_ALTA"}},
        {"TRU_61",
         "floresta",
         {"ARV_CARVALHO_FUNDO", "ARV_ALTA_FUNDO", "ARV_PALMEIRA"},
         {"ARV_PALMEIRA", "ARV_ALTA_CAMPO", "ARV_FRUTA"},
         {"ARV_PALMEIRA", "ARV_ALTA_FRESCO"},
         {"ARV_CARVALHO_ROSA", "ARV_CARVALHO_OUTONO"},
         {"FLO_VIOLETA", "FLO_ERVA", "GRA_ALTA"}},
        {"EMP_62",
         "campo",
         {"ARV_CARVALHO_CAMPO", "ARV_ALTA_CAMPO"},
         {"ARV_CARVALHO_CAMPO", "ARV_BETULA"},
         {"ARV_BETULA", "ARV_CARVALHO_FRESCO"},
         {"ARV_CARVALHO_ROSA", "ARV_BETULA_OURO"},
         {}},
    };
    return todas;
}

}  // namespace

// The reference points into a static table that isn't changed once it is built, so a caller may
// keep it. lugar is only compared, not stored, so its text need not outlive the call.
const Flora& flora(std::string_view lugar) {
    static const std::vector<Flora> todas = [] {
        std::vector<Flora> r = biomas();
        // Counted before any region is appended, so that the search below sees only the nine
        // biomes and a region can't be built upon another region.
        const size_t n = r.size();
        for (const Propria& p : proprias())
            for (size_t i = 0; i < n; ++i) {
                if (r[i].bioma != p.bioma) continue;
                // A copy, not a reference: push_back below may move the vector's storage, and the
                // biome's own record must stay as it is for the next region.
                Flora f = r[i];
                f.bioma = p.regiao;
                // Pairs each list of the region with the same list of the copy. AER_11 leaves
                // fundo, claras and ervas empty, so these stay campo's, while arvores and destaque
                // become its own. A list added to Propria has no effect until it gets a pair here.
                for (auto [daqui, todos] : {std::pair{&p.fundo, &f.fundo},
                                            {&p.arvores, &f.arvores},
                                            {&p.claras, &f.claras},
                                            {&p.destaque, &f.destaque},
                                            {&p.ervas, &f.ervas}})
                    if (!daqui->empty()) *todos = *daqui;
                r.push_back(std::move(f));
                // One region gives one record. Nine biomes and fifteen regions make 24 records,
                // the biomes at 0 to 8 and the regions after them.
                break;
            }
        return r;
    }();
    // Compares whole names, case included. The first match wins, so a region code entered twice
    // would answer with its earlier record.
    for (const Flora& f : todas)
        if (f.bioma == lugar) return f;
    // Unknown and empty names end here, so the caller always gets a usable record and needs no
    // null check.
    return todas.front();
}

// Works through the fallback: for an unknown name flora() returns campo, whose name differs from
// the one asked. campo itself matches and gives true.
bool tem_flora(std::string_view lugar) { return flora(lugar).bioma == lugar; }

}  // namespace arte
