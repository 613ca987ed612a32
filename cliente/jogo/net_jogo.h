// NetJogo keeps the character's record and the server's in step. It saves the record every five seconds,
// sends things and money when a module has changed them, and takes over what the server decides.
//
//   ch["inventory"].por(3, Valor());
//   co_await jogo.net->dono_enviar();
//   jogo.net->mudou.ligar(vida(), [this] { refazer(); });
//
// Things and money, the "owner part", carry a version. Who sends an old one gets the server's part back.
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class NetJogo : public No {
  public:
    explicit NetJogo(Jogo& jogo);

    Sinal<> mudou;                          // the record, by the server's hand
    Sinal<const std::string&> mensagem;     // for the player's log
    static constexpr char NEGADA = '\x01';  // begins a message that says no

    // `forcar`: the server stores it now, not at its own time.
    Tarefa<void> salvar(bool forcar = false);
    Tarefa<void> dono_enviar();

    // The bag. The record has changed when these are through.
    Tarefa<void> equipar(int lugar);
    Tarefa<void> tirar(std::string slot);
    Tarefa<void> organizar();
    Tarefa<void> mover(int de, int para);

    // --- what the server decides ---
    int64_t dono_v = 0;  // the version of the owner part that it sent last
    void dono_aplicar(const Valor& c, const Valor& nivel = {}, const Valor& xp = {}, bool forcar_xp = false);
    // Level and experience, when they are ahead of the record's, or when the server may lower them.
    void xp_do_servidor(const Valor& nivel, const Valor& xp);
    // Professions of both sides; the device itself advances some of them.
    static Valor profs_mesclar(const Valor& local, const Valor& srv);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void receber(const std::string& tipo, const Valor& dados);
    void atualizar(const Valor& d);
    void ao_pk(const Valor& d);
    Tarefa<void> trocar_tabelas();
    // False, with a message, when the server says no.
    Tarefa<bool> pedir(std::string tipo, Valor dados, std::string verbo);
    Valor posicao_salva() const;

    Jogo& jogo_;
    double desde_o_salvamento_ = 0;
};
