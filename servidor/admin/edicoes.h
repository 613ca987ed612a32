// Still to be built; until then it changes nothing and forbids nothing.
//
// Edicoes lets an administrator give a character things, money and levels, and take them.
#pragma once

class AdminServidor;
class Banco;
class Mexer;

class Edicoes {
  public:
    Edicoes(AdminServidor& admin, Banco& banco, Mexer& mex) : admin_(admin), banco_(banco), mex_(mex) {}

  private:
    AdminServidor& admin_;
    Banco& banco_;
    Mexer& mex_;
};
