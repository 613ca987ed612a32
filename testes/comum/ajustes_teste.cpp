/*
 * Reads one group of settings from a published table into a struct and writes it back as a value,
 * to compare it with what is expected. Each round publishes another table and asks again through
 * the same call, so the settings must follow the table and not stay as first read.
 */
#include "comum/ajustes.h"

#include "testes/comum/tabelas.h"

namespace {

struct Regras {
    double folga = 3, vezes = 5;
    bool ativo = true;
    size_t max = 8;
    std::string cor = "azul";
    struct Perto {
        double tiles = 2;
        void campos(auto&& f) { f.ou("tiles", tiles); }
    } perto;

    // A plain `f` takes 0, false and empty text as they stand, while `f.ou` treats 0 as left open:
    // with both at 0, `folga` becomes 0 and `vezes` stays 5. A value of the wrong kind, such as 7
    // for `perto`, leaves the default.
    void campos(auto&& f) {
        f("folga", folga), f.ou("vezes", vezes), f("ativo", ativo), f.ou("max", max), f("cor", cor);
        f("perto", perto);
    }
};
const Regras& regras() { return ajustes<Regras>("provas", "da", "sala"); }

}  // namespace

// Administrators publish tables while people play, and leave out or misspell what they like.
TEST(Ajustes, WhatTheTableLeavesOpenKeepsItsDefault) {
    const char* PADRAO = R"({"folga":3,"vezes":5,"ativo":true,"max":8,"cor":"azul","perto":{"tiles":2}})";
    for (
        const auto& [tabela_, esperado] : std::initializer_list<std::pair<const char*, const char*>>{
            {"{}", PADRAO},
            {R"({"da": {"sala": {"folga": "muita", "vezes": null, "ativo": 1, "perto": 7}}})", PADRAO},
            {R"({"da": {"sala": {"folga": 0, "vezes": 0, "max": 0, "ativo": false, "perto": {"tiles": 0}}}})",
             R"({"folga":0,"vezes":5,"ativo":false,"max":8,"cor":"azul","perto":{"tiles":2}})"},
            {R"({"da": {"sala": {"vezes": 1.5, "max": 2, "cor": "", "perto": {"tiles": 4}}}})",
             R"({"folga":3,"vezes":1.5,"ativo":true,"max":2,"cor":"","perto":{"tiles":4}})"}}) {
        tabela("provas", tabela_);
        EXPECT_EQ(em_valor(regras()), j(esperado)) << tabela_;
    }
}
