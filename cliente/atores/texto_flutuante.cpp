/*
 * Puts short rising texts into a parent node, finds each one a free place and lets it remove
 * itself when its motion ends. mostrar and critico both go through novo, which asks lugar_livre
 * for the place, and then start several transitions that run side by side. The node they return is
 * therefore gone after about one second, or one and a half for a critical blow, and must not be
 * kept longer.
 */
#include "cliente/atores/texto_flutuante.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"
#include "motor/palco/visual.h"

namespace {

constexpr double SOBE_PX = 26, SOBE_S = 0.9, ESTOURA_S = 0.12;
constexpr double FOLGA = 0.85;  // letters do not fill their lines
constexpr double ESTREITO = 70, MENOR = 24, AO_LADO = 1.1;
constexpr Vec2 CRITICO{70, 48};

class Escrita : public Visual {
  public:
    Escrita(std::string_view texto, Letra letra) : texto_(texto), letra_(std::move(letra)) {}
    void desenhar(Pintor& p) override { escrever(p, texto_, Ret(), letra_); }
    std::string leitura() const override { return texto_; }

  private:
    // Its own copy, because the text is drawn for many frames after the caller's view may have
    // ended.
    std::string texto_;
    Letra letra_;
};

class Clarao : public Visual {
  public:
    void desenhar(Pintor& p) override { p.elipse({}, {27, 12}, Cor(1, 0.416, 0, 0.2)); }
};

// What rises, and the room that it takes.
class Flutuante : public Visual {
  public:
    Vec2 tamanho;
};

// Blows fall faster than their numbers rise: the next one stands beside the last, or above it, and none over a name.
Vec2 lugar_livre(const Visual& pai, Vec2 pos, Vec2 tamanho) {
    constexpr int ANDARES = 5;
    const auto livre = [&](Vec2 onde) {
        if (Letreiro::ocupa(pai, Ret::ao_redor(onde, tamanho * FOLGA))) return false;
        return std::ranges::none_of(pai.filhos(), [&](const auto& filho) {
            const auto* f = dynamic_cast<const Flutuante*>(filho.get());
            if (!f) return false;
            // Positions are those of this moment, so a number that has risen far enough makes room
            // again.
            const Vec2 longe = f->posicao - onde, juntos = (f->tamanho + tamanho) / 2 * FOLGA;
            return std::abs(longe.x) < juntos.x && std::abs(longe.y) < juntos.y;
        });
    };
    // Each floor tries the middle, then right and left, a third of a height further up. A text of
    // 30 by 16 tries 0, 0, then 33 and -33 at about -5, then 0, -16. Wide texts only stack. When
    // all floors are full they share the first place.
    for (int andar = 0; andar < ANDARES; ++andar)
        for (const double lado : {0.0, 1.0, -1.0}) {
            if (lado != 0 && tamanho.x > ESTREITO) continue;
            const Vec2 onde = pos + Vec2(lado * AO_LADO * tamanho.x, -tamanho.y * (andar + std::abs(lado) / 3));
            if (livre(onde)) return onde;
        }
    return pos;
}

Flutuante& novo(Visual& pai, Vec2 pos, Vec2 tamanho) {
    // The place is sought before the node is made, or the new node would be among the children and
    // could stand in its own way.
    const Vec2 onde = lugar_livre(pai, pos, tamanho);
    auto& f = pai.criar<Flutuante>();
    f.posicao = onde, f.tamanho = tamanho;
    f.ordem = 100;
    return f;
}

}  // namespace

Visual& TextoFlutuante::mostrar(Visual& pai, Vec2 pos, std::string_view texto, Cor cor) {
    const Letra letra = Fontes::letra_do_mundo(14, cor);
    auto& no = novo(pai, pos, {std::max(MENOR, letra.largura(texto)), letra.altura()});
    no.criar<Escrita>(texto, letra);
    no.escala = {1.4, 1.4};
    transicao(no).ate(no.escala, {1, 1}, ESTOURA_S, curva::quadrado_sai);
    // Rise and fade end together: 0.9 seconds up, against 0.3 of waiting and 0.6 of fading. Keep
    // them in step, since the end of the rise frees the node.
    transicao(no).ate(no.posicao, no.posicao - Vec2(0, SOBE_PX), SOBE_S).chamar([&no] { no.liberar(); });
    transicao(no).espera(SOBE_S / 3).ate(no.opacidade, 0, SOBE_S * 2 / 3);
    return no;
}

Visual& TextoFlutuante::critico(Visual& pai, Vec2 pos, std::string_view numero) {
    // Just one mark is taken off: 184! becomes 184.
    if (numero.ends_with('!')) numero.remove_suffix(1);
    auto& no = novo(pai, pos, CRITICO);
    no.ordem = 101;
    auto& clarao = no.criar<Clarao>();
    Letra grande = Fontes::letra_do_mundo(26, "#ffde3b", "#8a1200", 5, true);
    grande.sombra = Cor(1, 0.478, 0, 0.6);
    grande.sombra_desvio = {};
    grande.sombra_desfoque = 10;
    auto& n = no.criar<Escrita>(numero, grande);
    auto& legenda = no.criar<Escrita>("CRÍTICO", Fontes::letra_do_mundo(10, "#ffe7a0", "#5a1000", 3, true));
    legenda.posicao = {0, -19};

    no.escala = {0.4, 0.4};
    transicao(no).ate(no.escala, {1.25, 1.25}, 0.12, curva::volta_sai).ate(no.escala, {1, 1}, 0.11);
    transicao(clarao).espera(0.15).ate(clarao.opacidade, 0, 0.45);
    // Waiting 0.95 and fading 0.5 makes 1.45 seconds, exactly when the node is freed below; a
    // longer fade would be cut off.
    for (Escrita* e : {&n, &legenda}) transicao(*e).espera(0.95).ate(e->opacidade, 0, 0.5);
    transicao(no).ate(no.posicao, no.posicao - Vec2(0, 30), 1.4, curva::seno_sai);
    transicao(no).espera(1.45).chamar([&no] { no.liberar(); });
    return no;
}
