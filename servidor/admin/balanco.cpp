/*
 * Serves the administrators' commands that read, change and undo values in the game's tables. A
 * change is a table, a path and a new value; edits of one value, by a rule or of a shop pass the
 * checks of publicar, and mudar then reads the old values and folds the new ones into one patch
 * per table. gravar publishes the patches and stores the old values as JSON in balanco_historico,
 * within one transaction. Undoing sends those stored values through mudar again, so it writes a
 * history row too. editar starts from finished patches and works out the old values itself.
 */
#include "servidor/admin/balanco.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/valores/json.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/balanco_linhas.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/banco/banco.h"
#include "servidor/rede/resultado.h"

namespace {

// The refusal in publicar spells out the first of these numbers, so the two have to change
// together. EXEMPLOS caps only the samples shown to the administrator, not what is changed.
constexpr size_t MUDANCAS_MAX = 30000, EXEMPLOS = 10;
constexpr size_t PASSOS_MAX = 8, TEXTO_MAX = 200, LISTA_MAX = 400, NA_LISTA_MAX = 80;
constexpr size_t TITULO_MAX = 160;
// A patch is merged key by key; a dictionary with this key instead puts its value in place of all
// that stood there.
constexpr const char* TROCA = "$replace";
// Stored titles carry this text and historico knows an undo by it: with another text here, older
// undos would no longer be marked.
constexpr const char* VOLTA = "desfazer #";  // so begins the title of what an undo wrote
constexpr double NUMERO_MAX = 1e9, COM_CENTESIMOS_ATE = 100;

// `inverso` holds what em_json wrote. `lote` is null unless the change came with a batch mark, and
// rows that share one are undone together. Ids only grow, which previa_de_desfazer needs to tell
// later changes from earlier ones.
constexpr const char* CRIAR_HISTORICO =
    "CREATE TABLE IF NOT EXISTS balanco_historico (id INTEGER PRIMARY KEY AUTOINCREMENT, "
    "quando INTEGER NOT NULL, autor TEXT, titulo TEXT, qtd INTEGER, inverso TEXT NOT NULL, lote TEXT, "
    "desfeito INTEGER NOT NULL DEFAULT 0)";

bool numero_valido(const Valor& v) { return JS::finito(v) && std::abs(v.real()) <= NUMERO_MAX; }

// Null passes because it takes a key away. Lists may hold nothing but short texts, and a
// dictionary is refused, so the desk can't put whole records in place.
bool valor_valido(const Valor& v) {
    if (v.nulo() || numero_valido(v)) return true;
    if (v.eh_texto()) return texto::tamanho(v.vista()) <= TEXTO_MAX;
    const auto todos = v.elementos();
    return v.eh_lista() && todos.size() <= LISTA_MAX &&
           std::all_of(todos.begin(), todos.end(), [](const Valor& t) {
               return t.eh_texto() && texto::tamanho(t.vista()) <= NA_LISTA_MAX;
           });
}

// Follows a path from the table's root; an empty path gives the table itself. A list is entered
// only by a number: a text step there gives null, even "0".
Valor em(const Valor& tabela, const Balanco::Caminho& caminho) {
    Valor v = tabela;
    for (const Valor& passo : caminho)
        v = !v.eh_lista() ? v[JS::texto(passo)] : passo.eh_numero() ? v[passo.inteiro()] : Valor();
    return v;
}

// For somebody who reads: "Goblin Verde · hp".
std::string nome_de(const Valor& tabela, const Balanco::Caminho& caminho) {
    if (caminho.empty()) return "a tabela inteira";
    std::string dono = JS::texto(caminho.front());
    // Looks at the records along the path, without the last step, and lets the deepest one with a
    // name win. The first key stands in when none has a name.
    for (size_t i = 1; i < caminho.size(); ++i) {
        const Valor aqui = em(tabela, {caminho.begin(), caminho.begin() + static_cast<ptrdiff_t>(i)});
        if (const Valor& nome = JS::ou(aqui["name"], aqui["nome"]); JS::v(nome)) dono = JS::texto(nome);
    }
    const std::string campo = JS::texto(caminho.back());
    // A path of one step has the same owner and field, and is told once.
    return dono == campo ? campo : dono + " · " + campo;
}

double dentro(const std::string& campo, double v) {
    const auto [minimo, maximo] = balanco::limites(campo);
    return std::clamp(v, minimo, maximo);
}

double centesimos(double v) { return std::round(v * 100) / 100; }

// The new value of one number under a rule.
double aplicar(const std::string& op, double antes, double valor, const std::string& campo) {
    // Whatever is neither "mult" nor "soma" sets the value, so callers check the rule first.
    const double v = op == "mult" ? antes * valor : op == "soma" ? antes + valor : valor;
    // Only a number that had a fraction keeps one, and only below 100: 1.5 × 1.2 gives 1.8, but 12
    // × 1.2 = 14.4 becomes 14 and 99.5 × 1.2 = 119.4 becomes 119. The field's limits come last,
    // after the rounding.
    const bool fino = std::abs(v) < COM_CENTESIMOS_ATE && std::floor(antes) != antes;
    return dentro(campo, fino ? centesimos(v) : std::round(v));
}

// de_json reads the same three keys back, also from rows stored long ago. Steps keep their kind,
// since em needs numbers for lists.
Valor em_json(const std::vector<Balanco::Mudanca>& mudancas) {
    const Valor r = lista();
    for (const Balanco::Mudanca& m : mudancas) {
        const Valor caminho = lista();
        for (const Valor& passo : m.caminho) caminho.juntar(passo);
        r.juntar(dic({{"arq", m.arquivo}, {"caminho", caminho}, {"valor", m.valor}}));
    }
    return r;
}

std::vector<Balanco::Mudanca> de_json(const Valor& v) {
    std::vector<Balanco::Mudanca> r;
    for (const Valor& m : v.elementos()) {
        const auto passos = m["caminho"].elementos();
        r.push_back({m["arq"].texto(), {passos.begin(), passos.end()}, m["valor"]});
    }
    return r;
}

// A patch that takes records out of a list, or adds some: then all of it has to come back.
bool muda_lista(const Valor& antes, const Valor& remendo) {
    // Patch keys are texts, so an index is turned back into a number before looking. With three
    // records, key "1" changes one in place, while key "5" finds nothing there and counts as
    // adding.
    return antes.eh_lista() && std::ranges::any_of(remendo.itens(), [&](const Valor::Item& i) {
               return i.valor.nulo() || antes[Valor(JS::num(i.chave())).inteiro()].nulo();
           });
}

// What stood where a patch changes something.
void ler_antes(const std::string& arquivo, const Valor& antes, const Valor& remendo,
               const Balanco::Caminho& caminho, std::vector<Balanco::Mudanca>& r) {
    // Goes down only while both the patch and the present value have parts. For a goblin with hp
    // 30, the patch {"goblin": {"hp": 50}} notes 30 at goblin, hp and leaves its other fields out,
    // so undoing won't touch them.
    const bool por_partes = remendo.eh_dic() && !remendo.tem(TROCA) && (antes.eh_dic() || antes.eh_lista()) &&
                            !muda_lista(antes, remendo);
    if (!por_partes) {
        // Where nothing stood, `antes` is null, and undoing then takes the new key away again.
        r.push_back({arquivo, caminho, antes});
        return;
    }
    for (const auto& [chave, parte] : remendo.itens()) {
        Balanco::Caminho dentro = caminho;
        // An index has to become a number here, or em would find nothing in the list, both now and
        // when the change is undone.
        dentro.push_back(antes.eh_lista() ? Valor(Valor(JS::num(chave)).inteiro()) : Valor(chave));
        ler_antes(arquivo, em(antes, {dentro.back()}), parte, dentro, r);
    }
}

// A place in a table and all places round it, as texts that can be compared.
std::vector<std::string> marcas(const Balanco::Mudanca& m) {
    // From the widest to the place itself: table "items" with the path shops, a gives "items",
    // "items\nshops" and "items\nshops\na". previa_de_desfazer counts on the last one being the
    // place.
    std::vector<std::string> r = {m.arquivo};
    for (const Valor& passo : m.caminho) r.push_back(r.back() + "\n" + JS::texto(passo));
    return r;
}

}  // namespace

Balanco::Caminho Balanco::Linha::caminho(const std::string& campo) const {
    for (const auto& [nome, resto] : campos) {
        if (nome != campo) continue;
        // The path starts at the table's root, as em and mudar expect it.
        Caminho r = base;
        r.insert(r.end(), resto.begin(), resto.end());
        return r;
    }
    return {};
}

Balanco::Balanco(AdminServidor& admin, Banco& banco, DadosBanco& dados_banco)
    : admin_(admin), banco_(banco), dados_banco_(dados_banco) {
    banco.executar(CRIAR_HISTORICO);
    using Cx = const Conexao::Ref&;
    // The commands hold `this`, so the desk has to live as long as they can be called.
    admin.comando("admin:bal:ler", [this](Cx, const Valor& m) { return ler(m); });
    admin.comando("admin:bal:um", [this](Cx cx, const Valor& m) { return um(cx, m); });
    admin.comando("admin:bal:massa", [this](Cx cx, const Valor& m) { return massa(cx, m); });
    admin.comando("admin:bal:loja", [this](Cx cx, const Valor& m) { return loja(cx, m); });
    admin.comando("admin:bal:historico", [this](Cx, const Valor&) { return historico(); });
    admin.comando("admin:bal:desfazer", [this](Cx cx, const Valor& m) { return desfazer(cx, m); });
}

Valor Balanco::remendo(const std::vector<Mudanca>& mudancas) {
    const Valor r = dic();
    for (const Mudanca& m : mudancas) {
        // An empty path means the whole table, so that one value is the patch and the other
        // changes don't matter.
        if (m.caminho.empty()) return dic({{TROCA, m.valor}});
        Valor no = r;
        for (size_t i = 0; i + 1 < m.caminho.size(); ++i) {
            const std::string passo = JS::texto(m.caminho[i]);
            // A step that is missing, a plain value or a whole replacement gives way to an empty
            // dictionary, so a later change further down drops an earlier one of its parent. `no`
            // shares its contents with `r`: filling it fills the patch.
            if (!no[passo].eh_dic() || no[passo].tem(TROCA)) no.por(passo, dic());
            no = no[passo];
        }
        // Lists and dictionaries are wrapped to replace the old ones. Merged, a shorter list would
        // leave the old tail standing.
        no.por(JS::texto(m.caminho.back()),
               m.valor.eh_lista() || m.valor.eh_dic() ? dic({{TROCA, m.valor}}) : m.valor);
    }
    return r;
}

// Undoing doesn't come through here but calls mudar itself: what it brings back may be a whole
// record, which valor_valido refuses.
Valor Balanco::publicar(const Conexao::Ref& cx, const std::vector<Mudanca>& mudancas,
                        const std::string& titulo, const std::string& lote) {
    if (mudancas.size() > MUDANCAS_MAX) return recusa("Muitas mudanças de uma vez (máximo 30.000).");
    for (const Mudanca& m : mudancas) {
        // An empty path is refused because remendo would make it replace the entire table.
        if (!balanco::editavel(m.arquivo) || m.caminho.empty() || m.caminho.size() > PASSOS_MAX)
            return recusa("Mudança inválida.");
        if (!valor_valido(m.valor)) return recusa("Valor inválido.");
    }
    return mudar(cx, mudancas, titulo, lote);
}

Valor Balanco::mudar(const Conexao::Ref& cx, const std::vector<Mudanca>& mudancas, const std::string& titulo,
                     const std::string& lote) {
    if (mudancas.empty()) return recusa("Nada para mudar.");
    std::vector<std::string> arquivos;
    std::map<std::string, std::vector<Mudanca>> por_arquivo;
    std::vector<Mudanca> inverso;
    for (const Mudanca& m : mudancas) {
        // Old values are read before anything is published, so the inverse shows the tables as
        // they were before the whole batch. A missing key is noted as null.
        inverso.push_back({m.arquivo, m.caminho, em(dados().obter(m.arquivo), m.caminho)});
        // Keeps the tables in the order they were first named; the map alone would sort them.
        if (!por_arquivo.contains(m.arquivo)) arquivos.push_back(m.arquivo);
        por_arquivo[m.arquivo].push_back(m);
    }
    const Valor remendos = dic();
    std::string nomes;
    for (const std::string& arquivo : arquivos) {
        remendos.por(arquivo, remendo(por_arquivo[arquivo]));
        nomes += (nomes.empty() ? "" : ", ") + arquivo;
    }
    const Valor r = gravar(cx, remendos, inverso, titulo, lote);
    if (!r.tem("erro"))
        admin_.registrar("admin:balanco", cx, frase("%s: %d valor(es) em %s", titulo, r["qtd"], nomes));
    return r;
}

Valor Balanco::editar(const Conexao::Ref& cx, const Valor& remendos, const std::string& titulo) {
    std::vector<Mudanca> inverso;
    for (const auto& [arquivo, remendo] : remendos.itens())
        ler_antes(std::string(arquivo), dados().obter(arquivo), remendo, {}, inverso);
    // A patch that changes nothing leaves nothing to undo, so it is passed on without a history
    // row.
    if (inverso.empty()) return dados_banco_.publicar(remendos, cx->conta_id());
    if (!titulo.empty()) return gravar(cx, remendos, inverso, titulo);
    // The title names the first place and counts the rest: three changed places end in "e mais 2".
    // The name is looked up before publishing, so it is the old one.
    const std::string mais = inverso.size() > 1 ? frase(" e mais %d", inverso.size() - 1) : "";
    const Mudanca& m = inverso.front();
    return gravar(cx, remendos, inverso,
                  frase("tabela %s: %s%s", m.arquivo, nome_de(dados().obter(m.arquivo), m.caminho), mais));
}

Valor Balanco::gravar(const Conexao::Ref& cx, const Valor& remendos, const std::vector<Mudanca>& inverso,
                      const std::string& titulo, const std::string& lote) {
    const auto qtd = static_cast<int64_t>(inverso.size());
    int64_t id = 0;
    Valor r;
    const bool ok = banco_.transacao([&] {
        r = dados_banco_.publicar(remendos, cx->conta_id());
        // False makes the transaction fail. Publishing comes first, so a refused patch never gets
        // a history row.
        if (r.tem("erro")) return false;
        id = banco_.inserir(
            "INSERT INTO balanco_historico (quando, autor, titulo, qtd, inverso, lote) VALUES (?, ?, ?, ?, "
            "?, ?)",
            {Banco::agora(), AdminServidor::autor(cx), texto::primeiros(titulo, TITULO_MAX), qtd,
             escrever_json(em_json(inverso)), lote.empty() ? Valor() : Valor(lote)});
        return id != 0;
    });
    // A refusal by the publisher goes out in its own words; NAO_GRAVOU is left for when the
    // history or the transaction failed.
    if (r.tem("erro")) return r;
    if (!ok) return recusa(NAO_GRAVOU);
    return feito({{"id", id}, {"qtd", qtd}, {"arquivos", r["arquivos"]}});
}

Valor Balanco::ler(const Valor& m) {
    const std::string alvo = m["alvo"].texto();
    if (!balanco::existe(alvo)) return recusa("Alvo desconhecido.");
    const Valor tabela = dados().obter(balanco::arquivo_de(alvo)), linhas = lista(), rotulos = dic();
    for (const auto& [campo, rotulo] : balanco::rotulos(alvo)) rotulos.por(campo, rotulo);
    for (const Linha& l : balanco::linhas(alvo)) {
        const Valor campos = dic();
        for (const auto& [campo, resto] : l.campos) {
            campos.por(campo, em(tabela, l.caminho(campo)));
            // The target's own labels were put in first and win; a field without one gets its
            // label the first time a line has it.
            if (!rotulos.tem(campo)) rotulos.por(campo, balanco::rotulo_solto(campo));
        }
        linhas.juntar(dic({{"id", l.id}, {"nome", l.nome}, {"meta", l.meta}, {"campos", campos}}));
    }
    const Valor r = dic({{"linhas", linhas}, {"rotulos", rotulos}});
    r.fundir(balanco::filtros(alvo));
    return r;
}

Valor Balanco::um(const Conexao::Ref& cx, const Valor& m) {
    const std::string alvo = m["alvo"].texto(), id = JS::texto(m["id"]), campo = m["campo"].texto();
    if (!balanco::existe(alvo)) return recusa("Alvo desconhecido.");
    if (!numero_valido(m["valor"])) return recusa("Valor inválido.");
    const std::vector<Linha> linhas = balanco::linhas(alvo);
    // Searches from the end: should two lines share an id, the last one is changed.
    const auto l = std::find_if(linhas.rbegin(), linhas.rend(), [&](const Linha& x) { return x.id == id; });
    if (l == linhas.rend() || l->caminho(campo).empty()) return recusa("Linha ou campo não existe.");

    // Rounded to hundredths and then held to the limits. Unlike a rule over many, a single edit
    // may give a whole number a fraction.
    const double valor = dentro(campo, centesimos(m["valor"].real()));
    const Valor r = publicar(
        cx, {{balanco::arquivo_de(alvo), l->caminho(campo), valor}},
        frase("%s: %s · %s = %s", alvo, l->nome, balanco::rotulo(alvo, campo), texto_de_numero(valor)));
    admin_.avisar_tabelas(r["arquivos"]);
    return r;
}

Valor Balanco::massa(const Conexao::Ref& cx, const Valor& m) {
    const std::string alvo = m["alvo"].texto(), op = m["op"].texto(), campo = m["campo"].texto();
    if (!balanco::existe(alvo)) return recusa("Alvo desconhecido.");
    // Serves twice: as the list of permitted rules and as the sign shown in the title.
    const std::map<std::string, std::string> sinais = {{"mult", "×"}, {"soma", "+"}, {"definir", "= "}};
    if (!sinais.contains(op) || !numero_valido(m["valor"]) || !m["campo"].eh_texto())
        return recusa("Regra inválida.");

    const std::string arquivo = balanco::arquivo_de(alvo);
    const Valor tabela = dados().obter(arquivo), exemplos = lista();
    std::vector<Mudanca> mudancas;
    int64_t de = 0;
    for (const Linha& l : balanco::linhas(alvo)) {
        const Caminho caminho = l.caminho(campo);
        if (caminho.empty() || !balanco::passa(l, m["filtro"])) continue;
        // Counts the lines that have the field and pass the filter, even those whose value isn't a
        // number or stays the same; `qtd` counts only what would change.
        ++de;
        const Valor antes = em(tabela, caminho);
        if (!numero_valido(antes)) continue;
        const double depois = aplicar(op, antes.real(), m["valor"].real(), campo);
        // Rounding and limits can swallow a change: 1 × 1.2 is 1 again. Such lines stay out of the
        // history.
        if (depois == antes.real()) continue;
        if (mudancas.size() < EXEMPLOS)
            exemplos.juntar(dic({{"nome", l.nome}, {"antes", antes}, {"depois", depois}}));
        mudancas.push_back({arquivo, caminho, depois});
    }
    const auto qtd = static_cast<int64_t>(mudancas.size());
    // The preview leaves before anything is written, with figures from the same loop that the real
    // change uses.
    if (JS::v(m["previa"]))
        return feito({{"previa", true}, {"qtd", qtd}, {"de", de}, {"exemplos", exemplos}});
    if (mudancas.empty()) return recusa("Nenhum valor mudaria com essa regra.");

    const std::string regra = sinais.at(op) + texto_de_numero(m["valor"].real());
    const Valor r = publicar(cx, mudancas,
                             frase("%s em massa: %s %s (%d)", alvo, balanco::rotulo(alvo, campo), regra, qtd),
                             "m" + std::to_string(Banco::agora()));
    if (r.tem("erro")) return r;
    r.por("exemplos", exemplos);
    admin_.avisar_tabelas(r["arquivos"]);
    return r;
}

Valor Balanco::loja(const Conexao::Ref& cx, const Valor& m) {
    const std::string id = m["loja"].texto();
    const Valor items = dados().obter("items"), da_loja = items["shops"][id], novos = lista();
    if (!da_loja.eh_dic()) return recusa("Loja não existe.");
    if (!m["itens"].eh_lista()) return recusa("Lista inválida.");
    // Names that the items table doesn't know are dropped without a word; order and repeats stay.
    // An empty list empties the shop.
    for (const Valor& item : m["itens"].elementos())
        if (items["items"].tem(item.vista())) novos.juntar(item);

    const Valor r = publicar(
        cx, {{"items", {"shops", id, "items"}, novos}},
        frase("loja %s: %d itens (antes %d)", JS::ou(da_loja["name"], std::string_view(id)),
              static_cast<int64_t>(novos.tamanho()), static_cast<int64_t>(da_loja["items"].tamanho())));
    admin_.avisar_tabelas(r["arquivos"]);
    return r;
}

Valor Balanco::historico() {
    const Valor r = lista();
    for (const Valor& l : banco_.linhas("SELECT id, quando, autor, titulo, qtd, lote, desfeito "
                                        "FROM balanco_historico ORDER BY id DESC LIMIT 60")) {
        l.por("volta", l["titulo"].vista().starts_with(VOLTA));  // written by an undo
        r.juntar(l);
    }
    return dic({{"itens", r}});
}

Valor Balanco::desfazer(const Conexao::Ref& cx, const Valor& m) {
    // An id that can't be read becomes 0, which no row has, as ids begin at 1.
    const Valor linha = banco_.linha("SELECT * FROM balanco_historico WHERE id = ?",
                                     {AdminServidor::inteiro(m["id"]).value_or(0)});
    if (linha.nulo()) return recusa("Não encontrei essa mudança.");
    if (JS::v(linha["desfeito"])) return recusa("Essa mudança já foi desfeita.");
    std::vector<Valor> grupo = {linha};
    // Newest first, so that where rows of a batch touch the same value, the oldest one is undone
    // last and its value remains.
    if (!linha["lote"].nulo())
        grupo =
            banco_.linhas("SELECT * FROM balanco_historico WHERE lote = ? AND desfeito = 0 ORDER BY id DESC",
                          {linha["lote"]});

    if (JS::v(m["previa"])) return previa_de_desfazer(grupo);

    int64_t qtd = 0;
    const Valor arquivos = dic();
    Valor erro;
    // Rows are undone in separate transactions. After an error the ones already done stay undone,
    // and their tables are still announced below before the error is returned.
    for (const Valor& uma : grupo) {
        const Valor r = desfazer_uma(cx, uma);
        if (r.tem("erro")) {
            erro = r;
            break;
        }
        qtd += r["qtd"].inteiro();
        // The dictionary serves as a set: a table touched by several rows is named once.
        for (const Valor& arquivo : r["arquivos"].elementos()) arquivos.por(arquivo.vista(), true);
    }
    const Valor nomes = lista();
    for (const std::string& nome : arquivos.chaves()) nomes.juntar(nome);
    admin_.avisar_tabelas(nomes);
    return erro.nulo() ? feito({{"qtd", qtd}, {"arquivos", nomes}}) : erro;
}

// What would come back, and which later changes of the same values would be lost.
Valor Balanco::previa_de_desfazer(const std::vector<Valor>& grupo) {
    std::set<std::string> tocados, em_volta;
    std::set<int64_t> daqui;
    const Valor exemplos = lista(), perdidas = lista();
    for (const Valor& linha : grupo) {
        daqui.insert(linha["id"].inteiro());
        for (const Mudanca& m : de_json(json_ou_nulo(linha["inverso"].vista()))) {
            const auto todas = marcas(m);
            tocados.insert(todas.back());
            em_volta.insert(todas.begin(), todas.end());
            // Only the samples stop here; the sets above go on filling, for the count and for the
            // search of later changes.
            if (exemplos.tamanho() >= EXEMPLOS) continue;
            const Valor tabela = dados().obter(m.arquivo);
            exemplos.juntar(dic({{"nome", nome_de(tabela, m.caminho)},
                                 {"antes", em(tabela, m.caminho)},
                                 {"depois", m.valor}}));
        }
    }
    // The set is sorted, so its first id is the oldest of the group; the group must not be empty.
    // Changes already undone have nothing left to lose and are skipped.
    for (const Valor& l : banco_.linhas("SELECT id, titulo, inverso FROM balanco_historico "
                                        "WHERE id > ? AND desfeito = 0 ORDER BY id DESC",
                                        {*daqui.begin()})) {
        const auto mudou = de_json(json_ou_nulo(l["inverso"].vista()));
        if (!daqui.contains(l["id"].inteiro()) && std::ranges::any_of(mudou, [&](const Mudanca& m) {
                const auto todas = marcas(m);
                // Places meet in two ways: the later change is at one of ours or above it, or it
                // lies at or below one. With ours at shops, a, a later change of shops, a, items
                // counts, but one of shops, b doesn't.
                return em_volta.contains(todas.back()) ||
                       std::ranges::any_of(todas, [&](const auto& t) { return tocados.contains(t); });
            }))
            perdidas.juntar(l["titulo"]);
    }
    return feito({{"previa", true},
                  {"qtd", static_cast<int64_t>(tocados.size())},
                  {"exemplos", exemplos},
                  {"perdidas", perdidas}});
}

Valor Balanco::desfazer_uma(const Conexao::Ref& cx, const Valor& linha) {
    Valor r;
    // gravar opens its own transaction inside this one, so transacao has to allow nesting.
    // Restored values and the mark below belong together: without the mark the same change could
    // be undone again.
    const bool ok = banco_.transacao([&] {
        r = mudar(cx, de_json(json_ou_nulo(linha["inverso"].vista())),
                  frase("%s%s: %s", VOLTA, linha["id"], linha["titulo"]));
        // Marks the old row and also the row that this undo has just written, so desfazer refuses
        // both from now on.
        return !r.tem("erro") &&
               banco_.executar("UPDATE balanco_historico SET desfeito = 1 WHERE id IN (?, ?)",
                               {linha["id"], r["id"]});
    });
    return ok || r.tem("erro") ? r : recusa(NAO_GRAVOU);
}
