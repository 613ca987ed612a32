// Janela is the frame of a window: a head with title and cross, and a body that scrolls when it is too long
// for the screen. It finds its size by itself, from what is in it, whenever that changes.
//
// It opens in the middle of the screen, each further one a little lower and to the right. Players drag it by
// any part of it that does nothing else. It may hang over the edge of the screen while it is dragged; the
// next change of its content brings it back.
//
// JanelasHud makes them (janelas.h); a builder fills `corpo`, and reaches its own frame through
// `janelas.aberta(id)` to change title or width.
#pragma once

#include <optional>
#include <string>

#include "motor/palco/controles/arranjos.h"

class Botao;
class Margem;
class Rolagem;
class Rotulo;

class Janela : public Controle {
  public:
    // Comum: as high as its content. Mapa: as much of the screen as it gets. Livro: no frame at all, only
    // what its builder draws, cross included. The others stand still while their content changes: a shop, its
    // workbench, its auctions.
    enum class Feitio : uint8_t { Comum, Mapa, Livro, Loja, Melhoria, Leilao };

    Janela(std::string titulo, std::string tecla, Feitio feitio, double largura);

    Sinal<> fechar;  // the cross was pressed
    Coluna* corpo;
    // Stays above the body however far that is scrolled: the tabs of a window with long lists.
    Coluna* topo;
    // Stays below the body however far that is scrolled: the purse at the left, the one thing to do at the
    // right; in two rows where one is too narrow. Without anything in it there is no foot.
    Fluxo* pe;
    int em_cascata = 0;  // so many stood open before it

    void limpar();
    void titulo_trocar(std::string titulo);
    void por_largura(double largura) { por_feitio(feitio_, largura); }
    void por_feitio(Feitio feitio, double largura);
    // The screen has another size.
    void ajustar() { mudou_de_medida(); }

    struct Medida {
        Vec2 tamanho;
        double cabeca;  // a head gives its share of the room when the body has to scroll
    };
    // On a screen of that size; `corpo` tells how high the body is at a width.
    static Medida medir(Feitio feitio, double largura, Vec2 tela, bool toque,
                        const std::function<double(double largura)>& corpo);

    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;

  protected:
    double medir_largura() const override { return medida().tamanho.x; }
    double medir_altura(double) const override { return medida().tamanho.y; }
    void arrumar_filhos() override;

  private:
    struct Aperto {
        Vec2 ponto;                // in the host's units
        std::optional<Vec2> pega;  // from the pointer to the frame's corner, once it moves
    };

    Medida medida() const;
    double altura_do_topo(double largura) const;
    double altura_do_pe(double largura) const;
    Vec2 tela() const;
    Vec2 no_pai(Vec2 ponto) const;
    bool em_lista() const;
    void arrastar(Vec2 ponto);
    void colocar_na_tela();

    std::string tecla_;
    Feitio feitio_;
    double largura_, cabeca_ = 0;
    Rotulo* titulo_;
    Botao* x_;
    Rolagem* rola_;
    Margem* margem_;  // around the body
    std::optional<Aperto> aperto_;
    Vec2 posta_com_;         // the size with which it was given its place
    bool arrastada_ = false;  // by the player: it stays there
};
