// Mob is a monster as this client sees it. The server owns it; what the hero does to it counts here at once
// and is reported.
//
//   if (const Alvo alvo = jogo.monstros->selecionado) bater(u, alvo);     // false once it is dead or gone
//   m->lembrar<Sentenca>().mult = 2;                                      // what one module keeps about it
#pragma once

#include <any>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "cliente/atores/ator.h"
#include "comum/regras/monstros/estados.h"
#include "motor/palco/no.h"

struct Mob {
    std::string sid;  // the server's id; bosses and their helpers have one too
    Valor t;          // its template: name, level, def, mdef, atq, passive …
    Valor srv;    // what goes back with a hit: {sv: 1}, {ch: boss}; null for one that only this client has
    Ref<Ator> a;  // its figure
    Vec2 pos, alvo_pos;
    double hp = 0, max_hp = 0;
    double bw = 14, bh = 10;
    bool elite = false, boss = false, grande = false;
    char st = 'i';  // on the server: i idle, c chasing, a attacking, r returning, f fleeing, x dead
    Estados estados;

    std::string regiao;
    double hp_srv = 0;         // its life as the server told it last
    double ferido_em = 0;      // when the hero hurt it last
    double empurrado_ate = 0;  // pushed: it does not follow the server meanwhile

    bool dead = false, removido = false;
    double aguardando_morte = 0;  // since when it waits for the server to confirm its death; 0: it does not

    bool servidor() const { return srv.tem("sv"); }
    bool passivo() const { return JS::v(t["passive"]); }  // an animal that never fights
    bool caido() const { return dead || hp <= 0 || aguardando_morte > 0; }
    double altura() const { return a ? a->altura() : 40; }
    Vec2 meio() const { return pos - Vec2(0, altura() / 2); }
    Vec2 cabeca() const { return pos - Vec2(0, altura()); }

    // A struct of one module's own about this monster, made at the first question.
    template <class T>
    T& lembrar() {
        std::any& o = memoria_[typeid(T)];
        if (!o.has_value()) o.emplace<T>();
        return *std::any_cast<T>(&o);
    }

  private:
    std::unordered_map<std::type_index, std::any> memoria_;
};

// A monster that somebody works on: false as soon as it is dead or gone. One that waits for the server to
// confirm its death still counts. Its record may be read after that.
class Alvo {
  public:
    Alvo() = default;
    Alvo(std::shared_ptr<Mob> m) : m_(std::move(m)) {}
    explicit operator bool() const { return m_ && !m_->dead && !m_->removido; }
    bool existe() const { return m_ != nullptr; }
    Mob* operator->() const { return m_.get(); }
    Mob& operator*() const { return *m_; }
    bool operator==(const Alvo&) const = default;

  private:
    std::shared_ptr<Mob> m_;
};
