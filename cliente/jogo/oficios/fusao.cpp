// Several pieces of a kind melt into one that is rarer.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/peca_pronta.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_fusao.h"

using namespace kit;

namespace {

// What his bag holds of one thing in one rarity, the most improved first.
struct Grupo {
    // "lugares" holds positions in the bag, not the items themselves, so a group is good only for
    // the bag it was built from. "raridade" is what the pieces are now, "vira" what they become.
    std::string id, raridade, vira;
    std::vector<size_t> lugares;
    double precisa = 0, mel = 0;  // +N of what comes of it
    // Never below zero: with 5 needed, 3 held gives 2 and 7 held gives 0.
    double faltam() const { return std::max(0.0, precisa - static_cast<double>(lugares.size())); }
    bool pronto() const { return faltam() <= 0; }
};

// Kept in the window's state between drawings. "pergunta" is true while the foot asks for
// confirmation.
struct NaFusao {
    std::string raridade, id;
    bool pergunta = false;
    Valor feita;  // what has just come of it, unless that was worth a moment of its own
};

// Gathers the bag by item id and rarity together, so the same sword in two rarities makes two
// groups. Pieces that can't be fused, locked ones and those whose rarity has no positive amount to
// fuse are passed over.
std::vector<Grupo> grupos() {
    const Valor bolsa = estado().character["inventory"];
    std::vector<Grupo> l;
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor& it = bolsa[i];
        if (!RegrasFusao::serve(it["id"].vista()) || RegrasItens::travado(it["meta"])) continue;
        const std::string id = it["id"].texto(), r = RegrasFusao::raridade(it);
        if (RegrasFusao::precisa(r) <= 0) continue;
        auto g = std::ranges::find_if(l, [&](const Grupo& x) { return x.id == id && x.raridade == r; });
        if (g == l.end())
            g = l.insert(l.end(), {id, r, RegrasFusao::vira(r), {}, RegrasFusao::precisa(r), 0});
        g->lugares.push_back(i);
    }
    const auto mel = [&](size_t i) { return RegrasItens::mel_nivel(bolsa[i]["meta"]); };
    for (Grupo& g : l) {
        // fundir takes pieces from the front, so this order decides which are used up. Levels 2, 7
        // and 0 become 7, 2, 0 and the group's "mel" is 7; equal levels keep their order in the
        // bag. The front exists because a group is made only when a piece goes into it.
        std::ranges::stable_sort(g.lugares, std::greater(), mel);
        g.mel = mel(g.lugares.front());
    }
    const auto ordem = [](const Grupo& g) {
        // False sorts before true, so groups that are ready come first, then lower levels, then
        // names. qual_raridade and escolher rely on this when they take the first that fits.
        return std::tuple(!g.pronto(), JS::ou(RegrasItens::def(g.id)["level"], 1.0), RegrasItens::nome(g.id));
    };
    std::ranges::stable_sort(l, {}, ordem);
    return l;
}

// The pieces stand around the one that they become, and are drawn into it.
class Roda : public Controle {
  public:
    // Keeps its own copy of the group, because the list it comes from ends with aba_fusao while
    // the wheel goes on being drawn.
    explicit Roda(const Grupo& g) : g_(g), figura_(tex_item(g.id)) {
        por_minimo({280, 236});
        encaixar(Encaixe::Centro, Encaixe::Centro);
        // Shows the piece as it would come out: same id, next rarity, and the best improvement of
        // the group.
        vitrine =
            &criar<Vitrine>(dic({{"id", g.id}, {"meta", dic({{"rarity", g.vira}, {"mel", g.mel}})}}), 108);
        vitrine->prender({0.5, 0.5});
    }
    // Set in the constructor and open to the outside so that aba_fusao can hand it to ver_obra.
    Vitrine* vitrine;

    void ao_quadro(double dt) override { t_ += dt; }
    void desenhar(Pintor& p) override {
        const Vec2 m = area().meio();
        // One place for each piece needed, not for each piece held: empty places show what is
        // missing, and spare pieces are not drawn.
        const auto n = static_cast<size_t>(g_.precisa);
        for (size_t i = 0; i < n; ++i) {
            // Begins half a step past the top, so no piece stands straight above the centre. With
            // 4 pieces the angles are -45, 45, 135 and 225 degrees.
            const double a = -PI / 2 + PI / static_cast<double>(n) +
                             2 * PI * static_cast<double>(i) / static_cast<double>(n);
            const Vec2 onde = m + Vec2(std::cos(a) * 112, std::sin(a) * 92);
            const bool tem = i < g_.lugares.size();
            const Cor cor = tem ? RAR(g_.raridade) : LINHA;
            // Drawn before the box, so that the box covers the dots where they set out.
            if (tem) fluir(p, onde, m, cor);
            const Ret r = Ret::ao_redor(onde.piso(), {56, 56});
            caixa_em_degraus(p, r, 1, BORDA);
            caixa_em_degraus(p, r.crescido(-1), 1, tem ? misturar(ELEVADO, cor, 0.25) : SLOT,
                             tem ? ELEVADO : SLOT);
            borda_em_degraus(p, r.crescido(-1), 1, cor, 2);
            p.imagem(figura_, Ret::ao_redor(r.meio(), {48, 48}), {.cor = BRANCO.com_alfa(tem ? 1 : 0.25)});
        }
    }

  private:
    void fluir(Pintor& p, Vec2 de, Vec2 para, Cor cor) const {
        for (int k = 0; k < 3; ++k) {
            // Three dots a third of a cycle apart run from 22% to 62% of the way and fade as they
            // go. With t_ at 1 the first has f = 0.6, so it stands at 46% with an alpha of 0.36.
            const double f = std::fmod(t_ * 0.6 + k / 3.0, 1.0);
            p.disco(de + (para - de) * (0.22 + 0.4 * f), 3,
                    misturar(cor, BRANCO, 0.4).com_alfa(0.9 * (1 - f)));
        }
    }

    Grupo g_;
    Textura figura_;
    double t_ = 0;
};

// Drops a pending question and the last result, then redraws. Rarity and item are left alone, so
// callers that change them do so beforehand.
void largar(JanelasHud& janelas, NaFusao& e) {
    e.pergunta = false, e.feita = {};
    largar_obra(janelas);
    janelas.render("shop");
}

// What he chose, else where something is ready, else where he has anything.
std::string qual_raridade(const NaFusao& e, const Valor& quantos, const std::vector<Grupo>& todos) {
    // A remembered rarity holds only while the rules still list it. fundir clears it, so after a
    // fusion the search below starts over.
    if (quantos.tem(e.raridade)) return e.raridade;
    const auto pronto = std::ranges::find_if(todos, &Grupo::pronto);
    if (pronto != todos.end()) return pronto->raridade;
    // With nothing to fuse, the first rarity in the rules is shown; aba_fusao has already turned
    // away an empty table.
    return todos.empty() ? std::string(quantos.itens()[0].chave()) : todos.front().raridade;
}

void raridades(JanelasHud& janelas, Coluna& em, NaFusao& e, const Valor& quantos,
               const std::vector<Grupo>& todos) {
    std::vector<Aba> l;
    for (const auto& [r, n] : quantos.itens()) {
        // Counts groups that are ready, not the fusions they allow: 9 equal pieces at 3 each still
        // count as 1.
        const auto prontos =
            std::ranges::count_if(todos, [&](const Grupo& g) { return g.raridade == r && g.pronto(); });
        l.push_back({std::string(r),
                     frase("%s  %s→1%s", r, n, prontos ? frase(" · %d", static_cast<double>(prontos)) : "")});
    }
    filtros(em, l, e.raridade, [&janelas, &e](const std::string& r) {
        // The item is forgotten too, so that escolher begins with the first group of the new
        // rarity.
        e.raridade = r, e.id.clear();
        largar(janelas, e);
    });
}

// Gives the chosen one; null when he has nothing of that rarity.
const Grupo* escolher(JanelasHud& janelas, Coluna& em, NaFusao& e, const std::vector<Grupo>& todos) {
    auto& titulo = em.criar<Linha>(8);
    h4(titulo, "SEUS ITENS");
    rot(titulo, e.raridade, 13, RAR_NOME(e.raridade), 800);
    const Grupo* qual = nullptr;
    for (const Grupo& g : todos)
        if (g.raridade == e.raridade && (!qual || g.id == e.id)) qual = &g;
    if (!qual) {
        texto_rico(em, marcado("Nenhuma arma, armadura ou acessório [b]%s[/b] na mochila.", e.raridade), 13,
                   APAGADO);
        return nullptr;
    }
    // If the remembered item is gone and another takes its place, a question asked about the old
    // one must not carry over.
    if (e.id != qual->id) e.pergunta = false;
    e.id = qual->id;
    auto& icones = em.criar<Fluxo>(8);
    for (const Grupo& g : todos) {
        if (g.raridade != e.raridade) continue;
        auto& s = slot_item(icones, dic({{"id", g.id}, {"qty", 1}, {"meta", dic({{"rarity", g.raridade}})}}),
                            60, [&janelas, &e, id = g.id] {
                                e.id = id;
                                largar(janelas, e);
                            });
        // Held against needed, so it can read "7/5" when there are pieces to spare.
        s.canto = frase("%s/%s", fmt(static_cast<double>(g.lugares.size())), fmt(g.precisa));
        s.escolhido = &g == qual, s.apagado = !g.pronto();
    }
    return qual;
}

void no_meio(Escrito& t) { t.alinhar(Alinhar::Centro), t.quebrar(); }

// The group must be ready, since as many positions are read as pieces are needed. The reply names
// the new item and its rarity, and those are shown rather than anything foretold here.
void fundir(JanelasHud& janelas, NaFusao& e, const Grupo& g) {
    const Valor lugares = lista();
    // The most improved go first: needing 3, with positions 4, 9, 1 and 6 in that order, it sends
    // 4, 9 and 1.
    for (size_t i = 0; i < static_cast<size_t>(g.precisa); ++i) lugares.juntar(g.lugares[i]);
    e.pergunta = false;
    trabalhar(janelas, "npc:fusao", dic({{"slots", lugares}}), [&janelas, &e](const Valor& r) {
        const std::string nome = RegrasItens::nome(r["item"].vista());
        const Valor feita = dic({{"id", r["item"]}, {"qty", 1}, {"meta", r["meta"]}});
        // The pieces are spent, so the next drawing looks again for a rarity with something ready.
        e.raridade.clear();
        // Either peca_pronta presents the piece, or it stays in e.feita and aba_fusao shows it in
        // place of the wheel.
        if (vale_um_momento(r["raridade"].vista()))
            peca_pronta(janelas, feita);
        else
            e.feita = feita;
        return Obra{frase("Fusão: %s× %s %s → 1 %s %s!", r["usados"], nome, r["de"], nome, r["raridade"])};
    });
}

// Fusing takes two clicks: the first only sets "pergunta" and redraws, and the second, on the
// confirmation, sends the request.
void no_pe(JanelasHud& janelas, NaFusao& e, const Grupo& g) {
    const std::string nome = RegrasItens::nome(g.id);
    if (!e.pergunta) {
        const double faltam = g.faltam();
        const std::string falta =
            faltam > 0 ? frase("%{Falta|Faltam} %d %s %s.", faltam, nome, g.raridade) : "";
        return fazer_no_pe(janelas, "⚒ FUNDIR", falta, [&janelas, &e] {
            e.pergunta = true;
            janelas.render("shop");
        });
    }
    auto& pe = *janelas.aberta("shop")->pe;
    auto& q = rot(pe,
                  frase("Fundir %d %s %s em 1 %s%s?", g.precisa, nome, g.raridade, g.vira,
                        g.mel > 0 ? frase(" +%d (herda a maior melhoria)", g.mel) : ""),
                  14, TEXTO, 800);
    q.quebrar(), q.crescer(), q.alinhar(Alinhar::Fim);
    if (janelas.hud.toque) q.por_minimo({300, 0});  // above the answers
    botao(pe, "Cancelar", [&janelas, &e] { largar(janelas, e); });
    // The group is captured by value because the one pointed to ends with this drawing; e lives on
    // in the window's state.
    fazer_no_pe(janelas, "✔ CONFIRMAR", "", [&janelas, &e, g] { fundir(janelas, e, g); });
}

}  // namespace

// Regroups the bag on each drawing, settles rarity and then item, and fills the three parts of the
// bench. The side part shows the last result if one is waiting, else the wheel with its buttons.
void aba_fusao(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaFusao>();
    const Valor quantos = dados().obter("game")["fusao"]["quantidades"];
    if (!RegrasFusao::ativa() || quantos.vazio()) return void(vazio(corpo, "A fusão está desligada."));
    const auto todos = grupos();
    // Settled before the filters and the item list are drawn, as both read e.raridade.
    e.raridade = qual_raridade(e, quantos, todos);
    auto [tipos, itens, lado] = bancada(corpo);
    raridades(janelas, tipos, e, quantos, todos);
    const Grupo* g = escolher(janelas, itens, e, todos);
    // Under fingers it stands below everything.
    texto_rico(
        janelas.hud.toque ? corpo : itens,
        "Só armas, armaduras e acessórios. O item que sai tem atributos novos, sorteados para a raridade "
        "dele. [b]Runas e encantamento dos itens fundidos se perdem.[/b] A melhoria passa: fica a "
        "[b]maior[/b] entre os itens usados (não soma).",
        12, APAGADO);

    // Returns before the wheel and the foot, so no new fusion is offered while the result stands.
    // "Continuar", or picking another rarity or item, clears it through largar.
    if (!e.feita.nulo()) {
        espaco(lado, 30);
        auto& v = lado.criar<Vitrine>(e.feita, 124);
        ver_obra(v, janelas);
        espaco(lado, 20);
        no_meio(rot(lado, nome_do_item(e.feita["id"].vista(), e.feita["meta"]), 17,
                    RAR_NOME(RegrasFusao::raridade(e.feita)), 800));
        dizer_obra(lado, janelas);
        botao(lado, "Continuar", [&janelas, &e] {
            largar(janelas, e);
        }).encaixar(Encaixe::Centro, Encaixe::Centro);
        return;
    }
    if (!g) return void(nota(lado, "Escolha uma raridade com itens."));
    ver_obra(*lado.criar<Roda>(*g).vitrine, janelas);
    no_meio(rot(lado, RegrasItens::nome(g->id), 17, TEXTO, 800));
    no_meio(texto_rico(lado,
                       marcado("%s → %s · Nv %s", negrito(colorido(RAR_NOME(g->raridade), esc(g->raridade))),
                               negrito(colorido(RAR_NOME(g->vira), esc(g->vira))),
                               JS::ou(RegrasItens::def(g->id)["level"], 1.0)),
                       14, APAGADO));
    // Said only when the fusion can be made and there is an improvement to pass on; at +0 there is
    // nothing to tell.
    if (g->pronto() && g->mel > 0)
        no_meio(
            rot(lado, frase("O item que sai herda a maior melhoria: +%d (não soma).", g->mel), 13, BOM, 700));
    no_pe(janelas, e, *g);
}
