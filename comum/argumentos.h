// What the person who started the program asked for: "--porta=9000" or "--servidor" on the command line, and
// environment variables.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class Argumentos {
  public:
    Argumentos() = default;
    Argumentos(int argc, char** argv) : textos_(argv + (argc > 0), argv + argc) {}
    explicit Argumentos(std::vector<std::string> textos) : textos_(std::move(textos)) {}

    bool tem(std::string_view nome) const;           // "servidor": was "--servidor" given?
    std::string valor(std::string_view nome) const;  // "porta": the text after "--porta=", or ""

    void juntar(std::string texto) { textos_.push_back(std::move(texto)); }

  private:
    std::vector<std::string> textos_;
};

// "" when it is not set.
std::string ambiente(const char* nome);
