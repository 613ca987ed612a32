/*
 * Admits an administrator's request in three steps, login, right and command, and gives the
 * registered handlers what they share: log lines, notices to players, throwing someone out.
 * Handlers are found by the text in m["t"], so they must have been added before a request for them
 * arrives. News about edited tables goes out in a coroutine bound to `vida_`, so that a full
 * server is told in portions.
 */
#include "servidor/admin/admin_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/js.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "servidor/banco/banco.h"
#include "servidor/rede/presentes.h"
#include "servidor/rede/resultado.h"

namespace {

constexpr size_t TIPO_NO_REGISTRO = 40;
constexpr int PELO_ADMINISTRADOR = 4012;
// Each of them asks for tables of some hundred kilobytes.
constexpr size_t DE_UMA_VEZ = 50;
constexpr double ENTRE_GRUPOS_S = 0.1;

}  // namespace

Resposta AdminServidor::tratar(const Conexao::Ref& cx, const Valor& m) {
    if (!cx->conta) return recusa("Entre na conta primeiro.");
    const std::string tipo = JS::texto(m["t"]);
    // Checked before the command is looked up, so an attempt with an unknown command is logged
    // too. The type is the client's own text, hence the cut to 40.
    if (!cx->manda()) {
        banco_.registrar("seguranca:admin-negado", cx->conta_id(), cx->ip,
                         texto::primeiros(tipo, TIPO_NO_REGISTRO));
        return recusa("Só o administrador.");
    }
    const auto it = comandos_.find(tipo);
    return it == comandos_.end() ? recusa("Comando desconhecido.") : it->second(cx, m);
}

// A null Valor means "go on"; `muda_heroi` returns anything else as the answer. An id that is no
// whole number is looked up as 0.
Valor AdminServidor::recusar_apagado(const Valor& id) {
    const Valor apagado =
        banco_.valor("SELECT apagado FROM personagens WHERE id = ?", {inteiro(id).value_or(0)});
    return JS::v(apagado) ? recusa("Este personagem foi apagado: nada muda nele.") : Valor();
}

const std::vector<Conexao::Ref>& AdminServidor::online() const { return presentes_.todos(); }

bool AdminServidor::joga(int64_t pers_id) const {
    const Conexao::Ref dele = presentes_.do_personagem(pers_id);
    return dele && !dele->fechando;
}

void AdminServidor::registrar(std::string_view tipo, const Conexao::Ref& cx, const std::string& detalhe) {
    banco_.registrar(tipo, cx->conta_id(), {}, detalhe);
}

void AdminServidor::dizer(int64_t pers_id, const std::string& texto) {
    if (const Conexao::Ref dele = presentes_.do_personagem(pers_id))
        rede_.avisar(dele, "aviso", dic({{"texto", texto}}));
}

void AdminServidor::derrubar(const Conexao::Ref& cx, const std::string& texto) {
    if (acabar_ausencia) acabar_ausencia(cx);
    // The notice must go out while the connection still stands.
    rede_.avisar(cx, "aviso", dic({{"texto", texto}}));
    rede_.derrubar(cx->id, texto, PELO_ADMINISTRADOR);
}

void AdminServidor::avisar_tabelas(const Valor& arquivos) {
    if (!arquivos.vazio()) laco().iniciar(vida_, avisar_aos_poucos(arquivos));
}

Tarefa<void> AdminServidor::avisar_aos_poucos(Valor arquivos) {
    const Valor aviso = dic({{"arquivos", arquivos}});
    // A copy, because `online` gives a reference to a list that may change while the loop waits
    // between groups.
    const std::vector<Conexao::Ref> todos = online();
    for (size_t i = 0; i < todos.size(); i += DE_UMA_VEZ) {
        // With 120 players, 50 are told at once, 50 after 0.1 s and the last 20 after 0.2 s.
        if (i > 0) co_await espera(ENTRE_GRUPOS_S);
        const auto grupo = todos.begin() + static_cast<ptrdiff_t>(i);
        rede_.avisar({grupo, grupo + static_cast<ptrdiff_t>(std::min(DE_UMA_VEZ, todos.size() - i))},
                     "dados:mudou", aviso);
    }
}

std::string AdminServidor::autor(const Conexao::Ref& cx) {
    return cx->conta->email.empty() ? JS::texto(cx->conta_id()) : cx->conta->email;
}

std::optional<int64_t> AdminServidor::inteiro(const Valor& v) {
    const double n = JS::num(v);
    if (!std::isfinite(n) || std::floor(n) != n) return {};
    // The way through Valor holds a huge number within the 64-bit range, where a plain cast would
    // be undefined.
    return Valor(n).inteiro();
}
