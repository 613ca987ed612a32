/*
 * The guild's pet is a companion that fights beside the hero, and its species decides what else it
 * does: one with "provocar" draws monsters to itself, the others show the help of their buff as a
 * light that flies to him. ao_quadro() drives it: fade in, the companion's own frame, life bar,
 * taunt, bait, pulse. A taunt or a strike back only stores a call in chama_, which ao_quadro()
 * passes on with the bait for a short while. morrer() and sumir() both end the bait and free the
 * bar.
 */
#include "cliente/jogo/pets/mascote.h"

#include <algorithm>
#include <iterator>
#include <sstream>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/jogo.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/regras/pets/regras_do_pet.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double PRIMEIRO_MS = 1500, LEMBRA_MS = 4000, GOLPE_S = 0.3, ISCA_MS = 1500;
constexpr double DITO_MS = 400;  // its place is told more often than that
constexpr double SURGE_MS = 400, DEITADA_S = 0.9, SOME_S = 0.4;
constexpr double LUZ_S = 0.42, ENTRE_SINAIS_S = 0.09, SINAL_PX = 14;
constexpr int LUGAR = 2;
constexpr Cor VERDE = "#b8ffcf", LARANJA = "#ffb347", DOR = "#ff9d8a";

const RegrasDoPet& regras() { return RegrasDoPet::agora(); }

Companheiro::Como feitio(Jogo& jogo, const Valor& especie, double ate) {
    // It appears behind him when he looks to the left or right: facing left puts it on the right.
    // For any other direction it stands on the left.
    const double lado = jogo.jogador->ator->dir == "left" ? 1 : -1;
    return {.figura = especie["char"].texto(),
            .onde = jogo.jogador->centro() + Vec2(lado * 1.6 * TILE, 0),
            .dura_ms = std::max(1.0, ate - JS::agora()),
            .vel = regras().vel * TILE,
            .alcance = regras().alcance * TILE,
            .cada_ms = regras().cada_ms,
            .lugar = LUGAR,
            .grupo_ve = true};
}

class BarraDeVida : public Visual {
  public:
    BarraDeVida() { firme = true; }
    void desenhar(Pintor& p) override {
        const Valor& pet = estado().character["petGuilda"];
        // Without a maximum the bar is full, which also avoids dividing by zero. With 30 of 120
        // the part is 0.25, so 6.5 of the 26 pixels are filled.
        const double max = pet["max"].real(),
                     parte = max > 0 ? std::clamp(JS::nz(pet["hp"], pet["max"]).real() / max, 0.0, 1.0) : 1;
        p.ret({-14, -2.5, 28, 5}, Cor(0.03, 0.04, 0.06, 0.85));
        p.ret({-13, -1.5, 26 * parte, 3}, "#7CFC9A");
    }
    std::optional<Ret> moldura() const override { return Ret(-14, -3, 28, 6); }
};

// A ring on the ground that grows and fades.
class Anel : public Visual {
  public:
    Anel(double raio, Cor cor) : raio_(raio), cor_(cor) { escala = {1, 0.6}; }
    void ao_entrar() override {
        // Growing and fading run side by side for 0.45 seconds, then the ring frees itself;
        // whoever makes it need not keep it.
        transicao(*this).ate(cresceu_, 1, 0.45).junto().ate(opacidade, 0, 0.45).chamar([this] { liberar(); });
    }
    void desenhar(Pintor& p) override {
        const double r = 10 + raio_ * cresceu_;
        p.anel({}, r, cor_, 3);
    }
    std::optional<Ret> moldura() const override {
        // The frame has the final size from the start: the ring ends at raio_ + 10 and its line is
        // 3 wide, so 14 covers it.
        return Ret::ao_redor({}, Vec2(raio_ + 14, raio_ + 14) * 2);
    }

  private:
    double raio_, cresceu_ = 0;
    Cor cor_;
};

void anel(Jogo& jogo, Vec2 onde, double raio, Cor cor) {
    jogo.cena().objetos->criar<Anel>(raio, cor).posicao = onde;
}

// What it does for the hero: in which colour, by which signs, in words.
struct Ajuda {
    Cor cor = BRANCO;
    const char *sinais = "✦", *texto = "";
};
// The first match wins, bonus before soma before stats, so a buff with several effects shows one.
// If nothing fits the text stays empty, and pulsar() then takes the description of the species.
Ajuda ajuda(const Valor& buff) {
    const std::string_view bonus = buff["bonus"].vista();
    if (bonus == "velocidade") return {"#9fe8ff", "» » »", "+%s de velocidade"};
    if (bonus == "drop") return {"#ffd24a", "● ✦ ●", "+%s de saque"};
    if (bonus == "coleta") return {"#7CFC9A", "♣ ♣", "+%s de chance de vir 2"};
    if (bonus == "xp") return {"#d9a8ff", "★ ★ ★", "+%s de XP"};
    const Valor& soma = buff["soma"];
    if (soma.tem("regenVida")) return {"#7CFC9A", "+ + +", "cura %s da vida por segundo"};
    if (soma.tem("velAtaque")) return {"#ffe066", "» »", "+%s de velocidade de ataque"};
    if (soma.tem("manaPorDano")) return {"#6fb8ff", "✦ ◆ ✦", "%s do dano vira mana"};
    if (soma.tem("crit")) return {"#ff9a3c", "✦ ✦", "+%s de crítico"};
    const auto tem = [&](const char* s) {
        return std::ranges::count(buff["stats"].elementos(), Valor(s)) > 0;
    };
    if (tem("atq")) return {"#ff6a5a", "▲ ▲ ▲", "+%s de ataque e ataque mágico"};
    if (tem("maxHp")) return {"#ff7a9a", "♥ ♥", "+%s de vida máxima"};
    if (tem("def")) return {"#9fd8ff", "◆ ◆", "+%s de defesa e defesa mágica"};
    return {};
}

// What it gives him: a light on its way to the hero, where it comes out as those signs.
class Luz : public Visual {
  public:
    Luz(Jogo& jogo, Vec2 de, const Ajuda& a) : jogo_(jogo), de_(de), ajuda_(a) { posicao = de; }
    void ao_entrar() override {
        transicao(*this)
            .conduzir(LUZ_S, curva::quadrado_entra,
                      [this](double t) { posicao = de_ + (jogo_.jogador->posicao - Vec2(0, 27) - de_) * t; })
            .chamar([this] { chegar(); });
    }
    void desenhar(Pintor& p) override {
        p.ret({-4, -4, 8, 8}, ajuda_.cor.com_alfa(0.35));
        p.ret({-2, -2, 4, 4}, ajuda_.cor);
    }
    std::optional<Ret> moldura() const override { return Ret(-4, -4, 8, 8); }

  private:
    void chegar() {
        // It only turns invisible here, because the timers below hang on it; the last sign frees
        // it. So there must be at least one sign, which holds for each result of ajuda().
        opacidade = 0;
        anel(jogo_, jogo_.jogador->posicao + Vec2(0, 4), 23, ajuda_.cor);
        std::istringstream todos(ajuda_.sinais);
        // The signs are split at the spaces, so a new entry needs a space between them to come out
        // one by one.
        const std::vector<std::string> sinais{std::istream_iterator<std::string>(todos), {}};
        for (size_t i = 0; i < sinais.size(); ++i)
            depois(ENTRE_SINAIS_S * double(i), [this, i, sinal = sinais[i], n = sinais.size()] {
                // The row is centred on the hero and climbs: three signs stand at -14, 0 and 14
                // across, and 27, 31 and 35 above him.
                const Vec2 la((double(i) - double(n - 1) / 2) * SINAL_PX, -27 - 4.0 * double(i));
                TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->posicao + la, sinal, ajuda_.cor);
                if (i + 1 == n) liberar();
            });
    }
    Jogo& jogo_;
    Vec2 de_;
    Ajuda ajuda_;
};

}  // namespace

MascoteDaGuilda::MascoteDaGuilda(Jogo& jogo_, Valor especie_, double ate)
    : Companheiro(jogo_, feitio(jogo_, especie_, ate)), especie(std::move(especie_)) {
    // The count for messages starts now, so the first one waits the full conta_s, while the first
    // taunt or pulse is due after 1.5 seconds.
    surgiu_em_ = contou_em_ = JS::agora();
    provoca_em_ = pulsa_em_ = surgiu_em_ + PRIMEIRO_MS;
}

// The bar hangs in the layer of the names, not under the pet, so it would stay behind if it were
// not freed here.
MascoteDaGuilda::~MascoteDaGuilda() { largar_barra(); }

void MascoteDaGuilda::largar_barra() {
    if (barra_) barra_->liberar();
}

void MascoteDaGuilda::sumir(double ms) {
    largar_barra();
    jogo.monstros->isca_fim(Isca::PET);
    Companheiro::sumir(ms);
}

// It lies there for a moment.
void MascoteDaGuilda::morrer() {
    // indo makes a second call harmless, and also stops a blow that is still under way.
    if (std::exchange(indo, true)) return;
    largar_barra();
    jogo.monstros->isca_fim(Isca::PET);
    // Without a figure there is nothing to lay down, so it goes at once.
    if (!ator_) return liberar();
    ator_->tocar("death", true);
    transicao(*ator_).espera(DEITADA_S).ate(ator_->opacidade, 0, SOME_S);
    // 0.9 seconds lying and 0.4 fading make 1.3, so the pet is freed when the fade is over.
    depois(DEITADA_S + SOME_S, [this] { liberar(); });
}

void MascoteDaGuilda::ferir(double dano) {
    // Written this way round, the test also turns away a damage that is not a number.
    if (!(dano > 0) || !ator_) return;
    TextoFlutuante::mostrar(*jogo.cena().nomes, pos - Vec2(0, ator_->altura()), frase("-%s", fmt(dano)), DOR);
    ator_->tocar("hurt");
}

// It helps against what the hero himself struck within the last 4 seconds. An empty target means
// that it has nobody to attack.
Alvo MascoteDaGuilda::escolher() {
    const Alvo& dele = jogo.combate->ultimo_golpe_alvo;
    const bool agora_mesmo = JS::agora() - jogo.combate->ultimo_golpe < LEMBRA_MS;
    return dele && agora_mesmo && !dele->caido() && !dele->passivo() ? dele : Alvo();
}

void MascoteDaGuilda::golpear(const Alvo& m) {
    // The damage comes 0.3 seconds after the start of the blow, so target and pet are checked
    // again: either may have fallen meanwhile.
    depois(GOLPE_S, [this, m] {
        if (m && !m->caido() && !indo) acertar(m);
    });
}

void MascoteDaGuilda::acertar(const Alvo& m) {
    const Valor st = estado().stats();
    const double forca = JS::ou(st["power"], JS::ou(st["atq"], 1.0));
    // A pet factor of 0.3 turns a power of 200 into 60. The blow is magic only if mag is above
    // atq; a tie is physical.
    jogo.combate->hit_mob(
        m, forca * regras().dano,
        {.magico = st["mag"].real() > st["atq"].real(), .cor = VERDE, .clone = true, .pet_guilda = true});
    const RegrasDoPet::Revide& revide = regras().revide;
    // Striking back is for species without a taunt of their own, and not against bosses. With a
    // chance of 0.25 a draw of 0.1 calls the monsters, one of 0.25 does not.
    if (especie["provocar"].eh_dic() || m->boss || sorte()() >= revide.chance) return;
    chamar(revide.raio * TILE, revide.ms);
}

void MascoteDaGuilda::chamar(double raio, double ms) {
    chama_ = {.ms = ISCA_MS, .raio = raio, .provoca_ms = ms};
    // The call is held for 400 ms rather than one frame, so that it is still there when the place
    // of the bait is next told.
    chama_ate_ = JS::agora() + DITO_MS;
}

// Taunt and pulse share this one pause. A text that comes too early is dropped, not kept for
// later.
void MascoteDaGuilda::contar(const std::string& texto) {
    if (JS::agora() - contou_em_ < regras().conta_s * SEGUNDO_MS) return;
    contou_em_ = JS::agora();
    jogo.dizer(texto);
}

void MascoteDaGuilda::provocar() {
    const Valor& p = especie["provocar"];
    if (!p.eh_dic() || JS::agora() < provoca_em_) return;
    // The pause begins before anyone is counted, so a taunt with no monster near also uses up its
    // turn.
    provoca_em_ = JS::agora() + JS::ou(p["cadaS"], 8.0) * SEGUNDO_MS;
    const double raio = JS::ou(p["raioM"], 4.0) * TILE;
    int quantos = 0;
    for (const Alvo& m : jogo.monstros->mobs) {
        // The fallen, the passive and bosses are neither marked nor counted; if only such are
        // near, no call goes out.
        if (m->caido() || m->passivo() || m->boss || m->pos.distancia(pos) > raio) continue;
        jogo.buffs->icone(m->cabeca() - Vec2(0, 22), "provocado", "Provocado");
        ++quantos;
    }
    if (!quantos) return;
    chamar(raio, JS::ou(p["ms"], 3000.0));
    contar(
        frase("🐾 %s: provocou %d %{monstro|monstros} perto dela — %{ele bate|eles batem} nela, não em você.",
              especie["nome"], Valor(quantos)));
    animar("attack", {});
    TextoFlutuante::mostrar(*jogo.cena().nomes, pos - Vec2(0, 30), "Provocar!", LARANJA);
    anel(jogo, pos, raio, LARANJA);
}

void MascoteDaGuilda::pulsar() {
    // Only species without a taunt pulse, so a pet never does both.
    if (especie["provocar"].eh_dic() || JS::agora() < pulsa_em_ || !ator_) return;
    pulsa_em_ = JS::agora() + regras().pulso_s * SEGUNDO_MS;
    const Valor& buff = especie["buff"];
    const Ajuda a = ajuda(buff);
    const std::string texto =
        *a.texto ? preencher(a.texto, {fmt_pct(buff["v"].real())}) : especie["desc"].texto();
    Visual& nomes = *jogo.cena().nomes;
    TextoFlutuante::mostrar(nomes, pos - Vec2(0, ator_->altura() + 18), texto, a.cor);
    contar(frase("🐾 %s está te ajudando: %s.", especie["nome"], texto));
    nomes.criar<Luz>(jogo, pos - Vec2(0, 14), a);
}

void MascoteDaGuilda::ao_quadro(double dt) {
    const double idade = JS::agora() - surgiu_em_;
    // The fade follows the age: at 100 of 400 ms it is a quarter visible. A dying pet is left out,
    // or this would undo the fade of morrer().
    if (!indo && ator_) ator_->opacidade = std::clamp(idade / SURGE_MS, 0.0, 1.0);
    // Until then it only fades in: it has no bar, no bait, and the companion's frame does not run.
    if (idade < regras().aparece_ms) return;
    Companheiro::ao_quadro(dt);
    if (indo || !ator_) return;
    // Who enters a house has other layers there.
    if (barra_ && barra_->pai() != jogo.cena().nomes) barra_->liberar();
    // This also replaces the bar that was just let go in the old layer.
    if (!barra_) barra_ = jogo.cena().nomes->criar<BarraDeVida>();
    barra_->posicao = pos - Vec2(0, ator_->altura() + 3);
    provocar();
    // It comes after provocar(), so a fresh call goes out in the same frame. Outside the span of a
    // call the bait only tells where the pet is, with no radius for drawing monsters.
    jogo.monstros->isca(Isca::PET, pos, chama_ate_ > JS::agora() ? chama_ : Chama{.ms = ISCA_MS});
    pulsar();
}
