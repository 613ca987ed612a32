#include "comum/regras/habilidades/janelas.h"

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double DURA_MS = 30000, FOLGA = 8;

Valor regra() { return dados().obter("game")["habilidadesServidor"]; }

JanelaDeDano janela(const Valor& ch, const Valor& sk, const Valor& st) {
    double ms = regra()["janelaDanoMs"].real(DURA_MS);
    for (const Licenca& l : LICENCAS)
        if (l.o_que == Licenca::JANELA && l.nome == sk["combatProfile"].vista()) ms += l.padrao;
    return {sk, ms, RegrasHab::max_golpe(ch, sk, regra()["folgaHab"].real(FOLGA), st)};
}

}  // namespace

std::vector<JanelaDeDano> janelas_de_dano(const Valor& ch, const Valor& sk, const Valor& st) {
    std::vector<JanelaDeDano> r{janela(ch, sk, st)};
    for (const Valor& e : RegrasHab::efeitos(ch, sk))
        for (const Licenca& l : LICENCAS) {
            if (l.o_que != Licenca::ABRE || l.nome != e["tipo"].vista()) continue;
            for (const Valor& outra : RegrasHab::spec(ch)["skills"].elementos())
                if (outra["combatProfile"].vista() == l.quais) r.push_back(janela(ch, outra, st));
        }
    return r;
}

double maior_golpe_basico(const Valor& ch, const Valor& st) {
    // Beginners have no passive and no talent that could make more of a plain blow.
    const double folga = JS::v(RegrasClasses::cls(ch["classId"].vista())["inicial"])
                             ? regra()["folgaBasicoInicial"].real(FOLGA)
                             : regra()["folgaBasico"].real(FOLGA);
    return RegrasHab::max_basico(ch, folga, st);
}
