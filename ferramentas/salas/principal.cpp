// oficina_salas --saida=PACKAGE --dados=TABLES: paints the floor pictures of the rooms behind the doors, and
// lays the dungeons by their plans (masmorras.h). A room of the table `interiors` says what it is laid with
// (`piso`, `parede`: things of assets_catalog, one tile each) and where its walls stand (`solid`).
//
// With --mostra=FOLDER, for people: the rooms as they are furnished, the dungeons as they are seen.
#include <algorithm>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/base/paleta.h"
#include "ferramentas/salas/masmorras.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"
#include "motor/valores/json.h"

namespace {

constexpr int TILE = 32, PONTO = 2;  // an art pixel is 2 x 2 pixels of the room
constexpr int SOMBRA = 6;            // how far a wall darkens the floor before it

class Salas {
  public:
    explicit Salas(std::string pacote) : pacote_(std::move(pacote)) {
        props_ = tabela("assets_catalog")["props"];
        salas_ = tabela("interiors")["rooms"];
    }

    const Valor& todas() const { return salas_; }
    const Valor& coisas() const { return props_; }

    Imagem chao(const Valor& sala) const {
        const Valor& solido = sala["solid"];
        const Imagem piso = coisa(sala["piso"].vista()), parede = coisa(sala["parede"].vista());
        const auto eh_parede = [&](int i, int j) {
            const std::string_view linha = solido[std::clamp(j, 0, altura(sala) - 1)].vista();
            return linha[static_cast<size_t>(std::clamp(i, 0, largura(sala) - 1))] == '#';
        };
        Imagem p(largura(sala) * TILE, altura(sala) * TILE);
        for (int j = 0; j < altura(sala); ++j)
            for (int i = 0; i < largura(sala); ++i)
                p.colar(eh_parede(i, j) ? parede : piso, i * TILE, j * TILE);
        const Cor8 escuro = rampa("ink")[0], topo = rampa("wood")[1], luz = rampa("wood")[3];
        for (int j = 0; j < altura(sala); ++j)
            for (int i = 0; i < largura(sala); ++i) {
                const int x = i * TILE, y = j * TILE;
                if (!eh_parede(i, j)) {
                    if (eh_parede(i, j - 1))
                        for (int k = 0; k < SOMBRA; ++k)
                            risco(p, x, y + k * PONTO, TILE, escuro, 90 - k * 15);
                    if (eh_parede(i - 1, j)) coluna(p, x, y, escuro, 70), coluna(p, x + PONTO, y, escuro, 40);
                    continue;
                }
                // Seen from above, only a wall over floor shows its face; of all others one sees the top.
                if (eh_parede(i, j + 1) && (j == 0 || eh_parede(i, j + 2) || j + 2 >= altura(sala)))
                    encher(p, x, y, topo);
                else if (eh_parede(i, j + 1))
                    risco(p, x, y, TILE, luz, 255);
                else
                    risco(p, x, y + TILE - PONTO, TILE, escuro, 150);
                if (j + 1 == altura(sala)) encher(p, x, y, topo), risco(p, x, y, TILE, luz, 255);
            }
        return p;
    }

    Imagem mobiliada(const Valor& sala) const {
        Imagem p = chao(sala);
        std::vector<Valor> moveis(sala["sprites"].elementos().begin(), sala["sprites"].elementos().end());
        const auto ordem = [](const Valor& m) { return m["flat"].logico() ? -1 : m["y"].real(); };
        std::ranges::stable_sort(moveis, {}, ordem);
        for (const Valor& m : moveis) {
            if (!m.tem("prop")) continue;
            const Imagem i = coisa(m["prop"].vista());
            p.colar(i, static_cast<int>(m["x"].inteiro()) - i.largura() / 2,
                    static_cast<int>(m["y"].inteiro()) - i.altura());
        }
        return p;
    }

  private:
    static int largura(const Valor& sala) { return static_cast<int>(sala["w"].real()); }
    static int altura(const Valor& sala) { return static_cast<int>(sala["h"].real()); }
    static const std::vector<Cor8>& rampa(std::string_view nome) {
        return paleta()[static_cast<size_t>(indice_rampa(nome))].cores;
    }

    static void risco(Imagem& p, int x, int y, int comprimento, Cor8 cor, int forca) {
        cor.a = static_cast<uint8_t>(forca);
        p.colar(Imagem(comprimento, PONTO, cor), x, y);
    }
    static void coluna(Imagem& p, int x, int y, Cor8 cor, int forca) {
        cor.a = static_cast<uint8_t>(forca);
        p.colar(Imagem(PONTO, TILE, cor), x, y);
    }
    static void encher(Imagem& p, int x, int y, Cor8 cor) { p.colar(Imagem(TILE, TILE, cor), x, y); }

    Valor tabela(const std::string& nome) const {
        const Valor v = json_ou_nulo(ler_arquivo(pacote_ + "/dados/" + nome + ".json").value_or(""));
        if (!v.eh_dic()) throw std::runtime_error("no table " + nome);
        return v;
    }

    Imagem coisa(std::string_view id) const {
        const auto i = ler_imagem(pacote_ + "/" + props_[id]["image"].texto());
        if (!i) throw std::runtime_error("no picture of " + std::string(id));
        return *i;
    }

    std::string pacote_;
    Valor props_, salas_;
};

Imagem retrato(const Valor& m, const std::string& pacote) {
    const int w = static_cast<int>(m["w"].inteiro());
    Imagem p(w * TILE, static_cast<int>(m["h"].inteiro()) * TILE);
    const Valor& folha = m["tiles"]["tilesets"][0];
    const Imagem celulas = ler_imagem(pacote + "/" + folha["image"].texto()).value_or(Imagem());
    const int colunas = static_cast<int>(folha["cols"].inteiro());
    for (const Valor& camada : m["tiles"]["camadas"].elementos())
        for (size_t i = 0; i + 1 < camada["cells"].tamanho(); i += 2) {
            const int onde = static_cast<int>(camada["cells"][i].inteiro());
            const int n = static_cast<int>(camada["cells"][i + 1].inteiro()) - 1;
            p.colar(celulas.recorte(n % colunas * TILE, n / colunas * TILE, TILE, TILE), onde % w * TILE,
                    onde / w * TILE);
        }
    for (const Valor& s : m["sprites"].elementos())
        if (const auto i = ler_imagem(pacote + "/" + s["image"].texto()))
            p.colar(*i, static_cast<int>(s["x"].inteiro()) - i->largura() / 2,
                    static_cast<int>(s["y"].inteiro()) - i->altura());
    return p;
}

void assentar_masmorras(const Valor& coisas, const std::string& dados, const std::string& saida,
                        const std::string& mostra) {
    const Valor tabela = json_ou_nulo(ler_arquivo(dados + "/masmorras.json").value_or(""));
    const Valor prontas = dic();
    for (const auto& [id, m] : tabela["masmorras"].itens()) {
        try {
            prontas.por(id, assentar_masmorra(m, coisas));
        } catch (const std::exception& erro) {
            throw std::runtime_error("dungeon " + std::string(id) + ": " + erro.what());
        }
        if (!mostra.empty())
            gravar_imagem(retrato(prontas[id], saida), mostra + "/masm_" + std::string(id) + ".png");
    }
    if (!tabela.eh_dic() || !tabela.por("masmorras", prontas) ||
        !gravar_arquivo(saida + "/dados/masmorras.json", escrever_json(tabela)))
        throw std::runtime_error("cannot complete the table masmorras");
}

}  // namespace

int main(int argc, char** argv) try {
    std::string saida, mostra, dados = "dados";
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        if (a.starts_with("--saida=")) saida = a.substr(8);
        if (a.starts_with("--mostra=")) mostra = a.substr(9);
        if (a.starts_with("--dados=")) dados = a.substr(8);
    }
    if (saida.empty()) {
        std::fprintf(stderr, "usage: oficina_salas --saida=PACKAGE --dados=TABLES [--mostra=FOLDER]\n");
        return 2;
    }
    const Salas salas(saida);
    for (const auto& [chave, sala] : salas.todas().itens()) {
        if (!sala.tem("piso")) continue;
        if (!gravar_imagem(salas.chao(sala), saida + "/" + sala["base"].texto()))
            throw std::runtime_error("cannot write " + sala["base"].texto());
        if (!mostra.empty()) gravar_imagem(salas.mobiliada(sala), mostra + "/" + std::string(chave) + ".png");
    }
    assentar_masmorras(salas.coisas(), dados, saida, mostra);
    return 0;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "[salas] %s\n", erro.what());
    return 1;
}
