// build/robo ROTEIRO --fotos=PASTA plays the program as a person would and takes pictures. LEIAME.md tells
// what a script may say.
#include "motor/palco/robo.h"

#include <cstdio>
#include <cstdlib>
#include <optional>

#include "cliente/rede/rede.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "ferramentas/galeria/casa_propria.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "ferramentas/galeria/cenas/cenas.h"
#include "ferramentas/galeria/cenas/corte.h"
#include "ferramentas/galeria/cenas/cronica.h"
#include "ferramentas/galeria/cenas/duelo.h"
#include "ferramentas/galeria/cenas/historia.h"
#include "ferramentas/galeria/cenas/jornada.h"
#include "ferramentas/galeria/cenas/mestre.h"
#include "ferramentas/galeria/cenas/oficios.h"
#include "ferramentas/galeria/cenas/plateia.h"
#include "ferramentas/galeria/cenas/treino.h"
#include "ferramentas/galeria/galeria.h"
#include "ferramentas/galeria/linha_lenta.h"
#include "motor/arquivos/arquivos.h"

namespace {

// Plays the lines that somebody writes into that file as they come, until one says "fim". What went wrong is
// told, and he may go on.
void obedecer(Robo& robo, const std::string& arquivo, const Roteiro::Verbos& verbos,
              const std::string& fotos) {
    for (size_t lido = 0;;) {
        robo.quadros(1);
        const std::string tudo = ler_arquivo(arquivo).value_or("");
        const size_t fim = tudo.find('\n', lido);
        if (fim == std::string::npos) continue;
        const std::string linha = tudo.substr(lido, fim - lido);
        lido = fim + 1;
        if (linha == "fim") return;
        try {
            const bool deu = Roteiro::ler(linha, verbos).tocar(robo, fotos);
            std::printf("%s: %s\n", deu ? "done" : "failed", linha.c_str());
        } catch (const RoboPerdido& e) {
            std::printf("failed: %s: %s\n", linha.c_str(), e.what());
        }
    }
}

}  // namespace

int main(int argc, char** argv) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // what it tells is read while it plays
    Argumentos argumentos(argc, argv);
    std::string servidor = argumentos.valor("servidor-url");
    const std::string fotos = argumentos.valor("fotos").empty() ? "fotos" : argumentos.valor("fotos");
    std::optional<CasaPropria> casa;
    std::optional<LinhaLenta> lenta;
    if (const std::string banco = argumentos.valor("casa"); !banco.empty())
        servidor = casa.emplace(banco, argumentos.valor("teste-config")).endereco();
    if (const std::string ms = argumentos.valor("atraso"); !ms.empty())
        servidor =
            lenta.emplace(servidor, std::atoi(ms.c_str()), casa ? CasaPropria::agora : monotonico).endereco();
    // Where this game plays as a rule: whoever was here before is known again, although the house has another port.
    if (casa) dados().motor().dic_em("cliente").por("servidorUrl", servidor);
    double passo = CasaPropria::QUADRO_S;
    if (const std::string n = argumentos.valor("quadros"); !n.empty()) passo = 1 / std::atof(n.c_str());
    if (casa || lenta) argumentos = Argumentos({"--servidor-url=" + servidor});
    Roteiro::Verbos no_mundo = Aventura::verbos();
    no_mundo.merge(Historia::verbos());
    no_mundo.merge(Treino::verbos());
    no_mundo.merge(Cronica::verbos());
    no_mundo.merge(Plateia::verbos());
    no_mundo.merge(Oficios::verbos());
    no_mundo.merge(Jornada::verbos());
    no_mundo.merge(Duelo::verbos(argumentos.valor("servidor-url")));
    no_mundo.merge(Mestre::verbos(argumentos.valor("servidor-url")));
    no_mundo.merge(Corte::verbos(argumentos.valor("servidor-url")));
    no_mundo["obedecer"] = [verbos = no_mundo, fotos](Robo& robo, const Roteiro::Oque& oque) {
        obedecer(robo, oque.at(0), verbos, fotos);
    };
    const std::vector<CenaDoRobo> cenas{{"galeria", [](No& raiz) { raiz.criar<Galeria>(); }},
                                        {"jogo", [&](No& raiz) { cena_jogo(raiz, argumentos); }, no_mundo},
                                        {"hud", cena_hud}};
    const int codigo = robo_principal(argc, argv, cenas, [&casa, passo](Robo& robo) {
        if (!casa) return;
        robo.passo = passo;
        robo.relogio = [&casa](double s) { casa->passar(s); };
    });
    // A line tells its loop of all that comes, also that the server has gone: it ends before the house's loop does.
    rede().desconectar();
    Corte::dispensar();
    return codigo;
}
