// One more step for a piece, and the risk of it. Nobody knows the chance; what a failure costs stands beside the
// button before it is pressed.
#include <algorithm>
#include <cmath>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "cliente/jogo/oficios/com_peca.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// Draws the tab where a piece is raised by one step and sends the attempt. aba_melhoria() lets
// com_peca() settle the piece, works out its Degrau, shows the values now and after, the ladder
// and the two optional stones, and leaves cost, warning and button to pe(). The answer to the
// request is turned into words by obra(). The two ticks in NaMelhoria are wishes: they stay set
// while a stone is lacking, and count only once the stone is in the bag.
struct NaMelhoria {
    PecaDoHeroi peca;
    bool protetora = false, perfeita = false;
    std::set<std::string> vistas;  // pieces whose lines have been asked for
};

// The step the piece is on, the highest there is, and the step it falls back to on a failure.
struct Degrau {
    double n, maximo, queda;
    bool no_topo() const { return n >= maximo; }
};

// How far a piece has come tells its colour.
Cor cor_da_faixa(double n) {
    constexpr Cor CORES[] = {TEXTO, BOM, "#55a9cf", "#b878d2", "#f79b3f"};
    // Five steps to a colour: +12 gives 12 / 5 = 2 and the third colour. The clamp keeps +20 and
    // above on the last.
    return CORES[std::clamp(static_cast<int>(n / 5), 0, 4)];
}

// --- the long way up ---

class Degraus : public Controle {
  public:
    // The ladder, one box for each step up to the maximum; marcos are the steps shown as
    // milestones.
    Degraus(const Degrau& d, std::vector<double> marcos) : d_(d), marcos_(std::move(marcos)) {
        por_minimo({200, 34});
    }
    void desenhar(Pintor& p) override {
        // The gaps are taken off before dividing: 20 steps in a width of 200 leave (200 - 3 * 19)
        // / 20 = 7.15 for a box. The top 17 are kept for the numbers. maximo divides here, so it
        // must not be zero.
        const double vao = 3, w = (tamanho().x - vao * (d_.maximo - 1)) / d_.maximo, y = 17,
                     h = tamanho().y - y;
        const Letra letra{.fonte = Fontes::texto(900), .tamanho = 12, .cor = BOM};
        for (double i = 0; i < d_.maximo; ++i) {
            const Ret r = p.em_pixels(Ret(i * (w + vao), y, w, h));
            // Box i stands for step i + 1. At +7 the boxes 0 to 6 are full and box 7, which is +8,
            // is the target. At the top no box is the target, since the loop ends before i reaches
            // n.
            const bool marco = std::ranges::find(marcos_, i + 1) != marcos_.end(), cheio = i < d_.n,
                       alvo = i == d_.n;
            caixa_em_degraus(p, r, 1, BORDA);
            const Ret dentro = r.crescido(-p.em_pixels(2));
            p.ret(dentro, cheio ? OURO : ELEVADO);
            if (cheio) {
                p.ret({dentro.x, dentro.y, dentro.w, 3}, misturar(OURO, BRANCO, 0.45));
                p.ret({dentro.x, dentro.baixo() - 3, dentro.w, 3}, METAL);
            }
            // A milestone that is also the target keeps the milestone's colour.
            if (marco || alvo) borda_em_degraus(p, r, 1, marco ? BOM : OURO, 2);
            if (marco || i + 1 == d_.maximo) {
                Letra l = letra;
                if (!marco) l.cor = APAGADO;
                // The boxes are narrower than their numbers, so the text gets 12 more on either
                // side.
                escrever(p, "+" + fmt(i + 1), Ret(r.x - 12, 0, r.w + 24, 15), l);
            }
        }
    }

  private:
    Degrau d_;
    std::vector<double> marcos_;
};

// --- what it brings ---

// A step of half a percent must be seen: two places behind the comma.
std::string com_centesimos(double v) {
    // Rounding to whole hundredths comes first, so that a carry reaches the whole part: 1.999
    // becomes 200 and then 2,00. A remainder below ten needs its own zero: 2.05 is 205, the
    // remainder is 5, and it reads 2,05.
    const double centos = std::round(v * 100), resto = std::fmod(centos, 100);
    return fmt(std::floor(centos / 100)) + (resto < 10 ? ",0" : ",") + fmt(resto);
}

// Fills a grid of three columns: name, value now, value one step up. Base stats and extra lines
// are multiplied by the same factor, taken from mel_fator for n and for n + 1.
void valores(Coluna& em, const PecaDoHeroi& peca, const Degrau& d) {
    const Valor def = RegrasItens::def(peca.it["id"].vista());
    const double agora = RegrasItens::mel_fator(dic({{"mel", d.n}})),
                 depois = RegrasItens::mel_fator(dic({{"mel", d.n + 1}}));
    auto& t = em.criar<Grade>(3, 14, 1);
    const auto fileira = [&](std::string nome, std::string a, std::string b, int peso, Cor cor, Cor ganho) {
        auto& r = rot(t, std::move(nome), 13, cor, peso);
        r.cortar(), r.crescer();
        rot(t, std::move(a), 13, cor, 800).alinhar(Alinhar::Fim);
        rot(t, std::move(b), 13, ganho, 800).alinhar(Alinhar::Fim);
    };
    // v is the value before any improvement. At the top there is no next step, and a dash takes
    // its place.
    const auto valor = [&](std::string nome, double v, const char* sinal) {
        fileira(std::move(nome), com_centesimos(v * agora) + sinal,
                d.no_topo() ? "—" : com_centesimos(v * depois) + sinal, 600, TEXTO, BOM);
    };
    fileira("Atributo", frase("+%d", d.n), d.no_topo() ? "máx." : frase("+%d", d.n + 1), 700, APAGADO,
            APAGADO);
    for (const auto& [k, v] : def["stats"].itens()) valor(nome_do_atributo(k), v.real(), "");
    // A line whose k is classe carries the name of its attribute in c. The value is a fraction,
    // hence the 100 before the percent sign.
    for (const Valor& l : peca.it["meta"]["attrs"].elementos())
        valor(nome_do_atributo(l[l["k"].vista() == "classe" ? "c" : "k"].vista()),
              RegrasItens::attr_linha_v(l, def) * 100, "%");
}

// Old pieces have no lines yet: they are asked for once.
void revelar(JanelasHud& janelas, NaMelhoria& e, const PecaDoHeroi& p) {
    // The insert stands last on purpose: a piece is noted as asked for only when the request
    // really goes out, so without a connection a later draw can still try. The key joins place and
    // id, so a different item in the same place is asked for too.
    if (p.it["meta"]["attrs"].eh_lista() || !janelas.hud.jogo.net ||
        !e.vistas.insert(p.ref + p.it["id"].texto()).second)
        return;
    janelas.pedir("shop", "npc:revelar", dic({{"loja", janelas.estado<Balcao>().loja}, {"ref", p.ref}}), {},
                  {.dono = true, .calado = true});
}

// --- the stones ---

double tenho(std::string_view id) { return RegrasItens::contar(estado().character["inventory"], id); }

// One that may be spent besides.
void pedra(JanelasHud& janelas, No& em, const std::string& id, bool& usar, bool pode, const char* mais = "") {
    const double tem = tenho(id);
    // A stone he does not have cannot be ticked. usar itself stays as it was, so the wish returns
    // with the stone.
    pode = pode && tem > 0;
    const auto virar = [&janelas, &usar] {
        usar = !usar;
        janelas.render("shop");
    };
    auto& f = ficha(em, usar && pode, virar);
    f.por_ativo(pode);
    f.linha.crescer(1, 1);
    auto& antes = f.figura.criar<Linha>(8);
    antes.crescer(0, 1);
    auto& marca = antes.criar<Marca>("", usar && pode, [virar](bool) { virar(); });
    marca.por_ativo(pode), marca.encaixar(Encaixe::Centro, Encaixe::Centro);
    auto& s = slot_com_cartao(antes, janelas, dic({{"id", id}, {"qty", 1}}), 36);
    s.canto.clear(), s.encaixar(Encaixe::Centro, Encaixe::Centro);
    rot(f.texto, RegrasItens::nome(id), 13, tem > 0 ? TEXTO : APAGADO, 800).quebrar();
    rot(f.texto, frase("você tem %s%s", fmt(tem), mais), 12, tem > 0 ? APAGADO : RUIM, 700).quebrar();
}

// --- the attempt ---

Obra obra(const std::string& nome, const Valor& r) {
    using enum Desfecho;
    const Valor &de = r["de"], &para = r["para"];
    const bool segurou = r["naoRegredir"].logico();
    if (r["sucesso"].logico())
        return {frase("Melhoria: %s chegou a +%s!", nome, para), Bom,
                marcado("✔ Deu certo! %s agora está em [b]+%s[/b].%s", nome, para,
                        r["perfeita"].logico() ? " (a Pedra da Melhoria Perfeita foi gasta.)"
                        : segurou              ? " (a Pedra Protetora foi gasta.)"
                                               : "")};
    if (segurou)
        return {"", Neutro,
                marcado("✖ Falhou, mas a Pedra Protetora segurou: o item [b]continua em +%s[/b].", de)};
    if (r["voltou"].logico())
        return {frase("Melhoria falhou: %s voltou para +%s.", nome, para), Mau,
                marcado("✖ Falhou! O item voltou de +%s para o marco [b]+%s[/b].", de, para)};
    return {"", Neutro, marcado("✖ Falhou. Estava num marco (+%s): [b]nada se perde[/b].", de)};
}

// The stone that is spent, what a failure costs, and the button.
void pe(JanelasHud& janelas, const PecaDoHeroi& peca, const std::string& gasta, const Degrau& d,
        bool perfeita, bool protetora) {
    const double tem = tenho(gasta);
    auto& em = *janelas.aberta("shop")->pe;
    auto& custo = em.criar<Linha>(8);
    slot_com_cartao(custo, janelas, dic({{"id", gasta}, {"qty", 1}}), 36).canto.clear();
    auto& de_que = custo.criar<Coluna>(0, Alinhar::Centro);
    rot(de_que, RegrasItens::nome(gasta), 13, TEXTO, 800);
    rot(de_que, frase("você tem %s", fmt(tem)), 12, tem > 0 ? APAGADO : RUIM, 700);
    // A piece that may not be touched comes before a missing stone: getting the stone would not
    // help.
    std::string falta = intocavel(peca.it);
    if (falta.empty() && tem < 1) falta = frase("Falta %s", RegrasItens::nome(gasta));
    // Says what is at stake, and only when the button can be pressed. With n 7 and queda 5 it
    // warns of +5; when queda equals n nothing can be lost and the line stays empty.
    const std::string aviso = !falta.empty()  ? ""
                              : perfeita      ? "sem falha: sobe com certeza"
                              : protetora     ? "não regride se falhar"
                              : d.queda < d.n ? frase("se falhar: volta para +%d", d.queda)
                                              : "";
    auto& a = rot(em, aviso, 14, perfeita || protetora ? BOM : RUIM, 800);
    a.crescer(), a.alinhar(Alinhar::Fim);
    // Piece and stones are fixed at drawing time, so what is sent is what the foot showed.
    const Valor pedido = dic({{"ref", peca.ref}, {"naoRegredir", protetora}, {"perfeita", perfeita}});
    const auto tentar = [&janelas, pedido, nome = RegrasItens::nome(peca.it["id"].vista())] {
        trabalhar(janelas, "npc:melhorar", pedido, [nome](const Valor& r) { return obra(nome, r); });
    };
    fazer_no_pe(janelas, frase("Melhorar para +%d", d.n + 1), falta, tentar);
}

}  // namespace

void aba_melhoria(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& e = janelas.estado<NaMelhoria>();
    const Valor m = dados().obter("game")["melhoria"], pedras = m["pedras"];
    // Data without this switch counts as switched on.
    if (!m["ativo"].logico(true)) return void(vazio(corpo, "A melhoria está desligada."));
    // Proposes a weapon to begin with, while the filter below lets in whatever has an improvement
    // category.
    comecar_com(e.peca, [](const Valor& it) {
        return RegrasItens::mel_cat(RegrasItens::def(it["id"].vista())) == "arma";
    });
    const auto b = com_peca(
        janelas, corpo, e.peca,
        [](const Valor& it) { return !RegrasItens::mel_cat(RegrasItens::def(it["id"].vista())).empty(); },
        "Você não tem arma, armadura ou acessório para melhorar.", 148);
    // An empty ref means that there is no piece to work on, and the rest of the tab needs one.
    if (b.peca.ref.empty()) return;
    revelar(janelas, e, b.peca);
    nota(b.lista,
         frase("Cada nível dá +%s nos atributos básicos e extras do item. Runa e encantamento não mudam.",
               fmt_pct(RegrasItens::mel_fator(dic({{"mel", 1}})) - 1)));

    const std::string id = b.peca.it["id"].texto();
    const double n = RegrasItens::mel_nivel(b.peca.it["meta"]);
    // 20 stands in when the data gives no maximum.
    const Degrau d{n, JS::ou(m["max"], 20.0), RegrasItens::mel_queda(n)};
    b.vitrine->placa = frase("+%d", n);
    rot(b.dizeres, sobre_a_peca(b.peca), 13, APAGADO, 700);
    if (!d.no_topo()) {
        auto& proximo = b.sob_a_peca.criar<Linha>(6);
        proximo.encaixar(Encaixe::Centro, Encaixe::Inicio);
        rot(proximo, frase("+%d", n + 1), 20, cor_da_faixa(n + 1), 900);
        rot(proximo, "é o próximo degrau", 12, TEXTO, 700).encaixar(Encaixe::Preenche, Encaixe::Centro);
    }
    valores(b.dizeres, b.peca, d);
    std::vector<double> marcos;
    for (const Valor& x : m["marcos"].elementos()) marcos.push_back(x.real());
    b.tudo.criar<Degraus>(d, marcos);
    // The last result is still told here, since the step just made may be the one that reached the
    // top. Returning now leaves out the stones and the button.
    if (d.no_topo()) {
        dizer_obra(b.tudo, janelas);
        desfecho(b.tudo, marcado("Este item já está no máximo (+%d).", d.maximo), Desfecho::Bom);
        return;
    }

    const std::string perfeita = m["pedrasChance"]["perfeita"].texto(),
                      protetora = pedras["naoRegredir"].texto();
    // The perfect stone rules out the protective one. With both ticked and both in the bag,
    // sem_falha is true and protegida false, so just the perfect one is asked for.
    const bool sem_falha = e.perfeita && tenho(perfeita) > 0,
               protegida = !sem_falha && e.protetora && tenho(protetora) > 0;
    auto& escolher = grade_auto(b.tudo, 250, 8);
    if (!perfeita.empty()) pedra(janelas, escolher, perfeita, e.perfeita, true, " · 100% sem falha");
    pedra(janelas, escolher, protetora, e.protetora, !sem_falha);
    // The hint appears when there is no result to tell.
    if (!dizer_obra(b.tudo, janelas))
        desfecho(b.tudo, "Escolha o item e toque em Melhorar.", Desfecho::Neutro);
    // The common stone depends on the category of the piece, which is not empty, as the filter
    // given to com_peca() asked for that.
    const std::string pedra_comum = pedras[RegrasItens::mel_cat(RegrasItens::def(id))].texto();
    // The perfect stone takes the place of the common one; it is not spent on top of it.
    pe(janelas, b.peca, sem_falha ? perfeita : pedra_comum, d, sem_falha, protegida);
}
