// Rotulo is a text that stands somewhere; TextoRico one with bold words, colours and sizes (marcacao.h).
//
//   linha.criar<Rotulo>("Ataque", pequena);
//   auto& nota = coluna.criar<Rotulo>("Menos quadros por segundo: …");
//   nota.quebrar();                                     // at words, as wide as its place
//   auto& nome = linha.criar<Rotulo>(item.nome);
//   nome.cortar(), nome.crescer();                      // ends in "…" when the place is too narrow
//   coluna.criar<TextoRico>("Gasto [b][color=#5ee0ff]12[/color][/b]");
//
// Both let the pointer through.
#pragma once

#include "motor/palco/controles/controle.h"
#include "motor/palco/texto/marcacao.h"

// What both have in common: a text laid out within their width.
class Escrito : public Controle {
  public:
    const Letra& letra() const { return letra_; }
    void por_letra(Letra letra);
    void por_cor(Cor cor);

    void alinhar(Alinhar horizontal, Alinhar vertical = Alinhar::Centro);
    void quebrar(bool sim = true);
    void cortar(bool sim = true);
    void por_linhas(int maximo);  // what is beyond is left out
    void por_entrelinha(double pontos);

    // The text as it is broken into lines now.
    const BlocoDeTexto& bloco() const;

    void desenhar(Pintor& p) override;

  protected:
    explicit Escrito(Letra letra);
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    // The stretches that `dispor` lays out; they must live until the text changes.
    virtual std::span<const Trecho> trechos() const = 0;
    void mudou_o_texto();
    virtual void mudou_a_letra() { mudou_o_texto(); }

    Letra letra_;

  private:
    const BlocoDeTexto& dispor(double largura) const;

    mutable BlocoDeTexto bloco_;
    mutable float disposto_para_ = -1;
    mutable uint32_t fontes_ = 0;
    float entrelinha_ = 0;
    uint8_t linhas_ = 0;
    Alinhar horizontal_ = Alinhar::Inicio, vertical_ = Alinhar::Centro;
    bool quebra_ = false, corta_ = false;
};

class Rotulo : public Escrito {
  public:
    explicit Rotulo(std::string texto = "");
    Rotulo(std::string texto, Letra letra);
    void por_texto(std::string texto);
    const std::string& texto() const { return texto_; }
    std::string leitura() const override { return texto_; }

  protected:
    std::span<const Trecho> trechos() const override;

  private:
    std::string texto_;
    mutable Trecho trecho_;
};

// Wraps at words unless told otherwise.
class TextoRico : public Escrito {
  public:
    // Bold words are written in `negrito`; without one, in `fonte_negrita_padrao()`.
    explicit TextoRico(std::string_view marcado = "");
    TextoRico(std::string_view marcado, Letra letra, Fonte::Ref negrito = {});
    void por_texto(std::string_view marcado);
    const std::string& texto() const { return marcado_.texto; }  // without the marks
    std::string leitura() const override { return marcado_.texto; }

  protected:
    std::span<const Trecho> trechos() const override;
    void mudou_a_letra() override;

  private:
    TextoMarcado marcado_;
    Fonte::Ref negrito_;
    mutable std::vector<Trecho> trechos_;
    mutable uint32_t trechos_de_ = 0;
};
