/*
 * Repairs stored data that a change of the game has left behind. One pass replaces retired item
 * ids in the characters' records, in the mail and in the item tables, within a single transaction.
 * The other takes one hero, gathers what proves his vehicles and boats from the log, from paid
 * quests and, for an old record, from what he rides, then puts the completed lists into his live
 * record and tells him. The constructor prepares the index that the log query names and the date
 * that tells old records from new.
 */
#include "servidor/ficha/reparos_servidor.h"

#include <algorithm>
#include <cstdio>
#include <set>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/tabelas.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/textos_guardados.h"
#include "servidor/rede/rede_servidor.h"

namespace {

constexpr double AVISO_S = 3;  // the player's world stands by then
// Credited for a boat objective of a quest that names no `alvo`.
constexpr std::string_view BARCO_DE_MISSAO = "ITM_PERGAMINHO_BARCO_v01";
// Each has a column `itemId`; a table that this database lacks is passed over.
constexpr const char* COM_ITEM[] = {"personagem_itens", "leilao",         "leilao_caixa", "leilao_vendas",
                                    "guilda_bau",       "guilda_bau_faz", "chao_itens"};

// The rows that the search for earned vehicles reads, by the hero's name: it begins the text.
constexpr const char* SO_VEICULOS = "tipo IN ('veiculo:aprender', 'obra:entregar')";

using Pares = std::vector<std::pair<std::string, std::string>>;

// All or nothing: one new item that the tables don't know empties the whole list, so that no
// stored thing becomes an unknown one. Keys that begin with `_` and values that aren't text are no
// pairs.
Pares itens_trocados() {
    Pares r;
    const Valor trocas = dados().obter("game")["itensTrocados"], itens = dados().obter("items")["items"];
    for (const auto& [velho, novo] : trocas.itens()) {
        if (velho.starts_with('_') || !novo.eh_texto()) continue;
        if (!itens.tem(novo.vista())) {
            std::fprintf(stderr, "[itensTrocados] %s → %s: o item novo não existe; nada trocado\n",
                         std::string(velho).c_str(), novo.texto().c_str());
            return {};
        }
        r.emplace_back(velho, novo.vista());
    }
    return r;
}

// One pair after the other, so that a thing replaced twice arrives at the last one.
bool trocar_no_texto(std::string& texto, const Pares& trocas) {
    bool mudou = false;
    for (const auto& [velho, novo] : trocas) {
        // The quotes belong to the search, so that it meets whole strings: a pair for `ITM_A`
        // leaves "ITM_AB" alone.
        const std::string de = '"' + velho + '"', para = '"' + novo + '"';
        // The search goes on behind what was just put in; otherwise a pair that names the same id
        // twice would never end.
        for (size_t i = 0; (i = texto.find(de, i)) != texto.npos; i += para.size(), mudou = true)
            texto.replace(i, de.size(), para);
    }
    return mudou;
}

// The boat type in "… 40 materiais em barco pesqueiro — PRONTO"; empty for anything else that was built.
std::string_view barco_pronto(std::string_view obra) {
    constexpr std::string_view ANTES = " materiais em barco ", FIM = " — PRONTO";
    if (!obra.ends_with(FIM)) return {};
    obra.remove_suffix(FIM.size());
    const size_t i = obra.rfind(ANTES);
    if (i == obra.npos) return {};
    obra.remove_prefix(i + ANTES.size());
    // A type is a single word: "pesqueiro" is given back, a rest with a space in it counts as no
    // boat.
    return obra.find(' ') == obra.npos ? obra : std::string_view();
}

}  // namespace

// The vehicles, or the boats, of one hero.
struct ReparosServidor::Posses {
    // The ids that the tables know; `ganhou` lets in no others.
    std::set<std::string, std::less<>> conhecidos;
    // `tem` becomes the hero's whole list, `faltam` holds just what was added to it.
    Valor tem, faltam = lista();

    // Copies his list into a new one without its duplicates. An id that he already has stays even
    // if the tables no longer know it.
    Posses(const Valor& dele, std::set<std::string, std::less<>> todos)
        : conhecidos(std::move(todos)), tem(lista()) {
        for (const Valor& id : dele.elementos()) por(tem, id);
    }
    void ganhou(const Valor& id) {
        // The order matters: `por` adds the id to `tem` as it answers, so it must come last, and a
        // second proof of the same vehicle finds it there and reports nothing.
        if (id.eh_texto() && conhecidos.contains(id.vista()) && por(tem, id)) faltam.juntar(id);
    }

  private:
    static bool por(const Valor& em, const Valor& id) {
        return std::ranges::find(em.elementos(), id) == em.elementos().end() && em.juntar(id);
    }
};

ReparosServidor::ReparosServidor(Banco& banco, RedeServidor& rede) : banco_(banco), rede_(rede) {
    // The log grows for years and is read at each entry. No step of the migrations, since a database of the
    // earlier server runs none of them.
    banco_.executar("CREATE INDEX IF NOT EXISTS registros_veiculos ON registros (detalhe) WHERE " +
                    std::string(SO_VEICULOS));
    // The first start leaves its date here and later ones ignore theirs, so `desde_` stays the
    // same from one start to the next.
    banco_.executar("INSERT OR IGNORE INTO ajustes_mapa (nome, quando) VALUES ('veiculos', ?)",
                    {Banco::agora()});
    desde_ = banco_.valor("SELECT quando FROM ajustes_mapa WHERE nome = 'veiculos'").inteiro();
}

Valor ReparosServidor::trocar_itens_antigos() {
    const Pares trocas = itens_trocados();
    if (trocas.empty()) return {};
    const Valor contas = dic(), tabelas = banco_.tabelas();
    const auto contar = [&](const char* chave, int64_t n) {
        // Zeros are left out, so that an empty `contas` means that no row changed.
        if (n > 0) contas.por(chave, contas[chave].inteiro() + n);
    };
    const auto nos_textos = [&](std::string& texto) { return trocar_no_texto(texto, trocas); };
    const bool ok = banco_.transacao([&] {
        const auto fichas =
            mudar_textos(banco_, "personagens", "dados", "instr(dados, 'ITM_') > 0", nos_textos);
        const auto cartas = mudar_textos(banco_, "correio", "anexos", "anexos IS NOT NULL", nos_textos);
        if (!fichas || !cartas) return false;
        contar("personagens", *fichas);
        contar("correio", *cartas);
        for (const char* tabela : COM_ITEM) {
            if (!tabelas.tem(tabela)) continue;
            // Pair after pair in the same order as in the texts: with A → B and B → C, a row with
            // A ends at C in both places.
            for (const auto& [velho, novo] : trocas) {
                if (!banco_.executar("UPDATE " + std::string(tabela) + " SET itemId = ? WHERE itemId = ?",
                                     {novo, velho}))
                    return false;
                // Added up over the pairs, so a row that was replaced twice counts twice.
                contar(tabela, banco_.mudancas());
            }
        }
        return true;
    });
    if (!ok) return {};
    if (!contas.vazio()) {
        const std::string texto = escrever_json(contas);
        banco_.registrar("itens:trocados", {}, {}, texto);
        std::printf("[itensTrocados] itens antigos trocados pelos novos: %s\n", texto.c_str());
    }
    return contas;
}

// Of his account only: with one that ends its heroes' names are free.
void ReparosServidor::ler_registros(const Conexao::Ref& cx, Posses& veiculos, Posses& barcos) {
    // Texts from "Lia: " up to, but not with, "Lia:!", the next possible one after all that begin so.
    const std::string comeco = cx->pers->nome + ": ", fim = cx->pers->nome + ":!";
    const Valor navios = dados().obter("items")["ships"];
    for (const Valor& l :
         banco_.linhas("SELECT tipo, detalhe FROM registros INDEXED BY registros_veiculos WHERE " +
                           std::string(SO_VEICULOS) + " AND detalhe >= ? AND detalhe < ? AND contaId = ?",
                       {comeco, fim, cx->conta_id()})) {
        // The range in the query lets through only texts that begin with `comeco`, so the cut
        // can't start beyond the end.
        const std::string_view resto = l["detalhe"].vista().substr(comeco.size());
        if (l["tipo"].vista() == "veiculo:aprender") {
            veiculos.ganhou(texto::aparado(resto));
        } else if (const std::string_view tipo = barco_pronto(resto); !tipo.empty()) {
            // The log names a type and no id, so each ship whose `tipo3` matches is credited.
            for (const auto& [id, navio] : navios.itens())
                if (navio["tipo3"].vista() == tipo) barcos.ganhou(id);
        }
    }
}

Valor ReparosServidor::reparo_veiculos(const Conexao::Ref& cx) {
    if (!cx->pers || !cx->ch.eh_dic()) return {};
    const Valor& ch = cx->ch;
    std::set<std::string, std::less<>> todos_veiculos, todos_barcos;
    for (const Valor& v : dados().obter("game")["vehicles"].elementos())
        todos_veiculos.insert(v["id"].texto());
    for (const auto& [id, navio] : dados().obter("items")["ships"].itens()) todos_barcos.emplace(id);
    todos_veiculos.erase("personagem");  // on foot
    Posses veiculos(ch["veiculos"], std::move(todos_veiculos));
    Posses barcos(ch["barcosFeitos"], std::move(todos_barcos));

    ler_registros(cx, veiculos, barcos);
    const Valor missoes = dados().obter("quests")["quests"];
    for (const Valor& q : missoes.elementos()) {
        // A quest proves its boats once it is paid; its stages are then not looked at one by one.
        if (!JS::v(ch["missoesSrv"]["pagas"][q["id"].vista()])) continue;
        for (const Valor& etapa : q["etapas"].elementos())
            for (const Valor& o : etapa["objetivos"].elementos())
                if (o["t"].vista() == "barco") barcos.ganhou(JS::ou(o["alvo"], BARCO_DE_MISSAO));
    }
    if (cx->pers->atualizado < desde_) {
        // What he doesn't have comes as null here, and `ganhou` passes over whatever isn't text.
        barcos.ganhou(ch["ship"]["type"]);
        veiculos.ganhou(ch["vehicle"]);
        veiculos.ganhou(ch["veicEstacionado"]["vid"]);
    }
    // Duplicates that the copying dropped are no reason to touch the record.
    if (veiculos.faltam.vazio() && barcos.faltam.vazio()) return {};

    ch.por("veiculos", veiculos.tem);
    ch.por("barcosFeitos", barcos.tem);
    const Valor achados = dic({{"veiculos", veiculos.faltam}, {"barcos", barcos.faltam}});
    avisar(cx, achados);
    return achados;
}

void ReparosServidor::avisar(const Conexao::Ref& cx, const Valor& achados) {
    std::string ids, nomes;
    const Valor itens = dados().obter("items")["items"];
    for (const char* quais : {"veiculos", "barcos"})
        for (const Valor& id : achados[quais].elementos()) {
            // The name is sought among the vehicles, then among the items; failing both, the id
            // itself is shown.
            const Valor nome = tabelas::veiculo(id.vista())["name"];
            const char* virgula = ids.empty() ? "" : ", ";
            ids += virgula + id.texto();
            nomes += virgula + JS::texto(JS::ou(JS::ou(nome, itens[id.vista()]["name"]), id));
        }
    // The log gets the ids, which stay searchable, and the player gets the names.
    banco_.registrar("veiculo:reparo", cx->conta_id(), {},
                     frase("%s: voltou para a janela de Veículos — %s", cx->pers->nome, ids));
    const Valor aviso =
        dic({{"texto", frase("Seus veículos voltaram para a janela de Veículos (V): %s.", nomes)}});
    // The task takes the connection's id rather than the connection, since the player may have
    // left by then.
    laco().depois(vida_, AVISO_S, [this, id = cx->id, aviso] { rede_.avisar(id, "aviso", aviso); });
}
