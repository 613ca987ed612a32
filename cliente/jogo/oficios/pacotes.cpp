// Trade between towns: what a machine packs, how far one carries it, and what is paid for that at the other end.
#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/mapa_mundo.h"
#include "cliente/jogo/mapa/rumo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

// Draws both ends of the package trade. At the machine, aba_pacotes() settles a package, checks
// its materials, ranks the towns that pay for it and sends the order; finished boxes wait in the
// hero's queue until he takes them out. At the guild, aba_entregar() gathers the packages he
// carries, shows the chosen one with its pay and hands it in. The marked destination joins the
// two: it is kept in the configuration, set or cleared from the routes, and wiped by a delivery.
// NaMaquina and NaGuilda hold the choices between draws.
AbaNpc aba_pacotes;
AbaNpc aba_entregar;

namespace {

constexpr const char* PEIXE = "ITM_PEIXE_F02_v01";  // stands for any
// The first two stand in when the data gives no production time or map zoom. The last is how long,
// in seconds, a delivered package stays on show.
constexpr double PRODUCAO_S = 5, ZOOM = 5, LEMBRA_S = 12;

struct NaMaquina {
    std::string pacote;
};
struct NaGuilda {
    size_t qual = 0;    // of what he carries
    Valor entregue;     // the last one: still on show for a while
    double quando = 0;  // it was
};

Vec2 vila(std::string_view regiao) { return ponto_de(dados().obter("world")["net"]["towns"][regiao]); }
Cor cor_da_zona(std::string_view zona) { return Cor::de(dados().obter("game")["zones"][zona].vista()); }
// A zone that is not in the table comes back under its own id, so a new one still shows something.
std::string nome_da_zona(std::string_view zona) {
    constexpr std::pair<std::string_view, const char*> ZONAS[] = {
        {"verde", "Paz"}, {"amarela", "Neutra"}, {"vermelha", "PvP"}};
    for (const auto& [id, nome] : ZONAS)
        if (id == zona) return nome;
    return std::string(zona);
}

// One town that would take the package, with the trip there and the pay. lugar() gives the same
// town in the form the map wants, coloured by the zone of the trip.
struct Rota {
    std::string id, nome;
    RegrasPacotes::Viagem viagem;
    double paga = 0;
    Rumo::Lugar lugar() const { return {id, nome, vila(id), cor_da_zona(viagem.zona)}; }
};
std::vector<Rota> rotas_de(const Valor& pacote, const std::string& de) {
    std::vector<Rota> r;
    for (const std::string& id : RegrasPacotes::cidades_entrega())
        if (const auto paga = RegrasPacotes::valor(pacote, de, id))
            r.push_back({id, Lugares::nome_da_regiao(id), *RegrasPacotes::viagem(de, id), *paga});
    // Best pay first. Towns that pay the same keep the order of cidades_entrega(): 120, 300, 120
    // becomes 300 and then the two 120 as they were.
    std::ranges::stable_sort(r, std::greater(), &Rota::paga);
    return r;
}

// The picture for a package is the ingredient it needs most of. The test is strict, so of amounts
// 3, 5 and 5 the first 5 wins. When that row names no item, the fish stands for it.
Textura produto(const Valor& pacote) {
    Valor maior;
    for (const Valor& l : pacote["receita"].elementos())
        if (l["qtd"].real() > maior["qtd"].real()) maior = l;
    return tex_item(maior["item"].eh_texto() ? maior["item"].vista() : PEIXE);
}
// The difficulty is part of the file name: 3 gives ITM_CAIXA_PACOTE_D3_v01.png.
Textura caixa(const Valor& dificuldade) {
    return textura(frase("assets/items/ITM_CAIXA_PACOTE_D%s_v01.png", dificuldade));
}
void com_produto(Controle& em, const Valor& pacote, double lado) {
    em.criar<Figura>(produto(pacote), Vec2(lado, lado)).prender({1, 1}, {-2, -2});
}

// A box, and in its corner what is in it.
class Caixote : public Controle {
  public:
    explicit Caixote(const Valor& pacote) : figura_(caixa(pacote["difficulty"])) {
        // The control is larger than the 48 of the picture, so the product in its corner sticks
        // out over the edge of the box.
        por_minimo({56, 56});
        com_produto(*this, pacote, 24);
    }
    void desenhar(Pintor& p) override { p.imagem(figura_, Ret(0, 0, 48, 48)); }

  private:
    Textura figura_;
};

// --- the machine ---

// What he has packed here, and what of it is ready.
void na_maquina(JanelasHud& janelas, Coluna& em, const std::string& vila_dela) {
    std::vector<Valor> fila;
    // The queue holds packages from every town; this machine shows those whose origin is its own.
    for (const Valor& f : estado().character["pkgQueue"].elementos())
        if (RegrasPacotes::pacote(f["pkg"].vista())["origin"].vista() == vila_dela) fila.push_back(f);
    if (fila.empty()) return;
    h4(em, "NA MÁQUINA");
    for (const Valor& f : fila) {
        const Valor pacote = RegrasPacotes::pacote(f["pkg"].vista());
        // ready is a moment on the same clock as JS::agora(), not a length of time.
        const bool pronto = f["ready"].real() <= JS::agora();
        auto& linha = cartao_v3(em, pronto).criar<Linha>(10);
        linha.criar<Caixote>(pacote);
        auto& nome = rot(linha, pacote["name"].texto(), 14, TEXTO, 800);
        nome.quebrar(), nome.crescer(), nome.encaixar(Encaixe::Preenche, Encaixe::Centro);
        if (!pronto) {
            // When the count runs out the shop is told that it has changed, so that the button to
            // take the package out can replace the countdown.
            contagem(linha, f["ready"].real(), duracao::por_extenso, [&janelas] {
                janelas.mudou("shop");
            }).encaixar(Encaixe::Preenche, Encaixe::Centro);
            continue;
        }
        // The handler copies id and name, since the queue entry belongs to this draw.
        botao(linha, "Retirar", [&janelas, pkg = f["pkg"], nome = pacote["name"]] {
            gastar_no_balcao(
                janelas, "npc:pacoteRetirar", dic({{"pkg", pkg}}), [&janelas, nome](const Valor&) {
                    janelas.hud.jogo.dizer(
                        frase("Pacote %s pronto: entregue em qualquer Guilda de Transportes de outra cidade. "
                              "Teleporte bloqueado enquanto carregar.",
                              nome));
                });
        }).encaixar(Encaixe::Preenche, Encaixe::Centro);
    }
}

void escolher_pacote(JanelasHud& janelas, Coluna& em, const std::vector<Valor>& pacotes, NaMaquina& e) {
    // The difficulty is the index: 3 is Média. The places 0 and 1 are blank to keep the numbers
    // aligned.
    constexpr const char* DIFICULDADES[] = {"", "", "Fácil", "Média", "Difícil", "Muito difícil"};
    const double segundos = JS::ou(dados().obter("packages")["regras"]["producaoSeg"], PRODUCAO_S);
    for (const Valor& p : pacotes) {
        auto& f = ficha(em, p["id"].vista() == e.pacote, [&janelas, &e, id = p["id"].texto()] {
            e.pacote = id;
            janelas.render("shop");
        });
        f.figura.criar<Caixote>(p);
        rot(f.texto, p["name"].texto(), 14, TEXTO, 800).quebrar();
        // As a size_t a negative number turns into a huge one, so the single test against the size
        // below covers both ends.
        const auto d = static_cast<size_t>(p["difficulty"].inteiro());
        rot(f.texto,
            frase("D%s · %s · pronto em %s s", p["difficulty"],
                  d < std::size(DIFICULDADES) ? DIFICULDADES[d] : "", segundos),
            12, APAGADO, 600)
            .quebrar();
    }
}

// Tells what is missing for it.
std::string produtos(JanelasHud& janelas, Coluna& em, const Valor& pacote) {
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "PRODUTOS").crescer();
    const double taxa = pacote["costGold"].real();
    const bool paga = taxa <= RegrasItens::bronze(estado().character);
    rot(titulo, frase("Taxa: %s", Moeda::fmt(taxa)), 13, paga ? OURO : RUIM, 800);

    const Valor linhas = RegrasPacotes::confere(pacote, estado().character["inventory"])["linhas"];
    std::vector<Precisa> l;
    std::string falta;
    for (const Valor& x : linhas.elementos()) {
        const bool peixe = x["grupo"].vista() == "peixe";
        // Such a row takes any resource of the region, so there is no single item to show or
        // count. It gets a note and does not enter falta.
        if (!peixe && !x["item"].eh_texto()) {
            nota(em, frase("Insumos: %s (qualquer recurso da região).", x["qtd"]));
            continue;
        }
        l.push_back({peixe ? PEIXE : x["item"].texto(), x["qtd"].real(), x["tem"].real(),
                     peixe ? "Peixe (qualquer)" : ""});
        // Only the first row that falls short is named, with the difference: 10 wanted and 7 held
        // gives 3.
        if (falta.empty() && l.back().tem < l.back().quer)
            falta =
                falta_tanto(l.back().quer - l.back().tem, peixe ? "peixe" : RegrasItens::nome(l.back().id));
    }
    materiais(em, janelas, l);
    return !falta.empty() ? falta : paga ? "" : frase("Taxa: %s", Moeda::fmt(taxa));
}

// Which way the arrow leads. The same once more: none.
void marcar_rota(JanelasHud& janelas, const std::string& para) {
    // para may be the town already marked, and then an empty value goes into the configuration and
    // the arrow has no goal.
    const bool fora = config().s["pacoteDestino"].vista() == para;
    config().mudar("pacoteDestino", fora ? Valor() : Valor(para));
    janelas.hud.jogo.dizer(fora ? "Rota do pacote desmarcada."
                                : frase("Rota marcada: %s. Siga a seta até a Guilda de Transportes.",
                                        Lugares::nome_da_regiao(para)));
    janelas.render("shop");
}

void listar_rotas(JanelasHud& janelas, Coluna& em, const std::vector<Rota>& rotas,
                  const std::string& marcada) {
    h4(em, "ROTAS — ONDE ENTREGAR");
    No* lista = &em;
    // With a mouse the list gets a scroll area of its own, at most 318 high. Under fingers it lies
    // straight in the column, which avoids one scrolling surface inside another.
    if (!janelas.hud.toque) {
        auto& rola = em.criar<Rolagem>();
        rola.nome = "pacotes:rotas", rola.ate(318), rola.barras_por_cima(true);
        // The bar is drawn over the content, so 12 are left free on the right for it.
        lista = &rola.criar<Margem>(Quatro(0, 0, 12, 0)).criar<Coluna>(6);
    }
    for (const Rota& r : rotas) {
        auto& f = ficha(*lista, r.id == marcada, [&janelas, id = r.id] { marcar_rota(janelas, id); });
        rot(f.texto, r.nome, 14, TEXTO, 800).quebrar();
        texto_rico(f.texto,
                   marcado("%s %s · %s · %s m", colorido(cor_da_zona(r.viagem.zona), "■"),
                           nome_da_zona(r.viagem.zona), r.viagem.rota, fmt(r.viagem.tiles)),
                   12, APAGADO);
        dinheiro(f.valor, r.paga, 15);
    }
}

// The package goes into the request by its id, with the town of the machine. The time told comes
// from the answer rather than from the list.
void embalar(JanelasHud& janelas, const Valor& pacote, const std::string& regiao) {
    gastar_no_balcao(
        janelas, "npc:pacoteProduzir", dic({{"pkg", pacote["id"]}, {"regiao", regiao}}),
        [&janelas, pacote](const Valor& r) {
            janelas.hud.jogo.evento("pacote", r["evento"]);
            janelas.hud.jogo.dizer(frase("Embalando %s… pronto em %s s.", pacote["name"], r["segundos"]));
        });
}

// --- at the other end ---

struct Levado {
    const char* onde;  // the field that names its place
    size_t lugar;
    Valor meta;
    bool na_carga() const { return std::string_view(onde) == "carga"; }
};
// On his cart first.
std::vector<Levado> levados() {
    const Valor& ch = estado().character;
    std::vector<Levado> r;
    const auto juntar = [&](const char* onde, const Valor& lugares) {
        // Runs from the last place to the first: three places are visited as 2, 1, 0. The test
        // comes before the decrement, so an empty list is skipped without the unsigned index
        // wrapping round.
        for (size_t i = lugares.tamanho(); i-- > 0;)
            if (RegrasItens::eh_pacote(lugares[i]["id"].vista())) r.push_back({onde, i, lugares[i]["meta"]});
    };
    // The cargo is looked at only while he has a vehicle out.
    if (JS::v(ch["vehicle"])) juntar("carga", ch["vehicleCargo"]);
    juntar("slot", ch["inventory"]);
    return r;
}

// Some quests are about a package that stays in its town.
bool fica_na_vila() {
    const Valor missoes = dados().obter("quests")["quests"], dele = estado().character["quests"];
    return std::ranges::any_of(missoes.elementos(), [&](const Valor& q) {
        const auto ids = dele.elementos();
        return JS::v(q["entregaMesmaCidade"]) && std::ranges::find(ids, q["id"]) != ids.end();
    });
}

// The cart comes first: during such a quest a package on it is refused even when it would be paid.
// Otherwise either a trip to here or the free delivery is enough, and an empty text leaves the
// button free.
std::string por_que_nao(const Levado& l, bool paga, bool de_graca, bool da_missao) {
    if (da_missao && l.na_carga()) return "retire do burro (caixa da barra) para entregar";
    return paga || de_graca ? "" : "feito nesta cidade: entregue em outra";
}

std::string como_foi(const Valor& r) {
    // No reward means a delivery for a quest, so neither money nor market is spoken of.
    if (!(r["recompensa"].real() > 0)) return "Entregue! (entrega da quest, sem pagamento).";
    // The share of the full price that was paid; no value counts as 1. At 0.75 the text speaks of
    // 25% less.
    const double procura = JS::ou(r["demanda"], 1.0);
    return frase("Entregue! Recebeu %s.%s", Moeda::fmt(r["recompensa"]),
                 procura >= 1
                     ? ""
                     : frase(" Mercado saturado aqui: −%d%% (muita entrega recente deste pacote nesta "
                             "cidade; volta com o tempo — outra cidade paga cheio).",
                             JS::round((1 - procura) * 100)));
}

void entregar(JanelasHud& janelas, const Levado& l, const std::string& regiao) {
    // The place is sent under the name of its field, carga or slot, so one request serves both.
    trabalhar(janelas, "npc:pacoteEntregar", dic({{l.onde, l.lugar}, {"regiao", regiao}}),
              [&janelas, meta = l.meta](const Valor& r) {
                  // The destination was reached, so the arrow is taken away.
                  config().mudar("pacoteDestino", Valor());
                  auto& e = janelas.estado<NaGuilda>();
                  // The description is kept because the package itself has left the hero;
                  // aba_entregar() goes on showing it for a while.
                  e.entregue = meta, e.quando = palco().tempo();
                  return Obra{como_foi(r)};
              });
}

// The box, where it came from, and what it brings.
void mostrar_pacote(JanelasHud& janelas, Coluna& em, const Valor& meta, const std::string& regiao,
                    bool levado) {
    const Valor pacote = RegrasPacotes::pacote(meta["pkg"].vista());
    // What is written on the package itself goes before the table, for origin, difficulty and name
    // alike.
    const std::string de = JS::texto(JS::ou(meta["origin"], pacote["origin"]));
    espaco(em, 8);
    auto& v = em.criar<Vitrine>(caixa(JS::ou(meta["dif"], pacote["difficulty"])), OURO, 168);
    com_produto(v, pacote, 48);
    ver_obra(v, janelas);
    espaco(em, 6);
    const auto meio = [](Rotulo& t) { t.alinhar(Alinhar::Centro), t.quebrar(); };
    meio(rot(em, JS::texto(JS::ou(meta["name"], JS::ou(pacote["name"], Valor("Pacote")))), 17, TEXTO, 800));
    const auto viagem = RegrasPacotes::viagem(de, regiao);
    meio(rot(em,
             frase("de %s%s", de.empty() ? "?" : Lugares::nome_da_regiao(de),
                   viagem ? frase(" · %s, %s m", viagem->rota, fmt(viagem->tiles)) : ""),
             13, APAGADO, 700));
    if (!levado) return void(dizer_obra(em, janelas));
    // No price here means either a quest delivery, which is said, or a package that this town will
    // not pay for, where the button gives the reason.
    if (const auto paga = RegrasPacotes::valor(pacote, de, regiao))
        dinheiro(em, *paga, 30).encaixar(Encaixe::Centro, Encaixe::Centro);
    else if (fica_na_vila())
        meio(rot(em, "entrega da quest (sem pagamento)", 13, CIANO, 700));
}

// A map drawn around the town of origin, with this town as its one destination, already marked.
void de_onde_veio(JanelasHud& janelas, Fluxo& em, const Valor& meta, const std::string& regiao) {
    const std::string de = meta["origin"].texto();
    const Rumo::Lugar aqui{regiao, Lugares::nome_da_regiao(regiao), vila(regiao),
                           cor_da_zona(Lugares::regiao(regiao)["zone"].vista())};
    auto& carta = em.criar<Rumo>(janelas, vila(de), std::vector{aqui}, regiao);
    carta.por_minimo({440, janelas.hud.toque ? 260.0 : 346.0}), carta.crescer();
}

}  // namespace

void aba_pacotes(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NaMaquina>();
    const std::vector<Valor> pacotes = RegrasPacotes::da_maquina(b.regiao);
    if (pacotes.empty()) return void(vazio(corpo, "Esta máquina não tem pacotes cadastrados."));
    const auto dela = [&](const Valor& p) { return p["id"].vista() == e.pacote; };
    // Also true when he comes from the machine of another town, whose package is not sold here.
    if (std::ranges::none_of(pacotes, dela)) {  // at first what he can pack
        const auto tem = std::ranges::find_if(pacotes, [](const Valor& p) {
            return JS::v(RegrasPacotes::confere(p, estado().character["inventory"])["ok"]);
        });
        e.pacote = (tem == pacotes.end() ? pacotes.front() : *tem)["id"].texto();
    }
    // There is surely a match now: the block above has put an id from this very list into
    // e.pacote.
    const Valor pacote = *std::ranges::find_if(pacotes, dela);

    auto& tudo = corpo.criar<Fluxo>(20, 14);
    auto& esquerda = tudo.criar<Coluna>(8);
    esquerda.por_minimo({286, 0});
    if (janelas.hud.toque) esquerda.crescer();
    // Under fingers the routes are far below: what is being packed stays in sight.
    na_maquina(janelas, janelas.hud.toque ? *janelas.aberta("shop")->topo : esquerda, b.regiao);
    h4(esquerda, "PACOTES");
    escolher_pacote(janelas, esquerda, pacotes, e);
    const std::string falta = produtos(janelas, esquerda, pacote);

    // The routes depend on the chosen package, so another choice gives other pay and perhaps
    // another order.
    const std::vector<Rota> rotas = rotas_de(pacote, b.regiao);
    const std::string marcada = config().s["pacoteDestino"].texto();
    std::vector<Rumo::Lugar> lugares;
    for (const Rota& r : rotas) lugares.push_back(r.lugar());
    auto& carta = tudo.criar<Rumo>(janelas, vila(b.regiao), lugares, marcada);
    carta.por_minimo({340, janelas.hud.toque ? 330.0 : 346.0}), carta.crescer();
    carta.encaixar(Encaixe::Preenche, Encaixe::Inicio);  // whole in sight, however long the list beside it
    // A click on the map and one on the list end in the same function, so both mark and unmark
    // alike.
    carta.escolheu.ligar([&janelas](const std::string& id) { marcar_rota(janelas, id); });
    auto& lado = tudo.criar<Coluna>(8);
    lado.por_minimo({290, 0});
    if (janelas.hud.toque) lado.crescer();
    listar_rotas(janelas, lado, rotas, marcada);

    auto& pe = *janelas.aberta("shop")->pe;
    // The marked town may not be among the routes of this package, for instance when it is this
    // very town. Then the foot shows neither destination nor map button.
    if (const auto r = std::ranges::find(rotas, marcada, &Rota::id); r != rotas.end()) {
        // While something is missing, the destination is left out and the foot keeps to the
        // reason.
        if (falta.empty())
            rot(pe, frase("Destino: %s", r->nome), 14, CIANO, 800)
                .encaixar(Encaixe::Preenche, Encaixe::Centro);
        // Without this setting the map button is shown.
        if (const Valor grade = dados().obter("game")["pacotesGrade"]; grade["abrirMapa"].logico(true))
            botao(pe, "Ver no mapa", [&janelas, onde = vila(r->id), zoom = JS::ou(grade["mapaZoom"], ZOOM)] {
                janelas.fechar("shop");
                mapa_em(janelas, onde, zoom);
            });
    }
    fazer_no_pe(janelas, "📦 PRODUZIR", falta,
                [&janelas, pacote, regiao = b.regiao] { embalar(janelas, pacote, regiao); });
}

void aba_entregar(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NaGuilda>();
    const std::vector<Levado> todos = levados();
    // Needs a delivery on record, and one less than 12 seconds old by the clock of the stage.
    const bool acabou_de = !e.entregue.nulo() && palco().tempo() - e.quando < LEMBRA_S;
    if (todos.empty() && !acabou_de)
        return void(
            vazio(corpo,
                  "Você não está carregando pacotes. Produza na Máquina de Pacotes de uma cidade e entregue "
                  "em qualquer Guilda de Transportes de outra cidade (quanto mais longe, mais paga)."));
    auto& tudo = corpo.criar<Fluxo>(28, 16);
    auto& lado = tudo.criar<Coluna>(6, Alinhar::Centro);
    lado.por_minimo({400, 0}), lado.crescer();
    // Reached with empty hands only right after a delivery: the last box is shown with its
    // outcome, and there is no button.
    if (todos.empty()) {
        mostrar_pacote(janelas, lado, e.entregue, b.regiao, false);
        return de_onde_veio(janelas, tudo, e.entregue, b.regiao);
    }
    // A delivery shortens the list. With the third of three chosen, qual is 2; two are left, and
    // it becomes 1. The subtraction cannot wrap, because the empty list has returned above.
    e.qual = std::min(e.qual, todos.size() - 1);
    const Levado& l = todos[e.qual];
    if (todos.size() > 1) {
        std::vector<Aba> nomes;
        for (size_t i = 0; i < todos.size(); ++i)
            nomes.push_back({std::to_string(i),
                             todos[i].meta["name"].texto() + (todos[i].na_carga() ? " · na carga" : "")});
        // The tabs are named by their index as text, which is turned back into a number here.
        filtros(lado, nomes, std::to_string(e.qual), [&janelas, &e](const std::string& i) {
            e.qual = std::stoul(i);
            janelas.render("shop");
        });
    }
    mostrar_pacote(janelas, lado, l.meta, b.regiao, true);
    // The outcome of the last delivery is told under the next package, as that one has taken its
    // place.
    if (acabou_de) dizer_obra(lado, janelas);
    de_onde_veio(janelas, tudo, l.meta, b.regiao);

    const std::string de = l.meta["origin"].texto();
    // Being paid needs a trip from the origin to here. The free delivery needs both the quest and
    // a package made in this town; one made here without such a quest is turned away.
    const bool da_missao = fica_na_vila(), paga = RegrasPacotes::viagem(de, b.regiao).has_value();
    fazer_no_pe(janelas, "Entregar", por_que_nao(l, paga, da_missao && de == b.regiao, da_missao),
                [&janelas, l, regiao = b.regiao] { entregar(janelas, l, regiao); });
}
