#include "motor/arquivos/arquivos.h"

#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

namespace fs = std::filesystem;

namespace {

// A path of the package never leaves its root, whoever wrote it.
bool caminho_seguro(std::string_view caminho) {
    if (caminho.empty() || caminho.front() == '/' || caminho.find('\\') != std::string_view::npos)
        return false;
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
    if (base.empty()) base = variavel("HOME").empty() ? "." : variavel("HOME") + "/.local/share";
    const std::string pasta = base + "/orvanth";
    std::error_code ignorado;
    fs::create_directories(pasta, ignorado);
    return pasta;
}

}  // namespace

Pacote::Pacote() {
    std::string raiz = variavel("ORV_PACOTE");
    if (raiz.empty()) {
        std::error_code erro;
        raiz = fs::read_symlink("/proc/self/exe", erro).parent_path() / "pacote";
    }
    pastas_.push_back(raiz);
}

std::string Pacote::arquivo_em_disco(std::string_view caminho) const {
    if (!caminho_seguro(caminho)) return {};
    for (auto pasta = pastas_.rbegin(); pasta != pastas_.rend(); ++pasta) {
        std::string arquivo = *pasta + "/" + std::string(caminho);
        std::error_code ignorado;
        if (fs::is_regular_file(arquivo, ignorado)) return arquivo;
    }
    return {};
}

std::optional<std::string> Pacote::ler(std::string_view caminho) const {
    const std::string arquivo = arquivo_em_disco(caminho);
    return arquivo.empty() ? std::nullopt : ler_arquivo(arquivo);
}

bool Pacote::existe(std::string_view caminho) const { return !arquivo_em_disco(caminho).empty(); }

std::vector<std::string> Pacote::listar(std::string_view pasta) const {
    std::set<std::string> nomes;
    if (!caminho_seguro(pasta)) return {};
    for (const std::string& raiz : pastas_) {
        std::error_code erro;
        for (const auto& entrada : fs::directory_iterator(raiz + "/" + std::string(pasta), erro))
            if (entrada.is_regular_file(erro)) nomes.insert(entrada.path().filename());
    }
    return {nomes.begin(), nomes.end()};
}

bool Pacote::montar_pasta(const std::string& pasta) {
    std::error_code ignorado;
    if (!fs::is_directory(pasta, ignorado)) return false;
    pastas_.push_back(pasta);
    return true;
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

std::optional<std::string> ler_arquivo(const std::string& caminho) {
    std::ifstream f(caminho, std::ios::binary);
    if (!f) return std::nullopt;
    std::string conteudo{std::istreambuf_iterator<char>(f), {}};
    return f.bad() ? std::nullopt : std::optional(std::move(conteudo));
}

bool gravar_arquivo(const std::string& caminho, std::string_view conteudo) {
    const fs::path destino(caminho);
    std::error_code erro;
    if (destino.has_parent_path()) fs::create_directories(destino.parent_path(), erro);
    const std::string parcial = caminho + "." + std::to_string(::getpid()) + ".parte";
    {
        std::ofstream f(parcial, std::ios::binary | std::ios::trunc);
        f.write(conteudo.data(), static_cast<std::streamsize>(conteudo.size()));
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

std::optional<std::string> descomprimir_gzip(std::string_view bytes, size_t maximo) {
    z_stream z{};
    if (inflateInit2(&z, 15 + 16) != Z_OK) return std::nullopt;
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    z.avail_in = static_cast<uInt>(bytes.size());
    std::string saida;
    int estado = Z_OK;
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
