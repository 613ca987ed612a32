/*
 * Runs the bosses of the "masm:" maps: ten times a second tick groups the players there by map,
 * gets the state of each boss from da_sala and moves it on with passo. A step charges overdue
 * blows, picks a target, walks, and uses an ability or the basic blow. dizer_acao tells the
 * players' games what was done and notes it in devidos; a game reports a hit through acerto, while
 * cobrar charges what fell due there, and both end in ferir. Health and participants live in luta,
 * shared with s_.chefes, so passo looks there first for the end of the fight.
 */
#include "servidor/jogo/chefes/chefe_diretor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/chefes/golpe_de_chefe.h"
#include "servidor/jogo/masmorras/escuridao_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

// The step is in seconds and the other times in milliseconds. PASSO_MAX_MS bounds how far a boss
// may walk in one step after the server stalled.
constexpr double PASSO_S = 0.1, PASSO_MAX_MS = 500, DIZER_MS = 200, DE_NOVO_MS = 5000;
constexpr double ACORDA_MS = 2500, PRIMEIRA_MS = 1500, PRIMEIRO_GOLPE_MS = 1200, DEPOIS_DA_INVESTIDA_MS = 350;
// A player may report 12 hits at once and regains 8 a second; acerto does the counting.
constexpr double ACERTOS = 12, ACERTOS_POR_S = 8;

Valor ponto(Vec2 p) { return lista({JS::round(p.x), JS::round(p.y)}); }

// Empty when he has no position or has gone to another map, so callers need not compare maps
// themselves.
std::optional<Vec2> onde_esta(const Conexao::Ref& cx, const std::string& mapa) {
    const auto& pos = cx->estado<Presenca>().pos;
    return pos && pos->mapa == mapa ? std::optional<Vec2>(*pos) : std::nullopt;
}

}  // namespace

Vec2 ChefeDiretor::Arena::dentro(Vec2 p) const {
    // Keeps a point one tile inside the walls, whereas contem widens the arena by f pixels on each
    // side.
    return {std::clamp(p.x, x0 + TILE, x1 - TILE), std::clamp(p.y, y0 + TILE, y1 - TILE)};
}
bool ChefeDiretor::Arena::contem(Vec2 p, double f) const {
    return p.x >= x0 - f && p.x <= x1 + f && p.y >= y0 - f && p.y <= y1 + f;
}

double ChefeDiretor::Chefe::solta_px() const { return JS::ou(geral["desistir"], 22.0) * TILE; }

ChefeDiretor::ChefeDiretor(Servidor& s) : s_(s) {
    laco().cada(vida_, PASSO_S, [this] { tick(); });
}

const ChefeDiretor::Encontro* ChefeDiretor::encontro(const std::string& mapa) const {
    // The pointer leads into salas_ and must not be kept across ticks, as tick and da_sala erase
    // and replace entries.
    const auto b = salas_.find(mapa);
    return b == salas_.end() ? nullptr : &b->second;
}

bool ChefeDiretor::segue(const Conexao::Ref& cx) const {
    const auto& p = cx->estado<Presenca>().pos;
    const auto b = p ? salas_.find(p->mapa) : salas_.end();
    // Distance alone decides; whether the boss is awake or dead is not asked.
    return b != salas_.end() && b->second.pos.distancia(*p) <= b->second.solta_px();
}

void ChefeDiretor::tick() {
    // The first tick counts as 100 ms. Later ones are clamped, so a clock set back gives 0 rather
    // than a negative step.
    const double agora = JS::agora(), ms = antes_ ? std::clamp(agora - antes_, 0.0, PASSO_MAX_MS) : 100;
    antes_ = agora;
    // par_ flips at each tick, so s_.chefes runs at every second one, about five times a second.
    if ((par_ = !par_)) s_.chefes->tick();

    // Maps without players do not appear here, so their bosses take no step and stand as they were
    // left.
    std::map<std::string, std::vector<Conexao::Ref>> mapas;
    for (const Conexao::Ref& cx : s_.presentes.todos())
        if (const auto& p = cx->estado<Presenca>().pos; p && p->mapa.starts_with("masm:"))
            mapas[p->mapa].push_back(cx);
    // Comes before the steps, so that da_sala builds a new boss for a rebuilt room instead of
    // returning the one tied to the old room.
    std::erase_if(salas_, [&](const auto& par) {
        return s_.monstros->sala(par.first, false) != par.second.sala;  // gone, or built anew
    });
    // The second condition covers a clock set back; without it positions would go untold until the
    // clock caught up.
    const bool dizer = agora - dito_em_ >= DIZER_MS || agora < dito_em_;
    if (dizer) dito_em_ = agora;
    for (const auto& [mapa, quem] : mapas) {
        Chefe* b = da_sala(s_.monstros->sala(mapa));
        if (!b) continue;
        passo(*b, quem, agora, ms);
        if (b->morto && b->rodada) s_.escuridao->marcar_morto(b->rodada);
        if (dizer) dizer_pos(*b);
    }
}

// The boss of that room as it stands; null when there is none now.
ChefeDiretor::Chefe* ChefeDiretor::da_sala(const SalaRef& sala) {
    if (!sala) return nullptr;
    const bool no_escuro = sala->def["escuridao"].eh_dic();
    // Outside the darkness the round is 0, so an existing entry always matches. In the darkness a
    // new round makes the old entry stale, and with no round there is no boss.
    const int64_t rodada = no_escuro ? s_.escuridao->rodada() : 0;
    const auto ja = salas_.find(sala->mapa);
    if (ja != salas_.end() && ja->second.rodada == rodada) return &ja->second;
    if (ja != salas_.end()) salas_.erase(ja);
    if (no_escuro && !rodada) return nullptr;

    const Valor def = dados().obter("bosses"), &d = sala->def;
    Chefe b;
    b.sala = sala, b.chefe = d["chefe"].texto(), b.rodada = rodada;
    b.def = def["chefes"][b.chefe], b.geral = def["geral"];
    if (!b.def.eh_dic()) return nullptr;
    // The definition gives places relative to the room; ox and oy carry them to the map. casa
    // keeps the starting place for desistir.
    b.pos = b.casa = Vec2(sala->ox, sala->oy) + ponto_de(d["chefePos"]);
    const Valor& a = d["arena"];
    b.arena = {sala->ox + a["x0"].real(), sala->oy + a["y0"].real(), sala->ox + a["x1"].real(),
               sala->oy + a["y1"].real()};
    b.luta = s_.chefes->luta_de(sala->mapa, b.chefe);
    // In the darkness each round gets its own fight. Elsewhere a finished fight is replaced once
    // it ended more than five seconds ago, so a room rebuilt sooner still shows its boss dead.
    const bool outra =
        no_escuro ? b.luta->rodada != rodada : b.luta->fim && JS::agora() - b.luta->fim_em > DE_NOVO_MS;
    if (outra) b.luta = s_.chefes->luta_de(sala->mapa, b.chefe, true);
    b.luta->rodada = rodada;
    b.morto = b.luta->fim;
    // One ready time for each ability, in the same order; usar indexes both lists with the same
    // number.
    b.prontas.assign(b.habilidades().tamanho(), 0.0);
    return &salas_.insert_or_assign(sala->mapa, std::move(b)).first->second;
}

// --- one step ---

void ChefeDiretor::passo(Chefe& b, const std::vector<Conexao::Ref>& quem, double agora, double ms) {
    if (b.morto) return;
    // The fight may have been ended elsewhere through the shared luta. This branch announces the
    // death once, after which the check above stops the step.
    if (b.luta->fim) {
        b.morto = true;
        return dizer_pos(b);
    }
    // Blows are charged before the jump is applied, so they are measured from where the boss stood
    // until now.
    cobrar(b, agora);
    if (b.salto && b.salto->em <= agora) b.pos = b.salto->para, b.salto.reset();

    std::vector<Presente> todos;
    // In a closed room nobody counts as present, which makes an awake boss give up below.
    if (!b.sala->fechada())
        for (const Conexao::Ref& cx : quem)
            if (!s_.monstros->ignora(cx)) {
                const auto& p = *cx->estado<Presenca>().pos;
                todos.push_back({cx, p, b.pos.distancia(p)});
            }
    const auto perto = std::ranges::min_element(todos, {}, &Presente::d);
    if (!b.acordado) {
        if (todos.empty()) return;
        // It wakes for someone within nine tiles by default, or at any distance once the fight has
        // participants.
        if (perto->d < JS::ou(b.geral["perceber"], 9.0) * TILE || !b.luta->partes.empty())
            acordar(b, *perto, agora);
        return;
    }
    const double solta = b.solta_px(), margem = b.geral["desistirArenaMargem"].real(2) * TILE;
    // Giving up takes both: the nearest player is beyond the limit and nobody stands in the arena
    // with its margin.
    if (todos.empty() || (perto->d > solta && std::ranges::none_of(todos, [&](const Presente& p) {
                              return b.arena.contem(p.pos, margem);
                          })))
        return desistir(b);
    // The old target is kept while it stays within the limit, so the boss does not turn to whoever
    // is nearest at each step.
    auto alvo = std::ranges::find(todos, b.alvo, &Presente::cx);
    if (alvo == todos.end() || alvo->d > solta) alvo = perto;
    b.alvo = alvo->cx;

    // With the fallback of 0.5, a boss of 1000 health changes at 500. Healing does not undo it;
    // the phase returns to 1 in desistir.
    if (b.fase == 1 && b.luta->hp <= b.luta->max * b.geral["fase2"].real(0.5)) {
        b.fase = 2;
        dizer_pos(b, "fase2");
    }
    // While stunned or preparing it neither walks nor strikes, which also keeps a pending charge
    // from being mixed with steps.
    if (std::max(b.tonto_ate, b.prepara_ate) > agora) return;
    b.prepara.clear();
    mover(b, *alvo, agora, ms);
    // The walk has changed the distance, and bater must judge its reach by the new one.
    alvo->d = std::max(1.0, b.pos.distancia(alvo->pos));
    if (!usar(b, *alvo, agora)) bater(b, *alvo, agora);
}

void ChefeDiretor::acordar(Chefe& b, const Presente& perto, double agora) {
    b.acordado = true, b.alvo = perto.cx;
    // Each ability gets its own random delay, from 2.5 to 5 seconds, so they do not all become
    // ready together. The basic blow can come after 1.2.
    for (double& p : b.prontas) p = agora + ACORDA_MS * (1 + s_.acaso());
    b.qualquer_em = agora + PRIMEIRA_MS, b.basico_em = agora + PRIMEIRO_GOLPE_MS;
    dizer_pos(b, "acordou");
    s_.chefes->avisar(*b.luta, true);
}

void ChefeDiretor::desistir(Chefe& b) {
    b.acordado = false, b.fase = 1, b.alvo = nullptr, b.pos = b.casa;
    // Pending jumps and owed blows go as well; otherwise a boss back at home would still leap or
    // charge players for the broken-off fight.
    b.tonto_ate = b.prepara_ate = 0, b.prepara.clear(), b.salto.reset(), b.devidos.esquecer();
    s_.chefes->recomecar(b.luta);
    dizer_pos(b, "desistiu");
}

// --- it walks ---

void ChefeDiretor::andar(Chefe& b, Vec2 para, double velocidade, double ms) {
    para = b.arena.dentro(para);
    const double d = b.pos.distancia(para);
    // Within four pixels it stays put. Beyond that it covers a share of the way: at speed 2, 100
    // ms is 0.2 tile, and the cap at 1 prevents overshooting.
    if (d < 4) return;
    b.pos = misturar(b.pos, para, std::min(1.0, velocidade * TILE * ms / 1000 / d));
}

void ChefeDiretor::mover(Chefe& b, const Presente& alvo, double agora, double ms) {
    const std::string_view estilo = b.def["estilo"].vista();
    const double vel = b.da_fase("velocidade", JS::ou(b.def["velocidade"], 1.0));
    if (estilo == "distancia") {
        // It backs off towards the target's mirror image behind itself. Between the two limits,
        // 4.5 and 7.5 tiles by default, it stands still.
        if (alvo.d < JS::ou(b.def["manterDe"], 4.5) * TILE)
            andar(b, 2 * b.pos - alvo.pos, vel, ms);
        else if (alvo.d > JS::ou(b.def["manterAte"], 7.5) * TILE)
            andar(b, alvo.pos, vel, ms);
    } else if (estilo == "corpo") {
        // Walking stops at 0.85 of the reach while bater strikes up to 1.15: with reach 2 that is
        // 1.7 and 2.3 tiles, so small moves of the target do not interrupt the blows.
        if (alvo.d > 0.85 * JS::ou(b.def["alcance"], 2.0) * TILE) andar(b, alvo.pos, vel, ms);
    } else if (estilo == "centro") {
        // It sways round a point above the middle of the arena, up to 5 tiles sideways and 1.2 up
        // or down. The differing periods keep the path from being a plain line.
        const Arena& a = b.arena;
        andar(b,
              {(a.x0 + a.x1) / 2 + std::sin(agora / 3000) * 5 * TILE,
               (a.y0 + a.y1) / 2 - 0.22 * (a.y1 - a.y0) + std::sin(agora / 2200) * 1.2 * TILE},
              vel, ms);
    }
}

// --- what it does ---

// One of the abilities that are ready, each alike.
bool ChefeDiretor::usar(Chefe& b, const Presente& alvo, double agora) {
    if (b.qualquer_em > agora) return false;
    const Valor todas = b.habilidades();
    std::vector<size_t> prontas;
    // An ability without a phase is open from phase 1, and those of phase 1 remain available in
    // phase 2.
    for (size_t i = 0; i < todas.tamanho(); ++i)
        if (todas[i]["fase"].real(1) <= b.fase && b.prontas[i] <= agora) prontas.push_back(i);
    if (prontas.empty()) return false;
    const size_t i = prontas[s_.acaso.qual(prontas.size())];
    const Valor& h = todas[i];
    b.prontas[i] = agora + h["recarga"].real() * b.da_fase("recarga", 1);
    double espera = JS::ou(b.geral["esperaEntreHabilidades"], 1600.0);
    // After an ability that takes a share of life, the next one waits at least for its whole
    // duration plus the time to flee.
    if (GolpeDeChefe::parte_da_vida(h) > 0)
        espera = std::max(espera, GolpeDeChefe::duracao(h, b.fase > 1, b.arena.x1 - b.arena.x0) +
                                      b.geral["marcacao"]["fugaMs"].real(1800));
    b.qualquer_em = agora + espera;
    // The effect must come before the message: it may move the boss, and dizer_acao sends the
    // position it finds.
    const Valor mais = efeito(b, h, alvo, agora);
    dizer_acao(b, static_cast<int64_t>(i), alvo, mais);
    return true;
}

void ChefeDiretor::bater(Chefe& b, const Presente& alvo, double agora) {
    const Valor& basico = b.def["basico"];
    if (!basico.eh_dic() || b.basico_em > agora) return;
    // A projectile has no range limit here, and its recharge ignores the phase factor.
    const bool atira = basico["tipo"].vista() == "projetil";
    if (!atira && alvo.d > 1.15 * JS::ou(b.def["alcance"], 2.0) * TILE) return;
    b.basico_em = agora + basico["recarga"].real() * (atira ? 1 : b.da_fase("basico", 1));
    // Index -1 stands for the basic blow; dizer_acao then records no ability.
    dizer_acao(b, -1, alvo);
}

Valor ChefeDiretor::efeito(Chefe& b, const Valor& h, const Presente& alvo, double agora) {
    const std::string_view tipo = h["tipo"].vista();
    const double aviso = h["aviso"].real();
    if (const double ms = h["canaliza"].real(); ms > 0)
        b.prepara_ate = agora + ms, b.prepara = h["nome"].texto();
    if (tipo == "investida") {
        // The charge runs two tiles past the target but no farther than its length: with length 8
        // and a target 3 tiles away it covers 5.
        const double longe = std::min(h["comprimento"].real() * TILE, alvo.d + 2 * TILE);
        const Vec2 fim = b.arena.dentro(b.pos + Vec2::do_angulo((alvo.pos - b.pos).angulo(), longe));
        // The larger value wins, so a longer channelling is not cut short. The boss stays held for
        // 350 ms after the jump lands.
        b.prepara_ate = std::max(b.prepara_ate, agora + aviso + DEPOIS_DA_INVESTIDA_MS);
        b.prepara = h["nome"].texto();
        b.salto = {agora + aviso, fim};
        return dic({{"dest", ponto(fim)}});
    }
    if (tipo == "ilusoes") {
        // One more place than there are illusions, the first being for the boss itself. If none
        // was found, it stays where it is.
        const Valor pts = pontos(b.arena, static_cast<size_t>(h["n"].inteiro()) + 1, 60, 3, 5, &alvo.pos);
        if (!pts.vazio()) b.pos = ponto_de(pts[0]);
        return dic({{"pts", pts}});
    }
    if (tipo == "eclipse") {
        const Valor pts = pontos(b.arena, static_cast<size_t>(JS::ou(h["n"], 5.0)), 80, 4, 6, nullptr);
        std::vector<Vec2> luzes;
        for (const Valor& p : pts.elementos()) luzes.push_back(ponto_de(p));
        // The same points go to the darkness and to the players, so the lights they see are those
        // that count; the eclipse begins after the warning.
        s_.escuridao->iniciar_eclipse(agora + aviso, agora + aviso + h["dura"].real(), luzes,
                                      JS::ou(h["raio"], 2.0) * TILE);
        return dic({{"pts", pts}});
    }
    // The stun counts from the end of the warning, and passo holds the boss still until then only
    // if something else does.
    if (const double tonto = h["atordoaSi"].real(); tonto > 0 && tipo == "cone")
        b.tonto_ate = agora + aviso + tonto;
    return dic();
}

// Places in its hall that lie apart, and not beside that one.
Valor ChefeDiretor::pontos(const Arena& a, size_t quantos, int tentativas, double longe, double embaixo,
                           const Vec2* menos_perto) {
    constexpr double PERTO = 2.5;
    const Valor r = lista();
    std::vector<Vec2> ja;
    // Tries are limited, so a small arena may yield fewer places than asked, even none.
    for (int i = 0; i < tentativas && ja.size() < quantos; ++i) {
        // Three tiles stay free on the left, right and top. embaixo counts top and bottom
        // together: 5 leaves two tiles at the bottom, 6 leaves three.
        const double x = JS::round(a.x0 + 3 * TILE + s_.acaso() * (a.x1 - a.x0 - 6 * TILE)),
                     y = JS::round(a.y0 + 3 * TILE + s_.acaso() * (a.y1 - a.y0 - embaixo * TILE));
        const Vec2 p{x, y};
        if (menos_perto && p.distancia(*menos_perto) <= PERTO * TILE) continue;
        if (std::ranges::any_of(ja, [&](const Vec2& o) { return p.distancia(o) <= longe * TILE; })) continue;
        ja.push_back(p);
        r.juntar(ponto(p));
    }
    return r;
}

// --- what players hear ---

void ChefeDiretor::dizer_acao(Chefe& b, int64_t i, const Presente& alvo, const Valor& mais) {
    constexpr double SEMENTES = 2147483648.0;
    const Valor d = dic({{"chefe", b.chefe},
                         {"i", i},
                         {"seed", 1 + static_cast<int64_t>(s_.acaso() * SEMENTES)},
                         {"bx", JS::round(b.pos.x)},
                         {"by", JS::round(b.pos.y)},
                         {"fase", b.fase},
                         {"n", ++b.feitos},
                         {"alvo", MundoServidor::jid(*alvo.cx)},
                         {"ax", JS::round(alvo.pos.x)},
                         {"ay", JS::round(alvo.pos.y)}});
    d.fundir(mais);
    const auto todos = s_.mundo->todos_em(b.sala->mapa);
    s_.rede.avisar(todos, "chefe:acao", d);
    // Keeps the seed that was sent together with the unrounded positions, so devidos works from
    // the same action the players were told of.
    const GolpesDevidos::Feito feito{.chefe = b.def,
                                     .h = i < 0 ? Valor() : b.habilidades()[static_cast<size_t>(i)],
                                     .onde = b.pos,
                                     .la = alvo.pos,
                                     .semente = d["seed"].inteiro()};
    // Everyone still on the map is noted with his place at this moment, and with whether he was
    // the target.
    for (const Conexao::Ref& cx : todos)
        if (const auto ele = onde_esta(cx, b.sala->mapa))
            b.devidos.anunciar(feito, cx->pers_id(), *ele, cx == alvo.cx, JS::agora());
}

Valor ChefeDiretor::situacao(const Chefe& b) const {
    const double agora = JS::agora();
    return dic({{"chefe", b.chefe},
                {"x", JS::round(b.pos.x)},
                {"y", JS::round(b.pos.y)},
                {"agg", b.acordado},
                {"fase", b.fase},
                {"stun", b.tonto_ate > agora},
                {"lan", b.prepara_ate > agora ? Valor(b.prepara) : Valor()},
                {"alvo", b.alvo ? Valor(MundoServidor::jid(*b.alvo)) : Valor()},
                {"vivo", !b.morto}});
}

void ChefeDiretor::dizer_pos(const Chefe& b, const char* evento) {
    const Valor d = situacao(b);
    if (evento) d.por("ev", evento);
    s_.rede.avisar(s_.mundo->todos_em(b.sala->mapa), "chefe:pos", d);
}

void ChefeDiretor::contar(const Conexao::Ref& cx) {
    const auto& pos = cx->estado<Presenca>().pos;
    // Looks up without creating: if no step has built the boss yet, the player is told nothing.
    const auto b = pos ? salas_.find(pos->mapa) : salas_.end();
    if (b != salas_.end()) s_.rede.avisar(cx, "chefe:pos", situacao(b->second));
}

// --- it strikes ---

Valor ChefeDiretor::acerto(const Conexao::Ref& cx, const Valor& m) {
    const auto& pos = cx->estado<Presenca>().pos;
    const auto achado = pos ? salas_.find(pos->mapa) : salas_.end();
    if (achado == salas_.end() || achado->second.morto || !achado->second.acordado ||
        achado->second.chefe != m["chefe"].vista())
        return recusa("Sem luta com esse chefe aqui.");
    const Chefe& b = achado->second;
    const double agora = JS::agora();
    Baldes& balde = cx->estado<Baldes>();
    // A first report finds the bucket full. Later, 4 left and half a second gone give 4 + 0.5·8 =
    // 8, never above 12; a clock set back adds nothing.
    balde.acertos =
        balde.em == 0
            ? ACERTOS
            : std::min(ACERTOS, balde.acertos + std::max(0.0, agora - balde.em) / 1000 * ACERTOS_POR_S);
    balde.em = agora;
    if (balde.acertos < 1) return recusa("Golpes demais.");
    balde.acertos -= 1;

    // The multiplier and ability in the message must match a blow from the boss's definition, and
    // ferir then works with the one found there.
    const auto golpe = GolpeDeChefe::achar(b.def, JS::num(m["mult"]), m["hab"].vista());
    if (!golpe) return recusa("Golpe que o chefe não tem.");
    if (golpe->parte > 0) {
        // Blows that take a share of life also have a minimum interval per player, 1500 ms by
        // default, whichever ability they come from.
        if (agora - balde.pct_em < b.geral["marcacao"]["janelaGolpeMs"].real(1500))
            return recusa("Golpe repetido.");
        balde.pct_em = agora;
    }
    // Passing the limits is not enough: devidos must accept the report for this player too. It is
    // asked last, so reports refused earlier do not reach it.
    if (!achado->second.devidos.contou(cx->pers_id(), JS::num(m["mult"]), agora))
        return recusa("Golpe repetido.");
    return ferir(b, cx, *golpe, JS::v(m["magico"]));
}

Valor ChefeDiretor::ferir(const Chefe& b, const Conexao::Ref& cx, const GolpeDeChefe& golpe, bool magico) {
    Valor r;
    if (golpe.parte > 0) {
        const Valor st = RegrasCombate::defesa(cx->ch);
        if (st.nulo()) return recusa("Sem personagem.");
        // A share of the maximum health, at least 1: 0.35 of 240 takes 84. It does not go through
        // dano_recebido.
        r = dic({{"dano", std::max(1.0, JS::round(st["maxHp"].real() * golpe.parte))}, {"verdadeiro", true}});
    } else {
        RegrasCombate::Ataque a;
        // The multiplier is measured against danoBase: attack 90 with multiplier 1.5 and the
        // fallback 4.5 gives 30 before defence.
        a.valor = b.luta->ataque * golpe.mult / JS::ou(b.geral["danoBase"], 4.5);
        a.nivel = b.def["nivel"].real();
        a.magico = magico;
        a.nao_bloqueavel = true;
        r = RegrasCombate::dano_recebido(cx->ch, a, s_.acaso);
    }
    // A dodged blow has no id and does not reach s_.vida.
    r.por("golpeId", JS::v(r["esquivou"]) ? Valor() : s_.vida->golpe(cx, r, b.def["nome"].texto()));
    r.por("ok", true);
    return r;
}

void ChefeDiretor::cobrar(Chefe& b, double agora) {
    const auto alvo = [&](int64_t quem) -> std::optional<GolpesDevidos::Alvo> {
        const Conexao::Ref cx = s_.presentes.do_personagem(quem);
        const auto onde = cx ? onde_esta(cx, b.sala->mapa) : std::nullopt;
        if (!onde) return {};
        // How long nothing has been heard from his game. For an absent character it is 0, as
        // silence is to be expected there.
        const int64_t calado = Ausencia::ausente(cx) ? 0 : laco().agora() - RedeServidor::ouvida_em(cx);
        return GolpesDevidos::Alvo{*onde, static_cast<double>(calado)};
    };
    for (const GolpesDevidos::Golpe& g : b.devidos.vencidos(b.pos, alvo, agora)) {
        const auto golpe = GolpeDeChefe::achar(b.def, g.mult, g.habilidade);
        const Conexao::Ref cx = s_.presentes.do_personagem(g.quem);
        // Whoever has fallen since the announcement is not struck again.
        if (!golpe || s_.vida->morto(cx)) continue;
        const Valor r = ferir(b, cx, *golpe, g.magico);
        if (r.tem("erro")) continue;
        // He did not ask for this blow, so the message has to say who struck and carry the id that
        // acerto would have returned as golpeId.
        r.por("id", r["golpeId"]), r.por("de", "ch:" + b.chefe), r.por("nome", b.def["nome"]);
        s_.rede.avisar(cx, "jog:golpe", r);
        if (Ausencia::ausente(cx)) continue;  // he has no game now that could tell of it
        s_.banco.registrar(cx, "seguranca:chefe",
                           cx->pers->nome + ": calou um golpe de " + b.def["nome"].texto());
    }
}
