/*
 * Takes a player's reported hits and turns them into lost life, kills and prizes. golpes opens a
 * Lote, entrada sends each entry either to no_chefe or to ferir and derrubar, and what was
 * refused, touched or killed gathers in the Lote until the loop ends. Only then does the player's
 * game hear the monsters' life, are refusals logged, prizes paid and old records dropped. vale
 * asks whether a hit can be so large, conta how much of it counts, and bater takes it from the
 * monster. dano_servidor uses the same records but passes none of these judgements.
 */
#include "servidor/jogo/combate/combate_servidor.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/ajustes.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/bestiario/regras_bestiario.h"
#include "comum/regras/chefes/regras_chefes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/texto.h"
#include "motor/valores/json.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/masmorras/escuridao_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

namespace {

constexpr const char* ESCURIDAO = "masm:escuridao";
// Shortest time between two log lines of suspicions, then the pause that ends a stretch of blows
// without answer, then how long such a stretch lasts before he is told.
constexpr double SUSPEITO_MS = 30000, SEM_REVIDE_MS = 5000, INSISTE_MS = 2000;
constexpr size_t RECUSAS_CONTADAS = 6, RECUSAS_ENVIADAS = 20, DESCRICAO_MAX = 80;

// The values here stand where the settings name no other. With both switches off, a hit that is
// too large or a kill that is too fast is written down and still counts.
struct Regras {
    double max_cache_ms = 2000, folga = 10, distancia_px = 1000;
    double mortes_min = 60, mortes_folga = 60, mobs_max = 400, esquece_ms = 300000;
    int64_t lote_max = 80, entrada_max = 60;
    bool recusar_dano = false, recusar_ritmo = false;

    void campos(auto&& f) {
        f("maxGolpeCacheMs", max_cache_ms), f("folgaDano", folga), f("distanciaMaxPx", distancia_px);
        f("mortesPorMinuto", mortes_min), f("mortesFolga", mortes_folga);
        f("mobsMax", mobs_max), f("esqueceMs", esquece_ms);
        f("loteMax", lote_max), f("golpesPorEntradaMax", entrada_max);
        f("recusarDanoAlto", recusar_dano), f("recusarRitmo", recusar_ritmo);
    }
};
const Regras& regras() { return ajustes<Regras>("servidor", "combate"); }

// Ids come from the player's game and end up as map keys and in log lines, so they are held to 40
// plain characters. An empty one fails too.
bool id_valido(std::string_view id) {
    return !id.empty() && id.size() <= 40 && std::ranges::all_of(id, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
               c == ':' || c == '.' || c == '-';
    });
}

std::string inteiro(double n) { return texto_de_numero(JS::round(n)); }

// The first few, and how many more there are.
std::string os_primeiros(const std::vector<std::string>& textos) {
    // The min keeps the unsigned subtraction from wrapping: 4 texts give 4 - 4 = 0 and no suffix,
    // 9 give 9 - 6 = 3 and " (+3)".
    const size_t mais = textos.size() - std::min(textos.size(), RECUSAS_CONTADAS);
    return texto::juntos(textos, "; ", RECUSAS_CONTADAS) + (mais ? " (+" + std::to_string(mais) + ")" : "");
}

}  // namespace

// One batch of reports while it is judged.
struct CombateServidor::Lote {
    // Both are read once when the batch begins, so all its entries are judged by the same clock
    // and the same largest hit.
    double agora = 0, maximo = 0;
    bool livre = false;  // an administrator: nothing is judged
    bool medir = false;  // one in test mode: all is judged, nothing refused
    std::vector<std::string> recusas, suspeitas;
    std::vector<Morte> mortes;
    // A monster named by two entries stands here twice. Life is read from it only when the answer
    // is built, so both carry the final value.
    std::vector<std::pair<std::string, MobRef>> tocados;

    // … whatever strength he has for it.
    bool conta_tudo() const { return livre || medir || !regras().recusar_ritmo; }
    // True: what it is about does not count.
    bool recusar(const std::string& id, const std::string& motivo) {
        // The text is kept in either case, but in test mode the result is false and the caller
        // goes on as if nothing had been said. Callers must therefore follow the result.
        recusas.push_back(id + ": " + motivo);
        return !medir;
    }
    // Becomes a refusal only when recusar_ritmo is on. Otherwise it goes to the other list, which
    // contar_recusas logs more rarely and does not send to the player.
    bool suspeitar(const std::string& id, const std::string& motivo) {
        if (regras().recusar_ritmo) return recusar(id, motivo);
        suspeitas.push_back(id + ": " + motivo);
        return false;
    }
};

// A bucket with t == 0 was never used and starts full. Later it gains por_s for each second, up to
// cabe: 10 in it, 1 per second and 5 seconds gone make 15. A clock that went back adds nothing.
// The reference lets a caller take out of it.
double& CombateServidor::Balde::encher(double por_s, double cabe, double agora) {
    v = t == 0 ? cabe : std::min(cabe, v + std::max(0.0, agora - t) / 1000 * por_s);
    t = agora;
    return v;
}

// --- what others ask ---

double CombateServidor::max_de(const Conexao::Ref& cx) {
    auto& maos = cx->estado<Maos>();
    const double agora = JS::agora(), ha = agora - maos.maximo_em;
    // Worked out anew when there is none yet, when it is older than max_cache_ms, or when the
    // clock went back and its age is negative.
    if (maos.maximo <= 0 || ha < 0 || ha > regras().max_cache_ms) {
        maos.maximo = RegrasCombate::max_golpe(cx->ch, regras().folga);
        maos.maximo_em = agora;
    }
    // Asked on every call and never stored with the value above. It can only lower the limit, and
    // 0 or less means that it sets none.
    const double agora_pode = s_.habs->max_agora(cx);
    return agora_pode > 0 ? std::min(maos.maximo, agora_pode) : maos.maximo;
}

// Party members who are online but not found among those present are left out. Without a party the
// list is empty and his own level decides.
double CombateServidor::nivel_ref(const Conexao::Ref& cx) {
    std::vector<double> grupo;
    if (const auto party = s_.social->party_de(cx->pers_id()))
        for (const int64_t id : party->online)
            if (const auto outro = s_.presentes.do_personagem(id))
                grupo.push_back(Personagem::nivel(outro->ch));
    return RegrasCombate::nivel_ref(Personagem::nivel(cx->ch), grupo);
}

Valor CombateServidor::dar_xp(const Conexao::Ref& cx, double n, const std::string& motivo) {
    if (!cx->pers || !cx->ch.eh_dic()) return recusa("Personagem ainda não carregado.");
    int subiu = 0;
    // The number of levels gained leaves the change through subiu. The level for the log and the
    // answer is read from cx->ch only afterwards, once an error has been ruled out.
    const Valor r = s_.mex->mexer(
        cx->pers_id(), [&](const Valor& ch) { subiu = RegrasCombate::somar_xp(ch, n); }, {.motivo = motivo});
    if (r.tem("erro")) return r;
    const std::string nivel = JS::texto(cx->ch["level"]);
    s_.banco.registrar(cx, "xp:" + std::string(texto::primeiros(motivo, 20)),
                       cx->pers->nome + ": +" + inteiro(n) + " XP" +
                           (subiu ? " (subiu " + std::to_string(subiu) + ", nível " + nivel + ")" : ""));
    return feito({{"nivel", cx->ch["level"]}, {"xp", cx->ch["xp"]}, {"subiu", subiu}});
}

// --- a batch ---

void CombateServidor::golpes(const Conexao::Ref& cx, const Valor& m) {
    // Stands before the checks, so a batch that they drop has been noted here all the same.
    em_luta::bateu(cx);
    if (!cx->ch.eh_dic() || !m["l"].eh_lista() || s_.vida->morto(cx)) return;
    // Done before any entry is judged, and even if none of them turns out to count.
    if (s_.habs->se_mostra(cx, JS::v(m["antes"]))) cx->estado<Presenca>().furtivo_ate = 0;
    const Regras& r = regras();
    Lote lote;
    lote.agora = JS::agora();
    lote.maximo = max_de(cx);
    lote.medir = modo_teste().so_mede(cx->admin());
    lote.livre = modo_teste().isento(cx->admin());
    auto& maos = cx->estado<Maos>();
    // Filled once for the batch; derrubar then takes one out for each kill. With the defaults it
    // gains 60 / 60 = 1 per second and holds 60, so a burst of 60 kills passes and after that
    // about one each second.
    maos.mortes.encher(r.mortes_min / 60, r.mortes_folga, lote.agora);

    int64_t lidas = 0;
    for (const Valor& e : m["l"].elementos()) {
        // Entries that are malformed count as well, so junk uses up the batch's allowance instead
        // of stretching the loop.
        if (++lidas > r.lote_max) break;
        if (e.eh_dic() && id_valido(e["id"].vista())) entrada(cx, e, lote);
    }

    const Valor vivos = lista();
    // Monsters that died are left out. A living one with 0.3 life would round to 0 and look dead
    // to the game, so at least 1 is sent.
    for (const auto& [id, mob] : lote.tocados)
        if (!mob->morto) vivos.juntar(lista({id, std::max(1.0, JS::round(mob->hp))}));
    if (!vivos.vazio()) s_.rede.avisar(cx, "mob:hp", dic({{"k", JS::ou(m["k"], 0.0)}, {"l", vivos}}));
    contar_recusas(cx, lote);
    if (!lote.mortes.empty()) premios.dar(cx, lote.mortes);
    // Comes last, since it may erase records that the entries worked on. The kills paid above are
    // copies and do not depend on them.
    limpar(cx, lote.agora);
}

// What he has done to that monster so far; null when there is none. Monsters are the server's: whoever could
// name his own would kill them for their loot.
CombateServidor::Ferido* CombateServidor::ferido(const Conexao::Ref& cx, const std::string& id,
                                                 const Valor& desc) {
    const MobRef vivo = JS::v(desc["sv"]) ? s_.monstros->mob(id) : nullptr;
    if (!vivo || vivo->morto) return nullptr;
    // Makes an empty record for a new id. Its ultimo is 0 until the caller sets it, and limpar
    // would throw such a record out as long forgotten.
    Ferido& f = cx->estado<Estado>().feridos[id];
    // The same id may now belong to another monster. The record then starts over, or the damage
    // and death of the earlier one would be held against it.
    if (f.vivo != vivo)
        f = {.vivo = vivo,
             .morte = {.id = id, .tipo = vivo->tipo, .sem_drop = vivo->sem_drop, .missao = vivo->missao}};
    return &f;
}

void CombateServidor::entrada(const Conexao::Ref& cx, const Valor& e, Lote& lote) {
    const std::string id = e["id"].texto();
    const Valor& desc = e["d"];
    const auto& eu = cx->estado<Presenca>().pos;
    const bool no_escuro = eu && eu->mapa == ESCURIDAO;
    // A text in "ch" means a boss, and the entry goes no further here. In the dark map such hits
    // are dropped without a word while the light is out.
    if (desc["ch"].eh_texto()) {
        if (!no_escuro || !s_.escuridao->apagado(nullptr)) no_chefe(cx, e, lote);
        return;
    }
    // Returns whatever recusar says, even in test mode: there is no monster that the hit could
    // fall on.
    if (!JS::v(desc["sv"])) {
        lote.recusar(id, "monstro que não existe (" +
                             std::string(texto::primeiros(escrever_json(desc), DESCRICAO_MAX)) + ")");
        return;
    }
    Ferido* const f = ferido(cx, id, desc);
    if (!f || f->morto) return;
    // Set before the checks on place and reach, so a monster he keeps hitting in vain is not
    // forgotten meanwhile.
    f->ultimo = lote.agora;

    // Where he stands is what the server knows, where the monster stands too.
    if (f->vivo->dono && f->vivo->dono != cx->pers_id()) return;
    // With no known position, on another map or in the dark the hit is dropped silently, with no
    // line among the refusals.
    if (!eu || eu->mapa != f->vivo->mapa || (no_escuro && s_.escuridao->apagado(f->vivo))) return;
    const Vec2& la = f->vivo->pos;
    const double d = eu->distancia(la);
    if (d > regras().distancia_px || !s_.habs->alcanca(cx, id, la.x, la.y, true)) {
        if (s_.vida->protegido(cx)) return;  // his last blows, before he fell and woke in the town
        if (!lote.livre && lote.recusar(id, "longe demais (" + inteiro(d) + " px)")) return;
    }

    // Only an administrator passes by this; one in test mode does not. The monster is still
    // listed, so its unchanged life corrects what his game shows.
    if (!lote.livre && !s_.monstros->revide.pode(*f->vivo, cx)) {
        lote.tocados.emplace_back(id, f->vivo);  // his game hears that it is as whole as before
        return sem_revide(cx, lote.agora);
    }
    // A hit on a monster that can strike back ends the stretch that sem_revide measures, so the
    // warning needs a new one.
    cx->estado<Estado>().sem_revide = {};
    ferir(cx, *f, e["g"], lote);
    if (f->vivo->hp <= 0) derrubar(cx, *f, lote);
}

void CombateServidor::ferir(const Conexao::Ref& cx, Ferido& f, const Valor& quanto, Lote& lote) {
    const std::string& id = f.morte.id;
    const Vec2& la = f.vivo->pos;
    const double mais =
        RegrasBestiario::bonus(RegrasBestiario::mortes(cx->ch, f.morte.tipo["t"]["name"].vista())).dano;
    // What he knows of this kind of monster raises the limit for it alone: 1000 with a bonus of
    // 0.1 allows 1100.
    const double maximo = lote.maximo * (1 + mais);
    const Golpeado alvo{.id = id,
                        .x = la.x,
                        .y = la.y,
                        .t = f.vivo->t,
                        .mais = mais,
                        .perto = HabilidadesServidor::maos_alcancam(cx, la.x, la.y)};
    double efetivo = 0, soma = 0;
    int64_t lidos = 0;
    for (const Valor& g : quanto.elementos()) {
        // Once the monster has no life left the remaining hits are not even looked at, so they
        // cost him no strength.
        if (++lidos > regras().entrada_max || f.vivo->hp <= 0) break;
        double dano = JS::round(JS::num(g));
        // Written as !(dano > 0) so that a value that is not a number fails as well. Infinity
        // passes that test and is caught by the second.
        if (!(dano > 0) || !std::isfinite(dano)) continue;
        if (!lote.livre && !vale(cx, id, dano, maximo, lote)) continue;
        // conta runs even if its result is then ignored, so habs is asked about the hit either
        // way. Only with recusar_ritmo on, and for one who is judged, does the smaller value
        // replace the reported one.
        if (const double vale_dele = conta(cx, alvo, dano); !lote.conta_tudo()) dano = vale_dele;
        // The two sums differ on the last blow: 50 on a monster with 30 left adds 30 to efetivo
        // and 50 to soma. Mana follows the first, the monster's reaction the second.
        efetivo += bater(f, dano);
        soma += dano;
    }
    f.tirou += efetivo;
    lote.tocados.emplace_back(id, f.vivo);
    if (soma > 0) s_.monstros->atingido(f.vivo, cx, soma);
    s_.habs->bateu(cx, soma);
    if (efetivo > 0) s_.vida->mana_por_dano(cx, efetivo);
}

double CombateServidor::custou(const Conexao::Ref& cx, const Ferido& f) {
    // Undoes the armour: if 0.6 of a blow gets through, 60 taken from its life cost him 100.
    return f.tirou / passa_da_armadura(status_vivo(cx), f.vivo->t, nivel_ref(cx));
}

void CombateServidor::derrubar(const Conexao::Ref& cx, Ferido& f, Lote& lote) {
    double& mortes = cx->estado<Maos>().mortes.v;
    // suspeitar is true only if the pace is enforced. The monster is then left with 1 life and
    // nothing is taken from the bucket, so a later hit can still kill it.
    if (!lote.livre && mortes < 1 && lote.suspeitar(f.morte.id, "monstros mortos rápido demais")) {
        f.vivo->hp = 1;
        return;
    }
    // A kill that was merely noted gets here with less than 1 in the bucket, which must not go
    // below zero.
    mortes = std::max(0.0, mortes - 1);
    // Tells limpar that this death was his own. Without it the same damage would be counted there
    // as wasted on another's kill.
    f.morto = true;
    HabilidadesServidor::derrubou(cx, custou(cx, f));
    lote.mortes.push_back(f.morte);
    s_.monstros->morreu(f.vivo, cx);
}

void CombateServidor::sem_revide(const Conexao::Ref& cx, double agora) {
    auto& s = cx->estado<Estado>().sem_revide;
    // A pause over 5 seconds begins a new stretch and clears dito. Blows at 10000, 11000 and 12000
    // ms warn him at the third, 2000 after the first, and then no more in that stretch.
    if (agora - std::exchange(s.ultimo, agora) > SEM_REVIDE_MS) s = {.desde = agora, .ultimo = agora};
    if (s.dito || agora - s.desde < INSISTE_MS) return;
    s.dito = true;
    s_.rede.avisar(
        cx, "aviso",
        dic({{"texto", "Quem bate de onde não apanha não fere ninguém: vá até o monstro para lutar."}}));
}

double CombateServidor::conta(const Conexao::Ref& cx, const Golpeado& alvo, double dano) {
    if (!cx->ch.eh_dic() || !s_.habs->alcanca(cx, alvo.id, alvo.x, alvo.y)) return 0;
    // The share of a blow that arrives. forca reckons in strength before armour, so the hit is
    // divided by it and the answer multiplied back: with 0.5 through the armour and mais 0.2 it is
    // 0.6, a hit of 60 asks for 100, and if 50 are granted 30 count.
    const double passa = passa_da_armadura(status_vivo(cx), alvo.t, nivel_ref(cx)) * (1 + alvo.mais);
    return s_.habs->forca(cx, alvo.id, {alvo.x, alvo.y}, dano / passa, alvo.jogador, alvo.perto) * passa;
}

// The ledger counts what hits a boss; whether it can have been is judged as for all monsters.
void CombateServidor::no_chefe(const Conexao::Ref& cx, const Valor& e, Lote& lote) {
    const std::string id = e["d"]["ch"].texto();
    // Only a boss that suffers more than usual adds something: 1.3 gives 0.3, while 0.8 gives 0
    // and not a negative share.
    const double mais = std::max(0.0, RegrasChefes::sofre(dados().obter("bosses")["chefes"][id], true) - 1);
    const double alcance = lote.livre ? std::numeric_limits<double>::infinity() : regras().distancia_px;
    // The ledger calls back with the damage and the place, and takes what the function returns as
    // the part that counts. Its own text is empty when it has nothing against the entry.
    const std::string nao = s_.chefes->golpe(cx, e, alcance, [&](double dano, double x, double y) {
        if (!lote.livre && (!s_.habs->alcanca(cx, id, x, y) || !vale(cx, id, dano, lote.maximo, lote)))
            return 0.0;
        const double dele = conta(cx, {id, x, y, {}, mais}, dano);
        const double vale = lote.conta_tudo() ? dano : dele;
        s_.habs->bateu(cx, vale);
        return vale;
    });
    if (!nao.empty()) lote.recusar(id, nao);
}

// Is there a blow or a skill of his that can be so large?
bool CombateServidor::vale(const Conexao::Ref& cx, const std::string& id, double dano, double maximo,
                           Lote& lote) {
    const std::string qual = "golpe de " + inteiro(dano);
    if (dano > maximo) {
        const std::string motivo = qual + " acima do que ele pode";
        // If only noted, the hit goes on to the next question, so one hit may leave two
        // suspicions.
        if (regras().recusar_dano ? lote.recusar(id, motivo) : lote.suspeitar(id, motivo)) return false;
    }
    // Takes the bestiary bonus out again before skills are asked: with limits of 1000 and 1100, a
    // hit of 1100 is weighed as 1000. For a boss both limits are equal and nothing changes.
    const double sem_bestiario = dano * std::min(1.0, lote.maximo / maximo);
    return s_.habs->golpe_grande(cx, sem_bestiario) ||
           !lote.suspeitar(id, qual + " sem habilidade que o pague (acima do ataque básico)");
}

double CombateServidor::bater(const Ferido& f, double dano) {
    const double tirou = std::min(dano, std::max(0.0, f.vivo->hp));
    // Life may fall below zero here; callers test for <= 0, and what is returned never exceeds
    // what was left.
    f.vivo->hp -= dano;
    return tirou;
}

void CombateServidor::contar_recusas(const Conexao::Ref& cx, Lote& lote) {
    const std::string quem = cx->pers->nome + " (combate";
    double& em = cx->estado<Estado>().suspeito_em;
    // Suspicions that come within 30 seconds of the last logged ones are dropped, not saved up.
    // Refusals below are logged with every batch.
    if (!lote.suspeitas.empty() && lote.agora - em > SUSPEITO_MS) {
        em = lote.agora;
        s_.banco.registrar(cx, "seguranca:suspeito", quem + ", só anotado): " + os_primeiros(lote.suspeitas));
    }
    if (lote.recusas.empty()) return;
    s_.banco.registrar(cx, lote.medir ? "seguranca:teste-teria-recusado" : "seguranca:combate",
                       quem + "): " + os_primeiros(lote.recusas));
    if (lote.medir) return;
    const Valor textos = lista();
    for (size_t i = 0; i < std::min(lote.recusas.size(), RECUSAS_ENVIADAS); ++i)
        textos.juntar(lote.recusas[i]);
    s_.rede.avisar(cx, "mob:recusa", dic({{"l", textos}}));
}

void CombateServidor::limpar(const Conexao::Ref& cx, double agora) {
    auto& feridos = cx->estado<Estado>().feridos;
    // Runs before anything is erased, since the damage he did is known only from the record.
    // Setting morto makes each death count once.
    for (auto& [_, f] : feridos)
        if (f.vivo->morto && !std::exchange(f.morto, true))  // to another
            HabilidadesServidor::desperdicou(cx, custou(cx, f));
    std::erase_if(feridos, [&](const auto& f) {
        return agora - f.second.ultimo > regras().esquece_ms || f.second.vivo->fora;
    });
    // Beyond the limit the one hit longest ago goes first, so the fights of the moment keep their
    // records.
    while (feridos.size() > static_cast<size_t>(regras().mobs_max))
        feridos.erase(std::ranges::min_element(feridos, {}, [](const auto& f) { return f.second.ultimo; }));
}

// --- a cannon's ball ---

Valor CombateServidor::dano_servidor(const Conexao::Ref& cx, const Valor& alvo, double dano) {
    if (!cx->pers || !cx->ch.eh_dic()) return recusa("Personagem ainda não carregado.");
    const std::string id = alvo["id"].texto();
    const Valor& desc = alvo["d"];
    if (!alvo.eh_dic() || !id_valido(id) || desc["ch"].eh_texto()) return recusa("Alvo inválido.");
    // ferido gives null for a dead monster just as for an unknown one, so death is looked at first
    // to get its own answer.
    if (const MobRef vivo = JS::v(desc["sv"]) ? s_.monstros->mob(id) : nullptr; vivo && vivo->morto)
        return recusa("Esse monstro já morreu.");
    Ferido* const f = ferido(cx, id, desc);
    if (!f) return recusa("Monstro que não existe.");
    if (f->morto) return recusa("Esse monstro já morreu.");

    f->ultimo = JS::agora();
    dano = std::max(1.0, JS::round(dano));
    s_.vida->mana_por_dano(cx, bater(*f, dano));
    // Copied before others hear of the hit, so the answer tells the life that this blow left.
    const double hp = f->vivo->hp, max = f->vivo->max;
    s_.monstros->atingido(f->vivo, cx, dano);
    if (hp <= 0) {
        f->morto = true;
        s_.monstros->morreu(f->vivo, cx);
        premios.dar(cx, {f->morte});
    }
    return feito({{"hp", std::max(0.0, JS::round(hp))}, {"maxHp", max}, {"morto", hp <= 0}});
}
