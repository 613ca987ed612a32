/*
 * Starts a server process for this machine, or finds the one that another game has started. A lock
 * file decides between the two: whoever gets it starts the server and writes the address into it,
 * and the others read the address there. procurar is asked repeatedly and moves things on, either
 * by noticing that the process has ended or by trying the lock again. Failures end up in
 * problema_, put together from the state of the folder and the last line of the log.
 */
#include "cliente/servidor_proprio.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>

#include "comum/frase.h"
#include "comum/texto.h"
#include "motor/arquivos/arquivos.h"

namespace {

namespace fs = std::filesystem;

constexpr std::string_view AQUI = "ws://127.0.0.1:";
constexpr int PRIMEIRA_PORTA_LIVRE = 32768;       // from here on the system gives ports to who asks for any
constexpr uintmax_t LUGAR_PARA_ABRIR = 16 << 20;  // with less of it a world may not open

std::string registro() { return no_usuario("servidor/registro.txt"); }

ServidorProprio* este = nullptr;

}  // namespace

ServidorProprio::ServidorProprio() { este = this; }
ServidorProprio::~ServidorProprio() { este = nullptr; }

ServidorProprio* ServidorProprio::deste_jogo() { return este; }

// With port 40123 it is true, with 8080 false, as the port must be at least 32768. Reading stops
// at the first character that is no digit, so a path after the port does no harm.
bool ServidorProprio::parece_de_um(std::string_view endereco) {
    return endereco.starts_with(AQUI) &&
           std::atoi(std::string(endereco.substr(AQUI.size())).c_str()) >= PRIMEIRA_PORTA_LIVRE;
}

// The lock has three outcomes: it is ours and we start the server, it cannot be used and we say
// why, or another holds it and its message is the address.
void ServidorProprio::abrir() {
    if (trabalha()) return;
    processo_ = nullptr;  // one that has ended
    problema_.clear();
    const Trava trava(no_usuario("servidor/trava"));
    if (trava.minha()) return comecar(trava);
    if (const std::error_code erro = trava.erro())
        falhou(frase("%s: %s", no_usuario("servidor/trava"), em_palavras(erro)));
    else
        endereco_ = trava.recado();
}

// From now on the server holds the lock, and not this game: when it falls, whoever comes first opens the world again.
void ServidorProprio::comecar(const Trava& trava) {
    porta_ = std::make_unique<PortaGuardada>(), painel_ = std::make_unique<PortaGuardada>();
    const std::string porta = std::to_string(porta_->numero()), painel = std::to_string(painel_->numero());
    endereco_ = std::string(AQUI) + porta;
    // Written before the process starts, so a second game can learn the address while the world is
    // still being read.
    trava.escrever(endereco_);
    std::error_code novo;
    // por_que_fechou reads from this length on, so the words of earlier runs are not taken for
    // this one's. Without a log the length is 0.
    registrado_ = fs::file_size(registro(), novo);
    if (novo) registrado_ = 0;
    processo_ =
        std::make_unique<Processo>(std::vector<std::string>{"--servidor", "--porta=" + porta,
                                                            "--porta-painel=" + painel, "--convidados-ficam"},
                                   registro(), &trava);
}

bool ServidorProprio::procurar() {
    if (trabalha()) return true;
    // A process that has ended is reported once and dropped; problema_ then keeps the answer false
    // until abrir is called anew.
    if (processo_) {
        falhou(por_que_fechou());
        processo_ = nullptr;
    } else if (problema_.empty()) {
        abrir();  // the other game may have ended
    }
    return problema_.empty();
}

void ServidorProprio::falhou(const std::string& por_que) {
    problema_ =
        frase("O mundo deste computador não abriu: %s.\nO registro dele fica em %s", por_que, registro());
}

std::string ServidorProprio::obstaculo() {
    std::error_code erro;
    const std::string pasta = no_usuario("servidor");
    // Looks only at what lies directly in the folder. A folder that cannot be listed has no
    // entries here and is no obstacle by itself.
    for (const auto& e : fs::directory_iterator(pasta, erro))
        if (access(e.path().c_str(), R_OK | W_OK) != 0)
            return frase("%s: %s", e.path().string(), em_palavras({errno, std::generic_category()}));
    if (const auto disco = fs::space(pasta, erro); !erro && disco.available < LUGAR_PARA_ABRIR)
        return em_palavras(std::make_error_code(std::errc::no_space_on_device));
    return "";
}

std::string ServidorProprio::por_que_fechou() const {
    // A full disk takes no last words.
    if (std::string o_que = obstaculo(); !o_que.empty()) return o_que;
    const std::string tudo = ler_arquivo(registro()).value_or("");
    // The log may have become shorter than it was, and a start beyond its end would throw.
    std::string_view dito =
        texto::aparado(std::string_view(tudo).substr(std::min<size_t>(registrado_, tudo.size())));
    // Takes the last line, without a leading mark in brackets and without its full stop, since
    // falhou sets its own: "[x] Porta ocupada." becomes "Porta ocupada". Where no line break is
    // found, the sum wraps to 0 and the whole text stays.
    dito = dito.substr(dito.rfind('\n') + 1);
    if (dito.starts_with('[')) dito = texto::aparado(dito.substr(dito.find(']') + 1));
    if (dito.ends_with('.')) dito.remove_suffix(1);
    return dito.empty() ? "o servidor dele fechou sem dizer por quê" : std::string(dito);
}
