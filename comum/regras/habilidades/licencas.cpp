#include "comum/regras/habilidades/licencas.h"

#include <algorithm>

#include "comum/regras/habilidades/regras_hab.h"

Valor bloco_da_skill(const Valor& sk) {
    for (const auto& [nome, dele] : sk.itens())
        if (dele.eh_dic() && sk["combatProfile"].vista().starts_with(nome)) return dele;
    return sk;
}

const Licenca* licenca(Licenca::O_que o_que, std::string_view nome) {
    const auto l = std::ranges::find_if(
        LICENCAS, [&](const Licenca& um) { return um.o_que == o_que && um.nome == nome; });
    return l == std::end(LICENCAS) ? nullptr : l;
}

Valor skill_do_perfil(const Valor& ch, std::string_view perfil) {
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos())
        if (sk["combatProfile"].vista() == perfil) return sk;
    return {};
}
Valor passiva_do_tipo(const Valor& ch, std::string_view tipo) {
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        if (p["efeito"]["tipo"].vista() == tipo) return p["efeito"];
    return {};
}
