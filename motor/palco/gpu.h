// What lies between the painter and the GPU. Only the stage's own sources include this.
//
// A LoteDaGpu is a list of triangles in pixels of the target with the few changes of state between them. Pictures
// lie together on the layers of one large texture, the atlas; shapes need no texture at all. So everything
// that shares a material goes out in one call, whatever is mixed.
#pragma once

#include <epoxy/gl.h>

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "motor/palco/geometria.h"
#include "motor/palco/material.h"
#include "motor/palco/textura.h"

struct Vertice {
    float x, y, u, v;
    uint16_t cor[4];  // 0 to 8
    uint8_t camada;   // of the texture
    uint8_t modo;     // Modo, and LUZ
    uint8_t sobra[2];
};
static_assert(sizeof(Vertice) == 28);

enum Modo : uint8_t {
    LISO = 0,    // plain colour
    NITIDO = 1,  // a picture with sharp pixels
    SUAVE = 2,
    GRAO = 3,  // sharp pixels that are all equally large, at any scale: their edges are blended
    LUZ = 4    // added to one of them: shines
};

struct Malha;
struct Programa;

Textura textura_da_vaga(std::shared_ptr<const Vaga> vaga, Vec2 tamanho);

struct Comando {
    uint32_t indice = 0, quantos = 0;  // in the LoteDaGpu's indices
    std::shared_ptr<Pagina> pagina;
    Material material;
    // Only for materials that ask where they are: the picture's place on its page and the way back from
    // pixels of the target to the Visual's own space.
    Ret regiao;
    Transforma para_local, para_mundo;
    // Instead of indices, a drawing that lies on the GPU; `t` leads from its space to the target's pixels.
    const Malha* malha = nullptr;
    Transforma t;
    Cor tinta;
    Ret recorte;
};

struct LoteDaGpu {
    std::vector<Vertice> vertices;
    std::vector<uint32_t> indices;
    std::vector<Comando> comandos;

    void limpar() { vertices.clear(), indices.clear(), comandos.clear(); }
    // The command that takes the next triangles.
    Comando& abrir(const std::shared_ptr<Pagina>& pagina, const Material& material);
};

// What lies on the GPU. When its window has closed, its numbers belong to things of the next one.
struct NaGpu {
    bool da_janela() const;  // of the one that is open

  private:
    static int vez();
    int vez_ = vez();
};

struct Pagina : NaGpu {
    GLuint textura = 0;
    int largura = 0, altura = 0, camadas = 1;
    bool atlas = false;
    ~Pagina();
};

struct Vaga {
    std::shared_ptr<Pagina> pagina;
    int x = 0, y = 0, w = 0, h = 0, camada = 0;
    Feitio feitio = Feitio::Comum;
    ~Vaga();
};

struct Malha : NaGpu {
    GLuint vao = 0, vertices = 0;
    uint32_t quadros = 0;  // rectangles: four points each
    std::shared_ptr<Pagina> pagina;
    Material material;
    Ret limites;

    Malha() = default;
    Malha(const Malha&) = delete;
    ~Malha();
    // Four points for each rectangle, in the space in which it will be drawn.
    void encher(const std::vector<Vertice>& pontos);
};

// Where a frame goes: the window, or a texture.
struct AlvoDaGpu : NaGpu {
    GLuint quadro = 0;  // framebuffer
    int largura = 0, altura = 0;
    std::shared_ptr<Pagina> pagina;  // null for the window
    ~AlvoDaGpu();
};

class Gpu {
  public:
    explicit Gpu(bool es);
    ~Gpu();
    static Gpu* atual();  // null without a window

    // Places a picture and uploads it. Never null.
    static std::shared_ptr<const Vaga> guardar(const Imagem& imagem, Feitio feitio);
    void enviar(const Vaga& vaga, const Imagem& imagem);
    // A picture that lies in the atlas, once more on a page of its own; others stay as they are.
    static Textura com_pagina_propria(const Textura& t);
    static Textura do_alvo(const AlvoDaGpu& alvo);
    void devolver(const Vaga& vaga);

    // Loaded pictures by path; they go with the window.
    static std::map<std::string, Textura, std::less<>>& texturas_do_pacote();
    std::shared_ptr<void> letras;  // what the text engine has drawn; goes with the window

    std::shared_ptr<AlvoDaGpu> novo_alvo(int largura, int altura);
    void desenhar(LoteDaGpu& lote, const AlvoDaGpu& alvo, std::optional<Cor> fundo);
    Imagem ler(const AlvoDaGpu& alvo);

    const Programa* programa(std::string_view nome);  // null when it does not compile
    int chamadas = 0;

  private:
    struct Prateleira {
        int y, altura, x = 0;
        std::vector<std::pair<int, int>> livres;  // x and width
    };
    struct Andar {  // one layer of the atlas
        std::vector<Prateleira> prateleiras;
        int altura = 0;
        int ocupadas = 0;
    };
    bool achar_lugar(Vaga& vaga);
    void crescer_atlas();
    std::unique_ptr<Programa> compilar(const std::string& nome, const std::string& fonte);
    void aplicar(const Comando& c, const Programa& p);
    void copiar_tela(const AlvoDaGpu& alvo);

    bool es_;
    int maximo_ = 2048;
    std::shared_ptr<Pagina> atlas_;
    std::vector<Andar> andares_;
    std::map<std::string, std::unique_ptr<Programa>, std::less<>> programas_;
    GLuint vao_ = 0, vertices_ = 0, indices_ = 0, quadros_ = 0;
    std::map<std::string, Textura, std::less<>> texturas_;
    std::shared_ptr<Pagina> tela_;  // what was drawn so far, for materials that look at it
    friend struct Malha;
};

struct Programa {
    GLuint id = 0;
    GLint mundo_eixos = -1, mundo_origem = -1;
    GLint tela = -1, eixos = -1, origem = -1, tinta = -1, regiao = -1, local_eixos = -1, local_origem = -1,
          tempo = -1;
    bool usa_tela = false;  // it looks at what was drawn so far
    struct Parametro {
        GLint lugar;
        GLenum tipo;
        int quantos;
        int unidade;  // for textures
    };
    std::map<std::string, Parametro, std::less<>> parametros;
    ~Programa();
};
