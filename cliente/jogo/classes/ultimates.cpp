/*
 * Carries the player's ultimate from the press to its release, and answers for the protection it
 * leaves on him. usar checks whether he may cast and picks a point; lancar holds him still through
 * the charge, sets the cooldown and hands over to soltar, which finds the script in ROTEIROS by
 * the skill's fx word. carregando_ spans the charge and shuts out a second press. When he is hurt,
 * reduzir and antes_de_morrer read the state kept here, such as totem_, fortim_ and
 * nao_morre_ate_. The helpers at the end reckon damage, play pictures and heal.
 */
#include "cliente/jogo/classes/ultimates.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/habilidades/trajeto.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/outros/efeitos_outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/janelas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/palco/pintor.h"

namespace {

// The charge and cooldown times are last resorts, used when neither the skill nor the settings
// name one. The veil outlasts the charge by VEU_DEPOIS_MS, so that it still lies there at the
// release.
constexpr double CARGA_MS = 1200, RECARGA_MS = 60000, PULSO_MS = 500, VEU_DEPOIS_MS = 1600;
constexpr double PISCA_MS = 120;
constexpr Cor DE_ATAQUE = "#ffb04a", DE_DEFESA = "#5ee0ff";

// Any word other than "atk" counts as defence.
bool de_ataque(const Valor& sk) { return sk["ult"].vista() == "atk"; }

// Over his head: what is coming, and how soon.
void anunciar_carga(Jogo& jogo, const Valor& sk, double ms) {
    // Serves twice: for the first place, and as the function the drawing follows while he is
    // moved.
    const auto cabeca = [&jogo]() -> std::optional<Vec2> {
        const Ator* a = jogo.jogador->ator;
        return jogo.jogador->posicao - Vec2(0, (a ? a->altura() : 40) + 26);
    };
    const Cor cor = de_ataque(sk) ? DE_ATAQUE : DE_DEFESA;
    const std::string texto = frase("Carregando: %s", sk["name"]);
    // The fill is 60 wide inside a border of one: half way through the charge it measures 30.
    // Colour and text are copied into the drawer, which outlives this call.
    Fx::desenho(jogo, *cabeca(), ms,
                [cor, texto](Pintor& p, double parte) {
                    p.ret({-31, -3, 62, 7}, "#1a0f0a");
                    p.ret({-30, -2, 60 * parte, 5}, cor);
                    escrever(p, texto, Ret(-120, -19, 240, 14), Fontes::letra_do_mundo(11, cor));
                },
                {.segue = cabeca, .camada = CamadaDeFx::NOMES});
}

}  // namespace

// The fx word of the skill, what runs at the release and, for some, what runs during the charge.
// Without the third entry the pointer is null, which lancar tests. A new ultimate needs its word
// here, or soltar starts nothing.
const UltimatesCliente::Roteiro UltimatesCliente::ROTEIROS[] = {
    {"meteoro", &UltimatesCliente::meteoro, &UltimatesCliente::meteoro_carga},
    {"refugio", &UltimatesCliente::refugio},
    {"juizoAbismo", &UltimatesCliente::juizo_abismo, &UltimatesCliente::abismo_carga},
    {"pactoImortal", &UltimatesCliente::pacto_imortal},
    {"martelo", &UltimatesCliente::martelo},
    {"bastiao", &UltimatesCliente::bastiao},
    {"cataclismo", &UltimatesCliente::cataclismo},
    {"furiaImortal", &UltimatesCliente::furia_imortal},
    {"execucao", &UltimatesCliente::execucao},
    {"veu", &UltimatesCliente::veu},
    {"mordidaHidra", &UltimatesCliente::mordida_hidra},
    {"trocaPele", &UltimatesCliente::troca_pele},
    {"estouro", &UltimatesCliente::estouro},
    {"totem", &UltimatesCliente::totem},
    {"barragem", &UltimatesCliente::barragem},
    {"fortim", &UltimatesCliente::fortim},
    {"elixir", &UltimatesCliente::elixir},
    {"panaceia", &UltimatesCliente::panaceia},
    {"iraGaia", &UltimatesCliente::ira_gaia},
    {"arvoreVida", &UltimatesCliente::arvore_vida},
};

UltimatesCliente::UltimatesCliente(Jogo& j) : Kit(j, {}) { nome = "UltimatesCliente"; }

// --- the press ---

bool UltimatesCliente::livre() const {
    // Asked at the press and again once a place has been chosen, for he may have died, been
    // stunned or mounted in between.
    return !jogo.vida->morto && !carregando_ && estado().character["atordAte"].real() <= JS::agora() &&
           jogo.veiculos->modo().nulo() && !jogo.jogador->preso();
}

void UltimatesCliente::usar() {
    const Valor& ch = estado().character;
    const Valor sk = RegrasTerceira::no_espaco(ch);
    if (sk.nulo()) return;
    if (!livre()) return som().efeito("ui_click");
    if (const double falta = RegrasTerceira::recarga_restante(ch); falta > 0) {
        som().efeito("ui_click");
        // Rounded up, so that it never says 0 while some time remains: 1200 ms reads as 2 s.
        return jogo.negar(frase("%s: recarga — %d s.", sk["name"], std::ceil(falta / 1000)));
    }
    if (!jogo.habilidades->tem_mana(sk)) return;
    // For an attack, another player being aimed at goes before any monster, if he is within range;
    // 8 tiles when the skill names none. A defence gets an empty value here and goes on.
    if (const auto la = de_ataque(sk) ? jogo.pvp->na_mira() : std::nullopt;
        la && la->distancia(P()) <= JS::ou(sk["rangeTiles"], 8.0) * METRO)
        return void(iniciar(lancar(sk, {*la})));
    // A place that nobody stands on is the player's to choose.
    const Ponto a = mirar(sk);
    // The one that needs somebody is not wasted on nobody.
    if (sk["fx"].vista() == "execucao" && !a.m &&
        jogo.pvp->alvo_jogador(jogo.monstros->selecionado, JS::ou(sk["rangeTiles"], 8.0) * METRO).empty())
        return jogo.negar(frase("%s: nenhum alvo no alcance.", sk["name"]));
    // An area attack that found no monster lets the player choose the place. The cataclysm is left
    // out because it is centred on himself. The skill is copied into the function, which is called
    // long after usar has returned.
    if (de_ataque(sk) && JS::v(sk["areaRadiusTiles"]) && sk["fx"].vista() != "cataclismo" && !a.m)
        return jogo.habilidades->mirar(sk, [this, sk](const Mira& m) {
            jogo.habilidades->largar_mira();
            if (livre()) iniciar(lancar(sk, {m.onde}));  // he may have mounted while he aimed
        });
    iniciar(lancar(sk, a));
}

UltimatesCliente::Ponto UltimatesCliente::mirar(const Valor& sk) const {
    const double alcance = JS::ou(sk["rangeTiles"], 8.0) * METRO;
    // The order matters: the chosen target, with a little slack in range, then the first monster
    // nearby, then for attacks another player, and last a spot ahead of him.
    if (const Alvo m = alvo(); m && !m->caido() && m->pos.distancia(P()) <= alcance * FOLGA)
        return {m->pos, m};
    if (const auto todos = perto(P(), alcance); !todos.empty()) return {todos.front()->pos, todos.front()};
    if (de_ataque(sk))
        if (const auto la = jogo.pvp->onde(jogo.pvp->alvo_jogador({}, alcance))) return {*la};
    // Never more than 5 tiles ahead: a range of 8 gives 5, a range of 3 gives 3, and no range at
    // all gives 5.
    return {P() + frente() * (std::min(5.0, JS::ou(sk["rangeTiles"], 5.0)) * METRO)};
}

// --- charge and release ---

void UltimatesCliente::escurecer(double ms) {
    constexpr double MEIA_TELA = 1600, ABRE_MS = 220, FECHA_MS = 400, FORCA = 0.42;
    // Over the ground and under all that stands on it, so that what happens is seen the better.
    Fx::desenho(jogo, P(), ms,
                [ms](Pintor& p, double parte) {
                    const double t = parte * ms;
                    // The smaller of the two ramps wins. With ms 2800 the veil has half its
                    // strength at 110, all of it from 220 to 2400, and half again at 2600.
                    const double forca =
                        FORCA * std::clamp(std::min(t / ABRE_MS, (ms - t) / FECHA_MS), 0.0, 1.0);
                    p.ret({Vec2(-MEIA_TELA, -MEIA_TELA), Vec2(2 * MEIA_TELA, 2 * MEIA_TELA)},
                          Cor("#0a1030").com_alfa(forca));
                },
                {.segue = eu(), .linha = P().y - 4 * MEIA_TELA});
}

Tarefa<void> UltimatesCliente::conjura(std::string qual, double ms) {
    // Rounded to whole pulses, and at least one: 1200 ms gives two, 100 ms still gives one.
    const int voltas = std::max(1, static_cast<int>(std::lround(ms / PULSO_MS)));
    for (int k = 1; k <= voltas && !jogo.vida->morto; ++k) {
        // Each pulse is larger than the last and the final one always reaches 1.3; with two they
        // are 1.05 and 1.3.
        parte(qual, P(), {.segue = eu({0, 5}), .camada = CamadaDeFx::CHAO, .escala = 0.8 + 0.5 * k / voltas});
        co_await espera_ms(PULSO_MS);
    }
}

// Skill and point are taken by value, since the task goes on after usar has returned. Mana is only
// tested before the charge and again after it; nothing is settled until the second test has
// passed.
Tarefa<void> UltimatesCliente::lancar(Valor sk, Ponto a) {
    jogo.habilidades->largar_mira();  // he may have begun to aim before somebody came near
    const Valor cfg = RegrasTerceira::cfg();
    const Valor def = RegrasTerceira::def(estado().character["classId"].vista());
    const bool ataque = de_ataque(sk);
    // The skill's own time comes first, then the setting for its kind, then the constant.
    const double ms = JS::ou(sk["cargaMs"], JS::ou(cfg[ataque ? "cargaAtkMs" : "cargaDefMs"], CARGA_MS));
    const std::string arte =
        JS::ou(sk["conjura"], std::string_view("CONJURA_" + JS::ou(def["familia"], "MAGO")));
    // The inner Uso has no aim and serves only to work out the radius. The place is fixed here,
    // before the charge; nos_jogadores asks the point again later.
    const Uso u(sk, "", {}, Mira{.onde = a.ja(), .raio = raio(Uso(sk, "", {}))});

    // Set before the first wait, so a press during the charge already finds livre() false.
    carregando_ = true;
    {
        // The hold lasts as long as this block, so he can walk again before the script is
        // released.
        const auto parado = jogo.jogador->passos.segurar();
        // What runs to one side runs to his target's.
        if (ataque) olhar({a.ja().x, sk["fx"].vista() == "estouro" ? P().y : a.ja().y});
        if (ataque) escurecer(ms + VEU_DEPOIS_MS);
        jogo.fx_outros->enviar("u", {.onde = a.ja()}, sk);
        som().efeito("SFX_CARREGAR");
        anunciar_carga(jogo, sk, ms);
        iniciar(conjura(arte, ms));
        // The charging part, where there is one, runs beside the wait and gets the same ms to time
        // itself by.
        for (const Roteiro& r : ROTEIROS)
            if (r.fx == sk["fx"].vista() && r.carrega) (this->*r.carrega)(u, a, ms);
        co_await espera_ms(ms);
    }
    carregando_ = false;
    // Takes off the tint that ao_quadro may have left on him in its last frame.
    piscar(BRANCO);
    // Nothing happened: no cooldown either.
    if (jogo.vida->morto || !jogo.habilidades->tem_mana(sk)) co_return;

    const Valor& ch = estado().character;
    // Changed in a copy and put back whole, so the other fields of the record are kept.
    const Valor dele = ch["terceira"].clonar();
    // Counted from the release: with a charge of 1200 and a cooldown of 60000 he is ready 61200 ms
    // after the press.
    dele.por("cdAte", JS::agora() + JS::ou(sk["cooldownMs"], JS::ou(cfg["recargaMs"], RECARGA_MS)));
    ch.por("terceira", dele);
    jogo.habilidades->anunciar(sk);
    jogo.interromper_coleta("habilidade");
    // The windows of the cast before are dropped, even those still open; from here on maior_golpe
    // knows only this one.
    janelas_.clear();
    for (const JanelaDeDano& j : janelas_de_dano(ch, sk))
        janelas_.emplace_back(JS::agora() + j.dura_ms, j.max);
    if (Hud* hud = jogo.hud()) hud->avisos->brado(sk["name"].texto(), ataque ? DE_ATAQUE : DE_DEFESA);
    parte(arte, P(), {.segue = eu({0, 5}), .camada = CamadaDeFx::CHAO, .escala = 1.5});
    if (Ator* ator = jogo.jogador->ator) ator->tocar("attack", true);
    som().efeito(ataque ? "attack_heavy" : "SFX_NIVEL");
    // Comes after the cooldown and the damage windows are in place, so the script's first blow
    // already finds them.
    soltar(u, a);
    if (ataque) iniciar(nos_jogadores(u, a));
    jogo.vida->mudou.emitir();
}

// The highest limit among the windows still open, and 0 when all have closed. With 500 open for
// another second and 900 already past, it gives 500.
double UltimatesCliente::maior_golpe() const {
    double maior = 0;
    for (const auto& [ate, max] : janelas_)
        if (ate > JS::agora()) maior = std::max(maior, max);
    return maior;
}

void UltimatesCliente::soltar(const Uso& u, const Ponto& a) {
    for (const Roteiro& r : ROTEIROS)
        if (r.fx == u.sk["fx"].vista()) iniciar((this->*r.solta)(u, a));
}

// Other players in the same area; who they are is the matter of fights between players.
Tarefa<void> UltimatesCliente::nos_jogadores(Uso u, Ponto a) {
    // u is this task's own copy, so the changes to its aim below do not reach the script that runs
    // beside it.
    co_await espera_ms(350);
    const std::string_view fx = u.sk["fx"].vista();
    // Half the range serves as both offset and radius, so the circle runs from him to the full
    // range on the side he faces: with 8 tiles, centre at 4 and radius 4.
    const double metade = u["rangeTiles"] * METRO / 2;
    if (fx == "execucao")
        u.mira.reset();
    else if (fx == "estouro")
        u.mira = Mira{.onde = P() + Vec2(lado() * metade, 0), .raio = metade};
    else
        u.mira->onde = fx == "cataclismo" ? P() : a.ja();
    jogo.pvp->hab_pvp(u);
}

// --- what protects him ---

double UltimatesCliente::reduzir(double dano, const Ferida&) {
    // The protections do not add up; the first that applies decides: immunity, totem, fortim, then
    // his own reduction. Immunity alone gives 0.
    if (imune()) return texto(P() - Vec2(0, 40), imune_texto_, "#9ff0ff"), 0;
    // At least one point always gets through: 200 at 0.35 leaves 130, and 1 at 0.9 still leaves 1.
    const auto menos = [dano](double r) { return std::max(1.0, JS::round(dano * (1 - r))); };
    if (totem_.cobre(P())) {
        parte("TOTEM_ABSORVE", totem_.onde - Vec2(0, 30));
        texto(totem_.onde - Vec2(0, 60), "Absorvido", "#c0f0ff");
        return menos(totem_.reducao);
    }
    if (fortim_.cobre(P()))
        return texto(fortim_.onde - Vec2(0, 40), "Bloqueado", "#e8d8b0"), menos(fortim_.reducao);
    return reducao_ate_ > JS::agora() ? menos(reducao_) : dano;
}

void UltimatesCliente::antes_de_morrer() {
    // Steps in only when his life is already gone and the time has not run out. Nothing here ends
    // that time, so it can save him more than once.
    if (nao_morre_ate_ <= JS::agora() || estado().character["hp"].real() > 0) return;
    jogo.vida->salvar(salva_, 1);
    texto(P() - Vec2(0, 40), "Não morre!", "#ffd24a");
}

// --- what everybody sees ---

void UltimatesCliente::ao_entrar() {
    // Its picture stayed where he came from.
    jogo.cena_mudou.ligar(vida(), [this] { aura_ = {}; });
}

// There may be no actor, or one without a sprite yet. BRANCO gives him back his plain colours.
void UltimatesCliente::piscar(Cor cor) const {
    const Ator* a = jogo.jogador->ator;
    if (a && a->sprite()) a->sprite()->cor = cor;
}

void UltimatesCliente::ao_quadro(double) {
    const Valor& ch = estado().character;
    if (!jogo.jogador) return;
    if (carregando_) {
        // Tinted for 120 ms and plain for 120: at 1000 the remainder by 240 is 40, so lit; at 1100
        // it is 140, so plain.
        const bool acesa = std::fmod(JS::agora(), 2 * PISCA_MS) < PISCA_MS;
        piscar(!acesa                                     ? BRANCO
               : de_ataque(RegrasTerceira::no_espaco(ch)) ? Cor(1.5, 1.2, 0.8)
                                                          : Cor(0.8, 1.3, 1.5));
    }
    // Without the third class def stays null, and the empty text clears the line under his name.
    const Valor def = RegrasTerceira::tem(ch) ? RegrasTerceira::def(ch["classId"].vista()) : Valor();
    jogo.jogador->letreiro().linha(3, def.nulo() ? "" : JS::ou(def["titulo"], def["nome"]).texto(),
                                   Fontes::letra_do_mundo(10, "#ffc83a", "#2a1a05"));
    // Called on every frame, with an empty name when the aura is off. The function gives no place
    // while he is unseen or in stealth, so the aura does not betray him.
    aura_.mostrar(jogo, RegrasTerceira::aura_ligada(ch) ? def["aura"].texto() : "",
                  [this]() -> std::optional<Vec2> {
                      const Ator* a = jogo.jogador->ator;
                      const bool some = !a || !a->visivel || jogo.furtividade->escondido();
                      return some ? std::nullopt : std::optional(jogo.jogador->posicao);
                  });
}

// --- words of the scripts ---

double UltimatesCliente::raw(const Uso& u, double fator) const {
    const bool magico = u.sk["damageType"].vista() == "magico";
    const double s = st(magico ? "mag" : "atq");
    // Falls back to 1, so the division below has something to divide by when the spec lacks the
    // value.
    const double s60 =
        JS::ou(RegrasHab::spec(estado().character)["attributes"][magico ? "mag60" : "atq60"], 1.0);
    // The base grows with how far he stands from the reference value, and the share of his
    // attribute is added. With base60 100, s 300, s60 200 and a coefficient of 1.5 it is 150 + 450
    // = 600 before the multipliers.
    return (u["base60"] * s / s60 + s * u["coefficient"]) * HabilidadesCliente::stage_mult(estado().nivel()) *
           jogo.buffs->forca_mult() * fator;
}

double UltimatesCliente::bater(const Uso& u, const Alvo& m, double fator, Cor cor) {
    // Scripts wait between blows, and a target may have fallen meanwhile; it then counts as no
    // damage.
    if (!m || m->caido()) return 0;
    return jogo.combate->hit_mob(m, raw(u, fator),
                                 {.magico = u.sk["damageType"].vista() == "magico", .cor = cor});
}

std::vector<Alvo> UltimatesCliente::em_volta(Vec2 onde, double px) const {
    auto r = perto(onde, px);
    // Height weighs 1.3 times, which turns the circle into a flat ellipse: with px 130 it reaches
    // 130 to the side but only 100 up or down.
    std::erase_if(r, [&](const Alvo& m) { return ((m->pos - onde) * Vec2(1, 1.3)).comprimento() > px; });
    return r;
}

Visual* UltimatesCliente::parte(Jogo& jogo, std::string_view qual, Vec2 onde, OpcoesDeFx o) {
    const Valor como = dados().obter("game")["ultFx"][qual];  // [pictures, anchor x, y, ms, goes on from]
    o.ms = como[3].real(80);
    // Only a picture with a set duration repeats, from the frame its entry names; the others play
    // through once.
    if (o.dur > 0 && como.tamanho() > 4) o.volta_em = static_cast<int>(como[4].inteiro());
    // Unless the caller chose otherwise, the fade takes a quarter of the duration, up to 200 ms:
    // 400 gives 100, 2000 gives 200.
    if (o.dur > 0 && o.some <= 0) o.some = std::min(200.0, o.dur / 4);
    return Fx::tocar(jogo, Fx::parte("FX_CUSTOM_ULT_", qual), onde, o);
}

void UltimatesCliente::cair(std::string_view qual, Vec2 de, Vec2 para, double ms, OpcoesDeFx o) const {
    // A fade of 1 ms stands in the way of the default in parte, which would make the thing vanish
    // before it lands.
    o.dur = ms, o.some = 1, o.camada = CamadaDeFx::FRENTE;
    o.cada = queda(de, para, ms);
    parte(qual, de, std::move(o));
}

void UltimatesCliente::marca(std::string_view nome_dela, double ms) {
    // The mark carries the icon of the skill now in the slot, added to the entry that marcar
    // returns.
    jogo.buffs->marcar("ult", ms, 1, nome_dela)
        .por("icone", RegrasTerceira::no_espaco(estado().character)["icon"]);
}

void UltimatesCliente::clarao(Cor cor) const {
    if (Hud* hud = jogo.hud()) hud->clarao(cor.com_alfa(0.55), 0.12);
}

void UltimatesCliente::provocar(Vec2 onde, double px, double ms) {
    for (const Alvo& m : em_volta(onde, px)) jogo.buffs->aplicar(m, Estado::Provocado, ms);
}

// Four heals that make up that share of his full life.
Tarefa<void> UltimatesCliente::curas(double quanto, double primeira_ms, double cada_ms) {
    constexpr int VEZES = 4;
    // Reckoned once at the start, so a change of maxHp between the heals does not alter them. With
    // 1000 and a share of 0.4 each gives 100.
    const double cada = st("maxHp") * quanto / VEZES;
    for (int i = 0; i < VEZES; ++i) {
        // Only the first heal has its own delay; the last comes after primeira_ms plus three times
        // cada_ms.
        co_await espera_ms(i ? cada_ms : primeira_ms);
        jogo.vida->curar(cada);
    }
}

void UltimatesCliente::limpar(std::initializer_list<std::string_view> efeitos) {
    for (const std::string_view e : efeitos) jogo.buffs->tirar(e);
}
