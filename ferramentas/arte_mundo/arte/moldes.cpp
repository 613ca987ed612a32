/*
 * Holds the letter drawings that recipes stamp into pictures, as single ones or as lists of
 * variants of one motif. A letter is no colour in itself: the caller binds it, as portal_de_luz
 * does when it gives 'a' gold4. The raw strings begin with a line break, so the text starts with
 * an empty line before the first row. The include must stay, because its extern declarations make
 * these constants visible to other sources.
 */
#include "ferramentas/arte_mundo/arte/moldes.h"

namespace arte {

const Moldes TUFO = {R"(
a...b
ab.a.
.aaa.
)",
                     R"(
..a..
a.ab.
.aab.
)",
                     R"(
b..a.b.
ab.aab.
.aaaa..
)",
                     R"(
a.b
.a.
)"};

const Moldes FLOR = {R"(
.f.
fcf
.f.
.s.
)",
                     R"(
f.f
.c.
f.f
.s.
)",
                     R"(
ff
fc
.s
)"};

const Moldes SEIXO = {R"(
.ll.
lmmd
.dd.
)",
                      R"(
lm
dd
)",
                      R"(
.llm..
lmmmd.
.dddd.
)"};

const Moldes CONCHA = {R"(
.aba.
ababa
.cac.
..c..
)",
                       R"(
ab.
baa
.cc
)"};

const Moldes OSSO = {R"(
aa....
abb.aa
..bbba
...caa
)",
                     R"(
.aaa.
aaaab
adadb
.aab.
.b.b.
)"};

const Moldes RAIZ = {R"(
..aab....
.ab.aab..
ab....aab
b.......b
)",
                     R"(
aab..ab
..aaab.
)"};

const Moldes FENDA = {R"(
a.......
.aa..a..
...aaa..
.....aa.
)",
                      R"(
...a..
..a...
.aa...
...aa.
)"};

const Moldes ONDULA = {R"(
...aaaa...
aaa....aaa
)",
                       R"(
..aaaaaa..
)",
                       R"(
aaaa......
....aaaaaa
)"};

const Moldes FOLHA = {R"(
ab
.a
)",
                      R"(
.a
ab
)",
                      R"(
aab
)"};

// Broad slabs: joints one step darker and broken, a lit corner here and there.
const Moldes RAMINHO = {R"(
aa.
.aa
)",
                        R"(
.aa
aa.
)",
                        R"(
aaa
.a.
)",
                        R"(
.aa.
aaaa
)",
                        R"(
aa
a.
)"};

// portal_de_luz takes the index modulo 4 and binds only the letter 'a', so four drawings and that
// one letter have to stay.
const Moldes RUNA = {R"(
a..
aa.
a.a
aa.
a..
a..
)",
                     R"(
a.a
a.a
aaa
a.a
a.a
a.a
)",
                     R"(
.a.
aaa
.a.
.a.
aaa
.a.
)",
                     R"(
a..
.a.
a.a
.a.
a..
a..
)"};

const Molde PEPITA = R"(
.ab..
abbc.
bbcc.
.cc..
)";

const Molde PONTA = R"(
..a...
.aab..
.aabc.
.abbc.
.abbc.
.abbcd
.abccd
)";

const Molde CHAMA = R"(
...a...
..ab...
..abb..
.abcb..
.abccb.
.bccdb.
..bdb..
)";

}  // namespace arte
