/*
 * Works out from the clock which boss round is running, decides what stands in the light, and
 * sells goods for fragments. The rounds come from a draw seeded by the day, so only the last one
 * whose boss fell is remembered. tick measures how much light the boss eats from the heroes and
 * leaves it in their Visitante; luzes reads it there, and apagado asks luzes whether a mob or the
 * boss is in the dark. comprar stands apart from all this.
 */
#include "servidor/jogo/masmorras/escuridao_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_esc.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* MAPA = "masm:escuridao";
constexpr double DIZER_MS = 4000;
constexpr double RODADAS = 5,
                 MINUTOS_LIVRES = 20;  // a round begins no nearer to the ends of its part of the day
constexpr double LONGE = 1000, ACIMA_DOS_PES = 20;  // px: no hero's light reaches as far
constexpr double NIVEL = 40, LONGE_DE_GHORN = 4, COMPRAS_MAX = 99;

Valor masmorra() { return dados().obter("masmorras")["masmorras"]["escuridao"]; }
Valor cfg() { return masmorra()["escuridao"]; }

// A day's rounds are numbered day × 100, and so on.
struct Rodada {
    int64_t id = 0;
    double ini = 0;
};
// Cuts the day into n equal parts and draws one start in each. With 5 rounds a part has 288
// minutes; for i = 1 a draw of 0.5 gives 288 + 20 + 0.5 × 248 = 432, so 07:12. The seed is made of
// the day alone, so each call gives the same rounds. They come out in order of time, which
// rodadas_agora relies on.
std::vector<Rodada> rodadas_do(int64_t dia) {
    const double n = JS::ou(cfg()["bossPorDia"], RODADAS), parte = 1440 / n;
    Sementeira sorte(dia * 7919 + 13);
    std::vector<Rodada> r;
    for (int64_t i = 0; static_cast<double>(i) < n; ++i) {
        const double minuto = std::floor(static_cast<double>(i) * parte + MINUTOS_LIVRES +
                                         sorte() * (parte - 2 * MINUTOS_LIVRES));
        r.push_back({dia * 100 + i, static_cast<double>(dia) * DIA_MS + minuto * MINUTO_MS});
    }
    return r;
}
// The one that runs, and the one after it.
std::pair<Rodada, Rodada> rodadas_agora() {
    const double agora = JS::agora();
    const auto hoje = static_cast<int64_t>(std::floor(agora / DIA_MS));
    Rodada antes;
    // Yesterday is needed because its last round runs on until today's first one begins, and
    // tomorrow because the next round is there once today's last has begun.
    for (const int64_t dia : {hoje - 1, hoje, hoje + 1})
        for (const Rodada& r : rodadas_do(dia)) {
            if (r.ini > agora) return {antes, r};
            antes = r;
        }
    return {antes, {}};
}

Valor oferta(const Valor& m) {
    // A number in `i` goes before the item; outside the list it gives null, not the default. With
    // neither, the torch is meant.
    const Valor todas = RegrasEsc::ofertas(cfg()), &i = m["i"];
    if (i.eh_numero())
        return i.real() >= 0 && i.real() < static_cast<double>(todas.tamanho()) ? todas[i.inteiro()]
                                                                                : Valor();
    const Valor qual = JS::v(m["item"]) ? m["item"] : cfg()["tocha"];
    for (const Valor& o : todas.elementos())
        if (o["item"] == qual) return o;
    return {};
}

}  // namespace

// --- the boss comes and goes ---

int64_t EscuridaoServidor::rodada() const {
    const int64_t id = rodadas_agora().first.id;
    // The mark fits one round id only, so the next round brings the boss back without anyone
    // clearing it.
    return id == morta_ ? 0 : id;
}

void EscuridaoServidor::dizer(const Conexao::Ref& cx, int64_t viva) {
    auto& ele = cx->estado<Visitante>();
    const double agora = JS::agora();
    if (ele.rodada == viva && agora - ele.dito_em <= DIZER_MS) return;
    ele.rodada = viva, ele.dito_em = agora;
    const double proxima = rodadas_agora().second.ini;
    s_.rede.avisar(
        cx, "esc:boss",
        dic({{"ativo", viva != 0}, {"rodada", viva}, {"proximo", proxima > 0 ? Valor(proxima) : Valor()}}));
}

void EscuridaoServidor::tick() {
    const Valor c = cfg();
    if (!c.eh_dic()) return;
    const std::vector<Conexao::Ref> aqui = s_.mundo->todos_em(MAPA);
    if (aqui.empty()) return;
    const int64_t viva = rodada();
    const auto* chefe = s_.diretor->encontro(MAPA);
    // A boss asleep or dead counts as absent from here on: he eats no light and is not healed.
    if (chefe && (!chefe->acordado || chefe->morto)) chefe = nullptr;
    for (const Conexao::Ref& cx : aqui) {
        if (s_.monstros->ignora(cx)) continue;
        dizer(cx, viva);
        const auto& pos = *cx->estado<Presenca>().pos;
        // Taken without what was eaten before, so the loss is reckoned anew at each tick and does
        // not pile up.
        const double raio = RegrasEsc::raio_luz(cx->ch["buffsServidor"], JS::agora());
        cx->estado<Visitante>().luz_comida =
            chefe ? RegrasEsc::fome_de_luz(raio, chefe->pos.distancia(pos), c["fome"]) : 0;
    }
    const double cura = c["fome"]["curaPorSeg"].real();
    // Comes after the loop, so that apagado sees the light eaten just now. curaPorSeg is a share
    // of the maximum: 0.01 of 50000 heals 500 a tick.
    if (chefe && cura > 0 && chefe->luta && !chefe->luta->fim && apagado(nullptr))
        s_.chefes->curar(chefe->luta, chefe->luta->max * cura);
}

// --- light ---

void EscuridaoServidor::iniciar_eclipse(double ini, double fim, const std::vector<Vec2>& pontos,
                                        double raio) {
    // Replaces any earlier eclipse whole. The points are places on the map, not offsets within the
    // room, because luzes hands them out as they are.
    eclipse_ = {ini, fim, {}};
    for (const Vec2& p : pontos) eclipse_.fagulhas.push_back({p.x, p.y, raio});
}

std::vector<RegrasEsc::Luz> EscuridaoServidor::luzes(const SalaDeMasmorra& sala, double x, double y) const {
    const double agora = JS::agora();
    if (eclipse_.ini <= agora && agora < eclipse_.fim) return eclipse_.fagulhas;
    std::vector<RegrasEsc::Luz> r;
    if (const Valor& f = sala.def["escuridao"]["fogueira"]; f.eh_dic())
        r.push_back({sala.ox + f["x"].real(), sala.oy + f["y"].real(), f["raio"].real()});
    // Only heroes within LONGE are asked, so it must stay at least as large as the widest light,
    // or a far torch would be missed.
    for (const Conexao::Ref& cx : s_.mundo->em_volta(MAPA, x, y, LONGE)) {
        if (s_.vida->morto(cx)) continue;  // who is unseen shines all the same
        const auto& pos = *cx->estado<Presenca>().pos;
        r.push_back(
            {pos.x, pos.y - ACIMA_DOS_PES,
             RegrasEsc::raio_luz(cx->ch["buffsServidor"], agora, cx->estado<Visitante>().luz_comida)});
    }
    return r;
}

bool EscuridaoServidor::apagado(const MobRef& alvo) {
    const SalaRef sala = s_.monstros->sala(MAPA);
    // Without the room, or in one without darkness settings, nothing counts as dark.
    if (!sala || !sala->def["escuridao"].eh_dic()) return false;
    const auto* chefe = alvo ? nullptr : s_.diretor->encontro(MAPA);
    if (!alvo && !chefe) return false;
    const Vec2 onde = alvo ? alvo->pos : chefe->pos;
    return !RegrasEsc::iluminado(luzes(*sala, onde.x, onde.y), onde.x, onde.y, !alvo);
}

// --- Ghorn ---

Valor EscuridaoServidor::comprar(const Conexao::Ref& cx, const Valor& m) {
    const auto& pos = cx->estado<Presenca>().pos;
    const Valor c = cfg();
    if (!c.eh_dic() || !pos || pos->mapa != MAPA)
        return recusa("Ghorn só atende dentro da Masmorra da Escuridão.");
    const Valor o = oferta(m), &equip = o["equip"];
    if (o.nulo()) return recusa("Ghorn não vende isso.");
    const double qtd = JS::ou(m["qtd"], 1.0);
    // A fraction or NaN fails the first test. Equipment goes one at a time, since a purchase draws
    // a single piece with its own attributes.
    if (qtd != std::floor(qtd) || qtd < 1 || qtd > (equip.eh_dic() ? 1 : COMPRAS_MAX))
        return recusa("Quantidade inválida.");
    if (const SalaRef sala = s_.monstros->sala(MAPA)) {
        const Vec2 ghorn{sala->ox + c["vendedor"]["x"].real(), sala->oy + c["vendedor"]["y"].real()};
        if (pos->distancia(ghorn) > LONGE_DE_GHORN * sala->C) return recusa("Chegue mais perto de Ghorn.");
    }

    std::string id = o["item"].texto();
    if (equip.eh_dic()) {
        const auto pecas = RegrasItens::equips_do_nivel(
            JS::ou(equip["nivel"], NIVEL), dados().obter("masmorras")["geral"]["saqueChefe"]["semTipos"]);
        id = pecas.empty() ? "" : pecas[static_cast<size_t>(s_.acaso() * static_cast<double>(pecas.size()))];
    }
    if (RegrasItens::def(id).nulo()) return recusa("Ghorn está sem esse item agora.");
    const std::string raridade = equip.eh_dic() ? JS::ou(equip["raridade"], "Raro") : "";
    const Valor meta =
        equip.eh_dic() ? RegrasItens::garantir_attrs(id, dic({{"rarity", raridade}}), s_.acaso) : Valor();

    const std::string fragmento = c["fragmento"].texto();
    const double total = o["preco"].real() * qtd, tem = RegrasItens::contar(cx->ch["inventory"], fragmento);
    // Refuses early and with the numbers; tirar below has the last word, as the bag may have
    // changed by then.
    if (tem < total)
        return recusa(frase("Faltam Fragmentos de Lycan (precisa de %d, você tem %d).", total, tem));
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      // The fragments leave before cabe looks, so a place they
                                      // free can already hold the goods. This order needs mexer to
                                      // drop the change when a text comes back, or a full bag
                                      // would cost the fragments.
                                      const Valor& bolsa = ch["inventory"];
                                      if (total > 0 && !RegrasItens::tirar(bolsa, fragmento, total))
                                          return "A mochila mudou: tente de novo.";
                                      if (!RegrasItens::cabe(bolsa, id, qtd, meta))
                                          return "Inventário cheio.";
                                      RegrasItens::por(bolsa, id, qtd, meta);
                                      return {};
                                  },
                                  {.motivo = "loja"});
    if (r.tem("erro")) return r;
    const std::string nome = RegrasItens::nome(id);
    s_.banco.registrar(cx, "escuridao:comprar",
                       frase("%s: %d× %s%s por %d fragmentos", cx->pers->nome, qtd, nome,
                             raridade.empty() ? "" : " (" + raridade + ")", total));
    return feito({{"total", total}, {"item", id}, {"nome", nome}, {"meta", meta}});
}
