/*
 * Builds the boss's bar once from its record and afterwards only rewrites it. The constructor lays
 * out the face, name, title, life bar and a foot line, and keeps pointers to the parts that
 * change. Each call of mostrar sets them all from one Estado, so nothing of the state before
 * lingers. A press goes the other way, out through quer_ver.
 */
#include "cliente/jogo/chefes/barra_do_chefe.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

// On touch screens 400 takes the place of LARGURA.
constexpr double LARGURA = 560, ROSTO = 60, ALTO_VIDA = 20;

Fundo moldura_de(Cor cor) {
    Fundo f = moldura_hud({8, 7, 14, 8});
    f.caixa.borda = cor;
    f.borda_luz = misturar(cor, BRANCO, 0.4);
    return f;
}

// A notch tells where the second phase begins.
class VidaDoChefe : public BarraV3 {
  public:
    explicit VidaDoChefe(double marca) : BarraV3(TonsDeBarra::VIDA), marca_(marca) { maior_letra = 14; }
    void desenhar(Pintor& p) override {
        BarraV3::desenhar(p);
        // Above and below the number, which stands in the middle too.
        const double x = std::round(tamanho().x * marca_), h = tamanho().y;
        // Gold while the fraction is above the mark. With a mark of 0.5 and 65000 life, the notch
        // goes dull at 32500.
        const Cor cor = fracao() > marca_ ? OURO : APAGADO;
        // Each pair is a starting height and a direction. With h = 20 the upper notch points down
        // from -3 to 5, the lower one up from 23 to 15. The dark shape goes first and is larger,
        // so a rim of it stays visible.
        for (const auto& [y, k] : {std::pair(-3.0, 1.0), std::pair(h + 3, -1.0)}) {
            p.poligono({{x - 7, y}, {x + 7, y}, {x, y + 8 * k}}, BORDA);
            p.poligono({{x - 4.5, y + k}, {x + 4.5, y + k}, {x, y + 6 * k}}, cor);
        }
    }

  private:
    double marca_;
};

}  // namespace

BarraDoChefe::BarraDoChefe(const Valor& def) : Painel({}), def_(def) {
    const Cor cor = Cor::de(def_["cor"].vista(), "#ffd24a");
    por_fundo(moldura_de(cor));
    por_minimo({em_toque() ? 400 : LARGURA, 0});
    auto& linha = criar<Linha>(12);
    linha.criar<Retrato>(def_["sprite"].vista(), ROSTO);
    auto& c = linha.criar<Coluna>(4, Alinhar::Centro);
    c.crescer();
    auto& topo = c.criar<Fluxo>(8, 0);  // long names have their title below them on a phone
    topo.criar<Rotulo>(def_["nome"].texto(),
                       Letra{.fonte = Fontes::titulo(800), .tamanho = em_toque() ? 19.0 : 18.0, .cor = cor})
        .crescer();
    rot(topo, frase("%s · Nv %s", def_["titulo"], def_["nivel"]), 12, APAGADO, 700)
        .encaixar(Encaixe::Fim, Encaixe::Fim);
    // Half the life stands in for the mark where the table gives none.
    vida_ = &c.criar<VidaDoChefe>(JS::ou(dados().obter("bosses")["geral"]["fase2"], 0.5));
    vida_->por_minimo({0, ALTO_VIDA});
    auto& pe = c.criar<Linha>(8);
    faixa_ = &pe.criar<Painel>(Fundo{});
    estado_ = &rot(*faixa_, "", 12, APAGADO, 800);
    pe.criar<Espaco>().crescer();
    visao_ = &rot(pe, "", 12, CIANO, 800);
    if (JS::v(def_["visaoLucida"])) ponteiro = Ponteiro::Para;
}

void BarraDoChefe::ao_ponteiro(Evento& e) {
    if (e.clicou()) quer_ver.emitir(), e.consumir();
}

// Being stunned outranks a blow in preparation, and that outranks the phase; the fill, the colour
// and the text must keep this same order.
void BarraDoChefe::mostrar(const Estado& e) {
    vida_->definir(e.vida, e.maximo, frase("%s / %s", fmt(e.vida), fmt(e.maximo)));
    const bool diz = e.atordoado || !e.lancando.empty();
    const Cor fundo = e.atordoado ? Cor("#3f6a24") : Cor("#7a2332");
    faixa_->por_fundo(diz ? Fundo{.caixa = {.fundo = fundo}, .degrau = 1, .margem = {8, 1}}
                          : Fundo{.margem = {0, 1}});
    estado_->por_cor(diz ? TEXTO : e.fase > 1 ? Cor("#ff6b5a") : APAGADO);
    estado_->por_texto(e.atordoado           ? "ATORDOADO — dano em dobro!"
                       : !e.lancando.empty() ? frase("Preparando: %s", e.lancando)
                       : e.fase > 1          ? "FASE 2"
                                             : "Fase 1");
    visao_->mostrar(e.visao_s >= 0);
    const char* tecla = em_toque() ? "" : " [V]";
    // Rounded up, so 0.2 s left still reads 1s. Exactly 0 means ready: no number, and gold. Below
    // 0 the label is hidden.
    visao_->por_texto(e.visao_s > 0 ? frase("Visão Lúcida %ds%s", std::ceil(e.visao_s), tecla)
                                    : frase("Visão Lúcida%s", tecla));
    visao_->por_cor(e.visao_s > 0 ? APAGADO : OURO);
}
