/*
 * Keeps a school for each fishing spot, with its place, its phase and the time that phase ends,
 * and tells the players what changes. tick drives the cycle: an open school leaves, stays away for
 * a while and is born again by nascer, perhaps elsewhere. Where feed is needed it is born closed
 * and waits until racao opens it. Changes go out as a partial list, while whoever enters gets the
 * full one.
 */
#include "servidor/jogo/pesca/spots_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/pesca/regras_pesca.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/pesca/pesca.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double ABERTO_MIN = 30, SUMIDO_MIN = 30;
constexpr double ENTRE_CARDUMES = 8;
constexpr std::string_view RACAO = "ITM_RACAO_PEIXE_v01";

Valor ciclo() { return dados().obter("fishing")["ciclo"]; }
double aberto_ms() { return JS::ou(ciclo()["abertoMin"], ABERTO_MIN) * MINUTO_MS; }
double sumido_ms() { return JS::ou(ciclo()["sumidoMin"], SUMIDO_MIN) * MINUTO_MS; }

bool na_lista(const Valor& lista, const Valor& id) {
    return std::ranges::find(lista.elementos(), id) != lista.elementos().end();
}
bool sempre_aberto(const Valor& spot) { return na_lista(ciclo()["sempreAbertos"], spot["id"]); }
bool precisa_racao(const Valor& spot) {
    const Valor onde = ciclo()["precisaRacao"];
    // A list in the table decides by environment; without one, only the sea needs feed.
    return onde.eh_lista() ? na_lista(onde, spot["env"]) : spot["env"].vista() == "Mar";
}

std::vector<Vec2> lugares_de(const Valor& spot) {
    std::vector<Vec2> r;
    for (const Valor& l : spot["pool"].elementos()) r.push_back(ponto_de(l));
    // A spot without a pool has one place, its own point.
    if (!spot["pool"].eh_lista()) r.push_back(ponto_de(spot));
    return r;
}
bool junto_de(Vec2 tile, const std::vector<Vec2>& outros) {
    // In tiles; exactly 8 apart is far enough.
    return std::ranges::any_of(outros, [&](Vec2 t) { return tile.distancia(t) < ENTRE_CARDUMES; });
}

}  // namespace

// The first tick fills the map before anybody asks. It uses the server's luck, its players and its
// network, so these must exist before this object is built.
SpotsServidor::SpotsServidor(Servidor& s) : s_(s) { tick(); }

Valor SpotsServidor::Cardume::valor() const {
    const char* como = fase == Fase::Aberto ? "aberto" : fase == Fase::Fechado ? "fechado" : "sumido";
    return dic({{"x", x}, {"y", y}, {"fase", como}, {"ate", ate}});
}

bool SpotsServidor::aberto(const std::string& spot) const {
    const auto c = cardumes_.find(spot);
    // A spot without a school on record counts as open.
    return c == cardumes_.end() || c->second.fase == Fase::Aberto;
}

// --- they come and go ---

// A school keeps away from the others, as far as its waters have room. Those that never leave stay where they
// belong.
SpotsServidor::Cardume SpotsServidor::nascer(const Valor& spot) const {
    const bool fica = sempre_aberto(spot);
    const Valor todos = dados().obter("fishing")["spots"];
    std::vector<Vec2> pode, dos_que_ficam, ocupados;
    if (fica) pode = {lugares_de(spot).front()};
    for (const Valor& s : todos.elementos()) {
        const bool outro = s["id"] != spot["id"];
        // A moving school may settle at any place of its region and environment, the places of its
        // sister spots included.
        if (!fica && s["region"] == spot["region"] && s["env"] == spot["env"])
            std::ranges::copy(lugares_de(s), std::back_inserter(pode));
        if (outro && sempre_aberto(s)) std::ranges::copy(lugares_de(s), std::back_inserter(dos_que_ficam));
        const auto c = cardumes_.find(s["id"].texto());
        // A school that is away holds no place, so others may take the one it left.
        if (outro && c != cardumes_.end() && c->second.fase != Fase::Sumido)
            ocupados.emplace_back(c->second.x, c->second.y);
    }
    if (!fica) {
        // Two strengths of rule: places near a school that never leaves are struck out for good,
        // while those near other schools are avoided only if something else is left.
        std::erase_if(pode, [&](Vec2 t) { return junto_de(t, dos_que_ficam); });
        std::vector<Vec2> livres;
        std::ranges::copy_if(pode, std::back_inserter(livres),
                             [&](Vec2 t) { return !junto_de(t, ocupados); });
        if (!livres.empty()) pode = std::move(livres);
    }
    // With every place struck out the school falls back to its own point, even if that is close to
    // another.
    if (pode.empty()) pode.push_back(ponto_de(spot));
    const auto [x, y] = pode[s_.acaso.qual(pode.size())];
    // The 0 is no deadline: tick passes over closed schools, and only feed ends this phase.
    if (precisa_racao(spot)) return {x, y, Fase::Fechado, 0};
    return {x, y, Fase::Aberto, JS::agora() + aberto_ms()};
}

void SpotsServidor::tick() {
    const double agora = JS::agora();
    std::vector<std::string> mudaram;
    const Valor todos = dados().obter("fishing")["spots"];
    for (const Valor& spot : todos.elementos()) {
        const std::string id = spot["id"].texto();
        const auto c = cardumes_.find(id);
        // `novo` is tested first because c may be looked into only when the school exists.
        const bool novo = c == cardumes_.end(),
                   acabou = !novo && c->second.fase != Fase::Fechado && c->second.ate <= agora;
        if (!novo && !acabou) continue;
        if (acabou && c->second.fase == Fase::Aberto) {
            if (sempre_aberto(spot)) {
                // Those that never leave just get more time, in the same place and without a
                // notice.
                c->second.ate = agora + aberto_ms();
                continue;
            }
            c->second.fase = Fase::Sumido, c->second.ate = agora + sumido_ms();
        } else {
            // For new schools and for those whose absence is over. Schools placed earlier in this
            // round are already in the map, so the later ones keep their distance from them too.
            cardumes_[id] = nascer(spot);
        }
        mudaram.push_back(id);
    }
    if (!mudaram.empty()) avisar(mudaram);
}

// --- who hears of it ---

Valor SpotsServidor::todos() const {
    const Valor r = Valor::novo_dic(cardumes_.size());
    for (const auto& [id, c] : cardumes_) r.por(id, c.valor());
    return r;
}

void SpotsServidor::avisar(const std::vector<std::string>& ids) const {
    const Valor s = dic(), aviso = dic({{"s", s}, {"tudo", false}});
    // at() throws for an unknown id, so a school must be in the map before its id is passed here.
    for (const std::string& id : ids) s.por(id, cardumes_.at(id).valor());
    for (const Conexao::Ref& cx : s_.presentes.todos()) s_.rede.avisar(cx, "spots:estado", aviso);
}

void SpotsServidor::entrou(const Conexao::Ref& cx) {
    // `tudo` tells the full state from the partial one that avisar sends.
    s_.rede.avisar(cx, "spots:estado", dic({{"s", todos()}, {"tudo", true}}));
}

Valor SpotsServidor::estado(const Conexao::Ref&, const Valor&) { return feito({{"s", todos()}}); }

// --- feed ---

Valor SpotsServidor::racao(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["spot"].texto();
    const Valor spot = RegrasPesca::spot(id);
    const auto c = cardumes_.find(id);
    // A school that is away cannot be called back with feed; its time has to run out first.
    if (!spot.eh_dic() || c == cardumes_.end() || c->second.fase == Fase::Sumido)
        return recusa("Chegue perto de um spot de pesca fechado no mar e use a ração.");
    if (const Cardume& aqui = c->second; aqui.fase == Fase::Aberto) {
        if (!(aqui.ate > 0)) return recusa("Spot de lago/rio não precisa de ração.");
        // Rounded up: 90 seconds left are shown as 2 minutes.
        return recusa(frase("Este spot já está aberto (fecha em %d min).",
                            std::ceil((aqui.ate - JS::agora()) / MINUTO_MS)));
    }
    // In tiles; the check below turns it into pixels and measures to where the school is now, not
    // to the spot's point in the table.
    const double longe =
        RegrasPesca::raio(spot) + dados().obter("servidor")["spots"]["racaoDistanciaTiles"].real();
    const auto& pos = cx->estado<Presenca>().pos;
    if (pos && !(pos->no_mundo() && pos->distancia(Vec2(c->second.x, c->second.y) * TILE) <= longe * TILE))
        return recusa("Chegue perto do cardume.");
    if (spot["env"].vista() == "Mar" && !Pesca::embarcado(cx) && !cx->admin())
        return recusa(
            "No mar só se pesca de barco: suba no barco e jogue a ração de lá (a pé, pesque nos lagos e "
            "rios).");

    const std::string item = JS::ou(ciclo()["racao"], RACAO);
    // This only gives the clearer message early. What counts is the removal inside mexer, which
    // fails if the feed is gone by then.
    if (RegrasItens::contar(cx->ch["inventory"], item) < 1) return recusa("Você não tem Ração para Peixe.");
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            return RegrasItens::tirar(ch["inventory"], item, 1) ? "" : "A mochila mudou: tente de novo.";
        },
        {.motivo = "racao"});
    // The school opens only after the feed has been taken; on an error it stays closed and nobody
    // is told.
    if (r.tem("erro")) return r;
    Cardume& aqui = cardumes_.at(id);
    // A full period from now, after which tick sends the school away like any other open one, and
    // it is born closed again.
    aqui.fase = Fase::Aberto, aqui.ate = JS::agora() + aberto_ms();
    avisar({id});
    return feito({{"ate", aqui.ate}, {"versao", r["versao"]}});
}
