// The two places where the program finds files.
//
// The game package is read-only: tables, map, pictures, sounds. Update packs are mounted over it; for a path
// that several of them hold, the one mounted last wins. Paths are relative to its root, with "/":
// "dados/game.json". The user folder is where the program may write: settings, sessions, the server's
// database.
#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

class Pacote {
  public:
    // The folder "pacote" beside the program, or the one that ORV_PACOTE names.
    Pacote();

    std::optional<std::string> ler(std::string_view caminho) const;
    bool existe(std::string_view caminho) const;
    // Names of the files (not folders) directly in a folder, sorted, each once.
    std::vector<std::string> listar(std::string_view pasta) const;
    // The folder of the package itself, under all that was mounted.
    const std::string& raiz() const { return raiz_; }
    // The file on disk behind a path; empty when it lies inside an archive or nowhere.
    std::string arquivo_em_disco(std::string_view caminho) const;

    // Lays a folder, or the files in a tar archive, over everything mounted so far. False when it is none.
    bool montar_pasta(const std::string& pasta);
    bool montar_arquivo(const std::string& arquivo);

    // All that is mounted now, to come back to it later.
    struct Camada;
    using Camadas = std::vector<std::shared_ptr<const Camada>>;
    Camadas camadas() const;
    void por_camadas(Camadas camadas);

    // What has been read since the start: whoever replaces such a file comes too late.
    std::set<std::string> lidos() const;

  private:
    std::string raiz_;
    mutable std::mutex trava_;
    Camadas camadas_;  // the last one wins
    mutable std::set<std::string> lidos_;
};

Pacote& pacote();

// The user's data folder of the game, made when missing. "user://" in a setting stands for it.
const std::string& pasta_do_usuario();
std::string no_usuario(std::string_view caminho);

// Why the system refused a file, in the player's words.
std::string em_palavras(std::error_code erro);

std::optional<std::string> ler_arquivo(const std::string& caminho);
// From now on nobody else on this machine may read or write it. Does nothing when it is missing.
void so_do_dono(const std::string& caminho);
// Whole or not at all: a crash while writing leaves the old file. Missing folders are made.
bool gravar_arquivo(const std::string& caminho, std::string_view conteudo);
// An unchanged file keeps its date, so that nothing after this step is made again for nothing.
bool gravar_se_mudou(const std::string& caminho, std::string_view conteudo);

// Nothing when the bytes are no gzip stream, damaged, or larger than the limit when unpacked.
std::optional<std::string> descomprimir_gzip(std::string_view bytes, size_t maximo = size_t{256} << 20);
std::string comprimir_gzip(std::string_view bytes);
