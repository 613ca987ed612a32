// Assassino leaps out of the shadow, fills the air with blades, drinks what he wounds, and sends a reaper
// ahead, to whom he can follow.
#pragma once

#include "cliente/jogo/classes/kit.h"

class Assassino : public Kit {
  public:
    explicit Assassino(Jogo& j);

    bool antes_de_usar(const Valor& sk) override;
    double mult_golpe(const Alvo& m, double raw, const Golpe& g) override;
    double mult_sem_desvio(const Alvo& m, double raw) override;
    void apos_dano(const Alvo& m, double dano) override;
    void ao_critico() override;
    void ao_esquivar(const Ferida& f) override;
    void ao_evento(Evento& e) override;

  private:
    // --- blades (laminas.cpp) ---
    Tarefa<void> passo(Uso u);
    Tarefa<void> espiral(Uso u);
    Tarefa<void> kunai(Uso u, Alvo m, double raw);
    Tarefa<void> mil_laminas(Uso u);
    // --- darkness (trevas.cpp) ---
    Tarefa<void> saturacao(Uso u);
    void drenar(const Alvo& m, double dano);
    Tarefa<void> pacote(Uso u);
    bool marcado(const Alvo& m) const;
    void estourar(const Alvo& m);
    void adiantar_saturacao(const char* talento);
    // --- the reaper (ceifador.cpp) ---
    Tarefa<void> ceifador(Uso u);
    void ir_ao_ceifador(bool buscado = false);

    struct Ceifador {
        Uso u;
        Vec2 pos;
        bool vai_embora = false;
    };
    std::shared_ptr<Ceifador> ceifador_;
    double dreno_em_ = 0;
    bool estourando_ = false;
};
