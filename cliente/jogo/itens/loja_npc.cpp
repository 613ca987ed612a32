// "Loja": the counter of somebody who trades or serves.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/mundo/npcs_mapa.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

constexpr const char* SEM_FICHA = "porto";  // who has no record sells what harbours sell
constexpr double LARGURA = 1000, LISTA = 560, LEILAO = 900, ABAS_MIN = 160;

void medir(Janela& j, const Balcao& b) {
    using enum Janela::Feitio;
    const std::string funcao = funcao_da_loja(b.ficha);
    if (JS::v(b.ficha["leilao"]) || funcao == "correio")
        j.por_feitio(Leilao, LEILAO);
    else if (!funcao.empty() || b.aba == "curar" || b.aba == "reparo")
        j.por_feitio(Comum, LISTA);
    else if (b.aba == "melhoria")
        j.por_feitio(Melhoria, LARGURA);
    else
        j.por_feitio(Loja, LARGURA);
}

// Who stands behind the counter: the nearest of that trade. Null for chests, and before there is a world.
const NpcMapa* atendente(const Jogo& jogo, const Balcao& b) {
    const NpcMapa* quem = nullptr;
    if (!jogo.mundo || !jogo.jogador || !b.nome.empty()) return quem;
    for (const NpcRef& n : jogo.mundo->npcs) {
        if (!n->ator || n->dados["shop"].vista() != b.loja) continue;
        const Vec2 eu = jogo.jogador->posicao;
        if (!quem || n->ator->posicao.distancia(eu) < quem->ator->posicao.distancia(eu)) quem = n.get();
    }
    return quem;
}

void topo(JanelasHud& janelas, Coluna& em, Balcao& b, const std::vector<Aba>& lista) {
    auto& linha = em.criar<Fluxo>(12, 8);
    auto& fila = abas(linha, lista, b.aba, [&janelas, &b](const std::string& id) {
        b.aba = id;
        janelas.render("shop");
    });
    fila.crescer();
    if (lista.size() > 2) fila.por_minimo({ABAS_MIN, 0});  // not one below the other, for somebody beside them
    const NpcMapa* quem = atendente(janelas.hud.jogo, b);
    if (!quem || dados().obter("dialogues")["shops"][b.loja].vazio()) return;
    ConversaNpc n;
    n.cid = quem->dados["cid"].texto(), n.loja = b.loja, n.nome = Pessoas::nome(quem->dados);
    n.regiao = b.regiao, n.forcar = true;
    auto& ele = linha.criar<Linha>(12);
    ele.criar<Retrato>(n.cid, 44);
    botao(ele, "Conversar", [&janelas, n] {
        janelas.fechar("shop");
        janelas.hud.conversa->falar(n);
    }).encaixar(Encaixe::Preenche, Encaixe::Centro);
}

// Who walks away has left the counter. Who was taken away from it may be far off already while it is built anew.
Tarefa<void> enquanto_perto(JanelasHud& janelas, Vec2 onde) {
    constexpr double OLHAR_A_CADA_S = 0.25;
    do co_await espera(OLHAR_A_CADA_S);
    while (janelas.hud.jogo.jogador->posicao.distancia(onde) <= DialogoNpc::OUVE_PX);
    janelas.fechar("shop");
}

// Counters name what he has by its place. When he takes something off, or puts his bag in order beside the open
// counter, that shows him what lies where now, before he sells or melts the wrong thing. Work under way ends first.
void ver_a_bolsa(JanelasHud& janelas, const No& enquanto, const Balcao& b) {
    const auto o_que_tem = [] {
        const Valor& ch = estado().character;
        return lista({ch["inventory"], ch["equipment"]});
    };
    janelas.hud.jogo.net->mudou.ligar(enquanto.vida(),
                                      [&janelas, &b, o_que_tem, tinha = o_que_tem().clonar()] {
                                          if (!b.gastando && o_que_tem() != tinha) janelas.mudou("shop");
                                      });
}

}  // namespace

void win_loja(JanelasHud& janelas, Coluna& corpo) {
    auto& b = janelas.estado<Balcao>();
    const Valor lojas = dados().obter("items")["shops"];
    if (!lojas[b.loja].eh_dic()) b.loja = SEM_FICHA;
    b.ficha = lojas[b.loja];
    if (const Jogador* eu = janelas.hud.jogo.jogador) {
        if (!b.onde) b.onde = eu->posicao;
        auto& aberta = corpo.criar<No>();
        aberta.iniciar(enquanto_perto(janelas, *b.onde));
        if (janelas.hud.jogo.net) ver_a_bolsa(janelas, aberta, b);
    }
    Janela& j = *janelas.aberta("shop");
    j.titulo_trocar(!b.nome.empty() ? b.nome : JS::ou(b.ficha["name"], "Loja"));

    const std::string funcao = funcao_da_loja(b.ficha);
    const bool so_funcao = !funcao.empty() && !RegrasItens::venda_geral(b.loja);
    const std::vector<Aba> lista = abas_abertas(b.loja);
    if (lista.empty()) return void(vazio(corpo, "Fechado por enquanto."));
    if (std::ranges::find(lista, b.aba, &Aba::id) == lista.end()) {
        // What he is there for; that he also buys is known of everybody.
        const auto dele = std::ranges::find_if(lista, [](const Aba& a) { return a.id != "vender"; });
        b.aba = dele == lista.end() ? lista.front().id : dele->id;
    }
    medir(j, b);
    if (!so_funcao && !JS::v(b.ficha["leilao"])) topo(janelas, *j.topo, b, lista);

    const LinhaDeAba* aba = aba_de(b.aba == "funcao" ? funcao : b.aba);
    if (!aba->sem_bolsa) carteira(*j.pe).crescer();
    aba->win(janelas, corpo, b);
}
