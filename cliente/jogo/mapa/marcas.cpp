/*
 * Collects the places a map shows, from the data tables and the running game, and draws their
 * signs. The collecting functions build a new list on each call and give positions in tiles. The
 * drawing functions expect positions already converted to the canvas, except the one for ways,
 * which converts its tiles itself. Nothing is kept between calls, so a change in the tables or
 * farms shows at the next call.
 */
#include "cliente/jogo/mapa/marcas.h"

#include "cliente/base/fontes.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "motor/palco/texto/utf8.h"

using kit::BORDA;

namespace {

constexpr double SEM_TAMANHO = 8;  // tiles of a farm whose record does not say
constexpr Cor MINHA = "#78c85a", DE_OUTRO = "#aa8246";

std::string papel(const Valor& npc) {
    const Valor loja = dados().obter("items")["shops"][npc["shop"].vista()]["name"];
    // The shop's name comes first; without one a quest giver gets "Missões", and anybody else an
    // empty text.
    return JS::ou(loja, std::string_view(JS::v(npc["quest"]) ? "Missões" : ""));
}

}  // namespace

std::vector<marcas::Pessoa> marcas::pessoas() {
    std::vector<Pessoa> todas;
    for (const Valor& n : Lugares::npcs().elementos())
        todas.push_back({.id = n["id"].texto(),
                         .nome = Lugares::nome_do_npc(n),
                         .papel = papel(n),
                         .regiao = n["region"].texto(),
                         .tile = ponto_de(n) / TILE,
                         .totem = JS::v(n["teleporte"])});
    return todas;
}

std::vector<marcas::Fazenda> marcas::fazendas(Jogo& jogo) {
    std::vector<Fazenda> todas;
    if (!jogo.fazendas) return todas;
    // A missing setting counts as true, so the farms of others are hidden only where the table
    // says so.
    const bool de_outros = JS::nz(dados().obter("game")["mapaMundo"]["fazendasDeOutros"], true).logico(true);
    for (const Valor& h : jogo.fazendas->todas()) {
        if (!h.eh_dic() || JS::v(h["publico"])) continue;
        const bool minha = jogo.fazendas->minha(h);
        const double lado = JS::ou(h["size"], SEM_TAMANHO);
        // The position of a farm is already in tiles, unlike that of a person, which is divided by
        // TILE. A size of 12 gives a square of 12 by 12, a missing or zero one 8 by 8.
        if (minha || de_outros) todas.push_back({{ponto_de(h), {lado, lado}}, minha});
    }
    return todas;
}

std::vector<Vec2> marcas::pontes() {
    std::vector<Vec2> todas;
    for (const Valor& p : dados().obter("world")["net"]["pontes"].elementos()) todas.push_back(ponto_de(p));
    return todas;
}

Cor marcas::cor_do_totem() {
    return Cor::de(dados().obter("game")["mapaMundo"]["teleportadores"]["cor"].vista(), "#7fe3ff");
}

std::vector<GuiaMissao::Rota> marcas::rotas(const Jogo& jogo, std::string_view onde) {
    if (!jogo.guia) return {};
    const Valor game = dados().obter("game");
    // The two switches differ when absent: quest routes are then on, while routes to a person need
    // the table "rastreioNpc" to exist.
    const bool missao = game["guiaMissao"][onde].logico(true),
               pessoa = game["rastreioNpc"].eh_dic() && game["rastreioNpc"]["ativo"].logico(true);
    auto todas = jogo.guia->rotas();
    std::erase_if(todas, [&](const GuiaMissao::Rota& r) { return !(r.pessoa ? pessoa : missao); });
    return todas;
}

void marcas::alfinete(Pintor& p, Vec2 onde, Cor cor, std::string_view sinal, double raio) {
    p.disco(onde, raio, BORDA);
    // The rim lies within the given radius: 8 leaves a coloured disc of 6.5. In totem the rim is
    // added outside it.
    p.disco(onde, raio - 1.5, cor);
    if (sinal.empty()) return;
    // Weighted brightness, the weights adding up to 1. "#b36bff" comes to about 0.56 and gets a
    // white sign; white itself comes to 1 and gets a dark one.
    const bool clara = 0.3 * cor.r + 0.6 * cor.g + 0.1 * cor.b > 0.7;
    escrever(
        p, sinal, Ret::ao_redor(onde, {20, 20}),
        {.fonte = Fontes::texto(900), .tamanho = std::round(raio * 1.35), .cor = clara ? ESCURO : BRANCO});
}

void marcas::totem(Pintor& p, Vec2 onde, double raio) {
    p.disco(onde, raio + 2, BORDA);
    p.disco(onde, raio, cor_do_totem());
    // The dot never shrinks below 1: radius 4 gives 1.6, radius 2 would give 0.8 and is raised.
    p.disco(onde, std::max(1.0, raio * 0.4), BORDA);
}

void marcas::fazenda(Pintor& p, const Ret& onde, bool minha) {
    p.ret(onde, (minha ? MINHA : DE_OUTRO).com_alfa(0.6));
    p.contorno(onde, minha ? MINHA : DE_OUTRO, 1);
}

void marcas::ponte(Pintor& p, Vec2 onde, double altura) {
    const Ret tabua = Ret::ao_redor(onde, {2 * altura, altura});
    p.ret(tabua.crescido(1), ESCURO);
    p.ret(tabua, "#ecc478");
}

void marcas::caminho(Pintor& p, const NoMapa& mapa, const std::vector<Vec2>& tiles, Cor cor, double largura) {
    if (tiles.size() < 2) return;
    std::vector<Vec2> pontos;
    pontos.reserve(tiles.size());
    for (const Vec2 t : tiles) pontos.push_back(mapa(t));
    // The unbroken dark line goes first, so that it shows on both sides of the dashes and in their
    // gaps. A width of 2 gives a dark line of 4, dashes of 6 and gaps of 4.4.
    p.linhas(pontos, BORDA.com_alfa(0.6), largura * 2, {.redonda = true});
    p.linhas(pontos, cor, largura, {.traco = 3 * largura, .vao = 2.2 * largura, .redonda = true});
}

void marcas::escrito(Pintor& p, std::string_view texto, Vec2 onde, double tam, Cor cor, int peso) {
    Letra l = Fontes::letra_do_mundo(tam, cor, ESCURO, 3);
    l.fonte = Fontes::texto(peso);
    escrever(p, texto, Ret::ao_redor(onde, {400, 24}), l);
}

// Cuts by character and not by byte, so an accented first letter stays whole.
std::string marcas::inicial(std::string_view nome) { return utf8::maiusculas(utf8::cortar(nome, 1)); }
