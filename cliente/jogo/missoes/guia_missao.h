// GuiaMissao is the way to the next deed: an arrow around the hero, a light on what he is to use, and the
// roads that lead there, for both maps. Without a quest it leads to who has one. Somebody whom the player
// has chosen on the map gets an arrow of his own.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "motor/palco/visual.h"

class Jogo;

class GuiaMissao : public Visual {
  public:
    explicit GuiaMissao(Jogo& jogo);

    struct Rota {
        Vec2 alvo;  // in tiles
        std::string nome, glifo = "!";
        std::vector<Vec2> pontos = {};
        Cor cor;
        bool pessoa = false;  // shown also while the guide is off
    };
    std::vector<Rota> rotas() const;
    // The region of the totem where the quest goes on, beyond the water or a way that is too hard; ""
    // when he can walk there. Until he has travelled, the way leads to a totem here.
    const std::string& alem_mar() const { return missao_.alem_mar; }
    const Conselheiro::Rumo& rumo() const { return rumo_; }

    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    // One of the two ways that it shows.
    struct Caminho {
        std::optional<Destino> alvo;
        std::vector<Vec2> pontos;  // in tiles, from the hero to there, along roads where they help
        std::vector<Vec2> a_pe;    // how one gets there without them, or at sea, which the metres tell
        std::string chave;         // what it was reckoned for
        std::string alem_mar;
        Vec2 de, decidiu;  // where he was when the way was reckoned, and when a totem was weighed against it
        Monotonico quando;
        void esquecer() { alvo = {}, pontos.clear(), a_pe.clear(), chave.clear(), alem_mar.clear(); }
    };
    struct Trava {
        std::string chave;
        Destino alvo;
    };

    bool desligado() const;
    void atualizar();
    void ver_pessoa();
    void ir_a(Caminho& c, const Destino& fim, const std::string& qual) const;
    static void andar(Caminho& c, std::vector<Vec2> estrada, bool mesmo);  // `mesmo`: the way that he is on
    static void navegar(Caminho& c, Vec2 de, Vec2 ate, bool mesmo);
    std::optional<Destino> manter(std::optional<Destino> alvo, const std::string& chave);
    double chegou_px() const;
    // --- setas.cpp ---
    void seta(Pintor& p, const Caminho& c, Cor cor, Cor contorno, double mais_longe) const;
    // --- brilho.cpp ---
    void iluminar(const Valor& missao, const std::optional<Destino>& alvo);
    std::vector<Visual*> o_que_usar(const Valor& missao, const std::optional<Destino>& alvo) const;
    void apagar();

    Jogo& jogo_;
    Objetivos objetivos_;
    Conselheiro conselheiro_;
    Conselheiro::Rumo rumo_;
    Caminho missao_, pessoa_;
    std::optional<Trava> trava_;
    double desde_ = 0, maos_livres_s_ = 0;  // who works or fights is to see that
    struct Aceso {
        Ref<Visual> quem;
        Material antes;
    };
    std::vector<Aceso> acesos_;
    Material contorno_{"contorno"};
};
