// JusticaServidor is what follows a murder. Whoever finds the blood reports the killer; who was reported often enough
// stands trial when he falls, before a jury of players; who is found guilty goes to jail for a while.
//
//   s_.justica->poca(vitima, por);                                     // marks the place of a murder
//   if (s_.justica->julgamento_de(id)) …                               // he sits in court
#pragma once

#include <string>

#include "servidor/jogo/justica/cadeia.h"
#include "servidor/jogo/justica/juri.h"
#include "servidor/jogo/justica/pocas.h"

class JusticaServidor {
  public:
    explicit JusticaServidor(Servidor& s) : pocas(s), juri(s), cadeia(s) {}

    Pocas pocas;
    Juri juri;
    Cadeia cadeia;

    void poca(const Conexao::Ref& vitima, const Conexao::Ref& por, bool navio = false) {
        pocas.marcar(vitima, por, navio);
    }
    // The running trial with him as accused or member; null.
    const Julgamento* julgamento_de(int64_t id) const { return juri.de(id); }
    void iniciar_julgamento(const Conexao::Ref& reu, const std::string& cidade) { juri.iniciar(reu, cidade); }

    void entrou(const Conexao::Ref& cx) { pocas.mostrar_a(cx), juri.entrou(cx); }
    void saiu(const Conexao::Ref& cx) { juri.saiu(cx); }
    void tick() { juri.tick(), pocas.secar(), cadeia.tick(); }  // each second
    void trocaram_jogadores() { pocas.esquecer(), juri.esquecer(); }
};
