#include "cliente/entrada/pad_da_entrada.h"

#include <algorithm>
#include <string_view>

#include "cliente/ui/kit.h"
#include "motor/palco/controles/campo.h"

using namespace kit;

namespace {

enum { A = 0, B = 1, CIMA = 12, BAIXO, ESQUERDA, DIREITA };
constexpr double ANTES_DE_REPETIR_S = 0.35, ENTRE_LETRAS_S = 0.09;
constexpr std::string_view LETRAS = "abcdefghijklmnopqrstuvwxyz0123456789@.-_ ";
constexpr const char* COMO_SE_ESCREVE = "Cruz: ↑ ↓ troca a letra · → próxima · ← apaga";

void tecla(Palco& palco, Tecla t) {
    palco.enviar(Evento::da_tecla(t, true));
    palco.enviar(Evento::da_tecla(t, false));
}

}  // namespace

PadDaEntrada::PadDaEntrada() { nome = "PadDaEntrada"; }

void PadDaEntrada::ao_quadro(double dt) {
    const Palco::Pad* p = pad();
    if (!p) {
        antes_ = {}, usado_ = false;
        return recolher();
    }
    const Estados agora = botoes_de(*p);
    mover((alavanca(*p, false) + alavanca(*p, true)).limitado(1), dt);
    apertar(agora[A]);
    if (agora[B] && !antes_[B]) tecla(palco(), Tecla::Esc);
    usado_ = usado_ || cursor() || agora != Estados();
    if (campo())
        escrever_com(agora, dt);
    else
        rolar(cursor() ? agora[CIMA] - agora[BAIXO] : 0, dt);
    antes_ = agora;
}

// --- writing ---

Campo* PadDaEntrada::campo() const {
    auto* c = dynamic_cast<Campo*>(palco().foco());
    return c && !c->segredo() ? c : nullptr;  // nobody could see which letter he has chosen
}

void PadDaEntrada::escrever_com(const Estados& agora, double dt) {
    const std::string texto = campo()->texto();
    for (const int b : {CIMA, BAIXO, ESQUERDA, DIREITA}) {
        const auto i = static_cast<size_t>(b);
        if (!agora[i]) continue;
        segurada_ = antes_[i] ? segurada_ - dt : 0;
        if (segurada_ > 0) return;
        segurada_ = antes_[i] ? ENTRE_LETRAS_S : ANTES_DE_REPETIR_S;
        if (b == ESQUERDA) return tecla(palco(), Tecla::Apagar);
        if (b == DIREITA) return palco().enviar(Evento::do_texto(texto.empty() ? "A" : "a"));
        if (!texto.empty()) tecla(palco(), Tecla::Apagar);
        return outra_letra(texto, b == CIMA ? 1 : -1);
    }
}

// In place of the last one. Names begin with a capital.
void PadDaEntrada::outra_letra(const std::string& texto, int passo) {
    const bool comeca = texto.size() < 2 || texto[texto.size() - 2] == ' ';
    const int todas = static_cast<int>(LETRAS.size());
    int qual = passo > 0 ? -1 : 0;
    if (!texto.empty()) {
        const auto letra = static_cast<char>(std::tolower(static_cast<unsigned char>(texto.back())));
        if (const size_t onde = LETRAS.find(letra); onde != LETRAS.npos) qual = static_cast<int>(onde);
    }
    const char nova = LETRAS[static_cast<size_t>((qual + passo + todas) % todas)];
    palco().enviar(Evento::do_texto(
        {comeca ? static_cast<char>(std::toupper(static_cast<unsigned char>(nova))) : nova}));
}

void PadDaEntrada::desenhar(Pintor& p) {
    if (const Campo* c = usado_ ? campo() : nullptr) {
        const Vec2 canto = c->para_global({});
        const Ret nota(canto.x, canto.y - 32, 316, 24);
        p.caixa(nota, {.fundo = BORDA.com_alfa(0.92), .raio = 4});
        escrever(p, COMO_SE_ESCREVE, nota, {.tamanho = 12, .cor = TEXTO}, Alinhar::Centro, Alinhar::Centro);
    }
    PonteiroPad::desenhar(p);
}
