// The automated player's door into a test server, and the closed door of a restore.
#include "servidor/teste/adaptador_teste.h"

#include "comum/dados.h"
#include "motor/valores/json.h"
#include "servidor/jogo/coleta/coleta_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "testes/casa/elenco.h"

namespace {

// campos hands f each field with its name and a reference to it. Those names are the keys in paths
// such as ["vida", "hp"] and in the JSON that teste:conexoes returns.
struct EstadoDeVida {
    double hp = 10;
    bool morto = false;
    std::map<std::string, int> pend;
    void campos(auto&& f) { f("hp", hp), f("morto", morto), f("pend", pend); }
};

struct Vida_ {
    int max_agora(const Conexao::Ref& cx, int mais) const { return (cx ? 100 : 0) + mais; }
    // Reference and text are taken by value because the coroutine sleeps for a frame, and
    // references to the caller's arguments could be dead when it wakes.
    Tarefa<std::string> morrer(Conexao::Ref cx, std::string causa) {
        co_await proximo_quadro();
        cx->estado<EstadoDeVida>().morto = true;
        co_return causa;
    }
};

}  // namespace

class Adaptador : public Casa {};
class Robo : public Elenco {};

TEST_F(Adaptador, DoesNotExistOnAnOrdinaryServer) {
    // Opened without a test configuration, so no teste: route is registered.
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    EXPECT_EQ(j.pedir("teste:admin")["erro"], Valor("Pedido desconhecido: teste:admin"));
}

TEST_F(Adaptador, CallsAndChangesWhatModulesRemember) {
    abrir();
    Vida_ vida;
    AdaptadorTeste teste(servidor->rede);
    teste.operacao("vida", "max_agora", vida, &Vida_::max_agora);
    teste.operacao("vida", "morrer", vida, &Vida_::morrer);
    // The return type must be a reference: plain auto would return a copy, and changes made
    // through teste:cx would be lost.
    teste.estado(
        "vida", [](Conexao & cx) -> auto& { return cx.estado<EstadoDeVida>(); });
    Rotas rotas(servidor->rede);
    teste.ligar(rotas);

    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta(), "/?ip=10.1.1.1"));  // the socket counts, not the address it names
    EXPECT_EQ(j.pedir("teste:chamar")["erro"], Valor("Só o administrador."));
    ASSERT_TRUE(j.pedir("teste:admin")["ok"].logico());

    const auto pedir = [&](const char* tipo, const char* json) {
        return escrever_json(j.pedir(tipo, json_ou_nulo(json)));
    };
    // {"$cx": 1} stands for the connection with id 1, so the result is 100 + 5 = 105. The name is
    // found in camel case as well, and the surplus third argument is ignored.
    EXPECT_EQ(
        pedir("teste:chamar", R"({"mod": "vida", "fn": "maxAgora", "args": [{"$cx": 1}, 5, "a mais"]})"),
        R"({"ok":true,"r":105})");
    // A missing connection is reported inside r while the call itself counts as ok. An operation
    // that does not exist gives an outer erro instead.
    EXPECT_EQ(pedir("teste:chamar", R"({"mod": "vida", "fn": "max_agora"})"),
              R"({"ok":true,"r":{"erro":"Conexão não encontrada."}})");
    EXPECT_EQ(pedir("teste:chamar", R"({"mod": "vida", "fn": "morrer", "args": [{"$cx": 1}, "queda"]})"),
              R"({"ok":true,"r":"queda"})");
    EXPECT_EQ(pedir("teste:chamar", R"({"mod": "vida", "fn": "nada"})"),
              R"({"erro":"Não existe vida.nada"})");

    // The paths are applied in order. Writing index 2 of [1] fills the gap with null, and ["ch",
    // "a", "b"] first creates a, then $del removes b and leaves a empty. The value morto was
    // already set by the call of morrer above.
    EXPECT_EQ(
        pedir("teste:cx", R"({"id": 1, "campos": {"pers": {"id": 7, "nome": "Lia"}, "ch": {"bolsa": [1]}},
        "caminhos": [[["vida", "hp"], 3], [["vida", "pend", "lobo"], 2], [["ch", "bolsa", 2], 9],
                     [["ch", "a", "b"], 1], [["ch", "a", "b"], {"$del": true}]]})"),
        R"({"ok":true})");
    const Valor eu = j.pedir("teste:conexoes")["lista"][0];
    EXPECT_EQ(eu["vida"], json_ou_nulo(R"({"hp": 3, "morto": true, "pend": {"lobo": 2}})"));
    EXPECT_EQ(eu["ch"], json_ou_nulo(R"({"bolsa": [1, null, 9], "a": {}})"));
    EXPECT_EQ(eu["pers"]["nome"], Valor("Lia"));
    EXPECT_TRUE(eu["conta"]["admin"].logico());
    EXPECT_EQ(pedir("teste:cx", R"({"id": 99})"), R"({"erro":"Conexão não encontrada."})");
}

TEST_F(Robo, ReachesTheRoomsOfTheGame) {
    // The region table is replaced before the server opens, so that it starts with this one region
    // and its only monster.
    dados().trocar("regions", json_ou_nulo(R"({"regions": [{"id": "VALE", "levelMin": 1, "monsters": [
        {"name": "Rato", "level": 1, "hp": 9, "category": "comum"}]}]})"));
    abrir({"--teste-config={}"});
    Heroi lia;
    nascer(lia, "Lia");
    const MobRef rato = servidor->monstros->criar(json_ou_nulo(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    Visita robo;
    ASSERT_TRUE(robo.entrar(servidor->porta()) && robo.pedir("teste:admin")["ok"].logico());
    const auto chamar = [&](const char* mod, const char* fn, const Valor& args) {
        return robo.pedir("teste:chamar", dic({{"mod", mod}, {"fn", fn}, {"args", args}}));
    };
    const Valor ela = dic({{"$cx", conexao(lia)->id}});
    EXPECT_EQ(erro(chamar("mundo", "pub", lista())["r"]), "Conexão não encontrada.");
    EXPECT_EQ(chamar("mundo", "pub", lista({ela}))["r"]["nome"], Valor("Lia"));
    EXPECT_TRUE(
        chamar("leilao", "tratar", lista({ela, dic({{"t", "leilao:meus"}})}))["r"]["caixa"].eh_lista());
    EXPECT_EQ(chamar("combate", "nivelRef", lista({ela}))["r"], Valor(1));

    const auto mudar = [&](const char* tipo, const char* json) {
        return robo.pedir(tipo, json_ou_nulo(json));
    };
    // The JSON object becomes a typed entry in the module's own map, which the next check reads
    // directly from the server.
    EXPECT_TRUE(
        mudar("teste:mapa", R"({"mod": "coleta", "campo": "cargas", "chave": "a", "valor": {"n": 2}})")["ok"]
            .logico());
    EXPECT_EQ(servidor->coleta->nos().cargas().at("a").n, 2);
    EXPECT_EQ(erro(mudar("teste:mob", R"({"id": "nenhum", "campos": {}})")), "Monstro não encontrado.");
    // The change must reach the living monster: rato->hp falls from 9 to 4 in the object the test
    // already holds.
    const Valor fere = dic({{"id", rato->id}, {"campos", dic({{"hp", 4}, {"st", "r"}})}});
    EXPECT_TRUE(robo.pedir("teste:mob", fere)["ok"].logico());
    EXPECT_EQ(rato->hp, 4);

    const Valor tudo = robo.pedir("teste:conexoes");
    EXPECT_EQ(tudo["monstros"][0]["hp"], Valor(4));
    EXPECT_TRUE(tudo["esgotoFila"].eh_lista());
    EXPECT_EQ(tudo["lista"][0]["_nivelRef"], Valor(1));
}

TEST_F(Adaptador, MaintenanceClosesTheDoorAndSendsPlayersOut) {
    abrir({R"(--teste-config={"backup": {"esperaSairMs": 100}})"});
    Visita jogador, dona;
    ASSERT_TRUE(jogador.entrar(servidor->porta()));
    ASSERT_TRUE(dona.entrar(servidor->porta()));
    // Only the first connection gets a character; dona stays without one. This decides who is sent
    // out below.
    servidor->rede.conexao(1)->pers = Conexao::Pers{.id = 7, .nome = "Lia", .classe = "", .faccao = ""};
    int ausentes = 0;
    servidor->manutencao.tirar_ausentes = [&] { ++ausentes; };
    // The Rotas object is a temporary, and the route goes on working after it has ended. The guard
    // runs before the handler, which would answer ok to anyone.
    Rotas(servidor->rede)
        .um("entrar", {servidor->manutencao.guarda()},
            [](const Conexao::Ref&, const Valor&) { return feito(); });

    EXPECT_TRUE(dona.pedir("entrar")["ok"].logico());
    // A text in ocupado closes the door and is also the reason quoted in the refusal. The same
    // request passed while it was empty.
    servidor->manutencao.ocupado = "restaurando os jogadores";
    EXPECT_EQ(
        dona.pedir("entrar")["erro"],
        Valor("O servidor está em manutenção (restaurando os jogadores): entre de novo daqui a pouco."));
    // tirar_todos is a task, so it runs only while the loop turns. Waiting for the second call of
    // tirar_ausentes lets it get past the 100 ms given to players for leaving. The player is then
    // disconnected with code 4012, while dona still gets an answer to her ping.
    laco().iniciar(servidor->manutencao.tirar_todos("Até já."));
    ASSERT_TRUE(ate([&] { return ausentes == 2; }));
    EXPECT_FALSE(jogador.rede.conectado());
    EXPECT_EQ(jogador.aviso("aviso"), dic({{"texto", "Até já."}, {"codigo", 4012}}));
    EXPECT_TRUE(dona.pedir("ping")["ok"].logico());
}
