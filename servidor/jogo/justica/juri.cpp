/*
 * Leads each trial from the summons to the sentence. iniciar opens it and convocar fills its seats
 * from the queue; then either the players' answers or the end of a phase, found by tick, move it
 * on through comecar, apurar and decidir to terminar, which sentences, pays, files and erases it.
 * Running trials live in julgamentos_, and contar sends their state to whoever in them is present.
 * After terminar a reference to the trial is dead, so whoever may have caused it must not touch
 * the trial again.
 */
#include "servidor/jogo/justica/juri.h"

#include <algorithm>
#include <set>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/ficha/ouro_por_casa.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/justica/cadeia.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/mundo/portas.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/rede/tentativas.h"
#include "servidor/servidor.h"

namespace {

constexpr double SAIR_ATE_MS = 10 * MINUTO_MS;  // so long after the end he may still sit there
// Counted in pagar by the address from which a member came, over one HORA_MS.
constexpr double PAGOS_POR_HORA = 12;           // seats of one house, in all trials

// The values here hold where the settings name none. `jurados` does not include the judge: 10
// jurors make a court of 11.
struct Regras {
    size_t jurados = 10;
    double aceitar_s = 60, conversa_s = 240, voto_s = 60, oferta_s = 30, suborno_s = 60, decidir_s = 60;
    std::vector<double> penas_min{30, 60, 120};
    double sem_juri_min = 30, ao_jurado = 1000, ao_juiz = 2000;

    // Ties each field to its key in the settings; a new field needs a line here to be read from
    // them.
    void campos(auto&& f) {
        f("jurados", jurados), f("aceitarSeg", aceitar_s), f("conversaSeg", conversa_s);
        f("votoSeg", voto_s), f("ofertaSeg", oferta_s), f("subornoSeg", suborno_s);
        f("decidirSeg", decidir_s), f("penasMin", penas_min), f("semJuriPenaMin", sem_juri_min);
        f("recompensaJurado", ao_jurado), f("recompensaJuiz", ao_juiz);
    }
    double dura_s(Julgamento::Fase f) const {
        using enum Julgamento::Fase;
        switch (f) {
            case Convocando:
                return aceitar_s;
            case Conversa:
                return conversa_s;
            case Voto:
                return voto_s;
            case Oferta:
                return oferta_s;
            case Suborno:
                return suborno_s;
            case Decide:
                return decidir_s;
            case Fim:
                break;
        }
        return 0;
    }
    double pena_menor() const {
        // An empty list would leave min_element nothing to point to, so the sentence without a
        // jury stands in.
        return penas_min.empty() ? sem_juri_min : *std::ranges::min_element(penas_min);
    }
};
const Regras& regras() { return ajustes<Regras>("servidor", "pvp", "juri"); }

std::string da_conversa() {
    const double s = regras().conversa_s;
    // 240 gives "4 min", 90 is rounded to "2 min", and 45 stays "45 s".
    return s >= 60 ? frase("%d min", JS::round(s / 60)) : frase("%d s", s);
}

}  // namespace

// --- who is in it ---

const Julgamento* Juri::de(int64_t id) const {
    // Only the accused and the members have a part; one who is merely invited is not found here.
    const auto j =
        std::ranges::find_if(julgamentos_, [id](const auto& um) { return !um.second.papel(id).empty(); });
    return j == julgamentos_.end() ? nullptr : &j->second;
}

Julgamento* Juri::em_fase(int64_t quem, Fase fase) {
    const Julgamento* j = de(quem);
    // Null both for who is in no trial and for the wrong phase, so one test refuses either. The
    // second look into the map gives a trial that may be changed.
    return j && j->fase == fase ? &julgamentos_.at(j->id) : nullptr;
}

std::vector<Conexao::Ref> Juri::participantes(const Julgamento& j) const {
    std::vector<Conexao::Ref> r;
    if (auto cx = s_.presentes.do_personagem(j.reu)) r.push_back(std::move(cx));
    for (const auto& m : j.membros)
        if (auto cx = s_.presentes.do_personagem(m.id)) r.push_back(std::move(cx));
    return r;
}

void Juri::contar(const Julgamento& j, const Valor& mais) {
    // Built once for all; only the part and the pay differ from one receiver to the next.
    const Valor publico = j.publico();
    for (const Conexao::Ref& cx : participantes(j)) {
        const Valor d = dic({{"j", publico}, {"papel", j.papel(cx->pers_id())}});
        // Each is told his own pay and nobody else's.
        if (const double ouro = j.recebe(cx->pers_id()); ouro > 0) d.por("recebe", ouro);
        d.fundir(mais);
        s_.rede.avisar(cx, "juri:estado", d);
    }
}

void Juri::passar(Julgamento& j, Fase fase) {
    j.fase = fase;
    // The rules count in seconds, the clock in milliseconds. The end must be set before contar,
    // which sends it along.
    j.fim = JS::agora() + regras().dura_s(fase) * 1000;
    contar(j);
}

// --- the court comes together ---

void Juri::iniciar(const Conexao::Ref& reu, const std::string& cidade) {
    // Numbers only go up, so an answer to an ended trial does not reach a later one.
    Julgamento& j = julgamentos_[++ultimo_];
    j.id = ultimo_, j.reu = reu->pers_id(), j.reu_nome = reu->pers->nome;
    // Without a town, that of an earlier sentence is taken, or "" if there was none.
    j.cidade = cidade.empty() ? JS::ou(reu->ch["jailCity"], "") : cidade;
    j.anotar(frase("%s foi levado a julgamento. Convocando o júri…", j.reu_nome));
    s_.rede.avisar(reu, "juri:reu", dic({{"id", j.id}}));
    // Works before passar because a new trial already begins in Convocando; the invitations thus
    // stand when the first state goes out.
    convocar(j);
    passar(j, Fase::Convocando);
    s_.banco.registrar("juri:inicio", reu->conta_id(), {}, frase("julgamento %d: réu %s", j.id, j.reu_nome));
}

// One seat for each person, none for the accused himself. Those who share an address with somebody in the court come when
// there is nobody else: friends of one house still have theirs.
void Juri::convocar(Julgamento& j, int64_t menos) {
    // Once the session has begun, a seat is not filled again.
    if (j.fase != Fase::Convocando) return;
    std::set<int64_t> contas;
    std::set<std::string> redes;
    // Marks the person's account and address as taken. For one who is not connected only the
    // account is known.
    const auto sentar = [&](int64_t id) {
        contas.insert(s_.pers->conta(id));
        if (const auto cx = s_.presentes.do_personagem(id)) redes.insert(rede_de(cx->ip));
    };
    sentar(j.reu);
    for (const auto& m : j.membros) sentar(m.id);
    for (const int64_t id : j.convites) sentar(id);
    // One who sits in a trial or holds an invitation to one is not asked by another.
    const auto ocupado = [this](int64_t id) {
        return std::ranges::any_of(julgamentos_, [id](const auto& um) {
            return !um.second.papel(id).empty() || um.second.convites.contains(id);
        });
    };
    const std::vector<int64_t> todos = fila.todos();
    // The first round passes over shared addresses; the second takes them if seats are left. The
    // account is checked in both.
    for (const bool de_fora : {true, false})
        for (const int64_t id : todos) {
            // The judge's seat makes this > and not >=: with 10 jurors it goes on at 10 and stops
            // at 11.
            if (j.membros.size() + j.convites.size() > regras().jurados) return;
            const auto cx = s_.presentes.do_personagem(id);
            // `menos` is the one who is just leaving and may still be listed as present.
            if (!cx || id == menos || !cx->ch.eh_dic() || Ausencia::ausente(cx) ||
                Personagem::preso(cx->ch) || j.recusados.contains(id) || ocupado(id) ||
                s_.eventos->jogando(id) || contas.contains(cx->conta->id) ||
                (de_fora && redes.contains(rede_de(cx->ip))))
                continue;
            j.convites.insert(id);
            // Done at once, so that the next in this same loop is measured against him too.
            sentar(id);
            s_.rede.avisar(cx, "juri:convite",
                           dic({{"id", j.id}, {"reu", j.reu_nome}, {"seg", regras().aceitar_s}}));
        }
}

Valor Juri::responder(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    const auto achado = julgamentos_.find(JS::finito(m["id"]) ? m["id"].inteiro() : 0);
    // Erasing the invitation is also the test for it: a second answer, or one from somebody never
    // asked, finds nothing to erase.
    if (achado == julgamentos_.end() || !achado->second.convites.erase(eu)) return recusa("Convite vencido.");
    Julgamento& j = achado->second;
    // Yes or no, he leaves the queue; to judge again he has to sign up anew.
    fila.tirar(eu);
    if (!JS::v(m["aceitar"])) {
        // Must be noted before convocar looks for a replacement.
        j.recusados.insert(eu);
        convocar(j);
        return feito({{"saiuDaFila", true}});
    }
    j.membros.push_back({.id = eu, .nome = cx->pers->nome, .rede = rede_de(cx->ip)});
    j.anotar(frase("%s aceitou a convocação.", cx->pers->nome));
    // The last seat opens the session without waiting for the time to run out.
    if (j.membros.size() > regras().jurados)
        comecar(j);
    else
        contar(j);
    return feito();
}

void Juri::comecar(Julgamento& j) {
    // Those who never answered lose their place in the queue as well, and their games are told
    // that the invitation is over.
    for (const int64_t id : std::exchange(j.convites, {})) {
        fila.tirar(id);
        if (const auto cx = s_.presentes.do_personagem(id))
            s_.rede.avisar(cx, "juri:convite", dic({{"id", j.id}, {"fim", true}}));
    }
    if (j.membros.empty()) {
        j.anotar("Ninguém aceitou ser jurado: o carcereiro aplica a pena mínima.");
        // terminar erases the trial, so nothing may follow.
        return terminar(j, true, regras().sem_juri_min);
    }
    // Drawn by lot, and before the chat room is built, because papel reads this mark.
    j.membros[s_.acaso.qual(j.membros.size())].juiz = true;
    const Valor sala = lista({dic({{"persId", j.reu}, {"papel", "reu"}})});
    for (const auto& m : j.membros) sala.juntar(dic({{"persId", m.id}, {"papel", j.papel(m.id)}}));
    s_.social->juri_abrir(j.sala(), sala);
    j.anotar(frase("Sessão aberta. Juiz: %s. %d %{jurado|jurados}. Conversa por %s.", j.juiz()->nome,
                   j.membros.size() - 1, da_conversa()));
    const Valor publico = j.publico();
    for (const Conexao::Ref& cx : participantes(j)) {
        chamar(cx);
        s_.rede.avisar(cx, "juri:inicio",
                       dic({{"id", j.id}, {"papel", j.papel(cx->pers_id())}, {"j", publico}}));
    }
    passar(j, Fase::Conversa);
}

// Into the court, out of what carries him. Who lies dead wakes first, as always: his game knows that.
void Juri::chamar(const Conexao::Ref& cx) const {
    // Has to be asked before soltar takes him off the ship; afterwards it could not be told whose
    // ship he was on.
    const bool de_carona = s_.naval->dono_do_navio(cx) != cx;
    s_.naval->soltar(cx, "Você foi chamado ao tribunal.");
    const auto& aqui = cx->estado<PosicaoSalva>().mundo;
    // His friend's ship sails on: the court lets him out at the next harbour.
    if (const auto la = de_carona && aqui ? RegrasBarcos::porto(aqui->x, aqui->y) : std::nullopt) {
        s_.tele->levar(cx, la->x, la->y);
        s_.rede.avisar(cx, "pos:fica", dic({{"mapa", Posicao::MUNDO}, {"x", la->x}, {"y", la->y}}));
    }
    const Regras& r = regras();
    // The door stays open for all phases still possible and some time after: by the default values
    // 450 s and 10 minutes more, 1050 s from the call.
    const double dura_s = r.conversa_s + r.voto_s + r.oferta_s + r.suborno_s + r.decidir_s;
    Portas::deixar(*cx, Cadeia::TRIBUNAL, JS::agora() + dura_s * 1000 + SAIR_ATE_MS);
}

// --- who says what ---

Valor Juri::votar(const Conexao::Ref& cx, const Valor& m) {
    Julgamento* j = em_fase(cx->pers_id(), Fase::Voto);
    if (!j) return recusa("Não é hora de votar.");
    auto* eu = j->membro(cx->pers_id());
    // The accused has a part in the trial but is no member, so he gets this answer too.
    if (!eu || eu->juiz) return recusa("Só os jurados votam.");
    if (eu->voto) return recusa("Você já votou.");
    eu->voto = JS::v(m["culpado"]);
    // The vote is told before it is counted, since apurar may end and erase the trial.
    contar(*j);
    // The judge does not vote, hence the one added: with 11 members the tenth vote closes the
    // count.
    if (j->votos() + 1 == static_cast<int64_t>(j->membros.size())) apurar(*j);
    return feito();
}

void Juri::apurar(Julgamento& j) {
    // Who did not vote counts for neither side: 3 to 2 with five silent is guilty. A court of one
    // has a judge and no juror; its vote runs out at 0 to 0, a tie, and the judge decides alone.
    const int64_t culpado = j.votos(true), inocente = j.votos(false);
    j.contado = true, j.empate = culpado == inocente;
    j.anotar(frase("Votação dos jurados: %d CULPADO × %d INOCENTE.", culpado, inocente));
    if (inocente > culpado) {
        j.anotar("Maioria INOCENTE: o réu está liberado.");
        return terminar(j, false, 0);
    }
    j.anotar(j.empate ? "EMPATE: o juiz decide o resultado." : "Maioria CULPADO: o juiz define a pena.");
    j.anotar("O réu pode oferecer um suborno ao juiz.");
    passar(j, Fase::Oferta);
}

Valor Juri::decidir(const Conexao::Ref& cx, const Valor& m) {
    Julgamento* j = em_fase(cx->pers_id(), Fase::Decide);
    if (!j || j->papel(cx->pers_id()) != "juiz") return recusa("Não é hora de decidir.");
    // Only a tie lets the judge acquit. After a guilty majority his answer is not read for that,
    // just for the length.
    const bool culpado = !j->empate || JS::v(m["culpado"]);
    const auto& penas = regras().penas_min;
    const double pena = culpado ? JS::num(m["pena"]) : 0;
    // The length must be one of the list: with 30, 60 and 120, a wish for 45 is refused and the
    // choices are named.
    if (culpado && std::ranges::find(penas, pena) == penas.end()) {
        std::string quais;
        for (const double p : penas) quais += (quais.empty() ? "" : ", ") + JS::texto(p);
        return recusa(frase("Escolha a pena: %s min.", quais));
    }
    j->anotar(frase("%s (JUIZ): %s", cx->pers->nome,
                    culpado ? frase("Culpado. Pena: %s de prisão.", duracao::de_regra(pena * MINUTO_MS))
                            : "Decido pela inocência. Réu liberado."));
    terminar(*j, culpado, pena);
    return feito();
}

// --- time ---

void Juri::tempo_esgotado(Julgamento& j) {
    // Each phase has a way on when nobody acts, so that a trial cannot hang on somebody who is
    // away.
    switch (j.fase) {
        case Fase::Convocando:
            return comecar(j);
        case Fase::Conversa:
            j.anotar("Fim da conversa: os jurados votam.");
            return passar(j, Fase::Voto);
        case Fase::Voto:
            return apurar(j);
        case Fase::Oferta:
            j.anotar("O réu não ofereceu suborno.");
            return passar(j, Fase::Decide);
        case Fase::Suborno:
            // This phase needs an offer to be there: j.suborno is used without a test.
            j.suborno->aceito = false;
            j.anotar("O juiz não respondeu: suborno recusado.");
            return passar(j, Fase::Decide);
        case Fase::Decide:
            // A silent judge frees the accused after a tie, but cannot undo a majority: then the
            // shortest sentence falls.
            if (j.empate) {
                j.anotar("O juiz não decidiu: o réu é liberado.");
                return terminar(j, false, 0);
            }
            j.anotar(frase("O juiz não escolheu: pena mínima de %s min.", regras().pena_menor()));
            return terminar(j, true, regras().pena_menor());
        case Fase::Fim:
            break;
    }
}

void Juri::tick() {
    // Collected first, because a trial that ends is erased from the map, which must not happen
    // while it is being walked.
    std::vector<int64_t> vencidos;
    for (const auto& [id, j] : julgamentos_)
        if (j.fim <= JS::agora()) vencidos.push_back(id);
    for (const int64_t id : vencidos) tempo_esgotado(julgamentos_.at(id));
}

// --- the end ---

void Juri::terminar(Julgamento& j, bool culpado, double pena_min) {
    j.fase = Fase::Fim, j.fim = JS::agora();
    // Verdict and sentence must stand before the steps below, which file and send them.
    j.culpado = culpado, j.pena_min = pena_min;
    // 0 stands for a free man, in sentenciar as in the message.
    const double preso_ate = culpado ? JS::agora() + pena_min * MINUTO_MS : 0;
    sentenciar(j, preso_ate);
    // Before contar, which tells each member what pagar has set down for him.
    pagar(j);
    arquivar(j);
    contar(j,
           dic({{"fimJulgamento",
                 dic({{"culpado", culpado},
                      {"pena", pena_min},
                      {"presoAte", preso_ate},
                      {"cidade", j.cidade},
                      {"recompensa", dic({{"juri", regras().ao_jurado}, {"juiz", regras().ao_juiz}})}})}}));
    s_.social->juri_fechar(j.sala());
    // Last of all, since j lives in this map.
    julgamentos_.erase(j.id);
}

void Juri::sentenciar(const Julgamento& j, double preso_ate) {
    s_.mex->mexer(j.reu,
                  [&](const Valor& ch) {
                      const Valor pk = ch.dic_em("pkSrv");
                      // The mark and the reports are cleared whatever the verdict; only a guilty
                      // one gets the lines after it.
                      pk.por("marcado", false), pk.por("denuncias", 0);
                      if (preso_ate <= 0) return;
                      ch.por("jailedUntil", preso_ate);
                      // Without a known town the old jailCity is left as it is.
                      if (!j.cidade.empty()) ch.por("jailCity", j.cidade);
                  },
                  {.motivo = "julgamento"});
    if (const auto reu = s_.presentes.do_personagem(j.reu)) s_.pvp->enviar_pk(reu);
}

// Jurors are paid for their vote, the judge for being there. Who tries his own heroes over and over before a court of
// guests earns little by it.
void Juri::pagar(Julgamento& j) {
    OuroPorCasa ouro;
    for (auto& m : j.membros) {
        const auto cx = s_.presentes.do_personagem(m.id);
        // The judge must be present and awake at the end; a juror who has voted is paid even if he
        // has left since.
        const bool serviu = m.juiz ? cx && !Ausencia::ausente(cx) : m.voto.has_value();
        // The limit per hour is asked last, only for those who have served and whom `ouro` lets
        // through.
        if (!serviu || !ouro.cabe(m.rede) ||
            !s_.tentativas.permitido("juri:" + m.rede, PAGOS_POR_HORA, HORA_MS))
            continue;
        m.recebe = m.juiz ? regras().ao_juiz : regras().ao_jurado;
        // No more goes in than the purse holds: with room for 500, a judge who is due 2000
        // receives 500.
        s_.mex->mexer(
            m.id, [&](const Valor& ch) { RegrasItens::receber(ch, std::min(m.recebe, cabe_no_bolso(ch))); },
            {.motivo = "juri"});
    }
}

void Juri::arquivar(const Julgamento& j) {
    // Holds the jurors alone, as the judge has columns of his own. FilaDeJurados reads "persId"
    // out of this list to count how often somebody has judged, so the key must stay. A juror who
    // did not vote has null there.
    const Valor jurados = lista();
    for (const auto& m : j.membros)
        if (!m.juiz)
            jurados.juntar(dic({{"persId", m.id},
                                {"nome", m.nome},
                                {"voto", !m.voto   ? Valor()
                                         : *m.voto ? "culpado"
                                                   : "inocente"}}));
    // Null when nobody came; the trial is then filed without a judge, and the rankings pass over
    // it.
    const Julgamento::Membro* juiz = j.juiz();
    // An offer that was refused or left open is filed as none: bronze 0, no items.
    const bool aceito = j.suborno && j.suborno->aceito.value_or(false);
    Valor itens;
    if (aceito) {
        itens = lista();
        for (const Valor& l : j.suborno->itens.elementos())
            itens.juntar(dic({{"id", l["id"]}, {"q", l["qtd"]}}));
    }
    const bool culpado = *j.culpado;
    s_.banco.executar(
        "INSERT INTO julgamentos (quando, reuId, reuNome, juizId, juizNome, jurados, resultado, penaMin, "
        "subornoBronze, subornoItens, subornoAceito, cidade) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        {Banco::agora(), j.reu, j.reu_nome, juiz ? Valor(juiz->id) : Valor(),
         juiz ? Valor(juiz->nome) : Valor(), jurados, culpado ? "culpado" : "inocente", j.pena_min,
         aceito ? j.suborno->bronze : 0, itens, aceito ? 1 : 0,
         j.cidade.empty() ? Valor() : Valor(j.cidade)});
    s_.banco.registrar("juri:fim", {}, {},
                       frase("julgamento %d: %s %s%s", j.id, j.reu_nome,
                             culpado ? frase("CULPADO (%s min)", j.pena_min) : "inocente",
                             aceito ? frase(" · suborno aceito por %s", juiz->nome) : ""));
}

// --- moments ---

Valor Juri::estado(const Conexao::Ref& cx, const Valor&) {
    // Who is in no trial gets null for both, and not a refusal.
    const Julgamento* j = de(cx->pers_id());
    return feito(
        {{"j", j ? j->publico() : Valor()}, {"papel", j ? Valor(j->papel(cx->pers_id())) : Valor()}});
}

// Who comes back finds his place in the court again.
void Juri::entrou(const Conexao::Ref& cx) {
    const Julgamento* j = de(cx->pers_id());
    if (!j) return;
    // During the summons nobody is called into court yet; he only gets the state again.
    if (j->fase != Fase::Convocando) chamar(cx);
    contar(*j);
}

void Juri::saiu(const Conexao::Ref& cx) {
    // Only an invitation is lost by leaving, and the next in the queue is asked at once. Members
    // and the accused keep their part and find it in entrou.
    for (auto& [id, j] : julgamentos_)
        if (j.convites.erase(cx->pers_id())) convocar(j, cx->pers_id());
}

void Juri::esquecer() {
    // Drops the trials without verdict, pay or record; the chat rooms must be closed first, while
    // their names are still known.
    for (const auto& [id, j] : julgamentos_) s_.social->juri_fechar(j.sala());
    julgamentos_.clear();
}
