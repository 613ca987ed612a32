/*
 * Draws the counter of the guild's master and handles what is pressed there. A player without a
 * guild gets the form and the ranking; anyone else gets a head with level, funds and coins, and
 * below it the tab chosen last. The tab and the time of the last read live in the windows' state,
 * because each press on a tab builds the whole window anew. Requests go through `pedir_na_guilda`,
 * which puts the `evo` of the answer into the guild before the message and the follow-up run.
 */
#include "cliente/jogo/guildas/janela_guilda.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "motor/tempo/laco.h"

using namespace kit;

AbaNpc aba_guilda;

namespace {

constexpr int64_t RELER_MS = 4000;
constexpr double BARRA_ALTA = 16;
constexpr int NOME_MAX = 20, TAG_MAX = 5;

struct Lembrado {
    std::string aba = "membros";
    // Empty until the first read, so the first build asks without waiting.
    std::optional<Monotonico> leu;
};

void numero_grande(No& em, double n, const std::string& nome) {
    auto& c = em.criar<Coluna>(0);
    rot(c, fmt(n), 17, n > 0 ? OURO : APAGADO, 800).encaixar(Encaixe::Fim, Encaixe::Preenche);
    rot(c, nome, 12, APAGADO).encaixar(Encaixe::Fim, Encaixe::Preenche);
}

void cabeca(Coluna& corpo, const Valor& g) {
    const Valor& e = g["evo"];
    // An `xpProx` that is not above zero stands for the top level: the line then says so, and the
    // bar shows renown instead of XP.
    const double nivel = JS::ou(e["nivel"], 1.0), quer = e["xpProx"].real();
    auto& linha = corpo.criar<Fluxo>(20, 4);
    auto& c = linha.criar<Coluna>(0);
    c.crescer();
    rot(c, frase("[%s] %s", g["tag"], g["nome"]), 17, Cor::de(e["cor"].vista(), TEXTO), 800);
    // A rank without a name in `cargos` is shown by its id.
    nota(c, frase("Nível %s%s · você: %s · %d/%s %{membro|membros}", Valor(nivel),
                  quer > 0 ? "" : " (máximo)", JS::ou(g["cargos"][g["meuCargo"].vista()], g["meuCargo"]),
                  Valor(g["membros"].tamanho()), g["membrosMax"]));
    auto& numeros = linha.criar<Linha>(20);  // on a narrow screen both go below the name
    numero_grande(numeros, e["fundos"].real(), "Fundos");
    numero_grande(numeros, e["eu"]["moedas"].real(), "suas Moedas");

    auto& barra = corpo.criar<BarraV3>(TonsDeBarra::XP);
    barra.por_minimo({0, BARRA_ALTA});
    // At the top level the bar is set to 1 of 1, which shows it full and never gives it a maximum
    // of zero.
    barra.definir(
        quer > 0 ? e["xp"].real() : 1, quer > 0 ? quer : 1,
        quer > 0 ? frase("%s / %s XP", fmt(e["xp"].real()), fmt(quer))
                 : frase("Renome %s · temporada %s", fmt(e["renome"].real()), fmt(e["renomeTemp"].real())));
    barra.por_dica("XP da guilda");
    // The minutes are rounded up: 90 000 ms left read as 2 min, and the last seconds as 1 min
    // rather than 0. Once the time has passed, the line is left out.
    if (const double resta = e["estandarte"]["ate"].real() - JS::agora(); resta > 0)
        rot(corpo, frase("⚑ estandarte erguido (%d min)", Valor(std::ceil(resta / MINUTO_MS))), 12, BOM, 700);
}

// How the guild grows by what others do is told by nobody: so it is read again, though not at each build.
void reler(JanelasHud& janelas) {
    auto& leu = janelas.estado<Lembrado>().leu;
    const Monotonico agora = laco().agora();
    // With a read at 10 000, a build at 13 999 asks nothing and one at 14 000 asks again. Offline
    // nothing is noted, so the first build after connecting is not held back.
    if (!rede().conectado() || (leu && agora - *leu < RELER_MS)) return;
    // Noted before the request goes out, so that a build made while the answer is on its way
    // doesn't send a second one.
    leu = agora;
    pedir_na_guilda(janelas, "guilda:evo");
}

void janela(JanelasHud& janelas, Coluna& corpo, const Valor& g) {
    // The ranking is not in this table because it takes no guild and so has another signature. It
    // is what remains when no id here matches.
    constexpr std::pair<const char*, AbaDaGuilda*> ABAS[] = {{"membros", membros_da_guilda},
                                                             {"talentos", talentos_da_guilda},
                                                             {"contrib", contribuicao_da_guilda},
                                                             {"tesouro", tesouro_da_guilda},
                                                             {"loja", loja_da_guilda}};
    reler(janelas);
    cabeca(corpo, g);
    // A reference into the state, not a copy: the tab press writes through it long after this
    // function has returned, and the next build reads it.
    auto& aba = janelas.estado<Lembrado>().aba;
    const double livres = g["evo"]["pontosLivres"].real();
    // The tabs go into the top of the window and not into `corpo`, so "shop" must be open when
    // this runs.
    abas(*janelas.aberta("shop")->topo,
         {{"membros", "Membros"},
          {"talentos", livres > 0 ? frase("Talentos (%s)", Valor(livres)) : "Talentos"},
          {"contrib", "Contribuição"},
          {"tesouro", "Tesouro"},
          {"loja", "Loja"},
          {"ranking", "Ranking"}},
         aba, [&janelas, &aba](const std::string& id) {
             aba = id;
             janelas.render("shop");
         });
    for (const auto& [id, win] : ABAS)
        if (aba == id) return win(janelas, corpo, g);
    ranking_das_guildas(janelas, corpo);
}

void fundar(JanelasHud& janelas, Coluna& corpo) {
    SocialHud& social = *janelas.hud.social;
    // The cost in the social rules comes first, then the one in the guild settings, and 0 if
    // neither is there.
    const Valor custo =
        JS::ou(social.regras()["guildaCusto"], JS::ou(regras_da_guilda()["custoBronze"], Valor(0)));
    nota(corpo,
         frase("Fundar uma guilda custa %s (cobrado pelo servidor). O nome aparece em cima do nome de cada "
               "membro; a tag (2–5 letras) aparece no chat. A guilda sobe de nível com o que os membros "
               "fazem e ganha talentos para todos. Aqui também ficam os membros, o baú, os talentos e a Loja "
               "da Guilda.",
               Moeda::fmt(custo)));
    auto& linha = corpo.criar<Fluxo>(8);
    auto& nome = campo_win(linha, "Nome da guilda");
    nome.nome = "nome", nome.por_maximo(NOME_MAX), nome.por_minimo({150, 0}), nome.crescer();
    auto& tag = campo_win(linha, "Tag (2–5)");
    tag.nome = "tag", tag.por_maximo(TAG_MAX), tag.por_minimo({96, 0});
    // One action for the button and for Enter in either field. It holds the fields by reference so
    // that it reads the text as it stands at the press, not as it was at the build.
    const auto criar = [&janelas, &social, &nome, &tag] {
        const Valor dados = dic({{"nome", nome.texto()}, {"tag", tag.texto()}});
        janelas.pedir("shop", "guilda:criar", dados, [&janelas, &social](const Valor& r) {
            // The social HUD gets the new guild first: its `guilda()` is what decides between form
            // and window at the next build.
            social.por_guilda(r["guilda"]);
            janelas.hud.jogo.dizer(frase("Guilda %s [%s] fundada!", r["guilda"]["nome"], r["guilda"]["tag"]));
        });
    };
    for (Campo* c : {&nome, &tag}) c->enviou.ligar([criar](const std::string&) { criar(); });
    botao(linha, "Fundar guilda", criar, Tom::Principal);
    ranking_das_guildas(janelas, corpo);
}

}  // namespace

void aba_guilda(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    const Valor& g = janelas.hud.social->guilda();
    g.nulo() ? fundar(janelas, corpo) : janela(janelas, corpo, g);
}

Valor regras_da_guilda() { return dados().obter("servidor")["social"]["guilda"]; }
std::string nome_das_moedas() { return JS::ou(regras_da_guilda()["moedaNome"], "Moedas da Guilda"); }

// On the answer three things run in a fixed order: `evo` goes into the guild, `dito` makes the
// message, `certo` does the rest. A `certo` that clears the guild therefore comes after everything
// that still needs it. Both functions may be empty and are then skipped.
void pedir_na_guilda(JanelasHud& janelas, std::string tipo, Valor dados,
                     std::function<std::string(const Valor&)> dito, std::function<void()> certo) {
    janelas.pedir("shop", std::move(tipo), std::move(dados),
                  [&janelas, dito = std::move(dito), certo = std::move(certo)](const Valor& r) {
                      // The guild may be gone by the time the answer comes, and not every answer
                      // needs to carry `evo`; in both cases there is nothing to take over.
                      if (const Valor g = janelas.hud.social->guilda(); !g.nulo() && r["evo"].eh_dic())
                          g.por("evo", r["evo"]);
                      if (dito) janelas.hud.jogo.dizer(dito(r));
                      if (certo) certo();
                  },
                  {.dono = true});
}
