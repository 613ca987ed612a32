#include "ferramentas/galeria/galeria.h"

#include "motor/palco/controles/tema.h"

namespace {

std::vector<Cartao> cartoes() {
    std::vector<Cartao> todos;
    for (auto* de : {cartoes_do_mundo, cartoes_de_formas, cartoes_de_materiais, cartoes_de_movimento,
                     cartoes_de_texto, cartoes_de_controles})
        for (Cartao& c : de()) todos.push_back(std::move(c));
    return todos;
}

}  // namespace

void Galeria::ao_entrar() {
    nome = "Galeria";
    camada = 10;
    cobrir();
    const Tema& t = tema();
    auto& fundo = criar<Painel>(Fundo{.caixa = {.fundo = t.fundo}, .margem = 12});
    fundo.cobrir();
    auto& lista = fundo.criar<Rolagem>();
    auto& fileiras = lista.criar<Fluxo>(12);
    Letra titulo = t.letra;
    titulo.cor = t.titulo;
    for (const Cartao& c : cartoes()) {
        Fundo moldura = t.moldura;
        moldura.margem = 12;
        auto& coluna = fileiras.criar<Painel>(moldura).criar<Coluna>(8);
        coluna.por_minimo({c.largura, 0});
        coluna.criar<Rotulo>(c.titulo, titulo);
        c.montar(coluna.criar<Coluna>(8));
    }
}
