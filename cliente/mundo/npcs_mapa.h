// NpcMapa is somebody whom the map has put somewhere, or the door of a house. `Mundo::npcs` holds those near
// the player: talking, quests and the minimap look there.
//
//   for (const NpcRef& n : mundo.npcs)
//       if (n->dados["shop"].texto() == "ferreiro") …
//
//   NpcRef porta = NpcsMapa::criar(mundo, dic({{"door", true}, {"x", 320}, {"y", 640}, {"label", "Fazenda"}}));
//   porta->liberar();                                              // who made it takes it away
#pragma once

#include <memory>
#include <vector>

#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Ator;
class Letreiro;
class Mundo;
class Muro;
class Rotulo;

struct NpcMapa {
    Valor dados;           // the map's entry: `id`, `cid`, `x`, `y`, `label`, `shop`, `quest`, `door`, …
    Ref<Ator> ator;        // null for doors
    Ref<Letreiro> rotulo;  // the name, or a door's caption; null for decoration
    Ref<Muro> corpo;       // what one bumps into
    Ref<Visual> porta;     // the sign of a door
    // The mark over a head that has quests, empty until the quest module writes it; it bobs above that place.
    Ref<Rotulo> marca;
    Vec2 marca_lugar;

    std::vector<Ref<Visual>> nos;  // all that was made for it
    void liberar();
};
using NpcRef = std::shared_ptr<NpcMapa>;

class NpcsMapa {
  public:
    // Null when the table `characters` does not know who it is.
    static NpcRef criar(Mundo& mundo, const Valor& dados);
    // The round paving under a teleport stone, at half its size; one picture for each kind of land.
    static const Textura& praca(Mundo& mundo, const std::string& estilo, double raio);
};
