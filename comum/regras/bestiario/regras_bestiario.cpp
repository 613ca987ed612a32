#include "comum/regras/bestiario/regras_bestiario.h"

#include "comum/dados.h"
#include "comum/js.h"

namespace {

constexpr std::string_view NOME = "{monstro}";

Valor marcos() { return dados().obter("game")["bestiario"]["marcos"]; }

std::string com_nome(std::string texto, std::string_view monstro) {
    for (size_t i = texto.find(NOME); i != std::string::npos; i = texto.find(NOME, i + monstro.size()))
        texto.replace(i, NOME.size(), monstro);
    return texto;
}

}  // namespace

RegrasBestiario::Bonus RegrasBestiario::bonus(double mortes) {
    Bonus b;
    for (const Valor& m : marcos().elementos())
        if (m["kills"].real() <= mortes) b.dano += m["dano"].real(), b.drop += m["drop"].real();
    return b;
}

std::vector<Valor> RegrasBestiario::cruzou(double antes, double depois) {
    std::vector<Valor> r;
    for (const Valor& m : marcos().elementos())
        if (const double k = m["kills"].real(); antes < k && k <= depois) r.push_back(m);
    return r;
}

Valor RegrasBestiario::proximo(double mortes) {
    for (const Valor& m : marcos().elementos())
        if (m["kills"].real() > mortes) return m;
    return {};
}

std::string RegrasBestiario::texto(const Valor& marco, std::string_view monstro) {
    return com_nome(marco["texto"].texto(), monstro);
}

Valor RegrasBestiario::titulo(const Valor& marco, std::string_view monstro) {
    return JS::v(marco["titulo"]) ? Valor(com_nome(marco["titulo"].texto(), monstro)) : Valor();
}

double RegrasBestiario::mortes(const Valor& ch, std::string_view monstro) {
    return ch["statsSrv"]["best:" + std::string(monstro)].real();
}
