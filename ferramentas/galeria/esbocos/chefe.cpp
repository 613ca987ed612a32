// A boss and ten who fight it. What matters is on the ground: where it will hurt, and when. Everything else
// gives way: names are quiet, the bar keeps to the top, warnings stand above the fight.
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/barra_do_chefe.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/perigo.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"
#include "motor/palco/pintor.h"

using namespace kit;

namespace {

// Sets up four still-life scenes around a dungeon boss: a fight under falling circles, a second
// phase with a ring of danger, the moment of its defeat, and a chart of the danger shapes. The
// helpers put figures, a ring for the hero's feet and light into the world, and labels into the
// layer of names. Each scene first goes to its dungeon and only then reads or sets the hero's
// position, since rings and zones are placed from it. Zones share one clock inside their Perigos
// object, which the fights let run in a cycle and the chart holds still.
constexpr double T = Mundo::T;

// The point that is asked whether it stands in a danger: one's own feet. Among ten heroes one finds oneself
// by it.
class MeusPes : public Visual {
  public:
    MeusPes() { ordem = -39; }
    void desenhar(Pintor& p) override {
        // Flattened to 0.55 of its height, so that the circle lies on the ground: 17 to each side,
        // but only about 9 up and down. The guard g keeps this in force until the function ends.
        const Transforma chato{{1, 0}, {0, 0.55}, {}};
        const auto g = p.com(chato);
        p.disco({}, 17, Cor(1, 1, 1, 0.18));
        // The dark ring is 6 wide and the light one over it 3, which leaves a dark edge of 1.5 on
        // both sides, visible on pale and dark floors alike.
        p.anel({}, 17, Cor(0, 0, 0, 0.55), 6);
        p.anel({}, 17, "#f4fbff", 3);
    }
};

// Places the boss named by its key in the data, with its name in its own colour. The figure has to
// come first, because the label is set 4 above its height.
Ator& por_chefe(Hud& hud, const std::string& id, Vec2 onde) {
    const Valor def = dados().obter("bosses")["chefes"][id];
    Ator& a = por_figura(hud, def["sprite"].texto().c_str(), onde);
    auto& l = hud.jogo.cena().nomes->criar<Letreiro>();
    l.linha(0, frase("♛ %s ♛", def["nome"]), Fontes::letra_do_mundo(14, Cor::de(def["cor"].vista())));
    l.posicao = onde - Vec2(0, a.altura() + 4);
    return a;
}

// Nine figures are listed here; the hero is the tenth.
void por_dez(Hud& hud) {
    por_gente(hud, {{"Brás", "warrior", {70, -62}, "right", 61, "Sete Pontes", "", "attack"},
                    {"Lia Remendo", "healer", {-66, 42}, "right", 92, "Sete Pontes"},
                    {"Candeia", "assassin", {196, -86}, "left", 38, "Sete Pontes", "", "attack"},
                    {"Jurema", "druida", {-118, -14}, "right", 84, "Sete Pontes"},
                    {"Zeca Rédea", "berserker", {92, 8}, "up", 47, "", "", "attack"},
                    {"Dona Custódia", "mage", {-34, 96}, "up", 73},
                    {"Tomé", "arqueiro", {214, 62}, "up", 88, "", "", "attack"},
                    {"Rosa Vento", "sobrevivente", {148, 92}, "up", 66},
                    {"Nico", "bruxo", {246, -20}, "left", 55, "", "", "attack"}});
    // The position is taken once, at this moment, so the hero must already stand where the scene
    // wants her.
    hud.jogo.mundo->criar<MeusPes>().posicao = hud.jogo.jogador->posicao;
}

void aviso_do_meio(Hud& hud, std::string texto) {
    auto& r = hud.pendurar<Rotulo>(Canto::Meio, 3, std::move(texto),
                                   Letra{.fonte = Fontes::texto(900),
                                         .tamanho = 26,
                                         .cor = "#ffe08a",
                                         .contorno = BORDA.com_alfa(0.9),
                                         .contorno_largura = 3});
    r.alinhar(Alinhar::Centro), r.quebrar();
}

// Damage numbers fixed around the boss, as offsets from its position; negative y is up. The large
// hit differs in size and colour as well as in its exclamation mark.
void numeros(Hud& hud, Vec2 chefe) {
    struct Numero {
        Vec2 onde;
        const char* texto;
        Cor cor;
        double tamanho;
    };
    for (const Numero& n : {Numero{{-34, -88}, "412", "#ffffff", 13},
                            {{22, -104}, "1.038!", "#ffd24a", 17},
                            {{44, -70}, "377", "#ffffff", 13}}) {
        auto& l = hud.jogo.cena().nomes->criar<Letreiro>();
        l.linha(0, n.texto, Fontes::letra_do_mundo(n.tamanho, n.cor));
        l.posicao = chefe + n.onde;
        l.vez = 100;
    }
}

// --- what it leaves ---

struct Saque {
    const char* id;
    int quantos;
    // Empty for goods without a rarity, but never null: the first character is read to find out.
    const char* raridade;
};

class Subindo : public Visual {
  public:
    // The text and the picture are taken over by moving. An empty texture is allowed and means a
    // line without a picture.
    Subindo(std::string texto, Textura icone, Cor cor)
        : texto_(std::move(texto)), icone_(std::move(icone)), letra_(Fontes::letra_do_mundo(13, cor)) {
        firme = true;
        ordem = 5;
    }
    void desenhar(Pintor& p) override {
        // The pill is centred on the position whatever it holds. With a text 100 wide and a
        // picture, antes is 26, the box starts at -71 and is 142 wide, the picture starts at -65
        // and the text at -37. Without a picture the box starts at -58 and the text at -50.
        const double w = medir(texto_, letra_).x, antes = icone_ ? 26 : 0;
        const Ret fora(-(w + antes) / 2 - 8, -11, w + antes + 16, 22);
        p.caixa(fora, {.fundo = Cor("#14121d").com_alfa(0.82), .raio = 6});
        if (icone_) p.imagem(icone_, Ret(fora.x + 6, -11, 22, 22));
        escrever(p, texto_, Ret(fora.x + 8 + antes, -11, w + 4, 22), letra_);
    }

  private:
    std::string texto_;
    Textura icone_;
    Letra letra_;
};

// Light out of what has fallen.
class Clarao : public Visual {
  public:
    Clarao() { aditivo = true, ordem = -38; }
    // Counts time only to turn the rays.
    void ao_quadro(double dt) override { idade_ += dt; }
    void desenhar(Pintor& p) override {
        constexpr int RAIOS = 12;
        for (int i = 0; i < RAIOS; ++i) {
            // Twelve rays 30 degrees apart, turning by 0.25 radians a second, so a full round
            // takes about 25 seconds. Odd ones are shorter and thinner, which keeps the star from
            // looking like a wheel.
            const double a = idade_ * 0.25 + 2 * PI * i / RAIOS, largo = i % 2 ? 0.07 : 0.12;
            const Vec2 ate = Vec2::do_angulo(a, i % 2 ? 120 : 170);
            // Each ray opens from the centre by the same angle to both sides and fades to nothing
            // at its outer corners, so no hard end shows.
            p.triangulos({{}, ate.girado(-largo), ate.girado(largo)},
                         {LUZ.com_alfa(0.42), LUZ.com_alfa(0), LUZ.com_alfa(0)});
        }
        p.disco({}, 80, LUZ.com_alfa(0.4), LUZ.com_alfa(0));
    }

  private:
    static constexpr Cor LUZ = "#fff1cf";
    double idade_ = 0;
};

}  // namespace

void esboco_chefe(Hud& hud) {
    gente_de_ariana(hud);
    const Vec2 canto = ir_a_masmorra(hud, "colmeia", {960, 1150});
    const Vec2 chefe = canto + Vec2(1082, 1112), eu = hud.jogo.jogador->posicao;
    por_chefe(hud, "melada", chefe);
    por_dez(hud);
    numeros(hud, chefe);

    auto& perigos = hud.jogo.mundo->criar<Perigos>(*hud.jogo.cena().nomes);
    // Seven circles in a row past the hero. They are 1.8 T apart and 3 T across, so neighbours
    // overlap and leave no gap to stand in; every second one lies 10 lower. Each starts 0.26 after
    // the one before.
    for (int i = 0; i < 7; ++i)
        perigos.zonas.push_back(
            {.area = {.onde = eu + Vec2(-190 + i * 1.8 * T, 44 + (i % 2) * 10), .raio = 1.5 * T},
             .nasce = i * 0.26,
             .dura = 0.9});
    // The last circle starts at 6 * 0.26 = 1.56 and ends at 2.46, so the row is complete before
    // the cycle begins again.
    perigos.ciclo = 2.6;

    auto& barra = hud.pendurar<BarraDoChefe>(Canto::Topo, 1, "melada");
    barra.mostrar({.vida = 41260, .maximo = 65000, .lancando = "Favos que Caem"});
    hud.chat->dizer({.canal = "sistema", .texto = "♛ Rainha Melada, Quarenta Mil Filhas acordou!"});
    hud.chat->dizer({.canal = "grupo", .texto = "favos! sai da fila", .nome = "Lia Remendo"});
}

void esboco_chefe_fase2(Hud& hud) {
    gente_de_ariana(hud);
    const Vec2 canto = ir_a_masmorra(hud, "baile", {0, 0});
    const Valor def = dados().obter("masmorras")["masmorras"]["baile"];
    const Vec2 chefe = canto + Vec2(def["chefePos"]["x"].real(), def["chefePos"]["y"].real());
    // Set before the ring is made below, which copies this place. On touch she stands at another
    // offset from the boss.
    hud.jogo.jogador->posicao = chefe + (hud.toque ? Vec2(-62, -96) : Vec2(-104, -46));
    por_chefe(hud, "usura", chefe);
    por_gente(hud, {{"Brás", "warrior", {70, 24}, "right", 61, "Sete Pontes", "", "attack"},
                    {"Lia Remendo", "healer", {-66, 42}, "right", 92, "Sete Pontes"},
                    {"Candeia", "assassin", {146, 36}, "left", 38, "Sete Pontes", "", "attack"},
                    {"Jurema", "druida", {-138, -14}, "right", 84, "Sete Pontes"},
                    {"Zeca Rédea", "berserker", {118, 84}, "up", 47, "", "", "attack"},
                    {"Dona Custódia", "mage", {-34, 106}, "right", 73},
                    {"Tomé", "arqueiro", {214, 92}, "left", 88, "", "", "attack"},
                    {"Rosa Vento", "sobrevivente", {30, 128}, "up", 66},
                    {"Nico", "bruxo", {226, 0}, "left", 55, "", "", "attack"}});
    hud.jogo.mundo->criar<MeusPes>().posicao = hud.jogo.jogador->posicao;
    auto& perigos = hud.jogo.mundo->criar<Perigos>(*hud.jogo.cena().nomes);
    // A ring and not a full circle: inside 2 T of the boss one is spared. It lasts as long as the
    // cycle, so a new one begins when the old one strikes.
    perigos.zonas.push_back({.area = {.onde = chefe, .raio = 6 * T}, .livre = 2 * T, .dura = 1.3});
    perigos.ciclo = 1.3;
    auto& barra = hud.pendurar<BarraDoChefe>(Canto::Topo, 1, "usura");
    barra.mostrar({.vida = 171400, .maximo = 370000, .fase = 2});
    aviso_do_meio(hud, "FASE 2 — Paz? Sabe quanto custa?");
}

// The moment everybody came for: what it leaves rises out of it, one thing after another, each with its
// picture.
void esboco_chefe_derrotado(Hud& hud) {
    gente_de_ariana(hud);
    const Vec2 canto = ir_a_masmorra(hud, "colmeia", {960, 1060}),
               chefe = canto + Vec2(hud.toque ? 1006 : 1052, hud.toque ? 1202 : 1186);
    // Placed by its picture and not through por_chefe, so that no name hangs over the fallen boss.
    Ator& a = por_figura(hud, "BOSS_MELADA_v01", chefe);
    a.tocar("death");
    por_gente(hud,
              {{"Brás", "warrior", hud.toque ? Vec2(-92, 168) : Vec2(-30, 146), "right", 61, "Sete Pontes"},
               {"Lia Remendo", "healer", {-84, 26}, "right", 92, "Sete Pontes"},
               {"Candeia", "assassin", {110, -14}, "down", 38, "Sete Pontes"},
               {"Jurema", "druida", {-112, 98}, "right", 84, "Sete Pontes"}});
    hud.jogo.mundo->criar<Clarao>().posicao = chefe - Vec2(0, 12);
    const std::vector<Saque> saque{
        {"ITM_BOLSA_N20_v01", 3, ""}, {"ITM_ARMA_CAJADO_N20", 1, "Épico"}, {"ITM_GEMA_CRITICO", 1, ""}};
    auto& l = hud.jogo.cena().nomes->criar<Subindo>("+1.840 ouro · +8.900 XP", Textura(), Cor("#ffe9a8"));
    l.posicao = chefe - Vec2(0, 40);
    std::string sub;
    for (size_t i = 0; i < saque.size(); ++i) {
        const Saque& s = saque[i];
        // Builds the words of one line: the count only above one, the rarity only when there is
        // one, as in "3× name" or "name (Épico)". The same words go into the toast.
        const std::string nome = RegrasItens::def(s.id)["name"].texto(),
                          diz = (s.quantos > 1 ? frase("%s× ", s.quantos) : "") + nome +
                                (*s.raridade ? frase(" (%s)", s.raridade) : "");
        auto& linha = hud.jogo.cena().nomes->criar<Subindo>(
            "+ " + diz, tex_item(s.id), *s.raridade ? RAR_NOME(s.raridade) : Cor("#ffd24a"));
        // Gold and experience hang 40 above the boss, the goods at 66, 91 and 116. Steps of 25
        // leave 3 between pills that are 22 high.
        linha.posicao = chefe - Vec2(0, 66 + 25 * static_cast<double>(i));
        sub += (sub.empty() ? "" : " · ") + diz;
    }
    // The text is captured by value, because this function has long returned when the toast
    // appears; hud is held by reference and has to live until then.
    hud.depois(3.2, [&hud, sub] { hud.toast_mostrar("Chefe derrotado!", sub); });
}

// Every shape that bosses draw, each a little further on than the one before it.
void esboco_perigos(Hud& hud) {
    const Valor def = dados().obter("masmorras")["masmorras"]["cartorio"];
    ir_a_masmorra(hud, "cartorio", Vec2(def["chefePos"]["x"].real(), def["chefePos"]["y"].real()));
    const Vec2 eu = hud.jogo.jogador->posicao;
    hud.jogo.mundo->criar<MeusPes>().posicao = eu;
    auto& perigos = hud.jogo.mundo->criar<Perigos>(*hud.jogo.cena().nomes);
    // The clock stands at 1 for the whole chart, and each zone is given a start that makes it look
    // as far along as wanted.
    perigos.parada = true, perigos.idade = 1;
    // Adds one zone that is the fraction f of its way through, with its name below. Since age is 1
    // and the duration 1, f = 0.15 means a start at 0.85. The zone comes by value, so place and
    // times can be filled in here.
    const auto por = [&](const char* nome, Vec2 onde, double f, Zona z) {
        z.area.onde = eu + onde, z.nasce = 1 - f, z.dura = 1;
        perigos.zonas.push_back(z);
        const Mira& a = z.area;
        // How far the shape reaches down: a cone by the sine of its half angle, a corridor by half
        // its width, a circle by its radius. The cone is asked first, because it has a length too.
        // With 4 T and 0.36 that is about 1.41 T, and the name goes 18 lower, under the middle of
        // the length.
        const double baixo = a.cone > 0 ? a.longe * std::sin(a.cone) : a.longe > 0 ? a.meia : a.raio;
        auto& l = hud.jogo.cena().nomes->criar<Letreiro>();
        l.linha(0, nome, Fontes::letra_do_mundo(11));
        l.posicao = a.onde + Vec2(a.longe / 2, baixo + 18);
        l.vez = 100;
    };
    // On a phone that stands, in two columns.
    const bool em_pe = hud.toque;
    // Each shape carries two places, one for the wide chart and one for the narrow; hud.toque
    // picks between them, not the measured screen.
    const auto onde = [em_pe](Vec2 deitado, Vec2 de_pe) { return em_pe ? de_pe : deitado; };
    por("começa", onde({-196, -46}, {-112, -120}), 0.15, {.area = {.raio = 1.5 * T}});
    por("na metade", onde({-90, -46}, {0, -120}), 0.5, {.area = {.raio = 1.5 * T}});
    por("agora!", onde({90, -46}, {112, -120}), 0.9, {.area = {.raio = 1.5 * T}});
    por("o meio salva", onde({212, -36}, {104, 12}), 0.55, {.area = {.raio = 2.1 * T}, .livre = 0.8 * T});
    por("cone", onde({-214, 74}, {-190, 26}), 0.6, {.area = {.longe = 4 * T, .cone = 0.36}});
    por("investida", onde({-66, 84}, {-176, 134}), 0.6, {.area = {.longe = 4 * T, .meia = 0.6 * T}});
    por("poça", onde({112, 88}, {14, 140}), 0.4, {.forma = Zona::Poca, .area = {.raio = 1.1 * T}});
    por("prende os pés", onde({200, 104}, {122, 140}), 0.4,
        {.forma = Zona::Lentidao, .area = {.raio = 1.1 * T}});
}
