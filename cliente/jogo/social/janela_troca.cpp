// "Troca": two players lay open what they give. Above stand both sides, edged in green once they agree; below
// them the bag to choose from. Both sides show only what the server sent: so both players see the same. The bag marks
// what he has asked for.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

constexpr double SLOT_PX = 48, NA_BOLSA_PX = 46, LADO_MIN = 300;
constexpr double OURO_MAX = 2e9;

// What he gives.
struct Oferta {
    // Lines with the slot of the bag and the quantity. Those that come from the server carry the
    // id and the meta as well.
    Valor itens;
    double bronze = 0;
};
// The last one that he has asked for, while an answer is still on its way.
struct Pedida {
    Oferta oferta;
    // A count and not a flag, because several offers may be on their way. After two quick taps it
    // is 2; the first answer makes it 1, and the latest offer still holds until the second has
    // come.
    int a_caminho = 0;
};

// The offer that the next change starts from. While an answer is awaited it is the one last asked
// for, otherwise the server's. If he taps one item and then another before the answer, the second
// offer thus contains both; built on the server's list it would lose the first.
Oferta minha(JanelasHud& janelas) {
    const auto& p = janelas.estado<Pedida>();
    const Valor& eu = janelas.hud.social->troca()["eu"];
    return p.a_caminho > 0 ? p.oferta : Oferta{eu["itens"], eu["bronze"].real()};
}

// The whole offer, each time: there is nothing to add to or to take from on the server.
void oferecer(JanelasHud& janelas, const Valor& itens, double bronze) {
    auto& p = janelas.estado<Pedida>();
    // Noted before the request is sent, so that the redraw at the end already marks the bag by the
    // new offer.
    p.oferta = {itens, bronze}, ++p.a_caminho;
    janelas.pedir("troca", "troca:oferta", dic({{"itens", itens}, {"bronze", bronze}}),
                  [&janelas, &p](const Valor& r) {
                      // Counted down on a refusal too. Once none is awaited, minha goes back to
                      // what the server holds, and a refused offer is forgotten.
                      --p.a_caminho;
                      if (r["erro"].eh_texto()) janelas.hud.jogo.negar(r["erro"].texto());
                  },
                  {.dono = true, .calado = true});
    janelas.render("troca");
}

// Builds a new list and leaves the given one as it was. Only slot and quantity are copied, which
// drops the id and meta of the server's lines from what is sent back.
Valor sem(const Valor& itens, int64_t slot) {
    const Valor r = lista();
    for (const Valor& l : itens.elementos())
        if (l["slot"].inteiro() != slot) r.juntar(dic({{"slot", l["slot"]}, {"qtd", l["qtd"]}}));
    return r;
}

// A result of 0 means that the slot is not in the offer; the bag relies on this to tell putting in
// from taking back.
double oferecido(const Valor& itens, int64_t slot) {
    for (const Valor& l : itens.elementos())
        if (l["slot"].inteiro() == slot) return l["qtd"].real();
    return 0;
}

void cabeca(Hud& hud, No& em, const Valor& lado, bool eu) {
    auto& linha = em.criar<Linha>(8, Alinhar::Centro);
    const auto ele = hud.jogo.outros->jogadores.find("p" + std::to_string(lado["persId"].inteiro()));
    // His own class comes from his character. The other's is looked up among the players in view,
    // and if he is not there the class stays null.
    const Valor& classe = eu                                        ? estado().character["classId"]
                          : ele != hud.jogo.outros->jogadores.end() ? ele->second.ficha["classe"]
                                                                    : Valor();
    linha.criar<Retrato>(PainelUnidade::icone_da_classe(classe.vista()), 36);
    auto& c = linha.criar<Coluna>(0);
    c.crescer();
    rot(c, eu ? "Você oferece" : frase("%s oferece", lado["nome"]), 15, TEXTO, 800).cortar();
    const bool ok = JS::v(lado["ok"]);
    rot(c, ok ? "✔ confirmou" : "ainda não confirmou", 12, ok ? BOM : APAGADO, 700);
}

// Draws max slots, filled or not, from the server's side of the trade. His own side alone can be
// changed: a tap on an item takes it out, and the field below sets the money.
void um_lado(JanelasHud& janelas, No& em, const Valor& lado, size_t max, bool eu) {
    auto& c = cartao_v3(em, JS::v(lado["ok"]));
    cabeca(janelas.hud, c, lado, eu);
    const Valor& itens = lado["itens"];
    auto& grade = c.criar<Fluxo>(4);
    for (size_t i = 0; i < max; ++i) {
        const Valor l = itens[i],
                    it = l.nulo() ? Valor() : dic({{"id", l["id"]}, {"qty", l["qtd"]}, {"meta", l["meta"]}});
        // Covers the other's slots and the empty ones of both sides, none of which can be tapped
        // to take something out.
        if (!eu || l.nulo()) {
            l.nulo() ? slot_item(grade, it, SLOT_PX) : slot_com_cartao(grade, janelas, it, SLOT_PX);
            continue;
        }
        slot_item(grade, it, SLOT_PX, [&janelas, slot = l["slot"].inteiro()] {
            // The offer is read at the tap and not when the slot was drawn, so a change made in
            // between is kept.
            const Oferta o = minha(janelas);
            oferecer(janelas, sem(o.itens, slot), o.bronze);
        });
    }
    auto& linha = c.criar<Linha>(8, Alinhar::Centro);
    dinheiro(linha, lado["bronze"].real(), 15).crescer();
    if (!eu) return;
    auto& campo = campo_num(linha, "ouro", lado["bronze"].real(), 0, OURO_MAX);
    campo.por_minimo({96, 0});
    const auto por = [&janelas, &campo] {
        // No slot is numbered -1, so sem removes nothing here and merely copies the lines in the
        // form to be sent. A negative amount of money becomes 0.
        oferecer(janelas, sem(minha(janelas).itens, -1), std::max(0.0, numero(campo)));
    };
    campo.enviou.ligar([por](const std::string&) { por(); });
    botao(linha, "Pôr", por);
}

// A tap on a thing offers it, and a second tap takes it back. The marks come from minha, so they
// follow what he has asked for even before the server answers.
void mochila(JanelasHud& janelas, Coluna& corpo, size_t max) {
    auto& linha = corpo.criar<Linha>(8, Alinhar::Centro);
    h4(linha, "Sua mochila — toque para oferecer").crescer();
    auto& qtd = campo_win(linha, "qtd");
    qtd.nome = "qtd";
    qtd.por_maximo(5);
    qtd.por_minimo({64, 0});
    qtd.por_dica("Quantidade (vazio = tudo)");
    grade_de_itens(
        corpo, janelas,
        {.quantos = [itens = minha(janelas).itens](int slot) { return oferecido(itens, slot); },
         .apertou =
             [&janelas, &qtd, max](int slot) {
                 const auto [itens, bronze] = minha(janelas);
                 // Comes before the test of the limit, so that with a full offer he can still take
                 // things back.
                 if (oferecido(itens, slot) > 0) return oferecer(janelas, sem(itens, slot), bronze);
                 if (itens.tamanho() >= max)
                     return janelas.hud.jogo.negar(frase("No máximo %d itens.", Valor(max)));
                 // A quantity below 1 or one that cannot be read means the whole stack, and more
                 // than he has is cut to what is there. With 20 in the slot, "5" gives 5, "2.7"
                 // gives 2, "50" gives 20, and an empty field gives 20.
                 const double tem = RegrasItens::quantos(estado().character["inventory"][slot]),
                              quer = std::floor(JS::num(Valor(qtd.texto())));
                 // A list of its own, so adding the new line does not touch the offer that is
                 // still noted or shown.
                 const Valor todos = sem(itens, slot);
                 todos.juntar(dic({{"slot", slot}, {"qtd", quer >= 1 ? std::min(quer, tem) : tem}}));
                 qtd.por_texto("");  // said for this thing alone
                 oferecer(janelas, todos, bronze);
             },
         .tam = NA_BOLSA_PX});
}

}  // namespace

void win_troca(JanelasHud& janelas, Coluna& corpo) {
    const Valor& t = janelas.hud.social->troca();
    if (t.nulo()) {
        vazio(corpo, "Nenhuma troca aberta.");
        return;
    }
    // The same limit serves both sides' slots and the bag; without trocaItensMax in the rules it
    // is 12.
    const auto max = static_cast<size_t>(JS::ou(janelas.hud.social->regras()["trocaItensMax"], 12.0));
    auto& lados = grade_auto(corpo, LADO_MIN, 20);
    um_lado(janelas, lados, t["eu"], max, true);
    um_lado(janelas, lados, t["outro"], max, false);
    mochila(janelas, corpo, max);

    auto& pe = *janelas.aberta("troca")->pe;
    constexpr const char* COMO =
        "Qualquer mudança na oferta desfaz as confirmações. A troca só acontece quando os dois confirmam — e "
        "o servidor troca tudo de uma vez.";
    // With touch the explanation goes into the body and a spacer fills the foot; otherwise it
    // stands beside the buttons.
    if (janelas.hud.toque)
        nota(corpo, COMO), pe.criar<Espaco>().crescer();
    else
        nota(pe, COMO).crescer();
    botao(
        pe, "Cancelar", [&janelas] { janelas.pedir("troca", "troca:cancelar"); }, Tom::Perigo);
    const bool ok = JS::v(t["eu"]["ok"]);
    // Once he has agreed, the button says that he waits and is switched off, until a redraw finds
    // his ok gone.
    botao(
        pe, ok ? "Esperando…" : "CONFIRMAR",
        [&janelas, ver = t["ver"]] {
            // Sends the ver that was there when the window was drawn, not the one at the click.
            // The server is thus told which state of the trade he had before him when he agreed.
            janelas.pedir("troca", "troca:confirmar", dic({{"ver", ver}}), {}, {.dono = true});
        },
        Tom::Principal)
        .por_ativo(!ok);
}
