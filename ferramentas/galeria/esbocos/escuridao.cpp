// The dungeon where only light counts. Outside every light there are but eyes; what can be struck has a name.
// The interface gives way to the dark: one chip, one way out.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/barra_do_chefe.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/cifras.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"
#include "motor/palco/pintor.h"

using namespace kit;

namespace {

// The draw order shared by eyes and sparks. It has to stay above that of the dark, or both would
// be dimmed with everything else.
constexpr int SOBRE_A_NOITE = 45;
// One purse for the chip at the foot, the prices Ghorn asks and the sum below his goods, so that
// the three agree.
constexpr double FRAGMENTOS = 34;

Valor regras() { return dados().obter("masmorras")["masmorras"]["escuridao"]["escuridao"]; }
Textura fragmento() { return tex_item("ITM_FRAGMENTO_LYCAN_v01"); }

// Each hole is an x and a y in the world, a radius, and a fourth number that is 0.95 in both uses.
// The lambdas hold copies because they are called after this function and its arguments are gone.
void escurecer(Hud& hud, std::vector<std::array<double, 4>> furos, double do_heroi = 1) {
    Clima& c = *hud.jogo.clima;
    c.esc = regras();
    c.esc_fator = [do_heroi] { return do_heroi; };
    c.esc_furos = [furos] { return furos; };
    ::estado().character.por("buffs", lista());
}

// Two points that look at one, brighter than the night.
void olhos(Hud& hud, const char* cid, Vec2 onde, const char* dir) {
    // The eyes are an actor of their own, laid over the body at the same place and facing the same
    // way, so that they can have another draw order.
    auto& a = hud.jogo.mundo->criar<Ator>(cid);
    a.posicao = onde, a.dir = dir, a.ordem = SOBRE_A_NOITE;
    a.tocar("idle", true);
    // Additive drawing adds the sprite's light to what lies below, so its black parts leave no
    // mark. The sprite may be absent, hence the test.
    if (a.sprite()) a.sprite()->aditivo = true;
}

void lycan(Hud& hud, Vec2 onde, const char* dir, bool aceso) {
    Ator& a = por_figura(hud, "MOB_LYCAN_01_v01", onde, dir);
    olhos(hud, "MOB_LYCAN_OLHOS_01_v01", onde, dir);
    // Body and eyes are there for each of them; the name is for the lit ones only.
    if (!aceso) return;
    auto& l = hud.jogo.mundo->nomes.criar<Letreiro>();
    l.linha(0, "Lycan Cinzento", Fontes::letra_do_mundo(12, "#ffc9b5"));
    l.posicao = onde - Vec2(0, a.altura() + 6);
}

// A spark of light while all else is out, and how far it saves: to the last step.
class Fagulha : public Visual {
  public:
    // The radius of the dashed ring. The hole cut in the dark is 1.2 times this, 76.8, so the ring
    // lies wholly inside its light.
    static constexpr double RAIO = 64;
    Fagulha() { ordem = SOBRE_A_NOITE; }
    void ao_quadro(double dt) override { idade_ += dt; }
    void desenhar(Pintor& p) override {
        constexpr Cor LUZ = "#ffe3a0";
        constexpr int PARTES = 24;
        // Every second part is skipped: of 24 parts of 15 degrees, 12 are drawn, with gaps as long
        // as the dashes. At 0.3 radians a second the ring takes about 21 seconds to go round.
        for (int i = 0; i < PARTES; i += 2) {
            const double a = idade_ * 0.3 + 2 * PI * i / PARTES;
            p.arco({}, RAIO, a, a + 2 * PI / PARTES, LUZ.com_alfa(0.85), 2);
        }
        // Swings between 5 and 7, a little more than once a second. Only the four tips move with
        // it, reaching 8 to 10 up and down and 5 to 7 sideways; the inner corners stay at 2.5,
        // which keeps the star's waist still.
        const double k = 6 + std::sin(idade_ * 7);
        p.disco({}, 16, LUZ.com_alfa(0.5), LUZ.com_alfa(0));
        p.poligono(
            {{0, -k - 3}, {2.5, -2.5}, {k, 0}, {2.5, 2.5}, {0, k + 3}, {-2.5, 2.5}, {-k, 0}, {-2.5, -2.5}},
            "#fffbe8");
    }

  private:
    double idade_ = 0;
};

void pe(Hud& hud) {
    auto& l = hud.pendurar<Linha>(Canto::Dicas, 2, 8, Alinhar::Centro);
    auto& chip = l.criar<Painel>(moldura_hud({10, 5, 14, 6})).criar<Linha>(8);
    chip.criar<Figura>(fragmento(), Vec2(28, 28));
    rot(chip, fmt(FRAGMENTOS), 19, TEXTO, 900);
    rot(chip, "fragmentos", 13, APAGADO, 700);
    botao(l, "Teleportar para fora", {}).encaixar(Encaixe::Inicio, Encaixe::Centro);
}

void aviso(Hud& hud, const char* texto, Cor cor, double tamanho) {
    auto& r = hud.pendurar<Rotulo>(Canto::Meio, 3, texto,
                                   Letra{.fonte = Fontes::texto(900),
                                         .tamanho = tamanho,
                                         .cor = cor,
                                         .contorno = BORDA,
                                         .contorno_largura = 3});
    r.alinhar(Alinhar::Centro), r.quebrar();
}

// --- Ghorn's goods ---

void win_ghorn(JanelasHud& janelas, Coluna& corpo) {
    // Looks up the window it is drawn in, so it works only under the name "shop", by which
    // esboco_escuridao_loja tries and opens it.
    Janela& j = *janelas.aberta("shop");
    j.titulo_trocar("Ghorn");
    j.por_feitio(Janela::Feitio::Comum, 560);
    auto& topo = corpo.criar<Linha>(14);
    topo.criar<Retrato>("CHR_GHORN_v01", 76);
    auto& fala = texto_rico(
        topo, Rico("“Na escuridão só vale o que ilumina. Traga-me os fragmentos dos Lycans.”"), 15, TEXTO);
    fala.crescer(), fala.encaixar(Encaixe::Preenche, Encaixe::Centro);
    for (const Valor& o : regras()["loja"].elementos()) {
        const std::string id = o["item"].texto();
        const Valor def = RegrasItens::def(id);
        const double preco = o["preco"].real();
        auto& f = ficha(corpo);
        slot_item(f.figura, dic({{"id", id}}), 48).canto.clear();
        rot(f.texto, def["name"].texto(), 14, TEXTO, 800).quebrar();
        rot(f.texto, def["desc"].texto(), 12, APAGADO, 600).quebrar();
        // Colour and use hang on the same test and must change together: at 34 fragments a price
        // of 34 can still be paid, one of 35 is greyed.
        auto& b = botao(f.valor, fmt(preco), {}, preco <= FRAGMENTOS ? Tom::Principal : Tom::Comum);
        b.por_icone(fragmento(), {24, 24});
        b.por_minimo({96, 0});
        b.por_ativo(preco <= FRAGMENTOS);
    }
    auto& seus = j.pe->criar<Linha>(8);
    // The purse takes the free width of the foot, which leaves the button at the far end.
    seus.crescer();
    rot(seus, "Seus fragmentos:", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    seus.criar<Figura>(fragmento(), Vec2(28, 28));
    rot(seus, fmt(FRAGMENTOS), 20, TEXTO, 900);
    botao(*j.pe, "Fechar", {});
}

Vec2 no_acampamento(Hud& hud) {
    // The corner of the dungeon in the world. Places in the rules and in these sketches are
    // counted from it, so each needs it added before anything is put there.
    const Vec2 canto = ir_a_masmorra(hud, "escuridao", {664, 1692});
    const Valor f = regras()["fogueira"], g = regras()["vendedor"];
    const Vec2 fogo = canto + Vec2(f["x"].real(), f["y"].real()),
               ghorn = canto + Vec2(g["x"].real(), g["y"].real());
    hud.jogo.mundo->por_prop("OBJ_FOGUEIRA_01_v01", fogo);
    por_figura(hud, "CHR_GHORN_v01", ghorn);
    auto& l = hud.jogo.mundo->nomes.criar<Letreiro>();
    l.linha(0, "Ghorn", Fontes::letra_do_mundo(12));
    l.posicao = ghorn - Vec2(0, 62);
    // One hole, at the fire and as wide as the rules say; the hero's own factor stays at its
    // default of 1.
    escurecer(hud, {{fogo.x, fogo.y, f["raio"].real(), 0.95}});
    return canto;
}

}  // namespace

void esboco_escuridao(Hud& hud) {
    const Vec2 canto = no_acampamento(hud);
    // Who is lit is told by hand, not measured. This one stands about 103 from the point given to
    // ir_a_masmorra, the nearest of the unlit about 174; move one, and look at its flag again.
    lycan(hud, canto + Vec2(748, 1752), "left", true);
    for (const auto& [onde, dir] : {std::pair(Vec2(846, 1722), "left"), std::pair(Vec2(902, 1806), "left"),
                                    std::pair(Vec2(968, 1746), "left"), std::pair(Vec2(838, 1812), "down"),
                                    std::pair(Vec2(560, 1880), "up"), std::pair(Vec2(676, 1866), "right")})
        lycan(hud, canto + onde, dir, false);
    pe(hud);
    hud.depois(3, [&hud] {
        aviso(hud, "Escuro! Chegue perto da luz para acertar.", "#ffe08a", hud.toque ? 20 : 20);
    });
}

void esboco_escuridao_eclipse(Hud& hud) {
    const Vec2 canto = ir_a_masmorra(hud, "escuridao", {1330, 640}), morvath = canto + Vec2(1446, 748);
    por_figura(hud, "BOSS_MORVATH_v01", morvath);
    olhos(hud, "BOSS_MORVATH_OLHOS_v01", morvath, "down");
    std::vector<std::array<double, 4>> fagulhas;
    for (const Vec2 p : {Vec2(1212, 600), Vec2(1428, 566), Vec2(1230, 786), Vec2(1590, 620), Vec2(1330, 900)})
        fagulhas.push_back({canto.x + p.x, canto.y + p.y, Fagulha::RAIO * 1.2, 0.95}),
            hud.jogo.mundo->criar<Fagulha>().posicao = canto + p;
    por_gente(hud, {{"Brás", "warrior", {-96, -26}, "right", 61, "", "", "idle", 58},
                    {"Lia Remendo", "healer", {74, -56}, "down", 92, "", "", "idle", 58},
                    {"Candeia", "assassin", {-78, 156}, "right", 38, "", "", "idle", 58}});
    // A factor of 0 puts out the hero's own light and leaves the five holes. It comes after the
    // loop because the list is copied: a spark added later would get no hole.
    escurecer(hud, fagulhas, 0);
    hud.pendurar<BarraDoChefe>(Canto::Topo, 1, "morvath")
        .mostrar({.vida = 302400, .maximo = 470000, .lancando = "Apagar"});
    pe(hud);
    hud.depois(
        3, [&hud] { aviso(hud, "ECLIPSE! Corra para as fagulhas de luz!", "#ffe08a", hud.toque ? 24 : 26); });
}

void esboco_escuridao_loja(Hud& hud) {
    no_acampamento(hud);
    // The body must be swapped before the window opens. The corner that no_acampamento returns is
    // not needed, as nothing more is placed.
    hud.janelas->provar("shop", win_ghorn);
    hud.janelas->abrir("shop");
}
