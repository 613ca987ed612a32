// The light on what a quest wants: it follows the player from the menu into the window to the button.
#include "cliente/jogo/missoes/destaque.h"

#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"
#include "testes/hud/na_hud.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// What stands in the bag's window: a ring, a sword, and the card of the ring with its button when it is open.
bool com_cartao = false;
// The marks `dq` and `dq_item` are how the highlight finds an item in the bag, while the card's
// button carries none. As a plain function this keeps no state, so it reads `com_cartao` each time
// the window is drawn.
void mochila(JanelasHud&, Coluna& corpo) {
    for (const char* id : {"ANEL", "ESPADA"}) {
        auto& b = kit::botao(corpo, id, {});
        b.marcar("dq", "inv"), b.marcar("dq_item", id);
    }
    if (com_cartao) kit::botao(corpo, "Equipar anel", {});
}

// `com_cartao` outlives a test, so it is put back here before the window can be drawn.
struct ComMissao : NaHud {
    explicit ComMissao(bool toque = false) : NaHud(toque) {
        com_cartao = false;
        hud.janelas->provar("inventory", mochila);
        dados().trocar("items",
                       dic({{"items", dic({{"ANEL", dic({{"use", "equip"}, {"slot", "anel1"}})},
                                           {"ESPADA", dic({{"use", "equip"}, {"slot", "arma"}})}})}}));
    }
    // The tables are shared too: a quest left there would be seen by whichever test runs next.
    ~ComMissao() override { dados().trocar("quests", dic()); }

    // Makes a quest of one step with one objective, already accepted, and puts both items in the
    // bag.
    void pedir(Valor objetivo) {
        const Valor etapa = dic({{"objetivos", lista({std::move(objetivo)})}});
        const Valor q = dic({{"id", "q1"}, {"nome", "Q"}, {"etapas", lista({etapa})}});
        dados().trocar("quests", dic({{"quests", lista({q})}}));
        estado().character = dic({{"quests", lista({"q1"})},
                                  {"inventory", lista({dic({{"id", "ANEL"}}), dic({{"id", "ESPADA"}})})}});
    }
    // Runs two frames first, so that the search sees the windows as they now stand. Menu entries
    // are given by their mark and other buttons by their text.
    std::vector<std::string> acesos() {
        quadro(2);
        std::vector<std::string> r;
        for (const Controle* c : hud.destaque->procurar()) {
            const auto* b = dynamic_cast<const Botao*>(c);
            r.push_back(c->marca("dq").vista().starts_with("menu") ? c->marca("dq").texto() : b->texto());
        }
        return r;
    }
};

struct ComMissaoNoToque : ComMissao {
    ComMissaoNoToque() : ComMissao(true) {}
};

// The target `anel` fits the ring's slot `anel1` but not the sword's `arma`, so only the ring
// lights up.
TEST_F(ComMissao, LevaDoMenuAoBotao) {
    pedir(dic({{"t", "equipar"}, {"alvo", "anel"}}));
    EXPECT_THAT(acesos(), ElementsAre("menu:inventory"));
    hud.janelas->abrir("inventory");
    EXPECT_THAT(acesos(), ElementsAre("ANEL"));
    // The flag alone changes nothing on the screen; the window has to be drawn again.
    com_cartao = true, hud.janelas->render("inventory");
    EXPECT_THAT(acesos(), ElementsAre("Equipar anel")) << "the last step that finds something wins";
    config().s.por("guiaMissao", "off");
    EXPECT_THAT(acesos(), IsEmpty());
    // Without the setting the guide is on; only "off" silences it.
    config().s.tirar("guiaMissao");
    EXPECT_THAT(acesos(), ElementsAre("Equipar anel"));
    // Empties the ring's place without moving the sword, which does not serve this quest.
    estado().character["inventory"].por(0, Valor());
    EXPECT_THAT(acesos(), IsEmpty()) << "he has sold it";
}

// On touch the menu starts folded, so the entry for the map cannot be pressed yet. The light falls
// on the button that unfolds it, and moves to the entry once that is tapped.
TEST_F(ComMissaoNoToque, LevaAoMenuRecolhido) {
    pedir(dic({{"t", "janela"}, {"alvo", "map"}}));
    EXPECT_THAT(acesos(), ElementsAre("menu"));
    robo.tocar("Mostrar o menu");
    EXPECT_THAT(acesos(), ElementsAre("menu:map"));
}

TEST_F(ComMissao, SoAcendeOQueSePodeApertar) {
    pedir(dic({{"t", "janela"}, {"alvo", "map"}}));
    EXPECT_THAT(acesos(), ElementsAre("menu:map"));
    auto& tampa = hud.criar<Painel>(Fundo{});
    tampa.cobrir();
    EXPECT_THAT(acesos(), IsEmpty()) << "something lies over it";
    // The lid goes before the map opens, so the last empty result comes from the open window and
    // not from the cover.
    tampa.liberar();
    hud.janelas->abrir("map");
    EXPECT_THAT(acesos(), IsEmpty());
}

}  // namespace
