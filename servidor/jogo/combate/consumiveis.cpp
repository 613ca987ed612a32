/*
 * Uses up things from the bag: pouches, stones of chance, potions, food and scrolls. Each method
 * first checks what the item is and whether it may be used now, then changes the character inside
 * mexer, where the function returns an empty text to accept or the reason for refusing. What
 * happened in there comes out through captured variables. Only after success are the log line and
 * the answer written. Potions also restore life or mana and start their wait after the change went
 * through.
 */
#include "servidor/jogo/combate/consumiveis.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/sorte_guardada.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* MUDOU = "A mochila mudou: tente de novo.";
// Used when the settings give no limit of pouches for one request and no duration for a scroll.
constexpr double BOLSA_MAX = 100, PERGAMINHO_MIN = 60;
// How finely a stone's chance is drawn: in steps of one millionth.
constexpr int64_t SORTES = 1000000;

std::string n(double v) { return texto_de_numero(JS::round(v)); }

// One of it out of the bag.
std::string gastar(const Valor& ch, const std::string& id) {
    // tirar reports whether it could take one. This is the check that holds, since it acts on the
    // character being changed.
    return RegrasItens::tirar(ch.lista_em("inventory"), id, 1) ? "" : MUDOU;
}
// Looks at the character before any change, for a clear refusal early on. The item may still be
// gone by the time gastar runs.
bool tem(const Conexao::Ref& cx, const std::string& id) {
    return RegrasItens::contar(cx->ch["inventory"], id) > 0;
}

// What came out of the pouches until now.
struct Abertas {
    // Lives across the whole request. prof is replaced by each pouch and subiu adds up; cheio,
    // once true, stays so.
    double quantas = 0, dinheiro = 0, subiu = 0;
    Valor ganho = dic(), equips = lista(), prof;
    bool cheio = false;
};

bool esvaziar(Servidor& s, const Conexao::Ref& cx, const Valor& ch, const std::string& id, Abertas& a) {
    if (RegrasItens::contar(ch["inventory"], id) < 1) return false;
    Acaso acaso = sorte_guardada(s, cx, "bolsa:" + id);
    // Skill and bonus are read from ch for each pouch, so the experience that one gives can
    // already count for the next.
    const Valor dentro = RegrasCombate::bolsa(id, RegrasOficios::nivel(ch, "saqueador"),
                                              RegrasCombate::bonus_perg(ch, "drop"), acaso);
    if (!dentro.eh_dic()) return false;
    // On a copy: a pouch that does not fit whole stays closed.
    const Valor mochila = ch["inventory"].clonar(), novos = lista();
    // The pouch leaves first, so the room it frees can serve for what was in it.
    RegrasItens::tirar(mochila, id, 1);
    const auto guardar = [&](std::string_view que, double q, const Valor& meta = {}) {
        // After the first thing that does not fit nothing more is put in, and the copy is thrown
        // away below.
        a.cheio = a.cheio || !RegrasItens::cabe(mochila, que, q, meta);
        if (!a.cheio) RegrasItens::por(mochila, que, q, meta);
    };
    for (const auto& [que, q] : dentro["itens"].itens()) guardar(que, q.real());
    for (const Valor& e : dentro["equips"].elementos()) {
        // Attributes are drawn once, and the same meta goes into the bag and into the answer, so
        // the player is shown exactly the piece he got.
        const Valor meta =
            RegrasItens::garantir_attrs(e["id"].vista(), dic({{"rarity", e["rarity"]}}), acaso);
        guardar(e["id"].vista(), 1, meta);
        novos.juntar(dic({{"id", e["id"]}, {"rarity", e["rarity"]}, {"meta", meta}}));
    }
    if (a.cheio) return false;
    // From here on nothing can fail. Neither the bag nor the sums were touched before, so a pouch
    // that stays shut leaves no trace in them.
    ch.por("inventory", mochila);
    ++a.quantas;
    a.dinheiro += dentro["dinheiro"].real();
    // The same item from several pouches is summed under one key: 2 and then 3 are told as 5.
    // Pieces of equipment are listed one by one, as each has its own attributes.
    for (const auto& [que, q] : dentro["itens"].itens()) a.ganho.por(que, a.ganho[que].real() + q.real());
    for (const Valor& e : novos.elementos()) a.equips.juntar(e);
    a.prof = s.progresso->dar_xp_prof(ch, "saqueador", dentro["xpSaqueador"].real());
    a.subiu += a.prof["subiu"].real();
    return true;
}

// One more. False: he has no other, or no room for all that is in it. One that stays closed keeps its luck,
// whatever came of those before it.
bool abrir_uma(Servidor& s, const Conexao::Ref& cx, const Valor& ch, const std::string& id, Abertas& a) {
    return s.banco.transacao([&] { return esvaziar(s, cx, ch, id, a); });
}

}  // namespace

// --- pouches ---

Valor Consumiveis::abrir_bolsa(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["id"].texto();
    if (dados().obter("items")["bolsas"][id].nulo()) return recusa("Isso não é bolsinha.");
    const double max = dados().obter("servidor")["combate"]["bolsaMax"].real(BOLSA_MAX);
    // A missing or unreadable number means one, and fractions are cut: 2.9 opens 2. Zero and
    // negatives become 1, and 500 becomes the limit of 100 unless the settings have another.
    const double quer = std::trunc(JS::finito(m["vezes"]) ? m["vezes"].real() : 1);
    const double vezes = std::clamp(quer == 0 ? 1 : quer, 1.0, max);

    Abertas a;
    const Valor r =
        s_.mex->mexer(cx->pers_id(),
                      [&](const Valor& ch) -> std::string {
                          // Ends at the number asked for or at the first pouch that cannot be
                          // opened. Those opened before it stay opened, so the request can succeed
                          // in part.
                          while (a.quantas < vezes && abrir_uma(s_, cx, ch, id, a)) {
                          }
                          // An error only when not a single one was opened. If some were and the
                          // bag then filled up, the answer is a success with cheio set.
                          if (a.quantas == 0)
                              return a.cheio ? "Mochila cheia: libere espaço para abrir." : MUDOU;
                          // Told once with the total, and the money is paid once as well, not
                          // pouch by pouch.
                          s_.progresso->evento(ch, dic({{"t", "bolsa"}, {"item", id}, {"qtd", a.quantas}}));
                          RegrasItens::receber(ch, a.dinheiro);
                          return "";
                      },
                      {.motivo = "bolsa"});
    if (r.tem("erro")) {
        if (a.cheio && a.quantas == 0) r.por("cheio", true);
        return r;
    }
    // prof comes from the last pouch alone, so its count of levels is replaced by the sum over all
    // of them.
    if (a.prof.eh_dic()) a.prof.por("subiu", a.subiu);
    std::string linha = cx->pers->nome + ": " + n(a.quantas) + "× " + id + " → " + n(a.dinheiro) + " ouro";
    for (const auto& [que, q] : a.ganho.itens()) linha += ", " + n(q.real()) + "× " + std::string(que);
    for (const Valor& e : a.equips.elementos())
        linha += ", " + e["id"].texto() + " (" + e["rarity"].texto() + ")";
    s_.banco.registrar(cx, "bolsa:abrir", linha);
    return feito({{"abertas", a.quantas},
                  {"ganho", a.ganho},
                  {"equips", a.equips},
                  {"dinheiro", a.dinheiro},
                  {"cheio", a.cheio},
                  {"prof", a.prof},
                  {"versao", r["versao"]}});
}

// --- stones of chance ---

namespace {

// What a stone of that kind may turn into for this character.
std::vector<std::string> premios_da_pedra(const Valor& ch, std::string_view tipo) {
    // Pairs of level and id. Gems and enchantments get level 0, as level plays no part in choosing
    // them.
    std::vector<std::pair<double, std::string>> servem;
    const double nivel = Personagem::nivel(ch);
    for (const auto& [chave, def] : dados().obter("items")["items"].itens()) {
        const std::string id(chave);
        const std::string_view uso = def["use"].vista();
        if (tipo == "gema" && uso == "gema" && id.ends_with("_HER")) servem.emplace_back(0, id);
        if (tipo == "encant" && uso == "encantamento" && def["rarity"].vista() == "Heroico")
            servem.emplace_back(0, id);
        // Everything below is about equipment only. Pieces marked for pvp are left out here, and
        // by slot or id just after.
        if (tipo != "equip" || !RegrasItens::de_vestir(def) || JS::v(def["pvp"])) continue;
        if (def["slot"].vista() == "skin" || id.find("PVP") != std::string::npos ||
            id.starts_with("ITM_CHEFE_"))
            continue;
        // A piece that names no class suits everyone.
        if (JS::v(def["class"]) && !RegrasClasses::pode_usar(ch["classId"].vista(), def["class"].vista()))
            continue;
        servem.emplace_back(JS::ou(def["level"], 1.0), id);
    }
    // The highest item level that he has reached: at level 27, with pieces of 10, 20 and 30, only
    // those of 20 remain. If none is within his level it stays 1, and the list may come out empty.
    // For the other kinds 0 matches all that were gathered.
    double melhor = tipo == "equip" ? 1 : 0;
    if (tipo == "equip")
        for (const auto& [n_, id] : servem)
            if (n_ <= nivel) melhor = std::max(melhor, n_);
    std::vector<std::string> r;
    for (const auto& [n_, id] : servem)
        if (n_ == melhor) r.push_back(id);
    return r;
}

}  // namespace

Valor Consumiveis::usar_pedra(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["id"].texto();
    const Valor def = RegrasItens::def(id), regra = dados().obter("game")["melhoria"]["pedrasChance"];
    // Without a word in the settings both switches count as on.
    if (!regra["ativo"].logico(true) || def["use"].vista() != "pedraChance")
        return recusa("Isso não é uma pedra de chance.");
    if (!regra["usoNoInventario"].logico(true))
        return recusa(
            "Essa pedra não se usa aqui: coloque-a num dos espaços de itens auxiliares do craft (Ferreiro: "
            "equipamento; Joalheiro: runa; Encantadora: encantamento).");
    const double chance = def["pedra"]["chance"].real();
    // Stays empty when the stone brings nothing. The log, sucesso and the answer all go by that.
    std::string item;
    Valor meta;
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            const Valor mochila = ch.lista_em("inventory");
            // Taken before the draw, so it is spent whether he wins or not, and the room it leaves
            // counts when the prize is fitted in.
            if (!RegrasItens::tirar(mochila, id, 1)) return "Você não tem essa pedra.";
            Acaso acaso = sorte_guardada(s_, cx, "pedra:" + id);
            // The draw lies from 0 up to just below 1: with a chance of 0.25 the numbers 0 to
            // 249999 win, a chance of 0 never does and 1 always does. A miss returns the empty
            // text like a win, so the change is accepted and the stone is gone.
            if (static_cast<double>(acaso.inteiro(0, SORTES - 1)) / SORTES >= chance) return "";
            const auto servem = premios_da_pedra(ch, def["pedra"]["tipo"].vista());
            // This and the full bag refuse after a lucky draw. item may be set by then, but the
            // error is returned before anyone reads it.
            if (servem.empty()) return "Não há item para essa pedra.";
            item = servem[acaso.qual(servem.size())];
            // Only equipment carries attributes. For a gem or an enchantment meta stays null, and
            // the answer leaves it out.
            if (RegrasItens::def(item)["use"].vista() == "equip")
                meta = RegrasItens::garantir_attrs(item, dic({{"rarity", "Heroico"}}), acaso);
            if (!RegrasItens::cabe(mochila, item, 1, meta)) return "Abra espaço na mochila.";
            RegrasItens::por(mochila, item, 1, meta);
            return "";
        },
        {.motivo = "pedra"});
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "pedra:usar",
                       cx->pers->nome + ": " + id + " → " + (item.empty() ? "não deu" : item));
    const Valor resposta =
        feito({{"id", id}, {"chance", chance}, {"sucesso", !item.empty()}, {"versao", r["versao"]}});
    if (!item.empty()) resposta.por("item", item);
    if (!meta.nulo()) resposta.por("meta", meta);
    return resposta;
}

// --- potions ---

Valor Consumiveis::beber(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["id"].texto();
    const Valor def = RegrasItens::def(id);
    if (!def["heal"].eh_dic()) return recusa("Isso não é poção.");
    if (s_.vida->morto(cx)) return recusa("você está caído");
    // What the potion is for decides which bars are looked at. One for both is refused only when
    // both are full, so with full life and half the mana it can still be drunk.
    const bool hp = JS::v(def["heal"]["hp"]), mana = JS::v(def["heal"]["mana"]);
    const bool vida_cheia = s_.vida->cheia(cx, "hp"), mana_cheia = s_.vida->cheia(cx, "mana");
    const char* cheia = hp && mana ? (vida_cheia && mana_cheia ? "a vida e a mana já estão cheias" : nullptr)
                        : mana     ? (mana_cheia ? "a mana já está cheia" : nullptr)
                                   : (vida_cheia ? "a vida já está cheia" : nullptr);
    // Carries a flag beside the text, so the game can tell this refusal from the others.
    if (cheia) return dic({{"erro", cheia}, {"cheia", true}});

    const double recarga = RegrasCombate::recarga_da_pocao(id);
    // A reference to the clock of this potion alone; other potions have their own. It is written
    // only after the potion was really spent, so a refusal starts no wait.
    double& ate = cx->estado<Recargas>().ate[id];
    // A clock that was set back makes nobody wait longer than the potion says.
    if (const double falta = ate - JS::agora(); falta > 0 && falta <= recarga)
        return recusa("poção em recarga");
    if (!tem(cx, id)) return recusa("Você não tem essa poção.");

    Valor p;
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      if (const std::string nao = gastar(ch, id); !nao.empty()) return nao;
                                      // Reckoned from the character inside the change, and kept
                                      // outside it because the healing comes later.
                                      p = RegrasCombate::pocao(ch, id);
                                      s_.progresso->evento(ch, dic({{"t", "pocao"}, {"item", id}}));
                                      return "";
                                  },
                                  {.motivo = "pocao", .sem_aviso = true});
    if (r.tem("erro")) return r;
    ate = JS::agora() + recarga;
    const double cura = p["cura"].real(), de_mana = p["curaMana"].real();
    const std::string qual = p["kind"].texto();
    // cura means mana for a mana potion and life for any other. One of kind "ambos" gives cura to
    // life and then curaMana to mana.
    qual == "mana" ? s_.vida->dar_mana(cx, cura) : s_.vida->curar(cx, cura);
    if (qual == "ambos") s_.vida->dar_mana(cx, de_mana);
    s_.banco.registrar(cx, "pocao:usar",
                       cx->pers->nome + ": " + id + " → +" + n(cura) + " " + qual +
                           (de_mana > 0 ? " +" + n(de_mana) + " mana" : ""));
    // Read after the healing, so the answer shows the bars as they now stand.
    const EstadoVida& v = s_.vida->estado(cx);
    const Valor resposta = feito({{"id", id},
                                  {"kind", qual},
                                  {"cura", cura},
                                  {"versao", r["versao"]},
                                  {"recargaMs", recarga},
                                  {"hp", JS::round(v.hp)},
                                  {"mana", JS::round(v.mana)}});
    if (qual == "ambos") resposta.por("curaMana", de_mana);
    return resposta;
}

// --- food and scrolls ---

Valor Consumiveis::comer(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["id"].texto();
    const Valor buffs = RegrasCombate::buffs_comida(id);
    if (buffs.vazio()) return recusa("Isso não é comida.");
    if (s_.vida->morto(cx)) return recusa("você está caído");
    if (!tem(cx, id)) return recusa("Você não tem essa comida.");
    // The time of the first effect is applied to all of them, so they end together.
    const double ms = buffs[0]["ms"].real();
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      if (const std::string nao = gastar(ch, id); !nao.empty()) return nao;
                                      // The elements can be changed even through a const
                                      // reference, so the work is done on a clone. buffs keeps its
                                      // ms for the answer, while the character gets the moment of
                                      // ending instead.
                                      const Valor novos = buffs.clonar();
                                      for (const Valor& b : novos.elementos())
                                          b.tirar("ms"), b.por("until", JS::agora() + ms);
                                      RegrasCombate::trocar_buffs(ch, novos);
                                      return "";
                                  },
                                  {.motivo = "comida", .sem_aviso = true});
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "comida:usar",
                       cx->pers->nome + ": " + id + " (" + buffs[0]["comida"].texto() + " +" +
                           JS::texto(buffs[0]["value"]) + ")");
    return feito(
        {{"id", id}, {"buff", buffs[0]}, {"buffs", buffs}, {"segundos", ms / 1000}, {"versao", r["versao"]}});
}

Valor Consumiveis::ler(const Conexao::Ref& cx, const Valor& m) {
    // An unknown item or one that is no scroll gives an empty text here, which is refused below.
    const std::string id = m["id"].texto(), qual = RegrasItens::def(id)["perg"].texto();
    const Valor regra = dados().obter("game")["pergaminhosBuff"], dele = regra[qual];
    if (qual.empty() || !dele.eh_dic()) return recusa("pergaminho desconhecido");
    if (s_.vida->morto(cx)) return recusa("você está caído");
    if (!tem(cx, id)) return recusa("Você não tem esse pergaminho.");
    // The scroll's own duration comes first, then the one common to all scrolls, then the
    // constant.
    const double minutos = JS::ou(dele["duracaoMin"], JS::ou(regra["duracaoMin"], PERGAMINHO_MIN));
    const Valor buff = RegrasCombate::buff_pergaminho(qual);
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      if (const std::string nao = gastar(ch, id); !nao.empty()) return nao;
                                      const Valor novo = buff.clonar();
                                      // The end is fixed at the moment of reading: 30 minutes are
                                      // stored as now plus 1800000 ms and answered as 1800
                                      // seconds. The clone keeps until out of the buff that is
                                      // answered.
                                      novo.por("until", JS::agora() + minutos * MINUTO_MS);
                                      // Takes a list, as food may bring several effects; a scroll
                                      // brings one.
                                      RegrasCombate::trocar_buffs(ch, lista({novo}));
                                      return "";
                                  },
                                  {.motivo = "pergaminho", .sem_aviso = true});
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "pergaminho:usar",
                       cx->pers->nome + ": " + id + " (" + qual + ", " + n(minutos) + " min)");
    return feito({{"id", id}, {"buff", buff}, {"segundos", minutos * 60}, {"versao", r["versao"]}});
}
