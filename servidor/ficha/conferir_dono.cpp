/*
 * Compares what a character would own after a save, `nova`, with what its record `ch` holds, and
 * adds a sentence to `motivos` for each thing the rules forbid. ajustar_lugares brings the lists
 * of places to their right length and changes `nova` for it; conferir then judges places, amounts,
 * loads, equipment and improved items. Several checks object only to what is new, so an old record
 * that breaks a rule of today can still be saved. Pieces are counted by id and special traits, for
 * conferir as well as for ganhos.
 */
#include "servidor/ficha/conferir_dono.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/itens/espacos.h"
#include "comum/regras/itens/carga.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "servidor/mundo/seguranca.h"

namespace {

// The name of the place comes from the save and may be of any length; the message takes only its
// beginning.
constexpr size_t LUGAR_MAX = 20;

std::string n(double numero) { return texto_de_numero(numero); }

struct Contagem {
    double quantos = 0;
    bool melhorado = false;
};
using Contagens = std::map<std::string, Contagem>;

// Pieces that are special in the same way count together.
void contar(Contagens& c, const Valor& id, const Valor& meta, double quantos) {
    // A plain piece counts under its id, a special one under its id, a bar and its traits as JSON.
    // As the traits are part of the key, all pieces under one key have the same `melhorado`.
    std::string chave = id.texto();
    if (JS::v(meta)) chave += "|" + escrever_json(meta);
    Contagem& aqui = c[chave];
    aqui.quantos += quantos;
    aqui.melhorado = RegrasItens::mel_nivel(meta) > 0;
}

// A place without an amount, or with one below 1, counts as one piece. Something worn is written
// either as a bare id or as a record with an id, and its traits lie apart in `equipMeta` under the
// same slot.
Contagens contar(const Valor& dono) {
    Contagens c;
    for (const char* onde : Personagem::DONO)
        for (const Valor& lugar : dono[onde].elementos())
            if (lugar["id"].eh_texto())
                contar(c, lugar["id"], lugar["meta"], std::max(1.0, lugar["qty"].real(1)));
    for (const auto& [slot, posto] : dono["equipment"].itens()) {
        const Valor id = posto.eh_dic() ? posto["id"] : posto;
        if (JS::v(id)) contar(c, JS::texto(id), dono["equipMeta"][slot], 1);
    }
    return c;
}

bool eh_pacote(const Valor& lugar) { return RegrasItens::eh_pacote(lugar["id"].vista()); }
bool eh_peixe(const Valor& lugar) { return RegrasItens::eh_peixe(lugar["id"].vista()); }

template <class F>
double quantos(const Valor& lugares, F f) {
    const auto e = lugares.elementos();
    return static_cast<double>(std::count_if(e.begin(), e.end(), f));
}
double ocupados(const Valor& lugares) {
    return quantos(lugares, [](const Valor& l) { return !l.nulo(); });
}

// No more than they take; where more lay in one already, no more than that.
void conferir_cargas(const Valor& ch, const Valor& nova, std::vector<std::string>& motivos) {
    // Vehicle and ship come from the stored record, only the loads from the save: a bigger ship
    // that the save merely claims gives no room.
    const Valor com = dic();
    for (const char* chave : {"vehicle", "veicEstacionado", "ship"}) com.por(chave, ch[chave]);
    for (const char* chave : {"vehicleCargo", "shipHold", "boatFish"}) com.por(chave, nova[chave]);
    for (const auto& [onde, nome] : {std::pair("vehicleCargo", "na carga do transporte"),
                                     {"shipHold", "pacotes no porão do navio"},
                                     {"boatFish", "peixes no porão do barco de pesca"}}) {
        const double ha = ocupados(nova[onde]), sobram = RegrasItens::vagas_de_carga(com, onde);
        // `sobram` is negative by as many as are too many: 12 packages where 10 fit give -2, and
        // the message says 10. A load that has not grown passes even when the room has shrunk.
        if (ha > ocupados(ch[onde]) && sobram < 0)
            motivos.push_back(frase("%s %s (cabe %s)", ha, nome, std::max(0.0, ha + sobram)));
    }
}

void conferir_porao(const Valor& ch, const Valor& nova, std::vector<std::string>& motivos) {
    const Valor &antes = ch["shipHold"], &agora = nova["shipHold"];
    const auto outro = [](const Valor& l) {
        return !l.nulo() && !carga::serve("shipHold", l["id"].vista());
    };
    // Something else that lay in the hold before turns this objection off, so its owner can still
    // save.
    if (quantos(agora, outro) > 0 && quantos(antes, outro) == 0)
        motivos.push_back("só pacotes vão no porão do navio");
}

// What is put on must fit where it is put. (What was worn there already stays.)
void conferir_equipamento(const Valor& ch, const Valor& nova, std::vector<std::string>& motivos) {
    const Valor lugares = dados().obter("game")["equipmentSlots"];
    const auto e = lugares.elementos();
    for (const auto& [lugar, posto] : nova["equipment"].itens()) {
        const Valor id = posto.eh_dic() ? posto["id"] : posto;
        // Compared slot by slot and as a whole: the same piece moved to another slot is checked
        // like a new one.
        if (!JS::v(id) || ch["equipment"][lugar] == posto) continue;
        const bool existe =
            std::any_of(e.begin(), e.end(), [&, l = lugar](const Valor& v) { return v["id"].vista() == l; });
        if (!existe || RegrasItens::def(id.vista())["slot"].vista() != lugar)
            motivos.push_back("equipamento no lugar errado (" +
                              std::string(texto::primeiros(lugar, LUGAR_MAX)) + ")");
        else if (const std::string nao = RegrasItens::nao_veste(ch, id.vista()); !nao.empty())
            motivos.push_back("equipamento que ele não veste: " + nao);
    }
}

// Only fish, and no more of one kind than before in a place that held more than a stack.
void conferir_peixes(const Valor& ch, const Valor& nova, std::vector<std::string>& motivos) {
    const Valor &antes = ch["boatFish"], &agora = nova["boatFish"];
    for (size_t i = 0; i < agora.tamanho(); ++i) {
        const Valor& lugar = agora[i];
        // A place that equals any old one passes, wherever it lay, so fish may be rearranged. An
        // old heap of 150 passes as it is; at 151 it is a new place and must fit a stack.
        if (lugar.nulo() || std::ranges::find(antes.elementos(), lugar) != antes.elementos().end()) continue;
        if (!carga::serve("boatFish", lugar["id"].vista()))
            motivos.push_back("só peixes vão no porão do barco de pesca");
        else if (lugar["qty"].real(1) > RegrasItens::pilha(lugar["id"].vista()))
            motivos.push_back("quantidade inválida em boatFish");
    }
}

}  // namespace

namespace conferir_dono {

// True when a list was too long or had lost places. With 20 places before and 24 by the rules, a
// list of 20 is quietly lengthened to 24, while one of 18 or of 30 gives true.
bool ajustar_lugares(const Valor& ch, const Valor& nova, std::vector<std::string>& motivos) {
    bool ajustou = false;
    for (const auto& [onde, nome] :
         {std::pair("inventory", "mochila"), {"bankItems", "cofre"}, {"houseChest", "baú"}}) {
        // A list that was already longer than the rules give keeps its length, so nobody loses
        // places.
        const size_t antes = ch[onde].tamanho(), certo = std::max(antes, Espacos::de(onde).lugares());
        const Valor lugares = nova[onde];
        if (lugares.tamanho() == certo) continue;
        ajustou |= lugares.tamanho() > certo || lugares.tamanho() < antes;
        // What lies beyond the end is collected before the list is cut, then put into free places
        // from the front. `livre` only moves forward, as all places before it are taken. When none
        // is left, one reason for the list is enough.
        std::vector<Valor> sobra;
        for (size_t i = certo; i < lugares.tamanho(); ++i)
            if (!lugares[i].nulo()) sobra.push_back(lugares[i]);
        lugares.redimensionar(certo);
        size_t livre = 0;
        for (const Valor& coisa : sobra) {
            while (livre < certo && !lugares[livre].nulo()) ++livre;
            if (livre == certo) {
                motivos.push_back(std::string(nome) + " com mais itens do que espaços");
                break;
            }
            lugares.por(livre, coisa);
        }
    }
    return ajustou;
}

void conferir(const Seguranca& seg, const Valor& ch, const Valor& nova, std::vector<std::string>& motivos) {
    // The save in the shape that conferir_save reads. Level comes from the stored record and xp is
    // zero, so only the belongings are taken from the save.
    const Valor teste = dic({{"level", JS::nz(ch["level"], 1)},
                             {"xp", 0},
                             {"currency", dic({{"bronze", nova["bronze"]}})},
                             {"bank", nova["bank"]}});
    for (const char* chave : {"inventory", "bankItems", "houseChest", "equipment"})
        teste.por(chave, nova[chave]);
    for (std::string& motivo : seg.conferir_save({}, teste, 0, ch)) motivos.push_back(std::move(motivo));

    for (const char* onde : {"shipHold", "boatFish", "vehicleCargo"})
        for (const Valor& lugar : nova[onde].elementos()) {
            const auto antes = ch[onde].elementos();  // the game may know no longer what lies there
            if (lugar.nulo() || std::ranges::find(antes, lugar) != antes.end()) continue;
            // No amount at all is accepted; one that is given must be a whole number from 1 up, so
            // 0 and 2.5 are refused.
            const Valor& qtd = lugar["qty"];
            if (!lugar["id"].eh_texto() || RegrasItens::def(lugar["id"].vista()).nulo())
                motivos.push_back(std::string("item que não existe em ") + onde);
            else if (!qtd.nulo() &&
                     !(JS::finito(qtd) && qtd.real() >= 1 && qtd.real() == std::floor(qtd.real())))
                motivos.push_back(std::string("quantidade inválida em ") + onde);
        }

    // One package or one fish is carried by hand, the rest rides.
    const auto na_mao = RegrasItens::nos_bracos;
    // Who had none may now hold one; who already had three may keep three, but not come to four.
    if (quantos(nova["inventory"], na_mao) > std::max(1.0, quantos(ch["inventory"], na_mao)))
        motivos.push_back(n(quantos(nova["inventory"], eh_pacote)) + " pacote(s) e " +
                          n(quantos(nova["inventory"], eh_peixe)) +
                          " peixe(s) no inventário (cabe 1 pacote ou 1 peixe: o resto vai no transporte)");

    // From a vault they would be taken out in the next town, with no way between.
    for (const char* cofre : {"bankItems", "houseChest"})
        if (quantos(nova[cofre], eh_pacote) > quantos(ch[cofre], eh_pacote))
            motivos.push_back(std::string("pacote guardado em ") + cofre);

    const auto outra = [&](const Valor& l) { return !l.nulo() && !na_mao(l); };
    if (quantos(nova["vehicleCargo"], outra) > quantos(ch["vehicleCargo"], outra))
        motivos.push_back("só pacotes e peixes vão na carga do transporte");
    conferir_porao(ch, nova, motivos);
    conferir_peixes(ch, nova, motivos);
    conferir_cargas(ch, nova, motivos);
    conferir_equipamento(ch, nova, motivos);

    // Counted over all places together, so moving an improved item from bag to vault changes
    // nothing. Two +3 swords before allow two now, not a third. One that turns from +3 to +4 gets
    // another key, of which there were none, and is refused.
    const Contagens antes = contar(Personagem::parte_dono(ch));
    for (const auto& [chave, c] : contar(nova)) {
        const auto tinha = antes.find(chave);
        if (c.melhorado && c.quantos > (tinha == antes.end() ? 0 : tinha->second.quantos))
            motivos.push_back("item com melhoria (+N) que o servidor não deu a você");
    }
}

// For lists only the sum of each id matters, not place, stacks or traits: heaps of 5 and 2 equal
// one of 7. Two values that are no lists, such as money, are compared as numbers.
bool mesmas_coisas(const Valor& a, const Valor& b) {
    if (!a.eh_lista() && !b.eh_lista()) return a.real() == b.real();
    const auto quais = [](const Valor& lugares) {
        std::map<std::string, double> r;
        for (const Valor& l : lugares.elementos())
            if (!l.nulo()) r[l["id"].texto()] += l["qty"].real(1);
        return r;
    };
    return quais(a) == quais(b);
}

// Items count only what was gained, key by key: losing 3 of one kind and getting 2 of another
// gives 2. Bronze is the difference of purse and bank together, so paying 60 into the bank gives
// 0, and spending gives a negative number.
Contas ganhos(const Valor& antes, const Valor& nova) {
    Contas r;
    const Contagens velhos = contar(antes);
    for (const auto& [chave, c] : contar(nova)) {
        const auto tinha = velhos.find(chave);
        r.itens += std::max(0.0, c.quantos - (tinha == velhos.end() ? 0 : tinha->second.quantos));
    }
    r.bronze = nova["bronze"].real() + nova["bank"].real() - antes["bronze"].real() - antes["bank"].real();
    return r;
}

}  // namespace conferir_dono
