// The trial, as those see it who sit in it. The court itself stays in view: the window keeps to one side, and
// the room is framed in what is left. One question at a time stands at its foot, with its answers.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/ui/cifras.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

// Stages a trial in four phases, with the player in a different role: juror at the vote, accused
// at the offer and at the end, judge at the decision. The entries at the bottom differ in the
// phase they pass to abrir, which furnishes the room, stores phase and deadline in NoJuri, opens
// the window and adds two chat lines. The window's builder, win, reads that state back and picks
// record, score and answers from it. Last, the window is moved aside and the camera shifted, so
// that the court stays in view.
enum class Vez : uint8_t { Voto, Oferta, Juiz, Fim };
// Carries the phase and its end from abrir to win. ate is a moment in milliseconds on the clock of
// JS::agora(), not a length of time.
struct NoJuri {
    Vez vez = Vez::Voto;
    double ate = 0;
};

constexpr double LARGURA = 420;
constexpr Cor REU = "#ff8a8a", JUIZ = "#ffd84a", JURI = "#cfe3ff", INOCENTE = "#9fffa8";
// The first name is the player's. Where she isn't a juror, gente shows another name in that place.
constexpr const char* JURADOS[] = {"Ariana",     "Tomé",    "Lia Remendo", "Nico", "Jurema",
                                   "Rosa Vento", "Candeia", "Zeca Rédea",  "Brás", "Mirela"};
// Goes by seat, in the order of JURADOS: index 1 is Tomé, the "arqueiro". Change both tables
// together, or the figures no longer fit the names.
constexpr const char* CLASSES[] = {"vibora",       "arqueiro", "healer",    "bruxo",   "druida",
                                   "sobrevivente", "assassin", "berserker", "warrior", "vibora"};

// --- the room ---

void rotular(Hud& hud, std::string texto, Vec2 onde, Cor cor) {
    // Hangs a label in the scene's layer of names, at a place in the world, so it moves with the
    // room and not with the window.
    auto& l = hud.jogo.cena().nomes->criar<Letreiro>();
    l.linha(0, texto, Fontes::letra_do_mundo(10, cor, "#1a0f08"));
    l.posicao = onde;
    l.vez = 10;
}

void sentar(Hud& hud, const char* classe, Vec2 onde) {
    por_figura(hud, Ator::heroi_de(dic({{"classId", classe}, {"level", 30}})).c_str(), onde);
}

// Behind the bench one sees but the upper half of the judge.
class NaTribuna : public Visual {
  public:
    explicit NaTribuna(const std::string& cid) {
        adianta = 60;
        auto& a = criar<Ator>(cid);
        a.tocar("idle", true);
    }
    // Keeps the strip from 70 above the origin to 2 above it (-70 + 68 = -2) and 40 to either
    // side; what lies lower is cut off.
    std::optional<Ret> recorte() const override { return Ret(-40, -70, 80, 68); }
};

// Seats the court around the player. The order counts: the room must be entered before its
// definition can be read, and the seats come from that definition.
void montar_corte(Hud& hud, Vez vez) {
    const bool sou_reu = vez == Vez::Oferta || vez == Vez::Fim, sou_juiz = vez == Vez::Juiz;
    Jogo& jogo = hud.jogo;
    jogo.interacao->entrar(dic({{"room", "julgamento"}, {"label", "Julgamento"}}));
    const Valor def = jogo.interacao->sala->def;
    // Reads a place written as a pair [x, y].
    const auto ponto = [](const Valor& v) { return Vec2(v[0].real(), v[1].real()); };
    // Static, so that the hold on the player stays after this function returns; the next court
    // puts its own in its place.
    static Jogador::Amarra preso;
    // As judge the player is hidden, because the figure behind the bench stands in for her.
    preso = jogo.jogador->prender({.por = "juri", .escondido = sou_juiz, .sem_corpo = true});
    // Her own name gives way to the label with her role that rotular puts up.
    jogo.jogador->nome.clear();
    jogo.jogador->facing = jogo.jogador->ator->dir = "down";

    const Vec2 reu = ponto(def["reu"]), juiz = ponto(def["juiz"]);
    // One body at the accused's place: the player herself if she is on trial, otherwise a seated
    // figure.
    if (sou_reu)
        jogo.jogador->posicao = reu;
    else
        sentar(hud, "assassin", reu);
    rotular(hud, sou_reu ? "RÉU (você)" : "RÉU", reu - Vec2(0, 52), "#ff8080");
    jogo.cena()
        .objetos
        ->criar<NaTribuna>(Ator::heroi_de(dic({{"classId", sou_juiz ? "mage" : "healer"}, {"level", 30}})))
        .posicao = juiz;
    rotular(hud, sou_juiz ? "JUIZ (você)" : "JUIZ", juiz - Vec2(0, 42), JUIZ);
    jogo.interacao->ligar(false);  // nobody leaves while the court sits
    size_t i = 0;
    for (const Valor& v : def["juri"].elementos()) {
        const Vec2 p = ponto(v);
        // The player takes the first seat of the jury, and does so in the voting phase alone; the
        // other seats get figures.
        const bool eu = vez == Vez::Voto && i == 0;
        if (eu)
            jogo.jogador->posicao = p;
        else
            sentar(hud, CLASSES[i % std::size(CLASSES)], p);
        rotular(hud, eu ? "JÚRI (você)" : "JÚRI", p - Vec2(0, 48), JURI);
        ++i;
    }
}

// --- the window ---

void gente(Coluna& corpo, Vez vez) {
    // The player appears as "Ariana" under whichever role she holds, so the roles here must match
    // the ones montar_corte gives out.
    const bool sou_reu = vez == Vez::Oferta || vez == Vez::Fim;
    auto& l = corpo.criar<Linha>(8);
    const auto um = [&](const char* papel, const char* nome, Cor cor) {
        auto& p =
            l.criar<Painel>(Fundo{.caixa = {.fundo = SLOT.com_alfa(0.5)}, .degrau = 1, .margem = {10, 6}});
        p.crescer();
        auto& c = p.criar<Coluna>(0);
        rot(c, papel, 12, APAGADO);
        rot(c, nome, 15, cor, 900);
    };
    um("Réu", sou_reu ? "Ariana" : "Corvo Ladino", REU);
    um("Juiz", vez == Vez::Juiz ? "Ariana" : "Dona Custódia", JUIZ);
    std::string juri;
    // Joins the names with commas, with none before the first. Outside the vote the player's own
    // place goes to "Vento", so that she isn't listed twice. Comparing pointers is enough, as j
    // comes from the same table.
    for (const char* j : JURADOS)
        juri += (juri.empty() ? "" : ", ") + std::string(vez != Vez::Voto && j == JURADOS[0] ? "Vento" : j);
    texto_rico(corpo, marcado("Júri: %s", juri), 12, APAGADO);
}

// The record of the session, scrolling once it grows past altura.
void ata(Coluna& corpo, std::initializer_list<const char*> linhas, double altura) {
    auto& p = corpo.criar<Painel>(Fundo{.caixa = {.fundo = SLOT}, .degrau = 1, .margem = {10, 8}});
    auto& r = p.criar<Rolagem>();
    r.nome = "ata";
    r.ate(altura);
    auto& c = r.criar<Coluna>(5);
    size_t i = 0;
    // i is raised before the comparison, so it equals the size at the last line: the newest entry
    // is bright and the older ones are dim.
    for (const char* t : linhas) texto_rico(c, esc(t), 13, ++i == linhas.size() ? TEXTO : APAGADO);
}

// Who leads, at one glance.
class Placar : public Controle {
  public:
    Placar(int culpado, int inocente) : c_(culpado), i_(inocente) { por_minimo({0, 26}); }
    void desenhar(Pintor& p) override {
        const Ret r = p.em_pixels(area());
        caixa_em_degraus(p, r, 2, BORDA);
        const Ret d = r.crescido(-2);
        // The guilty share of the width: with 300 inside the border, 6 against 4 puts the line at
        // 180. The max avoids a division by zero when there are no votes; the bar is then wholly
        // in the innocent colour.
        const double x = std::round(d.w * c_ / std::max(1, c_ + i_));
        p.degrade({d.x, d.y, x, d.h}, "#d84b5c", "#8a2340");
        p.degrade({d.x + x, d.y, d.w - x, d.h}, "#6cab48", "#3f6a24");
        // Two wide and begun one to the left, so that the divider sits centred on the border of
        // the two colours.
        p.ret({d.x + x - 1, d.y, 2, d.h}, BORDA);
        const Letra l{.fonte = Fontes::texto(900),
                      .tamanho = 14,
                      .cor = BRANCO,
                      .contorno = BORDA,
                      .contorno_largura = 2.5};
        escrever(p, frase("%d culpado", c_), Ret(d.x + 10, d.y, d.w, d.h), l, Alinhar::Inicio);
        escrever(p, frase("%d inocente", i_), Ret(d.x, d.y, d.w - 10, d.h), l, Alinhar::Fim);
    }

  private:
    int c_, i_;
};

// Answers share the row's width equally and are tall enough for a finger.
Botao& resposta(No& em, const char* diz, Tom tom) {
    auto& b = botao(em, diz, {}, tom);
    b.mudar_estilo([](EstiloDeBotao& e) { e.letra.tamanho = 16; });
    b.por_minimo({0, 46}), b.crescer();
    return b;
}

void oferta(Coluna& corpo) {
    rot(corpo, "Oferecer suborno ao juiz? (ouro e itens)", 15, TITULO, 900).quebrar();
    auto& l = corpo.criar<Linha>(8);
    l.criar<Figura>(textura("assets/ui/UI_ICONE_OURO_v01.png"), Vec2(24, 24))
        .encaixar(Encaixe::Inicio, Encaixe::Centro);
    campo_num(l, "ouro", 5000, 0, 1e12).crescer();
    nota(corpo, "Toque nos itens da mochila para pôr ou tirar da oferta (2 escolhidos):");
    auto& g = corpo.criar<Fluxo>(5, 5);
    // Held by value, so that the items the loop refers to stay alive.
    const Valor itens = ariana()["inventory"];
    size_t n = 0;
    // n counts filled places and stops at 23. The comma keeps ++n inside the if, so empty places
    // don't use up a number. The third and the thirteenth item are marked, which fits the two
    // chosen ones in the note above.
    for (const Valor& it : itens.elementos())
        if (!it.nulo() && n < 23) slot_item(g, it, em_toque() ? 44 : 34).escolhido = n == 2 || n == 12, ++n;
    nota(corpo, "O juiz pode aceitar ou recusar — aceitar não o obriga a inocentar nem a dar a pena menor.");
}

void win(JanelasHud& janelas, Coluna& corpo) {
    auto& e = janelas.estado<NoJuri>();
    // The window must be open under this name, since both its width and its foot are reached
    // through it.
    Janela& j = *janelas.aberta("julgamento");
    j.por_largura(em_toque() ? 560 : LARGURA);
    // Indexed by the value of Vez, so the order must follow the enum.
    constexpr const char* FASES[] = {"Votação", "Suborno?", "Decisão do juiz", "Resultado"};
    auto& topo = corpo.criar<Linha>(8);
    rot(topo, "Fase:", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(topo, FASES[static_cast<int>(e.vez)], 19, TITULO, 900).crescer();
    // A closed trial has nothing left to wait for, so the countdown is left out.
    if (e.vez != Vez::Fim) {
        auto& t = contagem(topo, e.ate, duracao::relogio);
        Letra l = t.letra();
        l.tamanho = 22;
        t.por_letra(l);
    }
    gente(corpo, e.vez);

    Fluxo& pe = *j.pe;
    // Adds a block to the foot and returns the row for its answers. An empty question leaves out
    // the label, so no blank line stands above the buttons.
    const auto respostas = [&](const char* pergunta) -> Linha& {
        auto& c = pe.criar<Coluna>(6);
        c.crescer();
        if (*pergunta) rot(c, pergunta, 14, TEXTO, 800);
        return c.criar<Linha>(10);
    };
    switch (e.vez) {
        case Vez::Voto: {
            ata(corpo,
                {"Sessão aberta. Juiz: Dona Custódia. 10 jurado(s). Conversa por 4 min.",
                 "Fim da conversa: os jurados votam."},
                170);
            nota(corpo, "Fale no júri pelo chat (aba Júri).");
            auto& l = respostas("Seu voto:");
            resposta(l, "Culpado", Tom::Perigo);
            resposta(l, "Inocente", Tom::Segundo);
            break;
        }
        case Vez::Oferta: {
            oferta(corpo);
            auto& l = respostas("");
            resposta(l, "Não oferecer", Tom::Comum);
            resposta(l, "Oferecer", Tom::Principal);
            break;
        }
        case Vez::Juiz: {
            ata(corpo,
                {"Votação dos jurados: 6 CULPADO × 4 INOCENTE.", "Maioria CULPADO: o juiz define a pena.",
                 "O réu ofereceu uma negociação ao juiz.", "Escolha a pena: 30, 60, 120 min."},
                150);
            // The same 6 against 4 that the first line of the record states; the two are written
            // separately.
            corpo.criar<Placar>(6, 4);
            nota(corpo, "Fale no júri pelo chat (aba Júri).");
            auto& l = respostas("Sua decisão:");
            for (const char* pena : {"30 min", "1 h", "2 h"}) resposta(l, pena, Tom::Comum);
            break;
        }
        case Vez::Fim: {
            corpo.criar<Placar>(3, 7);
            auto& p = corpo.criar<Painel>(Fundo{
                .caixa = {.fundo = "#2c4a1c", .borda = BOM, .largura = 2}, .degrau = 2, .margem = {14, 16}});
            auto& c = p.criar<Coluna>(4);
            rot(c, "Inocente", 32, INOCENTE, 900).alinhar(Alinhar::Centro);
            texto_rico(c, Rico("Você foi liberado."), 14, TEXTO, true);
            ata(corpo,
                {"Fim da conversa: os jurados votam.", "Votação dos jurados: 3 CULPADO × 7 INOCENTE.",
                 "Maioria INOCENTE: o réu está liberado."},
                110);
            resposta(respostas(""), "Sair do julgamento", Tom::Principal);
            break;
        }
    }
}

// The window at the side, or below on a phone that stands, and the court in the middle of what is left.
void encostar(Hud& hud) {
    // The sizes are read a tenth of a second after opening and not at once, because the place
    // depends on what the window measures by then.
    hud.depois(0.1, [&hud] {
        Janela* j = hud.janelas->aberta("julgamento");
        const Vec2 host = hud.janelas->tamanho(), t = j->tamanho();
        CameraJogo& camera = *hud.jogo.camera;
        // With touch the window sits at the foot of the screen, centred, and the camera is shifted
        // along the height instead of the width.
        if (hud.toque) {
            j->posicao = {(host.x - t.x) / 2, host.y - t.y - 26};
            camera.desvio = Vec2(0, palco().pixels().y * 0.145) / camera.zoom;
        } else {
            // 12 from the right edge and 40 above the middle, but no nearer to the top than 12: a
            // host 720 high and a window of 660 give 30 - 40 = -10, so 12 is used.
            j->posicao = {host.x - t.x - 12, std::max(12.0, (host.y - t.y) / 2 - 40)};
            // Divided by the zoom so that the shift on screen stays the same: at zoom 2, 134
            // becomes 67.
            camera.desvio = Vec2(134, 0) / camera.zoom;  // beside the chat too
        }
    });
}

void abrir(Hud& hud, Vez vez) {
    montar_corte(hud, vez);
    auto& e = hud.janelas->estado<NoJuri>();
    // Has to be set before the window opens, since win reads both values. 46000 milliseconds leave
    // 46 seconds on the clock.
    e.vez = vez, e.ate = JS::agora() + 46000;
    hud.janelas->provar("julgamento", win);
    hud.janelas->abrir("julgamento");
    hud.chat->dizer({.canal = "juri", .texto = "três de uma vez? foi tocaia", .nome = "Tomé"});
    hud.chat->dizer({.canal = "juri", .texto = "ele estava marcado também", .nome = "Nico"});
    encostar(hud);
}

}  // namespace

void esboco_julgamento(Hud& hud) { abrir(hud, Vez::Voto); }
void esboco_julgamento_oferta(Hud& hud) { abrir(hud, Vez::Oferta); }
void esboco_julgamento_juiz(Hud& hud) { abrir(hud, Vez::Juiz); }
void esboco_julgamento_fim(Hud& hud) { abrir(hud, Vez::Fim); }
