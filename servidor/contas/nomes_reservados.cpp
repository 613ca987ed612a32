#include "servidor/contas/nomes_reservados.h"

#include <algorithm>
#include <string>

#include "comum/dados.h"
#include "comum/texto.h"
#include "servidor/banco/banco.h"

namespace {

// As it looks at first sight: without accents and spaces, an l like an i, "rn" like an m, a consonant written twice
// like one. Digits are none, or letters as well.
std::string vulto(std::string_view nome, bool digitos_sao_letras) {
    constexpr std::string_view LETRAS = "oi?eas?t??", VOGAIS = "aeiou";
    std::string r;
    for (const char c : texto::sem_acentos(nome)) {
        const bool digito = c >= '0' && c <= '9';
        if (c == ' ' || (digito && !digitos_sao_letras)) continue;
        const char vista = digito ? LETRAS[static_cast<size_t>(c - '0')] : c == 'l' ? 'i' : c;
        if (vista == 'n' && r.ends_with('r'))
            r.back() = 'm';
        else if (!r.ends_with(vista) || VOGAIS.find(vista) != VOGAIS.npos)
            r += vista;
    }
    return r;
}

bool parece(std::string_view nome, std::string_view outro) {
    return vulto(nome, false) == vulto(outro, false) || vulto(nome, true) == vulto(outro, true);
}

// Its first word and its last one; a capital letter begins one too, as in "JoaoAdmin" and "GMJoao".
std::pair<std::string_view, std::string_view> pontas(std::string_view nome) {
    const auto grande = [&](size_t i) { return i < nome.size() && nome[i] >= 'A' && nome[i] <= 'Z'; };
    const auto pequena = [&](size_t i) {
        return i < nome.size() && static_cast<unsigned char>(nome[i]) > '9' && !grande(i);
    };
    const auto comeca = [&](size_t i) {
        return nome[i - 1] == ' ' || (grande(i) && (!grande(i - 1) || pequena(i + 1)));
    };
    size_t primeira = nome.size(), ultima = 0;
    for (size_t i = 1; i < nome.size(); ++i)
        if (comeca(i)) primeira = std::min(primeira, i), ultima = i;
    return {nome.substr(0, primeira), nome.substr(ultima)};
}

}  // namespace

bool nome_reservado(std::string_view nome) {
    const Valor regras = dados().obter("servidor")["personagem"];
    const std::string_view contem = regras["reservadoRegex"].vista();
    if (!contem.empty() &&
        (texto::casa(vulto(nome, false), contem) || texto::casa(vulto(nome, true), contem)))
        return true;
    const auto [primeira, ultima] = pontas(nome);
    return std::ranges::any_of(regras["nomesReservados"].elementos(), [&](const Valor& n) {
        return parece(nome, n.vista()) || parece(primeira, n.vista()) || parece(ultima, n.vista());
    });
}

std::string em_qualquer_caixa(std::string_view texto) {
    std::string r;
    for (size_t i = 0; i < texto.size(); ++i) {
        std::string letra(1, texto[i]);
        if (letra == "\xC3" && i + 1 < texto.size()) letra += texto[++i];  // À to ÿ
        std::string outra = letra;
        outra.back() ^= 0x20;  // small letters stand 32 behind their capitals
        if (texto::minusculo(letra) == texto::minusculo(outra))
            r += "[" + letra + outra + "]";
        else
            r += letra == "*" || letra == "?" || letra == "[" ? "[" + letra + "]" : letra;
    }
    return r;
}

int64_t quem_se_chama(Banco& banco, std::string_view tabela, std::string_view nome) {
    const std::string ids = "SELECT id FROM " + std::string(tabela) + " WHERE nome ";
    const auto acento =
        std::ranges::find_if(nome, [](char c) { return static_cast<unsigned char>(c) >= 0x80; });
    const Valor id = banco.valor(ids + "= ?", {nome});
    if (!id.nulo() || acento == nome.end()) return id.inteiro();
    // Only those who begin alike, up to the first accent: whispers would else search a hundred thousand names each.
    const std::string comeco(nome.begin(), acento);
    return banco
        .valor(ids + "GLOB ? AND nome BETWEEN ? AND ?",
               {em_qualquer_caixa(nome), comeco + "\u0080", comeco + "\U0010FFFF"})
        .inteiro();
}
