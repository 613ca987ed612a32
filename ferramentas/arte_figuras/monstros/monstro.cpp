#include "ferramentas/arte_figuras/monstros/monstro.h"

#include <map>

#include "ferramentas/arte_figuras/desenho/movimento.h"
#include "ferramentas/arte_figuras/monstros/familias.h"

Familia familia_de(std::string_view arte) {
    static const std::map<std::string_view, Familia> familias = {
        {"LYCAN", lobisomem},
        {"CORREIO", caixa_de_correio},
        {"MAQUINA", maquina_de_pacotes},
        {"CALDEIRAO", caldeirao},
        {"FOGUEIRA", fogueira},
        {"GOLEM", golem},
        {"ESQUELETO", esqueleto},
        {"LAGARTO", lagarto},
        {"ZUMBI", zumbi},
        {"DIABRETE", diabrete},
        {"RATO", rato},
        {"GOBLIN", goblin},
        {"VAMPIRO", vampiro},
        {"COGUMELO", cogumelo},
        {"ORC", orc},
        {"FANTASMA", fantasma},
        {"DEMONIO", demonio},
        {"PLANTA", planta},
        {"GNOLL", gnoll},
        {"LICH", lich},
        {"ARANHA", aranha},
        {"JAVALI", javali},
        {"GOSMA", gosma},
        {"COELHO", coelho},
        {"RAPOSA", raposa},
        {"LOBO", lobo},
        {"CERVO", cervo},
        {"CABRA", cabra},
        {"ONCA", onca},
        {"URSO", urso},
        {"VACA", vaca},
        {"OVELHA", ovelha},
        {"PORCO", porco},
        {"CAVALO", cavalo},
        {"GATO", gato},
        {"GALINHA", galinha},
    };
    const auto achada = familias.find(arte);
    return achada == familias.end() ? nullptr : achada->second;
}

namespace {

struct Corpo {
    Camada camada;
    bool tem_pernas;
};

Corpo desenhar(const GuardaRoupa& roupas, Familia familia, const Aparencia& aparencia, Lado lado, int passo) {
    Solido m(roupas, aparencia, lado);
    m.andar(passo);
    familia(m);
    m.vestir();
    return {std::move(m.camada()), m.tem_pernas()};
}

}  // namespace

Camada desenhar_monstro(const GuardaRoupa& roupas, Familia familia, const Aparencia& aparencia, Lado lado) {
    return desenhar(roupas, familia, aparencia, lado, -1).camada;
}

Camada animar_coisa(const GuardaRoupa& roupas, Familia familia, int quadro) {
    return desenhar(roupas, familia, {}, Lado::Baixo, quadro).camada;
}

Camada animar_monstro(const GuardaRoupa& roupas, Familia familia, const Aparencia& aparencia, Lado lado,
                      std::string_view animacao, int quadro) {
    const bool anda = animacao == "walk" || animacao == "run";
    const Corpo corpo = desenhar(roupas, familia, aparencia, lado, anda ? quadro : -1);
    return mover(corpo.camada, animacao, quadro, lado, corpo.tem_pernas);
}
