/*
 * Draws what a shop counter can make and lets the player choose and make it. aba_oficina takes the
 * recipes of the counter's station, hands those marked armaPlano to forja, and shows the others on
 * a bench or as a plain list. The chosen tab and recipe live in the window's state, and a press
 * changes them and renders the shop again, so the view is rebuilt from that state and from the
 * character. In both recipe views the button runs the callback built by produzir.
 */
#include "cliente/jogo/oficios/receitas.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

using namespace kit;

// Declared here by hand, so a change to its parameters must be made in both places or linking
// fails.
void forja(JanelasHud& janelas, Coluna& corpo, const std::vector<Valor>& planos);  // forja.cpp

namespace {

constexpr const char *TODOS = "todos", *FORJA = "forja";

struct Escolhido {
    // An empty receita means nothing is chosen yet, and the bench then picks one itself.
    std::string tipo = TODOS, receita;
    std::string bancada = FORJA;  // where a counter has both
};
// Each counter keeps its own.
Escolhido& escolhido(JanelasHud& janelas) {
    // The key comes from the Balcao in the window's state, so that must be set first. A first
    // visit creates a default entry, and map references stay valid when other counters are added,
    // which lets callbacks hold on to this one.
    return janelas.estado<std::map<std::string, Escolhido, std::less<>>>()[janelas.estado<Balcao>().loja];
}

std::vector<Aba> categoria(const Valor& receita) {
    constexpr std::pair<const char*, const char*> NOMES[] = {{"pergaminho", "Pergaminhos"},
                                                             {"veiculo", "Veículos"},
                                                             {"carroca", "Carroças"},
                                                             {"tecido", "Tecidos"}};
    for (const auto& [id, nome] : NOMES)
        if (receita["categoria"].vista() == id) return {{id, nome}};
    return {};
}

Oficina oficina_comum() {
    return {.tipos = categoria, .dito = [](double qtd, const std::string& nome) {
                return frase("Produzido: %s× %s.", qtd, nome);
            }};
}

// Empty when nothing is lacking. The profession is checked before the character's level, so
// someone short of both reads only about the profession; materials and money are not looked at
// here.
std::string falta_saber(const Valor& ch, const Valor& r) {
    if (!RegrasOficios::sabe(ch, r))
        return frase("Precisa de %s nível %s", RegrasOficios::nome(RegrasOficios::profissao(r)),
                     r["nivelCraft"]);
    const double quer = r["nivelPers"].real();
    return quer > Personagem::nivel(ch) ? frase("Precisa do nível %s", quer) : "";
}

bool da_para_fazer(const Valor& ch, const Valor& r) {
    for (const auto& [id, quer] : r["need"].itens())
        if (RegrasItens::contar_need(ch["inventory"], id) < quer.real()) return false;
    return falta_saber(ch, r).empty() && RegrasItens::bronze(ch) >= r["bronze"].real();
}

// Having exactly enough passes: 20 wanted and 20 held is shown in BOM, 19 held in RUIM.
void exigencia(Coluna& em, const std::string& de_que, double quer, double tem) {
    rot(em, frase("%s %s (você: %s)", de_que, quer, tem), 12, tem >= quer ? BOM : RUIM, 700);
}

std::function<void()> produzir(JanelasHud& janelas, const Valor& r, const Oficina& o) {
    // Everything but janelas is captured by value, because the callback outlives r and o;
    // lista_de_receitas even passes a temporary Oficina. The amount announced comes from the
    // result x, not from the recipe's qty.
    return [&janelas, dito = o.dito, id = r["id"], nome = nome_do_item(r["out"].vista())] {
        trabalhar(janelas, "npc:produzir", dic({{"receita", id}}),
                  [=](const Valor& x) { return Obra{dito(x["qtd"].real(), nome)}; });
    };
}

// A counter that shows no bench (`game.craftGrade`) has its recipes one below the other.
void lista_de_receitas(JanelasHud& janelas, Coluna& corpo, const std::vector<Valor>& receitas) {
    const Valor& ch = estado().character;
    dizer_obra(corpo, janelas);
    for (const Valor& r : receitas) {
        std::string precisa;
        for (const auto& [id, quer] : r["need"].itens())
            precisa += frase("%s%s: %s/%s", precisa.empty() ? "" : " · ", RegrasItens::nome(id),
                             RegrasItens::contar_need(ch["inventory"], id), quer);
        if (const double custo = r["bronze"].real(); custo > 0) precisa += " · Custo: " + Moeda::fmt(custo);
        auto& linha = cartao_v3(corpo).criar<Linha>(10);
        auto& texto = linha.criar<Coluna>(2);
        texto.crescer();
        rot(texto, frase("%s × %s", r["name"], JS::ou(r["qty"], 1.0)), 14, TITULO, 800).quebrar();
        rot(texto, precisa, 12, APAGADO).quebrar();
        if (const std::string falta = falta_saber(ch, r); !falta.empty()) rot(texto, falta, 12, RUIM, 700);
        botao(linha, "Produzir", produzir(janelas, r, oficina_comum())).por_ativo(da_para_fazer(ch, r));
    }
}

void detalhe(JanelasHud& janelas, Coluna& em, const Valor& r, const Oficina& o) {
    const Valor &ch = estado().character, def = RegrasItens::def(r["out"].vista());
    const std::string prof = RegrasOficios::profissao(r);
    const double qtd = JS::ou(r["qty"], 1.0), custo = r["bronze"].real();
    auto peca = na_vitrine(em, janelas, r["out"].vista(), qtd);
    // A workshop with its own sobre describes the item itself; the plain desc is only the
    // fallback.
    if (o.sobre)
        o.sobre(peca.texto, def);
    else if (const std::string desc = def["desc"].texto(); !desc.empty())
        rot(peca.texto, desc, 13, APAGADO, 600).quebrar();
    if (!prof.empty())
        exigencia(peca.texto, RegrasOficios::nome(prof) + " Nv", JS::ou(r["nivelCraft"], 1.0),
                  RegrasOficios::nivel(ch, prof));
    if (const double quer = r["nivelPers"].real(); quer > 0)
        exigencia(peca.texto, "Nível", quer, Personagem::nivel(ch));
    dizer_obra(peca.texto, janelas);

    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAIS").crescer();
    const bool paga = RegrasItens::bronze(ch) >= custo;
    if (custo > 0) rot(titulo, frase("Custo: %s", Moeda::fmt(custo)), 13, paga ? OURO : RUIM, 800);
    std::vector<Precisa> l;
    for (const auto& [id, quer] : r["need"].itens())
        l.push_back({std::string(id), quer.real(), RegrasItens::contar_need(ch["inventory"], id)});
    std::string falta = materiais(em, janelas, l);

    // Later reasons overwrite earlier ones, so only one reaches the button: missing knowledge or
    // level wins over money, and money over materials.
    if (!paga) falta = frase("Custo: %s", Moeda::fmt(custo));
    if (const std::string antes = falta_saber(ch, r); !antes.empty()) falta = antes;
    fazer_no_pe(janelas, o.botao, falta, produzir(janelas, r, o));
}

}  // namespace

// Needs at least one recipe, since the selection falls back to the first of the list. aba_oficina
// sees to that by leaving earlier when there are none.
void bancada_de_receitas(JanelasHud& janelas, Coluna& corpo, const std::vector<Valor>& receitas,
                         const Oficina& oficina) {
    Escolhido& e = escolhido(janelas);
    const auto escolher = [&janelas, &e](std::string Escolhido::*qual, const std::string& id) {
        // The old recipe may not belong to the new type, so it is forgotten and the next render
        // selects afresh.
        if (qual == &Escolhido::tipo) e.receita.clear();
        e.*qual = id;
        largar_obra(janelas);
        janelas.render("shop");
    };
    std::vector<Aba> tipos{{TODOS, "Todos"}};
    for (const Valor& r : receitas)
        for (const Aba& t : oficina.tipos(r))
            if (std::ranges::find(tipos, t.id, &Aba::id) == tipos.end()) tipos.push_back(t);
    // A remembered type may no longer be on offer. Without this reset the filter below could leave
    // the list empty, and front() would have nothing to return.
    if (std::ranges::find(tipos, e.tipo, &Aba::id) == tipos.end()) e.tipo = TODOS;

    std::vector<Valor> lista;
    for (const Valor& r : receitas) {
        const auto dela = oficina.tipos(r);
        if (e.tipo == TODOS || std::ranges::find(dela, e.tipo, &Aba::id) != dela.end()) lista.push_back(r);
    }
    // A recipe without nivelCraft counts as 1, so levels 10, none, 5 come out as none, 5, 10.
    // Equal levels keep their order in the data.
    std::ranges::stable_sort(lista, {}, [](const Valor& r) { return JS::ou(r["nivelCraft"], 1.0); });
    // Who has chosen nothing yet sees what he has the materials for.
    const Valor& ch = estado().character;
    auto qual = std::ranges::find_if(lista, [&](const Valor& r) { return r["id"].vista() == e.receita; });
    if (qual == lista.end())
        qual = std::ranges::find_if(lista, [&](const Valor& r) { return da_para_fazer(ch, r); });
    const Valor esta = qual == lista.end() ? lista.front() : *qual;
    // Stored even when picked automatically, so later renders stay on this recipe although the
    // materials for it may have been used up.
    e.receita = esta["id"].texto();

    auto b = bancada(corpo);
    if (tipos.size() > 2)
        filtros(b.tipos, tipos, e.tipo, [=](const std::string& id) { escolher(&Escolhido::tipo, id); });
    const std::string prof = RegrasOficios::profissao(esta);
    auto& titulo = b.receitas.criar<Linha>(8);
    h4(titulo, oficina.receitas).crescer();
    if (!prof.empty()) {
        rot(titulo, RegrasOficios::nome(prof), 13, APAGADO, 700);
        rot(titulo, frase("Nv %s", RegrasOficios::nivel(ch, prof)), 13, CIANO, 800);
    }
    auto& icones = b.receitas.criar<Fluxo>(8);
    for (const Valor& r : lista) {
        const bool sabe = falta_saber(ch, r).empty();
        // Shows the level that is holding the player back. With nivelCraft 5 and nivelPers 12, the
        // icon says Nv 5 until the craft is known, then Nv 12 until the character gets there.
        const double quer = RegrasOficios::sabe(ch, r) ? r["nivelPers"].real() : r["nivelCraft"].real();
        icone_receita(icones, r["out"].vista(), r["id"] == esta["id"], sabe ? "" : frase("Nv %s", quer),
                      [=, id = r["id"].texto()] { escolher(&Escolhido::receita, id); });
    }
    detalhe(janelas, b.detalhe, esta, oficina);
}

// What a counter makes: the smith forges, all others follow recipes.
void aba_oficina(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    const std::string estacao = b.ficha["craft"].texto();
    const Valor todas = dados().obter("crafting")["recipes"][estacao];
    std::vector<Valor> planos, receitas;
    // Recipes marked guardado or not yet released to this character are left out before the split,
    // so they count neither for the tabs nor for the empty notice.
    for (const Valor& r : todas.elementos())
        if (!JS::v(r["guardado"]) && RegrasItens::receita_liberada(r, estado().character))
            (JS::v(r["armaPlano"]) ? planos : receitas).push_back(r);
    if (planos.empty() && receitas.empty())
        return void(vazio(corpo, "Nenhuma receita cadastrada pra essa estação ainda."));
    Escolhido& e = escolhido(janelas);
    if (!planos.empty() && !receitas.empty())
        filtros(corpo, {{FORJA, "Forja"}, {"outros", "Outros"}}, e.bancada,
                [&janelas, &e](const std::string& id) {
                    e.bancada = id;
                    janelas.render("shop");
                });
    // With plans alone the stored bancada is ignored, so an old choice of the other tab cannot
    // lead to a bench without recipes. Past this line receitas holds at least one.
    if (!planos.empty() && (receitas.empty() || e.bancada == FORJA)) return forja(janelas, corpo, planos);
    const bool pocoes = estacao == "alquimia";
    if (pocoes || estacao == "cozinha")
        return bancada_de_receitas(janelas, corpo, receitas, oficina_de_comida(pocoes));
    const Valor grade = dados().obter("game")["craftGrade"]["estacoes"];
    // Only a real list can send a station to the plain view; if the setting is absent, the station
    // gets the bench. Alchemy and kitchen have already returned and do not depend on it.
    if (grade.eh_lista() && !contem(grade, estacao)) return lista_de_receitas(janelas, corpo, receitas);
    bancada_de_receitas(janelas, corpo, receitas, oficina_comum());
}
