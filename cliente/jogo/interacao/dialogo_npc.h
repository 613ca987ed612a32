// DialogoNpc is somebody's words above the action bar: a face, what he says, and what one may answer. Hints
// give way to it.
//
//   hud.conversa->falar({.cid = cid, .loja = "ferreiro", .regiao = regiao});      // finds out what is due
//   hud.conversa->abrir({.cid = cid, .falas = …, .botoes = {{"ACEITAR", [=] { … }, true}}},
//                       [=](Coluna& cartao) { rot(cartao, nome); });
//
// Every answer closes it, then does what it says. Words may name the hero as {nome} and the place as
// {regiao}.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "cliente/jogo/interacao/conversa_npc.h"
#include "cliente/ui/kit.h"
#include "comum/medidas.h"
#include "motor/palco/controles/arranjos.h"

class Hud;

class DialogoNpc : public Painel {
  public:
    static constexpr double OUVE_PX = 7 * TILE;  // farther away one reaches no counter
    explicit DialogoNpc(Hud& hud);

    // Quest, shop or plain words. A shop whose keeper has been heard once opens at once.
    void falar(const ConversaNpc& n);

    // The panel itself; `cartao` fills a card below the words.
    using Cartao = std::function<void(Coluna&)>;
    void abrir(const ConversaNpc& n, const Cartao& cartao = {});
    void abrir(const ConversaNpc& n, const kit::Rico& cartao);
    bool fechar();  // false: none was open
    // F: the next words, at last his first answer. False: nobody speaks.
    bool seguir();
    bool aberto() const { return mostrado(); }
    bool aberto_com(std::string_view quest) const { return mostrado() && quest_ == quest; }

    void ao_quadro(double dt) override;

  private:
    void montar(const ConversaNpc& n, const Cartao& cartao);
    void palavras(Coluna& em);
    void respostas(No& em, const ConversaNpc& n);
    std::function<void()> balcao(const ConversaNpc& n) const;  // opens what he does for people; or empty
    void resposta(No& em, const std::string& texto, std::function<void()> acao,
                  kit::Tom tom = kit::Tom::Comum);
    void mostrar_fala(size_t qual);
    bool em_pe() const;
    void contar(const ConversaNpc& n);

    Hud& hud_;
    std::set<std::string> falou_;  // who has been heard since the hero came into the world
    std::string quest_;            // who speaks now, as a giver of quests
    std::vector<std::string> falas_;
    size_t fala_ = 0;
    Rotulo* texto_ = nullptr;
    std::function<void()> primeira_;  // what his first answer does
    Vec2 onde_;  // where the hero stood when it began: who walks away hears no more
    // To be built anew when the screen is turned.
    std::function<void()> de_novo_;
    bool em_pe_ = false;
};
