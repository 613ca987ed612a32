// The signs that tell a craft from afar: 7 x 7 on a board that hangs from an iron arm.
#include "ferramentas/arte_mundo/arte/partes.h"

namespace arte {

namespace {

// One trade: the name that placa compares, a drawing of seven rows with seven letters each, and a
// key with a colour for each letter the drawing uses. The dot has no entry in the keys.
struct Oficio {
    std::string_view nome;
    Molde molde;
    Chave chave;
};

// The table is built on the first call and lives until the program ends, so the drawings are read
// from their text once and the reference stays valid. A new sign has to keep to 7 x 7, since placa
// leaves no room for more.
const std::vector<Oficio>& oficios() {
    static const std::vector<Oficio> todos = {
        {"bigorna",
         R"(
.......
aaaaaab
.aaaab.
..aab..
..aab..
.aaaab.
.......
)",
         {{'a', ink2}, {'b', ink4}}},
        {"caneca",
         R"(
.eeee..
eeeee..
aaaa.a.
acaaaa.
acaa.a.
acaaa..
aaaa...
)",
         {{'a', wood3}, {'c', gold3}, {'e', snow5}}},
        {"escudo",
         R"(
aaacccc
aaacccc
aaacccc
cccaaaa
cccaaaa
.ccaaa.
..caa..
)",
         {{'a', sea2}, {'c', rose2}}},
        {"livro",
         R"(
.......
aa...aa
aeaeaea
aeaeaea
aeaeaea
aaaeaaa
...a...
)",
         {{'a', violet2}, {'e', sand5}}},
        {"pocao",
         R"(
..ee...
..ee...
..ee...
.ccce..
cccccc.
cecccc.
.cccc..
)",
         {{'c', rose3}, {'e', sea4}}},
        {"peixe",
         R"(
.......
..aaa.a
.aaaaaa
acaaaa.
.aaaaaa
..aaa.a
.......
)",
         {{'a', sea3}, {'c', ink1}}},
        {"pao",
         R"(
.......
..aaa..
.aeaea.
aaeaeaa
aaaaaaa
.ccccc.
.......
)",
         {{'a', gold2}, {'c', wood3}, {'e', gold4}}},
        {"saco",
         R"(
..a.a..
..ccc..
.aaaaa.
aaeaaac
aaaaaac
aaaaacc
.acccc.
)",
         {{'a', gold3}, {'c', wood3}, {'e', gold5}}},
        {"moeda",
         R"(
..aaa..
.aeeac.
aeeaacc
aeaaacc
aaaaacc
.aaacc.
..ccc..
)",
         {{'a', gold3}, {'c', gold2}, {'e', gold5}}},
        {"carta",
         R"(
.......
aaaaaaa
cacacac
eecaceh
eeecech
eeccceh
eeeeeeh
)",
         {{'a', stone6}, {'c', rose3}, {'e', sand5}, {'h', sand2}}},
        {"coracao",
         R"(
.aa.aa.
aeaaaac
aaaaaac
aaaaaac
.aaaac.
..aac..
...c...
)",
         {{'a', rose3}, {'c', rose2}, {'e', rose5}}},
        {"ferradura",
         R"(
.aa.ca.
aa...ca
aa...ca
aa...ca
aac.cca
.aaaac.
..aac..
)",
         {{'a', ink4}, {'c', ink2}}},
        {"serrote",
         R"(
.....cc
....acc
...aac.
..aaae.
.aaae..
aaae...
.ae....
)",
         {{'a', ink5}, {'c', wood3}, {'e', ink3}}},
        {"novelo",
         R"(
..aaa..
.aeaec.
aeaeaec
eaeaecc
aeaeccc
.aeccc.
..ccc.e
)",
         {{'a', violet4}, {'c', violet2}, {'e', violet3}}},
        {"joia",
         R"(
.......
.aeeac.
aaeeacc
.aeacc.
..aec..
...c...
.......
)",
         {{'a', sea4}, {'c', sea2}, {'e', sea6}}},
        {"martelo",
         R"(
..aaa..
.aaaac.
.aaaec.
..aee..
...ee..
....ee.
.....e.
)",
         {{'a', wood3}, {'c', wood1}, {'e', wood4}}},
        {"balanca",
         R"(
...a...
aaaaaaa
a..a..a
aa.a.aa
ee.a.ee
...a...
..aaa..
)",
         {{'a', gold2}, {'e', gold3}}},
    };
    return todos;
}

}  // namespace

// The arm runs from x - 1 to x + 11, one pixel past the board on both sides, and the whole sign
// takes the rows y to y + 12. A trade that is not in the table gives a blank board.
void placa(Quadro& p, int x, int y, std::string_view oficio, Povo povo) {
    p.caixa(x - 1, y, 13, 1, ink2), p.ponto(x + 1, y + 1, ink2), p.ponto(x + 9, y + 1, ink2);
    // The face is painted over the board one pixel further in, so a frame of wood2 remains around
    // it. The people change only the tone of this face.
    p.caixa(x, y + 2, 11, 11, wood2), p.caixa(x + 1, y + 3, 9, 9, povo == Povo::vyrthen ? wood5 : wood6);
    // Light comes from the upper left: the top and left edges get the lighter tone, the other two
    // stay dark.
    p.caixa(x, y + 2, 11, 1, wood4), p.caixa(x, y + 2, 1, 11, wood4);
    // The offsets centre the sign: 1 of frame, 1 of face, 7 of drawing, 1 of face and 1 of frame
    // make the 11 of the board.
    for (const Oficio& o : oficios())
        if (o.nome == oficio) p.estampar(o.molde, o.chave, x + 2, y + 4);
}

}  // namespace arte
