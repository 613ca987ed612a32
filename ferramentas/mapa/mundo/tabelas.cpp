/*
 * Turns the plan and the finished ground into JSON tables about regions, monsters, towns, harbours
 * and people. gravar_tabelas leads: it measures the regions first, because the world table needs
 * their real extent, then builds each table as a value in memory and writes it out. Nothing here
 * changes the Cenario. Units differ by field: most places are in tiles, region centres and boxes
 * are fractions of the world, and people in the place list keep their points.
 */
#include "ferramentas/mapa/mundo/tabelas.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

struct Medida {  // where a region really lies
    // The box starts inside out, so the first tile sets all four sides. x1 and y1 lie one past the
    // last tile: columns 10 to 12 give x0 = 10, x1 = 13 and a width of 3.
    int x0 = LARGURA_MUNDO, y0 = ALTURA_MUNDO, x1 = 0, y1 = 0, cx = 0, cy = 0;
};

std::vector<Medida> medir_regioes(const Cenario& c) {
    const size_t n = c.plano.regioes.size();
    std::vector<Medida> m(n);
    std::vector<double> sx(n), sy(n), quantos(n), melhor(n, 1e18);
    auto cada_tile = [&](auto f) {
        for (int y = 0; y < ALTURA_MUNDO; ++y)
            for (int x = 0; x < LARGURA_MUNDO; ++x) f(c.terreno.regiao.em(x, y), x, y);
    };
    cada_tile([&](size_t r, int x, int y) {
        m[r].x0 = std::min(m[r].x0, x), m[r].x1 = std::max(m[r].x1, x + 1);
        m[r].y0 = std::min(m[r].y0, y), m[r].y1 = std::max(m[r].y1, y + 1);
        sx[r] += x, sy[r] += y, ++quantos[r];
    });
    // The tile of the region nearest to its middle: rings and hooks have their centre outside.
    cada_tile([&](size_t r, int x, int y) {
        // `quantos` is at least 1 here, as r comes from a tile the first pass has counted. Of
        // equally near tiles the first, row by row, stays.
        const double d = std::hypot(x - sx[r] / quantos[r], y - sy[r] / quantos[r]);
        if (d < melhor[r]) melhor[r] = d, m[r].cx = x, m[r].cy = y;
    });
    return m;
}

Valor par(double a, double b) { return lista({a, b}); }

void gravar(const std::string& caminho, const Valor& v) { gravar_arquivo(caminho, escrever_json(v)); }

// Whoever lives in a sea is looked for on its largest islet: place and radius.
Valor ilha_habitada(const Cenario& c, const Regiao& r) {
    // Islets are matched by address, so `r` must be the very object that c.regiao returns, not a
    // copy. Of equally wide ones the first in the plan stays.
    const Contorno* maior = nullptr;
    for (const Contorno& k : c.plano.contornos)
        if (k.tipo == "ilhota" && (!maior || k.largura > maior->largura) &&
            &c.regiao(static_cast<int>(k.pontos[0].x), static_cast<int>(k.pontos[0].y)) == &r)
            maior = &k;
    // An empty value means no island; the caller tests for a list.
    if (!maior || !r.mar() || r.familias.empty()) return {};
    const Ponto meio = maior->pontos[0];
    // Place as fractions, radius in tiles: an islet 20 wide gives 14.
    return lista({meio.x / LARGURA_MUNDO, meio.y / ALTURA_MUNDO, maior->largura / 2 + 4});
}

Valor tabela_world(const Cenario& c, const std::vector<Medida>& medidas) {
    const Plano& p = c.plano;
    Valor regioes = dic();
    for (size_t i = 0; i < p.regioes.size(); ++i) {
        // Both lists run in the order of p.regioes. W and H are doubles, since a division of whole
        // numbers would cut the fractions off.
        const Medida& m = medidas[i];
        constexpr double W = LARGURA_MUNDO, H = ALTURA_MUNDO;
        regioes.por(p.regioes[i].id, dic({{"id", p.regioes[i].id},
                                          {"name", p.regioes[i].nome},
                                          {"center", par(m.cx / W, m.cy / H)},
                                          {"tileX", m.x0},
                                          {"tileY", m.y0},
                                          {"widthTiles", m.x1 - m.x0},
                                          {"heightTiles", m.y1 - m.y0},
                                          {"bbox", lista({m.x0 / W, m.y0 / H, m.x1 / W, m.y1 / H})}}));
        // The region's entry has to be there before the island can be added to it.
        if (const Valor ilha = ilha_habitada(c, p.regioes[i]); ilha.eh_lista())
            regioes[p.regioes[i].id].por("ilha", ilha);
    }
    Valor vilas = dic(), estradas = lista(), pontes = lista(), portos = lista();
    for (const Vila& v : p.vilas) vilas.por(v.id, par(v.x, v.y));
    for (const Estrada& e : c.estradas.todas) {
        Valor pts = lista();
        for (const Ponto& q : e.pontos) pts.juntar(par(q.x, q.y));
        estradas.juntar(dic({{"pts", pts}, {"a", e.a}, {"b", e.b}}));
    }
    for (const PonteDeRio& q : c.estradas.pontes) pontes.juntar(par(q.x + q.w / 2, q.y + q.h / 2));
    for (const Lugar& l : p.lugares)
        if (l.tipo == "porto")
            portos.juntar(
                dic({{"id", l.id}, {"name", l.nome}, {"x", l.x}, {"y", l.y}, {"w", l.w}, {"h", l.h}}));
    // The first town of the plan is the starting place, so the list can't be empty and its order
    // matters.
    const Vila& inicio = p.vilas.front();
    return dic({{"tileSize", PONTOS_TILE},
                {"mapa2x", true},
                {"widthTiles", LARGURA_MUNDO},
                {"heightTiles", ALTURA_MUNDO},
                {"terrain", dic({{"image", "assets/mapa/regioes.png"},
                                 {"detail", dic({{"image", "assets/mapa/mundo.png"}})}})},
                {"regions", regioes},
                {"net", dic({{"start", par(inicio.x, inicio.y)},
                             {"towns", vilas},
                             {"roads", estradas},
                             {"pontes", pontes},
                             {"fishing", portos}})}});
}

Valor tabela_regions(const Plano& p) {
    Valor todas = lista();
    for (const Regiao& r : p.regioes) {
        Valor monstros = lista();
        int n = 0;
        for (const Monstro& m : r.monstros) {
            // The number comes from the monster's place in the list, _M1 first. A monster put in
            // the middle shifts the ids of those after it.
            Valor v = dic({{"id", r.id + "_M" + std::to_string(++n)},
                           {"name", m.nome},
                           {"familia", m.familia},
                           {"level", m.nivel},
                           {"category", m.categoria},
                           {"sprite", figura_de_monstro(m.nome, m.sprite)},
                           {"hp", m.vida},
                           {"atq", m.ataque},
                           {"def", m.defesa},
                           {"xp", m.xp}});
            // Fields without a value are left out, so a reader must cope with missing keys.
            if (m.mdef > 0) v.por("mdef", m.mdef);
            if (!m.projetil.empty()) v.por("proj", m.projetil);
            if (!m.bolsa.empty()) v.por("bolsa", m.bolsa);
            if (!m.material.empty()) v.por("matsKill", lista({dic({{"item", m.material}})}));
            monstros.juntar(v);
        }
        Valor recursos = dic({{"mining", lista()}, {"lumber", lista()}, {"herbs", lista()}});
        // A sea keeps the three lists, but empty.
        if (!r.mar()) {
            std::vector<const Faixa*> faixas;
            // Bands are compared by address, so a region whose lowest and highest level fall in
            // one band names it once. This needs faixa_do_nivel to return references into the
            // plan.
            auto juntar = [&](const Faixa& f) {
                if (std::find(faixas.begin(), faixas.end(), &f) == faixas.end()) faixas.push_back(&f);
            };
            // Beginners and the people of the capitals always find the first band.
            if (r.nivel_min <= 5 || r.id == "REG_AER_11" || r.id == "REG_KAR_29" || r.id == "REG_VYR_49")
                juntar(p.faixas.front());
            // Only the two ends count: a band that lies wholly between them isn't added.
            juntar(p.faixa_do_nivel(r.nivel_min)), juntar(p.faixa_do_nivel(r.nivel_max));
            // One entry per band goes into each list, so the three stay level with each other.
            for (const Faixa* f : faixas)
                recursos["mining"].juntar(f->minerio), recursos["lumber"].juntar(f->madeira),
                    recursos["herbs"].juntar(f->erva);
        }
        todas.juntar(dic({{"id", r.id},
                          {"name", r.nome},
                          {"continent", r.continente},
                          {"biome", r.bioma},
                          {"zone", r.zona},
                          {"levelMin", r.nivel_min},
                          {"levelMax", r.nivel_max},
                          {"landmark", r.marco},
                          {"mood", r.clima},
                          {"resources", recursos},
                          {"monsters", monstros}}));
    }
    return dic({{"regions", todas}});
}

Valor tabela_cities(const Cenario& c) {
    Valor pos = dic(), totens = dic({{"padrao", "assets/mundo/totens/campo.png"}});
    // Figures stand in points; division by PONTOS_TILE gives tiles. The region is the key.
    for (const Figura& f : c.figuras)
        if (!f.totem.empty()) pos.por(f.regiao, par(f.x / PONTOS_TILE, f.y / PONTOS_TILE));
    for (const char* b :
         {"campo", "floresta", "praia", "deserto", "neve", "pantano", "mortos", "rochoso", "amaldicoada"})
        totens.por(b, "assets/mundo/totens/" + std::string(b) + ".png");
    // These three ids are also written out in tabela_regions, where they bring the first band;
    // change them together.
    return dic(
        {{"capitals", dic({{"Zavivu", "REG_AER_11"}, {"Rerez", "REG_KAR_29"}, {"Vyrthen", "REG_VYR_49"}})},
         {"teleportadores",
          dic({{"pos", pos}, {"totens", totens}, {"praca", dic({{"raioTiles", 0.1}, {"alturaPx", 150}})}})},
         {"npcAjuste", dic({{"pos", dic()}})},
         {"freeItens", dic({{"shop", "freeitens"}, {"ativo", false}})}});
}

// The quests for which training ground is there: each side has its own.
Valor curso_da_roca(const Lugar& l) {
    // An id with any other beginning gets the second pair.
    return l.id.starts_with("AREA_TREINO_AER") ? lista({"z05", "z06"}) : lista({"r05", "r06"});
}

Valor areas(const Plano& p, bool com_treino) {
    // Used twice: farm_areas.json takes the training quests with it, lugares.json does not.
    Valor todas = lista();
    for (const Lugar& l : p.lugares) {
        if (!l.fazenda()) continue;
        Valor a = dic({{"id", l.id}, {"name", l.nome}, {"x", l.x}, {"y", l.y}, {"w", l.w}, {"h", l.h}});
        if (l.tipo == "guilda") a.por("guilda", true);
        if (com_treino && l.tipo == "treino")
            a.por("treino", dic({{"cadeias", lista({curso_da_roca(l)})}}));
        todas.juntar(a);
    }
    return todas;
}

Valor lista_de_lugares(const Cenario& c) {
    Valor vilas = lista(), npcs = lista(), portos = lista();
    for (const Vila& v : c.plano.vilas)
        vilas.juntar(
            dic({{"id", v.id}, {"name", v.nome}, {"x", v.x}, {"y", v.y}, {"area", v.metade}, {"r", 7}}));
    for (const Figura& f : c.figuras) {
        // Doors and mere ornaments are left out. x and y stay in points here, whereas
        // tabela_cities divides them.
        if (f.porta() || f.decor) continue;
        Valor n = dic({{"id", f.id}, {"x", f.x}, {"y", f.y}, {"region", f.regiao}});
        if (!f.nome.empty()) n.por("nome", f.nome);
        if (!f.loja.empty()) n.por("shop", f.loja);
        // Only that there is a quest or a totem is told, not which.
        if (!f.missao.empty()) n.por("quest", true);
        if (!f.totem.empty()) n.por("teleporte", true);
        npcs.juntar(n);
    }
    for (const Lugar& l : c.plano.lugares)
        if (l.tipo == "porto") portos.juntar(dic({{"x", l.x}, {"y", l.y}, {"w", l.w}, {"h", l.h}}));
    return dic({{"towns", vilas},
                {"npcs", npcs},
                {"areas", areas(c.plano, false)},
                {"fishing", portos},
                {"areasLivres", true}});
}

}  // namespace

void gravar_tabelas(const Cenario& c, const std::string& saida) {
    const auto medidas = medir_regioes(c);
    gravar(saida + "/dados/world.json", tabela_world(c, medidas));
    gravar(saida + "/dados/regions.json", tabela_regions(c.plano));
    gravar(saida + "/dados/cities.json", tabela_cities(c));
    gravar(saida + "/dados/farm_areas.json", dic({{"areas", areas(c.plano, true)}}));
    gravar(saida + "/mapa/lugares.json", lista_de_lugares(c));
    // The same town fields as in lista_de_lugares, but found by id. The 7 stands in both places,
    // so a change belongs in both.
    Valor vilas = dic();
    for (const Vila& v : c.plano.vilas)
        vilas.por(v.id, dic({{"x", v.x}, {"y", v.y}, {"area", v.metade}, {"r", 7}}));
    gravar(saida + "/mapa/vilas.json", dic({{"vilas", vilas}}));
}
