/*
 * Runs one monster through one step and pushes crowded monsters apart. pensar lets a running push
 * finish first, then takes the target that escolher names, lets flight use up the step if there is
 * fear, and has decidir set the state letter in m.st. Chase, return and stroll answer with a
 * direction and a speed, which mover turns into a new position. Afterwards andou and desencalhar
 * watch for those that get nowhere. What is remembered between steps, such as timers, marks and
 * detours, lives in the monster itself. separar works on the whole list of waking monsters at
 * once.
 */
#include "servidor/jogo/monstros/comportamento.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/monstros/armas_de_monstro.h"
#include "comum/regras/monstros/regras_colisao.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/mundo/posicao.h"
#include "servidor/servidor.h"

namespace {

constexpr double FERIDO_VAI = 2;  // times as far from home

// A push is walked in pieces of at most 8 pixels, and the next three say how near counts as having
// arrived: at home, at the end of a stroll, at a point of a detour. SONDA is how far ahead a
// returning monster feels for walls.
constexpr double PASSO_EMPURRADO = 8, EM_CASA = 8, NO_PONTO = 6, NO_TILE = 10, SONDA = 6;
constexpr double SKILL_ARMA_MS = 2500;
constexpr double LADO_MS = 1500, OUTRO_LADO_MS = 2500;
constexpr double PROCURA_VOLTA_MS = 400, VOLTA_DE_NOVO_MS = 1000;
// Tried by mover in this order, so the smallest turn that works wins; the last ones, beyond 1.57,
// already lead away from the goal.
constexpr double DESVIOS[] = {0.6, 1.2, 1.57, 2.1, 2.6};  // radians
constexpr double CELULA = 64;
constexpr int ENCALHE_TILES = 10;

// Whoever is there already still has to go somewhere.
Vec2 direcao(Vec2 v) { return v.nulo() ? Vec2(1, 0) : v.normal(); }

// A tie goes to up or down: (3, -3) gives "up", and no movement at all gives "down".
const char* virado(Vec2 v) {
    if (std::abs(v.x) > std::abs(v.y)) return v.x < 0 ? "left" : "right";
    return v.y < 0 ? "up" : "down";
}

}  // namespace

void ComportamentoDeMonstros::pensar(const MobRef& mob, double agora, double dt,
                                     const std::vector<AlvosDeMonstros::Candidato>& perto) {
    MobDoServidor& m = *mob;
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    if (empurrado(m, agora)) return;
    const AlvoDeMob alvo = m_.alvos.escolher(m, agora, dt, perto);
    // A tired animal stands still before fugir can frighten it again; clearing foge_desde gives
    // its next run the full time.
    if (m.passivo && m.cansado_ate > agora) {
        m.st = 'i', m.foge_desde = 0;
        return;
    }
    if (fugir(m, agora, dt, perto)) return;
    // Fear is over: decidir starts again from idle.
    if (m.st == 'f') m.st = 'i';
    decidir(m, alvo, agora);
    // These marks measure the progress of one chase. Left over, they would make the next chase
    // look stuck from its start.
    if (m.st != 'c') m.perto.reset(), m.ao_lado_desde = 0;

    // True only in the first step of a return. The health it had is kept with the time before hp
    // is overwritten. When perseguir gives up, st_antes is still the chase, so this happens one
    // step later.
    if (m.st == 'r' && m.st_antes != 'r' && r.vida_cheia_ao_voltar) {
        m.vida_antes = m.hp, m.voltou_em = agora;
        m.hp = m.max;
        m.ameaca.clear();
    }
    m.st_antes = m.st;

    Rumo rumo;
    if (m.st == 'c' && m.alvo)
        rumo = perseguir(m, agora);
    else if (m.st == 'a' && m.alvo)
        atacar(mob, agora);
    else if (m.st == 'r')
        rumo = voltar(m, dt);
    else
        rumo = passear(m, agora);
    // The state is asked again because perseguir may have changed it. The blow does not stop the
    // walk: rumo stays as it is.
    if (m.st == 'c' && bate_de_volta(m)) atacar(mob, agora);

    if (m.parado(agora))
        rumo.vel = 0;
    else if (m.ef.lento > agora)
        rumo.vel *= 1 - r.lentidao;
    // If the way home is shut 6 pixels ahead, and also along x alone and y alone, it is put home
    // at once with full health instead of pushing against the wall.
    if (m.st == 'r' && rumo.vel > 0) {
        const Vec2 d = rumo.dir * SONDA;
        if (!m_.pode(m, m.pos.x + d.x, m.pos.y + d.y) && !m_.pode(m, m.pos.x + d.x, m.pos.y) &&
            !m_.pode(m, m.pos.x, m.pos.y + d.y)) {
            m.pos = m.lar, m.st = 'i', m.hp = m.max;
            return;
        }
    }
    mover(m, rumo, agora, dt);
    andou(m, rumo.vel, agora);
    if (m.preso_desde > 0 && agora - m.preso_desde > r.preso_realoca_ms) desencalhar(m);
}

// --- pushed and afraid ---

bool ComportamentoDeMonstros::empurrado(MobDoServidor& m, double agora) {
    if (!m.empurra) return false;
    const auto e = *m.empurra;
    // The push starts fast and slows down: at half its time q is 0.5 and k is 0.75, so three
    // quarters of the way are done. The lower bound of 1 keeps a duration of zero from dividing.
    const double q = std::min(1.0, (agora - e.t0) / std::max(1.0, e.dur)), k = 1 - (1 - q) * (1 - q);
    const Vec2 quer = misturar(e.de, e.para, k), de = m.pos;
    // It goes from where it stands now, piece by piece, so that a long step cannot jump over a
    // wall: 20 pixels make 3 pieces, and the first blocked one ends the push.
    const int n = std::max(1, static_cast<int>(std::ceil(de.distancia(quer) / PASSO_EMPURRADO)));
    bool bateu = false;
    for (int i = 1; i <= n && !bateu; ++i) {
        const Vec2 p = de + (quer - de) * i / n;
        if (m_.pode(m, p.x, p.y))
            m.pos = p;
        else
            bateu = true;
    }
    // While the push lasts, the monster does nothing else. Its end or a wall returns false, so it
    // thinks again in this same step.
    if (q < 1 && !bateu && e.dur > 0) return true;
    m.empurra.reset(), m.perto.reset();
    return false;
}

bool ComportamentoDeMonstros::fugir(MobDoServidor& m, double agora, double dt,
                                    const std::vector<AlvosDeMonstros::Candidato>& perto) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    // An animal takes fright anew only when the old fear has run out. The list must not be empty,
    // since min_element would then give nothing to read.
    if (m.passivo && m.ef.medo <= agora && !m.parado(agora) && !perto.empty()) {
        const auto proximo = std::ranges::min_element(perto, {}, &AlvosDeMonstros::Candidato::d);
        if (proximo->d < r.fauna_foge) m.ef.medo = agora + r.fauna_foge_ms, m.ef.foge_de = proximo->alvo;
    }
    if (m.ef.medo <= agora || m.parado(agora)) return false;
    const auto de = AlvosDeMonstros::onde(m.ef.foge_de);
    // Whoever it feared has no place any more: the step goes on as usual.
    if (!de) return false;
    if (m.passivo) {
        if (m.foge_desde == 0) m.foge_desde = agora;
        // foge_desde counts one unbroken flight, as decidir clears it in a step without fear.
        // After too long a run the animal rests, and fear is cleared with it.
        if (agora - m.foge_desde > r.fauna_corre_ms) {
            m.cansado_ate = agora + r.fauna_cansa_ms;
            m.foge_desde = m.ef.medo = 0;
            m.st = 'i';
            return true;
        }
    }
    m.st = 'f', m.perto.reset();
    const double vel = m.passivo ? r.fauna_vel_foge : r.vel_fugir;
    mover(m, {direcao(m.pos - de->pos), m.ef.lento > agora ? vel / 2 : vel}, agora, dt);
    return true;
}

// --- what next ---

void ComportamentoDeMonstros::decidir(MobDoServidor& m, const AlvoDeMob& alvo, double agora) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    if (m.passivo) {
        m.foge_desde = 0, m.alvo = {}, m.st = 'i';
    } else if (alvo && m.st != 'r') {
        m.alvo = alvo;
        const auto onde = AlvosDeMonstros::onde(alvo);
        // Who is stuck strikes a little farther, and so does who only walks up and down behind a wall.
        const bool preso =
            m.preso || (onde && m.ao_lado_desde > 0 && agora - m.ao_lado_desde > r.travado_meta_ms &&
                        !m_.revide.em_linha(m, onde->pos));
        // The reach is wider for who already strikes, so that a target at the edge does not switch
        // it to and fro: with a reach of 40 it begins at 40 and goes on up to 52, or 76 when
        // stuck.
        const double fator = m.st == 'a' ? (preso ? 1.9 : 1.3) : (preso ? ArmasDeMonstro::PRESO_ESTICA : 1.0);
        m.st = onde && m.pos.distancia(onde->pos) <= m.alcance * fator ? 'a' : 'c';
    } else if (!alvo && (m.st == 'c' || m.st == 'a')) {
        m.alvo = {}, m.st = 'r';
    }
    // Who provokes or hurts it leads it farther, but not to where beginners are.
    const bool longe = m.ef.provocado > agora || !m.ameaca.empty();
    // Checked last, so that the distance from home overrules the target just chosen.
    if ((m.st == 'c' || m.st == 'a') && m.pos.distancia(m.lar) > r.voltar * (longe ? FERIDO_VAI : 1))
        m.alvo = {}, m.st = 'r';
}

ComportamentoDeMonstros::Rumo ComportamentoDeMonstros::perseguir(MobDoServidor& m, double agora) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    const auto onde = AlvosDeMonstros::onde(m.alvo);
    if (!onde) return {};
    const double d = m.pos.distancia(onde->pos);
    const Vec2 dir = direcao(onde->pos - m.pos);
    // Only the part of the way that leads towards the target counts: 30 to the right and 40 down,
    // with him to the right, is 30. Sliding along a wall is no progress.
    const auto avancou = [&] {
        const Vec2 v = m.pos - m.perto->pos;
        return v.x * dir.x + v.y * dir.y > r.travado_passo_px;
    };
    // Since when it has been within twice its reach; decidir uses this for who stays beside its
    // target without a clear line.
    if (d > m.alcance * 2 || m.parado(agora))
        m.ao_lado_desde = 0;
    else if (m.ao_lado_desde == 0)
        m.ao_lado_desde = agora;
    // No mark means a new chase: the detour of the last one must go.
    if (!m.perto) m.volta.por.clear();
    // Whom a skill holds is not stuck.
    if (!m.perto || d < m.perto->d - 4 || m.parado(agora) || avancou()) {
        m.perto = {m.pos, d, agora};
    } else if (agora - m.perto->t > r.desiste_travado_ms) {
        // No progress for too long: beside the target it strikes from where it is, farther off it
        // goes home, but a decoy it keeps chasing. onde holds its own copy of the position, so it
        // outlives the cleared target.
        const bool ao_lado = d <= m.alcance * 2;
        if (ao_lado)
            m.st = 'a';
        else if (!m.alvo.isca)
            m.st = 'r', m.alvo = {}, m.perto.reset();
    }
    const auto volta = por_onde(m, onde->pos, agora);
    return {volta ? direcao(*volta - m.pos) : dir, r.vel_perseguir};
}

// Who has come no nearer for a moment looks for the way around; nothing: straight on.
std::optional<Vec2> ComportamentoDeMonstros::por_onde(MobDoServidor& m, Vec2 la, double agora) {
    auto& [por, vista_em] = m.volta;
    const bool parou = m.perto && agora - m.perto->t > PROCURA_VOLTA_MS;
    // A detour is sought when it has stopped, and renewed while there is one because the target
    // moves, but at most about once a second. If none is found, the list is empty and it goes
    // straight on.
    if ((parou || !por.empty()) && agora - vista_em > VOLTA_DE_NOVO_MS) {
        por = m_.revide.caminho(m, la).value_or(std::vector<Vec2>{});
        vista_em = agora;
    }
    if (por.empty()) return {};
    // A detour may lead away from the target, so here distance in any direction renews the mark;
    // otherwise perseguir would give up halfway.
    if (m.perto && m.pos.distancia(m.perto->pos) > RegrasDeMonstros::agora().travado_passo_px)
        m.perto = {m.pos, m.pos.distancia(la), agora};  // it gets on
    while (por.size() > 1 && m_.revide.em_linha(m, por[por.size() - 2])) por.pop_back();
    if (m.pos.distancia(por.back()) <= NO_TILE) por.pop_back();
    return por.empty() ? std::nullopt : std::optional(por.back());
}

// Whom it has not reached yet, but he strikes it already.
bool ComportamentoDeMonstros::bate_de_volta(const MobDoServidor& m) {
    const auto onde = AlvosDeMonstros::onde(m.alvo);
    return m.alvo.jogador && onde &&
           m.pos.distancia(onde->pos) <= HabilidadesServidor::esticou(m.alvo.jogador);
}

void ComportamentoDeMonstros::atacar(const MobRef& mob, double agora) {
    MobDoServidor& m = *mob;
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    if (const auto onde = AlvosDeMonstros::onde(m.alvo)) m.dir = virado(onde->pos - m.pos);
    if (m.ef.atordoado > agora) return;
    // Silence and chains hold back the skill only; the ordinary blow below still comes.
    const bool calado = m.ef.silencio > agora || m.ef.correntes > agora;
    if (m.tem_skill && !calado) {
        // Zero means never armed: a fight does not open with a skill. First called at 10000, it
        // uses it from 12500 on. The skill takes the place of the blow in that step and leaves
        // atq_em alone.
        if (m.skill_em == 0) m.skill_em = agora + SKILL_ARMA_MS;
        if (agora >= m.skill_em) {
            m.skill_em = agora + r.skill_ms;
            return m_.golpes.atacar(mob, m.alvo, GolpesDeMonstros::Tipo::Skill, agora);
        }
    }
    if (agora < m.atq_em) return;
    const bool atira = !m.proj.nulo();
    // Frost doubles the pause of body blows, not of shots.
    m.atq_em = agora + (atira ? m.proj["cd"].real(r.ataque_ms) : r.ataque_ms * (m.ef.gelo > agora ? 2 : 1));
    m_.golpes.atacar(mob, m.alvo, atira ? GolpesDeMonstros::Tipo::Projetil : GolpesDeMonstros::Tipo::Corpo,
                     agora);
}

ComportamentoDeMonstros::Rumo ComportamentoDeMonstros::voltar(MobDoServidor& m, double dt) {
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    // cura_volta is a share of full health per second and dt is in milliseconds: at 0.1, 200
    // health and 50 ms give back 1.
    m.hp = std::min(m.max, m.hp + m.max * r.cura_volta * dt / 1000);
    if (m.pos.distancia(m.lar) <= EM_CASA) {
        m.st = 'i', m.hp = m.max;
        return {};
    }
    return {direcao(m.lar - m.pos), r.vel_voltar};
}

ComportamentoDeMonstros::Rumo ComportamentoDeMonstros::passear(MobDoServidor& m, double agora) {
    if (agora > m.decide_em) {
        m.decide_em = agora + 1500 + s_.acaso() * 3500;
        m.passeio.reset();
        if (s_.acaso() < 0.55) {
            // Up to 4 tiles to each side, counted from home and not from where it stands, so that
            // strolls do not carry it off bit by bit.
            const double dx = (s_.acaso() - 0.5) * 8 * TILE, dy = (s_.acaso() - 0.5) * 8 * TILE;
            m.passeio = m.lar + Vec2(dx, dy);
        }
    }
    if (!m.passeio) return {};
    if (m.pos.distancia(*m.passeio) <= NO_PONTO) {
        m.passeio.reset();
        return {};
    }
    return {direcao(*m.passeio - m.pos), RegrasDeMonstros::agora().vel_passear};
}

// --- steps ---

bool ComportamentoDeMonstros::barra_jogador(const MobDoServidor& m, Vec2 para) const {
    const RegrasColisao& c = RegrasColisao::agora();
    if (!c.ativo || !c.monstros || !c.monstros_solidos) return false;
    bool barra = false;
    Vizinhanca::cada_em_volta(m_.alvos.corpos(), m_.alvos.quadra_de(m), [&](const AlvosDeMonstros::Corpo& o) {
        // With radii that add up to 24 and a distance of 20, a step to 22 is allowed and one to 18
        // is not.
        const double d = o.pos.distancia(para);
        // He may walk out of somebody, never into him.
        barra = barra || (d < m.raio + c.personagem && d < o.pos.distancia(m.pos));
    });
    return barra;
}

void ComportamentoDeMonstros::mover(MobDoServidor& m, const Rumo& r, double agora, double dt) {
    if (r.vel <= 0) return;
    const double s = r.vel * dt / 1000;
    const auto tentar = [&](double ang) {
        const Vec2 d = r.dir.girado(ang), p = m.pos + d * s;
        if (!m_.pode(m, p.x, p.y) || barra_jogador(m, p)) return false;
        m.pos = p, m.dir = virado(d);
        m.preso = false, m.preso_desde = 0;
        // The side that worked is kept for a while, so that it goes around an obstacle instead of
        // trembling before it. Straight steps do not change it.
        if (ang != 0) m.lado = ang > 0 ? 1 : -1, m.lado_ate = agora + LADO_MS;
        return true;
    };
    if (tentar(0)) return;
    const int primeiro = m.lado && m.lado_ate > agora ? m.lado : 1;
    // All five turns on one side come before the other side.
    for (const int lado : {primeiro, -primeiro})
        for (const double ang : DESVIOS)
            if (tentar(ang * lado)) return;
    m.passeio.reset();
    m.preso = true;
    // The time of the first failure stays until a step succeeds; pensar measures from it when to
    // call desencalhar.
    if (m.preso_desde == 0) m.preso_desde = agora;
}

// Whoever gets nowhere tries the other side, and gives a stroll up.
void ComportamentoDeMonstros::andou(MobDoServidor& m, double vel, double agora) {
    // Standing or striking is not being stuck, so measuring starts afresh afterwards.
    if (vel <= 0 || m.st == 'a') {
        m.passo.reset(), m.meta.reset();
        return;
    }
    const RegrasDeMonstros& r = RegrasDeMonstros::agora();
    // Without a remembered side mover begins with 1, so the other one is -1.
    const int outro = m.lado && m.lado_ate > agora ? -m.lado : -1;
    const auto desistir = [&] {
        m.passeio.reset(), m.meta.reset();
        m.decide_em = agora + 400 + s_.acaso() * 800;
    };
    const auto virar = [&] { m.lado = outro, m.lado_ate = agora + OUTRO_LADO_MS; };
    if (m.st == 'i' && m.passeio) {
        const double d = m.pos.distancia(*m.passeio);
        // The mark is renewed for a new goal or when it is more than 16 pixels nearer; walking up
        // and down before a wall lets it grow old.
        if (!m.meta || m.meta->pos.distancia(*m.passeio) > 0 || d < m.meta->d - 16)
            m.meta = {*m.passeio, d, agora};
        else if (agora - m.meta->t > r.travado_meta_ms)
            desistir(), virar();
    }
    if (!m.passo) {
        m.passo = {m.pos, 0, agora};
        return;
    }
    if (agora - m.passo->t < r.travado_andar_ms) return;
    // Compares two places a set time apart, which also catches who moves at every step but stays
    // on the spot.
    if (m.pos.distancia(m.passo->pos) < r.travado_andar_px) {
        virar();
        if (m.st == 'i' && m.passeio) desistir();
    }
    m.passo = {m.pos, 0, agora};
}

void ComportamentoDeMonstros::desencalhar(MobDoServidor& m) {
    // Cleared first, so that a failed search is repeated only after the full wait.
    m.preso_desde = 0;
    if (m.mapa != Posicao::MUNDO || m_.aberto(m.pos.x, m.pos.y)) return;
    const auto livre = m_.aberto_perto(m.pos, 1, ENCALHE_TILES);
    if (!livre) return;
    // Home moves too, or returning and strolling would draw it back to where it was stuck.
    m.pos = m.lar = *livre;
    m.st = 'i', m.passeio.reset(), m.perto.reset(), m.preso = false;
}

// --- apart from each other ---

void ComportamentoDeMonstros::separar(const std::vector<MobDoServidor*>& acordados, double dt) {
    const RegrasColisao& c = RegrasColisao::agora();
    if (!c.ativo || !c.monstros_entre_si) return;
    struct Vulto {
        Vizinhanca::Quadra quadra;
        MobDoServidor* m;
    };
    std::vector<Vulto> vultos;
    vultos.reserve(acordados.size());
    const auto celula = [](double px) { return static_cast<int32_t>(std::floor(px / CELULA)); };
    for (MobDoServidor* m : acordados)
        if (!m->morto)
            vultos.push_back({{std::hash<std::string>()(m->mapa), celula(m->pos.y), celula(m->pos.x)}, m});
    // cada_em_volta goes by squares, so the list is put in their order.
    std::ranges::stable_sort(vultos, {}, &Vulto::quadra);
    for (const Vulto& v : vultos) {
        MobDoServidor& a = *v.m;
        Vec2 f;
        Vizinhanca::cada_em_volta(vultos, v.quadra, [&](const Vulto& outro) {
            const MobDoServidor& b = *outro.m;
            const double d = a.pos.distancia(b.pos), juntos = a.raio + b.raio;
            // The square holds only a hash of the map's name, which two maps could share; hence
            // the names are compared as well.
            if (&b == &a || d >= juntos || b.mapa != a.mapa) return;
            if (d < 0.5) {
                // Almost on the same spot there is no usable direction, so the last character of
                // the id picks one of 16: "3" is 51, the remainder is 3, the angle about 1.18.
                const double ang = static_cast<unsigned char>(a.id.back()) % 16 / 16.0 * 6.283;
                f.x += std::cos(ang), f.y += std::sin(ang);
            } else {
                // Dividing by d makes the push depend on the overlap alone: radii adding up to 40
                // at distance 10 give 0.075, times 10 pixels 0.75.
                const double k = (juntos - d) / juntos / d;
                f.x += (a.pos.x - b.pos.x) * k, f.y += (a.pos.y - b.pos.y) * k;
            }
        });
        if (f.nulo()) continue;
        // The sum gives only the direction; the speed is the same however tight the crowd.
        const Vec2 p = a.pos + f.normal() * (c.vel_separar * dt / 1000);
        if (m_.pode(a, p.x, p.y)) a.pos = p;
    }
}
