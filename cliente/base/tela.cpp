#include "cliente/base/tela.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "comum/argumentos.h"
#include "motor/palco/palco.h"

namespace {

constexpr bool TELEFONE =
#ifdef __ANDROID__
    true;
#else
    false;
#endif

// Keys that stand in brackets behind what they do.
constexpr const char* NOMEADAS[] = {" (F)", " (Espaço)", " (H)", " (I)", " (K)",
                                    " (L)", " (M)",      " (T)", " (V)"};

std::string& botao_no_lugar_de_f() {
    static std::string nome;
    return nome;
}

}  // namespace

bool em_telefone() { return TELEFONE; }
bool em_toque() { return TELEFONE || ambiente("ORV_TOQUE") == "1"; }

void chamar_f_de(std::string botao) { botao_no_lugar_de_f() = std::move(botao); }

std::string sem_teclas(std::string texto) {
    // Who holds a gamepad reads its button in place of F, on a phone too.
    const auto diz = [&botao = botao_no_lugar_de_f(), toque = em_toque()](std::string teclas,
                                                                          std::string dedos) {
        const size_t f = botao.empty() ? teclas.npos : teclas.find('F');
        if (f != teclas.npos) return teclas.replace(f, 1, botao);
        return toque ? dedos : teclas;
    };
    for (size_t abre = 0; (abre = texto.find('{', abre)) != texto.npos; ++abre) {
        const size_t ou = texto.find('|', abre), fecha = texto.find('}', abre);
        if (fecha == texto.npos || ou > fecha) continue;
        texto.replace(abre, fecha + 1 - abre,
                      diz(texto.substr(abre + 1, ou - abre - 1), texto.substr(ou + 1, fecha - ou - 1)));
    }
    for (const std::string tecla : NOMEADAS)
        if (const std::string agora = diz(tecla, ""); agora != tecla)
            for (size_t onde; (onde = texto.find(tecla)) != texto.npos;)
                texto.replace(onde, tecla.size(), agora);
    return texto;
}

double dpr() {
    if (const std::string v = ambiente("ORV_DPR"); !v.empty()) return std::max(0.5, std::atof(v.c_str()));
    return !TELEFONE && em_toque() ? 3 : 1;
}

Vec2 tela_css() { return palco().pixels() / dpr(); }
