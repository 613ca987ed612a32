/*
 * Builds a framed countdown, with the title and the time left in one row and under them a line of
 * rich text that is shown only while it has words.
 */
#include "cliente/jogo/hud/relogio.h"

#include "cliente/ui/desenhos.h"
#include "comum/duracao.h"

Relogio::Relogio(std::string titulo, double ate, std::function<void()> ao_fim) : Painel(moldura_hud(8)) {
    auto& coluna = criar<Coluna>(2);
    auto& cima = coluna.criar<Linha>(10);
    auto& nome = kit::rot(cima, std::move(titulo), 13, kit::TEXTO, 800);
    nome.crescer(), nome.encaixar(Encaixe::Preenche, Encaixe::Centro);
    auto& resta = kit::contagem(cima, ate, duracao::relogio, std::move(ao_fim));
    Letra letra = resta.letra();
    letra.tamanho = 18;
    resta.por_letra(letra);
    linha_ = &kit::texto_rico(coluna, kit::Rico(), 12);
    linha_->mostrar(false);
}

// An empty text hides the line again, which is how a caller takes it away.
void Relogio::por_linha(const kit::Rico& texto) {
    linha_->por_texto(texto.texto());
    linha_->mostrar(!texto.vazio());
}
