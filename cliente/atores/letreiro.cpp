/*
 * Writes boards of several lines over heads and decides which of them can be read in a crowd.
 * nomes_em collects the visible boards near a place; acalmar ranks them and moves their opacity,
 * and ocupa reads that opacity to tell whether a spot is taken. Both compare positions under
 * `nomes` with places in the world, so that node must itself stand unmoved and unscaled.
 */
#include "cliente/atores/letreiro.h"

#include <algorithm>

#include "motor/palco/palco.h"
#include "motor/palco/vista.h"

namespace {

constexpr double SUMIR_S = 0.2;

struct Nome {
    Letreiro* o_que;
    Vec2 onde;
    double longe = 0;
};

Letreiro* letreiro_em(No& filho) {
    if (auto* l = dynamic_cast<Letreiro*>(&filho)) return l;
    return filho.filhos().empty() ? nullptr : dynamic_cast<Letreiro*>(filho.filhos().front().get());
}

// The names that are shown round there.
std::vector<Nome> nomes_em(const No& nomes, const Ret& vista) {
    std::vector<Nome> r;
    for (const auto& filho : nomes.filhos()) {
        const Visual* v = filho->visual();
        if (!v || !v->visivel || !vista.contem(v->posicao)) continue;
        Letreiro* l = letreiro_em(*filho);
        if (l && l->visivel) r.push_back({l, l == v ? l->posicao : v->posicao + l->posicao});
    }
    return r;
}

}  // namespace

void Letreiro::linha(size_t qual, std::string_view texto, const Letra& letra) {
    if (qual >= linhas_.size()) linhas_.resize(qual + 1);
    Linha& l = linhas_[qual];
    if (l.texto != texto) l.texto = texto;
    if (!(l.letra == letra)) l.letra = letra;
}

double Letreiro::altura() const {
    double soma = 0;
    // The gap counts only between lines with text. Heights of 14 and 10 with espaco at -2 give 22.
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

void Letreiro::acalmar(const No& nomes, Letreiro& do_heroi, double dt) {
    const Camera* camera = palco().camera();
    if (!camera) return;
    // The margin lets names just beyond the edge be settled before they come into view.
    const Ret vista = camera->visivel().crescido(100);
    const Vec2 meio = do_heroi.posicao_global();
    std::vector<Nome> vistos = nomes_em(nomes, vista);
    for (Nome& n : vistos) n.longe = n.onde.distancia(meio);
    std::ranges::sort(vistos, [](const Nome& a, const Nome& b) {
        return a.o_que->vez != b.o_que->vez ? a.o_que->vez > b.o_que->vez : a.longe < b.longe;
    });
    // Added after the sort, so the hero's board is tested against all the others, whatever its
    // vez.
    vistos.push_back({&do_heroi, meio, 0});

    std::vector<Ret> lidos;
    for (const Nome& n : vistos) {
        const Ret lugar = n.o_que->area().movido(n.onde);
        const bool livre = std::ranges::none_of(lidos, [&](const Ret& r) { return r.cruza(lugar); });
        // Only a name that is read takes up room. If A covers B and B covers C, but A and C are
        // apart, both A and C are read. Opacity plays no part in this choice, so a fading name
        // does not make its neighbours flicker.
        if (livre) lidos.push_back(lugar);
        const double passo = dt / SUMIR_S;
        n.o_que->opacidade = std::clamp(n.o_que->opacidade + (livre ? passo : -passo), 0.0, 1.0);
    }
}

bool Letreiro::ocupa(const No& nomes, const Ret& lugar) {
    constexpr double LIDO = 0.5, MAIOR = 150;  // pixels: no name reaches farther from its point
    // nomes_em looks only at the point of a name, so the search is widened to catch names that
    // reach in from outside.
    return std::ranges::any_of(nomes_em(nomes, lugar.crescido(MAIOR)), [&](const Nome& n) {
        return n.o_que->opacidade > LIDO && n.o_que->area().movido(n.onde).cruza(lugar);
    });
}
