// The hero in the world, and the monsters around him: what every skill begins with.
#include "cliente/jogo/classes/kit.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/regras/habilidades/regras_hab.h"

// --- what he is ---

Valor Kit::classe() const {
    // A kit built without a `classe`, such as Ladino's, gets a null value here and so never counts
    // as active.
    return jeito_.classe.empty() ? Valor() : RegrasHab::spec(estado().character)[jeito_.classe];
}
bool Kit::ativo() const { return !classe().nulo(); }
Uso Kit::de(std::string_view perfil) const { return jogo.habilidades->de(perfil, jeito_.bloco); }

// The talent may point to the skill by name in `skillNome` or by id in `reserva`. The first skill
// of the specialization that fits either is brought forward by `ms`, and the search ends there. A
// null talent does nothing, so callers may pass the result of talento() unchecked.
void Kit::adiantar_outra(const Efeito& t) const {
    if (!t) return;
    for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
        if (sk["name"] == t.valor()["skillNome"] || sk["id"] == t.valor()["reserva"])
            return jogo.habilidades->adiantar(sk, t["ms"]);
}

// Skills ask for many of them in a frame, and each time all would be worked out anew.
double Kit::st(std::string_view k) const {
    static thread_local Monotonico de_quando{-1};
    static thread_local Valor todos;
    // The table is worked out again only when the loop's time has moved, and every kit on the
    // thread shares it. Stats that change within the same tick are not seen here until the next
    // one, so crescer() asks estado() directly.
    if (const Monotonico agora = laco().agora(); agora != de_quando)
        de_quando = agora, todos = estado().stats();
    return todos[k].real();
}

// --- the hero in the world ---

Vec2 Kit::mao() const { return Efeitos::mao_ou(jogo, P() - Vec2(0, 22)); }

Vec2 Kit::frente() const { return seta_de(jogo.jogador->facing); }

// The place is worked out at each call, so a picture that holds it moves with him. It captures the
// kit itself, which must outlive whatever holds the function.
PontoDeFx Kit::eu(Vec2 desloca) const {
    return [this, desloca]() -> std::optional<Vec2> { return P() + desloca; };
}

PontoDeFx Kit::segue(const Aliado& a, Vec2 desloca) const {
    // Only the id is kept, not the reference to the ally, and the place is looked up afresh each
    // time. When `outros` has no place for him, the answer is empty.
    return [this, jid = a.jid, desloca]() -> std::optional<Vec2> {
        const auto pes = jogo.outros->onde(jid);
        return pes ? std::optional(*pes + Jogador::CENTRO + desloca) : std::nullopt;
    };
}

void Kit::olhar(Vec2 onde) {
    const Vec2 v = onde - P();
    // A point almost on top of him gives no useful direction: an offset of (3, 1) leaves him as he
    // stands, (3, 2) turns him.
    if (std::abs(v.x) + std::abs(v.y) <= 4) return;
    jogo.jogador->facing = direcao_de(v);
    if (Ator* a = jogo.jogador->ator) a->dir = jogo.jogador->facing;
}

void Kit::golpear(Vec2 onde) {
    olhar(onde);
    som().efeito(jeito_.arco ? "attack_bow" : jeito_.magico ? "attack_magic" : "attack_melee");
    Ator* a = jogo.jogador->ator;
    if (!a) return;
    a->vel_atq = jogo.combate->vel_mult();
    a->tocar("attack", true);
}

// `posicao` is not his middle, while P() and the skills reckon from the middle, so the offset
// comes off here.
void Kit::ir(Vec2 centro) { jogo.jogador->posicao = centro - Jogador::CENTRO; }

bool Kit::agua(Vec2 onde) const {
    return jogo.cena().tipo == Cena::Tipo::Mundo && jogo.mundo->mapa.agua(onde.x, onde.y);
}

// He keeps his share of life. With 600 of 1000 and a buff that lifts the maximum to 1300, he is
// healed by round(600 * 1300 / 1000) - 600 = 180. The old maximum must therefore be read before
// the buff is given.
void Kit::crescer(std::string_view buff, double ms) {
    const Valor& ch = estado().character;
    const double antes = std::max(1.0, estado().stats()["maxHp"].real());
    jogo.buffs->talent_buff(buff, ms);
    const double cheia = estado().stats()["maxHp"].real();
    jogo.vida->curar(JS::round(ch["hp"].real() * cheia / antes) - ch["hp"].real(), true);
    // The extra 50 ms let the buff run out before the maximum is read again. Whatever life then
    // stands above it is taken off, unless he is dead.
    depois((ms + 50) / 1000, [this] {
        const double sobra = estado().character["hp"].real() - estado().stats()["maxHp"].real();
        if (sobra > 0 && !jogo.vida->morto) jogo.vida->gastar_vida(sobra);
    });
}

void Kit::duas_vezes(const Uso& u, double ms) {
    const double agora = JS::agora(), recarga = jogo.habilidades->falta(u.sk);
    // This is the second cast, made in time: it closes the window and leaves the cooldown as it
    // is. The first cast goes past this, remembers what was left of the cooldown and sets it to
    // zero.
    if (outra_vez_ate_ > agora) {
        outra_vez_ate_ = 0;
        return;
    }
    outra_vez_ate_ = agora + ms;
    jogo.habilidades->por_recarga(u.sk, 0);
    iniciar(reabrir(u, recarga, ms));
}

Tarefa<void> Kit::reabrir(Uso u, double recarga, double ms) {
    const double ate = outra_vez_ate_;
    co_await espera_ms(ms);
    // The deadline doubles as a ticket. A second cast has set it to 0, and a newer window has
    // another value; in both cases this task must not touch the cooldown. Otherwise the whole
    // remembered cooldown starts only now, after the window.
    if (outra_vez_ate_ != ate) co_return;
    outra_vez_ate_ = 0;
    jogo.habilidades->por_recarga(u.sk, recarga);
}

// --- monsters ---

std::vector<Alvo> Kit::vivos(Vec2 onde, double px) const {
    std::vector<Alvo> r;
    for (const Alvo& m : jogo.monstros->mobs) {
        // A passive monster counts only while it is the selected one, so area skills do not draw
        // in bystanders.
        const bool luta = m && !m->caido() && (!m->passivo() || m == alvo());
        if (luta && m->pos.distancia(onde) <= px) r.push_back(m);
    }
    return r;
}

std::vector<Alvo> Kit::perto(Vec2 onde, double px, const Alvo& menos) const {
    auto r = vivos(onde, px);
    std::erase(r, menos);
    // The sort is stable, so monsters at the same distance stay in the order of the mirror.
    std::ranges::stable_sort(r, {}, [onde](const Alvo& m) { return m->pos.distancia(onde); });
    return r;
}

std::vector<Alvo> Kit::na_mira(const Mira& m) const {
    // First a circle wide enough for the shape, then the exact test. A Mira with a length uses
    // that length plus `meia`, one without it uses its radius.
    auto r = vivos(m.onde, m.longe > 0 ? m.longe + m.meia : m.raio);
    std::erase_if(r, [&](const Alvo& quem) { return !m.contem(quem->pos); });
    return r;
}

PontoDeFx Kit::segue(const Alvo& m, double altura) {
    return [m, altura]() -> std::optional<Vec2> {
        return m ? std::optional(m->pos - Vec2(0, m->altura() * altura)) : std::nullopt;
    };
}

// --- to see ---

void Kit::texto(Vec2 onde, std::string_view t, Cor cor) const {
    TextoFlutuante::mostrar(*jogo.cena().nomes, onde, t, cor);
}
void Kit::tremer(double ms, double forca) const { jogo.camera->tremer(ms, forca); }
