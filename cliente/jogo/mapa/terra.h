// Terra is the land as the map of the world shows it: painted, a point for each tile, with the borders of
// regions; and from near every tree, house and rock, and who lives there. All of it is read and painted
// beside the game: the map opens at once, and the land comes into it within a moment.
//
//   terra.trazer_pintura(dono, mapa, area());      // every frame: a little more of what is seen
//   terra.desenhar(p, mapa);
//
// It stays with the hero (`janelas.estado<Terra>()`): at the second look everything is there.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"
#include "motor/palco/textura.h"
#include "motor/tempo/tarefa.h"

class Terra {
  public:
    enum class Tipo : uint8_t { Arvore, ArvoreColeta, Casa, Pedra, Minerio, Erva };
    struct Coisa {
        float x, y;  // its foot, in tiles
        Tipo tipo;
    };
    // A square of the map that is read at once.
    struct Bloco {
        std::vector<Coisa> coisas;
        std::map<std::string, std::string, std::less<>> rostos;  // who lives there, and his figure
    };
    using Chave = std::pair<int, int>;

    Terra();

    Vec2 tamanho() const { return tamanho_; }  // of the world in tiles

    // Has the painting read, so that it is there when somebody opens the map; `dono` lives as long as this.
    void preparar(No& dono);
    // Goes on with the painting of what is seen. False when all is there.
    bool trazer_pintura(No& dono, const NoMapa& mapa, const Ret& visto);
    void desenhar(Pintor& p, const NoMapa& mapa) const;
    // Only the deep water: from above the sea looks the same everywhere, on a map it does not.
    void desenhar_fundo(Pintor& p, const NoMapa& mapa, Cor forca) const;
    // How far a region reaches, in tiles; 0 until that is known.
    double raio(std::string_view regiao) const;

    double lado_do_bloco() const { return lado_; }
    // Null until it has been read; asking for it has it read.
    const Bloco* bloco(No& dono, Chave k);
    std::string rosto(std::string_view pessoa) const;  // "" until his block is there

  private:
    struct Pintura;
    static Pintura pintar(const std::string& imagem, const std::string& regioes);
    Tarefa<void> buscar_pintura();
    Ret lugar_da_peca(size_t i) const;  // in tiles
    Imagem so_o_fundo(size_t qual, const Imagem& peca) const;
    void por_pecas(Pintor& p, const NoMapa& mapa, const std::vector<Textura>& quais, Cor cor = {}) const;
    Tarefa<void> buscar_bloco(Chave k);

    Vec2 tamanho_;
    double lado_;
    bool pediu_ = false;
    std::shared_ptr<Pintura> pintura_;
    std::vector<Textura> pecas_, fundo_;              // empty until they were seen
    std::map<Chave, std::unique_ptr<Bloco>> blocos_;  // null: being read
    int lendo_ = 0;
};
