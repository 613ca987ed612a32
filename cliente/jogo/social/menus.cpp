/*
 * Builds the small menus for another player, for the party and for its loot mode. Each menu is a
 * list of labels with actions, gathered first and then handed to the popups with a title and a
 * point on the screen. Actions run after the building function has returned, so they hold ids,
 * names and payloads by value. HUD objects they hold by reference, and those must outlive the open
 * menu. Most actions end in SocialHud::pedir, along with the sentence to say about the request.
 */
#include "cliente/jogo/social/menus.h"

#include <algorithm>

#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"

namespace {

// The order matters twice: the loot menu lists the modes as they stand here, and tipo_de_saque
// falls back on index 3, so "ultimo" has to stay fourth.
constexpr TipoDeSaque SAQUES[] = {
    {"lider", "👑", "Líder", "Distribuição de drop somente para o líder."},
    {"aleatorio", "🎲", "Aleatório", "Distribuição de drop de forma aleatória."},
    {"sequencia", "🔁", "Sequência", "Distribuição de drop de forma sequenciada."},
    {"ultimo", "⚔️", "Último golpe", "Distribuição de drop para quem dá o último ataque."}};
constexpr double LARGURA_SAQUE = 290;

using Itens = std::vector<Popups::Item>;

// Adds exactly one item. Friendship is tested before a pending request, and both of those items
// carry no action: they only tell how things stand.
void itens_de_amigo(SocialHud& social, const Valor& ele, const Valor& quem, Itens& itens) {
    const std::string nome = ele["nome"].texto();
    if (JS::v(ele["amigo"])) {
        itens.push_back({"✓ Já é seu amigo"});
    } else if (JS::v(ele["pedidoEnviado"])) {
        itens.push_back({"Pedido de amizade enviado"});
    } else {
        itens.push_back({"➕ Adicionar amigo", [&social, quem, nome] { social.adicionar(quem, nome); }});
    }
}

// Someone outside the party can be invited only while online; when offline he gets no party item
// at all. Within the same party anyone may leave, but expelling is offered to the leader alone.
void itens_de_grupo(SocialHud& social, const Valor& ele, const Valor& quem, Itens& itens) {
    const std::string nome = ele["nome"].texto();
    if (!JS::v(ele["mesmoGrupo"])) {
        if (JS::v(ele["online"]))
            itens.push_back({"👥 Convidar para o grupo", [&social, quem, nome] {
                                 social.pedir("grupo:convidar", quem,
                                              frase("Convite para o grupo enviado para %s.", nome));
                             }});
        return;
    }
    itens.push_back({"↩ Sair do grupo", [&social] { social.pedir("grupo:sair"); }});
    if (social.lidera())
        itens.push_back({"🚪 Expulsar do grupo", [&social, quem] { social.pedir("grupo:expulsar", quem); }});
}

Popups::Item item_de_bloqueio(SocialHud& social, const Valor& ele, const Valor& quem) {
    const std::string nome = ele["nome"].texto();
    if (JS::v(ele["bloqueado"]))
        return {"🔓 Desbloquear", [&social, quem, nome] {
                    social.pedir("social:desbloquear", quem, frase("%s foi desbloqueado.", nome));
                }};
    return {
        "🚫 Bloquear", [&social, quem, nome] {
            social.pedir(
                "social:bloquear", quem,
                frase("%s foi bloqueado: você não recebe mais mensagens, convites nem cartas dele.", nome));
        }};
}

}  // namespace

// Where the data give no number, 20 levels apply.
double niveis_do_grupo() { return dados().obter("game")["party"]["xpDifNiveis"].real(20); }

const TipoDeSaque& tipo_de_saque(std::string_view id) {
    // Searches by the id field. The reference returned points into the static table, for an
    // unknown id too, so callers may keep it and compare its address.
    const auto* it = std::ranges::find(SAQUES, id, &TipoDeSaque::id);
    return it == std::end(SAQUES) ? SAQUES[3] : *it;
}

std::string nome_da_classe(const Valor& id) {
    // A class without a name in the rules is shown by its id.
    return JS::ou(RegrasClasses::cls(id.vista())["name"], id.vista());
}

void conversar_com(Hud& hud, const std::string& nome) {
    // The recipient is set first, so that he is already chosen when the private tab opens and
    // writing begins.
    hud.chat->fala.privado = nome;
    hud.chat->abrir_aba("privado");
    hud.chat->escrever();
}

void menu_do_jogador(Hud& hud, const Valor& ele, Vec2 ponto) {
    SocialHud& social = *hud.social;
    const int64_t id = ele["persId"].inteiro();
    const std::string nome = ele["nome"].texto();
    // One payload serves all the requests below; each action keeps its own handle to it.
    const Valor quem = dic({{"persId", id}});
    const bool online = JS::v(ele["online"]);

    Itens itens{{"🔍 Inspecionar", [&hud, id] { inspecionar(hud, id); }}};
    if (online) {
        itens.push_back({"💬 Mensagem privada", [&hud, nome] { conversar_com(hud, nome); }});
        itens.push_back({"🤝 Trocar itens", [&social, quem, nome] {
                             social.pedir("troca:pedir", quem,
                                          frase("Pedido de troca enviado para %s.", nome));
                         }});
    }
    // Vehicles know a player by "p" and his number: persId 42 becomes "p42".
    const std::string jid = "p" + std::to_string(id);
    if (hud.jogo.veiculos->leva(jid))
        itens.push_back({"🐴 Entrar no veículo", [&hud, jid] { hud.jogo.veiculos->carona_entrar(jid); }});
    itens_de_amigo(social, ele, quem, itens);
    itens_de_grupo(social, ele, quem, itens);
    // The server decides whether the hero may invite to his guild; here it is only required that
    // the other be online as well.
    if (online && JS::v(ele["podeConvidarGuilda"]))
        itens.push_back({"🛡 Convidar para a guilda", [&social, quem, nome] {
                             social.pedir("guilda:convidar", quem,
                                          frase("Convite para a guilda enviado para %s.", nome));
                         }});
    itens.push_back(item_de_bloqueio(social, ele, quem));
    itens.push_back({"⚠ Denunciar", [&hud, id, nome] { denunciar(hud, id, nome); }});

    const Valor& tag = ele["guilda"]["tag"];
    // With tag "ABC" and name "Ana" the title reads "[ABC] Ana"; without a tag it is the name
    // alone.
    hud.popups->menu(
        ponto, JS::v(tag) ? frase("[%s] %s", tag, nome) : nome,
        frase("Nível %s · %s%s", ele["nivel"], nome_da_classe(ele["classe"]), online ? "" : " · offline"),
        std::move(itens));
}

// Without a party no menu opens. A nonzero `so_ele` narrows the expelling to that one persId.
void menu_do_grupo(Hud& hud, Vec2 ponto, int64_t so_ele) {
    SocialHud& social = *hud.social;
    const Valor& g = social.grupo();
    if (g.nulo()) return;
    Itens itens;
    for (const Valor& m : g["membros"].elementos()) {
        const Valor& id = m["persId"];
        // Only a leader sees these items, and none for himself. With `so_ele` 42 just member 42 is
        // offered; with 0, everyone but the leader. Leaving is added after the loop in either
        // case.
        if (!social.lidera() || id == g["lider"] || (so_ele && id.inteiro() != so_ele)) continue;
        // The payload is built in the capture, so each item keeps its own member once the loop has
        // moved on.
        itens.push_back({frase("🚪 Expulsar do grupo — %s", m["nome"]),
                         [&social, quem = dic({{"persId", id}})] { social.pedir("grupo:expulsar", quem); }});
    }
    itens.push_back({"↩ Sair do grupo", [&social] { social.pedir("grupo:sair"); }});
    hud.popups->menu(
        ponto, "Grupo",
        frase("%d/%s%s", Valor(g["membros"].tamanho()), g["max"], social.lidera() ? " · você é o líder" : ""),
        std::move(itens));
}

void menu_do_saque(Hud& hud, Vec2 ponto) {
    SocialHud& social = *hud.social;
    if (!social.lidera()) return;
    // Comparing addresses below works because this reference comes from the same table the loop
    // walks. A mode unknown here therefore ticks the last blow.
    const TipoDeSaque& atual = tipo_de_saque(social.grupo()["loot"].vista());
    Itens itens;
    for (const TipoDeSaque& t : SAQUES)
        itens.push_back({frase("%s %s%s — %s", t.icone, t.nome, &t == &atual ? " ✓" : "", t.desc),
                         [&social, modo = std::string(t.id)] {
                             social.pedir("grupo:loot", dic({{"modo", modo}}));
                         }});
    hud.popups->menu(
        ponto, "Tipo de saque",
        frase("Vale para quem está perto, vivo e a até %s níveis de quem derrotou", niveis_do_grupo()),
        std::move(itens), LARGURA_SAQUE);
}
