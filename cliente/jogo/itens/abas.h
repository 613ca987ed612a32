// The counters of people: what a shop sells and does, as tabs of one window.
//
//   abrir_loja(janelas, "ferreiro", regiao);
//
// The flags of the shop in the table `items.shops` decide which tabs stand there (abas_da_loja). Who builds
// one writes a function and adds its line to the list in abas.cpp:
//
//   {"banco", aba_banco},
//
//   void aba_banco(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
//       kit::botao(*janelas.aberta("shop")->pe, "Guardar tudo", [&janelas] {
//           pedir_no_balcao(janelas, "npc:dinheiro", dic({{"acao", "depositar"}}));
//       });
//   }
//
// The purse stands in the foot already, but for the tabs marked `sem_bolsa`.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/ui/kit.h"
#include "motor/valores/valor.h"

class JanelasHud;

// The open one: janelas.estado<Balcao>().
struct Balcao {
    std::string loja, regiao, nome, aba = "comprar";
    Valor ficha;               // its record, as the tables have it now
    std::optional<Vec2> onde;  // where the hero stood when he came to it
    bool gastando = false;     // an answer is awaited (gastar_no_balcao)
};
using AbaNpc = void(JanelasHud&, Coluna&, const Balcao&);

void abrir_loja(JanelasHud& janelas, std::string loja, std::string regiao = {}, std::string aba = {},
                std::string nome = {});
// Adds `loja` to what is asked; the bag goes first.
void pedir_no_balcao(JanelasHud& janelas, std::string tipo, Valor dados,
                     std::function<void(const Valor&)> certo = {});
// The same for what costs something: until the answer is there nothing else is spent, and `fazer_no_pe` is off.
void gastar_no_balcao(JanelasHud& janelas, std::string tipo, Valor dados,
                      std::function<void(const Valor&)> certo = {});

// Is an answer awaited? Then he is told so.
bool balcao_ocupado(JanelasHud& janelas);

std::vector<kit::Aba> abas_da_loja(std::string_view loja);
// What a hero finds there, and whether one of them does more than buy what he brings: nobody is led to a counter
// where nothing happens.
std::vector<kit::Aba> abas_abertas(std::string_view loja);
bool atende(std::string_view loja);
// What a shop is for that does something of its own: "guildaMestre", "correio", "ranking", "eventos"; or "".
// Its tab `funcao` is built by the line of that name.
std::string funcao_da_loja(const Valor& ficha);

struct LinhaDeAba {
    std::string_view id;
    AbaNpc* win;
    bool sem_bolsa = false;
};
const LinhaDeAba* aba_de(std::string_view id);  // null for an unknown one
