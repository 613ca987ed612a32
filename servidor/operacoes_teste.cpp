// What an automated player may call and see on a test server, by the names that its tests use.
#include "motor/tempo/laco.h"
#include "servidor/adaptador_teste.h"
#include "servidor/ausencia.h"
#include "servidor/dados_banco.h"
#include "servidor/estado_ficha.h"
#include "servidor/estado_vida.h"
#include "servidor/mundo_servidor.h"
#include "servidor/posicao_salva.h"
#include "servidor/seguranca.h"
#include "servidor/servidor.h"
#include "servidor/vivo_servidor.h"

// `registrar_pedidos` calls this at its end, in test mode, with the same `rotas`. `mex`, `pers`
// and `mundo` are dereferenced right here, so they must exist before requests are registered.
void Servidor::registrar_testes(Rotas& rotas) {
    teste_ = std::make_unique<AdaptadorTeste>(rede);
    teste_->ligar(rotas);
    teste_->ligar_fichas(rotas, *mex, *pers);
    // The lambda asks `presentes` when it is called, not now, so a test gets whoever is in the
    // world at that moment.
    teste_->no_mundo = [this] { return presentes.todos(); };

    teste_->membros<EstadoFicha>();
    teste_->membros<PosicaoSalva>();
    teste_->membros<VivoServidor::Estado>();
    teste_->membros<VivoServidor::Ritmo>();
    teste_->estado<EstadoVida>("vida");
    teste_->membros<Presenca>();
    teste_->membros<MundoServidor::Olhar>();
    teste_->estado<Ausencia::Estado>("ausente");
    teste_->estado<Seguranca::Movimento>("mov");
    teste_->extra("jid", [](const Conexao::Ref& cx) { return MundoServidor::jid(*cx); });
    teste_->operacao("mundo", "pub", *mundo, &MundoServidor::pub);
    // Takes both lines by `Ref`, which may be null: a missing one gives false before `perto` would
    // dereference it.
    teste_->operacao("mundo", "perto",
                     [](Conexao::Ref a, Conexao::Ref b) { return a && b && MundoServidor::perto(*a, *b); });

    teste_->geral("dadosV", [this] { return dados_banco->versao(); });
    // The keys are what tests read; renaming one here breaks them even if the fields of `Medida`
    // stay.
    teste_->operacao("servidor", "medir", [] {
        const Laco::Medida m = laco().medir();
        return dic({{"quadros", m.quadros}, {"ocupado", m.ocupado}, {"quadro_p99_ms", m.quadro_p99_ms}});
    });
}
