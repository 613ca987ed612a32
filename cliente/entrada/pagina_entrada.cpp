/*
 * Gives the entry pages their common ground: it sorts the window into shapes, builds and rebuilds
 * the page, and makes the panels, stages, error line and footer that a `montar` puts together.
 * Entering connects to the window's size and then builds the page. After that a change of shape
 * rebuilds it, while a change of size alone just runs the fitting functions kept in `ajustaveis_`.
 * Those and `erro_` belong to the tree that was built last.
 */
#include "cliente/entrada/pagina_entrada.h"

#include <algorithm>
#include <cmath>

#include "cliente/rede/rede.h"
#include "comum/js.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr double BAIXA = 430;    // points of height up to which pages leave out what they can
constexpr double DEITADA = 540;  // and up to which a stage is too small to read
constexpr double LARGURA_DO_CARTAO = 440, LARGURA_DO_BAIXO = 560;
constexpr double BEIRA = 14;  // between a panel and the edge of the window
constexpr double LARGURA_EM_PE = 440;
constexpr double AO_LADO = 0.07;  // of the window's width, between such a panel and the edge

void cada_controle(No& no, const std::function<void(No&)>& f) {
    f(no);
    for (const auto& filho : no.filhos()) cada_controle(*filho, f);
}

}  // namespace

bool PaginaEntrada::baixa() { return palco().tamanho().y <= BAIXA; }
// A window of 390 by 844 stands, as 844 is more than 468; one of 844 by 390 is both `baixa` and
// `deitada`.
bool PaginaEntrada::em_pe() { return palco().tamanho().y > 1.2 * palco().tamanho().x; }
bool PaginaEntrada::deitada() { return !em_pe() && palco().tamanho().y <= DEITADA; }

void PaginaEntrada::ao_entrar() {
    cobrir();
    palco().redimensionou.ligar(vida(), [this] {
        // Rebuilding throws away what was typed, so it waits until one of the three answers
        // differs from those noted when the page was built.
        if (forma_ != std::array{baixa(), em_pe(), deitada()}) refazer();
        ajustar_tudo();
    });
    refazer();
}

void PaginaEntrada::refazer() {
    forma_ = {baixa(), em_pe(), deitada()};
    liberar_filhos();
    // The old fittings must go before `montar` adds new ones; cleared after it, the new stages
    // would no longer follow the window.
    ajustaveis_.clear();
    montar();
}

void PaginaEntrada::erro(const std::string& msg, Campo* foco) {
    if (erro_) erro_->por_texto(msg);
    if (!foco) return;
    foco->focar();
    // Whoever mends it needs not be told any longer.
    foco->mudou.ligar(vida(), [this](const std::string&) {
        if (erro_) erro_->por_texto("");
    });
}

void PaginaEntrada::ocupado(bool sim) {
    ocupada_ = sim;
    cada_controle(*this, [sim](No& no) {
        if (auto* b = dynamic_cast<Botao*>(&no)) b->por_ativo(!sim);
        if (auto* c = dynamic_cast<Campo*>(&no)) c->por_editavel(!sim);
    });
}

// --- what pages are laid out on ---

void PaginaEntrada::ajustar(Controle& c, std::function<void(Controle&, Vec2)> como) {
    // Fits at once, so the control has its place before any resize; `como` must be called here,
    // before it is moved away.
    como(c, palco().tamanho());
    ajustaveis_.push_back({&c, std::move(como)});
}

void PaginaEntrada::ajustar_tudo() {
    // A control may be gone before the page is; its `Ref` is then empty and it is passed over.
    for (const Ajustavel& a : ajustaveis_)
        if (a.o_que) a.como(*a.o_que, palco().tamanho());
}

Coluna& PaginaEntrada::coluna_central(double largura, bool ao_lado) {
    auto& rolagem = Estilo::mesa(*this).criar<Rolagem>();
    rolagem.cobrir();
    auto& meio = rolagem.criar<Coluna>(0, Alinhar::Centro);
    auto& coluna = meio.criar<Coluna>(0);
    // On a window 390 wide a panel of 440 shrinks to 362, which leaves 14 at both sides.
    coluna.por_minimo({std::min(largura, palco().tamanho().x - 2 * BEIRA), 0});
    coluna.encaixar(ao_lado ? Encaixe::Fim : Encaixe::Centro, Encaixe::Inicio);
    if (ao_lado) rolagem.cobrir({0, 0, palco().tamanho().x * AO_LADO, 0});
    return coluna;
}

Coluna& PaginaEntrada::cartao(const std::string& titulo) {
    auto& fora = coluna_central(baixa() ? LARGURA_DO_BAIXO : LARGURA_DO_CARTAO);
    auto& dentro = Estilo::cartao(fora);
    Estilo::rot(dentro, utf8::maiusculas(titulo), 26, TITULO, Estilo::cin(900, 2), Alinhar::Centro, false,
                true);
    Estilo::divisa(dentro);
    return dentro;
}

Controle& PaginaEntrada::estagio(Vec2 desenho) {
    auto& c = criar<Controle>();
    ajustar(c, [=](Controle& o, Vec2 janela) { Estilo::ajustar(o, desenho, janela); });
    return c;
}

Controle& PaginaEntrada::estagio_em_pe() {
    auto& c = criar<Controle>();
    ajustar(c, [](Controle& o, Vec2 janela) {
        // A window of 390 by 844 gives k = 0.886 and a place of 440 by 952; scaled by k, that
        // fills the window again.
        const double k = janela.x / LARGURA_EM_PE;
        o.escala = {k, k};
        o.por_lugar(Ret({}, janela / k));
    });
    return c;
}

Coluna& PaginaEntrada::estagio_deitado() {
    auto& c = criar<Coluna>(6);
    c.cobrir({16, 8});
    return c;
}

void PaginaEntrada::escurecer(double forca) {
    entrada.mostrar_veu(false);
    Estilo::vinheta(*this, forca);
}

Rotulo& PaginaEntrada::linha_de_erro(No& em) {
    auto& l = Estilo::rot(em, "", 13, RUIM, Estilo::nun(800), Alinhar::Centro, true);
    Letra letra = l.letra();  // on a phone held sideways it stands on the painting
    letra.contorno = BORDA, letra.contorno_largura = 2.5;
    l.por_letra(std::move(letra));
    // Room for one line is kept while there is no error, so what lies below does not jump when one
    // comes.
    l.por_minimo({0, 18});
    erro_ = &l;
    return l;
}

void PaginaEntrada::rodape(No& em, bool com_troca, const char* antes) {
    // Where lines break, a dot would hang at the end of one.
    const bool em_linhas = em_pe();
    auto& f = em.criar<Fluxo>(em_linhas ? 22 : 6, 0, Alinhar::Centro);
    f.cobrir();
    const auto parte = [&] {
        // The dot goes before a part, and just where something stands already, so the row neither
        // begins nor ends with one.
        if (!em_linhas && !f.filhos().empty()) Estilo::rot(f, "·", 13, APAGADO, Estilo::nun(800));
    };
    const auto texto = [&](const std::string& t) {
        parte();
        Estilo::rot(f, t, 13, TEXTO, Estilo::nun(600), Alinhar::Inicio, false, true);
    };
    const auto link = [&](const char* t, std::function<void()> acao) {
        parte();
        Estilo::btn_link(f, t, std::move(acao));
    };
    const Valor& conta = rede().conta;
    const bool convidado = JS::v(conta["convidado"]);
    if (antes) texto(antes);
    if (com_troca && !TelaEntrada::lados().nulo())
        link("Trocar de lado", [this] { entrada.trocar_de_lado(); });
    if (com_troca && convidado)
        link("Criar conta (guardar estes personagens)", [this] { entrada.converter(); });
    texto(convidado ? "Conta de convidado" : JS::texto(conta["email"]));
    link("Sair da conta", [this] { entrada.iniciar(entrada.querer_sair()); });
    // On a phone's side a second line would cover the buttons.
    if (const char* volta = deitada() ? nullptr : entrada.de_sempre())
        link(volta, [this] { entrada.voltar_ao_de_sempre(); });
}
