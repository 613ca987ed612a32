// Jogador is the hero that the player steers: it walks by keys, stick or on its own, runs until it is out of
// breath, slides along walls and makes room for others. Its point stands between its feet; the body's centre,
// which is what the server hears of, lies 5 pixels above.
//
//   const auto parado = jogador.passos.segurar();    // casting: it stands until the handle is gone
//   const auto preso = jogador.prender({.por = "juri"});    // elsewhere, dead, or not allowed to do anything
//   jogador.seguir = (alvo - jogador.posicao).normal();
//   jogador.andou.ligar(vida(), [this](Vec2 onde) { … });
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "cliente/jogador/colisao.h"
#include "cliente/jogador/passos.h"
#include "motor/palco/corpo.h"
#include "motor/valores/valor.h"

class Ator;
class Letreiro;
class Trabalho;

class Jogador : public Corpo {
  public:
    static constexpr Vec2 CENTRO{0, -5};  // of the body, from the feet
    static constexpr Ret CORPO{-7, -10, 14, 10};

    explicit Jogador(const std::string& cid = {});

    Ator* ator = nullptr;
    std::string facing = "down";  // or "left", "right", "up"
    Vec2 velocity;                // pixels a second in this frame
    Sinal<Vec2> andou;

    // --- steering; whoever sets one of these takes it back ---
    Vec2 joystick;                    // finger or gamepad; while it is not zero the keys do not count
    bool correr_toque = false;        // the run button of the touch screen
    Vec2 seguir;                      // walks there by itself while the player does not steer
    Passos passos;                    // held or slowed for a moment: a cast, a leap
    Vec2 direcao() const;             // what keys, stick or gamepad say, whoever obeys them: a ship does too
    std::function<bool()> golpeando;  // true while it strikes: walking does not turn it then
    std::function<std::vector<Circulo>()> circulos;  // who stands around

    // Elsewhere, or allowed nothing, as long as the handle is kept: each reason frees only its own.
    struct Prisao {
        std::string por;  // "morte", "ultimate", "barco", "tripulacao", "carona", "juri"
        bool escondido = false, sem_corpo = false;
    };
    using Amarra = std::shared_ptr<const Prisao>;
    [[nodiscard]] Amarra prender(Prisao p);
    bool preso() const { return !prisoes().empty(); }
    bool preso_por(std::string_view por) const;

    Trabalho* trabalho = nullptr;
    bool bateu = false;  // its last step met a wall

    // --- riding and carrying ---
    bool em_veic = false, carrega = false;
    double veic_mult = 1;
    double rotulo_sobe = 0;  // lifts its name above the mount

    // --- what bosses do to it ---
    bool chefe_inverte = false;
    double chefe_lento = 1;
    Vec2 chefe_forca;
    std::optional<Vec2> chefe_empurra;

    // --- how it is ---
    double folego = 1;     // breath, 0 to 1
    bool cansado = false;  // out of breath: no running before it is back at 1
    bool correndo = false;
    bool manual = false;  // the player steered in this frame

    double encoberto = 0;  // 1 while a house or a tree hides it

    // --- what stands above its head ---
    std::string nome, guilda, titulo;
    std::string cor_pvp;  // "pk", another state, or ""
    Letreiro& letreiro() const { return *nomes_; }
    void cheia_mostrar();          // the bag is full
    Vec2 acima_dos_nomes() const;  // in the world: where it speaks

    void trocar_desenho(const std::string& cid);
    static Valor cfg();  // the setting `player`
    Vec2 centro() const { return posicao + CENTRO; }

    // One frame of breath. True when it runs.
    bool corrida_tick(bool andando, double dt_ms);

    void ao_quadro(double dt) override;

  private:
    std::vector<Amarra> prisoes() const;
    void mostrar_prisoes();
    Vec2 comando() const;
    Vec2 entre_os_outros(Vec2 vel, double passo, double dt) const;
    void dobrar_quina(Vec2 queria, Vec2 andou_);
    void animar(Vec2 dir, bool corre, double px_por_s);
    void mostrar_folego();
    void mostrar_nomes();

    class Barra;
    class Vulto;
    double veloz_ = 1;  // what he wears and has eaten makes of his pace on foot
    std::vector<std::weak_ptr<const Prisao>> prisoes_;
    std::optional<uint32_t> batia_em_;  // before something took its body
    bool escondido_ = false;
    Barra* barra_ = nullptr;
    Letreiro *nomes_ = nullptr, *aviso_ = nullptr;
    std::optional<Monotonico> avisado_;
};
