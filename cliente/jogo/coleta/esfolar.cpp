// Hides of dead animals.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/coleta/lavra.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/motivo.h"
#include "comum/regras/monstros/regras_do_couro.h"
#include "comum/regras/oficios/regras_oficios.h"

namespace {

// Seconds between one pass and the next when he goes on with the same carcass by himself.
constexpr double DE_NOVO_S = 0.15;
constexpr Cor BARRA = "#7ed957", COURO = "#e6c58a", ESTERCO = "#c9a26a", ESFOLADO = "#8a6a5a";

// What a carcass is to this hero.
struct Couro {
    // Nothing more is to be had here: the server counted no charge left, said it was done already,
    // or the body is no wild animal. Such a body drops out of corpos_perto, and esfolar leaves it
    // without a word.
    bool acabou = false;
};

bool eh_bicho(const Alvo& m) { return JS::v(m->t["fauna"]); }
// existe() has to come first: the other two look through the reference.
bool morto(const Alvo& m) { return m.existe() && m->dead && !m->removido; }
bool tem_faca() { return !estado().character["equipment"]["faca"].texto().empty(); }

}  // namespace

// Without a knife, or with the hero dead, the list is empty, so tirar_couro also stops going on by
// itself. The reach in the rules counts tiles and is turned into pixels here.
std::vector<Alvo> ColetaCliente::corpos_perto() const {
    std::vector<Alvo> r;
    if (!tem_faca() || jogo_.vida->morto) return r;
    const double px = RegrasDoCouro::agora().alcance * TILE;
    const Vec2 eu = jogo_.jogador->posicao;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (morto(m) && eh_bicho(m) && !m->lembrar<Couro>().acabou && m->pos.distancia(eu) <= px)
            r.push_back(m);
    std::ranges::sort(r, {}, [eu](const Alvo& m) { return m->pos.distancia(eu); });
    return r;
}

void ColetaCliente::esfolar(Alvo corpo) {
    if (!morto(corpo) || corpo->lembrar<Couro>().acabou) return;
    if (!eh_bicho(corpo)) {
        // Marked before he is told, so a second press on the same body says nothing.
        corpo->lembrar<Couro>().acabou = true;
        return jogo_.negar(
            "Monstro não tem couro: o couro vem dos animais selvagens (coelho, lebre, raposa, cervo…).");
    }
    if (!tem_faca()) return jogo_.dizer("Equipe uma faca de esfolar para tirar o couro.");
    const Valor animal = dados().obter("animals")["wild"][corpo->t["fauna"].vista()];
    if (const std::string nao = RegrasDoCouro::agora().falta(estado().character, animal); !nao.empty())
        return jogo_.negar(nao);
    // With busy hands or a line in the water nothing begins, and nothing is said.
    if (!ocupada() && !jogo_.pesca->pescando()) iniciar(tirar_couro(corpo));
}

// One pass: work, request, outcome. Its Lavra has a body and no node, which keeps the hands busy
// while mostrar_resto shows no label.
Tarefa<void> ColetaCliente::tirar_couro(Alvo corpo) {
    const auto l = std::make_shared<Lavra>();
    l->corpo = corpo;
    lavra_ = l;
    // Reckoned as for herbs, with the animal's level (1 where it has none) against his level as
    // "coureiro".
    const double nivel = RegrasOficios::nivel(estado().character, "coureiro"),
                 ms = RegrasColeta::work_time("herbs", JS::ou(corpo->t["level"], 1.0), nivel);
    bater(corpo->pos);
    som().efeito("attack_melee");
    jogo_.dizer("Esfolando…");
    const Textura faca = kit::tex_item(estado().character["equipment"]["faca"].vista());
    const Trabalho::Feitio corte{.por = "esfolar", .ms = ms, .cor = BARRA, .na_mao = faca};
    const auto fim = co_await jogo_.jogador->trabalho->fazer(corte);
    if (fim == Trabalho::Fim::Mexeu) jogo_.dizer("Coleta interrompida.");
    // The body may have gone while he worked; then the server is not asked at all.
    if (fim != Trabalho::Fim::Feito || !morto(corpo)) {
        acabou(l);
        co_return;
    }
    const Valor qual = dic({{"id", corpo->sid}});
    const Valor r = co_await jogo_.net->pedir("coureiro:esfolar", qual);
    // Taken in even if his hands were freed while the answer was on its way: the hide is his by
    // then.
    const bool ha_mais = couro_tirado(corpo, r);
    if (ha_mais) co_await espera(DE_NOVO_S);
    // Must be settled before acabou, which empties lavra_ and would make this comparison fail.
    const bool segue = ha_mais && lavra_ == l;
    acabou(l);
    // Only while he still stands there.
    const auto perto = corpos_perto();
    // The next pass is a new tirar_couro with its own Lavra. It can begin because acabou has run;
    // otherwise ocupada() would hold it back.
    if (segue && std::ranges::find(perto, corpo) != perto.end()) esfolar(corpo);
}

// True when there is more on it, and he goes on by himself.
bool ColetaCliente::couro_tirado(const Alvo& corpo, const Valor& r) {
    auto& couro = corpo->lembrar<Couro>();
    if (r.tem("erro")) {
        // Other refusals leave the carcass open for another try, and a mark set earlier stays.
        couro.acabou = couro.acabou || r["motivo"] == Motivo::JA_FEITA;
        return false;
    }
    const double restam = r["restam"].real(), max = r["max"].real();
    couro.acabou = restam <= 0;
    if (couro.acabou && corpo->a) corpo->a->tinta = ESFOLADO;
    jogo_.evento("esfolar", dic({{"item", r["item"]}, {"alvo", corpo->t["fauna"]}}));
    jogo_.evento("coletar", dic({{"tipo", "couro"}, {"item", r["item"]}, {"qtd", r["qtd"]}}));

    const std::string ganho = frase("+%s %s", r["qtd"], r["nome"]);
    // Charges are told where there can be several: with max 3 and 1 left it ends in "cargas: 1/3",
    // with max 1 only the gain is noted.
    jogo_.anotar(max > 1 ? frase("%s — cargas: %s/%s", ganho, restam, max) : ganho);
    Visual& nomes = *jogo_.cena().nomes;
    TextoFlutuante::mostrar(nomes, corpo->pos - Vec2(0, 30), ganho, COURO);
    subiu(r["prof"]);
    if (const Valor& e = r["esterco"]; e.eh_dic()) {
        const std::string mais = frase("+%s %s", e["qtd"], e["nome"]);
        jogo_.anotar(mais);
        // 16 pixels above the first text, so that both can be read.
        TextoFlutuante::mostrar(nomes, corpo->pos - Vec2(0, 46), mais, ESTERCO);
    }
    return !couro.acabou && RegrasDoCouro::agora().seguido;
}
