#include "comum/argumentos.h"

#include <gtest/gtest.h>

// A word that is misspelt must not open another program than was meant.
TEST(Argumentos, OQueNinguemConheceTemNome) {
    const std::pair<std::vector<std::string>, const char*> CASOS[] = {
        {{}, ""},
        {{"--servidor", "--porta=0", "--porta-painel=", "--banco=/tmp/a b=c.db", "--convidados-ficam"}, ""},
        {{"--servidor-url=ws://nome:8080"}, ""},
        {{"--autoteste", "--entrar"}, ""},
        {{"--servidor", "--port=9000", "--outro"}, "--port=9000"},
        {{"--porta"}, "--porta"},  // without a number
        {{"--servidor=1"}, "--servidor=1"},
        {{"--"}, "--"},
        {{"--=1"}, "--=1"},
        {{"servidor"}, "servidor"},
        {{"ORV_TOQUE=1"}, "ORV_TOQUE=1"}};
    for (const auto& [textos, estranho] : CASOS) EXPECT_EQ(Argumentos(textos).desconhecido(), estranho);
}
