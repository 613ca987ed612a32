// medir_classes: what heroes of each class make of their skills, which their numbers do not tell (jeitos.h). Somebody who
// plays well fights on a server that believes less and less, until it takes something from him. It plays with the tables
// in build/pacote.
//
//   build/medir_classes         # all classes, in a quarter of an hour: writes dados/rendimentos.json anew
//   build/medir_classes mage    # one of them: prints its line of that table
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>
#include <vector>

#include "comum/frase.h"
#include "comum/listas.h"
#include "ferramentas/base/paralelo.h"
#include "motor/arquivos/arquivos.h"
#include "testes/luta/luta.h"

namespace {

constexpr double PERDE = 0.02;  // the share of his damage that luck may cost him
constexpr double FINO = 20;     // steps from 1 to 2: luck lets nobody measure better
constexpr double VEZES_MAX = 3, DESPERDICIO_MAX = 0.6;

class Medidor : public Luta {
  public:
    explicit Medidor(const std::string& classe) {
        SetUp();
        tabelas_do_jogo();
        regras_de_combate();
        cls_ = com_id(dados().obter("classes")["classes"], classe);
    }
    ~Medidor() override { TearDown(); }

    // Whatever his talents, against one monster as against many.
    Valor medir() {
        const bool inicial = JS::v(cls_["inicial"]);
        const std::vector<double> niveis = inicial ? std::vector{10.0} : std::vector{30.0, 50.0};
        for (const double nivel : niveis) {
            const char* qual = nivel == 50 ? "aos50" : "aos30";
            for (const size_t jeito : {0, 1})
                for (const size_t quantos : {1, 5})
                    apertar(qual, VEZES_MAX, [&] { return luta(nivel, jeito, quantos); });
        }
        if (inicial) vale_.por("aos50", vale_["aos30"]);
        for (const size_t jeito : {0, 1})
            apertar("desperdicio", 0, [&] { return caca(niveis.back(), jeito); });
        return vale_;
    }

  private:
    void TestBody() override {}

    // Draws that number in as far as he loses nothing by it. `folgado` never takes anything from him.
    template <class Perde>
    void apertar(const char* qual, double folgado, const Perde& perde) {
        const auto basta = [&](double n) {
            vale_.por(qual, n);
            return perde() <= PERDE;
        };
        double justo = vale_[qual].real();
        if (basta(justo)) return;
        while (std::abs(folgado - justo) > 1.5 / FINO) {
            const double meio = std::round((justo + folgado) / 2 * FINO) / FINO;
            (basta(meio) ? folgado : justo) = meio;
        }
        vale_.por(qual, folgado);
    }
    void comecar(double nivel, size_t jeito) {
        dados().trocar("rendimentos", dic({{"classes", dic({{cls_["id"].vista(), vale_.clonar()}})}}));
        jogo->jogador->posicao = aqui;  // some skills take him away, and back
        viver(LONGO_MS);
        ser(cls_, jeito, nivel);
    }
    double perdeu() const { return cx->estado<HabilidadesServidor::Estado>().perdido; }
    void terminar(const std::vector<MobRef>& bando) {
        jogo->combate->limpar_alvo();
        for (const MobRef& m : bando) servidor->monstros->apagar(m);
    }
    // The share that the server takes of what he deals to a crowd that never falls.
    double luta(double nivel, size_t jeito, size_t quantos) {
        constexpr int VEZES = 3;  // nobody is always lucky
        double deu = 0, perdido = 0;
        for (int i = 0; i < VEZES; ++i) {
            comecar(nivel, jeito);
            const std::vector<MobRef> bando = bando_de(nivel, quantos);
            deu += lutar_bem(bando, skills_para(cls_, quantos));
            perdido += perdeu();
            terminar(bando);
        }
        return perdido / std::max(1.0, deu + perdido);
    }
    // … in a hunt, where the last blow is too large for its monster, and a burn ends with whom it burned.
    double caca(double nivel, size_t jeito) {
        constexpr double CACA_MS = 300000;
        comecar(nivel, jeito);
        servidor->vida->dar_mana(cx, 1e9);
        double deu = 0;
        for (const double fim = JS::agora() + CACA_MS; JS::agora() < fim;) {
            const std::vector<MobRef> um = bando_de(nivel, 1);
            um[0]->hp = um[0]->max = um[0]->t["hp"].real();
            deu += lutar(um, LISO_MS, [&] { jogar_bem(um[0], skills_para(cls_, 1)); });
            terminar(um);
        }
        return perdeu() / std::max(1.0, deu + perdeu());
    }

    Valor cls_, vale_ = dic({{"aos30", 1}, {"aos50", 1}, {"desperdicio", DESPERDICIO_MAX}});
};

// Its line of the table; nothing when it could not be measured.
std::string linha(const std::string& programa, const std::string& classe) {
    FILE* saida = popen(frase("%s %s 2>/dev/null", programa, classe).c_str(), "r");
    std::string r;
    for (char dita[256]; saida && std::fgets(dita, sizeof dita, saida);)  // the server talks there as well
        if (dita[0] == '"') r = dita;
    if (saida) pclose(saida);
    return r.substr(0, r.find('\n'));
}

// Each in a process of its own, side by side.
bool todas(const std::string& programa) {
    const std::vector<std::string> classes = Luta::classes_do_jogo();
    std::vector<std::string> linhas(classes.size());
    para_cada_em_paralelo(classes.size(), [&](size_t i) { linhas[i] = linha(programa, classes[i]); });
    std::string tabela;
    for (const std::string& l : linhas) {
        if (l.empty()) return false;
        tabela += (tabela.empty() ? "  " : ",\n  ") + l;
    }
    return gravar_arquivo("dados/rendimentos.json", "{\"classes\": {\n" + tabela + "\n}}\n");
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 2) return todas(argv[0]) ? 0 : 1;
    const Valor r = Medidor(argv[1]).medir();
    std::printf("\n\"%s\": {\"aos30\": %s, \"aos50\": %s, \"desperdicio\": %s}\n", argv[1],
                JS::texto(r["aos30"]).c_str(), JS::texto(r["aos50"]).c_str(),
                JS::texto(r["desperdicio"]).c_str());
}
