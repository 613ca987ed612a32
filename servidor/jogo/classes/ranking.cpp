// Who is first: six lists over all characters, reckoned at most once a minute.
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/texto.h"

#include "motor/valores/json.h"
#include "servidor/jogo/classes/subclasse_ranking.h"
#include "servidor/servidor.h"

namespace {

constexpr double CACHE_SEG = 60, TOP = 20;

double contado(const Valor& v) { return v.eh_numero() && std::isfinite(v.real()) ? v.real() : 0; }

double niveis_de_oficios(const Valor& ch) {
    double soma = 0;
    for (const auto& [id, oficio] : ch["professions"].itens()) soma += contado(oficio["level"]);
    return soma;
}
double conquistas(const Valor& ch) {
    const Valor srv = ch["missoesSrv"]["conquistas"];
    return static_cast<double>((srv.eh_dic() ? srv : ch["conquistas"]).chaves().size());
}

struct Tipo {
    std::string_view id, nome;
    double (*valor)(const Valor& ch);
    std::string (*texto)(const Valor& ch, double v);
};
constexpr Tipo LISTAS[] = {
    {"nivel", "Nível",
     [](const Valor& ch) { return RegrasCombate::xp_total(JS::ou(ch["level"], Valor(1)), ch["xp"]); },
     [](const Valor& ch, double) { return frase("Nível %s", JS::ou(ch["level"], Valor(1))); }},
    {"profissoes", "Profissões", niveis_de_oficios,
     [](const Valor&, double v) { return frase("%s níveis somados", v); }},
    {"pvp", "PvP", [](const Valor& ch) { return contado(ch["pkSrv"]["pvp"]); },
     [](const Valor&, double v) { return frase("%s vitória(s)", v); }},
    {"pk", "PK", [](const Valor& ch) { return contado(ch["pkSrv"]["mortes"]); },
     [](const Valor&, double v) { return frase("%s PK", v); }},
    {"conquistas", "Conquistas", conquistas,
     [](const Valor&, double v) { return frase("%s conquista(s)", v); }},
    {"eventos", "Eventos", [](const Valor& ch) { return contado(ch["eventosSrv"]["vitorias"]); },
     [](const Valor&, double v) { return frase("%s vitória(s) em eventos", v); }},
};

Valor cfg() { return dados().obter("game")["ranking"]; }

// Which lists are shown. Settings that name none that exists show all.
std::vector<size_t> oferecidas() {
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
            if (x[i] != y[j]) return static_cast<unsigned char>(x[i]) < static_cast<unsigned char>(y[j]);
            ++i, ++j;
            continue;
        }
        const auto numero = [](const std::string& t, size_t& k) {
            while (k < t.size() && t[k] == '0') ++k;
            const size_t de = k;
            while (k < t.size() && algarismo(t[k])) ++k;
            return std::string_view(t).substr(de, k - de);
        };
        const std::string_view m = numero(x, i), n = numero(y, j);
        if (m != n) return m.size() != n.size() ? m.size() < n.size() : m < n;
    }
    return x.size() - i < y.size() - j;
}

}  // namespace

void SubclasseRanking::montar() {
    const double agora = JS::agora();
    if (montado_em_ > 0 && agora - montado_em_ < JS::nz(cfg()["cacheSeg"], CACHE_SEG).real() * 1000) return;
    listas_.assign(std::size(LISTAS), {});
    for (const Valor& l : s_.banco.linhas("SELECT p.id, p.nome, p.classe, p.dados FROM personagens p "
                                          "JOIN contas c ON c.id = p.contaId "
                                          "WHERE p.apagado = 0 AND c.bloqueado = 0")) {
        const int64_t id = l["id"].inteiro();
        const auto cx = s_.presentes.do_personagem(id);
        const Valor ch = cx && cx->ch.eh_dic() ? cx->ch : json_ou_nulo(l["dados"].vista())["character"];
        if (!ch.eh_dic()) continue;
        for (size_t i = 0; i < std::size(LISTAS); ++i)
            if (const double v = LISTAS[i].valor(ch); v > 0 || i == 0)
                listas_[i].push_back({.id = id,
                                      .nome = l["nome"].texto(),
                                      .classe = l["classe"].texto(),
                                      .nivel = JS::ou(ch["level"], 1.0),
                                      .v = v,
                                      .extra = LISTAS[i].texto(ch, v)});
    }
    for (Lista& l : listas_)
        std::ranges::sort(l, [](const Lugar& a, const Lugar& b) {
            return a.v != b.v ? a.v > b.v : antes_no_nome(a.nome, b.nome);
        });
    montado_em_ = agora;
}

Valor SubclasseRanking::ver(const Conexao::Ref& cx, const Valor& m) {
    montar();
    const std::vector<size_t> quais = oferecidas();
    size_t qual = quais.front();
    const Valor abas = lista(), melhores = lista();
    for (const size_t i : quais) {
        abas.juntar(dic({{"id", LISTAS[i].id}, {"nome", LISTAS[i].nome}}));
        if (m["aba"].vista() == LISTAS[i].id) qual = i;
    }
    const Lista& l = listas_[qual];
    const double top = JS::nz(cfg()["top"], TOP).real();
    Valor eu;
    for (size_t i = 0; i < l.size(); ++i) {
        const Valor pos = static_cast<int64_t>(i + 1);
        if (static_cast<double>(i) < top)
            melhores.juntar(dic({{"nome", l[i].nome},
                                 {"classe", l[i].classe},
                                 {"nivel", l[i].nivel},
                                 {"extra", l[i].extra},
                                 {"pos", pos}}));
        if (l[i].id == cx->pers_id()) eu = dic({{"pos", pos}, {"extra", l[i].extra}});
    }
    return feito({{"abas", abas},
                  {"aba", LISTAS[qual].id},
                  {"l", melhores},
                  {"eu", eu},
                  {"total", static_cast<int64_t>(l.size())},
                  {"atualizado", montado_em_}});
}
