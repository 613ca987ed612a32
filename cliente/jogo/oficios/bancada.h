// What the tabs of workshops are built of: at the left what can be made, at the right one of it with what
// goes in, and the one button in the window's foot. `cliente/ui/oficina.h` has the pieces to show it with.
//
//   auto b = bancada(corpo);
//   filtros(b.tipos, …);                                                // kinds
//   icone_receita(b.receitas, id, escolhida, "", [=] { … });            // recipes
//   auto peca = na_vitrine(b.detalhe, janelas, id);                     // the chosen one, in its light
//   const std::string falta = materiais(b.detalhe, janelas, precisa(r));
//   fazer_no_pe(janelas, "⚒ CRIAR", falta, [=, &janelas] {
//       trabalhar(janelas, "npc:produzir", dic({{"receita", id}}),
//                 [=](const Valor& r) { return Obra{frase("Produzido: %s× %s.", r["qtd"], nome)}; });
//   });
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/ui/kit.h"
#include "cliente/ui/oficina.h"

class JanelasHud;

struct Bancada {
    Coluna &tipos, &receitas,
        &detalhe;  // the first two above each other, the third beside them where there is room
};
Bancada bancada(Coluna& corpo);

// One of the things that can be made. `trava`, "Nv 20", greys it out.
SlotItem& icone_receita(No& em, std::string_view id, bool escolhida, std::string trava,
                        std::function<void()> ao_escolher);

struct NaVitrine {
    Linha& linha;
    kit::Vitrine& peca;
    Coluna& texto;  // below its name
};
NaVitrine na_vitrine(Coluna& em, JanelasHud& janelas, std::string_view id, double qtd = 1);

struct Precisa {
    std::string id;
    double quer = 1, tem = 0;
    std::string nome = {};  // of all that will do, when `id` only stands for it
};
// "Falta Barra de Ferro", or "" when all is there.
std::string materiais(Coluna& em, JanelasHud& janelas, const std::vector<Precisa>& l);
std::string falta_tanto(double quantos, const std::string& de_que);  // "Faltam 10× Barra de Cobre"
// The one thing to do, at the right of the window's foot; `falta` says why not yet.
void fazer_no_pe(JanelasHud& janelas, std::string texto, const std::string& falta,
                 std::function<void()> acao);

// --- work ---

// What has come of it: words for the log, whether it went well, and what the bench says where that is more.
struct Obra {
    std::string dito;
    kit::Desfecho como = kit::Desfecho::Bom;
    kit::Rico aqui = {};
    const char* som = "SFX_FORJA";  // of work that counts as no deed; those have their own
};
// Asks the server for it, which takes a breath. Until the answer is there nothing else can be begun, and what
// stands in the `Vitrine` is at work; then it shines, or cracks. What the deed counts for is told, too.
void trabalhar(JanelasHud& janelas, std::string tipo, Valor dados, std::function<Obra(const Valor& r)> feito);
bool dizer_obra(Coluna& em, JanelasHud& janelas);     // its words, while they are new; false without any
void ver_obra(kit::Vitrine& v, JanelasHud& janelas);  // the piece shows how the work on it goes
void largar_obra(JanelasHud& janelas);                // something else was chosen
