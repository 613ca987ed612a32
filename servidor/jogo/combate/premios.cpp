/*
 * Pays out a batch of kills: experience, coins, items, quest progress and bestiary milestones,
 * first to the killer and then to the party members near him. `dar` settles once for the batch who
 * is near and how loot is dealt, then runs `uma` for each kill inside a single change of the
 * killer's record. What falls to others is merely gathered there, in `de_outros` and
 * `para_o_grupo`, and is paid afterwards, each person in a change of his own. If the killer's
 * change fails, nobody is paid and nothing is announced.
 */
#include "servidor/jogo/combate/premios.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/bestiario/regras_bestiario.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/texto.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

// Stand in when the "party" settings leave out the radius or the level gap. The radius is in tiles
// and is multiplied by `TILE` before it meets a distance.
constexpr double RAIO_TILES = 40, DIF_NIVEIS = 20;

std::string n(double v) { return texto_de_numero(JS::round(v)); }

// Gets the `modo` that `dono_do_saque` put down, one of four, so the last branch stands for
// "ultimo".
std::string nome_do_modo(const std::string& modo) {
    if (modo == "lider") return "Líder";
    if (modo == "aleatorio") return "Aleatório";
    return modo == "sequencia" ? "Sequência" : "Último golpe";
}

// A common thing and one without rarity both give nothing. The leading space lets callers append
// the result directly to a name.
std::string rara(const Valor& it) {
    const std::string r = it["meta"]["rarity"].texto();
    return r.empty() || r == "Comum" ? "" : " (" + r + ")";
}
std::string ganho(const Valor& it) {
    return "+" + n(it["q"].real()) + " " + RegrasItens::nome(it["id"].vista()) + rara(it);
}

// Counts in his record, too, how often quests have helped him: a quest's elite is a deed only while one still does.
Valor evento_de(const Morte& m, const Valor& ch) {
    const Valor& t = m.tipo["t"];
    const Valor e = dic({{"t", "matar"},
                         {"nome", t["name"]},
                         {"familia", t["familia"]},
                         {"nivel", t["level"]},
                         {"elite", JS::v(m.tipo["elite"]) || t["category"].vista() == "elite"},
                         {"naval", JS::v(m.tipo["naval"])}});
    // The event depends on the hero's own record, so it is built anew for each hero and cannot be
    // shared within a party.
    if (m.sem_drop && !RegrasMissoes::ajudou(ch, RegrasMissoes::venceu_elite(t["name"]))) e.por("missao", "*");
    return e;
}

constexpr double ATIVO_MS = MINUTO_MS;  // who did nothing for so long has no part in it

bool no_teto(const Valor& ch) { return Personagem::nivel(ch) >= RegrasCombate::nivel_max(); }

void receber_bronze(const Valor& ch, double quanto) {
    if (quanto > 0) RegrasItens::receber(ch, quanto);
}

}  // namespace

// --- who shares ---

Premios::Perto Premios::grupo_perto(const Conexao::Ref& cx) {
    // A member is kept if he is online, alive, lately active, close by, not of the other faction
    // and near in level. The killer himself is not in the list, though he counts for `mult`.
    const auto party = s_.social->party_de(cx->pers_id());
    const auto& eu = cx->estado<Presenca>().pos;
    // Without a party or a position the default goes back: nobody near, and a multiplier of 1.
    if (!party || !eu) return {};
    const Valor regra = dados().obter("game")["party"];
    const double raio = regra["xpRaioTiles"].real(RAIO_TILES) * TILE,
                 dif = regra["xpDifNiveis"].real(DIF_NIVEIS);
    Perto r;
    for (const int64_t id : party->online) {
        const auto outro = s_.presentes.do_personagem(id);
        if (!outro || outro == cx || !outro->ch.eh_dic() || s_.vida->morto(outro) ||
            !em_luta::agiu_ha(outro, ATIVO_MS))
            continue;
        const auto& la = outro->estado<Presenca>().pos;
        // The map is compared first, since a distance between two maps means nothing.
        if (!la || la->mapa != eu->mapa || la->distancia(*eu) > raio) continue;
        const std::string &minha = cx->pers->faccao, &dele = outro->pers->faccao;
        // Factions part two heroes when both have one; an empty faction on either side passes.
        if (!minha.empty() && !dele.empty() && minha != dele) continue;
        // A gap of exactly `dif` still passes: with 20, a hero of level 50 shares with one of
        // level 30 but not of 29. Zero or less switches the check off.
        if (dif > 0 && std::abs(Personagem::nivel(cx->ch) - Personagem::nivel(outro->ch)) > dif) continue;
        r.outros.push_back(outro);
    }
    const Valor& partes = regra["xpShare"];
    // The list goes by head count, the killer included. With two others near and four entries,
    // min(4, 3) - 1 takes index 2; a bigger group than the list knows keeps its last entry.
    if (!r.outros.empty() && partes.eh_lista())
        r.mult = partes[std::min(partes.tamanho(), r.outros.size() + 1) - 1].real(1);
    return r;
}

// The answer holds a function that is asked once for each item and each pile of coins, so that the
// random and the turn mode can name somebody else every time. The functions copy what they need,
// because they outlive the locals here.
Premios::Dono Premios::dono_do_saque(const Conexao::Ref& cx, const Perto& perto) {
    const auto party = s_.social->party_de(cx->pers_id());
    if (!party || party->loot == "ultimo") return {"ultimo", [cx] { return cx; }};
    std::vector<Conexao::Ref> quem{cx};
    quem.insert(quem.end(), perto.outros.begin(), perto.outros.end());
    const auto lugar = [&](const Conexao::Ref& c) {
        return std::ranges::find(party->membros, c->pers_id()) - party->membros.begin();
    };
    // Puts killer and neighbours in the order of the party's member list, so that a turn number
    // points to the same person whoever struck the blow.
    std::ranges::stable_sort(quem, {}, lugar);
    if (party->loot == "lider") {
        // A leader who is not near does not collect: the killer keeps the things instead.
        const auto lider = std::ranges::find(quem, party->lider, [](const auto& c) { return c->pers_id(); });
        return {"lider", [dono = lider == quem.end() ? cx : *lider] { return dono; }};
    }
    if (party->loot == "aleatorio")
        return {"aleatorio", [this, quem] { return quem[s_.acaso.qual(quem.size())]; }};
    // The count is the party's, not the batch's. A count of 7 among three people gives index 1;
    // without a counter it is index 0 every time.
    return {"sequencia",
            [quem, seq = party->seq] { return quem[static_cast<size_t>(seq ? seq() : 0) % quem.size()]; }};
}

// --- one kill, inside the killer's change ---

Valor Premios::marcos(const Valor& ch, const Valor& t, double antes) {
    // Needs `antes` to be read before the kill's event went through `evento`, and to be called
    // after it: the milestones between the two counts are those just crossed.
    const std::string nome = t["name"].texto();
    const Valor r = lista();
    for (const Valor& m : RegrasBestiario::cruzou(antes, RegrasBestiario::mortes(ch, nome))) {
        const Valor e =
            dic({{"nome", nome}, {"kills", m["kills"]}, {"texto", RegrasBestiario::texto(m, nome)}});
        // A monster of 40 experience with an `xpMult` of 5 gives 200. At the level cap the
        // milestone is still listed, without experience; the cap is looked at again for each one.
        if (JS::v(m["xpMult"]) && !no_teto(ch)) {
            const double xp = JS::round(t["xp"].real() * m["xpMult"].real());
            RegrasCombate::somar_xp(ch, xp);
            e.por("xp", xp);
        }
        if (const Valor titulo = RegrasBestiario::titulo(m, nome); !titulo.nulo()) e.por("titulo", titulo);
        r.juntar(e);
    }
    return r;
}

// Works on `ch`, the killer's record inside the change that `dar` has open, and returns the line
// that his game is shown for this kill.
Valor Premios::uma(const Conexao::Ref& cx, const Valor& ch, const Morte& m, double mult, const Dono& dono,
                   std::vector<DeOutro>& de_outros, double& para_o_grupo) {
    const Valor& t = m.tipo["t"];
    // Must be read before `evento` below, for both the drop bonus and `marcos` go by the count
    // without this kill.
    const double antes = RegrasBestiario::mortes(ch, t["name"].vista());
    // A kill in a quest's dungeon keeps this empty loot, yet still runs through the events and the
    // hunting experience below.
    Valor saque = dic({{"itens", lista()}, {"bronze", 0}, {"xp", 0}});
    if (!m.missao) {
        RegrasCombate::Saque como;
        como.bonus = RegrasCombate::bonus_perg(ch, "drop") + RegrasBestiario::bonus(antes).drop;
        como.nivel = Personagem::nivel(ch);
        if (const auto& pos = cx->estado<Presenca>().pos; pos && pos->mapa.starts_with("masm:"))
            como.masm = pos->mapa.substr(5);
        saque = RegrasCombate::saque(m.tipo, como, s_.acaso);
    }
    // Finds or opens the share of another person. The reference holds until the next share is
    // opened, as the vector may move then, so it is used at once and not kept.
    const auto outro = [&](const Conexao::Ref& de) -> DeOutro& {
        const auto ja = std::ranges::find(de_outros, de, &DeOutro::cx);
        return ja != de_outros.end() ? *ja : de_outros.emplace_back(DeOutro{.cx = de});
    };

    const Valor itens = lista(), mochila = ch.lista_em("inventory");
    bool cheia = false;
    if (!m.sem_drop)
        for (const Valor& it : saque["itens"].elementos()) {
            const std::string id = it["id"].texto();
            // Attributes are settled before the owner is known, so the piece is complete whether
            // it goes into this bag or into somebody else's.
            if (RegrasItens::de_vestir(RegrasItens::def(id)) && RegrasItens::pilha(id) <= 1)
                it.por("meta", RegrasItens::garantir_attrs(id, it["meta"], s_.acaso));
            // Merely set aside: whether it fits his bag is found out in `dar_aos_outros`, inside
            // his own change.
            if (const auto de = dono.proximo(); de != cx) {
                outro(de).itens.juntar(it);
                continue;
            }
            const double q = it["q"].real(1);
            double coube = 0;
            // A thing that does not fit whole gets a second try through `por_missao` if it has no
            // `meta`. `coube` is how much really went in.
            if (RegrasItens::cabe(mochila, id, q, it["meta"]))
                coube = RegrasItens::por(mochila, id, q, it["meta"]);
            else if (it["meta"].nulo())
                coube = RegrasItens::por_missao(ch, id, q);
            cheia = cheia || coube < q;
            if (coube <= 0) continue;
            // The line shows what he got and not what dropped: of 5 with room for 2, `q` becomes 2
            // and `cheia` is set.
            it.por("q", coube);
            itens.juntar(it);
        }

    const double base = saque["xp"].real() * mult;
    // The scroll bonus is personal and comes on top of the shared base. Loot of 100 with a
    // multiplier of 0.8 gives a base of 80; a bonus of 0.5 makes 120 for the killer, while 80 goes
    // to the party's sum.
    const double xp =
        no_teto(ch) ? 0 : std::max(0.0, JS::round(base * (1 + RegrasCombate::bonus_perg(ch, "xp"))));
    // Added even when the killer is at the level cap, so his party still earns from the kill.
    para_o_grupo += base;
    if (xp > 0) s_.progresso->dar_xp(ch, xp, false);
    if (!JS::v(m.tipo["naval"])) s_.progresso->dar_xp_prof(ch, "caca", RegrasCombate::xp_caca(t));
    const Valor r = evento_de(m, ch);
    s_.progresso->evento(ch, r);
    const Valor bes = m.missao ? lista() : marcos(ch, t, antes);
    s_.pvp->expiar(ch, xp);

    double bronze = m.sem_drop ? 0 : saque["bronze"].real();
    // Coins are one more turn of the same dealing, and go whole to one person. The exchange
    // empties `bronze`, so that neither the killer's purse nor his line counts them again. An
    // empty pile uses up no turn.
    if (bronze > 0)
        if (const auto de = dono.proximo(); de != cx) outro(de).bronze += std::exchange(bronze, 0);
    receber_bronze(ch, bronze);

    // The event now becomes the line for the killer's game, which has no need of its kind.
    r.tirar("t");
    r.por("id", m.id), r.por("itens", itens), r.por("bronze", bronze), r.por("xp", xp);
    r.por("xpBase", saque["xp"]);
    if (cheia) r.por("cheia", true);
    if (!bes.vazio()) r.por("bes", bes);
    return r;
}

// --- the whole batch ---

void Premios::dar(const Conexao::Ref& cx, const std::vector<Morte>& mortes) {
    const Perto perto = grupo_perto(cx);
    const Dono dono = dono_do_saque(cx, perto);
    em_luta::venceu(cx);
    std::vector<DeOutro> de_outros;
    double para_o_grupo = 0;
    const Valor lista_de = lista();
    // Asks for no notice of its own, because "mob:mortes" below brings the new version, level,
    // experience and professions.
    const Valor r =
        s_.mex->mexer(cx->pers_id(),
                      [&](const Valor& ch) {
                          for (const Morte& m : mortes)
                              lista_de.juntar(uma(cx, ch, m, perto.mult, dono, de_outros, para_o_grupo));
                      },
                      {.motivo = "combate", .sem_aviso = true});
    if (r.tem("erro")) return;

    dar_aos_outros(cx, dono, de_outros);
    dar_ao_grupo(cx, perto, mortes, para_o_grupo);
    s_.rede.avisar(cx, "mob:mortes",
                   dic({{"versao", r["versao"]},
                        {"nivel", cx->ch["level"]},
                        {"xp", cx->ch["xp"]},
                        {"profs", cx->ch["professions"]},
                        {"l", lista_de}}));
    const Valor marcos_ = lista();
    for (const Valor& e : lista_de.elementos()) {
        for (const Valor& b : e["bes"].elementos()) marcos_.juntar(b);
        std::vector<std::string> itens;
        for (const Valor& it : e["itens"].elementos())
            itens.push_back(n(it["q"].real()) + "× " + it["id"].texto() + rara(it));
        // Lists what the killer himself kept; what went to others is logged in `dar_aos_outros`.
        s_.banco.registrar(cx, "mob:morte",
                           cx->pers->nome + ": " + e["nome"].texto() + (JS::v(e["elite"]) ? " (elite)" : "") +
                               " → +" + n(e["xp"].real()) + " XP, +" + n(e["bronze"].real()) + " ouro" +
                               (itens.empty() ? "" : ", " + texto::juntos(itens)));
    }
    if (!marcos_.vazio()) s_.rede.avisar(cx, "bestiario", dic({{"l", marcos_}}));
}

// Each person gets a change of his own, so one that fails is passed over and holds up nobody else.
void Premios::dar_aos_outros(const Conexao::Ref& cx, const Dono& dono,
                             const std::vector<DeOutro>& de_outros) {
    std::vector<std::string> resumo;
    const std::string modo = nome_do_modo(dono.modo);
    for (const DeOutro& o : de_outros) {
        const Valor recebidos = lista();
        std::vector<std::string> veio, todos, perdidos, perdidos_id;
        const Valor r = s_.mex->mexer(
            o.cx->pers_id(),
            [&](const Valor& ch) {
                const Valor mochila = ch.lista_em("inventory");
                for (const Valor& it : o.itens.elementos()) {
                    const std::string id = it["id"].texto();
                    todos.push_back(RegrasItens::nome(it["id"].vista()));
                    // Unlike the killer's own things, these go in whole or are lost; there is no
                    // second try.
                    if (RegrasItens::cabe(mochila, id, it["q"].real(1), it["meta"])) {
                        RegrasItens::por(mochila, id, it["q"].real(1), it["meta"]);
                        recebidos.juntar(it);
                        veio.push_back(ganho(it));
                    } else {
                        perdidos.push_back(RegrasItens::nome(it["id"].vista())), perdidos_id.push_back(id);
                    }
                }
                receber_bronze(ch, o.bronze);
            },
            {.motivo = "saque-grupo"});
        if (r.tem("erro")) continue;
        if (o.bronze > 0) veio.push_back("+" + n(o.bronze) + " ouro"), todos.push_back(n(o.bronze) + " ouro");
        if (!veio.empty())
            s_.rede.avisar(
                o.cx, "aviso",
                dic({{"texto",
                      "Saque do grupo (" + modo + "): " + texto::juntos(veio) + "." +
                          (perdidos.empty() ? ""
                                            : " Mochila cheia: perdeu " + texto::juntos(perdidos) + ".")},
                     {"saqueGrupo", dic({{"itens", recebidos}, {"bronze", o.bronze}, {"modo", dono.modo}})},
                     {"soLog", true}}));
        resumo.push_back(o.cx->pers->nome + ": " + texto::juntos(todos));
        s_.banco.registrar(o.cx, "saque:grupo",
                           o.cx->pers->nome + " recebeu de " + cx->pers->nome + " (" + dono.modo +
                               "): " + texto::juntos(veio) +
                               (perdidos_id.empty() ? "" : " | perdeu " + texto::juntos(perdidos_id)));
    }
    if (!resumo.empty())
        s_.rede.avisar(
            cx, "aviso",
            dic({{"texto", "Saque do grupo (" + modo + ") — " + texto::juntos(resumo, " · ") + "."},
                 {"soLog", true}}));
}

// `xp` is the sum of the killer's bases, and each neighbour gets all of it, not a slice: with 80
// in the sum and a bonus of 0.25 he gets 100, whatever the others get.
void Premios::dar_ao_grupo(const Conexao::Ref& cx, const Perto& perto, const std::vector<Morte>& mortes,
                           double xp) {
    std::vector<std::string> nomes;
    for (const Morte& m : mortes) nomes.push_back(m.tipo["t"]["name"].texto());
    for (const Conexao::Ref& outro : perto.outros) {
        double dele = 0;
        const Valor marcos_ = lista(), mortos = lista();
        const Valor r = s_.mex->mexer(
            outro->pers_id(),
            [&](const Valor& ch) {
                for (const Morte& m : mortes) {
                    // Read before `evento`, as in `uma`, so that `marcos` sees this kill as new.
                    const double antes = RegrasBestiario::mortes(ch, m.tipo["t"]["name"].vista());
                    const Valor e = evento_de(m, ch);
                    mortos.juntar(e);
                    s_.progresso->evento(ch, e);
                    if (m.missao) continue;
                    const Valor novos = marcos(ch, m.tipo["t"], antes);
                    for (const Valor& b : novos.elementos()) marcos_.juntar(b);
                }
                // The kills above have counted by now. `dele` stays 0, and the notice below then
                // names the kill without any experience.
                if (no_teto(ch)) return;
                dele = std::max(0.0, JS::round(xp * (1 + RegrasCombate::bonus_perg(ch, "xp"))));
                if (dele > 0) s_.progresso->dar_xp(ch, dele, false);
                s_.pvp->expiar(ch, dele);
            },
            {.motivo = "xp-grupo"});
        if (r.tem("erro")) continue;
        if (!marcos_.vazio()) s_.rede.avisar(outro, "bestiario", dic({{"l", marcos_}}));
        const std::string derrotou =
            cx->pers->nome + (dele > 0 ? "" : " (grupo)") + " derrotou " + texto::juntos(nomes);
        s_.rede.avisar(
            outro, "aviso",
            dic({{"texto", dele > 0 ? "+" + n(dele) + " XP do grupo (" + derrotou + ")." : derrotou + "."},
                 {"mortos", mortos},
                 {"xp", dele},
                 {"soLog", true}}));
        if (dele > 0)
            s_.banco.registrar(outro, "xp:grupo",
                               outro->pers->nome + ": +" + n(dele) + " XP (grupo de " + cx->pers->nome +
                                   ", " + std::to_string(perto.outros.size() + 1) + " perto)");
    }
}
