// What an automated player may call and see on a test server, by the names that its tests use.
#include "comum/dados.h"
#include "motor/tempo/laco.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/jogo/antibot/antibot_servidor.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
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
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/leilao/leilao_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/jogo/passe/shopping_servidor.h"
#include "servidor/jogo/pesca/pesca.h"
#include "servidor/jogo/pesca/spots_servidor.h"
#include "servidor/jogo/pets/pets_guilda_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/veiculos/passageiros.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"
#include "servidor/teste/adaptador_teste.h"

namespace {

// A monster under the names that tests know it by. What is written here, `assumir` takes over.
struct MobDeTeste {
    // The two states are single characters in the monster and become texts of length one here, and
    // the home point becomes a dictionary. These three are copies, so a change to them reaches the
    // monster only through assumir.
    explicit MobDeTeste(MobDoServidor& m)
        : m(m), st(1, m.st), st_antes(1, m.st_antes), lar(dic({{"x", m.lar.x}, {"y", m.lar.y}})) {}

    // Holds a reference, so what is written to these fields lands in the monster at once, without
    // assumir.
    struct Efeitos {
        EfeitosNoMob& e;
        void campos(auto&& f) {
            f("atordoado", e.atordoado), f("raiz", e.raiz), f("lento", e.lento), f("medo", e.medo);
            f("provocado", e.provocado), f("silencio", e.silencio), f("correntes", e.correntes);
            f("gelo", e.gelo), f("fraco", e.fraco), f("fraqueza", e.fraqueza);
        }
    };
    // One list of names serves both ways: em_valor reads through it for the "monstros" list, and
    // de_valor writes through it for teste:mob. A name added here can therefore be seen and
    // changed by tests. Apart from home, st and stAnt, the fields refer straight to the live
    // monster.
    void campos(auto&& f) {
        f("mapa", m.mapa), f("x", m.pos.x), f("y", m.pos.y), f("home", lar), f("hp", m.hp), f("maxHp", m.max);
        f("st", st), f("stAnt", st_antes), f("passivo", m.passivo), f("morto", m.morto), f("elite", m.elite);
        f("nome", m.nome), f("nivel", m.nivel), f("desc", m.desc), f("t", m.t);
        f("next", m.decide_em), f("atkReady", m.atq_em), f("skillReady", m.skill_em), f("ef", ef);
    }
    void assumir() {
        // An empty text leaves the monster's state as it was, and of a longer one only the first
        // character counts: "abc" sets 'a'.
        if (!st.empty()) m.st = st[0];
        if (!st_antes.empty()) m.st_antes = st_antes[0];
        // Home is taken back as a whole, whether the request named it or not. If it did not, these
        // are the numbers that the constructor put in, and nothing changes.
        m.lar = {lar["x"].real(), lar["y"].real()};
    }

    MobDoServidor& m;
    std::string st, st_antes;
    Valor lar;
    // Bound through `m`, so it has to stay declared after it: members are initialised in the order
    // of their declaration.
    Efeitos ef{m.ef};
};

// A player goes before a decoy if both are set, and no target gives an empty value. A decoy whose
// `k` is empty is reported as "clone", and one without an owner has an empty $dono.
Valor alvo_em_valor(const AlvoDeMob& a) {
    if (a.jogador) return dic({{"$cx", a.jogador->id}});
    if (!a.isca) return {};
    const std::string& k = a.isca->k;
    return dic(
        {{"$isca", k.empty() ? "clone" : k}, {"$dono", a.isca->dono ? Valor(a.isca->dono->id) : Valor()}});
}

// Flattens the optional group for the tests; no group becomes an empty value, not a dictionary
// with empty fields.
Valor grupo_em_valor(const std::optional<Grupo>& g) {
    if (!g) return {};
    return dic({{"id", g->id},
                {"lider", g->lider},
                {"membros", em_valor(g->membros)},
                {"online", em_valor(g->online)},
                {"loot", g->loot}});
}

}  // namespace

// The adapter is made first because everything below registers through it. Services such as *mex,
// *mundo and *vida are dereferenced while this runs, so they must exist before the call. Many of
// the handlers keep `this`, so the server has to outlive the routes and the adapter that hold
// them.
void Servidor::registrar_testes(Rotas& rotas) {
    teste_ = std::make_unique<AdaptadorTeste>(rede);
    teste_->ligar(rotas);
    teste_->ligar_fichas(rotas, *mex, *pers);
    rotas.um("teste:adiantar", {AdaptadorTeste::so_admin},
             [this](const Conexao::Ref&, const Valor& m) { return adiantar(m["ms"].real()); });
    // His next leap is no cheat, wherever it ends; with a place: he stands there.
    rotas.um("teste:levar", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        // Only characters now present can be moved; for one who is offline the request is refused
        // and nothing is changed.
        const Conexao::Ref ele = presentes.do_personagem(m["id"].inteiro());
        if (!ele) return recusa("Personagem não encontrado.");
        Posicao la;
        la.x = m["x"].real(), la.y = m["y"].real(), la.mapa = m["mapa"].texto(Posicao::MUNDO);
        // `x` alone decides whether there is a place. A request with only `y` or `mapa` counts as
        // one without, and merely frees the next leap.
        if (m.tem("x"))
            mundo->levar(ele, la);
        else
            Seguranca::liberar_salto(*ele);
        return feito();
    });
    // What the server draws from now on, over and over; without numbers it is luck again.
    rotas.um("teste:acaso", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        std::vector<double> sorteios;
        for (const Valor& n : m["sorteios"].elementos()) sorteios.push_back(n.real());
        // The generator is replaced as a whole, so a second request begins its own list at the
        // front and keeps nothing of the earlier one.
        acaso = sorteios.empty() ? Acaso() : Acaso(std::move(sorteios));
        return feito();
    });
    // All who guard that dungeon are gone, and its gate stands open.
    rotas.um("teste:portao", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        // The name in the request serves only to find the room; the monsters are then removed by
        // the room's own `mapa`. An unknown name is refused before anything is touched.
        const SalaRef sala = monstros->sala(m["mapa"].texto());
        if (!sala) return recusa("Masmorra desconhecida.");
        monstros->apagar_de(sala->mapa);
        sala->portao_aberto = true;
        return feito();
    });
    // Overwrites what a monster is and does. Whom it was after by his blows, it forgets.
    rotas.um("teste:mob", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        const MobRef mob = monstros->mob(JS::texto(m["id"]));
        // Both checks come before the first write, so a refused request leaves the monster as it
        // was.
        if (!mob || !m["campos"].eh_dic()) return recusa("Monstro não encontrado.");
        MobDeTeste visto(*mob);
        de_valor(visto, m["campos"]);
        // Has to follow de_valor, which has by now written most fields straight into the monster
        // but st, stAnt and home only into the copies of the view.
        visto.assumir();
        // The target is no part of the view's fields and is set apart. Leaving out `alvo` keeps
        // the present one. Only a player can be named, by $cx; the decoy is emptied in any case,
        // so a $isca read from the monster list cannot be written back.
        if (m["campos"].tem("alvo"))
            mob->alvo = {.jogador = teste_->achar(m["campos"]["alvo"]["$cx"]), .isca = {}};
        // Happens on every accepted request, even one that changes no more than `hp`. A test that
        // needs the threat of earlier blows must land them after this call.
        mob->ameaca.clear();
        return feito();
    });
    // What somebody who reads his check would answer.
    rotas.um("teste:verificacao", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        const Conexao::Ref ele = presentes.do_personagem(m["id"].inteiro());
        // If the character is not present, the request still succeeds and `certa` is an empty
        // value, so a test has to look at the value and not at the success alone.
        return feito({{"certa", ele ? antibot->certa(ele) : Valor()}});
    });
    // Land without a scroll and without works.
    rotas.um("teste:fazenda", {AdaptadorTeste::so_admin}, [this](const Conexao::Ref&, const Valor& m) {
        // The owner must be online, since his id and name are read from his connection. An absent
        // owner and an unknown kind get the same refusal.
        const Conexao::Ref dono = presentes.do_personagem(m["id"].inteiro());
        const Valor tipo = dados().obter("farm")["plots"][m["kind"].vista()];
        if (!dono || !tipo.eh_dic()) return recusa("Terreno desconhecido.");
        // The width comes from the kind's `size` in the farm table and not from the request, so a
        // test chooses only the kind and the corner: a kind with size 12 placed at 30, 40 has x
        // 30, y 40 and w 12.
        const Valor f = FazendasServidor::nova(fazendas->novo_id("faz"), m["kind"].texto(),
                                               {.x = static_cast<int>(m["x"].real()),
                                                .y = static_cast<int>(m["y"].real()),
                                                .w = static_cast<int>(tipo["size"].real())},
                                               dono->pers_id(), dono->pers->nome);
        // Only kinds marked `guilda` carry a guild. It is entered before the plot is saved and
        // announced, so that both already see it.
        if (JS::v(tipo["guilda"])) f.por("guildId", guildas->guilda_de(dono->pers_id())["guildaId"]);
        fazendas->salvar(f);
        // The plot was saved just above, so it is already on record when the owner's homes are
        // brought into line.
        fazendas->sincronizar_homes(dono->pers_id());
        fazendas->avisar(f["id"].texto(), f);
        return feito({{"id", f["id"]}});
    });
    // A function and not a list, so that whoever asks gets those present at that moment, not those
    // present at registration.
    teste_->no_mundo = [this] { return presentes.todos(); };

    // Of the state types here, those given to `estado` are registered under a name, such as
    // EstadoVida under "vida"; those given to `membros` come without one.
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
    // From here on come values worked out by a function from the connection, under names of their
    // own beside the state types above.
    teste_->extra("jid", [](const Conexao::Ref& cx) { return MundoServidor::jid(*cx); });
    teste_->extra("_nivelRef", [this](const Conexao::Ref& cx) { return combate->nivel_ref(cx); });
    // The group is looked up by character id, while the function receives a connection. Someone
    // without a group gets an empty value.
    teste_->extra("_party",
                  [this](const Conexao::Ref& cx) { return grupo_em_valor(social->party_de(cx->pers_id())); });
    teste_->extra("_guilda", [this](const Conexao::Ref& cx) { return guildas->guilda_de(cx->pers_id()); });
    teste_->extra("_maxAgora", [this](const Conexao::Ref& cx) { return habs->max_agora(cx); });
    teste_->extra("_maxDe", [this](const Conexao::Ref& cx) { return combate->max_de(cx); });

    // The view is only read here, so assumir is not needed. `id` and `alvo` are added by hand
    // because the view does not list them, which also keeps teste:mob from changing an id through
    // the fields.
    teste_->geral("monstros", [this] {
        const Valor r = lista();
        for (const MobRef& m : monstros->todos()) {
            const Valor v = em_valor(MobDeTeste(*m));
            v.por("id", m->id), v.por("alvo", alvo_em_valor(m->alvo));
            r.juntar(v);
        }
        return r;
    });
    // Asks the sewer for its state on behalf of nobody, with a null connection, and picks one
    // field out of the answer.
    const auto do_esgoto = [this](const char* o_que) {
        return esgoto->operar(nullptr, dic({{"acao", "estado"}}))[o_que];
    };
    // The helper is copied into this function by [=]. It is a local of registrar_testes, so a
    // reference to it would dangle as soon as registration is over.
    teste_->geral("esgoto", [=] { return do_esgoto("ev"); });
    teste_->geral("esgotoFila", [=] { return do_esgoto("fila"); });
    teste_->geral("dadosV", [this] { return dados_banco->versao(); });

    using Cx = Conexao::Ref;
    // An operation is registered by group and name, either as an object with one of its methods or
    // as a lambda. The lambdas serve where arguments or results need converting or a check.
    teste_->operacao("mundo", "pub", *mundo, &MundoServidor::pub);
    // A missing second player counts as not near. The test has to stand first, because it keeps *b
    // from being formed on an empty reference.
    teste_->operacao("mundo", "perto", [](Cx a, Cx b) { return b && MundoServidor::perto(*a, *b); });
    teste_->operacao("mundo", "anunciar", *mundo, &MundoServidor::anunciar);

    teste_->pedidos("vida", *vida);
    // Takes the cause as a string of its own, so the text lives until morrer has returned; `cheia`
    // below does the same with its argument.
    teste_->operacao("vida", "morrer", [this](Cx cx, std::string por) { vida->morrer(cx, por); });
    teste_->operacao("vida", "renascer", *vida, &VidaServidor::renascer);
    teste_->operacao("vida", "morto", *vida, &VidaServidor::morto);
    teste_->operacao("vida", "cheia", [this](Cx cx, std::string qual) { return vida->cheia(cx, qual); });
    teste_->operacao("vida", "curar", *vida, &VidaServidor::curar);
    teste_->operacao("vida", "dar_mana", *vida, &VidaServidor::dar_mana);

    // Several objects can share one group: what `consumiveis` answers is found under "combate"
    // too, so a test need not know which object handles it.
    teste_->pedidos("combate", *combate, combate->consumiveis);
    teste_->operacao("combate", "golpes", *combate, &CombateServidor::golpes);
    teste_->operacao("combate", "nivel_ref", *combate, &CombateServidor::nivel_ref);
    teste_->operacao("combate", "max_de", *combate, &CombateServidor::max_de);
    teste_->operacao("combate", "dar_xp", *combate, &CombateServidor::dar_xp);
    teste_->operacao("combate", "dano_servidor", *combate, &CombateServidor::dano_servidor);

    // The group reaches beyond the service of the same name: three parts of `justica` answer here
    // as well.
    teste_->pedidos("pvp", *pvp, pvp->golpes, justica->pocas, justica->juri, justica->juri.fila);
    teste_->operacao("pvp", "tick", *pvp, &PvpServidor::tick);
    teste_->operacao("pvp", "entrou", *pvp, &PvpServidor::entrou);

    // Guilds, their chest and their progress belong to this group too, although they are services
    // apart from `social`.
    teste_->pedidos("social", *social, social->convites, social->amigos, social->bloqueios, social->grupos,
                    social->conversas, social->trocas, social->reportes, *guildas, guildas->bau, *evo);
    // Unlike "_party" above this takes the id directly, so it can also ask about someone who has
    // no connection at hand.
    teste_->operacao("social", "party_de",
                     [this](int64_t id) { return grupo_em_valor(social->party_de(id)); });
    // This one and the next are filed under "social" but run on `guildas` and `evo`; a change in
    // SocialServidor does not touch them.
    teste_->operacao("social", "guilda_de", *guildas, &Guildas::guilda_de);
    teste_->operacao("social", "guilda_evento", *evo, &GuildaEvoServidor::evento);
    teste_->operacao("social", "bloqueou", *social, &SocialServidor::bloqueou);
    teste_->operacao("social", "tick_grupo", *social, &SocialServidor::tick_grupo);
    teste_->operacao("social", "mudou_mochila", *social, &SocialServidor::mudou_mochila);

    teste_->pedidos("chefes", *chefes, *diretor);
    teste_->operacao("chefes", "tick", *chefes, &ChefesServidor::tick);
    teste_->operacao("chefes", "tick_grupo", *chefes, &ChefesServidor::tick_grupo);
    teste_->operacao("chefes", "limpar", *chefes, &ChefesServidor::limpar);
    teste_->operacao("chefes", "entregar_saque", *chefes, &ChefesServidor::entregar_saque);

    teste_->pedidos("monstros", *monstros, monstros->esfolar);
    teste_->operacao("monstros", "tick", *monstros, &MonstrosServidor::tick);
    teste_->operacao("monstros", "atualizar_tipos", *monstros, &MonstrosServidor::atualizar_tipos);
    // The test name differs from the method: "saiu" calls depois_de_sair. Renaming the method is
    // free, renaming the text breaks the tests that use it.
    teste_->operacao("monstros", "saiu", *monstros, &MonstrosServidor::depois_de_sair);
    teste_->operacao("monstros", "esfolar", monstros->esfolar, &Esfolar::esfolar);
    // One function stands behind both monstros.pet_golpe and petsGuilda.golpe, so the two names
    // cannot drift apart.
    const auto no_pet = [this](Cx cx, double dano, double nivel) { return pets->golpe(cx, dano, nivel); };
    teste_->operacao("monstros", "pet_golpe", no_pet);
    teste_->operacao("petsGuilda", "golpe", no_pet);
    // Known to tests as "regen", though the method behind it is curar.
    teste_->operacao("petsGuilda", "regen", *pets, &PetsGuildaServidor::curar);
    // Without a provocation the answer is an empty value; otherwise radius and duration are copied
    // into a dictionary, since the result itself is no Valor.
    teste_->operacao("petsGuilda", "provocacao", [this](Cx cx) {
        const auto p = pets->provocacao(cx);
        return p ? dic({{"raio", p->raio}, {"ms", p->ms}}) : Valor();
    });
    teste_->pedidos("petsGuilda", *pets);

    // Fishing, plants and animals answer under "coleta" together with gathering.
    teste_->pedidos("coleta", *coleta, *pesca, *plantas, plantas->animais);
    teste_->operacao("coleta", "coletar", *coleta, &ColetaServidor::coletar);
    teste_->operacao("coleta", "tick_publicas", *plantas, &Plantas::tick_publicas);
    teste_->operacao("coleta", "limpar_publicas", *plantas, &Plantas::limpar_publicas);
    // "ao_entrar" calls `entrou`, here on the plants; the groups "progresso" and "correio" below
    // pair the same two names on their own services.
    teste_->operacao("coleta", "ao_entrar", *plantas, &Plantas::entrou);
    // Registered with two functions, one that reads the charges and one that writes them. They
    // must keep the same form, so that what was read can be handed back: {"n": 2, "prox": null}
    // stands for two charges and no next time, in both directions.
    teste_->mapa(
        "coleta", "cargas",
        [this] {
            const Valor r = dic();
            // Builds a fresh dictionary from the live table, so changing the result changes no
            // charge.
            for (const auto& [oid, c] : coleta->nos().cargas())
                r.por(oid, dic({{"n", c.n}, {"prox", em_valor(c.prox)}}));
            return r;
        },
        [this](const Valor& v) {
            auto& cargas = coleta->nos().cargas();
            // Writing replaces everything: a node missing from `v` loses its entry. To change a
            // single node, a test has to hand back the others with it.
            cargas.clear();
            for (const auto& [oid, c] : v.itens())
                cargas[std::string(oid)] = {
                    .n = c["n"].real(),
                    .prox = c["prox"].nulo() ? std::nullopt : std::optional(c["prox"].real())};
        });

    teste_->pedidos("habilidades", *habs);
    teste_->operacao("habilidades", "usar", *habs, &HabilidadesServidor::usar);
    teste_->operacao("habilidades", "max_agora", *habs, &HabilidadesServidor::max_agora);
    teste_->operacao("habilidades", "apoio", *habs, &HabilidadesServidor::apoio);

    teste_->pedidos("esgoto", *esgoto);
    teste_->operacao("esgoto", "tick", *esgoto, &EsgotoServidor::tick);
    teste_->operacao("esgoto", "comprar", *esgoto, &EsgotoServidor::comprar);

    teste_->pedidos("eventos", *eventos);
    teste_->operacao("eventos", "tick", *eventos, &EventosServidor::tick);
    teste_->operacao("eventos", "saiu", *eventos, &EventosServidor::saiu);

    // Taxes, auctions, works and the garage share the group of the farms.
    teste_->pedidos("fazendas", *fazendas, fazendas->imposto, fazendas->leiloes, *obras, obras->garagem);
    teste_->operacao("fazendas", "relogio", *fazendas, &FazendasServidor::relogio);
    teste_->operacao("fazendas", "entrou", *fazendas, &FazendasServidor::entrou);
    teste_->operacao("fazendas", "reconciliar", *fazendas, &FazendasServidor::reconciliar);
    // Only corner and width go out, the width under the name `size`: x 3, y 4, w 10 becomes {"x":
    // 3, "y": 4, "size": 10}. The conversion is needed because Retangulo is no Valor.
    teste_->operacao("fazendas", "retangulos", [this] {
        const Valor r = lista();
        for (const Retangulo& f : fazendas->retangulos())
            r.juntar(dic({{"x", f.x}, {"y", f.y}, {"size", f.w}}));
        return r;
    });

    teste_->pedidos("spots", *spots);
    teste_->operacao("spots", "tick", *spots, &SpotsServidor::tick);
    teste_->operacao("spots", "aberto", *spots, &SpotsServidor::aberto);
    teste_->operacao("spots", "entrou", *spots, &SpotsServidor::entrou);

    // Passengers are a service of their own but answer in the naval group.
    teste_->pedidos("naval", *naval, naval->aparelhos, naval->canhoes, *passageiros);
    teste_->operacao("naval", "saiu", *naval, &NavalServidor::saiu);

    teste_->pedidos("passe", *passe);
    teste_->operacao("passe", "ao_evento", *passe, &PasseServidor::ao_evento);
    teste_->operacao("passe", "tem_beneficio", *passe, &PasseServidor::tem_beneficio);

    // Requests go to the missions, while the operations below run on the progress service that
    // holds them.
    teste_->pedidos("progresso", progresso->missoes);
    teste_->operacao("progresso", "evento", *progresso, &ProgressoServidor::evento);
    teste_->operacao("progresso", "garantir", *progresso, &ProgressoServidor::garantir);
    teste_->operacao("progresso", "ao_entrar", *progresso, &ProgressoServidor::entrou);

    teste_->pedidos("shopping", *shopping);
    teste_->pedidos("leilao", *leilao);
    teste_->pedidos("correio", *correio);
    teste_->operacao("correio", "ao_entrar", *correio, &CorreioServidor::entrou);

    // Measures once and takes all three figures from that one result, so they describe the same
    // moment. It captures nothing, as the loop is reached through laco().
    teste_->operacao("servidor", "medir", [] {
        const Laco::Medida m = laco().medir();
        return dic({{"quadros", m.quadros}, {"ocupado", m.ocupado}, {"quadro_p99_ms", m.quadro_p99_ms}});
    });
}
