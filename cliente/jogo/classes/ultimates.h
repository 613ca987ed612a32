// UltimatesCliente is the third class's great moment: the hero stands and charges, the world grows dark, and
// then it happens. Each ultimate is a function of its own, for attack (ultimates/ataque.cpp) or defence
// (ultimates/defesa.cpp); the table `classes` says whose it is and how strong.
//
// What protects him for a while is one number each, and the next ultimate overwrites it.
#pragma once

#include "cliente/jogo/classes/aura.h"
#include "cliente/jogo/classes/kit.h"
#include "comum/medidas.h"

class UltimatesCliente : public Kit {
  public:
    explicit UltimatesCliente(Jogo& jogo);

    void usar();                 // the one in his slot
    bool carregando() const { return carregando_; }
    double maior_golpe() const;  // that the server believes of the last one
    bool imune() const { return imune_ate_ > JS::agora(); }
    // One of its pictures, as the table `ultFx` tells it: `qual` by its name there. For those who watch, too.
    static Visual* parte(Jogo& jogo, std::string_view qual, Vec2 onde, OpcoesDeFx o = {});

    double reduzir(double dano, const Ferida& f) override;
    void antes_de_morrer() override;
    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    // What it was aimed at: a monster, wherever that goes, or a place.
    struct Ponto {
        Vec2 onde;
        Alvo m{};
        Vec2 ja() const { return m ? m->pos : onde; }
    };
    struct Roteiro {
        std::string_view fx;
        Tarefa<void> (UltimatesCliente::*solta)(Uso, Ponto);
        void (UltimatesCliente::*carrega)(const Uso&, const Ponto&, double ms) = nullptr;
    };
    static const Roteiro ROTEIROS[];
    static constexpr double FOLGA = 1.2;  // a selected monster may stand that much farther than it reaches

    bool livre() const;  // to begin one
    Tarefa<void> lancar(Valor sk, Ponto a);
    Tarefa<void> conjura(std::string parte, double ms);
    void soltar(const Uso& u, const Ponto& a);
    Tarefa<void> nos_jogadores(Uso u, Ponto a);
    Ponto mirar(const Valor& sk) const;
    void escurecer(double ms);
    void piscar(Cor cor) const;

    // --- words of the scripts ---
    double raw(const Uso& u, double fator = 1) const;
    double bater(const Uso& u, const Alvo& m, double fator = 1, Cor cor = "#ffd24a");
    std::vector<Alvo> em_volta(Vec2 onde, double px) const;  // the ground is seen at a slant
    static double raio(const Uso& u) { return u["areaRadiusTiles"] * METRO; }
    double lado() const { return jogo.jogador->facing == "left" ? -1 : 1; }
    Visual* parte(std::string_view qual, Vec2 onde, OpcoesDeFx o = {}) const {
        return parte(jogo, qual, onde, std::move(o));
    }
    // Drops a picture from there onto the place, faster and faster.
    void cair(std::string_view qual, Vec2 de, Vec2 para, double ms, OpcoesDeFx o = {}) const;
    void marca(std::string_view nome, double ms);
    void clarao(Cor cor = "#fff3d0") const;
    void provocar(Vec2 onde, double px, double ms);
    Tarefa<void> curas(double parte, double primeira_ms, double cada_ms);
    void limpar(std::initializer_list<std::string_view> efeitos);

    // --- attack ---
    void meteoro_carga(const Uso& u, const Ponto& a, double ms);
    Tarefa<void> meteoro(Uso u, Ponto a);
    void abismo_carga(const Uso& u, const Ponto& a, double ms);
    Tarefa<void> almas(double ms);
    Tarefa<void> juizo_abismo(Uso u, Ponto a);
    Tarefa<void> martelo(Uso u, Ponto a);
    Tarefa<void> cataclismo(Uso u, Ponto a);
    Tarefa<void> execucao(Uso u, Ponto a);
    Tarefa<void> mordida_hidra(Uso u, Ponto a);
    Tarefa<void> estouro(Uso u, Ponto a);
    Tarefa<void> barragem(Uso u, Ponto a);
    Tarefa<void> virote(Uso u, Vec2 onde);
    Tarefa<void> elixir(Uso u, Ponto a);
    Tarefa<void> ira_gaia(Uso u, Ponto a);
    // --- defence ---
    Tarefa<void> refugio(Uso u, Ponto a);
    Tarefa<void> pacto_imortal(Uso u, Ponto a);
    Tarefa<void> bastiao(Uso u, Ponto a);
    Tarefa<void> furia_imortal(Uso u, Ponto a);
    Tarefa<void> veu(Uso u, Ponto a);
    Tarefa<void> troca_pele(Uso u, Ponto a);
    Tarefa<void> totem(Uso u, Ponto a);
    Tarefa<void> fortim(Uso u, Ponto a);
    Tarefa<void> panaceia(Uso u, Ponto a);
    Tarefa<void> arvore_vida(Uso u, Ponto a);

    bool carregando_ = false;
    std::vector<std::pair<double, double>> janelas_;  // until when, how much
    double imune_ate_ = 0, nao_morre_ate_ = 0, reducao_ = 0, reducao_ate_ = 0;
    std::string imune_texto_ = "Imune!", salva_;  // what holds him alive
    struct Zona {
        Vec2 onde;
        double ate = 0, reducao = 0, raio = 0;
        bool cobre(Vec2 p) const { return ate > JS::agora() && p.distancia(onde) <= raio; }
    };
    Zona totem_, fortim_;
    Aura aura_;
};
