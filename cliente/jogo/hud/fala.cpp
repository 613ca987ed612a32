/*
 * Turns a typed chat line into a channel, a text and a receiver, and builds the coloured line that
 * the log shows. Reading starts from the channel of the open tab, lets a slash command replace it,
 * and fills in the receiver last. The receiver is remembered in `privado`: /w and /r write it, so
 * later lines in the private tab reach the same person without a command. An answer needs
 * `respondo`, which the owner of the object has to set. Colours, prefixes and whole lines come
 * from static functions that keep no state.
 */
#include "cliente/jogo/hud/fala.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "comum/frase.h"
#include "comum/texto.h"

using namespace kit;

namespace {

constexpr std::string_view ATALHOS =
    "Atalhos do chat: /g global · /p grupo · /gu guilda · /l local · /w Nome mensagem · /r responder · /j "
    "júri";

// A text of nothing but blanks gives an empty view. The result points into the caller's text and
// must not outlive it.
std::string_view aparar(std::string_view t) {
    const size_t a = t.find_first_not_of(" \t\r\n");
    return a == std::string_view::npos ? std::string_view()
                                       : t.substr(a, t.find_last_not_of(" \t\r\n") - a + 1);
}

// The first word, and what follows it.
std::pair<std::string, std::string_view> separar(std::string_view t) {
    // Without a space the whole text is the word and the rest is empty: "g" gives "g" and "".
    const size_t fim = std::min(t.find(' '), t.size());
    return {std::string(t.substr(0, fim)), aparar(t.substr(fim))};
}

// The longest of these names that the text begins with, and what follows it.
std::pair<std::string, std::string_view> separar_nome(std::string_view t,
                                                      const std::vector<std::string>& nomes) {
    // Case does not count, and a blank must follow the name, so "Ana" is not found in "Anabela
    // oi". With "Ana" and "Ana Lua" both known, "ana lua oi" belongs to "Ana Lua" and leaves "oi".
    const std::string escrito = texto::minusculo(t);
    const std::string* achado = nullptr;
    for (const std::string& n : nomes)
        if (!n.empty() && (!achado || n.size() > achado->size()) &&
            escrito.starts_with(texto::minusculo(n) + " "))
            achado = &n;
    if (!achado) return {};
    // The name comes back as the list spells it, not as the player typed it.
    return {*achado, aparar(t.substr(achado->size()))};
}

// A tab without a channel of its own speaks to those nearby.
std::string canal_da_aba(std::string_view aba) {
    for (const char* c : {"global", "grupo", "guilda", "privado", "juri"})
        if (aba == c) return c;
    return "local";
}

const std::map<std::string, const char*> COMANDOS{
    {"g", "global"},    {"global", "global"}, {"p", "grupo"},         {"grupo", "grupo"},
    {"party", "grupo"}, {"gu", "guilda"},     {"guilda", "guilda"},   {"l", "local"},
    {"local", "local"}, {"s", "local"},       {"j", "juri"},          {"juri", "juri"},
    {"w", "privado"},   {"pm", "privado"},    {"privado", "privado"}, {"sussurrar", "privado"},
};

}  // namespace

Fala::Envio Fala::ler(std::string_view digitado, std::string_view aba,
                      const std::vector<std::string>& conhecidos) {
    const std::string_view t = aparar(digitado);
    Envio e{canal_da_aba(aba), std::string(t)};
    if (t.starts_with('/')) {
        auto [palavra, resto] = separar(t.substr(1));
        // `palavra` is a copy, so it can be lowered in place while `resto` still points into what
        // was typed. The keys of COMANDOS are lower case, hence "/G" works like "/g".
        std::transform(palavra.begin(), palavra.end(), palavra.begin(),
                       [](unsigned char c) { return std::tolower(c); });
        if (palavra == "r") {
            if (respondo.empty()) return {.aviso = "Ninguém mandou mensagem privada para você ainda."};
            // This stands even when no text follows: a bare "/r" sends nothing, but private words
            // go to that person from now on.
            privado = respondo;
            e = {"privado", std::string(resto)};
        } else if (const auto c = COMANDOS.find(palavra); c == COMANDOS.end()) {
            return {.aviso = std::string(ATALHOS)};
        } else {
            e = {c->second, std::string(resto)};
            if (e.canal == "privado") {
                auto [nome, mensagem] = separar_nome(resto, conhecidos);
                // No known name fits, so the first word has to do. "/w Rosa Maria oi" gives "Rosa"
                // with the text "Maria oi", and `talvez` warns that the name may be longer.
                if (nome.empty()) std::tie(nome, mensagem) = separar(resto), e.talvez = true;
                if (nome.empty() || mensagem.empty()) return {.aviso = "Use: /w Nome mensagem"};
                // Set after the check above, so a failed /w leaves the former receiver in place.
                privado = nome;
                e.texto = mensagem;
            }
        }
    }
    // Blank input, or a channel command with nothing behind it, ends here without a notice.
    if (e.texto.empty()) return {};
    if (e.canal != "privado") return e;
    if (privado.empty())
        return {.aviso = "Para quem? Use /w Nome mensagem (ou o menu do jogador → Mensagem privada)."};
    // The private tab, /r and /w all meet here, so the receiver is taken from one place.
    e.para = privado;
    return e;
}

std::string Fala::dica(std::string_view aba) const {
    if (aba == "global") return "Global (todos): {Enter|Toque} para falar";
    if (aba == "grupo") return "Grupo: {Enter|Toque} para falar";
    if (aba == "guilda") return "Guilda: {Enter|Toque} para falar";
    if (aba == "juri") return "Júri: {Enter|Toque} para falar";
    if (aba == "privado") return privado.empty() ? "Privado: /w Nome mensagem" : "Privado para " + privado;
    return "{Enter|Toque} para conversar · /g /p /gu /w Nome";
}

Cor Fala::cor_do_canal(std::string_view canal) {
    if (canal == "global") return "#ffcf6b";
    if (canal == "guilda") return "#a3cc5e";
    if (canal == "grupo") return "#93d5e6";
    if (canal == "privado") return "#e0b1ea";
    if (canal == "juri") return "#f28a83";
    return TEXTO;
}

Rico Fala::prefixo(const LinhaDoChat& l) {
    std::string nome;
    if (l.canal == "global") nome = "Global";
    if (l.canal == "grupo") nome = "Grupo";
    if (l.canal == "guilda") nome = "Guilda";
    // The speaker's name follows the prefix, so a received line reads "[De] Ana:" and one's own
    // reads "[Para Ana]" before one's own name.
    if (l.canal == "privado") nome = l.eu ? "Para " + l.para : "De";
    if (l.canal == "juri") nome = l.papel == "reu" ? "RÉU" : l.papel == "juiz" ? "JUIZ" : "JÚRI";
    // Local lines and unknown channels have no prefix.
    if (nome.empty()) return {};
    return colorido(cor_do_canal(l.canal), marcado("[b]%s[/b] ", "[" + nome + "]"));
}

Rico Fala::escrita(const LinhaDoChat& l) {
    // A line said once shows no count; said three times it ends in "×3". The count joins the text
    // before it is coloured and so shares its colour.
    const std::string vezes = l.vezes > 1 ? frase(" ×%s", l.vezes) : "";
    if (l.canal == "sistema") return colorido(l.erro ? Cor("#f28a83") : Cor(TITULO), esc(l.texto + vezes));
    const Rico texto =
        l.canal == "privado" ? colorido(cor_do_canal(l.canal), esc(l.texto + vezes)) : esc(l.texto + vezes);
    return prefixo(l) + colorido(l.eu ? CIANO : Cor("#f3c84d"), marcado("[b]%s:[/b] ", l.nome)) + texto;
}
