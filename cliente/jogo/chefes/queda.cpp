/*
 * Turns the record of a boss's reward into what is seen and read when it falls. juntos first
 * merges equal piles, for the rising lines and for the list of names alike, so that both tell the
 * same. mostrar_queda sets a light where the boss lay and sends up a line for gold and XP and one
 * for each known item, every one later and higher than the last. Light and lines free themselves
 * at the end of their transitions, so the reference handed back is good for no longer than that.
 */
#include "cliente/jogo/chefes/queda.h"

#include <algorithm>
#include <utility>

#include "cliente/base/fontes.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/kit.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double ENTRE_S = 0.38, SOBE_S = 0.35, FICA_S = 4.2, SOME_S = 0.8;
constexpr double FICA_POUCO_S = 1.5;
constexpr double LINHA = 25, ACIMA = 10, BARRA_PX = 40, PAINEIS = 0.38;
constexpr Cor OURO = "#ffe9a8", COISA = "#ffd24a";

class Subindo : public Visual {
  public:
    // `acima`: how many stand above it.
    Subindo(const Camera& camera, size_t acima, std::string texto, Textura icone, Cor cor)
        : camera_(camera),
          acima_(static_cast<double>(acima)),
          texto_(std::move(texto)),
          icone_(std::move(icone)),
          letra_(Fontes::letra_do_mundo(13, cor)) {
        firme = true;
        ordem = 60;
    }
    void desenhar(Pintor& p) override {
        // An icon makes the box 26 px wider: it lies from 6 to 28, and the text begins at 34
        // instead of 8.
        const double w = medir(texto_, letra_).x, antes = icone_ ? 26 : 0;
        const Vec2 caixa(w + antes + 16, 22);
        // What is painted is relative to posicao, so na_tela gives back an offset and not a place
        // in the world.
        const Ret fora = Ret::ao_redor(na_tela(caixa.x), caixa);
        p.caixa(fora, {.fundo = Cor("#14121d").com_alfa(0.82), .raio = 6});
        if (icone_) p.imagem(icone_, Ret(fora.x + 6, fora.y, 22, 22));
        escrever(p, texto_, Ret(fora.x + 8 + antes, fora.y, w + 4, 22), letra_);
    }
    std::string leitura() const override { return texto_; }

  private:
    // So far aside that all of it can be read, wherever the boss fell: under what lies along the screen's upper edge,
    // which is much on a phone that stands.
    Vec2 na_tela(double larga) const {
        const Ret v = camera_.visivel();
        // folga is how far the line's middle may stray from that of the view: 50 px for a line of
        // 300 in a view of 400, and none for a line wider than the view, which is then centred.
        // teto leaves 25 px for each line above, so lines pushed down from the upper edge do not
        // fall onto one another.
        const double folga = std::max(0.0, (v.w - larga) / 2), meio = v.meio().x,
                     teto = v.y + (v.h > v.w ? PAINEIS * v.h : BARRA_PX / camera_.zoom) + LINHA * acima_;
        return Vec2(std::clamp(posicao.x, meio - folga, meio + folga), std::max(posicao.y, teto)) - posicao;
    }

    // Held by reference and read at each drawing, so the camera has to outlive the line.
    const Camera& camera_;
    double acima_;
    std::string texto_;
    Textura icone_;
    Letra letra_;
};

// Light out of what has fallen.
class Clarao : public Visual {
  public:
    Clarao() { aditivo = true, ordem = -38; }
    void ao_quadro(double dt) override { idade_ += dt; }
    void desenhar(Pintor& p) override {
        constexpr int RAIOS = 12;
        for (int i = 0; i < RAIOS; ++i) {
            // Long, broad rays take turns with short, narrow ones, and the whole wheel turns by a
            // quarter radian a second.
            const double a = idade_ * 0.25 + 2 * PI * i / RAIOS, largo = i % 2 ? 0.07 : 0.12;
            const Vec2 ate = Vec2::do_angulo(a, i % 2 ? 120 : 170);
            p.triangulos({{}, ate.girado(-largo), ate.girado(largo)},
                         {LUZ.com_alfa(0.42), LUZ.com_alfa(0), LUZ.com_alfa(0)});
        }
        p.disco({}, 80, LUZ.com_alfa(0.4), LUZ.com_alfa(0));
    }

  private:
    static constexpr Cor LUZ = "#fff1cf";
    double idade_ = 0;
};

void sumir_depois(Visual& v, double fica) {
    // Freeing comes as the last step, because the fade before it still writes to v.
    transicao(v).espera(fica).ate(v.opacidade, 0, SOME_S).chamar([&v] { v.liberar(); });
}

// All that rises goes at once: then the title has the middle of the screen.
Ref<Visual> subir(Jogo& jogo, Vec2 de, Vec2 ate, size_t acima, double atraso, std::string texto,
                  Textura icone, Cor cor) {
    auto& l =
        jogo.cena().nomes->criar<Subindo>(*jogo.camera, acima, std::move(texto), std::move(icone), cor);
    l.posicao = de, l.opacidade = 0;
    // A line that starts later stays for less time, so they begin to fade together: with a delay
    // of 1.01 s it stays 3.19 s. From the eighth item on, whose delay is 2.91 s, the least stay of
    // 1.5 s counts instead, and those go later.
    transicao(l)
        .espera(atraso)
        .ate(l.opacidade, 1, 0.15)
        .junto()
        .ate(l.posicao, ate, SOBE_S, curva::volta_sai)
        .espera(std::max(FICA_POUCO_S, FICA_S - atraso))
        .ate(l.opacidade, 0, SOME_S)
        .chamar([&l] { l.liberar(); });
    return l;
}

// Two piles of one thing are told as one.
Valor juntos(const Valor& itens) {
    const Valor r = lista();
    for (const Valor& it : itens.elementos()) {
        const auto todos = r.elementos();
        // Things with a meta of their own are not merged, since they may differ in more than their
        // number. Nor are a pile in the bag and one put aside, because the text tells them apart.
        const auto igual = std::ranges::find_if(todos, [&](const Valor& outro) {
            return it["meta"].nulo() && outro["meta"].nulo() && outro["id"] == it["id"] &&
                   outro["guardado"] == it["guardado"];
        });
        // The sum goes into a clone, not into the reward's own record. A missing q counts as 1, so
        // piles of 2 and of none given become 3.
        if (igual == todos.end())
            r.juntar(it.clonar());
        else
            igual->por("q", (*igual)["q"].real(1) + it["q"].real(1));
    }
    return r;
}

std::string nome_de(const Valor& it) {
    const std::string rara = it["meta"]["rarity"].texto();
    const double q = it["q"].real(1);
    return (q > 1 ? frase("%s× ", q) : "") + RegrasItens::nome(it["id"].texto()) +
           (rara.empty() ? "" : " (" + rara + ")");
}

}  // namespace

std::vector<std::string> nomes_do_saque(const Valor& premio) {
    std::vector<std::string> r;
    const Valor itens = juntos(premio["itens"]);
    for (const Valor& it : itens.elementos())
        if (!RegrasItens::def(it["id"].vista()).nulo())
            r.push_back(nome_de(it) +
                        (JS::v(it["guardado"]) ? " — guardado até abrir espaço no inventário" : ""));
    return r;
}

Ref<Visual> mostrar_queda(Jogo& jogo, Vec2 onde, double altura, const Valor& premio) {
    // Without loot there is neither light nor line, and the caller gets an empty reference.
    if (JS::v(premio["semSaque"])) return {};
    auto& luz = jogo.mundo->criar<Clarao>();
    luz.posicao = onde - Vec2(0, 12);
    sumir_depois(luz, FICA_S);
    const Valor itens = juntos(premio["itens"]);
    const Vec2 alto(onde.x, onde.y - altura - ACIMA);
    // Counts down as the lines are made: with three known items the gold line has 3 above it, and
    // the items have 2, 1 and 0.
    size_t acima = itens.tamanho();
    Ref<Visual> ultimo;
    if (JS::v(premio["bronze"]) || JS::v(premio["xp"]))
        ultimo = subir(jogo, onde, alto, acima, 0,
                       frase("+%s ouro · +%s XP", fmt(premio["bronze"].real()), fmt(premio["xp"].real())), {},
                       OURO);
    // The place above the gold line, which stays free when there is none. The first item rises 25
    // px higher after 0.25 s, the second 50 px higher after 0.63 s.
    double n = 1;
    for (const Valor& it : itens.elementos()) {
        const std::string id = it["id"].texto(), rara = it["meta"]["rarity"].texto();
        // An item without a definition is passed over before n grows, so it leaves no hole between
        // the lines.
        if (RegrasItens::def(id).nulo()) continue;
        ultimo = subir(jogo, onde, alto - Vec2(0, LINHA * n), --acima, 0.25 + ENTRE_S * (n - 1),
                       "+ " + nome_de(it) + (JS::v(it["guardado"]) ? " — guardado" : ""), kit::tex_item(id),
                       rara.empty() ? COISA : kit::RAR_NOME(rara));
        ++n;
    }
    return ultimo;
}
