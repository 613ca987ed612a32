/*
 * Wraps one SQLite file and gives the server transactions that can be nested, with work that waits
 * for their outcome. Once `perdido_` is set, the first write of a frame opens a transaction around
 * all others, and `gravar_quadro` commits it at the frame's end; without it, the outermost
 * transaction commits for itself. Writes ask `desfeita` first whether SQLite has dropped the open
 * transaction, and results pass through `conferir`, which logs failures and notices damage. The
 * helpers on top compare a character's things before and after, so that `gravar_itens` touches
 * just the index rows that differ.
 */
#include "servidor/banco/banco.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <map>

#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/processo.h"
#include "motor/tempo/laco.h"
#include "servidor/banco/migracoes.h"
#include "servidor/banco/reserva.h"

namespace {

constexpr std::string_view NO_USUARIO = "user://";
constexpr std::string_view SEGURANCA = "seguranca:";
constexpr size_t DETALHE_MAX = 500, SQL_NO_LOG = 160;
constexpr const char* COMECAR_QUADRO = "BEGIN IMMEDIATE";
// Rows of the log that one player can cause as often as he likes, and how many of a kind a minute keeps.
constexpr std::string_view REPETEM[] = {"seguranca:", "rede:"};
constexpr int POR_MINUTO = 20;

// Where a character carries things, and how the index names the place.
constexpr std::pair<const char*, const char*> LUGARES[] = {
    {"inventory", "mochila"}, {"bankItems", "banco"}, {"houseChest", "bau"}, {"vehicleCargo", "carga"}};

// Null is tested apart from the number, so a missing value gives the default whatever `JS::num`
// makes of null.
int64_t inteiro_de(const Valor& v, int64_t padrao) {
    const double x = JS::num(v);
    return v.nulo() || !std::isfinite(x) ? padrao : Valor(x).inteiro();
}

// What is special about a stack, as JSON; null when nothing is.
Valor resto_de(const Valor& slot) {
    // The id and the quantity have columns of their own. {id: "espada", qty: 1, plus: 3} leaves
    // {"plus":3}, and a plain stack leaves null.
    const Valor resto = dic();
    for (const auto& [chave, valor] : slot.itens())
        if (chave != "id" && chave != "qty") resto.por(chave, valor);
    return resto.vazio() ? Valor() : Valor(escrever_json(resto));
}

// The index row of one place; null for an empty one.
Valor linha_de(const Valor& slot) {
    if (!slot["id"].eh_texto()) return {};
    // The order is item, quantity, rest. `indice_guardado` builds its rows the same way, and
    // `trocar` reads them by position. A quantity that is missing or below 1 is indexed as 1.
    return lista({slot["id"], std::max<int64_t>(1, inteiro_de(slot["qty"], 1)), resto_de(slot)});
}
Valor linha_do_equipado(const Valor& posto) {
    // A worn piece may be a dictionary or just the item's id as text. Either way the quantity is
    // 1.
    const Valor id = posto.eh_dic() ? posto["id"] : posto;
    if (!id.eh_texto() || id.vista().empty()) return {};
    return lista({id, 1, posto.eh_dic() ? resto_de(posto) : Valor()});
}

// f(place, slot, what lay there before, what lies there now), for each that has changed.
template <class F>
void cada_mudanca(const Valor& antes, const Valor& ch, F f) {
    for (const auto& [chave, lugar] : LUGARES) {
        const Valor &velhos = antes[chave], &novos = ch[chave];
        if (velhos.mesmo(novos)) continue;
        // The longer list sets the range: with 3 slots before and 5 now, slots 0 to 4 are
        // compared, so what was added or cut off at the end is seen too.
        const size_t n =
            std::max(velhos.eh_lista() ? velhos.tamanho() : 0, novos.eh_lista() ? novos.tamanho() : 0);
        for (size_t i = 0; i < n; ++i)
            if (velhos[i] != novos[i]) f(lugar, std::to_string(i), linha_de(velhos[i]), linha_de(novos[i]));
    }
    const Valor &velho = antes["equipment"], &novo = ch["equipment"];
    const auto comparar = [&](std::string_view slot) {
        if (velho[slot] != novo[slot])
            f("equipado", std::string(slot), linha_do_equipado(velho[slot]), linha_do_equipado(novo[slot]));
    };
    // Worn pieces go by name, not by number. First come the names worn now, then those that have
    // vanished, so none is reported twice.
    for (const auto& [slot, posto] : novo.itens()) comparar(slot);
    for (const auto& [slot, posto] : velho.itens())
        if (!novo.tem(slot)) comparar(slot);
}

bool muda_linhas(std::string_view sql) {
    // The verb must be in capitals at the start of the statement. What does not begin with one of
    // these three counts as no change of rows, and `executar` then stores the frame before running
    // it.
    sql = texto::aparado(sql);
    return std::ranges::any_of(std::initializer_list<std::string_view>{"INSERT", "UPDATE", "DELETE"},
                               [sql](std::string_view verbo) { return sql.starts_with(verbo); });
}

// What is already stored, or undone, stays so whatever happens in here.
void cuidar(const std::function<void()>& f) {
    try {
        f();
    } catch (const std::exception& e) {
        std::fprintf(stderr, "[banco] depois da transação: %s\n", e.what());
    }
}

}  // namespace

// The first to ask: what a frame brings is stored before the network sends what it has to say.
Banco::Banco() {
    laco().ao_fim_do_quadro(vida_, [this] { gravar_quadro(); });
}

void Banco::fechar() {
    // The order matters. The frame is stored while the file is still open; dropping `exame_` waits
    // for the check that runs on another thread; and the lock is released last, so no other server
    // can take the file before it is closed.
    gravar_quadro();
    exame_ = {};
    db_.fechar();
    trava_ = nullptr;
}

int64_t Banco::agora() { return static_cast<int64_t>(JS::agora()); }

// Returns an empty text on success, otherwise the reason as a message.
std::string Banco::abrir(const std::string& caminho) {
    namespace fs = std::filesystem;
    std::error_code erro;
    const fs::path pedido = caminho.starts_with(NO_USUARIO)
                                ? fs::path(no_usuario(caminho.substr(NO_USUARIO.size())))
                                : fs::path(caminho);
    const fs::path inteiro = fs::absolute(pedido, erro);
    arquivo_ = erro ? pedido.string() : inteiro.string();
    fs::create_directories(fs::path(arquivo_).parent_path(), erro);
    const std::string nao = "Não abriu o banco " + arquivo_ + ": ";
    if (erro) return nao + em_palavras(erro);
    // Taken before the database is opened, so that a second server stops here without touching it.
    trava_ = std::make_shared<Trava>(arquivo_ + ".trava");
    if (trava_->erro()) return nao + arquivo_ + ".trava: " + em_palavras(trava_->erro());
    if (!trava_->minha()) return nao + "outro servidor já o usa";
    reserva::soltar_se_preciso(arquivo_);
    if (!db_.abrir(arquivo_)) return nao + db_.erro();
    // It holds players' letters and sessions. What is made beside it takes over who may read it.
    for (const char* parte : {"", "-wal", "-shm"}) so_do_dono(arquivo_ + parte);
    // Patience first: a file that somebody else still closes would end this script at its next line.
    db_.roteiro(
        "PRAGMA busy_timeout = 3000; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; "
        "PRAGMA foreign_keys = ON; PRAGMA cache_size = -65536; PRAGMA temp_store = MEMORY;");
    db_.esvaziar_diario_em_fundo();
    estragado_ = false;
    // The check runs on a thread of its own, so a large file does not delay the start. `inteiro()`
    // collects the result.
    exame_ = std::async(std::launch::async, Sqlite::inteiro, arquivo_);
    return migrar();
}

std::string Banco::migrar() {
    if (!executar(
            "CREATE TABLE IF NOT EXISTS migracoes (versao INTEGER PRIMARY KEY, quando INTEGER NOT NULL)"))
        return "Não abriu o banco " + arquivo_ + ": " + erro();
    // Without the column `semente`, the versions from `FALTAM_DE` to `FALTAM_ATE` are struck from
    // the list of those done, so the loop below runs them again.
    if (valor("SELECT 1 FROM pragma_table_info('dados_jogo') WHERE name = 'semente'").nulo())
        executar("DELETE FROM migracoes WHERE versao BETWEEN ? AND ?", {FALTAM_DE, FALTAM_ATE});
    const Valor feitas = dic();
    for (const Valor& l : linhas("SELECT versao FROM migracoes")) feitas.por(JS::texto(l["versao"]), true);
    // Each migration shares a transaction with the row that marks it as done. If one fails,
    // neither its changes nor its mark remain, the earlier ones stay, and the next start tries
    // again from there.
    for (const auto& [numero, sql] : migracoes()) {
        if (feitas.tem(std::to_string(numero))) continue;
        std::string motivo;
        const bool ok = transacao([&] {
            const bool certo =
                executar(sql) &&
                executar("INSERT INTO migracoes (versao, quando) VALUES (?, ?)", {numero, agora()});
            // Kept now, because the rollback that follows may replace the error text.
            if (!certo) motivo = erro();
            return certo;
        });
        if (!ok)
            return "Migração " + std::to_string(numero) + " falhou: " + (motivo.empty() ? erro() : motivo);
    }
    executar(
        "CREATE TABLE IF NOT EXISTS ajustes_mapa (nome TEXT PRIMARY KEY, quando INTEGER NOT NULL, detalhe "
        "TEXT)");
    return "";
}

bool Banco::inteiro() {
    // The first call may have to wait for the check to end. `get` empties the future, so later
    // calls just read the flag.
    if (exame_.valid() && !exame_.get()) estragou();
    return !estragado_;
}

void Banco::estragou() {
    // The flag is set before anything else, so the message and `perdido_` come once, however many
    // statements fail afterwards, until `abrir` clears it.
    if (std::exchange(estragado_, true)) return;
    std::fprintf(
        stderr,
        "[banco] o banco %s está danificado. Ninguém entra assim. Para pôr uma cópia no lugar dele, veja o "
        "manual.\n",
        arquivo_.c_str());
    if (perdido_) perdido_();
}

bool Banco::conferir(bool certo, std::string_view sql) {
    erro_ = db_.erro();
    if (certo || estragado_) return certo;  // that it is damaged is the last word, for whoever reads only that
    // The statement is cut to 160 characters for the log. Once the file is known to be damaged,
    // further failures no longer reach this line.
    std::fprintf(stderr, "[banco] %s — %s\n", erro().c_str(),
                 std::string(texto::primeiros(texto::aparado(sql), SQL_NO_LOG)).c_str());
    if (db_.danificado()) estragou();
    return false;
}

// A severe error, such as a full disk, undoes the whole transaction at once. What still came after it would
// be stored for itself.
bool Banco::desfeita() {
    if (estragado_) return erro_ = "o banco está danificado", true;
    // Compares what this class believes with what SQLite says. If a transaction should be open and
    // SQLite has none, it was rolled back underneath, and a further statement would commit alone.
    // With a frame open, its loss is reported at once through `perder`.
    if ((abertas_.empty() && !quadro_) || db_.em_transacao()) return false;
    if (quadro_) perder();
    erro_ = "a transação já foi desfeita";
    return true;
}

// --- by frames ---

// The frame's own transaction, around all others.
bool Banco::abrir_quadro() {
    // Without `perdido_` there is nobody to tell that a frame was lost, so no frame is opened and
    // transactions commit by themselves. This also means that `perder` can count on `perdido_`
    // being set.
    if (!perdido_ || quadro_) return true;
    quadro_ = conferir(db_.executar(COMECAR_QUADRO, {}), COMECAR_QUADRO);
    return quadro_;
}

void Banco::gravar_quadro() {
    // A frame cannot be stored while a transaction inside it is open: the COMMIT would take the
    // unfinished part along.
    if (!quadro_ || !abertas_.empty()) return;
    if (desfeita()) return;
    if (!conferir(db_.executar("COMMIT", {}), "COMMIT")) return perder();
    quadro_ = false;
}

void Banco::perder() {
    // Cleared before `perdido_` is called. Otherwise a write made from there could find the lost
    // frame still marked as open and end up here again.
    quadro_ = false;
    std::fprintf(stderr, "[banco] o disco não guardou o que acabou de acontecer: %s\n", db_.erro().c_str());
    perdido_();
}

bool Banco::executar(std::string_view sql, const std::vector<Valor>& valores) {
    if (desfeita()) return false;
    // What is no row, such as a pragma or another file, wants no transaction around it.
    if (abertas_.empty() && !(muda_linhas(sql) ? abrir_quadro() : (gravar_quadro(), true))) return false;
    // Without values the text runs as a script and may hold several statements, as a migration
    // can. With values it is one prepared statement.
    return conferir(valores.empty() ? db_.roteiro(std::string(sql)) : db_.executar(sql, valores), sql);
}

std::vector<Valor> Banco::linhas(std::string_view sql, const std::vector<Valor>& valores) {
    // A query that fails gives an empty list, just like one that finds nothing. Callers who must
    // tell the two apart have to look at the error.
    auto r = db_.linhas(sql, valores);
    conferir(r.has_value(), sql);
    return r ? std::move(*r) : std::vector<Valor>();
}

Valor Banco::linha(std::string_view sql, const std::vector<Valor>& valores) {
    const auto r = linhas(sql, valores);
    return r.empty() ? Valor() : r.front();
}

Valor Banco::valor(std::string_view sql, const std::vector<Valor>& valores) {
    const Valor l = linha(sql, valores);
    return l.vazio() ? Valor() : l.itens().front().valor;
}

int64_t Banco::inserir(std::string_view sql, const std::vector<Valor>& valores) {
    // Gives 0 when any step fails, so 0 must not be used as an id. The id is read right after the
    // insert, before another one can replace it.
    return !desfeita() && abrir_quadro() && conferir(db_.executar(sql, valores), sql) ? db_.ultimo_id() : 0;
}

bool Banco::comecar() {
    if (desfeita() || !abrir_quadro()) return false;
    // Inside a frame the first transaction is SAVEPOINT t0 and one within it t1. Without a frame
    // the first is BEGIN and the next t1. `terminar` works out the same names from the depth.
    const std::string sql =
        abertas_.empty() && !quadro_ ? "BEGIN" : "SAVEPOINT t" + std::to_string(abertas_.size());
    if (!conferir(db_.executar(sql, {}), sql)) return false;
    // Added after SQLite has agreed, so the list has no entry for a transaction that did not
    // begin. When this function returns false, `terminar` must not be called.
    abertas_.emplace_back();
    return true;
}

bool Banco::terminar(bool fica) {
    // Needs an open transaction: with an empty list the subtraction would wrap round.
    const size_t fundo = abertas_.size() - 1;
    const bool ultima = fundo == 0 && !quadro_;  // nothing is around it
    const std::string ponto = "t" + std::to_string(fundo);
    // If SQLite has already rolled everything back, there is nothing left to commit or release,
    // and the undoing below must still run.
    if (fica) fica = !desfeita();
    if (fica) {
        const std::string sql = ultima ? "COMMIT" : "RELEASE " + ponto;
        fica = conferir(db_.executar(sql, {}), sql);
    }
    // Taken off the list before its functions run, so that what they write or register belongs to
    // the transaction outside, not to the one that just ended.
    Aberta esta = std::move(abertas_.back());
    abertas_.pop_back();

    if (!fica) {
        // ROLLBACK TO undoes the work but leaves the savepoint standing; the RELEASE after it
        // takes it away. If SQLite has no transaction any more, both would fail, so they are
        // skipped.
        if (db_.em_transacao())
            db_.roteiro(ultima ? "ROLLBACK" : "ROLLBACK TO " + ponto + "; RELEASE " + ponto);
        // Last registered, first undone, so each function finds the state that its own change left
        // behind.
        for (auto it = esta.desfazer.rbegin(); it != esta.desfazer.rend(); ++it) cuidar(*it);
        return false;
    }
    // An inner success is not final, since the outer transaction can still be undone. Both lists
    // move outwards: a function registered in t1 runs when t0 ends, after those that t0 registered
    // earlier.
    if (fundo > 0) {
        Aberta& fora = abertas_.back();
        for (auto& f : esta.depois) fora.depois.push_back(std::move(f));
        for (auto& f : esta.desfazer) fora.desfazer.push_back(std::move(f));
        return true;
    }
    // Inside a frame these run now, before the frame itself is committed. If that commit fails,
    // the loss is reported through `perder`, not by the undo functions.
    for (const auto& f : esta.depois) cuidar(f);
    return true;
}

void Banco::depois_de_gravar(std::function<void()> f) {
    // Outside any transaction there is nothing to wait for, so it runs at once.
    if (abertas_.empty())
        f();
    else
        abertas_.back().depois.push_back(std::move(f));
}

void Banco::ao_desfazer(std::function<void()> f) {
    // Outside any transaction the function is dropped, because nothing can be undone there.
    if (!abertas_.empty()) abertas_.back().desfazer.push_back(std::move(f));
}

Valor Banco::tabelas() {
    const Valor r = dic();
    for (const Valor& l : linhas("SELECT name FROM sqlite_master WHERE type = 'table'"))
        r.por(l["name"].vista(), true);
    return r;
}

// Somebody whose game is refused again and again would fill the disk. The first few say it all.
bool Banco::repetido(std::string_view tipo, const Valor& conta_id, const Valor& ip) {
    if (conta_id.nulo() && ip.nulo()) return false;  // nobody's doing
    if (std::ranges::none_of(REPETEM, [&](std::string_view t) { return tipo.starts_with(t); })) return false;
    const int64_t minuto = static_cast<int64_t>(agora() / MINUTO_MS);
    // The counts start again when the minute of the clock changes, which also keeps the map from
    // growing without end.
    if (std::exchange(minuto_, minuto) != minuto) neste_minuto_.clear();
    // The account counts before the address, so a signed-in player keeps the same count when his
    // address changes.
    const std::string quem = JS::texto(conta_id.nulo() ? ip : conta_id);
    // Kinds are counted apart. Rows 1 to 20 of one kind and person are kept within a minute; the
    // 21st and later ones are dropped.
    return ++neste_minuto_[std::string(tipo) + " " + quem] > POR_MINUTO;
}

void Banco::registrar(std::string_view tipo, const Valor& conta_id, const Valor& ip, const Valor& detalhe) {
    if (repetido(tipo, conta_id, ip)) return;
    const Valor curto = detalhe.nulo() ? Valor() : Valor(texto::primeiros(JS::texto(detalhe), DETALHE_MAX));
    // A security row written in a transaction vanishes if that is undone, so it is registered
    // again afterwards. If an outer transaction is still open by then, the new row is prepared in
    // the same way for its undoing.
    executar("INSERT INTO registros (quando, contaId, ip, tipo, detalhe) VALUES (?, ?, ?, ?, ?)",
             {agora(), conta_id, ip, tipo, curto});
    // Who is refused for cheating is refused by undoing what he asked for.
    if (em_transacao() && tipo.starts_with(SEGURANCA))
        ao_desfazer(
            [this, t = std::string(tipo), conta_id, ip, curto] { registrar(t, conta_id, ip, curto); });
}

void Banco::registrar(const Conexao::Ref& cx, std::string_view tipo, const std::string& texto) {
    // The address is kept for these kinds alone; for others the row gets null.
    const bool com_ip = tipo.starts_with(SEGURANCA) || tipo.starts_with("antibot:") || tipo == "jog:morte";
    registrar(tipo, cx->conta_id(), com_ip ? Valor(cx->ip) : Valor(), texto);
}

int64_t Banco::cadastrar_itens(const Valor& itens) {
    const bool ok = transacao([&] {
        for (const auto& [id, it] : itens.itens()) {
            Valor tipo;
            // The first of these four keys that has a value names the type. Without any, an item
            // with `class` is "arma" and the rest are "material".
            for (const char* chave : {"slot", "use", "grupo", "tipo"})
                if (tipo.nulo()) tipo = it[chave];
            if (tipo.nulo()) tipo = it.tem("class") ? "arma" : "material";
            // An existing item is updated in place. Replacing it would delete the row first, which
            // matters to rows that refer to it while foreign keys are on.
            const bool certo = executar(
                "INSERT INTO itens (id, nome, tipo, nivel, raridade, preco, pilha, dados) "
                "VALUES (?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT(id) DO UPDATE SET nome = excluded.nome, "
                "tipo = excluded.tipo, nivel = excluded.nivel, raridade = excluded.raridade, "
                "preco = excluded.preco, pilha = excluded.pilha, dados = excluded.dados",
                {id, it["name"].nulo() ? std::string(id) : JS::texto(it["name"]), JS::texto(tipo),
                 inteiro_de(JS::nz(it["level"], it["nivelMin"]), 0), JS::nz(it["raridade"], it["rarity"]),
                 inteiro_de(it["price"], 0), inteiro_de(it["stack"], 1), escrever_json(it)});
            if (!certo) return false;
        }
        return true;
    });
    // One item that fails undoes the whole registration, and the answer is 0.
    return ok ? static_cast<int64_t>(itens.tamanho()) : 0;
}

// Most changes of a character leave its things alone, or touch one place: only what differs is looked at.
bool Banco::gravar_itens(int64_t personagem_id, const Valor& ch, const Valor& antes) {
    // When the caller knows what lay there before, that is trusted and nothing is read. Otherwise
    // the stored rows are loaded and take the place of the old state.
    Indice guardado = antes.eh_dic() ? Indice() : indice_guardado(personagem_id);
    bool ok = true;
    const auto trocar = [&](const std::string& lugar, const std::string& slot, const Valor& velho,
                            const Valor& novo) {
        // After the first failure the remaining changes do nothing, and `ok` carries the failure
        // to the caller.
        if (!ok || velho == novo) return;
        // Mostly a stack grows or shrinks: that leaves the search by items alone.
        if (velho[0] == novo[0] && velho[2] == novo[2]) {
            // From 5 potions to 7 just `qtd` is written, since the item and the rest are the same.
            ok = executar(
                "UPDATE personagem_itens SET qtd = ? WHERE personagemId = ? AND lugar = ? AND slot = ?",
                {novo[1], personagem_id, lugar, slot});
            // No row changed means that the index did not have this one. It goes on to the insert
            // below, which writes it whole.
            if (!ok || mudancas() > 0) return;
        }
        if (novo.nulo())
            ok = executar("DELETE FROM personagem_itens WHERE personagemId = ? AND lugar = ? AND slot = ?",
                          {personagem_id, lugar, slot});
        else
            ok = executar(
                "INSERT INTO personagem_itens (personagemId, lugar, slot, itemId, qtd, dados) "
                "VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET itemId = excluded.itemId, "
                "qtd = excluded.qtd, dados = excluded.dados",
                {personagem_id, lugar, slot, novo[0], novo[1], novo[2]});
    };
    cada_mudanca(
        antes, ch,
        [&](const std::string& lugar, const std::string& slot, const Valor& velho, const Valor& novo) {
            // Looks up the stored row and takes it out of `guardado` in one step, so that what
            // remains there at the end was not met in the comparison.
            const auto no = guardado.extract({lugar, slot});
            trocar(lugar, slot, no ? no.mapped() : velho, novo);
        });
    // Stored rows that the character no longer has are deleted. When `antes` was given, `guardado`
    // is empty and nothing happens here.
    for (const auto& [onde, o_que] : guardado) trocar(onde.first, onde.second, o_que, {});
    return ok;
}

Banco::Indice Banco::indice_guardado(int64_t personagem_id) {
    // Keyed by place and slot, with the values in the order of `linha_de`, so a stored row and a
    // newly made one can be compared directly.
    Indice r;
    for (const Valor& l :
         linhas("SELECT lugar, slot, itemId, qtd, dados FROM personagem_itens WHERE personagemId = ?",
                {personagem_id}))
        r[{l["lugar"].texto(), l["slot"].texto()}] = lista({l["itemId"], l["qtd"], l["dados"]});
    return r;
}
