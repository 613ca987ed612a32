/*
 * Mail between heroes: letters that may carry coins and items, kept as rows of the `correio` table
 * until they are emptied, sent back or deleted. Sending pairs the new row with taking the goods
 * from the bag in one `negocio`, and taking out pairs the mark on the row with filling the bag in
 * another. A return is a new letter the other way, marked `devolvida` so that it does not travel
 * back again. Expiry has no clock of its own here: `vencer` runs when somebody enters, opens his
 * box or sends.
 */
#include "servidor/jogo/correio/correio_servidor.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char *NAO_ACHOU = "Carta não encontrada.", *SEM_ESPACO = "Mochila sem espaço para os anexos.";
constexpr size_t NOME_MAX = 40, PEDIDOS_MAX = 50;
constexpr int64_t ACENTOS = 4;  // characters that one letter may be written with

// The values written here hold until the "correio" settings name others; `campos` ties each one to
// its key.
struct Regras {
    bool ativo = true, so_amigos = false, mesma_faccao = false;
    double taxa = 5, por_anexo = 2, ouro_max = 1e9;
    int64_t assunto_max = 40, texto_max = 400, anexos_max = 4, validade_dias = 30, caixa_max = 100,
            enviadas = 30, por_minuto = 6;
    // Passed to `RegrasItens::proibido` by `anexar`, to turn away things that must not travel by
    // mail.
    Valor proibidos = dic({{"uses", lista({"claimPlot", "summonBoat", "vehicle"})}});

    void campos(auto&& f) {
        f("ativo", ativo), f("soAmigos", so_amigos), f("mesmaFaccao", mesma_faccao);
        f("taxa", taxa), f("taxaPorAnexo", por_anexo), f("ouroMax", ouro_max);
        f("assuntoMax", assunto_max), f("textoMax", texto_max), f("anexosMax", anexos_max);
        f("validadeDias", validade_dias), f("caixaMax", caixa_max), f("enviadasMostrar", enviadas);
        f("porMinuto", por_minuto), f("proibidos", proibidos);
    }
};
const Regras& ajuste() { return ajustes<Regras>("servidor", "correio"); }
// In milliseconds. Thirty days are 2,592,000,000, more than 32 signed bits hold, hence the wide
// type.
int64_t validade() { return static_cast<int64_t>(ajuste().validade_dias * DIA_MS); }

// What somebody's game has been told since it spoke last.
struct Ditas {
    struct Uma {
        // On the same clock as `RedeServidor::ouvida_em`, with which it is compared.
        Monotonico em;
        std::string assunto, texto, de;
    };
    std::vector<Uma> todas;
};

// Without the cast, bytes of accented letters would be negative where `char` is signed, and would
// pass for control characters.
bool controle(char c) { return static_cast<unsigned char>(c) < ' ' || c == 0x7F; }
// A negative limit from the settings becomes 0; cast as it is, it would turn into a huge size and
// cut nothing.
std::string cortado(const std::string& t, int64_t max) {
    return std::string(texto::primeiros(t, static_cast<size_t>(std::max<int64_t>(0, max))));
}

// Whether there is still something to take out. `anexos` is the stored text, and `guardados`
// leaves it null when there are no items, so any text counts as goods.
bool cheia(const Valor& carta) {
    return !JS::v(carta["retirada"]) && (carta["ouro"].real() > 0 || JS::v(carta["anexos"]));
}
// Null or unreadable text gives an empty list, so callers can walk the result without asking.
Valor coisas(const Valor& carta) {
    const Valor r = json_ou_nulo(carta["anexos"].vista());
    return r.eh_lista() ? r : lista();
}

// With whether their writer is still in the game.
constexpr const char* CARTAS =
    "SELECT c.*, EXISTS (SELECT 1 FROM personagens WHERE id = c.deId AND apagado = 0) AS joga "
    "FROM correio c WHERE c.apagada = 0 AND c.paraId = ? ";

// As its reader sees it. Who has left the game cannot be answered: by now his name may be another's.
Valor publica(const Valor& carta) {
    // Once emptied, a letter shows no goods, while `anexosTinha` and `ouroTinha` go on telling
    // what it held.
    const bool vazia = JS::v(carta["retirada"]);
    const Valor anexos = coisas(carta);
    // Letters from the system are stored as `devolvida` too, with a `deId` of 0. They are shown as
    // returned only if somebody really wrote them, which is why both are asked.
    return dic({{"id", carta["id"]},
                {"de", carta["deNome"]},
                {"deId", JS::v(carta["joga"]) ? carta["deId"] : Valor(0)},
                {"para", carta["paraNome"]},
                {"assunto", carta["assunto"]},
                {"texto", carta["texto"]},
                {"ouro", vazia ? Valor(0) : carta["ouro"]},
                {"anexos", vazia ? lista() : anexos},
                {"anexosTinha", anexos.tamanho()},
                {"ouroTinha", carta["ouro"]},
                {"lida", JS::v(carta["lida"])},
                {"retirada", vazia},
                {"devolvida", JS::v(carta["devolvida"]) && JS::v(carta["deId"])},
                {"criado", carta["criado"]},
                {"expira", carta["expira"]}});
}

// For the log: "pocao×3, 50 ouro", or "sem itens, 50 ouro" when there are only coins.
std::string por_extenso(const Valor& anexos, double ouro) {
    std::string r;
    for (const Valor& a : anexos.elementos())
        r += (r.empty() ? "" : ", ") + frase("%s×%s", a["itemId"], a["qtd"]);
    return (r.empty() ? "sem itens" : r) + (ouro > 0 ? frase(", %s ouro", ouro) : "");
}

}  // namespace

// A letter on its way: a row to be.
struct CorreioServidor::Carta {
    // A `de` of 0 means that the system writes; a `para` of 0 means that nobody was found by that
    // name.
    int64_t de = 0, para = 0;
    std::string de_nome, para_nome, assunto, texto;
    Valor anexos = lista();  // {itemId, qtd, meta}, and `slot` while they lie in the sender's bag
    double ouro = 0;
    bool devolvida = false;

    // With the default values, three attachments cost 5 + 2 × 3 = 11. The coins inside are not
    // part of it.
    double selo() const { return ajuste().taxa + ajuste().por_anexo * static_cast<double>(anexos.tamanho()); }
    // Drops `slot`, which means nothing outside the sender's bag. Without items the column stays
    // null, as `cheia` expects.
    Valor guardados() const {
        if (anexos.vazio()) return {};
        const Valor r = lista();
        for (const Valor& a : anexos.elementos())
            r.juntar(dic({{"itemId", a["itemId"]}, {"meta", a["meta"]}, {"qtd", a["qtd"]}}));
        return escrever_json(r);
    }
};

// --- rows ---

int64_t CorreioServidor::guardar(const Carta& c) {
    // One reading of the clock serves both columns, so a letter lasts exactly `validade()`. The
    // result is the new row's id, and callers take 0 as failure.
    const int64_t agora = Banco::agora();
    return s_.banco.inserir(
        "INSERT INTO correio (deId, deNome, paraId, paraNome, assunto, texto, anexos, ouro, criado, expira, "
        "devolvida) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        {c.de, c.de_nome, c.para, c.para_nome, c.assunto, c.texto, c.guardados(),
         static_cast<int64_t>(c.ouro), agora, agora + validade(), c.devolvida ? 1 : 0});
}

Valor CorreioServidor::dele(const Conexao::Ref& cx, const Valor& m) {
    // `CARTAS` already asks for the reader's own id, so a letter addressed to another is not
    // found, whatever id the request names. An unreadable id becomes 0.
    return s_.banco.linha(std::string(CARTAS) + "AND c.id = ?",
                          {cx->pers_id(), SocialServidor::inteiro(m["id"]).value_or(0)});
}

int64_t CorreioServidor::nao_lidas(int64_t quem) {
    return s_.banco
        .valor("SELECT COUNT(*) FROM correio WHERE paraId = ? AND apagada = 0 AND lida = 0", {quem})
        .inteiro();
}

void CorreioServidor::avisar(int64_t para, const std::string& de, const std::string& assunto) {
    // Waits for the save, so nobody hears of a letter that was not kept. The unread are counted at
    // that moment, with the new one among them.
    s_.banco.depois_de_gravar([=, this] {
        s_.social->avisar(para, "correio:nova",
                          dic({{"de", de}, {"assunto", assunto}, {"n", nao_lidas(para)}}));
    });
}

// The same goods, the other way. Who has left the game gets nothing back: his letter stays where it is.
int64_t CorreioServidor::devolver_carta(const Valor& carta, const std::string& texto) {
    Carta volta;
    volta.de = carta["paraId"].inteiro(), volta.de_nome = carta["paraNome"].texto();
    volta.para = carta["deId"].inteiro(), volta.para_nome = carta["deNome"].texto();
    // The prefix takes 11 characters, so with a limit of 40 the old subject keeps its first 29.
    volta.assunto = cortado("Devolvida: " + carta["assunto"].texto(), ajuste().assunto_max);
    volta.texto = texto, volta.anexos = coisas(carta), volta.ouro = carta["ouro"].real();
    volta.devolvida = true;
    if (s_.social->personagem(volta.para).nulo()) return 0;
    int64_t id = 0;
    // New letter and closing of the old one stand or fall together; otherwise the same goods could
    // be taken from both, or from neither.
    const bool ok = s_.banco.transacao([&] {
        id = guardar(volta);
        // `lida` is written as the caller's copy has it: `devolver` sets it first, while `vencer`
        // leaves it as it was.
        return id > 0 &&
               s_.banco.executar("UPDATE correio SET retirada = 1, lida = ?, apagada = 1 WHERE id = ?",
                                 {carta["lida"], carta["id"]});
    });
    return ok ? id : 0;
}

// Each for itself: one that cannot go back holds up no other.
void CorreioServidor::vencer() {
    const int64_t agora = Banco::agora();
    const std::vector<Valor> vencidas =
        s_.banco.linhas("SELECT * FROM correio WHERE apagada = 0 AND expira <= ?", {agora});
    for (const Valor& c : vencidas) {
        // An overdue letter without goods is deleted, and one with goods goes back to its writer
        // if it has not been sent back before. The return itself happens inside the second
        // condition, and its failure leads on to the last branch.
        if (!cheia(c)) {
            s_.banco.executar("UPDATE correio SET apagada = 1 WHERE id = ?", {c["id"]});
        } else if (!JS::v(c["devolvida"]) &&
                   devolver_carta(c, frase("%s não retirou a carta a tempo: o que você mandou voltou.",
                                           c["paraNome"]))) {
            avisar(c["deId"].inteiro(), "Correio", "Carta devolvida");
        } else {
            // Goods are not deleted with time. A returned letter, one from the system, or one
            // whose writer has left gets another full term instead.
            s_.banco.executar("UPDATE correio SET expira = ? WHERE id = ?", {agora + validade(), c["id"]});
        }
    }
}

void CorreioServidor::entrou(const Conexao::Ref& cx) {
    // Comes before the count, so that letters returning to him just now are among the unread he is
    // told of.
    vencer();
    if (const int64_t n = nao_lidas(cx->pers_id()); n > 0)
        s_.social->avisar(cx->pers_id(), "correio:novas", dic({{"n", n}}));
}

int64_t CorreioServidor::sistema(const Valor& para, const std::string& assunto, const std::string& texto,
                                 const Valor& anexos, const std::string& de) {
    Carta c;
    // `c.de` stays 0, which is how `devolver` knows a letter that has no writer to go back to.
    c.de_nome = de, c.para = para["id"].inteiro(), c.para_nome = para["nome"].texto();
    c.assunto = cortado(assunto, ajuste().assunto_max), c.texto = cortado(texto, ajuste().texto_max);
    // Each entry needs `itemId`, `qtd` and `meta`, the keys that `guardados` stores and `retirar`
    // reads.
    if (anexos.eh_lista()) c.anexos = anexos;
    // Marked as returned from the start, so `vencer` does not try to send it back, and it does not
    // count as a stranger's in `caixa_cheia`.
    c.devolvida = true;
    const int64_t id = guardar(c);
    if (!id) return 0;
    s_.banco.registrar("correio:sistema", {}, {}, frase("%s → %s: carta %d", de, c.para_nome, id));
    avisar(c.para, de, assunto);
    return id;
}

void CorreioServidor::noticia(int64_t quem, const std::string& assunto, const std::string& texto,
                              const std::string& de) {
    // Said in the game once the change is saved; `se_nao_soube` then sees to it that the words
    // reach him if nobody was there to read them.
    s_.banco.depois_de_gravar([=, this] { s_.social->dizer(quem, texto); });
    se_nao_soube(quem, assunto, texto, de);
}

void CorreioServidor::se_nao_soube(int64_t quem, const std::string& assunto, const std::string& texto,
                                   const std::string& de) {
    // For somebody present the words are just noted on his connection. If he is away or offline he
    // gets a letter now, and if no such hero exists nothing is written.
    if (const Conexao::Ref cx = s_.presentes.do_personagem(quem); cx && !Ausencia::ausente(cx))
        s_.banco.depois_de_gravar([=] {
            auto& todas = cx->estado<Ditas>().todas;
            // Whatever was told before his game last spoke counts as heard. Told at 100 and at
            // 130, and heard from at 120, the first goes and the second stays.
            std::erase_if(todas, [&](const Ditas::Uma& d) { return d.em < RedeServidor::ouvida_em(cx); });
            todas.push_back({laco().agora(), assunto, texto, de});
        });
    else if (const Valor ele = s_.social->personagem(quem); !ele.nulo())
        sistema(ele, assunto, texto, {}, de);
}

// A line that breaks without a word stays open for up to a minute. What it was told since it spoke last, nobody read.
void CorreioServidor::depois_de_sair(const Conexao::Ref& cx) {
    // Needs `cx` to be out of `presentes` by now: were it still found there as present,
    // `se_nao_soube` would note the words on the same connection again instead of writing a
    // letter.
    const auto* ditas = cx->estado_ou_nada<Ditas>();
    if (!ditas) return;
    const Monotonico ouvida = RedeServidor::ouvida_em(cx);
    // The counterpart of the test in `se_nao_soube`: what was told in the same instant he was last
    // heard counts as unread, so in doubt he gets the letter.
    for (const Ditas::Uma& d : ditas->todas)
        if (d.em >= ouvida) se_nao_soube(cx->pers_id(), d.assunto, d.texto, d.de);
}

// --- reading ---

Valor CorreioServidor::regras(const Conexao::Ref&, const Valor&) {
    const Regras& r = ajuste();
    return dic({{"taxa", r.taxa},
                {"taxaPorAnexo", r.por_anexo},
                {"nomeMax", NOME_MAX},
                {"assuntoMax", r.assunto_max},
                {"textoMax", r.texto_max},
                {"anexosMax", r.anexos_max},
                {"validadeDias", r.validade_dias},
                {"soAmigos", r.so_amigos},
                {"mesmaFaccao", r.mesma_faccao}});
}

Valor CorreioServidor::caixa(const Conexao::Ref& cx, const Valor&) {
    // Overdue letters are dealt with first, so the list does not offer goods that are about to go
    // back.
    vencer();
    const Valor cartas = lista(), enviadas = lista();
    int64_t novas = 0;
    const std::vector<Valor> recebidas = s_.banco.linhas(std::string(CARTAS) + "ORDER BY c.id DESC LIMIT ?",
                                                         {cx->pers_id(), ajuste().caixa_max});
    // `novas` counts among the letters listed here, not in the whole box as `nao_lidas` does.
    for (const Valor& c : recebidas) cartas.juntar(publica(c)), novas += !JS::v(c["lida"]);
    // Letters stay in this list after their reader has deleted them, as `apagada` is not asked.
    // Returns are left out, because he did not write them.
    const std::vector<Valor> dele =
        s_.banco.linhas("SELECT * FROM correio WHERE deId = ? AND devolvida = 0 ORDER BY id DESC LIMIT ?",
                        {cx->pers_id(), ajuste().enviadas});
    for (const Valor& c : dele)
        enviadas.juntar(dic({{"id", c["id"]},
                             {"para", c["paraNome"]},
                             {"assunto", c["assunto"]},
                             {"criado", c["criado"]},
                             {"lida", JS::v(c["lida"])},
                             {"retirada", JS::v(c["retirada"])},
                             {"temAnexo", c["ouro"].real() > 0 || JS::v(c["anexos"])}}));
    return dic({{"cartas", cartas}, {"enviadas", enviadas}, {"naoLidas", novas}});
}

Valor CorreioServidor::ler(const Conexao::Ref& cx, const Valor& m) {
    const Valor carta = dele(cx, m);
    if (carta.nulo()) return recusa(NAO_ACHOU);
    if (!JS::v(carta["lida"])) s_.banco.executar("UPDATE correio SET lida = 1 WHERE id = ?", {carta["id"]});
    // The row in hand was read before the update, so it is brought into line for the answer.
    carta.por("lida", 1);
    return feito({{"carta", publica(carta)}, {"naoLidas", nao_lidas(cx->pers_id())}});
}

Valor CorreioServidor::apagar(const Conexao::Ref& cx, const Valor& m) {
    const Valor carta = dele(cx, m);
    if (carta.nulo()) return recusa(NAO_ACHOU);
    // Deleting hides the letter from `dele`, and the goods in it could then no longer be taken
    // out.
    if (cheia(carta)) return recusa("Retire ou devolva os anexos antes de apagar a carta.");
    const bool ok = s_.banco.executar("UPDATE correio SET apagada = 1 WHERE id = ?", {carta["id"]});
    return ok ? feito() : recusa(NAO_GRAVOU);
}

// --- writing ---

CorreioServidor::Carta CorreioServidor::escrita(const Conexao::Ref& cx, const Valor& m) {
    // What no eye sees goes; a control character leaves a space.
    const auto linha = [&](const Valor& v, int64_t max) {
        std::string t = JS::texto(v);
        std::ranges::replace_if(t, controle, ' ');
        return s_.social->limpar_texto(t, static_cast<size_t>(std::max<int64_t>(0, max)));
    };
    // The same word by word, so that its lines and spaces stay as he wrote them.
    const auto linhas = [&](const Valor& v) {
        std::string r, palavra;
        // Cutting at four times the limit, 1600 characters for 400, bounds the work before the
        // exact cut at the end. The space added last closes the final word, which would otherwise
        // stay in `palavra`.
        const std::string todo = JS::texto(v), escrito = cortado(todo, ACENTOS * ajuste().texto_max) + " ";
        for (const char c : escrito) {
            // Leaves one line break of a "\r\n" pair.
            if (c == '\r') continue;
            if (c != ' ' && !controle(c)) {
                palavra += c;
                continue;
            }
            // The word's length in bytes is at least its length in characters, so this limit cuts
            // nothing off.
            r += s_.social->limpar_texto(palavra, palavra.size());
            palavra.clear();
            // A line break directly after two others is dropped, which leaves one blank line at
            // most. Other control characters, a tab for one, become a space.
            if (c != '\n' || !r.ends_with("\n\n")) r += c == '\n' ? '\n' : ' ';
        }
        return cortado(std::string(texto::aparado(r)), ajuste().texto_max);
    };
    const Valor para = s_.social->alvo_de(dic({{"nome", linha(m["para"], NOME_MAX)}}));
    // Coins travel whole: 10.7 becomes 10. What is no finite number becomes 0 below, while a
    // negative amount is kept for `pode_enviar` to refuse.
    const double ouro = std::floor(JS::num(m["ouro"]));
    Carta c;
    c.de = cx->pers_id(), c.de_nome = cx->pers->nome;
    // If nobody has that name, `para` is 0 and the name stays as typed, so that the refusal can
    // quote it.
    c.para = para["id"].inteiro(),
    c.para_nome = para.nulo() ? linha(m["para"], NOME_MAX) : para["nome"].texto();
    c.assunto = JS::ou(Valor(linha(m["assunto"], ajuste().assunto_max)), "Sem assunto");
    c.texto = linhas(m["texto"]);
    c.ouro = std::isfinite(ouro) ? ouro : 0;
    return c;
}

// Returns the first reason against the letter, or an empty text if there is none. Of the
// attachments it knows just the number; `anexar` looks at the things themselves.
std::string CorreioServidor::pode_enviar(const Conexao::Ref& cx, const Carta& c, size_t pedidos) {
    const Regras& r = ajuste();
    const int64_t eu = c.de;
    if (c.para_nome.empty()) return "Escreva para quem é a carta.";
    if (!c.para) return frase("Ninguém se chama \"%s\".", c.para_nome);
    if (c.para == eu) return "Você não pode mandar carta para você mesmo.";
    if (s_.social->bloqueou(c.para, eu)) return frase("%s não aceita cartas suas.", c.para_nome);
    if (s_.social->bloqueou(eu, c.para))
        return frase("Você bloqueou %s: desbloqueie para mandar carta.", c.para_nome);
    if (r.so_amigos && !s_.social->eh_amigo(eu, c.para))
        return frase("%s não é seu amigo: o correio só entrega para amigos.", c.para_nome);
    const std::string lado = s_.social->personagem(c.para)["faccao"].texto();
    // As long as one of the two has no faction, the rule does not hold them apart.
    if (r.mesma_faccao && !lado.empty() && !cx->pers->faccao.empty() && lado != cx->pers->faccao)
        return frase("%s é do outro lado: o correio não atravessa a guerra.", c.para_nome);
    if (c.texto.empty() && c.ouro == 0 && pedidos == 0)
        return "A carta está vazia: escreva algo ou anexe um item/ouro.";
    if (c.ouro < 0 || c.ouro > r.ouro_max) return "Quantidade de ouro inválida.";
    if (static_cast<int64_t>(pedidos) > r.anexos_max)
        return frase("No máximo %s %{anexo|anexos} por carta.", r.anexos_max);
    // Counts for all heroes of the account, so changing hero does not start a new minute. Deleted
    // letters count as well, returns do not. With the default of 6, the seventh letter within a
    // minute is refused.
    const Valor agora_ha_pouco = s_.banco.valor(
        "SELECT COUNT(*) FROM personagens AS p JOIN correio AS c ON c.deId = p.id "
        "WHERE p.contaId = ? AND c.criado > ? AND c.devolvida = 0",
        {cx->conta->id, Banco::agora() - MINUTO_MS});
    if (agora_ha_pouco.inteiro() >= r.por_minuto) return "Calma: espere um pouco para mandar outra carta.";
    if (caixa_cheia(c)) return frase("A caixa de correio de %s está cheia.", c.para_nome);
    return {};
}

// Strangers fill half of it at most, so that friends can always write.
bool CorreioServidor::caixa_cheia(const Carta& c) {
    // A stranger is a writer whom the reader has not among his friends; the system and returned
    // letters are not counted as such. Over an empty box `SUM` gives null, which must read as 0.
    const Valor l = s_.banco.linha(
        "SELECT COUNT(*) AS todas, SUM(deId > 0 AND devolvida = 0 AND NOT EXISTS (SELECT 1 FROM amigos "
        "WHERE persId = correio.paraId AND amigoId = correio.deId)) AS de_estranhos "
        "FROM correio WHERE paraId = ? AND apagada = 0",
        {c.para});
    const int64_t max = ajuste().caixa_max;
    // With a limit of 100, a stranger is refused once 50 letters from strangers lie there, while a
    // friend can write until there are 100. Returns and system letters go straight to `guardar`
    // and are not held up by this.
    return l["todas"].inteiro() >= max ||
           (l["de_estranhos"].inteiro() >= max / 2 && !s_.social->eh_amigo(c.para, c.de));
}

std::string CorreioServidor::anexar(const Conexao::Ref& cx, const Valor& pedidos, Carta& c, bool& travado) {
    // Takes nothing out of the bag yet: it checks each request and fills `c.anexos`, and the
    // things leave inside the change in `enviar`. An empty text means that all went well.
    const Valor& bolsa = cx->ch["inventory"];
    std::vector<int64_t> usados;
    for (const Valor& p : pedidos.elementos()) {
        // A slot that is absent or unreadable becomes -1, which is treated like an empty place.
        const int64_t slot = p["slot"].nulo() ? -1 : SocialServidor::inteiro(p["slot"]).value_or(-1);
        const Valor lugar = slot < 0 ? Valor() : bolsa[slot];
        const std::string id = lugar["id"].texto();
        // One slot may be named once. Two requests for 5 out of a pile of 5 would each pass the
        // check on quantity by themselves.
        if (id.empty() || std::ranges::count(usados, slot) > 0)
            return "Um dos anexos não está mais na mochila.";
        usados.push_back(slot);
        // Tells the caller, beside the text, that a lock was the reason; the answer then carries a
        // mark of its own.
        travado = RegrasItens::travado(lugar["meta"]);
        if (travado) return RegrasItens::MSG_TRAVADO;
        if (RegrasItens::proibido(id, ajuste().proibidos))
            return frase("%s não pode ir pelo correio.", JS::ou(RegrasItens::def(id)["name"], "Esse item"));
        const auto qtd = SocialServidor::inteiro(p["qtd"]);
        if (!qtd || *qtd < 1 || static_cast<double>(*qtd) > RegrasItens::quantos(lugar))
            return frase("Quantidade inválida de %s.", RegrasItens::nome(id));
        // `slot` is kept for taking the thing out of the bag later. The copy of `meta` keeps the
        // letter apart from what happens to the bag in the meantime.
        c.anexos.juntar(dic(
            {{"slot", slot}, {"id", id}, {"itemId", id}, {"qtd", *qtd}, {"meta", lugar["meta"].clonar()}}));
    }
    return {};
}

Valor CorreioServidor::enviar(const Conexao::Ref& cx, const Valor& m) {
    vencer();
    if (!ajuste().ativo) return recusa("O correio está fechado.");
    Carta c = escrita(cx, m);
    const Valor pedidos = m["anexos"].eh_lista() ? m["anexos"].clonar() : lista();
    // Bounds the walk over a long list. The cut list is still longer than the usual `anexos_max`,
    // so it is refused and not quietly shortened.
    if (pedidos.tamanho() > PEDIDOS_MAX) pedidos.redimensionar(PEDIDOS_MAX);
    if (const std::string nao = pode_enviar(cx, c, pedidos.tamanho()); !nao.empty()) return recusa(nao);
    bool travado = false;
    if (const std::string nao = anexar(cx, pedidos, c, travado); !nao.empty()) {
        const Valor r = recusa(nao);
        if (travado) r.por("travado", true);
        return r;
    }
    // With the default values, 100 coins and two attachments cost 100 + 5 + 2 × 2 = 109.
    const double selo = c.selo(), custo = c.ouro + selo;
    // Asked here for the sake of a refusal that spells out the price; the payment inside the
    // change decides.
    if (RegrasItens::bronze(cx->ch) < custo)
        return recusa(frase("Ouro insuficiente: a carta custa %s (%s%s de selo).", custo,
                            c.ouro != 0 ? frase("%s anexado + ", c.ouro) : "", selo));

    int64_t id = 0;
    // Both steps answer with an empty text to go on, or with the reason for a refusal. The row
    // comes first, then the bag and the purse.
    const Valor r = negocio(
        s_, c.de, "correio",
        [&] {
            id = guardar(c);
            return id ? "" : NAO_GRAVOU;
        },
        [&](const Valor& ch) {
            if (!RegrasItens::pagar(ch, custo)) return "Ouro insuficiente.";
            // The bag is looked at again here, since it may have changed after `anexar` noted its
            // slots.
            for (const Valor& a : c.anexos.elementos())
                if (!RegrasItens::tirar_linha(ch["inventory"], a)) return "A mochila mudou: tente de novo.";
            RegrasItens::aparar(ch);
            return "";
        });
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "correio:enviar",
                       frase("%s → %s: carta %d, %s (selo %s)", c.de_nome, c.para_nome, id,
                             por_extenso(c.anexos, c.ouro), selo));
    avisar(c.para, c.de_nome, c.assunto);
    return feito({{"id", id}, {"taxa", selo}, {"para", c.para_nome}});
}

// --- taking out, and giving back ---

Valor CorreioServidor::retirar(const Conexao::Ref& cx, const Valor& m) {
    const Valor carta = dele(cx, m);
    if (carta.nulo()) return recusa(NAO_ACHOU);
    if (!cheia(carta)) return recusa("Essa carta não tem nada para retirar.");
    const Valor anexos = coisas(carta);
    const double ouro = carta["ouro"].real();
    double itens = 0;
    const Valor r = negocio(
        s_, cx->pers_id(), "correio",
        [&] {
            // The condition on `retirada` decides between two attempts at the same letter: the
            // later one changes no row, and although the statement itself succeeds, `mudancas()`
            // is then 0 and it is refused.
            return s_.banco.executar(
                       "UPDATE correio SET retirada = 1, lida = 1 WHERE id = ? AND retirada = 0",
                       {carta["id"]}) &&
                           s_.banco.mudancas() == 1
                       ? ""
                       : NAO_GRAVOU;
        },
        [&](const Valor& ch) {
            // Asked before anything is received, so coins beyond the purse's limit lead to a
            // refusal and are not cut down.
            if (ouro > cabe_no_bolso(ch)) return "Você passaria do máximo de dinheiro.";
            RegrasItens::receber(ch, ouro);
            for (const Valor& a : anexos.elementos()) {
                const double qtd = a["qtd"].real();
                itens += qtd;
                // `por` tells how many went in. Anything less than the full number refuses the
                // whole exchange, so the letter is emptied completely or stays as it was.
                if (RegrasItens::por(ch["inventory"], a["itemId"].vista(), qtd, a["meta"]) < qtd)
                    return SEM_ESPACO;
            }
            return "";
        });
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "correio:retirar",
                       frase("%s: carta %d de %s", cx->pers->nome, carta["id"], carta["deNome"]));
    return feito({{"ouro", ouro}, {"itens", itens}});
}

Valor CorreioServidor::devolver(const Conexao::Ref& cx, const Valor& m) {
    const Valor carta = dele(cx, m);
    if (carta.nulo()) return recusa(NAO_ACHOU);
    if (!cheia(carta)) return recusa("Não há nada para devolver nessa carta.");
    const int64_t de = carta["deId"].inteiro();
    if (!de) return recusa("Carta do sistema: retire os itens (não tem para quem devolver).");
    // Without this, two heroes could send the same goods to and fro without end.
    if (JS::v(carta["devolvida"])) return recusa("Essa carta já é uma devolução: retire os itens.");
    // `devolver_carta` would also stop here, but with a bare 0; asking first gives the reader the
    // reason.
    if (s_.social->personagem(de).nulo()) return recusa(frase("Ninguém se chama \"%s\".", carta["deNome"]));
    // He has the letter before him, so it is closed as read; `devolver_carta` writes this value
    // into the old row.
    carta.por("lida", 1);
    const int64_t nova = devolver_carta(carta, frase("%s devolveu a sua carta.", cx->pers->nome));
    if (!nova) return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "correio:devolver",
                       frase("%s: carta %d devolvida para %s (nova %d)", cx->pers->nome, carta["id"],
                             carta["deNome"], nova));
    avisar(de, cx->pers->nome, "Carta devolvida");
    return feito();
}
