// PescaCliente is fishing, from the cast to the catch: he throws the line near a school, waits for the float
// to sink, strikes, and then fights with the fish (LutaComPeixe). Which fish it is the server has settled
// with the cast; only a fish that he has beaten is asked for.
//
// At sea schools lie below until somebody throws feed.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Cardumes;
class Jogo;
class LinhaDePesca;
class PainelDaLuta;

class PescaCliente : public No {
  public:
    explicit PescaCliente(Jogo& jogo);

    const std::vector<Valor>& lista() const { return lista_; }  // shoals, with live place and phase
    std::string aqui() const;                                   // "Pescar", "Jogar ração" or ""
    bool lancar_aqui();                                         // whichever is due
    bool sem_vara();                                            // he fishes nothing here, and hears why
    void puxar();                                               // strikes, or one try in the fight
    bool pescando() const { return lance_ != nullptr; }
    std::optional<Vec2> mordeu() const;  // the float, while a fish waits to be struck
    // The line of another player who fishes there; nothing when there is no school.
    Ref<LinhaDePesca> de_outro(Vec2 onde, std::function<Vec2()> mao) const;
    void soltar_peixe();
    void fim();
    void racao_posicionar(std::string item);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Lance;  // the line that is out
    using LanceRef = std::shared_ptr<Lance>;

    void refazer_lista();
    Valor spot_em(Vec2 onde, std::string_view fase = {}) const;  // the shoal in whose reach that is; or null
    std::string vara() const;
    std::string nao_sabe(const Valor& spot, const std::string& qual) const;
    std::string nao_pode(const Valor& spot, const std::string& vara) const;
    void avisar_alto_mar(const Valor& spot);
    Tarefa<void> lancar(std::string vara);
    void morder(Lance& l);
    void lutar();
    Tarefa<void> ganhar(LanceRef l);
    void pescou(const Valor& r) const;

    // racao.cpp
    std::string racao_no_spot() const;  // the feed that he would throw here; or ""
    Tarefa<void> jogar_racao();
    Tarefa<void> mirar_racao();

    Jogo& jogo_;
    std::map<std::string, Valor> estados_;  // of the shoals, as the server tells them
    std::vector<Valor> lista_;
    uint64_t versao_ = 0;  // of the tables for which it was made
    Cardumes* cardumes_ = nullptr;
    LanceRef lance_;
    Ref<PainelDaLuta> luta_;
    double desde_ = 0;
    bool entendeu_ = false;  // where fish of the sea go
};
