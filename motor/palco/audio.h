// Gravacao is a sound of the game package, Voz plays one at a time, Mesa is the mixer with its buses.
//
//   auto& voz = criar<Voz>("Efeitos");
//   voz.volume = linear_para_db(0.6);                 // decibels, as every volume here
//   voz.tom = 1.1;
//   voz.tocar(gravacao("assets/sons/passo_1.ogg"));
//   voz.terminou.ligar(vida(), [] { … });
//   transicao(voz).ate(voz.volume, -60, 2).chamar([&] { voz.parar(); });
//   mesa().por_volume("Musica", linear_para_db(0.5));
//
// Without a sound device everything runs silently: sounds last as long and end as they would.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "motor/palco/no.h"

struct Onda;

double linear_para_db(double volume);  // 0 to 1; never below -80 dB
double db_para_linear(double db);

class Gravacao {
  public:
    Gravacao() = default;
    explicit operator bool() const { return som_ != nullptr; }
    bool operator==(const Gravacao& o) const { return som_ == o.som_; }
    // Seconds; 0 while a long one is still being read.
    double duracao() const;

    struct Som;
    const std::shared_ptr<Som>& som() const { return som_; }
    explicit Gravacao(std::shared_ptr<Som> som) : som_(std::move(som)) {}

  private:
    std::shared_ptr<Som> som_;
};
// By path; empty when missing. Effects stay loaded. Music is read in the background when it is played, and
// goes when nobody plays it.
Gravacao gravacao(std::string_view caminho);
Gravacao nova_gravacao(const Onda& onda);

class Voz : public No {
  public:
    explicit Voz(std::string canal = "") : canal_(std::move(canal)) {}
    ~Voz() override;

    double volume = 0;  // decibels
    double tom = 1;     // 2 is an octave higher and half as long
    Sinal<> terminou;   // by itself, not by `parar`

    void tocar(const Gravacao& g, bool repetir = false);
    void parar();
    bool tocando() const { return tocando_; }
    const Gravacao& tocada() const { return gravacao_; }
    double posicao() const { return posicao_; }  // seconds into it

    void ao_quadro(double dt) override;

  private:
    void comecar();
    std::string canal_;
    Gravacao gravacao_;
    unsigned fonte_ = 0;
    double posicao_ = 0;
    bool tocando_ = false, comecou_ = false, repetir_ = false;
};

class Mesa {
  public:
    Mesa();
    ~Mesa();
    bool tem_aparelho() const;
    // The bus "" is the last one, through which all others go.
    void por_volume(std::string_view canal, double db);
    // What a voice on this bus is multiplied with.
    double ganho(std::string_view canal) const;

  private:
    struct Aparelho;
    std::unique_ptr<Aparelho> aparelho_;
};
Mesa& mesa();
