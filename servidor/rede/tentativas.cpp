/*
 * Limits attempts by keeping, for each key, the times at which places were taken. `pegar` drops
 * the times outside its window, refuses if the rest fill the maximum, and otherwise notes the
 * present time and hands out a Vaga. When that is destroyed without `ficar`, its time is taken out
 * again.
 */
#include "servidor/rede/tentativas.h"

#include <arpa/inet.h>

#include <algorithm>
#include <array>
#include <string_view>

#include "comum/duracao.h"
#include "motor/tempo/laco.h"

namespace {

// No caller may use a longer window: the sweep would forget attempts that still count.
constexpr int64_t MAIOR_JANELA_MS = HORA_MS;
constexpr size_t LIMPAR_DESDE = 1024, BYTES_DA_REDE = 8;

}  // namespace

std::string rede_de(const std::string& ip) {
    constexpr std::string_view DE_ANTES = "::ffff:";  // so some proxies begin an address of the older kind
    if (ip.starts_with(DE_ANTES) && ip.find('.') != ip.npos) return ip.substr(DE_ANTES.size());
    // "2001:db8:1:2::5" becomes "2001:db8:1:2::/64"; what does not read as IPv6 comes back
    // unchanged.
    std::array<unsigned char, 16> bytes{};
    if (inet_pton(AF_INET6, ip.c_str(), bytes.data()) != 1) return ip;
    std::fill(bytes.begin() + BYTES_DA_REDE, bytes.end(), 0);
    std::array<char, INET6_ADDRSTRLEN> texto{};
    inet_ntop(AF_INET6, bytes.data(), texto.data(), texto.size());
    return std::string(texto.data()) + "/64";
}

Tentativas::Vaga::~Vaga() {
    // Empty after a refusal, a move or `ficar`: then there is nothing to give back.
    const auto lista = lista_.lock();
    if (!lista) return;
    const auto it = lista->feitas.find(chave_);
    if (it == lista->feitas.end()) return;
    const auto minha = std::ranges::find(it->second, t_);
    if (minha != it->second.end()) it->second.erase(minha);
}

Tentativas::Vaga Tentativas::pegar(const std::string& chave, double maximo, double janela_ms) {
    esquecer_velhas();
    const Monotonico agora = laco().agora();
    auto& feitas = lista_->feitas[chave];
    std::erase_if(feitas, [&](Monotonico t) { return static_cast<double>(agora - t) >= janela_ms; });
    if (static_cast<double>(feitas.size()) >= maximo) return {};
    feitas.push_back(agora);
    return {lista_, chave, agora};
}

bool Tentativas::permitido(const std::string& chave, double maximo, double janela_ms) {
    Vaga vaga = pegar(chave, maximo, janela_ms);
    const bool sim(vaga);
    vaga.ficar();
    return sim;
}

// Addresses come and go for months: those without a recent attempt are forgotten now and then.
void Tentativas::esquecer_velhas() {
    auto& feitas = lista_->feitas;
    if (feitas.size() < lista_->limpar_em) return;
    const Monotonico agora = laco().agora();
    std::erase_if(feitas, [&](const auto& par) {
        return par.second.empty() || agora - par.second.back() > MAIOR_JANELA_MS;
    });
    // 3000 keys left put the next sweep at 6000, 100 put it at 1024.
    lista_->limpar_em = std::max(LIMPAR_DESDE, feitas.size() * 2);
}
