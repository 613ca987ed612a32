// The sequences of battle effects, one picture a frame, and the index by which the game finds them.
#include "ferramentas/arte_icones/pacote/efeitos.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/pacote/encomendas.h"
#include "ferramentas/base/paralelo.h"
#include "motor/valores/json.h"

namespace icones {
namespace {

// One side of the frame: how long it is and where the point lies, so that the point's share comes out right.
struct Lado {
    int comprimento, ponto;
};
// Finds the shortest side with room for `antes` before the point and `depois` after it, then tries
// up to 18 lengths for one where share * n is close to a whole pixel. With share 0.3, antes 5 and
// depois 10 the least length is 16.67: 17 puts the point at 5 with an error of 0.1, but 20 puts it
// exactly at 6 and wins. A fixed length is taken as it stands, without looking at the room.
Lado medir(double share, double antes, double depois, int fixo) {
    if (fixo) return {fixo, arredondar(share * fixo)};
    // A share of 0 or 1 would divide by zero, so the side that has no share asks for no length.
    // The length is at least 1.
    const double menor = std::max({share > 0 ? antes / share : 0, share < 1 ? depois / (1 - share) : 0, 1.});
    Lado melhor{0, 0};
    double erro = 9;
    for (int n = static_cast<int>(std::ceil(menor)); n < menor + 18 && erro > 0.02; ++n) {
        const int p = arredondar(share * n);
        // A longer side has to beat the best error by more than 0.02, so near ties keep the
        // shorter one. Half a pixel of tolerance allows for the rounding of the point.
        if (std::abs(share * n - p) < erro - 0.02 && p >= antes - 0.5 && n - p >= depois - 0.5)
            erro = std::abs(share * n - p), melhor = {n, p};
    }
    return melhor;
}

// Exactly two numbers or an exception; std::stod throws by itself on text that is no number.
std::vector<double> numeros(const std::string& texto, char separador) {
    std::vector<double> v;
    for (const std::string& p : palavras(texto, separador)) v.push_back(std::stod(p));
    if (v.size() != 2) throw std::runtime_error("two numbers are wanted: " + texto);
    return v;
}

}  // namespace

// Each line becomes one effect, in the order of the two files. Words after the name are settings,
// and what a line leaves out keeps the default from Efeito.
std::vector<Efeito> ler_efeitos() {
    std::vector<Efeito> lista;
    for (const char* arquivo : {"efeitos.txt", "efeitos_classes.txt"}) {
        // Begins empty for each file and holds for the lines after a "prefixo" line until the next
        // one.
        std::string prefixo;
        for (const Linha& l : ler_receitas(arquivo)) {
            std::vector<std::string> p = palavras(l.antes);
            if (p[0] == "prefixo") {
                prefixo = p.at(1);
                continue;
            }
            Efeito e;
            e.nome = prefixo + p[0];
            e.receita = l.depois;
            for (size_t i = 1; i < p.size(); ++i) {
                // The value after "=": "ms=80" gives "80". Without "=" npos + 1 wraps to 0, the
                // whole word is kept, and the chain below ends in the exception.
                const std::string valor = p[i].substr(std::min(p[i].size(), p[i].find('=') + 1));
                if (p[i].starts_with("ancora="))
                    e.ancora = {numeros(valor, ',')[0], numeros(valor, ',')[1]};
                else if (p[i].starts_with("caixa="))
                    e.caixa = {numeros(valor, 'x')[0], numeros(valor, 'x')[1]};
                else if (p[i].starts_with("vezes="))
                    e.vezes = std::stoi(valor);
                else if (p[i].starts_with("volta="))
                    e.volta = std::stoi(valor);
                else if (p[i].starts_with("ms="))
                    e.ms = std::stoi(valor);
                else
                    throw std::runtime_error(e.nome + " has a setting that nobody knows: " + p[i]);
            }
            lista.push_back(e);
        }
    }
    return lista;
}

// The size is measured on the first frame; then each frame is pasted into a new one of that size,
// shifted so that its own point falls on the common one. If the common point is at 13 and the
// frame's own at 10, it is pasted at 3.
Sequencia desenhar(const Efeito& e) {
    Sequencia s = efeito(e.receita);
    recortar(s);
    const Quadro& q = s[0];
    const Lado x = medir(e.ancora.x, q.ponto().x, q.largura() - q.ponto().x, static_cast<int>(e.caixa.x));
    const Lado y = medir(e.ancora.y, q.ponto().y, q.altura() - q.ponto().y, static_cast<int>(e.caixa.y));
    Sequencia pronta;
    for (const Quadro& quadro : s)
        pronta.emplace_back(x.comprimento, y.comprimento, x.ponto, y.ponto)
            .colar(quadro, arredondar(x.ponto - quadro.ponto().x), arredondar(y.ponto - quadro.ponto().y));
    return pronta;
}

// Indices count from 0, names from 1 with at least two digits: 0 gives "_01_v01", 9 gives
// "_10_v01".
std::string nome_do_quadro(const Efeito& e, size_t indice) {
    std::string n = std::to_string(indice + 1);
    return e.nome + "_" + (n.size() < 2 ? "0" + n : n) + "_v01";
}

// Ultimates lose the whole prefix, while auras keep the word: FX_CUSTOM_AURA_X becomes "AURA_X". A
// row holds the number of frames, the two shares and the milliseconds; a fifth number follows only
// when `volta` is not negative. The sequence is built here just to count its frames.
std::string tabela_ult_fx() {
    std::string s;
    for (const Efeito& e : ler_efeitos()) {
        const std::string_view n = e.nome;
        const std::string parte = n.starts_with("FX_CUSTOM_ULT_")    ? e.nome.substr(14)
                                  : n.starts_with("FX_CUSTOM_AURA_") ? e.nome.substr(10)
                                                                     : "";
        if (parte.empty()) continue;
        s += (s.empty() ? "" : ",\n") + ("\"" + parte + "\": [" + std::to_string(efeito(e.receita).size())) +
             ", " + texto_de_numero(e.ancora.x) + ", " + texto_de_numero(e.ancora.y) + ", " +
             std::to_string(e.ms) + (e.volta < 0 ? "]" : ", " + std::to_string(e.volta) + "]");
    }
    return s + "\n";
}

// Draws at once instead of leaving it to entregar(), because the number of frames, and with it the
// names to order, is known only after drawing.
void pedir_efeitos(Encomendas& encomendas) {
    const std::vector<Efeito> lista = ler_efeitos();
    std::vector<std::vector<std::string>> prontos(lista.size());
    std::vector<std::string> erros;
    std::mutex trava;
    // Each task writes only to its own prontos[i], which needs no lock; the list of errors is
    // shared and does.
    para_cada_em_paralelo(lista.size(), [&](size_t i) {
        try {
            for (const Quadro& q : desenhar(lista[i]))
                prontos[i].push_back(codificar_png(q.imagem(lista[i].vezes)));
        } catch (const std::exception& erro) {
            const std::lock_guard guarda(trava);
            erros.push_back(lista[i].nome + ": " + erro.what());
        }
    });
    // Tasks end in any order, so the smallest text is reported: the same set of errors gives the
    // same message on each run.
    if (!erros.empty()) throw std::runtime_error(*std::ranges::min_element(erros));
    for (size_t i = 0; i < lista.size(); ++i)
        for (size_t k = 0; k < prontos[i].size(); ++k) {
            const std::string nome = nome_do_quadro(lista[i], k), caminho = "assets/efeitos/" + nome + ".png";
            encomendas.quadro(nome, caminho);
            // The closure owns the bytes, since `prontos` is gone by the time entregar() runs. It
            // returns a copy, so the order can be carried out more than once.
            encomendas.arquivo(caminho, [bytes = std::move(prontos[i][k])] { return bytes; });
        }
}

}  // namespace icones
