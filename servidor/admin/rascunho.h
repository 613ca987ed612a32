// Rascunho is the draft of changes to the map that all administrators share, until one of them publishes it
// into the table `map_edits`. What is published stays: later drafts are appended to it.
//
// A draft is {place: [edits]}. The place is "geral" for land that may be farmed (`Lugares::areas`), or "casa:"
// and the key of a room (`Sala::aplicar_edicoes`). Those of pieces of the world, "x,y", are kept, but nobody reads
// them yet: players are told nothing of them.
#pragma once

#include "servidor/rede/conexao.h"

class AdminServidor;
class Balanco;
class Banco;
class RedeServidor;

class Rascunho {
  public:
    Rascunho(AdminServidor& admin, Banco& banco, Balanco& balanco, RedeServidor& rede);

  private:
    Valor ler();
    Valor gravar(const Conexao::Ref& cx, const Valor& m);
    bool viu(const Valor& m);
    Valor publicar(const Conexao::Ref& cx, const Valor& m);
    Valor descartar(const Conexao::Ref& cx, const Valor& m);

    AdminServidor& admin_;
    Banco& banco_;
    Balanco& balanco_;
    RedeServidor& rede_;
};
