/*
 * Draws the party frame's parts: a card for each other member and the line that names the loot
 * mode. A card is built once for a person and then filled by `mostrar` from the party's news.
 * Between those, `ao_lado` overwrites its bars with what is seen of a player nearby, using the
 * full life that `mostrar` kept.
 */
#include "cliente/jogo/social/quadro_do_grupo.h"

#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr double LARGURA = 176, ROSTO = 36, ALTO_VIDA = 15, ALTO_MANA = 7;

// Only the border's colour tells a chosen card from the rest; width and margins are equal, so
// choosing one does not shift its contents.
EstiloDeBotao::Ref moldura_de(bool escolhido) {
    return EstiloDeBotao::novo(
        {.normal = {.caixa = {.fundo = FILL, .borda = escolhido ? OURO : METAL_ESCURO, .largura = 2},
                    .degrau = 1,
                    .aro = BORDA,
                    .margem = {6, 5, 8, 6}}});
}

// A value counts as known only if it is finite and its maximum is above zero. Otherwise the text
// is a dash and the bar stands at 0 of 1, never with a maximum of zero.
bool sabe(const Valor& v, const Valor& maximo) { return JS::finito(v) && maximo.real() > 0; }

std::string quanto(const Valor& v, const Valor& maximo) {
    return sabe(v, maximo) ? frase("%s / %s", fmt(v.real()), fmt(maximo.real())) : "–";
}

void encher(BarraV3& barra, const Valor& v, const Valor& maximo, std::string texto = {}) {
    const bool ha = sabe(v, maximo);
    barra.definir(ha ? v.real() : 0, ha ? maximo.real() : 1, std::move(texto));
}

}  // namespace

// The person, his portrait and his jid are fixed here, so a card cannot be handed to another
// member. Name and bars stay empty until `mostrar`.
CartaoDoGrupo::CartaoDoGrupo(Hud& hud, const Valor& membro)
    : Botao("", moldura_de(false)), hud_(hud), id_(membro["persId"].inteiro()) {
    por_minimo({LARGURA, 0});
    auto& linha = criar<Linha>(7);
    rosto_ = &linha.criar<Retrato>(PainelUnidade::icone_da_classe(membro["classe"].vista()), ROSTO);
    auto& c = linha.criar<Coluna>(3, Alinhar::Centro);
    c.crescer();
    nome_ = &rot(c, "", 13, TEXTO, 800);
    nome_->cortar();
    vida_ = &c.criar<BarraV3>(TonsDeBarra::VIDA);
    vida_->por_minimo({0, ALTO_VIDA});
    mana_ = &c.criar<BarraV3>(TonsDeBarra::MANA);
    mana_->por_minimo({0, ALTO_MANA});
    apertou.ligar([this, jid = membro["jid"].texto()] {
        // Without a pvp client a left press does nothing.
        if (hud_.jogo.pvp) hud_.jogo.pvp->membro(jid);
    });
}

void CartaoDoGrupo::mostrar(const Valor& m, bool lider) {
    const bool online = JS::v(m["online"]);
    nome_->por_texto(m["nome"].texto() + (lider ? " ★" : ""));
    // Kept for `ao_lado`, which is given life only as a percentage.
    vida_cheia_ = m["hpMax"];
    encher(*vida_, m["hp"], vida_cheia_, quanto(m["hp"], vida_cheia_));
    encher(*mana_, m["mana"], m["manaMax"]);
    opacidade = online ? 1 : 0.5;
    por_dica(frase("%s · Nível %s%s\nVida %s · Mana %s\nClique para selecionar (cura e buff saem nele)",
                   m["nome"], JS::ou(m["nivel"], "?"), online ? "" : " · offline",
                   quanto(m["hp"], m["hpMax"]), quanto(m["mana"], m["manaMax"])));
}

void CartaoDoGrupo::ao_lado(const Outro& ele) {
    // Life at 50 with a full life of 240 becomes 120. If the full life is not known, `encher`
    // leaves the bar empty.
    const Valor vida = JS::round(ele.vida / 100 * vida_cheia_.real());
    encher(*vida_, vida, vida_cheia_, quanto(vida, vida_cheia_));
    mana_->definir(ele.mana, 100, "");
}

void CartaoDoGrupo::escolher(bool sim) {
    // This is called every frame; leaving early avoids building a new style when nothing has
    // changed.
    if (sim == escolhido_) return;
    escolhido_ = sim;
    por_estilo(moldura_de(sim));
}

void CartaoDoGrupo::encolher(bool sim) {
    rosto_->mostrar(!sim);
    mana_->mostrar(!sim);
}

void CartaoDoGrupo::ao_ponteiro(Evento& e) {
    // Anything but a right click stays with the button, which handles the press that selects.
    if (!e.clicou(Mouse::Direito)) return Botao::ao_ponteiro(e);
    menu_do_grupo(hud_, e.pos, id_);
    e.consumir();
}

LinhaDoSaque::LinhaDoSaque(Hud& hud) : Painel(plaqueta()), hud_(hud) {
    por_minimo({LARGURA, 0});
    auto& linha = criar<Linha>(2, Alinhar::Centro);
    modo_ = &rot(linha, "", 12, TEXTO, 700);
    modo_->crescer();
    mudar_ = &estilo_btn(botao(linha, "⚙", {}), 12, 0, 2);
    mudar_->por_dica("Tipo de saque do grupo");
    mudar_->apertou.ligar([this, &hud] {
        // The menu opens at the button's upper right corner, turned into global coordinates.
        menu_do_saque(hud, mudar_->para_global({mudar_->tamanho().x, 0}));
    });
}

void LinhaDoSaque::mostrar(const Valor& grupo, bool lidera) {
    const TipoDeSaque& t = tipo_de_saque(grupo["loot"].vista());
    modo_->por_texto(frase("%s %s%s", t.icone, em_toque() ? "" : "Saque: ", t.nome));
    modo_->por_dica(std::string(t.desc));
    mudar_->mostrar(lidera);
    // The base's `mostrar` must be named in full, as the one with two arguments hides it. The line
    // gives way while the HUD shows only the fight.
    Painel::mostrar(!hud_.cantos->so_a_luta());
}
