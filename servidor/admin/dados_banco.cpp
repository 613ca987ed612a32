/*
 * Keeps the game's tables in the database, where an administrator's edits survive a new version of
 * the shipped files. semear() must come first: it stores new tables, merges edits with changed
 * ones, applies forced values and only then puts the edited tables into dados(). It also fills
 * nomes_, sementes_ and cheias_, on which publicar() and forcar_tabela() rely. publicar() checks
 * patches, saves them and swaps the tables in memory once they are saved. Hashes over sorted JSON
 * decide throughout whether a table differs from the shipped one.
 */
#include "servidor/admin/dados_banco.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
#include <stdexcept>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/valores/json.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/migrar_html.h"
#include "servidor/rede/resultado.h"

namespace {

// These words are stored in dados_jogo, and rows already saved are recognised by them, so they
// cannot be renamed freely.
constexpr const char *DO_ARQUIVO = "arquivo", *DO_ADMIN = "admin", *SEMENTE = "semente";
// A patch with this key replaces the value whole instead of merging into it: {"$replace": [1, 2]}
// leaves exactly [1, 2], whatever stood there before.
constexpr std::string_view TROCA = "$replace";
constexpr size_t NOME_NO_ERRO = 40;
constexpr size_t MUITOS = 10;         // so many records make a list without which there is no game
constexpr double LISTA_MAX = 100000;  // a slip of the keyboard must not fill the memory

// In JavaScript these keys reach into an object's prototype, so a patch that names them has that
// part passed over.
bool reservada(std::string_view chave) {
    return chave == "__proto__" || chave == "constructor" || chave == "prototype";
}

bool eh_estrutura(const Valor& v) { return v.eh_dic() || v.eh_lista(); }

// Accepts "0" to "99999" and throws for empty text, "-1", "1.5" or anything that is no number.
// publicar() catches the exception and turns it into a refusal.
size_t indice_de(std::string_view chave) {
    const double n = chave.empty() ? NAN : JS::num(chave);
    if (!(n >= 0 && n < LISTA_MAX && std::floor(n) == n))
        throw std::invalid_argument("índice de lista: " + std::string(chave));
    return static_cast<size_t>(n);
}

// Patches a list in place, with indexes as keys. Removals wait until all writes are done, so every
// index in the patch means the place before any removal: [a, b, c] with {"0": null, "3": d} first
// becomes [a, b, c, d] and then [b, c, d].
Valor remendar_lista(const Valor& alvo, const Valor& remendo) {
    std::set<size_t, std::greater<>> tirados;  // from the end on, so that the other indexes stay good
    const size_t tamanho = alvo.tamanho();
    for (const auto& [chave, valor] : remendo.itens()) {
        if (reservada(chave)) continue;
        const size_t i = indice_de(chave);
        if (valor.nulo()) {
            // Measured against the length before the patch, so removing what was never there does
            // nothing.
            if (i < tamanho) tirados.insert(i);
            continue;
        }
        if (i >= alvo.tamanho()) alvo.redimensionar(i + 1);
        alvo.por(i, DadosBanco::aplicar_remendo(alvo[i], valor));
    }
    for (const size_t i : tirados) alvo.tirar_em(i);
    return alvo;
}

// A list of records in which each can be told by its id.
bool com_ids(const Valor& v) {
    const auto todos = v.elementos();
    // An empty list does not count, because nothing in it shows that its records have ids.
    return !todos.empty() &&
           std::all_of(todos.begin(), todos.end(), [](const Valor& r) { return !r["id"].nulo(); });
}

// As many records without ids as in both others.
bool sem_ids(const Valor& v, const Valor& outra, const Valor& terceira) {
    const auto todos = v.elementos();
    // Equal lengths matter because refazer_edicao() uses one index for both the old and the edited
    // list. A record added or removed by the administrator would shift the pairs, so such lists
    // are not matched this way.
    return !todos.empty() && !com_ids(v) && todos.size() == outra.elementos().size() &&
           todos.size() == terceira.elementos().size() &&
           std::ranges::all_of(todos, [](const Valor& r) { return r.eh_dic(); });
}

// What tells a record without an id from its neighbours; null where only its place does.
Valor nome_de(const Valor& registro) {
    for (const char* chave : {"name", "nome", "item"})
        if (!registro[chave].nulo()) return registro[chave];
    return {};
}

// Where the record stood before that a new version has at `i`. Nothing: it was not there.
std::optional<size_t> lugar_antes(const Valor& antes, const Valor& nova, size_t i) {
    const Valor nome = nome_de(nova[i]);
    // The same place is tried first, so records that share a name, or have none, stay paired with
    // their own neighbour instead of the first one found.
    if (nome_de(antes[i]) == nome) return i;
    const auto todos = antes.elementos();
    const auto r = std::ranges::find(todos, nome, nome_de);
    if (r == todos.end()) return {};
    return static_cast<size_t>(r - todos.begin());
}

// The pointer leads into the list itself and is good only while the list is not changed. Ids are
// compared as text, so 7 and "7" are the same record.
const Valor* por_id(const Valor& lista, const std::string& id) {
    for (const Valor& r : lista.elementos())
        if (r.eh_dic() && JS::texto(r["id"]) == id) return &r;
    return nullptr;
}

// One step of a path into a table: a key, an index, or "#" and the id of a record.
Valor passo_em(const Valor& onde, const Valor& passo) {
    if (passo.eh_numero()) return onde[passo.inteiro()];
    const std::string_view p = passo.vista();
    // The sign marks an id only inside a list; in a dictionary a key that begins with it is an
    // ordinary key.
    if (!p.starts_with('#') || !onde.eh_lista()) return onde[p];
    const Valor* r = por_id(onde, std::string(p.substr(1)));
    return r ? *r : Valor();
}

// Brings one value of the shipped table into the stored one. True when that changed something.
bool copiar_valor(const Valor& guardada, const Valor& semente, const Valor& caminho) {
    if (caminho.vazio()) return false;
    Valor aqui = guardada, la = semente;
    // Walks both tables side by side to the parent of the value. A Valor shares its content with
    // its copies, so the write at the end through this handle changes the stored table.
    for (const Valor& passo : caminho.elementos().first(caminho.tamanho() - 1))
        aqui = passo_em(aqui, passo), la = passo_em(la, passo);
    const std::string ultimo = caminho[caminho.tamanho() - 1].texto();
    const Valor novo = la[ultimo];
    // Nothing is copied if the parent in the stored table is no dictionary, if the shipped table
    // lacks the value, if the path ends on a record's id or if both are equal already.
    if (!aqui.eh_dic() || novo.nulo() || ultimo.starts_with('#') || aqui[ultimo] == novo) return false;
    // The clone keeps the stored table from sharing its content with the shipped one, where a
    // later edit of one would show in the other.
    return aqui.por(ultimo, novo.clonar());
}

int64_t tirar_registros(const Valor& lista, const Valor& ids) {
    int64_t n = 0;
    // Goes from the end so that a removal does not shift the places still to be visited. Anything
    // that is no list counts as empty, and records without an id stay.
    for (size_t i = lista.eh_lista() ? lista.tamanho() : 0; i-- > 0;) {
        const std::string id = lista[i].eh_dic() ? JS::texto(lista[i]["id"]) : "";
        const auto todos = ids.elementos();
        if (id.empty() ||
            std::none_of(todos.begin(), todos.end(), [&](const Valor& v) { return JS::texto(v) == id; }))
            continue;
        lista.tirar_em(i);
        ++n;
    }
    return n;
}

}  // namespace

// One row of dados_jogo. Here "semente" is the hash of the shipped table with which the row was
// last brought in line, and "hash" is that of its present content. Mind the columns: this
// "semente" is stored as hashSemente, while "base" goes into the column semente.
struct DadosBanco::Linha {
    std::string conteudo, hash, semente, origem;
    std::string base;  // the shipped table from which an administrator's edit began
    Valor autor;

    bool existe() const { return !origem.empty(); }
    // Unedited and equal to the table shipped now, so there is nothing to bring up to date.
    bool pura(const std::string& do_pacote) const {
        return origem == DO_ARQUIVO && hash == semente && hash == do_pacote;
    }
    // Content and hash are set together here, so that the hash always speaks of the content beside
    // it.
    void por(const Valor& tabela) {
        conteudo = escrever_json(tabela);  // in the table's own order, on which the game relies
        hash = hash_de(tabela);
    }
    // Is it edited? What was taken back is the shipped table again.
    void editada_por(const Valor& quem) {
        // Compares the two hashes, so por() and any change of "semente" must come before this
        // call.
        const bool igual = hash == semente;
        origem = igual ? DO_ARQUIVO : DO_ADMIN;
        autor = igual ? Valor(SEMENTE) : quem;
        // A table that equals the shipped one holds no edit, so there is nothing to replay on a
        // later version.
        if (igual) base.clear();
    }
};

// Keys are sorted first, so {"a": 1, "b": 2} and {"b": 2, "a": 1} have the same hash and a mere
// change of order is no edit.
std::string DadosBanco::hash_de(const Valor& valor) { return sha256_hexa(escrever_json_ordenado(valor)); }

// Merges a patch as JSON Merge Patch does: null removes a key, a dictionary goes deeper and any
// other value replaces. {"hp": 10, "atq": 3} with {"hp": null, "def": 2} becomes {"atq": 3, "def":
// 2}. An existing dictionary or list is changed in place, so a caller who still needs the old one
// must pass a copy.
Valor DadosBanco::aplicar_remendo(const Valor& alvo, const Valor& remendo) {
    if (!remendo.eh_dic()) return remendo.clonar();
    if (remendo.tem(TROCA)) return remendo[TROCA].clonar();
    if (alvo.eh_lista()) return remendar_lista(alvo, remendo);
    // A dictionary patched onto a plain value or onto nothing starts from an empty one.
    const Valor r = alvo.eh_dic() ? alvo : dic();
    for (const auto& [chave, valor] : remendo.itens()) {
        if (reservada(chave)) continue;
        if (valor.nulo())
            r.tirar(chave);
        else
            r.por(chave, aplicar_remendo(r[chave], valor));
    }
    return r;
}

// The merge for an edit whose starting point is unknown. The administrator's values win and what
// only the shipped table has is added: {"hp": 50} with {"hp": 40, "xp": 5} gives {"hp": 50, "xp":
// 5}. Without a base, a key removed by hand looks just like a new one and comes back.
Valor DadosBanco::mesclar_novo(const Valor& admin, const Valor& semente) {
    if (admin.eh_dic() && semente.eh_dic()) {
        const Valor r = dic();
        r.fundir(admin);
        for (const auto& [chave, valor] : semente.itens())
            r.por(chave, admin.tem(chave) ? mesclar_novo(admin[chave], valor) : valor.clonar());
        return r;
    }
    // Plain values and lists without ids cannot be matched piece by piece, so the administrator's
    // version stays whole.
    if (!com_ids(admin) || !com_ids(semente)) return admin;
    const Valor r = lista();
    std::set<std::string> tem;
    for (const Valor& registro : admin.elementos()) {
        const std::string id = JS::texto(registro["id"]);
        const Valor* novo = por_id(semente, id);
        r.juntar(novo ? mesclar_novo(registro, *novo) : registro);
        tem.insert(id);
    }
    for (const Valor& registro : semente.elementos())
        if (!tem.contains(JS::texto(registro["id"]))) r.juntar(registro.clonar());
    return r;
}

// Replays an edit on a new version by comparing three tables: the one from which the edit began,
// the edited one and the new one. With hp 40, 50, 45 the edit stands and gives 50; with xp 5, 5, 8
// nobody touched it here and the new 8 comes in.
Valor DadosBanco::refazer_edicao(const Valor& base, const Valor& editada, const Valor& nova) {
    if (editada == base) return nova.clonar();
    if (sem_ids(base, editada, nova)) {
        const Valor r = lista();
        for (size_t i = 0; i < nova.tamanho(); ++i) {
            // The pairing goes by the old list, because the edited one may have a changed name. A
            // record that was not there before is taken as shipped.
            const auto antes = lugar_antes(base, nova, i);
            r.juntar(antes ? refazer_edicao(base[*antes], editada[*antes], nova[i]) : nova[i].clonar());
        }
        return r;
    }
    const bool dics = base.eh_dic() && editada.eh_dic() && nova.eh_dic();
    // Both sides changed something that cannot be taken apart further, or the kinds differ, so the
    // edit wins whole.
    if (!dics && !(com_ids(base) && com_ids(editada) && com_ids(nova))) return editada;
    // This helper and the three below let one loop serve dictionaries by key and lists of records
    // by id.
    const auto em = [dics](const Valor& v, const std::string& chave) {
        const Valor* r = dics ? nullptr : por_id(v, chave);
        return r ? *r : dics ? v[chave] : Valor();
    };
    const auto tem = [dics](const Valor& v, const std::string& chave) {
        return dics ? v.tem(chave) : por_id(v, chave) != nullptr;
    };
    const Valor r = dics ? dic() : lista();
    const auto juntar = [&](const std::string& chave, const Valor& v) {
        dics ? r.por(chave, v) : r.juntar(v);
    };
    const auto chaves = [dics](const Valor& v) {
        if (dics) return v.chaves();
        std::vector<std::string> ids;
        for (const Valor& registro : v.elementos()) ids.push_back(JS::texto(registro["id"]));
        return ids;
    };
    // Follows the order of the new version. A key that base and new version have but the edited
    // table lacks falls through both conditions, so what the administrator deleted stays deleted.
    for (const std::string& chave : chaves(nova))
        if (tem(editada, chave))
            juntar(chave, refazer_edicao(em(base, chave), em(editada, chave), em(nova, chave)));
        else if (!tem(base, chave))
            juntar(chave, em(nova, chave).clonar());
    // What the new version dropped goes, unless somebody worked on it here.
    for (const std::string& chave : chaves(editada))
        if (!tem(nova, chave) && !(tem(base, chave) && em(base, chave) == em(editada, chave)))
            juntar(chave, em(editada, chave));
    return r;
}

// A missing row gives empty texts, which existe() recognises by the empty origin. The order of the
// values must match the order of the fields in Linha.
DadosBanco::Linha DadosBanco::ler(const std::string& nome) {
    const Valor l = banco_.linha(
        "SELECT conteudo, hash, hashSemente, origem, semente, autor FROM dados_jogo WHERE arquivo = ?",
        {nome});
    return {l["conteudo"].texto(), l["hash"].texto(),    l["hashSemente"].texto(),
            l["origem"].texto(),   l["semente"].texto(), l["autor"]};
}

// Replaces the whole row, so a line has to be complete, usually from ler(), before it is saved.
// Empty hash and base are stored as NULL.
bool DadosBanco::gravar(const std::string& nome, const Linha& l) {
    return banco_.executar(
        "INSERT OR REPLACE INTO dados_jogo (arquivo, conteudo, hash, hashSemente, origem, semente, atualizado, "
        "autor) VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
        {nome, l.conteudo, l.hash, texto::ou_nulo(l.semente), l.origem, texto::ou_nulo(l.base),
         Banco::agora(), l.autor});
}

// Must run while dados() still holds the shipped tables, since seeding and forcing both read them
// from there as the new version.
DadosBanco::Semeadura DadosBanco::semear() {
    Semeadura r;
    nomes_ = dados().nomes();
    // All tables go into one transaction, and the first failure gives up the whole seeding.
    r.guardou = banco_.transacao([&] {
        if (!MigrarHtml::tabelas(banco_)) return false;
        for (const std::string& nome : nomes_)
            if (!semear_tabela(nome, r)) return false;
        // Comes after the loop because it needs the rows and the hashes that semear_tabela() has
        // just set.
        r.forcados = forcar();
        return true;
    });
    // Comes last, for from here on dados() gives the edited tables in place of the shipped ones.
    carregar_editadas();
    return r;
}

bool DadosBanco::semear_tabela(const std::string& nome, Semeadura& r) {
    const Valor tabela = dados().obter(nome);
    Linha nova{.conteudo = {}, .hash = {}, .semente = {}, .origem = DO_ARQUIVO, .base = {}, .autor = SEMENTE};
    nova.por(tabela);
    // Notes every entry with ten or more elements, so that publicar() can refuse an edit that
    // would empty it.
    for (const auto& [chave, valor] : tabela.itens())
        if (valor.tamanho() >= MUITOS) cheias_[nome].emplace_back(chave);
    nova.semente = sementes_[nome] = nova.hash;

    Linha velha = ler(nome);
    // The shipped table has not changed since this row was last brought in line, so the row stays,
    // edited or not.
    if (velha.existe() && velha.semente == nova.semente) {
        ++r.mantidos;
        return true;
    }
    // Nobody edited the row, or there is none, so the shipped table simply takes its place.
    if (velha.origem != DO_ADMIN) {
        ++(velha.existe() ? r.atualizados : r.novos);
        return gravar(nome, nova);
    }
    r.conflitos.push_back(nome);
    // What cannot be read stays as it is, for somebody to look at; the shipped table is played meanwhile.
    const Valor editada = json_ou_nulo(velha.conteudo);
    // The row keeps its old shipped hash, so it is met again as a conflict at the next seeding.
    if (!eh_estrutura(editada)) return true;
    const std::string antes = velha.hash;
    const Valor base = json_ou_nulo(velha.base);
    // With a readable base the edit is replayed by comparing three tables; without one only the
    // simpler merge is possible.
    velha.por(eh_estrutura(base) ? refazer_edicao(base, editada, tabela) : mesclar_novo(editada, tabela));
    velha.semente = nova.semente;
    // The new shipped table is now the starting point of the edit, ready for the next version. If
    // the merge ended up equal to it, editada_por() clears the base again.
    velha.base = nova.conteudo;
    velha.editada_por(JS::ou(velha.autor, Valor(DO_ADMIN)));
    // A conflict counts as an update only if the merge changed the content.
    if (velha.hash != antes) ++r.atualizados;
    if (!gravar(nome, velha)) return false;
    banco_.registrar("dados:conflito", {}, {},
                     nome +
                         ": o arquivo do jogo mudou e o banco tem edição do administrador — a edição foi "
                         "mantida e o que é novo no jogo entrou junto");
    return true;
}

void DadosBanco::carregar_editadas() {
    for (const Valor& l :
         banco_.linhas("SELECT arquivo, conteudo FROM dados_jogo WHERE origem = ?", {DO_ADMIN})) {
        const std::string nome = l["arquivo"].texto();
        const Valor tabela = json_ou_nulo(l["conteudo"].vista());
        // A table that the game no longer has, or one that cannot be read, is passed over, and the
        // shipped one stays in play.
        if (dados().tem(nome) && eh_estrutura(tabela)) dados().trocar(nome, tabela);
    }
}

// Carries shipped values into edited tables, where a normal merge would keep the administrator's.
// Each JSON file in the folder has an id that is noted in dados_forcados, so it is applied once
// and passed over afterwards.
Valor DadosBanco::forcar(const std::string& pasta) {
    const Valor feitos = lista();
    for (const std::string& arquivo : pacote().listar(pasta)) {
        if (!arquivo.ends_with(".json")) continue;
        const Valor f = json_ou_nulo(pacote().ler(pasta + "/" + arquivo).value_or(""));
        const std::string id = f["id"].texto();
        if (id.empty() || !banco_.valor("SELECT id FROM dados_forcados WHERE id = ?", {id}).nulo()) continue;

        int64_t valores = 0;
        // Collects the tables named in either section without repeating any, since forcar_tabela()
        // handles both sections in one go.
        std::vector<std::string> tabelas = f["arquivos"].chaves();
        for (const std::string& nome : f["remover"].chaves())
            if (!f["arquivos"].tem(nome)) tabelas.push_back(nome);
        for (const std::string& nome : tabelas) valores += forcar_tabela(nome, f);

        const std::string quantos = std::to_string(valores) + " valores";
        // Noted even when no value changed; otherwise the file would be tried again each time and
        // could overwrite a later edit.
        banco_.executar("INSERT INTO dados_forcados (id, quando, detalhe) VALUES (?, ?, ?)",
                        {id, Banco::agora(), quantos});
        banco_.registrar("dados:forcado", {}, {}, id + ": " + quantos + " do jogo atualizados no banco");
        feitos.juntar(dic({{"id", id}, {"valores", valores}}));
    }
    return feitos;
}

int64_t DadosBanco::forcar_tabela(const std::string& nome, const Valor& arquivo) {
    const auto semente = sementes_.find(nome);
    Linha l = ler(nome);
    // An unedited row already holds the shipped values, and without a row or a known shipped table
    // there is nothing to compare.
    if (semente == sementes_.end() || !l.existe() || l.pura(semente->second)) return 0;
    const Valor guardada = json_ou_nulo(l.conteudo), do_pacote = dados().obter(nome);

    int64_t n = 0;
    // copiar_valor() answers true or false, which adds one or nothing to the count.
    for (const Valor& caminho : arquivo["arquivos"][nome].elementos())
        n += copiar_valor(guardada, do_pacote, caminho);
    for (const auto& [chave, ids] : arquivo["remover"][nome].itens())
        n += tirar_registros(guardada[chave], ids);
    if (n == 0) return 0;
    // Only content and hash change. Origin, author and base stay, so the row still counts as the
    // administrator's edit.
    l.por(guardada);
    gravar(nome, l);
    return n;
}

// All or nothing: the first loop patches and checks every table without saving any, so a refusal
// for the last one leaves the others untouched as well.
Valor DadosBanco::publicar(const Valor& remendos, const Valor& conta_id) {
    struct Nova {
        std::string nome;
        Linha linha;
        Valor tabela;
    };
    std::vector<Nova> novas;
    for (const auto& [chave, remendo] : remendos.itens()) {
        const std::string nome(chave);
        if (std::find(nomes_.begin(), nomes_.end(), nome) == nomes_.end())
            return recusa("Arquivo desconhecido: " + std::string(::texto::primeiros(nome, NOME_NO_ERRO)));
        Linha l = ler(nome);
        Valor tabela = json_ou_nulo(l.conteudo);
        // Where the stored text cannot be read, the patch starts from the table in play. It is
        // cloned because aplicar_remendo() works in place and would otherwise change the running
        // game before anything is saved.
        if (!eh_estrutura(tabela)) tabela = dados().obter(nome).clonar();
        try {
            tabela = aplicar_remendo(tabela, remendo);
        } catch (const std::invalid_argument&) {
            // An invalid list index ends as null, which the check below refuses like any other
            // result that is no table.
            tabela = {};
        }
        if (!eh_estrutura(tabela)) return recusa("Edição inválida em " + nome + ".");
        // Looks only at the entries that semear_tabela() found well filled, so small ones may be
        // emptied.
        for (const std::string& lista : cheias_[nome])
            if (tabela[lista].tamanho() == 0)
                return recusa(frase("A tabela %s ficaria sem \"%s\": nada mudou.", nome, lista));
        // The check from outside is optional, and a text that is not empty is the reason for
        // refusing.
        if (const std::string motivo = recusar ? recusar(nome, tabela, conta_id) : ""; !motivo.empty())
            return recusa(motivo);
        // Taken on the first edit only, while the stored content is still the shipped table. Later
        // edits keep that base, so all of them together can be replayed on a new version.
        if (l.origem != DO_ADMIN) l.base = l.conteudo;
        l.por(tabela);
        l.editada_por("conta " + JS::texto(conta_id));
        novas.push_back({nome, std::move(l), tabela});
    }

    std::vector<std::string> nomes;
    std::string lidos;
    for (const Nova& n : novas) {
        nomes.push_back(n.nome);
        lidos += (lidos.empty() ? "" : ", ") + n.nome;
    }
    const bool ok = banco_.transacao([&] {
        for (const Nova& n : novas)
            if (!gravar(n.nome, n.linha)) return false;
        banco_.registrar("dados:publicar", conta_id, {}, lidos);
        // The tables in memory change only once the database has them, so a failed save leaves the
        // game as it was. The lambda takes copies because it may run after the local lists are
        // gone, and listeners are told once, after every table has been swapped.
        banco_.depois_de_gravar([this, novas, nomes] {
            for (const Nova& n : novas) {
                dados().trocar(n.nome, n.tabela);
                ++versao_[n.nome];
            }
            if (!nomes.empty()) publicou.emitir(nomes);
        });
        return true;
    });
    if (!ok) return recusa(NAO_GRAVOU);

    const Valor arquivos = lista();
    for (const std::string& nome : nomes) arquivos.juntar(nome);
    return feito({{"arquivos", arquivos}, {"hashes", hashes()}});
}

Valor DadosBanco::hashes() {
    // Rows of tables that the game no longer ships may remain in the database and are left out.
    const Valor r = dic();
    for (const Valor& l : banco_.linhas("SELECT arquivo, hash FROM dados_jogo ORDER BY arquivo"))
        if (std::find(nomes_.begin(), nomes_.end(), l["arquivo"].vista()) != nomes_.end())
            r.por(l["arquivo"].vista(), l["hash"]);
    return r;
}

// Gives the stored JSON as it stands, without parsing it, so even a text that cannot be read can
// be looked at.
Valor DadosBanco::texto(const std::string& nome) {
    return banco_.valor("SELECT conteudo FROM dados_jogo WHERE arquivo = ?", {nome});
}

Valor DadosBanco::versao() const {
    // Tables without a counter are absent rather than zero; publicar() raises a counter by one for
    // each table it swaps in.
    const Valor r = dic();
    for (const auto& [nome, n] : versao_) r.por(nome, n);
    return r;
}
