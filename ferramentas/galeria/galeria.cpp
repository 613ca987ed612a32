/*
 * Gathers the cards of all themes and hangs them on a scrolling wall of equally wide columns.
 * `ao_entrar` frames each card, gives it a title and lets its own `montar` fill the column
 * beneath. The wall uses one packing routine both to measure its height and to place its children,
 * so the two cannot disagree.
 */
#include "ferramentas/galeria/galeria.h"

#include "motor/palco/controles/tema.h"

namespace {

std::vector<Cartao> cartoes() {
    std::vector<Cartao> todos;
    for (auto* de : {cartoes_do_mundo, cartoes_de_formas, cartoes_de_textos, cartoes_de_controles,
                     cartoes_de_materiais, cartoes_de_movimento, cartoes_do_kit})
        for (Cartao& c : de()) todos.push_back(std::move(c));
    return todos;
}

// Two columns with the gap between them make 2 * 312 + 12 = 636, which is `DUAS` plus both
// margins.
constexpr double VAO = 12, MARGEM = 12, COLUNA = UMA + 2 * MARGEM;

// Each card hangs as high as it can.
class Mural : public Controle {
  public:
    Controle& pendurar(const Cartao& c, const Fundo& moldura) {
        // The n-th count belongs to the n-th child, so children may come in only through here.
        colunas_.push_back(c.colunas);
        return criar<Painel>(moldura);
    }

  protected:
    double medir_largura() const override { return COLUNA; }
    double medir_altura(double largura) const override {
        return pendurados(largura, [](Controle&, const Ret&) {});
    }
    void arrumar_filhos() override { pendurados(tamanho().x, colocar); }

  private:
    template <class F>
    double pendurados(double largura, F f) const {
        // The last column needs no gap after it, hence the added `VAO`: a width of 1000 gives 1012
        // / 324, three columns. Too narrow a wall still has one.
        std::vector<double> fundo(std::max<size_t>(1, static_cast<size_t>((largura + VAO) / (COLUNA + VAO))));
        const double todas = static_cast<double>(fundo.size()) * (COLUNA + VAO) - VAO;
        const double esquerda = std::max(0.0, std::round((largura - todas) / 2));
        size_t n = 0;
        cada_filho([&](Controle& c) {
            const size_t quer = std::min(static_cast<size_t>(colunas_[n++]), fundo.size());
            size_t melhor = 0;
            double y = 1e9;
            // A card rests on the lowest-reaching of the columns it spans. Of equally high places
            // the leftmost wins, as only a smaller `y` replaces the best.
            for (size_t i = 0; i + quer <= fundo.size(); ++i)
                if (const double alto = *std::max_element(&fundo[i], &fundo[i] + quer); alto < y)
                    y = alto, melhor = i;
            const double w = static_cast<double>(quer) * (COLUNA + VAO) - VAO, h = c.altura_minima(w);
            f(c, Ret(esquerda + static_cast<double>(melhor) * (COLUNA + VAO), y, w, h));
            std::fill_n(&fundo[melhor], quer, y + h + VAO);
        });
        return std::ranges::max(fundo) - VAO;
    }
    std::vector<int> colunas_;
};

}  // namespace

void Galeria::ao_entrar() {
    nome = "Galeria";
    camada = 10;
    cobrir();
    const Tema& t = tema();
    auto& fundo = criar<Painel>(Fundo{.caixa = {.fundo = t.fundo}, .margem = 12});
    fundo.cobrir();
    auto& lista = fundo.criar<Rolagem>();
    auto& mural = lista.criar<Mural>();
    Letra titulo = t.letra;
    titulo.cor = t.titulo;
    for (const Cartao& c : cartoes()) {
        Fundo moldura = t.moldura;
        moldura.margem = MARGEM;
        auto& coluna = mural.pendurar(c, moldura).criar<Coluna>(8);
        coluna.criar<Rotulo>(c.titulo, titulo);
        c.montar(coluna.criar<Coluna>(8));
    }
}
