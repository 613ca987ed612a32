// Controle is whatever takes room on a screen: a label, a button, a window, a health bar. It says how much
// room it needs, its parent gives it a place, and this happens by itself before the next frame is drawn.
//
// Screens are written from the outside to the inside:
//
//   auto& corpo = janela.criar<Coluna>(8);                       // 8 points between rows
//   auto& linha = corpo.criar<Linha>(12);
//   linha.criar<Rotulo>("Volume geral").crescer();               // takes the width that is left
//   linha.criar<Botao>("Testar", [this] { tocar(); });
//   corpo.liberar_filhos();                                      // and built anew: 1,000 controls in some ms
//
// One that draws itself needs a minimum and a hook:
//
//   class Medidor : public Controle {
//     public:
//       Medidor() { por_minimo({120, 10}); }
//       void desenhar(Pintor& p) override { p.ret({0, 0, tamanho().x * fracao, tamanho().y}, "#e5534b"); }
//       double fracao = 1;
//   };
//
// Inside rows, columns and the like (arranjos.h) the parent decides the place; `crescer` and `encaixar` tell
// it what to do with room that is left. Inside a plain Controle children lie free: `cobrir`, `prender` and
// `ancorar` tie them to its edges, `por_lugar` puts them at a fixed place. On the screen itself they do the
// same with the window.
//
// The pointer goes through a plain control, a layout, a label and a picture as if they were not there. A kind
// that overrides `ao_ponteiro` sets `ponteiro = Ponteiro::Passa` in its constructor; `escutar`, `ao_tocar`,
// `por_dica` and dragging do it by themselves.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"
#include "motor/palco/texto/letra.h"

enum class Encaixe : uint8_t { Preenche, Inicio, Centro, Fim };

class Controle : public Visual {
  public:
    // --- how much room it takes ---

    Vec2 tamanho() const { return tamanho_; }
    Ret area() const { return {{}, tamanho_}; }
    // Never less than this, however small its content.
    void por_minimo(Vec2 minimo);
    Vec2 minimo_pedido() const { return minimo_; }

    // Its share of the room that a row or column has left; 0 for none.
    void crescer(double horizontal = 1, double vertical = 0);
    // What it does with a place that is larger than it needs.
    void encaixar(Encaixe horizontal, Encaixe vertical);

    // Hidden controls take no room.
    void mostrar(bool sim);
    bool mostrado() const { return visivel; }

    // --- where it lies inside a plain Controle, or on the screen ---

    // Over the whole of its parent, less the margins.
    void cobrir(const Quatro& margens = {});
    // As large as it needs; the point of it at this share of its size lies at the same share of its parent.
    // {0.5, 0.5} is the middle, {1, 0} the upper right corner.
    void prender(Vec2 onde, Vec2 desvio = {});
    // Each edge at a share of its parent's size, moved by some points.
    void ancorar(const Quatro& fracoes, const Quatro& desvios);
    // At a fixed place. A width or height of 0 is as much as it needs.
    void por_lugar(const Ret& lugar);
    void por_tamanho(Vec2 tamanho);  // where it stands

    // --- measures, exact at any time ---

    double largura_minima() const;
    double altura_minima(double largura) const;  // when it is so wide
    Vec2 minimo() const;                         // at its least width
    // Places everything below it now, for who cannot wait for the next frame.
    void arrumar();

    // --- pointer ---

    // Shown when the pointer rests on it.
    void por_dica(std::string texto);
    const std::string& dica() const { return dica_; }
    // The pointer's shape over it; Comum takes that of its parent.
    Palco::Seta seta = Palco::Seta::Comum;
    // It handles fingers itself: dragging on it never scrolls the list around it.
    bool dedo_livre = false;

    // Hears every pointer event on it before the control itself does.
    void escutar(std::function<void(Evento&)> f);
    // A click or tap begins on it.
    void ao_tocar(std::function<void()> f);

    // Dragging: `carga` is asked when a drag begins and may refuse with null; `previa` goes with the pointer.
    void arrastavel(std::function<Valor()> carga, std::function<std::unique_ptr<Controle>()> previa = {});
    // What may be dropped on it. Nothing else is told apart: `aceita` looks at the load.
    void recebe(std::function<bool(const Valor&)> aceita, std::function<void(const Valor&)> solta);

    // --- for kinds of control ---

    // Kinds that override this call it first when others may listen (`escutar`).
    void ao_ponteiro(Evento& e) override;

    std::optional<Ret> moldura() const override { return area().crescido(SOBRA); }
    bool contem(Vec2 local) const override { return area().contem(local); }

  protected:
    // What its content needs. Both are kept until `mudou_de_medida`.
    virtual double medir_largura() const { return 0; }
    virtual double medir_altura(double) const { return 0; }
    // Gives its children their places; its own size is known.
    virtual void arrumar_filhos();
    // After its size has changed.
    virtual void ao_mudar_tamanho() {}

    // Its content has changed, so it may need another size.
    void mudou_de_medida();
    // Gives a child its place, in a box of this control.
    static void colocar(Controle& filho, const Ret& caixa);
    // Calls `f` for each child that takes room.
    template <class F>
    void cada_filho(F f) const {
        for (const auto& no : filhos())
            if (Controle* c = de(*no); c && c->visivel) f(*c);
    }
    double maior_largura() const;
    double maior_altura(double largura) const;
    static Vec2 cresce_de(const Controle& c) { return {c.cresce_x_, c.cresce_y_}; }
    // The height that a child needs in a place so wide.
    static double altura_em(const Controle& c, double largura) {
        const bool cheia = c.encaixe_x_ == Encaixe::Preenche;
        return c.altura_minima(cheia ? largura : std::min(largura, c.largura_minima()));
    }
    // One of several that share a length.
    struct Parte {
        double minimo = 0, cresce = 0;
    };
    static Controle* de(No& no) { return no.como_controle(); }
    Controle* pai_controle() const { return pai() ? de(*pai()) : nullptr; }

    void familia_mudou() override { mudou_de_medida(); }
    Controle* como_controle() override { return this; }

  private:
    friend class Assistente;
    using Visual::visivel;  // see `mostrar`

    static constexpr double SOBRA = 24;  // shadows and marks that stand out of the box are still drawn

    struct Ancora {
        Quatro fracoes, desvios;
        Vec2 ponto;
        bool presa = false;  // by `ponto`, at its least size
    };
    // What few controls have.
    struct Extras {
        std::vector<std::function<void(Evento&)>> ouvintes;
        std::function<Valor()> carga;
        std::function<std::unique_ptr<Controle>()> previa;
        std::function<bool(const Valor&)> aceita;
        std::function<void(const Valor&)> solta;
    };

    void assentar(const Ret& lugar);
    void assentar_solto(Vec2 do_pai);
    Extras& extras();

    Vec2 tamanho_, minimo_, fixo_;
    std::unique_ptr<Ancora> ancora_;
    std::unique_ptr<Extras> extras_;
    std::string dica_;
    float cresce_x_ = 0, cresce_y_ = 0;
    Encaixe encaixe_x_ = Encaixe::Preenche, encaixe_y_ = Encaixe::Preenche;
    bool sujo_ = true, na_fila_ = false;
    mutable double largura_minima_ = -1, altura_minima_ = -1, altura_para_ = -1;
};
