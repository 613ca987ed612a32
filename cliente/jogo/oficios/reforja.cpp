// One line of a piece is drawn anew: choose the line, then press once.
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/com_peca.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_fusao.h"

using namespace kit;

namespace {

struct NaReforja {
    PecaDoHeroi peca;
    size_t linha = 0;
};

// A line bound to a set never changes: qual passes over it, and linha_da_peca shows it but takes
// no press on it.
bool fixa(const Valor& linha) { return JS::v(linha["conj"]); }

// The one that he chose, else the first that may change; as many as there are when none may.
size_t qual(const Valor& linhas, size_t escolhida) {
    // The index outlives a render while the piece under it may be another, so it is checked anew.
    // With lines fixed, free, free a stored 0 becomes 1 and a stored 2 stays 2; with three fixed
    // lines the result is 3.
    if (escolhida < linhas.tamanho() && !fixa(linhas[escolhida])) return escolhida;
    size_t i = 0;
    while (i < linhas.tamanho() && fixa(linhas[i])) ++i;
    return i;
}

// A press writes the index into e and renders the shop again, which rebuilds the marks, the cost
// and the request from it. The handler keeps e by reference, so e has to be the state held by the
// window, not a copy.
void linha_da_peca(JanelasHud& janelas, Coluna& em, NaReforja& e, const Valor& linha, size_t i) {
    const bool presa = fixa(linha);
    const Cor cor = presa ? CIANO : RAR_NOME(linha["t"].vista());
    auto& f = ficha(em, i == e.linha, [&janelas, &e, i] {
        e.linha = i;
        largar_obra(janelas);
        janelas.render("shop");
    });
    f.por_ativo(!presa);
    auto& v = rot(f.figura, partes_da_linha(linha).valor, 17, cor, 900);
    v.por_minimo({64, 0}), v.alinhar(Alinhar::Fim);
    rot(f.texto, nome_do_atributo(linha[linha["k"].vista() == "classe" ? "c" : "k"].vista()), 14, TEXTO, 700)
        .quebrar();
    rot(f.valor, presa ? "conjunto" : linha["t"].texto(), 13, presa ? APAGADO : cor, presa ? 700 : 800);
}

// What it costs, in the foot. Gives what he lacks.
std::string custo_no_pe(JanelasHud& janelas, const Valor& custo) {
    const Valor& ch = estado().character;
    const std::string material = custo["barra"].texto();
    const double quer = custo["qtd"].real(), bronze = custo["bronze"].real(),
                 tem = RegrasItens::contar(ch["inventory"], material);
    // The cost enters the foot before aba_reforjar puts the button there.
    auto& linha = janelas.aberta("shop")->pe->criar<Linha>(10);
    slot_item(linha, dic({{"id", material}, {"qty", 1}}), 36).canto.clear();
    auto& texto = linha.criar<Coluna>(0, Alinhar::Centro);
    rot(texto, frase("%s× %s + %s", quer, RegrasItens::nome(material), Moeda::fmt(bronze)), 13, TEXTO, 800);
    rot(texto, frase("você tem %s", fmt(tem)), 12, tem >= quer ? APAGADO : RUIM, 700);
    // The material is looked at first, so whoever lacks both reads only of the material. An empty
    // answer means that nothing is lacking.
    if (tem < quer) return frase("Falta %s", RegrasItens::nome(material));
    return bronze > RegrasItens::bronze(ch) ? "Falta ouro" : "";
}

std::string de_onde_vem(const Valor& custo) {
    std::string r = "O atributo novo é sorteado e nunca repete um que o item já tem.";
    const double cai = dados().obter("game")["atributosItem"]["reforjar"]["pedra"]["drop"].real();
    // The source is named only when the cost is marked as a stone and monsters have a chance above
    // zero to drop it.
    if (JS::v(custo["pedra"]) && cai > 0)
        r += frase(" A %s cai de qualquer monstro (%s por monstro).",
                   RegrasItens::nome(custo["barra"].vista()), fmt_pct(cai));
    return r;
}

}  // namespace

void aba_reforjar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaReforja>();
    comecar_com(e.peca, [](const Valor& it) { return !it["meta"]["attrs"].vazio(); });
    const auto b = com_peca(janelas, corpo, e.peca, veste, "Nenhum equipamento para reforjar.");
    if (b.peca.ref.empty()) return;
    const std::string id = b.peca.it["id"].texto();
    rot(b.dizeres, sobre_a_peca(b.peca), 13, APAGADO, 700);
    rot(b.dizeres, valores_do_item(id), 14, CIANO, 800).quebrar();
    // Remembers whether the result of the last work was told; the note on where the material comes
    // from is then left out.
    const bool dito = dizer_obra(b.dizeres, janelas);

    const Valor quantas = dados().obter("game")["atributosItem"]["porRaridade"];
    if (!JS::v(quantas[RegrasFusao::raridade(b.peca.it)]))
        return void(nota(b.tudo, "Peças comuns não têm atributos para trocar: só de Incomum para cima."));
    const Valor linhas = b.peca.it["meta"]["attrs"], pedido = dic({{"ref", b.peca.ref}});
    // Until somebody has revealed the attributes they are no list. The foot then offers to reveal
    // them, with a request that carries only the ref, and nothing below runs.
    if (!linhas.eh_lista()) {
        nota(b.tudo, "Ninguém olhou esta peça de perto ainda.");
        return fazer_no_pe(janelas, "Ver atributos", "",
                           [&janelas, pedido] { pedir_no_balcao(janelas, "npc:revelar", pedido); });
    }
    // Must come before the rows, which compare their place with e.linha to mark the chosen one.
    e.linha = qual(linhas, e.linha);
    for (size_t i = 0; i < linhas.tamanho(); ++i) linha_da_peca(janelas, b.tudo, e, linhas[i], i);
    // qual gave the length of the list, so no line may change. The rows stay on view, but there is
    // neither cost nor button.
    if (e.linha >= linhas.tamanho())
        return void(nota(b.tudo, "Este item não tem atributo que se possa trocar."));
    const Valor custo = RegrasItens::reforjar_custo(id);
    if (!dito) nota(b.tudo, de_onde_vem(custo));
    pedido.por("idx", e.linha);
    std::string falta = custo_no_pe(janelas, custo);
    // A reason why the piece may not be touched takes the place of a missing material or missing
    // gold; the cost stays on view.
    if (const std::string nao = intocavel(b.peca.it); !nao.empty()) falta = nao;
    fazer_no_pe(janelas, "Reforjar", falta, [&janelas, pedido] {
        trabalhar(janelas, "npc:reforjar", pedido, [](const Valor& r) {
            return Obra{
                frase("Reforjou: %s → %s.", linha_de_atributo(r["antes"]), linha_de_atributo(r["nova"]))};
        });
    });
}
