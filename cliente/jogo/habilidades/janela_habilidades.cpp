// "Skills": what the hero's class can do, what of it lies on his bar, and the crystals that change it.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/classes/terceira.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/habilidades/pecas_de_skills.h"
#include "cliente/jogo/habilidades/talentos.h"
#include "cliente/jogo/habilidades/texto_de_skill.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/desenhos.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/regras_hab.h"

using namespace kit;

namespace {

constexpr const char* ID = "skills";

// What the window keeps between renderings. An empty skill shows the list, while the id of a skill
// that the class has shows that skill's page. passiva is the one picked by a press and waiting for
// a place around the emblem. The buttons' callbacks hold a reference to this object, so it must
// outlive the controls built with it.
struct Lembrado {
    std::string aba = "ativa", skill, passiva;
    std::string cor, cristal;  // the crystal that is looked at
};

struct Cores {
    Cor claro, escuro;
};
// Taken by the place of the group in RegrasHab::grupos, not by its colour name. A skill with a
// fourth group would read past the end, so a new group needs its pair here first.
constexpr Cores CRISTAIS[] = {{"#a3cc5e", "#43853f"}, {"#b878d2", "#5f2f86"}, {"#f28a83", "#a32a4b"}};

bool aberta(const Valor& dela) { return HabilidadesCliente::liberada(dela); }
// A skill without an unlockLevel counts as one for level 1.
std::string nivel_de(const Valor& dela) { return texto_do_valor(JS::ou(dela["unlockLevel"], Valor(1))); }

// --- bar and passives, as the record keeps them ---

Valor conjunto() {
    // Callers write straight into what this returns (por_em, the right click in barra), so it has
    // to stay the record's own list. A cloned list would lose their changes.
    const Valor& ch = estado().character;
    return ch["barSets"][ch["barSet"].inteiro()];
}
// Stored at once: the server judges his next skill, and the help he gives others by it, by what it knows of him.
void mudou(JanelasHud& janelas) {
    // Call this after the record has been changed, since the save, the action buttons and the
    // window are all to show the new state. Without a net nothing is sent, but the buttons and the
    // window are still made anew.
    if (NetJogo* net = janelas.hud.jogo.net) net->iniciar(net->salvar(true));
    janelas.hud.acoes->refazer();
    janelas.render(ID);
}
// Whatever lay there goes where it came from.
void por_em(const Valor& lugares, size_t onde, const Valor& id) {
    // Keeps an id from lying in two places. With A, B, C and C put on place 0, place 2 first
    // receives A, then place 0 receives C: C, B, A. An id from outside the bar matches nothing and
    // simply replaces what lay there. The swap must come before the last line, which overwrites
    // the old content of onde.
    for (size_t i = 0; i < lugares.tamanho(); ++i)
        if (i != onde && lugares[i] == id) lugares.por(i, lugares[onde]);
    lugares.por(onde, id);
}
void por_na_barra(JanelasHud& janelas, size_t i, const Valor& id) {
    por_em(conjunto(), i, id);
    // Told after the record has changed, so whoever listens finds the skill already in its place.
    janelas.hud.jogo.evento("barra", dic({{"item", id}}));
    mudou(janelas);
}
void por_passiva(JanelasHud& janelas, size_t i, const Valor& id) {
    const Valor& ch = estado().character;
    // A record without a full list of passives gets one with three empty places before anything is
    // written into it. Whatever a list of the wrong length held is dropped.
    if (ch["passBar"].tamanho() != RegrasHab::PASSIVAS) ch.por("passBar", lista({Valor(), Valor(), Valor()}));
    por_em(ch["passBar"], i, id);
    mudou(janelas);
}

void trocar_conjunto(JanelasHud& janelas, int64_t n) {
    const Valor& ch = estado().character;
    // Comes before the battle check, so a press on the set already in use stays silent in battle
    // too and brings no refusal.
    if (ch["barSet"].inteiro() == n) return;
    if (janelas.hud.jogo.em_batalha()) {
        janelas.hud.jogo.negar(
            "Saia do modo de ataque para trocar de conjunto: fique alguns segundos sem atacar nem levar dano "
            "(e sem monstro atrás de você).");
        return janelas.hud.toast_mostrar("Saia do modo de ataque", "para trocar de conjunto de habilidades");
    }
    ch.por("barSet", n);
    mudou(janelas);
}

// --- dragging: skills to the bar, passives to the emblem ---

void levar(Controle& c, const char* tipo, const Valor& dela) {
    // What is carried is the id and its kind; receber compares the kind, so a passive can't land
    // on the bar. tipo is captured as a bare pointer and read when the drag happens, long after
    // this call, so it has to be a string literal. The second function builds the faint picture
    // that follows the pointer.
    c.arrastavel(
        [=, id = dela["id"]] {
            return dic({{"hab", id}, {"tipo", tipo}});
        },
        [icone = tex(dela["icon"])]() -> std::unique_ptr<Controle> {
            auto f = std::make_unique<Figura>(icone, Vec2(48, 48));
            f->opacidade = 0.85;
            return f;
        });
}
void receber(Controle& c, const char* tipo, std::function<void(const Valor& id)> solta) {
    c.recebe([tipo](const Valor& v) { return v["tipo"].vista() == tipo; },
             [solta = std::move(solta)](const Valor& v) { solta(v["hab"]); });
}

// --- the bar ---

void barra(JanelasHud& janelas, No& em, const Valor& spec, const Valor& escolhida = {}) {
    // Works in two ways. Without escolhida, as in the list, a filled place can be dragged away or
    // emptied by a right click. With escolhida, as on a skill's page, a press puts that skill on
    // the place instead. Dropping a skill works in both.
    auto& linha = em.criar<Linha>(4);
    const Valor set = conjunto();
    for (size_t i = 0; i < RegrasHab::NA_BARRA; ++i) {
        const Valor sk = com_id(spec["skills"], set[i]);
        auto& s = linha.criar<SlotV3>();
        s.por_minimo({40, 40});
        s.icone = tex(sk["icon"]);
        s.tecla = std::to_string(i + 1);
        // The null check matters: in the list escolhida is null as well, so an empty place would
        // compare null with null and light up as the chosen one.
        s.pronta = !sk.nulo() && sk["id"] == escolhida["id"];
        s.marcar("dq", "sk_eq");
        s.por_dica(sk.nulo() ? frase("Atalho %s (vazio — arraste uma skill pra cá)", i + 1)
                             : frase("Atalho %s: %s", i + 1, sk["name"]));
        receber(s, "ativa", [&janelas, i](const Valor& id) { por_na_barra(janelas, i, id); });
        if (!escolhida.nulo()) {
            // A skill that is still locked leaves the places without a press to answer.
            if (!aberta(escolhida)) continue;
            s.apertou.ligar([&janelas, i, escolhida] {
                janelas.hud.jogo.dizer(frase("%s no quadrado %s.", escolhida["name"], i + 1));
                por_na_barra(janelas, i, escolhida["id"]);
            });
            continue;
        }
        if (sk.nulo()) continue;
        levar(s, "ativa", sk);
        s.escutar([&janelas, i](Evento& e) {
            if (!e.clicou(Mouse::Direito)) return;
            e.consumir();
            // Clears the place in the record; mudou then saves that and draws the bar without it.
            conjunto().por(i, Valor());
            mudou(janelas);
        });
    }
}

// The three passives around the emblem: what works without a key. On a phone the list is longer than a finger can drag:
// who has chosen one presses where it belongs.
void passivas(JanelasHud& janelas, No& em, const Valor& spec, const Lembrado& m) {
    auto& c = em.criar<Controle>();
    c.por_minimo({216, 176});
    c.criar<Emblema>(116).prender({0.5, 0}, {0, 14});
    // Fractions of the panel's size: left and right at 0.3 of its height, the third at the middle
    // of the bottom. There must be one for each of RegrasHab::PASSIVAS.
    constexpr Vec2 LUGARES[] = {{0, 0.3}, {1, 0.3}, {0.5, 1}};
    for (size_t i = 0; i < RegrasHab::PASSIVAS; ++i) {
        const Valor p = com_id(spec["passives"], estado().character["passBar"][i]);
        auto& b = c.criar<Bolota>(56);
        b.prender(LUGARES[i]);
        b.ligada = !p.nulo();
        b.icone = tex(p["icon"]);
        if (p.nulo()) b.texto = "+";
        b.por_dica(p.nulo() ? "Vazio — arraste uma passiva pra cá"
                            : frase("%s — toque pra tirar", p["name"]));
        const Valor escolhida = com_id(spec["passives"], m.passiva);
        // Three outcomes: an empty place takes the passive picked in the list if it is unlocked,
        // an empty place without such a pick tells the player to choose first, and a filled place
        // is emptied. vazia is the state at the time of drawing; it stays true because the changes
        // made here end in mudou, which draws the window again.
        b.ao_tocar([&janelas, i, escolhida, vazia = p.nulo()] {
            if (vazia && !escolhida.nulo() && aberta(escolhida))
                return por_passiva(janelas, i, escolhida["id"]);
            if (vazia) return janelas.hud.jogo.dizer("Escolha antes uma passiva na aba Passiva.");
            estado().character["passBar"].por(i, Valor());
            mudou(janelas);
        });
        receber(b, "passiva", [&janelas, i](const Valor& id) { por_passiva(janelas, i, id); });
    }
}

// --- the list ---

// An icon over its name; one that is still to come says when.
void habilidade(JanelasHud& janelas, No& em, const Valor& sk, Lembrado& m) {
    const bool livre = aberta(sk);
    auto& f = em.criar<Botao>(
        "",
        EstiloDeBotao::novo({.normal = {.margem = {4, 6}},
                             .sobre = Fundo{.caixa = {.fundo = ELEVADO}, .degrau = 1, .margem = {4, 6}}}),
        [&janelas, &m, id = sk["id"].texto()] {
            // Setting skill is what turns the page: the next rendering finds it and shows detalhe.
            // The crystal is cleared because it belonged to the skill looked at before.
            m.skill = id, m.cristal.clear();
            janelas.render(ID);
        });
    f.por_dica(livre ? sem_teclas(frase("%s — arraste pra barra ou {clique|toque} pra ver", sk["name"]))
                     : frase("%s (libera no Lv %s)", sk["name"], nivel_de(sk)));
    auto& c = f.criar<Coluna>(4);
    auto& s = c.criar<SlotV3>();
    s.por_minimo({56, 56});
    s.encaixar(Encaixe::Centro, Encaixe::Preenche);
    // The slot is only a picture here. If it took the pointer, neither the press nor the drag
    // would reach the button around it.
    s.ponteiro = Visual::Ponteiro::Ignora;
    s.icone = tex(sk["icon"]);
    if (!livre) s.icone_cor = Cor(0.45, 0.45, 0.55), s.espera = frase("Nv %s", nivel_de(sk));
    const Valor set = conjunto();
    // Shows the key of the place where the skill lies in the current set, so the one on the third
    // place carries a 3.
    for (size_t i = 0; i < RegrasHab::NA_BARRA; ++i)
        if (livre && set[i] == sk["id"]) s.tecla = std::to_string(i + 1);
    auto& nome = rot(c, sk["name"].texto(), 12, livre ? TEXTO : APAGADO, 700);
    nome.quebrar(), nome.alinhar(Alinhar::Centro, Alinhar::Inicio);
    // Up to here a locked skill gets the same as the others: its page can be opened and read. What
    // follows makes it draggable, which it must not be.
    if (!livre) return;
    f.marcar("dq", "sk_ic");
    levar(f, "ativa", sk);
}

void passiva(JanelasHud& janelas, No& em, const Valor& p, Lembrado& m) {
    const bool livre = aberta(p);
    // Picking a passive changes nothing in the record. It is merely remembered, and the places
    // around the emblem read it when they are drawn again.
    auto& f = ficha(em, p["id"].vista() == m.passiva, [&janelas, &m, id = p["id"].texto()] {
        m.passiva = id;
        janelas.render(ID);
    });
    auto& b = f.figura.criar<Bolota>(48);
    b.icone = tex(p["icon"]), b.apagada = !livre;
    // Lit when it lies on one of the places, whichever that is.
    for (const Valor& id : estado().character["passBar"].elementos()) b.ligada = b.ligada || id == p["id"];
    rot(f.texto, p["name"].texto(), 14, livre ? TEXTO : APAGADO, 800);
    nota(f.texto, livre ? p["text"].texto() : frase("libera no Nv %s", nivel_de(p)));
    if (livre) levar(f, "passiva", p);
}

void resetar(JanelasHud& janelas) {
    janelas.hud.confirmar(
        "Resetar TODOS os talentos?",
        [&janelas] {
            // Runs after the player has confirmed; until then no talent is touched. mudou comes
            // last, so the save and the new drawing already see the empty talents.
            Talentos::resetar();
            janelas.hud.jogo.evento("resetTalentos");
            janelas.hud.jogo.dizer("Talentos resetados.");
            mudou(janelas);
        },
        "Resetar");
}

void lista_de_skills(JanelasHud& janelas, Coluna& corpo, Lembrado& m, const Valor& spec) {
    auto& lados = corpo.criar<Fluxo>(20, 16, Alinhar::Centro);  // below each other on a phone that stands
    auto& esquerda = lados.criar<Coluna>(10);
    auto& conjuntos = esquerda.criar<Linha>(8);
    rot(conjuntos, "Conjuntos:", 13, APAGADO);
    // The ids are the numbers of barSet written as text, and the callback turns the single digit
    // back: "2", shown as III, gives 2. With ten sets or more this reading of one character would
    // no longer do.
    abas(conjuntos, {{"0", "I"}, {"1", "II"}, {"2", "III"}},
         std::to_string(estado().character["barSet"].inteiro()),
         [&janelas](const std::string& n) { trocar_conjunto(janelas, n[0] - '0'); })
        .crescer();
    passivas(janelas, esquerda, spec, m);
    barra(janelas, esquerda, spec);

    auto& direita = lados.criar<Coluna>(10);
    direita.por_minimo({420, 0}), direita.crescer();
    std::vector<Aba> quais = {{"ativa", "Ativa"}, {"passiva", "Passiva"}};
    // Offered to those for whom RegrasTerceira::tem holds; the content of that tab is built by
    // terceira::aba.
    if (RegrasTerceira::tem(estado().character)) quais.push_back({"ultimate", "Ultimate"});
    abas(direita, quais, m.aba, [&janelas, &m](const std::string& id) {
        m.aba = id;
        janelas.render(ID);
    });
    if (m.aba == "ultimate") {
        terceira::aba(janelas, direita);
    } else if (m.aba == "ativa") {
        auto& grade = grade_auto(direita, 104, 6);
        for (const Valor& sk : spec["skills"].elementos()) habilidade(janelas, grade, sk, m);
    } else {
        // A copy, because sorting must not reorder the class's own list. The order is by seq, else
        // by unlockLevel, else 0, so seq 3 stands before a passive that has no seq and opens at
        // level 10. Being stable, the sort leaves equals as the class lists them.
        std::vector<Valor> todas(spec["passives"].elementos().begin(), spec["passives"].elementos().end());
        std::ranges::stable_sort(
            todas, {}, [](const Valor& p) { return JS::ou(p["seq"], JS::ou(p["unlockLevel"], 0.0)); });
        nota(direita, todas.empty()
                          ? "Sem passivas nesta classe."
                          : "Arraste uma passiva até uma bolinha, ou toque nela e depois na bolinha.");
        auto& grade = grade_auto(direita, 230, 6);
        for (const Valor& p : todas) passiva(janelas, grade, p, m);
    }

    // The foot belongs to the open window and not to corpo, so the window has to be open under ID
    // while this runs. What is available is not stored but worked out: with 12 earned and 5 spent
    // it shows 5 and 7.
    auto& pe = *janelas.aberta(ID)->pe;
    const double gasto = Talentos::gastos();
    texto_rico(pe,
               colorido("#b878d2", "◆") + marcado(" Fragmentos do caos:  Gasto %s   Disponível %s",
                                                  negrito(colorido(CIANO, esc(gasto))),
                                                  negrito(colorido(CIANO, esc(Talentos::ganhos() - gasto)))))
        .crescer();
    auto& b = botao(pe, "Resetar", [&janelas] { resetar(janelas); });
    b.por_dica("Resetar todos os talentos");
    b.marcar("dq", "sk_reset");
}

// --- one skill and its crystals ---

void apertar_cristal(JanelasHud& janelas, const Valor& sk, const std::string& cor, const std::string& chave) {
    // Must be asked before escolher, which may change what is lit: a press on the lit crystal
    // means giving it back, a press on another means taking that one.
    const bool devolve = Talentos::aceso(sk["id"].vista(), cor) == chave;
    const std::string nao = Talentos::escolher(sk, cor, chave);
    if (!nao.empty()) janelas.hud.jogo.negar(nao);
    // The net is handed to the coroutine as a parameter and not captured. The lambda is a
    // temporary, and a capture would be gone once the coroutine goes on after its first wait.
    if (nao.empty() && devolve && Talentos::custo_devolver(sk, cor) > 0)
        janelas.iniciar(
            [](NetJogo& net) -> Tarefa<void> { co_await net.dono_enviar(); }(*janelas.hud.jogo.net));
    mudou(janelas);
}

void cristais(JanelasHud& janelas, Coluna& em, Lembrado& m, const Valor& sk) {
    const auto grupos = RegrasHab::grupos(sk);
    for (size_t g = 0; g < grupos.size(); ++g) {
        auto& linha = grade_auto(em, 200);
        for (const RegrasHab::Opcao& o : grupos[g].opcoes) {
            const std::string cor(grupos[g].cor);
            // Talentos::aceso gives one key for a skill and colour, so at most one key of a group
            // can match.
            const bool aceso = Talentos::aceso(sk["id"].vista(), cor) == o.chave;
            // Marks the crystal being looked at, which need not be the lit one. Colour and key are
            // compared together, as a key is looked up within its group. Pressing merely selects;
            // the button in the foot does the spending.
            auto& f =
                ficha(linha, m.cor == cor && m.cristal == o.chave, [&janelas, &m, cor, chave = o.chave] {
                    m.cor = cor, m.cristal = chave;
                    janelas.render(ID);
                });
            if (aberta(sk)) f.marcar("dq", "crys:" + cor);
            auto& x = f.figura.criar<Cristal>(42);
            x.claro = CRISTAIS[g].claro, x.escuro = CRISTAIS[g].escuro, x.escolhido = aceso;
            rot(f.texto, o.talento["name"].texto(), 14, aceso ? OURO : TEXTO, 800).quebrar();
            texto_rico(f.texto, texto_de_talento(janelas.hud.jogo, sk, o.talento), 12, APAGADO);
            rot(f.valor, frase("◆ %s", Talentos::custo(cor)), 13, CRISTAIS[g].claro, 800);
        }
    }
}

void pe_do_cristal(JanelasHud& janelas, Lembrado& m, const Valor& sk) {
    auto& pe = *janelas.aberta(ID)->pe;
    auto& tem = pe.criar<Linha>(6);
    rot(tem, "Fragmentos do caos:", 13);
    rot(tem, frase("◆ %s", Talentos::ganhos() - Talentos::gastos()), 13, CIANO, 800);
    for (const RegrasHab::Grupo& g : RegrasHab::grupos(sk))
        for (const RegrasHab::Opcao& o : g.opcoes) {
            // Looks for the selected crystal. Once found, its name, price and button fill the foot
            // and the function returns; if nothing is selected, both loops run out and the hint
            // below is shown.
            if (g.cor != m.cor || o.chave != m.cristal) continue;
            const bool aceso = Talentos::aceso(sk["id"].vista(), g.cor) == o.chave;
            const double custo = Talentos::custo(g.cor), ouro = Talentos::custo_devolver(sk, g.cor);
            tem.crescer();
            rot(pe, o.talento["name"].texto(), 14, TEXTO, 800);
            if (aceso && ouro > 0) dinheiro(pe, ouro);
            // The button copies the colour and key it was drawn for, so it acts on the crystal it
            // names even if m changes meanwhile. For a lit crystal it gives back, with the gold
            // shown beside it when that costs any; otherwise it activates. It stays disabled while
            // the skill is locked.
            botao(
                pe, aceso ? frase("Devolver ◆ %s", custo) : frase("Ativar ◆ %s", custo),
                [&janelas, sk, cor = m.cor, chave = m.cristal] { apertar_cristal(janelas, sk, cor, chave); },
                aceso ? Tom::Comum : Tom::Principal)
                .por_ativo(aberta(sk));
            return;
        }
    auto& como =
        nota(pe,
             "Selecione e ative um cristal para melhorar uma habilidade. Somente um cristal em um grupo pode "
             "estar ativo por vez.");
    como.por_minimo({220, 0}), como.crescer();  // on a narrow phone in a row of its own
}

void detalhe(JanelasHud& janelas, Coluna& corpo, Lembrado& m, const Valor& spec, const Valor& sk) {
    auto& lados = corpo.criar<Fluxo>(20, 16, Alinhar::Centro);
    auto& esquerda = lados.criar<Coluna>(10);
    esquerda.por_minimo({280, 0});
    ficha_de_skill(janelas.hud.jogo, esquerda, sk);
    nota(esquerda,
         aberta(sk) ? std::string("Equipar no quadrado da barra:") : frase("Libera no Lv %s.", nivel_de(sk)));
    if (aberta(sk)) barra(janelas, esquerda, spec, sk);

    auto& direita = lados.criar<Coluna>(8);
    direita.por_minimo({420, 0}), direita.crescer();
    auto& cima = direita.criar<Linha>(8);
    h4(cima, "Cristais").crescer();
    estilo_btn(botao(cima, "◂ Todas as skills",
                     [&janelas, &m] {
                         // An empty skill leads win_habilidades back to the list.
                         m.skill.clear(), m.cristal.clear();
                         janelas.render(ID);
                     }),
               12, 2, 6);
    cristais(janelas, direita, m, sk);
    pe_do_cristal(janelas, m, sk);
}

// --- what is to be said first ---

void avisos(JanelasHud& janelas, Coluna& corpo) {
    // Runs at each rendering, and before the foot counts the fragments, so the numbers there
    // already include what was returned. Only the action buttons are rebuilt here: mudou would ask
    // for this same window from within its own rendering.
    if (const std::string devolvidos = fragmentos::devolver(estado().character); !devolvidos.empty()) {
        janelas.hud.jogo.negar(devolvidos);
        janelas.hud.acoes->refazer();
    }
    const Valor& ch = estado().character;
    const Valor cls = RegrasClasses::cls(ch["classId"].vista()), regra = RegrasClasses::cfg();
    // The rest concerns starting classes alone. A rule without the entry "ligado" counts as
    // switched on.
    if (!JS::v(cls["inicial"]) || !regra["ligado"].logico(true)) return;
    std::string nomes, nao;
    for (const Valor& id : cls["subclasses"].elementos()) {
        nomes += (nomes.empty() ? "" : " ou ") + JS::ou(RegrasClasses::cls(id.vista())["name"], id.vista());
        nao = RegrasClasses::pode_escolher(ch, id.vista()).value_or("");
    }
    const double nivel = regra["nivelEscolha"].real(20);
    auto& linha = corpo.criar<Linha>(10);
    if (nao.empty()) {
        texto_rico(linha, marcado("Você já pode escolher a subclasse: [b]%s[/b].", nomes), 13).crescer();
        botao(
            linha, "Escolher subclasse", [&janelas] { janelas.abrir("subclasse"); }, Tom::Principal);
        return;
    }
    // Two wordings for one who can't choose yet. At level 12 with 20 needed he reads what the
    // class is for until then; at level 25 the level is no longer the reason, so the one from
    // pode_escolher is shown.
    texto_rico(linha,
               estado().nivel() < nivel
                   ? marcado("Classe inicial: até o nível %s você experimenta habilidades de [b]%s[/b]. No "
                             "nível %s escolhe uma delas.",
                             nivel, nomes, nivel)
                   : marcado("Classe inicial: [b]%s[/b]? Para escolher, %s.", nomes, nao),
               13, APAGADO)
        .crescer();
}

}  // namespace

void win_habilidades(JanelasHud& janelas, Coluna& corpo) {
    auto& m = janelas.estado<Lembrado>();
    avisos(janelas, corpo);
    terceira::aviso(janelas, corpo);
    const Valor spec = RegrasHab::spec(estado().character);
    if (spec.nulo()) return;
    // A remembered id that the present class lacks finds nothing, and the list is shown instead of
    // an empty page.
    if (const Valor sk = com_id(spec["skills"], m.skill); !sk.nulo())
        return detalhe(janelas, corpo, m, spec, sk);
    lista_de_skills(janelas, corpo, m, spec);
}
