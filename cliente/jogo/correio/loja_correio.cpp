// The post: a list of envelopes, a letter on its paper with the goods that came with it, and one to write.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/itens/pecas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/copia.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/rede/rede.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"

using namespace kit;

// Declares the tab through the function type AbaNpc; the definition at the end of the file has to
// keep that signature.
AbaNpc aba_correio;

namespace {

// What is on his desk, also while the window is closed.
struct NoCorreio {
    // One attached stack: the bag slot it lies in, a clone of what lay there when it was attached,
    // and how many go along. The clone lets escrever_carta notice that the slot has since come to
    // hold something else.
    struct Anexo {
        int lugar;
        Valor coisa;
        double qtd;
    };
    std::string aba = "caixa";
    // 0 stands for no open letter. It is an id and not a pointer, so it may outlive the letter:
    // aba_correio looks it up in the box and shows the list when nothing matches.
    int64_t aberta = 0;  // the letter that he reads
    std::string para, assunto, texto;
    double ouro = 0;
    std::vector<Anexo> anexos;
    Copia regras, caixa;

    // Gives anexos.end() when nothing is attached from that slot; callers compare with it before
    // they use the result.
    auto anexo(int lugar) { return std::ranges::find(anexos, lugar, &Anexo::lugar); }
    // Throws away the whole draft, gold and attachments included. It leaves aba and aberta alone,
    // so callers set those themselves.
    void folha_nova(std::string quem = {}, std::string sobre = {}) {
        para = std::move(quem), assunto = std::move(sobre), texto.clear();
        ouro = 0, anexos.clear();
    }
};

constexpr size_t AMIGOS_MOSTRAR = 12;
constexpr Cor PAPEL = "#ecd9a8", PAPEL_CLARO = "#f7ebc8", TINTA = "#3a2418", TINTA_FRACA = "#7d6244",
              LACRE = "#a32a4b";

// Closed by a seal until somebody has read it.
class Envelope : public Controle {
  public:
    explicit Envelope(bool fechado, double lado = 48) : fechado_(fechado) { por_minimo({lado, lado}); }
    void desenhar(Pintor& p) override {
        // All coordinates below are for a square of 48, and the scale fits them to the real width:
        // at 36 it is 0.75.
        const double k = tamanho().x / 48;
        const auto guarda = p.com(Transforma::escalar(k));
        const auto fraco = p.tingido(BRANCO.com_alfa(fechado_ ? 1 : 0.6));
        p.ret({4, 12, 40, 28}, BORDA);
        p.ret({6, 14, 36, 24}, PAPEL);
        p.ret({6, 34, 36, 4}, misturar(PAPEL, TINTA, 0.3));
        if (fechado_) {
            p.poligono({{6, 14}, {42, 14}, {24, 29}}, misturar(PAPEL, TINTA, 0.35));
            // The lighter flap is drawn over a darker one that reaches 3 units lower, which leaves
            // a shaded edge beneath it. The seal comes last, on the flap's tip.
            p.poligono({{6, 14}, {42, 14}, {24, 26}}, PAPEL_CLARO);
            p.disco({24, 26}, 7, BORDA);
            p.disco({24, 26}, 5.5, LACRE);
            p.disco({23, 25}, 2, "#d84b5c");
        } else {
            p.poligono({{4, 14}, {44, 14}, {24, 2}}, BORDA);
            p.poligono({{8, 14}, {40, 14}, {24, 5}}, misturar(PAPEL, TINTA, 0.25));
            p.ret({12, 9, 24, 14}, PAPEL_CLARO);
            for (const double y : {12.0, 16.0}) p.ret({15, y, 18, 1.5}, TINTA_FRACA);
            p.poligono({{6, 20}, {24, 31}, {42, 20}, {42, 38}, {6, 38}}, PAPEL);
        }
    }

  private:
    bool fechado_;
};

// A letter names its goods itemId and qtd, a stack in the bag id and qty. This turns the one into
// the other, so that the ordinary item slots can show what came by post.
Valor pilha(const Valor& anexo) {
    return dic({{"id", anexo["itemId"]}, {"qty", anexo["qtd"]}, {"meta", anexo["meta"]}});
}
// Decides what may be done with a letter: while it still holds gold or items, ler offers to take
// or return them, and to delete it only afterwards.
bool cheia(const Valor& c) { return c["ouro"].real() > 0 || !c["anexos"].vazio(); }

void anexos(No& em, JanelasHud& janelas, const Valor& c, double tam) {
    if (!cheia(c)) return;
    auto& linha = em.criar<Linha>(6);
    // Items without a definition are skipped, as there would be nothing to draw for them.
    for (const Valor& a : c["anexos"].elementos())
        if (!RegrasItens::def(a["itemId"].vista()).nulo()) slot_com_cartao(linha, janelas, pilha(a), tam);
    if (const double ouro = c["ouro"].real(); ouro > 0)
        dinheiro(linha, ouro, tam > 40 ? 17 : 14).encaixar(Encaixe::Preenche, Encaixe::Centro);
}

// --- the box ---

void abrir_carta(JanelasHud& janelas, NoCorreio& e, const Valor& c) {
    // The letter is marked as open before the server is asked. One already read needs no request,
    // only a redraw; for an unread one the answer sets lida and brings the new count of unread
    // letters for the tab.
    e.aberta = c["id"].inteiro();
    if (JS::v(c["lida"])) return janelas.render("shop");
    janelas.pedir("shop", "correio:ler", dic({{"id", c["id"]}}), [&e, c](const Valor& r) {
        c.por("lida", true);
        e.caixa.dados().por("naoLidas", r["naoLidas"]);
    });
}

void com_beira_dourada(EstiloDeBotao& e) {
    e.normal.caixa.borda = OURO;
    // The hover and pressed looks may be absent; only those that exist get the golden edge, so
    // that it does not vanish under the pointer.
    for (auto* f : {&e.sobre, &e.apertado})
        if (*f) (*f)->caixa.borda = OURO;
}

void caixa(JanelasHud& janelas, Coluna& corpo, NoCorreio& e) {
    const Valor cartas = e.caixa.dados()["cartas"];
    if (cartas.vazio()) return void(vazio(corpo, "Nenhuma carta. Que tal escrever para um amigo?"));
    nota(corpo, frase("Toque numa carta para ler. Itens e ouro ficam guardados na carta até você retirar (%s "
                      "dias; depois voltam para quem mandou).",
                      e.regras.dados()["validadeDias"]));
    auto& lista = corpo.criar<Coluna>(8);
    for (const Valor& c : cartas.elementos()) {
        const bool nova = !JS::v(c["lida"]);
        auto& f = ficha(lista, false, [&janelas, &e, c] { abrir_carta(janelas, e, c); });
        if (nova) f.mudar_estilo(com_beira_dourada);
        f.figura.criar<Envelope>(nova);
        auto& topo = f.texto.criar<Linha>(8);
        if (nova) {
            auto& marca = topo.criar<Painel>(Fundo{.caixa = {.fundo = OURO}, .degrau = 1, .margem = {6, 1}});
            marca.toques_passam = true;
            rot(marca, "NOVA", 11, BORDA, 900);
        }
        auto& assunto = rot(topo, c["assunto"].texto(), 15, nova ? TITULO : TEXTO, 800);
        assunto.quebrar(), assunto.crescer();
        rot(f.texto,
            frase("de %s · %s%s", c["de"], duracao::data(c["criado"].real()),
                  JS::v(c["devolvida"]) ? " · devolvida" : ""),
            12, APAGADO, 600)
            .quebrar();
        // On touch the goods go under the text, where there is width for them; otherwise they
        // stand in the value column beside it.
        anexos(janelas.hud.toque ? f.texto : f.valor, janelas, c, 36);
    }
}

void enviadas(Coluna& corpo, NoCorreio& e) {
    const Valor cartas = e.caixa.dados()["enviadas"];
    if (cartas.vazio()) return void(vazio(corpo, "Você ainda não mandou cartas."));
    nota(corpo, "As últimas cartas que você mandou.");
    for (const Valor& c : cartas.elementos()) {
        auto& f = ficha(corpo);
        f.figura.criar<Envelope>(!JS::v(c["lida"]));
        rot(f.texto, frase("Para %s — %s", c["para"], c["assunto"]), 15, TEXTO, 800).quebrar();
        // The order of the questions matters. No goods gives no remark, goods not yet taken are
        // waiting, and of those that are gone a read letter counts as taken out and an unread one
        // as returned.
        const char* leva = !JS::v(c["temAnexo"])   ? ""
                           : !JS::v(c["retirada"]) ? " · anexos esperando"
                           : JS::v(c["lida"])      ? " · anexos retirados"
                                                   : " · anexos devolvidos";
        rot(f.texto,
            frase("%s · %s%s", duracao::data(c["criado"].real()),
                  JS::v(c["lida"]) ? "lida" : "ainda não lida", leva),
            12, APAGADO, 600)
            .quebrar();
    }
}

// --- a letter ---

// Broken when the letter was opened, and still on the paper.
class Lacre : public Controle {
  public:
    Lacre() { por_minimo({52, 52}); }
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        // Nine radii between 21 and 25, one every 40 degrees, give the wax its uneven rim. They
        // are fixed, so the seal looks the same at each drawing.
        constexpr double GOTAS[] = {24, 21, 25, 22, 23, 25, 21, 24, 22};
        std::vector<Vec2> pontos;
        for (size_t i = 0; i < std::size(GOTAS); ++i)
            pontos.push_back(m +
                             Vec2::do_angulo(2 * PI * static_cast<double>(i) / std::size(GOTAS), GOTAS[i]));
        // The same points serve twice: moved by (1, 3) for the shadow, then moved back for the wax
        // itself.
        for (Vec2& q : pontos) q += Vec2(1, 3);
        p.poligono(pontos, TINTA.com_alfa(0.35));
        for (Vec2& q : pontos) q -= Vec2(1, 3);
        p.poligono(pontos, LACRE);
        p.disco(m, 16, "#6b1a3d");
        p.disco(m + Vec2(0, 1), 15, "#8a2340");
        p.anel(m, 11, "#d84b5c", 1.5);
        escrever(p, "✉", area(), {.tamanho = 15, .cor = "#f28a83"});
        // The crack is a jagged line in the colour of the paper, drawn last so that it runs across
        // the wax and the sign.
        p.linhas({m + Vec2(4, -25), m + Vec2(-2, -9), m + Vec2(4, 3), m + Vec2(-3, 25)}, PAPEL, 2.5);
    }
};

void folha(Fluxo& em, const Valor& c) {
    auto& papel = em.criar<Painel>(Fundo{.caixa = {.fundo = PAPEL_CLARO,
                                                   .fundo_baixo = PAPEL,
                                                   .borda = misturar(PAPEL, TINTA, 0.45),
                                                   .largura = 2,
                                                   .sombra = BORDA.com_alfa(0.8),
                                                   .sombra_tamanho = 8},
                                         .degrau = 0,
                                         .margem = {28, 22}});
    papel.por_minimo({460, 320}), papel.crescer();
    auto& t = papel.criar<Coluna>(6);
    t.criar<Rotulo>(c["assunto"].texto(),
                    Letra{.fonte = Fontes::arquivo("Cinzel.ttf", 800), .tamanho = 20, .cor = TINTA})
        .quebrar();
    texto_rico(t,
               marcado("de [b]%s[/b] · %s%s", c["de"], duracao::data(c["criado"].real()),
                       JS::v(c["devolvida"]) ? " · carta devolvida" : ""),
               13, TINTA_FRACA);
    espaco(t, 6);
    // The text was typed by somebody, so esc keeps any markup in it from being taken as
    // formatting. Only the note for an empty letter uses markup of its own.
    if (c["texto"].vista().empty())
        texto_rico(t, "[i](sem mensagem)[/i]", 15, TINTA_FRACA);
    else
        texto_rico(t, esc(c["texto"]), 15, TINTA).por_entrelinha(3);
    espaco(t, 40);  // the seal covers no word
    papel.criar<Lacre>().encaixar(Encaixe::Fim, Encaixe::Fim);
}

void o_que_veio(JanelasHud& janelas, Fluxo& em, const Valor& c) {
    // anexosTinha and ouroTinha tell what the letter once carried, not what is left. So an emptied
    // letter still gets the column with its note, and one that never held anything gets no column
    // at all.
    const bool tinha = c["anexosTinha"].real() > 0 || c["ouroTinha"].real() > 0;
    if (!tinha) return;
    auto& lado = em.criar<Coluna>(12);
    lado.por_minimo({250, 0});
    h4(lado, "ANEXOS");
    if (!cheia(c)) return void(nota(lado, "Anexos já retirados."));
    // On touch the goods share one row of slots without names; the longer list with a name beside
    // each slot is for the other layout.
    if (janelas.hud.toque) {
        lado.crescer();
        return anexos(lado, janelas, c, 48);
    }
    for (const Valor& a : c["anexos"].elementos()) {
        auto& l = lado.criar<Linha>(10);
        slot_com_cartao(l, janelas, pilha(a));
        auto& n = rot(l, nome_do_item(a["itemId"].vista(), a["meta"]), 14,
                      RAR_NOME(JS::ou(a["meta"]["rarity"], "Comum")), 800);
        n.quebrar(), n.crescer();
    }
    if (c["ouro"].real() > 0) dinheiro(lado.criar<Margem>(Quatro(10, 0, 0, 0)), c["ouro"].real(), 19);
}

// Joins only what was really taken: 2 items and some gold give \"2 itens e\" followed by the
// money, gold alone gives just the money, and nothing gives an empty text.
std::string do_correio(const Valor& r) {
    std::string t;
    if (r["itens"].real() > 0) t = frase("%s %{item|itens}", r["itens"]);
    if (r["ouro"].real() > 0) t += (t.empty() ? "" : " e ") + Moeda::fmt(r["ouro"]);
    return t;
}

void retirar(JanelasHud& janelas, NoCorreio& e, const Valor& c) {
    gastar_no_balcao(janelas, "correio:retirar", dic({{"id", c["id"]}}), [&janelas, &e, c](const Valor& r) {
        // The open letter is emptied in place, so ler offers deletion instead of withdrawal at the
        // next drawing.
        c.por("anexos", lista()), c.por("ouro", 0);
        e.caixa.esquecer();  // he may have read it for so long that the box holds another copy
        janelas.hud.jogo.dizer(frase("Retirado do correio: %s.", do_correio(r)));
    });
}

// The letter is gone from the box, here as there.
void despachar(JanelasHud& janelas, NoCorreio& e, const Valor& c, const char* tipo, std::string dito) {
    gastar_no_balcao(janelas, tipo, dic({{"id", c["id"]}}), [&janelas, &e, c, dito](const Valor&) {
        // The list is fetched when the answer comes, not when the button is pressed, since the box
        // may have been replaced in between.
        const Valor todas = e.caixa.dados()["cartas"];
        // Runs from the end because taking one out shifts those behind it. With 3 letters i is 2,
        // 1, 0; the test comes before the decrement takes effect, so the unsigned index is never
        // used below 0.
        for (size_t i = todas.tamanho(); i-- > 0;)
            if (todas[i]["id"] == c["id"]) todas.tirar_em(i);
        e.aberta = 0;
        janelas.hud.jogo.dizer(dito);
    });
}

void responder(JanelasHud& janelas, NoCorreio& e, const Valor& c) {
    const auto max = static_cast<size_t>(e.regras.dados()["assuntoMax"].inteiro());
    // The prefix takes four characters of the allowed length: with a limit of 40, a subject of 40
    // loses its last four. Starting an answer also discards whatever draft lay on the desk.
    const std::string sobre = "Re: " + c["assunto"].texto();
    e.folha_nova(c["de"].texto(), std::string(texto::primeiros(sobre, max)));
    e.aba = "escrever", e.aberta = 0;
    janelas.render("shop");
}

void ler(JanelasHud& janelas, Coluna& corpo, NoCorreio& e, const Valor& c) {
    auto& metades = corpo.criar<Fluxo>(20, 16);
    folha(metades, c);
    o_que_veio(janelas, metades, c);

    auto& pe = *janelas.aberta("shop")->pe;
    // The game's own letters have no answer, nor those of who has left it.
    const bool tem = cheia(c), responde = !JS::v(c["devolvida"]) && JS::v(c["deId"]);
    botao(pe, "Voltar", [&janelas, &e] {
        e.aberta = 0;
        janelas.render("shop");
    });
    if (responde) botao(pe, "Responder", [&janelas, &e, c] { responder(janelas, e, c); });
    // Deleting is offered only for a letter with nothing left in it, so goods cannot go with it. A
    // full one can be emptied, or sent back if it has a sender who can be answered.
    if (!tem)
        botao(pe, "Apagar",
              [&janelas, &e, c] { despachar(janelas, e, c, "correio:apagar", "Carta apagada."); });
    if (tem && responde)
        botao(pe, "DEVOLVER", [&janelas, &e, c] {
            despachar(janelas, e, c, "correio:devolver", frase("Carta devolvida para %s.", c["de"]));
        });
    if (tem) fazer_no_pe(janelas, "RETIRAR", "", [&janelas, &e, c] { retirar(janelas, e, c); });
}

// --- one of his own ---

void enviar(JanelasHud& janelas, NoCorreio& e, Campo& para) {
    // A name of blanks counts as none. The check runs before any request, and the field gets the
    // focus so that he can type at once.
    if (texto::aparado(e.para).empty()) {
        para.focar();
        return janelas.hud.jogo.negar("Escreva para quem é a carta.");
    }
    const Valor coisas = lista();
    // Only slot and amount are sent, not the item itself. That is why escrever_carta drops, at
    // each drawing, attachments whose slot no longer holds the same thing.
    for (const NoCorreio::Anexo& a : e.anexos) coisas.juntar(dic({{"slot", a.lugar}, {"qtd", a.qtd}}));
    const Valor carta = dic({{"para", texto::aparado(e.para)},
                             {"assunto", e.assunto},
                             {"texto", e.texto},
                             {"ouro", e.ouro},
                             {"anexos", coisas}});
    // The desk is cleared in the answer and not on sending, so the draft stays until the server
    // has replied.
    gastar_no_balcao(janelas, "correio:enviar", carta, [&janelas, &e](const Valor& r) {
        janelas.hud.jogo.dizer(frase("Carta enviada para %s (selo: %s).", r["para"], Moeda::fmt(r["taxa"])));
        e.folha_nova();
        e.aba = "enviadas";
        e.caixa.largar();
    });
}

void amigos(JanelasHud& janelas, Coluna& em, NoCorreio& e) {
    std::vector<Aba> l;
    // The name serves as both key and label of the button, so the one that equals e.para can be
    // marked and a press can write its key straight into the field. The hints below appear only
    // when the list is empty.
    for (const Valor& a : janelas.hud.social->amigos().elementos())
        if (l.size() < AMIGOS_MOSTRAR) l.push_back({a["nome"].texto(), a["nome"].texto()});
    if (!l.empty())
        return void(filtros(em, l, e.para, [&janelas, &e](const std::string& nome) {
            e.para = nome;
            janelas.render("shop");
        }));
    nota(em, JS::v(e.regras.dados()["soAmigos"])
                 ? "O correio só entrega para amigos: adicione amigos pelo menu do jogador."
                 : "Escreva o nome do personagem (os seus amigos aparecem aqui para tocar).");
}

// What he types stays on his desk.
void ligar(Campo& c, const char* nome, std::string& onde, double max) {
    // onde is kept by reference and written at each change, so it must outlive the field; the
    // callers pass members of NoCorreio, which stays while the window is redrawn. The stored text
    // is put in before the listener is bound.
    c.nome = nome, c.por_maximo(static_cast<int>(max)), c.por_texto(onde);
    c.mudou.ligar([&onde](const std::string& t) { onde = t; });
}

void anexados(JanelasHud& janelas, Linha& campo, NoCorreio& e) {
    auto& todos = campo.criar<Fluxo>(16, 8);  // on a phone they take two rows
    todos.crescer();
    const Valor bolsa = estado().character["inventory"];
    if (e.anexos.empty())
        rot(todos, "toque nos itens da mochila", 13, APAGADO, 600)
            .encaixar(Encaixe::Preenche, Encaixe::Centro);
    for (NoCorreio::Anexo& a : e.anexos) {
        auto& em = todos.criar<Linha>(8);
        slot_item(em, bolsa[a.lugar], 36).canto.clear();
        // A single item needs no number field. For a stack the typed amount is held between 1 and
        // what lies in the slot: with 20 there, 35 becomes 20 and 0 becomes 1.
        if (const double tem = RegrasItens::quantos(bolsa[a.lugar]); tem > 1) {
            auto& c = campo_num(em, frase("correio:%d", a.lugar), a.qtd, 1, tem);
            c.por_minimo({48, 0}), c.encaixar(Encaixe::Preenche, Encaixe::Centro);
            // The listener holds a reference into e.anexos. Whoever adds or erases an entry
            // therefore redraws the window, as anexar and the cross below do, so that new fields
            // are bound to the new places.
            c.mudou.ligar([&a, &c, tem](const std::string&) { a.qtd = std::clamp(numero(c), 1.0, tem); });
        }
        // The slot number is copied, not the entry, because erasing moves the entries behind it.
        auto& x = cruz(em, [&janelas, &e, lugar = a.lugar] {
            e.anexos.erase(e.anexo(lugar));
            janelas.render("shop");
        });
        const double lado = janelas.hud.toque ? 36 : 24;
        x.encaixar(Encaixe::Preenche, Encaixe::Centro), x.por_minimo({lado, lado});
    }
}

void anexar(JanelasHud& janelas, NoCorreio& e, int lugar) {
    const double max = e.regras.dados()["anexosMax"].real();
    const Valor it = estado().character["inventory"][lugar];
    // A tap is a switch: a slot already attached is taken off again. This is asked before the
    // limit, so that a full letter can still be relieved of something.
    if (const auto a = e.anexo(lugar); a != e.anexos.end())
        e.anexos.erase(a);
    else if (static_cast<double>(e.anexos.size()) >= max)
        return janelas.hud.jogo.negar(frase("No máximo %s %{anexo|anexos} por carta.", max));
    else
        e.anexos.push_back({lugar, it.clonar(), RegrasItens::quantos(it)});
    janelas.render("shop");
}

void escrever_carta(JanelasHud& janelas, Coluna& corpo, NoCorreio& e) {
    const Valor bolsa = estado().character["inventory"], regras = e.regras.dados();
    // The bag may have changed since the last drawing. Stale entries go first, before the number
    // fields bind to the entries and before the stamp is counted.
    std::erase_if(e.anexos, [&](const NoCorreio::Anexo& a) { return !mesma_coisa(bolsa[a.lugar], a.coisa); });
    auto& metades = corpo.criar<Fluxo>(24, 16);
    auto& form = metades.criar<Coluna>(8);
    form.por_minimo({430, 0}), form.crescer();
    const auto campo = [&](const std::string& nome) -> Linha& {
        auto& l = form.criar<Linha>(12);
        auto& r = rot(l, nome, 13, APAGADO, 700);
        r.por_minimo({84, 0}), r.quebrar();
        r.encaixar(Encaixe::Preenche, Encaixe::Inicio);
        return l;
    };
    auto& quem = campo("Para").criar<Coluna>(6);
    quem.crescer();
    auto& para = campo_win(quem, "Nome do personagem");
    ligar(para, "correio:para", e.para, regras["nomeMax"].real());
    amigos(janelas, quem, e);
    auto& assunto = campo_win(campo("Assunto"), "Assunto");
    assunto.crescer();
    ligar(assunto, "correio:assunto", e.assunto, regras["assuntoMax"].real());
    auto& texto = campo("Mensagem").criar<CampoLongo>("Escreva a sua mensagem");
    texto.por_minimo({0, 84}), texto.crescer();
    ligar(texto, "correio:texto", e.texto, regras["textoMax"].real());
    if (janelas.hud.toque) {
        EstiloDeCampo estilo = texto.estilo();
        estilo.letra.tamanho = 16;
        texto.por_estilo(EstiloDeCampo::novo(std::move(estilo)));
    }
    auto& ouro = campo_num(campo("Ouro"), "correio:ouro", e.ouro, 0, 1e9);
    ouro.por_minimo({120, 0});
    ouro.mudou.ligar([&e, &ouro](const std::string&) { e.ouro = numero(ouro); });
    anexados(janelas, campo(frase("Anexos (%d/%s)", e.anexos.size(), regras["anexosMax"])), e);

    auto& lado = metades.criar<Coluna>(8);
    lado.por_minimo({372, 0});
    if (janelas.hud.toque) lado.crescer();
    rot(lado, "Sua mochila — toque para anexar", 13, TITULO, 800);
    grade_de_itens(lado, janelas,
                   {.quantos =
                        [&e](int i) {
                            // Tells the grid how many of this slot are on the letter; 0 means that
                            // it is not attached.
                            const auto a = e.anexo(i);
                            return a == e.anexos.end() ? 0.0 : a->qtd;
                        },
                    .apertou = [&janelas, &e](int i) { anexar(janelas, e, i); },
                    .tam = 43});

    auto& pe = *janelas.aberta("shop")->pe;
    auto& linha = pe.criar<Linha>(6, Alinhar::Centro);
    // The stamp costs a base fee plus a fee for each attached slot, whatever the amount in it: 50
    // and 10 with three attachments make 80. If it is more than his bronze, the button gets the
    // reason for refusing.
    const double selo =
        regras["taxa"].real() + regras["taxaPorAnexo"].real() * static_cast<double>(e.anexos.size());
    rot(linha, "Selo", 13, APAGADO, 700);
    dinheiro(linha, selo, 15);
    fazer_no_pe(janelas, "ENVIAR", selo > RegrasItens::bronze(estado().character) ? "Ouro insuficiente." : "",
                [&janelas, &e, &para] { enviar(janelas, e, para); });
}

}  // namespace

// Draws the whole tab anew each time from the desk and the two copies of the server's answers. The
// tabs are laid before the answers are checked, so he can switch while they load.
void aba_correio(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NoCorreio>();
    const Valor regras = e.regras.pedir(janelas, "shop", "correio:regras"),
                caixa_dele = e.caixa.pedir(janelas, "shop", "correio:caixa");
    const size_t cartas = caixa_dele["cartas"].tamanho();
    abas(*janelas.aberta("shop")->topo,
         {{.id = "caixa",
           .texto = cartas > 0 ? frase("Caixa de entrada (%d)", cartas) : "Caixa de entrada",
           .esperam = static_cast<int>(caixa_dele["naoLidas"].inteiro())},
          {"escrever", "Escrever"},
          {"enviadas", "Enviadas"}},
         e.aba, [&janelas, &e](const std::string& id) {
             // Switching also closes the open letter, so coming back to the box shows the list.
             e.aba = id, e.aberta = 0;
             janelas.render("shop");
         });
    // The listener lives as long as a node created in this body, so it ends when the body is
    // cleared. Bound to anything longer-lived, each redraw would add one more.
    rede().aviso("correio:nova").ligar(corpo.criar<No>().vida(), [&janelas, &e](const Valor&) {
        e.caixa.esquecer();
        janelas.mudou("shop");
    });
    // Rules and box must both be there before anything below reads them. A null one is still on
    // its way, and one with a text in erro shows that text instead of the tab.
    for (const Valor& r : {regras, caixa_dele})
        if (r.nulo() || r["erro"].eh_texto())
            return void(vazio(corpo, r.nulo() ? Rico("Carregando…") : esc(r["erro"])));
    if (e.aba == "escrever") return escrever_carta(janelas, corpo, e);
    if (e.aba == "enviadas") return enviadas(corpo, e);
    // If the open letter is no longer in the box, the loop finds nothing and the list is shown.
    for (const Valor& c : caixa_dele["cartas"].elementos())
        if (c["id"].inteiro() == e.aberta) return ler(janelas, corpo, e, c);
    caixa(janelas, corpo, e);
}
