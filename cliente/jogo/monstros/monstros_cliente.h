// MonstrosCliente mirrors the monsters around the hero: it draws them, moves them to where the server says
// they are, and lets them fall when he strikes. What he does to them counts here at once and is reported
// (LotesDeGolpes); the server's answers put it right.
//
//   for (const Alvo& m : std::vector(jogo.monstros->mobs)) …     // walk over a copy when you strike
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/combate/golpe.h"
#include "cliente/jogo/monstros/lotes.h"

class Jogo;

// How a monster looks.
struct LookDeMonstro {
    std::string id;  // of its figure
    Valor tint;      // a colour, or null
    double scale = 1;
};

class MonstrosCliente : public No {
  public:
    explicit MonstrosCliente(Jogo& jogo);
    ~MonstrosCliente() override;

    std::vector<Alvo> mobs;  // the dead leave it
    Alvo selecionado;
    Sinal<const Alvo&, const Valor&> matou;  // every kill that the server confirms, after its loot

    // Lowers its life and reports that. A hit is cut at what the server would accept of it now.
    void tirar_vida(const Alvo& m, double quanto);
    void matar(const Alvo& m);  // what the server knows of waits for its word
    void relatar_golpes() { lotes_.enviar_golpes(); }  // now
    // Moves it there, stops before water and tells the server. Bosses stay.
    void empurrao(const Alvo& m, Vec2 para, double ms = 300);
    // Every frame while it stands: the reports are thinned out.
    void isca(Isca tipo, Vec2 onde, Chama c = {}) { lotes_.isca(tipo, onde, c); }
    void isca_fim(Isca tipo) { lotes_.isca_fim(tipo); }

    Alvo no_ponto(Vec2 onde) const;  // the living one under that point of the world
    Alvo do_id(std::string_view sid) const;
    // One that only this client has, as bosses do.
    Alvo criar(const Valor& modelo, Vec2 onde, bool elite = false, std::string_view visual = {},
               std::string_view regiao = {});
    // Gives it the id by which others ask for it; `srv` goes back with each hit.
    void conhecer(const Alvo& m, std::string sid, Valor srv = {});
    void remover(const Alvo& m, double espera_s = 0);
    void limpar_mapa();  // all of them; the server sends those of this map anew
    // As its record says, or else by name, level and land.
    static LookDeMonstro desenho(const Valor& modelo, std::string_view regiao);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Espelho;
    static Espelho& de(const Alvo& m);

    void ver(const Valor& m);
    void novo(const Valor& n);
    void mudou(const Alvo& m, const Valor& l);
    void vida_real(const Valor& m);
    void recusa(const Valor& m);
    void mortes(const Valor& m);
    void ataque(const Valor& m);
    void golpe_isca(const Valor& m);

    void cair(const Alvo& m);                     // its picture
    void morrer(const Alvo& m, bool pelo_heroi);  // for good
    void levantar(const Alvo& m);
    void mover(const Alvo& m, double dt);
    void mostrar(const Alvo& m, bool perto);
    void pedir_tudo();

    Jogo& jogo_;
    LotesDeGolpes lotes_;
    std::map<std::string, Alvo, std::less<>> por_id_;
    double pedido_em_ = 0;
};
