/*
 * Reads the guild pet out of a character's record into a struct and merges it back under the names
 * in campos; a change to the struct reaches the record only through por_em.
 */
#include "comum/regras/pets/pet_da_guilda.h"

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "motor/valores/espelho.h"

PetDaGuilda PetDaGuilda::de(const Valor& ch) {
    PetDaGuilda r;
    const Valor& pet = ch["petGuilda"];
    if (!pet.eh_dic()) return r;
    de_valor(r, pet);
    if (pet["hp"].nulo()) r.hp = JS::ou(pet["max"], 1.0);  // nobody has hurt it yet
    return r;
}

void PetDaGuilda::por_em(const Valor& ch) const { ch.dic_em("petGuilda").fundir(em_valor(*this)); }

bool PetDaGuilda::vivo() const { return ate > JS::agora() && hp > 0; }

Valor PetDaGuilda::especie(const Valor& id) {
    return com_id(dados().obter("game")["petsGuilda"]["lista"], id.vista());
}
