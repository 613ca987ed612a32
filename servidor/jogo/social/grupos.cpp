/*
 * Keeps the parties in grupos_ and, in de_quem_, the way from a character to his party; joining
 * and removal change both, and the other methods rely on their agreement. Requests check who asks,
 * change the party and tell its members through contar. Life, steps, coming and going only mark it
 * as sujo, and the next tick sends one message for all of it. tirar is the one way out for a
 * single member, whether he leaves, is expelled or stays away too long.
 */
#include "servidor/jogo/social/grupos.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr double QUADRA = 64;  // px: a shorter step is not worth telling
constexpr const char* LOOTS[] = {"ultimo", "lider", "aleatorio", "sequencia"};
constexpr const char* OUTRO_LADO = "Zavivu e Rerez nunca formam grupo.";

size_t max_membros() {
    return static_cast<size_t>(JS::ou(dados().obter("servidor")["social"]["grupo"]["max"], 6.0));
}
double max_fora_ms() {
    return JS::ou(dados().obter("servidor")["social"]["grupo"]["offlineMinutos"], 10.0) * MINUTO_MS;
}

// Life and mana as his game shows them to him: for the bars of the party, and for nothing else.
struct Sinais {
    double hp = 0, max = 1, mana = 0, mana_max = 1;
    // Lets vida see that nothing changed and stay quiet.
    bool operator==(const Sinais&) const = default;
};

// A number from the player's game, made fit to use: 57.6 becomes 58, -3 becomes the minimum, and
// so does what is no finite number.
double contado(const Valor& v, double minimo) {
    const double n = JS::num(v);
    return std::isfinite(n) ? std::clamp(JS::round(n), minimo, 1e9) : minimo;
}

}  // namespace

// The pointer goes into the vector, so it is good only until members are added or removed.
Grupos::Membro* Grupos::Vivo::achar(int64_t quem) {
    const auto it = std::ranges::find(membros, quem, &Membro::id);
    return it == membros.end() ? nullptr : &*it;
}

// Null for who is in no party. at() counts on de_quem_ never naming a party that has ended; the
// pointer stays good while other parties come and go, as the map does not move its entries.
Grupos::Vivo* Grupos::vivo(int64_t id) {
    const auto it = de_quem_.find(id);
    return it == de_quem_.end() ? nullptr : &grupos_.at(it->second);
}

// A copy for others to read, in which later changes do not show. Only seq reaches back to the
// living party.
std::optional<Grupo> Grupos::de(int64_t id) {
    const Vivo* g = vivo(id);
    if (!g) return {};
    Grupo r{.id = std::to_string(g->id),
            .lider = g->lider,
            .membros = {},
            .online = {},
            .loot = g->loot,
            .seq = {}};
    for (const Membro& m : g->membros) {
        r.membros.push_back(m.id);
        if (s_.presentes.do_personagem(m.id)) r.online.push_back(m.id);
    }
    // Holds the number of the party and not a pointer, so it may be called after the party has
    // ended and then gives 0. Otherwise it counts 0, 1, 2 and on, without wrapping at the number
    // of members.
    r.seq = [this, qual = g->id]() -> int64_t {
        const auto it = grupos_.find(qual);
        return it == grupos_.end() ? 0 : it->second.vez++;
    };
    return r;
}

bool Grupos::mesmo(int64_t a, int64_t b) const {
    const auto dele = de_quem_.find(a), do_outro = de_quem_.find(b);
    // Two characters without a party are not together.
    return dele != de_quem_.end() && do_outro != de_quem_.end() && dele->second == do_outro->second;
}

// --- what members are told ---

Valor Grupos::membro(const Membro& m) {
    const Valor r = dic({{"persId", m.id}, {"jid", "p" + std::to_string(m.id)}});
    const Conexao::Ref cx = s_.presentes.do_personagem(m.id);
    // The stored record is looked up only for who is offline; for the others the connection has
    // the current values.
    const Valor guardado = cx ? Valor() : s_.social->personagem(m.id);
    r.por("nome", cx ? Valor(cx->pers->nome) : JS::ou(guardado["nome"], Valor("?")));
    r.por("classe", cx ? Valor(cx->pers->classe) : guardado["classe"]);
    r.por("nivel", cx ? Valor(SocialServidor::nivel_de(cx)) : JS::ou(guardado["nivel"], Valor(1)));
    r.por("online", cx != nullptr);
    // Null until his game has sent its first social:vida, and the bars then go out as null instead
    // of as invented numbers.
    const Sinais* s = cx ? cx->estado_ou_nada<Sinais>() : nullptr;
    r.por("hp", s ? Valor(s->hp) : Valor()), r.por("hpMax", s ? Valor(s->max) : Valor());
    r.por("mana", s ? Valor(s->mana) : Valor()), r.por("manaMax", s ? Valor(s->mana_max) : Valor());
    const Presenca* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
    // He can be online and yet have no place in the world.
    const bool aqui = p && p->pos;
    r.por("mapa", aqui ? Valor(p->pos->mapa) : Valor());
    r.por("x", aqui ? Valor(JS::round(p->pos->x)) : Valor());
    r.por("y", aqui ? Valor(JS::round(p->pos->y)) : Valor());
    return r;
}

Valor Grupos::info(const Vivo& g) {
    const Valor membros = lista();
    for (const Membro& m : g.membros) membros.juntar(membro(m));
    return dic(
        {{"id", g.id}, {"lider", g.lider}, {"max", max_membros()}, {"loot", g.loot}, {"membros", membros}});
}

Valor Grupos::info(int64_t id) {
    const Vivo* g = vivo(id);
    return g ? info(*g) : Valor();
}

void Grupos::contar(Vivo& g) {
    // Cleared even when nobody is there to hear it; who comes back marks the party again through
    // entrou.
    g.sujo = false;
    std::vector<Conexao::Ref> aqui;
    for (const Membro& m : g.membros)
        if (Conexao::Ref cx = s_.presentes.do_personagem(m.id)) aqui.push_back(std::move(cx));
    if (!aqui.empty()) s_.rede.avisar(aqui, "grupo", dic({{"grupo", info(g)}}));
}

// A fingerprint of where everybody stands, for tick to compare. At x 130 and y 40 a member adds
// "map:2,1|", so small steps leave it the same. The bar is written for absent members too, which
// keeps the places of the others apart.
std::string Grupos::onde(const Vivo& g) const {
    std::string r;
    for (const Membro& m : g.membros) {
        const Conexao::Ref cx = s_.presentes.do_personagem(m.id);
        const Presenca* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
        if (p && p->pos)
            r += p->pos->mapa + ":" + std::to_string(std::lround(p->pos->x / QUADRA)) + "," +
                 std::to_string(std::lround(p->pos->y / QUADRA));
        r += "|";
    }
    return r;
}

// --- who belongs to it ---

Valor Grupos::aceitar(const Conexao::Ref& cx, const Valor& convite) {
    // Time has passed since the invitation, so what convidar checked is checked again here.
    const int64_t eu = cx->pers_id(), lider = convite["de"].inteiro();
    const std::string nome = convite["deNome"].texto();
    if (vivo(eu)) return recusa("Você já está num grupo: saia dele primeiro.");
    Vivo* g = vivo(lider);
    if (g && g->lider != lider) return recusa(frase("%s não é mais o líder do grupo.", nome));
    if (!g && !s_.presentes.do_personagem(lider)) return recusa(frase("%s não está mais online.", nome));
    if (g && g->membros.size() >= max_membros()) return recusa("O grupo está cheio.");
    // When there is no party yet, the one who invited stands for it alone, and the check of sides
    // is the same in both cases.
    const std::vector<Membro> ja = g ? g->membros : std::vector<Membro>{{.id = lider}};
    if (std::ranges::any_of(ja, [&](const Membro& m) { return s_.social->lados_opostos(m.id, eu); }))
        return recusa(frase("Esse grupo é do outro lado: %s", OUTRO_LADO));

    // Made only after the last refusal, so no party of one is left behind.
    if (!g) {
        g = &grupos_[++ultimo_];
        g->id = ultimo_, g->lider = lider, g->membros = ja;
        de_quem_[lider] = ultimo_;
    }
    g->membros.push_back({.id = eu});
    de_quem_[eu] = g->id;
    contar(*g);
    s_.banco.registrar(cx, "grupo:entrar", frase("%s no grupo de %s", cx->pers->nome, nome));
    return feito({{"grupo", info(*g)}});
}

// Undoes only the entry in de_quem_ and tells him. Whoever calls it takes care of the list of
// members.
void Grupos::soltar(int64_t id, const std::string& motivo) {
    de_quem_.erase(id);
    s_.social->avisar(id, "grupo", dic({{"grupo", Valor()}, {"motivo", motivo}}));
}

// The first in joining order who is online. menos is passed over even if he still counts as
// present.
int64_t Grupos::proximo_lider(const Vivo& g, int64_t menos) const {
    for (const Membro& m : g.membros)
        if (m.id != menos && s_.presentes.do_personagem(m.id)) return m.id;
    return 0;
}

void Grupos::tirar(int64_t id, const std::string& motivo) {
    Vivo* g = vivo(id);
    if (!g) return;
    // Off the list before contar, which therefore does not reach him; soltar sends him his own
    // message.
    std::erase_if(g->membros, [&](const Membro& m) { return m.id == id; });
    soltar(id, motivo);
    if (g->membros.size() <= 1) {
        // Copied because g points into the entry that is erased two lines on.
        const int64_t qual = g->id;
        for (const Membro& m : g->membros) soltar(m.id, "O grupo acabou.");
        grupos_.erase(qual);
        return;
    }
    if (g->lider == id) {
        const int64_t novo = proximo_lider(*g, id);
        // If nobody is online, the one who joined first leads. At least two are left here, so
        // front() exists.
        g->lider = novo ? novo : g->membros.front().id;
    }
    contar(*g);
}

// Who leaves the world keeps his place for a while, but not the lead.
void Grupos::saiu(int64_t id) {
    Vivo* g = vivo(id);
    if (!g) return;
    g->achar(id)->fora_desde = JS::agora();
    // Without anybody else online he keeps the lead after all.
    if (const int64_t novo = g->lider == id ? proximo_lider(*g, id) : 0) g->lider = novo;
    g->sujo = true;
}

void Grupos::entrou(int64_t id) {
    Vivo* g = vivo(id);
    if (!g) return;
    // Stops the clock of his absence. A lead that passed on meanwhile does not come back to him.
    g->achar(id)->fora_desde = 0;
    g->sujo = true;
}

void Grupos::tick() {
    const double antes_de = JS::agora() - max_fora_ms();
    // Collected first, because tirar changes the very lists that are being walked. If both members
    // of a pair are due, the first removal ends the party and the second finds none and does
    // nothing.
    std::vector<int64_t> sumidos;
    for (const auto& [id, g] : grupos_)
        for (const Membro& m : g.membros)
            if (m.fora_desde > 0 && m.fora_desde < antes_de) sumidos.push_back(m.id);
    for (const int64_t id : sumidos) tirar(id, "Ficou offline tempo demais.");
    for (auto& [id, g] : grupos_) {
        // Steps only mark the party, so moving, life and coming back within the same second make
        // one message.
        if (std::string agora = onde(g); agora != g.onde) g.onde = std::move(agora), g.sujo = true;
        if (g.sujo) contar(g);
    }
}

// --- requests ---

Valor Grupos::pedir_info(const Conexao::Ref& cx, const Valor&) {
    return dic({{"grupo", info(cx->pers_id())}});
}

Valor Grupos::convidar(const Conexao::Ref& cx, const Valor& m) {
    const Valor alvo = s_.social->alvo_de(m);
    const std::string nome = JS::ou(alvo["nome"], "Esse jogador");
    const Conexao::Ref outro = s_.presentes.do_personagem(alvo["id"].inteiro());
    if (!outro) return recusa(frase("%s não está online.", nome));
    if (outro == cx) return recusa("Você não pode convidar você mesmo.");
    // Who has no party may invite as well: it is founded when the other accepts.
    if (const Vivo* g = vivo(cx->pers_id())) {
        if (g->lider != cx->pers_id()) return recusa("Só o líder do grupo convida.");
        if (g->membros.size() >= max_membros()) return recusa("O grupo está cheio.");
    }
    if (vivo(outro->pers_id())) return recusa(frase("%s já está num grupo.", nome));
    if (s_.social->lados_opostos(cx->pers_id(), outro->pers_id()))
        return recusa(frase("%s é do outro lado: %s", nome, OUTRO_LADO));
    return s_.social->convidar("grupo", cx, outro);
}

Valor Grupos::sair(const Conexao::Ref& cx, const Valor&) {
    const Vivo* g = vivo(cx->pers_id());
    if (!g) return recusa("Você não está num grupo.");
    // Logged first, since g may be gone after tirar.
    s_.banco.registrar(cx, "grupo:sair", frase("%s (grupo %d)", cx->pers->nome, g->id));
    tirar(cx->pers_id(), "Você saiu do grupo.");
    return feito();
}

// The result is either a number or the refusal, which the callers tell apart with eh_dic. A
// missing or broken id becomes 0 and is no member, and the leader cannot name himself.
Valor Grupos::conferir_lider(const Conexao::Ref& cx, const Valor& m, std::string_view so_o_lider) {
    Vivo* g = vivo(cx->pers_id());
    if (!g || g->lider != cx->pers_id()) return recusa(so_o_lider);
    const int64_t alvo = SocialServidor::inteiro(m["persId"]).value_or(0);
    if (alvo == cx->pers_id() || !g->achar(alvo)) return recusa("Essa pessoa não está no seu grupo.");
    return alvo;
}

Valor Grupos::expulsar(const Conexao::Ref& cx, const Valor& m) {
    const Valor alvo = conferir_lider(cx, m, "Só o líder do grupo expulsa.");
    if (alvo.eh_dic()) return alvo;
    s_.banco.registrar(cx, "grupo:expulsar", frase("%s tirou %d", cx->pers->nome, alvo));
    tirar(alvo.inteiro(), frase("%s tirou você do grupo.", cx->pers->nome));
    return feito();
}

Valor Grupos::passar_lider(const Conexao::Ref& cx, const Valor& m) {
    const Valor alvo = conferir_lider(cx, m, "Só o líder passa a liderança.");
    if (alvo.eh_dic()) return alvo;
    // Cannot be null: conferir_lider has just found him leading it.
    Vivo& g = *vivo(cx->pers_id());
    g.lider = alvo.inteiro();
    contar(g);
    s_.banco.registrar(cx, "grupo:lider", frase("%s → %d", cx->pers->nome, alvo));
    return feito();
}

Valor Grupos::escolher_loot(const Conexao::Ref& cx, const Valor& m) {
    Vivo* g = vivo(cx->pers_id());
    if (!g || g->lider != cx->pers_id()) return recusa("Só o líder escolhe o tipo de saque.");
    const std::string modo = m["modo"].texto();
    if (std::ranges::find(LOOTS, modo) == std::end(LOOTS)) return recusa("Tipo de saque desconhecido.");
    // The turn starts again at 0 with each choice, even if the mode is the same as before.
    g->loot = modo, g->vez = 0;
    contar(*g);
    s_.banco.registrar(cx, "grupo:loot", frase("%s: %s (grupo %d)", cx->pers->nome, modo, g->id));
    return feito({{"loot", modo}});
}

Valor Grupos::vida(const Conexao::Ref& cx, const Valor& m) {
    Sinais s{.hp = contado(m["hp"], 0),
             .max = contado(m["max"], 1),
             .mana = contado(m["mana"], 0),
             .mana_max = contado(m["manaMax"], 1)};
    // Never more than the maximum: 150 of 120 is kept as 120.
    s.hp = std::min(s.hp, s.max), s.mana = std::min(s.mana, s.mana_max);
    const Sinais* antes = cx->estado_ou_nada<Sinais>();
    // Checked before storing, so that a repeated report does not make the party send anything. The
    // first report is always stored.
    if (antes && s == *antes) return feito();
    cx->estado<Sinais>() = s;
    if (Vivo* g = vivo(cx->pers_id())) g->sujo = true;
    return feito();
}
