/*
 * Draws a ship from sheets cut by kind and facing, and makes the water answer it with foam, rings
 * and a rocking hull. The owner reports facing, sailing and speed through mostrar; ao_quadro then
 * rocks the hull and either sends out rings at rest or has onda drop foam by the distance covered.
 * Frames and mast heights are shared by all ships of a kind, while age, facing and wake belong to
 * the single ship. Sinking is final: after afundar, later calls no longer change the animation,
 * and the ship frees itself.
 */
#include "cliente/jogo/barcos/navio.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <map>
#include <memory>

#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double PIXEL = 2;                      // of the water, as it is drawn everywhere
constexpr double ESPUMA_S = 1.7, ESPUMA_PX = 9;  // how long foam lasts, and how far apart it falls
constexpr double SALTO_PX = 200;  // nobody sails so far in a frame
constexpr double LINHA_DA_AGUA = 5;  // below its point
constexpr double SUMIR_S = 0.8;
constexpr Vec2 DE_CIMA(1, 0.6);  // what lies north and south looks shorter
constexpr double PROA = 0.36, BORDA_DO_CASCO = 0.2;  // parts of its length

constexpr Cor ESPUMA = "#e9f7ff", AGUA_CLARA = "#8fd0ef";

// What the water does round a ship.
struct Agua {
    // With this one off the hull lies still and no new ring or foam starts, whatever the inner
    // switches say.
    bool ativo = true;
    struct Rastro {
        bool ativo = true;
        double alfa = 0.85;
        void campos(auto&& f) { f("ativo", ativo), f.ou("alfa", alfa); }
    } rastro;
    struct Balanco {
        bool ativo = true;
        // The period is that of a hull 100 long, amp is in pixels, and navegando is the factor on
        // amp while under sail.
        double periodo_ms = 3200, amp = 2, navegando = 0.6;
        void campos(auto&& f) {
            f("ativo", ativo), f.ou("periodoMs", periodo_ms), f.ou("amp", amp), f.ou("navegando", navegando);
        }
    } balanco;
    struct Ondas {
        bool ativo = true;
        double vida_ms = 1100, alfa = 0.7;
        void campos(auto&& f) { f("ativo", ativo), f.ou("vidaMs", vida_ms), f.ou("alfa", alfa); }
    } ondas;
    void campos(auto&& f) {
        f("ativo", ativo), f("rastroFx", rastro), f("balanco", balanco), f("ondas", ondas);
    }
};
const Agua& agua() { return ajustes<Agua>("game", "barcos3", "agua"); }

// Each facing in each sheet is a row of its own, in the order of the table.
std::vector<Textura> fileira(const Valor& t, const Valor& folha, int rumo) {
    // The row is the place of the facing's name in `dirs`; a name that is not listed there keeps
    // its index in RUMOS. With 6 frames to a row, row 2 starts at frame 12.
    const auto dirs = dados().obter("game")["barcos3"]["dirs"].elementos();
    const auto linha = std::ranges::find(dirs, RegrasBarcos::RUMOS[static_cast<size_t>(rumo)], &Valor::vista);
    if (linha != dirs.end()) rumo = static_cast<int>(linha - dirs.begin());
    const Textura figura = textura(folha["image"].vista());
    if (!figura) return {};
    const double quadro = JS::ou(t["quadro"], 96);
    const int w = static_cast<int>(JS::ou(t["fw"], quadro)), h = static_cast<int>(JS::ou(t["fh"], quadro));
    const int n = static_cast<int>(folha["quadros"].inteiro(1));
    return cortar_folha(figura, w, h, n, rumo * n);
}

// Cut once for all ships of a kind.
std::shared_ptr<const Quadros> quadros_de(const std::string& tipo) {
    static std::map<std::string, std::shared_ptr<const Quadros>> guardados;
    auto& q = guardados[tipo];
    if (q) return q;
    const Valor t = Navio::dados_de(tipo);
    Quadros todos;
    for (const auto& [folha, como] : t["folhas"].itens()) {
        // A sheet without a picture leaves no animation behind, so atirar and afundar have to look
        // at what tocar returns.
        if (!textura(como["image"].vista())) continue;
        const std::string nome(folha);
        const double ritmo = nome == "navegando" ? 8 : nome == "parado" ? 4 : nome == "atirando" ? 9 : 6;
        // Keys look like "navegando:3", and animacao builds the same string; the two must change
        // together. What is not marked as repeating runs once, which mostrar and afundar count on
        // to notice the end of a broadside or a sinking.
        for (int r = 0; r < static_cast<int>(RegrasBarcos::RUMOS.size()); ++r)
            todos[nome + ":" + std::to_string(r)] = {.quadros = fileira(t, como, r),
                                                     .por_segundo = ritmo,
                                                     .repete = nome == "navegando" || nome == "parado"};
    }
    // An empty set is handed out but not stored, so the next ship of this kind tries its pictures
    // again.
    if (todos.empty()) return std::make_shared<const Quadros>();
    return q = std::make_shared<const Quadros>(std::move(todos));
}

// So many of its own pixels the tallest of its masts, of any facing, reach above its point.
double mastros_de(const std::string& tipo) {
    static std::map<std::string, double> guardados;
    if (const auto g = guardados.find(tipo); g != guardados.end()) return g->second;
    const Valor t = Navio::dados_de(tipo);
    const int alto = static_cast<int>(JS::ou(t["fh"], JS::ou(t["quadro"], 96)));
    // Facings lie below one another, so y % alto is the height inside a frame. The scan keeps the
    // smallest such y with a pixel that is not fully transparent, and skips rows that could not
    // beat it. With frames 96 high, the origin at 0.5 and the first pixel in row 10, the result is
    // 48 - 10 = 38.
    int topo = alto;
    if (const auto folha = imagem_do_pacote(t["folhas"]["navegando"]["image"].vista()))
        for (int y = 0; y < folha->altura(); ++y)
            for (int x = 0; x < folha->largura() && y % alto < topo; ++x)
                if (folha->em(x, y).a) topo = y % alto;
    return guardados[tipo] = t["origem"][1].real(0.5) * alto - topo;
}

// Snaps the corner to the grid of the water's pixels: x = 7.3 becomes 8. Only the width can vary,
// the height stays one such pixel.
Ret ponto(Vec2 onde, double largura = PIXEL) {
    return {std::round(onde.x / PIXEL) * PIXEL, std::round(onde.y / PIXEL) * PIXEL, largura, PIXEL};
}

}  // namespace

// The foam that a hull leaves behind it. It stays where it fell while the ship goes on.
class Navio::Esteira : public Visual {
  public:
    Esteira() { ordem = -1; }  // in the water, under everything that floats

    void ao_quadro(double dt) override {
        for (Floco& f : flocos_) f.idade += dt;
        while (!flocos_.empty() && flocos_.front().idade > ESPUMA_S) flocos_.pop_front();
        // The ring's progress runs from 0 to 1 within vida_ms, and 1 means that there is no ring
        // to draw.
        anel_ = std::min(1.0, anel_ + dt * 1000 / agua().ondas.vida_ms);
    }
    // It spreads from both sides of the stern, and the rudder stirs the water between them.
    void cair(Vec2 popa, Vec2 frente, double meia, double forca) {
        // Steps of the golden ratio, cut to their fraction, give 0.618, 0.236, 0.854 and so on:
        // scattered evenly, without a random generator.
        const auto acaso = [this] { return std::fmod(++vez_ * 0.6180339887, 1.0); };
        const Vec2 lado = frente.ao_lado() * DE_CIMA;
        for (const double l : {-1.0, 1.0})
            flocos_.push_back({popa + lado * (l * meia * (0.8 + 0.4 * acaso())), lado * (l * (8 + 10 * acaso()) * forca),
                               forca, 0.3 * acaso()});
        // Two more pieces fall between the sides, set back by up to one foam step so that separate
        // drops join into a trail.
        for (int i = 0; i < 2; ++i)
            flocos_.push_back({popa + lado * (meia * (1.6 * acaso() - 0.8)) - frente * (ESPUMA_PX * acaso()),
                               lado * (6 * acaso() - 3), forca * 0.9, 0.5 * acaso()});
    }
    // A ring that runs out from the hull.
    void anel(double raio) {
        if (agua().ativo && agua().ondas.ativo) anel_ = 0, raio_ = raio;
    }

    void desenhar(Pintor& p) override {
        // Foam is kept in world coordinates but drawn from the ship's own point, so that point is
        // taken off again; without this the wake would travel with the ship.
        const Vec2 aqui = posicao_global();
        for (const Floco& f : flocos_) {
            const double resta = 1 - f.idade / ESPUMA_S;
            // Pieces start with different ages, so a spent one can wait in the queue behind a
            // younger one and must be skipped here.
            if (resta <= 0) continue;
            const Vec2 onde = f.onde + f.vai * f.idade - aqui;
            p.ret(ponto(onde, resta > 0.6 ? 3 * PIXEL : 2 * PIXEL),
                  (resta > 0.45 ? ESPUMA : AGUA_CLARA)
                      .com_alfa(agua().rastro.alfa * resta * std::min(1.0, f.forca)));
        }
        if (anel_ >= 1) return;
        // The ring grows from 0.7 to 1.2 of its radius while it fades, flattened to half its
        // height. Every fourth of the 22 points is left out, which breaks the line.
        const double r = raio_ * (0.7 + 0.5 * anel_);
        for (int i = 0; i < 22; ++i) {
            const Vec2 d = Vec2::do_angulo(2 * PI * i / 22 + 0.1, r);
            if (i % 4)
                p.ret(ponto({d.x, d.y * 0.5}, 2 * PIXEL),
                      AGUA_CLARA.com_alfa(agua().ondas.alfa * (1 - anel_)));
        }
    }

  private:
    struct Floco {
        Vec2 onde, vai;
        double forca, idade;
    };
    std::deque<Floco> flocos_;
    unsigned vez_ = 0;
    double anel_ = 1, raio_ = 0;
};

Valor Navio::dados_de(std::string_view tipo) {
    const Valor barcos = dados().obter("game")["barcos3"], &t = barcos["tipos"][tipo],
                &visual = barcos["visuais"][t["visual"].vista()];
    // Without a look of its own, or with looks switched off, the plain record is the answer.
    if (!t.eh_dic() || !visual.eh_dic() || !barcos["visualLigado"].logico(true)) return t;
    const Valor r = t.clonar();
    for (const auto& [k, v] : visual.itens())
        if (k != "nome" && k != "pacote") r.por(k, v);
    // Merged last, so the kind's own adjustments win over the look it shares with others.
    r.fundir(t["visualAjuste"]);
    return r;
}

// From one sheet alone: a window that shows all kinds of ships has no time to read the others.
Textura Navio::retrato(std::string_view tipo, std::string_view dir) {
    const Valor t = dados_de(tipo);
    const auto parado = fileira(t, t["folhas"]["parado"], RegrasBarcos::rumo(dir));
    return parado.empty() ? Textura() : parado.front();
}

// The member tipo is declared before the sprite and so is filled first; the parameter has been
// moved from by then. The starting age comes from the kind's name, 0 to 99 seconds, so different
// kinds seldom rock in step.
Navio::Navio(std::string tipo_)
    : tipo(std::move(tipo_)),
      casco_(criar<SpriteAnimado>(quadros_de(tipo))),
      esteira_(criar<Esteira>()),
      idade_(static_cast<double>(std::hash<std::string>()(tipo) % 100)) {
    const Valor t = dados_de(tipo);
    const double k = t["escala"].real(1) * t["pixel"].real(1);
    casco_.ancora = {t["origem"][0].real(0.5), t["origem"][1].real(0.5)};
    casco_.escala = {k, k};
    firme = true;
    // corpo[0] counts as half the length: 40 at scale 1 makes 80. Rocking, rings and foam are all
    // measured from this.
    comprido_ = t["corpo"][0].real(40) * t["escala"].real(1) * 2;
    altura_ = mastros_de(tipo) * k;
    casco_.tocar(animacao("parado"));
}

std::string Navio::animacao(const char* qual) const { return std::string(qual) + ":" + std::to_string(rumo_); }

void Navio::mostrar(std::string_view dir, bool navegando, double px_por_s) {
    if (afunda_) return;
    const int rumo = RegrasBarcos::rumo(dir);
    // A ship that has just stopped sends out one ring. This has to compare with the old navega_,
    // before it is overwritten below.
    if (navega_ && !navegando) esteira_.anel(comprido_ * 0.5);
    const bool mudou = rumo != rumo_ || navega_ != navegando;
    rumo_ = rumo, navega_ = navegando, px_por_s_ = px_por_s;
    // A broadside plays to its end even if the ship turns meanwhile. The new facing is already
    // stored, and atira_ stays set, so the first call after the end gets past the next test and
    // picks the right animation.
    if (atira_ && casco_.tocando()) return;
    if (!mudou && !atira_) return;
    atira_ = false;
    // The sails go on beating while it turns.
    casco_.tocar(animacao(navegando ? "navegando" : "parado"), mudou ? casco_.quadro() : 0);
}

// Without a sheet for it atira_ stays false, and mostrar goes on as if nothing had been fired.
void Navio::atirar() { atira_ = !afunda_ && casco_.tocar(animacao("atirando")); }

void Navio::afundar() {
    // A second call must not restart the sinking or connect to its end twice.
    if (std::exchange(afunda_, true)) return;
    esteira_.anel(comprido_ * 0.6);
    if (!casco_.tocar(animacao("afundando"))) return liberar();
    casco_.terminou.ligar(vida(), [this] {
        transicao(*this).ate(opacidade, 0, SUMIR_S).chamar([this] { liberar(); });
    });
}

void Navio::ao_quadro(double dt) {
    idade_ += dt;
    // Large hulls rock slower, and every hull lies calmer under sail.
    const Agua::Balanco& b = agua().balanco;
    // The period grows with the root of the length: with 3200 ms, a hull of 100 takes 3.2 s and
    // one of 400 takes 6.4 s.
    const double periodo = b.periodo_ms / 1000 * std::sqrt(comprido_ / 100),
                 amp = afunda_ || !b.ativo || !agua().ativo ? 0
                       : navega_                            ? b.amp * b.navegando
                                                            : b.amp;
    // Only the sprite moves, in whole pixels; the ship's own point stays where it is for distances
    // and foam.
    casco_.posicao.y = std::round(std::sin(idade_ * 2 * PI / periodo) * amp);
    if (!navega_ || px_por_s_ <= 0) {
        if (idade_ > marola_em_ && !afunda_) {
            marola_em_ = idade_ + periodo;
            esteira_.anel(comprido_ * 0.42);
        }
        return;
    }
    // Pushed ahead all the time while under way, so the first ring at rest comes a full period
    // after the one that mostrar makes on stopping.
    marola_em_ = idade_ + periodo;
    onda();
}

void Navio::onda() {
    if (!agua().ativo || !agua().rastro.ativo) return;
    const Vec2 frente = Vec2::do_angulo(RegrasBarcos::angulo(RegrasBarcos::RUMOS[static_cast<size_t>(rumo_)]));
    const Vec2 aqui = posicao_global();
    // The first time, or after a jump of more than SALTO_PX, the trail starts afresh here instead
    // of being drawn across the gap.
    if (!caiu_em_ || caiu_em_->distancia(aqui) > SALTO_PX) caiu_em_ = aqui;
    // All along the way: a slow frame takes a ship far.
    for (double falta; (falta = caiu_em_->distancia(aqui)) >= ESPUMA_PX;) {
        *caiu_em_ += (aqui - *caiu_em_) * (ESPUMA_PX / falta);
        // The stern lies 0.36 of the length behind the point, foreshortened like everything else
        // on the water.
        const Vec2 popa = *caiu_em_ - frente * DE_CIMA * (comprido_ * PROA) + Vec2(0, LINHA_DA_AGUA);
        // Strength follows speed within limits: 190 px/s gives 0.95, and anything below 100 gives
        // 0.5.
        esteira_.cair(popa, frente, comprido_ * BORDA_DO_CASCO * 0.5, std::clamp(px_por_s_ / 200, 0.5, 1.2));
    }
}
