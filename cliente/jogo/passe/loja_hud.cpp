// Pets and clothes stand there alive; one is chosen, and its button waits in the foot.
#include "cliente/jogo/passe/loja_hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/passe/passe_hud.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/passe/regras_shopping.h"
#include "comum/regras/pets/pet_da_guilda.h"
#include "comum/texto.h"

using namespace kit;

namespace {

// The key by which the window is rendered, looked up and named in requests; all of them must use
// the same one.
constexpr const char* JANELA = "shopping";
constexpr double LARGURA = 640, LARGURA_DO_PASSE = 1040;

// Looked up on every call and not kept, so a render after `dados:mudou` works with the data of
// that moment.
Valor loja() { return dados().obter("game")["shopping"]; }

// Somebody on a small stage, in a light of his own; all of a shelf `vezes` as large as they were drawn.
class Tablado : public Controle {
  public:
    // `chao` is a share of the height, not pixels. An empty `cid` leaves the stage bare, which is
    // why `ator_` may be null.
    Tablado(std::string_view cid, double vezes, Vec2 t, double chao, Cor luz) : chao_(chao), luz_(luz) {
        por_minimo(t);
        if (!cid.empty()) ator_ = &criar<Ator>(cid, vezes);
    }
    std::optional<Ret> recorte() const override { return area(); }
    void desenhar(Pintor& p) override {
        const Vec2 t = tamanho(), m = t / 2;
        p.degrade(area(), misturar(SLOT, luz_, 0.12), misturar(SLOT, luz_, 0.3));
        p.disco(m + Vec2(0, t.y * 0.1), t.x * 0.42, luz_.com_alfa(0.55), luz_.com_alfa(0));
        // The shadow uses the same `chao_` as the feet, so the two stay together at any size.
        p.elipse({m.x, t.y * chao_}, {t.x * 0.3, t.y * 0.09}, BORDA.com_alfa(0.45));
    }

  protected:
    void arrumar_filhos() override {
        // On a stage of 120 by 108 with `chao_` 0.88 the feet go to (60, 95): 95.04 is rounded to
        // a whole pixel.
        if (ator_) ator_->posicao = (tamanho() * Vec2(0.5, chao_)).arredondado();
    }

  private:
    double chao_;  // where its feet stand
    Cor luz_;
    Ator* ator_ = nullptr;
};

// The function keeps references to `janelas` and `qual`, so both must outlive the control it is
// given to; the callers pass fields of the window's `NaLoja`. `id` is copied, because the product
// lists live only during one render.
std::function<void()> escolher(JanelasHud& janelas, std::string& qual, const std::string& id) {
    return [&janelas, &qual, id] {
        qual = id;
        janelas.render(JANELA);
    };
}

// A press on the picture tells all about the thing, and chooses it as well.
void ver_de_perto(Controle& figura, JanelasHud& janelas, std::string& qual,
                  const RegrasShopping::Produto& p) {
    figura.seta = Palco::Seta::Mao;
    figura.ponteiro = Visual::Ponteiro::Para;
    // The picture takes the press for itself, so it has to do the choosing too. `id` and `item`
    // are copies, as the product is gone once the render ends.
    figura.ao_tocar([&janelas, &qual, id = p.id, item = p.item] {
        // Read before the window is rendered anew, so that the card opens where he pressed.
        const Vec2 onde = palco().ponteiro();
        escolher(janelas, qual, id)();
        cartao_item(janelas, item, {}, onde);
    });
}

// The one button of the window, in its foot.
Botao& no_pe(JanelasHud& janelas, const std::string& nome, const std::string& acao, std::function<void()> f) {
    // Needs the window to be open: the result of `aberta` is used without a check.
    auto& pe = *janelas.aberta(JANELA)->pe;
    rot(pe, nome, 14, TEXTO, 800);
    // Asked before `f` is moved away below; afterwards it would no longer tell whether there was
    // something to do. Passing null is how callers get a button that only states a fact.
    const bool pode = f != nullptr;
    auto& b = botao(pe, acao, std::move(f), Tom::Principal);
    b.por_minimo({170, 0}), b.por_ativo(pode);
    if (janelas.hud.toque) b.crescer();
    return b;
}

// Null while the server has not told it yet.
const Valor& saldo(NaLoja& e) { return e.saldo.dados()["diamantes"]; }

void comprar(JanelasHud& janelas, NaLoja& e, const RegrasShopping::Produto& p, const char* obrigado) {
    const std::string nome = RegrasItens::nome(p.item);
    // Only a known balance can refuse: with 50 and a price of 80 the button is dead, with exactly
    // 80 it is not. While the balance is unknown the purchase is offered, and the answer to the
    // request decides.
    if (saldo(e).eh_numero() && saldo(e).real() < p.preco)
        return void(no_pe(janelas, nome, "Faltam diamantes", nullptr));
    // `obrigado` is kept as a bare pointer, so it must be a string literal or live as long. The
    // tab is read from `e` at the press, the product id is fixed now.
    auto& b = no_pe(janelas, nome, "Comprar", [&janelas, &e, id = p.id, obrigado] {
        janelas.pedir(JANELA, "shopping:comprar", dic({{"aba", e.aba}, {"id", id}}),
                      [&janelas, obrigado](const Valor& r) {
                          // The name comes from the item in the answer, not from what is chosen by
                          // then; `obrigado` needs one %s for it.
                          janelas.hud.jogo.dizer(preencher(obrigado, {RegrasItens::nome(r["item"].vista())}));
                      });
    });
    // A quick second press would otherwise send the order twice.
    b.apertou.ligar([&b] { b.por_ativo(false); });  // until the answer has come
}

// What is chosen, else the first one.
const RegrasShopping::Produto& escolhido(const std::vector<RegrasShopping::Produto>& todos, std::string& id) {
    const auto i = std::ranges::find(todos, id, &RegrasShopping::Produto::id);
    const auto& p = i == todos.end() ? todos.front() : *i;
    // Written back because the tabs share `e.produto`: an id left from another tab or group
    // becomes the first one here.
    id = p.id;
    return p;
}

std::vector<RegrasShopping::Produto> a_venda(std::string_view aba) {
    auto r = RegrasShopping::produtos(aba);
    // A product whose item has no definition is left out, as the cards take name, text and figure
    // from it.
    std::erase_if(r, [](const auto& p) { return !RegrasItens::def(p.item).eh_dic(); });
    return r;
}

// Also called with a null tab, when the shop has no tabs at all; then the general text stands.
void nada(Coluna& corpo, const Valor& aba) { vazio(corpo, esc(JS::ou(aba["emBreve"], "Em breve."))); }

// Serves each tab without a function of its own. Cards are built from one list, and the foot shows
// the chosen product of that same list.
void coisas(JanelasHud& janelas, Coluna& corpo, NaLoja& e, const Valor& aba) {
    const auto todos = a_venda(e.aba);
    if (todos.empty()) return nada(corpo, aba);
    const auto& este = escolhido(todos, e.produto);
    auto& grade = grade_auto(corpo, 176);
    for (const auto& p : todos) {
        const bool meu = RegrasShopping::tem(estado().character, p.item), eh = &p == &este;
        // The product's id, not its item, is looked up as a pet. Null means an ordinary thing,
        // which gets a still icon instead of a living figure.
        const Valor pet = PetDaGuilda::especie(p.id), def = RegrasItens::def(p.item);
        auto& c = cartaz(grade, eh, escolher(janelas, e.produto, p.id));
        // The cast gives both branches one type. The light tells the state: gold for chosen, else
        // green for owned, else `MANA`.
        Controle& figura = pet.nulo()
                               ? static_cast<Controle&>(c.criar<Figura>(tex_item(p.item), Vec2(72, 72)))
                               : c.criar<Tablado>(pet["char"].vista(), 4, Vec2(120, 108), 0.88,
                                                  eh    ? OURO
                                                  : meu ? BOM
                                                        : MANA);
        if (pet.nulo()) figura.encaixar(Encaixe::Centro, Encaixe::Centro);
        ver_de_perto(figura, janelas, e.produto, p);
        escrito(c, RegrasItens::nome(p.item), 14, TITULO, 800);
        escrito(c, JS::texto(JS::ou(pet["desc"], def["desc"])), 12, APAGADO, 600);
        if (meu)
            escrito(c, "Você já tem", 13, BOM, 800);
        else
            diamantes(c, p.preco, 14, "grátis");
    }
    nota(corpo, "Diamantes só se conseguem com dinheiro de verdade ou no Passe de Batalha.");
    // Something he owns gets a dead button, so it cannot be ordered again from here.
    if (RegrasShopping::tem(estado().character, este.item))
        no_pe(janelas, RegrasItens::nome(este.item), "Você já tem", nullptr);
    else
        comprar(janelas, e, este, "Você comprou %s — está na sua mochila.");
}

// --- clothes ---

int na_mochila(std::string_view item) {
    // The place in the bag is what `equipar` takes. With several of the same the first counts; -1
    // means none.
    const Valor bolsa = estado().character["inventory"];
    for (size_t i = 0; i < bolsa.tamanho(); ++i)
        if (bolsa[i]["id"].vista() == item) return static_cast<int>(i);
    return -1;
}

void vestir(JanelasHud& janelas, NaLoja& e, const RegrasShopping::Produto& p, const Valor& grupo) {
    const Valor& ch = estado().character;
    const std::string nome = RegrasItens::nome(p.item);
    // A skin belongs to one group, and only characters of that group are offered to wear or buy
    // it.
    const bool de_outros = p.grupo != RegrasShopping::grupo_de(ch);
    const int lugar = na_mochila(p.item);
    // The order of the cases matters. Worn comes first; wearing needs it in the bag and of his own
    // group; owned in any other way only says so. Not until then is another group's skin refused,
    // so one he has says "Você já tem" rather than "Só ...". Buying is what remains.
    if (ch["equipment"]["skin"].vista() == p.item)
        no_pe(janelas, nome, "Vestindo", nullptr);
    else if (lugar >= 0 && !de_outros)
        no_pe(janelas, nome, "Vestir",
              [&janelas, lugar] { janelas.iniciar(janelas.hud.jogo.net->equipar(lugar)); });
    else if (RegrasShopping::tem(ch, p.item))
        no_pe(janelas, nome, "Você já tem", nullptr);
    else if (de_outros)
        no_pe(janelas, nome, frase("Só %s", texto::minusculo(grupo["nome"].texto())), nullptr);
    else
        comprar(janelas, e, p, "Você comprou a skin %s — está na mochila. Toque em \"Vestir\" para usar.");
}

void visuais(JanelasHud& janelas, Coluna& corpo, NaLoja& e, const Valor& aba) {
    const Valor &ch = estado().character, grupos = loja()["gruposSkin"];
    const std::string meu = RegrasShopping::grupo_de(ch);
    Valor este;
    std::vector<Aba> nomes;
    for (const Valor& g : grupos.elementos()) {
        const std::string id = g["id"].texto();
        nomes.push_back({id, g["nome"].texto() + (id == meu ? " ★" : "")});
        // The group chosen earlier wins, then his own, then the first. With groups a, b, c and his
        // own b: nothing chosen gives b; a chosen "a" is kept when b comes by; a chosen "c"
        // replaces b at the end.
        if (este.nulo() || id == e.grupo || (id == meu && este["id"].vista() != e.grupo)) este = g;
    }
    e.grupo = este["id"].texto();
    filtros(corpo, nomes, e.grupo, [&janelas, &e](const std::string& id) {
        // `e.produto` may stay as it is: the next render does not find it in the new group and
        // takes the first one.
        e.grupo = id;
        janelas.render(JANELA);
    });
    texto_rico(corpo,
               esc(este["desc"]) + (e.grupo == meu ? Rico(" ") + colorido(BOM, "(a sua classe)") : Rico()),
               12, APAGADO);

    auto todos = a_venda(e.aba);
    // Must come before the choice below, or a skin of another group could be the chosen one
    // without having a card.
    std::erase_if(todos, [&](const auto& p) { return p.grupo != e.grupo; });
    if (todos.empty()) return nada(corpo, aba);
    const auto& posto = escolhido(todos, e.produto);
    auto& grade = grade_auto(corpo, 176);
    for (const auto& p : todos) {
        const bool tem = RegrasShopping::tem(ch, p.item), eh = &p == &posto;
        const Valor def = RegrasItens::def(p.item);
        auto& c = cartaz(grade, eh, escolher(janelas, e.produto, p.id));
        // Higher than a pet's stage, for a standing person; the feet come to 148 of 164.
        ver_de_perto(c.criar<Tablado>(def["skin"]["char"].vista(), 4, Vec2(120, 164), 0.9,
                                      eh    ? OURO
                                      : tem ? BOM
                                            : MANA),
                     janelas, e.produto, p);
        escrito(c, RegrasItens::nome(p.item), 14, TITULO, 800);
        // Not all skins name an attack; without one the line is left out.
        if (JS::v(def["skin"]["ataqueNome"])) escrito(c, def["skin"]["ataqueNome"].texto(), 12, APAGADO, 600);
        if (tem)
            escrito(c, "Você já tem", 13, BOM, 800);
        else
            diamantes(c, p.preco, 14, "grátis");
    }
    nota(corpo, "Cada skin troca o desenho do personagem e o efeito do ataque básico (o dano não muda).");
    vestir(janelas, e, posto, este);
}

// --- diamonds for money: nothing is sold yet ---

std::string reais(double centavos) {
    // Takes whole centavos: 1905 leaves 5, which is padded to "05", and gives "R$ 19,05". Without
    // the padding it would read 19,5.
    const std::string c = fmt(std::fmod(centavos, 100));
    return frase("%s %s,%s", JS::ou(loja()["pagamento"]["moeda"], "R$"), fmt(std::floor(centavos / 100)),
                 c.size() < 2 ? "0" + c : c);
}

// Used both for the note and for the press on the button, so the two tell the same. The configured
// text is used only while payment is not active.
std::string aviso_de_pagamento() {
    const Valor p = loja()["pagamento"];
    return JS::v(p["ativo"]) ? "Pagamento indisponível no momento."
                             : JS::ou(p["aviso"], "O pagamento ainda não está liberado. Em breve!");
}

void pacotes(JanelasHud& janelas, Coluna& corpo, NaLoja& e) {
    const auto todos = RegrasShopping::pacotes();
    if (todos.empty()) return void(vazio(corpo, "Em breve."));
    const auto achado = std::ranges::find(todos, e.pacote, &RegrasShopping::Pacote::id);
    // Unlike `escolhido`, this leaves `e.pacote` alone: an unknown id just shows the first pack.
    const auto& este = achado == todos.end() ? todos.front() : *achado;
    auto& grade = grade_auto(corpo, 176);
    for (const auto& p : todos) {
        auto& c = cartaz(grade, &p == &este, escolher(janelas, e.pacote, p.id));
        auto& topo = c.criar<Linha>(6);
        // The fixed height keeps the pictures of a row level, also for packs with neither bonus
        // nor badge.
        topo.por_minimo({0, 20});
        // The bonus as a share of the paid part: 50 on top of 500 gives +10%. A pack of 0 diamonds
        // would divide by zero, hence the check.
        const double mais = p.diamantes > 0 ? std::round(p.bonus / p.diamantes * 100) : 0;
        // Made even when empty, because it fills the row and so pushes the badge to the right.
        rot(topo, mais > 0 ? frase("+%d%%", mais) : "", 14, BOM, 900).crescer();
        if (!p.selo.empty()) selo(topo, p.selo, METAL);
        c.criar<Figura>(textura(p.icone), Vec2(72, 72)).encaixar(Encaixe::Centro, Encaixe::Centro);
        escrito(c, p.nome, 14, TITULO, 800);
        diamantes(c, p.total(), 20);
        escrito(c,
                p.bonus > 0 ? frase("%s + %s de bônus", fmt(p.diamantes), fmt(p.bonus))
                            : frase("%s %{diamante|diamantes}", fmt(p.diamantes)),
                12, APAGADO, 600);
        // Price per 100, bonus included: 1990 centavos for 550 come to 361.8, shown as "R$ 3,62".
        // A total of 0 has no such price, so the line is skipped.
        if (p.total() > 0)
            escrito(c,
                    p.centavos > 0 ? frase("%s a cada 100", reais(std::round(p.centavos * 100 / p.total())))
                                   : "grátis",
                    12, APAGADO, 600);
        escrito(c, reais(p.centavos), 17, TEXTO, 900);
    }
    nota(corpo, frase("%s Diamantes valem para todos os personagens da sua conta.",
                      JS::v(loja()["pagamento"]["ativo"])
                          ? "Os diamantes são creditados na sua conta assim que o pagamento é confirmado."
                          : aviso_de_pagamento()));
    // The press only shows the notice; no request for a payment leaves from here.
    no_pe(janelas, este.nome, reais(este.centavos),
          [&janelas] { janelas.hud.jogo.dizer(aviso_de_pagamento()); });
}

}  // namespace

void diamantes(No& em, double n, double tam, const char* se_nada) {
    auto& l = em.criar<Linha>(5, Alinhar::Centro);
    // A word instead of the amount needs `se_nada`. Prices pass "grátis"; the balance passes
    // nothing, so an empty purse reads 0.
    if (n <= 0 && se_nada) return void(rot(l, se_nada, tam, BOM, 800));
    l.criar<Figura>(textura(loja()["moeda"]["icone"].vista()), Vec2(24, 24));
    rot(l, fmt(n), tam, CIANO, 900);
}

Coluna& cartaz(No& em, bool escolhido, std::function<void()> ao_escolher) {
    auto& f = ficha(em, escolhido, std::move(ao_escolher));
    // The card's row is hidden and its lower column handed out, so what callers add stands one
    // below the other.
    f.linha.mostrar(false);
    f.baixo.por_vao(4);
    return f.baixo;
}

Rotulo& escrito(Coluna& em, std::string txt, double tam, Cor cor, int peso) {
    auto& r = rot(em, std::move(txt), tam, cor, peso);
    r.quebrar(), r.alinhar(Alinhar::Centro);
    return r;
}

// Runs anew at each render, so whatever must last from one to the next is kept in `NaLoja`. It
// settles the tab, puts up tabs and balance, then hands over to the tab's own function, which adds
// its button to the foot.
void win_shopping(JanelasHud& janelas, Coluna& corpo) {
    auto& e = janelas.estado<NaLoja>();
    // The listeners live as long as this node inside the body. Tied to something longer-lived,
    // they would add up with each render.
    const Vida& enquanto = corpo.criar<No>().vida();
    rede().aviso("shopping:saldo").ligar(enquanto, [&janelas, &e](const Valor&) {
        // The old balance is dropped before the window is told of the change, so that it is not
        // shown as if it still held.
        e.saldo.esquecer();
        passe_mudou(janelas);
    });
    for (const char* aviso : {"passe:xp", "passe:missao", "dados:mudou"})
        rede().aviso(aviso).ligar(enquanto, [&janelas](const Valor&) { passe_mudou(janelas); });
    e.saldo.pedir(janelas, JANELA, "shopping:ver");

    std::vector<Aba> nomes;
    Valor aba;
    const Valor todas = loja()["abas"];
    for (const Valor& a : todas.elementos()) {
        nomes.push_back({a["id"].texto(), JS::texto(JS::ou(a["nome"], a["id"]))});
        // The remembered tab if it exists, else the first; the id is written back below, so the
        // later comparisons see the tab really shown.
        if (aba.nulo() || a["id"].vista() == e.aba) aba = a;
    }
    if (aba.nulo()) return nada(corpo, aba);
    e.aba = aba["id"].texto();

    const bool passe = e.aba == "passe";
    Janela& j = *janelas.aberta(JANELA);
    j.por_largura(passe ? LARGURA_DO_PASSE : LARGURA);
    auto& topo = j.topo->criar<Linha>(12);
    abas(topo, nomes, e.aba, [&janelas, &e](const std::string& id) {
        e.aba = id;
        janelas.render(JANELA);
    }).crescer();
    // The balance: above the pass, whose foot is full, else below.
    auto& quanto = (passe ? static_cast<Controle&>(topo) : *j.pe).criar<Linha>(0);
    if (!passe) quanto.crescer();
    // Null is not zero: dots stand there until the server has told the balance.
    if (saldo(e).nulo())
        rot(quanto, "…", 16, CIANO, 900);
    else
        diamantes(quanto, saldo(e).real(), 16);
    // Leaves before the description and the shop's own shelves; `aba_passe` fills the body by
    // itself.
    if (passe) return aba_passe(janelas, corpo);
    if (JS::v(aba["desc"])) nota(corpo, aba["desc"].texto());

    // Packs are known by the tab's `tipo`, skins by its id; any other tab falls through to
    // `coisas`, so a new shelf of plain things needs no code here.
    if (aba["tipo"].vista() == "pacotes") return pacotes(janelas, corpo, e);
    if (e.aba == "skins") return visuais(janelas, corpo, e, aba);
    coisas(janelas, corpo, e, aba);
}
