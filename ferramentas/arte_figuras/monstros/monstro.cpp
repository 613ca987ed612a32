#include "ferramentas/arte_figuras/monstros/monstro.h"

#include <map>

#include "ferramentas/arte_figuras/desenho/movimento.h"
#include "ferramentas/arte_figuras/monstros/familias.h"

Familia familia_de(std::string_view arte) {
    static const std::map<std::string_view, void (*)(Solido&)> comuns = {
        {"LYCAN", lobisomem},
        {"CORREIO", caixa_de_correio},
        {"MAQUINA", maquina_de_pacotes},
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
        {"GATO", gato},
        {"GALINHA", galinha},
        {"CALDEIRAO", caldeirao},
        {"FOGUEIRA", fogueira},
        {"BOLHA", bolha},
        {"ENXAME", enxame},
    };
    static const std::map<std::string_view, void (*)(Solido&)> grandes = {
        {"ENGASGO", engasgo},   {"SALGROSSO", salgrosso},
        {"MELADA", melada},     {"SEMFOLEGO", semfolego},
        {"VAZANTE", vazante},   {"VENTANIA", ventania},
        {"NEVASCA", nevasca},   {"USURA", usura},
        {"MORVATH", morvath},   {"SENTINELA", sentinela},
        {"BURRO", burro},       {"CARROCA_LEVE", carroca_leve},
        {"CARROCA", carroca},   {"CARRO_DE_BOI", carro_de_boi},
        {"CARROCAO", carrocao}, {"CAVALO", cavalo},
    };
    if (const auto achada = comuns.find(arte); achada != comuns.end()) return {achada->second, false};
    if (const auto achada = grandes.find(arte); achada != grandes.end()) return {achada->second, true};
    return {};
}

namespace {

struct Corpo {
    Camada camada;
    bool tem_pernas;
    std::optional<Lugar> assento;
};

// `passo` is the frame of the walk, -1 standing.
Corpo desenhar(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia, Lado lado,
               int passo) {
    Solido m(roupas, aparencia, lado, familia.moldura());
    m.andar(passo);
    familia.desenhar(m);
    m.vestir();
    return {std::move(m.camada()), m.tem_pernas(), m.assento()};
}

}  // namespace

Camada desenhar_monstro(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                        Lado lado) {
    return desenhar(roupas, familia, aparencia, lado, -1).camada;
}

std::optional<Lugar> assento_de(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                                Lado lado) {
    return desenhar(roupas, familia, aparencia, lado, -1).assento;
}

Camada animar_coisa(const GuardaRoupa& roupas, const Familia& familia, int quadro) {
    return desenhar(roupas, familia, {}, Lado::Baixo, quadro).camada;
}

Camada animar_monstro(const GuardaRoupa& roupas, const Familia& familia, const Aparencia& aparencia,
                      Lado lado, std::string_view animacao, int quadro) {
    const bool anda = animacao == "walk" || animacao == "run";
    Corpo corpo = desenhar(roupas, familia, aparencia, lado, anda ? quadro : -1);
    // Whoever carries a rider keeps his back still.
    if (corpo.assento) return std::move(corpo.camada);
    return mover(corpo.camada, animacao, quadro, lado, corpo.tem_pernas);
}
