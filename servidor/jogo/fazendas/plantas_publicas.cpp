#include "servidor/jogo/fazendas/plantas_publicas.h"

#include <algorithm>
#include <cmath>

#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/terra_publica.h"
#include "motor/valores/json.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/limites_da_lavoura.h"
#include "servidor/jogo/fazendas/plantas_antigas.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr int QUADRA = 32;                    // tiles
constexpr double ANDOU_PX = 200, SOME = 1.3;  // out of sight only well beyond where it came into it
constexpr size_t POR_AVISO = 300;

std::string chave_de(const std::string& canto) { return std::string(PlantasPublicas::TERRA) + "|" + canto; }

int quadra(int tile) { return static_cast<int>(std::floor(tile / static_cast<double>(QUADRA))); }

}  // namespace

void PlantasPublicas::ler() {
    todas_.clear(), quadras_.clear();
    const Valor lidas = dic();
    for (const Valor& l : s_.banco.linhas("SELECT k, rec FROM plantas_publicas"))
        if (const Valor planta = json_ou_nulo(l["rec"].vista()); planta.eh_dic())
            lidas.por(l["k"].vista(), planta);
    const std::vector<std::string> antes = lidas.chaves();
    const bool mudou = plantas_antigas::em_blocos(lidas, [](const std::string&) {});
    for (const auto& [chave, planta] : lidas.itens()) {
        plantas_antigas::em_fases(planta, JS::agora());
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

std::pair<double, double> PlantasPublicas::meio(Quina c) { return {(c.i + 0.5) * TILE, (c.j + 0.5) * TILE}; }
PlantasPublicas::Quadra PlantasPublicas::quadra_de(Quina c) { return {quadra(c.i), quadra(c.j)}; }

std::vector<std::string> PlantasPublicas::em(Quina onde, int lado) const {
    std::vector<std::string> r;
    const Quadra de = quadra_de(onde), ate = quadra_de({onde.i + lado, onde.j + lado});
    for (int x = de.first - 1; x <= ate.first; ++x)
        for (int y = de.second - 1; y <= ate.second; ++y) {
            const auto nela = quadras_.find({x, y});
            if (nela == quadras_.end()) continue;
            for (const std::string& canto : nela->second) {
                const auto c = Quina::ler(canto);
                const int n = RegrasColeta::lado(RegrasColeta::cultura(achar(canto)["crop"].vista()));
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
    const auto de = [&](double p) { return quadra(static_cast<int>((p - px) / TILE)) - 1; };
    const auto ate = [&](double p) { return quadra(static_cast<int>((p + px) / TILE)); };
    for (int i = de(x); i <= ate(x); ++i)
        for (auto q = quadras_.lower_bound({i, de(y)}); q != quadras_.end() && q->first <= Quadra{i, ate(y)};
             ++q)
            for (const std::string& canto : q->second) {
                const auto [a, b] = meio(*Quina::ler(canto));
                if (std::hypot(a - x, b - y) <= px) r.push_back(canto);
            }
    return r;
}

// --- changes ---

void PlantasPublicas::por(const std::string& canto, const Valor& planta) {
    const auto c = Quina::ler(canto);
    if (!c) return;
    if (planta.nulo()) {
        todas_.erase(canto);
        const auto q = quadras_.find(quadra_de(*c));
        if (q == quadras_.end()) return;
        q->second.erase(canto);
        if (q->second.empty()) quadras_.erase(q);
    } else {
        todas_[canto] = {planta, ++versao_};
        quadras_[quadra_de(*c)].insert(canto);
    }
}

bool PlantasPublicas::guardar(const std::string& canto, const Valor& planta) {
    const bool ok = planta.nulo()
                        ? s_.banco.executar("DELETE FROM plantas_publicas WHERE k = ?", {chave_de(canto)})
                        : s_.banco.executar(
                              "INSERT INTO plantas_publicas (k, rec, donoId, criado) VALUES (?, ?, ?, ?) "
                              "ON CONFLICT (k) DO UPDATE SET rec = excluded.rec, donoId = excluded.donoId",
                              {chave_de(canto), escrever_json(planta), planta["dono"],
                               JS::ou(planta["t0"], Valor(Banco::agora())).inteiro()});
    if (ok)
        s_.banco.depois_de_gravar([this, canto, planta] {
            por(canto, planta);
            contar(canto);
        });
    return ok;
}

void PlantasPublicas::limpar() {
    std::vector<std::string> fora;
    for (const auto& [canto, p] : todas_)
        if (!RegrasColeta::cultura(p.planta["crop"].vista()).eh_dic()) fora.push_back(canto);
    for (const std::string& canto : fora) guardar(canto, {});
}

// --- who sees them ---

// One plant has changed: to everybody whose game may hold it.
void PlantasPublicas::contar(const std::string& canto) {
    const double alcance = LimitesDaLavoura::agora().publicas_px;
    const auto [x, y] = meio(*Quina::ler(canto));
    const auto p = todas_.find(canto);
    std::vector<Conexao::Ref> sabem;
    for (const Conexao::Ref& cx : s_.mundo->em_volta(Posicao::MUNDO, x, y, SOME * alcance + ANDOU_PX)) {
        auto& vistas = cx->estado<Vistas>().versoes;
        if (p == todas_.end()) {
            if (vistas.erase(canto)) sabem.push_back(cx);
            continue;
        }
        auto vista = vistas.find(canto);
        if (vista == vistas.end()) {
            if (!MundoServidor::perto_de(cx, Posicao::MUNDO, x, y, alcance)) continue;
            vista = vistas.emplace(canto, 0).first;
        }
        vista->second = p->second.versao;
        sabem.push_back(cx);
    }
    if (!sabem.empty())
        s_.rede.avisar(sabem, "pub:cell", dic({{"k", chave_de(canto)}, {"rec", achar(canto)}}));
}

void PlantasPublicas::mostrar(const Conexao::Ref& cx) {
    const auto& pos = cx->estado<Presenca>().pos;
    auto& eu = cx->estado<Vistas>();
    if (!pos || !pos->no_mundo()) return eu.onde.reset();
    eu.onde = {pos->x, pos->y};
    const double alcance = LimitesDaLavoura::agora().publicas_px;

    Valor novas = lista(), foram = lista();
    const auto mandar = [&] {
        if (!novas.vazio()) s_.rede.avisar(cx, "pub:add", dic({{"l", novas}}));
        novas = lista();
    };
    for (const std::string& canto : perto(pos->x, pos->y, alcance)) {
        const Plantada& p = todas_.at(canto);
        if (uint64_t& versao = eu.versoes[canto]; versao != p.versao) {
            versao = p.versao;
            novas.juntar(lista({chave_de(canto), p.planta}));
            if (novas.tamanho() == POR_AVISO) mandar();
        }
    }
    mandar();
    std::erase_if(eu.versoes, [&](const auto& v) {
        const auto p = todas_.find(v.first);
        const auto [x, y] = meio(*Quina::ler(v.first));
        // What changed while he was away is told when he is near enough again.
        const bool some = p == todas_.end() || std::hypot(x - pos->x, y - pos->y) > SOME * alcance;
        if (some) foram.juntar(chave_de(v.first));
        return some;
    });
    if (!foram.vazio()) s_.rede.avisar(cx, "pub:del", dic({{"l", foram}}));
}

void PlantasPublicas::tick() {
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const auto& pos = cx->estado<Presenca>().pos;
        auto& onde = cx->estado<Vistas>().onde;
        if (!pos || !pos->no_mundo())
            onde.reset();
        else if (!onde || std::hypot(pos->x - onde->first, pos->y - onde->second) > ANDOU_PX)
            mostrar(cx);
    }
}
