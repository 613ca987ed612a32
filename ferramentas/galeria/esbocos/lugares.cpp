/*
 * Peoples a sketch: por_gente writes entries into the game's table of other players, while
 * por_figura creates an Ator among the scene's objects and returns it for further changes.
 */
#include "ferramentas/galeria/esbocos/lugares.h"

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"

void por_gente(Hud& hud, std::initializer_list<Gente> todos) {
    Outros& outros = *hud.jogo.outros;
    for (const Gente& g : todos) {
        // The key counts on from the table's size, so a second call adds people after those of the
        // first: with three present the next is "s3".
        Outro& o = outros.jogadores["s" + std::to_string(outros.jogadores.size())];
        o.ficha = dic(
            {{"nome", g.nome}, {"classe", g.classe}, {"nivel", g.nivel}, {"gn", g.guilda}, {"cor", g.cor}});
        o.visto = true;
        o.pos = hud.jogo.jogador->centro() + g.onde;
        o.dir = g.dir, o.anim = g.anim, o.vida = g.vida, o.mana = g.vida;
        o.rastro.receber(o.pos, false, laco().agora());
    }
}

Ator& por_figura(Hud& hud, const char* cid, Vec2 onde, const char* dir, double escala) {
    auto& a = hud.jogo.cena().objetos->criar<Ator>(cid, escala);
    a.posicao = onde;
    a.dir = dir;
    a.tocar("idle", true);
    return a;
}
