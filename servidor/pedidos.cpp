// Every request that the server answers, and who answers it.
#include <algorithm>
#include <iterator>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/backup.h"
#include "servidor/contas/config_jogador.h"
#include "servidor/contas/contas.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/entrada.h"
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
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/rotas.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

namespace {

// Serves `com_calma` as the count and, in seconds, as the length of the window: 10 entries within
// 10 * SEGUNDO_MS. Raised to 20 it would allow 20 within 20 seconds, a larger burst at the same
// long-run rate.
constexpr double ENTRADAS = 10;  // so many at once, and no more than one a second

// Gives a fingerprint for each name that `dados()` lists, without the content; `baixar` takes the
// same names.
Valor impressoes() {
    const Valor hashes = dic();
    for (const std::string& nome : dados().nomes()) hashes.por(nome, dados().impressao(nome));
    return dic({{"hashes", hashes}});
}

// A name that `dados()` does not have is left out without a refusal: asked for two names of which
// one is unknown, it answers with one entry. A name given twice fills the same key again and so
// appears once.
Valor baixar(const Valor& nomes) {
    const Valor r = dic();
    for (const Valor& v : nomes.elementos())
        if (const std::string nome = JS::texto(v); dados().tem(nome)) r.por(nome, dados().publica(nome));
    return dic({{"dados", r}});
}

// Whoever lies there goes on looking; and the fish gets away from him.
bool so_olha(std::string_view tipo) {
    // Types are compared whole, not by prefix. A new request that merely looks must be added here
    // if its route carries `de_pe`, or a fallen player is refused it.
    constexpr std::string_view OLHAM[] = {
        "coleta:cargas", "coleta:cortados", "coleta:raios",  "pesca:perder",    "spots:estado",
        "fazenda:lista", "fazenda:plantas", "fazenda:ciclo", "fazenda:animais", "obra:canteiros"};
    return std::ranges::find(OLHAM, tipo) != std::end(OLHAM);
}

// What hits every player at once is done only for somebody who typed the words.
bool escreveu(const Valor& m, std::string_view palavras) { return m["confirmar"].vista() == palavras; }

}  // namespace

// Ties request types to handlers, each with the guards that are asked first: a guard that returns
// an empty `Barrado` lets the request go on, a filled one holds the refusal. The modules are
// dereferenced while registering, so all of them must have been made before this runs. `rotas` and
// the guards are locals, so handlers that outlive this call hold `this` and copies, never
// references to them.
void Servidor::registrar_pedidos() {
    Rotas rotas(rede);

    rotas.um("ping", {}, [](const Conexao::Ref&, const Valor&) { return feito({{"agora", JS::agora()}}); });

    using Cx = const Conexao::Ref&;
    rotas.um("dados:hashes", {guarda::conta}, [](Cx, const Valor&) { return impressoes(); });
    rotas.um("dados:baixar", {guarda::conta}, [](Cx, const Valor& m) { return baixar(m["arquivos"]); });
    // Made once and copied into the routes that need it: creating an account, and creating,
    // entering, owning or saving a character. Logging in, resuming and leaving do not carry it.
    const Guarda aberto = manutencao.guarda();
    rotas.um("conta:criar", {aberto}, [this](Cx cx, const Valor& m) { return contas->criar(cx, m); });
    rotas.um("conta:entrar", {}, [this](Cx cx, const Valor& m) { return contas->entrar(cx, m); });
    rotas.um("conta:convidado", {}, [this](Cx cx, const Valor&) { return contas->convidado(cx); });
    rotas.um("conta:converter", {}, [this](Cx cx, const Valor& m) { return contas->converter(cx, m); });
    rotas.um("conta:sair", {}, [this](Cx cx, const Valor&) { return contas->sair(cx); });
    rotas.um("sessao", {}, [this](Cx cx, const Valor& m) { return contas->retomar(cx, m); });
    rotas.modulo(*config_j, {guarda::conta});

    rotas.um("pers:lista", {guarda::conta}, [this](Cx cx, const Valor&) { return pers->lista(cx); });
    rotas.um("pers:criar", {guarda::conta, aberto},
             [this](Cx cx, const Valor& m) { return pers->criar(cx, m); });
    rotas.um("pers:apagar", {guarda::conta}, [this](Cx cx, const Valor& m) { return pers->apagar(cx, m); });
    // To load a character is the heaviest thing that a player's game may ask for.
    const Guarda com_calma = [this](Cx cx, const Valor&, const std::string&) -> Barrado {
        // Dereferences `conta` without asking whether it is there, so this guard may stand only on
        // routes that also have `guarda::conta`, listed before it.
        const int64_t conta = cx->conta->id;
        // Counted by account and not by line, so reconnecting does not start a new count: account
        // 7 uses the key "e:7" on whatever line it plays. Id 0 belongs to the test adapter, which
        // is not limited.
        if (!conta || tentativas.permitido("e:" + std::to_string(conta), ENTRADAS, ENTRADAS * SEGUNDO_MS))
            return {};
        return recusa("Muitas tentativas: espere um pouco.");
    };
    rotas.um("pers:entrar", {guarda::conta, aberto, com_calma},
             [this](Cx cx, const Valor& m) { return entrada->entrar(cx, m); });
    rotas.um("pers:dono", {guarda::personagem, aberto},
             [this](Cx cx, const Valor& m) { return vivo->dono(cx, m); });
    // Two names for one and the same save, so a change to the handler reaches both.
    for (const char* tipo : {"pers:estado", "salvar"})
        rotas.um(tipo, {guarda::personagem, aberto}, [this](Cx cx, const Valor& m) {
            const Valor r = vivo->salvar(cx, m);
            // A refused save has two effects: `recusar_save` deals with the line, and the caller
            // still gets `r` as the answer to its request.
            if (JS::v(r["recusado"])) recusar_save(cx, r);
            return r;
        });

    // `chegou_ponto` is given the line but not the message, so it has to come after `posicao` has
    // dealt with the new place. The other way round it would go by the place from before.
    rotas.um("pos", {guarda::calado}, [this](Cx cx, const Valor& m) {
        mundo->posicao(cx, m);
        chegadas->chegou_ponto(cx);
    });
    rotas.um("aparencia", {guarda::calado}, [this](Cx cx, const Valor& m) { mundo->aparencia(cx, m); });
    rotas.um("rede", {guarda::calado}, [this](Cx cx, const Valor& m) { mundo->repassar(cx, m); });
    // The dead neither gather, fish, farm, build nor trade.
    const Guarda de_pe = [this](Cx cx, const Valor&, const std::string& tipo) -> Barrado {
        // Whoever is alive passes at once; for the fallen the type decides. Lying there,
        // "pesca:perder" goes through because `so_olha` lists it, while "coleta:coletar" is
        // refused.
        if (!vida->morto(cx) || so_olha(tipo)) return {};
        return recusa("Você está caído.");
    };
    // People serve who stands in their town.
    const Guarda npc = [this](Cx cx, const Valor& m, const std::string& tipo) -> Barrado {
        // `longe_do_npc` answers with the text of the refusal, and empty text means that nothing
        // stands in the way. A refusal is also written to `banco` with the character's name and
        // the request type, so `cx->pers` must be set: use this guard only behind one that asks
        // for a character.
        const std::string nao = itens->longe_do_npc(cx, m, tipo);
        if (nao.empty()) return {};
        banco.registrar(cx, "seguranca:npc-longe", cx->pers->nome + ": " + tipo);
        return recusa(nao);
    };
    rotas.modulo(*itens, {guarda::carregado});
    rotas.modulo(itens->comercio, {guarda::carregado, de_pe, npc});
    // `npc` is missing from the guards on purpose of the branch below: the shop "ilegal" is served
    // by `esgoto` and must not be held to the distance rule. For other shops the handler calls
    // `npc` itself, and since it is not told the request type, it spells it out. `npc` is captured
    // by value because the local is gone when a request arrives.
    rotas.um("loja:comprar", {guarda::carregado, de_pe}, [this, npc](Cx cx, const Valor& m) {
        if (m["loja"].vista() == "ilegal") return esgoto->comprar(cx, m);
        if (const Barrado longe = npc(cx, m, "loja:comprar")) return *longe;
        return itens->comercio.comprar(cx, m);
    });

    // Here the module does its own registering and is handed the guards to use, the same three as
    // for `itens->comercio`.
    servicos->registrar(rotas, {guarda::carregado, de_pe, npc});

    // Others hear of each of these, some of them everybody: a changed game could send them without end.
    const auto por_minuto = [](const char* o_que, size_t vezes) -> Guarda {
        // Builds a guard that lets `vezes` requests through within a minute and refuses more. The
        // key is `o_que`, not the request type, so all requests of a module share one count: with
        // "amigos" and 30, adding and removing draw on the same thirty. "terras" and "lotes" count
        // apart. Only the pointer `o_que` is copied, so pass a string literal, which lives as long
        // as the program.
        return [=](Cx cx, const Valor&, const std::string&) -> Barrado {
            if (Seguranca::janela(cx, o_que, vezes, MINUTO_MS)) return {};
            return recusa("Devagar: espere um pouco.");
        };
    };
    rotas.modulo(*social, {guarda::personagem});
    rotas.modulo(social->convites, {guarda::personagem});
    rotas.modulo(social->amigos, {guarda::personagem, por_minuto("amigos", 30)});
    rotas.modulo(social->bloqueios, {guarda::personagem});
    rotas.modulo(social->grupos, {guarda::personagem});
    rotas.modulo(social->conversas, {guarda::personagem});
    rotas.modulo(social->trocas, {guarda::carregado});
    rotas.modulo(social->reportes, {guarda::personagem});
    // Counters that one reaches from anywhere, but not through bars.
    const Guarda solto = [](Cx cx, const Valor&, const std::string&) -> Barrado {
        // Looks at the live record at the time of each request, so nothing needs to be registered
        // again when a sentence begins or ends.
        if (!Personagem::preso(cx->ch)) return {};
        return recusa("Preso: inventário, troca e skills bloqueados até o fim da pena.");
    };
    rotas.modulo(*correio, {guarda::personagem, solto});
    rotas.modulo(*leilao, {guarda::personagem, solto});
    rotas.modulo(*fazendas, {guarda::carregado, de_pe, por_minuto("terras", 90)});
    rotas.modulo(*obras, {guarda::carregado, de_pe});
    rotas.modulo(obras->garagem, {guarda::carregado});
    rotas.modulo(fazendas->imposto, {guarda::carregado, de_pe});
    rotas.modulo(fazendas->leiloes, {guarda::carregado, de_pe, por_minuto("lotes", 30)});
    rotas.modulo(*guildas, {guarda::carregado});
    rotas.modulo(guildas->bau, {guarda::carregado, solto});
    rotas.modulo(*evo, {guarda::carregado});
    rotas.modulo(*pets, {guarda::carregado});
    rotas.modulo(*antibot, {guarda::curto});
    // Who farms proves now and then that he is a person.
    const Guarda humano = [this](Cx cx, const Valor&, const std::string& tipo) {
        return antibot->conferir(cx, tipo);
    };
    // Registered by itself so that `humano` applies to the gathering; the rest of `coleta`, just
    // below, goes without that check.
    rotas.um("coleta:coletar", {guarda::personagem, de_pe, humano},
             [this](Cx cx, const Valor& m) { return coleta->coletar(cx, m); });
    rotas.modulo(*coleta, {guarda::personagem, de_pe});
    rotas.modulo(*pesca, {guarda::personagem, de_pe, humano});
    // Harvests and animal products are singled out in the same way: these two have `humano`, the
    // modules `plantas` and `plantas->animais` below do not.
    rotas.um("fazenda:colher", {guarda::personagem, de_pe, humano},
             [this](Cx cx, const Valor& m) { return plantas->colher(cx, m); });
    rotas.um("fazenda:produto", {guarda::personagem, de_pe, humano},
             [this](Cx cx, const Valor& m) { return plantas->animais.produto(cx, m); });
    rotas.modulo(*plantas, {guarda::personagem, de_pe});
    rotas.modulo(plantas->animais, {guarda::personagem, de_pe});
    rotas.modulo(*spots, {guarda::personagem, de_pe});
    rotas.modulo(*tele, {guarda::personagem});
    rotas.modulo(progresso->missoes, {guarda::personagem});
    rotas.modulo(*subrank, {guarda::personagem});
    rotas.modulo(*terceira, {guarda::personagem});
    rotas.modulo(*shopping, {guarda::personagem});
    // The module is registered in any case, and `ligado` stands among its guards to decide. It is
    // used without an object, so it cannot lean on the state of `passe`.
    rotas.modulo(*passe, {guarda::carregado, PasseServidor::ligado});
    rotas.modulo(*vida, {guarda::calado});
    // Must not carry `de_pe`: whoever asks to come back is fallen, and `so_olha` does not list
    // this type, so he would be refused for ever.
    rotas.um("jog:renascer", {guarda::curto},
             [this](Cx cx, const Valor& m) { return vida->pedir_renascer(cx, m); });
    rotas.modulo(*pvp, {guarda::personagem});
    rotas.modulo(pvp->golpes, {guarda::personagem});
    rotas.modulo(justica->pocas, {guarda::carregado});
    rotas.modulo(justica->juri, {guarda::carregado});
    rotas.modulo(justica->juri.fila, {guarda::carregado});
    rotas.modulo(*eventos, {guarda::carregado});
    // No guard here, so the line may have neither account nor character yet; `estado` must not
    // count on either. The same goes for "esgoto:estado".
    rotas.um("evento:estado", {}, [this](Cx cx, const Valor& m) { return eventos->estado(cx, m); });
    rotas.um("evento:forcar", {guarda::admin},
             [this](Cx cx, const Valor& m) { return eventos->forcar(cx, m); });
    rotas.um("evento:terminar", {guarda::admin},
             [this](Cx cx, const Valor& m) { return eventos->encerrar(cx, m); });
    rotas.modulo(*esgoto, {guarda::curto});
    rotas.um("esgoto:estado", {}, [this](Cx cx, const Valor& m) { return esgoto->estado(cx, m); });
    rotas.um("esgoto:admin", {guarda::admin},
             [this](Cx cx, const Valor& m) { return esgoto->operar(cx, m); });
    rotas.modulo(*combate, {guarda::calado, humano});
    rotas.modulo(*naval, {guarda::carregado});
    rotas.modulo(naval->aparelhos, {guarda::carregado});
    rotas.modulo(naval->canhoes, {guarda::carregado});
    rotas.modulo(combate->consumiveis, {guarda::carregado});
    // Opening a bag asks for `humano`, which the other consumables above do not.
    rotas.um("bolsa:abrir", {guarda::carregado, humano},
             [this](Cx cx, const Valor& m) { return combate->consumiveis.abrir_bolsa(cx, m); });
    rotas.modulo(*habs, {guarda::carregado});
    rotas.modulo(*monstros, {guarda::calado});
    rotas.modulo(*chefes, {guarda::personagem});
    rotas.modulo(*diretor, {guarda::personagem});
    rotas.modulo(*escuridao, {guarda::carregado});
    rotas.modulo(monstros->esfolar, {guarda::personagem, de_pe});
    rotas.modulo(*passageiros, {guarda::carregado});
    rotas.modulo(*chao, {guarda::carregado});
    // The answer is the same for everybody: neither the line nor the message is looked at.
    rotas.um("masm:extras", {}, [this](Cx, const Valor&) {
        return feito({{"lista", masmorras->masm_extras_lista()}});
    });

    // The star stands for a whole family of types, and no guard is listed, so the decision about
    // who may give which order is left to `tratar`, which gets the line for it.
    rotas.um("admin:*", {}, [this](Cx cx, const Valor& m) { return admin->tratar(cx, m); });
    rotas.um("admin:backups", {guarda::admin}, [this](Cx, const Valor&) { return backup->estado(); });
    // `conta_id()` is null for an account with id 0, so a backup made through the test adapter
    // names nobody.
    rotas.um("admin:backupFazer", {guarda::admin},
             [this](Cx cx, const Valor&) { return backup->fazer("manual", cx->conta_id()); });
    // Two conditions: the account must pass `guarda::admin`, and the words must match to the
    // letter, so "resetar jogadores" is refused. They are compared before `backup` is called, so a
    // refusal changes nothing.
    rotas.um("admin:resetJogadores", {guarda::admin}, [this](Cx cx, const Valor& m) -> Resposta {
        if (!escreveu(m, "RESETAR JOGADORES")) return recusa("Para confirmar, escreva RESETAR JOGADORES.");
        return backup->resetar(cx->conta_id());
    });
    rotas.um("admin:restaurarJogadores", {guarda::admin}, [this](Cx cx, const Valor& m) -> Resposta {
        if (!escreveu(m, "RESTAURAR")) return recusa("Para confirmar, escreva RESTAURAR.");
        return backup->restaurar(m["arquivo"], cx->conta_id());
    });

    // `teste_` is created in there, so outside test mode it stays null, and code that uses it must
    // allow for that.
    if (modo_teste().ligado) registrar_testes(rotas);
}
