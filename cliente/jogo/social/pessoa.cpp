/*
 * Builds rows of people and one-line forms for the windows, and empties such a form later. A
 * form's field carries a name, and `esvaziar` finds it again by that name inside the open window,
 * so both calls must use the same one.
 */
#include "cliente/jogo/social/pessoa.h"

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"
#include "comum/texto.h"

using namespace kit;

namespace {

constexpr double ROSTO = 44;

// Searches depth first and returns the first field of that name, or null. Two fields of one name
// in a window would leave the later one out of reach.
Campo* campo_em(const No& ramo, std::string_view nome) {
    for (const auto& f : ramo.filhos()) {
        if (auto* c = dynamic_cast<Campo*>(f.get()); c && c->nome == nome) return c;
        if (Campo* c = campo_em(*f, nome)) return c;
    }
    return nullptr;
}

}  // namespace

Ficha& pessoa(No& em, const Valor& p, std::string nome, std::string sobre) {
    auto& f = ficha(em);
    const bool online = JS::v(p["online"]);
    f.figura.criar<Retrato>(PainelUnidade::icone_da_classe(p["classe"].vista()), ROSTO).por_presenca(online);
    rot(f.texto, std::move(nome), 15, online ? TEXTO : APAGADO, 800);
    if (sobre.empty())
        sobre = frase("Nv %s · %s · %s", JS::ou(p["nivel"], "?"), nome_da_classe(p["classe"]),
                      online ? "online" : "offline");
    nota(f.texto, std::move(sobre));
    return f;
}

Botao& botao_de_linha(No& em, const char* diz, const char* dica, std::function<void()> acao, Tom tom) {
    auto& b = estilo_btn(botao(em, diz, std::move(acao), tom), 13, 2, 8);
    b.por_dica(dica);
    return b;
}

void formulario(No& em, const char* nome, const char* dica, const char* diz, int max,
                std::function<void(const std::string&)> enviar) {
    auto& linha = em.criar<Linha>(8);
    auto& campo = campo_win(linha, dica);
    campo.nome = nome;
    campo.por_maximo(max);
    campo.crescer();
    // Enter and the button share this action. It refers to the field itself, which must live as
    // long as both. " oi " is sent as "oi", and blanks alone send nothing.
    const auto mandar = [&campo, enviar = std::move(enviar)] {
        if (const std::string escrito(texto::aparado(campo.texto())); !escrito.empty()) enviar(escrito);
    };
    campo.enviou.ligar([mandar](const std::string&) { mandar(); });
    botao(linha, diz, mandar);
}

void esvaziar(Hud& hud, std::string_view janela, const char* nome, bool continua) {
    // The window may have been closed before the answer came; then there is nothing to empty.
    const Janela* j = hud.janelas->aberta(janela);
    Campo* campo = j ? campo_em(*j->corpo, nome) : nullptr;
    if (!campo) return;
    campo->por_texto("");
    // Focus is dropped only if this field holds it, so writing elsewhere goes on undisturbed.
    if (!continua && campo->focado()) palco().focar(nullptr);
}
