// What becomes of pieces that nobody wears: several of a kind melt into a better one, or one falls apart into
// what it was made of.
#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Builds two tabs of the shop window, one that melts equal pieces into a better one and one that
// takes a piece apart. Both read the bag in the character's state; the melting tab first sorts it
// into groups of one id and one rarity. What the player has picked lives in state held by the
// windows, so a button changes that state and asks for the shop to be rendered again. Confirming a
// melt sets a flag that changes the picture, and the bag itself stays as it was. The sample bag
// must be in place before the shop opens.
struct Grupo {
    std::string id, raridade, vira;
    // Indices into the bag, not ids, so they hold only while the bag keeps its order.
    std::vector<size_t> lugares;
    double precisa = 0, mel = 0;
    // A surplus is ready too: 6 places where 5 are needed still pass.
    bool pronto() const { return static_cast<double>(lugares.size()) >= precisa; }
};

struct NaFusao {
    // An empty id means nothing is picked yet; the tab then takes the first group of the rarity.
    std::string raridade = "Raro", id;
    // When both are set, feita wins, because the tab tests it first and returns before the
    // question.
    bool pergunta = false, feita = false;
};

// Walks the bag once and keeps the groups in the order in which their first piece lies there. The
// tab relies on that order for its default choice.
std::vector<Grupo> grupos() {
    const Valor bolsa = estado().character["inventory"],
                quantos = dados().obter("game")["fusao"]["quantidades"],
                ordem = dados().obter("items")["raridade"]["ordem"];
    std::vector<Grupo> l;
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor def = RegrasItens::def(bolsa[i]["id"].vista()), &meta = bolsa[i]["meta"];
        // Tools are left out by their own mark, even if their use is "equip".
        if (def["use"].vista() != "equip" || JS::v(def["ferramenta"])) continue;
        // A piece without a rarity in its meta counts as Comum, so it shares a group with those
        // that say so.
        const std::string id = bolsa[i]["id"].texto(), r = JS::ou(meta["rarity"], "Comum");
        auto g = std::ranges::find_if(l, [&](const Grupo& x) { return x.id == id && x.raridade == r; });
        if (g == l.end()) {
            Grupo novo{id, r, "", {}, quantos[r].real(), 0};
            // Writing k + 1 < size keeps an empty list from wrapping around, and leaves vira empty
            // for the last rarity, which has nothing above it. In an order A, B, C a group of B
            // becomes C and a group of C becomes nothing.
            for (size_t k = 0; k + 1 < ordem.tamanho(); ++k)
                if (ordem[k].vista() == r) novo.vira = ordem[k + 1].texto();
            // Growing the vector may move its elements, so the iterator is taken anew before it is
            // used below.
            l.push_back(novo), g = l.end() - 1;
        }
        // The improvement is the highest, not the sum: pieces with 5, 0, 0 and 0 give 5.
        g->lugares.push_back(i), g->mel = std::max(g->mel, RegrasItens::mel_nivel(meta));
    }
    // Runs after the walk, so groups that need no positive number of pieces or have no next rarity
    // never reach the tab.
    std::erase_if(l, [](const Grupo& g) { return g.precisa <= 0 || g.vira.empty(); });
    return l;
}

// The pieces stand around the one that they become, and are drawn into it.
class Roda : public Controle {
  public:
    Roda(const Grupo& g, bool feita) : g_(g), figura_(tex_item(g.id)), feita_(feita) {
        por_minimo({280, 236});
        // The middle shows the result, not an ingredient: same id, next rarity, highest
        // improvement.
        auto& v =
            criar<Vitrine>(dic({{"id", g.id}, {"meta", dic({{"rarity", g.vira}, {"mel", g.mel}})}}), 108);
        v.prender({0.5, 0.5});
        if (feita) v.tocar(Vitrine::Momento::Feito);
    }
    void ao_quadro(double dt) override { t_ += dt; }
    void desenhar(Pintor& p) override {
        // After the melt only the piece in the middle remains, without the ring or its dots.
        if (feita_) return;
        const Vec2 m = area().meio();
        const auto n = static_cast<size_t>(g_.precisa);
        for (size_t i = 0; i < n; ++i) {
            // The half step PI / n turns the ring so that the first and last piece stand either
            // side of the top. With n = 4 the angles are -45, 45, 135 and 225 degrees, one in each
            // corner.
            const double a = -PI / 2 + PI / static_cast<double>(n) +
                             2 * PI * static_cast<double>(i) / static_cast<double>(n);
            // Wider than tall to suit the minimum size: 112 plus half a 56 box is 140, half of the
            // 280 width.
            const Vec2 onde = m + Vec2(std::cos(a) * 112, std::sin(a) * 92);
            const bool tem = i < g_.lugares.size();
            const Cor cor = tem ? RAR(g_.raridade) : LINHA;
            if (tem)
                for (int k = 0; k < 3; ++k) {
                    // Three dots share one cycle, a third apart: at t_ = 0 they stand at 0, 0.33
                    // and 0.67.
                    const double f = std::fmod(t_ * 0.6 + k / 3.0, 1.0);
                    // A dot travels from 22% to 62% of the way to the middle and fades to nothing
                    // by the end, so its jump back to the start is not seen.
                    p.disco(onde + (m - onde) * (0.22 + 0.4 * f), 3,
                            misturar(cor, BRANCO, 0.4).com_alfa(0.9 * (1 - f)));
                }
            // The box is painted after the dots and hides where they set out, since 22% of the
            // radius is less than its half width of 28.
            const Ret r = Ret::ao_redor(onde.piso(), {56, 56});
            caixa_em_degraus(p, r, 1, BORDA);
            caixa_em_degraus(p, r.crescido(-1), 1, tem ? misturar(ELEVADO, cor, 0.25) : SLOT,
                             tem ? ELEVADO : SLOT);
            borda_em_degraus(p, r.crescido(-1), 1, cor, 2);
            p.imagem(figura_, Ret::ao_redor(r.meio(), {48, 48}), {.cor = BRANCO.com_alfa(tem ? 1 : 0.25)});
        }
    }

  private:
    // A copy, because the list of groups in aba_fusao dies when that function returns, while this
    // control goes on drawing.
    Grupo g_;
    Textura figura_;
    bool feita_;
    double t_ = 0;
};

void aba_fusao(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    // The callbacks below keep this reference after the function has returned, so it must refer to
    // the windows' state and not to a local copy.
    auto& e = janelas.estado<NaFusao>();
    const auto todos = grupos();
    const Valor quantos = dados().obter("game")["fusao"]["quantidades"];
    auto [tipos, escolher, lado] = bancada(corpo);
    std::vector<Aba> raridades;
    for (const auto& [r, n] : quantos.itens()) raridades.push_back({std::string(r), frase("%s  %s→1", r, n)});
    filtros(tipos, raridades, e.raridade, [&janelas, &e](const std::string& r) {
        // The old id may not exist in the new rarity; clearing it lets the loop below choose the
        // first group there.
        e.raridade = r, e.id.clear(), e.pergunta = e.feita = false;
        janelas.render("shop");
    });
    auto& titulo = escolher.criar<Linha>(8);
    h4(titulo, "SEUS ITENS");
    rot(titulo, e.raridade, 13, RAR_NOME(e.raridade), 800);
    const Grupo* g = nullptr;
    auto& icones = escolher.criar<Fluxo>(8);
    for (const Grupo& x : todos) {
        if (x.raridade != e.raridade) continue;
        if (e.id.empty()) e.id = x.id;
        if (x.id == e.id) g = &x;
        auto& s = slot_item(icones, dic({{"id", x.id}, {"qty", 1}, {"meta", dic({{"rarity", x.raridade}})}}),
                            60, [&janelas, &e, id = x.id] {
                                e.id = id, e.pergunta = e.feita = false;
                                janelas.render("shop");
                            });
        s.canto = frase("%s/%s", fmt(static_cast<double>(x.lugares.size())), fmt(x.precisa));
        s.escolhido = x.id == e.id, s.apagado = !x.pronto();
    }
    // Under fingers it stands below everything.
    const Rico regra =
        "Só armas, armaduras e acessórios. O item que sai tem atributos novos, sorteados para a raridade "
        "dele. [b]Runas e encantamento dos itens fundidos se perdem.[/b] A melhoria passa: fica a "
        "[b]maior[/b] entre os itens usados (não soma).";
    texto_rico(janelas.hud.toque ? corpo : escolher, regra, 12, APAGADO);

    if (!g) return void(nota(lado, "Escolha uma raridade com itens."));
    auto& roda = lado.criar<Roda>(*g, e.feita);
    roda.encaixar(Encaixe::Centro, Encaixe::Centro);
    const auto meio = [](Escrito& t) { t.alinhar(Alinhar::Centro), t.quebrar(); };
    meio(rot(lado, RegrasItens::nome(g->id), 17, TEXTO, 800));
    meio(texto_rico(
        lado,
        marcado("%s → %s · Nv %s", negrito(colorido(RAR_NOME(g->raridade), esc(g->raridade))),
                negrito(colorido(RAR_NOME(g->vira), esc(g->vira))), RegrasItens::def(g->id)["level"]),
        14, APAGADO));
    if (e.feita) {
        desfecho(lado,
                 marcado("Fusão: %s× %s %s → 1 %s %s!", g->precisa, RegrasItens::nome(g->id), g->raridade,
                         RegrasItens::nome(g->id), g->vira),
                 Desfecho::Bom);
        return;
    }
    if (g->mel > 0)
        meio(
            rot(lado, frase("O item que sai herda a maior melhoria: +%d (não soma).", g->mel), 13, BOM, 700));

    auto& pe = *janelas.aberta("shop")->pe;
    // Zero or negative once there are enough pieces: 3 needed and 4 held give -1, and no shortage
    // is written. With 5 needed and 3 held it is 2, and the verb becomes plural.
    const double faltam = g->precisa - static_cast<double>(g->lugares.size());
    if (!e.pergunta) {
        fazer_no_pe(janelas, "⚒ FUNDIR",
                    faltam > 0 ? frase("Falta%s %d %s %s.", faltam > 1 ? "m" : "", faltam,
                                       RegrasItens::nome(g->id), g->raridade)
                               : "",
                    [&janelas, &e] {
                        // The first press only asks; the next render puts the question, Cancelar
                        // and the confirming button in the foot.
                        e.pergunta = true;
                        janelas.render("shop");
                    });
        return;
    }
    auto& q =
        rot(pe, frase("Fundir %d %s %s em 1 %s?", g->precisa, RegrasItens::nome(g->id), g->raridade, g->vira),
            14, TEXTO, 800);
    q.quebrar(), q.crescer(), q.alinhar(Alinhar::Fim);
    botao(pe, "Cancelar", [&janelas, &e] {
        e.pergunta = false;
        janelas.render("shop");
    });
    fazer_no_pe(janelas, "✔ CONFIRMAR", "", [&janelas, &e] {
        e.feita = true;
        janelas.render("shop");
    });
}

// --- apart again ---

struct ParaDestruir {
    // SIZE_MAX stands for no choice, since 0 is a real place in the bag.
    size_t lugar = SIZE_MAX;
};

void aba_destruir(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<ParaDestruir>();
    const Valor bolsa = estado().character["inventory"];
    texto_rico(corpo,
               "Destrua um equipamento ou ferramenta da mochila e receba [b]20%[/b] dos materiais da receita "
               "dele (o item anterior e a taxa de ouro não voltam). Tire do corpo antes.",
               13, APAGADO);
    auto& grade = grade_auto(corpo, 420);
    for (size_t i = 0; i < bolsa.tamanho(); ++i) {
        const Valor it = bolsa[i], volta = RegrasItens::destruir(it["id"].vista());
        // A null result marks what cannot be taken apart, so such items get no row and can't
        // become the default choice.
        if (volta.nulo()) continue;
        if (e.lugar == SIZE_MAX) e.lugar = i;
        auto& f = ficha(grade, i == e.lugar, [&janelas, &e, i] {
            e.lugar = i;
            janelas.render("shop");
        });
        slot_com_cartao(f.figura, janelas, it);
        rot(f.texto, nome_do_item(it["id"].vista(), it["meta"]), 14,
            RAR_NOME(JS::ou(it["meta"]["rarity"], "Comum")), 800)
            .quebrar();
        auto& devolve = f.valor.criar<Linha>(4);
        for (const auto& [id, n] : volta["itens"].itens())
            slot_item(devolve, dic({{"id", std::string(id)}, {"qty", n}}), 36);
    }
    auto& pe = *janelas.aberta("shop")->pe;
    // Still unset here means that no row was made, and indexing the bag with it would be out of
    // range.
    if (e.lugar == SIZE_MAX) return;
    auto& n = rot(pe, nome_do_item(bolsa[e.lugar]["id"].vista(), bolsa[e.lugar]["meta"]), 14, TEXTO, 800);
    n.crescer(), n.alinhar(Alinhar::Fim);
    botao_certeza(pe, "Destruir", "Confirmar", [&janelas] { janelas.render("shop"); }).por_minimo({150, 0});
}

void pecas_iguais() {
    const Valor bolsa = lista();
    const auto por = [&](const char* id, const char* rar, int n, int mel = 0) {
        // Only the first copy carries the improvement, so a call with 4 pieces and mel 5 makes 5,
        // 0, 0, 0 and shows that the highest passes on.
        for (int i = 0; i < n; ++i)
            bolsa.juntar(dic({{"id", id},
                              {"qty", 1},
                              {"meta", dic({{"rarity", rar}, {"mel", i ? 0 : mel}, {"attrs", lista()}})}}));
    };
    por("ITM_ARMAD_TECIDO_PEITO_N20", "Raro", 4, 5), por("ITM_ARMA_CAJADO_N20", "Raro", 2);
    por("ITM_JOIA_CONTROLE_COLAR_N20", "Raro", 5), por("ITM_ARMA_ARCO_N20", "Incomum", 6),
        por("ITM_ARMA_ESPADA_N20", "Raro", 3);
    // The calls above add 20 pieces, so 10 of the 30 places are left over.
    bolsa.redimensionar(30);
    estado().character.por("inventory", bolsa);
}

}  // namespace

void esboco_fusao(Hud& hud) {
    esboco_reforja(hud);
    pecas_iguais();
    provar_aba({"fusao", aba_fusao, true});
    provar_aba({"destruir", aba_destruir, true});
    abrir_loja(*hud.janelas, "ferreiro", "REG_AER_11", "fusao");
}
