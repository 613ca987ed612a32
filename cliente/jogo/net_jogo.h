// NetJogo keeps the character's record and the server's in step. It saves the record every five seconds,
// sends things and money when a module has changed them, and takes over what the server decides.
//
//   ch["inventory"].por(3, Valor());
//   co_await jogo.net->dono_enviar();
//   jogo.net->mudou.ligar(vida(), [this] { refazer(); });
//
// Things and money, the "owner part", carry a version. Who sends an old one gets the server's part back.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Jogo;

// Holds nothing to destroy, so it may be written inside a `co_await`.
struct ComoPedir {
    bool dono = false;       // the bag first: the request names places of it
    const char* antes = "";  // "Missão": a refusal reads "Missão: ….", in red
    bool calado = false;     // refusals are yours to show
};

class NetJogo : public No {
  public:
    explicit NetJogo(Jogo& jogo);

    Sinal<> mudou;        // the record, by the server's hand
    Sinal<double> subiu;  // he has grown: his level before

    // `forcar`: the server stores it now, not at its own time.
    Tarefa<void> salvar(bool forcar = false);
    // The window has been closed: returns when the server has the record, or after a moment without an
    // answer.
    void concluir();
    // Things and money, after a module changed them. False: the server put its own back, undo what hung on
    // it.
    Tarefa<bool> dono_enviar();

    // Always gives a dictionary; the player has been told its `erro`.
    Tarefa<Valor> pedir(std::string tipo, Valor dados = dic(), ComoPedir como = {});
    // The server has changed our things and tells it only in a reply (a potion drunk, loot taken): do the
    // same to our copy. When that does not fit, the server's copy is fetched.
    void espelhar(const Valor& versao, const std::function<bool(const Valor& ch)>& mudanca);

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
    // The server's word after a kill or work.
    void experiencia(const Valor& nivel, const Valor& xp, const Valor& profissoes);
    // Professions of both sides; the device itself advances some of them.
    static Valor profs_mesclar(const Valor& local, const Valor& srv);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void bonus_da_guilda(const Valor& d);
    void atualizar(const Valor& d);
    void ao_pk(const Valor& d);
    Tarefa<void> trocar_tabelas();
    Tarefa<void> acertar_dono();

    Jogo& jogo_;
    double desde_o_salvamento_ = 0;
    std::string temporada_dita_;  // tables may come one after another, and a season begins once
};
