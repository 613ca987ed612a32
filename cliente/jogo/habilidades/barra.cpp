/*
 * Builds the action bar and keeps it current. The places are made on the first frame after the
 * game's guide exists; from then on a tick every tenth of a second writes the cooldowns into one
 * map, and refills the places only when a JSON signature of what they show has changed. A place
 * holds the name of its cooldown, not the time, so each frame looks it up and draws what is left.
 * A press runs whatever action the place holds at that moment, which lets skills, vehicle actions
 * and the cargo share the same slots without wiring them again.
 */
#include "cliente/jogo/habilidades/barra.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/itens/usar.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/teleporte/tele_universal.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/palco/transicao.h"

using namespace kit;

namespace {

constexpr double TIQUE_S = 0.1;
constexpr double ATAQUE = 62, SKILL = 54, PEQUENO = 36;
constexpr Cor SEM_MANA(0.5, 0.62, 1.05), TRANCADA(0.45, 0.45, 0.55), VAZIA(1, 1, 1, 0.35),
    CARREGA(1.5, 1.3, 0.7);
// The index is shared: 0 is life and 1 is mana here, in POCAO, in NOME_DA_POCAO and in pocoes_.
// The words also serve as keys of atalhoPot and as the end of the cooldown names "pot:hp" and
// "pot:mana".
constexpr const char* TIPOS[] = {"hp", "mana"};
constexpr const char* POCAO[] = {"ITM_POCAO_VIDA_P_v01", "ITM_POCAO_MANA_P_v01"};
constexpr const char* NOME_DA_POCAO[] = {"Poção de vida", "Poção de mana"};

// Around the right thumb, the attack largest; what one seldom needs stands beside it in two columns. Nothing
// rises higher than the region panel lets it on a phone that lies.
constexpr double ATAQUE_DEDO = 100, SKILL_DEDO = 66, ULTIMATE_DEDO = 62, BOLA_DEDO = 60;
// Read by skill number in montar_toque, so it needs at least SKILLS entries; a longer bar needs
// more places here.
constexpr Vec2 NO_ARCO[] = {{93, 245}, {100, 176}, {139, 118}, {203, 89}, {272, 96}};
// Column and row are chosen apart: the first potion is column 0, row 0, thus {25, 248}; the second
// food is column 1, row 1, thus {-41, 182}.
constexpr double BOLAS_X[] = {25, -41}, BOLAS_Y[] = {248, 182, 116};

constexpr std::string_view COMIDA = "ITM_COMIDA_SOPA_DE_VIZINHO_v01";  // in an empty place, dimmed

Valor game(const char* k) { return dados().obter("game")[k]; }

// Of all stacks for which `serve` holds; one without a number counts as one.
double quantos(const std::function<bool(const Valor& def, const Valor& it)>& serve) {
    double n = 0;
    // Empty places of the bag are null and are skipped before `serve` is asked, so a predicate may
    // read the item without checking it.
    for (const Valor& it : estado().character["inventory"].elementos())
        if (!it.nulo() && serve(RegrasItens::def(it["id"].vista()), it)) n += RegrasItens::quantos(it);
    return n;
}
double tem(const Valor& id) {
    return quantos([&](const Valor&, const Valor& it) { return it["id"] == id; });
}
double aceleracoes() {
    return tem(JS::ou(game("veiculoBarra")["aceleracao"]["item"], Valor("ITM_POCAO_ACELERACAO_v01")));
}
// Sums every kind of potion that serves for this type, so the number on the bubble can be larger
// than the stack of the one whose picture it shows.
double pocoes_de(const char* tipo) {
    double n = 0;
    for (const std::string& id : Pocoes::para(tipo)) n += tem(id);
    return n;
}

// A word in gold on the lower edge of a place.
class Faixa : public Visual {
  public:
    Faixa(const SlotV3& em, std::string palavra) : em_(em), palavra_(std::move(palavra)) {}
    void desenhar(Pintor& p) override {
        escrever(p, palavra_, caixa(),
                 {.fonte = Fontes::texto(900),
                  .tamanho = 9,
                  .cor = OURO,
                  .contorno = BORDA,
                  .contorno_largura = 1.5});
    }
    std::optional<Ret> moldura() const override { return caixa(); }

  private:
    // It begins 9 above the lower edge and is 11 high, so it hangs 2 over it: in a place of 62 it
    // runs from 53 to 64.
    Ret caixa() const { return {0, em_.tamanho().y - 9, em_.tamanho().x, 11}; }
    // Only a reference, which holds because the band is made as a child of the very slot it
    // measures.
    const SlotV3& em_;
    std::string palavra_;
};

}  // namespace

BarraDeAcoes::BarraDeAcoes(Hud& hud) : hud_(hud) {
    nome = "Acoes";
    cobrir();
}

// --- its places ---

BarraDeAcoes::Lugar BarraDeAcoes::novo(No& em, double lado, std::string tecla) {
    // The slot is made inside `em`, and the place only points to it. Under touch the key stays
    // empty, so no letter is handed on to be written there.
    Lugar l;
    l.slot = &em.criar<SlotV3>(hud_.toque);
    l.slot->por_minimo({lado, lado});
    l.slot->encaixar(Encaixe::Inicio, Encaixe::Centro);
    if (!hud_.toque) l.tecla = std::move(tecla);
    return l;
}

// Skills are large; what one drinks, eats and seldom needs stands beside them in two rows.
void BarraDeAcoes::montar_teclado() {
    auto& painel = criar<Painel>(moldura_hud({8, 6}));
    painel.cobrir();
    // Kept so that caber can measure it. Under touch it stays null, and that is what switches
    // caber off.
    quadro_ = &painel;
    auto& linha = painel.criar<Linha>(6);
    ataque_ = novo(linha, ATAQUE, "Esp");
    for (size_t i = 0; i < SKILLS; ++i) skills_[i] = novo(linha, SKILL, std::to_string(i + 1));
    ultimate_ = novo(linha, ATAQUE, JS::ou(RegrasTerceira::cfg()["tecla"], "U"));
    // Three to a row, filled in the order of the calls below: Q, R, T above, then E, G and the
    // automatic potions. Moving a call moves the place on the screen.
    auto& pequenos = linha.criar<Margem>(Quatro(6, 0, 0, 0)).criar<Grade>(3, 4);
    const Valor teclas = game("atalhoComida")["teclas"];
    const auto comida = [&](size_t i) { return novo(pequenos, PEQUENO, JS::ou(teclas[i], i ? "G" : "R")); };
    pocoes_[0] = novo(pequenos, PEQUENO, "Q");
    comidas_[0] = comida(0);
    teleporte_ = novo(pequenos, PEQUENO, JS::ou(game("teleporteUniversal")["tecla"], "T"));
    pocoes_[1] = novo(pequenos, PEQUENO, "E");
    comidas_[1] = comida(1);
    automaticas_ = novo(pequenos, PEQUENO);
}

void BarraDeAcoes::montar_toque() {
    // Besides placing the slot, this registers it with hud_.trava under its group and with its
    // standard spot. It has to be done for each piece before montar ends with hud_.ajustar().
    const auto por = [this](Lugar& l, const char* grupo, double lado, Vec2 onde) {
        l = novo(*this, lado);
        l.slot->por_lugar({onde, {lado, lado}});
        hud_.trava->peca(grupo, *l.slot, onde);
    };
    const auto bola = [&](Lugar& l, size_t coluna, size_t linha) {
        por(l, "bolas", BOLA_DEDO, {BOLAS_X[coluna], BOLAS_Y[linha]});
    };
    por(ataque_, "acoes", ATAQUE_DEDO, {208, 204});
    for (size_t i = 0; i < SKILLS; ++i) por(skills_[i], "acoes", SKILL_DEDO, NO_ARCO[i]);
    por(ultimate_, "acoes", ULTIMATE_DEDO, {84, 74});
    for (size_t i = 0; i < 2; ++i) bola(pocoes_[i], 0, i), bola(comidas_[i], 1, i);
    bola(teleporte_, 0, 2), bola(automaticas_, 1, 2);
    // A missing setting counts as on. When it is off, and with a keyboard too, correr_ has no slot
    // at all, so nothing outside this method may use it unasked.
    if (!game("player")["corrida"]["ligado"].logico(true)) return;
    por(correr_, "bolas", BOLA_DEDO, {25, 50});
    correr_.slot->icone = tex("assets/ui/UI_ICONE_BOTAS_v01.png");
    correr_.slot->por_dica("Correr (segure)");
    // Running lasts as long as the finger is down, so it needs both press and release and is wired
    // here rather than through `ligar`, which knows one press only. The flag on the player and the
    // lit slot change together.
    const auto segurar = [this](bool sim) { hud_.jogo.jogador->correr_toque = correr_.slot->pronta = sim; };
    correr_.slot->desceu.ligar([segurar] { segurar(true); });
    correr_.slot->subiu.ligar([segurar] { segurar(false); });
}

void BarraDeAcoes::montar() {
    // Both layouts give a slot to every place except correr_, and the rest of this method counts
    // on that. The skills get no action here; the first tick fills them.
    hud_.toque ? montar_toque() : montar_teclado();
    Jogo& jogo = hud_.jogo;
    ataque_.slot->ataque = true;
    ataque_.slot->icone =
        tex(JS::ou(game("combat")["botaoAtaque"]["icone"], "assets/ui/UI_ICONE_ESPADA_v01.png"));
    ataque_.acao = [&jogo] { jogo.combate->atacar_mais_proximo(); };

    const Valor tele = game("teleporteUniversal");
    teleporte_.recarga = "TELE_UNI";
    teleporte_.slot->icone = tex(tele["icone"]);
    teleporte_.acao = [&jogo] { jogo.tele->usar(); };
    automaticas_.slot->icone = tex("assets/ui/UI_ICONE_CONFIG_v01.png");
    automaticas_.acao = [this] { Pocoes::janela(hud_); };
    for (size_t i = 0; i < 2; ++i) {
        // The same names under which tique stores the potions' waiting time; if they differed,
        // contar would find nothing and show the potion as ready.
        pocoes_[i].recarga = std::string("pot:") + TIPOS[i];
        pocoes_[i].acao = [this, i] {
            if (const std::string nao = Pocoes::usar(hud_.jogo, TIPOS[i]); !nao.empty())
                hud_.jogo.negar(frase("Poção: %s.", nao));
        };
        comidas_[i].acao = [this, i] { comer(static_cast<int>(i)); };
        // Out of the bag, onto the bubble.
        const auto coisa = [](const Valor& v) { return v["item"].eh_texto(); };
        pocoes_[i].slot->recebe(
            coisa, [&jogo, i](const Valor& v) { por_na_bolinha(jogo, TIPOS[i], v["item"].texto()); });
        comidas_[i].slot->recebe(coisa,
                                 [&jogo, i](const Valor& v) { por_na_bolinha(jogo, i, v["item"].texto()); });
    }
    ultimate_.slot->ataque = true;
    ultimate_.slot->criar<Faixa>(*ultimate_.slot, "ULTIMATE");
    ultimate_.recarga = "ULT";
    ultimate_.acao = [&jogo] { jogo.ultimates->usar(); };

    // The handler holds a reference to the place, not to a copy, so it sees each new action that
    // encher puts there. This works because the places are members of the bar and do not move.
    const auto ligar = [](Lugar& l) {
        if (!l.slot) return;
        l.slot->ao_descer(true);  // in a fight one does not wait for the finger to lift
        l.slot->apertou.ligar([&l] {
            // The action is copied before it runs: it may lead to a refill that replaces l.acao,
            // and a function must not be destroyed while it is being called. An empty place has no
            // action and the press does nothing.
            if (const auto acao = l.acao) acao();
        });
    };
    for (Lugar* l : {&ataque_, &ultimate_, &teleporte_, &automaticas_}) ligar(*l);
    for (auto* varios : {&pocoes_, &comidas_})
        for (Lugar& l : *varios) ligar(l);
    for (Lugar& l : skills_) ligar(l);
    if (hud_.toque) hud_.ajustar();  // the player may have given them other places
}

// The number inside the token means nothing, only its life counts. While one caller still holds
// it, the next gets the same token, so the bar returns on the first frame after the last holder
// has let go.
std::shared_ptr<void> BarraDeAcoes::esconder() {
    auto mao = escondida_.lock();
    if (!mao) escondida_ = mao = std::make_shared<int>();
    mostrar(false);
    return mao;
}

// --- what lies in them ---

std::string BarraDeAcoes::assinar() const {
    // Whatever changes what encher shows must be in this list, or the bar stays stale until
    // something else changes. Current mana is not in it, since tique tints the skills by it
    // without a refill. The text is never empty, so clearing assinatura_ is enough to force a
    // refill.
    const Valor& ch = estado().character;
    const Valor& comidas = ch["atalhoComida"];
    return escrever_json(
        lista({ch["specId"], ch["barSet"], ch["barSets"], ch["level"], ch["atalhoPot"], pocoes_de("hp"),
               pocoes_de("mana"), comidas, tem(comidas[0]), tem(comidas[1]), Pocoes::ligada(),
               hud_.jogo.veiculos->modo(), ch["vehicleCargo"].tamanho(), aceleracoes(), ch["terceira"]["on"],
               ch["terceira"]["ult"], ch["talents"], hud_.pad->na_mao()}));
}

void BarraDeAcoes::encher() {
    ataque_.slot->por_dica(sem_teclas("Atacar o inimigo mais próximo no alcance (Espaço)"));
    const Valor tele = game("teleporteUniversal");
    teleporte_.slot->por_dica(sem_teclas(
        frase("%s (%s) — carrega %s s parado e leva você ao totem de teleporte que você "
              "salvou (ou ao mais perto, se não salvou nenhum)",
              JS::ou(tele["nome"], "Teleporte"), JS::ou(tele["tecla"], "T"), tele["carregarSeg"].real(5))));
    if (const Valor modo = hud_.jogo.veiculos->modo(); !modo.nulo())
        encher_veiculo(modo);
    else
        for (size_t i = 0; i < SKILLS; ++i) encher_skill(i);
    encher_ultimate();
    encher_pocoes();
    encher_comidas();
    automaticas_.slot->icone_cor = Pocoes::ligada() ? Cor(1.25, 1.05, 0.5) : Cor(0.75, 0.8, 0.95, 0.85);
    automaticas_.slot->por_dica(
        frase("Poções automáticas%s — escolha em que %% da vida/mana perdida cada poção é usada",
              Pocoes::ligada() ? " (ligadas)" : ""));
    // Last, because the steps above show and hide slots, and with them the width of the row
    // changes.
    caber();
}

// A skill place may have held a skill, a vehicle action or the cargo before, so all that one of
// them could leave behind is reset, hiding included. The key and the hint are not touched: whoever
// fills the place sets them.
void BarraDeAcoes::esvaziar(Lugar& l) {
    l.recarga.clear(), l.fixo.clear(), l.acao = {}, l.mana = 0, l.serve = false;
    l.slot->icone = {}, l.slot->icone_cor = BRANCO, l.slot->quantos.clear(), l.slot->opacidade = 1;
    l.slot->mostrar(true);
}

void BarraDeAcoes::encher_skill(size_t i) {
    Lugar& l = skills_[i];
    esvaziar(l);
    HabilidadesCliente& habs = *hud_.jogo.habilidades;
    const Valor sk = habs.skill_da_barra(static_cast<int>(i));
    if (!hud_.toque) l.tecla = std::to_string(i + 1);
    // Set before the checks below, so a press on an empty or locked place still reaches usar.
    l.acao = [&habs, i] { habs.usar(static_cast<int>(i)); };
    if (sk.nulo()) {
        l.slot->opacidade = 0.55;
        return l.slot->por_dica(sem_teclas(frase(
            "Atalho %d vazio: abra Habilidades (K) e arraste uma habilidade para a barra de lá", i + 1)));
    }
    const double nivel = JS::ou(sk["unlockLevel"], 1.0);
    l.serve = HabilidadesCliente::liberada(sk);
    l.mana = habs.custo_mana(sk);
    // The cooldown goes by the skill's id and not by the place, so it follows a skill that is
    // moved to another place.
    l.recarga = sk["id"].texto();
    l.slot->icone = tex(sk["icon"]);
    // contar writes `fixo` while nothing counts down, and tique leaves the colour alone because
    // `serve` is false; so the place stays grey and reads, say, "Nv 30".
    if (!l.serve) l.slot->icone_cor = TRANCADA, l.fixo = frase("Nv %s", nivel);
    l.slot->por_dica(frase("%s — %s. ", sk["name"], sk["type"]) + (!l.serve ? frase("Libera no Lv %s", nivel)
                                                                   : l.mana > 0 ? frase("%s de mana", l.mana)
                                                                                : ""));
}

// The same keys move what carries him.
void BarraDeAcoes::encher_veiculo(const Valor& modo) {
    Jogo& jogo = hud_.jogo;
    const Valor regra = game("veiculoBarra");
    size_t n = 0;
    for (const Valor& nome : modo["lista"].elementos()) {
        const Valor h = regra["habilidades"][nome.vista()];
        // `n` counts filled places and not names, so a name without a rule leaves no gap in the
        // bar. Names beyond the last place are dropped.
        if (h.nulo() || n == SKILLS) continue;
        Lugar& l = skills_[n];
        esvaziar(l);
        const bool ativa = h["tipo"].vista() == "ativa", acelera = nome.vista() == "acelerar";
        const double potes = acelera ? aceleracoes() : 0;
        // With `serve` set and a mana cost of 0 from esvaziar, tique never tints a vehicle action
        // as too dear.
        l.serve = true;
        l.recarga = h["id"].texto();
        l.slot->icone = tex(h["icon"]);
        if (!hud_.toque) l.tecla = ativa ? std::to_string(n + 1) : "★";
        if (!ativa) l.slot->opacidade = 0.85;
        if (acelera) l.slot->quantos = fmt(potes);
        l.slot->por_dica(frase("%s (%s) — %s%s", h["nome"], h["tipo"], h["texto"],
                               acelera ? frase(" (%s na mochila)", fmt(potes)) : ""));
        const std::string qual = nome.texto();
        // These two are told by name before the kind is looked at, so they keep their own effect
        // whether the rule calls them active or not. What is neither of them nor active only
        // explains itself when pressed.
        if (qual == "guardar")
            l.acao = [&jogo] { jogo.veiculos->retirar(); };
        else if (qual == "sair")
            l.acao = [&jogo, barco = JS::v(modo["barco"])] {
                barco ? void(jogo.barco->sair()) : jogo.veiculos->sair();
            };
        else if (ativa)
            l.acao = [&jogo, n] { jogo.veiculos->acao(static_cast<int>(n)); };
        else
            l.acao = [&jogo, h] { jogo.dizer(frase("%s: %s", h["nome"], h["texto"])); };
        ++n;
    }
    const Valor ele = jogo.veiculos->atual();
    // The cargo takes the next free place, and only if one is left, the vehicle is being
    // commanded, it is no boat and it is there at all.
    if (n < SKILLS && modo["modo"].vista() == "comando" && !JS::v(modo["barco"]) && !ele.nulo()) {
        Lugar& l = skills_[n++];
        esvaziar(l);
        const size_t ha = estado().character["vehicleCargo"].tamanho();
        const double cabem = JS::ou(ele["packages"], 0.0);
        l.serve = true;
        // esvaziar leaves the key, so the number of the skill that stood here has to be removed by
        // hand.
        l.tecla.clear();
        l.slot->icone = tex("assets/icones_v3/extras/ICO_HAB_VEIC_CARGA_v01.png");
        l.slot->quantos = frase("%d/%d", ha, cabem);
        l.slot->por_dica(frase("Carga do transporte (%d/%d) — guardar/pegar pacotes e peixes", ha, cabem));
        l.acao = [this] { hud_.abrir_janela.emitir("carga"); };
    }
    // Places left over are hidden, not emptied; esvaziar shows them again once there is something
    // to put in.
    for (; n < SKILLS; ++n) skills_[n].slot->mostrar(false);
}

void BarraDeAcoes::encher_ultimate() {
    const Valor ult = RegrasTerceira::no_espaco(estado().character);
    // On a vehicle the ultimate disappears even when one is equipped.
    const bool ha = !ult.nulo() && hud_.jogo.veiculos->modo().nulo();
    ultimate_.slot->mostrar(ha);
    ultimate_.serve = ha;
    if (!ha) return;
    ultimate_.slot->icone = tex(ult["icon"]);
    ultimate_.slot->por_dica(
        sem_teclas(frase("Ultimate: %s (%s) — para trocar, abra Habilidades (K) → aba Ultimate", ult["name"],
                         JS::ou(RegrasTerceira::cfg()["tecla"], "U"))));
}

void BarraDeAcoes::encher_pocoes() {
    for (size_t i = 0; i < 2; ++i) {
        SlotV3& s = *pocoes_[i].slot;
        const double n = pocoes_de(TIPOS[i]);
        const Valor& posta = estado().character["atalhoPot"][TIPOS[i]];
        // With no potion chosen the standard picture stands in, and it is dimmed only when no
        // potion of the type is left.
        s.icone = tex_item(posta.vista().empty() ? std::string_view(POCAO[i]) : posta.vista());
        s.icone_cor = n > 0 ? BRANCO : VAZIA;
        s.quantos = n > 0 ? fmt(n) : "";
        s.marcar("dq", std::string("pot:") + TIPOS[i]);
        s.por_dica(frase("%s (%s) — usa a menor; escolha uma no inventário", NOME_DA_POCAO[i], fmt(n)));
    }
}

void BarraDeAcoes::encher_comidas() {
    for (size_t i = 0; i < 2; ++i) {
        SlotV3& s = *comidas_[i].slot;
        const Valor& id = estado().character["atalhoComida"][i];
        const double n = id.nulo() ? 0 : tem(id);
        s.icone = tex_item(id.nulo() ? COMIDA : id.vista());
        s.icone_cor = n > 0 ? BRANCO : VAZIA;
        s.quantos = n > 0 ? fmt(n) : "";
        s.por_dica("Comida com bônus — arraste do inventário ou toque no item → Pôr na bolinha");
    }
}

void BarraDeAcoes::comer(int bolinha) {
    const Valor& id = estado().character["atalhoComida"][bolinha];
    if (id.vista().empty()) return hud_.jogo.negar("Comida: a bolinha está vazia.");
    // Counted in the bag at the moment of the press and not read from the slot, whose number can
    // be as old as the last tick.
    if (tem(id) <= 0)
        return hud_.jogo.negar(frase("Comida: acabou %s.", RegrasItens::def(id.vista())["name"]));
    usar_item(*hud_.janelas, id.texto());
}

// With a mouse it is as wide as what it holds, and the HUD puts it in the middle.
void BarraDeAcoes::caber() {
    // The comparison matters: without it each refill would make the HUD lay itself out again, even
    // when the width is the same.
    if (!quadro_ || hud_.barra->minimo_pedido() == quadro_->minimo()) return;
    hud_.barra->por_minimo(quadro_->minimo());
    hud_.ajustar();
}

// --- waiting ---

void BarraDeAcoes::recarga(std::string id, double ms) { esperas_[std::move(id)] = {JS::agora() + ms, ms}; }

void BarraDeAcoes::contar(Lugar& l) {
    SlotV3& s = *l.slot;
    const auto e = esperas_.find(l.recarga);
    const double falta = e == esperas_.end() ? 0 : e->second.fim - JS::agora();
    const bool esperava = s.recarga > 0;
    // A name that is not in the map counts as ready. With 2500 ms left of 8000 the shade covers
    // 0.3125 and the number is 3, as seconds are rounded up and 0 is never shown. The lower bound
    // of 1 keeps a total of zero from dividing.
    s.recarga = falta > 0 ? std::min(1.0, falta / std::max(1.0, e->second.total)) : 0;
    s.espera = falta > 0 ? std::to_string(static_cast<int>(std::ceil(falta / 1000))) : l.fixo;
    // Ready again: one sees it without looking.
    if (esperava && falta <= 0) {
        s.tinta = Cor(2.2, 2.2, 2.0);
        transicao(s).ate(s.tinta, BRANCO, 0.35, curva::quadrado_sai);
    }
}

void BarraDeAcoes::escrever_teclas() {
    const auto escrever = [this](Lugar& l) { l.slot->tecla = hud_.pad->escrita(l.tecla); };
    for (Lugar* l : {&ataque_, &ultimate_, &teleporte_}) escrever(*l);
    for (auto* fileira : {&pocoes_, &comidas_}) std::ranges::for_each(*fileira, escrever);
    std::ranges::for_each(skills_, escrever);
}

void BarraDeAcoes::tique() {
    const Valor& ch = estado().character;
    const double agora = JS::agora();
    // These sources tell only what is left, so the total is the longest wait seen since the last
    // zero: first seen at 10000 ms, later at 4000, it gives 0.4. At zero the entry is cleared, or
    // a shorter wait afterwards would start half empty.
    const auto espera = [&](const char* id, double falta) {
        Espera& e = esperas_[id];
        if (falta <= 0) return void(e = {});
        e = {agora + falta, std::max(falta, e.total)};
    };
    espera("TELE_UNI", ch["teleUniAte"].real() - agora);
    espera("ULT", RegrasTerceira::recarga_restante(ch));
    for (size_t i = 0; i < 2; ++i) {
        const auto servem = Pocoes::para(TIPOS[i]);
        // One potion answers for its whole type: the first that serves. With none there is nothing
        // to wait for.
        espera(pocoes_[i].recarga.c_str(), servem.empty() ? 0 : Pocoes::recarga_de(servem.front()));
    }
    if (std::string nova = assinar(); nova != assinatura_) {
        assinatura_ = std::move(nova);
        encher();
    }
    const double mana = ch["mana"].real();
    // After encher, which resets the colours. Empty and locked places are passed over and keep
    // their own look.
    for (Lugar& l : skills_)
        if (l.serve) l.slot->icone_cor = mana < l.mana ? SEM_MANA : BRANCO;
    escrever_teclas();
}

void BarraDeAcoes::ao_quadro(double dt) {
    if (!hud_.jogo.guia) return;  // the game is still being built
    // The slot of the attack tells whether the bar has been built. Since desde_ starts at 1, the
    // tick below runs in this same frame and fills the new places.
    if (!ataque_.slot) montar();
    mostrar(escondida_.expired());
    if ((desde_ += dt) >= TIQUE_S) desde_ = 0, tique();
    for (auto* l : {&teleporte_, &ultimate_}) contar(*l);
    for (Lugar& l : pocoes_) contar(l);
    for (Lugar& l : skills_) contar(l);
    ultimate_.slot->icone_cor = hud_.jogo.ultimates->carregando() ? CARREGA : BRANCO;
    // After contar, so it goes by this frame's cooldown: the first skill lights up when it is
    // unlocked and ready.
    skills_[0].slot->pronta = skills_[0].serve && skills_[0].slot->recarga <= 0;
}
