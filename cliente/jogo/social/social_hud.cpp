/*
 * Keeps the hero's friends, party, guild and trade as the server tells them, and passes them on to
 * the windows, the character record and the party's frame. Entering the tree starts the listening
 * and, if connected, asks for the whole state; every new connection asks for it again. Notices and
 * answers both go through the `por_` methods, which store the news first and then refresh what
 * shows it. Requests leave through `pedir`, `responder` and `perguntar_por`, while `ao_quadro`
 * keeps the cards current and reports the hero's life.
 */
#include "cliente/jogo/social/social_hud.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/jogo/social/quadro_do_grupo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/texto.h"

using namespace kit;

namespace {

constexpr double VAO = 6, CONVITE_MS = 60000, CARTAO = 58, SAQUE = 36;
constexpr Cor NO_MAPA = "#6cab48";

std::string jid_de(const Valor& id) { return "p" + std::to_string(id.inteiro()); }

// Anything that is neither a trade nor a party is worded as a guild invitation.
Rico pergunta(const Valor& c) {
    const Valor &nome = c["de"]["nome"], &g = c["guilda"];
    if (c["tipo"].vista() == "troca") return marcado("[b]%s[/b] quer trocar itens com você.", nome);
    if (c["tipo"].vista() == "grupo") return marcado("[b]%s[/b] convidou você para o grupo.", nome);
    return marcado("[b]%s[/b] convidou você para a guilda [b]%s[/b].", nome,
                   frase("[%s] %s", g["tag"], g["nome"]));
}

}  // namespace

SocialHud::SocialHud(Hud& hud) : Fluxo(VAO), hud_(hud) {
    nome = "Social";
    mostrar(false);
}

void SocialHud::ao_entrar() {
    // The loot line has to exist before any party news arrives, since `mostrar_grupo` uses it
    // without asking.
    saque_ = &criar<LinhaDoSaque>(hud_);
    ouvir();
    if (rede().conectado()) iniciar(sincronizar());
}

void SocialHud::ouvir() {
    const auto ao = [this](const char* tipo, auto f) {
        // The listeners hold `this`, so each is bound to vida().
        rede().aviso(tipo).ligar(vida(), [this, f](const Valor& d) { f(d); });
    };
    ao("social:convite", [this](const Valor& d) { convite(d); });
    ao("social:amigos", [this](const Valor& d) { por_listas(d), renovar("amigos"); });
    // News without a party clears the old one; a reason, if given, is called out after the state
    // has changed.
    ao("grupo", [this](const Valor& d) {
        por_grupo(d["grupo"]);
        if (JS::v(d["motivo"])) hud_.chamar(d["motivo"].texto());
    });
    ao("guilda", [this](const Valor& d) { ouvir_guilda(d["guilda"]); });
    ao("troca:estado", [this](const Valor& d) { por_troca(d); });
    ao("troca:fim", [this](const Valor& d) {
        // The trade is forgotten before its window closes, so a `largar_troca` called by the
        // closing finds nothing and sends no cancellation.
        troca_ = {};
        hud_.janelas->fechar("troca");
        const std::string fim = JS::ou(d["motivo"], "Troca encerrada.");
        if (!JS::v(d["ok"])) return hud_.chamar(fim);
        hud_.jogo.anotar(fim);
        hud_.toast_mostrar(fim);
    });
    // Who is near is a tab of the window.
    for (const char* tipo : {"jog+", "jog-"}) ao(tipo, [this](const Valor&) { renovar("perto"); });
    rede().conexao_mudou.ligar(vida(), [this](bool ligada) {
        if (ligada) iniciar(sincronizar());
    });
}

void SocialHud::renovar(std::string_view qual) {
    // Only the tab in view needs building again; the others read the stored state when they are
    // opened.
    if (aba == qual) hud_.janelas->mudou("social");
}

Tarefa<void> SocialHud::sincronizar() {
    const Valor r = co_await rede().pedir("social:estado");
    // A refused request leaves everything as it was known.
    if (r["erro"].eh_texto()) co_return;
    // Missing lists are made empty here, because `por_listas` skips what is absent and old entries
    // would otherwise outlive a full sync.
    for (const char* chave : {"amigos", "pedidos", "enviados", "bloqueados"})
        if (!r[chave].eh_lista()) r.por(chave, lista());
    por_listas(r);
    regras_ = r["regras"].eh_dic() ? r["regras"] : dic();
    por_grupo(r["grupo"]);
    por_guilda(r["guilda"]);
    renovar("amigos");
    for (const Valor& c : r["convites"].elementos()) convite(c);
    // Without a trade in the answer, one that ended while the hero was disconnected is dropped
    // along with its window.
    if (r["troca"].eh_dic())
        por_troca(r["troca"]);
    else
        troca_ = {}, hud_.janelas->fechar("troca");
}

// --- what is known ---

void SocialHud::por_listas(const Valor& r) {
    // Answers may bring only some of the lists: one with just "amigos" leaves requests and blocked
    // people alone. That is why `pedir` can pass any answer through here.
    const auto por = [&](Valor& qual, const char* chave) {
        if (r[chave].eh_lista()) qual = r[chave];
    };
    por(amigos_, "amigos"), por(pedidos_, "pedidos"), por(enviados_, "enviados"),
        por(bloqueados_, "bloqueados");
}

// The leader is stored as a number and the hero as a jid, so 42 is compared as "p42". Without a
// party it is false.
bool SocialHud::lidera() const { return grupo_.eh_dic() && jid_de(grupo_["lider"]) == hud_.jogo.jid; }

void SocialHud::por_grupo(const Valor& g) {
    // A change of loot is announced only within the same party and when both modes are known, so
    // joining a party or the first sync says nothing. This must be worked out before grupo_ is
    // replaced.
    const bool mudou_o_saque = g.eh_dic() && grupo_["id"] == g["id"] && JS::v(grupo_["loot"]) &&
                               JS::v(g["loot"]) && grupo_["loot"] != g["loot"];
    if (mudou_o_saque) {
        const TipoDeSaque& t = tipo_de_saque(g["loot"].vista());
        hud_.jogo.dizer(frase("Tipo de saque do grupo: %s — %s", t.nome, t.desc));
    }
    grupo_ = g.eh_dic() ? g : Valor();
    // The character record gets its own form of the party, with jids in place of numbers. Offline
    // members count in "members" but not in "niveis": three people with one offline give three
    // members and two levels. Someone without an "online" mark counts as online.
    if (const Valor& ch = estado().character; !ch.vazio()) {
        const Valor membros = lista(), niveis = lista();
        for (const Valor& m : grupo_["membros"].elementos()) {
            membros.juntar(m["jid"]);
            if (m["online"].logico(true)) niveis.juntar(m["nivel"]);
        }
        // Leaving a party writes a null here, so the old members do not linger in the record.
        ch.por("party", grupo_.nulo() ? Valor()
                                      : dic({{"id", grupo_["id"]},
                                             {"leader", jid_de(grupo_["lider"])},
                                             {"members", membros},
                                             {"niveis", niveis}}));
    }
    mostrar_grupo();
    renovar("grupo");
}

// All of it, or what has changed for all members: then all else stays, and so does what is the hero's own.
void SocialHud::ouvir_guilda(const Valor& g) {
    // A null means no guild, and "meuCargo" marks the whole of it; anything else is a partial
    // change to merge.
    if (g.nulo() || g.tem("meuCargo")) return por_guilda(g);
    if (guilda_.nulo() || guilda_["id"] != g["id"]) return;  // he will hear the whole
    // The hero's own part is put into the incoming "evo" before the merge, as news meant for all
    // members does not carry it.
    if (g["evo"].eh_dic()) g["evo"].por("eu", guilda_["evo"]["eu"]);
    guilda_.fundir(g);
    por_guilda(guilda_);
}

void SocialHud::por_guilda(const Valor& g) {
    guilda_ = g.eh_dic() ? g : Valor();
    // Guild 7 goes into the record as "g7", and "leader" is true only for the post "lider".
    // Without a guild the entry becomes null.
    if (const Valor& ch = estado().character; !ch.vazio())
        ch.por("guild", guilda_.nulo() ? Valor()
                                       : dic({{"id", "g" + std::to_string(guilda_["id"].inteiro())},
                                              {"name", guilda_["nome"]},
                                              {"tag", guilda_["tag"]},
                                              {"leader", guilda_["meuCargo"].vista() == "lider"},
                                              {"cargo", guilda_["meuCargo"]}}));
    // The name is worn by the hero unless the server's data turn that off.
    if (Jogador* eu = hud_.jogo.jogador)
        eu->guilda = dados().obter("servidor")["social"]["guilda"]["nomeAcima"].logico(true)
                         ? guilda_["nome"].texto()
                         : "";
    renovar("guilda");
    hud_.janelas->mudou("shop");
}

void SocialHud::largar_troca() {
    if (troca_.nulo()) return;
    // Forgotten before the message is sent, so calling this again does not cancel twice.
    troca_ = {};
    rede().mandar("troca:cancelar", dic());
}

void SocialHud::por_troca(const Valor& t) {
    troca_ = t;
    // Further news of the same trade refreshes the open window; only the first opens it.
    if (hud_.janelas->aberta("troca"))
        hud_.janelas->mudou("troca");
    else
        hud_.janelas->abrir("troca");
}

std::vector<MarcaDeMapa> SocialHud::marcas() const {
    std::vector<MarcaDeMapa> r;
    // Left out are the hero himself, whoever is offline and whoever is on another map, where a
    // position would mean nothing on this one.
    for (const Valor& m : grupo_["membros"].elementos()) {
        if (m["jid"].vista() == hud_.jogo.jid || !JS::v(m["online"]) || m["mapa"].vista() != Cena().mapa)
            continue;
        const std::string nome = m["nome"].texto();
        r.push_back({.tile = ponto_de(m) / TILE,
                     .nome = nome,
                     .glifo = std::string(texto::primeiros(nome, 1)),
                     .cor = NO_MAPA});
    }
    return r;
}

// Names may repeat: a friend who is in the party and also nearby is listed three times. Callers
// that need each name once must sort that out.
std::vector<std::string> SocialHud::nomes() const {
    std::vector<std::string> r;
    for (const Valor& todos : {amigos_, grupo_["membros"], guilda_["membros"]})
        for (const Valor& p : todos.elementos()) r.push_back(p["nome"].texto());
    if (hud_.jogo.outros)
        for (const auto& [jid, o] : hud_.jogo.outros->jogadores) r.push_back(o.ficha["nome"].texto());
    return r;
}

// --- what is asked ---

void SocialHud::pedir(std::string tipo, Valor dados, std::string dito,
                      std::function<void(const Valor&)> certo) {
    // When the callback runs, the lists are stored first, then the sentence is said, then `certo`
    // is called, so `certo` already sees the new lists.
    hud_.janelas->pedir("social", std::move(tipo), std::move(dados),
                        [this, dito = std::move(dito), certo = std::move(certo)](const Valor& r) {
                            por_listas(r);
                            if (!dito.empty()) hud_.jogo.dizer(dito);
                            if (certo) certo(r);
                        });
}

void SocialHud::adicionar(const Valor& quem, const std::string& nome, std::function<void()> certo) {
    // No sentence is given to `pedir`, because the right one depends on the answer: with "amigos"
    // in it the two are friends at once, otherwise a request is waiting.
    pedir("amigos:pedir", quem, "", [this, nome, certo = std::move(certo)](const Valor& r) {
        if (certo) certo();
        hud_.jogo.dizer(JS::v(r["amigos"]) ? frase("%s agora é seu amigo.", nome)
                                           : frase("Pedido de amizade enviado para %s.", nome));
        // The answer need not hold all the lists, so the whole state is fetched again.
        iniciar(sincronizar());
    });
}

void SocialHud::convite(const Valor& c) {
    // An invitation without an expiry gets 60000 ms, that is 60 seconds on the card. One that is
    // already past its time comes out negative and is raised to one second below.
    const double resta = JS::ou(c["expira"], JS::agora() + CONVITE_MS) - JS::agora();
    const auto resposta = [&](const char* texto, bool aceita, Tom tom) {
        // The invitation is captured by value, since the card is answered long after this call has
        // returned.
        return CartaoDeAviso::Resposta{texto, [this, c, aceita] { iniciar(responder(c, aceita)); }, tom};
    };
    som().evento("chamado");
    hud_.avisos->cartao(
        {.chave = "convite:" + JS::texto(c["id"]),
         .texto = pergunta(c),
         .medalha = PainelUnidade::icone_da_classe(c["de"]["classe"].vista()),
         .respostas = {resposta("Aceitar", true, Tom::Principal), resposta("Recusar", false, Tom::Comum)},
         .segundos = std::max(1.0, resta / SEGUNDO_MS)});
}

// The invitation is taken by value: the coroutine goes on after its caller has returned, and a
// reference might then point at nothing.
Tarefa<void> SocialHud::responder(Valor convite, bool aceita) {
    const Valor dados = dic({{"id", convite["id"]}, {"aceitar", aceita}});
    const Valor r = co_await hud_.jogo.net->pedir("social:responder", dados);
    // Only a party or guild in the answer changes anything here. A trade begins with its own
    // "troca:estado" notice.
    if (r["grupo"].eh_dic()) por_grupo(r["grupo"]), hud_.jogo.dizer("Você entrou no grupo.");
    if (r["guilda"].eh_dic())
        por_guilda(r["guilda"]), hud_.jogo.dizer(frase("Você entrou na guilda %s.", r["guilda"]["nome"]));
}

void SocialHud::jogador_menu(std::string jid, Vec2 ponto) {
    // Both "p42" and "42" ask about player 42. Whatever does not give a number above zero is
    // dropped.
    const Valor id = json_ou_nulo(jid.starts_with('p') ? jid.substr(1) : jid);
    if (!(id.inteiro() > 0) || !rede().conectado()) return;
    iniciar(perguntar_por(id.inteiro(), ponto));
}

Tarefa<void> SocialHud::perguntar_por(int64_t id, Vec2 ponto) {
    // Numbers the questions so that only the newest may answer. If player A is question 1 and B is
    // question 2, A's late answer finds 1 against 2 and is thrown away.
    const int esta = ++perguntas_;
    const auto& todos = hud_.jogo.outros->jogadores;
    const auto ele = todos.find("p" + std::to_string(id));
    // The name is copied before the wait, because the player may leave the map meanwhile and the
    // iterator would no longer hold.
    const std::string nome = ele == todos.end() ? "…" : ele->second.ficha["nome"].texto("…");
    // A waiting menu opens at once. It also serves as a sign: if it is gone when the answer comes,
    // no new menu appears.
    hud_.popups->menu(ponto, nome, "Carregando…", {});
    const Valor dados = dic({{"persId", id}});
    const Valor r = co_await rede().pedir("social:jogador", dados);
    if (esta != perguntas_ || !hud_.popups->aberto("menu")) co_return;  // closed meanwhile
    if (r["erro"].eh_texto())
        hud_.popups->menu(ponto, nome, r["erro"].texto(), {});
    else
        menu_do_jogador(hud_, r, ponto);
}

void SocialHud::so_juri() {
    // Set before the window opens, so that it is already there when the contents are built.
    // `ao_quadro` clears it once the window is closed.
    so_juri_ = true;
    hud_.janelas->abrir("social");
}

// --- the party's frame ---

// Cards stay as long as the same people do: a press must not fall between two of them.
void SocialHud::mostrar_grupo() {
    std::string quem;
    std::vector<Valor> outros;
    // The jids joined together, as in "p3 p8 ", tell whether the cards still fit. A change of
    // order alone also rebuilds them.
    for (const Valor& m : grupo_["membros"].elementos())
        if (m["jid"].vista() != hud_.jogo.jid) outros.push_back(m), quem += m["jid"].texto() + " ";
    mostrar(!outros.empty());
    if (quem != quem_) {
        // The map only points at the cards, which are children of this node, so they must be
        // released before the pointers are forgotten.
        for (const auto& [jid, cartao] : cartoes_) cartao->liberar();
        cartoes_.clear();
        for (const Valor& m : outros) cartoes_[m["jid"].texto()] = &criar<CartaoDoGrupo>(hud_, m);
        quem_ = quem;
    }
    if (outros.empty()) return;
    saque_->mostrar(grupo_, lidera());
    // Remembered so that `ao_quadro` notices a switch of mode and lays the cards out again without
    // waiting for party news.
    so_a_luta_ = hud_.cantos->so_a_luta();
    // Estimates the frame's height: three others need 36 + 3 × 58 = 210. If that is more than the
    // room given, all cards shrink together.
    const bool apertado =
        so_a_luta_ || SAQUE + static_cast<double>(outros.size()) * CARTAO > hud_.cantos->altura_do_grupo();
    for (const Valor& m : outros) {
        CartaoDoGrupo& c = *cartoes_[m["jid"].texto()];
        c.mostrar(m, m["persId"] == grupo_["lider"]);
        c.encolher(apertado);
    }
}

void SocialHud::ao_quadro(double dt) {
    if (!cartoes_.empty() && hud_.cantos->so_a_luta() != so_a_luta_) mostrar_grupo();
    for (const auto& [jid, cartao] : cartoes_) {
        cartao->escolher(hud_.jogo.pvp && hud_.jogo.pvp->alvo == jid);
        if (!hud_.jogo.outros) continue;
        const auto& outros = hud_.jogo.outros->jogadores;
        // Only a player seen nearby overrides the party's figures; for the rest, the last values
        // given to `mostrar` stay.
        if (const auto ele = outros.find(jid); ele != outros.end() && ele->second.visto)
            cartao->ao_lado(ele->second);
    }
    if (so_juri_ && !hud_.janelas->aberta("social")) so_juri_ = false;
    // Frame times add up to one second before life is counted, which limits the messages to about
    // one a second.
    if ((desde_a_vida_ += dt) < 1) return;
    desde_a_vida_ = 0;
    contar_vida();
}

// The others see the hero's life. Mana goes up and down all the time: only each twentieth of it is news.
void SocialHud::contar_vida() {
    const Valor& ch = estado().character;
    if (!rede().conectado() || grupo_.nulo() || ch.vazio()) return;
    const Valor st = estado().stats();
    const auto inteiro = [](const Valor& v, double senao) { return std::round(JS::ou(v, senao)); };
    // Where a maximum is missing, the present value stands in for it, but at least 1: life 80
    // without a maximum is told as 80 of 80.
    const double hp = inteiro(ch["hp"], 0), mana = inteiro(ch["mana"], 0),
                 max = inteiro(st["maxHp"], std::max(1.0, hp)),
                 mana_max = inteiro(st["maxMana"], std::max(1.0, mana));
    // With 200 mana at most, 100 and 103 both round to 10 twentieths and are no news, while 106
    // gives 11 and is. Life is compared point by point.
    const std::string conta = frase("%d/%d/%d/%d", Valor(hp), Valor(max),
                                    Valor(std::round(mana / std::max(1.0, mana_max) * 20)), Valor(mana_max));
    if (conta == vida_contada_) return;
    vida_contada_ = conta;
    // The message carries the mana itself; the twentieths serve only for the comparison.
    rede().mandar("social:vida", dic({{"hp", hp}, {"max", max}, {"mana", mana}, {"manaMax", mana_max}}));
}
