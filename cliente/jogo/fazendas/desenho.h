// DesenhoDeFazendas draws the farms near the hero: tilled soil and pens, fences, houses and wells, the scarecrow and
// whose land it is. Gates open to whoever comes near, and doors of farmhouses join those of the map. A farm is
// drawn anew when its record has changed. Plants and animals are drawn by others, over this ground.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "cliente/mundo/npcs_mapa.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Jogo;
class Letreiro;
class PorteiraDaFazenda;

class DesenhoDeFazendas : public No {
  public:
    explicit DesenhoDeFazendas(Jogo& jogo) : jogo_(jogo) {}

    void mostrar(const std::vector<Valor>& fazendas);  // these, and no others
    void ao_quadro(double dt) override;                // gates and names

  private:
    struct Desenhada {
        Valor fazenda;      // as it was drawn
        bool pode = false;  // the hero works on it
        Vec2 meio;          // in pixels
        double raio = 0;
        std::vector<Ref<Visual>> nos;
        std::vector<Ref<PorteiraDaFazenda>> porteiras;
        std::vector<NpcRef> portas;
        Ref<Letreiro> nome;
        Vec2 ao_norte, no_espantalho;  // where the name may stand
    };
    Desenhada desenhar(const Valor& f) const;
    void chao(Desenhada& d) const;
    void cercar(Desenhada& d) const;
    void casas(Desenhada& d) const;
    void nomear(Desenhada& d) const;
    void apagar(const Desenhada& d) const;

    Jogo& jogo_;
    std::map<std::string, Desenhada> desenhadas_;
};
