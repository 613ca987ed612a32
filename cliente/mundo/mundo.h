// Mundo is the open world around the player: ground and water, roads, trees, houses and lamps, the people of
// the map, and what one bumps into. It keeps the chunks within two chunks of `centro` ready and lets go of
// those that were left behind, a little in every frame.
//
//   mundo.centro = jogador.posicao;            // every frame; the game root does it
//   mundo.centro = destino, mundo.atualizar(true);   // after a teleport: all is there when it returns
//   if (mundo.bloqueado(ponto)) …              // `mundo.mapa` answers more: water, region, kind of land
//   auto& ator = mundo.objetos.criar<Ator>(…);  // among trees and houses, sorted by its foot line
//   mundo.nomes.criar<Rotulo>(…);               // over the world: names, bars, floating numbers
//
// Bodies (`Corpo`) are stopped by what the map blocks without doing anything for it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "cliente/mundo/npcs_mapa.h"
#include "cliente/mundo/prop.h"
#include "comum/mapa.h"
#include "motor/palco/mosaico.h"
#include "motor/palco/visual.h"

class Muro;

class Mundo : public Visual {
  public:
    static constexpr int T = Mapa::T;
    static constexpr int raio = 2;             // chunks to each side that are kept ready
    static constexpr int por_quadro = 2;       // chunks made in a frame, at most
    static constexpr double orcamento_ms = 4;  // time for them
    static constexpr int npcs_por_quadro = 3;  // people of the map made in a frame, at most

    explicit Mundo(std::string pasta = "mapa");
    ~Mundo() override;

    Mapa mapa;
    Vec2 centro;
    Visual &objetos, &nomes;

    std::vector<NpcRef> npcs;  // of all chunks that are there; the farms add their doors
    std::vector<Prop*> luzes;  // lit things
    // Whether this character has cut that thing; the gathering module answers.
    std::function<bool(const std::string& oid)> cortado;

    void atualizar(bool tudo = false);
    int carregados() const { return static_cast<int>(montados_.size()); }
    int pendentes() const { return static_cast<int>(fila_.size()); }

    bool bloqueado(Vec2 ponto) { return mapa.bloqueado(ponto.x, ponto.y); }
    // Things whose foot lies so near, hidden ones too.
    std::vector<Prop*> props_perto(Vec2 ponto, double distancia) const;
    // A thing of the catalogue, put anywhere: null when it has no picture.
    Prop* por_prop(const std::string& id, Vec2 pe, std::optional<double> escala = {},
                   std::optional<double> depth = {});
    // Hides what was cut or shows what grew back: a stump stands there meanwhile, and one may walk over the
    // place.
    void prop_visivel(Prop& prop, bool visivel);

    // Houses by day, or with lit windows.
    void predios_tick(bool aberto) { predios_aberto_ = aberto; }
    bool predios_aberto() const { return predios_aberto_; }

    void ao_quadro(double dt) override;

  private:
    friend class Prop;
    struct Montado;
    using Chave = std::pair<int, int>;  // column and row of a chunk

    std::map<Chave, std::shared_ptr<Montado>> montados_;
    std::vector<Chave> fila_;
    bool predios_aberto_ = true;
};
