/*
 * Turns JSON text into a Valor in one pass and writes a Valor back as text, both by recursion
 * under the same depth limit. The reader keeps one position in the text; a step starts where the
 * one before it stopped, and a false return travels up to the top, leaving the position near the
 * fault for the line number. Texts pass through one reused buffer, so its content must be taken
 * before the next text is read. The writer appends to a single string and hands its form settings
 * down unchanged.
 */
#include "motor/valores/json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace {

// Bounds the recursion of reader and writer. The outermost list or dictionary is level 0, and
// level 200 is the last one accepted.
constexpr int PROFUNDIDADE_MAXIMA = 200;
// Below this size a real holds whole numbers exactly, so they can be written through int64_t
// without loss.
constexpr double INTEIRO_EXATO = 9007199254740992.0;  // 2^53

class Leitor {
  public:
    explicit Leitor(std::string_view texto) : t_(texto) {}

    // Skips a byte order mark, reads one value and accepts nothing but blanks after it. On failure
    // `saida` may hold a part of the value.
    bool tudo(Valor& saida) {
        if (t_.starts_with("\xEF\xBB\xBF")) p_ = 3;
        if (!valor(saida, 0)) return false;
        espacos();
        return p_ == t_.size() || falhar("texto depois do fim");
    }

    ErroJson erro() const {
        // A backslash at the very end of the text leaves p_ one past it, hence the min.
        const auto ate = t_.substr(0, std::min(p_, t_.size()));
        return {1 + static_cast<int>(std::ranges::count(ate, '\n')), mensagem_};
    }

  private:
    bool falhar(const char* mensagem) {
        // The first message stays. Returning false lets callers fail and leave in one statement.
        if (!mensagem_) mensagem_ = mensagem;
        return false;
    }
    void espacos() {
        while (p_ < t_.size() && (t_[p_] == ' ' || t_[p_] == '\n' || t_[p_] == '\r' || t_[p_] == '\t')) ++p_;
    }
    // The end of the text looks like '\0'. No rule accepts that character, so callers need no
    // separate check for the end.
    char olhar() const { return p_ < t_.size() ? t_[p_] : '\0'; }
    bool palavra(std::string_view esperada, Valor valor, Valor& saida) {
        // substr shortens itself at the end, so a cut "tru" just compares unequal. What follows
        // the word is left to the caller: "truex" fails there on the x.
        if (t_.substr(p_, esperada.size()) != esperada) return falhar("palavra desconhecida");
        p_ += esperada.size();
        saida = std::move(valor);
        return true;
    }

    // Picks the rule by the first character after blanks. Whatever starts no other kind goes to
    // numero(), which refuses it unless it is a minus or a digit.
    bool valor(Valor& saida, int nivel) {
        espacos();
        switch (olhar()) {
            case '{':
            case '[':
                if (nivel > PROFUNDIDADE_MAXIMA) return falhar("fundo demais");
                return olhar() == '{' ? dicionario(saida, nivel) : lista(saida, nivel);
            case '"': {
                if (!texto()) return false;
                saida = Valor(std::string_view(buffer_));
                return true;
            }
            case 't':
                return palavra("true", true, saida);
            case 'f':
                return palavra("false", false, saida);
            case 'n':
                return palavra("null", nullptr, saida);
            default:
                return numero(saida);
        }
    }

    bool dicionario(Valor& saida, int nivel) {
        saida = Valor::novo_dic();
        ++p_;
        espacos();
        // Only here may '}' stand in place of a key: after a comma the loop insists on a quote, so
        // {"a":1,} is refused.
        if (olhar() == '}') return ++p_, true;
        while (true) {
            espacos();
            if (olhar() != '"') return falhar("falta a chave entre aspas");
            if (!texto()) return false;
            // A copy, because reading the value overwrites buffer_ with its own texts.
            const std::string chave = buffer_;
            espacos();
            if (olhar() != ':') return falhar("falta ':'");
            ++p_;
            Valor v;
            if (!valor(v, nivel + 1)) return false;
            // A repeated key replaces the earlier value and keeps its place: {"a":1,"b":2,"a":3}
            // gives a = 3, then b = 2.
            saida.por(chave, std::move(v));
            espacos();
            const char c = olhar();
            if (c != ',' && c != '}') return falhar("falta ',' ou '}'");
            ++p_;
            if (c == '}') return true;
        }
    }

    bool lista(Valor& saida, int nivel) {
        saida = Valor::nova_lista();
        ++p_;
        espacos();
        // As with dictionaries, an empty list is settled before the loop; in [1,] the bracket
        // after the comma reaches valor() and fails as a value.
        if (olhar() == ']') return ++p_, true;
        while (true) {
            Valor v;
            if (!valor(v, nivel + 1)) return false;
            saida.juntar(std::move(v));
            espacos();
            const char c = olhar();
            if (c != ',' && c != ']') return falhar("falta ',' ou ']'");
            ++p_;
            if (c == ']') return true;
        }
    }

    // Walks over the number by hand first, since from_chars alone would also take forms such as
    // "inf" or "5.", and then converts exactly the span that was walked.
    bool numero(Valor& saida) {
        const size_t inicio = p_;
        if (olhar() == '-') ++p_;
        auto digitos = [&] {
            const size_t antes = p_;
            while (olhar() >= '0' && olhar() <= '9') ++p_;
            return p_ > antes;
        };
        if (!digitos()) return falhar("valor inesperado");
        // The comma operator steps over the point before digits are required, so "1." fails.
        if (olhar() == '.' && (++p_, !digitos())) return falhar("número incompleto");
        if (olhar() == 'e' || olhar() == 'E') {
            ++p_;
            if (olhar() == '+' || olhar() == '-') ++p_;
            if (!digitos()) return falhar("número incompleto");
        }
        double v = 0;
        const auto [fim, codigo] = std::from_chars(t_.data() + inicio, t_.data() + p_, v);
        // 1e999 is well formed but fits no double, and ends here.
        if (codigo != std::errc() || fim != t_.data() + p_) return falhar("número fora do alcance");
        saida = Valor(v);
        return true;
    }

    // Reads a text into buffer_, checking that it is UTF-8.
    bool texto() {
        // p_ stands on the opening quote, and ends behind the closing one on success.
        buffer_.clear();
        ++p_;
        while (true) {
            const size_t inicio = p_;
            // Plain ASCII is copied in whole runs; a quote, a backslash, a control or a byte from
            // 0x80 up stops the run and is handled below.
            while (p_ < t_.size() && t_[p_] != '"' && t_[p_] != '\\' &&
                   static_cast<uint8_t>(t_[p_]) >= 0x20 && static_cast<uint8_t>(t_[p_]) < 0x80)
                ++p_;
            buffer_.append(t_, inicio, p_ - inicio);
            if (p_ >= t_.size()) return falhar("texto sem fim");
            const auto c = static_cast<uint8_t>(t_[p_]);
            if (c == '"') return ++p_, true;
            if (c == '\\') {
                if (!escape()) return false;
            } else if (c < 0x20) {
                return falhar("controle dentro do texto");
            } else if (!utf8()) {
                return falhar("texto não é UTF-8");
            }
        }
    }

    bool utf8() {
        // Bytes past the end read as 0, which is no continuation byte, so a sequence cut off by
        // the end fails without a length check.
        const auto byte = [&](size_t i) { return p_ + i < t_.size() ? static_cast<uint8_t>(t_[p_ + i]) : 0; };
        const int c = byte(0);
        const int n = c >= 0xF0 ? 4 : c >= 0xE0 ? 3 : 2;
        // 0xC0 and 0xC1 could only start overlong forms, and nothing above 0xF4 starts a code
        // point.
        if (c < 0xC2 || c > 0xF4) return false;
        for (int i = 1; i < n; ++i)
            if ((byte(i) & 0xC0) != 0x80) return false;
        // Overlong forms, halves of pairs and what lies beyond the last code point.
        if ((c == 0xE0 && byte(1) < 0xA0) || (c == 0xED && byte(1) > 0x9F) || (c == 0xF0 && byte(1) < 0x90) ||
            (c == 0xF4 && byte(1) > 0x8F))
            return false;
        // Buffer and position change only once the whole sequence is accepted.
        buffer_.append(t_, p_, n);
        p_ += n;
        return true;
    }

    bool hexa(unsigned& saida) {
        if (p_ + 4 > t_.size()) return false;
        const auto [fim, codigo] = std::from_chars(t_.data() + p_, t_.data() + p_ + 4, saida, 16);
        // All four characters must be used: from_chars stops early at the G of "12G4" and reports
        // no error for it.
        if (codigo != std::errc() || fim != t_.data() + p_ + 4) return false;
        p_ += 4;
        return true;
    }

    bool escape() {
        ++p_;
        const char c = olhar();
        ++p_;
        switch (c) {
            case '"':
            case '\\':
            case '/':
                buffer_ += c;
                return true;
            case 'b':
                buffer_ += '\b';
                return true;
            case 'f':
                buffer_ += '\f';
                return true;
            case 'n':
                buffer_ += '\n';
                return true;
            case 'r':
                buffer_ += '\r';
                return true;
            case 't':
                buffer_ += '\t';
                return true;
            case 'u':
                break;
            default:
                return falhar("escape desconhecido");
        }
        unsigned ponto = 0;
        if (!hexa(ponto)) return falhar("escape incompleto");
        if (ponto >= 0xD800 && ponto < 0xDC00 && t_.substr(p_, 2) == "\\u") {
            unsigned baixo = 0;
            p_ += 2;
            if (!hexa(baixo) || baixo < 0xDC00 || baixo > 0xDFFF) return falhar("par incompleto");
            ponto = 0x10000 + ((ponto - 0xD800) << 10) + (baixo - 0xDC00);
        }
        // A half on its own becomes the replacement character, so buffer_ stays valid UTF-8.
        if (ponto >= 0xD800 && ponto < 0xE000) ponto = 0xFFFD;
        // Encodes the code point in one to four bytes, six bits in each byte after the first: 0xE9
        // becomes 0xC0 | 3 and 0x80 | 0x29, that is C3 A9.
        if (ponto < 0x80) {
            buffer_ += static_cast<char>(ponto);
        } else if (ponto < 0x800) {
            buffer_ += static_cast<char>(0xC0 | ponto >> 6);
            buffer_ += static_cast<char>(0x80 | (ponto & 63));
        } else if (ponto < 0x10000) {
            buffer_ += static_cast<char>(0xE0 | ponto >> 12);
            buffer_ += static_cast<char>(0x80 | (ponto >> 6 & 63));
            buffer_ += static_cast<char>(0x80 | (ponto & 63));
        } else {
            buffer_ += static_cast<char>(0xF0 | ponto >> 18);
            buffer_ += static_cast<char>(0x80 | (ponto >> 12 & 63));
            buffer_ += static_cast<char>(0x80 | (ponto >> 6 & 63));
            buffer_ += static_cast<char>(0x80 | (ponto & 63));
        }
        return true;
    }

    std::string_view t_;
    size_t p_ = 0;
    // The text read last, with escapes resolved. It is kept between texts to reuse its memory.
    std::string buffer_;
    // Null until something fails.
    const char* mensagem_ = nullptr;
};

// Escapes only quotes, backslashes and controls below 0x20; other bytes, UTF-8 included, pass as
// they are. `inicio` marks the start of the run not yet appended, so ordinary stretches go out in
// one piece.
void escrever_texto(std::string& s, std::string_view texto) {
    s += '"';
    size_t inicio = 0;
    for (size_t i = 0; i < texto.size(); ++i) {
        const auto c = static_cast<uint8_t>(texto[i]);
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        s.append(texto, inicio, i - inicio);
        inicio = i + 1;
        switch (c) {
            case '"':
                s += "\\\"";
                break;
            case '\\':
                s += "\\\\";
                break;
            case '\n':
                s += "\\n";
                break;
            case '\r':
                s += "\\r";
                break;
            case '\t':
                s += "\\t";
                break;
            default: {
                static constexpr char HEXA[] = "0123456789abcdef";
                s += "\\u00";
                s += HEXA[c >> 4];
                s += HEXA[c & 15];
            }
        }
    }
    s.append(texto, inicio, texto.size() - inicio);
    s += '"';
}

void escrever_numero(std::string& s, double n) {
    if (!std::isfinite(n)) {
        s += "null";
        return;
    }
    std::array<char, 32> b;
    // Whole numbers go through int64_t, because the shortest form of 100000.0 would be 1e+05. This
    // also writes -0.0 as 0.
    const auto r = std::abs(n) < INTEIRO_EXATO && n == std::trunc(n)
                       ? std::to_chars(b.data(), b.data() + b.size(), static_cast<int64_t>(n))
                       : std::to_chars(b.data(), b.data() + b.size(), n);
    s.append(b.data(), r.ptr);
}

struct Forma {
    bool ordenado = false;
    bool legivel = false;
};

// Does nothing in the compact forms, so callers need not ask which form is wanted.
void quebra(std::string& s, Forma forma, int nivel) {
    if (forma.legivel) s.append("\n").append(static_cast<size_t>(nivel) * 2, ' ');
}

void escrever(std::string& s, const Valor& v, Forma forma, int nivel) {
    switch (v.tipo()) {
        case Valor::Tipo::Nulo:
            s += "null";
            return;
        case Valor::Tipo::Logico:
            s += v.logico() ? "true" : "false";
            return;
        case Valor::Tipo::Texto:
            escrever_texto(s, v.vista());
            return;
        case Valor::Tipo::Real:
            escrever_numero(s, v.real());
            return;
        case Valor::Tipo::Inteiro: {
            // Beyond 2^53 the neighbouring real is written: it is what every reader of the text will hold.
            const int64_t n = v.inteiro();
            // Converted before std::abs, since the lowest int64_t has no positive counterpart.
            if (std::abs(static_cast<double>(n)) >= INTEIRO_EXATO)
                return escrever_numero(s, static_cast<double>(n));
            std::array<char, 24> b;
            s.append(b.data(), std::to_chars(b.data(), b.data() + b.size(), n).ptr);
            return;
        }
        default:
            break;
    }
    // Checked after the simple kinds, so only lists and dictionaries are cut off. It also ends the
    // walk when a container holds itself.
    if (nivel > PROFUNDIDADE_MAXIMA) {
        s += "null";
        return;
    }
    bool primeiro = true;
    // Runs before each entry: a comma except before the first, then the line break. `primeiro`
    // stays true when there were no entries, which keeps [] and {} on one line.
    auto separar = [&] {
        if (!std::exchange(primeiro, false)) s += ',';
        quebra(s, forma, nivel + 1);
    };
    if (v.eh_lista()) {
        s += '[';
        for (const Valor& e : v.elementos()) separar(), escrever(s, e, forma, nivel + 1);
        if (!primeiro) quebra(s, forma, nivel);
        s += ']';
        return;
    }
    auto par = [&](const Valor::Item& item) {
        separar();
        escrever_texto(s, item.chave());
        s += forma.legivel ? ": " : ":";
        escrever(s, item.valor, forma, nivel + 1);
    };
    s += '{';
    if (forma.ordenado) {
        std::vector<const Valor::Item*> itens;
        // Sorts pointers, so the dictionary keeps its own order and no item is copied.
        for (const Valor::Item& item : v.itens()) itens.push_back(&item);
        std::ranges::sort(itens, {}, [](const Valor::Item* i) { return i->chave(); });
        for (const Valor::Item* item : itens) par(*item);
    } else {
        for (const Valor::Item& item : v.itens()) par(item);
    }
    if (!primeiro) quebra(s, forma, nivel);
    s += '}';
}

std::string escrito(const Valor& v, Forma forma) {
    std::string s;
    escrever(s, v, forma, 0);
    return s;
}

}  // namespace

std::optional<Valor> ler_json(std::string_view texto, ErroJson* erro) {
    Leitor leitor(texto);
    Valor v;
    if (leitor.tudo(v)) return v;
    // Written only on failure; after a success the caller's ErroJson is as it was.
    if (erro) *erro = leitor.erro();
    return std::nullopt;
}

Valor json_ou_nulo(std::string_view texto) { return ler_json(texto).value_or(Valor()); }

std::string escrever_json(const Valor& valor) { return escrito(valor, {}); }
std::string escrever_json_ordenado(const Valor& valor) { return escrito(valor, {.ordenado = true}); }
std::string escrever_json_legivel(const Valor& valor) { return escrito(valor, {.legivel = true}) + "\n"; }
// Appends to what `saida` already holds.
void acrescentar_json(std::string& saida, const Valor& valor) { escrever(saida, valor, {}, 0); }

// Unlike the JSON writers, which give null, this names the non-finite numbers.
std::string texto_de_numero(double numero) {
    if (std::isnan(numero)) return "NaN";
    if (std::isinf(numero)) return numero < 0 ? "-Infinity" : "Infinity";
    std::string s;
    escrever_numero(s, numero);
    return s;
}
