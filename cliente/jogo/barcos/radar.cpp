/*
 * Shows nearby ships as named dots on a round screen with a turning beam, above a caption that
 * counts them. mostrar_contatos replaces the whole list and the caption together, and the screen
 * draws from that list until the next call. The beam is decoration: it runs on the screen's own
 * clock and has no effect on which dots are visible.
 */
#include "cliente/jogo/barcos/radar.h"

#include "cliente/base/fontes.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"

using namespace kit;

class Radar::Tela : public Controle {
  public:
    Tela() { por_minimo({150, 150}); }
    std::vector<Contato> todos;

    void ao_quadro(double dt) override { idade_ += dt; }
    void desenhar(Pintor& p) override {
        const Vec2 m(75, 75);
        const double raio = 72;
        desenhar_redonda(p, m, raio + 3, METAL);
        p.disco(m, raio - 2, "#0f3a2a", "#08231a");
        for (const double r : {24.0, 48.0, 70.0}) p.anel(m, r, Cor("#3f9a6a").com_alfa(0.5), 1);
        p.linha(m - Vec2(70, 0), m + Vec2(70, 0), Cor("#3f9a6a").com_alfa(0.3));
        p.linha(m - Vec2(0, 70), m + Vec2(0, 70), Cor("#3f9a6a").com_alfa(0.3));
        // Two radians a second, a full turn in about 3.1 s. Fourteen slices of 0.06 trail behind
        // the edge, fading from 0.3 to 0.04.
        const double a = 2 * idade_;
        for (int i = 0; i < 14; ++i)
            p.fatia(m, 70, a - 0.06 * (i + 1), a - 0.06 * i, Cor("#6df2a8").com_alfa(0.3 - 0.02 * i));
        p.ret(Ret::ao_redor(m, {5, 5}), BRANCO);
        const Valor cores = dados().obter("game")["radarNaval"];
        for (const Contato& c : todos) {
            // Positions are parts of the radar's range, with the centre at 0: (0.5, 0) lands at
            // (108, 75), and a length of 1 stays just inside the outer ring.
            const Vec2 q = m + c.onde * 66;
            const Cor cor = c.amigo ? Cor::de(cores["aliado"].vista(), "#4aa3ff")
                                    : Cor::de(cores["inimigo"].vista(), "#ff4a4a");
            p.disco(q, 5.5, BORDA), p.disco(q, 4, cor);
            escrever(p, c.nome, Ret(q.x - 50, q.y - 19, 100, 14),
                     {.fonte = Fontes::texto(800),
                      .tamanho = 11,
                      .cor = misturar(cor, BRANCO, 0.5),
                      .contorno = BORDA,
                      .contorno_largura = 2.5});
        }
    }

  private:
    double idade_ = 0;
};

Radar::Radar() : Coluna(2), tela_(criar<Tela>()) {
    auto& l = criar<Painel>(plaqueta());
    l.encaixar(Encaixe::Centro, Encaixe::Inicio);
    legenda_ = &rot(l, "", 12, TEXTO, 700);
}

void Radar::mostrar_contatos(std::vector<Contato> todos) {
    tela_.todos = std::move(todos);
    legenda_->por_texto(tela_.todos.empty() ? "Radar · nenhum barco"
                                            : frase("Radar · %d %{barco|barcos}", tela_.todos.size()));
}
