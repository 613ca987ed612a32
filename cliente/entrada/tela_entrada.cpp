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
#include "cliente/rede/rede.h"
#include "cliente/rede/tabelas.h"
#include "cliente/servidor_proprio.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/texto.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr const char *SESSAO = "sessao.json", *ENDERECO_SALVO = "servidor_url.txt";
constexpr std::string_view ENDERECO_DA_MAQUINA = "ws://localhost:8080";
constexpr const char* SEM_CONEXAO = "Sem conexão com o servidor.";
constexpr double RELIGAR_S = 20;
// The server that came with the game needs a moment to open the world.
constexpr const char* PROPRIO = "servidor-proprio";
constexpr double PROPRIO_S = 40;

void registro(const std::string& linha) { std::printf("[orvanth] %s\n", linha.c_str()), std::fflush(stdout); }

}  // namespace

TelaEntrada::TelaEntrada(Argumentos argumentos, Volta volta)
    : lado(volta.lado), argumentos_(std::move(argumentos)), volta_(std::move(volta)) {}

void TelaEntrada::ao_entrar() {
    nome = "TelaEntrada";
    cobrir();
    fundo_ = &Estilo::fundo(*this);
    criar<PadDaEntrada>();
    som().clima("");
    som().lugar({.cena = "titulo"});
    iniciar(conectar());
}

PaginaEntrada& TelaEntrada::por_pagina(std::unique_ptr<PaginaEntrada> nova) {
    if (pagina_) pagina_->liberar();
    pagina_ = nova.get();
    mostrar_veu(true);
    return juntar(std::move(nova));
}

void TelaEntrada::mostrar_veu(bool sim) { static_cast<Controle&>(*fundo_->filhos()[1]).mostrar(sim); }

Valor TelaEntrada::lados() {
    const Valor faccoes = dados().obter("game")["faccoes"];
    return faccoes["ativo"].logico() ? faccoes["lista"] : Valor();
}

// --- the remembered session ---

std::string TelaEntrada::token_salvo() {
    return JS::texto(json_ou_nulo(ler_arquivo(no_usuario(SESSAO)).value_or(""))["token"]);
}

void TelaEntrada::guardar_token(const std::string& token) {
    gravar_arquivo(no_usuario(SESSAO), escrever_json(dic({{"token", token}})));
}

// --- the line to the server ---

std::string TelaEntrada::endereco_dito(const Argumentos& argumentos) {
    if (const std::string dito = argumentos.valor("servidor-url"); !dito.empty()) return dito;
    if (const std::string dito = ambiente("ORV_SERVIDOR"); !dito.empty()) return dito;
    return endereco_salvo();
}

std::string TelaEntrada::endereco_salvo() {
    return std::string(texto::aparado(ler_arquivo(no_usuario(ENDERECO_SALVO)).value_or("")));
}

std::string TelaEntrada::endereco() const {
    if (!url_.empty()) return url_;
    if (const std::string dito = endereco_dito(argumentos_); !dito.empty()) return dito;
    if (const std::string proprio = argumentos_.valor(PROPRIO); !proprio.empty()) return proprio;
    return JS::ou(dados().motor()["cliente"]["servidorUrl"], ENDERECO_DA_MAQUINA);
}

void TelaEntrada::usar_endereco(std::string endereco) {
    gravar_arquivo(no_usuario(ENDERECO_SALVO), endereco);
    url_ = std::move(endereco);
    rede().desconectar();
}

Tarefa<void> TelaEntrada::conectar() {
    const Ref<PaginaConexao> pagina = &mostrar<PaginaConexao>("Conectando ao servidor…");
    url_ = endereco();
    bool ligada = rede().conectado();
    if (!ligada && url_ == argumentos_.valor(PROPRIO)) {
        do ligada = co_await rede().conectar_tentando(url_, PROPRIO_S);
        while (!ligada && ServidorProprio::trabalha());
    } else if (!ligada && volta_.entrar) {  // thrown out of the world: the server may be starting anew
        ligada = co_await rede().conectar_tentando(url_);
    } else if (!ligada) {
        ligada = co_await rede().conectar(url_);
    }
    if (!ligada) {
        registro("sem conexão com o servidor: " + url_);
        if (argumentos_.tem("autoteste")) co_return palco().fechar(1);
        mostrar<PaginaConexao>(SEM_CONEXAO, true);
        co_return;
    }
    registro("conectado ao servidor: " + url_);
    if (argumentos_.tem("autoteste")) co_return co_await autoteste();

    Volta volta = std::exchange(volta_, {});
    if (const std::string token = token_salvo(); !token.empty()) {
        if (pagina) pagina->por_texto("Entrando…");
        const Valor quem = dic({{"token", token}});
        const Valor r = co_await rede().pedir("sessao", quem);
        if (!r["erro"].eh_texto()) {
            rede().conta = JS::ou(r["conta"], dic());
            if (volta.despedida) co_return co_await querer_sair();
            if (volta.heroi > 0) escolhido = volta.heroi;
            co_await personagens();
            pagina_->erro(volta.aviso);
            if (volta.entrar) entrar(volta.heroi);
            co_return;
        }
        if (JS::v(r["banida"])) volta.aviso = r["erro"].texto();
    }
    mostrar<PaginaConta>(PaginaConta::Aba::Entrar, volta.aviso);
}

Tarefa<bool> TelaEntrada::religar() {
    if (rede().conectado()) co_return true;
    url_ = endereco();
    if (!co_await rede().conectar_tentando(url_, RELIGAR_S)) co_return false;
    const std::string token = token_salvo();
    if (token.empty()) co_return rede().conectado();
    const Valor quem = dic({{"token", token}});
    const Valor r = co_await rede().pedir("sessao", quem);
    if (r["erro"].eh_texto()) co_return false;
    rede().conta = JS::ou(r["conta"], dic());
    co_return true;
}

Tarefa<void> TelaEntrada::querer_sair() {
    if (JS::v(rede().conta["convidado"])) {
        const Valor r = co_await rede().pedir("pers:lista");
        if (!r["personagens"].vazio()) co_return void(mostrar<PaginaDespedida>(r["personagens"]));
        // Without an answer nobody knows what would be lost.
        if (r["erro"].eh_texto()) co_return pagina_->erro(r["erro"].texto());
    }
    co_await sair();
}

Tarefa<void> TelaEntrada::sair() {
    pagina_->ocupado(true);
    co_await rede().pedir("conta:sair");
    guardar_token("");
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
    if (com_lados && lado.empty()) {
        mostrar<PaginaLados>(todos);
        co_return;
    }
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
    if (JS::finito(r["agora"])) JS::desloc += r["agora"].real() - (pedi + JS::agora()) / 2;
}

Tarefa<void> TelaEntrada::ir_ao_mundo(int64_t id) {
    pagina_->ocupado(true);
    Carregando::etapa = "Verificando os dados do jogo";
    entrando.emitir(true);
    co_await proximo_quadro();

    std::string erro;
    Valor r;
    if (!co_await religar()) {
        erro = "Sem conexão com o servidor. Confira a internet e toque em Jogar de novo.";
    } else {
        co_await acertar_relogio();
        const Valor d = co_await sincronizar(dados(), rede());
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
    const auto contar = [](const char* passo, const Valor& r, const char* chave) {
        const bool ok = r.tem(chave);
        registro(std::string("autoteste: ") + passo + (ok ? " ok" : " FALHOU " + escrever_json(r)));
        return ok;
    };
    const Valor convidado = co_await rede().pedir("conta:convidado");
    const bool entrou_na_conta = contar("convidado", convidado, "conta");
    Valor r = co_await rede().pedir("pers:lista");
    const bool listou = contar("lista de personagens", r, "personagens");
    if (!argumentos_.tem("entrar") || !entrou_na_conta || !listou)
        co_return palco().fechar(entrou_na_conta && listou ? 0 : 1);

    lado = JS::ou(r["personagens"][0]["faccao"], "zavivu");
    if (r["personagens"].vazio()) {
        Valor classe;
        for (const Valor& c : dados().obter("classes")["classes"].elementos())
            if (classe.nulo() && JS::v(c["inicial"]) && c["habilitada"].logico(true)) classe = c["id"];
        const Valor novo = dic({{"nome", "Teste" + std::to_string(std::random_device{}() % 99999)},
                                {"classe", classe},
                                {"faccao", lado}});
        const Valor criado = co_await rede().pedir("pers:criar", novo);
        contar("criar personagem", criado, "personagem");
        r = co_await rede().pedir("pers:lista");
        if (r["personagens"].vazio()) co_return palco().fechar(1);
    }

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
