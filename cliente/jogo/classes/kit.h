// Kit is what a class can do. A skill is a function that may wait; the constructor says which one belongs to
// which record. Every skill under way ends with the game. All kits are there for every hero.
//
//   Berserker::Berserker(Jogo& j) : Kit(j, {.bloco = "bk", .classe = "berserker", .arte = "…_BERSERK_"}) {
//       habilidade("bkRasgo", &Berserker::rasgo);
#pragma once

#include <cmath>
#include <functional>
#include <map>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/barreira.h"
#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/classes/recurso.h"
#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/apoio_grupo.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/habilidades/voo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "motor/tempo/laco.h"

inline Laco::Sono espera_ms(double ms) { return espera(std::max(0.0, ms) / 1000); }

// A stretch of game time, from 0 to 1:
//   for (Percurso voo(420); voo; co_await proximo_quadro()) ir(de + (para - de) * voo.freando());
class Percurso {
  public:
    explicit Percurso(double ms) : ms_(ms), inicio_(laco().agora()) {}
    explicit operator bool() {
        if (parte_ >= 1) return false;
        parte_ = ms_ > 0 ? std::min(1.0, static_cast<double>(laco().agora() - inicio_) / ms_) : 1;
        return true;
    }
    double parte() const { return parte_; }
    double freando() const { return 1 - std::pow(1 - parte_, 3); }

  private:
    double ms_, parte_ = 0;
    Monotonico inicio_;
};

class Kit : public No, public NaLuta {
  public:
    // False when this kit has no such skill.
    bool usar(const Uso& u) {
        const auto f = habilidades_.find(u.sk["combatProfile"].vista());
        if (f == habilidades_.end()) return false;
        iniciar(f->second.f(Uso(u.sk, f->second.bloco, u.talentos(), u.mira)));
        return true;
    }

  protected:
    struct Jeito {
        std::string bloco{};   // of a skill's record: where its own numbers stand
        std::string classe{};  // of the specialization: where the class's own numbers stand; "" without any
        std::string arte{};    // its pictures begin so
        bool magico = false;
        bool reacoes = false;  // talents like …Sangra and …Atordoa act with every hit
        bool arco = false;     // he shoots, and so it sounds
    };
    Kit(Jogo& j, Jeito jeito) : jogo(j), jeito_(std::move(jeito)) {}

    template <class K>
    void habilidade(std::string perfil, Tarefa<void> (K::*f)(Uso), std::string_view bloco = {}) {
        habilidades_[std::move(perfil)] = {
            [k = static_cast<K*>(this), f](Uso u) { return (k->*f)(std::move(u)); },
            std::string(bloco.empty() ? jeito_.bloco : bloco)};
    }

    // --- what he is ---
    bool ativo() const;                     // his specialization has this class's block
    Valor classe() const;                   // that block
    Uso de(std::string_view perfil) const;  // a skill of his, for reading in the functions of the fight
    // Readies the skill that this talent names.
    void adiantar_outra(const Efeito& talento) const;
    Efeito passiva(std::string_view tipo) const { return jogo.buffs->passiva_ativa(tipo); }
    double st(std::string_view k) const;  // maxHp, atq, mag …, as of this frame

    // --- the hero in the world ---
    Vec2 P() const { return jogo.jogador->centro(); }  // from here everything is measured
    Vec2 mao() const;
    Vec2 frente() const;                    // where he looks, length 1
    PontoDeFx eu(Vec2 desloca = {}) const;  // follows him
    // … so far below his middle as the record says there
    PontoDeFx eu(const Uso& u, std::string_view chave, double mais = 0) const {
        return eu({0, u.sk[chave].real() + mais});
    }
    PontoDeFx segue(const Aliado& a, Vec2 desloca = {}) const;  // the same with one of his party
    void olhar(Vec2 onde);
    void golpear(Vec2 onde);  // looks there and strikes, as fast as he is
    void ir(Vec2 centro);     // puts him there
    bool agua(Vec2 onde) const;
    void crescer(std::string_view buff, double ms);  // by a buff of more life: he keeps his share of it
    // He may cast it once more within so long. Then, or when he does not, it cools down.
    void duas_vezes(const Uso& u, double ms);
    // Carries him there, held; with a height it is a leap.
    Tarefa<void> saltar(Vec2 para, double ms, double altura = 0);
    // Holds him, fills the bar under him and waits. False: he died meanwhile.
    Tarefa<bool> conjurar(double ms);
    Tarefa<bool> conjurar(Uso u);  // the record's time, with its `fxCastFrames`

    // --- monsters ---
    Alvo alvo() const { return jogo.monstros->selecionado; }
    std::vector<Alvo> vivos(Vec2 onde, double px) const;  // that fight, in the mirror's order
    std::vector<Alvo> perto(Vec2 onde, double px, const Alvo& menos = {}) const;  // nearest first
    std::vector<Alvo> na_mira(const Mira& m) const;  // in its circle, band or cone
    // Height 0: its feet, 1: its head. Nothing once it is dead.
    static PontoDeFx segue(const Alvo& m, double altura = 0.5);

    // --- damage ---
    // What level, stats and talents make of its numbers: heals and shields are reckoned from this …
    double base(const Uso& u, double fator = 1) const;
    double base_de(const Uso& u, double base60, double coeficiente) const;  // of other numbers than its own
    // … and damage, with the strength of his buffs, `mult_raw` of the fight and `fator_do_kit`.
    double raw(const Uso& u, double fator = 1) const;
    // The damage that landed. Then the talents that every skill may carry: bleeding, stun, slow …
    double bater(const Uso& u, const Alvo& m, double fator = 1, Golpe g = {});
    virtual double fator_do_kit(const Uso&) const { return 1; }                      // into raw
    virtual double ao_bater(const Uso&, const Alvo&, Golpe&) { return 1; }           // into each hit
    virtual void acertou(const Uso&, const Alvo&, double /*dano*/, const Golpe&) {}  // after it
    virtual double controle_ms(double ms) const { return ms; }                       // longer for vipers

    // --- what flies ---
    Tarefa<Chegada> voar(Voo v);

    // --- pushing and pulling ---
    // It stops `folga` short.
    void puxar(const Alvo& m, Vec2 centro, double px, double folga = 0, double ms = 200);
    void empurrar(const Alvo& m, Vec2 rumo, double px, double ms = 220);

    // --- to see and to hear ---
    Visual* fx(std::string_view parte, Vec2 onde, const OpcoesDeFx& o = {}) const {
        return Fx::tocar(jogo, Fx::parte(jeito_.arte, parte), onde, o);
    }
    // Frames that the skill's record names itself, under that key.
    Visual* fx_de(const Uso& u, std::string_view chave, Vec2 onde, OpcoesDeFx o = {}) const;
    void texto(Vec2 onde, std::string_view t, Cor cor = BRANCO) const;
    void tremer(double ms, double forca) const;
    static double acaso(double n) { return Fx::acaso(n); }

    static double sorteio();  // luck: from 0 up to 1

    Jogo& jogo;

  private:
    void reagir(const Uso& u, const Alvo& m, double dano, const Golpe& g);
    Tarefa<void> reabrir(Uso u, double recarga, double ms);
    struct Habilidade {
        std::function<Tarefa<void>(Uso)> f;
        std::string bloco;
    };
    Jeito jeito_;
    std::map<std::string, Habilidade, std::less<>> habilidades_;
    double outra_vez_ate_ = 0;
};
