// Assistente does for all controls what none of them can do alone: it lays out what has changed before a
// frame is drawn, shows tips, carries what is being dragged, scrolls lists under a finger and gives the
// pointer its shape. It comes with the first control of a stage; only the controls' own sources include this.
#pragma once

#include "motor/palco/controles/controle.h"

class Rolagem;

class Assistente : public Visual {
  public:
    static Assistente& aqui();
    // The last press came from a finger: nothing is hovered and no tips show.
    static bool por_dedo();

    Assistente();
    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void ao_evento_cru(Evento& e) override;

    // A control without a control above it wants to be laid out before the next frame.
    void arrumar_depois(Controle& topo);
    // Lays something over everything else: lists that open, tips. Where it stands is up to the caller.
    template <class T>
    T& por_cima(std::unique_ptr<T> controle) {
        return juntar(std::move(controle));
    }

  private:
    void arrumar();
    void medir_tudo(No& no);
    void olhar_ponteiro();
    void mostrar_dica(Controle& de_quem);

    void comecar_arraste(Vec2 pos);
    void mover_arraste(Vec2 pos);
    void terminar_arraste(bool soltar, Vec2 pos);
    Controle* alvo_do_arraste(Vec2 pos) const;
    void dedo(Evento& e);
    void rolar_com(Evento& e);

    std::vector<Ref<Controle>> fila_, na_tela_;
    uint32_t fontes_ = 0;
    bool ponteiro_visto_ = false, por_dedo_ = false;

    Palco::Seta seta_ = Palco::Seta::Comum;
    Ref<Controle> com_dica_, dica_;
    double dica_desde_ = 0;
    std::string calada_;  // the tip of what was pressed last: he knows what it is

    // A press on something that can be dragged, and what is on its way.
    Ref<Controle> fonte_;
    Vec2 aperto_;
    double apertado_desde_ = 0;
    std::optional<Valor> carga_;
    Ref<Controle> previa_;

    // The list under the first finger.
    Ref<Rolagem> lista_, embalada_;
    Vec2 toque_;
    Vec2 velocidade_;
    double ultimo_arrasto_ = 0;
    bool rolando_ = false;
    bool engolir_ = false;  // the mouse's share of a touch that scrolled is still to come
};
