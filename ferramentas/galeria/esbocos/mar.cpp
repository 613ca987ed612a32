// Everything that floats: one's own with its cannons and its hold, who stands where on
// it, and the sea from its helm and from its cannon.
#include <algorithm>
#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/habilidades/mira.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/cifras.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/navios.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"

using namespace kit;

namespace {

// The argument is the middle of a file name, such as "CANHAO" or "LEME", so it has to match the
// icon's file to the letter.
Textura habilidade(const char* qual) {
    return tex(frase("assets/icones_v3/extras/ICO_HAB_VEIC_%s_v01.png", qual));
}

// --- one's own ship ---

void lugar(Controle& mar, Vec2 onde, const char* item, std::string dica, bool fixo = false) {
    auto& s = slot_item(mar, item ? dic({{"id", item}, {"qty", 1}}) : Valor(), 42, {},
                        fixo ? tex_item("ITM_CANHAO_NAVAL_v01") : Textura());
    s.canto.clear();
    s.por_lugar({onde, {42, 42}});
    s.opacidade = item ? 1 : 0.75;
    s.por_dica(std::move(dica));
}

// Lays the slots out from the size t, so it must be the same size that the NaAgua under them was
// created with.
void conves(NaAgua& mar, Vec2 t) {
    constexpr const char* PACOTE = "ITM_PACOTE_v01";
    for (int k = 0; k < 6; ++k) {
        const bool esquerda = k < 3;
        // Three rows to a side, at 62, 128 and 194. On the right, 56 is the slot's 42 plus the
        // same margin of 14 as on the left.
        lugar(mar, {esquerda ? 14 : t.x - 56, 62 + 66.0 * (k % 3)},
              k == 2 || k == 5 ? nullptr : "ITM_CANHAO_NAVAL_v01",
              frase("Canhão %s %d", esquerda ? "esq." : "dir.", k % 3 + 1), true);
    }
    // Two columns and four rows, with steps of 46 for slots of 42. The pair is 88 wide, so
    // starting 44 left of the middle centres it. The first five hold a package, as in the "5/8"
    // beside the ship.
    for (int k = 0; k < 8; ++k)
        lugar(mar, {t.x / 2 - 44 + 46 * (k % 2), t.y / 2 - 84 + 46.0 * (k / 2)}, k < 5 ? PACOTE : nullptr,
              "");
    lugar(mar, {t.x / 2 - 21, t.y - 50}, "ITM_RADAR_NAVAL_v01", "Radar");
}

// Builds the body from two halves that may wrap, the ship with its slots and the column of facts,
// and then fills the foot, which belongs to the window and not to corpo.
void win_barco(JanelasHud& janelas, Coluna& corpo) {
    janelas.aberta("barco")->por_largura(720);
    auto& partes = corpo.criar<Fluxo>(20, 14);
    const Vec2 t(em_toque() ? 460 : 300, 344);
    auto& mar = partes.criar<NaAgua>(t, quadro_do_navio("galeao", "N"), 4.5);
    conves(mar, t);

    auto& c = partes.criar<Coluna>(8);
    c.por_minimo({340, 0}), c.crescer();
    auto& nome = c.criar<Linha>(10);
    rot(nome, "Galeão", 19, TITULO, 900);
    selo(nome, "O barco está na água.", "#2f5f86");
    auto& casco = c.criar<BarraV3>(TonsDeBarra{"#ffcf6b", "#d99a2b", "#9a5a1c", "#3a2410"});
    casco.por_minimo({0, 20});
    // The bar's filling comes from the two numbers and its words from the text, so they have to be
    // changed together.
    casco.definir(3120, 4000, "casco 3.120/4.000");
    auto& n = cifras(c);
    cifra(n, "4/6", "canhões");
    cifra(n, "5/8", "pacotes");
    espaco(c, 2);
    h4(c, "Seu posto");
    rot(c, "Você está no leme (o navio anda, sem atirar).", 13, TEXTO, 700).quebrar();
    auto& b = c.criar<Fluxo>(8, 8);
    for (const auto& [icone, diz] :
         {std::pair("CANHAO", "Ir para um canhão (4 livres)"), std::pair("RADAR", "Ir para o radar")})
        estilo_btn(botao(b, diz, {}), 12, 3, 7).por_icone(habilidade(icone), {24, 24});
    espaco(c, 2);
    nota(c,
         "Clique numa posição de canhão para instalar/tirar um Canhão Naval (craft no Estaleiro). Cada "
         "canhão instalado é 1 lugar (1 jogador atira com ele); o leme é de quem dirige; sem ninguém no leme "
         "o navio não anda. Pacotes: pegue clicando no espaço (perto do barco); guarde pelo inventário (I).");

    auto& pe = *janelas.aberta("barco")->pe;
    botao(pe, "Guardar barco (portal)", {});
    // The growing gap takes the spare width and pushes the main button to the far end.
    pe.criar<Espaco>().crescer();
    botao(pe, "Retirar", {}, Tom::Principal).por_minimo({200, 0});
}

// --- who stands where ---

struct Posto {
    const char *icone, *nome, *quem, *nota;
    bool aberto;
};

void win_lugares(JanelasHud& janelas, Coluna& corpo) {
    janelas.aberta("lugares")->por_largura(620);
    auto& topo = corpo.criar<Linha>(14);
    topo.criar<NaAgua>(Vec2(150, 92), quadro_do_navio("galeao", "L"), 1.5);
    auto& c = topo.criar<Coluna>(4, Alinhar::Centro);
    c.crescer();
    rot(c, "Galeão de Brás", 19, TITULO, 900);
    auto& n = c.criar<Linha>(8);
    rot(n, "tripulantes", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(n, "3/6", 18, TEXTO, 900);
    auto& g = grade_auto(corpo, 270);
    for (const Posto& p :
         {Posto{"LEME", "Leme", "Brás", "(só com a permissão do dono)", false},
          Posto{"CANHAO", "Canhão 1", "Lia Remendo", "", false},
          Posto{"CANHAO", "Canhão 2", "você", "", false}, Posto{"CANHAO", "Canhão 3", "", "", true},
          Posto{"CANHAO", "Canhão 4", "", "", true}, Posto{"RADAR", "Luneta (radar)", "Candeia", "", false},
          Posto{"PASSAGEIRO", "Tripulante", "", "anda junto no convés", true}}) {
        // One's own place is known by the word "você" in quem. Its card is the chosen one and has
        // no button to go there.
        const bool eu = std::string_view(p.quem) == "você";
        auto& f = ficha(g, eu);
        f.figura.criar<Figura>(habilidade(p.icone), Vec2(48, 48));
        rot(f.texto, p.nome, 14, TEXTO, 800);
        // An empty quem reads "livre" and is dimmed; one's own name is green and the others' are
        // cyan.
        rot(f.texto, *p.quem ? p.quem : "livre", 13, eu ? Cor("#7cf29a") : *p.quem ? CIANO : APAGADO, 700);
        if (*p.nota) rot(f.texto, p.nota, 12, APAGADO, 600).quebrar();
        if (!eu) estilo_btn(botao(f.valor, "Ir", {}), 13, 2, 8).por_ativo(p.aberto);
    }
}

// --- repairing ---

void win_estaleiro(JanelasHud& janelas, Coluna& corpo) {
    Janela& j = *janelas.aberta("shop");
    j.titulo_trocar("Construtor Naval");
    j.por_feitio(Janela::Feitio::Comum, 560);
    auto& partes = corpo.criar<Fluxo>(18, 12);
    partes.criar<NaAgua>(Vec2(em_toque() ? 460 : 220, 170), quadro_do_navio("galeao", "L"), 2.5);
    auto& c = partes.criar<Coluna>(10, Alinhar::Centro);
    c.por_minimo({270, 0}), c.crescer();
    struct Parte {
        const char *nome, *diz;
        double f;
    };
    // diz is what one reads and f what the bar fills, so they must agree: 1.180 of 4.000 is 0.295.
    // That lies under 0.3, so the hull alone turns to the alarming colours. 4.0 keeps the last
    // division from being one of whole numbers, which would give 0.
    for (const Parte& p : {Parte{"Casco", "1.180/4.000", 0.295}, Parte{"Leme", "64%", 0.64},
                           Parte{"Velas", "41%", 0.41}, Parte{"Canhões", "4/6", 4.0 / 6}}) {
        auto& l = c.criar<Coluna>(3);
        auto& cima = l.criar<Linha>(8);
        rot(cima, p.nome, 13, APAGADO).crescer();
        rot(cima, p.diz, 15, p.f < 0.3 ? RUIM : TEXTO, 900);
        barra_fina(l, p.f, p.f < 0.3 ? HP : OURO);
    }
    carteira(*j.pe).crescer();
    botao(*j.pe, "Reparar navio (grátis no estaleiro)", {}, Tom::Principal);
}

// --- at sea ---

void a_bordo(Hud& hud, const std::string& tipo, const char* dir, const char* estado = "navegando") {
    // Static, so that what prender returns lives on after this call; a later call replaces it.
    static Jogador::Amarra a_bordo;
    a_bordo = hud.jogo.jogador->prender({.por = "barco", .escondido = true, .sem_corpo = true});
    por_navio(hud, tipo, hud.jogo.jogador->posicao, dir, estado);
    hud.jogo.naval->a_bordo = dic({{"tipo", tipo}});  // the way to the next quest pauses at sea
    hud.jogo.jogador->nome.clear();                   // the ship bears it
    ::estado().character.por("buffs", lista());
}

struct Contato {
    const char* nome;
    Vec2 onde;  // shares of the range
    bool amigo;
};

// Who sails beyond the edge of the screen. North is above.
class Radar : public Controle {
  public:
    // The drawing uses a fixed middle of 75, 75 and fixed radii, so this size and those numbers go
    // together. The metal rim, 72 + 3, just reaches the edge.
    explicit Radar(std::vector<Contato> l) : l_(std::move(l)) { por_minimo({150, 150}); }
    // The sweep goes by time passed and not by frames, so it turns equally fast at a low frame
    // rate.
    void ao_quadro(double dt) override { idade_ += dt; }
    void desenhar(Pintor& p) override {
        const Vec2 m(75, 75);
        const double raio = 72;
        desenhar_redonda(p, m, raio + 3, METAL);
        p.disco(m, raio - 2, "#0f3a2a", "#08231a");
        for (const double r : {24.0, 48.0, 70.0}) p.anel(m, r, Cor("#3f9a6a").com_alfa(0.5), 1);
        p.linha(m - Vec2(70, 0), m + Vec2(70, 0), Cor("#3f9a6a").com_alfa(0.3));
        p.linha(m - Vec2(0, 70), m + Vec2(0, 70), Cor("#3f9a6a").com_alfa(0.3));
        const double a = 2 * idade_;
        // Fourteen slices of 0.06 radians trail behind the beam, fading from 0.3 by 0.02 each to
        // 0.04 at the last.
        for (int i = 0; i < 14; ++i)
            p.fatia(m, 70, a - 0.06 * (i + 1), a - 0.06 * i, Cor("#6df2a8").com_alfa(0.3 - 0.02 * i));
        p.ret(Ret::ao_redor(m, {5, 5}), BRANCO);
        for (const Contato& c : l_) {
            // A share of 1 lies at 66, within the outer ring of 70, so a ship at the limit is
            // still on the dial. A contact at 0.42, -0.3 comes to about 28 right of the middle and
            // 20 above it.
            const Vec2 q = m + c.onde * 66;
            const Cor cor = c.amigo ? Cor("#4aa3ff") : Cor("#ff4a4a");
            p.disco(q, 5.5, BORDA), p.disco(q, 4, cor);
            // The box is 100 wide and starts 50 to the left, which centres the name over its dot.
            escrever(p, c.nome, Ret(q.x - 50, q.y - 19, 100, 14),
                     {.fonte = Fontes::texto(800),
                      .tamanho = 11,
                      .cor = misturar(cor, BRANCO, 0.5),
                      .contorno = BORDA,
                      .contorno_largura = 2.5});
        }
    }

  private:
    std::vector<Contato> l_;
    double idade_ = 0;
};

// Hangs the dial and a plate under it as one column. The count on the plate is plain text and has
// to match the list of contacts.
void por_radar(Hud& hud) {
    auto& c = hud.pendurar<Coluna>(Canto::Lado, 1, 2);
    c.criar<Radar>(std::vector<Contato>{
        {"Mercante", {0.42, -0.3}, true}, {"Galeão", {-0.55, -0.42}, false}, {"Pesca", {0.1, 0.66}, false}});
    auto& l = c.criar<Painel>(plaqueta());
    l.encaixar(Encaixe::Centro, Encaixe::Inicio);
    rot(l, "Radar · 3 barco(s)", 12, TEXTO, 700);
}

// Where the cannon reaches, and where the ball will fall.
class MiraDoCanhao : public Visual {
  public:
    // frente is the angle the cannon faces, in radians, and onde the aim, measured from this
    // object's own position.
    MiraDoCanhao(double frente, Vec2 onde) : frente_(frente), onde_(onde) { ordem = -30; }
    void desenhar(Pintor& p) override {
        // The reach is 256 long, and the aims used in esboco_canhao lie about 177 and 181 away, so
        // the round mark falls within it.
        pintar_area(p, {.ang = frente_, .longe = 8 * 32, .cone = PI / 2}, "#bfe8ff");
        pintar_area(p, {.onde = onde_, .raio = 2.5 * 32}, "#7ddc62");
        p.disco(onde_, 5, BORDA), p.disco(onde_, 3.5, BRANCO);
        // The way of the ball, in an arc.
        std::vector<Vec2> voo;
        // Twenty-one points along the straight way to the aim, lifted by a half sine that is 0 at
        // both ends and 44 in the middle. For an aim at 168, -54 the middle point is 84, -71, as
        // up is negative.
        for (int i = 0; i <= 20; ++i) voo.push_back(onde_ * (i / 20.0) - Vec2(0, std::sin(PI * i / 20) * 44));
        p.linhas(voo, Cor(0, 0, 0, 0.35), 4, {.traco = 8, .vao = 7});
        p.linhas(voo, BRANCO.com_alfa(0.9), 2, {.traco = 8, .vao = 7});
    }

  private:
    double frente_;
    Vec2 onde_;
};

}  // namespace

void esboco_barco(Hud& hud) {
    por_navio(hud, "galeao", hud.jogo.jogador->posicao + Vec2(-316, 70), "L", "parado");
    // provar gives the window its builder under this name, so it goes before abrir.
    hud.janelas->provar("barco", win_barco);
    hud.janelas->abrir("barco");
}

void esboco_estaleiro(Hud& hud) {
    hud.janelas->provar("shop", win_estaleiro);
    hud.janelas->abrir("shop");
}

void esboco_lugares(Hud& hud) {
    // Goes aboard first; the bar of the vehicle and the window are then laid over the scene at
    // sea.
    a_bordo(hud, "galeao", "L");
    por_barra_do_veiculo(hud, {"canhao", "lugares"});
    hud.janelas->provar("lugares", win_lugares);
    hud.janelas->abrir("lugares");
}

void esboco_navegando(Hud& hud) {
    gente_de_ariana(hud);
    // The spot where a_bordo puts the ship, used again for its name and as the origin of the
    // friend's ship.
    const Vec2 eu = hud.jogo.jogador->posicao;
    a_bordo(hud, "galeao", "L");
    por_nome_do_navio(hud, "Ariana", eu, "#bfe3ff", 0.78);
    // A touch screen has its room below the hero, so the friend sails further down there and
    // further to the side elsewhere.
    const Vec2 amigo = eu + (hud.toque ? Vec2(-70, 170) : Vec2(-166, 76));
    por_navio(hud, "mercante", amigo, "NE");
    por_nome_do_navio(hud, "Brás", amigo, "#bfe3ff");
    por_radar(hud);
    por_barra_do_veiculo(hud, {"acelerar", "sair", "guardar", "lugares", "comando"});
}

void esboco_canhao(Hud& hud) {
    gente_de_ariana(hud);
    // The aim is measured from the hero, and it has to suit the way the ship and the cannon face:
    // down on a touch screen, with "S" and PI / 2, and to the right otherwise, with "L" and 0.
    const Vec2 eu = hud.jogo.jogador->posicao, alvo = hud.toque ? Vec2(44, 176) : Vec2(168, -54);
    a_bordo(hud, "galeao", hud.toque ? "S" : "L", "parado");
    por_nome_do_navio(hud, "Ariana", eu, "#bfe3ff", 0.78);
    hud.jogo.mundo->criar<MiraDoCanhao>(hud.toque ? PI / 2 : 0, alvo).posicao = eu - Vec2(0, 20);
    // The enemy is placed from the same aim. As the aiming mark starts 20 above the hero, the
    // ship's position is 6 to the right of the ball's end and 24 below it.
    por_navio(hud, "galeao", eu + alvo + Vec2(6, 4), "SO");
    por_nome_do_navio(hud, "Corvo Ladino", eu + alvo + Vec2(6, 4), "#ff3b3b");
    por_barra_do_veiculo(hud, {"canhao", "lugares"});
}
