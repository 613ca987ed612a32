/*
 * Runs the conversation with somebody of the world, from the greeting to the shop, craft or quest
 * that follows. falar decides whether the counter opens at once, the quests take over or the panel
 * is shown; abrir gathers the words and montar builds the controls from them. Every answer closes
 * the panel before it acts. What montar needs is kept in de_novo_, so that ao_quadro can build the
 * panel again when the screen is turned.
 */
#include "cliente/jogo/interacao/dialogo_npc.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

// From where he was spoken to, up to three tiles off. The server hears nobody who is six away.
constexpr double SE_AFASTA_PX = 2 * TILE;
constexpr double ROSTO = 120, LARGURA_MIN = 560, LARGURA_MAX = 700, LARGURA_DEITADO = 900;

Valor ficha_da_loja(std::string_view id) { return dados().obter("items")["shops"][id]; }

// Nearly everybody buys what the player does not want any more.
bool compra_de_tudo(const std::string& loja) {
    // Three things must hold: the sale is switched on, the shop exists in the tables, and it is
    // not on the list of exceptions.
    const Valor v = dados().obter("game")["vendaEmTodosNpcs"];
    if (!v.eh_dic() || !v["ativo"].logico(true) || ficha_da_loja(loja).nulo()) return false;
    return std::ranges::none_of(v["fora"].elementos(), [&](const Valor& f) { return f.vista() == loja; });
}

std::string loja_geral() { return JS::texto(dados().obter("game")["vendaEmTodosNpcs"]["lojaSemLoja"]); }

bool compra(const ConversaNpc& n) {
    // A shop buys by its own list or by the general rule. Somebody without a shop needs both an id
    // and a region, and then buys only if the general shop may.
    if (const Valor loja = ficha_da_loja(n.loja); !loja.nulo())
        return !loja["buys"].vazio() || compra_de_tudo(n.loja);
    return !n.cid.empty() && !n.regiao.empty() && compra_de_tudo(loja_geral());
}

// The first thing that he does for people: "COMPRAR", "COZINHAR", "BANCO".
std::string o_que_faz(const std::string& id) {
    const Valor loja = ficha_da_loja(id);
    // These marks go before the tabs, and the first that is set names the button. Otherwise the
    // first tab other than selling does, or the shop's name if that tab has no text.
    if (JS::v(loja["troca"])) return "TROCAR";
    if (JS::v(loja["teleporte"])) return "VIAJAR";
    if (JS::v(loja["guildaMestre"])) return "GUILDA";
    if (JS::v(loja["juri"])) return "JÚRI E RANKING";
    for (const kit::Aba& aba : abas_abertas(id))
        if (aba.id != "vender") return utf8::maiusculas(aba.texto.empty() ? loja["name"].vista() : aba.texto);
    return "COMPRAR";
}

std::string nome_de(const ConversaNpc& n) {
    if (!n.nome.empty()) return n.nome;
    return JS::ou(JS::ou(Ator::dados_de(n.cid)["name"], ficha_da_loja(n.loja)["name"]), "Morador");
}

// Goes on behind what was put in, so a replacement that contains the searched text is not replaced
// over and over. o_que must not be empty.
void trocar_tudo(std::string& texto, std::string_view o_que, std::string_view por) {
    for (size_t i = 0; (i = texto.find(o_que, i)) != std::string::npos; i += por.size())
        texto.replace(i, o_que.size(), por);
}

std::vector<std::string> falas_escritas(const ConversaNpc& n) {
    const Valor d = dados().obter("dialogues");
    // Who has no work to offer speaks of the weather.
    const Valor &dele = d["npcs"][n.cid], &da_loja = d["shops"][atende(n.loja) ? n.loja : ""];
    // His own lines come first, then those of a shop that is open for business, and the general
    // ones only when neither has a list.
    const bool de_todos = !dele.eh_lista() && !da_loja.eh_lista();
    const Valor escritas = dele.eh_lista() ? dele : de_todos ? JS::nz(d["generic"], lista({"..."})) : da_loja;
    std::vector<std::string> falas;
    for (const Valor& f : escritas.elementos()) falas.push_back(JS::texto(f));
    // What everybody says is begun elsewhere by each: neighbours would greet with one voice.
    if (de_todos && !falas.empty())
        std::ranges::rotate(
            falas, falas.begin() + static_cast<ptrdiff_t>(std::hash<std::string>()(n.cid) % falas.size()));
    return falas;
}

std::vector<std::string> falas_de(const ConversaNpc& n, const std::string& onde) {
    // Lines brought along by the caller replace the written ones altogether; the placeholders are
    // filled in for both.
    std::vector<std::string> falas = n.falas;
    if (falas.empty()) falas = falas_escritas(n);
    const Valor& ch = estado().character;
    const std::string heroi = JS::ou(JS::ou(ch["name"], ch["nome"]), "");
    for (std::string& f : falas) trocar_tudo(f, "{nome}", heroi), trocar_tudo(f, "{regiao}", onde);
    return falas;
}

std::string terra_de(const ConversaNpc& n) { return JS::ou(Lugares::regiao(n.regiao)["name"], "Orvanth"); }

// A stone to travel by has no face: it is shown as it stands there.
Controle& rosto(No& em, const ConversaNpc& n) {
    if (n.loja != "teleporte") return em.criar<Retrato>(n.cid, ROSTO);
    const Valor totens = dados().obter("cities")["teleportadores"]["totens"];
    const Textura& t = textura(JS::ou(totens[Lugares::regiao(n.regiao)["biome"].vista()], totens["padrao"]).vista());
    // Brings the picture to the height of a face and keeps its proportions: 60 by 240 becomes 30
    // by 120. The lower bound avoids dividing by a height of zero.
    return em.criar<Figura>(t, Vec2(t.largura(), t.altura()) * (ROSTO / std::max(1.0, t.altura())));
}

}  // namespace

DialogoNpc::DialogoNpc(Hud& hud) : Painel(moldura_hud({16, 16, 16, 14})), hud_(hud) {
    nome = "Conversa";
    encaixar(Encaixe::Centro, Encaixe::Preenche);
    mostrar(false);
}

// --- whom, and what about ---

void DialogoNpc::falar(const ConversaNpc& n) {
    som().evento("npc:talk");
    // The key under which a first meeting is remembered: the id, else the shop. All who have
    // neither share one.
    const std::string quem = !n.cid.empty() ? n.cid : !n.loja.empty() ? n.loja : "npc";
    // The counter opens directly only from the second meeting on, and not when the caller insists
    // on words.
    if (const auto direto = balcao(n); direto && !n.forcar && falou_.contains(quem)) {
        fechar();
        contar(n);
        return direto();
    }
    falou_.insert(quem);
    // The quests are asked first, and the ordinary panel opens only if they did not take the talk
    // over. The meeting is reported on either path.
    if (n.quest.empty() || !hud_.jogo.missoes->falar(n)) abrir(n);
    contar(n);
}

void DialogoNpc::contar(const ConversaNpc& n) {
    if (n.quest.empty() && n.loja.empty()) return;
    const Valor quest = n.quest.empty() ? Valor() : Valor(n.quest);
    const Valor loja = n.loja.empty() ? Valor() : Valor(n.loja);
    hud_.jogo.evento("falar", dic({{"npc", quest}, {"loja", loja}}));
    // The local event carries both quest and shop, but the server is told of the shop only when
    // there is no quest.
    if (rede().conectado())
        rede().mandar("missao:falar", dic({{"npc", quest}, {"loja", n.quest.empty() ? loja : Valor()}}));
}

// --- the panel ---

void DialogoNpc::abrir(const ConversaNpc& n, const Rico& cartao) {
    abrir(
        n, cartao.vazio() ? Cartao() : [cartao](Coluna& em) { texto_rico(em, cartao, 13); });
}

// The words must be in place before montar, which reads them to decide on the tap for more and
// shows one at the end. de_novo_ holds copies of the person and the card, since it runs long after
// this call.
void DialogoNpc::abrir(const ConversaNpc& n, const Cartao& cartao) {
    quest_ = n.quest;
    falas_ = falas_de(n, terra_de(n));
    fala_ = 0;
    de_novo_ = [this, n, cartao] { montar(n, cartao); };
    hud_.popups->fechar();  // it would lie over the words
    montar(n, cartao);
    mostrar(true);
}

// Frees the controls, so texto_ is cleared along with them, and the stored functions drop what
// they hold. The answer says whether there was anything to close.
bool DialogoNpc::fechar() {
    if (!mostrado()) return false;
    mostrar(false);
    liberar_filhos();
    texto_ = nullptr;
    de_novo_ = {}, primeira_ = {};
    return true;
}

bool DialogoNpc::seguir() {
    if (!mostrado()) return false;
    if (fala_ + 1 < falas_.size()) return mostrar_fala(fala_ + 1), true;
    // Copied first because fechar clears primeira_. Before the last line seguir only moves on by
    // one; at the last it closes the panel and does what the main answer would.
    const auto acao = primeira_;
    fechar();
    if (acao) acao();
    return true;
}

bool DialogoNpc::em_pe() const { return hud_.tela().y > hud_.tela().x; }

void DialogoNpc::montar(const ConversaNpc& n, const Cartao& cartao) {
    liberar_filhos();
    em_pe_ = em_pe();
    // The distance at which the talk ends is measured from here by ao_quadro.
    if (const Jogador* eu = hud_.jogo.jogador) onde_ = eu->posicao;
    auto& linha = criar<Fluxo>(18, 12);  // on a phone that stands the answers go below
    rosto(linha, n).encaixar(Encaixe::Preenche, Encaixe::Inicio);

    auto& meio = linha.criar<Coluna>(6);
    meio.por_minimo({em_pe_ ? 300.0 : 320.0, 0}), meio.crescer();
    auto& nomes = meio.criar<Linha>(10);
    nomes.criar<Rotulo>(nome_de(n),
                        Letra{.fonte = Fontes::titulo_espacado(800, 1), .tamanho = 17, .cor = TITULO});
    rot(nomes, terra_de(n), 12, APAGADO).crescer();
    palavras(meio);
    if (cartao) cartao(cartao_v3(meio));

    auto& botoes = em_pe_ ? static_cast<Controle&>(linha.criar<Linha>(8)) : linha.criar<Coluna>(8);
    botoes.por_minimo({em_pe_ ? 400.0 : 160.0, 0});
    if (em_pe_) botoes.crescer();
    respostas(botoes, n);
    // Shows the line that was current, so turning the screen does not send the reader back to the
    // start.
    mostrar_fala(fala_);
}

void DialogoNpc::palavras(Coluna& tudo) {
    auto& em = tudo.criar<Coluna>(6);
    texto_ = &rot(em, "", hud_.toque ? 19 : 17, TEXTO, 600);
    texto_->quebrar(), texto_->alinhar(Alinhar::Inicio, Alinhar::Inicio);
    // Two lines keep their room: nothing jumps while one reads on.
    texto_->por_minimo({0, 2 * texto_->letra().altura()});
    // With a single line there is nothing to go on to, so neither the tap nor the hint is added.
    if (falas_.size() < 2) return;
    em.ao_tocar([this] { mostrar_fala(fala_ + 1); });
    rot(em, "▸ toque para continuar", 13, CIANO, 700);
}

void DialogoNpc::mostrar_fala(size_t qual) {
    // Counts round: after the last of 3 lines, index 3 becomes 0. Needs the label made by
    // palavras, so it must not run while the panel is closed.
    fala_ = falas_.empty() ? 0 : qual % falas_.size();
    texto_->por_texto(falas_.empty() ? "" : falas_[fala_]);
}

// Returns what opens his counter, or an empty function if he has none; falar and respostas both
// rely on that difference. The jury is looked at first because it leads to the social window and
// not to a shop.
std::function<void()> DialogoNpc::balcao(const ConversaNpc& n) const {
    if (JS::v(ficha_da_loja(n.loja)["juri"]))
        return [&hud = hud_] {
            hud.social->so_juri();
            hud.janelas->abrir("social");
        };
    if (!atende(n.loja)) return {};
    return [&janelas = *hud_.janelas, n] { abrir_loja(janelas, n.loja, n.regiao, "comprar"); };
}

// Lays out the answers in a fixed order: the caller's own, the counter, the craft, selling,
// goodbye. The counter stands out as the main one only if the caller marked none of his.
void DialogoNpc::respostas(No& em, const ConversaNpc& n) {
    primeira_ = {};
    bool ha_principal = false;
    for (const auto& b : n.botoes) {
        resposta(em, b.texto, b.acao, b.principal ? Tom::Principal : Tom::Comum);
        ha_principal |= b.principal;
    }
    JanelasHud& janelas = *hud_.janelas;
    const Valor loja = ficha_da_loja(n.loja);
    if (auto acao = balcao(n))
        resposta(em, o_que_faz(n.loja), std::move(acao), ha_principal ? Tom::Comum : Tom::Principal);
    // Who sells first and works besides is asked for either.
    const auto abas = abas_abertas(n.loja);
    // Craft gets its own button only when it is not the first tab.
    if (const auto oficio = std::ranges::find(abas, "craft", &kit::Aba::id);
        oficio != abas.end() && oficio != abas.begin())
        resposta(em, utf8::maiusculas(oficio->texto),
                 [&janelas, n] { abrir_loja(janelas, n.loja, n.regiao, "craft"); });
    // Without a shop of his own the general one is opened, and his name goes along unless his own
    // shop attends.
    if (compra(n))
        resposta(em, "VENDER", [&janelas, n, tem = !loja.nulo()] {
            abrir_loja(janelas, tem ? n.loja : loja_geral(), n.regiao, "vender",
                       atende(n.loja) ? "" : nome_de(n));
        });
    resposta(em, "TCHAU", {});
}

void DialogoNpc::resposta(No& em, const std::string& texto, std::function<void()> acao, Tom tom) {
    // Only the first main answer is kept for seguir.
    if (tom == Tom::Principal && !primeira_) primeira_ = acao;
    botao(
        em, texto,
        [this, acao = std::move(acao)] {
            // Closing comes first: an action that opens a conversation again would otherwise have
            // it shut at once.
            fechar();
            if (acao) acao();
        },
        tom)
        .crescer();
}

void DialogoNpc::ao_quadro(double) {
    if (!mostrado()) return;
    if (const Jogador* eu = hud_.jogo.jogador; eu && eu->posicao.distancia(onde_) > SE_AFASTA_PX)
        return void(fechar());
    const double k = hud_.unit->escala.x, tela = hud_.tela().x;
    const double cabe = hud_.toque ? std::min(LARGURA_DEITADO, tela - 24) : std::min(LARGURA_MAX, tela - 600);
    // With a mouse and a screen of 1200 there is room for 600, which at a scale of 1.5 makes 400
    // units. At 1000 the room is only 400, so the minimum of 560 applies, itself held to the
    // screen less 24.
    const double largura = std::max(cabe, std::min(LARGURA_MIN, tela - 24)) / k;
    if (largura != minimo_pedido().x) por_minimo({largura, 0});
    // montar stores the new orientation, so one turn of the screen leads to one rebuild.
    if (em_pe_ != em_pe()) de_novo_();
}
