/*
 * Names each hero that would be lost, with its level, then offers three ways on: convert the
 * account, go back to the heroes, or leave for good.
 */
#include "cliente/entrada/pagina_despedida.h"

#include "comum/frase.h"

using namespace kit;

void PaginaDespedida::montar() {
    auto& c = cartao("Sair da conta?");
    Estilo::rot(
        c,
        "Você joga como convidado: não há como voltar a esta conta depois de sair dela. Você perderia "
        "para sempre:",
        14, TEXTO, Estilo::nun(600), Alinhar::Centro, true);
    for (const Valor& p : herois_.elementos())
        Estilo::rot(c, frase("%s, nível %s", p["nome"], p["nivel"]), 16, OURO, Estilo::nun(800),
                    Alinhar::Centro, true);
    c.criar<Espaco>(4);
    Estilo::btn_ouro(c, "Criar conta e guardar", [this] { entrada.converter(); });
    Estilo::btn_contorno(c, "Voltar", [this] { iniciar(entrada.personagens()); });
    // Started on `entrada` and not on the page, so that leaving does not end together with this
    // page.
    Estilo::btn_link(c, "Sair e perder tudo", [this] { entrada.iniciar(entrada.sair()); });
}
