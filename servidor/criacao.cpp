// The modules of the server, in the order in which they are made and tied together. The order is part of the
// game: a later one may use what an earlier one made, and timers of the same moment fire in this order.
#include <cstdio>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "motor/tempo/laco.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/backup.h"
#include "servidor/admin/balanco.h"
#include "servidor/admin/consultas.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/admin/edicoes.h"
#include "servidor/admin/moderacao.h"
#include "servidor/admin/rascunho.h"
#include "servidor/admin/tabelas.h"
#include "servidor/banco/migrar_html.h"
#include "servidor/contas/config_jogador.h"
#include "servidor/contas/contas.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/reparos_servidor.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/jogo/antibot/antibot_servidor.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/chao/chao_servidor.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/classes/subclasse_ranking.h"
#include "servidor/jogo/classes/terceira_servidor.h"
#include "servidor/jogo/coleta/coleta_servidor.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/eventos/esgoto_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/guildas/guilda_evo_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/itens/itens_servidor.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/leilao/leilao_servidor.h"
#include "servidor/jogo/masmorras/escuridao_servidor.h"
#include "servidor/jogo/masmorras/masmorras_servidor.h"
#include "servidor/jogo/missoes/chegadas.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/jogo/oficios/servicos_servidor.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/jogo/passe/shopping_servidor.h"
#include "servidor/jogo/pesca/pesca.h"
#include "servidor/jogo/pesca/spots_servidor.h"
#include "servidor/jogo/pets/pets_guilda_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/jogo/veiculos/passageiros.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/portas.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/ponte_json.h"
#include "servidor/servidor.h"
#include "servidor/teste/adaptador_teste.h"
#include "servidor/teste/modo_teste.h"

namespace {

// Seconds between two calls of gravar_alguns, and the ticks of the world per second when the table
// gives no rate.
constexpr double GRAVAR_S = 0.25, POS_HZ = 10;
// Codes handed on when the server itself ends a connection: for a save it refuses, and for a
// character deleted while it plays on another line.
constexpr int SAVE_RECUSADO = 4010, APAGADO = 4012;
constexpr const char* SEM_VOCE =
    "Com esta lista de administradores você deixaria de ser um: ponha também o seu e-mail. Nada mudou.";

}  // namespace

Servidor::Servidor(Argumentos argumentos) : argumentos_(std::move(argumentos)) {}
// The body of a destructor runs before the members go, so the test mode ends while the modules are
// still there.
Servidor::~Servidor() { desligar_modo_teste(); }

// Without a database that stores the tables nothing is made but `dados_banco`.
void Servidor::criar_modulos() {
    // The tables come first, since what follows reads them through dados(): the items, the
    // settings of the server, the rate of the world.
    dados_banco = std::make_unique<DadosBanco>(banco);
    const DadosBanco::Semeadura s = dados_banco->semear();
    if (!s.guardou) return;
    if (s.atualizados > 0 || !s.conflitos.empty())
        std::printf("[servidor] dados do jogo: %d novos, %d atualizados, %zu com edição do administrador\n",
                    s.novos, s.atualizados, s.conflitos.size());
    // Tied only after the seeding, so nothing published during it can reach tabelas_mudaram while
    // no other module exists.
    dados_banco->publicou.ligar(vida_, [this](const auto& nomes) { tabelas_mudaram(nomes); });
    MigrarHtml::tudo(banco);
    if (const std::string teste = argumentos_.valor("teste-config"); !teste.empty()) ligar_modo_teste(teste);
    const Valor itens_do_jogo = dados().obter("items")["items"];
    itens_ = banco.cadastrar_itens(itens_do_jogo);
    // Zero is fine only when the table has no items itself. With items in it, zero means that none
    // were registered, and the start ends here without accounts, world or rooms.
    if (itens_ == 0 && !itens_do_jogo.vazio()) return;

    contas = std::make_unique<Contas>(banco, tentativas, argumentos_);
    // The loop counts in seconds, so an hour in milliseconds is divided by a second in
    // milliseconds.
    laco().cada(vida_, HORA_MS / SEGUNDO_MS, [this] { contas->limpar(); });
    // Only the table `servidor` is looked at here, for a change that would cost the account behind
    // it its own right. An empty text is no objection.
    dados_banco->recusar = [this](const std::string& nome, const Valor& tabela, const Valor& conta_id) {
        return nome == "servidor" && contas->tira_o_direito(tabela, conta_id) ? SEM_VOCE : "";
    };
    pers = std::make_unique<Personagens>(banco);
    backup = std::make_unique<Backup>(banco, manutencao);
    seg = std::make_unique<Seguranca>(banco, rede);
    // Read in full before the modules below get their reference to it. They share this one map, so
    // it must outlive them.
    mapa = std::make_unique<Mapa>(Mapa::Uso::REGRAS);
    mapa->ler_tudo();
    masmorras = std::make_unique<MasmorrasServidor>(rede, presentes, *mapa);
    mundo = std::make_unique<MundoServidor>(rede, *seg, presentes, *mapa);
    // No member holds this object: the function in `barrado` has its own share of it and keeps it
    // alive. `fazendas` is looked up only when a door is asked for, because it is made much
    // further down.
    const auto portas = std::make_shared<Portas>(*mapa);
    portas->outra = [this](int x, int y) { return fazendas->tem_porta(x, y); };
    // The first reason found wins: the jail, then the dungeons, then the doors. Null from all
    // three means that nothing here bars the way.
    mundo->barrado = [this, portas](const auto& cx, const auto& onde) {
        const char* motivo = Cadeia::barrado(cx, onde);
        if (!motivo) motivo = masmorras->barrado(cx, onde);
        return motivo ? motivo : portas->barrado(cx, onde);
    };
    // Needs `mundo`, which the clock started here calls at each tick.
    marcar_mundo();
    reparos = std::make_unique<ReparosServidor>(banco, rede);
    // Done before `vivo` and `entrada` are made, so no character can be in the world while old
    // items are exchanged.
    reparos->trocar_itens_antigos();

    vivo = std::make_unique<VivoServidor>(banco, *seg, *pers);
    entrada = std::make_unique<Entrada>(rede, presentes, *pers, *vivo);
    // Three cases: the character plays on the line that asked and just leaves; it plays on another
    // line, or the account has ended and `cx` is null, and that line is expelled with a code; or
    // it is not in the world. foi_apagado comes last in all three, when the character has been
    // told to go.
    pers->ao_apagar = [this](const Conexao::Ref& cx, int64_t id) {
        const auto joga = presentes.do_personagem(id);
        if (joga && joga == cx)
            entrada->deixar(cx);
        else if (joga)
            entrada->expulsar(joga, APAGADO, "Este personagem foi apagado.");
        foi_apagado(id);
    };
    pers->ao_criar = [this](const std::string& nome) { fazendas->tomaram_nome(nome); };
    contas->ao_esquecer = [this](int64_t conta) { pers->apagar_de(conta); };
    // `ausencia` and `entrada` need each other. The later one gets a reference, the earlier one a
    // function that is set below, so neither may be used for play before both are tied.
    ausencia = std::make_unique<Ausencia>(banco, presentes, *pers, *entrada);
    contas->largar_personagem = [this](const Conexao::Ref& cx) { return entrada->largar(cx); };
    entrada->acabar_ausencia = [this](const Conexao::Ref& cx) { ausencia->acabar(cx); };
    entrada->no_mapa = [this](double x, double y) { return mundo->no_mapa(x, y); };
    entrada->ao_entrar = [this](auto&... quem) { entrou(quem...); };
    entrada->ao_sair = [this](const Conexao::Ref& cx) { saiu(cx); };
    entrada->depois_de_sair = [this](const Conexao::Ref& cx) { depois_de_sair(cx); };
    manutencao.jogadores_trocados.ligar(vida_, [this] { trocaram_jogadores(); });
    manutencao.tirar_ausentes = [this] { ausencia->acabar_todas(); };
    // For each character present gravar_pendente is called first and the whole record is stored
    // after it. Keep the two in this order when something is added for maintenance.
    manutencao.gravar_todos = [this] {
        for (const Conexao::Ref& cx : presentes.todos()) {
            vivo->gravar_pendente(cx);
            pers->gravar(cx);
        }
    };

    mex = std::make_unique<Mexer>(banco, rede, presentes, *pers);
    criar(tele);
    chegadas = std::make_unique<Chegadas>();
    config_j = std::make_unique<ConfigJogador>(banco);

    admin = std::make_unique<AdminServidor>(banco, rede, presentes);
    // The same function as for `entrada`: it does nothing for a character whose player is there,
    // so it may be called without asking first.
    admin->acabar_ausencia = [this](const Conexao::Ref& cx) { ausencia->acabar(cx); };
    admin->comando("admin:backupBaixar",
                   [this](const Conexao::Ref&, const Valor& m) { return backup->bilhete(m["arquivo"]); });
    consultas = std::make_unique<Consultas>(*admin, banco, *mex);
    moderacao = std::make_unique<Moderacao>(*admin, banco, rede, *mex);
    balanco = std::make_unique<Balanco>(*admin, banco, *dados_banco);
    tabelas = std::make_unique<Tabelas>(*admin, *dados_banco, *balanco, rede);
    edicoes = std::make_unique<Edicoes>(*admin, banco, *mex, acaso);
    // Three functions instead of a reference: the editing module can list, open and close portals
    // without knowing the dungeons.
    edicoes->portais = {
        .lista = [this] { return masmorras->masm_extras_lista(); },
        .abrir = [this](const std::string& k, const Valor& qtd) { return masmorras->masm_invocar(k, qtd); },
        .fechar = [this] { return masmorras->masm_remover(); }};
    edicoes->deu_nivel = [this](const Conexao::Ref& ele) { vivo->deu_nivel(ele); };
    rascunho = std::make_unique<Rascunho>(*admin, banco, *balanco, rede);

    // The rooms of the game.
    criar(antibot, vida, itens, servicos, coleta, plantas, pesca, spots, progresso, subrank, terceira,
          correio, leilao, social, guildas, evo, pets, eventos, fazendas, obras, chao, combate, habs,
          monstros, pvp, justica, naval, passageiros, shopping, passe, chefes, diretor, escuridao, esgoto);

    fazendas->mudar_de_mapa();

    // From here on older modules get what they need from the rooms. `mundo` and `vivo` were made
    // long before `coleta`, `fazendas` and `itens`, so these ties can be used only after the rooms
    // exist.
    mundo->aberto = [this](double x, double y) { return coleta->nos().aberto(x, y); };
    vivo->reconciliar_fazendas = [this](const Conexao::Ref& cx, const Valor& ch) {
        fazendas->reconciliar(cx, ch);
    };
    // The vault, the chest and the banked money are reached at the vault's NPC, where an empty
    // answer means near enough. Any other place, such as the hold of a ship, is judged by
    // poroes::alcanca with the map.
    vivo->alcanca = [this](const Conexao::Ref& cx, std::string_view onde) {
        const bool cofre = onde == "bankItems" || onde == "houseChest" || onde == "bank";
        return cofre ? itens->longe_do_npc(cx, {}, "npc:cofre").empty() : poroes::alcanca(cx, onde, *mapa);
    };
    vivo->ao_estado = [this](const Conexao::Ref& cx) { completar_ficha(cx); };
    vivo->mudou_mochila = [this](const Conexao::Ref& cx) { mudou_mochila(cx); };

    // The order of these three counts when they fall on the same moment: the second's work, then
    // the waiting saves, then the storing. gravar_alguns runs four times a second.
    laco().cada(vida_, 1, [this] { um_segundo(); });
    laco().cada(vida_, 1.0 / TURNOS, [this] { tomar_saves(); });
    laco().cada(vida_, GRAVAR_S, [this] { entrada->gravar_alguns(); });
    // Tied last, when all that linha_caiu may call upon has been made.
    rede.saiu.ligar(vida_, [this](const Conexao::Ref& cx) { linha_caiu(cx); });
}

void Servidor::marcar_mundo() {
    const double hz = JS::ou(dados().obter("servidor")["rede"]["posHz"], POS_HZ);
    if (hz == pos_hz_) return;
    // The old clock must go first, or both would tick the world.
    laco().cancelar(relogio_do_mundo_);
    pos_hz_ = hz;
    relogio_do_mundo_ = laco().cada(vida_, 1 / hz, [this] { mundo->tick(); });
}

// The player sees the reason from the answer, or the general sentence when the answer has none.
// The line is closed either way.
void Servidor::recusar_save(const Conexao::Ref& cx, const Valor& resposta) {
    rede.derrubar(cx->id, resposta["erro"].texto("O servidor recusou dados que não batem com o jogo."),
                  SAVE_RECUSADO);
}
