#include "ferramentas/arte_figuras/monstros/monstro.h"

#include <map>

#include "ferramentas/arte_figuras/monstros/familias.h"

Familia familia_de(std::string_view arte) {
    static const std::map<std::string_view, Familia> familias = {
        {"GOLEM", golem},       {"ESQUELETO", esqueleto}, {"LAGARTO", lagarto},   {"ZUMBI", zumbi},
        {"DIABRETE", diabrete}, {"RATO", rato},           {"GOBLIN", goblin},     {"VAMPIRO", vampiro},
        {"COGUMELO", cogumelo}, {"ORC", orc},             {"FANTASMA", fantasma}, {"DEMONIO", demonio},
        {"PLANTA", planta},     {"LYCAN", lobisomem},     {"ARANHA", aranha},     {"JAVALI", javali},
    };
    const auto achada = familias.find(arte);
    return achada == familias.end() ? nullptr : achada->second;
}

Camada desenhar_monstro(const GuardaRoupa& roupas, Familia familia, const Aparencia& aparencia, Lado lado) {
    const bool direita = lado == Lado::Direita;
    Solido m(roupas, aparencia, direita ? Lado::Esquerda : lado);
    familia(m);
    return direita ? m.camada().espelhada() : std::move(m.camada());
}
