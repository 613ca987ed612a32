/*
 * Sends the looks and places of the hero's companions several times a second and draws those that
 * others send. mandar builds the list from jogo_.companheiros; receber passes a foreign list
 * through presta and keeps it as its sender's goal, towards which ao_quadro moves the nodes every
 * frame. Nodes and entries of a Dono belong together by index. A sender is forgotten when his list
 * is empty or he has been silent longer than someMs.
 */
#include "cliente/jogo/pets/pets_outros.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/companheiro.h"
#include "cliente/jogo/efeitos.h"
#include "cliente/jogo/habilidades/apoio_grupo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "comum/ajustes.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/regras/pets/regras_do_pet.h"

namespace {

constexpr double SALTO_PX = 200, ALCANCA_MS = 100, LONGE_DEMAIS = 1e7;
constexpr size_t NOME_MAX = 64;

struct Regras {
    bool ativo = true;
    size_t maximo = 8;
    double hz = 5, some_ms = 1500;

    void campos(auto&& f) {
        f("ativo", ativo), f.ou("maximo", maximo), f.ou("hz", hz), f.ou("someMs", some_ms);
    }
};
const Regras& regras() { return ajustes<Regras>("game", "petsRemoto"); }

double duas_casas(double v) { return std::round(v * 100) / 100; }

// Two kinds of entry: "a" for a companion with an Ator, "i" for a mere figure. With neither it
// returns an empty value, which mandar leaves out. presta, ator and figura read the same short
// keys, so they must change together.
Valor entrada(const Companheiro& c) {
    const Vec2 onde = c.pos;
    const Valor r = dic({{"x", std::round(onde.x)}, {"y", std::round(onde.y)}});
    if (const Ator* a = c.ator()) {
        r.por("k", "a"), r.por("c", a->cid()), r.por("d", a->dir), r.por("an", a->anim());
        r.por("e", a->sprite() ? duas_casas(a->sprite()->escala.x) : 1.0),
            r.por("al", duas_casas(a->opacidade));
        return r;
    }
    const Companheiro::Quadro q = c.quadro();
    if (q.nome.empty()) return {};
    r.por("k", "i"), r.por("f", q.nome), r.por("e", q.escala);
    r.por("ox", q.ancora.x), r.por("oy", q.ancora.y), r.por("fl", q.espelhado ? 1 : 0);
    return r;
}

bool numero(const Valor& v, double max) { return JS::finito(v) && std::abs(v.real()) <= max; }
bool curto(const Valor& v) { return v.eh_texto() && v.vista().size() <= NOME_MAX; }

// A player's game may send what it likes: only what can be drawn comes through.
bool presta(const Valor& e) {
    // Place is required, the rest may be missing but not be wrong. NaN and infinity fail in
    // numero, which keeps them out of positions and scales.
    if (!e.eh_dic() || !numero(e["x"], LONGE_DEMAIS) || !numero(e["y"], LONGE_DEMAIS)) return false;
    for (const char* chave : {"e", "ox", "oy", "al"})
        if (!e[chave].nulo() && !numero(e[chave], RegrasDoPet::ESCALA_MAX)) return false;
    for (const char* chave : {"d", "an"})
        if (!e[chave].nulo() && !curto(e[chave])) return false;
    // Whatever is not "i" is taken for an actor and needs its "c"; mostrar makes the same choice.
    return curto(e[e["k"].vista() == "i" ? "f" : "c"]);
}

bool direcao(std::string_view d) { return d == "left" || d == "right" || d == "up" || d == "down"; }

}  // namespace

void PetsOutros::mandar(double dt) {
    // 5 hz sends every 0.2 s. Less than 1 counts as 1, which also keeps the division away from
    // zero.
    if ((desde_ += dt) < 1 / std::max(1.0, regras().hz)) return;
    desde_ = 0;
    const Valor l = lista();
    for (const Companheiro* c : jogo_.companheiros)
        if (c->grupo_ve() && l.tamanho() < regras().maximo)
            if (const Valor e = entrada(*c); !e.nulo()) l.juntar(e);
    // After the last companion is gone one empty list still goes out, so that the receivers take
    // it down at once; then there is silence.
    if (!l.vazio() || havia_) jogo_.apoio->enviar("pets", dic({{"l", l}}));
    havia_ = !l.vazio();
}

void PetsOutros::receber(const Valor& p, std::string_view de) {
    Dono& d = donos_[std::string(de)];
    d.em = JS::agora();
    // Each list replaces the one before as a whole, and our own maximum holds for it, whatever its
    // sender's is.
    d.alvo.clear();
    for (const Valor& e : p["l"].elementos())
        if (d.alvo.size() < regras().maximo && presta(e)) d.alvo.push_back(e);
}

void PetsOutros::largar(Dono& d, size_t desde) {
    // A slot may be empty: ator leaves it so when the cid is unknown.
    for (size_t i = desde; i < d.nos.size(); ++i)
        if (d.nos[i]) d.nos[i]->liberar();
    d.nos.resize(std::min(d.nos.size(), desde));
}

void PetsOutros::ao_quadro(double dt) {
    if (!regras().ativo) return;
    mandar(dt);
    for (auto it = donos_.begin(); it != donos_.end();) {
        Dono& d = it->second;
        if (d.alvo.empty() || JS::agora() - d.em > regras().some_ms) {
            largar(d);
            it = donos_.erase(it);
            continue;
        }
        // While the sender himself is not drawn his companions are not either, but his list stays,
        // so they return with him.
        jogo_.outros->ator(it->first) ? mostrar(d, dt) : largar(d);
        ++it;
    }
}

void PetsOutros::mostrar(Dono& d, double dt) {
    // Surplus nodes are released before the resize; new slots start empty, and ator or figura
    // fills them.
    largar(d, d.alvo.size());
    d.nos.resize(d.alvo.size());
    for (size_t i = 0; i < d.alvo.size(); ++i)
        d.alvo[i]["k"].vista() == "i" ? figura(d.nos[i], d.alvo[i]) : ator(d.nos[i], d.alvo[i], dt);
}

void PetsOutros::ator(Ref<Visual>& no, const Valor& e, double dt) {
    const std::string_view cid = e["c"].vista();
    const Vec2 onde = ponto_de(e);
    auto* a = dynamic_cast<Ator*>(no.get());
    // Another cid in this slot means another companion: the old node goes, and the new one starts
    // on the spot instead of gliding there.
    if (!a || a->cid() != cid) {
        if (no) no->liberar();
        no = {};
        if (!Ator::existe(cid)) return;
        a = &jogo_.cena().objetos->criar<Ator>(cid);
        a->posicao = onde;
        no = *a;
    }
    const Vec2 falta = onde - a->posicao;
    // Covers a share of what is left: a frame of 20 ms goes a fifth of the way, one of 100 ms or
    // more arrives. Beyond 200 px it jumps.
    a->posicao =
        falta.comprimento() > SALTO_PX ? onde : a->posicao + falta * std::min(1.0, dt * 1000 / ALCANCA_MS);
    if (direcao(e["d"].vista())) a->dir = e["d"].texto();
    const std::string anim = e["an"].texto("idle");
    // Only what stands before a colon is played; without one find gives npos and the whole name
    // stays.
    a->tocar(anim.substr(0, anim.find(':')));
    // presta lets through numbers that are no opacity, hence the clamp.
    a->opacidade = std::clamp(JS::nz(e["al"], Valor(1)).real(), 0.0, 1.0);
    if (a->sprite() && e["e"].real() > 0) a->sprite()->escala = {e["e"].real(), e["e"].real()};
}

void PetsOutros::figura(Ref<Visual>& no, const Valor& e) {
    // The cast also fails for an Ator left in this slot, which is then replaced.
    auto* s = dynamic_cast<Sprite*>(no.get());
    if (!s) {
        if (no) no->liberar();
        s = &jogo_.cena().objetos->criar<Sprite>();
        no = *s;
    }
    s->textura = Efeitos::textura(e["f"].vista());
    s->posicao = ponto_de(e);
    s->ancora = {JS::nz(e["ox"], Valor(0.5)).real(), JS::nz(e["oy"], Valor(0.5)).real()};
    s->escala = Vec2(1, 1) * JS::ou(e["e"], 1.0);
    s->espelhada = JS::v(e["fl"]);
}
