// Palco is the window with everything in it: the tree of nodes, the world seen through a camera, the screens
// laid over it, the player's keys, mouse, fingers and gamepads.
//
//   Palco janela({.titulo = "Orvanth"});
//   janela.raiz().criar<Principal>(argumentos);
//   while (janela.quadro()) {}
//
// Anywhere else: `palco().tamanho()`, `palco().tecla(Tecla::Shift)`.
//
// A frame: events → timers and tasks → `ao_quadro` of every node → freed nodes go → `antes_de_desenhar`
// (controls lay themselves out) → drawing. World, layer 0, is drawn through the current Camera (vista.h);
// layers below 0 lie behind it, layers above 0 over it. Their unit is the interface point: `escala` screen
// pixels each, whatever the zoom of the world.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "motor/arquivos/imagem.h"
#include "motor/palco/evento.h"
#include "motor/palco/visual.h"

class Camera;

struct SemJanela : std::runtime_error {
    using std::runtime_error::runtime_error;
    bool ha_tela = false;  // there is a screen, but nothing that could draw on it
};

class Palco {
  public:
    struct Opcoes {
        std::string titulo = "";
        int largura = 1280, altura = 720;  // points; on a phone the whole screen
        bool janela = true;                // false: no window and no GPU, for tests of logic
        bool sincronizar = true;           // wait for the screen between frames
    };
    // Throws SemJanela where there can be no window.
    explicit Palco(const Opcoes& opcoes);
    ~Palco();
    Palco(const Palco&) = delete;

    No& raiz() { return *raiz_; }

    // One frame. False once the player has closed the window or `fechar` was called. A test says how many
    // seconds the frame lasts.
    bool quadro(std::optional<double> segundos = {});
    void fechar(int codigo = 0) { fechando_ = true, codigo_ = codigo; }
    bool aberto() const { return !fechando_; }
    int codigo() const { return codigo_; }  // with which the program ends
    // Frames a second at most; 0 for as many as the screen shows.
    void limitar_quadros(int por_segundo) { limite_ = por_segundo; }
    int quadros_por_segundo() const { return fps_; }

    // --- size ---

    Vec2 tamanho() const;  // of the window in interface points
    Vec2 pixels() const { return pixels_; }
    // Screen pixels per interface point.
    double escala() const { return escala_; }
    void por_escala(double escala);
    double densidade_do_sistema() const;  // what the system says about this screen: 1, 2 …; at least 1
    double pontos_por_polegada() const;
    void por_tamanho(int largura, int altura);
    Sinal<> redimensionou;  // window or scale

    // --- the world ---

    Camera* camera() const { return camera_.get(); }
    // Between the world and the points of the layers over it.
    Vec2 para_tela(Vec2 mundo) const;
    Vec2 para_mundo(Vec2 tela) const;
    Transforma mundo_na_tela() const;

    // --- input ---

    bool tecla(Tecla t) const;  // held now
    bool shift() const { return tecla(Tecla::ShiftEsq) || tecla(Tecla::ShiftDir); }
    bool botao(Mouse b = Mouse::Esquerdo) const;
    Vec2 ponteiro() const { return ponteiro_; }  // in interface points
    // Puts an event in, as if the player had made it.
    void enviar(Evento e);
    bool toque_vira_mouse = true;  // the first finger also arrives as mouse

    // The thing that gets keys and text; null for none.
    void focar(Visual* quem);
    Visual* foco() const { return foco_.get(); }
    // What the pointer would touch there, and what holds it since the last press.
    Visual* sob(Vec2 ponto) const;
    Visual* segurando() const { return seguro_.get(); }
    // What the mouse lies on.
    Visual* apontado() const { return sob_.get(); }
    // Everything that is seen now and where it lies on the screen, from the front to the back.
    struct Visto {
        Visual* visual;
        Ret onde;
    };
    std::vector<Visto> vistos() const;
    // Takes the pointer away from what holds it: no click comes of this press.
    void soltar_ponteiro();

    struct Pad {
        int numero;
        std::string nome;
        bool botoes[17];  // standard layout: A B X Y LB RB LT RT select start L3 R3 ↑ ↓ ← → home
        double eixos[4];  // left x, y, right x, y
    };
    const std::vector<Pad>& pads() const { return pads_; }

    enum class Seta : uint8_t { Comum, Mao, Texto, Mover, Proibido, Cruz, Horizontal, Vertical, Nenhuma };
    void por_seta(Seta seta);  // the pointer's shape
    std::string area_de_transferencia() const;
    void copiar(const std::string& texto);
    void abrir_pagina(const std::string& endereco);  // in the system's browser
    // A box of the system's own, for what has to be said before there is a window. Waits until it is closed.
    static void avisar(const std::string& titulo, const std::string& texto);
    // Typed text arrives while this is on; on a phone it shows the keyboard.
    void teclado_de_texto(bool ligado, Ret perto = {});

    // --- hooks ---

    Sinal<No*> entrou;  // every node that gets a place in the tree
    Sinal<> antes_de_desenhar;

    // --- pictures ---

    Cor fundo = PRETO;
    // Nobody looks: frames are laid out, but not painted. So it is while the window is minimised.
    bool as_cegas = false;
    // What the window shows now, in its pixels.
    Imagem foto();
    // The clock of materials and animations, in seconds.
    double tempo() const { return tempo_; }

    struct Contas {
        int chamadas = 0;        // draw calls of the last frame
        int visuais = 0;         // Visuals drawn
        double trabalho_ms = 0;  // the program's own work for it, without waiting for GPU or screen
    };
    const Contas& contas() const { return contas_; }

  private:
    friend class No;
    friend class Visual;
    friend class Camera;
    friend class Vista;
    struct Janela;
    struct Listas;

    void abrir_janela(const Opcoes& o);
    bool escondida() const;
    void medir_janela();
    void ler_entrada();
    void ler_pads();
    std::optional<Evento> pinca_de(const Evento& e);
    void despachar(Evento& e);
    void ao_ponteiro(Evento& e);
    void percorrer(std::vector<No*> Listas::*qual, bool do_fim, const std::function<bool(No&)>& f);
    void atualizar(double dt);
    void desenhar(int64_t comeco);
    void pintar(const Transforma& mundo, Vec2 alvo, bool so_mundo);
    Transforma mundo_em_pixels() const;
    void contar_quadros(int64_t agora);
    void esperar_a_vez(int64_t comeco);
    void mexeram_na_arvore();
    void esquecer(No& no);

    std::unique_ptr<Janela> janela_;
    std::unique_ptr<Listas> listas_;
    std::unique_ptr<No> raiz_;
    Ref<Camera> camera_;
    Ref<Visual> foco_, seguro_, sob_;
    std::vector<Pad> pads_;
    Vec2 pixels_, ponteiro_;
    double escala_ = 1, tempo_ = 0;
    int64_t ultimo_us_ = 0, contando_desde_ = 0;
    int limite_ = 0, fps_ = 0, contados_ = 0, codigo_ = 0;
    std::string copiado_;
    bool fechando_ = false;
    Contas contas_;
};

// The stage of this thread: the newest one made.
Palco& palco();
bool ha_palco();
