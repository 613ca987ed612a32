/*
 * Builds the pieces of the windows: each function hangs a new piece into the node `em`, which
 * keeps it, and hands back a reference to the part a caller may still want to change. Larger
 * pieces are put together from smaller ones, so that most letters pass through `letra` and most
 * buttons through `estilo_de`, where phones get their larger sizes. Presses run through signals to
 * functions the caller gives. Such a function may have the window built anew and the pressed piece
 * destroyed, so several handlers finish with their piece before they call it. Some button styles
 * are made once and then shared. Money and countdowns refresh themselves at every frame.
 */
#include "cliente/ui/kit.h"

#include <cmath>
#include <cstdio>
#include <map>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/som/som.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/marcados.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace kit {

namespace {

struct Raridade {
    std::string_view nome;
    Cor moldura, letras;
};
// The first entry is also the answer for names that are not found, so it has to stay the plainest.
constexpr Raridade RARIDADES[] = {
    {"Comum", "#6b6d85", TEXTO},         {"Incomum", "#6cab48", "#a3cc5e"},
    {"Raro", "#2f7bb0", "#55a9cf"},      {"Épico", "#8a4bb0", "#b878d2"},
    {"Heroico", "#d99a2b", "#ffcf6b"},   {"Lendário", "#e2692b", "#f79b3f"},
    {"Ancestral", "#d84b5c", "#f28a83"},
};
// Compares the names exactly, accents and capitals included: "Épico" is found, while "Epico" or an
// empty name gets the colours of "Comum".
const Raridade& achar_raridade(std::string_view nome) {
    for (const Raridade& r : RARIDADES)
        if (r.nome == nome) return r;
    return RARIDADES[0];
}

void clique() { som().efeito("ui_click"); }

// Windows and panels of a phone are shown smaller than they are drawn: what stands in small letters there
// takes these.
constexpr double MENOR_NO_TELEFONE = 15;

// Raises small letters on touch screens and never shrinks any: 12 becomes 15 there, 20 stays 20.
// The size passed in is therefore a wish, not a promise.
Letra letra(double tam, Cor cor, int peso) {
    if (em_toque()) tam = std::max(tam, MENOR_NO_TELEFONE);
    return {.fonte = Fontes::texto(peso), .tamanho = tam, .cor = cor};
}

}  // namespace

Cor RAR(std::string_view raridade) { return achar_raridade(raridade).moldura; }
Cor RAR_NOME(std::string_view raridade) { return achar_raridade(raridade).letras; }

// --- text ---

Rotulo& rot(No& em, std::string txt, double tam, Cor cor, int peso) {
    return em.criar<Rotulo>(std::move(txt), letra(tam, cor, peso));
}

Rotulo& nota(No& em, std::string txt) {
    Rotulo& r = rot(em, std::move(txt), 12, APAGADO, 600);
    r.quebrar();
    return r;
}

Rotulo& h4(No& em, std::string txt) {
    return em.criar<Rotulo>(std::move(txt),
                            Letra{.fonte = Fontes::titulo_espacado(800, 1), .tamanho = 13, .cor = TITULO});
}

// The name takes all room that is left and is cut when it is too long, which keeps the value whole
// at the right edge.
Rotulo& par(No& em, std::string nome, std::string valor, Cor cor) {
    auto& linha = em.criar<Linha>(12);
    auto& n = rot(linha, std::move(nome), 13, APAGADO);
    n.cortar(), n.crescer();
    return rot(linha, std::move(valor), 13, cor, 800);
}

// Numbers stand at the end of a column at least 52 wide, so that "+5" and "+120" in neighbouring
// rows end at the same edge. The name wraps in what is left.
Rotulo& bonus(No& em, std::string valor, std::string nome, Cor cor) {
    auto& linha = em.criar<Linha>(8);
    auto& v = rot(linha, std::move(valor), 13, cor, 800);
    v.por_minimo({52, 0});
    v.alinhar(Alinhar::Fim, Alinhar::Inicio);
    auto& n = rot(linha, std::move(nome), 13, cor, 600);
    n.quebrar(), n.crescer();
    return n;
}

Painel& selo(No& em, std::string txt, Cor cor) {
    auto& p = em.criar<Painel>(
        Fundo{.caixa = {.fundo = cor, .borda = misturar(cor, BRANCO, 0.25), .largura = 1}, .margem = {6, 1}});
    p.toques_passam = true;
    p.encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(p, std::move(txt), 11, TEXTO, 800).alinhar(Alinhar::Centro);
    return p;
}

// Wraps marks around text that is already a Rico, so its own marks go on working. Each channel is
// clamped before it is scaled, which keeps it at two hex digits: 0.5 gives 127.5, rounded to 128,
// written "80". The opening mark thus always has 15 characters and fits into `marca` with its
// closing zero. Alpha is dropped.
Rico colorido(Cor cor, const Rico& dentro) {
    const auto canal = [](float c) { return static_cast<int>(std::lround(std::clamp(c, 0.0f, 1.0f) * 255)); };
    char marca[24];
    std::snprintf(marca, sizeof marca, "[color=#%02x%02x%02x]", canal(cor.r), canal(cor.g), canal(cor.b));
    return Rico::de_confianca(marca + dentro.texto() + "[/color]");
}
Rico negrito(const Rico& dentro) { return "[b]" + dentro + "[/b]"; }

TextoRico& texto_rico(No& em, const Rico& texto, double tam, Cor cor, bool centro) {
    auto& t = em.criar<TextoRico>(texto.texto(), letra(tam, cor, 600), Fontes::texto(800));
    if (centro) t.alinhar(Alinhar::Centro);
    return t;
}

TextoRico& vazio(No& em, const Rico& texto) {
    return texto_rico(em.criar<Margem>(Quatro(10, 22)), texto, 13, APAGADO, true);
}

// Gives back the column rather than the text, so that a button added by the caller lands below
// both.
Coluna& vazio(No& em, Textura figura, const Rico& texto) {
    auto& c = em.criar<Margem>(Quatro(24, 20)).criar<Coluna>(10);
    auto& f = c.criar<Figura>(std::move(figura), Vec2(48, 48));
    f.encaixar(Encaixe::Centro, Encaixe::Preenche);
    f.opacidade = 0.75;
    texto_rico(c, texto, 14, APAGADO, true);
    return c;
}

// --- things to press ---

namespace {

// Room for a finger, and letters as large as those around it.
EstiloDeBotao::Ref para_dedos(const EstiloDeBotao::Ref& comum) {
    static std::map<EstiloDeBotao::Ref, EstiloDeBotao::Ref> feitos;
    auto& feito = feitos[comum];
    if (!feito) {
        EstiloDeBotao e = *comum;
        e.letra.tamanho = MENOR_NO_TELEFONE;
        // Faces other than the normal one are optional. An absent one becomes a null pointer here
        // and is skipped, so it stays absent.
        for (Fundo* f : {&e.normal, e.sobre ? &*e.sobre : nullptr, e.apertado ? &*e.apertado : nullptr,
                         e.aceso ? &*e.aceso : nullptr})
            if (f) f->margem.cima += 3, f->margem.baixo += 3;
        feito = EstiloDeBotao::novo(std::move(e));
    }
    return feito;
}

// The red style is dyed from the theme's plain button at the first call and then kept, so the
// theme must be ready by then. The others are taken from the theme at every call, and a tone
// without a case of its own gets the plain button.
EstiloDeBotao::Ref estilo_do_tom(Tom tom) {
    static const EstiloDeBotao::Ref perigo = [] {
        EstiloDeBotao e = *tema().botao;
        const auto tingir = [](Fundo f, Cor fundo, Cor luz) {
            f.caixa.fundo = fundo;
            // Only a face that has a light gets the new light and foot; a flat one merely changes
            // its ground.
            if (f.luz.a > 0) f.luz = luz, f.pe = "#3a0f2a";
            return f;
        };
        // Copies of the undyed faces, taken before `e.normal` is overwritten: hover and press are
        // dyed from these, not from a face that is already red. A theme without a pressed face
        // lends its normal one.
        const Fundo normal = e.normal, apertado = e.apertado.value_or(e.normal);
        e.normal = tingir(normal, "#8a2340", "#d84b5c");
        e.sobre = tingir(normal, "#a32a4b", "#f28a83");
        e.apertado = tingir(apertado, "#6b1a3d", "#d84b5c");
        return EstiloDeBotao::novo(std::move(e));
    }();
    switch (tom) {
        case Tom::Principal:
            return tema().botao_ouro;
        case Tom::Segundo:
            return tema().botao_azul;
        case Tom::Perigo:
            return perigo;
        default:
            return tema().botao;
    }
}
EstiloDeBotao::Ref estilo_de(Tom tom) {
    return em_toque() ? para_dedos(estilo_do_tom(tom)) : estilo_do_tom(tom);
}

// A row of tabs stands on a line that the chosen one covers.
class FilaDeAbas : public Fluxo {
  public:
    FilaDeAbas() : Fluxo(2) {}
    void desenhar(Pintor& p) override { p.ret({0, tamanho().y - 2, tamanho().x, 2}, ELEVADO); }
};

// The list that is chosen from by such a row: around it, or beside it when the row itself stays in view.
Rolagem* lista_de(const No& fila) {
    if (auto* lista = fila.acima<Rolagem>()) return lista;
    for (const No* em = fila.pai(); em; em = em->pai())
        for (const auto& f : em->filhos())
            if (auto* lista = dynamic_cast<Rolagem*>(f.get())) return lista;
    return nullptr;
}

// Every face has the same margins, so a tab keeps its size when it is touched or lit and its
// neighbours do not shift.
EstiloDeBotao::Ref estilo_da_aba(double lado) {
    const Letra l = letra(13, APAGADO, 700);
    const Quatro margem(lado, 6, lado, 8);
    const Fundo nada{.margem = margem};
    return EstiloDeBotao::novo(
        {.letra = l,
         .normal = nada,
         .sobre = nada,
         .apertado = nada,
         .aceso = Fundo{.caixa = {.fundo = ELEVADO}, .pe = OURO, .pe_altura = 2, .margem = margem},
         .cor_sobre = TEXTO,
         .cor_aceso = OURO});
}

}  // namespace

Botao& botao(No& em, std::string txt, std::function<void()> ao_apertar, Tom tom) {
    auto& b = em.criar<Botao>(std::move(txt), estilo_de(tom));
    b.apertou.ligar([] { clique(); });
    // An empty function is not linked, since calling one would throw. Callers that link their own
    // action later, such as `botao_certeza`, pass {} and still get the click.
    if (ao_apertar) b.apertou.ligar(std::move(ao_apertar));
    return b;
}

// Sets letters and margins on this button's style. A finger gets more: 12, 1.5, 6 becomes 15, 5.5,
// 9 on touch, which gives margins of 11 beside and 7.5 above.
Botao& estilo_btn(Botao& b, double fs, double pv, double ph) {
    if (em_toque()) fs = std::max(fs, MENOR_NO_TELEFONE), pv += 4, ph += 3;
    b.mudar_estilo([&](EstiloDeBotao& e) {
        e.letra.tamanho = fs;
        // The height of the foot is added below, so that the letters stay in the middle of the
        // face above it.
        const auto margem = [&](Fundo& f) { f.margem = {ph + 2, pv + 2, ph + 2, pv + 2 + f.pe_altura}; };
        margem(e.normal);
        for (auto* f : {&e.sobre, &e.apertado, &e.aceso, &e.desligado})
            if (*f) margem(**f);
    });
    return b;
}

namespace {

// A finger may miss it by a little.
class Cruz : public Botao {
  public:
    Cruz() : Botao("✕", estilo_de(Tom::Perigo)) {}
    // Only the area that answers to a press grows, by 12 on touch; the cross is drawn no larger.
    bool contem(Vec2 local) const override { return area().crescido(em_toque() ? 12 : 0).contem(local); }
};

}  // namespace

// Plays no sound of its own, unlike `botao`; `botao_x` adds the one for closing.
Botao& cruz(No& em, std::function<void()> fechar) {
    auto& b = em.criar<Cruz>();
    estilo_btn(b, 13, 1, 1);
    b.por_dica("Fechar");
    if (fechar) b.apertou.ligar(std::move(fechar));
    return b;
}

Botao& botao_x(Controle& painel, std::function<void()> fechar) {
    // The sound comes before `fechar`, and nothing is touched after it, because closing may take
    // the popup and this button along.
    auto& b = cruz(painel, [fechar = std::move(fechar)] {
        som().efeito("ui_close");
        if (fechar) fechar();
    });
    const double lado = em_toque() ? 32 : 26;
    b.por_minimo({lado, lado});
    b.prender({1, 0}, {-4, 4});
    b.ordem = 1;
    return b;
}

// The button's own text is its memory: while it shows `pergunta`, a press acts; otherwise the
// press asks and starts the clock. So `txt` and `pergunta` must differ, or the first press would
// already act. `acao` is called untested and must not be empty.
Botao& botao_certeza(No& em, std::string txt, std::string pergunta, std::function<void()> acao) {
    auto& b = botao(em, std::move(txt), {});
    b.apertou.ligar([&b, pergunta = std::move(pergunta), acao = std::move(acao)] {
        constexpr double PENSA_S = 3.5;  // who presses it much later has forgotten the question
        // The name is cleared before `acao` runs, because the action may rebuild the window and
        // destroy this button.
        if (b.texto() == pergunta) return b.nome.clear(), acao();
        b.nome = marcados::PERGUNTANDO;
        // Text and style are copied into the timer at this point, before the two lines below
        // replace them. Set up any later, the timer would bring back the question in red instead
        // of the old face.
        b.depois(PENSA_S, [&b, txt = b.texto(), estilo = EstiloDeBotao::novo(b.estilo())] {
            b.nome.clear();
            b.por_texto(txt);
            b.por_estilo(estilo);
        });
        b.por_texto(pergunta);
        b.por_estilo(estilo_de(Tom::Perigo));
    });
    return b;
}

namespace {

// Both styles are built once and shared. The plain one has a transparent edge as wide as the
// golden one, so choosing a card does not change its size.
EstiloDeBotao::Ref estilo_da_ficha(bool escolhida) {
    const auto face = [](Cor fundo, Cor borda) {
        return Fundo{.caixa = {.fundo = fundo, .borda = borda, .largura = 2}, .degrau = 1, .margem = {10, 8}};
    };
    static const auto comum = EstiloDeBotao::novo({.normal = face(ELEVADO.com_alfa(0.5), TRANSPARENTE),
                                                   .sobre = face(ELEVADO, TRANSPARENTE),
                                                   .apertado = face(SLOT, TRANSPARENTE),
                                                   .desligado = face(SLOT.com_alfa(0.4), TRANSPARENTE)});
    static const auto dourada =
        EstiloDeBotao::novo({.normal = face(misturar(FILL, OURO, 0.12).com_alfa(1), OURO)});
    return escolhida ? dourada : comum;
}

}  // namespace

// The members are set up in the order of their declaration, and each is created inside an earlier
// one: `linha` in `baixo`, the three columns in `linha`. Reordering them in the struct would use a
// reference before it is bound.
Ficha::Ficha(bool escolhida)
    : Botao("", estilo_da_ficha(escolhida)),
      baixo(criar<Coluna>(8)),
      linha(baixo.criar<Linha>(10)),
      figura(linha.criar<Coluna>()),
      texto(linha.criar<Coluna>(1, Alinhar::Centro)),
      valor(linha.criar<Coluna>(2, Alinhar::Centro)) {
    texto.crescer();
}

Ficha& ficha(No& em, bool escolhida, std::function<void()> ao_escolher) {
    auto& f = em.criar<Ficha>(escolhida);
    // Without a function nothing is linked, not even the click, so a card that only shows
    // something stays silent.
    if (ao_escolher) f.apertou.ligar([ao_escolher = std::move(ao_escolher)] { clique(), ao_escolher(); });
    return f;
}

namespace {

class BotaoDaAba : public Botao {
  public:
    BotaoDaAba(const Aba& aba, EstiloDeBotao::Ref estilo, std::function<void()> f)
        : Botao(aba.texto, std::move(estilo), std::move(f)), esperam_(aba.esperam) {
        if (aba.icone) por_icone(aba.icone, {20, 20});
        if (esperam_ > 0) por_minimo({minimo().x + AO_LADO_DO_NUMERO, 0});
    }
    void desenhar(Pintor& p) override {
        Botao::desenhar(p);
        // Drawn after the button itself, so that the number lies on top of its face.
        if (esperam_ > 0) numero_no_canto(p, area(), esperam_);
    }

  private:
    static constexpr double AO_LADO_DO_NUMERO = 22;  // so that the red spot hides none of its letters
    int esperam_;
};

}  // namespace

// Builds one button per entry and lights the one whose id equals `atual`; when none matches, none
// is lit. Pressing does not move the light, since the caller is expected to build the row anew.
Controle& abas(No& em, const std::vector<Aba>& lista, std::string_view atual,
               std::function<void(const std::string& id)> ao_trocar) {
    constexpr size_t MUITAS = 26;  // letters
    auto& fila = em.criar<FilaDeAbas>();
    size_t letras = 0;
    for (const Aba& aba : lista) letras += aba.texto.size();
    // On a phone that stands many have room in one row only when they move together.
    const bool juntas = em_toque() && palco().tamanho().x < palco().tamanho().y && letras > MUITAS;
    const auto estilo = estilo_da_aba(juntas ? 6 : 12);
    for (const Aba& aba : lista) {
        // `fila` may be held by reference because it owns the buttons, but the id is copied, as
        // `lista` belongs to the caller. Scrolling comes before `ao_trocar`, which may rebuild the
        // window and destroy the row.
        auto& b = fila.criar<BotaoDaAba>(aba, estilo, [&fila, ao_trocar, id = aba.id] {
            if (auto* lista = lista_de(fila)) lista->rolar_para({});  // another tab begins at its top
            ao_trocar(id);
        });
        b.acender(aba.id == atual);
    }
    return fila;
}

Fluxo& filtros(No& em, const std::vector<Aba>& lista, std::string_view atual,
               std::function<void(const std::string&)> ao_trocar) {
    auto& fila = em.criar<Fluxo>(4);
    for (const Aba& a : lista) {
        const bool este = a.id == atual;
        auto& f = ficha(fila, este, [ao_trocar, id = a.id] { ao_trocar(id); });
        f.mudar_estilo([](EstiloDeBotao& e) {
            for (Fundo* x : {&e.normal, e.sobre ? &*e.sobre : nullptr, e.apertado ? &*e.apertado : nullptr})
                if (x) x->margem = {em_toque() ? 10.0 : 4.0, em_toque() ? 8.0 : 4.0};
        });
        // The columns for picture and value stay empty here; without this, the gaps around them
        // would still widen each word.
        f.linha.por_vao(0);
        rot(f.texto.criar<Margem>(Quatro(6, 0)), a.texto, 13, este ? OURO : TEXTO, 700);
    }
    return fila;
}

Botao& BtnsBox::botao(std::string txt, std::function<void()> ao_apertar, Tom tom) {
    // `kit::` is needed: inside the class, plain `botao` means this very method.
    return estilo_btn(kit::botao(*this, std::move(txt), std::move(ao_apertar), tom), 12, 1.5, 6);
}

Campo& campo_win(No& em, std::string dica) {
    auto& c = em.criar<Campo>(std::move(dica));
    if (em_toque()) {
        EstiloDeCampo e = c.estilo();
        e.letra.tamanho = MENOR_NO_TELEFONE + 1;
        c.por_estilo(EstiloDeCampo::novo(std::move(e)));
    }
    return c;
}

double numero(const Campo& c) { return JS::num(Valor(c.texto())); }

// The two bounds are kept at different moments. The upper one holds at each keystroke, the lower
// one only on sending or leaving the field: with a minimum of 10, the "2" of "25" must be allowed
// to stand for a while. Only digits can be typed, so signs and fractions never arise.
Campo& campo_num(No& em, std::string nome, double valor, double minimo, double maximo) {
    auto& c = campo_win(em);
    c.nome = std::move(nome);
    c.por_maximo(12), c.por_signos("0123456789");
    // The first press takes hold of the whole number: what is typed stands in its place, not behind it.
    c.escutar([&c](Evento& e) {
        // A field that already has the focus handles the press as usual; only the press that
        // enters it selects everything.
        if (!e.clicou() || c.focado()) return;
        c.focar(), c.selecionar_tudo();
        e.consumir();
    });
    // `std::clamp` needs bounds in order, so a maximum below the minimum is lifted to it: with 1
    // and 0, the field starts at 1.
    c.comecar_com(JS::texto(std::clamp(valor, minimo, std::max(minimo, maximo))));
    // Tidies what was typed: "007" becomes "7", a lone "0" stays, and with a maximum of 50 "99"
    // becomes "50". Empty text is left alone so that the field can be cleared. Text that is
    // already right is not written again.
    c.mudou.ligar([&c, maximo](const std::string& t) {
        std::string digitos = t;
        while (digitos.size() > 1 && digitos[0] == '0') digitos.erase(0, 1);
        if (!digitos.empty() && JS::num(Valor(digitos)) > maximo) digitos = JS::texto(maximo);
        if (digitos != t) c.por_texto(digitos);
    });
    const auto firmar = [&c, minimo] {
        if (numero(c) < minimo) c.por_texto(JS::texto(minimo));
    };
    c.enviou.ligar([firmar](const std::string&) { firmar(); });
    c.focou.ligar([firmar](bool sim) {
        if (!sim) firmar();
    });
    return c;
}

// A field with four buttons that all go through `por`, which keeps the amount between 1 and
// `maximo`, writes it and tells it. With a maximum of 15, "+10" at 8 gives 15. A maximum below 1
// still leaves 1. `ao_mudar` is called untested and must not be empty.
Campo& quantidade(No& em, std::string nome, double valor, double maximo,
                  std::function<void(double)> ao_mudar) {
    auto& linha = em.criar<Linha>(4);
    // Created before the field so that it stands to its left; its action is linked further down,
    // once there is a field to read.
    auto& menos = estilo_btn(botao(linha, "−", {}), 14, 1, 5);
    auto& c = campo_num(linha, std::move(nome), valor, 1, maximo);
    c.por_texto(c.texto());  // who hears every change keeps it
    c.por_minimo({52, 0});
    // Tells at least 1, even while the field shows 0. The order of the arguments matters:
    // `std::max` keeps its first one when the second is not a number.
    const auto avisar = [&c, ao_mudar = std::move(ao_mudar)] { ao_mudar(std::max(1.0, numero(c))); };
    const auto por = [&c, maximo, avisar](double quanto) {
        c.por_texto(JS::texto(std::clamp(quanto, 1.0, std::max(1.0, maximo))));
        avisar();
    };
    menos.apertou.ligar([&c, por] { por(numero(c) - 1); });
    estilo_btn(botao(linha, "+", [&c, por] { por(numero(c) + 1); }), 14, 1, 5);
    estilo_btn(botao(linha, "+10", [&c, por] { por(numero(c) + 10); }), 12, 2, 4);
    estilo_btn(botao(linha, "Máx", [maximo, por] { por(maximo); }), 12, 2, 4);
    c.mudou.ligar([avisar](const std::string&) { avisar(); });
    return c;
}

// --- boxes and room ---

Controle& espaco(No& em, double h) { return em.criar<Espaco>(h); }

Controle& separador(No& em) {
    auto& p = em.criar<Painel>(Fundo{.caixa = {.fundo = ELEVADO}});
    p.por_minimo({0, 2});
    p.toques_passam = true;
    return p;
}

// Gives back the column inside the card, so that what the caller adds is stacked within its
// margins.
Coluna& cartao_v3(No& em, bool pronta) {
    auto& p = em.criar<Painel>(
        Fundo{.caixa = {.fundo = SLOT.com_alfa(0.45), .borda = pronta ? BOM : ELEVADO, .largura = 2},
              .degrau = 1,
              .margem = {12, 10}});
    p.toques_passam = true;
    return p.criar<Coluna>(6);
}

// The room kept free is a right margin of a wrapper around the grid; without it, the grid hangs
// directly in `em`.
Grade& grade_auto(No& em, double coluna_min, double vao, double reserva) {
    No& onde = reserva > 0 ? static_cast<No&>(em.criar<Margem>(Quatro(0, 0, reserva, 0))) : em;
    auto& g = onde.criar<Grade>(1, vao);
    g.por_coluna_minima(coluna_min);
    return g;
}

// --- how far, how much ---

namespace {

class BarraFina : public Controle {
  public:
    BarraFina(double fracao, Cor cor) : fracao_(std::clamp(fracao, 0.0, 1.0)), cor_(cor) {
        por_minimo({40, 8});
    }
    void desenhar(Pintor& p) override {
        // Snapped to the pixel grid, with the well set in by one unit on each side, so that the
        // thin edge stays sharp.
        const Ret fora = p.em_pixels(area()), poco = fora.crescido(-p.em_pixels(1));
        caixa_em_degraus(p, fora, 1, SLOT);
        // Rounded to whole units: a well 38 wide at 0.5 fills 19, while at 0.01 it gives 0.38,
        // rounds to 0 and draws no filling.
        const double cheio = std::round(poco.w * fracao_);
        if (cheio < 1) return;
        p.ret({poco.x, poco.y, cheio, poco.h}, cor_);
        p.ret({poco.x, poco.y, cheio, 2}, misturar(cor_, BRANCO, 0.35));
        p.ret({poco.x, poco.baixo() - 2, cheio, 2}, misturar(cor_, BORDA, 0.35));
    }

  private:
    double fracao_;
    Cor cor_;
};

// The amount follows the hero's record, which the server changes at any time.
class Carteira : public Linha {
  public:
    Carteira() : Linha(6) {
        criar<Figura>(textura("assets/ui/UI_ICONE_OURO_v01.png"), Vec2(24, 24));
        texto_ = &rot(*this, "", 15, OURO, 800);
        // Fills in the amount at once instead of at the next frame. It needs `texto_`, which is
        // why it comes last.
        ao_quadro(0);
    }
    void ao_quadro(double) override {
        const double tem = estado().character["currency"]["bronze"].real();
        // Stores the new amount and compares it with the old one in a single step, so the text is
        // written only when the amount changes, not at every frame.
        if (std::exchange(mostrado_, tem) != tem) texto_->por_texto(Moeda::fmt(tem));
    }

  private:
    Rotulo* texto_;
    // No real amount to begin with, so that even 0 counts as a change and gets written.
    double mostrado_ = -1;
};

// Works out the time left from the clock at every frame instead of counting frames, so a slow or
// skipped frame does not make it drift. `forma` is called from the constructor on and must not be
// null.
class Contagem : public Rotulo {
  public:
    Contagem(Letra l, double ate, std::string (*forma)(double ms), std::function<void()> ao_fim)
        : Rotulo("", std::move(l)), ate_(ate), forma_(forma) {
        // What was over before tells nobody: who builds its window anew then would do so for ever.
        if (falta() > 0) ao_fim_ = std::move(ao_fim);
        por_texto(forma_(falta()));
    }
    void ao_quadro(double) override {
        por_texto(forma_(falta()));
        if (falta() > 0 || !ao_fim_) return;
        // The function is moved out before it is called: it runs only once, and it lives on in a
        // local should it destroy this label.
        const auto fim = std::exchange(ao_fim_, {});
        fim();
    }

  private:
    // Milliseconds left, held at 0 once `ate` is past, so `forma` never gets a negative time.
    double falta() const { return std::max(0.0, ate_ - JS::agora()); }

    double ate_;
    std::string (*forma_)(double ms);
    std::function<void()> ao_fim_;
};

}  // namespace

Rotulo& contagem(No& em, double ate, std::string (*forma)(double ms), std::function<void()> ao_fim) {
    return em.criar<Contagem>(letra(13, OURO, 800), ate, forma, std::move(ao_fim));
}

Controle& barra_fina(No& em, double fracao, Cor cor) { return em.criar<BarraFina>(fracao, cor); }

// With `quer` at 1 or less there is only the tick or the dot. Above that comes the count, and a
// bar as long as it is not done: 3 of 10 shows "3/10" and a bar at 0.3. The early return also
// keeps a `quer` of 0 away from the division.
void objetivo(No& em, std::string txt, double tem, double quer, double tam) {
    const bool feito = tem >= quer;
    const Cor cor = feito ? BOM : TEXTO;
    auto& tudo = em.criar<Coluna>(3);
    auto& linha = tudo.criar<Linha>(6);
    auto& sinal = rot(linha, feito ? "✔" : "•", tam, cor, 800);
    sinal.por_minimo({tam, 0});
    sinal.encaixar(Encaixe::Preenche, Encaixe::Inicio);
    auto& t = rot(linha, std::move(txt), tam, cor, 600);
    t.quebrar(), t.crescer();
    if (quer <= 1) return;
    rot(linha, frase("%s/%s", fmt(tem), fmt(quer)), tam, feito ? BOM : CIANO, 800)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    // The bar is set in by the width of the sign plus the gap of the row, 13 + 6 = 19 by default,
    // so that it begins below the text.
    if (!feito) barra_fina(tudo.criar<Margem>(Quatro(tam + 6, 0, 0, 0)), tem / quer).por_minimo({40, 6});
}

Controle& dinheiro(No& em, double quanto, double tam) {
    auto& linha = em.criar<Linha>(4);
    linha.criar<Figura>(textura("assets/ui/UI_ICONE_OURO_v01.png"), Vec2(tam + 3, tam + 3));
    rot(linha, Moeda::milhar(quanto), tam, OURO, 800);
    return linha;
}

Controle& carteira(No& em) { return em.criar<Carteira>(); }

// --- things of the bag ---

Textura tex_item(std::string_view id) { return tex(RegrasItens::def(id)["icon"]); }

// Fills a place from the stack and from the definition of its id. The press is linked before
// anything else, so an empty place can be pressed too.
SlotItem& slot_item(No& em, const Valor& it, double tam, std::function<void()> ao_apertar, Textura vazio_ic) {
    auto& s = em.criar<SlotItem>(tam);
    if (ao_apertar) s.apertou.ligar(std::move(ao_apertar));
    const std::string id = it["id"].texto();
    const Valor def = id.empty() ? Valor() : RegrasItens::def(id);
    // An empty id and one without a definition are treated alike: the place counts as empty and
    // shows the faint picture, if one was given.
    if (def.nulo()) {
        s.icone = std::move(vazio_ic);
        s.apagado = static_cast<bool>(s.icone);
        return s;
    }
    const Valor& meta = it["meta"];
    s.item = true;
    // Only things that are equipped have a rarity here. That of the single piece goes before that
    // of its kind, and "Comum" stands in when neither has one.
    if (def["use"].vista() == "equip") s.raridade = JS::ou(JS::ou(meta["rarity"], def["rarity"]), "Comum");
    s.icone = tex(JS::ou(meta["box"], def["icon"]));
    // The corner holds one number, and `mel` goes before the amount: `mel` 3 shows "+3" whatever
    // the amount. Otherwise 5 shows "5". A single thing shows "1" only if it has no `meta` and its
    // kind can be stacked, else the corner stays empty.
    const double qtd = RegrasItens::quantos(it), mel = JS::ou(meta["mel"], 0);
    if (mel != 0)
        s.canto = "+" + fmt(mel);
    else if (qtd > 1 || (!meta.eh_dic() && RegrasItens::pilha(id) > 1))
        s.canto = fmt(qtd);
    s.por_dica(def["name"].texto());
    return s;
}

// A path under "assets/" is used as it is. Any other text is a name, looked up among the props
// first and the icons second, so a prop hides an icon of the same name. Empty input and names
// without an image give an empty texture.
Textura tex(const Valor& caminho) {
    std::string c = caminho.texto();
    if (c.empty()) return {};
    if (!c.starts_with("assets/")) {
        const Valor imagem = dados().obter("assets_catalog")["props"][c]["image"];
        c = JS::ou(imagem, dados().obter("icons")["icons"][c]["image"]).texto();
    }
    return c.empty() ? Textura() : textura(c);
}

}  // namespace kit
