/*
 * Decides whom each monster can notice and whom it goes for. preparar has to run first: it sorts
 * exposed players, hidden players and live decoys into grid squares and marks which monsters may
 * sleep. perto_de then draws one monster's candidates from those lists, and escolher picks by
 * provocation, present target, threat and nearness. Between rounds, blows, healing, decoys,
 * hiding, leaving and returning change targets and threat directly; in doing so, state 'c' goes
 * with a fresh target and 'r' sends a monster home.
 */
#include "servidor/jogo/monstros/alvos.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/jogo/pets/pets_guilda_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double PERTO = 16 * TILE;  // who is farther is no candidate
constexpr double PAZ_DA_VILA = 7.5 * TILE;
constexpr int PAZ_DA_FAZENDA_TILES = 4;
// The list of farms may be that old before it is read again; the second value is how long a blow
// costs a player the peace of the fields.
constexpr double FAZENDAS_MS = 5000, PAZ_VOLTA_MS = 3000;
constexpr double FUGA_DA_CACA_MS = 3500;
// Used for two spans in reaver: since a monster lost the player, and since it came home.
constexpr double PERDIDO_HA_MS = 3000;
constexpr double LEMBRAM_MS = 10000;  // who has left the game
// The time applies when the message names none; the distance is for the clone alone, other decoys
// have isca_perto from the rules.
constexpr double ISCA_PADRAO_MS = 1500, ISCA_CLONE_PERTO = 14 * TILE;

// Whose skills set up a decoy, and of which kind.
struct Atrai {
    std::string_view isca, perfil;
};
// `isca` is the key that a player's message sends as `k`, and `perfil` the combatProfile of a
// skill that allows it. The empty key is the clone left by invisibility; "ult" and "pet" are not
// listed because they are checked in other ways.
constexpr Atrai ATRAEM[] = {
    {"", "invisibilidade"}, {"isca", "sosia"}, {"isca", "svIsca"}, {"urso", "drUrso"}};

// Farms are looked up by the chunks that they touch: a year after its start the world is full of them.
int pedaco(int tile) { return tile >> 5; }

// Null without a connection, a Presenca or a position. The pointer leads into Presenca itself, so
// it is meant for use at once.
const Posicao* lugar(const Conexao::Ref& cx) {
    const auto* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
    return p && p->pos ? &*p->pos : nullptr;
}

bool sabe_atrair(const Valor& ch, std::string_view isca) {
    if (isca == "ult") return !RegrasTerceira::no_espaco(ch).nulo();
    const Valor skills = RegrasHab::spec(ch)["skills"];
    // Having the skill in the specialization is not enough: it must also be open for this hero.
    return std::ranges::any_of(skills.elementos(), [&](const Valor& sk) {
        return std::ranges::any_of(ATRAEM, [&](const Atrai& a) {
            return a.isca == isca && a.perfil == sk["combatProfile"].vista() && RegrasHab::aberta(ch, sk);
        });
    });
}

// How the first skill of that kind is noticed.
Valor regra_invisivel(const Valor& spec) {
    for (const Valor& sk : spec["skills"].elementos())
        if (sk["combatProfile"].vista() == "invisibilidade") return sk["invis"];
    return {};
}
// The rule for a player who is invisible without such a skill of his own; the first specialization
// that has one decides for all of them.
Valor invisivel_de_alguem() {
    for (const Valor& cls : dados().obter("classes")["classes"].elementos())
        for (const Valor& spec : cls["specializations"].elementos())
            if (const Valor r = regra_invisivel(spec); r.eh_dic()) return r;
    return {};
}

}  // namespace

// A player without an entry has threat 0, which is how e_de_missao and perto_de tell that he has
// not drawn this monster.
double MobDoServidor::ameaca_de(int64_t cx) const {
    for (const auto& [quem, quanto] : ameaca)
        if (quem == cx) return quanto;
    return 0;
}

void MobDoServidor::ameacar(int64_t cx, double mais) {
    // Each connection has one entry, and further threat is added to it: 10 and then 5 make 15.
    const auto ja = std::ranges::find(ameaca, cx, &std::pair<int64_t, double>::first);
    ja != ameaca.end() ? void(ja->second += mais) : void(ameaca.emplace_back(cx, mais));
}

// The grid squares are as wide as the farthest candidate may be, so a monster's own square and
// those around it hold everyone within PERTO.
AlvosDeMonstros::AlvosDeMonstros(Servidor& s, MonstrosServidor& m) : s_(s), m_(m) { grade_.por_lado(PERTO); }

std::optional<AlvosDeMonstros::Lugar> AlvosDeMonstros::onde(const AlvoDeMob& a) {
    if (a.isca) return Lugar{&a.isca->mapa, a.isca->pos};
    if (const Posicao* p = lugar(a.jogador)) return Lugar{&p->mapa, *p};
    return {};
}

Vizinhanca::Quadra AlvosDeMonstros::quadra_de(const MobDoServidor& m) const {
    return grade_.quadra_de(m.mapa, m.pos.x, m.pos.y);
}

// --- who is where ---

bool AlvosDeMonstros::valido(const Conexao::Ref& cx, double agora) {
    // The general answer, without a particular monster; pode_atacar also lets a quest monster
    // strike someone standing in the fields.
    return exposto(cx, agora) && !na_roca(cx);
}

bool AlvosDeMonstros::pode_atacar(const MobDoServidor& m, const Conexao::Ref& cx, double agora) {
    return exposto(cx, agora) && (e_de_missao(m, cx) || !na_roca(cx));
}

// He is there for other players, however far he runs from its field.
bool AlvosDeMonstros::na_arena(const Conexao::Ref& cx) {
    const auto* salva = cx->estado_ou_nada<PosicaoSalva>();
    return salva && salva->em_evento;
}

// Between the two of them: he has taken that quest on, or struck first.
bool AlvosDeMonstros::e_de_missao(const MobDoServidor& m, const Conexao::Ref& cx) {
    constexpr std::string_view MISSAO = "quest:";
    // For a `casa` of "quest:abc" the key looked up in `aceitas` is "abc".
    return m.casa.starts_with(MISSAO) &&
           (m.ameaca_de(cx->id) > 0 ||
            JS::v(cx->ch["missoesSrv"]["aceitas"][std::string_view(m.casa).substr(MISSAO.size())]));
}

bool AlvosDeMonstros::exposto(const Conexao::Ref& cx, double agora) const {
    const auto* presenca = cx->estado_ou_nada<Presenca>();
    // Hiding counts only until furtivo_ate, so it ends by itself with the clock. The fields are
    // not asked about here, as their peace depends on the monster.
    if (!presenca || !presenca->pos || !cx->ch.eh_dic() || presenca->furtivo_ate > agora) return false;
    return !s_.vida->morto(cx) && !s_.vida->protegido(cx, agora) && !em_paz(*presenca->pos);
}

// From all that lives in the wild, whatever he does to it.
bool AlvosDeMonstros::em_paz(const Posicao& p) {
    // Off the world map there is peace everywhere except on maps whose name starts with "masm:".
    if (!p.no_mundo()) return !p.mapa.starts_with("masm:");
    if (!p.barco.nulo() || !p.bordo.empty()) return true;
    return std::ranges::any_of(RegrasDeMonstros::agora().vilas, [&](const Vec2& vila) {
        // The difference in x alone rules out most villages before the distance is worked out; it
        // does not change the result.
        return std::abs(vila.x - p.x) <= PAZ_DA_VILA && vila.distancia(p) <= PAZ_DA_VILA;
    });
}

// The fields give no peace to who strikes out of them.
bool AlvosDeMonstros::na_roca(const Conexao::Ref& cx) {
    const Posicao* p = lugar(cx);
    // floor is needed left of and above zero: half a tile below zero is tile -1, while a bare cast
    // would make it 0.
    return p && p->no_mundo() && !em_luta::bateu_ha(cx, PAZ_VOLTA_MS) &&
           (s_.mapa->perto_fazenda(p->x, p->y) ||
            perto_de_fazenda(static_cast<int>(std::floor(p->x / TILE)),
                             static_cast<int>(std::floor(p->y / TILE)), PAZ_DA_FAZENDA_TILES));
}

bool AlvosDeMonstros::perto_de_fazenda(int tx, int ty, int margem) {
    const double agora = JS::agora();
    // A farm that is new or gone may take up to five seconds to show here.
    if (agora - fazendas_em_ >= FAZENDAS_MS) {
        fazendas_em_ = agora;
        fazendas_.clear();
        // A farm is listed under every chunk it touches: x 30 and w 4 cover tiles 30 to 33, which
        // lie in chunks 0 and 1. The -1 keeps a farm that ends on a chunk's border out of the next
        // one.
        for (const auto& r : s_.fazendas->retangulos())
            for (int y = pedaco(r.y); y <= pedaco(r.y + r.h - 1); ++y)
                for (int x = pedaco(r.x); x <= pedaco(r.x + r.w - 1); ++x)
                    fazendas_[{x, y}].push_back({r.x, r.y, r.w, r.h});
    }
    const auto perto = [&](const Quadrado& f) {
        // The far edge is open: with margin 4, x 30 and w 4, tiles 26 to 37 are near and 38 is
        // not.
        return tx >= f.x - margem && tx < f.x + f.w + margem && ty >= f.y - margem && ty < f.y + f.h + margem;
    };
    // The search has to be widened by the margin too, or a farm just across a chunk's border would
    // be missed: tile 30 with margin 4 looks in chunks 0 and 1.
    for (int y = pedaco(ty - margem); y <= pedaco(ty + margem); ++y)
        for (int x = pedaco(tx - margem); x <= pedaco(tx + margem); ++x)
            if (const auto ali = fazendas_.find({x, y});
                ali != fazendas_.end() && std::ranges::any_of(ali->second, perto))
                return true;
    return false;
}

bool AlvosDeMonstros::viva(const IscaViva& i, double agora) {
    const Posicao* p = lugar(i.dono);
    // A decoy does not survive its owner leaving the map, whatever time it has left.
    return i.ate > agora && p && p->mapa == i.mapa;
}

std::shared_ptr<IscaViva> AlvosDeMonstros::clone_de(const Conexao::Ref& cx, double agora) const {
    const auto dele = iscas_.find(cx->id);
    if (dele == iscas_.end()) return nullptr;
    // The clone lies under the empty key. find leaves the maps as they are, where an index would
    // add entries.
    const auto clone = dele->second.find("");
    return clone != dele->second.end() && viva(*clone->second, agora) ? clone->second : nullptr;
}

void AlvosDeMonstros::preparar(double agora) {
    candidatos_.clear(), corpos_.clear(), ocultos_.clear();
    for (const auto& h : m_.herois())
        if ((*h.cx)->ch.eh_dic())
            corpos_.push_back(
                {h.cx, grade_.quadra_de(h.pos->mapa, h.pos->x, h.pos->y), {h.pos->x, h.pos->y}});
    // The lists handed to cada_em_volta are in order of squares, and the loops below rely on equal
    // squares standing side by side.
    std::ranges::stable_sort(corpos_, {}, &Corpo::quadra);
    tocas_.clear();
    const auto& todos = m_.todos();
    for (size_t i = 0; i < todos.size(); ++i)
        if (const MobDoServidor& m = *todos[i]; !m.morto)
            tocas_.push_back({quadra_de(m), static_cast<uint32_t>(i), m.st != 'i' || m.passeio || m.empurra});
    std::ranges::sort(tocas_, {}, &Toca::quadra);
    // Most players have no monster near: nobody will ask for them.
    const Vizinhanca::Quadra* vista = nullptr;
    bool perto = false;
    for (const Corpo& c : corpos_) {
        // The answer is worked out once per square and reused for the next players in it. `vista`
        // points into corpos_, which must therefore not change during the loop.
        if (!vista || *vista != c.quadra) {
            vista = &c.quadra, perto = false;
            Vizinhanca::cada_em_volta(tocas_, c.quadra, [&](const Toca&) { perto = true; });
        }
        if (!perto) continue;
        const Conexao::Ref& cx = *c.cx;
        // Standing in the fields or the arena is only noted, since perto_de decides it for each
        // monster. Players who are hidden go to ocultos_ instead, if there is a rule for
        // discovering them.
        if (exposto(cx, agora))
            candidatos_.push_back({.alvo = {cx, nullptr},
                                   .quadra = c.quadra,
                                   .pos = c.pos,
                                   .na_roca = na_roca(cx),
                                   .na_arena = na_arena(cx)});
        else if (cx->estado<Presenca>().furtivo_ate > agora && !s_.vida->morto(cx) && !na_arena(cx))
            if (const auto d = descobre_de(cx))
                ocultos_.push_back({cx, &lugar(cx)->mapa, c.quadra, c.pos, d->raio, d->chance, d->cada});
    }
    const size_t jogadores = candidatos_.size();
    for (const auto& [id, dele] : iscas_)
        for (const auto& [k, isca] : dele)
            if (viva(*isca, agora))
                candidatos_.push_back(
                    {{nullptr, isca}, grade_.quadra_de(isca->mapa, isca->pos.x, isca->pos.y), isca->pos});
    // Players arrive already in order of squares through corpos_; only added decoys can break it.
    if (candidatos_.size() > jogadores) std::ranges::stable_sort(candidatos_, {}, &Candidato::quadra);

    juntos_.clear();
    for (size_t i = 0; i < candidatos_.size(); ++i) {
        // Each entry is a half-open range into candidatos_: squares A, A, B give A from 0 to 2 and
        // B from 2 to 3.
        if (juntos_.empty() || juntos_.back().quadra != candidatos_[i].quadra)
            juntos_.push_back({candidatos_[i].quadra, i, i});
        ++juntos_.back().ate;
    }
    // Comes last because it reads tocas_, ocultos_ and juntos_ as filled above.
    adormecer();
}

// Those who stand in one square have the same players near. The dead are awake: they may have to come back.
void AlvosDeMonstros::adormecer() {
    dormem_.assign(m_.todos().size(), 0);
    for (size_t i = 0; i < tocas_.size();) {
        const Vizinhanca::Quadra& ali = tocas_[i].quadra;
        bool perto = std::ranges::any_of(
            ocultos_, [&](const Oculto& o) { return Vizinhanca::encostam(o.quadra, ali); });
        if (!perto) Vizinhanca::cada_em_volta(juntos_, ali, [&](const Juntos&) { perto = true; });
        // Moves `i` past the whole square, giving each monster in it the same answer unless it is
        // busy.
        for (; i < tocas_.size() && tocas_[i].quadra == ali; ++i)
            dormem_[tocas_[i].qual] = !perto && !tocas_[i].ocupado;
    }
}

void AlvosDeMonstros::perto_de(MobDoServidor& m, double agora, std::vector<Candidato>& achados) {
    achados.clear();
    const double alcance = std::min(PERTO, RegrasDeMonstros::agora().perseguir);
    const auto olhar = [&](const Candidato& c) {
        const double d = c.pos.distancia(m.pos);
        // Its present target is held to the range for chasing, when that is the shorter one: with
        // `perseguir` at 12 tiles, a target 13 tiles away drops out and is let go.
        if (d >= (c.alvo == m.alvo ? alcance : PERTO)) return;
        // A monster that belongs to one player notices neither other players nor decoys.
        if (m.dono && (!c.alvo.jogador || c.alvo.jogador->pers_id() != m.dono)) return;
        // na_roca and na_arena are filled in only for players, so `jogador` can be read here and
        // below. In the arena a monster needs threat from him first.
        if (c.na_roca && !e_de_missao(m, c.alvo.jogador)) return;
        if (c.na_arena && m.ameaca_de(c.alvo.jogador->id) <= 0) return;
        achados.push_back(c);
        // The distance goes into the copy, because the shared candidate serves other monsters as
        // well.
        achados.back().d = d;
    };
    Vizinhanca::cada_em_volta(juntos_, quadra_de(m), [&](const Juntos& j) {
        for (size_t i = j.de; i < j.ate; ++i) olhar(candidatos_[i]);
    });
    if (!ocultos_.empty() && !m.passivo) descobrir(m, agora, achados);
}

// --- who hides ---

std::optional<AlvosDeMonstros::Descobre> AlvosDeMonstros::descobre_de(const Conexao::Ref& cx) const {
    Valor r = regra_invisivel(RegrasHab::spec(cx->ch));
    // His own skill comes first. Without any rule the answer is empty, and preparar then leaves
    // him out of ocultos_, so no monster can discover him.
    if (!r.eh_dic() && cx->estado<Escondido>().invisivel) r = invisivel_de_alguem();
    if (!r.eh_dic()) return {};
    // Where the rule is silent, a monster within 3 metres has a chance of 0.1 once every 1000 ms.
    return Descobre{r["descobreRaioM"].real(3) * METRO, r["descobreChance"].real(0.1),
                    r["descobreCadaMs"].real(1000)};
}

void AlvosDeMonstros::descobrir(MobDoServidor& m, double agora, std::vector<Candidato>& achados) {
    for (const Oculto& o : ocultos_) {
        const double d = o.pos.distancia(m.pos);
        // ocultos_ is not searched by square, so the map has to be compared here.
        if (d >= PERTO || *o.mapa != m.mapa || (m.dono && o.cx->pers_id() != m.dono)) continue;
        auto& escondido = o.cx->estado<Escondido>();
        auto ja = std::ranges::find(m.descobriu, o.cx->id, &MobDoServidor::Descoberta::quem);
        if (ja == m.descobriu.end()) ja = m.descobriu.insert(ja, {.quem = o.cx->id});
        // A new hiding wipes out an earlier discovery and puts the first try off by one interval:
        // noticed at 5000 with `cada` 1000, he is not rolled for before 6000.
        if (ja->sessao != escondido.sessao)
            *ja = {.quem = o.cx->id, .sessao = escondido.sessao, .ate = 0, .prox = agora + o.cada};
        if (ja->ate <= agora && agora >= ja->prox) {
            // The next try is set before the distance is looked at, so a try made out of range is
            // spent as well.
            ja->prox = agora + o.cada;
            if (d <= o.raio && s_.acaso() < o.chance) {
                // The discovery lasts as long as the hiding was due to last at this moment.
                ja->ate = o.cx->estado<Presenca>().furtivo_ate;
                escondido.achado_por.push_back(m.id);
                s_.banco.registrar("invisivel:descoberto", o.cx->conta_id(), {},
                                   o.cx->pers->nome + ": " + m.nome + " (" + m.id + ") descobriu você");
            }
        }
        if (ja->ate > agora) achados.push_back({{o.cx, nullptr}, {}, o.pos, d});
    }
}

// --- whom a monster goes for ---

AlvoDeMob AlvosDeMonstros::escolher(MobDoServidor& m, double agora, double dt,
                                    const std::vector<Candidato>& perto) {
    const auto na_lista = [&](const AlvoDeMob& a) {
        return a && std::ranges::any_of(perto, [&](const Candidato& c) { return c.alvo == a; });
    };
    // The player himself, his clone in his stead, or the owner of a decoy that has gone.
    const auto servivel = [&](const AlvoDeMob& a) -> AlvoDeMob {
        // An empty target comes back empty, so callers need not ask beforehand.
        if (!a || na_lista(a)) return a;
        if (a.isca) return na_lista({a.isca->dono, nullptr}) ? AlvoDeMob{a.isca->dono, nullptr} : AlvoDeMob{};
        const AlvoDeMob clone{nullptr, clone_de(a.jogador, agora)};
        return na_lista(clone) ? clone : AlvoDeMob{};
    };
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const bool provocado = m.ef.provocado > agora;
    // A running provocation beats the present target, which is kept only if nothing can be made of
    // the provoker.
    AlvoDeMob alvo = provocado ? servivel(m.ef.provocou) : AlvoDeMob{};
    if (!alvo) alvo = servivel(m.alvo);

    if (!m.ameaca.empty()) {
        // The decay follows the time passed and not the number of rounds: at 0.1 a second, two
        // steps of 500 ms leave 0.9, just as one of 1000 does.
        const double resta = std::pow(1 - r.ameaca_decai, dt / 1000);
        AlvoDeMob maior;
        double quanto = 0;
        std::erase_if(m.ameaca, [&](auto& a) {
            a.second *= resta;
            const auto quem = s_.rede.conexao(a.first);
            const AlvoDeMob ele = quem ? servivel({quem, nullptr}) : AlvoDeMob{};
            // Whoever is gone or cannot be reached, not even through a clone, loses his threat
            // altogether and starts from nothing later.
            if (!ele) return true;
            if (a.second > quanto) maior = ele, quanto = a.second;
            return false;
        });
        const double dele = alvo ? m.ameaca_de(alvo.dono()->id) : 0;
        // Another has to exceed the target's threat by a factor, which keeps it from swinging to
        // and fro: with ameaca_troca 1.2 and 100 on the target, it takes more than 120. Without a
        // target the highest threat is enough.
        if (maior && !provocado && maior != alvo && (!alvo || quanto > dele * r.ameaca_troca)) alvo = maior;
    }
    // Nearness alone draws neither a monster on its way home nor a passive one.
    if (alvo || m.st == 'r' || m.passivo || perto.empty()) return alvo;
    const auto proximo = std::ranges::min_element(perto, {}, &Candidato::d);
    return proximo->d < (m.elite ? r.aggro_elite : r.aggro) ? proximo->alvo : alvo;
}

// --- what happens in a fight ---

void AlvosDeMonstros::atacar_ja(MobDoServidor& m, const AlvoDeMob& alvo) {
    m.alvo = alvo;
    m.st = m.st_antes = 'c';
    m.perto.reset();
}

void AlvosDeMonstros::atingido(MobDoServidor& m, const Conexao::Ref& cx, double dano) {
    if (m.morto) return;
    const double agora = JS::agora();
    // Passive monsters gather no threat: a blow makes them flee for a while, unless they are still
    // tired.
    if (m.passivo) {
        if (m.cansado_ate > agora) return;
        m.ef.medo = agora + FUGA_DA_CACA_MS;
        m.ef.foge_de = {cx, nullptr};
        return;
    }
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const bool tank = std::ranges::find(r.specs_tank, cx->ch["specId"].vista()) != r.specs_tank.end();
    // A blow of 0 still counts as 1, so it always leaves a trace. 50 damage with an ameaca_tank of
    // 3 gives 150, before the factor from the skills. This must come before pode_atacar, which
    // lets a quest monster into the fields once there is threat.
    m.ameacar(cx->id, std::max(1.0, dano) * (tank ? r.ameaca_tank : 1) * s_.habs->ameaca(cx));

    // When he cannot be attacked himself, his clone stands in; without one this is empty and
    // nothing turns.
    const AlvoDeMob ele =
        pode_atacar(m, cx, agora) ? AlvoDeMob{cx, nullptr} : AlvoDeMob{nullptr, clone_de(cx, agora)};
    // Whoever led it too far has lost it, until it is nearly home: else it would turn on the spot and be whole at
    // every blow.
    const bool volta = m.st == 'r' && m.pos.distancia(m.lar) <= r.voltar,
               livre = m.st == 'i' || volta || (ele.isca && m.alvo.jogador == cx);
    if (ele && livre) atacar_ja(m, ele);
}

void AlvosDeMonstros::curou(const Conexao::Ref& quem, const Conexao::Ref& a_quem, double n) {
    // Healing angers only the monsters that are after the healed player himself: 100 healed at a
    // factor of 0.5 gives the healer 50 threat.
    for (const MobRef& m : m_.todos())
        if (!m->morto && m->alvo.jogador == a_quem)
            m->ameacar(quem->id, n * RegrasDeMonstros::agora().ameaca_cura);
}

// It turns to that player, when it may go for him, else it goes home.
void AlvosDeMonstros::largar(MobDoServidor& m, const Conexao::Ref& dono, double agora) {
    m.alvo = dono && pode_atacar(m, dono, agora) ? AlvoDeMob{dono, nullptr} : AlvoDeMob{};
    if (!m.alvo && m.st != 'i' && !m.morto) m.st = 'r';
}

void AlvosDeMonstros::acabou_isca(const std::shared_ptr<IscaViva>& isca, double agora) {
    // Others may still hold this shared decoy; with its time at 0, viva denies it to all of them.
    isca->ate = 0;
    for (const MobRef& m : m_.todos()) {
        if (m->ef.provocou.isca == isca) m->ef.provocou = {};
        if (m->alvo.isca == isca) largar(*m, isca->dono, agora);
    }
}

void AlvosDeMonstros::saiu(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    // Old memories are cleared out whenever someone leaves, so the map does not grow with players
    // who stay away.
    std::erase_if(idos_, [&](const auto& i) { return i.second.ate <= agora; });
    Ido ido{.ate = agora + LEMBRAM_MS};
    for (const MobRef& m : m_.todos()) {
        // Taken before the clean-up below, which wipes the threat and the target that have to be
        // remembered.
        const bool atras = m->alvo && m->alvo.dono() == cx;
        if (const double ameaca = m->ameaca_de(cx->id); !m->morto && (atras || ameaca > 0))
            ido.de.push_back({m, ameaca, atras});
        std::erase_if(m->ameaca, [&](const auto& a) { return a.first == cx->id; });
        std::erase_if(m->descobriu, [&](const auto& d) { return d.quem == cx->id; });
        if (m->ef.provocou.dono() == cx) m->ef.provocou = {};
        if (m->ef.foge_de.dono() == cx) m->ef.foge_de = {};
        if (atras) largar(*m, nullptr, 0);
    }
    for (const auto& [k, isca] : iscas_[cx->id]) isca->ate = 0;  // a blow may be on its way there
    iscas_.erase(cx->id);
    // Stored under the character and not the connection, because he comes back with another
    // connection id.
    if (!ido.de.empty()) idos_[cx->pers_id()] = std::move(ido);
}

void AlvosDeMonstros::entrou(const Conexao::Ref& cx) {
    const double agora = JS::agora();
    // extract takes the memory out, so it serves for one return only, even when it has run out.
    const auto ido = idos_.extract(cx->pers_id());
    if (ido.empty() || ido.mapped().ate <= agora) return;
    for (const Ido::De& de : ido.mapped().de) {
        // The memory does not keep a monster alive, so it may be gone by now.
        const MobRef m = de.mob.lock();
        if (!m || m->morto || m->fora) continue;
        // Threat goes to the new connection id, and before pode_atacar, which may depend on it for
        // quest monsters. A monster that has found another target meanwhile keeps it.
        if (de.ameaca > 0) m->ameacar(cx->id, de.ameaca);
        if (de.atras && !m->alvo && pode_atacar(*m, cx, agora)) atacar_ja(*m, {cx, nullptr});
    }
}

// --- decoys ---

void AlvosDeMonstros::isca(const Conexao::Ref& cx, const Valor& m) {
    const double agora = JS::agora();
    const Posicao* eu = lugar(cx);
    if (!eu) return;
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const std::string k = m["k"].texto();
    auto& dele = iscas_[cx->id];
    const auto ja = dele.find(k);
    // An end is taken without the checks for skill and place, since it only removes a decoy.
    if (JS::v(m["fim"])) {
        if (ja != dele.end()) acabou_isca(ja->second, agora);
        return;
    }

    double raio = m["r"].real(), provoca = m["p"].real();
    if (k == "pet") {
        const auto pode = s_.pets->provocacao(cx);
        if (!pode) return;
        // The message may ask for less than the pet can do, but not for more.
        raio = std::min(raio, pode->raio), provoca = std::min(provoca, pode->ms);
    } else if (!sabe_atrair(cx->ch, k)) {
        return;
    }
    const Vec2 onde = ponto_de(m);
    const double longe = k.empty() ? ISCA_CLONE_PERTO : r.isca_perto;
    // The distance test alone would let NaN through, as NaN > longe is false; hence the tests for
    // finite numbers.
    if (!JS::finito(m["x"]) || !JS::finito(m["y"]) || onde.distancia(*eu) > longe) return;
    // The clone is exempt from the interval, so its place can be reported as often as it moves.
    if (!k.empty() && ja != dele.end() && agora - ja->second->contada < r.isca_intervalo_ms) return;

    auto& isca = dele[k];
    // The same object is used again for a repeated decoy, so monsters that aim at it follow it to
    // the new place.
    if (!isca) isca = std::make_shared<IscaViva>(IscaViva{.k = k, .dono = cx, .mapa = {}, .pos = {}});
    isca->contada = agora, isca->mapa = eu->mapa, isca->pos = onde;
    // With isca_max_ms at 8000, a request for 20000 lasts 8000; one that names no time lasts 1500.
    isca->ate = agora + std::clamp(JS::ou(m["ms"], ISCA_PADRAO_MS), 0.0, r.isca_max_ms);
    // A clone provokes nobody; it only takes over monsters that have just lost its owner.
    if (k.empty()) return reaver(cx, isca, agora);
    raio = std::clamp(raio, 0.0, r.isca_raio_max), provoca = std::clamp(provoca, 0.0, r.isca_provoca_max_ms);
    if (raio > 0 && provoca > 0) provocar(isca, raio, provoca, agora);
}

void AlvosDeMonstros::provocar(const std::shared_ptr<IscaViva>& isca, double raio, double ms, double agora) {
    for (const MobRef& m : m_.todos()) {
        if (m->morto || m->passivo || m->mapa != isca->mapa || m->pos.distancia(isca->pos) > raio) continue;
        // escolher honours the provocation until this time; atacar_ja turns the monster now,
        // without waiting for the next round.
        m->ef.provocado = agora + ms;
        m->ef.provocou = {nullptr, isca};
        atacar_ja(*m, {nullptr, isca});
    }
}

// Monsters that lost him a moment ago go for his clone, as hurt as they were.
void AlvosDeMonstros::reaver(const Conexao::Ref& cx, const std::shared_ptr<IscaViva>& isca, double agora) {
    for (const MobRef& m : m_.todos()) {
        if (m->morto || m->perdeu_de != cx->id || agora - m->perdeu_em >= PERDIDO_HA_MS) continue;
        // Cleared so that later reports of the same clone do not take the monster over again, or
        // set back its hp a second time.
        m->perdeu_de = 0;
        atacar_ja(*m, {nullptr, isca});
        if (m->vida_antes > 0 && agora - m->voltou_em < PERDIDO_HA_MS) m->hp = m->vida_antes;
    }
}

// --- hidden, or dead ---

void AlvosDeMonstros::eu(const Conexao::Ref& cx, const Valor& m) {
    const double agora = JS::agora(), f = s_.habs->some(cx, m["furtivoMs"].real(), m["por"].vista());
    auto& p = cx->estado<Presenca>();
    auto& escondido = cx->estado<Escondido>();
    const bool antes = p.furtivo_ate > agora;
    // The hiding is capped by the rules, and a grant of 0 ends it at once.
    p.furtivo_ate = f > 0 ? agora + std::min(f, RegrasDeMonstros::agora().furtivo_max_ms) : 0;
    const bool some = p.furtivo_ate > agora;
    escondido.invisivel = some && JS::v(m["inv"]);
    // Only the step from visible to hidden starts a new session. A renewal keeps the number, and
    // with it the discoveries that monsters have made.
    if (some && !antes) ++escondido.sessao, escondido.achado_por.clear();

    const bool morto = s_.vida->morto(cx);
    if (!some && !morto) return;
    for (const MobRef& mob : m_.todos()) {
        if (mob->alvo.jogador != cx) continue;
        const auto clone = morto ? nullptr : clone_de(cx, agora);
        // Without a clone this empties the target. The dead get none, so their monsters go home.
        mob->alvo = {nullptr, clone};
        if (clone) continue;
        // Noted for reaver, since the clone may be reported only after the hiding.
        mob->perdeu_de = cx->id, mob->perdeu_em = agora;
        if (mob->st != 'i' && !mob->morto) mob->st = 'r';
    }
}
