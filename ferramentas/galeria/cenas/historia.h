// Historia is the robot that plays a story: it looks what the quest asks for now, goes where the arrow points
// and does it there, as a player would. On the way it prints what each step was and how long it took.
//
//   missao                 # until one quest has been handed in
//   missao 10              # ten of them
//   missao s49             # that one, from its giver to its reward
//   missao 10 nivel        # hunts first wherever the hero is younger than the quest
//   missao 40 salto        # on a test server: at the highest level, and long ways in one leap
//   guiar 10               # does nothing but what the guide says, until that level; prints how much of it was walking
#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "ferramentas/galeria/cenas/aventura.h"

class Historia {
  public:
    explicit Historia(Robo& robo);

    static Roteiro::Verbos verbos();

    enum class Como { Andando, Nivel, Salto };
    void cumprir(int quantas, Como como);
    void contar(const std::string& missao);
    void guiar(int nivel);

  private:
    static constexpr double AO_LADO = 1.6;  // tiles: so near he speaks with somebody
    struct NaoSabe : RoboPerdido {          // these hands do not know how to do that
        using RoboPerdido::RoboPerdido;
    };
    class Tempo;
    static bool pedido(std::string_view item);  // some quest wants to see it
    static bool sobra(const Valor& it);         // he can sell it
    void passo(const Valor& missao, const Valor& oferta);
    void retratar(double segundos) const;
    void fortalecer();
    bool mexer(const std::function<void(const Valor& ch)>& f);  // his record; false: no test server
    bool dispensar(const std::string& missao);
    Valor pedir(const std::string& tipo, const Valor& dados);
    void escolher_subclasse();
    void vestir_o_melhor();
    bool ao_balcao(Vec2 pe);
    void comprar_roupa();
    void abastecer();  // buys potions where he passes a shop
    void abrir_bolsas();
    void esvaziar();  // sells what he does not need, once the bag is almost full
    Valor proxima(const std::set<std::string>& menos = {}) const;
    void aceitar(const Valor& missao);
    void entregar();
    void responder(const std::string& resposta);
    void fazer(const Valor& missao);

    // --- one kind of goal each (afazeres.cpp) ---
    void olhar_janela(std::string_view qual);
    void vestir(std::string_view lugar);
    void vestir(const Valor& item);
    void da_mochila(const Valor& item, const std::string& que);
    void conversar();
    void matar(std::string_view quem);
    void vencer_masmorra(const std::string& qual);  // one that opens for him alone
    void esfolar(std::string_view quem);
    void colher();
    void pescar();
    void comprar(std::string_view item);
    void comprar_no_balcao(std::string_view item, int mais = 0);
    void fabricar(std::string_view loja, std::string_view o_que);
    void ter_terreno();
    void ter_barco(const std::string& pergaminho);
    std::optional<Vec2> agua_para(const std::string& barco) const;  // the nearest, in pixels
    void embarcar();
    void navegar(const std::string& chave);
    void guardar_barco();
    void depositar();
    bool entregar_materiais();
    void lavrar(std::string_view como);  // "plantar", "regar", "colher"
    void criar_bichos();
    bool trabalhar(std::initializer_list<std::string_view> como);
    void por_aqui();
    Valor sua_terra() const;
    void embalar();
    void levar_pacote();

    std::optional<Vec2> seta() const;  // in tiles
    std::optional<Vec2> proximo_passo() const;
    double falta() const;               // the metres that it shows
    std::optional<Vec2> curva() const;  // where the way bends next, if it leads round something
    // To where the arrow points, however it moves; true: `chega` said that it is enough.
    bool seguir(double perto, const std::function<bool()>& chega = {});
    void atravessar();
    bool ir(Vec2 tile, double perto, const std::function<bool()>& chega = {});
    bool abordar(Vec2 pe);  // somebody who stands there; true: he answers
    // Presses F and waits for what comes of it.
    bool tentar(const std::function<bool()>& deu, double segundos = 3);

    Robo& robo_;
    Aventura aventura_;
    Jogo& jogo_;
    Como como_ = Como::Andando;
    std::ptrdiff_t sobraram_ = 99;  // free places after the last sale: less than that is not to be had
};
