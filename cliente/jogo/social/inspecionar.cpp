// "Inspecionar": what another player wears, and what that makes of him.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"

using namespace kit;

namespace {

struct Inspecao {
    int64_t quem = 0;
    Valor dele;  // the server's answer
    std::string aba = "equip";
};

void mostrar(JanelasHud& janelas, Coluna& corpo, const Valor& r) {
    auto& linha = corpo.criar<Linha>(10, Alinhar::Centro);
    linha.criar<Retrato>(PainelUnidade::icone_da_classe(r["classe"].vista()), 52)
        .por_presenca(JS::v(r["online"]));
    auto& c = linha.criar<Coluna>(2);
    const Valor& tag = r["guilda"]["tag"];
    rot(c, JS::v(tag) ? frase("[%s] %s", tag, r["nome"]) : r["nome"].texto(), 17, TEXTO, 800);
    nota(c, frase("Nível %s · %s%s", r["nivel"], nome_da_classe(r["classe"]),
                  JS::v(r["online"]) ? "" : " · offline"));
    auto& grade = grade_auto(corpo, 56, 6);
    for (const auto& [lugar, item] : r["equipment"].itens())
        if (JS::v(item))
            slot_com_cartao(grade, janelas, dic({{"id", item}, {"qty", 1}, {"meta", r["equipMeta"][lugar]}}));
    nota(corpo,
         "Nível + equipamento em uso (sem buffs e sem o título). O inventário dos outros não aparece.");
}

}  // namespace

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
                         i.dele = r;
                         mostrar(janelas, em, r);
                     });
}
