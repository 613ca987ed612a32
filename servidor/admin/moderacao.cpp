/*
 * Registers the administrators' moderation commands and carries them out. Ids, texts and durations
 * from a request pass through small helpers that turn them into a number, a shortened text or an
 * end time. Where a command changes the database, that comes first, and a failure there returns a
 * refusal before anybody is told or disconnected; the log entry comes last. An end time of null
 * means a ban for ever, but for a mute it means that the mute is lifted.
 */
#include "servidor/admin/moderacao.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/valores/json.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/datas.h"
#include "servidor/banco/registros.h"
#include "servidor/ficha/mexer.h"
#include "servidor/rede/resultado.h"

namespace {

// Caps an end time just below 2^53 (about 9.007e15), so that a huge duration still fits an int64_t
// and stays exact as a double.
constexpr double SEMPRE = 9e15;
constexpr size_t MOTIVO_MAX = 200, NOTA_DENUNCIA_MAX = 300, NOTA_REPORTE_MAX = 500, NOTA_NO_REGISTRO = 200;
constexpr size_t TIPO_MAX = 40;
constexpr double REGISTROS = 100, REGISTROS_MAX = 500;

constexpr const char* SEM_CONTA = "Conta não encontrada.";

// What cannot be read as an integer becomes 0, so as long as no row has that id, a malformed
// request ends in the same refusal as an unknown one.
int64_t id_de(const Valor& v) { return AdminServidor::inteiro(v).value_or(0); }

// Null when there is none.
Valor cortado(const Valor& v, size_t maximo) {
    if (!JS::v(v)) return {};
    return texto::primeiros(JS::texto(v), maximo);
}

// When something ends that lasts so long from now; null when it has no end.
Valor fim_de(const Valor& quanto, double unidade_ms) {
    // Two hours give now + 7,200,000 ms. Zero, a negative number and anything that is no finite
    // number give null, and the caller decides what null means.
    const double n = JS::num(quanto);
    if (!std::isfinite(n) || n <= 0) return {};
    return static_cast<int64_t>(std::min(JS::agora() + n * unidade_ms, SEMPRE));
}

// A text "spam" gives ": spam". Without a text the result is `senao`, which callers set to "."
// where the sentence would otherwise end without a stop.
std::string depois_de_dois_pontos(const Valor& t, const char* senao = "") {
    return JS::v(t) ? ": " + JS::texto(t) : senao;
}

}  // namespace

// The handlers hold `this`, so this object must live for as long as `admin` can call them.
Moderacao::Moderacao(AdminServidor& admin, Banco& banco, RedeServidor& rede, const Mexer& mex)
    : admin_(admin), banco_(banco), rede_(rede), mex_(mex) {
    using Cx = const Conexao::Ref&;
    admin.comando("admin:banir", [this](Cx cx, const Valor& m) { return banir(cx, m); });
    admin.comando("admin:desbanir", [this](Cx cx, const Valor& m) { return desbanir(cx, m); });
    admin.comando("admin:expulsar", [this](Cx cx, const Valor& m) { return expulsar(cx, m); });
    admin.comando("admin:silenciar", [this](Cx cx, const Valor& m) { return silenciar(cx, m); });
    admin.comando("admin:denuncias", [this](Cx, const Valor& m) { return denuncias(m); });
    admin.comando("admin:denuncia:resolver", [this](Cx cx, const Valor& m) { return resolver(cx, m); });
    admin.comando("admin:reportes", [this](Cx, const Valor& m) { return reportes(m); });
    admin.comando("admin:reporte:marcar", [this](Cx cx, const Valor& m) { return marcar(cx, m); });
    admin.comando("admin:registros", [this](Cx, const Valor& m) { return registros(m); });
}

// SQLite counts the rows an UPDATE matches, even when their values stay the same. Doing something
// twice therefore succeeds, and false means an error or that no row fits. The count must be read
// right after the statement, before another one changes it.
bool Moderacao::mudou(const char* sql, const std::vector<Valor>& valores) {
    return banco_.executar(sql, valores) && banco_.mudancas() > 0;
}

// "conta 17 (Lia, Rui)": an account is known by its heroes.
std::string Moderacao::conta_por_extenso(int64_t id) const {
    // Over no rows `group_concat` gives null, which becomes "sem personagem". Deleted heroes are
    // left out, so an account that has nothing else reads "conta 17 (sem personagem)".
    const Valor nomes = banco_.valor(
        "SELECT group_concat(nome, ', ') FROM personagens WHERE contaId = ? AND apagado = 0", {id});
    return frase("conta %d (%s)", id, nomes.texto("sem personagem"));
}

Valor Moderacao::banir(const Conexao::Ref& cx, const Valor& m) {
    const int64_t id = id_de(m["contaId"]);
    // Read before anything is written: the row shows whether the account exists, whether it
    // belongs to an administrator, who cannot be banned, and whether it is a guest's, which
    // decides what happens to its sessions.
    const Valor conta = banco_.linha("SELECT admin, convidado FROM contas WHERE id = ?", {id});
    if (conta.nulo()) return recusa(SEM_CONTA);
    if (JS::v(conta["admin"])) return recusa("Não dá para banir um administrador.");

    // Missing or zero hours give null here, which bans for ever.
    const Valor ate = fim_de(m["horas"], HORA_MS);
    const std::string motivo = JS::ou(cortado(m["motivo"], MOTIVO_MAX), "sem motivo informado");
    // The ban and the change to the sessions are stored together or not at all. Otherwise a banned
    // account could keep its old sessions, or lose them without being banned.
    const bool ok = banco_.transacao([&] {
        // A guest's session gets its whole length again, counted from the end of the ban. Created
        // on day 0 and expiring on day 30, with a ban until day 10, it now expires on day 40. MAX
        // keeps it from getting shorter. A ban without end counts as 0 in the sum, which leaves
        // the expiry as it was.
        return banco_.executar("UPDATE contas SET bloqueado = 1, banAte = ?, banMotivo = ? WHERE id = ?",
                               {ate, motivo, id}) &&
               // A guest has nothing but his session to come back with when the ban is over.
               (JS::v(conta["convidado"])
                    ? banco_.executar("UPDATE sessoes SET expira = MAX(expira, ? + expira - criado) "
                                      "WHERE contaId = ?",
                                      {JS::nz(ate, 0), id})
                    : banco_.executar("DELETE FROM sessoes WHERE contaId = ?", {id}));
    });
    if (!ok) return recusa("Erro no servidor.");
    const std::string aviso =
        "Sua conta foi banida" + (ate.nulo() ? "" : " até " + data_para_jogador(ate.real())) + ": " + motivo;
    // Lines are closed after the ban is stored. The search is by account over all connections, so
    // it also finds those that have no character in the world.
    for (const Conexao::Ref& outra : rede_.conexoes())
        if (outra->conta && outra->conta->id == id) admin_.derrubar(outra, aviso);
    admin_.registrar("admin:banir", cx,
                     conta_por_extenso(id) + " " +
                         (ate.nulo() ? "para sempre" : "até " + data_para_jogador(ate.real())) + ": " +
                         motivo);
    return feito();
}

// The end and the reason are cleared along with the flag. Sessions that `banir` deleted do not
// come back. An account that was not banned also counts as found.
Valor Moderacao::desbanir(const Conexao::Ref& cx, const Valor& m) {
    if (!mudou("UPDATE contas SET bloqueado = 0, banAte = NULL, banMotivo = NULL WHERE id = ?",
               {id_de(m["contaId"])}))
        return recusa(SEM_CONTA);
    admin_.registrar("admin:desbanir", cx, conta_por_extenso(id_de(m["contaId"])));
    return feito();
}

// Closes one connection and stores nothing on the account, so by itself this does not keep the
// player from coming back.
Valor Moderacao::expulsar(const Conexao::Ref& cx, const Valor& m) {
    const Conexao::Ref outra = mex_.conexao_do(id_de(m["id"]));
    if (!outra) return recusa("Esse personagem não está online.");
    // Copied before the line is closed, because the log entry below still needs the name and the
    // character may be gone from the connection by then.
    const std::string nome = outra->pers->nome;
    const Valor motivo = cortado(m["motivo"], MOTIVO_MAX);
    admin_.derrubar(outra, "Você foi desconectado pelo administrador" + depois_de_dois_pontos(motivo, "."));
    admin_.registrar("admin:expulsar", cx,
                     "pers " + JS::texto(m["id"]) + " (" + nome + "): " + JS::texto(motivo));
    return feito();
}

Valor Moderacao::silenciar(const Conexao::Ref& cx, const Valor& m) {
    const int64_t id = id_de(m["contaId"]);
    // The UPDATE below also succeeds when it matches no row, so an unknown account has to be
    // noticed here.
    const Valor conta = banco_.linha("SELECT email FROM contas WHERE id = ?", {id});
    if (conta.nulo()) return recusa(SEM_CONTA);
    // Unlike in a ban, null lifts the mute: 0 minutes set `mudoAte` to NULL and the player is told
    // that he may speak again.
    const Valor ate = fim_de(m["minutos"], MINUTO_MS);
    // A reason sent while lifting a mute is dropped, so that none stays behind in `mudoMotivo`.
    const Valor motivo = ate.nulo() ? Valor() : cortado(m["motivo"], MOTIVO_MAX);
    if (!banco_.executar("UPDATE contas SET mudoAte = ?, mudoMotivo = ? WHERE id = ?", {ate, motivo, id}))
        return recusa("Erro no servidor.");

    const std::string aviso = ate.nulo()
                                  ? "Você pode falar no chat de novo."
                                  : "Você foi silenciado no chat até " + data_para_jogador(ate.real()) +
                                        depois_de_dois_pontos(motivo, ".");
    for (const Conexao::Ref& outra : admin_.online())
        if (outra->conta && outra->conta->id == id) rede_.avisar(outra, "aviso", dic({{"texto", aviso}}));
    admin_.registrar(
        "admin:silenciar", cx,
        conta_por_extenso(id) + " " +
            (ate.nulo() ? "liberada"
                        : texto_de_numero(JS::num(m["minutos"])) + " min: " + JS::texto(motivo)));
    return feito({{"ate", ate}});
}

Valor Moderacao::denuncias(const Valor& m) {
    const std::string estado = m["estado"].texto();
    // A state that is neither of the two known ones asks for all complaints: `todas` is then true
    // and the first half of the WHERE lets each row through. The LEFT JOIN keeps complaints whose
    // accused account no longer exists, with null in the columns about it.
    const bool todas = estado != "aberta" && estado != "resolvida";
    const Valor r = lista();
    for (const Valor& l :
         banco_.linhas("SELECT d.*, c.mudoAte AS alvoMudoAte, c.bloqueado, c.banAte FROM denuncias d "
                       "LEFT JOIN contas c ON c.id = d.alvoContaId "
                       "WHERE ? OR d.estado = ? ORDER BY d.id DESC LIMIT 300",
                       {todas, estado})) {
        l.por("provas", json_ou_nulo(l["provas"].vista()));
        l.por("alvoOnline", admin_.joga(l["alvoId"].inteiro()));
        r.juntar(l);
    }
    // Open complaints are counted over the whole table, so the number can be higher than the rows
    // sent, which are filtered and end at 300.
    return dic({{"denuncias", r},
                {"abertas", banco_.valor("SELECT COUNT(*) FROM denuncias WHERE estado = 'aberta'")}});
}

Valor Moderacao::resolver(const Conexao::Ref& cx, const Valor& m) {
    const Valor nota = cortado(m["nota"], NOTA_DENUNCIA_MAX);
    // The state the complaint had is not asked for. Resolving it again overwrites who did it,
    // when, and the note.
    if (!mudou("UPDATE denuncias SET estado = 'resolvida', resolvidoPor = ?, resolvidoEm = ?, nota = ? "
               "WHERE id = ?",
               {AdminServidor::autor(cx), Banco::agora(), nota, id_de(m["id"])}))
        return recusa("Denúncia não encontrada.");
    admin_.registrar("admin:denuncia", cx,
                     "denúncia " + JS::texto(m["id"]) + " resolvida" +
                         depois_de_dois_pontos(cortado(nota, NOTA_NO_REGISTRO)));
    return feito();
}

Valor Moderacao::reportes(const Valor& m) {
    const std::string estado = m["estado"].texto(), tipo = m["tipo"].texto();
    // The two filters work apart from each other: an unknown state or kind switches off its own
    // condition and leaves the other in force.
    const bool um_estado = estado == "aberto" || estado == "corrigido",
               um_tipo = tipo == "bug" || tipo == "melhoria";
    const Valor r = lista(), abertos = dic(), corrigidos = dic();
    for (const Valor& l : banco_.linhas("SELECT * FROM reportes WHERE (? OR estado = ?) AND (? OR tipo = ?) "
                                        "ORDER BY id DESC LIMIT 500",
                                        {!um_estado, estado, !um_tipo, tipo})) {
        l.por("onde", json_ou_nulo(l["onde"].vista()));
        r.juntar(l);
    }
    // Totals by kind, over the whole table whatever was filtered above. Three open bugs give
    // {"bug": 3} in `abertos`; a kind without rows is missing there rather than 0. Any state but
    // "aberto" is put under `corrigidos`.
    for (const Valor& l :
         banco_.linhas("SELECT tipo, estado, COUNT(*) n FROM reportes GROUP BY tipo, estado"))
        (l["estado"].vista() == "aberto" ? abertos : corrigidos).por(l["tipo"].vista(), l["n"]);
    return dic({{"reportes", r}, {"abertos", abertos}, {"corrigidos", corrigidos}});
}

Valor Moderacao::marcar(const Conexao::Ref& cx, const Valor& m) {
    const int64_t id = id_de(m["id"]);
    // Anything but "aberto" marks the report as corrected, also a missing state.
    const bool reabrir = m["estado"].vista() == "aberto";
    const Valor nota = cortado(m["nota"], NOTA_REPORTE_MAX);
    // Reopening clears who corrected it and when, but leaves the stored note alone. A note sent
    // along with it goes to the log, not into the table.
    const bool achou =
        reabrir ? mudou(
                      "UPDATE reportes SET estado = 'aberto', resolvidoPor = NULL, resolvidoEm = NULL WHERE "
                      "id = ?",
                      {id})
                : mudou(
                      "UPDATE reportes SET estado = 'corrigido', resolvidoPor = ?, resolvidoEm = ?, nota = ? "
                      "WHERE id = ?",
                      {AdminServidor::autor(cx), Banco::agora(), nota, id});
    if (!achou) return recusa("Reporte não encontrado.");
    admin_.registrar("admin:reporte", cx,
                     "reporte " + std::to_string(id) + " → " + (reabrir ? "aberto" : "corrigido") +
                         depois_de_dois_pontos(cortado(nota, NOTA_NO_REGISTRO)));
    return feito();
}

Valor Moderacao::registros(const Valor& m) {
    const double maximo = JS::ou(dados().obter("servidor")["seguranca"]["adminRegistrosMax"], REGISTROS_MAX);
    const double pedido = std::trunc(JS::num(m["limite"]));
    const double limite = std::isfinite(pedido) && pedido != 0 ? pedido : REGISTROS;
    const std::string tipo(texto::primeiros(m["tipo"].vista(), TIPO_MAX));
    const Valor r = lista();
    // Examples with a maximum of 500: 0 or no number gives 100, 900 gives 500, and -5 gives 1. The
    // upper bound is kept at 1 or more because `std::clamp` is undefined when its bounds are
    // reversed.
    const auto quantos = static_cast<int64_t>(std::clamp(limite, 1.0, std::max(1.0, maximo)));
    Registros todos(banco_);
    // With `conta` in the request the rows are those of one account; without it, the latest of
    // them all.
    for (const Valor& l : m["conta"].nulo() ? todos.ultimos(tipo, quantos)
                                            : todos.da_conta(id_de(m["conta"]), tipo, quantos)) {
        // Looked up for each row, and null when the account is gone or the row belongs to none.
        l.por("email", banco_.valor("SELECT email FROM contas WHERE id = ?", {l["contaId"]}));
        r.juntar(l);
    }
    return dic({{"registros", r}});
}
