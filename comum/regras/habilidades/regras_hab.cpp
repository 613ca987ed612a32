#include "comum/regras/habilidades/regras_hab.h"

#include "comum/dados.h"

Valor RegrasHab::spec(const Valor& ch) {
    const Valor tabela = dados().obter("classes");
    for (const Valor& cls : tabela["classes"].elementos()) {
        if (!(cls["id"] == ch["classId"])) continue;
        for (const Valor& s : cls["specializations"].elementos())
            if (s["id"] == ch["specId"]) return s;
        return cls["specializations"][0];
    }
    return {};
}
