// One more step for a piece, and the risk of it: the ring around the piece is the chance, and what a failure
// costs stands beside the button before it is pressed.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/pecas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/ui/oficina.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// What has to last from one rendering to the next. tentar leaves the outcome in dito, como and
// momento, and aba_melhoria shows it when the window is built again.
struct NaMelhoria {
    std::string ref = "eq:arma";
    bool protetora = false, perfeita = false;
    int tentou = 0;  // the sketch wins, then loses
    Rico dito;
    Desfecho como = Desfecho::Neutro;
    Vitrine::Momento momento = Vitrine::Momento::Nenhum;
};

// How far a piece has come tells its colour.
Cor cor_da_faixa(double n) {
    constexpr Cor CORES[] = {TEXTO, BOM, "#55a9cf", "#b878d2", "#f79b3f"};
    return CORES[std::clamp(static_cast<int>(n / 5), 0, 4)];
}

// --- the long way up ---

class Degraus : public Controle {
  public:
    Degraus(double n, double maximo, std::vector<double> marcos)
        : n_(n), maximo_(maximo), marcos_(std::move(marcos)) {
        por_minimo({200, 34});
    }
    void desenhar(Pintor& p) override {
        // The gaps are taken off before the width is shared out: 200 points for 20 levels leave
        // 143, or 7.15 for each. The upper 17 points are kept for the numbers.
        const double vao = 3, w = (tamanho().x - vao * (maximo_ - 1)) / maximo_, y = 17, h = tamanho().y - y;
        const Letra letra{.fonte = Fontes::texto(900), .tamanho = 12, .cor = BOM};
        for (double i = 0; i < maximo_; ++i) {
            const Ret r = p.em_pixels(Ret(i * (w + vao), y, w, h));
            // Box i stands for level i + 1. At level 7 the boxes 0 to 6 are full and box 7, the
            // step to +8, is the one to reach; at the maximum there is none.
            const bool marco = std::ranges::find(marcos_, i + 1) != marcos_.end(), cheio = i < n_,
                       alvo = i == n_;
            caixa_em_degraus(p, r, 1, BORDA);
            const Ret dentro = r.crescido(-p.em_pixels(2));
            p.ret(dentro, cheio ? OURO : ELEVADO);
            if (cheio) {
                p.ret({dentro.x, dentro.y, dentro.w, 3}, misturar(OURO, BRANCO, 0.45));
                p.ret({dentro.x, dentro.baixo() - 3, dentro.w, 3}, METAL);
            }
            if (marco || alvo) borda_em_degraus(p, r, 1, marco ? BOM : OURO, 2);
            // The last box is numbered even when it is no milestone, but dimmed. The room for the
            // number is 24 wider than the box, which may be too narrow for two digits.
            if (marco || i + 1 == maximo_) {
                Letra l = letra;
                if (!marco) l.cor = APAGADO;
                escrever(p, "+" + fmt(i + 1), Ret(r.x - 12, 0, r.w + 24, 15), l);
            }
        }
    }

  private:
    double n_, maximo_;
    std::vector<double> marcos_;
};

// --- what it brings ---

// A step of half a percent must be seen: two places behind the comma.
std::string com_centesimos(double v) {
    // The half hundredth carries a value that is about to round up into the whole part: 2.997
    // gives 3 and then ",00". With a plain floor it would be 2 and a rest of 100.
    const double inteiro = std::floor(v + 0.005);
    const int resto = static_cast<int>(std::round((v - inteiro) * 100));
    // A rest under 10 needs its zero, so 4.05 reads "4,05" and not "4,5". The rest may come out
    // slightly negative after the carry above, hence the max.
    return fmt(inteiro) + (resto < 10 ? ",0" : ",") + fmt(std::max(0, resto));
}

// Compares the piece now with the piece one level on. Both columns come from the base value, so
// levels add up and don't compound: with a bonus of 0.005 at level 10 the factors are 1.05 and
// 1.055, and a base of 40 reads 42,00 and 42,20.
void valores(Coluna& em, const PecaDoHeroi& peca, double n, double maximo) {
    const Valor def = RegrasItens::def(peca.it["id"].vista()),
                bonus = dados().obter("game")["melhoria"]["bonusPorNivel"];
    const double agora = 1 + bonus.real() * n, depois = 1 + bonus.real() * (n + 1);
    auto& t = em.criar<Grade>(3, 14, 3);
    // Adds three cells to a grid of three columns. A row with more or fewer would shift those
    // after it.
    const auto fileira = [&](std::string nome, std::string a, std::string b, int peso, Cor cor, Cor ganho) {
        auto& r = rot(t, std::move(nome), 13, cor, peso);
        r.cortar(), r.crescer();
        rot(t, std::move(a), 13, cor, 800).alinhar(Alinhar::Fim);
        rot(t, std::move(b), 13, ganho, 800).alinhar(Alinhar::Fim);
    };
    fileira("Atributo", frase("+%d", n), n < maximo ? frase("+%d", n + 1) : "máx.", 700, APAGADO, APAGADO);
    for (const auto& [k, v] : def["stats"].itens())
        fileira(nome_do_atributo(k), com_centesimos(v.real() * agora), com_centesimos(v.real() * depois), 600,
                TEXTO, BOM);
    for (const Valor& l : peca.it["meta"]["attrs"].elementos()) {
        // Extra attributes are shares, unlike the basic ones above, so they are multiplied by 100
        // and get a percent sign.
        const double v = RegrasItens::attr_linha_v(l, def);
        fileira(nome_do_atributo(l["k"].vista()), com_centesimos(v * agora * 100) + "%",
                com_centesimos(v * depois * 100) + "%", 600, TEXTO, BOM);
    }
}

// A stone that may be spent besides.
void pedra(JanelasHud& janelas, No& em, std::string_view id, bool& usar, bool pode, const char* mais = "") {
    const double tem = RegrasItens::contar(estado().character["inventory"], id);
    pode = pode && tem > 0;
    // The card and the mark on it share this, and it flips the flag itself; that is why the mark's
    // own value is ignored.
    const auto virar = [&janelas, &usar] {
        usar = !usar;
        janelas.render("shop");
    };
    // A wish that can't be used now isn't shown as chosen, yet the flag stays as it was: protetora
    // comes back by itself when perfeita is taken off again.
    auto& f = ficha(em, usar && pode, virar);
    f.por_ativo(pode);
    f.linha.crescer(1, 1);
    auto& antes = f.figura.criar<Linha>(8);
    antes.crescer(0, 1);
    auto& marca = antes.criar<Marca>("", usar && pode, [virar](bool) { virar(); });
    marca.por_ativo(pode), marca.encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& s = slot_item(antes, dic({{"id", id}, {"qty", 1}}), 36);
    s.canto.clear(), s.encaixar(Encaixe::Centro, Encaixe::Centro);
    rot(f.texto, RegrasItens::nome(id), 13, tem > 0 ? TEXTO : APAGADO, 800).quebrar();
    rot(f.texto, frase("você tem %s%s", fmt(tem), mais), 12, tem > 0 ? APAGADO : RUIM, 700).quebrar();
}

// Writes the outcome into the state and renders last, because the new window reads the level, the
// words and the effect from there.
void tentar(JanelasHud& janelas, NaMelhoria& e, const PecaDoHeroi& peca, double n) {
    // Nothing is drawn by lot: even attempts, counted from 0, gain a level and odd ones fall to
    // what mel_queda gives. The counter goes up after it is read, so the first one wins.
    const double para = e.tentou++ % 2 ? RegrasItens::mel_queda(n) : n + 1;
    const bool certo = para > n;
    estado().character["equipMeta"].dic_em("arma").por("mel", para);
    e.momento = certo ? Vitrine::Momento::Feito : Vitrine::Momento::Falhou;
    e.como = certo ? Desfecho::Bom : Desfecho::Mau;
    e.dito = certo ? marcado("✔ Deu certo! %s agora está em [b]+%s[/b].",
                             RegrasItens::nome(peca.it["id"].vista()), para)
                   : marcado("✖ Falhou! O item voltou de +%s para o marco [b]+%s[/b].", n, para);
    janelas.render("shop");
}

void aba_melhoria(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaMelhoria>();
    const Valor m = dados().obter("game")["melhoria"];
    auto& metades = corpo.criar<Fluxo>(20, 16);

    auto& lista = metades.criar<Coluna>(6);
    lista.por_minimo({212, 0});
    if (janelas.hud.toque) lista.crescer();
    // Offers pieces that have an upgrade category. The same category later picks the stone to be
    // spent, so a piece without one must not get through.
    const PecaDoHeroi peca = escolher_peca(lista, pecas_do_heroi([](const Valor& it) {
                                               const Valor def = RegrasItens::def(it["id"].vista());
                                               return !RegrasItens::mel_cat(def).empty();
                                           }),
                                           e.ref, [&janelas, &e] {
                                               // The words about the last attempt belong to the
                                               // former piece, so they go when another is chosen.
                                               e.dito = {}, e.como = Desfecho::Neutro;
                                               janelas.render("shop");
                                           });
    // An empty ref means there was nothing to choose from; the tab ends here, before the stage and
    // the foot.
    if (peca.ref.empty()) return void(nota(lista, "Você não tem arma, armadura ou acessório para melhorar."));
    nota(lista, "Cada nível dá +0,5% nos atributos básicos e extras do item. Runa e encantamento não mudam.");

    const std::string id = peca.it["id"].texto();
    const Valor& meta = peca.it["meta"];
    const double n = RegrasItens::mel_nivel(meta), maximo = m["max"].real(),
                 queda = RegrasItens::mel_queda(n);
    auto& tudo = metades.criar<Coluna>(10);
    tudo.por_minimo({420, 0}), tudo.crescer();
    auto& linha = tudo.criar<Linha>(20);
    auto& palco = linha.criar<Coluna>(0);
    auto& v = palco.criar<Vitrine>(peca.it, 148);
    v.placa = frase("+%d", n);
    // mel_chance is asked for the level to be reached, not the present one. The chance is set only
    // below the maximum, and the line that reads it further down stands under the same condition.
    if (n < maximo) v.chance = e.perfeita ? 1 : RegrasItens::mel_chance(n + 1);
    v.tocar(e.momento);
    // Cleared once it is handed over, or the effect would play again at the next rendering, for
    // instance when a stone is ticked.
    e.momento = Vitrine::Momento::Nenhum;
    espaco(palco, 10);

    auto& dizeres = linha.criar<Coluna>(3, Alinhar::Centro);
    dizeres.crescer();
    rot(dizeres, RegrasItens::nome(id) + (n > 0 ? frase(" +%d", n) : ""), 17, cor_da_faixa(n), 800).quebrar();
    rot(dizeres, frase("%s · Nv %s", JS::ou(meta["rarity"], "Comum"), RegrasItens::def(id)["level"]), 13,
        APAGADO, 700);
    if (n < maximo) {
        auto& sorte = dizeres.criar<Linha>(8);
        rot(sorte, fmt_pct(*v.chance), 28, OURO, 900);
        rot(sorte, frase("de chance de chegar a +%d", n + 1), 13, TEXTO, 700);
    }
    valores(dizeres, peca, n, maximo);

    std::vector<double> marcos;
    for (const Valor& x : m["marcos"].elementos()) marcos.push_back(x.real());
    tudo.criar<Degraus>(n, maximo, marcos);
    // At the maximum there is nothing to spend or to press, so the stones and the foot are left
    // out.
    if (n >= maximo)
        return void(desfecho(tudo, marcado("Este item já está no máximo (+%d).", maximo), Desfecho::Bom));

    auto& pedras = grade_auto(tudo, 200, 8);
    pedra(janelas, pedras, m["pedrasChance"]["perfeita"].vista(), e.perfeita, true, " · 100% sem falha");
    // With perfeita chosen no failure can happen, so the protection has nothing to do and is
    // switched off.
    pedra(janelas, pedras, m["pedras"]["naoRegredir"].vista(), e.protetora, !e.perfeita);
    desfecho(tudo, e.dito.vazio() ? Rico("Escolha o item e toque em Melhorar.") : e.dito, e.como);

    auto& pe = *janelas.aberta("shop")->pe;
    // The stone to spend follows from the piece's category, which is the key into the table.
    const std::string gasta = m["pedras"][RegrasItens::mel_cat(RegrasItens::def(id))].texto();
    const double tem = RegrasItens::contar(estado().character["inventory"], gasta);
    auto& custo = pe.criar<Linha>(8);
    slot_item(custo, dic({{"id", gasta}, {"qty", 1}}), 36).canto.clear();
    auto& de_que = custo.criar<Coluna>(0, Alinhar::Centro);
    rot(de_que, RegrasItens::nome(gasta), 13, TEXTO, 800);
    rot(de_que, frase("você tem %s", fmt(tem)), 12, tem > 0 ? APAGADO : RUIM, 700);
    // The first case that holds wins: certainty, then protection, then the fall. At level 12 with
    // a fall to 10 it warns of +10; where the fall would lead to the present level there is
    // nothing to lose, and the text is empty.
    const std::string aviso = e.perfeita    ? "sem falha: sobe com certeza"
                              : e.protetora ? "não regride se falhar"
                              : queda < n   ? frase("se falhar: volta para +%d", queda)
                                            : "";
    auto& a = rot(pe, aviso, 14, e.perfeita || e.protetora ? BOM : RUIM, 800);
    a.crescer(), a.alinhar(Alinhar::Fim);
    // peca and n are locals and are copied into the handler; the window's state is taken by
    // reference, so that tentar changes the real one.
    auto& b = botao(
        pe, frase("Melhorar para +%d", n + 1), [&janelas, &e, peca, n] { tentar(janelas, e, peca, n); },
        Tom::Principal);
    // perfeita is enough on its own to press the button, without the ordinary stone.
    b.por_ativo(tem > 0 || e.perfeita);
    b.por_minimo({210, 0});
    if (janelas.hud.toque) b.crescer();
}

}  // namespace

// The tab is made known before the shop opens, and abrir_loja asks for it by the same id,
// "melhoria", so the two must match.
void esboco_melhoria(Hud& hud) {
    oficios_de_ariana();
    provar_aba({"melhoria", aba_melhoria, true});
    abrir_loja(*hud.janelas, "ferreiro", "REG_AER_11", "melhoria");
}
