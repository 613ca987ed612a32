// "Missões e conquistas": each quest with the face of who asks for it, what is left to do, and what it
// brings; and what the hero has achieved, with the titles that he may wear.
#include <algorithm>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/cartao_missao.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

using namespace kit;

namespace {

// Caps how many later quests are named in one note: with nine waiting, the six of lowest level
// appear and the other three are left out.
constexpr size_t MAIS_ADIANTE = 6;

// Kept by the window between renders, so a tab that was chosen survives the rebuilding of the
// content. While it is empty, win_missoes picks the tab anew at each render.
struct Lembrado {
    std::string aba;  // "" until he chooses one
};

// A quest goes into one list at most. One that is neither open nor shown as coming later goes into
// none, so the four sizes together can be smaller than `todas`, which counts the whole data.
struct Listas {
    std::vector<Valor> ativas, disponiveis, feitas, depois;
    size_t todas = 0;
};

// The order of the tests decides: active wins over done, done over open, and only what is left is
// asked whether it may be shown as coming later. A quest that can be taken again and is running
// therefore stands under the active ones alone.
Listas separar(const MissoesCliente& missoes) {
    Listas l;
    const Valor todas = dados().obter("quests")["quests"];
    l.todas = todas.tamanho();
    for (const Valor& q : todas.elementos()) {
        const std::string_view id = q["id"].vista();
        if (MissoesCliente::ativa(id))
            l.ativas.push_back(q);
        else if (MissoesCliente::feita(id))
            l.feitas.push_back(q);
        else if (missoes.liberada(q))
            l.disponiveis.push_back(q);
        else if (missoes.visivel(q) && !missoes.do_outro_lado(q))
            l.depois.push_back(q);
    }
    // Stable, so quests with an equal key keep the order of the data and do not change places from
    // one render to the next.
    std::ranges::stable_sort(l.disponiveis, {}, Conselheiro::vez);
    // Lowest level first, which matters because disponiveis() names only the head of this list. A
    // quest without a level counts as level 1, as on its card.
    std::ranges::stable_sort(l.depois, {}, [](const Valor& q) { return JS::ou(q["nivel"], 1.0); });
    return l;
}

// --- quests ---

Coluna& cartao(Coluna& corpo, const Valor& q, std::string_view npc) {
    // Builds the part that active and available quests share and returns the inner column, so that
    // the caller adds its own lines below the description. `npc` is passed in because the face
    // differs: who takes the quest back for an active one, who gives it for an available one.
    auto& linha = cartao_v3(corpo, MissoesCliente::pronta(q)).criar<Linha>(14);
    linha.criar<Retrato>(MissoesCliente::pessoa(npc)["cid"].vista(), 64)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    auto& c = linha.criar<Coluna>(6);
    // The text takes the width that the portrait leaves.
    c.crescer();
    auto& topo = c.criar<Fluxo>(8, 0);
    auto& nome = rot(topo, q["nome"].texto(), 16, TITULO, 800);
    nome.quebrar(), nome.crescer();
    rot(topo,
        frase("Nv %s%s", JS::ou(q["nivel"], 1.0), JS::v(q["cadeia"]) ? " · " + q["cadeia"].texto() : ""), 12,
        APAGADO);
    // texto_rico reads tags such as [b], so the plain description is escaped first; otherwise a
    // bracket in it could be taken for markup.
    texto_rico(c, esc(q["desc"]), 13, APAGADO);
    return c;
}

void recompensa(No& em, JanelasHud& janelas, const Valor& q) {
    auto& linha = em.criar<Fluxo>(10, 4);
    rot(linha, "Recompensa:", 12, APAGADO);
    premios_da_missao(linha, janelas, MissoesCliente::recompensa(q));
}

void ativa(JanelasHud& janelas, Coluna& corpo, const Valor& q, bool segue) {
    // `id` is an own string because the button callbacks below keep a copy and run long after this
    // call. Without `npcFim`, the giver is also the one to whom the quest is handed in.
    const std::string id = q["id"].texto(), fim = JS::ou(q["npcFim"], q["npc"]).texto();
    auto& c = cartao(corpo, q, fim);
    // A quest with a single stage gets no stage line.
    if (const size_t n = q["etapas"].tamanho(); n > 1) {
        // The stored stage counts from 0 and is shown from 1: with three stages, 0 reads "Etapa
        // 1/3". The minimum holds it at "3/3" when the stored number has already reached 3.
        const double e =
            std::min(estado().character["questProg"][id]["e"].real() + 1, static_cast<double>(n));
        const Valor titulo = MissoesCliente::etapa(q)["titulo"];
        rot(c, frase("Etapa %s/%s%s", e, n, JS::v(titulo) ? " — " + titulo.texto() : ""), 13, CIANO)
            .quebrar();
    }
    const Valor quem = MissoesCliente::pessoa(fim);
    // Once the quest is ready, the goals give way to one line that says where to hand it in; until
    // then each goal shows its progress and the receiver is only a note.
    if (MissoesCliente::pronta(q)) {
        texto_rico(c, marcado("✔ Pronta: entregue a [b]%s[/b] — %s", quem["nome"], onde_mora(fim)), 13, BOM);
    } else {
        for (const auto& p : MissoesCliente::progresso(q)) objetivo(c, p.texto, p.fez, p.quer);
        nota(c, frase("Entregar a %s — %s", quem["nome"], onde_mora(fim)));
    }
    recompensa(c, janelas, q);

    auto& botoes = c.criar<BtnsBox>();
    // A missing `ativo` counts as true, so the button goes away only where the data turns the
    // guide off.
    if (const Valor guia = dados().obter("game")["guiaMissao"]; guia["ativo"].logico(true))
        botoes
            .botao(segue ? "Seguindo o caminho" : "Mostrar o caminho",
                   [&janelas, id, segue] {
                       // The setting holds either a quest id or "off". `segue` is the state at the
                       // time of drawing, so the render below is needed to give the next press the
                       // opposite meaning.
                       config().mudar("guiaMissao", segue ? "off" : id);
                       if (!segue) config().mudar("pacoteDestino", {});  // one arrow, and he chose this way
                       janelas.render("quests");
                   })
            .acender(segue);
    estilo_btn(botao_certeza(botoes, "Abandonar", "Toque de novo para abandonar",
                             [&janelas, id] { janelas.hud.jogo.missoes->abandonar(id); }),
               12, 1.5, 6);
}

void ativas(JanelasHud& janelas, Coluna& corpo, const Listas& l) {
    const Textura icone = textura("assets/ui/menu/ICO_MENU_QUESTS_v02.png");
    // Nothing open and nothing coming later: only then may the text say that nobody has more to
    // ask. Otherwise an empty list sends him to look for the "!".
    const bool ouviu_tudo = l.disponiveis.empty() && l.depois.empty();
    if (l.ativas.empty() && ouviu_tudo)
        vazio(
            corpo, icone,
            "Ninguém tem mais nada a pedir a você. A temporada ainda tem: todo dia. E toda noite há disputa no "
            "campo da Arena.");
    else if (l.ativas.empty())
        vazio(corpo, icone,
              "Nenhuma missão ativa. Procure quem tem [b][color=#ffd24a]![/color][/b] em cima da cabeça nas "
              "vilas e capitais.");
    // Asked of the guide's present course and not of the setting, because the setting may hold
    // "off" or no quest while the card has to agree with the arrow.
    const Valor da_seta = Conselheiro::da_seta(janelas.hud.jogo.guia->rumo());
    for (const Valor& q : l.ativas) ativa(janelas, corpo, q, q["id"] == da_seta["id"]);
}

void disponiveis(JanelasHud& janelas, Coluna& corpo, const Listas& l) {
    if (l.disponiveis.empty()) vazio(corpo, "Nenhuma missão nova no seu nível agora.");
    for (const Valor& q : l.disponiveis) {
        const std::string_view npc = q["npc"].vista();
        auto& c = cartao(corpo, q, npc);
        texto_rico(c, marcado("Fale com [b]%s[/b] — %s", MissoesCliente::pessoa(npc)["nome"], onde_mora(npc)),
                   13, CIANO);
        recompensa(c, janelas, q);
    }
    // Leaves before the heading, so "Mais adiante" never stands above nothing.
    if (l.depois.empty()) return;
    espaco(corpo, 4);
    h4(corpo, "Mais adiante");
    std::string nomes;
    for (size_t i = 0; i < std::min(MAIS_ADIANTE, l.depois.size()); ++i) {
        const Valor& q = l.depois[i];
        // What is missing for the quest is named if there is such a reason; an empty answer leaves
        // the level, as in "Name (nível 12)".
        const std::string falta = janelas.hud.jogo.missoes->falta_para(q);
        nomes += frase("%s%s (%s)", i ? " · " : "", q["nome"],
                       falta.empty() ? frase("nível %s", JS::ou(q["nivel"], 1.0)) : falta);
    }
    nota(corpo, nomes);
}

void feitas(Coluna& corpo, const Listas& l) {
    if (l.feitas.empty())
        vazio(corpo, textura("assets/ui/menu/ICO_MENU_QUESTS_v02.png"),
              "Você ainda não concluiu nenhuma missão.");
    auto& grade = grade_auto(corpo, 220);
    for (const Valor& q : l.feitas)
        texto_rico(grade, marcado("✔ %s  ", q["nome"]) +
                              colorido(APAGADO, marcado("Nv %s", JS::ou(q["nivel"], 1.0))));
    // The second number is every quest in the data, including those that no tab shows.
    nota(corpo, frase("Concluídas: %s de %s.", l.feitas.size(), l.todas));
}

// --- achievements ---

std::string nome_do_bonus(std::string_view chave) {
    static constexpr std::pair<std::string_view, const char*> NOMES[] = {
        {"poderAtqPct", "Poder de Ataque"},
        {"poderHabPct", "Poder da Habilidade"},
        {"vidaMaxPct", "Vida máxima"},
        {"armaduraPct", "Armadura"},
        {"resistenciaPct", "Resistência"},
        {"crit", "Acerto Crítico"},
        {"evasao", "Esquiva"},
        {"velocidade", "Velocidade"},
        {"curaRecebida", "Cura recebida"},
        {"penetracao", "Penetração"}};
    // A key that is not in the table is shown as it is, so a new bonus in the data still appears,
    // only without a proper name.
    const auto* n = std::ranges::find(NOMES, chave, [](const auto& p) { return p.first; });
    return n == std::end(NOMES) ? std::string(chave) : n->second;
}

std::string texto_do_bonus(const Valor& bonus) {
    std::string r;
    for (const auto& [chave, quanto] : bonus.itens())
        r += frase("%s+%s%% %s", r.empty() ? "" : ", ", JS::round(quanto.real() * 1000) / 10,
                   nome_do_bonus(chave));
    return r;
}

void conquista(JanelasHud& janelas, Grade& grade, const Valor& c) {
    // Hidden ones stay secret until he has them; name, description and title all depend on this
    // flag, so none of them gives the secret away.
    const bool tem = Conquistas::tem(c["id"].vista()), secreta = JS::v(c["oculta"]) && !tem;
    auto& f = ficha(grade, tem);
    rot(f.texto, (tem ? "★ " : "") + (secreta ? "???" : c["nome"].texto()), 14, tem ? OURO : TEXTO, 800)
        .quebrar();
    nota(f.texto, secreta ? "Conquista secreta." : c["desc"].texto());
    if (const std::string titulo = c["titulo"].texto(); !titulo.empty() && !secreta) {
        const std::string bonus = texto_do_bonus(c["tituloBonus"]);
        texto_rico(f.texto,
                   marcado("Título: [b]%s[/b]", titulo) +
                       (bonus.empty() ? Rico() : colorido(BOM, marcado("  %s", bonus))),
                   12, TITULO);
        // The line about the title is left out when it would only repeat the description above it.
        if (const std::string linha = c["tituloDesc"].texto(); !linha.empty() && linha != c["desc"].texto())
            nota(f.texto, "“" + linha + "”");
        const bool usa = estado().character["titulo"].vista() == titulo;
        // Only an achievement that he has offers its title to wear; for the others the title is
        // shown as something to aim at.
        if (tem)
            estilo_btn(botao(f.baixo, usa ? "Usando ✓" : "Usar título",
                             [&janelas, titulo] {
                                 janelas.hud.jogo.missoes->conquistas.usar_titulo(titulo);
                                 janelas.render("quests");
                             }),
                       12, 1.5, 6);
    }
    // A missing or zero amount becomes 1, so the division for the bar below never has 0 under it.
    const double quer = JS::ou(c["qtd"], 1.0);
    // Beyond the last level: that one is given, and nobody comes nearer to it.
    if (tem || (c["stat"].vista() == "nivel" && quer > RegrasCombate::nivel_max())) return;
    // Cut at the goal so that the bar cannot run over: 30 of 120 fills a quarter, and 150 of 120
    // still reads as 120/120.
    const double fez = std::min(quer, Conquistas::valor(c["stat"].vista()));
    barra_fina(f.baixo, fez / quer);
    rot(f.valor, frase("%s/%s", fmt(fez), fmt(quer)), 12, CIANO, 800);
}

void conquistas(JanelasHud& janelas, Coluna& corpo) {
    const Valor todas = Conquistas::todas();
    if (todas.vazio()) vazio(corpo, "Sem conquistas.");
    // Categories keep the order in which they first occur in the data, so moving entries there
    // moves the sections here.
    std::vector<std::string> categorias;
    for (const Valor& c : todas.elementos())
        if (const std::string cat = c["cat"].texto(); !std::ranges::count(categorias, cat))
            categorias.push_back(cat);
    for (const std::string& cat : categorias) {
        auto& topo = corpo.criar<Linha>(8);
        h4(topo, cat);
        // Created empty to hold its place beside the heading, and filled after the loop, when the
        // counts are known.
        auto& conta = rot(topo, "", 12, APAGADO);
        auto& grade = grade_auto(corpo, 230);
        int tem = 0, total = 0;
        for (const Valor& c : todas.elementos()) {
            if (c["cat"].vista() != cat) continue;
            ++total, tem += Conquistas::tem(c["id"].vista());
            conquista(janelas, grade, c);
        }
        conta.por_texto(frase("%s/%s", tem, total));
    }
}

}  // namespace

// Runs again at each render("quests") and builds everything from the present state; only the
// chosen tab is carried over.
void win_missoes(JanelasHud& janelas, Coluna& corpo) {
    auto& m = janelas.estado<Lembrado>();
    const Listas l = separar(*janelas.hud.jogo.missoes);
    // With nothing active but something to take, the window opens on the available quests. A tab
    // that he chose himself goes before this.
    const bool nenhuma = l.ativas.empty() && !l.disponiveis.empty();
    const std::string aba = !m.aba.empty() ? m.aba : nenhuma ? "disp" : "ativas";
    const Valor todas = Conquistas::todas();
    const auto tem = std::ranges::count_if(todas.elementos(),
                                           [](const Valor& c) { return Conquistas::tem(c["id"].vista()); });
    abas(*janelas.aberta("quests")->topo,
         {{"ativas", frase("Ativas (%s)", l.ativas.size())},
          {"disp", frase("Disponíveis (%s)", l.disponiveis.size())},
          {"feitas", frase("Concluídas (%s)", l.feitas.size())},
          {"conq", frase("Conquistas (%s/%s)", tem, todas.tamanho())}},
         aba, [&janelas, &m](const std::string& id) {
             // `m` is held by reference and belongs to `janelas`, not to this call, so the choice
             // is still there when the callback runs and at the next render.
             m.aba = id;
             janelas.render("quests");
         });
    if (aba == "ativas") return ativas(janelas, corpo, l);
    if (aba == "disp") return disponiveis(janelas, corpo, l);
    if (aba == "conq") return conquistas(janelas, corpo);
    feitas(corpo, l);
}
