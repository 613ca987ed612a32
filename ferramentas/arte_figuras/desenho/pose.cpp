/*
 * Turns the words of a pose file into a Pose, and effect descriptions into lists of sparks. The
 * Poses constructor only stores the words under keys such as "walk left 0". de() finds the key,
 * starts from a default Pose and feeds it the words one by one through mudar. Effects are built at
 * that moment too, because a glow may take its colour from what the person holds. A wrong word
 * therefore passes while loading and throws when its frame is asked for.
 */
#include "ferramentas/arte_figuras/desenho/pose.h"

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// Empty fields in the middle are kept, so "a,,b" gives three parts, but a separator at the very
// end adds none and an empty text gives an empty list.
std::vector<std::string> separar(const std::string& texto, char onde) {
    std::istringstream partes(texto);
    std::vector<std::string> lista;
    for (std::string parte; std::getline(partes, parte, onde);) lista.push_back(parte);
    return lista;
}

// Reads "3,-2" as x 3 and y -2. A missing number throws std::out_of_range, a part that is not a
// number std::invalid_argument.
Lugar lugar(const std::string& texto) {
    const auto partes = separar(texto, ',');
    return {std::stoi(partes.at(0)), std::stoi(partes.at(1))};
}

// Asks the arc for a tone at each point of the common frame; a negative tone means that the arc
// does not touch the point.
std::vector<Centelha> rastro(const Arco& arco) {
    static const Tinta branco = tinta("snow");
    std::vector<Centelha> luz;
    for (int y = 0; y < MOLDURA_COMUM.lado; ++y)
        for (int x = 0; x < MOLDURA_COMUM.lado; ++x)
            if (const int tom = arco.tom(x, y); tom >= 0) luz.push_back({x, y, branco, tom});
    return luz;
}

// A centre and four rays, whose last points get -2 instead of -1. From size 3 up the four diagonal
// neighbours join in: size 2 gives 9 sparks, size 3 gives 17.
std::vector<Centelha> estrela(int x, int y, Tinta cor, int tamanho) {
    std::vector<Centelha> luz = {{x, y, cor, -1}};
    for (int k = 1; k <= tamanho; ++k)
        for (const Lugar d : {Lugar{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
            luz.push_back({x + k * d.x, y + k * d.y, cor, k < tamanho ? -1 : -2});
    if (tamanho > 2)
        for (int dx : {-1, 1})
            for (int dy : {-1, 1}) luz.push_back({x + dx, y + dy, cor, -2});
    return luz;
}

std::vector<Centelha> flecha(Lugar ponta, Lugar pena) {
    static const Tinta haste = tinta("wood"), aco = tinta("ink");
    // One step from the tip towards the feather. Tip 10,20 and feather 16,20 give step 1,0 and
    // length 6: the shaft fills columns 11 to 15, the head 10 and 11, with barbs at 11,21 and
    // 11,19.
    const int dx = (pena.x > ponta.x) - (pena.x < ponta.x), dy = (pena.y > ponta.y) - (pena.y < ponta.y);
    // The sum of both axes is the true length only when tip and feather share a row or a column.
    const int tamanho = std::abs(pena.x - ponta.x) + std::abs(pena.y - ponta.y);
    std::vector<Centelha> luz;
    for (int k = 1; k < tamanho; ++k) luz.push_back({ponta.x + dx * k, ponta.y + dy * k, haste, 5});
    luz.push_back({ponta.x, ponta.y, aco, 7});
    luz.push_back({ponta.x + dx, ponta.y + dy, aco, 7});
    luz.push_back({ponta.x + dx + dy, ponta.y + dy + dx, aco, 6});
    luz.push_back({ponta.x + dx - dy, ponta.y + dy - dx, aco, 6});
    return luz;
}

// The plain ramp of what the main hand holds: sparks of a green staff are green.
Tinta brilho_de(const Receita& quem) {
    if (quem.maos.empty() || quem.maos[0].cores.empty() || quem.maos[0].cores[0].empty()) return tinta("sea");
    return {tinta(quem.maos[0].cores[0]).rampa, 0};
}

// Fields are split by commas and must hold no blanks, since the pose line itself is split at
// blanks. "spark,12,8,glow,3" is a star of size 3 at 12,8 in the colour of the held thing. A
// missing field throws std::out_of_range.
std::vector<Centelha> efeito(const std::string& texto, const Receita& quem) {
    const auto p = separar(texto, ',');
    const auto n = [&](size_t i) { return std::stoi(p.at(i)); };
    if (p.at(0) == "arc") {
        Arco arco{double(n(1)), double(n(2)), double(n(3)), double(n(4)), double(n(5))};
        if (p.size() > 6) arco.largura = n(6);
        return rastro(arco);
    }
    if (p[0] == "spark") return estrela(n(1), n(2), p.at(3) == "glow" ? brilho_de(quem) : tinta(p[3]), n(4));
    if (p[0] == "arrow") return flecha({n(1), n(2)}, {n(3), n(4)});
    throw std::invalid_argument("unknown effect \"" + texto + "\"");
}

// Each word assigns its field, so the later of two equal keys wins. A word without '=' has an
// empty value, which suits lie and hide but throws where a number is needed.
void mudar(Pose& pose, const std::string& palavra, const Receita& quem) {
    const size_t igual = palavra.find('=');
    const std::string o_que = palavra.substr(0, igual);
    const std::string valor = igual == palavra.npos ? "" : palavra.substr(igual + 1);
    if (o_que == "lie")
        pose.deitado = true;
    else if (o_que == "hide")
        pose.maos_vazias = true;
    else if (o_que == "eyes")
        pose.olhos = valor;
    else if (o_que == "sway")
        pose.balanco = std::stoi(valor);
    else if (o_que == "b")
        pose.tronco = lugar(valor);
    else if (o_que == "h")
        pose.cabeca = lugar(valor);
    else if (o_que == "m")
        pose.maos[0].punho = lugar(valor);
    else if (o_que == "o")
        pose.maos[1].punho = lugar(valor);
    else if (o_que == "md")
        pose.maos[0].desvio = lugar(valor);
    else if (o_que == "od")
        pose.maos[1].desvio = lugar(valor);
    else if (o_que == "ma")
        pose.maos[0].direcao = std::stoi(valor);
    else if (o_que == "oa")
        pose.maos[1].direcao = std::stoi(valor);
    else if (o_que == "fx")
        pose.centelhas = efeito(valor, quem);
    else if (o_que == "legs") {
        // Both legs must be given: "legs=2,0/-2,1" puts the first leg 2 ahead and the second 2
        // back and raised by 1.
        const auto pernas = separar(valor, '/');
        for (size_t i = 0; i < 2; ++i) {
            const Lugar l = lugar(pernas.at(i));
            pose.pernas[i] = {l.x, l.y};
        }
    } else {
        throw std::invalid_argument("unknown change \"" + palavra + "\" in a pose");
    }
}

}  // namespace

// The frame counts are tied to Solido::agir, which has six entries for an attack and divides by 4
// for idle and by 5 for death. Change them together.
const std::array<Animacao, 6>& animacoes() {
    static constexpr std::array<Animacao, 6> todas = {{{"idle", 4, 4.5, true},
                                                       {"walk", 6, 9, true},
                                                       {"run", 6, 12.5, true},
                                                       {"attack", 6, 15, false},
                                                       {"hurt", 2, 11, false},
                                                       {"death", 5, 9, false}}};
    return todas;
}

Poses::Poses(const std::string& arquivo) {
    std::ifstream f(arquivo);
    if (!f) throw std::runtime_error("cannot read " + arquivo);
    for (std::string linha; std::getline(f, linha);) {
        const size_t fim = linha.find(':');
        if (linha.starts_with('#') || fim == linha.npos) continue;
        std::istringstream palavras(linha.substr(fim + 1));
        // A key that appears twice collects the words of both lines; the later ones win when they
        // are applied.
        auto& lista = mudancas_[linha.substr(0, fim)];
        for (std::string palavra; palavras >> palavra;) lista.push_back(palavra);
    }
}

Pose Poses::de(std::string_view animacao, Lado lado, int quadro, const Receita& quem) const {
    std::string_view movimento = animacao;
    // The held thing picks the movement of an attack, and empty hands use "swing", so the file is
    // searched for that name instead of "attack".
    if (animacao == "attack") movimento = quem.maos.empty() ? "swing" : empunhadura(quem.maos[0].nome).ataque;
    const auto procurar = [&](std::string_view direcao) {
        std::string nome(movimento);
        nome.append(" ").append(direcao).append(" ").append(std::to_string(quadro));
        return mudancas_.find(nome);
    };
    // The right side borrows the left poses. Only the view from behind may lack a pose, and then
    // takes the one for "down".
    auto achada = procurar(lado == Lado::Direita ? "left" : nome_do_lado(lado));
    if (achada == mudancas_.end() && lado == Lado::Cima) achada = procurar("down");
    if (achada == mudancas_.end()) throw std::out_of_range("no pose for " + std::string(movimento));

    Pose pose;
    // The words set the hand's offset, so the halving below has to come after them. It works on
    // whole numbers: -3 becomes -1.
    for (const std::string& palavra : achada->second) mudar(pose, palavra, quem);
    // A loaded hand swings half as far.
    if (!quem.maos.empty() && (movimento == "walk" || movimento == "run")) pose.maos[0].desvio.x /= 2;
    return pose;
}
