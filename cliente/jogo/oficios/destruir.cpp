// A forged piece falls apart into some of what it was made of.
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/com_peca.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_fusao.h"

using namespace kit;

namespace {

// What he chose, kept between drawings. The item is what finds the piece again; the place is
// worked out anew each time.
struct ParaDestruir {
    Valor it;  // wherever he puts it
    size_t lugar = 0;
};
struct Sucata {
    size_t lugar;
    Valor it, volta;
};

// Walks the bag alone, so worn pieces do not appear. The list skips what cannot be taken apart,
// which is why each entry carries its own place in the bag: the request needs that, not the
// position in the list.
std::vector<Sucata> sucata() {
    std::vector<Sucata> l;
    const Valor bolsa = estado().character["inventory"];
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const std::string_view id = bolsa[i]["id"].vista();
        if (RegrasItens::def(id)["use"].vista() != "equip") continue;
        if (const Valor volta = RegrasItens::destruir(id); !volta.nulo())
            l.push_back({i, bolsa[i], volta["itens"]});
    }
    return l;
}

std::string lista_de(const Valor& itens) {
    std::string r;
    for (const auto& [id, n] : itens.itens())
        r += frase("%s+%s %s", r.empty() ? "" : ", ", n, RegrasItens::nome(id));
    return r;
}

void uma(JanelasHud& janelas, No& em, ParaDestruir& e, const Sucata& s) {
    // The item is copied into the click because the list it comes from is gone once the tab is
    // drawn; `e` belongs to the window and stays.
    auto& f = ficha(em, s.lugar == e.lugar, [&janelas, &e, it = s.it] {
        e.it = it;
        largar_obra(janelas);
        janelas.render("shop");
    });
    slot_com_cartao(f.figura, janelas, s.it);
    rot(f.texto, nome_do_item(s.it["id"].vista(), s.it["meta"]), 14, RAR_NOME(RegrasFusao::raridade(s.it)),
        800)
        .quebrar();
    auto& devolve = f.valor.criar<Linha>(4);
    for (const auto& [id, n] : s.volta.itens()) slot_item(devolve, dic({{"id", id}, {"qty", n}}), 36);
}

}  // namespace

void aba_destruir(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<ParaDestruir>();
    // Stands in for a missing setting in the text above the list. The amounts on the cards come
    // from `RegrasItens::destruir`.
    constexpr double PARTE = 0.2;
    texto_rico(
        corpo,
        marcado("Destrua um equipamento ou ferramenta da mochila e receba [b]%s[/b] dos materiais da receita "
                "dele (o item anterior e a taxa de ouro não voltam). Tire do corpo antes.",
                fmt_pct(JS::ou(dados().obter("game")["destruir"]["pct"], PARTE))),
        13, APAGADO);
    dizer_obra(corpo, janelas);
    const auto l = sucata();
    if (l.empty())
        return void(
            vazio(corpo, "Nenhum item da mochila pode ser destruído (só os que têm receita no Ferreiro)."));
    // When the remembered piece is gone, having been destroyed for instance, the first one takes
    // its place. The place is then written back before the cards are drawn, since `uma` marks the
    // chosen card by it.
    const auto escolhida = std::ranges::find(l, e.it, &Sucata::it);
    const Sucata& s = escolhida == l.end() ? l.front() : *escolhida;
    e.it = s.it, e.lugar = s.lugar;
    auto& grade = grade_auto(corpo, 420);
    for (const Sucata& x : l) uma(janelas, grade, e, x);

    auto& pe = *janelas.aberta("shop")->pe;
    const std::string nome = nome_do_item(s.it["id"].vista(), s.it["meta"]), nao = intocavel(s.it);
    auto& n = rot(pe, nao.empty() ? nome : nao, 14, nao.empty() ? TEXTO : RUIM, 800);
    n.quebrar(), n.crescer(), n.alinhar(Alinhar::Fim);
    // A piece at place 4 is asked for as "inv:4". Its name is copied now, because the message is
    // put together after the piece has ceased to be.
    auto& b = botao_certeza(pe, "Destruir", "Confirmar", [&janelas, nome, ref = frase("inv:%s", s.lugar)] {
        trabalhar(janelas, "npc:destruir", dic({{"ref", ref}}), [nome](const Valor& r) {
            return Obra{frase("Destruiu %s: %s.", nome, lista_de(r["devolve"]))};
        });
    });
    b.por_minimo({150, 0});
    // Dead while other work is being paid for, and for pieces locked by a shop; the reason for the
    // lock then stands where the name would.
    b.por_ativo(nao.empty() && !janelas.estado<Balcao>().gastando);
}
