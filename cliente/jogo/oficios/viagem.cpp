// A totem, or somebody in a capital, sends one across the world. The map shows where that is, the list says how
// dangerous, the button how dear.
#include <algorithm>
#include <vector>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/rumo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "comum/texto.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

// AbaNpc is a function type, so this declares the tab whose body closes the file.
AbaNpc aba_viagem;

namespace {

// Held by the window from one render to the next. para is the id of the chosen region, empty for
// none; busca is the text as he typed it. Both are emptied once he has travelled.
struct NoTotem {
    std::string para, busca;
    std::string seta;  // where the quest's arrow led when he looked last
};

struct Saida {
    Valor regiao;  // its record
    Vec2 chegada;  // pixels
    double preco = 0;
    std::string id() const { return regiao["id"].texto(); }
    std::string nome() const { return regiao["name"].texto(); }
    Cor cor() const { return Cor::de(dados().obter("game")["zones"][regiao["zone"].vista()].vista()); }
};

// Where he stands, and where he could go.
struct Partida {
    // A reference, while the places are held by value: handlers copy the whole Partida and search
    // their own destinos long after the render that made it.
    JanelasHud& janelas;
    bool regioes;      // else from capital to capital
    Vec2 aqui;         // pixels
    // Empty when he stands at no place of departure; then no row is marked as his and local_salvo
    // offers no button.
    std::string onde;  // his region
    std::vector<Saida> destinos;

    // Prices are reckoned from where he stands at this moment, so a Partida is made anew for each
    // render. A food bonus teleLivre above zero makes every journey free.
    Partida(JanelasHud& j, const Balcao& b)
        : janelas(j), regioes(JS::v(b.ficha["regioes"])), aqui(j.hud.jogo.no_mundo()) {
        const bool livre = RegrasCombate::bonus_comida(estado().character, "teleLivre") > 0;
        const auto por = [&](std::string_view id, Vec2 la) {
            const Valor regiao = Lugares::regiao(id);
            // An id without a region record is left out, since name, level and colour are all read
            // from that record.
            if (!regiao.eh_dic()) return;
            const double preco = livre ? 0 : RegrasBalcao::preco_viagem(aqui, la);
            destinos.push_back({regiao, la, preco});
        };
        if (regioes) {
            // His own totem is not skipped below: it stays in the list, where its row says that he
            // is here.
            onde = RegrasBalcao::totem_em(aqui);
            const Valor totens = RegrasBalcao::totens();
            for (const auto& [id, tile] : totens.itens()) por(id, RegrasBalcao::no_totem(id));
        } else {
            if (RegrasBalcao::capital(b.regiao)) onde = b.regiao;
            for (const char* id : RegrasBalcao::CAPITAIS)
                if (RegrasBalcao::capital(id)) por(id, RegrasBalcao::na_capital(id));
        }
        // Stable, so regions of the same lowest level keep the order in which they were added:
        // levels 10, 1, 10 become 1, then the first 10, then the second.
        std::ranges::stable_sort(destinos, {}, [](const Saida& d) { return d.regiao["levelMin"].real(); });
    }
    // The pointer leads into destinos and is good only as long as this Partida; null when the id
    // is no destination.
    const Saida* achar(std::string_view id) const {
        const auto d = std::ranges::find(destinos, id, [](const Saida& d) { return d.regiao["id"].vista(); });
        return d == destinos.end() ? nullptr : &*d;
    }
};

void escolher(JanelasHud& janelas, const std::string& id) {
    janelas.estado<NoTotem>().para = id;
    janelas.render("shop");
}

// The two ways differ in the request: a totem names the region alone, a capital is paid for as the
// service "teleporte". d may be gone when the answer comes, so the handler carries a copy of the
// name.
void viajar(const Partida& p, const Saida& d) {
    const Valor pedido = dic({{"regiao", d.id()}});
    if (!p.regioes) pedido.por("servico", "teleporte");
    gastar_no_balcao(p.janelas, p.regioes ? "npc:teleRegiao" : "npc:pagar", pedido,
                     [&janelas = p.janelas, nome = d.nome()](const Valor& r) {
                         Jogo& jogo = janelas.hud.jogo;
                         janelas.fechar("shop");
                         janelas.estado<NoTotem>() = {};
                         // Both the price told and the place of arrival come from the answer, not
                         // from the list he chose from. A journey that cost nothing is told
                         // without brackets.
                         const double pago = r["pago"].real();
                         jogo.dizer(frase("Viajando para %s%s...", nome,
                                          pago > 0 ? frase(" (%s)", Moeda::fmt(pago)) : ""));
                         jogo.levar_heroi(ponto_de(r));
                         Efeitos::chegar(jogo, *jogo.jogador);
                     });
}

// The totem to which his scroll leads.
void local_salvo(const Partida& p, Coluna& em) {
    const std::string salvo = estado().character["tpSalvo"].texto(), nome = Lugares::nome_da_regiao(salvo);
    auto& linha = em.criar<Linha>(10);
    auto& local = texto_rico(
        linha,
        marcado(
            "📍 Local salvo: [b]%s[/b]",
            nome.empty() ? sem_teclas("nenhum ({T|o botão de teleporte} leva ao totem mais perto)") : nome),
        13);
    local.crescer(), local.encaixar(Encaixe::Preenche, Encaixe::Centro);
    // Away from a totem there is nothing to save, so the row ends with the text.
    if (p.onde.empty()) return;
    if (p.onde == salvo) {
        rot(linha, "este é o seu local salvo", 12, CIANO).encaixar(Encaixe::Preenche, Encaixe::Centro);
        return;
    }
    auto& b = botao(linha, "Salvar este local", [&janelas = p.janelas, aqui = p.onde] {
        pedir_no_balcao(janelas, "npc:tpSalvar", dic({{"regiao", aqui}}), [&janelas, aqui](const Valor&) {
            // The character is changed only in the answer, so a refused request leaves the old
            // place standing.
            estado().character.por("tpSalvo", aqui);
            janelas.hud.jogo.dizer(
                frase("Local salvo: %s. Agora {a tecla T|o botão de teleporte} leva você para cá.",
                      Lugares::nome_da_regiao(aqui)));
        });
    });
    estilo_btn(b, 12, 2, 8);
}

void linha_da_saida(const Partida& p, No& em, const Saida& d, bool escolhido) {
    const bool estou = d.id() == p.onde;
    auto& f = ficha(em, escolhido, [&janelas = p.janelas, id = d.id(), estou] {
        // Pressing the row of his own region does nothing; aba_viagem would not take it as a
        // destination either.
        if (!estou) escolher(janelas, id);
    });
    auto& zona = f.figura.criar<Painel>(Fundo{.caixa = {.fundo = d.cor()}, .degrau = 1});
    // Touches pass through the coloured strip, so a press on it still reaches the row beneath.
    zona.por_minimo({8, 30}), zona.toques_passam = true;
    rot(f.texto, d.nome(), 14, estou ? APAGADO : TEXTO, 800).quebrar();
    const auto [de, ate] = Lugares::faixa(d.regiao);
    // A region counts as a city when the world's net has something under towns for its id.
    const bool cidade = !dados().obter("world")["net"]["towns"][d.id()].vazio();
    rot(f.texto,
        frase("nível %s–%s%s%s", de, ate, cidade ? " • cidade" : "",
              d.regiao["zone"].vista() == "verde" ? " • zona verde" : ""),
        12, APAGADO, 600)
        .quebrar();
    if (estou)
        rot(f.valor, "você está aqui", 12, CIANO, 700);
    else
        dinheiro(f.valor, d.preco, 14);
}

// Groups by continent in the order in which the region table first names them, and keeps the order
// by level within each. Accents are taken off both the search and the name; an empty search is
// found in every name.
void listar(const Partida& p, No& em) {
    const auto& e = p.janelas.estado<NoTotem>();
    const std::string busca = texto::sem_acentos(texto::aparado(e.busca));
    std::vector<std::string> continentes;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& r : regioes.elementos())
        if (const std::string c = r["continent"].texto();
            std::ranges::find(continentes, c) == continentes.end())
            continentes.push_back(c);
    for (const std::string& c : continentes) {
        bool aberto = false;
        for (const Saida& d : p.destinos) {
            if (d.regiao["continent"].vista() != c ||
                texto::sem_acentos(d.nome()).find(busca) == std::string::npos)
                continue;
            // The heading waits for the first region that matches, so a continent without a match
            // leaves none. Between capitals there are no headings.
            if (!std::exchange(aberto, true) && p.regioes) h4(em, c);
            linha_da_saida(p, em, d, d.id() == e.para);
        }
    }
    // Asks whether em has children, so the search handler has to empty the column before it calls
    // this again.
    if (em.filhos().empty()) vazio(em, "Nenhuma região com esse nome.");
}

}  // namespace

void aba_viagem(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    const Partida p(janelas, b);
    auto& e = janelas.estado<NoTotem>();
    const GuiaMissao* guia = janelas.hud.jogo.guia;
    const std::string la = guia ? guia->alem_mar() : "";
    // The arrow overrules his choice only when it has changed. If it leads to A, A is chosen; if
    // he then picks B, B stays through later renders; once the arrow moves to C, C is chosen.
    if (!la.empty() && la != e.seta)
        e.seta = e.para = la;  // an old choice would lead him astray
    else if (e.para.empty() || e.para == p.onde)
        e.para = la;
    // Null when nothing is chosen, when he is already there or when the place cannot be reached
    // from here. The map then marks nothing and the button asks him to choose.
    const Saida* para = e.para == p.onde ? nullptr : p.achar(e.para);

    auto& metades = corpo.criar<Fluxo>(20, 12);
    std::vector<Rumo::Lugar> lugares;
    // The map reckons in tiles, the departures in pixels, hence the division by TILE. His own
    // region is left out because the map gets his place by itself.
    for (const Saida& d : p.destinos)
        if (d.id() != p.onde) lugares.push_back({d.id(), d.nome(), d.chegada / TILE, d.cor()});
    auto& carta = metades.criar<Rumo>(janelas, p.aqui / TILE, lugares, para ? e.para : "");
    carta.por_minimo({430, janelas.hud.toque ? 330.0 : 346.0}), carta.crescer();
    carta.encaixar(Encaixe::Preenche, Encaixe::Inicio);  // whole in sight, however long the list beside it
    carta.escolheu.ligar([&janelas](const std::string& id) { escolher(janelas, id); });

    auto& lado = metades.criar<Coluna>(8);
    lado.por_minimo({440, 0}), lado.crescer(1.05);
    // Points at whatever holds the list: first the column itself, then the margin inside the
    // scroll area, at last a column of its own that can be emptied without touching the search
    // field.
    No* lista = &lado;
    if (p.regioes) {
        local_salvo(p, lado);
        auto& campo = campo_win(lado, "Procurar região…");
        campo.nome = "viagem:busca", campo.comecar_com(e.busca);
        // Under a finger the whole window scrolls.
        if (!janelas.hud.toque) {
            auto& rola = lado.criar<Rolagem>();
            rola.nome = "viagem:lista", rola.ate(268), rola.barras_por_cima(true);
            lista = &rola.criar<Margem>(Quatro(0, 0, 12, 0));
        }
        lista = &lista->criar<Coluna>(6);
        // Rebuilds only the list, not the window, so the field in which he is typing stays. p is a
        // copy, because the local one ends with this function; e belongs to the window.
        campo.mudou.ligar([p, &e, lista](const std::string& texto) {
            e.busca = texto;
            lista->liberar_filhos();
            listar(p, *lista);
        });
    } else {
        nota(lado, "Viagem rápida entre as capitais: quanto mais longe de onde você está, mais caro.");
    }
    listar(p, *lista);

    if (para) rot(*janelas.aberta("shop")->pe, para->nome(), 14, TEXTO, 800);
    // para points into the local p, so the handler takes the id and looks it up in its own copy.
    // Without a destination the reason given is that he must choose one.
    fazer_no_pe(janelas, para ? frase("Viajar (%s)", Moeda::fmt(para->preco)) : "Viajar",
                para ? "" : "Escolha para onde ir", [p, id = e.para] {
                    if (const Saida* d = p.achar(id)) viajar(p, *d);
                });
}
