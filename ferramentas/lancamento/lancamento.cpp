#include "ferramentas/lancamento/lancamento.h"

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <utility>
#include <vector>

#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/assinatura.h"
#include "motor/arquivos/resumo.h"
#include "motor/arquivos/tar.h"
#include "motor/rede/http.h"
#include "motor/valores/json.h"

namespace {

namespace fs = std::filesystem;

constexpr size_t VERSAO = 12;  // digits of the digest
constexpr const char *PLATAFORMA = "linux", *PROGRAMA = "programa/orvanth", *MARCA = "versao_classes.txt";

using Entradas = std::vector<std::pair<std::string, std::string>>;  // path in the package, file on disk

Entradas arquivos_de(const std::string& pacote) {
    Entradas r;
    for (const auto& e : fs::recursive_directory_iterator(pacote))
        if (e.is_regular_file()) r.emplace_back(fs::relative(e.path(), pacote).string(), e.path().string());
    std::ranges::sort(r);
    return r;
}

std::string versao_de(const Entradas& entradas) {
    std::string tudo;
    for (const auto& [caminho, arquivo] : entradas) tudo += caminho + " " + sha256_de_arquivo(arquivo) + "\n";
    return sha256_hexa(tudo).substr(0, VERSAO);
}

// The shipped configuration: where its players play, and whose updates they take.
Valor configurar(const Lancamento& l) {
    const Valor config = json_ou_nulo(ler_arquivo(l.pacote + "/config/motor.json").value_or(""));
    config.dic_em("cliente").por("servidorUrl", l.servidor);
    config["cliente"].por("servidorProprio", false);
    config.dic_em("atualizacao").por("chave", chave_publica_de(l.chave));
    return config;
}

// Writes one pack with the time of its release, by which clients tell what is older than theirs. One that is
// offered already stays as it is: players may be fetching it.
bool empacotar(const std::string& destino, const std::string& pacote, const std::string& quando,
               Entradas entradas, bool oferecido, const std::string& chave) {
    if (oferecido && assinatura_vale(destino, chave_publica_de(chave))) {
        const auto antes = ArquivoTar::abrir(destino);
        if (const auto de_antes = antes ? antes->ler(quando) : std::nullopt)
            return gravar_arquivo(pacote + quando, *de_antes);
    }
    gravar_arquivo(pacote + quando, std::to_string(std::time(nullptr)));
    entradas.emplace_back(quando, pacote + quando);
    const std::string parte = destino + ".parte";
    if (!ArquivoTar::gravar(parte, entradas) || !assinar_arquivo(parte, chave)) return false;
    std::error_code erro;
    fs::rename(parte, destino, erro);
    return !erro;
}

}  // namespace

std::string lancar(const Lancamento& l) {
    const std::string jogo = l.saida + "/orvanth-" + PLATAFORMA, pacote = jogo + "/pacote",
                      entrega = l.saida + "/atualizacao/" + PLATAFORMA + "/";
    if (chave_publica_de(l.chave).empty()) return "that is no private key";
    // With any other address the installed games would find no server, and so never ask for a better release.
    if (!ler_endereco(l.servidor, "ws"))
        return "\"" + l.servidor +
               "\" is no server's address: one is like wss://play.example.org, or ws:// where no TLS is";
    const Valor config = configurar(l);
    if (!config.eh_dic()) return "no game package in " + l.pacote;
    if (fs::exists(jogo) && !fs::exists(pacote + "/" + MARCA)) return jogo + " holds something else";

    fs::remove_all(jogo);
    fs::create_directories(jogo);
    fs::create_directories(entrega);
    fs::copy(l.pacote, pacote, fs::copy_options::recursive);
    fs::copy_file(l.programa, jogo + "/orvanth");
    gravar_arquivo(pacote + "/config/motor.json", escrever_json_legivel(config));

    Entradas arte, codigo;
    for (auto& e : arquivos_de(pacote))
        (e.first.starts_with("assets/") ? arte : codigo).push_back(std::move(e));
    codigo.emplace_back(PROGRAMA, jogo + "/orvanth");

    const std::string classes = config["atualizacao"]["classes"].texto("1");
    const Valor versao = dic({{"classes", classes}}),
                oferecida = json_ou_nulo(ler_arquivo(entrega + "versao.json").value_or(""));
    gravar_arquivo(pacote + "/" + MARCA, classes);
    for (auto& [tipo, entradas] : {std::pair<std::string, Entradas&>{"arte", arte}, {"codigo", codigo}}) {
        const std::string qual = versao_de(entradas), nome = tipo + "-" + qual + ".tar",
                          marca = "versao_" + tipo + ".txt";
        gravar_arquivo(pacote + "/" + marca, qual);
        entradas.emplace_back(marca, pacote + "/" + marca);
        const bool oferecido = oferecida[tipo + std::string("_arquivo")].vista() == nome;
        if (!empacotar(entrega + nome, pacote + "/", std::string("versao_") + tipo + "_quando.txt", entradas,
                       oferecido, l.chave))
            return "could not write " + entrega + nome;
        versao.por(tipo, qual);
        versao.por(tipo + "_arquivo", nome);
        versao.por(tipo + "_sha256", sha256_de_arquivo(entrega + nome));
        versao.por(tipo + "_bytes", static_cast<int64_t>(fs::file_size(entrega + nome)));
    }
    // The last thing to change: from now on players are offered the new packs.
    return gravar_arquivo(entrega + "versao.json", escrever_json_legivel(versao))
               ? ""
               : "could not write " + entrega;
}
