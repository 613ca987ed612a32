// Where something is made of what grows, swims and shines: kitchen, cauldron, jeweller's table. One bench for
// all: at the left what can be made, at the right one of it with what goes in.
#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

struct NaBancada {
    std::string filtro = "todos", receita;
    int pedra = -1;
    Rico dito;
    Vitrine::Momento momento = Vitrine::Momento::Nenhum;
};
std::map<std::string, NaBancada, std::less<>>& bancadas(JanelasHud& janelas) {
    return janelas.estado<std::map<std::string, NaBancada, std::less<>>>();
}

// What goes in; "" when nothing is missing.
std::string o_que_vai(Coluna& em, JanelasHud& janelas, const Valor& receita,
                      std::optional<double> custo = {}) {
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "MATERIAIS").crescer();
    if (custo) rot(titulo, frase("Custo: %s", Moeda::fmt(*custo)), 13, OURO, 800);
    std::vector<Precisa> l;
    for (const auto& [id, quer] : receita["need"].itens())
        l.push_back({std::string(id), quer.real(), RegrasItens::contar(estado().character["inventory"], id)});
    return materiais(em, janelas, l);
}

// --- pots ---

std::vector<std::string> efeitos(const Valor& def) {
    if (def["comida"].eh_dic()) return {def["comida"]["k"].texto()};
    if (def["heal"].eh_dic()) return {JS::v(def["heal"]["hp"]) ? "curaVida" : "curaMana"};
    return {};
}
std::string nome_do_efeito(const std::string& k) {
    if (k == "curaVida") return "Vida (recupera)";
    if (k == "curaMana") return "Mana (recupera)";
    return JS::ou(dados().obter("game")["comidas"]["tipos"][k]["nome"], std::string_view(k));
}

std::string texto_do_efeito(const Valor& def) {
    if (const Valor& h = def["heal"]; h.eh_dic())
        return frase("Recupera %s%% da %s (Nv %s%s)", JS::ou(h["hp"], h["mana"]),
                     JS::v(h["hp"]) ? "vida" : "mana", JS::ou(def["nivelMin"], 1.0),
                     JS::ou(def["nivelMax"], 60.0) >= 999 ? "+" : "–60");
    const std::string d = def["desc"].texto();
    const size_t de = d.find(": ");
    if (de == std::string::npos) return {};
    return d.substr(de + 2, d.find(" por ", de) - de - 2);
}

void panela(JanelasHud& janelas, Coluna& corpo, const std::string& estacao) {
    auto& e = bancadas(janelas)[estacao];
    const bool alquimia = estacao == "alquimia";
    const Valor &ch = estado().character, receitas = dados().obter("crafting")["recipes"][estacao];
    const std::string oficio = alquimia ? "Alquimista" : "Cozinheiro";
    const double nivel = JS::ou(ch["professions"][alquimia ? "alquimista" : "cozinheiro"]["level"], 1.0);
    auto [tipos, escolher, feito] = bancada(corpo);

    std::vector<Aba> todos{{"todos", "Todos"}};
    std::vector<Valor> lista;
    for (const Valor& r : receitas.elementos()) {
        const auto ks = efeitos(RegrasItens::def(r["out"].vista()));
        for (const std::string& k : ks)
            if (std::ranges::find(todos, k, &Aba::id) == todos.end()) todos.push_back({k, nome_do_efeito(k)});
        if (e.filtro == "todos" || std::ranges::find(ks, e.filtro) != ks.end()) lista.push_back(r);
    }
    std::ranges::stable_sort(lista, {}, [](const Valor& r) { return JS::ou(r["nivelCraft"], 1.0); });
    filtros(tipos, todos, e.filtro, [&janelas, &e](const std::string& id) {
        e.filtro = id, e.receita.clear();
        janelas.render("shop");
    });
    auto& titulo = escolher.criar<Linha>(8);
    h4(titulo, alquimia ? "POÇÕES" : "COMIDAS").crescer();
    rot(titulo, oficio, 13, APAGADO, 700);
    rot(titulo, frase("Nv %s", nivel), 13, CIANO, 800);
    if (lista.empty()) return void(nota(feito, "Nenhuma receita desse tipo."));
    if (std::ranges::none_of(lista, [&](const Valor& r) { return r["id"].vista() == e.receita; }))
        e.receita = lista.front()["id"].texto();
    Valor r;
    auto& icones = escolher.criar<Fluxo>(8);
    for (const Valor& q : lista) {
        const double quer = JS::ou(q["nivelCraft"], 1.0);
        auto& s =
            slot_item(icones, dic({{"id", q["out"]}, {"qty", 1}}), 60, [&janelas, &e, id = q["id"].texto()] {
                e.receita = id, e.dito = {};
                janelas.render("shop");
            });
        s.canto.clear();
        s.escolhido = q["id"].vista() == e.receita;
        if (s.escolhido) r = q;
        if (quer > nivel) s.apagado = true, s.rodape = frase("Nv %s", quer);
    }

    const Valor def = RegrasItens::def(r["out"].vista());
    const double qtd = JS::ou(r["qty"], 1.0), quer = JS::ou(r["nivelCraft"], 1.0);
    auto& linha = feito.criar<Linha>(18);
    auto& v = linha.criar<Vitrine>(dic({{"id", r["out"]}}), 124);
    v.tocar(std::exchange(e.momento, Vitrine::Momento::Nenhum));
    if (qtd > 1) v.placa = frase("×%s", qtd);
    auto& t = linha.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    rot(t, def["name"].texto() + (qtd > 1 ? frase(" ×%s", qtd) : ""), 17, TEXTO, 800).quebrar();
    if (const std::string x = texto_do_efeito(def); !x.empty()) rot(t, x, 15, OURO, 800).quebrar();
    rot(t, frase("%s Nv %s (você: %s)", oficio, quer, nivel), 12, nivel >= quer ? BOM : RUIM, 700);
    std::string ativos;
    for (const Valor& b : ch["buffs"].elementos())
        if (JS::v(b["comida"]) && b["until"].real() > JS::agora())
            ativos += frase("%s%s (%d min)", ativos.empty() ? "" : " · ", b["nome"],
                            std::ceil((b["until"].real() - JS::agora()) / 60000));
    if (!ativos.empty()) rot(t, frase("Ativos: %s", ativos), 12, CIANO, 700).quebrar();
    std::string falta = o_que_vai(feito, janelas, r);
    if (!e.dito.vazio()) desfecho(feito, e.dito, Desfecho::Bom);

    if (nivel < quer) falta = frase("Precisa de %s nível %s", oficio, quer);
    fazer_no_pe(janelas, alquimia ? "⚗ PREPARAR" : "🍲 COZINHAR", falta,
                [&janelas, &e, alquimia, qtd, nome = def["name"].texto()] {
                    e.dito = marcado("%s%s%s.", alquimia ? "Preparou: " : "Cozinhou: ",
                                     qtd > 1 ? frase("%s× ", qtd) : "", nome);
                    e.momento = Vitrine::Momento::Feito;
                    janelas.render("shop");
                });
}

void aba_panela(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    panela(janelas, corpo, b.ficha["craft"].texto());
}

// --- runes ---

void aba_runas(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = bancadas(janelas)["gema"];
    const Valor &ch = estado().character, bolsa = ch["inventory"];
    auto [tipos, escolher, feito] = bancada(corpo);
    std::vector<Valor> lista;
    for (const Valor& r : dados().obter("game")["gemas"]["receitas"].elementos())
        if (r["tipo"].vista() == "gema") lista.push_back(r);
    if (e.receita.empty()) e.receita = "ITM_GEMA_MAGIA";

    h4(tipos, "NÍVEL");
    auto& niveis = regua(tipos.criar<Linha>(), {20}, 20, [](double) {});
    niveis.por_minimo({56, 0});
    h4(escolher, "RUNAS");
    Valor r;
    auto& icones = escolher.criar<Fluxo>(8);
    for (const Valor& q : lista) {
        auto& s =
            slot_item(icones, dic({{"id", q["out"]}, {"qty", 1}}), 60, [&janelas, &e, id = q["out"].texto()] {
                e.receita = id;
                janelas.render("shop");
            });
        s.canto.clear();
        s.escolhido = q["out"].vista() == e.receita;
        if (s.escolhido) r = q;
    }
    nota(escolher,
         "Runas encaixam no Engastar: Raro 1, Épico 2 e Heroico 3 encaixes. As Magias só valem para as "
         "classes delas.");

    const Valor def = RegrasItens::def(r["out"].vista());
    auto& linha = feito.criar<Linha>(18);
    auto& v = linha.criar<Vitrine>(dic({{"id", r["out"]}}), 124);
    v.tocar(std::exchange(e.momento, Vitrine::Momento::Nenhum));
    v.luz = e.pedra >= 0 ? RAR("Heroico") : CIANO;
    auto& t = linha.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    rot(t, def["name"].texto(), 17, TEXTO, 800).quebrar();
    rot(t, def["desc"].texto(), 13, APAGADO, 600).quebrar();
    const std::string falta = o_que_vai(feito, janelas, r, r["bronze"].real());

    h4(feito, "PEDRA HEROICA (opcional)");
    auto& pedra = feito.criar<Linha>(12);
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor p = RegrasItens::def(bolsa[i]["id"].vista());
        if (p["use"].vista() != "pedraChance" || p["pedra"]["tipo"].vista() != "gema") continue;
        auto& s = slot_item(pedra, bolsa[i], 48, [&janelas, &e, i] {
            e.pedra = e.pedra == static_cast<int>(i) ? -1 : static_cast<int>(i);
            janelas.render("shop");
        });
        s.escolhido = e.pedra == static_cast<int>(i);
        s.canto = fmt_pct(p["pedra"]["chance"].real());
        s.encaixar(Encaixe::Preenche, Encaixe::Centro);
    }
    auto& dica = nota(pedra,
                      "Coloque uma Pedra de Runa Heroico: com a chance dela (25% / 50% / 100%) a runa sai "
                      "HEROICA; senão vale o sorteio normal. A pedra é gasta.");
    dica.crescer();
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [&janelas, &e] {
        e.momento = Vitrine::Momento::Feito;
        janelas.render("shop");
    });
}

// --- the furnace ---

void aba_fornalha(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = bancadas(janelas)["fornalha"];
    const Valor &ch = estado().character, bolsa = ch["inventory"], game = dados().obter("game");
    if (e.filtro == "todos") e.filtro = "minerio";
    auto [tipos, escolher, feito] = bancada(corpo);
    std::vector<Aba> abas_;
    for (const Valor& a : game["fornalhaAbas"]["abas"].elementos())
        abas_.push_back({a["tipo"].texto(), a["nome"].texto()});
    filtros(tipos, abas_, e.filtro, [&janelas, &e](const std::string& id) {
        e.filtro = id, e.receita.clear();
        janelas.render("shop");
    });
    std::vector<Valor> lista;
    for (const Valor& r : dados().obter("crafting")["recipes"]["fundicao"].elementos())
        if (r["tipo"].vista() == e.filtro) lista.push_back(r);
    const auto vezes = [&](const Valor& r) {
        double n = 1e9;
        for (const auto& [id, quer] : r["need"].itens())
            n = std::min(n, std::floor(RegrasItens::contar(bolsa, id) / quer.real()));
        return n;
    };
    Valor r;
    for (const Valor& q : lista)
        if (q["id"].vista() == e.receita || (e.receita.empty() && r.nulo() && vezes(q) > 0)) r = q;
    if (r.nulo()) r = lista.front();

    const double nivel = JS::ou(ch["professions"][r["profissao"].vista()]["level"], 1.0);
    h4(escolher, "MATERIAL");
    auto& icones = escolher.criar<Fluxo>(8);
    for (const Valor& q : lista) {
        const std::string cru(q["need"].itens()[0].chave());
        const double tem = RegrasItens::contar(bolsa, cru), quer = q["nivelCraft"].real();
        auto& s = slot_item(icones, dic({{"id", cru}, {"qty", std::max(1.0, tem)}}), 60,
                            [&janelas, &e, id = q["id"].texto()] {
                                e.receita = id, e.dito = {};
                                janelas.render("shop");
                            });
        s.escolhido = q["id"].vista() == r["id"].vista();
        if (tem <= 0) s.apagado = true, s.canto.clear();
        if (quer > nivel) s.apagado = true, s.canto.clear(), s.rodape = frase("Nv %s", quer);
    }
    texto_rico(escolher,
               marcado("Do 2º nível em diante o refino pede também %s.",
                       negrito(colorido(CIANO, esc("1 refinado do nível de baixo")))),
               12, APAGADO);

    const double n = vezes(r);
    std::string conta;
    for (const auto& [id, quer] : r["need"].itens())
        conta += frase("%s%s %s", conta.empty() ? "" : " + ", quer, RegrasItens::nome(id));
    auto& linha = feito.criar<Linha>(18);
    auto& v = linha.criar<Vitrine>(dic({{"id", r["out"]}}), 124);
    v.tocar(std::exchange(e.momento, Vitrine::Momento::Nenhum));
    v.luz = "#e2692b";
    auto& t = linha.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    rot(t, RegrasItens::nome(r["out"].vista()), 17, TEXTO, 800).quebrar();
    rot(t, frase("%s → %s", conta, JS::ou(r["qty"], 1.0)), 13, APAGADO, 700).quebrar();
    rot(t, frase("Ferreiro Nv %s (você: %s)", r["nivelCraft"], nivel), 12,
        nivel >= r["nivelCraft"].real() ? BOM : RUIM, 700);
    const std::string falta = o_que_vai(feito, janelas, r);
    if (!e.dito.vazio()) desfecho(feito, e.dito, Desfecho::Bom);

    const auto fundir = [&janelas, &e, nome = RegrasItens::nome(r["out"].vista())](double quantos) {
        e.dito = marcado("Fundição: +%s %s.", quantos, nome), e.momento = Vitrine::Momento::Feito;
        janelas.render("shop");
    };
    auto& pe = *janelas.aberta("shop")->pe;
    pe.criar<Espaco>().crescer();
    botao(pe, frase("Todos (%d)", n), [fundir, n] { fundir(n); }).por_ativo(n >= 2);
    fazer_no_pe(janelas, "⚒ CRIAR", falta, [fundir] { fundir(1); });
}

}  // namespace

void esboco_fornalha(Hud& hud) {
    esboco_reforja(hud);
    RegrasItens::por(estado().character["inventory"], "ITM_MIN_N20_v01", 118);
    RegrasItens::por(estado().character["inventory"], "ITM_BARRA_N13_v01", 41);
    RegrasItens::por(estado().character["inventory"], "ITM_MIN_N01_v01", 12);
    provar_aba({"fundir", aba_fornalha, true});
    bancadas(*hud.janelas)["fornalha"].receita = "BARRA_N20";
    abrir_loja(*hud.janelas, "ferreiro", "REG_AER_11", "fundir");
}

void esboco_cozinha(Hud& hud) {
    oficios_de_ariana();
    provar_aba({"craft", aba_panela});
    bancadas(*hud.janelas)["cozinha"].receita = "CARNE_ASSADA";
    abrir_loja(*hud.janelas, "cozinha", "REG_AER_11", "craft");
}

void esboco_alquimia(Hud& hud) {
    oficios_de_ariana();
    provar_aba({"craft", aba_panela});
    bancadas(*hud.janelas)["alquimia"].receita = "MANA_M";
    abrir_loja(*hud.janelas, "alquimia", "REG_AER_11", "craft");
}

void esboco_runas(Hud& hud) {
    esboco_engaste(hud);
    provar_aba({"gemas", aba_runas});
    abrir_loja(*hud.janelas, "joalheiro", "REG_AER_11", "gemas");
}
