// PetDaGuilda is the pet of the guild's shop that a character has with him: `petGuilda` of his record.
//
//   PetDaGuilda pet = PetDaGuilda::de(cx->ch);
//   if (pet.vivo()) pet.hp -= dano, pet.por_em(cx->sinais());
#pragma once

#include <string>

#include "motor/valores/valor.h"

struct PetDaGuilda {
    std::string id;
    double desde = 0, ate = 0, hp = 0, max = 0, def = 0;
    // when its strength was last reckoned, when it was last hurt, and when he was last told that it gets better
    double conferido = 0, ferido = 0, avisado = 0;
    void campos(auto&& f) {
        f("id", id), f("desde", desde), f("ate", ate), f("hp", hp), f("max", max), f("def", def);
        f("_seg", conferido), f("ultDano", ferido), f("regenAviso", avisado);
    }

    static PetDaGuilda de(const Valor& ch);  // one that is not alive, if he has none
    void por_em(const Valor& ch) const;
    bool vivo() const;

    static Valor especie(const Valor& id);  // its entry in `game.petsGuilda.lista`
    Valor especie() const { return especie(Valor(id)); }
};
