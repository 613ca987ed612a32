// The promises of the map to the rest of the game: no people whom nobody can reach, no bridges one drowns on,
// no hole in the rim.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <set>

#include "comum/regras/monstros/moradores.h"
#include "ferramentas/conferencia/conferencias.h"
#include "ferramentas/mapa/leitura/mundo_pronto.h"
#include "ferramentas/mapa/mundo/grade.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "motor/arquivos/resumo.h"

namespace {

// As a square it is one less to each side: perto_de looks at offsets from -2 to 2.
constexpr int ALCANCE_FALA = 3;  // tiles to talk
constexpr int FOLGA_LUGAR = 6;   // tiles round a settlement where its services still work
// Tiles that must lie between a dungeon door and the edge of a town, or of an area such as a
// field.
constexpr int FOLGA_PORTAL = 6, FOLGA_ROCA = 8;
constexpr int JARDIM_DA_VILA = 16;  // tiles beyond its square in which a town has planted something
// Tiles to each side of a cook within which the cauldron must stand.
constexpr int AO_LADO = 3;
// Land without a town is accepted from this many tiles in sea regions upwards; smaller land counts
// as a trap for those who leap there.
constexpr int MENOR_ILHOTA = 40;            // tiles
constexpr double MENOR_PARTE_LIVRE = 0.10;  // of a region's rectangle must take dungeon doors

// The tables hold floating point numbers, and a plain cast would turn 2.9999 into 2; rounding
// gives 3.
int n(const Valor& v) { return static_cast<int>(std::lround(v.real())); }
int tile(const Valor& ponto) { return n(ponto) / PONTOS_TILE; }

// Loads the package once and runs the checks one after another, each writing what it finds to
// achados_. They share the numbered parts of land and sea, and the part on which each town lies,
// so a check that asks whether two places are joined just compares two numbers.
class Conferencia {
  public:
    Conferencia(const std::string& pacote, Achados& achados)
        : achados_(achados),
          m_(pacote),
          world_(m_.tabela("world")),
          lugares_(m_.json("mapa/lugares.json")),
          catalogo_(m_.tabela("assets_catalog")),
          W_(m_.largura()),
          H_(m_.altura()) {}

    // The order matters. The parts of land and sea must exist before vilas(), which looks up the
    // part of each town and fills vila_; saidas(), pessoas(), missoes() and portos() then read
    // vila_ and would judge against an empty list if they ran earlier.
    void tudo() {
        grades();
        folhas();
        terra_ = partes([&](int x, int y) { return !m_.fechado(x, y); });
        mar_ = partes([&](int x, int y) { return m_.mar_aberto(x, y); });
        vilas();
        saidas();
        totens();
        pessoas();
        balcoes();
        moradores();
        missoes();
        portos();
        estradas();
        coisas();
        rocas();
        arena();
        pesca();
        regioes();
    }

  private:
    // The values go through printf's variable arguments, so a std::string has to be passed as
    // c_str(). What varies belongs in the format and its values, not in the rule, since findings
    // are counted by rule. Places longer than 399 characters are cut.
    template <class... A>
    void falha(const std::string& regra, const char* formato, A... valores) {
        char onde[400];
        std::snprintf(onde, sizeof onde, formato, valores...);
        achados_.falha("map: " + regra, onde);
    }

    // Numbers the connected parts of the tiles for which `aberto` holds, from 1 upwards in the
    // order in which the scan meets them; 0 stays on the tiles that are not open. Tiles are joined
    // by their sides, so two that touch at a corner alone belong to different parts. A stack of
    // its own replaces recursion, which could go too deep on a large continent.
    template <class F>
    Grade<int> partes(F aberto) {
        Grade<int> p(W_, H_);
        int vistas = 0;
        std::vector<std::pair<int, int>> pilha;
        for (int y0 = 0; y0 < H_; ++y0)
            for (int x0 = 0; x0 < W_; ++x0) {
                if (p.em(x0, y0) || !aberto(x0, y0)) continue;
                // A tile gets its number before it goes on the stack, here and for the neighbours
                // below, so none is pushed twice.
                p.em(x0, y0) = ++vistas, pilha = {{x0, y0}};
                while (!pilha.empty()) {
                    const auto [x, y] = pilha.back();
                    pilha.pop_back();
                    for (auto [a, b] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
                        if (p.dentro(a, b) && !p.em(a, b) && aberto(a, b))
                            p.em(a, b) = vistas, pilha.push_back({a, b});
                }
            }
        return p;
    }

    void grades() {
        for (int cy = 0; cy < m_.linhas(); ++cy)
            for (int cx = 0; cx < m_.colunas(); ++cx) {
                const auto* p = m_.pedaco(cx, cy);
                // The later loops over chunks skip a missing one without a word, because it has
                // been reported here.
                if (!p) {
                    falha("missing chunk", "%d,%d", cx, cy);
                    continue;
                }
                constexpr size_t C = LADO_PEDACO;
                // The water grid has one row and one column more than the other two.
                if (p->fechado.size() != C * C || p->barco.size() != C * C ||
                    p->agua.size() != (C + 1) * (C + 1))
                    falha("incomplete grids", "chunk %d,%d", cx, cy);
            }
        for (int y = 0; y < H_; ++y)
            for (int x = 0; x < W_; ++x) {
                const bool borda = !x || !y || x == W_ - 1 || y == H_ - 1;
                // The rim must stop walkers and boats alike, so a tile there has to be closed and
                // must not be open sea.
                if (borda && (!m_.fechado(x, y) || m_.mar_aberto(x, y))) falha("open rim", "%d,%d", x, y);
                // Open sea has to be closed to walkers too; a tile that is both would let them
                // walk into deep water.
                if (m_.mar_aberto(x, y) && !m_.fechado(x, y)) falha("one drowns here", "%d,%d", x, y);
            }
    }

    void folhas() {
        std::vector<std::tuple<int, int, std::string>> faixas;
        for (const auto& [nome, folha] : catalogo_["tilesets"].itens()) {
            const int primeiro = n(m_.indice()["offsets"][nome]);
            if (primeiro < 1) falha("sheet without an offset", "%s", std::string(nome).c_str());
            // The end is exclusive: a sheet that starts at 1 with 100 tiles gives 1 to 101, and
            // the next may start at 101.
            faixas.push_back({primeiro, primeiro + n(folha["tilecount"]), std::string(nome)});
        }
        std::sort(faixas.begin(), faixas.end());
        // Neighbours in order of their start are enough to notice an overlap: if a sheet reaches
        // into a later one, it also reaches into the one right after it.
        for (size_t i = 1; i < faixas.size(); ++i)
            if (std::get<0>(faixas[i]) < std::get<1>(faixas[i - 1]))
                falha("sheets overlap", "%s", std::get<2>(faixas[i]).c_str());
    }

    // Free means neither closed nor under water; either is enough for a finding.
    void livre(const char* regra, const std::string& quem, int x, int y) {
        if (m_.fechado(x, y) || m_.agua(x, y)) falha(regra, "%s at %d,%d", quem.c_str(), x, y);
    }

    void vilas() {
        const Valor& vilas = world_["net"]["towns"];
        for (const auto& [id, p] : vilas.itens()) {
            const std::string nome(id);
            const int x = n(p[0]), y = n(p[1]);
            // The town point itself, the tiles left of it, above it and diagonally between those,
            // and the one below.
            for (auto [dx, dy] : {std::pair{0, 0}, {-1, 0}, {0, -1}, {-1, -1}, {0, 1}})
                livre("town point not free", nome, x + dx, y + dy);
            livre("release point not free", nome, x, y + 4);
            // The part of land is kept for the later checks, which compare other places with it.
            vila_[nome] = terra_.perto(x, y);
            if (m_.regiao(x, y) != nome) falha("town outside its region", "%s", nome.c_str());
        }
        if (vilas.tem("REG_KAR_24")) falha("retired town", "REG_KAR_24");
        const Valor& s = world_["net"]["start"];
        livre("start not free", "start", n(s[0]), n(s[1]));
        // Towns of one continent are joined by land.
        std::map<std::string, std::set<int>> terras;
        // The first seven characters name the continent: "REG_KAR_24" gives "REG_KAR". A set with
        // more than one part means that two of its towns are not joined by land; "REG_TRU" is
        // exempt.
        for (const auto& [id, parte] : vila_) terras[id.substr(0, 7)].insert(parte);
        for (const auto& [continente, quais] : terras)
            if (quais.size() > 1 && continente != "REG_TRU")
                falha("towns cut off from each other", "%s", continente.c_str());
    }

    // Heroes leap: wherever they come down, they must find a way back to a town, or to the shore of an islet.
    void saidas() {
        // For each part of land, how many of its tiles lie in sea regions. A part wholly inland
        // still gets an entry, with 0, because the bool is added in any case.
        std::map<int, int> mar;
        for (int y = 0; y < H_; ++y)
            for (int x = 0; x < W_; ++x)
                if (terra_.em(x, y)) mar[terra_.em(x, y)] += m_.regiao(x, y).starts_with("REG_MAR");
        // Parts with a town are fine, and so are those with shore enough at sea; what stays in the
        // map is land without a way out.
        for (const auto& [id, parte] : vila_) mar.erase(parte);
        std::erase_if(mar, [](const auto& ilhota) { return ilhota.second >= MENOR_ILHOTA; });
        for (int y = 0; y < H_; ++y)
            for (int x = 0; x < W_; ++x)
                if (mar.erase(terra_.em(x, y))) falha("no way out", "%d,%d", x, y);
    }

    void totens() {
        // Nine tiles below each totem must be free: for one at 50,50 these are 49 to 51 across and
        // 51 to 53 down.
        const Valor lugares = m_.tabela("cities")["teleportadores"]["pos"];
        for (const auto& [id, p] : lugares.itens())
            for (int dx = -1; dx <= 1; ++dx)
                for (int dy = 1; dy <= 3; ++dy)
                    livre("arrival of a totem not free", std::string(id), n(p[0]) + dx, n(p[1]) + dy);
    }

    // True when a tile of the given part lies in the square of 5 by 5 round the point. The test
    // for the edge of the map has to come before the tile is read.
    bool perto_de(int x, int y, int parte) const {
        for (int j = -ALCANCE_FALA + 1; j < ALCANCE_FALA; ++j)
            for (int i = -ALCANCE_FALA + 1; i < ALCANCE_FALA; ++i)
                if (terra_.dentro(x + i, y + j) && terra_.em(x + i, y + j) == parte) return true;
        return false;
    }

    // The limit of 5 leaves out just the four corners of the square, where 4 + 4 = 8, and keeps
    // offsets such as 2,1 with 4 + 1 = 5. Land of any part will do here.
    bool ao_alcance(int x, int y) const {
        for (int j = -2; j <= 2; ++j)
            for (int i = -2; i <= 2; ++i)
                if (i * i + j * j <= 5 && terra_.perto(x + i, y + j)) return true;
        return false;
    }

    // Takes tiles with fractions. A town reaches to each side by the larger of its area and its
    // radius, plus the slack: with an area of 20 and a radius of 7, a town at x 100 serves from 74
    // to 126. Fishing places and areas are rectangles given by their upper left corner and size.
    bool em_povoado(double x, double y) const {
        auto dentro = [&](double x0, double y0, double x1, double y1) {
            return x >= x0 - FOLGA_LUGAR && y >= y0 - FOLGA_LUGAR && x <= x1 + FOLGA_LUGAR &&
                   y <= y1 + FOLGA_LUGAR;
        };
        for (const Valor& v : lugares_["towns"].elementos()) {
            const double a = std::max(v["area"].real(20), v["r"].real(7));
            if (dentro(v["x"].real() - a, v["y"].real() - a, v["x"].real() + a, v["y"].real() + a))
                return true;
        }
        for (const char* lista : {"fishing", "areas"})
            for (const Valor& v : lugares_[lista].elementos())
                if (dentro(v["x"].real(), v["y"].real(), v["x"].real() + v["w"].real(),
                           v["y"].real() + v["h"].real()))
                    return true;
        return false;
    }

    void pessoas() {
        std::set<std::string> ids, salas;
        std::set<std::pair<int, int>> ocupados;
        std::map<std::string, std::pair<int, int>> no_mapa;
        const Valor figuras = m_.tabela("characters")["characters"],
                    quartos = m_.tabela("interiors")["rooms"];
        for (int cy = 0; cy < m_.linhas(); ++cy)
            for (int cx = 0; cx < m_.colunas(); ++cx) {
                const auto* p = m_.pedaco(cx, cy);
                if (!p) continue;
                for (const Valor& f : p->bruto["npcs"].elementos()) {
                    const std::string id = f["id"].texto();
                    const int px = n(f["x"]), py = n(f["y"]), x = px / PONTOS_TILE, y = py / PONTOS_TILE;
                    // The insert comes first in the condition, so each id is remembered even when
                    // it breaks another rule. Ids must be unique over the whole map, not just
                    // within a chunk.
                    if (!ids.insert(id).second || id.empty() || id.size() > 90)
                        falha("id of a person", "%s", id.c_str());
                    // Doors are entered as well, ahead of the continue below, since the list of
                    // places may name them too.
                    no_mapa[id] = {px, py};
                    const auto casa = vila_.find(f["region"].texto());
                    const int parte = casa == vila_.end() ? 0 : casa->second;
                    if (!perto_de(x, y, parte)) falha("out of reach", "%s at %d,%d", id.c_str(), x, y);
                    // A door needs a room instead of a figure, and the checks below do not apply
                    // to it. The insert into salas stands last in the condition, so that a missing
                    // room is reported once however many doors lead to it.
                    if (f["door"].logico()) {
                        const std::string sala = f["room"].texto();
                        if (quartos.eh_dic() && !quartos.tem(sala) && salas.insert(sala).second)
                            falha("door without a room", "%s", sala.c_str());
                        continue;
                    }
                    if (f.tem("shop") && !em_povoado(px / 32.0, py / 32.0))
                        falha("service outside every place", "%s", id.c_str());
                    if (figuras.eh_dic() && !figuras.tem(f["cid"].vista()))
                        falha("unknown figure", "%s (%s)", f["cid"].texto().c_str(), id.c_str());
                    if (m_.mar_aberto(x, y)) falha("stands in the sea", "%s", id.c_str());
                    if (!ocupados.insert({x, y}).second)
                        falha("two people on one spot", "%s at %d,%d", id.c_str(), x, y);
                }
            }
        // The list of places repeats people of the chunks, and both must give the same position to
        // the point.
        for (const Valor& f : lugares_["npcs"].elementos()) {
            const auto i = no_mapa.find(f["id"].texto());
            if (i == no_mapa.end() || i->second != std::pair{n(f["x"]), n(f["y"])})
                falha("two places for one person", "%s", f["id"].texto().c_str());
        }
    }

    // Who stands at a counter is left alone, and a cook has a cauldron.
    void balcoes() {
        // Two passes are needed: a monster or a cauldron may stand in the next chunk, so both
        // masks have to be full before the first counter is judged. The list holds pointers into
        // the chunks' data, which must stay where it is until then.
        Mascara monstros(W_, H_), caldeiroes(W_, H_);
        std::vector<std::pair<const Valor*, std::pair<int, int>>> balcoes;
        for (int cy = 0; cy < m_.linhas(); ++cy)
            for (int cx = 0; cx < m_.colunas(); ++cx) {
                const auto* p = m_.pedaco(cx, cy);
                if (!p) continue;
                const std::string terra = de_base64(p->bruto["sp"]["land"].vista()).value_or("");
                // Each tile takes two bytes, the low one first: 5 and 1 give 5 + 256 = 261. That
                // number counts the chunk's tiles row by row, so the remainder is the column and
                // the quotient the row. An odd byte at the end is left out.
                for (size_t i = 0; i + 1 < terra.size(); i += 2) {
                    const int k = static_cast<uint8_t>(terra[i]) | static_cast<uint8_t>(terra[i + 1]) << 8;
                    monstros.por(p->x0 + k % LADO_PEDACO, p->y0 + k / LADO_PEDACO, 1);
                }
                for (const Valor& m : p->bruto["mobs"].elementos())
                    monstros.por(tile(m["x"]), tile(m["y"]), 1);
                for (const Valor& c : p->bruto["props"].elementos())
                    if (c["id"].vista().starts_with("MOV_CALDEIRAO"))
                        caldeiroes.por(tile(c["x"]), tile(c["y"]), 1);
                for (const Valor& f : p->bruto["npcs"].elementos())
                    if (!f["door"].logico() && (f.tem("shop") || f.tem("quest")))
                        balcoes.push_back({&f, {tile(f["x"]), tile(f["y"])}});
            }
        // Distance is taken as a square, corners included: a radius of 3 covers 7 by 7 tiles.
        const auto perto = [](const Mascara& o_que, int x, int y, int raio) {
            for (int j = -raio; j <= raio; ++j)
                for (int i = -raio; i <= raio; ++i)
                    if (o_que.dentro(x + i, y + j) && o_que.em(x + i, y + j)) return true;
            return false;
        };
        for (const auto& [quem, onde] : balcoes) {
            const auto [x, y] = onde;
            const std::string id = (*quem)["id"].texto();
            if (perto(monstros, x, y, SOSSEGO_DO_BALCAO))
                falha("monsters near a counter", "%s at %d,%d", id.c_str(), x, y);
            if ((*quem)["shop"].vista() == "cozinha" && !perto(caldeiroes, x, y, AO_LADO))
                falha("cook without a cauldron", "%s at %d,%d", id.c_str(), x, y);
        }
    }

    // Each has land of his region to live on, or a dungeon.
    void moradores() {
        // habitadas holds regions with land enough in a single chunk, presos the names of monsters
        // in dungeons. The land is packed at two bytes a tile, so half its length is the number of
        // tiles. Small patches in several chunks are not added up.
        std::set<std::string> habitadas, presos;
        for (int cy = 0; cy < m_.linhas(); ++cy)
            for (int cx = 0; cx < m_.colunas(); ++cx)
                if (const auto* p = m_.pedaco(cx, cy))
                    if (const Valor& sp = p->bruto["sp"];
                        n(sp["cid"]) == 0 &&
                        de_base64(sp["land"].vista()).value_or("").size() / 2 >= Moradores::TERRA_MINIMA)
                        habitadas.insert(sp["rid"].texto());
        const Valor masmorras = m_.tabela("masmorras")["masmorras"],
                    regioes = m_.tabela("regions")["regions"];
        for (const auto& [id, masmorra] : masmorras.itens())
            for (const Valor& m : masmorra["monstros"].elementos()) presos.insert(m["nome"].texto());
        for (const Valor& r : regioes.elementos())
            for (const Valor& m : r["monsters"].elementos())
                if (!habitadas.contains(r["id"].texto()) && !presos.contains(m["name"].texto()))
                    falha("monster that lives nowhere", "%s", m["name"].texto().c_str());
    }

    // A radius that rounds to 0 counts as 4 tiles.
    static int raio(const Valor& o) { return n(o["raio"]) ? n(o["raio"]) : 4; }

    static bool pede(const Valor& missao, std::string_view tipo) {
        for (const Valor& e : missao["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos())
                if (o["t"].vista() == tipo) return true;
        return false;
    }

    // The first place that it sends him to lies before its giver's feet. A region counts from afar for who was there
    // once: only its taker brings him there again.
    bool feita_onde_se_pede(const Valor& q, const Valor& gente) const {
        // Who takes the quest back is the giver, unless the quest names somebody else for its end.
        // The town is the giver's, since his position is given as an offset from its point.
        const Valor &quem = gente[q["npc"].vista()],
                    &fim = q.tem("npcFim") ? gente[q["npcFim"].vista()] : quem,
                    &vila = world_["net"]["towns"][quem["cidade"].vista()];
        for (const Valor& e : q["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos()) {
                // The first goal of either kind decides, and later ones are not looked at. A
                // region is accepted when it is the town of whoever takes the quest back.
                if (o["t"].vista() == "regiao") return o["alvo"] != fim["cidade"];
                // With a radius of 4 the limit is 7 tiles: a giver 2 tiles right of a town point
                // at 100,100 is too near to a goal at 105,100, just 3 tiles away.
                if (o["t"].vista() == "chegar")
                    return std::hypot(n(vila[0]) + n(quem["dx"]) - n(o["ponto"][0]),
                                      n(vila[1]) + n(quem["dy"]) - n(o["ponto"][1])) <=
                           raio(o) + ALCANCE_FALA;
            }
        return false;
    }

    // Where quests send people, from whatever town, and where their elites wait.
    void missoes() {
        std::set<int> terras;
        for (const auto& [vila, parte] : vila_) terras.insert(parte);
        const Valor& porto = world_["net"]["fishing"][0];
        // The sea that counts is the one 18 tiles below the first port, the same offset that
        // portos() uses to find a port's basin.
        const int mar = mar_.perto(n(porto["x"]), n(porto["y"]) + 18);
        const auto chega = [&](const Valor& missao, const Valor& o) {
            const int x = n(o["ponto"][0]), y = n(o["ponto"][1]), raio = Conferencia::raio(o);
            // A goal at sea must lie in that basin, and the quest must also have a goal of
            // boarding, or nobody would have a boat for it. Such a point never falls through to
            // the search for land.
            if (m_.mar_aberto(x, y)) return mar_.em(x, y) == mar && pede(missao, "embarcar");
            // On land, one tile that is joined to some town is enough, anywhere in the circle
            // round the goal.
            for (int j = -raio; j <= raio; ++j)
                for (int i = -raio; i <= raio; ++i)
                    if (std::hypot(i, j) <= raio && terra_.dentro(x + i, y + j) &&
                        terras.contains(terra_.em(x + i, y + j)))
                        return true;
            return false;
        };
        std::map<std::string, int> nivel_min;
        const Valor regioes = m_.tabela("regions")["regions"];
        for (const Valor& r : regioes.elementos()) nivel_min[r["id"].texto()] = n(r["levelMin"]);
        const auto forte_demais = [&](const Valor& missao, const Valor& o) {
            const std::string la = m_.regiao(n(o["ponto"][0]), n(o["ponto"][1]));
            // A region that is not in the table gets level 0 from the map's operator[], so it is
            // never too strong.
            return nivel_min[la] > n(missao["nivel"]) + MAIS_FORTE_NA_MISSAO;
        };
        std::map<std::string, Valor> rocas;
        const Valor areas = m_.tabela("farm_areas")["areas"], missoes = m_.tabela("quests");
        for (const Valor& a : areas.elementos()) rocas[a["id"].texto()] = a;
        for (const Valor& q : missoes["quests"].elementos()) {
            const std::string id = q["id"].texto();
            for (const Valor& e : q["etapas"].elementos())
                for (const Valor& o : e["objetivos"].elementos()) {
                    // Goals without a point on the map have nothing to be reached.
                    if (!o["ponto"].eh_lista()) continue;
                    const std::string texto = o["texto"].texto();
                    if (!chega(q, o))
                        falha("quest sends people out of reach", "%s: %s", id.c_str(), texto.c_str());
                    if (forte_demais(q, o))
                        falha("quest leads among monsters who are too strong", "%s: %s", id.c_str(),
                              texto.c_str());
                }
            if (feita_onde_se_pede(q, missoes["npcs"]))
                falha("quest that is done where it is given", "%s", id.c_str());
            const Valor& elite = q["eliteQuest"];
            if (!elite.eh_dic()) continue;
            const Valor& a = rocas[elite["area"].texto()];
            // The elite stands above the middle of its area: x 200, width 11, y 80 and 5 tiles
            // above give 205,75.
            const int x = n(a["x"]) + n(a["w"]) / 2, y = n(a["y"]) - n(elite["acimaTiles"]);
            livre("no room for the elite of a quest", id, x, y);
            if (m_.regiao(x, y) != elite["regiao"].texto())
                falha("elite outside its region", "%s", id.c_str());
            // The first goal of the first step has to point within 8 tiles of the elite, in a
            // straight line.
            const Valor& mostra = q["etapas"][0]["objetivos"][0]["onde"]["ponto"];
            if (std::hypot(n(mostra[0]) - x, n(mostra[1]) - y) > 8)
                falha("nobody is led to the elite of a quest", "%s: %d,%d", id.c_str(), x, y);
        }
    }

    void portos() {
        std::map<int, int> bacias;
        for (const Valor& p : world_["net"]["fishing"].elementos()) {
            const std::string id = p["id"].texto();
            // A port is measured from the middle of its upper edge: the landing lies 2 tiles above
            // it, the basin is looked for 18 below.
            const int x = n(p["x"]) + n(p["w"]) / 2, y = n(p["y"]);
            livre("no landing at the port", id, x, y - 2);
            const int bacia = mar_.perto(x, y + 18);
            if (!bacia) falha("port without a basin", "%s", id.c_str());
            ++bacias[bacia];
            // A basin needs 19 by 22 tiles of open sea, from 9 left to 9 right and from 8 to 29
            // below.
            for (int j = 8; j < 30; ++j)
                for (int i = -9; i <= 9; ++i)
                    if (!m_.mar_aberto(x + i, y + j)) {
                        falha("narrow basin", "%s at %d,%d", id.c_str(), x + i, y + j);
                        // Ends both loops at once, so that a narrow basin is one finding and not
                        // one for each tile.
                        i = j = 99;
                    }
            // The id without its first six characters, put behind "REG_", names the port's town.
            // substr throws when the id is shorter than six; a port whose town is not in the list
            // is not compared.
            const auto v = vila_.find("REG_" + id.substr(6));
            if (v != vila_.end() && terra_.perto(x, y - 2) != v->second)
                falha("port cut off from its town", "%s", id.c_str());
        }
        // A port without a basin adds the key 0, which counts as a part of its own here.
        if (bacias.size() > 1) falha("seas not joined", "%zu parts", bacias.size());
    }

    void estradas() {
        for (const Valor& e : world_["net"]["roads"].elementos())
            for (const Valor& p : e["pts"].elementos()) {
                // Points of a road may have fractions, and the tile is the one they lie in, so
                // this cuts where n() would round: 3.7 gives 3.
                const int x = static_cast<int>(p[0].real()), y = static_cast<int>(p[1].real());
                // A point near the corner of a closed tile is still passable from beside it, so
                // the left and upper neighbours must be closed too.
                if (m_.fechado(x, y) && m_.fechado(x - 1, y) && m_.fechado(x, y - 1))
                    falha("blocked road", "%d,%d", x, y);
            }
    }

    static bool da_natureza(std::string_view categoria) {
        static const std::set<std::string_view> NOS = {"arvore",   "pedra", "flor",   "grama",
                                                       "cogumelo", "junco", "arbusto"};
        return NOS.contains(categoria);
    }

    // The town is a square round its centre: with an area of 20 and a slack of 16, it reaches 36
    // tiles to each side.
    bool na_vila(int x, int y, int folga) const {
        return std::ranges::any_of(lugares_["towns"].elementos(), [&](const Valor& v) {
            return std::max(std::abs(x - n(v["x"])), std::abs(y - n(v["y"]))) <= n(v["area"]) + folga;
        });
    }

    // What players work at has a name of its own, and somewhere to stand; what a town has planted has none.
    void coisas() {
        std::set<std::string> oids;
        const Valor& props = catalogo_["props"];
        for (int cy = 0; cy < m_.linhas(); ++cy)
            for (int cx = 0; cx < m_.colunas(); ++cx) {
                const auto* p = m_.pedaco(cx, cy);
                if (!p) continue;
                for (const Valor& c : p->bruto["props"].elementos()) {
                    const std::string id = c["id"].texto(), oid = c["oid"].texto();
                    const int x = n(c["x"]) / PONTOS_TILE, y = n(c["y"]) / PONTOS_TILE;
                    if (props.eh_dic() && !props.tem(id)) falha("unknown thing", "%s", id.c_str());
                    // Names of nodes are unique over the whole map. The insert comes first, so
                    // that a name which is too long is remembered as well.
                    if (!oid.empty() && (!oids.insert(oid).second || oid.size() > 80))
                        falha("name of a node", "%s", oid.c_str());
                    const bool recurso =
                        id.starts_with("MIN_") || id.starts_with("MAD_") || id.starts_with("ERV_");
                    if (recurso && !ao_alcance(x, y))
                        falha("nobody can work here", "%s at %d,%d", id.c_str(), x, y);
                    const Valor& o = props[id];
                    if (recurso || da_natureza(o["category"].vista())) {
                        const bool mar = m_.regiao(x, y).starts_with("REG_MAR");
                        // At sea or within a town's square no growth or ore may have a name. The
                        // next test asks for a name from each resource, so a resource in such a
                        // place is reported either way. Plain plants may go without one at sea,
                        // and up to 16 tiles beyond a town's square.
                        if ((mar || na_vila(x, y, 0)) && !oid.empty())
                            falha("node where nobody may work", "%s at %d,%d", id.c_str(), x, y);
                        if (oid.empty() && (recurso || (!mar && !na_vila(x, y, JARDIM_DA_VILA))))
                            falha("node without a name", "%s at %d,%d", id.c_str(), x, y);
                    }
                    if (oid.empty() || !o["collide"].logico()) continue;
                    const int w = std::max(1, n(o["footprint"][0]));
                    // The footprint is one row of tiles round x: a width of 3 at x 10 covers 9 to
                    // 11, a width of 2 covers 9 and 10. Each must be closed and lie in the chunk
                    // that holds the thing.
                    for (int i = x - w / 2; i < x - w / 2 + w; ++i) {
                        if (!m_.fechado(i, y))
                            falha("node one walks through", "%s at %d,%d", id.c_str(), x, y);
                        if (i / LADO_PEDACO != cx)
                            falha("node over two chunks", "%s at %d,%d", id.c_str(), x, y);
                    }
                }
            }
    }

    void rocas() {
        const Valor todas = m_.tabela("farm_areas")["areas"];
        for (const Valor& a : todas.elementos())
            for (int y = n(a["y"]); y < n(a["y"]) + n(a["h"]); ++y)
                for (int x = n(a["x"]); x < n(a["x"]) + n(a["w"]); ++x)
                    livre("farm land not free", a["id"].texto(), x, y);
    }

    // Things to run round stand on the field, but nobody who is called there appears in one or is shut in.
    void arena() {
        const Valor tabela = m_.tabela("eventos"), &centro = tabela["campo"]["centro"];
        if (!centro.eh_lista()) return falha("no field for the arena", "eventos.campo");
        // Places in the arena are offsets from its centre. They have to be on the same part of
        // land as the centre, and if the centre has no part, each place is reported.
        const int cx = n(centro[0]), cy = n(centro[1]), campo = terra_.perto(cx, cy);
        for (const auto& [id, jogo] : tabela["eventos"].itens())
            for (const auto& [lado, pontos] : jogo["nascer"].itens())
                for (const Valor& p : pontos.elementos())
                    if (const int x = cx + n(p[0]), y = cy + n(p[1]); !campo || terra_.perto(x, y) != campo)
                        falha("place in the arena not free", "%s at %d,%d", std::string(lado).c_str(), x, y);
    }

    void pesca() {
        const Valor pontos = m_.tabela("fishing")["spots"];
        for (const Valor& s : pontos.elementos()) {
            const int x = n(s["x"]), y = n(s["y"]), raio = n(s["radius"]);
            const std::string id = s["id"].texto();
            if (!m_.agua(x, y)) falha("fish on dry land", "%s at %d,%d", id.c_str(), x, y);
            // Fish of the sea need open sea and no shore, so the search for a bank is skipped for
            // them.
            if (s["env"].texto() == "Mar") {
                if (!m_.mar_aberto(x, y)) falha("sea fish without a sea", "%s", id.c_str());
                continue;
            }
            bool margem = false;
            // Some tile that is not closed must lie within the radius plus 2: for a radius of 3,
            // at most 5 tiles from the middle.
            for (int j = -raio - 2; j <= raio + 2; ++j)
                for (int i = -raio - 2; i <= raio + 2; ++i)
                    margem = margem || (std::hypot(i, j) <= raio + 2 && !m_.fechado(x + i, y + j));
            if (!margem) falha("fish out of reach", "%s", id.c_str());
        }
    }

    // Doors of dungeons are drawn by chance inside a region's rectangle.
    void regioes() {
        for (const auto& [id, r] : world_["regions"].itens()) {
            const std::string nome(id);
            if (nome.starts_with("REG_MAR")) continue;
            int serve = 0, total = 0;
            // Every third tile in both directions is a sample, which keeps the cost down and the
            // share about the same.
            for (int y = n(r["tileY"]); y < n(r["tileY"]) + n(r["heightTiles"]); y += 3)
                for (int x = n(r["tileX"]); x < n(r["tileX"]) + n(r["widthTiles"]); x += 3) {
                    ++total;
                    const int i = x % LADO_PEDACO, j = y % LADO_PEDACO;
                    // Samples near a chunk's edge or in another region cannot take a door, yet
                    // they stay in the total, because the share is that of the whole rectangle.
                    if (i < 1 || j < 1 || i > 29 || j > 29 || m_.regiao(x, y) != nome) continue;
                    bool livre = true;
                    // A door needs the 3 by 3 tiles round it open, dry and not barred to doors.
                    for (int b = -1; b <= 1; ++b)
                        for (int a = -1; a <= 1; ++a)
                            livre = livre && !m_.fechado(x + a, y + b) && !m_.agua(x + a, y + b) &&
                                    !m_.sem_portal(x + a, y + b);
                    for (const Valor& v : lugares_["towns"].elementos())
                        livre = livre && std::max(std::abs(x - n(v["x"])), std::abs(y - n(v["y"]))) >
                                             n(v["area"]) + FOLGA_PORTAL;
                    for (const Valor& a : lugares_["areas"].elementos())
                        livre = livre && !(x >= n(a["x"]) - FOLGA_ROCA && y >= n(a["y"]) - FOLGA_ROCA &&
                                           x < n(a["x"]) + n(a["w"]) + FOLGA_ROCA &&
                                           y < n(a["y"]) + n(a["h"]) + FOLGA_ROCA);
                    serve += livre;
                }
            // With 200 samples at least 20 must serve, and 19 are reported. A rectangle without
            // samples passes, as 0 is not less than 0.
            if (serve < total * MENOR_PARTE_LIVRE)
                falha("too little room for dungeon doors", "%s: %d of %d", nome.c_str(), serve, total);
        }
    }

    Achados& achados_;
    // Must stay ahead of the members below: they are initialised in the order of declaration, and
    // the tables and sizes are read from it.
    MundoPronto m_;
    Valor world_, lugares_, catalogo_;
    int W_, H_;
    Grade<int> terra_, mar_;
    std::map<std::string, int> vila_;  // land part of each town
};

}  // namespace

void conferir_mapa(const std::string& pasta, Achados& achados) { Conferencia(pasta, achados).tudo(); }
