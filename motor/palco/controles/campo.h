// Campo is a line to write in; CampoLongo one of several lines. The only controls that take the keyboard.
//
//   auto& nome = coluna.criar<Campo>("Nome do personagem");     // what it shows while it is empty
//   nome.por_maximo(16);
//   nome.enviou.ligar([this](const std::string& t) { criar(t); });   // Enter
//   senha.por_segredo(true);
//   nome.focar();
//
// Everything that is typed while it has the focus stays with it: no key reaches the shortcuts of the game.
// Tab goes to the next field of the same screen, Esc leaves it.
#pragma once

#include "motor/palco/controles/controle.h"
#include "motor/palco/controles/fundo.h"

struct EstiloDeCampo {
    Letra letra = {};
    Cor dica = {};  // letters of the hint
    Fundo normal = {};
    std::optional<Fundo> focado = {};
    Cor selecao = {};

    using Ref = std::shared_ptr<const EstiloDeCampo>;
    static Ref novo(EstiloDeCampo e) { return std::make_shared<const EstiloDeCampo>(std::move(e)); }
};

class Campo : public Controle {
  public:
    explicit Campo(std::string dica = "", EstiloDeCampo::Ref estilo = {});

    Sinal<const std::string&> mudou;   // by the player's hand
    Sinal<const std::string&> enviou;  // Enter
    Sinal<bool> focou;                 // got the keyboard, or lost it

    const std::string& texto() const { return texto_; }
    void por_texto(std::string texto);  // the caret goes to its end; tells nobody
    // The same at first; a screen that is built anew then gives back what the player has made of it.
    void comecar_com(std::string texto);
    std::string leitura() const override {
        return texto_.empty() ? vazio_ : segredo_ ? std::string() : texto_;
    }

    void por_vazio(std::string dica);  // shown while it is empty
    void por_maximo(int signos);       // 0: no limit
    void por_signos(std::string quais) { signos_ = std::move(quais); }  // takes no others; "": any
    const std::string& signos() const { return signos_; }
    void por_segredo(bool sim);        // dots instead of letters; nothing can be copied
    bool segredo() const { return segredo_; }
    void por_editavel(bool sim) { editavel_ = sim; }
    void por_estilo(EstiloDeCampo::Ref estilo);
    const EstiloDeCampo& estilo() const { return *estilo_; }

    void focar() { palco().focar(this); }
    bool focado() const { return palco().foco() == this; }
    void selecionar_tudo();
    std::string selecionado() const;

    // What is being written in it, for the field that takes its place when a screen is built anew. Text that
    // the screen has put there with `por_texto`, or begins otherwise now, stays as it is.
    struct Andamento {
        std::string texto, comeco;
        size_t cursor = 0, ancora = 0;
        bool focado = false;
    };
    Andamento andamento() const { return {texto_, comeco_, cursor_, ancora_, focado()}; }
    void continuar(const Andamento& a);

    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;
    void ao_tecla(Evento& e) override;
    void ao_focar(bool sim) override;

  protected:
    Campo(std::string dica, EstiloDeCampo::Ref estilo, bool longo);
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void ao_mudar_tamanho() override { velho_ = true; }

  private:
    // Puts `novo` in place of what is selected, as far as there is room for it.
    void inserir(std::string_view novo);
    void apagar(size_t de, size_t ate);
    void mover(size_t para, bool selecionando);
    void mudou_pelo_jogador();
    void ir_ao_proximo(bool para_tras);
    bool atalho(const Evento& e);
    size_t palavra(size_t de, int sentido) const;
    size_t linha_ao_lado(int sentido) const;

    // What is shown is the text, or a dot for each of its signs.
    const BlocoDeTexto& bloco();
    Trecho trecho() const;
    uint32_t para_mostrado(size_t byte) const;
    size_t do_mostrado(uint32_t byte) const;
    size_t byte_em(Vec2 local);
    Ret dentro() const;
    void trazer_cursor();

    EstiloDeCampo::Ref estilo_;
    std::string texto_, mostrado_, vazio_, comeco_, signos_;
    BlocoDeTexto bloco_;
    size_t cursor_ = 0, ancora_ = 0;  // bytes; equal while nothing is selected
    Vec2 rolado_;
    double mexeu_ = 0;  // when the caret last moved: it does not blink then
    uint32_t fontes_ = 0;
    int maximo_ = 0;
    bool longo_, segredo_ = false, editavel_ = true, velho_ = true, arrastando_ = false;
    bool posto_ = false;  // its text is the screen's, not the player's
};

class CampoLongo : public Campo {
  public:
    explicit CampoLongo(std::string dica = "", EstiloDeCampo::Ref estilo = {});
};
