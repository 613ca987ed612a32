/*
 * Builds the parts shared by workshop tabs and carries one piece of work from the press to its
 * result. trabalhar starts fazer, which marks the counter as spending, notes the phase in NoBalcao
 * and renders the shop before it waits for the server; afterwards it notes the outcome and renders
 * again. Those renders read the notes back: ver_obra moves the showcase, dizer_obra prints the
 * words, and fazer_no_pe holds its button down while the counter spends. The notes live in the
 * window's state and bear the counter and tab they were made at, so they show only there.
 */
#include "cliente/jogo/oficios/bancada.h"

#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/som/som.h"

namespace {

// Both are seconds on the stage's clock: FOLEGO_S is the least time a successful work takes to
// show.
constexpr double FOLEGO_S = kit::Vitrine::FOLEGO_S, NOVA_S = 12;  // so long the words stay

// desde is the start of the present phase, not of the whole work: it is set at the press and again
// when the result is in.
struct NoBalcao {
    kit::Vitrine::Momento momento = kit::Vitrine::Momento::Nenhum;
    double desde = 0;
    Obra obra = {};
    std::string onde = {};  // counter and tab
};

std::string onde_esta(JanelasHud& janelas) {
    const auto& b = janelas.estado<Balcao>();
    return b.loja + "/" + b.aba;
}
// What is to be seen of it here.
NoBalcao aqui(JanelasHud& janelas) {
    const auto& o = janelas.estado<NoBalcao>();
    // Elsewhere an empty note is handed out but the real one is kept, so going back to the tab in
    // time shows it again.
    return o.onde == onde_esta(janelas) ? o : NoBalcao();
}

}  // namespace

Bancada bancada(Coluna& corpo) {
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto &escolher = metades.criar<Coluna>(8), &detalhe = metades.criar<Coluna>(8);
    // The minimum widths decide when both halves fit side by side: 430 + 440 = 870, plus the gap.
    escolher.por_minimo({430, 0}), escolher.crescer();
    detalhe.por_minimo({440, 0}), detalhe.crescer();
    auto& tipos = escolher.criar<Coluna>(8);
    return {tipos, escolher.criar<Coluna>(8), detalhe};
}

SlotItem& icone_receita(No& em, std::string_view id, bool escolhida, std::string trava,
                        std::function<void()> ao_escolher) {
    constexpr double LADO = 60;
    auto& s = kit::slot_item(em, dic({{"id", id}, {"qty", 1}}), LADO, std::move(ao_escolher));
    s.canto.clear();
    s.escolhido = escolhida;
    // apagado must be worked out before trava is moved into the footer.
    s.apagado = !trava.empty(), s.rodape = std::move(trava);
    return s;
}

NaVitrine na_vitrine(Coluna& em, JanelasHud& janelas, std::string_view id, double qtd) {
    constexpr double LADO = 124;
    auto& linha = em.criar<Linha>(18);
    auto& v = linha.criar<kit::Vitrine>(dic({{"id", id}}), LADO);
    if (qtd > 1) v.placa = frase("×%s", qtd);
    ver_obra(v, janelas);
    auto& t = linha.criar<Coluna>(4, Alinhar::Centro);
    t.crescer();
    kit::rot(t, nome_do_item(id), 17, kit::TEXTO, 800).quebrar();
    return {linha, v, t};
}

std::string falta_tanto(double quantos, const std::string& de_que) {
    return frase("%{Falta|Faltam} %s× %s", quantos, de_que);
}

// Shows every material but returns only the first one lacking, which is what fazer_no_pe takes as
// its reason. With 3 of 5 of the first and 0 of 2 of the second, the text names the first.
std::string materiais(Coluna& em, JanelasHud& janelas, const std::vector<Precisa>& l) {
    std::string falta;
    auto& grade = kit::grade_auto(em, 190);
    for (const Precisa& m : l) {
        auto& lugar = kit::ingrediente(grade, m.id, m.tem, m.quer, m.nome);
        // With a name of its own the entry means several items, so there is no single card to
        // open.
        if (m.nome.empty()) por_cartao(lugar, janelas, dic({{"id", m.id}}));
        if (falta.empty() && m.tem < m.quer) falta = frase("Falta %s", nome_do_item(m.id));
    }
    return falta;
}

void fazer_no_pe(JanelasHud& janelas, std::string texto, const std::string& falta,
                 std::function<void()> acao) {
    // The shop window must be open here, as the pointer is used at once.
    No& pe = *janelas.aberta("shop")->pe;
    if (pe.filhos().empty()) pe.criar<Espaco>().crescer();  // no purse stands there
    if (!falta.empty()) {
        constexpr double MAIS_LARGA = 340;  // so much room has a phone
        auto& r = kit::rot(pe, falta, 13, kit::RUIM, 700);
        // As wide as the text and 2 more, but at most 340: a text of 200 gets 202, one of 500 gets
        // 340 and wraps.
        r.quebrar(), r.por_minimo({std::min(medir(falta, r.letra()).x + 2, MAIS_LARGA), 0});
        r.encaixar(Encaixe::Preenche, Encaixe::Centro);
    }
    auto& b = kit::botao(pe, std::move(texto), std::move(acao), kit::Tom::Principal);
    b.por_minimo({190, 0});
    if (janelas.hud.toque) b.crescer();
    b.por_ativo(falta.empty() && !janelas.estado<Balcao>().gastando);
}

// --- work ---

namespace {

// Everything but the window is taken by value, because it is used after the waits, when the caller
// has long returned.
Tarefa<void> fazer(JanelasHud& janelas, std::string tipo, Valor dados,
                   std::function<Obra(const Valor& r)> feito) {
    using enum kit::Vitrine::Momento;
    Jogo& jogo = janelas.hud.jogo;
    const double comecou = palco().tempo();
    const std::string onde = onde_esta(janelas);
    // Set before the first wait, so that the render below already draws the button inactive.
    janelas.estado<Balcao>().gastando = true;
    janelas.estado<NoBalcao>() = {Fazendo, comecou, {}, onde};
    janelas.render("shop");
    const Valor r = co_await jogo.net->pedir(std::move(tipo), std::move(dados), {.dono = true});
    if (r.tem("erro")) {
        // A refusal wipes the note, so the piece stops working at once and no result is told.
        largar_obra(janelas);
    } else {
        // Waits only for what is left of the breath since the press, so that a quick answer does
        // not cut the showing short.
        co_await espera(FOLEGO_S - (palco().tempo() - comecou));
        if (const Valor& e = r["evento"]; e.eh_dic()) jogo.evento(e["t"].vista(), e);
        jogo.coleta->subiu(r["prof"]);
        Obra obra = feito(r);
        // The bench says it as well: large letters are for who has left it.
        if (!obra.dito.empty()) janelas.aberta("shop") ? jogo.anotar(obra.dito) : jogo.dizer(obra.dito);
        // Read before obra is moved into the note further down, as are its words and sound.
        const auto como = obra.como == kit::Desfecho::Bom ? Feito : Falhou;
        if (como == Falhou)
            som().efeito("SFX_QUEBRAR");
        else if (!r["evento"].eh_dic())
            som().efeito(obra.som);
        // Filed under the tab where the work began, wherever the player is by now, and with a new
        // time, from which the words' 12 seconds count.
        janelas.estado<NoBalcao>() = {como, palco().tempo(), std::move(obra), onde};
    }
    // Reached after a refusal as well; otherwise the button would stay inactive.
    janelas.estado<Balcao>().gastando = false;
    janelas.render("shop");
}

}  // namespace

void trabalhar(JanelasHud& janelas, std::string tipo, Valor dados,
               std::function<Obra(const Valor& r)> feito) {
    if (balcao_ocupado(janelas)) return;
    // Every request says at which counter it is made, so the tabs need not add it.
    dados.por("loja", janelas.estado<Balcao>().loja);
    janelas.iniciar(fazer(janelas, std::move(tipo), std::move(dados), std::move(feito)));
}

bool dizer_obra(Coluna& em, JanelasHud& janelas) {
    const NoBalcao agora = aqui(janelas);
    const kit::Rico dito = agora.obra.aqui.vazio() ? kit::esc(agora.obra.dito) : agora.obra.aqui;
    // During the work the note holds no words yet, so nothing is printed until the result is in.
    if (dito.vazio() || palco().tempo() - agora.desde > NOVA_S) return false;
    kit::desfecho(em, dito, agora.obra.como);
    return true;
}

void ver_obra(kit::Vitrine& v, JanelasHud& janelas) {
    const NoBalcao agora = aqui(janelas);
    // The time gone by is passed along, so a showcase built anew by a render goes on where the
    // last one was.
    v.tocar(agora.momento, palco().tempo() - agora.desde);
}

void largar_obra(JanelasHud& janelas) { janelas.estado<NoBalcao>() = {}; }
