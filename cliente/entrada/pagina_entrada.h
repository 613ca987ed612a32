// PaginaEntrada is one page of the entry screens. A page builds itself in `montar`, and builds itself anew
// when the player chooses something on it or turns the phone. What it waits for ends with it, so no late
// answer can change the page that came after.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "cliente/entrada/estilo.h"
#include "cliente/entrada/tela_entrada.h"

class PaginaEntrada : public Controle {
  public:
    explicit PaginaEntrada(TelaEntrada& entrada) : entrada(entrada) {}

    // Writes into the page's line for errors, and takes the player to the field that is wrong.
    void erro(const std::string& msg, Campo* foco = nullptr);
    // While the server thinks nothing can be pressed or written.
    void ocupado(bool sim);
    bool ocupada() const { return ocupada_; }

    static bool baixa();  // a phone that lies: little height
    static bool em_pe();  // a phone that stands: little width
    // Any phone on its side, and windows as low: a stage fitted to it could not be read.
    static bool deitada();

    void ao_entrar() override;

  protected:
    TelaEntrada& entrada;

    virtual void montar() = 0;
    void refazer();

    // A framed panel in the middle that scrolls when the window is too low for it.
    Coluna& cartao(const std::string& titulo);
    // Room for such panels; `ao_lado` leaves the middle of a wide window to the painting.
    Coluna& coluna_central(double largura, bool ao_lado = false);
    // A drawing of this size, fitted to the window whenever that changes.
    Controle& estagio(Vec2 desenho);
    // The same for a phone that stands: as wide as drawn, as high as the window is.
    Controle& estagio_em_pe();
    // For a phone on its side: a column over the whole window, in points of the screen.
    Coluna& estagio_deitado();
    void escurecer(double forca);
    Rotulo& linha_de_erro(No& em);
    // Whose account it is and the way out of it, also back to the usual server; with `com_troca` also what else can be
    // done from the heroes.
    void rodape(No& em, bool com_troca, const char* antes = nullptr);

  private:
    void ajustar(Controle& c, std::function<void(Controle&, Vec2 janela)> como);
    void ajustar_tudo();

    struct Ajustavel {
        Ref<Controle> o_que;
        std::function<void(Controle&, Vec2)> como;
    };
    std::vector<Ajustavel> ajustaveis_;
    Ref<Rotulo> erro_;
    bool ocupada_ = false;
    std::array<bool, 3> forma_{};  // of the window, when the page was built
};
