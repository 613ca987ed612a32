/*
 * Builds the contents of the window "map": either the world chart with a search row, zoom buttons
 * and a legend, or the regions as a list. The chosen tab and the search live in states kept by the
 * windows object, so a rebuild of the window finds them again. A choice in the search row is first
 * written to that state and then announced to the chart through a callback, which the builder
 * connects last. Whoever wants a certain place shown sets tab and focus before the window is
 * opened.
 */
#include "cliente/jogo/mapa/mapa_mundo.h"

#include <algorithm>
#include <utility>

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/mapa/carta.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

constexpr double MENOR_MAPA = 160;
constexpr double ACHADO = 300;  // a narrower place gives what was found a row of its own

struct AbaDoMapa {
    std::string id = "mundo";
};

// The map takes what the rest of its window leaves, and says below it where one is and what was found.
class Moldura : public Controle {
  public:
    Moldura(JanelasHud& janelas, Fluxo& pe) : carta(criar<Carta>(janelas)) {
        carta.cobrir();
        onde_ = &rot(pe, "", 13, APAGADO);
        onde_->quebrar();
        dizer_onde();
        achado_ = &rot(pe, "", 13, OURO);
        achado_->quebrar(), achado_->crescer();
        achado_->por_minimo({ACHADO, 0});
        por_minimo({0, MENOR_MAPA});
    }
    Carta& carta;

    void ao_quadro(double) override {
        dizer_onde();
        achado_->por_texto(carta.resumo());
        achado_->mostrar(!carta.resumo().empty());
        // Only one of the two labels takes the free width: the place while nothing is found,
        // otherwise the result.
        onde_->crescer(carta.resumo().empty() ? 1 : 0);
        const auto* lista = acima<Rolagem>();
        const auto* corpo = acima<Margem>();
        if (!lista || !corpo) return;
        // The body's minimum height already counts the present minimum of this frame, so the
        // difference is added to it and may be negative. With a minimum of 300, a view of 600 and
        // a body of 540, 60 are left and the map asks for 360; the next frame finds nothing left
        // and it rests there.
        const double sobra = lista->tamanho().y - corpo->altura_minima(lista->tamanho().x);
        const double altura = std::max(MENOR_MAPA, std::floor(minimo_pedido().y + sobra));
        // Set only when it differs. The rounding down keeps a leftover fraction of a point from
        // changing the layout in every frame.
        if (altura != minimo_pedido().y) por_minimo({0, altura});
    }

  private:
    // In one line, where the window is as wide.
    void dizer_onde() {
        onde_->por_texto(carta.onde_estou());
        onde_->por_minimo({onde_->letra().largura(onde_->texto()), 0});
    }
    Rotulo *onde_, *achado_;
};

// The buttons are children of the chart they steer, so the references in their callbacks last as
// long as they do. The two zoom factors are reciprocal: together they multiply to 1.
void botoes(Carta& carta, bool toque) {
    auto& coluna = carta.criar<Coluna>(4);
    coluna.prender({1, 0}, {-10, 10});
    const auto botao_de = [&](const char* sinal, const char* dica, std::function<void()> f) {
        auto& b = botao(coluna, sinal, std::move(f));
        estilo_btn(b, 18, 2, 6).por_minimo(toque ? Vec2(48, 46) : Vec2(42, 38));
        b.por_dica(dica);
    };
    botao_de("+", "Aproximar", [&carta] { carta.zoom(1.4); });
    botao_de("−", "Afastar", [&carta] { carta.zoom(1 / 1.4); });
    botao_de("◎", "Centralizar em mim", [&carta] { carta.em_mim(); });
}

void legenda(Fluxo& pe) {
    const auto uma = [&](Cor cor, const char* texto) {
        auto& l = pe.criar<Linha>(6);
        auto& ponto =
            l.criar<Painel>(Fundo{.caixa = {.fundo = cor, .borda = BORDA, .largura = 2, .raio = 6}});
        ponto.por_minimo({12, 12});
        ponto.encaixar(Encaixe::Inicio, Encaixe::Centro);
        rot(l, texto, 12, TEXTO);
    };
    uma("#e8442b", "você"), uma(marcas::GRUPO, "grupo"), uma(marcas::cor_do_totem(), "totem");
    uma("#b36bff", "masmorra");
}

// --- what is looked for ---

std::vector<std::string> textos(const std::vector<OpcaoDeBusca>& opcoes) {
    std::vector<std::string> t;
    for (const OpcaoDeBusca& o : opcoes) t.push_back(o.texto);
    return t;
}
// Gives 0 for an id that is not in the list, so a caller cannot tell "first" from "missing". Busca
// relies on this, as its entry 0 is the blank choice.
int qual(const std::vector<OpcaoDeBusca>& opcoes, std::string_view id) {
    const auto i = std::ranges::find(opcoes, id, &OpcaoDeBusca::id);
    return i == opcoes.end() ? 0 : static_cast<int>(i - opcoes.begin());
}

// Two dropdowns over the remembered search: the kind, and what of that kind. Every index they
// report is looked up in the list that filled them, so opcoes_ and itens_ must change together, as
// they do in mostrar.
class Busca : public Linha {
  public:
    Busca(JanelasHud& janelas, double altura) : Linha(12), janelas_(janelas) {
        tipos_ = &criar<Escolha>(textos(tipos_de_busca()), 0, [this](int i) { por_tipo(i); });
        itens_ = &criar<Escolha>(std::vector<std::string>{}, 0, [this](int i) { por_item(i); });
        for (Escolha* e : {tipos_, itens_}) e->por_minimo({180, altura});
        mostrar();
    }
    // Called without a test after each choice, so it has to be set before the first one arrives.
    std::function<void()> ao_mudar;

  private:
    BuscaNoMapa& busca() const { return janelas_.estado<BuscaNoMapa>(); }

    void mostrar() {
        BuscaNoMapa& b = busca();
        opcoes_ = opcoes_da_busca(b.tipo);
        // The blank entry goes in front before the texts are taken, which keeps dropdown and
        // opcoes_ in step: with "1-5" and "6-10" as options, index 1 is "1-5" and 0 means no
        // choice.
        opcoes_.insert(opcoes_.begin(), {"", b.tipo == "monstros" ? "Escolha o nível…" : "Escolha…"});
        const int item = qual(opcoes_, b.item);
        // Written back because a remembered item that the kind no longer offers has fallen to
        // entry 0.
        b.item = opcoes_[static_cast<size_t>(item)].id;
        tipos_->escolher(qual(tipos_de_busca(), b.tipo));
        itens_->por_opcoes(textos(opcoes_), item);
        itens_->mostrar(!b.tipo.empty());
    }
    void por_tipo(int i) {
        // Item and monster belong to the former kind and are dropped with it. The list of items is
        // rebuilt before the chart hears of the change.
        busca() = {.tipo = tipos_de_busca()[static_cast<size_t>(i)].id, .item = "", .monstro = ""};
        mostrar();
        ao_mudar();
    }
    void por_item(int i) {
        BuscaNoMapa& b = busca();
        // The former item is kept for comparison: choosing the same levels again leaves the single
        // monster selected, other levels clear it.
        const std::string antes = std::exchange(b.item, opcoes_[static_cast<size_t>(i)].id);
        if (b.item != antes) b.monstro.clear();
        ao_mudar();
        if (b.tipo == "monstros" && !b.item.empty()) janelas_.abrir("mapaMonstros");
    }

    JanelasHud& janelas_;
    Escolha *tipos_, *itens_;
    std::vector<OpcaoDeBusca> opcoes_;
};

// --- the regions as a list ---

void regioes(JanelasHud& janelas, Coluna& corpo) {
    const Jogo& jogo = janelas.hud.jogo;
    std::string aqui;
    if (jogo.mundo && jogo.jogador) {
        const Vec2 p = jogo.no_mundo();
        aqui = jogo.mundo->mapa.regiao_em(p.x, p.y);
    }
    const Valor zonas = dados().obter("game")["zones"];
    auto& grade = grade_auto(corpo, 230, 20);
    for (const char* continente : {"Zavivu", "Rerez", "Vyrthen", "Ilhas"}) {
        auto& coluna = grade.criar<Coluna>(6);
        h4(coluna, continente);
        for (const Valor& r : dados().obter("regions")["regions"].elementos()) {
            // A region whose continent is none of the four names appears in no column. Within a
            // column the order of the table is kept.
            if (r["continent"].vista() != continente) continue;
            const auto [de, ate] = Lugares::faixa(r);
            auto& linha = coluna.criar<Linha>(8);
            auto& zona = linha.criar<Painel>(
                Fundo{.caixa = {.fundo = Cor::de(zonas[r["zone"].vista()].vista(), "#888888")}});
            zona.por_minimo({10, 10});
            zona.encaixar(Encaixe::Inicio, Encaixe::Centro);
            const bool e_aqui = r["id"].vista() == aqui;
            auto& nome = rot(linha, r["name"].texto(), 13, e_aqui ? OURO : TEXTO, e_aqui ? 800 : 600);
            nome.quebrar(), nome.crescer();
            rot(linha, frase("%s–%s", de, ate), 13, APAGADO);
        }
    }
    nota(corpo, "O mundo é contínuo: anda-se e navega-se de um continente ao outro.");
}

}  // namespace

void mapa_em(JanelasHud& janelas, Vec2 tile, double zoom) {
    // Both states are written before the window opens, since its building reads them; the tab is
    // forced because the list has no chart to focus.
    janelas.estado<AbaDoMapa>().id = "mundo";
    janelas.estado<VistaDaCarta>().foco = {.tile = tile, .zoom = zoom};
    janelas.abrir("map");
}

void win_mapa(JanelasHud& janelas, Coluna& corpo) {
    std::string& aba = janelas.estado<AbaDoMapa>().id;
    const bool toque = janelas.hud.toque;
    auto& topo = corpo.criar<Fluxo>(12, 6);
    // The callback outlives this call. It uses only `aba` and `janelas`, which refer to objects
    // outside it; a local such as `toque` must not be used there.
    abas(topo, {{"mundo", "Mundo"}, {"lista", "Regiões (teste)"}}, aba, [&](const std::string& id) {
        aba = id;
        janelas.render("map");
    }).crescer();
    if (aba == "lista") return regioes(janelas, corpo);

    auto& busca = topo.criar<Busca>(janelas, toque ? 44 : 34);
    // Both the open window and its foot are dereferenced unchecked, so the window must already be
    // registered as open when its contents are built.
    auto& pe = *janelas.aberta("map")->pe;
    Carta& carta = corpo.criar<Moldura>(janelas, pe).carta;
    botoes(carta, toque);
    legenda(pe);
    busca.ao_mudar = [&carta] { carta.procurar(); };
}
