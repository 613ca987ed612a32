// Buying and selling at a counter. One thing is chosen, and only that one has buttons: in the foot, where the
// hand finds them again and again.
#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/oficios/regras_oficios.h"

using namespace kit;

AbaNpc aba_comprar;
AbaNpc aba_vender;

namespace {

// What is chosen, and how many of each were bought last.
struct NoBalcao {
    // Lives in the state of the windows and outlasts each render, which builds the tabs anew.
    // Buying goes by the id in `escolhido`, selling by `lugar` and `item` together.
    std::string escolhido;
    std::map<std::string, double, std::less<>> quantos;
    size_t lugar = SIZE_MAX;  // none yet
    Valor item;               // what lies there
};

// Goes through all stages of his quests, not only the present one, so a thing needed later counts
// as well. Only the goals "ter" and "comprar" ask for things here.
bool pedido_por_missao(std::string_view id) {
    const Valor minhas = estado().character["quests"];
    return std::ranges::any_of(minhas.elementos(), [&](const Valor& qual) {
        const Valor q = RegrasMissoes::missao(qual.vista());
        return std::ranges::any_of(q["etapas"].elementos(), [&](const Valor& e) {
            return std::ranges::any_of(e["objetivos"].elementos(), [&](const Valor& o) {
                const std::string_view t = o["t"].vista();
                return (t == "ter" || t == "comprar") && RegrasMissoes::serve(o["alvo"], id);
            });
        });
    });
}

// --- buying ---

std::string cresce_em(double minutos) {
    // 45 gives "45 min", 90 gives "1 h 30 min", and 120 gives "2 h" without minutes.
    if (minutos < 60) return frase("%d min", minutos);
    const double resto = std::fmod(minutos, 60);
    return frase("%d h%s", std::floor(minutos / 60), resto > 0 ? frase(" %d min", resto) : "");
}

std::string da_semente(const Valor& def) {
    const Valor farm = dados().obter("farm"), planta = farm["crops"][def["crop"].vista()];
    const size_t fases = planta["stages"].tamanho();
    return frase("%s Nv %s • %d fases (rega adianta até %s) • pronta em %s%s • colhe 1–3",
                 RegrasOficios::nome(JS::ou(planta["prof"], "agricultura")), JS::ou(planta["level"], 1),
                 fases ? fases : 3, fmt_pct(JS::ou(farm["fases"]["reducaoMax"], 0.4)),
                 cresce_em(planta["growMinutes"].real()), JS::v(planta["arvore"]) ? " • 2×2" : "");
}

// The order of the cases matters: seeds first, then things with something still to build, then
// whatever isn't worn. Only tools and pieces reach the end, and a piece gets its values on a
// second line.
std::string sob_o_nome(std::string_view id, const Valor& def, const Balcao& b) {
    if (def["use"].vista() == "plant") return da_semente(def);
    if (const std::string mais = falta_construir(id); !mais.empty()) return mais;
    if (def["use"].vista() != "equip") return def["desc"].texto();
    if (JS::v(def["ferramenta"])) return frase("Nv %s • %s", JS::ou(def["level"], 1), def["desc"]);
    const std::string raridade = b.ficha["raridadeFixa"].texto(), classe = def["class"].texto(),
                      de_quem = JS::texto(JS::ou(RegrasClasses::cls(classe)["name"], def["conjuntoNome"]));
    std::string r = raridade.empty() ? "" : raridade + " • ";
    r += frase("Nv %s", JS::ou(def["level"], 1));
    if (!de_quem.empty()) r += " • " + de_quem;
    return valores_do_item(id).empty() ? r : r + "\n" + valores_do_item(id);
}

// Why nobody needs to try; "" when he may buy it.
std::string impedido(std::string_view id, const Valor& def, const Balcao& b) {
    // The text becomes the label of a button that is off (pe_da_compra). Class and level of a
    // piece are not asked here: they only grey the name, and he may still buy it.
    const Valor &ch = estado().character, farm = dados().obter("farm");
    constexpr const char* SO_UM = "Já comprado (1 por personagem)";
    if (RegrasItens::compra_unica(b.loja, id) && JS::v(ch["comprasUnicas"][id])) return SO_UM;
    const std::string_view uso = def["use"].vista(), terra = def["plot"].vista();
    // A deed to land that he already has is refused, but not when that land is marked `guilda`.
    if (uso == "claimPlot" && JS::v(ch["pergaminhos"][terra]) && !JS::v(farm["plots"][terra]["guilda"]))
        return SO_UM;
    if (uso != "plant") return {};
    const Valor planta = farm["crops"][def["crop"].vista()];
    const std::string prof = JS::ou(planta["prof"], "agricultura");
    const double quer = JS::ou(planta["level"], 1), tem = RegrasOficios::nivel(ch, prof);
    // Only seeds come this far: the profession of the plant must have reached its level.
    return quer > tem ? frase("Precisa %s Nv %s (você: %s)", RegrasOficios::nome(prof), quer, tem) : "";
}

// Things that he cannot use are there to look at, and to give to others.
bool da_classe_dele(const Valor& def) {
    // What isn't worn passes for every class.
    return !RegrasItens::de_vestir(def) ||
           RegrasClasses::pode_usar(estado().character["classId"].vista(), def["class"].vista());
}
// Of what he wears; 0 for everything else.
double nivel_da_peca(const Valor& def) { return RegrasItens::de_vestir(def) ? JS::ou(def["level"], 1.0) : 0; }
// Things that aren't worn have level 0 here, so the level never shuts them out.
bool serve_a_ele(const Valor& def) { return nivel_da_peca(def) <= estado().nivel() && da_classe_dele(def); }

// First what a quest asks for, then what he can use, and of things to wear the best that they have for him.
void por_em_ordem(std::vector<std::string>& ids) {
    // The best level must be known before sorting, since each thing is measured against it. Pieces
    // that he can't wear don't count, or one far above him would push his own best down.
    double melhor = 0;
    for (const std::string& id : ids)
        if (const Valor def = RegrasItens::def(id); serve_a_ele(def))
            melhor = std::max(melhor, nivel_da_peca(def));
    // Smaller numbers come first. For a hero of level 12 and pieces of his class at 5, 10 and 15,
    // the best is 10: that one gets 0, as a potion does, the 5 gets 1 and the 15 gets 2. What a
    // quest wants gets -1. Within a group the order of the shop stays.
    const auto vez = [melhor](const std::string& id) {
        if (pedido_por_missao(id)) return -1;
        const Valor def = RegrasItens::def(id);
        const double nivel = nivel_da_peca(def);
        return !serve_a_ele(def) ? 2 : nivel == 0 || nivel == melhor ? 0 : 1;
    };
    std::ranges::stable_sort(ids, {}, vez);
}

void pedir_compra(JanelasHud& janelas, const std::string& id, double qtd) {
    // Copied now, because the counter may be another one when the answer comes.
    const std::string loja = janelas.estado<Balcao>().loja;
    pedir_no_balcao(janelas, "loja:comprar", dic({{"itemId", id}, {"qtd", qtd}}),
                    [&janelas, id, qtd, loja](const Valor&) {
                        janelas.hud.jogo.dizer(frase("Comprou %d× %s.", qtd, nome_do_item(id)));
                        janelas.hud.jogo.evento("comprar", dic({{"item", id}, {"qtd", qtd}, {"loja", loja}}));
                    });
}

// Fills the foot for the chosen thing: a button that is off with the reason, a single purchase, or
// a number with a button that tells the sum.
void pe_da_compra(JanelasHud& janelas, const Balcao& b, NoBalcao& e) {
    auto& pe = *janelas.aberta("shop")->pe;
    // A copy, since the buttons keep it while `escolhido` may change.
    const std::string id = e.escolhido;
    const Valor def = RegrasItens::def(id);
    const auto oferta = RegrasItens::loja_vende(b.loja, id);
    if (def.nulo() || !oferta) return;
    if (const std::string nao = impedido(id, def, b); !nao.empty()) {
        botao(pe, nao, {}).por_ativo(false);
        return;
    }
    const std::string_view uso = def["use"].vista();
    // At least 1, because the purse is divided by it below.
    const double preco = std::max(1.0, oferta->preco);
    const std::string falta = falta_ouro(preco);
    rot(pe, falta.empty() ? def["name"].texto() : falta, 14, falta.empty() ? TEXTO : RUIM, 800);
    // What doesn't stack is bought one by one, so no number is offered.
    if (uso == "claimPlot" || uso == "equip" || RegrasItens::pilha(id) <= 1) {
        const bool so_um = uso == "claimPlot" || RegrasItens::compra_unica(b.loja, id);
        auto& compra = botao(
            pe, so_um ? "Comprar (1 por personagem)" : "Comprar",
            [&janelas, id] { pedir_compra(janelas, id, 1); }, Tom::Principal);
        compra.por_minimo({150, 0});
        if (janelas.hud.toque) compra.crescer();
        return;
    }
    // As many as the purse pays for: 250 at a price of 30 gives 8. With too little for one it
    // stays 1, so the range is never empty, and the line above tells what is missing.
    const double maximo = std::max(1.0, std::floor(RegrasItens::bronze(estado().character) / preco));
    // A reference into the map, which the buttons below keep. It stays valid when other things are
    // added, because a std::map doesn't move its entries.
    double& quantos = e.quantos[id];
    // A new entry begins at 0 and is raised to 1. If he bought 10 the last time and can now pay
    // for 4, it becomes 4.
    quantos = std::clamp(quantos, 1.0, maximo);
    const auto dizer = [&quantos, preco = oferta->preco] {
        return frase("Comprar %d× · %s", quantos, Moeda::fmt(preco * quantos));
    };
    // Made before the button so that the number stands ahead of it, but filled only afterwards,
    // because its callback needs the button.
    auto& lugar = pe.criar<Coluna>();
    auto& compra = botao(
        pe, dizer(), [&janelas, &quantos, id] { pedir_compra(janelas, id, quantos); }, Tom::Principal);
    compra.por_minimo({190, 0});
    if (janelas.hud.toque) compra.crescer();
    // Changes the number and the label in place, without a render.
    quantidade(lugar, "quantos:" + id, quantos, maximo, [&quantos, &compra, dizer](double n) {
        quantos = n;
        compra.por_texto(dizer());
    });
}

// --- selling ---

// A quest asks for it, he drinks or eats it, or can wear it, now or later, and it is more than what he wears.
bool faria_falta(const Valor& it) {
    // Decides what aba_vender puts further down. The level of the hero isn't asked, so a sword
    // that he can wear only later is kept too.
    const std::string_view id = it["id"].vista();
    if (pedido_por_missao(id)) return true;
    const Valor def = RegrasItens::def(id), &ch = estado().character, &slot = def["slot"];
    if (JS::v(def["heal"]) || JS::v(def["comida"])) return true;
    if (!RegrasItens::de_vestir(def) || !da_classe_dele(def)) return false;
    const std::string_view tem = ch["equipment"][slot.vista()].vista();
    const auto quanto = [](std::string_view qual, const Valor& meta) {
        // Pairs compare the level first and the price only when the levels are equal. Against a
        // worn piece of level 10 worth 40, one of level 10 worth 50 counts as better, but one of
        // level 9 worth 500 doesn't.
        return std::pair(JS::ou(RegrasItens::def(qual)["level"], 1.0), RegrasItens::valor_venda(qual, meta));
    };
    // With nothing worn in that place, any fitting piece would be missed.
    return tem.empty() || quanto(id, it["meta"]) > quanto(tem, ch["equipMeta"][slot.vista()]);
}

void pedir_venda(JanelasHud& janelas, size_t lugar, double qtd) {
    // Read before asking, because after the sale the place may be empty or hold something else.
    const std::string id = estado().character["inventory"][lugar]["id"].texto();
    pedir_no_balcao(
        janelas, "loja:vender", dic({{"lugar", "inventory"}, {"slot", lugar}, {"qtd", qtd}}),
        [&janelas, id, qtd](const Valor& r) {
            janelas.hud.jogo.dizer(
                frase("Vendeu %d× %s por %s.", qtd, nome_do_item(id), Moeda::fmt(r["total"])));
            janelas.hud.jogo.evento("vender", dic({{"item", id}, {"qtd", qtd}, {"bronze", r["total"]}}));
        });
}

void pe_da_venda(JanelasHud& janelas, size_t lugar) {
    auto& pe = *janelas.aberta("shop")->pe;
    const Valor &ch = estado().character, it = ch["inventory"][lugar];
    const std::string id = it["id"].texto();
    rot(pe, nome_do_item(id, it["meta"]), 14, TEXTO, 800);
    if (RegrasItens::travado(it["meta"])) {
        botao(pe, "Comprado em loja: não se vende", {}).por_ativo(false);
        return;
    }
    const double quantos = RegrasItens::quantos(it);
    const std::string tudo = Moeda::fmt(RegrasItens::total_venda(ch, id, it["meta"], quantos));
    if (quantos <= 1) {
        botao(
            pe, frase("Vender · %s", tudo), [&janelas, lugar] { pedir_venda(janelas, lugar, 1); },
            Tom::Principal);
        return;
    }
    botao(pe, "Vender 1", [&janelas, lugar] { pedir_venda(janelas, lugar, 1); });
    if (quantos > 2) {
        auto& alguns = pe.criar<Linha>(8);  // on a phone, too, the number stands beside its button
        // Starts at 10 or at all there are, if fewer: 3 things start at 3, 40 at 10. The place is
        // part of the key, so each has its own field.
        auto& c = campo_num(alguns, frase("vender:%s", lugar), std::min(quantos, 10.0), 1, quantos);
        c.por_minimo({52, 0});
        // The field is read at the press, not when the button is built.
        botao(alguns, "Vender", [&janelas, &c, lugar] { pedir_venda(janelas, lugar, numero(c)); });
    }
    auto& todos = botao(
        pe, frase("Vender todos · %s", tudo),
        [&janelas, lugar, quantos] { pedir_venda(janelas, lugar, quantos); }, Tom::Principal);
    if (janelas.hud.toque) todos.crescer();
}

void a_vender(JanelasHud& janelas, Grade& grade, NoBalcao& e, size_t i) {
    const Valor it = estado().character["inventory"][i], &meta = it["meta"];
    const std::string id = it["id"].texto();
    const double quantos = RegrasItens::quantos(it), um = RegrasItens::valor_venda(id, meta);
    // Place and thing are remembered together, so that the next render can tell whether it was
    // moved or sold.
    auto& f = ficha(grade, i == e.lugar, [&janelas, &e, i, it] {
        e.lugar = i, e.item = it;
        janelas.render("shop");
    });
    slot_com_cartao(f.figura, janelas, it);
    const std::string raridade = JS::ou(meta["rarity"], "Comum");
    rot(f.texto,
        nome_do_item(id, meta) + (JS::v(meta["kg"]) ? frase(" — %s kg", fmt_curto(meta["kg"].real())) : ""),
        14, RAR_NOME(raridade), 800)
        .quebrar();
    const bool travado = RegrasItens::travado(meta);
    // Only one of these is told, the first that fits: a locked piece says so even if it is rare,
    // and a stack tells its sum rather than its rarity.
    const std::string sub = travado               ? "Comprado em loja"
                            : quantos > 1         ? frase("%s por todos", Moeda::fmt(um * quantos))
                            : raridade != "Comum" ? raridade
                                                  : "";
    if (!sub.empty()) nota(f.texto, sub);
    // The price of one, while the note under the name has that of the whole stack.
    if (!travado) dinheiro(f.valor, um, 14);
}

}  // namespace

void aba_comprar(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NoBalcao>();
    if (JS::v(b.ficha["note"])) nota(corpo, b.ficha["note"].texto());
    const Valor& raridade = b.ficha["raridadeFixa"];
    // A shop with a fixed rarity shows its goods with it, on the slot and on the card.
    const Valor meta = JS::v(raridade) ? dic({{"rarity", raridade}}) : Valor();
    std::vector<std::string> ids;
    // Leaves out ids without a definition and those for which loja_vende has no offer. The loop
    // below relies on it when it reads the price without asking again.
    for (const Valor& id : b.ficha["items"].elementos())
        if (!RegrasItens::def(id.vista()).nulo() && RegrasItens::loja_vende(b.loja, id.vista()))
            ids.push_back(id.texto());
    if (ids.empty()) return void(vazio(corpo, "Hoje não há nada à venda aqui."));
    por_em_ordem(ids);
    // The choice may come from another shop or be sold out: then the first in order is taken, so
    // the foot always has something to show.
    if (std::ranges::find(ids, e.escolhido) == ids.end()) e.escolhido = ids.front();

    auto& grade = grade_auto(corpo);
    for (const std::string& id : ids) {
        const Valor def = RegrasItens::def(id);
        auto& f = ficha(grade, id == e.escolhido, [&janelas, &e, id] {
            e.escolhido = id;
            janelas.render("shop");
        });
        slot_com_cartao(f.figura, janelas, dic({{"id", id}, {"qty", 1}, {"meta", meta}})).canto.clear();
        // Only the colour of the name. Whether the button works is decided by impedido alone.
        const bool pode = impedido(id, def, b).empty() && serve_a_ele(def);
        rot(f.texto, def["name"].texto(), 14, pode ? TEXTO : APAGADO, 800).quebrar();
        nota(f.texto, sob_o_nome(id, def, b));
        dinheiro(f.valor, RegrasItens::loja_vende(b.loja, id)->preco, 14);
    }
    pe_da_compra(janelas, b, e);
}

void aba_vender(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    auto& e = janelas.estado<NoBalcao>();
    const Valor &ch = estado().character, lugares = ch["inventory"];
    // These are places in the bag, not ids, so two stacks of the same thing stay apart.
    std::vector<size_t> vendiveis;
    for (size_t i = 0; i < lugares.tamanho(); ++i)
        if (RegrasItens::loja_compra(b.loja, lugares[i]["id"].vista())) vendiveis.push_back(i);
    if (vendiveis.empty()) {
        const bool peixes = contem(b.ficha["buys"], "peixe");
        vazio(corpo, textura("assets/ui/menu/ICO_MENU_INVENTARIO_v02.png"),
              peixes ? marcado("Sem peixe com você. Você carrega 1 peixe por vez; o Barco de Pesca guarda "
                               "até 6 (%d lá agora) — vá até ele e pegue o próximo.",
                               ch["boatFish"].tamanho())
                     : Rico("Você não tem nada para vender aqui (itens sem valor de venda e os equipados não "
                            "entram)."));
        return;
    }
    // Nobody shall sell his potions or his next sword by a slip of the hand; and what was bought in a shop
    // goes back to none.
    std::ranges::stable_partition(vendiveis, [&](size_t i) { return !faria_falta(lugares[i]); });
    // The later split weighs more, and each keeps the order within its halves. So first comes what
    // he can spare, then what he would miss, and locked things at the end.
    std::ranges::stable_partition(vendiveis,
                                  [&](size_t i) { return !RegrasItens::travado(lugares[i]["meta"]); });
    // He may have put it elsewhere.
    if (const auto la = std::ranges::find(vendiveis, e.item, [&](size_t i) { return lugares[i]; });
        la != vendiveis.end() && lugares[e.lugar] != e.item)
        e.lugar = *la;
    // After a sale the next one lies under the hand, unless a quest waits for it.
    if (std::ranges::find(vendiveis, e.lugar) == vendiveis.end() ||
        lugares[e.lugar]["id"] != e.item["id"]) {
        // What a quest wants is never chosen by itself, only by his own press.
        std::vector<size_t> livres;
        std::ranges::copy_if(vendiveis, std::back_inserter(livres),
                             [&](size_t i) { return !pedido_por_missao(lugares[i]["id"].vista()); });
        // Looks behind the old place first and then starts over: with 2, 5 and 9 free to sell,
        // after 5 comes 9, and after 9 comes 2. With no choice yet nothing lies behind, so it is
        // the first. If only quest things are left, none is chosen and the foot stays without sale
        // buttons.
        const auto depois = std::ranges::find_if(livres, [&](size_t i) { return i > e.lugar; });
        e.lugar = depois != livres.end() ? *depois : livres.empty() ? SIZE_MAX : livres.front();
    }
    // Remembered for the next render, where the checks above compare it with what lies in the bag
    // then.
    e.item = lugares[e.lugar];
    auto& grade = grade_auto(corpo);
    for (const size_t i : vendiveis) a_vender(janelas, grade, e, i);
    if (e.lugar != SIZE_MAX) pe_da_venda(janelas, e.lugar);
}
