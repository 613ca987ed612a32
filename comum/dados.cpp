/*
 * Loads the package's JSON tables into one instance per thread and hands them out live. Loading
 * and replacing both raise the version, by which values derived from tables know that they are
 * stale. Fingerprints are taken when asked for, or ahead of time on a worker thread, whose results
 * count only if the version stood still meanwhile.
 */
#include "comum/dados.h"

#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"

namespace {

constexpr std::string_view PASTA = "dados/", FIM = ".json";

std::string impressao_de(const Valor& tabela) { return md5_hexa(escrever_json_ordenado(tabela)); }

// The fingerprints of the package's own tables. Reads the files again, so that a worker thread can do it.
Dados::Impressoes impressoes_do_pacote(const std::set<std::string, std::less<>>& nomes) {
    Dados::Impressoes r;
    for (const std::string& nome : nomes)
        if (const auto texto = pacote().ler(std::string(PASTA) + nome + std::string(FIM)))
            if (const auto tabela = ler_json(*texto)) r[nome] = impressao_de(*tabela);
    return r;
}

}  // namespace

Dados& dados() {
    // A table replaced on one thread does not change in the instances of the others.
    static thread_local Dados unico = [] {
        Dados d;
        d.carregar();
        return d;
    }();
    return unico;
}

void Dados::carregar() {
    tabelas_.clear();
    impressoes_.clear();
    do_pacote_.clear();
    erros_.clear();
    ++versao_;
    motor_ = json_ou_nulo(pacote().ler("config/motor.json").value_or(""));
    if (!motor_.eh_dic()) motor_ = dic();
    for (const std::string& arquivo : pacote().listar("dados")) {
        if (!arquivo.ends_with(FIM) || arquivo.starts_with('_')) continue;
        ErroJson erro;
        const std::string nome = arquivo.substr(0, arquivo.size() - FIM.size());
        // A file that does not parse leaves only its entry in `erros_`; `obter` then answers with
        // an empty dictionary.
        if (const auto tabela = ler_json(pacote().ler(std::string(PASTA) + arquivo).value_or(""), &erro))
            tabelas_[nome] = *tabela, do_pacote_.insert(nome);
        else
            erros_.push_back(arquivo + ": linha " + std::to_string(erro.linha) + " — " + erro.mensagem);
    }
}

Valor Dados::obter(std::string_view nome) const {
    const auto it = tabelas_.find(nome);
    return it == tabelas_.end() || it->second.nulo() ? dic() : it->second;
}

std::vector<std::string> Dados::nomes() const {
    std::vector<std::string> r;
    for (const auto& [nome, tabela] : tabelas_) r.push_back(nome);
    return r;
}

void Dados::trocar(std::string_view nome, Valor tabela, const std::string& impressao) {
    tabelas_.insert_or_assign(std::string(nome), std::move(tabela));
    // The old fingerprint has to go first, since `emplace` would leave it standing.
    if (const auto it = impressoes_.find(nome); it != impressoes_.end()) impressoes_.erase(it);
    if (!impressao.empty()) impressoes_.emplace(nome, impressao);
    if (const auto it = do_pacote_.find(nome); it != do_pacote_.end()) do_pacote_.erase(it);
    ++versao_;
}

Valor Dados::publica(std::string_view nome) const {
    const Valor tabela = obter(nome);
    if (nome != "servidor" || !tabela.tem("admins")) return tabela;
    // A new dictionary is filled, so that taking the list out leaves the live table whole.
    const Valor sem = dic();
    sem.fundir(tabela);
    sem.tirar("admins");
    return sem;
}

std::string Dados::impressao(std::string_view nome) {
    const auto it = impressoes_.find(nome);
    if (it != impressoes_.end()) return it->second;
    return impressoes_[std::string(nome)] = impressao_de(publica(nome));
}

Tarefa<void> Dados::tirar_impressoes() {
    if (do_pacote_.empty()) co_return;
    const uint64_t versao = versao_;
    const auto calcular = [nomes = do_pacote_] { return impressoes_do_pacote(nomes); };
    Impressoes feitas = co_await laco().em_fio(calcular);
    // A table replaced during the wait may have made these results stale. All are dropped, and
    // `do_pacote_` stays as it is, so a later call can try again.
    if (versao != versao_) co_return;
    // `merge` keeps a fingerprint that `impressao` stored during the wait.
    impressoes_.merge(feitas);
    do_pacote_.clear();
}
