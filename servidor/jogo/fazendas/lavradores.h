// Lavradores knows who has plants and animals on which farm. They lie in the record of whoever sowed and
// released them (`fazendaSrv`), and are found here whether he is in the world or not:
//
//   if (const auto p = lavradores.planta("faz1", "faz1|4,6")) …      // p->dono, p->planta
//
// What it gives is the stored record itself: clone it to change it, and store the change through Plantas.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>

#include "motor/valores/valor.h"

class Personagens;

class Lavradores {
  public:
    explicit Lavradores(Personagens& pers) : pers_(pers) { ler(); }

    void ler();  // anew, from the database
    // So his record reads now. Of one farm, when that is all that changed.
    void anotar(int64_t quem, const Valor& srv);
    void anotar(int64_t quem, const Valor& srv, const std::string& fazenda);

    void esquecer(int64_t quem) { srv_.erase(quem); }  // he is no more

    struct Planta {
        int64_t dono = 0;
        Valor planta;
    };
    std::optional<Planta> planta(const std::string& fazenda, std::string_view chave) const;
    struct Animal {
        int64_t dono = 0;
        Valor animal;
    };
    std::optional<Animal> animal(const std::string& fazenda, std::string_view id) const;

    const std::set<int64_t>& de(const std::string& fazenda) const;  // who may have something there
    const Valor& srv(int64_t quem) const;                           // null for who never had anything

    static std::string fazenda_de(std::string_view chave) {
        return std::string(chave.substr(0, chave.find('|')));
    }

  private:
    Personagens& pers_;
    std::unordered_map<int64_t, Valor> srv_;
    std::unordered_map<std::string, std::set<int64_t>> por_fazenda_;
};
