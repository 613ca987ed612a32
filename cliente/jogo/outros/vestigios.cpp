/*
 * Shows what a skill of another player leaves to be seen: auras on him, things that fly, fall,
 * circle or lie on the ground. Most skills are rows of one table, found by the skill's
 * combatProfile, and mostrar_um turns a row into calls to Fx; a few that need monsters or a copy
 * of the figure have a function of their own. mostrar gathers who, where and when into an Ato that
 * all of them read. Times count from the call: first the casting, then the flight, then what
 * happens on arrival. Monsters are looked up for their places and nothing here changes them.
 */
#include "cliente/jogo/outros/vestigios.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "cliente/atores/ator.h"
#include "cliente/jogo/classes/bruxo/amarras.h"
#include "cliente/jogo/habilidades/trajeto.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double QUADRO_MS = 90, SOME_MS = 400;
constexpr double ACHATA = 0.6;         // a circle on the ground, seen from above
constexpr double ABRE = 5 * PI / 180;  // between two that fly side by side
constexpr double MAO_PX = 22;
// Down is positive y, as elsewhere: what falls starts 140 px to the right of its goal and 300
// above it.
constexpr Vec2 AO_LADO(34, 4), DO_CEU(140, -300);

enum class Como {
    SO,     // one, as wide as its radius
    RODA,   // in a ring
    GIRA,   // … that turns round him
    CHOVE,  // one after the other, anywhere in the circle
    FILA,   // one behind the other, from him to there
    VOA,    // from him to there, in its time for each ten metres; several of them spread out
    CAI     // out of the sky
};
enum class Onde { NELE, AQUI, DAQUI, MIRA, LA };

// One row is one picture or one group of the same picture, and a skill may have several rows, all
// of them shown. For VOA, ms is the time for ten metres and not the whole life. Radii are in
// metres, sobe in pixels.
struct Vestigio {
    std::string_view perfil, quadros;  // a key of the skill's record, or the pictures' own name ("FX_…")
    Onde onde;  // with him, beside or at the place where he stood, where he aims while he casts, or aimed
    double ms;  // as long as it works, without talents
    Como como = Como::SO;
    int quantos = 1;
    double raio_m = 0;
    double sobe = 0;  // px above the ground
    CamadaDeFx camada = CamadaDeFx::EM_PE;
    double alfa = 1, escala = 1;
    bool fica = false;  // at its last picture, else it goes round
};

using enum Como;
using enum Onde;
using enum CamadaDeFx;

// Fields go by position, so a new one belongs at the end of Vestigio. The first row reads: one
// wave, 20 px above the ground, flying to the goal at 1000 ms for ten metres.
constexpr Vestigio TODOS[] = {
    // crusader
    {"provocacao", "fxOndaFrames", LA, 1000, VOA, 1, 0, 20},
    {"lancarEscudo", "fxEscudoFrames", LA, 830, VOA, 1, 0, 20},
    {"trovao", "fxPortadorFrames", NELE, 6000},
    {"egide", "effectFrames", NELE, 6000, SO, 1, 0, 16},
    {"barreiraLaminas", "fxLaminaFrames", NELE, 7000, GIRA, 6, 1, 19},
    {"iraGladiador", "fxAuraFrames", NELE, 10000, SO, 1, 0, 0, ATRAS},
    {"armaduraViva", "fxArmaduraFrames", NELE, 10000},
    {"defensores", "fxEstatuaFrames", LA, 10000, RODA, 7, 4, 0, EM_PE, 1, 0.65},
    {"arsenalCelestial", "fxEspadaFrames", LA, 7000, CHOVE, 34, 4},
    // arcanist
    {"esferaGelo", "fxNevoaFrames", LA, 5000, SO, 1, 3, 0, CHAO, 0.35},
    {"teletransporte", "fxFumacaFrames", DAQUI, 440, SO, 1, 0, 14},
    {"cometaGelo", "fxCometaFrames", LA, 380, CAI},
    {"ifrite", "fxEspiritoFrames", DAQUI, 700},
    {"ifrite", "effectFrames", LA, 625, VOA, 2},
    {"lagrima", "fxPortalVermelhoFrames", AQUI, 20000, SO, 1, 0, 34, EM_PE, 1, 0.55},
    {"lagrima", "fxPortalAzulFrames", LA, 20000, SO, 1, 0, 34, EM_PE, 1, 0.55},
    // warlock
    {"bxEclipse", "FX_CUSTOM_BRUXO_ECLIPSE_AVISO", MIRA, 1500, SO, 1, 4, 0, CHAO},
    {"bxEclipse", "FX_CUSTOM_BRUXO_ECLIPSE_SOL", MIRA, 1500, SO, 1, 0, 110},
    // alchemist
    {"misturaAcida", "fxNevoaFrames", LA, 5000, SO, 1, 2.7, 0, EM_PE, 0.55},
    {"barreiraProtetora", "effectFrames", NELE, 800, SO, 1, 0, 9},
    {"barreiraProtetora", "fxOrbitaFrenteFrames", NELE, 6000, SO, 1, 0, 9},
    {"circuloTransmutacao", "fxColunaFrames", LA, 600},
    {"elixirVida", "fxAuraFrames", NELE, 12000, SO, 1, 0, 0, ATRAS},
    {"poderAntigo", "fxAuraFrames", NELE, 12000, SO, 1, 0, 0, ATRAS},
    {"poderAntigo", "fxEspadaFrames", NELE, 12000, SO, 1, 0, 86, EM_PE, 1, 0.6},
    {"seloDistorcao", "fxPisoFrames", LA, 7000, FILA, 4, 1, 0, CHAO},
    // tamer
    {"flechaFantasma", "fxVooFrames", LA, 520, VOA, 1, 0, 20},
    {"tiroMultiplo", "fxVooFrames", LA, 500, VOA, 7, 0, 20, EM_PE, 1, 0.6},
    {"cacaFalcao", "fxFalcaoFrames", LA, 900, VOA, 3, 0, 30, EM_PE, 1, 0.6},
    {"tempestadeFlechas", "effectFrames", NELE, 8000, SO, 1, 0, 0, EM_PE, 0.7},
    {"senhorCeus", "fxDragaoFrames", LA, 7000, SO, 1, 0, 506},
    // assassin
    {"saturacaoSombria", "effectFrames", NELE, 10000, SO, 1, 0, 0, ATRAS},
    {"milLaminas", "effectFrames", LA, 700, CHOVE, 7, 2.2, 14, EM_PE, 1, 0.4},
    {"pacoteSombrio", "fxMorcegoFrames", NELE, 6000, GIRA, 5, 1.7, 24},
    {"cortaAlma", "effectFrames", LA, 5000, RODA, 1, 1.7, 30, EM_PE, 1, 0.9},
    // berserker
    {"bkFuria", "FX_CUSTOM_BERSERK_FURIA_AURA", NELE, 10000, SO, 1, 0, 0, ATRAS},
    {"bkSede", "FX_CUSTOM_BERSERK_SEDE_AURA", NELE, 8000, SO, 1, 0, 0, ATRAS},
    // druid
    {"drRejuvenescer", "FX_CUSTOM_DRUIDA_AURA_FOLHAS", NELE, 8000, SO, 1, 0, 0, ATRAS},
    {"drFuria", "FX_CUSTOM_DRUIDA_FURIA_AURA", NELE, 12000, SO, 1, 0, 0, ATRAS},
    {"drFlorescer", "FX_CUSTOM_DRUIDA_FLORZINHA", LA, 6000, RODA, 6, 2, 0, EM_PE, 1, 1, true},
    {"drTempestade", "FX_CUSTOM_DRUIDA_REDEMOINHO", LA, 3000, SO, 1, 2.4, 0, EM_PE, 0.75},
    {"drTempestade", "FX_CUSTOM_DRUIDA_RAIO_VINHA", LA, 3000, CHOVE, 7, 2.4},
    {"drCasca", "FX_CUSTOM_DRUIDA_CASCA_FRENTE", NELE, 8000, SO, 1, 0, 0, EM_PE, 0.5},
    // survivor
    {"svDentes", "FX_CUSTOM_SOBREV_DENTES_PRONTA", LA, 8000, SO, 1, 0, 0, CHAO},
    {"svMina", "FX_CUSTOM_SOBREV_MINA_PRONTA", LA, 8000, SO, 1, 0, 6},
    {"svCampo", "FX_CUSTOM_SOBREV_MINA_PRONTA", LA, 8000, RODA, 5, 2, 6},
    {"svRede", "FX_CUSTOM_SOBREV_REDE_CHAO", LA, 3000, SO, 1, 2, 0, CHAO},
    {"svIsca", "FX_CUSTOM_SOBREV_ISCA_BALANCA", LA, 6000, SO, 1, 0, 34},
    {"svSaraivada", "FX_CUSTOM_SOBREV_SARAIVADA_CRAVADO", LA, 2100, CHOVE, 16, 2.8},
    // viper
    {"vbNevoa", "FX_CUSTOM_VIBORA_NEVOA", LA, 6000, SO, 1, 3, 0, CHAO, 0.75},
    {"vbNinho", "FX_CUSTOM_VIBORA_ESCORPIAO", LA, 8000, GIRA, 3, 1.6, 0, EM_PE, 1, 0.6},
    {"vbSangueNegro", "FX_CUSTOM_VIBORA_SANGUE_AURA", NELE, 10000, SO, 1, 0, 37, ATRAS, 0.8},
    {"vbPraga", "FX_CUSTOM_VIBORA_COBRA", DAQUI, 2100, CHOVE, 9, 2.6, 0, EM_PE, 1, 0.6},
};

// Always the same places: nobody needs luck for a picture.
Vec2 em_volta(int k) { return Vec2::do_angulo(k * 2.4, std::sqrt(std::fmod(k * 0.618, 1.0))); }
// A ring of 100 px radius is 100 px wide to each side but 60 px deep.
Vec2 no_chao(Vec2 v) { return {v.x, v.y * ACHATA}; }

// Who did it to whom, and where.
struct Ato {
    // jogo and sk are references and the Ato lives only as long as mostrar runs. Whatever Fx keeps
    // for later must therefore copy the points out of it, as the functions below do, and not
    // capture the Ato.
    Jogo& jogo;
    const Valor& sk;
    // Both are asked again whenever they are needed and answer nothing once he or the target is
    // gone; eu and la stay as they were at the start.
    PontoDeFx nele, alvo;  // his feet, and the middle of whom he aimed at
    Vec2 eu, la;
    double conjura, chega;  // ms until it begins, and until what flies there has arrived

    PontoDeFx mao() const { return acima(nele, MAO_PX); }
    static PontoDeFx acima(const PontoDeFx& onde, double px) {
        return [onde, px]() -> std::optional<Vec2> {
            const auto aqui = onde();
            return aqui ? std::optional(*aqui - Vec2(0, px)) : std::nullopt;
        };
    }
    // Counts round the place aimed at, not round the caster, with the radius in pixels. Fallen
    // monsters are left out.
    std::vector<Alvo> perto(double raio) const {
        std::vector<Alvo> r;
        for (const Alvo& m : jogo.monstros->mobs)
            if (m && !m->caido() && m->pos.distancia(la) <= raio) r.push_back(m);
        return r;
    }
};

// The ring is handed over at once but stays invisible until comeca has passed, then turns for
// v.ms. It ends early if its centre is gone.
void girar(const Ato& c, const Vestigio& v, std::vector<std::string> quadros, const PontoDeFx& onde,
           double comeca) {
    const double de = JS::agora() + comeca, ate = de + v.ms, raio = v.raio_m * METRO;
    Fx::roda(c.jogo,
             {.quadros = std::move(quadros),
              .quantos = [n = v.quantos] { return n; },
              .raios = {raio, raio * 0.45},
              .volta_ms = 1630,
              .escala = v.escala,
              .alfa = [de] { return JS::agora() < de ? 0.0 : 1.0; }},
             Ato::acima(onde, v.sobe), [onde, ate] { return JS::agora() < ate && onde(); });
}

// An illusion: it looks like him and does what he does.
class Copia : public Ator {
  public:
    // Takes on his place and pose right here, so that it is not seen for a moment at the origin.
    Copia(const Ator& dele, Vec2 ao_lado, double ms)
        : Ator(dele.cid()), dele_(dele), ao_lado_(ao_lado), ate_(JS::agora() + ms) {
        opacidade = 0.82;
        if (sprite()) sprite()->cor = {0.95, 0.85, 1.15};
        imitar();
    }
    // Goes when its time is up or when the one it imitates is gone.
    void ao_quadro(double) override { dele_&& JS::agora() < ate_ ? imitar() : liberar(); }

  private:
    void imitar() {
        posicao = dele_->posicao + ao_lado_, visivel = dele_->visivel;
        dir = dele_->dir;
        tocar(dele_->anim().substr(0, dele_->anim().find(':')));
    }

    const Ref<const Ator> dele_;
    const Vec2 ao_lado_;
    const double ate_;
};

void copiar(const Ato& c, const Ator& quem) {
    constexpr double ILUSAO_MS = 12000;  // those of a short fight
    for (const double lado : {-30, 30}) c.jogo.cena().objetos->criar<Copia>(quem, Vec2(lado, 8), ILUSAO_MS);
}

// From his hand to the one he aimed at, and on to whoever is nearest.
void saltar(const Ato& c) {
    constexpr double PULA_M = 5, ENTRE_MS = 110, VIVE_MS = 320;
    constexpr size_t ALVOS = 4;
    // Four leaps of at most 5 m cannot lead farther than 20 m from the goal, so nobody beyond that
    // needs to be looked at.
    auto restam = c.perto(ALVOS * PULA_M * METRO);
    PontoDeFx de = c.mao();
    Vec2 onde = c.la;
    for (size_t i = 0; i < ALVOS && !restam.empty(); ++i) {
        const auto m = std::ranges::min_element(
            restam, {}, [onde](const Alvo& outro) { return outro->pos.distancia(onde); });
        // The nearest is out of reach, so all the others are too and the chain ends. The first
        // leap is measured from the place aimed at: with no monster within 5 m of it, nothing is
        // drawn.
        if ((*m)->pos.distancia(onde) > PULA_M * METRO) return;
        const PontoDeFx nele = [m = *m] { return std::optional(m->meio()); };
        // The bolts start at 0, 110, 220 and 330 ms, so the chain is seen to run from one to the
        // next.
        Fx::raio(c.jogo, de, nele, VIVE_MS, static_cast<double>(i) * ENTRE_MS);
        onde = (*m)->pos, de = nele;
        // Nobody is struck twice. This comes after the lines that read m, because erasing makes it
        // invalid.
        restam.erase(m);
    }
}

void drenar(const Ato& c) {
    constexpr double DRENA_MS = 3000;
    if (!c.alvo()) return;
    // The thread holds for 3 s at most, and tears when either end is gone.
    Amarras::fio(c.jogo, c.alvo, c.mao(), [alvo = c.alvo, nele = c.nele, ate = JS::agora() + DRENA_MS] {
        return JS::agora() < ate && alvo() && nele();
    });
}

// His souls go for whoever is near.
void colher(const Ato& c) {
    constexpr double VOA_M = 9;
    // One soul for each monster near the goal, within 8 m if the skill names no radius.
    for (const Alvo& m : c.perto(JS::ou(c.sk["areaRadiusTiles"], 8.0) * METRO)) {
        const Vec2 de = c.eu - Vec2(0, MAO_PX), para = m->meio();
        // At 9 m a second, 4.5 m take 500 ms. The floor of 60 ms keeps the flight from having no
        // length when a monster stands on top of him.
        const double ms = std::max(60.0, de.distancia(para) / (VOA_M * METRO) * 1000);
        Fx::tocar(c.jogo, Fx::parte("FX_CUSTOM_BRUXO_ALMA_VOO", ""), de,
                  {.dur = ms,
                   .volta_em = 0,
                   .camada = FRENTE,
                   .ang = (para - de).angulo(),
                   .cada = trajeto(de, para, ms)});
    }
}

void prender(const Ato& c) {
    constexpr double PRENDE_MS = 2500;
    // One radius serves both for the picture and for choosing who is chained, so the two agree.
    const double raio = JS::ou(c.sk["areaRadiusTiles"], 3.0) * METRO;
    Amarras::grilhoes(c.jogo, c.la, raio, PRENDE_MS, c.perto(raio));
}

void voar(OpcoesDeFx& o, const Vestigio& v, Vec2 de, Vec2 caminho) {
    // With 1000 ms in the table, 5 m take 500 ms. The floor covers a skill aimed at his own feet,
    // where the way has no length.
    o.dur = std::max(60.0, v.ms * caminho.comprimento() / (10 * METRO)), o.some = 0;
    o.ang = caminho.angulo();
    o.cada = trajeto(de - Vec2(0, v.sobe), de - Vec2(0, v.sobe) + caminho, o.dur);
}

void cair(OpcoesDeFx& o, Vec2 onde) {
    // The picture points the way it falls, which is the offset of its start reversed. The time of
    // the fall is o.dur, so that has to be set before this is called.
    o.some = 0, o.ang = (-DO_CEU).angulo(), o.camada = FRENTE;
    o.cada = queda(onde + DO_CEU, onde, o.dur);
}

void mostrar_um(const Ato& c, const Vestigio& v) {
    const auto quadros = v.quadros.starts_with("FX_") ? Fx::parte(v.quadros, "") : Fx::nomes(c.sk[v.quadros]);
    const bool la = v.onde == LA || v.onde == MIRA, voa = v.como == VOA || v.como == CAI;
    // What is shown at the aim during casting starts at once. What stands at the goal waits for
    // the flight to arrive; the rest, fliers included, starts when casting ends. Casting 400 ms
    // with a flight of 500 puts something on the ground at 900.
    const double comeca = v.onde == MIRA ? 0 : la && !voa ? c.chega : c.conjura, raio = v.raio_m * METRO;
    const Vec2 onde = la ? c.la : v.onde == AQUI ? c.eu + AO_LADO : c.eu;
    // Rings have their own routine, which needs a centre to ask for: his feet as he moves, or a
    // fixed place wrapped as one.
    if (v.como == GIRA)
        return girar(
            c, v, quadros, v.onde == NELE ? c.nele : [onde] { return std::optional(onde); }, comeca);
    OpcoesDeFx o{.ms = QUADRO_MS,
                 .dur = v.ms,
                 .volta_em = 0,
                 .atraso = comeca,
                 .some = SOME_MS,
                 .desloca = {0, -v.sobe},
                 .camada = v.camada,
                 .escala = v.escala,
                 .alfa = v.alfa};
    // What is with him follows him and ends with him.
    if (v.onde == NELE) o.segue = c.nele, o.fica = false;
    if (v.como == SO || v.como == FILA) o.raio = raio;
    if (v.fica) o.volta_em = -1;
    if (v.como == CHOVE) o.volta_em = -1, o.some = 0;
    if (v.como == CAI) cair(o, onde);
    // All copies share o, so a way of showing that needs its own value for each copy sets it again
    // on every round.
    for (int k = 0; k < v.quantos; ++k) {
        Vec2 ao_lado;
        // The first stands at the far side of the ring and the rest follow at equal angles: with
        // five, every 72 degrees.
        if (v.como == RODA) ao_lado = no_chao(Vec2::do_angulo(2 * PI * k / v.quantos - PI / 2, raio));
        // Each sits in the middle of its own stretch: four of them lie at 1/8, 3/8, 5/8 and 7/8 of
        // the way from the goal back to him.
        if (v.como == FILA) ao_lado = (c.eu - c.la) * ((k + 0.5) / v.quantos);
        // The fan is centred on the goal: three fly at -5, 0 and 5 degrees, two at -2.5 and 2.5.
        // Turning keeps the length, so they all arrive together.
        if (v.como == VOA) voar(o, v, c.eu, (c.la - c.eu).girado((k - (v.quantos - 1) / 2.0) * ABRE));
        if (v.como == CHOVE) {
            // Spread evenly over the time: 34 in 7000 ms come about 206 ms apart.
            const double depois = k * v.ms / v.quantos;
            // em_volta puts number 0 in the centre, and the root in it keeps the others from
            // crowding there.
            ao_lado = no_chao(em_volta(k) * raio), o.atraso = comeca + depois;
            // What sticks gets the time that is left, so early and late ones vanish at the same
            // moment.
            o.dur = quadros.size() > 1 ? 0 : v.ms - depois;  // a single picture sticks in the ground
        }
        // Takes the y of the spot on the ground, without sobe, so that a thing held in the air
        // counts as standing where it belongs.
        if (la && !voa && v.camada == EM_PE) o.linha = onde.y + ao_lado.y;
        Fx::tocar(c.jogo, quadros, onde + ao_lado, o);
    }
}

auto os_dele(std::string_view perfil) {
    return TODOS | std::views::filter([perfil](const Vestigio& v) { return v.perfil == perfil; });
}

// How long the flight takes, from the skill's own speed if it is a projectile, otherwise from the
// table. A fall takes its fixed time, a flight grows with the distance, and a skill without either
// arrives at once. If several rows fly, the last one counts.
double voo_ms(const Valor& sk, double px) {
    if (sk["fxAt"].vista() == "projectile")
        return px / (JS::ou(sk["fxProjectileSpeed"], 10.0) * METRO) * 1000;
    double ms = 0;
    for (const Vestigio& v : os_dele(sk["combatProfile"].vista()))
        if (v.como == VOA || v.como == CAI) ms = v.como == CAI ? v.ms : v.ms * px / (10 * METRO);
    return ms;
}

}  // namespace

// Shows everything for one use of the skill and returns when the main picture is due: after
// casting for a projectile, whose flight begins then, and on arrival for the rest. It returns -1
// if a row has already shown the skill's effectFrames, so that a caller can tell the two cases
// apart.
double Vestigios::mostrar(Jogo& jogo, const Valor& sk, const Ator& quem, std::optional<Vec2> mira,
                          PontoDeFx alvo) {
    const std::string_view perfil = sk["combatProfile"].vista();
    const PontoDeFx nele = [q = Ref(quem)] { return q ? std::optional(q->posicao) : std::nullopt; };
    // Without an aim the goal is his own feet, and the flight then has no distance to cover.
    const Vec2 eu = quem.posicao, la = mira.value_or(eu);
    const double conjura = JS::ou(sk["castMs"], 0.0);
    const Ato c{jogo, sk, nele, std::move(alvo), eu, la, conjura, conjura + voo_ms(sk, eu.distancia(la))};
    if (perfil == "sosia") copiar(c, quem);
    if (perfil == "relampago") saltar(c);
    if (perfil == "bxDreno") drenar(c);
    if (perfil == "bxGrilhoes") prender(c);
    if (perfil == "bxColheita") colher(c);
    bool basta = false;
    // The loop does not stop at the first match, because a skill such as "poderAntigo" has an aura
    // in one row and a sword in another.
    for (const Vestigio& v : os_dele(perfil)) mostrar_um(c, v), basta |= v.quadros == "effectFrames";
    if (basta) return -1;
    return sk["fxAt"].vista() == "projectile" ? c.conjura : c.chega;
}
