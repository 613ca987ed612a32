// Lavoura: work with a bar, and what it brings. Trees may be felled, and lightning strikes some of them.
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/coleta/raios.h"
#include "cliente/jogo/fazendas/balde.h"
#include "cliente/jogo/fazendas/lavoura.h"
#include "cliente/jogo/fazendas/plantas_a_vista.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/texto.h"
#include "motor/palco/palco.h"

namespace {

constexpr double REGAR_MS = 800, COLHER_MS = 1000, CONFIRMAR_MS = 3000, DE_SEGUIDA_MS = 1000;
constexpr Cor AGUA = "#7ec8ff", GANHO = "#b9f5cf", AVISO = "#ffb070", MADEIRA = "#e0c080", TRONCO = "#9fe8ff";

// `senao` is the name to show when the item has none.
std::string nome_do_item(const Valor& id, const Valor& senao) {
    return JS::ou(RegrasItens::def(id.vista())["name"], senao).texto();
}

}  // namespace

Valor Lavoura::pedido(const Valor& alvo) { return dic({{"fazenda", alvo["fazenda"]}, {"key", alvo["key"]}}); }

// Checks the bed, runs the bar, and asks the server only when the bar has filled. What the bed
// holds afterwards is taken from the answer, in `regou` or `colheu`.
Tarefa<void> Lavoura::trabalhar(std::string tipo, Valor alvo) {
    const bool regar = tipo == "regar";
    const Quina c = Quina::ler(alvo["key"].vista()).value_or(Quina());
    const auto p = lote(alvo["fazenda"].vista()).planta(c);
    if (!p) {
        jogo_.negar("Não há mais nada aqui para colher.");
        co_return;
    }
    // Watering skips this test, as it is meant for what still grows.
    if (!regar && !RegrasLavoura::crescimento(p->planta, JS::agora()).pronta) {
        jogo_.negar(
            frase("%s ainda não cresceu: espere chegar ao último estágio para colher.", p->cultura["name"]));
        co_return;
    }
    const double nivel = RegrasOficios::nivel(ficha(), JS::ou(p->cultura["prof"], "agricultura"));
    // Watering takes a fixed time; a harvest takes longer or shorter by the crop's level and the
    // hero's in its craft, and what is cut down counts as `lumber`.
    const double ms = regar ? REGAR_MS
                            : RegrasColeta::work_time(JS::v(p->cultura["corte"]) ? "lumber" : "fazenda",
                                                      JS::ou(p->cultura["level"], 1.0), nivel);
    const Textura na_mao = regar ? kit::tex_item(Balde::item().vista()) : Textura();
    jogo_.coleta->bater(onde(alvo));
    // `ocupada_` holds through both waits below. `mais_uma_` is cleared here, so if it is true at
    // the end it was set while this work ran.
    ocupada_ = true, mais_uma_ = false;
    // COLHER_MS steps in when the rules give no positive time.
    const Trabalho::Feitio feitio{.por = "fazenda", .ms = ms > 0 ? ms : COLHER_MS, .na_mao = na_mao};
    const auto fim = co_await jogo_.jogador->trabalho->fazer(feitio);
    if (fim == Trabalho::Fim::Feito) {
        const Valor d = pedido(alvo);
        const Valor r = co_await jogo_.net->pedir(regar ? "fazenda:regar" : "fazenda:colher", d);
        // Looked up again after the waits instead of kept through them, for the farm's record may
        // have been replaced meanwhile.
        const Lote l = lote(alvo["fazenda"].vista());
        // After an error the bed and the bucket stay as they were.
        if (!r.tem("erro")) regar ? regou(l, c, r) : colheu(l, c, r);
    } else if (fim == Trabalho::Fim::Mexeu) {
        jogo_.dizer("Interrompido.");
    }
    // Set after an interrupted bar too; `arrancar` confirms nothing before this time has passed.
    ocupada_ = false, de_seguida_ate_ = JS::agora() + DE_SEGUIDA_MS;
    // The next job starts by itself only if it is of the same kind: after watering, a ripe bed
    // within reach is not harvested unasked.
    if (const auto a = acao(); mais_uma_ && fim == Trabalho::Fim::Feito && a && a->tipo == tipo) fazer(*a);
}

void Lavoura::regou(const Lote& l, Quina c, const Valor& r) {
    l.por(c, r["planta"].clonar());
    mudou(l.id());
    vista_->molhar(l, c);
    // One watering less, and never below zero.
    Balde::por(std::max(0.0, Balde::cheio() - 1));
    jogo_.evento("fazenda", r["evento"]);
    flutuar(frase("falta %s", duracao::cronometro(r["faltaMs"].real())), AGUA);
}

void Lavoura::colheu(const Lote& l, Quina c, const Valor& r) {
    // The answer can be a lightning strike in place of a crop: nothing is gained, and the tree
    // stays with its mark.
    if (JS::v(r["raio"])) return caiu_raio(l, c);
    const Valor cultura = RegrasLavoura::cultura(r["crop"].vista());
    const std::string item = nome_do_item(r["item"], cultura["name"]);
    jogo_.coleta->subiu(r["prof"]);
    jogo_.evento("fazenda", r["evento"]);
    flutuar(frase("+%s %s", r["qtd"], item), GANHO);
    const double restam = r["restam"].real(), sementes = r["semente"].real();
    // Three endings: a tree with fruit left on it, a plant that grows again from the start, and a
    // bed left without its plant.
    if (JS::v(r["frutos"]) && restam > 0) {
        jogo_.dizer(frase("Colheu %s× %s. %{Resta|Restam} %s %{colheita|colheitas} de frutos nesta árvore.",
                          r["qtd"], item, restam));
    } else if (!r["planta"].nulo()) {
        jogo_.dizer(frase("Colheu %s× %s. %s voltou a crescer: novos frutos em %s (regar as fases adianta).",
                          r["qtd"], item, cultura["name"],
                          duracao::cronometro(RegrasLavoura::cresce_ms(cultura, true))));
    } else {
        const bool corte = JS::v(cultura["corte"]);
        jogo_.dizer(frase("%s %s× %s%s.%s", corte ? "Cortou" : "Colheu", r["qtd"], item,
                          sementes > 0 ? frase(" + %d %{semente|sementes} de volta", sementes) : "",
                          corte ? "" : " Para plantar de novo, use outra semente."));
    }
    // Stubble tells what stood there.
    const bool resto = r["planta"].nulo() && !l.publico() && JS::v(cultura["resto"]);
    // Stubble is left on private land alone, and only by crops that have some; otherwise the bed
    // takes over what the server says, be it a plant or nothing.
    l.por(c, resto ? dic({{"resto", r["crop"]}}) : r["planta"].clonar());
    mudou(l.id());
}

// --- trees ---

void Lavoura::menu_da_arvore(const Valor& alvo) {
    const auto p = lote(alvo["fazenda"].vista()).planta(Quina::ler(alvo["key"].vista()).value_or(Quina()));
    if (!p || !jogo_.hud()) return;
    std::vector<Popups::Item> itens;
    // Harvesting is offered only when ripe, felling in either case. Both entries copy `alvo`,
    // because they are chosen after this method has returned.
    if (RegrasLavoura::crescimento(p->planta, JS::agora()).pronta)
        itens.push_back({frase("Colher %s", nome_do_item(p->cultura["harvest"], "fruto")),
                         [this, alvo] { iniciar(trabalhar("colher", alvo)); }});
    itens.push_back(
        {frase("Cortar a madeira (%s) — a árvore some", nome_do_item(p->cultura["madeira"], "madeira")),
         [this, alvo] { iniciar(cortar_fruta(alvo)); }});
    jogo_.hud()->popups->menu(palco().para_tela(jogo_.jogador->posicao) - Vec2(0, 40),
                              p->cultura["name"].texto(), "frutífera madura", std::move(itens));
}

// There is no bar and no second question here: the choice in the menu goes straight to the server.
Tarefa<void> Lavoura::cortar_fruta(Valor alvo) {
    const Valor d = pedido(alvo);
    const Valor r = co_await jogo_.net->pedir("fazenda:cortarFruta", d);
    if (r.tem("erro")) co_return;
    const Lote l = lote(alvo["fazenda"].vista());
    l.por(Quina::ler(alvo["key"].vista()).value_or(Quina()), {});
    mudou(l.id());
    som().efeito("attack_heavy");
    jogo_.coleta->subiu(r["prof"]);
    jogo_.evento("fazenda", r["evento"]);
    flutuar(frase("+%s %s", r["qtd"], r["nome"]), MADEIRA);
    // The tree's name comes from the answer's `crop`, since the bed was emptied above.
    jogo_.anotar(frase("Cortou %s %s: +%s %s. A árvore saiu.", l.publico() ? "a" : "a sua",
                       texto::minusculo(RegrasLavoura::cultura(r["crop"].vista())["name"].vista()), r["qtd"],
                       r["nome"]));
}

// Takes two calls: the first warns and remembers the bed, the second, for the same bed and within
// CONFIRMAR_MS, asks the server.
Tarefa<void> Lavoura::arrancar(Valor alvo) {
    const Quina c = Quina::ler(alvo["key"].vista()).value_or(Quina());
    const Lote l = lote(alvo["fazenda"].vista());
    const auto p = l.planta(c);
    if (!p) co_return;
    // Farm and bed together, so that a press at another bed warns anew. The name is taken now
    // because the plant is gone by the time of the last message.
    const std::string qual = l.id() + c.chave(), nome = p->cultura["name"].texto();
    // Whoever waters briskly presses more often than there are beds: that confirms nothing until he pauses.
    const bool de_seguida = JS::agora() < de_seguida_ate_;
    if (de_seguida) de_seguida_ate_ = JS::agora() + DE_SEGUIDA_MS;
    // Say a watering ends at 0 and he presses at 800: that is still in a row, so it warns, moves
    // the pause to 1800 and leaves 3800 as the limit. A press at 2500 then confirms; one at 1500
    // would only warn again.
    if (de_seguida || arrancar_ != qual || JS::agora() > arrancar_ate_) {
        arrancar_ = qual, arrancar_ate_ = JS::agora() + CONFIRMAR_MS;
        flutuar("perde a semente", AVISO);
        jogo_.dizer(frase(
            "Atenção: se arrancar %s antes de crescer, você perde a semente plantada e não coleta nada. "
            "{Aperte F|Toque no botão} de novo para confirmar (ou saia de perto para cancelar).",
            texto::minusculo(nome)));
        co_return;
    }
    // Forgotten before the wait, so that a further press meanwhile warns again and sends no second
    // request.
    arrancar_.clear();
    const Valor d = pedido(alvo);
    const Valor r = co_await jogo_.net->pedir("fazenda:arrancar", d);
    if (r.tem("erro")) co_return;
    lote(alvo["fazenda"].vista()).por(c, {});
    mudou(l.id());
    jogo_.dizer(frase("%s %s.", nome, texto::concorda("arrancado", nome)));
}

// --- lightning ---

Tarefa<void> Lavoura::pegar_raio(Valor alvo) {
    // The server decides whether there is a trunk to take; the bed is emptied only once it has
    // agreed.
    const Valor d = pedido(alvo);
    const Valor r = co_await jogo_.net->pedir("fazenda:raio", d);
    if (r.tem("erro")) co_return;
    const Lote l = lote(alvo["fazenda"].vista());
    l.por(Quina::ler(alvo["key"].vista()).value_or(Quina()), {});
    mudou(l.id());
    som().efeito("heal");
    flutuar(frase("+%s %s!", r["qtd"], r["nome"]), TRONCO);
    jogo_.dizer(frase("Você coletou %s! (raríssimo)", r["nome"]));
    jogo_.coleta->subiu(r["prof"]);
}

// Reached from a harvest and from `perguntar_raio`, for the same tree perhaps.
void Lavoura::caiu_raio(const Lote& l, Quina c) {
    const auto p = l.planta(c);
    // A tree already marked is left alone, so flash and message come once.
    if (!p || JS::v(p->planta["raio"])) return;
    const Valor planta = p->planta.clonar();
    planta.por("raio", true);
    // Written at the plant's own corner, which need not be the place `c` by which it was found.
    l.por(p->canto, planta);
    mudou(l.id());
    const std::string nome = p->cultura["name"].texto();
    const bool ela = texto::feminino(nome);
    RaiosCliente::clarao(
        jogo_, l.pe(p->canto, p->lado),
        frase("Um raio atingiu %s %s %s! Colete o tronco energizado.",
              l.publico() ? (ela ? "uma" : "um") : (ela ? "a" : "o"), texto::minusculo(nome),
              l.publico() ? texto::concorda("plantado", nome) + " no mapa" : "da sua fazenda"));
}

// Once for each growth of a ripe tree, on his own land and on everybody's.
void Lavoura::ver_raios() {
    const auto olhar = [&](const Lote& l) {
        for (const auto& [k, casa] : l.cells.itens()) {
            const Valor cultura = RegrasLavoura::cultura(casa["crop"].vista());
            if (!JS::v(cultura["arvore"]) || JS::v(casa["raio"])) continue;
            const auto g = RegrasLavoura::crescimento(casa, JS::agora());
            // Holds the `t0` of the growth last asked about. When the tree grows anew `t0`
            // changes, and the question is due again.
            double& perguntei = raios_[l.id() + "|" + std::string(k)];
            if (!g.pronta || perguntei == casa["t0"].real()) continue;
            // Noted before the answer is there, or the next look would ask a second time while the
            // first is on its way.
            perguntei = casa["t0"].real();
            if (const auto c = Quina::ler(k)) iniciar(perguntar_raio(l.id(), *c));
        }
    };
    // Of the farms in view only his own are looked at; those of other players are passed over.
    for (const Valor& h : jogo_.fazendas->todas())
        if (jogo_.fazendas->minha(h)) olhar({h, h["cells"]});
    olhar(de_todos_);
}

Tarefa<void> Lavoura::perguntar_raio(std::string fazenda, Quina c) {
    const Valor d = dic({{"fazenda", fazenda}, {"key", c.chave()}});
    const Valor r = co_await rede().pedir("fazenda:ciclo", d);
    // The plot is fetched after the wait, so the mark lands on the record as it is now.
    if (JS::v(r["raio"])) caiu_raio(lote(fazenda), c);
}
