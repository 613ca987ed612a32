// The small panel in which the player says when a potion is drunk by itself.
#include "cliente/base/estado.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/palco/palco.h"

using namespace kit;

namespace {

constexpr const char* ESPECIE = "pocoes";
// `PASSO` is in percentage points, `CONTAR_S` in seconds.
constexpr double PASSO = 5, CONTAR_S = 0.5;

void encher(Hud& hud, Coluna& em);

// Opens the panel, and is called again after each change, so that what it shows comes from the
// stored text.
void montar(Hud& hud) {
    Coluna& em = hud.popups->abrir({.especie = ESPECIE,
                                    .ponto = palco().tamanho() / 2,
                                    .largura = hud.toque ? 490.0 : 410.0,
                                    .no_meio = true});
    encher(hud, em);
}

// `qual` is the index in `Pocoes::regras()`. The buttons keep this index and not `r`, which ends
// with this function.
void bloco(Hud& hud, Coluna& em, size_t qual) {
    const auto todas = Pocoes::regras();
    const Pocoes::Regra& r = todas[qual];
    auto& cartao = cartao_v3(em, r.ligada);
    auto& cabeca = cartao.criar<Linha>(8);
    rot(cabeca, std::string(r.nome), 14, TITULO, 800).crescer();
    botao(
        cabeca, r.ligada ? "Ligada" : "Ativar",
        [&hud, qual] {
            // Read again at the click, so that the saved text starts from the rules as they are
            // now.
            auto regras = Pocoes::regras();
            regras[qual].ligada = !regras[qual].ligada;
            Pocoes::salvar(regras);
            hud.jogo.dizer("Poções automáticas (" + std::string(regras[qual].nome) +
                           "): " + (regras[qual].ligada ? "ligadas" : "desligadas") + ".");
            hud.acoes->refazer();
            montar(hud);
        },
        r.ligada ? Tom::Principal : Tom::Comum);
    rot(cartao,
        r.chave == "hp"     ? "% da vida perdida"
        : r.chave == "mana" ? "% da mana perdida"
                            : "% da vida ou mana perdida",
        12, APAGADO);
    auto& tres = cartao.criar<Fluxo>(12, 10);  // a narrow phone has room for two beside each other
    for (size_t i = 0; i < 3; ++i) {
        auto& coluna = tres.criar<Coluna>(4);
        coluna.crescer();
        // Must be spelled as `pocao` in pocoes.cpp spells it, with the sizes in the same order, or
        // the panel would count another item than the one that is drunk.
        const std::string id = "ITM_POCAO_" + std::string(r.palavra) + "_" + "PMG"[i] + "_v01";
        auto& pocao = slot_item(coluna, dic({{"id", id}, {"qty", 1}}), 44);
        // `id` is copied, since the timer runs after this loop has ended.
        const auto contar = [&pocao, id] {
            const double tem = RegrasItens::contar(estado().character["inventory"], id);
            pocao.canto = fmt(tem);
            pocao.opacidade = tem > 0 ? 1 : 0.45;
        };
        contar();
        pocao.cada(CONTAR_S, contar);  // he may drink while he reads this
        auto& linha = coluna.criar<Linha>(4);
        const auto mudar = [&hud, qual, i](double quanto) {
            auto regras = Pocoes::regras();
            // The buttons stay within 5 and 95, closer than the 1 to 99 that the text allows: at
            // 95 a "+" changes nothing, at 35 a "−" gives 30.
            regras[qual].perdido[i] = std::clamp(regras[qual].perdido[i] + quanto, 5.0, 95.0);
            Pocoes::salvar(regras);
            montar(hud);
        };
        botao(linha, "−", [mudar] { mudar(-PASSO); });
        rot(linha, texto_de_numero(r.perdido[i]) + "%", 13, OURO, 800);
        botao(linha, "+", [mudar] { mudar(PASSO); });
    }
}

void encher(Hud& hud, Coluna& em) {
    rot(em, "⚙ Poções automáticas", 15, TITULO, 800);
    nota(em,
         "A poção é usada sozinha quando você perde a % escolhida. Ex.: perdeu 60% com P 35% · M 55% · G 80% "
         "→ usa a M.");
    // Three is the size of the array from `regras`; the cards follow its order: life, mana, both.
    for (size_t i = 0; i < 3; ++i) bloco(hud, em, i);
}

}  // namespace

void Pocoes::janela(Hud& hud) {
    // Opens only if there was none to close and none has just closed; else the press that shut it
    // would bring it back.
    if (!hud.popups->fechar(ESPECIE) && !hud.popups->fechou_agora(ESPECIE)) montar(hud);
}
