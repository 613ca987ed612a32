/*
 * Queues the hero's hits, pushes, state ends and decoys and turns them into messages for the
 * server. Hits gather per monster and leave in numbered batches; the number comes back with the
 * server's answer, and por_contar uses it to tell which damage is still unanswered. quadro drives
 * the sending once a frame, while enviar_golpes may also be called out of turn and decoys go out
 * at once. What was told last is remembered, so that only changes are sent.
 */
#include "cliente/jogo/monstros/lotes.h"

#include <algorithm>
#include <array>

#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/monstros/estados.h"

namespace {

constexpr double LOTE_MS = 100, SEM_RESPOSTA_MS = 3000, EFEITOS_MS = 150, ISCA_MS = 250;
constexpr size_t LOTE_MAX = 80;
constexpr double CHAMA_MIN_MS = 200, CHAMA_MAX_MS = 1500;

const char* nome(Isca i) {
    switch (i) {
        case Isca::URSO:
            return "urso";
        case Isca::ISCA:
            return "isca";
        case Isca::PET:
            return "pet";
        case Isca::ULT:
            return "ult";
        default:
            return "";
    }
}

// The ends that the server was told of last.
struct Ditos {
    // Indexed by the number of the state itself, so each state's number must be lower than the
    // count of ESTADOS.
    std::array<double, std::size(ESTADOS)> ate{};
};

// Takes at most `quantos` from the front and leaves the rest in `de`, in order, for a later
// message.
template <class T>
Valor levar(std::vector<T>& de, size_t quantos) {
    const Valor r = lista();
    const size_t n = std::min(quantos, de.size());
    for (size_t i = 0; i < n; ++i) r.juntar(de[i]);
    de.erase(de.begin(), de.begin() + static_cast<ptrdiff_t>(n));
    return r;
}

}  // namespace

// Hits on one monster share an entry: each damage is kept, but of `srv` and the place only the
// latest. The id enters ordem_ only once, with the first hit.
void LotesDeGolpes::golpe(const Mob& m, double dano) {
    auto [e, nova] = fila_.try_emplace(m.sid);
    if (nova) ordem_.push_back(m.sid);
    e->second.d = m.srv;
    e->second.g.push_back(dano);
    e->second.onde = m.pos;
}

// Cuts the queue into messages of at most loteMax monsters, each with its own number: 170 monsters
// at 80 make batches of 80, 80 and 10. An empty queue sends nothing and uses up no number.
void LotesDeGolpes::enviar_golpes() {
    const auto max = static_cast<size_t>(
        dados().obter("servidor")["combate"]["loteMax"].inteiro(static_cast<int64_t>(LOTE_MAX)));
    for (size_t i = 0; i < ordem_.size(); i += max) {
        ++lote_;
        const Valor l = lista();
        for (size_t k = i; k < std::min(ordem_.size(), i + max); ++k) {
            const Entrada& e = fila_[ordem_[k]];
            const Valor golpes = lista();
            double soma = 0;
            for (const double g : e.g) golpes.juntar(g), soma += g;
            l.juntar(dic({{"id", ordem_[k]},
                          {"d", e.d},
                          {"g", golpes},
                          {"c", 0},
                          {"x", JS::round(e.onde.x)},
                          {"y", JS::round(e.onde.y)}}));
            // Remembered until por_contar sees an answer to this batch or a later one. Hits that
            // carry a text in `ch` are left out and count there only while they are queued.
            if (!e.d["ch"].eh_texto()) pendentes_[ordem_[k]].push_back({lote_, soma, JS::agora()});
        }
        const Valor d = dic({{"l", l}, {"k", lote_}});
        if (jogo_.furtividade->so_o_de_antes()) d.por("antes", 1);
        rede().mandar("mob:golpes", d);
    }
    fila_.clear(), ordem_.clear();
}

// Also forgets: batches up to `lote` are answered, and those older than SEM_RESPOSTA_MS are given
// up. With 30 in batch 4, 20 in batch 5 and 10 still queued, an answer to batch 4 leaves 20 + 10 =
// 30.
double LotesDeGolpes::por_contar(std::string_view sid, int64_t lote) {
    double resta = 0;
    const double agora = JS::agora();
    if (const auto p = pendentes_.find(sid); p != pendentes_.end()) {
        std::erase_if(p->second,
                      [&](const Pendente& x) { return x.lote <= lote || agora - x.em > SEM_RESPOSTA_MS; });
        for (const Pendente& x : p->second) resta += x.dano;
        if (p->second.empty()) pendentes_.erase(p);
    }
    if (const auto f = fila_.find(sid); f != fila_.end())
        for (const double g : f->second.g) resta += g;
    return resta;
}

void LotesDeGolpes::empurrao(const Mob& m, Vec2 para, double ms) {
    empurroes_.push_back(
        dic({{"id", m.sid}, {"x", JS::round(para.x)}, {"y", JS::round(para.y)}, {"ms", JS::round(ms)}}));
}

void LotesDeGolpes::isca(Isca tipo, Vec2 onde, Chama c) {
    const double agora = JS::agora();
    double& em = iscas_[tipo];
    // The limit holds for each kind of decoy apart. A dropped report is not made up for later, so
    // the caller has to go on reporting while the decoy lasts.
    if (agora - em < ISCA_MS) return;
    em = agora;
    const Valor d = dic({{"x", JS::round(onde.x)},
                         {"y", JS::round(onde.y)},
                         {"ms", JS::round(std::clamp(c.ms, CHAMA_MIN_MS, CHAMA_MAX_MS))}});
    if (tipo != Isca::CLONE)
        d.por("k", nome(tipo)), d.por("r", JS::round(c.raio)), d.por("p", JS::round(c.provoca_ms));
    rede().mandar("mob:isca", d);
}

void LotesDeGolpes::isca_fim(Isca tipo) {
    // Without a report there is nothing to end. Erasing the entry also lifts the time limit, so
    // the next decoy of this kind is reported at once.
    if (!iscas_.erase(tipo)) return;
    const Valor d = dic({{"fim", 1}});
    if (tipo != Isca::CLONE) d.por("k", nome(tipo));
    rede().mandar("mob:isca", d);
}

// Each new end of a state that the server must know of is told once.
void LotesDeGolpes::efeitos(const std::vector<Alvo>& mobs, double agora) {
    for (const Alvo& m : mobs) {
        // A pushed monster is passed over without touching `ditos`, so a state that outlasts the
        // push is still told afterwards.
        if (!m || m->caido() || !m->servidor() || m->empurrado_ate > agora) continue;
        auto& ditos = m->lembrar<Ditos>();
        Valor e;
        for (const RegraDeEstado& r : ESTADOS) {
            const double ate = r.srv.empty() ? 0 : m->estados.ate(r.estado);
            double& dito = ditos.ate[static_cast<size_t>(r.estado)];
            // States without a name for the server have the end 0 and drop out here. An end equal
            // to the one told last is no news; a prolonged one is.
            if (ate <= agora || ate == dito) continue;
            dito = ate;
            if (e.nulo()) e = dic({{"id", m->sid}});
            e.por(r.srv, JS::round(ate - agora));
            if (r.estado == Estado::Fraqueza) e.por("fraqN", m->estados[Estado::Fraqueza]);
        }
        if (!e.nulo()) efeitos_.push_back(e);
    }
    // What is queued stays so until the interval is over, and what exceeds one message waits for
    // the next.
    if (efeitos_.empty() || agora - efeitos_em_ <= EFEITOS_MS) return;
    efeitos_em_ = agora;
    rede().mandar("mob:efeito", dic({{"l", levar(efeitos_, ESTADOS_POR_MENSAGEM)}}));
}

void LotesDeGolpes::eu(double agora) {
    const bool morto = jogo_.vida->morto, escondido = jogo_.furtividade->escondido(),
               arte = jogo_.furtividade->arte();
    const double ms = escondido ? std::max(0.0, jogo_.furtividade->ate() - agora) : 0;
    // A longer end is told too, a shorter rest is not.
    const std::string assinatura =
        std::to_string(morto) + std::to_string(arte) +
        (escondido ? std::to_string(static_cast<int64_t>(jogo_.furtividade->ate())) + jogo_.furtividade->por() : "");
    // The signature holds the end of the hiding and not the time left, which would differ in each
    // frame. dito_ starts empty and a signature has at least two digits, so the first call
    // reports.
    if (assinatura == dito_) return;
    dito_ = assinatura;
    const Valor d = dic({{"morto", morto}, {"furtivoMs", JS::round(ms)}});
    if (arte) d.por("inv", 1);
    if (escondido) d.por("por", jogo_.furtividade->por());
    rede().mandar("mob:eu", d);
}

void LotesDeGolpes::quadro(const std::vector<Alvo>& mobs) {
    const double agora = JS::agora();
    // A clock that was set back also lets the hits go; otherwise they would wait until it had
    // caught up with enviado_em_.
    if (agora - enviado_em_ >= dados().obter("servidor")["combate"]["loteMs"].real(LOTE_MS) ||
        agora < enviado_em_) {
        enviado_em_ = agora;
        enviar_golpes();
    }
    efeitos(mobs, agora);
    if (!empurroes_.empty())
        rede().mandar("mob:empurrar", dic({{"l", levar(empurroes_, EMPURROES_POR_MENSAGEM)}}));
    eu(agora);
}
