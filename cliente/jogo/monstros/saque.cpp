/*
 * Puts what a kill brought into the hero's record and writes it as rising lines of text. Storing
 * and showing are separate steps: guardar_saque changes the record and draws nothing, while
 * mostrar_saque and mostrar_parte only draw, both through flutuar. The kill's own loot appears
 * over the monster, a share from the party over the hero.
 */
#include "cliente/jogo/monstros/saque.h"

#include "cliente/atores/texto_flutuante.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

namespace {

constexpr double LINHA = 26, ACIMA_DO_HEROI = 40;

struct LinhaDeSaque {
    std::string texto;
    Cor cor;
};

// The origin in "de" picks the wording and the colour. A weapon is written as "+1" whatever its
// "q" says, with its rarity in brackets unless that is "Comum"; a material may bring its own name
// in "nome".
LinhaDeSaque linha_de(const Valor& it, bool elite) {
    const Valor def = RegrasItens::def(it["id"].vista());
    const std::string q = "+" + fmt(it["q"].real(1)) + " ", nome = JS::ou(def["name"], it["id"].vista());
    const std::string_view de = it["de"].vista();
    if (de == "bolsa") return {q + nome, elite ? Cor("#ffd24a") : Cor("#e6c58a")};
    if (de == "mat") return {q + JS::ou(it["nome"], std::string_view(nome)), "#d9b3ff"};
    if (de == "arma") {
        const std::string r = JS::ou(it["meta"]["rarity"], "Comum");
        return {"+1 " + nome + (r == "Comum" ? "" : " (" + r + ")"), kit::RAR_NOME(r)};
    }
    return {q + nome, "#b9f5cf"};
}

Vec2 acima(const Jogo& jogo) { return jogo.jogador->posicao - Vec2(0, ACIMA_DO_HEROI); }

// Loot above the gold, and that above the experience.
void flutuar(Jogo& jogo, Vec2 onde, const Valor& itens, double bronze, double xp, bool elite) {
    Visual& nomes = *jogo.cena().nomes;
    // Three known items stand at 62, 88 and 114 above the point, gold at 36 and XP at 10, so the
    // rows keep 26 apart. An item without a definition is skipped and takes no row.
    double alto = 62;
    for (const Valor& it : itens.elementos()) {
        if (RegrasItens::def(it["id"].vista()).nulo()) continue;
        const LinhaDeSaque l = linha_de(it, elite);
        TextoFlutuante::mostrar(nomes, onde - Vec2(0, alto), l.texto, l.cor);
        alto += LINHA;
    }
    if (bronze > 0)
        TextoFlutuante::mostrar(nomes, onde - Vec2(0, 36), "+" + Moeda::milhar(bronze) + " ouro", "#e8c24a");
    if (xp > 0) TextoFlutuante::mostrar(nomes, onde - Vec2(0, 10), "+" + fmt(xp) + " XP", "#9be07a");
}

}  // namespace

bool guardar_saque(const Valor& ch, const Valor& morte) {
    bool tudo = true;
    for (const Valor& it : morte["itens"].elementos()) {
        const Valor mochila = ch.lista_em("inventory");
        const std::string id = it["id"].texto();
        const double q = it["q"].real(1);
        // What the bag has no room for is offered to por_missao instead. An item that falls short
        // turns the result false, but the loop goes on, so later items and the gold are still
        // booked.
        double coube = RegrasItens::cabe(mochila, id, q, it["meta"])
                           ? RegrasItens::por(mochila, id, q, it["meta"])
                           : RegrasItens::por_missao(ch, id, q);
        tudo = tudo && coube >= q;
    }
    if (morte["bronze"].real() > 0) RegrasItens::receber(ch, morte["bronze"].real());
    return tudo;
}

void mostrar_saque(Jogo& jogo, const Alvo& m, const Valor& morte) {
    // The monster may be gone by the time its loot is told; then the text rises over the hero.
    const Vec2 onde = m.existe() && !m->removido ? m->cabeca() : acima(jogo);
    const double xp = JS::ou(morte["xp"], morte["xpBase"].real());
    flutuar(jogo, onde, morte["itens"], morte["bronze"].real(), xp, m.existe() && m->elite);
    if (JS::v(morte["cheia"])) jogo.jogador->cheia_mostrar();
    const std::string quem = JS::ou(morte["nome"], "Monstro");
    const std::string ganho = xp > 0 ? frase(": +%s XP", fmt(xp)) : "";  // in a quest's own dungeon nothing
    jogo.anotar(frase("%s %s%s.", quem, texto::concorda("derrotado", quem), ganho));
}

// A notice may bring XP or loot alone: an amount of zero writes no line.
void mostrar_parte(Jogo& jogo, const Valor& aviso) {
    const Valor& saque = aviso["saqueGrupo"];
    flutuar(jogo, acima(jogo), saque["itens"], saque["bronze"].real(), aviso["xp"].real(), false);
}
