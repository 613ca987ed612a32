// What an automated player may call and see on a test server, by the names that its tests use.
#include "comum/dados.h"
#include "motor/tempo/laco.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/jogo/antibot/antibot_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"
#include "servidor/teste/adaptador_teste.h"

void Servidor::registrar_testes(Rotas& rotas) {
    teste_ = std::make_unique<AdaptadorTeste>(rede);
    teste_->ligar(rotas);
    teste_->ligar_fichas(rotas, *mex, *pers);
    rotas.um("teste:adiantar", {AdaptadorTeste::so_admin},
             [this](const Conexao::Ref&, const Valor& m) { return adiantar(m["ms"].real()); });
    // What the server draws from now on, over and over; without numbers it is luck again.
    rotas.um("teste:acaso", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        std::vector<double> sorteios;
        for (const Valor& n : m["sorteios"].elementos()) sorteios.push_back(n.real());
        acaso = sorteios.empty() ? Acaso() : Acaso(std::move(sorteios));
        return feito();
    });
    // All who guard that dungeon are gone, and its gate stands open.
    rotas.um("teste:portao", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        const SalaRef sala = monstros->sala(m["mapa"].texto());
        if (!sala) return recusa("Masmorra desconhecida.");
        monstros->apagar_de(sala->mapa);
        sala->portao_aberto = true;
        return feito();
    });
    // What somebody who reads his check would answer.
    rotas.um("teste:verificacao", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        const Conexao::Ref ele = presentes.do_personagem(m["id"].inteiro());
        return feito({{"certa", ele ? antibot->certa(ele) : Valor()}});
    });
    // Land without a scroll and without works.
    rotas.um("teste:fazenda", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        const Conexao::Ref dono = presentes.do_personagem(m["id"].inteiro());
        const Valor tipo = dados().obter("farm")["plots"][m["kind"].vista()];
        if (!dono || !tipo.eh_dic()) return recusa("Terreno desconhecido.");
        const Valor f = FazendasServidor::nova(fazendas->novo_id("faz"), m["kind"].texto(),
                                               {.x = static_cast<int>(m["x"].real()),
                                                .y = static_cast<int>(m["y"].real()),
                                                .w = static_cast<int>(tipo["size"].real())},
                                               dono->pers_id(), dono->pers->nome);
        fazendas->salvar(f);
        fazendas->sincronizar_homes(dono->pers_id());
        fazendas->avisar(f["id"].texto(), f);
        return feito({{"id", f["id"]}});
    });
    teste_->no_mundo = [this] { return presentes.todos(); };

    teste_->membros<EstadoFicha>();
    teste_->membros<PosicaoSalva>();
    teste_->membros<VivoServidor::Estado>();
    teste_->membros<VivoServidor::Ritmo>();
    teste_->estado<EstadoVida>("vida");
    teste_->estado<HabilidadesServidor::Estado>("habs");
    teste_->membros<Presenca>();
    teste_->membros<MundoServidor::Olhar>();
    teste_->estado<Ausencia::Estado>("ausente");
    teste_->estado<Seguranca::Movimento>("mov");
    teste_->extra("jid", [](const Conexao::Ref& cx) { return MundoServidor::jid(*cx); });
    teste_->operacao("mundo", "pub", *mundo, &MundoServidor::pub);
    teste_->operacao("mundo", "perto",
                     [](Conexao::Ref a, Conexao::Ref b) { return a && b && MundoServidor::perto(*a, *b); });

    teste_->geral("dadosV", [this] { return dados_banco->versao(); });
    teste_->operacao("servidor", "medir", [] {
        const Laco::Medida m = laco().medir();
        return dic({{"quadros", m.quadros}, {"ocupado", m.ocupado}, {"quadro_p99_ms", m.quadro_p99_ms}});
    });
}
