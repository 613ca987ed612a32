// What passives make of the blows that land on the hero.
#include <algorithm>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/barreira.h"
#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/habilidades/passivas_jogo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

// Carries a blow on the hero through its stages: before it, on a dodge or a block, while its
// damage is worked out, and when life runs low after it. `antes_do_golpe` has to run before
// `reduzir`, which reads the `veu_` stored there. The fire charges and frost points that `reduzir`
// spends are gathered by the frame hook, so both sides share `chamas_` and `geada_`. Passives are
// looked up afresh in each hook, and those with a waiting time ask `pronto` last, because a yes
// starts the next wait.
constexpr Cor BRASA = "#ffb070";

// The law of skills, for a passive that strikes with the weapon.
double forca_de(const Efeito& p) {
    // The base grows with his attack as measured against `atq60`, and the coefficient is added on
    // top. With atq 120, atq60 60, base60 50 and coefficient 1.5 that is 100 + 180 = 280, before
    // the factor for his level.
    const double atq = estado().stats()["atq"].real();
    const double atq60 = JS::ou(RegrasHab::spec(estado().character)["attributes"]["atq60"], 1.0);
    return (p["base60"] * atq / atq60 + atq * p["coefficient"]) *
           HabilidadesCliente::stage_mult(estado().nivel());
}

// The distance is in pixels, so callers turn metres into them with METRO, and one exactly on the
// rim counts. Callers strike from this list of their own, so a change to `mobs` during the blows
// does not disturb their loop.
std::vector<Alvo> em_volta(const Jogo& jogo, Vec2 onde, double px) {
    std::vector<Alvo> r;
    for (const Alvo& m : jogo.monstros->mobs)
        if (m && !m->caido() && !m->passivo() && m->pos.distancia(onde) <= px) r.push_back(m);
    return r;
}

// One of those of the list that he suffers, or null.
Valor um_mal(const Jogo& jogo, const Valor& quais) {
    std::vector<Valor> tem;
    for (const Valor& id : quais.elementos())
        if (const Valor b = jogo.buffs->tem_buff(id.vista()); !b.nulo()) tem.push_back(b);
    // The empty case is settled first, so that no index is drawn from a list of length 0.
    return tem.empty() ? Valor() : tem[sorte().qual(tem.size())];
}

}  // namespace

void PassivasJogo::antes_do_golpe(const Ferida&) {
    // Outside hiding an empty effect is stored, which wipes the veil of the blow before. `reduzir`
    // thus goes by how he stood before this blow.
    veu_ = jogo_.furtividade->escondido() ? passiva("veuSombras") : Efeito();
}

void PassivasJogo::ao_esquivar(const Ferida& f) {
    if (const auto p = passiva("piruetaResgate")) {
        const Valor padrao =
            lista({"vulnerabilidade", "fraqueza", "desaceleracao", "congelamento", "corrosao"});
        // A `remove` list in the data replaces the default one, it does not add to it.
        const Valor mal = um_mal(jogo_, p.valor()["remove"].vazio() ? padrao : p.valor()["remove"]);
        // The ailment is checked before `pronto`, so a dodge with nothing to take away does not
        // use up the wait.
        if (!mal.nulo() && pronto("piruetaResgate", p["cadaMs"])) {
            jogo_.buffs->tirar(mal["talentBuff"].vista());
            acima(mal["talentBuff"].vista(), "✕", "Cambalhota Ágil");
        }
    }
    const auto p = passiva("negocioSombras");
    if (!p || !f.de || f.de->caido()) return;
    // Who cannot be seen strikes back every time.
    if (!jogo_.furtividade->escondido() && !pronto("negocioSombras", p["cadaMs"])) return;
    // The defence is worked in by hand here: 300 against a defence of 50 becomes 300 * 100 / 150 =
    // 200. The factors of his side count as for a weapon, hence the false.
    jogo_.combate->dano_direto(
        f.de, forca_de(p) * de_todos(f.de, false) * 100 / (100 + f.de->t["def"].real()), BRASA);
}

void PassivasJogo::ao_bloquear() {
    const Vec2 eu = jogo_.jogador->centro();
    if (const auto p = passiva("contraAtaque"); p && pronto("contraAtaque", p["intervaloMs"])) {
        double v = forca_de(p) * jogo_.buffs->forca_mult();
        // Everyone who takes part in the fight may scale the counterblow, and is asked with an
        // empty blow.
        for (NaLuta* quem : jogo_.na_luta) v *= quem->mult_raw({});
        // The effect keeps calling this to follow him after the method has returned, so the offset
        // is captured by value and not through `p`.
        const auto nele = [this, y = p["fxOffsetY"]]() -> std::optional<Vec2> {
            return jogo_.jogador->centro() + Vec2(0, y);
        };
        Fx::tocar(jogo_, p.valor()["fxFrames"], *nele(),
                  {.ms = 60, .segue = nele, .camada = CamadaDeFx::CHAO});
        // The circle lies round `eu`, where he stood when he blocked, even though the effect goes
        // along with him.
        for (const Alvo& m : em_volta(jogo_, eu, p["raioM"] * METRO))
            jogo_.combate->hit_mob(m, v, {.cor = BRASA});
    }
    const auto p = passiva("buffAleatorioAoBloquear");
    if (!p || !pronto("buffAleatorioAoBloquear", p["intervaloMs"])) return;
    const Valor& quais = p.valor()["buffs"];
    // Without a list there is nothing to draw from, and no index may be asked of it.
    if (quais.vazio()) return;
    const Valor& b = quais[sorte().qual(quais.tamanho())];
    jogo_.buffs->talent_buff(b["buff"].vista(), JS::ou(b["duracaoMs"], 6000.0), JS::ou(b["mult"], 1.0));
}

// --- less of it ---

double PassivasJogo::reduzir(double dano, const Ferida& f) {
    // The reductions multiply and do not add up. With `recebido` 0.1 and a veil of 0.3, k is 1.1 *
    // 0.7 = 0.77, and 100 damage becomes 77.
    double k = 1;
    if (const auto p = passiva("componenteProibido")) k *= 1 + p["recebido"];
    if (veu_) k *= 1 - veu_["reducao"];
    if (const auto p = passiva("autoconfianca"); p && sem_ilusoes()) k *= 1 - p["reducao"];
    // The value is the one `uniao` wrote into its buff. Without the buff this counts on `reducao`
    // reading as 0, which leaves k as it was.
    k *= 1 - jogo_.buffs->tem_buff("uniao")["reducao"].real();
    // The factors alone cannot bring a blow below 1; the frost shield further down still can.
    dano = std::max(1.0, JS::round(dano * k));
    // Damage over time and blows without a source leave the charges alone.
    if (!f.dot && f.de && chamas_.n >= 1) chama_estoura(f.de);
    // Frost comes last, so its points pay for damage that is already reduced. Its end is checked
    // here too, because the frame hook may not have cleared a shield that has just run out.
    return geada_.pontos > 0 && geada_.ate > JS::agora() ? geada_segura(dano, f) : dano;
}

void PassivasJogo::chama_estoura(const Alvo& quem) {
    // The charge goes before the blows, so whatever they set off finds it already spent.
    gastar_chama();
    const auto p = passiva("escudoChamas");
    const Valor estouro = jogo_.combate->AP()["fxEstouro"];
    const Vec2 onde = quem->pos;
    Fx::tocar(jogo_, estouro, quem->meio(),
              {.ms = 55, .camada = CamadaDeFx::FRENTE, .escala = p["fxEscala"] * Fx::PIXEL});
    const double v = estado().stats()["mag"].real() * p["coefMag"] *
                     HabilidadesCliente::stage_mult(estado().nivel()) * jogo_.buffs->forca_mult();
    for (const Alvo& m : em_volta(jogo_, onde, p["raioM"] * METRO))
        jogo_.combate->hit_mob(m, v, {.magico = true, .cor = BRASA});
}

double PassivasJogo::geada_segura(double dano, const Ferida& f) {
    const auto p = passiva("escudoGelado");
    if (f.de && !f.dot) jogo_.buffs->aplicar(f.de, Estado::Desaceleracao, p["lentoMs"]);
    // With 120 points, 50 damage leaves 70 and nothing reaches him. With 30 points, 20 of the 50
    // go through and the shield ends.
    const double segura = std::min(geada_.pontos, dano);
    geada_.pontos -= segura;
    jogo_.vida->absorveu(segura);
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->centro() - Vec2(0, 54),
                            "-" + texto_de_numero(segura) + " escudo", "#a8e0ff");
    // The buff is marked again with the time that remains, so taking blows does not prolong the
    // shield.
    if (geada_.pontos <= 0)
        geada_acaba();
    else
        jogo_.buffs->marcar("escudoGelado", geada_.ate - JS::agora(), 1,
                            "Couraça de Geada " + texto_de_numero(geada_.pontos));
    return dano - segura;
}

void PassivasJogo::geada_acaba() {
    // Zero in `ate` also tells the frame hook that no shield stands, so it does not end the same
    // one twice.
    geada_ = {};
    jogo_.buffs->tirar_buff("escudoGelado");
    jogo_.vida->mudou.emitir();
}

// --- and when it is nearly over ---

void PassivasJogo::antes_de_morrer() {
    const auto p = passiva("taticasSobrevivencia");
    // `pronto` stands last: the wait starts just when he would really die, and not at a blow he
    // survives.
    if (!p || estado().character["hp"].real() > 0 || !pronto("taticasSobrevivencia", p["cadaMs"])) return;
    const double cheia = estado().stats()["maxHp"].real();
    jogo_.vida->salvar("taticasSobrevivencia", cheia * p["vida"]);
    // Each piece is rounded before it is multiplied. With 1007 life, a fraction of 0.1 and three
    // pieces this gives 101 * 3 = 303, where rounding at the end would give 302.
    jogo_.barreira->dar(JS::round(cheia * p["barreiraFrac"]) * p["barreiraN"], p["ms"]);
    acima("barreira", {}, "Ainda não!");
}

void PassivasJogo::depois_do_golpe() {
    const auto p = passiva("trapacaIlusoria");
    // With 1000 life and `vida` 0.3 this acts at 299 but not yet at 300.
    if (!p || estado().character["hp"].real() >= estado().stats()["maxHp"].real() * p["vida"] ||
        !pronto("trapacaIlusoria", p["cdMs"]))
        return;
    // Another of him stays behind, and they go for that one.
    jogo_.mago->criar_ilusao({.engana_ms = p["regenMs"]});
    // The hiding has its own length, while the decoy and the regeneration share `regenMs`.
    jogo_.furtividade->sumir(p["someMs"]);
    jogo_.buffs->talent_buff("regeneracao", p["regenMs"]);
}
