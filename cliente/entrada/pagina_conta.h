// PaginaConta is the title screen: log in, create an account, or play as a guest. PaginaConverter gives a
// guest an address and a password, so that the heroes can be played on any device.
#pragma once

#include <array>

#include "cliente/entrada/pagina_entrada.h"

class PaginaConta : public PaginaEntrada {
  public:
    enum class Aba : uint8_t { Entrar, Criar };
    explicit PaginaConta(TelaEntrada& entrada, Aba aba = Aba::Entrar, std::string aviso = "")
        : PaginaEntrada(entrada), aba_(aba), aviso_(std::move(aviso)) {}

    // 0 to 4: how hard it is to guess.
    static int forca_senha(std::string_view v);

  protected:
    void montar() override;

  private:
    void abas(No& em);
    void campos(Coluna& em);
    void medidor(No& em);
    void medir_senha();
    void enviar();
    Tarefa<void> pedir(std::string tipo, Valor dados, bool lembrar);

    Aba aba_;
    std::string aviso_;
    CampoComIcone *email_ = nullptr, *senha_ = nullptr, *repita_ = nullptr;
    std::array<std::string, 3> escritos_;  // what stands in them, while the phone is turned
    Marca* lembrar_ = nullptr;
    Ref<Controle> barras_;
    Ref<Rotulo> conselho_;
};

class PaginaConverter : public PaginaEntrada {
  public:
    using PaginaEntrada::PaginaEntrada;

  protected:
    void montar() override;

  private:
    void enviar();
    Tarefa<void> pedir(Valor dados);
    CampoComIcone *email_ = nullptr, *senha_ = nullptr, *repita_ = nullptr;
};
