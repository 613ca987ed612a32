// RegrasCombate is what both halves reckon alike about growing and fighting, so that the server can check
// what the player's game foresaw. Each matter has its source: nivel, status, dano, dificuldade, modelos
// (monsters), saque, criaturas, bolsa (loot) and consumo (food, potions, scrolls, services).
//
// `game.levelCap` is the last ordinary level. Beyond it (`game.nivelAlem`) each level costs a multiple of the
// last. Whoever draws takes an Acaso; the order of the draws belongs to the rule.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "comum/regras/combate/atributos.h"
#include "motor/valores/valor.h"

class Acaso;

class RegrasCombate {
  public:
    static constexpr double FOLGA_DA_AREA = 8;  // pixels that a monster's area blow reaches beyond its radius
    static constexpr double PERTO_M = 3.5;      // so near a blow is one of body to body
    static constexpr double FURA_MAX = 0.5;     // share of a defence that an attacker can pass by
    static constexpr int64_t GOLPES_POR_RELATO = 60;  // so many blows a player's game answers at once

    static double xp_nivel(double nivel);  // experience needed to pass that level
    static double nivel_max();
    // Beyond the last ordinary one only heroes grow, no monsters or things.
    static double nivel_comum(double nivel);
    static double nivel_status(double nivel);  // how far the stats have grown: 0 at level 1, 1 at level 60
    // The experience of a whole life and back. Exact only while it fits a real: to compare two states of one
    // character, or to add to it, use `xp_entre` and `somar_xp`.
    static double xp_total(const Valor& nivel, const Valor& xp);
    static Valor de_total(double total);  // {level, xp}
    // From one state to the other; below 0 when the second is the lower one.
    static double xp_entre(double nivel_a, double xp_a, double nivel_b, double xp_b);
    // Gives the levels gained. A level lock (`nivelTrava`) stops one point short of the next level.
    static int somar_xp(const Valor& ch, double quanto);

    struct FatorClasse {
        double dano = 1, vida = 1, def_monstro = 1, dano_monstro = 1;
    };
    static FatorClasse f_classe(std::string_view classe, double nivel);

    // What the chosen title adds: a stat map, or null when it adds nothing or was not earned.
    static Valor titulo_bonus(const Valor& ch, const Valor& conquistas);
    // Life, attack and all else that the character has at that moment of game time, with its class (`cls`)
    // and specialization (`spec`). The record belongs to the caller, those two to the tables. Null without
    // any class.
    static Valor status(const Valor& ch, double agora);
    // Adds to that what passives, talents and the skills on his bar do, and puts the ceilings on. `todas`: his level
    // locks none of them.
    static void acrescentar(const Valor& ch, const Valor& st, double agora, bool todas = false);

    // The share that he walks faster, by what he wears and eats. `status` as it is before `acrescentar`.
    static double mais_veloz(const Valor& ch, const Valor& status);
    static double menos_recarga(const Valor& status);     // the share that his things take off each cooldown
    static double mana_por_dano_pct(const Valor& valor);  // share of the damage dealt that comes back as mana
    static double mana_por_dano(const Valor& valor, double dano);
    static double custo_mana_pct(const Valor& habilidade);  // percent of the full mana, one decimal

    // --- blows against a character ---
    // All that he is worth now, with the buffs that his game keeps: however many, each stat at most doubles by them.
    static Valor defesa(const Valor& ch);

    // The share that his things take off each beat of "queimadura", "queimaduraFrio", "sangramentoHeroi" or "veneno".
    static double resistencia(const Valor& status, std::string_view dot);

    struct Ataque {
        double valor = 0;
        double nivel = 0;  // of who strikes; 0: as high as who is hit
        bool magico = false;
        double precisao = 1;                        // beyond 1 it takes away from the chance to dodge
        double penetracao = 0, reducao_resist = 0;  // shares of the defence, of the magic defence passed by
        bool dot = false;                // one beat of a damage that goes on: never dodged or blocked
        std::string_view dot_tipo = {};  // as `resistencia` takes it
        bool nao_bloqueavel = false, jogador = false;
        bool pet = false;  // aimed at his guild's pet
    };
    // {dano, bloqueou, aparou}, or {esquivou, dano 0}.
    static Valor dano_recebido(const Valor& ch, const Ataque& ataque, Acaso& acaso);

    // The largest hit that the character can possibly deal, for whoever checks reports. The other two are the
    // steps of it that skills share: the bare number of one skill, and the ceiling that a number gives.
    static double max_golpe(const Valor& ch, double folga = 10);
    static double golpe_cru(const Valor& status, const Valor& atributos, const Valor& habilidade);
    static double teto_de_golpe(const Valor& ch, const Valor& status, double cru, double folga);

    // --- players against players ---
    struct Ofensa {
        double bonus = 0, penetracao = 0, reducao_resist = 0, precisao = 1;
    };
    static Ofensa ofensa_pvp(const Valor& ch, double distancia_m = 99);
    struct FatorPvp {
        double dano = 1, recebe = 1;
        bool por_nivel = false;  // the class has its own factor for each level
    };
    static FatorPvp pvp_classe(std::string_view classe, double nivel);

    // --- monsters ---
    // The band {id, cor, rotulo, dif, mult …} of a monster for a player of that level; null: just a monster.
    static Valor dificuldade(double jogador, double monstro);
    static double forca_monstro(double jogador, double monstro);
    // A party counts as its lowest member.
    static double nivel_ref(double jogador, const std::vector<double>& grupo = {});

    // What a description means: {f, r} a wild animal, {nf} a sea monster, {pi, n?} a pirate, {r, n, el?, nv?}
    // a monster of a region. Gives {t, elite, naval, rid, chave}, `t` being its record with all factors in
    // it; or null.
    static Valor tipo(const Valor& descritor);
    static Valor efetivo(const Valor& t);                     // applies the factors of its level, once
    static Valor escalar_para(const Valor& t, double nivel);  // the same monster at another level, without xp
    static std::vector<std::pair<std::string, Valor>> fauna_da_regiao(const Valor& regiao,
                                                                      std::string_view bioma);
    static Valor fauna(const Valor& animal, double nivel);
    struct Visual {
        std::string sprite, nome;  // nome: only where the place has its own
    };
    static Visual fauna_visual(const Valor& animal, std::string_view regiao, std::string_view bioma);
    static Valor naval_reserva(const Valor& regiao);
    static Valor pirata(double nivel);

    // --- loot ---
    struct Saque {
        double bonus = 0;  // of whoever killed it
        double nivel = 0;  // his
        std::string masm;  // in that dungeon
        bool chefe = false;
    };
    // What one killed monster gives. `morte` is a kind as `tipo` gives it, perhaps with `boss` or `dummy`.
    // {itens: [{id, q, de, meta?, nome?}], bronze, xp}; party and scrolls are the caller's matter.
    static Valor saque(const Valor& morte, const Saque& como, Acaso& acaso);
    static bool retirado(std::string_view item);  // given by nobody any more
    static double xp_caca(const Valor& t);        // of the hunter's profession
    // An opened pouch: {itens: {id: n}, equips: [{id, rarity}], dinheiro, xpSaqueador}; null when it is none.
    static Valor bolsa(std::string_view id, double nivel_saqueador, double bonus, Acaso& acaso);
    // One thing more from a boss, {id, q, de, meta?}; or null.
    static Valor boss_item(double nivel, std::string_view classe, Acaso& acaso);

    // --- food, scrolls, potions, services ---
    // What runs of it lies in `buffsServidor`.
    static double bonus_comida(const Valor& ch, Extra qual);
    static double bonus_perg(const Valor& ch, Extra qual);  // scrolls, and food of the same kind
    // The new ones replace those that are `meu`; all others stay while they run.
    static void trocar_buffs(const Valor& ch, const std::function<bool(const Valor&)>& meu,
                             const Valor& novos);
    // The same for food and scrolls, which end their own kind. A scroll ends no blessing.
    static void trocar_buffs(const Valor& ch, const Valor& novos);
    static Valor buffs_comida(std::string_view item);  // entries with `ms` instead of an end; null: no food
    static Valor buff_pergaminho(std::string_view qual);  // the entry of a scroll, or of the same blessing
    static Valor pocao(const Valor& ch, std::string_view item);  // {kind, cura, curaMana?}; null: no potion
    static double recarga_da_pocao(std::string_view item);       // ms until the next one of its kind
    // A service paid for in town: {cura: {hp, mana}}, or {buff: {segundos, buffs}}, which then runs.
    static Valor efeito_servico(const Valor& ch, std::string_view servico);
};
