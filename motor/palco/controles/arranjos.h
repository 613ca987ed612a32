// Arrangements place their children by themselves. They are controls too, so they nest.
//
//   Linha    side by side          linha.criar<Rotulo>("Nome").crescer();
//   Coluna   one below the other
//   Grade    columns of equal rows: Grade(7, 4) for the places of a bag
//   Fluxo    side by side, going on in the next row when the row is full; who grows fills his row
//   Margem   room around one child
//   Painel   a box (fundo.h) with room inside, for one child
//
// The number in the constructor is the gap between children, in points. A child that grows (`crescer`) takes
// the room that is left; several share it so that they end up as large as their shares say.
#pragma once

#include "motor/palco/controles/controle.h"
#include "motor/palco/controles/fundo.h"

class Linha : public Controle {
  public:
    explicit Linha(double vao = 0, Alinhar alinhar = Alinhar::Inicio);
    void por_vao(double vao);

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    std::vector<double> larguras(double total) const;
    double vao_;
    Alinhar alinhar_;  // of all children when nobody grows
};

class Coluna : public Controle {
  public:
    explicit Coluna(double vao = 0, Alinhar alinhar = Alinhar::Inicio);
    void por_vao(double vao);

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    double vao_;
    Alinhar alinhar_;
};

class Grade : public Controle {
  public:
    explicit Grade(int colunas, double vao = 0) : Grade(colunas, vao, vao) {}
    Grade(int colunas, double vao_lado, double vao_alto);
    // As many columns as fit, all equally wide and none narrower than this.
    void por_coluna_minima(double largura);

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    std::vector<double> larguras(double total) const;
    std::vector<Parte> linhas(const std::vector<double>& larguras) const;
    int colunas_;
    double coluna_minima_ = 0;
    Vec2 vao_;
};

class Fluxo : public Controle {
  public:
    explicit Fluxo(double vao = 0, Alinhar alinhar = Alinhar::Inicio) : Fluxo(vao, vao, alinhar) {}
    Fluxo(double vao_lado, double vao_alto, Alinhar alinhar = Alinhar::Inicio);

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    // Walks through the rows; `f` gets the children of one with their widths, where it lies, how high it is
    // and the room that is left.
    template <class F>
    double cada_fileira(double largura, F f) const;
    Vec2 vao_;
    Alinhar alinhar_;
};

class Painel : public Controle {
  public:
    explicit Painel(Fundo fundo);
    void por_fundo(Fundo fundo);
    const Fundo& fundo() const { return fundo_; }
    // A press on a panel ends there and does not fall into what lies behind; true hands it on to its parent,
    // for cards in a window that can be dragged.
    bool toques_passam = false;

    void desenhar(Pintor& p) override { fundo_.desenhar(p, area()); }
    void ao_ponteiro(Evento& e) override;

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    Fundo fundo_;
};

class Margem : public Controle {
  public:
    explicit Margem(const Quatro& margem);
    void por_margem(const Quatro& margem);

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;

  private:
    Quatro margem_;
};

// Empty room: fixed, or as much as is left (`crescer`).
class Espaco : public Controle {
  public:
    explicit Espaco(double altura = 0, double largura = 0) { por_minimo({largura, altura}); }
};
