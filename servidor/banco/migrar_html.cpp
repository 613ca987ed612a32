/*
 * Repairs the data of a database that the earlier server filled: season names, positions and
 * money. `tudo` makes the table of marks and then runs four repairs in turn, while `tabelas`
 * stands apart and needs no mark, since its own conditions pass over rows already changed. A
 * repair looks for its mark, in `ajustes_mapa` or for the money in `dados_forcados`, and writes it
 * in the same transaction as its changes, so a failure leaves neither and the next start tries
 * again. `do_html` counts rows of `migracoes`, which must exist before `tudo` is called.
 */
#include "servidor/banco/migrar_html.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/migracoes.h"
#include "servidor/banco/textos_guardados.h"

namespace {

// The earlier server went through more steps to its tables than this one ever had.
constexpr int64_t PASSOS_DO_HTML = 20;

// Keys of the marks in the database. Under another name a repair would find no mark and run again,
// and money would be divided a second time.
constexpr const char *MAPA = "mapa2x", *VILA = "vila_rerez_costa", *TEMPORADAS = "temporadas",
                     *ECONOMIA = "economia-div100";
constexpr const char* MAPA_PEQUENO =
    "banco do mapa 1× (antes de 17/10): abra-o uma vez no servidor do HTML para levar as posições ao mapa 2×";

constexpr const char* VILA_VELHA = "REG_KAR_24";
// Each axis is compared alone, so this is a square: x from 3498 to 3678 and y from 2462 to 2642,
// edges included.
constexpr double VILA_X = 3588, VILA_Y = 2552, VILA_RAIO = 90;  // tiles
constexpr int INICIANTE = 10;

bool feito(Banco& banco, const char* nome) {
    return !banco.linha("SELECT nome FROM ajustes_mapa WHERE nome = ?", {nome}).nulo();
}
bool marcar(Banco& banco, const char* nome, const Valor& detalhe) {
    return banco.executar("INSERT INTO ajustes_mapa (nome, quando, detalhe) VALUES (?, ?, ?)",
                          {nome, Banco::agora(), detalhe});
}
bool marcar_economia(Banco& banco, const Valor& detalhe) {
    return banco.executar("INSERT INTO dados_forcados (id, quando, detalhe) VALUES (?, ?, ?)",
                          {ECONOMIA, Banco::agora(), detalhe});
}

int64_t contar(Banco& banco, const std::string& de) {
    return banco.valor("SELECT COUNT(*) FROM " + de).inteiro();
}

// Who has anything keeps at least one coin.
double dividir(const Valor& quanto, int divisor) {
    // What is no finite number becomes 0; zero and debts stay as they are. By 100, 250 gives 2.5
    // and so 3, while 30 gives 0.3, which rounds to 0 and is raised to 1.
    if (!JS::finito(quanto)) return 0;
    const double n = quanto.real();
    return n > 0 ? std::max(1.0, std::round(n / divisor)) : n;
}

}  // namespace

void MigrarHtml::tudo(Banco& banco) {
    banco.executar(
        "CREATE TABLE IF NOT EXISTS ajustes_mapa (nome TEXT PRIMARY KEY, quando INTEGER NOT NULL, detalhe "
        "TEXT)");
    temporadas(banco);
    mapa2x(banco);
    vila_rerez(banco);
    economia(banco);
}

bool MigrarHtml::do_html(Banco& banco) {
    // This server's own first steps have low numbers as well, so it is their count that tells: a
    // file with thirty steps below 1001 is the earlier server's, one with nine is not.
    return contar(banco, "migracoes WHERE versao < " + std::to_string(SO_NOSSAS)) >= PASSOS_DO_HTML;
}

void MigrarHtml::uma_vez(Banco& banco, const char* nome, const std::function<bool()>& f) {
    if (do_html(banco) && !feito(banco, nome))
        banco.transacao([&] { return f() && marcar(banco, nome, {}); });
}

// What this server's administrators edit is stored with the table from which they began (`semente`).
bool MigrarHtml::tabelas(Banco& banco) {
    if (!do_html(banco)) return true;
    const std::string dele = " WHERE origem = 'admin' AND semente IS NULL AND arquivo ";
    // Whom it made administrators are so here, too.
    const std::string admins = "json_extract(conteudo, '$.admins')";
    // The administrators' row goes first: once it has a `semente` it no longer fits `dele`, and
    // the second statement passes over it. The other way round it would be renamed and its
    // administrators lost to this server.
    return banco.executar("UPDATE dados_jogo SET semente = '{}', conteudo = json_object('admins', " + admins +
                          ")" + dele + "= 'servidor' AND json_valid(conteudo) AND " + admins +
                          " IS NOT NULL") &&
           banco.executar("UPDATE dados_jogo SET arquivo = 'html:' || arquivo" + dele + "NOT LIKE 'html:%'");
}

void MigrarHtml::temporadas(Banco& banco) {
    uma_vez(banco, TEMPORADAS, [&] {
        // Since then players of this server win theirs.
        const Valor desde = banco.valor("SELECT quando FROM ajustes_mapa WHERE nome = 'veiculos'");
        // `passe_jogador` comes last because the subquery reads it: were its `t1` already
        // `html:t1`, the rows of the other tables would find no partner. Without the mark
        // `veiculos` the limit is now, so what was created before this moment is renamed.
        for (const char* t : {"passe_resgates", "passe_missoes", "passe_atividade", "passe_compras",
                              "passe_historico", "passe_jogador"})
            if (!banco.executar("UPDATE " + std::string(t) +
                                    " SET temporada = 'html:' || temporada WHERE (persId, temporada) IN "
                                    "(SELECT persId, temporada FROM passe_jogador WHERE criado < ?)",
                                {desde.inteiro(Banco::agora())}))
                return false;
        return true;
    });
}

void MigrarHtml::mapa2x(Banco& banco) {
    if (!JS::v(dados().obter("world")["mapa2x"]) || feito(banco, MAPA)) return;
    const bool vazio =
        contar(banco, "personagens") + contar(banco, "fazendas") + contar(banco, "chao_itens") == 0;
    if (vazio || !do_html(banco)) {
        // Marked at once: characters created later would otherwise make an empty file of the
        // earlier server look like one with positions on the small map.
        marcar(banco, MAPA, "banco novo: nada para levar");
        return;
    }
    banco.registrar(MAPA, {}, {}, std::string("ATENÇÃO: ") + MAPA_PEQUENO);
    std::fprintf(stderr, "[mapa2x] %s\n", MAPA_PEQUENO);
}

Valor MigrarHtml::vila_rerez(Banco& banco) {
    const Valor cidades = dados().obter("world")["net"]["towns"];
    const Valor nova = cidades[dados().obter("game")["faccoes"]["lista"]["rerez"]["nascer"].vista()];
    if (!nova.eh_lista() || cidades.tem(VILA_VELHA) || feito(banco, VILA)) return {};
    const double tile = JS::ou(dados().obter("world")["tileSize"], 32);

    const std::string rerez = "apagado = 0 AND faccao = 'rerez' COLLATE NOCASE";
    const Valor contas = dic({{"vistos", contar(banco, "personagens WHERE " + rerez)}});
    const bool ok = banco.transacao([&] {
        const auto movidos = mudar_textos(
            banco, "personagens", "dados",
            rerez + " AND dados IS NOT NULL AND COALESCE(nivel, 1) <= " + std::to_string(INICIANTE),
            [&](std::string& texto) {
                // `onde` shares its content with `registro`, so the new coordinates are in the
                // text written below. Positions are stored as tiles times `tileSize`: with tiles
                // of 32, x 114816 is tile 3588.
                const Valor registro = json_ou_nulo(texto), onde = registro["position"];
                if (!JS::finito(onde["x"]) || !JS::finito(onde["y"]) ||
                    std::abs(onde["x"].real() / tile - VILA_X) > VILA_RAIO ||
                    std::abs(onde["y"].real() / tile - VILA_Y) > VILA_RAIO)
                    return false;
                onde.por("x", nova[0].real() * tile);
                onde.por("y", nova[1].real() * tile);
                texto = escrever_json(registro);
                return true;
            });
        contas.por("movidos", movidos.value_or(0));
        return movidos && marcar(banco, VILA, contas);
    });
    if (!ok) return {};
    banco.registrar("vila_rerez", {}, {},
                    frase("tutorial de Rerez: %d de %d personagens foram para a vila nova", contas["movidos"],
                          contas["vistos"]));
    return contas;
}

Valor MigrarHtml::economia(Banco& banco, int divisor) {
    if (!banco.linha("SELECT id FROM dados_forcados WHERE id = ?", {ECONOMIA}).nulo()) return {};
    if (!do_html(banco)) {
        marcar_economia(banco, "banco novo: já nasceu com a economia atual");
        return {};
    }
    double antes = 0, depois = 0;
    const auto do_personagem = [&](std::string& texto) {
        const Valor registro = json_ou_nulo(texto), ch = registro["character"];
        const Valor bolsa = ch["currency"]["bronze"], guardado = ch["bank"];
        const double tinha =
            (JS::finito(bolsa) ? bolsa.real() : 0) + (JS::finito(guardado) ? guardado.real() : 0);
        if (!ch.eh_dic() || tinha == 0) return false;
        antes += tinha;
        ch.dic_em("currency").por("bronze", dividir(bolsa, divisor));
        if (guardado.eh_numero()) ch.por("bank", dividir(guardado, divisor));
        // Read back after the change, so the sum includes the rounding: a purse of 250 and 30 in
        // the bank add 280 to `antes` and 4 to `depois`.
        depois += ch["currency"]["bronze"].real() + ch["bank"].real();
        texto = escrever_json(registro);
        return true;
    };

    // `conta` is the key in the report, and `alem_disso` is added to the WHERE: of the letters,
    // only those not yet collected are divided.
    struct Coluna {
        const char *conta, *tabela, *coluna, *alem_disso;
    };
    constexpr Coluna COLUNAS[] = {{"leilao", "leilao", "precoUnit", ""},
                                  {"caixa", "leilao_caixa", "bronze", ""},
                                  {"fazendaLotes", "fazenda_lotes", "minimo", ""},
                                  {"fazendaLances", "fazenda_lances", "valor", ""},
                                  {"cartas", "correio", "ouro", " AND retirada = 0"}};
    const Valor contas = dic(), tabelas = banco.tabelas();
    // All of it or nothing: money that was divided halfway could never be told apart again.
    const bool ok = banco.transacao([&] {
        const auto personagens =
            mudar_textos(banco, "personagens", "dados", "dados IS NOT NULL", do_personagem);
        if (!personagens) return false;
        contas.por("personagens", *personagens);
        contas.por("ouroAntes", antes);
        contas.por("ouroDepois", depois);
        for (const Coluna& c : COLUNAS) {
            const std::string coluna = c.coluna;
            // The factor 1.0 keeps SQLite from dividing in whole numbers: 150 / 100 would be 1,
            // but 1.5 rounds to 2. At least 1 is left, as in `dividir`.
            if (tabelas.tem(c.tabela) &&
                !banco.executar("UPDATE " + std::string(c.tabela) + " SET " + coluna + " = MAX(1, ROUND(" +
                                    coluna + " * 1.0 / ?)) WHERE " + coluna + " > 0" + c.alem_disso,
                                {divisor}))
                return false;
            // `mudancas` speaks of the statement just run, so it is read before the next one. A
            // table that the file lacks counts 0.
            contas.por(c.conta, tabelas.tem(c.tabela) ? banco.mudancas() : 0);
        }
        return marcar_economia(banco, contas);
    });
    if (!ok) return {};
    banco.registrar("economia:div100", {}, {}, escrever_json(contas));
    return contas;
}
