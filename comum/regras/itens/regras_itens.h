// RegrasItens is what holds for things and for the places where a character keeps them: how many make a
// stack, what fits, what counts as what. The server decides by these rules and the client shows by them.
//
// A place holds nothing (null) or a stack {id, qty, meta?, extra?}. `meta` is what makes one piece special
// (its rarity, its upgrades): such a piece lies alone. `extra` marks a place beyond the bag's size, lent for
// things that a quest still asks for; `invExtra` of the character counts them, and `cofreExtra` those that the bank
// lends for what came back to him.
//
// The rules work on the record or list that they are given, in place. Their sources lie beside
// this file.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Acaso;

class RegrasItens {
  public:
    static constexpr const char* MSG_TRAVADO =
        "Este item foi comprado em loja de NPC: não pode ser vendido, trocado nem usado no Ferreiro (fundir, "
        "fusão, forja). Só equipar ou jogar fora.";

    // The game's definition of an item; null for an unknown one.
    static Valor def(std::string_view id);
    static std::string nome(std::string_view id);  // as players read it; of an unknown one its id

    // Stacks and places (pilhas.cpp).
    static double quantos(const Valor& lugar);  // lie there; of what is written without a number, one
    static double pilha(std::string_view id);   // how many make a full stack, at least 1
    static bool cabe(const Valor& lugares, std::string_view id, double qtd, const Valor& meta = {});
    // Gives how many found a place. What does not fit is left out, what was placed stays.
    static double por(const Valor& lugares, std::string_view id, double qtd, const Valor& meta = {});
    static double contar(const Valor& lugares, std::string_view id);  // without pieces locked by a shop
    static bool tirar(const Valor& lugares, std::string_view id, double qtd);  // all or nothing

    // The money on him, in bronze (`Moeda` shows it). `pagar` is false, and takes nothing, when he is short.
    static double bronze(const Valor& ch);
    static bool pagar(const Valor& ch, double quanto);
    static void receber(const Valor& ch, double quanto);

    // A recipe is content with an item or with its twin made for fights between players. It takes the
    // plainest pieces first.
    static std::vector<std::string> equivalentes(std::string_view id);
    static double contar_need(const Valor& lugares, std::string_view id);
    static bool tirar_need(const Valor& lugares, std::string_view id, double qtd);

    static bool travado(const Valor& meta);  // bought in a shop that locks what it sells
    static bool eh_peixe(std::string_view id);
    static bool eh_pacote(std::string_view id);    // of trade, carried from town to town
    static bool eh_material(std::string_view id);  // something to make things of
    static bool de_vestir(const Valor& def);       // a weapon, an armour, a ring; no tool
    static bool nos_bracos(const Valor& lugar);    // a package or a fish: he carries one, his cart the rest
    static bool leva_pacote(const Valor& ch);      // on him, on his cart or in his ship
    static Valor raridades();                      // their names, from the plainest on

    // Moving things about (mudar.cpp). "" when it is done; else nothing has changed, and the text says why
    // not.
    static std::string nao_veste(const Valor& ch, std::string_view id);  // why he may not put it on
    static std::string equipar(const Valor& ch, std::string_view id, std::optional<size_t> lugar = {});
    static std::string desequipar(const Valor& ch, std::string_view slot);
    static std::string skin_grupo_erro(const Valor& ch, const Valor& def);
    static std::string mover(const Valor& lugares, const Valor& de, const Valor& para);
    static std::string organizar(const Valor& lugares);

    // What people pay for things, and for which (venda.cpp).
    static double mult_venda(std::string_view id, std::string_view raridade = {});
    static double valor_venda(std::string_view id, const Valor& meta = {});  // of one; a fish has its own
    static double total_venda(const Valor& ch, std::string_view id, const Valor& meta, double qtd);
    static bool eh_recurso(std::string_view id);
    static bool venda_geral(std::string_view loja);  // does it buy what everybody buys?
    static bool aceita_venda_geral(std::string_view id);
    static bool loja_compra(std::string_view loja, std::string_view id);
    struct Oferta {
        double preco = 0;
        bool lote = false;  // sold at a price of its own, outside the shop's list
    };
    static std::optional<Oferta> loja_vende(std::string_view loja, std::string_view id);
    static bool compra_unica(std::string_view loja, std::string_view id);  // one for each character
    // One more place for the bag ("mochila") or the vault ("cofre") that has so many.
    struct Espaco {
        std::string erro;  // there are no more
        double custo = 0, novo = 0;
    };
    static Espaco espaco_custo(std::string_view onde, double atual);

    // Places beyond the bag's size (missao.cpp).
    static double falta_missao(const Valor& ch, std::string_view id);  // still wanted by accepted quests
    static double por_missao(const Valor& ch, std::string_view id, double qtd, const Valor& meta = {});
    static void aparar(const Valor& ch);  // moves things out of lent places as soon as there is room
    static size_t espacos_base(const Valor& ch);
    static Valor encolher_espacos(const Valor& lugares, size_t base);

    // Changing hands (entrega.cpp). `regra` {uses, ids, campos} is what trades, letters or auctions keep
    // back.
    static bool proibido(std::string_view id, const Valor& regra);  // also what nobody knows
    // {slot, id, qtd, meta} out of the very place where it lay when it was offered; false, and nothing, when
    // another piece or fewer lie there now.
    static bool tirar_linha(const Valor& lugares, const Valor& linha);
    // Back to whom it belongs: into the bag, else into the bank, beyond its size when it must.
    static void devolver(const Valor& ch, std::string_view id, double qtd = 1, const Valor& meta = {});
    static constexpr const char* COFRE_EXTRA = "cofreExtra";
    // How many more packages or fish "vehicleCargo", "shipHold" or "boatFish" of what he has out can take; less than
    // none when it was loaded for a larger one.
    static double vagas_de_carga(const Valor& ch, std::string_view onde);
    // What vendors and bosses may give of exactly that level: no tools, skins, or things made for fights
    // between players; none for the slots in `menos`.
    static std::vector<std::string> equips_do_nivel(double nivel, const Valor& menos = {});

    // The rarity of a new piece: one draw (raridade.cpp).
    enum class Origem { Saque, Oficio };
    static std::string roll_raridade(Origem origem, double mult, Acaso& acaso);

    // The lines of a new piece: which attributes, how strong (linhas.cpp).
    struct TipoDeAtributo {
        std::string cat, pool;  // "arma", "armadura", "acessorio"; what it may carry
    };
    static TipoDeAtributo attr_tipo(const Valor& def);
    static Valor attr_sortear(const Valor& def, const std::vector<std::string>& menos, Acaso& acaso);
    // Gives the piece's `meta` with its rarity and lines; they are drawn once in its life.
    static Valor garantir_attrs(std::string_view id, const Valor& meta, Acaso& acaso);

    // What a piece adds to its wearer (atributos.cpp). Values are fractions: 0.05 is 5 %.
    static double attr_valor(std::string_view atributo, double nivel);
    static double attr_linha_v(const Valor& linha, const Valor& def);
    // Totals of rolled lines, runes and enchantments under their ceilings, in order of first appearance.
    static Valor soma_equip(const Valor& linhas, const Valor& runas, const Valor& encantos);
    static double mel_nivel(const Valor& meta);  // +N
    static double mel_fator(const Valor& meta);  // what +N makes of the piece's values

    // At the smith's and in workshops (oficio.cpp).
    static std::string mel_cat(const Valor& def);      // "arma", "armadura", "acessorio"; "" takes no +N
    static double mel_chance(double alvo);             // of reaching +N
    static double mel_queda(double n);                 // what is left of +N after a failure
    static double encaixes(const Valor& meta);         // places for runes
    static Valor reforjar_custo(std::string_view id);  // {barra, qtd, bronze, pedra?}
    static Valor destruir(std::string_view id);        // {receita, itens}; null for what gives nothing
    static bool sem_martelo(const Valor& receita);
    static std::string martelo_falta(const Valor& ch, const Valor& receita);  // "" when his hammer will do
    // Which piece of the bag a better one is made of: {id, q, cands: [{i, s, mel}], escolher}, or null.
    static Valor base_craft(const Valor& receita, const Valor& lugares);
    static double taxa_craft(const Valor& receita);
    static bool receita_liberada(const Valor& receita, const Valor& ch);
    // The forge with other pieces thrown in, [{id, meta}]: {rar, n, fator, chances, normal} or {erro}.
    static Valor chances_aux(std::string_view id, const Valor& auxiliares, double mult);
    static std::string sortear_chances(const Valor& chances, Acaso& acaso);  // {rarity: chance}
};
