/*
 * Builds the choice of a side in three layouts: for a wide window, a standing phone and a phone on
 * its side. Each layout walks the sides, gets a banner for each from `bandeira`, fills it through
 * `nomes` and `palavras` and fixes its plate. `bandeira` also adds it to `bandeiras_`, whose being
 * empty tells the first banner from the second while the page is built. Afterwards `montar` marks
 * the first open one, and pointing at another moves the mark. A press stores the side in `entrada`
 * and goes on to the heroes.
 */
#include "cliente/entrada/pagina_lados.h"

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr Vec2 DESENHO(1536, 1024);
constexpr Vec2 PANO(512, 880);             // the banner's picture
constexpr Ret ESCRITO(52, 294, 408, 446);  // where words have room on it
constexpr Ret PLACA(106, 758, 300, 66);
constexpr double ESCALA_DO_PANO = 0.88;
constexpr double ESTREITA = 760;  // a small phone that lies
constexpr const char* TITULO_DA_PAGINA = "ESCOLHA O SEU LADO";
constexpr const char* EXPLICACAO =
    "Orvanth está dividida. Escolha a sua facção e depois o personagem que vai jogar.";
constexpr const char* SOBRE_O_LADO = "O lado de cada personagem não muda depois de criado";
constexpr const char *ESCOLHER = "ESCOLHER", *ESTE = "ESCOLHER ESTE LADO", *EM_BREVE = "EM BREVE";

// A closed side counts as open when the program runs with ORV_LADOS_TESTE set to 1.
bool fechado(const Valor& lado) { return lado["fechada"].logico() && ambiente("ORV_LADOS_TESTE") != "1"; }

}  // namespace

// A people's banner, pressed as a whole.
class PaginaLados::Bandeira : public Botao {
  public:
    Bandeira(std::string_view id, bool fechada, EstiloDeBotao::Ref estilo)
        : Botao("", std::move(estilo)), id(id), fechada(fechada) {
        if (fechada) tinta = Cor(0.55, 0.55, 0.6);
    }
    const std::string id;
    const bool fechada;
    // Called without a check when the pointer enters an open banner, so it must be set; `bandeira`
    // does that right after making one.
    std::function<void()> ao_apontar;
    void ao_entrar_ponteiro() override {
        Botao::ao_entrar_ponteiro();
        if (!fechada) ao_apontar();
    }

    // The plate on which it says what a press does.
    Painel& pregar_placa(No& em) {
        placa_ = &em.criar<Painel>(Fundo{});
        // The plate lies on the banner and must let the press through to it.
        placa_->toques_passam = true;
        letras_ = &Estilo::rot(*placa_, fechada ? EM_BREVE : ESCOLHER, 19, TEXTO, Estilo::cin(900, 1),
                               Alinhar::Centro);
        marcar(false);
        return *placa_;
    }
    // Needs the plate: `letras_` and `placa_` are null until `pregar_placa` was called, so each
    // layout does that before `montar` marks a banner. A closed banner keeps its EM BREVE.
    void marcar(bool sim) {
        if (!fechada) letras_->por_texto(sim ? ESTE : ESCOLHER);
        const EstiloDeBotao& como = sim ? *tema().botao_ouro : *tema().botao;
        letras_->por_cor(como.letra.cor);
        placa_->por_fundo(como.normal);
    }

  private:
    Painel* placa_ = nullptr;
    Rotulo* letras_ = nullptr;
};

void PaginaLados::montar() {
    // On a rebuild these pointers are to banners that were let go, and they must be out before a
    // layout asks whether the list is empty.
    bandeiras_.clear();
    escurecer(0.6);
    em_pe() ? montar_em_pe() : deitada() ? montar_deitado() : montar_largo();
    // If all sides are closed the loop runs out and nothing is marked.
    for (const Bandeira* b : bandeiras_)
        if (!b->fechada) return marcar(*b);
}

void PaginaLados::marcar(const Bandeira& qual) {
    for (Bandeira* b : bandeiras_) b->marcar(b == &qual);
}

PaginaLados::Bandeira& PaginaLados::bandeira(No& em, std::string_view id, const Valor& lado) {
    // The cloth is there in a phone's hand; on the banner it is painted.
    EstiloDeBotao e;
    if (em_pe() || deitada()) {
        // Asked before this banner joins the list below: the first gets blue cloth, the next one
        // red.
        const bool primeira = bandeiras_.empty();
        e.normal = {.caixa = {.fundo = primeira ? "#18305e" : "#641a38",
                              .borda = primeira ? "#8ba7cd" : "#d99a2b",
                              .largura = 3},
                    .degrau = 2,
                    .aro = BORDA,
                    .margem = {16, 12}};
    }
    auto& b = em.criar<Bandeira>(id, fechado(lado), EstiloDeBotao::novo(std::move(e)));
    b.ao_apontar = [this, &b] { marcar(b); };
    b.por_ativo(!b.fechada);
    Estilo::clicar(b, [this, &b] {
        // Set first, since the page of the heroes takes its emblem and the name of the side from
        // `entrada.lado`.
        entrada.lado = b.id;
        iniciar(entrada.personagens());
    });
    bandeiras_.push_back(&b);
    return b;
}

void PaginaLados::montar_largo() {
    auto& e = estagio(DESENHO);
    const auto centro = [&](const char* texto, double y, double tam, Cor cor, Fonte::Ref fonte) {
        Estilo::rot(e, texto, tam, cor, std::move(fonte), Alinhar::Centro, false, true)
            .por_lugar({0, y, DESENHO.x, 0});
    };
    centro(TITULO_DA_PAGINA, 10, 52, TITULO, Estilo::cin(900, 3));
    centro(EXPLICACAO, 82, 21, TEXTO, Estilo::nun(700));
    Estilo::etapas(e, 0).por_lugar({(DESENHO.x - 470) / 2, 124, 470, 36});

    constexpr double Y = 176, FOLGA = 96;
    const Vec2 tamanho = PANO * ESCALA_DO_PANO;
    const Textura medalhao = Estilo::tex("entrada_medalhao.png");
    Estilo::imagem(e, medalhao, Ret::ao_redor({DESENHO.x / 2, Y + 330}, medalhao.tamanho()));
    for (const auto& [id, lado] : TelaEntrada::lados().itens()) {
        // Worked out before `bandeira` makes the list longer. The cloth is 512 * 0.88 = 450.56
        // wide, so the first stands at 96 and the second at 1536 - 96 - 450.56 = 989.44.
        const double x = bandeiras_.empty() ? FOLGA : DESENHO.x - FOLGA - tamanho.x;
        auto& b = bandeira(e, id, lado);
        b.escala = {ESCALA_DO_PANO, ESCALA_DO_PANO};
        // The size is given unscaled; `escala` then turns the height of 880 into 774.4, which ends
        // at y = 950.4, above the footer at 972.
        b.por_lugar(Ret({x, Y}, PANO));
        auto& pano = b.criar<Controle>();
        Estilo::imagem(pano, Estilo::tex("entrada_bandeira_" + b.id + ".png"), Ret({}, PANO));
        auto& texto = pano.criar<Coluna>(10);
        texto.por_lugar(ESCRITO);
        nomes(texto, lado, 1);
        palavras(texto, id, lado, 1);
        b.pregar_placa(pano).por_lugar(PLACA);
    }

    // Larger than elsewhere: this drawing is shown smaller.
    constexpr double K = 1.4;
    auto& pe = e.criar<Controle>();
    pe.escala = {K, K};
    // The width is divided by K because `escala` multiplies it again: 1097 * 1.4 covers all 1536.
    pe.por_lugar({0, DESENHO.y - 52, DESENHO.x / K, 30});
    rodape(pe, false, SOBRE_O_LADO);
}

void PaginaLados::montar_em_pe() {
    auto& e = estagio_em_pe();
    auto& rolagem = e.criar<Rolagem>();
    rolagem.cobrir({14, 16});
    auto& c = rolagem.criar<Coluna>(10, Alinhar::Centro);
    Estilo::rot(c, TITULO_DA_PAGINA, 27, TITULO, Estilo::cin(900, 1), Alinhar::Centro, false, true);
    Estilo::rot(c, EXPLICACAO, 13, TEXTO, Estilo::nun(700), Alinhar::Centro, true, true);
    for (const auto& [id, lado] : TelaEntrada::lados().itens()) {
        auto& b = bandeira(c, id, lado);
        auto& coluna = b.criar<Coluna>(6);
        coluna.criar<Figura>(Estilo::tex("entrada_emblema_" + b.id + ".png"), Vec2(72, 72))
            .encaixar(Encaixe::Centro, Encaixe::Inicio);
        nomes(coluna, lado, 0.64);
        palavras(coluna, id, lado, 0.64);
        b.pregar_placa(coluna);
    }
    rodape(c, false, SOBRE_O_LADO);
}

// The banners side by side, the emblem beside the name: so all words fit into the little height.
void PaginaLados::montar_deitado() {
    // Under 760 points the emblem is 42 wide, from there on about 52.
    const double k = palco().tamanho().x < ESTREITA ? 0.5 : 0.62;
    auto& tudo = estagio_deitado();
    Estilo::rot(tudo, TITULO_DA_PAGINA, 22, TITULO, Estilo::cin(900, 1), Alinhar::Centro, false, true);
    Estilo::rot(tudo, EXPLICACAO, 13, TEXTO, Estilo::nun(700), Alinhar::Centro, true, true);
    auto& rolagem = tudo.criar<Rolagem>();
    // Takes the height that the titles and the footer leave, so the banners scroll while the way
    // out of the account stays in view.
    rolagem.crescer(0, 1);
    auto& fila = rolagem.criar<Linha>(14);
    for (const auto& [id, lado] : TelaEntrada::lados().itens()) {
        auto& b = bandeira(fila, id, lado);
        b.crescer();
        auto& coluna = b.criar<Coluna>(4);
        auto& cima = coluna.criar<Linha>(12);
        cima.criar<Figura>(Estilo::tex("entrada_emblema_" + b.id + ".png"), Vec2(84, 84) * k);
        auto& quem = cima.criar<Coluna>(0, Alinhar::Centro);
        quem.crescer();
        nomes(quem, lado, k);
        palavras(coluna, id, lado, k);
        b.pregar_placa(coluna);
    }
    rodape(tudo, false, SOBRE_O_LADO);
}

// `k`: how large the letters are, of those on the banner.
void PaginaLados::nomes(Coluna& em, const Valor& lado, double k) {
    Estilo::rot(em, utf8::maiusculas(JS::ou(lado["titulo"], lado["nome"]).texto()), 37 * k, TITULO,
                Estilo::cin(900, 1), Alinhar::Centro, true, true);
    Estilo::rot(em, utf8::maiusculas("Lado " + lado["time"].texto()), 21 * k, CIANO, Estilo::nun(800),
                Alinhar::Centro, true, true);
}

void PaginaLados::palavras(Coluna& em, std::string_view id, const Valor& lado, double k) {
    const auto centro = [&](std::string t, double tam, Cor cor, Fonte::Ref fonte) {
        Estilo::rot(em, std::move(t), tam * k, cor, std::move(fonte), Alinhar::Centro, true, true);
    };
    Estilo::divisa(em);
    centro(utf8::maiusculas(frase("“%s”", lado["lema"])), 22, TEXTO, Estilo::cin(700, 0, true));
    centro(lado["texto"].texto(), 24, TEXTO, Estilo::nun(600));
    // Pushes what follows to the bottom where the column has height to spare, as in the fixed
    // ESCRITO.
    em.criar<Espaco>().crescer(0, 1);
    // A closed side ends here, with this note instead of its places and the count of heroes.
    if (fechado(lado)) return centro("Em breve (fechado durante os testes)", 22, OURO, Estilo::nun(800));

    int quantos = 0;
    // Each comparison adds 0 or 1; `personagens_` holds the heroes of both sides, so they are told
    // apart by `faccao`.
    for (const Valor& p : personagens_.elementos()) quantos += p["faccao"].vista() == id;
    const std::string capital = Lugares::regiao(lado["capital"].vista())["name"].texto();
    const auto linha = [&](const char* que, const std::string& qual) {
        auto& l = em.criar<Linha>(10);
        Estilo::rot(l, que, 20 * k, APAGADO, Estilo::nun(700)).crescer();
        Estilo::rot(l, qual, 20 * k, TEXTO, Estilo::nun(800));
    };
    linha("Você nasce em:", Lugares::regiao(lado["nascer"].vista())["name"].texto());
    // Where the region of the capital yields no name, the name of the side is shown.
    linha("Capital:", capital.empty() ? lado["nome"].texto() : capital);
    linha("Seus personagens deste lado:", std::to_string(quantos));
}
