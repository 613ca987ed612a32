/*
 * Answers for one trial who sits in it, how the votes stand and what those in it may read. Apart
 * from adding to the log it only reads: phases, votes and verdict are set from outside. What
 * publico shows grows with the trial, and whatever is not settled yet goes out as null.
 */
#include "servidor/jogo/justica/julgamento.h"

#include <algorithm>

namespace {

// In the order of the enum Fase, because publico uses the phase as an index here.
constexpr const char* FASES[] = {"convocando", "conversa", "voto", "oferta", "suborno", "decide", "fim"};
constexpr size_t ATA_MAX = 30;

// Keeps "not decided yet" apart from a plain no.
Valor ou_nada(const std::optional<bool>& v) { return v ? Valor(*v) : Valor(); }

Valor oferecido(const Julgamento::Suborno& s) {
    const Valor itens = lista();
    for (const Valor& l : s.itens.elementos())
        itens.juntar(dic({{"id", l["id"]}, {"q", l["qtd"]}, {"rarity", l["meta"]["rarity"]}}));
    return dic({{"bronze", s.bronze}, {"itens", itens}, {"aceito", ou_nada(s.aceito)}});
}

}  // namespace

Julgamento::Membro* Julgamento::membro(int64_t quem) {
    const auto m = std::ranges::find(membros, quem, &Membro::id);
    return m == membros.end() ? nullptr : &*m;
}

// Null until one of the members has been marked as judge, so callers must ask before they use it.
const Julgamento::Membro* Julgamento::juiz() const {
    const auto m = std::ranges::find(membros, true, &Membro::juiz);
    return m == membros.end() ? nullptr : &*m;
}

double Julgamento::recebe(int64_t quem) const {
    const auto m = std::ranges::find(membros, quem, &Membro::id);
    return m == membros.end() ? 0 : m->recebe;
}

std::string_view Julgamento::papel(int64_t quem) const {
    if (quem == reu) return "reu";
    const auto m = std::ranges::find(membros, quem, &Membro::id);
    return m == membros.end() ? "" : m->juiz ? "juiz" : "juri";
}

int64_t Julgamento::votos(std::optional<bool> quais) const {
    // Of the votes guilty, guilty, innocent and one still missing, votos() gives 3 and votos(true)
    // gives 2.
    return std::ranges::count_if(membros,
                                 [&](const Membro& m) { return m.voto && (!quais || *m.voto == *quais); });
}

void Julgamento::anotar(const std::string& texto) {
    ata.juntar(dic({{"tag", "sis"}, {"txt", texto}}));
    // The oldest entry makes room for the newest.
    if (ata.tamanho() > ATA_MAX) ata.tirar_em(0);
}

Valor Julgamento::publico() const {
    const Valor quem = lista();
    for (const Membro& m : membros)
        quem.juntar(dic({{"persId", m.id}, {"nome", m.nome}, {"papel", m.juiz ? "juiz" : "juri"}}));
    const Membro* j = juiz();
    // While the vote runs only the number of votes is told, so that nobody sees which way it
    // leans; the split follows once `contado` is set.
    Valor v;
    if (contado)
        v = dic({{"culpado", votos(true)}, {"inocente", votos(false)}});
    else if (fase != Fase::Convocando)
        v = dic({{"n", votos()}});
    // The log is cloned, so that later entries do not get into an answer already built.
    return dic({{"id", id},
                {"fase", FASES[static_cast<size_t>(fase)]},
                {"fim", fim},
                {"reu", reu_nome},
                {"juiz", j ? Valor(j->nome) : Valor()},
                {"membros", quem},
                {"votos", v},
                {"culpado", ou_nada(culpado)},
                {"pena", culpado ? Valor(pena_min) : Valor()},
                {"empate", contado ? Valor(empate) : Valor()},
                {"suborno", suborno ? oferecido(*suborno) : Valor()},
                {"log", ata.clonar()}});
}
