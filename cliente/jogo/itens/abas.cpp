#include "cliente/jogo/itens/abas.h"

#include <algorithm>

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"

// Who fills them; each stands in its own room.
AbaNpc aba_comprar;
AbaNpc aba_vender;
AbaNpc aba_bau;
AbaNpc aba_guilda;
AbaNpc aba_ranking;
AbaNpc aba_banco;
AbaNpc aba_viagem;
AbaNpc aba_curar;
AbaNpc aba_bencao;
AbaNpc aba_troca;
AbaNpc aba_lapidar;
AbaNpc aba_encantar;
AbaNpc aba_montaria;
AbaNpc aba_reparo;
AbaNpc aba_oficina;
AbaNpc aba_fornalha;
AbaNpc aba_melhoria;
AbaNpc aba_reforjar;
AbaNpc aba_fusao;
AbaNpc aba_destruir;
AbaNpc aba_runas;
AbaNpc aba_engastar;
AbaNpc aba_retirar_runa;
AbaNpc aba_encantamentos;
AbaNpc aba_encantar_item;
AbaNpc aba_remover_encantamento;
AbaNpc aba_correio;
AbaNpc aba_leilao;
AbaNpc aba_pacotes;
AbaNpc aba_entregar;
AbaNpc aba_eventos;
AbaNpc aba_esgoto;

namespace {

bool vende_algo(std::string_view loja, const Valor& itens) {
    return std::ranges::any_of(itens.elementos(), [&](const Valor& id) {
        return RegrasItens::loja_vende(loja, id.vista()).has_value();
    });
}

constexpr LinhaDeAba ABAS[] = {
    {"comprar", aba_comprar},
    {"vender", aba_vender},
    {"bau", aba_bau, true},
    {"guildaMestre", aba_guilda, true},
    {"ranking", aba_ranking, true},
    {"banco", aba_banco, true},
    {"teleporte", aba_viagem},
    {"curar", aba_curar},
    {"bencao", aba_bencao},
    {"troca", aba_troca, true},
    {"lapidar", aba_lapidar},
    {"encantar", aba_encantar},
    {"montaria", aba_montaria},
    {"reparo", aba_reparo},
    {"craft", aba_oficina},
    {"fundir", aba_fornalha, true},
    {"melhoria", aba_melhoria, true},
    {"reforjar", aba_reforjar},
    {"fusao", aba_fusao, true},
    {"destruir", aba_destruir, true},
    {"gemas", aba_runas},
    {"engastar", aba_engastar},
    {"retirargema", aba_retirar_runa},
    {"encantamentos", aba_encantamentos},
    {"aplicarenc", aba_encantar_item},
    {"removerenc", aba_remover_encantamento},
    {"correio", aba_correio},
    {"leilao", aba_leilao},
    {"pacotes", aba_pacotes},
    {"entregar", aba_entregar},
    {"eventos", aba_eventos, true},
    {"ilegal", aba_esgoto},
};

}  // namespace

const LinhaDeAba* aba_de(std::string_view id) {
    const auto a = std::ranges::find(ABAS, id, &LinhaDeAba::id);
    return a == std::end(ABAS) ? nullptr : &*a;
}

std::string funcao_da_loja(const Valor& ficha) {
    for (const char* qual : {"guildaMestre", "correio", "ranking", "eventos"})
        if (JS::v(ficha[qual])) return qual;
    return {};
}

// Each line of it looks at what those above have left: the order is the rule.
std::vector<kit::Aba> abas_da_loja(std::string_view loja) {
    if (loja == "ilegal") return {{"ilegal", "Comprar"}};
    const Valor s = dados().obter("items")["shops"][loja];
    const kit::Aba COMPRAR{"comprar", "Comprar"}, VENDER{"vender", "Vender"};
    std::vector<kit::Aba> l{COMPRAR, VENDER};
    const bool vende = vende_algo(loja, s["items"]), compra = !s["buys"].vazio();
    const auto tem = [&](const char* k) { return JS::v(s[k]); };
    const auto nome = [&](const char* k, const char* padrao) {
        return JS::ou(s[k], std::string_view(padrao));
    };
    const auto mais = [&](const std::vector<kit::Aba>& novas) {
        l.insert(l.end(), novas.begin(), novas.end());
    };
    const auto tirar_par = [&] {
        l.erase(l.begin(), l.begin() + std::min<std::ptrdiff_t>(2, std::ssize(l)));
    };
    const auto trocar_par = [&](const std::vector<kit::Aba>& novas) {
        tirar_par();
        l.insert(l.begin(), novas.begin(), novas.end());
    };
    const auto primeira = [&](size_t i, std::string_view id) { return l.size() > i && l[i].id == id; };

    if (tem("packages")) l = {{"pacotes", "Produzir pacotes"}};
    if (tem("delivery")) l = {{"entregar", "Entregar pacotes"}};
    if (tem("heal")) l = {{"curar", "Curar"}};
    if (tem("bencao")) mais({{"bencao", "Bênçãos"}});
    if (tem("bank")) trocar_par({{"banco", "Banco"}});
    if (tem("bau")) trocar_par({{"bau", "Baú"}});
    if (tem("craft")) {
        std::vector<kit::Aba> novas;
        if (vende) novas.push_back(COMPRAR);
        if (compra) novas.push_back(VENDER);
        novas.push_back({"craft", nome("craftNome", "Produzir")});
        trocar_par(novas);
    }
    if (tem("reparoNaval")) {
        l = {COMPRAR};
        if (compra) l.push_back(VENDER);
        mais({{"reparo", "Reparar navio"}, {"craft", "Produzir"}});
    }
    const std::vector<kit::Aba> lapidar{{"lapidar", "Lapidar"}};
    if (tem("lapidar")) vende ? mais(lapidar) : trocar_par(lapidar);
    if (tem("gemas")) mais({{"gemas", "Runas"}, {"engastar", "Engastar"}, {"retirargema", "Retirar runa"}});
    if (tem("encantamentos"))
        mais({{"encantamentos", "Encantamentos"},
              {"aplicarenc", "Encantar item"},
              {"removerenc", "Remover encantamento"}});
    if (tem("melhoria")) mais({{"melhoria", "Melhoria"}});
    if (tem("encantar")) {
        trocar_par({{"encantar", "Encantar"}});
        if (vende) l.insert(l.begin(), COMPRAR);
    }
    if (tem("gemas") && !vende && primeira(0, "comprar")) tirar_par();
    if (tem("leilao")) trocar_par({{"leilao", "Leilão"}});
    if (tem("montaria")) {
        std::vector<kit::Aba> novas;
        if (vende) novas.push_back({"comprar", nome("comprarNome", "Comprar")});
        novas.push_back({"montaria", "Montarias e veículos"});
        trocar_par(novas);
    }
    if (!vende && primeira(0, "comprar") && primeira(1, "vender")) l.erase(l.begin());
    if (tem("teleporte")) trocar_par({{"teleporte", "Viagem rápida"}});
    if (tem("troca")) l = {{"troca", "Trocar materiais"}};
    if (tem("fundir")) {
        if (tem("fundirSo")) l.clear();
        mais({{"fundir", nome("fundirNome", "Fornalha")}});
    }
    if (loja == "ferreiro") mais({{"reforjar", "Reforjar"}});
    if (tem("fusao")) mais({{"fusao", nome("fusaoNome", "Fusão")}});
    if (contem(dados().obter("game")["destruir"]["lojas"], loja)) mais({{"destruir", "Destruir"}});

    const bool geral = RegrasItens::venda_geral(loja);
    if (geral && !funcao_da_loja(s).empty()) l = {{"funcao", s["name"].texto()}};
    if (geral && std::ranges::find(l, "vender", &kit::Aba::id) == l.end()) l.push_back(VENDER);
    if (l.empty()) l.push_back(VENDER);
    return l;
}

std::vector<kit::Aba> abas_abertas(std::string_view loja) {
    const Valor ficha = dados().obter("items")["shops"][loja];
    if (!funcao_da_loja(ficha).empty() && !RegrasItens::venda_geral(loja)) return {{"funcao", ""}};
    return abas_da_loja(loja);
}

bool atende(std::string_view loja) {
    return std::ranges::any_of(abas_abertas(loja), [](const kit::Aba& a) { return a.id != "vender"; });
}

void abrir_loja(JanelasHud& janelas, std::string loja, std::string regiao, std::string aba,
                std::string nome) {
    Jogo& jogo = janelas.hud.jogo;
    const Valor com_quem = dic({{"loja", loja}});
    janelas.estado<Balcao>() = {std::move(loja),
                                std::move(regiao),
                                std::move(nome),
                                aba.empty() ? "comprar" : std::move(aba),
                                {},
                                {}};
    janelas.abrir("shop");
    if (!jogo.net || !jogo.missoes) return;
    // Counters without words and second visits are told by nothing else.
    jogo.evento("falar", com_quem);
    jogo.net->iniciar([](NetJogo& net, Valor quem) -> Tarefa<void> {
        co_await net.pedir("missao:falar", quem, {.calado = true});
    }(*jogo.net, com_quem));
}

void pedir_no_balcao(JanelasHud& janelas, std::string tipo, Valor dados,
                     std::function<void(const Valor&)> certo) {
    dados.por("loja", janelas.estado<Balcao>().loja);
    janelas.pedir("shop", std::move(tipo), std::move(dados), std::move(certo), {.dono = true});
}

bool balcao_ocupado(JanelasHud& janelas) {
    const bool sim = janelas.estado<Balcao>().gastando;
    if (sim) janelas.hud.jogo.negar("Um pedido de cada vez: o último ainda está sendo atendido.");
    return sim;
}

void gastar_no_balcao(JanelasHud& janelas, std::string tipo, Valor dados,
                      std::function<void(const Valor&)> certo) {
    if (balcao_ocupado(janelas)) return;
    janelas.estado<Balcao>().gastando = true;
    dados.por("loja", janelas.estado<Balcao>().loja);
    janelas.pedir("shop", std::move(tipo), std::move(dados),
                  [&janelas, certo = std::move(certo)](const Valor& r) {
                      janelas.estado<Balcao>().gastando = false;
                      if (r["erro"].eh_texto()) return janelas.hud.jogo.negar(r["erro"].texto());
                      if (certo) certo(r);
                  },
                  {.dono = true, .calado = true});
    janelas.render("shop");
}
