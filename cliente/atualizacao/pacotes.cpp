#include "cliente/atualizacao/pacotes.h"

#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/arquivos/assinatura.h"
#include "motor/arquivos/processo.h"
#include "motor/arquivos/resumo.h"
#include "motor/arquivos/tar.h"

namespace {

namespace fs = std::filesystem;

constexpr size_t NOME_MAX = 100;
// In the package, and where it is taken out to be started.
constexpr const char *PROGRAMA = "programa/orvanth", *PROGRAMA_SOLTO = "orvanth";
// A program that an update brought is told where the game is installed.
constexpr const char *ONDE_PACOTE = "ORV_PACOTE", *ONDE_PROGRAMA = "ORV_INSTALADO";

// {kind: file name}
constexpr const char* INSTALADOS = "aplicada.json";
// {versoes: {kind: version}}, and while the update is on trial `antes`, what was installed until then, and
// `processo`, the run of the program that tries it. Without these two it has failed.
constexpr const char* PROVA = "prova.json";

std::string na_pasta(std::string_view nome) { return no_usuario("atualizacao/" + std::string(nome)); }
Valor ler_em(const char* nome) { return json_ou_nulo(ler_arquivo(na_pasta(nome)).value_or("")); }
bool gravar_em(const char* nome, const Valor& v) { return gravar_arquivo(na_pasta(nome), escrever_json(v)); }

// Files that are read anew when the game goes on with an update.
bool sempre_relido(std::string_view caminho) {
    return caminho.starts_with("dados/") || caminho.starts_with("config/") || caminho.starts_with("versao_");
}

bool programa_novo(const std::optional<std::string>& programa) {
    return programa && programa != ler_arquivo(ESTE_PROGRAMA);
}

}  // namespace

Pacotes& pacotes() {
    static Pacotes unico;
    return unico;
}

void Pacotes::abrir(const Argumentos& argumentos) {
    const bool lancado = pacote().existe("versao_classes.txt") || ambiente("ORV_FORCAR_ATUALIZAR") == "1";
    ligado_ = lancado && !argumentos.tem("servidor") && ambiente("ORV_SEM_ATUALIZAR") != "1";
    if (!ligado_) return;
    // The installed package says whom to believe; no update can change that.
    chave_ = json_ou_nulo(pacote().ler("config/motor.json").value_or(""))["atualizacao"]["chave"].texto();
    base_ = pacote().camadas();

    Valor quais = instalados();
    if (const Valor prova = ler_em(PROVA); prova.tem("antes")) {
        const auto quem = static_cast<pid_t>(prova["processo"].inteiro());
        if (quem == 0) {
            prova.por("processo", getpid());
            gravar_em(PROVA, prova);
        } else if (quem != getpid() && kill(quem, 0) != 0) {
            quais = voltar_atras();  // it has ended, and never showed itself
        }
    }
    if (comecar(quais)) return;
    if (const Valor antes = voltar_atras(); !antes.nulo()) comecar(antes);
}

bool Pacotes::comecar(const Valor& quais) {
    const bool montou = montar(quais);
    return por_programa() && montou;
}

bool Pacotes::montar(const Valor& quais) {
    pacote().por_camadas(base_);
    aplicados_ = dic();
    bool todos = true;
    for (const char* tipo : TIPOS) {
        const std::string nome = quais[tipo].texto();
        if (nome.empty()) continue;
        const std::string este = arquivo(nome);
        const bool certo = assinado(este);
        // Whoever installed the game anew plays what he installed.
        if (certo && mais_velho(este, tipo)) continue;
        if (certo && pacote().montar_arquivo(este)) {
            aplicados_.por(tipo, nome);
            continue;
        }
        std::fprintf(stderr, "[atualizacao] não deu para carregar %s\n", nome.c_str());
        todos = false;
    }
    return todos;
}

// The files of the game go with its program: when that cannot be started, neither can be used.
bool Pacotes::por_programa() {
    const auto programa = pacote().ler(PROGRAMA);
    if (!programa_novo(programa)) return true;
    const std::string solto = na_pasta(PROGRAMA_SOLTO);
    std::error_code erro;
    if (gravar_se_mudou(solto, *programa)) {
        fs::permissions(solto, fs::perms(0755), erro);
        setenv(ONDE_PACOTE, pacote().raiz().c_str(), 1);
        setenv(ONDE_PROGRAMA, fs::read_symlink(ESTE_PROGRAMA, erro).c_str(), 0);
        virar(solto);
    }
    std::fprintf(stderr, "[atualizacao] o programa novo não abriu\n");
    montar(dic());
    return false;
}

std::string Pacotes::versao(std::string_view qual) {
    const auto texto = pacote().ler("versao_" + std::string(qual) + ".txt");
    return texto ? std::string(texto::aparado(*texto)) : "dev";
}

bool Pacotes::nome_simples(std::string_view nome) {
    const auto letra = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
               c == '_' || c == '.';
    };
    return nome.size() > FIM.size() && nome.size() <= NOME_MAX && nome.front() != '.' &&
           nome.ends_with(FIM) && std::ranges::all_of(nome, letra);
}

std::string Pacotes::arquivo(std::string_view nome) { return na_pasta(nome); }

bool Pacotes::assinado(const std::string& arquivo) const { return assinatura_vale(arquivo, chave_); }

bool Pacotes::mais_velho(const std::string& arquivo, std::string_view tipo) {
    const std::string quando = "versao_" + std::string(tipo) + "_quando.txt";
    const auto dele = ArquivoTar::abrir(arquivo);
    const auto segundos = [](const std::optional<std::string>& t) {
        return std::atoll(t.value_or("0").c_str());
    };
    return dele && segundos(dele->ler(quando)) < segundos(pacote().ler(quando));
}

Valor Pacotes::instalados() const {
    const Valor gravados = ler_em(INSTALADOS), r = dic();
    for (const char* tipo : TIPOS)
        if (nome_simples(gravados[tipo].vista())) r.por(tipo, gravados[tipo]);
    return r;
}

Pacotes::Fim Pacotes::instalar(const Valor& novos, const Valor& versoes) {
    const Valor antes = aplicados_;  // not `instalados`: a second game may have written there since
    Fim fim = trocar_ja(novos);
    const Valor prova = dic({{"versoes", versoes}});
    if (fim == Fim::Reabrir) prova.por("antes", antes);
    // What cannot be written down would be downloaded and started again for ever.
    const bool anotou = fim == Fim::Pronto || gravar_em(PROVA, prova);
    if (fim != Fim::Falhou && !(anotou && gravar_em(INSTALADOS, novos))) fim = Fim::Falhou;
    if (fim == Fim::Pronto) {
        esquecer_falha();
        limpar();
    }
    return fim;
}

Pacotes::Fim Pacotes::trocar_ja(const Valor& novos) {
    const auto impressao = [](const std::string& caminho) {
        return sha256_hexa(pacote().ler(caminho).value_or(""));
    };
    std::map<std::string, std::string> em_uso;
    for (const std::string& caminho : pacote().lidos())
        if (!sempre_relido(caminho)) em_uso[caminho] = impressao(caminho);

    const auto camadas_antes = pacote().camadas();
    const Valor aplicados_antes = aplicados_;
    const bool montou = montar(novos);
    std::string mudados;
    for (const auto& [caminho, velha] : em_uso)
        if (impressao(caminho) != velha) mudados += (mudados.empty() ? "" : ", ") + caminho;
    if (mudados.empty() && programa_novo(pacote().ler(PROGRAMA))) mudados = PROGRAMA;
    if (montou && mudados.empty() && ambiente("ORV_SEMPRE_REABRIR") != "1") {
        dados().carregar();
        return Fim::Pronto;
    }
    pacote().por_camadas(camadas_antes);
    aplicados_ = aplicados_antes;
    if (!montou) return Fim::Falhou;
    std::printf("[atualizacao] mudou o que já estava carregado (precisa reabrir): %s\n", mudados.c_str());
    return Fim::Reabrir;
}

// Gives what there was before; null when there is nothing to go back to. On a full disk it cannot be written down.
Valor Pacotes::voltar_atras() {
    const Valor prova = ler_em(PROVA), &antes = prova["antes"];
    if (antes.nulo()) return {};
    gravar_em(INSTALADOS, antes);
    gravar_em(PROVA, dic({{"versoes", prova["versoes"]}}));
    return antes;
}

bool Pacotes::falhou(const Valor& versoes) const {
    const Valor prova = ler_em(PROVA);
    return prova.eh_dic() && !prova.tem("antes") && prova["versoes"] == versoes;
}

void Pacotes::esquecer_falha() {
    std::error_code ignorado;
    fs::remove(na_pasta(PROVA), ignorado);
}

void Pacotes::vingou() {
    const Valor prova = ler_em(PROVA);
    // What this run has installed itself is tried by the next one.
    if (!ligado_ || !prova.tem("antes") || prova["processo"].inteiro() != getpid()) return;
    const Valor versoes = prova["versoes"];
    // A pack that holds another version than was announced would be offered again and again.
    const bool certas = std::ranges::all_of(
        versoes.itens(), [](const Valor::Item& v) { return versao(v.chave()) == v.valor.vista(); });
    if (certas)
        esquecer_falha();
    else
        gravar_em(PROVA, dic({{"versoes", versoes}}));
    limpar();
}

void Pacotes::limpar() {
    const Valor ficam = instalados();
    std::error_code erro;
    for (const auto& e : fs::directory_iterator(na_pasta(""), erro)) {
        const std::string nome = e.path().filename();
        const auto eh = [&](const Valor::Item& i) { return i.valor.vista() == nome; };
        const bool nosso = nome.ends_with(FIM) || nome.ends_with(PARTE);
        if (nosso && std::ranges::none_of(ficam.itens(), eh)) fs::remove(e.path(), erro);
    }
}

void Pacotes::reiniciar() {
    if (!reiniciar_) return;
    const std::string instalado = ambiente(ONDE_PROGRAMA);
    virar(instalado.empty() ? ESTE_PROGRAMA : instalado);
}
