/*
 * Decides what can be done with a thing of the bag and does it: acoes_do_lugar makes the buttons
 * for one place, and usar_item passes a use on to the part of the game that handles its kind. Food
 * and scrolls wait for the server's answer before the bag and the effects change here. Splitting,
 * throwing away and filling bubbles change the hero in estado() directly and then emit mudou.
 * Buttons outlive the call that made them, so they keep a place or an id and look the bag up again
 * when pressed.
 */
#include "cliente/jogo/itens/usar.h"

#include <algorithm>
#include <array>

#include "cliente/base/estado.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/personagem/numeros_do_heroi.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/pets/pet_guilda.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr const char* COMO_USAR_PEDRA =
    "Pedra Heroica: coloque-a num dos 3 espaços de itens auxiliares do craft (Ferreiro: equipamento · "
    "Joalheiro: runa · Encantadora: encantamento). Ela soma a chance dela de o item sair HEROICO.";

struct BolinhaDoHud {
    const char *tipo, *tecla, *de_que;
};
constexpr std::array BOLINHAS{BolinhaDoHud{"hp", "Q", "vida"}, BolinhaDoHud{"mana", "E", "mana"}};

// The number of keys here also sets how many food bubbles are offered; R and G serve when the
// table has none.
Valor teclas_de_comida() {
    return JS::ou(dados().obter("game")["atalhoComida"]["teclas"], lista({"R", "G"}));
}

// A copied Valor shares its contents, so what is written through this one lands in the hero's bag.
// Whoever needs the state of a moment must take clonar().
Valor mochila() { return estado().character["inventory"]; }

// --- food and scrolls: the server uses them up, the bag and the effects follow ---

Tarefa<void> consumir(Jogo& jogo, std::string id, const char* tipo) {
    // The id came by value, so the coroutine still has its own after the wait, when the caller's
    // string may be gone. On an error nothing has been changed here yet.
    const Valor pedido = dic({{"id", id}});
    const Valor r = co_await jogo.net->pedir(tipo, pedido, {.dono = true});
    if (JS::v(r["erro"])) co_return;
    const double ms = r["segundos"].real() * 1000;
    // The answer carries either a list of effects or a single one; both become a list. They are
    // cloned because "until" is written into them next: 30 seconds become 30000 ms, counted from
    // this machine's clock.
    const Valor novos = r["buffs"].eh_lista() ? r["buffs"].clonar() : lista({r["buff"].clonar()});
    for (const Valor& b : novos.elementos()) b.por("until", JS::agora() + ms);
    // Works on the character it is handed and not on estado(), as espelhar is the one to call it,
    // together with the version from the answer.
    const auto usou = [&](const Valor& ch) {
        RegrasCombate::trocar_buffs(ch, novos);
        return RegrasItens::tirar(ch["inventory"], id, 1);
    };
    jogo.net->espelhar(r["versao"], usou);
    // An effect without perg ends here, with no message.
    if (novos[0]["perg"].nulo()) co_return;
    const Valor def = RegrasItens::def(id);
    const std::string desc = def["desc"].texto();
    // The table's own time is cut off and the server's put in its place: "Mais dano por 10 min"
    // keeps "Mais dano", then " por " and the real duration follow. Without " por " in it the
    // whole description stays.
    jogo.dizer(
        frase("%s: %s por %s.", def["name"], desc.substr(0, desc.find(" por ")), duracao::de_regra(ms)));
}

Tarefa<void> pedir_uso(Jogo& jogo, std::string id) {
    const Valor pedido = dic({{"id", id}});
    co_await jogo.net->pedir("item:usar", pedido, {.dono = true});
}

void beber(Jogo& jogo, const std::string& id, const Valor& heal) {
    // What restores both life and mana is drunk as "hp". The string that comes back is the reason
    // for a refusal, empty when there is none.
    const std::string nao = Pocoes::usar(jogo, JS::v(heal["hp"]) ? "hp" : "mana", id);
    if (!nao.empty()) jogo.negar(frase("Poção: %s.", nao));
}

// --- the bag itself ---

// What only lies elsewhere, or nowhere any more, is the player's own to say.
void mudou_a_mochila(Jogo& jogo) {
    jogo.net->mudou.emitir();
    // The lambda captures nothing and takes the net as a parameter on purpose: a coroutine's
    // parameters live in its frame, while captures would die with the temporary lambda at its
    // first wait.
    jogo.net->iniciar([](NetJogo& net) -> Tarefa<void> { co_await net.dono_enviar(); }(*jogo.net));
}

void jogar_fora(JanelasHud& janelas, int lugar) {
    const Valor it = mochila()[lugar].clonar();  // more of it may fall to him while he is asked
    const double quantos = RegrasItens::quantos(it);
    const std::string nome = nome_do_item(it["id"].vista(), it["meta"]);
    janelas.hud.confirmar(
        frase("Jogar fora %s%s? Não dá para pegar de volta.", quantos > 1 ? fmt(quantos) + "× " : "", nome),
        [&janelas, it, lugar] {
            // Compared with the clone, amount included: if he was asked about 3 and there are 5 by
            // now, nothing is thrown away.
            if (mochila()[lugar] != it) return janelas.hud.jogo.negar("A mochila mudou: tente de novo.");
            // The place is emptied, not removed, so the other places keep their numbers.
            mochila().por(static_cast<size_t>(lugar), Valor());
            mudou_a_mochila(janelas.hud.jogo);
        },
        "Jogar fora");
}

void separar(JanelasHud& janelas, int lugar, double quantos) {
    const Valor bolsa = mochila(), it = bolsa[lugar];
    const double tem = RegrasItens::quantos(it);
    const auto e = bolsa.elementos();
    const auto livre = std::ranges::find_if(e, [](const Valor& v) { return v.vazio(); });
    if (livre == e.end()) return janelas.hud.jogo.negar("Inventário cheio.");
    // The pile may have shrunk since the number was picked. Moving all of it or more would leave
    // zero or less in the old place.
    if (quantos >= tem) return;
    const auto onde = static_cast<size_t>(livre - e.begin());
    // Of 10 with 4 split off, 6 stay here and 4 go to the first empty place. The new pile gets
    // only id and qty, which is why the button is offered just for things without meta.
    it.por("qty", tem - quantos);
    bolsa.por(onde, dic({{"id", it["id"]}, {"qty", quantos}}));
    mudou_a_mochila(janelas.hud.jogo);
}

// Asks how many go into a place of their own.
void perguntar_quantos(JanelasHud& janelas, int lugar) {
    const Valor it = mochila()[lugar];
    // A pile of 5 starts at 2 and allows up to 4, so at least one always stays behind. The button
    // asks for more than one, so the half is never below 1.
    const double tem = RegrasItens::quantos(it), metade = std::floor(tem / 2);
    auto& c = janelas.hud.popups->abrir(
        {.especie = "separar", .ponto = palco().ponteiro(), .janela = "inventory", .largura = 268});
    kit::rot(c, nome_do_item(it["id"].vista()), 14, kit::TEXTO, 800).quebrar();
    // Shared by two handlers that live on after this function: the number field writes it, the
    // button reads it. It begins with the half, for a player who presses without changing
    // anything.
    const auto quantos = std::make_shared<double>(metade);
    kit::quantidade(c, "separar", metade, tem - 1, [quantos](double n) { *quantos = n; });
    kit::botao(
        c, "Separar",
        [&janelas, lugar, it, quantos] {
            janelas.hud.popups->fechar("separar");
            if (mochila()[lugar] == it) separar(janelas, lugar, *quantos);
        },
        kit::Tom::Principal);
}

// --- where else it may go ---

void para_o_transporte(JanelasHud& janelas, int lugar, const std::string& id,
                       std::vector<AcaoDeItem>& acoes) {
    Jogo& jogo = janelas.hud.jogo;
    // Either may be missing, and the conditions below ask both.
    if (!jogo.barco || !jogo.veiculos) return;
    const bool pacote = eh_pacote(id), peixe = eh_peixe(id);
    if (pacote && estado().character["ship"].eh_dic() && jogo.barco->porao_perto())
        acoes.push_back({"Pôr no porão do navio", [&janelas, &jogo, lugar] {
                             // Here and in the cart's button an empty string means it was stored;
                             // otherwise it holds the reason to show. The window is drawn again in
                             // both cases.
                             const std::string nao = jogo.barco->porao_guardar(lugar);
                             nao.empty() ? jogo.dizer("Pacote no porão.")
                                         : jogo.negar(frase("Porão: %s.", nao));
                             janelas.render("inventory");
                         }});
    if (peixe && jogo.barco->peixe_perto())
        acoes.push_back({"Guardar no barco", [&janelas, &jogo, lugar] {
                             jogo.barco->peixe_guardar(lugar);
                             janelas.render("inventory"), janelas.render("barco");
                         }});
    if (!pacote && !peixe) return;
    // Counted at each call: the button may say 2/6, and the message after storing then says 3/6.
    const auto carga = [] { return estado().character["vehicleCargo"].tamanho(); };
    const Valor veiculo = jogo.veiculos->carga_veic();
    // Nobody without a cart is told to put anything into one.
    if (veiculo.nulo() && !JS::v(estado().character["veicEstacionado"])) return;
    acoes.push_back({veiculo.nulo() ? "Guardar no veículo"
                                    : frase("Guardar na carga (%d/%d)", carga(), veiculo["packages"]),
                     [&janelas, &jogo, lugar, carga] {
                         // Asked again at the press, because he may have changed or left the
                         // vehicle since the button was made.
                         const Valor v = jogo.veiculos->carga_veic();
                         const std::string nao = jogo.veiculos->guardar(lugar);
                         if (nao.empty())
                             jogo.dizer(
                                 frase("Guardado na carga: %s %d/%d.", v["name"], carga(), v["packages"]));
                         else
                             jogo.negar(frase("Carga: %s.", nao));
                         janelas.render("inventory"), janelas.render("carga");
                     }});
}

void para_as_bolinhas(Jogo& jogo, const std::string& id, const Valor& def, std::vector<AcaoDeItem>& acoes) {
    const Valor& ch = estado().character;
    const bool toque = jogo.hud() && jogo.hud()->toque;  // no letters stand there
    // `qual` also picks the function: a type such as "hp" leads to the potion overload of
    // por_na_bolinha, an index to the food one. When the thing is already in that bubble the
    // button passes an empty id, which takes it out.
    const auto oferecer = [&](bool ja, const std::string& bolinha, const auto& qual) {
        acoes.push_back({frase("%s %s", ja ? "Tirar da" : "Pôr na", bolinha),
                         [&jogo, qual, id = ja ? std::string() : id] { por_na_bolinha(jogo, qual, id); }});
    };
    for (const auto& [tipo, tecla, de_que] : BOLINHAS)
        if (JS::v(def["heal"][tipo]))
            oferecer(ch["atalhoPot"][tipo].vista() == id,
                     toque ? frase("bolinha de %s", de_que) : frase("bolinha %s", tecla), tipo);
    if (!JS::v(def["comida"])) return;
    const Valor teclas = teclas_de_comida();
    // The index counts from 0, the label from 1: i = 0 reads "1ª bolinha de comida".
    for (size_t i = 0; i < teclas.tamanho(); ++i)
        oferecer(ch["atalhoComida"][i].vista() == id,
                 toque ? frase("%sª bolinha de comida", i + 1) : frase("bolinha %s", teclas[i]), i);
}

}  // namespace

void por_na_bolinha(Jogo& jogo, const char* tipo, const std::string& id) {
    if (!id.empty() && !JS::v(RegrasItens::def(id)["heal"][tipo])) {
        // `tipo` must be one of those in BOLINHAS, as the entry found is used right away for the
        // message.
        const auto b = std::ranges::find(BOLINHAS, std::string_view(tipo),
                                         [](const BolinhaDoHud& um) { return std::string_view(um.tipo); });
        return jogo.dizer(frase("Aqui só entra poção ou comida que recupera %s.", b->de_que));
    }
    // A new dictionary that starts with the old entries, so that setting one bubble keeps the
    // other.
    const Valor atalho = dic();
    atalho.fundir(estado().character["atalhoPot"]);
    atalho.por(tipo, id.empty() ? Valor(false) : Valor(id));  // false: he wants it empty
    estado().character.por("atalhoPot", atalho);
    jogo.net->mudou.emitir();
}

void por_na_bolinha(Jogo& jogo, size_t comida, const std::string& id) {
    if (!id.empty() && RegrasCombate::buffs_comida(id).vazio())
        return jogo.dizer("Aqui só entra comida que dá bônus (do Caldeirão).");
    const Valor atalho = lista(), antes = estado().character["atalhoComida"];
    // At least two places, and enough for the one asked for: index 2 makes three. Existing places
    // are never cut off.
    atalho.redimensionar(std::max({antes.tamanho(), comida + 1, size_t{2}}));
    // The same food is left out of its old bubble, so it moves instead of standing twice: putting
    // what R holds on G leaves R empty. When a bubble is being emptied all are copied, and the
    // line after the loop clears the chosen one.
    for (size_t i = 0; i < antes.tamanho(); ++i)
        if (id.empty() || antes[i].vista() != id) atalho.por(i, antes[i]);
    atalho.por(comida, id.empty() ? Valor() : Valor(id));
    estado().character.por("atalhoComida", atalho);
    jogo.net->mudou.emitir();
}

void usar_item(JanelasHud& janelas, const std::string& id) {
    Jogo& jogo = janelas.hud.jogo;
    const Valor def = RegrasItens::def(id);
    const std::string_view uso = def["use"].vista();
    // Captures by reference, which is fine only because it is called before usar_item returns;
    // consumir takes its own copy of the id.
    const auto servidor = [&](const char* tipo) { jogo.net->iniciar(consumir(jogo, id, tipo)); };
    // The kinds named in "use" come first and each returns. Only what matches none of them is
    // judged by its other fields further down.
    if (uso == "vehicle") return jogo.veiculos->ler(id);
    if (uso == "claimPlot") return jogo.obras->pergaminho_fazenda(id);
    if (uso == "summonBoat") return jogo.obras->barco_colocar(id);
    if (uso == "plant") return jogo.fazendas->semear(id);
    if (uso == "placeAnimal") return jogo.fazendas->soltar_animal(id);
    if (uso == "feed") return jogo.fazendas->alimentar_perto(id);
    if (uso == "racao") return jogo.pesca->racao_posicionar(id);
    if (uso == "petGuilda") return jogo.pet_guilda->usar(id);
    if (uso == "redencao") return jogo.pvp->redimir(id);
    if (uso == "bolsa") return abrir_bolsas(janelas, id, 1);
    if (uso == "pedraChance") return jogo.dizer(COMO_USAR_PEDRA);
    if (uso == "gema")
        return jogo.dizer(
            frase("%s: leve ao Joalheiro (aba Engastar) para pôr num equipamento.", def["name"]));
    if (uso == "encantamento")
        return jogo.dizer(
            frase("%s: leve à Encantadora (aba Encantar item) para pôr num equipamento.", def["name"]));
    if (uso == "repairShip") {
        const std::string nao = jogo.barco->reparar(id);
        return nao.empty() ? void() : jogo.negar(nao);
    }
    if (uso.starts_with("perg")) return servidor("pergaminho:usar");
    // Healing is asked before "comida", so food that restores life or mana is used like a potion.
    // What has neither goes to the server as a plain "item:usar".
    if (JS::v(def["heal"])) return beber(jogo, id, def["heal"]);
    if (JS::v(def["comida"])) return servidor("comida:usar");
    jogo.net->iniciar(pedir_uso(jogo, id));
}

std::vector<AcaoDeItem> acoes_do_lugar(JanelasHud& janelas, int lugar) {
    Jogo& jogo = janelas.hud.jogo;
    const Valor it = mochila()[lugar];
    const std::string id = it["id"].texto();
    const Valor def = RegrasItens::def(id);
    const std::string uso = def["use"].texto();
    std::vector<AcaoDeItem> r;
    // The handler copies the id, not the place: it uses up one of that kind even if the bag has
    // been reordered since.
    const auto usar = [&](const char* texto) {
        r.push_back({texto, [&janelas, id] { usar_item(janelas, id); }});
    };
    if (uso == "equip") {
        // What he cannot wear keeps its button, and only the flag tells the difference.
        const bool pode = provar(id, it["meta"]).nao.empty();
        r.push_back({"Equipar", [&jogo, lugar] { jogo.net->iniciar(jogo.net->equipar(lugar)); }, !pode});
    } else if (uso == "bolsa") {
        // Counted for the label and again at the press, so that after opening one of 5 the other
        // button opens 4.
        const auto quantas = [id] { return RegrasItens::contar(mochila(), id); };
        usar("Abrir");
        if (quantas() > 1)
            r.push_back({frase("Abrir todas (%d)", quantas()),
                         [&janelas, id, quantas] { abrir_bolsas(janelas, id, quantas()); }});
    } else if (!uso.empty() && uso != "material") {
        usar(uso == "pedraChance" ? "Como usar" : uso == "petGuilda" ? "Invocar" : "Usar");
    }
    para_as_bolinhas(jogo, id, def, r);
    // Without the check for an empty id, an empty place would match a table that names no bucket.
    if (!id.empty() && id == dados().obter("farm")["agua"]["balde"].vista())
        r.push_back({"Encher balde", [&jogo] { jogo.fazendas->encher_balde(); }});
    para_o_transporte(janelas, lugar, id, r);

    // A meta belongs to one particular thing and would not be carried over by separar.
    if (RegrasItens::quantos(it) > 1 && it["meta"].nulo())
        r.push_back({"Separar", [&janelas, lugar] { perguntar_quantos(janelas, lugar); }, true});
    r.push_back({"Jogar fora", [&janelas, lugar] { jogar_fora(janelas, lugar); }, true});
    return r;
}
