#include "cliente/jogo/hud/controle_pad.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr ControlePad::Acao ACOES[] = {
    {"atacar", "Atacar (inimigo mais perto)", Tecla::Espaco},
    {"interagir", "Interagir / falar / coletar (F)", Tecla::F},
    {"hab1", "Habilidade 1", Tecla::N1},
    {"hab2", "Habilidade 2", Tecla::N2},
    {"hab3", "Habilidade 3", Tecla::N3},
    {"hab4", "Habilidade 4", Tecla::N4},
    {"hab5", "Habilidade 5", Tecla::N5},
    {"hab6", "Habilidade 6", Tecla::N6},
    {"pocaoVida", "Poção de vida (Q)", Tecla::Q},
    {"pocaoMana", "Poção de mana (E)", Tecla::E},
    {"comida1", "Comida 1 (R)", Tecla::R},
    {"comida2", "Comida 2 (G)", Tecla::G},
    {"correr", "Correr (segurar)", Tecla::ShiftEsq},
    {"mapa", "Mapa (M)", Tecla::M},
    {"inventario", "Inventário (I)", Tecla::I},
    {"personagem", "Personagem (C)", Tecla::C},
    {"habilidades", "Janela de habilidades (K)", Tecla::K},
    {"missoes", "Missões (L)", Tecla::L},
    {"menu", "Fechar janela / Configurações (Esc)", Tecla::Esc},
    {"clique", "Clicar onde está o cursor"},
};

constexpr const char* NOMES[ControlePad::BOTOES] = {"A",      "B",      "X",      "Y",      "LB",  "RB",
                                                    "LT",     "RT",     "Select", "Start",  "L3",  "R3",
                                                    "Cruz ↑", "Cruz ↓", "Cruz ←", "Cruz →", "Home"};

constexpr int CIMA = 12, BAIXO = 13;
constexpr struct {
    int botao;
    Vec2 para;
} CRUZ[] = {{CIMA, {0, -1}}, {BAIXO, {0, 1}}, {14, {-1, 0}}, {15, {1, 0}}};

constexpr double PASSO_DO_CURSOR = 1.6 * 60;  // points a second, for each point of speed
constexpr double ENTRE_PASSOS_S = 0.08;       // while a list is scrolled

Valor da_tabela() { return dados().obter("game")["controleGamepad"]; }
Valor do_jogador() { return config().s["gamepad"]; }

bool em_uso(const Valor& mapa, int botao) {
    return std::ranges::any_of(mapa.itens(), [&](const auto& par) { return par.valor.real(-1) == botao; });
}

}  // namespace

std::span<const ControlePad::Acao> ControlePad::acoes() { return ACOES; }

ControlePad::ControlePad(Hud& hud) : hud_(hud) {
    nome = "ControlePad";
    ordem = 30;  // the pointer lies over everything
    cobrir();
}

// --- what the player has set ---

Valor ControlePad::botoes() {
    const Valor mapa = dic();
    mapa.fundir(da_tabela()["botoes"]);
    mapa.fundir(do_jogador()["botoes"]);
    return mapa;
}

Valor ControlePad::opcao(std::string_view chave, const Valor& padrao) {
    return JS::nz(do_jogador()[chave], JS::nz(da_tabela()[chave], padrao));
}

void ControlePad::mudar(std::string_view chave, const Valor& valor) {
    const Valor novo = dic();
    novo.fundir(do_jogador());
    novo.por(chave, valor);
    config().mudar("gamepad", novo);
}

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

std::string ControlePad::aparelho() {
    const auto& pads = palco().pads();
    return pads.empty() ? "" : JS::ou(pads.front().nome, "controle");
}

// --- playing ---

std::optional<Vec2> ControlePad::cursor() const { return mostrando_ ? std::optional(cursor_) : std::nullopt; }

void ControlePad::ao_quadro(double dt) {
    const auto& pads = palco().pads();
    const Palco::Pad* pad = emprestado ? &*emprestado : pads.empty() ? nullptr : &pads.front();
    if (!pad || JS::v(do_jogador()["desligado"])) return largar();

    Estados agora;
    std::ranges::copy(pad->botoes, agora.begin());
    if (esperando_) {
        entregar(agora);
        antes_ = agora;
        return;
    }
    const double morta = opcao("zonaMorta", 0.25).real();
    const auto eixos = [&](int i) {
        const auto vivo = [&](double v) { return std::abs(v) > morta ? v : 0.0; };
        return Vec2(vivo(pad->eixos[i]), vivo(pad->eixos[i + 1]));
    };
    const Valor mapa = botoes();
    Vec2 anda = eixos(0);
    if (!rolar(agora, mapa, dt))
        for (const auto& [botao, para] : CRUZ)
            if (agora[static_cast<size_t>(botao)] && !em_uso(mapa, botao)) anda += para;
    andar(anda.limitado(1));
    mover_cursor(eixos(2), dt);
    agir(agora, mapa);
    antes_ = agora;
}

void ControlePad::entregar(const Estados& agora) {
    for (int i = 0; i < BOTOES; ++i) {
        const auto b = static_cast<size_t>(i);
        if (agora[b] && !antes_[b]) return std::exchange(esperando_, {})(i);
    }
}

// While the pointer is shown, the cross scrolls what lies under it.
bool ControlePad::rolar(const Estados& agora, const Valor& mapa, double dt) {
    if (!mostrando_) return false;
    bool rolou = false;
    for (const int botao : {CIMA, BAIXO}) {
        if (!agora[static_cast<size_t>(botao)] || em_uso(mapa, botao)) continue;
        rolou = true;
        rolou_ -= dt;
        if (rolou_ > 0 && antes_[static_cast<size_t>(botao)]) continue;
        rolou_ = ENTRE_PASSOS_S;
        palco().enviar(Evento::da_roda(cursor_, botao == CIMA ? 1 : -1));
    }
    if (rolou) usar_cursor();
    return rolou;
}

// A stick under the finger is left alone while this one rests.
void ControlePad::andar(Vec2 v) {
    Jogador* heroi = hud_.jogo.jogador;
    if (heroi && (!v.nulo() || andando_)) heroi->joystick = v;
    andando_ = !v.nulo();
}

// The further the stick is bent, the faster it goes: half way, a quarter as fast.
void ControlePad::mover_cursor(Vec2 v, double dt) {
    if (v.nulo()) {
        mostrando_ = mostrando_ && palco().tempo() < ate_;
        return;
    }
    const Vec2 tela = palco().tamanho();
    if (!std::exchange(posto_, true)) cursor_ = tela / 2;
    const double rapidez = opcao("cursorVel", 9).real() * PASSO_DO_CURSOR * dt;
    const Vec2 antes = cursor_;
    cursor_ += Vec2(v.x * std::abs(v.x), v.y * std::abs(v.y)) * rapidez;
    cursor_ = {std::clamp(cursor_.x, 0.0, tela.x - 2), std::clamp(cursor_.y, 0.0, tela.y - 2)};
    mostrando_ = true;
    usar_cursor();
    palco().enviar(Evento::do_movimento(cursor_, cursor_ - antes));  // what lies under it lights up
}

void ControlePad::usar_cursor() { ate_ = palco().tempo() + opcao("cursorSegundos", 5).real(); }

void ControlePad::agir(const Estados& agora, const Valor& mapa) {
    for (const Acao& a : ACOES) {
        const double botao = mapa[a.id].real(-1);
        if (botao < 0 || botao >= BOTOES) continue;
        const auto b = static_cast<size_t>(botao);
        if (agora[b] == antes_[b]) continue;
        const bool clica = a.tecla == Tecla::Nenhuma || (a.tecla == Tecla::Espaco && mostrando_ &&
                                                         opcao("aClicaComCursor", true).logico(true));
        if (!clica)
            palco().enviar(Evento::da_tecla(a.tecla, agora[b], a.tecla == Tecla::ShiftEsq && agora[b]));
        else if (agora[b] && mostrando_)
            clicar();
    }
}

void ControlePad::clicar() {
    palco().enviar(Evento::do_botao(cursor_, true));
    palco().enviar(Evento::do_botao(cursor_, false));
    usar_cursor();
}

// Nothing stays pressed behind a gamepad that has gone.
void ControlePad::largar() {
    andar({});
    mostrando_ = false;
    if (antes_ == Estados()) return;
    agir({}, botoes());
    antes_ = {};
}

void ControlePad::ao_evento(Evento& e) {
    if (e.tipo != Evento::Tipo::PadLigado) return;
    if (e.baixo)
        hud_.sys(frase("🎮 Controle conectado: %s. Botões em Configurações → Controle.",
                       e.texto.empty() ? "controle" : e.texto));
    hud_.janelas->render("controlePad");
}

void ControlePad::desenhar(Pintor& p) {
    if (!mostrando_) return;
    const auto guarda = p.com(Transforma::mover(cursor_));
    const std::array<Vec2, 7> seta{Vec2(0, 0),     Vec2(0, 16), Vec2(4.5, 12), Vec2(8, 18),
                                   Vec2(10.5, 17), Vec2(7, 11), Vec2(12, 11)};
    p.poligono(seta, BRANCO);
    p.linhas(seta, PRETO, 1.5, {.fechada = true});
}

// --- its window ---

namespace {

void ligar_botao(JanelasHud& janelas, Linha& linha, const ControlePad::Acao& acao, const Valor& mapa) {
    auto& b = botao(linha, ControlePad::nome_do_botao(static_cast<int>(mapa[acao.id].real(-1))), {});
    b.por_minimo({86, 0});
    b.apertou.ligar([&janelas, &b, id = std::string(acao.id)] {
        b.por_texto("aperte no controle…");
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

void medida(No& em, const char* rotulo, const char* chave, double de, double ate, double passo,
            double padrao) {
    auto& linha = em.criar<Linha>(12);
    rot(linha, rotulo, 13, TEXTO, 600).crescer();
    const double valor = ControlePad::opcao(chave, padrao).real();
    auto& d = linha.criar<Deslizador>(de, ate, passo, valor);
    d.por_minimo({180, 20});
    auto& n = rot(linha, JS::texto(valor), 13, OURO, 800);
    n.por_minimo({36, 0}), n.alinhar(Alinhar::Fim);
    d.mudou.ligar([&n, chave, passo](double v) {
        const double inteiro = std::round(v / passo) * passo;
        n.por_texto(JS::texto(std::round(inteiro * 100) / 100));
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
         "de "
         "atacar clica onde ele está.");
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
        ControlePad::mudar("botoes", {});
        janelas.render("controlePad");
    });
}
