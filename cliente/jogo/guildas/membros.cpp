// Who belongs to the guild, and what can be done with each: in a menu of his own, by what the own rank
// allows.
#include <algorithm>
#include <unordered_map>

#include "cliente/jogo/guildas/janela_guilda.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/pessoa.h"
#include "cliente/jogo/social/social_hud.h"
#include "comum/js.h"

using namespace kit;

namespace {

// The place in this list is the rank's number, and ranks are compared by it. "lider" has to stay
// last, since promotion counts up to the place just below it.
constexpr std::string_view CARGOS[] = {"membro", "veterano", "oficial", "lider"};  // the lowest first
constexpr int NOME_MAX = 24;
constexpr size_t DE_UMA_VEZ = 70;  // opens within a frame; more than that are shown when asked for
constexpr size_t CURTA = 8;        // so many members and the chest are seen nearly together

struct ListaInteira {
    bool sim = false;
};

// A rank that is not in the list gives 4, one above "lider" (3). Such a member is offered no
// promotion, demotion or expulsion.
int posto(const Valor& cargo) {
    return static_cast<int>(std::ranges::find(CARGOS, cargo.vista()) - std::begin(CARGOS));
}

std::string nome_do_cargo(const Valor& g, const Valor& cargo) {
    return JS::ou(g["cargos"][cargo.vista()], cargo.vista());
}

// Builds the menu for one member from two things: the permissions the server gave this player, and
// how the two ranks compare. An empty list means that nothing can be done with him, and
// `um_membro` then draws no button.
std::vector<Popups::Item> atos(JanelasHud& janelas, const Valor& g, const Valor& m) {
    const Valor &pode = g["permissoes"], &id = m["persId"];
    const int dele = posto(m["cargo"]), meu = posto(g["meuCargo"]), lider = posto("lider");
    // Makes the action for one rank. The request is held by value because the menu is pressed
    // after this build's references are gone.
    const auto mudar = [&janelas, id](std::string_view cargo) {
        return [&janelas, dados = dic({{"persId", id}, {"cargo", cargo}})] {
            pedir_na_guilda(janelas, "guilda:cargo", dados);
        };
    };
    std::vector<Popups::Item> r;
    if (JS::v(pode["cargos"]) && dele < lider) {
        // Promotion ends below the leader: an "oficial" (2) gets no entry, as 2 + 1 is not below
        // 3, while a "membro" (0) can become "veterano" but has nothing to be demoted to.
        if (dele + 1 < lider)
            r.push_back(
                {frase("Promover a %s", nome_do_cargo(g, CARGOS[dele + 1])), mudar(CARGOS[dele + 1])});
        if (dele > 0)
            r.push_back(
                {frase("Rebaixar a %s", nome_do_cargo(g, CARGOS[dele - 1])), mudar(CARGOS[dele - 1])});
        // Handing over the lead is the same request with "lider", but only the leader sees it, and
        // it is confirmed first because it costs him his own rank.
        if (meu == lider)
            r.push_back({"👑 Passar a liderança", [&janelas, passa = mudar("lider")] {
                             janelas.hud.confirmar("Passar a liderança da guilda? Você vira oficial.", passa);
                         }});
    }
    if (meu == lider) {
        // The label tells how things stand now, and the press asks for the opposite. The message
        // goes by `pode` in the answer, not by what was asked.
        const bool retira = JS::v(m["bauRetirar"]);
        r.push_back({retira ? "✔ Retira do baú" : "Deixar retirar do baú",
                     [&janelas, dados = dic({{"persId", id}, {"pode", !retira}})] {
                         pedir_na_guilda(
                             janelas, "guilda:bauPermissao", dados, [](const Valor& r) -> std::string {
                                 return JS::v(r["pode"]) ? "Agora essa pessoa pode retirar do baú da guilda."
                                                         : "Essa pessoa não retira mais do baú da guilda.";
                             });
                     }});
    }
    // Strictly above: an "oficial" can expel a "veterano" (2 > 1) but not another "oficial" (2 > 2
    // fails).
    if (JS::v(pode["expulsar"]) && meu > dele)
        r.push_back({"Expulsar", [&janelas, dados = dic({{"persId", id}})] {
                         pedir_na_guilda(janelas, "guilda:expulsar", dados);
                     }});
    return r;
}

using Pontos = std::unordered_map<int64_t, double>;
// Points of the week by `persId`, gathered once per build so that each row looks its member up
// instead of searching the whole list.
Pontos da_semana(const Valor& g) {
    Pontos r;
    for (const Valor& c : g["evo"]["contrib"].elementos()) r[c["persId"].inteiro()] = c["semana"].real();
    return r;
}

void um_membro(JanelasHud& janelas, Coluna& corpo, const Valor& g, const Valor& m, const Pontos& pontos) {
    // A member without an entry gets no text about the week at all, which differs from an entry
    // with 0 points.
    const auto dele = pontos.find(m["persId"].inteiro());
    const std::string semana =
        dele == pontos.end() ? "" : frase(" · %s %{ponto|pontos} na semana", fmt(dele->second));
    auto& f = pessoa(corpo, m, m["nome"].texto(),
                     frase("%s · Nv %s%s", nome_do_cargo(g, m["cargo"]), m["nivel"], semana));
    auto& linha = f.valor.criar<Linha>(6, Alinhar::Centro);
    if (JS::v(m["bauRetirar"]) && m["cargo"].vista() != "lider") rot(linha, "baú ✔", 12, BOM);
    // The player's own id is "p" followed by his `persId`. His own row ends here, without a menu.
    if ("p" + std::to_string(m["persId"].inteiro()) == janelas.hud.jogo.jid) return;
    auto itens = atos(janelas, g, m);
    if (itens.empty()) return;
    auto& b = botao_de_linha(linha, "Menu", "", {});
    // Name, rank and entries are copied, since they come from this build's locals. The button
    // itself is taken by reference, for its corner is where the menu opens.
    b.apertou.ligar([&janelas, &b, nome = m["nome"].texto(), cargo = nome_do_cargo(g, m["cargo"]), itens] {
        janelas.hud.popups->menu(canto_de(b), nome, cargo, itens);
    });
}

// Ends the membership on this side too: once the message is out, the social HUD's guild is
// emptied, and the counter goes back to the founding form. `dito` is kept as a bare pointer until
// the answer comes, so pass only string literals.
void acabar(JanelasHud& janelas, const char* tipo, const char* dito) {
    pedir_na_guilda(
        janelas, tipo, dic(), [dito](const Valor&) { return std::string(dito); },
        [&janelas] { janelas.hud.social->por_guilda({}); });
}

// A large guild is a long list, with the chest below it: each is one press away from the other.
void caminho(JanelasHud& janelas, const std::string& nome, const Coluna& ate) {
    botao(*janelas.aberta("shop")->pe, nome, [&ate] {
        // The position is worked out at the press, when the rows have their places, and turned
        // into the list's own coordinates. Without a scrolling list around the target, the press
        // does nothing.
        if (auto* lista = ate.acima<Rolagem>()) lista->rolar({0, lista->para_local(ate.posicao_global()).y});
    });
}

void despedida(JanelasHud& janelas, const Valor& g) {
    auto& pe = *janelas.aberta("shop")->pe;
    // The growing gap pushes the button of farewell to the far end of the foot, away from the jump
    // buttons. For that, `despedida` has to be called after them.
    pe.criar<Espaco>().crescer();
    if (g["meuCargo"].vista() != "lider") {
        botao(
            pe, "Sair da guilda",
            [&janelas] {
                janelas.hud.confirmar("Sair da guilda?",
                                      [&janelas] { acabar(janelas, "guilda:sair", "Você saiu da guilda."); });
            },
            Tom::Perigo);
        return;
    }
    // Two questions, the second asked only after a yes to the first and naming the guild. The name
    // is copied so that it is still there when the second one opens.
    botao(
        pe, "Desfazer a guilda",
        [&janelas, nome = g["nome"].texto()] {
            janelas.hud.confirmar(
                "DESFAZER A GUILDA? A fazenda da guilda e tudo que tem nela somem, e todos saem da guilda. O "
                "pergaminho da fazenda volta para você e os itens dos baús voltam para quem os guardou. Isso "
                "não tem volta.",
                [&janelas, nome] {
                    janelas.hud.confirmar(
                        frase("Confirmar: desfazer a guilda %s para sempre?", nome),
                        [&janelas] { acabar(janelas, "guilda:desfazer", "A guilda foi desfeita."); });
                });
        },
        Tom::Perigo)
        .por_dica("Só o líder: acaba com a guilda, a fazenda e os baús");
}

}  // namespace

void membros_da_guilda(JanelasHud& janelas, Coluna& corpo, const Valor& g) {
    if (JS::v(g["permissoes"]["convidar"]))
        formulario(
            corpo, "convidado", "Nome do jogador (online)", "Convidar para a guilda", NOME_MAX,
            [&janelas](const std::string& nome) {
                pedir_na_guilda(
                    janelas, "guilda:convidar", dic({{"nome", nome}}),
                    [nome](const Valor&) { return frase("Convite para a guilda enviado para %s.", nome); },
                    [&janelas] { esvaziar(janelas.hud, "shop", "convidado"); });
            });
    const Pontos pontos = da_semana(g);
    const Valor& todos = g["membros"];
    // Refers to the windows' state, so the press on the button below still counts in the build it
    // sets off.
    bool& inteira = janelas.estado<ListaInteira>().sim;
    // With 85 members, 70 rows are drawn and the button offers the other 15; with 70 or fewer
    // there is no button.
    const size_t quantos = inteira ? todos.tamanho() : std::min(todos.tamanho(), DE_UMA_VEZ);
    for (size_t i = 0; i < quantos; ++i) um_membro(janelas, corpo, g, todos[i], pontos);
    if (quantos < todos.tamanho())
        botao(corpo, frase("Mostrar os outros %s", Valor(todos.tamanho() - quantos)), [&janelas, &inteira] {
            inteira = true;
            janelas.render("shop");
        });
    // The chest gets a column of its own so that the jump button has something to scroll to.
    auto& bau = corpo.criar<Coluna>(8);
    bau_da_guilda(janelas, bau, false);
    caminho(janelas, "Ver o baú", bau);
    // `corpo` holds the whole tab, so this jump leads back to its beginning.
    if (todos.tamanho() > CURTA) caminho(janelas, "Ver os membros", corpo);
    despedida(janelas, g);
}
