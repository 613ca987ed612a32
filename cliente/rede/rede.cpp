/*
 * Carries requests, messages and notices over one web connection, all on the game's loop. pedir
 * leaves a numbered place in pendentes_ and looks at it frame by frame, while receber fills that
 * place when the answer with its number comes in. Notices go from receber through avisar to
 * mensagem, whose first listener, set in the constructor, passes them on to the signal of their
 * type; segurar_avisos can make them queue before that. ligada_ decides whether the end of a line
 * is announced.
 */
#include "cliente/rede/rede.h"

#include <algorithm>

#include "motor/valores/json.h"

namespace {

constexpr const char* SEM_CONEXAO = "Sem conexão com o servidor.";
constexpr const char* SEM_RESPOSTA = "O servidor não respondeu.";
constexpr const char* PERDIDA = "Conexão perdida.";
constexpr double ESPERA_DA_TENTATIVA_S = 5, ENTRE_TENTATIVAS_S = 0.5;

// Notices whose last data a window opened later wants to know.
constexpr std::string_view GUARDAR[] = {"pvp:area"};

int64_t em_ms(double segundos) { return static_cast<int64_t>(segundos * 1000); }

}  // namespace

Rede& rede() {
    laco();  // must outlive the line
    static thread_local Rede unica;
    return unica;
}

Rede::Rede() {
    web_.ao_receber = [this](const Valor& m) { receber(m); };
    web_.ao_fechar = [this] { perder(); };
    mensagem.ligar([this](const std::string& tipo, const Valor& dados) {
        if (const auto so_este = avisos_.find(tipo); so_este != avisos_.end()) so_este->second.emitir(dados);
    });
}

// This is how such a notice begins on the wire. The closing quote keeps chao from also meaning
// chao:add.
void Rede::ignorar(std::string_view tipo) { web_.de_ninguem.push_back("[\"" + std::string(tipo) + "\""); }

Tarefa<bool> Rede::conectar(std::string endereco, double espera_s) {
    // Cleared first, so that the end of an older line or of a failed try is not announced as a
    // loss.
    ligada_ = false;
    pendentes_->clear();  // nobody answers these any more
    ultimos_.clear();     // and this was said to another hero
    if (!web_.abrir(endereco)) co_return false;
    const Monotonico ate = laco().agora() + em_ms(espera_s);
    while (web_.estado() == ClienteWeb::Estado::ABRINDO && laco().agora() < ate) co_await proximo_quadro();
    if (!conectado()) {
        web_.fechar();
        co_return false;
    }
    ligada_ = true;
    conexao_mudou.emitir(true);
    co_return true;
}

// Tries at least once, and the last try may run past the total: with 30 s and tries of 5 s, the
// sixth starts at 27.5 s and can end at 32.5 s.
Tarefa<bool> Rede::conectar_tentando(std::string endereco, double total_s) {
    const Monotonico ate = laco().agora() + em_ms(total_s);
    while (true) {
        if (co_await conectar(endereco, ESPERA_DA_TENTATIVA_S)) co_return true;
        if (laco().agora() + em_ms(ENTRE_TENTATIVAS_S) >= ate) co_return false;
        co_await espera(ENTRE_TENTATIVAS_S);
    }
}

void Rede::desconectar() {
    ligada_ = false;
    web_.fechar();
}

Tarefa<Valor> Rede::pedir(std::string tipo, Valor dados, double timeout_s) {
    if (!conectado()) co_return dic({{"erro", SEM_CONEXAO}});
    // Counts from 1, as 0 on the wire wants no answer, and is not reset by a new line, so a late
    // answer cannot match a newer request.
    const int64_t n = ++n_;
    const auto resposta = std::make_shared<Valor>();
    // A copy of the pointer, so that nothing after the wait touches this object, which may be gone
    // by then.
    const auto pendentes = pendentes_;
    pendentes->emplace(n, resposta);
    web_.enviar(escrever_json(lista({n, tipo, dados})));
    const Monotonico ate = laco().agora() + em_ms(timeout_s > 0 ? timeout_s : TIMEOUT_S);
    while (resposta->nulo() && laco().agora() < ate) co_await proximo_quadro();
    const Valor r = resposta->nulo() ? dic({{"erro", SEM_RESPOSTA}}) : *resposta;
    // An answer has already taken its entry out; after a timeout it is still there.
    pendentes->erase(n);
    co_return r;
}

void Rede::mandar(std::string_view tipo, const Valor& dados) {
    if (conectado()) web_.enviar(escrever_json(lista({0, tipo, dados})));
}

void Rede::receber(const Valor& m) {
    const Valor dados = m[m.tamanho() - 1];
    if (m.tamanho() != 2 || !dados.eh_dic()) return;
    if (m[0].eh_numero()) {
        const auto pedido = pendentes_->extract(m[0].inteiro());  // none: it came too late
        if (const auto resposta = pedido ? pedido.mapped().lock() : nullptr) *resposta = dados;
    } else if (m[0].eh_texto()) {
        // While the queue is being emptied, a new notice still goes to its end, or it would
        // overtake older ones.
        if (segurando_ || !seguros_.empty())
            seguros_.emplace_back(m[0].texto(), dados);
        else
            avisar(m[0].texto(), dados);
    }
}

void Rede::avisar(const std::string& tipo, const Valor& dados) {
    if (std::find(std::begin(GUARDAR), std::end(GUARDAR), tipo) != std::end(GUARDAR)) ultimos_[tipo] = dados;
    mensagem.emitir(tipo, dados);
}

void Rede::segurar_avisos(bool sim) {
    segurando_ = sim;
    // The flag is read again on each round, since a listener may start holding again. The notice
    // leaves the queue before it is told, so a nested call cannot tell it twice.
    while (!segurando_ && !seguros_.empty()) {
        const auto [tipo, dados] = std::move(seguros_.front());
        seguros_.pop_front();
        avisar(tipo, dados);
    }
}

void Rede::perder() {
    // A loss is told once, and not at all after desconectar. Those who wait get their error before
    // conexao_mudou is raised.
    if (!std::exchange(ligada_, false)) return;
    for (const auto& [n, pedido] : std::exchange(*pendentes_, {}))
        if (const auto resposta = pedido.lock()) *resposta = dic({{"erro", PERDIDA}});
    conexao_mudou.emitir(false);
}

// Makes the signal on first request; the map keeps the reference valid when others are added.
Sinal<const Valor&>& Rede::aviso(std::string_view tipo) { return avisos_[std::string(tipo)]; }

Valor Rede::ultimo(std::string_view tipo) const {
    const auto it = ultimos_.find(tipo);
    return it == ultimos_.end() ? Valor() : it->second;
}
