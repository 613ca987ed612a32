/*
 * Turns ids, service names and display names into the ids of figures. Text passes through
 * nome_de_figura, which leaves only capitals, digits and single underscores, and the callers add
 * prefix and version. Numbers pass through volta, which wraps them into the looks that exist.
 * Nothing is remembered between calls, and the two service lists decide whether a thing, a
 * tradesperson or, failing both, a townsperson appears.
 */
#include "ferramentas/arte_figuras/elenco/elenco.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace {

constexpr int APARENCIAS_DE_OFICIO = 3;
constexpr int MORADORES = 24;

// The accented letters of Portuguese names are two bytes, C3 and one of these, in either case.
char sem_acento(unsigned char segundo) {
    // Upper and lower case differ only in this bit: Ç ends in 0x87 and ç in 0xa7, so both give C.
    const unsigned char c = segundo | 0x20;
    if (c >= 0xa0 && c <= 0xa5) return 'A';
    if (c == 0xa7) return 'C';
    if (c >= 0xa8 && c <= 0xab) return 'E';
    if (c >= 0xac && c <= 0xaf) return 'I';
    if (c == 0xb1) return 'N';
    if (c >= 0xb2 && c <= 0xb6) return 'O';
    if (c >= 0xb9 && c <= 0xbc) return 'U';
    return 0;
}

// The remainder of a negative number is negative in C++, hence the second round: -1 of 24 gives 23
// and then 24, while 0 and 24 both give 1.
int volta(int numero, int quantos) { return (numero % quantos + quantos) % quantos + 1; }

}  // namespace

std::string nome_de_figura(std::string_view texto) {
    std::string nome;
    for (size_t i = 0; i < texto.size(); ++i) {
        const auto c = static_cast<unsigned char>(texto[i]);
        char letra = std::isalnum(c) ? static_cast<char>(std::toupper(c)) : '_';
        if (c == 0xc3 && i + 1 < texto.size()) {
            // The second byte is used up together with the first; read again by itself it would
            // put a "_" after the letter.
            if (const char sem = sem_acento(static_cast<unsigned char>(texto[++i]))) letra = sem;
        }
        if (letra != '_' || (!nome.empty() && nome.back() != '_')) nome += letra;
    }
    while (nome.ends_with('_')) nome.pop_back();
    return nome;
}

std::string figura_de_pessoa(std::string_view id) { return "CHR_" + nome_de_figura(id) + "_v01"; }

const std::vector<std::string_view>& servicos_com_figura() {
    static const std::vector<std::string_view> servicos = {
        "mercado",   "ferreiro",    "cura",       "cozinha",      "obras",
        "entrega",   "porto",       "peixeiro",   "banco",        "leiloeiro",
        "joalheiro", "encantadora", "tecelagem",  "carpintaria",  "pergaminhos",
        "alquimia",  "troca",       "montaria",   "bencao",       "juri",
        "arena",     "estaleiro",   "hospedaria", "guildaMestre", "teleporte_capitais",
        "guarda",
    };
    return servicos;
}

const std::vector<std::string_view>& servicos_de_coisas() {
    static const std::vector<std::string_view> coisas = {"correio", "maquina", "caldeirao", "fogueira"};
    return coisas;
}

std::string figura_de_oficio(std::string_view servico, int cidade) {
    const auto tem = [&](const auto& lista) { return std::ranges::find(lista, servico) != lista.end(); };
    if (tem(servicos_de_coisas())) return "CHR_" + nome_de_figura(servico) + "_v01";
    // The spelling must match the list exactly, capitals included.
    if (!tem(servicos_com_figura())) return figura_de_morador(cidade);
    return "CHR_OFICIO_" + nome_de_figura(servico) + "_" +
           std::to_string(volta(cidade, APARENCIAS_DE_OFICIO)) + "_v01";
}

std::string figura_de_morador(int numero) {
    const std::string n = std::to_string(volta(numero, MORADORES));
    return "CHR_MORADOR_" + std::string(n.size() < 2 ? "0" : "") + n + "_v01";
}

std::string figura_de_monstro(std::string_view nome, std::string_view arte) {
    if (arte.starts_with("MOB_LYCAN_")) return std::string(arte);
    return "MOB_" + nome_de_figura(nome) + "_v01";
}

std::string figura_de_heroi(std::string_view classe, bool jovem) {
    return "CHR_HEROI_" + nome_de_figura(classe) + (jovem ? "_JOVEM" : "") + "_v01";
}
