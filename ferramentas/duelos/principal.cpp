// duelos: which class beats which. Two games on one server, each with a hero of that level in plain gear (duelista.h).
//
//   build/duelos 35                # each final class against each, eight times; in some minutes
//   build/duelos 35 mage druida 4  # one pair, fight by fight: what is left of the winner's life
//
// A class that wins 35 to 65 % altogether is fair: `game.pvp.balanco.danoPorClasseNivel` is where that is set. It plays
// with the tables in build/pacote.
#include <sys/socket.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "comum/frase.h"
#include "comum/js.h"
#include "ferramentas/base/paralelo.h"
#include "ferramentas/duelos/ringue.h"
#include "motor/arquivos/arquivos.h"

namespace {

constexpr int VEZES = 8;

// They change sides, and both are someone else for the next two fights.
void um_par(double nivel, const std::string& a, const std::string& b, int vezes) {
    int linha[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, linha) != 0) std::exit(1);
    if (fork() == 0) {
        close(linha[0]);
        return Canto().jogar(Linha(linha[1]));
    }
    close(linha[1]);
    Ringue ringue{Linha(linha[0])};
    for (int i = 0; i < vezes; ++i) {
        const bool troca = i % 2;
        const double resta = ringue.lutar(troca ? b : a, troca ? a : b, nivel, i / 2);
        std::printf("%.2f\n", troca ? -resta : resta);
        std::fflush(stdout);
    }
}

std::vector<std::string> classes() {
    std::vector<std::string> r;
    const Valor tabela = json_ou_nulo(ler_arquivo("build/pacote/dados/classes.json").value_or(""));
    for (const Valor& c : tabela["classes"].elementos())
        if (!JS::v(c["inicial"])) r.push_back(c["id"].texto());
    return r;
}

// The share of its fights that the first one wins.
double vencidas(const std::string& comando) {
    FILE* saida = popen(comando.c_str(), "r");
    double venceu = 0, lutou = 0, resta = 0;
    for (char linha[256]; saida && std::fgets(linha, sizeof linha, saida);)  // the server talks there as well
        if (std::sscanf(linha, "%lf", &resta) == 1) ++lutou, venceu += resta > 0 ? 1 : resta == 0 ? 0.5 : 0;
    if (saida) pclose(saida);
    return lutou > 0 ? venceu / lutou : NAN;
}

void todos(const std::string& programa, const std::string& nivel) {
    const std::vector<std::string> c = classes();
    const size_t n = c.size();
    std::vector<std::vector<double>> venceu(n, std::vector<double>(n, 0.5));
    para_cada_em_paralelo(n * n, [&](size_t i) {
        const size_t a = i / n, b = i % n;
        if (a >= b) return;
        venceu[a][b] = vencidas(frase("%s %s %s %s %s 2>/dev/null", programa, nivel, c[a], c[b], VEZES));
        venceu[b][a] = 1 - venceu[a][b];
    });
    for (size_t a = 0; a < n; ++a) {
        double soma = -0.5;
        std::printf("%-13s", c[a].c_str());
        for (size_t b = 0; b < n; soma += venceu[a][b++])
            std::printf(a == b ? "    ·" : " %4.0f", 100 * venceu[a][b]);
        std::printf("   altogether %3.0f %%\n", 100 * soma / static_cast<double>(n - 1));
    }
}

}  // namespace

int main(int argc, char** argv) {
    if (argc == 2) return todos(argv[0], argv[1]), 0;
    if (argc < 4) return std::fprintf(stderr, "duelos LEVEL [CLASS CLASS [TIMES]]\n"), 2;
    um_par(std::atof(argv[1]), argv[2], argv[3], argc > 4 ? std::atoi(argv[4]) : VEZES);
}
