/*
 * Translates keys to their names and back, and builds ready-made events for code that plays the
 * part of the player. Letters, digits and F keys are computed from their numbers in Tecla, the
 * rest comes from the table NOMES, which both directions search from the top. The event makers all
 * start from novo and fill in only the fields that their kind uses.
 */
#include "motor/palco/evento.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace {

struct Nome {
    Tecla tecla;
    std::string_view nome;
};
// The first name of a key is the one it is called by.
constexpr std::array NOMES{
    Nome{Tecla::Enter, "ENTER"},
    Nome{Tecla::Esc, "ESC"},
    Nome{Tecla::Esc, "ESCAPE"},
    Nome{Tecla::Apagar, "BACKSPACE"},
    Nome{Tecla::Tab, "TAB"},
    Nome{Tecla::Espaco, "SPACE"},
    Nome{Tecla::Espaco, "ESPAÇO"},
    Nome{Tecla::Menos, "-"},
    Nome{Tecla::Igual, "="},
    Nome{Tecla::CapsLock, "CAPSLOCK"},
    Nome{Tecla::PrintScreen, "PRINT"},
    Nome{Tecla::ScrollLock, "SCROLLLOCK"},
    Nome{Tecla::Pausa, "PAUSE"},
    Nome{Tecla::Inserir, "INSERT"},
    Nome{Tecla::Inicio, "HOME"},
    Nome{Tecla::PaginaAcima, "PAGEUP"},
    Nome{Tecla::Delete, "DELETE"},
    Nome{Tecla::Fim, "END"},
    Nome{Tecla::PaginaAbaixo, "PAGEDOWN"},
    Nome{Tecla::Direita, "RIGHT"},
    Nome{Tecla::Esquerda, "LEFT"},
    Nome{Tecla::Baixo, "DOWN"},
    Nome{Tecla::Cima, "UP"},
    Nome{Tecla::PadEnter, "KP ENTER"},
    Nome{Tecla::CtrlEsq, "CTRL"},
    Nome{Tecla::ShiftEsq, "SHIFT"},
    Nome{Tecla::AltEsq, "ALT"},
    Nome{Tecla::MetaEsq, "META"},
    Nome{Tecla::CtrlDir, "CTRL"},
    Nome{Tecla::ShiftDir, "SHIFT"},
    Nome{Tecla::AltDir, "ALT"},
    Nome{Tecla::MetaDir, "META"},
};

// tipo has no default of its own, so it is set here; the other fields keep those of the header.
Evento novo(Evento::Tipo tipo) {
    Evento e;
    e.tipo = tipo;
    return e;
}

}  // namespace

std::string nome_da_tecla(Tecla t) {
    const int n = static_cast<int>(t);
    // A is 4, so D, which is 7, gives 'A' + 7 - 4. The digits start at 30 with 1, and 0 comes
    // after 9, hence its own line.
    if (t >= Tecla::A && t <= Tecla::Z) return {static_cast<char>('A' + n - 4)};
    if (t >= Tecla::N1 && t <= Tecla::N9) return {static_cast<char>('1' + n - 30)};
    if (t == Tecla::N0) return "0";
    // F1 is 58, so 58 - 57 gives "F1".
    if (t >= Tecla::F1 && t <= Tecla::F12) return "F" + std::to_string(n - 57);
    for (const auto& x : NOMES)
        if (x.tecla == t) return std::string(x.nome);
    return "";
}

Tecla tecla_de_nome(std::string_view nome) {
    std::string n(nome);
    std::ranges::transform(n, n.begin(), [](unsigned char c) { return static_cast<char>(std::toupper(c)); });
    // These numbers reach from A to F12. "f5" becomes "F5" and matches at 62. Some numbers between
    // have no name and give "", which an empty request must not match.
    for (int i = 4; i <= 69; ++i)
        if (const Tecla t = static_cast<Tecla>(i); nome_da_tecla(t) == n && !n.empty()) return t;
    // Second names such as "ESCAPE", and keys beyond F12. The first hit counts: "CTRL" gives the
    // left one.
    for (const auto& x : NOMES)
        if (x.nome == n) return x.tecla;
    return Tecla::Nenhuma;
}

Evento Evento::da_tecla(Tecla t, bool baixo, bool shift) {
    Evento e = novo(Tipo::Tecla);
    e.tecla = t, e.baixo = baixo, e.shift = shift;
    // Assumes a layout in which the key A gives the letter a; other keys leave simbolo at 0.
    if (t >= Tecla::A && t <= Tecla::Z) e.simbolo = U'a' + static_cast<char32_t>(t) - 4;
    return e;
}
Evento Evento::do_botao(Vec2 pos, bool baixo, Mouse b) {
    Evento e = novo(Tipo::Botao);
    e.pos = pos, e.baixo = baixo, e.botao = b;
    return e;
}
Evento Evento::do_movimento(Vec2 pos, Vec2 movimento) {
    Evento e = novo(Tipo::Movimento);
    e.pos = pos, e.movimento = movimento;
    return e;
}
Evento Evento::da_roda(Vec2 pos, double passos) {
    Evento e = novo(Tipo::Roda);
    e.pos = pos, e.roda = {0, passos};
    // Steps go into y, where positive means up; x stays 0.
    return e;
}
Evento Evento::do_toque(int dedo, Vec2 pos, bool baixo) {
    Evento e = novo(Tipo::Toque);
    e.dedo = dedo, e.pos = pos, e.baixo = baixo;
    return e;
}
Evento Evento::do_arrasto(int dedo, Vec2 pos, Vec2 movimento) {
    Evento e = novo(Tipo::Arrasto);
    e.dedo = dedo, e.pos = pos, e.movimento = movimento;
    return e;
}
Evento Evento::do_texto(std::string texto) {
    Evento e = novo(Tipo::Texto);
    e.texto = std::move(texto);
    return e;
}
