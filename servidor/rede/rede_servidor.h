// RedeServidor is the server's half of the line to its players. It knows every connection, runs each request
// through the same checks (flood, size), hands it to whoever serves its type, and sends the answer.
//
// Serving a type: give a function of the connection and the request's data. It answers at once or, as a
// coroutine, later. The answer is a dictionary that holds `ok` or `erro`, a text for the player; null answers
// nothing. What a function throws is logged, and the player gets an error.
//
//   rede.servir("ping", [](const Conexao::Ref&, const Valor&) { return dic({{"ok", true}}); });
//   rede.servir("conta:entrar",
//               [this](Conexao::Ref cx, Valor m) { return contas->entrar(cx, m); });  // a Tarefa
//
// A type has one owner: serving it twice is an error of the program, and throws.
//
// Notices that are sent while a request is handled reach the player before its answer.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <variant>
#include <vector>

#include "motor/rede/porta_web.h"
#include "motor/tempo/relogio.h"
#include "motor/tempo/sinal.h"
#include "motor/tempo/tarefa.h"
#include "servidor/rede/batida.h"
#include "servidor/rede/conexao.h"

class PonteJson;

using Resposta = std::variant<Valor, Tarefa<Valor>>;
using Tratador = std::function<Resposta(const Conexao::Ref&, const Valor&)>;

// Any function of (connection, data) that gives a Valor, a Tarefa<Valor> or nothing.
template <class F>
Tratador tratador(F f) {
    return [f = std::move(f)](const Conexao::Ref& cx, const Valor& m) -> Resposta {
        if constexpr (std::is_void_v<std::invoke_result_t<const F&, const Conexao::Ref&, const Valor&>>) {
            f(cx, m);
            return Valor();
        } else {
            return f(cx, m);
        }
    };
}

class RedeServidor {
  public:
    struct Limites {
        double mensagem_max_bytes = 32768;
        double mensagens_por_segundo = 40;
        double rajada = 80;
        double conexoes_por_ip = 0;  // 0: no cap
        double salvar_max_bytes = 2000000;

        // A character's save may be longer than any other message.
        double maior_mensagem() const;
    };

    Sinal<const Conexao::Ref&> entrou;
    Sinal<const Conexao::Ref&> saiu;  // also for one that was refused at the door
    // After a stall of the server a line may send once what it could have sent meanwhile.
    std::function<Batida::Pausa()> pausa;
    std::function<void(const Conexao::Ref&)> ao_excesso;
    std::function<void(std::string_view tipo, const Valor& conta_id, const std::string& ip,
                       const std::string& detalhe)>
        ao_registrar;

    RedeServidor();
    ~RedeServidor();

    const Limites& limites() const { return limites_; }
    void limitar(const Limites& limites);
    bool escutar(int porta);
    int porta() const { return jogo_.porta(); }
    void fechar_entrada() { jogo_.fechar_entrada(); }
    // The bridge carries the connections with numbers below 0.
    void ligar_ponte(PonteJson* ponte) { ponte_ = ponte; }

    template <class F>
    void servir(const std::string& tipo, F f) {
        if (!tratadores_.emplace(tipo, tratador(std::move(f))).second)
            throw std::logic_error("dois atendem o pedido \"" + tipo + "\"");
    }
    bool serve(const std::string& tipo) const { return tratadores_.contains(tipo); }

    Conexao::Ref conexao(int64_t id) const;
    std::vector<Conexao::Ref> conexoes() const;  // in order of their numbers
    static Monotonico ouvida_em(const Conexao::Ref& cx);  // when it spoke last, also of one that has gone

    // A connection that has gone is passed over in silence.
    void avisar(int64_t id, std::string_view tipo, const Valor& dados = dic());
    void avisar(const Conexao::Ref& cx, std::string_view tipo, const Valor& dados = dic()) {
        avisar(cx->id, tipo, dados);
    }
    // One notice to many: its text is written once.
    void avisar(const std::vector<Conexao::Ref>& cxs, std::string_view tipo, const Valor& dados = dic());
    // For what everyone is told ten times a second: one whole message to each line, as JSON text, `["vis",{…}]`.
    void avisar_escritos(const std::vector<PortaWeb::Recado>& avisos);
    // Tells the player why, when there is a text, and closes a moment later.
    void derrubar(int64_t id, const std::string& texto = "", int codigo = 4000);

    // For the bridge: a connection that came, the request it sent, a connection that went.
    void receber(const Conexao::Ref& cx);
    void tratar_pedido(int64_t id, int64_t numero, const std::string& tipo, const Valor& dados, size_t bytes);
    // Whatever arrives is counted, also what is no request: a flood is a flood. Null: nothing more is heard.
    Conexao::Ref contar(int64_t id);
    void perder(int64_t id);

    static bool eh_local(std::string_view ip);

  private:
    struct Porteiro;
    bool ip_tem_vaga(const Conexao::Ref& cx);
    bool cota_ok(Conexao& cx);
    void tirar_estranhos();
    // Inside a catch: logs what was thrown and gives the player's answer.
    static Valor falha(const std::string& tipo);
    const std::string& escrever(const Valor& primeiro, const Valor& dados);
    void responder(int64_t id, int64_t numero, const Valor& resposta);
    Tarefa<void> esperar_resposta(int64_t id, int64_t numero, std::string tipo, Tarefa<Valor> tarefa);

    Vida vida_;
    PortaWeb jogo_;
    PonteJson* ponte_ = nullptr;
    Limites limites_;
    std::unordered_map<int64_t, Conexao::Ref> conexoes_;
    std::unordered_map<std::string, Tratador> tratadores_;
    std::string texto_;
};
