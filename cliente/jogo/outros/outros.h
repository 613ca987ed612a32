// Outros is everybody else: the other players around, as the server shows them. It draws them with name,
// guild, title, life and what they say, and tells the server where this player is and how he looks.
//
//   if (jogo.outros->inimigo(jogo.outros->jogadores["p17"])) …
//   if (Ator* a = jogo.outros->ator("p17")) efeito_em(a->posicao);
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogador/colisao.h"
#include "motor/palco/no.h"

class Ator;
class Balao;
class Jogo;

// Rastro smooths the way of somebody whose place is told ten times a second. His game and the server count
// those tenths each by itself, so that some places come twice and others never: he is shown on the line that
// lies best between the last ones, and a little beyond.
class Rastro {
  public:
    void receber(Vec2 onde, std::string_view rumo, Monotonico quando);  // `rumo` is "" while he stands
    Vec2 em(Monotonico quando) const;

  private:
    struct Ponto {
        Vec2 onde;
        Monotonico quando;
    };
    Vec2 na_linha(Monotonico quando) const;
    void alinhar();

    std::deque<Ponto> pontos_;
    std::string rumo_;
    Vec2 meio_, por_ms_;  // the line: its middle, and how fast he goes along it
    double meio_ms_ = 0;  // after the first point
};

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
    Monotonico sumido_ate;          // its ship went down: nothing is seen of him until he is ashore
    Rastro rastro;
};

class Outros : public No {
  public:
    explicit Outros(Jogo& jogo);
    ~Outros() override;

    std::map<std::string, Outro, std::less<>> jogadores;  // by "p" and the character's number
    std::string minha_faccao;
    std::string mapa_atual = "mundo";  // "int:…" in a building, "masm:…" in a dungeon

    // The drawn figure; null while that player has none.
    Ator* ator(std::string_view jid) const;
    std::optional<Vec2> onde(std::string_view jid) const;  // his feet, as they are seen now
    // Who stands nearest to that point, of those that serve; "" when nobody does.
    std::string mais_perto(Vec2 de, double px, const std::function<bool(const Outro&)>& serve) const;
    bool inimigo(const Outro& o) const;  // of the other side, in a war
    void naufragou(std::string_view jid);
    std::string skin_de(const Outro& o) const;
    // Room that the others take, for the hero's steps.
    std::vector<Circulo> circulos() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Desenho;
    // What the server was told last of this player.
    struct Relato {
        int64_t x = 0, y = 0;
        std::string dir, anim, mapa;
        Valor barco, veic;
        bool operator==(const Relato&) const = default;
    };
    struct Aparencia {
        std::string skin, titulo;
        double nivel = 0;
        bool operator==(const Aparencia&) const = default;
    };

    void receber(const std::string& tipo, const Valor& d);
    void ver(const Valor& entrada);
    void falar(const Valor& d);
    void enviar();
    void desenhar(const std::string& jid, Outro& o, double dt);
    double navegar(Desenho& d, const Outro& o, double px_por_s);
    void pescar(Desenho& d, const Outro& o, bool aparece);
    void escrever_nomes(Desenho& d, const Outro& o) const;

    Jogo& jogo_;
    std::map<std::string, std::unique_ptr<Desenho>, std::less<>> desenhos_;
    Ref<Balao> meu_balao_;
    Relato relato_;
    Aparencia aparencia_;
    std::optional<Monotonico> relatado_;
};
