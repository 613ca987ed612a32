/*
 * Opens the short forms of a table in two passes. Abertura first turns the series into one
 * dictionary of words for each member, then walks the table and repeats an entry for the members
 * its key or `id` names, carrying the words chosen so far down in `ditos`. Falta steers this walk:
 * it is thrown where a member lacks a word and caught where the entry, or its optional key, can be
 * left out. Real mistakes are std::runtime_error and pass through those catches. Copying records
 * by `como` comes second, because many ids exist only once the series are open.
 */
#include "ferramentas/tabelas/series.h"

#include <cmath>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>

#include "motor/valores/json.h"

namespace {

struct Falta {};  // the member says nothing about a word: this entry is not for it

std::string escrito(const Valor& v) { return v.eh_texto() ? v.texto() : escrever_json(v); }

class Abertura {
  public:
    // Both ways of writing a series end up as member -> words. `palavras_` gathers the series'
    // names and what their members say, so that `palavra` can tell a gap from a mistake.
    explicit Abertura(const Valor& series) : series_(dic()) {
        for (const auto& [nome, serie] : series.itens()) {
            const Valor membros = serie["membros"].eh_lista() ? por_membro(serie) : serie;
            series_.por(nome, membros);
            palavras_.emplace(nome);
            for (const auto& [membro, diz] : membros.itens())
                for (const auto& [palavra, valor] : diz.itens()) palavras_.emplace(palavra);
        }
    }

    // `ditos`: what the members chosen so far say.
    Valor abrir(const Valor& v, const Valor& ditos) const {
        if (v.eh_texto()) return faixa(texto(v, ditos));
        if (v.eh_lista()) {
            const Valor saida = lista();
            // An element without a series in its `id` has no catch of its own: a Falta inside it
            // leaves out the entry around the list.
            for (const Valor& e : v.elementos())
                cada(e["id"].vista(), ditos, [&](const Valor& d) { saida.juntar(abrir(e, d)); });
            return saida;
        }
        if (!v.eh_dic()) return v;
        const Valor saida = dic();
        for (const auto& [chave, valor] : v.itens()) {
            const bool opcional = chave.ends_with('?');
            const std::string_view nome = opcional ? chave.substr(0, chave.size() - 1) : chave;
            const auto por = [&, &valor = valor](const Valor& d) {
                // The value is opened before it is stored, so a Falta from it leaves no half entry
                // in `saida`.
                const std::string aberta = escrito(texto(nome, d));
                if (saida.tem(aberta)) throw std::runtime_error("\"" + aberta + "\" stands twice");
                saida.por(aberta, abrir(valor, d));
            };
            // An optional key does not go through `cada`: it uses the members already chosen and
            // starts no series itself.
            if (opcional) try {
                    por(ditos);
                } catch (Falta) {
                }
            else
                cada(nome, ditos, por);
        }
        return saida;
    }

  private:
    // Turns columns into rows: membros ["01", "07"] with antes [null, "01"] gives "01" no `antes`
    // at all and "07" the text "01".
    static Valor por_membro(const Valor& serie) {
        const Valor membros = dic();
        for (size_t i = 0; i < serie["membros"].tamanho(); ++i) {
            const Valor diz = membros.dic_em(escrito(serie["membros"][i]));
            for (const auto& [palavra, valores] : serie.itens())
                if (palavra != "membros" && !valores[i].nulo()) diz.por(palavra, valores[i]);
        }
        return membros;
    }

    // Calls f once for each member of the series that the name holds; just once when it holds none.
    template <class F>
    void cada(std::string_view nome, const Valor& ditos, F f) const {
        // Chooses one series, then looks at the name again with it in `ditos`, which is what ends
        // the recursion. "<PECA>_<N>" with two members in each makes four calls of f. The catch
        // sits inside the loop, so a member that lacks a word does not stop the next.
        const std::optional<std::string> serie = serie_em(nome, ditos);
        if (!serie) return f(ditos);
        for (const auto& [membro, diz] : series_[*serie].itens()) {
            const Valor mais = dic();
            mais.fundir(ditos);
            mais.fundir(diz);
            mais.por(*serie, membro);
            try {
                cada(nome, mais, f);
            } catch (Falta) {
            }
        }
    }

    std::optional<std::string> serie_em(std::string_view nome, const Valor& ditos) const {
        for (size_t de = nome.find('<'); de != std::string_view::npos; de = nome.find('<', de + 1)) {
            const std::string_view palavra = nome.substr(de + 1, nome.find('>', de) - de - 1);
            // Plain words such as <metal> are passed over, and so is a series whose member is
            // already chosen; `texto` fills them in later.
            if (series_.tem(palavra) && !ditos.tem(palavra)) return std::string(palavra);
        }
        return {};
    }

    const Valor& palavra(std::string_view nome, const Valor& ditos) const {
        if (ditos.tem(nome)) return ditos[nome];
        if (!palavras_.contains(nome))
            throw std::runtime_error("no series knows <" + std::string(nome) + ">");
        throw Falta{};
    }

    // What a word says may hold words itself.
    Valor dito(std::string_view nome, const Valor& ditos) const {
        const bool opcional = nome.ends_with('?');
        if (opcional) nome.remove_suffix(1);
        if (opcional && !ditos.tem(nome)) return "";
        const Valor& v = palavra(nome, ditos);
        return v.eh_texto() ? texto(v, ditos) : abrir(v, ditos);
    }

    // "A_[01-03]" -> ["A_01", "A_02", "A_03"]
    static Valor faixa(const Valor& v) {
        const std::string t = v.texto();
        // The closing bracket must stand exactly six places after the opening one: two digits, a
        // hyphen, two digits. Text of another form comes back unchanged, and a range that runs
        // backwards gives an empty list.
        const size_t de = t.find('['), ate = t.find(']', de);
        if (de == std::string::npos || ate != de + 6 || t[de + 3] != '-') return v;
        const Valor todos = lista();
        for (int n = std::stoi(t.substr(de + 1, 2)); n <= std::stoi(t.substr(de + 4, 2)); ++n)
            todos.juntar(t.substr(0, de) + static_cast<char>('0' + n / 10) + static_cast<char>('0' + n % 10) +
                         t.substr(ate + 1));
        return todos;
    }

    Valor texto(const Valor& v, const Valor& ditos) const {
        const std::string_view t = v.vista();
        // With arma = 6, "=arma*1.2" is 7.2 and becomes 7; with 11 it is 13.2 and becomes 13. "~"
        // rounds to four decimals instead.
        if (t.starts_with('=')) return static_cast<int64_t>(std::floor(produto(t.substr(1), ditos) + 0.5));
        if (t.starts_with('~')) return std::floor(produto(t.substr(1), ditos) * 1e4 + 0.5) / 1e4;
        // The first ">" must also be the last character, so "<a><b>" is joined as text below,
        // while a lone "<arma>" stays a number.
        if (t.starts_with('<') && t.find('>') == t.size() - 1) return dito(t.substr(1, t.size() - 2), ditos);
        std::string saida;
        for (size_t i = 0; i < t.size(); ++i) {
            const size_t fim = t[i] == '<' ? t.find('>', i) : std::string_view::npos;
            if (fim == std::string_view::npos) {
                saida += t[i];
                continue;
            }
            saida += escrito(dito(t.substr(i + 1, fim - i - 1), ditos));
            i = fim;
        }
        return saida;
    }

    double produto(std::string_view t, const Valor& ditos) const {
        double total = 1;
        while (!t.empty()) {
            const size_t fim = std::min(t.find('*'), t.size());
            const std::string fator(t.substr(0, fim));
            char* resto = nullptr;
            const double numero = std::strtod(fator.c_str(), &resto);
            // A factor that strtod reads to its end is a number, another one is a word. A word
            // without a numeric value brings in NAN, which the test after the loop turns into an
            // error.
            total *= resto && !*resto ? numero : palavra(fator, ditos).real(NAN);
            t.remove_prefix(std::min(fim + 1, t.size()));
        }
        if (!std::isfinite(total)) throw std::runtime_error("no number");
        return total;
    }

    Valor series_;
    std::set<std::string, std::less<>> palavras_;
};

using Registros = std::map<std::string, Valor, std::less<>>;

void achar_registros(const Valor& v, Registros& todos) {
    // Records that are copies themselves are not offered as sources, and of two with the same id
    // the first one stays.
    if (v["id"].eh_texto() && !v.tem("como")) todos.emplace(v["id"].texto(), v);
    for (const Valor& e : v.elementos()) achar_registros(e, todos);
    for (const auto& [chave, e] : v.itens()) achar_registros(e, todos);
}

Valor copiar_registros(const Valor& v, const Registros& todos) {
    if (v.eh_lista()) {
        const Valor saida = lista();
        for (const Valor& e : v.elementos()) saida.juntar(copiar_registros(e, todos));
        return saida;
    }
    if (!v.eh_dic()) return v;
    const Valor saida = dic();
    if (v["como"].eh_texto()) {
        const auto igual = todos.find(v["como"].vista());
        if (igual == todos.end()) throw std::runtime_error("no record is called " + v["como"].texto());
        // The clone goes in first and the record's own keys are put over it, so they win. Cloning
        // keeps those writes away from the source, which other records may copy too.
        saida.fundir(igual->second.clonar());
    }
    for (const auto& [chave, e] : v.itens())
        if (chave != "como" || !e.eh_texto()) saida.por(chave, copiar_registros(e, todos));
    return saida;
}

}  // namespace

Valor abrir_series(const Valor& tabela, const Valor& series) {
    Valor aberta;
    try {
        aberta = Abertura(series).abrir(tabela, dic());
    } catch (Falta) {
        // No entry is left here that could be dropped, and Falta is no std::exception, so callers
        // get an error they can print.
        throw std::runtime_error("a word of a series stands outside one");
    }
    Registros todos;
    achar_registros(aberta, todos);
    return copiar_registros(aberta, todos);
}
