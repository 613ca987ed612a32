// Carta is the map itself in the window "map": it is dragged, pinched and turned nearer by the wheel, shows
// the land and what was looked for, and lets people be picked, whom the game then leads to.
//
//   auto& carta = corpo.criar<Carta>(janelas);
//   carta.procurar();                                   // the search has changed
//
// What it draws, and in which order, stands in carta_marcas.cpp.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/mapa/busca.h"
#include "cliente/jogo/mapa/terra.h"
#include "motor/palco/controles/controle.h"

class Coluna;
class Jogo;
class Janela;
class JanelasHud;
class Vista;

// Where it looks. A window that is built anew stands still; a newly opened one shows the hero.
struct VistaDaCarta {
    double zoom = 1;  // 1: the whole world
    Vec2 centro;      // in tiles
    Ref<Janela> de;   // the window in which it stood so
    struct Foco {
        Vec2 tile;
        double zoom;
    };
    std::optional<Foco> foco;  // of who opens the map next
};

class Carta : public Controle {
  public:
    explicit Carta(JanelasHud& janelas);

    void zoom(double fator, std::optional<Vec2> ponto = {});  // about a point of it, else its middle
    void em_mim();
    void procurar();
    const std::string& resumo() const { return achados_.resumo; }
    std::string onde_estou() const;  // "Baía da Rede • zoom 8,0× • arraste para mover"

    NoMapa mapa() const;
    std::optional<Vec2> heroi() const;  // in tiles
    std::string pessoa_em(Vec2 ponto) const;
    std::string escolhida() const { return escolhida_; }
    void escolher(const std::string& pessoa);

    std::optional<Ret> recorte() const override { return area(); }
    void ao_ponteiro(Evento& e) override;
    void ao_sair_ponteiro() override { apontada_.clear(); }
    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  protected:
    void ao_mudar_tamanho() override { segurar(); }

  private:
    class Marcas;
    class Foto;

    void segurar();  // inside the world
    void ao_dedo(const Evento& e);
    void coisas(bool mais);
    void cartao();
    void rastrear(const marcas::Pessoa& quem);

    // carta_marcas.cpp
    void marcar(Pintor& p) const;
    void nomes_da_terra(Pintor& p) const;
    void cidades(Pintor& p) const;
    void aguas(Pintor& p) const;
    void achados(Pintor& p) const;
    void rotas(Pintor& p) const;
    void nomes_das_rotas(Pintor& p) const;
    void pessoas(Pintor& p) const;
    void regioes_achadas(Pintor& p) const;
    bool fora(Vec2 ponto, double folga) const { return !area().crescido(folga).contem(ponto); }

    JanelasHud& janelas_;
    Jogo& jogo_;
    VistaDaCarta& vista_;
    Terra& terra_;
    const std::vector<marcas::Pessoa> gente_;
    Achados achados_;
    Visual* coisas_;
    std::map<Terra::Chave, size_t> postas_;  // so many of each block's trees and houses stand there
    Foto* foto_;
    Coluna* cartao_ = nullptr;

    std::string apontada_, escolhida_;
    std::optional<Vec2> pegou_, ultimo_;  // where it was pressed, and where the hand is now
    std::map<int, Vec2> dedos_;
};
