/*
 * Decides where and whom a player may attack, how his name is coloured, and what a killing costs
 * him. The map data is turned into a terrain that area_de reads, and pode_atacar puts place,
 * event, war and the players' PK switches together. Each struck player remembers who hit him; life
 * lost is booked on these entries, and caiu reads them at death to find the killer and have julgar
 * weigh the deed. tick keeps zones and colours up to date on every game.
 */
#include "servidor/jogo/pvp/pvp_servidor.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <set>
#include <utility>
#include <vector>

#include "comum/ajustes.h"
#include "comum/derivado.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

// The first two are zones of the map, the last two colours of a player's name.
constexpr std::string_view VERDE = "verde", VERMELHA = "vermelha", PK = "pk", FLAG = "flag";
// Also said of a target who is hidden, so the answer does not give away that he is there.
constexpr const char* NINGUEM = "Jogador não encontrado.";
constexpr const char* LONGE = "Longe demais.";
constexpr const char* PRESO = "Preso não ataca.";
constexpr const char* ELE_PRESO = "Esse jogador está preso.";

// Settings with the values that hold when none are given: reach in px, seconds for which a blow is
// remembered, and the maps that allow fighting.
struct Regras {
    double distancia_px = 192, lembra_s = 20, cidade_tiles = 7.5;
    std::vector<std::string> mapas{Posicao::MUNDO};
    std::string zona_masmorra{VERMELHA}, zona_mar = "amarela";

    void campos(auto&& f) {
        f("distanciaPx", distancia_px), f("lembraGolpeSeg", lembra_s), f("cidadeSeguraTiles", cidade_tiles);
        f("mapas", mapas), f.ou("zonaMasmorra", zona_masmorra), f.ou("zonaMar", zona_mar);
    }
};
const Regras& regras() { return ajustes<Regras>("servidor", "pvp"); }

// Where nobody strikes another. Every second it is asked for everybody.
struct Terreno {
    // A town is green either inside its walls or within a circle round its middle, never by both.
    struct Vila {
        Vec2 tile;
        std::array<double, 4> muros{};  // west, north, east, south of its middle, in tiles
        bool murada = false;
    };
    std::vector<Vila> vilas;
    std::set<std::string, std::less<>> verdes;              // regions
    std::map<std::string, std::string, std::less<>> zonas;  // of each region
    double raio = 0;                                        // green round a town without walls
    bool ativo = true, interior_verde = true;
    std::string conflito = "amarela";

    // The plain circle of the older rule, which knows no walls; only area_de asks it, when areas
    // are switched off.
    bool na_vila(Vec2 tile, double longe) const {
        return std::ranges::any_of(vilas, [&](const Vila& v) { return v.tile.distancia(tile) < longe; });
    }
    // Why that place is green; "" when it is not.
    const char* verde(Vec2 tile) const {
        for (const Vila& v : vilas) {
            // The walls are offsets from the middle, so west and north are usually below 0. With
            // walls at -10, -8, 12 and 9, a tile 11 to the east is inside and one 13 to the east
            // is not. The wall itself counts as inside.
            const auto& [oeste, norte, leste, sul] = v.muros;
            const Vec2 d = tile - v.tile;
            if (v.murada && d.x >= oeste && d.x <= leste && d.y >= norte && d.y <= sul) return "muralha";
            if (!v.murada && v.tile.distancia(tile) < raio) return "vila";
        }
        return "";
    }
};

// Gathers areas, regions and towns from the game data into one terrain, so that the frequent
// questions need no search through the raw data.
Terreno ler_terreno() {
    Terreno t;
    const Valor areas = dados().obter("game")["pvp"]["areas"];
    t.ativo = areas["ativo"].logico(true);
    t.interior_verde = areas["interiorVerde"].logico(true);
    t.conflito = JS::ou(areas["zonaConflito"], "amarela");
    t.raio = areas["vilaRaioTiles"].real();
    for (const Valor& id : areas["regioesVerdes"].elementos()) t.verdes.insert(id.texto());
    // Regions without a zone are left out; area_de falls back to a general zone for them.
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        if (JS::v(r["zone"])) t.zonas[r["id"].texto()] = r["zone"].texto();
    const Valor mundo = dados().obter("world");
    for (const auto& [id, onde] : mundo["net"]["towns"].itens()) {
        Terreno::Vila v{.tile = ponto_de(onde)};
        const Valor& muros = areas["muralhas"][id];
        // A town counts as walled only when all four sides are given. Otherwise the sides stay 0
        // and the circle is used.
        v.murada = muros.tamanho() >= v.muros.size();
        for (size_t i = 0; v.murada && i < v.muros.size(); ++i) v.muros[i] = muros[i].real();
        t.vilas.push_back(v);
    }
    return t;
}
const Terreno& terreno() {
    // Each thread has its own terrain, built by ler_terreno, and so shares none with the others.
    static thread_local Derivado<Terreno> t(ler_terreno);
    return t();
}

// Rules for announcing danger: whether at all, whether also on the first message after joining,
// and the least number of seconds between two announcements.
struct Anuncio {
    bool ativo = true, ao_entrar = true;
    double intervalo_s = 8;
    void campos(auto&& f) {
        f("ativo", ativo), f("aoEntrarNoJogo", ao_entrar), f("intervaloMinSeg", intervalo_s);
    }
};

bool masmorra(const std::string& mapa) { return mapa.starts_with("masm:"); }
// Dungeons always allow fighting between players; any other map has to be listed in the settings.
bool tem_pvp(const std::string& mapa) {
    return masmorra(mapa) || std::ranges::find(regras().mapas, mapa) != regras().mapas.end();
}

// Nobody is within reach who is on another map.
double distancia(const Conexao::Ref& a, const Conexao::Ref& b) {
    const auto &eu = a->estado<Presenca>().pos, &ele = b->estado<Presenca>().pos;
    // Infinity is greater than any reach, so a target on another map, or one without a place,
    // fails each test of distance.
    return eu && ele && eu->mapa == ele->mapa ? eu->distancia(*ele) : std::numeric_limits<double>::infinity();
}

// As his game and the others' read it.
Valor pk_de(const Conexao::Ref& cx) {
    // Starts from zeros and lays the record over them, so a player who never fought still sends
    // every field. The record itself stays untouched.
    const Valor pk = dic({{"mortes", 0}, {"pecado", 0}, {"pvp", 0}, {"denuncias", 0}, {"marcado", false}});
    pk.fundir(cx->ch["pkSrv"]);
    return pk;
}
// Adds `n`, which may be negative, but never goes below 0: 50 less 80 leaves 0.
void somar(const Valor& d, const char* k, double n) { d.por(k, std::max(0.0, d[k].real() + n)); }

}  // namespace

// --- where ---

PvpServidor::Area PvpServidor::area_de(const Conexao::Ref& cx) {
    // Gives the zone he stands in, whether it is green, and the reason. One without a place counts
    // as green, so he neither strikes nor is struck there.
    const auto& pos = cx->estado<Presenca>().pos;
    if (!pos) return {true, std::string(VERDE), "sem-posicao"};
    const Terreno& t = terreno();
    const Vec2 tile = *pos / TILE;
    // He is at sea both on his own boat and aboard somebody else's.
    const bool no_mar = !pos->barco.nulo() || !pos->bordo.empty();
    const auto zona_da_regiao = [&](const std::string& id) {
        const auto z = t.zonas.find(id);
        return z == t.zonas.end() ? std::string() : z->second;
    };
    // With areas switched off the zone comes from sea, dungeon, indoors or town, and region, in
    // that order, and is "amarela" when none of them names one.
    if (!t.ativo) {
        std::string zona = no_mar                ? regras().zona_mar
                           : masmorra(pos->mapa) ? regras().zona_masmorra
                           : !pos->no_mundo() || t.na_vila(tile, regras().cidade_tiles)
                               ? std::string(VERDE)
                               : zona_da_regiao(s_.mapa->regiao_em(pos->x, pos->y));
        if (zona.empty()) zona = "amarela";
        return {zona == VERDE, zona, "regra-antiga"};
    }
    if (masmorra(pos->mapa)) return {false, regras().zona_masmorra, "masmorra"};
    if (!pos->no_mundo())
        return {t.interior_verde, t.interior_verde ? std::string(VERDE) : t.conflito, "interior"};
    const std::string regiao = s_.mapa->regiao_em(pos->x, pos->y);
    // From here the order matters: a green region or a town wins over the sea, so a ship lying
    // within a town's bounds is in a green area.
    if (t.verdes.contains(regiao)) return {true, std::string(VERDE), "regiao"};
    if (const std::string porque = t.verde(tile); !porque.empty()) return {true, std::string(VERDE), porque};
    if (no_mar) return {false, regras().zona_mar, "mar"};
    const std::string zona = zona_da_regiao(regiao);
    // A region that calls itself green but is not on the list of green regions is no refuge; it
    // gets the zone of conflict.
    return {false, zona.empty() || zona == VERDE ? t.conflito : zona, "conflito"};
}

// His game announces danger as he walks into it, but not again and again at its rim.
void PvpServidor::dizer_area(const Conexao::Ref& cx) {
    // Called every tick, but sends only when the zone or its greenness has changed since the last
    // message on this connection. A new reason alone is not worth one.
    if (!cx->ch.eh_dic() || !cx->estado<Presenca>().pos) return;
    const Area a = area_de(cx);
    auto& dita = cx->estado<Dita>();
    if (dita.dita && dita.verde == a.verde && dita.zona == a.zona) return;
    const auto& r = ajustes<Anuncio>("game", "pvp", "areas", "anuncio");
    const double agora = JS::agora();
    // The first message follows its own setting. Later ones announce only a step from green into
    // danger, and only after the interval: with 8 seconds, one who was warned, steps back and
    // leaves again 5 seconds later is not warned twice.
    const bool anuncia =
        !a.verde && r.ativo &&
        (dita.dita ? dita.verde && agora - dita.anuncio >= r.intervalo_s * 1000 : r.ao_entrar);
    // The time moves only with a real announcement, so silent crossings do not put off the next
    // one.
    dita = {true, a.verde, a.zona, anuncia ? agora : dita.anuncio};
    const Valor aviso = dic({{"verde", a.verde}, {"zona", a.zona}, {"motivo", a.motivo}});
    if (anuncia) aviso.por("entrou", true);
    s_.rede.avisar(cx, "pvp:area", aviso);
}

// --- who ---

bool PvpServidor::inimigos(const Conexao::Ref& a, const Conexao::Ref& b) {
    // Enemies only while the war is on, and only if both belong to a faction and not to the same
    // one.
    return RegrasPvp::em_guerra() && a->pers && b->pers && !a->pers->faccao.empty() &&
           !b->pers->faccao.empty() && a->pers->faccao != b->pers->faccao;
}

double PvpServidor::alcance() { return regras().distancia_px; }

// The order counts: the first rule that has something to say decides.
std::string PvpServidor::pode_atacar(const Conexao::Ref& cx, const Conexao::Ref& alvo, double dist,
                                     bool mar) {
    // A negative distance asks for the general reach. An empty text as the answer means that he
    // may attack.
    const double ate = dist < 0 ? alcance() : dist;
    const bool outro = alvo && alvo != cx;
    // 0 without a target, so that the later tests can still give their own reason.
    const double longe = outro ? distancia(cx, alvo) : 0;
    if (outro && alvo->estado<Presenca>().furtivo_ate > JS::agora() && !s_.mundo->ve_invisivel(cx, alvo))
        return NINGUEM;
    // An event that knows these two decides alone, before PK switch and zones: true for his
    // opponent, false for anyone else. Without a value the usual rules go on.
    if (const auto arena = outro ? s_.eventos->permite(cx, alvo) : std::nullopt) {
        if (!*arena && s_.vida->morto(alvo)) return "O alvo já caiu.";
        if (!*arena) return "No evento você só ataca o seu adversário.";
        return longe > ate ? LONGE : "";
    }
    // Enemies in war need no PK switch and find no shelter in a green zone; only prison and
    // distance count.
    if (outro && inimigos(cx, alvo)) {
        if (Personagem::preso(cx->ch)) return PRESO;
        if (longe > ate) return LONGE;
        return Personagem::preso(alvo->ch) ? ELE_PRESO : "";
    }
    if (!cx->estado<Estado>().ligado) return "Ative o PK (botão no minimapa) para atacar jogadores.";
    if (Personagem::preso(cx->ch)) return PRESO;
    if (!outro) return NINGUEM;
    // An infinite distance also covers a missing place, and being tested first it keeps the look
    // at the map from reading one that is not there.
    if (!std::isfinite(longe) || !tem_pvp(cx->estado<Presenca>().pos->mapa)) return "Aqui não há PvP.";
    if (longe > ate) return LONGE;
    // It is enough that one of the two stands in green: nobody shoots out of it or into it.
    if (area_de(cx).zona == VERDE || area_de(alvo).zona == VERDE)
        return "Zona verde (área verde): aqui ninguém ataca jogador.";
    // One who keeps his PK off cannot be attacked, unless his name is red. With `mar` set this
    // protection does not apply.
    if (!mar && !alvo->estado<Estado>().ligado && cor(alvo) != PK)
        return frase("%s está com o PK desligado.", alvo->pers->nome);
    return Personagem::preso(alvo->ch) ? ELE_PRESO : "";
}

// Writes down who struck whom, and turns the attacker's name pink when the blow was not a fair
// one. It must run before life lost is booked, as perdeu and sangrou only add to entries that
// exist.
void PvpServidor::marcar_golpe(const Conexao::Ref& cx, const Conexao::Ref& alvo) {
    const double agora = JS::agora();
    const bool na_arena = s_.eventos->permite(cx, alvo).value_or(false);
    auto& golpes = alvo->estado<Estado>().golpes;
    // Blows older than the remembered time are dropped, and with them the life counted for them.
    std::erase_if(golpes, [&](const auto& g) { return agora - g.second.em > regras().lembra_s * 1000; });
    // An earlier entry of the same attacker is kept and renewed, so the life he has already taken
    // still counts.
    Apanhou& dele = golpes[cx->pers_id()];
    // The name is stored too, because perdeu is told the attacker by name only.
    dele.em = agora, dele.na_arena = na_arena, dele.de = cx->pers->nome;
    // No pink name for a blow in the arena, on an enemy in war, or on a red player.
    if (na_arena || inimigos(cx, alvo) || cor(alvo) == PK) return;
    cx->estado<Estado>().flag_ate = agora + dados().obter("game")["pvp"]["flagSegundos"].real(30) * 1000;
    mostrar(cx);
}

void PvpServidor::perdeu(const Conexao::Ref& cx, double vida, std::string_view por) {
    // A blow counts from when it has landed: another may have been dealt since, and did not kill him.
    for (auto& [id, g] : cx->estado<Estado>().golpes)
        if (g.de == por) g.levou += vida, g.em = JS::agora();
}

// Life that no player took is held against the claim of each one who struck him, so it goes into
// every entry.
void PvpServidor::perdeu_sozinho(const Conexao::Ref& cx, double vida) {
    for (auto& [id, g] : cx->estado<Estado>().golpes) g.sozinho += vida;
}

void PvpServidor::sangrou(const Conexao::Ref& cx, double vida, const Conexao::Ref& de) {
    // Moves a wound's loss from the victim's own account to the attacker's: a tick of 40 adds 40
    // to one and takes 40 from the other. If the same loss is also booked through perdeu_sozinho,
    // the two cancel out for him.
    auto& golpes = cx->estado<Estado>().golpes;
    if (const auto g = golpes.find(de->pers_id()); g != golpes.end())
        g->second.levou += vida, g->second.sozinho -= vida;
}

void PvpServidor::desistiu(const Conexao::Ref& cx) {
    // Books all the life he still had as lost on his own: with 0.7 of 1000 missing, that is 300.
    // It has to be called before he is made dead.
    perdeu_sozinho(cx, (1 - s_.vida->falta(cx)) * s_.vida->inteira(cx));
}

// --- how he is seen ---

std::string PvpServidor::cor(const Conexao::Ref& cx) {
    // Sin comes before the pink time, so a red name stays red while both hold. An empty text is a
    // plain name.
    if (cx->ch["pkSrv"]["pecado"].real() > 0) return std::string(PK);
    return std::string(cx->estado<Estado>().flag_ate > JS::agora() ? FLAG : "");
}

void PvpServidor::mostrar(const Conexao::Ref& cx) {
    // Compares with the colour last shown, so the others hear of it only when it changes and
    // calling this often costs little.
    std::string& vista = cx->estado<Presenca>().cor;
    if (std::string agora = cor(cx); agora != vista) {
        vista = std::move(agora);
        s_.mundo->anunciar(cx);
        enviar_pk(cx);
    }
}

// What is in `extra` is laid over the usual fields, as julgar does to add a killing.
void PvpServidor::enviar_pk(const Conexao::Ref& cx, const Valor& extra) {
    const auto& e = cx->estado<Estado>();
    const Valor aviso = dic({{"pk", pk_de(cx)}, {"on", e.ligado}, {"flagAte", e.flag_ate}, {"cor", cor(cx)}});
    aviso.fundir(extra);
    s_.rede.avisar(cx, "pvp:pk", aviso);
}

Valor PvpServidor::estado(const Conexao::Ref& cx, const Valor& m) {
    auto& e = cx->estado<Estado>();
    const bool quer = JS::v(m["on"]);
    // A prisoner may not touch the switch at all, not even to turn it off.
    if (Personagem::preso(cx->ch)) return recusa("Preso não ativa o PK.");
    // While the name is pink the switch can only be turned on. The rest is rounded up, so 12.3
    // seconds are told as 13.
    if (const double resta = e.flag_ate - JS::agora(); !quer && resta > 0)
        return recusa(
            frase("Com o nome rosa não dá para desativar o PK: espere %d s.", std::ceil(resta / 1000)));
    e.ligado = quer;
    enviar_pk(cx);
    return feito({{"on", quer}, {"cor", cor(cx)}, {"pk", pk_de(cx)}});
}

// --- a killing ---

void PvpServidor::expiar(const Valor& ch, double xp) {
    // Experience works off sin one for one: 500 sin and 200 experience leave 300. One without sin
    // is not touched.
    if (const Valor& pk = ch["pkSrv"]; pk["pecado"].real() > 0 && xp > 0) somar(pk, "pecado", -xp);
}

// Who struck him last, if that was not long ago and he is still here.
Conexao::Ref PvpServidor::quem_derrubou(const Conexao::Ref& cx) const {
    // Goes through the remembered blows and keeps the latest. Attackers who have left are passed
    // over, so an earlier one who is still here may be named instead.
    const double desde = JS::agora() - regras().lembra_s * 1000;
    double em = 0;
    Conexao::Ref quem;
    for (const auto& [id, g] : cx->estado<Estado>().golpes)
        if (const auto ele = s_.presentes.do_personagem(id); ele && g.em >= desde && g.em > em)
            quem = ele, em = g.em;
    return quem;
}

// Settles a death: finds the killer, lets an event claim it first, has a killing judged, and
// starts the trial of a marked player. The result waits in `morte` until his game asks for it
// through morri.
void PvpServidor::caiu(const Conexao::Ref& cx) {
    auto& e = cx->estado<Estado>();
    const Conexao::Ref por = quem_derrubou(cx);
    // Emptied only after the killer has been found, so the next life begins with no blows
    // remembered.
    const auto golpes = std::exchange(e.golpes, {});
    e.morte = s_.eventos->morreu(cx, por);
    // An event that takes the death as its own ends it here: no judgement, no loss of colour, no
    // trial.
    if (!e.morte.nulo()) return;
    e.morte = feito();
    // The killer came out of this same list, so his entry is there and the look-up cannot fail.
    const Apanhou* dele = por ? &golpes.at(por->pers_id()) : nullptr;
    // Having struck last is not enough: the blow must lie outside the arena and matou must grant
    // him the kill. The victim's colour is taken before the pink time is cleared below, since it
    // decides whether this is murder.
    if (dele && !dele->na_arena && dele->matou()) e.morte.fundir(julgar(por, cx, cor(cx)));
    e.flag_ate = 0;
    mostrar(cx);
    if (!JS::v(cx->ch["pkSrv"]["marcado"]) || s_.justica->julgamento_de(cx->pers_id())) return;
    const auto& pos = cx->estado<Presenca>().pos;
    // One who falls off the world map, as in a dungeon, is judged at the town near the last place
    // he had in the world.
    const Vec2 onde = pos && pos->no_mundo() ? Vec2(*pos) : cx->estado<PosicaoSalva>().mundo.value_or(Vec2());
    s_.justica->iniciar_julgamento(cx, Lugares::cidade_perto(onde.x, onde.y));
    e.morte.por("julgamento", true);
}

// A sunk ship is judged like a killing of its owner, if the other struck him lately and outside
// the arena.
void PvpServidor::navio_afundado(const Conexao::Ref& dono, const Conexao::Ref& por) {
    if (!dono || !por || dono == por) return;
    auto& golpes = dono->estado<Estado>().golpes;
    const auto g = golpes.find(por->pers_id());
    if (g == golpes.end() || g->second.na_arena || JS::agora() - g->second.em > regras().lembra_s * 1000)
        return;
    // Taken out before judging, so the same blows do not count a second time when the owner
    // himself falls.
    golpes.erase(g);
    julgar(por, dono, cor(dono), true);
}

// Weighs a killing and writes it into the killer's record. It is a fair fight in war, against a
// coloured name or in a red zone, and murder otherwise.
Valor PvpServidor::julgar(const Conexao::Ref& por, const Conexao::Ref& vitima, const std::string& cor_dela,
                          bool navio) {
    const std::string &quem = por->pers->nome, &dela = vitima->pers->nome;
    const bool guerra = inimigos(por, vitima);
    if (guerra || !cor_dela.empty() || area_de(vitima).zona == VERMELHA) {
        s_.mex->mexer(por->pers_id(),
                      [&](const Valor& ch) {
                          const Valor pk = ch.dic_em("pkSrv");
                          somar(pk, "pvp", 1);
                          if (guerra) somar(pk, "faccao", 1);
                      },
                      {.motivo = "pvp"});
        const Valor matou = dic({{"nome", dela}, {"pk", false}});
        const Valor r = dic({{"pvp", true}});
        if (guerra) {
            matou.por("faccao", true), r.por("faccao", true);
            s_.banco.registrar(
                "pvp:faccao", por->conta_id(), {},
                frase("%s (%s) matou %s (%s)", quem, por->pers->faccao, dela, vitima->pers->faccao));
        }
        enviar_pk(por, dic({{"matou", matou}}));
        return r;
    }

    // Murder: each weighs more than the one before.
    double mortes = 0, pecado = 0;
    // The count goes up first and then multiplies the weight. If `xp_ref` gives 1000, the third
    // murder adds 3000, and the three together 6000 if nothing was worked off between them.
    s_.mex->mexer(por->pers_id(),
                  [&](const Valor& ch) {
                      const Valor pk = ch.dic_em("pkSrv");
                      somar(pk, "mortes", 1);
                      // Kept outside the change as well, for the message and the log below.
                      mortes = pk["mortes"].real();
                      pecado = mortes * RegrasPvp::xp_ref(Personagem::nivel(ch));
                      somar(pk, "pecado", pecado);
                  },
                  {.motivo = "pk"});
    s_.justica->poca(vitima, por, navio);
    mostrar(por);
    // Sent in any case, since mostrar stays silent when the name was red already.
    enviar_pk(por, dic({{"matou", dic({{"nome", dela}, {"pk", true}, {"add", pecado}})}}));
    s_.banco.registrar("pvp:pk", por->conta_id(), {},
                       frase("%s %s %s (PK nº %s, pecado +%s)", quem, navio ? "afundou o navio de" : "matou",
                             dela, mortes, pecado));
    return dic({{"pk", true}});
}

// His game says that he died. If the server does not hold him dead yet, he falls now, unless he is
// protected.
Valor PvpServidor::morri(const Conexao::Ref& cx, const Valor&) {
    if (!s_.vida->morto(cx)) {
        if (s_.vida->protegido(cx)) return feito({{"protegido", true}});
        // First of the two, because it needs the life he still has.
        desistiu(cx);
        s_.vida->morrer(cx, "aparelho");
    }
    // Handed out once and cleared, so asking again gives a plain answer.
    const Valor morte = std::exchange(cx->estado<Estado>().morte, {});
    return morte.nulo() ? feito() : morte;
}

// --- moments ---

void PvpServidor::entrou(const Conexao::Ref& cx) {
    if (!cx->ch.eh_dic()) return;
    // Set without announcing, so that the next tick does not take the colour for a change.
    cx->estado<Presenca>().cor = cor(cx);
    enviar_pk(cx);
    dizer_area(cx);
}

void PvpServidor::tick() {
    // Walks over a copy, so that the list of players may change during the calls without breaking
    // the loop.
    for (const Conexao::Ref& cx : std::vector(s_.presentes.todos())) {
        dizer_area(cx);
        mostrar(cx);  // a pink name fades, a red one is worked off
    }
}
