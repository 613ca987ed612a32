// The smith's workbench, and the moment in which a piece is finished. At the left what is to be made, at the
// right the piece itself with all that goes into it, below the one button.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Lays out a crafting bench from the recipe data and the character's bag, and shows a finished
// piece in a popup. On each rendering aba_forja() narrows the recipes by the category, group and
// level kept in NaForja, makes sure the chosen recipe is among them, and fills three columns: what
// to make, which recipe, and the piece with its costs and chances. The callbacks write to NaForja
// first and then render "shop" again, so the drawing functions keep no choices of their own. The
// create button consumes nothing here: it opens feito() with the fixed piece from pronta().
struct NaForja {
    // grupo holds a class id while cat is "arma" and a set id otherwise, the same split as in
    // grupo_de(). receita may be empty or out of date between renderings; aba_forja() puts it
    // right before anything is drawn.
    std::string cat = "arma", grupo = "mage", receita;
    // Compared for equality with the level of a recipe, so it should be one of NIVEIS. Whole
    // numbers are exact in a double, which makes that comparison sound.
    double nivel = 26;
    // Indexes, not items: they hold only as long as the order of the bag does. The picker in
    // auxiliares() stops at three.
    std::vector<int> aux;  // places in the bag
    bool escolhendo = false;
};

// id is matched against the "grupo" of an item definition, and escolha is the heading above the
// row of groups.
struct Categoria {
    const char *id, *nome, *icone, *escolha;
};
constexpr Categoria CATS[] = {{"arma", "Arma", "ITM_ARMA_ESPADA_N13", "CLASSE"},
                              {"armadura", "Armadura", "ITM_ARMAD_PESADO_PEITO_N13", "CONJUNTO"},
                              {"acessorio", "Acessório", "ITM_JOIA_DESTRUICAO_ANEL_N13", "CONJUNTO"},
                              {"ferramenta", "Ferramenta", "ITM_FERR_PICARETA_N13", "FERRAMENTA"}};
const std::vector<double> NIVEIS{1, 7, 13, 20, 26, 33, 40, 46, 53, 60};

// Yields the value that NaForja::grupo is compared with: the class for a weapon, the set for
// everything else.
std::string grupo_de(const Valor& def) {
    return (def["grupo"].vista() == "arma" ? def["class"] : def["conjunto"]).texto();
}

// --- what is to be made ---

// A medal or a picture to choose by; its name stands below the row.
class Bola : public Botao {
  public:
    Bola(Textura figura, bool medalha, bool escolhida)
        : Botao("", EstiloDeBotao::novo({})),
          figura_(std::move(figura)),
          medalha_(medalha),
          escolhida_(escolhida) {
        por_minimo({44, 44});
    }
    void desenhar(Pintor& p) override {
        const Vec2 meio = area().meio();
        // Each smaller disc covers the middle of the one before, so only rings remain: radius 22
        // in gold under radius 20 leaves a gold ring 2 wide. A medal that is not chosen gets no
        // disc at all and stands by itself.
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
std::vector<Grupo> grupos(const NaForja& e, const Valor& receitas) {
    std::vector<Grupo> l;
    if (e.cat == "arma") {
        // Keeps a class only if it is neither marked "inicial" nor has an "armasDe" entry. A
        // missing "habilitada" counts as enabled; only a value that is there and false shuts the
        // class out.
        for (const Valor& c : dados().obter("classes")["classes"].elementos())
            if (!JS::v(c["inicial"]) && !JS::v(c["armasDe"]) &&
                (c["habilitada"].nulo() || JS::v(c["habilitada"])))
                l.push_back(
                    {c["id"].texto(), c["name"].texto(), PainelUnidade::icone_da_classe(c["id"].vista())});
        return l;
    }
    // The other categories have no list of groups, so it is gathered from the recipes: the first
    // recipe of each set gives the name and the picture, and later ones of the same set are
    // skipped. The order is therefore that of the recipes.
    for (const Valor& r : receitas.elementos()) {
        const Valor def = RegrasItens::def(r["out"].vista());
        if (def["grupo"].vista() != e.cat ||
            std::ranges::find(l, def["conjunto"].texto(), &Grupo::id) != l.end())
            continue;
        l.push_back({def["conjunto"].texto(), JS::ou(def["conjuntoNome"], def["conjunto"]).texto(),
                     tex_item(r["out"].vista())});
    }
    return l;
}

void de_que_tipo(JanelasHud& janelas, Coluna& em, NaForja& e, const Valor& receitas) {
    auto& cats = em.criar<Fluxo>(4);
    for (const Categoria& c : CATS) {
        // c may be captured by reference because CATS has static storage and outlives every
        // callback.
        auto& f = ficha(cats, e.cat == c.id, [&janelas, &e, &c] {
            e.cat = c.id, e.receita.clear();
            janelas.render("shop");
        });
        f.linha.por_vao(4), f.crescer();
        f.mudar_estilo([](EstiloDeBotao& x) {
            // The hover and pressed looks are optional, hence the null pointers that the loop
            // skips. The same margin goes into each look that exists, or the content would shift
            // when the state changes.
            for (Fundo* fundo :
                 {&x.normal, x.sobre ? &*x.sobre : nullptr, x.apertado ? &*x.apertado : nullptr})
                if (fundo) fundo->margem = {6, 8};
        });
        f.figura.criar<Figura>(tex_item(c.icone), Vec2(24, 24));
        rot(f.texto, c.nome, 13, e.cat == c.id ? OURO : TEXTO, 800);
    }
    const auto todos = grupos(e, receitas);
    // A new category leaves e.grupo as it was, so "mage" may not be among the sets of armour. Then
    // nothing is found, the name stays blank and no picture is ringed until one is pressed.
    const auto este = std::ranges::find(todos, e.grupo, &Grupo::id);
    auto& titulo = em.criar<Linha>(8);
    // The result is used without a check, so e.cat must be one of the ids in CATS.
    h4(titulo, std::ranges::find(CATS, e.cat, [](const Categoria& c) { return std::string(c.id); })->escolha);
    rot(titulo, este == todos.end() ? "" : este->nome, 13, CIANO, 800);
    auto& fila = em.criar<Fluxo>(2);
    for (const Grupo& g : todos)
        fila.criar<Bola>(g.figura, e.cat == "arma", g.id == e.grupo).apertou.ligar([&janelas, &e, id = g.id] {
            e.grupo = id, e.receita.clear();
            janelas.render("shop");
        });

    h4(em, "NÍVEL DO ITEM");
    regua(
        em, NIVEIS, e.nivel,
        [&janelas, &e](double n) {
            e.nivel = n, e.receita.clear();
            janelas.render("shop");
        },
        [](double n) { return n >= 13; });
}

void quais(JanelasHud& janelas, Coluna& em, NaForja& e, const std::vector<Valor>& lista) {
    h4(em, "RECEITAS");
    auto& pecas = em.criar<Fluxo>(8);
    for (const Valor& r : lista) {
        // The slot wants an item, so one is made up from the output of the recipe. The recipe id
        // is copied, because the list belongs to one rendering and the press comes later.
        auto& s =
            slot_item(pecas, dic({{"id", r["out"]}, {"qty", 1}}), 60, [&janelas, &e, id = r["id"].texto()] {
                e.receita = id;
                janelas.render("shop");
            });
        s.canto.clear();
        s.escolhido = r["id"].vista() == e.receita;
    }
    // Shown only while no auxiliary is laid in; after that the heading in auxiliares() tells how
    // many are counted.
    if (e.aux.empty())
        texto_rico(em,
                   marcado("Chance de raridade: %s (sobe 5%% por nível de Ferreiro acima do item)",
                           negrito(colorido(CIANO, esc("+5%")))),
                   12, APAGADO);
}

// --- the piece, and what goes into it ---

// What its lines may be, once it is made: beside the window, for whoever wants to know before he pays.
void atributos_possiveis(JanelasHud& janelas, const Valor& def, Vec2 onde) {
    // pool holds a weight for each attribute this kind of piece can get, and quantos the number of
    // added attributes for each rarity. The popup belongs to "shop" and opens at the point that
    // cabeca() passes in.
    const Valor game = dados().obter("game"), regra = game["atributosItem"], nomes = game["atributos"],
                niveis = regra["niveis"], pool = regra["pools"][RegrasItens::attr_tipo(def).pool],
                quantos = regra["porRaridade"];
    auto& c = janelas.hud.popups->abrir(
        {.especie = "atributos", .ponto = onde, .janela = "shop", .largura = 330, .risco = OURO});
    h4(c.criar<Margem>(Quatro(0, 0, 30, 0)), "ATRIBUTOS ADICIONAIS POSSÍVEIS").quebrar();
    auto& vem = c.criar<Grade>(5, 2);
    for (const auto& [r, n] : quantos.itens()) {
        auto& um = vem.criar<Coluna>(0);
        um.crescer();
        // A rarity that brings no added attributes shows a dash instead of a zero.
        rot(um, n.real() > 0 ? fmt(n.real()) : "–", 17, RAR_NOME(r), 900).alinhar(Alinhar::Centro);
        rot(um, std::string(r), 11, RAR_NOME(r), 700).alinhar(Alinhar::Centro);
    }
    double total = 0;
    std::vector<std::pair<double, std::string>> lista;
    // The sum must be complete before any share can be worked out, so the weights are gathered
    // here and drawn in a second pass.
    for (const auto& [k, peso] : pool.itens()) total += peso.real(), lista.emplace_back(peso.real(), k);
    // Heaviest first. The stable sort keeps equal weights in the order of the pool, so the rows do
    // not change places between openings.
    std::ranges::stable_sort(lista, std::greater(), &std::pair<double, std::string>::first);
    for (const auto& [peso, k] : lista) {
        const double escala = JS::ou(nomes[k]["escalaNivel"], 1.0);
        auto& l = c.criar<Linha>(8);
        // Rounds the share to whole percents while keeping it a fraction: weight 1 of 8 is 12.5,
        // rounds to 13 and is passed on as 0.13. Because each row is rounded by itself, the rows
        // may not add up to exactly 100.
        auto& chance = rot(l, fmt_pct(std::round(peso / total * 100) / 100), 13, OURO, 800);
        chance.por_minimo({36, 0}), chance.alinhar(Alinhar::Fim);
        auto& nome = rot(l,
                         k == "classe"    ? "Da classe"
                         : k == "combate" ? "Dano à distância"
                                          : nome_do_atributo(k),
                         13, TEXTO, 700);
        nome.quebrar(), nome.crescer();
        // The span reaches from the least a Comum line can give to the most a Heroico one can,
        // both times the scale of the attribute, which is 1 where none is given.
        rot(l,
            frase("%s–%s%%", fmt1(niveis["Comum"]["min"].real() * escala),
                  fmt1(niveis["Heroico"]["max"].real() * escala)),
            13, CIANO, 700);
    }
}

void cabeca(JanelasHud& janelas, Coluna& em, const Valor& receita, const Valor& def, double ferreiro) {
    auto& linha = em.criar<Linha>(18);
    linha.criar<Vitrine>(dic({{"id", receita["out"]}}), 124);
    auto& t = linha.criar<Coluna>(3, Alinhar::Centro);
    t.crescer();
    rot(t, def["name"].texto(), 17, TEXTO, 800).quebrar();
    rot(t, frase("Nv %s · %s", def["level"], "Arcanista"), 13, APAGADO, 700);
    rot(t, valores_do_item(receita["out"].vista()), 14, CIANO, 800).quebrar();
    // A recipe without "nivelCraft" counts as level 1. This only picks the colour of the line
    // below and blocks nothing.
    const bool sabe = ferreiro >= JS::ou(receita["nivelCraft"], 1.0);
    rot(t, frase("Ferreiro Nv %s (você: %s)", receita["nivelCraft"], ferreiro), 12, sabe ? BOM : RUIM, 700);
    rot(t, "Martelo equipado ✓", 12, BOM, 700);
    auto& i = estilo_btn(botao(linha, "i", {}), 15, 1, 8);
    i.encaixar(Encaixe::Preenche, Encaixe::Inicio);
    i.por_dica("Quais atributos adicionais podem vir nesta peça");
    // def is copied because the press comes after this function has returned. The place is worked
    // out at the press, from the upper right corner of the button, when its final size and
    // position are known.
    i.apertou.ligar([&janelas, &i, def] {
        atributos_possiveis(janelas, def, i.para_global({i.tamanho().x, 0}));
    });
}

// What goes in; "" when nothing is missing.
std::string o_que_vai(Coluna& em, JanelasHud& janelas, const Valor& receita, double taxa) {
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAIS").crescer();
    rot(titulo, frase("Taxa: %s", Moeda::fmt(taxa)), 13, OURO, 800);
    std::vector<Precisa> l;
    // Pairs the amount the recipe asks for with what the bag holds now; materiais() draws the
    // pairs and gives back the text that aba_forja() passes on to the create button.
    for (const auto& [id, quer] : receita["need"].itens())
        l.push_back(
            {std::string(id), quer.real(), RegrasItens::contar_need(estado().character["inventory"], id)});
    return materiais(em, janelas, l);
}

// What the chances will be: each auxiliary adds a third of the table of its own rarity.
std::vector<std::pair<std::string, double>> chances(const NaForja& e, double mult) {
    const Valor itens = dados().obter("items")["raridade"], aux = dados().obter("game")["craftAuxiliares"];
    std::vector<std::pair<std::string, double>> l;
    // What is left of the whole: every rarity takes its share off, and the remainder goes to the
    // first entry at the end.
    double resto = 1;
    for (const Valor& r : itens["ordem"].elementos()) {
        double c = r.vista() == "Comum" ? 0 : itens["porItem"][r.vista()].real() * mult;
        for (const int i : e.aux) {
            const Valor it = estado().character["inventory"][static_cast<size_t>(i)];
            // An auxiliary without a rarity uses the table of Comum. An entry of 0.3 in its table
            // adds 0.3 × 0.7 / 3 = 0.07 to the chance, and each further auxiliary adds its own.
            c += aux["tabelas"][JS::ou(it["meta"]["rarity"], "Comum")][r.vista()].real() * 0.7 / 3;
        }
        l.emplace_back(r.texto(), c), resto -= c;
    }
    // The first entry is overwritten with the remainder, so "ordem" must not be empty and has to
    // begin with Comum. If the shares taken off come to 0.12 it gets 0.88; if they pass 1 it stops
    // at 0 and does not go negative.
    l.front().second = std::max(0.0, resto);
    return l;
}

// `base` is the piece that the new one is made of: it cannot help besides.
void auxiliares(JanelasHud& janelas, Coluna& em, NaForja& e, int base) {
    const Valor bolsa = estado().character["inventory"];
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "ITENS AUXILIARES (opcional)").crescer();
    if (const size_t n = e.aux.size())
        rot(titulo, frase("Chance de raridade (com %d auxiliar%s)", n, n > 1 ? "es" : ""), 12, APAGADO, 700);
    auto& linha = em.criar<Fluxo>(16, 8);
    auto& lugares = linha.criar<Linha>(6);
    // Filled places come first, since e.aux has no gaps. Pressing a filled one takes that
    // auxiliary out and moves the later ones up; pressing an empty one opens or closes the picker.
    for (size_t i = 0; i < 3; ++i) {
        const bool tem = i < e.aux.size();
        auto& s = slot_item(lugares, tem ? bolsa[static_cast<size_t>(e.aux[i])] : Valor(), 48,
                            [&janelas, &e, i, tem] {
                                // i and tem are as they were when the slot was drawn. That holds
                                // because each change to e.aux is followed by a new rendering,
                                // which makes new slots.
                                if (tem)
                                    e.aux.erase(e.aux.begin() + static_cast<std::ptrdiff_t>(i));
                                else
                                    e.escolhendo = !e.escolhendo;
                                janelas.render("shop");
                            });
        s.encaixar(Encaixe::Preenche, Encaixe::Centro);
        if (!tem) s.canto_meio = "+";
    }
    auto& sorte = linha.criar<Grade>(5, 2);
    sorte.crescer();
    // The factor 1.05 is the "+5%" written in quais(); the two are separate and must be changed
    // together.
    for (const auto& [qual, c] : chances(e, 1.05)) {
        auto& um = sorte.criar<Coluna>(0, Alinhar::Centro);
        um.crescer();
        // Keeps one decimal of a percent: 0.1234 becomes 0.123, that is 12.3%.
        rot(um, fmt_pct(std::round(c * 1000) / 1000), 15, RAR_NOME(qual), 900).alinhar(Alinhar::Centro);
        rot(um, qual, 11, RAR_NOME(qual), 700).alinhar(Alinhar::Centro);
    }
    if (!e.escolhendo) return;
    auto& pilhas = em.criar<Fluxo>(4);
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor it = bolsa[i], def = RegrasItens::def(it["id"].vista());
        const int este = static_cast<int>(i);
        // Offers weapons only, and leaves out the base piece and those already laid in, so the
        // same place in the bag cannot be counted twice.
        if (def["grupo"].vista() != "arma" || este == base || std::ranges::find(e.aux, este) != e.aux.end())
            continue;
        slot_item(pilhas, it, 40, [&janelas, &e, i] {
            // The picker stays open after a choice, so it can still be pressed with three laid in;
            // the press then adds nothing.
            if (e.aux.size() < 3) e.aux.push_back(static_cast<int>(i));
            janelas.render("shop");
        });
    }
    texto_rico(
        em,
        "Aumentam a chance de raridade: até 3 equipamentos da [b]mesma categoria[/b] (arma), do nível do "
        "item ou até 8 degraus abaixo. Cada um soma 1/3 da tabela da [b]sua raridade[/b] (cada degrau abaixo "
        "vale 70% do de cima) à chance normal; o total fica 100% e o excesso sai do Comum para cima. A "
        "[b]Pedra de Equipamento Heroico[/b] (25% / 50% / 100%) também vale aqui: soma a chance dela de sair "
        "HEROICO (100% = garantido). Só são gastos se o item sair.",
        12, APAGADO);
}

// --- the moment ---

Valor pronta() {
    // Builds one attribute line: its key, its value as a fraction, and the rarity that feito()
    // uses to colour it.
    const auto l = [](const char* k, double v, const char* t) { return dic({{"k", k}, {"v", v}, {"t", t}}); };
    return dic({{"id", "ITM_ARMA_CAJADO_N26"},
                {"qty", 1},
                {"meta", dic({{"rarity", "Épico"},
                              {"mel", 6},
                              {"attrs", lista({l("poderHabPct", 0.031, "Épico"), l("crit", 0.022, "Raro"),
                                               l("recargaHab", 0.014, "Incomum")})}})}});
}

// Over the bench, in the middle of everything: what it has become. The next press anywhere goes on.
void feito(JanelasHud& janelas, const Valor& it) {
    const Valor& meta = it["meta"];
    // A piece without a rarity is shown as Comum. The text picks the colour of the title and of
    // the popup's line.
    const std::string raridade = JS::ou(meta["rarity"], "Comum");
    const Cor cor = RAR_NOME(raridade);
    Popups& popups = *janelas.hud.popups;
    // The point is the middle of the popup layer, turned into global coordinates as the ones from
    // cabeca() are. The name "feito" is also what the button at the end closes.
    auto& c = popups.abrir({.especie = "feito",
                            .ponto = popups.para_global(popups.tamanho() / 2),
                            .janela = "shop",
                            .largura = 360,
                            .no_meio = true,
                            .veu = true,
                            .risco = RAR(raridade)});
    espaco(c, 26);
    auto& v = c.criar<Vitrine>(it, 168);
    v.tocar(Vitrine::Momento::Feito);
    espaco(c, 22);
    auto& r =
        c.criar<Rotulo>(raridade, Letra{.fonte = Fontes::titulo_espacado(800, 2), .tamanho = 22, .cor = cor});
    r.alinhar(Alinhar::Centro);
    auto& n = rot(c, nome_do_item(it["id"].vista(), meta), 17, TEXTO, 800);
    n.quebrar(), n.alinhar(Alinhar::Centro);
    espaco(c, 2);
    auto& linhas = c.criar<Margem>(Quatro(38, 0)).criar<Coluna>(4);
    for (const Valor& l : meta["attrs"].elementos()) {
        const auto parte = partes_da_linha(l, it["id"].vista(), meta);
        bonus(linhas, parte.valor, parte.nome, RAR_NOME(l["t"].vista()));
    }
    // A piece without an inherited improvement gets no line, rather than a "+0".
    if (const double mel = RegrasItens::mel_nivel(meta); mel > 0)
        texto_rico(c, marcado("O item novo herdou a melhoria [b]+%s[/b].", mel), 13, BOM, true);
    espaco(c, 2);
    // Captures popups, which belongs to the hud, and nothing local, so the callback stays valid
    // after this function returns.
    botao(c, "Continuar", [&popups] { popups.fechar("feito"); });
}

void aba_forja(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaForja>();
    const Valor &ch = estado().character, receitas = dados().obter("crafting")["recipes"]["forja"];
    std::vector<Valor> lista;
    for (const Valor& r : receitas.elementos()) {
        const Valor def = RegrasItens::def(r["out"].vista());
        // All three filters must match. A group left over from another category therefore gives an
        // empty list, which is handled below.
        if (def["grupo"].vista() == e.cat && grupo_de(def) == e.grupo && r["nivel"].real() == e.nivel)
            lista.push_back(r);
    }
    // Falls back to the first recipe when the chosen one was cleared or filtered out. It must come
    // before quais(), which marks the choice, and before the search below, which relies on finding
    // it.
    if (std::ranges::none_of(lista, [&](const Valor& r) { return r["id"].vista() == e.receita; }))
        e.receita = lista.empty() ? "" : lista.front()["id"].texto();

    auto [tipos, pecas, peca] = bancada(corpo);
    de_que_tipo(janelas, tipos, e, receitas);
    quais(janelas, pecas, e, lista);
    // The first two columns are already filled, so another group or level can still be chosen.
    // Without this return the search below would find nothing in the empty list and its end would
    // be read.
    if (lista.empty()) return void(vazio(peca, "Nada neste nível."));
    const Valor r =
        *std::ranges::find_if(lista, [&](const Valor& x) { return x["id"].vista() == e.receita; });
    const Valor def = RegrasItens::def(r["out"].vista());
    const double taxa = RegrasItens::taxa_craft(r);
    cabeca(janelas, peca, r, def, JS::ou(ch["professions"]["ferreiro"]["level"], 1.0));
    const std::string falta = o_que_vai(peca, janelas, r, taxa);
    const Valor base = RegrasItens::base_craft(r, ch["inventory"]);
    if (!base.nulo()) {
        const Valor& com = base["cands"][0];
        // Only the first candidate counts, and the line appears only if it has an improvement to
        // hand on.
        if (const double mel = com["mel"].real(); mel > 0)
            texto_rico(peca,
                       marcado("O item novo vai sair [b]+%s[/b] (herdado de %s).", mel,
                               nome_do_item(base["id"].vista(), com["s"]["meta"])),
                       13, BOM);
    }
    // Without a base piece this becomes -1, which equals no place in the bag, so the picker
    // excludes nothing on its account.
    auxiliares(janelas, peca, e, static_cast<int>(base["cands"][0]["i"].inteiro(-1)));

    // falta is the text from o_que_vai(), empty when all materials are there. pronta() gives the
    // same staff whatever recipe is chosen.
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [&janelas] { feito(janelas, pronta()); });
}

}  // namespace

// The tab is handed over before the shop opens, and "craft" must read the same in both calls for
// the shop to open on it.
void esboco_forja(Hud& hud) {
    oficios_de_ariana();
    provar_aba({"craft", aba_forja});
    abrir_loja(*hud.janelas, "ferreiro", "REG_AER_11", "craft");
}
