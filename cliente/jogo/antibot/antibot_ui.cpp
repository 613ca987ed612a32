/*
 * Shows the server's check as a panel over the game and sends back the answer. Questions arrive by
 * notice, in reply to the report of the device's mode, or in reply to an answer, and montar builds
 * the panel anew for a new one. The server judges the answer; this side only collects text or
 * touches. desafio_ holds the current question even while the panel is hidden, and fechar is what
 * drops it.
 */
#include "cliente/jogo/antibot/antibot_ui.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/ponto.h"

using namespace kit;

namespace {

constexpr double LARGURA = 372, POUCO_S = 15, DE_NOVO_S = 2;
constexpr Vec2 PAPEL{320, 80}, MESA{340, 172};
constexpr double PEDRA = 50;
constexpr const char* NAO_CONFERE = "Não confere. Tente este outro. ";

void riscar(Pintor& p, const Valor& linhas, double largura, const std::function<Cor(double x)>& cor) {
    for (const Valor& l : linhas.elementos()) {
        std::vector<Vec2> pontos;
        // A stroke is a flat list x, y, x, y; a last number without a partner is ignored.
        for (size_t i = 0; i + 1 < l.tamanho(); i += 2) pontos.push_back({l[i].real(), l[i + 1].real()});
        if (!pontos.empty()) p.linhas(pontos, cor(pontos.front().x), largura);
    }
}
std::function<Cor(double)> tudo(Cor cor) {
    return [cor](double) { return cor; };
}
// Neighbours differ, so that the eye tells them apart.
Cor da_letra(double x) {
    // The width of 320 is split into five bands of 64, so x = 130 falls into the third. riscar
    // asks with the first point of a stroke, which therefore has one colour throughout. The clamp
    // covers points outside the paper.
    constexpr Cor CORES[] = {"#ffd27a", "#8fd3ff", "#ff9ec2", "#b9f5cf", "#ffb070"};
    const double n = std::floor(x / PAPEL.x * static_cast<double>(std::size(CORES)));
    return CORES[static_cast<size_t>(std::clamp(n, 0.0, 4.0))];
}

// Letters that people read and programs stumble over.
class Papel : public Controle {
  public:
    explicit Papel(Valor linhas) : linhas_(std::move(linhas)) { por_minimo(PAPEL); }
    void desenhar(Pintor& p) override {
        caixa_em_degraus(p, area(), 1, SLOT);
        borda_em_degraus(p, area(), 1, LINHA, 2);
        const auto dentro = p.recortado(area().crescido(-2));
        const auto k = p.com(Transforma::escalar(tamanho().x / PAPEL.x));
        // The wide dark pass must come first: the narrow coloured one on top leaves it showing as
        // an outline.
        riscar(p, linhas_, 8, tudo(BORDA));
        riscar(p, linhas_, 4, da_letra);
    }

  private:
    Valor linhas_;
};

// Stones lie about on a table; each counts once.
class Pedra : public Botao {
  public:
    explicit Pedra(const Valor& d) : Botao("", EstiloDeBotao::novo({})), linhas_(d["linhas"]) {
        por_lugar({ponto_de(d), {PEDRA, PEDRA}});
        nome = "pedra";
    }
    void desenhar(Pintor& p) override {
        const Ret r = area();
        // A pressed stone is an inactive button, so its state needs no flag of its own.
        const bool foi = !ativo();
        const Cor face = foi ? Cor("#4c7a34") : Cor("#c79a5b");
        caixa_em_degraus(p, r.movido({0, 4}), 3, BORDA.com_alfa(0.5));
        caixa_em_degraus(p, r, 3, BORDA);
        caixa_em_degraus(p, r.crescido(-2), 2, misturar(face, BRANCO, sobre() && !foi ? 0.35 : 0.2), face);
        p.ret({6, r.h - 7, r.w - 12, 3}, misturar(face, BORDA, 0.4));
        const auto meio = p.com(Transforma::mover(r.meio() - Vec2(0, 1)));
        riscar(p, linhas_, 4, tudo(foi ? BOM : Cor("#3a2418")));
    }

  private:
    Valor linhas_;
};

}  // namespace

AntiBotUi::AntiBotUi(Hud& hud) : hud_(hud) {
    nome = "AntiBot";
    mostrar(false);
}

void AntiBotUi::ao_entrar() {
    palco().redimensionou.ligar(vida(), [this] { ajustar(); });
    // The notices are bound before the first request goes out, so that none is missed while it
    // waits.
    rede().aviso("antibot:desafio").ligar(vida(), [this](const Valor& d) { mostrar_desafio(d); });
    rede().aviso("antibot:pausa").ligar(vida(), [this](const Valor& d) { pausar(d); });
    rede().conexao_mudou.ligar(vida(), [this](bool ligada) {
        // A new connection has to be told the mode again, and the reply brings back a question
        // that is still open.
        if (ligada) depois(1, [this] { iniciar(apresentar()); });
    });
    iniciar(apresentar());
}

Tarefa<void> AntiBotUi::apresentar() {
    // A gamepad has no letters to type.
    const bool toca = em_toque() || !palco().pads().empty();
    const Valor modo = dic({{"modo", toca ? "celular" : "pc"}});
    const Valor r = co_await rede().pedir("antibot:modo", modo);
    if (r.tem("erro"))
        depois(DE_NOVO_S, [this] {
            // Without a connection the retries end here; conexao_mudou starts them again.
            if (rede().conectado()) iniciar(apresentar());
        });
    else if (r["pendente"].eh_dic())
        mostrar_desafio(r["pendente"]);
}

void AntiBotUi::mostrar_desafio(const Valor& d) {
    // The same question arriving twice is only shown again, so what was typed or touched so far is
    // kept.
    if (!desafio_.nulo() && desafio_["id"] == d["id"]) return mostrar(true);
    montar(d);
}

void AntiBotUi::pausar(const Valor& d) {
    if (JS::v(d["pausa"]))
        mostrar(false);
    else if (d["desafio"].eh_dic())
        montar(d["desafio"]);  // its time has stood still
}

void AntiBotUi::fechar() {
    desafio_ = {}, mostrar(false);
    palco().focar(nullptr);
    liberar_filhos();
}

// What is typed belongs to the question, whoever had the keyboard before.
void AntiBotUi::ao_evento_cru(Evento& e) {
    // Keys and text are swallowed here unless the focus lies inside the panel, so typing does not
    // steer the game behind it.
    if (!mostrado() || (e.tipo != Evento::Tipo::Tecla && e.tipo != Evento::Tipo::Texto)) return;
    const Visual* foco = palco().foco();
    if (!foco || !foco->esta_em(*this)) e.consumir();
}

// --- what it says ---

Tarefa<void> AntiBotUi::responder(Valor resposta) {
    // One answer at a time: pressing Enter and OK in quick succession sends a single request.
    if (enviando_) co_return;
    enviando_ = true;
    const Valor r = co_await rede().pedir("antibot:responder", resposta);
    enviando_ = false;
    // A reply that carries a question means that the answer was refused, and the new one is built
    // with a line saying so. Neither question nor error means that it was accepted. An error
    // leaves the panel open.
    if (r["antibot"].eh_dic()) {
        montar(r["antibot"], NAO_CONFERE);
    } else if (!r.tem("erro")) {
        hud_.jogo.dizer("Verificação concluída. Bom jogo!");
        fechar();
    }
}

Tarefa<void> AntiBotUi::outro() {
    const Valor r = co_await rede().pedir("antibot:novo");
    if (r["antibot"].eh_dic()) montar(r["antibot"]);
}

// --- how it looks ---

void AntiBotUi::montar(const Valor& d, const std::string& antes) {
    // The old children go first, together with their buttons and label; touches are cleared
    // because they belong to the old stones.
    liberar_filhos();
    desafio_ = d, toques_.clear(), mostrar(true);
    const bool com_codigo = d["tipo"].vista() == "codigo";

    criar<Painel>(Fundo{.caixa = {.fundo = BORDA.com_alfa(0.72)}}).cobrir();
    auto& moldura = criar<Painel>(moldura_hud(18));
    moldura.prender({0.5, 0.5});
    auto& c = moldura.criar<Coluna>(12);
    c.por_minimo({LARGURA, 0});
    auto& topo = c.criar<Linha>(14);
    topo.criar<Retrato>("CHR_JUVINA_v01", 72).encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& t = topo.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    auto& titulo = t.criar<Linha>(8);
    titulo
        .criar<Rotulo>("VERIFICAÇÃO",
                       Letra{.fonte = Fontes::arquivo("Cinzel.ttf", 800), .tamanho = 19, .cor = TITULO})
        .crescer();
    prazo(titulo);
    std::string ordem = "1";
    // For a count of 4 this gives "1 → 2 → 3 → 4".
    for (int n = 2; n <= d["dados"]["qtd"].inteiro(4); ++n) ordem += " → " + std::to_string(n);
    rot(t,
        antes + (com_codigo ? antes.empty()
                                  ? "Digite o código da imagem para continuar coletando e caçando. Errou? "
                                    "Vem outro, sem perder nada."
                                  : "Digite o código da imagem."
                            : "Toque nos números em ordem:\n" + ordem),
        com_codigo ? 13 : 15, TEXTO, com_codigo ? 600 : 800)
        .quebrar();
    com_codigo ? codigo(c, d["dados"]) : numeros(c, d["dados"]);
    auto& pe = c.criar<Linha>(10);
    estilo_btn(
        botao(pe, com_codigo ? "↻ outro código" : "↻ embaralhar de novo", [this] { iniciar(outro()); }), 12,
        2, 8)
        .encaixar(Encaixe::Preenche, Encaixe::Centro);
    auto& pausa = rot(pe, "⏸ coleta, pesca e combate pausados até responder", 12, APAGADO, 600);
    pausa.quebrar(), pausa.crescer();
    ajustar();
}

void AntiBotUi::prazo(No& em) {
    const double resta = desafio_["resta"].real(60);
    // The server sends the seconds left, not a point in time, so the deadline is worked out on
    // this device's clock and the two clocks need not agree.
    auto& t = contagem(em, JS::agora() + resta * 1000, duracao::relogio);
    Letra l = t.letra();
    l.tamanho = 19, l.cor = resta > POUCO_S ? TITULO : RUIM;
    t.por_letra(l);
    // With 60 s left the label turns red after 45 s. The panel may be rebuilt before then, hence
    // the Ref, which is tested before use.
    if (resta > POUCO_S)
        depois(resta - POUCO_S, [r = Ref<Rotulo>(t)] {
            if (r) r->por_cor(RUIM);
        });
}

void AntiBotUi::codigo(Coluna& em, const Valor& dados) {
    em.criar<Papel>(dados["linhas"]);
    auto& l = em.criar<Linha>(8);
    auto& c = campo_win(l, "código");
    c.por_maximo(8), c.crescer();
    c.por_minimo({0, 44});
    EstiloDeCampo e = c.estilo();
    e.letra.tamanho = 24, e.letra.fonte = Fontes::texto(900), e.dica = LINHA;
    c.por_estilo(EstiloDeCampo::novo(std::move(e)));
    // Enter and the button share this. It holds a reference to the field, so it must not be called
    // after the panel's children are freed.
    const auto enviar = [this, &c] { iniciar(responder(dic({{"resp", c.texto()}}))); };
    c.enviou.ligar([enviar](const std::string&) { enviar(); });
    botao(l, "OK", enviar, Tom::Principal).por_minimo({92, 0});
    // Focus has to move into the panel, since ao_evento_cru swallows keys meant for anything
    // outside it.
    c.focar();
}

void AntiBotUi::numeros(Coluna& em, const Valor& dados) {
    auto& mesa = em.criar<Painel>(
        Fundo{.caixa = {.fundo = "#3a2a2a", .fundo_baixo = "#2a1d22", .borda = METAL_ESCURO, .largura = 2},
              .degrau = 1});
    mesa.por_minimo(MESA);
    auto& m = mesa.criar<Controle>();
    const auto quantos = static_cast<size_t>(dados["qtd"].inteiro(4));
    for (const Valor& d : dados["pedras"].elementos()) {
        auto& p = m.criar<Pedra>(d);
        // The centre of the stone is recorded, not the spot touched: a stone at (100, 40) gives
        // (125, 65).
        p.apertou.ligar([this, &p, quantos, onde = ponto_de(d) + Vec2(PEDRA, PEDRA) / 2] {
            p.por_ativo(false);
            toques_.push_back(onde);
            // The order of the touches is not checked here. They are sent in the order made, as
            // soon as there are as many as asked for.
            if (toques_.size() != quantos) return;
            const Valor lugares = lista();
            for (const Vec2& t : toques_) lugares.juntar(lista({t.x, t.y}));
            iniciar(responder(dic({{"toques", lugares}})));
        });
    }
}

// Over the whole screen; on a phone as wide as that.
void AntiBotUi::ajustar() {
    const Vec2 tela = palco().tamanho();
    // On touch screens the panel of 408 units grows to 94 percent of the width, within 1 and 2.2
    // times: a width of 800 gives about 1.84.
    const double k = em_toque() ? std::clamp(0.94 * tela.x / (LARGURA + 36), 1.0, 2.2) : 1;
    escala = {k, k};
    // The size is divided by the scale so that the enlarged panel still covers exactly the screen.
    por_lugar({{}, tela / k});
}
