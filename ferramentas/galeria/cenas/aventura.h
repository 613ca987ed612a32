// Aventura is what the robot can do in the world beside pressing and typing: it walks somewhere, hunts, goes
// where the quest's arrow points and talks to people. It presses keys and clicks on what it sees, as a person
// does; it only reads the map and the monsters better.
//
//   ir 380 1537            # to that tile
//   ir Juvina              # to somebody in sight
//   navegar 482 1604       # steers his ship there, straight over the sea
//   lugar "Canhão 2"       # takes that place in the window "Lugares do navio", as soon as it is free
//   cacar Rato 3           # until three have fallen; "*" is whatever comes, "bicho" any wild animal, "elite"
//   enfrentar Rato         # begins to fight the next one; what comes after that happens meanwhile
//   nivel 2                # hunts until that level
//   saquear                # until somebody who fell leaves a thing, and it is in the bag
//   apanhar 0.6            # lets them strike until that share of his life is left; at 0 he falls and wakes
//   beber                  # a potion that heals him
//   bonecos Rato 5         # so many of them stand around him and only he sees them: to try skills on
//   skill bkSalto          # of that profile or id: on a monster near him, as soon as it is ready
//   seguir 60              # where the arrow points, for so many seconds at most
//   cercar 3               # until so many monsters fight him
//   vigiar Lia             # beside that player, until he casts a skill: a film of it may begin
//   ajudar Lia 60          # so many seconds beside that player, against whoever fights there
//   onde                   # prints time, place, life, level and money, and which monsters are near
//   hora 21                # what he sees from now on is that hour's light and weather
//   paisagem               # nothing but the world, from farther off
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "motor/palco/robo.h"
#include "motor/tempo/vida.h"

class Jogo;

class Aventura {
  public:
    explicit Aventura(Robo& robo);

    static Roteiro::Verbos verbos();
    Jogo& jogo() const { return jogo_; }

    // To within `perto` tiles. Who is attacked on the way strikes back first. False: `chega` said so.
    bool ir(Vec2 tile, double perto = 1, const std::function<bool()>& chega = {});
    void ir(const std::string& pessoa);
    void navegar(Vec2 tile);
    void lugar(const std::string& qual);
    void cacar(const std::string& nome, int quantos);
    void cacar_ate(const std::string& nome, const std::function<bool()>& chega);
    void enfrentar(const std::string& nome);
    void nivel(int ate);
    void saquear();
    // To the next wild land of this region, or until such a one is in sight.
    void passear(const std::string& procura = "*");
    void apanhar(double resta);
    void beber();
    void skill(const std::string& qual);
    void bonecos(const std::string& nome, int quantos);
    void derrubar(const Alvo& m);
    void defender();   // whoever attacks him falls first
    void descansar();  // until he has most of his life again, or somebody comes for him
    void seguir(double segundos);
    void cercar(int quantos);
    void vigiar(const std::string& nome);
    void ajudar(const std::string& nome, double segundos);
    void onde() const;
    void hora(double qual);
    void paisagem();
    Alvo mais_perto(const std::string& nome, double tiles, bool que_morda = false) const;

  private:
    Vec2 aqui() const;  // in tiles
    bool lutar(const Alvo& m);
    void cuidar_de_si();
    static double parte_da_vida();
    void levantar();
    Alvo quem_ataca() const;
    void passear(const std::string& regiao, const std::string& procura);

    void rumo(Vec2 para);  // holds the keys that lead there
    void parar() { rumo({}); }

    Robo& robo_;
    Jogo& jogo_;
    Vida vida_;
    int mortes_ = 0;  // of such as it hunts
    std::string caca_ = "*";
    double vida_antes_ = 1;
    std::string saque_;                     // the last thing found
    bool quieto_ = false;                   // does not strike back
    std::set<std::pair<int, int>> vistos_;  // chunks
    std::vector<std::string> segurando_;
};
