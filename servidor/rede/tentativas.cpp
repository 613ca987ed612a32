#include "servidor/rede/tentativas.h"

#include <algorithm>

#include "motor/tempo/laco.h"

namespace {

constexpr int64_t MAIOR_JANELA_MS = 3600000;
constexpr size_t LIMPAR_DESDE = 1024;

}  // namespace

bool Tentativas::tem_vaga(const std::string& chave, double maximo, double janela_ms) {
    const auto it = tentativas_.find(chave);
    if (it == tentativas_.end()) return maximo > 0;
    const Monotonico agora = laco().agora();
    std::erase_if(it->second, [&](Monotonico t) { return static_cast<double>(agora - t) >= janela_ms; });
    return static_cast<double>(it->second.size()) < maximo;
}

void Tentativas::gastar_vaga(const std::string& chave) {
    esquecer_velhas();
    tentativas_[chave].push_back(laco().agora());
}

bool Tentativas::permitido(const std::string& chave, double maximo, double janela_ms) {
    if (!tem_vaga(chave, maximo, janela_ms)) return false;
    gastar_vaga(chave);
    return true;
}

// Addresses come and go for months: those without a recent attempt are forgotten now and then.
void Tentativas::esquecer_velhas() {
    if (tentativas_.size() < limpar_em_) return;
    const Monotonico agora = laco().agora();
    std::erase_if(tentativas_, [&](const auto& par) {
        return par.second.empty() || agora - par.second.back() > MAIOR_JANELA_MS;
    });
    limpar_em_ = std::max(LIMPAR_DESDE, tentativas_.size() * 2);
}
