// SocialHud is friends, party and guild as the server tells them. It is also the party's frame at the left
// edge: how loot is shared, and a card for each of the others. Whoever invites the hero gets a card at the
// top of the screen.
//
//   for (const Valor& amigo : hud.social->amigos().elementos()) …
//   hud.social->pedir("grupo:sair");
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/controles/arranjos.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class CartaoDoGrupo;
class Hud;
class LinhaDoSaque;

class SocialHud : public Fluxo {
  public:
    explicit SocialHud(Hud& hud);

    const Valor& amigos() const { return amigos_; }      // [{persId, nome, classe, nivel, online}]
    const Valor& pedidos() const { return pedidos_; }    // who wants to be a friend
    const Valor& enviados() const { return enviados_; }  // whom the hero has asked
    const Valor& bloqueados() const { return bloqueados_; }
    const Valor& grupo() const { return grupo_; }  // {id, lider, max, loot, membros}, or null
    const Valor& guilda() const {
        return guilda_;
    }  // {nome, tag, meuCargo, permissoes, membros, evo, bau …}, or null
    void largar_troca();  // he has closed its window
    const Valor& troca() const { return troca_; }    // {ver, eu, outro}, or null
    const Valor& regras() const { return regras_; }  // the server's: guildaCusto, grupoMax, trocaItensMax, …
    bool lidera() const;                             // the hero leads his party

    void por_grupo(const Valor& g);
    void por_guilda(const Valor& g);  // after founding, leaving, a new level
    void por_listas(const Valor& r);  // friends and blocks, as far as a reply holds them
    Tarefa<void> sincronizar();       // all of it, as the server knows it

    // Asks; the open social window shows what has become of it. `dito` tells the player that it was done.
    void pedir(std::string tipo, Valor dados = dic(), std::string dito = {},
               std::function<void(const Valor&)> certo = {});

    // Asks him to be a friend.
    void adicionar(const Valor& quem, const std::string& nome, std::function<void()> certo = {});
    void jogador_menu(std::string jid, Vec2 ponto);
    void so_juri();  // its window shows the jury alone until it closes
    bool no_juri() const { return so_juri_; }
    std::string aba = "amigos";           // of its window: "amigos", "grupo", "guilda" or "perto"
    void renovar(std::string_view qual);  // what that tab shows has changed
    std::vector<MarcaDeMapa> marcas() const;
    // Everybody of whom the hero knows: so that a name of several words is found in what he types.
    std::vector<std::string> nomes() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void ouvir();
    void ouvir_guilda(const Valor& g);
    void convite(const Valor& c);
    Tarefa<void> responder(Valor convite, bool aceita);
    Tarefa<void> perguntar_por(int64_t id, Vec2 ponto);
    void por_troca(const Valor& t);
    void mostrar_grupo();
    void contar_vida();

    Hud& hud_;
    Valor amigos_ = lista(), pedidos_ = lista(), enviados_ = lista(), bloqueados_ = lista();
    Valor grupo_, guilda_, troca_, regras_ = dic();
    bool so_juri_ = false;
    LinhaDoSaque* saque_ = nullptr;
    std::map<std::string, CartaoDoGrupo*> cartoes_;  // by jid
    std::string quem_;                               // who has a card, in that order
    bool so_a_luta_ = false;                         // how they were shown last (`Cantos`)
    std::string vida_contada_;
    double desde_a_vida_ = 0;
    int perguntas_ = 0;  // the menu of an older question does not open any more
};
