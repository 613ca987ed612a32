// Outros is everybody else: the other players around, as the server shows them. It draws them with name,
// guild, title, life and what they say, and tells the server where this player is and how he looks.
//
//   if (jogo.outros->inimigo(jogo.outros->jogadores["p17"])) …
//   if (Ator* a = jogo.outros->ator("p17")) efeito_em(a->posicao);
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogador/colisao.h"
#include "motor/palco/no.h"

class Ator;
class Balao;
class Jogo;

// What the server has told of another player.
struct Outro {
    Valor ficha = dic();  // id, nome, classe, nivel, skin, guilda, gn, gc, titulo, faccao, cor, t3, aura

    bool visto = false;  // it has a place; without one it is not drawn
    Vec2 pos;            // the body's centre
    std::string dir = "down", anim = "idle";
    double vida = 100, mana = 100;  // percent
    Valor barco;                    // its ship {t, d, s}, or null
    std::string bordo;              // aboard that player's ship
    std::string veic;               // its cart or mount
    std::string carona;             // in that player's cart
};

class Outros : public No {
  public:
    explicit Outros(Jogo& jogo);
    ~Outros() override;

    std::map<std::string, Outro, std::less<>> jogadores;  // by "p" and the character's number
    std::string minha_faccao;
    std::string mapa_atual = "mundo";  // "int:…" in a building, "masm:…" in a dungeon

    // The drawn figure; null while that player cannot be seen.
    Ator* ator(std::string_view jid) const;
    bool inimigo(const Outro& o) const;  // of the other side, in a war
    std::string skin_de(const Outro& o) const;
    // Room that the others take, for the hero's steps.
    std::vector<Circulo> circulos() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Desenho;
    void receber(const std::string& tipo, const Valor& d);
    void ver(const Valor& entrada);
    void falar(const Valor& d);
    void enviar();
    void desenhar_outro(const std::string& jid, const Outro& o, double dt);

    Jogo& jogo_;
    std::map<std::string, std::unique_ptr<Desenho>, std::less<>> desenhos_;
};
