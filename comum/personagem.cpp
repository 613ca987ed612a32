/*
 * Builds new character records from the tables of dados() and moves the owner part out of a record
 * and back. parte_dono and por_dono mirror each other: both go through DONO and fill gaps with
 * empty lists, empty dictionaries or 0, and bronze lies inside currency in the record but at the
 * top of the owner part.
 */
#include "comum/personagem.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/espacos.h"
#include "motor/tempo/relogio.h"

namespace {

Valor vazios(size_t quantos) {
    const Valor r = lista();
    r.redimensionar(quantos);
    return r;
}

// What that class begins with, or its base when nothing is written for the class itself.
Valor da_classe(const Valor& tabela, const std::string& classe) {
    const Valor& propria = tabela[classe];
    return propria.vazio() ? tabela[RegrasClasses::base(classe)] : propria;
}

// Money that is no finite number counts as 0, so it cannot spoil later sums.
Valor dinheiro(const Valor& v) { return JS::finito(v) ? v.real() : 0.0; }

}  // namespace

Valor Personagem::novo(std::string_view nome, std::string_view classe_pedida) {
    const std::string classe(classe_pedida.empty() ? "warrior" : classe_pedida);
    const Valor game = dados().obter("game"), itens = dados().obter("items");

    const Valor equipamento = dic();
    // Each slot gets its key with null first, so a slot that the class leaves bare still exists in
    // the record.
    for (const Valor& e : game["equipmentSlots"].elementos()) equipamento.por(JS::texto(e["id"]), Valor());
    const bool sem_itens = JS::v(game["personagemNovo"]["semItensIniciais"]);
    // Ends up in armasIniciais: true when weapons were given or starting things are switched off,
    // false when the tables hold no weapons for the class or its base.
    bool armado = sem_itens;
    if (!sem_itens) {
        if (const Valor armas = da_classe(itens["armasIniciais"], classe); !armas.vazio()) {
            armado = true;
            equipamento.por("arma", armas[0]);
            equipamento.por("offhand", armas[1]);
        }
        equipamento.fundir(da_classe(itens["equipIniciais"], classe));
    }

    const Valor profissoes = dic();
    for (const char* tipo : {"gathering", "crafting"})
        for (const Valor& p : game["professions"][tipo].elementos())
            profissoes.por(JS::texto(p["id"]), dic({{"level", 1.0}, {"xp", 0.0}}));

    return dic({{"id", "local-" + em_base_36(static_cast<uint64_t>(monotonico().ms))},
                {"name", nome.empty() ? "Aventureiro" : nome},
                {"faction", Valor()},
                {"classId", classe},
                {"specId", RegrasClasses::spec_viva(RegrasClasses::cls(classe))["id"]},
                {"level", 1.0},
                {"xp", 0.0},
                {"hp", Valor()},
                {"mana", Valor()},
                {"inventory", vazios(Espacos::de("inventory").lugares())},
                {"bankItems", vazios(Espacos::de("bankItems").lugares())},
                {"equipment", equipamento.clonar()},  // nothing of the tables themselves
                {"professions", profissoes},
                {"talents", dic()},
                {"quests", lista()},
                {"crime", 0.0},
                {"jailedUntil", 0.0},
                {"party", Valor()},
                {"shield", 0.0},
                {"bank", 0.0},
                {"bestiary", dic()},
                {"buffs", lista()},
                {"currency", dic({{"bronze", 0.0}})},
                {"armasIniciais", armado},
                {"equipIniciais", true}});
}

// A missing level or 0 counts as 1.
double Personagem::nivel(const Valor& ch) { return JS::ou(ch["level"], 1.0); }

// The 0 of a new record means free, and so does a value that is no number, since that comparison
// fails.
bool Personagem::preso(const Valor& ch) { return JS::num(ch["jailedUntil"]) > JS::agora(); }

Valor Personagem::parte_dono(const Valor& ch) {
    const Valor r = dic();
    // A place that the record lacks gets a fresh list, which is not tied to the record: what is
    // put into it reaches the record only through por_dono.
    for (const char* lugar : DONO) r.por(lugar, ch[lugar].eh_lista() ? ch[lugar] : lista());
    for (const char* chave : {"equipment", "equipMeta"}) r.por(chave, ch[chave].eh_dic() ? ch[chave] : dic());
    r.por("bronze", dinheiro(ch["currency"]["bronze"]));
    r.por("bank", dinheiro(ch["bank"]));
    return r;
}

void Personagem::por_dono(const Valor& ch, const Valor& dono) {
    // A place missing from dono is emptied in the record, not left as it was, so hand over a
    // complete owner part.
    for (const char* lugar : DONO) ch.por(lugar, dono[lugar].eh_lista() ? dono[lugar] : lista());
    for (const char* chave : {"equipment", "equipMeta"})
        ch.por(chave, dono[chave].eh_dic() ? dono[chave] : dic());
    // The rest of the purse is not part of it.
    const Valor bolsa = ch["currency"].eh_dic() ? ch["currency"].clonar() : dic();
    // Written into a clone, so whoever else holds the old purse does not see it change; other
    // currencies are carried over.
    bolsa.por("bronze", dinheiro(dono["bronze"]));
    ch.por("currency", bolsa);
    ch.por("bank", dinheiro(dono["bank"]));
}
