// Atualizador is the first thing that a player of a released client sees: it looks for an update, fetches and
// installs it, and lets the game go on. Without a connection the game goes on at once; whatever else goes
// wrong, the player can always play with what is there.
//
//   auto& a = raiz.criar<Atualizador>();
//   a.pronto.ligar(…);                    // the game may open now
//
// What is new stands in a small document on the publisher's server, `versao.json`. It is not signed: only the
// packs that it names are, and each must bear the publisher's signature before anything reads it.
#pragma once

#include <optional>
#include <vector>

#include "cliente/entrada/painel_de_espera.h"

class Atualizador : public Controle {
  public:
    Sinal<> pronto;

    static std::string plataforma();  // "android", "windows" or "linux"
    static std::string endereco();    // where the updates for this platform lie; ends in "/"

    void ao_entrar() override;

  private:
    struct Novo {
        std::string tipo, versao, arquivo, sha256;
        double bytes;
    };
    enum Passo { PROCURAR, BAIXAR, INSTALAR, TUDO };

    Tarefa<void> procurar();
    Tarefa<Valor> versao_oferecida();
    static std::vector<Novo> o_que_falta(const Valor& oferta);
    Tarefa<bool> baixar(Novo novo, std::string quantos);
    static double falta_espaco(const std::vector<Novo>& novos);
    static Tarefa<bool> vale(std::string arquivo, std::string tipo, std::string sha256);
    Tarefa<void> instalar(Valor instalados, Valor versoes);
    Tarefa<void> reabrir(Valor instalados);

    void mostrar(Passo passo, const std::string& texto, double fracao);
    void pedir_instalador();
    void oferecer_de_novo(const std::string& motivo);
    // The player has to choose: whatever was offered before goes.
    Fluxo& escolha(const std::string& texto);

    std::optional<PainelDeEspera> painel_;
    Rotulo* aviso_ = nullptr;
    Fluxo* botoes_ = nullptr;
};
