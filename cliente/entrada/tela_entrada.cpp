/*
 * Leads the player from the start into the world: `conectar` reaches a server, takes up a
 * remembered account and goes on to the heroes, or else to the account page. From there `entrar`
 * renews the line if needed, sets the clock, brings the game data up to date and reports `entrou`.
 * The steps are coroutines that share `pagina_`, `lado` and `url_`, and a page may be replaced
 * during any wait. The address and the server named to `Sessoes` have to change together.
 */
#include "cliente/entrada/tela_entrada.h"

#include <cstdio>
#include <random>

#include "cliente/entrada/carregando.h"
#include "cliente/entrada/estilo.h"
#include "cliente/entrada/pad_da_entrada.h"
#include "cliente/entrada/pagina_conexao.h"
#include "cliente/entrada/pagina_conta.h"
#include "cliente/entrada/pagina_criacao.h"
#include "cliente/entrada/pagina_despedida.h"
#include "cliente/entrada/pagina_lados.h"
#include "cliente/entrada/pagina_personagens.h"
#include "cliente/entrada/sessoes.h"
#include "cliente/rede/rede.h"
#include "cliente/rede/tabelas.h"
#include "cliente/servidor_proprio.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/regras/contas/prazos_da_conta.h"
#include "comum/texto.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr const char* ENDERECO_SALVO = "servidor_url.txt";
constexpr std::string_view ENDERECO_DA_MAQUINA = "ws://localhost:8080";
constexpr const char* SEM_CONEXAO = "Sem conexão com o servidor.";
// Seconds to go on trying: the first when a hero is about to enter, the second when the screen
// opens in order to go straight back into the world.
constexpr double RELIGAR_S = 20, VOLTAR_S = 30;
// The server that came with another game on this machine needs a moment to open the world.
constexpr double PROPRIO_S = 40, OLHAR_DE_NOVO_S = 0.2;

// Where a game without a world of its own plays.
std::string do_jogo() { return JS::ou(dados().motor()["cliente"]["servidorUrl"], ENDERECO_DA_MAQUINA); }

// "" when it is that of the usual server. The world on this machine has another one at every start.
std::string fora_do_usual(const std::string& endereco) {
    // The usual address turns into "", or the sessions of the world on this machine would be filed
    // under a new name at every start.
    const ServidorProprio* proprio = ServidorProprio::deste_jogo();
    return endereco == (proprio ? proprio->endereco() : do_jogo()) ? "" : endereco;
}

void registro(const std::string& linha) { std::printf("[orvanth] %s\n", linha.c_str()), std::fflush(stdout); }

}  // namespace

TelaEntrada::TelaEntrada(Argumentos argumentos, Volta volta)
    : lado(volta.lado), argumentos_(std::move(argumentos)), volta_(std::move(volta)) {
    // Has to come before `conectar`, which asks whether an account is in use at this server.
    Sessoes::em(fora_do_usual(endereco_dito(argumentos_)));
}

void TelaEntrada::ao_entrar() {
    nome = "TelaEntrada";
    cobrir();
    fundo_ = &Estilo::fundo(*this);
    criar<PadDaEntrada>();
    som().clima("");
    som().lugar({.cena = "titulo"});
    iniciar(conectar());
}

// `pagina_` names the new page before it joins the tree, so whatever runs on joining already finds
// it there.
PaginaEntrada& TelaEntrada::por_pagina(std::unique_ptr<PaginaEntrada> nova) {
    if (pagina_) pagina_->liberar();
    pagina_ = nova.get();
    mostrar_veu(true);
    return juntar(std::move(nova));
}

// The veil is the second child of the background, so this depends on the order in which
// `Estilo::fundo` builds it.
void TelaEntrada::mostrar_veu(bool sim) { static_cast<Controle&>(*fundo_->filhos()[1]).mostrar(sim); }

// Null means a game without sides: `personagens` then asks for none and lists every hero.
Valor TelaEntrada::lados() {
    const Valor faccoes = dados().obter("game")["faccoes"];
    return faccoes["ativo"].logico() ? faccoes["lista"] : Valor();
}

// Asks token by token, in the stored order, until an answer is something other than expired.
// Another error ends the search too, for it does not say that the session is unknown. The last
// answer is returned: after two expired tokens, that of the second; without any token, a null
// value, which holds no error.
Tarefa<Valor> TelaEntrada::retomar() {
    const std::vector<std::string> todas = Sessoes::todas();
    Valor r;
    for (const std::string& token : todas) {
        const Valor quem = dic({{"token", token}});
        r = co_await rede().pedir("sessao", quem);
        if (JS::v(r["expirada"])) continue;
        if (!r["erro"].eh_texto()) {
            rede().conta = JS::ou(r["conta"], dic());
            Sessoes::guardar(token);
        }
        break;
    }
    co_return r;
}

// --- the line to the server ---

std::string TelaEntrada::endereco_dito(const Argumentos& argumentos) {
    // The argument goes before the environment, and this before the saved file; "" if none of them
    // names a server.
    if (const std::string dito = argumentos.valor("servidor-url"); !dito.empty()) return dito;
    if (const std::string dito = ambiente("ORV_SERVIDOR"); !dito.empty()) return dito;
    return endereco_salvo();
}

std::string TelaEntrada::endereco_salvo() {
    return std::string(texto::aparado(ler_arquivo(no_usuario(ENDERECO_SALVO)).value_or("")));
}

// `url_` wins once it is set. The result is "" only in a game with a world of its own, and the
// callers read it as a sign to use that world.
std::string TelaEntrada::endereco() const {
    if (!url_.empty()) return url_;
    if (const std::string dito = endereco_dito(argumentos_); !dito.empty()) return dito;
    if (ServidorProprio::deste_jogo()) return "";
    return do_jogo();
}

// The file is written before `endereco_dito` is asked, since that may read it again. Side and
// chosen hero belong to the former server, so they are dropped. The line has to be cut as well:
// `alcancar` is content with any that stands.
void TelaEntrada::usar_endereco(std::string endereco) {
    endereco = fora_do_usual(endereco);
    gravar_arquivo(no_usuario(ENDERECO_SALVO), endereco);
    url_ = std::move(endereco);
    Sessoes::em(url_.empty() ? fora_do_usual(endereco_dito(argumentos_)) : url_);
    lado.clear(), escolhido = -1;
    rede().desconectar();
}

// Gives the label for the way back, or nullptr where there is nothing to go back from. An address
// that comes only from the argument or the environment gets none, for emptying the file would not
// change it.
const char* TelaEntrada::de_sempre() const {
    const std::string dito = fora_do_usual(endereco_salvo());
    if (dito.empty() || dito != endereco()) return nullptr;
    return ServidorProprio::deste_jogo() ? "Voltar ao mundo deste computador"
                                         : "Voltar ao servidor de sempre";
}

void TelaEntrada::voltar_ao_de_sempre() {
    usar_endereco("");
    iniciar(conectar());
}

// Why there is no world on this machine; "" for all other reasons.
std::string TelaEntrada::problema() const {
    const ServidorProprio* proprio = ServidorProprio::deste_jogo();
    return proprio && endereco().empty() ? proprio->problema() : "";
}

// The line itself. With `tentando_s` it tries again for so long: the server may be starting anew.
Tarefa<bool> TelaEntrada::alcancar(double tentando_s) {
    if (rede().conectado()) co_return true;
    // Holds on to the address that is tried, so that the checks after the wait speak of the same
    // one.
    url_ = endereco();
    bool ligada = false;
    if (!url_.empty())
        ligada = tentando_s > 0 ? co_await rede().conectar_tentando(url_, tentando_s)
                                : co_await rede().conectar(url_);
    // Earlier games stored where their own world was: it is there no more.
    const ServidorProprio* proprio = ServidorProprio::deste_jogo();
    // Once the old address is dropped, `endereco` gives "" unless the argument or the environment
    // names a server, and the next line goes on to the world on this machine.
    if (!ligada && proprio && url_ == endereco_salvo() && ServidorProprio::parece_de_um(url_))
        usar_endereco("");
    if (!ligada && endereco().empty()) ligada = co_await alcancar_o_proprio();
    // `proprio` is not null where it is used here, as an empty address occurs only in a game that
    // has one.
    const std::string onde = endereco().empty() ? proprio->endereco() : url_, nao = problema();
    registro(ligada        ? "conectado ao servidor: " + onde
             : nao.empty() ? "sem conexão com o servidor: " + onde
                           : nao);
    co_return ligada;
}

Tarefa<bool> TelaEntrada::alcancar_o_proprio() {
    ServidorProprio& proprio = *ServidorProprio::deste_jogo();
    const Monotonico ate = laco().agora() + static_cast<int64_t>(PROPRIO_S * 1000);
    proprio.abrir();
    while (proprio.procurar()) {
        if (!proprio.endereco().empty() && co_await rede().conectar(proprio.endereco())) co_return true;
        // The 40 seconds end the search only when the world is not at work: one that is still busy
        // after them gets more time.
        if (!proprio.trabalha() && laco().agora() > ate) break;
        co_await espera(OLHAR_DE_NOVO_S);
    }
    co_return false;
}

Tarefa<void> TelaEntrada::conectar() {
    // Held by a `Ref`, because the page may be gone when the waits below are over.
    const Ref<PaginaConexao> pagina = &mostrar<PaginaConexao>("Conectando ao servidor…");
    if (!co_await alcancar(volta_.entrar ? VOLTAR_S : 0)) {
        // Nobody is there to press a button in a test run, so it ends with 1 instead of staying on
        // a page.
        if (argumentos_.tem("autoteste")) co_return palco().fechar(1);
        mostrar<PaginaConexao>(problema().empty() ? SEM_CONEXAO : problema(), true);
        co_return;
    }
    if (argumentos_.tem("autoteste")) co_return co_await autoteste();

    // Taken out once, so that a later `conectar`, as after leaving the account, does not go back
    // into the world by itself.
    Volta volta = std::exchange(volta_, {});
    // Whoever left his account has no token in use, and is not let in again through older ones
    // that are still remembered.
    if (!Sessoes::em_uso().empty()) {
        if (pagina) pagina->por_texto("Entrando…");
        const Valor r = co_await retomar();
        if (!r["erro"].eh_texto()) {
            if (volta.despedida) co_return co_await querer_sair();
            if (volta.heroi > 0) escolhido = volta.heroi;
            co_await personagens();
            // `personagens` has replaced the page by now, so the notice goes to the one that
            // stands.
            pagina_->erro(volta.aviso);
            if (volta.entrar) entrar(volta.heroi);
            co_return;
        }
        volta.aviso = por_que_saiu(r);
    }
    mostrar<PaginaConta>(PaginaConta::Aba::Entrar, volta.aviso);
}

// The long text is only for an expired session at a server with an address. In the world on this
// machine, and for other errors, the words of the answer stand.
std::string TelaEntrada::por_que_saiu(const Valor& recusa) const {
    const std::string erro = recusa["erro"].texto();
    if (!JS::v(recusa["expirada"]) || endereco().empty()) return erro;
    return frase(
        "O servidor não reconheceu quem jogava neste aparelho. Convidados são apagados depois de %s "
        "%{dia|dias} sem jogar; quem tem conta entra com a senha.",
        prazos_da_conta::convidado());
}

// Returns "" when the way is free, else what to tell the player. A new line knows no account yet,
// so the session is taken up again; without a token in use there is nothing to take up.
Tarefa<std::string> TelaEntrada::religar() {
    if (rede().conectado()) co_return "";
    if (!co_await alcancar(RELIGAR_S))
        co_return problema().empty()
            ? "Sem conexão com o servidor. Confira a internet e toque em Jogar de novo."
            : problema();
    if (Sessoes::em_uso().empty()) co_return "";
    const Valor r = co_await retomar();
    co_return r["erro"].texto();
}

// Only a guest who has heroes is shown the farewell page first. An account with a password, or a
// guest without heroes, leaves at once.
Tarefa<void> TelaEntrada::querer_sair() {
    if (JS::v(rede().conta["convidado"])) {
        const Valor r = co_await rede().pedir("pers:lista");
        if (!r["personagens"].vazio()) co_return void(mostrar<PaginaDespedida>(r["personagens"]));
        // Without an answer nobody knows what would be lost.
        if (r["erro"].eh_texto()) co_return pagina_->erro(r["erro"].texto());
    }
    co_await sair();
}

// The order matters: the server is told while the line stands, and the token is forgotten before
// `conectar`, which would otherwise enter the same account again. The answer is not looked at, so
// one can leave without a line too.
Tarefa<void> TelaEntrada::sair() {
    pagina_->ocupado(true);
    co_await rede().pedir("conta:sair");
    Sessoes::esquecer();
    rede().desconectar();
    co_await conectar();
}

// --- from page to page ---

Tarefa<void> TelaEntrada::personagens() {
    const Valor r = co_await rede().pedir("pers:lista");
    if (r["erro"].eh_texto()) {
        mostrar<PaginaConexao>(r["erro"].texto(), true);
        co_return;
    }
    const Valor todos = r["personagens"];
    const bool com_lados = !lados().nulo();
    // The choice of side comes before the list, which is sorted by it.
    if (com_lados && lado.empty()) {
        mostrar<PaginaLados>(todos);
        co_return;
    }
    // A hero without a side is listed on either one. If nobody is left for this side, the creation
    // page opens, even when the account has heroes elsewhere; `na_conta` still counts those.
    const Valor daqui = lista();
    for (const Valor& p : todos.elementos())
        if (!com_lados || p["faccao"].nulo() || p["faccao"].vista() == lado) daqui.juntar(p);
    const int na_conta = static_cast<int>(todos.tamanho());
    if (daqui.vazio())
        mostrar<PaginaCriacao>(true, na_conta);
    else
        mostrar<PaginaPersonagens>(daqui, na_conta);
}

void TelaEntrada::trocar_de_lado() {
    // An empty side is what makes `personagens` ask for it again.
    lado.clear();
    pagina_->iniciar(personagens());
}

void TelaEntrada::converter() { mostrar<PaginaConverter>(); }

void TelaEntrada::entrar(int64_t id) { iniciar(ir_ao_mundo(id)); }

// Every way into the world leads through here, after a lost line too: from now on the moments that the server
// names are measured with its clock, whatever the device believes.
Tarefa<void> TelaEntrada::acertar_relogio() {
    const double pedi = JS::agora();
    const Valor r = co_await rede().pedir("ping");
    // The server's moment is set against the middle of the trip: asked at 1000, answered at 1200
    // with 5100, the offset grows by 4000. An answer without a number leaves it as it was.
    if (JS::finito(r["agora"])) JS::desloc += r["agora"].real() - (pedi + JS::agora()) / 2;
}

Tarefa<void> TelaEntrada::ir_ao_mundo(int64_t id) {
    pagina_->ocupado(true);
    Carregando::etapa = "Verificando os dados do jogo";
    entrando.emitir(true);
    // Lets a frame pass, so that what answers to `entrando` can be drawn before the work starts.
    co_await proximo_quadro();

    std::string erro = co_await religar();
    Valor r;
    if (erro.empty()) {
        co_await acertar_relogio();
        const Valor d = co_await sincronizar(dados(), rede());
        // Data that could not be brought up to date do not stop the entry. With the line gone
        // nothing is logged here, as the next request reports it.
        if (d["erro"].eh_texto() && rede().conectado())
            std::fprintf(stderr, "dados: %s\n", d["erro"].texto().c_str());
        Carregando::etapa = "Entrando com o seu personagem";
        // What the server tells from here on is for the game, which has to be built first.
        rede().segurar_avisos(true);
        const Valor quem = dic({{"id", id}, {"faccao", lado.empty() ? Valor() : Valor(lado)}});
        r = co_await rede().pedir("pers:entrar", quem);
        erro = r["erro"].texto();
    }
    pagina_->ocupado(false);
    // A refusal takes back what was begun: the notices flow again, `entrando` is called off, and
    // the page stays with its heroes and the error. After a success they are still held back when
    // `entrou` goes out.
    if (!erro.empty()) {
        rede().segurar_avisos(false);
        entrando.emitir(false);
        if (argumentos_.tem("autoteste")) {
            registro("autoteste: entrar FALHOU " + erro);
            co_return palco().fechar(1);
        }
        pagina_->erro(erro);
        co_return;
    }
    mostrar<PaginaConexao>("Carregando o mundo do servidor…");
    const Valor& onde = r["nascer"];
    const QuemEntrou entrada{r["personagem"], r["dados"], ponto_de(onde), r["personagem"]["faccao"].texto(),
                             r["versao"].inteiro()};
    entrou.emitir(entrada);
}

// --- without a person ---

Tarefa<void> TelaEntrada::autoteste() {
    // A step passes when its answer holds `chave`; otherwise the whole answer goes to the log.
    const auto contar = [](const char* passo, const Valor& r, const char* chave) {
        const bool ok = r.tem(chave);
        registro(std::string("autoteste: ") + passo + (ok ? " ok" : " FALHOU " + escrever_json(r)));
        return ok;
    };
    const Valor convidado = co_await rede().pedir("conta:convidado");
    const bool entrou_na_conta = contar("convidado", convidado, "conta");
    Valor r = co_await rede().pedir("pers:lista");
    const bool listou = contar("lista de personagens", r, "personagens");
    // Without "entrar" the run ends here, with 0 if both steps passed and 1 if not.
    if (!argumentos_.tem("entrar") || !entrou_na_conta || !listou)
        co_return palco().fechar(entrou_na_conta && listou ? 0 : 1);

    lado = JS::ou(r["personagens"][0]["faccao"], "zavivu");
    if (r["personagens"].vazio()) {
        Valor classe;
        for (const Valor& c : dados().obter("classes")["classes"].elementos())
            if (classe.nulo() && JS::v(c["inicial"]) && c["habilitada"].logico(true)) classe = c["id"];
        // The random number makes it unlikely that the name is already taken.
        const Valor novo = dic({{"nome", "Teste" + std::to_string(std::random_device{}() % 99999)},
                                {"classe", classe},
                                {"faccao", lado}});
        const Valor criado = co_await rede().pedir("pers:criar", novo);
        contar("criar personagem", criado, "personagem");
        r = co_await rede().pedir("pers:lista");
        // The fresh list decides, not the answer to the creation.
        if (r["personagens"].vazio()) co_return palco().fechar(1);
    }

    // The start is caught once and copied into both listeners, so both times count from the same
    // moment. They are tied on before `entrar`, or the first signal could be missed.
    const auto ha_quanto = [desde = laco().agora()] {
        return std::to_string(laco().agora() - desde) + " ms";
    };
    entrando.ligar(vida(), [ha_quanto](bool sim) {
        if (sim) registro("autoteste: tela de carregamento em " + ha_quanto());
    });
    entrou.ligar(vida(), [ha_quanto](const QuemEntrou&) {
        registro("autoteste: servidor confirmou a entrada em " + ha_quanto());
    });
    entrar(r["personagens"][0]["id"].inteiro());
}
