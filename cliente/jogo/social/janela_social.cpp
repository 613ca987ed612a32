// "Social": friends, party, guild, and who is near. Who is there comes first, and each has one thing to press
// that opens the rest.
#include <algorithm>

#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/mapa/mapa_mundo.h"
#include "cliente/jogo/mapa/marcas.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/social/menus.h"
#include "cliente/jogo/social/pessoa.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/desenhos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"

using namespace kit;

namespace {

constexpr Vec2 BARRA{200, 16};
constexpr int NOME_MAX = 24, FALA_MAX = 200;
// How many of the latest guild lines the guild tab shows.
constexpr size_t FALAS = 40;

Textura figura() { return textura("assets/ui/menu/ICO_MENU_SOCIAL_v02.png"); }

// The handler is connected after the button exists because it needs the button itself, to place
// the menu at its upper right corner. For a button 60 wide whose corner lies at (100, 200),
// unscaled, that is (160, 200). The place is worked out at the click, so it holds after scrolling
// too.
void botao_menu(SocialHud& social, No& em, const std::string& jid) {
    auto& b = botao_de_linha(em, "Menu", "", {});
    b.apertou.ligar([&social, &b, jid] { social.jogador_menu(jid, b.para_global({b.tamanho().x, 0})); });
}

// The body shared by the requests that name one person and nothing else. The buttons keep this
// value and not a reference to the entry of the list that they were drawn from.
Valor id_de(const Valor& p) { return dic({{"persId", p["persId"]}}); }

// --- friends ---

void pedidos_de_amizade(SocialHud& social, Coluna& corpo) {
    if (social.pedidos().vazio()) return;
    h4(corpo, "Pedidos de amizade");
    for (const Valor& p : social.pedidos().elementos()) {
        auto& linha = pessoa(corpo, p, p["nome"].texto()).valor.criar<Linha>(6);
        // Two rounds make the two buttons, "Aceitar" first. Both send the same request and differ
        // only in the value of aceitar.
        for (const bool sim : {true, false}) {
            const Valor resposta = dic({{"persId", p["persId"]}, {"aceitar", sim}});
            botao_de_linha(
                linha, sim ? "Aceitar" : "Recusar", "",
                [&social, resposta] { social.pedir("amigos:responder", resposta); },
                sim ? Tom::Principal : Tom::Comum);
        }
    }
}

// Somebody offline gets no message button and no menu, only the one that removes him.
void um_amigo(Hud& hud, Coluna& corpo, const Valor& p) {
    SocialHud& social = *hud.social;
    const std::string nome = p["nome"].texto();
    auto& linha = pessoa(corpo, p, nome).valor.criar<Linha>(6);
    if (JS::v(p["online"])) {
        botao_de_linha(linha, "💬", "Mensagem privada", [&hud, nome] { conversar_com(hud, nome); });
        // Other players go by a jid made of "p" and their number: persId 17 gives "p17". The list
        // of players in view uses the same form as its key.
        botao_menu(social, linha, "p" + std::to_string(p["persId"].inteiro()));
    }
    botao_de_linha(linha, "✕", "Remover amigo",
                   [&social, quem = id_de(p)] { social.pedir("amigos:remover", quem); });
}

void outras_listas(SocialHud& social, Coluna& corpo) {
    if (!social.enviados().vazio()) h4(corpo, "Pedidos enviados");
    // Taking back a request that was sent uses the same message as removing a friend,
    // amigos:remover.
    for (const Valor& p : social.enviados().elementos()) {
        auto& f = ficha(corpo);
        rot(f.texto, p["nome"].texto(), 14, TEXTO, 800);
        nota(f.texto, "esperando");
        botao_de_linha(f.valor, "Cancelar", "",
                       [&social, quem = id_de(p)] { social.pedir("amigos:remover", quem); });
    }
    if (!social.bloqueados().vazio())
        h4(corpo, frase("Bloqueados (%d)", Valor(social.bloqueados().tamanho())));
    for (const Valor& p : social.bloqueados().elementos()) {
        auto& f = ficha(corpo);
        rot(f.texto, frase("🚫 %s", p["nome"]), 14, APAGADO, 800);
        botao_de_linha(f.valor, "Desbloquear", "", [&social, quem = id_de(p)] {
            social.pedir("social:desbloquear", quem, "Jogador desbloqueado.");
        });
    }
}

void amigos(Hud& hud, Coluna& corpo) {
    SocialHud& social = *hud.social;
    // The field is emptied in the callback handed to adicionar and not at once, so the name can
    // stay until that is called.
    formulario(
        corpo, "amigo", "Nome do jogador", "Adicionar amigo", NOME_MAX, [&hud](const std::string& nome) {
            hud.social->adicionar(dic({{"nome", nome}}), nome, [&hud] { esvaziar(hud, "social", "amigo"); });
        });
    pedidos_de_amizade(social, corpo);

    // A vector of his own to sort, so the order of the list in SocialHud is left alone.
    std::vector<Valor> todos(social.amigos().elementos().begin(), social.amigos().elementos().end());
    // Brings those online to the front and keeps the order within both groups, so nobody changes
    // place without having come or gone. What it returns is the rest, those offline.
    const auto ausentes =
        std::ranges::stable_partition(todos, [](const Valor& p) { return JS::v(p["online"]); });
    // Those online are counted as the total less those offline: of 5 friends with 2 away, the
    // heading reads "3/5 online".
    h4(corpo, frase("Amigos (%d/%d online)", Valor(todos.size() - ausentes.size()), Valor(todos.size())));
    if (todos.empty())
        vazio(corpo, figura(),
              esc(sem_teclas("Nenhum amigo ainda. Adicione pelo nome aqui em cima ou pelo menu do jogador "
                             "({botão direito|segure o dedo} em cima dele).")));
    for (const Valor& p : todos) um_amigo(hud, corpo, p);
    outras_listas(social, corpo);
}

// --- party ---

void membro(Hud& hud, Coluna& corpo, const Valor& m) {
    SocialHud& social = *hud.social;
    const bool lider = m["persId"] == social.grupo()["lider"];
    auto& f = pessoa(corpo, m, (lider ? "👑 " : "") + m["nome"].texto());
    // Leaves the bar out when the value is not a finite number or the maximum is not above 0, as
    // for a member whose life is not known. Written as a negated comparison, the test also turns
    // away a maximum that is not a number.
    const auto barra = [&](TonsDeBarra tons, const Valor& v, const Valor& max) {
        if (!JS::finito(v) || !(max.real() > 0)) return;
        auto& b = f.valor.criar<BarraV3>(tons);
        b.definir(v.real(), max.real(), frase("%s / %s", fmt(v.real()), fmt(max.real())));
        b.por_minimo(BARRA);
    };
    barra(TonsDeBarra::VIDA, m["hp"], m["hpMax"]), barra(TonsDeBarra::MANA, m["mana"], m["manaMax"]);
    // Past this line he leads the party and the row is somebody else's. His own row is the
    // leader's, so he is not offered to expel himself or to hand the lead to himself.
    if (!social.lidera() || lider) return;
    auto& linha = f.baixo.criar<Linha>(6);
    linha.encaixar(Encaixe::Fim, Encaixe::Preenche);
    botao_de_linha(linha, "👑", "Passar a liderança",
                   [&social, quem = id_de(m)] { social.pedir("grupo:lider", quem); });
    botao_de_linha(linha, "Expulsar", "",
                   [&social, quem = id_de(m)] { social.pedir("grupo:expulsar", quem); });
}

// The form to invite stands before the test for a party, so he can invite while he has none. The
// rest, with the members and the buttons at the foot, needs a party.
void grupo(JanelasHud& janelas, Coluna& corpo) {
    SocialHud& social = *janelas.hud.social;
    formulario(corpo, "convidado", "Nome do jogador (online)", "Convidar para o grupo", NOME_MAX,
               [&hud = janelas.hud](const std::string& nome) {
                   hud.social->pedir("grupo:convidar", dic({{"nome", nome}}),
                                     frase("Convite para o grupo enviado para %s.", nome),
                                     [&hud](const Valor&) { esvaziar(hud, "social", "convidado"); });
               });
    const Valor& g = social.grupo();
    if (g.nulo()) {
        vazio(
            corpo, figura(),
            marcado(
                "Você não está num grupo. Convide pelo nome aqui em cima ou pelo menu do jogador (até %s "
                "pessoas). No grupo: chat do grupo (aba Grupo ou /p), barco e skills de grupo; experiência e "
                "saque, com quem luta ou cura por perto, a até %s níveis de você.",
                JS::ou(social.regras()["grupoMax"], Valor(6)), niveis_do_grupo()));
        return;
    }
    h4(corpo, frase("Grupo (%d/%s)", Valor(g["membros"].tamanho()), g["max"]));
    for (const Valor& m : g["membros"].elementos()) membro(janelas.hud, corpo, m);

    auto& pe = *janelas.aberta("social")->pe;
    const TipoDeSaque& saque = tipo_de_saque(g["loot"].vista());
    rot(pe, frase("Saque: %s", saque.nome), 13, APAGADO).crescer();
    if (social.lidera()) {
        auto& b = botao(pe, "Tipo de saque", {});
        // Connected after the button is made, since the menu opens where the button stands at that
        // moment.
        b.apertou.ligar([&janelas, &b] { menu_do_saque(janelas.hud, b.posicao_global()); });
    }
    botao(
        pe, "Sair do grupo", [&social] { social.pedir("grupo:sair"); }, Tom::Perigo);
}

// --- guild ---

void falas_da_guilda(Hud& hud, Coluna& corpo) {
    // Holds pointers to the chat's lines, not copies. They serve for this drawing alone and must
    // not be kept, as the chat may change its list afterwards.
    std::vector<const LinhaDoChat*> falas;
    for (const LinhaDoChat& l : hud.chat->linhas())
        if (l.canal == "guilda") falas.push_back(&l);
    // Cuts from the front, so the last ones stay: of 55 guild lines the first 15 go and 40 are
    // shown.
    if (falas.size() > FALAS) falas.erase(falas.begin(), falas.end() - static_cast<std::ptrdiff_t>(FALAS));
    auto& caixa = cartao_v3(corpo);
    if (falas.empty()) nota(caixa, "Nenhuma mensagem da guilda ainda.");
    for (const LinhaDoChat* l : falas)
        texto_rico(caixa, marcado("[b]%s:[/b] %s", l->nome, l->texto), 13, APAGADO);
}

// Where one founds a guild: the nearest of those who keep the register.
void mostrar_mestre(JanelasHud& janelas) {
    constexpr double PERTO = 8;
    // From pixels to tiles, the unit in which the people on the map are placed; without the
    // division the distances below would mix the two.
    const Vec2 aqui = janelas.hud.jogo.jogador->posicao_global() / TILE;
    // The role's name is read from the shop data and compared with the role of the people on the
    // map, so both must be spelled alike for anybody to be found.
    const Valor papel = dados().obter("items")["shops"]["guildaMestre"]["name"];
    auto mestres = marcas::pessoas();
    std::erase_if(mestres, [&](const marcas::Pessoa& p) { return p.papel != papel.vista(); });
    // With nobody left, min_element would give the end of the list, which must not be read.
    if (mestres.empty()) return;
    const auto& ele = *std::ranges::min_element(
        mestres, {}, [aqui](const marcas::Pessoa& p) { return p.tile.distancia(aqui); });
    // The map's search is set to this person before the map is opened at his tile.
    janelas.estado<BuscaNoMapa>() = {.tipo = "npcs", .item = ele.nome, .monstro = {}};
    mapa_em(janelas, ele.tile, PERTO);
}

// Without a guild the tab explains how to get one and offers the way to its master. With one it
// shows name, number online, latest lines and a form to write.
void guilda(JanelasHud& janelas, Coluna& corpo) {
    SocialHud& social = *janelas.hud.social;
    const Valor& g = social.guilda();
    if (g.nulo()) {
        // Keeps what vazio returns, so that the button to the map stands within the notice and not
        // below it.
        auto& c = vazio(
            corpo, figura(),
            marcado("Você não está numa guilda. Peça um convite a um líder, oficial ou veterano — ou funde "
                    "a sua com "
                    "o [b]Mestre da Guilda[/b], ao lado do prédio da [b]Guilda[/b] das capitais (custa "
                    "[b]%s[/b]).",
                    Moeda::fmt(social.regras()["guildaCusto"])));
        botao(
            c, "Mostrar no mapa", [&janelas] { mostrar_mestre(janelas); }, Tom::Principal)
            .encaixar(Encaixe::Centro, Encaixe::Preenche);
        return;
    }
    const Valor& todos = g["membros"];
    const auto online =
        std::ranges::count_if(todos.elementos(), [](const Valor& m) { return JS::v(m["online"]); });
    // The name takes the colour found in evo, with the usual text colour as the fallback.
    rot(corpo, frase("[%s] %s", g["tag"], g["nome"]), 17, Cor::de(g["evo"]["cor"].vista(), TEXTO), 800);
    texto_rico(
        corpo,
        marcado(
            "%d de %d online · membros, talentos, baú e loja: [b]Mestre da Guilda[/b] (ao lado do prédio da Guilda).",
            Valor(online), Valor(todos.tamanho())),
        13, APAGADO);
    falas_da_guilda(janelas.hud, corpo);
    formulario(corpo, "fala", "Mensagem para a guilda", "Enviar", FALA_MAX,
               [&hud = janelas.hud](const std::string& t) {
                   hud.chat->mandar(t, "guilda");
                   // Emptied right after the line is handed to the chat, without waiting for an
                   // answer, unlike the forms that take a name.
                   esvaziar(hud, "social", "fala", true);
               });
}

// --- near ---

void perto(Hud& hud, Coluna& corpo) {
    const auto& todos = hud.jogo.outros->jogadores;
    if (todos.empty()) {
        vazio(corpo, figura(), "Ninguém por perto agora.");
        return;
    }
    nota(corpo,
         "Jogadores que você está vendo. No mapa: botão direito em cima do jogador (celular: tocar e "
         "segurar).");
    for (const auto& [jid, o] : todos) {
        // Whoever is in view is put down as online first, then his ficha is merged in. The merge
        // goes into a new dictionary, so the ficha that the game holds is not changed.
        const Valor p = dic({{"online", true}});
        p.fundir(o.ficha);
        // Here guilda is itself the tag, a plain text; in the guild tab the tag is a field of its
        // own.
        const Valor& tag = p["guilda"];
        const std::string nome = p["nome"].texto();
        botao_menu(*hud.social, pessoa(corpo, p, JS::v(tag) ? frase("[%s] %s", tag, nome) : nome).valor, jid);
    }
}

}  // namespace

// Picks one of three views: the jury's, a notice when there is no connection and nothing to show,
// or the chosen tab. The tabs are drawn before the connection is looked at, so they are there even
// above the notice.
void win_social(JanelasHud& janelas, Coluna& corpo) {
    Hud& hud = janelas.hud;
    SocialHud& social = *hud.social;
    // For one on the jury the queue and the ranking take the place of the tabs, and nothing below
    // this block runs.
    if (social.no_juri()) {
        rot(corpo, "Júri — Carcereiro", 15, TITULO, 800);
        hud.jogo.crime->fila_do_juri(corpo);
        h4(corpo, "Ranking");
        return aba_de("ranking")->win(janelas, corpo, {});
    }
    // A reference to the tab kept in SocialHud, so a click changes it there and the redraw reads
    // it again.
    std::string& aba = social.aba;
    // Requests that wait are counted in the tab's name: 2 of them give "Amigos (2)", none gives
    // plain "Amigos".
    const size_t pedidos = social.pedidos().tamanho();
    abas(*janelas.aberta("social")->topo,
         {{"amigos", pedidos ? frase("Amigos (%d)", Valor(pedidos)) : "Amigos"},
          {"grupo", "Grupo"},
          {"guilda", "Guilda"},
          {"perto", "Perto"}},
         aba, [&janelas, &aba](const std::string& id) {
             aba = id;
             janelas.render("social");
         });
    // Three things must hold together: no connection, no friends and no party. If the connection
    // drops while he has friends or a party listed, the tabs go on showing what is known.
    if (!rede().conectado() && social.amigos().vazio() && social.grupo().nulo()) {
        vazio(corpo, "Sem conexão com o servidor.");
        return;
    }
    if (aba == "amigos") return amigos(hud, corpo);
    if (aba == "grupo") return grupo(janelas, corpo);
    if (aba == "guilda") return guilda(janelas, corpo);
    // Also where any value of aba ends up that is none of the three above.
    perto(hud, corpo);
}
