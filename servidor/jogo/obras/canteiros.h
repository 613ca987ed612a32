// Canteiros is all ground on which somebody builds a farm. What players build stands in their own records, and
// this follows them, so that nobody's ground is taken while he is away; what a guild builds is a row of its own.
//
// A work of a guild is never changed in place: clone it, and `salvar` puts the clone in its place.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "motor/valores/valor.h"

class Banco;
class Personagens;

class Canteiros {
  public:
    Canteiros(Banco& banco, Personagens& pers) : banco_(banco), pers_(pers) { ler(); }

    struct Canteiro {
        int x = 0, y = 0, n = 0;  // tiles
        std::string obra, lote;
        double fase = 1;
        int64_t dono = 0;   // 0: a guild's
        double mexido = 0;  // when somebody last brought anything
    };
    void ler();  // anew, from the database
    std::vector<Canteiro> todos() const;
    // `obras` of that character are these now. Inside the change that made them so.
    void seguir(int64_t dono, const Valor& obras);

    Valor da_guilda(int64_t guilda) const;     // null when it builds nothing
    Valor achar(std::string_view obra) const;  // a guild's work
    bool salvar(const Valor& obra);
    bool apagar(int64_t guilda);

  private:
    bool trocar(int64_t guilda, const Valor& por, std::string_view sql, const std::vector<Valor>& valores);

    Banco& banco_;
    Personagens& pers_;
    std::unordered_map<int64_t, std::vector<Canteiro>> de_quem_;
    std::unordered_map<int64_t, Valor> das_guildas_;
    double desde_ = 0;  // this server looks after them: an earlier one did not write who had been there when
};
