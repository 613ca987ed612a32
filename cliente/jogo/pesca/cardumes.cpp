/*
 * Keeps the visuals of the schools near the hero in step with a list of spots. Each arrumar()
 * builds what is new, rebuilds what changed place or phase, refreshes the names close by, lets
 * fish jump, and then drops whatever is no longer near. The visuals are created in the world's own
 * layers and only referred to from the map, so each way out of the map has to go through tirar().
 */
#include "cliente/jogo/pesca/cardumes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "cliente/base/fontes.h"
#include "cliente/base/sorte.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/pesca/regras_pesca.h"
#include "motor/palco/palco.h"
#include "motor/palco/vista.h"

namespace {

// Between the two distances, from 9 to 40 tiles, a school is drawn without its name.
constexpr double PERTO = 40 * TILE, LER = 9 * TILE;
constexpr double FOLHA_S = 8;            // pictures a second of every sheet, unless it goes faster or slower
constexpr double ACIMA = 40, FOLGA = 6;  // pixels: its name over the waves; below the edge of the window
constexpr double SOB_O_CASCO = 44;       // pixels: there it stands where a ship would lie over it
constexpr size_t POR_LINHA = 4;          // kinds of fish
constexpr double ABAIXO = -200;          // of boats and whoever stands at the shore

Valor aparencia() { return dados().obter("fishing")["visual"]; }
bool aberto(const Valor& spot) { return spot["fase"].vista() == "aberto"; }
// River schools are drawn smaller, 0.7 by default; the factor also shrinks the jumps and how high
// the name hangs.
double escala(const Valor& spot) {
    return spot["env"].vista() == "Rio" ? JS::ou(aparencia()["escalaRio"], 0.7) : 1;
}

// Without such a sheet nothing is added and the water simply stays barer. A random first picture
// keeps schools built together from moving in step.
void animar(Visual& em, const Valor& chave, double por_segundo, double escala_dela) {
    const auto folha = Efeitos::folha(chave.vista());
    if (!folha) return;
    auto& s = em.criar<SpriteAnimado>(folha);
    // The speed is relative to the usual 8 pictures a second: 10 give 1.25, and 6 give 0.75.
    s.velocidade = por_segundo / FOLHA_S;
    s.escala = Vec2(1, 1) * escala_dela;
    s.tocar("", static_cast<int>(sorte().qual(folha->begin()->second.quadros.size())));
}

}  // namespace

Vec2 Cardumes::meio(const Valor& spot) { return ponto_de(spot) * TILE; }

// The world's layers would go on showing these visuals after the map is gone.
Cardumes::~Cardumes() {
    for (const auto& [id, c] : cardumes_) c.tirar();
}

// Both may still be unset: arrumar() also calls this on an entry that it has only just made. The
// references are not cleared, so the caller must overwrite or erase the entry afterwards.
void Cardumes::Cardume::tirar() const {
    if (agua) agua->liberar();
    if (nome) nome->liberar();
}

// Opacity, speed and size are set only here, which is why a change of phase needs a new Cardume. A
// closed school is fainter and slower, and its shadows can be switched off by the settings. The
// signature is left to the caller.
Cardumes::Cardume Cardumes::novo(const Valor& spot) const {
    const bool ha = aberto(spot);
    const double k = escala(spot);
    Cardume c;
    c.agua = jogo_.mundo->objetos.criar<Visual>();
    c.agua->posicao = meio(spot);
    c.agua->adianta = ABAIXO;
    c.agua->opacidade = ha ? 1 : aparencia()["fechadoAlpha"].real(0.75);
    if (ha || aparencia()["cardumeFechado"].logico(true))
        animar(*c.agua, aparencia()["cardume"], ha ? 9 : 6, 1.3 * k);
    animar(*c.agua, aparencia()["ondas"], ha ? 10 : 7, 1.9 * k);
    c.nome = jogo_.mundo->nomes.criar<Letreiro>();
    c.nome->visivel = false;
    // A random wait before the first jump, so that schools built in the same call do not all jump
    // together.
    c.salta_em = laco().agora() + sorte().inteiro(1500, 5500);
    return c;
}

void Cardumes::arrumar(const std::vector<Valor>& lista) {
    const Vec2 eu = jogo_.no_mundo();
    std::set<std::string> perto;
    for (const Valor& spot : lista) {
        const double d = meio(spot).distancia(eu);
        if (d > PERTO) continue;
        const std::string id = spot["id"].texto(),
                          assinatura = frase("%s,%s,%s", spot["x"], spot["y"], spot["fase"]);
        perto.insert(id);
        // An unknown id gets an empty entry here. Its signature is still blank, while a built one
        // has at least its commas, so the next line draws it for the first time.
        Cardume& c = cardumes_[id];
        // The order matters: the old visuals are released before the assignment loses their
        // references, and the signature comes last because the assignment wipes it.
        if (c.assinatura != assinatura) c.tirar(), c = novo(spot), c.assinatura = assinatura;
        c.nome->visivel = d <= LER && !jogo_.pesca->pescando();  // then the float is what he looks at
        // The text has to be written before it is placed, since the place depends on the height of
        // the label.
        if (c.nome->visivel) escrever_nome(*c.nome, spot), por_a_vista(*c.nome, spot);
        pular(c, spot);
    }
    // This catches schools that the hero left behind as well as those that are gone from the list.
    std::erase_if(cardumes_, [&](const auto& c) {
        const bool longe = !perto.contains(c.first);
        if (longe) c.second.tirar();
        return longe;
    });
}

// From the lowest line up.
void Cardumes::escrever_nome(Letreiro& l, const Valor& spot) const {
    // Rounded up: 9 kinds in rows of 4 make (9 + 3) / 4 = 3 rows. With no kinds one row remains,
    // so the lines above keep their places.
    const size_t n = spot["species"].tamanho(), filas = std::max<size_t>(1, (n + POR_LINHA - 1) / POR_LINHA);
    for (size_t fila = 0, k = 0; fila < filas; ++fila) {
        std::string especies;
        // k runs on from row to row. A full row therefore ends in a comma when more kinds follow
        // on the next.
        for (const size_t ate = std::min(n, k + POR_LINHA); k < ate; ++k)
            especies +=
                RegrasPesca::especie(spot["species"][k].vista())["name"].texto() + (k + 1 < n ? ", " : "");
        l.linha(filas - 1 - fila, especies, Fontes::letra_do_mundo(10, "#bfe3ff"));
    }
    const bool ha = aberto(spot);
    const double resta = spot["ate"].real() - JS::agora();
    // The time can run out before the phase of the spot changes; until then it says open, without
    // a countdown.
    const std::string estado = !ha         ? "FECHADO"
                               : resta > 0 ? "ABERTO — fecha em " + duracao::relogio(resta)
                                           : "ABERTO";
    const Cor cor = ha ? Fontes::COR_DO_ROTULO : "#cfd6e6";
    const std::string regras =
        frase("Nível %s • %s • Pesca mín. %s", spot["level"], spot["env"], spot["minFishing"]);
    // An open school leaves this line unwritten. No old hint lingers there, because the change of
    // phase has brought a new label.
    if (!ha)
        l.linha(filas,
                sem_teclas("Perto daqui, {aperte F|toque no botão} com Ração para Peixe (Peixeiro do porto)"),
                Fontes::letra_do_mundo(10, cor));
    l.linha(filas + 1, estado, Fontes::letra_do_mundo(10, ha ? Cor("#b9f6a0") : cor));
    l.linha(filas + 2, regras, Fontes::letra_do_mundo(10, cor));
    l.linha(filas + 3, spot["name"].texto(), Fontes::letra_do_mundo(12, cor));
}

// Who fishes from the southern shore has the school at his window's upper edge: its name still fits in.
void Cardumes::por_a_vista(Letreiro& l, const Valor& spot) const {
    const Vec2 cardume = meio(spot);
    const bool a_bordo = jogo_.barco->dentro || !jogo_.naval->a_bordo.nulo();
    const double abaixo_dele = cardume.y - jogo_.jogador->posicao.y;
    // On board, the name moves below when it would cover the ship. With a label 60 high that holds
    // while the school lies from 44 pixels above the hero to 144 below him; the label then begins
    // 44 pixels under the school.
    if (a_bordo && abaixo_dele > -SOB_O_CASCO && abaixo_dele < ACIMA + l.altura() + SOB_O_CASCO)
        return void(l.posicao = cardume + Vec2(0, SOB_O_CASCO + l.altura()));
    const double topo = palco().camera() ? palco().camera()->visivel().y + l.altura() + FOLGA : 0;
    // The position is the lower edge of the label. With the school at 1000, the top of the view at
    // 900 and a height of 60, the name stands at 966 instead of 960; it is never pushed lower than
    // the school itself.
    l.posicao = {cardume.x, std::min(cardume.y, std::max(cardume.y - ACIMA * escala(spot), topo))};
}

void Cardumes::pular(Cardume& c, const Valor& spot) const {
    if (!aberto(spot) || laco().agora() < c.salta_em) return;
    const Valor cada = JS::nz(aparencia()["saltoACada"], lista({3500, 7500}));
    // The next jump is set before the kinds are looked at, so a school without any waits its turn
    // again instead of trying at each call.
    c.salta_em = laco().agora() + sorte().inteiro(cada[0].inteiro(), cada[1].inteiro());
    const Valor especies = spot["species"];
    if (especies.vazio()) return;
    // The root spreads the jumps evenly over the area; a plain random distance would crowd them in
    // the middle. The area is an oval, 34 by 14 pixels from its centre at full size.
    const double k = escala(spot), volta = sorte()() * 2 * std::numbers::pi, longe = std::sqrt(sorte()());
    saltar(RegrasPesca::especie(especies[sorte().qual(especies.tamanho())].vista()),
           meio(spot) + Vec2(std::cos(volta) * 34, std::sin(volta) * 14) * (k * longe), k);
}

// The sheet goes by the kind's own "salto", or else by its id, so several kinds can share one.
// Without a sheet nothing jumps.
void Cardumes::saltar(const Valor& especie, Vec2 onde, double escala_dele) const {
    const auto folha =
        Efeitos::folha(frase("FX_PESCA_SALTO_%s_v01", JS::ou(especie["salto"], especie["id"])));
    if (!folha) return;
    Fx::tocar(*jogo_.cena().objetos, folha->begin()->second.quadros, onde,
              {.ms = 1000.0 / 7, .escala = escala_dele * Fx::PIXEL});
}
