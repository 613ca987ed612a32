#include "cliente/base/estado.h"

#include <algorithm>
#include <vector>

#include "cliente/base/config_jogo.h"
#include "cliente/base/contas.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/itens/espacos.h"

namespace {

constexpr size_t BARRAS = 3, HABILIDADES_NA_BARRA = 5, PASSIVAS = 3;
constexpr double TETO_VELOCIDADE = 0.5, TETO_RESISTENCIA = 0.6, TETO_ELEMENTO = 0.75;

void encher(const Valor& lugares, size_t quantos) {
    if (lugares.tamanho() < quantos) lugares.redimensionar(quantos);
}

Valor vazios(size_t quantos) {
    Valor l = Valor::nova_lista(quantos);
    l.redimensionar(quantos);
    return l;
}

void completar_profissoes(const Valor& ch, const Valor& game) {
    const Valor profs = ch.dic_em("professions");
    const auto nova = [] { return dic({{"level", 1}, {"xp", 0}}); };
    for (const std::string& id : profs.chaves())
        if (!profs[id].eh_dic()) profs.por(id, nova());
    for (const char* ramo : {"gathering", "crafting"})
        for (const Valor& p : game["professions"][ramo].elementos())
            if (const std::string_view id = p["id"].vista(); !id.empty() && !profs[id].eh_dic())
                profs.por(id, nova());
}

// The first skills of the specialization, which a new hero finds ready.
Valor primeira_barra(const Valor& ch, const Valor& game) {
    const bool so_abertas = game["personagemNovo"]["barraVazia"].logico();
    const double nivel = Personagem::nivel(ch);
    const Valor barra = Valor::nova_lista(HABILIDADES_NA_BARRA), spec = RegrasHab::spec(ch);
    for (const Valor& sk : spec["skills"].elementos()) {
        if (barra.tamanho() == HABILIDADES_NA_BARRA) break;
        if (JS::v(sk["foraDaBarraPadrao"]) || (so_abertas && sk["unlockLevel"].real(1) > nivel)) continue;
        barra.juntar(sk["id"]);
    }
    encher(barra, HABILIDADES_NA_BARRA);
    return barra;
}

// The record with the client's own running buffs among those that the server granted.
Valor com_buffs(const Valor& ch, double agora) {
    if (ch["buffs"].vazio()) return ch;
    const Valor copia = Valor::novo_dic(ch.tamanho()), buffs = lista();
    copia.fundir(ch);
    for (const Valor& b : ch["buffsServidor"].elementos()) buffs.juntar(b);
    for (const Valor& b : ch["buffs"].elementos()) {
        const bool muda = JS::v(b["stats"]) || JS::v(b["stat"]);
        if (!(b["until"].real() > agora) || !muda || b["value"].real() == 0) continue;
        buffs.juntar(dic({{"stats", b["stats"]},
                          {"stat", b["stat"]},
                          {"value", b["value"]},
                          {"soma", b["soma"]},
                          {"until", b["until"]}}));
    }
    copia.por("buffsServidor", buffs);
    return copia;
}

// What passives, talents and the skills on the bar add to the base, and the ceilings.
class Acrescimos {
  public:
    Acrescimos(const Valor& ch, const Valor& st, double agora)
        : ch_(ch), st_(st), game_(dados().obter("game")), spec_(st["spec"]), at_(spec_["attributes"]) {
        const bool livre = config().get_("allSkillsUnlocked").logico();
        const double nivel = Personagem::nivel(ch);
        const auto aberta = [&](const Valor& o) { return livre || nivel >= o["unlockLevel"].real(1); };
        const Valor& barra = ch["barSets"][ch["barSet"].inteiro()];
        for (const Valor& sk : spec_["skills"].elementos())
            if (aberta(sk) && tem(barra, sk["id"])) na_barra_.push_back(sk);
        for (const Valor& id : ch["passBar"].elementos())
            for (const Valor& p : spec_["passives"].elementos())
                if (JS::v(id) && p["id"] == id && aberta(p) && p["efeito"].eh_dic()) {
                    passivas_.push_back(p["efeito"]);
                    break;
                }
        for (const Valor& b : ch["buffs"].elementos())
            if (b["until"].real() > agora) buffs_.push_back(b);
    }

    void somar() {
        passivas_de_atributo();
        const Valor c = game_["combat"];
        const double recarga_max = game_["efeitos"]["recargaHab"]["max"].real(0.5);
        por("crit", std::min(c["critCap"].real(0.4),
                             0.05 + g("crit") + da_barra("critPassivo") + talento("somaCrit")));
        por("frenesi", a("frenesi") + g("frenesi"));
        por("critDmg", g("critDmg") + talento("somaCritDmg"));
        por("precisao", 1 + g("precisao"));
        double esquiva = 0;
        for (const Valor& e : passivas_) esquiva += e["esquiva"].real();
        por("evasao",
            std::min(c["evasionCap"].real(0.4), 0.03 + g("evasao") + talento("somaEvasao") + esquiva));
        for (const char* k : {"balanco", "cilada", "ressonancia", "instinto", "energiaCaos", "concentracao"})
            por(k, a(k) + g(k));
        por("corrupcao", a("corrupcao") + g("corrupcao") + das_almas());
        por("recargaHab", std::min(recarga_max, a("recargaHab") + g("recargaHab")));
        por("bloqueio",
            std::min(c["bloqueioCap"].real(0.5),
                     a("bloqueio") + g("bloqueio") + da_barra("bloqueioPassivo") + talento("somaBloqueio")));
        por("resistControle",
            std::min(c["resistControleCap"].real(0.8), a("resistControle") + g("resistControle") +
                                                           talento("somaResistControle") + da_inspiracao()));
        if (buff("veneno"))
            por("curaRecebida", g("curaRecebida") - game_["efeitos"]["veneno"]["reducaoCura"].real(0.2));
        por("velAtaque", g("velAtaque") + talento("somaVelAtaque"));
        limitar(TETO_VELOCIDADE, {"velocidade", "penetracao", "velAtaque"});
        limitar(TETO_RESISTENCIA, {"resist", "compostura", "bravura", "tenacidade", "resiliencia", "aparar",
                                   "serenidade", "equilibrio", "reducaoResist", "corpoACorpo", "distancia"});
        limitar(TETO_ELEMENTO, {"resFogo", "resGelo", "resSangue", "resVeneno"});
    }

  private:
    static bool tem(const Valor& l, const Valor& id) {
        return std::ranges::any_of(l.elementos(), [&](const Valor& v) { return v == id; });
    }
    double g(std::string_view k) const { return st_[k].real(); }
    double a(std::string_view k) const { return at_[k].real(); }
    void por(std::string_view k, double v) const { st_.por(k, v); }
    void limitar(double teto, std::initializer_list<const char*> quais) const {
        for (const char* k : quais) por(k, std::min(teto, g(k)));
    }

    void passivas_de_atributo() const {
        const auto multiplicar = [&](std::string_view k, double m) {
            if (st_.tem(k)) por(k, JS::round(g(k) * (1 + m)));
        };
        for (const Valor& e : passivas_) {
            if (e["tipo"].vista() == "atributo") multiplicar(e["stat"].vista(), e["valor"].real());
            if (e["tipo"].vista() != "atributos") continue;
            for (const auto& [k, m] : e["mult"].itens()) multiplicar(k, m.real());
            for (const auto& [k, s] : e["soma"].itens()) por(k, g(k) + s.real());
        }
    }
    double da_barra(std::string_view k) const {
        double soma = 0;
        for (const Valor& sk : na_barra_) soma += sk[k].real();
        return soma;
    }
    double talento(std::string_view k) const {
        double soma = 0;
        for (const Valor& b : buffs_) soma += game_["buffsTalento"][b["talentBuff"].vista()][k].real();
        return soma;
    }
    const Valor* buff(std::string_view id) const {
        const auto b = std::ranges::find_if(buffs_.rbegin(), buffs_.rend(),
                                            [&](const Valor& v) { return v["talentBuff"].vista() == id; });
        return b == buffs_.rend() ? nullptr : &*b;
    }
    double das_almas() const {
        for (const Valor& e : passivas_)
            if (e["tipo"].vista() == "bxColecao") {
                const Valor* almas = buff("almaCativa");
                return almas ? (*almas)["stacks"].real() * e["corrupcaoPorAlma"].real(0.01) : 0;
            }
        return 0;
    }
    double da_inspiracao() const {
        const Valor& i = game_["buffsTalento"]["inspiracao"];
        if (!i.eh_dic() || !buff("inspiracao")) return 0;
        const Valor& barra = ch_["barSets"][ch_["barSet"].inteiro()];
        return tem(barra, i["egide"].texto("SKL_TANK_03")) ? i["resistControleEgide"].real(0.1) : 0;
    }

    const Valor& ch_;
    const Valor st_, game_, spec_, at_;
    std::vector<Valor> na_barra_, passivas_, buffs_;
};

}  // namespace

EstadoJogo& estado() {
    static thread_local EstadoJogo unico;
    return unico;
}

Valor EstadoJogo::iniciar(const Valor& ch) {
    character = ch;
    const Valor game = dados().obter("game"), st = RegrasCombate::status(ch, JS::agora());
    if (st.eh_dic() && ch["hp"].nulo()) ch.por("hp", st["maxHp"]);
    if (st.eh_dic() && ch["mana"].nulo()) ch.por("mana", st["maxMana"]);
    completar_profissoes(ch, game);
    if (!ch["bank"].eh_numero()) ch.por("bank", 0);

    for (const char* onde : {"inventory", "bankItems"})
        encher(ch.lista_em(onde), Espacos::de(onde).lugares());

    ch.lista_em("quests");
    ch.lista_em("questsDone");
    ch.dic_em("talents");
    if (ch["barSets"].tamanho() != BARRAS || !ch["barSets"].eh_lista())
        ch.por("barSets",
               lista({primeira_barra(ch, game), vazios(HABILIDADES_NA_BARRA), vazios(HABILIDADES_NA_BARRA)}));
    if (!ch["barSet"].eh_numero()) ch.por("barSet", 0);
    if (!ch["passBar"].eh_lista()) ch.por("passBar", vazios(PASSIVAS));
    return ch;
}

Valor EstadoJogo::stats() const {
    const double agora = JS::agora();
    const Valor st = RegrasCombate::status(com_buffs(character, agora), agora);
    if (!st.eh_dic()) return dic();
    Acrescimos(character, st, agora).somar();
    return st;
}

double EstadoJogo::nivel() const { return Personagem::nivel(character); }

double EstadoJogo::nivel_ref_monstro() const {
    double menor = nivel();
    for (const Valor& n : character["party"]["niveis"].elementos())
        if (const double do_outro = JS::num(n); do_outro > 0) menor = std::min(menor, do_outro);
    return menor;
}

double EstadoJogo::kills(std::string_view nome) const {
    return contou("best:" + std::string(nome));
}
