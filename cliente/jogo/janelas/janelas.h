// JanelasHud is where all windows of the game live. They are opened by name, and every window is one entry of
// the table in janelas/tipos.cpp:
//
//   {"professions", "Profissões", "P", 560, win_profissoes, DA_FICHA},
//
//   void win_profissoes(JanelasHud& janelas, Coluna& corpo) {        // coleta/profissoes.cpp
//       auto& lembrado = janelas.estado<Lembrado>();                 // a struct of your own
//       h4(corpo, "Ofícios");                                        // kit.h
//       botao(corpo, "Abrir", [&] { lembrado.aberta = true, janelas.render("professions"); });
//   }
//
// A builder fills an empty body. It is called anew at every change, also of the server's making when the
// window shows the hero's record (`DA_FICHA`): what the player chose must be kept, never a control. What he
// is writing and how far he has scrolled outlives that in fields and lists that have a `nome`:
//
//   campo_win(corpo, "Buscar").nome = "busca";
//
// The server is asked through the window, which then shows what has become of it:
//
//   janelas.pedir("social", "amigo:chamar", dic({{"nome", nome}}));
//   janelas.carregar(corpo, "ranking:ver", dic({{"aba", aba}}), [](Coluna& em, const Valor& r) { … });
//
//   hud.janelas->abrir("settings");
//   if (hud.janelas->aberta("quests")) …
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>

#include "cliente/jogo/janelas/em_curso.h"
#include "cliente/jogo/janelas/janela.h"
#include "cliente/jogo/net_jogo.h"

class Hud;

class JanelasHud : public Controle {
  public:
    explicit JanelasHud(Hud& hud);
    Hud& hud;

    using Construtor = void(JanelasHud&, Coluna&);
    struct Tipo {
        std::string_view id, titulo;
        std::string_view tecla = "";  // shown in its head; MenuHud says which keys open windows
        double largura = 560;
        Construtor* win = nullptr;
        bool da_ficha = false;
        Janela::Feitio feitio = Janela::Feitio::Comum;
    };
    static std::span<const Tipo> tipos();
    static const Tipo* tipo(std::string_view id);
    // Fills a window with this instead, for tests.
    void provar(std::string id, Construtor* win) { provas_.insert_or_assign(std::move(id), win); }

    void abrir(const std::string& id);  // one that is open comes to the front, built anew
    void fechar(const std::string& id);
    void alternar(const std::string& id);
    // A phone has room for one: those of the menu make way for each other, and for what calls him away.
    void dar_lugar();
    void render(const std::string& id);
    // What it shows has changed, and not by the player's hand: it is built anew once that is out of it.
    void mudou(std::string_view id) { velhas_.emplace(id); }
    Janela* aberta(std::string_view id) const;
    Janela* da_frente() const;  // null: none is open
    // The hero's record has changed.
    void atualizar();
    // The tables have: every open window shows their new numbers.
    void atualizar_todas();

    // Asks; `certo` takes the reply over, then the window is built anew if it still stands. What was refused
    // has been told, and goes to `certo` only when the refusal was to be `calado`.
    void pedir(std::string janela, std::string tipo, Valor dados = dic(),
               std::function<void(const Valor&)> certo = {}, ComoPedir como = {});
    // "Carregando…" until the reply has come, unless the window was built anew meanwhile.
    void carregar(Coluna& em, std::string tipo, Valor dados,
                  std::function<void(Coluna&, const Valor&)> mostrar);

    Sinal<const std::string&> fechou;

    // What a window remembers while it is closed: its tab, what was chosen. Made at the first use, and gone
    // with the hero: the next one must not find this one's letters.
    template <class T>
    T& estado() {
        auto& lugar = estados_[typeid(T)];
        if (!lugar) lugar = std::make_shared<T>();
        return *static_cast<T*>(lugar.get());
    }

    void ao_quadro(double dt) override;
    void ao_evento_cru(Evento& e) override;

  protected:
    void ao_mudar_tamanho() override;

  private:
    Construtor* construtor(const Tipo& t) const;
    static bool apertada(const Janela& j);
    bool ocupada(const Janela& j) const;  // the player's hand is in it
    Tarefa<void> perguntar(std::string janela, std::string tipo, Valor dados,
                           std::function<void(const Valor&)> certo, ComoPedir como);
    Tarefa<void> buscar(Coluna* em, std::string tipo, Valor dados,
                        std::function<void(Coluna&, const Valor&)> mostrar);
    std::map<std::string, Construtor*, std::less<>> provas_;
    std::map<std::string, Janela*, std::less<>> abertas_;
    std::set<std::string, std::less<>> velhas_;  // to be built anew
    std::map<std::string, EmCurso, std::less<>> em_curso_;
    double escreveu_ = -1e9;  // when the last key was pressed
    std::map<std::type_index, std::shared_ptr<void>> estados_;
};
