#include "ferramentas/galeria/casa_propria.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <thread>

#include "comum/js.h"
#include "servidor/servidor.h"

namespace {

constexpr auto DA_LINHA = std::chrono::milliseconds(2);  // what the sockets need from one frame to the next

const Monotonico COMECO = monotonico();
// A play goes the same way at any time of the day: it begins when the next dungeons have just opened.
constexpr double MASMORRAS_MS = 80 * 60e3, ABRIRAM_MS = 60e3;
const double EPOCA = std::ceil(epoca_ms() / MASMORRAS_MS) * MASMORRAS_MS + ABRIRAM_MS;
std::atomic<double> passados = 0;  // milliseconds

}  // namespace

Monotonico CasaPropria::agora() { return COMECO + static_cast<int64_t>(passados); }

CasaPropria::CasaPropria(const std::string& banco, const std::string& teste) {
    JS::relogio = [] { return EPOCA + static_cast<double>(static_cast<int64_t>(passados)); };
    std::vector<std::string> pedido{"--servidor", "--porta=0", "--porta-painel=0", "--banco=" + banco};
    if (!teste.empty()) pedido.push_back("--teste-config=" + teste);
    servidor_ = std::make_unique<Servidor>(Argumentos(pedido));
    if (!servidor_->iniciar()) throw std::runtime_error("no server of its own");
}

CasaPropria::~CasaPropria() {
    servidor_->rede.fechar_entrada();
    for (const auto& cx : servidor_->rede.conexoes()) servidor_->rede.perder(cx->id);
    if (servidor_->manutencao.tirar_ausentes) servidor_->manutencao.tirar_ausentes();
    laco_.quadro();
}

std::string CasaPropria::endereco() const { return "ws://127.0.0.1:" + std::to_string(servidor_->porta()); }

void CasaPropria::passar(double segundos) {
    passados = passados + segundos * 1000;
    std::this_thread::sleep_for(DA_LINHA);
}
