/*
 * Seats players in the vehicles of others and lets a driver burn a potion for speed. Each seat is
 * kept twice: in `lugares_` under the driver, and as `Carona` on the passenger's connection.
 * `embarcar` writes both and `descer_veic` clears both, and they have to stay in step. `a_bordo`
 * derives the passenger's position from the driver's and puts him off when there is no driver
 * left. The potion is separate: `acelerar` sets two deadlines, and `acelerado` reads one of them.
 */
#include "servidor/jogo/veiculos/passageiros.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/itens/carga.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/tabelas.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

constexpr double LINHA_LENTA_S = 2;  // his game hears later that it begins, and that it ends

struct Alcance {
    double tiles = 2.5;
    void campos(auto&& f) { f("entrarTiles", tiles); }
};
struct Folga {
    double embarcar = 1.5;
    void campos(auto&& f) { f("embarcarFolga", embarcar); }
};
// `mult` is what is added to the normal speed, not the whole factor: 0.3 makes 1.3 times as fast.
struct Aceleracao {
    std::string item = "ITM_POCAO_ACELERACAO_v01";
    double segundos = 30, recarga_s = 90, mult = 0.3;
    Valor sem_barcos = lista({"bote"});
    void campos(auto&& f) {
        f.ou("item", item);
        f("segundos", segundos), f("recargaSeg", recarga_s), f("mult", mult), f("semBarcos", sem_barcos);
    }
};

// In somebody else's cart; 0: in nobody's.
struct Carona {
    int64_t dono = 0;
};
// Both deadlines are in the time of the loop, which is monotonic, so changing the wall clock
// neither shortens nor lengthens them.
struct Folego {
    static constexpr bool DO_PERSONAGEM = true;
    Monotonico pronto;  // to be driven hard again
    Monotonico ate;     // … and so long it is now
    void campos(auto&& f) { f("pronto", pronto), f("ate", ate); }
};

const std::optional<Posicao>& pos(const Conexao::Ref& cx) { return cx->estado<Presenca>().pos; }

// What he drives now, as everyone sees it.
Valor dirige(const Conexao::Ref& cx) {
    // Null when he has no position, is outside the open world or rides nothing that the table
    // knows. Anything else therefore proves that `pos` holds a value, and callers rely on that.
    const auto& p = pos(cx);
    return p && p->no_mundo() ? tabelas::veiculo(p->veic) : Valor();
}

// Never below 0, and a fraction is cut off.
int lugares(const Valor& v) { return std::max(0, static_cast<int>(v["passageiros"].real())); }

}  // namespace

// His own game's claim has to match both the list of what he learnt and what the record has under
// him, and the table must know it.
std::string Passageiros::montado(const Conexao::Ref& cx, const std::string& veic) const {
    return contem(cx->ch["veiculos"], veic) && cx->ch["vehicle"].vista() == veic &&
                   !tabelas::veiculo(veic).nulo()
               ? veic
               : "";
}

double Passageiros::rapidez(const Conexao::Ref& cx, std::string_view veic) {
    const Valor v = tabelas::veiculo(veic);
    const double a_pe = dados().obter("game")["player"]["speedPx"].real(140);
    // Who carries too much gets no more than walking speed. With 140 px and a `speedMult` of 1.5
    // he rides at 210, overloaded at 140.
    return carga::demais(cx->ch, v) ? a_pe : a_pe * v["speedMult"].real(1);
}

double Passageiros::acelerado(const Conexao::Ref& cx) {
    const auto* folego = cx->estado_ou_nada<Folego>();
    const bool agora = folego && laco().agora() < folego->ate;
    return agora ? 1 + ajustes<Aceleracao>("game", "veiculoBarra", "aceleracao").mult : 1;
}

// --- who sits where ---

Conexao::Ref Passageiros::motorista(const Conexao::Ref& cx) const {
    // Also null when a driver is noted but no longer present. `a_bordo` tells the two cases apart
    // by looking at `dono` itself first.
    const auto* c = cx->estado_ou_nada<Carona>();
    return c && c->dono ? s_.presentes.do_personagem(c->dono) : nullptr;
}

// The key alone is enough, because `descer_veic` removes a list as soon as it is empty.
bool Passageiros::leva(const Conexao::Ref& cx) const { return lugares_.contains(cx->pers_id()); }

// Asking may change things: if the driver has gone, or no longer drives in the open world, the
// passenger gets off here and nothing is returned.
std::optional<Posicao> Passageiros::a_bordo(const Conexao::Ref& cx) {
    const auto* c = cx->estado_ou_nada<Carona>();
    if (!c || !c->dono) return {};
    const Conexao::Ref dono = motorista(cx);
    if (!dono || dirige(dono).nulo()) {
        descer_veic(cx, "O veículo parou: você desceu.");
        return {};
    }
    // A copy of the driver's position, with the marks of driving taken out: the passenger sits
    // still, has no vehicle of his own and names whose cart he is in.
    Posicao p = *pos(dono);
    p.anim = "idle", p.veic.clear(), p.carona = MundoServidor::jid(*dono);
    return p;
}

bool Passageiros::descer_veic(const Conexao::Ref& cx, const std::string& motivo) {
    auto* c = cx->estado_ou_nada<Carona>();
    // The seat is given up before anything else happens, so a second call finds 0 and returns
    // false without telling anyone twice.
    const int64_t id = c ? std::exchange(c->dono, 0) : 0;
    if (!id) return false;
    if (const auto l = lugares_.find(id); l != lugares_.end()) {
        std::erase(l->second, cx->pers_id());
        if (l->second.empty()) lugares_.erase(l);
    }
    if (const auto& p = pos(cx)) {
        // From here on he goes by himself, and is measured from here.
        Posicao a_pe = *p;
        a_pe.carona.clear();
        Seguranca::por_em(*cx, a_pe, laco().agora());
        s_.rede.avisar(cx, "veiculo:fora", dic({{"motivo", motivo}, {"x", p->x}, {"y", p->y}}));
    }
    // He is off the list by now, so this reaches the driver and those who still sit there, with
    // the new list.
    if (const auto dono = s_.presentes.do_personagem(id)) avisar(dono);
    s_.banco.registrar(cx, "veiculo:descer", frase("%s: %s", cx->pers->nome, motivo));
    return true;
}

void Passageiros::encerrar_veic(const Conexao::Ref& cx, const std::string& motivo) {
    const auto l = lugares_.find(cx->pers_id());
    if (l == lugares_.end()) return;
    // A copy, because `descer_veic` erases from this very list, and with the last passenger
    // removes the entry that `l` points to.
    const std::vector<int64_t> todos = l->second;
    for (const int64_t id : todos)
        if (const auto quem = s_.presentes.do_personagem(id)) descer_veic(quem, motivo);
    // Passengers who are no longer present were skipped above and would keep the entry alive. It
    // is erased by key, as `l` may be invalid by now.
    lugares_.erase(cx->pers_id());
}

void Passageiros::saiu(const Conexao::Ref& cx) {
    // Both calls do nothing when they do not apply, so it does not matter whether he drove, rode
    // along or walked.
    descer_veic(cx, "saiu do jogo");
    encerrar_veic(cx, "Quem dirigia saiu do jogo: você desceu.");
}

// Both sides are dropped at once and nobody is told. A `Carona` left behind would still count as a
// seat in `a_bordo`.
void Passageiros::trocaram_jogadores() {
    lugares_.clear();
    for (const Conexao::Ref& cx : s_.presentes.todos()) cx->largar_estado<Carona>();
}

// --- what others hear of it ---

Valor Passageiros::quem_vai(const Conexao::Ref& dono) const {
    // Keeps the order of boarding and leaves out those who are not present, so it can be shorter
    // than the stored list.
    const Valor l = lista();
    if (const auto todos = lugares_.find(dono->pers_id()); todos != lugares_.end())
        for (const int64_t id : todos->second)
            if (const auto quem = s_.presentes.do_personagem(id))
                l.juntar(dic({{"id", MundoServidor::jid(*quem)}, {"nome", quem->pers->nome}}));
    return l;
}

// Driver and passengers get the same message. When the driver no longer drives, it carries no
// vehicle and 0 seats.
void Passageiros::avisar(const Conexao::Ref& dono) const {
    const Valor v = dirige(dono);
    const Valor d = dic({{"dono", MundoServidor::jid(*dono)},
                         {"donoNome", dono->pers->nome},
                         {"veic", v["id"]},
                         {"lugares", lugares(v)},
                         {"l", quem_vai(dono)}});
    s_.rede.avisar(dono, "veiculo:passageiros", d);
    if (const auto todos = lugares_.find(dono->pers_id()); todos != lugares_.end())
        for (const int64_t id : todos->second)
            if (const auto quem = s_.presentes.do_personagem(id))
                s_.rede.avisar(quem, "veiculo:passageiros", d);
}

// --- what players ask ---

Valor Passageiros::embarcar(const Conexao::Ref& cx, const Valor& m) {
    const Conexao::Ref dono = s_.presentes.do_jid(JS::texto(m["dono"]));
    if (!dono || dono == cx) return recusa("Veículo não encontrado.");
    const auto &eu = pos(cx), &la = pos(dono);
    // Without a position he gets this refusal too; below, `eu` is used without a further check.
    if (!eu || !eu->bordo.empty() || motorista(cx))
        return recusa("Você já está dentro de um veículo.");
    if (s_.vida->morto(cx)) return recusa("Você está caído.");
    // A vehicle of his own can show in three places: the record, the ship in his position, or the
    // mount in it. Each of them is enough to refuse.
    if (!tabelas::veiculo(cx->ch["vehicle"].vista()).nulo() || !eu->barco.nulo() || !eu->veic.empty())
        return recusa("Desça do seu veículo antes.");
    const std::string& nome = dono->pers->nome;
    const Valor v = dirige(dono);
    // Has to stand before the next line: only a vehicle found here proves that `la` holds a
    // position.
    if (v.nulo()) return recusa(frase("%s não está dirigindo um veículo.", nome));
    if (la->mapa != eu->mapa) return recusa("Longe demais.");
    // With the defaults that is 2.5 tiles times 1.5, plus one tile: 4.75 tiles.
    const double alcance = ajustes<Alcance>("game", "veiculoEstacionar").tiles * TILE *
                               ajustes<Folga>("servidor", "naval").embarcar +
                           TILE;
    if (la->distancia(*eu) > alcance) return recusa("Chegue mais perto do veículo.");
    const int cabem = lugares(v);
    if (cabem <= 0) return recusa(frase("%s não leva passageiros.", v["name"]));
    if (!s_.social->mesmo_grupo(dono->pers_id(), cx->pers_id()))
        return recusa(frase("Só quem é do grupo de %s pode entrar no veículo dele.", nome));
    // This creates the list when there is none. It cannot stay behind empty: `cabem` is at least 1
    // here, so a new list is never refused as full, and he is added to it below.
    auto& todos = lugares_[dono->pers_id()];
    if (std::ssize(todos) >= cabem)
        return recusa(frase("%s está %s (%d %{passageiro|passageiros}).", v["name"],
                            texto::concorda("cheio", v["name"].vista()), cabem));

    // The list and the `Carona` are both written before anyone is told, because `avisar` reads the
    // passengers from `lugares_`.
    todos.push_back(cx->pers_id());
    cx->estado<Carona>().dono = dono->pers_id();
    s_.mundo->posicao(cx, {});  // he is there already
    s_.banco.registrar(
        cx, "veiculo:embarcar",
        frase("%s entrou no %s de %s (%d/%d)", cx->pers->nome, v["id"], nome, todos.size(), cabem));
    avisar(dono);
    return feito({{"dono", MundoServidor::jid(*dono)},
                  {"donoNome", nome},
                  {"veic", v["id"]},
                  {"nome", v["name"]},
                  {"lugares", cabem},
                  {"x", la->x},
                  {"y", la->y}});
}

Valor Passageiros::descer(const Conexao::Ref& cx, const Valor&) {
    if (!descer_veic(cx, "Você desceu do veículo.")) return recusa("Você não está de passageiro.");
    const auto& p = pos(cx);
    return p ? feito({{"x", p->x}, {"y", p->y}}) : feito();
}

Valor Passageiros::passageiros(const Conexao::Ref& cx, const Valor&) {
    // A passenger hears about the cart he sits in, anyone else about his own. Who drives nothing
    // gets 0 seats.
    const Conexao::Ref dele = motorista(cx), dono = dele ? dele : cx;
    return feito(
        {{"dono", MundoServidor::jid(*dono)}, {"lugares", lugares(dirige(dono))}, {"l", quem_vai(dono)}});
}

Valor Passageiros::acelerar(const Conexao::Ref& cx, const Valor&) {
    const auto& p = pos(cx);
    if (p && !p->bordo.empty()) return recusa("Só quem está no comando acelera o navio.");
    if (motorista(cx)) return recusa("Só quem dirige acelera o veículo.");
    const auto& r = ajustes<Aceleracao>("game", "veiculoBarra", "aceleracao");
    // A ship goes before a land vehicle, and the latter counts only if `montado` confirms it.
    // Exactly one of the two names is set further down.
    const std::string barco = p ? p->barco["t"].texto() : "";
    const std::string veic = barco.empty() ? montado(cx, cx->ch["vehicle"].texto()) : "";
    if (barco.empty() && veic.empty()) return recusa("Só dá para acelerar dirigindo um veículo.");
    if (contem(r.sem_barcos, barco)) return recusa("O bote não tem aceleração.");
    auto& folego = cx->estado<Folego>();
    // Rounded up for the text, so 1 ms left reads as 1 s, not 0. `recarga` carries the exact
    // milliseconds.
    if (const int64_t falta = folego.pronto - laco().agora(); falta > 0) {
        const Valor nao = recusa(frase("Aceleração recarregando (%d s).", (falta + 999) / 1000));
        nao.por("recarga", falta);
        return nao;
    }

    double restam = 0;
    // The potion is taken inside the change to his record, and a text returned from there becomes
    // the refusal. The deadlines are set only after it has succeeded, so a missing potion costs
    // him no recharge.
    const Valor feita = s_.mex->mexer(cx->pers_id(),
                                      [&](const Valor& ch) -> std::string {
                                          const Valor& bolsa = ch["inventory"];
                                          if (!RegrasItens::tirar(bolsa, r.item, 1))
                                              return frase("Precisa de %s na mochila.",
                                                           JS::ou(RegrasItens::def(r.item)["name"], "Combustível"));
                                          restam = RegrasItens::contar(bolsa, r.item);
                                          return "";
                                      },
                                      {.motivo = "aceleracao"});
    if (feita.tem("erro")) return feita;
    folego.pronto = laco().agora() + static_cast<int64_t>(r.recarga_s * 1000);
    // His game is told 30 s, while the server lets the higher speed count for 32, so that he is
    // not too fast for it at the very end.
    folego.ate = laco().agora() + static_cast<int64_t>((r.segundos + LINHA_LENTA_S) * 1000);
    s_.banco.registrar(cx, "veiculo:acelerar", frase("%s: %s", cx->pers->nome, barco.empty() ? veic : barco));
    return feito({{"segundos", r.segundos},
                  {"mult", r.mult},
                  {"recargaMs", r.recarga_s * 1000},
                  {"pocoes", restam}});
}
