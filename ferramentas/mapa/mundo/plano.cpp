/*
 * Turns the CSV tables of a folder into one Plano and answers lookups in it. ler_plano sends its
 * files through cada_linha, which splits the text with ler_csv and hands each record to a lambda
 * as a map from column name to text; small converters then make numbers, points and sizes of the
 * fields. Regions must be read before monsters, which are stored inside them, and towns are
 * checked against regions last. The lookups return pointers into the vectors of the Plano itself.
 */
#include "ferramentas/mapa/mundo/plano.h"

#include <charconv>
#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

using Linha = std::map<std::string, std::string>;

std::vector<std::string> palavras(const std::string& texto) {
    std::istringstream fluxo(texto);
    std::vector<std::string> todas;
    for (std::string p; fluxo >> p;) todas.push_back(p);
    return todas;
}

// An empty field counts as 0, so a table may leave a number out. Otherwise the whole text must be
// the number: "12a" stops the parser before the end and throws, and so does a leading space or
// plus sign.
double numero(const std::string& texto) {
    double valor = 0;
    const auto fim = texto.data() + texto.size();
    if (texto.empty()) return 0;
    if (std::from_chars(texto.data(), fim, valor).ptr != fim)
        throw std::runtime_error("not a number: " + texto);
    return valor;
}

// Rounds halves away from zero: "2.5" gives 3 and "-2.5" gives -3.
int inteiro(const std::string& texto) { return static_cast<int>(std::lround(numero(texto))); }

// Numbers pair up in order: "10 20 30 40" gives (10, 20) and (30, 40). An empty field gives no
// points.
std::vector<Ponto> pontos(const std::string& texto) {
    const auto n = palavras(texto);
    if (n.size() % 2) throw std::runtime_error("a point lacks its second number: " + texto);
    std::vector<Ponto> todos;
    for (size_t i = 0; i + 1 < n.size(); i += 2) todos.push_back({numero(n[i]), numero(n[i + 1])});
    return todos;
}

Porte porte(const std::string& texto) {
    if (texto == "posto") return Porte::Posto;
    if (texto == "vila") return Porte::Vila;
    if (texto == "vila inicial") return Porte::Inicial;
    if (texto == "cidade") return Porte::Cidade;
    if (texto == "capital") return Porte::Capital;
    throw std::runtime_error("unknown size of a town: " + texto);
}

template <class F>
void cada_linha(const std::string& arquivo, F f) {
    std::ifstream entrada(arquivo, std::ios::binary);
    if (!entrada) throw std::runtime_error("cannot read " + arquivo);
    std::ostringstream texto;
    texto << entrada.rdbuf();
    int linha = 1;
    for (const Linha& l : ler_csv(texto.str())) {
        ++linha;
        try {
            f(l);
        } catch (const std::exception& erro) {
            throw std::runtime_error(arquivo + ":" + std::to_string(linha) + ": " + erro.what());
        }
    }
}

// The first match wins when an id occurs twice. The pointer leads into the vector and is good only
// until that vector grows or moves.
template <class T>
const T* achar(const std::vector<T>& lista, std::string_view id) {
    for (const T& t : lista)
        if (t.id == id) return &t;
    return nullptr;
}

}  // namespace

double distancia(Ponto a, Ponto b) { return std::hypot(a.x - b.x, a.y - b.y); }

const Regiao* Plano::regiao(std::string_view id) const { return achar(regioes, id); }
const Vila* Plano::vila(std::string_view id) const { return achar(vilas, id); }
const Lugar* Plano::lugar(std::string_view id) const { return achar(lugares, id); }

// Swaps the first four letters for PORTO_: REG_MAR_87 looks for PORTO_MAR_87. An id shorter than
// four letters makes substr throw.
const Lugar* Plano::porto_de(std::string_view regiao) const {
    return lugar("PORTO_" + std::string(regiao.substr(4)));
}

// Takes the first band whose upper end reaches the level, so the table must rise by `ate`. With
// bands up to 10 and 20, level 11 gets the second, and so does level 50, as the last band is open
// above. There must be at least one band.
const Faixa& Plano::faixa_do_nivel(int nivel) const {
    for (const Faixa& f : faixas)
        if (nivel <= f.ate) return f;
    return faixas.back();
}

std::vector<Linha> ler_csv(std::string_view texto) {
    std::vector<std::string> colunas, campos;
    std::vector<Linha> linhas;
    std::string campo;
    bool aspas = false;
    // The first line becomes the column names. Later a line with a single empty field is blank and
    // dropped, missing fields become empty text and surplus ones are ignored.
    auto fechar_linha = [&] {
        campos.push_back(std::move(campo));
        campo.clear();
        if (colunas.empty()) {
            colunas = std::move(campos);
        } else if (campos.size() > 1 || !campos[0].empty()) {
            Linha l;
            for (size_t i = 0; i < colunas.size(); ++i) l[colunas[i]] = i < campos.size() ? campos[i] : "";
            linhas.push_back(std::move(l));
        }
        // Also needed after the move into `colunas`, which leaves the vector in an unspecified
        // state.
        campos.clear();
    };
    for (size_t i = 0; i < texto.size(); ++i) {
        const char c = texto[i];
        // Inside quotes commas and line ends are plain text, and a doubled quote stands for one:
        // "a ""b"", c" reads as a "b", c.
        if (aspas) {
            if (c != '"')
                campo += c;
            else if (i + 1 < texto.size() && texto[i + 1] == '"')
                campo += texto[++i];
            else
                aspas = false;
        } else if (c == '"') {
            aspas = true;
        } else if (c == ',') {
            campos.push_back(std::move(campo));
            campo.clear();
        } else if (c == '\n') {
            fechar_linha();
        } else if (c != '\r') {
            campo += c;
        }
    }
    // The last line may lack its line end. After a final line end both are empty, and no extra
    // record appears.
    if (!campo.empty() || !campos.empty()) fechar_linha();
    return linhas;
}

Plano ler_plano(const std::string& pasta) {
    Plano p;
    cada_linha(pasta + "/contornos.csv", [&](const Linha& l) {
        p.contornos.push_back(
            {l.at("id"), l.at("tipo"), l.at("nome"), numero(l.at("largura")), pontos(l.at("pontos"))});
    });
    cada_linha(pasta + "/regioes.csv", [&](const Linha& l) {
        Regiao r;
        r.id = l.at("id"), r.nome = l.at("nome"), r.continente = l.at("continente"), r.bioma = l.at("bioma");
        r.chao = l.at("chao"), r.mancha = l.at("mancha");
        r.zona = l.at("zona"), r.marco = l.at("marco"), r.clima = l.at("clima"),
        r.familias = palavras(l.at("familias"));
        r.nivel_min = inteiro(l.at("nivelMin")), r.nivel_max = inteiro(l.at("nivelMax"));
        r.semente = {numero(l.at("x")), numero(l.at("y"))}, r.peso = numero(l.at("peso"));
        p.regioes.push_back(std::move(r));
    });
    cada_linha(pasta + "/monstros.csv", [&](const Linha& l) {
        Monstro m;
        m.nome = l.at("nome"), m.familia = l.at("familia"), m.categoria = l.at("categoria"),
        m.sprite = l.at("sprite");
        m.projetil = l.at("projetil"), m.bolsa = l.at("bolsa"), m.material = l.at("material");
        m.nivel = inteiro(l.at("nivel")), m.vida = inteiro(l.at("vida")), m.ataque = inteiro(l.at("ataque"));
        m.defesa = inteiro(l.at("defesa")), m.mdef = inteiro(l.at("mdef")), m.xp = inteiro(l.at("xp"));
        // The lookup is const but `p` is not, so writing through the pointer is allowed. It stays
        // good because no region is added while monsters are read.
        auto* r = const_cast<Regiao*>(p.regiao(l.at("regiao")));
        if (!r) throw std::runtime_error("unknown region " + l.at("regiao"));
        r->monstros.push_back(std::move(m));
    });
    cada_linha(pasta + "/vilas.csv", [&](const Linha& l) {
        Vila v;
        v.id = l.at("id"), v.nome = l.at("nome"), v.x = inteiro(l.at("x")), v.y = inteiro(l.at("y"));
        v.metade = inteiro(l.at("metade")), v.porte = porte(l.at("tamanho")),
        v.estradas = palavras(l.at("estradas"));
        v.estilo = inteiro(l.at("estilo"));
        // Only the last word of the field is the distance of the wall; an empty field leaves 0, no
        // wall.
        const auto m = palavras(l.at("muralha"));
        if (!m.empty()) v.muralha = inteiro(m.back());
        p.vilas.push_back(std::move(v));
    });
    cada_linha(pasta + "/lugares.csv", [&](const Linha& l) {
        // Filled by position, here and for people and bands: the values must follow the order of
        // the fields in the struct, as two swapped texts would still compile.
        p.lugares.push_back({l.at("id"), l.at("tipo"), l.at("nome"), l.at("nota"), inteiro(l.at("x")),
                             inteiro(l.at("y")), inteiro(l.at("w")), inteiro(l.at("h"))});
    });
    cada_linha(pasta + "/pessoas.csv", [&](const Linha& l) {
        p.pessoas.push_back({l.at("id"), l.at("nome"), l.at("oficio"), l.at("vila"), l.at("loja"),
                             l.at("missoes") == "yes", l.at("onde") == "porto", inteiro(l.at("dx")),
                             inteiro(l.at("dy"))});
    });
    cada_linha(pasta + "/faixas.csv", [&](const Linha& l) {
        p.faixas.push_back({inteiro(l.at("nivel")), inteiro(l.at("ate")), l.at("minerio"), l.at("madeira"),
                            l.at("erva"), l.at("cultivo"), l.at("peixe")});
    });
    // A town shares its id with its region. This runs after the tables are read, so the message
    // names the town instead of a line.
    for (const Vila& v : p.vilas)
        if (!p.regiao(v.id)) throw std::runtime_error("town without a region: " + v.id);
    return p;
}
