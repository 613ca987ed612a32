// Rolagem shows a part of something larger and moves it: by the wheel, by its bar, by a finger that drags and
// flings. Lists, the bodies of windows, the log of the chat.
//
//   auto& lista = janela.criar<Rolagem>();
//   lista.por_minimo({0, 200});
//   auto& linhas = lista.criar<Coluna>(4);         // one child: what is shown
//
// By itself it needs no height at all; give it a minimum, let it grow, or let it follow its content up to a
// height (`ate`).
#pragma once

#include "motor/palco/controles/controle.h"

class Rolagem : public Controle {
  public:
    enum class Sentido : uint8_t { Vertical, Horizontal, Ambos };
    explicit Rolagem(Sentido sentido = Sentido::Vertical);

    // As high as its content, but never higher than this.
    void ate(double altura);
    // Stays at the end while the content grows, as long as nobody has scrolled up.
    void seguir_fim(bool sim);
    void mostrar_barras(bool sim) { barras_ = sim; }
    // The bar lies over the content's edge, which leaves room for it: what is shown keeps its width whether
    // it scrolls or not.
    void barras_por_cima(bool sim);
    // For all lists at once: under a finger they scroll without bars.
    static void barras_em_toda_parte(bool sim);
    static bool barras_visiveis();

    Vec2 lugar() const { return lugar_; }  // how far the content is scrolled
    Vec2 maximo() const;
    void rolar_para(Vec2 lugar);
    // The same once its content lies there: for a list that has just been built.
    void comecar_em(Vec2 lugar);
    void rolar(Vec2 quanto) { rolar_para(lugar_ + quanto); }
    // Whether there is more than it shows.
    bool pode_rolar() const { return maximo().x > 1 || maximo().y > 1; }

    std::optional<Ret> recorte() const override { return area(); }
    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;
    void ao_quadro(double dt) override;

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    void mover_conteudo();
    double largura_da_barra() const;  // what it takes from the content
    bool rola_x() const { return sentido_ != Sentido::Vertical; }
    bool rola_y() const { return sentido_ != Sentido::Horizontal; }

    Sentido sentido_;
    Vec2 lugar_, destino_, conteudo_, vista_;
    std::optional<Vec2> comeco_;
    double ate_ = 0;
    int puxando_ = 0;   // the upright bar, or the one that lies
    double pegou_ = 0;  // where on its handle
    bool barras_ = true, por_cima_ = false, seguir_ = false;
};
