// Rede is the client's line to the server. A request waits for its answer without holding up the game; a
// message wants none; notices of the server arrive by themselves.
//
//   const Valor quem = dic({{"id", id}});  // a name of its own: see tarefa.h
//   const Valor r = co_await rede().pedir("pers:entrar", quem);
//   if (r["erro"].eh_texto()) return mostrar(r["erro"]);
//   rede().aviso("chao:add").ligar(vida_, [this](const Valor& dados) { … });
//
// On the wire every message is one JSON list: [number, type, data] asks (number 0 wants no answer), [number,
// data] answers, [type, data] is a notice. The server's half is RedeServidor.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "motor/rede/cliente_web.h"
#include "motor/tempo/laco.h"
#include "motor/tempo/sinal.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Rede {
  public:
    static constexpr double TIMEOUT_S = 15;

    Sinal<const std::string&, const Valor&> mensagem;   // type and data of each notice
    Sinal<const Valor&>& aviso(std::string_view tipo);  // the notices of one type
    Sinal<bool> conexao_mudou;
    // The account on this line, as the server told it last: id, email, convidado, admin.
    Valor conta = dic();

    Rede();

    Tarefa<bool> conectar(std::string endereco, double espera_s = 10);
    // Again and again, until one try succeeds or the time is over.
    Tarefa<bool> conectar_tentando(std::string endereco, double total_s = 30);
    bool conectado() const { return web_.estado() == ClienteWeb::Estado::ABERTO; }
    void desconectar();  // tells nobody

    // Always gives a dictionary. What went wrong on the way stands in its `erro`, like a refusal of the
    // server.
    Tarefa<Valor> pedir(std::string tipo, Valor dados = dic(), double timeout_s = TIMEOUT_S);
    void mandar(std::string_view tipo, const Valor& dados = dic());

    // Notices of that type are thrown away unread; before `conectar`.
    void ignorar(std::string_view tipo);
    // On: notices wait. Off: they come now, in their order. Whoever enters the world holds them back until
    // everything that shows them has been built.
    void segurar_avisos(bool sim);

    // The last data of a notice that a window opened later wants to know; null when none came.
    Valor ultimo(std::string_view tipo) const;

  private:
    void receber(const Valor& m);
    void perder();
    void avisar(const std::string& tipo, const Valor& dados);

    ClienteWeb web_;
    bool ligada_ = false;  // the loss of this line is worth telling
    int64_t n_ = 0;
    // Where who asked waits for the answer: null while it is on its way, gone when nobody waits any more.
    // Whoever waits may outlive the line.
    using Pendentes = std::map<int64_t, std::weak_ptr<Valor>>;
    const std::shared_ptr<Pendentes> pendentes_ = std::make_shared<Pendentes>();
    std::map<std::string, Valor, std::less<>> ultimos_;
    std::map<std::string, Sinal<const Valor&>, std::less<>> avisos_;
    std::deque<std::pair<std::string, Valor>> seguros_;  // notices held back
    bool segurando_ = false;
};

// The client's one line.
Rede& rede();
