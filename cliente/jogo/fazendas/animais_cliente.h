// AnimaisCliente are the animals of the farms near the hero: his own, and those that others keep there. They wander
// about in their pens, ask to be fed, and carry over their heads what they have to give. The server knows how they
// fare; where exactly one of them stands is each player's own affair.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "motor/palco/geometria.h"
#include "motor/tempo/relogio.h"

class Ator;
class Letreiro;

class AnimaisCliente : public No {
  public:
    using Acao = FazendasCliente::Acao;

    explicit AnimaisCliente(Jogo& jogo) : jogo_(jogo) { nome = "Animais"; }
    ~AnimaisCliente() override;

    std::optional<Acao> acao() const;  // to take what one gives, or to feed it
    void fazer(const Acao& a);
    bool tocar_fruto(Vec2 mundo);
    bool tocar(Vec2 mundo, Vec2 tela);
    void soltar(std::string item);
    void alimentar_perto();
    void conferir();  // who is there may have changed
    std::optional<Vec2> primeiro(const std::string& fazenda) const;  // of his own there

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Bicho {
        std::string id;
        Valor dados;  // {cid, food, t, growT, home}
        bool meu = false, pedindo = false;
        Vec2 pos;
        Ref<Ator> ator;
        Ref<Letreiro> letreiro;
        std::optional<Vec2> alvo;
        Monotonico decide;
        double produz_ms = 0;  // what his quests make of it
        Valor tipo() const;  // of the table `animals.farm`
        bool da_algo() const;
        void apressar();  // asks his quests, which takes too long for every frame
        bool com_fome() const;
        void tirar() const;
    };
    class Corpo;

    Tarefa<void> perguntar();
    void lembrar() const;
    void anotar(const Valor& registro, bool meu);
    void por_ator(Bicho& b);
    void andar(Bicho& b, double dt);
    void marcar(Bicho& b) const;
    std::optional<Vec2> passeio(const Bicho& b) const;
    Vec2 lugar_no_pasto(const Valor& fazenda) const;
    bool pasto(const Valor& fazenda, int i, int j) const;  // and none of its fence
    const Bicho* perto() const;
    Bicho* achar(const std::string& qual);
    bool pode(const Bicho& b) const;
    std::string comida(const Bicho& b) const;
    std::string sem_lugar(int i, int j) const;
    void menu(const Bicho& b, Vec2 tela);

    Tarefa<Valor> pedir(std::string qual, std::string tipo, Valor d);
    Tarefa<void> pegar(std::string qual);
    Tarefa<void> alimentar(std::string qual);
    Tarefa<void> abater(std::string qual);
    Tarefa<void> soltar_um(std::string item);
    void ganhou(const Valor& r, Cor cor);

    Jogo& jogo_;
    std::map<std::string, Bicho> bichos_;
    bool perguntando_ = false, soube_ = false;
    double desde_ = 27;  // seconds since the server was asked
};
