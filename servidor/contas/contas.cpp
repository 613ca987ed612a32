/*
 * Manages accounts and ties a connection to one of them: by registering, by password, as a guest
 * or with the token of an earlier session. These ways in end in `por`, which sets `cx->conta` and
 * `cx->token`; new sessions pass through `abrir` first, which stores only the token's hash.
 * Passwords are hashed on another thread, so `criar`, `entrar` and `converter` are coroutines, and
 * what they checked before a wait may have changed after it. `codigos_` holds the invitations that
 * `convites` gives out and that make a named address an administrator.
 */
#include "servidor/contas/contas.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/contas/prazos_da_conta.h"
#include "comum/texto.h"
#include "motor/arquivos/resumo.h"
#include "motor/tempo/laco.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/datas.h"
#include "servidor/contas/senha.h"
#include "servidor/rede/resultado.h"
#include "servidor/rede/tentativas.h"
#include "servidor/teste/modo_teste.h"

namespace {

constexpr double RETOMADAS_POR_LOGIN = 5;  // a game that lost its line comes back by itself
constexpr size_t BYTES_DO_TOKEN = 32, TOKEN_MAX = 100, BYTES_DO_CODIGO = 15;
constexpr double CIFRAS_DE_UMA_VEZ = 4;  // new passwords of one place: others wait for the same threads
// Wrong passwords for one account, from places where its owner never was.
constexpr double ERROS_DE_FORA = 30, JANELA_DE_ERROS = 10 * MINUTO_MS;

constexpr int CONVIDADOS_POR_VEZ = 25;  // takes some 15 ms
constexpr double ENTRE_CONVIDADOS_S = 0.5;

constexpr const char* EMAIL_EM_USO = "Já existe uma conta com esse e-mail.";
constexpr const char* LINK_DE_OUTRO =
    "O link não vale para este e-mail. Confira o e-mail, ou pegue o último link no registro do servidor.";
constexpr const char* MUITAS_CONTAS = "Muitas contas criadas daqui: tente mais tarde.";
constexpr const char* MUITAS_TENTATIVAS = "Muitas tentativas: espere um minuto.";
constexpr const char* ERRO_DE_LOGIN = "E-mail ou senha errados.";
constexpr const char* ERRO_DO_SERVIDOR = "Erro no servidor.";

struct Regras {
    size_t email_max, senha_min, senha_max;
};

Regras regras() {
    const Valor c = dados().obter("servidor")["conta"];
    // A negative length in the table becomes 0 here, since turning a negative double into `size_t`
    // is undefined.
    const auto tamanho = [&](const char* chave, double padrao) {
        return static_cast<size_t>(std::max(0.0, c[chave].real(padrao)));
    };
    return {tamanho("emailMax", 120), tamanho("senhaMin", 8), tamanho("senhaMax", 128)};
}

int voltas() {
    return static_cast<int>(std::clamp(dados().motor()["senha"]["iteracoes"].real(120000), 1000.0, 1e8));
}

// The form in which new addresses are stored and looked up: capitals or blanks around an address
// make no second account.
std::string email_de(const Valor& v) { return texto::minusculo(texto::aparado(JS::texto(v))); }

bool email_valido(std::string_view email) {
    if (texto::tamanho(email) > regras().email_max) return false;
    // Refuses the space and the control characters below it. The bytes of letters beyond ASCII are
    // negative or above the space, and pass.
    if (std::any_of(email.begin(), email.end(), [](char c) { return c >= 0 && c <= ' '; })) return false;
    const size_t arroba = email.find('@');
    if (arroba == email.npos || email.find('@', arroba + 1) != email.npos) return false;
    const size_t nome = texto::tamanho(email.substr(0, arroba));
    if (nome < 1 || nome > 64) return false;
    const std::string_view dominio = email.substr(arroba + 1);
    // One fitting dot is enough: `site.com` has 4 characters before it and 3 after, while `site.c`
    // has only 1 after and is refused.
    for (size_t ponto = dominio.find('.'); ponto != dominio.npos; ponto = dominio.find('.', ponto + 1)) {
        const size_t antes = texto::tamanho(dominio.substr(0, ponto));
        const size_t depois = texto::tamanho(dominio.substr(ponto + 1));
        if (antes >= 1 && antes <= 63 && depois >= 2 && depois <= 24) return true;
    }
    return false;
}

// The first rule that address or password break; empty when both are fine.
std::string recusar_cadastro(const std::string& email, const Valor& senha) {
    if (!email_valido(email)) return "E-mail inválido.";
    const Regras r = regras();
    const size_t n = texto::tamanho(senha.vista());
    if (senha.eh_texto() && n >= r.senha_min && n <= r.senha_max) return "";
    return "A senha precisa ter de " + std::to_string(r.senha_min) + " a " + std::to_string(r.senha_max) +
           " caracteres.";
}

std::string novo_token(size_t bytes = BYTES_DO_TOKEN) {
    // Base64 in the form that fits in a link: 32 bytes give 44 characters with one `=`, so 43
    // stay; the 15 bytes of a code give 20 without any.
    std::string t = em_base64(bytes_aleatorios(bytes));
    std::replace(t.begin(), t.end(), '+', '-');
    std::replace(t.begin(), t.end(), '/', '_');
    t.erase(t.find_last_not_of('=') + 1);
    return t;
}

int64_t fim_da_sessao() { return Banco::agora() + static_cast<int64_t>(prazos_da_conta::sessao() * DIA_MS); }

// Nobody can come back with this token. Only then may a player's game put another one in its place.
Valor perdida(const char* por_que) { return dic({{"erro", por_que}, {"expirada", true}}); }

// Whom this table `servidor` names, and whom the environment does.
std::set<std::string> admins(const Valor& tabela) {
    std::set<std::string> r;
    const auto por = [&](std::string_view email) {
        if (const std::string e = texto::minusculo(texto::aparado(email)); !e.empty()) r.insert(e);
    };
    for (const Valor& email : tabela["admins"].elementos()) por(email.vista());
    const std::string mais = ambiente("ORV_ADMINS");
    std::string_view resto = mais;
    // Each comma closes a name, and what follows the last one is added after the loop. Blank names
    // are dropped, so `a,,b` gives two.
    for (size_t virgula; (virgula = resto.find(',')) != resto.npos; resto.remove_prefix(virgula + 1))
        por(resto.substr(0, virgula));
    por(resto);
    return r;
}

Valor entrou(const Conexao::Ref& cx) { return feito({{"conta", cx->conta->valor()}, {"token", cx->token}}); }

}  // namespace

Contas::Contas(Banco& banco, Tentativas& tentativas, const Argumentos& argumentos)
    : banco_(banco), tentativas_(tentativas) {
    // Empty when the argument is missing or no finite number: then the table's limit holds.
    const auto dito = [&](const char* argumento) -> std::optional<double> {
        const std::string t = argumentos.valor(argumento);
        const double n = JS::num(t);
        return t.empty() || !std::isfinite(n) ? std::nullopt : std::optional(n);
    };
    contas_ditas_ = dito("limite-contas");
    login_dito_ = dito("limite-login");
    convidados_ficam_ = argumentos.tem("convidados-ficam");
}

Contas::Limites Contas::limites() const {
    const Valor rede = dados().obter("servidor")["rede"];
    const Limites p;
    // The command line goes before the table, and the table before the defaults in `Limites`.
    // Guests fall back to the table's `contasPorHoraIp`, not to what the command line says about
    // accounts.
    const double por_hora = rede["contasPorHoraIp"].real(p.contas);
    return {contas_ditas_.value_or(por_hora), rede["convidadosPorHoraIp"].real(por_hora),
            login_dito_.value_or(rede["loginPorMinutoIp"].real(p.login))};
}

std::vector<int64_t> Contas::conferir_admins() {
    std::vector<int64_t> eram;
    const std::set<std::string> nomeados = admins(dados().obter("servidor"));
    // With nobody named, by table or environment, nobody loses the right: an empty list is no
    // order to remove everybody.
    if (nomeados.empty()) return eram;
    for (const Valor& l : banco_.linhas("SELECT id, email FROM contas WHERE admin = 1")) {
        if (nomeados.contains(texto::minusculo(l["email"].vista()))) continue;
        banco_.executar("UPDATE contas SET admin = 0 WHERE id = ?", {l["id"]});
        banco_.registrar("conta:deixou-de-ser-admin", l["id"], {}, l["email"]);
        // Open connections keep the `admin` that they got from `conta_de`; the ids returned tell
        // the caller whose that concerns.
        eram.push_back(l["id"].inteiro());
    }
    return eram;
}

std::vector<std::string> Contas::admins_com_direito() {
    std::vector<std::string> r;
    for (const Valor& l : banco_.linhas("SELECT email FROM contas WHERE admin = 1 ORDER BY email"))
        r.push_back(l["email"].texto());
    return r;
}

std::map<std::string, Contas::Convite> Contas::convites() {
    std::map<std::string, Convite> r;
    for (const std::string& email : admins(dados().obter("servidor"))) {
        const Valor conta = banco_.linha("SELECT admin, criado FROM contas WHERE email = ?", {email});
        if (JS::v(conta["admin"])) continue;
        // The code is made once for an address and kept, so asking again shows the same one.
        // `criado` is null when the address has no account yet.
        std::string& codigo = codigos_[email];
        if (codigo.empty()) codigo = novo_token(BYTES_DO_CODIGO);
        r[email] = {codigo, conta["criado"]};
    }
    return r;
}

bool Contas::tira_o_direito(const Valor& tabela, const Valor& conta_id) {
    const std::string email = texto::minusculo(
        banco_.valor("SELECT email FROM contas WHERE id = ? AND admin = 1", {conta_id}).vista());
    const auto falta = [&](const Valor& t) {
        const std::set<std::string> nomeados = admins(t);
        return !nomeados.empty() && !nomeados.contains(email);
    };
    // True only when the new table would take the right from this administrator and today's does
    // not. Names from the environment count for both, and where nobody is named nobody loses it,
    // as in `conferir_admins`.
    return !email.empty() && falta(tabela) && !falta(dados().obter("servidor"));
}

// Where somebody connects from proves nothing: behind a proxy everybody comes from this machine.
bool Contas::convidado_a_admin(const std::string& email, const Valor& codigo) {
    // Three things must hold: a code was made for the address, the address is still named, and the
    // code given is the same.
    const auto certo = codigos_.find(email);
    return certo != codigos_.end() && admins(dados().obter("servidor")).contains(email) &&
           iguais_em_tempo_fixo(certo->second, codigo.vista());
}

std::string Contas::recusar_email(const std::string& email, const Valor& codigo) {
    if (!banco_.valor("SELECT id FROM contas WHERE email = ?", {email}).nulo()) return EMAIL_EM_USO;
    // A code decides alone. Without one, a named address gets the same answer as one in use, so
    // nobody can take it before its owner comes with the code.
    if (JS::v(codigo)) return convidado_a_admin(email, codigo) ? "" : LINK_DE_OUTRO;
    return admins(dados().obter("servidor")).contains(email) ? EMAIL_EM_USO : "";
}

// Does the owner come from there? Then others' wrong guesses do not lock him out.
bool Contas::entrou_daqui(const std::string& email, const std::string& rede) {
    // Networks are compared, not exact addresses, and only sessions still in the table count:
    // logging out removes that proof.
    const auto sessoes = banco_.linhas(
        "SELECT DISTINCT s.ip FROM sessoes s JOIN contas c ON c.id = s.contaId WHERE c.email = ?", {email});
    return std::ranges::any_of(sessoes, [&](const Valor& l) { return rede_de(l["ip"].texto()) == rede; });
}

// The parameters are copies because the coroutine lives on while the password is hashed. Gives
// address and hash, or in `erro` the first reason against them; writing the account is left to the
// caller.
Tarefa<Contas::Cadastro> Contas::cadastrar(Conexao::Ref cx, Valor m) {
    Cadastro c;
    c.email = email_de(m["email"]);
    c.erro = recusar_cadastro(c.email, m["senha"]);
    if (c.erro.empty()) c.erro = recusar_email(c.email, m["codigo"]);
    if (!c.erro.empty()) co_return c;

    // At most 4 at a time for one place; `ficar` is not called, so the slot is free again when
    // this ends.
    const Tentativas::Vaga fio = tentativas_.pegar("h:" + rede_de(cx->ip), CIFRAS_DE_UMA_VEZ, HORA_MS);
    if (!fio) {
        c.erro = MUITAS_TENTATIVAS;
        co_return c;
    }
    const auto cifrar = [senha = m["senha"].texto(), n = voltas()] { return senha::hash(senha, n); };
    c.hash = co_await laco().em_fio(cifrar);
    c.erro = recusar_email(c.email, m["codigo"]);  // others asked meanwhile
    co_return c;
}

Tarefa<Valor> Contas::criar(Conexao::Ref cx, Valor m) {
    // Taken before the slow part: who asks many times at once keeps no more than that busy.
    Tentativas::Vaga vaga = tentativas_.pegar("c:" + rede_de(cx->ip), limites().contas, HORA_MS);
    if (!vaga) co_return recusa(MUITAS_CONTAS);
    const Cadastro novo = co_await cadastrar(cx, m);
    if (!novo.erro.empty()) co_return recusa(novo.erro);
    const int64_t id = banco_.inserir(
        "INSERT INTO contas (email, senha, convidado, admin, criado) VALUES (?, ?, 0, ?, ?)",
        {novo.email, novo.hash, convidado_a_admin(novo.email, m["codigo"]) ? 1 : 0, Banco::agora()});
    if (!id) co_return recusa(ERRO_DO_SERVIDOR);
    // Only an account that was made uses up the hourly limit; after an earlier return the slot is
    // given back.
    vaga.ficar();
    // Erased only now, because the INSERT above still needed the code; after this it is spent.
    codigos_.erase(novo.email);
    banco_.registrar("conta:criar", id, cx->ip);
    co_return abrir(cx, id);
}

Tarefa<Valor> Contas::entrar(Conexao::Ref cx, Valor m) {
    const std::string rede = rede_de(cx->ip);
    if (!tentativas_.permitido("l:" + rede, limites().login, MINUTO_MS)) co_return recusa(MUITAS_TENTATIVAS);
    const std::string email(texto::primeiros(email_de(m["email"]), regras().email_max));
    Tentativas::Vaga erro;
    // Where the owner has a session, `erro` stays empty and wrong passwords are not counted
    // against the account; from elsewhere 30 in ten minutes close it. A right password does not
    // reach `ficar` and costs nothing.
    if (!entrou_daqui(email, rede)) {
        erro = tentativas_.pegar("s:" + email, ERROS_DE_FORA, JANELA_DE_ERROS);
        if (!erro) co_return recusa(MUITAS_TENTATIVAS);
    }
    const std::string senha(texto::primeiros(m["senha"].vista(), regras().senha_max));
    // Made once, and checked when the address is unknown, so that a wrong address takes about as
    // long to answer as a wrong password.
    if (hash_de_ninguem_.empty()) {
        const auto cifrar = [n = voltas()] { return senha::hash("ninguem-mora-por-aqui", n); };
        hash_de_ninguem_ = co_await laco().em_fio(cifrar);
    }

    const Valor conta = banco_.linha("SELECT * FROM contas WHERE email = ? AND convidado = 0", {email});
    const std::string guardado = conta.nulo() ? hash_de_ninguem_ : conta["senha"].texto();
    const auto conferir = [senha, guardado] { return senha::confere(senha, guardado); };
    const bool certa = co_await laco().em_fio(conferir);
    if (!certa || conta.nulo()) {
        erro.ficar();
        banco_.registrar("login:falhou", conta["id"], cx->ip, email);
        co_return recusa(ERRO_DE_LOGIN);
    }
    const int64_t id = conta["id"].inteiro();
    // Asked only after the password was right: who merely knows the address learns nothing of the
    // ban here.
    if (const std::string ban = banida(id); !ban.empty()) {
        banco_.registrar("login:bloqueado", id, cx->ip);
        co_return recusa(ban);
    }
    // The plain password is at hand here, so an old hash is renewed now. `AND senha = ?` leaves
    // the row alone if the password changed during the hashing.
    if (senha::antiga(guardado)) {
        const auto cifrar = [senha, n = voltas()] { return senha::hash(senha, n); };
        const std::string novo = co_await laco().em_fio(cifrar);
        banco_.executar("UPDATE contas SET senha = ? WHERE id = ? AND senha = ?", {novo, id, guardado});
        banco_.registrar("conta:senha-convertida", id, cx->ip);
    }
    if (!JS::v(conta["admin"]) && convidado_a_admin(email, m["codigo"])) {
        // Who once played with this account on another machine does not become one by it.
        banco_.executar("DELETE FROM sessoes WHERE contaId = ?", {id});
        banco_.executar("UPDATE contas SET admin = 1 WHERE id = ?", {id});
        banco_.registrar("conta:virou-admin", id, cx->ip, email);
        codigos_.erase(email);
    }
    banco_.registrar("login", id, cx->ip);
    // The new session comes after the DELETE above, which would otherwise take it, too.
    co_return abrir(cx, id);
}

Valor Contas::convidado(const Conexao::Ref& cx) {
    if (!tentativas_.permitido("g:" + rede_de(cx->ip), limites().convidados, HORA_MS))
        return recusa("Muitas entradas como convidado daqui: tente mais tarde ou crie uma conta.");
    const int64_t id =
        banco_.inserir("INSERT INTO contas (convidado, admin, criado) VALUES (1, 0, ?)", {Banco::agora()});
    if (!id) return recusa(ERRO_DO_SERVIDOR);
    banco_.registrar("conta:convidado", id, cx->ip);
    return abrir(cx, id);
}

Tarefa<Valor> Contas::converter(Conexao::Ref cx, Valor m) {
    if (!cx->conta) co_return recusa("Entre na conta primeiro.");
    // Shares the hourly limit of `criar`: a guest who converts counts as a new account.
    Tentativas::Vaga vaga = tentativas_.pegar("c:" + rede_de(cx->ip), limites().contas, HORA_MS);
    if (!vaga) co_return recusa(MUITAS_CONTAS);
    // Copied, since `cx->conta` may be gone after the wait.
    const int64_t id = cx->conta->id;
    constexpr const char* JA_TEM = "Esta conta já tem e-mail.";
    // Asked of the database each time: what `cx->conta` says dates from when it was set.
    const auto convidado = [&] {
        return JS::v(banco_.valor("SELECT convidado FROM contas WHERE id = ?", {id}));
    };
    if (!convidado()) co_return recusa(JA_TEM);
    const Cadastro novo = co_await cadastrar(cx, m);
    if (!novo.erro.empty()) co_return recusa(novo.erro);
    if (!convidado()) co_return recusa(JA_TEM);  // the same request sent twice

    // The row keeps its id, so what is stored under it stays with the player.
    if (!banco_.executar("UPDATE contas SET email = ?, senha = ?, convidado = 0, admin = ? WHERE id = ?",
                         {novo.email, novo.hash, convidado_a_admin(novo.email, m["codigo"]) ? 1 : 0, id}))
        co_return recusa(ERRO_DO_SERVIDOR);
    vaga.ficar();
    codigos_.erase(novo.email);
    banco_.registrar("conta:converter", id, cx->ip);
    // The player may have logged out meanwhile.
    const Conexao::Conta conta = conta_de(id);
    if (cx->conta && cx->conta->id == id) cx->conta = conta;
    co_return feito({{"conta", conta.valor()}});
}

Valor Contas::retomar(const Conexao::Ref& cx, const Valor& m) {
    // Counted under the same key as `entrar`, with five times its limit: where 10 logins a minute
    // are allowed, 50 returns are.
    if (!tentativas_.permitido("l:" + rede_de(cx->ip), limites().login * RETOMADAS_POR_LOGIN, MINUTO_MS))
        return recusa(MUITAS_TENTATIVAS);
    const Valor& token = m["token"];
    if (!token.eh_texto() || token.vista().size() > TOKEN_MAX) return perdida("Sessão inválida.");
    // The table knows only hashes, so the token is hashed to find its row.
    const std::string hash = sha256_hexa(token.vista());
    const Valor sessao = banco_.linha("SELECT contaId, expira FROM sessoes WHERE tokenHash = ?", {hash});
    const int64_t id = sessao["contaId"].inteiro();
    const Valor conta = banco_.linha("SELECT convidado FROM contas WHERE id = ?", {id});
    // A guest has nothing else to come back with: his session lasts as long as his account.
    if (sessao.nulo() || (sessao["expira"].inteiro() < Banco::agora() && !JS::v(conta["convidado"])))
        return perdida("Sessão expirada: entre de novo.");
    if (conta.nulo()) return perdida("Conta indisponível.");
    // The game of a guest who is banned for a while must not take this for the end of his session.
    if (const std::string ban = banida(id); !ban.empty()) return dic({{"erro", ban}, {"banida", true}});
    // Who keeps coming back is never locked out.
    banco_.executar("UPDATE sessoes SET expira = ? WHERE tokenHash = ?", {fim_da_sessao(), hash});
    // The token stays the same, only its end has moved.
    return por(cx, id, token.texto());
}

Valor Contas::sair(const Conexao::Ref& cx) {
    if (!cx->token.empty())
        banco_.executar("DELETE FROM sessoes WHERE tokenHash = ?", {sha256_hexa(cx->token)});
    // The character goes before the account is cleared; when it cannot, the error is returned and
    // `cx` keeps both account and token.
    if (const Valor fica = largar(cx); fica.tem("erro")) return fica;
    cx->conta.reset();
    cx->token.clear();
    return feito();
}

void Contas::limpar() {
    const int64_t agora = Banco::agora();
    // Guests' sessions are left out, as `retomar` accepts them past their end.
    banco_.executar(
        "DELETE FROM sessoes WHERE expira < ? AND "
        "NOT EXISTS (SELECT 1 FROM contas c WHERE c.id = contaId AND c.convidado = 1)",
        {agora});
    if (!convidados_ficam_)
        esquecer_convidados(agora - static_cast<int64_t>(prazos_da_conta::convidado() * DIA_MS));
}

// Some at a time, until nobody is left: with each go a character and all that is his.
void Contas::esquecer_convidados(int64_t antes_de) {
    // Who leads a guild, or has things at the auction house or in a letter, is still part of the world.
    const std::vector<Valor> esquecidas = banco_.linhas(
        "SELECT id FROM contas WHERE convidado = 1 AND "
        "MAX(COALESCE(ultimoLogin, criado), COALESCE(banAte, 0)) < ? AND NOT EXISTS ("
        "SELECT 1 FROM personagens p WHERE p.contaId = contas.id AND ("
        "EXISTS (SELECT 1 FROM leilao WHERE persId = p.id) OR "
        "EXISTS (SELECT 1 FROM leilao_caixa WHERE persId = p.id) OR "
        "EXISTS (SELECT 1 FROM correio WHERE paraId = p.id AND apagada = 0 AND retirada = 0 AND "
        "(ouro > 0 OR anexos IS NOT NULL)) OR "
        "EXISTS (SELECT 1 FROM guildas WHERE liderId = p.id))) LIMIT ?",
        {antes_de, CONVIDADOS_POR_VEZ});
    // `ao_esquecer` runs first, while the account's row is still there to be read.
    for (const Valor& l : esquecidas) {
        if (ao_esquecer) ao_esquecer(l["id"].inteiro());
        banco_.executar("DELETE FROM contas WHERE id = ?", {l["id"]});
    }
    // A full batch means that there may be more: 60 guests go as 25, 25 and 10, and the short one
    // ends the chain. `antes_de` stays the same throughout.
    if (esquecidas.size() == CONVIDADOS_POR_VEZ)
        laco().depois(vida_, ENTRE_CONVIDADOS_S, [=, this] { esquecer_convidados(antes_de); });
}

std::string Contas::banida(int64_t id) {
    const Valor l = banco_.linha("SELECT bloqueado, banAte, banMotivo FROM contas WHERE id = ?", {id});
    if (!JS::v(l["bloqueado"])) return "";
    const Valor &ate = l["banAte"], &motivo = l["banMotivo"];
    // A ban ends when somebody asks after its time, and the row is corrected then; without
    // `banAte` it has no end.
    if (!ate.nulo() && ate.real() < JS::agora()) {
        banco_.executar("UPDATE contas SET bloqueado = 0 WHERE id = ?", {id});
        return "";
    }
    return "Conta banida" + (ate.nulo() ? "" : " até " + data_para_jogador(ate.real())) +
           (JS::v(motivo) ? ": " + JS::texto(motivo) : ".");
}

Conexao::Conta Contas::conta_de(int64_t id) {
    const Valor l = banco_.linha("SELECT email, convidado, admin FROM contas WHERE id = ?", {id});
    return {.id = id,
            .email = l["email"].texto(),
            .convidado = JS::v(l["convidado"]),
            .admin = JS::v(l["admin"]) || (modo_teste().todos_admin && !modo_teste().como_jogadores),
            .ordena = modo_teste().todos_admin};
}

Valor Contas::abrir(const Conexao::Ref& cx, int64_t id) {
    // The plain token goes to `cx` and, in the answer, to the player; the row gets its hash.
    const std::string token = novo_token();
    if (!banco_.executar(
            "INSERT INTO sessoes (tokenHash, contaId, criado, expira, ip) VALUES (?, ?, ?, ?, ?)",
            {sha256_hexa(token), id, Banco::agora(), fim_da_sessao(), cx->ip}))
        return recusa(ERRO_DO_SERVIDOR);
    return por(cx, id, token);
}

Valor Contas::por(const Conexao::Ref& cx, int64_t id, const std::string& token) {
    // A character stays with the account that it belongs to.
    if (cx->conta && cx->conta->id != id)
        if (const Valor fica = largar(cx); fica.tem("erro")) return fica;
    // `esquecer_convidados` counts from this date, so a guest who comes back keeps his account for
    // another full period.
    banco_.executar("UPDATE contas SET ultimoLogin = ? WHERE id = ?", {Banco::agora(), id});
    cx->conta = conta_de(id);
    cx->token = token;
    return entrou(cx);
}

// Null when there is no character or no callback was set; the callers look only for `erro`.
Valor Contas::largar(const Conexao::Ref& cx) {
    return cx->pers && largar_personagem ? largar_personagem(cx) : Valor();
}
