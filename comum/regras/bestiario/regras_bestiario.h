// RegrasBestiario is what a hero gains by meeting the same monster again and again: at certain counts he hits
// it harder, finds more on it, and may earn a title.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Acaso;

class RegrasBestiario {
  public:
    struct Bonus {
        double dano = 0, drop = 0;  // shares that are added
    };
    static Bonus bonus(double mortes);
    static std::vector<Valor> cruzou(double antes, double depois);  // milestones on the way, in their order
    static Valor proximo(double mortes);                            // null: all were reached
    static std::string texto(const Valor& marco, std::string_view monstro);
    static Valor titulo(const Valor& marco, std::string_view monstro);  // null without one
    static bool ganhou_titulo(const Valor& ch, std::string_view titulo);  // by so many kills of somebody

    static std::vector<Valor> marcos();

    // How often a character has defeated that monster, as the server counts.
    static double mortes(const Valor& ch, std::string_view monstro);

    // --- the book: every monster of the land once, by its name; bosses are no part of it ---
    struct Criatura {
        std::string nome, familia;
        bool elite = false, naval = false;
        std::vector<double> niveis;        // as often as it is met somewhere
        std::vector<std::string> regioes;  // their names
        // Where it is weakest: its stats and loot are told from there.
        std::string regiao;
        Valor modelo;
        double nivel() const;  // the lowest
        double nivel_max() const;
    };
    static std::vector<Criatura> criaturas();       // the weakest first
    static Valor status(const Criatura& criatura);  // {level, hp, atq, def, xp, category …}

    // What is found on it, by trying. That takes thousands of kills, so the caller deals them out:
    //
    //   while (achados.mortes() < 3000 && ha_tempo()) achados.matar(20, acaso);
    class Achados {
      public:
        explicit Achados(const Criatura& criatura);
        void matar(int vezes, Acaso& acaso);
        int mortes() const { return mortes_; }
        struct Achado {
            std::string id;
            double chance;
        };
        std::vector<Achado> lista() const;  // the most frequent first

      private:
        Valor tipo_;
        int mortes_ = 0;
        std::vector<std::string> ordem_;  // as they were found
        std::map<std::string, int, std::less<>> vezes_;
    };
};
