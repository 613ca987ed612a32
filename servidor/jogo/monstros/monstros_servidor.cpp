/*
 * Holds the world's and the rooms' monsters in one list, with an index by id, and drives them by a
 * timer. A step first notes where players are and prepares rooms, births and targets; then those
 * awake think, are kept apart, and blows land. Clearing the list and telling players follow in
 * `depois_do_passo`. Reports from players' games change only fields of the monsters, within limits
 * set here, and later steps act on them. A removed monster is merely marked at first, so that
 * places in the list hold for the whole step.
 */
#include "servidor/jogo/monstros/monstros_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/monstros/armas_de_monstro.h"
#include "comum/regras/monstros/estados.h"
#include "comum/regras/monstros/regras_colisao.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

// The most time one step may make up for: after a stall of 3 s monsters still move as if 0.5 s had
// passed.
constexpr double PASSO_MAX_MS = 500;
constexpr int64_t REGIOES_EM = 15;  // steps in which everybody is asked once where he has come to
constexpr double EMPURRAO_PADRAO_MS = 300;
constexpr double MAIS_PERTO_PX = 8;  // by a push to the side, or by a slow line

// The keys by which players' games report what they do to monsters.
constexpr std::pair<const char*, double EfeitosNoMob::*> EFEITOS[] = {
    {"frozenUntil", &EfeitosNoMob::atordoado},  {"raizAte", &EfeitosNoMob::raiz},
    {"slowUntil", &EfeitosNoMob::lento},        {"fleeUntil", &EfeitosNoMob::medo},
    {"provAte", &EfeitosNoMob::provocado},      {"silAte", &EfeitosNoMob::silencio},
    {"correntesAte", &EfeitosNoMob::correntes}, {"congAte", &EfeitosNoMob::gelo},
    {"fraqAte", &EfeitosNoMob::fraco}};

}  // namespace

MonstrosServidor::MonstrosServidor(Servidor& s)
    : alvos(s, *this),
      revide(*this),
      golpes(s, *this),
      comportamento(s, *this),
      nascer(s, *this),
      salas(s, *this),
      visao(s, *this),
      esfolar(s),
      s_(s),
      antes_(JS::agora()) {
    // The loop counts in seconds, the rules in milliseconds. The period is read once, here.
    laco().cada(vida_, RegrasDeMonstros::agora().tick_ms / 1000, [this] { tick(); });
}

// --- one monster ---

MonstrosServidor::MobRef MonstrosServidor::mob(const std::string& mid) const {
    const auto m = por_id_.find(mid);
    return m == por_id_.end() ? nullptr : m->second;
}

// Null if the description yields no type. `onde` becomes both its place and its home.
MonstrosServidor::MobRef MonstrosServidor::criar(const Valor& desc, Vec2 onde,
                                                 const std::function<void(Mob&)>& feitio) {
    const Valor tipo = RegrasCombate::tipo(desc);
    if (!tipo.eh_dic()) return nullptr;
    const auto m = std::make_shared<Mob>();
    m->numero = ++ultimo_;
    // The number in base 36 behind a "w": the 40th monster is "w14".
    m->id = "w" + em_base_36(m->numero);
    m->mapa = Posicao::MUNDO;
    m->desc = desc, m->tipo = tipo;
    m->elite = tipo["elite"].logico();
    m->regiao = tipo["rid"].texto();
    m->pos = m->lar = onde;
    usar_modelo(*m, tipo["t"]);
    m->passivo = JS::v(m->t["passive"]);
    m->hp = m->max;

    const Valor A = dados().obter("game")["mobAbilities"];
    m->proj = A["projectiles"][ArmasDeMonstro::tiro(m->t)];
    m->alcance = ArmasDeMonstro::alcance(m->t);
    const auto com_skill = A["skillCategories"].elementos();
    // Elites have a skill whatever their category; others only if their category is listed.
    m->tem_skill =
        A.eh_dic() && (m->elite || std::ranges::find(com_skill, m->t["category"]) != com_skill.end());
    if (m->tem_skill) m->skill = A["skills"][ArmasDeMonstro::skill(m->t)];
    // The caller's changes must come before the text below, which takes in `max` and `chamado`,
    // and before anyone can find the monster in the lists.
    if (feitio) feitio(*m);

    // Left open on purpose, ending in a comma with no closing brace, so that more fields can be
    // written behind it.
    m->ficha = "{\"id\":\"" + m->id + "\",\"d\":" + escrever_json(m->desc) +
               ",\"max\":" + escrever_json(Valor(m->max)) + (m->chamado ? ",\"ch\":1," : ",");
    todos_.push_back(m);
    por_id_.emplace(m->id, m);
    return m;
}

// Shared by birth and by `atualizar_tipos`. It leaves `hp` alone, so each caller must set it to
// suit the new maximum, which is at least 1.
void MonstrosServidor::usar_modelo(Mob& m, const Valor& t) const {
    m.t = t;
    m.nome = t["name"].texto(), m.familia = t["familia"].texto();
    m.nivel = t["level"].real(1), m.atq = t["atq"].real();
    m.max = std::max(1.0, t["hp"].real());
    m.raio = RegrasColisao::agora().monstro(t["tamanho"].real(24));
}

MonstrosServidor::~MonstrosServidor() {
    for (const MobRef& m : todos_) m->largar_todos();
}

void MonstrosServidor::apagar(const MobRef& m) {
    m->fora = true;  // leaves the list at the end of the step
    m->largar_todos();
    // From here on reports with this id find nothing, though the list still holds the monster
    // until the step is over.
    por_id_.erase(m->id);
}

void MonstrosServidor::apagar_de(const std::string& casa) {
    for (const MobRef& m : todos_)
        if (m->casa == casa && !m->fora) apagar(m);
}

int MonstrosServidor::atualizar_tipos() {
    int quantos = 0;
    for (const MobRef& m : todos_) {
        // The dead and those marked `missao` keep the type they have.
        const Valor tipo = m->morto || m->missao ? Valor() : RegrasCombate::tipo(m->desc);
        if (!tipo.eh_dic()) continue;
        const double parte = m->max > 0 ? m->hp / m->max : 1;
        m->tipo = tipo;
        usar_modelo(*m, tipo["t"]);
        // The share of life is kept: 50 of 200 becomes 75 of 300. At least 1, so that rounding
        // leaves no living monster at 0.
        m->hp = std::max(1.0, JS::round(parte * m->max));
        ++quantos;
    }
    return quantos;
}

// --- where one may stand ---

bool MonstrosServidor::andavel(double px, double py) const {
    return !s_.mapa->bloqueado(px, py) && !s_.mapa->agua_aberta(px, py);
}

// Looks at the 24 tiles around, not at the spot itself: at least 6 of the 8 next to it and 8 of
// the 16 beyond must be walkable. This keeps monsters out of nooks and narrow passages.
bool MonstrosServidor::aberto(double px, double py) const {
    int dentro = 0, fora = 0;
    for (int j = -2; j <= 2; ++j)
        for (int i = -2; i <= 2; ++i)
            if ((i || j) && andavel(px + i * TILE, py + j * TILE))
                ++(std::max(std::abs(i), std::abs(j)) == 1 ? dentro : fora);
    return dentro >= 6 && fora >= 8;
}

// Searches ring by ring outwards, so a nearer ring wins; within a ring the first fitting tile in
// row order is taken. Empty if nothing fits up to `ate`.
std::optional<Vec2> MonstrosServidor::aberto_perto(Vec2 meio, int de, int ate) const {
    for (int r = de; r <= ate; ++r)
        for (int j = -r; j <= r; ++j)
            for (int i = -r; i <= r; ++i) {
                // Only the rim, as the inside belonged to smaller rings: for r = 2 that is 16 of
                // the 25 tiles.
                if (std::max(std::abs(i), std::abs(j)) != r) continue;
                const Vec2 p{meio.x + i * TILE, meio.y + j * TILE};
                if (andavel(p.x, p.y) && aberto(p.x, p.y)) return p;
            }
    return {};
}

bool MonstrosServidor::pode(const Mob& m, double x, double y) {
    if (m.mapa == Posicao::MUNDO) return andavel(x, y);
    // If the room is not found, nothing in it can be walked on.
    const SalaRef sala = salas.sala(m.mapa, false);
    return sala && salas.andavel(*sala, x, y);
}

// --- the step ---

void MonstrosServidor::tick() {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    if (!r.ativo) return;
    // Never below 0 either, in case the clock is set back.
    const double agora = JS::agora(), dt = std::clamp(agora - antes_, 0.0, PASSO_MAX_MS);
    antes_ = agora;
    // Comes first, so that everything after it in the step works with fresh positions.
    olhar_jogadores();
    salas.tick(agora);
    nascer.tick(agora);
    alvos.preparar(agora);
    acordados_.clear();

    const size_t quantos = todos_.size();  // who is born meanwhile begins with the next step
    // By index and up to the old size, because births append to the list and would make iterators
    // invalid. `dorme` also goes by place in the list, so nothing may be taken out or reordered
    // between `preparar` and the end of this loop.
    for (size_t i = 0; i < quantos; ++i) {
        if (alvos.dorme(i)) continue;
        if (const MobRef m = todos_[i]; !m->fora) passo(m, agora, dt);
    }
    comportamento.separar(acordados_, dt);
    // After all have thought and been moved apart, so that reach is measured from where the
    // monsters stand at the end of the step.
    golpes.tick(agora, dt);
    laco().depois(vida_, 0, [this] { depois_do_passo(); });
}

// What can wait for the next frame: where thousands play, both together would hold everybody up.
void MonstrosServidor::depois_do_passo() {
    const double agora = JS::agora();
    nascer.elites_de_missao(agora);
    // The one place where entries leave the list; no loop over it is running here.
    std::erase_if(todos_, [](const MobRef& m) { return m->fora; });
    // In the step that comes nearest: players' games let a monster walk from one word of it to the next.
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    // With 200 ms between sendings and steps of 50, it sends from 175 ms on: a step at 190 counts,
    // instead of waiting for the one at 240. If the clock was set back, it sends at once.
    if (agora - enviado_em_ < r.envio_ms - r.tick_ms / 2 && agora >= enviado_em_) return;
    enviado_em_ = agora;
    visao.enviar();
}

void MonstrosServidor::olhar_jogadores() {
    // Spreads the region lookups: character 32 has its turn in steps whose count leaves 2 when
    // divided by 15.
    const int64_t vez = ++passos_ % REGIOES_EM;
    std::vector<std::pair<Conexao::Ref, std::string>> chegaram;  // and where: a quest may end there
    herois_.clear();
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const auto& pos = cx->estado<Presenca>().pos;
        if (!pos) continue;
        // These are pointers to connections and positions held elsewhere, which is why the list is
        // made anew each step.
        herois_.push_back({&cx, &*pos, pos->no_mundo()});
        auto& onde = cx->estado<Onde>();
        // A change of map is noticed in each step, without waiting for the character's turn.
        if (onde.mapa != pos->mapa) {
            onde.mapa = pos->mapa;
            salas.entrou(cx, pos->mapa);
        }
        if (cx->pers_id() % REGIOES_EM != vez || !pos->no_mundo()) continue;
        std::string id = s_.mapa->regiao_em(pos->x, pos->y);
        // Outside any region the last one stays noted, so stepping out and back into the same
        // region is no new arrival.
        if (id.empty() || id == onde.regiao) continue;
        onde.regiao = id;
        chegaram.emplace_back(cx, std::move(id));
    }
    // Told only after the walk through the connections, so that quest progress does not run in the
    // middle of it.
    for (const auto& [cx, id] : chegaram) {
        const Valor regiao = Lugares::regiao(id);
        if (regiao.nulo()) continue;
        s_.progresso->contar(cx,
                             dic({{"t", "regiao"},
                                  {"id", id},
                                  {"continente", regiao["continent"]},
                                  {"mar", regiao["name"].vista().starts_with("Mar ")}}),
                             "regiao");
    }
}

void MonstrosServidor::passo(const MobRef& m, double agora, double dt) {
    if (m->morto) {
        // Zero means that no time is set, for removal as for return.
        if (m->apagar_em > 0 && agora >= m->apagar_em) return apagar(m);
        if (m->renasce_em > 0 && agora >= m->renasce_em) m->masm ? salas.renascer(m) : nascer.renascer(m);
        return;
    }
    alvos.perto_de(*m, agora, perto_);
    // An idle monster with nobody near is left out altogether. One that is chasing, returning,
    // strolling or being pushed goes on, or it would freeze halfway.
    if (perto_.empty() && m->st == 'i' && !m->passeio && !m->empurra) return;
    acordados_.push_back(m.get());
    comportamento.pensar(m, agora, dt, perto_);
}

void MonstrosServidor::morreu(const MobRef& m, const Conexao::Ref& cx) {
    // A second report of the same death changes nothing; else the times below would start again.
    if (m->morto) return;
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const double agora = JS::agora();
    m->morto = true, m->st = 'x', m->alvo = {};
    m->morto_em = agora;
    // `cx` may be null: then nobody is named as killer.
    m->matador = cx ? MundoServidor::jid(*cx) : "";
    nascer.morreu_elite(*m, agora);
    // In a dungeon room the room decides what follows, so none of the times below are set.
    if (m->masm) return salas.morreu(m, agora);
    if (m->chamado) {
        // Its body lies for a while and is then removed; as no return is set, it does not come
        // back.
        m->apagar_em = agora + r.corpo_ms;
        return;
    }
    // Passive animals lie at least as long as the rules give their bodies: with 30 s to return and
    // 120 s for the body, it is 120 s. Skinning may put this off further.
    m->renasce_em = agora + std::max(r.respawn_ms, m->passivo ? r.corpo_fauna_ms : 0);
    if (!m->elite && !m->passivo && !m->fixo) nascer.talvez_elite(*m, cx, agora);
}

void MonstrosServidor::depois_de_sair(const Conexao::Ref& cx) { alvos.saiu(cx); }

// --- reports ---

void MonstrosServidor::eu(const Conexao::Ref& cx, const Valor& m) {
    JS::v(m["reset"]) ? VisaoDeMonstros::esquecer(cx) : alvos.eu(cx, m);
}

void MonstrosServidor::efeito(const Conexao::Ref& cx, const Valor& m) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const double agora = JS::agora();
    const auto eu = AlvosDeMonstros::onde({cx, nullptr});
    if (!eu) return;
    int64_t lidos = 0;
    for (const Valor& e : m["l"].elementos()) {
        // Bad entries count too, so a long message of unknown ids ends here just the same.
        if (++lidos > ESTADOS_POR_MENSAGEM) return;
        // From here an entry that does not fit is passed over without an answer: unknown, dead, on
        // another map or out of sight.
        const MobRef mob = this->mob(JS::texto(e["id"]));
        if (!mob || mob->morto || mob->mapa != *eu->mapa || mob->pos.distancia(eu->pos) > r.raio_visao)
            continue;
        for (const auto& [chave, ate] : EFEITOS) {
            const double ms = e[chave].real();
            // Written this way round so that a value that is not a number is dropped as well.
            if (!(ms > 0)) continue;
            const bool provoca = ate == &EfeitosNoMob::provocado;
            // A bear or a bait that still stands keeps it.
            if (provoca && (!s_.habs->provoca(cx) || (mob->ef.provocado > agora && mob->ef.provocou.isca)))
                continue;
            if (ate == &EfeitosNoMob::gelo && !s_.habs->esfria(cx)) continue;
            const bool segura =
                ate == &EfeitosNoMob::atordoado || ate == &EfeitosNoMob::raiz || ate == &EfeitosNoMob::medo;
            const auto pode = s_.habs->deixa(cx, chave);
            // The shortest of three wins: what the game reports, the general limit, and what
            // `deixa` grants this player for this effect.
            const double dura = std::min({ms, r.efeito_max_ms, pode.ms});
            if (!(dura > 0)) continue;
            // A new effect can lengthen one that is running but not cut it short. Only what holds
            // a monster that is not passive, by stun, root or fear, is charged through
            // `pode_segurar`.
            mob->ef.*ate = std::max(mob->ef.*ate,
                                    agora + (segura && !mob->passivo ? pode_segurar(cx, *mob, dura) : dura));
            if (provoca) mob->ef.provocou = {cx, nullptr};
            if (ate == &EfeitosNoMob::medo) mob->ef.foge_de = {cx, nullptr};
            // The stacks are set anew, not added up. If 9 are reported, 3 granted and the rules
            // allow 5, the result is 3.
            if (ate == &EfeitosNoMob::fraco)
                mob->ef.fraqueza =
                    std::clamp(JS::ou(e["fraqN"], 1.0), 1.0, std::clamp(pode.n, 1.0, r.fraqueza_max));
        }
    }
}

// How much of that his casts pay for: else a changed game could make it harmless.
double MonstrosServidor::pode_segurar(const Conexao::Ref& cx, const Mob& m, double ms) const {
    // Time for which it is held anyway costs nothing. If it is held for another 1000 ms and 1500
    // are asked for, only 500 are charged; if 200 of them are granted, the answer is 1200.
    const double agora = JS::agora(), ja = std::max(agora, m.ef.preso_ate());
    return std::min(ms, ja - agora + s_.habs->gastar_controle(cx, std::max(0.0, agora + ms - ja)));
}

void MonstrosServidor::empurrar(const Conexao::Ref& cx, const Valor& m) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const double agora = JS::agora();
    const auto eu = AlvosDeMonstros::onde({cx, nullptr});
    if (!eu) return;
    std::optional<double> atrai;
    int64_t lidos = 0;
    for (const Valor& e : m["l"].elementos()) {
        if (++lidos > EMPURROES_POR_MENSAGEM) return;
        const MobRef mob = this->mob(JS::texto(e["id"]));
        if (!mob || mob->morto || mob->mapa != *eu->mapa || !JS::finito(e["x"]) || !JS::finito(e["y"]))
            continue;
        Vec2 para = ponto_de(e);
        const double d = mob->pos.distancia(para), do_lar = para.distancia(mob->lar);
        // Pushes that are too long or come from too far off are dropped, not shortened; under 2 px
        // they are not worth the while.
        if (mob->pos.distancia(eu->pos) > r.empurra_perto || d < 2 || d > r.empurra_max) continue;
        if (agora - mob->empurrado_em < r.empurra_intervalo_ms && agora >= mob->empurrado_em) continue;
        // What holds monsters keeps them away. To his feet they come by a skill that draws them there.
        if (const double vem = mob->pos.distancia(eu->pos) - para.distancia(eu->pos); vem > MAIS_PERTO_PX) {
            // Asked once per message at most, and only if some push draws a monster nearer; the
            // answer then holds for all the rest.
            if (!atrai) atrai = s_.habs->atrai(cx);
            if (vem > *atrai + MAIS_PERTO_PX) continue;
        }
        // Refused only if the goal is too far from home and also farther than where it stands now:
        // a monster already out there may still be pushed homewards.
        if (do_lar > r.voltar && do_lar > mob->pos.distancia(mob->lar)) continue;
        // Noted before control is charged, so a push that then comes to nothing still starts the
        // pause.
        mob->empurrado_em = agora;
        // It has to walk back: that is time in which it does not strike.
        const double anda = r.vel_perseguir * (mob->ef.lento > agora ? 1 - r.lentidao : 1),
                     volta_ms = d / std::max(1.0, anda) * 1000,
                     parte = mob->passivo ? 1 : std::max(0.0, pode_segurar(cx, *mob, volta_ms)) / volta_ms;
        // Control that is not granted shortens the push: 120 px at 60 px a second are 2000 ms of
        // walking back, and if 1000 are granted, it is pushed 60 px. Passive animals go the whole
        // way at no cost.
        if (d * parte < 2) continue;
        para = {mob->pos.x + (para.x - mob->pos.x) * parte, mob->pos.y + (para.y - mob->pos.y) * parte};
        // Only the plan is stored, from where it stands now and lasting 80 to 600 ms; it replaces
        // a push still under way. Having one also keeps an idle monster from being passed over in
        // `passo`.
        mob->empurra = {mob->pos, para, agora, std::clamp(JS::ou(e["ms"], EMPURRAO_PADRAO_MS), 80.0, 600.0)};
    }
}
