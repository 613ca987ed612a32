// Materials: what players bring to their own works, and members to their guild's.
#include <algorithm>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/obras/regras_obras.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/servidor.h"

namespace {

constexpr double BARCO_PX = 600, EM_VOLTA = 6;  // tiles round a farm
constexpr const char *NAO_ACHOU = "Construção não encontrada.", *INVALIDA = "Construção inválida.",
                     *NADA_FALTA = "Você não tem nenhum dos materiais que faltam.",
                     *CHEGUE = "Chegue perto da construção para entregar os materiais.";

// Measured in pixels. A farm of size 10 is reached from (5 + 6) = 11 tiles; a boat from 600
// pixels, whatever its size.
double alcance(const Valor& obra) {
    return RegrasObras::barco(obra) ? BARCO_PX : (obra["size"].real() / 2 + EM_VOLTA) * TILE;
}

// Brings what the phase still needs and he carries. On training ground all else is there already.
double trazer(const Valor& ch, const Valor& obra, bool treino) {
    // What is written to ja goes into the work itself, and avancar reads it there.
    const Valor ja = obra.dic_em("entregue"), material = RegrasObras::material(obra);
    double deu = 0;
    for (const auto& [item, quer] : material.itens()) {
        const double falta = quer.real() - ja[item].real();
        if (falta <= 0) continue;
        // Never more than is missing: with 10 wanted, 4 there and 3 carried, 3 are taken and 7 are
        // there; with 9 carried, 6 are taken.
        double n = std::min(falta, RegrasItens::contar(ch["inventory"], item));
        // Items that could not be taken from the bag are not counted as brought.
        if (n > 0 && !RegrasItens::tirar(ch["inventory"], item, n)) n = 0;
        // On training ground trouxe keeps what he really gave, before n is raised to all that is
        // missing. With 10 wanted, 4 there and 3 carried, trouxe grows by 3, the work by 6, and
        // deu counts 6. Carrying nothing, he still completes the phase.
        if (treino && n > 0) obra.dic_em("trouxe").por(item, obra["trouxe"][item].real() + n);
        if (treino) n = falta;
        ja.por(item, ja[item].real() + n);
        deu += n;
    }
    // Canteiros reads this time as the last sign that somebody looks after the work, so a visit
    // that brings nothing leaves it alone.
    if (deu > 0) obra.por("mexidaEm", JS::agora());
    return deu;
}

// A phase that has all it needs gives way to the next. True when that was the last.
bool avancar(const Valor& obra) {
    const Valor material = RegrasObras::material(obra);
    for (const auto& [item, quer] : material.itens())
        if (obra["entregue"][item].real() < quer.real()) return false;
    // A work without a phase is in its first. The last phase leaves the work as it is, and the
    // caller must take it away.
    const double fase = JS::ou(obra["fase"], 1);
    if (fase >= RegrasObras::FASES) return true;
    // Counting starts from nothing again, and no surplus is lost, since trazer takes no more than
    // the phase needs.
    obra.por("fase", fase + 1), obra.por("entregue", dic());
    return false;
}

}  // namespace

// A quest teaches how to build there.
bool Obras::de_treino(const Valor& ch, const Valor& obra) {
    // Three things must hold: the work lies in a training area, this character's training there is
    // active, and the area takes this kind of plot.
    const Valor area = treino_de(static_cast<int>(obra["x"].real()), static_cast<int>(obra["y"].real()),
                                 static_cast<int>(obra["size"].real()));
    return !area.nulo() && treino_ativo(ch, area) && RegrasObras::recebe(area, obra["plot"].vista());
}

Valor Obras::entregar(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["id"].texto();
    // Guilds come first: members carry a copy of the guild's work under the same id, and searching
    // their own record first would treat that copy as a work of their own.
    if (const Valor da_guilda = canteiros_.achar(id); !da_guilda.nulo())
        return entregar_guilda(cx, da_guilda);
    const Valor obra = com_id(cx->ch["obras"], id);
    if (obra.nulo()) return recusa(NAO_ACHOU);
    if (RegrasObras::material(obra).nulo()) return recusa(INVALIDA);
    if (!perto(cx, obra, alcance(obra))) return recusa(CHEGUE);

    const bool barco = RegrasObras::barco(obra);
    double deu = 0, fase = 0;
    bool pronto = false;
    Valor nova, navio;
    const Valor r =
        s_.mex->mexer(cx->pers_id(),
                      [&](const Valor& ch) -> std::string {
                          // Found again in the record that is being changed; the one looked up
                          // before served the checks alone.
                          const Valor o = com_id(ch["obras"], id);
                          deu = trazer(ch, o, !barco && de_treino(ch, o));
                          if (deu <= 0) return NADA_FALTA;
                          // The phase is read after avancar, so the player is told the one he has
                          // reached: from 1 it becomes 2 once all is there.
                          pronto = avancar(o), fase = o["fase"].real(1);
                          // Taken out before seguir, so that a finished work no longer holds its
                          // ground in Canteiros. Its data are still needed below, and o keeps
                          // them.
                          if (pronto) tirar(ch, [&](const Valor& uma) { return uma["id"].vista() == id; });
                          // Needed for unfinished works too, because Canteiros holds copies of
                          // their phase and of when they were last touched.
                          canteiros_.seguir(cx->pers_id(), ch["obras"]);
                          if (!pronto) return "";
                          if (!barco) {
                              nova = fundar(o, cx->pers_id(), cx->pers->nome);
                              // The words of the failure are handed on as the answer of this
                              // change, and then nothing is logged or reported as done.
                              if (nova.tem("erro")) return nova["erro"].texto();
                              s_.progresso->evento(ch, dic({{"t", "terreno"}, {"alvo", o["plot"]}}));
                              return "";
                          }
                          const std::string qual = o["ship"].texto();
                          s_.progresso->evento(ch, dic({{"t", "barco"}, {"alvo", qual}}));
                          Garagem::ganhar_barco(ch, qual);
                          // It waits at home while another is out with cargo, which would come along.
                          if (poroes::vazio(ch))
                              navio = Garagem::por_na_agua(ch, qual, Garagem::Estado::Novo).clonar();
                          return "";
                      },
                      {.motivo = "obra"});
    if (r.tem("erro")) return r;
    // These words are read back when a character comes in: a boat that is ready ends like this.
    s_.banco.registrar(
        cx, "obra:entregar",
        frase("%s: %s materiais em %s %s%s", cx->pers->nome, deu, obra["kind"],
              JS::ou(obra["tipo"], obra["plot"]), pronto ? " — PRONTO" : frase(" (fase %s)", fase)));
    // Here pronto is the kind of work that was finished, or null while it goes on; farm and ship
    // are null unless one was made.
    return feito({{"deu", deu},
                  {"fase", fase},
                  {"pronto", pronto ? obra["kind"] : Valor()},
                  {"farm", nova},
                  {"ship", navio}});
}

// Gives the farm as players' games know it, or {erro}.
Valor Obras::fundar(const Valor& obra, int64_t dono, const std::string& nome) {
    const int x = static_cast<int>(obra["x"].real()), y = static_cast<int>(obra["y"].real()),
              n = static_cast<int>(obra["size"].real());
    // Asked at the moment of founding, since another farm may have come up beside the ground while
    // this one was being built.
    if (s_.fazendas->encosta(x, y, n, "", false)) return recusa("O terreno foi ocupado por outra fazenda.");
    const Valor f =
        FazendasServidor::nova(s_.fazendas->novo_id("faz"), obra["plot"].texto(), {x, y, n, n}, dono, nome);
    // A guild's work hands its guildId on to the farm; a player's own work has none to give.
    f.por("area", obra["area"]), f.por("guildId", obra["guildId"]);
    if (obra.tem("trouxe")) f.por("trouxe", obra["trouxe"]);  // it goes back to him with training ground
    if (!s_.fazendas->salvar(f)) return recusa(NAO_GRAVOU);
    const int cerca = RegrasObras::cerca();
    // The strip for the fence is cleared as well: with x at 100, n at 10 and a fence of 1, it
    // starts at 99 and is 12 wide.
    s_.plantas->limpar_terreno({x - cerca, y - cerca}, n + 2 * cerca);
    ficou_pronta({x, y, n, n}, obra["id"].vista());
    if (const Valor r = s_.fazendas->sincronizar_homes(dono); r.tem("erro")) return r;
    // Others hear of the farm after every step that can fail here has gone well.
    s_.fazendas->avisar(f["id"].texto(), f);
    return FazendasServidor::publica(f);
}

// --- guilds ---

Valor Obras::entregar_guilda(const Conexao::Ref& cx, const Valor& obra) {
    const int64_t guilda = obra["guildId"].inteiro();
    const Valor sua = s_.guildas->guilda_de(cx->pers_id());
    if (sua["guildaId"].inteiro() != guilda) return recusa("Só quem é da guilda ajuda nesta construção.");
    if (RegrasObras::material(obra).nulo()) return recusa(INVALIDA);
    if (!perto(cx, obra, alcance(obra))) return recusa(CHEGUE);

    // Canteiros gave the very work it keeps. Changes go to this clone, so a delivery that fails
    // leaves the kept one as it was.
    const Valor o = obra.clonar();
    double deu = 0;
    bool pronto = false;
    Valor nova;
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      // Works of guilds get no help from training ground: each
                                      // item must really be brought.
                                      deu = trazer(ch, o, false);
                                      if (deu <= 0) return NADA_FALTA;
                                      const Valor ajudantes = o.dic_em("ajudantes");
                                      const std::string eu = std::to_string(cx->pers_id());
                                      // Adds up what each member gave over all phases, by the
                                      // character's number: 5 earlier and 3 now make 8.
                                      ajudantes.por(eu, ajudantes[eu].real() + deu);
                                      pronto = avancar(o);
                                      // An unfinished work is saved with its new counts; a
                                      // finished one is deleted below, once its farm stands.
                                      if (!pronto) return canteiros_.salvar(o) ? "" : NAO_GRAVOU;
                                      const int64_t lider = sua["liderId"].inteiro();
                                      // The farm is founded in the name of the guild's leader,
                                      // whoever brought the last piece.
                                      nova = fundar(o, lider, s_.pers->nome(lider));
                                      if (nova.tem("erro")) return nova["erro"].texto();
                                      s_.progresso->evento(ch, dic({{"t", "terreno"}, {"alvo", o["plot"]}}));
                                      return canteiros_.apagar(guilda) ? "" : NAO_GRAVOU;
                                  },
                                  {.motivo = "obra"});
    if (r.tem("erro")) return r;
    // Comes after the change, because it copies what Canteiros holds by then: the new state, or
    // nothing when the work is finished.
    espelhar(guilda);
    s_.banco.registrar(cx, "obra:entregar",
                       frase("%s: %s materiais na fazenda da guilda %d%s", cx->pers->nome, deu, guilda,
                             pronto ? " — PRONTA" : frase(" (fase %s)", o["fase"])));
    return feito({{"deu", deu},
                  {"fase", o["fase"]},
                  {"pronto", pronto ? Valor("fazenda") : Valor()},
                  {"farm", nova},
                  {"guilda", true}});
}

std::string Obras::esquecer_guilda(int64_t guilda) {
    // Fetched before the row goes, as the scroll to give back is read from it: its own, or else
    // the one that belongs to its plot. The answer is empty when there was no work or it could not
    // be deleted.
    const Valor obra = canteiros_.da_guilda(guilda);
    if (obra.nulo() || !canteiros_.apagar(guilda)) return {};
    espelhar(guilda);
    return JS::ou(obra["scroll"], Valor(pergaminho_de(obra["plot"].texto()))).texto();
}

// Each member's record holds what his guild builds, as it is now. Gives false when it does already.
bool Obras::copiar(const Valor& ch, const Valor& da_guilda) {
    // A clone, because the list is changed in place below and must still be compared with what it
    // was.
    const Valor antes = ch.lista_em("obras").clonar();
    // All copies of guild works go first, so one from a former guild or of a finished work
    // disappears even when there is nothing to put in its place.
    tirar(ch, [](const Valor& o) { return !o["guildId"].nulo(); });
    if (!da_guilda.nulo()) {
        const Valor copia = da_guilda.clonar();
        // The list of helpers stays out of members' records.
        copia.tirar("ajudantes"), copia.por("guilda", true);
        ch["obras"].juntar(copia);
    }
    return ch["obras"] != antes;
}

// Who is away finds it when he comes back.
void Obras::espelhar(int64_t guilda) {
    const Valor obra = canteiros_.da_guilda(guilda);
    for (const int64_t id : s_.guildas->membros(guilda))
        if (s_.presentes.do_personagem(id))
            s_.mex->mexer(id, [&](const Valor& ch) { copiar(ch, obra); }, {.motivo = "obra"});
}

void Obras::entrou(const Conexao::Ref& cx) {
    vencer_barcos(cx);
    const Valor obra = canteiros_.da_guilda(s_.guildas->guilda_de(cx->pers_id())["guildaId"].inteiro());
    // Tried on a clone first, so that a character whose copy is up to date causes no change of his
    // record.
    const Valor como_seria = dic({{"obras", cx->ch["obras"].clonar()}});
    if (copiar(como_seria, obra))
        s_.mex->mexer(cx->pers_id(), [&](const Valor& ch) { copiar(ch, obra); },
                      {.motivo = "obra", .sem_aviso = true});
}
