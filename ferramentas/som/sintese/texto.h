// The workshop's texts: lines of words, where "# " begins a comment and key=value words describe a sound. A
// mistake is reported with its file and line, so that whoever writes music finds it at once.
#pragma once

#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct Lugar {
    std::string arquivo;
    int linha = 0;
};

class ErroDeTexto : public std::runtime_error {
  public:
    ErroDeTexto(const Lugar& lugar, const std::string& falta);  // "file:line: what is wrong"
};

struct Linha {
    Lugar lugar;
    std::string texto;
};

// Lines that say something, without their comments.
std::vector<Linha> ler_linhas(const std::string& arquivo);
std::vector<std::string> palavras(std::string_view texto);
std::vector<std::string> separar(std::string_view texto, char onde);
// "1.5" or "3/4".
double numero(std::string_view texto, const Lugar& lugar);

// The key=value words of one line.
class Campos {
  public:
    Campos(const std::vector<std::string>& palavras, Lugar lugar);

    const Lugar& lugar() const { return lugar_; }
    bool tem(const std::string& chave) const { return valores_.contains(chave); }
    std::string texto(const std::string& chave, const std::string& padrao = {});
    double real(const std::string& chave, double padrao);
    std::vector<double> lista(const std::string& chave, std::vector<double> padrao = {}, char entre = ',');
    // As `lista`, but the key must be there, with at least so many numbers.
    std::vector<double> exigida(const std::string& chave, size_t quantos, char entre = ',');
    // A key that nobody asked for is a misspelt one.
    void acabar() const;

  private:
    std::map<std::string, std::string> valores_;
    std::set<std::string> pedidos_;
    Lugar lugar_;
};
