// A village corner in the world, seen by two views at once: tiles on the GPU, figures sorted by their feet,
// several layers, light that adds.
#include "ferramentas/galeria/cartoes/amostras.h"
#include "ferramentas/galeria/galeria.h"
#include "motor/arquivos/arquivos.h"
#include "motor/palco/mosaico.h"
#include "motor/palco/particulas.h"
#include "motor/palco/transicao.h"
#include "motor/palco/vista.h"
#include "motor/valores/json.h"

namespace {

// Builds one card that shows a small village through two cameras, and supplies game figures and
// portraits to other code. JSON tables are read through tabela and kept; figura_do_jogo cuts
// sprite sheets by them, and Vila places ground, props and heroes. Vila stands at LONGE and both
// views are centred there. When the card is drawn, its Quadrinho first sizes the views to the
// screen and then paints their textures, the small one as a round map on top.
constexpr int COLUNAS = 24, LINHAS = 14, MARGEM = 10;  // the shore lies in row 10, water below it
const Vec2 LONGE{20000, 20000};                        // the main camera does not see it there

Valor tabela(const std::string& nome) {
    static std::map<std::string, Valor> lidas;
    // The empty entry goes in before the file is read, so a missing or unreadable table is
    // remembered as an empty value and not tried again.
    auto [t, nova] = lidas.try_emplace(nome);
    if (nova)
        if (const auto texto = pacote().ler("dados/" + nome + ".json"))
            if (auto v = ler_json(*texto)) t->second = *v;
    return t->second;
}

class Vila : public Visual {
  public:
    void ao_entrar() override {
        camada = 0;
        posicao = LONGE;
        chao();
        auto& objetos = criar<Visual>();
        // Props and heroes share this one parent, so they are sorted against each other and a hero
        // can pass behind a tree or in front of it. Positions mark the feet.
        objetos.ordenar_filhos = true;
        const struct {
            const char* id;
            double x, y;
        } coisas[] = {{"CAS_CASA_ZAVIVU_01_v01", 250, 200}, {"CAS_FERRARIA_ZAVIVU_01_v01", 520, 190},
                      {"ARV_ALTA_CAMPO_01_v01", 60, 150},   {"ARV_ALTA_CAMPO_02_v01", 120, 290},
                      {"ARV_ALTA_CAMPO_03_v01", 690, 260},  {"ARV_ALTA_CAMPO_04_v01", 640, 130},
                      {"ARV_ALTA_CAMPO_05_v01", 20, 300},   {"OBJ_FOGUEIRA_01_v01", 390, 268},
                      {"ARV_ALTA_CAMPO_01_v01", 390, 120}};
        for (const auto& c : coisas) por(objetos, c.id, {c.x, c.y});
        heroi(objetos, "CHR_HEROI_ESPADA_v01", {300, 290}, "walk:right", 130, "Lia das Brumas");
        heroi(objetos, "CHR_HEROI_INI_MAGO_v01", {440, 250}, "idle:left", 0, "Tomé");
        heroi(objetos, "CHR_HEROI_INI_CURANDEIRO_v01", {350, 240}, "idle:down", 0, "");
    }

  private:
    void chao() {
        static Telhas telhas;
        // The tile set is shared by later villages and filled once; tile 1 tells whether that has
        // happened.
        if (!telhas.tem(1)) {
            const Textura& campo = textura("assets/mundo/folhas/campo.png");
            const Textura& agua = textura("assets/mundo/folhas/agua_campo.png");
            // The sheet has 14 tiles to a row: i = 17 is column 3, row 1, cut at (96, 32) and
            // stored as number 18. Numbers begin at 1 because 0 means an empty cell in the upper
            // layer.
            for (int i = 0; i < 126; ++i)
                telhas.por(1 + i, campo.regiao(Ret(i % 14 * 32, i / 14 * 32, 32, 32)));
            Material m("agua");
            m.por("base", Cor("#2f7bb0"))
                .por("brilho", nova_textura(reflexos()))
                .por("tem_brilho", 1)
                .por("ms", 300);
            m.por("deriva_brilho", Vec2(1, 0.5)).por("tam", 128);
            // Water takes the numbers 201 to 208, clear of the field's 1 to 126, and carries the
            // material with the drifting glints.
            for (int i = 0; i < 8; ++i) telhas.por(201 + i, agua.regiao(Ret(i * 32, 0, 32, 32)), m);
        }
        std::vector<int32_t> baixo, alto;
        for (int i = 0; i < COLUNAS * LINHAS; ++i) {
            // n scatters the tiles without a random source, so the ground looks the same each
            // time. Cell 6 gives n = 44, which divides by 4 and picks tile 1 + 44 % 28 = 17; on
            // land an n not divisible by 4 picks the plain tile 1.
            const int linha = i / COLUNAS, n = i * 7919 % 101;
            baixo.push_back(linha >= MARGEM ? 201 + n % 8 : n % 4 ? 1 : 1 + n % 28);
            // The shore row lays tile 75, 89 or 103 over the water: column 4 of sheet rows 5, 6
            // and 7, counted from 0.
            alto.push_back(linha == MARGEM ? 1 + (5 + n % 3) * 14 + 4 : 0);
        }
        for (const auto* camada : {&baixo, &alto}) {
            auto& m = criar<Mosaico>();
            m.ordem = camada == &baixo ? -100 : -99;
            m.por_telhas(telhas, *camada, COLUNAS);
        }
    }

    // Short light strokes that drift over the water.
    static Imagem reflexos() {
        Imagem r(128, 128);
        // Strokes are 10, 14 or 18 pixels long and two high, starting on even rows. Both
        // coordinates wrap at 128, so a stroke cut at one edge goes on at the opposite one and the
        // image repeats without a seam.
        for (int i = 0; i < 14; ++i)
            for (int x = 0; x < 10 + i % 3 * 4; ++x)
                for (int y = 0; y < 2; ++y)
                    r.em((i * 53 + x) % 128, (i * 37 / 2 * 2 + y) % 128) = {0xa4, 0xdc, 0xe6, 110};
        return r;
    }

    static void por(Visual& objetos, const std::string& id, Vec2 pe) {
        const Valor prop = tabela("assets_catalog")["props"][id];
        auto quadros = std::make_shared<Quadros>();
        Sequencia& s = (*quadros)["anda"];
        // Frames are ids of other props in the catalog, and their images become the sequence. A
        // prop without usable frames falls back on its own image below, as a sequence of one.
        for (const Valor& q : prop["anim"]["frames"].elementos())
            if (const Textura& t = textura(tabela("assets_catalog")["props"][q.vista()]["image"].vista()))
                s.quadros.push_back(t);
        if (s.quadros.empty()) s.quadros.push_back(textura(prop["image"].vista()));
        s.por_segundo = prop["anim"]["fps"].real(7);
        auto& o = objetos.criar<SpriteAnimado>(quadros);
        o.tocar("anda");
        o.posicao = pe;
        // The default anchor is the middle of the lower edge, which puts the foot of the picture
        // on pe.
        o.ancora = {prop["anchorX"].real(0.5), prop["anchorY"].real(1)};
        if (!prop["luz"].eh_dic()) return;
        // Glow and sparks are children of the prop, so they follow its place. The glow swells to
        // 1.08 and back every 1.2 seconds.
        auto& luz = o.criar<Quadro>();
        luz.aditivo = true;
        luz.posicao = {0, -16};
        transicao(luz)
            .ate(luz.escala, {1.08, 1.08}, 0.6, curva::seno)
            .ate(luz.escala, {1, 1}, 0.6, curva::seno)
            .repetir();
        auto& faiscas = o.criar<Particulas>();
        faiscas.posicao = {0, -20};
        faiscas.quantas = 10, faiscas.area = {7, 3}, faiscas.direcao = {0, -1}, faiscas.abertura = 20;
        faiscas.velocidade = {14, 34}, faiscas.tamanho = 2, faiscas.cor = "#ffcf6b",
        faiscas.cor_final = Cor("#e2692b00");
        faiscas.aditivo = true;
        faiscas.adiantar();
    }

    class Quadro : public Visual {
        void desenhar(Pintor& p) override { p.disco({}, 110, Cor(1, 0.55, 0.2, 0.35), Cor(1, 0.4, 0.1, 0)); }
    };

    static void heroi(Visual& objetos, const std::string& id, Vec2 pe, const char* animacao, double passeio,
                      const std::string& nome) {
        auto& h = objetos.criar<SpriteAnimado>(figura_do_jogo(id));
        if (!h.tocar(animacao)) return;
        const Valor caixa = tabela("characters")["characters"][id]["bbox"];
        h.ancora = {};
        // The offset brings the middle of the body box to x = 0 and its lower edge to y = 2. A box
        // of 8, 4, 24, 30 gives (-16, -28).
        h.desvio = {-(caixa[0].real() + caixa[2].real()) / 2, 2 - caixa[3].real()};
        h.posicao = pe;
        h.escala = {2, 2};
        if (!nome.empty()) {
            auto& r = h.criar<Rotulo>(
                nome, Letra{.tamanho = 12, .cor = "#bfe3ff", .contorno = "#05070c", .contorno_largura = 3});
            r.ordem = 55;
            r.escala = {0.5, 0.5};  // the hero's own scale does not make his name larger
            // At half scale a label of width w covers w / 2, so w / 4 to the left centres it. The
            // height is the top of the body box less 10.
            r.posicao = {-r.minimo().x / 4, 2 - caixa[3].real() + caixa[1].real() - 10};
        }
        if (passeio <= 0) return;
        SpriteAnimado* s = &h;
        // He walks 60 units a second, so 130 take about 2.2 seconds each way. The first leg goes
        // right, which is why a walking hero must be given a right-facing animation.
        transicao(h)
            .ate(h.posicao, pe + Vec2(passeio, 0), passeio / 60)
            .chamar([s] { s->tocar("walk:left"); })
            .ate(h.posicao, pe, passeio / 60)
            .chamar([s] { s->tocar("walk:right"); })
            .repetir();
    }
};

}  // namespace

std::shared_ptr<const Quadros> figura_do_jogo(const std::string& id) {
    static std::map<std::string, std::shared_ptr<const Quadros>> feitas;
    // Figures are built once per id and shared as const, so callers must not expect a copy of
    // their own.
    auto& pronta = feitas[id];
    if (pronta) return pronta;
    auto quadros = std::make_shared<Quadros>();
    const Valor c = tabela("characters")["characters"][id];
    const int lado = static_cast<int>(c["frame"].inteiro(32));
    for (const auto& [nome, a] : c["anims"].itens()) {
        const Textura& folha = textura(a["image"].vista());
        const int n = static_cast<int>(a["frames"].inteiro(1));
        int linha = 0;
        // The order of these names must match the rows of the sheet. With 4 frames to a direction,
        // "right" is row 2 and begins at frame 8.
        for (const char* lados : {"down", "left", "right", "up"}) {
            // A missing repeat counts as -1, which sets the loop flag; any other value leaves it
            // off.
            Sequencia s{cortar_folha(folha, lado, lado, n, linha++ * n), a["fps"].real(8),
                        a["repeat"].inteiro(-1) == -1};
            if (!s.quadros.empty()) quadros->emplace(std::string(nome) + ":" + lados, std::move(s));
        }
    }
    return pronta = quadros;
}

Textura retrato(const std::string& id) {
    const auto q = figura_do_jogo(id);
    const auto s = q->find("idle:down");
    if (s == q->end()) return {};
    const Valor b = tabela("characters")["characters"][id]["bbox"];
    // Taking the first frame holds because figura_do_jogo stores no empty sequence. The box gives
    // two corners, so 8, 4, 24, 30 becomes 16 by 26 at (8, 4).
    return s->second.quadros[0].regiao(
        Ret(b[0].real(), b[1].real(), b[2].real() - b[0].real(), b[3].real() - b[1].real()));
}

std::vector<Cartao> cartoes_do_mundo() {
    return {{"O mundo, visto por duas câmeras", 2, [](Controle& corpo) {
                 corpo.criar<Vila>();
                 auto& vista = corpo.criar<Vista>(Vec2(1, 1));
                 auto& mini = corpo.criar<Vista>(Vec2(1, 1));
                 // 384 is half of the map's 24 * 32 = 768 units, so both views look at its middle
                 // column.
                 vista.centro = mini.centro = LONGE + Vec2(384, 220);
                 vista.sempre = mini.sempre = true;
                 const Material circulo("circulo");
                 corpo.criar<Quadrinho>(Vec2(UMA, 344), [&vista, &mini, circulo](Pintor& p, Vec2 t) {
                     constexpr Vec2 LADO{112, 112};
                     // Size and zoom both grow with the painter's scale, so the textures match the
                     // screen's pixels while showing the same piece of world. At 0.26 the 112-wide
                     // map covers about 430 units. This is set at each drawing, as the scale may
                     // change.
                     vista.zoom = p.escala(), mini.zoom = 0.26 * p.escala();
                     vista.por_tamanho((t * p.escala()).arredondado());
                     mini.por_tamanho((LADO * p.escala()).arredondado());
                     p.imagem(vista.textura(), Ret({}, t));
                     const Vec2 meio(t.x - 70, 70);
                     p.disco(meio, 62, "#0d0b14");
                     p.anel(meio, 59, "#a86c1d", 3);
                     // The material holds while g lives, so it shapes only the map's picture; disc
                     // and ring are already painted beneath.
                     const auto g = p.com(circulo);
                     p.imagem(mini.textura(), Ret::ao_redor(meio, LADO));
                 });
             }}};
}
