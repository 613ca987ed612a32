#include "ferramentas/tabelas/series.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string_view>
#include <vector>

#include "motor/valores/json.h"

namespace {

// Two level bands; the first has no band before it.
constexpr std::string_view SERIES = R"({
  "N": {"membros": ["01", "07"], "metal": ["Cobre", "Estanho"], "forca": [6, 11], "antes": [null, "01"]}
})";

std::string aberta(std::string_view tabela) {
    return escrever_json(abrir_series(*ler_json(tabela), *ler_json(SERIES)));
}

TEST(Series, OneEntryStandsForMany) {
    struct Caso {
        std::string_view escrito, aberto;
    };
    const std::vector<Caso> casos = {
        // a key becomes one a member; a lone word keeps its type, and products are rounded or not
        {R"({"ESPADA_<N>": {"nome": "Espada de <metal>", "atq": "<forca>", "def": "=forca*0.5", "peso": "~forca*0.5"}})",
         R"({"ESPADA_01": {"nome": "Espada de Cobre", "atq": 6, "def": 3, "peso": 3},
             "ESPADA_07": {"nome": "Espada de Estanho", "atq": 11, "def": 6, "peso": 5.5}})"},
        // so does a record of a list, in its place
        {R"([{"id": "a"}, {"id": "b<N>", "de": "<metal>"}, {"id": "c"}])",
         R"([{"id": "a"}, {"id": "b01", "de": "Cobre"}, {"id": "b07", "de": "Estanho"}, {"id": "c"}])"},
        // a member that lacks a word has no such entry, or only lacks the key that allows for it
        {R"({"SOBE_<N>": {"de": "E_<antes>"}, "E_<N>": {"n": "<forca>", "antes?": "E_<antes>"}})",
         R"({"SOBE_07": {"de": "E_01"}, "E_01": {"n": 6}, "E_07": {"n": 11, "antes": "E_01"}})"},
        // a range is a list, numbered as wide as it is written
        {R"({"fx": "FX_CORTE_[08-10]_v01"})",
         R"({"fx": ["FX_CORTE_08_v01", "FX_CORTE_09_v01", "FX_CORTE_10_v01"]})"},
        // a record may be another one but for what it says itself
        {R"({"x": [{"id": "h1", "nome": "Bola", "nivel": 9}], "y": [{"como": "h1", "nivel": 1}]})",
         R"({"x": [{"id": "h1", "nome": "Bola", "nivel": 9}], "y": [{"id": "h1", "nome": "Bola", "nivel": 1}]})"},
        // only a name does that: rules of a game are called so, too
        {R"({"como": ["Corra.", "Bata."]})", R"({"como": ["Corra.", "Bata."]})"},
    };
    for (const Caso& c : casos) EXPECT_EQ(aberta(c.escrito), escrever_json(*ler_json(c.aberto))) << c.escrito;
}

TEST(Series, MisspeltWordsAreFound) {
    EXPECT_THROW(aberta(R"({"E_<N>": {"nome": "<metall>"}})"), std::runtime_error);
    EXPECT_THROW(aberta(R"([{"como": "h9"}])"), std::runtime_error);
}

}  // namespace
