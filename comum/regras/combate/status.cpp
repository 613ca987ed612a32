/*
 * Builds the record of a character's stats at one moment, and reckons a few shares and costs from
 * such numbers. status lays its layers in a fixed order: class and specialization grown to the
 * level, then equipment with runes, enchantments and title, then the running buffs, and last the
 * caps and derived values. Percentages work on what stands in the record so far, so moving a layer
 * changes the result. The helpers write straight into the record they are given.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double CRIT_BASE = 1.75, REGEN_TETO = 0.02;

void somar(const Valor& s, std::string_view k, double quanto) { s.por(k, s[k].real() + quanto); }
// Rounds to a whole number at each call, so small stats may not move: 4 times 1.1 stays 4.
void multiplicar(const Valor& s, std::string_view k, double fator) {
    s.por(k, JS::round(s[k].real() * fator));
}

// Which stats runes, enchantments and titles may give to this class.
struct Permitidos {
    Valor atributos = dados().obter("game")["atributos"];
    std::vector<std::string> familia;

    bool operator()(std::string_view k) const {
        const Valor& classes = atributos[k]["classes"];
        // A stat without a class list is open to all; otherwise one match with the character's
        // class family is enough.
        if (classes.nulo()) return true;
        const auto e = classes.elementos();
        return std::any_of(e.begin(), e.end(), [&](const Valor& c) {
            return std::find(familia.begin(), familia.end(), c.vista()) != familia.end();
        });
    }
};

Valor por_id(const Valor& registros, const Valor& id) {
    for (const Valor& r : registros.elementos())
        if (r["id"] == id) return r;
    // An unknown id falls back to the first record, so a character with an outdated class or
    // specialization still gets stats.
    return registros[0];
}

void somar_base(const Valor& s, const Valor& ch, const Valor& cls, const Valor& spec) {
    const double nivel = Personagem::nivel(ch), t = RegrasCombate::nivel_status(nivel);
    const Valor& a = spec["attributes"];
    for (const Basico& b : BASICOS) {
        const double de = a[b.no_1].real();
        // Grows by a constant ratio, not by equal steps: from 100 to 400, halfway (t = 0.5) gives
        // 200, and t = 1.5 gives 800. A starting value of 0 or less gives 0, which also avoids
        // dividing by it.
        s.por(b.numero, de > 0 ? JS::round(de * std::pow(a[b.no_60].real() / de, t)) : 0);
    }
    multiplicar(s, "maxHp", RegrasCombate::f_classe(cls["id"].vista(), nivel).vida);
}

// What the worn pieces give by themselves, and what was rolled, set and enchanted into them.
void somar_equipamento(const Valor& s, const Valor& ch, const Permitidos& permitido) {
    // Kept apart because soma_equip takes the three sources separately.
    const Valor linhas = dic(), runas = dic(), encantos = dic();
    std::set<std::string, std::less<>> arredondar;
    for (const auto& [lugar, posto] : ch["equipment"].itens()) {
        const Valor def = RegrasItens::def((posto.eh_dic() ? posto["id"] : posto).vista());
        const Valor meta = ch["equipMeta"][lugar];
        const double fator = RegrasItens::mel_fator(meta);
        for (const auto& [k, valor] : def["stats"].itens()) {
            somar(s, k, valor.real() * fator);
            // Scaled stats are remembered and rounded once after all pieces: two of 10 * 1.05 make
            // 21, where rounding each would make 22. Stats that no factor touched keep their
            // fractions.
            if (fator != 1) arredondar.emplace(k);
        }
        // The piece's own stats count even so; only what was put into it needs a wearable piece
        // with a meta record.
        if (!RegrasItens::de_vestir(def) || !meta.eh_dic()) continue;

        for (const Valor& linha : meta["attrs"].elementos()) {
            // A line of kind "classe" names its real stat in `c`. Rolled lines are scaled by the
            // piece's factor but not checked against the class; runes and enchantments are the
            // other way round.
            const Valor& k = linha["k"].vista() == "classe" ? linha["c"] : linha["k"];
            somar(linhas, k.vista(), RegrasItens::attr_linha_v(linha, def) * fator);
        }
        for (const Valor& runa : meta["gemas"].elementos()) {
            const Valor gema = RegrasItens::def(runa.vista())["gema"];
            if (gema.eh_dic() && permitido(gema["k"].vista()))
                somar(runas, gema["k"].vista(), gema["v"].real());
        }
        const Valor encanto = RegrasItens::def(meta["encant"].vista())["encant"];
        for (const auto& [k, valor] : encanto["stats"].itens())
            if (permitido(k)) somar(encantos, k, valor.real());
    }
    for (const std::string& k : arredondar) s.por(k, JS::round(s[k].real()));

    const Valor soma = RegrasItens::soma_equip(linhas, runas, encantos);
    const Valor conquistas = JS::ou(ch["missoesSrv"]["conquistas"], ch["conquistas"]);
    const Valor titulo = RegrasCombate::titulo_bonus(ch, conquistas);
    // The title joins after soma_equip, so it is not among the sums handed to that function, but
    // it is turned into stats by the same loop below.
    for (const auto& [k, valor] : titulo.itens())
        if (permitido(k)) somar(soma, k, valor.real());

    for (const auto& [k, valor] : soma.itens()) {
        const auto* a = std::ranges::find(ATRIBUTOS, k, &Atributo::nome);
        const bool ha = a != std::end(ATRIBUTOS);
        // A stat given as a share scales its number, so 0.1 on 250 makes 275. Others are added,
        // and names not in ATRIBUTOS go in under their own key.
        if (ha && a->parte)
            multiplicar(s, a->numero(), 1 + valor.real());
        else
            somar(s, ha ? a->numero() : k, valor.real());
    }
}

void somar_buffs(const Valor& s, const Valor& buffs, double agora) {
    for (const Valor& buff : buffs.elementos()) {
        // A buff is over at the very moment of `until`, and one without an end never counts.
        if (!(buff["until"].real() > agora)) continue;
        const double valor = JS::ou(buff["value"], 0.0);
        const Valor quais = buff["stats"].eh_lista() ? buff["stats"] : lista({buff["stat"]});
        // Only stats already in the record are scaled, and buffs compound: two of 0.1 take 100 to
        // 110 and then to 121.
        for (const Valor& k : quais.elementos())
            if (s.tem(k.vista())) multiplicar(s, k.vista(), 1 + valor);
        // Here the value scales fixed amounts: a part of 50 at a value of 0.2 adds 10.
        for (const auto& [k, parte] : buff["soma"].itens()) somar(s, k, parte.real() * valor);
    }
}

}  // namespace

Valor RegrasCombate::titulo_bonus(const Valor& ch, const Valor& conquistas) {
    const Valor &titulo = ch["titulo"], &do_servidor = ch["missoesSrv"]["conquistas"];
    if (!JS::v(titulo)) return {};
    const Valor todas = dados().obter("achievements")["conquistas"];
    for (const Valor& c : todas.elementos()) {
        if (!(c["titulo"] == titulo) || !JS::v(c["tituloBonus"])) continue;
        const std::string_view id = c["id"].vista();
        // The first achievement that has this title and a bonus decides alone. It counts as earned
        // if either the given record or the server's own has it.
        return JS::v(conquistas[id]) || JS::v(do_servidor[id]) ? c["tituloBonus"] : Valor();
    }
    return {};
}

Valor RegrasCombate::status(const Valor& ch, double agora) {
    const Valor cls = por_id(dados().obter("classes")["classes"], ch["classId"]);
    if (cls.nulo()) return {};
    const Valor spec = por_id(cls["specializations"], ch["specId"]);

    Permitidos permitido;
    permitido.familia = RegrasClasses::de(ch["classId"].vista());
    const Valor s = dic();
    somar_base(s, ch, cls, spec);
    somar_equipamento(s, ch, permitido);
    somar_buffs(s, ch["buffsServidor"], agora);

    // From here on all layers must be in. Gear worth 0.25 makes a critical factor of 2, and
    // `power` takes the better of attack and magic.
    s.por("critDmg", CRIT_BASE + s["critDmg"].real());
    s.por("curaRecebida", s["curaRecebida"].real());
    s.por("power", std::max(s["atq"].real(), s["mag"].real()));
    const double teto = dados().obter("game")["combat"]["regenVidaCap"].real(REGEN_TETO);
    s.por("regenVida", std::min(teto, s["regenVida"].real()));
    s.por("manaPorDano", mana_por_dano_pct(s["manaPorDano"]));
    s.por("spec", spec);
    s.por("cls", cls);
    return s;
}

double RegrasCombate::mais_veloz(const Valor& ch, const Valor& status) {
    return std::min(TETO_VELOZ, status["velocidade"].real() + bonus_comida(ch, "velocidade"));
}

double RegrasCombate::menos_recarga(const Valor& status) {
    return std::min(dados().obter("game")["efeitos"]["recargaHab"]["max"].real(0.5),
                    status["recargaHab"].real());
}

double RegrasCombate::mana_por_dano_pct(const Valor& valor) {
    const Valor cfg = dados().obter("game")["combat"]["manaPorDano"];
    if (!cfg["ativo"].logico(true)) return 0;
    const double pct = JS::ou(valor, 0.0);
    // Limiting twice does no harm: the value that status stores can go through here again and
    // comes out the same while the settings stay.
    return pct > 0 ? std::min(pct, cfg["teto"].real(1)) : 0;
}

double RegrasCombate::mana_por_dano(const Valor& valor, double dano) {
    return std::max(0.0, dano) * mana_por_dano_pct(valor);
}

double RegrasCombate::custo_mana_pct(const Valor& habilidade) {
    const Valor c = dados().obter("game")["combat"]["custoMana"];
    if (!c.eh_dic() || !c["ativo"].logico(true)) return JS::ou(habilidade["costPercent"], 5);
    // With the defaults, a skill of level 20 with 10 seconds of cooldown and a coefficient of 2
    // costs 2 + 1.2 + 1 + 2 = 6.2 percent.
    const double p =
        c["base"].real(2) + c["porNivel"].real(0.06) * JS::ou(habilidade["unlockLevel"], 1) +
        c["porSegRecarga"].real(0.1) * JS::ou(habilidade["cooldownMs"], 0.0) / 1000 +
        c["porForca"].real(1) * std::min(JS::ou(habilidade["coefficient"], 0.0), c["forcaMax"].real(3));
    // The upper bound is raised to the lower one if the table has them crossed, because std::clamp
    // requires them in order.
    return JS::round(std::clamp(p, c["min"].real(3), std::max(c["min"].real(3), c["max"].real(12))) * 10) /
           10;
}
