// Small counters: materials against materials, cut crystals, an enchanted weapon, mounts, a ship made whole.
#include <algorithm>
#include <array>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "comum/tabelas.h"
#include "comum/texto.h"

using namespace kit;

// Draws five small service tabs, each built anew from the hero's current data and the game tables.
// Most of them send their request through gastar_no_balcao() and tell the result as a message; the
// crystal cutter goes through trabalhar() and shows it in the tab instead. The stable and the
// cutter remember a choice between draws, so their clicks store an id and render the shop again.
// After a vehicle or ship repair the answer is also written into the local character.
AbaNpc aba_troca;
AbaNpc aba_lapidar;
AbaNpc aba_encantar;
AbaNpc aba_montaria;
AbaNpc aba_reparo;

namespace {

double na_bolsa(std::string_view id) { return RegrasItens::contar(estado().character["inventory"], id); }

// How many there are is said beside it.
void so_a_figura(JanelasHud& janelas, No& em, const std::string& id, double tam) {
    const Valor it = dic({{"id", id}});
    SlotItem& s = slot_item(em, it, tam);
    s.canto.clear();
    por_cartao(s, janelas, it);
}

// --- the exchange ---

struct Permuta {
    // One direction of an exchange: dir goes into the request as it stands, and de names the field
    // of the pair that holds what he gives away.
    const char *dir, *de;
};
constexpr Permuta PARA_REREZ{"ak", "zavivu"}, PARA_ZAVIVU{"ka", "rerez"};

void trocar(JanelasHud& janelas, const Valor& par, size_t i, const Permuta& p, const Valor& n) {
    // Asked again at the press, because the button's state dates from the last draw and the bag
    // may have changed since.
    if (const std::string_view id = par[p.de].vista(); na_bolsa(id) < 1)
        return janelas.hud.jogo.negar(frase("Você não tem %s.", nome_do_item(id)));
    gastar_no_balcao(
        janelas, "npc:trocar", dic({{"par", i}, {"dir", p.dir}, {"n", n}}),
        [&jogo = janelas.hud.jogo](const Valor& r) {
            jogo.evento("troca", dic({{"item", r["para"]}, {"qtd", r["qtd"]}}));
            jogo.dizer(frase("Trocou %s× %s por %s× %s.", r["qtd"], nome_do_item(r["de"].vista()), r["qtd"],
                             nome_do_item(r["para"].vista())));
        });
}

// One half of an exchange card: what he gives, how many he has, and the buttons for one or for
// all.
void lado_da_troca(JanelasHud& janelas, No& em, const Valor& par, size_t i, const Permuta& p,
                   const Valor& monstro) {
    const std::string id = par[p.de].texto();
    const double tem = na_bolsa(id);
    auto& lado = em.criar<Fluxo>(10, 6);
    lado.por_minimo({380, 0}), lado.crescer();
    so_a_figura(janelas, lado, id, 44);
    auto& t = lado.criar<Coluna>(1, Alinhar::Centro);
    t.crescer();
    rot(t, nome_do_item(id), 14, tem > 0 ? TEXTO : APAGADO, 800).quebrar();
    // The hard spaces keep the count on the same line as its words when the text wraps.
    rot(t,
        frase("%s (%s) · na\u00a0bolsa:\u00a0%s", monstro,
              p.de == std::string_view("zavivu") ? "Zavivu" : "Rerez", tem),
        12, APAGADO, 600)
        .quebrar();
    // On a phone that stands, the one thing lies below the other.
    const Vec2 tela = janelas.hud.tela();
    // The arrow points at the other half of the card. Side by side, the first half reads 1 → and
    // the second ← 1; one below the other they read 1 ↓ and ↑ 1. string_view makes these
    // comparisons by text, where two bare pointers would be compared by address.
    const bool primeiro = p.dir == std::string_view("ak"), embaixo = janelas.hud.toque && tela.y > tela.x;
    const std::string para = primeiro ? (embaixo ? "↓" : "→") : (embaixo ? "↑" : "←");
    auto& botoes = lado.criar<Linha>(10);
    // The handler takes copies of the pair, its index and the direction, as it runs long after
    // this draw.
    const auto b = [&](const std::string& quanto, const Valor& n) {
        auto& um = botao(botoes, primeiro ? quanto + " " + para : para + " " + quanto,
                         [&janelas, par, i, p, n] { trocar(janelas, par, i, p, n); });
        estilo_btn(um, 12, 2, 8).encaixar(Encaixe::Preenche, Encaixe::Centro);
        um.por_ativo(tem > 0);
    };
    b("1", 1), b("tudo", "todos");
}

// --- mounts ---

// Why nobody can buy it here; "" when he can.
std::string sem_compra(const Valor& v) {
    const auto seus = estado().character["veiculos"].elementos();
    // Owning it comes first, so a mount from a quest that he already has does not read as one
    // still to be earned. It counts as owned when its item is in the bag or its id is among his
    // vehicles.
    if (na_bolsa(v["item"].vista()) > 0 || std::ranges::find(seus, v["id"]) != seus.end()) return "já tem";
    if (v["obter"].vista() == "missao") return "só por missão";
    // Any other way of getting it, apart from the quests handled above, is put down to the
    // carpentry.
    if (JS::v(v["obter"])) return "feito na Carpintaria";
    // A mount without a level asks for 1. One of level 20 shown to a hero of level 12 gives Nv 20.
    const double quer = JS::ou(v["level"], 1);
    return estado().nivel() < quer ? frase("Nv %s", quer) : "";
}

// The id of the last card clicked, whether or not that mount can be bought; the tab checks this on
// each draw.
struct NaCocheira {
    std::string escolhida;
};

void comprar_montaria(JanelasHud& janelas, const Valor& v) {
    // The participle is made to agree with the name of the mount.
    gastar_no_balcao(janelas, "npc:montaria", dic({{"veiculo", v["id"]}}), [&janelas, v](const Valor&) {
        janelas.hud.jogo.dizer(
            frase("%s %s! Use pelo inventário.", v["name"], texto::concorda("comprado", v["name"].vista())));
    });
}

struct NoLapidador {
    std::string cristal;  // at first one that he has
};

}  // namespace

void aba_troca(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    nota(
        corpo,
        "Troque o material de um monstro de Zavivu pelo do monstro do mesmo nível de Rerez (e o contrário), na "
        "mesma quantidade.");
    // The index i is passed down with the pair, because the request uses it to name the pair.
    const Valor pares = dados().obter("game")["trocaMateriais"]["pares"];
    for (size_t i = 0; i < pares.tamanho(); ++i) {
        const Valor par = pares[i];
        auto& c = cartao_v3(corpo);
        rot(c, frase("Nv %s–%s", par["nivel"][0], par["nivel"][1]), 12, TITULO, 700);
        auto& lados = c.criar<Fluxo>(24, 8);
        lado_da_troca(janelas, lados, par, i, PARA_REREZ, par["monstros"][0]);
        lado_da_troca(janelas, lados, par, i, PARA_ZAVIVU, par["monstros"][1]);
    }
}

void aba_lapidar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NoLapidador>();
    // Takes the first crystal in the table's order that he has, and the first of the table when he
    // has none. Once set, the choice stays even after the last crystal is used up; the button then
    // says what is missing.
    if (e.cristal.empty())
        for (const char* id : RegrasBalcao::CRISTAIS)
            if (e.cristal.empty() && na_bolsa(id) > 0) e.cristal = id;
    if (e.cristal.empty()) e.cristal = RegrasBalcao::CRISTAIS.front();
    nota(corpo, "De cristal lapidado se fazem as runas, e ele vale bem mais que o bruto.");
    auto& grade = grade_auto(corpo, 300);
    for (const std::string id : RegrasBalcao::CRISTAIS) {
        auto& f = ficha(grade, id == e.cristal, [&janelas, &e, id] {
            e.cristal = id;
            janelas.render("shop");
        });
        so_a_figura(janelas, f.figura, id, 48);
        rot(f.texto, nome_do_item(id), 15, TEXTO, 800).quebrar();
        rot(f.texto, frase("na bolsa: %s", na_bolsa(id)), 12, APAGADO, 600);
        // What comes out is the same cut crystal on every card.
        so_a_figura(janelas, f.valor, RegrasBalcao::LAPIDADO, 36);
    }
    dizer_obra(corpo, janelas);
    const std::string id = e.cristal;
    fazer_no_pe(janelas, "Lapidar 1", na_bolsa(id) < 1 ? frase("Falta %s", nome_do_item(id)) : "",
                [&janelas, id] {
                    // The returned text becomes the result of the work, told in the tab rather
                    // than as a message of the game.
                    trabalhar(janelas, "npc:lapidar", dic({{"item", id}}), [](const Valor& r) {
                        return Obra{frase("Lapidou 1× %s.", nome_do_item(r["out"].vista()))};
                    });
                });
}

void aba_encantar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    const Valor& ch = estado().character;
    nota(corpo,
         "Consome uma essência mágica e encanta suas armas/magias por um tempo (+15% ATQ e Poder Mágico).");
    auto& linha = corpo.criar<Fluxo>(24, 16);
    const Valor arma = ch["equipment"]["arma"];
    // Without a weapon in hand there is no text here and nothing is put on show. The button does
    // not depend on it, only on the materials.
    if (arma.eh_texto()) linha.criar<Vitrine>(dic({{"id", arma}, {"meta", ch["equipMeta"]["arma"]}}), 120);
    auto& lado = linha.criar<Coluna>(8, Alinhar::Centro);
    lado.por_minimo({260, 0}), lado.crescer();
    std::vector<Precisa> precisa;
    const Valor gasta = dados().obter("game")["servicosNpc"]["encantar"]["materiais"];
    for (const auto& [id, qtd] : gasta.itens())
        precisa.push_back({std::string(id), qtd.real(), na_bolsa(id)});
    // materiais() both draws the list and says what is lacking; an empty text leaves the button
    // free.
    const std::string falta = materiais(lado, janelas, precisa);
    fazer_no_pe(janelas, "Encantar (30s)", falta, [&janelas] {
        gastar_no_balcao(janelas, "npc:pagar", dic({{"servico", "encantar"}}), [&janelas](const Valor& r) {
            // The seconds told are those of the answer, not the ones written on the button.
            janelas.hud.jogo.dizer(frase("Encantado por %ss!", r["buff"]["segundos"]));
        });
    });
}

void aba_montaria(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    const Valor &ch = estado().character, todos = dados().obter("game")["vehicles"];
    // The state of the vehicle goes from 0 to 1, where 1 is whole, and no value counts as 1. At
    // 0.6 the tab says 60%. The price of the repair follows from the same number.
    const double inteiro = JS::nz(ch["vehicleWear"], 1).real(),
                 conserto = RegrasBalcao::preco_conserto(inteiro),
                 lento = dados().obter("game")["player"]["lentidaoCarga"].real(0.3);
    const std::string em_que = JS::ou(tabelas::veiculo(ch["vehicle"].vista())["name"], "a pé");
    texto_rico(
        corpo,
        marcado("Agora: [b]%s[/b] • estado %s%% • pacotes %s/1. A pé cabe 1 pacote e anda %s%% mais devagar "
                "com ele; em veículo não pesa. Chame o seu pela janela Veículos.",
                em_que, JS::round(inteiro * 100), na_bolsa("ITM_PACOTE_v01"), JS::round(lento * 100)),
        13, APAGADO);
    texto_rico(
        corpo,
        "Cavalo e Burro vêm das missões. As carroças e carros são feitos na [b]Carpintaria[/b] com [b]Tronco "
        "Energizado[/b] (cai do raio nas árvores): quanto maior o veículo, mais troncos.",
        13, APAGADO);
    auto& e = janelas.estado<NaCocheira>();
    auto& grade = grade_auto(corpo, 400);
    // Stays null unless the remembered mount is still among those he can buy, and the buy button
    // below hangs on that.
    Valor escolhida;
    for (const Valor& v : todos.elementos()) {
        // A vehicle without an item has nothing to be sold as, so it gets no card.
        if (!JS::v(v["item"])) continue;
        const std::string id = v["id"].texto(), nao = sem_compra(v);
        // Right after a purchase sem_compra() answers that he has it, so the card loses its mark
        // and the buy button goes without the choice being cleared.
        const bool esta = nao.empty() && id == e.escolhida;
        if (esta) escolhida = v;
        auto& f = ficha(grade, esta, [&janelas, &e, id] {
            e.escolhida = id;
            janelas.render("shop");
        });
        so_a_figura(janelas, f.figura, v["item"].texto(), 48);
        rot(f.texto, v["name"].texto(), 15, TEXTO, 800).quebrar();
        rot(f.texto,
            frase("%s %{pacote|pacotes} • vel. ×%s%s", v["packages"], fmt_curto(JS::ou(v["speedMult"], 1.0)),
                  JS::ou(v["level"], 1) > 1 ? frase(" • Nv %s", v["level"]) : ""),
            12, APAGADO, 600)
            .quebrar();
        // Either the price or the reason against it. The colour is chosen by comparing with the
        // very words of sem_compra(), so changing them there means changing them here.
        if (nao.empty())
            dinheiro(f.valor, RegrasItens::def(v["item"].vista())["price"].real(), 15);
        else
            rot(f.valor, nao, 12, nao == "já tem" ? BOM : APAGADO, 700);
    }
    if (!escolhida.nulo())
        fazer_no_pe(janelas, "Comprar", "", [&janelas, escolhida] { comprar_montaria(janelas, escolhida); });
    // Independent of the purchase above: the foot can hold both buttons at once. A price of zero
    // means nothing to mend.
    if (conserto > 0)
        fazer_no_pe(
            janelas,
            frase("Consertar veículo (%s%% → 100%%, %s)", JS::round(inteiro * 100), Moeda::fmt(conserto)), "",
            [&janelas] {
                gastar_no_balcao(janelas, "npc:pagar", dic({{"servico", "consertar"}}),
                                 [&janelas](const Valor&) {
                                     // The local character is set to whole here, so the next draw
                                     // finds nothing left to mend.
                                     estado().character.por("vehicleWear", 1);
                                     janelas.hud.jogo.dizer("Veículo consertado.");
                                 });
            });
}

void aba_reparo(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    const Valor navio = estado().character["ship"];
    // A hero without a ship has no dictionary here, and the fields below would have nothing to
    // read.
    if (!navio.eh_dic()) {
        vazio(corpo, "Você ainda não tem navio.");
        return;
    }
    // quanto is a share from 0 to 1. Below 0.3 both number and bar turn to the colour of danger: a
    // hull of 250 out of 1000 is 0.25.
    const auto parte = [&](const char* nome, const std::string& diz, double quanto) {
        auto& l = corpo.criar<Coluna>(3);
        auto& cima = l.criar<Linha>(8);
        rot(cima, nome, 13, APAGADO).crescer();
        rot(cima, diz, 15, quanto < 0.3 ? RUIM : TEXTO, 900);
        barra_fina(l, quanto, quanto < 0.3 ? HP : OURO);
    };
    const auto de = [&](const char* nome, double tem, double maximo) {
        // A maximum of zero counts as full, which avoids dividing by zero: a ship with no room for
        // cannons is not shown as damaged.
        parte(nome, frase("%s/%s", fmt(tem), fmt(maximo)), maximo > 0 ? tem / maximo : 1);
    };
    de("Casco", navio["hp"].real(), navio["maxHp"].real());
    // These two are kept in percent already, so they are divided by 100 for the bar: 45 becomes
    // 0.45.
    for (const auto& [nome, chave] : {std::pair{"Leme", "leme"}, std::pair{"Velas", "velas"}}) {
        const double tem = JS::ou(navio[chave], 100);
        parte(nome, frase("%s%%", JS::round(tem)), tem / 100);
    }
    de("Canhões", RegrasBarcos::canhoes(navio), navio["maxCanhoes"].real());
    fazer_no_pe(janelas, "Reparar navio (grátis no estaleiro)", "", [&janelas] {
        gastar_no_balcao(janelas, "npc:pagar", dic({{"servico", "reparo"}}), [&janelas](const Valor& r) {
            NetJogo* net = janelas.hud.jogo.net;
            // The whole ship is replaced by the one in the answer, and only then is the character
            // saved. The other way round, the save would be started with the damaged ship.
            estado().character.por("ship", r["ship"]);
            net->iniciar(net->salvar());
            janelas.hud.jogo.dizer("Navio reparado por completo.");
        });
    });
}
