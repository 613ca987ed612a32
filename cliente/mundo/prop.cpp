/*
 * Reads what the catalogue says of a kind of thing, and draws the things of that kind.
 * `Aparencia::ler` settles all the choices once, so that `agora` only has to pick a picture for a
 * given second. Each `Prop` shares the `Aparencia` of its kind and adds its own place, from which
 * `segundo` derives a clock of its own; `desenhar` brings the two together. On entering and
 * leaving, a lamp puts itself on the world's list of lights and takes itself off.
 */
#include "cliente/mundo/prop.h"

#include <cmath>

#include "cliente/mundo/mundo.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

namespace {

constexpr const char* FUMACA = "VIL_FUMACA_01_v01";
constexpr Cor COR_DA_FUMACA{1, 1, 1, 0.85};

// Pictures that are missing are left out, so the result can be shorter than `ids` and its places
// need not match.
std::vector<Textura> quadros(const Valor& props, const Valor& ids) {
    std::vector<Textura> r;
    for (const Valor& id : ids.elementos())
        if (const Textura& t = textura(JS::texto(props[JS::texto(id)]["image"]))) r.push_back(t);
    return r;
}

// The place of `id` among the pictures that exist.
size_t lugar_de(const std::string& id, const Valor& props, const Valor& ids) {
    size_t n = 0;
    for (const Valor& outro : ids.elementos()) {
        if (JS::texto(outro) == id) return n;
        // Only pictures that exist count, as in `quadros`: of A, B and C with B missing, C is at
        // 1.
        n += textura(JS::texto(props[JS::texto(outro)]["image"])) ? 1 : 0;
    }
    return 0;
}

}  // namespace

std::shared_ptr<const Aparencia> Aparencia::ler(const std::string& id, const Valor& props) {
    const Valor& c = props[id];
    const Textura& imagem = textura(JS::texto(c["image"]));
    if (!imagem) return nullptr;
    auto a = std::make_shared<Aparencia>();
    a->imagem = imagem;
    a->escala = c["scale"].real(1);
    a->ancora = {c["anchorX"].real(0.5), c["anchorY"].real(1)};
    a->categoria = JS::texto(c["category"]);
    // What collides blocks at least one tile, even when its footprint says 0.
    if (c["collide"].logico()) a->solido = std::max(1, static_cast<int>(c["footprint"][0].inteiro(1)));
    if (const Valor& l = c["luz"]; l.eh_dic()) a->luz_raio = l["raio"].real(100), a->luz_dy = l["dy"].real();
    if (const Valor& s = c["sombra"]; s.eh_lista())
        a->sombra = {s[0].real(), s[1].real(), s[2].real(), s[3].real()};
    if (const Valor& s = c["sombraParede"]; s.eh_lista()) a->sombra_parede = ponto_de(s);

    for (const Valor& v : c["chamines"].elementos()) a->chamines.push_back(ponto_de(v));
    // The smoke is read by this same method, so its own entry must have no `chamines`, or the
    // reading would never end.
    if (!a->chamines.empty()) a->fumaca = ler(FUMACA, props);
    // `desenhar` uses `fumaca` for each chimney without asking, so without smoke there must be no
    // chimneys.
    if (!a->fumaca) a->chamines.clear();

    const Valor& ids = c["anim"]["frames"];
    a->dia = quadros(props, ids);
    // A single picture is no movement; with `dia` empty, `agora` falls back on `imagem`.
    if (a->dia.size() < 2) {
        a->dia.clear();
        return a;
    }
    a->dia_fps = c["anim"]["fps"].real(7);
    a->inicio = lugar_de(id, props, ids);
    const Valor& aberto = c["abertoDia"];
    // After dark `agora` shows `dia[0]`, which is the first of `ids` only if that picture exists.
    if (!aberto.nulo() && textura(JS::texto(props[JS::texto(ids[0])]["image"])))
        a->de_dia = textura(JS::texto(props[JS::texto(ids[aberto.inteiro()])]["image"]));
    a->noite = quadros(props, c["animNoite"]["frames"]);
    if (a->noite.size() < 2) a->noite.clear();
    a->noite_fps = c["animNoite"]["fps"].real(a->dia_fps);
    return a;
}

// `de_dia` goes first and does not move. Otherwise the frames run round from `inicio`: from 2, at
// 7 a second, 1.5 seconds into 4 frames gives (2 + 10) % 4 = 0. `segundo` must not be negative, as
// it is cast to an unsigned number.
const Textura& Aparencia::agora(bool dia_claro, double segundo) const {
    if (de_dia) return dia_claro ? de_dia : dia[0];
    const auto& q = dia_claro || noite.empty() ? dia : noite;
    if (q.empty()) return imagem;
    const double fps = &q == &dia ? dia_fps : noite_fps;
    return q[(inicio + static_cast<size_t>(segundo * fps)) % q.size()];
}

Prop::Prop(Mundo& mundo, std::shared_ptr<const Aparencia> aparencia, std::string id, Vec2 pe_, double depth,
           double escala_)
    : pid(std::move(id)), pe(pe_), mundo_(&mundo), aparencia_(std::move(aparencia)) {
    posicao = pe;
    // The distance from the foot to the sorting line: for a foot at 640 and a depth of 672 it is
    // 32.
    adianta = depth - pe.y;
    escala = {escala_, escala_};
}

void Prop::ao_entrar() {
    if (aparencia_->luz_raio > 0) mundo_->luzes.push_back(this);
}

void Prop::ao_sair() {
    // The list holds bare pointers, so this one must not outlive its stay on the stage. For what
    // is no lamp, nothing is erased.
    std::erase(mundo_->luzes, this);
    if (toco) toco->liberar();
}

std::optional<Ret> Prop::moldura() const {
    return Ret(-aparencia_->ancora * aparencia_->imagem.tamanho(), aparencia_->imagem.tamanho());
}

// The rectangles are fractions of the picture. A tree of 100 by 200 with its foot at (0, 0),
// anchored at the middle of its lower edge, gives x from -38 to 38 and y from -176 to -60, so the
// trunk hides nobody.
Ret Prop::cheio() const {
    constexpr Ret COPA{0.12, 0.12, 0.76, 0.58}, TUDO{0.05, 0.1, 0.9, 0.9};
    const Ret& r = arvore() ? COPA : TUDO;
    const Vec2 tamanho = aparencia_->imagem.tamanho() * escala;
    return {posicao + (r.canto() - aparencia_->ancora) * tamanho, r.tamanho() * tamanho};
}

// Gusts run over the land from the west: what stands there moves first, and no two neighbours together.
double Prop::segundo() const {
    constexpr double PIXELS_POR_SEGUNDO = 240, INCLINADA = 0.4, CEDO = 1000;
    // A thing 480 pixels further east runs two seconds behind, and `sorte` adds up to 0.6. `CEDO`
    // is larger than whatever is taken away, which keeps the result positive for `agora`.
    const int sorte = std::abs(static_cast<int>(pe.x * 7 + pe.y * 13)) % 11;
    return palco().tempo() + CEDO - std::fmod((pe.x + INCLINADA * pe.y) / PIXELS_POR_SEGUNDO, CEDO) +
           0.06 * sorte;
}

void Prop::desenhar(Pintor& p) {
    const Aparencia& a = *aparencia_;
    p.imagem(a.agora(mundo_->predios_aberto(), segundo()), -a.ancora * a.imagem.tamanho());
    for (const Vec2& boca : a.chamines) {
        const Aparencia& f = *a.fumaca;
        // The chimney's own x shifts the time, so two on one roof do not smoke in step.
        p.imagem(f.agora(true, segundo() + boca.x), boca - f.ancora * f.imagem.tamanho(), COR_DA_FUMACA);
    }
}
