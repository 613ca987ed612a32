// The healer and the priest.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"

using namespace kit;

// AbaNpc is a function type, so these two lines declare functions. A definition below with other
// parameters would be a separate overload and leave the declared one without a body.
AbaNpc aba_curar;
AbaNpc aba_bencao;

namespace {

// Only the text is rounded; the bar is given the exact value.
void medida(Coluna& em, const char* nome, TonsDeBarra tons, double tem, const Valor& cheia) {
    rot(em, nome, 13, APAGADO);
    auto& b = em.criar<BarraV3>(tons);
    b.por_minimo({0, 26});
    b.definir(tem, cheia.real(), frase("%s / %s", JS::round(tem), cheia));
}

// Blessings that have run out may still be in the list, so the end time is compared with now. If
// several match, the last one wins; without one the result is null, which the callers test.
Valor bencao_ativa() {
    Valor ativa;
    for (const Valor& b : estado().character["buffsServidor"].elementos())
        if (JS::v(b["bencao"]) && b["until"].real() > JS::agora()) ativa = b;
    return ativa;
}

// Rounded up, so a blessing still running never reads as 0 minutes: 61 seconds left show as 2.
double faltam_min(const Valor& buff) { return std::ceil((buff["until"].real() - JS::agora()) / MINUTO_MS); }

// The blessing's effect is read from the description of its scroll, up to the first " por ", so
// the scroll's own duration is left out. A text such as "+5 de força por 10 min" would give "+5 de
// força"; one without " por " stays whole, as find then returns npos.
std::string diz(const std::string& qual) {
    std::string maiusculo = qual;
    std::ranges::transform(maiusculo, maiusculo.begin(), [](unsigned char c) { return std::toupper(c); });
    const std::string item = RegrasItens::def("ITM_PERGAMINHO_" + maiusculo + "_v01")["desc"].texto();
    return item.substr(0, item.find(" por "));
}

// Lives in the window's state, so the choice outlasts the render that each press causes.
struct NoAltar {
    std::string escolhida;
};

}  // namespace

void aba_curar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    const Valor st = estado().stats(), &ch = estado().character;
    // Life and mana missing are added up into one number, which sets the price: 40 of 100 life and
    // 20 of 50 mana give 60 + 30 = 90.
    const double hp = ch["hp"].real(), mana = ch["mana"].real(),
                 falta = st["maxHp"].real() - hp + st["maxMana"].real() - mana;
    auto& barras = corpo.criar<Coluna>(6);
    medida(barras, "Vida", TonsDeBarra::VIDA, hp, st["maxHp"]);
    medida(barras, "Mana", TonsDeBarra::MANA, mana, st["maxMana"]);
    espaco(corpo, 4);
    nota(corpo, "O Curandeiro restaura toda a vida e mana por uma taxa proporcional ao quanto falta.");
    if (falta <= 0) {
        rot(*janelas.aberta("shop")->pe, "Você já está com vida e mana cheias.", 13, BOM)
            .encaixar(Encaixe::Preenche, Encaixe::Centro);
        // Leaves before the button is made, so nothing can be paid for when nothing is missing.
        return;
    }
    fazer_no_pe(janelas, frase("Curar completamente (%s)", Moeda::fmt(RegrasBalcao::preco_cura(falta))), "",
                [&janelas] {
                    gastar_no_balcao(janelas, "npc:pagar", dic({{"servico", "curar"}}),
                                     [&janelas](const Valor& r) {
                                         Jogo& jogo = janelas.hud.jogo;
                                         // The new values are handed on only when the answer
                                         // carries them; the message comes either way.
                                         if (r["hp"].eh_numero())
                                             jogo.vida->do_servidor(r["hp"].real(), r["mana"].real());
                                         jogo.dizer("Curado pelo Curandeiro.");
                                     });
                });
}

void aba_bencao(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    const Valor regra = dados().obter("game")["bencaoPadre"],
                todas = dados().obter("game")["pergaminhosBuff"],
                figuras = dados().obter("game")["buffsTalento"], ativa = bencao_ativa();
    auto& e = janelas.estado<NoAltar>();
    // The same sentence either invites a choice or names the running blessing with its minutes
    // left.
    const std::string agora = ativa.nulo() ? "escolha a que mais combina com o que vai fazer."
                                           : frase("você está com a %s (%{falta|faltam} %s min).",
                                                   ativa["nome"], faltam_min(ativa));
    texto_rico(corpo,
               marcado("O padre abençoa você por %s. Só uma bênção por vez: %s",
                       duracao::de_regra(JS::ou(regra["duracaoMin"], 60.0) * MINUTO_MS), agora),
               13, APAGADO);
    auto& grade = grade_auto(corpo, 300);
    for (const auto& [id, preco] : regra["precos"].itens()) {
        const std::string qual(id);
        // A price without a matching scroll entry is passed over, as the card would have nothing
        // to stand on.
        if (!todas[qual].eh_dic()) continue;
        const bool esta = ativa["perg"].vista() == qual;
        // While a blessing runs, its card is the marked one and the player's choice is not shown;
        // otherwise the chosen card is.
        auto& f = ficha(grade, ativa.nulo() ? qual == e.escolhida : esta, [&janelas, &e, qual] {
            e.escolhida = qual;
            // The foot's button was built with the old choice, so the window is drawn again to
            // give it the new name and price.
            janelas.render("shop");
        });
        f.figura.criar<Figura>(tex(figuras["perg_" + qual]["icone"]), Vec2(40, 40));
        rot(f.texto, RegrasBalcao::nome_da_bencao(qual), 15, TEXTO, 800).quebrar();
        rot(f.texto, diz(qual), 13, BOM, 700).quebrar();
        rot(f.texto, regra["textos"][qual].texto(), 12, APAGADO, 600).quebrar();
        if (esta)
            rot(f.valor, frase("ativa (%s min)", faltam_min(ativa)), 12, CIANO);
        else
            dinheiro(f.valor, preco.real(), 15);
    }
    // Copied out of the state: the button and the answer then speak of the same blessing even if
    // another card is pressed in between.
    const std::string qual = e.escolhida;
    const Valor preco = regra["precos"][qual];
    // The running blessing is named as the obstacle before the missing choice, since choosing
    // would not help then. An empty text leaves the button free.
    fazer_no_pe(
        janelas, preco.nulo() ? "Receber a bênção" : frase("Receber a bênção (%s)", Moeda::fmt(preco)),
        !ativa.nulo()  ? "Só uma bênção por vez"
        : preco.nulo() ? "Escolha uma bênção"
                       : "",
        [&janelas, qual] {
            gastar_no_balcao(janelas, "npc:bencao", dic({{"perg", qual}}), [&janelas, qual](const Valor& r) {
                // The answer counts in seconds, the sentence in minutes: 3600 become 60.
                janelas.hud.jogo.dizer(frase("O padre abençoou você: %s por %s min.", diz(qual),
                                             JS::round(r["segundos"].real() / 60)));
            });
        });
}
