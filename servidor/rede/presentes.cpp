#include "servidor/rede/presentes.h"

#include <algorithm>

Conexao::Ref Presentes::do_personagem(int64_t pers_id) const {
    const auto it = por_personagem_.find(pers_id);
    return it == por_personagem_.end() ? nullptr : it->second;
}

void Presentes::por(const Conexao::Ref& cx) {
    if (!cx->pers || !por_personagem_.emplace(cx->pers->id, cx).second) return;
    todos_.push_back(cx);
}

void Presentes::tirar(const Conexao::Ref& cx) {
    if (!tem(cx)) return;
    por_personagem_.erase(cx->pers_id());
    std::erase(todos_, cx);
}
