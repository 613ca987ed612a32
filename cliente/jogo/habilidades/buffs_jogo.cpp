// What works on the hero.
#include "cliente/jogo/habilidades/buffs_jogo.h"

#include <algorithm>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/tabelas.h"
#include "motor/palco/pintor.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double JUNTOS_MS = 400, ENTRE_PX = 16;
constexpr double ICONE_PX = 22;

// What the record keeps of the controls that hold his legs and hands.
const char* campo(std::string_view tipo) {
    // These three are kept as end times in the record as well as in the list of buffs. Null means
    // the kind lives in the list alone, and the callers branch on that.
    return tipo == "desaceleracao"  ? "slowUntil"
           : tipo == "enraizado"    ? "rootUntil"
           : tipo == "atordoamento" ? "atordAte"
                                    : nullptr;
}
// Bleeding has a name of its own on him: monsters bleed by another rule.
std::string_view id_no_heroi(std::string_view tipo) {
    return tipo == "sangramento" ? std::string_view("sangramentoHeroi") : tipo;
}
// The controls that resistControle shortens. Slowing is not among them and lasts its full time.
bool encurta(std::string_view tipo) {
    return tipo == "atordoamento" || tipo == "enraizado" || tipo == "medo" || tipo == "congelar";
}

std::string vezes(double n) { return n > 1 ? frase(" ×%s", JS::texto(n)) : ""; }

class Emblema : public Visual {
  public:
    Emblema(Textura t, std::string_view rotulo) : t_(std::move(t)) {
        ordem = 100;
        if (!rotulo.empty()) TextoFlutuante::mostrar(*this, {ICONE_PX / 2 + 8, 0}, rotulo, BRANCO);
    }
    void desenhar(Pintor& p) override { p.imagem(t_, Ret(-ICONE_PX / 2, -ICONE_PX / 2, ICONE_PX, ICONE_PX)); }

  private:
    Textura t_;
};

}  // namespace

BuffsJogo::BuffsJogo(Jogo& jogo) : jogo_(jogo) { nome = "Buffs"; }

// --- the list of his record ---

Valor BuffsJogo::tem_buff(std::string_view id) const {
    // Entries that have run out may still be in the list, so the end time is checked here. Ask
    // through this method rather than searching the list, and take null as "not there".
    const double agora = JS::agora();
    for (const Valor& b : estado().character["buffs"].elementos())
        if (b["talentBuff"].vista() == id && b["until"].real() > agora) return b;
    return {};
}

double BuffsJogo::n(std::string_view id) const {
    const Valor b = tem_buff(id);
    return b.nulo() ? 0 : JS::ou(b["stacks"], 1.0);
}

void BuffsJogo::tirar_buff(std::string_view id) {
    const Valor& buffs = estado().character["buffs"];
    // From the back, so that taking one out does not shift those still to be looked at.
    for (size_t i = buffs.tamanho(); i-- > 0;)
        if (buffs[i]["talentBuff"].vista() == id) buffs.tirar_em(i);
}

// Adds to a buff or renews it, and leaves one entry per id. Unknown ids give null and change
// nothing.
Valor BuffsJogo::talent_buff(std::string_view id, double ms, double mult) {
    const Valor def = tabelas::buff(id);
    if (!def.eh_dic()) return {};
    const double agora = JS::agora();
    const Valor velho = tem_buff(id);
    // Stacks add up to the limit of the table: 4 there and 3 more with a limit of 5 make 5.
    // Without a limit it stays at 1.
    const double n =
        std::min(JS::ou(def["maxAcumulos"], 1.0), (velho.nulo() ? 0 : JS::ou(velho["stacks"], 1.0)) + mult);
    // With 3000 ms left and 5000 new, a buff that gathers duration then has 8000 left; any other
    // has 5000, the later of the two ends.
    const bool soma_tempo = def["acumula"].vista() == "duracao" && !velho.nulo();
    const Valor stats = !def["stats"].vazio() ? def["stats"]
                        : JS::v(def["stat"])  ? lista({def["stat"]})
                                              : Valor();
    const Valor b =
        dic({{"stat", stats.nulo() ? Valor(id) : stats[0]},
             {"stats", stats},
             {"value", stats.nulo() ? 0 : def["valor"].real() * n},
             {"stacks", n},
             {"until", soma_tempo ? velho["until"].real() + ms * mult
                                  : std::max(velho["until"].real(), agora + ms)},  // never cut short
             {"skillId", "talento:" + std::string(id)},
             {"talentBuff", id},
             {"nome", JS::ou(def["nome"], id) + (def["acumula"].vista() == "poder" ? vezes(n) : "")},
             {"cor", def["cor"]}});
    tirar_buff(id);
    estado().character.lista_em("buffs").juntar(b);
    // Only a new buff or a higher stack is announced, so one that is merely renewed stays quiet.
    if (velho.nulo() || n > JS::ou(velho["stacks"], 1.0)) anunciar(def, id, n);
    // There is one regeneration at a time, and a later one takes the place of the earlier. Its
    // first heal comes a second from now.
    if (const double frac = def["curaPorSeg"].real(); frac > 0)
        regen_ = {std::string(id), frac, b["until"].real(), agora + SEGUNDO_MS};
    return b;
}

Valor BuffsJogo::marcar(std::string_view id, double ms, double n, std::string_view nome) {
    // Unlike talent_buff this sets and does not add: stacks and end are taken as given, even if
    // lower or sooner, with no limit and no announcement. With n at 0 or below it only removes.
    tirar_buff(id);
    if (n <= 0) return {};
    const Valor def = tabelas::buff(id);
    const Valor b = dic({{"stat", id},
                         {"value", 0.0},
                         {"stacks", n},
                         {"until", JS::agora() + ms},
                         {"skillId", "talento:" + std::string(id)},
                         {"talentBuff", id},
                         {"nome", nome.empty() ? JS::ou(def["nome"], id) + vezes(n) : std::string(nome)},
                         {"cor", def["cor"]}});
    estado().character.lista_em("buffs").juntar(b);
    return b;
}

void BuffsJogo::anunciar(const Valor& def, std::string_view id, double n) {
    const double agora = JS::agora();
    // Measured from the last announcement, not from the first: at 0, 100 and 450 ms they stand in
    // rows 0, 1 and 2, the third 32 px higher than the first. A pause of 400 ms starts again at
    // the bottom.
    fila_ = agora - anunciado_em_ < JUNTOS_MS ? fila_ + 1 : 0;
    anunciado_em_ = agora;
    const Ator* a = jogo_.jogador->ator;
    const Vec2 onde = jogo_.jogador->centro() - Vec2(0, (a ? a->altura() : 40) + 30 + ENTRE_PX * fila_);
    icone(onde, id, n > 1 ? frase("×%s", JS::texto(n)) : "", JS::ou(def["nome"], id) + "!");
}

// --- controls ---

bool BuffsJogo::imune(std::string_view tipo) {
    // Not a mere question: when it answers yes it also writes "Imune!" over him, so ask only when
    // an effect is really about to land.
    if (tem_buff("vontadeFerro").nulo()) return false;
    const Valor quais = tabelas::buff("vontadeFerro")["imune"];
    if (std::ranges::none_of(quais.elementos(), [tipo](const Valor& v) { return v.vista() == tipo; }))
        return false;
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->centro() - Vec2(0, 40), "Imune!", "#c0c8d8");
    return true;
}

bool BuffsJogo::aplicar_no_heroi(std::string_view tipo, double ms, double n, double dano, bool do_servidor) {
    if (jogo_.vida->morto || imune(tipo)) return false;
    if (tipo == "medo" && !(ms > 0)) ms = tabelas::efeito("medo")["fugirMs"].real(1000);
    // The resistance is taken off only for effects that do not come from the server: 2000 ms at
    // 0.25 become 1500.
    if (!do_servidor && encurta(tipo)) ms = JS::round(ms * (1 - estado().stats()["resistControle"].real()));
    const Valor& ch = estado().character;
    const double agora = JS::agora();
    if (const char* k = campo(tipo)) {
        // A shorter control never cuts a longer one. The buff gets the time up to this common end,
        // so the list and the field run out together.
        const double ate = std::max(ch[k].real(), agora + ms);
        ch.por(k, ate);
        if (tipo == "atordoamento") ch.por("rootUntil", std::max(ch["rootUntil"].real(), ate));
        return !talent_buff(tipo, ate - agora).nulo();
    }
    const std::string_view id = id_no_heroi(tipo);
    const Valor def = tabelas::buff(id);
    if (!JS::v(def["dot"])) return !talent_buff(id, ms, n).nulo();
    if (!tem_buff("imuneDot").nulo()) {
        TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->centro() - Vec2(0, 40), "Imune",
                                "#b8ffd0");
        return false;
    }
    const double dura = ms > 0 ? ms : tabelas::efeito(def["efeito"].vista())["duracaoMs"].real(6000);
    // The entry is made anew each time, so the damage of the latest wound counts for all stacks,
    // older ones included. machucar_heroi reads it from here.
    talent_buff(id, dura, n).por("danoPorAcumulo", dano);
    return true;
}

bool BuffsJogo::sofre(std::string_view tipo) const {
    if (const char* k = campo(tipo)) return estado().character[k].real() > JS::agora();
    return !tem_buff(id_no_heroi(tipo)).nulo();
}

void BuffsJogo::tirar(std::string_view tipo) {
    const Valor& ch = estado().character;
    if (const char* k = campo(tipo)) ch.por(k, 0.0);
    // A stunned hero is rooted as well, until the same end.
    if (tipo == "atordoamento") ch.por("rootUntil", 0.0), tirar_buff("enraizado");
    tirar_buff(id_no_heroi(tipo));
}

// --- what they make of his blows ---

double BuffsJogo::forca_mult() const {
    // The bonuses multiply and do not add: 3 stacks of "forca" at 0.05 give 1.15, and "portador"
    // at 0.1 makes that 1.265. A buff that is absent has a bonus of 0 and leaves the factor as it
    // is.
    double f = 1;
    const Valor inspira = tabelas::buff("inspiracao"), forca = tabelas::buff("forca");
    if (!tem_buff("inspiracao").nulo() && na_barra(inspira["trovao"].texto("SKL_TANK_05")))
        f *= 1 + inspira["danoTrovao"].real(0.1);
    f *= 1 + n("forca") * forca["danoPorAcumulo"].real(0.05);
    if (!tem_buff("portador").nulo()) f *= 1 + tabelas::buff("portador")["danoMult"].real(0.1);
    const Valor ira = tem_buff("ira");
    // "ira" stands in for "gritoFuria"; with both active only the first counts.
    f *= 1 + (ira.nulo() ? tem_buff("gritoFuria") : ira)["bonus"].real();
    for (const char* id : {"poderAntigo", "uniao", "furiaNatureza"}) f *= 1 + tem_buff(id)["bonus"].real();
    // A companion in arms whose thunder was inspired lends some of it.
    f *= 1 + tem_buff("inspiracaoTrovao")["bonus"].real();
    return f;
}

double BuffsJogo::fraq_heroi_mult() const {
    const Valor f = tabelas::efeito("fraqueza");
    // With the standard values, 8 stacks take off 0.24 and leave 0.76; further stacks change
    // nothing.
    return 1 - f["reducaoDano"].real(0.03) * std::min(JS::ou(f["maxAcumulos"], 8.0), n("fraqueza"));
}

bool BuffsJogo::cego_erra(Vec2 onde) {
    if (!sofre("cegueira") || sorte()() >= tabelas::efeito("cegueira")["chanceErro"].real(0.5)) return false;
    TextoFlutuante::mostrar(*jogo_.cena().nomes, onde, "Errou", "#b8b8c8");
    return true;
}

// --- passives and bars ---

Efeito BuffsJogo::passiva_ativa(std::string_view tipo) const {
    // A passive works only if it lies in passBar, belongs to his spec and is unlocked, unless the
    // setting opens all. The first match wins, so two of the same kind do not add up.
    const Valor& ch = estado().character;
    if (ch["passBar"].vazio()) return {};
    const Valor spec = RegrasHab::spec(ch);
    const bool livre = config().get_("allSkillsUnlocked").logico();
    for (const Valor& id : ch["passBar"].elementos())
        for (const Valor& p : spec["passives"].elementos())
            if (p["efeito"]["tipo"].vista() == tipo && p["id"] == id && (livre || RegrasHab::aberta(ch, p)))
                return Efeito(p["efeito"]);
    return {};
}

bool BuffsJogo::na_barra(std::string_view id) const {
    // Searches all the bar sets, not just the one in use.
    for (const Valor& barra : estado().character["barSets"].elementos())
        for (const Valor& v : barra.elementos())
            if (v.vista() == id) return true;
    return false;
}

// --- every frame ---

void BuffsJogo::ao_quadro(double) {
    if (estado().character.vazio() || !jogo_.monstros) return;
    const double agora = JS::agora();
    // Goes over a copy, since the damage may change the list of monsters while it is being walked.
    for (const Alvo& m : std::vector(jogo_.monstros->mobs))
        if (m && !m->caido()) machucar(m, agora);
    machucar_heroi(agora);
    if (regen_.frac <= 0 || agora < regen_.proximo) return;
    // Counted on from the beat that was due and not from now, so late frames do not slow the
    // healing; after a long pause the missed beats follow one per frame.
    regen_.proximo += SEGUNDO_MS;
    if (agora > regen_.ate + SEGUNDO_MS / 2 || tem_buff(regen_.buff).nulo()) {
        regen_ = {};
        return;
    }
    jogo_.vida->curar(std::max(1.0, JS::round(estado().stats()["maxHp"].real() * regen_.frac)));
}

void BuffsJogo::machucar_heroi(double agora) {
    if (agora < dot_em_) return;
    dot_em_ = agora + SEGUNDO_MS;
    // A copy again: a wound or the fear it brings can add and remove buffs in the middle of the
    // loop.
    for (const Valor& b : std::vector(estado().character["buffs"].elementos().begin(),
                                      estado().character["buffs"].elementos().end())) {
        const Valor def = tabelas::buff(b["talentBuff"].vista());
        if (!JS::v(def["dot"]) || b["until"].real() <= agora) continue;
        // Asked before each wound, because an earlier one in this same round may have killed him.
        if (jogo_.vida->morto) return;
        Ferida f;
        // 3 stacks of 10 against a resistance of 0.2 make 24. A missing or zero damage per stack
        // counts as 10.
        f.dano = JS::ou(b["stacks"], 1.0) * JS::ou(b["danoPorAcumulo"], 10.0) *
                 (1 - RegrasCombate::resistencia(estado().stats(), b["talentBuff"].vista()));
        f.dot = true;
        f.nome = JS::ou(def["nome"], "um ferimento");
        jogo_.vida->ferir(f);
        const Valor ef = tabelas::efeito(def["efeito"].vista());
        if (sorte()() < ef["medoChance"].real()) aplicar_no_heroi("medo", JS::ou(ef["medoMs"], 1000.0));
    }
}

// --- pictures ---

void BuffsJogo::icone(Vec2 onde, std::string_view tipo, std::string_view rotulo, std::string_view texto) {
    if (!jogo_.cena().nomes) return;
    const Valor game = dados().obter("game"), def = tabelas::buff(tipo);
    Textura t = kit::tex(JS::nz(game["iconesEfeitos"][tipo], def["icone"]));
    // Without a picture the words take its place, `texto` before `rotulo`; with one, `texto` is
    // not shown at all.
    if (!t) {
        const std::string_view diz = texto.empty() ? rotulo : texto;
        if (!diz.empty())
            TextoFlutuante::mostrar(*jogo_.cena().nomes, onde, diz, Cor::de(def["cor"].vista(), "#ffe066"));
        return;
    }
    auto& e = jogo_.cena().nomes->criar<Emblema>(std::move(t), rotulo);
    e.posicao = onde;
    transicao(e)
        .espera(0.35)
        .ate(e.posicao, onde - Vec2(0, 24), 0.8)
        .junto()
        .ate(e.opacidade, 0, 0.8)
        .chamar([&e] { e.liberar(); });
}
