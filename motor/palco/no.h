// No is one thing of the running client: a module of the game, a figure, a window. Nodes form a tree that
// owns them; what is drawn derives from Visual (visual.h).
//
//   class Clima : public No {
//     public:
//       explicit Clima(Mundo& mundo) : mundo_(&mundo) {}
//       void ao_entrar() override { cada(1.0, [this] { … }); }     // it has a parent now: make children here
//       void ao_quadro(double dt) override { … }                   // every frame, dt in seconds
//   };
//   auto& clima = jogo.criar<Clima>(mundo);                        // made, owned and started by `jogo`
//   Ref<Mob> alvo = &mob;                                          // null again once the monster is gone
//   clima.liberar();                                               // also from inside its own functions
//
// Tasks, timers and signal connections of a node end with it: `iniciar(ir_ate(destino))`,
// `sinal.ligar(vida(), …)`. Frames, events and drawing go through the tree in order; `prioridade` moves a
// node ahead for frames.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/evento.h"
#include "motor/tempo/laco.h"
#include "motor/tempo/sinal.h"
#include "motor/valores/valor.h"

class Controle;

class Visual;

class No {
  public:
    No();
    virtual ~No();
    No(const No&) = delete;
    No& operator=(const No&) = delete;

    std::string nome;

    // --- what a kind of node does; leave out what it does not need ---

    // Once, when it first has a place in the running tree; before its children.
    virtual void ao_entrar() {}
    // Each time it leaves the tree: freed, or taken out to live elsewhere.
    virtual void ao_sair() {}
    virtual void ao_quadro(double dt);
    // Every event before any control sees it; the last node of the tree is asked first.
    virtual void ao_evento_cru(Evento& e);
    // What no control wanted: shortcuts and clicks into the world; the last node of the tree is asked first.
    virtual void ao_evento(Evento& e);

    // --- family ---

    template <class T, class... A>
    T& criar(A&&... a) {
        return juntar(std::make_unique<T>(std::forward<A>(a)...));
    }
    // Takes a node that was made elsewhere, as the last child or at a place among them.
    template <class T>
    T& juntar(std::unique_ptr<T> filho, int lugar = -1) {
        T& f = *filho;
        adotar(std::move(filho), lugar);
        return f;
    }
    No* pai() const { return pai_; }
    // The children in order. While the list itself changes, go through `copia_dos_filhos`.
    std::span<const std::unique_ptr<No>> filhos() const { return filhos_; }
    std::vector<No*> copia_dos_filhos() const;
    // The child of that name and kind, or null.
    template <class T = No>
    T* achar(std::string_view nome_dele) const {
        for (const auto& f : filhos_)
            if (f->nome == nome_dele)
                if (T* t = dynamic_cast<T*>(f.get())) return t;
        return nullptr;
    }
    // The nearest node above of that kind, or null.
    template <class T>
    T* acima() const {
        for (No* n = pai_; n; n = n->pai_)
            if (T* t = dynamic_cast<T*>(n)) return t;
        return nullptr;
    }
    bool esta_em(const No& outro) const;  // it is `outro` or stands somewhere below it
    bool na_cena() const { return na_cena_; }
    virtual Visual* visual() { return nullptr; }  // itself, when it can be seen

    int lugar() const;  // among its siblings
    void ir_para(int lugar);
    void para_frente() { ir_para(-1); }  // last child: drawn over its siblings, asked first
    void mudar_de_pai(No& novo);         // does not enter again

    // Leaves the tree now, with all below it; everything tied to it ends, every Ref to it is null. Its memory
    // stays until the frame ends, so the code that is running may finish. A node without parent belongs to
    // whoever holds it: nothing happens.
    void liberar();
    void liberar_filhos();
    // Leaves the tree and lives on with the caller.
    std::unique_ptr<No> retirar();

    // --- life ---

    const Vida& vida() const { return vida_; }
    void iniciar(Tarefa<void> tarefa) { laco().iniciar(vida_, std::move(tarefa)); }
    int depois(double segundos, std::function<void()> f) {
        return laco().depois(vida_, segundos, std::move(f));
    }
    int cada(double segundos, std::function<void()> f) { return laco().cada(vida_, segundos, std::move(f)); }

    // Off: the branch gets no frames and no events and is not drawn. Tasks and timers go on.
    void ligar(bool ligado);
    bool ligado() const { return ligado_; }
    // Lower goes first in a frame; 0 unless set, then tree order.
    void por_prioridade(int prioridade);
    int prioridade() const { return prioridade_; }

    // Tags that other modules read by name.
    void marcar(std::string_view chave, Valor valor);
    const Valor& marca(std::string_view chave) const;

    // Destroys what `liberar` left behind. The stage does it once a frame.
    static void enterrar();

  protected:
    // For controls, which lay out their children: a child came, went or moved, or this node itself got its
    // place in the running tree.
    virtual void familia_mudou() {}
    virtual Controle* como_controle() { return nullptr; }

  private:
    friend class Controle;
    friend class Palco;

    void adotar(std::unique_ptr<No> filho, int lugar);
    void entrar_na_cena();
    void sair_da_cena(bool para_sempre);

    Vida vida_;
    No* pai_ = nullptr;
    std::vector<std::unique_ptr<No>> filhos_;
    Valor marcas_;  // null until the first
    int prioridade_ = 0;
    bool na_cena_ = false, entrou_ = false, ligado_ = true;
    // Found out at the first call: who does not override a hook is not called again.
    bool quer_quadro_ = true, quer_cru_ = true, quer_evento_ = true;
};

// A handle that knows whether the node still lives.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* no) : no_(no) {
        if (no) elo_ = no->No::vida().elo();  // a game has a `vida` of its own
    }
    Ref(T& no) : Ref(&no) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& o) : Ref(static_cast<T*>(o.get())) {}

    T* get() const { return elo_.expired() ? nullptr : no_; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const Ref& o) const { return get() == o.get(); }
    bool operator==(const T* o) const { return get() == o; }

  private:
    T* no_ = nullptr;
    Vida::Elo elo_;
};
