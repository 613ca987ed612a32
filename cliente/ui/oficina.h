// What counters are built from at which something is made, changed or risked.
//
//   auto& v = linha.criar<Vitrine>(it, 144);               // the piece that all of it is about
//   v.chance = RegrasItens::mel_chance(7);                 // a ring around it: how far luck reaches
//   v.tocar(Vitrine::Momento::Feito);                      // once: rays and sparks
//
//   ingrediente(grade, "ITM_BARRA_N20_v01", 24, 12);       // has, needs
//   regua(corpo, niveis, 26, [=](double n) { … });
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/ui/kit.h"

namespace kit {

// One thing on show, in its own light. A workshop has one, and the eye finds it first.
class Vitrine : public Controle {
  public:
    enum class Momento : uint8_t { Nenhum, Fazendo, Feito, Falhou };
    static constexpr double FOLEGO_S = 0.7;  // the breath that work takes: a ring runs full meanwhile
    explicit Vitrine(const Valor& it, double lado = 144);
    Vitrine(Textura figura, Cor luz, double lado = 144);

    std::optional<double> chance;  // a ring around it, filled so far
    std::string placa;             // on its lower edge: "+6"
    Cor luz = METAL;               // of its rarity

    // Plays once from now on; `ha` seconds of it are over already, for a window that was built anew.
    void tocar(Momento m, double ha = 0) { momento_ = m, t_ = ha; }

    void desenhar(Pintor& p) override;
    void ao_quadro(double dt) override { t_ += dt; }

  private:
    void raios(Pintor& p, Vec2 meio, double raio) const;
    void faiscas(Pintor& p, Vec2 meio, double raio) const;
    void rachas(Pintor& p, Vec2 meio, double raio) const;

    Textura figura_;
    Momento momento_ = Momento::Nenhum;
    double t_ = 0;
};

// One thing that goes into it: green when there is enough. Gives the place where it is seen.
SlotItem& ingrediente(No& em, std::string_view id, double tem, double quer, std::string nome = {});

// Levels to choose from, side by side. What `pode` refuses is faint.
Grade& regua(No& em, const std::vector<double>& niveis, double atual, std::function<void(double)> ao_escolher,
             const std::function<bool(double)>& pode = {});

// What has just happened: gold for good luck, red for loss, and plain.
enum class Desfecho : uint8_t { Neutro, Bom, Mau };
Controle& desfecho(No& em, const Rico& texto, Desfecho como);

}  // namespace kit
