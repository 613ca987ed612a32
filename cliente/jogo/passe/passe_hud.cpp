/*
 * Builds the battle pass tab of the shop window and sends what the player does there to the
 * server. Drawing starts in aba_passe, which takes the kept answer to "passe:ver" and fills one of
 * four pages from it. Requests go out through pedir, whose answer drops that kept copy by way of
 * passe_mudou, so the next drawing asks anew. The chosen page, the pressed prize and the target
 * level live in NoPasse, the state kept by the window; button handlers hold a reference to it and
 * read it when pressed.
 */
#include "cliente/jogo/passe/passe_hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/passe/desenhos_do_passe.h"
#include "cliente/jogo/passe/loja_hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;
using namespace passe;

namespace {

// The same key serves for requests, for rendering and for finding the open window, so it must be
// the name under which the window is opened.
constexpr const char* JANELA = "shopping";
// Extra levels go on until the season ends, so the track shows a fixed stretch of them, +1 to +8,
// and not a full list.
constexpr size_t EXTRAS_A_VISTA = 8;
constexpr Cor GRATIS = "#2f7bb0", PREMIUM = "#8a4bb0", EXTRA = "#6cab48";

// What outlives a rendering. With these defaults the tab opens on the progress page, with the
// daily missions chosen and no prize picked, since levels are counted from 1 and 0 matches none.
struct NoPasse {
    std::string pagina = "prog", missoes = "d";
    int nivel = 0;  // of the prize that was pressed, and its track
    std::string trilha = "g";
    // 0 stands for "not chosen yet": avancar lifts it to the next level when it draws.
    double alvo = 0;  // of the levels that he may buy
    Copia copia;
    // Handlers go through this when pressed instead of keeping a Valor from the drawing, so they
    // work with the answer held at that moment.
    const Valor& estado() const { return copia.dados(); }
};

// Comes back by value. Whoever keeps a part of it stores that part in a Valor of its own, because
// a reference into the temporary could dangle.
Valor tabela() { return dados().obter("passe"); }

// One sentence for the phases before and after the season, and an empty string while it runs.
// temporada relies on the empty string to show the remaining time instead.
std::string aviso_da_fase(const Valor& e) {
    const std::string_view fase = e["fase"].vista();
    const Valor& t = e["temporada"];
    if (fase == "antes")
        return frase("A temporada começa em %s.", duracao::em_dias(t["ini"].real() - JS::agora()));
    if (fase == "resgate")
        return frase("Temporada encerrada: você tem até %s para resgatar o que conquistou.",
                     duracao::em_dias(t["resgateAte"].real() - JS::agora()));
    if (fase == "encerrada") return "Temporada encerrada. Aguarde a próxima!";
    return fase == "desligado" ? "O passe está desligado." : "";
}
// Prizes may be fetched during the season and in the grace time after it. Missions and purchases
// ask for ativa instead, which leaves the grace time out.
bool aberto(const Valor& e) { return e["fase"].vista() == "ativa" || e["fase"].vista() == "resgate"; }
bool ativa(const Valor& e) { return e["fase"].vista() == "ativa"; }
// From here on XP no longer leads to a level but to extra levels paid in gold, so bandeira changes
// what its bar measures and avancar has nothing left to sell.
bool completo(const Valor& e) { return e["nivel"].real() >= e["niveis"].real(); }

// The moment when the present phase gives way to the next. Phases without such a moment yield
// INFINITY, so the comparison with the clock in aba_passe cannot come true and the server is not
// asked over and over.
double fim_da_fase(const Valor& e) {
    const std::string_view fase = e["fase"].vista();
    const Valor& t = e["temporada"];
    return fase == "antes"     ? t["ini"].real()
           : fase == "ativa"   ? t["fim"].real()
           : fase == "resgate" ? t["resgateAte"].real()
                               : INFINITY;
}

// --- asking the server ---

void pedir(JanelasHud& janelas, const char* tipo, const Valor& d, std::function<void(const Valor&)> certo) {
    // certo is moved into the callback because the answer may arrive after this function has
    // returned. The kept copy is dropped before certo runs, so nothing that certo sets off can
    // draw from the old answer.
    janelas.pedir(JANELA, tipo, d, [&janelas, certo = std::move(certo)](const Valor& r) {
        passe_mudou(janelas);
        certo(r);
    });
}

// Serves both a single prize and "passe:resgatarTudo". The length of the list in the answer picks
// the words, not the request: one entry is named with its amount, other counts give a total and
// the server's notice, if there is one.
void resgatar(JanelasHud& janelas, const char* tipo, const Valor& d) {
    pedir(janelas, tipo, d, [&jogo = janelas.hud.jogo](const Valor& r) {
        const Valor& todos = r["resgatados"];
        if (todos.tamanho() == 1)
            return jogo.dizer(
                frase("Resgatado: %s%s — foi para a sua mochila/carteira.", todos[0]["nome"],
                      todos[0]["qtd"].real() > 1 ? frase(" ×%s", fmt(todos[0]["qtd"].real())) : ""));
        jogo.dizer(frase("Você resgatou %d %{recompensa|recompensas} (mochila e carteira).%s",
                         todos.tamanho(), JS::v(r["aviso"]) ? " " + r["aviso"].texto() : ""));
    });
}

// feito is captured by value, since the caller's string may be gone when the answer comes. The
// target goes back to 0 so that avancar starts again from the level after the new one.
void comprar(JanelasHud& janelas, const char* tipo, const Valor& d, const std::string& feito) {
    pedir(janelas, tipo, d, [&janelas, feito](const Valor&) {
        janelas.estado<NoPasse>().alvo = 0;
        janelas.hud.jogo.dizer(feito + " Os prêmios liberados estão piscando.");
    });
}

constexpr const char* SEM_DIAMANTES = "\n\nDiamantes insuficientes: compre mais na aba Diamantes da Loja.";

// Asks before the purchase. The question is shown even when the balance is too low, with a hint on
// where to get diamonds: at a price of 500 and a balance of 300, pode is false and the hint is
// added. A price of 0 changes both the text and the button to the free wording.
void perguntar_premium(JanelasHud& janelas, const Valor& e) {
    const double preco = e["premiumPreco"].real(), tem = e["diamantes"].real();
    const bool pode = tem >= preco;
    // Below level 1 there is nothing to unlock at once, and the longer sentence would read "1 a
    // 0".
    const std::string ja =
        e["nivel"].real() < 1
            ? "os prêmios Premium"
            : frase("na hora os prêmios Premium dos níveis 1 a %d, e os próximos", e["nivel"]);
    janelas.hud.confirmar(
        frase(
            "👑 Passe Premium — %s\n\n%s\nVocê resgata %s conforme subir, e recebe missões extras. Só visual e "
            "material: sem vantagem de poder.%s",
            e["temporada"]["nome"],
            preco > 0 ? frase("Preço: %s 💎 (seu saldo: %s).", fmt(preco), fmt(tem))
                      : "Nesta temporada é grátis.",
            ja, pode ? "" : SEM_DIAMANTES),
        [&janelas, pode] {
            // pode was settled when the question was built; confirming without enough diamonds
            // sends nothing.
            if (pode) comprar(janelas, "passe:premium", dic(), "Passe Premium ativado!");
        },
        preco > 0 ? frase("Comprar por %s 💎", fmt(preco)) : "Ativar de graça");
}

// --- the banner ---

void bandeira(JanelasHud& janelas, Coluna& em, const Valor& e) {
    const bool fim = completo(e);
    // Past the last level the goal is the cost of an extra level, before it that of a normal one.
    // It is held at 1 or more because xp is divided by it below. With 300 XP of 1200 the share is
    // 0.25.
    const double xp = e["xp"].real(), quer = std::max(1.0, e[fim ? "extraXp" : "xpNivel"].real());
    // A phone that stands has no room beside the words.
    const bool em_pe = palco().tamanho().x < palco().tamanho().y;
    const Textura emblema = em_pe ? Textura() : tex(tabela()["banner"]);
    auto& b = em.criar<Bandeira>(emblema);
    b.por_minimo({300, janelas.hud.toque ? 160.0 : 100.0});
    auto& tudo = b.criar<Linha>(16);
    // The wide right margin keeps the words off the emblem; without an emblem it shrinks to the 16
    // of the left side.
    tudo.cobrir({16, 6, emblema ? 22 + Bandeira::EMBLEMA : 16, 6});
    tudo.criar<Selo>(e["nivel"].real(), fim, xp / quer).encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& t = tudo.criar<Coluna>(2, Alinhar::Centro);
    t.crescer();
    auto& topo = t.criar<Fluxo>(8, 0);
    // The season's number is what remains of its id once everything but the digits is gone: "s12"
    // would give 12, and an id without digits is shown as season 1.
    std::string numero = e["temporada"]["id"].texto();
    std::erase_if(numero, [](char c) { return c < '0' || c > '9'; });
    rot(topo, frase("TEMPORADA %s · %s", numero.empty() ? "1" : numero, e["temporada"]["nome"]), 12, TITULO,
        800)
        .crescer();
    // Rounded up and held at 1, so 1.2 days read as 2 and the last hours still read as 1 day
    // rather than 0.
    const double faltam = std::max(1.0, std::ceil(e["temporada"]["restamMs"].real() / DIA_MS));
    if (ativa(e)) rot(topo, frase("⏳ Termina em %d %{dia|dias}", faltam), 13, TEXTO, 800);
    t.criar<Rotulo>("PASSE DE BATALHA", Letra{.fonte = Fontes::arquivo("Cinzel.ttf", 800),
                                              .tamanho = 23,
                                              .cor = BRANCO,
                                              .sombra = BORDA,
                                              .sombra_desvio = {2, 2}});
    auto& conta = t.criar<Fluxo>(8, 0);
    // extras counts the extra levels already earned, so the one being filled is the next: with 3
    // earned the text speaks of extra level 4.
    rot(conta,
        fim ? frase("Nível extra %d: %s / %s XP · cada um paga %s de ouro", e["extras"].real() + 1, fmt(xp),
                    fmt(quer), fmt(e["extraOuro"].real()))
            : frase("XP: %s / %s", fmt(xp), fmt(quer)),
        13, TEXTO, 800)
        .crescer();
    const bool premium = e["premium"].logico();
    rot(conta, premium ? "👑 Premium ativo" : "Passe grátis", 13,
        misturar(premium ? PREMIUM : GRATIS, BRANCO, 0.6), 800);
    auto& barra = t.criar<BarraV3>(TonsDeBarra::XP);
    barra.por_minimo({0, 18});
    // The percentage in the text stops at 100 even if the XP runs past the goal.
    barra.definir(xp, quer, frase("%d%%", std::min(100.0, JS::round(xp / quer * 100))));
}

// --- the track ---

Premio estado_de(const Valor& e, int n, const std::string& trilha) {
    // The order of the tests decides what a cell shows. A fetched prize stays fetched whatever the
    // phase, and a level not yet reached counts as far away before the lack of Premium is looked
    // at. At level 5 without Premium, the Premium prize of level 4 gives SemPremium and that of
    // level 6 gives Longe.
    const auto todos = e["resgatados"][trilha].elementos();
    if (std::ranges::any_of(todos, [&](const Valor& v) { return v.inteiro() == n; }))
        return Premio::Resgatada;
    if (n > e["nivel"].real()) return Premio::Longe;
    if (trilha == "p" && !e["premium"].logico()) return Premio::SemPremium;
    // A reached prize falls back to Longe when the pass is closed, so Longe has two meanings, and
    // apertar tells them apart by the level.
    return aberto(e) ? Premio::Pronta : Premio::Longe;
}

// Remembers the pressed prize first, so that the foot of the window can describe it. A ready prize
// is requested and the function ends there, as the answer goes through passe_mudou; in the other
// cases the window is rendered to show the new choice.
void apertar(JanelasHud& janelas, NoPasse& p, int n, const std::string& trilha) {
    const Valor& e = p.estado();
    p.nivel = n, p.trilha = trilha;
    Jogo& jogo = janelas.hud.jogo;
    const Premio como = estado_de(e, n, trilha);
    if (como == Premio::Pronta)
        return resgatar(janelas, "passe:resgatar", dic({{"nivel", n}, {"trilha", trilha}}));
    if (como == Premio::SemPremium)
        jogo.dizer(
            "Prêmio do Passe Premium: compre o Premium para resgatar (os níveis que você já alcançou liberam "
            "na hora).");
    // Longe covers both a level still ahead and a pass that is closed. Comparing with the hero's
    // level picks the right reason.
    if (como == Premio::Longe)
        jogo.negar(n > e["nivel"].real() ? frase("Bloqueado: chegue ao nível %d.", n)
                                         : "O passe não está aberto agora.");
    janelas.render(JANELA);
}

// Lays the two tracks out as columns, one for each level of the table: a mark on top, then the
// free cell, then the Premium one. The names at the left form a column with the same measures, so
// a change to the height of the cells or the head row must be made on both sides or the names slip
// off their rows.
void trilhas(JanelasHud& janelas, Coluna& em, NoPasse& p) {
    // The & belongs to e alone. niveis is a Valor of its own and so outlasts the temporary table
    // it is taken from.
    const Valor &e = p.estado(), niveis = tabela()["niveis"];
    const int nivel = static_cast<int>(e["nivel"].inteiro());
    auto& linha = em.criar<Linha>(8);
    auto& nomes = linha.criar<Coluna>(VAO);
    nomes.criar<Espaco>(26);
    for (const auto& [nome, cor] : {std::pair("GRÁTIS", misturar(GRATIS, BRANCO, 0.35)),
                                    {"👑\nPREMIUM", misturar(PREMIUM, BRANCO, 0.35)}}) {
        auto& r = rot(nomes, nome, 12, cor, 900);
        r.por_minimo({62, altura_da_cela()}), r.alinhar(Alinhar::Centro);
    }
    auto& rola = linha.criar<Rolagem>(Rolagem::Sentido::Horizontal);
    // The season's id is part of the name, so the track of a new season does not share a name with
    // the old one.
    rola.nome = "passe:trilha" + e["temporada"]["id"].texto(), rola.crescer();
    // 26 is the head row, the same figure as the blank above the names and the height of "EXTRA".
    // Two cells with their gaps follow, and the rest is spare room, smaller on touch screens.
    rola.por_minimo({0, 26 + 2 * (altura_da_cela() + VAO) + (janelas.hud.toque ? 4 : 12)});
    auto& colunas = rola.criar<Linha>(VAO);
    for (const Valor& n : niveis.elementos()) {
        const int qual = static_cast<int>(n["n"].inteiro());
        auto& c = colunas.criar<Coluna>(VAO);
        c.criar<Marco>(qual, nivel);
        // Each turn makes a std::string, so the comparisons go by content and the handler below
        // keeps a copy that lasts beyond the loop.
        for (const std::string trilha : {"g", "p"})
            c.criar<Cela>(n[trilha], trilha == "g" ? GRATIS : PREMIUM, estado_de(e, qual, trilha),
                          qual == p.nivel && trilha == p.trilha)
                .apertou.ligar([&janelas, &p, qual, trilha] { apertar(janelas, p, qual, trilha); });
    }
    auto& fim = colunas.criar<Coluna>(VAO);
    fim.por_minimo({190, 0});
    rot(fim, "EXTRA", 14, BOM, 900).por_minimo({0, 26});
    texto_rico(fim, marcado("Depois do %s: só [b]ouro[/b], até o fim da temporada", e["niveis"]), 13, BOM);
    // The table has no prize for extra levels, so one is put together here: the amount comes from
    // the server and the picture is borrowed from the free prize of the first level.
    const Valor ouro = dic(
        {{"nome", "Ouro extra (cai sozinho)"}, {"qtd", e["extraOuro"]}, {"icone", niveis[0]["g"]["icone"]}});
    for (size_t i = 0; i < EXTRAS_A_VISTA; ++i) {
        auto& c = colunas.criar<Coluna>(VAO);
        rot(c, frase("+%d", i + 1), 14, BOM, 900).alinhar(Alinhar::Centro);
        // Extra gold is paid without pressing anything, so earned levels are shown as already
        // fetched. With 3 extras, +1 to +3 are Resgatada and +4 to +8 are Longe.
        auto& cela = c.criar<Cela>(
            ouro, EXTRA, static_cast<double>(i) < e["extras"].real() ? Premio::Resgatada : Premio::Longe,
            false);
        // As tall as both cells and the gap between them, because extra gold belongs to neither
        // track.
        cela.por_minimo({largura_da_cela(), 2 * altura_da_cela() + VAO});
        cela.apertou.ligar([&janelas, &p] {
            const Valor& agora = p.estado();
            janelas.hud.jogo.dizer(
                frase("Depois do nível %s, a cada %s XP você ganha %s de ouro, sem precisar resgatar.",
                      agora["niveis"], fmt(agora["extraXp"].real()), fmt(agora["extraOuro"].real())));
        });
    }
    // Leaves the level before his own in sight. At level 10 the offset is 8 columns, so level 9
    // comes first and 10 second; at levels 1 and 2 the max keeps it at 0.
    rola.comecar_em({std::max(0, nivel - 2) * (largura_da_cela() + VAO), 0});
}

// --- what brings him further ---

void missao(No& em, const Valor& m, bool larga) {
    // Progress is cut at the goal, so 12 of 10 reads 10/10 and the bar below does not overrun.
    const double quer = m["qtd"].real(), tem = std::min(m["prog"].real(), quer);
    const bool feita = m["feita"].logico();
    auto& linha = em.criar<Linha>(10);
    linha.opacidade = feita ? 0.6 : 1;
    linha.criar<Figura>(textura(m["icone"].vista()), Vec2(24, 24) * (larga ? 2 : 1))
        .encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& c = linha.criar<Coluna>(3, Alinhar::Centro);
    c.crescer();
    auto& topo = c.criar<Linha>(6);
    auto& n = rot(topo, m["nome"].texto() + (feita ? " ✔" : ""), larga ? 15 : 13, feita ? BOM : TEXTO, 800);
    n.quebrar(), n.crescer();
    rot(topo, frase("+%s XP", fmt(m["xp"].real())), 12, OURO, 800)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    auto& baixo = c.criar<Linha>(8);
    auto& d = rot(baixo,
                  m["desc"].texto() +
                      (larga && JS::v(m["min"]) ? frase("  ⏱ ~%d min", std::round(m["min"].real())) : ""),
                  12, APAGADO, 600);
    d.quebrar(), d.crescer();
    rot(baixo, frase("%s/%s", fmt(tem), fmt(quer)), 12, feita ? BOM : CIANO, 800)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    // The max keeps a mission with a goal of 0 from dividing by zero.
    barra_fina(c, tem / std::max(1.0, quer), feita ? BOM : CIANO).por_minimo({40, 5});
}

constexpr const char* SEM_MISSOES = "As missões aparecem enquanto a temporada está aberta.";

// Those of several kinds, one below the other.
void lista_de_missoes(No& em, const Valor& e, std::initializer_list<const char*> tipos, bool larga) {
    // The dash appears when none of the given kinds has a mission. Kinds that belong together must
    // therefore be passed in one call, or each empty one would bring its own dash.
    bool alguma = false;
    for (const char* tipo : tipos)
        for (const Valor& m : e["missoes"][tipo].elementos()) missao(em, m, larga), alguma = true;
    if (!alguma) rot(em, "—", 13, APAGADO);
}

// lista points at whichever container receives the content: on touch a plain column that grows
// with the page, otherwise a column inside a scroller at most 312 high. The code further down
// writes through lista and need not know which it got.
void objetivos(JanelasHud& janelas, Fluxo& em, const Valor& e) {
    auto& lado = em.criar<Coluna>(0);
    lado.por_minimo({272, 0});
    No* lista = &lado;
    if (janelas.hud.toque) {
        lado.crescer();
        lista = &lado.criar<Coluna>(10);
    } else {
        auto& rola = lado.criar<Rolagem>();
        rola.nome = "passe:objetivos", rola.ate(312), rola.barras_por_cima(true);
        // The bars lie over the content, and the margin of 14 on the right keeps the text out from
        // under them.
        lista = &rola.criar<Margem>(Quatro(0, 0, 14, 0)).criar<Coluna>(10);
    }
    if (!ativa(e)) {
        h4(*lista, "Objetivos");
        return void(nota(*lista, SEM_MISSOES));
    }
    const Valor xp = tabela()["xp"], quantas = tabela()["sorteio"];
    const auto titulo = [&](const char* nome, const std::string& sub) {
        auto& t = lista->criar<Linha>(8);
        h4(t, nome).crescer();
        rot(t, sub, 12, APAGADO, 700);
    };
    // 3 daily and 5 weekly missions are the counts shown when the table gives none. They are for
    // the heading alone; the list below shows what the server sent.
    titulo("Diárias", frase("%s × %s XP", JS::ou(quantas["diariasPorDia"], 3), fmt(xp["diaria"].real())));
    lista_de_missoes(*lista, e, {"d"}, false);
    titulo("Semanais",
           frase("%s × %s XP", JS::ou(quantas["semanaisPorSemana"], 5), fmt(xp["semanal"].real())));
    lista_de_missoes(*lista, e, {"s"}, false);
    titulo("Desafio da semana", frase("%s XP", fmt(xp["desafio"].real())));
    lista_de_missoes(*lista, e, {"t"}, false);
    h4(*lista, "👑 Extras do Premium");
    // "dp" and "sp" go in one call, so a player with Premium and neither kind sees a single dash.
    if (e["premium"].logico()) return lista_de_missoes(*lista, e, {"dp", "sp"}, false);
    texto_rico(
        *lista,
        "Só quem tem o [b]Passe Premium[/b] recebe missões extras (mais XP para os níveis extras de ouro).",
        13, APAGADO);
}

// custos[n] is the price of the step from level n to n + 1, so the target itself is not read.
// Going from 4 to 7 adds custos[4], custos[5] and custos[6]; a target not above the start costs 0.
double custo(const Valor& e, double de, double ate) {
    double soma = 0;
    for (double n = de; n < ate; ++n) soma += e["custos"][static_cast<size_t>(n)].real();
    return soma;
}

// Takes alvo by value, so moving the slider after the question opens changes neither what was
// asked nor what is sent. The request carries the target level alone, not the total shown here.
void perguntar_niveis(JanelasHud& janelas, const Valor& e, double alvo) {
    const double nivel = e["nivel"].real(), total = custo(e, nivel, alvo), tem = e["diamantes"].real();
    const bool pode = tem >= total;
    janelas.hud.confirmar(
        frase(
            "⚡ Avançar no Passe de Batalha\n\nDo nível %d para o %d (%d %{nível|níveis}) sem fazer as missões. "
            "Total: %s 💎 · saldo %s → %s.\nOs prêmios desses níveis ficam piscando para você resgatar (a trilha Premium só se você "
            "tiver o Premium).%s",
            nivel, alvo, alvo - nivel, fmt(total), fmt(tem),
            pode ? frase("%{sobra|sobram} %s", fmt(tem - total))
                 : frase("%{falta|faltam} %s", fmt(total - tem)),
            pode ? "" : SEM_DIAMANTES),
        [&janelas, pode, alvo] {
            if (pode)
                comprar(janelas, "passe:comprarNivel", dic({{"alvo", alvo}}),
                        frase("Nível %d alcançado!", alvo));
        },
        frase("Pagar %s 💎", fmt(total)));
}

// Sells levels for diamonds while the season runs. The slider, the two step buttons and the texts
// work on the same p.alvo, which survives renderings and is read again when a purchase is asked
// for.
void avancar(JanelasHud& janelas, Coluna& em, NoPasse& p) {
    const Valor& e = p.estado();
    if (!ativa(e)) return;
    const double nivel = e["nivel"].real(), ultimo = e["niveis"].real();
    auto& c = cartao_v3(em);
    const Rico titulo = negrito(colorido(TITULO, "⚡ Avançar com diamantes"));
    // This must return before the clamp below: at the last level nivel + 1 would lie above ultimo,
    // and std::clamp is undefined when its bounds are crossed.
    if (completo(e))
        return void(
            texto_rico(c, marcado("%s\nPasse completo. Os níveis extras de ouro só vêm das missões.", titulo),
                       13, APAGADO));
    // Turns the initial 0 into the next level and lifts a target that has been passed in the
    // meantime: at level 12 a remembered 8 becomes 13.
    p.alvo = std::clamp(p.alvo, nivel + 1, ultimo);
    texto_rico(c, marcado("%s  sem fazer as missões · quanto mais alto o nível, mais caro", titulo), 13,
               APAGADO);
    auto& l = c.criar<Linha>(8);
    auto& ate = texto_rico(l, "", 14);
    ate.por_minimo({110, 0});
    // The step buttons start with empty handlers because they need the slider and escrever, which
    // do not exist yet; they are connected at the end.
    auto& menos = estilo_btn(botao(l, "−", {}), 14, 1, 5);
    auto& d = l.criar<Deslizador>(nivel + 1, ultimo, 1, p.alvo);
    d.crescer();
    auto& mais = estilo_btn(botao(l, "+", {}), 14, 1, 5);
    auto& conta = texto_rico(c, "", 13, APAGADO);
    auto& b = c.criar<Fluxo>(8);
    auto& ir = botao(
        b, "", [&janelas, &p] { perguntar_niveis(janelas, p.estado(), p.alvo); }, Tom::Segundo);
    // Passes ultimo straight on and leaves p.alvo alone, so the slider stays where it was if the
    // player declines.
    botao(b, frase("Completar o passe todo (nível %s)", ultimo),
          [&janelas, &p, ultimo] { perguntar_niveis(janelas, p.estado(), ultimo); });

    // All of it follows the hand.
    const auto escrever = [&ate, &conta, &ir, &p, e, nivel] {
        // The labels are captured by reference and e by value: this runs again on later input,
        // when the reference to the kept answer may no longer hold what was drawn.
        ate.por_texto(marcado("Até o nível %s", negrito(colorido(TITULO, esc(fmt(p.alvo))))).texto());
        // Costs are shown as a span from the first step to the last. From level 4 to 7 that is 3
        // levels, "do 5 ao 7", priced from custos[4] to custos[6]. A single level has just one
        // price, which the total already tells.
        const std::string quais =
            p.alvo - nivel > 1
                ? frase("%d %{nível|níveis}: do %d ao %d · cada um custa de %s a %s 💎", p.alvo - nivel,
                        nivel + 1, p.alvo, custo(e, nivel, nivel + 1), custo(e, p.alvo - 1, p.alvo))
                : "1 nível";
        conta.por_texto(marcado("%s · total %s (seu saldo %s)", quais,
                                negrito(colorido(CIANO, esc(fmt(custo(e, nivel, p.alvo)) + " 💎"))),
                                fmt(e["diamantes"].real()))
                            .texto());
        ir.por_texto(frase("Avançar até o nível %d", p.alvo));
    };
    // The texts were created empty, so they are written once before any input.
    escrever();
    d.mudou.ligar([&p, escrever](double v) { p.alvo = v, escrever(); });
    // The pair gives both buttons one handler that differs in the step. At either end the clamp
    // makes a press change nothing.
    for (const auto& [botao, passo] : {std::pair(&menos, -1), std::pair(&mais, 1)})
        botao->apertou.ligar([&p, &d, escrever, passo, nivel, ultimo] {
            p.alvo = std::clamp(p.alvo + passo, nivel + 1, ultimo);
            // The slider is moved to the new target as well, and escrever is called directly, so
            // the texts do not depend on por_valor announcing a change.
            d.por_valor(p.alvo), escrever();
        });
    if (const double n = e["comprados"].real(); n > 0) nota(c, frase("Níveis comprados: %s", n));
}

// --- the page "Progressão" ---

size_t prontos(const Valor& e) {
    // Counts by the same estado_de that colours the cells, so the number on the button and the
    // ready prizes in the tracks agree. The comparison adds 1 or 0.
    size_t n = 0;
    const Valor niveis = tabela()["niveis"];
    for (const Valor& l : niveis.elementos())
        for (const char* trilha : {"g", "p"})
            n += estado_de(e, static_cast<int>(l["n"].inteiro()), trilha) == Premio::Pronta;
    return n;
}

// The amount is written from 2 upwards; a single piece, or a prize without an amount, shows its
// name alone.
std::string com_quantos(const Valor& premio) {
    const double n = premio["qtd"].real();
    return premio["nome"].texto() + (n > 1 ? frase(" ×%s", fmt(n)) : "");
}

// What was pressed, and all that lies in it.
void premio_escolhido(Linha& em, const NoPasse& p) {
    // Looks the level up by its number instead of by position. The initial level 0 finds nothing,
    // premio stays null and the hint is shown.
    Valor premio;
    const Valor niveis = tabela()["niveis"];
    for (const Valor& n : niveis.elementos())
        if (n["n"].inteiro() == p.nivel) premio = n[p.trilha];
    if (premio.nulo()) {
        const auto diz = sem_teclas("{Clique|Toque} numa recompensa que pisca: ela vai para a mochila.");
        return void(nota(em, diz).crescer());
    }
    // The slot gets an empty item and the prize's picture in place of the sign for an empty place.
    auto& s = slot_item(em, {}, 40, {}, textura(premio["icone"].vista()));
    s.apagado = false;
    auto& t = em.criar<Coluna>(0, Alinhar::Centro);
    t.crescer();
    const std::string rar = JS::ou(premio["rar"], "Comum");
    rot(t, com_quantos(premio), 14, RAR_NOME(rar), 800);
    // The prize's own words come first; without them the description of its item is looked up. The
    // contents of a package are then appended, so a prize with no description still tells what it
    // holds.
    std::string desc =
        JS::texto(JS::ou(premio["desc"], dados().obter("items")["items"][premio["item"].vista()]["desc"]));
    for (const Valor& dentro : premio["conteudo"].elementos())
        desc += (desc.empty() ? "" : "  ") + com_quantos(dentro);
    auto& d = rot(t,
                  frase("Nível %d · %s · %s%s", p.nivel, p.trilha == "g" ? "Grátis" : "Premium", rar,
                        desc.empty() ? "" : " · " + desc),
                  12, APAGADO, 700);
    d.quebrar();
}

// Puts the progress page together: banner and tracks in one half, the goals in the other, the sale
// of levels below. The chosen prize and the buttons go to the foot of the window, which is not
// part of corpo and is fetched from the open window.
void progressao(JanelasHud& janelas, Coluna& corpo, NoPasse& p) {
    const Valor& e = p.estado();
    auto& metades = corpo.criar<Fluxo>(20, 16);
    auto& tudo = metades.criar<Coluna>(10);
    tudo.por_minimo({janelas.hud.toque ? 300.0 : 600.0, 0}), tudo.crescer();
    bandeira(janelas, tudo, e);
    // While the season runs the banner already tells the days left, so the notice is kept for the
    // other phases.
    if (!ativa(e)) rot(tudo, aviso_da_fase(e), 14, TITULO, 800).quebrar();
    trilhas(janelas, tudo, p);
    objetivos(janelas, metades, e);
    avancar(janelas, corpo, p);

    auto& pe = *janelas.aberta(JANELA)->pe;
    auto& qual = pe.criar<Linha>(10);
    qual.por_minimo({janelas.hud.toque ? 280.0 : 0, 0}), qual.crescer();
    premio_escolhido(qual, p);
    botao(pe, "ⓘ Informações", [&janelas, &p] {
        p.pagina = "temp";
        janelas.render(JANELA);
    });
    // Premium is offered while the season runs, not in the grace time, although prizes can still
    // be fetched then.
    if (!e["premium"].logico() && ativa(e))
        botao(
            pe, "👑 Comprar Passe Premium", [&janelas, &p] { perguntar_premium(janelas, p.estado()); },
            Tom::Segundo);
    const size_t n = prontos(e);
    auto& b = botao(
        pe, n ? frase("Resgatar tudo (%d)", n) : "Resgatar tudo",
        [&janelas] { resgatar(janelas, "passe:resgatarTudo", dic()); }, Tom::Principal);
    // Follows from the count: with nothing ready, which includes the phases when the pass is
    // closed, the button is off and its label carries no number.
    b.por_ativo(n > 0);
    if (janelas.hud.toque) b.crescer();
}

// --- the other pages ---

void missoes(JanelasHud& janelas, Coluna& corpo, NoPasse& p) {
    const Valor& e = p.estado();
    // The kind of mission is kept apart from the page, so it is still chosen after a visit to
    // another page.
    filtros(corpo, {{"d", "Diárias"}, {"s", "Semanais"}, {"t", "Desafio"}, {"p", "👑 Premium"}}, p.missoes,
            [&janelas, &p](const std::string& id) {
                p.missoes = id;
                janelas.render(JANELA);
            });
    const std::string& qual = p.missoes;
    nota(corpo,
         qual == "s"   ? "As semanais abertas. Se não der tempo, continuam abertas até o fim da temporada."
         : qual == "t" ? "Um desafio por semana: os que você ainda não fez continuam abertos."
         : qual == "p"
             ? "Missões EXTRAS que só o Premium recebe. O XP extra vira níveis extras de ouro."
             : "Hoje o servidor sorteou 3 diárias (1 de combate, 1 de coleta/produção, 1 livre). Novas às "
               "00:00 (horário de Brasília).");
    // Ends in either a sentence or a grid. The grid is created inside the last condition, so none
    // is left empty under a sentence, and it remains in scope for the else. "p" is a choice of
    // this page alone and stands for the kinds "dp" and "sp".
    if (!ativa(e))
        nota(corpo, SEM_MISSOES);
    else if (qual == "p" && !e["premium"].logico())
        nota(corpo, "Compre o Passe Premium para receber estas missões extras.");
    else if (auto& grade = grade_auto(corpo, 420, 18); qual == "p")
        lista_de_missoes(grade, e, {"dp", "sp"}, true);
    else
        lista_de_missoes(grade, e, {qual.c_str()}, true);
    separador(corpo);
    const Valor& a = e["atividade"];
    // max counts blocks, not XP, so the daily limit is a product: 8 blocks of 50 XP would give
    // 400.
    texto_rico(corpo,
               marcado("⏱ Atividade normal: %s XP a cada 15 min de atividade de verdade (matar, coletar, "
                       "pescar, plantar, fabricar), no máximo %s XP por dia · hoje: [b]%s/%s[/b] blocos.",
                       a["xpBloco"], a["max"].real() * a["xpBloco"].real(), a["blocos"], a["max"]),
               13, APAGADO);
}

void premio_em_cartaz(No& em, const Valor& premio, const std::string& onde) {
    auto& c = cartaz(em);
    // A prize without a rarity counts as "Comum", which settles both the colour of the showcase
    // and that of the name.
    const std::string rar = JS::ou(premio["rar"], "Comum");
    escrito(c, onde, 12, APAGADO, 700);
    c.criar<Vitrine>(textura(premio["icone"].vista()), RAR(rar), 96);
    escrito(c, premio["nome"].texto(), 14, RAR_NOME(rar), 800);
    if (JS::v(premio["desc"])) escrito(c, premio["desc"].texto(), 12, APAGADO, 600);
}

void recompensas(Coluna& corpo, const Valor& e) {
    constexpr size_t DESTAQUE = 10;  // every tenth level
    const Valor niveis = tabela()["niveis"];
    h4(corpo, "Recompensas em destaque");
    auto& grade = grade_auto(corpo, 150);
    // Positions start at 0 and levels at 1, so the walk begins at 9 for level 10. A table of 45
    // levels shows 10, 20, 30 and 40, one of fewer than ten shows none, and a level without a
    // Premium prize is passed over.
    for (size_t n = DESTAQUE - 1; n < niveis.tamanho(); n += DESTAQUE)
        if (JS::v(niveis[n]["p"]))
            premio_em_cartaz(grade, niveis[n]["p"], frase("Nível %d · Premium", n + 1));
    texto_rico(corpo,
               marcado("[b]Depois do nível %s (só ouro):[/b] o XP continua contando. A cada [b]%s XP[/b] "
                       "você ganha um [b]nível extra[/b] e recebe [b]%s de ouro[/b] na hora, sem resgatar, "
                       "até o fim da temporada.",
                       e["niveis"], e["extraXp"], e["extraOuro"]),
               13, APAGADO);
    // Doubles as the sign that the heading has been written: heading and grid are made at the
    // first blessing found, so a season without blessings has no empty section.
    Grade* bencaos = nullptr;
    for (const Valor& n : niveis.elementos())
        for (const char* trilha : {"g", "p"}) {
            if (n[trilha]["tipo"].vista() != "bencao") continue;
            if (!bencaos) h4(corpo, "Bênçãos da temporada"), bencaos = &grade_auto(corpo, 150);
            // trilha is a const char* here, so its first character is compared; == on the pointer
            // would compare addresses.
            premio_em_cartaz(*bencaos, n[trilha],
                             frase("Nível %s · %s", n["n"], *trilha == 'g' ? "Grátis" : "Premium"));
        }
}

// Explains the season in words. Each level is counted with one prize per track, hence twice the
// levels in total: 50 levels make 100 prizes, 50 free and 50 Premium.
void temporada(Coluna& corpo, const Valor& e) {
    const Valor t = tabela()["temporada"];
    const std::string fase = aviso_da_fase(e);
    const double niveis = e["niveis"].real();
    texto_rico(
        cartao_v3(corpo),
        marcado(
            "[b]%s[/b] — %s %{dia|dias} · %s níveis · %s XP por nível · %s recompensas (%s grátis + %s "
            "Premium).\n%s Quando acabar: sem novo XP, %s %{dia|dias} para resgatar o que já "
            "conquistou; depois só consulta.",
            t["nome"], e["temporada"]["dias"], niveis, fmt(e["xpNivel"].real()), 2 * niveis, niveis, niveis,
            fase.empty() ? frase("%{Falta|Faltam} %s.", duracao::em_dias(e["temporada"]["restamMs"].real()))
                         : fase,
            JS::nz(t["carenciaDias"], 7)),
        14);
    texto_rico(cartao_v3(corpo),
               marcado("[b]Regras:[/b] o progresso é do seu personagem · ao comprar o Premium você resgata "
                       "[b]todos[/b] os prêmios Premium dos níveis que já passou · o XP é contado pelo "
                       "servidor (não duplica) · [b]Premium nunca dá poder[/b]: só visual, mais material e "
                       "missões extras · dá para avançar com diamantes (cada nível mais caro que o anterior) "
                       "· depois do nível %s, só ouro · ouro, itens e diamantes de cada prêmio vêm para até "
                       "[b]três personagens[/b] da sua conta; títulos e bênçãos, para todos.",
                       niveis),
               14);
}

}  // namespace

// The copy is forgotten before the window is told, so a drawing set off by mudou finds nothing
// kept and asks the server.
void passe_mudou(JanelasHud& janelas) {
    janelas.estado<NoPasse>().copia.esquecer();
    janelas.mudou(JANELA);
}

// Entry of the tab, run at each drawing. A missing answer and an answer with an error both leave
// early, so the pages may rely on having the season's data.
void aba_passe(JanelasHud& janelas, Coluna& corpo) {
    auto& p = janelas.estado<NoPasse>();
    const Valor& e = p.copia.pedir(janelas, JANELA, "passe:ver");
    if (e.nulo()) return void(vazio(corpo, "Carregando o passe…"));
    if (e["erro"].eh_texto()) return void(vazio(corpo, esc(e["erro"])));
    // A season may begin or end while he looks at it.
    corpo.criar<No>().cada(1, [&janelas, ate = fim_da_fase(e)] {
        // ate was taken from the answer being drawn. Once it has passed, the copy is dropped, and
        // the new answer brings the next phase with an end of its own.
        if (JS::agora() >= ate) passe_mudou(janelas);
    });
    abas(*janelas.aberta(JANELA)->topo,
         {{"prog", "Progressão"}, {"miss", "Missões"}, {"rec", "Recompensas"}, {"temp", "Temporada"}},
         p.pagina, [&janelas, &p](const std::string& id) {
             p.pagina = id;
             janelas.render(JANELA);
         });
    // "prog" has no test of its own: whatever is not one of the other three pages falls through to
    // progressao.
    if (p.pagina == "miss") return missoes(janelas, corpo, p);
    if (p.pagina == "rec") return recompensas(corpo, e);
    if (p.pagina == "temp") return temporada(corpo, e);
    progressao(janelas, corpo, p);
}
