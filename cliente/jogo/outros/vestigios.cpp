#include "cliente/jogo/outros/vestigios.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/jogo.h"
#include "comum/js.h"

namespace {

constexpr double METRO = 29, QUADRO_MS = 90, SOME_MS = 400;
constexpr double ACHATA = 0.6;         // a circle on the ground, seen from above
constexpr double ABRE = 5 * PI / 180;  // between two that fly side by side

enum class Como {
    SO,     // one, as wide as its radius
    RODA,   // in a ring
    GIRA,   // … that turns round him
    CHOVE,  // one after the other, anywhere in the circle
    FILA,   // one behind the other, from him to there
    VOA     // from him to there, in its time for each ten metres; several of them spread out
};
enum class Onde { NELE, AQUI, LA };

struct Vestigio {
    std::string_view perfil, quadros;  // a key of the skill's record, or the pictures' own name ("FX_…")
    Onde onde;                         // with him, beside where he stood, or where he aimed
    double ms;                         // as long as it works, without talents
    Como como = Como::SO;
    int quantos = 1;
    double raio_m = 0;
    double sobe = 0;  // px above the ground
    CamadaDeFx camada = CamadaDeFx::EM_PE;
    double alfa = 1, escala = 1;
};

using enum Como;
using enum Onde;
using enum CamadaDeFx;

constexpr Vestigio TODOS[] = {
    // crusader
    {"lancarEscudo", "fxEscudoFrames", LA, 830, VOA, 1, 0, 20},
    {"trovao", "fxPortadorFrames", NELE, 6000},
    {"egide", "fxBarreiraFrames", NELE, 6000, SO, 1, 0, 16},
    {"barreiraLaminas", "fxLaminaFrames", NELE, 7000, GIRA, 6, 1, 19},
    {"iraGladiador", "fxAuraFrames", NELE, 10000, SO, 1, 0, 0, ATRAS},
    {"armaduraViva", "fxArmaduraFrames", NELE, 10000},
    {"defensores", "fxEstatuaFrames", LA, 10000, RODA, 7, 4, 0, EM_PE, 1, 0.65},
    {"arsenalCelestial", "fxEspadaFrames", LA, 7000, CHOVE, 34, 4},
    // arcanist
    {"esferaGelo", "fxNevoaFrames", LA, 5000, SO, 1, 3, 0, CHAO, 0.35},
    {"lagrima", "fxPortalVermelhoFrames", AQUI, 20000, SO, 1, 0, 34, EM_PE, 1, 0.55},
    {"lagrima", "fxPortalAzulFrames", LA, 20000, SO, 1, 0, 34, EM_PE, 1, 0.55},
    // alchemist
    {"misturaAcida", "fxNevoaFrames", LA, 5000, SO, 1, 2.7, 0, EM_PE, 0.55},
    {"barreiraProtetora", "fxOrbitaFrenteFrames", NELE, 6000, SO, 1, 0, 9},
    {"elixirVida", "fxAuraFrames", NELE, 12000},
    {"poderAntigo", "fxAuraFrames", NELE, 12000},
    {"fazerPocoes", "fxChaoFrames", LA, 15000, RODA, 3, 1.8, 12, EM_PE, 1, 0.7},
    {"seloDistorcao", "fxPisoFrames", LA, 7000, FILA, 4, 1, 0, CHAO},
    // tamer
    {"flechaFantasma", "fxVooFrames", LA, 520, VOA, 1, 0, 20},
    {"tiroMultiplo", "fxVooFrames", LA, 500, VOA, 7, 0, 20, EM_PE, 1, 0.6},
    {"tempestadeFlechas", "effectFrames", NELE, 8000, SO, 1, 0, 0, EM_PE, 0.7},
    {"senhorCeus", "fxDragaoFrames", LA, 7000, SO, 1, 0, 140},
    // assassin
    {"saturacaoSombria", "effectFrames", NELE, 10000, SO, 1, 0, 0, ATRAS},
    {"cortaAlma", "effectFrames", LA, 5000, SO, 1, 0, 30},
    // berserker
    {"bkFuria", "FX_CUSTOM_BERSERK_FURIA_AURA", NELE, 10000, SO, 1, 0, 0, ATRAS},
    {"bkSede", "FX_CUSTOM_BERSERK_SEDE_AURA", NELE, 8000, SO, 1, 0, 0, ATRAS},
    // druid
    {"drRejuvenescer", "FX_CUSTOM_DRUIDA_AURA_FOLHAS", NELE, 8000, SO, 1, 0, 0, ATRAS},
    {"drFuria", "FX_CUSTOM_DRUIDA_FURIA_AURA", NELE, 12000, SO, 1, 0, 0, ATRAS},
    {"drCasca", "FX_CUSTOM_DRUIDA_CASCA_FRENTE", NELE, 8000, SO, 1, 0, 0, EM_PE, 0.5},
    // survivor
    {"svRede", "FX_CUSTOM_SOBREV_REDE_CHAO", LA, 3000, SO, 1, 2, 0, CHAO},
    {"svIsca", "FX_CUSTOM_SOBREV_ISCA_BALANCA", LA, 6000, SO, 1, 0, 34},
    // viper
    {"vbNevoa", "FX_CUSTOM_VIBORA_NEVOA", LA, 6000, SO, 1, 3, 0, CHAO, 0.75},
    {"vbSangueNegro", "FX_CUSTOM_VIBORA_SANGUE_AURA", NELE, 10000, SO, 1, 0, 37, EM_PE, 0.45},
};

// Always the same places: nobody needs luck for a picture.
Vec2 em_volta(int k) { return Vec2::do_angulo(k * 2.4, std::sqrt(std::fmod(k * 0.618, 1.0))); }
Vec2 no_chao(Vec2 v) { return {v.x, v.y * ACHATA}; }

void girar(Jogo& jogo, const Vestigio& v, std::vector<std::string> quadros, double comeca,
           const PontoDeFx& nele) {
    const double de = JS::agora() + comeca, ate = de + v.ms, raio = v.raio_m * METRO;
    Fx::roda(
        jogo,
        {.quadros = std::move(quadros),
         .quantos = [n = v.quantos] { return n; },
         .raios = {raio, raio * 0.45},
         .volta_ms = 1630,
         .alfa = [de] { return JS::agora() < de ? 0.0 : 1.0; }},
        [nele, sobe = v.sobe]() -> std::optional<Vec2> {
            const auto aqui = nele();
            return aqui ? std::optional(*aqui - Vec2(0, sobe)) : std::nullopt;
        },
        [nele, ate] { return JS::agora() < ate && nele(); });
}

// An illusion: it looks like him and does what he does.
class Copia : public Ator {
  public:
    Copia(const Ator& dele, Vec2 ao_lado, double ms)
        : Ator(dele.cid()), dele_(dele), ao_lado_(ao_lado), ate_(JS::agora() + ms) {
        opacidade = 0.82;
        if (sprite()) sprite()->cor = {0.95, 0.85, 1.15};
        imitar();
    }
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

void copiar(Jogo& jogo, const Ator& quem) {
    constexpr double ILUSAO_MS = 12000;  // those of a short fight
    for (const double lado : {-30, 30}) jogo.cena().objetos->criar<Copia>(quem, Vec2(lado, 8), ILUSAO_MS);
}

void voar(OpcoesDeFx& o, const Vestigio& v, Vec2 de, Vec2 caminho) {
    o.dur = std::max(60.0, v.ms * caminho.comprimento() / (10 * METRO)), o.some = 0;
    o.ang = caminho.angulo();
    o.cada = [de = de - Vec2(0, v.sobe), caminho, ms = o.dur](Visual& s, double t) {
        s.posicao = de + caminho * std::min(1.0, t / ms);
    };
}

void mostrar_um(Jogo& jogo, const Valor& sk, const Vestigio& v, const PontoDeFx& nele, Vec2 eu, Vec2 la) {
    const auto quadros = v.quadros.starts_with("FX_") ? Fx::parte(v.quadros, "") : Fx::nomes(sk[v.quadros]);
    const double comeca = JS::ou(sk["castMs"], 0.0), raio = v.raio_m * METRO;
    if (v.como == GIRA) return girar(jogo, v, quadros, comeca, nele);
    OpcoesDeFx o{.ms = QUADRO_MS,
                 .dur = v.ms,
                 .volta_em = 0,
                 .atraso = comeca,
                 .some = SOME_MS,
                 .desloca = {0, -v.sobe},
                 .camada = v.camada,
                 .escala = v.escala,
                 .alfa = v.alfa};
    if (v.onde == NELE) o.segue = nele, o.fica = false;
    if (v.como == SO || v.como == FILA) o.raio = raio;
    if (v.como == CHOVE) o.dur = 0, o.volta_em = -1, o.some = 0;
    for (int k = 0; k < v.quantos; ++k) {
        Vec2 ao_lado;
        if (v.como == RODA) ao_lado = no_chao(Vec2::do_angulo(2 * PI * k / v.quantos - PI / 2, raio));
        if (v.como == FILA) ao_lado = (eu - la) * ((k + 0.5) / v.quantos);
        if (v.como == VOA) voar(o, v, eu, (la - eu).girado((k - (v.quantos - 1) / 2.0) * ABRE));
        if (v.como == CHOVE) ao_lado = no_chao(em_volta(k) * raio), o.atraso = comeca + k * v.ms / v.quantos;
        if (v.onde == LA && v.como != VOA && v.camada == EM_PE) o.linha = la.y + ao_lado.y;
        Fx::tocar(jogo, quadros, la + ao_lado, o);
    }
}

}  // namespace

void Vestigios::mostrar(Jogo& jogo, const Valor& sk, const Ator& quem, std::optional<Vec2> mira) {
    const std::string_view perfil = sk["combatProfile"].vista();
    if (perfil == "sosia") copiar(jogo, quem);
    const PontoDeFx nele = [q = Ref(quem)] { return q ? std::optional(q->posicao) : std::nullopt; };
    const Vec2 eu = quem.posicao, ao_lado((quem.dir == "left" ? -1.2 : 1.2) * METRO, 4);
    const auto lugar = [&](Onde onde) {
        if (onde == LA) return mira.value_or(eu);
        return onde == AQUI ? eu + ao_lado : eu;
    };
    for (const Vestigio& v : TODOS)
        if (v.perfil == perfil) mostrar_um(jogo, sk, v, nele, eu, lugar(v.onde));
}
