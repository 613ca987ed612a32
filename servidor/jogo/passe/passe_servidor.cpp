/*
 * Runs the season pass for players: it turns their deeds into experience, hands out prizes and
 * sells levels and Premium. ao_evento feeds plain activity and missions, and both end in dar_xp,
 * which raises the level and settles extra levels. Progress is remembered in `andamentos_`, where
 * it runs ahead of the rows until tick or a milestone writes it. Changes made there therefore
 * leave a step with ao_desfazer, which sets the memory back if the database change is undone.
 * Purchases write to the row directly and must drop the remembered entry first.
 */
#include "servidor/jogo/passe/passe_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/passe/shopping_servidor.h"
#include "servidor/jogo/passe/temporada.h"
#include "servidor/rede/tentativas.h"
#include "servidor/servidor.h"

namespace {

using Fase = Temporada::Fase;
using Lugar = PremiosDoPasse::Lugar;

constexpr int64_t GRAVAR_A_CADA_S = 10;
constexpr size_t DETALHE_MAX = 300;
constexpr int64_t HEROIS_POR_CONTA = 3;  // bring home what can be passed on, of each level in a season
constexpr double INICIANTES_POR_HORA = 4;  // of one house fetch the same prize
constexpr const char* OUTROS_INICIANTES =
    "Quatro iniciantes da sua casa já buscaram esse prêmio: ele espera por você daqui a uma hora, ou depois do "
    "nível 10.";
constexpr double FRACO = 5;  // levels below the hero: no work for him

// What a mission of that kind pays.
double xp_da_missao(std::string_view tipo) {
    // The last branch takes `sp` and also a kind that is not listed, so a new kind needs its own
    // line here.
    const Valor xp = dados().obter("passe")["xp"];
    return xp[tipo == "d"    ? "diaria"
              : tipo == "s"  ? "semanal"
              : tipo == "t"  ? "desafio"
              : tipo == "dp" ? "premDiaria"
                             : "premSemanal"]
        .real();
}

bool conta_como_atividade(const Valor& d, const Valor& ch) {
    constexpr std::string_view TIPOS[] = {"matar", "coletar", "pescar", "fazenda",
                                          "craft", "animal",  "chefe"};
    const std::string_view t = d["t"].vista();
    // The limit itself still counts: for a hero reckoned as level 30, a kill of level 25 is
    // activity and one of 24 is not. Missions are judged apart from this, in casa.
    if (t == "matar" && d["nivel"].real() < RegrasCombate::nivel_comum(Personagem::nivel(ch)) - FRACO)
        return false;
    return std::ranges::find(TIPOS, t) != std::end(TIPOS);
}

// What is no finite number becomes -1, which the callers' range checks refuse; 2.9 becomes 2.
int64_t inteiro(const Valor& v) {
    const double n = std::floor(JS::num(v));
    return std::isfinite(n) ? Valor(n).inteiro() : -1;
}

}  // namespace

// --- what is remembered while somebody plays ---

Andamento& PasseServidor::andamento(int64_t id) {
    // An entry from another day, phase or season is written down and read anew, which also draws
    // the new missions. Since this can erase the old entry, a reference obtained earlier must not
    // be used after a call that may find it outdated.
    const Temporada& t = Temporada::atual();
    if (const auto i = andamentos_.find(id); i != andamentos_.end() && i->second.vale(t)) return i->second;
    esquecer(id);
    s_.banco.ao_desfazer([this, id] { andamentos_.erase(id); });  // its rows are gone again
    return andamentos_.emplace(id, Andamento::ler(s_.banco, id, t)).first->second;
}

// For the undo steps: unlike andamento it neither reads nor creates anything, as the entry may be
// gone by the time they run.
Andamento* PasseServidor::lembrado(int64_t id) {
    const auto i = andamentos_.find(id);
    return i == andamentos_.end() ? nullptr : &i->second;
}

// Writing comes before erasing, or the progress since the last write would be lost.
void PasseServidor::esquecer(int64_t id) {
    const auto i = andamentos_.find(id);
    if (i == andamentos_.end()) return;
    i->second.gravar(s_.banco, id);
    andamentos_.erase(i);
}

void PasseServidor::esquecer() {
    for (auto& [id, a] : andamentos_) a.gravar(s_.banco, id);
    andamentos_.clear();
}

// A crowd is written down one part after the other.
void PasseServidor::tick() {
    // A hero is written when the last digit of his id equals `vez_`: id 47 has his turn at 7. So a
    // remembered hero waits ten ticks at most, and the work is spread over them.
    vez_ = (vez_ + 1) % GRAVAR_A_CADA_S;
    for (auto i = andamentos_.begin(); i != andamentos_.end();) {
        const int64_t id = i->first;
        const bool agora = id % GRAVAR_A_CADA_S == vez_;
        if (agora) i->second.gravar(s_.banco, id);
        // Who has left is dropped right after his write, so nothing pending goes with him. Erasing
        // yields the next entry, which is why the loop head does not step on.
        i = agora && !s_.presentes.do_personagem(id) ? andamentos_.erase(i) : std::next(i);
    }
}

// To be called before the change, since it keeps a copy of the whole entry as it is now. The undo
// puts the copy back even if the entry has been dropped meanwhile.
void PasseServidor::lembrar(int64_t id) {
    s_.banco.ao_desfazer([this, id, antes = andamento(id)] { andamentos_[id] = antes; });
}

void PasseServidor::anotar(int64_t id, const std::string& tipo, double xp, const std::string& detalhe) {
    s_.banco.executar(
        "INSERT INTO passe_historico (persId, temporada, quando, tipo, xp, detalhe) VALUES (?, ?, ?, ?, ?, ?)",
        {id, Temporada::atual().id, Banco::agora(), tipo, static_cast<int64_t>(xp),
         texto::primeiros(detalhe, DETALHE_MAX)});
}

void PasseServidor::avisar(int64_t id, const char* tipo, const Valor& d) {
    // The message waits for the write, so a player does not hear of something that was undone, and
    // his connection is looked up at that time because he may have left. `tipo` is kept as a bare
    // pointer: pass a literal.
    s_.banco.depois_de_gravar([this, id, tipo, d] {
        if (const auto cx = s_.presentes.do_personagem(id)) s_.rede.avisar(cx, tipo, d);
    });
}

// --- what heroes do ---

void PasseServidor::ao_evento(int64_t id, const Valor& ch, const Valor& d) {
    // Id 0 stands for nobody. Outside the running season deeds leave no trace in the pass.
    if (!id || Temporada::atual().fase() != Fase::Ativa) return;
    if (conta_como_atividade(d, ch)) contar_atividade(id, ch);
    avancar(id, ch, d);
}

// Pays a fixed sum once in a window in which enough was done. With 8 actions wanted, the first
// seven are merely counted, the eighth pays, and later ones in that window return early. At 20
// points a block and 100 a day, five windows can pay.
void PasseServidor::contar_atividade(int64_t id, const Valor& ch) {
    const Atividade& r = Atividade::regras();
    Andamento& a = andamento(id);
    // A new window starts from nothing; actions left over from the last one are not carried along.
    if (const int64_t janela = r.janela(JS::agora()); janela != a.janela)
        a.janela = janela, a.acoes = 0, a.janela_paga = false;
    if (a.janela_paga || a.blocos_hoje >= r.blocos_por_dia()) return;
    if (static_cast<double>(a.acoes + 1) < r.acoes) {
        // This is the frequent path, so undoing takes one action back instead of keeping a copy of
        // the whole entry. The row follows with tick.
        s_.banco.ao_desfazer([this, id] {
            if (Andamento* dele = lembrado(id)) --dele->acoes;
        });
        ++a.acoes, a.acoes_mudaram = true;
        return;
    }
    // The paying action changes window, day count and, through dar_xp, the level; here the whole
    // entry is worth a copy. The window is written as paid at once, so that reading the entry anew
    // cannot pay it again.
    lembrar(id);
    ++a.acoes, ++a.blocos_hoje;
    a.janela_paga = a.acoes_mudaram = true;
    a.gravar(s_.banco, id);
    dar_xp(id, ch, r.xp, "atividade");
}

void PasseServidor::avancar(int64_t id, const Valor& ch, const Valor& d) {
    Andamento& a = andamento(id);
    // Finished missions are gathered first and closed after the loop: concluir rebuilds the index,
    // and with it the very list that is being walked. The gathered places stay valid, since
    // `missoes` keeps its order.
    std::vector<size_t> feitas;
    for (const size_t i : a.abertas_para(d["t"].vista())) {
        Andamento::Missao& m = a.missoes[i];
        double n = Andamento::casa(m.def["regra"], d, ch);
        if (!(n > 0)) continue;
        Valor vistos = m.vistos;
        // Such a rule counts each id once, and by 1 whatever the amount. A deed with an id seen
        // before is skipped.
        if (JS::v(m.def["regra"]["distinto"])) {
            // The list is cloned before it grows, because the undo step below holds on to the old
            // one and would otherwise see the new id in it.
            vistos = vistos.eh_lista() ? vistos.clonar() : lista();
            if (std::ranges::find(vistos.elementos(), d["id"]) != vistos.elementos().end()) continue;
            vistos.juntar(d["id"]);
            n = 1;
        }
        s_.banco.ao_desfazer([this, id, i, antes = m.progresso, viu = m.vistos] {
            Andamento* dele = lembrado(id);
            // The entry may have been read anew with fewer missions since, hence the test of the
            // place.
            if (dele && i < dele->missoes.size())
                dele->missoes[i].progresso = antes, dele->missoes[i].vistos = viu;
        });
        const double quer = m.def["qtd"].real();
        // Progress stops at the goal: 9 of 10 plus 5 makes 10, and the surplus is not passed on to
        // other missions.
        m.progresso = std::min(quer, m.progresso + n), m.vistos = vistos, m.mudou = true;
        if (m.progresso >= quer) feitas.push_back(i);
    }
    for (const size_t i : feitas) concluir(id, ch, i);
}

// The order matters: the copy for undoing is made first, then the mission is closed in its row and
// taken out of the index, and after that it pays. Later events no longer find it, so it cannot pay
// twice.
void PasseServidor::concluir(int64_t id, const Valor& ch, size_t qual) {
    lembrar(id);
    Andamento& a = andamento(id);
    Andamento::Missao& m = a.missoes[qual];
    m.feita = m.mudou = true;
    a.gravar(s_.banco, id);
    a.arrumar();
    const double xp = xp_da_missao(m.tipo);
    dar_xp(id, ch, xp, frase("missão: %s", m.def["nome"]));
    avisar(id, "passe:missao", dic({{"nome", m.def["nome"]}, {"xp", xp}}));
}

void PasseServidor::dar_xp(int64_t id, const Valor& ch, double n, const std::string& motivo) {
    const Temporada& t = Temporada::atual();
    const auto ganho = static_cast<int64_t>(n), por_nivel = static_cast<int64_t>(t.xp_nivel),
               ultimo = static_cast<int64_t>(t.niveis);
    // Less than one whole point ends here, without a history line or a message.
    if (ganho <= 0) return;
    Andamento& a = andamento(id);
    const int64_t antes = a.nivel;
    a.xp += ganho, a.xp_total += ganho;
    // One gain may bring several levels: with 1000 points a level, 900 plus 1500 makes 2400, which
    // is two levels and 400 left. At the last level the loop stops, and contar_extras turns what
    // remains into extra levels.
    for (; a.xp >= por_nivel && a.nivel < ultimo; a.xp -= por_nivel) ++a.nivel;
    a.contar_extras(t);
    a.gravar_nivel(s_.banco, id);
    anotar(id, "xp", n, motivo);
    // The level is written before the gold is tried, for the gold may stay behind without touching
    // what was earned.
    const double ouro = pagar_extras(id, ch);
    avisar(id, "passe:xp",
           dic({{"ganho", ganho},
                {"motivo", motivo},
                {"nivel", a.nivel},
                {"xp", a.xp},
                {"subiu", a.nivel - antes},
                {"ouroExtra", ouro}}));
}

// What he cannot carry waits until he looks into his pass again.
double PasseServidor::pagar_extras(int64_t id, const Valor& ch) {
    Andamento& a = andamento(id);
    // What is owed is the gap between levels earned and levels paid: with 5 earned and 3 paid, two
    // are due. They are paid together or not at all; if the sum does not fit, the gap simply stays
    // open and grows with the next ones.
    const int64_t devidos = a.extras - a.extras_pagos;
    const double ouro = static_cast<double>(devidos) * Temporada::atual().extra_ouro;
    if (devidos <= 0 || ouro > cabe_no_bolso(ch)) return 0;
    if (ouro > 0) RegrasItens::receber(ch, ouro);
    // Closing the gap and writing it belongs to the same change as the gold, so that the two
    // cannot drift apart. It is also closed when an extra level is worth no gold.
    a.extras_pagos = a.extras;
    a.gravar_nivel(s_.banco, id);
    anotar(id, "extra", 0, frase("+%d nível(is) extra(s): %s ouro", devidos, ouro));
    return ouro;
}

// The benefit hangs on the prize that was fetched, not on the level reached, and it ends with the
// running phase even though prizes can still be claimed afterwards.
bool PasseServidor::tem_beneficio(int64_t id, const std::string& bonus) {
    const Temporada& t = Temporada::atual();
    return t.fase() == Fase::Ativa &&
           std::ranges::any_of(premios_.resgatados(id, t.id), [&](const Lugar& onde) {
               return PremiosDoPasse::premio(onde)["efeito"]["bonus"].vista() == bonus;
           });
}

// --- what the player sees ---

Barrado PasseServidor::ligado(const Conexao::Ref&, const Valor&, const std::string&) {
    if (Temporada::atual().ligada) return {};
    return recusa("O passe está desligado.");
}

Valor PasseServidor::missoes(const Andamento& a) const {
    const Valor r = dic();
    // Missions are grouped under their kind, so a kind without missions has no list at all in the
    // answer.
    for (const Andamento::Missao& m : a.missoes)
        r.lista_em(m.tipo).juntar(dic({{"id", m.def["id"]},
                                       {"nome", m.def["nome"]},
                                       {"desc", m.def["desc"]},
                                       {"icone", m.def["icone"]},
                                       {"qtd", m.def["qtd"]},
                                       {"min", m.def["min"]},
                                       {"prog", m.progresso},
                                       {"feita", m.feita},
                                       {"xp", xp_da_missao(m.tipo)},
                                       {"periodo", m.periodo}}));
    return r;
}

// Only reads the pass for display: gold that is due and blessings are settled by ver, which calls
// this last. The missions are sent in the running season alone, as the entry holds none outside
// it.
Valor PasseServidor::estado(const Conexao::Ref& cx) {
    const Temporada& t = Temporada::atual();
    const Andamento& a = andamento(cx->pers_id());
    const Valor custos = lista(), resgatados = dic({{"g", lista()}, {"p", lista()}});
    for (int64_t n = 1; n <= static_cast<int64_t>(t.niveis); ++n) custos.juntar(t.custo(n));
    for (const auto& [nivel, trilha] : premios_.resgatados(cx->pers_id(), t.id))
        resgatados[trilha].juntar(nivel);
    const Atividade& r = Atividade::regras();
    const Valor e = feito(
        {{"fase", t.nome_da_fase()},
         {"temporada", dic({{"id", t.id},
                            {"nome", t.nome},
                            {"ini", t.ini},
                            {"fim", t.fim},
                            {"dias", t.dias},
                            {"dia", t.dia()},
                            {"restamMs", t.resta()},
                            {"resgateAte", t.resgate_ate}})},
         {"nivel", a.nivel},
         {"xp", a.xp},
         {"extras", a.extras},
         {"comprados", a.comprados},
         {"premium", a.premium},
         {"niveis", t.niveis},
         {"xpNivel", t.xp_nivel},
         {"extraXp", t.extra_xp},
         {"extraOuro", t.extra_ouro},
         {"premiumPreco", t.premium_preco},
         {"custos", custos},
         {"resgatados", resgatados},
         {"atividade", dic({{"blocos", a.blocos_hoje}, {"max", r.blocos_por_dia()}, {"xpBloco", r.xp}})},
         {"diamantes", s_.shopping->saldo(cx->conta->id)}});
    if (t.fase() == Fase::Ativa) e.por("missoes", missoes(a));
    return e;
}

Valor PasseServidor::ver(const Conexao::Ref& cx, const Valor&) {
    const int64_t id = cx->pers_id();
    const Temporada& t = Temporada::atual();
    // Here the gold that once did not fit gets another try. lembrar stands inside the change, so
    // that memory and purse go back together if it fails.
    if (const Andamento& a = andamento(id); a.extras > a.extras_pagos)
        s_.mex->mexer(id,
                      [&](const Valor& ch) {
                          lembrar(id);
                          if (const double ouro = pagar_extras(id, ch))
                              avisar(id, "passe:xp", dic({{"ouroExtra", ouro}}));
                      },
                      {.motivo = "passe"});
    const auto dele = premios_.resgatados(id, t.id);
    // abencoar is first tried on a clone of the hero; when it finds nothing to do, no change of
    // the hero is started for a mere look at the pass.
    if (PremiosDoPasse::abencoar(cx->ch.clonar(), dele, t.fim))
        s_.mex->mexer(id, [&](const Valor& ch) { PremiosDoPasse::abencoar(ch, dele, t.fim); },
                      {.motivo = "passe"});
    return estado(cx);
}

// --- prizes ---

// All that he asks for is one change, with its diamonds. What does not fit ends it; what came before stays his.
Valor PasseServidor::dar(const Conexao::Ref& cx, const std::vector<Lugar>& pedidos) {
    const Temporada& t = Temporada::atual();
    const int64_t id = cx->pers_id();
    if (t.fase() == Fase::Antes) return recusa("A temporada ainda não começou.");
    if (t.fase() != Fase::Ativa && t.fase() != Fase::Resgate) return recusa("O passe está fechado.");
    const Andamento& a = andamento(id);
    // Gives the reason against a prize, or "" if he may have it. The range is tested first, so the
    // prize table is asked for levels and tracks that can exist.
    const auto barrado = [&](const Lugar& onde) -> std::string {
        const auto& [nivel, trilha] = onde;
        if (nivel < 1 || nivel > static_cast<int64_t>(t.niveis) || (trilha != "g" && trilha != "p"))
            return "Pedido inválido.";
        if (nivel > a.nivel) return frase("Chegue ao nível %d para resgatar.", nivel);
        if (trilha == "p" && !a.premium) return "Esse prêmio é do Passe Premium.";
        return JS::v(PremiosDoPasse::premio(onde)) ? "" : "Recompensa inexistente.";
    };

    const Valor ganhos = lista();
    std::string motivo;
    int64_t diamantes = 0;
    const char* faltou = nullptr;  // why some of it did not come
    // All past weeks are open to who begins late: his first levels come fast. With one guest after the other somebody
    // would live on them.
    const bool iniciante = JS::v(cx->ch["nivelTrava"]);
    const auto vez_da_casa = [&](const Lugar& onde) {
        return s_.tentativas.pegar(frase("passe:%d%s:%s", onde.first, onde.second, rede_de(cx->ip)),
                                   INICIANTES_POR_HORA, HORA_MS);
    };
    std::vector<Tentativas::Vaga> vezes;  // of what he gets
    const Valor r =
        s_.mex->mexer(id,
                      [&](const Valor& ch) -> std::string {
                          // This list grows with each prize handed out, so one that is asked for
                          // twice in the same request comes once.
                          auto ja = premios_.resgatados(id, t.id);
                          for (const Lugar& onde : pedidos) {
                              // A barred prize ends the run, while one already fetched, or held up
                              // by the hourly limit, is passed over and the next is tried.
                              if (motivo = barrado(onde); !motivo.empty()) break;
                              if (std::ranges::find(ja, onde) != ja.end()) {
                                  motivo = "Já resgatado.";
                                  continue;
                              }
                              // Just beginners need a turn, counted by level, track and network of
                              // the address. It is held in `vez` until it is clear that the prize
                              // really came.
                              Tentativas::Vaga vez = iniciante ? vez_da_casa(onde) : Tentativas::Vaga();
                              if (iniciante && !vez) {
                                  motivo = faltou = OUTROS_INICIANTES;
                                  continue;
                              }
                              const Valor p = PremiosDoPasse::premio(onde);
                              // Once three prizes of this place have gone to the account, dar is
                              // told so through `so_dele`; the fourth hero still gets an answer of
                              // his own.
                              const bool so_dele =
                                  premios_.vezes(cx->conta->id, t.id, onde) >= HEROIS_POR_CONTA;
                              motivo = premios_.dar(ch, p, so_dele, diamantes);
                              // A full bag ends the run. A prize that had already come is
                              // remembered in `faltou`, because `motivo` is overwritten by the
                              // next prize and the reason would be lost.
                              if (motivo == PremiosDoPasse::CHEIA) break;
                              if (motivo == PremiosDoPasse::JA_VEIO) faltou = PremiosDoPasse::JA_VEIO;
                              if (!motivo.empty()) continue;
                              // The claim is recorded in the same change that gives the prize. If
                              // the row cannot be written, the error ends the whole change,
                              // earlier prizes included.
                              if (!s_.banco.executar(
                                      "INSERT INTO passe_resgates (persId, temporada, nivel, trilha, quando) "
                                      "VALUES (?, ?, ?, ?, ?)",
                                      {id, t.id, onde.first, onde.second, Banco::agora()}))
                                  return NAO_GRAVOU;
                              vezes.push_back(std::move(vez));
                              ja.push_back(onde);
                              ganhos.juntar(dic({{"nivel", onde.first},
                                                 {"trilha", onde.second},
                                                 {"nome", p["nome"]},
                                                 {"qtd", p["qtd"]},
                                                 {"tipo", p["tipo"]}}));
                          }
                          // If the last prize went well but an earlier one did not come, that
                          // earlier reason becomes the notice.
                          if (motivo.empty() && faltou) motivo = faltou;
                          // With no prize gained the reason is returned as an error, so the hero
                          // is not changed.
                          if (ganhos.vazio()) return motivo.empty() ? "Nada para resgatar agora." : motivo;
                          PremiosDoPasse::abencoar(ch, ja, t.fim);
                          // The diamonds of the whole run are credited in one sum as the last
                          // step, and a failure there takes the prizes back too.
                          return s_.shopping->creditar(cx->conta->id, diamantes) ? "" : NAO_GRAVOU;
                      },
                      {.motivo = "passe"});
    if (r.tem("erro")) return r;
    // The beginners' turns are made lasting after the change has gone through; a failed claim
    // leaves through the return above without using them up.
    for (Tentativas::Vaga& vez : vezes) vez.ficar();
    for (const Valor& p : ganhos.elementos())
        s_.banco.registrar(cx, "passe:resgatar",
                           frase("%s: nível %d%s (%s)", cx->pers->nome, p["nivel"],
                                 p["trilha"].vista() == "g" ? " grátis" : " Premium", p["nome"]));
    return feito({{"resgatados", ganhos},
                  {"aviso", motivo.empty() ? Valor() : Valor(motivo)},
                  {"diamantes", s_.shopping->saldo(cx->conta->id)}});
}

Valor PasseServidor::resgatar(const Conexao::Ref& cx, const Valor& m) {
    return dar(cx, {{inteiro(m["nivel"]), JS::texto(m["trilha"])}});
}

Valor PasseServidor::resgatar_tudo(const Conexao::Ref& cx, const Valor&) {
    const int64_t id = cx->pers_id();
    const Andamento& a = andamento(id);
    const auto ja = premios_.resgatados(id, a.temporada);
    std::vector<Lugar> pedidos;
    // Wishes are gathered from level 1 upward, free track first, so a bag that fills up holds the
    // lowest levels. dar tests each wish again, since this is merely a list of candidates.
    for (int64_t n = 1; n <= a.nivel; ++n)
        for (const char* trilha : {"g", "p"})
            if (const Lugar onde{n, trilha}; (*trilha == 'g' || a.premium) &&
                                             JS::v(PremiosDoPasse::premio(onde)) &&
                                             std::ranges::find(ja, onde) == ja.end())
                pedidos.push_back(onde);
    return pedidos.empty() ? recusa("Nada para resgatar agora.") : dar(cx, pedidos);
}

// --- what diamonds buy ---

Valor PasseServidor::vender(const Conexao::Ref& cx, int64_t preco, const char* tipo, int64_t niveis,
                            const std::function<bool()>& linhas) {
    const int64_t id = cx->pers_id();
    std::string nao = NAO_GRAVOU;
    // The purchase changes the row behind the memory's back: pending progress is written first and
    // the entry dropped, so that the next andamento reads the new level or Premium.
    esquecer(id);
    const bool ok = s_.banco.transacao([&] {
        // Each refusal sets its message and then yields false through the comma, which makes the
        // transaction fail. Payment, purchase and receipt thus stand or fall together; a receipt
        // id of 0 means that the row was not written.
        if (!s_.shopping->debitar(cx->conta->id, preco)) return nao = "Diamantes insuficientes.", false;
        if (!linhas()) return nao = "O seu nível mudou: tente de novo.", false;
        return s_.banco.inserir(
                   "INSERT INTO passe_compras (persId, temporada, quando, tipo, niveis, diamantes) "
                   "VALUES (?, ?, ?, ?, ?, ?)",
                   {id, Temporada::atual().id, Banco::agora(), tipo, niveis, preco}) != 0;
    });
    if (!ok) return recusa(nao);
    const Valor r = ver(cx, {});  // with the gold of levels beyond the last one
    r.por("comprou", tipo), r.por("pagou", preco);
    return r;
}

Valor PasseServidor::premium(const Conexao::Ref& cx, const Valor&) {
    const Temporada& t = Temporada::atual();
    if (t.fase() != Fase::Ativa) return recusa("O Premium só se compra durante a temporada.");
    // A price below zero in the table is raised to 0, so that buying cannot add diamonds. The
    // balance read here serves the message; debitar decides when the sale is made.
    const int64_t id = cx->pers_id(), tem = s_.shopping->saldo(cx->conta->id),
                  preco = std::max<int64_t>(0, static_cast<int64_t>(t.premium_preco));
    if (andamento(id).premium) return recusa("Você já tem o Passe Premium.");
    if (tem < preco) return recusa(frase("Custa %d %{diamante|diamantes} (você tem %d).", preco, tem));
    // The update demands `premium = 0` and must touch exactly one row. A second purchase finds no
    // such row, vender reports failure, and the diamonds are not spent twice.
    const Valor r = vender(cx, preco, "premium", 0, [&] {
        return s_.banco.executar(
                   "UPDATE passe_jogador SET premium = 1, premiumQuando = ? WHERE persId = ? AND "
                   "temporada = ? AND premium = 0",
                   {Banco::agora(), id, t.id}) &&
               s_.banco.mudancas() == 1;
    });
    if (!r.tem("erro"))
        s_.banco.registrar(cx, "passe:premium",
                           frase("%s comprou o Passe Premium por %d diamantes", cx->pers->nome, preco));
    return r;
}

Valor PasseServidor::comprar_nivel(const Conexao::Ref& cx, const Valor& m) {
    const Temporada& t = Temporada::atual();
    if (t.fase() != Fase::Ativa) return recusa("Só dá para avançar durante a temporada.");
    const int64_t id = cx->pers_id(), de = andamento(id).nivel, ate = inteiro(m["alvo"]),
                  ultimo = static_cast<int64_t>(t.niveis);
    if (de >= ultimo) return recusa("Passe completo: os níveis extras de ouro só vêm das missões.");
    if (ate <= de || ate > ultimo) return recusa(frase("Escolha um nível de %d a %d.", de + 1, ultimo));
    // The price covers the levels after the present one: from 4 to 7 he pays for 5, 6 and 7, and
    // `comprados` grows by 3. His experience towards the next level stays as it is.
    const int64_t total = t.custo(de, ate), tem = s_.shopping->saldo(cx->conta->id);
    if (tem < total)
        return recusa(
            frase("Avançar até o nível %d custa %d %{diamante|diamantes} (você tem %d).", ate, total, tem));
    const Valor r = vender(cx, total, "nivel", ate - de, [&] {
        anotar(id, "compra", 0, frase("níveis %d a %d por %d diamantes", de + 1, ate, total));
        // The price was reckoned from level `de`, so the update asks for that level again. If it
        // has moved in the meantime no row matches, and the sale is undone with the request to try
        // again.
        return s_.banco.executar(
                   "UPDATE passe_jogador SET nivel = ?, comprados = comprados + ? WHERE persId = ? AND "
                   "temporada = ? AND nivel = ?",
                   {ate, ate - de, id, t.id, de}) &&
               s_.banco.mudancas() == 1;
    });
    if (!r.tem("erro"))
        s_.banco.registrar(cx, "passe:nivel",
                           frase("%s: nível %d → %d por %d diamantes", cx->pers->nome, de, ate, total));
    return r;
}
