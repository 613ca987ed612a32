// PlantasPublicas is what grows in the open world, on nobody's land. Whoever comes by may water and harvest it;
// only who planted it may take it away. Players' games hold the plants near their hero: they get what comes into
// reach, and every change of it. Each plant knows whose games those are: hundreds may farm side by side.
//
//   if (!publicas.guardar(canto, planta)) return recusa(NAO_GRAVOU);      // null: it is gone
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "comum/regras/fazendas/quina.h"
#include "motor/valores/vec2.h"
#include "servidor/rede/conexao.h"

class Servidor;

class PlantasPublicas {
  public:
    static constexpr const char* TERRA = "PUBLICO";  // in place of a farm's id

    explicit PlantasPublicas(Servidor& s) : s_(s) { ler(); }

    void ler();                                   // anew, from the database
    Valor achar(const std::string& canto) const;  // never write to it
    // Free ground for a square of that side: walkable and dry, in no town, on nobody's land, with no plant.
    bool terra_livre(Quina onde, int lado) const;
    bool ocupado(Quina onde, int lado) const { return !em(onde, lado).empty(); }
    std::vector<std::string> em(Quina onde, int lado) const;  // the corners of all that stand in that square

    bool guardar(const std::string& canto, const Valor& planta);

    void mostrar(const Conexao::Ref& cx);  // what has come into his reach, or left it
    void tick();                           // for everybody who has moved on
    void saiu(const Conexao::Ref& cx);
    void limpar();  // what is no crop any more

  private:
    struct Plantada {
        Valor planta;
        std::vector<Conexao::Ref> veem;  // whose games hold it
    };
    struct Vistas {
        std::unordered_set<const std::string*> cantos;  // the keys in `todas_` of what his game holds
        std::optional<Vec2> onde;                       // where he was told last; nothing: out of the world
    };
    using Quadra = std::pair<int, int>;

    static Vec2 meio(Quina c);
    static Quadra quadra_de(Quina c);
    void por(const std::string& canto, const Valor& planta);
    void tirar(const std::string& canto);
    void mudar(const std::string& canto, const Valor& planta);
    bool passa_a_ver(const Conexao::Ref& cx, const std::string& canto);  // false: he did before
    std::vector<std::string> perto(double x, double y, double px) const;

    Servidor& s_;
    std::unordered_map<std::string, Plantada> todas_;  // by corner, "column,row" of the world
    std::map<Quadra, std::unordered_set<std::string>> quadras_;
};
