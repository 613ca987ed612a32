/*
 * Shows the heroes of one side with one of them chosen, and lets the player enter the world, take
 * another, make a new one or delete the chosen one. `montar` picks a layout, and the three share
 * `titulo`, `lista`, `fileira` and `ficha`. The choice outlives the page in `entrada.escolhido`:
 * `escolher` writes it and asks for the heroes anew, and the constructor finds the hero again by
 * it. Deletion goes from a question laid over the page to a request to the server, and from there
 * back to `entrada.personagens()`.
 */
#include "cliente/entrada/pagina_personagens.h"

#include <algorithm>

#include "cliente/base/tela.h"
#include "cliente/entrada/pagina_criacao.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"

using namespace kit;

namespace {

constexpr Vec2 DESENHO(1280, 720);
constexpr size_t NA_FRENTE = 3;  // heroes that stand there
constexpr int NOME_MAX = 40;

// 3 stands in when the data name no limit.
int por_conta() { return static_cast<int>(JS::ou(dados().obter("servidor")["personagem"]["porConta"], 3)); }

std::string nome_do_lado(const Valor& lado) { return JS::ou(lado["titulo"], lado["nome"]).texto(); }

}  // namespace

std::string PaginaPersonagens::nome_da_classe(const Valor& id) {
    return JS::ou(RegrasClasses::cls(id.vista())["name"], id).texto();
}

// The list is moved into `daqui_`, so `escolhido_` must be read from the member, which has to be
// declared before it. The first hero is the fallback: if `entrada.escolhido` names one that is not
// here, say a deleted one, the first stays chosen, and its id is written back.
PaginaPersonagens::PaginaPersonagens(TelaEntrada& entrada, Valor daqui, int na_conta)
    : PaginaEntrada(entrada), daqui_(std::move(daqui)), escolhido_(daqui_[0]), na_conta_(na_conta) {
    for (const Valor& p : daqui_.elementos())
        if (p["id"].inteiro() == entrada.escolhido) escolhido_ = p;
    entrada.escolhido = escolhido_["id"].inteiro();
}

void PaginaPersonagens::escolher(const Valor& p) {
    // Pressing the one that is chosen already loads nothing anew.
    if (p["id"] == escolhido_["id"]) return;
    entrada.escolhido = p["id"].inteiro();
    iniciar(entrada.personagens());
}

void PaginaPersonagens::montar() {
    escurecer(0.7);
    em_pe() ? montar_em_pe() : deitada() ? montar_deitado() : montar_largo();
}

void PaginaPersonagens::montar_largo() {
    auto& e = estagio(DESENHO);
    Estilo::pedestal(e, {640, 604}, 7, 640);
    fileira(e, {640, 610}, 1, 196);
    auto& cima = e.criar<Controle>();
    cima.por_lugar({0, 18, DESENHO.x, 60});
    titulo(cima, 34);

    auto& esquerda = e.criar<Coluna>(8);
    esquerda.por_lugar({28, 100, 268, 0});
    lista(esquerda);

    auto& direita = e.criar<Controle>();
    direita.por_lugar({DESENHO.x - 328, 100, 300, 0});
    auto& cartao = Estilo::cartao(direita);
    cartao.por_minimo({252, 0});
    ficha(cartao);

    auto& pe = e.criar<Controle>();
    pe.por_lugar({0, DESENHO.y - 42, DESENHO.x, 30});
    rodape(pe, true);
}

void PaginaPersonagens::montar_em_pe() {
    auto& e = estagio_em_pe();
    auto& tudo = e.criar<Coluna>(10);
    tudo.cobrir({14, 16});
    auto& cima = tudo.criar<Controle>();
    cima.por_minimo({0, 44});
    titulo(cima, 22);
    auto& espaco = tudo.criar<Controle>();
    espaco.crescer(0, 1);
    // On a short phone the heroes are smaller, so that all below them stays on the screen.
    constexpr double O_RESTO = 330, UMA_LINHA = 53, PES = 210, NOME = 40;
    // The line for a new hero counts too, by the same test as in `lista`. With three lines on a
    // window 667 high, (667 - 330 - 159 - 40) / 210 gives k = 0.66 and puts the feet at 138; k
    // stays between 0.4 and 1.
    const double linhas = static_cast<double>(daqui_.tamanho()) + (na_conta_ < por_conta() ? 1 : 0),
                 k = std::clamp((palco().tamanho().y - O_RESTO - linhas * UMA_LINHA - NOME) / PES, 0.4, 1.0);
    const Vec2 pes(206, PES * k);
    espaco.por_minimo({0, pes.y + NOME});
    auto& herois = espaco.criar<Controle>();
    herois.por_minimo({412, pes.y + NOME});
    // Held at the bottom middle of a space that can grow, so spare height goes above the heroes.
    herois.prender({0.5, 1});
    Estilo::pedestal(herois, pes - Vec2(0, 6), 5 * k, 408 * k);
    fileira(herois, pes, 0.9 * k, 128 * k);
    lista(tudo.criar<Coluna>(6));
    ficha(Estilo::cartao(tudo));
    rodape(tudo, true);
}

void PaginaPersonagens::montar_deitado() {
    constexpr double MENOR = 190, MAIOR = 250, FILEIRA = 420, VAO = 12;
    auto& tudo = estagio_deitado();
    auto& cima = tudo.criar<Controle>();
    cima.por_minimo({0, 36});
    titulo(cima, 22);
    auto& meio = tudo.criar<Linha>(VAO);
    meio.crescer(0, 1);
    // Each side column takes 27% of the window, but no less than 190 and no more than 250: 228 on
    // 844 points, 190 on 667.
    const double janela = palco().tamanho().x, lado = std::clamp(janela * 0.27, MENOR, MAIOR);
    const auto ao_lado = [&]() -> Coluna& {
        auto& rolagem = meio.criar<Rolagem>();
        rolagem.por_minimo({lado, 0});
        return rolagem.criar<Coluna>(6);
    };
    lista(ao_lado());

    auto& espaco = meio.criar<Controle>();
    espaco.crescer();
    // The row gets what both columns and 48 points for gaps leave: at 844 wide that is 340 / 420 =
    // 0.81, and on wider windows 0.85 is the limit.
    const double k = std::min(0.85, (janela - 2 * lado - 4 * VAO) / FILEIRA);
    auto& herois = espaco.criar<Controle>();
    herois.por_minimo({FILEIRA * k, 250});
    herois.prender({0.5, 1});
    const Vec2 pes(FILEIRA * k / 2, 200);
    Estilo::pedestal(herois, pes - Vec2(0, 6), 5 * k, FILEIRA * k);
    fileira(herois, pes, k, 135 * k);

    ficha(Estilo::cartao(ao_lado()));
    rodape(tudo, true);
}

void PaginaPersonagens::titulo(No& em, double tam) {
    auto& l = em.criar<Linha>(12);
    l.prender({0.5, 0.5});
    if (const std::string& lado = entrada.lado; !lado.empty() && !TelaEntrada::lados().nulo())
        l.criar<Figura>(Estilo::tex("entrada_emblema_" + lado + ".png"), Vec2(48, 48));
    Estilo::rot(l, "ESCOLHA O SEU HERÓI", tam, TITULO, Estilo::cin(900, 2), Alinhar::Centro, false, true);
}

void PaginaPersonagens::lista(Coluna& em) {
    for (const Valor& p : daqui_.elementos())
        Estilo::linha(em,
                      {.icone = Estilo::icone_classe(p["classe"].vista()),
                       .nome = p["nome"].texto(),
                       .sub = frase("Nv %d · %s", p["nivel"], nome_da_classe(p["classe"])),
                       .ligado = p["id"] == escolhido_["id"]},
                      [this, p] { escolher(p); });
    // The limit is for the account, not for the side: with 3 allowed, two heroes here and one on
    // the other side leave no line for a new one.
    if (const int cabem = por_conta(); na_conta_ < cabem)
        Estilo::linha(em, {.nome = "+ Novo personagem", .sub = frase("%d de %d na conta", na_conta_, cabem)},
                      [this] { entrada.mostrar<PaginaCriacao>(false, na_conta_); });
}

// The chosen one in the middle, the next two beside it, a little farther away.
void PaginaPersonagens::fileira(No& em, Vec2 pes, double k, double ao_lado) {
    // The chosen one is put in first and skipped in the loop, so it does not stand there twice;
    // with fewer than three heroes, places stay empty.
    std::vector<Valor> na_frente{escolhido_};
    for (const Valor& p : daqui_.elementos())
        if (na_frente.size() < NA_FRENTE && p["id"] != escolhido_["id"]) na_frente.push_back(p);
    // Counts down so that the chosen one, index 0, is added last, after its neighbours. The test
    // comes before the step, which lets an unsigned index stop at 0.
    for (size_t i = na_frente.size(); i-- > 0;) {
        const Valor p = na_frente[i];
        const bool meio = i == 0;
        const double escala = (meio ? 6.4 : 4.8) * k;
        const Vec2 onde = pes + Vec2(meio ? 0 : i == 1 ? -ao_lado : ao_lado, meio ? 0 : -22 * k);
        Estilo::heroi(em, p["classe"].vista(), onde, escala, p["nivel"].real(1));

        auto& area = em.criar<Controle>();
        // The feet are at the bottom middle of this area: at k = 1 it is about 154 by 205 for the
        // middle hero and 115 by 154 for the others.
        const double largura = 24 * escala, altura = 32 * escala;
        area.por_lugar({onde.x - largura / 2, onde.y - altura, largura, altura});
        if (!meio) {
            area.seta = Palco::Seta::Mao;
            area.ao_tocar([this, p] { escolher(p); });
        }
        const double tam = meio ? 17 : 13;
        auto& nome =
            em.criar<Rotulo>(frase("%s · Nv %d", p["nome"], p["nivel"]), Letra{.fonte = Estilo::nun(800),
                                                                               .tamanho = tam,
                                                                               .cor = meio ? TITULO : TEXTO,
                                                                               .contorno = BORDA,
                                                                               .contorno_largura = 2.5});
        nome.alinhar(Alinhar::Centro);
        nome.por_lugar({onde.x - 110, onde.y + 10, 220, 0});
    }
}

void PaginaPersonagens::ficha(Coluna& em) {
    const Valor lados = TelaEntrada::lados();
    const Valor& lado = lados[entrada.lado];
    const std::string classe = nome_da_classe(escolhido_["classe"]);
    Estilo::rot(em, escolhido_["nome"].texto(), 25, TITULO, Estilo::cin(900, 1), Alinhar::Centro, false,
                true);
    Estilo::rot(em, lados.nulo() ? classe : frase("%s · %s", classe, nome_do_lado(lado)), 13, CIANO,
                Estilo::nun(700), Alinhar::Centro);
    // Left out on touch screens, where the level can still be read in `lista` and under the hero.
    if (!em_toque()) {
        Estilo::divisa(em);
        const auto linha = [&](const char* que, const std::string& qual) {
            auto& l = em.criar<Linha>(8);
            Estilo::rot(l, que, 13, APAGADO, Estilo::nun(700)).crescer();
            Estilo::rot(l, qual, 13, TEXTO, Estilo::nun(800));
        };
        linha("Nível", JS::texto(escolhido_["nivel"]));
        linha("Classe", classe);
        if (!lados.nulo() && escolhido_["faccao"].nulo())
            linha("Lado", frase("passa para %s ao entrar", JS::ou(lado["nome"], Valor(entrada.lado))));
    }
    linha_de_erro(em);
    Estilo::btn_ouro(
        em, "JOGAR", [this] { entrada.entrar(escolhido_["id"].inteiro()); }, 22);
    Estilo::btn_link(
        em, "Apagar personagem", [this] { confirmar_apagar(); }, 12, APAGADO);
}

// --- deletion ---

void PaginaPersonagens::confirmar_apagar() {
    auto& veu = criar<Painel>(Fundo{.caixa = {.fundo = BORDA.com_alfa(0.7)}});
    veu.cobrir();
    pergunta_ = &veu;
    auto& c = Estilo::cartao(Estilo::mesa(veu.criar<Controle>()));
    // `c` is the inner column, but size and place belong to the frame around it. The cast is
    // unchecked, so the parent that `Estilo::cartao` gives it must remain a `Controle`.
    auto& painel = static_cast<Controle&>(*c.pai());
    painel.por_minimo({std::min(420.0, palco().tamanho().x - 28), 140});
    painel.prender({0.5, 0.5});
    Estilo::rot(c, "Apagar personagem", 19, TITULO, Estilo::cin(900, 1), Alinhar::Centro);
    Estilo::rot(
        c, frase("Para apagar %s, digite o nome do personagem. Não dá para desfazer.", escolhido_["nome"]),
        13, TEXTO, Estilo::nun(600), Alinhar::Centro, true);
    auto& campo = Estilo::campo(c, "", false, NOME_MAX, "nome do personagem");
    const auto confirmar = [this, &campo] {
        // Read before the veil goes, since the field lies on it. The name must match to the
        // letter, capitals too; anything else closes the question and deletes nothing.
        const bool certo = campo.edit->texto() == escolhido_["nome"].vista();
        pergunta_->liberar();
        if (certo) iniciar(apagar());
    };
    campo.edit->enviou.ligar(vida(), [confirmar](const std::string&) { confirmar(); });
    auto& botoes = c.criar<Linha>(10);
    Estilo::btn_contorno(botoes, "Cancelar", [this] { pergunta_->liberar(); }).crescer();
    Estilo::clicar(kit::botao(botoes, "Apagar", {}, Tom::Perigo), confirmar);
    campo.edit->focar();
}

Tarefa<void> PaginaPersonagens::apagar() {
    co_await entrada.religar();
    const Valor quem = dic({{"id", escolhido_["id"]}});
    const Valor r = co_await rede().pedir("pers:apagar", quem);
    // On an error the page stays and the reason goes into the line that `ficha` made. Otherwise
    // the heroes are asked for again: `daqui_` is not changed here, and if `entrada.escolhido`
    // still names the deleted one, the constructor falls back to the first.
    if (r["erro"].eh_texto())
        erro(r["erro"].texto());
    else
        co_await entrada.personagens();
}
