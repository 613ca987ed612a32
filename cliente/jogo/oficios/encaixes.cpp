// What is set into a finished piece: runes in its sockets, and one enchantment. Setting something over another
// destroys what was there; runes can be taken out whole, enchantments are lost.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/com_peca.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// All four tabs work on the same piece.
struct NosEncaixes {
    PecaDoHeroi peca;
    // Item ids of what he picked from the bag, one for each kind, so that changing tabs does not
    // lose the other.
    std::string runa, encanto;
    // The chosen socket, counted from 0; it goes into the requests as "idx".
    size_t qual = 0;
};

// A socket is a diamond of brass; what lies in it shines.
class LugarDeRuna : public Botao {
  public:
    // An empty socket comes with a null `def`: it gets no picture, and `desenhar` tells by that
    // whether something lies in it.
    LugarDeRuna(const Valor& def, bool escolhido)
        : Botao("", EstiloDeBotao::novo({})),
          runa_(def.nulo() ? Textura() : tex(def["icon"])),
          luz_(RAR_NOME(JS::ou(def["rarity"], "Comum"))),
          escolhido_(escolhido) {
        por_minimo({76, 76});
    }
    // Diamonds are laid one over another from large to small, so what stays visible of each is a
    // rim: radii 38, 36, 32 and 30 leave rims of 2, 4 and 2 around the filling.
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        const auto losango = [&](double r, Cor c) {
            p.poligono({m - Vec2(0, r), m + Vec2(r, 0), m + Vec2(0, r), m - Vec2(r, 0)}, c);
        };
        if (runa_) p.disco(m, 46, luz_.com_alfa(0.55), luz_.com_alfa(0));
        losango(38, BORDA);
        losango(36, escolhido_ ? OURO : METAL);
        losango(32, BORDA);
        // A rune tints the filling with the colour of its rarity; pointing at a socket changes it
        // only while it is empty.
        losango(30, runa_ ? misturar(ELEVADO, luz_, 0.35) : sobre() ? ELEVADO : SLOT);
        if (runa_) p.imagem(runa_, Ret::ao_redor(m, {48, 48}));
    }

  private:
    Textura runa_;
    Cor luz_;
    bool escolhido_;
};

void dizer_o_que_ha(Coluna& em, const char* sinal, const Valor& def, const char* nada) {
    rot(em,
        def.nulo() ? frase("%s %s", sinal, nada)
                   : frase("%s %s (%s)", sinal, def["name"], bonus_do_encaixe(def)),
        13, def.nulo() ? APAGADO : TEXTO, 700)
        .quebrar();
}

// The sockets side by side. Gives what lies in the chosen one.
Valor encaixes(JanelasHud& janelas, Coluna& em, NosEncaixes& e, const Valor& gemas, size_t quantos) {
    // `quantos` must be at least 1, as 0 - 1 would wrap round to a huge number. The clamp is for a
    // change of piece: socket 2 chosen on a piece with three becomes 1 on a piece with two.
    e.qual = std::min(e.qual, quantos - 1);
    auto& fila = em.criar<Linha>(6);
    for (size_t i = 0; i < quantos; ++i)
        fila.criar<LugarDeRuna>(RegrasItens::def(gemas[i].vista()), i == e.qual)
            .apertou.ligar([&janelas, &e, i] {
                e.qual = i;
                largar_obra(janelas);
                janelas.render("shop");
            });
    const Valor aqui = RegrasItens::def(gemas[e.qual].vista());
    dizer_o_que_ha(em, "◆", aqui, "vazio");
    return aqui;
}

// What his bag holds of a kind, each once. Choosing sends nothing. False when there is none.
bool escolher_da_bolsa(JanelasHud& janelas, Coluna& em, const char* especie, std::string& qual) {
    std::vector<Valor> l;
    const Valor& bolsa = estado().character["inventory"];
    // Several stacks of one id give a single card, and `contar` supplies the number on it. Pieces
    // locked by a shop are passed over.
    for (const Valor& it : bolsa.elementos())
        if (JS::v(RegrasItens::def(it["id"].vista())[especie]) && !RegrasItens::travado(it["meta"]) &&
            std::ranges::none_of(l, [&](const Valor& x) { return x["id"] == it["id"]; }))
            l.push_back(it);
    if (l.empty()) return false;
    h4(em, "NA MOCHILA");
    // The last one of a kind may have been used up since he chose it; then the first of the list
    // is taken. After a true result `qual` therefore names something on show. After a false one it
    // keeps its old value, and the caller has to refuse the work.
    if (std::ranges::none_of(l, [&](const Valor& x) { return x["id"].vista() == qual; }))
        qual = l.front()["id"].texto();
    auto& grade = grade_auto(em, 260);
    for (const Valor& it : l) {
        const std::string id = it["id"].texto();
        const Valor def = RegrasItens::def(id);
        // `qual` is held by reference and written at the click, so it must live in the window's
        // state and not in a local of the tab.
        auto& f = ficha(grade, id == qual, [&janelas, &qual, id] {
            qual = id;
            largar_obra(janelas);
            janelas.render("shop");
        });
        slot_item(f.figura, dic({{"id", id}, {"qty", RegrasItens::contar(bolsa, id)}}), 48);
        rot(f.texto, def["name"].texto(), 14, RAR_NOME(JS::ou(def["rarity"], "Comum")), 800).quebrar();
        rot(f.texto, bonus_do_encaixe(def), 13, CIANO, 700).quebrar();
    }
    return true;
}

// How something out of the bag gets into the piece: `chave` names it in the request.
struct PorNaPeca {
    // All that differs between setting a rune and an enchantment. `especie` is the field that
    // marks such an item in its definition, `sem` the reason given when the bag has none. Click
    // handlers keep a reference to one of these, so they must be constants that outlive the
    // drawing.
    const char *especie, *botao, *sem, *pedido, *chave;
    std::string (*feito)(const std::string& o_que);
};
constexpr PorNaPeca RUNA{.especie = "gema",
                         .botao = "Encaixar",
                         .sem = "Sem runas na mochila",
                         .pedido = "npc:engastar",
                         .chave = "gema",
                         .feito = [](const std::string& runa) { return frase("Runa encaixada: %s.", runa); }};
// Here the field in the definition and the key in the request differ, "encant" against "enc"; for
// runes both are "gema".
constexpr PorNaPeca ENCANTO{
    .especie = "encant",
    .botao = "Encantar",
    .sem = "Sem encantamentos na mochila",
    .pedido = "npc:encantarItem",
    .chave = "enc",
    .feito = [](const std::string& encanto) { return frase("Encantamento aplicado: %s.", encanto); }};

// `pedido` arrives with what only the caller knows, such as the socket, and gets the piece and the
// chosen item added here. `ocupado` says that something would be destroyed, and colours the
// warning.
void por_na_peca(JanelasHud& janelas, const ComPeca& b, const PorNaPeca& como, std::string& qual,
                 bool ocupado, const Valor& pedido) {
    const bool tem = escolher_da_bolsa(janelas, b.tudo, como.especie, qual);
    dizer_obra(b.tudo, janelas);
    if (tem) {
        auto& n = nota(b.tudo, "Encaixar por cima destrói a runa ou o encantamento que estava lá.");
        if (ocupado) n.por_cor(RUIM);
    }
    // The shop's lock is named before an empty bag: fetching a rune would not help with a piece
    // nobody works on.
    std::string falta = intocavel(b.peca.it);
    if (falta.empty() && !tem) falta = como.sem;
    // The request is fixed when the tab is drawn. A click on another piece, socket or rune draws
    // it again, and with that builds a new one.
    pedido.por("ref", b.peca.ref), pedido.por(como.chave, qual);
    fazer_no_pe(janelas, como.botao, falta, [&janelas, &como, pedido] {
        trabalhar(janelas, como.pedido, pedido, [&como, pedido](const Valor&) {
            return Obra{como.feito(nome_do_item(pedido[como.chave].vista()))};
        });
    });
}

// Places in the list may be empty, so its length says nothing; at least one entry has to name a
// known item.
bool com_runa(const Valor& it) {
    const auto gemas = it["meta"]["gemas"].elementos();
    return std::ranges::any_of(gemas, [](const Valor& g) { return !RegrasItens::def(g.vista()).nulo(); });
}
bool com_encanto(const Valor& it) { return !RegrasItens::def(it["meta"]["encant"].vista()).nulo(); }

}  // namespace

void aba_engastar(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NosEncaixes>();
    // Opens on a piece that has sockets, if there is one. He may still pick other gear, since the
    // list is filtered by `veste`, so zero sockets are met with below, before `encaixes` is
    // called.
    comecar_com(e.peca, [](const Valor& it) { return RegrasItens::encaixes(it["meta"]) > 0; });
    const auto b = com_peca(janelas, corpo, e.peca, veste, "Nenhum equipamento.");
    if (b.peca.ref.empty()) return;
    const Valor& meta = b.peca.it["meta"];
    const auto quantos = static_cast<size_t>(RegrasItens::encaixes(meta));
    rot(b.dizeres, frase("%s • %d %{encaixe|encaixes} de runa", sobre_a_peca(b.peca), quantos), 13, APAGADO,
        700)
        .quebrar();
    if (!quantos)
        return void(nota(b.tudo, "Só itens Raro (1), Épico (2) e Heroico (3) têm encaixe de runa."));
    const Valor aqui = encaixes(janelas, b.dizeres, e, meta["gemas"], quantos);
    por_na_peca(janelas, b, RUNA, e.runa, !aqui.nulo(), dic({{"idx", e.qual}}));
}

void aba_retirar_runa(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NosEncaixes>();
    // Drawn before the piece is looked for. Taking out his last rune leaves `com_peca` with
    // nothing to show and ends the tab early, and the message about that rune would be lost.
    dizer_obra(corpo, janelas);
    const auto b = com_peca(janelas, corpo, e.peca, com_runa, "Nenhum item seu tem runa encaixada.");
    if (b.peca.ref.empty()) return;
    rot(b.dizeres, sobre_a_peca(b.peca), 13, APAGADO, 700);
    const Valor gemas = b.peca.it["meta"]["gemas"];
    // An empty place moves the choice to the first filled one: with the second of two sockets
    // filled, 0 becomes 1. The loop has no bound of its own and relies on `com_runa` having let
    // through only pieces with a rune.
    if (gemas[e.qual].nulo()) {
        e.qual = 0;
        while (gemas[e.qual].nulo()) ++e.qual;
    }
    const Valor aqui = encaixes(janelas, b.dizeres, e, gemas, gemas.tamanho());
    nota(b.tudo, "Retire uma runa de um encaixe: ela volta inteira para a mochila (precisa de espaço).");
    // The message names the rune from the reply, not the one that was on show when he clicked.
    fazer_no_pe(janelas, "Retirar", aqui.nulo() ? "Encaixe vazio" : "",
                [&janelas, m = dic({{"ref", b.peca.ref}, {"idx", e.qual}})] {
                    trabalhar(janelas, "npc:desengastar", m, [](const Valor& r) {
                        return Obra{.dito = frase("Runa retirada: %s.", nome_do_item(r["gema"].vista())),
                                    .som = "SFX_ENCANTAR"};
                    });
                });
}

// A piece holds one enchantment, so there is no socket to name and the request starts out empty.
void aba_encantar_item(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NosEncaixes>();
    const auto b = com_peca(janelas, corpo, e.peca, veste, "Nenhum equipamento.");
    if (b.peca.ref.empty()) return;
    rot(b.dizeres, sobre_a_peca(b.peca), 13, APAGADO, 700);
    const Valor aqui = RegrasItens::def(b.peca.it["meta"]["encant"].vista());
    dizer_o_que_ha(b.dizeres, "✦", aqui, "Sem encantamento");
    por_na_peca(janelas, b, ENCANTO, e.encanto, !aqui.nulo(), dic());
}

void aba_remover_encantamento(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NosEncaixes>();
    // As with the runes, the result comes first: once the last enchantment is gone, no piece is
    // left to show it beside.
    dizer_obra(corpo, janelas);
    const auto b = com_peca(janelas, corpo, e.peca, com_encanto, "Nenhum item seu tem encantamento.");
    if (b.peca.ref.empty()) return;
    rot(b.dizeres, sobre_a_peca(b.peca), 13, APAGADO, 700);
    dizer_o_que_ha(b.dizeres, "✦", RegrasItens::def(b.peca.it["meta"]["encant"].vista()), "");
    texto_rico(
        b.tudo,
        "Remova o encantamento de um item para aplicar outro. [b]Atenção: o pergaminho se perde[/b] (não "
        "volta para a mochila); para ter outro, é preciso fabricar de novo.",
        13, APAGADO);
    fazer_no_pe(janelas, "Remover", "", [&janelas, m = dic({{"ref", b.peca.ref}})] {
        trabalhar(janelas, "npc:desencantar", m, [](const Valor& r) {
            return Obra{.dito = frase("Encantamento removido: %s (o pergaminho se perdeu).",
                                      nome_do_item(r["encant"].vista())),
                        .som = "SFX_QUEBRAR"};
        });
    });
}
