/*
 * Makes up the character that the sketches show, a mage of level 24, as one nested Valor with bag,
 * gear, quests, bars and buffs. Small builders give stacks, pieces and their lines one shape, and
 * the long lists are put together from them. ariana() only returns the value and leaves it to the
 * caller to store it. oficios_de_ariana() writes straight into the shared character instead, so it
 * has to run after that character is in place. Most of it is fixed, but buffs are counted from the
 * present moment and kills are drawn from the regions in the game's data.
 */
#include <algorithm>

#include "cliente/base/estado.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

namespace {

// For things that are all alike: there is no "meta" key at all, only how many.
Valor pilha(const char* id, int quantos = 1) { return dic({{"id", id}, {"qty", quantos}}); }
// For a thing with its own making: the count stays at 1, because meta speaks of this one piece.
Valor peca(const char* id, const Valor& meta) { return dic({{"id", id}, {"qty", 1}, {"meta", meta}}); }

// A line that a piece was made with: what it raises, by how much, of which quality.
Valor linha(const char* k, double v, const char* t) { return dic({{"k", k}, {"v", v}, {"t", t}}); }

// Mixes pieces of several qualities, big and small stacks and free places, so that one bag shows
// the different looks of a slot.
Valor mochila() {
    // Two entries under "gemas", one with a gem and one null, so the same staff shows a filled
    // place and an empty one.
    const Valor cajado =
        dic({{"rarity", "Épico"},
             {"mel", 4},
             {"attrs", lista({linha("poderHabPct", 0.022, "Épico"), linha("crit", 0.012, "Raro"),
                              linha("recargaHab", 0.014, "Incomum")})},
             {"gemas", lista({"ITM_GEMA_MAGIA_RAR", Valor()})},
             {"encant", "ITM_ENCANT_NOITE_INC"}});
    const Valor l = lista({
        peca("ITM_ARMA_CAJADO_N26", cajado),
        peca("ITM_ARMAD_TECIDO_CABECA_N26",
             dic({{"rarity", "Raro"}, {"attrs", lista({linha("vidaMaxPct", 0.018, "Raro")})}})),
        peca("ITM_JOIA_CONTROLE_COLAR_N26",
             dic({{"rarity", "Heroico"},
                  {"mel", 2},
                  {"attrs", lista({linha("resistenciaPct", 0.03, "Heroico")})}})),
        peca("ITM_ARMAD_TECIDO_BOTAS_N20", dic({{"rarity", "Incomum"}, {"attrs", lista()}})),
        peca("ITM_ARMA_ARCO_N20", dic({{"rarity", "Comum"}, {"attrs", lista()}})),
        pilha("ITM_POCAO_VIDA_M_v01", 42),
        pilha("ITM_POCAO_MANA_M_v01", 31),
        pilha("ITM_POCAO_VIGOR_P_v01", 8),
        pilha("ITM_COMIDA_TORTA_DO_JURADO_v01", 3),
        pilha("ITM_COMIDA_MOQUECA_DO_VAIVEM_v01", 2),
        pilha("ITM_PERGAMINHO_XP_v01", 2),
        pilha("ITM_BOLSA_N20_v01", 5),
        pilha("ITM_PET_MEL_v01"),
        pilha("ITM_GEMA_CRITICO", 2),
        pilha("ITM_PEDRA_MELHORIA_ARMA_v01", 12),
        pilha("ITM_ERV_N20_v01", 64),
        pilha("ITM_MIN_N20_v01", 118),
        pilha("ITM_BARRA_N20_v01", 24),
        pilha("ITM_COURO_N20_v01", 17),
        pilha("ITM_DROP_Z20_v01", 33),
        pilha("ITM_DROP_ELITE_v01", 2),
        pilha("ITM_PEIXE_F05_v01"),
        pilha("ITM_BALDE_AGUA_v01"),
    });
    // The 23 things above are followed by 7 empty places up to 30. Whoever walks through the list
    // must expect nulls. l is const, yet its contents can be changed: the const binds the handle,
    // not the list.
    l.redimensionar(30);
    return l;
}

// The keys are the places on the body, and "equipMeta" in ariana() uses the same ones. The four
// tools at the end have no entry there, so they are worn without quality or lines.
Valor vestida() {
    return dic({{"arma", "ITM_ARMA_CAJADO_N20"},
                {"offhand", "ITM_ARMA_GRIMORIO_N20"},
                {"cabeca", "ITM_ARMAD_TECIDO_CABECA_N20"},
                {"peito", "ITM_ARMAD_TECIDO_PEITO_N20"},
                {"luvas", "ITM_ARMAD_TECIDO_LUVAS_N20"},
                {"colar", "ITM_JOIA_CONTROLE_COLAR_N20"},
                {"anel1", "ITM_JOIA_DESTRUICAO_ANEL_N20"},
                {"capa", "ITM_JOIA_CONTROLE_CAPA_N20"},
                {"picareta", "ITM_FERR_PICARETA_N20"},
                {"foice", "ITM_FERR_FOICE_N20"},
                {"vara", "ITM_FERR_VARA_N13"},
                {"faca", "ITM_FERR_FACA_N13"}});
}

// The quality serves both the piece and its single line, so the two never disagree. Without mel
// the key is still written, as 0.
Valor feita(const char* raridade, int mel = 0) {
    return dic(
        {{"rarity", raridade}, {"mel", mel}, {"attrs", lista({linha("vidaMaxPct", 0.012, raridade)})}});
}

// She knows most monsters up to her own level.
Valor abates() {
    // These totals are set by hand and are not the sum of the entries added below.
    const Valor r = dic({{"mortes", 2310}, {"regioes", 8}, {"fazenda:colher", 40}});
    // n counts only monsters up to level 22, because the level is tested first. Every fifth one is
    // left out, and the others get 4 + (n * 37 % 480), a number from 4 to 483 that looks random
    // but is the same each time: the first gets 41, the thirteenth 481 % 480 + 4 = 5. The order of
    // the regions in the data therefore decides who is left out, and a name met twice keeps the
    // later number.
    int n = 0;
    for (const Valor& regiao : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : regiao["monsters"].elementos())
            if (m["level"].real() <= 22 && ++n % 5) r.por("best:" + m["name"].texto(), 4 + n * 37 % 480);
    return r;
}

// The bag for the craft sketches: pieces to work on, then stones, gems and raw things. The
// necklace has one gem and two empty places.
Valor bolsa_de_oficio() {
    const Valor l = lista({
        peca("ITM_ARMA_CAJADO_N20",
             dic({{"rarity", "Épico"},
                  {"mel", 6},
                  {"attrs", lista({linha("poderHabPct", 0.031, "Épico"), linha("crit", 0.012, "Raro"),
                                   linha("recargaHab", 0.014, "Incomum")})}})),
        peca("ITM_ARMA_ARCO_N20", dic({{"rarity", "Raro"}, {"attrs", lista()}})),
        peca("ITM_ARMA_ESPADA_N20", dic({{"rarity", "Raro"}, {"attrs", lista()}})),
        peca("ITM_ARMA_GRIMORIO_N13", dic({{"rarity", "Incomum"}, {"attrs", lista()}})),
        peca("ITM_JOIA_CONTROLE_COLAR_N26",
             dic({{"rarity", "Heroico"},
                  {"mel", 2},
                  {"attrs", lista({linha("resistenciaPct", 0.03, "Heroico")})},
                  {"gemas", lista({"ITM_GEMA_MAGIA_RAR", Valor(), Valor()})}})),
        pilha("ITM_BARRA_N26_v01", 31),
        pilha("ITM_TABUA_N26_v01", 9),
        pilha("ITM_DROP_Z26_v01", 4),
        pilha("ITM_BARRA_N20_v01", 24),
        pilha("ITM_PEDRA_MELHORIA_ARMA_v01", 12),
        pilha("ITM_PEDRA_MELHORIA_ARMADURA_v01", 7),
        pilha("ITM_PEDRA_MELHORIA_ACESSORIO_v01", 3),
        pilha("ITM_PEDRA_PROTETORA_v01", 2),
        pilha("ITM_PEDRA_REFORJA_v01", 4),
        pilha("ITM_PEDRA_HEROICA_RUNA_25_v01", 1),
        pilha("ITM_GEMA_LAPIDADA_v01", 5),
        pilha("ITM_GEMA_MAGIA_RAR", 1),
        pilha("ITM_GEMA_CRITICO", 2),
        pilha("ITM_GEMA_VIDA_RAR", 1),
        pilha("ITM_MAT_C06_v01", 8),
        pilha("ITM_FRASCO_v01", 18),
        pilha("ITM_ERV_N01_v01", 40),
        pilha("ITM_ERV_N13_v01", 22),
        pilha("ITM_ERV_N20_v01", 64),
        pilha("ITM_MAT_H04_v01", 3),
        pilha("ITM_CARNE_v01", 12),
        pilha("ITM_COLHEITA_CENOURA_v01", 9),
    });
    // 27 things and 9 empty places.
    l.redimensionar(36);
    return l;
}

}  // namespace

void oficios_de_ariana() {
    // A reference to the shared character, so each por below changes what the rest of the game
    // sees.
    const Valor& ch = estado().character;
    // Takes the place of the whole bag; nothing of mochila() is kept.
    ch.por("inventory", bolsa_de_oficio());
    // Each craft starts its level with no experience, so a progress bar would be empty.
    const auto nivel = [](int n) { return dic({{"level", n}, {"xp", 0}}); };
    ch.por("professions", dic({{"ferreiro", nivel(27)},
                               {"alquimista", nivel(22)},
                               {"cozinheiro", nivel(18)},
                               {"joalheiro", nivel(20)}}));
}

Valor ariana() {
    // Read once, so that all the buffs count from the same moment.
    const double agora = JS::agora();
    // Takes seconds and stores the moment of the end in milliseconds: 6 becomes agora + 6000. The
    // buffs run out while a sketch stays open, the shortest after 6 seconds and the longest after
    // 1520, or 25 minutes and 20 seconds.
    const auto buff = [&](const char* nome, const char* icone, double segundos) {
        return dic({{"nome", nome}, {"until", agora + segundos * 1000}, {"icone", icone}});
    };
    // Made apart from the others, and not const, because it gets one more key before it goes into
    // the list.
    Valor veneno = buff("Veneno", "ICO_BUFF_TOXINA_v01", 6);
    veneno.por("talentBuff", "veneno");
    // Some parts must agree when changed: each id in "quests" has its progress under the same id
    // in "questProg", and the places in "equipMeta" are among those of vestida(). "barSet" 0
    // points at the first of the three bars, the only one with skills; null stands for an empty
    // place there and in "passBar".
    return dic({{"name", "Ariana"},
                {"classId", "mage"},
                {"specId", "mage"},
                {"level", 24},
                {"xp", 5210},
                {"currency", dic({{"bronze", 12480}})},
                {"inventory", mochila()},
                {"equipment", vestida()},
                {"equipMeta", dic({{"arma", feita("Raro", 6)},
                                   {"offhand", feita("Incomum", 3)},
                                   {"cabeca", feita("Raro", 2)},
                                   {"peito", feita("Épico", 4)},
                                   {"luvas", feita("Incomum")},
                                   {"colar", feita("Raro")},
                                   {"anel1", feita("Heroico", 1)},
                                   {"capa", feita("Comum")}})},
                {"quests", lista({"caca_aer_15", "caca_aer_16", "s09"})},
                {"questProg", dic({{"caca_aer_15", dic({{"e", 0}, {"c", lista({30, 1})}})},
                                   {"caca_aer_16", dic({{"e", 0}, {"c", lista({12, 0})}})},
                                   {"s09", dic({{"e", 0}, {"c", lista({18, 9})}})}})},
                {"questsDone", lista({"z01", "z02", "z03", "z04", "z05", "z06", "z07"})},
                {"missoesSrv", dic({{"conquistas", dic({{"nivel_10", 1}, {"regioes_5", 1}})}})},
                {"statsSrv", abates()},
                {"barSet", 0},
                {"barSets",
                 lista({lista({"SKL_MAGE_01", "SKL_MAGE_02", "SKL_MAGE_06", "SKL_MAGE_08", "SKL_MAGE_05"}),
                        lista({Valor(), Valor(), Valor(), Valor(), Valor()}),
                        lista({Valor(), Valor(), Valor(), Valor(), Valor()})})},
                {"passBar", lista({"PAS_MAGE_04", "PAS_MAGE_02", Valor()})},
                {"talents", dic({{"SKL_MAGE_01", dic({{"verde", "0"}, {"roxo", "1"}})}})},
                {"buffs", lista({buff("Palavra da Noite", "ICO_BUFF_PODERANTIGO_v01", 1520),
                                 buff("Torta do Jurado", "ICO_BUFF_REGENERACAO_v01", 880), veneno,
                                 buff("Pressa", "ICO_BUFF_PRESSA_v01", 11)})}});
}
