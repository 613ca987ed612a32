// What people say who give quests, and what one may answer them.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/cartao_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

using namespace kit;

namespace {

constexpr double PACIENCIA_S = 15;  // for the server's answer

std::vector<std::string> falas(const Valor& escritas, std::string se_nenhuma) {
    std::vector<std::string> r;
    for (const Valor& f : escritas.elementos()) r.push_back(JS::texto(f));
    if (r.empty()) r.push_back(std::move(se_nenhuma));
    return r;
}

// Adds up what each level from his own to the one before `nivel` costs and takes off what he has
// gathered. At level 3 with 50 XP and a goal of 5 that is xp_nivel(3) + xp_nivel(4) - 50. Once he
// has reached the level the loop adds nothing and the sum is cut off at 0.
double xp_ate(double nivel) {
    const double tem = estado().nivel();
    double falta = -estado().character["xp"].real();
    for (double n = tem; n < nivel; ++n) falta += RegrasCombate::xp_nivel(n);
    return std::max(0.0, falta);
}

// For who is too young for the next one.
Rico volte_no_nivel(const Valor& q) {
    const double nivel = JS::ou(q["nivel"], 1.0);
    return colorido(TITULO, negrito(marcado("Próxima missão: %s", q["nome"]))) +
           colorido(APAGADO, marcado("  Nv %s", nivel)) +
           marcado(
               "\nVolte no nível %s (você está no %s; %{falta|faltam} %s XP). Derrote monstros e faça outras "
               "missões para subir.",
               nivel, estado().nivel(), fmt(xp_ate(nivel)));
}

}  // namespace

// False means that nothing was opened: there is no HUD yet, or `n.quest` names nobody who gives
// quests.
bool MissoesCliente::falar(const ConversaNpc& n) {
    if (!jogo_.hud() || pessoa(n.quest).nulo()) return false;
    conversar(n, 0);
    return true;
}

// Asks do_npc anew at each call and shows only one thing: a finished quest before an offer, an
// offer before one under way, and plain talk last. `oferta` counts how often he asked for another
// one.
void MissoesCliente::conversar(ConversaNpc n, size_t oferta) {
    const DoNpc tem = do_npc(n.quest);
    const Valor quem = pessoa(n.quest);
    if (JS::v(quem["nome"])) n.nome = quem["nome"].texto();
    n.falas.clear(), n.botoes.clear();
    // Copied once the old lines and buttons are gone. The buttons carry this copy on, so a
    // conversation opened again starts bare instead of piling up what was added below.
    const ConversaNpc base = conversa_ = n;
    JanelasHud& janelas = *jogo_.hud()->janelas;
    const auto mostrar = [&](const Valor& q) {
        jogo_.hud()->conversa->abrir(n, [&janelas, q](Coluna& em) { cartao_da_missao(em, janelas, q); });
    };

    if (!tem.prontas.empty()) {
        const Valor q = tem.prontas.front();
        n.falas = falas(q["falaFim"], "Muito bem! Aqui está o combinado.");
        n.botoes = {{"ENTREGAR", [this, base, q] { responder(base, q["id"].texto(), true); }, true}};
        return mostrar(q);
    }
    if (!tem.disponiveis.empty()) {
        // The count may run past the end and wraps round: of three offers, 2 shows the last one
        // and 3 the first again.
        const Valor q = tem.disponiveis[oferta % tem.disponiveis.size()];
        n.falas = falas(q["falaInicio"], JS::ou(q["desc"], "..."));
        n.botoes = {{"ACEITAR", [this, base, q] { responder(base, q["id"].texto(), false); }, true}};
        if (tem.disponiveis.size() > 1)
            n.botoes.push_back({"OUTRA MISSÃO", [this, base, oferta] { conversar(base, oferta + 1); }});
        return mostrar(q);
    }
    if (!tem.ativas.empty()) {
        const Valor q = tem.ativas.front();
        n.falas = falas(q["falaAndamento"], "Ainda falta um pouco. Volte quando terminar.");
        return mostrar(q);
    }
    // Who keeps a counter has said his piece there.
    if (JS::v(quem["falas"]) || !dados().obter("dialogues")["npcs"].tem(n.cid))
        n.falas =
            falas(quem["falas"], "Por agora não tenho nada para você. Volte quando estiver mais forte.");
    jogo_.hud()->conversa->abrir(n, tem.por_nivel.empty() ? Rico() : volte_no_nivel(tem.por_nivel.front()));
}

// An empty text from entregar or aceitar means that the request went out; any other is the reason
// for a refusal, and then nobody waits for an answer.
void MissoesCliente::responder(const ConversaNpc& n, const std::string& id, bool entrega) {
    const std::string nao = entrega ? entregar(id) : aceitar(id);
    if (!nao.empty()) return jogo_.negar(frase("Missão: %s.", nao));
    iniciar(continuar(n, id, entrega));
}

// He has more to say as soon as the server has agreed.
Tarefa<void> MissoesCliente::continuar(ConversaNpc n, std::string id, bool entregou) {
    // `n` and `id` are the coroutine's own copies, since it goes on after responder has returned.
    // The clock counts milliseconds, hence the 1000. When the time is up it continues just as
    // after an answer, with whatever do_npc tells by then.
    const Monotonico desde = laco().agora();
    while (pedindo(id) && static_cast<double>(laco().agora() - desde) < PACIENCIA_S * 1000)
        co_await espera(0.05);
    if (jogo_.hud()->conversa->aberto()) co_return;  // he speaks to somebody else
    const DoNpc tem = do_npc(n.quest);
    // After a delivery another finished quest opens the conversation again too; after accepting
    // only a further offer does.
    if (!tem.disponiveis.empty() || (entregou && !tem.prontas.empty())) conversar(n, 0);
}
