// Elenco says which figure somebody wears: the id that tables and maps write as `cid`, `sprite` or `char`,
// and under which the table `characters` lists the figure. The rule, so that it can be written by hand too:
//
//   person "dona_cica"                     CHR_DONA_CICA_v01
//   service "ferreiro" without a person    CHR_OFICIO_FERREIRO_1_v01 (looks 1 to 3)
//   somebody who only lives in a town      CHR_MORADOR_01_v01 (looks 01 to 24)
//   monster "Rato-de-Rede"                 MOB_RATO_DE_REDE_v01
//   any monster of a family and grade      MOB_RATO_01_v01 (grades 01 to 03)
//   hero of the class "ini_mago"           CHR_HEROI_INI_MAGO_v01
//   animal "coelho"                        coelho
//
// Accents fall away and everything that is no letter or digit becomes "_".
#pragma once

#include <string>
#include <string_view>
#include <vector>

// A named person of the world, by the id of the plan.
std::string figura_de_pessoa(std::string_view id);

// Whoever (or whatever) does a service where nobody is named: "ferreiro", "cura", "banco", … Towns pass any
// number of their own as `cidade`, so that neighbours differ. Things that serve have one look: "correio" is a
// mailbox, "maquina" the package machine, "caldeirao" a cauldron, "fogueira" a campfire.
std::string figura_de_oficio(std::string_view servico, int cidade = 0);

// Passers-by: any number gives one of the townspeople.
std::string figura_de_morador(int numero);

// A monster's own figure. `arte` is the figure of its family and grade; the hounds of the darkness keep it,
// because their burning eyes are drawn by that name.
std::string figura_de_monstro(std::string_view nome, std::string_view arte);

// A class's hero. `jovem` is the plainer dress that a hero wears before the last level of looks.
std::string figura_de_heroi(std::string_view classe, bool jovem = false);

// What stands where a service is done, in the order of the figures.
const std::vector<std::string_view>& servicos_com_figura();
// The services that a thing does instead of a person.
const std::vector<std::string_view>& servicos_de_coisas();

// "Dona Migalha" -> "DONA_MIGALHA".
std::string nome_de_figura(std::string_view texto);
