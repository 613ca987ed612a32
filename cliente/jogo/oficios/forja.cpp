// The smith's bench: at the left what is to be made, at the right the piece itself with all that goes into it.
#include <algorithm>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/peca_pronta.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

using namespace kit;

namespace {

// Kept by the window between drawings. A click changes something in here and has the bench drawn
// again; `conferir` and `forja` then put right whatever no longer fits.
struct NaForja {
    std::string cat = "arma", receita;
    // One entry for each category, so going to armour and back finds the class he had chosen for
    // weapons.
    std::map<std::string, std::string> grupo;  // chosen of each kind
    // No recipe has level 0, so the first drawing falls to the lowest level there is.
    double nivel = 0;
    // Mere numbers of places: they mean something only as long as the bag is the one in `bolsa`.
    std::vector<int> aux;  // places in the bag
    int base = -1;         // the older piece, where he has several
    Valor bolsa;           // as it was when he chose them
    // Whether the pieces that could be thrown in are laid out below; clicking an empty auxiliary
    // slot turns it on and off.
    bool escolhendo = false;
};

struct Categoria {
    const char *id, *nome, *icone, *escolha;
};
// The ids must agree with what `cat_de` gives, as recipes are sorted into categories by comparing
// the two. The last text is the heading over the row of groups.
constexpr Categoria CATS[] = {{"arma", "Arma", "ITM_ARMA_ESPADA_N13", "CLASSE"},
                              {"armadura", "Armadura", "ITM_ARMAD_PESADO_PEITO_N13", "CONJUNTO"},
                              {"acessorio", "Acessório", "ITM_JOIA_DESTRUICAO_ANEL_N13", "CONJUNTO"},
                              {"ferramenta", "Ferramenta", "ITM_FERR_PICARETA_N13", "FERRAMENTA"}};
const std::vector<double> NIVEIS{1, 7, 13, 20, 26, 33, 40, 46, 53, 60};
constexpr double DA_LOJA = 7;  // up to there the smith sells them ready

Valor def_de(const Valor& receita) { return RegrasItens::def(receita["out"].vista()); }
std::string cat_de(const Valor& def) { return JS::ou(def["grupo"], "arma"); }
// Weapons are grouped by the class that carries them, everything else by its set.
std::string grupo_de(const Valor& def) {
    return (cat_de(def) == "arma" ? def["class"] : def["conjunto"]).texto();
}
Valor classe(std::string_view id) { return RegrasClasses::cls(id); }

// --- what is to be made ---

// A medal or a picture to choose by; its name stands above the row.
class Bola : public Botao {
  public:
    Bola(Textura figura, bool medalha, bool escolhida)
        : Botao("", EstiloDeBotao::novo({})),
          figura_(std::move(figura)),
          medalha_(medalha),
          escolhida_(escolhida) {
        por_minimo({44, 44});
    }
    // The larger gold disc under the next one leaves a ring of 2 around the chosen one. A medal
    // that is not chosen gets no disc at all, while a picture gets a rim and a ground to stand on.
    // Those neither chosen nor pointed at are drawn paler.
    void desenhar(Pintor& p) override {
        const Vec2 meio = area().meio();
        if (escolhida_) p.disco(meio, 22, OURO);
        if (!medalha_ || escolhida_) p.disco(meio, 20, escolhida_ ? BORDA : LINHA);
        if (!medalha_) p.disco(meio, 18, ELEVADO, SLOT);
        const double lado = medalha_ ? 36 : 24, forca = escolhida_ || sobre() ? 1 : 0.72;
        p.imagem(figura_, Ret::ao_redor(meio, {lado, lado}), {.cor = BRANCO.com_alfa(forca)});
    }

  private:
    Textura figura_;
    bool medalha_, escolhida_;
};

struct Grupo {
    std::string id, nome;
    Textura figura;
};
// What he can choose from within a category. For weapons this comes from the list of classes,
// whether or not there are recipes for them; otherwise from the recipes, in their order, the first
// of each set lending its picture.
std::vector<Grupo> grupos(const std::string& cat, const std::vector<Valor>& planos) {
    std::vector<Grupo> l;
    if (cat == "arma") {
        const Valor todas = dados().obter("classes")["classes"];
        // A class with "armasDe" uses the weapons of another, so it gets no medal of its own;
        // `o_que_veste` leads its heroes to that other one. A class that says nothing about being
        // enabled counts as enabled.
        for (const Valor& c : todas.elementos())
            if (!JS::v(c["inicial"]) && !JS::v(c["armasDe"]) && c["habilitada"].logico(true))
                l.push_back(
                    {c["id"].texto(), c["name"].texto(), PainelUnidade::icone_da_classe(c["id"].vista())});
        return l;
    }
    for (const Valor& r : planos) {
        const Valor def = def_de(r);
        const std::string id = grupo_de(def);
        if (cat_de(def) == cat && std::ranges::find(l, id, &Grupo::id) == l.end())
            l.push_back({id, JS::ou(def["conjuntoNome"], std::string_view(id)), tex_item(r["out"].vista())});
    }
    return l;
}

// What he wears himself is what he looks for first.
std::string o_que_veste(const std::string& cat) {
    const Valor& ch = estado().character;
    if (cat == "arma") {
        const std::string base = RegrasClasses::base(ch["classId"].vista());
        return JS::ou(classe(base)["armasDe"], std::string_view(base));
    }
    // The first worn piece of the category decides. With none worn the result is empty, which
    // matches no group, and `conferir` goes on to the first.
    for (const auto& [lugar, id] : ch["equipment"].itens())
        if (const Valor def = RegrasItens::def(id.vista()); def["grupo"].vista() == cat) return grupo_de(def);
    return {};
}

// Brings what he remembers in line with what there is, and gives the plans among which he chooses.
std::vector<Valor> conferir(NaForja& e, const std::vector<Valor>& planos, const std::vector<Grupo>& todos) {
    // On the first visit to a category this makes an empty entry, which is not found among the
    // groups. What he wears is tried next, then the first group there is.
    std::string& grupo = e.grupo[e.cat];
    if (std::ranges::find(todos, grupo, &Grupo::id) == todos.end()) {
        grupo = o_que_veste(e.cat);
        if (std::ranges::find(todos, grupo, &Grupo::id) == todos.end())
            grupo = todos.empty() ? "" : todos.front().id;
    }
    std::vector<Valor> dele;
    for (const Valor& r : planos)
        if (const Valor def = def_de(r); cat_de(def) == e.cat && grupo_de(def) == grupo) dele.push_back(r);
    // 0 stands for none seen yet. With recipes at 13, 7 and 20, a remembered 26 becomes 7 while a
    // remembered 20 stays. Without any recipes the level ends up as 0.
    double menor = 0;
    for (const Valor& r : dele)
        if (const double n = r["nivel"].real(); !menor || n < menor) menor = n;
    if (std::ranges::none_of(dele, [&](const Valor& r) { return r["nivel"].real() == e.nivel; }))
        e.nivel = menor;
    return dele;
}

void de_que_tipo(JanelasHud& janelas, Coluna& em, NaForja& e, const std::vector<Grupo>& todos,
                 const std::vector<Valor>& dele) {
    // Changes of category, group and level pass through here. The recipe, the older piece and
    // those thrown in belong to what was chosen before and are dropped; group and level may be
    // left unfitting, since `conferir` mends them at the next drawing.
    const auto mudar = [&janelas, &e](const std::function<void()>& o_que) {
        o_que();
        e.receita.clear(), e.aux.clear(), e.base = -1;
        largar_obra(janelas);
        janelas.render("shop");
    };
    auto& cats = em.criar<Fluxo>(4);
    for (const Categoria& c : CATS) {
        // `mudar` is copied into the click because it is a local of this function; `c` may be a
        // reference, as it lies in the constant table.
        auto& f = ficha(cats, e.cat == c.id, [=, &e, &c] { mudar([&] { e.cat = c.id; }); });
        f.linha.por_vao(4), f.crescer();
        // Hovered and pressed looks are optional and have margins of their own. They are changed
        // along with the normal one, so that the card keeps its size under the pointer.
        f.mudar_estilo([](EstiloDeBotao& x) {
            for (Fundo* fundo :
                 {&x.normal, x.sobre ? &*x.sobre : nullptr, x.apertado ? &*x.apertado : nullptr})
                if (fundo) fundo->margem = {6, 8};
        });
        f.figura.criar<Figura>(tex_item(c.icone), Vec2(24, 24));
        rot(f.texto, c.nome, 13, e.cat == c.id ? OURO : TEXTO, 800);
    }
    const std::string& grupo = e.grupo[e.cat];
    const auto este = std::ranges::find(todos, grupo, &Grupo::id);
    auto& titulo = em.criar<Linha>(8);
    // The result is used without a check: `cat` starts as "arma" and is set from this same table
    // alone, so it is found.
    h4(titulo, std::ranges::find(CATS, e.cat, [](const Categoria& c) { return std::string(c.id); })->escolha);
    rot(titulo, este == todos.end() ? "" : este->nome, 13, CIANO, 800);
    auto& fila = em.criar<Fluxo>(2);
    for (const Grupo& g : todos) {
        auto& b = fila.criar<Bola>(g.figura, e.cat == "arma", g.id == grupo);
        b.por_dica(g.nome);
        // The id is copied, since the list of groups is gone by the time he clicks.
        b.apertou.ligar([=, &e, id = g.id] { mudar([&] { e.grupo[e.cat] = id; }); });
    }

    h4(em, "NÍVEL DO ITEM");
    auto& niveis = regua(
        em, NIVEIS, e.nivel, [=, &e](double n) { mudar([&] { e.nivel = n; }); },
        [&](double n) {
            return std::ranges::any_of(dele, [&](const Valor& r) { return r["nivel"].real() == n; });
        });
    // A child of the ruler is taken for a level by its position, which holds only if there is
    // exactly one for each level. Otherwise the hints for 1 and 7 are left out.
    if (niveis.filhos().size() == NIVEIS.size())
        for (size_t i = 0; i < NIVEIS.size(); ++i)
            if (NIVEIS[i] <= DA_LOJA)
                static_cast<Botao&>(*niveis.filhos()[i]).por_dica("Nv 1 e 7: à venda no NPC");
    // Also shown where the group has no recipes, as nothing in an empty list is known to him.
    if (std::ranges::none_of(dele, [](const Valor& r) { return RegrasOficios::sabe(estado().character, r); }))
        nota(em, "As primeiras peças estão à venda. O ofício se aprende na Fornalha.");
}

// The recipes of the chosen level. Those he cannot make yet carry the level they ask for and can
// still be clicked, to see what they need.
void quais(JanelasHud& janelas, Coluna& em, NaForja& e, const std::vector<Valor>& lista) {
    const Valor& ch = estado().character;
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "RECEITAS").crescer();
    rot(titulo, "Ferreiro", 13, APAGADO, 700);
    rot(titulo, frase("Nv %s", RegrasOficios::nivel(ch, "ferreiro")), 13, CIANO, 800);
    auto& pecas = em.criar<Fluxo>(8);
    for (const Valor& r : lista)
        icone_receita(pecas, r["out"].vista(), r["id"].vista() == e.receita,
                      RegrasOficios::sabe(ch, r) ? "" : frase("Nv %s", r["nivelCraft"]),
                      [&janelas, &e, id = r["id"].texto()] {
                          // Which pieces may be thrown in depends on what is made, and the older
                          // piece belongs to one recipe, so neither outlasts a change.
                          e.receita = id, e.aux.clear(), e.base = -1;
                          largar_obra(janelas);
                          janelas.render("shop");
                      });
}

// --- the piece, and what goes into it ---

std::string de_quem(const Valor& def) {
    if (const std::string_view c = def["class"].vista(); !c.empty())
        return JS::ou(classe(c)["name"], c) + (def["slot"].vista() == "offhand" ? " · mão secundária" : "");
    return def["conjuntoNome"].texto();
}

// `martelo` is what is wrong with his hammer, empty when nothing is. It is shown only where the
// game demands one and the recipe does not do without.
void cabeca(JanelasHud& janelas, Coluna& em, const Valor& r, const Valor& def, const std::string& martelo) {
    const Valor& ch = estado().character;
    auto peca = na_vitrine(em, janelas, r["out"].vista());
    const std::string quem = de_quem(def);
    rot(peca.texto, frase("Nv %s%s%s", def["level"], quem.empty() ? "" : " · ", quem), 13, APAGADO, 700);
    if (const std::string v = valores_do_item(r["out"].vista()); !v.empty())
        rot(peca.texto, v, 14, CIANO, 800).quebrar();
    rot(peca.texto,
        frase("Ferreiro Nv %s (você: %s)", JS::ou(r["nivelCraft"], 1.0),
              RegrasOficios::nivel(ch, "ferreiro")),
        12, RegrasOficios::sabe(ch, r) ? BOM : RUIM, 700);
    if (JS::v(dados().obter("game")["martelo"]["exigido"]) && !RegrasItens::sem_martelo(r))
        rot(peca.texto, martelo.empty() ? "Martelo equipado ✓" : martelo, 12, martelo.empty() ? BOM : RUIM,
            700)
            .quebrar();
    dizer_obra(peca.texto, janelas);
    if (JS::v(def["ferramenta"]) || !dados().obter("game")["atributosItem"].eh_dic()) return;
    auto& i = estilo_btn(botao(peca.linha, "i", {}), 15, 1, 8);
    i.encaixar(Encaixe::Preenche, Encaixe::Inicio);
    i.por_dica("Quais atributos adicionais podem vir nesta peça");
    // The button may be held by reference because the handler belongs to it. Its position is asked
    // for at the click, so the list opens beside where the button stands then.
    i.apertou.ligar([&janelas, &i, def] {
        atributos_possiveis(janelas, def, i.para_global({i.tamanho().x, 0}));
    });
}

// Whether he wears the piece or one that counts as the same, so that a missing material can be
// explained by it.
bool vestido(const std::string& id) {
    const auto servem = RegrasItens::equivalentes(id);
    const auto veste = estado().character["equipment"].itens();
    return std::ranges::any_of(
        veste, [&](const auto& par) { return std::ranges::find(servem, par.valor.texto()) != servem.end(); });
}

// What goes in; "" when nothing is missing.
std::string o_que_vai(Coluna& em, JanelasHud& janelas, const Valor& receita, double taxa) {
    const Valor &ch = estado().character, &bolsa = ch["inventory"];
    const bool paga = RegrasItens::bronze(ch) >= taxa;
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAIS").crescer();
    if (taxa > 0) rot(titulo, frase("Taxa: %s", Moeda::fmt(taxa)), 13, paga ? OURO : RUIM, 800);
    std::vector<Precisa> l;
    for (const auto& [id, quer] : receita["need"].itens())
        l.push_back({std::string(id), quer.real(), RegrasItens::contar_need(bolsa, id)});
    materiais(em, janelas, l);
    std::string falta;
    // Needing 5 with 3 in the bag reports 2. Worn pieces are not counted, so he is told when the
    // one he lacks is on his body.
    if (const auto p = std::ranges::find_if(l, [](const Precisa& m) { return m.tem < m.quer; }); p != l.end())
        falta = falta_tanto(p->quer - p->tem, nome_do_item(p->id)) +
                (vestido(p->id) ? " (está equipado: tire para usar na receita)" : "");
    return paga ? falta
                : frase("Taxa do craft: %s (você tem %s)", Moeda::fmt(taxa), Moeda::fmt(RegrasItens::bronze(ch)));
}

// The older piece goes, and its +N stays. Gives its place in the bag, or -1, and in `falta` what he has to say
// first.
int heranca(JanelasHud& janelas, Coluna& em, NaForja& e, const Valor& receita, std::string& falta) {
    const Valor base = RegrasItens::base_craft(receita, estado().character["inventory"]);
    const auto cands = base["cands"].elementos();
    if (cands.empty()) return -1;
    const auto lugar = [](const Valor& c) { return static_cast<int>(c["i"].inteiro()); };
    const bool escolher = base["escolher"].logico();
    // A remembered place that is no candidate is forgotten. This also guards the use of
    // `*escolhida` below: where he has to choose and has not, the function returns before reaching
    // it.
    const auto escolhida = std::ranges::find(cands, e.base, lugar);
    if (!escolher || escolhida == cands.end()) e.base = -1;
    if (escolher) {
        h4(em, "HERANÇA DA MELHORIA");
        rot(em,
            frase(
                "Você tem mais de um item assim: %s. Escolha qual usar: o item novo herda a melhoria dele "
                "(só a melhoria; o usado é gasto).",
                nome_do_item(base["id"].vista())),
            12, APAGADO, 600)
            .quebrar();
        auto& fila = em.criar<Fluxo>(6);
        for (const Valor& c : cands) {
            // One piece cannot be both the older one and thrown in, so choosing it here takes it
            // from the others.
            auto& s = slot_item(fila, c["s"], 48, [&janelas, &e, i = lugar(c)] {
                e.base = i;
                std::erase(e.aux, i);
                janelas.render("shop");
            });
            s.escolhido = lugar(c) == e.base;
        }
        // A missing material or fee stays the reason shown; this one is given only when nothing
        // else is in the way.
        if (e.base < 0) {
            if (falta.empty()) falta = "Escolha qual item anterior usar";
            return -1;
        }
    }
    // Which one the smith takes by himself shows when it is taken from a copy of the bag.
    const Valor bolsa = estado().character["inventory"], depois = bolsa.clonar();
    // The taking is tried on a clone, so his real bag is untouched. With candidates at 4 and 9, if
    // only place 9 differs afterwards, that is the one. Should none differ, the first candidate is
    // shown.
    RegrasItens::tirar_need(depois, base["id"].vista(), 1);
    const auto vai = std::ranges::find_if(cands, [&](const Valor& c) {
        const auto i = static_cast<size_t>(lugar(c));
        return depois[i] != bolsa[i];
    });
    const Valor usada = escolher ? *escolhida : vai == cands.end() ? cands.front() : *vai;
    if (const double mel = usada["mel"].real(); mel > 0)
        texto_rico(em,
                   marcado("O item novo vai sair [b]+%s[/b] (herdado de %s).", mel,
                           nome_do_item(usada["s"]["id"].vista(), usada["s"]["meta"])),
                   13, BOM);
    else if (escolher)
        rot(em, "O item usado não tem melhoria: o item novo sai sem melhoria.", 13, APAGADO, 700).quebrar();
    // Given back even when the smith picks by himself, so that `auxiliares` keeps that piece out.
    // `e.base` stays -1 in that case, and the request leaves the choice open.
    return lugar(usada);
}

// --- others thrown in for a better rarity ---

Valor postos(const std::vector<int>& lugares) {
    const Valor l = lista();
    for (const int i : lugares) l.juntar(estado().character["inventory"][static_cast<size_t>(i)]);
    return l;
}

void chances(Coluna& em, const Valor& quais) {
    auto& sorte = em.criar<Grade>(5, 2);
    sorte.crescer();
    const Valor ordem = RegrasItens::raridades();
    for (const Valor& r : ordem.elementos()) {
        auto& um = sorte.criar<Coluna>(0, Alinhar::Centro);
        um.crescer();
        // Rounded to a tenth of a percent: 0.12345 becomes 0.123.
        rot(um, fmt_pct(std::round(quais[r.vista()].real() * 1000) / 1000), 15, RAR_NOME(r.vista()), 900)
            .alinhar(Alinhar::Centro);
        rot(um, r.texto(), 11, RAR_NOME(r.vista()), 700).alinhar(Alinhar::Centro);
    }
}

// Needs `base` from `heranca`, and so has to be called after it. It also tidies `e.aux`, so that
// what is sent later has passed the rules in this drawing.
void auxiliares(JanelasHud& janelas, Coluna& em, NaForja& e, const Valor& receita, int base) {
    const Valor &ch = estado().character, &bolsa = ch["inventory"],
                regra = dados().obter("game")["craftAuxiliares"];
    const std::string_view id = receita["out"].vista();
    const double sorte = RegrasOficios::sorte(ch, receita);
    const auto slots = static_cast<size_t>(JS::ou(regra["slots"], 3.0));
    const bool ligados = regra.eh_dic() && regra["ativo"].logico(true);
    // Whatever the rules would take by itself serves.
    const auto serve = [&](int i) {
        return i != base && i < static_cast<int>(bolsa.tamanho()) &&
               RegrasItens::chances_aux(id, postos({i}), sorte).tem("ok");
    };
    // Choosing another older piece, or the rule being switched off, can make earlier choices
    // unfit; they go before anything is drawn or reckoned from them.
    std::erase_if(e.aux, [&](int i) { return !ligados || !serve(i); });

    auto& titulo = em.criar<Linha>(8);
    h4(titulo, ligados ? "ITENS AUXILIARES (opcional)" : "CHANCE DE RARIDADE").crescer();
    // A factor of 1.15 shows as +15%. Without rounding, the subtraction would leave a little less
    // than 15.
    rot(titulo, frase("Chance de raridade: +%d%%", JS::round((sorte - 1) * 100)), 12, APAGADO, 700)
        .por_dica("Sobe 5% por nível de Ferreiro acima do item");
    auto& linha = em.criar<Fluxo>(16, 8);
    if (ligados) {
        auto& lugares = linha.criar<Linha>(6);
        for (size_t i = 0; i < slots; ++i) {
            const bool tem = i < e.aux.size();
            // A filled slot gives its piece back, and those after it move up; an empty one opens
            // or closes the choice below. The index holds because every click here draws the slots
            // again.
            auto& s = slot_item(lugares, tem ? bolsa[static_cast<size_t>(e.aux[i])] : Valor(), 48,
                                [&janelas, &e, i, tem] {
                                    if (tem)
                                        e.aux.erase(e.aux.begin() + static_cast<std::ptrdiff_t>(i));
                                    else
                                        e.escolhendo = !e.escolhendo;
                                    janelas.render("shop");
                                });
            s.encaixar(Encaixe::Preenche, Encaixe::Centro);
            if (!tem) s.canto_meio = "+";
        }
    }
    auto& deles = linha.criar<Coluna>(0);
    deles.crescer();
    chances(deles, RegrasItens::chances_aux(id, e.aux.empty() ? Valor() : postos(e.aux), sorte)["chances"]);
    if (!ligados || !e.escolhendo) return;

    auto& pilhas = em.criar<Fluxo>(4);
    // What is already thrown in is left out. Once the slots are full, a further click adds
    // nothing.
    for (int i = 0; i < static_cast<int>(bolsa.tamanho()); ++i)
        if (std::ranges::find(e.aux, i) == e.aux.end() && serve(i))
            slot_item(pilhas, bolsa[static_cast<size_t>(i)], 40, [&janelas, &e, i, slots] {
                if (e.aux.size() < slots) e.aux.push_back(i);
                janelas.render("shop");
            });
    // An empty list alone does not mean that nothing serves: he may already have thrown in all
    // that does. So the text waits until there are none of those either.
    if (pilhas.filhos().empty() && e.aux.empty())
        rot(em, "Nenhum equipamento da mochila serve (mesma categoria, nível igual ou até degraus abaixo).",
            12, APAGADO, 600)
            .quebrar();
    const std::string cat = RegrasItens::attr_tipo(RegrasItens::def(id)).cat;
    // The number of slots is both the limit and the divisor: with three, each piece adds a third
    // of its table. This text only explains; the percentages above come from `chances_aux`.
    texto_rico(
        em,
        marcado(
            "Aumentam a chance de raridade: até %d equipamentos da [b]mesma categoria[/b] (%s), do nível do "
            "item ou até %s degraus abaixo. Cada um soma 1/%d da tabela da [b]sua raridade[/b] (cada degrau "
            "abaixo vale 70%% do de cima) à chance normal; o total fica 100%% e o excesso sai do Comum para "
            "cima. A [b]Pedra de Equipamento Heroico[/b] (25%% / 50%% / 100%%) também vale aqui: soma a chance "
            "dela de sair HEROICO (100%% = garantido). Só são gastos se o item sair.",
            slots, cat == "acessorio" ? "acessório" : cat, JS::ou(regra["degrausAbaixoMax"], 8.0), slots),
        12, APAGADO);
}

// --- the work ---

std::string bolsa_cheia() {
    // Free places are null entries in the list, so it is searched for one and not measured by its
    // length.
    const auto lugares = estado().character["inventory"].elementos();
    const bool vaga = std::ranges::any_of(lugares, [](const Valor& l) { return l.nulo(); });
    return vaga ? "" : "Inventário cheio";
}

// Older piece and auxiliaries are sent only when he chose some; without "base" the choice falls to
// the other side.
void forjar(JanelasHud& janelas, NaForja& e, const Valor& receita) {
    const Valor pedido = dic({{"receita", receita["id"]}});
    if (e.base >= 0) pedido.por("base", e.base);
    if (!e.aux.empty()) {
        const Valor aux = lista();
        for (const int i : e.aux) aux.juntar(i);
        pedido.por("aux", aux);
    }
    // Runs when the reply is in. The places it clears pointed at pieces that have now been spent,
    // and must not carry over to the next one made.
    trabalhar(janelas, "npc:produzir", pedido, [&janelas, &e](const Valor& r) {
        e.aux.clear(), e.base = -1, e.escolhendo = false;
        const Valor it = dic({{"id", r["out"]}, {"qty", 1}, {"meta", r["meta"]}});
        const std::string raridade = JS::ou(r["rarity"], "Comum");
        // A rare one reads "Criou … (Raro)!", a common one goes without its rarity. The number of
        // pieces used is added from the reply, not from what he had put in.
        std::string dito = frase("Criou %s%s!", nome_do_item(r["out"].vista(), r["meta"]),
                                 raridade == "Comum" ? "" : frase(" (%s)", raridade));
        if (const size_t n = r["aux"]["itens"].tamanho())
            dito += frase(" (%d %{item auxiliar usado|itens auxiliares usados})", n);
        if (const double mel = r["herdou"].real(); mel > 0)
            janelas.hud.jogo.anotar(frase("O item novo herdou a melhoria +%s.", mel));
        if (vale_um_momento(raridade)) peca_pronta(janelas, it);
        return Obra{dito};
    });
}

}  // namespace

// Draws the whole bench from what is remembered. The steps depend on their order: stale places go
// first, then groups, level and recipe are settled, and only then is anything drawn.
void forja(JanelasHud& janelas, Coluna& corpo, const std::vector<Valor>& planos) {
    auto& e = janelas.estado<NaForja>();
    // Any change in the bag may have moved things, so places chosen earlier are dropped. The copy
    // is a clone, as one sharing its contents with the bag could change along with it and hide the
    // difference.
    if (const Valor& bolsa = estado().character["inventory"]; e.bolsa != bolsa)
        e.aux.clear(), e.base = -1, e.bolsa = bolsa.clonar();
    const auto todos = grupos(e.cat, planos);
    const std::vector<Valor> dele = conferir(e, planos, todos);
    std::vector<Valor> lista;
    for (const Valor& r : dele)
        if (r["nivel"].real() == e.nivel) lista.push_back(r);
    // The remembered recipe is kept while it is on this level, otherwise the first is taken and
    // remembered. With no recipes `r` is null, and the bench stops after the two columns in which
    // he can choose something else.
    const auto qual =
        std::ranges::find_if(lista, [&](const Valor& r) { return r["id"].vista() == e.receita; });
    const Valor r = qual != lista.end() ? *qual : lista.empty() ? Valor() : lista.front();
    e.receita = r["id"].texto();

    auto [tipos, pecas, peca] = bancada(corpo);
    de_que_tipo(janelas, tipos, e, todos, dele);
    quais(janelas, pecas, e, lista);
    if (r.nulo()) return void(vazio(peca, "Nada neste nível."));
    const Valor def = def_de(r), &ch = estado().character;
    const std::string martelo = RegrasItens::martelo_falta(ch, r);
    cabeca(janelas, peca, r, def, martelo);
    std::string falta = o_que_vai(peca, janelas, r, RegrasOficios::taxa(ch, r));
    // Tools have no rarity, so nothing can be thrown in for a better one, and no older piece is
    // looked for.
    if (JS::v(def["ferramenta"])) {
        rot(peca, "Ferramenta: sem raridade.", 12, APAGADO, 700);
    } else {
        // Goes before `auxiliares`, which must know the piece being spent, and may itself add a
        // reason to `falta`.
        const int base = heranca(janelas, peca, e, r, falta);
        auxiliares(janelas, peca, e, r, base);
    }

    // The later lines win. A full bag is named only when nothing else is wrong; a hammer problem
    // replaces what was found before, and too low a level replaces everything. Someone short of
    // iron, hammer and level thus reads only the level he needs.
    if (falta.empty()) falta = bolsa_cheia();
    if (!martelo.empty()) falta = martelo;
    if (!RegrasOficios::sabe(ch, r)) falta = frase("Precisa Ferreiro Nv %s", r["nivelCraft"]);
    // The recipe is copied for the click, while the places are read from `e` at that moment.
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [&janelas, &e, r] { forjar(janelas, e, r); });
}
