/*
 * Keeps a quest tracker in step with the game by looking at the state on a timer instead of being
 * told of changes. A look asks the guide for its course, picks the quests to follow and writes
 * what the display depends on into one string. If that string equals mostrado_, the nodes stay as
 * they are; otherwise the children are freed and built anew. Folding and the arrow's switch live
 * in the config, so their buttons write there and then call for a look at once.
 */
#include "cliente/jogo/missoes/painel_missao.h"

#include <algorithm>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/anotacoes.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr double OLHAR_S = 0.5;
// Quests shown unfolded, and open objectives shown for one of them.
constexpr size_t SEGUE = 2, OBJETIVOS = 3;
constexpr int AO_LADO = 2;

Botao& botao_escrito(No& em, std::string txt, Letra letra, std::function<void()> acao) {
    auto& b = em.criar<Botao>(
        std::move(txt),
        EstiloDeBotao::novo({.letra = std::move(letra), .cor_sobre = BRANCO, .alinhar = Alinhar::Inicio}),
        std::move(acao));
    b.seta = Palco::Seta::Mao;
    return b;
}

// The one that the arrow serves, the one that waits meanwhile, then the last ones that he accepted.
std::vector<Valor> seguidas(const Conselheiro::Rumo& rumo) {
    // Inserting at the front turns the stored order round, so the newest quest leads. Ids that the
    // rules give no quest for are dropped.
    std::vector<Valor> r;
    for (const Valor& id : estado().character["quests"].elementos())
        if (const Valor q = RegrasMissoes::missao(id.vista()); !q.nulo()) r.insert(r.begin(), q);
    // The later pass wins, so the arrow's quest goes last in this list. From quests A, B, C comes
    // [C, B, A]; with A followed and B under the arrow it becomes [A, C, B], then [B, A, C], and
    // the cut leaves B and A. The partition is stable, so the others keep their order.
    for (const Valor& primeira : {Conselheiro::seguida(), Conselheiro::da_seta(rumo)})
        std::ranges::stable_partition(r, [&](const Valor& q) { return q["id"] == primeira["id"]; });
    // Without the test, resize would pad a shorter list with null quests.
    if (r.size() > SEGUE) r.resize(SEGUE);
    return r;
}

// Who ends the quest may differ from who gave it, so npcFim goes before npc.
std::string volte_a(const Valor& q) {
    const Valor quem = MissoesCliente::pessoa(JS::ou(q["npcFim"], q["npc"]).vista());
    return "✔ Volte a " + JS::ou(quem["nome"], "quem pediu");
}

// The order is kept but done steps fall out, so an index here no longer matches the quest's own
// objectives.
std::vector<MissoesCliente::Passo> faltam(const Valor& q) {
    auto passos = MissoesCliente::progresso(q);
    std::erase_if(passos, &MissoesCliente::Passo::ok);
    return passos;
}

// What the arrow leads to, when that quest needs it first.
std::string colher_antes(const Conselheiro::Rumo& rumo, const Valor& q) {
    // An empty text tells the callers that there is nothing to say. The target is tested before it
    // is read, since a course may have none.
    const bool antes = Conselheiro::ligado() && rumo.alvo && rumo.alvo->antes && rumo.missao["id"] == q["id"];
    return antes ? "➤ " + rumo.alvo->nome : "";
}

}  // namespace

PainelMissao::PainelMissao(Hud& hud) : Painel(Fundo{}), hud_(hud) {
    nome = "Rastreador";
    mostrar(false);
}

void PainelMissao::ao_entrar() {
    if (!hud_.jogo.missoes) return;  // the HUD may stand over no world
    cada(OLHAR_S, [this] { atualizar(); });
    if (!hud_.jogo.missoes) return;
    // The signal serves the quest window, which does not look for itself here; the tracker waits
    // for its next turn.
    hud_.jogo.missoes->mudou.ligar(vida(), [this] {
        if (hud_.janelas && hud_.janelas->aberta("quests")) hud_.janelas->atualizar();
    });
}

bool PainelMissao::recolhida() const {
    const Valor& quer = config().s["missaoRecolhida"];
    // Until the player has chosen, it starts folded under fingers and unfolded otherwise.
    return quer.eh_logico() ? quer.logico() : hud_.toque;
}

void PainelMissao::atualizar() {
    const Conselheiro::Rumo& rumo = hud_.jogo.guia->rumo();
    const auto missoes = seguidas(rumo);
    const auto notas = Anotacoes::todas();
    std::string adiante;  // where the arrow leads to, when it is none of them
    if (Conselheiro::ligado() && rumo.missao.nulo() && !rumo.como.empty()) {
        if (rumo.ate_nivel == 0) adiante = "➤ " + rumo.como;
        // With a level to reach first, this line speaks only when no quest is followed; otherwise
        // conselho() can say it below a quest.
        if (missoes.empty() && rumo.ate_nivel > 0)
            adiante = frase("➤ Até o nível %s: %s", rumo.ate_nivel, rumo.como);
    }
    // Whatever is drawn and can change has to find its way into this text, or the panel stays
    // stale. The level is in it because conselho() prints it.
    std::string agora = frase("%s %s %s %s%s", recolhida(), Conselheiro::ligado(), estado().nivel(), rumo.como, adiante);
    // One line has room only for what the arrow leads to.
    const Valor uma = Conselheiro::ligado() && !rumo.missao.nulo() ? rumo.missao
                      : missoes.empty()                 ? Valor()
                                                        : missoes.front();
    auto mostradas = missoes;
    // Folded, the steps of a quest that is not drawn stay out, so progress there causes no
    // rebuild.
    if (recolhida() && !uma.nulo()) mostradas = {uma};
    for (const Valor& q : mostradas) {
        agora += frase("|%s %s %s", q["id"], MissoesCliente::pronta(q), colher_antes(rumo, q));
        for (const auto& p : MissoesCliente::progresso(q)) agora += frase(" %s %s", p.texto, p.fez);
    }
    for (const auto& n : notas) {
        agora += "|" + n.id;
        for (const auto& m : n.materiais) agora += frase(" %s", m.tem);
    }
    // The new text is stored and the old one compared in one step. mostrado_ starts empty while
    // this text has at least its blanks, so the first look builds the panel.
    if (std::exchange(mostrado_, agora) == agora) return;

    liberar_filhos();
    mostrar(true);
    // Must come before topo(), which reads the parent to decide on a separator.
    por_no_lugar(hud_.toque && !recolhida());
    auto& coluna = criar<Coluna>(6);
    topo(coluna, missoes.size());
    if (!adiante.empty()) {
        auto& rumo_dito = coluna.criar<Linha>(0);
        rumo_dito.ao_tocar([this] { abrir_missoes(); });
        rumo_dito.por_dica("Toque para ver as missões");
        auto& t = rot(rumo_dito, adiante, 12, TEXTO);
        t.quebrar(), t.crescer();
    }
    // Folded there is one line to give: adiante takes it when it is set, else the chosen quest
    // does.
    if (!recolhida())
        for (const Valor& q : missoes) inteira(coluna, q);
    else if (adiante.empty() && !missoes.empty())
        uma_linha(coluna, uma);
    if (!notas.empty()) anotacoes(coluna);
}

void PainelMissao::por_no_lugar(bool ao_lado) {
    No& aqui = *hud_.regiao->missoes;
    // Any parent but the region's node counts as beside, so nothing moves when the panel already
    // stands where it is wanted.
    if (ao_lado == (pai() != &aqui)) return;
    // Beside the region panel it needs a frame and width of its own; inside, both are taken back.
    por_fundo(ao_lado ? moldura_hud({10, 8}) : Fundo{});
    por_minimo({ao_lado ? PainelRegiao::LARGURA : 0, 0});
    if (ao_lado)
        hud_.cantos->por(*this, Canto::Lado, AO_LADO);
    else
        mudar_de_pai(aqui);
}

// --- quests ---

void PainelMissao::topo(Coluna& em, size_t quantas) {
    if (pai() == hud_.regiao->missoes) separador(em);
    auto& linha = em.criar<Linha>(4);
    const bool fechada = recolhida();
    const Letra titulo{.fonte = Fontes::titulo_espacado(800, 1), .tamanho = 12, .cor = TITULO};
    // The count shows only when folded and above one, as in "▸ MISSÃO (2)". It comes from the list
    // already cut to SEGUE, so it goes no higher.
    auto& b = botao_escrito(
        linha,
        fechada ? frase("▸ MISSÃO%s", quantas > 1 ? frase(" (%s)", quantas) : "") : std::string("▾ MISSÃO"),
        titulo, [this, fechada] {
            // Writes the opposite of what the button was drawn with. From then on this choice
            // outweighs the default in recolhida().
            config().mudar("missaoRecolhida", !fechada);
            atualizar();
        });
    b.crescer(), b.por_dica(fechada ? "Mostrar as missões" : "Recolher");
    if (hud_.toque) b.por_minimo({0, 30});
    auto& seta = botao_escrito(linha, "➤", {.fonte = Fontes::texto(800), .tamanho = 15, .cor = OURO},
                               [this] { trocar_seta(); });
    seta.por_minimo({24, 22});
    // Dimmed rather than hidden, since this button also turns the arrow on again.
    seta.opacidade = Conselheiro::ligado() ? 1 : 0.4;
    seta.por_dica(Conselheiro::ligado() ? "Seta da missão ligada: toque para desligar"
                             : "Seta da missão desligada: toque para ligar");
}

void PainelMissao::trocar_seta() {
    const bool liga = !Conselheiro::ligado();
    // On is stored as an empty Valor, off as a word.
    config().mudar("guiaMissao", liga ? Valor() : Valor("off"));
    hud_.jogo.dizer(liga ? "Seta da missão ligada."
                         : "Seta da missão desligada. Toque no botão ➤ do painel para ligar de novo.");
    atualizar();
}

void PainelMissao::uma_linha(Coluna& em, const Valor& q) {
    auto& c = em.criar<Coluna>(2);
    c.ao_tocar([this] { abrir_missoes(); });
    c.por_dica("Toque para ver a missão");
    if (hud_.toque) c.por_minimo({0, 26});
    if (MissoesCliente::pronta(q)) {
        rot(c, volte_a(q), 12, BOM).quebrar();
        return;
    }
    const auto passos = faltam(q);
    auto& linha = c.criar<Linha>(6);
    // A stage can be done while later ones remain: then no step is open though the quest is not
    // ready, and its name stands in.
    auto& t = rot(linha, passos.empty() ? q["nome"].texto() : passos[0].texto, 12, TEXTO);
    t.quebrar(), t.crescer();
    // A count such as 3/10 helps only when more than one is asked for.
    if (!passos.empty() && passos[0].quer > 1)
        rot(linha, frase("%s/%s", passos[0].fez, passos[0].quer), 12, CIANO, 800);
    conselho(c, q);
}

void PainelMissao::inteira(Coluna& em, const Valor& q) {
    auto& c = em.criar<Coluna>(4);
    c.ao_tocar([this] { abrir_missoes(); });
    c.por_dica("Toque para ver a missão");
    const bool pronta = MissoesCliente::pronta(q);
    rot(c, q["nome"].texto(), 13, pronta ? BOM : TEXTO, 800).quebrar();
    if (pronta) {
        rot(c, volte_a(q), 12, BOM).quebrar();
        return;
    }
    const auto passos = faltam(q);
    // Done steps are already gone, so later ones move up: of five with two done, the remaining
    // three show.
    for (size_t i = 0; i < std::min(OBJETIVOS, passos.size()); ++i)
        objetivo(c, passos[i].texto, passos[i].fez, passos[i].quer, 12);
    conselho(c, q);
}

// What the arrow leads to before that quest's own goal.
void PainelMissao::conselho(Coluna& em, const Valor& q) {
    const auto& rumo = hud_.jogo.guia->rumo();
    // One hint at most. At level 4 with cedo 7 and the arrow off it reads "Suba até o nível 7
    // (você: 4)"; with the arrow on and a levelling course, it says how to get there. Only a quest
    // that is not too early names what to fetch first.
    const double cedo = Conselheiro::cedo(q);
    if (cedo > 0 && Conselheiro::ligado() && rumo.ate_nivel > 0)
        rot(em, frase("➤ Até o nível %s: %s", cedo, rumo.como), 12, TITULO).quebrar();
    else if (cedo > 0)
        rot(em, frase("Suba até o nível %s (você: %s)", cedo, estado().nivel()), 12, TITULO).quebrar();
    else if (const std::string antes = colher_antes(rumo, q); !antes.empty())
        rot(em, antes, 12, TEXTO).quebrar();
}

void PainelMissao::abrir_missoes() {
    if (!hud_.janelas->aberta("quests")) hud_.janelas->abrir("quests");
}

// --- recipes ---

void PainelMissao::anotacoes(Coluna& em) {
    separador(em);
    h4(em, "ANOTAÇÕES");
    for (const auto& n : Anotacoes::todas()) {
        auto& c = em.criar<Coluna>(4);
        auto& linha = c.criar<Linha>(4);
        // The actions outlive this loop, so they hold a copy of the id, not the note.
        auto& nome = botao_escrito(
            linha, n.nome, {.fonte = Fontes::texto(800), .tamanho = 13, .cor = n.pronta() ? BOM : TEXTO},
            [this, id = n.id] { cartao_item(*hud_.janelas, id, {}, palco().ponteiro()); });
        nome.crescer(), nome.por_dica("Toque para ver o item");
        cruz(linha, [this, id = n.id] {
            Anotacoes::tirar(id);
            atualizar();
        }).por_dica("Tirar anotação");
        if (n.pronta()) rot(c, "✔ Pronto: faça no " + n.oficina, 12, BOM).quebrar();
        // Unlike quest steps, materials stay listed once there are enough of them.
        for (const auto& m : n.materiais) objetivo(c, m.nome, m.tem, m.quer, 12);
    }
}
