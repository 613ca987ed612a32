// Which guilds have won the most renown this month.
#include "cliente/jogo/guildas/janela_guilda.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/rede/rede.h"
#include "comum/js.h"

using namespace kit;

namespace {
constexpr size_t QUANTAS = 20;
}

void ranking_das_guildas(JanelasHud& janelas, Coluna& em) {
    // Offline there is nobody to ask, and the place for the ranking stays empty.
    if (!rede().conectado()) return;
    // The rows are drawn when the answer is there, into the column handed to the function, so
    // nothing here may refer to `em` or other locals.
    janelas.carregar(em, "guilda:ranking", dic(), [](Coluna& c, const Valor& r) {
        h4(c, frase("Ranking das guildas · temporada %s", r["temporada"]));
        nota(c,
             "Depois do nível máximo, a contribuição vira Renome. Quem junta mais Renome no mês fica no "
             "topo; a temporada recomeça todo mês.");
        const Valor& todas = r["guildas"];
        if (todas.vazio()) vazio(c, "Nenhuma guilda ainda.");
        // The server's order is kept and the place is just the index plus one. Of 35 guilds, 1 to
        // 20 are shown, the first three with a golden number.
        for (size_t i = 0; i < std::min(todas.tamanho(), QUANTAS); ++i) {
            const Valor& g = todas[i];
            auto& f = ficha(c);
            // The least width keeps the names in line whether the place has one digit or two.
            rot(f.figura, std::to_string(i + 1), 17, i < 3 ? OURO : APAGADO, 800).por_minimo({28, 0});
            rot(f.texto, frase("[%s] %s", g["tag"], g["nome"]), 15, Cor::de(g["cor"].vista(), TEXTO), 800);
            nota(f.texto, frase("nível %s · %s %{membro|membros}", g["nivel"], g["membros"]));
            rot(f.valor, fmt(g["renome"].real()), 15, OURO, 800).encaixar(Encaixe::Fim, Encaixe::Preenche);
            rot(f.valor, "Renome", 12, APAGADO);
        }
    });
}
