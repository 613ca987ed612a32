// GolpesDevidos are the blows of a boss that a player's game may not keep quiet about. It sees for itself
// whether its hero was struck; but who stood in the middle of a danger until long after it came down, however
// slow his line, was struck. What his game has not told of then, the server deals.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

class GolpesDevidos {
  public:
    struct Golpe {
        int64_t quem = 0;  // a character, on whatever line: nobody gets away by coming in anew
        double mult = 0;
        bool magico = false;
        std::string habilidade;  // "" for its plain blow
        double cai = 0;          // when it comes down, in game time; later for a line that hangs
        double caiu = 0;         // … and when it does for all others
        // Is he in the middle of it? The boss may walk meanwhile.
        std::function<bool(Vec2 ele, Vec2 chefe)> dentro;
    };
    // What the boss begins: one of its abilities, or with a null `h` its plain blow.
    struct Feito {
        Valor chefe, h;
        Vec2 onde, la;  // where it stands, and whom it aims at
        int64_t semente = 0;
    };
    void anunciar(const Feito& f, int64_t quem, Vec2 ele, bool nele, double agora);
    // His game has told of it. False when it comes too late: he has had that blow.
    bool contou(int64_t quem, double mult, double agora);
    // Who got away owes nothing. Gives those that nobody has told of in time.
    struct Alvo {
        Vec2 onde;
        double calado_ms = 0;  // nothing has come from his game for so long
    };
    std::vector<Golpe> vencidos(Vec2 chefe, const std::function<std::optional<Alvo>(int64_t quem)>& alvo,
                                double agora);
    void esquecer() { todos_.clear(), dados_.clear(); }

  private:
    std::vector<Golpe> todos_, dados_;  // `dados_`: dealt, since his game had not told of them
};
