#include "cliente/atores/texto_flutuante.h"

#include "cliente/base/fontes.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"
#include "motor/palco/visual.h"

namespace {

class Escrita : public Visual {
  public:
    Escrita(std::string_view texto, Letra letra) : texto_(texto), letra_(std::move(letra)) {}
    void desenhar(Pintor& p) override { escrever(p, texto_, Ret(), letra_); }
    std::string leitura() const override { return texto_; }

  private:
    std::string texto_;
    Letra letra_;
};

class Clarao : public Visual {
  public:
    void desenhar(Pintor& p) override { p.elipse({}, {27, 12}, Cor(1, 0.416, 0, 0.2)); }
};

}  // namespace

Visual& TextoFlutuante::mostrar(Visual& pai, Vec2 pos, std::string_view texto, Cor cor) {
    auto& t = pai.criar<Escrita>(texto, Fontes::letra_do_mundo(14, cor));
    t.ordem = 100;
    t.posicao = pos;
    transicao(t).ate(t.posicao, pos - Vec2(0, 26), 0.9).junto().ate(t.opacidade, 0, 0.9).chamar([&t] {
        t.liberar();
    });
    return t;
}

Visual& TextoFlutuante::critico(Visual& pai, Vec2 pos, std::string_view numero) {
    if (numero.ends_with('!')) numero.remove_suffix(1);
    auto& no = pai.criar<Visual>();
    no.ordem = 101;
    no.posicao = pos;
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
    for (Escrita* e : {&n, &legenda}) {
        transicao(*e).ate(e->posicao, e->posicao - Vec2(0, 30), 1.4, curva::seno_sai);
        transicao(*e).espera(0.95).ate(e->opacidade, 0, 0.5);
    }
    transicao(no).espera(1.45).chamar([&no] { no.liberar(); });
    return no;
}
