/*
 * Walks a branch of controls, keeps the state of named fields and lists, and gives it to those of
 * the same `nome` after a rebuild; of two with one `nome`, the last visited wins.
 */
#include "cliente/jogo/janelas/em_curso.h"

#include "cliente/ui/marcados.h"
#include "motor/palco/controles/rolagem.h"

void EmCurso::guardar(const No& ramo) {
    // A second rebuild during loading finds no late fields to read, so their old entries must
    // stay.
    if (!marcados::ha(ramo, CARREGANDO)) campos_.clear(), listas_.clear();
    ler(ramo);
}

void EmCurso::ler(const No& no) {
    if (!no.nome.empty()) {
        if (const auto* c = dynamic_cast<const Campo*>(&no)) campos_[no.nome] = c->andamento();
        if (const auto* r = dynamic_cast<const Rolagem*>(&no)) listas_[no.nome] = r->lugar();
    }
    for (const auto& f : no.filhos()) ler(*f);
}

void EmCurso::devolver(No& ramo) const {
    if (!ramo.nome.empty()) {
        if (auto* c = dynamic_cast<Campo*>(&ramo))
            if (const auto i = campos_.find(ramo.nome); i != campos_.end()) c->continuar(i->second);
        if (auto* r = dynamic_cast<Rolagem*>(&ramo))
            if (const auto i = listas_.find(ramo.nome); i != listas_.end()) r->comecar_em(i->second);
    }
    // Whoever hears of the keyboard may change the branch.
    for (No* f : ramo.copia_dos_filhos()) devolver(*f);
}
