// Where players fight each other: the arena with its call, its field and its end, and the lands where anybody
// may. Who is against whom must be plain without reading: two colours, and a ring under every foot.
#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/relogio.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/seta.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/cifras.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"
#include "motor/palco/pintor.h"

using namespace kit;

namespace {

// Shared by the scoreboard, the rings and the role line, so a change here keeps them in step.
constexpr Cor VERMELHO = "#e8553b", AZUL = "#4a9ee8";

// --- the call ---

void chamar(Hud& hud) {
    // Only "titulo" and "linhas" are read below; "quando" plays no part in the card.
    const Valor m =
        json_ou_nulo(R"({"quando": "abriu", "titulo": "Guerra das Bandeiras: inscrições abertas!", "linhas": [
        "Começa às 20:00. Inscreva-se com o Mestre da Arena, nas capitais.",
        "Precisa de 2 a 30 inscritos online. Prêmio em ouro e XP para todos."]})");
    Rico texto;
    // The break goes before each line but the first, so two lines make one break and none is left
    // hanging at the end.
    for (const Valor& l : m["linhas"].elementos()) texto += (texto.vazio() ? Rico() : Rico("\n")) + esc(l);
    hud.avisos->cartao({.chave = "evento",
                        .titulo = m["titulo"].texto(),
                        .texto = texto,
                        .medalha = textura("assets/ui/UI_ICONE_ESPADA_v01.png"),
                        .respostas = {{"Entendi"}}});
}

// --- signing up ---

struct Evento {
    // The id is the key into the "eventos" table, where name, hour, text, prizes and minimum come
    // from; fase is shown just as it is written here.
    const char *id, *fase;
    // Two separate switches: aberto sets the colours and whether there is a foot at all, inscrito
    // marks the card and picks the button.
    bool aberto, inscrito;
    int inscritos;
    // Give both lines: an entry left out would be a null pointer, and um_evento hands each one to
    // marcado as %s.
    std::array<const char*, 2> como;
};

// Builds one card from top to bottom: banners, name and hour, rules, prizes, then the foot for
// signing up. What the game's data knows is looked up by e.id; only the state of the moment comes
// from e.
void um_evento(Controle& em, const Evento& e) {
    const Valor d = dados().obter("eventos")["eventos"][e.id];
    auto& c = cartao_v3(em, e.inscrito);
    auto& topo = c.criar<Linha>(10);
    // Through string_view the letters are compared; two const char* would compare addresses.
    const bool guerra_ = std::string_view(e.id) == "guerra";
    auto& figura = topo.criar<Linha>(0);
    // The war shows both banners; any other event shows just the one whose name begins with R. The
    // name goes into the picture's id, as in VIL_ESTANDARTE_REREZ_01_v01.
    for (const char* cor : {"REREZ", "ZAVIVU"})
        if (guerra_ || *cor == 'R')
            figura.criar<Figura>(tex(frase("VIL_ESTANDARTE_%s_01_v01", cor)).regiao({0, 4, 40, 60}),
                                 Vec2(40, 60));
    auto& nome = topo.criar<Coluna>(4, Alinhar::Centro);
    nome.crescer();
    rot(nome, d["nome"].texto(), 17, TITULO, 900).quebrar();
    auto& fase = nome.criar<Linha>(8);
    selo(fase, e.fase, e.aberto ? Cor("#3f6a24") : Cor(ELEVADO));
    auto& hora = topo.criar<Coluna>(0);
    rot(hora, d["horario"].texto(), 24, e.aberto ? OURO : APAGADO, 900).alinhar(Alinhar::Fim);
    rot(hora, "todo dia", 12, APAGADO, 600).alinhar(Alinhar::Fim);
    texto_rico(c, esc(d["texto"]), 13);
    for (const char* l : e.como) texto_rico(c, marcado("•  %s", l), 12, APAGADO);
    // One column for each outcome; k is the key into the prizes of the data and diz the word shown
    // under them, so the keys must match the data and the words are free.
    auto& premios = cifras(c.criar<Margem>(Quatro(0, 4, 0, 0)));
    for (const auto& [k, diz] : {std::pair("vencedor", "Vencedor"), std::pair("empate", "Empate"),
                                 std::pair("perdedor", "Participação")}) {
        auto& p = premios.criar<Coluna>(0);
        dinheiro(p, d["premios"][k]["ouro"].real(), 15);
        rot(p, frase("+ %s XP", fmt(d["premios"][k]["xp"].real())), 12, CIANO, 700);
        rot(p, diz, 12, APAGADO, 600);
    }
    // A closed event ends with its prizes: no count, no minimum and no button, so its inscritos is
    // never seen.
    if (!e.aberto) return;
    auto& pe = c.criar<Linha>(10);
    auto& n = pe.criar<Linha>(6);
    n.crescer(), n.encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(n, std::to_string(e.inscritos), 18, TEXTO, 900);
    rot(n, frase("inscrito(s), mínimo %s", d["min"]), 12, APAGADO, 600)
        .encaixar(Encaixe::Inicio, Encaixe::Centro);
    // Label and tone hang on the same flag, so that leaving never looks like the main thing to
    // press.
    botao(pe, e.inscrito ? "Sair da inscrição" : "Inscrever-se", {},
          e.inscrito ? Tom::Comum : Tom::Principal);
}

// Fills the body of the "shop" window; esboco_arena hands it over. The window must be open by
// then, for the pointer that aberta gives is used straight away.
void win_mestre(JanelasHud& janelas, Coluna& corpo) {
    Janela& j = *janelas.aberta("shop");
    j.titulo_trocar("Mestre da Arena");
    j.por_feitio(Janela::Feitio::Comum, 780);
    nota(corpo,
         "Todo dia, dois eventos no campo da Arena. Inscreva-se aqui quando as inscrições abrirem (15 min "
         "antes). No evento o PvP vale só contra o adversário, sem PK e sem perder nada.");
    auto& g = grade_auto(corpo, 340, 12);
    // Open and not signed up: green badge, golden hour, the count of 12 and the button to sign up.
    um_evento(g, {"guerra",
                  "Inscrições abertas",
                  true,
                  false,
                  12,
                  {"Cada inimigo derrotado vale um ponto para o seu time.",
                   "Quem cai volta em cinco segundos, do lado da sua bandeira."}});
    // Closed, so um_evento returns before the foot and the zero here is not drawn.
    um_evento(g, {"cacada",
                  "Fechado",
                  false,
                  false,
                  0,
                  {"Presa: fique longe do centro sem sair do campo, e os pontos correm.",
                   "Caçador: alcance a sua presa. Só a sua."}});
    texto_rico(corpo,
               Rico("[b]Onde acontece:[/b] no campo da Arena, na Ilhota do Empate\n[b]Inscrição:[/b] com o "
                    "Mestre da Arena, nas capitais, a partir de 15 min antes do horário. Fique online: na "
                    "hora o jogo leva você ao campo."),
               12, APAGADO);
}

// --- the field ---

// Red and blue at their sides, the time between them.
class PlacarDaArena : public Controle {
  public:
    // ate is a moment on the clock of JS::agora(), in milliseconds, not a length of time; zero
    // means that there is no clock to show.
    PlacarDaArena(int vermelho, int azul, double ate) : v_(vermelho), a_(azul), ate_(ate) {
        // At this least width the sides get (340 - 92) / 2 = 124 each, and 100 for the writing
        // once 12 is taken off at both ends.
        por_minimo({340, 44});
    }
    void desenhar(Pintor& p) override {
        const Ret r = p.em_pixels(area());
        // The middle keeps its 92 and the two sides share what is left, so a wider board widens
        // the teams and not the clock.
        const double meio = 92, lado = (r.w - meio) / 2;
        const Fonte::Ref f = Fontes::texto(900);
        // Draws one side. Name and count share the same inner box with opposite alignments, so
        // they stand at its two ends; esquerda swaps them, which puts both counts next to the
        // clock.
        const auto time = [&](double x, Cor cor, const char* nome, int n, bool esquerda) {
            caixa_em_degraus(p, {x, r.y + 4, lado, r.h - 8}, 2, misturar(cor, BRANCO, 0.12),
                             misturar(cor, BORDA, 0.35));
            const Ret dentro(x + 12, r.y + 4, lado - 24, r.h - 8);
            escrever(p, nome, dentro,
                     {.fonte = f,
                      .tamanho = 13,
                      .cor = BRANCO.com_alfa(0.9),
                      .contorno = BORDA.com_alfa(0.6),
                      .contorno_largura = 2},
                     esquerda ? Alinhar::Inicio : Alinhar::Fim);
            escrever(p, std::to_string(n), dentro,
                     {.fonte = f, .tamanho = 24, .cor = BRANCO, .contorno = BORDA, .contorno_largura = 3},
                     esquerda ? Alinhar::Fim : Alinhar::Inicio);
        };
        time(r.x, VERMELHO, "Vermelho", v_, true);
        // Starts past the first side and the middle: at a width of 340 that is 216, and 124 more
        // reach the right edge.
        time(r.x + lado + meio, AZUL, "Azul", a_, false);
        // Held at zero once the moment has passed, so the clock never runs into negative time.
        // With ate_ at zero it writes a "×" between the counts, as the end panel does.
        escrever(p, ate_ > 0 ? duracao::relogio(std::max(0.0, ate_ - JS::agora())) : "×",
                 Ret(r.x + lado, r.y, meio, r.h),
                 {.fonte = f, .tamanho = 24, .cor = OURO, .contorno = BORDA, .contorno_largura = 3});
    }

  private:
    int v_, a_;
    double ate_;
};

// A strip at the top in three layers: name, whatever meio puts into the column, and the role. meio
// is called at once, while the strip is being built, so its piece lands between the two texts.
void faixa(Hud& hud, const char* nome, std::function<void(Coluna&)> meio, const char* papel, Cor cor) {
    auto& p = hud.pendurar<Painel>(Canto::Topo, 2, moldura_hud({12, 6, 12, 8}));
    auto& c = p.criar<Coluna>(3);
    rot(c, nome, 12, APAGADO, 700).alinhar(Alinhar::Centro);
    meio(c);
    auto& r = rot(c, papel, 14, cor, 800);
    r.alinhar(Alinhar::Centro), r.quebrar();
}

// Under the feet of everybody on the field.
class AroDoTime : public Visual {
  public:
    explicit AroDoTime(Cor cor, bool eu = false) : cor_(cor), eu_(eu) { ordem = -38; }
    void desenhar(Pintor& p) override {
        // Squashes height to 0.55, so the circle of radius 17 lies on the ground as an oval of 17
        // by 9.35. It is kept in g so that it holds for all the drawing below.
        const auto g = p.com(Transforma{{1, 0}, {0, 0.55}, {}});
        p.disco({}, 17, cor_.com_alfa(0.3));
        // The dark ring goes first and is wider, 6 against 3.5, so that it shows as an edge on
        // both sides of the colour. The other way round it would cover it.
        p.anel({}, 17, BORDA.com_alfa(0.6), 6);
        p.anel({}, 17, cor_, 3.5);
        if (eu_) p.anel({}, 21.5, BORDA.com_alfa(0.6), 5), p.anel({}, 21.5, BRANCO, 2.5);
    }

  private:
    Cor cor_;
    bool eu_;  // one's own has a white one around it
};

// Places are offsets from the hero. Each ring is a thing of the world by itself, put down once at
// the same offset as its person; it does not follow anyone who walks away.
void lutar(Hud& hud, std::initializer_list<std::pair<Gente, Cor>> todos) {
    const auto aro = [&](Vec2 onde, Cor cor) {
        hud.jogo.mundo->criar<AroDoTime>(cor).posicao = hud.jogo.jogador->posicao + onde;
    };
    // The hero is not in the list, so this ring is laid apart; he is red in every fight drawn
    // here.
    hud.jogo.mundo->criar<AroDoTime>(VERMELHO, true).posicao = hud.jogo.jogador->posicao;
    // People go in one by one so that each gets the ring of the same pair.
    for (const auto& [g, cor] : todos) por_gente(hud, {g}), aro(g.onde, cor);
}

// Writes into the shared character, so the buffs stay gone for whatever is drawn afterwards.
void calar(Hud& hud) {
    hud.jogo.naval->a_bordo = dic({{"tipo", ""}});  // quiets the way to the next quest
    ::estado().character.por("buffs", lista());
}

void guerra(Hud& hud) {
    calar(hud);
    // Four against four, counting the hero among the reds. The blues stand at 104 or more to his
    // right and look left, the reds at 66 or less and look right, so the sides can be told apart
    // by place too.
    lutar(hud, {{{"Brás", "warrior", {66, -26}, "right", 71, "", "", "attack"}, VERMELHO},
                {{"Lia Remendo", "healer", {-74, 30}, "right", 94}, VERMELHO},
                {{"Tomé", "arqueiro", {-30, 88}, "right", 80, "", "", "attack"}, VERMELHO},
                {{"Nico", "bruxo", {214, -64}, "left", 66, "", "", "attack"}, AZUL},
                {{"Candeia", "assassin", {116, -22}, "left", 35, "", "", "attack"}, AZUL},
                {{"Rosa Vento", "sobrevivente", {196, 52}, "left", 88, "", "", "attack"}, AZUL},
                {{"Zeca Rédea", "berserker", {104, 66}, "left", 52}, AZUL}});
}

// --- the end ---

void vitoria(Hud& hud) {
    auto& p = hud.pendurar<Painel>(Canto::Topo, 2, moldura_hud({24, 10, 24, 14}));
    // A copy: the gold border shows only once por_fundo gives it back to the panel.
    Fundo f = p.fundo();
    f.caixa.borda = OURO, f.borda_luz = "#fff1cf";
    p.por_fundo(f);
    auto& c = p.criar<Coluna>(6);
    c.criar<Rotulo>("Você venceu!", Letra{.fonte = Fontes::texto(900),
                                          .tamanho = em_toque() ? 30.0 : 38.0,
                                          .cor = OURO,
                                          .contorno = BORDA,
                                          .contorno_largura = 3})
        .alinhar(Alinhar::Centro);
    rot(c, "Guerra das Bandeiras", 14, APAGADO, 700).alinhar(Alinhar::Centro);
    // The zero leaves the board without a clock, since the fight is over.
    c.criar<PlacarDaArena>(18, 14, 0);
    auto& premio = c.criar<Linha>(18, Alinhar::Centro);
    dinheiro(premio, 1500, 20);
    rot(premio, "+ 4.000 XP", 20, CIANO, 900);
}

// --- where anybody may attack ---

// The frame of the region panel takes the colour of the danger, and so does its first line.
void cercar(Hud& hud, Cor cor) {
    // Looks at the direct children only and changes those that are a Painel; the cast gives null
    // for the others and they are passed over. The children stay in the region panel's keeping.
    for (const auto& filho : hud.regiao->filhos())
        if (auto* p = dynamic_cast<Painel*>(filho.get())) {
            Fundo f = p->fundo();
            f.caixa.borda = cor, f.borda_luz = misturar(cor, BRANCO, 0.4);
            p->por_fundo(f);
        }
}

}  // namespace

void esboco_arena_aviso(Hud& hud) {
    gente_de_ariana(hud);
    chamar(hud);
}

void esboco_arena(Hud& hud) {
    // The body is handed over before the window opens, so that the opening finds it.
    hud.janelas->provar("shop", win_mestre);
    hud.janelas->abrir("shop");
}

void esboco_arena_campo(Hud& hud) {
    guerra(hud);
    // 196000 ms ahead, so the clock starts at 3 minutes and 16 seconds. The moment is taken when
    // faixa runs the function.
    faixa(
        hud, "Guerra das Bandeiras", [](Coluna& c) { c.criar<PlacarDaArena>(14, 11, JS::agora() + 196000); },
        "Time Vermelho", misturar(VERMELHO, BRANCO, 0.25));
}

void esboco_arena_cacada(Hud& hud) {
    calar(hud);
    // One point serves the prey, its ring and the arrow, so the three agree. On touch it lies less
    // to the side and further down.
    const Vec2 presa = hud.toque ? Vec2(86, 150) : Vec2(206, 66);
    lutar(hud, {{{"Nico", "bruxo", presa, "right", 58, "", "", "run"}, AZUL}});
    // The goal is worked out once, when the arrow is made, and kept by the function; the arrow
    // goes on pointing at that spot even if the hero moves.
    hud.jogo.criar<SetaDoHeroi>(hud.jogo, "#ff5b4a", [la = hud.jogo.jogador->posicao + presa] { return la; });
    hud.pendurar<Relogio>(Canto::Topo, 2, "Caçada do Empate", JS::agora() + 164000)
        .por_linha(negrito("85 ponto(s)\n") +
                   colorido("#ff8a7a", "Caçador — derrube a sua presa (siga a seta)"));
}

void esboco_arena_fim(Hud& hud) {
    guerra(hud);
    // The fight is seen first and the panel comes over it later. The function holds hud by
    // reference, so hud must still be there when it runs.
    hud.depois(3.4, [&hud] { vitoria(hud); });
}

void esboco_perigo(Hud& hud) {
    gente_de_ariana(hud);
    calar(hud);
    por_gente(hud, {{"☠ Corvo Ladino", "assassin", {118, 24}, "left", 72, "Sem Troco", "pk", "idle", 53},
                    {"☠ Vendo Ouro", "berserker", {142, 108}, "left", 91, "Sem Troco", "pk", "idle", 51},
                    {"Nico", "bruxo", {-116, 58}, "right", 64, "", "flag", "idle", 50},
                    {"Brás", "warrior", {-52, -10}, "right", 46, "Sete Pontes"}});
    hud.jogo.pvp->alvo = "s0";
    // The colour comes from the zones in the game's data and not from VERMELHO above, so the frame
    // follows the data if that changes.
    cercar(hud, Cor::de(dados().obter("game")["zones"]["vermelha"].vista()));
}
