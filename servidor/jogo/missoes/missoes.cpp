/*
 * Answers the player's requests about quests and achievements: taking, dropping, handing in,
 * claiming, looking and talking. Most pass through pedir, which limits their rate and hands a
 * lambda to the progress server's fazer; the lambda checks the character, changes it and builds
 * the reply, or returns a refusal. The record is `missoesSrv`: aceitar opens an entry in `aceitas`
 * and `prog`, events count towards it, and entregar checks the counts, pays and moves the quest to
 * `pagas`. The `kits` and `conquistas` marks keep material and prizes from being given twice.
 */
#include "servidor/jogo/missoes/missoes.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "servidor/banco/banco.h"
#include "servidor/jogo/itens/itens_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/mundo/presenca.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

namespace {

// Used when the server table sets no limit of its own. Talking has a separate window, CONVERSAS,
// and does not use up this one.
constexpr double PEDIDOS = 60;
constexpr size_t CONVERSAS = 120;
constexpr double ALCANCE_FALA = 6, PERTO_DE_VILA = 40, FOLGA_LUGAR = 6;  // tiles
// The boat given by a "barco" objective that names none.
constexpr std::string_view BARCO = "ITM_PERGAMINHO_BARCO_v01";
constexpr std::string_view MELHOR_DO_MONSTRO = "best:";

// An administrator on a test server may hand in what the server did not see.

std::string lado(const Conexao::Ref& cx, const Valor& ch) {
    // The faction's name counts only while factions are switched on; otherwise the side stored in
    // the character decides, and then the default.
    const Valor faccoes = dados().obter("game")["faccoes"];
    const Valor nome = JS::v(faccoes["ativo"]) ? faccoes["lista"][cx->pers->faccao]["nome"] : Valor();
    return JS::ou(JS::ou(nome, ch["lado"]), "Zavivu");
}

RegrasMissoes::Quem quem(const Conexao::Ref& cx, const Valor& ch) {
    const Valor srv = ch["missoesSrv"];
    // `srv` is captured by value because the function outlives this call inside the returned Quem.
    return {lado(cx, ch), JS::v(srv["tutorial"]),
            [srv](const std::string& id) { return JS::v(srv["pagas"][id]); }};
}

std::string nome_da_missao(std::string_view id) { return JS::ou(RegrasMissoes::missao(id)["nome"], id); }
std::string primeiro(const std::string& id) { return frase("Primeiro conclua “%s”.", nome_da_missao(id)); }

// The first requirement that is still open, as the player reads it; or "".
std::string falta_antes(const Valor& missao, const RegrasMissoes::Quem& quem) {
    for (const Valor& r : missao["requer"].elementos())
        if (!RegrasMissoes::requer_feito(r.texto(), quem)) return primeiro(r.texto());
    return {};
}

// --- things ---

void tirar_alvo(const Valor& bolsa, const Valor& alvo, double quantos) {
    // Goes through the bag in order and may draw on several places: for 5 wanted from places with
    // 3 and 4, the first is emptied and the second keeps 2. An emptied place becomes null instead
    // of being removed, so the others keep their index. A shortage is not reported; entregar has
    // checked the amount before.
    for (size_t i = 0; i < bolsa.tamanho() && quantos > 0; ++i) {
        const Valor lugar = bolsa[i];
        if (!lugar["id"].eh_texto() || !RegrasMissoes::serve(alvo, lugar["id"].vista())) continue;
        const double tem = RegrasItens::quantos(lugar), sai = std::min(tem, quantos);
        quantos -= sai;
        if (tem > sai)
            lugar.por("qty", tem - sai);
        else
            bolsa.por(i, Valor());
    }
}

// Gives all of it, or says why not. What the game no longer knows is left out.
std::string dar(const Valor& ch, const Valor& itens, const char* o_que) {
    // Room is tested item by item, right before each is put in, so it allows for what the earlier
    // ones took. Those are already in the bag when a later one does not fit, which is why callers
    // turn any text returned here into a refusal.
    for (const auto& [id, quantos] : itens.itens()) {
        // Written as a negation so that NaN is skipped as well as zero and negative amounts.
        if (!(quantos.real() > 0) || !RegrasItens::def(id).eh_dic()) continue;
        if (!RegrasItens::cabe(ch["inventory"], id, quantos.real()))
            return frase("Inventário cheio: libere espaço para receber %s.", o_que);
        RegrasItens::por(ch["inventory"], id, quantos.real());
    }
    return {};
}

// Plain items go first, then pieces with attributes of their own, and bronze last, once nothing
// can be refused any more.
std::string dar_kit(const Valor& ch, const Valor& kit, Acaso& acaso) {
    constexpr const char* O_QUE = "o material da missão";
    if (const std::string nao = dar(ch, kit["itens"], O_QUE); !nao.empty()) return nao;
    for (const Valor& peca : kit["itensMeta"].elementos()) {
        const std::string id = JS::texto(peca["id"]);
        if (!RegrasItens::def(id).eh_dic()) continue;
        // Works on a clone, so that completing the attributes does not write into the quest table
        // that all players share.
        const Valor meta = RegrasItens::garantir_attrs(id, peca["meta"].clonar(), acaso);
        // There is no test for room beforehand here: an answer below 1 means that the piece was
        // not put in.
        if (RegrasItens::por(ch["inventory"], id, 1, meta) < 1)
            return frase("Inventário cheio: libere espaço para receber %s.", O_QUE);
    }
    RegrasItens::receber(ch, JS::ou(kit["bronze"], 0.0));
    return {};
}

// --- what a quest still waits for, as the player reads it; or "" ---

std::string falta_estado(const Valor& ch, const Valor& o, bool testa) {
    const std::string_view tipo = o["t"].vista();
    const Valor& alvo = o["alvo"];
    const std::string qual = JS::texto(alvo);
    const double quer = JS::ou(o["qtd"], 1.0);
    if (const auto tem = RegrasMissoes::quanto(ch, o)) {
        if (*tem >= quer) return {};
        if (tipo == "ter") return frase("Faltam %s× %s.", quer - *tem, RegrasItens::nome(qual));
        if (tipo == "profissao") return frase("Precisa de %s nível %s.", qual, quer);
        if (tipo == "bronze") return frase("Precisa ter %s de ouro.", quer);
        if (tipo == "nivel") return frase("Chegue ao nível %s.", quer);
        if (tipo == "equipar") return "Equipe o item pedido.";
        return frase("Falta: %s.", JS::ou(o["texto"], tipo));
    }
    if (tipo == "missao") return JS::v(ch["missoesSrv"]["pagas"][qual]) ? "" : primeiro(qual);
    if (tipo == "regiao") {
        // A target such as "cont:norte" is already the name of a count, while plain "norte" is
        // looked up as "regiao:norte". In test mode a place not yet seen passes.
        const std::string conta = qual.starts_with("cont:") ? qual : "regiao:" + qual;
        return testa || JS::v(ch["statsSrv"][conta]) ? "" : "O servidor ainda não viu você nesse lugar.";
    }
    return {};
}

}  // namespace

Valor Missoes::pedir(const Conexao::Ref& cx, const std::string& tipo, const Trabalho& f,
                     const ComoFazer& como) {
    const double max = JS::ou(dados().obter("servidor")["coleta"]["missoes"]["porMinuto"], PEDIDOS);
    // Going over the limit does not refuse by itself. `suspeita` decides: when it answers null,
    // the request goes on as usual.
    if (!Seguranca::janela(cx, "missoes", static_cast<size_t>(max), MINUTO_MS))
        if (const Valor nao =
                s_.seg->suspeita(cx, "missoes-rapido", "pedidos de missão/conquista demais por minuto");
            !nao.nulo())
            return nao;
    return s_.progresso->fazer(cx, tipo, f, como);
}

// Taking an active quest again is allowed and starts it over, with a new time and empty progress.
// The checks leave the character untouched; the first change is the kit.
Valor Missoes::aceitar(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = JS::texto(m["id"]);
    return pedir(cx, "missao:aceitar",
                 [&](const Valor& ch) -> Valor {
                     const Valor missao = RegrasMissoes::missao(id), srv = ch["missoesSrv"],
                                 kit = missao["aoAceitar"];
                     if (missao.nulo()) return recusa("Missão desconhecida.");
                     if (JS::v(srv["pagas"][id]))
                         return recusa("Essa missão já foi concluída.", Motivo::JA_FEITA);
                     const RegrasMissoes::Quem ele = quem(cx, ch);
                     // A quest without a side is open to both.
                     if (JS::v(missao["lado"]) && missao["lado"].vista() != ele.lado)
                         return recusa("Essa missão é do outro lado.");
                     if (!RegrasMissoes::visivel(missao, ele.tutorial))
                         return recusa(ele.tutorial ? "Essa missão é dos personagens antigos."
                                                    : "Essa missão é do tutorial das classes iniciais.");
                     if (const std::string nao = falta_antes(missao, ele); !nao.empty()) return recusa(nao);
                     const Valor em_ordem = dados().obter("game")["missoesSequencia"];
                     // The order of quests is enforced unless the game table switches it off. This
                     // comes on top of the quest's own requirements, checked just above.
                     if (em_ordem.logico(true))
                         if (const Valor antes = RegrasMissoes::anterior_pendente(missao, ele); !antes.nulo())
                             return recusa(primeiro(antes["id"].texto()));
                     const double nivel_min = JS::ou(missao["nivelMin"], 1.0);
                     // The minimum level is enforced here for parallel quests only.
                     if (JS::v(missao["paralela"]) && Personagem::nivel(ch) < nivel_min)
                         return recusa(frase("Essa caça pede nível %s.", nivel_min));
                     // Last of the checks, because `longe` may report a suspicion: a request that
                     // fails for a plainer reason never gets that far.
                     if (const Valor nao = longe_de_quem(cx, missao["npc"]); !nao.nulo()) return nao;

                     // Its material comes once, however often he begins anew.
                     const bool ja = JS::v(srv["kits"][id]);
                     if (!ja) {
                         // The kit is marked as given only after it fitted, so a full bag does not
                         // cost the player his material.
                         if (const std::string nao = dar_kit(ch, kit, s_.acaso); !nao.empty())
                             return recusa(nao);
                         srv["kits"].por(id, JS::agora());
                     }
                     srv["aceitas"].por(id, JS::agora());
                     // An empty dictionary, not nothing: falta_ver takes a missing entry for a
                     // quest from before the counting and asks for no deeds.
                     srv["prog"].por(id, dic());
                     // When the material was given on an earlier start, the reply shows an empty
                     // kit and no bronze, so the player is told only what he received now.
                     return dic({{"id", id},
                                 {"kit", ja || !kit["itens"].eh_dic() ? dic() : kit["itens"].clonar()},
                                 {"bronze", ja ? 0.0 : JS::ou(kit["bronze"], 0.0)},
                                 {"kitJa", ja}});
                 },
                 {});
}

Valor Missoes::abandonar(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = JS::texto(m["id"]);
    return pedir(cx, "missao:abandonar",
                 [&](const Valor& ch) -> Valor {
                     const Valor srv = ch["missoesSrv"];
                     if (!JS::v(srv["aceitas"][id])) return recusa("Essa missão não está ativa.");
                     // `kits` stays as it is, so taking the quest again brings no second kit. The
                     // progress is lost.
                     srv["aceitas"].tirar(id), srv["prog"].tirar(id);
                     RegrasItens::aparar(ch);
                     return dic({{"id", id}});
                 },
                 {});
}

// Runs in a fixed order: the checks, then taking the things asked for, paying, marking the quest
// as paid, and last the effects that depend on that mark. `testa` softens only the checks on what
// the server itself has seen.
Valor Missoes::entregar(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = JS::texto(m["id"]);
    const bool testa = modo_teste().so_mede(cx->admin());
    return pedir(
        cx, "missao:entregar",
        [&](const Valor& ch) -> Valor {
            const Valor missao = RegrasMissoes::missao(id), srv = ch["missoesSrv"], bolsa = ch["inventory"];
            if (missao.nulo()) return recusa("Missão desconhecida.");
            if (JS::v(srv["pagas"][id])) return recusa("Essa missão já foi entregue.");
            if (!JS::v(srv["aceitas"][id]))
                return recusa("Essa missão não está ativa.", Motivo::NAO_VISTO);
            if (const std::string nao = falta_antes(missao, quem(cx, ch)); !nao.empty()) return recusa(nao);

            const Valor& etapas = missao["etapas"];
            // State is asked for the last stage only, while falta_ver goes through the counted
            // deeds of all stages. The test for an empty list matters because the size is unsigned
            // and 0 - 1 would wrap around.
            const Valor ultima = etapas.vazio() ? Valor() : etapas[etapas.tamanho() - 1]["objetivos"];
            for (const Valor& o : ultima.elementos())
                if (const std::string nao = falta_estado(ch, o, testa); !nao.empty())
                    return o["t"].vista() == "regiao" ? recusa(nao, Motivo::NAO_VISTO) : recusa(nao);
            if (const std::string nao = falta_ver(cx, ch, missao, testa); !nao.empty())
                return recusa(nao, Motivo::NAO_VISTO);
            // An `auto` quest may be handed in anywhere. The others need the person in `npcFim`,
            // or the one who gave the quest when no other is named.
            if (!JS::v(missao["auto"]))
                if (const Valor nao = longe_de_quem(cx, JS::ou(missao["npcFim"], missao["npc"])); !nao.nulo())
                    return nao;

            // Taken out before the reward goes in, so that the places they free can hold it. Only
            // "ter" objectives marked `entrega` cost anything; the others merely ask that the
            // thing be there.
            for (const Valor& o : ultima.elementos())
                if (o["t"].vista() == "ter" && JS::v(o["entrega"]))
                    tirar_alvo(bolsa, o["alvo"], JS::ou(o["qtd"], 1.0));
            RegrasItens::aparar(ch);
            const Valor& paga = missao["recompensa"];
            // The items come from what `recompensa` works out for this character; bronze,
            // fragments and experience are read from the quest itself.
            const Valor recebe = RegrasMissoes::recompensa(ch, paga);
            if (const std::string nao = dar(ch, recebe["itens"], "a recompensa"); !nao.empty())
                return recusa(nao);
            RegrasItens::receber(ch, JS::ou(paga["bronze"], 0.0));
            // A missing, infinite or NaN amount counts as 0, and a negative one cannot take
            // fragments away.
            const double fragmentos =
                JS::finito(paga["fragmentos"]) ? std::max(0.0, paga["fragmentos"].real()) : 0;
            ch.por("fragmentosExtra", JS::ou(ch["fragmentosExtra"], 0.0) + fragmentos);

            // Must come before the event and `travar` below, which are to find this quest already
            // paid.
            srv["pagas"].por(id, JS::agora());
            srv["aceitas"].tirar(id), srv["prog"].tirar(id);
            const Valor r = dic({{"id", id}, {"subclasse", JS::v(missao["subclasse"])}});
            dar_barcos(cx, ch, missao, r);
            s_.progresso->evento(ch, dic({{"t", "missaoFeita"}, {"id", id}}));
            // Who is let go on takes the experience of that quest along.
            ProgressoServidor::travar(ch);
            dar_xp(ch, paga["xp"], r);
            ProgressoServidor::travar(ch);
            // Read after the second `travar`, so that the reply carries the final values.
            r.por("nivelTrava", ch["nivelTrava"]), r.por("fragmentosExtra", ch["fragmentosExtra"]);
            recebe.por("fragmentos", fragmentos);
            r.por("recompensa", recebe);
            return r;
        },
        {});
}

// What the server counted, or what the bag proves.
std::string Missoes::falta_ver(const Conexao::Ref& cx, const Valor& ch, const Valor& missao, bool testa) {
    const std::string id = JS::texto(missao["id"]);
    // Progress is keyed by position, "stage:objective" from zero: the first objective of the
    // second stage is "1:0". Reordering a quest's stages or objectives therefore shifts the counts
    // of players who have it under way.
    const Valor prog = ch["missoesSrv"]["prog"][id], &etapas = missao["etapas"];
    if (!prog.eh_dic()) return {};  // taken on before the server counted
    for (size_t e = 0; e < etapas.tamanho(); ++e)
        for (size_t i = 0; i < etapas[e]["objetivos"].tamanho(); ++i) {
            const Valor& o = etapas[e]["objetivos"][i];
            const std::string tipo = o["t"].texto();
            // Skips types the server does not count, and those of state, which falta_estado
            // answers for.
            if (!RegrasMissoes::conta_servidor(tipo) || RegrasMissoes::de_estado(tipo)) continue;
            const double quer = JS::ou(o["qtd"], 1.0),
                         viu = JS::ou(prog[std::to_string(e) + ":" + std::to_string(i)], 0.0);
            // Either the count or the bag must be enough alone; they are not added up. For 5
            // wanted, 3 counted and 2 in the bag still fall short.
            if (viu >= quer || RegrasMissoes::no_inventario(o, ch["inventory"]) >= quer) continue;
            // In test mode only "falar" and "embarcar" may be missing, and each such case is
            // logged; other deeds are refused as usual.
            if (!testa || (tipo != "falar" && tipo != "embarcar"))
                return frase("O servidor ainda não viu: %s (%s/%s).",
                             JS::ou(o["texto"], std::string_view(tipo)), viu, quer);
            s_.banco.registrar(cx, "seguranca:teste-teria-recusado",
                               frase("%s: entregou %s sem o servidor ver %s", cx->pers->nome, id, tipo));
        }
    return {};
}

// Goes through the objectives of all stages, and boats that `dar_barco` does not grant are passed
// over. Reply and log mention boats only when at least one was granted, so the client can take the
// presence of `barcoNovo` as the sign.
void Missoes::dar_barcos(const Conexao::Ref& cx, const Valor& ch, const Valor& missao,
                         const Valor& resposta) {
    const Valor novos = lista();
    std::string quais;
    for (const Valor& e : missao["etapas"].elementos())
        for (const Valor& o : e["objetivos"].elementos()) {
            if (o["t"].vista() != "barco") continue;
            const std::string barco = JS::ou(o["alvo"], BARCO);
            if (!s_.obras->dar_barco(ch, barco)) continue;
            novos.juntar(barco);
            quais += (quais.empty() ? "" : ", ") + barco;
        }
    if (novos.vazio()) return;
    resposta.por("barcoNovo", novos), resposta.por("barcosFeitos", ch["barcosFeitos"].clonar());
    s_.banco.registrar(
        cx, "veiculo:reparo",
        frase("%s: missão %s entregue — %s na janela de Veículos", cx->pers->nome, missao["id"], quais));
}

void Missoes::dar_xp(const Valor& ch, const Valor& quanto, const Valor& resposta) {
    // Must be read before the experience is given, or the level before and after would be the
    // same. The fields go straight into the caller's reply, for quests and achievements alike.
    resposta.por("nivelAntes", Personagem::nivel(ch));
    const double xp = RegrasMissoes::xp(quanto);
    resposta.por("subiu", xp > 0 ? s_.progresso->dar_xp(ch, xp) : 0);
    resposta.por("nivel", Personagem::nivel(ch)), resposta.por("xp", JS::ou(ch["xp"], 0.0));
}

// Goes through pedir although it changes nothing, so looking counts against the same limit per
// minute as taking and handing in. The same holds for progresso and bestiario.
Valor Missoes::nivel(const Conexao::Ref& cx, const Valor&) {
    return pedir(
        cx, "missao:nivel",
        [](const Valor& ch) {
            return dic({{"semMudar", true}, {"nivel", Personagem::nivel(ch)}, {"xp", JS::ou(ch["xp"], 0.0)}});
        },
        {.so_olhar = true});
}

Valor Missoes::progresso(const Conexao::Ref& cx, const Valor&) {
    return pedir(
        cx, "missao:progresso",
        [](const Valor& ch) {
            const Valor aceitas = lista();
            // Sends just the ids; the times they were taken stay on the server.
            for (const std::string& id : ch["missoesSrv"]["aceitas"].chaves()) aceitas.juntar(id);
            return dic({{"semMudar", true}, {"prog", ch["missoesSrv"]["prog"]}, {"aceitas", aceitas}});
        },
        {.so_olhar = true});
}

Valor Missoes::bestiario(const Conexao::Ref& cx, const Valor&) {
    return pedir(cx, "bestiario:ver",
                 [](const Valor& ch) {
                     const Valor mortes = dic();
                     // Picks the monster counts out of the general statistics and cuts off the
                     // prefix: "best:lobo" with 12 becomes `lobo` with 12. A value that is not a
                     // finite number is sent as 0.
                     for (const auto& [conta, quantas] : ch["statsSrv"].itens())
                         if (conta.starts_with(MELHOR_DO_MONSTRO))
                             mortes.por(conta.substr(MELHOR_DO_MONSTRO.size()),
                                        JS::finito(quantas) ? quantas : Valor(0));
                     return dic({{"semMudar", true}, {"kills", mortes}});
                 },
                 {.so_olhar = true});
}

// --- talking ---

Valor Missoes::falar(const Conexao::Ref& cx, const Valor& m) {
    // Has its own window and calls `fazer` directly, without pedir. Too many conversations are
    // simply refused, with no suspicion raised.
    if (!Seguranca::janela(cx, "falar", CONVERSAS, MINUTO_MS)) return recusa("Devagar.");
    // A person takes precedence: the shop is read only when no `npc` is named, so exactly one of
    // the two is set from here on.
    const std::string npc = m["npc"].texto(), loja = npc.empty() ? m["loja"].texto() : "";
    if (npc.empty() && loja.empty()) return recusa("Com quem?");
    if (const Valor nao = longe(cx, npc, loja); !nao.nulo()) return nao;
    return s_.progresso->fazer(cx, "missao:falar",
                               [&](const Valor& ch) {
                                   s_.progresso->evento(
                                       ch, dic({{"t", "falar"},
                                                {"npc", npc.empty() ? Valor() : Valor(npc)},
                                                {"loja", loja.empty() ? Valor() : Valor(loja)}}));
                                   return dic({{"semMudar", false}});
                               },
                               {.sem_registro = true});
}

// Null means that nothing stands in the way. That is also the outcome when `suspeita` answers
// null, so a null result does not prove that the player is near.
Valor Missoes::longe(const Conexao::Ref& cx, const std::string& npc, const std::string& loja) {
    const auto* p = cx->estado_ou_nada<Presenca>();
    if (!p || !p->pos) return recusa("Sem posição.");
    const Posicao& pos = *p->pos;
    const Valor vilas = dados().obter("world")["net"]["towns"];
    // Distance in tiles from the player to a point given as an offset from the town. For a town at
    // (200, 100) and a person at offset (3, 4), a player on the town's own point is 5 tiles away,
    // within ALCANCE_FALA.
    const auto tiles_ate = [&](const Valor& vila, double dx, double dy) {
        return std::hypot(pos.x / TILE - vila[0].real() - dx, pos.y / TILE - vila[1].real() - dy);
    };
    if (!npc.empty()) {
        const Valor pessoa = dados().obter("quests")["npcs"][npc], vila = vilas[pessoa["cidade"].vista()];
        const std::string masmorra = pessoa["masmorra"].texto();
        // A person must be placed somewhere: in a dungeon, or in a known town with an offset.
        if (masmorra.empty() && (!vila.eh_lista() || !pessoa["dx"].eh_numero()))
            return recusa("NPC desconhecido.");
        const bool perto =
            masmorra.empty()
                ? pos.no_mundo() && tiles_ate(vila, pessoa["dx"].real(), pessoa["dy"].real()) <= ALCANCE_FALA
                : pos.mapa == "masm:" + masmorra;
        if (perto) return {};
        return s_.seg->suspeita(cx, "falar-longe", frase("falou com %s de longe", npc));
    }
    if (!dados().obter("items")["shops"].tem(loja)) return recusa("Loja desconhecida.");
    if (!pos.no_mundo()) return {};  // behind a door
    // Shops are not tied to one town: being near any of them will do. A settlement known to the
    // items server counts as well, and is asked only after the towns.
    for (const auto& [id, vila] : vilas.itens())
        if (tiles_ate(vila, 0, 0) < PERTO_DE_VILA) return {};
    if (!s_.itens->lugar(pos.x, pos.y, FOLGA_LUGAR).assentamento.empty()) return {};
    return s_.seg->suspeita(cx, "falar-longe", frase("abriu a loja %s longe de cidade", loja));
}

// Quests are given and paid by word of mouth.
Valor Missoes::longe_de_quem(const Conexao::Ref& cx, const Valor& npc) {
    const Valor pessoa = dados().obter("quests")["npcs"][npc.vista()];
    // People without an offset are not placed in a town, so their quests can be taken and handed
    // in anywhere. This is tested first, since `longe` could refuse them as unknown. Otherwise its
    // answer is replaced by a hint that names the person.
    if (!pessoa["dx"].eh_numero() || longe(cx, npc.texto(), "").nulo()) return {};
    return recusa(frase("Chegue perto de %s.", JS::ou(pessoa["nome"], npc)));
}

// --- deeds ---

namespace {

// What the server knows of it. Nothing for a count that nobody keeps.
std::optional<double> conta(const Valor& ch, const std::string& qual) {
    const Valor srv = ch["missoesSrv"];
    const auto depois = [&](std::string_view comeco) { return qual.substr(comeco.size()); };
    if (qual == "nivel") return Personagem::nivel(ch);
    if (qual == "bronze") return RegrasItens::bronze(ch);
    if (qual == "conquistas") return static_cast<double>(srv["conquistas"].tamanho());
    if (qual == "missoes")
        return static_cast<double>(std::ranges::count_if(
            srv["pagas"].chaves(), [](const std::string& id) { return !RegrasMissoes::missao(id).nulo(); }));
    if (qual.starts_with("prof:")) return JS::ou(ch["professions"][depois("prof:")]["level"], 0.0);
    // True and false become 1 and 0, so an achievement that wants 1 is met once the quest is paid.
    if (qual.starts_with("missao:")) return JS::v(srv["pagas"][depois("missao:")]);
    if (RegrasMissoes::chave_do_servidor(qual)) return JS::ou(ch["statsSrv"][qual], 0.0);
    return {};
}

}  // namespace

// Follows the pattern of entregar: check, give the items, then bronze, the mark and the
// experience. The items come first because they alone can still be refused, for lack of room, and
// then the achievement must stay unclaimed.
Valor Missoes::resgatar(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = JS::texto(m["id"]);
    return pedir(
        cx, "conquista:resgatar",
        [&](const Valor& ch) -> Valor {
            const Valor todas = dados().obter("achievements")["conquistas"],
                        ganhas = ch["missoesSrv"]["conquistas"];
            const auto c = std::ranges::find_if(todas.elementos(),
                                                [&](const Valor& x) { return x["id"].vista() == id; });
            if (c == todas.elementos().end()) return recusa("Conquista desconhecida.");
            if (JS::v(ganhas[id])) return recusa("Essa conquista já foi resgatada.", Motivo::JA_FEITA);
            const std::string qual = JS::texto((*c)["stat"]);
            const double quer = JS::ou((*c)["qtd"], 1.0);
            if (const auto tem = conta(ch, qual); tem && *tem < quer) {
                // In test mode the shortfall is only logged, with the count and the amount wanted,
                // and the prize is given all the same.
                if (!modo_teste().so_mede(cx->admin()))
                    return recusa("O servidor ainda não vê essa conquista cumprida.");
                s_.banco.registrar(
                    cx, "seguranca:teste-teria-recusado",
                    frase("%s: conquista %s (%s %s/%s)", cx->pers->nome, id, qual, *tem, quer));
            }
            const Valor& premio = (*c)["recompensa"];
            if (const std::string nao = dar(ch, premio["itens"], "o prêmio da conquista"); !nao.empty())
                return recusa(nao);
            RegrasItens::receber(ch, JS::ou(premio["bronze"], 0.0));
            ganhas.por(id, JS::agora());
            const Valor r =
                dic({{"id", id},
                     {"recompensa",
                      dic({{"xp", RegrasMissoes::xp(premio["xp"])},
                           {"bronze", JS::ou(premio["bronze"], 0.0)},
                           {"itens", premio["itens"].eh_dic() ? premio["itens"].clonar() : dic()}})}});
            // Adds the levels before and after to the same reply.
            dar_xp(ch, premio["xp"], r);
            return r;
        },
        {});
}
