/*
 * Draws the marks of killings on the ground and lets the hero report whoever did it. The list
 * pocas_ comes from the server, by notice or by request after a change of scene, and desenhar
 * rebuilds all visuals from it. Pressing a "!" leads through perguntar to denunciar, which
 * remembers the id in denunciadas_ and draws again without that button. A check each second clears
 * away what has dried.
 */
#include "cliente/jogo/justica/pocas_no_chao.h"

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/bolinha.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/rede/rede.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/ponto.h"

namespace {

constexpr double RELATADO_S = 0.3;          // until the server has heard where he is
constexpr double DEITADO = -60;             // whoever stands there stands on it
constexpr double ACIMA_PX = 14, RAIO = 15;  // of the button

// In pixels of the world's pictures, which are two wide: how far each row reaches from the middle.
constexpr double P = 2;
// Each pair is where a row begins and ends, the end not included: {-5, 3} starts at x = -10 and is
// 16 wide. The eight rows run downwards from y = -8 in steps of 2.
constexpr std::pair<int, int> SANGUE[] = {{-5, 3},   {-9, 7},  {-11, 9}, {-12, 11},
                                          {-11, 12}, {-9, 11}, {-6, 9},  {-2, 5}};

class Sangue : public Visual {
  public:
    void desenhar(Pintor& p) override {
        const Cor funda = Cor("#5c0a12").com_alfa(0.8), cor = Cor("#8a0f14").com_alfa(0.85), luz = "#c43a3f";
        double y = -8;
        for (const auto& [de, ate] : SANGUE) {
            // The dark strip lies one row lower, and the next row is painted over it, so it stays
            // visible as a rim along the lower edge.
            p.ret({de * P, y + P, (ate - de) * P, P}, funda);
            p.ret({de * P, y, (ate - de) * P, P}, cor);
            y += P;
        }
        p.ret({-7 * P, -4, 5 * P, P}, luz), p.ret({-8 * P, -2, 2 * P, P}, luz);
        for (const Vec2 gota : {Vec2(-15, 2), Vec2(14, -2), Vec2(11, 5)})
            p.ret({gota.x * P, gota.y * P, 2 * P, P}, cor);
    }
    // Must hold the drops as well as the pool: the one at 14 ends at (14 + 2) * 2 = 32, the right
    // edge of this frame.
    std::optional<Ret> moldura() const override { return Ret(-32, -12, 64, 26); }
};

class Destrocos : public Visual {
  public:
    void desenhar(Pintor& p) override {
        struct Tabua {
            Vec2 canto, medida;
            double angulo;
        };
        constexpr Tabua TABUAS[] = {{{-22, -4}, {26, 6}, 0.3},
                                    {{-4, 6}, {30, 5}, -0.2},
                                    {{6, -10}, {22, 5}, 0.6},
                                    {{-16, 10}, {18, 4}, -0.5}};
        for (const Tabua& t : TABUAS) {
            // The transform lasts as long as guarda, so each plank is turned about its own corner
            // and the next one starts afresh.
            const auto guarda = p.com(Transforma::mover(t.canto) * Transforma::girar(t.angulo));
            p.ret(Ret({}, t.medida).crescido(1), "#2e1a0c");
            p.ret({{}, t.medida}, "#6b4423");
            p.ret({0, 0, t.medida.x, 1}, "#8f6138");
        }
    }
    std::optional<Ret> moldura() const override { return Ret(-30, -18, 66, 42); }
};

}  // namespace

void PocasNoChao::ao_entrar() {
    rede().aviso("pvp:pocas").ligar(vida(), [this](const Valor& d) {
        pocas_ = d["l"].eh_lista() ? d["l"] : lista();
        desenhar();
    });
    // The server tells those of the map that it heard of last.
    jogo_.cena_mudou.ligar(vida(), [this] {
        // Emptied at once, so the old map's marks do not show on the new one while the request
        // waits.
        pocas_ = lista();
        desenhar();
        depois(RELATADO_S, [this] { iniciar(buscar()); });
    });
    // A dried one is gone.
    cada(1, [this] {
        const auto seca = [](const Valor& p) { return p["ate"].real() <= JS::agora(); };
        // Redraws just when something has dried, not each second.
        if (std::ranges::any_of(pocas_.elementos(), seca)) desenhar();
    });
}

Tarefa<void> PocasNoChao::buscar() {
    const Valor r = co_await rede().pedir("pvp:pocas");
    // An answer without a list leaves the marks as they are.
    if (!r["l"].eh_lista()) co_return;
    pocas_ = r["l"];
    desenhar();
}

void PocasNoChao::desenhar() {
    // Everything drawn before goes first, buttons included; otherwise each call would lay a second
    // set over the old one.
    for (const auto& d : desenhos_)
        if (d) d->liberar();
    desenhos_.clear();
    const Valor molhadas = lista();
    for (const Valor& p : pocas_.elementos()) {
        if (p["ate"].real() <= JS::agora()) continue;
        molhadas.juntar(p);
        const Vec2 onde = ponto_de(p);
        Visual& chao = *jogo_.cena().objetos;
        // Any kind other than "destrocos" is drawn as blood.
        Visual& mancha = p["tipo"].vista() == "destrocos" ? static_cast<Visual&>(chao.criar<Destrocos>())
                                                          : chao.criar<Sangue>();
        mancha.posicao = onde + Vec2(0, 5);  // the server knows the body's middle
        mancha.adianta = DEITADO;
        desenhos_.emplace_back(mancha);
        // No button over his own deed, nor over one he has reported since this node was made.
        if (JS::v(p["meu"]) || denunciadas_.contains(p["id"].inteiro())) continue;
        // The button keeps its own copy of p, since pocas_ may be replaced before it is pressed.
        auto& b = jogo_.cena().nomes->criar<Bolinha>(
            "!", [this, p] { perguntar(p); }, RAIO);
        b.pendurar(onde - Vec2(0, ACIMA_PX));
        desenhos_.emplace_back(b);
    }
    // The dried ones must leave the list too, or the check each second would find them again and
    // redraw without end.
    pocas_ = molhadas;
}

void PocasNoChao::perguntar(const Valor& p) {
    const std::string nome = JS::ou(p["nome"], "?");
    const bool navio = p["tipo"].vista() == "destrocos";
    jogo_.hud()->confirmar(
        frase(
            "%s %s.\n\nDenunciar conta contra %s: com denúncias suficientes ele é marcado para julgamento. Cada "
            "jogador denuncia uma vez por %s; precisa estar perto.",
            navio ? "Destroços de um navio afundado por" : "Sangue de um jogador morto por", nome, nome,
            navio ? "naufrágio" : "morte"),
        [this, p] { iniciar(denunciar(p)); }, frase("Denunciar %s", nome), "Cancelar");
}

// Takes p by value: the coroutine goes on after the caller has returned, and needs p again once
// the answer is in.
Tarefa<void> PocasNoChao::denunciar(Valor p) {
    const Valor qual = dic({{"poca", p["id"]}});
    const Valor r = co_await jogo_.net->pedir("pvp:denunciar", qual);
    // After an error the id is not remembered, so the "!" stays and he can try again.
    if (r["erro"].eh_texto()) co_return;
    denunciadas_.insert(p["id"].inteiro());
    desenhar();
    jogo_.dizer(frase("Denúncia registrada contra %s (%s).%s", JS::ou(p["nome"], "?"),
                      JS::ou(r["denuncias"], 1.0),
                      JS::v(r["marcado"]) ? " Ele foi marcado para julgamento." : ""));
}
