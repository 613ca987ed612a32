// The effects of battle, one recipe for each family. A line of text describes an effect:
//
//     corte aco 7 22 giro=3.3 largura=0.62
//
// is a cut in the colours of steel, 7 frames, 22 pixels large, with two of its finer settings. Sizes are art
// pixels, which the game draws doubled. Half of the frames of an effect belong to its fading.
//
// "a + b" plays b over a, "a > b" plays b after a. Every recipe also knows: de= ate= (only these frames, the
// last one left out), inverte=1 (backwards), vira=1 (mirrored), dx= dy= (moved), espera= (empty frames before
// it).
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "ferramentas/arte_icones/desenho/quadro.h"

namespace icones {

class Receita {
  public:
    explicit Receita(std::string_view linha);

    std::string nome;
    Escala cor;
    int quadros = 0;
    double tamanho = 0;

    double num(std::string_view chave, double padrao) const;
    int inteiro(std::string_view chave, int padrao) const { return static_cast<int>(num(chave, padrao)); }
    bool tem(std::string_view chave) const { return mais_.contains(chave); }
    std::string palavra(std::string_view chave, std::string_view padrao) const;
    // For recipes that are made of others.
    Receita& com(std::string_view chave, std::string_view valor);

  private:
    std::map<std::string, std::string, std::less<>> mais_;
};

// Draws the effect of a line; throws when the line names no recipe or colours that exist.
Sequencia efeito(std::string_view linha);
Sequencia efeito(const Receita& r);

// Cuts and hits
Sequencia corte(const Receita& r);     // giro arco largura achata lado: a crescent
Sequencia garras(const Receita& r);    // marcas giro: parallel rips
Sequencia impacto(const Receita& r);   // raios semente: a star that flies apart
Sequencia explosao(const Receita& r);  // fumo semente energia esfria
Sequencia fumaca(const Receita& r);    // semente energia sobe rala=1: smoke, dust, mist
Sequencia projetil(const Receita& r);  // cauda: a glowing ball flying right; loops
Sequencia dardo(const Receita& r);     // tipo=flecha|lasca|cravado pena=rose curto=1, flying right; loops
Sequencia queda(const Receita& r);     // fumo altura: falls from the sky and explodes
Sequencia respingo(const Receita& r);  // gotas semente: blood, water, acid
Sequencia mordida(const Receita& r);   // fangs snap together

// On the ground, half as high as wide
Sequencia anel_chao(const Receita& r);       // ondas lascas largura: a wave that runs outwards
Sequencia circulo_magico(const Receita& r);  // pontos gira abre fecha
Sequencia poca(const Receita& r);            // semente; loops
Sequencia rachadura(const Receita& r);       // bracos semente
Sequencia cristais(const Receita& r);        // quantos semente anel=1
Sequencia raizes(const Receita& r);          // quantos altura semente camada=tudo|tras|frente
Sequencia armadilha(const Receita& r);

// Upright and round a body
Sequencia pilar(const Receita& r);     // altura motas semente
Sequencia chamas(const Receita& r);    // altura semente camada lingua; loops
Sequencia aura(const Receita& r);      // altura motas semente tipo=mota|cruz|folha|bolha; loops
Sequencia folhas(const Receita& r);    // altura quantas
Sequencia raio(const Receita& r);      // largura ramos semente; the size is its height
Sequencia redoma(const Receita& r);    // a dome closes over the figure
Sequencia vortice(const Receita& r);   // altura faixas; loops
Sequencia portal(const Receita& r);    // the size is its height; loops
Sequencia estrelas(const Receita& r);  // quantas; loops above a stunned head

// Beings and things
Sequencia coisa(const Receita& r);  // desenho=sinal:lobo modo=paira|surge|some|gira|treme|parado|pulsa alma=1
Sequencia fera(const Receita& r);   // tipo=lobo|javali|urso|cervo modo=corre|anda|parado|patada|surge|some
Sequencia ave(const Receita& r);    // tipo=dragao|falcao|morcego: one beat of the wings; loops
Sequencia serpente(const Receita& r);  // cabecas bote ventosas=1: rises, strikes to the right, sinks
Sequencia chuva(const Receita& r);     // altura quantas: loops
Sequencia enxame(const Receita& r);    // quantos altura: loops
Sequencia maos(const Receita& r);      // quantos altura semente: hands reach out of the ground and grasp
Sequencia espiras(const Receita& r);   // modo=aperta|preso|quebra camada: a snake coils round a body
Sequencia grilhoes(const Receita& r);  // camada: a chain round a body
Sequencia elos(const Receita& r);      // the links of a chain, one after the other
Sequencia malha(const Receita& r);     // modo=voa|chao: a net
Sequencia fio(const Receita& r);       // a piece of a thread, tiling; loops
Sequencia petalas(const Receita& r);   // quantas: petals burst out and sink
Sequencia rasto(const Receita& r);     // what a fast bolt leaves: one bright line, then its dissolving
Sequencia esteira(const Receita& r);   // forca fina: a ship's wake, opening downwards; loops
Sequencia onda(const Receita& r);      // a wall of force that rolls to the right; loops

// A pointed leaf turned by `angulo`.
void folha(Quadro& q, P2 centro, double angulo, const Escala& c, double comprimento = 4.2);

}  // namespace icones
