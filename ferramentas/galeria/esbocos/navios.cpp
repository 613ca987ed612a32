/*
 * Puts ships into the game world, with a name and hull bar above them, and dresses the hero's
 * action bar as that of a vehicle. A ship's picture starts from its record in `barcos3`: the state
 * picks the sheet, the direction picks the row, and the frames cut from it serve both the moving
 * sprite and the still picture. The vehicle bar goes another way: a node added after a short wait
 * finds the bar's slots and writes over them on every frame.
 */
#include "ferramentas/galeria/esbocos/navios.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

Valor tipo_de_navio(std::string_view tipo) { return dados().obter("game")["barcos3"]["tipos"][tipo]; }

namespace {

// The place of a direction in `dirs` is its row in the sheets, so the two must keep the same
// order. An unknown direction gets the first row.
int fileira(std::string_view dir) {
    int i = 0;
    for (const Valor& d : dados().obter("game")["barcos3"]["dirs"].elementos()) {
        if (d.vista() == dir) return i;
        ++i;
    }
    return 0;
}

// Rows hold `n` frames each, so the cut starts at row times `n`: with 4 frames, row 2 starts at
// frame 8. A sheet that gives no count has one frame.
std::vector<Textura> quadros_de(const std::string& tipo, const char* dir, const char* estado) {
    const Valor t = tipo_de_navio(tipo), &f = t["folhas"][estado];
    const int n = static_cast<int>(f["quadros"].inteiro(1));
    return cortar_folha(textura(JS::texto(f["image"])), static_cast<int>(t["fw"].inteiro()),
                        static_cast<int>(t["fh"].inteiro()), n, fileira(dir) * n);
}

class CascoSobreOMar : public Visual {
  public:
    // `f` is the share of hull left and should lie between 0 and 1, as it is not clamped. At 0.5
    // the fill is 26 of 52 wide; at 0.3 or less it turns red.
    explicit CascoSobreOMar(double f) : f_(f) { firme = true; }
    void desenhar(Pintor& p) override {
        p.ret({-27, -4, 54, 8}, Cor(0.03, 0.04, 0.06, 0.85));
        p.ret({-26, -3, 52 * f_, 6}, f_ > 0.3 ? Cor("#d99a2b") : Cor("#d84b5c"));
        p.ret({-26, -3, 52 * f_, 2}, Cor(1, 1, 1, 0.3));
    }

  private:
    double f_;
};

}  // namespace

Textura quadro_do_navio(const std::string& tipo, const char* dir) {
    return quadros_de(tipo, dir, "parado").front();
}

SpriteAnimado& por_navio(Hud& hud, const std::string& tipo, Vec2 onde, const char* dir, const char* estado) {
    const Valor t = tipo_de_navio(tipo);
    // The animation is called "anda" whatever the state, because `estado` has already done its
    // work in choosing the sheet.
    auto& s = hud.jogo.mundo->objetos.criar<SpriteAnimado>(std::make_shared<const Quadros>(
        Quadros{{"anda", {.quadros = quadros_de(tipo, dir, estado), .por_segundo = 6}}}));
    s.ancora = {t["origem"][0].real(), t["origem"][1].real()};
    s.escala = Vec2(1, 1) * t["pixel"].real(1);
    s.posicao = onde;
    s.tocar("anda");
    return s;
}

void por_nome_do_navio(Hud& hud, std::string nome, Vec2 onde, Cor cor, double casco) {
    auto& l = hud.jogo.mundo->nomes.criar<Letreiro>();
    l.linha(0, nome, Fontes::letra_do_mundo(12, cor, "#05070c"));
    l.posicao = onde - Vec2(0, 92);
    // The bar sits 6 below the name's point. A hull of zero, the default, means a name without a
    // bar.
    if (casco > 0) hud.jogo.mundo->nomes.criar<CascoSobreOMar>(casco).posicao = onde - Vec2(0, 86);
}

// --- the bar ---

namespace {

// Collects slots at every depth, each parent before its children. That order gives the slots their
// numbers in Fingir, so a change here moves the icons.
void juntar_lugares(No& em, std::vector<SlotV3*>& todos) {
    for (const auto& f : em.filhos()) {
        if (auto* s = dynamic_cast<SlotV3*>(f.get())) todos.push_back(s);
        juntar_lugares(*f, todos);
    }
}

// The game's own bar asks the vehicle module, which knows no vehicles yet.
class Fingir : public No {
  public:
    Fingir(Hud& hud, std::vector<std::string> lista, std::string carga)
        : hud_(hud), lista_(std::move(lista)), carga_(std::move(carga)) {}
    void ao_quadro(double) override {
        // The slots are searched for again on each frame, so no pointer outlives a rebuilt bar.
        // Fewer than six means the bar isn't ready: indexes 1 to 5 are used below.
        std::vector<SlotV3*> todos;
        juntar_lugares(*hud_.acoes, todos);
        if (todos.size() < 6) return;
        size_t n = 0;
        const Valor habs = dados().obter("game")["veiculoBarra"]["habilidades"];
        for (const std::string& nome : lista_) {
            const Valor h = habs[nome];
            // Counting up before the access leaves slot 0 as it was. Actions and cargo together
            // must fit in the slots after it.
            SlotV3& s = *todos[++n];
            const bool ativa = h["tipo"].vista() == "ativa";
            s.icone = tex(h["icon"]), s.icone_cor = BRANCO, s.quantos = nome == "acelerar" ? "6" : "";
            s.opacidade = ativa ? 1 : 0.85;
            // Only active abilities get a number to press; the rest get a star and are dimmed.
            if (!hud_.toque) s.tecla = ativa ? std::to_string(n) : "★";
        }
        if (!carga_.empty()) {
            SlotV3& s = *todos[++n];
            s.icone = tex("assets/icones_v3/extras/ICO_HAB_VEIC_CARGA_v01.png"), s.icone_cor = BRANCO;
            s.tecla.clear(), s.quantos = carga_;
        }
        // Hides what is left up to slot 5. Three actions and a cargo fill 1 to 4, so only 5 goes.
        for (size_t i = n + 1; i <= 5; ++i) todos[i]->mostrar(false);
        if (hud_.toque || ajustada_) return;
        // The bar is measured once, after the first dressing, and not at all on touch. Repeating
        // it would lay out the HUD on every frame.
        ajustada_ = true;
        const auto* quadro = dynamic_cast<Controle*>(hud_.acoes->filhos().front().get());
        if (quadro) hud_.barra->por_minimo(quadro->minimo()), hud_.ajustar();
    }

  private:
    Hud& hud_;
    std::vector<std::string> lista_;
    std::string carga_;
    bool ajustada_ = false;
};

}  // namespace

void por_barra_do_veiculo(Hud& hud, std::vector<std::string> lista, std::string carga) {
    // List and cargo are copied because the caller's are gone when the wait ends.
    hud.depois(0.6, [&hud, lista, carga] { hud.criar<Fingir>(hud, lista, carga); });
}
