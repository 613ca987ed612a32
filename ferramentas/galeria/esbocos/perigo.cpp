// The lands where anybody may attack.
#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"

namespace {

void calar(Hud& hud) {
    hud.jogo.naval->a_bordo = dic({{"tipo", ""}});  // quiets the way to the next quest
    ::estado().character.por("buffs", lista());
}

// The frame of the region panel takes the colour of the danger, and so does its first line.
void cercar(Hud& hud, Cor cor) {
    for (const auto& filho : hud.regiao->filhos())
        if (auto* p = dynamic_cast<Painel*>(filho.get())) {
            Fundo f = p->fundo();
            f.caixa.borda = cor, f.borda_luz = misturar(cor, BRANCO, 0.4);
            p->por_fundo(f);
        }
}

}  // namespace

void esboco_perigo(Hud& hud) {
    gente_de_ariana(hud);
    calar(hud);
    por_gente(hud, {{"☠ Corvo Ladino", "assassin", {118, 24}, "left", 72, "Sem Troco", "pk", "idle", 53},
                    {"☠ Vendo Ouro", "berserker", {142, 108}, "left", 91, "Sem Troco", "pk", "idle", 51},
                    {"Nico", "bruxo", {-116, 58}, "right", 64, "", "flag", "idle", 50},
                    {"Brás", "warrior", {-52, -10}, "right", 46, "Sete Pontes"}});
    hud.jogo.pvp->alvo = "s0";
    cercar(hud, Cor::de(dados().obter("game")["zones"]["vermelha"].vista()));
}
