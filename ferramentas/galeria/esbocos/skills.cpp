// "Skills": what she can do, what lies on her bar, and the crystals that change it.
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/desenhos.h"
#include "cliente/jogo/habilidades/pecas_de_skills.h"
#include "comum/js.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Builds the skills window from the character's state and the rules' spec. The entry at the bottom
// looks up the remembered skill: if it is found, its own page is built, otherwise the list of
// skills and passives. Both pages share the drawing of the bar and fill the window's foot. A press
// does not change the page directly: it stores the choice in Lembrado, which is fetched from the
// window manager at the start of a build, and then renders "skills" again, so that the next build
// reads the new choice.
struct Lembrado {
    std::string aba = "ativa", skill, passiva = "PAS_MAGE_04";
    int cristal = 1;
};

// Light and dark tone of one group of crystals; detalhe hands both to the crystal's figure.
struct Grupo {
    const char* nome;
    Cor claro, escuro;
};
// The index is the row of crystals in detalhe, so the order decides which tones a row gets. The
// light tone also colours the price on the cards.
constexpr Grupo GRUPOS[] = {
    {"Verde", "#a3cc5e", "#43853f"}, {"Roxo", "#b878d2", "#5f2f86"}, {"Vermelha", "#f28a83", "#a32a4b"}};

// Compared with the unlockLevel of a skill or passive to tell whether it is open yet.
double nivel() { return estado().character["level"].real(1); }

// Walks the list and gives the first entry with this id. The result refers into lista, so the list
// has to live as long as the result is used.
const Valor& achar(const Valor& lista, std::string_view id) {
    // Handed out when nothing matches, so callers can go on reading fields or ask nulo(). It is
    // static because a reference to a plain local would dangle.
    static const Valor nada;
    for (const Valor& v : lista.elementos())
        if (v["id"].vista() == id) return v;
    return nada;
}

// --- the bar ---

void barra(No& em, const Valor& spec, std::string_view destaque = {}) {
    auto& linha = em.criar<Linha>(4);
    const Valor set = estado().character["barSets"][0];
    // Five slots are made whatever the set holds; an id that the spec doesn't know still gets its
    // slot, filled from the empty value.
    for (size_t i = 0; i < 5; ++i) {
        const Valor& sk = achar(spec["skills"], set[i].vista());
        auto& s = linha.criar<SlotV3>();
        s.por_minimo({40, 40});
        s.icone = tex(sk["icon"]);
        s.tecla = std::to_string(i + 1);
        // The test for an empty destaque keeps a slot whose id reads as empty from lighting up
        // when no highlight was asked for.
        s.pronta = !destaque.empty() && set[i].vista() == destaque;
        s.por_dica(frase("Atalho %s: %s", i + 1, sk["name"]));
    }
}

// The three passives around the emblem: what works without a key.
void passivas(No& em, const Valor& spec) {
    auto& c = em.criar<Controle>();
    c.por_minimo({216, 176});
    c.criar<Emblema>(116).prender({0.5, 0}, {0, 14});
    // Fractions of the control's size: left and right edge at 30% of the height, and the middle of
    // the bottom edge.
    constexpr Vec2 LUGARES[] = {{0, 0.3}, {1, 0.3}, {0.5, 1}};
    for (size_t i = 0; i < 3; ++i) {
        const Valor& p = achar(spec["passives"], estado().character["passBar"][i].vista());
        auto& b = c.criar<Bolota>(56);
        b.prender(LUGARES[i]);
        // An empty place and an id missing from the spec look the same here: both come back null
        // and get the plus sign and the hint to drag.
        b.ligada = !p.nulo();
        b.icone = tex(p["icon"]);
        if (p.nulo()) b.texto = "+";
        b.por_dica(p.nulo() ? "Vazio — arraste uma passiva pra cá"
                            : p["name"].texto() + " — toque pra tirar");
    }
}

// --- the list ---

// An icon over its name; one that is still to come says when.
void habilidade(JanelasHud& janelas, No& em, const Valor& sk, Lembrado& m) {
    // Without an unlockLevel a skill counts as open from level 1.
    const bool livre = nivel() >= JS::ou(sk["unlockLevel"], 1);
    // The handler keeps the id as its own text but holds m by reference, so the remembered state
    // must outlive the button.
    auto& f = em.criar<Botao>(
        "",
        EstiloDeBotao::novo({.normal = {.margem = {4, 6}},
                             .sobre = Fundo{.caixa = {.fundo = ELEVADO}, .degrau = 1, .margem = {4, 6}}}),
        [&janelas, &m, id = sk["id"].texto()] {
            m.skill = id;
            janelas.render("skills");
        });
    auto& c = f.criar<Coluna>(4);
    auto& s = c.criar<SlotV3>();
    s.por_minimo({56, 56});
    s.encaixar(Encaixe::Centro, Encaixe::Preenche);
    // Lets the press through to the button around the slot, which is the one with the handler.
    s.ponteiro = Visual::Ponteiro::Ignora;
    s.icone = tex(sk["icon"]);
    // At level 24, a skill with unlockLevel 30 is tinted grey and reads "Nv 30".
    if (!livre) s.icone_cor = Cor(0.45, 0.45, 0.55), s.espera = frase("Nv %s", sk["unlockLevel"]);
    const Valor set = estado().character["barSets"][0];
    // Finds the skill's key in the first set: index 2 shows "3". Should the set hold the skill
    // twice, the later key wins. A locked skill shows none.
    for (size_t i = 0; i < 5; ++i)
        if (livre && set[i] == sk["id"]) s.tecla = std::to_string(i + 1);
    auto& nome = rot(c, sk["name"].texto(), 12, livre ? TEXTO : APAGADO, 700);
    nome.quebrar(), nome.alinhar(Alinhar::Centro, Alinhar::Inicio);
}

void passiva(JanelasHud& janelas, No& em, const Valor& p, Lembrado& m) {
    const bool livre = nivel() >= JS::ou(p["unlockLevel"], 1);
    auto& f = ficha(em, p["id"].vista() == m.passiva, [&janelas, &m, id = p["id"].texto()] {
        m.passiva = id;
        janelas.render("skills");
    });
    auto& b = f.figura.criar<Bolota>(48);
    b.icone = tex(p["icon"]), b.apagada = !livre;
    // The "or" keeps an earlier match, so the place of the passive in passBar doesn't matter.
    for (const Valor& id : estado().character["passBar"].elementos()) b.ligada = b.ligada || id == p["id"];
    rot(f.texto, p["name"].texto(), 14, livre ? TEXTO : APAGADO, 800);
    nota(f.texto, livre ? p["text"].texto() : frase("libera no Nv %s", p["unlockLevel"]));
}

void lista_de_skills(JanelasHud& janelas, Coluna& corpo, Lembrado& m, const Valor& spec) {
    auto& lados = corpo.criar<Fluxo>(20, 16, Alinhar::Centro);  // below each other on a phone that stands
    auto& esquerda = lados.criar<Coluna>(10);
    auto& conjuntos = esquerda.criar<Linha>(8);
    rot(conjuntos, "Conjuntos:", 13, APAGADO);
    abas(conjuntos, {{"0", "I"}, {"1", "II"}, {"2", "III"}}, "0", [](const std::string&) {}).crescer();
    passivas(esquerda, spec);
    barra(esquerda, spec);

    auto& direita = lados.criar<Coluna>(10);
    direita.por_minimo({420, 0}), direita.crescer();
    abas(direita, {{"ativa", "Ativa"}, {"passiva", "Passiva"}}, m.aba, [&janelas, &m](const std::string& id) {
        m.aba = id;
        janelas.render("skills");
    });
    if (m.aba == "ativa") {
        auto& grade = grade_auto(direita, 104, 6);
        for (const Valor& sk : spec["skills"].elementos()) habilidade(janelas, grade, sk, m);
    } else {
        auto& grade = grade_auto(direita, 230, 6);
        for (const Valor& p : spec["passives"].elementos()) passiva(janelas, grade, p, m);
    }

    // The foot belongs to the window and not to corpo, so "skills" has to be open while this
    // builds.
    auto& pe = *janelas.aberta("skills")->pe;
    texto_rico(
        pe,
        "[color=#b878d2]◆[/color] Fragmentos do caos:  Gasto [b][color=#93d5e6]3[/color][/b]   Disponível "
        "[b][color=#93d5e6]20[/color][/b]")
        .crescer();
    botao(pe, "Resetar", {}).por_dica("Resetar todos os talentos");
}

// --- one skill ---

void detalhe(JanelasHud& janelas, Coluna& corpo, Lembrado& m, const Valor& spec, const Valor& sk) {
    auto& lados = corpo.criar<Fluxo>(20, 16, Alinhar::Centro);
    auto& esquerda = lados.criar<Coluna>(10);
    esquerda.por_minimo({250, 0});
    auto& topo = esquerda.criar<Linha>(12);
    auto& s = topo.criar<SlotV3>();
    s.por_minimo({56, 56});
    s.icone = tex(sk["icon"]);
    auto& nomes = topo.criar<Coluna>(0, Alinhar::Centro);
    nomes.crescer();
    rot(nomes, sk["name"].texto(), 17, TITULO, 800).quebrar();
    rot(nomes, sk["type"].texto(), 12, CIANO);

    auto& numeros = esquerda.criar<Coluna>(3);
    par(numeros, "💧 Consumo de mana", "11 (4,3%)");
    // Milliseconds to seconds: 1500 becomes 1.5.
    par(numeros, "⟳ Tempo de recarga", frase("%ss", sk["cooldownMs"].real() / 1000));
    par(numeros, "◷ Tempo de lançamento", "Instantâneo");
    par(numeros, "◎ Alvos", "Inimigo");
    par(numeros, "⤢ Alcance", frase("%s metros", sk["rangeTiles"]));
    const std::string texto = sk["description"].texto();
    const size_t dano = texto.find("{dano}");
    // Puts the number in place of the first "{dano}". The pieces around it are escaped on their
    // own so that the number's markup survives. In "Causa {dano} de dano" the mark starts at 6 and
    // is six characters long, so the rest goes on at 12.
    texto_rico(esquerda, dano == std::string::npos
                             ? esc(texto)
                             : esc(texto.substr(0, dano)) + negrito(colorido(CIANO, "62,4")) +
                                   esc(texto.substr(dano + 6)));
    nota(esquerda, "Equipar no quadrado da barra:");
    barra(esquerda, spec, sk["id"].vista());

    auto& direita = lados.criar<Coluna>(8);
    direita.por_minimo({440, 0}), direita.crescer();
    auto& cima = direita.criar<Linha>(8);
    h4(cima, "Cristais").crescer();
    estilo_btn(botao(cima, "◂ Todas as skills",
                     [&janelas, &m] {
                         // With no id remembered, the next render finds no skill and falls back to
                         // the list.
                         m.skill.clear();
                         janelas.render("skills");
                     }),
               12, 2, 6);
    const Valor talentos = sk["pdfTalents"];
    for (int g = 0; g < 3; ++g) {
        auto& linha = grade_auto(direita, 200);
        for (int i = 0; i < 2; ++i) {
            // Two crystals to a row, numbered through: row 1, second place gives 1 * 2 + 1 = 3.
            // This number indexes pdfTalents and is what m.cristal remembers.
            const int qual = g * 2 + i;
            const Valor& t = talentos[static_cast<size_t>(qual)];
            auto& f = ficha(linha, qual == m.cristal, [&janelas, &m, qual] {
                m.cristal = qual;
                janelas.render("skills");
            });
            auto& x = f.figura.criar<Cristal>(42);
            // Crystals 0 and 3 are drawn as already taken; ativo below names the same pair and has
            // to follow a change here.
            x.claro = GRUPOS[g].claro, x.escuro = GRUPOS[g].escuro, x.escolhido = qual == 0 || qual == 3;
            rot(f.texto, t["name"].texto(), 14, x.escolhido ? OURO : TEXTO, 800).quebrar();
            nota(f.texto, t["text"].texto());
            rot(f.valor, frase("◆ %s", g + 1), 13, GRUPOS[g].claro, 800);
        }
    }

    auto& pe = *janelas.aberta("skills")->pe;
    const bool ativo = m.cristal == 0 || m.cristal == 3;
    texto_rico(pe, marcado("Fragmentos do caos: %s", negrito(colorido(CIANO, "◆ 20")))).crescer();
    rot(pe, talentos[static_cast<size_t>(m.cristal)]["name"].texto(), 14, TEXTO, 800);
    // Whole division gives the row's price, the same g + 1 that the cards show: crystals 0 and 1
    // cost 1, 2 and 3 cost 2, 4 and 5 cost 3.
    const int custo = m.cristal / 2 + 1;
    ativo ? botao(pe, frase("Devolver ◆ %s", custo), {})
          : botao(pe, frase("Ativar ◆ %s", custo), {}, Tom::Principal);
}

}  // namespace

void esboco_skills(JanelasHud& janelas, Coluna& corpo) {
    auto& m = janelas.estado<Lembrado>();
    // Kept by value for the whole build, since the skill found in it is handed on as a reference.
    const Valor spec = RegrasHab::spec(estado().character);
    if (const Valor& sk = achar(spec["skills"], m.skill); !sk.nulo())
        return detalhe(janelas, corpo, m, spec, sk);
    lista_de_skills(janelas, corpo, m, spec);
}
