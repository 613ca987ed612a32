/*
 * Builds the rooms of dungeons on demand, fills them with monsters and takes them down again. Each
 * room is kept in salas_ by its map's name, while its monsters live in the common list of
 * MonstrosServidor and are tied to it by casa alone. A death goes through morreu, which either
 * sets a time to come back or lets the body vanish and counts who is left for the gate. The tick
 * marks rooms with heroes in them as seen and drops those left empty or out of date.
 */
#include "servidor/jogo/monstros/salas.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/masmorras/masmorras_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double NIVEL_DE_MISSAO = 40, REAPARECE_S = 45, LUTA_MS = 15000;

}  // namespace

SalaRef SalasDeMonstros::sala(const std::string& mapa, bool criar) {
    if (!mapa.starts_with("masm:")) return nullptr;
    const auto missao = s_.masmorras->masm_missao_de(mapa);
    const std::string id = missao ? missao->id : mapa.substr(5);
    const Valor def = dados().obter("masmorras")["masmorras"][id];
    if (!def.eh_dic()) return nullptr;
    // Cycle 0 marks rooms that no new opening replaces, those of quests and those that are open at
    // all times: 0 equals 0 at each later call, so the standing room is given back.
    const int64_t agora_e = missao || JS::v(def["escuridao"]["sempreAberta"]) ? 0 : RegrasMasmorras::ciclo();
    const auto ja = salas_.find(mapa);
    if (ja != salas_.end() && (ja->second->ciclo == agora_e || lutam(mapa))) return ja->second;
    if (!criar) return nullptr;
    // The old monsters go before montar makes the new ones: both carry the same map name, so
    // clearing afterwards would take the new ones as well.
    if (ja != salas_.end()) m_.apagar_de(mapa);
    return salas_[mapa] = montar(mapa, id, def, agora_e, missao ? missao->cfg : Valor());
}

// Whoever goes on striking there once its boss has fallen does not keep the next one away from all others.
bool SalasDeMonstros::lutam(const std::string& mapa) const {
    const auto* chefe = s_.diretor->encontro(mapa);
    if (chefe && chefe->morto && JS::agora() - chefe->luta->fim_em > LUTA_MS) return false;
    return std::ranges::any_of(s_.mundo->todos_em(mapa),
                               [](const Conexao::Ref& cx) { return em_luta::lutando(cx, LUTA_MS); });
}

SalaRef SalasDeMonstros::montar(const std::string& mapa, const std::string& id, const Valor& def,
                                int64_t ciclo, const Valor& missao) {
    auto s = std::make_shared<SalaDeMasmorra>();
    s->mapa = mapa, s->id = id, s->def = def, s->ciclo = ciclo, s->visto = JS::agora();
    std::tie(s->ox, s->oy) = RegrasMasmorras::origem(id);
    s->C = def["casa"].real(TILE);
    s->missao = !missao.nulo();
    for (const Valor& e : def["monstros"].elementos()) {
        const Valor desc = dic({{"r", e["regiao"]}, {"n", e["nome"]}});
        if (RegrasCombate::tipo(desc)["t"]["category"].vista() == "elite") desc.por("el", 1);
        // A quest's room gives all its monsters the quest's nivel, or 40 when it names none.
        if (s->missao) desc.por("nivel", JS::ou(missao["nivel"], NIVEL_DE_MISSAO));
        m_.criar(desc, {s->ox + e["x"].real(), s->oy + e["y"].real()}, [&](MobDoServidor& m) {
            m.mapa = m.casa = mapa;
            m.fixo = m.masm = true;
            m.missao = s->missao;
        });
    }
    // Counted after the monsters are made. A room that has none starts with its gate open.
    s->portao_aberto = vivos(*s) == 0;
    return s;
}

bool SalasDeMonstros::andavel(const SalaDeMasmorra& s, double px, double py) const {
    const double x = px - s.ox, y = py - s.oy;
    // Rounded down, not towards zero: with C at 32, x = 70 is column 2, and x = -5 is column -1,
    // which is outside, where a plain cast would give column 0.
    const auto tx = static_cast<int64_t>(std::floor(x / s.C)), ty = static_cast<int64_t>(std::floor(y / s.C));
    const std::string_view linha = ty < 0 ? std::string_view() : s.def["solid"][ty].vista();
    if (tx < 0 || tx >= static_cast<int64_t>(linha.size()) || linha[static_cast<size_t>(tx)] == '#')
        return false;
    // Blocks are rectangles in pixels from the room's corner, and their edges belong to them.
    for (const Valor& b : s.def["blocks"].elementos())
        if (x >= b[0].real() && y >= b[1].real() && x <= b[2].real() && y <= b[3].real()) return false;
    // The cells of the gate stop everybody until it opens; after that they count as plain floor.
    if (s.portao_aberto) return true;
    const auto casas = s.def["portao"]["casas"].elementos();
    return std::ranges::none_of(casas,
                                [&](const Valor& c) { return c[0].inteiro() == tx && c[1].inteiro() == ty; });
}

int SalasDeMonstros::vivos(const SalaDeMasmorra& s) const {
    return static_cast<int>(std::ranges::count_if(
        m_.todos(), [&](const MobRef& m) { return !m->morto && !m->fora && m->casa == s.mapa; }));
}

Valor SalasDeMonstros::portao(const SalaDeMasmorra& s) const {
    return dic({{"id", s.id}, {"aberto", s.portao_aberto}, {"vivos", vivos(s)}});
}

void SalasDeMonstros::entrou(const Conexao::Ref& cx, const std::string& mapa) {
    if (const SalaRef s = sala(mapa)) s_.rede.avisar(cx, "masm:portao", portao(*s));
}

void SalasDeMonstros::tick(double agora) {
    for (const auto& h : m_.herois()) {
        if (h.no_mundo || !h.pos->mapa.starts_with("masm:")) continue;
        // Asking for the room also builds it when none stands, or anew when its cycle is past and
        // nobody fights.
        if (const SalaRef s = sala(h.pos->mapa)) s->visto = agora;
    }
    const double vazia = RegrasDeMonstros::agora().sala_vazia_ms;
    const int64_t este = RegrasMasmorras::ciclo();
    std::erase_if(salas_, [&](const auto& par) {
        const SalaDeMasmorra& s = *par.second;
        const bool velha = !s.missao && !JS::v(s.def["escuridao"]["sempreAberta"]) && s.ciclo != este;
        // A fight keeps a room whose cycle is past, but not one unseen for too long: with 60000 ms
        // and visto at 100000 it stands until 160000.
        if ((!velha || lutam(par.first)) && agora - s.visto <= vazia) return false;
        m_.apagar_de(par.first);
        return true;
    });
}

void SalasDeMonstros::morreu(const MobRef& m, double agora) {
    const SalaRef s = sala(m->mapa, false);
    if (!s) return;
    if (s->def["escuridao"].eh_dic()) {
        const Valor& depois = s->def["escuridao"][m->elite ? "reapareceElite" : "reaparece"];
        // The table gives seconds: without a value 45 count, so the monster is due 45000 ms from
        // now.
        m->renasce_em = agora + JS::ou(depois, REAPARECE_S) * 1000;
        return;
    }
    m->apagar_em = agora + RegrasDeMonstros::agora().corpo_ms;
    if (s->portao_aberto) return;
    // The dead one must be marked morto before this call, or it would still be counted and the
    // gate stay shut after the last death. Once open, the gate is not counted again.
    s->portao_aberto = vivos(*s) == 0;
    for (const Conexao::Ref& cx : s_.presentes.todos())
        if (const auto& pos = cx->estado<Presenca>().pos; pos && pos->mapa == s->mapa)
            s_.rede.avisar(cx, "masm:portao", portao(*s));
    if (s->portao_aberto)
        s_.banco.registrar("masm:portao", {}, {}, s->def["nome"].texto() + ": portão aberto");
}

void SalasDeMonstros::renascer(const MobRef& m) {
    m_.apagar(m);
    // When no room of the present cycle stands and nobody fights on in an old one, the dead
    // monster is cleared away and none takes its place.
    if (!sala(m->mapa, false)) return;
    m_.criar(m->desc, m->lar, [&](MobDoServidor& novo) {
        novo.mapa = novo.casa = m->mapa;
        novo.fixo = novo.masm = true;
    });
}
