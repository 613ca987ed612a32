// PaginaCriacao makes a new hero: a class, a look at the paths that it can take later and at their skills,
// and a name. A hero that was made goes into the world at once.
#pragma once

#include "cliente/entrada/pagina_entrada.h"

class PaginaCriacao : public PaginaEntrada {
  public:
    // `primeiro`: the chosen side has no hero yet; `na_conta`: how many the account has in all.
    PaginaCriacao(TelaEntrada& entrada, bool primeiro, int na_conta)
        : PaginaEntrada(entrada), primeiro_(primeiro), na_conta_(na_conta) {}

    // The classes on offer, those of a family side by side.
    static std::vector<Valor> classes();

  protected:
    void montar() override;

  private:
    void montar_largo();
    void montar_em_pe();
    void montar_deitado();
    void heroi(No& em, Vec2 pes, double k);
    void titulo(No& em, double tam);
    void fileira_de_classes(No& em, bool em_quadros);
    void quem_e(No& em, double tam);
    void caminhos(Coluna& em);
    std::vector<std::pair<double, Valor>> por_nivel(const Valor& caminho) const;
    void habilidades(Coluna& em, bool curtas);
    void nome(No& em);
    void botao_de_volta(No& em);

    void escolher(const Valor& classe);
    void criar_heroi();
    Tarefa<void> pedir(std::string nome);

    bool primeiro_;
    int na_conta_;
    Valor classe_;
    std::vector<Valor> caminhos_;
    Campo* nome_ = nullptr;
};
