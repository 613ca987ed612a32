// ArquivoTar takes single files out of an uncompressed tar archive, without unpacking it: what updates and
// backups of many small files travel in. `tar tf` shows what is inside. Several threads may read at once, and
// it can still be read when the archive itself has been deleted meanwhile.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class ArquivoTar {
  public:
    // Null when it is missing or no whole archive.
    static std::shared_ptr<const ArquivoTar> abrir(const std::string& arquivo);
    ~ArquivoTar();
    ArquivoTar(const ArquivoTar&) = delete;

    bool tem(std::string_view caminho) const { return lugares_.find(caminho) != lugares_.end(); }
    std::optional<std::string> ler(std::string_view caminho) const;
    std::vector<std::string> listar(std::string_view pasta) const;  // files directly in a folder

    // Packs files, given as path inside and file on disk. The same files always give the same bytes. False
    // when one cannot be read, or its path is longer than 100 bytes.
    static bool gravar(const std::string& arquivo,
                       const std::vector<std::pair<std::string, std::string>>& entradas);

  private:
    struct Lugar {
        uint64_t inicio, tamanho;
    };
    explicit ArquivoTar(int aberto) : aberto_(aberto) {}
    bool ler_indice();
    bool ler_em(uint64_t onde, char* para, size_t quantos) const;

    int aberto_;
    std::map<std::string, Lugar, std::less<>> lugares_;
};
