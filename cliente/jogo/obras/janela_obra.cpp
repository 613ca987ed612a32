/*
 * Fills the window of one work: its picture, the materials of the phase, the warnings about time
 * running out, and the button that delivers. `win_obra` finds the work in the hero's record by the
 * id in the window's state, so that id has to be set before the window opens. `retrato` chooses
 * between a hull on the water and `NoCampo`, which paints the pieces from `Canteiro::cerca`
 * without creating sprites. The button hands the id to `ObrasCliente::entregar`, where distance is
 * checked.
 */
#include "cliente/jogo/obras/janela_obra.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/barcos/na_agua.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/obras/canteiro.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/ui/cifras.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/obras/regras_obras.h"

using namespace kit;

namespace {

// A corner of the meadow, with the fence as far as it stands, and faintly what comes next.
class NoCampo : public Controle {
  public:
    NoCampo(Vec2 tamanho, int fase) : fase_(fase) { por_minimo(tamanho); }

    void desenhar(Pintor& p) override {
        const Ret r = p.em_pixels(area()), campo = r.crescido(-2);
        caixa_em_degraus(p, r, 2, BORDA);
        const auto g = p.recortado(campo);
        p.degrade(campo, "#63ad3c", "#559a35");
        // The tufts are scattered by fixed arithmetic instead of chance, so they stay put from one
        // drawing to the next. The remainder keeps their starting corner within the field: tuft 2
        // lies 207 pixels across, less the width when that is passed.
        for (int i = 0; i < 46; ++i) {
            const double x = campo.x + std::fmod(i * 97.0 + 13, campo.w),
                         y = campo.y + std::fmod(i * 61.0 + 7, campo.h);
            p.ret({std::round(x), std::round(y), 4, 2}, i % 3 ? Cor("#3f8530") : Cor("#86c94e"));
        }
        const Vec2 lote(180, 92);
        // What is left after the plot, the posts above it and the strip for the phases is split
        // evenly. A field 232 high leaves 52, so the plot begins 26 + 42 = 68 below its top.
        const double sobra = campo.h - EMBAIXO - POSTE - lote.y;
        const Vec2 canto = Vec2(campo.meio().x - lote.x / 2, campo.y + sobra / 2 + POSTE).arredondado();
        p.ret(Ret(canto.x, canto.y, lote.x, lote.y), Cor("#8a5a32").com_alfa(0.35));
        // The next phase is painted first and faintly, so what stands already covers it. At the
        // last phase nothing is left to announce.
        if (fase_ < RegrasObras::FASES) por(p, canto, lote, fase_ + 1, 0.35);
        por(p, canto, lote, fase_, 1);
        borda_em_degraus(p, r, 2, METAL_ESCURO);
    }

  private:
    static constexpr double POSTE = 42, EMBAIXO = 46;  // above the plot; for the phases
    // Places pieces as the world does: a plank along the side by its middle and turned a quarter,
    // anything else by its foot. Keep this in step with the anchors in Canteiro's constructor.
    static void por(Pintor& p, Vec2 canto, Vec2 lote, int fase, double alfa) {
        for (const Canteiro::Peca& c : Canteiro::cerca(lote, 45, fase)) {
            const Vec2 t = c.textura.tamanho(), pe = canto + c.pe;
            const Ret onde = c.de_pe ? Ret::ao_redor(pe, t) : Ret(pe.x - t.x / 2, pe.y - t.y, t.x, t.y);
            p.imagem(c.textura, onde.arredondado(),
                     {.cor = BRANCO.com_alfa(alfa), .girar = c.de_pe ? PI / 2 : 0});
        }
    }

    const int fase_;
};

Controle& retrato(No& em, const Valor& obra, int fase) {
    const Vec2 tamanho(em_toque() ? 460 : 240, 236);
    if (!RegrasObras::barco(obra)) return em.criar<NoCampo>(tamanho, fase);
    const std::string qual = obra["tipo"].texto();
    const Valor tipo = dados().obter("game")["barcos3"]["tipos"][qual];
    // The scale moves in half steps between 1.5 and 2.5, so that wide hulls still fit: a body 40
    // wide gives 170 / 40 = 4.25, rounded to 4, halved to 2.
    const double k = std::clamp(std::round(170 / tipo["corpo"][0].real(60)) / 2, 1.5, 2.5);
    // Past the last phase `Canteiro::barco` returns an empty picture, so the final phase passes no
    // next hull.
    return em.criar<NaAgua>(tamanho, Canteiro::barco(tipo, qual, fase), k,
                            Canteiro::barco(tipo, qual, fase + 1));
}

// `tem` is what has been delivered, not what he carries. The bag is counted separately and decides
// only the last line's colour, which warns when he has none of an unfinished material.
void material(No& em, std::string_view id, double tem, double quer) {
    const bool pronto = tem >= quer;
    const double na_bolsa = RegrasItens::contar(estado().character["inventory"], id);
    auto& l = em.criar<Linha>(10);
    slot_item(l, dic({{"id", id}}), 48).canto.clear();
    auto& c = l.criar<Coluna>(4, Alinhar::Centro);
    c.crescer();
    auto& cima = c.criar<Linha>(8);
    auto& nome = rot(cima, RegrasItens::nome(id), 14, pronto ? BOM : TEXTO, 800);
    nome.quebrar(), nome.crescer();
    rot(cima, frase("%s%s/%s", pronto ? "✔ " : "", fmt(tem), fmt(quer)), 16, pronto ? BOM : TEXTO, 900);
    barra_fina(c, tem / quer, pronto ? BOM : OURO);
    rot(c, frase("na bolsa: %s", fmt(na_bolsa)), 12, na_bolsa > 0 || pronto ? APAGADO : RUIM, 600);
}

}  // namespace

void win_obra(JanelasHud& janelas, Coluna& corpo) {
    const std::string id = janelas.estado<ObraNaJanela>().id;
    const Valor obra = com_id(estado().character["obras"], id);
    // The work may have left the record since the id was set, for instance when it was finished.
    if (obra.nulo()) return void(vazio(corpo, "Nenhuma construção aqui."));

    const int fase = static_cast<int>(JS::ou(obra["fase"], 1));
    auto& partes = corpo.criar<Fluxo>(20, 14);
    fases(retrato(partes, obra, fase), fase, RegrasObras::FASES).prender({0.5, 1}, {0, -12});
    auto& c = partes.criar<Coluna>(12);
    c.por_minimo({340, 0}), c.crescer();
    texto_rico(c, marcado("[b]%s[/b] · fase [b]%d[/b] de 3", ObrasCliente::nome(obra), fase), 18, TITULO);
    const Valor precisa = RegrasObras::material(obra);
    // A material of which nothing was brought yet has no entry in `entregue` and counts as 0.
    for (const auto& [item, quer] : precisa.itens())
        material(c, item, obra["entregue"][item].real(), quer.real());
    nota(
        corpo,
        frase(
            "Pode entregar aos poucos. Quando tudo da fase estiver entregue, a estrutura cresce para a próxima "
            "fase%s. Ninguém quebra a construção.",
            RegrasObras::barco(obra) ? "; na 3ª o barco fica pronto na água" : "; na 3ª a fazenda aparece"));
    // A negative number of minutes leaves the warning out.
    if (const double minutos = RegrasObras::minutos_do_barco(); RegrasObras::barco(obra) && minutos >= 0) {
        // Elapsed milliseconds become minutes, and the rest is rounded up: of 60 minutes with 12.5
        // gone, 47.5 remain and 48 is shown. Once the time is over the text stays at 1.
        const double resta = minutos - (JS::agora() - obra["criadaEm"].real()) / MINUTO_MS;
        rot(corpo,
            frase(
                "O mar espera mais %d min. Depois disso ele leva a construção e o que você entregou; o pergaminho "
                "volta para você.",
                std::max(1.0, std::ceil(resta))),
            13, OURO, 700)
            .quebrar();
    }
    if (const double dias = RegrasObras::dias_da_fazenda(); !RegrasObras::barco(obra) && dias >= 0) {
        // Whether the materials come back depends on the area in which the plot lies, so it is
        // looked up by the work's own position.
        const bool treino = !RegrasObras::area_em(obra["x"].real(), obra["y"].real())["treino"].nulo();
        rot(corpo,
            frase(
                "Parada por %s %{dia|dias}, a construção é desfeita e o terreno fica livre: %s; o pergaminho volta para "
                "você.",
                dias, treino ? "os materiais voltam" : "os materiais se perdem"),
            13, OURO, 700)
            .quebrar();
    }

    auto& pe = *janelas.aberta("obra")->pe;
    pe.criar<Espaco>().crescer();
    // The id is copied into the handler, so the button keeps to the work this window was built
    // for.
    auto& b = botao(
        pe, "Entregar materiais", [&janelas, id] { janelas.hud.jogo.obras->entregar(id); }, Tom::Principal);
    b.por_minimo({200, 0});
    if (janelas.hud.toque) b.crescer();
}
