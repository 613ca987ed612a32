/*
 * Measures and places the children of the layout controls. Measuring goes from width to height: a
 * minimum width first, then the height that the children need at a given width. Placing repeats
 * the same division with the real size, so both agree as long as they go through the same helpers.
 * Linha, Coluna and Grade share out room with `repartir`, Fluxo breaks its children into rows by
 * itself, and Painel and Margem give their children the area inside a margin. Results are matched
 * to children by index, which relies on cada_filho visiting the same ones in the same order.
 */
#include "motor/palco/controles/arranjos.h"

#include <algorithm>
#include <cmath>

namespace {

// Shares out a length: who does not grow gets its minimum, the others what their shares say, but never less
// than their minimum. Whole points, and nothing is lost to rounding.
template <class P>
std::vector<double> repartir(const std::vector<P>& partes, double total) {
    // `sobra` is the room for those who grow and `fatias` the sum of their shares. With 100
    // points, a fixed 20 and two growing by 1 with minimums 50 and 10, 80 are left: 40 each is too
    // little for the first, so it is held at 50 and the other gets 30. When the total is too
    // small, all keep their minimum and the sum exceeds it.
    std::vector<double> saida(partes.size());
    double sobra = total, fatias = 0;
    for (size_t i = 0; i < partes.size(); ++i) {
        saida[i] = partes[i].minimo;
        if (partes[i].cresce > 0)
            fatias += partes[i].cresce;
        else
            sobra -= partes[i].minimo;
    }
    if (fatias <= 0) return saida;
    std::vector<bool> fixa(partes.size());
    // Holding one at its minimum leaves less per share for the others, so somebody who passed
    // before may now fall short. The search therefore starts over after each one, and ends because
    // nobody is held twice.
    for (bool mudou = true; mudou;) {
        mudou = false;
        for (size_t i = 0; i < partes.size(); ++i) {
            if (fixa[i] || partes[i].cresce <= 0 || sobra * partes[i].cresce / fatias >= partes[i].minimo)
                continue;
            fixa[i] = mudou = true;
            sobra -= partes[i].minimo;
            fatias -= partes[i].cresce;
            break;
        }
    }
    // Each rounding is taken off the rest before the next: 100 among three equals gives 33, 34 and
    // 33.
    for (size_t i = 0; i < partes.size(); ++i) {
        if (fixa[i] || partes[i].cresce <= 0 || fatias <= 0) continue;
        saida[i] = std::round(sobra * partes[i].cresce / fatias);
        sobra -= saida[i];
        fatias -= partes[i].cresce;
    }
    return saida;
}

// The offset of the first child. It is negative for Centro and the end when the children need more
// than there is.
double folga(Alinhar alinhar, double sobra) {
    return alinhar == Alinhar::Inicio ? 0 : alinhar == Alinhar::Centro ? std::round(sobra / 2) : sobra;
}

// Three children with a gap of 4 have 8 between them. The check also keeps 0 - 1 from wrapping
// around in size_t.
double vaos(size_t quantos, double vao) { return quantos > 1 ? vao * static_cast<double>(quantos - 1) : 0; }

}  // namespace

// --- Linha ---

Linha::Linha(double vao, Alinhar alinhar) : vao_(vao), alinhar_(alinhar) {}

void Linha::por_vao(double vao) {
    vao_ = vao;
    mudou_de_medida();
}

double Linha::medir_largura() const {
    double soma = 0;
    size_t quantos = 0;
    cada_filho([&](Controle& c) { soma += c.largura_minima(), ++quantos; });
    return soma + vaos(quantos, vao_);
}

std::vector<double> Linha::larguras(double total) const {
    std::vector<Parte> partes;
    partes.reserve(filhos().size());
    cada_filho([&](Controle& c) { partes.push_back({c.largura_minima(), cresce_de(c).x}); });
    return repartir(partes, total - vaos(partes.size(), vao_));
}

// The height depends on how the width is divided, so the children are asked at the widths they
// will really get.
double Linha::medir_altura(double largura) const {
    const auto cada = larguras(largura);
    double maior = 0;
    size_t i = 0;
    cada_filho([&](Controle& c) { maior = std::max(maior, altura_em(c, cada[i++])); });
    return maior;
}

// In a width of 100, children of 20 and 30 with a gap of 10 take 60; centred they start at 20 and
// 50. When somebody grew, nothing is left over to align.
void Linha::arrumar_filhos() {
    const auto cada = larguras(tamanho().x);
    double soma = vaos(cada.size(), vao_);
    for (const double l : cada) soma += l;
    double x = folga(alinhar_, tamanho().x - soma);
    size_t i = 0;
    cada_filho([&](Controle& c) {
        colocar(c, {x, 0, cada[i], tamanho().y});
        x += cada[i++] + vao_;
    });
}

// --- Coluna ---

Coluna::Coluna(double vao, Alinhar alinhar) : vao_(vao), alinhar_(alinhar) {}

void Coluna::por_vao(double vao) {
    vao_ = vao;
    mudou_de_medida();
}

double Coluna::medir_largura() const { return maior_largura(); }

double Coluna::medir_altura(double largura) const {
    double soma = 0;
    size_t quantos = 0;
    cada_filho([&](Controle& c) { soma += altura_em(c, largura), ++quantos; });
    return soma + vaos(quantos, vao_);
}

void Coluna::arrumar_filhos() {
    std::vector<Parte> partes;
    partes.reserve(filhos().size());
    cada_filho([&](Controle& c) { partes.push_back({altura_em(c, tamanho().x), cresce_de(c).y}); });
    const auto cada = repartir(partes, tamanho().y - vaos(partes.size(), vao_));
    double soma = vaos(cada.size(), vao_);
    for (const double a : cada) soma += a;
    double y = folga(alinhar_, tamanho().y - soma);
    size_t i = 0;
    cada_filho([&](Controle& c) {
        colocar(c, {0, y, tamanho().x, cada[i]});
        y += cada[i++] + vao_;
    });
}

// --- Grade ---

Grade::Grade(int colunas, double vao_lado, double vao_alto)
    : colunas_(std::max(1, colunas)), vao_(vao_lado, vao_alto) {}

void Grade::por_coluna_minima(double largura) {
    coluna_minima_ = largura;
    mudou_de_medida();
}

std::vector<double> Grade::larguras(double total) const {
    if (coluna_minima_ > 0) {
        // n columns need n minimums and n - 1 gaps, hence the extra gap on both sides. At 350
        // wide, with minimum 100 and gap 10, 360 / 110 gives 3 columns of 110. One column remains
        // even where its minimum does not fit.
        const double cabem = std::max(1.0, std::floor((total + vao_.x) / (coluna_minima_ + vao_.x)));
        return std::vector<double>(static_cast<size_t>(cabem), (total + vao_.x) / cabem - vao_.x);
    }
    std::vector<Parte> colunas(static_cast<size_t>(colunas_));
    size_t i = 0;
    // Children fill the grid row by row, so child i lies in column i % columns. A column is as
    // wide as its widest child needs and grows as its most growing one.
    cada_filho([&](Controle& c) {
        Parte& m = colunas[i++ % colunas.size()];
        m.minimo = std::max(m.minimo, c.largura_minima());
        m.cresce = std::max(m.cresce, cresce_de(c).x);
    });
    // With fewer children than columns, the empty ones take neither width nor gap.
    colunas.resize(std::min(colunas.size(), i));
    return repartir(colunas, total - vaos(colunas.size(), vao_.x));
}

std::vector<Controle::Parte> Grade::linhas(const std::vector<double>& larguras) const {
    std::vector<Parte> saida;
    size_t i = 0;
    cada_filho([&](Controle& c) {
        if (i % larguras.size() == 0) saida.emplace_back();
        Parte& m = saida.back();
        m.minimo = std::max(m.minimo, altura_em(c, larguras[i++ % larguras.size()]));
        m.cresce = std::max(m.cresce, cresce_de(c).y);
    });
    return saida;
}

double Grade::medir_largura() const {
    if (coluna_minima_ > 0) return maior_largura();
    double soma = 0;
    // A total of 0 leaves nothing to share out, so this yields the minimum of each column.
    const auto cada = larguras(0);
    for (const double l : cada) soma += l;
    return soma + vaos(cada.size(), vao_.x);
}

double Grade::medir_altura(double largura) const {
    double soma = 0;
    const auto cada = linhas(larguras(largura));
    for (const Parte& m : cada) soma += m.minimo;
    return soma + vaos(cada.size(), vao_.y);
}

// With 3 columns child 4 lies in column 1 of row 1. Row heights are shared out only after the
// column widths are known, because they depend on them.
void Grade::arrumar_filhos() {
    const auto colunas = larguras(tamanho().x);
    const auto medidas = linhas(colunas);
    const auto alturas = repartir(medidas, tamanho().y - vaos(medidas.size(), vao_.y));
    double x = 0, y = 0;
    size_t i = 0;
    cada_filho([&](Controle& c) {
        const size_t coluna = i % colunas.size(), linha = i / colunas.size();
        colocar(c, {x, y, colunas[coluna], alturas[linha]});
        x += colunas[coluna] + vao_.x;
        if (coluna + 1 == colunas.size()) x = 0, y += alturas[linha] + vao_.y;
        ++i;
    });
}

// --- Fluxo ---

Fluxo::Fluxo(double vao_lado, double vao_alto, Alinhar alinhar)
    : vao_(vao_lado, vao_alto), alinhar_(alinhar) {}

// Measuring and placing both walk through here, so they break the rows at the same children. The
// result is the height of all rows, without the gap that follows the last.
template <class F>
double Fluxo::cada_fileira(double largura, F f) const {
    std::vector<std::pair<Controle*, double>> fileira;  // with their widths
    double x = 0, y = 0, fatias = 0;
    const auto fechar = [&] {
        if (fileira.empty()) return;
        // `x` already includes a gap after the last child, which is not part of the row.
        const double sobra = largura - (x - vao_.x);
        double altura = 0;
        for (auto& [c, l] : fileira) {
            // Rounded down so that the row never gets wider than its room: 50 among three equals
            // gives 16 each. The height is asked only afterwards, for the final width.
            if (fatias > 0) l += std::floor(sobra * cresce_de(*c).x / fatias);
            altura = std::max(altura, c->altura_minima(l));
        }
        f(fileira, y, altura, fatias > 0 ? 0 : sobra);
        y += altura + vao_.y;
        fileira.clear();
        x = fatias = 0;
    };
    cada_filho([&](Controle& c) {
        // A child wider than the whole row is cut to it. At width 100 and gap 10, a third child of
        // 40 finds x at 100 and opens a new row.
        const double l = std::min(c.largura_minima(), largura);
        if (!fileira.empty() && x + l > largura) fechar();
        fileira.emplace_back(&c, l);
        x += l + vao_.x;
        // Added after a possible `fechar`, which resets the shares: this child belongs to the new
        // row.
        fatias += cresce_de(c).x;
    });
    fechar();
    return std::max(0.0, y - vao_.y);
}
double Fluxo::medir_largura() const { return maior_largura(); }

double Fluxo::medir_altura(double largura) const {
    return cada_fileira(largura, [](const auto&, double, double, double) {});
}
void Fluxo::arrumar_filhos() {
    cada_fileira(tamanho().x, [this](const auto& fileira, double y, double altura, double sobra) {
        double x = folga(alinhar_, sobra);
        for (const auto& [c, l] : fileira) {
            colocar(*c, {x, y, l, altura});
            x += l + vao_.x;
        }
    });
}

// --- Painel, Margem ---

Painel::Painel(Fundo fundo) : fundo_(std::move(fundo)) { ponteiro = Ponteiro::Passa; }

void Painel::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    // The wheel goes on: the panel may lie in a list.
    if (!toques_passam && (e.tipo == Evento::Tipo::Botao || e.tipo == Evento::Tipo::Toque)) e.consumir();
}

void Painel::por_fundo(Fundo fundo) {
    // Compared before the old background is overwritten. Only the margin affects the size, so
    // another look alone needs no new layout.
    const bool mesma = fundo.margem == fundo_.margem;
    fundo_ = std::move(fundo);
    if (!mesma) mudou_de_medida();
}

double Painel::medir_largura() const { return maior_largura() + fundo_.margem.largura(); }
// The children are asked at the width inside the margin: 200 with 10 on each side leaves them 180.
double Painel::medir_altura(double largura) const {
    return maior_altura(largura - fundo_.margem.largura()) + fundo_.margem.altura();
}
void Painel::arrumar_filhos() {
    const Ret dentro = fundo_.margem.dentro(area());
    cada_filho([&](Controle& c) { colocar(c, dentro); });
}

Margem::Margem(const Quatro& margem) : margem_(margem) {}

void Margem::por_margem(const Quatro& margem) {
    margem_ = margem;
    mudou_de_medida();
}

double Margem::medir_largura() const { return maior_largura() + margem_.largura(); }
double Margem::medir_altura(double largura) const {
    return maior_altura(largura - margem_.largura()) + margem_.altura();
}
void Margem::arrumar_filhos() {
    const Ret dentro = margem_.dentro(area());
    // All children get the same area, so several would lie on top of each other.
    cada_filho([&](Controle& c) { colocar(c, dentro); });
}
