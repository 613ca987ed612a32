#include "cliente/jogo/missoes/cacada.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "cliente/base/contas.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/terras.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/monstros/moradores.h"
#include "motor/palco/texto/utf8.h"

namespace {

constexpr std::string_view ELITE = "elite", FAMILIA = "familia:", NIVEL = "nivel:", ENTRE = "entre:";
constexpr double MONSTRO_PERTO = 30, NA_TELA = 12, AO_REDOR = 4, CACA_PERTO = 400;  // tiles
constexpr double CHANCE_ELITE = 0.01, NA_BORDA = 5;                     // so many times as often there
constexpr double MAIS_FRACO = 1, MAIS_FORTE = TerraDeCaca::MAIS_FORTE;  // levels: with whom he grows
constexpr double DEMAIS = 3;                                            // levels above him
constexpr double CRESCIDO = 4;                                          // level: no newcomer any more
constexpr double BANDO = 15, BANDO_PERTO = 150;                         // monsters of one kind; tiles
constexpr double ENJOA = 3;   // bands of one kind: then another is worth a longer way
constexpr double BASTA = 40;  // so many fall in one land, then another is worth
constexpr double MUDA = 2;    // so many times that way
constexpr int LARGO_DO_RIO = 5;

// So many levels above his own may live where he is led to hunt or fish.
double aguenta() { return estado().nivel() < CRESCIDO ? MAIS_FORTE : MAIS_FORTE + 1; }

double ate_a_regiao(const Valor& mundo, Vec2 tile) {
    const Vec2 canto(mundo["tileX"].real(), mundo["tileY"].real());
    return tile.distancia({std::clamp(tile.x, canto.x, canto.x + mundo["widthTiles"].real()),
                           std::clamp(tile.y, canto.y, canto.y + mundo["heightTiles"].real())});
}

bool serve_modelo(std::string_view alvo, const Valor& t) {
    if (alvo == ELITE) return t["category"].vista() == ELITE;
    if (alvo.starts_with(FAMILIA)) return t["familia"].vista() == alvo.substr(FAMILIA.size());
    if (alvo.starts_with(NIVEL)) return t["level"].real() >= JS::num(Valor(alvo.substr(NIVEL.size())));
    if (alvo.starts_with(ENTRE)) {
        const std::string_view faixa = alvo.substr(ENTRE.size());
        const size_t meio = faixa.find(':');
        const double dele = t["level"].real();
        return t["category"].vista() != ELITE && dele >= JS::num(Valor(faixa.substr(0, meio))) &&
               dele <= JS::num(Valor(faixa.substr(meio + 1)));
    }
    return t["name"].vista() == alvo;
}

// Nobody is led to one so far above him, unless that very one is meant.
bool forte_demais(std::string_view alvo, const Valor& t) {
    return t["name"].vista() != alvo && t["level"].real() > estado().nivel() + DEMAIS;
}

// Common monsters from that level up to those that he can bear.
std::string suportaveis(double de) { return frase("%s%s:%s", ENTRE, de, estado().nivel() + MAIS_FORTE); }

std::string iguais() { return suportaveis(RegrasCombate::nivel_comum(estado().nivel()) - MAIS_FRACO); }

bool ha_mais_forte(const Valor& regiao, Vec2 tile, double niveis = MAIS_FORTE) {
    return std::ranges::any_of(Moradores(regiao).em(tile.x, tile.y), [niveis](const Valor& m) {
        return m["level"].real() > estado().nivel() + niveis;
    });
}

// The weakest of a land so near to that place are too much for him.
bool vizinhos_fortes(Vec2 tile) {
    constexpr double EM_VOLTA = 30;
    constexpr int LADOS = 8;
    for (int i = 0; i < LADOS; ++i) {
        const Vec2 ali = tile + Vec2::do_angulo(i * 2 * PI / LADOS, EM_VOLTA);
        if (Lugares::faixa(Lugares::regiao(Terras::do_mundo().regiao(ali))).first >
            estado().nivel() + aguenta())
            return true;
    }
    return false;
}

// The elite that comes to see one of that kind fall is too much for him.
bool elite_forte(const Valor& regiao, const Valor& comum) {
    return std::ranges::any_of(regiao["monsters"].elementos(), [&](const Valor& m) {
        return m["category"].vista() == ELITE && m["familia"] == comum["familia"] &&
               m["level"].real() > estado().nivel() + aguenta();
    });
}

// Elites stand in for one of their kind now and then: what to hunt, and how often it happens.
std::string conselho_do_elite(const Valor& regiao, const Valor& elite) {
    std::string comum = "os monstros";
    for (const Valor& m : regiao["monsters"].elementos())
        if (m["category"].vista() != ELITE && JS::v(m["familia"]) && m["familia"] == elite["familia"]) {
            comum = m["name"].texto();
            break;
        }
    const Valor regra = dados().obter("game")["elite"];
    const double chance = JS::ou(regra["spawnChance"], CHANCE_ELITE) * JS::ou(regra["comMissao"], 4.0);
    return frase("%s (elite) — derrote %s — %s: %s de chance por monstro (%s nesta borda da região)",
                 elite["name"], comum, regiao["name"], fmt_pct(chance), fmt_pct(chance * NA_BORDA));
}

bool mesmo_nome(const Valor& a, std::string_view b) {
    return utf8::maiusculas(a.vista()) == utf8::maiusculas(b);
}

}  // namespace

Vec2 Cacada::aqui() const { return jogo_.jogador->posicao; }

bool Cacada::serve(std::string_view alvo, const Alvo& m) {
    return alvo == ELITE ? m->elite : serve_modelo(alvo, m->t);
}

bool Cacada::em_paz(std::string_view regiao, Vec2 tile) {
    return !ha_mais_forte(Lugares::regiao(regiao), tile, aguenta()) && !vizinhos_fortes(tile);
}

std::optional<Destino> Cacada::de(const Valor& o) {
    const std::string_view alvo = o["alvo"].vista();
    const Valor &onde = o["onde"], &ponto = onde["ponto"];
    if (alvo.starts_with(NIVEL))
        if (Talvez d = monstro(outro_bando(suportaveis(JS::num(Valor(alvo.substr(NIVEL.size()))))))) return d;
    if (!ponto.eh_lista()) return monstro(alvo);
    if (Talvez d = em_vista(alvo)) return d;
    const Vec2 la = meio_do_tile(ponto_de(ponto));
    // Who stands there and sees none goes on to where more of them live.
    if (alvo.starts_with(FAMILIA) && la.distancia(aqui()) < AO_REDOR * TILE) return monstro(alvo);
    return Destino{la, JS::ou(onde["nome"], "Elite da prova")};
}

std::string Cacada::bando_do_nivel() { return outro_bando(iguais()); }

// Nobody is led to a monster beyond a river.
bool Cacada::deste_lado(Vec2 pe) const {
    const Vec2 eu = aqui(), falta = pe - eu;
    const int passos = static_cast<int>(2 * falta.comprimento() / TILE);
    int agua = 0;  // half tiles
    for (int i = 1; i < passos && agua < LARGO_DO_RIO; ++i)
        agua = jogo_.mundo->bloqueado(eu + falta * (static_cast<double>(i) / passos)) ? agua + 1 : 0;
    return agua < LARGO_DO_RIO;
}

std::optional<Destino> Cacada::em_vista(std::string_view alvo, bool por_elite) const {
    const double max = JS::ou(dados().obter("game")["guiaMissao"]["monstroPertoTiles"], MONSTRO_PERTO) * TILE;
    const Terras& terras = Terras::do_mundo();
    const uint32_t minha = terras.em(aqui() / TILE);
    Perto perto(aqui());
    Talvez r;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && m->a && !m->caido() && serve(alvo, m) && !forte_demais(alvo, m->t) &&
            Terras::ligadas(minha, terras.em(m->pos / TILE)) && deste_lado(m->pos) &&
            (!por_elite || TerraDeCaca::vem_elite(m->regiao, m->pos / TILE)) && perto.ganha(m->pos))
            r = Destino{m->pos, JS::ou(m->t["name"], alvo), m};
    return perto.px < max ? r : Talvez();
}

// The name of one of them, of those that live nearest and among whom nobody is much too strong. Of lands about as far
// away he stays in the one that he has begun with until enough have fallen there, of whatever kind; then come those
// that he has met least.
std::string Cacada::outro_bando(const std::string& quais, bool por_elite) {
    Bando& caca = bandos_[frase("%s %s", quais, por_elite)];
    Bando melhor{.nome = quais};
    const double todos = contou("mortes");
    std::array<double, 3> vez;
    vez.fill(std::numeric_limits<double>::infinity());
    const Valor regioes = dados().obter("regions")["regions"], mundo = dados().obter("world")["regions"];
    for (const Valor& la : regioes.elementos())
        for (const Valor& m : la["monsters"].elementos()) {
            // To look for a way takes long.
            if (!serve_modelo(quais, m) || ate_a_regiao(mundo[la["id"].vista()], aqui() / TILE) > CACA_PERTO)
                continue;
            if (por_elite && elite_forte(la, m)) continue;
            const std::string nome = m["name"].texto();
            const auto pe = terra_.onde({.regiao = la["id"].texto(), .quem = nome});
            if (!pe || pe->distancia(aqui()) > CACA_PERTO * TILE || ha_mais_forte(la, *pe / TILE, aguenta()))
                continue;
            const double bandos = std::floor(estado().kills(nome) / BANDO), longe = pe->distancia(aqui());
            const bool mesmo = nome == caca.nome, fica = mesmo && todos < caca.ate;
            const double enjoou = fica ? 0 : std::floor(bandos / ENJOA) + MUDA * mesmo;
            const std::array<double, 3> dele = {std::floor(longe / TILE / BANDO_PERTO) + enjoou,
                                                fica ? -1 : bandos, longe};
            if (dele < vez) vez = dele, melhor = {nome, fica ? caca.ate : todos + BASTA};
        }
    caca = melhor;
    return caca.nome;
}

// An elite comes to see who defeats others. Until then the arrow leads to where that happens, and not to one of those:
// it rests while he has some before him.
std::optional<Destino> Cacada::ate_vir_elite() {
    Talvez d = em_vista(iguais(), true);
    if (d && d->pe.distancia(aqui()) < NA_TELA * TILE)
        d->pe = aqui();
    else
        d = monstro(outro_bando(iguais(), true), true);
    if (!d) return d;
    d->mob = {}, d->antes = true;
    d->nome = "Derrote outros monstros: o elite vem ver quem foi";
    return d;
}

std::optional<Destino> Cacada::monstro(std::string_view alvo, bool por_elite) {
    if (Talvez d = em_vista(alvo, por_elite)) return d;
    if (alvo == ELITE) return ate_vir_elite();
    const Valor regioes = dados().obter("regions")["regions"];
    // First where he can walk to and bear them, and for a hunt where nobody stronger lives among them; then anywhere.
    for (const auto& [longe, mansos] : {std::pair(false, true), {false, false}, {true, false}}) {
        Perto perto(aqui());
        Talvez r;
        for (const Valor& la : regioes.elementos()) {
            const auto todos = la["monsters"].elementos();
            const auto m = std::ranges::find_if(todos, [&](const Valor& t) {
                return serve_modelo(alvo, t) && !(mansos && forte_demais(alvo, t));
            });
            if (m == todos.end()) continue;
            const std::string id = la["id"].texto();
            const bool um_so = (*m)["category"].vista() != ELITE && !alvo.starts_with(FAMILIA);
            const std::string quem = (*m)[um_so ? "name" : "familia"].texto();
            auto pe = terra_.onde({.regiao = id, .quem = quem, .longe = longe, .por_elite = por_elite});
            if (longe && !pe) pe = TerraDeCaca::meio(id);
            const bool entre_fortes =
                mansos && alvo.starts_with(ENTRE) && pe && ha_mais_forte(la, *pe / TILE);
            if (!pe || entre_fortes || !perto.ganha(*pe)) continue;
            r = Destino{*pe, (*m)["category"].vista() == ELITE ? conselho_do_elite(la, *m)
                                                               : frase("%s — %s", (*m)["name"], la["name"])};
        }
        if (r) return r;
    }
    return animal(alvo);
}

std::optional<Destino> Cacada::animal(std::string_view nome) {
    const Valor bichos = dados().obter("animals")["wild"], regioes = dados().obter("regions")["regions"];
    for (const bool longe : {false, true}) {
        Perto perto(aqui());
        Talvez r;
        for (const auto& [id, bicho] : bichos.itens()) {
            const auto visuais = bicho["visualLugar"].elementos();
            if (JS::v(bicho["guardado"]) ||
                (!mesmo_nome(bicho["name"], nome) &&
                 std::ranges::none_of(visuais, [&](const Valor& v) { return mesmo_nome(v["nome"], nome); })))
                continue;
            const Valor& faixa = bicho["faixa"];
            for (const Valor& la : regioes.elementos()) {
                const double nivel = la["levelMin"].real();
                if (faixa.eh_lista() && (nivel < faixa[0].real() || nivel > faixa[1].real())) continue;
                if (const auto pe = terra_.onde({.regiao = la["id"].texto(), .longe = longe});
                    pe && perto.ganha(*pe))
                    r = Destino{*pe, frase("%s — %s", bicho["name"], la["name"])};
            }
        }
        if (r) return r;
    }
    return {};
}
