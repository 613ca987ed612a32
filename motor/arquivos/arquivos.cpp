/*
 * Finds package files through a stack of mounted layers, and reads, writes, packs and unpacks
 * files on disk. A lookup copies the layer list under a mutex, then walks the copy from the newest
 * layer down without the lock, so slow disk work does not hold up mounting. The copy shares
 * ownership of the layers, which keeps a layer alive while it is read even if another thread swaps
 * the list. Writing goes through a partial file and a rename. Failures come back as empty values,
 * false or nullopt.
 */
#include "motor/arquivos/arquivos.h"

#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>

#include "motor/arquivos/tar.h"

namespace fs = std::filesystem;

namespace {

// A path of the package never leaves its root, whoever wrote it.
bool caminho_seguro(std::string_view caminho) {
    if (caminho.empty() || caminho.front() == '/' || caminho.find('\\') != std::string_view::npos)
        return false;
    // Whole parts are compared, so "mapa/../x" is refused even though it would end inside the
    // root, while a name such as "a..b" passes.
    for (const fs::path& parte : fs::path(caminho))
        if (parte == "..") return false;
    return true;
}

std::string variavel(const char* nome) {
    const char* valor = std::getenv(nome);
    return valor ? valor : "";
}

std::string achar_pasta_do_usuario() {
    std::string base = variavel("XDG_DATA_HOME");
    // An empty variable counts as unset. With HOME=/home/u and no XDG_DATA_HOME the result is
    // /home/u/.local/share/orvanth; with neither it is ./orvanth, relative to the working
    // directory.
    if (base.empty()) base = variavel("HOME").empty() ? "." : variavel("HOME") + "/.local/share";
    const std::string pasta = base + "/orvanth";
    std::error_code ignorado;
    fs::create_directories(pasta, ignorado);
    return pasta;
}

}  // namespace

// One mounted source of files. Layers are shared as pointers to const and used outside the mutex,
// so an implementation must bear several threads reading it at once.
struct Pacote::Camada {
    virtual ~Camada() = default;
    virtual bool existe(std::string_view caminho) const = 0;
    virtual std::optional<std::string> ler(std::string_view caminho) const = 0;
    virtual std::vector<std::string> listar(std::string_view pasta) const = 0;
    virtual std::string em_disco(std::string_view) const { return {}; }
};

namespace {

struct PastaMontada : Pacote::Camada {
    explicit PastaMontada(std::string r) : raiz(std::move(r)) {}
    std::string em_disco(std::string_view caminho) const override {
        return raiz + "/" + std::string(caminho);
    }
    bool existe(std::string_view caminho) const override {
        std::error_code ignorado;
        return fs::is_regular_file(em_disco(caminho), ignorado);
    }
    std::optional<std::string> ler(std::string_view caminho) const override {
        return ler_arquivo(em_disco(caminho));
    }
    std::vector<std::string> listar(std::string_view pasta) const override {
        std::vector<std::string> nomes;
        std::error_code erro;
        // When the folder is missing the iterator starts at its end, so this layer adds no names
        // and the others still do.
        for (const auto& entrada : fs::directory_iterator(em_disco(pasta), erro))
            if (entrada.is_regular_file(erro)) nomes.push_back(entrada.path().filename());
        return nomes;
    }
    std::string raiz;
};

struct ArquivoMontado : Pacote::Camada {
    explicit ArquivoMontado(std::shared_ptr<const ArquivoTar> t) : tar(std::move(t)) {}
    bool existe(std::string_view caminho) const override { return tar->tem(caminho); }
    std::optional<std::string> ler(std::string_view caminho) const override { return tar->ler(caminho); }
    std::vector<std::string> listar(std::string_view pasta) const override { return tar->listar(pasta); }
    std::shared_ptr<const ArquivoTar> tar;
};

// The one that has the file for everybody; null when none does.
const Pacote::Camada* de_quem(const Pacote::Camadas& camadas, std::string_view caminho) {
    if (!caminho_seguro(caminho)) return nullptr;
    // The result is a bare pointer into the list that was passed in. The caller must keep its own
    // copy of that list for as long as it uses the layer, as `todas` does in the methods below.
    for (auto c = camadas.rbegin(); c != camadas.rend(); ++c)
        if ((*c)->existe(caminho)) return c->get();
    return nullptr;
}

}  // namespace

Pacote::Pacote() : raiz_(variavel("ORV_PACOTE")) {
    if (raiz_.empty()) {
        std::error_code erro;
        // A program at /opt/jogo/bin gets /opt/jogo/pacote. When the link cannot be read its path
        // is empty, and the result is the relative folder "pacote".
        raiz_ = fs::read_symlink("/proc/self/exe", erro).parent_path() / "pacote";
    }
    camadas_.push_back(std::make_shared<PastaMontada>(raiz_));
}

std::string Pacote::arquivo_em_disco(std::string_view caminho) const {
    const Camadas todas = camadas();
    const Camada* dono = de_quem(todas, caminho);
    return dono ? dono->em_disco(caminho) : "";
}

std::optional<std::string> Pacote::ler(std::string_view caminho) const {
    const Camadas todas = camadas();
    const Camada* dono = de_quem(todas, caminho);
    if (!dono) return {};
    {
        // The braces release the lock before the file is read. The path is noted first, so it
        // stays in the set even if the read then fails.
        std::lock_guard trava(trava_);
        lidos_.emplace(caminho);
    }
    return dono->ler(caminho);
}

bool Pacote::existe(std::string_view caminho) const {
    const Camadas todas = camadas();
    return de_quem(todas, caminho) != nullptr;
}

std::vector<std::string> Pacote::listar(std::string_view pasta) const {
    if (!caminho_seguro(pasta)) return {};
    std::set<std::string> nomes;
    for (const auto& camada : camadas())
        for (std::string& nome : camada->listar(pasta)) nomes.insert(std::move(nome));
    return {nomes.begin(), nomes.end()};
}

bool Pacote::montar_pasta(const std::string& pasta) {
    std::error_code ignorado;
    if (!fs::is_directory(pasta, ignorado)) return false;
    std::lock_guard trava(trava_);
    camadas_.push_back(std::make_shared<PastaMontada>(pasta));
    return true;
}

bool Pacote::montar_arquivo(const std::string& arquivo) {
    auto tar = ArquivoTar::abrir(arquivo);
    if (!tar) return false;
    std::lock_guard trava(trava_);
    camadas_.push_back(std::make_shared<ArquivoMontado>(std::move(tar)));
    return true;
}

Pacote::Camadas Pacote::camadas() const {
    std::lock_guard trava(trava_);
    return camadas_;
}

void Pacote::por_camadas(Camadas camadas) {
    std::lock_guard trava(trava_);
    // The swap leaves the old list in the parameter, which is destroyed after the lock is
    // released, so layers that lose their last owner are freed outside it.
    camadas_.swap(camadas);
}

std::set<std::string> Pacote::lidos() const {
    std::lock_guard trava(trava_);
    return lidos_;
}

Pacote& pacote() {
    static Pacote unico;
    return unico;
}

const std::string& pasta_do_usuario() {
    static const std::string pasta = achar_pasta_do_usuario();
    return pasta;
}

std::string no_usuario(std::string_view caminho) { return pasta_do_usuario() + "/" + std::string(caminho); }

std::string em_palavras(std::error_code erro) {
    if (erro == std::errc::no_space_on_device || erro.value() == EDQUOT) return "o disco está cheio";
    if (erro == std::errc::permission_denied || erro == std::errc::operation_not_permitted)
        return "pertence a outro usuário, ou está protegido";
    if (erro == std::errc::read_only_file_system) return "o disco não deixa gravar";
    if (erro == std::errc::not_a_directory || erro == std::errc::file_exists)
        return "há um arquivo no lugar da pasta";
    return erro.message();
}

std::optional<std::string> ler_arquivo(const std::string& caminho) {
    std::ifstream f(caminho, std::ios::binary);
    if (!f) return std::nullopt;
    // Files that the system makes up while they are read have no size.
    std::error_code erro;
    const auto dito = static_cast<size_t>(fs::file_size(caminho, erro));
    std::string conteudo;
    // The first round asks for one byte more than the stated size: a file of 100 bytes, asked for
    // 101, hits its end at once and the loop stops. If the size is unknown or too small, further
    // rounds of 4097 bytes go on until the end.
    for (size_t lidos = 0, pedaco = erro ? 0 : dito; f; pedaco = 4096) {
        conteudo.resize(lidos + pedaco + 1);
        f.read(conteudo.data() + lidos, static_cast<std::streamsize>(pedaco + 1));
        lidos += static_cast<size_t>(f.gcount());
        conteudo.resize(lidos);
    }
    return f.bad() ? std::nullopt : std::optional(std::move(conteudo));
}

void so_do_dono(const std::string& caminho) {
    std::error_code erro;
    fs::permissions(caminho, fs::perms::group_all | fs::perms::others_all, fs::perm_options::remove, erro);
}

bool gravar_arquivo(const std::string& caminho, std::string_view conteudo) {
    const fs::path destino(caminho);
    std::error_code erro;
    if (destino.has_parent_path()) fs::create_directories(destino.parent_path(), erro);
    // The partial file lies in the same folder, because a rename replaces a file in one step only
    // within one file system. The process number keeps two programs that write the same path from
    // sharing a partial file.
    const std::string parcial = caminho + "." + std::to_string(::getpid()) + ".parte";
    {
        std::ofstream f(parcial, std::ios::binary | std::ios::trunc);
        f.write(conteudo.data(), static_cast<std::streamsize>(conteudo.size()));
        // Closing flushes the buffer, so a full disk may show up only here; the check must follow
        // it.
        f.close();
        if (!f) {
            fs::remove(parcial, erro);
            return false;
        }
    }
    fs::rename(parcial, destino, erro);
    if (!erro) return true;
    std::error_code ignorado;
    fs::remove(parcial, ignorado);
    return false;
}

bool gravar_se_mudou(const std::string& caminho, std::string_view conteudo) {
    return ler_arquivo(caminho) == conteudo || gravar_arquivo(caminho, conteudo);
}

namespace {

constexpr size_t MAIS_DENSO = 1032;  // no byte holds more

// Its last four bytes say how much comes out of it, so that nothing is copied while it grows. They may lie.
size_t promete(std::string_view gzip) {
    size_t n = 0;
    // Goes backwards from the end because the size is stored lowest byte first: a stream ending in
    // 10 27 00 00 gives 0x2710, or 10000. Input shorter than four bytes gives 0.
    for (int i = 1; i <= 4 && gzip.size() >= 4; ++i) n = n << 8 | static_cast<uint8_t>(gzip[gzip.size() - i]);
    return n;
}

}  // namespace

std::optional<std::string> descomprimir_gzip(std::string_view bytes, size_t maximo) {
    z_stream z{};
    if (inflateInit2(&z, 15 + 16) != Z_OK) return std::nullopt;
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    z.avail_in = static_cast<uInt>(bytes.size());
    std::string saida;
    // The promised size counts only up to the limit and to what the input could hold: 100 bytes
    // set aside 103200 at most.
    saida.reserve(std::min({promete(bytes), maximo, bytes.size() * MAIS_DENSO}));
    int estado = Z_OK;
    // A truncated stream ends the loop too: with no input left, inflate makes no progress and
    // returns Z_BUF_ERROR. The limit is tested after a chunk is added, so the output can pass it
    // by up to one chunk before the loop stops.
    while (estado == Z_OK && saida.size() <= maximo) {
        const size_t antes = saida.size();
        saida.resize(antes + std::max<size_t>(65536, bytes.size() * 4));
        z.next_out = reinterpret_cast<Bytef*>(saida.data() + antes);
        z.avail_out = static_cast<uInt>(saida.size() - antes);
        estado = inflate(&z, Z_NO_FLUSH);
        saida.resize(saida.size() - z.avail_out);
    }
    inflateEnd(&z);
    if (estado != Z_STREAM_END || saida.size() > maximo) return std::nullopt;
    return saida;
}

std::string comprimir_gzip(std::string_view bytes) {
    z_stream z{};
    if (deflateInit2(&z, 9, Z_DEFLATED, 15 + 16, 9, Z_DEFAULT_STRATEGY) != Z_OK) return {};
    // deflateBound gives room for the worst case, so one call with Z_FINISH completes the stream,
    // and the unused tail is cut off afterwards.
    std::string saida(deflateBound(&z, static_cast<uLong>(bytes.size())), '\0');
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    z.avail_in = static_cast<uInt>(bytes.size());
    z.next_out = reinterpret_cast<Bytef*>(saida.data());
    z.avail_out = static_cast<uInt>(saida.size());
    deflate(&z, Z_FINISH);
    saida.resize(saida.size() - z.avail_out);
    deflateEnd(&z);
    return saida;
}
