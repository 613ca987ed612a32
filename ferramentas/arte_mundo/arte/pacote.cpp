/*
 * Gathers the world's pictures and the JSON catalogue that describes them, and writes both below
 * one folder. The table builders do two things in one pass: they enter a picture's measures and
 * animation in a Valor, and append an Encomenda with its path and painting function to a shared
 * list. gravar_pacote adds pictures that need no entry in those tables, merges the extra JSON
 * files, and then runs the orders in parallel. Painting thus happens after the builders have
 * returned, so whatever an order captures has to outlive them. The catalogue goes out last, and
 * only when the steps before it succeeded.
 */
#include "ferramentas/arte_mundo/arte/pacote.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>

#include "ferramentas/arte_mundo/arte/casas.h"
#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/folhas.h"
#include "ferramentas/arte_mundo/arte/masmorras.h"
#include "ferramentas/arte_mundo/arte/receitas.h"
#include "ferramentas/arte_mundo/arte/roca.h"
#include "ferramentas/arte_mundo/arte/vento.h"
#include "ferramentas/base/paralelo.h"
#include "motor/valores/json.h"

namespace arte {

namespace {

// Also the default enlargement of an order. entrada, por_sombra and the chimney points multiply by
// it, so catalogue measures agree with the picture as written and not as drawn.
constexpr int PONTO = 2;  // world pixels of an art pixel

// Pictures are drawn and written in parallel; the list only says what is wanted.
struct Encomenda {
    std::string arquivo;
    // Called later from a worker thread: capture by value, or refer only to tables that stay alive
    // and unchanged.
    std::function<Quadro()> pintar;
    // Roads and bridges set 1 and are written at the size they are drawn.
    int vezes = PONTO;
};
using Encomendas = std::vector<Encomenda>;

// ---------------------------------------------------------------- tile sheets

class FolhaNova {
  public:
    explicit FolhaNova(int linhas) : q_(COLUNAS * TILE, linhas * TILE) {}
    // Cells run row by row from 0, so cell COLUNAS + 2 lands in column 2 of row 1.
    void por(int celula, const Quadro& tile) {
        q_.colar(tile, celula % COLUNAS * TILE, celula / COLUNAS * TILE);
    }
    Quadro q_;
};

// Beaches meet the sea where it is shallow.
std::string_view agua_da_margem(const Chao& c) { return c.nome == "praia" ? "raso" : c.agua.substr(5); }

// `linhas` comes from the sheet's entry in folhas(). For "campo" it must be at least 9, because
// two extra cells go into row 8.
Quadro folha_de_chao(const Chao& c, int linhas) {
    FolhaNova f(linhas);
    for (int n = 0; n < VARIANTES_CHAO; ++n) f.por(celula_chao(n), tile_chao(c.nome, n));
    for (int v = 0; v < VARIANTES_BORDA; ++v)
        for (const int caso : CASOS) {
            f.por(celula_borda(caso, v), tile_borda(c.nome, caso, v));
            f.por(celula_margem(caso, v), tile_margem(c.nome, caso, v, agua_da_margem(c)));
        }
    if (c.nome == "campo") {  // what farms lay under paths and pens
        // Row 8 begins just behind the shore cells, which tabela_de_folhas announces as 5 *
        // COLUNAS up to, but not including, 8 * COLUNAS. The gids given there are these two cells
        // plus 1, so both places must change together.
        f.por(8 * COLUNAS, tile_estrada("terra", 15, 1));
        f.por(8 * COLUNAS + 1, tile_chao("relva", 0));
    }
    return f.q_;
}

Quadro folha_de_agua(std::string_view agua) {
    FolhaNova f(4);
    // Variants from 10 on all repeat drawing 0: cell 9 gets drawing 9, cell 10 gets drawing 0
    // again.
    for (int n = 0; n < VARIANTES_AGUA; ++n)
        f.por(celula_agua(n), tile_agua(agua, n < 10 ? n : 0));  // calm at sea
    for (int v = 0; v < VARIANTES_BORDA; ++v)
        for (const int caso : CASOS) f.por(celula_agua_borda(caso, v), tile_agua_borda(agua, caso, v));
    return f.q_;
}

Quadro folha_de_falesia(std::string_view chao) {
    FolhaNova f(4);
    for (int v = 0; v < VARIANTES_FALESIA; ++v)
        for (const int caso : CASOS) {
            // One call draws the upper tile and its foot together, so the two match; they are then
            // stored in separate cells.
            const Falesia t = tile_falesia(chao, caso, v);
            f.por(celula_falesia(caso, v), t.alto), f.por(celula_falesia_pe(caso, v), t.pe);
        }
    return f.q_;
}

Quadro folha_de_estrada(std::string_view tipo) {
    // One column wider than the other sheets. The height is taken from the row estrada gives to
    // the last variant of case 15, so no other cell may lie lower than that one.
    Quadro q((COLUNAS + 1) * TILE, (estrada(15, VARIANTES_CHEIAS - 1).linha + 1) * TILE);
    auto por = [&](int caso, int v) {
        const CelulaEstrada c = estrada(caso, v);
        q.colar(tile_estrada(tipo, caso, v), c.coluna * TILE, c.linha * TILE);
    };
    // Every case has three variants; case 15 goes on to VARIANTES_CHEIAS, which the next loop
    // draws.
    for (int v = 0; v < 3; ++v)
        for (const int caso : CASOS) por(caso, v);
    for (int v = 0; v < VARIANTES_CHEIAS; ++v) por(15, v);
    return q;
}

// Fills the `tilesets` section and orders one picture for each sheet.
Valor tabela_de_folhas(Encomendas& e) {
    Valor t = dic({});
    for (const Folha& f : folhas()) {
        Valor v = dic({{"image", f.imagem}, {"columns", f.colunas}, {"tilecount", f.celulas}});
        // The farm names two cells of the meadow's sheet, counted from 1.
        if (f.nome == "campo")
            v.por("gid", dic({{"TIL_CAM_TERRA_01_v01", 8 * COLUNAS + 1},
                              {"TIL_CAM_GRAMA_01_v01", 8 * COLUNAS + 2}}));
        if (const Chao* c = chao(f.nome)) {  // where its shore cells lie, and the foam that laps there
            const std::string_view agua = agua_da_margem(*c);
            const Cor8 e8 = cor8(cor_da_espuma(agua));
            // Room for exactly '#', six hex digits and the closing zero: 255, 128, 0 becomes
            // "#ff8000".
            char espuma[8];
            std::snprintf(espuma, sizeof espuma, "#%02x%02x%02x", e8.r, e8.g, e8.b);
            v.por("margem",
                  dic({{"de", 5 * COLUNAS}, {"ate", 8 * COLUNAS}, {"agua", agua}, {"espuma", espuma}}));
        }
        t.por(f.nome, v);
        // The name decides who paints: a known ground first, then the prefix "agua_" (5 characters
        // cut off). Whatever is left counts as a cliff and loses 8 characters, so a new kind of
        // sheet needs its own branch before the last one.
        std::function<Quadro()> pintar;
        if (const Chao* c = chao(f.nome))
            pintar = [c, n = f.celulas / f.colunas] { return folha_de_chao(*c, n); };
        else if (f.nome.starts_with("agua_"))
            pintar = [a = f.nome.substr(5)] { return folha_de_agua(a); };
        else
            pintar = [a = f.nome.substr(8)] { return folha_de_falesia(a); };
        e.push_back({f.imagem, std::move(pintar)});
    }
    return t;
}

// Fills `estradasPacote`: one sheet for each road type, and for each people six bridges, lying or
// upright at widths 2, 3 and 4.
Valor tabela_de_estradas(Encomendas& e) {
    Valor folhas_ = dic({}), pontes = dic({});
    for (const std::string_view tipo : tipos_de_estrada()) {
        const std::string arquivo = "assets/mundo/estradas/" + std::string(tipo) + ".png";
        folhas_.por(tipo, dic({{"image", arquivo}}));
        e.push_back({arquivo, [tipo] { return folha_de_estrada(tipo); }, 1});
    }
    for (const Povo povo : POVOS)
        for (const bool deitada : {true, false})
            for (int largura : {2, 3, 4}) {
                const std::string nome = ponte(nome_do_povo(povo), deitada, largura),
                                  arquivo = "assets/mundo/pontes/" + nome + ".png";
                pontes.por(nome, dic({{"image", arquivo}}));
                // The loop variables are gone when the bridge is painted, hence the capture by
                // value.
                e.push_back({arquivo,
                             [=] {
                                 return deitada ? ponte_deitada(5, povo, largura, true)
                                                : ponte_em_pe(5, povo, largura, true);
                             },
                             1});
            }
    return dic({{"folhas", folhas_},
                {"pontes", pontes},
                {"ponteV", dic({{"image", "assets/mundo/pontes/zavivu_v2.png"}})}});
}

// ---------------------------------------------------------------- things

std::string pasta_da(const Objeto& o) {
    // The part before the first underscore: "VIL_VARAL" gives "VIL". A family without an
    // underscore is compared whole.
    const std::string tipo = o.familia.substr(0, o.familia.find('_'));
    static const std::vector<std::pair<std::string_view, std::string_view>> PASTAS = {
        {"ARV", "arvores"},  {"MAD", "arvores"}, {"CAS", "casas"},   {"MUR", "casas"},   {"VIL", "vila"},
        {"MARCO", "marcos"}, {"PED", "pedras"},  {"MIN", "pedras"},  {"MESA", "pedras"}, {"OBJ", "achados"},
        {"MOV", "salas"},    {"PISO", "salas"},  {"PAREDE", "salas"}};
    // The comparison is exact, not by prefix; types that are not in the table go to the plants'
    // folder.
    for (const auto& [t, pasta] : PASTAS)
        if (t == tipo) return "assets/mundo/" + std::string(pasta) + "/";
    return "assets/mundo/plantas/";
}

// What the shadow under a thing looks like, in world pixels from the foot point: an ellipse [dx, dy, rx, ry],
// or the breadth of a wall [x, breadth] that throws a broad shadow to the right.
void por_sombra(const Valor& v, const Quadro& q) {
    // The ellipse has precedence over the wall, and a picture with neither gets no shadow entry.
    if (q.sombra) {
        const Sombra& s = *q.sombra;
        v.por("sombra", lista({s.dx * PONTO, s.dy * PONTO, s.rx * PONTO, s.ry * PONTO}));
    } else if (q.parede) {
        v.por("sombraParede", lista({(q.parede->x - q.pe.x) * PONTO, q.parede->largura * PONTO}));
    }
}

// The anchor is a fraction of the picture, so PONTO drops out of it. Sideways it is the middle of
// the foot pixel, downwards that pixel's lower edge: a foot at x 4 of width 10 gives .45, and one
// in the bottom row gives 1.
Valor entrada(const std::string& imagem, const Quadro& q) {
    const int w = q.largura() * PONTO, h = q.altura() * PONTO;
    return dic({{"image", imagem},
                {"width", w},
                {"height", h},
                {"anchorX", (q.pe.x + .5) / q.largura()},
                {"anchorY", (q.pe.y + 1.) / q.altura()}});
}

std::string com_marca(const std::string& id, const std::string& marca) {
    return id.substr(0, id.size() - 3) + marca + "_v01";
}

// Decides how the wind moves a thing. Cloth is recognised by family before plants are looked for,
// and `nada` means that tabela_de_coisas makes no gust pictures.
Macio macio(const Objeto& o) {
    const std::string_view f = o.familia;
    for (const std::string_view pano : {"VIL_ESTANDARTE", "VIL_VARAL", "VIL_REDE", "VIL_VELEIRO"})
        if (f.starts_with(pano)) return Macio::pano;
    const bool planta = f.starts_with("ARV_") || f.starts_with("MAD_") || o.categoria == "junco" ||
                        o.categoria == "grama" || o.categoria == "flor" || o.categoria == "arbusto";
    return planta ? Macio::planta : Macio::nada;
}

// On ground of their own colour things would vanish, were there no line round them. What joins its neighbours has
// none, nor has what is broad enough, or grows.
bool tem_contorno(const Objeto& o) {
    const auto de = [&](std::string_view familia) { return o.familia.starts_with(familia); };
    // Must stand before the line below, since a fence that collides would otherwise get its
    // outline from the "VIL_" rule.
    if (o.deitado || de("VIL_CERCA") || de("VIL_ARQUIBANCADA")) return false;
    return o.categoria == "pedra" || de("MARCO_") || de("MESA_") || de("OBJ_OSSADA") ||
           (o.colide && (de("VIL_") || (de("OBJ_") && !de("OBJ_ARVORE"))));
}

// Windows and lamps burn where the night's picture differs from the day's, fires where they are always seen.
Quadro desenhar(const Peca& p, Momento m, bool contorno) {
    constexpr double FOGUEIRA = 16;  // smaller lights are lamps
    // The outline is put on here, so that the two pictures compared below both have it or both
    // lack it.
    const auto em = [&](Momento quando) {
        const Quadro q = p.receita->desenhar(p.n, quando);
        return contorno ? q.contornado() : q;
    };
    Quadro q = em(m);
    // Compared with the day picture of the same frame, so that only light counts as a difference
    // and not movement. By day it is a copy of q, which leaves just the fires to light up.
    const Quadro dia = m.noite ? em({false, m.quadro}) : q;
    // A pixel burns when it lies within the radius of a large light. The windows and lanterns of
    // partes.cpp record radii 9 and 8, so they fall below the limit and show only through the day
    // and night comparison.
    const auto queima = [&](int x, int y) {
        return std::any_of(q.brilhos.begin(), q.brilhos.end(), [&](const Brilho& b) {
            return b.raio >= FOGUEIRA && std::hypot(x - b.x, y - b.y) <= b.raio;
        });
    };
    // Only the pixel just read is changed and `dia` is a separate picture, so earlier changes
    // cannot affect later comparisons.
    for (int y = 0; y < q.altura(); ++y)
        for (int x = 0; x < q.largura(); ++x)
            if (const Cor c = q.em(x, y); c != dia.em(x, y) || queima(x, y)) q.ponto(x, y, acesa(c));
    return q;
}

// The smoke of all chimneys: the game lays it over the houses that have `chamines`.
void por_fumaca(const Valor& t, Encomendas& e) {
    // Each phase has an entry of its own. por writes through the const reference, so t does change
    // here.
    Valor fases = lista({});
    for (int k = 0; k < FASES_DA_FUMACA; ++k) {
        const std::string id = "VIL_FUMACA_0" + std::to_string(k + 1) + "_v01",
                          arquivo = "assets/mundo/vila/" + id + ".png";
        fases.juntar(id);
        t.por(id, entrada(arquivo, fumaca(k)));
        e.push_back({arquivo, [k] { return fumaca(k); }});
    }
    // Set after the loop, when the list of phases is complete; the first phase carries the
    // animation for the rest.
    t["VIL_FUMACA_01_v01"].por("anim", dic({{"frames", fases}, {"fps", 6}}));
}

// Fills `props`. An ordinary thing gets one entry and one order; animation, night and wind add
// further pictures through the lambdas below.
Valor tabela_de_coisas(Encomendas& e) {
    Valor t = dic({});
    por_fumaca(t, e);
    // The two lists belong together by index: drawing i shows object i. Orders keep references
    // into `desenhos`, so it must stay in place until the pictures are written.
    const auto& desenhos = pecas();
    const auto& todos = objetos();
    for (size_t i = 0; i < todos.size(); ++i) {
        const Objeto& o = todos[i];
        const Peca& p = desenhos[i];
        const Receita& r = *p.receita;
        const std::string pasta = pasta_da(o);
        const bool contorno = tem_contorno(o);
        // Measured with the outline on, because desenhar writes it so.
        const Quadro dia = contorno ? p.dia.contornado() : p.dia;
        Valor v = entrada(pasta + o.id + ".png", dia);
        if (!o.categoria.empty()) v.por("category", o.categoria);
        if (o.colide) v.por("collide", true), v.por("footprint", lista({o.pegada_l, o.pegada_a}));
        por_sombra(v, dia);
        if (r.luz) {
            // Height of the first light above the foot in world pixels: a light at y 10 over a
            // foot at y 30 gives -40. Without a recorded light, -24 is taken.
            const int dy = dia.brilhos.empty() ? -24 : (dia.brilhos.front().y - dia.pe.y) * PONTO;
            v.por("luz", dic({{"raio", r.luz}, {"dy", dy}}));
        }
        e.push_back({pasta + o.id + ".png", [&p, contorno] { return desenhar(p, {}, contorno); }});

        // Further pictures of the same thing, as entries of their own that nobody places.
        auto variante = [&](const std::string& marca, std::function<Quadro()> pintar) {
            const std::string id = com_marca(o.id, marca), arquivo = pasta + id + ".png";
            t.por(id, entrada(arquivo, dia));
            e.push_back({arquivo, std::move(pintar)});
            return id;
        };
        auto outra = [&](const std::string& marca, Momento m) {
            return variante(marca, [&p, m, contorno] { return desenhar(p, m, contorno); });
        };
        // With three frames the day list is the thing itself, _Q2, _Q3, and the night list _NOITE,
        // _NOITE2, _NOITE3. The day's first frame needs no picture of its own.
        auto sequencia = [&](bool noite) {
            Valor ids = lista({noite ? outra("_NOITE", {true, 0}) : o.id});
            for (int k = 1; k < r.quadros; ++k)
                ids.juntar(outra((noite ? "_NOITE" : "_Q") + std::to_string(k + 1), {noite, k}));
            return dic({{"frames", ids}, {"fps", r.ritmo}});
        };
        if (r.quadros > 1) {
            v.por("anim", sequencia(false));
            if (r.noite) v.por("animNoite", sequencia(true));
        } else if (r.noite) {  // two still pictures, the night's first
            v.por("anim", dic({{"frames", lista({outra("_NOITE", {true, 0}), o.id})}, {"fps", 1}}));
            // The place of the day picture in the two-picture list above, counted from 0.
            v.por("abertoDia", 1);
        }
        const Macio como = macio(o);
        // Gusts use `anim` too, so they are given only to things that have neither frames nor a
        // night picture.
        if (r.quadros <= 1 && !r.noite && como != Macio::nada) {
            Valor rajada = lista({o.id, o.id});  // a rest between two gusts
            // Phase 0 is the thing at rest, already in the list twice: at 2.5 frames a second it
            // stands still for .8 seconds. `dia` is copied into each order because it ends with
            // this turn of the loop.
            for (int fase = 1; fase < FASES_DO_VENTO; ++fase)
                rajada.juntar(variante("_V" + std::to_string(fase),
                                       [dia, como, fase] { return ao_vento(dia, como, fase); }));
            v.por("anim", dic({{"frames", rajada}, {"fps", 2.5}}));
        }
        // Mouths of the chimneys measured from the foot point, negative upwards, in world pixels.
        if (!dia.chamines.empty()) {
            Valor bocas = lista({});
            for (const Lugar& c : dia.chamines)
                bocas.juntar(lista({(c.x - dia.pe.x) * PONTO, (c.y - dia.pe.y) * PONTO}));
            v.por("chamines", bocas);
        }
        t.por(o.id, v);
    }
    return t;
}

bool gravar_texto(const std::string& arquivo, const std::string& texto) {
    // Needed because an output stream does not create folders.
    std::filesystem::create_directories(std::filesystem::path(arquivo).parent_path());
    return static_cast<bool>(std::ofstream(arquivo, std::ios::binary) << texto);
}

bool somar_acrescimo(const Valor& catalogo, const std::string& arquivo) {
    std::ifstream entrada_(arquivo, std::ios::binary);
    std::stringstream texto;
    // A file that cannot be opened leaves the text empty, and ler_json then has to judge an empty
    // text.
    texto << entrada_.rdbuf();
    ErroJson erro;
    const auto v = ler_json(texto.str(), &erro);
    if (!v) {
        std::fprintf(stderr, "%s:%d: %s\n", arquivo.c_str(), erro.linha, erro.mensagem.c_str());
        return false;
    }
    // Merged section by section, so entries join those built here and do not replace the whole
    // section.
    for (const auto& [secao, entradas] : v->itens()) catalogo.dic_em(secao).fundir(entradas);
    return true;
}

}  // namespace

bool gravar_pacote(const std::string& pasta, const std::vector<std::string>& acrescimos) {
    // Must be complete before the parallel loop starts, for the workers read it without a lock.
    Encomendas encomendas;
    const Valor catalogo = dic({{"tilesets", tabela_de_folhas(encomendas)},
                                {"props", tabela_de_coisas(encomendas)},
                                {"effects", dic({})},
                                {"estradasPacote", tabela_de_estradas(encomendas)}});
    // Totems, moving water, dungeons and farm pieces are only ordered here; they add nothing to
    // the catalogue.
    for (const auto& [estilo, tons] : {std::pair{"campo", TEAL},
                                       {"floresta", GRASS},
                                       {"praia", SEA},
                                       {"deserto", GOLD},
                                       {"neve", SNOW},
                                       {"pantano", MOSS},
                                       {"mortos", INK},
                                       {"rochoso", EMBER},
                                       {"amaldicoada", ROSE}})
        encomendas.push_back(
            {std::string("assets/mundo/totens/") + estilo + ".png", [tons] { return totem(true, tons); }});

    // Two layers for each water, the ground picture and the glitter over it, as separate files.
    auto ondas = [&](std::string_view agua) {
        for (const bool brilho : {false, true})
            encomendas.push_back(
                {"assets/mundo/agua/" + std::string(agua) + (brilho ? "_brilho.png" : "_fundo.png"),
                 [=] { return agua_em_movimento(agua, brilho); }});
    };
    for (const std::string_view agua : AGUAS) ondas(agua);
    for (const std::string_view agua : AGUAS_DO_MAR) ondas(agua);
    for (const std::string_view id : masmorras())
        encomendas.push_back(
            {"assets/masmorras/" + std::string(id) + ".png", [id] { return folha_da_masmorra(id); }});
    for (const auto& [nome, tipo] :
         {std::pair{"luz", Entrada::luz}, {"vento", Entrada::vento}, {"mar", Entrada::mar}})
        encomendas.push_back({std::string("assets/masmorras/entrada_") + nome + ".png", [tipo] {
                                  // The frames stand side by side, 64 wide: frame 2 begins at x
                                  // 128.
                                  Quadro tira(64 * QUADROS_DA_ENTRADA, 60);
                                  for (int k = 0; k < QUADROS_DA_ENTRADA; ++k)
                                      tira.colar(entrada_da_masmorra(tipo, k), k * 64, 0);
                                  return tira;
                              }});
    // A name that already begins with "assets/" is a full path; other names belong to the farm's
    // folder.
    for (const PecaDaRoca& p : pecas_da_roca())
        encomendas.push_back(
            {(p.nome.starts_with("assets/") ? p.nome : "assets/farm/v3/" + p.nome) + ".png", p.pintar});

    bool certo = true;
    // `&=` does not stop at the first failure, so each bad file gets its message in a single run.
    for (const std::string& a : acrescimos) certo &= somar_acrescimo(catalogo, a);

    // Atomic because several workers may clear it at once. A failed picture does not stop the
    // others.
    std::atomic<bool> gravou{true};
    para_cada_em_paralelo(encomendas.size(), [&](size_t i) {
        const Encomenda& k = encomendas[i];
        if (!gravar_imagem(k.pintar().imagem(k.vezes), pasta + "/" + k.arquivo)) gravou = false;
    });
    if (!gravou) std::fprintf(stderr, "%s: pictures could not be written\n", pasta.c_str());
    // Short-circuits: after a failure no catalogue is written, and one from an earlier run stays
    // as it was.
    return certo && gravou &&
           gravar_texto(pasta + "/dados/assets_catalog.json", escrever_json_legivel(catalogo));
}

}  // namespace arte
