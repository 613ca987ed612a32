// ChefesServidor is the ledger of boss fights: what life a boss has left, who took part, and what becomes of
// it as more join in. Where the boss stands and what it does is up to ChefeDiretor, who opens each fight;
// what it leaves behind is up to SaqueDeChefe.
//
//   const LutaRef luta = s_.chefes->luta_de("masm:colmeia", "melada");
//   s_.chefes->curar(luta, 500);
//
// A fight lives in memory only. Whoever holds it keeps it from being forgotten.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "servidor/jogo/chefes/luta.h"
#include "servidor/jogo/chefes/saque_de_chefe.h"
#include "servidor/rede/rotas.h"

class Servidor;

class ChefesServidor {
  public:
    explicit ChefesServidor(Servidor& s) : saque(s), s_(s) {}

    // One entry {d: {ch}, g: hits} of a batch. He reaches so far at most, and `conta` says how much of each hit on
    // who stands there counts, as for any monster. Gives why none of them counts, or "".
    std::string golpe(const Conexao::Ref& cx, const Valor& entrada, double alcance,
                      const std::function<double(double dano, double x, double y)>& conta);
    // Opened when there is none; `nova` drops the old one first. Null for an unknown boss.
    LutaRef luta_de(const std::string& mapa, const std::string& chefe, bool nova = false);
    void recomecar(const LutaRef& luta);  // whole again, and nobody has taken part
    void curar(const LutaRef& luta, double n);
    void avisar(LutaDeChefe& l, bool ja = false);  // how much life it has, to all who are there; `ja`: at once
    void cura_no_mapa(const Conexao::Ref& cx, double n);  // healing counts as taking part
    void entregar_saque(const Conexao::Ref& cx) { saque.entregar(cx); }

    void tick();        // five times a second
    void tick_grupo();  // each second
    void limpar();      // each minute
    void trocaram_jogadores() { lutas_.clear(); }

    Valor nasceu(const Conexao::Ref& cx, const Valor& m);  // somebody's game shows it now
    Valor estado(const Conexao::Ref& cx, const Valor& m);
    Valor ciente(const Conexao::Ref& cx, const Valor& m);  // what a game says of heals and of giving up
    static constexpr Pedido<ChefesServidor> TIPOS[] = {{"chefe:nasceu", &ChefesServidor::nasceu},
                                                       {"chefe:estado", &ChefesServidor::estado},
                                                       {"chefe:cura", &ChefesServidor::ciente},
                                                       {"chefe:desistir", &ChefesServidor::ciente}};

    SaqueDeChefe saque;

  private:
    LutaRef luta_aqui(const Conexao::Ref& cx, std::string_view chefe = {}) const;
    static LutaDeChefe::Parte& tocar(LutaDeChefe& l, const Conexao::Ref& cx, double agora);
    void ajustar(LutaDeChefe& l, double agora);
    static Valor vida(const LutaDeChefe& l);
    void morrer(LutaDeChefe& l);

    Servidor& s_;
    std::map<std::string, LutaRef> lutas_;  // by map and boss
};
