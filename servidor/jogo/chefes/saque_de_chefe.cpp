/*
 * Settles what a fallen boss is worth to those who fought it. `pagar` goes over them in the order
 * in which they came, and either tells one why he gets nothing or calls `dar`, which draws his
 * loot and books it in a single change of his record. Where the dungeon shares by dice, `repartir`
 * has drawn and thrown for one pile before that, and `dar` hands out what each has won there. What
 * the bag cannot hold stays in the record until `entregar` is called for a connected player. News
 * of the loot waits for the database to be written.
 */
#include "servidor/jogo/chefes/saque_de_chefe.h"

#include <algorithm>
#include <functional>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/personagem.h"
#include "comum/regras/chefes/regras_chefes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/masmorras/masmorras_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

// Used when the table sets no `saqueParteMin`. With a `base` of 20000 it asks for 200 of damage
// and healing together: 150 and 50 are enough, 199 in all is not.
constexpr double PARTE_MIN = 0.01;
constexpr double DE_CARONA = 10;  // who is farther below the boss was brought along
// How often a tie is thrown again before the first of those still tied takes the piece, and the
// highest throw.
constexpr int NOVAS_RODADAS = 20, LADOS = 100;
// Serves twice: as the refusal that `mudar` returns and as the `motivo` sent to the player. `dar`
// recognises the refusal by this text.
constexpr const char* JA = "ja";

Valor bosses() { return dados().obter("bosses"); }
Valor masmorras() { return dados().obter("masmorras"); }

Valor item(std::string_view id, double q, const char* de) { return dic({{"id", id}, {"q", q}, {"de", de}}); }
bool equipamento(std::string_view id) { return RegrasItens::de_vestir(RegrasItens::def(id)); }

// Into his bag. What finds no room there waits for him, and stands last in the list.
Valor guardar(const Valor& ch, const Valor& itens, Acaso& acaso) {
    // `mochila` is the list inside the record, not a copy: what goes in counts at once when room
    // for the next piece is asked.
    const Valor mochila = ch.lista_em("inventory"), coube = lista(), espera = lista();
    for (const Valor& it : itens.elementos()) {
        const std::string id = it["id"].texto();
        // Gear that does not stack gets its attributes before it is placed, so the bag, the
        // waiting list and the message all speak of the same piece.
        if (equipamento(id) && RegrasItens::pilha(id) <= 1)
            it.por("meta", RegrasItens::garantir_attrs(id, it["meta"], acaso));
        if (RegrasItens::cabe(mochila, id, it["q"].real(1), it["meta"])) {
            RegrasItens::por(mochila, id, it["q"].real(1), it["meta"]);
            coube.juntar(it);
            continue;
        }
        // Only id, quantity and meta wait in the record. The mark `guardado` is for the returned
        // list, from which the messages are written.
        ch.lista_em("saqueChefe").juntar(dic({{"id", id}, {"q", it["q"]}, {"meta", it["meta"]}}));
        it.por("guardado", true);
        espera.juntar(it);
    }
    for (const Valor& it : espera.elementos()) coube.juntar(it);
    return coube;
}

// For the log, or as players read it.
std::string em_linha(const Valor& itens, bool para_ele = false) {
    // Each entry brings its own leading comma, so the result can follow other text directly and an
    // empty list adds nothing. Two of item x with rarity Comum give ", 2× x (Comum)".
    std::string r;
    for (const Valor& it : itens.elementos()) {
        const std::string id = it["id"].texto(), rara = it["meta"]["rarity"].texto();
        r += frase(", %s× %s", it["q"], para_ele ? RegrasItens::nome(id) : id) +
             (rara.empty() ? "" : " (" + rara + ")") +
             (para_ele && JS::v(it["guardado"]) ? " — guardado até abrir espaço no inventário" : "");
    }
    return r;
}

}  // namespace

void SaqueDeChefe::avisar(int64_t id, const Valor& d) {
    // The connection is looked up when the write is done, not now: who has left by then is passed
    // over, and who has come back is reached on his new connection.
    s_.banco.depois_de_gravar([this, id, d] {
        if (const auto cx = s_.presentes.do_personagem(id)) s_.rede.avisar(cx, "chefe:morte", d);
    });
}

// Who is in the world is read from his live record, anybody else from storage. The result is null
// when neither has him.
Valor SaqueDeChefe::ficha(int64_t id) const {
    if (const auto cx = s_.presentes.do_personagem(id)) return cx->ch;
    return s_.pers->abrir(id).value_or(Valor());
}

// Why this one gets nothing; null when he does.
const char* SaqueDeChefe::nada_para(const LutaDeChefe& l, const LutaDeChefe::Parte& p) {
    if (p.fora) return p.fora;
    // Of the life that it has for a few: in a crowd each has less to do.
    if (p.dano + p.cura < l.base * bosses()["geral"]["grupo"]["saqueParteMin"].real(PARTE_MIN))
        return "pouco";
    // Earlier deeds do not help: the last touch must lie within the pause, measured at the moment
    // of paying.
    return JS::agora() - p.tocou > RegrasChefes::pausa_ms() ? "parou" : nullptr;
}

void SaqueDeChefe::pagar(const LutaDeChefe& l) {
    const auto missao = MasmorrasServidor::masm_missao(l.mapa);
    // Outside a quest the dungeon is what follows the first colon: "a:b" gives "b". Without a
    // colon `find` gives npos, npos + 1 is 0, and the whole name stays.
    const Onde onde{missao ? missao->id : l.mapa.substr(l.mapa.find(':') + 1), missao.has_value(),
                    RegrasMasmorras::ciclo()};
    const bool dados_ = !onde.missao && masmorras()["geral"]["saqueDados"] == Valor(true);
    // An empty Monte has a null `registro`, and by that `dar` knows that each keeps his own draw.
    const Monte monte = dados_ ? repartir(l, onde) : Monte{};
    // One count for the whole fight: places are given in the order of `partes`, so it must not be
    // made anew for each.
    OuroPorCasa ouro;
    for (const LutaDeChefe::Parte& p : l.partes) {
        if (const char* motivo = nada_para(l, p))
            avisar(p.id, dic({{"chefe", l.chefe}, {"semSaque", true}, {"motivo", motivo}}));
        else
            dar(l, p, onde, monte, ouro);
    }
    for (const Conexao::Ref& cx : s_.mundo->todos_em(l.mapa))
        if (std::ranges::find(l.partes, cx->pers_id(), &LutaDeChefe::Parte::id) == l.partes.end())
            avisar(cx->pers_id(), dic({{"chefe", l.chefe}, {"semSaque", true}}));
}

void SaqueDeChefe::dar(const LutaDeChefe& l, const LutaDeChefe::Parte& p, const Onde& onde,
                       const Monte& monte, OuroPorCasa& ouro) {
    // `mudar` fills `ganho` and `cabe` while the record is being changed; the messages below read
    // them once it has succeeded.
    Valor ganho;
    bool cabe = true;
    const auto mudar = [&](const Valor& ch) -> std::string {
        const Valor levou = ch.dic_em("masmSaque");
        // Asked inside the change that also sets the mark, so a second fight in the same cycle
        // finds it. Without dice this is the only place where the cycle is checked.
        if (!onde.missao && levou[onde.masm] == Valor(onde.ciclo)) return JA;
        const double nivel = Personagem::nivel(ch);
        ganho =
            onde.missao ? dic({{"itens", lista()}, {"bronze", 0}, {"xp", 0}}) : sortear(l, onde, ch, nivel);
        // `ouro.cabe` stands last, so only someone far below the boss, with neither quest nor
        // dice, is put to it. Against a boss of level 40, a hero of level 30 passes without it and
        // one of level 29 needs a place.
        cabe = onde.missao || !monte.registro.nulo() ||
               nivel >= bosses()["chefes"][l.chefe]["nivel"].real(1) - DE_CARONA || ouro.cabe(p.rede);
        if (!cabe) ganho.por("itens", lista()), ganho.por("bronze", 0);
        // With dice only the pieces of his own draw are replaced; its bronze and experience remain
        // his.
        if (!monte.registro.nulo()) {
            const auto meu = monte.de.find(p.id);
            // Cloned because `guardar` writes attributes and marks into the pieces, and the pile
            // belongs to the whole fight.
            ganho.por("itens", meu == monte.de.end() ? lista() : meu->second.clonar());
            ganho.por("dados", monte.registro);
        }
        ganho.por("itens", guardar(ch, ganho["itens"], s_.acaso));
        if (nivel < RegrasCombate::nivel_max()) s_.progresso->dar_xp(ch, ganho["xp"].real(), false);
        RegrasItens::receber(ch, ganho["bronze"].real());

        const Valor mortes = ch.dic_em("chefes"), &nome = l.tipo["name"];
        mortes.por(l.chefe, mortes[l.chefe].real() + 1);
        const Valor caiu = dic({{"t", "chefe"}, {"alvo", l.chefe}, {"nome", nome}, {"masm", !onde.missao}});
        // In a quest's own dungeon it has little life: that is a deed only for whom a quest still helps to it.
        if (onde.missao && !RegrasMissoes::ajudou(ch, caiu)) caiu.por("missao", "*");
        ganho.por("missao", caiu["missao"]);
        s_.progresso->evento(ch, caiu);
        // The same death is reported a second time as a plain kill of the family CHEFE, with the
        // same `missao` mark, so the mark has to be settled before either event.
        s_.progresso->evento(ch, dic({{"t", "matar"},
                                      {"nome", nome},
                                      {"familia", "CHEFE"},
                                      {"nivel", bosses()["chefes"][l.chefe]["nivel"]},
                                      {"missao", caiu["missao"]}}));
        // Who got experience only keeps his prize for this cycle. With dice `cabe` is true, so
        // even one who won no piece has used it up.
        if (!onde.missao && cabe) levou.por(onde.masm, onde.ciclo);
        // Read after the experience was given, so a level gained by this very fight shows in the
        // message.
        ganho.por("nivel", ch["level"]);
        return {};
    };
    const Valor r = s_.mex->mexer(p.id, mudar, {.motivo = "chefe"});
    if (r["erro"].vista() == JA)
        return avisar(p.id, dic({{"chefe", l.chefe}, {"semSaque", true}, {"motivo", JA}}));
    // Any other refusal ends here: nothing was booked, so there is no message, mail or log entry.
    if (r.tem("erro")) return;

    const auto cx = s_.presentes.do_personagem(p.id);
    if (cx) em_luta::venceu(cx);
    if (cx && !cabe)
        s_.rede.avisar(
            cx, "aviso",
            dic({{"texto", "Deste nível, o saque do chefe vai para até quatro heróis da mesma casa."}}));
    ganho.por("chefe", l.chefe), ganho.por("versao", r["versao"]);
    ganho.por("dano", JS::round(p.dano)), ganho.por("cura", JS::round(p.cura));
    avisar(p.id, ganho);
    s_.correio->se_nao_soube(
        p.id, "Chefe derrotado",
        frase("%s caiu enquanto você estava fora. Seu saque: %s ouro, %s XP%s.", l.tipo["name"],
              fmt(ganho["bronze"].real()), fmt(ganho["xp"].real()), em_linha(ganho["itens"], true)));
    s_.banco.registrar("chefe:morte", s_.pers->conta(p.id), {},
                       frase("%s: %s (%s) → dano %s, +%s XP, +%s ouro%s", p.nome, l.tipo["name"], l.mapa,
                             ganho["dano"], ganho["xp"], ganho["bronze"], em_linha(ganho["itens"])));
}

// --- what it leaves ---

std::string SaqueDeChefe::raridade(const Valor& pesos) {
    if (pesos.vazio()) return "Comum";
    double todos = 0;
    for (const auto& [nome, peso] : pesos.itens()) todos += peso.real();
    // A point on the line of all weights, which the loop then walks down. With Comum 70 and Raro
    // 30, a draw of 0.8 gives 80; less 70 leaves 10, less 30 falls below zero, so it is Raro.
    double r = s_.acaso() * todos;
    for (const auto& [nome, peso] : pesos.itens())
        if ((r -= peso.real()) < 0) return std::string(nome);
    // Reached when no weight took `r` below zero, as when all are 0 or rounding leaves a rest; the
    // first name stands in.
    return std::string(pesos.itens()[0].chave());
}

// One piece of gear of that level, or of the highest below it that has any: that one may be for fights between players.
void SaqueDeChefe::por_peca(const Valor& itens, double ate, bool so_esse, const Valor& pesos,
                            const char* de) {
    const Valor fora = masmorras()["geral"]["saqueChefe"]["semTipos"];
    // From 12 down, with nothing at 12 and 11, the piece comes from level 10. With `so_esse` the
    // first empty level ends the search and `itens` stays as it was.
    for (double nivel = ate; nivel >= 1; --nivel) {
        auto ids = RegrasItens::equips_do_nivel(nivel, fora);
        if (ids.empty() && !so_esse) continue;
        if (ids.empty()) return;
        // `n` is fixed beforehand because the list grows inside the loop: the added twins are not
        // themselves expanded. Access is by index, since `push_back` may move the elements.
        if (!so_esse)
            for (size_t i = 0, n = ids.size(); i < n; ++i)
                for (const std::string& gemeo : RegrasItens::equivalentes(ids[i]))
                    if (gemeo != ids[i]) ids.push_back(gemeo);
        const Valor it = item(ids[s_.acaso.qual(ids.size())], 1, de);
        // Only the rarity is settled here; `guardar` fills in the attributes when the piece goes
        // to its owner.
        it.por("meta", dic({{"rarity", raridade(pesos)}}));
        itens.juntar(it);
        return;
    }
}

Valor SaqueDeChefe::sortear(const LutaDeChefe& l, const Onde& onde, const Valor& ch, double nivel,
                            bool peca) {
    const Valor def = bosses()["chefes"][l.chefe], da_sala = masmorras()["geral"]["saqueChefe"];
    RegrasCombate::Saque como;
    como.chefe = true, como.nivel = nivel, como.masm = onde.masm;
    // Without a character, as for the common pile, nobody's bonus raises the chances.
    if (!ch.nulo()) como.bonus = RegrasCombate::bonus_perg(ch, "drop");
    const Valor r = RegrasCombate::saque(dic({{"t", l.tipo}}), como, s_.acaso), &itens = r["itens"];
    // `bolsas` counts the one that the general draw stands for, so 3 adds a stack of 2.
    if (def["bolsas"].real(1) > 1 && JS::v(def["bolsa"]))
        itens.juntar(item(def["bolsa"].vista(), def["bolsas"].real() - 1, "bolsa"));
    const Valor surpresa = RegrasCombate::boss_item(nivel, ch["class"].vista(), s_.acaso);
    if (!surpresa.nulo()) itens.juntar(surpresa);

    // A surprise takes the place of the boss's own table, unless `saqueSoma` lets both count.
    const Valor& proprio = surpresa.nulo() || JS::v(def["saqueSoma"]) ? def["saque"] : Valor();
    for (const Valor& e : proprio.elementos()) {
        // Each row is drawn by itself, so one boss may leave several of them or none. A row
        // without a chance never comes.
        if (!(s_.acaso() < e["chance"].real())) continue;
        const std::string id = e["item"].texto();
        const bool equip = RegrasItens::def(id)["use"].vista() == "equip";
        const double q =
            equip ? 1 : static_cast<double>(s_.acaso.inteiro(e["qtd"][0].inteiro(1), e["qtd"][1].inteiro(1)));
        const Valor it = item(id, q, "chefe");
        if (equip) it.por("meta", dic({{"rarity", raridade(bosses()["geral"]["raridadeEquip"])}}));
        itens.juntar(it);
    }
    // Bound to exactly that level: if no gear exists there, nothing is added. A missing chance
    // counts as 1.
    if (const Valor& fixo = def["equipFixo"]; fixo.eh_dic() && s_.acaso() < fixo["chance"].real(1))
        por_peca(itens, fixo["nivel"].real(1), true, da_sala["raridade"], "chefe");
    // Never above the character or the boss: a hero of level 25 against a boss of 30 draws from 25
    // downwards. `repartir` passes false for `peca`, because it gives this piece by dice.
    if (peca && da_sala.eh_dic() && s_.acaso() < da_sala["chance"].real(1))
        por_peca(itens, std::min(nivel, def["nivel"].real(1)), false, da_sala["raridade"], "masmorra");
    const double bonus = ch.nulo() ? 0 : RegrasCombate::bonus_perg(ch, "xp");
    r.por("xp", JS::round(r["xp"].real() * (1 + bonus)));
    return r;
}

// --- dice ---

SaqueDeChefe::Monte SaqueDeChefe::repartir(const LutaDeChefe& l, const Onde& onde) {
    Monte m;
    // Set before the early return: a list, even an empty one, tells `dar` that dice decide. Left
    // null, each would keep the items of his own draw.
    m.registro = lista();
    std::vector<Jogador> todos;
    double maior = 1;
    for (const LutaDeChefe::Parte& p : l.partes) {
        // Who gets nothing anyway is sorted out first, so his record is not opened.
        const Valor ch = nada_para(l, p) ? Valor() : ficha(p.id);
        if (ch.nulo() || ch["masmSaque"][onde.masm] == Valor(onde.ciclo)) continue;
        todos.push_back({p.id, p.nome, Personagem::nivel(ch)});
        maior = std::max(maior, todos.back().nivel);
    }
    if (todos.empty()) return m;
    // The pile follows the highest thrower, but not beyond the boss: heroes of 35 and 22 against a
    // boss of 30 give 30.
    const double nivel = std::min(maior, bosses()["chefes"][l.chefe]["nivel"].real(1));
    const Valor monte = sortear(l, onde, {}, nivel, false)["itens"], da_sala = masmorras()["geral"]["saqueChefe"];
    // Which piece the dungeon gives shows when it is known who gets it.
    if (da_sala.eh_dic() && s_.acaso() < da_sala["chance"].real(1)) monte.juntar(item("", 1, "masmorra"));
    for (Valor it : monte.elementos()) {
        // Only gear asks for a level; anything else may be thrown for by all.
        const double precisa =
            equipamento(it["id"].vista()) ? RegrasItens::def(it["id"].vista())["level"].real(1) : 0;
        struct Lance {
            const Jogador* quem;
            int64_t v;
        };
        std::vector<Lance> lances;
        for (const Jogador& j : todos)
            if (j.nivel >= precisa) lances.push_back({&j, s_.acaso.inteiro(1, LADOS)});
        const Valor linha = dic({{"id", it["id"]}, {"q", it["q"]}, {"rol", lista()}});
        // Nobody has the level to wear it: the row stays in the register, and the piece goes to no
        // one.
        if (lances.empty()) {
            linha.por("sem", true);
            m.registro.juntar(linha);
            continue;
        }
        // Those who threw the highest throw again.
        const auto maior_de = [](const std::vector<Lance*>& v) {
            return (*std::ranges::max_element(v, {}, &Lance::v))->v;
        };
        std::vector<Lance*> melhores;
        for (Lance& x : lances) melhores.push_back(&x);
        for (int vez = 0;; ++vez) {
            // The highest throw is taken before anything is erased, and whoever threw it stays, so
            // the list cannot become empty. From 90, 90 and 40 the last drops out; if the others
            // then throw 12 and 55, 55 wins.
            std::erase_if(melhores, [alto = maior_de(melhores)](const Lance* x) { return x->v < alto; });
            if (melhores.size() == 1 || vez == NOVAS_RODADAS) break;
            for (Lance* x : melhores) x->v = s_.acaso.inteiro(1, LADOS);
        }
        const Jogador* venceu = melhores.front()->quem;
        // Throwing again has overwritten the earlier values, so the winner's may now be lower than
        // that of one who dropped out. He counts as LADOS + 1 and stands first all the same.
        std::ranges::stable_sort(lances, std::greater(),
                                 [&](const Lance& x) { return x.quem == venceu ? LADOS + 1 : x.v; });
        if (it["id"].vista().empty()) {
            const Valor peca = lista();
            por_peca(peca, std::min(venceu->nivel, bosses()["chefes"][l.chefe]["nivel"].real(1)), false,
                     da_sala["raridade"], "masmorra");
            // No level down to 1 has gear: the row is dropped, and that must happen before it
            // joins the register.
            if (peca.vazio()) continue;
            it = peca[0], linha.por("id", it["id"]);
        }
        m.registro.juntar(linha);
        for (const Lance& x : lances) linha["rol"].juntar(dic({{"nome", x.quem->nome}, {"v", x.v}}));
        linha.por("rar", it["meta"]["rarity"]), linha.por("venc", venceu->nome);
        // The winner's first piece creates his list, later ones are added to it.
        m.de.try_emplace(venceu->id, lista()).first->second.juntar(it);
    }
    return m;
}

// --- what found no room ---

void SaqueDeChefe::entregar(const Conexao::Ref& cx) {
    // With nothing waiting the record is not opened for change at all.
    if (!cx->pers || cx->ch["saqueChefe"].tamanho() == 0) return;
    s_.mex->mexer(cx->pers_id(),
                  [](const Valor& ch) -> std::string {
                      const Valor mochila = ch.lista_em("inventory"), ficam = lista();
                      const size_t antes = ch["saqueChefe"].tamanho();
                      for (const Valor& it : ch["saqueChefe"].elementos()) {
                          const std::string_view id = it["id"].vista();
                          if (RegrasItens::cabe(mochila, id, it["q"].real(1), it["meta"]))
                              RegrasItens::por(mochila, id, it["q"].real(1), it["meta"]);
                          else
                              ficam.juntar(it);
                      }
                      ch.por("saqueChefe", ficam);
                      // Returned text counts as a refusal: if nothing found room, there is nothing
                      // to change.
                      return ficam.tamanho() == antes ? "nada" : "";
                  },
                  {.motivo = "saque"});
}
