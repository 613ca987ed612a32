// "Profissões": how far the hero has come in each trade. A press on one tells what it is about.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/coleta/regras_coleta.h"

using namespace kit;

namespace {

// The trade whose description is open, kept with the windows so that it outlives a redraw. Both
// columns share it, so opening one closes the other.
struct Escolhida {
    std::string id;
};

// The icon begins at 6 and ends at 30; text from 38 on leaves 8 pixels between.
constexpr double ICONE = 24, DO_TEXTO = ICONE + 14;

// What one works with, the trade's name, its level and the way to the next one.
class LinhaProf : public Botao {
  public:
    LinhaProf(Textura icone, std::string nome, std::string nivel, double fracao, bool escolhida,
              std::function<void()> f)
        : Botao(std::move(nome), EstiloDeBotao::novo({}), std::move(f)),
          icone_(std::move(icone)),
          nivel_(std::move(nivel)),
          fracao_(fracao),
          escolhida_(escolhida) {
        // 34 pixels are drawn, and 3 remain as a gap to the next row. The width is left to the
        // column.
        por_minimo({0, 37});
    }

    // The level is painted apart from the button's text, so it is added here.
    std::string leitura() const override { return texto() + " " + nivel_; }
    void desenhar(Pintor& p) override {
        const double largura = tamanho().x;
        if (escolhida_ || sobre())
            caixa_em_degraus(p, {0, 0, largura, 34}, 1, OURO.com_alfa(escolhida_ ? 0.16 : 0.1));
        p.imagem(icone_, {6, 5, ICONE, ICONE});
        // This name hides the method texto(), hence the Botao:: in the next line. Name and level
        // share the rectangle, one from each end.
        const Ret texto(DO_TEXTO, 1, largura - DO_TEXTO - 6, 20);
        escrever(p, Botao::texto(), texto, {.fonte = Fontes::texto(800), .cor = TEXTO}, Alinhar::Inicio);
        const Letra numero{.fonte = Fontes::texto(800), .tamanho = 12, .cor = APAGADO};
        escrever(p, nivel_, texto, numero, Alinhar::Fim);

        const Ret poco(DO_TEXTO - 2, 22, largura - DO_TEXTO - 2, 8);
        caixa_em_degraus(p, poco, 1, SLOT);
        // Two pixels go to the rim: a well of 202 at a fraction of 0.25 is filled for 50. Under
        // one pixel no bar is drawn.
        const double cheio = std::round((poco.w - 2) * fracao_);
        if (cheio < 1) return;
        const Ret barra(poco.x + 1, poco.y + 1, cheio, poco.h - 2);
        p.ret(barra, "#55a9cf");
        p.ret({barra.x, barra.y, barra.w, 2}, CIANO);
        p.ret({barra.x, barra.baixo() - 2, barra.w, 2}, "#2f7bb0");
    }

  protected:
    // Measures nothing from the text, so a long name does not widen the row; por_minimo gives the
    // height.
    double medir_largura() const override { return 0; }
    double medir_altura(double) const override { return 0; }

  private:
    Textura icone_;
    std::string nivel_;
    double fracao_;
    bool escolhida_;
};

void descrever(No& em, const std::string& texto) {
    auto& p = em.criar<Margem>(Quatro(0, 0, 0, 8))
                  .criar<Painel>(Fundo{
                      .caixa = {.fundo = PRETO.com_alfa(0.25), .borda = OURO, .largura = Quatro(3, 0, 0, 0)},
                      .margem = {11, 6, 8, 6}});
    p.toques_passam = true;
    auto& r = rot(p, texto, 12, APAGADO, 600);
    r.quebrar();
}

void coluna(JanelasHud& janelas, No& em, const char* titulo, const Valor& todas) {
    std::vector<Valor> profissoes;
    for (const Valor& p : todas.elementos())
        if (!JS::v(p["oculta"])) profissoes.push_back(p);
    // Where all trades are hidden not even the title is made.
    if (profissoes.empty()) return;
    auto& escolhida = janelas.estado<Escolhida>().id;
    const Valor minhas = estado().character["professions"];
    const double teto = RegrasColeta::teto_prof();
    auto& c = em.criar<Coluna>();
    c.crescer();
    h4(c, titulo);
    espaco(c, 8);
    for (const Valor& p : profissoes) {
        const std::string id = p["id"].texto();
        // A trade he has no record of counts as level 1.
        const double nivel = std::floor(JS::ou(minhas[id]["level"], 1)),
                     falta = RegrasColeta::xp_prof_nivel(id, nivel);
        // At the top level the bar is full. Below it, 30 of 120 points give 0.25, and a need of 0
        // gives an empty bar instead of a division by zero.
        const double fracao = nivel >= teto ? 1  // no other level comes
                              : falta > 0   ? std::clamp(minhas[id]["xp"].real() / falta, 0.0, 1.0)
                                            : 0;
        // `id` is copied because it ends with this round of the loop; `escolhida` is held by
        // reference, since the press has to change the kept state itself.
        c.criar<LinhaProf>(tex(p["icone"]), JS::ou(p["name"], std::string_view(id)),
                           frase("%d/%d", nivel, teto), fracao, id == escolhida, [&janelas, &escolhida, id] {
                               // A press on the open trade closes it. The window is then built
                               // anew from this value.
                               escolhida = id == escolhida ? "" : id;
                               janelas.render("professions");
                           });
        // Made right after its row, so it opens beneath it and pushes the others down.
        if (id == escolhida) descrever(c, JS::ou(p["desc"], "Sem descrição ainda."));
    }
}

}  // namespace

void win_profissoes(JanelasHud& janelas, Coluna& corpo) {
    const Valor profissoes = dados().obter("game")["professions"];
    // One above the other on touch screens, side by side elsewhere. The cast gives both branches a
    // common type.
    No& lado_a_lado = janelas.hud.toque ? static_cast<No&>(corpo.criar<Coluna>(16)) : corpo.criar<Linha>(20);
    coluna(janelas, lado_a_lado, "Coleta e produção", profissoes["gathering"]);
    coluna(janelas, lado_a_lado, "Ofícios", profissoes["crafting"]);
}
