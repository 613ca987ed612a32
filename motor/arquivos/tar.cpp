/*
 * Reads and writes plain tar archives, where each file is a 512-byte head followed by its content,
 * filled up with zeros to a whole block. Opening walks from head to head once and notes where each
 * file's content lies; later reads go straight to that place through the descriptor, which stays
 * open as long as the object. Writing takes the opposite path: head, content and filling for each
 * entry, then two empty blocks as the end mark.
 */
#include "motor/arquivos/tar.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>

namespace {

namespace fs = std::filesystem;

constexpr uint64_t BLOCO = 512;
constexpr size_t PEDACO = 1 << 20;

// The head of each file, one block. Numbers are octal text.
struct Cabeca {
    char nome[100], modo[8], dono[8], grupo[8], tamanho[12], quando[12], soma[8], tipo, alvo[100], magia[8];
    char resto[BLOCO - 265];

    // The sum of all bytes, with blanks in the place of the sum itself.
    unsigned somar() const {
        // Works on a copy, so that the sum can be checked or computed without touching the head
        // itself.
        Cabeca c = *this;
        std::memset(c.soma, ' ', sizeof c.soma);
        unsigned s = 0;
        for (size_t i = 0; i < BLOCO; ++i) s += reinterpret_cast<const unsigned char*>(&c)[i];
        return s;
    }
};
static_assert(sizeof(Cabeca) == BLOCO);

template <size_t N>
uint64_t octal(const char (&campo)[N]) {
    uint64_t n = 0;
    for (const char c : campo) {
        // Stops at the closing zero or blank: "0000644" followed by a zero gives 420.
        if (c < '0' || c > '7') break;
        n = n * 8 + static_cast<uint64_t>(c - '0');
    }
    return n;
}

template <size_t N>
void por_octal(char (&campo)[N], uint64_t n) {
    campo[N - 1] = 0;
    // Fills from the right, with leading zeros: 0644 in a field of 8 becomes "0000644" and the
    // closing zero.
    for (size_t i = N - 1; i-- > 0; n /= 8) campo[i] = static_cast<char>('0' + n % 8);
}

// Rounds up to whole blocks: 0 stays 0, 1 and 512 give 512, 513 gives 1024.
uint64_t em_blocos(uint64_t tamanho) { return (tamanho + BLOCO - 1) / BLOCO * BLOCO; }

bool acrescentar(std::ofstream& saida, const std::string& nome, const std::string& arquivo) {
    Cabeca c{};
    std::ifstream entrada(arquivo, std::ios::binary);
    std::error_code erro;
    const uint64_t tamanho = fs::file_size(arquivo, erro);
    if (!entrada || erro || nome.size() > sizeof c.nome) return false;
    const bool programa =
        (fs::status(arquivo, erro).permissions() & fs::perms::owner_exec) != fs::perms::none;
    std::memcpy(c.nome, nome.data(), nome.size());
    por_octal(c.modo, programa ? 0755 : 0644);
    por_octal(c.dono, 0);
    por_octal(c.grupo, 0);
    por_octal(c.tamanho, tamanho);
    // No owner, group or time of the source goes in, or equal files would give different archives.
    por_octal(c.quando, 0);
    c.tipo = '0';
    // The escape takes three of the zeros, so these eight bytes are "ustar", a zero byte and the
    // version "00".
    std::memcpy(c.magia, "ustar\00000", sizeof c.magia);
    // Comes last, because the sum covers every other field.
    por_octal(c.soma, c.somar());
    saida.write(reinterpret_cast<const char*>(&c), sizeof c);

    uint64_t copiados = 0;
    // Copies exactly the size that the head promises. A file that shrinks meanwhile makes this
    // fail, and what it gains is left out; otherwise the next head would not lie where a reader
    // looks for it.
    for (std::string pedaco(PEDACO, '\0'); copiados < tamanho;) {
        entrada.read(pedaco.data(),
                     static_cast<std::streamsize>(std::min<uint64_t>(PEDACO, tamanho - copiados)));
        if (entrada.gcount() <= 0) return false;
        saida.write(pedaco.data(), entrada.gcount());
        copiados += static_cast<uint64_t>(entrada.gcount());
    }
    saida.write(std::string(em_blocos(tamanho) - tamanho, '\0').data(),
                static_cast<std::streamsize>(em_blocos(tamanho) - tamanho));
    return static_cast<bool>(saida);
}

}  // namespace

std::shared_ptr<const ArquivoTar> ArquivoTar::abrir(const std::string& arquivo) {
    const int aberto = open(arquivo.c_str(), O_RDONLY | O_CLOEXEC);
    if (aberto < 0) return nullptr;
    // Owned from here on, so the descriptor is closed even when the index turns out bad.
    const std::shared_ptr<ArquivoTar> tar(new ArquivoTar(aberto));
    return tar->ler_indice() ? tar : nullptr;
}

ArquivoTar::~ArquivoTar() { close(aberto_); }

bool ArquivoTar::ler_em(uint64_t onde, char* para, size_t quantos) const {
    while (quantos > 0) {
        // pread takes its own position and moves no shared one, which lets several threads read at
        // once. It may bring less than asked, hence the loop; the end of the file counts as
        // failure.
        const ssize_t n = pread(aberto_, para, quantos, static_cast<off_t>(onde));
        if (n <= 0) return false;
        onde += static_cast<uint64_t>(n), para += n, quantos -= static_cast<size_t>(n);
    }
    return true;
}

bool ArquivoTar::ler_indice() {
    struct stat estado {};
    if (fstat(aberto_, &estado) != 0) return false;
    const auto fim = static_cast<uint64_t>(estado.st_size);
    Cabeca c;
    for (uint64_t onde = 0; ler_em(onde, reinterpret_cast<char*>(&c), sizeof c);) {
        if (c.nome[0] == '\0') return onde > 0;  // an empty block: the end
        const uint64_t tamanho = octal(c.tamanho);
        onde += BLOCO;
        // The head was read whole, so onde is at most fim and the subtraction cannot wrap around.
        if (octal(c.soma) != c.somar() || tamanho > fim - onde) return false;
        if (c.tipo == '0' || c.tipo == '\0')
            lugares_[std::string(c.nome, strnlen(c.nome, sizeof c.nome))] = {onde, tamanho};
        // With a head at 0 and 700 bytes of content, the content starts at 512 and the next head
        // at 512 + 1024 = 1536.
        onde += em_blocos(tamanho);
    }
    // The bytes ran out before an empty block: the archive was cut short.
    return false;
}

std::optional<std::string> ArquivoTar::ler(std::string_view caminho) const {
    const auto achado = lugares_.find(caminho);
    if (achado == lugares_.end()) return {};
    std::string bytes(achado->second.tamanho, '\0');
    if (!ler_em(achado->second.inicio, bytes.data(), bytes.size())) return {};
    return bytes;
}

std::vector<std::string> ArquivoTar::listar(std::string_view pasta) const {
    std::vector<std::string> nomes;
    const std::string comeco = std::string(pasta) + "/";
    // The names are sorted, so those that share the beginning stand together. For "a", the entry
    // "a/b.txt" gives "b.txt", and "a/c/d.txt" is passed over for its second slash.
    for (auto it = lugares_.lower_bound(comeco); it != lugares_.end() && it->first.starts_with(comeco); ++it)
        if (it->first.find('/', comeco.size()) == std::string::npos)
            nomes.push_back(it->first.substr(comeco.size()));
    return nomes;
}

bool ArquivoTar::gravar(const std::string& arquivo,
                        const std::vector<std::pair<std::string, std::string>>& entradas) {
    std::ofstream saida(arquivo, std::ios::binary | std::ios::trunc);
    for (const auto& [nome, origem] : entradas)
        if (!acrescentar(saida, nome, origem)) return false;
    const std::string fim(2 * BLOCO, '\0');
    saida.write(fim.data(), static_cast<std::streamsize>(fim.size()));
    // Closing writes out what is still buffered, so the result is asked for only afterwards.
    saida.close();
    return static_cast<bool>(saida);
}
