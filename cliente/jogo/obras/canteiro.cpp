/*
 * Builds a building site out of sprites and a label in the world's layers, and takes them down
 * again. The constructor picks one hull picture for a boat, or the pieces that `cerca` lays out
 * for a farm plot, and keeps a reference to each part for the destructor. `barco` and `cerca`
 * create nothing in the world, so a window can draw the same site from them.
 */
#include "cliente/jogo/obras/canteiro.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/obras/regras_obras.h"
#include "motor/palco/sprite.h"

namespace {

constexpr double PRANCHA = 30, ABAIXO = 6, ACIMA = 8, NOME = 0.55;
constexpr int PILHAS[] = {1, 2, 4};

Textura peca(const char* qual) { return textura(frase("assets/obras/%s.png", qual)); }

}  // namespace

// Phases count from 1, so phase 2 reads entry 1 of `obras`. An empty entry falls back to the name
// built from `qual` and the phase.
Textura Canteiro::barco(const Valor& tipo, std::string_view qual, int fase) {
    if (fase > RegrasObras::FASES) return {};
    const std::string dita = JS::texto(tipo["obras"][fase - 1]);
    return textura(dita.empty() ? frase("assets/obras/barco_%s_f%d.png", qual, fase) : dita);
}

// `passo` must be above zero or the post loops never end. The side posts start one step down,
// because the top row has set the corners already.
std::vector<Canteiro::Peca> Canteiro::cerca(Vec2 tamanho, double passo, int fase) {
    std::vector<Peca> r;
    const Textura poste = peca("poste"), tabua = peca("tabua"), pilha = peca("pilha_tabuas");
    const auto [w, h] = tamanho;
    for (double x = 0; x <= w; x += passo)
        for (const double y : {0.0, h}) r.push_back({poste, {x, y + ABAIXO}});
    for (double y = passo; y < h; y += passo)
        for (const double x : {0.0, w}) r.push_back({poste, {x, y + ABAIXO}});

    // Planks are centred in equal shares of the side: 180 pixels make 6 planks, with middles at
    // 15, 45 and so on to 165.
    const auto ripas = [&](Vec2 de, Vec2 ate) {
        const double n = std::max(1.0, std::round(de.distancia(ate) / PRANCHA));
        for (double i = 0.5; i < n; ++i)
            r.push_back({tabua, de + (ate - de) * (i / n) - Vec2(0, ACIMA), de.x == ate.x});
    };
    if (fase >= 2) ripas({0, 0}, {w, 0}), ripas({0, 0}, {0, h});
    if (fase >= 3) ripas({0, h}, {w, h}), ripas({w, 0}, {w, h});

    for (int k = 0; k < PILHAS[std::clamp(fase, 1, 3) - 1]; ++k)
        r.push_back({pilha, {w * (0.3 + 0.4 * (k % 2)), h * (0.35 + 0.3 * (k / 2))}});
    // Painting goes by foot, so a nearer piece covers a farther one; the stable sort keeps equal
    // feet in the order they were added.
    std::ranges::stable_sort(r, {}, [](const Peca& p) { return p.pe.y; });
    return r;
}

Canteiro::Canteiro(Jogo& jogo, const Valor& obra) {
    const int fase = static_cast<int>(JS::ou(obra["fase"], 1));
    const Vec2 onde = ponto_de(obra);
    const auto por = [&](const Textura& t, Vec2 pe, Vec2 ancora) -> Sprite& {
        auto& s = jogo.mundo->objetos.criar<Sprite>(t);
        s.posicao = pe, s.ancora = ancora;
        partes_.emplace_back(&s);
        return s;
    };
    Vec2 nome;
    if (RegrasObras::barco(obra)) {
        const std::string tipo = obra["tipo"].texto();
        const Valor t = dados().obter("game")["barcos3"]["tipos"][tipo];
        const Textura casco = barco(t, tipo, fase);
        // Without a known type or a picture the site stays empty, and has no name either.
        if (t.nulo() || !casco) return;
        const Vec2 origem(t["origem"][0].real(0.5), t["origem"][1].real(0.5));
        por(casco, onde, origem).escala = Vec2(1, 1) * t["pixel"].real(1);
        nome = onde - Vec2(0, NOME * casco.tamanho().y * t["pixel"].real(1) * origem.y);
    } else {
        // A boat's place is in pixels, a farm's in tiles. Posts stand an eighth of the side apart,
        // at least 2 tiles: size 32 gives 4.
        const double n = obra["size"].real(), lado = n * TILE;
        for (const Peca& p : cerca({lado, lado}, std::max(2.0, std::round(n / 8)) * TILE, fase))
            por(p.textura, onde * TILE + p.pe, {0.5, p.de_pe ? 0.5 : 1}).rotacao = p.de_pe ? PI / 2 : 0;
        nome = onde * TILE + Vec2(lado, lado) / 2;
    }
    auto& l = jogo.mundo->nomes.criar<Letreiro>();
    l.linha(0, frase("🔨 %s — fase %d/3", ObrasCliente::nome(obra), fase), Fontes::letra_do_mundo(12));
    l.posicao = nome;
    partes_.emplace_back(&l);
}

Canteiro::~Canteiro() {
    for (const auto& p : partes_)
        if (p) p->liberar();
}
