// Help between party members: heals, buffs and damage that a protector takes over.
#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/licencas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/habilidades/regras_habs.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/pets/pets_guilda_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

constexpr double DESVIO_MS = 2500, DEVE_MS = 5000;
constexpr size_t ULTIMATES_POR_MINUTO = 4;                // one that was broken off may be tried again
constexpr size_t GOLPES_VISTOS = 15;                      // his images strike as well, …
constexpr double GOLPES_VISTOS_MS = 3000;                 // … and all of them may be in a hurry
constexpr double BUFF_MAX_MS = 60000;                     // no skill lends anything for longer, …
constexpr double BUFF_MAX = 0.25, ACUMULOS_MAX = 2;       // … or more of it
constexpr double COM_ELIXIR = 0.5, CURA_TARDE_MS = 2500;  // an elixir draws more out of others' heals
constexpr double ESCUDO_DE_ALIADO = 0.15, ESCUDO_MS = 5000, REGENERA_MS = 6000;
// Games sum what they heal and send it four times a second; some of it may come late and at once.
constexpr double CURA_CADA_MS = 150, CURAS_JUNTAS_MS = 1500;
// Few skills give a share of one's full life, and seldom: over time no more than a tenth of it a second.
constexpr double VIDA_INTEIRA_MS = 10000, PARTES_JUNTAS_MS = 2000;

bool ajuda(std::string_view tipo) {
    return tipo == "cura" || tipo == "redirect" || tipo == "buff" ||
           (tipo.starts_with("buff:") && tipo.size() > 5);
}

// Some help others without casting anything: by a passive, by a talent, or because they were hit.
bool ajuda_sempre(const Valor& ch, std::string_view tipo, const std::optional<std::string>& buff) {
    const auto de_tempo_em_tempo = [&](const Licenca& l) { return l.quais() == *buff && l.linha.tem("cada"); };
    return tipo == "redirect" || !licencas(ch, "apoia").empty() ||
           (buff && std::ranges::any_of(licencas(ch, "empresta"), de_tempo_em_tempo));
}

// Who knows how to heal others, or to shield them.
bool socorre(const Valor& ch) {
    return !licencas(ch, "socorre").empty() || JS::v(RegrasTerceira::no_espaco(ch)["escudoAliados"]);
}

// Who knows how to stand in for others.
bool protetor(const Valor& ch) {
    const auto skills = RegrasHab::spec(ch)["skills"].elementos();
    return std::ranges::any_of(skills, [&](const Valor& sk) {
        return sk["combatProfile"].vista() == "defensores" && RegrasHab::aberta(ch, sk);
    });
}

double numero(const Valor& v) {
    const double n = JS::num(v);
    return std::isfinite(n) ? std::max(0.0, n) : 0;
}

// What a protector takes over is part of a blow that waits for this player's word: never more than that blow,
// and of each only once. Otherwise anybody could strike down whoever stands in for him.
double de_um_golpe(const Valor& esperam, double dano) {
    constexpr const char* JA = "desviado";
    Valor golpe;
    for (const auto& [id, g] : esperam.itens()) {
        if (g[JA].logico()) continue;
        const double este = g["dano"].real(), melhor = golpe["dano"].real();
        if (golpe.nulo() || (melhor < dano ? este > melhor : este >= dano && este < melhor)) golpe = g;
    }
    if (golpe.nulo()) return 0;
    golpe.por(JA, true);
    return std::min(dano, golpe["dano"].real());
}

// The buff that this message lends; a shield is none, many things give one.
std::optional<std::string> emprestado(std::string_view tipo, const Valor& dados) {
    if (tipo == "buff") return dados["buff"].texto("");
    if (!tipo.starts_with("buff:") || tipo == "buff:barreira") return {};
    if (tipo == "buff:adrenalina") return "pressa";
    return std::string(tipo.substr(5));
}

// Else others' games would count what no skill gives, and their honest blows be refused.
void limitar_emprestimo(const Valor& dados, double ms) {
    const std::pair<const char*, double> ate[] = {
        {"ms", ms},
        {"duracaoMs", ms},
        {"bonus", BUFF_MAX},
        {"dano", BUFF_MAX},
        {"resistControle", BUFF_MAX},
        {"acumulos", ACUMULOS_MAX},
        {"bloqueioMs", BUFF_MAX_MS},
    };
    for (const auto& [campo, n] : ate)
        if (dados.tem(campo)) dados.por(campo, std::min(numero(dados[campo]), n));
}

// For how long this message hides those who get it: its sender must have chosen a talent for that.
double esconde_outros(const Valor& ch, std::string_view tipo, const Valor& dados) {
    constexpr double MAX_MS = 20000;
    if (tipo != "buff:invisMassa" || licencas(ch, "esconde").empty()) return 0;
    return std::min(MAX_MS, dados["ms"].real());
}

}  // namespace

void HabilidadesServidor::anotar_apoio(const Conexao::Ref& cx, const std::string& tipo,
                                       const std::string& nota) {
    s_.banco.registrar(cx, RegrasHabs::medindo(cx) ? "seguranca:teste-teria-recusado" : "seguranca:apoio",
                       frase("%s: %s — %s", cx->pers->nome, tipo, nota));
}

// Those of `dados.alvos` whom it may reach.
std::vector<Conexao::Ref> HabilidadesServidor::alvos_de(const Conexao::Ref& cx, const std::string& tipo,
                                                        const Valor& dados) {
    std::vector<Conexao::Ref> r;
    const auto& eu = cx->estado<Presenca>().pos;
    for (const Valor& jid : dados["alvos"].elementos()) {
        const Conexao::Ref outro = s_.presentes.do_jid(JS::texto(jid));
        if (!outro || !outro->ch.eh_dic() || outro == cx || std::ranges::find(r, outro) != r.end()) continue;
        if (s_.eventos->permite(cx, outro).value_or(false)) continue;  // in the Arena he is an enemy
        const bool junto = s_.social->mesmo_grupo(cx->pers_id(), outro->pers_id());
        const bool perto =
            eu && MundoServidor::perto_de(outro, eu->mapa, eu->x, eu->y, RegrasHabs::agora().apoio_px);
        if (!junto || !perto) {
            anotar_apoio(cx, tipo, frase("%s: %s", outro->pers->nome, junto ? "longe" : "não é do grupo"));
            if (!RegrasHabs::medindo(cx)) continue;
        }
        r.push_back(outro);
    }
    return r;
}

// A plain blow at somebody whom he can strike. Who is no monster of the server's and no player is seen nowhere.
bool HabilidadesServidor::golpeia(const Conexao::Ref& cx, const Valor& dados) {
    const auto& eu = cx->estado<Presenca>().pos;
    if (const MobRef m = s_.monstros->mob(dados["sid"].texto()))
        return eu && m->mapa == eu->mapa && alcanca(cx, m->id, m->pos.x, m->pos.y, true);
    const Conexao::Ref outro = s_.presentes.do_jid(dados["j"].vista());
    if (!outro) return !dados["sid"].nulo();
    const auto& la = outro->estado<Presenca>().pos;
    return la && alcanca(cx, MundoServidor::jid(*outro), la->x, la->y) &&
           s_.pvp->pode_atacar(cx, outro, std::numeric_limits<double>::infinity()).empty();
}

// Else a changed game would cover everybody's screen with shots and skills that nobody has used. What he is and wears
// is not for it to say.
bool HabilidadesServidor::mostra(const Conexao::Ref& cx, const Valor& dados) {
    const std::string como = dados["k"].texto(), qual = dados["s"].texto();
    const bool golpe = como == "a" || como == "m";
    if (!golpe && como != "h" && como != "u") return false;
    const Valor &ch = cx->ch, ult = como == "u" ? RegrasTerceira::no_espaco(ch) : Valor();
    dados.por("c", ch["classId"]), dados.por("sp", ch["specId"]);
    if (dados.tem("sk")) dados.por("sk", ch["equipment"]["skin"]);
    if (dados.tem("cj")) dados.por("cj", ult["conjura"]);
    if (golpe)
        return golpeia(cx, dados) && Seguranca::janela(cx, "golpe visto", GOLPES_VISTOS, GOLPES_VISTOS_MS);
    if (como == "u")
        return ult["id"].vista() == qual &&
               Seguranca::janela(cx, "ultimate", ULTIMATES_POR_MINUTO, MINUTO_MS);
    if (!RegrasHabs::agora().ativo) return true;
    auto& e = cx->estado<Estado>();
    const double usou = ultimo_uso(e, qual);
    return usou > 0 && usou > std::exchange(e.mostrou[qual], usou);  // else he fills the memory with names
}

// For how many ms he lends others that buff now: once a cast, and only what that skill or its talent gives. A false
// friend would hold or silence his party.
double HabilidadesServidor::empresta(const Conexao::Ref& cx, const std::string& buff) {
    auto& e = cx->estado<Estado>();
    const Valor& ch = cx->ch;
    double usou = 0, ms = 0, *deu = nullptr;
    for (const Licenca& l : licencas(ch, "empresta")) {
        if (l.quais() != buff) continue;
        if (l.sk.nulo()) return l.valor();
        if (l.linha.tem("cada")) {
            const RegrasHabs& r = RegrasHabs::agora();
            const double agora = JS::agora(), cada = l.intervalo() * (1 - r.folga_recarga) - r.latencia_ms;
            double& antes = e.emprestou[buff];
            if (agora - antes < cada) return 0;
            antes = agora;
            return l.valor();
        }
        // Several skills of one hero may lend the same.
        double& antes = e.emprestou[buff + " " + l.sk["id"].texto()];
        const double em = ultimo_uso(e, l.sk["id"].vista());
        if (em > antes && em > usou) usou = em, ms = l.valor() + l.mais(ch), deu = &antes;
    }
    if (deu) *deu = usou;
    return ms;
}

bool HabilidadesServidor::apoio(const Conexao::Ref& cx, const std::string& tipo, const Valor& dados) {
    const RegrasHabs& r = RegrasHabs::agora();
    if (tipo == "pets") return PetsGuildaServidor::companheiros(cx, dados);
    if (tipo == "fx") return mostra(cx, dados);
    if (tipo == "protetor") return protetor(cx->ch);
    if (!r.ativo || !ajuda(tipo) || !cx->ch.eh_dic()) return true;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    const bool medindo = RegrasHabs::medindo(cx);
    if (s_.vida->morto(cx)) {
        anotar_apoio(cx, tipo, "caído");
        if (!medindo) return false;
    }
    const std::optional<std::string> buff = emprestado(tipo, dados);
    if (!usou_ha_pouco(cx) && !ajuda_sempre(cx->ch, tipo, buff)) {
        anotar_apoio(cx, tipo, "sem habilidade há pouco");
        if (!medindo) return false;
    }
    if ((tipo == "cura" || tipo == "buff:barreira") && !socorre(cx->ch)) {
        anotar_apoio(cx, tipo, "não cuida de ninguém");
        if (!medindo) return false;
    }
    const double dura = buff ? empresta(cx, *buff) : BUFF_MAX_MS;
    if (tipo.starts_with("buff")) limitar_emprestimo(dados, dura);
    if (dura <= 0) {
        anotar_apoio(cx, tipo, "não tem o que empresta");
        if (!medindo) return false;
    }
    if (tipo != "cura" && dados.tem("pctVidaMax"))
        dados.por("pctVidaMax", std::min(numero(dados["pctVidaMax"]), r.cura_pct_max));
    if (!dados["alvos"].eh_lista()) return false;  // it would only burden everybody's line
    std::vector<Conexao::Ref> alvos = alvos_de(cx, tipo, dados);
    if (tipo == "cura")
        std::erase_if(alvos, [&](const Conexao::Ref& a) { return curado_demais(cx, a, dados); });
    if (alvos.empty()) return false;
    const Valor jids = lista();
    for (const Conexao::Ref& a : alvos) jids.juntar(MundoServidor::jid(*a));
    dados.por("alvos", jids);

    if (tipo == "cura") curar(cx, alvos, dados);
    if (buff)
        for (const Conexao::Ref& a : alvos)
            a->estado<Estado>().emprestados[*buff] = agora + dura + r.latencia_ms;
    if (tipo == "redirect") {
        const double dano = de_um_golpe(s_.vida->estado(cx).pend, numero(dados["dano"]));
        if (dano <= 0) return false;
        dados.por("dano", dano);
        std::erase_if(alvos, [](const Conexao::Ref& a) { return !protetor(a->ch); });
        if (!alvos.empty()) e.desvios.push_back({dano, agora + DESVIO_MS});
        for (const Conexao::Ref& a : alvos)
            if (const double dele = dano * parte_do_protetor(a); dele > 0)
                a->estado<Estado>().deve.push_back({dele, agora + DEVE_MS});
    }
    if (tipo == "buff:barreira")
        for (const Conexao::Ref& a : alvos)
            a->estado<Estado>().amparos.emprestar(JS::ou(dados["pctVidaMax"], ESCUDO_DE_ALIADO),
                                                  JS::ou(dados["ms"], ESCUDO_MS));
    if (tipo == "buff:regeneracao" || dados["buff"].vista() == "regeneracao")
        for (const Conexao::Ref& a : alvos)
            a->estado<Estado>().amparos.regenerar(
                JS::ou(dados["duracaoMs"], JS::ou(dados["ms"], REGENERA_MS)));
    if (const double ms = esconde_outros(cx->ch, tipo, dados); ms > 0)
        for (const Conexao::Ref& a : alvos) {
            double& ate = a->estado<Estado>().some_ate;
            ate = std::max(ate, agora + ms + r.latencia_ms);
        }
    return true;
}

bool HabilidadesServidor::curado_demais(const Conexao::Ref& cx, const Conexao::Ref& alvo,
                                        const Valor& dados) {
    const double agora = JS::agora(), pedida = numero(dados["valor"]) > 0 ? 0 : numero(dados["pctVidaMax"]);
    auto& e = cx->estado<Estado>();
    double& ate = (pedida > 0 ? e.restaurados : e.curados)[alvo->pers_id()];
    ate = std::max(ate, agora);
    if (ate - agora > (pedida > 0 ? PARTES_JUNTAS_MS : CURAS_JUNTAS_MS)) {
        anotar_apoio(cx, "cura", "curas demais");
        if (!RegrasHabs::medindo(cx)) return true;
    }
    ate += pedida > 0 ? std::min(pedida, RegrasHabs::agora().cura_pct_max) * VIDA_INTEIRA_MS : CURA_CADA_MS;
    return false;
}

// The server heals them itself and says so (`srv`): their games do not report it again.
void HabilidadesServidor::curar(const Conexao::Ref& cx, const std::vector<Conexao::Ref>& alvos,
                                const Valor& dados) {
    const RegrasHabs& r = RegrasHabs::agora();
    const double pedida = numero(dados["pctVidaMax"]), pedido = numero(dados["valor"]);
    const double parte = pedido > 0 ? 0 : std::min(pedida, r.cura_pct_max);
    double valor = 0, curou = 0;
    bool alguem = false;
    if (parte > 0) {
        if (parte < pedida - 1e-6)
            anotar_apoio(
                cx, "cura",
                frase("cura de %d%% da vida (máximo %d%%)", JS::round(pedida * 100), JS::round(parte * 100)));
    } else {
        const double agora = JS::agora();
        double teto = RegrasHab::max_basico(cx->ch, 1, status_vivo(cx));
        for (const Janela& j : cx->estado<Estado>().janelas)
            if (j.ate > agora) teto = std::max(teto, j.max / FolgaDosGolpes::agora().hab);
        teto *= std::max(1.0, r.folga_cura);
        valor = JS::round(std::min(pedido, teto));
        if (pedido > teto + 1)
            anotar_apoio(cx, "cura", frase("cura de %d (máximo %d)", JS::round(pedido), JS::round(teto)));
    }
    double menor = 0;
    for (const Conexao::Ref& a : alvos) {
        const double n = parte > 0 ? JS::round(status_vivo(a)["maxHp"].real() * parte) : valor;
        if (n <= 0 || s_.vida->morto(a)) continue;
        const double antes = s_.vida->estado(a).hp;
        s_.vida->curar(a, n);
        curou += s_.vida->estado(a).hp - antes;
        if (const Dadiva elixir = dadiva("elixirVida"); JS::agora() < fonte_do_buff(a, elixir) + elixir.ms)
            a->estado<Estado>().amparos.emprestar(n * COM_ELIXIR / s_.vida->inteira(a), CURA_TARDE_MS);
        s_.monstros->curou(cx, a, n);
        menor = menor > 0 ? std::min(menor, n) : n;
        alguem = true;
    }
    dados.por("valor", menor);
    dados.por("srv", 1);
    if (alguem) s_.chefes->cura_no_mapa(cx, curou);
    if (curou > 0) s_.eventos->agiu(cx), em_luta::agiu(cx);
}
