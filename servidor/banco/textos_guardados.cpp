/*
 * Fetches the ids first, then reads, changes and writes one text at a time; a failed write ends
 * the work with nothing, so that the caller's transaction can undo the earlier rows.
 */
#include "servidor/banco/textos_guardados.h"

#include "servidor/banco/banco.h"

std::optional<int64_t> mudar_textos(Banco& banco, const std::string& tabela, const std::string& coluna,
                                    const std::string& onde, const std::function<bool(std::string&)>& f) {
    const auto linhas = banco.linhas("SELECT id FROM " + tabela + " WHERE " + onde);
    // An empty list may also come from a failed query.
    if (!banco.erro().empty()) return {};
    int64_t mudados = 0;
    for (const Valor& l : linhas) {
        std::string texto =
            banco.valor("SELECT " + coluna + " FROM " + tabela + " WHERE id = ?", {l["id"]}).texto();
        if (!f(texto)) continue;
        if (!banco.executar("UPDATE " + tabela + " SET " + coluna + " = ? WHERE id = ?", {texto, l["id"]}))
            return {};
        ++mudados;
    }
    return mudados;
}
