/*
 * Lets players release, feed, harvest and slaughter farm animals, and lists them for display. Each
 * deed runs on the player's record inside progresso->fazer: it finds the animal as a detached
 * copy, checks right and distance with conferir, moves items in or out of the pack, and hands the
 * copy to guardar, the one step that puts a deed's result into the owner's record. No timer drives
 * growth: crescer works it out from timestamps when an animal is tended or shown. Those who tend
 * another's animal change two records, their own pack and the owner's animals.
 */
#include "servidor/jogo/fazendas/animais.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/coleta/ganho.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/limites_da_lavoura.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

// Fallbacks for when the table's `feeding` entry gives no number of cycles or no multiplier for
// the favourite food.
constexpr double CICLOS = 3, FAVORITA = 2;
constexpr double XP_COMIDA = 3, XP_PRODUTO = 8, XP_CARNE = 10;
constexpr size_t ID_MAX = 21;
constexpr const char* CRIACAO = "criacao";

Valor tabela() { return dados().obter("animals"); }
Valor tipo_de(const Valor& animal) { return tabela()["farm"][animal["cid"].vista()]; }
double nivel_de(const Valor& tipo) { return JS::ou(tipo["nivel"], 1.0); }

// The id comes from the client and becomes a key in the record, hence the narrow form: an A
// followed by 1 to 20 lowercase letters or digits. "A7f" passes; "A" alone and "a7" do not.
bool id_vale(std::string_view id) {
    return id.size() > 1 && id.size() <= ID_MAX && id[0] == 'A' &&
           std::ranges::all_of(id.substr(1),
                               [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); });
}

// No range in the table means exactly one. A range such as [2, 4] is drawn between its two
// numbers.
double quantos(const Valor& faixa, Acaso& acaso) {
    return faixa.vazio() ? 1
                         : static_cast<double>(acaso.inteiro(static_cast<int64_t>(faixa[0].real(1)),
                                                             static_cast<int64_t>(faixa[1].real(1))));
}

Valor para_mostrar(std::string_view id, const Valor& a) {
    return dic({{"id", id},
                {"cid", a["cid"]},
                {"food", a["food"].real()},
                {"t", a["t"]},
                {"growT", a["growT"]},
                {"home", a["home"]}});
}

}  // namespace

// Writes into the animal it is given, even though the reference is const, and even when it answers
// false: `growT` may be filled in. Callers that only want to know must pass a clone. Without food,
// or for a kind that grows into nothing, the animal stays untouched.
bool AnimaisDaFazenda::crescer(const Valor& animal, double agora) {
    const Valor tipo = tipo_de(animal);
    const double comida = animal["food"].real();
    if (!JS::v(tipo["growsInto"]) || comida <= 0) return false;
    // Growth counts from `growT`, failing that from `t`, failing that from now.
    const double desde = JS::ou(animal["growT"], JS::ou(animal["t"], agora)),
                 ms = RegrasCercado::cresce_ms(tipo);
    animal.por("growT", desde);
    if (agora - desde < ms - LimitesDaLavoura::agora().folga_ms) return false;
    animal.por("food", comida - 1), animal.por("cid", tipo["growsInto"]);
    // The adult's clock starts when it grew up, not when somebody noticed. Grown from 0 in 60 s
    // and seen at 100 s, it gets t = 60 s and already has 40 s towards its first product. The
    // minimum is there because the tolerance can let it grow slightly early, and `t` must not lie
    // in the future.
    animal.por("t", std::min(agora, desde + ms)), animal.por("growT", Valor());
    return true;
}

// --- which one, and whether he may ---

Valor AnimaisDaFazenda::achar(const Conexao::Ref& cx, const Valor& ch, const Valor& m, Achado& a) const {
    const std::string id = m["id"].texto();
    a.dono = cx->pers_id(), a.animal = ch["fazendaSrv"]["animais"][id].clonar();
    if (!a.animal.eh_dic())
        if (const auto de_outro = s_.plantas->lavradores.animal(m["fazenda"].texto(), id))
            a.dono = de_outro->dono, a.animal = de_outro->animal.clonar();
    if (!a.animal.eh_dic()) return recusa("Animal desconhecido.");
    // Has to come before tipo_de: growing changes `cid`, and the deed must go by the adult's
    // products and food, not by the young one's.
    crescer(a.animal, JS::agora());
    a.tipo = tipo_de(a.animal);
    a.fazenda = s_.fazendas->fazenda(a.animal["home"].texto());
    return a.tipo.eh_dic() ? Valor() : recusa("Animal desconhecido.");
}

// An empty answer means he may go on. For an animal whose farm no longer exists there is no place
// to measure from, so its owner passes without a distance check and anybody else is refused.
Valor AnimaisDaFazenda::conferir(const Conexao::Ref& cx, const Achado& a, const char* longe) const {
    const Valor& f = a.fazenda;
    if (f.nulo()) return a.dono == cx->pers_id() ? Valor() : recusa("Sem autorização nesta fazenda.");
    if (!s_.fazendas->pode_trabalhar(cx->pers_id(), f)) return recusa("Sem autorização nesta fazenda.");
    const double meia = f["size"].real() / 2;
    // Measured from the middle of the farm. One of size 8 has meia = 4, so the reach is (4 + 2) *
    // 1.5 = 9 tiles.
    if (MundoServidor::perto_de(cx, Posicao::MUNDO, (f["x"].real() + meia) * TILE,
                                (f["y"].real() + meia) * TILE, (meia + 2) * TILE * 1.5))
        return {};
    return s_.seg->suspeita(cx, "fazenda-longe", longe);
}

// Puts the animal into its owner's record, or takes it out when `animal` is null. Returns "" on
// success, otherwise the error.
std::string AnimaisDaFazenda::guardar(const Valor& ch, const std::string& id, const Achado& a,
                                      const Valor& animal) {
    const auto por = [&](const Valor& do_dono) {
        const Valor todos = do_dono["fazendaSrv"]["animais"];
        animal.nulo() ? todos.tirar(id) : todos.por(id, animal);
        s_.plantas->mudou(a.dono, do_dono, a.animal["home"].texto());
    };
    // When the record being changed right now is the owner's, the write goes straight into `ch`.
    // When a helper tends the animal, `ch` is the helper's, so the owner's record is opened
    // through mexer instead.
    if (s_.mex->atual() == a.dono) return por(ch), "";
    return s_.mex->mexer(a.dono, por, {.motivo = "fazenda", .sem_aviso = true})["erro"].texto();
}

// "" covers both no luck and manure stored; only a failure to store it gives a text, on which the
// callers refuse the deed. A chance of 0.25 with vezes = 2 becomes 0.5, and anything above 1
// counts as 1.
std::string AnimaisDaFazenda::dar_esterco(const Valor& ch, const Valor& extras, double vezes) {
    const Valor regra = tabela()["farmEsterco"], def = RegrasItens::def(regra["item"].vista());
    if (!def.eh_dic() || s_.acaso() >= std::min(1.0, regra["chance"].real() * vezes)) return {};
    extras.juntar(dic({{"item", regra["item"]}, {"nome", def["name"]}, {"qtd", 1}}));
    return guardar_ganho(ch, regra["item"].vista(), 1);
}

// --- deeds ---

Valor AnimaisDaFazenda::soltar(const Conexao::Ref& cx, const Valor& m) {
    return s_.progresso->fazer(cx, "fazenda:soltar", [&](const Valor& ch) -> Valor {
        const Valor item = RegrasItens::def(m["item"].vista()), cid = item["animal"];
        // A provisional animal, just enough for tipo_de, conferir and guardar to work as they do
        // for one already stored.
        Achado a{.dono = cx->pers_id(),
                 .animal = dic({{"cid", cid}, {"home", m["fazenda"]}}),
                 .tipo = {},
                 .fazenda = {}};
        a.tipo = tipo_de(a.animal);
        if (item["use"].vista() != "placeAnimal" || !a.tipo.eh_dic()) return recusa("Isso não é um animal.");
        const std::string id = m["id"].texto();
        const Valor dele = ch["fazendaSrv"]["animais"];
        // An id already in use is refused, or the newcomer would overwrite the animal that has it.
        if (!id_vale(id) || dele.tem(id)) return recusa("Animal inválido.");
        a.fazenda = s_.fazendas->fazenda(m["fazenda"].texto());
        if (a.fazenda.nulo()) return recusa("Solte o animal dentro de uma fazenda.");
        if (const Valor nao = conferir(cx, a, "soltou animal longe da fazenda"); !nao.nulo()) return nao;
        const auto ha = static_cast<double>(std::ranges::count_if(
            dele.itens(), [&](const auto& o) { return o.valor["home"] == a.fazenda["id"]; }));
        if (const double limite = RegrasCercado::limite_fazenda(a.fazenda); ha >= limite)
            return recusa(frase("Esta fazenda já tem %d animais: o limite é %d (10 a cada 8×8).", Valor(ha),
                                Valor(limite)));
        if (const double tem = RegrasOficios::nivel(ch, CRIACAO); tem < nivel_de(a.tipo))
            return recusa(
                frase("%s pede Criação Nv %s (você tem %s).", a.tipo["name"], nivel_de(a.tipo), tem));
        // Taken from the pack only after the other conditions hold, so those refusals cost no
        // item.
        if (!RegrasItens::tirar(ch.lista_em("inventory"), m["item"].vista(), 1))
            return recusa("Você não tem esse animal.");
        // It starts with no food, and so neither grows nor produces until it is first fed. `home`
        // is the id of the farm that was found, not the text of the request.
        const Valor novo = dic(
            {{"cid", cid}, {"food", 0}, {"t", JS::agora()}, {"growT", Valor()}, {"home", a.fazenda["id"]}});
        if (const std::string nao = guardar(ch, id, a, novo); !nao.empty()) return recusa(nao);
        return dic({{"id", id}, {"cid", cid}});
    });
}

Valor AnimaisDaFazenda::alimentar(const Conexao::Ref& cx, const Valor& m) {
    return s_.progresso->fazer(cx, "fazenda:alimentar", [&](const Valor& ch) -> Valor {
        Achado a;
        if (const Valor nao = achar(cx, ch, m, a); !nao.nulo()) return nao;
        if (!RegrasLavoura::alimenta(m["item"].vista())) return recusa("Isso não serve de alimento.");
        if (const Valor nao = conferir(cx, a, "alimentou animal longe da fazenda"); !nao.nulo()) return nao;
        if (const Valor nao = s_.plantas->depressa(cx); !nao.nulo()) return nao;
        if (!RegrasItens::tirar(ch.lista_em("inventory"), m["item"].vista(), 1))
            return recusa("Você não tem esse alimento.");
        const Valor regra = tabela()["feeding"];
        const bool favorita = a.tipo["favorita"] == m["item"];
        // With the fallback values an ordinary meal adds 3 to `food` and a favourite one 3 * 2 =
        // 6.
        const double ciclos = JS::ou(regra["cycles"], CICLOS) *
                              (favorita ? JS::ou(regra["favoritaMult"], FAVORITA) : 1),
                     agora = JS::agora(), tinha = a.animal["food"].real();
        const double espera = RegrasCercado::produz_ms(a.tipo, ch);
        // A product that is already waiting keeps its old `t`, so that feeding does not take it
        // away. In any other case the wait begins with this meal.
        const bool pronto = JS::v(a.tipo["product"]) && tinha > 0 && agora - a.animal["t"].real() >= espera;
        // It eats whatever it is given, but who feeds one that has enough for a day learns nothing.
        const bool fome = tinha < DIA_MS / RegrasCercado::produz_ms(a.tipo);
        a.animal.por("food", tinha + ciclos);
        if (!pronto) a.animal.por("t", agora);
        // A young one without food has no `growT` yet, as crescer leaves hungry animals alone; its
        // growth starts with this meal. One that is already growing keeps its start.
        if (JS::v(a.tipo["growsInto"]) && !JS::v(a.animal["growT"])) a.animal.por("growT", agora);
        if (const std::string nao = guardar(ch, m["id"].texto(), a, a.animal); !nao.empty())
            return recusa(nao);
        return dic({{"id", m["id"]},
                    {"food", a.animal["food"]},
                    {"t", a.animal["t"]},
                    {"favorita", favorita},
                    {"prof", s_.progresso->dar_xp_prof(ch, CRIACAO, fome ? XP_COMIDA : 0)},
                    {"evento", Valor()}});
    });
}

Valor AnimaisDaFazenda::produto(const Conexao::Ref& cx, const Valor& m) {
    return s_.progresso->fazer(cx, "fazenda:produto", [&](const Valor& ch) -> Valor {
        Achado a;
        if (const Valor nao = achar(cx, ch, m, a); !nao.nulo()) return nao;
        const Valor item = a.tipo["product"], def = RegrasItens::def(item.vista()), nome = a.tipo["name"];
        if (!def.eh_dic()) return recusa("Esse animal não dá produto.");
        if (const Valor nao = conferir(cx, a, "pegou produto longe da fazenda"); !nao.nulo()) return nao;
        const double agora = JS::agora(), espera = RegrasCercado::produz_ms(a.tipo, ch);
        const char* cedo = a.animal["food"].real() <= 0 ? "%s sem alimento"
                           : agora - a.animal["t"].real() < espera - LimitesDaLavoura::agora().folga_ms
                               ? "%s ainda não produziu"
                               : nullptr;
        if (cedo)
            if (const Valor nao = s_.plantas->tarde(cx, "fazenda-cedo", preencher(cedo, {nome.texto()}),
                                                    a.animal["t"].real());
                !nao.nulo())
                return nao;
        if (const Valor nao = s_.plantas->depressa(cx); !nao.nulo()) return nao;

        const double qtd = quantos(a.tipo["qtd"], s_.acaso);
        if (const std::string nao = guardar_ganho(ch, item.vista(), qtd); !nao.empty()) return recusa(nao);
        const Valor extras = lista(), pena = a.tipo["pena"], def_pena = RegrasItens::def(pena.vista());
        if (def_pena.eh_dic() && s_.acaso() < a.tipo["penaChance"].real()) {
            if (const std::string nao = guardar_ganho(ch, pena.vista(), 1); !nao.empty()) return recusa(nao);
            extras.juntar(dic({{"item", pena}, {"nome", def_pena["name"]}, {"qtd", 1}}));
        }
        const Valor evento = dic({{"t", "animal"}, {"item", item}});
        // The manure is drawn before ajudou is told of this product, so whatever ajudou changes
        // cannot sway this draw.
        if (const std::string nao = dar_esterco(ch, extras, RegrasMissoes::acelera(ch, "esterco", evento));
            !nao.empty())
            return recusa(nao);
        RegrasMissoes::ajudou(ch, evento);
        // Held at 0 because a harvest that tarde let through may find no food left.
        a.animal.por("food", std::max(0.0, a.animal["food"].real() - 1));
        // The next wait starts at the harvest, so missed time does not pile up: after three full
        // waits with food 3 he still gets one harvest, and food goes to 2.
        a.animal.por("t", agora);
        if (const std::string nao = guardar(ch, m["id"].texto(), a, a.animal); !nao.empty())
            return recusa(nao);
        return dic(
            {{"id", m["id"]},
             {"item", item},
             {"nome", def["name"]},
             {"qtd", qtd},
             {"extras", extras},
             {"food", a.animal["food"]},
             {"prof", s_.progresso->dar_xp_prof(ch, CRIACAO, XP_PRODUTO + JS::round(nivel_de(a.tipo) / 2))},
             {"evento", evento}});
    });
}

Valor AnimaisDaFazenda::abater(const Conexao::Ref& cx, const Valor& m) {
    return s_.progresso->fazer(cx, "fazenda:abater", [&](const Valor& ch) -> Valor {
        const std::string id = m["id"].texto();
        // Read from the player's own record instead of through achar, which would also find
        // animals of others; this is what keeps helpers from slaughtering them.
        Achado a{.dono = cx->pers_id(),
                 .animal = ch["fazendaSrv"]["animais"][id].clonar(),
                 .tipo = {},
                 .fazenda = {}};
        if (!a.animal.eh_dic()) return recusa("Só dá para abater um animal seu.");
        a.tipo = tipo_de(a.animal);
        if (!a.tipo.eh_dic()) return recusa("Animal desconhecido.");
        const Valor carne = a.tipo["carne"], def = RegrasItens::def(carne.vista());
        // Young ones without meat get an answer of their own. A kind that still grows but has meat
        // in the table goes on.
        if (JS::v(a.tipo["growsInto"]) && !JS::v(carne))
            return recusa("Filhote não é abatido: espere ele crescer.");
        if (!def.eh_dic()) return recusa("Esse animal não dá carne.");
        a.fazenda = s_.fazendas->fazenda(a.animal["home"].texto());
        if (const Valor nao = conferir(cx, a, "abateu animal longe da fazenda"); !nao.nulo()) return nao;

        const double qtd = quantos(a.tipo["carneQtd"], s_.acaso);
        // The meat has to find its place before the animal is taken out: a failure here returns
        // while the animal still stands in the record.
        if (const std::string nao = guardar_ganho(ch, carne.vista(), qtd); !nao.empty()) return recusa(nao);
        const Valor extras = lista();
        if (const std::string nao = dar_esterco(ch, extras, 1); !nao.empty()) return recusa(nao);
        // The empty value tells guardar to remove the animal.
        if (const std::string nao = guardar(ch, id, a, {}); !nao.empty()) return recusa(nao);
        return dic({{"id", id},
                    {"item", carne},
                    {"nome", def["name"]},
                    {"qtd", qtd},
                    {"extras", extras},
                    {"prof", s_.progresso->dar_xp_prof(ch, CRIACAO, XP_CARNE + nivel_de(a.tipo))},
                    {"evento", lista({dic({{"t", "animal"}, {"item", carne}}),
                                      dic({{"t", "abater"}, {"item", carne}, {"alvo", a.animal["cid"]}})})}});
    });
}

// --- what players' games ask, to show them ---

Valor AnimaisDaFazenda::ver(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    const Valor dele = cx->ch["fazendaSrv"]["animais"];
    const double agora = JS::agora();
    // Tried on clones first, since crescer writes into what it gets. The record is opened for a
    // change only if at least one animal has really grown, so looking at a farm mostly costs no
    // write.
    if (std::ranges::any_of(dele.itens(), [&](const auto& a) { return crescer(a.valor.clonar(), agora); }))
        s_.mex->mexer(eu,
                      [&](const Valor& ch) {
                          for (const auto& [id, a] : ch["fazendaSrv"]["animais"].itens()) crescer(a, agora);
                          s_.plantas->mudou(eu, ch, "");
                      },
                      {.motivo = "fazenda", .sem_aviso = true});
    const Valor l = lista(), outros = lista();
    for (const auto& [id, a] : cx->ch["fazendaSrv"]["animais"].itens()) l.juntar(para_mostrar(id, a));
    for (const std::string& fid : Plantas::quais(m))
        for (const int64_t quem : s_.plantas->lavradores.de(fid)) {
            // His own are already in `l`; listing them here as well would show them twice.
            if (quem == eu) continue;
            const Valor todos = s_.plantas->lavradores.srv(quem)["animais"];
            for (const auto& [id, a] : todos.itens()) {
                if (a["home"].vista() != fid) continue;
                const Valor crescido = a.clonar();
                // Other owners' animals are grown in a copy, for display only. Their records
                // change when they look themselves or when somebody tends the animal.
                crescer(crescido, agora);
                outros.juntar(para_mostrar(id, crescido));
            }
        }
    return feito({{"l", l}, {"outros", outros}});
}
