// The stage's own controls, in the look that they have when nobody gives them another. All of them work.
#include "ferramentas/galeria/galeria.h"
#include "motor/palco/controles/tema.h"

namespace {

// A copy of the theme's letter, so the smaller size and the paler colour stay out of the theme.
Letra pequena() {
    Letra l = tema().letra;
    l.tamanho = 11, l.cor = tema().apagado;
    return l;
}

Fundo ficha(Cor cor = "#2f2d42") {
    return {.caixa = {.fundo = cor, .borda = tema().linha, .largura = 1, .raio = 4}, .margem = {8, 4}};
}

// The live buttons that act share one count, so a press shows at once whether it arrived.
void botoes(Controle& corpo) {
    const Tema& t = tema();
    auto& conta = corpo.criar<Rotulo>("Apertados: 0", pequena());
    // Each button gets its own copy of this function. The number is shared between the copies: two
    // presses on "Comum" and one on "Ouro" make 3, where a plain int would count apart in each.
    // The label is held by reference and lives in the same body as the buttons.
    const auto contar = [&conta, n = std::make_shared<int>(0)] {
        conta.por_texto("Apertados: " + std::to_string(++*n));
    };
    auto& fila = corpo.criar<Fluxo>(8);
    fila.criar<Botao>("Comum", contar);
    fila.criar<Botao>("Ouro", t.botao_ouro, contar);
    fila.criar<Botao>("Azul", t.botao_azul, contar);
    // It gets the counter as well, so the count would tell if a press came through.
    fila.criar<Botao>("Desligado", contar).por_ativo(false);
    auto& com_icone = fila.criar<Botao>("Mapa", contar);
    com_icone.por_icone(textura("assets/ui/menu/ICO_MENU_MAPA_v02.png"), {18, 18});
    com_icone.por_dica("Uma dica: aparece quando o ponteiro descansa aqui.");
    fila.criar<Botao>("Ao descer", contar).ao_descer(true);
    auto& fica = fila.criar<Botao>("Fica apertado");
    // Without an action, what it shows is its own state, which begins lit.
    fica.por_alternavel(true), fica.acender(true);
    corpo.criar<Marca>("Mostrar o nome dos outros", true);
    corpo.criar<Marca>("Guardar a senha", false);
}

void campos(Controle& corpo) {
    corpo.criar<Campo>("Nome do personagem").por_maximo(16);
    // Letters outside ASCII, to see that the font and the field deal with them.
    corpo.criar<Campo>().por_texto("Ação e coração");
    auto& senha = corpo.criar<Campo>("Senha");
    // It begins filled, since an empty field would show the hint and not how the text is hidden.
    senha.por_segredo(true), senha.por_texto("brumas");
    // One line break is written out; the second line is long enough to wrap by itself.
    corpo.criar<CampoLongo>("Conte o que aconteceu")
        .por_texto("Primeira linha\ne uma segunda, que é longa e continua embaixo");
}

void valores(Controle& corpo) {
    // Bar, text and slider all begin at 0.4. The first two are set by hand here, so a new start
    // must be changed in all three places.
    auto& barra = corpo.criar<Progresso>(0.4);
    barra.por_minimo({0, 18});
    barra.por_texto("40%");
    // The bar follows the slider through this function, which holds it by reference; both belong
    // to the same body. Rounding makes 0.65 read 65% even when the product with 100 is not exact.
    auto& puxador = corpo.criar<Deslizador>(0, 1, 0.05, 0.4, [&barra](double v) {
        barra.por_fracao(v);
        barra.por_texto(std::to_string(std::lround(v * 100)) + "%");
    });
    puxador.por_minimo({0, 20});
    corpo.criar<Escolha>(std::vector<std::string>{"Perto", "Médio", "Longe"}, 1);
}

void arranjos(Controle& corpo) {
    // Returns the box, so that the caller can still let it grow or tie it to a place.
    const auto caixa = [](Controle& em, const char* texto) -> Painel& {
        auto& p = em.criar<Painel>(ficha());
        p.criar<Rotulo>(texto, pequena()).alinhar(Alinhar::Centro);
        return p;
    };
    auto& linha = corpo.criar<Linha>(4);
    // The first keeps its own width and the others share what is left, one part to two: of 90
    // spare, 30 and 60.
    caixa(linha, "fixo"), caixa(linha, "uma parte").crescer(1), caixa(linha, "duas partes").crescer(2);
    // Four columns, so the eight words fill two rows.
    auto& grade = corpo.criar<Grade>(4, 4);
    for (const char* t : {"grade", "de", "quatro", "colunas", "iguais", "às", "mais", "largas"})
        caixa(grade, t).crescer();
    auto& fluxo = corpo.criar<Fluxo>(4);
    for (const char* t :
         {"fluxo", "que segue", "na próxima", "linha", "quando", "a de cima", "está", "cheia"})
        caixa(fluxo, t);
    // Free places, tied to edges and corners.
    auto& livre =
        corpo.criar<Painel>(Fundo{.caixa = {.borda = tema().linha, .largura = 1}}).criar<Controle>();
    // The boxes inside are tied to points and not laid out in a row or column, so the height is
    // given here.
    livre.por_minimo({0, 64});
    caixa(livre, "canto").prender({0, 0}, {4, 4});
    caixa(livre, "meio").prender({0.5, 0.5});
    // The first pair is a point of the parent, from 0 to 1 each way, and the second a shift from
    // it: here 4 inward from the far corner.
    caixa(livre, "outro canto").prender({1, 1}, {-4, -4});
}

void listas(Controle& corpo) {
    auto& linha = corpo.criar<Linha>(12);
    auto& deitada = corpo.criar<Rolagem>(Rolagem::Sentido::Horizontal);
    auto& em_pe = linha.criar<Rolagem>();
    // Fourteen names in a height of 96 would have less than 7 each, so this list has to scroll.
    em_pe.por_minimo({0, 96}), em_pe.crescer();
    auto& nomes = em_pe.criar<Coluna>(2);
    auto& fichas = deitada.criar<Linha>(4);
    for (int i = 1; i <= 14; ++i) {
        nomes.criar<Rotulo>(std::to_string(i) + ". Aventureira");
        fichas.criar<Painel>(ficha()).criar<Rotulo>("ficha " + std::to_string(i), pequena());
    }
}

void figuras(Controle& corpo) {
    auto& fila = corpo.criar<Fluxo>(8);
    // The same picture goes through three ways of fitting, so that they can be compared in equal
    // squares.
    const Textura foto = textura("assets/ui/entrada/entrada_palco.jpg").suave();
    const auto por = [&](const char* nome, const Textura& t, Ajuste ajuste) {
        auto& coluna = fila.criar<Coluna>(2);
        coluna.criar<Painel>(Fundo{.caixa = {.fundo = tema().poco}}).criar<Figura>(t, Vec2(64, 64), ajuste);
        coluna.criar<Rotulo>(nome, pequena()).alinhar(Alinhar::Centro);
    };
    por("inteira", foto, Ajuste::Inteira);
    por("cobrir", foto, Ajuste::Cobrir);
    por("esticar", foto, Ajuste::Esticar);
    por("própria", textura("assets/ui/UI_ICONE_ESPADA_v01.png"), Ajuste::Propria);
    // The drawing is made for the screen's real pixels: a height of 32 at a scale of 1.5 is
    // rendered at 48. The three then stand in squares of the same size.
    for (const int altura : {16, 32, 64})
        por(("SVG " + std::to_string(altura)).c_str(),
            textura_svg("assets/ui/entrada/ic_espada.svg",
                        static_cast<int>(std::lround(altura * palco().escala()))),
            Ajuste::Inteira);
}

// A place that a thing can be carried to; one of them takes nothing but gold.
const std::string ESPADA = "assets/ui/UI_ICONE_ESPADA_v01.png", OURO = "assets/ui/UI_ICONE_OURO_v01.png";

// What a place holds is the path of its picture, and an empty path means an empty place. Moving is
// done by the receiver: it clears the place that had the thing and then takes it, so the giver
// needs no word of its own.
class Lugar : public Painel {
  public:
    Lugar() : Painel(ficha(tema().poco)) {
        por_minimo({52, 52});
        // An empty place offers an empty Valor. The second function makes a new picture to go
        // along with the pointer.
        arrastavel([this] { return coisa_.empty() ? Valor() : Valor(coisa_); },
                   [this] { return std::make_unique<Figura>(textura(coisa_), Vec2(36, 36)); });
        // A full place refuses, and so a thing cannot be dropped where it already lies. so_ouro is
        // read when something arrives, so it can be set after the place is built.
        recebe([this](const Valor& v) { return coisa_.empty() && (!so_ouro || v.vista() == OURO); },
               [this](const Valor& v) {
                   // The old place is emptied before this one is filled: this one is among the
                   // siblings too, and in the other order it would clear itself. Things are
                   // matched by path, so two equal ones would both vanish. The cast asks that the
                   // parent hold nothing but Lugar.
                   for (const auto& irmao : pai()->filhos())
                       if (auto& l = static_cast<Lugar&>(*irmao); l.coisa_ == v.vista()) l.por("");
                   por(v.texto());
               });
    }
    // The old picture is freed before the new one is made; an empty string leaves the place bare.
    void por(std::string coisa) {
        coisa_ = std::move(coisa);
        liberar_filhos();
        if (!coisa_.empty()) criar<Figura>(textura(coisa_), Vec2(36, 36));
    }
    bool so_ouro = false;

  private:
    std::string coisa_;
};

void arrastar(Controle& corpo) {
    corpo.criar<Rotulo>("Leve as coisas de um lugar a outro.", pequena());
    auto& linha = corpo.criar<Linha>(6);
    linha.criar<Lugar>().por(ESPADA);
    linha.criar<Lugar>().por(OURO);
    linha.criar<Lugar>();
    auto& cofre = linha.criar<Lugar>();
    // The sword is refused here and the gold accepted, as long as the place is empty.
    cofre.so_ouro = true;
    cofre.por_dica("Só aceita ouro");
}

}  // namespace

// The builders are handed over as functions, and a body is filled when one is called with it.
std::vector<Cartao> cartoes_de_controles() {
    return {{"Botões", 1, botoes},
            {"Campos", 1, campos},
            {"Valores", 1, valores},
            {"Arranjos", 1, arranjos},
            {"Listas", 1, listas},
            {"Figuras", 1, figuras},
            {"Arrastar e soltar", 1, arrastar}};
}
