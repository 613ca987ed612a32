// Botao does something when it is pressed.
//
//   linha.criar<Botao>("Equipar", [this] { equipar(); });
//   auto& b = linha.criar<Botao>("Vender", estilos.perigo, [this] { vender(); });    // a look of its own
//   b.por_icone(textura("assets/ui/moeda.png"), {16, 16});
//   b.por_ativo(item.vendavel);
//
// It may hold controls of its own, for rows that can be chosen: `botao.criar<Linha>(8).criar<Figura>(…)`.
// What its function does to it, to its window or to the whole screen is safe. Its text goes on in a second line where
// its place is narrower.
//
// Marca is a box to tick: `coluna.criar<Marca>("Mostrar FPS", ligado, [](bool sim) { … });`
#pragma once

#include "motor/palco/controles/controle.h"
#include "motor/palco/controles/fundo.h"

// How a button looks. States that are left out look like the one before them; switched off, like the first
// with half its strength.
struct EstiloDeBotao {
    Letra letra = {};
    Fundo normal = {};
    std::optional<Fundo> sobre = {}, apertado = {}, aceso = {}, desligado = {};
    std::optional<Cor> cor_sobre = {}, cor_apertado = {}, cor_aceso = {}, cor_desligado = {};
    double vao = 6;    // between icon and text
    Vec2 afunda = {};  // by how much its content moves while it is pressed
    Alinhar alinhar = Alinhar::Centro;

    using Ref = std::shared_ptr<const EstiloDeBotao>;
    static Ref novo(EstiloDeBotao e) { return std::make_shared<const EstiloDeBotao>(std::move(e)); }
};

class Botao : public Controle {
  public:
    explicit Botao(std::string texto = "", std::function<void()> ao_apertar = {});
    Botao(std::string texto, EstiloDeBotao::Ref estilo, std::function<void()> ao_apertar = {});

    Sinal<> apertou;        // pressed, however it came about
    Sinal<> desceu, subiu;  // the finger or mouse button itself
    Sinal<bool> alternou;   // one that stays down was lit or put out

    void por_texto(std::string texto);
    const std::string& texto() const { return texto_; }
    std::string leitura() const override { return texto_.empty() ? dica() : texto_; }
    // Sharp unless the picture is smooth; without a size as large as it is.
    void por_icone(Textura icone, Vec2 tamanho = {}, Cor cor = {});

    const EstiloDeBotao& estilo() const { return *estilo_; }
    void por_estilo(EstiloDeBotao::Ref estilo);
    // Changes the look of this button only: `b.mudar_estilo([](EstiloDeBotao& e) { e.letra.tamanho = 11; });`
    void mudar_estilo(const std::function<void(EstiloDeBotao&)>& mudar);

    void por_ativo(bool sim);
    bool ativo() const { return ativo_; }

    // One that stays down when it is pressed, and comes up at the next press.
    void por_alternavel(bool sim) { alternavel_ = sim; }
    void acender(bool sim);  // tells nobody
    bool aceso() const { return aceso_; }
    // Acts when the finger goes down, not when it lifts.
    void ao_descer(bool sim) { ao_descer_ = sim; }

    // As if somebody had pressed it.
    void apertar();

    bool seguro() const { return seguro_; }  // held down now
    bool sobre() const;                      // the mouse lies on it

    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;
    void ao_entrar_ponteiro() override { sobre_ = true; }
    void ao_sair_ponteiro() override;

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
    void arrumar_filhos() override;
    // The colour of letters for the state that it is in.
    Cor cor_atual() const;
    // Draws icon and text inside `onde`.
    void desenhar_conteudo(Pintor& p, const Ret& onde) const;

  private:
    enum class Estado : uint8_t { Normal, Sobre, Apertado, Aceso, Desligado };
    Estado estado() const;
    void desenhar_fundo(Pintor& p) const;
    void pegar();
    void largar(bool dentro);
    double limite_do_texto(double largura) const;
    Vec2 medida_do_texto(double limite = 0) const;
    Vec2 medida_do_icone() const;

    EstiloDeBotao::Ref estilo_;
    std::string texto_;
    Textura icone_;
    Vec2 icone_tamanho_;
    Cor icone_cor_;
    int dedo_ = -1;
    bool ativo_ = true, alternavel_ = false, aceso_ = false, ao_descer_ = false;
    bool seguro_ = false, dentro_ = false, sobre_ = false;
};

class Marca : public Botao {
  public:
    explicit Marca(std::string texto, bool marcada, std::function<void(bool)> ao_mudar = {});
    void desenhar(Pintor& p) override;

  protected:
    double medir_largura() const override;
    double medir_altura(double largura) const override;
};
