#include "servidor/ficha/status_vivo.h"

#include <algorithm>
#include <array>
#include <limits>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

// The parts of the record on which it depends. Whoever changes one puts a new list or dictionary there, since
// changes are made on a copy: so it is enough to see whether they are the same ones.
using Partes = std::array<Valor, 9>;

Partes partes_de(const Valor& ch) {
    const Valor& missoes = ch["missoesSrv"];
    return {ch["equipment"], ch["equipMeta"], ch["buffsServidor"], missoes["conquistas"], ch["conquistas"],
            ch["classId"],   ch["specId"],    ch["level"],         ch["titulo"]};
}

bool mesma(const Valor& a, const Valor& b) { return a.mesmo(b) || (!a.eh_dic() && !a.eh_lista() && a == b); }

struct Guardado {
    Valor status, ficha;
    Partes de;
    uint64_t tabelas = 0;
    double desde = 0, ate = 0;  // game time; a clock that is set back counts too

    bool na_hora(double agora) const { return tabelas == dados().versao() && agora >= desde && agora < ate; }
};

double proximo_fim(const Valor& buffs, double agora) {
    double r = std::numeric_limits<double>::infinity();
    for (const Valor& b : buffs.elementos())
        if (const double fim = b["until"].real(); fim > agora) r = std::min(r, fim);
    return r;
}

}  // namespace

const Valor& status_vivo(Conexao& cx) {
    auto& g = cx.estado<Guardado>();
    const double agora = JS::agora();
    const bool na_hora = g.na_hora(agora);
    if (na_hora && g.ficha.mesmo(cx.ch)) return g.status;
    Partes partes = partes_de(cx.ch);
    g.ficha = cx.ch;
    if (!na_hora || !std::ranges::equal(g.de, partes, mesma))
        g = {RegrasCombate::status(cx.ch, agora),       cx.ch, std::move(partes), dados().versao(), agora,
             proximo_fim(cx.ch["buffsServidor"], agora)};
    return g.status;
}
