// Controls that show a value or let it be chosen.
//
//   linha.criar<Deslizador>(0, 1, 0.05, volume, [](double v) { … });      // from, to, step, now
//   linha.criar<Escolha>(std::vector<std::string>{"Perto", "Médio", "Longe"}, 1, [](int qual) { … });
//   barra.por_fracao(0.4);                                                // Progresso
#pragma once

#include "motor/palco/controles/botao.h"

class Deslizador : public Controle {
  public:
    Deslizador(double de, double ate, double passo, double valor, std::function<void(double)> ao_mudar = {});

    Sinal<double> mudou;   // by the player's hand
    Sinal<double> soltou;  // the hand let go: for what is too heavy, or too unsettling, while it moves
    double valor() const { return valor_; }
    void por_valor(double valor);  // tells nobody

    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;
    void ao_sair_ponteiro() override;

  private:
    void puxar(double x);
    double de_, ate_, passo_, valor_ = 0;
    double pegou_ = 0;  // where it was pressed
    // A finger may have come to scroll the list around it: it moves nothing before it goes sideways or lifts.
    bool puxando_ = false, em_duvida_ = false;
};

// A button that opens a list of which one is chosen.
class Escolha : public Botao {
  public:
    Escolha(std::vector<std::string> opcoes, int escolhida, std::function<void(int)> ao_escolher = {});

    Sinal<int> escolheu;  // by the player's hand
    int escolhida() const { return escolhida_; }
    void escolher(int qual);  // tells nobody
    void por_opcoes(std::vector<std::string> opcoes, int escolhida);

    void desenhar(Pintor& p) override;
    void ao_sair() override { fechar(); }

  protected:
    double medir_largura() const override;

  private:
    void abrir();
    void fechar();
    std::vector<std::string> opcoes_;
    int escolhida_ = -1;
    Ref<Controle> lista_;
};

class Progresso : public Controle {
  public:
    explicit Progresso(double fracao = 0, Cor cor = "#c9454f");
    void por_fracao(double fracao) { fracao_ = fracao; }
    double fracao() const { return fracao_; }
    void por_cor(Cor cor) { cor_ = cor; }
    // Over the bar, in its middle.
    void por_texto(std::string texto) { texto_ = std::move(texto); }
    std::string leitura() const override { return texto_; }
    void desenhar(Pintor& p) override;

  private:
    double fracao_;
    Cor cor_;
    std::string texto_;
};
