/*
 * Builds the arena's panel from the server's records and draws its score. Both `andamento` and
 * `acabou` empty the panel through `limpo` and fill a new column, so no label has to be kept up to
 * date and no reference to an old child may be held across a call. A record with a dictionary
 * under "placar" is shown as two teams; without one, it is shown as one's own points. The clock
 * moves between records, since `Placar` works out the time left whenever it is drawn.
 */
#include "cliente/jogo/eventos/painel_da_arena.h"

#include <algorithm>
#include <string>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/eventos/aneis_da_arena.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "motor/palco/pintor.h"

using namespace kit;

namespace {

constexpr Cor VERMELHO = AneisDaArena::VERMELHO, AZUL = AneisDaArena::AZUL;
constexpr Quatro DURANTE{12, 6, 12, 8}, NO_FIM{24, 10, 24, 14};

// `ate` 0: it is over, and no time runs between them.
class Placar : public Controle {
  public:
    // The points are copied here and do not change afterwards; a new score comes as a new
    // `Placar`.
    Placar(const Valor& placar, double ate)
        : v_(placar["vermelho"].inteiro()), a_(placar["azul"].inteiro()), ate_(ate) {
        por_minimo({em_toque() ? 300.0 : 340.0, 44});
    }
    void desenhar(Pintor& p) override {
        constexpr double MEIO = 92;
        const Ret r = p.em_pixels(area());
        // What the clock leaves is halved between the teams: a width of 340 gives (340 - 92) / 2 =
        // 124 to each, one of 300 gives 104.
        const double lado = (r.w - MEIO) / 2;
        time(p, {r.x, r.y + 4, lado, r.h - 8}, VERMELHO, "Vermelho", v_, Alinhar::Inicio);
        time(p, {r.x + lado + MEIO, r.y + 4, lado, r.h - 8}, AZUL, "Azul", a_, Alinhar::Fim);
        // `ate_` is an instant, not a duration, so the time left comes from the clock at each
        // drawing. Past that instant it stays at zero until another record comes.
        escrever(p, ate_ > 0 ? duracao::relogio(std::max(0.0, ate_ - JS::agora())) : "×",
                 Ret(r.x + lado, r.y, MEIO, r.h), letra(24, OURO, 3));
    }

  private:
    static Letra letra(double tamanho, Cor cor, double contorno) {
        return {.fonte = Fontes::texto(900),
                .tamanho = tamanho,
                .cor = cor,
                .contorno = BORDA,
                .contorno_largura = contorno};
    }
    // Its name stands at the outer side.
    static void time(Pintor& p, const Ret& r, Cor cor, const char* nome, int64_t n, Alinhar fora) {
        caixa_em_degraus(p, r, 2, misturar(cor, BRANCO, 0.12), misturar(cor, BORDA, 0.35));
        const Ret dentro(r.x + 12, r.y, r.w - 24, r.h);
        escrever(p, nome, dentro, letra(13, BRANCO, 2), fora);
        // The number takes the edge opposite to the name, which puts both teams' numbers beside
        // the clock.
        escrever(p, std::to_string(n), dentro, letra(24, BRANCO, 3),
                 fora == Alinhar::Inicio ? Alinhar::Fim : Alinhar::Inicio);
    }
    int64_t v_, a_;
    double ate_;
};

struct Papel {
    const char* texto;
    Cor cor;
};
Papel papel_de(const Valor& eu) {
    // The role in the hunt is looked at before the team. Without a role, any team but "vermelho",
    // even a missing one, is shown as blue.
    if (eu["papel"].vista() == "cacador") return {"Caçador — derrube a sua presa (siga a seta)", VERMELHO};
    if (eu["papel"].vista() == "presa") return {"Presa — fuja para longe do centro", AZUL};
    return eu["time"].vista() == "vermelho" ? Papel{"Time Vermelho", VERMELHO} : Papel{"Time Azul", AZUL};
}

}  // namespace

PainelDaArena::PainelDaArena() : Painel(moldura_hud(DURANTE)) {}

Coluna& PainelDaArena::limpo() {
    liberar_filhos();
    return criar<Coluna>(3);
}

void PainelDaArena::andamento(const Valor& ev) {
    Coluna& c = limpo();
    rot(c, JS::ou(ev["nome"], "Evento"), 12, APAGADO, 700).alinhar(Alinhar::Centro);
    const Valor& eu = ev["eu"];
    if (ev["placar"].eh_dic()) {
        c.criar<Placar>(ev["placar"], ev["ate"].real());
    } else {
        auto& l = c.criar<Linha>(14, Alinhar::Centro);
        auto& resta = contagem(l, ev["ate"].real(), duracao::relogio);
        // The label's own letter is copied, changed in size and colour and put back, so its other
        // traits remain.
        Letra grande = resta.letra();
        grande.tamanho = 22, grande.cor = OURO;
        resta.por_letra(grande);
        rot(l, frase("%s %{ponto|pontos}", eu["pontos"]), 17, TEXTO, 900)
            .encaixar(Encaixe::Inicio, Encaixe::Centro);
    }
    const Papel papel = papel_de(eu);
    rot(c, papel.texto, 14, misturar(papel.cor, BRANCO, 0.25), 800).alinhar(Alinhar::Centro);
}

void PainelDaArena::acabou(const Valor& fim, const char* resultado) {
    Fundo f = moldura_hud(NO_FIM);
    f.caixa.borda = OURO, f.borda_luz = "#fff1cf";
    // Takes the place of the background given in the constructor, with wider margins and a golden
    // edge; `limpo` removes children and leaves this alone.
    por_fundo(f);
    Coluna& c = limpo();
    c.criar<Rotulo>(frase("%s!", resultado), Letra{.fonte = Fontes::texto(900),
                                                   .tamanho = em_toque() ? 28.0 : 36.0,
                                                   .cor = OURO,
                                                   .contorno = BORDA,
                                                   .contorno_largura = 3})
        .alinhar(Alinhar::Centro);
    rot(c, JS::ou(fim["nome"], "Evento"), 14, APAGADO, 700).alinhar(Alinhar::Centro);
    // The 0 makes `Placar` draw "×" where the clock was.
    if (fim["placar"].eh_dic())
        c.criar<Placar>(fim["placar"], 0);
    else
        rot(c, frase("%s %{ponto|pontos}", fim["pontos"]), 17, TEXTO, 900).alinhar(Alinhar::Centro);
    auto& premio = c.criar<Linha>(18, Alinhar::Centro);
    // A prize of zero gets no label, so the row may hold gold, XP, both or nothing.
    if (const double ouro = fim["premio"]["ouro"].real(); ouro > 0) dinheiro(premio, ouro, 20);
    if (const double xp = fim["premio"]["xp"].real(); xp > 0)
        rot(premio, frase("+ %s XP", fmt(xp)), 20, CIANO, 900);
}
