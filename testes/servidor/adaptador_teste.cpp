// The automated player's door into a test server, and the closed door of a restore.
#include "servidor/teste/adaptador_teste.h"

#include "motor/valores/json.h"
#include "testes/casa/casa.h"

namespace {

struct EstadoDeVida {
    double hp = 10;
    bool morto = false;
    std::map<std::string, int> pend;
    void campos(auto&& f) { f("hp", hp), f("morto", morto), f("pend", pend); }
};

struct Vida_ {
    int max_agora(const Conexao::Ref& cx, int mais) const { return (cx ? 100 : 0) + mais; }
    Tarefa<std::string> morrer(Conexao::Ref cx, std::string causa) {
        co_await proximo_quadro();
        cx->estado<EstadoDeVida>().morto = true;
        co_return causa;
    }
};

}  // namespace

class Adaptador : public Casa {};

TEST_F(Adaptador, DoesNotExistOnAnOrdinaryServer) {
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
    EXPECT_EQ(
        pedir("teste:chamar", R"({"mod": "vida", "fn": "maxAgora", "args": [{"$cx": 1}, 5, "a mais"]})"),
        R"({"ok":true,"r":105})");
    EXPECT_EQ(pedir("teste:chamar", R"({"mod": "vida", "fn": "max_agora"})"), R"({"ok":true,"r":0})");
    EXPECT_EQ(pedir("teste:chamar", R"({"mod": "vida", "fn": "morrer", "args": [{"$cx": 1}, "queda"]})"),
              R"({"ok":true,"r":"queda"})");
    EXPECT_EQ(pedir("teste:chamar", R"({"mod": "vida", "fn": "nada"})"),
              R"({"erro":"Não existe vida.nada"})");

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

TEST_F(Adaptador, MaintenanceClosesTheDoorAndSendsPlayersOut) {
    abrir({R"(--teste-config={"backup": {"esperaSairMs": 100}})"});
    Visita jogador, dona;
    ASSERT_TRUE(jogador.entrar(servidor->porta()));
    ASSERT_TRUE(dona.entrar(servidor->porta()));
    servidor->rede.conexao(1)->pers = Conexao::Pers{.id = 7, .nome = "Lia", .classe = "", .faccao = ""};
    int ausentes = 0;
    servidor->manutencao.tirar_ausentes = [&] { ++ausentes; };
    Rotas(servidor->rede)
        .um("entrar", {servidor->manutencao.guarda()},
            [](const Conexao::Ref&, const Valor&) { return feito(); });

    EXPECT_TRUE(dona.pedir("entrar")["ok"].logico());
    servidor->manutencao.ocupado = "restaurando os jogadores";
    EXPECT_EQ(
        dona.pedir("entrar")["erro"],
        Valor("O servidor está em manutenção (restaurando os jogadores): entre de novo daqui a pouco."));
    laco().iniciar(servidor->manutencao.tirar_todos("Até já."));
    ASSERT_TRUE(ate([&] { return ausentes == 2; }));
    EXPECT_FALSE(jogador.rede.conectado());
    EXPECT_EQ(jogador.aviso("aviso"), dic({{"texto", "Até já."}, {"codigo", 4012}}));
    EXPECT_TRUE(dona.pedir("ping")["ok"].logico());
}
