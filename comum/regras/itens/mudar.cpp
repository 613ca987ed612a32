// Things change places: onto the body and off it, from one place of the bag to another, all into their order.
#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

namespace {

constexpr const char* CHEIO = "inventário cheio";
// The order here is the order of worn pieces within their group; grupo_de gives a slot that is not
// listed 0, the same as arma.
constexpr std::array VESTIDOS{"arma",  "offhand", "cabeca", "peito",   "luvas",
                              "botas", "capa",    "colar",  "brinco1", "anel1"};
// A slot named here puts a piece among the tools, and its position orders the tools among
// themselves.
constexpr std::array FERRAMENTAS{"picareta", "machado", "foice", "vara", "faca", "martelo"};

// Null counts as an empty place, so does an empty record.
bool ocupado(const Valor& lugar) { return lugar.eh_dic() && !lugar.vazio(); }
std::optional<size_t> indice(const Valor& v, const Valor& lugares) {
    // Fractions and NaN differ from their floor and are refused here; infinity falls to the range
    // test that follows.
    if (!v.eh_numero() || v.real() != std::floor(v.real())) return {};
    if (v.real() < 0 || v.real() >= static_cast<double>(lugares.tamanho())) return {};
    return static_cast<size_t>(v.real());
}

std::optional<size_t> achar(const Valor& lugares, std::string_view id, std::optional<size_t> quer) {
    const auto tem = [&](size_t i) { return lugares[i]["id"].eh_texto() && lugares[i]["id"].vista() == id; };
    // The wanted place is only a hint: if something else lies there, the first place with that id
    // is taken.
    if (quer && *quer < lugares.tamanho() && tem(*quer)) return quer;
    for (size_t i = 0; i < lugares.tamanho(); ++i)
        if (tem(i)) return i;
    return {};
}

// --- the order of a bag ---

// The first that fits a thing decides.
enum Grupo : uint8_t {
    // The values are the order in the bag, since the group is the first part of Chave: moving a
    // name here moves things in sorted bags. grupo_de tests in an order of its own.
    VESTIR,
    FERRAMENTA,
    POCAO,
    COMIDA,
    PERGAMINHO,
    GEMA,
    ENCANTAMENTO,
    BOLSA,
    PEIXE,
    OUTRO_USO,
    MATERIAL,
    SEM_USO,
    PACOTE
};

template <size_t N>
std::optional<int> posicao_em(const std::array<const char*, N>& nomes, std::string_view nome) {
    const auto i = std::ranges::find(nomes, nome);
    if (i == nomes.end()) return {};
    return static_cast<int>(i - nomes.begin());
}

std::pair<Grupo, int> grupo_de(std::string_view id, const Valor& def) {
    const std::string use = JS::texto(def["use"]), slot = JS::texto(def["slot"]);
    if (use == "equip") {
        if (const auto ferramenta = posicao_em(FERRAMENTAS, slot)) return {FERRAMENTA, *ferramenta};
        return {VESTIR, posicao_em(VESTIDOS, slot).value_or(0)};
    }
    if (use == "potion") return {POCAO, 0};
    if (use == "comida" || JS::v(def["comida"])) return {COMIDA, 0};
    if (use == "pergBuff") return {PERGAMINHO, 0};
    if (use == "gema") return {GEMA, 0};
    if (use == "encantamento") return {ENCANTAMENTO, 0};
    if (use == "bolsa") return {BOLSA, 0};
    if (JS::v(def["fish"])) return {PEIXE, 0};
    // Stands before the test for materials, which would also claim a package whose definition has
    // material or kind.
    if (RegrasItens::eh_pacote(id)) return {PACOTE, 0};
    if (RegrasItens::eh_material(id)) return {MATERIAL, 0};
    return {use.empty() ? SEM_USO : OUTRO_USO, 0};
}

// A rarity that the list does not know ranks 0, like the first one.
double posto_da_raridade(const Valor& raridade) {
    const Valor ordem = RegrasItens::raridades();
    for (size_t i = 0; i < ordem.tamanho(); ++i)
        if (ordem[i] == raridade) return static_cast<double>(i);
    return 0;
}

double numero(const Valor& v) {
    const double n = JS::num(v);
    // NaN compares false with everything and would leave the sort without a valid order.
    return std::isnan(n) ? 0 : n;
}

// What stands first in the bag is smallest. Texts are compared by their code points.
using Chave = std::tuple<Grupo, int, double, double, std::string, std::string, double>;
// Numbers are negated so that the highest level, the rarest piece and the largest stack come
// first: level 20 becomes -20 and sorts before -10. What meta says of the piece goes before the
// item's definition. The id follows the name, so different items of the same name do not mix.
Chave chave(const Valor& coisa) {
    const std::string id = coisa["id"].texto();
    const Valor def = RegrasItens::def(id), &meta = coisa["meta"];
    const auto [grupo, sub] = grupo_de(id, def);
    const Valor nivel = JS::nz(meta["level"], def["level"]);
    const Valor raridade = JS::ou(meta["rarity"], JS::ou(def["rarity"], Valor("Comum")));
    const std::string nome = JS::texto(JS::ou(meta["name"], JS::ou(def["name"], coisa["id"])));
    return {grupo,
            sub,
            -numero(nivel),
            -posto_da_raridade(raridade),
            texto::sem_acentos(nome),
            id,
            -RegrasItens::quantos(coisa)};
}

// Special pieces as they are; of everything else whole stacks, and what is left over.
std::vector<Valor> juntar_pilhas(const Valor& lugares) {
    std::vector<Valor> coisas;
    std::vector<std::pair<std::string, double>> somas;
    for (const Valor& lugar : lugares.elementos()) {
        if (!ocupado(lugar)) continue;
        if (!lugar["meta"].nulo()) {
            coisas.push_back(lugar);
            continue;
        }
        const std::string id = lugar["id"].texto();
        const auto soma = std::ranges::find(somas, id, &std::pair<std::string, double>::first);
        soma == somas.end() ? void(somas.emplace_back(id, RegrasItens::quantos(lugar)))
                            : void(soma->second += RegrasItens::quantos(lugar));
    }
    // pilha gives at least 1, so the inner loop ends. A sum of 250 with stacks of 100 becomes 100,
    // 100 and 50.
    for (auto& [id, resta] : somas)
        for (const double pilha = RegrasItens::pilha(id); resta > 0; resta -= pilha)
            coisas.push_back(dic({{"id", id}, {"qty", std::min(pilha, resta)}}));
    return coisas;
}

}  // namespace

// Empty when the skin has no group, when the group is unknown or when the character's class is in
// its list; otherwise the reason as a sentence.
std::string RegrasItens::skin_grupo_erro(const Valor& ch, const Valor& def) {
    const Valor& qual = def["skin"]["grupo"];
    if (!JS::v(qual)) return {};
    Valor grupo;
    const Valor grupos = dados().obter("game")["shopping"]["gruposSkin"];
    for (const Valor& g : grupos.elementos())
        if (g["id"] == qual) grupo = g;
    if (grupo.nulo()) return {};
    for (const Valor& classe : grupo["classes"].elementos())
        if (classe == ch["classId"]) return {};
    std::string desc = JS::texto(grupo["desc"]);
    // The text is set behind a dash inside a longer sentence, so its own full stop goes.
    if (desc.ends_with('.')) desc.pop_back();
    return frase("essa skin é de %s%s", texto::minusculo(JS::texto(JS::ou(grupo["nome"], qual))),
                 desc.empty() ? "" : " — " + desc);
}

std::string RegrasItens::nao_veste(const Valor& ch, std::string_view id) {
    const Valor d = def(id);
    if (d["use"].vista() != "equip" || JS::texto(d["slot"]).empty()) return "não é equipável";
    if (const std::string nao = skin_grupo_erro(ch, d); !nao.empty()) return nao;
    const double nivel = JS::ou(d["level"], 1);
    // Tools pass whatever the level; the class test below still applies to them.
    if (!JS::v(d["ferramenta"]) && Personagem::nivel(ch) < nivel) return frase("precisa do nível %s", nivel);
    if (const std::string classe = JS::texto(d["class"]);
        !classe.empty() && !RegrasClasses::pode_usar(ch["classId"].vista(), classe))
        return frase("é de outra classe (%s)",
                     JS::ou(RegrasClasses::cls(classe)["name"], std::string_view(classe)));
    return {};
}

// The piece leaves the bag first, so that its place can take the one worn until now, even in a
// full bag. That works only if it lay alone: from a stack of two, one stays and the old piece
// needs another place.
std::string RegrasItens::equipar(const Valor& ch, std::string_view id, std::optional<size_t> lugar) {
    if (const std::string nao = nao_veste(ch, id); !nao.empty()) return nao;
    const std::string slot = JS::texto(def(id)["slot"]);
    const Valor bolsa = ch.lista_em("inventory");
    const auto i = achar(bolsa, id, lugar);
    if (!i) return "item não encontrado";
    // A copy, since lowering qty below alters the record itself; the copy is what goes back when
    // the old piece finds no room.
    const Valor antes = bolsa[*i].clonar(), meta = bolsa[*i]["meta"];
    const double resta = RegrasItens::quantos(antes) - 1;
    resta > 0 ? bolsa[*i].por("qty", resta) : bolsa.por(*i, Valor());

    const Valor vestido = ch.dic_em("equipment"), metas = ch.dic_em("equipMeta");
    if (const Valor velho = vestido[slot]; JS::v(velho)) {
        if (!cabe(bolsa, velho.vista(), 1, metas[slot])) {
            bolsa.por(*i, antes);
            return CHEIO;
        }
        por(bolsa, velho.vista(), 1, metas[slot]);
    }
    vestido.por(slot, id);
    // Written even when null, so that the old piece's meta does not stay with the new one.
    metas.por(slot, meta);
    return {};
}

std::string RegrasItens::desequipar(const Valor& ch, std::string_view slot) {
    const Valor id = ch["equipment"][slot];
    if (!JS::v(id)) return "nada equipado aí";
    // por comes before the slot is cleared: with no place free it gives 0, and nothing has changed
    // yet.
    if (por(ch.lista_em("inventory"), id.vista(), 1, ch["equipMeta"][slot]) < 1) return CHEIO;
    ch["equipment"].por(slot, Valor());
    ch["equipMeta"].tirar(slot);
    return {};
}

std::string RegrasItens::mover(const Valor& lugares, const Valor& de, const Valor& para) {
    const auto a = indice(de, lugares), b = indice(para, lugares);
    if (!a || !b || *a == *b || !ocupado(lugares[*a])) return "espaço inválido";
    // Both are held before anything is written, as the first write of the swap replaces what the
    // second one needs.
    const Valor sai = lugares[*a], fica = lugares[*b];
    const bool iguais = ocupado(fica) && fica["id"] == sai["id"] && sai["meta"].nulo() && fica["meta"].nulo();
    // Zero leads on to the swap, which is also what happens when the target stack is full.
    const double cabem = iguais ? pilha(sai["id"].vista()) - RegrasItens::quantos(fica) : 0;
    if (cabem > 0) {
        const double leva = std::min(cabem, RegrasItens::quantos(sai));
        fica.por("qty", RegrasItens::quantos(fica) + leva);
        // With stacks of 100, moving 30 onto 80 leaves 100 there and 10 behind.
        leva < RegrasItens::quantos(sai) ? sai.por("qty", RegrasItens::quantos(sai) - leva)
                                         : lugares.por(*a, Valor());
        return {};
    }
    lugares.por(*b, sai);
    lugares.por(*a, ocupado(fica) ? fica : Valor());
    return {};
}

std::string RegrasItens::organizar(const Valor& lugares) {
    std::vector<std::pair<Chave, Valor>> coisas;
    for (const Valor& coisa : juntar_pilhas(lugares)) coisas.emplace_back(chave(coisa), coisa);
    // Checked before the first write, so a refusal changes nothing. Restacking can need more
    // places than before: a single place with 250 and stacks of 100 becomes three.
    if (coisas.size() > lugares.tamanho()) return "não coube";
    // Only the keys are compared; things with equal keys keep the order that juntar_pilhas gave
    // them.
    std::ranges::stable_sort(coisas, {}, &std::pair<Chave, Valor>::first);
    for (size_t i = 0; i < lugares.tamanho(); ++i)
        lugares.por(i, i < coisas.size() ? coisas[i].second : Valor());
    return {};
}
