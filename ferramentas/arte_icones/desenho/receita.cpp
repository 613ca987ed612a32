#include <charconv>
#include <sstream>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/efeitos.h"

namespace icones {

Receita::Receita(std::string_view linha) {
    std::istringstream leitor{std::string(linha)};
    std::string escala_, palavra;
    leitor >> nome >> escala_ >> quadros >> tamanho;
    if (!leitor || quadros < 1 || quadros > 99 || tamanho < 1 || tamanho > 400)
        throw std::runtime_error("not an effect (recipe, colours, frames, size): " + std::string(linha));
    cor = escala(escala_);
    while (leitor >> palavra) {
        const size_t igual = palavra.find('=');
        if (igual == std::string::npos) throw std::runtime_error("setting without a value: " + palavra);
        com(palavra.substr(0, igual), palavra.substr(igual + 1));
    }
}

Receita& Receita::com(std::string_view chave, std::string_view valor) {
    mais_[std::string(chave)] = valor;
    return *this;
}

double Receita::num(std::string_view chave, double padrao) const {
    const auto achada = mais_.find(chave);
    if (achada == mais_.end()) return padrao;
    const std::string& texto = achada->second;
    double v = 0;
    const auto [fim, erro] = std::from_chars(texto.data(), texto.data() + texto.size(), v);
    if (erro != std::errc() || fim != texto.data() + texto.size())
        throw std::runtime_error("not a number: " + achada->first + "=" + texto);
    return v;
}

std::string Receita::palavra(std::string_view chave, std::string_view padrao) const {
    const auto achada = mais_.find(chave);
    return achada == mais_.end() ? std::string(padrao) : achada->second;
}

Sequencia efeito(std::string_view linha) { return efeito(Receita(linha)); }

Sequencia efeito(const Receita& r) {
    static const std::map<std::string_view, Sequencia (*)(const Receita&)> receitas = {
        {"corte", corte}, {"garras", garras}, {"impacto", impacto}, {"explosao", explosao}, {"fumaca", fumaca},
        {"projetil", projetil}, {"dardo", dardo}, {"queda", queda}, {"respingo", respingo}, {"mordida", mordida},
        {"anel_chao", anel_chao}, {"circulo_magico", circulo_magico}, {"poca", poca}, {"rachadura", rachadura},
        {"cristais", cristais}, {"raizes", raizes}, {"armadilha", armadilha}, {"pilar", pilar}, {"chamas", chamas},
        {"aura", aura}, {"folhas", folhas}, {"raio", raio}, {"redoma", redoma}, {"vortice", vortice},
        {"estrelas", estrelas},
    };
    const auto achada = receitas.find(r.nome);
    if (achada == receitas.end()) throw std::runtime_error("no effect recipe named " + r.nome);
    return achada->second(r);
}

}  // namespace icones
