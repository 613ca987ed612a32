// Ringue is a meadow with two players: the server and the first one's game live in this process, the second one's in
// another (Canto). Both go by the first one's clock, frame by frame.
//
//   Ringue ringue(linha);
//   const double resta = ringue.lutar("mage", "druida", 35, 0);    // of the winner's life; less than 0: the second won
#pragma once

#include <string>

#include "testes/casa/visita_inteira.h"

// Between the two processes: one sentence there, one back.
class Linha {
  public:
    explicit Linha(int fd) : fd_(fd) {}
    void dizer(const std::string& frase) const;
    // Meanwhile what comes from the network is served, but no time goes by.
    std::string ouvir() const;

  private:
    int fd_;
};

class Ringue : public VisitaInteira {
  public:
    explicit Ringue(Linha linha);
    ~Ringue() override { TearDown(); }
    double lutar(const std::string& meu, const std::string& dele, double nivel, size_t jeito);

  private:
    void TestBody() override {}
    void pedir_ao_outro(const std::string& oque);
    void passar_juntos(double ms, double quadro_ms, bool lutando = false);
    void levantar_todos();

    Linha linha_;
    Conexao::Ref ele_;
};

// The other player's half, until the line ends.
class Canto : public Elenco {
  public:
    void jogar(Linha linha);

  private:
    void TestBody() override {}
};
