// The instruments of Orvanth: strings and bars that are struck, pipes, bows and throats that are held, and
// drums. Each is one line of numbers in instrumentos.txt.
#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

#include "ferramentas/som/sintese/camadas.h"
#include "ferramentas/som/sintese/som.h"

// Plucked or struck: tones that each die at their own speed.
struct Corda {
    std::vector<double> razoes, niveis;         // given for bars and bells; worked out for strings
    double toque = 0, escuro = 0, rigidez = 0;  // where a string is plucked, how dull and how stiff it is
    double soa = 1, agudos_morrem = 0;          // seconds at 220 Hz until it is silent
    std::vector<double> cursos;                 // strings sounding together, in cents
    double estalo = 0, estalo_hz = 1000, solta = 0.1;

    Estereo tocar(double hz, double segundos, double forca) const;
};

// Levels of the harmonics of a held tone.
struct Espectro {
    enum class Forma { Lista, Serra, Curva } forma = Forma::Lista;
    std::vector<double> valores;
};

// Blown, bowed or sung: the louder the moment, the brighter the tone.
struct Sopro {
    struct Ressonancia {
        double hz, ganho, oitavas;
    };
    Espectro suave, claro;
    std::vector<Ressonancia> corpo;
    double corte = 0;  // above it the tone is dull; 0: nowhere
    double ataque = 0.05, solta = 0.1;
    double vibrato_hz = 5, vibrato = 0, vibrato_espera = 0;
    double entra = 0, entra_em = 0.05;  // cents from which a note is approached, and how fast
    double ar = 0, ar_altura = 2;
    std::vector<double> musicos;  // players in unison, in cents

    Estereo tocar(double hz, double segundos, double forca) const;

  private:
    std::vector<float> volta(const Espectro& espectro, double hz) const;
};

// Adds a sine that dies by e every 1/`morre` seconds.
void somar_seno(Mono& som, size_t ate, double hz, double fase, double nivel, double morre);

class Orquestra {
  public:
    explicit Orquestra(const std::string& arquivo);

    bool tem(const std::string& instrumento) const {
        return afinados_.contains(instrumento) || eh_tambor(instrumento);
    }
    bool eh_tambor(const std::string& instrumento) const { return tambores_.contains(instrumento); }
    bool tem_batida(const std::string& tambor, char letra) const;

    Estereo nota(const std::string& instrumento, double tecla, double segundos, double forca) const;
    // No two hits of a hand are the same: there are a few takes of each.
    static constexpr int TOMADAS = 5;
    Mono batida(const std::string& tambor, char letra, int tomada) const;

  private:
    struct Afinado {
        std::variant<Corda, Sopro> timbre;
        double ganho = 1;
    };
    std::map<std::string, Afinado> afinados_;
    std::map<std::string, std::map<char, std::vector<Camada>>> tambores_;
};
