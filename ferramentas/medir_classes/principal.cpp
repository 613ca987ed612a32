// medir_classes: what heroes of each class make of their skills, which their numbers do not tell (jeitos.h). Somebody who
// plays well fights on a server that believes less and less, until it takes something from him. It plays with the tables
// in build/pacote.
//
//   build/medir_classes         # all classes, in some minutes: writes dados/rendimentos.json anew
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
#include "servidor/ficha/status_vivo.h"
#include "testes/luta/luta.h"

namespace {

constexpr double PERDE = 0.04;  // the share of his damage that luck may cost him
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

    Valor medir() {
        const bool inicial = JS::v(cls_["inicial"]);
        const double nivel = inicial ? 10 : 50;  // the highest one at which he is measured
        vezes("aos30", inicial ? nivel : 30);
        if (inicial)
            vale_.por("aos50", vale_["aos30"]);
        else
            vezes("aos50", nivel);
        const double sobrou = std::min({sobra(nivel, 0), sobra(nivel, 1), DESPERDICIO_MAX});
        vale_.por("desperdicio", std::floor(sobrou * FINO) / FINO);
        return vale_;
    }

  private:
    void TestBody() override {}

    // The smallest number there with which he loses nothing, whatever his talents, against one as against many.
    void vezes(const char* qual, double nivel) {
        for (const size_t jeito : {0, 1})
            for (const size_t quantos : {1, 5}) {
                const auto basta = [&](double n) {
                    vale_.por(qual, n);
                    return luta(nivel, jeito, quantos) <= PERDE;
                };
                double de = vale_[qual].real(), ate = VEZES_MAX;
                if (basta(de)) continue;
                while (ate - de > 1.5 / FINO) {
                    const double meio = std::round((de + ate) / 2 * FINO) / FINO;
                    (basta(meio) ? ate : de) = meio;
                }
                vale_.por(qual, ate);
            }
    }
    void comecar(double nivel, size_t jeito) {
        dados().trocar("rendimentos", dic({{"classes", dic({{cls_["id"].vista(), vale_.clonar()}})}}));
        jogo->jogador->posicao = aqui;  // some skills take him away, and back
        viver(LONGO_MS);
        ser(cls_, jeito, nivel);
    }
    // What the server took of what he dealt, as a share.
    double terminar(double deu) {
        const double perdido = cx->estado<HabilidadesServidor::Estado>().perdido;
        jogo->combate->limpar_alvo();
        viver(LONGO_MS);
        return perdido / std::max(1.0, deu + perdido);
    }
    // … in a fight with a crowd that never falls.
    double luta(double nivel, size_t jeito, size_t quantos) {
        comecar(nivel, jeito);
        const std::vector<MobRef> todos = bando_de(nivel, quantos);
        const double perde = terminar(lutar_bem(todos, skills_para(cls_, quantos)));
        for (const MobRef& m : todos) servidor->monstros->apagar(m);
        return perde;
    }
    // What is left of his casts after a hunt, as a share of what went into his monsters: the last blow was too large, a burn
    // ended with whom it burned.
    double sobra(double nivel, size_t jeito) {
        constexpr double CACA_MS = 120000, VIDA = 20;  // so many plain blows does each take
        const std::vector<Valor> skills = skills_para(cls_, 1);
        comecar(nivel, jeito);
        const Valor st = status_vivo(cx);
        servidor->vida->dar_mana(cx, 1e9);
        double custou = 0;
        for (const double fim = JS::agora() + CACA_MS; JS::agora() < fim;) {
            const MobRef m = bando_de(nivel, 1)[0];
            m->hp = m->max = VIDA * rendimento(cx->ch, st).golpe;
            custou += lutar({m}, LISO_MS, [&] { jogar_bem(m, skills); }) / passa_da_armadura(st, m->t, nivel);
            jogo->combate->limpar_alvo();
            servidor->monstros->apagar(m);
        }
        const double tem = cx->estado<HabilidadesServidor::Estado>().guardado;
        terminar(1);
        return tem / std::max(1.0, custou);
    }

    Valor cls_, vale_ = dic({{"aos30", 1}, {"aos50", 1}, {"desperdicio", 0}});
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
