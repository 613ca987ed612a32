// "Escolha da 3ª classe": what the hero becomes at his second crossroads; and what the windows of skills and
// body show of it.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/terceira.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/personagem/boneco.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/classes/regras_terceira.h"

using namespace kit;

namespace {

constexpr const char* ID = "terceira";

// Shared through janelas by the requests below. voando lets only one request for the third class
// run at a time; aura numbers the presses of the switch.
struct Pedidos {
    bool voando = false;
    int aura = 0;  // only the answer to the last press counts
};

// The third class that belongs to his present class; null as long as that class leads to none,
// which the callers test first.
Valor dela() { return RegrasTerceira::def(estado().character["classId"].vista()); }
std::string tecla() { return JS::ou(RegrasTerceira::cfg()["tecla"], "U"); }
// The Ultimate's own recharge, or else the common one. Whole minutes are written as such: 120000
// ms gives "2 min", but 90000 gives "90 s".
std::string recarga(const Valor& u) {
    const double s = JS::ou(u["cooldownMs"], RegrasTerceira::cfg()["recargaMs"].real()) / 1000;
    return std::fmod(s, 60) == 0 ? fmt(s / 60) + " min" : fmt(s) + " s";
}
// Whatever is not "atk", even a missing value, is treated as defence.
bool de_ataque(const Valor& u) { return u["ult"].vista() == "atk"; }

std::string carga(const Valor& u) {
    const Valor cfg = RegrasTerceira::cfg();
    // Looks first at the Ultimate, then at the common value for its kind, and last at 1200 ms.
    const double ms = JS::ou(u["cargaMs"], JS::ou(cfg[de_ataque(u) ? "cargaAtkMs" : "cargaDefMs"], 1200.0));
    // Rounded to tenths of a second, with a decimal comma: 1250 ms gives 12.5, rounded to 13, and
    // so "1,3".
    std::string s = texto_de_numero(std::round(ms / 100) / 10);
    std::ranges::replace(s, '.', ',');
    return s;
}
std::string descricao(const Valor& u) {
    std::string t = u["description"].texto();
    constexpr std::string_view DANO = "{dano} de";
    // No number is known here, so the placeholder becomes a word: "{dano} de dano" turns into
    // "muito dano". The loop ends because the new word does not contain the pattern.
    for (size_t i = t.find(DANO); i != t.npos; i = t.find(DANO)) t.replace(i, DANO.size(), "muito");
    return t;
}

// Changes a copy and then puts it in place, so whoever still holds the old record does not see it
// change under him.
void por_na_ficha(const char* chave, const Valor& valor) {
    const Valor nova = estado().character["terceira"].clonar();
    nova.por(chave, valor);
    estado().character.por("terceira", nova);
}

// The card shared by the window and the skills tab. It is handed back so that the caller can add
// to it, as aba does with its button; without ao_escolher it gets no action.
Ficha& ultimate(No& em, const Valor& u, bool escolhida = false, std::function<void()> ao_escolher = {}) {
    auto& f = ficha(em, escolhida, std::move(ao_escolher));
    f.figura.criar<Figura>(tex(u["icon"]), Vec2(48, 48));
    rot(f.texto, u["name"].texto(), 15, de_ataque(u) ? TITULO : CIANO, 800);
    rot(f.texto,
        frase("%s · carrega %s s · recarga %s", de_ataque(u) ? "Ataque" : "Defesa", carga(u), recarga(u)), 12,
        APAGADO);
    texto_rico(f.texto, esc(descricao(u)));
    return f;
}

void virou(JanelasHud& janelas, const Valor& r) {
    Hud& hud = janelas.hud;
    // If the answer brings no record, he gets one with the third class and its aura switched on.
    // It is stored before the bar is rebuilt, so that the bar finds it.
    estado().character.por("terceira",
                           r["terceira"].eh_dic() ? r["terceira"] : dic({{"on", true}, {"aura", true}}));
    janelas.fechar(ID);
    som().efeito("SFX_NIVEL");
    hud.toast_mostrar(frase("Agora você é %s!", r["nome"]), "Aura ligada · espaço Ultimate na barra");
    hud.jogo.anotar(frase("Você se tornou %s. A Ultimate fica no espaço dourado da barra{ (tecla %s)|}.",
                          r["nome"], tecla()));
    hud.acoes->refazer();
    hud.jogo.net->mudou.emitir();
}

// The request names no class, since the present class leads to a single third one. As with the
// subclass, the flag falls before the answer is judged, so a refusal leaves room for another try.
void escolher(JanelasHud& janelas) {
    if (std::exchange(janelas.estado<Pedidos>().voando, true)) return;
    janelas.pedir(ID, "classe:terceira", dic(),
                  [&janelas](const Valor& r) {
                      janelas.estado<Pedidos>().voando = false;
                      if (!r["erro"].eh_texto()) return virou(janelas, r);
                      janelas.hud.jogo.negar(frase("3ª classe: %s", r["erro"]));
                      som().efeito("SFX_UI_ERRO");
                  },
                  {.calado = true});
}

// The record and the bar change only after the server agrees; until then the old Ultimate stays in
// its slot. A refusal is told both as a denial and in a toast.
void por_no_espaco(JanelasHud& janelas, const Valor& u) {
    janelas.pedir("skills", "ult:por", dic({{"id", u["id"]}}),
                  [&janelas, u](const Valor& r) {
                      if (r["erro"].eh_texto()) {
                          janelas.hud.jogo.negar(r["erro"].texto());
                          janelas.hud.toast_mostrar("Não deu para trocar", r["erro"].texto());
                          return som().efeito("SFX_UI_ERRO");
                      }
                      por_na_ficha("ult", u["id"]);
                      janelas.hud.jogo.dizer(frase("Ultimate no espaço: %s.", u["name"]));
                      janelas.hud.acoes->refazer();
                  },
                  {.calado = true});
}

// Several presses may be under way together. After two quick ones the counter stands at 2, so the
// answer carrying 1 is dropped, be it good or bad, and only the second one touches the record.
void ligar_aura(JanelasHud& janelas, bool liga) {
    const int vez = ++janelas.estado<Pedidos>().aura;
    janelas.pedir("character", "aura:ligar", dic({{"on", liga}}),
                  [&janelas, vez](const Valor& r) {
                      if (vez != janelas.estado<Pedidos>().aura) return;
                      if (r["erro"].eh_texto()) return janelas.hud.jogo.negar(frase("Aura: %s", r["erro"]));
                      // Takes the state that the server reports, not the one that was asked for.
                      por_na_ficha("aura", r["aura"]);
                      janelas.hud.jogo.dizer(r["aura"].logico() ? "Aura ligada." : "Aura desligada.");
                  },
                  {.calado = true});
}

}  // namespace

// Goes by how far he is: without a fitting subclass, or with the third class already taken, there
// is one line and no more. In between he sees what is to come, and the button only once he may
// press it.
void win_terceira(JanelasHud& janelas, Coluna& corpo) {
    const Valor& ch = estado().character;
    const Valor def = dela();
    if (def.nulo()) {
        const double nivel = RegrasClasses::cfg()["nivelEscolha"].real(20);
        vazio(corpo, marcado("Escolha a subclasse primeiro (nível %d).", nivel));
        return;
    }
    if (RegrasTerceira::tem(ch)) {
        vazio(corpo, marcado("Você já é [b]%s[/b].", def["nome"]));
        return;
    }
    // Here too the rule gives back the obstacle, so the negation reads as "he may".
    const bool pode = !RegrasTerceira::pode(ch);
    const std::string subclasse = RegrasClasses::cls(ch["classId"].vista())["name"].texto();
    auto& topo = corpo.criar<Linha>(16);
    topo.criar<Boneco>(Ator::heroi_de(ch), Vec2(110, 126));
    auto& quem = topo.criar<Coluna>(4, Alinhar::Centro);
    quem.crescer();
    rot(quem, def["nome"].texto(), 24, TITULO, 800).quebrar();
    texto_rico(
        quem,
        pode
            ? marcado("Nível %d: o seu [b]%s[/b] pode se tornar [b]%s[/b]. O visual do personagem continua o "
                      "mesmo.",
                      estado().nivel(), subclasse, def["nome"])
            : marcado("No nível %d o seu %s vira %s.", RegrasTerceira::nivel(), subclasse, def["nome"]));
    texto_rico(corpo, marcado("• [b]%s[/b] em volta do personagem (todos veem; dá para desligar na janela do "
                              "personagem)\n• [b]Título[/b] “%s” em dourado em cima do nome\n• [b]Espaço "
                              "Ultimate[/b] na barra: só cabe Ultimate, uma por vez",
                              JS::ou(def["auraNome"], "Aura"), JS::ou(def["titulo"], def["nome"])));
    // Only for reading: the cards get no action, since an Ultimate is put in the slot from the
    // skills tab.
    for (const Valor& u : def["ultimates"].elementos()) ultimate(corpo, u);
    nota(corpo, "Usou uma Ultimate, as duas esperam a recarga dela. Até lá não dá para trocar a do espaço.");
    // Leaves before the foot is touched, which holds nothing but the button to choose.
    if (!pode) return;
    auto& pe = *janelas.aberta(ID)->pe;
    botao(
        pe, frase("Tornar-me %s", def["nome"]), [&janelas] { escolher(janelas); }, Tom::Principal)
        .crescer();
}

// Stays silent for a hero whose class leads to no third one and for one who already has it. Before
// his time it names the level; after that it offers a button to the window.
void terceira::aviso(JanelasHud& janelas, No& em) {
    const Valor& ch = estado().character;
    const Valor def = dela();
    if (def.nulo() || RegrasTerceira::tem(ch)) return;
    // True means that something still stands in the way.
    if (RegrasTerceira::pode(ch)) {
        texto_rico(em,
                   marcado("No nível %d: 3ª classe [b]%s[/b], com aura e Ultimates.", RegrasTerceira::nivel(),
                           def["nome"]),
                   13, APAGADO);
        return;
    }
    auto& linha = em.criar<Linha>(10);
    texto_rico(linha, marcado("Você já pode se tornar [b]%s[/b] (3ª classe).", def["nome"]), 13).crescer();
    botao(
        linha, "Ver a 3ª classe", [&janelas] { janelas.abrir(ID); }, Tom::Principal);
}

void terceira::aba(JanelasHud& janelas, No& em) {
    const Valor& ch = estado().character;
    const Valor def = dela(), posta = RegrasTerceira::no_espaco(ch);
    // Rounded up, so 400 ms show as 1 s; rounding down would show 0 and free the buttons while the
    // recharge still runs.
    const double falta = std::ceil(RegrasTerceira::recarga_restante(ch) / 1000);
    texto_rico(
        em,
        marcado("%s: só uma Ultimate fica no espaço dourado da barra (tecla %s no PC, bolinha dourada no "
                "celular). Usou uma, as duas esperam a recarga dela",
                def["nome"], tecla()) +
            (falta > 0 ? marcado(" — [b]recarga: %d s[/b] (não dá para trocar agora).", falta) : Rico(".")),
        13);
    const Valor todas = RegrasTerceira::ultimates(ch);
    for (const Valor& u : todas.elementos()) {
        // Marks the Ultimate that is in the slot. Its button is off, and during a recharge all of
        // them are.
        const bool la = u["id"] == posta["id"];
        auto& f = ultimate(em, u, la);
        botao(f.baixo, la ? "No espaço ✓" : "Colocar no espaço", [&janelas, u] {
            por_no_espaco(janelas, u);
        }).por_ativo(!la && falta <= 0);
    }
}

// Draws nothing before the third class. The state is read once, so the label, the hint and the
// press agree: the press asks for the opposite of what was drawn, and the label does not change by
// itself before the next drawing.
void terceira::botao_da_aura(JanelasHud& janelas, No& em) {
    const Valor& ch = estado().character;
    if (!RegrasTerceira::tem(ch)) return;
    const bool ligada = RegrasTerceira::aura_ligada(ch);
    auto& b = botao(em, frase("%s: %s", JS::ou(dela()["auraNome"], "Aura"), ligada ? "ligada" : "desligada"),
                    [&janelas, ligada] { ligar_aura(janelas, !ligada); });
    b.por_dica(frase("Toque para %s a aura (vale no mundo para todos)", ligada ? "desligar" : "ligar"));
    // Dimmed but still active, as it must be pressed to switch the aura on again.
    if (!ligada) b.opacidade = 0.6;
}
