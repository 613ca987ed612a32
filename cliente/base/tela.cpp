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

// The longer ones first.
constexpr std::pair<std::string_view, std::string_view> PARA_DEDOS[] = {
    {"aperte F (ou toque nele)", "toque nele"},
    {"Aperte F perto dele", "Toque nele"},
    {"Aperte F", "Toque no botão"},
    {"aperte F", "toque no botão"},
    {"aperte V (Veículos)", "abra Veículos no menu"},
    {"aperte V", "abra o menu"},
    {"F perto da terra desembarca", "perto da terra um botão desembarca"},
    {"F desce do veículo", "desça antes"},
    {"F = descer.", "Um botão desce."},
    {"F (ou toque) para", "toque nele para"},
    {", ou Esc, cancela", " cancela"},
    {"F ou toque no verde", "toque no verde"},
    {"F ou toque", "Toque"},
    {"Plante com F", "Toque numa marca verde e plante"},
    {"Escada: F pra", "Toque na escada pra"},
    {"o mapa M", "o mapa"},
    {"a tecla T", "o botão de teleporte"},
    {"(T leva", "(o botão de teleporte leva"},
    {"Enter para", "Toque para"},
    {"Clique num", "Toque num"},
    {"clique no", "toque no"},
    {"clique pra", "toque pra"},
    {"clicando nela", "tocando nela"},
    {" (tecla U)", ""},
    {" (F)", ""},
    {" (Espaço)", ""},
    {" (T)", ""},
    {" (V)", ""},
    {" (I)", ""},
    {" (K)", ""},
    {" (L)", ""},
    {" (M)", ""},
    {" (H)", ""},
};

std::string& botao_no_lugar_de_f() {
    static std::string nome;
    return nome;
}

}  // namespace

bool em_telefone() { return TELEFONE; }
bool em_toque() { return TELEFONE || ambiente("ORV_TOQUE") == "1"; }

void chamar_f_de(std::string botao) { botao_no_lugar_de_f() = std::move(botao); }

std::string sem_teclas(std::string texto) {
    const std::string& f = botao_no_lugar_de_f();
    if (!f.empty())
        for (const auto& [tecla, dedo] : PARA_DEDOS)
            if (const size_t letra = tecla.find('F'); letra != tecla.npos)
                for (size_t onde; (onde = texto.find(tecla)) != texto.npos;)
                    texto.replace(onde + letra, 1, f);
    if (!em_toque()) return texto;
    for (const auto& [tecla, dedo] : PARA_DEDOS)
        for (size_t onde; (onde = texto.find(tecla)) != std::string::npos;)
            texto.replace(onde, tecla.size(), dedo);
    return texto;
}

double dpr() {
    if (const std::string v = ambiente("ORV_DPR"); !v.empty()) return std::max(0.5, std::atof(v.c_str()));
    return !TELEFONE && em_toque() ? 3 : 1;
}

Vec2 tela_css() { return palco().pixels() / dpr(); }
