/*
 * Checks the pictures, sounds and letters that the tables of the finished package use. Texts that
 * begin with "assets/" are gathered with one place that names each, then those files are read and
 * decoded in parallel, which yields the sizes of the pictures. The sizes are held against the
 * frames and columns that figures, tilesets and effects claim, so the opening has to come first.
 * Last, the characters of the tables' texts are looked up in the type faces.
 */
#include <algorithm>
#include <cmath>
#include <mutex>
#include <optional>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/conferencia/conferencias.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"
#include "motor/arquivos/onda.h"
#include "motor/palco/texto/face.h"
#include "motor/palco/texto/utf8.h"

namespace {

using Lugares = std::map<std::string, std::string>;  // file -> one place that names it

// Elements of a list keep the path of the list itself, so a finding names the list and not the
// position in it.
void cada_texto(const Valor& v, const std::string& onde, const Visita& f) {
    if (v.eh_texto()) f(v, onde);
    for (const Valor& e : v.elementos()) cada_texto(e, onde, f);
    for (const auto& [chave, e] : v.itens()) cada_texto(e, onde + "." + std::string(chave), f);
}

bool termina(const std::string& nome, std::initializer_list<std::string_view> fins) {
    return std::ranges::any_of(fins, [&](std::string_view fim) { return nome.ends_with(fim); });
}

// A width of 0 means that no picture was decoded: the file is missing, broken or no picture at
// all.
struct Tamanho {
    int largura = 0, altura = 0;
};

// Every picture and sound that a table names must open. Gives the sizes of the pictures.
std::map<std::string, Tamanho> abrir_todos(const Lugares& lugares, Achados& achados) {
    // A map cannot be reached by index, and the parallel loop hands out indices, hence the copy
    // into a vector.
    const std::vector<std::pair<std::string, std::string>> lista(lugares.begin(), lugares.end());
    std::map<std::string, Tamanho> tamanhos;
    std::mutex trava;
    para_cada_em_paralelo(lista.size(), [&](size_t i) {
        const auto& [arquivo, onde] = lista[i];
        const std::optional<std::string> bytes = pacote().ler(arquivo);
        std::string problema;
        Tamanho tamanho;
        if (!bytes) {
            problema = "missing file";
        } else if (termina(arquivo, {".png", ".jpg"})) {
            const std::optional<Imagem> imagem = decodificar_imagem(*bytes);
            if (imagem)
                tamanho = {imagem->largura(), imagem->altura()};
            else
                problema = "broken picture";
        } else if (termina(arquivo, {".ogg", ".wav"})) {
            const std::optional<Onda> onda = decodificar_onda(*bytes);
            if (!onda || onda->instantes() == 0) problema = "broken sound";
        }
        // The lock is taken after reading and decoding, so that the slow work can overlap. It
        // guards both the findings and the sizes, neither of which has a lock of its own.
        const std::lock_guard guarda(trava);
        if (!problema.empty()) achados.falha(problema, arquivo + " in " + onde);
        tamanhos[arquivo] = tamanho;
    });
    return tamanhos;
}

// A figure's sheet holds `frames` pictures for each of its rows; the client reads beyond the edge without a
// word.
void conferir_figuras(const Nomes& nomes, const std::map<std::string, Tamanho>& tamanhos, Achados& achados) {
    const Valor figuras = nomes.tabela("characters")["characters"];
    for (const auto& [id, f] : figuras.itens()) {
        const int alto = static_cast<int>(f["frame"].real(32)),
                  largo = static_cast<int>(f["frameW"].real(alto));
        if (!f["anims"].tem("idle")) achados.falha("figure without an idle picture", std::string(id));
        for (const auto& [nome, a] : f["anims"].itens()) {
            const auto t = tamanhos.find(a["image"].texto());
            // A picture that did not open was reported before and has no size to measure.
            if (t == tamanhos.end() || !t->second.largura) continue;
            const int quadros = static_cast<int>(a["frames"].real(1));
            const int linhas = f["oneRow"].logico()   ? 1
                               : f["dirs"].eh_lista() ? static_cast<int>(f["dirs"].tamanho())
                                                      : 4;
            // Each division drops the part of a frame left at the edge. With frames of 32 by 32, a
            // sheet of 250 by 128 holds 7 * 4 = 28, too few for 8 frames in 4 rows, which need 32.
            if (t->second.largura / largo * (t->second.altura / alto) < quadros * linhas)
                achados.falha("sheet too small", std::string(id) + " " + std::string(nome));
        }
        const Valor& caixa = f["bbox"];
        if (caixa.eh_lista() &&
            (caixa[2].real() > largo || caixa[3].real() > alto || caixa[0].real() >= caixa[2].real()))
            achados.falha("figure outside its frame", std::string(id));
    }
}

void conferir_folhas(const Nomes& nomes, const std::map<std::string, Tamanho>& tamanhos, Achados& achados) {
    const Valor catalogo = nomes.tabela("assets_catalog");
    for (const auto& [id, f] : catalogo["tilesets"].itens()) {
        const auto t = tamanhos.find(f["image"].texto());
        if (t != tamanhos.end() && t->second.largura < static_cast<int>(f["columns"].real()) * 32)
            achados.falha("sheet too small", "tilesets " + std::string(id));
    }
    for (const auto& [id, e] : catalogo["effects"].itens()) {
        const auto t = tamanhos.find(e["image"].texto());
        if (t == tamanhos.end() || !e.tem("fw")) continue;
        // Effects may run on over several rows, so the whole sheet counts: 200 by 128 with frames
        // of 64 by 64 gives 3 * 2 = 6.
        const int cabem = t->second.largura / static_cast<int>(e["fw"].real(1)) *
                          (t->second.altura / static_cast<int>(e["fh"].real(1)));
        if (cabem < static_cast<int>(e["frames"].real(1)))
            achados.falha("sheet too small", "effects " + std::string(id));
    }
}

// What players read must be in the text face or, as a coloured sign, in the one behind it.
void conferir_letras(const Nomes& nomes, Achados& achados) {
    std::vector<std::shared_ptr<Face>> faces;
    for (const char* arquivo : {"assets/fontes/Nunito.ttf", "assets/fontes/NotoColorEmoji.ttf"})
        if (auto face = Face::abrir(arquivo, 0)) faces.push_back(face);
    // Without a face, every sign beyond ASCII would be reported below, so this one finding stands
    // for them.
    if (faces.empty()) return achados.falha("no type face opens", "assets/fontes");
    for (const auto& [nome, tabela] : nomes.tabelas())
        cada_texto(tabela, nome, [&](const Valor& texto, const std::string& onde) {
            const std::string_view t = texto.vista();
            for (size_t i = 0; i < t.size();) {
                const size_t de = i;
                // The call moves i past the character, which is what drives the loop; de keeps its
                // first byte, so that the finding can show it whole.
                const char32_t c = utf8::proximo(t, i);
                // U+FE0F and U+200D only choose the look of a sign or join two of them, so a face
                // need not have them.
                if (c < 0x80 || c == 0xfe0f || c == 0x200d) continue;
                if (std::ranges::none_of(faces, [&](const auto& f) { return f->tem(c); }))
                    achados.falha("sign that no type face has",
                                  std::string(t.substr(de, i - de)) + " in " + onde);
            }
        });
}

}  // namespace

void conferir_arquivos(const Nomes& nomes, Achados& achados) {
    Lugares lugares;
    for (const auto& [nome, tabela] : nomes.tabelas())
        cada_texto(tabela, nome, [&](const Valor& texto, const std::string& onde) {
            // The emplace keeps the first place for a file that is named several times, so each
            // file is opened once.
            if (texto.vista().starts_with("assets/")) lugares.emplace(texto.texto(), onde);
        });
    const std::map<std::string, Tamanho> tamanhos = abrir_todos(lugares, achados);
    conferir_figuras(nomes, tamanhos, achados);
    conferir_folhas(nomes, tamanhos, achados);
    conferir_letras(nomes, achados);
}
