/*
 * Serves the paid work of a town: money and vaults, blessings, repairs and cures, mounts, crystals
 * and exchanges of materials. A handler reads the request, checks it against the game's settings,
 * takes the price through the Atendimento, changes the hero's record and answers with a small
 * record of what happened. Payment often comes before a later step that can still refuse, so a
 * refusal has to discard the changes made so far. Life and mana are the exception: they lie in the
 * state kept by `s_.vida`, so cures are put off until after saving.
 */
#include "servidor/jogo/oficios/balcao_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/espacos.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "comum/tabelas.h"
#include "servidor/jogo/oficios/servicos_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr double BENCAO_MIN = 60;

Valor ajuste(const char* qual) { return dados().obter("game")[qual]; }
// NaN slips through comparisons such as `quanto < 1`, which are false for it; as 0 it meets the
// ordinary refusals.
double finito(double x) { return std::isfinite(x) ? x : 0; }

// "não coube" is told as a sentence of its own.
Valor recusa_de(std::string motivo) {
    // The shared rules give these reasons as bare fragments, matched here word for word; other
    // texts go out as they came.
    if (motivo == "espaço inválido") return recusa("Espaço inválido.");
    return recusa(motivo == "não coube" ? "Não coube." : motivo);
}

// Only ever lengthens the list: a vault that has grown by purchase keeps its size, and a new or
// short one gets its starting places.
Valor cofre_com_lugares(const Valor& ch, const std::string& qual) {
    const Valor cofre = ch.lista_em(qual);
    const size_t lugares = Espacos::de(qual).lugares();
    if (cofre.tamanho() < lugares) cofre.redimensionar(lugares);
    return cofre;
}

// The whole stack from one place into another list.
std::string passar(const Valor& de, double i, const Valor& para, const char* cheio, Valor& levado) {
    // The range is checked while `i` is still a double, because casting a negative or oversized
    // one to size_t is undefined.
    const bool ha = i >= 0 && i < static_cast<double>(de.tamanho());
    levado = ha ? de[static_cast<size_t>(i)] : Valor();
    if (!levado["id"].eh_texto()) return "Espaço vazio.";
    const double qtd = RegrasItens::quantos(levado);
    // Room is checked before anything moves, so a refusal leaves both lists as they were. The
    // caller must look at the returned text first, since `levado` is already filled by then.
    if (!RegrasItens::cabe(para, levado["id"].vista(), qtd, levado["meta"])) return cheio;
    RegrasItens::por(para, levado["id"].vista(), qtd, levado["meta"]);
    // The place is emptied, not removed, so that the stacks behind it keep their numbers.
    de.por(static_cast<size_t>(i), Valor());
    return {};
}

}  // namespace

// --- the bank ---

Valor BalcaoServidor::dinheiro(const Atendimento& a) {
    // Only whole coins move: 10.9 becomes 10, and 0.5 becomes 0 and is refused below.
    const double quanto = std::floor(finito(JS::num(a.m["valor"])));
    const double banco = finito(a.ch["bank"].real());
    if (quanto < 1) return recusa("Quantidade inválida.");
    const bool guarda = a.m["acao"].vista() == "depositar";
    if (guarda) {
        if (!RegrasItens::pagar(a.ch, quanto)) return recusa("Você não tem esse dinheiro.");
    } else {
        if (a.m["acao"].vista() != "sacar") return recusa("Ação inválida.");
        if (quanto > banco) return recusa("O banco não tem esse dinheiro seu.");
        RegrasItens::receber(a.ch, quanto);
    }
    // Purse and bank move by the same `quanto`: with 100 in the bank, depositing 30 gives 130 and
    // drawing 30 gives 70.
    a.ch.por("bank", banco + (guarda ? quanto : -quanto));
    const Valor r = dic({{"bolso", RegrasItens::bronze(a.ch)}, {"banco", a.ch["bank"]}});
    if (guarda) r.por("evento", dic({{"t", "banco"}, {"bronze", quanto}}));
    return r;
}

Valor BalcaoServidor::cofre(const Atendimento& a) {
    // The shop decides which vault is opened, not the request. The check below admits just two
    // names, so a shop's `bauKey` cannot open some other list of the hero.
    const std::string qual = JS::v(a.loja["bank"]) ? "bankItems" : a.loja["bauKey"].texto();
    if (qual != "bankItems" && qual != "houseChest") return recusa("Esse cofre ainda não está no servidor.");
    const Valor cofre = cofre_com_lugares(a.ch, qual), bolsa = a.ch["inventory"];
    const std::string_view acao = a.m["acao"].vista();
    Valor levado;
    std::string nao;
    if (acao == "guardar") {
        // Fractions are cut off, so 2.7 means place 2; what is not a number becomes place 0.
        const double i = std::trunc(finito(JS::num(a.m["i"])));
        // Delivery parcels are stopped here, before `passar`, which knows nothing of them.
        if (i >= 0 && RegrasItens::eh_pacote(bolsa[static_cast<int64_t>(i)]["id"].vista()))
            return recusa("Pacote de entrega não pode ser guardado.");
        nao = passar(bolsa, i, cofre, "Cofre cheio.", levado);
    } else if (acao == "retirar") {
        nao = passar(cofre, std::trunc(finito(JS::num(a.m["j"]))), bolsa, "Inventário cheio.", levado);
    } else if (acao == "mover") {
        nao = RegrasItens::mover(cofre, JS::num(a.m["de"]), JS::num(a.m["para"]));
    } else if (acao == "organizar") {
        nao = RegrasItens::organizar(cofre);
    } else {
        nao = "Ação inválida.";
    }
    if (!nao.empty()) return recusa_de(nao);
    // Moving and tidying inside the vault carry nothing across, so `levado` stays null and the
    // answer is empty.
    if (levado.nulo()) return dic();
    const Valor r = dic({{"id", levado["id"]}, {"qtd", RegrasItens::quantos(levado)}});
    if (acao == "guardar") r.por("evento", dic({{"t", "banco"}}));
    return r;
}

// Buys a single place, priced by how many there already are; `expandir` adds a whole block to the
// same list.
Valor BalcaoServidor::comprar_espaco(const Atendimento& a) {
    const Valor cofre = a.ch.lista_em("bankItems");
    const auto novo = RegrasItens::espaco_custo("cofre", static_cast<double>(cofre.tamanho()));
    if (!novo.erro.empty()) return recusa(novo.erro);
    if (const std::string nao = a.pagar(novo.custo); !nao.empty()) return recusa(nao);
    cofre.juntar(Valor());
    return dic({{"espacos", novo.novo}, {"custo", novo.custo}});
}

Valor BalcaoServidor::expandir(const Atendimento& a) {
    const Valor cofre = a.ch.lista_em("bankItems");
    const Espacos& regra = Espacos::de("bankItems");
    // `vez` is the number of blocks bought so far and picks the next price. If the vault began
    // with 20 places and grows by 10, then 40 places give 2, the third price. Rounding absorbs
    // places bought singly: 43 still gives 2. A vault below its starting size counts as 0.
    const double tem = static_cast<double>(cofre.tamanho()), mais = regra.por_expansao,
                 vez = std::max(0.0, JS::round((tem - regra.no_comeco) / mais));
    const Valor custo = regra.expansoes[static_cast<int64_t>(vez)];
    // Running off the end of the price list is what marks the largest size.
    if (custo.nulo()) return recusa("O cofre já está no tamanho máximo.");
    if (const std::string nao = a.pagar(custo.real()); !nao.empty()) return recusa(nao);
    cofre.redimensionar(static_cast<size_t>(tem + mais));
    return dic({{"espacos", tem + mais}, {"custo", custo}});
}

// --- the priest ---

Valor BalcaoServidor::bencao(const Atendimento& a) {
    const std::string qual = a.m["perg"].texto();
    const Valor regra = ajuste("bencaoPadre"), preco = regra["precos"][qual];
    // A blessing needs both an entry among the scroll buffs and a price of its own.
    if (!ajuste("pergaminhosBuff")[qual].eh_dic() || preco.nulo()) return recusa("Bênção desconhecida.");
    // `duracaoMin` is in minutes: 30 gives 1800 seconds, and a missing or zero value gives 3600.
    const double agora = JS::agora(), segundos = JS::ou(regra["duracaoMin"], BENCAO_MIN) * 60;
    // Without the setting the rule holds. Expired blessings may still lie in the list, so the time
    // left is what counts; 90 seconds left are told as 2 minutes.
    if (regra["umaPorVez"].logico(true))
        for (const Valor& b : a.ch["buffsServidor"].elementos())
            if (const double falta = b["until"].real() - agora; JS::v(b["bencao"]) && falta > 0)
                return recusa(frase("Você já tem a %s (%{falta|faltam} %s min). Só uma bênção por vez.",
                                    b["nome"], std::ceil(falta / MINUTO_MS)));
    if (const std::string nao = a.pagar(preco.real()); !nao.empty()) return recusa(nao);

    // `buff` goes into the answer without an end time, beside `segundos`. The clone gets `until`
    // in milliseconds and goes into the record, so the two must stay separate.
    const Valor buff = RegrasCombate::buff_pergaminho(qual);
    buff.por("nome", RegrasBalcao::nome_da_bencao(qual)), buff.por("bencao", true);
    const Valor corre = buff.clonar();
    corre.por("until", agora + segundos * 1000);
    // The test picks out blessings alone, so the new one takes their place and other buffs are not
    // meant to be touched.
    RegrasCombate::trocar_buffs(
        a.ch, [](const Valor& b) { return JS::v(b["bencao"]); }, lista({corre}));
    return dic({{"pago", preco}, {"buff", buff}, {"segundos", segundos}});
}

// --- services that are paid for ---

Valor BalcaoServidor::pagar(const Atendimento& a) {
    const std::string qual = a.m["servico"].texto();
    const Valor servico = ajuste("servicosNpc")[qual];
    if (!servico.eh_dic()) return recusa("Serviço desconhecido.");
    // The table asks no flag for this request because each service names its own in the settings.
    if (const std::string nao = a.faz(servico["loja"].vista()); !nao.empty()) return recusa(nao);
    // These three have routines of their own; whatever else the settings list is handled by
    // `servir`.
    if (qual == "teleporte") return s_.servicos->viagens.a_capital(a);
    if (qual == "consertar") return consertar(a);
    if (qual == "reparo") return reparar_navio(a);
    return servir(a, qual, servico);
}

Valor BalcaoServidor::consertar(const Atendimento& a) {
    // Wear that is missing counts as 1, the same value that a repair writes back.
    const double custo = RegrasBalcao::preco_conserto(JS::ou(a.ch["vehicleWear"], 1));
    if (custo <= 0) return recusa("Seu veículo já está inteiro.");
    if (const std::string nao = a.pagar(custo); !nao.empty()) return recusa(nao);
    a.ch.por("vehicleWear", 1);
    return dic({{"pago", custo}, {"vehicleWear", 1}});
}

// Yards mend for nothing.
Valor BalcaoServidor::reparar_navio(const Atendimento& a) {
    const Valor navio = a.ch["ship"];
    if (!navio.eh_dic()) return recusa("Você ainda não tem navio.");
    // A ship without `maxHp` keeps its `hp`, and one without cannon places keeps its `canhoes`;
    // helm and sails go to 100 regardless.
    if (navio.tem("maxHp")) navio.por("hp", navio["maxHp"]);
    if (JS::v(navio["maxCanhoes"])) navio.por("canhoes", navio["maxCanhoes"]);
    navio.por("leme", 100), navio.por("velas", 100);
    // Cloned so that the answer does not share the ship with the record.
    return dic({{"pago", 0}, {"ship", navio.clonar()}});
}

// Full values are worked out from the record with the buffs of this moment, current ones come from
// the living state. Someone above his maximum is missing 0, not a negative amount.
BalcaoServidor::Falta BalcaoServidor::o_que_falta(const Atendimento& a) {
    const Valor cheio = RegrasCombate::status(a.ch, JS::agora());
    const EstadoVida& vida = s_.vida->estado(a.cx);
    return {std::max(0.0, cheio["maxHp"].real() - vida.hp),
            std::max(0.0, cheio["maxMana"].real() - vida.mana)};
}

Valor BalcaoServidor::servir(const Atendimento& a, const std::string& qual, const Valor& servico) {
    if (const std::string nao = a.gastar(servico["materiais"]); !nao.empty()) return recusa(nao);
    // Measured once, before paying, so that the price and the cure rest on the same figures.
    const Falta falta = o_que_falta(a);
    // A fixed `preco` wins. Otherwise a cure is priced by what is missing, 30 life and 20 mana
    // giving `preco_cura(50)`, and other services cost their `min`.
    const double custo = !servico["preco"].nulo() ? servico["preco"].real()
                         : qual == "curar"        ? RegrasBalcao::preco_cura(falta.vida + falta.mana)
                                                  : servico["min"].real();
    if (const std::string nao = a.pagar(custo); !nao.empty()) return recusa(nao);
    const Valor r = RegrasCombate::efeito_servico(a.ch, qual);
    r.por("pago", custo);
    if (const Valor cura = r["cura"]; cura.eh_dic())
        s_.banco.depois_de_gravar([this, cx = a.cx, cura, r, falta] {
            // Heals no more than was missing when the price was set: with 30 missing, a cure of
            // 100 gives 30.
            s_.vida->curar(cx, std::min(falta.vida, cura["hp"].real()));
            s_.vida->dar_mana(cx, std::min(falta.mana, cura["mana"].real()));
            const EstadoVida& vida = s_.vida->estado(cx);
            r.por("hp", vida.hp), r.por("mana", vida.mana);
        });
    return r;
}

// --- the stable, and the cutter of crystals ---

Valor BalcaoServidor::montaria(const Atendimento& a) {
    const Valor veiculo = tabelas::veiculo(a.m["veiculo"].vista());
    if (!JS::v(veiculo["item"])) return recusa("Montaria desconhecida.");
    const std::string item = veiculo["item"].texto();
    if (veiculo["obter"].vista() == "missao") return recusa(frase("%s: só vem de missão.", veiculo["name"]));
    if (veiculo["obter"].vista() == "craft")
        return recusa(frase("%s: feito na Carpintaria (com Tronco Energizado).", veiculo["name"]));
    if (const double quer = JS::ou(veiculo["level"], 1); Personagem::nivel(a.ch) < quer)
        return recusa(frase("Precisa do nível %s.", quer));
    // Kept in a local so that `find` and the comparison with `end()` use the same list.
    const auto seus = a.ch["veiculos"].elementos();
    // A mount counts as owned while it is still an item in the bag as well as once it is among his
    // vehicles.
    if (RegrasItens::contar(a.ch["inventory"], item) > 0 ||
        std::ranges::find(seus, veiculo["id"]) != seus.end())
        return recusa("Você já tem (está na sua janela de Veículos).");
    if (const std::string nao = a.pagar(finito(JS::num(RegrasItens::def(item)["price"]))); !nao.empty())
        return recusa(nao);
    // The price is already gone here, so a full bag relies on the refusal to bring it back.
    if (const std::string nao = a.dar(item); !nao.empty()) return recusa(nao);
    return dic({{"out", item}});
}

Valor BalcaoServidor::lapidar(const Atendimento& a) {
    const std::string cristal = a.m["item"].texto();
    if (std::ranges::find(RegrasBalcao::CRISTAIS, cristal) == RegrasBalcao::CRISTAIS.end())
        return recusa("Isso não se lapida.");
    // The crystal leaves first, so the place it may free can take the cut one.
    if (const std::string nao = a.gastar(dic({{cristal, 1}})); !nao.empty()) return recusa(nao);
    if (const std::string nao = a.dar(RegrasBalcao::LAPIDADO); !nao.empty()) return recusa(nao);
    return dic({{"out", RegrasBalcao::LAPIDADO}});
}

// What monsters of one side's land leave, for what those of the other's do.
Valor BalcaoServidor::trocar(const Atendimento& a) {
    const Valor pares = ajuste("trocaMateriais")["pares"];
    // Anything that is no number becomes -1, and the check below also turns away fractions such as
    // 1.5.
    const double qual = a.m["par"].real(-1);
    if (qual < 0 || qual >= static_cast<double>(pares.tamanho()) || qual != std::floor(qual))
        return recusa("Troca desconhecida.");
    const Valor par = pares[static_cast<size_t>(qual)];
    // "ka" gives `rerez` and receives `zavivu`; any other direction is the reverse.
    const bool a_zavivu = a.m["dir"].vista() == "ka";
    const std::string de = par[a_zavivu ? "rerez" : "zavivu"].texto(),
                      para = par[a_zavivu ? "zavivu" : "rerez"].texto();
    const double tem = RegrasItens::contar(a.ch["inventory"], de);
    // The amount is held between 1 and what he has: asking 50 with 20 in the bag trades 20, and
    // asking 0 trades 1. With none in the bag it is 0, which the next check refuses.
    const double qtd = a.m["n"].vista() == "todos"
                           ? tem
                           : std::min(tem, std::max(1.0, std::trunc(finito(JS::num(a.m["n"])))));
    if (!RegrasItens::tirar(a.ch["inventory"], de, qtd) || qtd < 1)
        return recusa(frase("Você não tem %s.", RegrasItens::nome(de)));
    // The exchange is one for one, and goods that fit only in part are refused as a whole.
    if (!a.dar(para, qtd).empty()) return recusa("Mochila cheia: libere espaço para receber o material.");
    return dic({{"de", de},
                {"para", para},
                {"qtd", qtd},
                {"evento", dic({{"t", "troca"}, {"item", para}, {"qtd", qtd}})}});
}
