/*
 * Keeps the player's quest record in step with his deeds and with the server. Deeds arrive in
 * `evento`, which adds to the counts of the current stage and ends in `conferir`; that moves
 * stages on, tells him what is ready and emits `mudou`. Accepting and handing in test the rules
 * here first, then ask the server in a coroutine, and the record changes only after a good answer.
 * `sincronizar` fetches the server's counts and lets them overrule. Who has something for him lies
 * in `por_npc_`, rebuilt when asked for after `por_npc_vale_` was cleared. `ao_entrar` prepares
 * the record and ties on the notices that drive all this.
 */
#include "cliente/jogo/missoes/missoes_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/bestiario/livro_bestiario.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/talentos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/anotacoes.h"
#include "cliente/jogo/missoes/lugares_da_missao.h"
#include "cliente/jogo/missoes/marcas_de_missao.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/medidas.h"
#include "comum/motivo.h"
#include "comum/numeros.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// Seconds: the wait that gathers several notices into one look, the first synchronising after he
// enters, and the one after the line is back.
constexpr double AGENDA_S = 0.12, SINCRONIZAR_S = 4, DE_VOLTA_S = 1.5;
// The first holds only where the server table gives no `conferirNivelS`; the second is counted
// anew from each level gained.
constexpr double CONFERIR_NIVEL_S = 20, DEPOIS_DE_SUBIR_S = 2.5;
constexpr int QUADROS_DA_LUZ = 10;
constexpr size_t DO_GRUPO = 20;  // shared kills of one notice, at most
constexpr int FUNDO = 12;        // how far back it looks whose quest that is
// Bounds the loop in `avancar`, so that a quest whose stages are all met already cannot hold it
// for long.
constexpr int ETAPAS_DE_UMA_VEZ = 20;
constexpr double AO_LADO_PX = 5 * TILE;  // of somebody, to speak with him
constexpr std::string_view SEM_LINHA = "sem conexão com o servidor: espere voltar e tente de novo";

// From the end backwards, so that taking one out does not move those still to be looked at. Every
// entry with that text goes, duplicates too.
void tirar(const Valor& lista, std::string_view texto) {
    for (size_t i = lista.tamanho(); i-- > 0;)
        if (lista[i].vista() == texto) lista.tirar_em(i);
}

// Stage 0 without counts. `ok` is left out and reads as false: nobody has told him yet that it is
// ready.
Valor nova_conta() { return dic({{"e", 0}, {"c", lista()}}); }

// Places missing in the bag for these things, once `sai` has left it.
int faltam_lugares(const Valor& itens, const Valor& sai = {}) {
    // The trial runs on a copy; his real bag stays as it is.
    const Valor bolsa = ficha()["inventory"].clonar();
    // What he hands over leaves first, because the room it frees counts for what comes in. Only
    // `ter` goals marked `entrega` are taken, one piece where no `qtd` is given.
    for (const Valor& o : sai.elementos())
        if (o["t"].vista() == "ter" && JS::v(o["entrega"]))
            RegrasItens::tirar(bolsa, o["alvo"].vista(), JS::ou(o["qtd"], 1.0));
    double faltam = 0;
    // All things go into the same copy, so they compete for its room. What finds none is rounded
    // up to whole piles for each kind: 25 left over in piles of 10 need 3 places.
    for (const auto& [id, n] : itens.itens())
        if (const double sobra = n.real() - RegrasItens::por(bolsa, id, n.real()); sobra > 0)
            faltam += std::ceil(sobra / RegrasItens::pilha(id));
    return static_cast<int>(faltam);
}

std::string texto_da_recompensa(const Valor& r) {
    std::string tudo;
    const auto mais = [&](const std::string& t) { tudo += (tudo.empty() ? "" : " · ") + t; };
    if (r["xp"].real() > 0) mais(Moeda::milhar(r["xp"].real()) + " XP");
    if (r["bronze"].real() > 0) mais(Moeda::fmt(r["bronze"].real()));
    for (const auto& [id, n] : r["itens"].itens()) mais(frase("%s× %s", n, RegrasItens::nome(id)));
    return tudo;
}

// Switched off by the tables, in so many words.
bool desligado(const char* regra) {
    // Only an outright false switches a rule off. A missing entry, or one that is not logical,
    // leaves it on.
    const Valor game = dados().obter("game");
    return game[regra].eh_logico() && !game[regra].logico();
}

// A quest without `requer` passes, as nothing in an empty list can fail.
bool requisitos(const Valor& q, const RegrasMissoes::Quem& ele) {
    return std::ranges::all_of(q["requer"].elementos(),
                               [&](const Valor& r) { return RegrasMissoes::requer_feito(r.texto(), ele); });
}

// Of the other side, or behind a quest that is.
bool alheia(const Valor& q, const RegrasMissoes::Quem& ele, int fundo) {
    // Its own side decides at once. Otherwise each requirement not yet done is followed back, and
    // a done one ends its branch. At depth 12 the answer is no, which also ends requirements that
    // lead round in a circle.
    if (JS::v(q["lado"]) && q["lado"].vista() != ele.lado) return true;
    return fundo < FUNDO && std::ranges::any_of(q["requer"].elementos(), [&](const Valor& r) {
               return !ele.feita(r.texto()) && alheia(RegrasMissoes::missao(r.vista()), ele, fundo + 1);
           });
}

}  // namespace

// The reference `conquistas` has to be bound here, and from the parameter: `jogo_` is declared
// after it and is not set yet. The other two need no handle, since nothing here calls them later.
MissoesCliente::MissoesCliente(Jogo& jogo) : conquistas(criar<Conquistas>(jogo)), jogo_(jogo) {
    criar<LugaresDaMissao>(jogo), criar<MarcasDeMissao>(jogo);
}

// --- what is there ---

Valor MissoesCliente::pessoa(std::string_view npc) { return dados().obter("quests")["npcs"][npc]; }
bool MissoesCliente::ativa(std::string_view id) { return contem(ficha()["quests"], id); }
// Either his own list or the server's list of paid quests is enough, so one that was paid but
// never stored here is not offered again.
bool MissoesCliente::feita(std::string_view id) {
    return contem(ficha()["questsDone"], id) || JS::v(ficha()["missoesSrv"]["pagas"][id]);
}

// The side is the faction's name while factions are active, else `lado` from the record, else the
// fixed name. Without a word on `tutorial`, his class decides whether he counts as a learner.
// `feita` goes along as a function, so the shared rules can ask about any quest.
RegrasMissoes::Quem MissoesCliente::quem() const {
    const Valor& ch = ficha();
    const Valor faccoes = dados().obter("game")["faccoes"], &aprendiz = ch["missoesSrv"]["tutorial"];
    const std::string faccao = jogo_.outros ? jogo_.outros->minha_faccao : "";
    const Valor nome = JS::v(faccoes["ativo"]) ? faccoes["lista"][faccao]["nome"] : Valor();
    return {JS::ou(JS::ou(nome, ch["lado"]), "Zavivu"),
            aprendiz.nulo() ? RegrasClasses::inicial(ch["classId"].vista()) : JS::v(aprendiz),
            [](const std::string& id) { return feita(id); }};
}

bool MissoesCliente::liberada(const Valor& q) const {
    const std::string id = q["id"].texto();
    if (ficha().vazio() || feita(id) || ativa(id)) return false;
    const RegrasMissoes::Quem ele = quem();
    if ((JS::v(q["lado"]) && q["lado"].vista() != ele.lado) || !RegrasMissoes::visivel(q, ele.tutorial))
        return false;
    // The order of the story holds unless the tables switch it off.
    if (!desligado("missoesSequencia") && !RegrasMissoes::anterior_pendente(q, ele).nulo()) return false;
    // Parallel quests carry a minimum level of their own, which is asked even where `no_nivel`
    // lets everybody through.
    if (JS::v(q["paralela"]) && estado().nivel() < JS::ou(q["nivelMin"], 1.0)) return false;
    return no_nivel(q) && requisitos(q, ele);
}

// The tables may ask for a level; as they stand, the story's order is enough.
bool MissoesCliente::no_nivel(const Valor& q) const {
    // Mind the double negative: the level counts only while `missoesSemNivel` is outright false.
    // In every other case this is true for any hero.
    return !desligado("missoesSemNivel") || estado().nivel() >= JS::ou(q["nivel"], 1.0);
}

bool MissoesCliente::visivel(const Valor& q) const { return RegrasMissoes::visivel(q, quem().tutorial); }

bool MissoesCliente::do_outro_lado(const Valor& q) const { return alheia(q, quem(), 0); }

// Names the first thing in the way: a required quest, then the story's order, then the level. An
// empty answer speaks for these three only; side, visibility and `nivelMin` also count in
// `liberada` but are not told here.
std::string MissoesCliente::falta_para(const Valor& q) const {
    const RegrasMissoes::Quem ele = quem();
    const auto depois = [](const Valor& nome) { return frase("depois de “%s”", nome); };
    for (const Valor& r : q["requer"].elementos())
        if (!RegrasMissoes::requer_feito(r.texto(), ele))
            return depois(JS::ou(RegrasMissoes::missao(r.vista())["nome"], r));
    if (!desligado("missoesSequencia"))
        if (const Valor antes = RegrasMissoes::anterior_pendente(q, ele); !antes.nulo())
            return depois(antes["nome"]);
    return no_nivel(q) ? "" : frase("nível %s", q["nivel"]);
}

bool MissoesCliente::eh_caca(const Valor& q) {
    return q["cadeia"].vista() ==
           JS::ou(dados().obter("game")["missoesCaca"]["cadeia"], "Caçador de Orvanth");
}

// Asking for somebody unknown creates an empty entry for him, so there is always something to
// refer to. Entries of the map do not move when others are added.
MissoesCliente::DoNpc& MissoesCliente::de(std::string_view npc) const { return por_npc_[std::string(npc)]; }

// The reference points into `por_npc_` and lasts until the next rebuild clears it. Do not keep it
// across anything that may run `conferir`.
const MissoesCliente::DoNpc& MissoesCliente::do_npc(std::string_view npc) const {
    if (!por_npc_vale_) olhar_todas();
    return de(npc);
}

void MissoesCliente::olhar_todas() const {
    por_npc_.clear();
    // An empty record counts as looked through as well: the map stays empty until something clears
    // the flag again.
    por_npc_vale_ = true;
    if (ficha().vazio()) return;
    const RegrasMissoes::Quem ele = quem();
    const Valor todas = dados().obter("quests")["quests"];
    for (const Valor& q : todas.elementos()) {
        // Quests under way belong to whoever takes them back, `npcFim` or else the giver. Those
        // not yet taken are listed under the giver.
        if (const std::string_view id = q["id"].vista(); ativa(id)) {
            DoNpc& fim = de(JS::ou(q["npcFim"], q["npc"]).vista());
            (pronta(q) ? fim.prontas : fim.ativas).push_back(q);
        } else if (feita(id)) {
            // Needed for the last branch, which does not ask `feita` itself: a done quest above
            // his level would otherwise turn up there as one still to come.
            continue;
        } else if (liberada(q)) {
            de(q["npc"].vista()).disponiveis.push_back(q);
        } else if (!no_nivel(q) && !alheia(q, ele, 0) && RegrasMissoes::visivel(q, ele.tutorial) &&
                   requisitos(q, ele)) {
            // `liberada` does not say why it refused, so side, visibility and requirements are
            // asked again here. The story's order is not, so a quest may be listed although
            // another comes before it.
            de(q["npc"].vista()).por_nivel.push_back(q);
        }
    }
    // Stable, so that quests of equal level keep the order of the table.
    for (auto& [npc, dele] : por_npc_)
        std::ranges::stable_sort(dele.por_nivel, {}, [](const Valor& q) { return JS::ou(q["nivel"], 1.0); });
}

std::string MissoesCliente::marca(std::string_view npc) const {
    if (npc.empty()) return {};
    const DoNpc& r = do_npc(npc);
    // One sign for each person, the most urgent first: something to hand in beats something new,
    // and that beats something under way. Quests that wait for his level give no sign.
    return !r.prontas.empty() ? "?" : !r.disponiveis.empty() ? "!" : !r.ativas.empty() ? "…" : "";
}

// --- how far he is ---

Valor MissoesCliente::recompensa(const Valor& q) {
    return RegrasMissoes::recompensa(ficha(), q["recompensa"]);
}

// Every quest goes on as far as it is done; who has all of it hears where to take it.
void MissoesCliente::conferir() {
    // `avancar` can hand in a quest or open a talk again; the flag keeps such calls from starting
    // a second round inside this one.
    if (conferindo_ || ficha().vazio()) return;
    conferindo_ = true;
    por_npc_vale_ = false;
    // A copy, because quests may leave the list while it is walked.
    const Valor delas = ficha()["quests"].clonar();
    for (const Valor& id : delas.elementos()) avancar(id.texto());
    conferindo_ = false;
    // Cleared a second time: whoever asked `do_npc` during the round has filled the map from a
    // half-finished state.
    por_npc_vale_ = false;
    conquistas.conferir();
    mudou.emitir();
}

// `conta` refers into the record, so what is put into it is stored at once. The answer is true
// when the quest is ready, or when one that hands itself in has been asked for.
bool MissoesCliente::avancar(const std::string& id) {
    const Valor q = RegrasMissoes::missao(id), conta = ficha()["questProg"][id];
    if (q.nulo() || !conta.eh_dic()) return false;
    std::string conta_se;  // what the story says of it
    // Goals are read anew for each stage, as those that look at his state may be met the moment
    // the stage begins. The last stage is never left here; meeting it makes the quest ready.
    for (int vezes = 0; vezes < ETAPAS_DE_UMA_VEZ && !na_ultima(q); ++vezes) {
        if (!std::ranges::all_of(progresso(q), &Passo::ok)) break;
        // Counts belong to goals by their index within the stage. Kept over, they would be
        // credited to the goals of the next one.
        conta.por("e", qual_etapa(q) + 1), conta.por("c", lista());
        conta_se = etapa(q)["titulo"].texto();
        jogo_.anotar(frase("%s: %s.", q["nome"], JS::ou(etapa(q)["titulo"], "próxima etapa")));
    }
    Hud* hud = jogo_.hud();
    if (hud && !conta_se.empty() && !pronta(q)) hud->toast_mostrar(q["nome"].texto(), conta_se);
    // `ok` remembers that he has been told, so only the change is announced. If a goal comes
    // undone, such as when a needed thing leaves his bag, it falls back to false and the next time
    // is announced again.
    const bool pronto = pronta(q), disse = JS::v(conta["ok"]);
    if (pronto == disse) return pronto;
    conta.por("ok", pronto);
    if (!pronto) return false;
    // An empty string from `entregar` means that the request is on its way; a refusal, for example
    // for a full bag, becomes false.
    if (JS::v(q["auto"])) return entregar(id).empty();
    const std::string npc = JS::ou(q["npcFim"], q["npc"]).texto();
    jogo_.anotar(frase("Missão pronta: %s. Volte a falar com %s.", q["nome"],
                       JS::ou(pessoa(npc)["nome"], "quem pediu")));
    if (hud) {
        hud->toast_mostrar("Missão pronta", conta_se.empty() ? q["nome"].texto() : conta_se);
        // To have spoken with him was all that was missing.
        if (hud->conversa->aberto_com(npc)) conversar(conversa_, 0);
    }
    return true;
}

void MissoesCliente::evento(std::string_view tipo, const Valor& d) {
    som().evento("q:" + std::string(tipo), d);
    const Valor& ch = ficha();
    if (ch.vazio()) return;
    // Copied, since fields are added and the caller's value should stay as it was.
    const Valor feito = d.eh_dic() ? d.clonar() : dic();
    feito.por("t", tipo);
    // Goals may ask for work of his own class. This is worked out only where the caller has not
    // said it already.
    if (tipo == "craft" && !feito.tem("daClasse"))
        feito.por("daClasse",
                  RegrasClasses::pode_usar(ch["classId"].vista(),
                                           RegrasItens::def(feito["item"].vista())["class"].vista()));
    // Deeds tied to one quest by `missao` do not enter the general statistics.
    if (!JS::v(feito["missao"])) RegrasMissoes::estatistica(ch.dic_em("stats"), feito);
    // Only the stage that he sees; the server counts them all.
    for (const Valor& id : ch["quests"].elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista()), conta = ch["questProg"][id.vista()];
        if (q.nulo() || !conta.eh_dic() || !RegrasMissoes::vale_para(feito, id.vista())) continue;
        const Valor objetivos = etapa(q)["objetivos"], contas = conta.lista_em("c");
        // A fresh account has an empty list; it must be as long as the goals before it is indexed.
        if (contas.tamanho() < objetivos.tamanho()) contas.redimensionar(objetivos.tamanho());
        for (size_t i = 0; i < objetivos.tamanho(); ++i) {
            const Valor& o = objetivos[i];
            // Goals that are read from his state get nothing here, or they would be counted twice
            // over.
            const double n = RegrasMissoes::de_estado(o["t"].vista()) ? 0 : RegrasMissoes::casa(o, feito);
            // Held at what the goal asks: 9 of 10 and a deed worth 3 make 10.
            if (n > 0) contas.por(i, std::min(JS::ou(o["qtd"], 1.0), contas[i].real() + n));
        }
    }
    // Also when no count has moved, because the deed may have changed something that a goal reads
    // from his state.
    conferir();
}

// --- what he does ---

std::string MissoesCliente::aceitar(const std::string& id) {
    // An empty answer means that the server is being asked, not that the quest is his already.
    // That shows later in `ativa`, or as an error.
    const Valor q = RegrasMissoes::missao(id);
    if (q.nulo() || !liberada(q)) return "missão indisponível";
    const bool com_kit = !q["aoAceitar"]["itens"].vazio();
    // Room is needed only if the server has not handed out this material before.
    if (com_kit && !JS::v(ficha()["missoesSrv"]["kits"][id]))
        if (const int faltam = faltam_lugares(q["aoAceitar"]["itens"]))
            return frase("inventário cheio: libere %s %{espaço|espaços} para receber o material da missão",
                         faltam);
    if (!rede().conectado()) return std::string(SEM_LINHA);
    // The id stays in `pedindo_` until the answer, so a second tap sends nothing and still gets
    // the empty string.
    if (pedindo_.insert(id).second) iniciar(pedir_aceite(id, com_kit));
    return {};
}

// The id is taken by value: the coroutine outlives the call that started it, and a reference could
// be gone after the wait.
Tarefa<void> MissoesCliente::pedir_aceite(std::string id, bool com_kit) {
    const Valor qual = dic({{"id", id}});
    const Valor r = co_await jogo_.net->pedir("missao:aceitar", qual, {.dono = true, .antes = "Missão"});
    // Before the look at the error, so that a refused quest can be asked for again.
    pedindo_.erase(id);
    // It may have come in by `sincronizar` during the wait. Adding it again would list it twice
    // and wipe its counts.
    if (r.tem("erro") || ativa(id)) co_return;
    ficha().lista_em("quests").juntar(id);
    ficha().dic_em("questProg").por(id, nova_conta());
    som().evento("missao:aceita");
    jogo_.dizer(frase("Missão aceita: %s.%s", RegrasMissoes::missao(id)["nome"],
                      com_kit && JS::v(r["kitJa"])
                          ? " O material desta missão já foi entregue antes: não vem de novo."
                          : ""));
    conferir();
}

std::string MissoesCliente::abandonar(const std::string& id) {
    if (!ativa(id)) return "missão não está ativa";
    tirar(ficha()["quests"], id);
    ficha()["questProg"].tirar(id);
    // Lets a `sincronizar` that is waiting notice that its answer may still contain this quest.
    ++abandonou_;
    if (rede().conectado()) rede().mandar("missao:abandonar", dic({{"id", id}}));
    jogo_.dizer(
        frase("Missão abandonada: %s.", JS::ou(RegrasMissoes::missao(id)["nome"], std::string_view(id))));
    conferir();
    return {};
}

std::string MissoesCliente::entregar(const std::string& id) {
    const Valor q = RegrasMissoes::missao(id);
    if (q.nulo() || !ativa(id)) return "missão não está ativa";
    if (!pronta(q)) return "ainda falta cumprir os objetivos";
    // Goods of the current stage are counted as gone before the reward is fitted in, so a full bag
    // can do when the delivery empties enough places.
    if (const int faltam = faltam_lugares(recompensa(q)["itens"], etapa(q)["objetivos"]))
        return frase("inventário cheio: libere %s %{espaço|espaços} para receber a recompensa", faltam);
    if (!rede().conectado()) return std::string(SEM_LINHA);
    if (pedindo_.insert(id).second) iniciar(pedir_entrega(id));
    return {};
}

Tarefa<void> MissoesCliente::pedir_entrega(std::string id) {
    // Level and reward are read before the wait: the level for the comparison below, the reward as
    // it stood when he handed the quest in.
    const double antes = estado().nivel();
    const Valor q = RegrasMissoes::missao(id), paga = recompensa(q);
    const Valor qual = dic({{"id", id}});
    const Valor r = co_await jogo_.net->pedir("missao:entregar", qual, {.dono = true, .antes = "Missão"});
    pedindo_.erase(id);
    const Valor& ch = ficha();
    if (r.tem("erro")) {
        // The server has not seen the deeds that this side counted, so its counts are fetched and
        // replace them.
        if (r["motivo"] == Motivo::NAO_VISTO) co_await sincronizar();
        co_return;
    }
    tirar(ch["quests"], id);
    ch["questProg"].tirar(id);
    if (!contem(ch["questsDone"], id)) ch.lista_em("questsDone").juntar(id);
    if (r["barcosFeitos"].eh_lista()) {
        ch.por("barcosFeitos", r["barcosFeitos"]);
        jogo_.dizer("Seu barco está na janela de Veículos (V): abra e toque em Invocar perto da água.");
    }
    if (r.tem("nivelTrava")) ch.por("nivelTrava", r["nivelTrava"]);
    if (r["fragmentosExtra"].eh_numero()) ch.por("fragmentosExtra", r["fragmentosExtra"]);
    jogo_.anotar(frase("Missão concluída: %s! %s", q["nome"], texto_da_recompensa(paga)));
    if (Hud* hud = jogo_.hud())
        hud->toast_mostrar("Missão concluída", frase("%s\n%s", q["nome"], texto_da_recompensa(paga)));
    // Level and experience are taken as the server states them, not added up from the reward that
    // was shown.
    jogo_.net->xp_do_servidor(r["nivel"], r["xp"]);
    if (estado().nivel() <= antes) som().evento("missao:concluida");  // a new level has its own
    if (JS::v(r["subclasse"])) subclasse_liberada.emitir(id);
    conferir();
}

void MissoesCliente::subiu_nivel(double antes) {
    const Valor st = estado().stats();
    if (st.tem("maxHp")) jogo_.vida->do_servidor(st["maxHp"].real(), st["maxMana"].real());
    som().efeito("level_up");
    celebrar(antes);
    conferir();
    laco().cancelar(nivel_em_);  // several levels at once are one question
    nivel_em_ = depois(DEPOIS_DE_SUBIR_S, [this] { iniciar(ver_nivel()); });
}

// A pillar of light, and what the new level has brought.
void MissoesCliente::celebrar(double antes) {
    const double nivel = estado().nivel();
    std::string veio, novas;
    int quantas = 0;
    const auto mais = [&](const std::string& t) { veio += (veio.empty() ? "" : " · ") + t; };
    // What opens above the old level, up to and including the new one: from 9 to 11 it names
    // skills of 10 and 11, but not of 9.
    for (const Valor& sk : RegrasHab::spec(ficha())["skills"].elementos())
        if (const double abre = JS::ou(sk["unlockLevel"], 1.0); abre > antes && abre <= nivel)
            novas += (quantas++ ? ", " : "") + sk["name"].texto();
    if (quantas) mais((quantas > 1 ? "Novas habilidades: " : "Nova habilidade: ") + novas);
    // The difference of two totals, so several levels at once are summed correctly.
    if (const double n = Talentos::ganhos(nivel) - Talentos::ganhos(antes); n > 0)
        mais(frase("%s %{Fragmento|Fragmentos} do Caos", n));
    if (Hud* hud = jogo_.hud()) hud->toast_mostrar(frase("Nível %s", nivel), veio);
    const Jogador* eu = jogo_.jogador;
    if (!eu) return;
    std::vector<Textura> luz;
    // The numbers have two digits, 01 to 10. A picture that is not there is left out, and the
    // light plays with the rest.
    for (int i = 1; i <= QUADROS_DA_LUZ; ++i)
        if (Textura t = Efeitos::textura(frase("assets/efeitos/FX_NIVEL_%s%s_v01.png", i < 10 ? "0" : "", i)))
            luz.push_back(std::move(t));
    if (luz.empty() || !jogo_.cena().objetos) return;
    // The light may last longer than the player. The reference is tested on every call, and once
    // he is gone there is no place left to follow.
    const Ref<const Jogador> quem(*eu);
    Fx::tocar(*jogo_.cena().objetos, std::move(luz), eu->posicao,
              {.ms = 90,
               .segue = [quem]() -> std::optional<Vec2> {
                   return quem ? std::optional(quem->posicao) : std::nullopt;
               },
               .ancora = Vec2(0.5, 0.52)});  // the ring from which it rises
}

std::optional<AcaoDeItem> MissoesCliente::acao_anotar(std::string_view item) {
    return Anotacoes::acao(jogo_, item);
}

// --- the server's word ---

// Its counts win. A stage that only this device saw done opens again.
Tarefa<void> MissoesCliente::sincronizar() {
    if (!rede().conectado()) co_return;
    // If he abandons a quest during the wait, this number differs and the old answer is thrown
    // away in favour of a new question.
    const int antes = abandonou_;
    const Valor r = co_await rede().pedir("missao:progresso");
    if (abandonou_ != antes) co_return co_await sincronizar();  // that one would come back
    const Valor& ch = ficha();
    if (ch.vazio() || !r["prog"].eh_dic()) co_return;
    // Goals read from his state are left to this side, even where the server keeps a count.
    const auto conta_la = [](const Valor& o) {
        return RegrasMissoes::conta_servidor(o["t"].vista()) && !RegrasMissoes::de_estado(o["t"].vista());
    };
    // Accepted, and the game was closed before it had stored that.
    for (const Valor& id : r["aceitas"].elementos())
        if (!ativa(id.texto()) && !RegrasMissoes::missao(id.vista()).nulo() &&
            !contem(ch["questsDone"], id.vista())) {
            ch.lista_em("quests").juntar(id);
            ch.dic_em("questProg").por(id.vista(), nova_conta());
        }
    // A copy, because `aceitar_de_novo` may take quests out of the list while this loop is
    // running.
    const Valor delas = ch["quests"].clonar();
    for (const Valor& id : delas.elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista()), conta = ch["questProg"][id.vista()],
                    la = r["prog"][id.vista()];
        // Only a real list of accepted quests can say that one is missing. Without it nothing is
        // taken from him.
        if (r["aceitas"].eh_lista() && !contem(r["aceitas"], id.vista())) {
            if (!q.nulo()) iniciar(aceitar_de_novo(q));
            continue;
        }
        if (q.nulo() || !conta.eh_dic() || !la.eh_dic()) continue;
        // The server's key is stage and goal, both from 0: the first goal of the second stage is
        // "1:0".
        const auto viu = [&](size_t e, size_t i) {
            return la[std::to_string(e) + ":" + std::to_string(i)].real();
        };
        const size_t esta = qual_etapa(q);
        size_t e = 0;
        // Looks for the earliest passed stage that the server does not hold as done. A goal stays
        // good if its things lie in his bag, even when the server's count is short.
        for (; e < esta; ++e) {
            const Valor& objetivos = q["etapas"][e]["objetivos"];
            bool falta = false;
            for (size_t i = 0; i < objetivos.tamanho(); ++i)
                falta = falta || (conta_la(objetivos[i]) && viu(e, i) < JS::ou(objetivos[i]["qtd"], 1.0) &&
                                  RegrasMissoes::no_inventario(objetivos[i], ch["inventory"]) <
                                      JS::ou(objetivos[i]["qtd"], 1.0));
            if (falta) break;
        }
        // Back to that stage with empty counts, and `ok` false so that he is told again when it is
        // ready.
        if (e != esta) conta.por("e", e), conta.por("c", lista()), conta.por("ok", false);
        const Valor& objetivos = q["etapas"][e]["objetivos"];
        const Valor contas = conta.lista_em("c");
        if (contas.tamanho() < objetivos.tamanho()) contas.redimensionar(objetivos.tamanho());
        // Only goals the server counts are overwritten, never above what they ask. The others keep
        // the count of this side.
        for (size_t i = 0; i < objetivos.tamanho(); ++i)
            if (conta_la(objetivos[i])) contas.por(i, std::min(JS::ou(objetivos[i]["qtd"], 1.0), viu(e, i)));
    }
    conferir();
}

// The server does not hold that quest. Beside its giver he takes it on again, elsewhere he loses it.
Tarefa<void> MissoesCliente::aceitar_de_novo(Valor q) {
    const std::string id = q["id"].texto();
    const auto quem = Objetivos::pessoa(q["npc"].vista());
    Valor r;
    // Five tiles at most. A giver whose place is not known cannot be too far away, so the server
    // is asked then too. Further off, `r` stays null and the quest leaves the list below.
    if (!quem || quem->pe.distancia(jogo_.jogador->posicao) <= AO_LADO_PX) {
        const Valor qual = dic({{"id", id}});
        r = co_await rede().pedir("missao:aceitar", qual);
        // A lost line also gives no `ok`; without this it would pass for a refusal and cost him
        // the quest.
        if (!rede().conectado()) co_return;  // asked again when the line is back
    }
    const Valor& ch = ficha();
    if (JS::v(r["ok"])) {
        // Taken on anew, it starts from nothing here as well.
        ch.dic_em("questProg").por(id, nova_conta());
    } else {
        tirar(ch["quests"], id);
        ch["questProg"].tirar(id);
        // Already paid on the server: no message, it only moves over to those he has done.
        if (r["motivo"] != Motivo::JA_FEITA)
            jogo_.dizer(frase("A missão “%s” saiu da sua lista: aceite de novo com %s.", q["nome"],
                              JS::ou(pessoa(q["npc"].vista())["nome"], "quem pediu")));
        else if (!contem(ch["questsDone"], id))
            ch.lista_em("questsDone").juntar(id);
    }
    conferir();
}

Tarefa<void> MissoesCliente::ver_nivel() {
    if (!rede().conectado()) co_return;
    const Valor r = co_await rede().pedir("missao:nivel");
    jogo_.net->xp_do_servidor(r["nivel"], r["xp"]);
}

// What his party killed counts for him too.
void MissoesCliente::contar_do_grupo(const Valor& aviso) {
    const Valor& mortos = aviso["mortos"];
    for (size_t i = 0; i < std::min(DO_GRUPO, mortos.tamanho()); ++i) {
        if (!mortos[i].eh_dic()) continue;
        // The mark goes on a copy, so the notice itself is left as it came for others who listen.
        const Valor morto = mortos[i].clonar();
        morto.por("grupo", true);
        evento("matar", morto);
    }
}

void MissoesCliente::ao_entrar() {
    ler_livro_bestiario();
    const Valor& ch = ficha();
    // Asking for them creates those that are missing, so later code can write into them straight
    // away.
    for (const char* qual : {"quests", "questsDone"}) ch.lista_em(qual);
    for (const char* qual : {"questProg", "stats", "visitou"}) ch.dic_em(qual);
    const Valor delas = ch["quests"].clonar();
    for (const Valor& id : delas.elementos())
        // Handed in, and the game was closed before it had stored that.
        if (RegrasMissoes::missao(id.vista()).nulo() || JS::v(ch["missoesSrv"]["pagas"][id.vista()]))
            tirar(ch["quests"], id.vista());
    // Only after the quests have been sorted out above: accounts whose quest is no longer active
    // go too.
    for (const std::string& id : ch["questProg"].chaves())
        if (!ativa(id)) ch["questProg"].tirar(id);

    // Several notices at once are one look.
    const auto agendar = [this](const Valor&) {
        // The first notice starts the timer and the rest within 0.12 s fall under it. The flag
        // drops before `conferir`, so a notice that comes during the look starts another.
        if (agendado_) return;
        agendado_ = true;
        depois(AGENDA_S, [this] { agendado_ = false, conferir(); });
    };
    rede().aviso("pers:atualizar").ligar(vida(), agendar);
    rede().aviso("mob:mortes").ligar(vida(), agendar);
    rede().aviso("aviso").ligar(vida(), [this](const Valor& d) { contar_do_grupo(d); });
    // This only marks the lists by person as old; they are worked out again when somebody next
    // asks for them.
    jogo_.net->mudou.ligar(vida(), [this] { por_npc_vale_ = false; });
    jogo_.net->subiu.ligar(vida(), [this](double antes) { subiu_nivel(antes); });
    const auto sincronizar_em = [this](double s) { depois(s, [this] { iniciar(sincronizar()); }); };
    rede().conexao_mudou.ligar(vida(), [sincronizar_em](bool ligado) {
        if (ligado) sincronizar_em(DE_VOLTA_S);
    });
    sincronizar_em(SINCRONIZAR_S);
    cada(JS::ou(dados().obter("servidor")["combate"]["conferirNivelS"], CONFERIR_NIVEL_S),
         [this] { iniciar(ver_nivel()); });
    conferir();
}
