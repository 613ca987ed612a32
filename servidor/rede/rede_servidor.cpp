/*
 * Carries a message from a player's line, or from the bridge, to the function that serves its
 * type, and brings the answer back. A request is counted against its connection's quota, then
 * measured against a size limit, then looked up and run; a coroutine's answer goes out when it
 * ends. Answers and notices name a connection by number, so one that comes too late for a game
 * line finds nobody and is dropped. `derrubar` ends a connection in two steps: it marks it at
 * once, and a moment later closes it and has `perder` take it from the map.
 */
#include "servidor/rede/rede_servidor.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <utility>

#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/rede/ponte_json.h"
#include "servidor/rede/resultado.h"
#include "servidor/rede/tentativas.h"

namespace {

// The moment between the last notice and the end, so that the player can read why.
constexpr double ANTES_DE_FECHAR_S = 0.05;
// Bytes added to the save limit, because what is measured is the whole message: the default
// 2000000 allows 2001024.
constexpr double FOLGA_DO_SALVAR = 1024;
constexpr std::string_view SALVAR[] = {"salvar", "pers:estado", "pers:dono"};
constexpr size_t TIPO_NO_ERRO = 40, IP_MIN = 3, IP_MAX = 64;

constexpr int64_t PRAZO_DO_ESTRANHO_MS = 60000;  // to sign in
// A silence counts from 3 s and up to 10 s, so it brings at most 10 × 20 = 200 messages of credit.
constexpr int64_t CALADA_MS = 3000, CALADA_MAX_MS = 10000;
constexpr double NA_LUTA_POR_SEGUNDO = 20;  // so much says a game whose hero runs and fights
constexpr double OLHAR_ESTRANHOS_S = 5;

enum Codigo { INUNDACAO = 4008, VAGAS = 4013, SEM_CONTA = 4014 };

// A proxy on this machine passes the player's address in the path: "/?ip=…".
std::string ip_do_caminho(std::string_view caminho) {
    for (size_t i = caminho.find_first_of("?&"); i != caminho.npos; i = caminho.find_first_of("?&", i + 1)) {
        std::string_view resto = caminho.substr(i + 1);
        if (!resto.starts_with("ip=")) continue;
        resto.remove_prefix(3);
        const auto fim = std::find_if_not(resto.begin(), resto.end(), [](unsigned char c) {
            return std::isxdigit(c) || c == ':' || c == '.';
        });
        const auto tamanho = static_cast<size_t>(fim - resto.begin());
        if (tamanho >= IP_MIN && tamanho <= IP_MAX) return std::string(resto.substr(0, tamanho));
    }
    return {};
}

}  // namespace

// What is known of a line before anybody asks who is there.
struct RedeServidor::Porteiro {
    static constexpr bool DA_CONEXAO = true;
    Cota mensagens;
    int64_t pausa_perdoada = 0;
    Monotonico ouvida_em;
    int64_t calada_ms = 0;  // the last silence, until it is forgiven
    Monotonico sem_conta_desde;
    bool conhecida = false;
    std::string rede;  // from which it comes
};

double RedeServidor::Limites::maior_mensagem() const {
    // The larger of the two, so that a small save limit does not shrink what an ordinary message
    // may hold.
    return std::max(mensagem_max_bytes, salvar_max_bytes + FOLGA_DO_SALVAR);
}

RedeServidor::RedeServidor() {
    limitar(limites_);
    jogo_.ao_abrir = [this](int64_t id, const CabecaHttp& cabeca, const std::string& ip) {
        const auto cx = std::make_shared<Conexao>();
        cx->id = id;
        cx->ip = cx->ip_direto = ip;
        // A line from this machine alone may name another address: a remote one could otherwise
        // choose under which address it is counted. `ip_direto` keeps the one the port saw.
        if (eh_local(ip))
            if (const std::string dito = ip_do_caminho(cabeca.caminho); !dito.empty()) cx->ip = dito;
        receber(cx);
    };
    jogo_.ao_receber = [this](int64_t id, const Valor& m, size_t bytes) {
        // A message is `[number, type, data]`. Data that are no dictionary become an empty one, so
        // handlers can ask for keys without looking first.
        tratar_pedido(id, m[0].inteiro(), m[1].texto(), m[2].eh_dic() ? m[2] : dic(), bytes);
    };
    jogo_.ao_fechar = [this](int64_t id) { perder(id); };
    laco().cada(vida_, OLHAR_ESTRANHOS_S, [this] { tirar_estranhos(); });
}

RedeServidor::~RedeServidor() = default;

bool RedeServidor::eh_local(std::string_view ip) {
    return ip == "127.0.0.1" || ip == "::1" || ip == "::ffff:127.0.0.1";
}

void RedeServidor::limitar(const Limites& limites) {
    limites_ = limites;
    jogo_.limitar_mensagem(static_cast<size_t>(limites_.maior_mensagem()));
}

bool RedeServidor::escutar(int porta) { return jogo_.abrir(porta); }

Conexao::Ref RedeServidor::conexao(int64_t id) const {
    const auto it = conexoes_.find(id);
    return it == conexoes_.end() ? nullptr : it->second;
}

std::vector<Conexao::Ref> RedeServidor::conexoes() const {
    std::vector<Conexao::Ref> r;
    r.reserve(conexoes_.size());
    for (const auto& [id, cx] : conexoes_) r.push_back(cx);
    // The map has no order of its own. The result is a separate list, so whoever walks it may drop
    // connections meanwhile.
    std::ranges::sort(r, {}, [](const Conexao::Ref& cx) { return cx->id; });
    return r;
}

Monotonico RedeServidor::ouvida_em(const Conexao::Ref& cx) { return cx->estado<Porteiro>().ouvida_em; }

// The order matters: `ip_tem_vaga` compares `rede`, so that is filled first, and `derrubar` finds
// in the map alone, so the connection goes in before it is judged. One that is refused therefore
// emits `saiu` without ever having emitted `entrou`.
void RedeServidor::receber(const Conexao::Ref& cx) {
    auto& porteiro = cx->estado<Porteiro>();
    porteiro.mensagens = Cota(limites_.rajada, laco().agora());
    porteiro.sem_conta_desde = porteiro.ouvida_em = laco().agora();
    porteiro.rede = rede_de(cx->ip);
    conexoes_[cx->id] = cx;
    if (ip_tem_vaga(cx)) entrou.emitir(cx);
}

bool RedeServidor::ip_tem_vaga(const Conexao::Ref& cx) {
    if (limites_.conexoes_por_ip <= 0) return true;
    const std::string& daqui = cx->estado<Porteiro>().rede;
    // The 1 is the newcomer itself: with a cap of 3, the fourth line from one network is refused.
    // Lines that are closing still count until `perder` removes them.
    const auto n = 1 + std::count_if(conexoes_.begin(), conexoes_.end(), [&](const auto& par) {
                       const Conexao& outra = *par.second;
                       const auto* p = outra.estado_ou_nada<Porteiro>();
                       return outra.id != cx->id && p && p->rede == daqui && !outra.adaptador_teste;
                   });
    if (static_cast<double>(n) <= limites_.conexoes_por_ip) return true;
    if (ao_registrar) ao_registrar("seguranca:conexoes", {}, cx->ip, std::to_string(n) + " conexões");
    derrubar(cx->id, "", VAGAS);
    return false;
}

void RedeServidor::perder(int64_t id) {
    // Taking it out first makes a second call harmless: `derrubar` and the port's `ao_fechar` may
    // both come here, and `saiu` is emitted once. Whoever listens no longer finds the connection
    // by its number.
    const auto no = conexoes_.extract(id);
    if (no) saiu.emitir(no.mapped());
}

bool RedeServidor::cota_ok(Conexao& cx) {
    auto& porteiro = cx.estado<Porteiro>();
    const double por_segundo = limites_.mensagens_por_segundo;
    const Monotonico agora = laco().agora();
    // Every message sets `ouvida_em` anew, also one that is then refused.
    const int64_t calada = agora - std::exchange(porteiro.ouvida_em, agora);
    // Without an account a silence earns nothing. The credit waits here until the quota runs out,
    // and a later long silence replaces it instead of adding to it.
    if (calada >= CALADA_MS && cx.conta) porteiro.calada_ms = std::min(calada, CALADA_MAX_MS);
    bool pode = porteiro.mensagens.pode(agora, {por_segundo, limites_.rajada});
    // A line that hung brings at once what was said meanwhile.
    if (!pode && porteiro.calada_ms > 0) {
        // Set to 0 as it is read, so that one silence pays once: 5 s of it give 100 messages.
        const double s = static_cast<double>(std::exchange(porteiro.calada_ms, 0)) / 1000;
        porteiro.mensagens.dar(s * NA_LUTA_POR_SEGUNDO);
        pode = true;
    }
    if (!pode) {
        const Batida::Pausa p = pausa ? pausa() : Batida::Pausa{};
        // One pause, one pardon: else whoever can hold the server up could go on for ever.
        if (!p.numero || p.numero == porteiro.pausa_perdoada) return false;
        porteiro.pausa_perdoada = p.numero;
        // By default a stall of 2 s gives 80 + 2 × 40 = 160 messages.
        porteiro.mensagens.dar(limites_.rajada + static_cast<double>(p.ms) / 1000 * por_segundo);
    }
    porteiro.mensagens.gastar(1);
    return true;
}

// Lines that say nothing would take the places of those who want to play.
void RedeServidor::tirar_estranhos() {
    const Monotonico agora = laco().agora();
    for (const Conexao::Ref& cx : conexoes()) {
        // As long as there is an account the time moves along, so after it is gone the line has
        // the full 60 s again. The look comes every 5 s, so the end may come that much later.
        Monotonico& desde = cx->estado<Porteiro>().sem_conta_desde;
        if (cx->conta || cx->adaptador_teste)
            desde = agora;
        else if (!cx->fechando && agora - desde >= PRAZO_DO_ESTRANHO_MS)
            derrubar(cx->id, "", SEM_CONTA);
    }
}

Conexao::Ref RedeServidor::contar(int64_t id) {
    const Conexao::Ref cx = conexao(id);
    // One that is being closed is still in the map for a moment, but what it sends in that time is
    // neither counted nor handled.
    if (!cx || cx->fechando) return nullptr;
    if (cota_ok(*cx)) return cx;
    if (ao_excesso) ao_excesso(cx);
    derrubar(id, "Mensagens demais: conexão encerrada.", INUNDACAO);
    return nullptr;
}

void RedeServidor::tratar_pedido(int64_t id, int64_t numero, const std::string& tipo, const Valor& dados,
                                 size_t bytes) {
    const Conexao::Ref cx = contar(id);
    if (!cx) return;
    // `conhecer` is called once for a connection, at its first request that finds an account;
    // until then `&&` leaves the flag alone.
    if (cx->conta && !std::exchange(cx->estado<Porteiro>().conhecida, true))
        id < 0 && ponte_ ? ponte_->conhecer(id) : jogo_.conhecer(id);
    // A character's record, or what an administrator edited in a table.
    const bool longa = std::find(std::begin(SALVAR), std::end(SALVAR), tipo) != std::end(SALVAR) ||
                       (cx->manda() && tipo.starts_with("admin:"));
    // The port has one limit for all types, the largest, so ordinary ones are held to theirs here.
    // By default 50000 bytes of "salvar" pass, while the same in a "ping" closes the line.
    if (static_cast<double>(bytes) > (longa ? limites_.maior_mensagem() : limites_.mensagem_max_bytes)) {
        if (ao_registrar)
            ao_registrar("seguranca:mensagem-grande", cx->conta_id(), cx->ip,
                         std::to_string(bytes) + " bytes");
        return derrubar(id, "", INUNDACAO);
    }

    auto it = tratadores_.find(tipo);
    Valor m = dados;
    if (it == tratadores_.end() && tipo.starts_with("admin:")) {
        // The shared handler learns from `t` which type was asked for; a `t` that the data already
        // hold stays.
        it = tratadores_.find("admin:*");
        if (!m.tem("t")) m.por("t", tipo);
    }
    if (it == tratadores_.end())
        return responder(id, numero,
                         recusa("Pedido desconhecido: " + std::string(texto::primeiros(tipo, TIPO_NO_ERRO))));

    // This catches what a plain function throws. What a coroutine throws comes out where it is
    // awaited, in `esperar_resposta`.
    try {
        // A coroutine runs on its own from here, so a later request of the same player may be
        // answered before it.
        Resposta r = it->second(cx, m);
        if (auto* tarefa = std::get_if<Tarefa<Valor>>(&r))
            laco().iniciar(vida_, esperar_resposta(id, numero, tipo, std::move(*tarefa)));
        else
            responder(id, numero, std::get<Valor>(r));
    } catch (...) {
        responder(id, numero, falha(tipo));
    }
}

// Everything is taken by value, since the caller's references end while this still waits. The
// number stands for the connection, which may have gone by the time of the answer.
Tarefa<void> RedeServidor::esperar_resposta(int64_t id, int64_t numero, std::string tipo,
                                            Tarefa<Valor> tarefa) {
    Valor r;
    try {
        r = co_await tarefa;
    } catch (...) {
        r = falha(tipo);
    }
    responder(id, numero, r);
}

Valor RedeServidor::falha(const std::string& tipo) {
    std::string motivo = "?";
    try {
        // Throws again what the caller's catch holds, to get at its text. With no exception in
        // hand this would end the program.
        throw;
    } catch (const std::exception& e) {
        motivo = e.what();
    } catch (...) {
    }
    std::fprintf(stderr, "[servidor] o pedido \"%s\" falhou: %s\n", tipo.c_str(), motivo.c_str());
    return recusa("Erro no servidor.");
}

// Thousands of these a second: the text keeps its memory.
const std::string& RedeServidor::escrever(const Valor& primeiro, const Valor& dados) {
    // The reference that is returned holds until the next call, which writes over the same text.
    texto_ = "[";
    acrescentar_json(texto_, primeiro);
    texto_ += ',';
    acrescentar_json(texto_, dados);
    texto_ += ']';
    return texto_;
}

void RedeServidor::responder(int64_t id, int64_t numero, const Valor& resposta) {
    // A null from a handler or a guard ends here and sends nothing. On a game line a request
    // numbered 0 or below gets no answer either, though it was carried out.
    if (!resposta.eh_dic()) return;
    if (id < 0 && ponte_)
        ponte_->responder(id, numero, resposta);
    else if (numero > 0 && conexoes_.contains(id))
        jogo_.enviar(id, escrever(numero, resposta));
}

void RedeServidor::avisar(int64_t id, std::string_view tipo, const Valor& dados) {
    if (!conexoes_.contains(id)) return;
    if (id < 0 && ponte_)
        ponte_->avisar(id, tipo, dados);
    else
        jogo_.enviar(id, escrever(tipo, dados));
}

void RedeServidor::avisar(const std::vector<Conexao::Ref>& cxs, std::string_view tipo, const Valor& dados) {
    // A copy, since `avisar` inside the loop may write over `texto_` before the next line gets its
    // text.
    const std::string texto = escrever(tipo, dados);
    for (const Conexao::Ref& cx : cxs) {
        if (cx->id < 0)
            avisar(cx->id, tipo, dados);
        else if (conexoes_.contains(cx->id))
            jogo_.enviar(cx->id, texto);
    }
}

void RedeServidor::avisar_escritos(const std::vector<PortaWeb::Recado>& avisos) {
    jogo_.enviar(avisos);
    for (const auto& [id, mensagem] : avisos) {
        if (id > 0) continue;
        // The bridge wants type and data apart, so the finished text is read back for it:
        // `["vis",{…}]` gives "vis" and the dictionary.
        const Valor m = json_ou_nulo(mensagem);
        avisar(id, m[0].vista(), m[1]);
    }
}

void RedeServidor::derrubar(int64_t id, const std::string& texto, int codigo) {
    const Conexao::Ref cx = conexao(id);
    if (!cx) return;
    // From here on `contar` refuses its messages, while the map still holds it, so that the notice
    // below can reach it.
    cx->fechando = true;
    if (!texto.empty()) avisar(id, "aviso", dic({{"texto", texto}, {"codigo", codigo}}));
    laco().depois(vida_, ANTES_DE_FECHAR_S, [this, id, codigo] {
        if (id < 0 && ponte_)
            ponte_->fechar(id, codigo);
        else
            jogo_.fechar(id, codigo);
        perder(id);
    });
}
