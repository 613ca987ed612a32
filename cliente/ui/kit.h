// The kit from which every window of the game is built. One line puts one piece into its place and gives it
// back, for the few cases in which it needs more:
//
//   #include "cliente/ui/kit.h"
//   using namespace kit;
//
//   void win_feira(JanelasHud& janelas, Coluna& corpo) {
//       auto& aba = janelas.estado<NaFeira>().aba;
//       abas(corpo, {{"comprar", "Comprar"}, {"vender", "Vender"}}, aba, [&](const std::string& id) {
//           aba = id;
//           janelas.render("feira");
//       });
//       auto& linha = corpo.criar<Linha>(12);
//       slot_item(linha, item, 48);
//       rot(linha, nome).crescer();
//       rot(linha, Moeda::fmt(preco), 13, OURO, 800);
//       texto_rico(corpo, marcado("[b]%s[/b] espera por você em %s.", vendedor, lugar));
//       botao(corpo, "Comprar", [&janelas, item] { comprar(janelas, item); }, Tom::Principal);
//   }
//
// Rows, columns and grids are those of the stage (motor/palco/controles/arranjos.h). build/galeria shows all
// pieces. A window is thrown away and built anew at every change: keep what the player chose in a struct of
// your own (`janelas.estado`), never a piece. Numbers are written by comum/numeros.h, sentences by comum/frase.h.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/ui/slot_item.h"
#include "comum/frase.h"
#include "comum/numeros.h"
#include "motor/palco/controles/controles.h"

namespace kit {

// --- colours, by what they are for ---

inline constexpr CoresDoTema PALETA;
inline constexpr Cor FILL = PALETA.painel.com_alfa(0.95);  // every panel
inline constexpr Cor ELEVADO = PALETA.elevado;             // heads of windows, buttons, dividers
inline constexpr Cor SLOT = PALETA.poco;                   // what lies deeper: wells, fields, empty places
inline constexpr Cor BORDA = PALETA.fundo;                 // outer edges, dark letters on gold
inline constexpr Cor LINHA = PALETA.linha;                 // inner lines, edges of empty things
inline constexpr Cor CLARO = "#6b6d85";                    // edges that can be pressed
inline constexpr Cor METAL = PALETA.metal, METAL_ESCURO = PALETA.metal_escuro;
inline constexpr Cor TEXTO = PALETA.texto, APAGADO = PALETA.apagado;
inline constexpr Cor OURO = PALETA.realce;    // chosen, focused, keys, money
inline constexpr Cor TITULO = PALETA.titulo;  // headings
inline constexpr Cor CIANO = "#93d5e6";       // names, classes, what is ready
inline constexpr Cor BOM = "#a3cc5e", RUIM = "#f28a83", PERIGO = "#6b1a3d";
inline constexpr Cor HP = "#d84b5c", MANA = "#2f7bb0", XP = "#d99a2b";

// Rarity: the frame of a place, and the name of the thing in it.
Cor RAR(std::string_view raridade);
Cor RAR_NOME(std::string_view raridade);

// --- text ---

Rotulo& rot(No& em, std::string txt, double tam = 13, Cor cor = TEXTO, int peso = 700);
Rotulo& nota(No& em, std::string txt);  // explains; wraps
Rotulo& h4(No& em, std::string txt);    // heads a section
// A row of a list of values: the name on the left, its value on the right. Gives the value.
Rotulo& par(No& em, std::string nome, std::string valor, Cor cor = TEXTO);
// What a thing adds: the number first, so that numbers below each other can be compared. Gives the name.
Rotulo& bonus(No& em, std::string valor, std::string nome, Cor cor = TEXTO);
// A small tag: "NOVO", "Nv 24", "ELITE".
Painel& selo(No& em, std::string txt, Cor cor = METAL_ESCURO);

// Text with marks (motor/palco/texto/marcacao.h). Only what stands in the code may mark anything: names,
// words of players and texts of tables go in through `marcado` or `esc`, which show them as they are.
class Rico {
  public:
    template <size_t N>
    Rico(const char (&escrito)[N]) : texto_(escrito, N - 1) {}
    Rico() = default;
    // Marks that a table may hold; never words of players.
    static Rico de_confianca(std::string marcas) {
        Rico r;
        r.texto_ = std::move(marcas);
        return r;
    }
    const std::string& texto() const { return texto_; }
    bool vazio() const { return texto_.empty(); }
    Rico& operator+=(const Rico& o) {
        texto_ += o.texto_;
        return *this;
    }
    friend Rico operator+(Rico a, const Rico& b) { return a += b; }

  private:
    std::string texto_;
};
template <class T>
Rico esc(const T& texto) {
    return Rico::de_confianca(sem_marcas(em_texto(texto)));
}
Rico colorido(Cor cor, const Rico& dentro);
Rico negrito(const Rico& dentro);

template <class... P>
Rico marcado(std::type_identity_t<MoldeDeFrase<sizeof...(P)>> molde, const P&... partes) {
    const auto parte = [](const auto& p) -> std::string {
        if constexpr (std::is_same_v<std::decay_t<decltype(p)>, Rico>)
            return p.texto();
        else
            return esc(p).texto();
    };
    return Rico::de_confianca(preencher(molde.texto, {parte(partes)...}));
}

TextoRico& texto_rico(No& em, const Rico& texto, double tam = 13, Cor cor = TEXTO, bool centro = false);
TextoRico& vazio(No& em, const Rico& texto);  // what a list says when there is nothing in it
// The same for a whole tab: with a picture, and room below for the button that helps.
Coluna& vazio(No& em, Textura figura, const Rico& texto);

// --- things to press; all of them click, none takes the keyboard ---

// Principal: the one thing this window is for. Segundo: its rival. Perigo: cannot be taken back.
enum class Tom : uint8_t { Comum, Principal, Segundo, Perigo };
Botao& botao(No& em, std::string txt, std::function<void()> ao_apertar, Tom tom = Tom::Comum);
Botao& estilo_btn(Botao& b, double fs, double pv, double ph);  // another size: letters, room above, beside
// A cross that closes something. `botao_x` is the one of popups that are no windows: it stands in their upper
// right corner, however they grow, and is heard.
Botao& cruz(No& em, std::function<void()> fechar);
Botao& botao_x(Controle& painel, std::function<void()> fechar);

// Asks on itself and acts at a second press soon after: for what is lost by it, but is no question for the whole
// screen.
Botao& botao_certeza(No& em, std::string txt, std::string pergunta, std::function<void()> acao);

// One of several things to choose from, golden when it is chosen: its picture, what is said of it, and at the
// right what players compare.
//
//   auto& f = ficha(grade, id == escolhido, [=] { … });
//   slot_item(f.figura, it, 48);
//   rot(f.texto, nome, 14, TEXTO, 800);
//   dinheiro(f.valor, preco);
//
// What belongs to the chosen one alone, its buttons above all, goes below all three: into `f.baixo`.
struct Ficha : Botao {
    explicit Ficha(bool escolhida);
    Coluna& baixo;
    Linha& linha;
    Coluna &figura, &texto, &valor;
};
Ficha& ficha(No& em, bool escolhida = false, std::function<void()> ao_escolher = {});

struct Aba {
    std::string id, texto;
    Textura icone = {};
    int esperam = 0;  // a red spot with that number
};
// Tells which one was pressed; store it and build the window anew.
Controle& abas(No& em, const std::vector<Aba>& lista, std::string_view atual,
               std::function<void(const std::string& id)> ao_trocar);

// A choice among a few words, smaller than tabs: what a list shows, to whom a letter goes.
Fluxo& filtros(No& em, const std::vector<Aba>& lista, std::string_view atual,
               std::function<void(const std::string& id)> ao_trocar);

// A row of small buttons that goes on in the next line.
class BtnsBox : public Fluxo {
  public:
    BtnsBox() : Fluxo(6) {}
    Botao& botao(std::string txt, std::function<void()> ao_apertar, Tom tom = Tom::Comum);
};

// Give it a `nome`, and what is written in it outlives a rebuild of its window. Text that the window keeps
// by itself goes in with `por_texto`, at every build; a first suggestion with `comecar_com`.
Campo& campo_win(No& em, std::string dica = "");
// A number between two bounds: nothing else can be typed. `numero` reads it.
Campo& campo_num(No& em, std::string nome, double valor, double minimo, double maximo);
double numero(const Campo& c);
// How many of something, up to `maximo`: one less, one more, ten more, all. Tells every change.
Campo& quantidade(No& em, std::string nome, double valor, double maximo,
                  std::function<void(double quanto)> ao_mudar);

// --- boxes and room ---

Controle& espaco(No& em, double h);
Controle& separador(No& em);  // a thin line across
// A card; green when something in it is ready to be fetched. Presses go on to the window behind it.
Coluna& cartao_v3(No& em, bool pronta = false);
// As many equal columns as fit, none narrower than that; `reserva` stays free at the right.
Grade& grade_auto(No& em, double coluna_min = 300, double vao = 8, double reserva = 0);

// --- how far, how much ---

// A thin bar, filled to that share. Life and mana with their numbers: BarraV3 (hud/desenhos.h).
Controle& barra_fina(No& em, double fracao, Cor cor = CIANO);
// One thing to be done: ticked when it is, else with its count and bar when there is something to count.
void objetivo(No& em, std::string txt, double tem, double quer, double tam = 13);
Controle& dinheiro(No& em, double quanto, double tam = 13);  // coin and amount
Controle& carteira(No& em);                                  // what the hero carries, always current
// The time until `ate` (JS::agora), counting down by itself and written by one of comum/duracao.h.
Rotulo& contagem(No& em, double ate, std::string (*forma)(double ms), std::function<void()> ao_fim = {});

// --- things of the bag ---

// `it` is a stack {id, qty, meta} or null for an empty place, which then shows `vazio_ic` faintly.
SlotItem& slot_item(No& em, const Valor& it, double tam = 48, std::function<void()> ao_apertar = {},
                    Textura vazio_ic = {});
Textura tex_item(std::string_view id);

// --- pictures ---

// A picture of the package by its path ("assets/…") or by its name in the tables of props and icons. Missing
// ones are empty and simply draw nothing.
Textura tex(const Valor& caminho);

}  // namespace kit
