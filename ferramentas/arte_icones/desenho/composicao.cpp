/*
 * Turns a line of text into a picture. The line is cut at '|' into layers, each layer is cut into
 * words, and the first word picks either an effect frame or an entry in a table of drawing
 * functions. The remaining words become that function's arguments, with defaults for what is left
 * out. Finished layers are pasted one after another onto a single canvas, over nothing or over the
 * field of a skill icon. A text that can't be understood ends in an exception and not in a partial
 * picture.
 */
#include "ferramentas/arte_icones/desenho/composicao.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <functional>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/arte_icones/desenho/emblemas.h"
#include "ferramentas/arte_icones/desenho/itens.h"
#include "ferramentas/arte_icones/desenho/sinais.h"

namespace icones {
namespace {

// The words after a picture's name: positions, then settings like gema=rose.
class Palavras {
  public:
    // Starts at 1 because word 0 is the picture's name. Settings don't take up a position, so
    // "elmo principal=rose placa" still has placa at position 0. The cut is at the first '=', and
    // a key given twice keeps its last value.
    explicit Palavras(const std::vector<std::string>& todas) {
        for (size_t i = 1; i < todas.size(); ++i)
            if (const size_t igual = todas[i].find('='); igual != std::string::npos)
                ajustes_[todas[i].substr(0, igual)] = todas[i].substr(igual + 1);
            else
                lugares_.push_back(todas[i]);
    }

    // Positions can only be left out from the end: to give the third, the first two must be
    // written as well.
    std::string em(size_t i, std::string_view padrao = {}) const {
        return i < lugares_.size() ? lugares_[i] : std::string(padrao);
    }
    // The default applies only when the position is missing. A word that is there but names no
    // colour throws, so a typing error never falls back to the default.
    Tinta tinta(size_t i, Tinta padrao) const {
        return i < lugares_.size() ? ler_tinta(lugares_[i]) : padrao;
    }
    double num(size_t i, double padrao) const { return i < lugares_.size() ? ler_num(lugares_[i]) : padrao; }
    // Cuts the fraction off towards zero: 2.9 becomes 2.
    int inteiro(size_t i, int padrao) const { return static_cast<int>(num(i, padrao)); }
    // Overwrites the value only if the key was given, so the caller fills in the defaults first
    // and then calls this for each field that may change. The type of the field chooses between
    // this overload and the one for whole numbers.
    void trocar(std::string_view chave, Tinta& t) const {
        if (const auto a = ajustes_.find(chave); a != ajustes_.end()) t = ler_tinta(a->second);
    }
    void trocar(std::string_view chave, int& v) const {
        if (const auto a = ajustes_.find(chave); a != ajustes_.end())
            v = static_cast<int>(ler_num(a->second));
    }

  private:
    // "-" has to be tested before the lookup: it asks for no colour on purpose, while the same
    // NENHUMA coming out of tinta_de_nome means an unknown name and throws.
    static Tinta ler_tinta(const std::string& nome) {
        if (nome == "-") return NENHUMA;
        const Tinta t = tinta_de_nome(nome);
        if (t == NENHUMA) throw std::runtime_error("no ramp named " + nome);
        return t;
    }
    static double ler_num(const std::string& texto) {
        double v = 0;
        const auto [fim, erro] = std::from_chars(texto.data(), texto.data() + texto.size(), v);
        // The whole word must be a number. "3.5" passes, but "3px" stops at the p and throws, as
        // does the empty value of "grau=".
        if (erro != std::errc() || fim != texto.data() + texto.size())
            throw std::runtime_error("not a number: " + texto);
        return v;
    }

    // The words without '=', in the order they were written.
    std::vector<std::string> lugares_;
    // std::less<> lets find take a string_view without building a std::string for each lookup.
    std::map<std::string, std::string, std::less<>> ajustes_;
};

// Starts from a named set, ferro if none is given, and then replaces single parts: "espada aco
// gema=rose" takes everything from aco except the gema. `i` is the position of the set's name,
// which is not 0 when another word has to come before it.
Liga liga_de(const Palavras& p, size_t i = 0) {
    Liga l = liga(p.em(i, "ferro"));
    p.trocar("metal", l.metal), p.trocar("guarnicao", l.guarnicao), p.trocar("punho", l.punho),
        p.trocar("gema", l.gema);
    p.trocar("grau", l.grau), p.trocar("haste", l.haste), p.trocar("arco", l.arco), p.trocar("capa", l.capa),
        p.trocar("campo", l.campo);
    return l;
}

// Works like liga_de, with pano as the set to start from, and always reads its name from position
// 0.
Traje traje_de(const Palavras& p) {
    Traje t = traje(p.em(0, "pano"));
    p.trocar("principal", t.principal), p.trocar("segunda", t.segunda), p.trocar("enfeite", t.enfeite);
    return t;
}

using Desenho = std::function<Tela(const Palavras&)>;

// The table from a picture's name to the function that draws it. It is built on the first call and
// then shared, so iterators from separate calls belong to the same map and can be compared. The
// keys are string_views on literals, which live as long as the program.
const std::map<std::string_view, Desenho>& desenhos() {
    static const std::map<std::string_view, Desenho> todos = [] {
        // Pictures whose arguments differ in number or type, each with its own defaults. "pocao
        // rose 2" becomes pocao with rose, 2 and the default 0.62.
        std::map<std::string_view, Desenho> d = {
            {"gema", [](auto& p) { return gema(p.tinta(0, ROSE), p.inteiro(1, 0)); }},
            {"runa", [](auto& p) { return runa(p.tinta(0, SEA), p.em(1, "cruz"), p.inteiro(2, 0)); }},
            {"pedra", [](auto& p) { return pedra(p.tinta(0, SEA), p.tinta(1, GOLD), p.em(2, "estrela")); }},
            {"anel", [](auto& p) { return anel(p.tinta(0, GOLD), p.tinta(1, ROSE)); }},
            {"colar", [](auto& p) { return colar(p.tinta(0, GOLD), p.tinta(1, ROSE)); }},
            {"brinco", [](auto& p) { return brinco(p.tinta(0, GOLD), p.tinta(1, ROSE)); }},
            {"pocao", [](auto& p) { return pocao(p.tinta(0, ROSE), p.inteiro(1, 0), p.num(2, 0.62)); }},
            {"comida", [](auto& p) { return comida(p.em(0)); }},
            {"peixe",
             [](auto& p) {
                 return peixe(p.tinta(0, SEA), p.tinta(1, SNOW), p.inteiro(2, 0), p.tinta(3, NENHUMA));
             }},
            {"erva", [](auto& p) { return erva(p.tinta(0, GRASS), p.tinta(1, NENHUMA), p.inteiro(2, 0)); }},
            {"minerio", [](auto& p) { return minerio(p.tinta(0, GOLD), p.tinta(1, STONE)); }},
            {"barra", [](auto& p) { return barra(p.tinta(0, GOLD)); }},
            {"tora", [](auto& p) { return tora(p.tinta(0, WOOD), p.tinta(1, SAND)); }},
            {"tabua", [](auto& p) { return tabua(p.tinta(0, WOOD)); }},
            {"couro", [](auto& p) { return couro(p.tinta(0, WOOD)); }},
            {"tecido", [](auto& p) { return tecido(p.tinta(0, SEA)); }},
            {"ferramenta", [](auto& p) { return ferramenta(p.em(0), liga_de(p, 1)); }},
            {"pergaminho", [](auto& p) { return pergaminho(p.tinta(0, ROSE), p.inteiro(1, 1)); }},
            {"chave", [](auto& p) { return chave(p.tinta(0, GOLD), p.tinta(1, NENHUMA)); }},
            {"barco", [](auto& p) { return barco(p.tinta(0, SNOW), p.tinta(1, WOOD), p.inteiro(2, 2)); }},
            {"caixote", [](auto& p) { return caixote(p.tinta(0, WOOD), p.tinta(1, ROSE)); }},
            {"bau", [](auto& p) { return bau(p.tinta(0, WOOD), p.tinta(1, GOLD)); }},
            {"bolsa", [](auto& p) { return bolsa(p.tinta(0, WOOD), p.tinta(1, ROSE)); }},
            {"moedas", [](auto& p) { return moedas(p.tinta(0, GOLD)); }},
            {"dente", [](auto& p) { return dente(p.tinta(0, SAND), p.tinta(1, ROSE)); }},
            {"pena", [](auto& p) { return pena(p.tinta(0, SEA)); }},
            {"gosma", [](auto& p) { return gosma(p.tinta(0, GRASS)); }},
            {"semente", [](auto& p) { return semente(p.tinta(0, GRASS), p.tinta(1, SAND)); }},
            {"pote", [](auto& p) { return pote(p.tinta(0, EMBER), p.tinta(1, SAND)); }},
            {"menu", [](auto& p) { return icone_de_menu(p.em(0)); }},
            {"sinal", [](auto& p) { return sinal(p.em(0), p.tinta(1, NENHUMA), p.tinta(2, NENHUMA)); }},
        };
        // A picture that takes exactly two colours, with the defaults used when the line doesn't
        // give them. A function with any other parameters belongs in the list above.
        struct Objeto {
            std::string_view nome;
            Tela (*f)(Tinta, Tinta);
            Tinta a, b;
        };
        // The lambda copies `o`, because the list it comes from is gone after the loop while the
        // table stays. Assigning through d[...] means that a name used twice would silently
        // replace the earlier entry.
        for (const Objeto& o : std::initializer_list<Objeto>{{"osso", osso, SAND, ROSE},
                                                             {"garra", garra, STONE, ROSE},
                                                             {"chifre", chifre, SAND, WOOD},
                                                             {"escama", escama, TEAL, GOLD},
                                                             {"concha", concha, ROSE, SNOW},
                                                             {"nucleo", nucleo, EMBER, STONE},
                                                             {"fragmento", fragmento, STONE, VIOLET},
                                                             {"po", po, GOLD, WOOD},
                                                             {"orbe", orbe, VIOLET, GOLD},
                                                             {"aljava", aljava, WOOD, ROSE},
                                                             {"manopla", manopla, SNOW, ROSE},
                                                             {"talisma", talisma, GRASS, GOLD},
                                                             {"tocha", tocha, EMBER, WOOD},
                                                             {"canhao", canhao, INK, WOOD},
                                                             {"bala", bala, INK, GOLD},
                                                             {"barril", barril, WOOD, STONE},
                                                             {"luneta", luneta, GOLD, SEA},
                                                             {"novelo", novelo, SNOW, SEA},
                                                             {"garrafa", garrafa, SNOW, SEA},
                                                             {"monte", monte, WOOD, GRASS},
                                                             {"toca", toca, SKIN_B, MOSS},
                                                             {"saco", saco, SAND, GOLD},
                                                             {"carroca", carroca, WOOD, SAND},
                                                             {"cabide", cabide, SEA, GOLD},
                                                             {"ovo_de_bicho", ovo_de_bicho, TEAL, GOLD},
                                                             {"reparo", reparo, WOOD, STONE},
                                                             {"legume", legume, EMBER, GRASS},
                                                             {"palavra", palavra, VIOLET, SNOW},
                                                             {"botao", botao, GOLD, ROSE},
                                                             {"lacre", lacre, ROSE, SAND},
                                                             {"lampiao", lampiao, INK, GOLD},
                                                             {"colher", colher, SNOW, GOLD},
                                                             {"apito", apito, SNOW, ROSE},
                                                             {"conta", conta, SEA, WOOD},
                                                             {"lamparina", lamparina, GOLD, EMBER},
                                                             {"moeda", moeda, GOLD, INK},
                                                             {"dobradica", dobradica, SKIN_B, STONE},
                                                             {"sino", sino, GOLD, STONE},
                                                             {"bussola", bussola, GOLD, ROSE},
                                                             {"prisma", prisma, SEA, ROSE},
                                                             {"carimbo", carimbo, WOOD, ROSE},
                                                             {"fruta", fruta, ROSE, GRASS},
                                                             {"sopa", sopa, WOOD, EMBER},
                                                             {"espiga", espiga, GOLD, GRASS},
                                                             {"filete", filete, ROSE, SNOW},
                                                             {"prato", prato, EMBER, GRASS},
                                                             {"caneca", caneca, WOOD, GOLD},
                                                             {"bolo", bolo, ROSE, SAND}})
            d[o.nome] = [o](const Palavras& p) { return o.f(p.tinta(0, o.a), p.tinta(1, o.b)); };
        using Arma = Tela (*)(const Liga&);
        // These take a whole Liga, so their first word is the name of the set and not a colour.
        // The function pointer is captured by value, to outlive the list.
        for (const auto& [nome, f] :
             std::initializer_list<std::pair<std::string_view, Arma>>{{"espada", espada},
                                                                      {"adaga", adaga},
                                                                      {"punhal", punhal},
                                                                      {"bordao", bordao},
                                                                      {"cetro", cetro},
                                                                      {"machado", machado},
                                                                      {"martelo", martelo},
                                                                      {"lanca", lanca},
                                                                      {"arco", arco},
                                                                      {"besta", besta},
                                                                      {"cajado", cajado},
                                                                      {"varinha", varinha},
                                                                      {"grimorio", grimorio},
                                                                      {"escudo", escudo}})
            d[nome] = [f](const Palavras& p) { return f(liga_de(p)); };
        using Roupa = Tela (*)(const Traje&);
        for (const auto& [nome, f] :
             std::initializer_list<std::pair<std::string_view, Roupa>>{{"elmo", elmo},
                                                                       {"peito", peito},
                                                                       {"luvas", luvas},
                                                                       {"pernas", pernas},
                                                                       {"botas", botas},
                                                                       {"capa", capa}})
            d[nome] = [f](const Palavras& p) { return f(traje_de(p)); };
        return d;
    }();
    return todos;
}

// "12,15"
P2 lugar(std::string_view texto) {
    // Empty pieces are dropped by palavras, so ",15" yields one number and throws.
    const std::vector<std::string> xy = palavras(texto, ',');
    if (xy.size() != 2) throw std::runtime_error("not a place: " + std::string(texto));
    return {std::stod(xy[0]), std::stod(xy[1])};
}

// One frame of an effect as a picture, with its point at the wanted place.
Tela quadro_de_efeito(std::vector<std::string> p) {
    // Word 0 is fx, word 1 the frame counted from zero, and the effect starts at word 2, or at
    // word 3 when em= stands before it.
    if (p.size() < 3) throw std::runtime_error("fx wants a frame and an effect");
    const size_t qual = std::stoul(p[1]);
    P2 em{12, 12};
    size_t inicio = 2;
    if (p[2].starts_with("em=")) {
        em = lugar(std::string_view(p[2]).substr(3));
        inicio = 3;
    }
    std::string linha;
    // Puts the remaining words together again, since efeito reads a line of text and does its own
    // parsing.
    for (size_t i = inicio; i < p.size(); ++i) linha += p[i] + ' ';
    const Sequencia s = efeito(linha);
    if (qual >= s.size()) throw std::runtime_error("no frame " + p[1] + " in " + linha);
    Tela t;
    // Shifts the frame so that its own point lands on the wanted place: with the point at 10,14
    // and em=12,19 it moves by 2,5.
    return t.colar(s[qual], arredondar(em.x - s[qual].ponto().x), arredondar(em.y - s[qual].ponto().y));
}

// Half as large, its middle there: each pixel is the lightest of the most frequent colours of four.
Tela miniatura(const Tela& t, P2 meio) {
    // The small picture is half as wide, so its middle lies a quarter of the full width from its
    // left edge. On a canvas of 24 by 24 with the middle at 12,15 the shift is 6,9.
    const int dx = arredondar(meio.x - t.largura() / 4.), dy = arredondar(meio.y - t.altura() / 4.);
    // Keeps the full size of the canvas, so that the result can be pasted like any other layer.
    Tela pequena(t.largura(), t.altura());
    for (int y = 0; y + 1 < t.altura(); y += 2)
        for (int x = 0; x + 1 < t.largura(); x += 2) {
            const std::array quatro = {t.em(x, y), t.em(x + 1, y), t.em(x, y + 1), t.em(x + 1, y + 1)};
            // Pairs compare by their first member, so frequency decides and c % 8 only breaks
            // ties. Of two colours found twice each, with remainders 3 and 5, the one with 5 wins.
            const auto peso = [&](Cor c) { return std::pair(std::ranges::count(quatro, c), c % 8); };
            Cor melhor = VAZIO;
            for (const Cor c : quatro)
                if (c != VAZIO && (melhor == VAZIO || peso(c) > peso(melhor))) melhor = c;
            // At least two of the four pixels must be filled. A single one is dropped, which keeps
            // stray dots out of the small picture.
            if (std::ranges::count(quatro, VAZIO) < 3) pequena.por(x / 2 + dx, y / 2 + dy, melhor);
        }
    return pequena;
}

// Draws one layer. The two endings are recognised only as the last word; miniatura= is taken off
// first and the rest drawn by a recursive call, so "adaga aco espelhado miniatura=6,6" is mirrored
// and then shrunk. A miniatura= with nothing before it reaches that call as an empty layer and
// throws.
Tela camada(std::string_view texto) {
    std::vector<std::string> p = palavras(texto);
    if (p.empty()) throw std::runtime_error("an empty layer");
    if (constexpr std::string_view PEQUENA = "miniatura="; p.back().starts_with(PEQUENA))
        return miniatura(camada(texto.substr(0, texto.find(PEQUENA))),
                         lugar(p.back().substr(PEQUENA.size())));
    const bool espelhado = p.back() == "espelhado";
    // Removed so that the picture doesn't read it as one of its positions.
    if (espelhado) p.pop_back();
    Tela t = [&] {
        // fx is not in the table: it needs its words in their original order, settings included,
        // and Palavras would separate them.
        if (p[0] == "fx") return quadro_de_efeito(p);
        const auto d = desenhos().find(p[0]);
        if (d == desenhos().end()) throw std::runtime_error("no picture named " + p[0]);
        return d->second(Palavras(p));
    }();
    return espelhado ? t.espelhar() : t;
}

// Pastes the parts from index `de` on over `t`, each covering the ones before it. `t` comes by
// value, so the caller's canvas is not touched.
Tela camadas(const std::vector<std::string>& partes, size_t de, Tela t) {
    for (size_t i = de; i < partes.size(); ++i) t.colar(camada(partes[i]));
    return t;
}

}  // namespace

std::vector<std::string> palavras(std::string_view texto, char separador) {
    std::vector<std::string> v;
    while (!texto.empty()) {
        // Without another separator find gives npos, and the minimum turns that into the end of
        // the text.
        const size_t fim = std::min(texto.find(separador), texto.size());
        // Skips empty pieces, so "a  b" with two spaces still gives two words.
        if (fim > 0) v.emplace_back(texto.substr(0, fim));
        // Drops the word and its separator. After the last word there is no separator, and the
        // minimum keeps the cut within the text.
        texto.remove_prefix(std::min(fim + 1, texto.size()));
    }
    return v;
}

// An empty line has no parts and gives an empty canvas, whereas a part made only of spaces, as
// after the bar in "saco | ", throws.
Tela compor(std::string_view linha) { return camadas(palavras(linha, '|'), 0, Tela()); }

Tela icone_de_habilidade(std::string_view linha) {
    const std::vector<std::string> partes = palavras(linha, '|');
    // An empty line leaves `fundo` empty too, so partes[0] is not touched and the size check below
    // throws.
    const std::vector<std::string> fundo = partes.empty() ? partes : palavras(partes[0]);
    if (fundo.size() != 2 || !ha_escola(fundo[0]))
        throw std::runtime_error("no school and kind in: " + std::string(linha));
    // Starts at 1 because part 0 described the field. If it is the only part, the bare field is
    // the icon.
    return camadas(partes, 1, campo(fundo[0], fundo[1]));
}

}  // namespace icones
