// Who is first: six lists over all characters, reckoned at most once a minute. There may be tens of thousands
// of them, so they are read and sorted on another thread while the game goes on.
#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <unordered_map>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/texto.h"
#include "motor/banco/sqlite.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/jogo/classes/subclasse_ranking.h"
#include "servidor/servidor.h"

namespace {

// The first two stand in for `cacheSeg` and `top` when the settings lack them; the third is the
// pause, in seconds, between two looks at a running count.
constexpr double CACHE_SEG = 60, TOP = 20, ESPERAR_A_VEZ_S = 0.05;
constexpr int POR_VEZ = 500;  // characters in the memory at once

// All experience below each level, for the other thread: it may ask no tables.
using Degraus = std::vector<double>;
Degraus degraus() {
    // The 0 in front fills index 0, so that level 1 stands at index 1 and the last index is the
    // highest level.
    Degraus r{0};
    for (double nivel = 1; nivel <= RegrasCombate::nivel_max(); ++nivel)
        r.push_back(RegrasCombate::xp_total(nivel, 0));
    return r;
}

// Anything but a finite number counts as 0. A NaN would also break the strict order that sorting
// relies on.
double contado(const Valor& v) { return v.eh_numero() && std::isfinite(v.real()) ? v.real() : 0; }

double niveis_de_oficios(const Valor& ch) {
    double soma = 0;
    for (const auto& [id, oficio] : ch["professions"].itens()) soma += contado(oficio["level"]);
    return soma;
}
double conquistas(const Valor& ch) {
    // The server's own list goes first. The query below builds `missoesSrv` in any case, so a
    // missing list arrives as null and the character's `conquistas` are counted instead.
    const Valor srv = ch["missoesSrv"]["conquistas"];
    return static_cast<double>((srv.eh_dic() ? srv : ch["conquistas"]).itens().size());
}

double experiencia(const Valor& ch, const Degraus& ate) {
    // Kept within the table, since it becomes an index: a level above the highest counts as the
    // highest. If 1000 experience lies below his level and he has 40 on top, he stands at 1040.
    const double nivel = std::clamp(Personagem::nivel(ch), 1.0, static_cast<double>(ate.size() - 1));
    return ate[static_cast<size_t>(nivel)] + std::max(0.0, contado(ch["xp"]));
}

using Lugar = SubclasseRanking::Lugar;
// `valor` also runs on the other thread and must get by with the record and `ate`; `texto` is
// called only when a list is shown.
struct Tipo {
    std::string_view id, nome;
    double (*valor)(const Valor& ch, const Degraus& ate);
    std::string (*texto)(const Lugar& l);
};
// The position here is the key everywhere: `Feitos::v`, the finished lists and `oferecidas` share
// this index. The first list is special, as it keeps characters whose value is 0.
constexpr Tipo LISTAS[] = {
    {"nivel", "Nível", experiencia, [](const Lugar& l) { return frase("Nível %s", Valor(l.nivel)); }},
    {"profissoes", "Profissões", [](const Valor& ch, const Degraus&) { return niveis_de_oficios(ch); },
     [](const Lugar& l) { return frase("%s %{nível somado|níveis somados}", Valor(l.v)); }},
    {"pvp", "PvP", [](const Valor& ch, const Degraus&) { return contado(ch["pkSrv"]["pvp"]); },
     [](const Lugar& l) { return frase("%s %{vitória|vitórias}", Valor(l.v)); }},
    {"pk", "PK", [](const Valor& ch, const Degraus&) { return contado(ch["pkSrv"]["mortes"]); },
     [](const Lugar& l) { return frase("%s PK", Valor(l.v)); }},
    {"conquistas", "Conquistas", [](const Valor& ch, const Degraus&) { return conquistas(ch); },
     [](const Lugar& l) { return frase("%s %{conquista|conquistas}", Valor(l.v)); }},
    {"eventos", "Eventos",
     [](const Valor& ch, const Degraus&) { return contado(ch["eventosSrv"]["vitorias"]); },
     [](const Lugar& l) { return frase("%s %{vitória|vitórias} em eventos", Valor(l.v)); }},
};

Valor cfg() { return dados().obter("game")["ranking"]; }

// Which lists are shown. Settings that name none that exists show all.
std::vector<size_t> oferecidas() {
    // Kept in the order of the settings; the first is the one shown when no valid tab is asked
    // for.
    std::vector<size_t> r;
    for (const Valor& id : cfg()["abas"].elementos())
        for (size_t i = 0; i < std::size(LISTAS); ++i)
            if (id.vista() == LISTAS[i].id) r.push_back(i);
    if (!r.empty()) return r;
    for (size_t i = 0; i < std::size(LISTAS); ++i) r.push_back(i);
    return r;
}

bool algarismo(char c) { return c >= '0' && c <= '9'; }

// "Lia 2" comes before "lia 10".
bool antes_no_nome(const std::string& a, const std::string& b) {
    const std::string x = texto::sem_acentos(a), y = texto::sem_acentos(b);
    size_t i = 0, j = 0;
    while (i < x.size() && j < y.size()) {
        if (!algarismo(x[i]) || !algarismo(y[j])) {
            // Compared as unsigned, so bytes above 127 sort behind plain letters whether or not
            // `char` has a sign.
            if (x[i] != y[j]) return static_cast<unsigned char>(x[i]) < static_cast<unsigned char>(y[j]);
            ++i, ++j;
            continue;
        }
        // Cuts out a whole number without its leading zeros and moves the index behind it. It
        // stays text, so no length can overflow, and "007" equals "7".
        const auto numero = [](const std::string& t, size_t& k) {
            while (k < t.size() && t[k] == '0') ++k;
            const size_t de = k;
            while (k < t.size() && algarismo(t[k])) ++k;
            return std::string_view(t).substr(de, k - de);
        };
        const std::string_view m = numero(x, i), n = numero(y, j);
        // Without leading zeros more digits mean a larger number: "2" is shorter than "10" and
        // comes first. Only at equal length do the digits decide.
        if (m != n) return m.size() != n.size() ? m.size() < n.size() : m < n;
    }
    // One name has run out: the one with less left comes first, "Lia" before "Lia 2". Equal names
    // give false, as sorting requires.
    return x.size() - i < y.size() - j;
}

// What the lists say of one character.
struct Feitos {
    double nivel = 1;
    std::array<double, std::size(LISTAS)> v{};

    // Takes plain numbers out of the record, so the other thread never touches a record that the
    // game is still changing.
    Feitos(const Valor& ch, const Degraus& ate) : nivel(Personagem::nivel(ch)) {
        for (size_t i = 0; i < v.size(); ++i) v[i] = LISTAS[i].valor(ch, ate);
    }
};

// Of a stored record only what is counted: most of it is bags and chests.
constexpr const char* GUARDADOS = R"sql(
SELECT p.id, p.nome, p.classe, CASE WHEN json_valid(p.dados) THEN
    CASE json_type(p.dados, '$.character') WHEN 'object' THEN json_object(
        'level', json_extract(p.dados, '$.character.level'),
        'xp', json_extract(p.dados, '$.character.xp'),
        'professions', json_extract(p.dados, '$.character.professions'),
        'pkSrv', json_extract(p.dados, '$.character.pkSrv'),
        'missoesSrv', json_object('conquistas', json_extract(p.dados, '$.character.missoesSrv.conquistas')),
        'conquistas', json_extract(p.dados, '$.character.conquistas'),
        'eventosSrv', json_extract(p.dados, '$.character.eventosSrv')) END END AS ch
FROM personagens p JOIN contas c ON c.id = p.contaId
WHERE p.id > ? AND p.apagado = 0 AND c.bloqueado = 0 ORDER BY p.id LIMIT ?
)sql";

// Who is in the world counts as he is now (`vivos`).
struct Contagem {
    std::string arquivo;
    // Reckoned when the object is made, thus still on the game's thread, where tables may be
    // asked.
    Degraus ate = degraus();
    std::unordered_map<int64_t, Feitos> vivos = {};

    std::vector<SubclasseRanking::Lista> listas() const {
        std::vector<SubclasseRanking::Lista> r(std::size(LISTAS));
        // A connection of its own, opened on the thread that uses it.
        Sqlite banco;
        banco.abrir(arquivo);
        // Each page asks for ids above the last one seen. With 1200 characters come 500, 500 and
        // 200, and then an empty page ends the loop.
        for (int64_t ultimo = 0, faltam = 1; faltam;) {
            const auto linhas = banco.linhas(GUARDADOS, {ultimo, POR_VEZ});
            faltam = linhas && !linhas->empty();
            if (!faltam) break;
            for (const Valor& l : *linhas) {
                // Moved on before any record is skipped; otherwise a page full of unreadable
                // records would be fetched again and again.
                ultimo = l["id"].inteiro();
                const auto vivo = vivos.find(ultimo);
                const Valor ch = json_ou_nulo(l["ch"].vista());
                // An unreadable stored record drops out only if he is not in the world; who is
                // there has his numbers in `vivos`.
                if (vivo == vivos.end() && !ch.eh_dic()) continue;
                const Feitos f = vivo == vivos.end() ? Feitos(ch, ate) : vivo->second;
                // A value of 0 gives no place, except in the first list, which thus holds
                // everybody counted.
                for (size_t i = 0; i < r.size(); ++i)
                    if (f.v[i] > 0 || i == 0)
                        r[i].push_back({ultimo, l["nome"].texto(), l["classe"].texto(), f.nivel, f.v[i]});
            }
        }
        for (auto& lista : r)
            std::ranges::sort(lista, [](const Lugar& a, const Lugar& b) {
                return a.v != b.v ? a.v > b.v : antes_no_nome(a.nome, b.nome);
            });
        return r;
    }
};

}  // namespace

// Who comes during a count waits for it and then normally finds the lists fresh, so several
// requests at once cause one count.
Tarefa<void> SubclasseRanking::montar() {
    while (montando_) co_await espera(ESPERAR_A_VEZ_S);
    const double agora = JS::agora();
    // The setting is in seconds, the clock in milliseconds: 60 becomes 60000. A `montado_em_` of 0
    // forces a count.
    if (montado_em_ > 0 && agora - montado_em_ < JS::nz(cfg()["cacheSeg"], CACHE_SEG).real() * 1000)
        co_return;
    montando_ = true;
    montado_em_ = agora;  // before the count: a ban in the meantime asks for another
    // The count reads the file through another connection, which sees only what has been committed
    // there; so pending changes go out first.
    s_.banco.gravar_quadro();
    const auto contagem = std::make_shared<Contagem>(Contagem{.arquivo = s_.banco.arquivo()});
    for (const Conexao::Ref& cx : s_.presentes.todos())
        if (cx->ch.eh_dic()) contagem->vivos.emplace(cx->pers_id(), Feitos(cx->ch, contagem->ate));
    const auto contar = [contagem] { return contagem->listas(); };
    // The function is suspended here while the game runs on with the old lists. They are replaced
    // in one step after its return, and the shared pointer in `contar` keeps the data alive until
    // then.
    listas_ = co_await laco().em_fio(contar);
    montando_ = false;
}

// Both parameters are values because the coroutine may be suspended in `montar` for longer than
// the caller keeps his own.
Tarefa<Valor> SubclasseRanking::ver(Conexao::Ref cx, Valor m) {
    co_await montar();
    const std::vector<size_t> quais = oferecidas();
    size_t qual = quais.front();
    const Valor abas = lista(), melhores = lista();
    for (const size_t i : quais) {
        abas.juntar(dic({{"id", LISTAS[i].id}, {"nome", LISTAS[i].nome}}));
        if (m["aba"].vista() == LISTAS[i].id) qual = i;
    }
    // The reference holds because nothing is awaited from here on, so no new count can replace the
    // lists meanwhile.
    const Lista& l = listas_[qual];
    const double top = JS::nz(cfg()["top"], TOP).real();
    Valor eu;
    // Runs past `top` to the end, to find the asker's own place: at 340 he is missing among the
    // best, but `eu` names his position. It stays null if the list does not have him.
    for (size_t i = 0; i < l.size(); ++i) {
        const Valor pos = static_cast<int64_t>(i + 1);
        if (static_cast<double>(i) < top)
            melhores.juntar(dic({{"nome", l[i].nome},
                                 {"classe", l[i].classe},
                                 {"nivel", l[i].nivel},
                                 {"extra", LISTAS[qual].texto(l[i])},
                                 {"pos", pos}}));
        if (l[i].id == cx->pers_id()) eu = dic({{"pos", pos}, {"extra", LISTAS[qual].texto(l[i])}});
    }
    co_return feito({{"abas", abas},
                     {"aba", LISTAS[qual].id},
                     {"l", melhores},
                     {"eu", eu},
                     {"total", static_cast<int64_t>(l.size())},
                     {"atualizado", montado_em_}});
}
