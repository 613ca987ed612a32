/*
 * Finds the character a request means, cleans what players write, and answers with the asker's
 * social state, another player's card or his equipment. Such a request goes through alvo_de to a
 * row of personagens; if that character is in the world, his level and sheet come from his
 * connection, which is newer than the row. The parts for friends, parties, trades and the rest
 * keep their own state: here they are built, asked, and told when a player comes or goes. The
 * small helpers take character ids and look the connection up at the moment of use.
 */
#include "servidor/jogo/social/social_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "servidor/contas/nomes_reservados.h"
#include "servidor/contas/personagens.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

// The distance stands in when the data give none. The other is 2^53: 2^53 + 1 has no double of its
// own and would arrive as 2^53.
constexpr double TROCA_PX = 320, INTEIRO_MAX = 9007199254740992;  // no whole number beyond is exact
constexpr int SOBREPOSTOS_MAX = 2;                                // accents on a letter

double alcance() { return JS::ou(dados().obter("servidor")["social"]["troca"]["distanciaPx"], TROCA_PX); }

// The next character of a text, taken off its front.
uint32_t tirar_letra(std::string_view& t, std::string_view& escrita) {
    // The number of bytes taken tells how the character is encoded in UTF-8. The text must not be
    // empty, or the last return would read bytes that are not there.
    escrita = texto::primeiros(t, 1);
    t.remove_prefix(escrita.size());
    // Where char is signed, a byte above 0x7F would be negative and spoil the shifts.
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(escrita[i]); };
    if (escrita.size() == 1) return byte(0);
    // The lead byte gives its low bits, each following byte six more: C3 A9 is 0x03 << 6 | 0x29 =
    // 0xE9, an é.
    if (escrita.size() == 2) return (byte(0) & 0x1FU) << 6 | (byte(1) & 0x3FU);
    if (escrita.size() == 3) return (byte(0) & 0x0FU) << 12 | (byte(1) & 0x3FU) << 6 | (byte(2) & 0x3FU);
    return (byte(0) & 0x07U) << 18 | (byte(1) & 0x3FU) << 12 | (byte(2) & 0x3FU) << 6 | (byte(3) & 0x3FU);
}

using Faixa = std::pair<uint32_t, uint32_t>;
// Both ends belong to a range, so a single character is written twice, as {0xAD, 0xAD}.
template <size_t N>
bool em(const Faixa (&faixas)[N], uint32_t c) {
    return std::ranges::any_of(faixas, [c](const Faixa& f) { return c >= f.first && c <= f.second; });
}

// Nobody sees them: a line of these looks empty, or runs backwards.
bool invisivel(uint32_t c) {
    // Tab and line break fall in the first range, so limpar_texto drops them and puts no space in
    // their place: "a\nb" becomes "ab". The joiner 0x200D goes too, which splits a joined emoji
    // into its parts.
    constexpr Faixa FAIXAS[] = {{0, 0x1F},        {0x7F, 0x9F},       {0xAD, 0xAD},       {0x34F, 0x34F},
                                {0x61C, 0x61C},   {0x115F, 0x1160},   {0x17B4, 0x17B5},   {0x180B, 0x180F},
                                {0x200B, 0x200F}, {0x202A, 0x202E},   {0x2060, 0x206F},   {0x2800, 0x2800},
                                {0x3164, 0x3164}, {0xFE00, 0xFE0F},   {0xFEFF, 0xFEFF},   {0xFFA0, 0xFFA0},
                                {0xFFF0, 0xFFFB}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};
    return em(FAIXAS, c);
}

// Drawn over the letter before. Many of them reach into the lines above and below.
bool sobreposto(uint32_t c) {
    constexpr Faixa FAIXAS[] = {{0x300, 0x36F},   {0x483, 0x489},   {0x1AB0, 0x1AFF},
                                {0x1DC0, 0x1DFF}, {0x20D0, 0x20FF}, {0xFE20, 0xFE2F}};
    return em(FAIXAS, c);
}

// Wide, thin and non-breaking spaces count alike, and limpar_texto writes a plain space for them.
bool branco(uint32_t c) {
    return c == ' ' || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 ||
           c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// A new dictionary, so jogador can add the rank to it without touching what the guild handed out.
// No guild stays null.
Valor resumo(const Valor& guilda) {
    return guilda.nulo() ? Valor() : dic({{"nome", guilda["nome"]}, {"tag", guilda["tag"]}});
}

// The reader can count on a dictionary, empty at worst, and the clone keeps the answer apart from
// the live sheet.
Valor copia_de(const Valor& v) { return v.eh_dic() ? v.clonar() : dic(); }

}  // namespace

SocialServidor::SocialServidor(Servidor& s)
    : convites(s), amigos(s), bloqueios(s), grupos(s), conversas(s), trocas(s), reportes(s), s_(s) {
    // The world asks about parties through this hook. It holds `this`, so mundo must exist before
    // this object is built and must not call the hook after it is gone.
    s_.mundo->mesmo_grupo = [this](const Conexao::Ref& a, const Conexao::Ref& b) {
        return mesmo_grupo(a->pers_id(), b->pers_id());
    };
}

// --- who, and what he wrote ---

Valor SocialServidor::personagem(int64_t id) {
    // This is the stored state: for somebody who is playing, the level may lag behind, which is
    // why the answers below prefer nivel_de.
    return s_.banco.linha(
        "SELECT id, nome, classe, nivel, faccao, contaId FROM personagens "
        "WHERE id = ? AND apagado = 0",
        {id});
}

Valor SocialServidor::alvo_de(const Valor& m) {
    if (const Valor& id = m["persId"]; !id.nulo()) return JS::finito(id) ? personagem(id.inteiro()) : Valor();
    if (const std::string jid = m["jid"].texto(); !jid.empty()) {
        const std::string numero = jid.substr(1);
        // "p42" is character 42; "p", "42" and "p-3" are nobody. At most 17 digits pass, which fit
        // in 64 bits, so stoll cannot throw.
        const bool certo = jid[0] == 'p' && !numero.empty() && numero.size() < 18 &&
                           numero.find_first_not_of("0123456789") == std::string::npos;
        return certo ? personagem(std::stoll(numero)) : Valor();
    }
    const std::string_view nome = texto::aparado(m["nome"].vista());
    return nome.empty() ? Valor() : personagem(quem_se_chama(s_.banco, "personagens", nome));
}

std::string SocialServidor::limpar_texto(const Valor& v, size_t max) const {
    const std::string escrito = JS::texto(v);
    std::string r;
    bool espaco = false;
    int sobre = 0;
    for (std::string_view resto = escrito, letra; !resto.empty();) {
        const uint32_t c = tirar_letra(resto, letra);
        // Marks in a row are counted and another character starts again: an "e" under four marks
        // keeps the first two. A mark with nothing kept before it has no letter to sit on and is
        // dropped.
        sobre = sobreposto(c) ? sobre + 1 : 0;
        if (invisivel(c) || sobre > SOBREPOSTOS_MAX || (sobre > 0 && r.empty())) continue;
        if (branco(c)) {
            // A space is just remembered here and written before the next kept character. So "  a
            // b " becomes "a b", with none in front or behind.
            espaco = !r.empty();
            continue;
        }
        if (espaco) r += ' ';
        espaco = false;
        r += letra;
    }
    // The cut may fall right behind a space, hence the second trim: "ab cd" cut to 3 is "ab " and
    // leaves "ab".
    return std::string(texto::aparado(texto::primeiros(r, max)));
}

std::optional<int64_t> SocialServidor::inteiro(const Valor& v) {
    const double n = JS::num(v);
    // The bound also guards the cast, which is undefined for a double that does not fit, such as
    // 1e300. 2.5 is refused because its floor is 2; negative numbers pass, so callers check the
    // sign themselves.
    if (!std::isfinite(n) || std::abs(n) > INTEIRO_MAX || n != std::floor(n)) return {};
    return static_cast<int64_t>(n);
}

void SocialServidor::avisar(int64_t id, std::string_view tipo, const Valor& dados) {
    if (const Conexao::Ref cx = s_.presentes.do_personagem(id)) s_.rede.avisar(cx, tipo, dados);
}

void SocialServidor::dizer(int64_t id, const std::string& texto) {
    avisar(id, "aviso", dic({{"texto", texto}, {"chama", true}}));
}

int64_t SocialServidor::nivel_de(const Conexao::Ref& cx) {
    // The level on the live sheet counts first; the one on the character's row serves when the
    // sheet holds no number.
    return JS::finito(cx->ch["level"]) ? cx->ch["level"].inteiro() : cx->pers->nivel;
}

bool SocialServidor::perto(const Conexao::Ref& a, const Conexao::Ref& b) {
    // Somebody without a position yet is near nobody. The map goes along, since equal coordinates
    // on two maps are not close.
    const Presenca* p = a->estado_ou_nada<Presenca>();
    return p && p->pos && MundoServidor::perto_de(b, p->pos->mapa, p->pos->x, p->pos->y, alcance());
}

bool SocialServidor::lados_opostos(int64_t a, int64_t b) {
    // The connection is asked first and the store only for those who are away. A side that is not
    // known makes nobody an opponent.
    const auto lado = [&](int64_t id) {
        const Conexao::Ref cx = s_.presentes.do_personagem(id);
        return cx ? cx->pers->faccao : personagem(id)["faccao"].texto();
    };
    const std::string um = lado(a), outro = lado(b);
    return !um.empty() && !outro.empty() && um != outro;
}

// --- coming and going ---

void SocialServidor::entrou(const Conexao::Ref& cx) {
    grupos.entrou(cx->pers_id());
    amigos.entrou(cx);
}

void SocialServidor::saiu(const Conexao::Ref& cx) {
    const int64_t id = cx->pers_id();
    // The trade ends first, and the partner is told why. Friends hear of it later, through
    // depois_de_sair.
    trocas.saiu(cx);
    convites.esquecer(id);
    grupos.saiu(id);
    conversas.sair_da_sala(id);
}

void SocialServidor::trocaram_jogadores() {
    // Five of the seven parts forget; amigos and reportes are not asked to. A new part that
    // remembers characters between requests needs a line here.
    trocas.esquecer();
    convites.esquecer();
    grupos.esquecer();
    conversas.esquecer();
    bloqueios.esquecer();
}

// --- requests ---

Valor SocialServidor::estado(const Conexao::Ref& cx, const Valor&) {
    const int64_t eu = cx->pers_id();
    const Valor S = dados().obter("servidor")["social"];
    // The friends' lists are the dictionary that everything else is hung on.
    const Valor r = amigos.listas(eu);
    r.por("grupo", grupos.info(eu));
    r.por("guilda", s_.guildas->info(eu));
    r.por("convites", convites.para(eu));
    r.por("troca", trocas.estado(eu));
    r.por("juri", conversas.sala_de(eu));
    r.por("bloqueados", bloqueios.lista_de(eu));
    // What the client shows as rules. The fallback of 12 items must stay equal to itens_max in
    // trocas.cpp, which is the limit oferta enforces.
    r.por("regras", dic({{"canais", lista({"local", "global", "guilda", "grupo", "privado", "juri"})},
                         {"guildaCusto", JS::ou(S["guilda"]["custoBronze"], 0.0)},
                         {"guildaCargos", copia_de(S["guilda"]["cargos"])},
                         {"grupoMax", JS::ou(S["grupo"]["max"], 6.0)},
                         {"trocaItensMax", JS::ou(S["troca"]["itensMax"], 12.0)},
                         {"motivos", JS::ou(S["denuncia"]["motivos"], lista()).clonar()}}));
    return r;
}

Valor SocialServidor::jogador(const Conexao::Ref& cx, const Valor& m) {
    const Valor alvo = alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro(), eu = cx->pers_id();
    const Conexao::Ref outro = s_.presentes.do_personagem(ele);
    const Valor dele = s_.guildas->guilda_de(ele), minha = s_.guildas->guilda_de(eu), guilda = resumo(dele);
    if (!guilda.nulo()) guilda.por("cargo", dele["cargo"]);
    // `bloqueado` tells whether the asker blocked him, not the reverse. `mesmaGuilda` asks first
    // that the asker has a guild, or two players without one would compare null with null and seem
    // to share it.
    return dic({{"persId", ele},
                {"jid", "p" + std::to_string(ele)},
                {"nome", alvo["nome"]},
                {"classe", alvo["classe"]},
                {"nivel", outro ? Valor(nivel_de(outro)) : alvo["nivel"]},
                {"online", outro != nullptr},
                {"guilda", guilda},
                {"amigo", amigos.eh_amigo(eu, ele)},
                {"pedidoEnviado", amigos.pediu(eu, ele)},
                {"mesmoGrupo", mesmo_grupo(eu, ele)},
                {"mesmaGuilda", !minha.nulo() && minha["id"] == dele["id"]},
                {"bloqueado", bloqueou(eu, ele)},
                {"podeConvidarGuilda",
                 !minha.nulo() && dele.nulo() && s_.guildas->pode(minha["cargo"].texto(), "convidar")},
                {"perto", outro && perto(cx, outro)}});
}

Valor SocialServidor::inspecionar(const Conexao::Ref&, const Valor& m) {
    const Valor alvo = alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro();
    const Conexao::Ref outro = s_.presentes.do_personagem(ele);
    // For somebody away the stored character is opened; if that fails, the sheet is null and
    // copia_de answers with empty dictionaries.
    const Valor ch = outro ? outro->ch : s_.pers->abrir(ele).value_or(Valor())["character"];
    return dic({{"persId", ele},
                {"nome", alvo["nome"]},
                {"classe", alvo["classe"]},
                {"nivel", outro ? Valor(nivel_de(outro)) : alvo["nivel"]},
                {"online", outro != nullptr},
                {"guilda", resumo(s_.guildas->guilda_de(ele))},
                {"specId", ch["specId"]},
                {"equipment", copia_de(ch["equipment"])},
                {"equipMeta", copia_de(ch["equipMeta"])}});
}
