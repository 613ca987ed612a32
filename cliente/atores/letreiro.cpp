#include "cliente/atores/letreiro.h"

#include <algorithm>

void Letreiro::linha(size_t qual, std::string_view texto, const Letra& letra) {
    if (qual >= linhas_.size()) linhas_.resize(qual + 1);
    Linha& l = linhas_[qual];
    if (l.texto != texto) l.texto = texto;
    if (!(l.letra == letra)) l.letra = letra;
}

double Letreiro::altura() const {
    double soma = 0;
    for (const Linha& l : linhas_)
        if (!l.texto.empty()) soma += l.letra.altura() + (soma > 0 ? espaco : 0);
    return soma;
}

double Letreiro::largura(size_t qual) const {
    return qual < linhas_.size() ? linhas_[qual].letra.largura(linhas_[qual].texto) : 0;
}

void Letreiro::desenhar(Pintor& p) {
    double base = 0;
    for (const Linha& l : linhas_) {
        if (l.texto.empty()) continue;
        const double alto = l.letra.altura();
        escrever(p, l.texto, Ret(0, base - alto, 0, alto), l.letra);
        base -= alto + espaco;
    }
}

std::optional<Ret> Letreiro::moldura() const {
    double largo = 0;
    for (size_t i = 0; i < linhas_.size(); ++i) largo = std::max(largo, largura(i));
    const double alto = altura();
    return Ret(-largo / 2, -alto, largo, alto).crescido(4);
}

std::string Letreiro::leitura() const {
    std::string tudo;
    for (const Linha& l : linhas_)
        if (!l.texto.empty()) tudo += (tudo.empty() ? "" : "\n") + l.texto;
    return tudo;
}
