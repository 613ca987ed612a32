// The auction. Tabs and search stay above the list; whoever has found something has one button, in the foot.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/itens/pecas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/copia.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

// Declares by its function type what is defined at the foot of the file; the parameters there must
// stay those of AbaNpc, or the definition becomes a separate overload.
AbaNpc aba_leilao;

namespace {

// PRECO_MAX is the upper limit given to the price field. DURACAO is in hours and serves only when
// the server's rules offer no durations and name no default.
constexpr double PRECO_MAX = 1e9, DURACAO = 48;
constexpr size_t DESCRICAO_MAX = 80;

// What the window remembers from one render to the next. Widgets take their starting values from
// here and their callbacks write back through references, so this object has to outlive them all;
// that is why it comes from janelas.estado and not from a local variable.
struct NoLeilao {
    std::string aba = "comprar";
    std::string nome, categoria, raridade, de, ate;  // what he looks for
    // Counted from 0; paginas() adds 1 for the eye.
    double pagina = 0;
    // An id that is not in the list, such as this 0, makes comprar() fall back to the first
    // listing shown.
    int64_t anuncio = 0;  // chosen
    std::string lote;
    double quantos = 1;
    // An index into the character's inventory, and what the server is sent as "slot"; -1 when
    // nothing is chosen.
    int lugar = -1;  // of the bag, to be sold
    // A clone taken at the moment of choice, so vender() can tell whether the same thing still
    // lies in that place.
    Valor coisa;     // what lies there
    // The price is for one piece, in bronze. The 0 hours match no offered duration, which makes
    // anuncio_novo() put in the default.
    double preco = 1, vende = 1, horas = 0;
    // Answers of the server: the rules, what is his (listings and box together), and the current
    // page of the search.
    Copia regras, meus, achados;

    // Turns the filters into the request for "leilao:listar". Empty texts and level 0 stand for no
    // filter.
    Valor busca() const {
        // An empty field parses to NaN and is sent as 0, while "12" is sent as 12.
        const auto nivel = [](const std::string& t) {
            const double n = JS::parse_int(Valor(t));
            return std::isfinite(n) ? n : 0;  // any
        };
        return dic({{"busca", texto::aparado(nome)},
                    {"categoria", categoria},
                    {"raridade", raridade},
                    {"nivelMin", nivel(de)},
                    {"nivelMax", nivel(ate)},
                    {"pagina", pagina}});
    }
    // Starts a search. Without a page it goes back to the first, because a page number of the old
    // filter means nothing under a new one. The old answer must be forgotten before the render,
    // which then asks again.
    void procurar(JanelasHud& janelas, double qual = 0) {
        pagina = qual;
        achados.esquecer();
        if (auto* lista = janelas.aberta("shop")->corpo->acima<Rolagem>()) lista->rolar_para({});
        janelas.render("shop");
    }
    // Both lists go, since a sale or a cancelled listing touches the market and his own things
    // alike; the rules stay. It draws nothing itself.
    void mudou() { achados.esquecer(), meus.esquecer(); }
};

// The rarity of this very piece comes first, then that of its kind, then "Comum".
std::string raridade_de(std::string_view id, const Valor& meta) {
    return JS::ou(JS::ou(meta["rarity"], RegrasItens::def(id)["rarity"]), "Comum");
}
std::string falta(double ms) { return ms < DIA_MS ? duracao::de_anuncio(ms) : duracao::curta(ms); }
// Entries whose item has no definition in the client's data are skipped by the lists, as names and
// rarities are looked up there.
bool conhece(const Valor& a) { return !RegrasItens::def(a["itemId"].vista()).nulo(); }

// A thing with its name, whatever list it stands in.
Ficha& coisa(No& em, JanelasHud& janelas, const Valor& a, bool escolhida = false,
             std::function<void()> ao_escolher = {}) {
    const std::string id = a["itemId"].texto();
    auto& f = ficha(em, escolhida, std::move(ao_escolher));
    // The slot is told of a single piece; callers that have a quantity write it out in words
    // beside it.
    auto& s = slot_com_cartao(f.figura, janelas, dic({{"id", id}, {"qty", 1}, {"meta", a["meta"]}}));
    s.canto.clear();  // its level lies there, and "+9" is part of the name
    if (const double nivel = RegrasItens::def(id)["level"].real(); nivel > 0)
        s.rodape = frase("NV.%s", nivel);
    rot(f.texto, nome_do_item(id, a["meta"]), 14, RAR_NOME(raridade_de(id, a["meta"])), 800).quebrar();
    return f;
}

// "cada" is asked for when there is more than one piece, so nobody takes the unit price for that
// of the whole lot.
void preco(Coluna& em, double quanto, bool cada) {
    dinheiro(em, quanto, 15).encaixar(Encaixe::Fim, Encaixe::Centro);
    if (cada) rot(em, "cada", 11, APAGADO, 700).alinhar(Alinhar::Fim);
}

// --- buying ---

void guardar(Campo& c, const char* nome, std::string& onde, std::function<void()> ao_enviar) {
    // The old text is put in before the signals are linked, so restoring it cannot count as
    // typing. Typing only stores the text; the search waits for the field to be sent. onde is held
    // by reference and must outlive the field.
    c.nome = nome, c.por_texto(onde);
    c.mudou.ligar([&onde](const std::string& t) { onde = t; });
    c.enviou.ligar([ao_enviar = std::move(ao_enviar)](const std::string&) { ao_enviar(); });
}

// Shows the rarity filter as a row of stars, one for each rarity in the order of the server's
// list. With the third one chosen three stars are lit, yet what is stored is the name of that one
// rarity, not a range.
void estrelas(JanelasHud& janelas, No& em, NoLeilao& e, const Valor& raridades) {
    constexpr double PALAVRA = 84;  // as wide as the longest: the stars stay under his hand
    auto& linha = em.criar<Linha>(0);
    // A copy of its own, because the buttons use the list long after this function has returned.
    const Valor todas = raridades;
    const auto quantas = static_cast<int>(todas.tamanho());
    // The position of the chosen rarity counted from 1; it stays 0 when none is chosen.
    int acesas = 0;
    for (int i = 0; i < quantas; ++i)
        if (todas[i].vista() == e.raridade) acesas = i + 1;
    // para is the position the press leads to: 0 clears the filter, 3 picks todas[2]. The search
    // then begins again at the first page.
    const auto signo = [&](const char* texto, Cor cor, const std::string& dica, int para) {
        auto& b = linha.criar<Botao>(
            texto, EstiloDeBotao::novo({.letra = {.tamanho = janelas.hud.toque ? 24.0 : 19.0, .cor = cor},
                                        .normal = {.margem = {1, 0}},
                                        .cor_sobre = TITULO}));
        b.por_dica(dica);
        b.apertou.ligar([&janelas, &e, todas, para] {
            e.raridade = para > 0 ? todas[para - 1].texto() : "";
            e.procurar(janelas);
        });
    };
    // From three stars to two, and from one to none, which means any rarity; the max keeps it from
    // going below that.
    signo("−", APAGADO, "Uma estrela a menos", std::max(0, acesas - 1));
    // Pressing the last lit star puts the filter out; any other star i makes i the new position.
    for (int i = 1; i <= quantas; ++i)
        signo("★", i <= acesas ? OURO : LINHA, todas[i - 1].texto(), i == acesas ? 0 : i);
    // With all stars lit it leads to the same position again instead of past the end of the list.
    signo("+", APAGADO, "Uma estrela a mais", std::min(quantas, acesas + 1));
    const std::string dita = e.raridade.empty() ? "Toda raridade" : e.raridade;
    auto& palavra = rot(linha, " " + dita, 12, e.raridade.empty() ? APAGADO : RAR_NOME(dita), 700);
    palavra.por_minimo({PALAVRA, 0});
}

// Puts the filters into the window's top, apart from the list in its body. It reads categories and
// rarities from the rules, so it may run only once these have come; aba_leilao() sees to that.
void busca(JanelasHud& janelas, NoLeilao& e) {
    const Valor regras = e.regras.dados(), categorias = regras["categorias"];
    const auto procurar = [&janelas, &e] { e.procurar(janelas); };
    auto& linha = janelas.aberta("shop")->topo->criar<Fluxo>(8, 8);
    auto& nome = campo_win(linha, "Filtrar: nome do item");
    guardar(nome, "leilao:nome", e.nome, procurar);
    nome.por_minimo({150, 0}), nome.crescer();
    // Entry 0 is "all", which shifts the categories by one: the second category, categorias[1],
    // stands at entry 2. Both atual and the callback below count on this shift.
    std::vector<std::string> nomes{"Todas as categorias"};
    int atual = 0;
    for (const Valor& c : categorias.elementos()) {
        nomes.push_back(c["nome"].texto());
        if (c["id"].vista() == e.categoria) atual = static_cast<int>(nomes.size()) - 1;
    }
    linha
        .criar<Escolha>(nomes, atual,
                        [&janelas, &e, categorias](int i) {
                            e.categoria = i > 0 ? categorias[i - 1]["id"].texto() : "";
                            e.procurar(janelas);
                        })
        .encaixar(Encaixe::Preenche, Encaixe::Preenche);
    auto& niveis = linha.criar<Linha>(6);
    rot(niveis, "Nível", 13, APAGADO, 700);
    // The two level fields differ only in the text they write to, so the pair carries a pointer to
    // it.
    for (const auto& [dica, onde] : {std::pair("de", &e.de), std::pair("até", &e.ate)}) {
        auto& c = campo_win(niveis, dica);
        guardar(c, dica, *onde, procurar);
        c.por_minimo({50, 0}), c.por_maximo(3), c.por_signos("0123456789");
    }
    estrelas(janelas, linha, e, regras["raridades"]);
    auto& b = botao(linha, "BUSCAR", procurar);
    if (janelas.hud.toque) b.crescer();
}

// The quantity is copied before anything is sent, since he may change it while the answer is on
// its way and the message must name what was bought.
void comprar_um(JanelasHud& janelas, NoLeilao& e, const Valor& a) {
    const double quantos = e.quantos;
    e.mudou();  // whoever comes too late sees what is left
    // The request carries the listing and the quantity but no price; the message shows the total
    // from the server's answer.
    gastar_no_balcao(janelas, "leilao:comprar", dic({{"id", a["id"]}, {"qtd", quantos}}),
                     [&janelas, &e, a, quantos](const Valor& r) {
                         janelas.hud.jogo.dizer(
                             frase("Comprou %d× %s por %s.", quantos, a["nome"], Moeda::fmt(r["total"])));
                         janelas.hud.jogo.evento("comprar", dic({{"item", a["itemId"]}, {"leilao", true}}));
                         e.quantos = 1;  // a second press buys little
                         // Forgotten a second time: a list fetched between the press and the
                         // answer may still show the market as it was before the purchase.
                         e.mudou();
                     });
}

// Fills the foot for the chosen listing: a mere label if it is his own, otherwise the quantity and
// the buy button with its running total.
void pe_da_compra(JanelasHud& janelas, NoLeilao& e, const Valor& a) {
    auto& pe = *janelas.aberta("shop")->pe;
    rot(pe, a["nome"].texto(), 14, TEXTO, 800);
    if (janelas.hud.jogo.jid == frase("p%s", a["vendedorId"]))
        return void(rot(pe, "Seu anúncio", 14, APAGADO, 700));
    // A piece with meta counts as one, whatever qtd says. pode is how many his purse can pay: 950
    // bronze at 300 each makes 3.
    const double um = a["precoUnit"].real(), tem = a["meta"].nulo() ? a["qtd"].real() : 1,
                 pode = std::floor(RegrasItens::bronze(estado().character) / um);
    // The number may date from an earlier state of the list: if he had set 10 and 4 are left, it
    // becomes 4.
    e.quantos = std::clamp(e.quantos, 1.0, tem);
    const auto dizer = [&e, um] { return frase("COMPRAR · %s", Moeda::fmt(um * e.quantos)); };
    // Made ahead of the button so that the quantity stands before it, but filled after it, because
    // its callback needs the button.
    auto& lugar = pe.criar<Coluna>();
    fazer_no_pe(janelas, dizer(), "", [&janelas, &e, a] { comprar_um(janelas, e, a); });
    // Relies on fazer_no_pe having put the button last in the foot; nothing may be added to pe
    // between the two lines.
    auto* compra = dynamic_cast<Botao*>(pe.filhos().back().get());
    if (pode < 1) compra->por_ativo(false), compra->por_dica("Dinheiro insuficiente.");
    // The limit is the smaller of stock and purse: 5 for sale and money for 3 gives 3. It stays at
    // 1 when he can pay none, and the button is then already disabled.
    if (tem > 1)
        quantidade(lugar, frase("leilao:quantos:%s", a["id"]), e.quantos, std::clamp(pode, 1.0, tem),
                   [&e, compra, dizer](double n) {
                       e.quantos = n;
                       compra->por_texto(dizer());
                   });
}

// Draws nothing when one page holds everything. With 45 listings at 20 a page it shows 3 pages; on
// the last (pagina 2) 3 × 20 is not below 45, so the forward arrow is disabled.
void paginas(JanelasHud& janelas, Coluna& em, NoLeilao& e, const Valor& r) {
    const double total = r["total"].real(), cada = JS::ou(r["porPagina"], 20.0);
    if (total <= cada) return;
    auto& linha = em.criar<Linha>(10, Alinhar::Centro);
    const auto ir = [&](const char* texto, double para, bool pode) {
        estilo_btn(botao(linha, texto, [&janelas, &e, para] { e.procurar(janelas, para); }), 13, 1, 6)
            .por_ativo(pode);
    };
    ir("◀", e.pagina - 1, e.pagina > 0);
    rot(linha,
        frase("Página %d de %d · %d %{anúncio|anúncios}", e.pagina + 1, std::ceil(total / cada), total), 12,
        APAGADO, 700);
    ir("▶", e.pagina + 1, (e.pagina + 1) * cada < total);
}

void comprar(JanelasHud& janelas, Coluna& corpo, NoLeilao& e) {
    // The filters come before any early return, so he can change them while the list loads, fails
    // or is empty.
    busca(janelas, e);
    const Valor r = e.achados.pedir(janelas, "shop", "leilao:listar", e.busca());
    if (r.nulo() || r["erro"].eh_texto())
        return void(vazio(corpo, r.nulo() ? Rico("Carregando…") : esc(r["erro"])));
    if (r["anuncios"].vazio() && e.pagina > 0) {  // somebody bought what was left of the last page
        // Goes to the last page that still exists: with 40 left at 20 a page that is index 1, and
        // with none left the max makes it 0. The page must be set before asking again, because
        // e.busca() reads it.
        e.pagina = std::max(0.0, std::ceil(r["total"].real() / JS::ou(r["porPagina"], 20.0)) - 1);
        e.achados.esquecer();
        e.achados.pedir(janelas, "shop", "leilao:listar", e.busca());
        return void(vazio(corpo, "Carregando…"));
    }
    std::vector<Valor> achados;
    for (const Valor& a : r["anuncios"].elementos())
        if (conhece(a)) achados.push_back(a);
    if (achados.empty()) {
        vazio(corpo, "Nenhum item à venda com esses filtros.");
        // The page arrows stay even here, as a page may hold nothing but unknown items while
        // others do not.
        return paginas(janelas, corpo, e, r);
    }
    // The first listing stands in when the chosen one is no longer on this page, so the foot has
    // something to offer. e.anuncio itself is left as it was.
    Valor escolhido = achados.front();
    for (const Valor& a : achados)
        if (a["id"].inteiro() == e.anuncio) escolhido = a;
    auto& grade = grade_auto(corpo, 380);
    for (const Valor& a : achados) {
        auto& f =
            coisa(grade, janelas, a, a["id"] == escolhido["id"], [&janelas, &e, id = a["id"].inteiro()] {
                // The quantity belonged to the listing chosen before, so it goes back to 1.
                e.anuncio = id, e.quantos = 1;
                janelas.render("shop");
            });
        // In milliseconds; in its last hour the line turns to the colour RUIM.
        const double resta = a["expira"].real() - JS::agora();
        rot(f.texto, frase("Quantidade: %sx · de %s · %s", a["qtd"], a["vendedor"], falta(resta)), 12,
            resta < HORA_MS ? RUIM : APAGADO, 600)
            .quebrar();
        preco(f.valor, a["precoUnit"].real(), a["qtd"].real() > 1);
    }
    paginas(janelas, corpo, e, r);
    pe_da_compra(janelas, e, escolhido);
}

// --- selling ---

void anunciar(JanelasHud& janelas, NoLeilao& e, const std::string& id) {
    // Copies again, so that the message tells what was sent even if the form has changed by the
    // time the answer comes.
    const double qtd = e.vende, cada = e.preco, horas = e.horas;
    gastar_no_balcao(janelas, "leilao:vender",
                     dic({{"slot", e.lugar}, {"qtd", qtd}, {"precoUnit", cada}, {"horas", horas}}),
                     [&janelas, &e, id, qtd, cada, horas](const Valor&) {
                         janelas.hud.jogo.dizer(frase("Anunciado: %d× %s a %s cada (%s h).", qtd,
                                                      nome_do_item(id), Moeda::fmt(cada), horas));
                         // The place in the bag may now hold less or nothing, so the choice is
                         // dropped, and he is led to where the new listing can be seen.
                         e.lugar = -1, e.aba = "meus";
                         e.mudou();
                     });
}

// Rebuilds just this line, so the form around it, with the field he is typing in, stays as it is.
// For 3 pieces at 250 with a fee of 5 percent it shows 750 and, rounded down from 712.5, 712 for
// him.
void total(Linha& em, const NoLeilao& e) {
    em.liberar_filhos();
    const double taxa = e.regras.dados()["taxaPct"].real(), tudo = e.vende * e.preco;
    dinheiro(em, tudo, 17);
    if (taxa > 0)
        rot(em, frase("(você recebe %s)", Moeda::fmt(std::floor(tudo * (1 - taxa / 100)))), 13, APAGADO, 700);
}

void anuncio_novo(JanelasHud& janelas, Coluna& form, NoLeilao& e, const Valor& it) {
    const std::string id = it["id"].texto();
    const double tem = RegrasItens::quantos(it);
    auto& linha = form.criar<Linha>(18);
    linha.criar<Vitrine>(it, 112);
    auto& t = linha.criar<Coluna>(3, Alinhar::Centro);
    t.crescer();
    rot(t, nome_do_item(id, it["meta"]), 17, RAR_NOME(raridade_de(id, it["meta"])), 800).quebrar();
    rot(t, frase("você tem %d", tem), 13, APAGADO, 700);
    const auto campo = [&](const char* nome) -> Linha& {
        auto& l = form.criar<Linha>(12);
        rot(l, nome, 13, APAGADO, 700).por_minimo({96, 0});
        return l;
    };
    // The rows appear in the order in which they are made here. The total gets a line inside its
    // row, because total() frees all children of the line it is given and would otherwise take the
    // label along.
    auto &do_preco = campo("Preço de cada"), &da_quantidade = campo("Quantidade"),
         &da_duracao = campo("Duração"), &da_taxa = campo("Taxa"),
         &do_total = campo("Total").criar<Linha>(12);
    auto& cada = campo_num(do_preco, "leilao:preco", e.preco, 1, PRECO_MAX);
    cada.por_minimo({120, 0});
    cada.mudou.ligar([&e, &cada, &do_total](const std::string&) {
        // Below 1 it becomes 1. Because 1.0 is the first argument, std::max would also turn a NaN
        // into 1.
        e.preco = std::max(1.0, numero(cada));
        total(do_total, e);
    });
    quantidade(da_quantidade, "leilao:vende", e.vende, tem, [&e, &do_total, tem](double n) {
        e.vende = std::clamp(n, 1.0, tem);
        total(do_total, e);
    });
    const Valor regras = e.regras.dados();
    std::vector<double> duracoes;
    for (const Valor& h : regras["duracoesHoras"].elementos()) duracoes.push_back(h.real());
    // Hours that are not on offer, such as the 0 at the start, are replaced by the server's
    // default, or else by the last duration: with 12, 24 and 48 and no default that is 48.
    if (std::ranges::count(duracoes, e.horas) == 0)
        e.horas = JS::ou(regras["duracaoHoras"], duracoes.empty() ? DURACAO : duracoes.back());
    regua(da_duracao, duracoes, e.horas, [&janelas, &e](double h) {
        e.horas = h;
        janelas.render("shop");
    }).por_minimo({200, 0});
    rot(da_duracao, "h", 13, APAGADO, 700);
    const double taxa = regras["taxaPct"].real();
    rot(da_taxa, taxa > 0 ? frase("%s%%", taxa) : "sem taxa", 13, TEXTO, 800);
    total(do_total, e);
    nota(form, "Se ninguém comprar até acabar o tempo, o item volta para a sua Caixa.");
    // Price, quantity and hours are read from e when he presses, so later changes in the form
    // count; only the item's id is fixed now.
    fazer_no_pe(janelas, "ANUNCIAR", "", [&janelas, &e, id] { anunciar(janelas, e, id); });
}

void escolher(JanelasHud& janelas, NoLeilao& e, int lugar) {
    const Valor it = estado().character["inventory"][lugar], def = RegrasItens::def(it["id"].vista());
    // The whole stack is offered at first. The clone keeps the thing as it is now, whatever
    // happens to the bag later.
    e.lugar = lugar, e.coisa = it.clonar(), e.vende = RegrasItens::quantos(it);
    // What a shop pays for this very piece: whoever changes nothing gives nothing away.
    const double vale = std::floor(RegrasItens::valor_venda(it["id"].vista(), it["meta"]));
    // A sale value that rounds down to 0 gives way to the kind's own price, and a missing one to
    // 1, the least the form accepts.
    e.preco = std::max(1.0, vale > 0 ? vale : JS::ou(def["price"], 1.0));
    janelas.render("shop");
}

void vender(JanelasHud& janelas, Coluna& corpo, NoLeilao& e) {
    // The server is sent only a place, so if something else lies there by now the choice is
    // dropped before it can be offered in place of the first.
    if (e.lugar >= 0 && !mesma_coisa(estado().character["inventory"][e.lugar], e.coisa)) e.lugar = -1;
    // With no choice this is null, finds no definition below and leads to the invitation to pick
    // an item.
    const Valor it = e.lugar >= 0 ? estado().character["inventory"][e.lugar] : Valor();
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto& form = metades.criar<Coluna>(10);
    form.por_minimo({400, 0}), form.crescer();
    if (RegrasItens::def(it["id"].vista()).nulo())
        vazio(form, textura("assets/ui/menu/ICO_MENU_INVENTARIO_v02.png"),
              "Escolha na mochila o item que quer vender.");
    else
        anuncio_novo(janelas, form, e, it);
    auto& lado = metades.criar<Coluna>(8);
    lado.por_minimo({380, 0});
    if (janelas.hud.toque) lado.crescer();
    rot(lado, "Sua mochila — toque no item para vender", 13, TITULO, 800).quebrar();
    // The grid is told how many of the chosen place are to be sold, and 0 for all others.
    grade_de_itens(lado, janelas,
                   {.quantos = [&e](int i) { return e.lugar == i ? e.vende : 0.0; },
                    .apertou = [&janelas, &e](int i) { escolher(janelas, e, i); },
                    .tam = 44});
}

// --- what is his ---

void meus(JanelasHud& janelas, Coluna& corpo, NoLeilao& e) {
    const Valor anuncios = e.meus.dados()["anuncios"];
    if (anuncios.vazio()) return void(vazio(corpo, "Você não tem anúncios. Use VENDER ITENS."));
    // Counts all his listings, also those skipped below for want of a definition, since they take
    // up room as well.
    nota(corpo,
         frase("Meus anúncios (%d/%s)", anuncios.tamanho(), JS::ou(e.regras.dados()["maxAnuncios"], 20.0)));
    auto& grade = grade_auto(corpo, 380);
    for (const Valor& a : anuncios.elementos()) {
        if (!conhece(a)) continue;
        auto& f = coisa(grade, janelas, a);
        rot(f.texto,
            frase("Quantidade: %sx · acaba em %s", a["qtd"], falta(a["expira"].real() - JS::agora())), 12,
            APAGADO, 600)
            .quebrar();
        preco(f.valor, a["precoUnit"].real(), a["qtd"].real() > 1);
        botao(f.baixo, "CANCELAR", [&janelas, &e, a] {
            gastar_no_balcao(
                janelas, "leilao:cancelar", dic({{"id", a["id"]}}), [&janelas, &e, a](const Valor&) {
                    janelas.hud.jogo.dizer(frase("Anúncio cancelado: %s foi para a sua Caixa.", a["nome"]));
                    e.mudou();
                });
        });
    }
}

// Joins only the parts that are not zero. No bronze, 2 items and 1 left behind give "Recebido do
// leilão: 2 itens — 1 ficou na caixa (mochila cheia)."
std::string recebido(const Valor& r) {
    const double ouro = r["bronze"].real(), itens = r["itens"].real(), ficou = r["ficou"].real();
    return frase("Recebido do leilão: %s%s%s%s.", ouro > 0 ? Moeda::fmt(ouro) : "",
                 ouro > 0 && itens > 0 ? " e " : "", itens > 0 ? frase("%d %{item|itens}", itens) : "",
                 ficou > 0 ? frase(" — %d %{ficou|ficaram} na caixa (mochila cheia)", ficou) : "");
}

void caixa(JanelasHud& janelas, Coluna& corpo, NoLeilao& e) {
    nota(corpo,
         "O dinheiro das suas vendas e os itens que voltaram (anúncio cancelado ou vencido) ficam aqui até "
         "você receber.");
    const Valor linhas = e.meus.dados()["caixa"];
    if (linhas.vazio()) return void(vazio(corpo, "A caixa está vazia."));
    auto& grade = grade_auto(corpo, 380);
    // The money of all rows is shown as one sum on a single card: sales of 300 and 450 appear as
    // 750.
    double ouro = 0;
    for (const Valor& l : linhas.elementos()) ouro += l["bronze"].real();
    if (ouro > 0) {
        auto& f = ficha(grade);
        f.figura.criar<Vitrine>(textura("assets/ui/UI_ICONE_OURO_v01.png"), OURO, 48);
        rot(f.texto, "Dinheiro das vendas", 14, TEXTO, 800);
        preco(f.valor, ouro, false);
    }
    for (const Valor& l : linhas.elementos()) {
        // Rows without a known item, such as those that bring only money, get no card of their
        // own.
        if (!conhece(l)) continue;
        const std::string motivo = l["motivo"].texto();
        rot(coisa(grade, janelas, l).texto,
            frase("Quantidade: %sx · %s", l["qtd"],
                  motivo == "vencido"     ? "anúncio vencido"
                  : motivo == "cancelado" ? "anúncio cancelado"
                                          : motivo),
            12, APAGADO, 600)
            .quebrar();
    }
    fazer_no_pe(janelas, "RECEBER TUDO", "", [&janelas, &e] {
        gastar_no_balcao(janelas, "leilao:receber", dic(), [&janelas, &e](const Valor& r) {
            janelas.hud.jogo.dizer(recebido(r));
            // Emptying the box changes no listing, so the search results may stay.
            e.meus.esquecer();
        });
    });
}

// --- what the auctioneer sells himself ---

void lotes(JanelasHud& janelas, Coluna& corpo, const Balcao& b, NoLeilao& e) {
    nota(corpo, "Itens raros que o próprio Leiloeiro vende.");
    // Only lots that the shop really sells are kept. The lines below follow loja_vende() without
    // asking again, so each id used there must have passed this test.
    std::vector<std::string> ids;
    for (const Valor& l : b.ficha["lotes"].elementos())
        if (RegrasItens::loja_vende(b.loja, l["id"].vista())) ids.push_back(l["id"].texto());
    if (ids.empty()) return void(vazio(corpo, "Hoje não há nada à venda aqui."));
    // Keeps the choice while it is still on offer, else takes the first; e.lote is therefore one
    // of ids from here on.
    if (std::ranges::count(ids, e.lote) == 0) e.lote = ids.front();
    auto& grade = grade_auto(corpo, 380);
    for (const std::string& id : ids) {
        auto& f = coisa(grade, janelas, dic({{"itemId", id}}), id == e.lote, [&janelas, &e, id] {
            e.lote = id;
            janelas.render("shop");
        });
        const std::string desc = RegrasItens::def(id)["desc"].texto();
        nota(f.texto, std::string(texto::primeiros(desc, DESCRICAO_MAX)));
        preco(f.valor, RegrasItens::loja_vende(b.loja, id)->preco, false);
    }
    const std::string falta = falta_ouro(RegrasItens::loja_vende(b.loja, e.lote)->preco);
    // This goes through the shop's own purchase, not the auction's, so neither the listings nor
    // the box need to be forgotten.
    fazer_no_pe(janelas, "COMPRAR", falta, [&janelas, id = e.lote] {
        gastar_no_balcao(janelas, "loja:comprar", dic({{"itemId", id}, {"qtd", 1}}),
                         [&janelas, id](const Valor&) {
                             janelas.hud.jogo.dizer(frase("Arrematado: %s.", nome_do_item(id)));
                         });
    });
}

// The ids are what aba_leilao() compares to pick a page, and also the keys of the icons in the
// data; renaming one means changing all three places.
std::vector<Aba> as_abas(const NoLeilao& e) {
    const size_t esperam = e.meus.dados()["caixa"].tamanho();
    std::vector<Aba> r = {
        {"comprar", "Comprar itens"},    {"vender", "Vender itens"},
        {"meus", "Meus anúncios"},       {"caixa", esperam ? frase("Caixa (%d)", esperam) : "Caixa"},
        {"lotes", "Lotes do Leiloeiro"}, {"fazendas", "Fazendas"}};
    const Valor icones = dados().obter("servidor")["leilao"]["icones"];
    for (Aba& a : r) a.icone = textura(icones[a.id].vista());
    return r;
}

}  // namespace

// Draws the whole tab anew at each render: it asks for what is lacking, puts up the tabs, and
// hands the body to the page chosen in e.aba.
void aba_leilao(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NoLeilao>();
    const Valor regras = e.regras.pedir(janelas, "shop", "leilao:regras"),
                dele = e.meus.pedir(janelas, "shop", "leilao:meus");
    abas(*janelas.aberta("shop")->topo, as_abas(e), e.aba, [&janelas, &e](const std::string& id) {
        // The item picked for sale does not survive a change of tab.
        e.aba = id, e.lugar = -1;
        janelas.render("shop");
    });
    // The link is tied to the life of an empty node in the body. When the body's contents are
    // discarded the link goes too, so repeated renders do not pile up listeners.
    rede().aviso("aviso").ligar(corpo.criar<No>().vida(), [&janelas, &e](const Valor& d) {
        // Notices that do not concern the auction pass by without a new fetch.
        if (!JS::v(d["leilao"])) return;
        e.mudou();
        janelas.mudou("shop");
    });
    // Every page waits for both answers, since they read the rules and his things without
    // checking; the first that is missing or failed decides what is shown.
    for (const Valor& r : {regras, dele})
        if (r.nulo() || r["erro"].eh_texto())
            return void(vazio(corpo, r.nulo() ? Rico("Carregando…") : esc(r["erro"])));
    if (e.aba == "vender") return vender(janelas, corpo, e);
    if (e.aba == "meus") return meus(janelas, corpo, e);
    if (e.aba == "caixa") return caixa(janelas, corpo, e);
    if (e.aba == "lotes") return lotes(janelas, corpo, b, e);
    if (e.aba == "fazendas") return janelas.hud.jogo.fazendas->listar_leiloes(janelas, corpo, "shop");
    // Also where an id lands that none of the lines above knows.
    comprar(janelas, corpo, e);
}
