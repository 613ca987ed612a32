// Sqlite is one open database file. Statements are prepared once and kept; a failure is told by the result,
// never thrown, and `erro` says why.
//
// Values come back as integers, reals, texts or null. A whole real is stored as an integer: data that went
// through JSON holds only reals, and an id must stay an id.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <vector>

#include "motor/valores/valor.h"

struct sqlite3;
struct sqlite3_stmt;

class Sqlite {
  public:
    Sqlite() = default;
    ~Sqlite() { fechar(); }
    Sqlite(const Sqlite&) = delete;
    Sqlite& operator=(const Sqlite&) = delete;

    // Made when it is missing; the folder must exist.
    bool abrir(const std::string& arquivo);
    void fechar();
    // A compacted copy of a database that others may be writing to, as it is now. The new file is there whole
    // or not at all. Of the tables in `so` only the rows for which that condition holds. For worker threads;
    // gives an error text, or "".
    using Condicoes = std::map<std::string, std::string>;
    static std::string copiar(const std::string& arquivo, const std::string& destino,
                              const Condicoes& so = {});
    // Reads all of a database that others may be using: false when it is damaged, and not when something else keeps it
    // from being read, such as a full disk. For worker threads.
    static bool inteiro(const std::string& arquivo);
    bool aberto() const { return db_ != nullptr; }
    // Of the last operation; empty when it succeeded.
    const std::string& erro() const { return erro_; }
    // After a failure: the file is damaged, or its disk.
    bool danificado() const { return danificado_; }

    // From now on a thread of its own moves what was written from the log into the file, so that writing
    // hardly ever waits for the disk. For a file whose journal is a write-ahead log.
    void esvaziar_diario_em_fundo();

    // Any number of statements separated by ";", without values.
    bool roteiro(const std::string& sql);
    // One statement; the values take the places of its "?" in order. Lists and dictionaries are stored as
    // JSON.
    bool executar(std::string_view sql, const std::vector<Valor>& valores);
    // The rows as dictionaries, column by column; nothing when the statement failed.
    std::optional<std::vector<Valor>> linhas(std::string_view sql, const std::vector<Valor>& valores);

    int64_t ultimo_id() const;
    int64_t mudancas() const;  // rows changed by the last statement
    bool em_transacao() const;

  private:
    bool copiar_de(const std::string& arquivo, const Condicoes& so);
    bool copiar_contadores();
    sqlite3_stmt* preparar(std::string_view sql, const std::vector<Valor>& valores);
    bool falhou();
    void soltar_preparados();

    sqlite3* db_ = nullptr;
    std::string erro_;
    bool danificado_ = false;
    std::unordered_map<std::string, sqlite3_stmt*> preparados_;
    std::jthread diario_;
};
