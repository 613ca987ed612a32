/*
 * Hands out shared Fonte objects and works out which files each is drawn from. `texto` and the two
 * title functions go through `viva`, which builds a face at its first request and returns that
 * same object afterwards. `recarregar` walks the same map and points each object at the files of
 * the current mode, so holders of a Ref need not ask again. `arquivo` keeps a map of its own that
 * `recarregar` does not touch, so its faces look the same in both modes.
 */
#include "cliente/base/fontes.h"

#include <map>
#include <tuple>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/palco/controles/rotulo.h"

namespace {

constexpr std::string_view PASTA = "assets/fontes/";
// One weight only: asked for another, it would not open.
constexpr std::string_view SEM_PESO = "Silkscreen-Regular.ttf";
constexpr double CONTORNO_VISTO = 0.85;  // opacity: the world shows through around the letters

enum class Tipo : uint8_t { Texto, Titulo };

struct Viva {
    Tipo tipo;
    int peso, espaco;
    // Orders by all three fields, so Texto 700 and Titulo 700 stay two entries in the map.
    bool operator<(const Viva& o) const {
        return std::tie(tipo, peso, espaco) < std::tie(o.tipo, o.peso, o.espaco);
    }
};

std::map<Viva, Fonte::Ref>& vivas() {
    static std::map<Viva, Fonte::Ref> todas;
    return todas;
}

// The face, then whoever lends the signs that it lacks.
Fonte::Molde molde(std::string_view nome, int peso, int espaco, double inclinacao = 0) {
    const std::string arquivo = std::string(PASTA) + std::string(nome);
    Fonte::Molde m{.arquivo = arquivo,
                   .peso = nome == SEM_PESO ? 0 : peso,
                   .espaco = espaco,
                   .inclinacao = static_cast<float>(inclinacao)};
    // PixelifySans.ttf leads to PixelifySansExt.ttf: the cut is at the last dot.
    const std::string outras_letras = arquivo.substr(0, arquivo.rfind('.')) + "Ext.ttf";
    // Lenders are added in this order. A face does not lend to itself, and files absent from the
    // package are left out.
    for (const std::string& reserva :
         {outras_letras, std::string(PASTA) + "Nunito.ttf", std::string(PASTA) + "Simbolos.ttf",
          std::string(PASTA) + "NotoColorEmoji.ttf"})
        if (reserva != arquivo && pacote().existe(reserva)) m.reservas.push_back(reserva);
    return m;
}

// In the readable mode a text and a title of equal weight come from one file, yet they stay two
// objects, because the pixel mode parts them again.
Fonte::Molde molde(const Viva& v) {
    if (Fontes::legivel()) return molde("Nunito.ttf", v.peso, v.espaco);
    if (v.tipo == Tipo::Titulo) return molde(SEM_PESO, v.peso, v.espaco);
    // Its 0, 6 and 8 look alike: a life of 130 must not be read as 190.
    Fonte::Molde m = molde("PixelifySans.ttf", v.peso, v.espaco);
    m.algarismos = std::string(PASTA) + "Nunito.ttf";
    return m;
}

Fonte::Ref viva(const Viva& qual) {
    // A new key starts with an empty Ref, which is filled at once.
    Fonte::Ref& f = vivas()[qual];
    if (!f) f = Fonte::nova(molde(qual));
    return f;
}

}  // namespace

std::string Fontes::modo;

bool Fontes::legivel() {
    // A set `modo` wins over the table, and a table without an entry means readable. Any word but
    // "legivel" counts as pixel.
    const std::string qual =
        modo.empty() ? JS::ou(dados().obter("game")["fonte"]["padrao"], "legivel") : modo;
    return qual == "legivel";
}

void Fontes::recarregar() {
    for (const auto& [qual, fonte] : vivas()) fonte->apontar(molde(qual));
}

Fonte::Ref Fontes::texto(int peso) { return viva({Tipo::Texto, peso, 0}); }
Fonte::Ref Fontes::titulo(int peso) { return viva({Tipo::Titulo, peso, 0}); }
Fonte::Ref Fontes::titulo_espacado(int peso, int espaco) { return viva({Tipo::Titulo, peso, espaco}); }

Fonte::Ref Fontes::arquivo(std::string_view nome, int peso, int espaco, double inclinacao) {
    static std::map<std::tuple<std::string, int, int, double>, Fonte::Ref> abertas;
    // The slant is part of the key as an exact double, so callers should pass the same constant to
    // share a face.
    Fonte::Ref& f = abertas[{std::string(nome), peso, espaco, inclinacao}];
    if (!f) f = Fonte::nova(molde(nome, peso, espaco, inclinacao));
    return f;
}

Fonte::Ref Fontes::de_tecla() { return arquivo("Nunito.ttf", 900); }

Letra Fontes::letra_do_mundo(double tam, Cor cor, Cor contorno, double grossura, bool negrito) {
    return {.fonte = texto(negrito ? 800 : 600),
            .tamanho = tam,
            .cor = cor,
            .contorno = contorno.com_alfa(CONTORNO_VISTO),
            .contorno_largura = grossura / 2};  // half of it lies under the letters
}

std::unique_ptr<Rotulo> Fontes::rotulo(std::string txt, double tam, Cor cor, Cor contorno, double grossura,
                                       bool negrito) {
    auto l = std::make_unique<Rotulo>(std::move(txt), letra_do_mundo(tam, cor, contorno, grossura, negrito));
    l->alinhar(Alinhar::Centro, Alinhar::Fim);
    return l;
}

void Fontes::ancorar_baixo(Rotulo& l, double x, double y) {
    // A text of 40 by 14 at (100, 50) gets its upper left corner at (80, 36).
    const Vec2 tamanho = l.minimo();
    l.por_lugar(Ret({x - tamanho.x / 2, y - tamanho.y}, tamanho));
}
