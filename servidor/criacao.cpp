// The modules of the server, in the order in which they are made and tied together. The order is part of the
// game: a later one may use what an earlier one made, and timers of the same moment fire in this order.
#include <cstdio>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "motor/tempo/laco.h"
#include "servidor/adaptador_teste.h"
#include "servidor/ausencia.h"
#include "servidor/chegadas.h"
#include "servidor/config_jogador.h"
#include "servidor/contas.h"
#include "servidor/entrada.h"
#include "servidor/masmorras_servidor.h"
#include "servidor/mexer.h"
#include "servidor/modo_teste.h"
#include "servidor/mundo_servidor.h"
#include "servidor/personagens.h"
#include "servidor/ponte_json.h"
#include "servidor/seguranca.h"
#include "servidor/servidor.h"
#include "servidor/tele_servidor.h"
#include "servidor/vivo_servidor.h"

namespace {

constexpr double HORA_S = 3600, GRAVAR_S = 0.25, POS_HZ = 10;
constexpr int SAVE_RECUSADO = 4010;

}  // namespace

Servidor::Servidor(Argumentos argumentos) : argumentos_(std::move(argumentos)) {}
Servidor::~Servidor() { desligar_modo_teste(); }

void Servidor::criar_modulos() {
    if (const std::string teste = argumentos_.valor("teste-config"); !teste.empty()) ligar_modo_teste(teste);
    itens_ = banco.cadastrar_itens(dados().obter("items")["items"]);

    contas = std::make_unique<Contas>(banco, tentativas, argumentos_);
    for (const std::string& email : contas->admins_sem_conta())
        std::printf(
            "[servidor] o administrador %s ainda não tem conta: crie-a num jogo aberto nesta máquina\n",
            email.c_str());
    laco().cada(vida_, HORA_S, [this] { contas->limpar(); });
    pers = std::make_unique<Personagens>(banco);
    seg = std::make_unique<Seguranca>(banco, rede);
    mapa = std::make_unique<Mapa>(Mapa::Uso::REGRAS);
    mapa->ler_tudo();
    masmorras = std::make_unique<MasmorrasServidor>(rede, presentes);
    mundo = std::make_unique<MundoServidor>(rede, *seg, presentes, *masmorras, *mapa);
    mundo->em_pausa = [this] { return batida.em_pausa(); };
    const double pos_hz = JS::ou(dados().obter("servidor")["rede"]["posHz"], POS_HZ);
    laco().cada(vida_, 1 / pos_hz, [this] { mundo->tick(); });

    vivo = std::make_unique<VivoServidor>(banco, *seg);
    entrada = std::make_unique<Entrada>(banco, rede, presentes, *pers, *vivo);
    ausencia = std::make_unique<Ausencia>(banco, presentes, *entrada);
    vivo->gravar = [this](const Conexao::Ref& cx, const Valor& antes) { return entrada->gravar(cx, antes); };
    vivo->no_mapa = [this](const Valor& posicao) { return entrada->vale(posicao); };
    contas->largar_personagem = [this](const Conexao::Ref& cx) { return entrada->largar(cx); };
    entrada->em_combate = Ausencia::em_combate;
    entrada->acabar_ausencia = [this](const Conexao::Ref& cx) { ausencia->acabar(cx); };
    entrada->no_mapa = [this](double x, double y) { return mundo->no_mapa(x, y); };
    entrada->ao_entrar = [this](const Conexao::Ref& cx, const Valor& posicao, const Valor& nascer) {
        mundo->entrar(cx, posicao, nascer);
        ausencia->ao_entrar(cx);
    };
    entrada->ao_sair = [this](const Conexao::Ref& cx) { mundo->sair(cx); };
    manutencao.tirar_ausentes = [this] { ausencia->acabar_todas(); };

    mex = std::make_unique<Mexer>(banco, rede, presentes, *pers);
    tele = std::make_unique<TeleServidor>(*mex);
    chegadas = std::make_unique<Chegadas>();
    config_j = std::make_unique<ConfigJogador>(banco);

    laco().cada(vida_, 1, [this] { um_segundo(); });
    laco().cada(vida_, GRAVAR_S, [this] { entrada->gravar_alguns(); });
    rede.saiu.ligar(vida_, [this](const Conexao::Ref& cx) {
        vivo->gravar_pendente(cx);
        entrada->gravar(cx);
        ausencia->ao_desligar(cx);
    });
}

void Servidor::um_segundo() {
    ausencia->tick();
    for (const Conexao::Ref& cx : vivo->tick(presentes.todos())) recusar_save(cx, {});
}

void Servidor::recusar_save(const Conexao::Ref& cx, const Valor& resposta) {
    rede.derrubar(cx->id, resposta["erro"].texto("O servidor recusou dados que não batem com o jogo."),
                  SAVE_RECUSADO);
}
