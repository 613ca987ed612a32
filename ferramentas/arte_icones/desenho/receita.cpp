#include <algorithm>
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

namespace {

// Copies every frame onto a canvas that holds both sequences, their points one over the other.
struct Moldura {
    double esquerda = 0, direita = 0, acima = 0, abaixo = 0;

    explicit Moldura(std::initializer_list<const Sequencia*> todas) {
        for (const Sequencia* s : todas)
            for (const Quadro& q : *s) {
                esquerda = std::max(esquerda, std::ceil(q.ponto().x));
                direita = std::max(direita, std::ceil(q.largura() - q.ponto().x));
                acima = std::max(acima, std::ceil(q.ponto().y));
                abaixo = std::max(abaixo, std::ceil(q.altura() - q.ponto().y));
            }
    }
    Quadro vazio() const {
        return {static_cast<int>(esquerda + direita), static_cast<int>(acima + abaixo), esquerda, acima};
    }
    void por(Quadro& em, const Quadro& q) const {
        em.colar(q, arredondar(esquerda - q.ponto().x), arredondar(acima - q.ponto().y));
    }
};

Sequencia sobrepor(const Sequencia& a, const Sequencia& b) {
    const Moldura m({&a, &b});
    Sequencia s;
    for (size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
        Quadro& q = s.emplace_back(m.vazio());
        if (i < a.size()) m.por(q, a[i]);
        if (i < b.size()) m.por(q, b[i]);
    }
    return s;
}

Sequencia seguir(const Sequencia& a, const Sequencia& b) {
    const Moldura m({&a, &b});
    Sequencia s;
    for (const Sequencia* parte : {&a, &b})
        for (const Quadro& q : *parte) m.por(s.emplace_back(m.vazio()), q);
    return s;
}

// The settings that every recipe knows.
Sequencia ajustar(Sequencia s, const Receita& r) {
    const int de = std::clamp(r.inteiro("de", 0), 0, static_cast<int>(s.size()) - 1);
    const int ate =
        std::clamp(r.inteiro("ate", static_cast<int>(s.size())), de + 1, static_cast<int>(s.size()));
    s = Sequencia(s.begin() + de, s.begin() + ate);
    if (r.tem("inverte")) std::ranges::reverse(s);
    for (Quadro& q : s) {
        if (r.tem("vira")) {
            q.espelhar();
            q.mover_ponto(q.largura() - 2 * q.ponto().x, 0);
        }
        q.mover_ponto(-r.num("dx", 0), -r.num("dy", 0));
    }
    if (const int espera = r.inteiro("espera", 0)) {
        const Quadro vazio(s[0].largura(), s[0].altura(), s[0].ponto().x, s[0].ponto().y);
        s.insert(s.begin(), static_cast<size_t>(espera), vazio);
    }
    return s;
}

}  // namespace

Sequencia efeito(std::string_view linha) {
    if (const size_t depois = linha.find(" > "); depois != std::string_view::npos)
        return seguir(efeito(linha.substr(0, depois)), efeito(linha.substr(depois + 3)));
    if (const size_t junto = linha.rfind(" + "); junto != std::string_view::npos)
        return sobrepor(efeito(linha.substr(0, junto)), efeito(linha.substr(junto + 3)));
    const Receita r(linha);
    return ajustar(efeito(r), r);
}

Sequencia efeito(const Receita& r) {
    static const std::map<std::string_view, Sequencia (*)(const Receita&)> receitas = {
        {"corte", corte},
        {"garras", garras},
        {"impacto", impacto},
        {"explosao", explosao},
        {"fumaca", fumaca},
        {"projetil", projetil},
        {"dardo", dardo},
        {"queda", queda},
        {"respingo", respingo},
        {"mordida", mordida},
        {"anel_chao", anel_chao},
        {"circulo_magico", circulo_magico},
        {"poca", poca},
        {"rachadura", rachadura},
        {"cristais", cristais},
        {"raizes", raizes},
        {"armadilha", armadilha},
        {"pilar", pilar},
        {"chamas", chamas},
        {"aura", aura},
        {"folhas", folhas},
        {"raio", raio},
        {"redoma", redoma},
        {"vortice", vortice},
        {"portal", portal},
        {"estrelas", estrelas},
        {"coisa", coisa},
        {"fera", fera},
        {"ave", ave},
        {"serpente", serpente},
        {"chuva", chuva},
        {"enxame", enxame},
        {"grilhoes", grilhoes},
        {"malha", malha},
        {"fio", fio},
        {"elos", elos},
        {"petalas", petalas},
        {"onda", onda},
        {"maos", maos},
        {"espiras", espiras},
        {"rasto", rasto},
        {"esteira", esteira},
    };
    const auto achada = receitas.find(r.nome);
    if (achada == receitas.end()) throw std::runtime_error("no effect recipe named " + r.nome);
    return achada->second(r);
}

}  // namespace icones
