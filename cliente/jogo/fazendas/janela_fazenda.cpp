// The farm at its scarecrow. One sees one's land as it lies, square by square, and changes it by touching it; who
// may help and who wants to buy are the other tabs. What is owed stands in the foot, and is the one golden
// button when it is due.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/fazendas/cercas.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/fazendas/terreno.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/cifras.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/convidado.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/obras/regras_obras.h"
#include "comum/texto.h"

using namespace kit;

namespace {

constexpr double LADO_DO_MAPA = 240, QUADRA_MAX = 60;
constexpr const char* JANELA = "farm";

// What the window remembers from one render to the next: the farm, the open tab and the length
// chosen for an auction. Everything else is built anew from the records.
struct NaFazenda {
    std::string fazenda, aba = "terreno";
    double horas = 24;
};

// One farm, open before the hero.
struct Aqui {
    // Callbacks of buttons keep copies of this struct, so the window manager and the state
    // referred to here have to outlive them. The rights are those of the moment of rendering, and
    // are worked out again with the next one.
    JanelasHud& janelas;
    NaFazenda& e;
    Valor h, tipo, farm;
    bool minha, pode;

    Jogo& jogo() const { return janelas.hud.jogo; }
    std::string nome() const { return JS::ou(tipo["name"], "Fazenda"); }
    // On training ground, and not bought there.
    bool emprestada() const {
        // The tile under the middle of the land decides in which area the farm lies.
        const Vec2 meio = ret_de(h).meio();
        return !h["viaLeilao"].logico() &&
               !RegrasObras::area_em(static_cast<int>(meio.x), static_cast<int>(meio.y))["treino"].nulo();
    }
    // Asks, and says how it went. What is asked of a farm names it.
    void pedir(const char* que, const Valor& d, std::function<std::string(const Valor&)> dito) const {
        // This writes into the value it was given, so callers pass a dictionary made for this one
        // question.
        d.por("id", h["id"]);
        // The reply comes later, when this Aqui may be gone; the callback therefore holds the game
        // itself and its own copy of `dito`.
        janelas.pedir(JANELA, std::string("fazenda:") + que, d,
                      [&j = jogo(), dito = std::move(dito)](const Valor& r) {
                          // An empty text means that there is nothing to say.
                          if (const std::string t = dito(r); !t.empty()) j.dizer(t);
                      });
    }
    int animais() const {
        // Counted from the hero's own record, so animals that belong to others on this farm are
        // not in the number.
        return static_cast<int>(
            std::ranges::count_if(estado().character["animals"].elementos(),
                                  [&](const Valor& a) { return a["home"] == h["id"]; }));
    }
};

std::function<std::string(const Valor&)> dizendo(std::string texto) {
    // For questions whose answer adds nothing to the message: the text is the same whatever the
    // reply holds.
    return [texto = std::move(texto)](const Valor&) { return texto; };
}

// One of several, the current one golden.
void escolha(No& em, const std::vector<Aba>& l, const std::string& atual, bool pode,
             std::function<void(const std::string&)> f) {
    auto& linha = filtros(em, l, atual, std::move(f));
    // Whoever may not change it still sees which choice holds, but can't press another.
    for (const auto& b : linha.filhos())
        if (auto* c = dynamic_cast<Botao*>(b.get())) c->por_ativo(pode);
}

// --- the land ---

void legenda(Coluna& c, const RegrasCercado::Grade& g) {
    texto_rico(c, marcado("Cada quadra tem %d×%d. Toque para trocar:", g.lado, g.lado), 12, APAGADO);
    auto& f = c.criar<Fluxo>(12, 4);
    const auto uma = [&](Terreno::Uso uso, const std::string& nome) {
        auto& l = f.criar<Linha>(6);
        // The colour is looked up by use in the table of Terreno, so the order of `Uso` and that
        // of `COR` have to agree.
        auto& q = l.criar<Painel>(
            Fundo{.caixa = {.fundo = Terreno::COR[static_cast<int>(uso)], .borda = BORDA, .largura = 1}});
        q.por_minimo({12, 12}), q.encaixar(Encaixe::Inicio, Encaixe::Centro);
        rot(l, nome, 12, TEXTO, 600);
    };
    uma(Terreno::Uso::Plantacao, "plantação");
    uma(Terreno::Uso::Cercado, "cercado para animais");
    // This line appears only if the farm has such squares; without a name for the building it says
    // "prédio".
    if (!g.presas.empty())
        uma(Terreno::Uso::Travada,
            frase("tem %s/poço: só plantação", g.predio.empty() ? "prédio" : g.predio));
}

void trocar_quadra(const Aqui& a, const Terreno::Quadra& q) {
    // A touch asks for the other use of the square. Nothing is changed here: the server's notice
    // brings a new record, and the window is told of it. Plants stand in the way of a new pen,
    // animals in the way of a new field.
    const bool cercado = q.uso == Terreno::Uso::Cercado;
    if (!cercado && q.plantas)
        return a.jogo().negar("Colha (ou espere secar) as plantas dessa quadra antes de fazer o cercado.");
    if (cercado && q.animais)
        return a.jogo().negar(
            "Tem animal nessa quadra: leve-o para outra quadra do cercado antes de plantar ali.");
    // No message on success, as the empty text is dropped by pedir.
    a.pedir("quadra", dic({{"key", q.canto.chave()}, {"val", cercado ? "plantacao" : "cercado"}}),
            dizendo(""));
}

void trocar_parte(const Aqui& a, double parte) {
    // These are the squares that will be pen at the new share. Each square of today is held
    // against them to see what would be lost.
    const std::vector<std::string> novas =
        RegrasCercado::quadras(a.h["kind"].vista(), a.h["size"].real(), parte);
    // Counts the plants on squares that turn from field into pen. If two such squares hold 3 and 2
    // plants, and a third with 4 stays field, this ends at 5. An animal on a square that stops
    // being pen ends the whole change instead.
    int plantas = 0;
    for (const Terreno::Quadra& q : Terreno::quadras(a.h)) {
        const bool fica = std::ranges::find(novas, q.canto.chave()) != novas.end();
        if (q.uso == Terreno::Uso::Cercado && !fica && q.animais)
            return a.jogo().negar(
                "Tem animal numa parte que vai virar plantação: leve-o para o cercado que fica antes.");
        if (q.uso == Terreno::Uso::Plantacao && fica) plantas += q.plantas;
    }
    const std::string quanto = parte == 0   ? "A fazenda ficou sem cercado."
                               : parte == 1 ? "A fazenda toda virou cercado."
                                            : frase("Cercado: %s da fazenda.",
                                                    texto::minusculo(RegrasCercado::nome_da_parte(parte)));
    // Everything is copied into this, as it may run from the question to the player long after
    // trocar_parte has returned.
    const auto mandar = [a, parte, plantas, quanto] {
        const Valor d = dic({{"frac", parte}});
        // Tells the server that plants may be pulled up. It is sent only when some were counted,
        // and then the player has confirmed it.
        if (plantas) d.por("arrancar", 1);
        a.pedir("cercado", d, dizendo(quanto + (plantas ? " As plantas desse lugar foram arrancadas." : "")));
    };
    if (!plantas) return mandar();
    a.janelas.hud.confirmar(
        frase("Ainda tem plantas onde vai ficar o cercado (%d). Tem certeza? Ao fazer isso, todas elas serão "
              "arrancadas e você vai perder as plantas.",
              plantas),
        mandar, "Confirmar", "Cancelar");
}

void cercado(Coluna& em, const Aqui& a) {
    // Empty when the squares, chosen one by one, match none of the shares. The empty string passed
    // to escolha then leaves no option marked.
    const auto atual = RegrasCercado::parte_atual(a.h);
    std::vector<Aba> l;
    // The share itself, written as text, is the id of the option: 0.5 goes out as "0.5" and is
    // turned back into a number when it is pressed.
    for (const double parte : RegrasCercado::opcoes(a.h["kind"].vista()))
        l.push_back({JS::texto(parte), RegrasCercado::nome_da_parte(parte)});
    h4(em, "Cercado para animais");
    escolha(em, l, atual ? JS::texto(*atual) : "", a.pode,
            [a](const std::string& parte) { trocar_parte(a, JS::num(Valor(parte))); });
    if (!atual) nota(em, "Agora: escolhido quadra por quadra.");
    nota(em,
         frase("Quanto da fazenda vira cercado (o resto fica plantação). Animais: %d aqui · limite %s (10 a "
               "cada 8×8).",
               a.animais(), RegrasCercado::limite_fazenda(a.h)));
}

void porteira(Coluna& em, const Aqui& a) {
    h4(em, "Porteira (entrada da fazenda)");
    // A farm whose record names no side has its gate below.
    const std::string atual = a.h["porteira"].texto("baixo");
    escolha(em, {{"baixo", "Embaixo"}, {"cima", "Em cima"}, {"esq", "Esquerda"}, {"dir", "Direita"}}, atual,
            a.pode, [a, atual](const std::string& lado) {
                // Pressing the side where the gate already is asks the server for nothing.
                if (lado != atual)
                    a.pedir("porteira", dic({{"lado", lado}}), dizendo("Porteira da fazenda mudou de lado."));
            });
    nota(
        em,
        "Escolha o lado da entrada. Se tiver pedra ou árvore em volta, vire a porteira para o lado livre e o "
        "personagem não fica preso.");
}

int plantados(const Valor& h, bool prontos = false) {
    // Tiles that are only covered by a plant hold `parte` and no `crop`, so a plant over four
    // tiles counts once. Ripeness is worked out for this moment and not read from the stored
    // `ready`.
    return static_cast<int>(std::ranges::count_if(h["cells"].itens(), [&](const auto& c) {
        return c.valor["crop"].eh_texto() &&
               (!prontos || RegrasLavoura::crescimento(c.valor, JS::agora()).pronta);
    }));
}

void remover(Coluna& em, const Aqui& a) {
    h4(em, "Mudar de lugar");
    const Valor n = a.h["size"];
    nota(em, frase("Remover a fazenda devolve o pergaminho %d×%d para a sua mochila (os animais voltam como "
                   "item; a plantação se perde).",
                   n, n));
    // The removal can't be undone from here, so the button asks for a second press, and its text
    // says how many plants will be lost.
    auto& b = botao_certeza(
        em, "Remover fazenda",
        frase("Confirmar: remover (%d %{planta se perde|plantas se perdem})", plantados(a.h)), [a] {
            // Runs once the server has agreed. The window is closed first because its farm is
            // gone; the name for the message comes from the copy kept in `a`.
            a.pedir("remover", dic(), [a](const Valor&) {
                a.janelas.fechar(JANELA);
                return frase(
                    "%s %s: o pergaminho voltou para a mochila. Use-o numa área de fazendas para "
                    "colocar em outro lugar.",
                    a.nome(), texto::concorda("removido", a.nome()));
            });
        });
    estilo_btn(b, 12, 2, 7).encaixar(Encaixe::Inicio, Encaixe::Inicio);
}

void aba_terreno(Coluna& corpo, const Aqui& a) {
    // Some farms may have no grid of squares; then the map, its legend and the choice of pens are
    // left out, and the gate remains.
    const auto g = RegrasCercado::grade(a.h["kind"].vista(), a.h["size"].real());
    auto& partes = corpo.criar<Fluxo>(20, 12);
    if (g) {
        // The map is shared out among its squares: with 4 to a side each gets 60 pixels, or 108 on
        // a touch screen. With a single square 240 is cut to 120. Rounding down keeps the squares
        // on whole pixels.
        const double lado = std::min(QUADRA_MAX * 2, (em_toque() ? 1.8 : 1.0) * LADO_DO_MAPA / g->n);
        partes
            .criar<Terreno>(a.h, std::floor(lado), a.pode,
                            [a](const Terreno::Quadra& q) { trocar_quadra(a, q); })
            .encaixar(Encaixe::Inicio, Encaixe::Inicio);
    }
    auto& lado = partes.criar<Coluna>(6);
    lado.por_minimo({300, 0}), lado.crescer();
    if (g) {
        h4(lado, frase("Quadras da fazenda (%d × %d)", g->n, g->n));
        legenda(lado, *g);
        espaco(lado, 2);
        cercado(lado, a);
        espaco(lado, 2);
    }
    porteira(lado, a);
    // A friend may change pens and gate, but only the owner may take the farm away.
    if (!a.minha) return;
    espaco(lado, 2);
    remover(lado, a);
}

// --- people ---

void aba_gente(Coluna& corpo, const Aqui& a) {
    const bool da_guilda = !a.h["guildId"].nulo();
    nota(corpo, da_guilda
                    ? "Quem é da guilda planta, rega, colhe e cuida dos animais. Quadras, cercado e porteira "
                      "são do líder e dos autorizados."
                    : "Só o dono e os autorizados plantam, regam, colhem e mexem nos animais.");
    if (a.h["auth"].vazio())
        vazio(corpo, da_guilda ? Rico("Ninguém além do líder.") : Rico("Ninguém além do dono."));
    auto& g = grade_auto(corpo, 280);
    for (const Valor& nick : a.h["auth"].elementos()) {
        auto& f = ficha(g);
        f.figura.criar<Figura>(textura("assets/ui/menu/ICO_MENU_SOCIAL_v02.png"), Vec2(24, 24));
        rot(f.texto, nick.texto(), 14, TEXTO, 800);
        // Being authorised is not enough to authorise others: the buttons here and the field below
        // are for the owner.
        if (a.minha)
            estilo_btn(botao(f.valor, "Tirar",
                             [a, nick] {
                                 a.pedir("autorizar", dic({{"nick", nick}, {"add", false}}),
                                         dizendo("Autorização removida."));
                             }),
                       12, 1.5, 6);
    }
    if (!a.minha) return;
    auto& l = corpo.criar<Linha>(8);
    auto& campo = campo_win(l, "Nick do jogador");
    campo.nome = "convidar", campo.crescer();
    // Shared by the enter key and the button. It refers to the field, which lies in the same row
    // as the button and is built and dropped with it.
    const auto convidar = [a, &campo] {
        const std::string nick = nick_do_convidado(campo.texto());
        if (nick.empty()) return a.jogo().dizer("Digite o nick do jogador.");
        // The nick was copied out above, so the field can be emptied before the reply comes.
        campo.por_texto("");
        a.pedir("autorizar", dic({{"nick", nick}, {"add", true}}),
                dizendo(frase("%s agora pode plantar, colher e mexer %s %s.", nick,
                              texto::feminino(a.nome()) ? "na sua" : "no seu", a.nome())));
    };
    campo.enviou.ligar([convidar](const std::string&) { convidar(); });
    botao(l, "Autorizar", convidar);
}

// --- the auction ---

constexpr char PAGUE_ANTES[] = "A taxa desta fazenda está vencida: pague antes de vender.";

void aberto(Coluna& corpo, const Aqui& a) {
    // Null if the auction isn't in the list that the client holds. The line about bids and time is
    // then left out, while cancelling still works, since it uses the id from the farm's record.
    const Valor lote = com_id(a.jogo().fazendas->a_venda(), a.h["leilao"]);
    auto& c = cartao_v3(corpo);
    auto& l = c.criar<Fluxo>(16, 10);
    auto& lance = l.criar<Coluna>(0);
    lance.crescer();
    const Valor maior = lote["topo"];
    rot(lance, maior.nulo() ? "Nenhum lance ainda" : "Maior lance", 12, APAGADO);
    if (!maior.nulo()) {
        auto& v = lance.criar<Linha>(8);
        dinheiro(v, maior.real(), 22);
        // `topo` is only an amount; who offered it is found by looking for the bid with the same
        // value.
        for (const Valor& b : lote["lances"].elementos())
            if (b["valor"] == maior) {
                rot(v, frase("de %s", b["nick"]), 14, TEXTO, 700).encaixar(Encaixe::Inicio, Encaixe::Centro);
                break;
            }
    }
    // `falta` turns negative when the auction ends, and the time to decide runs from there. Ended
    // 3 hours ago with 24 to decide, it shows 21 hours.
    const double falta = lote["until"].real() - JS::agora(),
                 decidir = JS::ou(a.farm["leilao"]["decidirHoras"], 24.0) * HORA_MS;
    if (!lote.nulo())
        texto_rico(lance,
                   marcado("Lance mínimo %s · %d %{lance|lances} · %s.", Moeda::fmt(lote["minimo"].real()),
                           lote["lances"].tamanho(),
                           falta > 0 ? "o leilão acaba em " + duracao::curta(falta)
                                     : "encerrado — decida em até " + duracao::curta(falta + decidir)),
                   12, APAGADO);
    auto& b = l.criar<Linha>(8);
    b.encaixar(Encaixe::Fim, Encaixe::Centro);
    const Valor qual = a.h["leilao"];
    botao(b, "Cancelar leilão", [a, qual] {
        a.pedir("cancelarLeilao", dic({{"lote", qual}}),
                dizendo("Leilão cancelado; quem tinha o maior lance recebe de volta."));
    });
    // Selling needs a bid and a tax that isn't overdue. Cancelling is possible in either case.
    if (!maior.nulo() && !FazendasCliente::vencida(a.h))
        botao(
            b, frase("Vender por %s", Moeda::fmt(maior.real())),
            [a, qual] {
                a.pedir("aceitar", dic({{"lote", qual}}), [](const Valor& r) {
                    return frase("Fazenda vendida para %s por %s (você recebeu %s).", r["comprador"],
                                 Moeda::fmt(r["valor"].real()), Moeda::fmt(r["liquido"].real()));
                });
            },
            Tom::Principal);
    nota(c,
         FazendasCliente::vencida(a.h) ? PAGUE_ANTES : "Enquanto você não aceitar, a fazenda continua sua.");
}

void abrir_leilao(Coluna& corpo, const Aqui& a) {
    // Borrowed land is ruled out first, so its holder isn't told to pay a tax in order to sell
    // what can't be sold.
    if (a.emprestada()) return void(vazio(corpo, "Terreno de treino é emprestado: não vai a leilão."));
    if (FazendasCliente::vencida(a.h)) return void(vazio(corpo, PAGUE_ANTES));
    const Valor regras = a.farm["leilao"];
    auto& c = cartao_v3(corpo);
    // The auctioneer's part is a fraction in the rules: 0.05 is shown as 5%.
    nota(
        c,
        frase("Abra um leilão: os outros jogadores dão lances e você decide se vende pelo maior (o leiloeiro "
              "fica com %d%%). Quem compra pode ter mais de uma fazenda do mesmo tamanho.",
              JS::round(regras["taxa"].real() * 100)));
    auto& l = c.criar<Fluxo>(12, 8);
    rot(l, "Lance mínimo").encaixar(Encaixe::Inicio, Encaixe::Centro);
    // Suggests twice the price of this kind of farm: 6000 for one of 3000, or 2000 if the table
    // has no price.
    auto& minimo = campo_num(l, "minimo", 2 * JS::ou(a.tipo["price"], 1000.0), 1, 1e12);
    minimo.por_minimo({110, 0});
    std::vector<Aba> duracoes;
    for (const Valor& h : regras["duracoesHoras"].elementos())
        duracoes.push_back({JS::texto(h), duracao::de_regra(h.real() * HORA_MS)});
    filtros(c, duracoes, JS::texto(a.e.horas), [a](const std::string& horas) {
        // The choice goes into the state of the window, because render builds this tab anew and
        // would otherwise forget it.
        a.e.horas = JS::num(Valor(horas));
        a.janelas.render(JANELA);
    });
    botao(
        c, "Abrir leilão",
        [a, &minimo] {
            // The lowest bid is read when the button is pressed, so what was typed after rendering
            // counts.
            a.pedir("leiloar", dic({{"minimo", numero(minimo)}, {"horas", a.e.horas}}),
                    dizendo("Fazenda no leilão."));
        },
        Tom::Segundo)
        .encaixar(Encaixe::Inicio, Encaixe::Inicio);
}

void aba_leilao(Coluna& corpo, const Aqui& a) {
    // A farm that belongs to a guild can't be put up here. The list of farms for sale below is for
    // everyone.
    if (a.minha && a.h["guildId"].nulo()) a.h["leilao"].nulo() ? abrir_leilao(corpo, a) : aberto(corpo, a);
    espaco(corpo, 4);
    h4(corpo, "Fazendas à venda");
    a.jogo().fazendas->listar_leiloes(a.janelas, corpo, JANELA);
}

// --- the window ---

void topo(Coluna& corpo, const Aqui& a) {
    auto& linha = corpo.criar<Linha>(14);
    // The picture is the farm's own scarecrow, or the sign if it has none. Only the first frame,
    // cut from the corner of the image, is shown.
    const Valor e = cercas::planta(a.h)["espantalho"],
                como = e.eh_dic() ? a.farm["espantalhos"][e["tipo"].vista()] : a.farm["pecas"]["placa"];
    const Vec2 quadro(JS::ou(como["fw"], 42.0), JS::ou(como["fh"], 50.0));
    linha
        .criar<Figura>(textura(como["image"].vista()).regiao(Ret({}, quadro)),
                       quadro * (em_toque() ? 1.5 : 1.25))
        .encaixar(Encaixe::Inicio, Encaixe::Centro);
    auto& c = linha.criar<Coluna>(2, Alinhar::Centro);
    c.crescer();
    auto& nome = c.criar<Fluxo>(10, 2);
    rot(nome, a.nome(), 19, TITULO, 900);
    // pode is also true for the owner and friends, but the choice below deals with them first; its
    // third case is thus reached only through the guild.
    const bool da_guilda = a.jogo().fazendas->pode(a.h);
    selo(nome,
         a.minha  ? "Você é o dono"
         : a.pode ? "Você está autorizado"
         : da_guilda ? "Da sua guilda: plante e colha"
                     : "Você não tem autorização",
         a.pode || da_guilda ? "#3f6a24" : PERIGO);
    const std::string area = FazendasCliente::nome_da_area(a.h);
    const Valor& guilda = estado().character["guild"];
    // The farm's guild can be named only if it is the hero's own, whose name is in his record. For
    // another one the text just says that there is a guild.
    const std::string dela = "g" + JS::texto(a.h["guildId"]);
    texto_rico(
        c,
        marcado("%sDono: [b]%s[/b]%s%s", area.empty() ? "" : area + " · ", JS::ou(a.h["ownerNick"], "?"),
                a.h["guildId"].nulo()          ? ""
                : guilda["id"].vista() == dela ? " · guilda " + guilda["name"].texto()
                                               : " · de uma guilda",
                a.h["viaLeilao"].logico() ? " · comprada no leilão" : ""),
        13, APAGADO);
    const std::vector<uint8_t> solo = RegrasCercado::mascara(a.h);
    const int animais = a.animais();
    const double cabe = JS::ou(a.farm["agua"]["cap"], 20.0);
    auto& n = cifras(c.criar<Margem>(Quatro(0, 6, 0, 0)));
    cifra(n, JS::texto(std::ranges::count(solo, uint8_t{RegrasCercado::TERRA_ARADA})), "canteiros já arados");
    cifra(n, std::to_string(plantados(a.h)), "plantados");
    cifra(n, std::to_string(plantados(a.h, true)), "prontos para colher", BOM);
    if (animais) cifra(n, std::to_string(animais), "animais");
    // A hero whose record doesn't mention water is shown with a full can.
    cifra(n, frase("%s/%s", estado().character["agua"].real(cabe), cabe), "regador", CIANO);
}

// On loan: it has to be known before it is gone.
void emprestado(Coluna& corpo, const Aqui& a) {
    if (!a.minha || !a.emprestada()) return;
    // The time left is kept from going below zero, so an overdue tax reads as no time left.
    rot(corpo,
        frase("Terreno de treino, emprestado: depois das missões da fazenda ele volta quando a taxa vencer (%s), ou "
              "antes, se faltar lugar para quem começa. Escritura, animais, sementes e materiais voltam para você.",
              duracao::curta(std::max(0.0, a.h["taxaVence"].real() - JS::agora()))),
        13, OURO, 700)
        .quebrar();
}

void pe(const Aqui& a) {
    // The foot stays empty for visitors and for guild members who have no right to pay.
    if (!a.jogo().fazendas->paga(a.h)) return;
    auto& p = *a.janelas.aberta(JANELA)->pe;
    carteira(p).crescer();
    const Valor taxa = a.farm["taxa"];
    // After the due date there are some days of grace, 7 if the table gives none. Two days
    // overdue, the text says that 5 are left before the farm is lost.
    const double agora = JS::agora(), vence = a.h["taxaVence"].real(),
                 prazo = vence + JS::ou(taxa["prazoDias"], 7.0) * DIA_MS;
    const std::string preco = Moeda::fmt(JS::ou(taxa["valor"][a.h["kind"].vista()], 1000.0));
    const bool vencida = FazendasCliente::vencida(a.h);
    auto& t = texto_rico(p,
                         vencida ? marcado("Taxa vencida (%s): %s para pagar ou a fazenda é perdida.", preco,
                                           duracao::curta(prazo - agora))
                                 : marcado("Taxa semanal: [b]%s[/b] · próxima cobrança em %s.", preco,
                                           duracao::curta(vence - agora)),
                         12, vencida ? Cor("#ff8a7a") : APAGADO);
    t.por_minimo({em_toque() ? 210.0 : 370.0, 0}), t.encaixar(Encaixe::Fim, Encaixe::Centro);
    if (vencida)
        botao(
            p, "Pagar", [a] { a.pedir("taxa", dic(), dizendo("Taxa paga.")); }, Tom::Principal)
            .por_minimo({110, 0});
}

}  // namespace

void win_fazenda(JanelasHud& janelas, Coluna& corpo) {
    auto& e = janelas.estado<NaFazenda>();
    const FazendasCliente& todas = *janelas.hud.jogo.fazendas;
    // The farm is looked up by id at each render, since it may be sold, changed or removed while
    // the window is open.
    const Valor h = todas.fazenda(e.fazenda);
    if (h.nulo()) return void(vazio(corpo, "Essa fazenda não existe mais."));
    const Aqui a{.janelas = janelas,
                 .e = e,
                 .h = h,
                 .tipo = FazendasCliente::tipo(h),
                 .farm = dados().obter("farm"),
                 .minha = todas.minha(h),
                 .pode = todas.pode_mudar(h)};
    janelas.aberta(JANELA)->por_largura(740);
    topo(corpo, a);
    emprestado(corpo, a);
    abas(corpo,
         {{"terreno", "Terreno"},
          {"gente", frase("Quem pode mexer (%d)", h["auth"].tamanho())},
          {"leilao", a.minha ? "Leilão" : "À venda"}},
         e.aba, [&janelas, &e](const std::string& id) { e.aba = id, janelas.render(JANELA); });
    // Any tab other than the first two shows the auction.
    e.aba == "terreno" ? aba_terreno(corpo, a)
    : e.aba == "gente" ? aba_gente(corpo, a)
                       : aba_leilao(corpo, a);
    pe(a);
}

void FazendasCliente::janela(const std::string& fazenda) {
    Hud* hud = jogo_.hud();
    if (!hud) return;
    // Replacing the whole state also puts the tab and the auction length back to their defaults.
    // It has to happen before the window opens, because win_fazenda reads from it which farm to
    // show.
    hud->janelas->estado<NaFazenda>() = {.fazenda = fazenda};
    hud->janelas->abrir(JANELA);
}
