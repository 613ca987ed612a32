// Works that end unfinished: their materials are lost, and the scroll comes back.
#include <algorithm>
#include <iterator>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/obras/regras_obras.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/servidor.h"

namespace {

// All that was brought to it so far. On training ground the rest was there already.
Valor trazido(const Valor& obra) {
    // `trouxe` is the exact account where a work has one. Without it the sum is worked out: what
    // lies in the present phase, and the full material of each phase before it. In phase 3 that is
    // `entregue` and the needs of phases 2 and 1; in phase 1, or with no phase written, `entregue`
    // alone.
    if (obra.tem("trouxe")) return obra["trouxe"];
    // The clone is there because the loop below sets `fase` on it to ask for earlier phases, and
    // the real work must keep its own.
    const Valor r = dic(), antes = obra.clonar();
    const auto juntar = [&](const Valor& material) {
        // The same item may be needed in several phases, so amounts are added: 10 and then 5 make
        // 15.
        for (const auto& [item, n] : material.itens()) r.por(item, r[item].real() + n.real());
    };
    juntar(obra["entregue"]);
    for (double fase = JS::ou(obra["fase"], 1.0) - 1; fase >= 1; --fase)
        antes.por("fase", fase), juntar(RegrasObras::material(antes));
    return r;
}

// Without what the game no longer knows.
void devolver(const Valor& ch, const Valor& material) {
    for (const auto& [item, n] : material.itens())
        if (!RegrasItens::def(item).nulo()) RegrasItens::devolver(ch, item, n.real());
}

}  // namespace

// The words for one kind of ending, and whether all materials come back. `na_mochila` is told when
// the scrolls fit in the bag; otherwise `carta` goes with each scroll by mail and `por_carta`
// tells a player who is online.
struct Obras::Despedida {
    const char* assunto;
    std::string carta, na_mochila, por_carta;
    bool materiais = false;

    // `parou` comes without a full stop, because each text goes on from it in its own way.
    static Despedida da_fazenda(const std::string& parou, bool materiais = false) {
        return {"Pergaminho da fazenda", parou + ". O pergaminho volta para você (a mochila estava cheia).",
                parou + " e o pergaminho voltou para a sua mochila.",
                parou + ". Sua mochila estava cheia: o pergaminho foi para o Correio.", materiais};
    }
};

// Ends those works of one character that `qual` picks, whether he is online or not. `qual` is
// asked twice about each work, once to copy it and once to remove it, so it must answer the same
// both times.
void Obras::encerrar(int64_t dono, const std::function<bool(const Valor&)>& qual, const Despedida& d) {
    const Conexao::Ref cx = s_.presentes.do_personagem(dono);
    const std::string nome = s_.pers->nome(dono);
    // Both lists are filled inside the transaction and read after it, for the news and the log.
    std::vector<Valor> fim;
    std::vector<std::string> cartas;
    // The record and the letters are saved together. If a letter fails, the works are not ended
    // either, and no scroll is lost on the way.
    const bool ok = s_.banco.transacao([&] {
        const Valor r =
            s_.mex->mexer(dono,
                          [&](const Valor& ch) {
                              // The copy has to be made before `tirar`, which drops these works
                              // from the record.
                              std::ranges::copy_if(ch["obras"].elementos(), std::back_inserter(fim), qual);
                              tirar(ch, qual);
                              // Given the shortened list, `canteiros_` lets go of the ground of
                              // the ended farms.
                              canteiros_.seguir(dono, ch["obras"]);
                              for (const Valor& o : fim) {
                                  const std::string item = JS::ou(o["ship"], o["scroll"]).texto();
                                  // Without `materiais` only the account in `trouxe` is given
                                  // back, so a work that has none loses what was delivered. This
                                  // comes before the scroll looks for room, and may fill the bag.
                                  devolver(ch, d.materiais ? trazido(o) : o["trouxe"]);
                                  if (RegrasItens::def(item).nulo()) continue;
                                  if (RegrasItens::cabe(ch["inventory"], item, 1))
                                      RegrasItens::por(ch["inventory"], item, 1);
                                  else
                                      cartas.push_back(item);
                              }
                          },
                          {.motivo = "obra"});
        // No letter is sent when the change failed, and the first letter that gives 0 stops the
        // rest.
        return !r.tem("erro") && std::ranges::all_of(cartas, [&](const std::string& item) {
            return s_.correio->sistema(dic({{"id", dono}, {"nome", nome}}), d.assunto, d.carta,
                                       lista({dic({{"itemId", item}, {"qtd", 1}})}), "Mestre de Obras") != 0;
        });
    });
    if (!ok || fim.empty()) return;
    // One scroll sent by mail is enough to choose the other message. A player who is away gets no
    // notice then, since the letter itself tells him.
    if (cartas.empty())
        s_.correio->noticia(dono, d.assunto, d.na_mochila, "Mestre de Obras");
    else if (cx)
        s_.banco.depois_de_gravar([this, cx, texto = d.por_carta] {
            // Sent after saving, so he never reads of something that was undone. The text was
            // copied because `d` belongs to the caller and may be gone by then.
            s_.rede.avisar(cx, "aviso", dic({{"texto", texto}}));
        });
    for (const Valor& o : fim)
        s_.banco.registrar("obra:expirou", {}, {},
                           frase("%s: %s %s em %s,%s", nome, o["kind"],
                                 JS::ou(JS::ou(o["tipo"], o["ship"]), o["plot"]), o["x"], o["y"]));
}

void Obras::vencer_barcos(const Conexao::Ref& cx) {
    // `antes` is the latest start that has run out. With a limit of 30 minutes, a boat begun at
    // 10:00 ends at 10:30 exactly.
    const double minutos = RegrasObras::minutos_do_barco(), antes = JS::agora() - minutos * MINUTO_MS;
    const auto venceu = [&](const Valor& o) {
        // A boat without a starting time does not run out.
        return RegrasObras::barco(o) && JS::v(o["criadaEm"]) && o["criadaEm"].real() <= antes;
    };
    // A negative limit turns this off. The look at the list spares a transaction for each player
    // who has nothing to end.
    if (minutos < 0 || std::ranges::none_of(cx->ch["obras"].elementos(), venceu)) return;
    const std::string sumiu = frase(
        "A construção do barco não foi terminada em %s %{minuto|minutos}: ela sumiu (os materiais se perderam)",
        minutos);
    encerrar(
        cx->pers_id(), venceu,
        {"Pergaminho do barco",
         frase(
             "A construção do barco não foi terminada em %s %{minuto|minutos}. Os materiais entregues foram perdidos; "
             "o pergaminho volta para você (a mochila estava cheia).",
             minutos),
         sumiu + " e o pergaminho voltou para a sua mochila.",
         sumiu + ". Sua mochila estava cheia: o pergaminho foi para o Correio — retire em qualquer caixa de "
                 "correio das cidades."});
}

// Its scroll goes to whoever leads the guild.
void Obras::encerrar_da_guilda(int64_t guilda, const std::string& parou, bool materiais) {
    const int64_t lider = s_.banco.valor("SELECT liderId FROM guildas WHERE id = ?", {guilda}).inteiro();
    // Must be read before `esquecer_guilda`, after which the work is gone.
    const Valor volta = materiais ? trazido(canteiros_.da_guilda(guilda)) : dic();
    std::string pergaminho;
    // `pergaminho` is taken by reference: it is still empty here, and is filled in the transaction
    // before this runs.
    const auto dar = [&](const Valor& ch) {
        RegrasItens::devolver(ch, pergaminho);
        devolver(ch, volta);
    };
    const bool ok = s_.banco.transacao([&] {
        pergaminho = esquecer_guilda(guilda);
        // An empty scroll means there was nothing to give back, and the whole transaction fails,
        // as it does when the leader's record cannot be changed.
        return !pergaminho.empty() && !s_.mex->mexer(lider, dar, {.motivo = "obra"}).tem("erro");
    });
    if (!ok) return;
    s_.correio->noticia(lider, "Pergaminho da fazenda", parou + " e o pergaminho voltou (mochila ou banco).",
                        "Mestre de Obras");
    s_.banco.registrar("obra:expirou", {}, {}, frase("fazenda da guilda %d", guilda));
}

// Ground that somebody holds and does not build on is free again one day.
void Obras::vencer_canteiros() {
    // Counted from when the work was last touched, not from its start: with 7 days, a delivery
    // yesterday keeps a farm begun a month ago. Negative days turn this off.
    const double dias = RegrasObras::dias_da_fazenda(), antes = JS::agora() - dias * DIA_MS;
    if (dias < 0) return;
    const std::string parou = frase(
        "A construção da fazenda ficou %s %{dia|dias} parada: o terreno foi liberado (os materiais se perderam)",
        dias);
    // `todas` gives a copy, so works can be ended inside the loop without disturbing it.
    for (const Quadrado& c : todas()) {
        if (c.mexido > antes) continue;
        // A work without an owner is a guild's, and its guild is found through the work's id.
        if (!c.dono) {
            encerrar_da_guilda(canteiros_.achar(c.obra)["guildId"].inteiro(), parou);
            continue;
        }
        // Training ground is sorted out first, because there the materials are given back and the
        // words differ.
        if (!treino_de(c.x, c.y, c.n).nulo()) {
            recolher_treino(c);
            continue;
        }
        encerrar(
            c.dono, [&](const Valor& o) { return o["id"].vista() == c.obra; }, Despedida::da_fazenda(parou));
    }
}

void Obras::recolher_treino(const Quadrado& c) {
    const std::string parou =
        "A construção no terreno de treino ficou parada, e o lugar foi para o próximo aprendiz: os materiais que você "
        "entregou voltaram (mochila ou banco)";
    // `materiais` stays false on purpose of the account: `encerrar` then returns what is in
    // `trouxe`, and not a sum worked out from the phases.
    encerrar(
        c.dono, [&](const Valor& o) { return o["id"].vista() == c.obra; }, Despedida::da_fazenda(parou));
}

// The builder is not late here, he lost the ground, so all that was brought is returned to him, or
// to the leader for a guild.
void Obras::perdeu_lugar(const Quadrado& c, const std::string& porque) {
    if (!c.dono)
        return encerrar_da_guilda(canteiros_.achar(c.obra)["guildId"].inteiro(),
                                  porque + ": os materiais que a guilda entregou estão com você", true);
    encerrar(
        c.dono, [&](const Valor& o) { return o["id"].vista() == c.obra; },
        Despedida::da_fazenda(porque + ": os materiais que você entregou voltaram (mochila ou banco)", true));
}

// Of two works on one ground the first that is ready has it.
void Obras::ficou_pronta(const Retangulo& fazenda, std::string_view obra) {
    for (const Quadrado& c : todas())
        if (c.obra != obra && encostam(fazenda, {c.x, c.y, c.n, c.n}))
            perdeu_lugar(c, "Outra fazenda ficou pronta antes no terreno da sua construção");
}

void Obras::mudar_de_mapa() {
    // Either reason is enough: the ground no longer takes such a plot, or a farm now touches it.
    for (const Quadrado& c : todas())
        if (!tem_lugar(c.lote, c.x, c.y, c.n) || s_.fazendas->encosta(c.x, c.y, c.n, "", false))
            perdeu_lugar(c, "O mapa do mundo mudou, e a construção da fazenda não tem mais lugar nele");
}

void Obras::relogio() {
    // Boats are looked at only for players who are online and have a record loaded. Farms go
    // through `todas`, so theirs run out while the owner is away too.
    for (const Conexao::Ref& cx : s_.presentes.todos())
        if (cx->ch.eh_dic()) vencer_barcos(cx);
    vencer_canteiros();
}
