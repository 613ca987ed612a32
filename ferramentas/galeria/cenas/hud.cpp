// The HUD over a piece of the world, with a character that somebody could have: no server, no account.
#include "cliente/jogo/hud/hud.h"

#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/base/tela.h"
#include "comum/js.h"
#include "ferramentas/galeria/cenas/cenas.h"
#include "motor/palco/controles/rolagem.h"

namespace {

// Grass as a backdrop for the HUD: it fills whatever part is visible, so it needs no size of its
// own.
class Gramado : public Visual {
  public:
    // The low layer keeps the grass behind the game, which hangs from the same root.
    Gramado() { camada = -10; }
    void desenhar(Pintor& p) override { p.ret(p.visivel(), "#6cab48"); }
};

// Between them the lines show each way that a message can look here: four channels, bold markup, a
// private one with its receiver, his own lines (`eu`), and one long enough to need wrapping.
void falar(Chat& chat) {
    chat.dizer({.canal = "local", .texto = "alguém para a Mina Velha?", .nome = "Tomé"});
    chat.dizer({.canal = "grupo", .texto = "vou, levo poções", .nome = "Lia"});
    chat.dizer({.canal = "global", .texto = "vendo couro curtido no porto [b]barato[/b]", .nome = "Brás"});
    chat.dizer(
        {.canal = "privado", .texto = "já estou a caminho", .nome = "Ariana", .para = "Lia", .eu = true});
    chat.dizer({.canal = "local",
                .texto = "esperem por mim na ponte, a carroça quebrou de novo e o ferreiro foi almoçar",
                .nome = "Ariana",
                .eu = true});
}

}  // namespace

void cena_hud(No& raiz) {
    // Read once, so that all three buffs count from the same instant.
    const double agora = JS::agora();
    const auto buff = [&](const char* nome, double segundos) {
        // `until` is a moment in milliseconds, not a length: 75 seconds become `agora + 75000`.
        return dic({{"nome", nome}, {"until", agora + segundos * 1000}, {"stat", "atq"}});
    };
    const Valor ch =
        dic({{"name", "Ariana"}, {"classId", "mage"}, {"specId", "mage"}, {"level", 24}, {"xp", 1234}});
    // The character goes in before `stats()` is asked, because the maxima below are reckoned for
    // him.
    estado().iniciar(ch);
    const Valor st = estado().stats();
    // Shares of the maximum, so the bars stand partly full whatever the stats are: of 200 life he
    // would have 156, and a shield of 24.
    ch.por("hp", std::round(st["maxHp"].real() * 0.78));
    ch.por("mana", std::round(st["maxMana"].real() * 0.55));
    ch.por("shield", std::round(st["maxHp"].real() * 0.12));
    ch.por("buffs", lista({buff("Bênção", 75), buff("Vigor", 12), buff("Fúria", 400)}));
    Rolagem::barras_em_toda_parte(!em_toque());
    raiz.criar<Gramado>();
    auto& jogo = raiz.criar<Jogo>();
    auto& hud = jogo.criar<Hud>(jogo);
    hud.regiao->nomear("Vale das Brumas", "Lv 18–26", "verde");
    falar(*hud.chat);
    hud.toast_mostrar("Vale das Brumas", "Zavivu • Zona Verde • Lv 18–26");
}
