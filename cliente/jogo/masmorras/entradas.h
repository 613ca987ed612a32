// Entradas is the doors of dungeons in the open world: those that take turns and stand elsewhere each time,
// extra ones that an administrator has opened, and one that only this hero sees, for a quest. Each player's
// game finds their places by itself (RegrasMasmorras::porta).
//
//   if (const auto p = entradas.perto()) entrar(p->id, p->extra);
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;
class Mapa;

class Entradas : public No {
  public:
    explicit Entradas(Jogo& jogo);
    ~Entradas() override;

    struct Qual {
        std::string id;     // the dungeon
        int64_t extra = 0;  // the number of an extra door
        bool missao = false;
        RegrasMasmorras::Porta onde;
    };
    std::optional<Qual> perto() const;
    std::optional<Qual> ate(std::string_view chefe) const;  // the open door that leads to that boss
    std::vector<MarcaDeMapa> marcas() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Desenho;
    struct Porta : Qual {
        std::shared_ptr<Desenho> desenho;
    };
    struct DaVez {
        int64_t ciclo = 0;
        std::optional<Porta> porta;  // nothing: it found no place
    };
    struct Extra {
        int64_t uid = 0;
        std::string id;
        int tx = 0, ty = 0;
        bool mar = false, nova = false;
        double ate = 0;
        int falhou = 0;
        std::optional<Porta> porta = {};
    };

    Porta abrir(Qual qual, const std::string& nivel = {}) const;
    bool alcanca(const Porta& p) const;
    // These look for places; false: the map there is still being read.
    bool rever(const std::string& id);
    bool da_missao();
    bool por_extra(int64_t uid);
    bool lido(int tx, int ty, int em_volta = 0);

    void comecar_volta();
    void contar();
    void ouvir(const Valor& lista, const Valor& novos);
    void acabar_extras();
    void anunciar(const Porta& p) const;
    void anunciar_varias(const std::vector<std::string>& ids) const;  // of these dungeons

    Jogo& jogo_;
    std::map<std::string, DaVez> da_vez_;
    std::vector<Extra> extras_;
    std::optional<Porta> minha_;

    // All of them are looked at in turn, one a frame. Their places may lie anywhere in the world: that part of
    // the map is read aside, and forgotten afterwards.
    std::deque<std::function<bool()>> por_ver_;
    std::unique_ptr<Mapa> mapa_;
    double espera_ = 0;
    bool primeira_ = true;  // what is open when he comes is not announced
    std::vector<std::string> abriram_, sumiram_, mudaram_;
};
