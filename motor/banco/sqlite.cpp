/*
 * Runs SQL on one SQLite connection and turns rows into Valor dictionaries, with statements kept
 * prepared by their text. A call to executar or linhas fetches or prepares the statement, binds
 * the values, steps through the rows and leaves the statement reset for its next use; roteiro
 * sends whole scripts without values. Their failures end in falhou, which keeps the message and
 * whether the file looks damaged. On top of this stand a filtered copy into a new file, an
 * integrity check, and a thread that moves the write-ahead log into the database through its own
 * connection.
 */
#include "motor/banco/sqlite.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <condition_variable>
#include <filesystem>
#include <mutex>

#include "motor/valores/json.h"

namespace {

// Enough for every statement the game knows; a module that builds texts on the fly cannot fill the memory.
constexpr size_t PREPARADOS_MAX = 1000;

int ligar(sqlite3_stmt* s, int i, const Valor& v) {
    switch (v.tipo()) {
        case Valor::Tipo::Nulo:
            return sqlite3_bind_null(s, i);
        case Valor::Tipo::Logico:
            return sqlite3_bind_int64(s, i, v.logico());
        case Valor::Tipo::Inteiro:
            return sqlite3_bind_int64(s, i, v.inteiro());
        case Valor::Tipo::Real: {
            const double x = v.real();
            // Whole numbers are stored as integers, so 3.0 becomes 3 while 2.5 stays real. The
            // bound lies just below 2^63, about 9.22e18, beyond which the cast would be undefined.
            if (std::floor(x) == x && std::abs(x) < 9e18)
                return sqlite3_bind_int64(s, i, static_cast<sqlite3_int64>(x));
            return sqlite3_bind_double(s, i, x);
        }
        case Valor::Tipo::Texto: {
            const std::string_view t = v.vista();
            return sqlite3_bind_text64(s, i, t.data(), t.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        }
        default: {
            // Values of the remaining types are stored as their JSON text. SQLite takes its own
            // copy of it, since t is gone when this returns.
            const std::string t = escrever_json(v);
            return sqlite3_bind_text64(s, i, t.data(), t.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        }
    }
}

Valor coluna(sqlite3_stmt* s, int i) {
    switch (sqlite3_column_type(s, i)) {
        case SQLITE_INTEGER:
            return static_cast<int64_t>(sqlite3_column_int64(s, i));
        case SQLITE_FLOAT:
            return sqlite3_column_double(s, i);
        case SQLITE_NULL:
            return {};
        default: {
            const auto* t = reinterpret_cast<const char*>(sqlite3_column_text(s, i));
            // The length is asked for after the text, because fetching the text may convert the
            // value and change its size. Giving it explicitly keeps zero bytes inside a text.
            return std::string_view(t ? t : "", static_cast<size_t>(sqlite3_column_bytes(s, i)));
        }
    }
}

// The log begins anew only at a moment when all of it has been moved. While many write, that moment has to be
// made: whoever writes the last of so many pages moves the rest, which is little.
constexpr const char* PAGINAS_NO_DIARIO = "PRAGMA wal_autocheckpoint = 16000";
constexpr auto ENTRE_MUDANCAS = std::chrono::milliseconds(100);

// Runs in its own thread until it is told to stop. The mutex guards nothing; it is only there for
// the wait, which a stop request cuts short, so closing does not have to sit out the pause.
void esvaziar_diario(const std::stop_token& parar, const std::string& arquivo) {
    sqlite3* db = nullptr;
    std::mutex trava;
    std::condition_variable_any sinal;
    std::unique_lock sono(trava);
    if (sqlite3_open(arquivo.c_str(), &db) == SQLITE_OK)
        while (!sinal.wait_for(sono, parar, ENTRE_MUDANCAS, [&] { return parar.stop_requested(); }))
            // Who has read nothing yet knows of no log, and would move nothing; reading may find the file busy.
            if (sqlite3_exec(db, "SELECT 1 FROM sqlite_master LIMIT 1", nullptr, nullptr, nullptr) == SQLITE_OK)
                sqlite3_wal_checkpoint_v2(db, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    // Needed even when opening failed, since SQLite usually hands out a connection then too;
    // closing a null one does nothing.
    sqlite3_close(db);
}

bool levar_ao_disco(const std::string& arquivo) {
    const int f = open(arquivo.c_str(), O_RDONLY);
    const bool ok = f >= 0 && fsync(f) == 0;
    if (f >= 0) close(f);
    return ok;
}

constexpr const char* ESPERAR_A_VEZ = "PRAGMA busy_timeout = 3000";

// So that `ATTACH` takes "file:…?mode=ro".
constexpr int LER_E_GRAVAR = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI;

}  // namespace

// Tables first, indexes when they are full.
bool Sqlite::copiar_de(const std::string& arquivo, const Condicoes& so) {
    // Creates the chosen objects in the order in which the source made them, and fills the tables
    // among them. The list is read to its end before anything is created. Objects without SQL are
    // skipped, because SQLite makes those itself, such as the indexes behind UNIQUE.
    const auto fazer = [&](const char* quais) {
        const auto partes = linhas("SELECT type, name, sql FROM de.sqlite_master WHERE sql NOT NULL AND " +
                                       std::string(quais) + " ORDER BY rowid",
                                   {});
        for (const Valor& p : partes.value_or(std::vector<Valor>())) {
            const std::string nome = p["name"].texto();
            if (!executar(p["sql"].vista(), {})) return false;
            if (p["type"].vista() != "table") continue;
            const auto condicao = so.find(nome);
            // The condition goes in as SQL: for a table t with "dia > 5" the text ends in WHERE
            // dia > 5. A table without one is copied whole.
            if (!executar("INSERT INTO main.\"" + nome + "\" SELECT * FROM de.\"" + nome + "\"" +
                              (condicao == so.end() ? "" : " WHERE " + condicao->second),
                          {}))
                return false;
        }
        return partes.has_value();
    };
    // Nobody reads the new file before it is whole.
    return roteiro("PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF") &&
           executar("ATTACH ? AS de", {arquivo}) && roteiro("BEGIN") &&
           fazer("type = 'table' AND name NOT LIKE 'sqlite\\_%' ESCAPE '\\'") && copiar_contadores() &&
           fazer("type <> 'table'") && roteiro("COMMIT");
}

// The last number that each table has given away.
bool Sqlite::copiar_contadores() {
    // The table exists only where some table uses AUTOINCREMENT. Filling the copy has already
    // written rows into it, so these are deleted before the source's numbers go in.
    const auto ha = linhas("SELECT 1 FROM de.sqlite_master WHERE name = 'sqlite_sequence'", {});
    return ha && (ha->empty() || roteiro("DELETE FROM main.sqlite_sequence; INSERT INTO main.sqlite_sequence "
                                         "SELECT * FROM de.sqlite_sequence"));
}

// Builds the copy under a temporary name and renames it at the end, so that destino holds either
// what was there before or a complete copy. Returns the reason of a failure, or an empty text on
// success.
std::string Sqlite::copiar(const std::string& arquivo, const std::string& destino, const Condicoes& so) {
    const std::string parte = destino + ".parcial";
    std::error_code erro;
    std::filesystem::remove(parte, erro);
    std::string falha;
    {
        // The block ends the life of the connection before the file is flushed and renamed.
        Sqlite copia;
        if (!copia.abrir(parte) || !copia.copiar_de(arquivo, so)) falha = copia.erro();
    }
    // Has to come before the rename, or a power cut could leave the final name on content that
    // never reached the disk.
    if (falha.empty() && !levar_ao_disco(parte)) falha = "o disco não guardou a cópia";
    if (falha.empty()) std::filesystem::rename(parte, destino, erro);
    if (erro && falha.empty()) falha = erro.message();
    if (!falha.empty()) std::filesystem::remove(parte, erro);
    return falha;
}

bool Sqlite::inteiro(const std::string& arquivo) {
    Sqlite s;
    const bool le = s.abrir(arquivo) && s.roteiro(ESPERAR_A_VEZ);
    const auto r = le ? s.linhas("PRAGMA quick_check(1)", {}) : std::nullopt;
    // A check that could not run, perhaps because the file stayed busy for longer than 3 seconds,
    // does not count against the file unless the error itself points to damage.
    return r ? !r->empty() && r->front()["quick_check"].vista() == "ok" : !s.danificado();
}

bool Sqlite::abrir(const std::string& arquivo) {
    fechar();
    if (sqlite3_open_v2(arquivo.c_str(), &db_, LER_E_GRAVAR, nullptr) == SQLITE_OK) {
        erro_.clear();
        return true;
    }
    // SQLite usually gives a connection even when opening fails. The message belongs to it, so it
    // is copied before the connection is closed.
    erro_ = db_ ? sqlite3_errmsg(db_) : "sem memória";
    sqlite3_close(db_);
    db_ = nullptr;
    return false;
}

void Sqlite::esvaziar_diario_em_fundo() {
    const char* arquivo = db_ ? sqlite3_db_filename(db_, nullptr) : nullptr;
    // A database in memory or a temporary one has an empty file name, and a second connection
    // could not reach it.
    if (!arquivo || !*arquivo || !roteiro(PAGINAS_NO_DIARIO)) return;
    // The thread gets its own copy of the name, because the pointer belongs to the connection. A
    // thread already running is stopped and joined by the assignment.
    diario_ = std::jthread(esvaziar_diario, std::string(arquivo));
}

void Sqlite::fechar() {
    diario_ = {};  // ends it first
    // sqlite3_close refuses while prepared statements are left, so they have to go first.
    soltar_preparados();
    if (db_) sqlite3_close(db_);
    db_ = nullptr;
}

void Sqlite::soltar_preparados() {
    for (const auto& [sql, s] : preparados_) sqlite3_finalize(s);
    preparados_.clear();
}

// Returns false so that callers can fail in one line. It has to run before another call on the
// connection replaces the error.
bool Sqlite::falhou() {
    erro_ = db_ ? sqlite3_errmsg(db_) : "o banco está fechado";
    const int codigo = db_ ? sqlite3_extended_errcode(db_) : SQLITE_OK;
    // The low byte of an extended code is its general kind: SQLITE_CORRUPT_INDEX is 779, and 779 &
    // 0xff is 11, SQLITE_CORRUPT. Of the input and output errors only two count as damage, so
    // these are compared whole.
    danificado_ = (codigo & 0xff) == SQLITE_CORRUPT || codigo == SQLITE_NOTADB ||
                  codigo == SQLITE_IOERR_READ || codigo == SQLITE_IOERR_CORRUPTFS;
    return false;
}

bool Sqlite::roteiro(const std::string& sql) {
    if (!db_ || sqlite3_exec(db_, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) return falhou();
    erro_.clear();
    return true;
}

sqlite3_stmt* Sqlite::preparar(std::string_view sql, const std::vector<Valor>& valores) {
    if (!db_) return nullptr;
    std::string chave(sql);
    auto it = preparados_.find(chave);
    if (it == preparados_.end()) {
        // Drops them all at once instead of choosing one. No statement is in use here, since
        // linhas finishes each before it returns.
        if (preparados_.size() >= PREPARADOS_MAX) soltar_preparados();
        sqlite3_stmt* s = nullptr;
        if (sqlite3_prepare_v3(db_, sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT, &s,
                               nullptr) != SQLITE_OK)
            return nullptr;
        // Blank text or a mere comment compiles to no statement, without an error.
        if (!s) return nullptr;
        it = preparados_.emplace(std::move(chave), s).first;
    }
    for (size_t i = 0; i < valores.size(); ++i)
        if (ligar(it->second, static_cast<int>(i) + 1, valores[i]) != SQLITE_OK) {
            // The statement stays in the cache, so values already bound must not leak into its
            // next use.
            sqlite3_clear_bindings(it->second);
            return nullptr;
        }
    return it->second;
}

bool Sqlite::executar(std::string_view sql, const std::vector<Valor>& valores) {
    return linhas(sql, valores).has_value();
}

// An empty list means success without rows; no list means failure, even when some rows had already
// been read.
std::optional<std::vector<Valor>> Sqlite::linhas(std::string_view sql, const std::vector<Valor>& valores) {
    sqlite3_stmt* s = preparar(sql, valores);
    if (!s) {
        falhou();
        return {};
    }
    std::vector<Valor> linhas;
    const int colunas = sqlite3_column_count(s);
    int passo;
    while ((passo = sqlite3_step(s)) == SQLITE_ROW) {
        const Valor linha = Valor::novo_dic(static_cast<size_t>(colunas));
        for (int i = 0; i < colunas; ++i) linha.por(sqlite3_column_name(s, i), coluna(s, i));
        linhas.push_back(linha);
    }
    const bool certo = passo == SQLITE_DONE;
    if (certo)
        erro_.clear();
    else
        falhou();
    // Without the reset the statement would stay active, could hold its read lock and would refuse
    // new values.
    sqlite3_reset(s);
    sqlite3_clear_bindings(s);  // lets large texts go
    if (!certo) return {};
    return linhas;
}

int64_t Sqlite::ultimo_id() const { return db_ ? sqlite3_last_insert_rowid(db_) : 0; }
int64_t Sqlite::mudancas() const { return db_ ? sqlite3_changes(db_) : 0; }
// SQLite leaves autocommit mode at BEGIN and returns to it at COMMIT or ROLLBACK, including a
// rollback that an error brings about by itself.
bool Sqlite::em_transacao() const { return db_ && !sqlite3_get_autocommit(db_); }
