/*
 * Finds the controls that the next goal of the followed quest wants pressed, and draws a beating
 * outline round them. At intervals ao_quadro has procurar take the first unfinished goal, look up
 * the steps for its kind and search the tree of the HUD for each. What was found stays in alvos_
 * until the next search. Since windows may open, move or close in between, desenhar tests each
 * target again in every frame before it draws.
 */
#include "cliente/jogo/missoes/destaque.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <span>

#include "cliente/base/estado.h"
#include "cliente/jogo/habilidades/talentos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "motor/palco/controles/botao.h"

namespace {

constexpr Cor LUZ = "#ffd24a";
// Divides the time inside a sine, so a full beat lasts 2π times as long, about 1.4 s.
constexpr double BATIDA_S = 0.22;

// These controls get a ring, all others a rectangle.
bool redondo(const Controle& c) {
    const std::string_view dq = c.marca("dq").vista();
    return dq.starts_with("menu") || dq == "pvp";
}

}  // namespace

// What to look for. Of several steps the last one that finds something wins: it is the nearest to the deed.
struct Destaque::Passo {
    // `marca` must equal the control's "dq" mark as a whole, while `texto` need only begin a
    // button's text. Where `texto` is set, achar looks at neither `marca` nor `serve`.
    std::string_view marca = {}, texto = {};     // "{alvo}" is what the goal names
    std::string_view fechada = {}, aberta = {};  // only while that window is so
    bool serve = false;                          // only things that the goal asks for
    bool um = false;                             // only the first one
    std::string_view alvo = {};                  // only when the goal names that
};

// Steps stand from the farthest to the nearest deed, because procurar keeps the last one that
// finds something; another order would light the wrong control. The tables are static, so the span
// stays valid after the return. A kind that is not listed gets no steps.
std::span<const Destaque::Passo> Destaque::passos(std::string_view tipo) {
    // Holds only while the bag is closed: once it is open the light passes from the menu to the
    // things inside.
    static constexpr Passo MOCHILA{.marca = "menu:inventory", .fechada = "inventory"};
    static constexpr Passo SERVE{.marca = "inv", .aberta = "inventory", .serve = true};
    static constexpr Passo SKILLS{.marca = "menu:skills", .fechada = "skills"};
    // A goal with the target "skills" looks for "menu:skills", and only while the window "skills"
    // is closed.
    static constexpr Passo JANELA[] = {{.marca = "menu:{alvo}", .fechada = "{alvo}"}};
    static constexpr Passo EQUIPAR[] = {MOCHILA, SERVE, {.texto = "Equipar"}};
    static constexpr Passo BOLSA[] = {MOCHILA, SERVE, {.texto = "Abrir"}};
    static constexpr Passo BARRA[] = {SKILLS, {.marca = "sk_eq", .aberta = "skills"}};
    // With the window closed only the menu button can match. With it open the icon, the green
    // crystal and "Ativar" take the light from each other in that order, as far as they are in
    // sight.
    static constexpr Passo CRISTAL[] = {SKILLS,
                                        {.marca = "sk_ic", .aberta = "skills"},
                                        {.marca = "crys:verde", .aberta = "skills", .um = true},
                                        {.texto = "Ativar", .aberta = "skills"}};
    static constexpr Passo TALENTOS[] = {SKILLS, {.marca = "sk_reset", .aberta = "skills"}};
    static constexpr Passo POCAO[] = {{.marca = "pot:hp"}};
    static constexpr Passo PVP[] = {{.marca = "pvp", .alvo = "ligar"}, {.marca = "pvp", .alvo = "desligar"}};
    static constexpr Passo VEICULO[] = {{.marca = "menu:veiculos", .fechada = "veiculos"}};
    static constexpr Passo FAZENDA[] = {{.texto = "Regar", .alvo = "regar"},
                                        {.texto = "Colher", .alvo = "colher"},
                                        {.texto = "Cortar", .alvo = "cortar"}};
    static constexpr Passo ABATER[] = {{.texto = "Abater"}};
    static constexpr struct {
        std::string_view tipo;
        std::span<const Passo> passos;
    } TODOS[] = {{"janela", JANELA},
                 {"equipar", EQUIPAR},
                 {"equipou", EQUIPAR},
                 {"bolsa", BOLSA},
                 {"barra", BARRA},
                 {"cristal", CRISTAL},
                 {"pocao", POCAO},
                 {"resetTalentos", TALENTOS},
                 {"pvp", PVP},
                 {"montaria", VEICULO},
                 {"guardarVeiculo", VEICULO},
                 {"embarcar", VEICULO},
                 {"fazenda", FAZENDA},
                 {"abater", ABATER}};
    for (const auto& t : TODOS)
        if (t.tipo == tipo) return t.passos;
    return {};
}

Destaque::Destaque(Hud& hud) : hud_(hud) {
    nome = "Destaque";
    ordem = 10;  // over windows and cards, under questions
    cobrir();
}

// For a goal of kind "bolsa" only the item's use counts. For others it has to be something to put
// on: any such thing when the goal names no target, else one that RegrasMissoes accepts or whose
// slot is the target. The target "anel" takes every slot whose name begins so. Unknown ids never
// serve.
bool Destaque::item_serve(std::string_view id, const Valor& objetivo) {
    const Valor& item = RegrasItens::def(id);
    if (!item.eh_dic()) return false;
    if (objetivo["t"].vista() == "bolsa") return item["use"].vista() == "bolsa";
    if (item["use"].vista() != "equip") return false;
    const std::string_view alvo = objetivo["alvo"].vista(), lugar = item["slot"].vista();
    if (alvo.empty() || RegrasMissoes::serve(objetivo["alvo"], id)) return true;
    return lugar == alvo || (alvo == "anel" && lugar.starts_with("anel"));
}

// Concerns only the kind "equipar"; an empty bag counts as lacking it. procurar shows nothing
// then.
bool Destaque::falta_vestir(const Valor& o) {
    return o["t"].vista() == "equipar" &&
           std::ranges::none_of(ficha()["inventory"].elementos(),
                                [&](const Valor& lugar) { return item_serve(lugar["id"].vista(), o); });
}

// Goals are served in their written order. One without an entry in the progress counts as
// unfinished, so a quest that has no progress yet gives its first goal.
Valor Destaque::objetivo() {
    const Valor q = Conselheiro::seguida();
    if (q.nulo() || MissoesCliente::pronta(q)) return {};
    const auto feito = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    for (size_t i = 0; i < objetivos.tamanho(); ++i)
        if (i >= feito.size() || !feito[i].ok()) return objetivos[i];
    return {};
}

// --- looking for it ---

namespace {

// Replaces the first placeholder only: "menu:{alvo}" with "skills" becomes "menu:skills". A text
// without one comes back unchanged.
std::string com_alvo(std::string_view molde, std::string_view alvo) {
    constexpr std::string_view LUGAR = "{alvo}";
    std::string t(molde);
    if (const size_t i = t.find(LUGAR); i != std::string::npos) t.replace(i, LUGAR.size(), alvo);
    return t;
}

// The topmost visual at that point may also be a part of the control, such as something drawn
// inside it; that still counts as seeing it.
bool a_vista(const Controle& c, Vec2 ponto) {
    const Visual* em_cima = palco().sob(ponto);
    return em_cima && em_cima->esta_em(c);
}

// What is seen there and could be pressed: nothing lies over it, no list hides it.
bool ao_alcance(const Controle& c) {
    // Measured on the screen, after all transformations. What is narrower or lower than 2 counts
    // as not there, and only the middle is probed.
    const Ret onde = c.transforma_global().caixa(c.area());
    return onde.w >= 2 && onde.h >= 2 && a_vista(c, onde.meio());
}

// … to its edges: else its outline would lie on the window that covers the rest.
bool inteiro(const Controle& c) {
    constexpr double BEIRA = 0.45;
    const Ret onde = c.transforma_global().caixa(c.area());
    // Probes four points at 45% of the size from the middle: in a box 100 wide they lie at 5 and
    // 95. Corners are not probed.
    const Vec2 x(onde.w * BEIRA, 0), y(0, onde.h * BEIRA), meio = onde.meio();
    return std::ranges::all_of(std::array{meio - x, meio + x, meio - y, meio + y},
                               [&](Vec2 ponto) { return a_vista(c, ponto); });
}

// Goes depth first, parents before children, and that order decides which finds survive `um` and
// the maximum. A hidden visual hides its whole branch; nodes without a visual are passed through.
void visitar(const No& de, const std::function<bool(Controle&)>& vale, std::vector<Controle*>& achados) {
    for (const auto& f : de.filhos()) {
        const Visual* v = f->visual();
        if (v && !v->visivel) continue;
        if (auto* c = dynamic_cast<Controle*>(f.get()); c && vale(*c)) achados.push_back(c);
        visitar(*f, vale, achados);
    }
}

}  // namespace

std::vector<Controle*> Destaque::achar(const Passo& passo, const Valor& objetivo) const {
    const std::string_view alvo = objetivo["alvo"].vista();
    const auto aberta = [&](std::string_view janela) {
        return hud_.janelas->aberta(com_alvo(janela, alvo)) != nullptr;
    };
    // What rules the step out is asked first, so the tree is not walked for nothing.
    if (!passo.alvo.empty() && passo.alvo != alvo) return {};
    if (!passo.fechada.empty() && aberta(passo.fechada)) return {};
    if (!passo.aberta.empty() && !aberta(passo.aberta)) return {};

    const std::string marca = com_alvo(passo.marca, alvo);
    std::vector<Controle*> achados;
    visitar(
        hud_,
        [&](Controle& c) {
            // A button that is switched off is not shown, as pressing it would not help him.
            if (!passo.texto.empty()) {
                const auto* b = dynamic_cast<const Botao*>(&c);
                return b && b->ativo() && b->texto().starts_with(passo.texto) && ao_alcance(c);
            }
            return c.marca("dq").vista() == marca &&
                   (!passo.serve || item_serve(c.marca("dq_item").vista(), objetivo)) && ao_alcance(c);
        },
        achados);
    // On a phone the menu may be folded away: then what unfolds it.
    if (achados.empty() && marca.starts_with("menu:"))
        visitar(
            hud_, [](Controle& c) { return c.marca("dq").vista() == "menu" && ao_alcance(c); }, achados);
    if (passo.um && !achados.empty()) achados.erase(achados.begin() + 1, achados.end());
    return achados;
}

std::vector<Controle*> Destaque::procurar() const {
    const Valor como = dados().obter("game")["destaqueMissao"];
    if (!como["ativo"].logico(true) || !Conselheiro::ligado()) return {};
    const Valor o = objetivo();
    std::vector<Controle*> resultado;
    if (falta_vestir(o)) return {};  // he is on his way to a shop
    // A later step replaces the finds of an earlier one only when it has some itself: with the bag
    // open and no "Equipar" in sight yet, the fitting items stay lit.
    for (const Passo& passo : passos(o["t"].vista()))
        if (auto achados = achar(passo, o); !achados.empty()) resultado = std::move(achados);
    // Who has never spent a fragment is shown how that is done.
    if (resultado.empty() && Talentos::gastos() <= 0 && Talentos::ganhos() > 0)
        for (const Passo& passo : passos("cristal"))
            if (auto achados = achar(passo, {}); !achados.empty()) resultado = std::move(achados);
    // Finds beyond the maximum fall off the end: with 6 allowed, the last three of nine go.
    const auto maximo = static_cast<size_t>(JS::ou(como["max"], 6.0));
    if (resultado.size() > maximo)
        resultado.erase(resultado.begin() + static_cast<std::ptrdiff_t>(maximo), resultado.end());
    return resultado;
}

// Searching walks the whole HUD, so it waits until the interval has passed: 400 ms by default,
// compared as 0.4 s with the summed `dt`.
void Destaque::ao_quadro(double dt) {
    desde_ += dt;
    if (desde_ < JS::ou(dados().obter("game")["destaqueMissao"]["intervaloMs"], 400.0) / 1000) return;
    desde_ = 0;
    const auto achados = procurar();
    // Kept as Ref and not as bare pointers, because a control may vanish before the next search;
    // desenhar skips empty ones.
    alvos_.assign(achados.begin(), achados.end());
}

void Destaque::desenhar(Pintor& p) {
    // Swings between 0 and 1, which takes the outer line from 0.25 to 0.55 of its opacity and the
    // inner one from 0.75 to 1.
    const double f = 0.5 + 0.5 * std::sin(palco().tempo() / BATIDA_S);
    const Cor fora = LUZ.com_alfa(0.25 + 0.3 * f), dentro = LUZ.com_alfa(0.75 + 0.25 * f);
    for (const Ref<Controle>& alvo : alvos_) {
        // The full outline test stands here and not in the search: a control half covered remains
        // a target and lights up as soon as it is free.
        if (!alvo || !alvo->visivel_na_cena() || !ao_alcance(*alvo) || !inteiro(*alvo)) continue;
        const Ret onde = alvo->transforma_global().caixa(alvo->area()).crescido(2);
        if (redondo(*alvo)) {
            const double r = std::min(onde.w, onde.h) / 2;
            p.anel(onde.meio(), r + 2, fora, 6);
            p.anel(onde.meio(), r, dentro, 2.5);
        } else {
            p.contorno(onde.crescido(4.5), fora, 5);
            p.contorno(onde.crescido(1.25), dentro, 2.5);
        }
    }
}
