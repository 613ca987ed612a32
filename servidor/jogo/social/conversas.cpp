/*
 * Turns one chat request into a line on the screens of those who should hear it. falar runs the
 * checks in a fixed order, lets destinar collect the listeners in a Linha, and only then counts,
 * keeps and sends it; a channel that is not on its list is spoken aloud through the world instead.
 * How often he spoke and what he said last hang on the state of his connection. The rooms of
 * trials are held in two maps that mirror each other, and the room methods have to change both
 * together.
 */
#include "servidor/jogo/social/conversas.h"

#include <algorithm>
#include <deque>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/texto.h"
#include "servidor/banco/datas.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr size_t NOME_MAX = 24;

// How often he spoke where. Leaving and coming back does not begin it anew.
struct Ritmo {
    static constexpr bool DO_PERSONAGEM = true;
    // For each channel the times of the accepted messages in milliseconds, oldest in front, which
    // is what lets depressa_demais trim from one end.
    std::map<std::string, std::deque<double>> canais;
};
struct UltimasFalas {
    std::deque<Valor> falas;
};

Valor regras() { return dados().obter("servidor")["social"]["chat"]; }

// Keeps the line as it was sent, already filtered, and drops the oldest ones beyond the limit:
// with 20, the 21st line pushes out the first.
void guardar(const Conexao::Ref& cx, const std::string& canal, const std::string& texto) {
    auto& falas = cx->estado<UltimasFalas>().falas;
    falas.push_back(dic({{"t", JS::agora()}, {"canal", canal}, {"texto", texto}}));
    while (static_cast<double>(falas.size()) > JS::ou(regras()["historico"], 20.0)) falas.pop_front();
}

// Empty means that he may speak, and then this message is already counted. A refused try is not
// counted, so trying again does not make the wait longer.
std::string depressa_demais(const Conexao::Ref& cx, const std::string& canal) {
    auto& vezes = cx->estado<Ritmo>().canais[canal];
    const Valor regra = regras()[canal];
    const double agora = JS::agora();
    while (!vezes.empty() && agora - vezes.front() >= MINUTO_MS) vezes.pop_front();
    // The pause runs from the last accepted message: with intervaloMs 2000 and a message at 10000,
    // one at 11500 is refused and one at 12000 goes through.
    if (!vezes.empty() && agora - vezes.back() < JS::ou(regra["intervaloMs"], 0.0))
        return "Calma: espere um pouco para mandar outra mensagem.";
    // What is older than a minute is gone by now, so the size is the count of the last minute.
    // With 30, the 31st waits until the oldest is a minute old.
    if (static_cast<double>(vezes.size()) >= JS::ou(regra["porMinuto"], 30.0))
        return "Mensagens demais neste canal: espere um pouco.";
    vezes.push_back(agora);
    return {};
}

// Cuts the text into letters, not bytes: "ç" takes two bytes in UTF-8 but has to count as one
// place and become one star. Each piece must take at least one byte, or the loop would not end.
std::vector<std::string> letras(std::string_view t) {
    std::vector<std::string> r;
    while (!t.empty()) {
        const std::string_view uma = texto::primeiros(t, 1);
        r.emplace_back(uma);
        t.remove_prefix(uma.size());
    }
    return r;
}

// Words that the game does not repeat become stars, also inside of others.
std::string filtrar(const std::string& fala) {
    // The search runs in the lower-case copy and the stars go into the one that is shown, at the
    // same index. This needs both to have the same number of letters.
    std::vector<std::string> mostra = letras(fala), procura = letras(texto::minusculo(fala));
    for (const Valor& palavra : regras()["filtro"].elementos()) {
        const std::vector<std::string> p = letras(texto::minusculo(JS::texto(palavra)));
        // An empty word would be found at every place without moving forward, and the loop below
        // would never end.
        if (p.empty()) continue;
        for (auto de = procura.begin();;) {
            de = std::search(de, procura.end(), p.begin(), p.end());
            if (de == procura.end()) break;
            const auto ate = de + static_cast<std::ptrdiff_t>(p.size());
            // With the word "abc" in "xABCy" the match covers the places 1 to 3, and what is shown
            // becomes "x***y".
            std::fill(mostra.begin() + (de - procura.begin()), mostra.begin() + (ate - procura.begin()), "*");
            // Covered here too, so that a later word of the list does not match letters that are
            // already hidden.
            std::fill(de, ate, "*");
            de = ate;
        }
    }
    std::string r;
    for (const std::string& l : mostra) r += l;
    return r;
}

}  // namespace

// The newest lines, in the order in which he said them. Without a connection, or when nothing was
// kept, the list is empty.
Valor Conversas::ultimas(const Conexao::Ref& cx, size_t quantas) {
    const Valor r = lista();
    const UltimasFalas* u = cx ? cx->estado_ou_nada<UltimasFalas>() : nullptr;
    if (!u) return r;
    const size_t n = u->falas.size();
    // With 15 lines and 10 wanted it starts at 5; with 4 lines at 0. The min keeps the unsigned
    // subtraction from going below zero.
    for (size_t i = n - std::min(n, quantas); i < n; ++i) r.juntar(u->falas[i]);
    return r;
}

// The refusal to show him, or empty when he may speak. It is read from the database for each
// message, so a change of the account counts from the next one on. A time that has been reached no
// longer mutes.
std::string Conversas::mudo(const Conexao::Ref& cx) {
    const Valor conta =
        s_.banco.linha("SELECT mudoAte, mudoMotivo FROM contas WHERE id = ?", {cx->conta_id()});
    const double ate = conta["mudoAte"].real();
    if (ate <= JS::agora()) return {};
    const std::string motivo = conta["mudoMotivo"].texto();
    return frase("Você está silenciado até %s%s", data_para_jogador(ate), motivo.empty() ? "." : ": " + motivo);
}

// After /w the first word is the name, unless nobody is called so and the next word belongs to it.
Valor Conversas::com_nome_inteiro(const Valor& m) {
    const auto online = [&](const std::string& nome) {
        return s_.presentes.do_personagem(s_.social->alvo_de(dic({{"nome", nome}}))["id"].inteiro()) !=
               nullptr;
    };
    const std::string para = m["para"].texto(), texto = m["texto"].texto();
    const size_t fim = texto.find(' ');
    // The request stays as it came when the game did not mark the name as doubtful, when no second
    // word follows, or when the short name is already somebody online.
    if (!JS::v(m["talvez"]) || fim == texto.npos || online(para)) return m;
    const std::string inteiro = para + " " + texto.substr(0, fim);
    // From "Ana" and "Maria oi" come "Ana Maria" and " oi". The new request carries only these two
    // fields, which is enough because falar has already read the channel from the old one.
    return online(inteiro) ? dic({{"para", inteiro}, {"texto", texto.substr(fim)}}) : m;
}

Valor Conversas::falar(const Conexao::Ref& cx, const Valor& pedido) {
    constexpr const char* CANAIS[] = {"global", "guilda", "grupo", "privado", "juri"};
    const std::string canal = pedido["canal"].texto();
    const Valor m = canal == "privado" ? com_nome_inteiro(pedido) : pedido;
    // Muted and jailed are checked before the channel is looked at, so that they hold for speaking
    // aloud as well. A prisoner gets past with "juri", but destinar still refuses him when he is
    // in no room.
    if (const std::string nao = mudo(cx); !nao.empty()) return recusa(nao);
    if (Personagem::preso(cx->ch) && canal != "juri")
        return recusa("Preso: você não pode usar o chat nem mandar mensagens privadas.");
    if (std::ranges::find(CANAIS, canal) == std::end(CANAIS)) return em_voz_alta(cx, m);

    const auto max = static_cast<size_t>(JS::ou(regras()[canal]["max"], 200.0));
    // Cut first, then filtered: a star takes the place of one letter, so the filter does not make
    // the text longer in letters.
    const std::string fala = filtrar(s_.social->limpar_texto(m["texto"], max));
    if (fala.empty()) return recusa("Mensagem vazia.");
    // The speaker is the first listener: he gets his own line back, and juntar finds him there and
    // does not add him twice.
    Linha linha{.aviso = dic({{"canal", canal},
                              {"de", MundoServidor::jid(*cx)},
                              {"deId", cx->pers_id()},
                              {"nome", cx->pers->nome},
                              {"texto", fala}}),
                .ouvintes = {cx}};
    // Before the count of messages, so that a line which nobody can get neither uses up his minute
    // nor enters his history.
    if (const Valor nao = destinar(cx, canal, m, linha); !nao.nulo()) return nao;
    if (const std::string nao = depressa_demais(cx, canal); !nao.empty()) return recusa(nao);
    guardar(cx, canal, fala);
    // Those who blocked him drop out quietly and he is still told that it went well. His own copy
    // stays in any case.
    std::erase_if(linha.ouvintes, [&](const Conexao::Ref& outro) {
        return outro != cx && s_.social->bloqueou(outro->pers_id(), cx->pers_id());
    });
    s_.rede.avisar(linha.ouvintes, "chat", linha.aviso);
    return feito();
}

// Here an empty message is no error and simply does nothing. Blocks are handed to the world as a
// condition, since the listeners are chosen there.
Valor Conversas::em_voz_alta(const Conexao::Ref& cx, const Valor& m) {
    const auto max = static_cast<size_t>(JS::ou(dados().obter("servidor")["rede"]["chatMax"], 200.0));
    const std::string fala = filtrar(s_.social->limpar_texto(m["texto"], max));
    if (fala.empty()) return feito();
    // Kept under "local" whatever the request called its channel, because that name can be
    // anything.
    guardar(cx, "local", fala);
    s_.mundo->chat(cx, dic({{"texto", fala}}), [&](const Conexao::Ref& outro) {
        return !s_.social->bloqueou(outro->pers_id(), cx->pers_id());
    });
    return feito();
}

// Passes over who is not online and who is already on the list.
void Conversas::juntar(Linha& linha, int64_t id) const {
    Conexao::Ref outro = s_.presentes.do_personagem(id);
    if (outro && std::ranges::find(linha.ouvintes, outro) == linha.ouvintes.end())
        linha.ouvintes.push_back(std::move(outro));
}

// Null means that the listeners are complete. The last branch can only be "juri", as falar lets no
// other name come this far.
Valor Conversas::destinar(const Conexao::Ref& cx, const std::string& canal, const Valor& m, Linha& linha) {
    const int64_t eu = cx->pers_id();
    if (canal == "privado") return a_um(cx, m, linha);
    if (canal == "global") {
        for (const Conexao::Ref& outro : s_.presentes.todos())
            if (outro != cx) linha.ouvintes.push_back(outro);
    } else if (canal == "guilda") {
        const Valor guilda = s_.guildas->guilda_de(eu);
        if (guilda.nulo()) return recusa("Você não está numa guilda.");
        for (const int64_t id : s_.guildas->membros(guilda["id"].inteiro())) juntar(linha, id);
    } else if (canal == "grupo") {
        const auto grupo = s_.social->party_de(eu);
        if (!grupo) return recusa("Você não está num grupo.");
        for (const int64_t id : grupo->online) juntar(linha, id);
    } else {
        const auto sala = sala_de_.find(eu);
        if (sala == sala_de_.end()) return recusa("Você não está num julgamento.");
        // at() relies on the two maps agreeing: who has a room in sala_de_ is also among the
        // members of that room, with a role.
        const auto& membros = salas_.at(sala->second);
        for (const auto& [id, papel] : membros) juntar(linha, id);
        linha.aviso.por("papel", membros.at(eu));
    }
    return {};
}

Valor Conversas::a_um(const Conexao::Ref& cx, const Valor& m, Linha& linha) {
    const std::string quem = s_.social->limpar_texto(m["para"], NOME_MAX);
    const Valor ele = quem.empty() ? Valor() : s_.social->alvo_de(dic({{"nome", quem}}));
    const Conexao::Ref outro = s_.presentes.do_personagem(ele["id"].inteiro());
    if (!outro) return recusa(frase("%s não está online.", quem.empty() ? "Esse jogador" : quem));
    if (outro == cx) return recusa("Você não pode mandar mensagem privada para você mesmo.");
    // In a private message the block is told to the sender, unlike in the other channels, where
    // falar just leaves the listener out.
    if (const Valor nao = s_.social->bloqueios.barra(cx->pers_id(), outro->pers_id(), "mensagens");
        !nao.nulo())
        return nao;
    linha.ouvintes.push_back(outro);
    // Both get the same notice, so the sender's own copy also says to whom he wrote.
    linha.aviso.por("para", outro->pers->nome), linha.aviso.por("paraId", outro->pers_id());
    return {};
}

// --- rooms of trials ---

void Conversas::abrir_sala(const std::string& sala, const Valor& membros) {
    // A room of the same name starts afresh, and its former members are let go first.
    fechar_sala(sala);
    // Creates the empty room, without which entrar_na_sala would refuse everyone. It stays open
    // even if the list has no members.
    salas_[sala];
    for (const Valor& m : membros.elementos())
        entrar_na_sala(sala, m.eh_dic() ? m["persId"].inteiro() : m.inteiro(), m["papel"].texto());
}

void Conversas::fechar_sala(const std::string& sala) {
    const auto it = salas_.find(sala);
    if (it == salas_.end()) return;
    // The ids are read from the room, so this has to happen before the room itself is erased.
    for (const auto& [id, papel] : it->second) sala_de_.erase(id);
    salas_.erase(it);
}

bool Conversas::entrar_na_sala(const std::string& sala, int64_t id, const std::string& papel) {
    if (!salas_.contains(sala)) return false;
    // Keeps a character in one room at most. Entering the same room again just gives him the new
    // role.
    sair_da_sala(id);
    salas_[sala][id] = papel.empty() ? "juri" : papel;
    sala_de_[id] = sala;
    return true;
}

void Conversas::sair_da_sala(int64_t id) {
    const auto it = sala_de_.find(id);
    if (it == sala_de_.end()) return;
    // Uses the name held by the iterator, so it comes before that entry is erased. A room left
    // empty remains until fechar_sala.
    salas_.at(it->second).erase(id);
    sala_de_.erase(it);
}

Valor Conversas::sala_de(int64_t id) const {
    const auto it = sala_de_.find(id);
    return it == sala_de_.end() ? Valor() : Valor(it->second);
}
