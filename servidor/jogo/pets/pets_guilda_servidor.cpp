/*
 * Calls out a player's companion from an item, keeps its life while it fights, and puts it away
 * again. The state lies in the owner's record under petGuilda, with a buff marked the same way
 * beside it; invocar writes both, and acabar ends both together. Blows come in through golpe,
 * either from the server or from ferir with what the player's game claims, and curar gives life
 * back. Both first call acompanhar, which fits the pet to its owner's present strength, and only
 * then read the pet again.
 */
#include "servidor/jogo/pets/pets_guilda_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/pets/pet_da_guilda.h"
#include "comum/regras/pets/regras_do_pet.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double POR_NIVEL = 60, DANO_MAIS = 200;  // what a player's game may claim that it suffered
// How far from its owner a figure may stand and still be shown as his: twelve tiles, in px.
constexpr double AO_LADO_PX = 12 * TILE;

// Picks the pet's buff out of the record's buffs by the mark buff_de sets. Both invocar and acabar
// hand it to trocar_buffs, so the player's other buffs do not match.
bool do_pet(const Valor& buff) { return JS::v(buff["petGuilda"]); }

// May that figure be a companion of his?
bool dele(const Valor& ch, const Valor& e) {
    const std::string_view figura = e["c"].vista();
    const PetDaGuilda pet = PetDaGuilda::de(ch);
    const Valor spec = RegrasHab::spec(ch);
    const auto skills = spec["skills"].elementos();
    const auto sabe = [&](std::string_view perfil) {
        return std::ranges::any_of(skills,
                                   [&](const Valor& sk) { return sk["combatProfile"].vista() == perfil; });
    };
    // An entry of kind "i" is judged by its "f" alone, so it must be settled before the test for
    // an empty figure.
    if (e["k"].vista() == "i") return e["f"].vista().starts_with("FX_CUSTOM_DRUIDA_URSO_") && sabe("drUrso");
    if (figura.empty()) return false;
    // A pet whose time is over no longer counts, even though its record is still there.
    if (pet.vivo() && pet.especie()["char"].vista() == figura) return true;
    if (figura == "MOB_DIABRETE_01_v01") return sabe("bxServo");
    if (const Valor& mortos = spec["bruxo"]["mortos"]; mortos.eh_dic() && mortos["char"].vista() == figura)
        return true;
    // What is left can only be a spirit that one of his skills calls up; the figure has to match
    // one listed there.
    for (const Valor& sk : skills)
        for (const auto& [tipo, espirito] : sk["evocacao"]["pets"].itens())
            if (espirito["char"].vista() == figura) return true;
    return false;
}

// What a pet gets from its owner's strength: its full life and its armour.
struct Corpo {
    double max = 0, def = 0;
};
// Takes a share of the owner's life and armour: the kind's own share if it has one, otherwise the
// general one. An owner with 1000 life and a share of 0.4 gives a pet of 400. Life is at least 1,
// so acompanhar can divide by it later.
Corpo corpo(const Valor& p, const Valor& st) {
    const RegrasDoPet& regras = RegrasDoPet::agora();
    return {.max = std::max(1.0, JS::round(JS::ou(st["maxHp"], 100.0) * JS::ou(p["vidaFrac"], regras.vida))),
            .def = JS::round(JS::ou(st["def"], 0.0) * JS::ou(p["defFrac"], regras.defesa))};
}

// Builds the buff the owner wears while the pet is out, or a null value when the kind grants none.
// It ends at the same moment as the pet, because invocar passes the same `ate` to both.
Valor buff_de(const Valor& p, double ate) {
    const Valor& b = p["buff"];
    if (!b.eh_dic()) return {};
    const std::string id = p["id"].texto();
    return dic({{"nome", p["nome"]},
                {"comida", "pet_" + id},
                {"talentBuff", "petg_" + id},
                {"bonus", b["bonus"]},
                {"stats", b["stats"]},
                {"soma", b["soma"]},
                {"value", JS::ou(b["v"], 0.0)},
                {"until", ate},
                {"icon", p["icone"]},
                {"petGuilda", true}});
}

// A physical blow meets the pet's own armour in place of its owner's.
double pela_armadura(double dano, double dono, double pet, double nivel) {
    // With no armour on either side there is nothing to exchange, and the harm stays as it was
    // rolled.
    if (!(dono > 0) || !(pet > 0)) return dano;
    // The table holds one entry for each level, counted from 0, so the level must be at least 1.
    // golpe clamps it before calling.
    const double k = JS::ou(dados().obter("game")["balanco"]["Kp"][static_cast<int64_t>(nivel) - 1], 100.0);
    // Takes the owner's armour out and puts the pet's in. With k 100, owner 100 and pet 300, a
    // harm of 50 becomes 50 * 200 / 400 = 25.
    return dano * (k + dono) / (k + pet);
}

}  // namespace

bool PetsGuildaServidor::companheiros(const Conexao::Ref& cx, const Valor& dados) {
    const auto& eu = cx->estado<Presenca>().pos;
    const Valor l = lista();
    // An entry stays only if the owner has a place on the map, its coordinates are finite, its
    // size is within the limit (1 when not given), it stands near him, and dele accepts the
    // figure.
    for (const Valor& e : dados["l"].elementos())
        if (eu && JS::finito(e["x"]) && JS::finito(e["y"]) &&
            std::abs(e["e"].real(1)) <= RegrasDoPet::ESCALA_MAX && eu->distancia(ponto_de(e)) <= AO_LADO_PX &&
            dele(cx->ch, e))
            l.juntar(e);
    // Asked before the list is replaced below. An empty list from his game is a true message, that
    // nobody is beside him any more; a list that became empty here is not, and gives false.
    const bool acabou = dados["l"].vazio();
    dados.por("l", l);
    return acabou || !l.vazio();
}

// Uses up the item and brings the pet out with full life. All tests that need no change come
// first; the record is then changed in one go, so item, pet and buff go together.
Valor PetsGuildaServidor::invocar(const Conexao::Ref& cx, const Valor& m) {
    const std::string item = m["item"].texto();
    const Valor def = RegrasItens::def(item), p = PetDaGuilda::especie(def["petGuilda"]);
    if (def["use"].vista() != "petGuilda" || p.nulo()) return recusa("Isso não é um pet da guilda.");
    if (RegrasItens::contar(cx->ch["inventory"], item) < 1) return recusa("Você não tem esse pet.");
    if (const auto ja = PetDaGuilda::de(cx->ch); ja.vivo())
        return recusa(frase("%s já está com você (um por vez).", JS::ou(ja.especie()["nome"], "Um pet")));

    const double agora = JS::agora(), minutos = RegrasDoPet::agora().minutos,
                 ate = agora + minutos * MINUTO_MS;
    // Measured from the owner as he is now; acompanhar corrects it later when his strength
    // changes.
    const Corpo c = corpo(p, status_vivo(cx));
    const Valor buff = buff_de(p, ate), pet = dic({{"id", p["id"]},
                                                   {"desde", agora},
                                                   {"ate", ate},
                                                   {"hp", c.max},
                                                   {"max", c.max},
                                                   {"def", c.def}});
    // A text returned from the change is the reason to refuse it, and comes back as "erro"; an
    // empty text means it went well.
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      // The count above was taken outside this change, so whether
                                      // the item can really be taken is decided here, before
                                      // anything else is written.
                                      if (!RegrasItens::tirar(ch["inventory"], item, 1))
                                          return "A mochila mudou: tente de novo.";
                                      RegrasItens::aparar(ch);
                                      // The record gets its own copies, because pet and buff also
                                      // go out in the answer below.
                                      ch.por("petGuilda", pet.clonar());
                                      // Any earlier pet buff is taken out even when the new kind
                                      // brings none; the empty list then only removes.
                                      RegrasCombate::trocar_buffs(
                                          ch, do_pet, buff.nulo() ? lista() : lista({buff.clonar()}));
                                      return "";
                                  },
                                  {.motivo = "pet", .sem_aviso = true});
    if (r.tem("erro")) return recusa(r["erro"].vista());
    s_.banco.registrar(cx, "pet:invocar",
                       frase("%s: %s (%s) por %s min · vida %s · defesa %s", cx->pers->nome, p["id"],
                             p["nome"], Valor(minutos), Valor(c.max), Valor(c.def)));
    return feito({{"pet", pet}, {"buff", buff}, {"versao", r["versao"]}});
}

// --- its life ---

void PetsGuildaServidor::avisar(const Conexao::Ref& cx, double dano) {
    const PetDaGuilda pet = PetDaGuilda::de(cx->ch);
    s_.rede.avisar(cx, "pet:vida", dic({{"hp", std::floor(pet.hp)}, {"max", pet.max}, {"dano", dano}}));
}

// Fits the pet to its owner's present strength, at most once a second however often golpe and
// curar ask. The caller must make sure that a pet is alive, and must read it anew afterwards.
void PetsGuildaServidor::acompanhar(const Conexao::Ref& cx) {
    PetDaGuilda pet = PetDaGuilda::de(cx->ch);
    if (JS::agora() - pet.conferido < SEGUNDO_MS) return;
    pet.conferido = JS::agora();
    const Corpo c = corpo(pet.especie(), status_vivo(cx));
    const bool mudou = c.max != pet.max || c.def != pet.def;
    // Life keeps its proportion: 150 of 300 becomes 200 when the full life grows to 400. It stays
    // at 1 or more, so a weaker owner cannot kill the pet by changing his gear.
    if (c.max != pet.max && pet.max > 0) pet.hp = std::clamp(JS::round(pet.hp * c.max / pet.max), 1.0, c.max);
    pet.max = c.max, pet.def = c.def;
    // Written even when nothing changed, since the time of this check has to be kept as well.
    pet.por_em(cx->sinais());
    if (mudou) avisar(cx, 0);
}

// Takes one blow for the pet and says whether it died of it. Without a living pet nothing happens
// and the answer is false.
bool PetsGuildaServidor::golpe(const Conexao::Ref& cx, double dano, double nivel, GolpeNoPet g) {
    if (!PetDaGuilda::de(cx->ch).vivo()) return false;
    acompanhar(cx);
    PetDaGuilda pet = PetDaGuilda::de(cx->ch);
    // Without a level from the caller the owner's own stands in. The bounds 1 to 60 keep the
    // look-up in pela_armadura within its table.
    const double nv = std::clamp(std::round(nivel > 0 ? nivel : Personagem::nivel(cx->ch)), 1.0, 60.0);
    // Rolled on the owner's record, as if he were struck, with `pet` set; the armour is exchanged
    // afterwards.
    const Valor r = RegrasCombate::dano_recebido(
        cx->ch,
        {.valor = dano * g.fn, .nivel = nv, .magico = g.magico, .nao_bloqueavel = g.elite, .pet = true},
        s_.acaso);
    double leva = JS::v(r["esquivou"]) ? 0 : r["dano"].real();
    if (!g.magico) leva = pela_armadura(leva, status_vivo(cx)["def"].real(), pet.def, nv);
    // A blow that was not dodged costs at least 1, however strong the armour; a dodged one costs
    // nothing.
    if (!JS::v(r["esquivou"])) leva = std::max(1.0, JS::round(leva));
    // The time is set after a dodge too, so the wait before healing in curar starts again with
    // every blow.
    pet.ferido = JS::agora(), pet.hp = std::max(0.0, pet.hp - leva);
    pet.por_em(cx->sinais());
    avisar(cx, leva);
    if (pet.hp > 0) return false;
    acabar(cx, true);
    return true;
}

// Gives life back for `dt` seconds as a share of the full life: with 400 life, a share of 0.02 and
// half a second, that is 4.
void PetsGuildaServidor::curar(const Conexao::Ref& cx, double dt, bool dono_em_luta) {
    if (!PetDaGuilda::de(cx->ch).vivo()) return;
    acompanhar(cx);
    const RegrasDoPet::Cura& cura = RegrasDoPet::agora().cura;
    PetDaGuilda pet = PetDaGuilda::de(cx->ch);
    const double agora = JS::agora(), antes = std::floor(pet.hp);
    // Nothing to do at full life, while the owner fights, or too soon after the last blow.
    if (pet.hp >= pet.max || dono_em_luta || agora - pet.ferido < cura.depois_ms) return;
    pet.hp = std::min(pet.max, pet.hp + pet.max * cura.por_segundo * dt);
    // His game sees whole numbers only, so it is told when the whole number has changed, and not
    // more than once a second.
    const bool dizer = std::floor(pet.hp) != antes && agora - pet.avisado >= SEGUNDO_MS;
    if (dizer) pet.avisado = agora;
    pet.por_em(cx->sinais());
    if (dizer) avisar(cx, 0);
}

// Tells how far and how long the pet draws monsters: by its kind's own block if there is one,
// otherwise by the general rule. Empty when no pet is alive.
std::optional<PetsGuildaServidor::Provocacao> PetsGuildaServidor::provocacao(const Conexao::Ref& cx) {
    const PetDaGuilda pet = PetDaGuilda::de(cx->ch);
    if (!pet.vivo()) return {};
    const Valor p = pet.especie()["provocar"];
    const RegrasDoPet::Revide& revide = RegrasDoPet::agora().revide;
    if (p.eh_dic()) return Provocacao{JS::ou(p["raioM"], 4.0) * TILE, JS::ou(p["ms"], 3000.0)};
    return Provocacao{revide.raio * TILE, revide.ms};
}

// Its time is over. The record stays, so that his game can tell how it ended.
Valor PetsGuildaServidor::acabar(const Conexao::Ref& cx, bool morreu) {
    const Valor id = cx->ch["petGuilda"]["id"];
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) {
                                      const Valor pet = ch["petGuilda"];
                                      // The earlier of the two times is kept, so ending a pet can
                                      // never lengthen its life.
                                      pet.por("ate", std::min(pet["ate"].real(), JS::agora()));
                                      // Only death empties its life; a pet that was put away keeps
                                      // what it had, and so the two ends can be told apart.
                                      if (morreu) pet.por("hp", 0);
                                      RegrasCombate::trocar_buffs(ch, do_pet, lista());
                                  },
                                  {.motivo = "pet", .sem_aviso = true});
    if (morreu) {
        s_.rede.avisar(cx, "pet:morreu");
        s_.banco.registrar(cx, "pet:morreu", frase("%s: %s", cx->pers->nome, id));
    }
    // Holds the new version or the error, which guardar passes on to the player.
    return r;
}

Valor PetsGuildaServidor::ferir(const Conexao::Ref& cx, const Valor& m) {
    if (!PetDaGuilda::de(cx->ch).vivo()) return feito({{"sem", true}});
    // The most that one claim may take: at level 10 it is 10 * 60 + 200 = 800. Larger claims are
    // cut down to it, not refused.
    const double dano = JS::num(m["d"]), max = Personagem::nivel(cx->ch) * POR_NIVEL + DANO_MAIS,
                 nivel = JS::num(m["nivel"]);
    // A claim that is no number counts as 0, and a level that is none becomes 0, for which golpe
    // puts in the owner's level.
    const bool morreu =
        golpe(cx, std::isfinite(dano) ? std::clamp(dano, 0.0, max) : 0, std::isfinite(nivel) ? nivel : 0);
    return feito({{"hp", morreu ? Valor(0) : cx->ch["petGuilda"]["hp"]}, {"morreu", morreu}});
}

Valor PetsGuildaServidor::guardar(const Conexao::Ref& cx, const Valor&) {
    if (!PetDaGuilda::de(cx->ch).vivo()) return recusa("Nenhum pet com você.");
    const Valor r = acabar(cx, false);
    return r.tem("erro") ? recusa(r["erro"].vista())
                         : feito({{"pet", cx->ch["petGuilda"]}, {"versao", r["versao"]}});
}
