// Food and potions are found by what they do.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/oficios/receitas.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

using namespace kit;

namespace {

// The two healing keys are made up in `efeitos`, so their names stand here. Other keys are looked
// up in the game data, and one without a name there is shown as it is.
std::string nome_do_efeito(const std::string& k) {
    if (k == "curaVida") return "Vida (recupera)";
    if (k == "curaMana") return "Mana (recupera)";
    return JS::ou(dados().obter("game")["comidas"]["tipos"][k]["nome"], std::string_view(k));
}

// A dish gives its main effect first and then those under "mais". A potion gives one: health if it
// heals any, otherwise mana. What has neither gives an empty list.
std::vector<Aba> efeitos(const Valor& receita) {
    const Valor def = RegrasItens::def(receita["out"].vista());
    std::vector<Aba> l;
    const auto mais = [&](const std::string& k) { l.push_back({k, nome_do_efeito(k)}); };
    if (const Valor& comida = def["comida"]; comida.eh_dic()) {
        mais(comida["k"].texto());
        for (const Valor& outro : comida["mais"].elementos()) mais(outro["k"].texto());
    } else if (const Valor& cura = def["heal"]; cura.eh_dic()) {
        mais(JS::v(cura["hp"]) ? "curaVida" : "curaMana");
    }
    return l;
}

std::string texto_do_efeito(const Valor& def) {
    constexpr double SEM_FIM = 999, ATE = 60;
    if (const Valor& h = def["heal"]; h.eh_dic()) {
        // From 20 to 40 reads "(Nv 20–40)"; with an upper level of 999 it becomes "(Nv 20+)". A
        // missing upper level counts as 60.
        const double ate = JS::ou(def["nivelMax"], ATE);
        return frase("Recupera %s%% da %s (Nv %s%s)", JS::ou(h["hp"], h["mana"]),
                     JS::v(h["hp"]) ? "vida" : "mana", JS::ou(def["nivelMin"], 1.0),
                     ate >= SEM_FIM ? "+" : frase("–%s", ate));
    }
    // "Torta: +5% de vida por 30 minutos."
    std::string d = def["desc"].texto();
    // Keeps what follows the first ": ", here "+5% de vida por 30 minutos". A description without
    // one gives no text, and `sobre` then leaves the line out.
    if (const size_t de = d.find(": "); de == std::string::npos)
        d.clear();
    else
        d.erase(0, de + 2);
    if (d.ends_with('.')) d.pop_back();
    return d;
}

std::string comidas_que_valem() {
    std::vector<std::string> r;  // a dish may do several things
    // Minutes are rounded up, so 90 seconds read as 2 min. Doubles are found by the finished text:
    // two entries merge when both name and minutes agree.
    for (const Valor& b : estado().character["buffsServidor"].elementos())
        if (const double falta = b["until"].real() - JS::agora(); JS::v(b["comida"]) && falta > 0)
            if (std::string dito = frase("%s (%d min)", b["nome"], std::ceil(falta / MINUTO_MS));
                std::ranges::find(r, dito) == r.end())
                r.push_back(std::move(dito));
    return texto::juntos(r, " · ");
}

void sobre(Coluna& em, const Valor& def) {
    if (const std::string x = texto_do_efeito(def); !x.empty()) rot(em, x, 15, OURO, 800).quebrar();
    if (const std::string x = comidas_que_valem(); !x.empty())
        rot(em, frase("Ativos: %s", x), 12, CIANO, 700).quebrar();
}

}  // namespace

// `dito` copies the pointer to a literal, so it outlives this call. Three give "Cozinhou: 3× …", a
// single one goes without the number.
Oficina oficina_de_comida(bool pocoes) {
    const char* verbo = pocoes ? "Preparou" : "Cozinhou";
    const auto dito = [verbo](double qtd, const std::string& nome) {
        return frase("%s: %s%s.", verbo, qtd > 1 ? frase("%s× ", qtd) : "", nome);
    };
    return {pocoes ? "POÇÕES" : "COMIDAS", pocoes ? "⚗ PREPARAR" : "🍲 COZINHAR", efeitos, dito, sobre};
}
