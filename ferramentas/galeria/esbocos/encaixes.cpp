// What is changed on a finished piece: one of its lines, the runes in its sockets.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/pecas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// What the reforge tab remembers from one render to the next. `momento` is taken out as it is
// read, while `dito` stays until a line is clicked.
struct NaReforja {
    std::string ref = "inv:0";
    size_t linha = 0;
    Rico dito;
    Vitrine::Momento momento = Vitrine::Momento::Nenhum;
};
// `runa` is an item id, empty until a render finds the first rune in the bag. `qual` counts from
// 0, so it starts on the second socket.
struct NosEncaixes {
    std::string ref = "inv:4", runa;
    size_t qual = 1;
    Vitrine::Momento momento = Vitrine::Momento::Nenhum;
};

// The filter both tabs hand to pecas_do_heroi: what can be worn, less anything whose definition
// has a truthy `ferramenta`.
bool equipamento(const Valor& it) {
    const Valor def = RegrasItens::def(it["id"].vista());
    return def["use"].vista() == "equip" && !JS::v(def["ferramenta"]);
}

// Both begin alike: the hero's pieces at the left, the chosen one large at the right.
struct ComPeca {
    PecaDoHeroi peca;
    // References to controls made below `corpo` in this same render. The callbacks of both tabs
    // capture none of them; keep it so, since a render builds the body anew.
    Coluna &tudo, &dizeres;
    Vitrine& vitrine;
};
// `ref` goes on by reference to escolher_peca, so it has to live in the tab's state and not in a
// local of the caller.
ComPeca com_peca(JanelasHud& janelas, Coluna& corpo, std::string& ref) {
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto& lista = metades.criar<Coluna>(6);
    lista.por_minimo({318, 0});
    if (janelas.hud.toque) lista.crescer();
    PecaDoHeroi p =
        escolher_peca(lista, pecas_do_heroi(equipamento), ref, [&janelas] { janelas.render("shop"); });
    auto& tudo = metades.criar<Coluna>(8);
    tudo.por_minimo({440, 0}), tudo.crescer();
    auto& linha = tudo.criar<Linha>(18);
    auto& v = linha.criar<Vitrine>(p.it, 116);
    auto& t = linha.criar<Coluna>(3, Alinhar::Centro);
    t.crescer();
    const Valor& meta = p.it["meta"];
    rot(t, nome_do_item(p.it["id"].vista(), meta), 17, RAR_NOME(JS::ou(meta["rarity"], "Comum")), 800)
        .quebrar();
    // Filled by position, and unpacked by position in both tabs. `tudo` and `t` have the same
    // type, so the compiler would not notice them swapped.
    return {p, tudo, t, v};
}

// --- one line anew ---

void reforjar(JanelasHud& janelas, NaReforja& e, const PecaDoHeroi& p) {
    // The outcome is fixed, not drawn: whichever line is marked becomes critDmg 0.034, Épico. The
    // old line is taken out before the new one is put in its place, as the message names both.
    const Valor linhas = p.it["meta"]["attrs"], velha = linhas[e.linha],
                nova = dic({{"k", "critDmg"}, {"v", 0.034}, {"t", "Épico"}});
    e.dito = marcado("Reforjou: %s → %s.", linha_de_atributo(velha), linha_de_atributo(nova));
    // State first, render last: the render is what reads `momento` and `dito`.
    e.momento = Vitrine::Momento::Feito;
    linhas.por(e.linha, nova);
    janelas.render("shop");
}

void aba_reforjar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaReforja>();
    auto [p, tudo, dizeres, vitrine] = com_peca(janelas, corpo, e.ref);
    // Reading and emptying in one step makes the effect play once. Left set, it would start again
    // at each later render, such as a click on another line.
    vitrine.tocar(std::exchange(e.momento, Vitrine::Momento::Nenhum));
    const std::string id = p.it["id"].texto();
    const Valor& meta = p.it["meta"];
    rot(dizeres,
        frase("%s • Nv %s • %s", JS::ou(meta["rarity"], "Comum"), RegrasItens::def(id)["level"],
              p.vestida() ? "equipado" : "mochila"),
        13, APAGADO, 700);
    rot(dizeres, valores_do_item(id), 14, CIANO, 800).quebrar();
    if (!e.dito.vazio()) texto_rico(dizeres, e.dito, 13, BOM);

    const Valor linhas = meta["attrs"];
    if (e.linha >= linhas.tamanho()) e.linha = 0;
    for (size_t i = 0; i < linhas.tamanho(); ++i) {
        const Valor& l = linhas[i];
        const auto parte = partes_da_linha(l);
        const Cor cor = RAR_NOME(l["t"].vista());
        // `i` is copied, for the loop is over when the click comes; `e` may be a reference because
        // the window's state stays. The message goes because it spoke of the line marked before.
        auto& f = ficha(tudo, i == e.linha, [&janelas, &e, i] {
            e.linha = i, e.dito = {};
            janelas.render("shop");
        });
        // A least width and the right edge put the values in one column, so the attribute names
        // beside them begin at the same place.
        auto& v = rot(f.figura, parte.valor, 17, cor, 900);
        v.por_minimo({64, 0}), v.alinhar(Alinhar::Fim);
        rot(f.texto, nome_do_atributo(l["k"].vista()), 14, TEXTO, 700).quebrar();
        rot(f.valor, l["t"].texto(), 13, cor, 800);
    }
    const Valor c = RegrasItens::reforjar_custo(id);
    const std::string barra = c["barra"].texto();
    const double tem = RegrasItens::contar(estado().character["inventory"], barra);
    nota(tudo,
         frase("O atributo novo é sorteado e nunca repete um que o item já tem. A %s cai de qualquer monstro "
               "(%s por monstro).",
               RegrasItens::nome(barra),
               fmt_pct(dados().obter("game")["atributosItem"]["reforjar"]["pedra"]["drop"].real())));

    // The price and the button go into the foot of the window, not into `corpo`, so this may run
    // only while "shop" is open.
    auto& pe = *janelas.aberta("shop")->pe;
    slot_item(pe, dic({{"id", barra}, {"qty", 1}}), 36).canto.clear();
    auto& custo = pe.criar<Coluna>(0, Alinhar::Centro);
    rot(custo, frase("%s× %s + %s", c["qtd"], RegrasItens::nome(barra), Moeda::fmt(c["bronze"])), 13, TEXTO,
        800);
    // Having just enough counts as enough: with 3 asked and 3 in the bag the line stays APAGADO,
    // with 2 it turns RUIM.
    rot(custo, frase("você tem %s", fmt(tem)), 12, tem >= c["qtd"].real() ? APAGADO : RUIM, 700);
    // `p` is copied because the binding ends with this function. `e` is read at the press, so the
    // line marked by then is the one changed.
    fazer_no_pe(janelas, "Reforjar", "", [&janelas, &e, p] { reforjar(janelas, e, p); });
}

// --- runes ---

// A socket is a diamond of brass; what lies in it shines.
class LugarDeRuna : public Botao {
  public:
    // The button gets no label and an empty style, since desenhar paints all of it. The least size
    // of 76 is twice the outermost reach, 38.
    LugarDeRuna(Textura runa, Cor luz, bool escolhido)
        : Botao("", EstiloDeBotao::novo({})), runa_(std::move(runa)), luz_(luz), escolhido_(escolhido) {
        por_minimo({76, 76});
    }
    // Painted from the outside in, each diamond covering the middle of the one before. Reaches of
    // 38, 36, 32 and 30 leave a dark rim of 2, a metal or gold ring of 4, a dark rim of 2, then
    // the well. The halo comes first so that it shows only around them, and at 46 it spills past
    // the button's least size. Hovering changes the well of an empty socket only, because a rune's
    // light is asked for first.
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        const auto losango = [&](double r, Cor c) {
            p.poligono({m - Vec2(0, r), m + Vec2(r, 0), m + Vec2(0, r), m - Vec2(r, 0)}, c);
        };
        if (runa_) p.disco(m, 46, luz_.com_alfa(0.55), luz_.com_alfa(0));
        losango(38, BORDA);
        losango(36, escolhido_ ? OURO : METAL);
        losango(32, BORDA);
        losango(30, runa_ ? misturar(ELEVADO, luz_, 0.35) : sobre() ? ELEVADO : SLOT);
        if (runa_) p.imagem(runa_, Ret::ao_redor(m, {48, 48}));
    }

  private:
    Textura runa_;
    Cor luz_;
    bool escolhido_;
};

std::string da_runa(const Valor& def) {
    // Rounded to a tenth of a percent before it is formatted: 0.0346 becomes 34.6, then 35, then
    // 0.035. Expects a definition that has `gema`.
    return frase("+%s %s", fmt_pct(std::round(def["gema"]["v"].real() * 1000) / 1000),
                 nome_do_atributo(def["gema"]["k"].vista()));
}

void aba_engastar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NosEncaixes>();
    auto [p, tudo, dizeres, vitrine] = com_peca(janelas, corpo, e.ref);
    vitrine.tocar(std::exchange(e.momento, Vitrine::Momento::Nenhum));
    const Valor& meta = p.it["meta"];
    const auto quantos = static_cast<size_t>(RegrasItens::encaixes(meta));
    rot(dizeres,
        frase("%s • %d %s de runa • %s", JS::ou(meta["rarity"], "Comum"), quantos,
              quantos == 1 ? "encaixe" : "encaixes", p.vestida() ? "equipado" : "mochila"),
        13, APAGADO, 700);
    // Leaves before any socket is indexed and before the foot gets its button. The cast to void
    // drops the control that nota returns, so this can be a single return.
    if (!quantos) return void(nota(tudo, "Só itens Raro (1), Épico (2) e Heroico (3) têm encaixe de gema."));
    // The starting value 1 meets this at once on a piece with a single socket, which goes to 0.
    if (e.qual >= quantos) e.qual = 0;
    auto& fila = dizeres.criar<Linha>(6);
    for (size_t i = 0; i < quantos; ++i) {
        const Valor def = RegrasItens::def(meta["gemas"][i].vista());
        // An empty socket has a null definition and gets an empty texture. Its colour then does
        // not matter, as `luz_` is used only where there is a rune.
        fila.criar<LugarDeRuna>(def.nulo() ? Textura() : tex(def["icon"]), RAR_NOME(def["rarity"].vista()),
                                i == e.qual)
            .apertou.ligar([&janelas, &e, i] {
                e.qual = i;
                janelas.render("shop");
            });
    }
    const Valor aqui = RegrasItens::def(meta["gemas"][e.qual].vista());
    rot(dizeres, aqui.nulo() ? "◆ vazio" : frase("◆ %s (%s)", aqui["name"], da_runa(aqui)), 13,
        aqui.nulo() ? APAGADO : TEXTO, 700)
        .quebrar();

    const Valor bolsa = estado().character["inventory"];
    h4(tudo, "Encaixar runa…");
    auto& runas = grade_auto(tudo, 260);
    for (const Valor& it : bolsa.elementos()) {
        const Valor def = RegrasItens::def(it["id"].vista());
        if (!JS::v(def["gema"])) continue;
        const std::string id = it["id"].texto();
        // Done inside the loop and ahead of ficha, so the first rune met is already marked in the
        // render that chose it. The choice is by id: two stacks of the same rune are both marked.
        if (e.runa.empty()) e.runa = id;
        auto& f = ficha(runas, e.runa == id, [&janelas, &e, id] {
            e.runa = id;
            janelas.render("shop");
        });
        slot_item(f.figura, it, 48);
        rot(f.texto, def["name"].texto(), 14, RAR_NOME(JS::ou(def["rarity"], "Comum")), 800).quebrar();
        rot(f.texto, da_runa(def), 13, CIANO, 700).quebrar();
    }
    // Socket and rune are read from the state at the press, not copied when the button is made.
    fazer_no_pe(janelas, "Encaixar", "", [&janelas, &e, p] {
        p.it["meta"]["gemas"].por(e.qual, e.runa);
        e.momento = Vitrine::Momento::Feito;
        janelas.render("shop");
    });
    auto& n = nota(tudo, "Encaixar por cima destrói a runa ou o encantamento que estava lá.");
    // The warning is there for an empty socket too, but turns red only when the marked one holds
    // something.
    if (!aqui.nulo()) n.por_cor(RUIM);
}

}  // namespace

void esboco_reforja(Hud& hud) {
    esboco_melhoria(hud);
    // The tab has to be known before the shop opens on it, and the key must be the same in both
    // calls.
    provar_aba({"reforjar", aba_reforjar});
    abrir_loja(*hud.janelas, "ferreiro", "REG_AER_11", "reforjar");
}

void esboco_engaste(Hud& hud) {
    // Her trades come first because they fill the bag, where aba_engastar looks for runes as soon
    // as the shop opens.
    oficios_de_ariana();
    provar_aba({"engastar", aba_engastar});
    abrir_loja(*hud.janelas, "joalheiro", "REG_AER_11", "engastar");
}
