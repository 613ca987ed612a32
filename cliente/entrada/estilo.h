// Estilo makes the pieces of the screens before the game: painted stage, title letters, gold and blue
// buttons, rows to choose from, fields with an icon, heroes who stand and wait. Like the kit of the windows
// (kit.h), a function puts its piece into a parent and gives it back. Every button clicks when it is pressed.
//
//   auto& coluna = cartao.criar<Coluna>(10);
//   auto& email = Estilo::campo(coluna, "ic_mail.svg", false, 120, "voce@exemplo.com.br");
//   Estilo::btn_ouro(coluna, "ENTRAR", [this] { enviar(); });
//
// Screens with a fixed drawing, the stages, are laid out for one size and fitted to the window (`ajustar`).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "cliente/ui/kit.h"

class SpriteAnimado;

// A framed line to write in. With an icon it stands on the title; then secrets have an eye that shows them.
class CampoComIcone : public Painel {
  public:
    CampoComIcone(std::string_view icone, bool segredo, int maximo, std::string dica);
    Campo* edit;
    Botao* olho = nullptr;
    void certo(bool sim);  // green: what stands in it is right

  private:
    void moldar();
    bool certo_ = false;
};

class Estilo {
  public:
    // --- letters ---
    static Fonte::Ref cin(int peso = 800, int espaco = 0, bool italico = false);  // titles and buttons
    static Fonte::Ref nun(int peso = 600);                                        // all else
    static Rotulo& rot(No& em, std::string txt, double tam, Cor cor, Fonte::Ref fonte,
                       Alinhar h = Alinhar::Inicio, bool quebra = false, bool sombra = false);
    static Rotulo& rotulo_campo(No& em, std::string txt);  // over a field
    // A skill's description for a small place: whole sentences of at most `n` signs, without the marks for
    // numbers.
    static std::string limpa_desc(std::string t, size_t n = 110);

    // --- pictures ---
    static Textura tex(std::string_view nome);  // of the entry screens, or a package path "assets/…"
    static Textura icone_classe(std::string_view id);
    static std::string role_curto(std::string_view id);  // what a starting class does, or ""
    static Figura& imagem(No& em, const Textura& t, const Ret& onde, bool cobrir = false);
    // Its class at its level, waiting, the feet at a point; `k` times as large as in the game.
    static SpriteAnimado* heroi(No& em, std::string_view classe, Vec2 pes, double k, double nivel = 1);
    // A stone to stand on, where the picture has no ground: made before the heroes, for the same point and
    // `k`.
    static void pedestal(No& em, Vec2 pes, double k, double largura);

    // --- behind everything ---
    static Controle& fundo(No& em);                      // the painted stage; its veil is the second child
    static Controle& vinheta(No& em, double forca = 1);  // darker towards the corners

    // --- frames ---
    // The whole window, for panels: on a large one they are drawn larger.
    static Controle& mesa(No& em);
    static Coluna& cartao(No& em);    // a panel; gives the column inside
    static Controle& divisa(No& em);  // a brass line with a lozenge in its middle
    // Scales a drawing of its own size to an area: all of it seen, or no gap left. In a squarish window one
    // that is seen whole stands on the lower edge, where the ground of the picture is.
    static void ajustar(Controle& c, Vec2 desenho, Vec2 area, bool cobrir = false);

    // --- things to press ---
    using Acao = std::function<void()>;
    static void clicar(Botao& b, Acao ao_apertar);  // for buttons made elsewhere: the sound, then the act
    static Botao& btn_ouro(No& em, std::string txt, Acao ao_apertar, double tam = 16);
    static Botao& btn_azul(No& em, std::string txt, std::string_view icone, Acao ao_apertar);
    static Botao& btn_contorno(No& em, std::string txt, Acao ao_apertar);
    static Botao& btn_link(No& em, std::string txt, Acao ao_apertar, double tam = 13, Cor cor = kit::CIANO);
    struct Opcao {
        Textura icone = {};
        std::string nome, sub = "";
        bool ligado = false;
        Cor cor_on = kit::OURO;
        double tam_ico = 42, altura = 58;
    };
    // A row to choose from.
    static Botao& linha(No& em, const Opcao& o, Acao ao_apertar);
    // The same for a skill, with its kind and level at the right.
    static Botao& habilidade(No& em, const Opcao& o, std::string tipo, std::string nivel, Acao ao_apertar);
    // The same, upright: a picture over its name.
    static Botao& quadro(No& em, Textura icone, std::string nome, bool ligado, Acao ao_apertar);

    // --- things to write in ---
    static CampoComIcone& campo(No& em, std::string_view icone, bool segredo, int maximo,
                                std::string dica = "");

    // The way to a new character: side, class, name; the one of that number is where the player stands.
    static Controle& etapas(No& em, int ativa);
};
