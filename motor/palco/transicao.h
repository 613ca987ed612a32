// Transicao moves numbers, points and colours over time: fades, pops, things that rise.
//
//   transicao(*this)
//       .ate(escala, {1.25, 1.25}, 0.12, curva::volta_sai)   // one after the other …
//       .ate(escala, {1, 1}, 0.11)
//       .espera(0.95)
//       .ate(opacidade, 0, 0.5)
//       .junto().ate(posicao, posicao - Vec2(0, 30), 0.5)    // … `junto`: together with the one before
//       .chamar([this] { liberar(); });
//
// It ends with the node it is given. The fields must live as long as that node: its own, or its children's.
#pragma once

#include <functional>
#include <memory>
#include <type_traits>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"

// From 0 to 1 with a gait: `_entra` begins slowly, `_sai` ends slowly, without ending both.
using Curva = double (*)(double);
namespace curva {
double linear(double t);
double seno_entra(double t);
double seno_sai(double t);
double seno(double t);
double quadrado_entra(double t);
double quadrado_sai(double t);
double quadrado(double t);
double cubo_entra(double t);
double cubo_sai(double t);
double cubo(double t);
double volta_entra(double t);  // swings back first
double volta_sai(double t);    // shoots beyond the end and comes back
double volta(double t);
}  // namespace curva

class Transicao {
  public:
    explicit Transicao(No& dono);

    template <class T>
    Transicao& ate(T& campo, const std::type_identity_t<T>& destino, double segundos,
                   Curva c = curva::linear) {
        auto de = std::make_shared<T>();
        return passo(
            segundos, c, [&campo, de] { *de = campo; },
            [&campo, de, destino](double t) {
                campo = t == 1 ? destino : static_cast<T>(misturar(*de, destino, t));
            });
    }
    // For what is no field: `f` gets 0 to 1.
    Transicao& conduzir(double segundos, Curva c, std::function<void(double)> f) {
        return passo(segundos, c, {}, std::move(f));
    }
    Transicao& espera(double segundos) { return passo(segundos, curva::linear, {}, {}); }
    Transicao& chamar(std::function<void()> f) { return passo(0, curva::linear, std::move(f), {}); }
    // The next step begins with the one before it.
    Transicao& junto();
    // All steps so far, so many times; 0 without end.
    Transicao& repetir(int vezes = 0);

    void parar();  // leaves everything where it is
    bool ativa() const;

  private:
    struct Roteiro;
    Transicao& passo(double segundos, Curva c, std::function<void()> comecar,
                     std::function<void(double)> andar);
    static Tarefa<void> correr(std::shared_ptr<Roteiro> r);
    std::shared_ptr<Roteiro> roteiro_;
};

inline Transicao transicao(No& dono) { return Transicao(dono); }
