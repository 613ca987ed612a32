// The spirit: whom he calls, and what he bids it.
#include "cliente/jogo/classes/arqueiro/arqueiro.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "comum/medidas.h"

namespace {

// What a spirit does when a skill sends it, unless the skill's record says something else.
Valor do_tipo(const std::string& tipo) {
    if (tipo == "lobo") return dic({{"danoMult", 1.5}, {"raizMs", 1000}});
    if (tipo == "aranha") return dic({{"danoMult", 1.2}, {"raioM", 2.5}, {"lentoMs", 2500}});
    // Any kind other than wolf or spider ends here, as in the choice of buff in chamar.
    return dic({{"danoMult", 1.4}, {"atordMs", 800}});
}

}  // namespace

Arqueiro::Arqueiro(Jogo& j) : Kit(j, {.arco = true}) {
    nome = "Arqueiro";
    habilidade("flechaFantasma", &Arqueiro::flecha, "flecha");
    habilidade("tiroMultiplo", &Arqueiro::leque, "tiroMultiplo");
    // chamar looks up the evocation's record by these same two names, so a change here must be
    // made there too.
    habilidade("evocacaoEspirito", &Arqueiro::evocar, "evocacao");
    habilidade("salto", &Arqueiro::salto, "salto");
    habilidade("tempestadeFlechas", &Arqueiro::tempestade, "tempestade");
    habilidade("chuvaAcida", &Arqueiro::chuva, "chuva");
    habilidade("furiaEspirito", &Arqueiro::furia, "furia");
    habilidade("senhorCeus", &Arqueiro::dragao, "dragao");
    habilidade("cacaFalcao", &Arqueiro::falcoes, "falcao");
}

// His own target comes first if it still stands, otherwise the first monster within 10 metres. The
// result may be empty, and callers have to test it.
Alvo Arqueiro::presa() const {
    if (const Alvo m = alvo(); m && !m->caido()) return m;
    const auto em_volta = perto(P(), 10 * METRO);
    return em_volta.empty() ? Alvo() : em_volta.front();
}

// Remembers which kind evocar is to call next and shows it as a buff for a while. With avanca it
// also sends the spirit already there.
void Arqueiro::chamar(const Uso& u, const char* tipo, bool avanca) {
    proximo_ = tipo;
    const std::string buff = proximo_ == "lobo"     ? "espiritoLobo"
                             : proximo_ == "aranha" ? "espiritoAranha"
                                                    : "espiritoJavali";
    jogo.buffs->talent_buff(buff, jogo.habilidades->de("evocacaoEspirito", "evocacao")["proximoMs"]);
    if (!avanca || !espirito_ || espirito_->indo) return;
    const Valor& dela = u.sk["petEspecial"];
    // The blow goes by the kind of the spirit present, not by the one just asked for. A record in
    // the skill replaces do_tipo whole; the two are not merged.
    const Valor golpe = dela.eh_dic() ? dela[espirito_->tipo] : do_tipo(espirito_->tipo);
    // A blow that names a buff strengthens the archer instead, and then no prey is needed.
    if (JS::v(golpe["buff"]))
        jogo.buffs->talent_buff(golpe["buff"].vista(), JS::ou(golpe["ms"], 6000.0));
    else if (const Alvo m = presa())
        espirito_->avancar(m, golpe, u.sk["fxStunFrames"]);
}

Tarefa<void> Arqueiro::evocar(Uso u) {
    const Valor& tipos = u.bloco()["pets"];
    // The remembered kind counts only if the table has a figure for it. Otherwise the skill's
    // default is taken, and the wolf if there is none.
    const std::string tipo = JS::v(tipos[proximo_]["char"]) ? proximo_ : u.bloco()["padrao"].texto("lobo");
    golpear(P() + frente() * METRO);
    fx_de(u, "effectFrames", P(), {.ms = 60, .segue = eu({0, 5})});
    if (const auto t = u.talento("instintoAnimal")) jogo.buffs->talent_buff("instinto", t["ms"]);
    if (const auto t = u.talento("lacosEspirituais")) {
        if (tipo == "lobo") jogo.buffs->talent_buff("forca", t["forcaMs"], 2);
        if (tipo == "aranha") jogo.buffs->talent_buff("ultraesquiva", t["ultraMs"]);
    }
    const auto corre = u.talento("ataquesExtensos");
    if (corre) jogo.buffs->talent_buff("pressa", corre["pressaMs"]);
    jogo.buffs->tirar_buff("espiritoLobo"), jogo.buffs->tirar_buff("espiritoAranha");
    // He has one spirit at a time, so the old one is sent off before espirito_ is given the new
    // one.
    if (espirito_) espirito_->sumir(120);
    if (!Ator::existe(tipos[tipo]["char"].vista())) co_return;

    // Puts the spirit behind his back: to the right when he faces left, and to the left otherwise.
    const double lado = jogo.jogador->facing == "left" ? 1 : -1;
    const Vec2 onde = P() + Vec2(lado * u["segueM"] * METRO, 4);
    const double instinto = st("instinto") + u.talento("instintoAnimal")["valor"];
    // Instinct lengthens its stay: 0.1 of his own and 0.2 from the talent turn 60000 ms into
    // 78000.
    espirito_ = &criar<Espirito>(jogo, u, tipo, onde, u["durMs"] * (1 + instinto));
    if (corre) espirito_->correr(corre["pressaMs"]);
    fx_de(u, "fxLuzFrames", onde, {.ms = 55, .atraso = 120});
    fx_de(u, "fxAnelFrames", onde, {.ms = 70, .atraso = 180, .camada = CamadaDeFx::CHAO});
}

// It throws itself at the prey, and rages on.
Tarefa<void> Arqueiro::furia(Uso u) {
    const Alvo m = alvo();
    if (!m) co_return;
    golpear(m->pos);
    const bool pronto = co_await conjurar(u.geral("castMs"));
    if (!pronto) co_return;
    // Passing false only marks the wolf as next. The leap is ordered below, once the rage is on.
    chamar(u, "lobo", false);
    // Asked after the cast, during which the spirit may have left or the prey fallen.
    if (!espirito_ || espirito_->indo || !m || m->caido()) {
        const double resta = jogo.habilidades->falta(u.sk);
        // Gives back most of the recharge: with 20000 ms left and semPetRecarga at 0.1, 18000 are
        // taken off and 2000 stay.
        jogo.habilidades->adiantar(u.sk, resta * (1 - u["semPetRecarga"]));
        jogo.negar("Chame o espírito primeiro.");
        co_return;
    }
    const double ms = u["buffMs"], ate = JS::agora() + ms;
    espirito_->enfurecer(ms, u["danoMult"], u.talento("chamadoMatilha").ou("mult", 1),
                         u["durMaisMs"] + u.talento("conexaoForte")["ms"]);
    espirito_->avancar(m, dic());
    // The effects hold on to this very spirit. espirito_ may point to another one later, if he
    // calls again while they play.
    const Ref<Espirito> ele = espirito_;
    // Gives no place once the spirit is gone, so its position is not read through an empty
    // reference.
    const auto nele = [ele]() -> std::optional<Vec2> {
        if (!ele) return {};
        return ele->pos;
    };
    fx_de(u, "effectFrames", ele->pos - Vec2(0, 20), {.segue = nele, .desloca = {0, -20}});
    fx_de(u, "fxAuraFrames", ele->pos,
          {.ms = 90,
           .enquanto = [ele, ate] { return ele && !ele->indo && JS::agora() < ate; },
           .segue = nele,
           .fica = false,
           .camada = CamadaDeFx::ATRAS});
    fx_de(
        u, "fxMarcaFrames", m->cabeca() - Vec2(0, 14),
        {.ms = 90,
         .enquanto = [ele, ate, m] { return ele && ele->alvo == m && m && !m->caido() && JS::agora() < ate; },
         .segue = segue(m, 1),
         .fica = false,
         .desloca = {0, -14}});
    jogo.buffs->icone(ele->pos - Vec2(0, 50), "furiaEspirito", {}, "Fúria Bestial");
}

// --- what his windows do to the fight ---

double Arqueiro::alcance_longe(double metros) {
    const double agora = JS::agora();
    // The storm multiplies before the others add. With 8 metres, an alcance of 0.25 and 2 from
    // mola_, it is 10 + 2 = 12; the other way round it would be 12.5.
    if (tempestade_.ate > agora) metros *= 1 + tempestade_.alcance;
    if (mola_.ate > agora) metros += mola_.metros;
    if (dragao_.ate > agora && dragao_.mata) metros += dragao_.mata["alcanceM"];
    return metros;
}

// Returns the damage itself, not a factor: 100 with a dano of 1.3 comes back as 130, and outside
// the storm it comes back unchanged.
double Arqueiro::mult_golpe(const Alvo&, double raw, const Golpe&) {
    return tempestade_.ate > JS::agora() ? raw * tempestade_.dano : raw;
}
// The same for damage over time. The window is checked at the moment of the call, so a tick that
// falls after the storm gets nothing from it.
double Arqueiro::mult_continuo(const Alvo&, double raw, bool) {
    return tempestade_.ate > JS::agora() ? raw * tempestade_.dano : raw;
}

void Arqueiro::ao_acertar_auto(const Alvo& m, double) {
    if (!m || m->caido()) return;
    const double agora = JS::agora();
    // The storm and the dragon are separate windows, and a shot while both are open brings the
    // effects of both.
    if (tempestade_.ate > agora) {
        if (tempestade_.sangra) jogo.buffs->sangrar(m, 1, tempestade_.sangra["ms"]);
        if (tempestade_.lento) m->estados.por(Estado::Desaceleracao, tempestade_.lento["ms"]);
    }
    if (dragao_.ate > agora && dragao_.mata) jogo.buffs->aplicar(m, Estado::Corrosao, dragao_.mata["ms"]);
}
