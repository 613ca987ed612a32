// "Inspecionar": what another player wears, and what that makes of him.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/personagem/janela_personagem.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"

using namespace kit;

namespace {

// A small store between two redraws. While dele is null the window has to ask the server; once it
// is filled, changing the tab costs no new request.
struct Inspecao {
    int64_t quem = 0;
    Valor dele;  // the server's answer
    std::string aba = "equip";
};

// Draws from r alone, whether it has just arrived or was kept from before. The tabs write into the
// stored aba and ask for a redraw, which comes back here through win_inspecionar.
void mostrar(JanelasHud& janelas, Coluna& corpo, const Valor& r) {
    auto& linha = corpo.criar<Linha>(10);
    linha.criar<Retrato>(PainelUnidade::icone_da_classe(r["classe"].vista()), 52)
        .por_presenca(JS::v(r["online"]));
    auto& c = linha.criar<Coluna>(2, Alinhar::Centro);
    c.crescer();
    const Valor& tag = r["guilda"]["tag"];
    rot(c, JS::v(tag) ? frase("[%s] %s", tag, r["nome"]) : r["nome"].texto(), 17, TEXTO, 800);
    nota(c, frase("Nível %s · %s%s", r["nivel"], nome_da_classe(r["classe"]),
                  JS::v(r["online"]) ? "" : " · offline"));
    auto& aba = janelas.estado<Inspecao>().aba;
    abas(corpo, {{"equip", "Equipamentos"}, {"status", "Status"}}, aba,
         [&janelas, &aba](const std::string& id) {
             aba = id;
             janelas.render("inspecionar");
         });
    // Puts the answer into the layout of a character, so that the same two drawing methods can
    // serve: classe becomes classId, nivel becomes level. The list of buffs is empty, which agrees
    // with the note below.
    const Valor ch = dic({{"classId", r["classe"]},
                          {"specId", r["specId"]},
                          {"level", r["nivel"]},
                          {"equipment", r["equipment"]},
                          {"equipMeta", r["equipMeta"]},
                          {"name", r["nome"]},
                          {"buffs", lista()}});
    (aba == "status" ? status_de : corpo_de)(janelas, corpo, ch, true);
    nota(corpo,
         "Nível + equipamento em uso (sem buffs e sem o título). O inventário dos outros não aparece.");
}

}  // namespace

// The old answer is dropped before the window opens; otherwise win_inspecionar would show the
// player looked at before. Even the same player is asked for again, while the tab stays as it was
// left.
void inspecionar(Hud& hud, int64_t id) {
    hud.janelas->estado<Inspecao>().quem = id;
    hud.janelas->estado<Inspecao>().dele = {};
    hud.janelas->abrir("inspecionar");
}

void win_inspecionar(JanelasHud& janelas, Coluna& corpo) {
    auto& i = janelas.estado<Inspecao>();
    if (!i.dele.nulo()) return mostrar(janelas, corpo, i.dele);
    janelas.carregar(corpo, "social:inspecionar", dic({{"persId", i.quem}}),
                     [&janelas, &i](Coluna& em, const Valor& r) {
                         // Stored before drawing, because the tabs made by mostrar redraw the
                         // window and must then find the answer here.
                         i.dele = r;
                         mostrar(janelas, em, r);
                     });
}
