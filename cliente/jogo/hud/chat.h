// Chat is the one log of the game: what players say and what the game has to tell, seen through the tabs of
// the channels. `dizer` adds a line; the field below sends what the player types.
//
// Under fingers it is hidden until the player pulls it up; what somebody tells him shows over its handle, which
// counts it. With a mouse it can be moved by its handle, unless
// the player has locked it.
#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>

#include "cliente/jogo/hud/fala.h"
#include "motor/tempo/tarefa.h"

class Coluna;
class Hud;
class Recados;
class Rolagem;

class Chat : public Controle {
  public:
    static constexpr size_t LINHAS = 200;

    explicit Chat(Hud& hud);

    void dizer(LinhaDoChat l);
    const std::deque<LinhaDoChat>& linhas() const { return linhas_; }

    const std::string& aba() const { return aba_; }
    void abrir_aba(const std::string& aba);

    Fala fala;
    // As if he had typed it with that tab open.
    void mandar(const std::string& texto, const std::string& aba);
    // Takes the keyboard; under fingers the chat comes up first.
    void escrever();
    bool escrevendo() const;
    bool dobrado() const;  // under fingers, until he pulls it up

    // Its place in a root of this size.
    void posicionar(Vec2 tela);
    // With a mouse: where it would begin if nobody else wanted room, and that it begins below there. A long
    // party takes some of its height; a chat that the player has moved keeps it.
    double topo_inteiro() const { return inteiro_.y; }
    void ceder(double ate_y);
    // Under fingers: what is said to him ends above there, where something else hangs over the buttons.
    void recado_sobre(double y);
    void desdizer(const std::string& texto);  // likewise: it no longer holds
    // Where words begin in that column of the stage: under fingers those for him, else the chat if it lies there.
    double palavras_sob(double x) const;
    // What its handle takes of the lower edge on a phone that lies; else nothing.
    double alto_da_alca() const;

    void ao_quadro(double dt) override;

  private:
    void montar_abas(Controle& em);
    void montar_entrada(Controle& em);
    void montar_alca();
    void montar_trava(Controle& em);
    void arrastar(Evento& e);
    void enviar(const std::string& texto);
    Tarefa<void> pedir(Valor dados);
    void mostrar_dica();
    void desenhar_linhas();
    void mostrar_linha(const LinhaDoChat& l);
    void juntar(LinhaDoChat& l);
    void chamar(const LinhaDoChat& l);
    void no_toque(Vec2 tela);
    void por_recados();
    Vec2 canto_da_alca(Vec2 tela) const;
    bool cabe_na_aba(const LinhaDoChat& l) const { return aba_ == "geral" || l.canal == aba_; }

    Hud& hud_;
    std::deque<LinhaDoChat> linhas_;
    std::string aba_;
    std::map<std::string, Botao*> abas_;
    Rolagem* rolagem_;
    Coluna* log_;
    Campo* campo_;
    Controle* caixa_;
    Controle *fila_, *entrada_;  // tabs above the log, the field below it
    Ret inteiro_;
    double sem_novas_ = 0;  // seconds
    double cabem_ = 0;      // so high may the log be
    Botao *trava_ = nullptr, *alca_ = nullptr;
    Recados* recados_ = nullptr;  // the last words for him, over the folded chat
    Vec2 recado_pe_;              // where they stand: the middle of their lower edge
    double recado_larga_ = 0, recado_ate_ = 0;

    struct Arraste {
        Vec2 aperto, canto;
    };
    std::optional<Arraste> arraste_;
};
