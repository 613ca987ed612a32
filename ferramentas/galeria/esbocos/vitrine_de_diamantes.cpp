// What diamonds buy. Pets and clothes stand there alive; one is chosen, and its button waits in the foot.
#include "ferramentas/galeria/esbocos/vitrine_de_diamantes.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/personagem/boneco.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// Each tab has a choice of its own, so going to another tab and back loses none. The values here
// are what stands chosen at the first opening.
struct NaVitrine {
    std::string aba = "pets", pet = "MEL", skin = "SKIN_GALA", grupo = "magia", pacote = "bau";
};
// Only shown: no button is enabled or barred by it.
constexpr double SALDO = 340;

// Somebody on a small stage, in a light of his own.
class Tablado : public Controle {
  public:
    // The figure gets 14 points less height than the stage.
    Tablado(std::string_view cid, Vec2 t, double chao, Cor luz) : chao_(chao), luz_(luz) {
        por_minimo(t);
        criar<Boneco>(cid, t - Vec2(0, 14)).cobrir();
    }
    // Clips to the stage's own area, so that a figure reaching beyond it does not cover the
    // writing below.
    std::optional<Ret> recorte() const override { return area(); }
    // Back to front: the ground, the glow, then the shadow at the feet. On a stage of 120 by 96
    // with `chao_` 0.8 the glow is centred at (60, 57.6) with radius 50.4, and the shadow lies at
    // y = 76.8.
    void desenhar(Pintor& p) override {
        const Vec2 t = tamanho(), m = t / 2;
        p.degrade(area(), misturar(SLOT, luz_, 0.12), misturar(SLOT, luz_, 0.3));
        p.disco(m + Vec2(0, t.y * 0.1), t.x * 0.42, luz_.com_alfa(0.55), luz_.com_alfa(0));
        p.elipse({m.x, t.y * chao_}, {t.x * 0.3, t.y * 0.09}, BORDA.com_alfa(0.45));
    }

  private:
    double chao_;  // where its feet stand
    Cor luz_;
};

// With `se_nada` given, zero or less is written as those words, without the icon. Without it, a
// zero is shown as a number like any other.
void diamantes(No& em, double n, double tam, const char* se_nada = nullptr) {
    auto& l = em.criar<Linha>(5, Alinhar::Centro);
    if (n <= 0 && se_nada) return void(rot(l, se_nada, tam, BOM, 800));
    l.criar<Figura>(textura("assets/icones_v3/extras/ICO_DIAMANTE_v01.png"), Vec2(24, 24));
    rot(l, fmt(n), tam, CIANO, 900);
}

// Upright: a picture, a name, what is said of it, its price.
Coluna& cartaz(No& em, bool escolhido, std::function<void()> ao_escolher) {
    // `ficha` brings a row for lying cards; that is hidden, and the caller fills the column below
    // it instead.
    auto& f = ficha(em, escolhido, std::move(ao_escolher));
    f.linha.mostrar(false);
    f.baixo.por_vao(4);
    return f.baixo;
}
void escrito(Coluna& em, const std::string& txt, double tam, Cor cor, int peso) {
    auto& r = rot(em, txt, tam, cor, peso);
    r.quebrar(), r.alinhar(Alinhar::Centro);
}

// Walks the inventory as it is now, at each render. One entry with that id is enough; its amount
// is not looked at.
bool tem(std::string_view item) {
    return std::ranges::any_of(estado().character["inventory"].elementos(),
                               [&](const Valor& v) { return v["id"].vista() == item; });
}

// Fills the foot for the chosen card. The tabs call it from inside their loops, for the chosen
// entry alone; if that is not among those drawn, the foot gets neither name nor button.
void comprar(JanelasHud& janelas, const std::string& nome, const char* acao, bool pode) {
    auto& pe = *janelas.aberta("shopping")->pe;
    rot(pe, nome, 14, TEXTO, 800);
    auto& b = botao(pe, acao, {}, Tom::Principal);
    b.por_minimo({170, 0}), b.por_ativo(pode);
    if (janelas.hud.toque) b.crescer();
}

void pets(JanelasHud& janelas, Coluna& corpo, NaVitrine& e) {
    auto& grade = grade_auto(corpo, 176);
    for (const Valor& p : dados().obter("game")["petsGuilda"]["lista"].elementos()) {
        const bool meu = tem(p["item"].vista()), este = p["id"].vista() == e.pet;
        // The id is copied into the callback because `p` ends with the loop; `e` is the kept
        // state, which the next render reads.
        auto& c = cartaz(grade, este, [&janelas, &e, id = p["id"].texto()] {
            e.pet = id;
            janelas.render("shopping");
        });
        // Being chosen goes before being owned: a chosen pet that one already has stands in gold,
        // not in green.
        c.criar<Tablado>(p["char"].vista(), Vec2(120, 96), 0.8, este ? OURO : meu ? BOM : MANA);
        escrito(c, p["nome"].texto(), 14, TITULO, 800);
        escrito(c, p["desc"].texto(), 12, APAGADO, 600);
        if (meu)
            escrito(c, "Você já tem", 13, BOM, 800);
        else
            diamantes(c, 0, 14, "grátis");
        if (este) comprar(janelas, p["nome"].texto(), meu ? "Você já tem" : "Comprar", !meu);
    }
}

void visuais(JanelasHud& janelas, Coluna& corpo, NaVitrine& e) {
    const Valor s = dados().obter("game")["shopping"];
    std::vector<Aba> grupos;
    // The star marks the group whose skins have a working button below; both go by the same id.
    for (const Valor& g : s["gruposSkin"].elementos())
        grupos.push_back({g["id"].texto(), g["nome"].texto() + (g["id"].vista() == "magia" ? " ★" : "")});
    filtros(corpo, grupos, e.grupo, [&janelas, &e](const std::string& id) {
        e.grupo = id;
        janelas.render("shopping");
    });
    auto& grade = grade_auto(corpo, 176);
    // Goes through the items of all tabs and keeps those of the chosen group, whichever tab lists
    // them.
    for (const Valor& a : s["abas"].elementos())
        for (const Valor& o : a["itens"].elementos()) {
            const Valor def = RegrasItens::def(o["item"].vista());
            if (o["grupo"].vista() != e.grupo) continue;
            // The chosen skin stays when the group changes. If the new group does not hold it, no
            // card is marked and the foot stays without a button.
            const bool este = o["id"].vista() == e.skin;
            auto& c = cartaz(grade, este, [&janelas, &e, id = o["id"].texto()] {
                e.skin = id;
                janelas.render("shopping");
            });
            c.criar<Tablado>(def["skin"]["char"].vista(), Vec2(120, 164), 0.9, este ? OURO : MANA);
            escrito(c, def["name"].texto(), 14, TITULO, 800);
            diamantes(c, 0, 14, "grátis");
            if (este) comprar(janelas, def["name"].texto(), "Comprar", e.grupo == "magia");
        }
    nota(corpo,
         "Cada skin troca o desenho do personagem e o efeito do ataque básico (o dano não muda). Por "
         "enquanto as skins estão de graça para você testar.");
}

// Takes whole cents. 1990 gives "R$ 19,90"; 505 leaves a rest of "5", which is padded to "05" for
// "R$ 5,05".
std::string reais(double centavos) {
    const std::string c = fmt(std::fmod(centavos, 100));
    return frase("R$ %s,%s", fmt(std::floor(centavos / 100)), c.size() < 2 ? "0" + c : c);
}

void pacotes(JanelasHud& janelas, Coluna& corpo, NaVitrine& e) {
    auto& grade = grade_auto(corpo, 176);
    for (const Valor& p : dados().obter("game")["shopping"]["pacotes"].elementos()) {
        const double n = p["diamantes"].real(), bonus = p["bonus"].real(), total = n + bonus,
                     preco = p["centavos"].real();
        const bool este = p["id"].vista() == e.pacote;
        auto& c = cartaz(grade, este, [&janelas, &e, id = p["id"].texto()] {
            e.pacote = id;
            janelas.render("shopping");
        });
        auto& topo = c.criar<Linha>(6);
        // The least height keeps this row open on cards with neither bonus nor seal, so that their
        // pictures stand level with the others.
        topo.por_minimo({0, 20});
        // The bonus is told as a share of what is paid for: 500 + 50 gives "+10%". Without a bonus
        // the empty text is still made, since it grows and pushes the seal to the end of the row.
        rot(topo, bonus > 0 ? frase("+%d%%", std::round(bonus / n * 100)) : "", 14, BOM, 900).crescer();
        if (JS::v(p["selo"])) selo(topo, p["selo"].texto(), METAL);
        auto& f = c.criar<Figura>(textura(p["icone"].vista()), Vec2(72, 72));
        f.encaixar(Encaixe::Centro, Encaixe::Centro);
        escrito(c, p["nome"].texto(), 14, TITULO, 800);
        diamantes(c, total, 20);
        escrito(c, bonus > 0 ? frase("%s + %s de bônus", fmt(n), fmt(bonus)) : frase("%s diamantes", fmt(n)),
                12, APAGADO, 600);
        // The price per hundred counts the bonus too: 2000 cents for 550 diamonds is round(363.6)
        // = 364, "R$ 3,64". Rounding comes first because `reais` wants whole cents.
        escrito(c, frase("%s a cada 100", reais(std::round(preco * 100 / total))), 12, APAGADO, 600);
        escrito(c, reais(preco), 17, TEXTO, 900);
        // The text behind `c_str()` lives only until this call returns, so `comprar` must not keep
        // the pointer.
        if (este) comprar(janelas, p["nome"].texto(), reais(preco).c_str(), true);
    }
    nota(corpo,
         "A compra de diamantes ainda não abriu. Diamantes valem para todos os personagens da sua conta.");
}

// Runs at each render and hands the body to the chosen tab's function. "shopping" must be open by
// then.
void win_diamantes(JanelasHud& janelas, Coluna& corpo) {
    auto& e = janelas.estado<NaVitrine>();
    const Valor s = dados().obter("game")["shopping"];
    Janela& j = *janelas.aberta("shopping");
    const bool passe = e.aba == "passe";
    // Set at each render, so the window also narrows again when one leaves the wide tab.
    j.por_largura(passe ? 1040 : 640);
    std::vector<Aba> lista;
    for (const Valor& a : s["abas"].elementos()) lista.push_back({a["id"].texto(), a["nome"].texto()});
    auto& topo = j.topo->criar<Linha>(12);
    abas(topo, lista, e.aba, [&janelas, &e](const std::string& id) {
        e.aba = id;
        janelas.render("shopping");
    }).crescer();
    // This tab shows the balance beside the tabs and leaves before anything is put in the foot.
    if (passe) {
        diamantes(topo, SALDO, 16);
        return aba_passe(janelas, corpo);
    }
    // Goes into the foot before the tab's function runs, so the balance stands ahead of the name
    // and button that `comprar` adds; growing, it pushes them to the far end.
    auto& saldo = j.pe->criar<Linha>(0);
    saldo.crescer();
    diamantes(saldo, SALDO, 16);
    for (const Valor& a : s["abas"].elementos())
        if (a["id"].vista() == e.aba) nota(corpo, a["desc"].texto());
    if (e.aba == "pets") return pets(janelas, corpo, e);
    if (e.aba == "skins") return visuais(janelas, corpo, e);
    // Whatever tab id was not caught above ends here.
    pacotes(janelas, corpo, e);
}

}  // namespace

void esboco_diamantes(Hud& hud) {
    hud.janelas->provar("shopping", win_diamantes);
    hud.janelas->abrir("shopping");
}

void esboco_passe(Hud& hud) {
    // Set before the window opens, because its first build already reads the tab.
    hud.janelas->estado<NaVitrine>().aba = "passe";
    esboco_diamantes(hud);
}
