// "Personagem": what she wears, and what all of it makes of her.
#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/personagem/boneco.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Fills the character window with one of two tabs: the worn equipment around the hero, or the
// stats with an explanation of the one pressed. The open tab and the chosen stat are remembered by
// the windows, and handlers change them and render "character" again. Both tabs read the hero from
// the shared client state. The stat tab is driven by two tables that tie a shown name to a key and
// a way of writing the number.
struct Lembrado {
    std::string aba = "equip", status = "Poder da Habilidade";
};

// --- the body ---

// A place on a stage for the hero: light from above, a floor to stand on.
class Nicho : public Painel {
  public:
    Nicho() : Painel(Fundo{.caixa = {.fundo = SLOT}, .degrau = 2}) {}
    void desenhar(Pintor& p) override {
        caixa_em_degraus(p, area(), 2, BORDA);
        caixa_em_degraus(p, area().crescido(-2), 2, "#1f3a63", "#10183a");
        // The floor lies 52 above the bottom edge; the two ellipses share this centre, the smaller
        // and brighter one on top.
        const Vec2 chao(area().w / 2, area().h - 52);
        p.elipse(chao, {54, 18}, Cor("#55a9cf").com_alfa(0.16));
        p.elipse(chao, {40, 12}, Cor("#93d5e6").com_alfa(0.2));
        borda_em_degraus(p, area().crescido(-2), 2, METAL_ESCURO, 2);
    }
};

// Finds the picture for a slot by name: first in the table of icons, and for the tools by building
// an item id, so "picareta" gives "ITM_FERR_PICARETA_N01".
Textura vazio_de(const std::string& slot) {
    constexpr std::pair<std::string_view, const char*> ICONES[] = {
        {"cabeca", "ELMO"},    {"peito", "PEITORAL"}, {"botas", "BOTAS"},  {"arma", "ESPADA"},
        {"offhand", "ESCUDO"}, {"anel1", "ANEL"},     {"colar", "AMULETO"}};
    for (const auto& [id, icone] : ICONES)
        if (id == slot) return textura(frase("assets/ui/UI_ICONE_%s_v01.png", icone));
    std::string ferramenta = slot;
    // The cast to unsigned char is needed because toupper is undefined for negative values, which
    // a plain char may hold.
    for (char& c : ferramenta) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return tex_item("ITM_FERR_" + ferramenta + "_N01");
}

void lugar(JanelasHud& janelas, No& em, const Valor& ch, const char* slot, double lado = 52) {
    const Valor id = ch["equipment"][slot];
    // The equipment holds a bare id and keeps its details apart in "equipMeta", so both are put
    // together here into an item like those in the bag. An empty slot stays a null Valor.
    const Valor it = JS::v(id) ? dic({{"id", id}, {"qty", 1}, {"meta", ch["equipMeta"][slot]}}) : Valor();
    auto& s = slot_item(em, it, lado, {}, vazio_de(slot));
    // Comparing two const char* would compare addresses; the string_view makes it compare the
    // letters.
    s.pessoa = slot == std::string_view("skin");
    // Only a filled slot opens a card. The item is captured by value, since the local one is gone
    // by the time of the press.
    if (!it.nulo())
        s.apertou.ligar([&janelas, &s, it] { cartao_item(janelas, it, canto_de(s), {{"Tirar"}}); });
}

void equipamentos(JanelasHud& janelas, Coluna& corpo, const Valor& ch) {
    auto& meio = corpo.criar<Linha>(8);
    // Called once before the niche is made and once after, because the order of making is the
    // order from left to right: slots, hero, slots.
    const auto coluna = [&](std::initializer_list<const char*> slots) {
        auto& c = meio.criar<Coluna>(6);
        for (const char* s : slots) lugar(janelas, c, ch, s);
    };
    coluna({"colar", "brinco1", "anel1", "capa"});
    auto& nicho = meio.criar<Nicho>();
    nicho.crescer();
    auto& dentro = nicho.criar<Controle>();
    dentro.criar<Boneco>(Ator::heroi_de(ch)).prender({0.5, 1});
    auto& quem = dentro.criar<Coluna>(0);
    quem.ancorar({0, 0, 1, 0}, {0, 8, 0, 0});
    rot(quem, ch["name"].texto(), 17, TITULO, 800).alinhar(Alinhar::Centro);
    rot(quem, frase("%s • Nv %s", RegrasClasses::cls(ch["classId"].texto())["name"], ch["level"]), 12, CIANO)
        .alinhar(Alinhar::Centro);
    coluna({"cabeca", "peito", "luvas", "botas"});

    auto& armas = corpo.criar<Linha>(8, Alinhar::Centro);
    for (const char* s : {"arma", "offhand", "skin"}) lugar(janelas, armas, ch, s);
    separador(corpo);
    auto& ferramentas = corpo.criar<Linha>(4, Alinhar::Centro);
    // Smaller than the usual 52 so that six fit: 6 * 44 and five gaps of 4 make 284, while at 52
    // they would need 332, more than the 320 this tab sets for the window.
    for (const char* s : {"picareta", "machado", "foice", "vara", "faca", "martelo"})
        lugar(janelas, ferramentas, ch, s, 44);
}

// --- the numbers ---

struct Numero {
    // nome is more than a label: it is what the window remembers as chosen and what the
    // explanation is looked up by. chave is the key in the stats.
    const char *nome, *chave;
    // Entries that leave this out are written as a plain percentage.
    enum Forma : uint8_t { Inteiro, Parte, Ganho, PorSegundo, DoDano } forma = Parte;
};
constexpr Numero GRANDES[] = {
    {"Vida", "maxHp", Numero::Inteiro},          {"Mana", "maxMana", Numero::Inteiro},
    {"Poder de Ataque", "atq", Numero::Inteiro}, {"Poder da Habilidade", "mag", Numero::Inteiro},
    {"Armadura", "def", Numero::Inteiro},        {"Resistência", "mdef", Numero::Inteiro}};
constexpr Numero PEQUENOS[] = {{"Acerto Crítico", "crit"},
                               {"Poder de Acerto Crítico", "critDmg"},
                               {"Precisão", "precisao"},
                               {"Esquiva", "evasao"},
                               {"Velocidade de Ataque", "velAtaque", Numero::Ganho},
                               {"Velocidade de Movimento", "velocidade", Numero::Ganho},
                               {"Tempo de Recarga da Habilidade", "recargaHab"},
                               {"Penetração de Armadura", "penetracao"},
                               {"Redução de Resistência", "reducaoResist"},
                               {"Combate Corpo a Corpo", "corpoACorpo"},
                               {"Combate à Distância", "distancia"},
                               {"Compostura", "compostura"},
                               {"Tenacidade", "tenacidade"},
                               {"Resiliência", "resiliencia"},
                               {"Bravura", "bravura"},
                               {"Aparar", "aparar"},
                               {"Bloqueio", "bloqueio"},
                               {"Resistência a Controle", "resistControle"},
                               {"Resistência a Queimadura", "resFogo"},
                               {"Resistência a Veneno e Toxina", "resVeneno"},
                               {"Surto de Cura", "curaRecebida", Numero::Ganho},
                               {"Regeneração de Vida", "regenVida", Numero::PorSegundo},
                               {"Regeneração de Mana", "manaPorDano", Numero::DoDano}};

// Turns a stat into text by its form. Ganho puts a plus before zero and above, while a negative
// value brings its own minus.
std::string escrito(const Numero& n, double v) {
    if (n.forma == Numero::Inteiro) return fmt(v);
    const std::string parte = fmt_pct(v);
    // The brackets matter: without them the sum would belong to the second branch alone, and a
    // negative value would come out as an empty text.
    return n.forma == Numero::Ganho        ? (v < 0 ? "" : "+") + parte
           : n.forma == Numero::PorSegundo ? parte + "/s"
           : n.forma == Numero::DoDano     ? parte + " do dano"
                                           : parte;
}

// Looks for the name first among the stat descriptions, then among the attributes by their "nome",
// and falls back to a fixed sentence, so the panel always has something to say.
std::string explicacao(const std::string& nome) {
    const Valor game = dados().obter("game");
    if (const Valor d = game["statusDescricao"][nome]; JS::v(d)) return d.texto();
    for (const auto& [k, a] : game["atributos"].itens())
        if (a["nome"].vista() == nome && JS::v(a["desc"])) return a["desc"].texto();
    return "Sem descrição ainda.";
}

// What can be pressed to be explained: a line that lights up.
Botao& explicavel(No& em, JanelasHud& janelas, const char* nome) {
    const auto face = [](Cor cor) { return Fundo{.caixa = {.fundo = cor}, .degrau = 1, .margem = {8, 3}}; };
    // Static, so the two styles are made on the first call and shared by the buttons of later
    // renders.
    static const auto comum = EstiloDeBotao::novo({.normal = face(TRANSPARENTE), .sobre = face(ELEVADO)});
    static const auto escolhido = EstiloDeBotao::novo({.normal = face(OURO.com_alfa(0.16))});
    auto& status = janelas.estado<Lembrado>().status;
    // nome is captured as a bare pointer, which holds because the names come from the constant
    // tables above and live as long as the program.
    return em.criar<Botao>("", status == nome ? escolhido : comum, [&janelas, &status, nome] {
        status = nome;
        janelas.render("character");
    });
}

void numeros(JanelasHud& janelas, Coluna& corpo, const Valor& ch) {
    const Valor st = estado().stats(), cls = RegrasClasses::cls(ch["classId"].texto());
    auto& topo = corpo.criar<Linha>(12);
    topo.criar<Retrato>(PainelUnidade::icone_da_classe(ch["classId"].vista()), 68);
    auto& quem = topo.criar<Coluna>(2, Alinhar::Centro);
    quem.por_minimo({130, 0});
    rot(quem, cls["name"].texto(), 17, TITULO, 800);
    rot(quem, frase("Família %s", cls["familia"]), 13, APAGADO);
    rot(quem, frase("Nível %s", ch["level"]), 13, TEXTO, 800);
    // What the pressed number does stands where the eye already is.
    auto& fala = topo.criar<Painel>(
        Fundo{.caixa = {.fundo = SLOT.com_alfa(0.5), .borda = OURO, .largura = Quatro(3, 0, 0, 0)},
              .margem = {14, 8, 10, 8}});
    fala.toques_passam = true;
    fala.crescer();
    // The same string that the buttons below write to, so after a press and a render this panel
    // explains the new choice.
    const std::string& qual = janelas.estado<Lembrado>().status;
    texto_rico(fala, marcado("[b]%s[/b]\n%s", qual, explicacao(qual)), 13);

    auto& grandes = corpo.criar<Grade>(3, 6);
    for (const Numero& n : GRANDES) {
        auto& b = explicavel(grandes, janelas, n.nome);
        b.crescer();
        auto& c = b.criar<Coluna>(0);
        rot(c, escrito(n, st[n.chave].real()), 22, TEXTO, 900);
        rot(c, n.nome, 12, APAGADO);
    }
    separador(corpo);
    // One column on touch screens, two elsewhere.
    auto& pequenos = corpo.criar<Grade>(janelas.hud.toque ? 1 : 2, 16, 0);
    for (const Numero& n : PEQUENOS) {
        const double v = st[n.chave].real();
        auto& b = explicavel(pequenos, janelas, n.nome);
        b.crescer();
        auto& valor = par(b, n.nome, escrito(n, v), v == 0 ? CLARO : TEXTO);
        // Reaches the name beside the value to pale it too when the stat is zero. The cast is
        // unchecked, so it relies on par putting a Rotulo first in the row.
        if (v == 0) static_cast<Rotulo&>(*valor.pai()->filhos().front()).por_cor(CLARO);
    }
}

}  // namespace

void esboco_personagem(JanelasHud& janelas, Coluna& corpo) {
    auto& aba = janelas.estado<Lembrado>().aba;
    corpo.por_vao(12);
    abas(corpo, {{"equip", "Equipamentos"}, {"status", "Status"}}, aba,
         [&janelas, &aba](const std::string& id) {
             aba = id;
             // The width is set before the render, so the new tab is laid out at its own size: 320
             // for the equipment, 560 for the stats.
             janelas.aberta("character")->por_largura(id == "equip" ? 320 : 560);
             janelas.render("character");
         });
    const Valor& ch = estado().character;
    // Both branches return nothing; the conditional just picks which tab to build, and any value
    // but "equip" leads to the stats.
    aba == "equip" ? equipamentos(janelas, corpo, ch) : numeros(janelas, corpo, ch);
}
