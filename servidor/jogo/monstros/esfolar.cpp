/*
 * Answers a player's wish to skin a dead wild animal. The request runs through a row of refusals,
 * then hide, dung and experience go to the character in one change, and only when that has gone
 * through is a charge taken from the carcass. What is shared between skinners lies on the carcass
 * itself: the charges left, who took the last one, and when the animal comes back. Any refusal
 * therefore leaves the carcass as it was.
 */
#include "servidor/jogo/monstros/esfolar.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/monstros/regras_do_couro.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/coleta/coleta_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* PROFISSAO = "coureiro";

const RegrasDoCouro& regras() { return RegrasDoCouro::agora(); }

// Picks among three sources: a fixed limit if the rules turn charges off, the hide rules' own list
// of levels if there is one, else the table that gathering uses.
RegrasColeta::Limite limite_de(double nivel) {
    const Valor cargas = regras().cargas;
    if (!cargas.logico(true)) return {1, 0, 0};
    return cargas["niveis"].eh_lista() ? RegrasColeta::cargas_de(cargas["niveis"], nivel)
                                       : RegrasColeta::cargas_de(nivel);
}

}  // namespace

Valor Esfolar::esfolar(const Conexao::Ref& cx, const Valor& m) {
    if (!dados().obter("game")["coureiro"].eh_dic()) return recusa("Esfolar desligado.");
    if (!cx->ch.eh_dic()) return recusa("Personagem ainda não carregado.");
    const MobRef corpo = s_.monstros->mob(JS::texto(m["id"]));
    if (!corpo || !corpo->morto) return recusa("Só dá para esfolar um animal morto.");
    // The name is set only when the last charge goes, so several players can work on one carcass
    // until then.
    if (!corpo->esfolado.empty()) return recusa("Esse já foi esfolado.", Motivo::JA_FEITA);
    const Valor animais = dados().obter("animals"), animal = animais["wild"][corpo->fauna];
    const std::string item = animal["couro"].texto();
    if (corpo->fauna.empty() || item.empty())
        return recusa(
            "Monstro não tem couro: o couro vem dos animais selvagens (coelho, lebre, raposa, cervo…).");
    const double alcance = regras().alcance * TILE;
    if (!MundoServidor::perto_de(cx, corpo->mapa, corpo->pos.x, corpo->pos.y, alcance))
        return recusa("Chegue mais perto do animal.");

    const double nivel = JS::ou(animal["nivel"], 1.0);
    const Valor couro = RegrasItens::def(item);
    if (!couro.eh_dic()) return recusa("Couro desse animal não existe.");
    if (const std::string nao = regras().falta(cx->ch, animal); !nao.empty()) return recusa(nao);

    const double sabe = RegrasOficios::nivel(cx->ch, PROFISSAO);
    const double dur = RegrasColeta::work_time("herbs", nivel, sabe);
    // Comes before the dice: a request that is too early draws nothing. Its counterpart is
    // `trabalhou` below, which runs only after a success.
    if (const Valor nao = s_.coleta->depressa(cx, dur); !nao.nulo()) return nao;
    const double chance = RegrasColeta::chance_dobro(sabe, cx->ch["equipment"]["faca"].vista(), nivel,
                                                     RegrasCombate::bonus_comida(cx->ch, "coleta")),
                 qtd = RegrasColeta::qtd_golpe(chance, s_.acaso);
    const Valor regra_esterco = animais["faunaEsterco"];
    const std::string esterco = regra_esterco["item"].texto();
    // The die is thrown only if the dung is a defined item. With a chance of 0.3, a draw of 0.29
    // brings it and 0.3 does not.
    bool veio_esterco = RegrasItens::def(esterco).eh_dic() && s_.acaso() < regra_esterco["chance"].real();

    Valor prof;
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            const Valor mochila = ch.lista_em("inventory");
            // Room is checked before anything is written, so a full bag refuses with the character
            // unchanged.
            if (!RegrasItens::cabe(mochila, item, qtd)) return "Mochila cheia.";
            RegrasItens::por(mochila, item, qtd);
            // Dung that finds no room does not spoil the skinning: the flag falls to false, and
            // neither log nor answer mentions it.
            veio_esterco = veio_esterco && RegrasItens::por(mochila, esterco, 1) > 0;
            const Valor profissoes = ch.dic_em("professions");
            // Whoever skins for the first time gets the trade here, since the experience is added
            // to it next.
            if (!profissoes[PROFISSAO].eh_dic()) profissoes.por(PROFISSAO, dic({{"level", 1}, {"xp", 0}}));
            // With a base of 10 and 2 per level, an animal in the band of level 5 would give 10 +
            // 2 * 5 = 20.
            prof = s_.progresso->dar_xp_prof(
                ch, PROFISSAO, regras().xp_base + regras().xp_por_nivel * regras().faixa(nivel).nivel);
            s_.progresso->evento(ch,
                                 dic({{"t", "esfolar"}, {"item", item}, {"alvo", corpo->fauna}, {"qtd", 1}}));
            return "";
        },
        {.motivo = "esfolar"});
    if (r.tem("erro")) return r;
    ColetaServidor::trabalhou(cx, dur);

    const RegrasColeta::Limite limite = limite_de(nivel);
    // Must come before the log and the answer, as both read the charges that are left after this
    // skinning.
    gastar(*corpo, limite, MundoServidor::jid(*cx));
    s_.banco.registrar(cx, "coureiro:esfolar",
                       frase("%s: %s → %d× %s%s (cargas %s/%s)", cx->pers->nome, corpo->nome, qtd, item,
                             veio_esterco ? " + esterco" : "", corpo->cargas_esf, limite.max));
    return feito(
        {{"item", item},
         {"nome", couro["name"]},
         {"qtd", qtd},
         {"esterco", veio_esterco
                         ? dic({{"item", esterco}, {"nome", RegrasItens::def(esterco)["name"]}, {"qtd", 1}})
                         : Valor()},
         {"prof", prof},
         {"versao", r["versao"]},
         {"restam", corpo->cargas_esf},
         {"max", limite.max}});
}

// The animal comes back when its hide has grown, and its body stays while somebody works on it.
void Esfolar::gastar(MobDoServidor& corpo, const RegrasColeta::Limite& limite, const std::string& quem) {
    // The first skinning fills the charges. With a limit of 3 it sets 3 and leaves 2; the third
    // leaves 0, which names the last skinner and makes the wait that of a new hide.
    if (corpo.cargas_esf < 0) corpo.cargas_esf = limite.max;
    --corpo.cargas_esf;
    double espera = RegrasDeMonstros::agora().corpo_esfolando_ms;
    if (corpo.cargas_esf < 1) {
        corpo.esfolado = quem;
        espera = RegrasColeta::carga_ms(limite, s_.acaso);
    }
    // The return is only ever put off, never brought forward: if it was due in 20 s and the wait
    // is 30 s, it becomes 30 s; if it was due in 60 s, it stays so.
    corpo.renasce_em = std::max(corpo.renasce_em, JS::agora() + espera);
}
