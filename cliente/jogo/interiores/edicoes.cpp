// What administrators have changed in a room: things added, moved and taken away, walls, floor.
#include <algorithm>
#include <cmath>

#include "cliente/jogo/interiores/sala.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

namespace {

constexpr double PE_DE_PESSOA = 20, PE_ALTO = 12;

// Changes a copy of a room, one edit after the other.
class Reforma {
  public:
    // Works on a clone, so the base can be furnished again. A "mapa" room keeps its things in
    // `sprites` and their walls apart in `blocks`; a tiled one has `items` that carry their own
    // wall in `coll`.
    explicit Reforma(const Valor& base)
        : r_(base.clonar()), mapa_(r_["type"].vista() == "mapa"), nome_(mapa_ ? "sprites" : "items") {
        r_.lista_em(nome_), r_.lista_em("blocks");
        // Things of the first furnishing are named by their place in the list, the third being
        // "s2". This is done before any edit, so the names hold however many things are added or
        // taken away later.
        for (size_t i = 0; i < coisas().tamanho(); ++i)
            if (!JS::v(coisas()[i]["ref"])) coisas()[i].por("ref", frase("s%s", i));
    }

    void fazer(const Valor& e) {
        // A kind that is not known changes nothing. The name "npc" is kept for the room's own
        // person, who stands in no list.
        const std::string t = JS::texto(e["t"]), ref = JS::texto(e["ref"]);
        if (t == "add") juntar(e);
        if (t == "prof") afundar(achar(ref), e);
        if (t == "del") ref == "npc" ? sem_pessoa() : tirar(ref);
        if (t == "mov") ref == "npc" ? mover_pessoa(e) : mover(achar(ref), e);
        if (t == "piso") assoalhar(e);
        if (t == "coll") murar(e);
    }
    const Valor& pronta() const { return r_; }

  private:
    const Valor& coisas() const { return r_[nome_]; }
    static Valor movel(const Valor& id) { return dados().obter("assets_catalog")["props"][id.vista()]; }

    // A strip at the foot: width 20 at 100, 200 gives 90, 188, 110, 200.
    static Valor bloco(Vec2 p, double largura) {
        return lista({std::round(p.x - largura / 2), p.y - PE_ALTO, std::round(p.x + largura / 2), p.y});
    }

    // Gives the entry itself and not a copy, so what `mover` and `afundar` write lands in the
    // room. Null if nobody has the name; both of them then do nothing.
    Valor achar(std::string_view ref) const {
        if (ref == "npc") return r_.tem("npcSpot") ? r_["npcSpot"] : r_["npc"];
        for (const Valor& l : {coisas(), r_["extraNpcs"]})
            for (const Valor& c : l.elementos())
                if (c["ref"].vista() == ref) return c;
        return {};
    }

    void juntar(const Valor& e) {
        const bool eh_movel = JS::v(e["prop"]);
        const Valor m = eh_movel ? movel(e["prop"]) : Valor();
        if (eh_movel && m.nulo()) return;
        // Seven tenths of the drawn width, within limits: 100 gives 70, 10 gives 12 and 200 gives
        // 96.
        const double largo =
            eh_movel ? std::clamp(m["width"].real() * m["scale"].real(1) * 0.7, 12.0, 96.0) : PE_DE_PESSOA;
        const bool solido = !eh_movel || JS::v(m["collide"]);
        const Valor nova = dic({{"x", e["x"]}, {"y", e["y"]}, {"ref", e["oid"]}});
        const Valor b = bloco(ponto_de(e), largo);
        if (mapa_) {
            if (eh_movel)
                nova.por("prop", e["prop"]);
            else
                nova.por("cid", e["cid"]), nova.por("row", 0), nova.por("talk", e["cid"]);
            coisas().juntar(nova);
            // The fifth value names the owner, by which `eh_dele` finds the wall again.
            if (solido) b.juntar(e["oid"]), r_["blocks"].juntar(b);
        } else if (eh_movel) {
            nova.por("id", e["prop"]), nova.por("coll", solido ? b : Valor());
            coisas().juntar(nova);
        } else if (JS::v(e["cid"])) {
            nova.por("cid", e["cid"]);
            // No wall is noted for him here: `montar_de_azulejos` puts one at the feet of each of
            // these people.
            r_.lista_em("extraNpcs").juntar(nova);
        }
    }

    static void afundar(const Valor& coisa, const Valor& e) {
        if (!coisa.eh_dic()) return;
        // Both go first, so an edit replaces the depth set before, and one with neither value
        // takes it away. A `dabs` of 0 is kept, as only null means absent; a `dz` of 0 is the same
        // as none.
        coisa.tirar("dz"), coisa.tirar("dabs");
        if (JS::v(e["dz"])) coisa.por("dz", e["dz"]);
        if (!e["dabs"].nulo()) coisa.por("dabs", e["dabs"]);
    }

    // The walls of a thing carry its name; those of the first furnishing may lie at its foot without one.
    static bool eh_dele(const Valor& bloco, const Valor& coisa) {
        if (JS::v(bloco[4])) return bloco[4] == coisa["ref"];
        const Valor m = movel(coisa["prop"]);
        // Half the drawn width, or half of `fw`, or 14 if neither is known. With 14, a thing at
        // 100, 200 owns nameless walls whose middle lies from 86 to 114 across and from 166 to 204
        // down.
        const double meia = !m.nulo()            ? m["width"].real() * m["scale"].real(1) / 2
                            : JS::v(coisa["fw"]) ? coisa["fw"].real() / 2
                                                 : 14;
        const Vec2 meio((bloco[0].real() + bloco[2].real()) / 2, (bloco[1].real() + bloco[3].real()) / 2);
        const Vec2 p = ponto_de(coisa);
        return std::abs(meio.x - p.x) <= meia && meio.y >= p.y - 34 && meio.y <= p.y + 4;
    }

    // Searches from the end, so of several with one name the last goes.
    static bool tirar_ultimo(const Valor& de, std::string_view ref) {
        for (size_t i = de.tamanho(); i-- > 0;)
            if (de[i]["ref"].vista() == ref) return de.tirar_em(i);
        return false;
    }

    void tirar(std::string_view ref) {
        if (tirar_ultimo(r_["extraNpcs"], ref)) return;
        Valor coisa;
        // Runs to the end without stopping, so it holds the same last one that `tirar_ultimo`
        // removes. It is needed after the removal to tell which walls were its own.
        for (const Valor& c : coisas().elementos())
            if (c["ref"].vista() == ref) coisa = c;
        if (coisa.nulo()) return;
        tirar_ultimo(coisas(), ref);
        so_blocos([&](const Valor& b) { return !eh_dele(b, coisa); });
    }

    template <class F>
    void so_blocos(F fica) {
        // The walls that stay go into a new list, as nothing may be taken from the old one while
        // it is walked.
        const Valor ficam = lista();
        for (const Valor& b : r_["blocks"].elementos())
            if (fica(b)) ficam.juntar(b);
        r_.por("blocks", ficam);
    }

    void sem_pessoa() {
        // All three are emptied, so a later move of the person finds nobody and does nothing.
        for (const char* k : {"npcSpot", "npcTalk", "npc"}) r_.por(k, Valor());
        r_.por("noNpc", true);
    }

    void mover_pessoa(const Valor& e) {
        const char* onde = JS::v(r_["npcSpot"]) ? "npcSpot" : "npc";
        if (!JS::v(r_[onde])) return;
        const Valor novo = r_[onde].clonar();
        novo.por("x", e["x"]), novo.por("y", e["y"]);
        r_.por(onde, novo);
    }

    static void deslocar(const Valor& ret, Vec2 d) {
        // Even places hold x, odd ones y; a name in the fifth place is left alone.
        for (size_t i = 0; i < 4; ++i) ret.por(i, ret[i].real() + (i % 2 ? d.y : d.x));
    }

    void mover(const Valor& coisa, const Valor& e) {
        if (!coisa.eh_dic()) return;
        // Must be taken before the new place is written at the end. Nameless walls too are found
        // by the old place.
        const Vec2 d = ponto_de(e) - ponto_de(coisa);
        // Extra people are no part of this list, so nameless walls near them are not dragged
        // along.
        const bool da_lista =
            std::ranges::any_of(coisas().elementos(), [&](const Valor& c) { return c.mesmo(coisa); });
        if (mapa_ && da_lista)
            for (const Valor& b : r_["blocks"].elementos()) {
                if (!eh_dele(b, coisa)) continue;
                deslocar(b, d);
                // From now on the wall is known by name, so later edits find it even if another
                // thing stands closer to it.
                b.tamanho() > 4 ? void(b.por(4, coisa["ref"])) : void(b.juntar(coisa["ref"]));
            }
        if (coisa["coll"].eh_lista()) deslocar(coisa["coll"], d);
        coisa.por("x", e["x"]), coisa.por("y", e["y"]);
    }

    void assoalhar(const Valor& e) {
        const std::string cam = JS::ou(e["cam"], "chao");
        const Valor piso =
            dic({{"i", e["i"]}, {"j", e["j"]}, {"pack", e["pack"]}, {"n", e["n"]}, {"cam", cam}});
        // One entry for each tile and layer, such as "3,4,chao", so a later edit replaces the
        // earlier. Without `n` the entry becomes null.
        r_.dic_em("pisos").por(frase("%s,%s,%s", e["i"], e["j"], cam), JS::v(e["n"]) ? piso : Valor());
    }

    void murar(const Valor& e) {
        // A room without a grid only notes the edit; `montar_de_azulejos` makes walls of those
        // whose `v` is set.
        if (!JS::v(r_["solid"])) return void(r_.lista_em("collExtra").juntar(e));
        const int64_t i = e["i"].inteiro(), j = e["j"].inteiro();
        const Valor& solido = r_["solid"];
        // A tile outside the grid leaves it as it is. Rows are texts, so one is taken out, changed
        // in one letter and put back.
        if (j >= 0 && j < static_cast<int64_t>(solido.tamanho())) {
            std::string fileira = solido[static_cast<size_t>(j)].texto();
            if (i >= 0 && i < std::ssize(fileira)) {
                fileira[static_cast<size_t>(i)] = JS::v(e["v"]) ? '#' : '.';
                solido.por(static_cast<size_t>(j), fileira);
            }
        }
        if (JS::v(e["v"])) return;
        const double x = TILE * static_cast<double>(i), y = TILE * static_cast<double>(j);
        // Opening a tile also removes whole walls that reach into it, or it would stay blocked.
        // Touching is enough: one that ends exactly at the tile's left edge goes too.
        so_blocos([&](const Valor& b) {
            return b[2].real() < x || b[0].real() > x + TILE || b[3].real() < y || b[1].real() > y + TILE;
        });
    }

    Valor r_;
    bool mapa_;
    const char* nome_;
};

}  // namespace

Valor Sala::aplicar_edicoes(const Valor& base, const Valor& edicoes) {
    Reforma r(base);
    // Each edit sees what the earlier ones left, so something added can be moved or removed by its
    // name afterwards. Their order must be kept.
    for (const Valor& e : edicoes.elementos()) r.fazer(e);
    return r.pronta();
}
