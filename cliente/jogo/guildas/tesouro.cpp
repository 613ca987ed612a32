// What the guild owns and what it is spent on: gold, banners, and the shop for its members' coins.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/guildas/janela_guilda.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/social/pessoa.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

constexpr double ICONE = 48, PET_MIN = 30;

// One banner as a card: what it gives, what it costs, and either the time left or the button to
// raise it. `resta` stays 0 for each banner but the one raised now.
void um_estandarte(JanelasHud& janelas, Coluna& corpo, const Valor& g, const Valor& b) {
    const Valor& e = g["evo"];
    const bool este = e["estandarte"]["id"] == b["id"];
    const double resta = este ? e["estandarte"]["ate"].real() - JS::agora() : 0, custo = b["fundos"].real();
    auto& f = ficha(corpo, resta > 0);
    f.figura.criar<Figura>(tex(b["icone"]), Vec2(ICONE, ICONE));
    rot(f.texto, b["nome"].texto(), 14, TEXTO, 800);
    nota(f.texto, b["desc"].texto());
    rot(f.valor, frase("%s Fundos", fmt(custo)), 13, OURO, 800).encaixar(Encaixe::Fim, Encaixe::Preenche);
    if (resta > 0) rot(f.valor, frase("erguido (%d min)", Valor(std::ceil(resta / MINUTO_MS))), 12, BOM);
    // Any banner in `estandarte`, not just this one, takes the button from all cards, which keeps
    // it to one at a time. Players without the permission never see the button.
    if (!JS::v(g["permissoes"]["estandarte"]) || !e["estandarte"].nulo()) return;
    botao(f.valor, "Erguer", [&janelas, dados = dic({{"id", b["id"]}})] {
        pedir_na_guilda(janelas, "guilda:estandarte", dados,
                        [](const Valor&) { return std::string("Estandarte erguido!"); });
    }).por_ativo(e["fundos"].real() >= custo);
}

// --- the shop ---

Valor pet_de(const Valor& item) {
    // Finds the pet that an item calls, or null if it is an ordinary item. That null decides in
    // which list the offer lands and which conditions `falta` tests.
    for (const Valor& p : dados().obter("game")["petsGuilda"]["lista"].elementos())
        if (p["item"] == item) return p;
    return {};
}

// Why he cannot buy it, as the button says it; or "".
std::string falta(const Valor& e, const Valor& o, const Valor& pet) {
    // The first reason that holds is the one shown, and coins are tested last. At guild level 3,
    // an offer for level 5 says "Guilda nível 5" even if the coins are short as well. A pet
    // already in the bag rules out everything else.
    if (!pet.nulo() && RegrasItens::contar(estado().character["inventory"], o["item"].vista()) > 0)
        return "Já tem";
    // An offer that names no level asks for level 1.
    const double nivel = JS::ou(o["nivel"], 1.0), contrib = JS::ou(o["contribNivel"], 1.0);
    if (e["nivel"].real() < nivel) return frase("Guilda nível %s", Valor(nivel));
    // The contribution level and the limit per day are tested for pets only.
    if (!pet.nulo()) {
        if (JS::ou(e["eu"]["nivelContrib"]["nivel"], 1.0) < contrib)
            return frase("Contribuição nível %s", Valor(contrib));
        if (e["eu"]["petsHoje"].real() >= JS::ou(regras_da_guilda()["loja"]["petsPorDia"], 1.0))
            return "Amanhã";
    }
    return e["eu"]["moedas"].real() < o["moedas"].real() ? "Faltam moedas" : "";
}

// `nao` does three jobs: empty, it leaves the name bright, the button on and labelled "Comprar";
// otherwise it dims the name, turns the button off and becomes its label.
void uma_oferta(JanelasHud& janelas, Coluna& corpo, const Valor& e, const Valor& o, const Valor& pet) {
    const std::string item = o["item"].texto(), nao = falta(e, o, pet);
    auto& f = ficha(corpo);
    slot_com_cartao(f.figura, janelas, dic({{"id", item}}));
    rot(f.texto, nome_do_item(item), 14, nao.empty() ? TEXTO : APAGADO, 800);
    if (!pet.nulo()) nota(f.texto, pet["desc"].texto());
    rot(f.valor, fmt(o["moedas"].real()), 14, OURO, 800).encaixar(Encaixe::Fim, Encaixe::Preenche);
    botao(f.valor, nao.empty() ? "Comprar" : nao, [&janelas, item] {
        pedir_na_guilda(janelas, "guilda:lojaComprar", dic({{"item", item}, {"qtd", 1}}),
                        [&janelas](const Valor& r) {
                            // Coins and the day's pets are read from `evo`, so it is asked for
                            // again after a purchase, past the waiting time of `reler`. The
                            // message doesn't wait for that: it takes the remaining coins from the
                            // purchase's own answer.
                            pedir_na_guilda(janelas, "guilda:evo");
                            return frase("Comprou %s: %{resta|restam} %s %s.",
                                         nome_do_item(r["item"].vista()), fmt(r["moedas"].real()),
                                         nome_das_moedas());
                        });
    }).por_ativo(nao.empty());
}

}  // namespace

void tesouro_da_guilda(JanelasHud& janelas, Coluna& corpo, const Valor& g) {
    const Valor R = regras_da_guilda();
    h4(corpo, frase("Doar ouro (Fundos: %s)", fmt(g["evo"]["fundos"].real())));
    nota(corpo, frase("O ouro vira Fundos da guilda e pontos de contribuição para você (1 a cada %s de ouro, "
                      "sem limite).",
                      Valor(JS::ou(R["contrib"]["ouroPorPonto"], 2.0))));
    auto& linha = corpo.criar<Linha>(8);
    auto& campo = campo_num(linha, "ouro", 0, 0, RegrasItens::bronze(estado().character));
    campo.crescer();
    // Shared by Enter and the button, and reads the field at the press.
    const auto doar = [&janelas, &campo] {
        const double quanto = numero(campo);
        // Written as a negation so that a value that is no number is turned away too, along with
        // zero and less.
        if (!(quanto > 0)) return;
        pedir_na_guilda(
            janelas, "guilda:doar", dic({{"bronze", quanto}}),
            [quanto](const Valor& r) {
                // The amount is the one sent, while funds and points come from the answer, so the
                // rate is not worked out here a second time.
                return frase("Doou %s de ouro: +%s Fundos e +%s %{ponto|pontos}.", fmt(quanto),
                             fmt(r["fundos"].real()), fmt(r["pontos"].real()));
            },
            [&janelas] { esvaziar(janelas.hud, "shop", "ouro"); });
    };
    campo.enviou.ligar([doar](const std::string&) { doar(); });
    botao(linha, "Doar", doar, Tom::Principal);

    h4(corpo, "Estandartes");
    nota(corpo, JS::v(g["permissoes"]["estandarte"])
                    ? "Erga um estandarte com os Fundos: bônus de 1 h para todos da guilda (um por vez)."
                    : "O líder e os oficiais erguem os estandartes com os Fundos.");
    for (const Valor& b : R["estandartes"].elementos()) um_estandarte(janelas, corpo, g, b);
    // The wallet stands in the window's foot, outside the scrolled part.
    carteira(*janelas.aberta("shop")->pe).crescer();
}

void loja_da_guilda(JanelasHud& janelas, Coluna& corpo, const Valor& g) {
    const Valor R = regras_da_guilda(), &e = g["evo"];
    nota(corpo, frase("Cada ponto que você contribui com a guilda vale 1 de suas %s. Alguns itens liberam "
                      "com o nível da guilda.",
                      nome_das_moedas()));
    // Sorted into two lists first, because the pets come on top under their own heading. Within
    // each list the order of the settings is kept.
    std::vector<std::pair<Valor, Valor>> pets, outros;
    for (const Valor& o : R["loja"]["itens"].elementos()) {
        // An item without a definition here is left out, since its card and name could not be
        // drawn from one.
        if (!RegrasItens::def(o["item"].vista()).eh_dic()) continue;
        const Valor pet = pet_de(o["item"]);
        (pet.nulo() ? outros : pets).emplace_back(o, pet);
    }
    if (!pets.empty()) {
        // Has to use the same setting and fallback as `falta`, or the note and the "Amanhã" on the
        // buttons would contradict each other.
        const double por_dia = JS::ou(R["loja"]["petsPorDia"], 1.0);
        h4(corpo, "Pets slime");
        nota(corpo,
             frase(
                 "%s min com você, atacam sozinhos e dão um bônus; o item some ao invocar. %s pet por dia%s.",
                 Valor(JS::ou(dados().obter("game")["petsGuilda"]["duracaoMin"], PET_MIN)), Valor(por_dia),
                 e["eu"]["petsHoje"].real() >= por_dia ? " — você já comprou hoje" : ""));
        for (const auto& [o, pet] : pets) uma_oferta(janelas, corpo, e, o, pet);
        // This heading only sets the rest apart from the pets; with no pets on offer the items
        // stand without it.
        h4(corpo, "Itens");
    }
    for (const auto& [o, pet] : outros) uma_oferta(janelas, corpo, e, o, pet);
}
