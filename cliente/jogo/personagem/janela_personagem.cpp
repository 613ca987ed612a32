/*
 * Fills the character window with two tabs, the body with its equipment and the sheet of numbers.
 * win_personagem sets the width, draws the tabs and calls corpo_de or status_de; these take the
 * character as an argument and with de_outro also show somebody else, whose places and numbers
 * then cannot be pressed. The tab and the number pressed last are kept in Lembrado: a press writes
 * there and renders the window again, and the drawing reads it back.
 */
#include "cliente/jogo/personagem/janela_personagem.h"

#include <cctype>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/classes/terceira.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/personagem/boneco.h"
#include "cliente/jogo/personagem/numeros_do_heroi.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/habilidades/regras_hab.h"

using namespace kit;

namespace {

constexpr double LARGURA_DO_CORPO = 320, LARGURA_DO_STATUS = 560;

// status holds the name as it is shown, not the key of the number. It is empty until the first
// press, and quem_e then shows a hint instead of an explanation.
struct Lembrado {
    std::string aba = "equip", status;  // the number that was pressed last
};

// --- the body ---

// A place on a stage for the hero: light from above, a floor to stand on.
class Nicho : public Painel {
  public:
    Nicho() : Painel(Fundo{.caixa = {.fundo = SLOT}, .degrau = 2}) {}
    void desenhar(Pintor& p) override {
        // Painted from back to front: the dark edge, the light inside it, the two ellipses of the
        // floor with the smaller one on top, and the metal border last so that nothing covers it.
        caixa_em_degraus(p, area(), 2, BORDA);
        caixa_em_degraus(p, area().crescido(-2), 2, "#1f3a63", "#10183a");
        const Vec2 chao(area().w / 2, area().h - 52);
        p.elipse(chao, {54, 18}, Cor("#55a9cf").com_alfa(0.16));
        p.elipse(chao, {40, 12}, Cor("#93d5e6").com_alfa(0.2));
        borda_em_degraus(p, area().crescido(-2), 2, METAL_ESCURO, 2);
    }
};

// Finds the picture for an empty place in three steps: a sign of its own, then the simplest piece,
// and for a name in neither list a tool picture made from the name itself, so "faca" leads to
// ITM_FERR_FACA_N01.
Textura vazio_de(std::string_view slot) {
    constexpr std::pair<std::string_view, const char*> ICONES[] = {
        {"cabeca", "ELMO"},    {"peito", "PEITORAL"}, {"botas", "BOTAS"},  {"arma", "ESPADA"},
        {"offhand", "ESCUDO"}, {"anel1", "ANEL"},     {"colar", "AMULETO"}};
    for (const auto& [id, icone] : ICONES)
        if (id == slot) return textura(frase("assets/ui/UI_ICONE_%s_v01.png", icone));
    // These have no sign of their own: the simplest piece stands for all.
    constexpr std::pair<std::string_view, const char*> PECAS[] = {
        {"luvas", "ITM_ARMAD_PESADO_LUVAS_N01"},
        {"brinco1", "ITM_JOIA_DESTRUICAO_BRINCO_N01"},
        {"capa", "ITM_JOIA_DESTRUICAO_CAPA_N01"}};
    for (const auto& [id, peca] : PECAS)
        if (id == slot) return tex_item(peca);
    std::string ferramenta(slot);
    // The cast to unsigned char is needed because std::toupper is undefined for negative values,
    // which a plain char may hold.
    for (char& c : ferramenta) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return tex_item("ITM_FERR_" + ferramenta + "_N01");
}

// Draws the places of one character's equipment. ch_ is held by value, so the object does not
// depend on the Valor it was given.
class Corpo {
  public:
    Corpo(JanelasHud& janelas, const Valor& ch, bool de_outro)
        : janelas_(janelas), ch_(ch), de_outro_(de_outro) {}

    void lugar(No& em, const char* slot, double lado = 52) const {
        const Valor id = ch_["equipment"][slot], meta = ch_["equipMeta"][slot];
        // An empty place becomes a null Valor, and the lines below go by that: it gets a hint with
        // the name of the place and no handler.
        const Valor it = JS::v(id) ? dic({{"id", id}, {"qty", 1}, {"meta", meta}}) : Valor();
        auto& s = slot_item(em, it, lado, {}, vazio_de(slot));
        // Comparing with a string_view goes by content; two const char* would be compared by
        // address.
        s.pessoa = slot == std::string_view("skin");
        if (it.nulo()) s.por_dica(frase("%s (vazio)", nome_do_lugar(slot)));
        if (it.nulo() || de_outro_) return;
        // Runs after this function has returned, so the item is captured by value, while the slot
        // is captured by reference to find its corner at the moment of the press. slot stays a
        // bare pointer: callers must pass text that lasts, such as the literals used here.
        const auto abrir = [&janelas = janelas_, &s, it, slot] {
            const auto tirar = [net = janelas.hud.jogo.net, slot] { net->iniciar(net->tirar(slot)); };
            cartao_item(janelas, it["id"].texto(), it["meta"], canto_de(s), {{"Tirar", tirar}});
        };
        s.apertou.ligar(abrir);
        s.detalhes.ligar(abrir);
    }
    void coluna(No& em, std::initializer_list<const char*> slots) const {
        auto& c = em.criar<Coluna>(6);
        for (const char* s : slots) lugar(c, s);
    }

  private:
    JanelasHud& janelas_;
    const Valor ch_;
    bool de_outro_;
};

// --- the numbers ---

std::string explicacao(const std::string& nome) {
    // Looks the text up by the shown name, first among the descriptions of the numbers, then among
    // the attributes. A name found in neither gets a fixed sentence, so a pressed line does not
    // leave the panel blank.
    const Valor game = dados().obter("game");
    if (const Valor d = game["statusDescricao"][nome]; JS::v(d)) return d.texto();
    for (const auto& [k, a] : game["atributos"].itens())
        if (a["nome"].vista() == nome && JS::v(a["desc"])) return a["desc"].texto();
    return "Sem descrição ainda.";
}

// Every number that can be pressed to be explained: a line that lights up.
class Folha {
  public:
    // The numbers are reckoned once, here, and the lines of this drawing read from that one
    // result.
    Folha(JanelasHud& janelas, const Valor& ch, bool de_outro)
        : janelas_(janelas), de_outro_(de_outro), status_(status_da_ficha(ch)) {}

    void grande(No& em, const NumeroDoHeroi& n) const {
        auto& c = explicavel(em, n.nome).criar<Coluna>(0);
        rot(c, n.escrito(status_[n.chave].real()), 22, TEXTO, 900);
        rot(c, n.nome, 12, APAGADO);
    }
    void pequeno(No& em, const std::string& nome) const {
        const NumeroDoHeroi* n = NumeroDoHeroi::de_nome(nome);
        // A name without a known number is written as a dash and not as 0. Both leave v at 0,
        // which dims the line.
        const double v = n ? status_[n->chave].real() : 0;
        linha(em, nome, n ? n->escrito(v) : "—", v == 0 ? CLARO : TEXTO, v == 0 ? CLARO : APAGADO);
    }
    void linha(No& em, const std::string& nome, std::string valor, Cor cor, Cor cor_do_nome = APAGADO) const {
        auto& v = par(explicavel(em, nome), nome, std::move(valor), cor);
        // par hands back the label of the value; that of the name is reached as the first child of
        // the same parent. The cast holds as long as par puts the name there as a Rotulo.
        static_cast<Rotulo&>(*v.pai()->filhos().front()).por_cor(cor_do_nome);
    }
    const Valor& status() const { return status_; }

  private:
    // Makes the button without text into which the callers put their labels. For another character
    // it returns before the hint, the cursor and the handler are set.
    Botao& explicavel(No& em, const std::string& nome) const {
        const auto face = [](Cor cor) {
            return Fundo{.caixa = {.fundo = cor}, .degrau = 1, .margem = {8, 3}};
        };
        // Static, so the styles are built once and shared by the lines of later drawings.
        static const auto comum = EstiloDeBotao::novo({.normal = face(TRANSPARENTE), .sobre = face(ELEVADO)});
        static const auto escolhido = EstiloDeBotao::novo({.normal = face(OURO.com_alfa(0.16))});
        auto& qual = janelas_.estado<Lembrado>().status;
        auto& b = em.criar<Botao>("", !de_outro_ && qual == nome ? escolhido : comum);
        b.crescer();
        if (de_outro_) return b;
        b.por_dica("Clique para ver o que faz");
        b.seta = Palco::Seta::Mao;
        // qual refers to the state of the window and not to a local, so it may be written after
        // this function has returned. The rendering then lights the line up and lets quem_e
        // explain it.
        b.apertou.ligar([&janelas = janelas_, &qual, nome] {
            qual = nome;
            janelas.render("character");
        });
        return b;
    }

    JanelasHud& janelas_;
    bool de_outro_;
    const Valor status_;
};

// Draws the head of the sheet: portrait, class, family if there is one, and level. Another
// character's head ends there, since the explanation belongs to numbers that can be pressed.
void quem_e(JanelasHud& janelas, Coluna& corpo, const Valor& ch, bool de_outro) {
    const Valor cls = RegrasClasses::cls(ch["classId"].vista());
    auto& topo = corpo.criar<Fluxo>(12);
    auto& ele = topo.criar<Linha>(12);
    ele.criar<Retrato>(PainelUnidade::icone_da_classe(ch["classId"].vista()), 68);
    auto& quem = ele.criar<Coluna>(2, Alinhar::Centro);
    quem.por_minimo({130, 0});
    rot(quem, cls["name"].texto(), 17, TITULO, 800);
    if (JS::v(cls["familia"])) rot(quem, frase("Família %s", cls["familia"]), 13, APAGADO);
    rot(quem, frase("Nível %s", fmt(Personagem::nivel(ch))), 13, TEXTO, 800);
    if (de_outro) return;
    // What the pressed number does stands where the eye already is; on a phone the list may be scrolled far from there.
    No& a_vista = janelas.hud.toque ? static_cast<No&>(*janelas.aberta("character")->pe) : topo;
    auto& fala = a_vista.criar<Painel>(
        Fundo{.caixa = {.fundo = SLOT.com_alfa(0.5), .borda = OURO, .largura = Quatro(3, 0, 0, 0)},
              .margem = {14, 8, 10, 8}});
    fala.toques_passam = true;
    fala.por_minimo({240, janelas.hud.toque ? 52.0 : 68.0});
    fala.crescer();
    const std::string& qual = janelas.estado<Lembrado>().status;
    if (qual.empty())
        texto_rico(fala, esc(sem_teclas("{Clique|Toque} num status para ver o que ele faz.")), 13, APAGADO);
    else
        texto_rico(fala, marcado("[b]%s[/b]\n%s", qual, explicacao(qual)), 13);
}

}  // namespace

// The hero stands in a niche between two columns of places, with weapons and tools in rows below.
// Also called for other characters, who do not get the aura button.
void corpo_de(JanelasHud& janelas, Coluna& corpo, const Valor& ch, bool de_outro) {
    const Corpo dele(janelas, ch, de_outro);
    auto& meio = corpo.criar<Linha>(8);
    dele.coluna(meio, {"colar", "brinco1", "anel1", "capa"});
    auto& nicho = meio.criar<Nicho>();
    nicho.crescer();
    // A plain Controle lets the figure and the name be anchored one over the other: the figure at
    // the bottom centre, the name across the top.
    auto& dentro = nicho.criar<Controle>();
    dentro.criar<Boneco>(Ator::heroi_de(ch)).prender({0.5, 1});
    auto& quem = dentro.criar<Coluna>(0);
    quem.ancorar({0, 0, 1, 0}, {0, 8, 0, 0});
    rot(quem, ch["name"].texto(), 17, TITULO, 800).alinhar(Alinhar::Centro);
    rot(quem,
        frase("%s • Nv %s", RegrasClasses::cls(ch["classId"].vista())["name"], fmt(Personagem::nivel(ch))),
        12, CIANO)
        .alinhar(Alinhar::Centro);
    dele.coluna(meio, {"cabeca", "peito", "luvas", "botas"});

    auto& armas = corpo.criar<Linha>(8, Alinhar::Centro);
    for (const char* s : {"arma", "offhand", "skin"}) dele.lugar(armas, s);
    separador(corpo);
    auto& ferramentas = corpo.criar<Linha>(4, Alinhar::Centro);
    for (const char* s : {"picareta", "machado", "foice", "vara", "faca", "martelo"})
        dele.lugar(ferramentas, s, 44);
    if (!de_outro) terceira::botao_da_aura(janelas, corpo);
}

void status_de(JanelasHud& janelas, Coluna& corpo, const Valor& ch, bool de_outro) {
    const Folha folha(janelas, ch, de_outro);
    quem_e(janelas, corpo, ch, de_outro);

    // Whole numbers are what players compare first: they stand above, and large.
    auto& grandes = corpo.criar<Grade>(3, 6);
    separador(corpo);
    auto& pequenos = corpo.criar<Grade>(janelas.hud.toque ? 1 : 2, 16, 0);
    const Valor nomes = dados().obter("game")["secondaryStats"];
    // One walk through the names fills two grids: whole numbers go above, the rest below. A name
    // without a known number also lands below, where pequeno writes a dash.
    for (const Valor& nome : nomes.elementos()) {
        const NumeroDoHeroi* n = NumeroDoHeroi::de_nome(nome.vista());
        n && n->forma == NumeroDoHeroi::Inteiro ? folha.grande(grandes, *n)
                                                : folha.pequeno(pequenos, nome.texto());
    }
    // What only his class has.
    const Valor dela = folha.status()["spec"]["attributes"];
    // Adds the numbers of the class that are shares and were not listed above. The comparison by
    // name keeps a number from appearing twice.
    for (const NumeroDoHeroi& n : NumeroDoHeroi::todos()) {
        const auto ja = nomes.elementos();
        if (dela.tem(n.chave) && n.forma == NumeroDoHeroi::Parte &&
            std::ranges::none_of(ja, [&](const Valor& v) { return v.vista() == n.nome; }))
            folha.pequeno(pequenos, n.nome);
    }
    // PvP, kills and sin are left out of another character's sheet.
    if (de_outro) return;
    separador(corpo);
    auto& pvp = corpo.criar<Grade>(janelas.hud.toque ? 1 : 2, 16, 0);
    const Valor& pk = ch["pkSrv"];
    const Cor cor = Cor::de(dados().obter("game")["pvp"]["corPk"].vista(), "#ff3b3b");
    const double pecado = pk["pecado"].real();
    folha.linha(pvp, "PvP", frase("%s %{jogador|jogadores}", fmt(pk["pvp"].real())), TEXTO);
    folha.linha(pvp, "PK", fmt(pk["mortes"].real()), cor, cor);
    // With sin above 0 the line tells the XP needed to clear it, in the PK colour; at 0 it reads
    // "limpo" in the normal one.
    folha.linha(pvp, "Pecado", pecado > 0 ? frase("%s XP pra tirar o PK", fmt(pecado)) : "limpo",
                pecado > 0 ? cor : TEXTO, cor);
    nota(corpo, frase("Nível atual + equipamentos + buffs ativos. Acessórios (colar, brinco, anel, capa) no "
                      "Joalheiro.%s",
                      JS::v(ch["specId"]) ? ""
                                          : frase(" Antes da especialização, usa a base de %s.",
                                                  RegrasHab::spec(ch)["name"])));
}

void win_personagem(JanelasHud& janelas, Coluna& corpo) {
    auto& aba = janelas.estado<Lembrado>().aba;
    corpo.por_vao(12);
    // Both tabs share one window, so the width is set again at each drawing: 320 for the body, 560
    // for the numbers.
    janelas.aberta("character")->por_largura(aba == "equip" ? LARGURA_DO_CORPO : LARGURA_DO_STATUS);
    abas(*janelas.aberta("character")->topo, {{"equip", "Equipamentos"}, {"status", "Status"}}, aba,
         [&janelas, &aba](const std::string& id) {
             aba = id;
             janelas.render("character");
         });
    const Valor& ch = estado().character;
    // Anything other than "equip" shows the numbers. The last argument is false because this
    // window is about the player's own hero.
    aba == "equip" ? corpo_de(janelas, corpo, ch, false) : status_de(janelas, corpo, ch, false);
}
