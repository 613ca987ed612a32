// What an automated player may call and see on a test server, by the names that its tests use.
#include "motor/tempo/laco.h"
#include "servidor/adaptador_teste.h"
#include "servidor/servidor.h"

void Servidor::registrar_testes(Rotas& rotas) {
    teste_ = std::make_unique<AdaptadorTeste>(rede);
    teste_->ligar(rotas);
    teste_->operacao("servidor", "medir", [] {
        const Laco::Medida m = laco().medir();
        return dic({{"quadros", m.quadros}, {"ocupado", m.ocupado}, {"quadro_p99_ms", m.quadro_p99_ms}});
    });
}
