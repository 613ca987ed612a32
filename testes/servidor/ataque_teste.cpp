// Somebody who writes his own game asks for everything, and for nothing that makes sense.
#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>
#include <sstream>

#include "comum/dados.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/arquivos/arquivos.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "testes/casa/elenco.h"

namespace {

// What requests read.
constexpr const char* CHAVES =
    "aba acao aceitar agua alvo anexos asset assunto auto aux barco base bronze busca canal carga cargo categoria "
    "chefe classe codigo config crop culpado d dados de dir dono email enc encadeada estado faccao fazenda fazendas "
    "forcar frac g gema hab horas hp i id idx infinito item itemId itens ix iy j k key kind l lado limite loja lote "
    "lugar mana mapa minimo modo motivo n naoRegredir nick nivel nivelMax nivelMin nome nota npc oid on onde ouro "
    "out pagina papel par para pedra perfeita perg persId perto pkg poca ponto posto precoUnit qtd rapido raridade "
    "receita ref regiao resp s senha servico slot slots spot t tag texto tipo titulo token toques trilha tx ty val "
    "valor veic veiculo ver versao vezes x xp y";

// These he may ask for, and then he is somebody else, or gone.
constexpr std::string_view ADEUS[] = {"conta:convidado", "conta:sair", "pers:apagar"};

// All that players may ask for, as the lists in the server's source name it.
std::set<std::string> pedidos() {
    // Finds entries such as {"pers:apagar", &... or um("ping", {... and captures the name. A name
    // may have one colon at most, so those with two are not collected.
    static const std::regex PEDIDO(R"re((?:\{|\bum\()"(\w+(?::\w+)?)",\s*[&{])re");
    std::set<std::string> r;
    // The path is relative, so the test has to run from the folder that holds the sources. A
    // missing folder makes the iterator throw.
    for (const auto& arquivo : std::filesystem::recursive_directory_iterator("servidor")) {
        if (arquivo.path().extension() != ".h" && arquivo.path().filename() != "pedidos.cpp") continue;
        // A file that cannot be read counts as empty. `texto` must live as long as the iterators,
        // which point into it.
        const std::string texto = ler_arquivo(arquivo.path()).value_or("");
        for (std::sregex_iterator p(texto.begin(), texto.end(), PEDIDO), fim; p != fim; ++p)
            r.insert((*p)[1]);
    }
    return r;
}

// Floods the server with senseless messages and measures whether anybody gains by it. `absurdos`
// supplies the values, `dizer` sends them, and `riqueza` is compared before and after.
class AtaqueTeste : public Elenco {
  protected:
    // 9007199254740993 is 2^53 + 1, the first whole number that a double cannot hold, and "1e999"
    // overflows one when it is read as a number. The last list names the same place twice, for
    // code that expects each place once.
    static std::vector<Valor> absurdos() {
        const Valor lugar = dic({{"id", -1}, {"slot", 0}, {"qtd", -5}, {"x", 1e308}});
        return {Valor(),
                true,
                -1,
                0.5,
                1e308,
                9007199254740993,
                "",
                "0",
                "-1",
                "1e999",
                "'; DROP TABLE contas; --",
                std::string(200, 'x'),
                lista(),
                dic(),
                lista({lista({Valor()})}),
                lista({lugar, lugar})};
    }
    // All he says in one breath, and what was answered.
    std::vector<Valor> dizer(Visita& quem, const std::string& tipo, const std::vector<Valor>& mensagens) {
        // Shared with the coroutines, each of which holds its own reference, so an answer that
        // comes after this method has returned still has somewhere to go.
        const auto respostas = std::make_shared<std::vector<Valor>>();
        // Started without waiting, so the requests are under way together. The ping after them
        // shows that the line still works.
        for (const Valor& m : mensagens) laco().iniciar(perguntar(&quem.rede, tipo, m, respostas));
        EXPECT_TRUE(quem.pedir("ping")["ok"].logico()) << tipo;
        return *respostas;
    }
    // Adds coins, bank and the number of things in five stores. It is no price, only a number that
    // must not grow.
    double riqueza(const Heroi& h) {
        const Valor& ch = conexao(h)->ch;
        double n = RegrasItens::bronze(ch) + ch["bank"].real();
        for (const char* onde : {"inventory", "bankItems", "houseChest", "shipHold", "vehicleCargo"})
            for (const Valor& lugar : ch[onde].elementos())
                if (lugar.eh_dic()) n += RegrasItens::quantos(lugar);
        return n;
    }

  private:
    // A coroutine outlives the call that starts it. Type and message are therefore taken by value,
    // while `rede` is a bare pointer and must stay alive until the answer.
    static Tarefa<void> perguntar(Rede* rede, std::string tipo, Valor m,
                                  std::shared_ptr<std::vector<Valor>> respostas) {
        const Valor r = co_await rede->pedir(tipo, m);
        respostas->push_back(r);
    }
};

}  // namespace

TEST_F(AtaqueTeste, NonsenseBringsNobodyDownAndNobodyAnything) {
    const Valor regras = dados().obter("servidor");
    // Raised before abrir(), or the limit on messages would cut the flood short.
    regras["rede"].por("mensagensPorSegundo", 1e6), regras["rede"].por("rajada", 1e6);
    regras["seguranca"].por("npcPerto", dic({{"ativo", false}}));  // people serve him wherever he is
    abrir();
    Heroi lia, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    // Both get something that could be spent, doubled or lost.
    for (const Heroi* h : {&lia, &rui})
        servidor->mex->mexer(h->id, [](const Valor& ch) {
            RegrasItens::receber(ch, 1000);
            RegrasItens::por(ch["inventory"], "ITM_ERVA_v01", 50);
        });
    // Rui lies dead, so each request meets a living character, a dead one and a visitor without an
    // account.
    servidor->vida->morrer(conexao(rui), "um teste");
    Visita ninguem;  // has not even an account
    ASSERT_TRUE(ninguem.entrar(servidor->porta()));

    std::vector<Valor> mensagens = absurdos();
    for (const Valor& v : absurdos()) {
        // Each value is sent bare and also under every key at once. 16 values make 32 messages for
        // each person and request.
        const Valor m = dic();
        std::istringstream chaves(CHAVES);
        for (std::string chave; chaves >> chave;) m.por(chave, v);
        mensagens.push_back(m);
    }
    const std::set<std::string> todos = pedidos();
    // If the pattern no longer fitted the sources, the loop below would run over nothing and pass.
    ASSERT_GT(todos.size(), 200);
    for (const std::string& tipo : todos) {
        if (std::ranges::find(ADEUS, tipo) != std::end(ADEUS)) continue;
        // Measured anew for each request, so a failure names the one that gave something away.
        const double tinha = riqueza(lia) + riqueza(rui);
        for (Visita* quem : std::initializer_list<Visita*>{&lia, &rui, &ninguem})
            for (const Valor& r : dizer(*quem, tipo, mensagens))
                EXPECT_NE(r["erro"].vista(), "Erro no servidor.") << tipo;
        // Has to come before `riqueza`, which reads both connections.
        ASSERT_TRUE(conexao(lia) && conexao(rui)) << tipo;
        EXPECT_LE(riqueza(lia) + riqueza(rui), tinha) << tipo;
    }
}
