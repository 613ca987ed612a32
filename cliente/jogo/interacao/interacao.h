// Interacao is doors, people, and everything that F does (tecla_f.cpp). What can be done here is looked up a
// few times a second (ofertas.cpp) and shown by Dicas.
//
//   jogo.interacao->entrar(dic({{"room", "cela"}, {"label", "Prisão"}}));
//   if (jogo.interacao->sala) …                            // he is in a building
#pragma once

#include <optional>
#include <vector>

#include "cliente/jogo/interacao/ofertas.h"
#include "cliente/jogo/interiores/sala.h"
#include "cliente/mundo/npcs_mapa.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Dicas;
class Jogo;

class Interacao : public No {
  public:
    explicit Interacao(Jogo& jogo) : jogo_(jogo) { nome = "Interacao"; }

    void interagir();                        // F
    std::vector<NpcRef> npcs_perto() const;  // whom one may talk to: who has a quest to give or take first
    void falar_com(const NpcMapa& n);        // or go in, when it is a door

    // {room, label, x, y, inner, bau}; false: no such room
    bool entrar(const Valor& porta, const Valor& extra = dic());
    bool sair(bool a_forca = false);  // false: cell or court hold him
    std::optional<Oferta> na_sala();  // what the nearest thing of the room offers
    Ref<Sala> sala;                   // null in the open
    Valor predio;                     // the building, with `extra`

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void conversar(const Valor& n, bool longe);
    std::string regiao() const;

    // predios.cpp
    void montar_sala(std::string_view via);
    void andar_na_sala();
    void usar(const Sala::Interativo& o);
    void subir(const Valor& elo);
    void descansar();
    const Sala::Interativo* mais_perto() const;
    std::string bau_de(const Sala::Interativo& o) const;  // which chest that is
    std::string mapa_da_sala() const;

    Jogo& jogo_;
    Ref<Dicas> dicas_;
    double desde_ = 0;
    Vec2 volta_;                  // where he went in
    std::optional<Ret> limites_;  // of the camera, outside
};
