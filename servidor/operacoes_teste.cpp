// What an automated player may call and see on a test server, by the names that its tests use.
#include "motor/tempo/laco.h"
#include "servidor/adaptador_teste.h"
#include "servidor/estado_ficha.h"
#include "servidor/estado_vida.h"
#include "servidor/posicao_salva.h"
#include "servidor/servidor.h"
#include "servidor/vivo_servidor.h"

void Servidor::registrar_testes(Rotas& rotas) {
    teste_ = std::make_unique<AdaptadorTeste>(rede);
    teste_->ligar(rotas);
    teste_->ligar_fichas(rotas, *mex, *pers);
    teste_->no_mundo = [this] { return presentes.todos(); };

    teste_->membros<EstadoFicha>();
    teste_->membros<PosicaoSalva>();
    teste_->membros<VivoServidor::Estado>();
    teste_->estado<EstadoVida>("vida");
    teste_->operacao("servidor", "medir", [] {
        const Laco::Medida m = laco().medir();
        return dic({{"quadros", m.quadros}, {"ocupado", m.ocupado}, {"quadro_p99_ms", m.quadro_p99_ms}});
    });
}
