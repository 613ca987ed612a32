// The list of things with their names, sizes and places; the pictures are drawn by the recipes.
#include <algorithm>
#include <map>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/receitas.h"
#include "ferramentas/base/paralelo.h"

namespace arte {

namespace {

// Draws the recipes' pictures, derives a catalogue of objects from them, and finds objects by id,
// by family or by a name put together from type, culture and level. Each table is a function-local
// static built on first use: objetos() calls pecas(), which draws every variant, and por_id() then
// indexes the result. The pointers handed out lead into these tables, so nothing may alter them
// afterwards.
std::string numerado(std::string familia, int n) {
    familia += n < 10 ? "_0" : "_";
    familia += std::to_string(n);
    return familia += "_v01";
}

// Only a to z are raised, byte by byte, so digits, underscores and accented letters pass
// unchanged: CAS with loja gives CAS_LOJA.
std::string da_cultura(std::string familia, std::string_view cultura) {
    familia += '_';
    for (const char c : cultura) familia += static_cast<char>(c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c);
    return familia;
}

const Receitas& receitas() {
    static const Receitas todas = [] {
        Receitas r;
        receitas_da_mata(r), receitas_da_vila(r), receitas_das_casas(r), receitas_dos_recursos(r),
            receitas_dos_moveis(r), receitas_dos_marcos(r), receitas_da_roca(r), receitas_da_praca(r);
        return r;
    }();
    return todas;
}

std::vector<Objeto> fazer_objetos() {
    std::vector<Objeto> r;
    for (const Peca& p : pecas()) {
        const Receita& f = *p.receita;
        const Quadro& q = p.dia;
        Objeto o;
        o.id = f.sem_numero ? f.familia + "_v01" : numerado(f.familia, p.n), o.familia = f.familia;
        o.categoria = f.categoria, o.cultura = f.cultura;
        o.largura = q.largura() * 2, o.altura = q.altura() * 2;
        o.pe_x = q.pe.x * 2, o.pe_y = q.pe.y * 2;
        // Has to read the recipe's own value: the next line lifts the breadth to at least 1, and a
        // thing without a footprint would then count as solid.
        o.colide = f.pegada_l > 0;
        o.pegada_l = std::max(1, f.pegada_l), o.pegada_a = f.pegada_a;
        o.vao = f.vao, o.deitado = f.deitado;
        for (const Lugar& d : q.portas) o.portas.push_back({(d.x - q.pe.x) * 2, (d.y - q.pe.y) * 2});
        r.push_back(std::move(o));
    }
    return r;
}

const std::map<std::string, const Objeto*, std::less<>>& por_id() {
    static const auto mapa = [] {
        std::map<std::string, const Objeto*, std::less<>> m;
        for (const Objeto& o : objetos()) m[o.id] = &o;
        return m;
    }();
    return mapa;
}

}  // namespace

const std::vector<Peca>& pecas() {
    static const std::vector<Peca> todas = [] {
        std::vector<Peca> r;
        for (const Receita& f : receitas())
            for (int n = 1; n <= f.quantos; ++n) r.push_back({&f, n, Quadro(0, 0)});
        // All slots exist before the drawing starts, so the vector does not grow under the workers
        // and each job writes only to its own place.
        para_cada_em_paralelo(r.size(), [&](size_t i) { r[i].dia = r[i].receita->desenhar(r[i].n, {}); });
        return r;
    }();
    return todas;
}

const std::vector<Objeto>& objetos() {
    static const std::vector<Objeto> todos = fazer_objetos();
    return todos;
}

const Objeto* objeto(std::string_view id) {
    const auto i = por_id().find(id);
    return i == por_id().end() ? nullptr : i->second;
}

std::vector<const Objeto*> familia(std::string_view nome) {
    std::vector<const Objeto*> r;
    for (const Objeto& o : objetos())
        if (o.familia == nome) r.push_back(&o);
    return r;
}

std::string familia_no_estilo(std::string_view familia, int estilo) {
    return std::string(familia) + fim_do_estilo(estilo);
}

// Gives nullptr for an empty family. The remainder is taken after the cast, so variante 5 among 3
// shapes picks index 2, and a negative one still lands in range.
const Objeto* construcao(std::string_view tipo, std::string_view cultura, int variante, int estilo) {
    const auto formas = familia(familia_no_estilo(da_cultura(da_cultura("CAS", tipo), cultura), estilo));
    return formas.empty() ? nullptr : formas[static_cast<size_t>(variante) % formas.size()];
}

std::string familia_da_deriva(std::string_view chao, int tipo, int tamanho) {
    return da_cultura("OBJ_DERIVA", chao) + static_cast<char>('A' + tipo) + static_cast<char>('0' + tamanho);
}

// variante runs round three numbers, counted from 0: level 3 with variante 4 asks for an id ending
// in _N03_02_v01.
const Objeto* recurso(std::string_view tipo, int nivel, int variante) {
    std::string f(tipo);
    f += nivel < 10 ? "_N0" : "_N";
    f += std::to_string(nivel);
    return objeto(numerado(std::move(f), 1 + variante % 3));
}

const Objeto* marco(std::string_view lugar) { return objeto(numerado(std::string(lugar), 1)); }

}  // namespace arte
