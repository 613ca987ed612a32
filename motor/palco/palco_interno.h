// What the stage keeps from one frame to the next. Only the stage's own sources include this.
#pragma once

#include <SDL.h>

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "motor/palco/gpu.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"
#include "motor/palco/vista.h"

// The standard layout's buttons, as `Palco::Pad` numbers them. The two triggers are axes: no button stands
// for them.
inline constexpr std::array BOTOES_DO_PAD{SDL_CONTROLLER_BUTTON_A,
                                          SDL_CONTROLLER_BUTTON_B,
                                          SDL_CONTROLLER_BUTTON_X,
                                          SDL_CONTROLLER_BUTTON_Y,
                                          SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
                                          SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
                                          SDL_CONTROLLER_BUTTON_INVALID,
                                          SDL_CONTROLLER_BUTTON_INVALID,
                                          SDL_CONTROLLER_BUTTON_BACK,
                                          SDL_CONTROLLER_BUTTON_START,
                                          SDL_CONTROLLER_BUTTON_LEFTSTICK,
                                          SDL_CONTROLLER_BUTTON_RIGHTSTICK,
                                          SDL_CONTROLLER_BUTTON_DPAD_UP,
                                          SDL_CONTROLLER_BUTTON_DPAD_DOWN,
                                          SDL_CONTROLLER_BUTTON_DPAD_LEFT,
                                          SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
                                          SDL_CONTROLLER_BUTTON_GUIDE};

struct Palco::Janela {
    SDL_Window* janela = nullptr;
    SDL_GLContext contexto = nullptr;
    std::unique_ptr<Gpu> gpu;
    AlvoDaGpu tela;
    std::map<SDL_FingerID, int> dedos;
    std::map<int, SDL_GameController*> controles;
    std::map<Seta, SDL_Cursor*> setas;
    Seta seta = Seta::Comum;
    bool iniciou_sdl = false;
    uint16_t modificadores = 0;  // Shift and the like, at the last key

    ~Janela();
    double pixels_por_ponto_da_janela() const;
    // What the system reports, in the game's words; nothing where the game has none for it. `k`: interface
    // points in one of the window's, `tela`: its size in them.
    std::optional<Evento> traduzir(const SDL_Event& s, double k, Vec2 tela);
    std::optional<Evento> do_dedo(const SDL_TouchFingerEvent& s, Vec2 tela);
    std::optional<Evento> do_pad_ligado(const SDL_ControllerDeviceEvent& s);
};

struct Palco::Listas {
    // Who wants frames and events, in tree order.
    std::vector<No*> quadro, cru, evento;
    bool velhas = true;

    // What is seen, in the space of its layer, in drawing order.
    struct Item {
        Visual* visual;
        Transforma t;
        Cor tinta;
        Ret recorte;
        int camada, ordem;
        std::optional<Vec2> firme;  // the point that lies on a whole pixel, when there is one
    };
    std::vector<Item> itens;
    // The part of the world that somebody looks at. Of very many things side by side, those beyond it are not
    // even sorted.
    Ret mundo_visto{-1e9, -1e9, 2e9, 2e9};
    std::vector<std::pair<uint64_t, uint32_t>> ordem;  // place, number of the item
    bool itens_velhos = true;

    std::vector<std::vector<No*>*> percorrendo;  // lists that are being gone through just now
    std::map<int, Ref<Visual>> dedos;            // what each finger holds
    std::map<int, Vec2> toques;                  // where each finger lies
    std::map<int, Vec2> ao_lado;                 // how far each missed the button that it meant
    std::vector<Ref<Vista>> vistas;
    std::vector<Evento> enviados;
    std::array<bool, 256> teclas{};
    std::array<bool, 4> botoes{};
    LoteDaGpu lote;

    void juntar(No& no);
    void colher(No& no, const Item& pai);
    void colher_filhos(No& no, const Item& pai, bool atras);
    void colher_ordenados(Visual& v, const Item& aqui);
    void montar(No& raiz);
};

struct Visual::Guardado {
    LoteDaGpu lote;
    double px = 0;
    bool velho = true;
};

struct Vista::Papel {
    std::shared_ptr<AlvoDaGpu> alvo;
};
