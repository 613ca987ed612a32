// Taunt, thunder, and the shield that flies.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/tabelas.h"

namespace {
constexpr Vec2 NO_CHAO{0.5, 0.92};  // where the lightning strikes, on its tall picture
}  // namespace

// --- taunt ---

Tarefa<void> Tank::provocacao(Uso u) {
    const auto area = u.talento("emArea");
    std::vector<Alvo> quem;
    // With the talent everyone in range is challenged and no selection is needed; without it, only
    // the selected target, if it stands.
    if (area)
        quem = vivos(P(), area["raioM"] * METRO);
    else if (const Alvo m = alvo(); m && !m->caido())
        quem = {m};
    golpear(quem.empty() ? P() + frente() * METRO : quem[0]->pos);
    const Ator* a = jogo.jogador->ator;
    // Six units below the top of his figure, upwards being negative: a height of 60 gives -54.
    // Without an actor 40 is assumed.
    const Vec2 boca(0, -(a ? a->altura() : 40) + 6);
    fx_de(u, "effectFrames", P() + boca, {.segue = eu(boca)});
    if (area)
        fx_de(u, "fxDesafioFrames", P(),
              {.camada = CamadaDeFx::CHAO, .escala = u.geral("fxDesafioEscala", 1)});
    // Threat and wall come before the check for targets, so he gets them even when there is nobody
    // to challenge.
    if (const auto t = u.talento("corrosaoEAmeaca"))
        jogo.buffs->marcar("ameaca", t["ameacaMs"], t["ameacaMult"]);
    if (const auto t = u.talento("muroDePedra")) erguer_muro(u, t["ms"]);
    if (quem.empty())
        jogo.negar(area ? frase("%s: nenhum inimigo a %s m.", u.sk["name"], area["raioM"])
                        : frase("%s: selecione um monstro primeiro (toque nele).", u.sk["name"]));
    // One task for each target, so all the challenges fly at the same time.
    for (const Alvo& m : quem) iniciar(desafiar(u, m));
    // Nothing above awaits, so this is what makes the function a coroutine; without it there would
    // be no Tarefa to return.
    co_return;
}

// Stone all around him, which goes where he goes.
void Tank::erguer_muro(const Uso& u, double ms) {
    jogo.buffs->talent_buff("defesa", ms);
    // Two halves, one behind him and one in front, so that he stands within the stone. Looping
    // back to the last picture lets the wall rise once and then stay up.
    for (const auto& [chave, camada] :
         {std::pair{"fxMuroFrames", CamadaDeFx::ATRAS}, std::pair{"fxMuroFrenteFrames", CamadaDeFx::EM_PE}})
        fx_de(u, chave, P(),
              {.dur = ms,
               .volta_em = static_cast<int>(u.sk[chave].tamanho()) - 1,
               .enquanto = [this] { return !jogo.vida->morto; },
               .some = 250,
               .segue = eu({0, 5}),
               .camada = camada});
}

// His challenge flies there, and it forgets all others.
Tarefa<void> Tank::desafiar(Uso u, Alvo m) {
    Voo v{.de = P() - Vec2(0, 34), .m = m};
    v.vel = 10 * METRO, v.limite_ms = 4000, v.some = true, v.quadros = Fx::nomes(u.sk["fxOndaFrames"]);
    const Chegada c = co_await voar(v);
    // Taunt and weakness depend on the arrival: a flight that fails, or a target that is gone,
    // leaves no effect.
    if (!c || !m) co_return;
    const double ms = u["provocaMs"];
    jogo.buffs->aplicar(m, Estado::Provocado, ms);
    m->estados.por(Estado::Fraqueza, u["fraquezaMs"],
                   u["fraquezaAcumulos"] + u.soma("fraquezaExtra", "acumulos"));
    // The other half of this talent: the threat was given to him in provocacao, the corrosion goes
    // to each target here.
    if (const auto t = u.talento("corrosaoEAmeaca")) m->estados.por(Estado::Corrosao, t["corrosaoMs"]);
    if (const auto t = u.talento("sangramento"))
        jogo.buffs->sangrar(m, t["acumulos"], tabelas::efeito("sangramento")["duracaoMs"].real(6000));
    // The mark outlives this task, so its functions hold their own copy of m and test it every
    // time. It goes as soon as the taunt ends.
    fx_de(u, "fxMarcaFrames", m->cabeca() - Vec2(0, 24),
          {.ms = 90,
           .enquanto = [m] { return m && m->estados[Estado::Provocado] > 0; },
           .segue = [m]() -> std::optional<Vec2> {
               if (!m) return {};
               return m->cabeca() - Vec2(0, 24);
           },
           .fica = false,
           .escala = 0.7});
}

// --- thunder ---

Tarefa<void> Tank::trovao(Uso u) {
    Alvo m = alvo();
    if (!m) co_return;
    olhar(m->pos);
    const bool pronto = co_await conjurar(u);
    // The target is taken anew after the cast, since the one he turned to may have fallen or been
    // exchanged meanwhile.
    if (!pronto || !(m = alvo_ou_nada(u))) co_return;
    golpear(m->pos);
    // The bonuses multiply: frenzy 0.2, execution 0.5 and the blood offering 0.3 make 1.2 * 1.5 *
    // 1.3 = 2.34. Execution needs life strictly below the limit.
    double fator = 1 + st("frenesi");
    if (m->hp < m->max_hp * u["execucaoLimite"]) {
        const double mais = u["execucaoBonus"];
        fator *= 1 + mais;
        texto(m->cabeca() - Vec2(0, 26), frase("+%s%%", JS::round(mais * 100)), "#ffe86b");
    }
    if (const auto t = u.talento("oferendaSangue")) {
        fator *= 1 + t["dano"];
        // The price is a share of his full life, not of what is left, and is paid before the blow
        // whatever that does.
        const double preco = JS::round(st("maxHp") * t["custoVidaMax"]);
        jogo.vida->gastar_vida(preco);
        texto(P() - Vec2(0, 54), frase("-%s", preco), "#ff6b5a");
    }
    fx_de(u, "effectFrames", m->pos, {.segue = segue(m, 0), .camada = CamadaDeFx::FRENTE, .ancora = NO_CHAO});
    som().efeito("SFX_TROVAO");
    tremer(140, 0.005);
    bater(u, m, fator, {.cor = "#ffe86b"});
    if (!m || m->caido()) {
        texto(m->cabeca() - Vec2(0, 40), "Golpe fatal!", "#ffe86b");
        // Half of what is still left: with 8 s to go, 4 are taken off.
        if (u.talento("recargaMetadeSeMatar"))
            jogo.habilidades->adiantar(u.sk, jogo.habilidades->falta(u.sk) / 2);
    }
    // Comes after every strike, deadly or not. The end time marks this casting, so that a later
    // thunder ends the older picture.
    const double ms = u["portadorMs"], ate = JS::agora() + ms;
    jogo.buffs->talent_buff("portador", ms);
    portador_ate_ = ate;
    fx_de(u, "fxPortadorFrames", P(),
          {.ms = 90,
           .enquanto = [this, ate] { return portador_ate_ == ate && JS::agora() < ate; },
           .segue = eu({0, 5})});
}

void Tank::ao_critico() {
    if (const Uso t = jogo.habilidades->de("trovao", "trovao"))
        jogo.buffs->talent_buff("forca", t["forcaNoCriticoMs"]);
}

// --- the shield: from one to the next, and back into his hand ---

Tarefa<void> Tank::lancar_escudo(Uso u) {
    const Alvo primeiro = alvo();
    if (!primeiro) co_return;
    olhar(primeiro->pos);
    const bool pronto = co_await conjurar(u);
    if (!pronto || !primeiro || primeiro->caido()) co_return;
    // The whole route is laid out before the throw. Each jump starts from the last one chosen and
    // takes the first neighbour not yet in the list; with saltos 3 that is at most four targets.
    std::vector<Alvo> fila{primeiro};
    const double saltos = u["saltos"];
    for (int i = 0; i < saltos; ++i) {
        const auto perto_dele = perto(fila.back()->pos, u["saltoRaioM"] * METRO);
        const auto outro = std::ranges::find_if(
            perto_dele, [&](const Alvo& m) { return std::ranges::find(fila, m) == fila.end(); });
        if (outro == perto_dele.end()) break;
        fila.push_back(*outro);
    }
    golpear(primeiro->pos);
    Voo v{.de = mao(), .m = primeiro};
    v.vel = u["velocidadeM"] * METRO, v.quadros = Fx::nomes(u.sk["fxEscudoFrames"]), v.escala = 0.75;
    int acertos = 0;
    for (const Alvo& m : fila) {
        // One who has fallen since is passed over, and the shield flies on from where it last
        // landed.
        if (!m || m->caido()) continue;
        v.m = m;
        const Chegada c = co_await voar(v);
        v.de = c.onde;
        if (!m || m->caido()) continue;
        // Only real arrivals are counted. If the first target falls before the shield gets there,
        // the next one becomes number 0 and takes the effects of the first hit.
        escudo_acerta(u, m, acertos++);
    }
    // Without a target the flight goes to a point: his hand, where it is at this moment.
    v.m = {}, v.para = mao();
    co_await voar(v);
}

void Tank::escudo_acerta(const Uso& u, const Alvo& m, int qual) {
    // Read before the slow given at the end, so the first hit stuns only a target that was slowed
    // already.
    const bool lento = m->estados[Estado::Desaceleracao] > 0;
    double fator = 1;
    if (const auto t = u.talento("sangramentoAlvo"); t && qual == 0) {
        jogo.buffs->sangrar(m, t["acumulos"], t["ms"]);
        // Counted after the new bleeding is given, so that it is included: 3 stacks on the target
        // at 0.1 each make 1.3.
        fator += t["danoPorAcumulo"] * m->estados[Estado::Sangramento];
    }
    fx_de(u, "effectFrames", m->meio());
    bater(u, m, fator);
    // Given for each target reached, even if the blow felled it, and larger for the first.
    if (const auto t = u.talento("barreiraPorAlvo"))
        jogo.barreira->dar(st("maxHp") * (qual == 0 ? t["primeiro"] : t["porAlvo"]), t["ms"]);
    if (!m || m->caido()) return;
    if (qual == 0 && lento) jogo.habilidades->atordoar(m, u["atordoaMs"], {.estrelas = u.sk["fxStunFrames"]});
    m->estados.estender(Estado::Desaceleracao, u["lentoMs"]);
}
