/*
 * Builds one card in two shapes: a bare message while connecting, and after a failure the same
 * message with a retry, a way back and an address field. Retry and new address both end in
 * entrada.conectar().
 */
#include "cliente/entrada/pagina_conexao.h"

#include "comum/frase.h"
#include "comum/texto.h"

using namespace kit;

namespace {

constexpr int ENDERECO_MAX = 200;

}  // namespace

void PaginaConexao::por_texto(std::string texto) {
    // Kept as well as shown, because the label exists only after montar, which reads the text from
    // here.
    texto_ = std::move(texto);
    if (rotulo_) rotulo_->por_texto(texto_);
}

void PaginaConexao::montar() {
    auto& c = cartao("Orvanth");
    auto& l = Estilo::rot(c, texto_, 15, TEXTO, Estilo::nun(600), Alinhar::Centro, true);
    rotulo_ = &l;
    if (!perdida_) {
        l.por_minimo({0, 40});
        return;
    }
    if (!entrada.endereco().empty())
        l.por_texto(frase(
            "%s\nO Orvanth é jogado online, junto com todos: verifique a internet e tente de novo.", texto_));
    Estilo::btn_ouro(c, "Tentar de novo", [this] { entrada.iniciar(entrada.conectar()); });
    if (const char* volta = entrada.de_sempre())
        Estilo::btn_contorno(c, volta, [this] { entrada.voltar_ao_de_sempre(); });
    c.criar<Espaco>(4);
    Estilo::rotulo_campo(c, "Endereço do servidor");
    auto& campo = Estilo::campo(c, "", false, ENDERECO_MAX);
    campo.edit->por_texto(entrada.endereco());
    campo.edit->enviou.ligar(vida(), [this](const std::string&) { usar_endereco(); });
    endereco_ = &campo;
    Estilo::btn_contorno(c, "Usar este endereço", [this] { usar_endereco(); });
}

void PaginaConexao::usar_endereco() {
    std::string qual(texto::aparado(endereco_->edit->texto()));
    // A name typed without a scheme gets the encrypted one; an empty field is passed on empty.
    if (!qual.empty() && !qual.starts_with("ws://") && !qual.starts_with("wss://")) qual = "wss://" + qual;
    entrada.usar_endereco(qual);
    entrada.iniciar(entrada.conectar());
}
