// Mosaico is a still drawing of very many pictures that lies ready on the GPU: the ground of the world, its
// roads and bridges. It costs a draw call or two, however large it is.
//
//   Telhas telhas;                                       // once for the whole world
//   telhas.por(120 + i, folha.regiao({32 * i, 0, 32, 32}));
//   auto& chao = pedaco.criar<Mosaico>();
//   chao.ordem = -100;
//   chao.por_telhas(telhas, ids, 32);                    // row by row, 32 in a row
//   chao.por(textura_da_ponte, Ret(64, 64, 128, 96));
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "motor/palco/material.h"
#include "motor/palco/textura.h"
#include "motor/palco/visual.h"

struct Malha;

// Pictures of tiles by number, all of the same size.
class Telhas {
  public:
    explicit Telhas(double lado = 32) : lado_(lado) {}
    void por(int numero, const Textura& t, const Material& material = {});
    bool tem(int numero) const {
        return numero > 0 && numero < static_cast<int>(telhas_.size()) &&
               telhas_[static_cast<size_t>(numero)].textura;
    }
    double lado() const { return lado_; }

  private:
    friend class Mosaico;
    struct Telha {
        Textura textura;
        Material material;
        float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
        int grupo = -1;  // tiles that may lie in one draw call
    };
    double lado_;
    std::vector<Telha> telhas_;
    std::vector<std::pair<const void*, Material>> grupos_;
};

class Mosaico : public Visual {
  public:
    Mosaico();
    ~Mosaico() override;

    // Numbers below 1 and without a picture leave their place empty.
    void por_telhas(const Telhas& telhas, std::span<const int32_t> numeros, int colunas, Vec2 canto = {});
    void por(const Textura& t, const Ret& onde, const Material& material = {});
    void por(const Ret& onde, Cor cor);  // a plain rectangle
    void reservar(size_t quantos);       // room for so many of them, under all that comes later
    void esvaziar();
    void preparar();  // sends it to the GPU now, not when it is first seen
    bool vazio() const { return partes_.empty(); }

    void desenhar(Pintor& p) override;
    std::optional<Ret> moldura() const override { return limites_; }

  private:
    struct Parte;
    Parte& parte(const Textura& t, const Material& material);
    void limitar(const Ret& r) { limites_ = limites_.vazio() ? r : limites_.uniao(r); }
    std::vector<std::unique_ptr<Parte>> partes_;
    Ret limites_;
};
