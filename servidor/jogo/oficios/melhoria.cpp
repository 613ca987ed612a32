/*
 * Changes gear that already exists: shows or redraws its lines, raises its +N, melts equal pieces
 * into a better one, and sets or removes runes and enchantments. Apart from fusion, which works on
 * places of the bag, the handlers find the piece through `a.peca` and write into its `meta`, which
 * belongs to the hero's record. The usual order is to find the piece, check the request, spend
 * what it costs and only then write. Stones, runes and materials come out of the bag, and luck
 * comes from the Atendimento.
 */
#include "servidor/jogo/oficios/melhoria.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_fusao.h"

namespace {

Valor ajuste(const char* qual) { return dados().obter("game")[qual]; }

// Tests and takes in one go: false means that the item was not there to take.
bool gasta(const Atendimento& a, std::string_view id) { return RegrasItens::tirar(a.ch["inventory"], id, 1); }

// The place in a list that a request names; -1 for anything else.
int64_t lugar(const Valor& n, size_t quantos) {
    // With 3 places, 2 passes, while 3, 1.5 and a text all give -1.
    const double i = n.real(-1);
    return i >= 0 && i < static_cast<double>(quantos) && i == std::floor(i) ? static_cast<int64_t>(i) : -1;
}

// What one more step has come to.
Valor degrau(const Atendimento::Peca& peca, double de, double para, bool protegida, const Valor& aux) {
    // Writes the new level into the piece before reporting it. From 5, reaching 6 is `sucesso`,
    // falling lower is `voltou`, and staying at 5 is neither.
    peca.meta.por("mel", para);
    const Valor r = dic({{"id", peca.id},
                         {"de", de},
                         {"para", para},
                         {"sucesso", para > de},
                         {"naoRegredir", protegida},
                         {"voltou", para < de},
                         {"aux", aux}});
    if (para > de) r.por("evento", dic({{"t", "melhorar"}}));
    return r;
}

}  // namespace

// --- its lines ---

// Finding the piece gives it its lines.
Valor Melhoria::revelar(const Atendimento& a) {
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    // A piece without lines answers with an empty list, not null.
    return dic({{"attrs", JS::nz(peca.meta["attrs"], lista())}});
}

Valor Melhoria::reforjar(const Atendimento& a) {
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    const Valor linhas = peca.meta["attrs"], def = RegrasItens::def(peca.id);
    const int64_t qual = lugar(a.m["idx"], linhas.tamanho());
    // `qual` is tested first because -1 must not be used as an index. Lines marked `conj` are
    // fixed.
    if (qual < 0 || def.nulo() || JS::v(linhas[qual]["conj"]))
        return recusa("Essa linha não pode ser reforjada.");

    const Valor custo = RegrasItens::reforjar_custo(peca.id);
    const std::string material = custo["barra"].texto();
    const double quer = custo["qtd"].real(), falta = quer - RegrasItens::contar(a.ch["inventory"], material);
    if (material.empty() || quer < 1) return recusa("Este ferreiro não reforja no momento.");
    if (falta > 0) return recusa(frase("Faltam %s %s.", falta, RegrasItens::nome(material)));
    std::vector<std::string> menos;
    // All present attributes are left out of the draw, the one being replaced too, so a reforge
    // neither repeats nor doubles one.
    for (const Valor& l : linhas.elementos()) menos.push_back(l["k"].texto());
    // Drawn before paying: if no other attribute is left, nothing has been spent yet.
    const Valor nova = RegrasItens::attr_sortear(def, menos, a.acaso);
    if (nova.nulo()) return recusa("Não há outro atributo para sortear.");
    if (const std::string nao = a.pagar(custo["bronze"].real()); !nao.empty()) return recusa(nao);
    // The amount was counted above and nothing has touched the bag since, so the result needs no
    // look.
    RegrasItens::tirar(a.ch["inventory"], material, quer);

    const Valor antes = linhas[qual];
    linhas.por(static_cast<size_t>(qual), nova);
    // `nova` now belongs to the piece, so the answer gets a clone.
    return dic({{"antes", antes}, {"nova", nova.clonar()}});
}

// --- +N ---

Valor Melhoria::melhorar(const Atendimento& a) {
    const Valor regra = ajuste("melhoria"), pedras = regra["pedras"];
    // Without an `ativo` setting the upgrade counts as switched on.
    if (!regra.eh_dic() || !regra["ativo"].logico(true)) return recusa("A melhoria está desligada.");
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    const std::string categoria = RegrasItens::mel_cat(RegrasItens::def(peca.id));
    if (categoria.empty()) return recusa("Esse item não pode ser melhorado (só arma, armadura e acessório).");
    // At the maximum, 20 unless set otherwise, it stops here before any stone is spent.
    const double n = RegrasItens::mel_nivel(peca.meta), maximo = JS::ou(regra["max"], 20);
    if (n >= maximo) return recusa(frase("Esse item já está no máximo (+%d).", maximo));

    const std::string perfeita = regra["pedrasChance"]["perfeita"].texto();
    // The perfect stone skips luck and always gives one step, so neither the ordinary nor the
    // protecting stone is taken. If none is configured, the request goes on as an ordinary
    // upgrade.
    if (a.m["perfeita"].logico() && !perfeita.empty()) {
        if (!gasta(a, perfeita)) return recusa(frase("Você não tem %s.", RegrasItens::nome(perfeita)));
        const Valor r = degrau(peca, n, n + 1, false, dic({{"chance", 1}, {"pedra", perfeita}}));
        r.por("perfeita", true);
        return r;
    }

    const std::string pedra = pedras[categoria].texto(), protetora = pedras["naoRegredir"].texto();
    const bool protegida = a.m["naoRegredir"].logico();
    if (RegrasItens::def(pedra).nulo()) return recusa("Pedra de melhoria não configurada.");
    if (!gasta(a, pedra)) return recusa(frase("Você precisa de %s.", RegrasItens::nome(pedra)));
    // The protecting stone is spent whatever the draw brings, even on success.
    if (protegida && !gasta(a, protetora))
        return recusa(frase("Você não tem %s.",
                            protetora.empty() ? "a Pedra Protetora" : RegrasItens::nome(protetora)));
    // The chance is that of the level aimed at: from +4 it is `mel_chance(5)`. If that is 0.5, a
    // draw of 0.42 gives +5; a draw of 0.7 keeps +4 with protection and otherwise falls to
    // `mel_queda(4)`.
    const double chance = RegrasItens::mel_chance(n + 1), sorteio = a.acaso(),
                 para = sorteio < chance ? n + 1
                        : protegida      ? n
                                         : RegrasItens::mel_queda(n);
    return degrau(peca, n, para, protegida,
                  dic({{"chance", chance}, {"sorteio", sorteio}, {"pedra", pedra}, {"nr", protegida}}));
}

// --- several into one ---

Valor Melhoria::fusao(const Atendimento& a) {
    const Valor bolsa = a.ch["inventory"];
    if (!RegrasFusao::ativa()) return recusa("A fusão está desligada.");
    std::vector<int64_t> lugares;
    // Bad and repeated places are dropped without a word: 3, 3, 7 and 99 in a bag of 30 leave 3
    // and 7. Repeats must go, or one piece would be counted twice.
    for (const Valor& s : a.m["slots"].elementos())
        if (const int64_t i = lugar(s, bolsa.tamanho());
            i >= 0 && std::ranges::find(lugares, i) == lugares.end())
            lugares.push_back(i);
    if (lugares.size() < 2) return recusa("Escolha os itens para fundir.");
    for (const int64_t i : lugares) {
        if (!bolsa[i]["id"].eh_texto()) return recusa("Item não encontrado.");
        if (RegrasItens::travado(bolsa[i]["meta"])) return recusa(RegrasItens::MSG_TRAVADO);
    }

    // The first piece named is the measure for the others. It is held in its own Valor and is
    // still read after its place has been emptied.
    const Valor um = bolsa[lugares.front()];
    const std::string de = RegrasFusao::raridade(um), vira = RegrasFusao::vira(de);
    if (!RegrasFusao::serve(um["id"].vista())) return recusa("Só armas, armaduras e acessórios se fundem.");
    if (std::ranges::any_of(lugares, [&](int64_t i) {
            return bolsa[i]["id"] != um["id"] || RegrasFusao::raridade(bolsa[i]) != de;
        }))
        return recusa("Os itens têm que ser iguais: o mesmo item e a mesma raridade.");
    const double quer = RegrasFusao::precisa(de);
    if (quer <= 0) return recusa(frase("Itens %s não se fundem mais.", de));
    // The number must match exactly: too many pieces are refused as well, so none is melted for
    // nothing.
    if (static_cast<double>(lugares.size()) != quer)
        return recusa(frase("Precisa de %s itens %s iguais.", quer, de));

    double mel = 0;
    // Keeps the highest +N, not the sum: +2, +5 and +0 give 5. Emptying the places here also makes
    // room for the result.
    for (const int64_t i : lugares) {
        mel = std::max(mel, RegrasItens::mel_nivel(bolsa[i]["meta"]));
        bolsa.por(static_cast<size_t>(i), Valor());
    }
    // Starts from a fresh meta, so the lines, runes and enchantments of the melted pieces do not
    // carry over.
    const Valor meta = dic({{"rarity", vira}});
    if (mel > 0 && ajuste("herancaMelhoria")["ativo"].logico(true)) meta.por("mel", mel);
    if (const std::string nao = a.dar(um["id"].vista(), 1, meta); !nao.empty()) return recusa(nao);
    return dic(
        {{"item", um["id"]}, {"de", de}, {"raridade", vira}, {"usados", quer}, {"meta", meta.clonar()}});
}

// --- runes and enchantments ---

// A rune that lies there already is lost.
Valor Melhoria::engastar(const Atendimento& a) {
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    const std::string runa = a.m["gema"].texto();
    if (!JS::v(RegrasItens::def(runa)["gema"])) return recusa("Isso não é uma runa.");
    // The number of sockets is read from the piece's own meta; without one it is 0 and refused.
    const auto quantos = static_cast<size_t>(peca.meta.eh_dic() ? RegrasItens::encaixes(peca.meta) : 0);
    if (!quantos) return recusa("Este item não tem encaixe (só Raro, Épico e Heroico).");
    const int64_t qual = lugar(a.m["idx"], quantos);
    if (qual < 0) return recusa("Encaixe inválido.");
    if (!gasta(a, runa)) return recusa("Você não tem essa runa.");
    const Valor gemas = peca.meta.lista_em("gemas");
    // Brought to the full number of sockets first, so that `qual` is a valid place even if no rune
    // was ever set.
    gemas.redimensionar(quantos);
    gemas.por(static_cast<size_t>(qual), runa);
    return dic({{"evento", dic({{"t", "gema"}})}});
}

Valor Melhoria::desengastar(const Atendimento& a) {
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    const Valor gemas = peca.meta["gemas"];
    const int64_t qual = lugar(a.m["idx"], gemas.tamanho());
    // A bad place and an empty socket both end as an empty text and share one refusal.
    const std::string runa = qual < 0 ? "" : gemas[qual].texto();
    if (runa.empty()) return recusa("Não há runa nesse encaixe.");
    // The rune goes into the bag before the socket is cleared, so with a full bag it stays where
    // it is.
    if (const std::string nao = a.dar(runa); !nao.empty()) return recusa(nao);
    // Emptied, not removed, so that runes in later sockets keep their places.
    gemas.por(static_cast<size_t>(qual), Valor());
    return dic({{"gema", runa}});
}

Valor Melhoria::encantar(const Atendimento& a) {
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    if (RegrasItens::def(peca.id)["use"].vista() != "equip") return recusa("Só equipamentos se encantam.");
    const std::string encanto = a.m["enc"].texto();
    if (!JS::v(RegrasItens::def(encanto)["encant"])) return recusa("Isso não é um encantamento.");
    if (!gasta(a, encanto)) return recusa("Você não tem esse encantamento.");
    // One enchantment for each piece: an earlier one is overwritten and not given back.
    peca.meta.por("encant", encanto);
    return dic({{"evento", dic({{"t", "encantar"}})}});
}

Valor Melhoria::desencantar(const Atendimento& a) {
    const auto peca = a.peca(a.m["ref"]);
    if (!peca.nao.empty()) return recusa(peca.nao);
    // Read before it is removed, because the answer still names it.
    const Valor encanto = peca.meta["encant"];
    if (!JS::v(encanto)) return recusa("Esse item não tem encantamento.");
    peca.meta.tirar("encant");
    // The enchantment does not return to the bag, unlike a rune taken out, and `destruido` tells
    // the player so.
    return dic({{"encant", encanto}, {"destruido", true}});
}
