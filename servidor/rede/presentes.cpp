/*
 * Keeps a map by character id and a list in order of arrival in step: `por` and `tirar` change
 * both, while the lookups read the map alone.
 */
#include "servidor/rede/presentes.h"

#include <algorithm>
#include <charconv>

Conexao::Ref Presentes::do_personagem(int64_t pers_id) const {
    const auto it = por_personagem_.find(pers_id);
    return it == por_personagem_.end() ? nullptr : it->second;
}

Conexao::Ref Presentes::do_jid(std::string_view jid) const {
    int64_t id = 0;
    if (!jid.starts_with('p')) return nullptr;
    const char *de = jid.data() + 1, *ate = jid.data() + jid.size();
    // "p17" gives 17; "p17x" stops before the end and "p" has no digits, so both give null.
    const auto [fim, erro] = std::from_chars(de, ate, id);
    return erro == std::errc() && fim == ate ? do_personagem(id) : nullptr;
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
