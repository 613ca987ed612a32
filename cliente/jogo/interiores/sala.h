// Sala is a room behind a door: its walls, its things and the people in it, with coordinates of its own. It
// is built, once, when it enters the game; the open world is switched off meanwhile, so that points of the
// room are those of the camera.
//
//   auto& sala = jogo.criar<Sala>(*jogo.mundo, "casa_zavivu", dic({{"npc", quem}, {"via", de_onde}}));
//   jogo.jogador->mudar_de_pai(*sala.pecas), jogo.jogador->posicao = sala.entrada;
//
// The table `interiors` says what stands where, the administrators' changes to it (`map_edits`) lie over
// that. Every thing has its place by its foot, the middle of its lower edge; an unknown room is a
// fisherman's.
#pragma once

#include <string>
#include <vector>

#include "cliente/mundo/clima.h"
#include "motor/palco/corpo.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Camera;
class Mundo;

class Sala : public Visual {
  public:
    Sala(Mundo& mundo, std::string_view chave, Valor predio);

    std::string chave;
    Valor def;
    Vec2 tamanho, entrada;                      // where who comes in stands
    Visual *pecas = nullptr, *nomes = nullptr;  // things and figures, and what is written above them
    Clima::Luzes luzes;                         // fires and candles

    // What can be done in it: "npc", "cama", "bau", "escada", "saida", else a workshop.
    struct Interativo {
        std::string papel;
        Vec2 onde;
        Valor npc = {}, elo = {};  // whom one talks to; where a stair leads {to, at, label}
        std::string bau = {}, rotulo = {};
        double alto = 24;  // so far above it one sees what it is
    };
    std::vector<Interativo> interativos;

    bool eh_cela() const;
    bool na_saida(Vec2 pe) const;
    Vec2 confinar(Vec2 pe) const;
    void enquadrar(Camera& camera, double pe = 0) const;  // above so many pixels of the screen

    // `base` with the administrators' changes, one after the other. It stays as it is.
    static Valor aplicar_edicoes(const Valor& base, const Valor& edicoes);

    void ao_entrar() override;

  private:
    static constexpr int CHAO = -100, AZULEJOS = -90, DEITADO = -50, POR_CIMA = 99, ESCRITO = 100;

    void montar_mapa();
    void montar_movel(const Valor& sp);
    void sombrear(std::string_view movel, Vec2 pe);
    void montar_pessoa(const Valor& sp);
    void montar_figura(const Valor& sp);
    void montar_de_azulejos();  // azulejos.cpp, like the next
    void pisos();
    void por_dono(Vec2 pe, const Valor& lugar);
    void saidas();

    void por_imagem(const Textura& t, Vec2 canto, int ordem, double escala = 1);
    Visual& por(std::unique_ptr<Visual> coisa, Vec2 pe, double linha, const Valor& quem);
    double linha_de(const Valor& sp, Vec2 medida) const;
    std::unique_ptr<Visual> movel(std::string_view id, double escala) const;
    Visual* ator(const Valor& sp, std::string_view cid);
    void pe_de_pessoa(Vec2 pe);
    void parede(const Ret& r) { paredes_.push_back(r); }
    bool tem_pe(Vec2 pe, double meia) const;
    void escrever(std::string texto, Vec2 baixo);
    void marca(std::string_view tipo, Vec2 onde);
    Mundo& mundo_;
    Valor predio_;
    std::vector<Ret> paredes_;
    bool npc_posto_ = false;
};
