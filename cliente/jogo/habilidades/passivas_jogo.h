// PassivasJogo is what the skills on the passive bar do by themselves: when he strikes, when he is struck,
// and every few seconds. Those of a single class act in its kit; those that only raise stats, in the stats.
//
// Each is looked up at the moment it acts, so one that is taken off the bar stops at once.
#pragma once

#include <map>
#include <string>

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/combate/na_luta.h"
#include "motor/palco/no.h"

class Jogo;

class PassivasJogo : public No, public NaLuta {
  public:
    explicit PassivasJogo(Jogo& jogo);

    void inspirar();  // somebody of his party has healed him at once
    // Charges of "Manto Ígneo", which a mage may spend too.
    double chamas() const { return chamas_.n; }
    void gastar_chama();

    // --- what he does (passivas_jogo.cpp) ---
    double mult_final(const Alvo& m, double raw, const Golpe& g) override;
    double mult_continuo(const Alvo& m, double raw, bool magico) override;
    double mult_sem_desvio(const Alvo& m, double raw) override;
    void apos_dano(const Alvo& m, double dano) override;
    void apos_pet(double dano) override;
    void ao_acertar_auto(const Alvo& m, double dano) override;
    void ao_dot_mob(const Alvo& m, std::string_view efeito) override;

    // --- what is done to him (passivas_ao_apanhar.cpp) ---
    void antes_do_golpe(const Ferida& f) override;
    void ao_esquivar(const Ferida& f) override;
    void ao_bloquear() override;
    double reduzir(double dano, const Ferida& f) override;
    void antes_de_morrer() override;
    void depois_do_golpe() override;

    // --- what the clock does (passivas_no_tempo.cpp) ---
    void ao_quadro(double dt) override;

  private:
    Efeito passiva(std::string_view tipo) const;
    // Is it time again? Then its next time is set.
    bool pronto(std::string_view qual, double cada_ms);
    void icone(const Alvo& m, std::string_view tipo, double n, std::string_view texto = {}) const;
    void acima(std::string_view tipo, std::string_view rotulo, std::string_view texto) const;
    double de_todos(const Alvo& m, bool magico) const;
    double do_heroi(const Alvo& m) const;
    bool sem_ilusoes() const;

    void chama_estoura(const Alvo& quem);
    double geada_segura(double dano, const Ferida& f);
    void geada_acaba();

    struct Cargas {
        double n = 0, proxima = 0;  // 0: its clock does not run
    };
    bool carregar(Cargas& c, const Efeito& p, std::string_view buff);
    void mostrar(const Cargas& c, std::string_view buff) const;
    void manto_igneo(double agora);
    void manto_gelado(double agora);
    void ameaca_oculta(double agora);
    void rastro_venenoso();
    void tirar_um_mal();
    void uniao();

    Jogo& jogo_;
    Cargas chamas_, escuridao_;
    struct {
        double pontos = 0, ate = 0;
    } geada_;
    Efeito veu_;  // of the hit that is being taken
    bool ameaca_ = false, envenenando_ = false;
    std::map<std::string, double, std::less<>> livre_em_;
};
