// Ator is the drawn body of everything that lives: the hero, other players, people, monsters, pets, carts.
// Its point stands between its feet.
//
//   auto& guarda = mundo.objetos->criar<Ator>("NPC_GUARDA_v01");
//   guarda.posicao = {640, 320};
//   guarda.virar(dx, dy);
//   guarda.tocar("walk");               // what a figure cannot do it replaces: run by walk, all else by idle
//
// The table `characters` says how its sheet is cut. Figures of one kind share their pictures.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "motor/palco/sprite.h"

class Ator : public Visual {
  public:
    explicit Ator(std::string_view cid = {}, double escala = 2);

    const std::string& cid() const { return cid_; }
    const Valor& c() const { return c_; }  // its entry in `characters`
    SpriteAnimado* sprite() const { return sprite_; }
    double altura() const { return altura_; }          // from its feet to the top of its head
    double altura_do_quadro() const;                   // with the air above it
    const std::string& anim() const { return anim_; }  // "walk:down"
    bool tocando(std::string_view nome) const;         // plays that, whatever its direction

    std::string dir;     // "down", "left", "right", "up"; on sheets of eight directions "S", "SE", "L" …
    double vel_atq = 0;  // how fast its next attack goes, when above 1
    // How fast it goes over the ground: its step keeps pace.
    void andar_a(double px_por_s);

    void montar(std::string_view cid, double escala = 2);
    void tocar(std::string_view nome, bool forcar = false);
    void virar(double dx, double dy);

    static const Textura& textura(std::string_view caminho) { return ::textura(caminho); }
    static Valor dados_de(std::string_view id);  // null when there is no such figure
    static bool existe(std::string_view id) { return !dados_de(id).nulo(); }
    static std::shared_ptr<const Quadros> frames_de(std::string_view id);
    static const char* dir8(std::string_view d);  // "left" → "O"
    // What a character of that record looks like: its skin, its class, its specialization.
    static std::string heroi_de(const Valor& ch);

  private:
    void deitar_sombra();

    std::string cid_, anim_;
    std::string pedida_, dir_pedida_;  // what was asked for last: most frames ask for the same
    Valor c_;
    SpriteAnimado* sprite_ = nullptr;
    Sprite* sombra_ = nullptr;
    double altura_ = 0;
};
