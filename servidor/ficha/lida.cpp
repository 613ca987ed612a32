/*
 * Sums up amounts by type and thing on the connection, and turns them into one log row when the
 * type is due.
 */
#include "servidor/ficha/lida.h"

#include <map>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/banco/banco.h"

namespace {

constexpr double ANOTAR_MS = 5 * MINUTO_MS;

// By type, what has come together since that was written down last.
struct Lida {
    static constexpr bool DO_PERSONAGEM = true;
    struct Parte {
        std::map<std::string, double> quantos;
        double desde = 0;
    };
    std::map<std::string, Parte> partes;
};

}  // namespace

void anotar_lida(Banco& banco, const Conexao::Ref& cx, const std::string& tipo, const std::string& o_que,
                 double quantos) {
    Lida::Parte& parte = cx->estado<Lida>().partes[tipo];
    parte.quantos[o_que] += quantos;
    // `desde` starts at 0, which makes the first call due at once. A clock set back before `desde`
    // also writes, instead of waiting until it has caught up. No timer runs: sums wait for the
    // next call of their type.
    if (JS::agora() - parte.desde < ANOTAR_MS && JS::agora() >= parte.desde) return;
    std::string tudo;
    for (const auto& [qual, n] : parte.quantos) tudo += frase("%s%s× %s", tudo.empty() ? "" : ", ", n, qual);
    banco.registrar(cx, tipo, frase("%s: %s", cx->pers->nome, tudo));
    parte = {{}, JS::agora()};
}
