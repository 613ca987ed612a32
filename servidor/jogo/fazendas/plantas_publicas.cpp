/*
 * Keeps the plants of the open world in memory, backed by the table plantas_publicas, and tells
 * players' games about those near them. A change goes through guardar, which writes the row and
 * hands mudar on to update memory and send the news. Movement comes in through tick, which calls
 * mostrar for whoever has walked far enough. Two links must stay in step: a plant's veem lists the
 * connections that hold it, and a connection's Vistas points at the plant's key in todas_.
 */
#include "servidor/jogo/fazendas/plantas_publicas.h"

#include <algorithm>
#include <cmath>

#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/fazendas/terra_publica.h"
#include "motor/valores/json.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/limites_da_lavoura.h"
#include "servidor/jogo/fazendas/plantas_antigas.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr int QUADRA = 32;                    // tiles
// With a reach of 1000 px a plant is sent at 1000 and dropped only beyond 1300, so pacing along
// the edge does not send it again and again.
constexpr double ANDOU_PX = 200, SOME = 1.3;  // out of sight only well beyond where it came into it
constexpr size_t POR_AVISO = 300;

std::string chave_de(const std::string& canto) { return std::string(PlantasPublicas::TERRA) + "|" + canto; }

// Floor, since plain integer division would put tiles on both sides of zero into one square: 31
// gives 0, 32 gives 1, -1 gives -1.
int quadra(int tile) { return static_cast<int>(std::floor(tile / static_cast<double>(QUADRA))); }

}  // namespace

void PlantasPublicas::ler() {
    todas_.clear(), quadras_.clear();
    // The sets point at keys that the clear above has freed. Emptying onde as well makes the next
    // tick show the plants anew.
    for (const Conexao::Ref& cx : s_.presentes.todos()) cx->estado<Vistas>() = {};
    const Valor lidas = dic();
    for (const Valor& l : s_.banco.linhas("SELECT k, rec FROM plantas_publicas"))
        if (const Valor planta = json_ou_nulo(l["rec"].vista()); planta.eh_dic())
            lidas.por(l["k"].vista(), planta);
    // The keys are noted before em_blocos can change them, so that rows whose key has vanished can
    // be deleted below. Seeds it hands back are dropped here.
    const std::vector<std::string> antes = lidas.chaves();
    const bool mudou = plantas_antigas::em_blocos(lidas, [](const std::string&) {});
    for (const auto& [chave, planta] : lidas.itens()) {
        plantas_antigas::em_fases(planta, JS::agora());
        // A row "PUBLICO|12,7" is filed in memory under "12,7".
        por(std::string(chave.substr(chave.find('|') + 1)), planta);
    }
    if (!mudou) return;
    s_.banco.transacao([&] {
        for (const std::string& chave : antes)
            if (!lidas.tem(chave)) s_.banco.executar("DELETE FROM plantas_publicas WHERE k = ?", {chave});
        for (const auto& [canto, p] : todas_) guardar(canto, p.planta);
    });
}

Valor PlantasPublicas::achar(const std::string& canto) const {
    const auto p = todas_.find(canto);
    return p == todas_.end() ? Valor() : p->second.planta;
}

// --- where ---

Vec2 PlantasPublicas::meio(Quina c) { return {(c.i + 0.5) * TILE, (c.j + 0.5) * TILE}; }
PlantasPublicas::Quadra PlantasPublicas::quadra_de(Quina c) { return {quadra(c.i), quadra(c.j)}; }

std::vector<std::string> PlantasPublicas::em(Quina onde, int lado) const {
    std::vector<std::string> r;
    const Quadra de = quadra_de(onde), ate = quadra_de({onde.i + lado, onde.j + lado});
    // Plants are filed by their corner, so one from the square before may reach into this one: a
    // side of 3 at column 31 covers 31 to 33, though 31 lies in square 0 and 32 in square 1. One
    // square back is enough while no crop is wider than 32 tiles.
    for (int x = de.first - 1; x <= ate.first; ++x)
        for (int y = de.second - 1; y <= ate.second; ++y) {
            const auto nela = quadras_.find({x, y});
            if (nela == quadras_.end()) continue;
            for (const std::string& canto : nela->second) {
                const auto c = Quina::ler(canto);
                const int n = RegrasLavoura::lado(RegrasLavoura::cultura(achar(canto)["crop"].vista()));
                // Two squares overlap when each begins before the other ends, on both axes: a
                // plant on columns 30 and 31 does not touch one that starts at 32.
                if (c && onde.i < c->i + n && c->i < onde.i + lado && onde.j < c->j + n &&
                    c->j < onde.j + lado)
                    r.push_back(canto);
            }
        }
    return r;
}

bool PlantasPublicas::terra_livre(Quina onde, int lado) const {
    for (int i = onde.i; i < onde.i + lado; ++i)
        for (int j = onde.j; j < onde.j + lado; ++j)
            if (!terra_publica(*s_.mapa, i, j)) return false;
    return !s_.fazendas->encosta(onde.i, onde.j, lado) && !ocupado(onde, lado);
}

std::vector<std::string> PlantasPublicas::perto(double x, double y, double px) const {
    std::vector<std::string> r;
    // The cast rounds towards zero, so -32.5 tiles becomes -32 and lands in square -1 instead of
    // -2. The extra square makes up for that.
    const auto de = [&](double p) { return quadra(static_cast<int>((p - px) / TILE)) - 1; };
    const auto ate = [&](double p) { return quadra(static_cast<int>((p + px) / TILE)); };
    // The map is sorted by column, then row, so each column is one run from lower_bound on, and
    // squares without plants cost nothing.
    for (int i = de(x); i <= ate(x); ++i)
        for (auto q = quadras_.lower_bound({i, de(y)}); q != quadras_.end() && q->first <= Quadra{i, ate(y)};
             ++q)
            for (const std::string& canto : q->second)
                if (meio(*Quina::ler(canto)).distancia({x, y}) <= px) r.push_back(canto);
    return r;
}

// --- changes ---

void PlantasPublicas::por(const std::string& canto, const Valor& planta) {
    const auto c = Quina::ler(canto);
    // An unreadable corner enters neither index, which is why tirar, perto and mostrar can use the
    // result of Quina::ler unasked.
    if (!c) return;
    // Only the plant is replaced; the list of who holds it stays.
    todas_[canto].planta = planta;
    quadras_[quadra_de(*c)].insert(canto);
}

void PlantasPublicas::tirar(const std::string& canto) {
    const auto p = todas_.find(canto);
    // The corner must be known. This comes before the erase, because the sets hold the address of
    // the key that goes with the entry.
    for (const Conexao::Ref& cx : p->second.veem) cx->estado<Vistas>().cantos.erase(&p->first);
    todas_.erase(p);
    const auto q = quadras_.find(quadra_de(*Quina::ler(canto)));
    q->second.erase(canto);
    if (q->second.empty()) quadras_.erase(q);
}

bool PlantasPublicas::guardar(const std::string& canto, const Valor& planta) {
    // A null plant deletes the row. An update leaves criado as it was first written, from t0 or
    // else the present time.
    const bool ok = planta.nulo()
                        ? s_.banco.executar("DELETE FROM plantas_publicas WHERE k = ?", {chave_de(canto)})
                        : s_.banco.executar(
                              "INSERT INTO plantas_publicas (k, rec, donoId, criado) VALUES (?, ?, ?, ?) "
                              "ON CONFLICT (k) DO UPDATE SET rec = excluded.rec, donoId = excluded.donoId",
                              {chave_de(canto), escrever_json(planta), planta["dono"],
                               JS::ou(planta["t0"], Valor(Banco::agora())).inteiro()});
    // Memory keeps the old plant until mudar runs. The corner and the plant are captured by value,
    // as the caller's references may be gone by then.
    if (ok) s_.banco.depois_de_gravar([this, canto, planta] { mudar(canto, planta); });
    return ok;
}

void PlantasPublicas::limpar() {
    // Collected first, since guardar can lead to tirar, which erases from the map this loop walks.
    std::vector<std::string> fora;
    for (const auto& [canto, p] : todas_)
        if (!RegrasLavoura::cultura(p.planta["crop"].vista()).eh_dic()) fora.push_back(canto);
    for (const std::string& canto : fora) guardar(canto, {});
}

// --- who sees them ---

bool PlantasPublicas::passa_a_ver(const Conexao::Ref& cx, const std::string& canto) {
    // The corner must be in todas_. An unordered_map keeps its keys in place when it grows, so the
    // address holds until the entry is erased. Set and list are filled together, and the set keeps
    // duplicates out of the list.
    auto& [chave, planta] = *todas_.find(canto);
    const bool novo = cx->estado<Vistas>().cantos.insert(&chave).second;
    if (novo) planta.veem.push_back(cx);
    return novo;
}

// One plant has come, changed or gone: to everybody whose game holds it.
void PlantasPublicas::mudar(const std::string& canto, const Valor& planta) {
    const auto c = Quina::ler(canto);
    // Asked before por, which would create the entry.
    const bool nova = !todas_.contains(canto);
    if (!c || (nova && planta.nulo())) return;
    por(canto, planta);
    if (nova) {
        const auto [x, y] = meio(*c);
        for (const Conexao::Ref& cx :
             s_.mundo->em_volta(Posicao::MUNDO, x, y, LimitesDaLavoura::agora().publicas_px))
            passa_a_ver(cx, canto);
    }
    if (const auto& veem = todas_.at(canto).veem; !veem.empty())
        s_.rede.avisar(veem, "pub:cell", dic({{"k", chave_de(canto)}, {"rec", planta}}));
    // Last, because the list of receivers goes with the plant.
    if (planta.nulo()) tirar(canto);
}

void PlantasPublicas::mostrar(const Conexao::Ref& cx) {
    const auto& pos = cx->estado<Presenca>().pos;
    auto& eu = cx->estado<Vistas>();
    // What his game holds stays on record; only the place is forgotten, so tick calls here again
    // once he is back in the world.
    if (!pos || !pos->no_mundo()) return eu.onde.reset();
    eu.onde = *pos;
    const double alcance = LimitesDaLavoura::agora().publicas_px;

    Valor novas = lista(), foram = lista();
    // Sends what has gathered, if anything, and starts afresh: 700 new plants go out as 300, 300
    // and 100.
    const auto mandar = [&] {
        if (!novas.vazio()) s_.rede.avisar(cx, "pub:add", dic({{"l", novas}}));
        novas = lista();
    };
    for (const std::string& canto : perto(pos->x, pos->y, alcance))
        if (passa_a_ver(cx, canto)) {
            novas.juntar(lista({chave_de(canto), achar(canto)}));
            if (novas.tamanho() == POR_AVISO) mandar();
        }
    mandar();
    // Each plant that is dropped must also lose this connection from its list, or its changes
    // would still be sent there.
    std::erase_if(eu.cantos, [&](const std::string* canto) {
        if (pos->distancia(meio(*Quina::ler(*canto))) <= SOME * alcance) return false;
        std::erase(todas_.at(*canto).veem, cx);
        foram.juntar(chave_de(*canto));
        return true;
    });
    if (!foram.vazio()) s_.rede.avisar(cx, "pub:del", dic({{"l", foram}}));
}

void PlantasPublicas::saiu(const Conexao::Ref& cx) {
    for (const std::string* canto : cx->estado<Vistas>().cantos) std::erase(todas_.at(*canto).veem, cx);
    cx->estado<Vistas>() = {};
}

void PlantasPublicas::tick() {
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const auto& pos = cx->estado<Presenca>().pos;
        auto& onde = cx->estado<Vistas>().onde;
        if (!pos || !pos->no_mundo())
            onde.reset();
        else if (!onde || pos->distancia(*onde) > ANDOU_PX)
            mostrar(cx);
    }
}
