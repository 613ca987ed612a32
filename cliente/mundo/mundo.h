// Mundo is the open world around the player: ground and water, roads, trees, houses and lamps, the people of
// the map, and what one bumps into. It keeps the chunks within two chunks of `centro` ready and lets go of
// those that were left behind, a little in every frame.
//
//   mundo.centro = jogador.posicao;            // every frame; the game root does it
//   mundo.centro = destino, mundo.atualizar(true);   // after a teleport: all is there when it returns
//   if (mundo.bloqueado(ponto)) …              // `mundo.mapa` answers more: water, region, kind of land
//   auto& ator = mundo.objetos.criar<Ator>(…);  // among trees and houses, sorted by its foot line
//   mundo.nomes.criar<Rotulo>(…);               // over the world and its night: names, numbers
//
// Bodies (`Corpo`) are stopped by what the map blocks without doing anything for it.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "cliente/mundo/npcs_mapa.h"
#include "cliente/mundo/prop.h"
#include "cliente/mundo/solo.h"
#include "comum/mapa.h"
#include "motor/palco/visual.h"

class Mundo : public Visual {
  public:
    static constexpr int raio = 2;             // chunks to each side that are kept ready
    static constexpr int por_quadro = 2;       // chunks made in a frame, at most
    static constexpr double orcamento_ms = 4;  // time for them
    static constexpr int npcs_por_quadro = 3;  // people of the map made in a frame, at most

    explicit Mundo(std::string pasta = "mapa");
    ~Mundo() override;

    Mapa mapa;
    Vec2 centro;
    Visual &objetos, &nomes;
    // Where shots and effects are put now: the same, or the layers of the room that the hero is in.
    Visual *cena_objetos = &objetos, *cena_nomes = &nomes;

    std::vector<NpcRef> npcs;    // of all chunks that are there; the farms add their doors
    std::vector<Prop*> luzes;    // lit things
    double heroi_encoberto = 0;  // 1 while something stands before the hero, who stands at `centro`
    std::optional<Vec2> alvo;    // whom he fights: woods hide neither of them
    // Whether this character has cut that thing; the gathering module answers.
    std::function<bool(const std::string& oid)> cortado;
    std::function<bool(Prop& arvore)> pode_cortar;  // whether he could do it now

    // Finds out which chunks are wanted now; with `tudo` they are all there when it returns.
    void atualizar(bool tudo = false);
    int carregados() const { return static_cast<int>(montados_.size()); }
    int pendentes() const { return static_cast<int>(fila_.size()); }

    // Firm ground to step on, the nearest within so many tiles.
    std::optional<Vec2> terra_perto(Vec2 ponto, double tiles);
    // From between trees that have grown shut around somebody who cannot cut: the open ground before that wood, never
    // beyond a river. Nothing for who can, or stands elsewhere.
    std::optional<Vec2> beira_da_mata(Vec2 ponto);
    bool montado(int cx, int cy) const { return montados_.contains({cx, cy}); }  // that chunk is there

    bool bloqueado(Vec2 ponto) { return mapa.bloqueado(ponto.x, ponto.y); }

    // Things whose foot lies so near, hidden ones too.
    std::vector<Prop*> props_perto(Vec2 ponto, double distancia) const;
    // What the catalogue says of one kind of thing; null when it has no picture.
    std::shared_ptr<const Aparencia> aparencia(std::string_view id);
    // A thing of the catalogue, put among the others; null when it has no picture. Who puts it frees it.
    Prop* por_prop(const std::string& id, Vec2 pe, std::optional<double> escala = {},
                   std::optional<double> depth = {});
    // Hides what was cut, or shows what grew back. A stump stands there meanwhile, and one may walk over the
    // place.
    void prop_visivel(Prop& prop, bool visivel);

    std::map<std::string, Textura> pracas;  // paving under teleport stones, by kind of land

    // Houses by day, or with lit windows.
    void predios_tick(bool aberto) { predios_aberto_ = aberto; }
    bool predios_aberto() const { return predios_aberto_; }

    void ao_quadro(double dt) override;

  private:
    struct Montado;
    using Chave = std::pair<int, int>;  // column and row of a chunk

    Chave chave_de(Vec2 ponto) const;
    void procurar_imagens();
    Montado* montado_em(Vec2 ponto) const;
    void montar(const Chave& k, bool npcs_agora);
    void criar_props(Montado& m);
    void criar_npcs(size_t quantos);
    void desmontar(Montado& m);
    void por_toco(Prop& prop);
    void mostrar_heroi(double dt);
    bool abrir_pegada(Montado& m, const Prop& prop, bool aberta);
    void murar(Montado& m);
    std::vector<int> sob_o_heroi(const Montado& m) const;
    bool abre_caminho(Vec2 ponto) const;  // with an axe
    void sombrear(Montado& m);

    Visual& rente_;  // flowers in the grass: farms and shadows come over them
    Solo solo_;
    std::map<std::string, std::shared_ptr<const Aparencia>, std::less<>> aparencias_;
    uint64_t versao_ = 0;  // of the tables, when they were read
    std::map<Chave, std::shared_ptr<Montado>> montados_;
    std::vector<Chave> fila_;
    // Pictures of what lies just beyond the window are loaded ahead, a few a frame.
    std::set<Chave> procurados_;
    std::set<std::string> imagens_, figuras_;
    // People wait for their turn; whose chunk has gone meanwhile is forgotten.
    std::deque<std::pair<std::weak_ptr<Montado>, Valor>> fila_npcs_;
    bool predios_aberto_ = true;
    std::vector<Ref<Prop>> transparentes_;  // crowns before the hero, now or a moment ago
};
