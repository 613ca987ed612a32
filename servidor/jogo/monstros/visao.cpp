/*
 * Sends each player the differences between the monsters he was last told of and those in his
 * sight now. A step of enviar first photographs all monsters, each with its line of text ready,
 * then compares the photograph with every player's list, and at last sends what was written. Both
 * heavy parts run side by side: a monster's job writes to its own slot and line, a player's job to
 * his own Olhar. What all of them share is changed between these parts, not during them.
 */
#include "servidor/jogo/monstros/visao.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "comum/js.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/jogo/monstros/alvos.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/monstros/regras_monstros.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

// Decimals are cut off. 24 characters hold any int64_t, whose longest form has 20 with its sign.
void numero(std::string& em, double n) {
    char texto[24];
    em.append(texto, std::to_chars(texto, texto + sizeof texto, static_cast<int64_t>(n)).ptr);
}

// Ids are written plainly: they are letters and digits.
void nome(std::string& em, std::string_view id) { em.append(1, '"').append(id).append(1, '"'); }

}  // namespace

void VisaoDeMonstros::esquecer(const Conexao::Ref& cx) { cx->estado<Olhar>().vendo.clear(); }

// Each monster writes its own line once; whoever sees it copies that.
void VisaoDeMonstros::fotografar() {
    const auto& todos = m_.todos();
    foto_.resize(todos.size());
    laco().lado_a_lado(todos.size(), [&](size_t i) {
        MobDoServidor& m = *todos[i];
        Vulto& v = foto_[i];
        // A living monster with 0.3 hp rounds to 0 and is written as 1; a dead one is written as 0
        // whatever hp it has.
        v = {&m,
             grade_.quadra_de(m.mapa, m.pos.x, m.pos.y),
             static_cast<int>(JS::round(m.pos.x)),
             static_cast<int>(JS::round(m.pos.y)),
             m.morto ? 0.0 : std::max(1.0, JS::round(m.hp)),  // at 0 players take it for fallen
             m.st,
             m.atacou};
        // The line is left open, as in ["a7",320,480,55,"i","s", because its last field differs
        // between players: ver closes it with 1 when the monster struck since this player was last
        // told, else with 0.
        m.linha = "[";
        nome(m.linha, m.id);
        for (const double n : {double(v.x), double(v.y), v.hp}) m.linha += ',', numero(m.linha, n);
        m.linha.append(",\"").append(1, v.st).append("\",\"").append(m.dir).append("\",");
    });
    // Sorted after the parallel part, since each job there finds its slot by index.
    std::ranges::sort(foto_, {}, &Vulto::quadra);
}

void VisaoDeMonstros::ver(const Olho& eu, double raio) const {
    std::vector<Visto>& vejo = eu.olhar->vejo;
    std::string &escrito = eu.olhar->escrito, novos, mudados, idos;
    vejo.clear(), escrito.clear();
    const auto& vendo = eu.olhar->vendo;
    const bool sala = eu.mapa->starts_with("masm:");
    const auto separar = [](std::string& em) -> std::string& { return em.empty() ? em : em += ','; };
    const auto olhar = [&](const Vulto& v) {
        const MobDoServidor& m = *v.m;
        // A monster with a dono is seen by that character alone.
        if (m.mapa != *eu.mapa || (m.dono && m.dono != eu.id)) return;
        // Sight is a square, not a circle: with raio 800, a monster 790 away on both axes is seen.
        // In a dungeon the whole room is seen.
        if (!sala && (std::abs(v.x - eu.x) > raio || std::abs(v.y - eu.y) > raio)) return;
        // This search needs vendo in ascending order of numero. It has it because vejo is sorted
        // below and becomes vendo after the step.
        const auto ja = std::ranges::lower_bound(vendo, m.numero, {}, &Visto::numero);
        if (ja == vendo.end() || ja->numero != m.numero) {
            // The monster's ficha is an object left open, to which place, hp, state and direction
            // are added before it is closed.
            separar(novos).append(m.ficha);
            for (const auto& [k, n] :
                 {std::pair{"\"x\":", double(v.x)}, {",\"y\":", double(v.y)}, {",\"hp\":", v.hp}})
                novos += k, numero(novos, n);
            novos.append(",\"st\":\"").append(1, v.st).append("\",\"dir\":\"").append(m.dir).append("\"}");
        } else if (const bool atacou = v.atacou > ja->atacou;
                   atacou || ja->x != v.x || ja->y != v.y || ja->hp != v.hp || ja->st != v.st) {
            separar(mudados).append(m.linha).append(atacou ? "1]" : "0]");
        }
        vejo.push_back({m.numero, m.id, v.x, v.y, v.hp, v.st, v.atacou});
    };
    if (sala)
        for (const Vulto& v : foto_) olhar(v);
    else
        Vizinhanca::cada_em_volta(foto_, eu.quadra, olhar);
    std::ranges::sort(vejo, {}, &Visto::numero);
    for (const Visto& v : vendo)
        if (!std::ranges::binary_search(vejo, v.numero, {}, &Visto::numero)) nome(separar(idos), v.id);

    std::string achado;
    for (const std::string& id : *eu.achado_por)
        if (std::ranges::find(vejo, id, &Visto::id) != vejo.end()) nome(separar(achado), id);
    if (novos.empty() && mudados.empty() && idos.empty() && achado.empty()) return;
    escrito = R"(["mobs:v",{"mapa":)";
    nome(escrito, *eu.mapa);
    escrito.append(",\"n\":[").append(novos).append("],\"l\":[").append(mudados);
    escrito.append("],\"s\":[").append(idos).append(1, ']');
    if (!achado.empty()) escrito.append(",\"dc\":[").append(achado).append(1, ']');
    escrito += "}]";
}

void VisaoDeMonstros::enviar() {
    const double raio = RegrasDeMonstros::agora().raio_visao;
    // The side of the squares follows the radius, and must be set before the photograph and the
    // eyes take their squares from the grid.
    if (grade_.lado() != raio) grade_.por_lado(raio);
    fotografar();
    olhos_.clear();
    for (const Conexao::Ref& cx : s_.presentes.todos()) {
        const auto& pos = cx->estado<Presenca>().pos;
        if (!pos) continue;
        auto& olhar = cx->estado<Olhar>();
        // On another map his list is emptied, so that all he sees there is told as new.
        if (olhar.mapa != pos->mapa) olhar.mapa = pos->mapa, olhar.vendo.clear();
        if (!pos->no_mundo() && !pos->mapa.starts_with("masm:")) continue;
        olhos_.push_back({&cx, &olhar, &pos->mapa, &cx->estado<AlvosDeMonstros::Escondido>().achado_por,
                          grade_.quadra_de(pos->mapa, pos->x, pos->y), pos->x, pos->y, cx->pers_id()});
    }
    laco().lado_a_lado(olhos_.size(), [&](size_t i) { ver(olhos_[i], raio); });
    std::vector<PortaWeb::Recado> avisos;
    for (const Olho& eu : olhos_) {
        eu.achado_por->clear();
        // What he sees now becomes what he was told, and the old list is reused as room for the
        // next step. Findings are cleared even when the monster was out of his sight.
        std::swap(eu.olhar->vendo, eu.olhar->vejo);
        if (!eu.olhar->escrito.empty()) avisos.push_back({(*eu.cx)->id, eu.olhar->escrito});
    }
    s_.rede.avisar_escritos(avisos);
}
