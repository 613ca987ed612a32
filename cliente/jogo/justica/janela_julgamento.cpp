// "Julgamento": a trial, as those see it who sit in it. The court itself stays in view beside it. One question at a
// time stands at the window's foot, with its answers.
#include <algorithm>
#include <cmath>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/justica/tribunal.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

constexpr const char* ID = "julgamento";
// NO_DEDO takes the place of LARGURA on touch screens. The log gets less height at the end,
// because the verdict stands above it.
constexpr double LARGURA = 420, NO_DEDO = 560, ATA_PX = 150, ATA_NO_FIM_PX = 80;
// Far below 2^53, so a double still holds each whole amount up to here exactly.
constexpr double BRONZE_MAX = 1e12;
constexpr Cor REU = "#ff8a8a", JUIZ = "#ffd84a", INOCENTE = "#9fffa8";

struct Fase {
    std::string_view id;
    const char* nome;
};
constexpr Fase FASES[] = {{"convocando", "Convocando o júri"},
                          {"conversa", "Conversa"},
                          {"voto", "Votação"},
                          {"oferta", "Suborno?"},
                          {"suborno", "Negociação com o juiz"},
                          {"decide", "Decisão do juiz"},
                          {"fim", "Resultado"}};

// A phase that is not in FASES is shown by its raw id instead of failing.
std::string nome_da_fase(const Valor& fase) {
    const auto f = std::ranges::find(FASES, fase.vista(), &Fase::id);
    return f == std::end(FASES) ? fase.texto() : f->nome;
}

// Takes minutes. 60 already counts as hours, so 120 becomes 2 hours while 30 stays in minutes.
std::string da_pena(double minutos) {
    return minutos >= 60 ? frase("%s h", minutos / 60) : frase("%s min", minutos);
}

// What the accused is about to offer: whole places of his bag, and money.
struct Oferta {
    // Indexes into the inventory list, sent to the server as `slot`. They mean something only for
    // the bag they were chosen from.
    std::set<int> lugares;
    Valor bolsa;  // as it was when he chose them
};

// --- who, and how far ---

void cabeca(Coluna& corpo, const Valor& j) {
    auto& l = corpo.criar<Linha>(8);
    rot(l, "Fase:", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    rot(l, nome_da_fase(j["fase"]), 19, TITULO, 900).crescer();
    // The last phase has a title but no countdown.
    if (j["fase"].vista() == "fim") return;
    auto& t = contagem(l, j["fim"].real(), duracao::relogio);
    Letra letra = t.letra();
    letra.tamanho = 22;
    t.por_letra(letra);
}

void gente(Coluna& corpo, const Valor& j, bool com_juri) {
    auto& l = corpo.criar<Linha>(8);
    const auto um = [&](const char* papel, const std::string& nome, Cor cor) {
        auto& p =
            l.criar<Painel>(Fundo{.caixa = {.fundo = SLOT.com_alfa(0.5)}, .degrau = 1, .margem = {10, 6}});
        p.crescer();
        auto& c = p.criar<Coluna>(0);
        rot(c, papel, 12, APAGADO);
        rot(c, nome, 15, cor, 900).cortar();
    };
    um("Réu", j["reu"].texto(), REU);
    um("Juiz", JS::ou(j["juiz"], "—"), JUIZ);
    // Left out while the accused puts his offer together.
    if (!com_juri) return;
    std::string juri;
    for (const Valor& m : j["membros"].elementos())
        if (m["papel"].vista() == "juri") juri += (juri.empty() ? "" : ", ") + m["nome"].texto();
    texto_rico(corpo, marcado("Júri: %s", juri.empty() ? "—" : juri), 12, APAGADO);
}

void ata(Coluna& corpo, const Valor& linhas, double altura) {
    auto& p = corpo.criar<Painel>(Fundo{.caixa = {.fundo = SLOT}, .degrau = 1, .margem = {10, 8}});
    auto& r = p.criar<Rolagem>();
    r.ate(altura);
    // Keeps the newest line in view as the log grows; that last line is also the one drawn in the
    // brighter colour.
    r.seguir_fim(true);
    auto& c = r.criar<Coluna>(5);
    const size_t n = linhas.tamanho();
    for (size_t i = 0; i < n; ++i) texto_rico(c, esc(linhas[i]["txt"]), 13, i + 1 == n ? TEXTO : APAGADO);
}

// Who leads, at one glance.
class Placar : public Controle {
  public:
    // The votes are read once, here. New counts show up when the window is built again with a new
    // Placar.
    explicit Placar(const Valor& v) : c_(v["culpado"].real()), i_(v["inocente"].real()) {
        por_minimo({0, 26});
    }
    void desenhar(Pintor& p) override {
        const Ret r = p.em_pixels(area());
        caixa_em_degraus(p, r, 2, BORDA);
        const Ret d = r.crescido(-2);
        // The guilty share of the width, rounded to a whole pixel: 3 against 1 on 200 pixels puts
        // the border at 150. Without votes it stands in the middle, which also avoids dividing by
        // zero.
        const double x = c_ + i_ > 0 ? std::round(d.w * c_ / (c_ + i_)) : std::round(d.w / 2);
        p.degrade({d.x, d.y, x, d.h}, "#d84b5c", "#8a2340");
        p.degrade({d.x + x, d.y, d.w - x, d.h}, "#6cab48", "#3f6a24");
        p.ret({d.x + x - 1, d.y, 2, d.h}, BORDA);
        const Letra l{.fonte = Fontes::texto(900),
                      .tamanho = 14,
                      .cor = BRANCO,
                      .contorno = BORDA,
                      .contorno_largura = 2.5};
        escrever(p, frase("%d culpado", c_), Ret(d.x + 10, d.y, d.w, d.h), l, Alinhar::Inicio);
        escrever(p, frase("%d inocente", i_), Ret(d.x, d.y, d.w - 10, d.h), l, Alinhar::Fim);
    }

  private:
    double c_, i_;
};

// --- the question, and its answers ---

Linha& respostas(Janela& j, std::string pergunta = "") {
    // The answers go into the window's foot, apart from the body. Callers dereference
    // janelas.aberta(ID), so the window must be open when they ask for this row.
    auto& c = j.pe->criar<Coluna>(6);
    c.crescer();
    if (!pergunta.empty()) rot(c, std::move(pergunta), 14, TEXTO, 800);
    return c.criar<Linha>(10);
}

void resposta(Linha& em, std::string diz, Tom tom, std::function<void()> f) {
    auto& b = botao(em, std::move(diz), std::move(f), tom);
    b.mudar_estilo([](EstiloDeBotao& e) { e.letra.tamanho = 16; });
    b.por_minimo({0, 46}), b.crescer();
}

// On a phone the chat lies under the window.
void falar(JanelasHud& janelas) {
    // Once closed, the window stays away while he talks: Tribunal brings it back when the phase
    // changes or when it is his turn.
    resposta(respostas(*janelas.aberta(ID)), "Falar", Tom::Principal, [&janelas] {
        janelas.fechar(ID);
        janelas.hud.chat->escrever();
    });
}

void votar(JanelasHud& janelas, Tribunal& t) {
    // votou belongs to the Tribunal and so outlasts a redraw of this window. It also stops
    // minha_vez from reopening the window for a juror who has voted, and it is cleared when a new
    // trial begins.
    if (t.votou) {
        respostas(*janelas.aberta(ID), "Você já votou: falta o resto do júri.");
        return;
    }
    auto& l = respostas(*janelas.aberta(ID), "Seu voto:");
    const auto voto = [&](const char* diz, bool culpado, Tom tom) {
        resposta(l, diz, tom, [&janelas, &t, culpado] {
            // votou is set in the callback of the answer, not at the press.
            janelas.pedir(ID, "juri:votar", dic({{"culpado", culpado}}),
                          [&t](const Valor&) { t.votou = true; });
        });
    };
    voto("Culpado", true, Tom::Perigo);
    voto("Inocente", false, Tom::Segundo);
}

void oferecer(JanelasHud& janelas, Coluna& corpo) {
    // Kept with the windows and not in this function, so the choice survives the redraw that
    // follows each tap.
    auto& oferta = janelas.estado<Oferta>();
    const Valor& bolsa = estado().character["inventory"];
    // A choice is no more than place numbers, so once the bag changes, place 3 may hold something
    // else and the offer starts empty. The bag is cloned so that a change made inside it still
    // shows as a difference.
    if (oferta.bolsa != bolsa) oferta = {{}, bolsa.clonar()};
    rot(corpo, "Oferecer suborno ao juiz? (ouro e itens)", 15, TITULO, 900).quebrar();
    auto& l = corpo.criar<Linha>(8);
    l.criar<Figura>(textura("assets/ui/UI_ICONE_OURO_v01.png"), Vec2(24, 24))
        .encaixar(Encaixe::Inicio, Encaixe::Centro);
    auto& ouro = campo_num(l, "suborno", 0, 0, BRONZE_MAX);
    ouro.crescer();
    nota(corpo, frase("Toque nos itens da mochila para pôr ou tirar da oferta (%d %{escolhido|escolhidos}):",
                      oferta.lugares.size()));
    grade_de_itens(
        corpo, janelas,
        {.serve = [](const Valor& it) { return !RegrasItens::travado(it["meta"]); },
         .quantos = [&oferta, &bolsa](
                        int i) { return oferta.lugares.contains(i) ? RegrasItens::quantos(bolsa[i]) : 0; },
         .apertou =
             [&janelas, &oferta](int i) {
                 // erase returns 0 when the place was not chosen, so one tap puts it in and the
                 // next takes it out.
                 if (!oferta.lugares.erase(i)) oferta.lugares.insert(i);
                 janelas.render(ID);
             },
         .tam = 34});
    nota(corpo, "O juiz pode aceitar ou recusar — aceitar não o obriga a inocentar nem a dar a pena menor.");

    // Both buttons use this one request; not offering is an offer of 0 with an empty list. They
    // hold copies of mandar, because the local is gone by the time they are pressed. The choice is
    // emptied once the answer is in.
    const auto mandar = [&janelas, &oferta](double bronze, const Valor& itens) {
        janelas.pedir(ID, "juri:oferecer", dic({{"bronze", bronze}, {"itens", itens}}),
                      [&oferta](const Valor&) { oferta = {}; }, {.dono = true});
    };
    auto& r = respostas(*janelas.aberta(ID));
    resposta(r, "Não oferecer", Tom::Comum, [mandar] { mandar(0, lista()); });
    resposta(r, "Oferecer", Tom::Principal, [&janelas, mandar, &oferta, &bolsa, &ouro] {
        if (oferta.bolsa != bolsa) {  // he has put it in order beside this window
            janelas.hud.jogo.negar("A mochila mudou: tente de novo.");
            // The redraw runs oferecer again, whose check at the top drops the old choice and
            // takes the new bag.
            return janelas.render(ID);
        }
        const Valor itens = lista();
        // A place goes in with its whole stack: places 2 and 5 give two entries, each with the
        // full quantity found there now.
        for (const int i : oferta.lugares)
            itens.juntar(dic({{"slot", i}, {"qtd", RegrasItens::quantos(bolsa[i])}}));
        // A negative amount becomes 0. With 0.0 as the first argument, std::max also returns 0 if
        // the number should be NaN.
        mandar(std::max(0.0, numero(ouro)), itens);
    });
}

void responder_suborno(JanelasHud& janelas, Coluna& corpo, const Valor& suborno) {
    rot(corpo, "O réu oferece:", 15, TITULO, 900);
    if (suborno["bronze"].real() > 0) dinheiro(corpo, suborno["bronze"].real(), 18);
    for (const Valor& l : suborno["itens"].elementos()) {
        auto& linha = corpo.criar<Linha>(8, Alinhar::Centro);
        // Without a rarity the meta stays null, so a plain item is not given an empty rarity.
        const Valor meta = JS::v(l["rarity"]) ? dic({{"rarity", l["rarity"]}}) : Valor();
        // The offer's lines name their quantity `q`, while the slot is given it as `qty`.
        slot_com_cartao(linha, janelas, dic({{"id", l["id"]}, {"qty", l["q"]}, {"meta", meta}}), 40);
        rot(linha, frase("%s× %s", l["q"], RegrasItens::nome(l["id"].vista())), 14,
            RAR_NOME(l["rarity"].vista()))
            .crescer();
    }
    auto& r = respostas(*janelas.aberta(ID), "Aceitar não o obriga a nada.");
    // Both answers have the same tone, so neither stands out as the expected one.
    for (const auto& [diz, aceita] : {std::pair("Recusar", false), std::pair("Aceitar", true)})
        resposta(r, diz, Tom::Comum, [&janelas, aceita] {
            janelas.pedir(ID, "juri:suborno", dic({{"aceitar", aceita}}), {}, {.dono = true});
        });
}

void decidir(JanelasHud& janelas, const Valor& j) {
    auto& r = respostas(*janelas.aberta(ID), "Sua decisão:");
    const auto uma = [&](std::string diz, bool culpado, double pena, Tom tom) {
        resposta(r, std::move(diz), tom, [&janelas, culpado, pena] {
            janelas.pedir(ID, "juri:decidir", dic({{"culpado", culpado}, {"pena", pena}}));
        });
    };
    // Acquittal is offered on a tie, and goes out with a sentence of 0. Without a tie the judge
    // chooses just the length.
    if (JS::v(j["empate"])) uma("Inocente", false, 0, Tom::Segundo);
    const Valor da_tabela = dados().obter("servidor")["pvp"]["juri"]["penasMin"];
    // Used when the server's data holds no list: 30, 60 and 120 minutes, shown as half an hour,
    // one hour and two.
    const Valor penas = da_tabela.eh_lista() ? da_tabela : lista({30, 60, 120});
    for (const Valor& p : penas.elementos()) uma(da_pena(p.real()), true, p.real(), Tom::Comum);
}

// --- what came of it ---

void resultado(JanelasHud& janelas, Coluna& corpo, Tribunal& t) {
    // Tribunal::ouvir puts `recebe` into this value beside the verdict, so the reward can be read
    // from the same place.
    const Valor& fim = t.fim();
    const bool culpado = JS::v(fim["culpado"]), reu = t.papel() == "reu";
    auto& p = corpo.criar<Painel>(Fundo{
        .caixa = {.fundo = culpado ? "#4a1626" : "#2c4a1c", .borda = culpado ? RUIM : BOM, .largura = 2},
        .degrau = 2,
        .margem = {14, 16}});
    auto& c = p.criar<Coluna>(4);
    rot(c, culpado ? "Culpado" : "Inocente", 32, culpado ? REU : INOCENTE, 900).alinhar(Alinhar::Centro);
    texto_rico(c,
               culpado ? marcado("%s de prisão.", da_pena(fim["pena"].real()))
               : reu   ? Rico("Você foi liberado.")
                       : marcado("%s foi liberado.", t.julgamento()["reu"]),
               14, TEXTO, true);
    // A reward is named to whoever gets one. Without it, judge and jurors read the reasons, and
    // the accused sees no line at all.
    if (const double ouro = fim["recebe"].real(); ouro > 0)
        texto_rico(c, marcado("Você recebe %s.", Moeda::fmt(ouro)), 14, OURO, true);
    else if (!reu)
        texto_rico(
            c,
            "Sem recompensa: ela vai para quem vota e para o juiz presente; de uma mesma casa, para até quatro "
            "heróis e 12 vezes por hora.",
            14, APAGADO, true);
    // Three labels for one action: encerrar looks at the role and the verdict itself, and sends a
    // guilty accused to the cell and the others back to where they were.
    resposta(respostas(*janelas.aberta(ID)),
             !reu      ? "Encerrar a sessão"
             : culpado ? "Cumprir a pena"
                       : "Sair do julgamento",
             Tom::Principal, [&t] { t.encerrar(); });
}

}  // namespace

// Builds the window from what the Tribunal knows at that moment. The order of the checks matters:
// the accused's offer comes first, then a verdict, then the judge's answer to a bribe, and these
// leave early. What remains shows the log, with a question at the foot if phase and role call for
// one.
void win_julgamento(JanelasHud& janelas, Coluna& corpo) {
    Tribunal& t = *janelas.hud.jogo.crime->tribunal;
    const Valor& j = t.julgamento();
    // The window can be open with no trial behind it, as encerrar empties the trial before it
    // closes the window.
    if (j.nulo()) {
        vazio(corpo, "Nenhum julgamento.");
        return;
    }
    janelas.aberta(ID)->por_largura(em_toque() ? NO_DEDO : LARGURA);
    const std::string_view fase = j["fase"].vista(), papel = t.papel();
    cabeca(corpo, j);
    const bool oferta = fase == "oferta" && papel == "reu";
    gente(corpo, j, !oferta);  // his bag needs the room
    // The bar appears once the server sends vote counts.
    if (j["votos"].tem("culpado")) corpo.criar<Placar>(j["votos"]);
    if (oferta) return oferecer(janelas, corpo);
    // A verdict decides here, whatever the phase says.
    if (!t.fim().nulo()) {
        resultado(janelas, corpo, t);
        return ata(corpo, j["log"], ATA_NO_FIM_PX);
    }
    // The judge sees the offer in place of the log.
    if (fase == "suborno" && papel == "juiz") return responder_suborno(janelas, corpo, j["suborno"]);
    ata(corpo, j["log"], ATA_PX);
    nota(corpo, "Fale no júri pelo chat (aba Júri).");
    if (fase == "conversa" && em_toque()) return falar(janelas);
    if (fase == "voto" && papel == "juri") return votar(janelas, t);
    // Whoever has no part in the phase, such as a juror while the judge decides, is left with the
    // log and the note.
    if (fase == "decide" && papel == "juiz") decidir(janelas, j);
}
