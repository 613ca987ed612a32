// What the jailer shows: the queue of those who are ready to judge, and what became of the judges until now.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr const char* ONDE = "social";  // the window that shows it

// posicao chooses the half that is shown. Above 0 he is in the queue, so 3 of 40 shows his place
// and the way out; otherwise he sees the size of the queue and the way in.
void cadastro(JanelasHud& janelas, Coluna& em, const Valor& fila) {
    const double posicao = fila["posicao"].real();
    texto_rico(em,
               posicao > 0
                   ? marcado("Você está na fila de jurados: [b]%sº[/b] de %s.", posicao, fila["total"])
                   : marcado("Fila de jurados: %s %{cadastrado|cadastrados}.", JS::ou(fila["total"], 0.0)),
               14);
    nota(
        em,
        "Cada julgamento chama 11 da fila (10 jurados + 1 juiz sorteado). Você tem 1 minuto para aceitar; recusar "
        "tira você da fila. Quem vota e o juiz recebem uma recompensa.");
    Jogo& jogo = janelas.hud.jogo;
    if (posicao > 0)
        botao(em, "Sair da fila", [&janelas, &jogo] {
            janelas.pedir(ONDE, "juri:sairFila", dic(),
                          [&jogo](const Valor&) { jogo.dizer("Você saiu da fila de jurados."); });
        });
    else
        botao(
            em, "Cadastrar como jurado",
            [&janelas, &jogo] {
                janelas.pedir(ONDE, "juri:cadastrar", dic(), [&jogo](const Valor& r) {
                    // The place is read from the answer, because fila was fetched before he
                    // joined.
                    jogo.dizer(frase("Cadastrado na fila de jurados (%sº).", r["posicao"]));
                });
            },
            Tom::Principal);
}

// detalhe is a plain function pointer, so a lambda passed here may capture nothing. It writes the
// text that goes with the name, from whichever fields its ranking needs.
void ranking(No& em, const char* titulo, const Valor& juizes, std::string (*detalhe)(const Valor&)) {
    auto& c = em.criar<Coluna>(4);
    h4(c, titulo);
    if (juizes.vazio()) nota(c, "Ninguém ainda.");
    // Places follow the order in which the list came. Nothing is sorted here, and two judges with
    // equal numbers still get different places.
    int lugar = 0;
    for (const Valor& j : juizes.elementos())
        par(c, frase("%d. %s", ++lugar, j["nome"]), detalhe(j), APAGADO);
}

}  // namespace

// Fills the panel with two requests, neither of which needs the other's answer: the queue with its
// button, and the statistics with three rankings. Each callback draws into the column it is
// handed.
void CrimeCliente::fila_do_juri(Coluna& em) {
    JanelasHud& janelas = *jogo_.hud()->janelas;
    jogo_.evento("janela", dic({{"alvo", "juri"}}));
    janelas.carregar(em, "juri:fila", dic(),
                     [&janelas](Coluna& c, const Valor& fila) { cadastro(janelas, c, fila); });
    janelas.carregar(em, "juri:estatisticas", dic(), [](Coluna& c, const Valor& r) {
        const Valor& total = r["total"];
        // A count that the total lacks is shown as 0.
        nota(c, frase("Julgamentos: %s · subornos aceitos: %s · ouro em subornos: %s",
                      JS::ou(total["n"], 0.0), JS::ou(total["s"], 0.0), Moeda::milhar(total["b"].real())));
        auto& lados = grade_auto(c, 220, 20);
        ranking(lados, "Juízes honestos", r["honestos"],
                [](const Valor& j) { return frase("%s sem suborno de %s", j["honesto"], j["vezes"]); });
        ranking(lados, "Juízes corruptos", r["corruptos"], [](const Valor& j) {
            return frase("%s %{suborno|subornos} · %s", j["subornos"].real(), Moeda::fmt(j["bronze"].real()));
        });
        ranking(lados, "Participação", r["participacao"],
                [](const Valor& j) { return frase("%s× juiz", j["vezes"]); });
    });
}
