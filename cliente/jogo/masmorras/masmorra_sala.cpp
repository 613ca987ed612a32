/*
 * Builds one dungeon room from its record in the "masmorras" data. The constructor only works out
 * place and size; `ao_entrar` then makes the tile layers, clouds, ornaments, walls and gate.
 * Tiles, clouds, walls and gate are children of the room and count from its corner, while
 * ornaments and the gate's sign go into layers of the world and are listed in `coisas_`, so that
 * `ao_sair` can release them. The gate stays shut until `abrir_portao`, and `por_vivos` keeps its
 * sign up to date.
 */
#include "cliente/jogo/masmorras/masmorra_sala.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <memory>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/base/sorte.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"
#include "motor/palco/sprite.h"
#include "motor/palco/transicao.h"

namespace {

// Children of the room subtract FUNDO, the room's own order, so the floor at -50 is given 10.
// Ornaments lie outside the room and use DEITADO as it stands.
constexpr int FUNDO = -60, PISO = -50, NUVENS = -49, DEITADO = -40, GRADE = 25, POR_CIMA = 30;
constexpr double BLOCO_MIN = 4, ABRE_S = 0.7, MURALHA = 2000;
constexpr double FPS = 7;
constexpr double LUZ_DO_TRONO = 260;  // radius
constexpr Cor AMBAR = "#ffb84a";

// Of a tile's number, as editors of maps write it: mirrored, and turned over its diagonal.
constexpr int64_t ESPELHO_X = 0x80000000, ESPELHO_Y = 0x40000000, DIAGONAL = 0x20000000, NUMERO = 0x1FFFFFFF;

Vec2 origem(std::string_view id) {
    const auto [x, y] = RegrasMasmorras::origem(id);
    return {x, y};
}

// A random value between the two ends, with `de` and `ate` standing in for missing ones: 10 to 28
// at a draw of 0.5 gives 19. If the second end is the smaller, the width becomes 0 and the first
// is returned.
double entre(const Valor& faixa, double de, double ate) {
    const double menor = faixa[0].real(de);
    return menor + std::max(0.0, faixa[1].real(ate) - menor) * sorte()();
}

}  // namespace

// One layer of tiles. Those that move are drawn anew each frame, all of a kind in step.
class MasmorraSala::Azulejos : public Visual {
  public:
    Azulejos(const Valor& def, const Valor& camada) {
        const Valor& tiles = def["tiles"];
        // Without a scale of its own a tile is stretched to TILE: 16 * (TILE / 16).
        const double tam = tiles["tam"].real(TILE), lado = tam * tiles["escala"].real(TILE / tam);
        // At least 1, as places are divided by it below.
        const int64_t w = std::max<int64_t>(1, def["w"].inteiro());
        for (const Valor& f : tiles["tilesets"].elementos())
            folhas_.push_back({f, textura(JS::texto(f["image"])), tam});
        const Valor& casas = camada["cells"];
        // The cells are one flat list of pairs, place and tile number; a last one without a
        // partner is ignored.
        for (size_t i = 0; i + 1 < casas.tamanho(); i += 2) {
            const int64_t onde = casas[i].inteiro(), escrito = casas[i + 1].inteiro(),
                          qual = escrito & NUMERO;
            Folha* folha = nullptr;
            // The last sheet that starts at or below the number wins, so the sheets must be listed
            // in rising order. With starts 1 and 101, tile 150 falls in the second, as its number
            // 49.
            for (Folha& f : folhas_)
                if (f.def["first"].inteiro() <= qual) folha = &f;
            if (!qual || !folha) continue;
            const bool x = escrito & ESPELHO_X, y = escrito & ESPELHO_Y;
            // Places count along the rows: with a width of 10, place 25 is column 5 of row 2.
            Casa c{.onde = Ret(Vec2(static_cast<double>(onde % w), static_cast<double>(onde / w)) * lado,
                               {lado, lado}),
                   .como = {.espelhar_x = x, .espelhar_y = y}};
            // Turning over the diagonal swaps x and y, which is a mirroring followed by a quarter
            // turn: (x, y) becomes (x, -y) and then (y, x). The tile's own mirrorings come after
            // that swap, hence the exchanged flags.
            if (escrito & DIAGONAL) c.como = {.espelhar_x = y, .espelhar_y = !x, .girar = PI / 2};
            const int64_t n = qual - folha->def["first"].inteiro();
            c.filme = folha->filme(n);
            if (!c.filme) c.parada = folha->azulejo(n);
            (c.filme ? vivas_ : paradas_).push_back(std::move(c));
        }
        desenho_guardado(true);
        // Made last, because it keeps a reference to `vivas_` and not a copy; the list must not
        // change afterwards.
        if (!vivas_.empty()) criar<Correnteza>(vivas_);
    }
    void desenhar(Pintor& p) override {
        for (const Casa& c : paradas_) p.imagem(c.parada, c.onde, c.como);
    }

  private:
    struct Filme {
        std::vector<std::pair<Textura, double>> quadros;  // and for how many ms
        double total = 0;
        // The film runs round: with frames of 100 and 200 ms, 250 shows the second and 350 is 50
        // again, the first. The last frame also serves if rounding lets the loop run out.
        const Textura& agora(double ms) const {
            double r = std::fmod(ms, total);
            for (const auto& [t, dura] : quadros)
                if ((r -= dura) < 0) return t;
            return quadros.back().first;
        }
    };
    using FilmeRef = std::shared_ptr<const Filme>;
    struct Casa {
        Ret onde;
        Colagem como;
        Textura parada = {};
        FilmeRef filme = {};
    };
    struct Folha {
        Valor def;
        Textura t;
        double tam = TILE;
        std::map<int64_t, FilmeRef> filmes = {};

        Textura azulejo(int64_t n) const {
            // In 5 columns tile 13 is column 3 of row 2.
            const int64_t colunas = std::max<int64_t>(1, def["cols"].inteiro());
            return t.regiao(Ret(
                Vec2(static_cast<double>(n % colunas), static_cast<double>(n / colunas)) * tam, {tam, tam}));
        }
        FilmeRef filme(int64_t n) {
            const Valor& anims = def["anims"];
            // The animations may be a list by tile number or a dictionary with that number as
            // text.
            const Valor passos = anims.eh_lista() ? anims[n] : anims[std::to_string(n)];
            if (passos.vazio()) return nullptr;
            // Built once for each number and then shared by all squares that show it.
            FilmeRef& f = filmes[n];
            if (f) return f;
            auto novo = std::make_shared<Filme>();
            for (const Valor& q : passos.elementos()) {
                // No frame lasts less than 1 ms, so that frames without a duration cannot leave a
                // total of 0 to divide by.
                const double dura = std::max(1.0, q[1].real());
                novo->quadros.emplace_back(azulejo(q[0].inteiro()), dura), novo->total += dura;
            }
            return f = novo;
        }
    };
    class Correnteza : public Visual {
      public:
        explicit Correnteza(const std::vector<Casa>& casas) : casas_(casas) {}
        void desenhar(Pintor& p) override {
            const Ret visivel = p.visivel();
            const double ms = palco().tempo() * 1000;
            for (const Casa& c : casas_)
                if (visivel.cruza(c.onde)) p.imagem(c.filme->agora(ms), c.onde, c.como);
        }

      private:
        const std::vector<Casa>& casas_;
    };
    std::vector<Folha> folhas_;
    std::vector<Casa> paradas_, vivas_;
};

class MasmorraSala::Nuvem : public Sprite {
  public:
    Nuvem(const Textura& t, double largura, double vel) : Sprite(t), largura_(largura), vel_(vel) {
        ancora = {};
    }
    void ao_quadro(double dt) override {
        posicao.x += vel_ * dt;
        // It comes back wholly outside the left edge: 200 wide at a scale of 1.5, it starts again
        // at -300.
        if (posicao.x > largura_) posicao.x = -textura.tamanho().x * escala.x;
    }

  private:
    double largura_, vel_;
};

// Bars of light, so that one sees who stands behind them.
class MasmorraSala::Portao : public Muro {
  public:
    explicit Portao(std::vector<Ret> casas) : Muro(std::move(casas)) { ordem = GRADE - FUNDO; }
    void desenhar(Pintor& p) override {
        constexpr int BARRAS = 4;
        // Swings between 0.5 and 1, so the bars never go dark.
        const double brilho = 0.75 + 0.25 * std::sin(palco().tempo() * 2.4);
        for (const Ret& r : rets()) {
            p.ret(r, AMBAR.com_alfa(0.16));
            for (int i = 0; i < BARRAS; ++i) {
                // Each bar stands in the middle of its quarter: at 6, 18, 30 and 42 in a square 48
                // wide.
                const double x = r.x + (i + 0.5) * r.w / BARRAS;
                p.ret({x - 2, r.y - 10, 4, r.h + 10}, Cor("#3a2410"));
                p.ret({x - 1, r.y - 9, 2, r.h + 8}, AMBAR.com_alfa(brilho));
            }
            p.ret({r.x, r.y + 4, r.w, 4}, Cor("#3a2410"));
            p.ret({r.x, r.y + 5, r.w, 2}, AMBAR.com_alfa(0.8 * brilho));
        }
    }
};

// `canto` needs only the id, but `casa` reads `def`, and `tudo` needs both `canto` and `casa`;
// their declarations must keep that order.
MasmorraSala::MasmorraSala(Mundo& mundo, std::string_view id)
    : def(dados().obter("masmorras")["masmorras"][id]),
      canto(origem(id)),
      casa(JS::ou(def["casa"], TILE)),
      tudo(canto, Vec2(def["w"].real(), def["h"].real()) * casa),
      mundo_(mundo) {
    posicao = canto;
    ordem = FUNDO;
}

// The arena is given in pixels from the room's corner, not in squares like the gate.
Ret MasmorraSala::arena() const {
    const Valor& a = def["arena"];
    const Vec2 de(a["x0"].real(), a["y0"].real());
    return {canto + de, Vec2(a["x1"].real(), a["y1"].real()) - de};
}

void MasmorraSala::desenhar(Pintor& p) { p.ret(fundo(), PRETO); }

void MasmorraSala::ao_entrar() {
    int baixo = PISO, cima = POR_CIMA;
    // Lower and upper layers are counted apart, each in the order of the data: two lower ones and
    // an upper one get 10, 11 and 90.
    for (const Valor& camada : def["tiles"]["camadas"].elementos())
        criar<Azulejos>(def, camada).ordem = (JS::v(camada["top"]) ? cima++ : baixo++) - FUNDO;
    soltar_nuvens();
    const Vec2 trono = ponto(def["chefePos"]);
    luzes_.push_back({trono.x, trono.y, LUZ_DO_TRONO, 0.8});
    for (const Valor& s : def["sprites"].elementos()) enfeitar(s);
    murar();
    por_portao();
}

void MasmorraSala::ao_sair() {
    // These are not children of the room, so they would stay in the world after it.
    for (const Ref<Visual>& c : coisas_)
        if (c) c->liberar();
}

void MasmorraSala::enfeitar(const Valor& s) {
    const Textura& t = textura(JS::texto(s["image"]));
    if (!t) return;
    const int quantos = static_cast<int>(s["frames"].inteiro(1)), fw = static_cast<int>(s["fw"].inteiro()),
              fh = static_cast<int>(s["fh"].inteiro());
    const double fps = s["fps"].real(FPS);
    const bool luz = JS::v(s["luz"]);
    Visual& onde = luz ? static_cast<Visual&>(mundo_) : mundo_.objetos;
    std::vector<Textura> quadros;
    for (const Valor& q : s["quadros"].elementos()) quadros.push_back(textura(JS::texto(q)));
    // A sheet that can be cut takes the place of the single pictures listed in `quadros`.
    if (quantos > 1 && fw > 0 && fh > 0) quadros = cortar_folha(t, fw, fh, quantos);
    Sprite* coisa = nullptr;
    if (!quadros.empty() && fps > 0) {
        // A random first frame keeps equal ornaments out of step. With 4 frames the draw ends at
        // 3.99, so the cast gives 3 at most. It has to be taken before the frames are moved away.
        const int primeiro = static_cast<int>(entre({}, 0, static_cast<double>(quadros.size()) - 0.01));
        auto& viva = onde.criar<SpriteAnimado>(std::make_shared<const Quadros>(
            Quadros{{"fica", {.quadros = std::move(quadros), .por_segundo = fps}}}));
        viva.tocar("fica", primeiro);
        coisa = &viva;
    } else {
        coisa = &onde.criar<Sprite>(quadros.empty() ? t : quadros.front());
    }
    coisa->ancora = {0.5, 1};
    coisa->posicao = ponto(s);
    const double escala = JS::ou(s["esc"], 1.0);
    coisa->escala = {escala, escala};
    coisa->espelhada = JS::v(s["fx"]);
    if (s["d"].real() < 0) coisa->ordem = DEITADO;
    // Comes after DEITADO, so a light that also lies flat still ends up above the night.
    if (luz) coisa->aditivo = true, coisa->ordem = SOBRE_A_NOITE;
    coisas_.emplace_back(coisa);
    if (const Valor& b = s["brilho"]; b.eh_dic())
        luzes_.push_back({coisa->posicao.x, coisa->posicao.y + b["dy"].real(), b["raio"].real(), 0.9});
}

// Every run of rock is one wall; so is all that lies beyond the room.
void MasmorraSala::murar() {
    const Vec2 lado = tudo.tamanho();
    // Four slabs, each 2000 thick, close the room on all sides; the upper and lower ones also
    // cover the corners.
    std::vector<Ret> muros{{-MURALHA, -MURALHA, lado.x + 2 * MURALHA, MURALHA},
                           {-MURALHA, lado.y, lado.x + 2 * MURALHA, MURALHA},
                           {-MURALHA, 0, MURALHA, lado.y},
                           {lado.x, 0, MURALHA, lado.y}};
    double y = 0;
    for (const Valor& fileira : def["solid"].elementos()) {
        const std::string_view l = fileira.vista();
        for (size_t de = l.find('#'); de != l.npos;) {
            // A run that reaches the end of the row finds nothing after it, and the length is used
            // instead. With squares of 48, "..###.#" gives a wall at 96, 144 wide, and one at 288,
            // 48 wide.
            const size_t ate = std::min(l.find_first_not_of('#', de), l.size());
            muros.emplace_back(static_cast<double>(de) * casa, y, static_cast<double>(ate - de) * casa, casa);
            de = l.find('#', ate);
        }
        y += casa;
    }
    // Blocks are two corners in pixels; one from 100 to 101 still becomes 4 wide.
    for (const Valor& b : def["blocks"].elementos()) {
        const double x0 = b[0].real(), y0 = b[1].real();
        muros.emplace_back(x0, y0, std::max(BLOCO_MIN, b[2].real() - x0),
                           std::max(BLOCO_MIN, b[3].real() - y0));
    }
    criar<Muro>(std::move(muros));
}

void MasmorraSala::soltar_nuvens() {
    const Valor& n = def["efeitos"]["nuvens"];
    const size_t imagens = n["imagens"].tamanho();
    // Testing `imagens` first stops the loop when there are no pictures, before the remainder
    // would divide by 0. The pictures are dealt in turn: three of them go 0, 1, 2, 0.
    for (int64_t i = 0; imagens && i < n["qtd"].inteiro(20); ++i) {
        const Textura& t = textura(JS::texto(n["imagens"][static_cast<size_t>(i) % imagens]["image"]));
        if (!t) continue;
        auto& nuvem = criar<Nuvem>(t, tudo.w, entre(n["vel"], 10, 28));
        nuvem.posicao = {entre({}, 0, tudo.w), entre({}, 0, tudo.h)};
        nuvem.opacidade = entre(n["alfa"], 0.75, 1);
        const double escala = entre(n["tamanhos"], 1, 1);
        nuvem.escala = {escala, escala};
        nuvem.ordem = NUVENS - FUNDO;
    }
}

// --- the gate ---

void MasmorraSala::por_portao() {
    std::vector<Ret> casas;
    for (const Valor& c : def["portao"]["casas"].elementos())
        casas.emplace_back(c[0].real() * casa, c[1].real() * casa, casa, casa);
    if (casas.empty()) return;
    Ret todo = casas.front();
    // The outline of all squares, only to centre the sign above them; taken before the list is
    // moved into the gate.
    for (const Ret& r : casas) todo = todo.uniao(r);
    portao_ = criar<Portao>(std::move(casas));
    aviso_ = mundo_.nomes.criar<Letreiro>();
    aviso_->posicao = canto + Vec2(todo.meio().x, todo.y - 18);
    coisas_.emplace_back(aviso_.get());
    // Shows the gate as shut until a real count comes. `portao_` and `aviso_` must be set by now,
    // as `por_vivos` does nothing without a gate.
    por_vivos(1);
}

void MasmorraSala::por_vivos(int quantos) {
    if (!portao_) return;
    // 1 reads "falta 1 monstro", 3 "faltam 3 monstros"; at 0 both lines are emptied, though the
    // gate itself stays.
    const std::string faltam = frase("%{falta|faltam} %d %{monstro|monstros}", quantos);
    aviso_->linha(0, quantos > 0 ? faltam : "", Fontes::letra_do_mundo(12));
    aviso_->linha(1, quantos > 0 ? "Portão fechado" : "", Fontes::letra_do_mundo(13, AMBAR));
}

void MasmorraSala::abrir_portao() {
    if (!portao_) return;
    Portao* p = portao_.get();
    // Forgotten before it fades, so that a second call, or a late `por_vivos`, finds no gate and
    // does nothing.
    portao_ = nullptr;
    p->camadas = 0;  // it lets everybody through
    transicao(*p).ate(p->opacidade, 0, ABRE_S).chamar([p] { p->liberar(); });
    if (aviso_) aviso_->liberar();
}
