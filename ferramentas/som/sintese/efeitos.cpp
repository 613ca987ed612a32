#include "ferramentas/som/sintese/efeitos.h"

#include <algorithm>

#include "ferramentas/som/sintese/filtros.h"
#include "ferramentas/som/sintese/gravacao.h"
#include "ferramentas/som/sintese/medida.h"
#include "ferramentas/som/sintese/sala.h"
#include "ferramentas/som/sintese/tempo_ruim.h"

namespace {

// Loudness of the loudest 0.4 s, by group: what is heard often is quiet.
const std::map<std::string, double> NIVEIS{
    {"interface", -30}, {"itens", -27},  {"combate", -23}, {"avisos", -15}, {"trabalho", -25},
    {"monstros", -25},  {"clima", -20},  {"fazenda", -26}, {"pesca", -25},  {"oficios", -24},
    {"navegacao", -24}, {"passos", -35}, {"mundo", -25}};
constexpr double TETO = -1.5, INAUDIVEL = -46;

// `som ID group key=value … "name" "where"`
Efeito ler_cabeca(const Linha& linha) {
    const auto partes = separar(linha.texto, '"');
    const auto p = palavras(partes[0]);
    if (partes.size() != 5 || p.size() < 3)
        throw ErroDeTexto(linha.lugar, R"(write: som ID group key=value "name" "where")");
    if (!NIVEIS.contains(p[2])) throw ErroDeTexto(linha.lugar, "unknown group " + p[2]);
    Efeito e;
    e.id = p[1], e.grupo = p[2], e.nome = partes[1], e.onde = partes[3];
    e.lugar = linha.lugar;
    Campos c({p.begin() + 3, p.end()}, linha.lugar);
    e.tomadas = static_cast<int>(c.real("x", 1));
    e.tom = c.real("tom", 0);
    e.lufs = c.real("alto", NIVEIS.at(e.grupo));
    e.sala = c.real("sala", 0);
    e.cauda = c.real("cauda", e.cauda);
    e.fim = c.real("fim", 0);
    e.laco = c.real("laco", 0);
    c.acabar();
    if (e.tomadas < 1) throw ErroDeTexto(linha.lugar, "x= must be at least 1");
    return e;
}

void por_nivel(Estereo& som, double lufs) {
    const auto ganho = static_cast<float>(de_db(lufs - volume_do_momento(som)));
    for (Mono* ouvido : {&som.e, &som.d})
        for (float& x : *ouvido) x *= ganho;
    limitar(som, de_db(TETO));
}

// Cuts what nobody hears any more.
void aparar(Estereo& som) {
    const double limite = pico(som) * de_db(INAUDIVEL);
    size_t fim = som.tamanho();
    while (fim > 1 && std::abs(som.e[fim - 1]) <= limite && std::abs(som.d[fim - 1]) <= limite) --fim;
    const size_t sumindo = instantes(0.03);
    som.redimensionar(std::min(som.tamanho(), fim + sumindo));
    moldar(som, som.tamanho() - std::min(som.tamanho(), sumindo), som.tamanho(),
           [](double x) { return 1 - x; });
    som.e[0] = som.d[0] = 0;
}

}  // namespace

std::vector<Efeito> ler_efeitos(const std::string& arquivo, const Orquestra& orquestra) {
    std::vector<Efeito> efeitos;
    for (const Linha& linha : ler_linhas(arquivo)) {
        if (palavras(linha.texto)[0] == "som") {
            efeitos.push_back(ler_cabeca(linha));
            continue;
        }
        if (efeitos.empty()) throw ErroDeTexto(linha.lugar, "a layer before the first som");
        const Camada c = ler_camada(linha);
        if (c.tipo == Camada::Tipo::Nota && (!orquestra.tem(c.nome) || orquestra.eh_tambor(c.nome)))
            throw ErroDeTexto(linha.lugar, "unknown instrument " + c.nome);
        if (c.tipo == Camada::Tipo::Lencol && !efeitos.back().eh_laco())
            throw ErroDeTexto(linha.lugar, "lencol is for weather loops (laco=)");
        efeitos.back().camadas.push_back(c);
    }
    for (const Efeito& e : efeitos)
        if (e.camadas.empty()) throw ErroDeTexto(e.lugar, e.id + " has no layers");
    return efeitos;
}

Gravado gravar_efeito(const Efeito& efeito, int tomada, const Orquestra& orquestra, const Partitura* toque) {
    const uint64_t semente = semente_de(efeito.id + std::to_string(tomada));
    if (efeito.eh_laco()) return {gravar_laco(efeito, orquestra, semente), false};
    Gravado g;
    if (toque) {
        g.mono = false;
        g.som = gravar_partitura(*toque, orquestra);
        g.som.redimensionar(std::min(g.som.tamanho(), instantes(efeito.fim)));
        const size_t fim = g.som.tamanho();
        moldar(g.som, fim - fim / 4, fim,
               [](double x) { return std::cos(std::numbers::pi * x) * 0.5 + 0.5; });
    } else {
        // Takes lie within a semitone of each other, but tuned sounds stay in tune.
        constexpr double AFINACOES[] = {0, 0.6, -0.5, 1, -0.9};
        const bool afinado =
            efeito.grupo == "interface" ||
            std::ranges::any_of(efeito.camadas, [](const Camada& c) { return c.tipo == Camada::Tipo::Nota; });
        const double afinacao = afinado ? 1 : std::exp2(AFINACOES[tomada % 5] / 12);
        g.som = Estereo(tocar_camadas(efeito.camadas, orquestra, semente, afinacao));
        if (efeito.sala > 0) {
            g.mono = false;
            g.som.redimensionar(g.som.tamanho() + instantes(efeito.cauda));
            const Estereo eco = eco_da_sala(g.som, efeito.cauda);
            for (size_t i = 0; i < eco.tamanho(); ++i) {
                g.som.e[i] += static_cast<float>(eco.e[i] * efeito.sala);
                g.som.d[i] += static_cast<float>(eco.d[i] * efeito.sala);
            }
            moldar(g.som, g.som.tamanho() - instantes(efeito.cauda / 2), g.som.tamanho(),
                   [](double x) { return (1 - x) * (1 - x); });
        }
        Filtro::passa_alta(45).sobre(g.som);
    }
    aparar(g.som);
    por_nivel(g.som, efeito.lufs);
    return g;
}
