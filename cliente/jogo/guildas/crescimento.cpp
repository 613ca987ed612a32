// How the guild grows: its talents, and what each member has done for it.
#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "cliente/base/estado.h"
#include "cliente/jogo/guildas/janela_guilda.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/desenhos.h"
#include "comum/js.h"
#include "comum/regras/guildas/graus_do_talento.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// FECHADA is the opacity of a talent that the guild's level has not opened yet.
constexpr double ICONE = 48, BARRA_ALTA = 16, FECHADA = 0.55;

// So many of so many: a row of small squares.
class Graus : public Controle {
  public:
    // Each degree takes 10 px, a square of 8 and a gap of 2, so a maximum of 5 is 50 px wide. The
    // control is fitted to the start and centre rather than stretched, because drawing counts the
    // squares from the width.
    Graus(int tem, int max) : tem_(tem) {
        por_minimo({max * 10.0, 8});
        encaixar(Encaixe::Inicio, Encaixe::Centro);
    }
    void desenhar(Pintor& p) override {
        for (int i = 0; i * 10 < tamanho().x; ++i) p.ret({i * 10.0, 0, 8, 8}, i < tem_ ? OURO : LINHA);
    }

  private:
    int tem_;
};

// Draws one talent with its degrees. The button to raise it appears when four things hold
// together: the member may distribute, the talent is open, points are free, and its maximum is not
// reached.
void um_talento(JanelasHud& janelas, Coluna& corpo, const Valor& g, const Valor& t, bool aberta) {
    const Valor& e = g["evo"];
    const double tem = e["talentos"][t["id"].vista()].real(), max = graus_do_talento(t);
    auto& f = ficha(corpo);
    f.opacidade = aberta ? 1 : FECHADA;
    f.figura.criar<Figura>(tex(t["icone"]), Vec2(ICONE, ICONE));
    rot(f.texto, t["nome"].texto(), 14, TEXTO, 800);
    nota(f.texto, t["desc"].texto() + (aberta ? "" : frase(" Libera no nível %s.", t["nivel"])));
    f.texto.criar<Graus>(static_cast<int>(tem), static_cast<int>(max));
    rot(f.valor, frase("%s/%s", Valor(tem), Valor(max)), 14, tem > 0 ? OURO : APAGADO, 800)
        .encaixar(Encaixe::Fim, Encaixe::Preenche);
    if (JS::v(g["permissoes"]["talentos"]) && aberta && e["pontosLivres"].real() > 0 && tem < max)
        botao(f.valor, "+", [&janelas, dados = dic({{"id", t["id"]}})] {
            pedir_na_guilda(janelas, "guilda:talento", dados,
                            [](const Valor&) { return std::string("Talento melhorado."); });
        });
}

void contador(No& em, const Valor& n, const std::string& nome) {
    auto& c = em.criar<Coluna>(0);
    rot(c, fmt(n.real()), 17, n.real() > 0 ? TEXTO : APAGADO, 800);
    rot(c, nome, 12, APAGADO);
}

// Draws nothing when the guild data carries no contribution level for the hero.
void nivel_de_contribuicao(Coluna& corpo, const Valor& n) {
    if (!n.eh_dic()) return;
    h4(corpo, frase("Seu nível de contribuição: %s/%s", n["nivel"], n["max"]));
    auto& barra = corpo.criar<BarraV3>(TonsDeBarra::XP);
    barra.por_minimo({0, BARRA_ALTA});
    barra.por_dica("Total contribuído nesta guilda");
    // Without a next threshold the level is the highest, and the bar is shown full. Otherwise it
    // compares the whole total with the next threshold, not just what came since the last level:
    // 300 of 500 fills 60%.
    if (n["prox"].nulo())
        barra.definir(1, 1, "nível máximo");
    else
        barra.definir(n["total"].real(), n["prox"].real(),
                      frase("%s / %s para o nível %s", fmt(n["total"].real()), fmt(n["prox"].real()),
                            Valor(n["nivel"].real() + 1)));
    nota(corpo,
         "Sobe com tudo o que você contribui nesta guilda (gastar os pontos na loja não baixa). Cada pet "
         "slime da Loja pede um nível de contribuição.");
}

// i is the position of the order in the guild's list and all that the server is told about it, so
// it must be the index in the list as it arrived.
void um_pedido(JanelasHud& janelas, Coluna& corpo, const Valor& p, size_t i) {
    const std::string item = p["item"].texto();
    // An order that names no points is worth 1 for each unit.
    const double tem = RegrasItens::contar(estado().character["inventory"], item), feito = p["feito"].real(),
                 quer = p["qtd"].real(), pontos = JS::nz(p["pontos"], Valor(1)).real();
    auto& f = ficha(corpo);
    slot_com_cartao(f.figura, janelas, dic({{"id", item}}));
    rot(f.texto, nome_do_item(item), 14, TEXTO, 800);
    // Whole points are written plainly and others by fmt1, so that 1.5 is not shown as a whole
    // number.
    nota(f.texto, frase("%s/%s · %s pt por unidade · você tem %s", fmt(feito), fmt(quer),
                        pontos == std::floor(pontos) ? fmt(pontos) : fmt1(pontos), fmt(tem)));
    // An order for nothing counts as full, which avoids a division by zero and agrees with the
    // test below that calls it complete.
    barra_fina(f.texto, quer > 0 ? feito / quer : 1);
    if (feito >= quer) {
        rot(f.valor, "✔ completo", 13, BOM, 700);
        return;
    }
    // No quantity is sent. How many units were taken is read from the answer, and the button is
    // active when the hero carries at least one.
    botao(f.valor, "Entregar", [&janelas, dados = dic({{"i", i}})] {
        pedir_na_guilda(janelas, "guilda:pedido", dados, [](const Valor& r) {
            return frase("Entregou %s: +%s %{ponto|pontos} e +%s Fundos para a guilda.", r["qtd"],
                         fmt(r["pontos"].real()), fmt(r["fundos"].real()));
        });
    }).por_ativo(tem > 0);
}

}  // namespace

// Lists the talents grouped by line, with those not yet open dimmed. Members who may distribute
// also get a button in the window's footer that gives all points back.
void talentos_da_guilda(JanelasHud& janelas, Coluna& corpo, const Valor& g) {
    const Valor &e = g["evo"], R = regras_da_guilda();
    const bool distribui = JS::v(g["permissoes"]["talentos"]);
    const double livres = e["pontosLivres"].real(), maestria = e["maestria"].real();
    nota(corpo,
         frase("A guilda ganha 1 ponto de talento por nível (%s no total, %s %{livre|livres}). %s Os bônus "
               "valem para todos os membros enquanto estão na guilda.%s",
               e["pontos"], Valor(livres),
               distribui ? "Você é o líder: toque em + para distribuir." : "Só o líder distribui.",
               maestria > 0 ? frase(" Maestria: +%s de XP, saque e coleta.", fmt_pct(maestria)) : ""));
    std::vector<std::string> linhas;  // in the order of their first talent
    // Collects the names of the lines first, so that talents of one line stand together even when
    // the rules mix them: A, B, A gives the headings A and B.
    for (const Valor& t : R["talentos"].elementos())
        if (std::ranges::find(linhas, t["linha"].vista()) == linhas.end())
            linhas.push_back(t["linha"].texto());
    for (const std::string& linha : linhas) {
        // Empty until the first talent of the line has written the heading. The level in the
        // heading is therefore that of the first talent, while each talent below is opened or
        // dimmed by its own.
        std::optional<bool> aberta;
        for (const Valor& t : R["talentos"].elementos()) {
            if (t["linha"].vista() != linha) continue;
            // Both levels count as 1 when missing, so a talent without a level is open from the
            // start.
            const double pede = JS::ou(t["nivel"], 1.0);
            const bool abre = JS::ou(e["nivel"], 1.0) >= pede;
            if (!aberta) h4(corpo, abre ? linha : frase("%s · libera no nível %s", linha, Valor(pede)));
            aberta = abre;
            um_talento(janelas, corpo, g, t, abre);
        }
    }
    if (!distribui) return;
    // The footer belongs to the window and not to corpo, so the window "shop" has to be open
    // whenever this is drawn for someone who may distribute.
    auto& pe = *janelas.aberta("shop")->pe;
    pe.criar<Espaco>().crescer();
    // Giving points back costs the guild, so the button asks for confirmation before it sends the
    // request. The price shown is 1000 when the rules name none.
    botao_certeza(
        pe, frase("Devolver todos os pontos (%s Fundos)", fmt(R["trocarTalentosFundos"].real(1000))),
        "Custa Fundos: devolver?", [&janelas] {
            pedir_na_guilda(janelas, "guilda:talentosTrocar", dic(),
                            [](const Valor&) { return std::string("Pontos de talento devolvidos."); });
        });
}

// Shows the hero's own counters and level first, then the orders of the week, then what each
// contributor has given.
void contribuicao_da_guilda(JanelasHud& janelas, Coluna& corpo, const Valor& g) {
    const Valor &e = g["evo"], &eu = e["eu"];
    auto& linha = corpo.criar<Linha>(28);
    contador(linha, eu["hoje"], frase("de %s hoje", e["limiteDia"]));
    contador(linha, eu["semana"], "na semana");
    contador(linha, eu["total"], "no total");
    contador(linha, eu["moedas"], "para gastar");
    nivel_de_contribuicao(corpo, eu["nivelContrib"]);
    nota(corpo, frase("Tudo o que você faz conta: monstros, chefes, missões, coleta, pesca, fazenda e craft "
                      "(até %s pontos por dia). Doar ouro (Tesouro) e entregar os Pedidos da Semana não têm "
                      "limite. Cada ponto = XP da guilda + 1 ponto para gastar na Loja do Mestre da Guilda.",
                      e["limiteDia"]));
    h4(corpo, "Pedidos da Semana");
    const Valor& pedidos = e["pedidos"]["lista"];
    for (size_t i = 0; i < pedidos.tamanho(); ++i) um_pedido(janelas, corpo, pedidos[i], i);

    h4(corpo, "Membros (semana)");
    // Sorted in a vector of its own, which leaves the guild's list in its order. The sort is
    // stable: weeks of 5, 9 and 5 become 9, 5, 5, with the earlier 5 still ahead.
    std::vector<Valor> todos(e["contrib"].elementos().begin(), e["contrib"].elementos().end());
    std::ranges::stable_sort(todos, std::greater<>(), [](const Valor& c) { return c["semana"].real(); });
    // Contributions carry just an id, so the names are gathered once instead of searching the
    // members for each row. A contributor who is not among the members appears as "?".
    std::unordered_map<int64_t, std::string> nomes;
    for (const Valor& m : g["membros"].elementos()) nomes[m["persId"].inteiro()] = m["nome"].texto();
    for (const Valor& c : todos) {
        const auto ele = nomes.find(c["persId"].inteiro());
        par(corpo, ele == nomes.end() ? "?" : ele->second,
            frase("%s na semana · %s hoje · %s no total", fmt(c["semana"].real()), fmt(c["hoje"].real()),
                  fmt(c["total"].real())));
    }
}
