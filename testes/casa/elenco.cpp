/*
 * Puts a small game into the global tables and brings heroes into it the way a player comes: over
 * the socket, as a guest, with a new character. The constructor swaps the tables in, and `nascer`
 * and `entrar` then leave in the Heroi the id, record and version that the server answered. The id
 * is the key to everything else, since the server's side of her is looked up by it, in the world
 * or in the database. So a test opens the server first, then lets her enter, and asks for her
 * place or things after that.
 */
#include "testes/casa/elenco.h"

#include "comum/dados.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/ficha/mexer.h"
#include "servidor/mundo/presenca.h"

Elenco::Elenco() {
    // A slip in the JSON is reported with the table's name, as whatever is no dictionary fails
    // here and not later in some rule.
    const auto tabela = [](const char* nome, const char* json) {
        const Valor v = json_ou_nulo(json);
        EXPECT_TRUE(v.eh_dic()) << nome;
        dados().trocar(nome, v);
    };
    tabela("servidor", R"({
        "conta": {"emailMax": 120, "senhaMin": 8, "senhaMax": 20, "sessaoDias": 30, "convidadoDias": 30},
        "personagem": {"nomeMin": 3, "nomeMax": 16, "porConta": 3, "salvarMaxBytes": 20000,
            "nomeRegex": "^[A-Za-zÀ-ÖØ-öø-ÿ0-9]+( [A-Za-zÀ-ÖØ-öø-ÿ0-9]+)?$"},
        "rede": {"contasPorHoraIp": 100, "convidadosPorHoraIp": 100, "loginPorMinutoIp": 100},
        "seguranca": {"save": {"itensPorMinuto": 60, "itensFolga": 20, "bronzePorMinuto": 60, "bronzeFolga": 100}}
    })");
    tabela("classes", R"({"iniciante": {"ligado": true, "criarSoIniciais": true}, "classes": [
        {"id": "guerreiro", "inicial": true, "subclasses": ["tanque"], "specializations": [{"id": "livre"}]},
        {"id": "tanque", "specializations": [{"id": "escudo"}]},
        {"id": "velha", "habilitada": false, "inicial": true}]})");
    tabela("items", R"({"armasIniciais": {"tanque": ["ITM_ESPADA_v01"]}, "items": {
        "ITM_ESPADA_v01": {"name": "Espada", "slot": "arma", "use": "equip"},
        "ITM_ERVA_v01": {"name": "Erva", "stack": 20},
        "ITM_PACOTE_v01": {"name": "Pacote"}}})");
    tabela("game",
           R"({"levelCap": 60, "inventory": {"slots": 6}, "bank": {"slots": 4}, "houseChest": {"slots": 4},
        "equipmentSlots": [{"id": "arma"}, {"id": "offhand"}],
        "professions": {"gathering": [{"id": "ervas"}], "crafting": []},
        "faccoes": {"ativo": true, "lista": {"zavivu": {"nascer": "porto"}, "rerez": {"fechada": true}}}})");
    // `porto` must be spelt as in the faction's `nascer` above. Its place differs from `start`, so
    // a test can tell which of the two was used.
    tabela("world", R"({"net": {"start": [1, 2], "towns": {"porto": [10, 20]}}})");
}

// ASSERT leaves this function and not the test that called it: after a failure the test runs on
// with a hero whose id is still 0.
void Elenco::nascer(Heroi& h, const std::string& nome, const std::string& classe) {
    ASSERT_TRUE(h.entrar(servidor->porta()));
    ASSERT_TRUE(h.pedir("conta:convidado")["ok"].logico());
    const Valor r = h.pedir("pers:criar", dic({{"nome", nome}, {"classe", classe}, {"faccao", "zavivu"}}));
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    ASSERT_TRUE(entrar(h, r["personagem"]["id"].inteiro())["ok"].logico());
}

Valor Elenco::entrar(Heroi& h, int64_t id) {
    const Valor r = h.pedir("pers:entrar", dic({{"id", id}}));
    // A refusal leaves the hero as she was, and the caller finds the reason in the answer.
    if (!r["ok"].logico()) return r;
    h.id = id, h.versao = r["versao"].inteiro();
    h.ficha = r["dados"]["character"], h.onde = r["dados"]["position"];
    return r;
}

Conexao::Ref Elenco::conexao(const Heroi& h) { return servidor->presentes.do_personagem(h.id); }

// She must be in the world, for the connection is used without a check.
Posicao& Elenco::pos(const Heroi& h) { return *conexao(h)->estado<Presenca>().pos; }
double Elenco::ouro(const Heroi& h) { return RegrasItens::bronze(conexao(h)->ch); }
double Elenco::tem(const Heroi& h, std::string_view item) {
    return RegrasItens::contar(conexao(h)->ch["inventory"], item);
}

void Elenco::mudar(const Heroi& h, const std::function<void(const Valor& ch)>& f) {
    EXPECT_FALSE(servidor->mex->mexer(h.id, f).tem("erro"));
}

Valor Elenco::guardada(int64_t id) {
    return json_ou_nulo(linha("SELECT dados FROM personagens WHERE id = ?", {id})["dados"].vista());
}

int Elenco::registros(const std::string& tipo) {
    return static_cast<int>(linha("SELECT COUNT(*) n FROM registros WHERE tipo = ?", {tipo})["n"].inteiro());
}

// The record travels as JSON text within the message, not as a nested value.
Valor Elenco::Heroi::salvar(const Valor& ch, bool forcar) {
    return pedir("pers:estado",
                 dic({{"dados", escrever_json(dic({{"character", ch}}))}, {"forcar", forcar}}));
}

// A copy, so that a test may change it and `ficha` still shows what the entry gave.
Valor Elenco::Heroi::dono() const { return Personagem::parte_dono(ficha).clonar(); }

// The version sent is that of the entry plus the server's changes since: entered at 4 and changed
// twice, she must pass 2 to send 6. `versao` itself stays as it was.
Valor Elenco::Heroi::mandar_dono(const Valor& dono, int64_t mudancas) {
    return pedir("pers:dono", dic({{"dono", dono}, {"motivo", "jogo"}, {"versao", versao + mudancas}}));
}
