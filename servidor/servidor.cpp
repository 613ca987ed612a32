/*
 * Starts the server and joins its parts. `iniciar` opens the database, makes the modules, sets
 * limits and handlers, and only then opens the game's port; the panel and the heartbeat follow. A
 * false result means that the game cannot run, whereas a panel that does not open is reported and
 * left out. Ports and the database's path are sought in the program's arguments, then the
 * environment, then the data files, and last in the constants here.
 */
#include "servidor/servidor.h"

#include <sys/stat.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "servidor/admin/backup.h"
#include "servidor/banco/datas.h"
#include "servidor/contas/contas.h"
#include "servidor/rede/ponte_json.h"
#include "servidor/teste/adaptador_teste.h"
#include "servidor/teste/modo_teste.h"

namespace {

constexpr const char* BANCO_PADRAO = "user://servidor/orvanth.db";
constexpr int PORTA_PADRAO = 8080;

RedeServidor::Limites limites_de(const Valor& S) {
    RedeServidor::Limites l;
    const Valor& rede = S["rede"];
    // Each field's own default is handed over as the value to take when the data hold none.
    l.mensagem_max_bytes = rede["mensagemMaxBytes"].real(l.mensagem_max_bytes);
    l.mensagens_por_segundo = rede["mensagensPorSegundo"].real(l.mensagens_por_segundo);
    l.rajada = rede["rajada"].real(l.rajada);
    l.conexoes_por_ip = rede["conexoesPorIp"].real(l.conexoes_por_ip);
    l.salvar_max_bytes = JS::ou(S["personagem"]["salvarMaxBytes"], l.salvar_max_bytes);
    return l;
}

}  // namespace

int Servidor::porta_painel() const { return ponte_ ? ponte_->porta() : 0; }

std::string Servidor::arquivo_do_banco() const {
    std::string r = argumentos_.valor("banco");
    if (r.empty()) r = ambiente("ORV_DB");
    if (r.empty()) r = dados().motor()["banco"].texto();
    return r.empty() ? BANCO_PADRAO : r;
}

int Servidor::porta_de(const char* argumento, const char* variavel, const char* chave, int padrao) const {
    for (const Valor& v :
         {Valor(argumentos_.valor(argumento)), Valor(ambiente(variavel)), dados().obter("servidor")[chave]}) {
        // An empty text counts as not given, so the next source is asked.
        if (v.nulo() || (v.eh_texto() && v.vista().empty())) continue;
        const double n = JS::num(v);
        // A value that is given but is no number ends the search with -1, so a mistyped port is
        // not quietly replaced by the default.
        return std::isfinite(n) ? static_cast<int>(n) : -1;
    }
    return padrao;
}

bool Servidor::iniciar() {
    umask(S_IRWXG | S_IRWXO);  // what it writes is about players: nobody else on this machine reads it
    // `abrir` answers with the error's text; an empty one means that the database is open.
    if (const std::string erro = banco.abrir(arquivo_do_banco()); !erro.empty()) {
        std::fprintf(stderr, "[servidor] %s\n", erro.c_str());
        return false;
    }
    for (const std::string& erro : dados().erros()) std::fprintf(stderr, "[dados] %s\n", erro.c_str());
    criar_modulos();
    if (!banco.inteiro()) return false;
    // Everything below uses `contas` without asking, here and in `chamar_admins`, so the start
    // ends if it was not made.
    if (!contas) {
        std::fprintf(
            stderr,
            "[servidor] o banco %s não guardou as tabelas do jogo: está danificado, ou falta lugar no "
            "disco. Ninguém entra assim. Para pôr uma cópia no lugar dele, veja o manual.\n",
            banco.arquivo().c_str());
        return false;
    }
    contas->conferir_admins();

    limitar_rede();
    // The log, the greeting and the handlers are set before `escutar`, so that the first player to
    // connect finds them all in place.
    rede.ao_registrar = [this](std::string_view tipo, const Valor& conta, const std::string& ip,
                               const std::string& detalhe) { banco.registrar(tipo, conta, ip, detalhe); };
    rede.entrou.ligar(vida_, [this](const Conexao::Ref& cx) {
        // Read for each connection anew, so a newcomer is told what the data say at that time; 1
        // when they name no version.
        const auto versao = static_cast<int64_t>(dados().obter("servidor")["versaoProtocolo"].real(1));
        rede.avisar(cx, "ola", dic({{"versao", versao}, {"itens", itens_}}));
    });
    registrar_pedidos();

    const int porta = porta_de("porta", "PORT", "porta", PORTA_PADRAO);
    if (!rede.escutar(porta)) {
        std::fprintf(stderr, "[servidor] não abriu a porta %d\n", porta);
        return false;
    }
    std::printf(
        "[servidor] Orvanth na porta %d · banco %s · %lld itens cadastrados · %zu arquivos de dados\n",
        rede.porta(), banco.arquivo().c_str(), static_cast<long long>(itens_), dados().nomes().size());
    abrir_painel();
    chamar_admins();

    // `_Exit` ends the process on the spot, without running destructors or exit handlers.
    banco.por_quadro([] { std::_Exit(EXIT_FAILURE); });
    batida.comecar();
    // Lets the network's quota forgive the messages that piled up while the server itself stood
    // still.
    rede.pausa = [this] { return batida.pausa(); };
    rede.ao_excesso = [this](const Conexao::Ref& cx) {
        banco.registrar("rede:excesso", cx->conta_id(), cx->ip);
    };
    return true;
}

// The bridge has a limit of its own that must follow the network's. There is none before
// `abrir_painel`, nor after it if the panel stayed shut.
void Servidor::limitar_rede() {
    rede.limitar(limites_de(dados().obter("servidor")));
    if (ponte_) ponte_->limitar_mensagem(rede.limites().maior_mensagem());
}

void Servidor::abrir_painel() {
    // Without a setting the panel takes the port after the game's, 8081 beside 8080, which is why
    // the game's must be open first. Zero or less, also the -1 of an unreadable value, means no
    // panel.
    const int porta = porta_de("porta-painel", "PAINEL_PORT", "portaPainel", rede.porta() + 1);
    if (porta <= 0) return;
    ponte_ = std::make_unique<PonteJson>(rede);
    ponte_->servir_backup = [this](const std::string& caminho) { return backup->servir(caminho); };
    if (ponte_->escutar(porta)) {
        std::printf("[servidor] painel em http://localhost:%d/admin\n", porta);
    } else {
        std::fprintf(stderr, "[servidor] não abriu a porta do painel %d\n", porta);
        // Without a bridge `porta_painel` gives 0 and `chamar_admins` prints no invitations.
        ponte_.reset();
    }
}

void Servidor::chamar_admins() {
    if (const auto quem = contas->admins_com_direito(); !quem.empty())
        std::printf("[servidor] administradores: %s\n", texto::juntos(quem).c_str());
    // The links below carry the panel's port, so they make sense only while it is open.
    if (!ponte_) return;
    for (const auto& [email, convite] : contas->convites()) {
        // With no creation date there is no account yet: the link leads to `cadastro`, otherwise
        // to `entrar`.
        const bool nova = convite.criada.nulo();
        const std::string falta =
            nova ? "ainda não tem conta: crie-a"
                 : frase("já tem conta, criada em %s: para ela ser de administração, entre com a senha dela",
                         data_para_jogador(convite.criada.real()));
        std::printf("[servidor] o administrador %s %s em http://localhost:%d/admin#%s/%s (vale uma vez)\n",
                    email.c_str(), falta.c_str(), ponte_->porta(), nova ? "cadastro" : "entrar",
                    convite.codigo.c_str());
    }
}
