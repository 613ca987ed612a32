/*
 * Plays a boss's announced actions on the client. `usar` reads the ability's record, shows its
 * name and hint, and calls the function that `achar` finds for its `tipo`, handing over a `Feito`
 * with record, action, phase, seeded draw and aim. That function lays timed zones in `perigos_`,
 * launches shots through `atirar`, or passes the work to `dominio` and `lacaios`. Whatever happens
 * later runs in callbacks, which copy what they need, since the `Feito` and its draw end with the
 * call. Times in the records are in milliseconds, those of a zone in seconds.
 */
#include "cliente/jogo/chefes/golpes_do_chefe.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/voo.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/monstros/investida.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/ponto.h"
#include "comum/regras/chefes/regras_chefes.h"
#include "motor/palco/pintor.h"

namespace {

constexpr Vec2 PEITO(0, 16);  // of the hero, where shots strike
// CORPO_PX is added to the size of a shot to tell how near it must come. TIRO_TILES is the reach
// when neither the caller nor the record gives one; TIRO_ESPIRAL is the reach of the shots of
// `pesadelo`.
constexpr double CORPO_PX = 12, TIRO_TILES = 18, TIRO_ESPIRAL = 14;
constexpr double GIRO = 0.4;  // of a spiral, from one pair of shots to the next
constexpr Cor MAU = "#e879f9", ESCURA = "#020617";

OpcoesDeFx em_pe(double escala, double ms = 70) {
    return {.ms = ms, .camada = CamadaDeFx::FRENTE, .escala = escala * Fx::PIXEL};
}

}  // namespace

// By its `tipo` in the table.
struct GolpesDoChefe::Habilidade {
    // It may be a view because the names in `FEITOS` are literals, which outlive every lookup.
    std::string_view tipo;
    void (GolpesDoChefe::*fazer)(const Feito&);
};
// A plain search from the first line on. The table is static, so the pointer stays good after the
// return; an unknown `tipo` gives nullptr, which the caller must test.
const GolpesDoChefe::Habilidade* GolpesDoChefe::achar(std::string_view tipo) {
    static constexpr Habilidade FEITOS[] = {
        {"marcas", &GolpesDoChefe::marcas},       {"leque", &GolpesDoChefe::leque},
        {"investida", &GolpesDoChefe::investida}, {"eclipse", &GolpesDoChefe::eclipse},
        {"nova", &GolpesDoChefe::nova},           {"cruz", &GolpesDoChefe::cruz},
        {"cone", &GolpesDoChefe::cone},           {"projetilLento", &GolpesDoChefe::projetil_lento},
        {"terremoto", &GolpesDoChefe::terremoto}, {"avalanche", &GolpesDoChefe::avalanche},
        {"onda", &GolpesDoChefe::onda},           {"tinta", &GolpesDoChefe::tinta},
        {"pesadelo", &GolpesDoChefe::pesadelo},   {"cortes", &GolpesDoChefe::cortes},
        {"ajudantes", &GolpesDoChefe::ajudantes}, {"ilusoes", &GolpesDoChefe::ilusoes},
        {"empurrao", &GolpesDoChefe::empurrao},   {"redemoinho", &GolpesDoChefe::redemoinho},
        {"inverter", &GolpesDoChefe::inverter}};
    const auto h = std::ranges::find(FEITOS, tipo, &Habilidade::tipo);
    return h == std::end(FEITOS) ? nullptr : h;
}

// `dominio` and `lacaios` are declared before `c_`, so they are built first and must take the
// parameter `c`. The dangers and the gaze are made in the world and not under this node, which is
// why `ao_sair` has to free them.
GolpesDoChefe::GolpesDoChefe(Chefe& c)
    : dominio(criar<Dominio>(c)),
      lacaios(criar<Lacaios>(c, *this)),
      c_(c),
      perigos_(c.jogo.mundo->criar<Perigos>(c.jogo)),
      olhar_(c.jogo.mundo->criar<Olhar>(c)) {
    nome = "Golpes do chefe";
}
// The world may have freed either node already, so each Ref is asked first. The notice and the
// preparation belong to the boss and would outlast this node if they were not reset here.
void GolpesDoChefe::ao_sair() {
    if (perigos_) perigos_->liberar();
    if (olhar_) olhar_->liberar();
    c_.avisar("", 0);
    c_.prepara_ate = 0;
}

// --- the cast ---

void GolpesDoChefe::preparar(const std::string& qual, double ms) {
    c_.prepara = qual;
    // The later end wins. If `usar` has set 2000 ms for channelling and `investida` then asks for
    // 950, the boss still prepares for 2000; only the name is replaced.
    c_.prepara_ate = std::max(c_.prepara_ate, JS::agora() + ms);
}

void GolpesDoChefe::usar(const Valor& acao) {
    const int64_t i = acao["i"].inteiro();
    // A negative index means the plain attack. It goes where the boss aims now, not to `alvo_onde`
    // as the abilities do.
    if (i < 0) return basico(c_.mira());
    const Vec2 la = c_.alvo_onde;  // as the server saw him: so all players see the same dangers
    const Valor h = c_.def["habilidades"][i];
    // An index without a record ends here, before anything is shown.
    if (h.nulo()) return;
    const Habilidade* qual = achar(h["tipo"].vista());
    // Its body tells how long there is to get away.
    const double ate_bater = std::max({ATE_BATER_MS, h["aviso"].real(), h["canaliza"].real()});
    c_.m->lembrar<Investida>().bate_em = 0;
    investir(c_.m, la - c_.onde, ate_bater);
    // Only a blow that takes longer than the ordinary one is heard charging.
    if (ate_bater > ATE_BATER_MS) som().efeito("SFX_CARREGAR");
    const std::string nome = h["nome"].texto();
    if (const double ms = h["canaliza"].real(); ms > 0) preparar(nome, ms);
    // ESCURA is nearly black and would hardly be seen as text, so such an ability has its name
    // written in white.
    const Cor cor = Cor::de(h["cor"].vista());
    c_.escrever(c_.cabeca() - Vec2(0, 48), nome + "!", cor == ESCURA ? BRANCO : cor);
    c_.jogo.dizer(frase("%s: %s! %s", c_.def["nome"], nome, h["dica"]));
    // The test comes after the announcement: an ability of an unknown kind still shows its name
    // and hint and moves the body, but has no effect of its own.
    if (!qual) {
        std::fprintf(stderr, "[chefe] tipo desconhecido: %s\n", h["tipo"].texto().c_str());
        return;
    }

    // The draw lives on this stack frame and `Feito` only refers to it. A function must therefore
    // take all its numbers before it returns; a delayed callback that kept the reference would
    // read a dead object.
    Sementeira sorte(acao["seed"].inteiro());
    (this->*qual->fazer)(Feito{.h = h, .acao = acao, .fase2 = c_.fase > 1, .sorte = sorte, .la = la});
}

void GolpesDoChefe::basico(Vec2 la) {
    const Valor b = c_.def["basico"];
    // A boss without a `basico` record simply has no plain attack.
    if (!b.eh_dic()) return;
    investir(c_.m, la - c_.onde);
    if (b["tipo"].vista() == "projetil")
        // It leaves from the boss's middle; the server measures from its feet.
        return atirar(c_.meio(), la, b,
                      {.tiles = RegrasChefes::TIRO_TILES + c_.meio().distancia(c_.onde) / TILE + 1,
                       .magico = JS::v(b["magico"])});
    // The shot above is played for everyone, but a blow at close range matters only on the client
    // whose hero is the target.
    if (!c_.sou_alvo()) return;
    // Distance is measured when the blow lands, so he can still step away. The reach is stretched
    // by 1.4: with a reach of 100 he is struck up to 140 from the boss's feet.
    em(ATE_BATER_MS, [this, b] {
        if (c_.heroi().distancia(c_.onde) > 1.4 * c_.alcance()) return;
        ferir(b, false);
        c_.fx("impacto", c_.heroi() - Vec2(0, 20), em_pe(1.2));
    });
}

// --- what many of them do ---

void GolpesDoChefe::ferir(const Valor& h, bool magico) const {
    // `dano` is a multiplier, not a number of points. The ability's id goes along with the blow,
    // which the hits of `atirar` do not send.
    c_.ferir({.mult = h["dano"].real(), .magico = magico, .habilidade = h["id"].vista()});
}

// It is given the seed itself and not `f.sorte`, so calling it does not move the draw on for the
// numbers that a function takes afterwards.
std::vector<Mira> GolpesDoChefe::areas(const Feito& f) const {
    return RegrasChefes::areas_do_golpe(f.h, f.acao["seed"].inteiro(), c_.onde, f.la, f.fase2);
}

// All areas of one deed share `ja`: the first that catches him hurts, the later ones only run
// `depois`. The flag is touched only if he is inside, so an area that misses does not use up the
// hit. The record and the flag are copied because `f` is gone when the warning ends.
void GolpesDoChefe::area(const Feito& f, const Mira& m, bool magico, std::function<void()> depois) {
    perigos_->por({.area = m,
                   .dura = f.n("aviso") / 1000,
                   .fim = [this, h = f.h, ja = f.ja, magico, depois = std::move(depois)](bool dentro) {
                       if (dentro && !std::exchange(*ja, true)) ferir(h, magico);
                       if (depois) depois();
                   }});
}

// Pictures in a row, as far as it reached.
void GolpesDoChefe::rastro(std::string_view efeito, Vec2 de, double ang, double longe, int quantos,
                           double ms) const {
    // Counting from 1 leaves the starting point free and puts the last picture at the full length:
    // 5 pictures over 200 px stand at 40, 80, 120, 160 and 200.
    for (int k = 1; k <= quantos; ++k)
        c_.fx(efeito, de + Vec2::do_angulo(ang, longe * k / quantos) - Vec2(0, 20), em_pe(1, ms));
}

// The angle runs from `de` to the chest above `para`, with `t.ang` added to it. If nothing is set,
// a shot goes 18 tiles at 8 tiles a second, which takes 2250 ms; its time limit is 200 ms more, so
// that the distance and not the clock normally ends it.
void GolpesDoChefe::atirar(Vec2 de, Vec2 para, const Valor& h, Tiro t) {
    const double tiles = t.tiles > 0 ? t.tiles : JS::ou(h["alcance"], TIRO_TILES),
                 vel = JS::ou(h["velocidade"], 8.0) * TILE, tamanho = JS::ou(h["tamanho"], 5.0),
                 ang = (para - PEITO - de).angulo() + t.ang;
    // Without pictures the shot takes the colour of its record, or else the boss's; with pictures
    // it stays white, so as not to tint them.
    const auto quadros = Fx::nomes(dados().obter("bosses")["efeitos"][h["quadros"].vista()]);
    // The callback has to exist before the sprite it frees. Both share this holder, which is empty
    // until `lancar` has returned.
    const auto bola = std::make_shared<Ref<Sprite>>();
    // It flies on when the boss has fallen: then nobody hears of it.
    const auto passar = [de_quem = Ref(this), bola, perto = tamanho + CORPO_PX, dano = h["dano"].real(),
                         magico = t.magico, antes = de](Vec2 onde) mutable {
        // Either may be missing: this node once the fight is over, or the sprite when it is not
        // yet in the holder or already freed.
        if (!de_quem || !*bola) return;
        const Chefe& c = de_quem->c_;
        // On a slow screen it would leap over him from one frame to the next.
        const Vec2 peito = c.heroi() - PEITO, veio = onde - std::exchange(antes, onde);
        // A strip laid back from the present place to the last one. With a size of 5 `perto` is
        // 17, so a step of 40 px sweeps a strip 40 long and 17 to each side.
        const Mira rastro{.onde = onde, .ang = (-veio).angulo(), .longe = veio.comprimento(), .meia = perto};
        // The circle catches him round the shot as it is now, the strip anywhere it has passed
        // since the last call. He is missed only if both miss.
        if (onde.distancia(peito) >= perto && !rastro.contem(peito)) return;
        c.ferir({.mult = dano, .magico = magico});
        c.fx("impacto", onde, em_pe(0.7, 45));
        (*bola)->liberar();
    };
    *bola = Voo{.de = de,
                .para = de + Vec2::do_angulo(ang, tiles * TILE),
                .vel = vel,
                .limite_ms = tiles * TILE / vel * 1000 + 200,
                .quadros = quadros,
                .cor = quadros.empty() ? Cor::de(JS::ou(h["cor"], c_.def["cor"].vista())) : BRANCO,
                .escala = quadros.empty() ? tamanho / 5 : std::max(1.0, tamanho / 7) * Fx::PIXEL,
                .cada = passar}
                .lancar(c_.jogo);
}

// --- areas ---

void GolpesDoChefe::marcas(const Feito& f) {
    std::vector<Mira> todas = areas(f);
    for (size_t i = 0; i < todas.size(); ++i) {
        Mira& m = todas[i];
        // The first mark stays exactly where it was reckoned; the others go through `c_.dentro`,
        // so that none lies outside the hall.
        if (i > 0) m.onde = c_.dentro(m.onde);
        // Each callback copies its own `m`, since `todas` ends with this function. When the record
        // has a `depois`, the mark turns into a zone that stays, and neither hurts on landing nor
        // uses up `ja`.
        perigos_->por({.area = m,
                       .dura = f.na_fase("aviso", "avisoFase2") / 1000,
                       .fim = [this, m, h = f.h, ja = f.ja](bool dentro) {
                           if (h["depois"].eh_dic()) return ficar(h, m);
                           marcar(h, m, dentro && !std::exchange(*ja, true));
                       }});
    }
}

// The picture comes whether or not he is struck; the wound and the hold need `fere`.
void GolpesDoChefe::marcar(const Valor& h, const Mira& m, bool fere) {
    const std::string_view efeito = h["efeito"].vista();
    const bool do_ceu = efeito == "raio";
    c_.fx(efeito, m.onde - Vec2(0, do_ceu ? 70 : 20), em_pe(do_ceu ? 1.1 : 1.5));
    if (!fere) return;
    ferir(h, JS::v(h["magico"]));
    // What `Dominio::passa` leaves of the hold. At zero or less he is hurt but keeps his feet
    // free.
    const double prende = Dominio::passa(h["prende"].real());
    if (prende <= 0) return;
    c_.jogo.buffs->aplicar_no_heroi("enraizado", prende, 1, 0, true);
    c_.jogo.dizer(frase("Preso por %s s!", fmt_curto(prende / 1000)));
}

// What stays there hurts, or holds the feet; not the moment in which it comes.
void GolpesDoChefe::ficar(const Valor& h, const Mira& m) {
    const Valor& fica = h["depois"];
    // Everything that is not a pool counts as a zone that slows.
    const bool poca = fica["tipo"].vista() == "poca";
    const double dura = fica["dura"].real();
    c_.fx(h["efeito"].vista(), m.onde,
          {.dur = dura,
           .volta_em = 0,
           .some = 300,
           .camada = CamadaDeFx::CHAO,
           .raio = m.raio,
           .alfa = poca ? 1 : 0.55});
    Zona z{.forma = poca ? Zona::Poca : Zona::Lentidao, .area = m, .dura = dura / 1000};
    // A pool strikes at half the damage per second every 500 ms: 0.6 a second becomes two hits of
    // 0.3. `proximo` starts at 0, so the first step into it hurts at once, and as it lives in the
    // callback each pool keeps its own time. The other kind renews a slowing of 300 ms for as long
    // as he stands there, so it wears off soon after he leaves.
    if (poca)
        z.pisou = [this, mult = fica["danoPorSegundo"].real() / 2, proximo = 0.0]() mutable {
            if (JS::agora() < proximo) return;
            proximo = JS::agora() + 500;
            c_.ferir({.mult = mult, .magico = true});
        };
    else
        z.pisou = [this, parte = fica["lento"].real()] { dominio.prender_passos(300, parte); };
    perigos_->por(std::move(z));
}

void GolpesDoChefe::nova(const Feito& f) {
    for (const Mira& m : areas(f))
        area(f, m, true, [this, m, efeito = f.h["efeito"].texto()] {
            c_.fx(efeito, m.onde - Vec2(0, 20), em_pe(2.4));
            // Six pictures, one every 60 degrees, at 0.7 of the radius so that they stay inside
            // the area.
            for (int k = 0; k < 6; ++k)
                c_.fx(efeito, m.onde + Vec2::do_angulo(k * PI / 3, 0.7 * m.raio) - Vec2(0, 40), em_pe(1.2));
            c_.tremer(0.25, 8);
        });
}

void GolpesDoChefe::cruz(const Feito& f) {
    // The arms share one hit, so standing where they cross costs no more than standing in one.
    for (const Mira& braco : areas(f))
        area(f, braco, true, [this, braco, efeito = f.h["efeito"].texto()] {
            rastro(efeito, braco.onde, braco.ang, braco.longe, 5, 55);
        });
}

void GolpesDoChefe::cone(const Feito& f) {
    for (const Mira& m : areas(f))
        area(f, m, false, [this, m, h = f.h] {
            // Two rows of three pictures, one to each side of the middle line, ending a little
            // short of the edge.
            for (const double lado : {-0.45, 0.45})
                rastro(h["efeito"].vista(), m.onde, m.ang + lado * m.cone, m.longe * 0.91, 3, 70);
            c_.tremer(0.26, 10);
            // This branch only tells the player of the opening; the damage itself is not changed
            // here.
            if (!JS::v(h["atordoaSi"])) return;
            c_.escrever(c_.cabeca() - Vec2(0, 20), "PUNHO PRESO! Dano em dobro!", "#ffd24a");
            c_.jogo.dizer(frase("%s ficou com o punho preso: ataque agora, dano em dobro!", c_.def["nome"]));
        });
}

void GolpesDoChefe::cortes(const Feito& f) {
    const double n = f.na_fase("n", "nFase2"), centro = f.rumo(c_.onde), longe = f.n("comprimento") * TILE;
    const Valor h = f.h;
    for (int i = 0; i < n; ++i) {
        // The cuts spread evenly round the aim: three with an opening of 0.5 lie at -0.5, 0 and
        // 0.5, four at -0.75, -0.25, 0.25 and 0.75.
        const double ang = centro + (i - (n - 1) / 2) * f.n("abertura");
        // The direction is fixed at the cast, but each cut starts from where the boss is when its
        // turn comes. All of them share `ja`, so the whole series wounds him once at most.
        em(i * f.n("intervalo"), [this, ang, longe, h, ja = f.ja] {
            const Vec2 de = c_.onde;
            perigos_->por({.area = {.onde = de, .ang = ang, .longe = longe, .cone = h["meia"].real()},
                           .dura = h["aviso"].real() / 1000,
                           .fim = [this, de, ang, longe, h, ja](bool dentro) {
                               c_.fx(h["efeito"].vista(),
                                     de + Vec2::do_angulo(ang, 0.6 * longe) - Vec2(0, 16), em_pe(2));
                               if (dentro && !std::exchange(*ja, true)) ferir(h, true);
                           }});
        });
    }
}

void GolpesDoChefe::avalanche(const Feito& f) {
    // One draw picks the wall from which the row comes; the sign then turns the steps towards the
    // other wall.
    const double lado = f.sorte() < 0.5 ? 1 : -1;
    const double primeira = lado > 0 ? c_.arena.x + TILE : c_.arena.direita() - TILE;
    const Valor h = f.h;
    for (int i = 0; i < f.n("n"); ++i) {
        const double x = primeira + lado * i * f.n("passo") * TILE;
        // Each place lies farther on than the last, so after the first one outside the hall the
        // rest can be dropped.
        if (x < c_.arena.x || x > c_.arena.direita()) break;
        // The height is taken now, from the aim at the cast, so the row does not follow him. With
        // a `passo` of 2 from the left, the places are 1, 3 and 5 tiles from the wall.
        em(i * f.n("intervalo"), [this, onde = Vec2(x, c_.dentro(f.la).y), h] {
            perigos_->por({.area = {.onde = onde, .raio = h["raio"].real() * TILE},
                           .dura = h["aviso"].real() / 1000,
                           .fim = [this, onde, h](bool dentro) {
                               c_.fx(h["efeito"].vista(), onde - Vec2(0, 14), em_pe(1.6));
                               // No `ja` here: each place that catches him hurts anew.
                               if (dentro) ferir(h, false);
                           }});
        });
    }
}

// --- the whole hall ---

void GolpesDoChefe::terremoto(const Feito& f) {
    c_.avisar("MOVA-SE!", f.n("aviso"));
    const Valor h = f.h;
    // Where he stood when the warning came; the end compares it with where he is then.
    const Vec2 estava = c_.heroi();
    perigos_->por(
        {.forma = Zona::Sala, .sala = c_.arena, .dura = f.n("aviso") / 1000, .fim = [=, this](bool) {
             constexpr double PARADO = 20, NO_LUGAR_PX = 2;
             const Vec2 eu = c_.heroi();
             // Who runs against a wall, or is drawn into one, stands still: so the server sees him.
             const bool parado = eu.distancia(estava) <= NO_LUGAR_PX ||
                                 (c_.jogo.jogador->velocity.comprimento() < PARADO && !dominio.empurrado());
             // Being within 2 px of the old place counts as standing still, even if he ran about
             // and came back. Farther off, he is still only if he is slow and nothing is pushing
             // him, because a push moves him without any speed of his own.
             if (parado)
                 ferir(h, false);
             else
                 c_.escrever(eu - Vec2(0, 60), "Escapou!", "#9be07a");
             c_.tremer(0.35, 12);
             c_.avisar("", 0);
             // The spread comes from the hero's place and not from the seed, so it may differ from
             // player to player without harm.
             for (int i = 0; i < 7; ++i)
                 c_.fx(h["efeito"].vista(),
                       eu + Vec2(misturar(-5.0, 5.0, Fx::acaso(eu.x + i)),
                                 misturar(-3.5, 3.5, Fx::acaso(eu.y + 9 * i))) *
                                TILE,
                       em_pe(1.3));
         }});
}

void GolpesDoChefe::onda(const Feito& f) {
    const double lado = f.sorte() < 0.5 ? 1 : -1, meia = f.n("brecha") * TILE;
    const Ret& a = c_.arena;
    // The side was drawn first and the gap second; changing that order would put the gap elsewhere
    // for the same seed. One tile stays free beyond the gap: with a half width of 1.5 tiles in a
    // hall 12 high, its middle falls between 2.5 and 9.5.
    const double brecha = misturar(a.y + meia + TILE, a.baixo() - meia - TILE, f.sorte());
    perigos_->por({.forma = Zona::Onda,
                   .sala = a,
                   .brecha = brecha,
                   .meia = meia,
                   .vel = lado * f.n("velocidade") * TILE,
                   .dura = f.n("aviso") / 1000,
                   .fim = [this, h = f.h](bool) {
                       // The argument of the callback is not looked at: whenever the zone calls
                       // it, he is struck.
                       ferir(h, true);
                       c_.fx(h["efeito"].vista(), c_.heroi() - Vec2(0, 20), em_pe(1.3));
                   }});
    c_.avisar(lado > 0 ? "ONDA →  vá para a faixa verde" : "←  ONDA  vá para a faixa verde", f.n("aviso"));
}

// Only sparks of light save. What is dark, and whether it is, the dungeon knows.
void GolpesDoChefe::eclipse(const Feito& f) {
    const double agora = JS::agora(), aviso = f.n("aviso"), dura = f.n("dura"), cada = f.n("cada"),
                 raio = f.ou("raio", 2) * TILE;
    // The lights are copied out once for the hits below; the dungeon gets the raw list together
    // with absolute times.
    std::vector<Vec2> luzes;
    for (const Valor& p : f.acao["pts"].elementos()) luzes.push_back(ponto_de(p));
    c_.jogo.escuridao->eclipse(
        dic({{"ini", agora + aviso}, {"fim", agora + aviso + dura}, {"pts", f.acao["pts"]}, {"r", raio}}));
    c_.avisar("ECLIPSE! Corra para as fagulhas de luz!", aviso);
    // A ring that grows from 40 to 190 and fades during the warning. It follows the boss through a
    // bare pointer, which is read only while the Ref says that this node still lives.
    Fx::desenho(c_.jogo, c_.onde, aviso,
                [](Pintor& p, double t) {
                    p.anel({}, misturar(40.0, 190.0, t), Cor("#ffd24a").com_alfa(misturar(0.9, 0.4, t)), 4);
                },
                {.segue = [c = &c_, eu = Ref(this)]() -> std::optional<Vec2> {
                     return eu ? std::optional(c->onde) : std::nullopt;
                 },
                 .fica = false});
    // Counting from 1 gives him one full interval of darkness before the first hit: 5000 ms with
    // one every 1000 makes five, the first 1000 ms after the warning ends.
    for (int k = 1; k <= dura / cada; ++k)
        em(aviso + k * cada, [this, h = f.h, luzes, raio] {
            constexpr double FOLGA = 8;
            // If the darkness has ended early, the hits already scheduled fall away.
            if (!c_.jogo.escuridao->eclipse_ativo()) return;
            const Vec2 eu = c_.heroi();
            // 8 px beyond the edge of a light still count as inside. With no lights at all
            // `none_of` is true and every hit lands.
            if (std::ranges::none_of(luzes, [&](Vec2 l) { return l.distancia(eu) <= raio + FOLGA; }))
                ferir(h, false);
        });
}

// --- shots ---

void GolpesDoChefe::leque(const Feito& f) {
    const double n = f.na_fase("n", "nFase2"), abre = f.na_fase("abertura", "aberturaFase2");
    // The fan is centred on the aim: five shots 0.2 apart go from -0.4 to 0.4, and a single one
    // flies straight. Each shot wounds on its own, since they share no flag.
    for (int i = 0; i < n; ++i)
        atirar(c_.meio(), f.la, f.h, {.magico = JS::v(f.h["magico"]), .ang = (i - (n - 1) / 2) * abre});
}

void GolpesDoChefe::projetil_lento(const Feito& f) {
    // It flies to where he was at the cast, but leaves from the boss's middle as it is when the
    // channelling ends.
    em(f.n("canaliza"),
       [this, la = f.la, h = f.h] { atirar(c_.meio(), la, h, {.magico = JS::v(h["magico"])}); });
}

void GolpesDoChefe::pesadelo(const Feito& f) {
    const double dura = f.n("dura"), cada = f.ou("cada", 130);
    dominio.escurecer(dura, f.ou("visao", 8), false);
    c_.avisar("PESADELO — gire junto da espiral", 1600);
    // The first pair leaves at once and the last before `dura` is over: 1000 ms with one every 130
    // makes 8 pairs, the last at 910.
    for (int k = 0; k * cada < dura; ++k)
        em(k * cada, [this, h = f.h, ang = (k + 1) * GIRO] {
            // Two shots in opposite directions. PEITO is added because `atirar` takes it off
            // again; without it the angle would be bent upwards.
            for (const double volta : {0.0, PI}) {
                const Vec2 de = c_.meio();
                atirar(de, de + PEITO + Vec2::do_angulo(ang + volta, TILE), h,
                       {.tiles = TIRO_ESPIRAL, .magico = true});
            }
        });
}

// --- it moves, or moves others ---

void GolpesDoChefe::investida(const Feito& f) {
    const Vec2 de = c_.onde, falta = f.la - de;
    const double longe = f.n("comprimento") * TILE;
    const Valor& dest = f.acao["dest"];
    // A landing place sent with the action wins. Otherwise he runs up to 2 tiles past the aim, but
    // not beyond his reach: with a `comprimento` of 6, a hero 3 tiles away gives a run of 5 and
    // one 8 away a run of 6.
    const Vec2 fim = dest.eh_lista()
                         ? ponto_de(dest)
                         : c_.dentro(de + falta.normal() * std::min(longe, falta.comprimento() + 2 * TILE));
    preparar(f.h["nome"].texto(), f.n("aviso") + 350);
    for (const Mira& m : areas(f))
        area(f, m, false, [this, de, fim, efeito = f.h["efeito"].texto()] {
            // This runs after the hit has been judged, so the boss stays at the start throughout
            // the warning. `pos` is left alone here, unlike in `ilusoes`, where he jumps.
            c_.onde = c_.m->alvo_pos = fim;
            rastro(efeito, de, (fim - de).angulo(), de.distancia(fim), 4, 45);
            c_.tremer(0.14, 4);
        });
}

void GolpesDoChefe::tinta(const Feito& f) {
    dominio.escurecer(f.n("dura"), f.n("visao"), true);
    c_.fx(f.efeito(), c_.heroi() - Vec2(0, 20), em_pe(2.2));
}

void GolpesDoChefe::ajudantes(const Feito& f) { lacaios.chamar(f.h, f.sorte); }

void GolpesDoChefe::ilusoes(const Feito& f) {
    std::vector<Vec2> pts;
    for (const Valor& p : f.acao["pts"].elementos()) pts.push_back(ponto_de(p));
    if (pts.empty()) return;  // no room for any
    // The first picture marks the place he leaves, so it must come before the move.
    c_.fx(f.efeito(), c_.m->pos - Vec2(0, 40), em_pe(1.8));
    // The first point is for the true boss, the others for the copies that `lacaios` makes.
    c_.onde = c_.m->pos = c_.m->alvo_pos = pts[0];
    c_.fx(f.efeito(), c_.onde - Vec2(0, 40), em_pe(1.8));
    // A selection that stayed on him would show which one is real.
    if (c_.jogo.monstros->selecionado == c_.m) c_.jogo.monstros->selecionado = {};
    lacaios.copiar(f.h, pts, f.sorte);
}

void GolpesDoChefe::empurrao(const Feito& f) {
    c_.fx(f.efeito(), c_.onde - Vec2(0, 40), em_pe(1.6));
    c_.fx(f.efeito(), f.la - Vec2(0, 20), em_pe(1.2));
    // The pictures are for everyone; only the client of the targeted hero pushes him.
    if (c_.sou_alvo()) dominio.empurrar(f.n("dura"), f.n("velocidade"), f.n("danoParede"));
}

void GolpesDoChefe::redemoinho(const Feito& f) {
    const double dura = f.n("dura");
    // There is no test of the target here, so the pull works on the hero of each client that plays
    // this. The picture lasts exactly as long.
    dominio.puxar(dura, f.ou("velocidade", 2.2));
    c_.fx(f.efeito(), c_.onde - Vec2(0, 30),
          {.dur = dura,
           .volta_em = 0,
           .some = 250,
           .camada = CamadaDeFx::CHAO,
           .escala = 2.2 * Fx::PIXEL,
           .alfa = 0.85});
}

void GolpesDoChefe::inverter(const Feito& f) {
    // Words and effect come together after `atraso`, so nothing beyond the name and hint of the
    // cast tells of it before.
    em(f.n("atraso"), [this, dura = f.n("dura")] {
        dominio.inverter(dura);
        c_.escrever(c_.heroi() - Vec2(0, 70), "Controles invertidos!", MAU);
        c_.avisar("CONTROLES INVERTIDOS", 1400);
    });
}
