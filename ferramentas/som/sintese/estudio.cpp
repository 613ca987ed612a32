#include "ferramentas/som/sintese/estudio.h"

#include <algorithm>
#include <filesystem>

#include "ferramentas/som/sintese/gravacao.h"

namespace {

constexpr const char* MOTIVOS = "motivos";
constexpr const char* TOQUE = "toque_";  // short cues, which only effects play
constexpr double SILENCIO_NA_SUITE = 9;

// A sound of the wrong name or length is a mistake of the texts too.
void conferir(const std::vector<Efeito>& efeitos, const std::map<std::string, Partitura>& partituras) {
    for (const Efeito& e : efeitos) {
        if (!e.eh_musica()) continue;
        if (!partituras.contains(e.camadas.front().nome))
            throw ErroDeTexto(e.lugar, "there is no score " + e.camadas.front().nome);
        if (e.fim <= 0) throw ErroDeTexto(e.lugar, "a sound made of a score needs fim=");
    }
}

}  // namespace

Estudio::Estudio(const std::string& pasta) : orquestra_(pasta + "/instrumentos.txt") {
    std::string faltas;
    const auto tentar = [&](auto&& ler) {
        try {
            ler();
        } catch (const std::runtime_error& e) {
            faltas += (faltas.empty() ? "" : "\n") + std::string(e.what());
        }
    };
    const Motivos motivos = ler_motivos(pasta + "/partituras/" + MOTIVOS + ".txt");
    for (const auto& entrada : std::filesystem::directory_iterator(pasta + "/partituras")) {
        const std::string id = entrada.path().stem().string();
        if (entrada.path().extension() != ".txt" || id == MOTIVOS) continue;
        tentar([&] { partituras_[id] = ler_partitura(entrada.path().string(), motivos, orquestra_); });
    }
    for (const auto& [id, peca] : partituras_)
        for (const auto& outra : peca.segue)
            if (!partituras_.contains(outra))
                tentar([&] { throw std::runtime_error(id + ": there is no score " + outra); });
    tentar([&] {
        efeitos_ = ler_efeitos(pasta + "/efeitos.txt", orquestra_);
        conferir(efeitos_, partituras_);
    });
    if (!faltas.empty()) throw std::runtime_error(faltas);
}

std::vector<std::string> Estudio::faixas() const {
    std::vector<std::string> lista;
    for (const auto& [id, peca] : partituras_) {
        const bool segue_outra = std::ranges::any_of(partituras_, [&](const auto& p) {
            return std::ranges::find(p.second.segue, id) != p.second.segue.end();
        });
        if (!id.starts_with(TOQUE) && !segue_outra) lista.push_back(id);
    }
    return lista;
}

Onda Estudio::gravar_faixa(const std::string& id) const {
    const Partitura& peca = partituras_.at(id);
    Onda faixa = para_onda(gravar_partitura(peca, orquestra_));
    for (const std::string& outra : peca.segue) {
        faixa.amostras.resize(faixa.amostras.size() + 2 * instantes(SILENCIO_NA_SUITE));
        const Onda seguinte = para_onda(gravar_partitura(partituras_.at(outra), orquestra_));
        faixa.amostras.insert(faixa.amostras.end(), seguinte.amostras.begin(), seguinte.amostras.end());
    }
    return faixa;
}

Onda Estudio::gravar_efeito(const Efeito& efeito, int tomada) const {
    const Partitura* toque = efeito.eh_musica() ? &partituras_.at(efeito.camadas.front().nome) : nullptr;
    const Gravado g = ::gravar_efeito(efeito, tomada, orquestra_, toque);
    return para_onda(g.som, g.mono);
}

Onda para_onda(const Estereo& som, bool mono) {
    if (mono) return {TAXA, 1, som.e};
    Onda onda{TAXA, 2, std::vector<float>(2 * som.tamanho())};
    for (size_t i = 0; i < som.tamanho(); ++i)
        onda.amostras[2 * i] = som.e[i], onda.amostras[2 * i + 1] = som.d[i];
    return onda;
}
