/*
 * Checks that the game's tables make sense together: no gain from trading alone, no material out
 * of reach, no trade, class, boss or town lacking what it needs. One Conferencia holds the tables
 * that several checks share, and each check reads them and adds its findings to the same Achados.
 * No check needs another to have run first. Two of them work by repetition: one lowers the
 * cheapest known cost of things, the other widens the set of things that can be had, until a pass
 * changes nothing.
 */
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "comum/regras/habilidades/regras_hab.h"
#include "ferramentas/conferencia/conferencias.h"

namespace {

constexpr int CAPITAL = 40;  // half side of a town from which it is a capital

// Built from the two references alone; the tables below are then filled through `nomes`, which
// therefore has to be declared before them. Both references must outlive the object.
struct Conferencia {
    const Nomes& nomes;
    Achados& achados;
    Valor itens = nomes.tabela("items")["items"], lojas = nomes.tabela("items")["shops"],
          jogo = nomes.tabela("game"), receitas = nomes.tabela("crafting")["recipes"];

    void falha(const std::string& regra, std::string_view onde) const {
        achados.falha(regra, std::string(onde));
    }

    void coisas() const {
        for (const auto& [id, item] : itens.itens()) {
            for (const char* chave : {"price", "sell", "level"})
                if (!item[chave].eh_numero())
                    falha("item without a number to balance", std::string(id) + " " + chave);
            if (!item.tem("name") || !item.tem("icon")) falha("item without name or picture", id);
            // The prefix and the flag must agree both ways: a fish without the prefix is reported
            // just like a prefixed item that is no fish.
            if (id.starts_with("ITM_PEIXE_") != item["fish"].logico()) falha("fish that is none", id);
            if ((item["use"].vista() == "equip" || item["fish"].logico()) && item["stack"].real(1) > 1)
                falha("pieces that should not pile up", id);
        }
    }

    // Whoever buys and sells back at once must not gain by it.
    void precos() const {
        // Shops listed here are exempt from the comparison with the selling price, though not from
        // the check for free goods.
        const Valor& travadas = jogo["itensTravadosLoja"]["lojas"];
        for (const auto& [loja, l] : lojas.itens()) {
            const bool trava = std::ranges::any_of(
                travadas.elementos(), [&, qual = loja](const Valor& t) { return t.vista() == qual; });
            for (const Valor& id : l["items"].elementos()) {
                const Valor& item = itens[id.vista()];
                // The shop's own fixed price goes before the item's. At a price of 10, something
                // that sells for 10 passes and for 11 is reported. An id that is no item is not
                // called free here.
                const double preco = l["precoFixo"].real(item["price"].real());
                if (item.eh_dic() && preco <= 0)
                    falha("goods for nothing", id.texto() + " in " + std::string(loja));
                if (!trava && preco < item["sell"].real())
                    falha("goods that sell for more", id.texto() + " in " + std::string(loja));
            }
        }
    }

    // Whoever buys, slaughters, makes, takes apart and sells, without gathering anything, must not gain by it either,
    // not even with the best luck at the anvil.
    void dinheiro_do_nada() const {
        // Filled in steps that build on each other: goods from shops, meat from bought animals,
        // then whatever recipes make of these. Each entry holds the lowest cost found so far.
        std::map<std::string, double, std::less<>> custa;  // what may be had for money alone
        const auto por = [&](const Valor& id, double preco) {
            const auto [onde, nova] = custa.try_emplace(id.texto(), preco);
            const bool melhor = nova || preco < onde->second;
            if (melhor) onde->second = preco;
            return melhor;
        };
        for (const auto& [loja, l] : lojas.itens()) {
            for (const Valor& id : l["items"].elementos())
                por(id, l["precoFixo"].real(itens[id.vista()]["price"].real()));
            for (const Valor& lote : l["lotes"].elementos()) por(lote["id"], lote["price"].real());
        }
        const Valor criacao = nomes.tabela("animals")["farm"];
        for (const auto& [id, item] : itens.itens())
            if (const Valor& bicho = criacao[item["animal"].vista()];
                custa.contains(id) && bicho.tem("carne")) {
                // The animal's price is shared over the second number of carneQtd: bought for 100
                // with [2, 4], one piece of meat costs 25, and a selling price of 30 is reported.
                // The meat's cost is also kept, since recipes may use it.
                const double uma = custa.find(id)->second / bicho["carneQtd"][1].real();
                por(bicho["carne"], uma);
                if (uma < itens[bicho["carne"].vista()]["sell"].real())
                    falha("money out of nothing", "slaughtered: " + std::string(id));
            }
        std::vector<Valor> todas;
        for (const auto& [estacao, delas] : receitas.itens())
            for (const Valor& r : delas.elementos()) todas.push_back(r);
        for (const Valor& r : jogo["gemas"]["receitas"].elementos()) todas.push_back(r);

        const Valor raros = nomes.tabela("items")["raridade"]["vendaEquip"];
        const double melhor = raros["Heroico"].real(1), volta = jogo["destruir"]["pct"].real();
        // What one finished piece costs: with 10 bronze, two of an ingredient at 5 and a qty of 4
        // it is (10 + 10) / 4 = 5. An ingredient without a known cost makes the sum infinite, so
        // that such a recipe neither sets a cost nor seems to bring a gain.
        const auto paga = [&](const Valor& r) {
            double soma = r["bronze"].real();
            for (const auto& [id, n] : r["need"].itens())
                soma += custa.contains(id) ? n.real() * custa.find(id)->second : HUGE_VAL;
            return soma / r["qty"].real(1);
        };
        // One recipe may feed another that stands earlier in the list, so the list is run again
        // until no cost falls. `|=` calls por even when something has changed already; with `||`
        // the rest of the pass would be skipped.
        for (bool mudou = true; mudou;) {
            mudou = false;
            for (const Valor& r : todas)
                if (std::isfinite(paga(r))) mudou |= por(r["out"], paga(r));
        }
        // Judged only after the costs have settled, or a gain through a cheaper ingredient could
        // be overlooked. Gear is reckoned at the Heroico factor: made for 50 and sold for 30, it
        // is reported at a factor of 2, as 60 exceeds 50.
        for (const Valor& r : todas) {
            const Valor& feito = itens[r["out"].vista()];
            if (paga(r) < feito["sell"].real() * (feito["use"].vista() == "equip" ? melhor : 1))
                falha("money out of nothing", "made and sold: " + r["out"].texto());
            const auto peca = custa.find(r["out"].vista());
            if (!r["armaPlano"].logico() || peca == custa.end()) continue;
            // Each ingredient gives back its share rounded down, but at least one: at a pct of
            // 0.5, five give 2 and one still gives 1. The sum at selling prices is held against
            // the cheapest way to the piece, bought or made.
            double vale = 0;
            for (const auto& [id, n] : r["need"].itens())
                vale += std::max(1.0, std::floor(n.real() * volta)) * itens[id]["sell"].real();
            if (vale > peca->second) falha("money out of nothing", "taken apart: " + r["out"].texto());
        }
    }

    // Four plain pieces make one that is less plain; the merchant under the streets sells the rarest ones.
    void raridades() const {
        const Valor raridade = nomes.tabela("items")["raridade"];
        const Valor &vale = raridade["vendaEquip"], &ordem = raridade["ordem"];
        for (size_t i = 1; i < ordem.tamanho(); ++i) {
            const Valor &de = ordem[i - 1], &para = ordem[i];
            // The item's own selling price would stand on both sides, so the factors are enough.
            // Four pieces at factor 1 bring 4: a next rarity worth 4 passes, one worth 5 is
            // reported.
            if (jogo["fusao"]["quantidades"][de.vista()].real() * vale[de.vista()].real() <
                vale[para.vista()].real())
                falha("money out of nothing", "fused: " + de.texto());
        }
        // One price stands for all gear of a rarity there, so the piece with the highest selling
        // price decides whether it is too low.
        const Valor ilegal = nomes.tabela("esgoto")["loja"];
        for (const auto& [id, item] : itens.itens())
            for (const char* qual : {"heroico", "epico"})
                if (item["use"].vista() == "equip" &&
                    item["sell"].real() * vale[ilegal[qual]["raridade"].vista()].real() >
                        ilegal[qual]["preco"].real())
                    falha("goods that sell for more", std::string(id) + " under the streets");
    }

    // What recipes, buildings and quests take must come from somewhere else than a shop that locks its goods.
    void materiais() const {
        // What is known to be obtainable. No shop's goods are put in, so a material found only in
        // shops counts as out of reach.
        std::set<std::string, std::less<>> ha;
        const auto vem = [&](const char* caminho) {
            // The part before the first dot names the table in which the path is walked. A new
            // kind of source needs its path in the list below, or goods that come only from it are
            // reported.
            const std::string_view c = caminho;
            percorrer(nomes.tabela(c.substr(0, c.find('.'))), c, [&](const Valor& id, const std::string&) {
                if (id.eh_texto()) ha.insert(id.texto());
            });
        };
        for (const char* caminho : {"resources.mining.*.id",
                                    "resources.lumber.*.id",
                                    "resources.herbs.*.id",
                                    "resources.raio.item",
                                    "farm.crops.*.harvest",
                                    "farm.crops.*.madeira",
                                    "animals.farm.*.product",
                                    "animals.farm.*.pena",
                                    "animals.farm.*.carne",
                                    "animals.wild.*.couro",
                                    "animals.farmEsterco.item",
                                    "regions.regions.*.monsters.*.matsKill.*.item",
                                    "items.bolsas.*.extra.itens.*",
                                    "drop_tables.tables.*.*.item",
                                    "bosses.chefes.*.saque.*.item",
                                    "game.atributosItem.reforjar.pedra.item",
                                    "game.melhoria.pedras.*",
                                    "game.melhoria.pedrasChance.pedras.*.*",
                                    "game.melhoria.pedrasChance.perfeita",
                                    "quests.quests.*.recompensa.itens.#"})
            vem(caminho);
        // Spots name a fish by its own id while recipes take the itemId, so the fish table joins
        // the two. The item of a fish that no spot lists stays out of the set.
        std::set<std::string, std::less<>> mordem;
        percorrer(nomes.tabela("fishing"), "fishing.spots.*.species.*",
                  [&](const Valor& peixe, const std::string&) { mordem.insert(peixe.texto()); });
        for (const Valor& peixe : nomes.tabela("fishing")["fish"].elementos())
            if (mordem.contains(peixe["id"].vista()))
                ha.insert(peixe["itemId"].texto());
            else
                falha("fish that bites nowhere", peixe["id"].vista());
        // The jeweller cuts these out of raw crystals.
        if (ha.contains("ITM_DROPV2_19_v01")) ha.insert("ITM_GEMA_LAPIDADA_v01");
        // Gives the first ingredient that can't be had, or empty text when nothing is lacking. A
        // recipe is thus reported once, and a second missing material shows only when the first is
        // there.
        const auto falta = [&](const Valor& need) {
            for (const std::string& id : need.chaves())
                if (!ha.contains(id)) return id;
            return std::string();
        };
        // What can be made counts as a material in turn: if ore is had, the bar made of it joins,
        // and then the blade made of the bar, at the latest a pass later. The set only grows, so
        // this ends. Complaints wait until then, since a recipe may come before the one that
        // supplies it.
        for (bool mais = true; mais;) {
            mais = false;
            for (const auto& [estacao, lista] : receitas.itens())
                for (const Valor& r : lista.elementos())
                    if (falta(r["need"]).empty() && ha.insert(r["out"].texto()).second) mais = true;
        }
        for (const auto& [estacao, lista] : receitas.itens())
            for (const Valor& r : lista.elementos())
                if (const std::string id = falta(r["need"]); !id.empty())
                    falha("material that nobody can get",
                          id + " for " + std::string(estacao) + " " + r["id"].texto());
        percorrer(jogo, "game.construcao.*.*.fases.*", [&](const Valor& conta, const std::string& onde) {
            if (const std::string id = falta(conta); !id.empty())
                falha("material that nobody can get", id + " for " + onde);
        });
    }

    void oficinas() const {
        // The `tipo` of each furnace tab. Smelting recipes and shops that smelt must both name one
        // of them; a recipe without `tipo` counts as minerio.
        std::set<std::string, std::less<>> fornos;
        for (const Valor& aba : jogo["fornalhaAbas"]["abas"].elementos()) fornos.insert(aba["tipo"].texto());
        for (const auto& [estacao, lista] : receitas.itens()) {
            // Begun anew for each station, so the same id at two stations is no clash.
            std::set<std::string, std::less<>> ids;
            const bool grade =
                std::ranges::any_of(jogo["craftGrade"]["estacoes"].elementos(),
                                    [&, qual = estacao](const Valor& e) { return e.vista() == qual; });
            for (const Valor& r : lista.elementos()) {
                const std::string onde = std::string(estacao) + " " + r["id"].texto();
                if (!ids.insert(r["id"].texto()).second) falha("two recipes of one name", onde);
                if (r["need"].vazio()) falha("recipe out of nothing", onde);
                if (grade && r["armaPlano"].logico()) falha("forge plan outside the forge", onde);
                if (estacao == "fundicao" && !fornos.contains(r["tipo"].texto("minerio")))
                    falha("furnace without a tab", onde);
            }
        }
        for (const auto& [id, loja] : lojas.itens())
            if (loja.tem("fundir") && !fornos.contains(loja["fundir"].vista()))
                falha("furnace without a tab", id);
    }

    // Who begins a trade finds something in it that teaches him: made for everybody at some counter, of what
    // beginners gather.
    void oficios() const {
        // bancadas are the stations that some shop opens, ensinam the trades with a fitting
        // recipe. Smelting is added separately because shops announce it through `fundir`.
        std::set<std::string, std::less<>> bancadas, ensinam;
        for (const auto& [id, loja] : lojas.itens()) {
            bancadas.insert(loja["craft"].texto());
            if (loja.tem("fundir")) bancadas.insert("fundicao");
        }
        // Missing levels count as 1. One ingredient of a higher `nivel` rules the recipe out, even
        // when the recipe itself asks for no level.
        const auto para_iniciantes = [&](const Valor& r) {
            return r["nivelCraft"].real(1) <= 1 && r["nivelPers"].real(1) <= 1 && !r["guardado"].logico() &&
                   r["soMissao"].vazio() && std::ranges::none_of(r["need"].chaves(), [&](const auto& id) {
                       return itens[id]["nivel"].real(1) > 1;
                   });
        };
        // Without a stated xp a recipe counts as giving 1 at fundicao and 0 elsewhere, so only
        // smelting teaches by default.
        for (const auto& [estacao, lista] : receitas.itens())
            for (const Valor& r : lista.elementos())
                if (bancadas.contains(estacao) && r["xp"].real(estacao == "fundicao") > 0 &&
                    para_iniciantes(r))
                    ensinam.insert(r["profissao"].texto());
        for (const Valor& p : jogo["professions"]["crafting"].elementos())
            if (!ensinam.contains(p["id"].vista())) falha("trade that nobody can begin", p["id"].vista());
    }

    // Whoever misspells what a skill is worth would hear of it from honest players, whose blows count less.
    void vale(const Valor& registro, const std::string& onde) const {
        // A name is good if the record has it as a key, or one of its blocks does. The vale block
        // itself is not searched, or a key in it could vouch for a misspelt name.
        const auto tem = [&](const Valor& nome) {
            for (const auto& [chave, bloco] : registro.itens())
                if (chave == nome.vista() || (chave != "vale" && bloco.tem(nome.vista()))) return true;
            return false;
        };
        // Values under the keys in TEXTOS are skipped with all they hold. Elsewhere text must name
        // a number, alone or within a list, and list entries are searched in turn; that recursion
        // is why this is a std::function.
        const std::function<void(const Valor&)> olhar = [&](const Valor& linha) {
            constexpr std::string_view TEXTOS[] = {"dot", "o",   "de",    "quais", "campo",
                                                   "com", "sem", "skill", "mais"};
            for (const auto& [chave, v] : linha.itens()) {
                if (std::ranges::find(TEXTOS, chave) != std::end(TEXTOS)) continue;
                if (v.eh_texto() && !tem(v))
                    falha("worth by a number that is not there", onde + " " + v.texto());
                for (const Valor& e : v.elementos()) {
                    if (e.eh_texto() && !tem(e))
                        falha("worth by a number that is not there", onde + " " + e.texto());
                    olhar(e);
                }
            }
        };
        olhar(registro["vale"]);
    }

    void classes() const {
        const Valor todas = nomes.tabela("classes")["classes"];
        for (const Valor& c : todas.elementos())
            for (const Valor& s : c["specializations"].elementos()) {
                const std::string onde = c["id"].texto() + " " + s["id"].texto();
                for (const char* k : {"hp", "mana", "atq", "mag", "def", "mdef"})
                    for (const char* nivel : {"1", "60"})
                        if (!(s["attributes"][std::string(k) + nivel].real() > 0))
                            falha("class without a strength", onde + " " + k + nivel);
                if (s["skills"].tamanho() < RegrasHab::NA_BARRA) falha("too few skills", onde);
                int iniciais = 0;
                std::set<std::string, std::less<>> ids;
                for (const Valor& h : s["skills"].elementos()) {
                    // A skill without unlockLevel counts as open from level 1.
                    iniciais += h["unlockLevel"].real(1) <= 1;
                    if (!ids.insert(h["id"].texto()).second)
                        falha("skill twice", onde + " " + h["id"].texto());
                    if (h["description"].texto().find("{dano}") != std::string::npos && !h.tem("coefficient"))
                        falha("skill promises damage it has not", onde + " " + h["name"].texto());
                    vale(h, h["id"].texto());
                    for (const Valor& t : h["pdfTalents"].elementos())
                        vale(t["efeito"], h["id"].texto() + " " + t["name"].texto());
                }
                if (!iniciais) falha("no skill at level 1", onde);
                for (const Valor& p : s["passives"].elementos()) vale(p["efeito"], p["id"].texto());
            }
    }

    void chefes() const {
        constexpr double LEQUE = 2;  // radians: what opens wider flies past whoever stands before it
        const Valor todos = nomes.tabela("bosses")["chefes"];
        for (const auto& [id, chefe] : todos.itens()) {
            for (const Valor& s : chefe["saque"].elementos())
                if (!s["qtd"].eh_lista()) falha("boss's loot without an amount", s["item"].vista());
            for (const Valor& h : chefe["habilidades"].elementos()) {
                if (!h.tem("id") || !h.tem("dica")) falha("boss's ability without id or hint", id);
                if (h["tipo"].vista() == "ajudantes" && !h.tem("dano"))
                    falha("helpers who hurt nobody", h["id"].vista());
                // Between n shots lie n - 1 gaps: five at 0.5 span exactly 2 and pass, six span
                // 2.5 and are reported.
                if ((h["n"].real() - 1) * h["abertura"].real() > LEQUE)
                    falha("fan that opens too wide", h["id"].vista());
            }
        }
    }

    void vilas() const {
        const Valor lugares = nomes.lugares();
        std::set<std::string, std::less<>> com_pacotes;
        percorrer(nomes.tabela("packages"), "packages.packages.*.origin",
                  [&](const Valor& vila, const std::string&) { com_pacotes.insert(vila.texto()); });
        for (const Valor& v : lugares["towns"].elementos()) {
            // Shops go into one set with two made-up names, for givers of quests and for the
            // totem, so that the needs below can be looked up alike. An npc belongs to the town
            // whose id is its region.
            std::set<std::string, std::less<>> tem;
            for (const Valor& p : lugares["npcs"].elementos())
                if (p["region"] == v["id"]) {
                    tem.insert(p["shop"].texto());
                    if (p["quest"].logico()) tem.insert("quem dê missões");
                    if (p["teleporte"].logico()) tem.insert("totem");
                }
            std::vector<std::string> precisa = {"quem dê missões", "totem", "mercado", "ferreiro", "cura",
                                                "correio",         "banco"};
            if (com_pacotes.contains(v["id"].vista())) precisa.insert(precisa.end(), {"pacotes", "entrega"});
            if (v["area"].real() >= CAPITAL)
                precisa.insert(precisa.end(),
                               {"juri", "arena", "guildaMestre", "troca", "leiloeiro", "teleporte_capitais",
                                "joalheiro", "encantadora", "bencao", "montaria", "cozinha", "alquimia",
                                "carpintaria", "tecelagem", "pergaminhos", "obras"});
            for (const std::string& servico : precisa)
                if (!tem.contains(servico)) falha("town without a service", v["id"].texto() + " " + servico);
        }
        // Npcs outside the towns are covered too, since this loop doesn't look at the region.
        for (const Valor& p : lugares["npcs"].elementos())
            if (p.tem("shop") && !nomes.existe("loja", p["shop"].vista()))
                falha("unknown loja", p["shop"].texto() + " at " + p["id"].texto());
    }
};

}  // namespace

// The order of the calls only settles the order of the findings. A new check has to be called here
// to take effect.
void conferir_regras(const Nomes& nomes, Achados& achados) {
    const Conferencia c{nomes, achados};
    c.coisas();
    c.precos();
    c.dinheiro_do_nada();
    c.raridades();
    c.materiais();
    c.oficinas();
    c.oficios();
    c.classes();
    c.chefes();
    c.vilas();
}
