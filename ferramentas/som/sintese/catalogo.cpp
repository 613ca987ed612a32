#include "ferramentas/som/sintese/catalogo.h"

#include <fstream>
#include <iterator>

#include "motor/valores/json.h"

namespace {

[[noreturn]] void falta(const std::string& texto) { throw std::runtime_error(texto); }

Valor ler_catalogo(const std::string& arquivo) {
    std::ifstream entrada(arquivo);
    ErroJson erro;
    const auto valor = ler_json(std::string(std::istreambuf_iterator<char>(entrada), {}), &erro);
    if (!valor) falta(arquivo + ":" + std::to_string(erro.linha) + ": " + erro.mensagem);
    return *valor;
}

// Rows of a table of the plan, each as column → text.
std::vector<std::map<std::string, std::string>> ler_plano(const std::string& arquivo) {
    std::ifstream entrada(arquivo);
    std::string texto;
    std::vector<std::string> colunas;
    std::vector<std::map<std::string, std::string>> linhas;
    while (std::getline(entrada, texto)) {
        const auto campos = separar(texto, ',');
        if (colunas.empty())
            colunas = campos;
        else
            for (size_t i = 0; i < std::min(campos.size(), colunas.size()); ++i) {
                if (i == 0) linhas.emplace_back();
                linhas.back()[colunas[i]] = campos[i];
            }
    }
    if (linhas.empty()) falta(arquivo + ": no rows");
    return linhas;
}

Valor sons(const Estudio& estudio) {
    Valor todos = Valor::novo_dic();
    for (const Efeito& e : estudio.efeitos()) {
        if (e.eh_laco()) continue;
        Valor arquivos = Valor::nova_lista();
        for (int k = 0; k < e.tomadas; ++k) arquivos.juntar(Estudio::arquivo_do_efeito(e.id, k));
        todos.por(e.id, dic({{"arquivos", arquivos},
                             {"volume", 1},
                             {"tom", e.tom},
                             {"grupo", e.grupo},
                             {"nome", e.nome},
                             {"onde", e.onde}}));
    }
    return todos;
}

Valor musicas(const Estudio& estudio) {
    Valor todas = Valor::novo_dic();
    for (const std::string& id : estudio.faixas()) {
        const Partitura& peca = estudio.partituras().at(id);
        todas.por(id, dic({{"arquivo", Estudio::arquivo_da_faixa(id)},
                           {"volume", 0.8},
                           {"nome", peca.nome},
                           {"onde", peca.onde}}));
    }
    return todas;
}

// Every region and town gets its own entry, so that the music does not change with each patch of ground. What
// the catalogue names by hand stays; else fields and towns play the music of their people, other land that of
// its ground.
void por_lugares(const Valor& lugares, const Valor& povos, const std::string& plano) {
    std::map<std::string, Valor> povo_de;
    const Valor regioes = lugares.dic_em("regioes"), cidades = lugares.dic_em("cidades");
    for (const auto& r : ler_plano(plano + "/regioes.csv")) {
        const Valor povo = povo_de[r.at("id")] = povos[r.at("continente")];
        const Valor campo = r.at("bioma") == "campo" ? povo["campo"] : Valor();
        if (!regioes.tem(r.at("id")))
            regioes.por(r.at("id"), campo.nulo() ? lugares["biomas"][r.at("bioma")] : campo);
    }
    for (const auto& v : ler_plano(plano + "/vilas.csv")) {
        const Valor vila = povo_de[v.at("id")]["vila"];
        if (!cidades.tem(v.at("id"))) cidades.por(v.at("id"), vila.nulo() ? lugares["vila"] : vila);
    }
}

// Every text below `v` must be a key of `existem`.
void conferir(const Valor& v, const Valor& existem, const std::string& onde) {
    for (const auto& [chave, valor] : v.itens()) conferir(valor, existem, onde + "." + std::string(chave));
    if (!v.eh_dic() && !existem.tem(v.vista()))
        falta("catalogo.json: " + onde + " names " + escrever_json(v) + ", which does not exist");
}

void conferir_clima(const Estudio& estudio, const Valor& clima, const Valor& sons) {
    if (!sons.tem(clima["trovao"].vista())) falta("catalogo.json: climaSom.trovao names no sound");
    for (const auto& [tipo, laco] : clima["laco"].itens()) {
        const std::string arquivo = laco["arquivo"].texto();
        if (!std::ranges::any_of(estudio.efeitos(), [&](const Efeito& e) {
                return e.eh_laco() && Estudio::arquivo_do_efeito(e.id, 0) == arquivo;
            }))
            falta("catalogo.json: no weather loop makes " + arquivo);
    }
}

void conferir_vozes(const Valor& sons, const std::string& plano) {
    for (const auto& m : ler_plano(plano + "/monstros.csv"))
        for (const char* fim : {"", "_MORTE"})
            if (const std::string id = "SFX_VOZ_" + m.at("familia") + fim; !sons.tem(id))
                falta("efeitos.txt: no " + id);
}

std::string em_maiusculas(std::string texto) {
    for (char& c : texto) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return texto;
}

}  // namespace

Valor tabela_audio(const Estudio& estudio, const std::string& pasta, const std::string& plano) {
    const Valor a_mao = ler_catalogo(pasta + "/catalogo.json");
    const Valor povos = a_mao["povos"];
    a_mao.tirar("povos");
    Valor tabela = dic({{"sons", sons(estudio)}, {"musicas", musicas(estudio)}});
    tabela.fundir(a_mao);
    por_lugares(tabela["lugares"], povos, plano);

    conferir(tabela["lugares"], tabela["musicas"], "lugares");
    for (const char* chave : {"atalhos", "porClasse", "eventos"})
        conferir(tabela[chave], tabela["sons"], chave);
    for (const auto& [lugar, tipo] : tabela["passos"].itens())
        if (!tabela["sons"].tem("SFX_PASSO_" + em_maiusculas(tipo.texto())))
            falta("catalogo.json: no sound for the steps of " + std::string(lugar));
    conferir_clima(estudio, tabela["climaSom"], tabela["sons"]);
    conferir_vozes(tabela["sons"], plano);
    return tabela;
}
