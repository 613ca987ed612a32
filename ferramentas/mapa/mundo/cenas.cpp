/*
 * Reads hand-written scenes from a text file and sets them up in the world. ler_cenas turns each
 * line into a part of the latest scene and stops at the first mistake; serve then tells whether a
 * scene suits a place and its people. montar_cena tests the things, puts them down, adds the
 * people and lays the grounds last. All places in a scene are tiles counted from its middle, which
 * is why espelhada can turn it round by changing dx alone.
 */
#include "ferramentas/mapa/mundo/cenas.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

std::string maiusculas(std::string_view s) {
    std::string r(s);
    // toupper is undefined for a negative char, hence the step through unsigned char.
    for (char& k : r) k = static_cast<char>(std::toupper(static_cast<unsigned char>(k)));
    return r;
}

// Water must reach one tile beyond the footprint on all sides and be clear of planks, so that
// nothing floats against a bank or pier.
bool flutua(const Cenario& c, const arte::Objeto& o, int tx, int ty) {
    const Cenario::Pegada p = Cenario::pegada(o, tx, ty);
    for (int y = p.y0 - 1; y <= p.y1 + 1; ++y)
        for (int x = p.x0 - 1; x <= p.x1 + 1; ++x)
            if (!c.terreno.molhado(x, y) || c.tem(x, y, PASSARELA)) return false;
    return true;
}

// These are the words that cultura_da_regiao returns. A people missing here would count in serve
// as an ordinary place.
bool povo(std::string_view s) { return s == "zavivu" || s == "rerez" || s == "vyrthen"; }

}  // namespace

// Words for peoples only narrow the choice: "campo rerez" serves a field of the rerez alone, while
// "campo" serves a field of anybody.
bool Cena::serve(std::string_view lugar, std::string_view cultura) const {
    bool aqui = false, algum_povo = false, este_povo = false;
    for (const std::string& o : onde) {
        if (o == lugar) aqui = true;
        if (povo(o)) algum_povo = true, este_povo = este_povo || o == cultura;
    }
    return aqui && (!algum_povo || este_povo);
}

// A piece with dy 1 asks for row 3, and a ground with dy 0 and ry 2.5 asks for row 4. The result
// is 4, or less if the scene's own half height is less. People do not count.
int Cena::beira() const {
    int y = -meia_altura;
    for (const Peca& p : pecas) y = std::max(y, p.dy + 2);
    for (const Mancha& m : manchas) y = std::max(y, static_cast<int>(std::ceil(m.dy + m.ry)) + 1);
    return std::min(y, meia_altura);
}

std::vector<Cena> ler_cenas(const std::string& arquivo) {
    std::ifstream entrada(arquivo);
    if (!entrada) throw std::runtime_error("cannot read " + arquivo);
    std::vector<Cena> cenas;
    int numero = 0;
    for (std::string linha; std::getline(entrada, linha);) {
        // Blank lines and remarks are counted, too, so that an error names the line as an editor
        // shows it.
        ++numero;
        auto erro = [&](const char* que) {
            return std::runtime_error(arquivo + ":" + std::to_string(numero) + ": " + que);
        };
        if (linha.empty() || linha[0] == '#') continue;
        std::istringstream texto(linha);
        std::string primeira;
        texto >> primeira;
        if (primeira == "cena") {
            Cena c;
            std::string nome, onde;
            // The form is "cena name | places | half width half height". The blanks round the name
            // are cut off below, since later code keeps it as it is here.
            std::getline(texto, nome, '|'), std::getline(texto, onde, '|');
            if (!(texto >> c.meia_largura >> c.meia_altura)) throw erro("a scene needs its size");
            const size_t de = nome.find_first_not_of(' '), ate = nome.find_last_not_of(' ');
            c.nome = de == std::string::npos ? "" : nome.substr(de, ate - de + 1);
            std::istringstream lugares(onde);
            for (std::string o; lugares >> o;) c.onde.push_back(o);
            cenas.push_back(std::move(c));
            continue;
        }
        if (cenas.empty()) throw erro("a thing before the first scene");
        if (primeira == "piso" || primeira == "eira" || primeira == "chao" || primeira == "agua" ||
            primeira == "alto") {
            const bool sem_nome = primeira == "agua" || primeira == "alto";
            // The kind is only provisional for "piso", "eira" and "chao", which set their own
            // below.
            Cena::Mancha m{primeira == "alto" ? Cena::Mancha::De::Alto : Cena::Mancha::De::Agua,
                           0,
                           0,
                           0,
                           0,
                           0,
                           primeira == "eira" || primeira == "alto"};
            std::string qual;
            if (!sem_nome && !(texto >> qual)) throw erro("which ground?");
            if (!(texto >> m.dx >> m.dy >> m.rx >> m.ry)) throw erro("a ground needs its place and size");
            if (primeira == "chao") {
                if (!arte::chao(qual)) throw erro("unknown ground");
                m.de = Cena::Mancha::De::Chao, m.qual = indice_do_chao(qual);
            } else if (!sem_nome) {
                // via_por_nome gives 0 for "*" as for any word it does not know. "*" keeps that 0,
                // which means the paving of the people there; "-" and "rua" get marks of their
                // own; what is still 0 after that is a mistake.
                m.de = Cena::Mancha::De::Via, m.qual = static_cast<uint8_t>(via_por_nome(qual));
                if (qual == "-") m.qual = Cena::SEM_PISO;
                if (qual == "rua") m.qual = Cena::DA_TERRA;
                if (!m.qual && qual != "*") throw erro("unknown paving");
            }
            cenas.back().manchas.push_back(m);
            continue;
        }
        if (primeira == "uma") {
            cenas.back().uma = true;
            continue;
        }
        if (primeira == "lugar") {
            Cena::Posto p{};
            if (!(texto >> p.quem >> p.dx >> p.dy)) throw erro("whose place, and where?");
            cenas.back().postos.push_back(p);
            continue;
        }
        if (primeira == "gente") {
            Cena::Pessoa p{};
            if (!(texto >> p.oficio >> p.dx >> p.dy)) throw erro("who, and where?");
            cenas.back().gente.push_back(p);
            continue;
        }
        // Any other first word is itself the family of a thing; after "boia" the family is the
        // next word.
        Cena::Peca p{primeira, 0, 0, primeira == "boia"};
        if (p.boia && !(texto >> p.familia)) throw erro("what floats there?");
        if (!(texto >> p.dx >> p.dy)) throw erro("expected a thing and where it stands");
        const bool de_cada = p.familia.ends_with("*");
        // A family that ends in "*" is completed with the people's name when the scene is set up.
        // Here one people's version stands for all; a version that another people lacks counts as
        // not fitting in montar_cena.
        if (!Cenario::um_de(de_cada ? p.familia.substr(0, p.familia.size() - 1) + "ZAVIVU" : p.familia, 0, 0))
            throw erro("unknown thing");
        // A row is written as count and steps: "0 2 3 4 0" after the family puts three things at
        // dx 0, 4 and 8, all at dy 2. Without a count there is one.
        int vezes = 1, passo_x = 0, passo_y = 0;
        if (texto >> vezes && !(texto >> passo_x >> passo_y)) throw erro("a row needs its steps");
        for (int k = 0; k < std::max(1, vezes); ++k) {
            cenas.back().pecas.push_back(p);
            p.dx += passo_x, p.dy += passo_y;
        }
    }
    return cenas;
}

bool montar_cena(Cenario& c, const Cena& cena, std::string_view cultura, int tx, int ty, bool inteira) {
    // Everything is tested before anything is put down, so a scene that must be whole can still be
    // refused without leaving a trace.
    std::vector<std::pair<const arte::Objeto*, const Cena::Peca*>> coisas;
    for (const Cena::Peca& p : cena.pecas) {
        std::string familia = p.familia;
        if (familia.ends_with("*")) familia = familia.substr(0, familia.size() - 1) + maiusculas(cultura);
        // Houses take the style of the town in their region, but a scene that exists once keeps
        // the houses it names.
        const bool como_na_vila = familia.starts_with("CAS_") && !cena.uma;
        const Vila* vila = como_na_vila ? c.plano.vila(c.regiao(tx, ty).id) : nullptr;
        if (vila)
            familia = arte::familia_no_estilo(familia, vila->estilo);  // like the houses in the next town
        const arte::Objeto* o = Cenario::um_de(familia, tx + p.dx, ty + p.dy);
        const bool cabe =
            o && (p.boia ? flutua(c, *o, tx + p.dx, ty + p.dy) : c.cabe(*o, tx + p.dx, ty + p.dy));
        if (!cabe && inteira) return false;
        if (cabe) coisas.push_back({o, &p});
    }
    for (const auto& [o, p] : coisas) {
        const int x = tx + p->dx, y = ty + p->dy;
        // What this loop has already put down blocks its ground, so the first test no longer
        // holds. A whole scene skips this, and its parts may share ground.
        if (!inteira && !p->boia && !c.cabe(*o, x, y))
            continue;  // two parts of one scene may want the same ground
        // Loose things are moved by -4 to 4 pixels sideways and 0 to 7 up: 100 gives -3 and -6.
        // Fences and buildings would show gaps and stay in line.
        const uint32_t s = sorte_do_lugar(x, y, 55);
        const bool em_fila = p->familia.starts_with("VIL_CERCA") || o->categoria == "construcao";
        c.por(*o, x, y, em_fila ? 0 : static_cast<int>(s % 9) - 4,
              em_fila ? 0 : -static_cast<int>(s / 16 % 8));
    }
    for (const Cena::Pessoa& p : cena.gente) {
        const int x = tx + p.dx, y = ty + p.dy;
        // People come after the things, so nobody is set on a tile that the scene has just
        // blocked.
        if (c.fechado(x, y)) continue;
        Figura f;
        f.id = "gente_" + std::to_string(x) + "_" + std::to_string(y);
        const int sorte = static_cast<int>(sorte_do_lugar(x, y, 56) % 1000);
        const bool conhecido = std::ranges::any_of(c.plano.pessoas, [&](const Pessoa& q) { return q.id == p.oficio; });
        f.cid = conhecido                 ? figura_de_pessoa(p.oficio)
                : p.oficio == "morador" ? figura_de_morador(sorte)
                                        : figura_de_oficio(p.oficio, sorte);
        f.regiao = c.regiao(x, y).id, f.x = pe_x(x), f.y = pe_y(y), f.decor = true;
        // Keeps later solid things off the tile, its two sides and the row before it.
        c.marcar(x - 1, y, x + 1, y + 1, LIVRE);
        c.figuras.push_back(f);
    }
    // Grounds must wait until the things stand: cabe refuses a tile that a road touches, so the
    // scene's own paving would keep them off.
    assentar_manchas(c, cena, cultura, tx, ty);
    c.cenas.push_back({cena.nome, tx, ty + cena.beira()});
    return true;
}

void assentar_manchas(Cenario& c, const Cena& cena, std::string_view cultura, int tx, int ty) {
    static const Ruido beira(57, 4);  // only people lay round things round
    for (const Cena::Mancha& m : cena.manchas)
        for (int j = static_cast<int>(-m.ry - 1); j <= m.ry + 2; ++j)
            for (int i = static_cast<int>(-m.rx - 1); i <= m.rx + 2; ++i) {
                // The middle of a tile lies half a step from its corners, so corners 0 and 1 are
                // equally near. A straight ground with rx 1.5 takes corners -1 to 2, which is
                // three tiles.
                const double u = std::abs((i - 0.5) / m.rx), v = std::abs((j - 0.5) / m.ry);
                const int x = tx + static_cast<int>(m.dx) + i, y = ty + static_cast<int>(m.dy) + j;
                const double solta = m.de == Cena::Mancha::De::Via ? 0 : 0.4 * beira.solto(x, y);
                if (m.reta ? u > 1 || v > 1 : u * u + v * v >= 1 + solta) continue;
                // Water that is already there stays as it is, so no ground paves it and no pond
                // replaces the sea.
                if (!c.chao.dentro(x, y) || c.terreno.agua.em(x, y) != Agua::Seco) continue;
                if (m.de == Cena::Mancha::De::Chao)
                    c.chao.em(x, y) = m.qual;
                else if (m.de == Cena::Mancha::De::Agua) {
                    if (c.via.em(x, y) == Via::Nenhuma) c.terreno.agua.em(x, y) = Agua::Lago;
                } else if (m.de == Cena::Mancha::De::Alto)
                    c.alto.em(x, y) = 1;
                else if (m.qual == Cena::SEM_PISO)
                    c.via.em(x, y) = Via::Nenhuma;
                else if (m.qual == Cena::DA_TERRA)
                    c.via.em(x, y) =
                        std::max(c.via.em(x, y), via_do_chao(arte::chaos()[c.chao.em(x, y)].nome));
                else
                    c.via.em(x, y) = std::max(c.via.em(x, y),
                                              m.qual ? static_cast<Via>(m.qual) : calcada_do_povo(cultura));
            }
}

Cena espelhada(const Cena& cena) {
    Cena e = cena;
    for (Cena::Peca& p : e.pecas) {
        const arte::Objeto* o = Cenario::um_de(p.familia, 0, 0);
        // What is an even number of tiles broad stands on a line between two.
        p.dx = (o && o->pegada_l % 2 == 0 ? 1 : 0) - p.dx;
    }
    for (Cena::Mancha& m : e.manchas) m.dx = -m.dx;
    for (Cena::Pessoa& p : e.gente) p.dx = -p.dx;
    for (Cena::Posto& p : e.postos) p.dx = -p.dx;
    return e;
}
