// The Arena master: the day's two games, and signing up for them.
#include <string_view>

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/copia.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/cifras.h"
#include "comum/js.h"

using namespace kit;

// AbaNpc is a function type, so this declares the function defined at the end. The parameter lists
// must agree, or the definition becomes a separate overload.
AbaNpc aba_eventos;

namespace {

// Window state that holds the last answer about the events. Whatever changes that answer must call
// esquecer on it, or the tab goes on drawing the old one.
struct NaArena {
    Copia eventos;
};

struct Fase {
    const char* texto;
    bool aberta;  // one may sign up
};
// Signing up stays open through the countdown. A phase not named here, an empty one included,
// reads as closed.
Fase fase_de(std::string_view fase) {
    if (fase == "inscricao") return {"Inscrições abertas", true};
    if (fase == "contagem") return {"Começando", true};
    return {fase == "jogando" ? "Acontecendo agora" : "Fechado", false};
}

void estandartes(Linha& em, bool guerra) {
    auto& figuras = em.criar<Linha>(0);
    // Both banners stand for a game between teams; otherwise only the one whose name begins with R
    // is drawn.
    for (const char* cor : {"REREZ", "ZAVIVU"})
        if (guerra || *cor == 'R')
            figuras.criar<Figura>(tex(frase("VIL_ESTANDARTE_%s_01_v01", cor)).regiao({0, 4, 40, 60}),
                                  Vec2(40, 60));
}

// saiu tells which request was sent, not what the answer says; the notice in r is shown only after
// signing up.
void contar(Jogo& jogo, const Valor& r, bool saiu) {
    if (saiu) return jogo.dizer("Inscrição cancelada.");
    jogo.dizer(frase("Inscrito na %s. Fique online: no horário você vai para o campo.", r["nome"]));
    if (r["aviso"].eh_texto()) jogo.dizer(r["aviso"].texto());
}

void inscricao(JanelasHud& janelas, Coluna& em, const Valor& ev) {
    auto& pe = em.criar<Linha>(10);
    auto& n = pe.criar<Linha>(6);
    n.crescer(), n.encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(n, JS::texto(ev["inscritos"]), 18, TEXTO, 900);
    rot(n, frase("%s, mínimo %s", ev["inscritos"].real() == 1 ? "inscrito" : "inscritos", ev["min"]), 12,
        APAGADO, 600)
        .encaixar(Encaixe::Inicio, Encaixe::Centro);
    // Fixed when the button is drawn and copied into both callbacks, so request and message match
    // the label he pressed even if newer data has arrived meanwhile.
    const bool dentro = JS::v(ev["inscrito"]);
    // The type is copied into the callback, because ev is only a reference into the answer and the
    // click comes long after this function has returned.
    botao(
        pe, dentro ? "Sair da inscrição" : "Inscrever-se",
        [&janelas, dentro, tipo = ev["tipo"]] {
            janelas.pedir("shop", dentro ? "evento:sair" : "evento:entrar", dic({{"tipo", tipo}}),
                          [&janelas, dentro](const Valor& r) {
                              // The kept answer still has the old count and sign-up state, so it
                              // is dropped once the server has replied.
                              janelas.estado<NaArena>().eventos.esquecer();
                              contar(janelas.hud.jogo, r, dentro);
                          });
        },
        dentro ? Tom::Comum : Tom::Principal);
}

// Draws one event as a card: banners, name, phase and hour on top, then the rules, the prizes, and
// the sign-up row while the phase allows it. The card is marked when he is signed up.
void um_evento(JanelasHud& janelas, Controle& em, const Valor& ev) {
    const Fase fase = fase_de(ev["fase"].vista());
    auto& c = cartao_v3(em, JS::v(ev["inscrito"]));
    auto& topo = c.criar<Linha>(10);
    // A record whose score is a dictionary counts as a game between teams and gets both banners.
    estandartes(topo, ev["placar"].eh_dic());
    auto& nome = topo.criar<Coluna>(4, Alinhar::Centro);
    nome.crescer();
    rot(nome, ev["nome"].texto(), 17, TITULO, 900).quebrar();
    selo(nome.criar<Linha>(8), fase.texto, fase.aberta ? Cor("#3f6a24") : Cor(ELEVADO));
    auto& hora = topo.criar<Coluna>(0);
    rot(hora, ev["horario"].texto(), 24, fase.aberta ? OURO : APAGADO, 900).alinhar(Alinhar::Fim);
    rot(hora, "todo dia", 12, APAGADO, 600).alinhar(Alinhar::Fim);
    texto_rico(c, esc(ev["texto"]), 13);
    for (const Valor& l : ev["como"].elementos()) texto_rico(c, marcado("•  %s", l), 12, APAGADO);
    auto& premios = cifras(c.criar<Margem>(Quatro(0, 4, 0, 0)));
    for (const auto& [k, diz] : {std::pair("vencedor", "Vencedor"), std::pair("empate", "Empate"),
                                 std::pair("perdedor", "Participação")}) {
        const Valor& premio = ev["premios"][k];
        // Prizes the event does not have are left out, so a game without a draw shows two columns,
        // not an empty third.
        if (!premio.eh_dic()) continue;
        auto& p = premios.criar<Coluna>(0);
        dinheiro(p, premio["ouro"].real(), 15);
        rot(p, frase("+ %s XP", fmt(premio["xp"].real())), 12, CIANO, 700);
        rot(p, diz, 12, APAGADO, 600);
    }
    if (fase.aberta) inscricao(janelas, c, ev);
}

}  // namespace

// Builds the whole tab from the kept answer. It runs again after each change, so nothing here may
// pile up from one drawing to the next. The window "shop" must be open, since it is used without a
// test.
void aba_eventos(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaArena>();
    janelas.aberta("shop")->por_feitio(Janela::Feitio::Comum, 780);
    // Announcements and his own state: whatever is told of an event has changed what stands here.
    const Vida& enquanto = corpo.criar<No>().vida();
    // The listeners live as long as a node inside the body. Bound to something longer-lived, each
    // drawing would add another pair.
    for (const char* tipo : {"evento:estado", "evento:anuncio"})
        rede().aviso(tipo).ligar(enquanto, [&janelas, &e](const Valor&) {
            // Forget first, then report the change: the other way round, a redraw could still find
            // the old answer.
            e.eventos.esquecer();
            janelas.mudou("shop");
        });
    const Valor r = e.eventos.pedir(janelas, "shop", "evento:estado");
    // Null means that no answer is there yet; an error text from the server takes the place of the
    // list. Both end the drawing here, so the code below can count on a real record.
    if (r.nulo() || r["erro"].eh_texto())
        return void(vazio(corpo, r.nulo() ? Rico("Carregando…") : esc(r["erro"])));
    nota(corpo,
         frase("Todo dia, dois eventos no campo da Arena. Inscreva-se aqui quando as inscrições abrirem "
               "(%s min antes). No evento o PvP vale só contra o adversário, sem PK e sem perder nada.",
               r["inscricaoMin"]));
    auto& g = grade_auto(corpo, 340, 12);
    for (const Valor& ev : r["l"].elementos()) um_evento(janelas, g, ev);
    texto_rico(
        corpo,
        marcado("[b]Onde acontece:[/b] %s\n[b]Inscrição:[/b] com %s, a partir de %s min antes do horário. "
                "Fique online: na hora o jogo leva você ao campo.",
                r["onde"], r["inscricaoOnde"], r["inscricaoMin"]),
        12, APAGADO);
}
