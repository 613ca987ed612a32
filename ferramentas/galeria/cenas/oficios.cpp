/*
 * Drives the robot through gathering, skinning and fishing as a player would, by keys, pad buttons
 * or taps. The work for experience runs through `trabalhar`, which repeats one small turn
 * (`ao_no`, `ao_corpo` or `ao_peixe`) and draws a frame after it. A turn looks at the game afresh
 * and does only the next step, so it may well end without a gain. Progress is read from the
 * character's professions, and failure is thrown as RoboPerdido.
 */
#include "ferramentas/galeria/cenas/oficios.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/pesca/painel_da_luta.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/monstros/regras_do_couro.h"

namespace {

constexpr double LONGE = 40;                // tiles: so far it goes for the next tree
constexpr double BRACO = 1.5, BEIRA = 2.5;  // tiles: to a node; beyond a school's rim
constexpr double DESISTE_S = 120, MAO_S = 0.06;

PainelDaLuta* achar_luta(No& no) {
    if (auto* p = dynamic_cast<PainelDaLuta*>(&no)) return p;
    for (const auto& f : no.filhos())
        if (PainelDaLuta* p = achar_luta(*f)) return p;
    return nullptr;
}

const std::string& palavra(const Roteiro::Oque& oque, size_t i) {
    if (i >= oque.size()) throw RoboPerdido("a word is missing");
    return oque[i];
}
// A missing number counts as 1. A word that is no number becomes 0 through atoi, and `trabalhar`
// then ends before its first turn.
int numero(const Roteiro::Oque& oque, size_t i) { return i < oque.size() ? std::atoi(oque[i].c_str()) : 1; }

}  // namespace

// `jogo_` is taken from `pernas_`, so `pernas_` has to stay declared before it in the class:
// members are built in that order.
Oficios::Oficios(Robo& robo) : robo_(robo), pernas_(robo), jogo_(pernas_.jogo()) {}

bool Oficios::toque() const { return jogo_.hud()->toque; }

void Oficios::usar(const std::string& bolinha) {
    if (toque())
        robo_.tocar(bolinha);
    else if (const auto* pad = jogo_.hud()->pad; pad->na_mao())
        robo_.pad(static_cast<int>(pad->botoes()["interagir"].real()));
    else
        robo_.tecla("F");
}

// Counts gains, not turns: one is noted when level or experience differs from the last reading, so
// two that arrive within one turn count once. With `chega` given, `vezes` is ignored, and the
// question is asked before the first turn, so a goal already reached costs nothing.
void Oficios::trabalhar(const std::string& prof, int vezes, const std::function<void()>& uma_vez,
                        const std::function<bool()>& chega) {
    const auto sabe = [&] {
        const Valor& p = estado().character["professions"][prof];
        return std::pair(JS::ou(p["level"], 1.0), p["xp"].real());
    };
    const auto comeco = sabe();
    auto antes = comeco;
    double desde = palco().tempo(), lida = 0;
    const double inicio = desde;
    for (int feitas = 0; chega ? !chega() : feitas < vezes;) {
        pernas_.defender();
        uma_vez();
        const double agora = palco().tempo();
        robo_.quadros(1);
        if (jogo_.coleta->ocupada()) lida += palco().tempo() - agora;
        // Each gain moves `desde` on, so the two minutes run from the last gain and not from the
        // beginning.
        if (sabe() != antes) ++feitas, antes = sabe(), desde = palco().tempo();
        if (palco().tempo() - desde > DESISTE_S)
            throw RoboPerdido(prof + " brought nothing for two minutes, after " + std::to_string(feitas) +
                              " times");
    }
    std::printf("%s: level %.0f, %.0f xp; before level %.0f, %.0f xp; at work %.0f of %.0f s\n", prof.c_str(),
                antes.first, antes.second, comeco.first, comeco.second, lida, palco().tempo() - inicio);
}

// --- trees, ore, herbs ---

Prop* Oficios::no_mais_perto(const std::string& tipo) const {
    // `tipo` has to be a known one, since its trade is used here without a test; `colher` tests it
    // first, and `profissao` passes only the three names it has looked up.
    const double sabe =
        JS::ou(estado().character["professions"][RegrasColeta::oficio(tipo)->prof]["level"], 1.0);
    auto nos = jogo_.mundo->props_perto(jogo_.jogador->posicao, LONGE * TILE);
    std::erase_if(nos, [&](const Prop* p) {
        if (!p->visivel || p->oid.empty() || negou_.contains(p->oid) ||
            RegrasColeta::tipo_da_peca(p->pid) != tipo)
            return true;
        const std::string regiao = jogo_.mundo->mapa.regiao_em(p->pe.x, p->pe.y, true);
        return !RegrasColeta::no_de(Lugares::regiao(regiao), tipo, p->pid, sabe).erro.empty();
    });
    const auto p = std::ranges::min_element(
        nos, {}, [&](const Prop* n) { return n->pe.distancia(jogo_.jogador->posicao); });
    return p == nos.end() ? nullptr : *p;
}

void Oficios::ao_no(const std::string& tipo) {
    if (jogo_.coleta->ocupada()) return;
    const Prop* p = no_mais_perto(tipo);
    if (!p) return pernas_.passear();
    // Place and id are copied before the walk, during which frames pass; afterwards `p` is only
    // compared as an address and no longer read.
    const Vec2 pe = p->pe;
    const std::string qual = p->oid;
    try {
        // He stops at 1.5, then 1.05, then 0.6 tiles, until the game itself names this node as the
        // one at hand; another one may stand nearer to him.
        for (const double perto : {BRACO, 0.7 * BRACO, 0.4 * BRACO}) {
            if (jogo_.coleta->perto() == p) break;
            pernas_.ir(pe / TILE, perto);  // and looks at it
            robo_.esperar(0.4);            // until the hint has seen it
        }
    } catch (const RoboPerdido&) {  // in the midst of a wood
        // A failed walk must not end the whole work, so the node is struck off and the next turn
        // picks another.
        return void(negou_.insert(qual));
    }
    if (jogo_.coleta->perto() != p) return void(negou_.insert(qual));
    const auto* o = RegrasColeta::oficio(tipo);
    usar(estado().character["equipment"][o->slot].texto());
    robo_.esperar(0.3);
    // Still idle after the stroke: the node is struck off too, or the next turn could choose the
    // same one again.
    if (!jogo_.coleta->ocupada()) negou_.insert(qual);
}

void Oficios::colher(const std::string& tipo, int golpes) {
    const auto* o = RegrasColeta::oficio(tipo);
    if (!o) throw RoboPerdido("there is no work " + tipo);
    trabalhar(o->prof, golpes, [&] { ao_no(tipo); });
}

// --- hides ---

void Oficios::ao_corpo() {
    if (jogo_.coleta->ocupada()) return;
    if (jogo_.coleta->corpos_perto().empty()) {
        const auto sabe = [](const Alvo& m) {  // what it takes to skin that one
            const Valor animal = dados().obter("animals")["wild"][m->t["fauna"].vista()];
            return RegrasDoCouro::agora().falta(estado().character, animal).empty();
        };
        const auto bicho = [&](bool morto) {
            Alvo perto;
            const auto longe = [this](const Alvo& m) { return m->pos.distancia(jogo_.jogador->posicao); };
            for (const Alvo& m : jogo_.monstros->mobs)
                if (m.existe() && m->dead == morto && !m->removido && JS::v(m->t["fauna"]) && sabe(m) &&
                    !esfolados_.contains(m->sid) && (!perto.existe() || longe(m) < longe(perto)))
                    perto = m;
            return perto;
        };
        if (const Alvo corpo = bicho(true); corpo.existe()) {
            pernas_.ir(corpo->pos / TILE, BRACO);
            // He stands beside it and the game offers nothing to skin, so it is remembered; else
            // `bicho(true)` could return it for ever.
            if (jogo_.coleta->corpos_perto().empty()) esfolados_.insert(corpo->sid);
            return;
        }
        const Alvo vivo = bicho(false);
        return vivo.existe() ? pernas_.derrubar(vivo) : pernas_.passear("bicho");
    }
    usar("esfolar");
    robo_.esperar(0.3);
}

void Oficios::esfolar(int couros) {
    trabalhar("coureiro", couros, [&] { ao_corpo(); });
}

// --- fish ---

void Oficios::ao_cardume() {
    // Aboard, only schools of the sea count and they need not be open; ashore it is the other
    // waters, and the phase must be "aberto".
    const bool no_mar = jogo_.barco->dentro;  // there he has feed for them
    Valor perto;
    const auto longe = [&](const Valor& s) { return ponto_de(s).distancia(jogo_.jogador->posicao / TILE); };
    for (const Valor& s : jogo_.pesca->lista())
        if ((no_mar || s["fase"].vista() == "aberto") && (s["env"].vista() == "Mar") == no_mar &&
            (perto.nulo() || longe(s) < longe(perto)))
            perto = s;
    if (perto.nulo()) throw RoboPerdido("no school of fish is open");
    // A school without a radius counts as 1, so he stops within 3.5 tiles of its middle.
    const double basta = JS::ou(perto["radius"], 1.0) + BEIRA;
    const Vec2 la = ponto_de(perto);
    if (longe(perto) > basta) no_mar ? pernas_.navegar(la) : void(pernas_.ir(la, basta));
}

// The order matters: a fight on the stage comes first, then a bite, then waiting while the line is
// out; only when none of these holds does he go to a school and cast.
void Oficios::ao_peixe() {
    PescaCliente& pesca = *jogo_.pesca;
    if (achar_luta(palco().raiz())) return lutar_com_peixe();
    if (pesca.mordeu()) {
        robo_.esperar(0.3);  // to notice it
        return usar("pesca");
    }
    if (pesca.pescando()) return;
    ao_cardume();
    robo_.esperar(0.4);
    usar("pesca");
    robo_.esperar(0.3);
}

// Once the cursor runs through the green he presses, a little early or late.
void Oficios::lutar_com_peixe() {
    static Acaso acaso;
    const PainelDaLuta* painel = achar_luta(palco().raiz());
    const LutaComPeixe& l = painel->luta();
    // He presses only within a third of the width from the middle. With `zona` 40 and `largura` 30
    // the middle is 55, so the cursor has to lie between 45 and 65, though the green reaches from
    // 40 to 70.
    if (std::abs(l.cursor - (l.zona + l.largura / 2)) > l.largura / 3) return;
    robo_.esperar(acaso() * MAO_S);
    usar("PUXAR");
    robo_.esperar(0.25);  // to see where the green lies now
}

void Oficios::fisgar() {
    const double ate = palco().tempo() + DESISTE_S;
    while (!achar_luta(palco().raiz())) {
        if (palco().tempo() > ate) throw RoboPerdido("nothing bites");
        pernas_.defender();
        ao_peixe();
        robo_.quadros(1);
    }
}

void Oficios::pescar(int peixes) {
    trabalhar("pesca", peixes, [&] { ao_peixe(); });
}

// --- until he has learned something ---

void Oficios::profissao(const std::string& prof, int nivel) {
    profissao(prof, [&] { return JS::ou(estado().character["professions"][prof]["level"], 1.0) >= nivel; });
}

void Oficios::profissao(const std::string& prof, const std::function<bool()>& chega) {
    if (prof == "pesca")
        return trabalhar(
            prof, 0, [&] { ao_peixe(); }, chega);
    if (prof == "coureiro")
        return trabalhar(
            prof, 0, [&] { ao_corpo(); }, chega);
    for (const char* tipo : {"lumber", "mining", "herbs"})
        if (prof == RegrasColeta::oficio(tipo)->prof)
            return trabalhar(
                prof, 0, [&] { ao_no(tipo); }, chega);
    throw RoboPerdido("there is no profession " + prof);
}

// --- a place for something ---

void Oficios::posicionar() {
    ObrasCliente::Posicionar p;
    p.nome = "Canteiro";
    // Captures the game and not `this`, for the Oficios that a verb builds is gone when the verb
    // returns, while places may still be examined.
    p.olhar = [jogo = &jogo_](int i, int j) {
        ObrasCliente::Exame e;
        e.ok = true, e.contorno = Ret(i * TILE, j * TILE, 2 * TILE, 2 * TILE);
        for (const auto& [di, dj] : {std::pair(0, 0), std::pair(1, 0), std::pair(0, 1), std::pair(1, 1)}) {
            const bool livre = !jogo->mundo->bloqueado(Vec2(i + di + 0.5, j + dj + 0.5) * TILE);
            e.casas.push_back({i + di, j + dj, livre});
            e.ok = e.ok && livre;
        }
        return e;
    };
    // A coroutine without captures: what it needs comes as parameters, kept by value in its own
    // frame, since the lambda itself may be gone before he has chosen.
    const auto escolher = [](Jogo* jogo, ObrasCliente::Posicionar qual) -> Tarefa<void> {
        const auto casa = co_await jogo->obras->posicionar(std::move(qual));
        casa ? std::printf("it stands at %d, %d\n", casa->i, casa->j) : std::printf("he gave it up\n");
    };
    laco().iniciar(escolher(&jogo_, std::move(p)));
}

Roteiro::Verbos Oficios::verbos() {
    using Oque = Roteiro::Oque;
    // Each verb has an Oficios of its own, so carcasses and nodes struck off are forgotten with
    // the next one.
    return {
        {"colher", [](Robo& r, const Oque& o) { Oficios(r).colher(palavra(o, 0), numero(o, 1)); }},
        {"esfolar", [](Robo& r, const Oque& o) { Oficios(r).esfolar(numero(o, 0)); }},
        {"fisgar", [](Robo& r, const Oque&) { Oficios(r).fisgar(); }},
        {"cardume", [](Robo& r, const Oque&) { Oficios(r).ao_cardume(); }},
        {"pescar", [](Robo& r, const Oque& o) { Oficios(r).pescar(numero(o, 0)); }},
        {"posicionar", [](Robo& r, const Oque&) { Oficios(r).posicionar(); }},
        {"profissao", [](Robo& r, const Oque& o) { Oficios(r).profissao(palavra(o, 0), numero(o, 1)); }},
    };
}
