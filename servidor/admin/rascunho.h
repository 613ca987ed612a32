// Still to be built; until then it changes nothing and forbids nothing.
//
// Rascunho is the draft of changes to the map that all administrators share, until one of them publishes it.
#pragma once

class AdminServidor;
class Banco;
class DadosBanco;

class Rascunho {
  public:
    Rascunho(AdminServidor& admin, Banco& banco, DadosBanco& dados_banco)
        : admin_(admin), banco_(banco), dados_banco_(dados_banco) {}

  private:
    AdminServidor& admin_;
    Banco& banco_;
    DadosBanco& dados_banco_;
};
