// Land for sale, as the farm's own window and the auctioneer show it.
#include <algorithm>
#include <cmath>

#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/lugares.h"

using namespace kit;

namespace {

// PASSO is the share by which a bid must top the last one when the farm table names none.
constexpr double LANCE_MAX = 1e12, PASSO = 0.05;

// Without bids this gives a static null, since a reference must be returned. Callers ask nulo()
// before they take an amount from it.
const Valor& maior_lance(const Valor& lote) {
    const auto lances = lote["lances"].elementos();
    static const Valor nenhum;
    if (lances.empty()) return nenhum;
    return *std::ranges::max_element(lances, {}, [](const Valor& l) { return l["valor"].real(); });
}

// The seller's minimum holds until somebody bids; after that it is the highest bid plus the step,
// rounded up to whole coins. With a step of 0.05, a bid of 101 gives 106.05 and so 107. The tiny
// subtraction keeps floating-point noise from turning an exact 1050 into 1051.
double lance_minimo(const Valor& lote) {
    const Valor &maior = maior_lance(lote), passo = dados().obter("farm")["leilao"]["passo"];
    return maior.nulo() ? lote["minimo"].real()
                        : std::ceil(maior["valor"].real() * (1 + passo.real(PASSO)) - 1e-6);
}

}  // namespace

// An unknown area gives an empty string; the list then leaves out the separator as well.
std::string FazendasCliente::nome_da_area(const Valor& h) {
    for (const Valor& a : Lugares::areas().elementos())
        if (a["id"] == h["area"]) return a["name"].texto();
    return {};
}

void FazendasCliente::listar_leiloes(JanelasHud& janelas, Coluna& em, const std::string& janela) {
    nota(em,
         "Dê seu lance; o dono decide se vende pelo maior. Para leiloar a sua, abra o espantalho dela. É o "
         "único jeito de ter mais de uma fazenda do mesmo tamanho.");
    if (lotes_.vazio()) return void(vazio(em, "Nenhuma fazenda em leilão agora."));
    for (const Valor& l : lotes_.elementos()) {
        const Valor &h = l["farm"], &maior = maior_lance(l);
        // Milliseconds left. The same value picks the text and decides further down whether a bid
        // can still be entered.
        const double falta = l["until"].real() - JS::agora();
        const std::string area = nome_da_area(h);
        auto& f = ficha(em);
        f.figura.criar<Figura>(textura("assets/farm/v3/PLACA_v01.png"), Vec2(42, 50));
        rot(f.texto, JS::ou(tipo(h)["name"], "Fazenda"), 14, TEXTO, 800);
        rot(f.texto, frase("%svendedor %s", area.empty() ? "" : area + " · ", JS::ou(l["sellerNick"], "?")),
            12, APAGADO, 600)
            .quebrar();
        rot(f.texto, falta > 0 ? "acaba em " + duracao::curta(falta) : "lances encerrados", 12, APAGADO, 600);
        rot(f.valor, maior.nulo() ? "lance mínimo" : frase("maior lance (%s)", maior["nick"]), 12, APAGADO)
            .alinhar(Alinhar::Fim);
        dinheiro(f.valor, maior.nulo() ? l["minimo"].real() : maior["valor"].real(), 15);
        // Asked before the time is, so that the seller is sent to the scarecrow even when bidding
        // is over.
        if (l["sellerId"].vista() == jogo_.jid) {
            nota(f.baixo, "Sua — veja os lances e decida no espantalho da fazenda.");
            continue;
        }
        if (falta <= 0) {
            nota(f.baixo, "O dono está decidindo.");
            continue;
        }
        auto& p = f.baixo.criar<Linha>(8);
        // The label is made even when it has nothing to say, because it is the one told to grow
        // beside the field and the button.
        rot(p, maior["bidderId"].vista() == jogo_.jid ? "✔ Seu lance é o maior." : "", 12, BOM, 800)
            .crescer();
        // The lot's id is part of the key, so that fields of different lots are kept apart.
        auto& campo = campo_num(p, "lance:" + JS::texto(l["id"]), lance_minimo(l), 1, LANCE_MAX);
        campo.por_minimo({110, 0});
        // The amount is read from the field on the press, not when the list is built. The lot's id
        // and the window's name are copied, as the locals are gone by then.
        botao(p, "Dar lance", [this, &janelas, &campo, janela, lote = l["id"]] {
            janelas.pedir(
                janela, "fazenda:lance", dic({{"lote", lote}, {"valor", numero(campo)}}),
                [this](const Valor&) {
                    jogo_.dizer(
                        "Lance dado: o valor fica guardado; se alguém der mais, ele volta para você.");
                });
        });
    }
}
