// Arena is the table `eventos`: which games are played there, at what hour, and where on its field.
//
//   for (const auto& [id, jogo] : Arena::agora().jogos) …           // "guerra", "cacada"
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"
#include "servidor/mundo/posicao_salva.h"

struct Arena {
    struct Jogo {
        std::string nome, horario = "00:00", texto;
        std::vector<std::string> como;  // its rules, one a line
        double duracao_s = 300, contagem_s = 30, min = 2, max = 30, renascer_s = 5;
        // In the hunt: what a prey earns, how often, and what its fall is worth.
        double pontos_s = 4, pontos_divisor = 10, pontos_morto = -10, pontos_abate = 150;
        Valor premios = dic();  // by how it ended: {ouro, xp}
        Valor nascer;           // by side: [[dx, dy], …] in tiles from the middle of the field

        int comeca() const;  // minute of the day
        Valor premio(const std::string& resultado) const;
        void campos(auto&& f) {
            f.ou("nome", nome), f.ou("horario", horario), f.ou("texto", texto), f.ou("como", como);
            f.ou("duracaoSeg", duracao_s), f.ou("contagemSeg", contagem_s), f.ou("min", min),
                f.ou("max", max);
            f.ou("renascerSeg", renascer_s), f.ou("pontosSeg", pontos_s),
                f.ou("pontosDivisor", pontos_divisor);
            f.ou("pontosMorto", pontos_morto), f.ou("pontosAbate", pontos_abate);
            f.ou("premios", premios), f.ou("nascer", nascer);
        }
    };
    struct Campo {
        std::vector<double> centro{0, 0};  // tile
        double raio = 16, folga = 6;       // in tiles; who runs farther gains nothing by it
        void campos(auto&& f) {
            f.ou("centro", centro), f.ou("raioTiles", raio), f.ou("raioFolgaTiles", folga);
        }
    };

    std::string fuso = "America/Sao_Paulo", inscricao_onde, onde;
    double inscricao_min = 15;  // so long before a game players may sign up
    Campo campo;
    std::map<std::string, Jogo, std::less<>> jogos;

    void campos(auto&& f) {
        f.ou("fuso", fuso), f.ou("inscricaoMin", inscricao_min), f.ou("inscricaoOnde", inscricao_onde);
        f.ou("onde", onde), f.ou("campo", campo);
    }

    static const Arena& agora();  // good for the moment: keep no reference
    // Where the clocks of the arena's players stand.
    struct Hora {
        int64_t dia = 0;
        int minuto = 0;  // of that day
    };
    Hora hora(double ms) const;
    std::string relogio(double ms) const;  // "20:00"
    Vec2 centro() const;
    Vec2 nascer(const Jogo& jogo, std::string_view lado, size_t qual) const;
    double longe(double x, double y) const;  // tiles from its middle
};
