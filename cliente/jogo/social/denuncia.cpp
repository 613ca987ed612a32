// "Denunciar jogador" and "Reportar bug ou melhoria": what players tell those who look after the game.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/texto.h"

using namespace kit;

namespace {

// Goes to the accusation's field as its maximum; the bug report takes its own limit from the data.
constexpr int DENUNCIA_MAX = 300;
constexpr double ALTURA = 130;
constexpr const char* OBRIGADO = "Obrigado por ajudar a melhorar o Orvanth!";

// Kept in the windows' state rather than in the window body, so that the accused and the chosen
// reason outlast the redraw that a click on a reason asks for. An id of 0 means that nobody has
// been named.
struct Acusado {
    int64_t id = 0;
    std::string nome;
    // An index into the motivos of the social rules. It starts at 0, so the first reason is chosen
    // before he presses anything.
    size_t motivo = 0;
};
struct Reporte {
    std::string tipo = "bug";
};

// The limit comes as a double because the rules' numbers are read that way; the cast drops a
// fraction, so 300.9 would give 300.
CampoLongo& area_de_texto(No& em, const char* nome, const char* dica, double max) {
    auto& campo = em.criar<CampoLongo>(dica);
    campo.nome = nome;
    campo.por_maximo(static_cast<int>(max));
    campo.por_minimo({0, ALTURA});
    return campo;
}

// Gives one short text for the report, such as "computador 1920×1080" or "toque 390×844". The size
// is that of the stage at the moment of sending, rounded to whole numbers.
std::string aparelho(Hud& hud) {
    const Vec2 tela = palco().tamanho();
    return frase("%s %d×%d", hud.toque ? "toque" : "computador", Valor(std::round(tela.x)),
                 Valor(std::round(tela.y)));
}

}  // namespace

// Replaces the whole state and not just the id, so a reason picked for an earlier player goes back
// to the first one. This has to come before abrir, since win_denuncia draws nothing while the id
// is 0.
void denunciar(Hud& hud, int64_t id, const std::string& nome) {
    hud.janelas->estado<Acusado>() = {.id = id, .nome = nome};
    hud.janelas->abrir("denuncia");
}

void win_denuncia(JanelasHud& janelas, Coluna& corpo) {
    auto& ele = janelas.estado<Acusado>();
    if (!ele.id) return;
    texto_rico(
        corpo,
        marcado("Denunciar [b]%s[/b]. O administrador vê a denúncia com o que o servidor registrou (onde "
                "estavam e as últimas falas).",
                ele.nome));
    const Valor motivos = janelas.hud.social->regras()["motivos"];
    h4(corpo, "Motivo");
    auto& grade = grade_auto(corpo, 200, 6);
    for (size_t i = 0; i < motivos.tamanho(); ++i) {
        // The index is copied for each card, while ele is a reference into the windows' state. The
        // click changes that state, and the redraw then colours the new choice.
        auto& f = ficha(grade, i == ele.motivo, [&janelas, &ele, i] {
            ele.motivo = i;
            janelas.render("denuncia");
        });
        rot(f.texto, motivos[i].texto(), 13, i == ele.motivo ? OURO : TEXTO);
    }
    auto& campo = area_de_texto(corpo, "denuncia", "O que aconteceu? (opcional)", DENUNCIA_MAX);

    auto& pe = *janelas.aberta("denuncia")->pe;
    pe.criar<Espaco>().crescer();
    botao(pe, "Cancelar", [&janelas] { janelas.fechar("denuncia"); });
    // The list of reasons is captured by value, so the index picks from the same list that the
    // cards were drawn from. The accused, the reason and the text are read at the click and not
    // when the button is made.
    botao(
        pe, "Enviar denúncia",
        [&janelas, &ele, &campo, motivos] {
            // The reason travels as its text and not as its number: with motivo at 2, the third
            // text of the list is sent.
            const Valor dados =
                dic({{"persId", ele.id}, {"motivo", motivos[ele.motivo].texto()}, {"texto", campo.texto()}});
            // Thanks and closing wait for the callback, so what he wrote stays in the window until
            // then.
            janelas.pedir("denuncia", "social:denunciar", dados, [&janelas](const Valor&) {
                janelas.hud.jogo.dizer("Denúncia enviada ao administrador. Obrigado!");
                janelas.fechar("denuncia");
            });
        },
        Tom::Perigo);
}

// The chosen kind decides the question above the field and goes along with the text. It is a
// reference into the windows' state, so it outlasts the redraw after a change of tab, and sending
// does not set it back to "bug".
void win_reporte(JanelasHud& janelas, Coluna& corpo) {
    auto& tipo = janelas.estado<Reporte>().tipo;
    const Valor regra = dados().obter("servidor")["social"]["reporte"];
    // Without textoMin in the data the minimum is 10.
    const double min = JS::ou(regra["textoMin"], 10.0);
    rot(corpo, "Achou um problema ou tem uma ideia? Conte aqui: vai direto para a equipe do jogo.").quebrar();
    abas(corpo, {{"bug", "🐞 Bug"}, {"melhoria", "💡 Melhoria"}}, tipo,
         [&janelas, &tipo](const std::string& id) {
             tipo = id;
             janelas.render("reporte");
         });
    nota(
        corpo,
        tipo == "bug"
            ? "O que aconteceu? O que você estava fazendo e onde? (o servidor já guarda onde você está agora)"
            : "O que você gostaria que o jogo tivesse ou mudasse?");
    auto& campo = area_de_texto(corpo, "reporte", "", JS::ou(regra["textoMax"], 1000.0));
    if (!janelas.hud.toque) campo.focar();  // one opens it to write

    auto& pe = *janelas.aberta("reporte")->pe;
    pe.criar<Espaco>().crescer();
    botao(pe, "Cancelar", [&janelas] { janelas.fechar("reporte"); });
    botao(
        pe, "Enviar",
        [&janelas, &campo, &tipo, min] {
            Hud& hud = janelas.hud;
            // Trimmed before it is measured, so blanks at the ends do not help to reach the
            // minimum: "  lento  " counts as 5, and with a minimum of 10 he gets the toast and
            // nothing is sent. The trimmed text is also the one that goes to the server.
            const std::string texto(texto::aparado(campo.texto()));
            if (static_cast<double>(texto::tamanho(texto)) < min)
                return hud.toast_mostrar("Escreva um pouco mais", frase("Mínimo de %s letras.", Valor(min)));
            const Valor dados = dic({{"tipo", tipo}, {"texto", texto}, {"aparelho", aparelho(hud)}});
            janelas.pedir("reporte", "social:reportar", dados,
                          [&janelas](const Valor& r) {
                              // A refusal leaves the callback here, before the window is closed,
                              // so his text is still there to be changed and sent again.
                              if (r["erro"].eh_texto())
                                  return janelas.hud.toast_mostrar("Não deu para enviar", r["erro"].texto());
                              janelas.hud.jogo.anotar(std::string("Reporte enviado. ") + OBRIGADO);
                              janelas.hud.toast_mostrar("Reporte enviado", OBRIGADO);
                              janelas.fechar("reporte");
                          },
                          {.calado = true});
        },
        Tom::Principal);
}
