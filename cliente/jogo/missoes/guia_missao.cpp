#include "cliente/jogo/missoes/guia_missao.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/eventos/eventos_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/estradas.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/seta.h"
#include "cliente/jogo/missoes/terras.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"

namespace {

constexpr double ATUALIZAR_MS = 200, CHEGOU = 2, DIRETO = 40, RECALCULAR = 6, RECALCULAR_MS = 3000;
constexpr double VOLTA = 1.4;                     // so many times as long as the shortest way may roads be
constexpr double REPENSAR = 40;                   // tiles: so far he goes before a totem is weighed again
constexpr double RENTE = 3, DESVIO = 6, DESVIO_NO_MAR = 24;  // tiles beside a way
constexpr double PROXIMAS_S = 5;
constexpr double FORTES = 3, ENTRE_ELES = 32;  // levels above him; so many tiles among them are too much
constexpr double MARCHA = 250;                 // tiles: nobody walks that much further to talk,
constexpr double PAGA_TOTEM = 8;               // nor, from that level on, to a place

Valor regras() { return dados().obter("game")["guiaMissao"]; }

// What is left of a way for somebody beside it; nothing when he has gone elsewhere.
std::vector<Vec2> resto(const std::vector<Vec2>& pontos, Vec2 eu, double desvio = DESVIO) {
    size_t proximo = 0;
    double menor = desvio;
    for (size_t i = 0; i + 1 < pontos.size(); ++i) {
        const Vec2 d = pontos[i + 1] - pontos[i];
        const double k = d.nulo() ? 0 : std::clamp((eu - pontos[i]).escalar(d) / d.escalar(d), 0.0, 1.0);
        const double longe = eu.distancia(pontos[i] + d * k);
        if (longe < menor) menor = longe, proximo = i + 1;
    }
    if (proximo == 0) return {};
    std::vector<Vec2> r{eu};
    r.insert(r.end(), pontos.begin() + static_cast<std::ptrdiff_t>(proximo), pontos.end());
    return r;
}

std::vector<Vec2> por_estrada(Vec2 de, Vec2 ate) {  // in tiles
    return Estradas::do_mundo().rota(de, ate, JS::ou(regras()["diretoTiles"], DIRETO));
}

// A road may pass by on the other side of a river.
bool sai_da_estrada(Vec2 de, Vec2 ate) {
    return Terras::do_mundo().a_pe(de, ate, VOLTA * de.distancia(ate) + DESVIO).size() != 1;
}

// Who would go far round on roads walks over land, and so does whom no road brings there.
std::vector<Vec2> a_pe_ou_por_estrada(Vec2 de, Vec2 ate) {
    std::vector<Vec2> r = por_estrada(de, ate);
    const bool leva = r.size() == 2 || (sai_da_estrada(de, r[1]) && sai_da_estrada(r.end()[-2], ate));
    const double longo = Terras::comprimento(r);
    if (leva && longo <= VOLTA * de.distancia(ate)) return r;
    std::vector<Vec2> reto = Terras::do_mundo().a_pe(de, ate, leva ? longo / VOLTA : Terras::SEM_FIM);
    return reto.size() > 1 ? reto : r;
}

// Even the weakest who live there are far above him.
bool de_fortes(std::string_view regiao) {
    return Lugares::faixa(Lugares::regiao(regiao)).first > estado().nivel() + FORTES;
}

// So many tiles of it lead through such land.
double entre_eles(const std::vector<Vec2>& pontos) {
    constexpr double PASSO = 4;
    double tiles = 0;
    for (size_t i = 0; i + 1 < pontos.size(); ++i) {
        const double trecho = pontos[i].distancia(pontos[i + 1]);
        for (double d = 0; d < trecho; d += PASSO)
            if (de_fortes(Terras::do_mundo().regiao(misturar(pontos[i], pontos[i + 1], d / trecho))))
                tiles += PASSO;
    }
    return tiles;
}

// The way that he is shown: `estrada`, or round the land of those. `a_pe` is how one gets there without roads; what is
// known of it already is not reckoned again.
std::vector<Vec2> contornada(std::vector<Vec2> estrada, std::vector<Vec2>& a_pe) {
    const Terras& terras = Terras::do_mundo();
    const Vec2 de = estrada.front(), ate = estrada.back();
    if (a_pe.empty())  // who is led among them cannot keep away from them
        a_pe = de_fortes(terras.regiao(ate)) ? terras.a_pe(de, ate) : terras.a_pe(de, ate, de_fortes);
    if (a_pe.empty()) a_pe = estrada;
    const bool melhor = estrada.size() == 2 ||
                        Terras::comprimento(estrada) > VOLTA * Terras::comprimento(a_pe) ||
                        entre_eles(estrada) > entre_eles(a_pe);
    return melhor ? a_pe : estrada;
}

// What a way costs him.
struct Custo {
    double tiles = 0, entre_eles = 0;
    Custo operator-(const Custo& o) const { return {tiles - o.tiles, entre_eles - o.entre_eles}; }
    // It would take minutes more, or lead far through such land. Who is on the way to a totem already is not turned
    // back for little.
    bool penoso(bool a_caminho) const {
        const double folga = a_caminho ? 0.5 : 1;
        return tiles > MARCHA * folga || entre_eles > ENTRE_ELES * folga;
    }
};
Custo custo(std::vector<Vec2> estrada) {
    std::vector<Vec2> a_pe;
    const auto pontos = contornada(std::move(estrada), a_pe);
    return {Terras::comprimento(pontos), entre_eles(pontos)};
}

// The region of the nearest totem to which somebody can walk from there; who looks at a lake names its land.
std::string totem_da_terra(Vec2 de, uint32_t terra = 0) {
    const Terras& terras = Terras::do_mundo();
    if (terra == 0) terra = terras.em(de / TILE);
    const Valor totens = RegrasBalcao::totens();
    std::string melhor;
    double menor = std::numeric_limits<double>::infinity();
    for (const std::string& id : totens.chaves()) {
        const auto [x, y] = RegrasBalcao::no_totem(id);
        const double longe = de.distancia({x, y});
        if (longe < menor && terras.em(Vec2(x, y) / TILE) == terra) menor = longe, melhor = id;
    }
    return melhor;
}

// Where nobody can walk, and to somebody whom it is hard to reach on foot, a totem leads; later on to places
// as well. None takes anybody who carries a package. Gives the region of the totem at the other end; "": on foot. The
// way along roads, if it had to look for one.
std::string por_totem(Vec2 eu, const Destino& fim, bool a_caminho, std::vector<Vec2>& estrada) {
    const Terras& terras = Terras::do_mundo();
    const uint32_t minha = terras.em(eu / TILE), dela = terras.em(fim.pe / TILE);
    const std::string aqui = totem_da_terra(eu), la = RegrasItens::leva_pacote(ficha())
                                                          ? ""
                                                          : totem_da_terra(fim.pe, dela ? dela : minha);
    if (Terras::ligadas(minha, dela)) {
        estrada = a_pe_ou_por_estrada(eu / TILE, fim.pe / TILE);
        const bool vale_a_pena = fim.pessoa || (fim.lugar && estado().nivel() >= PAGA_TOTEM);
        if (!vale_a_pena || aqui.empty() || la.empty() || la == aqui) return "";
        const auto totem = [](const std::string& regiao) {
            const auto [x, y] = RegrasBalcao::no_totem(regiao);
            return Vec2(x, y) / TILE;
        };
        const Vec2 ida = totem(aqui), volta = totem(la);
        const Custo reto{
            Terras::comprimento(estrada) - ida.distancia(eu / TILE) - volta.distancia(fim.pe / TILE),
            entre_eles(estrada)};
        if (!reto.penoso(a_caminho)) return "";
        // On foot from there, too: else he would come back over land.
        const Custo poupa = custo(estrada) - custo(a_pe_ou_por_estrada(eu / TILE, ida)) -
                            custo(a_pe_ou_por_estrada(volta, fim.pe / TILE));
        if (poupa.tiles <= 0 || poupa.entre_eles < 0 || !poupa.penoso(a_caminho)) return "";
    }
    return la == aqui ? "" : la;
}

}  // namespace

GuiaMissao::GuiaMissao(Jogo& jogo) : jogo_(jogo), objetivos_(jogo), conselheiro_(jogo, objetivos_) {
    ordem = SetaDoHeroi::SOBRE_O_MUNDO;
}

void GuiaMissao::ao_entrar() {
    Terras::do_mundo(), Estradas::do_mundo();  // read now, while the world is being built
    const auto de_novo = [this] { conselheiro_.mudaram_ofertas(); };
    jogo_.missoes->mudou.ligar(vida(), de_novo);
    cada(PROXIMAS_S, de_novo);
}

bool GuiaMissao::desligado() const {
    return !regras()["ativo"].logico(true) || !jogo_.naval->a_bordo.nulo() || jogo_.eventos->no_campo() ||
           jogo_.cena().tipo != Cena::Tipo::Mundo;
}

double GuiaMissao::chegou_px() const { return JS::ou(regras()["chegouTiles"], CHEGOU) * TILE; }

void GuiaMissao::ao_quadro(double dt) {
    if (!jogo_.jogador || !jogo_.mundo) return;
    const Alvo& alvo = jogo_.combate->auto_alvo;
    const bool ocupado = jogo_.jogador->trabalho->fazendo() || (alvo && !alvo->caido()) ||
                         jogo_.em_batalha() || jogo_.obras->posicionando() || jogo_.pesca->pescando();
    maos_livres_s_ = ocupado ? 0 : maos_livres_s_ + dt;
    desde_ += dt;
    if (desde_ * 1000 < JS::ou(regras()["atualizarMs"], ATUALIZAR_MS)) return;
    desde_ = 0;
    atualizar();
}

void GuiaMissao::atualizar() {
    if (desligado()) {
        missao_.esquecer(), pessoa_.esquecer();
        return apagar();
    }
    ver_pessoa();

    const auto entrega = objetivos_.pacote();
    rumo_ = entrega ? Conselheiro::Rumo{.alvo = entrega,
                                        .chave = "pacote|" + config().s["pacoteDestino"].texto(),
                                        .pacote = true,
                                        .como = entrega->nome}
                    : conselheiro_.rumo();
    const Valor& missao = rumo_.missao;
    const auto alvo = manter(rumo_.alvo, rumo_.chave);
    iluminar(missao, alvo);
    if (!alvo) return missao_.esquecer();
    const Vec2 tile = (alvo->pe / TILE).arredondado();
    ir_a(missao_, *alvo, frase("%s:%s,%s", missao["id"], tile.x, tile.y));
}

// What was chosen for a goal stays: one monster is followed although another comes nearer, and a place in its
// land does not move while he walks there.
std::optional<Destino> GuiaMissao::manter(std::optional<Destino> alvo, const std::string& chave) {
    const bool mesma = trava_ && !chave.empty() && trava_->chave == chave;
    bool vale = mesma;
    if (vale && trava_->alvo.mob.existe()) {
        vale = trava_->alvo.mob && trava_->alvo.mob->a && !trava_->alvo.mob->caido();
        if (vale) trava_->alvo.pe = trava_->alvo.mob->pos;
    }
    if (vale && alvo && alvo->mob && !trava_->alvo.mob.existe()) vale = false;
    if (vale && alvo && alvo->planta && !trava_->alvo.planta) vale = false;
    const auto chegou = [&](const Destino& d) { return d.pe.distancia(objetivos_.aqui()) < chegou_px(); };
    if (vale && (chegou(trava_->alvo) || (alvo && !alvo->mob && chegou(*alvo)))) vale = false;
    if (vale) return trava_->alvo;
    if (!chave.empty() && alvo)
        trava_ = Trava{chave, *alvo};
    else if (!mesma || trava_->alvo.mob.existe())
        trava_ = {};
    return alvo;
}

void GuiaMissao::ver_pessoa() {
    const auto quem = Conselheiro::ligado() ? Objetivos::pessoa_rastreada() : std::nullopt;
    if (!quem) return pessoa_.esquecer();
    if (quem->pe.distancia(objetivos_.aqui()) < chegou_px() &&
        dados().obter("game")["rastreioNpc"]["pararAoChegar"].logico()) {
        config().mudar("npcRastreado", {});
        jogo_.dizer(frase("Você chegou: %s. Rastreio encerrado.", quem->nome));
        return pessoa_.esquecer();
    }
    ir_a(pessoa_, *quem, "npc:" + config().s["npcRastreado"].texto());
}

void GuiaMissao::ir_a(Caminho& c, const Destino& fim, const std::string& qual) const {
    const Vec2 eu = objetivos_.aqui();
    // Ashore another way begins, and so it does with a package.
    const std::string chave = frase("%s %s %s", qual, jogo_.barco->dentro, RegrasItens::leva_pacote(ficha()));
    const Valor r = regras();
    const Monotonico agora = laco().agora();
    const bool mesmo = c.chave == chave, a_pe = !jogo_.barco->dentro,
               vale = mesmo && eu.distancia(c.de) <= JS::ou(r["recalcularTiles"], RECALCULAR) * TILE &&
                      static_cast<double>(agora - c.quando) <= JS::ou(r["recalcularMs"], RECALCULAR_MS);
    std::vector<Vec2> estrada, adiante;
    // Far ways take long to reckon: the one that he is shown holds while he keeps to it.
    if (!vale && mesmo && a_pe) adiante = resto(c.pontos, eu / TILE, RENTE);
    const bool decidido = mesmo && eu.distancia(c.decidiu) <= REPENSAR * TILE;
    if (!vale && !decidido && adiante.empty()) {
        const std::string la = por_totem(eu, fim, mesmo && !c.alem_mar.empty(), estrada);
        if (std::exchange(c.alem_mar, la) != la) c.a_pe.clear();
        c.decidiu = eu;
    }
    Destino alvo = fim;
    if (const std::string totem = c.alem_mar.empty() ? "" : totem_da_terra(eu); !totem.empty()) {
        const Valor tile = RegrasBalcao::totens()[totem];  // not where one arrives: F reaches it from here
        alvo = {.pe = Vec2(tile[0].real() + 0.5, tile[1].real() + 0.5) * TILE,
                .nome = frase("Totem para %s", Lugares::nome_da_regiao(c.alem_mar))};
        estrada.clear();
    }
    const Terras& terras = Terras::do_mundo();
    if (RegrasItens::leva_pacote(ficha()) && a_pe &&
        !Terras::ligadas(terras.em(eu / TILE), terras.em(fim.pe / TILE)))
        alvo = objetivos_.navio().value_or(fim);
    c.alvo = alvo;
    if (vale) return;
    const Vec2 de = eu / TILE, ate = alvo.pe / TILE;
    if (!a_pe)
        navegar(c, de, ate, mesmo);
    else if (!adiante.empty() && adiante.back() == ate)
        c.pontos = std::move(adiante);
    else
        andar(c, estrada.empty() ? a_pe_ou_por_estrada(de, ate) : std::move(estrada), mesmo);
    c.chave = chave, c.de = eu, c.quando = agora;
}

void GuiaMissao::andar(Caminho& c, std::vector<Vec2> estrada, bool mesmo) {
    c.a_pe = mesmo ? resto(c.a_pe, estrada.front()) : std::vector<Vec2>();
    c.pontos = contornada(std::move(estrada), c.a_pe);
}

void GuiaMissao::navegar(Caminho& c, Vec2 de, Vec2 ate, bool mesmo) {
    c.a_pe = mesmo ? resto(c.a_pe, de, DESVIO_NO_MAR) : std::vector<Vec2>();
    if (c.a_pe.empty()) c.a_pe = Terras::do_mundo().por_mar(de, ate);
    if (c.a_pe.empty()) c.a_pe = {de, ate};
    c.pontos = c.a_pe;
}

std::vector<GuiaMissao::Rota> GuiaMissao::rotas() const {
    std::vector<Rota> r;
    const Valor pessoa = dados().obter("game")["rastreioNpc"];
    if (const auto quem = Objetivos::pessoa_rastreada())
        r.push_back({quem->pe / TILE, quem->nome, JS::ou(pessoa["glifo"], "N"), pessoa_.pontos,
                     Cor::de(pessoa["cor"].vista(), "#3da5ff"), true});
    if (missao_.alvo)
        r.push_back({missao_.alvo->pe / TILE, missao_.alvo->nome, "!", missao_.pontos,
                     Cor::de(regras()["cor"].vista(), "#ffd24a")});
    return r;
}
