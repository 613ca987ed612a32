// FazendasCliente is every farm of the world, and the hero's work on them. The server tells of each farm that
// comes, goes or changes; what grows on one is its `cells` ("column,row": plant) and is asked for while the hero
// is near. A plant that covers several tiles lies in that of its corner, and {parte: corner} in the others.
//
//   for (const Valor& h : jogo.fazendas->todas())
//       if (jogo.fazendas->pode(h)) …                    // his own, a friend's, his guild's
//   jogo.fazendas->plantas_mudaram.ligar(vida(), [this](const std::string& fazenda) { … });
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/fazendas/memoria_das_plantas.h"
#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"
#include "motor/tempo/sinal.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class AnimaisCliente;
class DesenhoDeFazendas;
class Jogo;
class Lavoura;

class Coluna;
class JanelasHud;

class FazendasCliente : public No {
  public:
    explicit FazendasCliente(Jogo& jogo);

    const std::vector<Valor>& todas() const { return todas_; }
    Valor fazenda(std::string_view id) const;         // null for an unknown one
    Valor fazenda_em(Vec2 tile) const;                       // on whose land that lies; null
    const Valor& a_venda() const { return lotes_; }   // open auctions of farms
    static Valor tipo(const Valor& h);                // its kind, of the table `farm.plots`
    static std::string nome_da_area(const Valor& h);  // the land for farms on which it lies; or ""
    bool minha(const Valor& h) const;
    bool pode_mudar(const Valor& h) const;  // pens, gate: owner, friend
    bool pode(const Valor& h) const;        // … and guild: they work there
    bool paga(const Valor& h) const;        // the tax: owner, officers of its guild
    static bool vencida(const Valor& h);    // its tax is due
    std::optional<Vec2> espantalho_pos(const Valor& h) const;
    Valor espantalho_perto(double tiles = 1.7) const;
    struct Acao {
        std::string tipo, texto;
        std::optional<Vec2> onde;
        Valor alvo;
    };
    std::optional<Acao> acao() const;  // the most useful thing at hand
    void fazer(const Acao& a);
    // A press on something that is ripe, on an animal, on a plot; false: there is none.
    bool tocar(Vec2 mundo, Vec2 tela);
    void janela(const std::string& fazenda);
    void semear(std::string item);
    void soltar_animal(std::string item);
    void alimentar_perto(std::string item);
    void encher_balde();
    void listar_leiloes(JanelasHud& janelas, Coluna& em, const std::string& janela);
    // where on the own farms that is done
    std::optional<MarcaDeMapa> onde(std::string_view acao) const;

    // --- what grows ---
    Sinal<const std::string&> plantas_mudaram;  // on that farm
    // Asks the server what grows on these farms.
    Tarefa<void> reconciliar(std::vector<std::string> quais);
    // `plantas` are pairs ["farm|column,row", plant]; what they leave out of these farms is gone.
    void plantas_aplicar(const Valor& plantas, const Valor& quais);
    const std::vector<Valor>& a_vista() const { return a_vista_; }  // farms near enough to be drawn

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    static bool da_guilda(const Valor& h);  // of the hero's own
    void receber_lista(const Valor& d);
    void mudou(const Valor& d);
    void por_homes() const;
    void mostrar_nas_janelas() const;
    static bool aplicar(const Valor& cells, const Valor& novas);
    void olhar_em_volta();

    Jogo& jogo_;
    std::vector<Valor> todas_, a_vista_;
    Valor lotes_ = lista();
    MemoriaDasPlantas memoria_;
    DesenhoDeFazendas* desenho_ = nullptr;
    struct Vista {
        double vi = 0, perguntei = 0;  // when last
    };
    std::map<std::string, Vista> vistas_;
    std::set<std::string> perguntar_;  // farms whose plants are to be asked for
    bool perguntando_ = false;
    double desde_ = 0;
    Lavoura* lavoura_ = nullptr;
    AnimaisCliente* animais_ = nullptr;
};
