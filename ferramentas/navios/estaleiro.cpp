/*
 * Builds a ship out of small cubes from a handful of measures, then looks at it along one slanted
 * ray per pixel to make a picture for one heading and one moment. retratar runs the whole chain:
 * Estaleiro fills a Bloco while it is constructed, Camera turns each pixel into a Vista, and a
 * last pass picks colours and darkens outlines. Ship axes are u towards the bow, v across and w up
 * from the keel; ground axes are x to the right, y towards the viewer and z up from the water.
 * Parts written later replace earlier ones, so the order of building matters.
 */
#include "ferramentas/navios/estaleiro.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "ferramentas/base/paleta.h"

namespace {

constexpr double GRAO = 0.5;                    // edge of a cube
constexpr double DEITADO = 0.72, EM_PE = 0.78;  // how long ground and height look from above
constexpr double PE = 0.64;                     // where the hull's middle stands in the picture's height
// Points towards the light in ground axes: from the left, a little from the viewer's side, mostly
// from above. Its length is about 1, so the product with a unit normal is a cosine.
constexpr std::array<double, 3> LUZ = {-0.52, 0.28, 0.81};

// VAZIO must stay 0 and first: a default Cubo or Vista counts as empty through it.
enum Materia : uint8_t {
    VAZIO,
    CASCO,
    FAIXA,
    CONVES,
    BORDA,
    MASTRO,
    VELA,
    LISTRA,
    CORDA,
    BANDEIRA,
    FERRO,
    CARGA,
    REDE,
    FUMACA,
    TELHA
};

struct Cubo {
    uint8_t materia = VAZIO;
    int8_t fino = 0;  // a thin thing's own normal along the ship, in 1/100; 0: the cubes around tell
    // The same across the ship. The cubes around are asked only when both parts are 0; int8_t
    // limits each to 1.27.
    int8_t fino_v = 0;
    int8_t tom = 0;  // lighter or darker than the light makes it
};

// Serves for ground and ship axes alike; Camera::no_navio turns the first into the second.
struct Vetor {
    double x, y, z;
};

// The ship as cubes, with its own axes.
class Bloco {
  public:
    // u and v are centred on 0 while w starts at 0. A half length of 26 gives 2 * 26 / 0.5 + 1 =
    // 105 cubes. cubos_ is sized from the counts, so it has to be declared after them.
    Bloco(double meio_u, double meio_v, double alto)
        : nu_(static_cast<int>(2 * meio_u / GRAO) + 1),
          nv_(static_cast<int>(2 * meio_v / GRAO) + 1),
          nw_(static_cast<int>(alto / GRAO) + 1),
          meio_u_(meio_u),
          meio_v_(meio_v),
          cubos_(static_cast<size_t>(nu_) * nv_ * nw_) {}

    // Outside the block everything reads as empty, so rays and neighbour probes may run past its
    // edges.
    Cubo ler(double u, double v, double w) const {
        const int i = indice(u + meio_u_), j = indice(v + meio_v_), k = indice(w);
        return dentro(i, j, k) ? cubos_[lugar(i, j, k)] : Cubo{};
    }
    bool cheio(double u, double v, double w) const { return ler(u, v, w).materia != VAZIO; }
    double topo() const { return nw_ * GRAO; }

    // Fills every cube of the box for which f gives one that is not empty.
    template <class F>
    void encher(double u0, double u1, double v0, double v1, double w0, double w1, F f) {
        // The box is clipped to the block, so whatever sticks out is cut off silently. The cube
        // that holds the upper bound is included.
        for (int i = std::max(0, indice(u0 + meio_u_)); i <= std::min(nu_ - 1, indice(u1 + meio_u_)); ++i)
            for (int j = std::max(0, indice(v0 + meio_v_)); j <= std::min(nv_ - 1, indice(v1 + meio_v_)); ++j)
                for (int k = std::max(0, indice(w0)); k <= std::min(nw_ - 1, indice(w1)); ++k) {
                    // f is asked about the middle of the cube, in ship axes.
                    const Cubo c =
                        f((i + 0.5) * GRAO - meio_u_, (j + 0.5) * GRAO - meio_v_, (k + 0.5) * GRAO);
                    // An empty answer leaves the old cube standing: a shape can cover earlier work
                    // but not carve it away.
                    if (c.materia != VAZIO) cubos_[lugar(i, j, k)] = c;
                }
    }
    // Takes one cube off the upper bounds because encher includes the last one: from -0.5 to 0.5
    // fills two cubes, not three.
    void caixa(double u0, double u1, double v0, double v1, double w0, double w1, Cubo c) {
        encher(u0, u1 - GRAO, v0, v1 - GRAO, w0, w1 - GRAO, [&](double, double, double) { return c; });
    }

  private:
    // floor sends places just below 0 to index -1, which dentro refuses; a cast would fold them
    // into the first cube.
    static int indice(double x) { return static_cast<int>(std::floor(x / GRAO)); }
    bool dentro(int i, int j, int k) const {
        return i >= 0 && j >= 0 && k >= 0 && i < nu_ && j < nv_ && k < nw_;
    }
    // Height runs fastest, so the innermost loop of encher walks through memory in order.
    size_t lugar(int i, int j, int k) const { return (static_cast<size_t>(i) * nv_ + j) * nw_ + k; }

    int nu_, nv_, nw_;
    double meio_u_, meio_v_;
    std::vector<Cubo> cubos_;
};

// No normal of its own, so the light on it comes from the shape around it.
Cubo de(Materia m, int tom = 0) { return {m, 0, 0, static_cast<int8_t>(tom)}; }

// All the building happens in the constructor. At `obra` 1 there are only ribs and keel, at 3 the
// finished ship, at other values hull and bare masts. pronto() moves the block out and may
// therefore be called just on an object that is being given up.
class Estaleiro {
  public:
    // Yards and booms are swung so that the wind, and the player, get to see the sails on every heading.
    Estaleiro(const Navio& n, const Momento& m, double rumo)
        : n_(n),
          m_(m),
          vergas_(0.6 * (std::sin(2 * rumo * std::numbers::pi / 180) < -0.1 ? -1 : 1)),
          retranca_(0.75 * std::abs(std::sin(rumo * std::numbers::pi / 180))),
          b_(n.comprimento / 2 + 12, std::max(n.meia_boca + 12, maior_verga(n) + 4), altura(n)) {
        casco();
        if (m.obra == 1) return;
        if (m.obra == 3 && n.castelo > 0) castelo();
        if (m.obra == 3) coisas();
        // After the castle, so that a mast standing inside it shows through the roof: the
        // galleon's third one at u = -16 lies behind the castle's front at -12.6.
        for (const Mastro& x : n.mastros) mastro(x);
        // Guns come last so that their smoke covers hull and sails.
        if (m.obra == 3) canhoes();
    }
    Bloco pronto() && { return std::move(b_); }

  private:
    // Gives the block enough breadth for the swung yards; 0 for a ship without masts.
    static double maior_verga(const Navio& n) {
        double v = 0;
        for (const Mastro& m : n.mastros) v = std::max(v, m.verga);
        return v;
    }
    // Leaves six units above the tallest mast, of which the pennant takes three.
    static double altura(const Navio& n) {
        double h = n.costado + n.popa + n.castelo + 8;
        for (const Mastro& m : n.mastros) h = std::max(h, m.altura + 6);
        return h;
    }

    // Half the breadth at a place along the ship and a height; below 0 outside.
    double meia(double u, double w) const {
        // 1 at the keel, 0 from the side's full height up. It shortens the keel by 14 % at the bow
        // and 6 % at the stern, so both ends lean outwards.
        const double recuo = (1 - std::clamp(w / n_.costado, 0.0, 1.0));
        const double s = u / (n_.comprimento / 2);
        const double frente = s / (1 - 0.14 * recuo), tras = -s / (1 - 0.06 * recuo);
        if (frente > 1 || tras > 1) return -1;
        // The bow closes to a point, while the stern keeps 58 % of the breadth. Each power gets a
        // base of at least 0, as a negative one with such an exponent would give NaN.
        const double largo = s > 0 ? 1 - std::pow(frente, 2.4) : 1 - 0.42 * std::pow(tras, 3.0);
        // At the keel 72 % of the breadth is left; the root makes the hull swell quickly just
        // above it.
        return n_.meia_boca * largo * (0.72 + 0.28 * std::sqrt(std::clamp(w / n_.costado, 0.0, 1.0)));
    }
    // The rail lies at `costado` amidships and climbs towards both ends, by the whole of `proa` at
    // the bow and of `popa` at the stern.
    double borda(double u) const {
        const double s = u / (n_.comprimento / 2);
        return n_.costado + (s > 0 ? n_.proa * std::pow(s, 2.2) : n_.popa * std::pow(-s, 2.0));
    }
    double conves(double u) const { return borda(u) - 2.2; }

    void casco() {
        const double l = n_.comprimento / 2;
        b_.encher(-l, l, -n_.meia_boca, n_.meia_boca, 0, n_.costado + std::max(n_.popa, n_.proa) + 1,
                  [&](double u, double v, double w) -> Cubo {
                      const double topo = borda(u), x = meia(u, w), lado = std::abs(v);
                      // meia's -1 beyond the ends fails here as well, since lado is never below 0.
                      if (w > topo || lado > x) return {};
                      // A wall is about two cubes thick; the tip of the bow and the flat stern
                      // count as wall over their whole breadth.
                      const bool parede = lado > x - 1.1 || u > l * 0.93 || u < -l + 1.1;
                      if (m_.obra == 1) {  // ribs on a keel
                          // The 100 keeps the argument positive. fmod keeps the sign of u, so
                          // behind the middle every place would pass as a rib; this way they are
                          // one unit wide, four apart.
                          const bool costela = std::fmod(u + 100, 4.0) < 1.0;
                          if (w < 1 && lado < 1) return de(CASCO, -1);
                          return parede && (costela || w > topo - 0.8) ? de(CONVES, 1) : Cubo{};
                      }
                      // Open above the deck, solid below it.
                      if (!parede && w > conves(u)) return {};
                      if (!parede) return de(CONVES, std::fmod(lado + 100, 2.5) < 0.5 ? -1 : 0);
                      // From the top down: the rail, then the painted strip of 1.5 units on a
                      // finished ship, then planks with a dark seam every 2.5.
                      if (w > topo - 0.9) return de(BORDA);
                      if (w > topo - 2.4 && m_.obra == 3) return de(FAIXA);
                      return de(CASCO, std::fmod(w, 2.5) < 0.5 ? -1 : 0);
                  });
        if (m_.obra != 3 || n_.mastros.size() < 2) return;
        // Fourteen short boxes, each a little higher than the last, starting one unit inside the
        // bow so that no gap shows.
        for (double k = 0; k < 7; k += GRAO) {  // bowsprit
            const double w = borda(l) - 0.8 + k * 0.45;
            b_.caixa(l - 1 + k, l - 0.5 + k, -0.5, 0.5, w, w + 1, de(MASTRO));
        }
    }

    void castelo() {
        const double l = n_.comprimento / 2, u1 = -l * 0.45;
        b_.encher(-l, u1, -n_.meia_boca, n_.meia_boca, n_.costado - 1, n_.costado + n_.popa + n_.castelo + 2,
                  [&](double u, double v, double w) -> Cubo {
                      // The roof is level, its height taken at the front wall, whereas the foot
                      // follows the rising deck.
                      const double base = conves(u), teto = borda(u1) + n_.castelo,
                                   x = meia(u, n_.costado) - 0.4;
                      const double lado = std::abs(v);
                      if (w < base || lado > x || w > teto + 1.4) return {};
                      const bool beira = lado > x - 0.9 || u < -l + 1 || u > u1 - 0.9;
                      // Above the roof only its edge is filled, as a parapet 1.4 high.
                      if (w > teto) return beira ? de(BORDA) : Cubo{};
                      if (w > teto - 0.6) return de(CONVES, std::fmod(lado, 2.5) < 0.5 ? -1 : 0);
                      // One row of windows, 1.3 wide every 3 units. They are counted across the
                      // ship on the stern wall and along it elsewhere.
                      const bool janela = beira && w > teto - 3.4 && w < teto - 1.6 &&
                                          std::fmod((u < -l + 1.6 ? v : u) + 100, 3.0) < 1.3;
                      return janela ? de(BANDEIRA, 2) : de(FAIXA, -1);
                  });
    }

    void coisas() {
        const double l = n_.comprimento / 2;
        if (n_.remos) {
            for (double u : {-4.0, 3.0})
                b_.caixa(u, u + 1.6, -meia(u, 2) + 1, meia(u, 2) - 1, 1.6, 2.4, de(BORDA));
            // `velas` also tells whether a rowing boat moves: without it the oars stick straight
            // out.
            const double giro = m_.velas ? 3.0 * std::sin(2 * std::numbers::pi * m_.fase) : 0;
            for (int s : {-1, 1})
                for (double k = 0; k < 9; k += GRAO) {
                    // The swing grows with k, so the inner end stays in place while the blade
                    // sweeps up to 3 units; the oar also slopes down towards the water.
                    const double u = giro * k / 9, v = s * (n_.meia_boca - 1.5 + k), w = 3.6 - k * 0.38;
                    const double pa = k > 6.5 ? 1.4 : 0.5;
                    b_.caixa(u - pa / 2, u + pa / 2, v, v + GRAO, std::max(0.0, w), std::max(0.5, w + 0.5),
                             de(MASTRO));
                }
        }
        if (n_.carga)
            for (int k = 0; k < 5; ++k) {
                // Three pieces in one row and two in the other: k = 3 lands in the same column as
                // k = 0, across the ship from it.
                const double u = l * 0.08 + (k % 3) * 4.4 - 2, v = k < 3 ? -3.6 : 0.8, w = conves(u);
                b_.caixa(u, u + 3.6, v, v + 3.2, w, w + 2.6 + (k % 2), de(k % 2 ? CARGA : BORDA, -k % 3));
            }
        if (n_.rede) {
            b_.encher(-l * 0.8, -l * 0.3, -4, 4, conves(-l / 2), conves(-l / 2) + 2.6,
                      [&](double u, double v, double w) {
                          // A cone stretched along the ship: the higher a cube, the nearer to the
                          // middle it must be.
                          const double d = std::hypot((u + l * 0.55) / 1.4, v) + (w - conves(-l / 2)) * 0.9;
                          return d < 3.4
                                     ? de(REDE,
                                          (static_cast<int>(u * 2) + static_cast<int>(v * 2)) % 2 ? 0 : -2)
                                     : Cubo{};
                      });
            // The height is taken amidships, where the deck is lowest, so the cabin's foot sinks
            // into the rising deck and does not hover.
            b_.caixa(l * 0.25, l * 0.25 + 5, -2.6, 2.6, conves(0), conves(0) + 5, de(FAIXA));
            b_.caixa(l * 0.25 - 0.5, l * 0.25 + 5.5, -3.2, 3.2, conves(0) + 5, conves(0) + 6, de(TELHA));
        }
    }

    void mastro(const Mastro& x) {
        const double pe = conves(x.u);
        b_.encher(x.u - 1, x.u + 1, -1, 1, pe, x.altura, [&](double u, double v, double) {
            return std::hypot(u - x.u, v) < 0.85 ? de(MASTRO) : Cubo{};
        });
        if (m_.obra != 3) return;
        flamula(x);
        if (x.verga <= 0) return;
        // 0 does not mean a bare mast: it asks for the single fore-and-aft sail. A mast without
        // sails has `verga` 0.
        if (x.velas == 0) return latina(x, pe);
        // Shares out the mast between 2 below its top and 4 above the deck. The galleon's main
        // mast, 43 high with its foot at 6.8, gets 15.1 for each of two sails: 41 down to 27.1 on
        // a yard of 9.75, and 25.9 down to 12 on one of 12.5.
        const double vao = (x.altura - 2 - pe - 4) / x.velas;
        for (int k = 0; k < x.velas; ++k) {
            const double alto = x.altura - 2 - k * vao, baixo = alto - vao + 1.2;
            redonda(x, alto, baixo, x.verga * (1 - 0.22 * (x.velas - 1 - k)));
        }
    }

    // A square sail, braced round so that it is seen from every side.
    void redonda(const Mastro& x, double alto, double baixo, double meia_verga) {
        const double ca = std::cos(vergas_), sa = std::sin(vergas_);
        const double cheia = m_.velas ? 2.6 + 0.7 * std::sin(2 * std::numbers::pi * m_.fase) : 0;
        // Four more units ahead leave room for the belly of the sail.
        b_.encher(
            x.u - meia_verga, x.u + meia_verga + 4, -meia_verga, meia_verga, baixo - 1, alto + 1,
            [&](double u, double v, double w) -> Cubo {
                const double p = (u - x.u) * ca + v * sa,
                             q = -(u - x.u) * sa + v * ca;  // ahead, along the yard
                if (std::abs(q) > meia_verga) return {};
                if (w > alto && w < alto + 0.8 && std::abs(p) < 0.6) return de(MASTRO, -1);
                if (!m_.velas) {  // gathered under its yard, tied every few feet
                    // The bundle hangs 1.4 deep at the ties, four units apart, and up to 3.4
                    // between them.
                    const double laco = 4, fofa = 1.4 + 2 * std::abs(std::sin(std::numbers::pi * q / laco));
                    return std::abs(p) < 1.5 && w <= alto && w > alto - fofa && std::abs(q) < meia_verga - 0.6
                               ? de(std::fmod(std::abs(q), laco) < 0.5 ? CORDA : VELA)
                               : Cubo{};
                }
                // t runs from 0 at the yard to 1 at the foot, s from -1 to 1 along the yard.
                const double t = (alto - w) / (alto - baixo), s = q / meia_verga;
                // The foot is cut in an arch: the corners reach all the way down, the middle stops
                // at 88 %.
                if (t < 0 || t > 1 - 0.12 * (1 - s * s)) return {};
                const double barriga =
                    cheia * (1 - s * s * 0.8) * std::sin(std::numbers::pi * std::min(1.0, t * 0.85 + 0.05));
                // The cloth is about two cubes thick and hangs 0.8 ahead of the mast's axis,
                // farther where the wind fills it.
                if (std::abs(p - 0.8 - barriga) > 0.55) return {};
                // How the normal leans sideways, from the slope of the belly along the yard. On
                // the shortest yard here, 7.8, the normal comes to about 109 hundredths at most,
                // which int8_t still holds.
                const double nq = 1.6 * cheia * s / meia_verga;
                const bool listra = std::abs(s) < 0.24;
                return {static_cast<uint8_t>(listra ? LISTRA : VELA),
                        static_cast<int8_t>(100 * (ca - sa * nq) * 0.9),
                        static_cast<int8_t>(100 * (sa + ca * nq) * 0.9),
                        static_cast<int8_t>(t > 0.9 || t < 0.06 ? -1 : 0)};
            });
    }

    // One sail fore and aft, as small boats carry it.
    void latina(const Mastro& x, double pe) {
        const double alto = x.altura - 1.5, baixo = pe + 3.5, longe = x.verga * 1.7;
        const double cheia = m_.velas ? 2.2 + 0.6 * std::sin(2 * std::numbers::pi * m_.fase) : 0;
        const double c = std::cos(retranca_), d = std::sin(retranca_);
        b_.encher(x.u - longe - 1, x.u + 2, -longe, longe, baixo - 1, alto,
                  [&](double a, double b, double w) -> Cubo {
                      // Undoes the swing of the boom round the mast: u then runs along the boom
                      // and v across the sail.
                      const double u = x.u + (a - x.u) * c + b * d, v = -(a - x.u) * d + b * c;
                      const double s = (x.u - u) / longe, t = (w - baixo) / (alto - baixo);
                      if (s < 0 || s > 1) return {};
                      if (w < baixo && std::abs(v) < 0.6) return de(MASTRO, -1);
                      if (!m_.velas)
                          return w < baixo + 1.5 && std::abs(v) < 1.1 && s > 0.05
                                     ? de(s * 10 - std::floor(s * 10) < 0.25 ? CORDA : VELA, -1)
                                     : Cubo{};
                      // Cuts the triangle: halfway along the boom, the lower half of the height is
                      // left.
                      if (t < 0 || t > 1 - s) return {};
                      // s is measured against the length that the sail has at this height, so the
                      // belly is flat at the mast and at the sloping edge alike. The 0.01 prevents
                      // a division by 0 at the top.
                      const double barriga =
                          cheia * std::sin(std::numbers::pi * std::min(1.0, s / (1 - t + 0.01)));
                      if (std::abs(v - barriga) > 0.6) return {};
                      // The boom turns by 0.75 at most, so the second part stays at 65 or more and
                      // this normal never reads as absent.
                      return {static_cast<uint8_t>(t > 0.3 && t < 0.48 ? LISTRA : VELA),
                              static_cast<int8_t>(-90 * d + 20 * s), static_cast<int8_t>(90 * c), 0};
                  });
    }

    void flamula(const Mastro& x) {
        b_.encher(x.u - 7, x.u, -2, 2, x.altura, x.altura + 3, [&](double u, double v, double w) -> Cubo {
            const double k = x.u - u;
            // The wave grows with the distance from the staff, where the cloth is held fast.
            const double onda = std::sin(k * 0.9 - 2 * std::numbers::pi * m_.fase) * 0.14 * k;
            return std::abs(v - onda) < 0.5 && std::abs(w - x.altura - 1.4) < 1.5 - k * 0.2
                       ? Cubo{BANDEIRA, -20, 95, 0}
                       : Cubo{};
        });
        b_.caixa(x.u - 0.5, x.u + 0.5, -0.5, 0.5, x.altura, x.altura + 3, de(MASTRO));
    }

    void canhoes() {
        // A ship without guns still gets one puff on each side when there is smoke, but no barrel.
        const int n = std::max(n_.canhoes, m_.fumaca > 0 ? 1 : 0);
        for (int k = 0; k < n; ++k) {
            // Six units apart around u = 1: four guns stand at -8, -2, 4 and 10.
            const double u = (k - (n - 1) / 2.0) * 6.0 + 1, w = n_.costado * 0.5;
            for (int s : {-1, 1}) {
                const double v = s * meia(u, w);
                if (n_.canhoes)
                    b_.caixa(u - 1, u + 1, std::min(v, v + s * 1.0), std::max(v, v + s * 1.0) + GRAO, w,
                             w + 1.5, de(FERRO));
                if (m_.fumaca == 0) continue;
                // Each stage makes the ball larger and drives it outwards; its near edge stays 1.4
                // units per stage off the hull.
                const double r = 1.2 + m_.fumaca * 1.1, fora = v + s * (r + m_.fumaca * 1.4);
                b_.encher(u - r, u + r, fora - r, fora + r, 0, w + 2 * r, [&](double a, double c, double h) {
                    const double d = std::hypot(a - u, c - fora, h - w - m_.fumaca * 0.8);
                    // In the third stage about one cube in three is missing, by a fixed pattern,
                    // so that the smoke thins out.
                    const bool buraco =
                        m_.fumaca == 3 && (static_cast<int>(a * 2) * 7 + static_cast<int>(c * 2) * 3 +
                                           static_cast<int>(h * 2)) %
                                                  3 ==
                                              0;
                    return d < r && !buraco ? de(FUMACA, m_.fumaca == 1 ? 1 : 0) : Cubo{};
                });
            }
        }
    }

    const Navio& n_;
    const Momento& m_;
    // Radians, fixed by the heading. The yards take 0.6 to one side or the other; the limit of
    // -0.1 keeps rounding at 180 degrees from flipping them. The boom lies along the ship at 0
    // degrees and swings out by 0.75 at 90.
    double vergas_, retranca_;
    Bloco b_;
};

struct Tons {
    std::string_view rampa;
    int meio;  // its colour in plain light
};

// Hull, strip and stripe are dyed by the ship; the rest looks alike on all of them. Smoke has no
// case of its own and takes the default.
Tons tons(uint8_t materia, const Navio& n) {
    switch (materia) {
        case CASCO:
            return {n.casco, 3};
        case FAIXA:
            return {n.faixa, 3};
        case CONVES:
            return {"wood", 3};
        case BORDA:
            return {"wood", 4};
        case MASTRO:
            return {"wood", 3};
        case VELA:
            return {"sand", 4};
        case LISTRA:
            return {n.vela, 3};
        case CORDA:
            return {"wood", 2};
        case BANDEIRA:
            return {"gold", 3};
        case FERRO:
            return {"ink", 1};
        case CARGA:
            return {"sand", 2};
        case REDE:
            return {"teal", 3};
        case TELHA:
            return {"rose", 2};
        default:
            return {"snow", 4};
    }
}

// What a ray meets: the ship's cube, or the water.
struct Vista {
    uint8_t materia = VAZIO;
    int tom = 0;       // steps from plain light
    // Holds the height at which the ray struck, and 0 for water.
    double fundo = 0;  // how near the viewer
    bool espuma = false;
};

// Keeps references to the block and the moment, so both must outlive it.
class Camera {
  public:
    Camera(const Bloco& b, const Momento& m, double rumo, int lado)
        : b_(b),
          m_(m),
          ca_(std::cos(rumo * std::numbers::pi / 180)),
          sa_(std::sin(rumo * std::numbers::pi / 180)),
          lado_(lado),
          desce_(std::pow(m.afundado, 1.3) * b.topo()),
          tomba_(m.afundado * 0.5) {}

    Vista olhar(double x, double y) const {
        const double px = x - lado_ / 2.0, py = y - lado_ * PE;
        // From the top down, so the first cube met is the one that hides the others. Half a cube
        // per step moves the ray by less than a cube in each direction. It ends at the water, so
        // what has sunk below is not seen.
        for (double z = b_.topo(); z >= 0; z -= GRAO / 2) {
            // Solves the picture's row for the ground: a point z high shows at y * DEITADO - z *
            // EM_PE, so for py = 0 and z = 10 the ray is at y = 10.8.
            const Vetor p = no_navio({px, (py + z * EM_PE) / DEITADO, z});
            const Cubo c = b_.ler(p.x, p.y, p.z);
            if (c.materia == VAZIO) continue;
            return {c.materia, c.tom + claridade(c, p), z, false};
        }
        return {VAZIO, 0, 0, perto_do_casco({px, py / DEITADO, 0})};
    }

  private:
    // Ground to ship: turned by its heading; one that sinks leans over and goes down.
    Vetor no_navio(Vetor p) const {
        // Adding `desce_` makes the water's surface read a higher part of the ship, which is how
        // the ship goes down.
        const double u = p.x * ca_ + p.y * sa_, v = -p.x * sa_ + p.y * ca_, w = p.z + desce_;
        if (tomba_ == 0) return {u, v, w};
        const double c = std::cos(tomba_), s = std::sin(tomba_);
        // Besides leaning sideways, the last term lifts the bow and dips the stern.
        return {u * c + w * s * 0.5, v * c - w * s, w * c + v * s - u * s * 0.25};
    }

    int claridade(const Cubo& c, Vetor p) const {
        double nu = c.fino / 100.0, nv = c.fino_v / 100.0, nw = 0.15;
        // Adds up the directions to the empty cubes within two steps; the sum points out of the
        // solid. On a flat deck two layers above are empty, which gives (0, 0, 75): straight up,
        // luz 0.81, one step lighter.
        if (c.fino == 0 && c.fino_v == 0) {
            nu = nv = nw = 0;
            for (int i = -2; i <= 2; ++i)
                for (int j = -2; j <= 2; ++j)
                    for (int k = -2; k <= 2; ++k)
                        if (!b_.cheio(p.x + i * GRAO, p.y + j * GRAO, p.z + k * GRAO))
                            nu += i, nv += j, nw += k;
        }
        Vetor n = {nu * ca_ - nv * sa_, nu * sa_ + nv * ca_, nw};
        // Deep inside the solid the sum is 0; the lower limit avoids dividing by it.
        const double tamanho = std::max(0.001, std::hypot(n.x, n.y, n.z));
        if (c.fino != 0 || c.fino_v != 0)  // both faces of a sail are lit as they are seen
            if (n.y < 0) n = {-n.x, -n.y, n.z};
        const double luz = (n.x * LUZ[0] + n.y * LUZ[1] + n.z * LUZ[2]) / tamanho;
        // A wall facing the viewer gets 0.28 and keeps its plain colour; one facing right gets
        // -0.52 and falls two steps.
        return luz > 0.72 ? 1 : luz > 0.2 ? 0 : luz > -0.25 ? -1 : -2;
    }

    bool perto_do_casco(Vetor p) const {
        // A ship still being built gets no foam.
        if (m_.obra != 3) return false;
        if (m_.afundado > 0.3) {  // rings over the place where it went down
            // Two rings that widen as it sinks: at 0.5 their radii are 13 and 4.
            const double d = std::hypot(p.x, p.y * 1.3) - 26 * m_.afundado;
            if (std::abs(d) < 0.7 || std::abs(d + 9) < 0.5) return true;
        }
        const Vetor q = no_navio(p);
        // Feels for the hull at twelve places around the point. The radius wavers between 0.8 and
        // 1.8 along the ship and with the phase, so the edge of the foam ripples.
        for (int k = 0; k < 12; ++k) {
            const double a = k * std::numbers::pi / 6,
                         r = 1.3 + 0.5 * std::sin(q.x * 0.8 + m_.fase * 2 * std::numbers::pi);
            const uint8_t m =
                b_.ler(q.x + r * std::cos(a), q.y + r * std::sin(a), std::max(0.1, q.z)).materia;
            // While afloat, just the hull raises foam, not an oar that dips in; once it sinks,
            // whatever breaks the surface does.
            if (m == CASCO || m == FAIXA || m == CONVES || m == BORDA || (m != VAZIO && m_.afundado > 0))
                return true;
        }
        return false;
    }

    const Bloco& b_;
    const Momento& m_;
    double ca_, sa_;
    int lado_;
    // How far down and how far over, the latter in radians: fully sunk, the drop equals the
    // block's whole height and the lean is 0.5.
    double desce_, tomba_;
};

Cor8 cor(std::string_view rampa, int i) {
    const auto& cores = paleta()[static_cast<size_t>(indice_rampa(rampa))].cores;
    // Shade and outline together can leave the ramp: iron starts at 1, and -2 for shade with -1
    // for the edge would make -2, so the end colour is used.
    return cores[static_cast<size_t>(std::clamp(i, 0, static_cast<int>(cores.size()) - 1))];
}

}  // namespace

// Built at the first call and kept until the program ends, so references into it stay good.
const std::vector<Navio>& navios() {
    static const std::vector<Navio> todos = {
        {.tipo = "bote",
         .comprimento = 28,
         .meia_boca = 6,
         .costado = 4,
         .popa = 0.6,
         .proa = 1.6,
         .castelo = 0,
         .mastros = {},
         .casco = "wood",
         .faixa = "teal",
         .vela = "teal",
         .remos = true},
        {.tipo = "pesqueiro",
         .comprimento = 38,
         .meia_boca = 7.5,
         .costado = 6,
         .popa = 1,
         .proa = 3,
         .castelo = 0,
         .mastros = {{.u = 1, .altura = 28, .verga = 9, .velas = 0}},
         .casco = "wood",
         .faixa = "sea",
         .vela = "rose",
         .rede = true},
        {.tipo = "exploracao",
         .comprimento = 44,
         .meia_boca = 7.5,
         .costado = 6.5,
         .popa = 2,
         .proa = 3,
         .castelo = 2.5,
         .mastros = {{.u = 11, .altura = 30, .verga = 9, .velas = 1},
                     {.u = -5, .altura = 34, .verga = 10, .velas = 2}},
         .casco = "wood",
         .faixa = "teal",
         .vela = "teal",
         .canhoes = 1},
        {.tipo = "mercante",
         .comprimento = 50,
         .meia_boca = 10,
         .costado = 7.5,
         .popa = 2,
         .proa = 3,
         .castelo = 3,
         .mastros = {{.u = 15, .altura = 32, .verga = 10, .velas = 1},
                     {.u = -7, .altura = 37, .verga = 12, .velas = 1}},
         .casco = "wood",
         .faixa = "gold",
         .vela = "gold",
         .canhoes = 1,
         .carga = true},
        {.tipo = "galeao",
         .comprimento = 56,
         .meia_boca = 10.5,
         .costado = 9,
         .popa = 3,
         .proa = 3.5,
         .castelo = 4.5,
         .mastros = {{.u = 17, .altura = 36, .verga = 11, .velas = 2},
                     {.u = 0, .altura = 43, .verga = 12.5, .velas = 2},
                     {.u = -16, .altura = 37, .verga = 9, .velas = 1}},
         .casco = "wood",
         .faixa = "rose",
         .vela = "rose",
         .canhoes = 4},
    };
    return todos;
}

Imagem retratar(const Navio& navio, const Momento& momento, double rumo, int lado) {
    // The block gets a name of its own because the camera goes on reading from it.
    const Bloco bloco = Estaleiro(navio, momento, rumo).pronto();
    const Camera camera(bloco, momento, rumo, lado);
    // All rays are cast before anything is painted, since an outline needs the neighbours to the
    // right and below.
    std::vector<Vista> vistas(static_cast<size_t>(lado) * lado);
    for (int y = 0; y < lado; ++y)
        for (int x = 0; x < lado; ++x)
            vistas[static_cast<size_t>(y) * lado + x] = camera.olhar(x + 0.5, y + 0.5);

    Imagem p(lado, lado);
    const auto em = [&](int x, int y) {
        // Beyond the picture counts as empty, so a ship cut by the right or lower border is
        // outlined there too.
        return x < 0 || y < 0 || x >= lado || y >= lado ? Vista{} : vistas[static_cast<size_t>(y) * lado + x];
    };
    for (int y = 0; y < lado; ++y)
        for (int x = 0; x < lado; ++x) {
            const Vista v = em(x, y);
            if (v.materia == VAZIO) {
                // Slanting stripes, two light pixels to one darker, that shift as the phase goes
                // on.
                if (v.espuma)
                    p.em(x, y) = cor("sea", (x + y + static_cast<int>(momento.fase * 4)) % 3 ? 5 : 4);
                continue;
            }
            const Tons t = tons(v.materia, navio);
            int tom = t.meio + v.tom;
            // Edges that stand before something farther away are drawn darker, as on every thing of the
            // world.
            const Vista direita = em(x + 1, y), baixo = em(x, y + 1);
            // Water to the right or below makes an edge, and so does a drop of more than 6 in
            // height to the right, as from a sail to the deck behind it. Smoke stays soft.
            const bool contorno =
                v.materia != FUMACA &&
                (direita.materia == VAZIO || baixo.materia == VAZIO || v.fundo - direita.fundo > 6);
            if (contorno) tom -= 1;
            p.em(x, y) = cor(t.rampa, tom);
        }
    return p;
}
