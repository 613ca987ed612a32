/*
 * Builds a card on the lower edge with a line of text, a share, a bar and a row of steps, and
 * switches it between two looks: progress, which shows all of these, and a question, which leaves
 * only the text, in the middle. The panel keeps plain pointers into the tree under `em`, so it may
 * be used only as long as those controls stand.
 */
#include "cliente/entrada/painel_de_espera.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/palco.h"

using namespace kit;

namespace {

constexpr double LARGURA = 1060, BEIRA = 14;

}  // namespace

// The bar: filled to a share, or with a piece that goes back and forth.
class PainelDeEspera::Trilho : public Controle {
  public:
    Trilho() { por_minimo({0, 18}); }
    double fracao = 0;
    double vaivem = -1;  // where the moving piece stands; below 0 for none
    void desenhar(Pintor& p) override {
        caixa_em_degraus(p, area(), 2, SLOT);
        borda_em_degraus(p, area(), 2, METAL_ESCURO);
        const Ret dentro = area().crescido(-4);
        // The piece is a quarter of the inside, so it travels the other three: with 400 inside, 0
        // puts it at 0 and 1 at 300, flush with the right end.
        if (vaivem >= 0)
            return cheio(p, {dentro.x + dentro.w * 0.75 * vaivem, dentro.y, dentro.w / 4, dentro.h});
        cheio(p, {dentro.x, dentro.y, std::round(dentro.w * fracao), dentro.h});
    }

  private:
    static void cheio(Pintor& p, const Ret& r) {
        if (r.vazio()) return;
        p.ret(r, "#dd9b2b");
        p.ret({r.x, r.y, r.w, 3}, "#f8dc79");
        p.ret({r.x, r.baixo() - 3, r.w, 3}, METAL);
    }
};

PainelDeEspera::PainelDeEspera(No& em, std::vector<std::string> passos) : passos_(std::move(passos)) {
    coluna_ = &Estilo::cartao(Estilo::mesa(em));
    // The frame around the card holds the width: 1060, or less in a window under 1088, where 14
    // stay free on either side.
    auto& moldura = static_cast<Controle&>(*coluna_->pai());
    const auto caber = [&moldura] {
        moldura.por_minimo({std::min(LARGURA, palco().tamanho().x - 2 * BEIRA), 0});
    };
    palco().redimensionou.ligar(moldura.vida(), caber);
    caber();
    moldura.prender({0.5, 1}, {0, -BEIRA});

    auto& cima = coluna_->criar<Linha>(12);
    texto_ = &Estilo::rot(cima, "", 15, TEXTO, Estilo::nun(800));
    texto_->quebrar();
    texto_->crescer();
    quanto_ = &Estilo::rot(cima, "", 15, TITULO, Estilo::nun(900), Alinhar::Fim);
    trilho_ = &coluna_->criar<Trilho>();
    fila_ = &coluna_->criar<Fluxo>(14, 2, Alinhar::Centro);
    for (const std::string& passo : passos_)
        marcas_.push_back(&Estilo::rot(*fila_, "○ " + passo, 12, APAGADO, Estilo::nun(600)));
}

void PainelDeEspera::dizer(const std::string& o_que, const std::string& quanto) {
    andar(true);
    texto_->por_texto(o_que);
    quanto_->por_texto(quanto);
}

void PainelDeEspera::perguntar(const std::string& texto) {
    andar(false);
    texto_->por_texto(texto);
}

void PainelDeEspera::andar(bool sim) {
    texto_->alinhar(sim ? Alinhar::Inicio : Alinhar::Centro);
    quanto_->mostrar(sim);
    trilho_->mostrar(sim);
    fila_->mostrar(sim);
}

void PainelDeEspera::encher(double fracao) {
    // `desenhar` looks at the moving piece first, so a share shows only once this is below 0.
    trilho_->vaivem = -1;
    trilho_->fracao = std::clamp(fracao, 0.0, 1.0);
}

void PainelDeEspera::vaivem(double onde) { trilho_->vaivem = onde; }

// `passo` counts from 0 in the order given to the constructor and must lie below their number.
// Both tables follow the order of `Passo`.
void PainelDeEspera::marcar(size_t passo, Passo como) {
    constexpr const char* SINAIS[] = {"○ ", "● ", "✔ "};
    constexpr Cor CORES[] = {APAGADO, TEXTO, BOM};
    const auto i = static_cast<size_t>(como);
    marcas_[passo]->por_texto(SINAIS[i] + passos_[passo]);
    marcas_[passo]->por_cor(CORES[i]);
}
