// What an automated player may call and see on a test server, by the names that its tests use.
#include "servidor/adaptador_teste.h"
#include "servidor/servidor.h"

void Servidor::registrar_testes(Rotas& rotas) {
    teste_ = std::make_unique<AdaptadorTeste>(rede);
    teste_->ligar(rotas);
}
