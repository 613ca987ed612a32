/*
 * Fires a ship's cannon from the request to the sinking. disparo finds the ship that carries the
 * gunner, then has no_posto, recarregando and apontar refuse what may not be; only then does it
 * take the ammunition and start both reload clocks. A Tiro carries gunner, owner, target and point
 * of impact through these steps. The ball then meets a ship (atingir), a monster (the combat
 * server) or water, and the shot is logged. Damage is rolled here and places come from the server;
 * the game only says where and at whom it aims.
 */
#include "servidor/jogo/barcos/canhoes.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

// The first two are pixels; FOLGA_DO_ARCO is taken off a cosine, not added to an angle.
constexpr double NO_PROPRIO_CASCO = 8, FOLGA_PX = 48, FOLGA_DO_ARCO = 0.05;
constexpr double POR_CANHAO = 0.15, CASCO = 1000;

// Used where the data give no value of their own; por_nivel is the share of damage added by each
// level of the gunner.
struct Regras {
    std::string municao = "ITM_MUNICAO_CANHAO_v01";
    double min = 150, max = 300, por_nivel = 0.05;
    void campos(auto&& f) {
        f.ou("ammo", municao), f("dmgMin", min), f("dmgMax", max), f("levelScale", por_nivel);
    }
};
const Regras& regras() { return ajustes<Regras>("game", "naval", "cannon"); }

// How far a shot may miss the strict rules: range and impact radius count 1.3 times, and a shot
// may come 400 ms before the cannon is ready.
struct Folga {
    double alcance = 1.3, recarga_ms = 400;
    void campos(auto&& f) { f("alcanceFolga", alcance), f("recargaFolgaMs", recarga_ms); }
};
const Folga& folga() { return ajustes<Folga>("servidor", "naval"); }

// Who leaves and comes back finds his cannons as hot as before.
struct Recarga {
    static constexpr bool DO_PERSONAGEM = true;
    double pronto = 0;           // of the gunner
    // The times of recent shots, in milliseconds. recarregando drops the old ones, so the list
    // stays short.
    std::vector<double> salvas;  // of his ship, whoever fired them
};

const Posicao& pos(const Conexao::Ref& cx) { return *cx->estado<Presenca>().pos; }

}  // namespace

Valor Canhoes::disparo(const Conexao::Ref& cx, const Valor& m) {
    Tiro t{.quem = cx, .dono = s_.naval->dono_do_navio(cx), .alvo = {}, .monstro = {}};
    if (!t.dono || !NavalServidor::navega(t.dono)) return recusa("Você não está num navio.");
    if (RegrasBarcos::canhoes(t.dono->ch["ship"]) < 1) return recusa("Este navio não tem canhões instalados.");
    // Seat, load and aim are checked before mexer takes the ammunition, so a shot refused by them
    // costs nothing.
    if (const std::string nao = no_posto(t, m); !nao.empty()) return recusa(nao);
    if (Valor nao = recarregando(t); !nao.nulo()) return nao;
    if (const std::string nao = apontar(t, m); !nao.empty()) return recusa(nao);

    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [](const Valor& ch) -> std::string {
                                      if (RegrasItens::tirar(ch["inventory"], regras().municao, 1)) return "";
                                      return "Sem munição de canhão (compre no Mestre do Porto ou no Construtor "
                                             "Naval).";
                                  },
                                  {.motivo = "canhao"});
    if (r.tem("erro")) return r;
    const double agora = JS::agora(), recarga = RegrasBarcos::canhao().recarga_ms;
    // The gunner's clock holds when he may fire again, the ship's list when shots were fired. Both
    // start even if the ball falls into the water.
    cx->estado<Recarga>().pronto = agora + recarga;
    t.dono->estado<Recarga>().salvas.push_back(agora);
    // Before the hit, so that owner, helm and radar already count as active if this very ball
    // sinks or kills.
    todos_agem(t);

    const Valor feito_ = feito({{"dano", 0},
                                {"recargaMs", recarga},
                                {"municao", RegrasItens::contar(cx->ch["inventory"], regras().municao)},
                                {"de", dic({{"x", pos(t.dono).x}, {"y", pos(t.dono).y}})}});
    t.dano = sortear(t);
    mostrar(t);
    std::string em = "água";
    if (t.alvo) {
        feito_.por("dano", t.dano);
        em = frase("navio de %s: %s", t.alvo->pers->nome, t.dano);
        atingir(t);
    } else if (!t.monstro.nulo()) {
        const Valor golpe = s_.combate->dano_servidor(cx, t.monstro, t.dano);
        // The ammunition is gone by now, so even this error carries the new count for the game to
        // show.
        if (golpe.tem("erro")) return dic({{"erro", golpe["erro"]}, {"municao", feito_["municao"]}});
        feito_.fundir(golpe);
        // Written after the merge, so that the answer tells the rolled damage whatever golpe holds
        // under that name.
        feito_.por("dano", t.dano);
        em = frase("monstro %s: %s%s", t.monstro["id"], t.dano, golpe["morto"].logico() ? " (morreu)" : "");
    } else {
        feito_.por("agua", true);
    }
    s_.banco.registrar(cx, "navio:disparo", cx->pers->nome + " → " + em);
    return feito_;
}

// Owner, helm and radar have a part in all that she sinks; gunners fire for theirs.
void Canhoes::todos_agem(const Tiro& t) const {
    em_luta::agiu(t.quem), em_luta::agiu(t.dono);
    for (const Conexao::Ref& cx : s_.naval->a_bordo_de(t.dono)) {
        const std::string posto = s_.naval->posto_de(t.dono, cx->pers_id());
        if (posto == "leme" || posto == "radar") em_luta::agiu(cx);
    }
}

// --- may he fire? ---

// The owner whose game has him at a cannon already is seated there.
std::string Canhoes::no_posto(const Tiro& t, const Valor& m) {
    const auto nele = [&] { return s_.naval->posto_de(t.dono, t.quem->pers_id()) == "canhao"; };
    if (nele()) return "";
    const bool dono = t.quem == t.dono;
    // An empty text from ocupar means that he has the seat; the crew is then told.
    if (dono && m["posto"].vista() == "canhao" && s_.naval->ocupar(t.dono, t.quem, "canhao").empty())
        s_.naval->avisar(t.dono);
    // Asks for the seat itself once more, which covers both the owner just seated and everybody
    // who was not.
    if (nele()) return "";
    return dono ? "Você está no leme: vá para um canhão para atirar (quem está no leme não atira)."
                : "Vá para um canhão livre para atirar (você está no convés).";
}

// Each gunner loads by himself, and a ship has no more shots than cannons.
Valor Canhoes::recarregando(const Tiro& t) const {
    const double agora = JS::agora(), recarga = RegrasBarcos::canhao().recarga_ms, antes = folga().recarga_ms;
    const double falta = t.quem->estado<Recarga>().pronto - agora;
    // With a reload of 3000 ms, 401 to 3000 ms left are refused, and 400 or less go through. More
    // than a whole reload cannot come from a shot just fired and is passed over.
    if (falta > antes && falta <= recarga) {
        const Valor r = recusa(frase("Canhão recarregando (%d s).", std::ceil(falta / 1000)));
        r.por("recarga", falta);
        return r;
    }
    auto& salvas = t.dono->estado<Recarga>().salvas;
    // With the same numbers a shot occupies a cannon for 2600 ms. Times in the future go too, or a
    // clock set back would block the ship. What remains must be fewer than the cannons.
    std::erase_if(salvas, [&](double em) { return agora - em >= recarga - antes || em > agora; });
    return std::ssize(salvas) < RegrasBarcos::canhoes(t.dono->ch["ship"])
               ? Valor()
               : recusa("Todos os canhões do navio estão recarregando.");
}

std::string Canhoes::apontar(Tiro& t, const Valor& m) const {
    const auto c = RegrasBarcos::canhao();
    const Posicao& navio = pos(t.dono);
    // The check uses the widened range, while tiles, for the message, tells the plain one.
    const double alcance = c.alcance * folga().alcance, tiles = c.alcance / TILE;
    const bool com_ponto = JS::v(m["ponto"]);
    if (com_ponto) {
        t.x = JS::num(m["ponto"]["x"]), t.y = JS::num(m["ponto"]["y"]);
        // Comparisons with NaN are false, so without this line such a point would pass the checks
        // of range and arc.
        if (!std::isfinite(t.x) || !std::isfinite(t.y)) return "Ponto inválido.";
        if (navio.distancia({t.x, t.y}) > alcance)
            return frase("Fora do alcance do canhão (%s tiles).", tiles);
        const double para = std::atan2(t.y - navio.y, t.x - navio.x),
                     frente = RegrasBarcos::angulo(navio.barco["d"].vista());
        // Comparing cosines spares the care for angles that wrap at 180 degrees. With a half arc
        // of 90 degrees the slack lets through about 92.9. Right at the hull the direction means
        // little, so it is not checked there.
        if (navio.distancia({t.x, t.y}) > NO_PROPRIO_CASCO &&
            std::cos(para - frente) < std::cos(c.meio_arco) - FOLGA_DO_ARCO)
            return "O canhão só atira para a frente do navio (180°).";
    }
    // A player goes before a monster when both are named. With neither, a point means a shot into
    // the water, and no point is refused.
    if (JS::v(m["jogador"])) return no_navio(t, m, com_ponto);
    if (!JS::v(m["alvo"])) return com_ponto ? "" : "Escolha onde a bala cai.";

    // Where it swims, the server knows.
    const MobRef mob = s_.monstros->mob(m["alvo"]["id"].texto());
    // A monster that has an owner can be hit only by him, even from a ship with others aboard.
    if (!mob || mob->mapa != navio.mapa || (mob->dono && mob->dono != t.quem->pers_id())) return "Sem alvo.";
    if (mob->morto) return "Esse monstro já morreu.";
    // With an impact radius of 100 the point may lie up to 178 pixels from the monster.
    if (com_ponto && mob->pos.distancia({t.x, t.y}) > c.raio * folga().alcance + FOLGA_PX)
        return "A bala não cai perto desse alvo.";
    // Measured again to the monster itself: the point may be within range while the monster swims
    // beyond it.
    if (navio.distancia(mob->pos) > alcance)
        return frase("Alvo fora do alcance do canhão (%s tiles).", tiles);
    // The impact moves from the aimed point to the monster's own place, and that is what others
    // are shown.
    t.monstro = m["alvo"], t.x = mob->pos.x, t.y = mob->pos.y;
    return "";
}

// Who aims at a sailor means the ship that carries him.
std::string Canhoes::no_navio(Tiro& t, const Valor& m, bool com_ponto) const {
    const auto visado = s_.presentes.do_jid(JS::texto(m["jogador"]));
    // The target becomes the owner of the ship, even if the player aimed at is one of the crew.
    t.alvo = visado ? s_.naval->dono_do_navio(visado) : nullptr;
    if (!t.alvo || !NavalServidor::navega(t.alvo) || pos(t.alvo).mapa != pos(t.dono).mapa)
        return "Esse jogador não está num navio.";
    if (t.alvo == t.dono) return "Esse é o seu próprio navio.";
    const Valor podem = dados().obter("game")["veiculoBarra"]["pvpNavalTipos"];
    const std::string tipo = RegrasBarcos::tipo(t.dono->ch["ship"]);
    // Without a list in the data only the galeao may attack ships; with one, the types that it
    // names.
    if (podem.nulo() ? tipo != "galeao" : !contem(podem, tipo)) return "PvP no mar só com o Galeão.";
    const auto c = RegrasBarcos::canhao();
    const Posicao& la = pos(t.alvo);
    if (com_ponto && la.distancia({t.x, t.y}) > c.raio * folga().alcance + FOLGA_PX)
        return "A bala não cai perto desse navio.";
    t.x = la.x, t.y = la.y;
    // Its text goes straight back as the answer to the shot, empty when the attack is allowed.
    return s_.pvp->pode_atacar(t.quem, t.alvo, c.alcance * folga().alcance, true);
}

// --- what comes of it ---

double Canhoes::sortear(const Tiro& t) const {
    const Regras& r = regras();
    const double canhoes = RegrasBarcos::canhoes(t.dono->ch["ship"]);
    // A roll of 225 at level 10 with three cannons: 225 × 1.5 × 1.3 = 438.75, so 439. The first
    // cannon adds nothing.
    return JS::round((r.min + s_.acaso() * (r.max - r.min)) *
                     (1 + Personagem::nivel(t.quem->ch) * r.por_nivel) * (1 + POR_CANHAO * (canhoes - 1)));
}

// From all decks it is seen and heard. Who fired sees it already.
void Canhoes::mostrar(const Tiro& t) const {
    auto veem = s_.mundo->a_vista(t.dono);
    // The owner is added to those who see his ship, and the gunner taken out last, so an owner who
    // fires himself gets no notice either.
    veem.push_back(t.dono);
    std::erase(veem, t.quem);
    s_.rede.avisar(veem, "navio:tiro",
                   dic({{"de", MundoServidor::jid(*t.dono)},
                        {"x", t.x},
                        {"y", t.y},
                        {"agua", !t.alvo && t.monstro.nulo()}}));
}

void Canhoes::atingir(const Tiro& t) {
    if (!RegrasBarcos::inteiro(t.alvo->ch["ship"])) return;  // the salvo's first balls have sunk it
    s_.pvp->marcar_golpe(t.quem, t.alvo);
    if (t.quem != t.dono) s_.pvp->marcar_golpe(t.dono, t.alvo);  // he answers for his crew

    double resta = 0, max = 0;
    const Valor r = s_.mex->mexer(t.alvo->pers_id(),
                                  [&](const Valor& ch) {
                                      const Valor navio = ch["ship"];
                                      // A ship without maxHp takes the hull of its item, and
                                      // failing that CASCO.
                                      max = JS::ou(navio["maxHp"], JS::ou(RegrasBarcos::item(navio)["hp"], CASCO));
                                      // A ship without hp counts as whole. 300 left and a hit of
                                      // 439 give 0, not -139, and 0 is what sinks it below.
                                      resta = std::max(0.0, JS::round(navio["hp"].real(max) - t.dano));
                                      navio.por("hp", resta);
                                  },
                                  {.motivo = "canhao", .sem_aviso = true});
    if (r.tem("erro")) return;
    const std::string& de = t.quem->pers->nome;
    s_.rede.avisar(t.alvo, "navio:dano",
                   dic({{"de", MundoServidor::jid(*t.quem)},
                        {"nome", de},
                        {"dano", t.dano},
                        {"x", pos(t.dono).x},
                        {"y", pos(t.dono).y},
                        {"hp", resta},
                        {"max", max}}));
    if (resta > 0) return;
    // The sinking is reported for the owner of the firing ship, while message and log name the
    // gunner.
    s_.pvp->navio_afundado(t.alvo, t.dono);
    s_.naval->naufragar(t.alvo, frase("O navio afundou com o canhão de %s!", de));
    s_.banco.registrar(t.alvo, "navio:afundou", frase("%s: canhão de %s", t.alvo->pers->nome, de));
}
