// RegrasMissoes is what both halves hold alike about quests and statistics, so that the player's game shows
// just what the server will accept: what one deed counts for, in which order the story goes, who sees which
// quest.
//
// A deed is a record {t: its kind, …}, as the rooms report it: {"t": "matar", "nome": "Goblin Pidão", …}. One with
// `missao` counts for that quest alone, with "*" for quests alone: for no statistic, no guild, no season.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "motor/valores/valor.h"

class RegrasMissoes {
  public:
    // Does the server count deeds of that kind itself? Others stand on the word of the player's game.
    static bool conta_servidor(std::string_view tipo);
    // Goals that ask what the character is or has, whatever it did.
    static bool de_estado(std::string_view tipo);

    // A target may end in "*": then everything counts that begins like it.
    static bool serve(const Valor& alvo, std::string_view id);
    static double raio(const Valor& objetivo);  // of the place that he has to reach, in tiles
    static bool vale_para(const Valor& feito, std::string_view missao);
    // How far that deed brings a goal, 0 for not at all.
    static double casa(const Valor& objetivo, const Valor& feito);
    // How many things in the bag prove a goal of gathering, fishing, making or buying.
    static double no_inventario(const Valor& objetivo, const Valor& bolsa);

    // How much of a goal of that kind he is or has; nothing for goals that each half knows in its own way.
    static std::optional<double> quanto(const Valor& ch, const Valor& objetivo);

    // What a quest or a deed pays him: {xp, bronze, itens}, with what his class gets beyond that.
    static Valor recompensa(const Valor& ch, const Valor& paga);
    static double xp(const Valor& quanto);  // as the game's pace makes it

    using Feita = std::function<bool(const std::string& id)>;
    // Who the story is told to: somebody of that side, who began in a starting class (`tutorial`) or did not.
    struct Quem {
        std::string lado;
        bool tutorial = true;
        Feita feita;
    };
    static bool visivel(const Valor& missao, bool tutorial);
    // The step of the main line that has to be delivered before that quest; null when none is missing.
    static Valor anterior_pendente(const Valor& missao, const Quem& quem);
    // A requirement that this character can never see counts as met.
    static bool requer_feito(const std::string& id, const Quem& quem);

    static Valor missao(std::string_view id);  // its record, or null

    // May he call himself that? By an achievement that he has, or by so many kills of one monster.
    static bool ganhou_titulo(const Valor& ch, std::string_view titulo);

    // --- what quests help him to ---
    // Each helps only while it still asks for that deed, and four times as often as it asks: `missoesSrv.ajuda` counts
    // that, also through "Abandonar". Else who never hands it in, or begins it anew, would live on its help.

    // How much faster the wait for a deed is ("fazenda", "animal", "esterco"): the largest factor, at least 1.
    static double acelera(const Valor& ch, std::string_view tipo, const Valor& feito);
    static bool procura_elite(const Valor& ch);  // a hunt still lacks its elite
    static bool ajuda(const Valor& ch, const std::string& missao, const Valor& feito);
    // He was helped to that deed: each quest that asks for it counts so. False when none does.
    static bool ajudou(const Valor& ch, const Valor& feito);
    static Valor venceu_elite(const Valor& nome);  // the deed

    // Adds a deed to the character's statistics.
    static void estatistica(const Valor& contas, const Valor& feito);
    static bool chave_do_servidor(std::string_view conta);  // a statistic that the server keeps
};
