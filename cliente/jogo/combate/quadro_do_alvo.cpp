/*
 * Works out each frame whom the hero faces and writes it into a small panel with a face, a name
 * line and a life bar. ao_quadro gets a fresh Dados from dados_do_alvo, shows or hides the panel
 * by it, and calls escrever only when it differs from escrito_, the last one written. Monsters and
 * players share the same Dados; a filled jid is what marks a player, and the face, the menu button
 * and the life text go by that.
 */
#include "cliente/jogo/combate/quadro_do_alvo.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

using namespace kit;

namespace {

constexpr double LARGURA = 340, ROSTO = 44;
constexpr Cor ELITE = "#ffb42a", FAUNA = "#e8c83a", COMUM = "#c9d2e3";
const TonsDeBarra CACA{"#f6e27a", "#e8c83a", "#a88a1c", "#3a300c"};

// Its border tells from afar whom one faces.
Fundo moldura_de(Cor borda) {
    Fundo f = moldura_hud(8);
    f.caixa.borda = borda;
    f.borda_luz = misturar(borda, BRANCO, 0.4);
    return f;
}

}  // namespace

QuadroDoAlvo::QuadroDoAlvo(Hud& hud) : Painel(moldura_hud(8)), hud_(hud) {
    por_minimo({LARGURA, 0});
    auto& lado_a_lado = criar<Linha>(10);
    rosto_ = &lado_a_lado.criar<Margem>(Quatro());
    rosto_->encaixar(Encaixe::Inicio, Encaixe::Centro);
    auto& coluna = lado_a_lado.criar<Coluna>(6);
    coluna.crescer();
    auto& cima = coluna.criar<Linha>(8);
    nome_ = &texto_rico(cima, Rico(), 14);
    nome_->crescer();
    menu_ = &kit::botao(cima, "⋯ Menu", [this] {
        // escrito_ is read at the press, so this one button serves whichever player is shown by
        // then.
        hud_.social->jogador_menu(escrito_.jid, para_global({0, tamanho().y + 4}));
    });
    menu_->por_dica("Menu do jogador: grupo, troca, ver itens…");
    cruz(cima, [this] {
        hud_.jogo.combate->limpar_alvo();
        hud_.jogo.pvp->limpar();
    }).por_dica("Tirar o alvo");
    barra_ = &coluna.criar<BarraV3>(TonsDeBarra::VIDA);
    caca_ = &coluna.criar<BarraV3>(CACA);
    for (BarraV3* b : {barra_, caca_}) b->por_minimo({0, 16});
    mostrar(false);
}

std::optional<QuadroDoAlvo::Dados> QuadroDoAlvo::dados_do_alvo() const {
    const Jogo& jogo = hud_.jogo;
    if (!jogo.guia || jogo.chefe->lutando() || !dados().obter("game")["selecao"]["quadroAlvo"].logico(true))
        return {};
    // A chosen monster comes before a player. A boss is not taken here, so with one selected the
    // search goes on to the PvP target.
    if (const Alvo m = jogo.monstros->selecionado; m && !m->boss && m->t.eh_dic()) {
        Dados d{.nome = m->t["name"].texto("?"), .jid = {}, .rotulo = {}, .rosto = m->a ? m->a->cid() : ""};
        d.nivel = JS::ou(m->t["level"], 1.0);
        // Rounding also spares rewrites: 119.6 and 119.8 both give 120 and compare equal. The
        // maximum is held at 1 or more, so the bar never gets a scale of zero.
        d.hp = std::max(0.0, JS::round(m->hp)), d.max = std::max(1.0, JS::round(m->max_hp));
        d.elite = m->elite, d.fauna = JS::v(m->t["fauna"]);
        const Valor dif = RegrasCombate::dificuldade(estado().nivel_ref_monstro(), d.nivel);
        if (dif.eh_dic()) d.cor = Cor::de(dif["cor"].vista(), d.cor), d.rotulo = dif["rotulo"].texto();
        return d;
    }
    const auto outro = jogo.outros->jogadores.find(jogo.pvp->alvo);
    if (outro == jogo.outros->jogadores.end()) return {};
    const Valor& ficha = outro->second.ficha;
    Dados d{.nome = JS::ou(ficha["nome"], "…"),
            .jid = outro->first,
            .rotulo = {},
            .rosto = ficha["classe"].texto()};
    d.nivel = JS::ou(ficha["nivel"], 1.0);
    // A player's life is taken as a percentage, so the maximum is fixed at 100 and escrever puts a
    // % behind the number.
    d.hp = std::clamp(JS::round(outro->second.vida), 0.0, 100.0), d.max = 100;
    return d;
}

void QuadroDoAlvo::ao_quadro(double) {
    const auto d = dados_do_alvo();
    mostrar(d.has_value());
    if (d && *d != escrito_) escrever(*d);
    if (!d) escrito_ = {};
}

void QuadroDoAlvo::mostrar_rosto(const Dados& d) {
    rosto_->liberar_filhos();
    if (d.jid.empty())
        rosto_->criar<Retrato>(d.rosto, ROSTO);
    else
        rosto_->criar<Retrato>(PainelUnidade::icone_da_classe(d.rosto), ROSTO);
}

void QuadroDoAlvo::escrever(const Dados& d) {
    // The face is rebuilt only for another figure or player, not for each lost point of life. The
    // comparison needs the old escrito_, so it comes before the assignment.
    if (d.rosto != escrito_.rosto || d.jid != escrito_.jid) mostrar_rosto(d);
    escrito_ = d;
    // Elite goes before fauna here and for the border, so an elite animal reads Elite; which bar
    // it gets depends on fauna alone.
    const char* quem = d.elite         ? " · Elite"
                       : d.fauna       ? " · animal (foge)"
                       : d.jid.empty() ? ""
                                       : " · jogador";
    Rico t = colorido(d.cor, negrito(esc(d.nome)));
    if (!d.rotulo.empty()) t += colorido(d.cor, marcado("  %s", d.rotulo));
    nome_->por_texto((t + colorido(APAGADO, marcado("  Nv %s%s", texto_de_numero(d.nivel), quem))).texto());
    por_fundo(moldura_de(d.elite ? ELITE : d.fauna ? FAUNA : COMUM));
    menu_->mostrar(!d.jid.empty());
    barra_->mostrar(!d.fauna), caca_->mostrar(d.fauna);
    (d.fauna ? caca_ : barra_)
        ->definir(d.hp, d.max, d.jid.empty() ? fmt(d.hp) + " / " + fmt(d.max) : texto_de_numero(d.hp) + "%");
}
