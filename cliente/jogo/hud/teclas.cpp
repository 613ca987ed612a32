// What every key does. The first line that applies takes it; a field that is written in has taken it before,
// and held keys do not repeat. No module listens to keys by itself, and a gamepad sends these same ones.
#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/teleporte/tele_universal.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/pocoes.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_terceira.h"

namespace {

// A key named in the data wins; the standard one serves where the data names none.
bool eh(Tecla t, const Valor& escolhida, std::string_view padrao) {
    return t == tecla_de_nome(JS::ou(escolhida, padrao));
}
bool enter(Tecla t) { return t == Tecla::Enter || t == Tecla::PadEnter; }

// The player picks a place in the world.
bool posicionando(Hud& hud, Tecla t) {
    // While a place is being picked only F and Enter are taken here. Esc falls through to voltar,
    // which ends in Hud::voltar and gives the placing up.
    ObrasCliente& obras = *hud.jogo.obras;
    if (!obras.posicionando()) return false;
    if (t == Tecla::F || enter(t)) return obras.confirmar(), true;
    return false;
}

bool voltar(Hud& hud, Tecla t) {
    if (t != Tecla::Esc) return false;
    // One press closes one thing; the settings open only when nothing was left to close.
    if (!hud.voltar()) hud.abrir_janela.emitir("settings");
    return true;
}

bool escrever(Hud& hud, Tecla t) { return enter(t) && (hud.chat->escrever(), true); }

bool visao_lucida(Hud& hud, Tecla t) {
    // The key counts as taken only if the boss module made use of it; otherwise the rules further
    // down still get it.
    return eh(t, dados().obter("bosses")["geral"]["visaoLucida"]["tecla"], "V") &&
           hud.jogo.chefe->visao_lucida();
}

bool carga(Hud& hud, Tecla t) {
    if (t != Tecla::N) return false;
    if (hud.jogo.barco->porao_perto())
        hud.janelas->alternar("barco");
    else
        hud.jogo.veiculos->abrir_carga();
    return true;
}

bool teleporte(Hud& hud, Tecla t) {
    return eh(t, dados().obter("game")["teleporteUniversal"]["tecla"], "T") && (hud.jogo.tele->usar(), true);
}

bool ultimate(Hud& hud, Tecla t) {
    // Without the third class the key is not taken and goes on to the later rules.
    return eh(t, RegrasTerceira::cfg()["tecla"], "U") && RegrasTerceira::tem(estado().character) &&
           (hud.jogo.ultimates->usar(), true);
}

bool bolinhas(Hud& hud, Tecla t) {
    if (t == Tecla::R || t == Tecla::G) return hud.acoes->comer(t == Tecla::G), true;
    if (t != Tecla::Q && t != Tecla::E) return false;
    // The answer is the reason for a refusal, and empty when there is none. Q and E are taken
    // either way.
    if (const std::string nao = Pocoes::usar(hud.jogo, t == Tecla::Q ? "hp" : "mana"); !nao.empty())
        hud.jogo.negar("Poção: " + nao + ".");
    return true;
}

bool janelas(Hud& hud, Tecla t) {
    for (const MenuHud::Entrada& m : MenuHud::entradas())
        if (tecla_de_nome(JanelasHud::tipo(m.janela)->tecla) == t)
            return hud.abrir_janela.emitir(m.janela), true;
    return false;
}

bool interagir(Hud& hud, Tecla t) { return t == Tecla::F && (hud.jogo.interacao->interagir(), true); }

bool lutar(Hud& hud, Tecla t) {
    // Space first lets go a skill that is being aimed, and only when there was none does it strike
    // at the nearest.
    if (t == Tecla::Espaco) {
        if (!hud.jogo.habilidades->soltar_mira()) hud.jogo.combate->atacar_mais_proximo();
        return true;
    }
    // Keys 1 to 5 stand for places 0 to 4. A vehicle is asked first, and the skill in that place
    // is used only if it declines: key 3 is acao(2), then usar(2).
    for (int i = 0; i < 5; ++i)
        if (t == tecla_de_nome(std::to_string(i + 1))) {
            if (!hud.jogo.veiculos->acao(i)) hud.jogo.habilidades->usar(i);
            return true;
        }
    return false;
}

// One step of the key chain. A function that returns true has taken the key and ends the search.
struct Regra {
    bool (*faz)(Hud&, Tecla);
    bool no_mundo = true;  // asks modules that are there only once a hero stands in the world
};
// The order decides who wins a shared key. Placing stands before talking, so F confirms a building
// and does not address somebody; the keys read from the data stand before the windows, so a window
// with the same key gets it only when they pass.
constexpr Regra TECLAS[] = {{posicionando}, {voltar, false}, {escrever, false}, {visao_lucida},   {carga},
                            {teleporte},    {ultimate},      {bolinhas},        {janelas, false}, {interagir},
                            {lutar}};

}  // namespace

// Asks from the top down: question, popup, window, conversation. Hud::voltar closes what this
// returns, so the order here is also the order in which Esc takes things away.
Controle* Hud::na_frente() const {
    if (Controle* pergunta = avisos->pergunta()) return pergunta;
    if (Controle* painel = popups->da_frente()) return painel;
    if (Janela* janela = janelas->da_frente()) return janela;
    return conversa->aberto() ? conversa : nullptr;
}

bool Hud::voltar() {
    // Modules of the world may not be there yet, hence the tests; the one for the boat stands for
    // the skills as well.
    if (jogo.obras && jogo.obras->posicionando()) return jogo.obras->desistir(), true;
    if (jogo.barco && (jogo.barco->largar_mira() || jogo.habilidades->largar_mira())) return true;
    Controle* aberto = na_frente();
    if (!aberto) return false;
    // A question is freed, while the conversation is only closed and can be opened again. For the
    // rest the popups are tried first, and a window is closed by its name when no popup was.
    if (aberto == avisos->pergunta())
        aberto->liberar();
    else if (aberto == conversa)
        conversa->fechar();
    else if (!popups->fechar())
        janelas->fechar(std::string(aberto->nome));
    return true;
}

bool Hud::tecla(const Evento& e) {
    // The guide's presence is the sign that a hero stands in the world. Before that only the rules
    // marked false run: going back, the chat and the windows.
    for (const Regra& l : TECLAS)
        if ((!l.no_mundo || jogo.guia) && l.faz(*this, e.tecla)) return true;
    return false;
}

void Hud::ao_evento(Evento& e) {
    if (e.tipo == Evento::Tipo::Tecla && e.baixo && !e.repetida && tecla(e)) e.consumir();
}
