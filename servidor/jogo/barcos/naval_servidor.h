// NavalServidor is everything that several players do with one ship: its crew, who stands where, who steers. It
// also says who is carried by whom: `MundoServidor` asks it before it believes where somebody stands.
//
// A ship is moved by its owner's game alone; here it is only judged (`barco_ok`). Whoever crews it is where the
// owner is. Nothing of this is stored: a voyage ends with its owner's landing, and with it the leave to steer.
//
// What is fitted to ships is `aparelhos`, their cannons' fire `canhoes`.
#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "motor/tempo/relogio.h"
#include "servidor/jogo/barcos/aparelhos.h"
#include "servidor/jogo/barcos/canhoes.h"
#include "servidor/mundo/posicao.h"
#include "servidor/rede/rotas.h"

class NavalServidor {
  public:
    explicit NavalServidor(Servidor& s);

    // Off every ship, seat and vehicle, before somebody is moved.
    void soltar(const Conexao::Ref& cx, const std::string& motivo = "");
    // What is fitted to his ship is another now.
    void mudou(const Conexao::Ref& dono);

    // Who left at sea finds his ship under him; who was on somebody else's comes ashore.
    void antes_de_entrar(const Conexao::Ref& cx);
    void saiu(const Conexao::Ref& cx);
    void trocaram_jogadores();

    Valor embarcar(const Conexao::Ref& cx, const Valor& m);
    Valor posto(const Conexao::Ref& cx, const Valor& m);
    Valor permitir_leme(const Conexao::Ref& cx, const Valor& m);
    Valor lugares(const Conexao::Ref& cx, const Valor& m);
    void remo(const Conexao::Ref& cx, const Valor& m);
    Valor pedir_desembarque(const Conexao::Ref& cx, const Valor& m);
    Valor afundei(const Conexao::Ref& cx, const Valor& m);
    Valor tripulacao(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<NavalServidor> TIPOS[] = {
        {"navio:embarcar", &NavalServidor::embarcar},
        {"navio:posto", &NavalServidor::posto},
        {"navio:permitirLeme", &NavalServidor::permitir_leme},
        {"navio:lugares", &NavalServidor::lugares},
        {"navio:remo", &NavalServidor::remo},
        {"navio:desembarcar", &NavalServidor::pedir_desembarque},
        {"navio:afundei", &NavalServidor::afundei},
        {"navio:tripulacao", &NavalServidor::tripulacao}};

    // --- for the cannons ---

    static bool navega(const Conexao::Ref& cx);            // his own ship
    Conexao::Ref dono_do_navio(const Conexao::Ref& cx);    // whose ship he is on; himself ashore; null: gone
    std::string posto_de(const Conexao::Ref& dono, int64_t quem);  // "leme", "canhao", "radar" or "conves"
    std::vector<Conexao::Ref> a_bordo_de(const Conexao::Ref& dono);  // without him
    std::string ocupar(const Conexao::Ref& dono, const Conexao::Ref& cx, std::string_view quer, int canhao = -1);
    void avisar(const Conexao::Ref& dono);                 // all aboard hear who stands where
    // It goes down: those near see it, and all aboard are saved to the next harbour.
    void naufragar(const Conexao::Ref& dono, const std::string& motivo);

    Aparelhos aparelhos;
    Canhoes canhoes;

  private:
    // By characters; 0: nobody. The owner holds the helm whenever nobody else does and he mans nothing.
    struct Navio {
        std::vector<int64_t> tripulacao;  // as they came aboard
        std::vector<int64_t> canhao;      // one place for each that is fitted
        int64_t radar = 0, leme = 0;
        bool leme_livre = false;

        void liberar(int64_t quem);
        bool tem(int64_t quem) const;
    };
    Navio& navio(const Conexao::Ref& dono);
    static int qual_canhao(const Valor& k);  // -1: none that could be
    std::string nome(int64_t quem, const char* senao = "") const;
    Valor quem_esta(const Conexao::Ref& dono);
    Valor postos(const Conexao::Ref& dono);
    std::string nao_chega(const Conexao::Ref& cx, const Conexao::Ref& dono) const;

    std::optional<Posicao> levado(const Conexao::Ref& cx);
    std::string veic_ok(const Conexao::Ref& cx, const std::string& veic) const;
    Valor barco_ok(const Conexao::Ref& cx, const Valor& barco, const Posicao& onde) const;
    double rapidez(const Conexao::Ref& cx, const Posicao& onde) const;
    void moveu(const Conexao::Ref& cx);
    void resgatar(const Conexao::Ref& cx) const;
    bool desembarcar(const Conexao::Ref& cx, const std::string& motivo, bool em_terra = true);
    void encerrar(const Conexao::Ref& dono, const std::string& motivo);

    Servidor& s_;
    std::unordered_map<int64_t, Navio> navios_;  // by the owner's character
};
