/*
 * Turns a prize of the season into what one hero can really receive, and puts it on him. A prize
 * is first split into parts that suit him; the parts are tried against a copy of his bag and
 * against his purse, and his character changes after all of them have passed. Diamonds are added
 * up for the caller to credit. The claims stored in `passe_resgates` are read here too, and the
 * season's blessings are rebuilt from them.
 */
#include "servidor/jogo/passe/premios_do_passe.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/passe/regras_shopping.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

// Gold for a repeated skin or pet when the table `passe` sets no `compensacaoRepetido`.
constexpr double OURO_DO_REPETIDO = 250;

// `abencoar` puts this mark on its buffs, which tells them from the others in `buffsServidor`.
bool do_passe(const Valor& buff) { return JS::v(buff["passe"]); }

bool ha_titulo(std::string_view titulo) {
    const Valor todas = dados().obter("achievements")["conquistas"];
    return std::ranges::any_of(todas.elementos(),
                               [&](const Valor& c) { return c["titulo"].vista() == titulo; });
}

}  // namespace

// One thing to give, once bundles are opened. `id` holds the item or the title and is empty for
// the rest; `qtd` stays 1 for titles and blessings.
struct PremiosDoPasse::Parte {
    enum class Que : uint8_t { Item, Ouro, Diamante, Titulo, Bencao } que;
    std::string id;
    double qtd = 1;
};

Valor PremiosDoPasse::premio(const Lugar& onde) {
    const Valor niveis = dados().obter("passe")["niveis"];
    // Levels are found by their `n`, not by their place in the list, so the table may be in any
    // order.
    for (const Valor& n : niveis.elementos())
        if (n["n"].inteiro() == onde.first) return n[onde.second];
    return {};
}

// Of clothes and pets nobody needs two: he gets gold instead.
void PremiosDoPasse::separar(const Valor& p, const Valor& ch, std::vector<Parte>& partes) {
    using enum Parte::Que;
    // A bundle may hold other bundles. Its own type and quantity are not read: a bundle with `qtd`
    // 2 around 100 gold gives 100.
    if (p["conteudo"].eh_lista()) {
        for (const Valor& dentro : p["conteudo"].elementos()) separar(dentro, ch, partes);
        return;
    }
    const std::string_view tipo = p["tipo"].vista();
    const double qtd = JS::ou(p["qtd"], 1.0);
    if (tipo == "ouro") return partes.push_back({Ouro, "", qtd});
    if (tipo == "diamante") return partes.push_back({Diamante, "", qtd});
    if (tipo == "titulo") {
        // A title that no achievement has makes no part, so a prize of that title alone ends up
        // empty and is refused.
        const std::string titulo = JS::texto(JS::ou(p["titulo"], p["nome"]));
        if (ha_titulo(titulo)) partes.push_back({Titulo, titulo});
        return;
    }
    // `dar` does nothing more with this part. It keeps the prize from counting as empty, so that
    // it can be claimed; the buff comes from `abencoar`, which works from the claims.
    if (tipo == "bencao") {
        if (JS::v(p["efeito"])) partes.push_back({Bencao, ""});
        return;
    }
    std::string item = JS::texto(p["item"]);
    if (tipo == "skin") {
        // A skin has one item for each group of heroes, and `corpo` serves the groups that are not
        // listed.
        const Valor& todos = p["itensPorGrupo"];
        item = JS::texto(JS::ou(todos[RegrasShopping::grupo_de(ch)], todos["corpo"]));
    }
    if (!RegrasItens::def(item).eh_dic()) return;
    const bool um_so = tipo == "skin" || tipo == "pet";
    // With no amount in the table, a hero who already has the pet gets 250 gold for it. Otherwise
    // he gets one, whatever quantity the prize names.
    if (um_so && RegrasShopping::tem(ch, item))
        partes.push_back(
            {Ouro, "", JS::nz(dados().obter("passe")["compensacaoRepetido"], OURO_DO_REPETIDO).real()});
    else
        partes.push_back({Item, item, um_so ? 1 : qtd});
}

std::string PremiosDoPasse::dar(const Valor& ch, const Valor& premio, bool so_dele, int64_t& diamantes) {
    using enum Parte::Que;
    std::vector<Parte> partes;
    separar(premio, ch, partes);
    if (partes.empty()) return "Esse prêmio não tem nada para você.";
    const auto passa_adiante = [this](const Parte& p) {
        return p.que == Ouro || p.que == Diamante || (p.que == Item && !s_.social->proibido(Valor(p.id)));
    };
    // The gold that replaces a repeated skin or pet goes away here as well, since by now it is
    // gold like any other.
    if (so_dele) std::erase_if(partes, passa_adiante);
    if (partes.empty()) return JA_VEIO;

    // Items go into a copy, one after the other, so each finds the room that the earlier ones
    // left. A refusal drops the copy and the hero stays as he was.
    const Valor bolsa = ch.lista_em("inventory").clonar();
    double ouro = 0;
    for (const Parte& p : partes) {
        if (p.que == Ouro) ouro += p.qtd;
        if (p.que == Item && RegrasItens::por(bolsa, p.id, p.qtd) < p.qtd) return CHEIA;
    }
    // Gold is checked as one sum: 1000 from a bundle and 250 for a repeated pet must fit as 1250.
    if (ouro > cabe_no_bolso(ch)) return "Você não consegue carregar mais ouro.";

    ch.por("inventory", bolsa);
    if (ouro > 0) RegrasItens::receber(ch, ouro);
    for (const Parte& p : partes) {
        // Added to what the caller already has, so one counter can run through several prizes. A
        // refused prize leaves it untouched.
        if (p.que == Diamante) diamantes += static_cast<int64_t>(p.qtd);
        if (p.que == Titulo) s_.progresso->dar_titulo(ch, p.id);
    }
    return {};
}

// The fixed order matters to `abencoar`, which compares lists of blessings built from these
// claims.
std::vector<PremiosDoPasse::Lugar> PremiosDoPasse::resgatados(int64_t quem, const std::string& temporada) {
    std::vector<Lugar> r;
    const auto linhas = s_.banco.linhas(
        "SELECT nivel, trilha FROM passe_resgates WHERE persId = ? AND temporada = ? ORDER BY nivel, trilha",
        {quem, temporada});
    for (const Valor& l : linhas) r.emplace_back(l["nivel"].inteiro(), l["trilha"].texto());
    return r;
}

int64_t PremiosDoPasse::vezes(int64_t conta, const std::string& temporada, const Lugar& onde) {
    return s_.banco
        .valor(
            "SELECT COUNT(*) FROM personagens AS p JOIN passe_resgates AS r ON r.persId = p.id "
            "WHERE p.contaId = ? AND r.temporada = ? AND r.nivel = ? AND r.trilha = ?",
            {conta, temporada, onde.first, onde.second})
        .inteiro();
}

// The whole set is built anew from the claims. Once `ate` has passed no blessing is built, and the
// old ones are taken away by the same exchange.
bool PremiosDoPasse::abencoar(const Valor& ch, const std::vector<Lugar>& resgatados, double ate) {
    const Valor novas = lista(), velhas = lista();
    for (const Lugar& onde : resgatados)
        if (const Valor p = premio(onde); JS::v(p["efeito"]) && ate > JS::agora())
            novas.juntar(dic({{"nome", p["nome"]},
                              {"bonus", p["efeito"]["bonus"]},
                              {"value", JS::ou(p["efeito"]["valor"], 1.0)},
                              {"until", ate},
                              {"passe", true},
                              {"icon", p["icone"]}}));
    for (const Valor& b : ch["buffsServidor"].elementos())
        if (do_passe(b)) velhas.juntar(b);
    // The same blessings in the same order leave the hero untouched, so this can be called again
    // at no cost to him.
    if (novas == velhas) return false;
    RegrasCombate::trocar_buffs(ch, do_passe, novas);
    return true;
}
