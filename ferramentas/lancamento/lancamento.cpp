#include "ferramentas/lancamento/lancamento.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <stdexcept>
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
constexpr const char *PLATAFORMA = "linux", *PROGRAMA = "orvanth", *MARCA = "versao_classes.txt";
constexpr const char *LICENCAS = "licencas.txt", *EM_PACOTES = "programa/", *PARTE = ".parte";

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

void conferir(bool gravou, const std::string& destino) {
    if (!gravou) throw std::runtime_error("could not write " + destino);
}
void gravar(const std::string& destino, const std::string& conteudo) {
    conferir(gravar_arquivo(destino, conteudo), destino);
}

// Writes one pack with the time of its release, by which clients tell what is older than theirs: later than `antes`,
// the one offered until now, whatever the clock says. That one itself stays as it is: players may be fetching it.
void empacotar(const std::string& destino, const std::string& pacote, const std::string& quando,
               Entradas entradas, const std::string& antes, const std::string& chave) {
    const auto velho = fs::is_regular_file(antes) ? ArquivoTar::abrir(antes) : nullptr;
    const auto de_antes = velho ? velho->ler(quando) : std::nullopt;
    if (de_antes && antes == destino && assinatura_vale(destino, chave_publica_de(chave)))
        return gravar(pacote + quando, *de_antes);
    const int64_t depois = std::atoll(de_antes.value_or("0").c_str()) + 1;
    gravar(pacote + quando, std::to_string(std::max<int64_t>(std::time(nullptr), depois)));
    entradas.emplace_back(quando, pacote + quando);
    const std::string parte = destino + PARTE;
    conferir(ArquivoTar::gravar(parte, entradas) && assinar_arquivo(parte, chave), parte);
    fs::rename(parte, destino);
}

// What was half written when an earlier one ended.
void tirar_partes(const std::string& pasta) {
    for (const auto& e : fs::directory_iterator(pasta))
        if (e.path().extension() == PARTE) fs::remove_all(e.path());
}

void trocar(const std::string& novo, const std::string& lugar) {
    const std::string velho = lugar + ".velho";
    fs::remove_all(velho);
    if (fs::exists(lugar)) fs::rename(lugar, velho);
    fs::rename(novo, lugar);
    fs::remove_all(velho);
}

}  // namespace

void para_todos(const std::string& pasta) {
    const auto abrir = [](const fs::path& p) {
        const bool roda = (fs::status(p).permissions() & fs::perms::owner_exec) != fs::perms::none;
        fs::permissions(p, fs::perms(roda ? 0755 : 0644));
    };
    abrir(pasta);
    for (const auto& e : fs::recursive_directory_iterator(pasta)) abrir(e.path());
}

std::string lancar(const Lancamento& l) {
    const std::string jogo = l.saida + "/orvanth-" + PLATAFORMA, novo = jogo + PARTE,
                      pacote = novo + "/pacote", entrega = l.saida + "/atualizacao/" + PLATAFORMA + "/";
    if (chave_publica_de(l.chave).empty()) return "that is no private key";
    // With any other address the installed games would find no server, and so never ask for a better release.
    if (!ler_endereco(l.servidor, "ws"))
        return "\"" + l.servidor +
               "\" is no server's address: one is like wss://play.example.org, or ws:// where no TLS is";
    const Valor config = configurar(l);
    if (!config.eh_dic()) return "no game package in " + l.pacote;
    if (fs::exists(jogo) && !fs::exists(jogo + "/pacote/" + MARCA)) return jogo + " holds something else";

    // It takes its place when it is whole: so whatever ends this early, the next one can begin.
    fs::remove_all(novo);
    fs::create_directories(novo);
    fs::create_directories(entrega);
    tirar_partes(entrega);
    fs::copy(l.pacote, pacote, fs::copy_options::recursive);
    fs::copy_file(l.programa, novo + "/" + PROGRAMA);
    fs::copy_file(AVISOS_DE_LICENCA, novo + "/" + LICENCAS);
    gravar(pacote + "/config/motor.json", escrever_json_legivel(config));

    Entradas arte, codigo;
    for (auto& e : arquivos_de(pacote))
        (e.first.starts_with("assets/") ? arte : codigo).push_back(std::move(e));
    for (const char* nome : {PROGRAMA, LICENCAS})
        codigo.emplace_back(std::string(EM_PACOTES) + nome, novo + "/" + nome);

    const std::string classes = config["atualizacao"]["classes"].texto("1");
    const Valor versao = dic({{"classes", classes}}),
                oferecida = json_ou_nulo(ler_arquivo(entrega + "versao.json").value_or(""));
    gravar(pacote + "/" + MARCA, classes);
    for (auto& [tipo, entradas] : {std::pair<std::string, Entradas&>{"arte", arte}, {"codigo", codigo}}) {
        const std::string qual = versao_de(entradas), nome = tipo + "-" + qual + ".tar",
                          marca = "versao_" + tipo + ".txt";
        gravar(pacote + "/" + marca, qual);
        entradas.emplace_back(marca, pacote + "/" + marca);
        empacotar(entrega + nome, pacote + "/", std::string("versao_") + tipo + "_quando.txt", entradas,
                  entrega + oferecida[tipo + std::string("_arquivo")].texto(), l.chave);
        versao.por(tipo, qual);
        versao.por(tipo + "_arquivo", nome);
        versao.por(tipo + "_sha256", sha256_de_arquivo(entrega + nome));
        versao.por(tipo + "_bytes", static_cast<int64_t>(fs::file_size(entrega + nome)));
    }
    para_todos(novo);
    trocar(novo, jogo);
    // The last thing to change: from now on players are offered the new packs.
    gravar(entrega + "versao.json", escrever_json_legivel(versao));
    para_todos(l.saida + "/atualizacao");
    return "";
}
