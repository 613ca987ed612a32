// HabilidadesCliente turns a press on the bar into a cast: may he, whom does he mean, where is it to go? Then
// the skill is paid for, told to the server, and done by the kit that knows it.
//
//   jogo.habilidades->usar(0);                          // the first place of his bar
//   const Uso furia = jogo.habilidades->de("bkFuria", "bk");
//   jogo.habilidades->atordoar(m, 1500);
//
// A skill for one monster takes the selected one, else the nearest, else it waits for a press on one. A skill
// for a place or a direction goes where its target stands; without a target the player aims (mira.h). He
// walks up to what is too far away. The controls of monsters stand in controles.cpp.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/combate/golpe.h"

class HabilidadesGerais;
class Jogo;
class MiraNoChao;

struct ComoAtordoa {
    double lento_depois_ms = 0;
    bool gelo = false;
    Valor estrelas = {};  // the pictures above it; else those that all share
};

class HabilidadesCliente : public No {
  public:
    explicit HabilidadesCliente(Jogo& jogo);

    void usar(int i);                   // the skill of that place
    bool largar_mira();                 // false: he was not aiming
    bool soltar_mira();                 // casts where he aims; false: the same
    Valor skill_da_barra(int i) const;  // null: empty
    Sinal<const Uso&> usou;             // each cast, paid for and about to begin
    // Lets the player aim for something that is no skill of his bar: an ultimate.
    void mirar(const Valor& sk, std::function<void(const Mira&)> soltar);

    // The hero's skill of that profile, with his talents; false when he lacks it.
    Uso de(std::string_view perfil, std::string_view bloco = {}) const;
    Uso uso(const Valor& sk, std::optional<Mira> mira = {}) const;
    static bool liberada(const Valor& sk);  // he is high enough
    double custo_mana(const Valor& sk) const;

    // --- cooldowns ---
    double falta(const Valor& sk) const;           // ms
    void por_recarga(const Valor& sk, double ms);  // the bar shows it; 0: ready
    // Sooner by that much, when it is cooling down, but not right upon its last use. The server must allow it:
    // licencas.h.
    void adiantar(const Valor& sk, double ms);
    void aprontar(const Valor& sk) { adiantar(sk, falta(sk)); }

    // --- controls on monsters: each within 15 s works half as long as the one before, then none for 15 s ---
    void controle(const Alvo& m, double lento_ms, double para_ms);
    // Did it take hold?
    bool atordoar(const Alvo& m, double ms, const ComoAtordoa& como = {});

    // Has he the mana for it? Else he is told so.
    bool tem_mana(const Valor& sk);
    // Takes it, and tells the server of the cast. For ultimates: skills of the bar do it by themselves.
    void anunciar(const Valor& sk);
    // The largest hit that the server believes now: what is more counts for nothing.
    double maior_golpe();

    // 1 to 1.58: what the level makes of skill damage
    static double stage_mult(double nivel);

    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void ao_evento(Evento& e) override;

  private:
    bool pode(const Valor& sk);
    Alvo selecionado() const;
    Alvo alvo_auto(double alcance) const;
    void selecionar(const Alvo& m);

    void so_monstros(const Valor& sk);
    void em_um(int i, const Valor& sk);
    bool em_jogador(int i, const Valor& sk);
    void em_lugar(int i, const Valor& sk);
    void em_direcao(const Valor& sk);
    void mirar(const Valor& sk, Mira m, std::function<void(const Mira&)> soltar);
    void no_lugar(const Valor& sk, const Mira& m);
    Mira faixa(const Valor& sk) const;

    struct Caminho {
        std::function<std::optional<Vec2>()> para;  // nothing: it is gone
        double alcance = 0;
        std::function<void()> chegou;
    };
    void ir_ate(Caminho c);
    void andar();

    void lancar(const Valor& sk, std::optional<Mira> m = {});
    void pagar(const Valor& sk);
    bool controlar(const Alvo& m, double lento_ms, double para_ms);
    void mostrar_mao(const Valor& sk);
    void talentos_de_uso(const Uso& u);
    void libertar();

    Jogo& jogo_;
    struct Janela {
        double ate = 0, max = 0;
    };
    std::vector<Janela> janelas_;  // what his casts allow
    Janela basico_;
    std::map<std::string, double, std::less<>> pronta_;      // when each is ready again
    std::map<std::string, double, std::less<>> usada_;       // when each was cast last
    mutable std::map<std::string, Uso, std::less<>> lidas_;  // in this frame, by profile and block
    Ref<MiraNoChao> mira_;
    std::string mirando_;  // for that skill
    int escolhendo_ = -1;  // that place waits for a press on a monster
    std::optional<Caminho> caminho_;
    HabilidadesGerais* gerais_ = nullptr;
};
