/*
 * A cast runs as one coroutine, lancar(): it checks rod, level and place, puts out the line, asks
 * the server for the fish, waits for the bite and leaves some seconds to strike. puxar() turns the
 * strike into a fight, whose signals lead to ganhar(), soltar_peixe() or fim(). They share lance_:
 * fim() clears it, and a coroutine that wakes compares it with its own copy to learn whether its
 * cast is still out. Beside that, lista_ joins the spots of the tables with the states from the
 * server, and spot_em() searches it for whoever asks what can be fished here.
 */
#include "cliente/jogo/pesca/pesca_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/pesca/cardumes.h"
#include "cliente/jogo/pesca/linha.h"
#include "cliente/jogo/pesca/painel_da_luta.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/regras/pesca/regras_pesca.h"

namespace {

constexpr double PASSO_S = 0.4;
// With a radius of 2 he can cast within 5 tiles of the middle, and loses the line only beyond 8
// tiles from the float. The gap lets him move a little without losing it at once.
constexpr double BEIRA = 3, LONGE = 6;  // tiles beyond a school
constexpr double FISGAR_S = 4;          // to strike it
constexpr const char* ALTO_MAR = "Peixe de alto mar";
constexpr std::string_view BARCO_DE_PESCA = "CHR_NAVIO_PESCA_v01";
constexpr double DANO_DA_VARA = 10;

double nivel() { return RegrasOficios::nivel(estado().character, "pesca"); }

bool eh_vara(std::string_view id) { return RegrasItens::def(id)["slot"].vista() == "vara"; }

bool leva(bool (*que)(std::string_view)) {
    return std::ranges::any_of(estado().character["inventory"].elementos(), [que](const Valor& lugar) {
        return lugar["id"].eh_texto() && que(lugar["id"].vista());
    });
}

}  // namespace

// Shared, because a coroutine that waits keeps its own cast alive after fim() has let go of it.
// Comparing the pointers also tells an old cast from a new one.
struct PescaCliente::Lance {
    Valor spot;
    std::string vara;
    Ref<LinhaDePesca> linha;
    RegrasPesca::Peixe peixe;
    bool tem_peixe = false, ganhou = false;
};

PescaCliente::PescaCliente(Jogo& jogo) : jogo_(jogo) { nome = "Pesca"; }

void PescaCliente::ao_entrar() {
    cardumes_ = &criar<Cardumes>(jogo_);
    rede().aviso("spots:estado").ligar(vida(), [this](const Valor& d) {
        // A notice with "tudo" replaces what was known, so spots that it doesn't name drop out.
        // Without it only the named spots change.
        if (JS::v(d["tudo"])) estados_.clear();
        for (const auto& [id, s] : d["s"].itens()) estados_[std::string(id)] = s;
        refazer_lista();
    });
    // The first notice may have come before this module was there.
    const auto pedir = [](PescaCliente& eu) -> Tarefa<void> {
        // The answer is laid over what notices have brought meanwhile: nothing is cleared, and
        // only the ids that it names are replaced.
        const Valor r = co_await rede().pedir("spots:estado");
        for (const auto& [id, s] : r["s"].itens()) eu.estados_[std::string(id)] = s;
        eu.refazer_lista();
    };
    depois(1, [this, pedir] {
        if (rede().conectado()) iniciar(pedir(*this));
    });
}

// --- shoals ---

void PescaCliente::refazer_lista() {
    lista_.clear();
    versao_ = dados().versao();
    const Valor todos = dados().obter("fishing")["spots"];
    for (const Valor& spot : todos.elementos()) {
        const auto e = estados_.find(spot["id"].texto());
        // A spot of which the server has said nothing is left out, just like one that is "sumido".
        if (e == estados_.end() || e->second["fase"].vista() == "sumido") continue;
        // The merge writes into a clone, so that the live state does not end up in the tables.
        // What the server says wins over the field of the same name.
        const Valor vivo = spot.clonar();
        vivo.fundir(e->second);
        lista_.push_back(vivo);
    }
}

// The first match in the order of the list wins, not the nearest. An empty phase accepts any, so
// where two reaches overlap a search by phase may find another spot than one without.
Valor PescaCliente::spot_em(Vec2 onde, std::string_view fase) const {
    for (const Valor& s : lista_)
        if ((fase.empty() || s["fase"].vista() == fase) &&
            Cardumes::meio(s).distancia(onde) < (RegrasPesca::raio(s) + BEIRA) * TILE)
            return s;
    return {};
}

// Only an open school gives a line. It gets no rod definition, and the caller supplies the place
// of the hand.
Ref<LinhaDePesca> PescaCliente::de_outro(Vec2 onde, std::function<Vec2()> mao) const {
    const Valor spot = spot_em(onde, "aberto");
    if (spot.nulo()) return {};
    return jogo_.mundo->nomes.criar<LinhaDePesca>(Cardumes::meio(spot), Valor(), std::move(mao));
}

std::string PescaCliente::vara() const { return estado().character["equipment"]["vara"].texto(); }

// On foot also with the rod still in his bag: then he is told.
std::string PescaCliente::aqui() const {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo || pescando()) return {};
    const bool na_mao = !vara().empty();
    // Feed comes before fishing: with a rod in hand and a closed spot in reach he is offered the
    // feed, even if an open one is near too.
    if (na_mao && !racao_no_spot().empty()) return "Jogar ração";
    if (spot_em(jogo_.jogador->posicao).nulo()) return {};
    return na_mao || (!jogo_.barco->dentro && leva(eh_vara)) ? "Pescar" : "";
}

// True means that the key was used up, also when all he gets is a refusal; false leaves it to
// others.
bool PescaCliente::lancar_aqui() {
    const std::string o_que = aqui();
    if (o_que.empty()) return false;
    if (o_que == "Pescar") return iniciar(lancar(vara())), true;
    // Feed that opens a school to others alone is aimed from the bag.
    const std::string nao = nao_sabe(spot_em(jogo_.jogador->posicao), vara());
    nao.empty() ? iniciar(jogar_racao()) : jogo_.negar(nao);
    return true;
}

bool PescaCliente::sem_vara() {
    if (!vara().empty() || pescando() || spot_em(jogo_.jogador->posicao).nulo()) return false;
    // An empty rod makes lancar() stop at its first check with the reason, before a line or a
    // request exists.
    return iniciar(lancar({})), true;
}

// --- the cast ---

// What his rod or his skill lacks for these fish, or "".
std::string PescaCliente::nao_sabe(const Valor& spot, const std::string& qual) const {
    // The rod is looked at before the skill, so he hears one reason at a time.
    const double pede = spot["minFishing"].real();
    if (const std::string nao = RegrasColeta::ferr_falta(qual, pede); !nao.empty()) return nao;
    return nivel() < pede ? frase("Este spot pede Pesca nível %s (você tem %s).", pede, nivel()) : "";
}

// Why the line stays dry, or "".
std::string PescaCliente::nao_pode(const Valor& spot, const std::string& qual) const {
    if (spot.nulo()) {
        // The caller has searched for an open spot, so null may still mean that a closed one is
        // here. Then he is told how to open it instead of being sent elsewhere.
        if (const Valor fechado = spot_em(jogo_.jogador->posicao, "fechado"); !fechado.nulo())
            return frase(
                "%s está FECHADO: tenha Ração para Peixe na mochila (o Peixeiro do porto vende) e "
                "{aperte F|toque no botão} aqui para jogar e abrir por %s min.",
                fechado["name"], JS::ou(dados().obter("fishing")["ciclo"]["abertoMin"], 30.0));
        return "Não há cardume aqui. Procure um spot de pesca (ondas com sombras de peixe na água; o mapa{ M|} "
               "mostra onde).";
    }
    if (spot["env"].vista() == "Mar" && !jogo_.barco->dentro)
        return "No mar só se pesca de barco. A pé, pesque nos lagos e rios.";
    if (const std::string nao = nao_sabe(spot, qual); !nao.empty()) return nao;
    // The limit of one pack or fish does not hold for spots of food, nor aboard the fishing boat.
    const bool livre = RegrasPesca::da_comida(spot) ||
                       (jogo_.barco->dentro && jogo_.barco->navio()["ship"].vista() == BARCO_DE_PESCA);
    if (!livre && (leva(RegrasItens::eh_pacote) || leva(RegrasItens::eh_peixe)))
        return "Você já carrega 1 pacote ou peixe (máximo). Guarde no barco de pesca ou no transporte, ou "
               "venda no porto.";
    return "";
}

// Until he says that he has understood.
void PescaCliente::avisar_alto_mar(const Valor& spot) {
    // The answer is kept in this object alone, so the card can come again once the module is made
    // anew.
    if (entendeu_ || spot["env"].vista() != "Mar" || !leva(RegrasItens::eh_peixe) || !jogo_.hud()) return;
    const double cap = jogo_.barco->dentro ? jogo_.barco->peixe_cap() : 0;
    // The plural follows the capacity, not the load: 1 of 5 gives "1/5 ocupados", 1 of 1 gives
    // "1/1 ocupado".
    const std::string vagas =
        cap > 0 ? frase("%d/%d ocupado%s", estado().character["boatFish"].tamanho(), cap, cap > 1 ? "s" : "")
                : "este barco não guarda peixe";
    jogo_.hud()->avisos->cartao(
        {.chave = "pesca",
         .titulo = ALTO_MAR,
         .texto = kit::marcado(
             "Peixe de alto mar: só 1 por vez na mochila. O resto vai para o espaço do barco (%s; "
             "o Bote tem 1 espaço, para um peixe OU um pacote). Guarde o peixe: mochila → peixe → "
             "Guardar no barco.",
             vagas),
         .respostas = {{"Entendi", [this] { entendeu_ = true; }}},
         .segundos = 20});
}

// The rod comes by value because the coroutine goes on after the caller's string may be gone.
Tarefa<void> PescaCliente::lancar(std::string qual) {
    if (pescando()) co_return;
    if (qual.empty()) {
        jogo_.negar(leva(eh_vara) ? "Sua vara está na mochila: equipe-a para pescar."
                                  : "Falta uma vara de pesca na sua mão.");
        co_return;
    }
    const Valor def = RegrasItens::def(qual);
    if (const double pede = JS::ou(def["minPesca"], 1.0); nivel() < pede) {
        jogo_.negar(
            frase("%s exige Pesca Nv %s (você tem %s).", JS::ou(def["name"], "Esta vara"), pede, nivel()));
        co_return;
    }
    Jogador& eu = *jogo_.jogador;
    const Valor spot = spot_em(eu.posicao, "aberto");
    // This comes before the refusal, since a fish in the bag may be the very thing that stops the
    // cast.
    avisar_alto_mar(spot);
    if (const std::string nao = nao_pode(spot, qual); !nao.empty()) {
        jogo_.negar(nao);
        co_return;
    }
    if (!jogo_.barco->dentro) jogo_.coleta->bater(Cardumes::meio(spot));
    const auto l = std::make_shared<Lance>();
    // It is set before the first wait, so pescando() is true at once and a second cast ends at the
    // top.
    lance_ = l;
    l->spot = spot, l->vara = qual;
    // The float lies a little off the middle: a draw of 0 gives -9 across and -5 down, one of 1
    // gives +9 and +5.
    const Vec2 alvo = Cardumes::meio(spot) + Vec2((sorte()() - 0.5) * 18, (sorte()() - 0.5) * 10);
    // The hand is a function, not a point, so the line can ask again after he has moved or turned.
    // It captures only this, nothing from the frame of the coroutine.
    l->linha = jogo_.mundo->nomes.criar<LinhaDePesca>(alvo, def, [this] {
        const Jogador& eu = *jogo_.jogador;
        return LinhaDePesca::mao(eu.posicao, eu.facing, jogo_.barco->estado_pos()["t"].vista());
    });
    jogo_.dizer(
        frase("Linha lançada em %s… quando a boia afundar, {aperte F|toque no botão}.", spot["name"]));
    som().efeito("SFX_PESCA_LANCAR");

    // Being aboard is not enough for "barco": the boat must also have room for fish by its
    // capacity.
    const Valor pedido =
        dic({{"spot", spot["id"]}, {"barco", jogo_.barco->dentro && jogo_.barco->peixe_cap() > 0}});
    const Valor r = co_await jogo_.net->pedir("pesca:lancar", pedido);
    // While the answer was on its way fim() may have ended this cast, and another may have begun.
    // Then nothing here may touch the new one.
    if (lance_ != l) co_return;
    l->peixe = {RegrasPesca::especie(r["peixe"].vista()), r["kg"].real(), r["lv"].real(), r["value"].real()};
    // It is set before the species is checked, so if the tables don't know the species, fim()
    // still reports the fish as lost.
    l->tem_peixe = !r.tem("erro");
    if (!l->peixe.especie.eh_dic()) {
        fim();
        co_return;
    }
    // The server counts in milliseconds: 2500 means 2.5 seconds until the bite.
    co_await espera(r["morde"].real() / 1000);
    if (lance_ != l) co_return;
    morder(*l);
    co_await espera(FISGAR_S);
    // If the panel stands by now, he struck in time and the fight decides; only without it has the
    // fish gone.
    if (lance_ != l || luta_) co_return;
    jogo_.dizer("O peixe escapou…");
    fim();
}

void PescaCliente::morder(Lance& l) {
    l.linha->morder();
    som().efeito("SFX_PESCA_FISGADA");
    cardumes_->saltar(l.peixe.especie, l.linha->alvo + Vec2(16, 2));
}

std::optional<Vec2> PescaCliente::mordeu() const {
    // Once the fight has begun the float no longer counts as waiting.
    if (!lance_ || luta_ || !lance_->linha || !lance_->linha->mordeu()) return {};
    return lance_->linha->alvo;
}

// --- the fight ---

void PescaCliente::puxar() {
    // The order matters: a running fight takes the pull as a try, a float that is down starts the
    // fight, and anything earlier costs him the cast.
    if (!lance_) return;
    if (luta_) return luta_->tentar();
    if (mordeu()) return lutar();
    jogo_.negar("Puxou cedo demais!");
    fim();
}

void PescaCliente::lutar() {
    // Without the HUD there is no place for the panel; the cast stays out and the wait in lancar()
    // ends it.
    if (!jogo_.hud()) return;
    const Valor vara = RegrasItens::def(lance_->vara);
    // The factor divides the damage: a rod of 12 with a factor of 1.5 does 8 a try.
    const double dano =
        JS::ou(vara["damage"], DANO_DA_VARA) / RegrasColeta::ferr_lenta(lance_->vara, nivel());
    auto& luta = PainelDaLuta::abrir(*jogo_.hud(), lance_->peixe, JS::ou(vara["name"], "Vara"), dano);
    luta_ = luta;
    // ganhar() receives its own reference to the cast, so the cast outlives a fim() during the
    // request.
    luta.venceu.ligar(vida(), [this] { iniciar(ganhar(lance_)); });
    luta.escapou.ligar(vida(), [this](double hp) {
        jogo_.dizer(frase("O tempo acabou — %s escapou com %d de vida.", lance_->peixe.especie["name"], hp));
        fim();
    });
    luta.soltou.ligar(vida(), [this] { soltar_peixe(); });
    jogo_.dizer(luta.convite());
}

Tarefa<void> PescaCliente::ganhar(LanceRef l) {
    // It is marked before the wait: if fim() comes meanwhile, it must not report a beaten fish as
    // lost, and soltar_peixe() must not let it go.
    l->ganhou = true;
    const Valor pedido = dic({{"barco", jogo_.barco->dentro && jogo_.barco->peixe_cap() > 0}});
    const Valor r = co_await jogo_.net->pedir("pesca:fisgar", pedido);
    // The catch is told even when the cast has ended meanwhile, for the server has granted it.
    // Only the tidying depends on the cast still being the same.
    if (!r.tem("erro")) pescou(r);
    if (lance_ == l) fim();
}

void PescaCliente::pescou(const Valor& r) const {
    if (const Valor& e = r["evento"]; e.eh_dic()) jogo_.evento(e["t"].vista(), e);
    // Material is told by how many he now has, other fish by weight and price.
    if (JS::v(r["material"]))
        jogo_.dizer(frase(
            "Pescou %s (%s) — material de comida (%s na mochila). Cozinhe no Caldeirão da cidade.", r["nome"],
            r["raridade"], RegrasItens::contar(estado().character["inventory"], r["item"].vista())));
    else
        jogo_.dizer(frase("Pescou %s (%s) — %s kg, vale %s ouro.", r["nome"], r["raridade"],
                          fmt_curto(r["kg"].real()), Moeda::milhar(r["value"].real())));
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->acima_dos_nomes(),
                            frase("💦 +1 %s", r["nome"]), "#bfe3ff");
    jogo_.coleta->subiu(r["prof"]);
}

// --- the end of it ---

void PescaCliente::soltar_peixe() {
    if (!lance_ || !luta_ || lance_->ganhou) return;
    // The name is copied first, because fim() lets go of the cast that holds it.
    const std::string nome_dele = JS::ou(lance_->peixe.especie["name"], "o peixe");
    fim();
    som().efeito("SFX_PESCA_AGUA");
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->acima_dos_nomes(), "Soltou!", "#bfe3ff");
    jogo_.dizer(frase("Você soltou %s. Pode lançar a isca de novo.", nome_dele));
}

void PescaCliente::fim() {
    if (!lance_) return;
    // lance_ is emptied before anything is freed, so a second call finds nothing, and whatever
    // asks during the tidying sees that nobody fishes.
    const LanceRef l = std::exchange(lance_, nullptr);
    // The server hears of a loss only if it had settled on a fish that was not beaten.
    if (l->tem_peixe && !l->ganhou && rede().conectado()) rede().mandar("pesca:perder");
    if (l->linha) l->linha->liberar();
    if (!luta_) return;
    // The sentence is read from the panel, so this must come before the panel is freed.
    if (Hud* hud = jogo_.hud()) hud->avisos->desdizer(luta_->convite());  // it would cover the next float
    luta_->liberar();
}

void PescaCliente::ao_quadro(double dt) {
    // This is looked at each frame and measured from the float; what follows the timer below runs
    // only every 0.4 seconds.
    if (lance_ && lance_->linha &&
        lance_->linha->alvo.distancia(jogo_.jogador->posicao) >
            (RegrasPesca::raio(lance_->spot) + LONGE) * TILE) {
        jogo_.dizer("Você se afastou: a linha saiu da água.");
        fim();
    }
    if ((desde_ += dt) < PASSO_S) return;
    desde_ = 0;
    // lista_ holds copies of the table rows, so new tables show up only after it is made again.
    if (versao_ != dados().versao()) refazer_lista();
    if (!jogo_.interacao->sala) cardumes_->arrumar(lista_);
}
