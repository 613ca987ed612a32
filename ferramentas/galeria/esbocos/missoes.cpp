// "Missões e conquistas": each quest with the face of who asks for it, what is left to do, and what it
// brings.
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// What the window keeps between renders: the open tab and the one quest whose path is being shown.
// It lives in the windows' state, so button callbacks can hold references into it.
struct Lembrado {
    std::string aba = "ativas", seguida = "s09";
};

// Walks the regions and stops at the first whose id is the giver's `cidade`. With no match it
// gives back an empty name, and the sentences that use it simply end after "vila de".
std::string onde_mora(const Valor& npc) {
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        if (r["id"] == npc["cidade"]) return r["name"].texto();
    return "";
}

// XP and bronze each have to pass JS::v before they get a place in the row; the items follow, one
// slot for each id with its quantity.
void recompensa(No& em, const Valor& r) {
    auto& linha = em.criar<Linha>(10);
    rot(linha, "Recompensa:", 12, APAGADO);
    if (JS::v(r["xp"])) rot(linha, frase("%s XP", fmt(r["xp"].real())), 13, CIANO, 800);
    if (JS::v(r["bronze"])) dinheiro(linha, r["bronze"].real());
    for (const auto& [id, n] : r["itens"].itens())
        slot_item(linha, dic({{"id", id}, {"qty", n}}), 36).encaixar(Encaixe::Preenche, Encaixe::Centro);
}

// Builds the part that active and available quests share, and returns the text column beside the
// portrait, not the card itself. What the caller adds next therefore lands under the description.
Coluna& cartao(Coluna& corpo, const Valor& q, bool pronta) {
    auto& linha = cartao_v3(corpo, pronta).criar<Linha>(14);
    linha.criar<Retrato>(quem_pede(q)["cid"].vista(), 64).encaixar(Encaixe::Preenche, Encaixe::Inicio);
    auto& c = linha.criar<Coluna>(6);
    c.crescer();
    auto& topo = c.criar<Linha>(8);
    auto& nome = rot(topo, q["nome"].texto(), 16, TITULO, 800);
    // The name takes the spare width and wraps inside it, so a long one grows downwards instead of
    // pushing the level label out.
    nome.quebrar(), nome.crescer();
    rot(topo, frase("Nv %s%s", q["nivel"], JS::v(q["cadeia"]) ? " · " + q["cadeia"].texto() : ""), 12,
        APAGADO);
    texto_rico(c, esc(q["desc"]), 13, APAGADO);
    return c;
}

// `seguida` refers to the window's remembered state and not to a local, because the buttons made
// here write to it long after this function has returned.
void ativas(JanelasHud& janelas, Coluna& corpo, std::string& seguida) {
    for (const Andamento& a : missoes_de_ariana()) {
        const std::string id = a.missao["id"].texto();
        const Valor npc = quem_pede(a.missao);
        auto& c = cartao(corpo, a.missao, a.pronta());
        // A finished quest needs just the line about handing it in. Otherwise each entry of
        // `feito` gives one objective, and the same index picks its text and its wanted amount.
        if (a.pronta())
            texto_rico(c, marcado("✔ Pronta: entregue a [b]%s[/b] — vila de %s", npc["nome"], onde_mora(npc)),
                       13, BOM);
        else
            for (size_t i = 0; i < a.feito.size(); ++i) objetivo(c, a.texto(i), a.feito[i], a.quer(i));
        if (!a.pronta()) nota(c, frase("Entregar a %s — vila de %s", npc["nome"], onde_mora(npc)));
        recompensa(c, a.missao["recompensa"]);
        auto& botoes = c.criar<BtnsBox>();
        // One id is remembered, so at most one path is followed. With "s09" remembered, its button
        // is lit and a tap clears the id; a tap on another quest's button moves the mark there.
        const bool segue = id == seguida;
        botoes
            .botao(segue ? "Seguindo o caminho" : "Mostrar o caminho",
                   [&janelas, &seguida, id, segue] {
                       // `id` and `segue` are copied because they belong to this turn of the loop.
                       // The render that follows redraws all the buttons, which also puts out the
                       // one lit before.
                       seguida = segue ? "" : id;
                       janelas.render("quests");
                   })
            .acender(segue);
        // The action to run once confirmed is empty, so confirming here takes no quest off the
        // list.
        estilo_btn(botao_certeza(botoes, "Abandonar", "Toque de novo para abandonar", {}), 12, 1.5, 6);
    }
}

void disponiveis(Coluna& corpo) {
    for (const char* id : {"z17", "s13"}) {
        const Valor q = achar_missao(id), npc = quem_pede(q);
        auto& c = cartao(corpo, q, false);
        texto_rico(c, marcado("Fale com [b]%s[/b] — vila de %s", npc["nome"], onde_mora(npc)), 13, CIANO);
        recompensa(c, q["recompensa"]);
    }
    espaco(corpo, 4);
    h4(corpo, "Mais adiante");
    nota(corpo,
         "O Jurado Fugitivo (nível 26) · Caçada: Cabo da Espera (nível 26) · A Cadeira Sem Nome (nível 27)");
}

// One of two columns: gold is what she has.
void conquistas(Coluna& corpo) {
    // A new heading and grid start when the category changes from one entry to the next. Entries
    // of a category must therefore stand together, and the first must differ from the initial
    // `cat`, since `grade` is null until a heading is made.
    std::string cat;
    Grade* grade = nullptr;
    int n = 0;
    for (const Valor& c : dados().obter("achievements")["conquistas"].elementos()) {
        if (c["cat"].vista() != cat) {
            cat = c["cat"].texto();
            h4(corpo, cat);
            grade = &grade_auto(corpo, 230);
        }
        // Shows the 1st, 5th, 9th and so on as earned, so both looks of the card appear.
        const bool tem = ++n % 4 == 1;
        // Earned ones are full; the others stand at 40% rounded down. A goal of 10 shows 4/10, and
        // a goal of 1 shows 0/1.
        const double quer = JS::ou(c["qtd"], 1), fez = tem ? quer : std::floor(quer * 0.4);
        auto& f = ficha(*grade, tem);
        rot(f.texto, (tem ? "★ " : "") + c["nome"].texto(), 14, tem ? OURO : TEXTO, 800).quebrar();
        nota(f.texto, c["desc"].texto());
        if (!tem)
            barra_fina(f.baixo, fez / quer),
                rot(f.valor, frase("%s/%s", fmt(fez), fmt(quer)), 12, CIANO, 800);
        // Checked after the card is made, so twelve are drawn, three of them earned.
        if (n > 11) return;
    }
}

}  // namespace

void esboco_missoes(JanelasHud& janelas, Coluna& corpo) {
    auto& m = janelas.estado<Lembrado>();
    abas(corpo,
         {{"ativas", "Ativas (3)"},
          {"disp", "Disponíveis (2)"},
          {"feitas", "Concluídas (21)"},
          {"conq", "Conquistas (3/47)"}},
         m.aba, [&janelas, &m](const std::string& id) {
             m.aba = id;
             janelas.render("quests");
         });
    // Each tab's function fills the body and returns. A tab with no branch here, such as "feitas",
    // falls through to the empty notice.
    if (m.aba == "ativas") return ativas(janelas, corpo, m.seguida);
    if (m.aba == "disp") return disponiveis(corpo);
    if (m.aba == "conq") return conquistas(corpo);
    vazio(corpo, textura("assets/ui/menu/ICO_MENU_QUESTS_v02.png"),
          "Você ainda não concluiu nenhuma missão.\nProcure quem tem [b][color=#f3c84d]![/color][/b] em cima "
          "da cabeça.");
}
