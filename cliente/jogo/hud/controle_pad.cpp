/*
 * Plays the game with a gamepad by turning its state, once a frame, into walking, pointer
 * movement, clicks and key presses. Each frame compares the buttons with those of the frame
 * before, and only a change presses or releases something. Which button does what comes from the
 * game's table with the player's own choices laid over it. While the settings window waits for a
 * button, the frame serves that wait alone. The end of the code builds that window, whose rows
 * write their changes straight into the configuration.
 */
#include "cliente/jogo/hud/controle_pad.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

// The first text is the action's key in the button map, the second its label in the window.
// Entries marked true are not pressed while the pointer lies over a window. The last has no key
// and is a click wherever it is bound.
constexpr ControlePad::Acao ACOES[] = {
    {"atacar", "Atacar (inimigo mais perto)", Tecla::Espaco},
    {"interagir", "Interagir / falar / coletar (F)", Tecla::F},
    {"hab1", "Habilidade 1", Tecla::N1, true},
    {"hab2", "Habilidade 2", Tecla::N2, true},
    {"hab3", "Habilidade 3", Tecla::N3, true},
    {"hab4", "Habilidade 4", Tecla::N4, true},
    {"hab5", "Habilidade 5", Tecla::N5, true},
    {"hab6", "Ultimate", Tecla::U, true},
    {"pocaoVida", "Poção de vida (Q)", Tecla::Q, true},
    {"pocaoMana", "Poção de mana (E)", Tecla::E, true},
    {"comida1", "Comida 1 (R)", Tecla::R, true},
    {"comida2", "Comida 2 (G)", Tecla::G, true},
    {"correr", "Correr (segurar)", Tecla::ShiftEsq},
    {"mapa", "Mapa (M)", Tecla::M},
    {"inventario", "Inventário (I)", Tecla::I},
    {"personagem", "Personagem (C)", Tecla::C},
    {"habilidades", "Janela de habilidades (K)", Tecla::K},
    {"missoes", "Missões (L)", Tecla::L},
    {"menu", "Fechar janela / Configurações (Esc)", Tecla::Esc},
    {"clique", "Clicar onde está o cursor"},
};

// The place in this list is the button's number, which is also what the map stores.
constexpr const char* NOMES[ControlePad::BOTOES] = {"A",      "B",      "X",      "Y",      "LB",  "RB",
                                                    "LT",     "RT",     "Select", "Start",  "L3",  "R3",
                                                    "Cruz ↑", "Cruz ↓", "Cruz ←", "Cruz →", "Home"};

constexpr int B = 1, CIMA = 12, BAIXO = 13;
constexpr struct {
    int botao;
    Vec2 para;
} CRUZ[] = {{CIMA, {0, -1}}, {BAIXO, {0, 1}}, {14, {-1, 0}}, {15, {1, 0}}};

Valor da_tabela() { return dados().obter("game")["controleGamepad"]; }

// It would click with it, not go back.
bool b_clica(const Valor& mapa) { return mapa["clique"].real(-1) == B || mapa["atacar"].real(-1) == B; }

// An action without a button reads as -1 and so matches no real one.
bool em_uso(const Valor& mapa, int botao) {
    return std::ranges::any_of(mapa.itens(), [&](const auto& par) { return par.valor.real(-1) == botao; });
}

// "": none does it.
std::string botao_da_tecla(const Valor& mapa, std::string_view tecla) {
    const Tecla t = tecla == "Esp" || tecla == "Espaço" ? Tecla::Espaco : tecla_de_nome(tecla);
    const auto* a = std::ranges::find(ACOES, t, &ControlePad::Acao::tecla);
    // Without the test for no key, a name that stands for none would match the click action, which
    // has none either.
    const int botao =
        a == std::end(ACOES) || t == Tecla::Nenhuma ? -1 : static_cast<int>(mapa[a->id].real(-1));
    if (botao < 0) return "";
    const std::string nome = ControlePad::nome_do_botao(botao);
    // A name without a space stays whole: the search finds nothing, and adding 1 to that result
    // wraps round to 0.
    return nome.substr(nome.rfind(' ') + 1);  // of "Cruz ←" the arrow is enough
}

}  // namespace

std::span<const ControlePad::Acao> ControlePad::acoes() { return ACOES; }

ControlePad::ControlePad(Hud& hud) : hud_(hud) {
    nome = "ControlePad";
    nomear_teclas();
}

// --- what the player has set ---

Valor ControlePad::botoes() {
    // Merged into a fresh dictionary, so neither source is written to. The player's entries come
    // last and win; an action he has no entry for keeps the table's button.
    const Valor mapa = dic();
    mapa.fundir(da_tabela()["botoes"]);
    mapa.fundir(do_jogador()["botoes"]);
    return mapa;
}

void ControlePad::mudar(std::string_view chave, const Valor& valor) {
    // Starts from all that he has set, so changing one option keeps the others.
    const Valor novo = dic();
    novo.fundir(do_jogador());
    novo.por(chave, valor);
    config().mudar("gamepad", novo);
}

// Keeps a button to one action: if 0 attacks and is now given to the map, the attack goes to -1
// and the map to 0. The -1 must be stored and not left out, or the table's button would come back
// with the next merge. A negative button just unbinds the action.
void ControlePad::trocar(std::string_view acao, int botao) {
    const Valor mapa = botoes();
    for (const std::string& a : mapa.chaves())
        if (botao >= 0 && mapa[a].real(-1) == botao) mapa.por(a, -1);
    mapa.por(acao, botao);
    mudar("botoes", mapa);
}

std::string ControlePad::nome_do_botao(int botao) {
    if (botao < 0) return "—";
    return botao < BOTOES ? NOMES[botao] : frase("Botão %s", botao);
}

std::string ControlePad::escrita(const std::string& tecla) const {
    return na_mao() && !tecla.empty() ? botao_da_tecla(botoes(), tecla) : tecla;
}

void ControlePad::nomear_teclas() const {
    if (!na_mao()) return chamar_teclas({});
    chamar_teclas([](std::string_view t) {
        const Valor mapa = botoes();
        // B already goes back unless it clicks, so Esc is shown as B even if the menu action lies
        // on another button. The map is read at each call, so a changed button shows its new name.
        return t == "Esc" && !b_clica(mapa) ? nome_do_botao(B) : botao_da_tecla(mapa, t);
    });
}

std::string ControlePad::aparelho() {
    const auto& pads = palco().pads();
    return pads.empty() ? "" : JS::ou(pads.front().nome, "controle");
}

// --- playing ---

void ControlePad::ao_quadro(double dt) {
    const Palco::Pad* p = pad();
    pegar(p);
    nomear_teclas();
    if (!p) return largar();

    const Estados agora = botoes_de(*p);
    if (esperando_) {
        entregar(agora);
        // The button just chosen counts as already down in the next frame, so holding it does not
        // set off its new action.
        antes_ = agora;
        return;
    }
    const Valor mapa = botoes();
    const bool escreve = campo();
    if (escreve) escrever_com(agora, antes_, dt);
    // The cross serves one purpose at a time: while a field is written in it neither scrolls nor
    // walks here, and while it scrolls it does not walk.
    const int rola = escreve ? 0 : rolando(agora, mapa);
    rolar(rola, dt);
    Vec2 anda = alavanca(*p, false);
    if (!rola && !escreve)
        for (const auto& [botao, para] : CRUZ)
            if (agora[static_cast<size_t>(botao)] && !em_uso(mapa, botao)) anda += para;
    // Stick and cross together could add up to 2; the limit keeps that from being faster than
    // either alone.
    andar(anda.limitado(1));
    mover(alavanca(*p, true), dt);
    acompanhar();
    // Comes after the pointer has moved and before the old states are replaced, as it needs both.
    agir(agora, mapa);
    antes_ = agora;
}

void ControlePad::entregar(const Estados& agora) {
    for (int i = 0; i < BOTOES; ++i) {
        const auto b = static_cast<size_t>(i);
        // The wait is emptied before its function runs, so it is answered once and the function
        // may begin another. Buttons held since before do not count.
        if (agora[b] && !antes_[b]) return std::exchange(esperando_, {})(i);
    }
}

// While the pointer is shown, the cross scrolls what lies under it.
int ControlePad::rolando(const Estados& agora, const Valor& mapa) const {
    if (!cursor()) return 0;
    const auto vale = [&](int botao) { return agora[static_cast<size_t>(botao)] && !em_uso(mapa, botao); };
    // 1 scrolls up, -1 down; both or neither give 0.
    return vale(CIMA) - vale(BAIXO);
}

// What opens has the pointer at once. When nothing is open any more, his buttons fight again.
void ControlePad::acompanhar() {
    if (!na_mao()) return;
    Controle* frente = hud_.na_frente();
    const bool escolhe = hud_.jogo.obras && hud_.jogo.obras->posicionando();
    const void* antes = std::exchange(na_frente_, frente);
    // The exchange yields the value of the frame before, so the pointer jumps one frame after
    // something new came to the front. It stays put if a click is being held or it already lies
    // over a window.
    if (std::exchange(abriu_, antes != frente) && frente && clicando_ < 0 &&
        !em_janela())  // now it has its place
        ir(frente->transforma_global().caixa(frente->area()).meio());
    else if (frente || escolhe)
        ficar();
    else if (antes)
        recolher();
}

bool ControlePad::em_janela() const {
    const Visual* sob = cursor() ? palco().sob(*cursor()) : nullptr;
    const Controle* pergunta = hud_.avisos->pergunta();
    return sob && (sob->esta_em(*hud_.janelas) || sob->esta_em(*hud_.popups) ||
                   sob->esta_em(*hud_.conversa) || (pergunta && sob->esta_em(*pergunta)));
}

// A stick under the finger is left alone while this one rests.
void ControlePad::andar(Vec2 v) {
    Jogador* heroi = hud_.jogo.jogador;
    // When the stick comes to rest, one last zero is written so that the hero stops; after that
    // his joystick is not touched.
    if (heroi && (!v.nulo() || andando_)) heroi->joystick = v;
    andando_ = !v.nulo();
}

void ControlePad::agir(const Estados& agora, const Valor& mapa) {
    // Asked first, because a press of B that went back must not also do the action bound to B.
    const bool voltou = voltar(agora, mapa);
    for (const Acao& a : ACOES) {
        const int botao = static_cast<int>(mapa[a.id].real(-1));
        if (botao < 0 || botao >= BOTOES) continue;
        const auto b = static_cast<size_t>(botao);
        if (agora[b] == antes_[b] || (voltou && botao == B)) continue;
        // Only the press is held back. A release goes on, so a key pressed before the pointer came
        // over a window is let go.
        if (agora[b] && a.na_luta && em_janela()) continue;
        const bool clica = a.tecla == Tecla::Nenhuma || (a.tecla == Tecla::Espaco && cursor() &&
                                                         opcao("aClicaComCursor", true).logico(true));
        if (agora[b] && clica) {
            // Remembers which button clicks, so that its release lifts the pointer and not a key.
            if (cursor()) apertar(true), clicando_ = botao;
        } else if (clicando_ == botao) {
            apertar(false), clicando_ = -1;  // whatever has become of the pointer since
        } else if (a.tecla != Tecla::Nenhuma && (!campo() || a.tecla == Tecla::Esc)) {
            // While a text field has the keyboard, Esc alone gets through.
            tecla(a.tecla, agora[b]);
        }
    }
}

// B leaves what he is in, as it did on the way into the world.
bool ControlePad::voltar(const Estados& agora, const Valor& mapa) {
    if (b_clica(mapa) || !agora[B] || antes_[B]) return false;
    // False lets B do its own action, if it has one.
    if (!campo()) return hud_.voltar();
    tecla(Tecla::Esc);
    return true;
}

// Nothing stays pressed behind a gamepad that has gone.
void ControlePad::largar() {
    andar({});
    // Acting on an empty state releases each bound button that was down. It must come before the
    // old states are cleared, for it finds the releases by comparing with them.
    if (antes_ != Estados()) agir({}, botoes());
    antes_ = {};
    recolher();
}

void ControlePad::ao_evento(Evento& e) {
    if (e.tipo != Evento::Tipo::PadLigado) return;
    if (e.baixo)
        hud_.jogo.dizer(frase("🎮 Controle conectado: %s. Botões em Configurações → Controle.",
                              e.texto.empty() ? "controle" : e.texto));
    // Drawn again whether a gamepad came or went, since the window names the one connected.
    hud_.janelas->render("controlePad");
}

// --- its window ---

namespace {

void ligar_botao(JanelasHud& janelas, Linha& linha, const ControlePad::Acao& acao, const Valor& mapa) {
    auto& b = botao(linha, ControlePad::nome_do_botao(static_cast<int>(mapa[acao.id].real(-1))), {});
    b.por_minimo({86, 0});
    b.apertou.ligar([&janelas, &b, id = std::string(acao.id)] {
        b.por_texto("aperte no controle…");
        // The answer comes in a later frame, so the action's id is held as a copy. The window is
        // then drawn anew, because another row may have lost this button.
        janelas.hud.pad->esperar_botao([&janelas, id](int qual) {
            ControlePad::trocar(id, qual);
            som().efeito("ui_click");
            janelas.render("controlePad");
        });
    });
    botao(linha, "✕", [&janelas, id = std::string(acao.id)] {
        ControlePad::trocar(id, -1);
        janelas.render("controlePad");
    }).por_dica("Sem botão");
}

// Steps below 1 mean a fraction, shown as a percentage: 0.25 as 25, while 9 stays 9.
std::string escrita(double v, double passo) { return passo < 1 ? fmt_pct(v) : fmt(v); }

void medida(No& em, const char* rotulo, const char* chave, double de, double ate, double passo,
            double padrao) {
    auto& linha = em.criar<Linha>(12);
    rot(linha, rotulo, 13, TEXTO, 600).crescer();
    const double valor = ControlePad::opcao(chave, padrao).real();
    auto& d = linha.criar<Deslizador>(de, ate, passo, valor);
    d.por_minimo({180, 20});
    auto& n = rot(linha, escrita(valor, passo), 13, OURO, 800);
    n.por_minimo({36, 0}), n.alinhar(Alinhar::Fim);
    d.mudou.ligar([&n, chave, passo](double v) {
        // Snaps to whole steps: with a step of 0.05, 0.27 gives 5.4, rounds to 5 and is stored as
        // 0.25.
        const double inteiro = std::round(v / passo) * passo;
        n.por_texto(escrita(inteiro, passo));
        ControlePad::mudar(chave, inteiro);
    });
}

}  // namespace

void win_controle(JanelasHud& janelas, Coluna& corpo) {
    if (const std::string qual = ControlePad::aparelho(); !qual.empty())
        texto_rico(corpo, marcado("Conectado: [b]%s[/b]", qual), 13);
    else
        texto_rico(
            corpo,
            "Nenhum controle encontrado. Ligue o controle (cabo ou Bluetooth) e [b]aperte qualquer botão "
            "dele[/b].",
            13);
    nota(corpo,
         "Analógico esquerdo (e a cruz) anda. Analógico direito move o cursor; com o cursor na tela, o botão "
         "de atacar clica onde ele está. B fecha o que está aberto.");
    // The setting is stored the other way round, as switched off, so a player who never touched it
    // has the box ticked.
    corpo.criar<Marca>("Usar o controle", !JS::v(config().s["gamepad"]["desligado"]),
                       [](bool sim) { ControlePad::mudar("desligado", !sim); });
    medida(corpo, "Velocidade do cursor", "cursorVel", 3, 25, 1, 9);
    medida(corpo, "Zona morta dos analógicos", "zonaMorta", 0.05, 0.6, 0.05, 0.25);

    espaco(corpo, 4);
    texto_rico(corpo, "[b]Botões do controle[/b] (toque em um e aperte o botão no controle)", 13);
    const Valor mapa = ControlePad::botoes();
    for (const ControlePad::Acao& a : ControlePad::acoes()) {
        auto& linha = corpo.criar<Linha>(6);
        auto& r = rot(linha, std::string(a.nome), 13, TEXTO, 600);
        r.quebrar(), r.crescer(), r.encaixar(Encaixe::Preenche, Encaixe::Centro);
        ligar_botao(janelas, linha, a, mapa);
    }
    botao(*janelas.aberta("controlePad")->pe, "Voltar ao padrão", [&janelas] {
        // With his own map emptied, the next merge yields the table's buttons again; speed and
        // dead zone stay as he set them.
        ControlePad::mudar("botoes", {});
        janelas.render("controlePad");
    });
}
