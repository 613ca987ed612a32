/*
 * Follows the hidden way down through its phases. Server messages all pass through ouvir, which
 * sets the phase and the tile; a timer calls olhar, which finds the door on the map, gives smell
 * hints and reports the door when he sees it. That report does not change the phase: only the
 * server's word that it was found does, and this opens the map mark and the entrance. Going in
 * asks the server first and then opens a room with a countdown. The phase, tile_ and porta_ are
 * shared by all these steps.
 */
#include "cliente/jogo/eventos/esgoto_cliente.h"

#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/relogio.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/masmorras/regras_masmorras.h"

namespace {

constexpr double OLHAR_S = 0.4, REPETIR_MS = 3000, FAREJAR_MS = 10000;
constexpr double ALCANCE = 1.6 * TILE;
constexpr Vec2 MEIO{0, -18}, NOME{0, -74};
constexpr const char *APARECEU = "%s apareceu!", *TAMPA = "OBJ_ESG_ESGOTO_v01",
                     *ACABOU = "O tempo acabou: o Comerciante Ilegal te levou para fora.";

struct Regras {
    std::string nome = "Esgoto do Comerciante Ilegal", sala = "esgoto";
    double visao_px = 560;
    void campos(auto&& f) { f.ou("nome", nome), f.ou("sala", sala), f("raioVisaoPx", visao_px); }
};
const Regras& regras() { return ajustes<Regras>("esgoto"); }

// Rounds to the nearest minute, so 90 seconds are told as 2 and less than half a minute as 0.
double minutos(const Valor& ms) { return std::round(ms.real() / MINUTO_MS); }

}  // namespace

void EsgotoCliente::ao_entrar() {
    rede().mensagem.ligar(vida(), [this](const std::string& t, const Valor& d) {
        if (t.starts_with("esgoto:")) ouvir(t, d);
    });
    cada(OLHAR_S, [this] { olhar(); });
    // Asked only after the listener stands, so no message is missed while the answer is on its
    // way.
    iniciar(perguntar());
}

// Catches up with a state that began before he joined. If a message has already set the phase, the
// answer is older and is dropped.
Tarefa<void> EsgotoCliente::perguntar() {
    const Valor r = co_await rede().pedir("esgoto:estado");
    const std::string_view fase = r["fase"].vista();
    if (fase_ != Fase::NADA) co_return;  // news were faster
    if (fase == "oculto") ouvir("esgoto:perto", r);
    // Calls achado directly, because going through ouvir would announce an old discovery as news.
    if (fase == "achado") achado(r);
    if (fase == "fechado") fase_ = Fase::FECHADO;
}

// --- what the server tells ---

void EsgotoCliente::ouvir(const std::string& tipo, const Valor& d) {
    const std::string& nome = regras().nome;
    Hud* hud = jogo_.hud();
    if (tipo == "esgoto:apareceu") {
        esquecer();
        fase_ = Fase::OCULTO;
        if (hud)
            hud->toast_mostrar(
                frase(APARECEU, nome),
                frase("%s — procure! Ninguém sabe onde fica: o primeiro que o encontrar avisa a todos.",
                      d["continente"]));
        jogo_.anotar(
            frase("O %s apareceu em %s! Quem o encontrar primeiro avisa a todos.", nome, d["continente"]));
    } else if (tipo == "esgoto:perto") {
        fase_ = Fase::OCULTO;
        tile_ = Vec2(d["tx"].real(), d["ty"].real());
    } else if (tipo == "esgoto:longe") {
        // Hidden but no longer near: the tile and door are dropped, and the phase is set again
        // because esquecer clears it. Once found, the message has no effect.
        if (fase_ == Fase::OCULTO) esquecer(), fase_ = Fase::OCULTO;
    } else if (tipo == "esgoto:achado") {
        achado(d);
        const double min = minutos(d["resta"]);
        if (hud) {
            hud->avisos->manchete.esquecer(frase(APARECEU, nome));
            hud->toast_mostrar(
                frase("%s achado!", nome),
                frase("%s o encontrou em %s. Veja a marca laranja no mapa — %d min para entrar.", d["por"],
                      d["continente"], min));
        }
        jogo_.anotar(frase("%s achou o %s! Ele está marcado no mapa por %d min.", d["por"], nome, min));
    } else if (tipo == "esgoto:fechou") {
        esquecer();
        fase_ = Fase::FECHADO;
        // Those inside stay for the extra time; esquecer takes away the door and the mark but not
        // the room, so dentro still answers rightly here.
        jogo_.dizer(
            frase("O %s se fechou. %s", nome,
                  dentro() ? frase("Quem está lá dentro tem mais %d min para comprar.", minutos(d["extra"]))
                           : "Ninguém mais entra."));
    } else if (tipo == "esgoto:fim") {
        expulso(ACABOU);
    } else if (tipo == "esgoto:sumiu") {
        // Does nothing to a player who is outside, so the message can go to all.
        expulso("O esgoto desabou: você foi levado para fora.");
        esquecer();
        if (d["motivo"].vista() == "ninguem-achou")
            jogo_.dizer(frase("O %s sumiu sem que ninguém o achasse.", nome));
    } else if (tipo == "esgoto:loja") {
        banca_ = d;
        if (hud) hud->janelas->mudou("shop");
    }
}

// The server's position replaces whatever olhar had found, since desenhar frees the old cover and
// label first.
void EsgotoCliente::achado(const Valor& d) {
    fase_ = Fase::ACHADO;
    desenhar(ponto_de(d));
}

// --- where it lies ---

void EsgotoCliente::esquecer() {
    // Leaves the phase at NADA, so a caller that wants another must set it afterwards. The stall
    // and the countdown are untouched, as he may still be inside.
    fase_ = Fase::NADA;
    tile_.reset(), porta_.reset(), rumo_ = -1;
    if (tampa_) tampa_->liberar();
    if (nome_) nome_->liberar();
}

void EsgotoCliente::desenhar(Vec2 pe) {
    if (tampa_) tampa_->liberar();
    if (nome_) nome_->liberar();
    porta_ = pe;
    tampa_ = jogo_.mundo->por_prop(TAMPA, pe, {}, pe.y - TILE);  // who stands on it stands before it
    auto& nome = jogo_.mundo->nomes.criar<Letreiro>();
    nome.linha(0, "Esgoto", Fontes::letra_do_mundo(11));
    nome.posicao = pe + NOME;
    nome_ = nome;
}

// Runs every 0.4 s while the door is hidden and a tile is known. The first looks search the map
// around that tile and try again until a door turns up; later ones either let him smell it or,
// within sight, report it.
void EsgotoCliente::olhar() {
    if (fase_ != Fase::OCULTO || !tile_ || !jogo_.mundo || jogo_.cena().tipo != Cena::Tipo::Mundo) return;
    if (!porta_) {
        const auto p = RegrasMasmorras::esgoto_perto(jogo_.mundo->mapa, static_cast<int>(tile_->x),
                                                     static_cast<int>(tile_->y));
        if (p) desenhar({p->x, p->y});
        return;
    }
    if (jogo_.jogador->posicao.distancia(*porta_) > regras().visao_px) return farejar();
    // avisando_ holds back a second report while one is under way, and avisar_em_ for 3 seconds
    // after its answer. Aboard a boat nothing is reported.
    if (!avisando_ && JS::agora() >= avisar_em_ && !jogo_.barco->dentro) iniciar(avisar());
}

// Who comes near smells it, and from where; again when that has changed.
void EsgotoCliente::farejar() {
    constexpr const char* RUMOS[] = {"leste", "sudeste",  "sul",   "sudoeste",
                                     "oeste", "noroeste", "norte", "nordeste"};
    const double angulo = (*porta_ - jogo_.jogador->posicao).angulo();
    // Rounds the angle to eighths of a turn and folds negatives into 0 to 7. With y growing
    // downwards, a door straight below gives 2, "sul"; one up and to the left gives -3, which
    // becomes 5, "noroeste".
    const int rumo = (static_cast<int>(std::round(angulo / (PI / 4))) + 8) % 8;
    // A new direction within the 10 seconds is not stored, so it is told by a later look if it
    // still holds.
    if (rumo == rumo_ || JS::agora() < farejar_em_) return;
    rumo_ = rumo, farejar_em_ = JS::agora() + FAREJAR_MS;
    jogo_.dizer(frase("Cheira a esgoto por aqui. O cheiro vem do %s.", RUMOS[rumo]));
}

Tarefa<void> EsgotoCliente::avisar() {
    avisando_ = true;
    // The position is copied before the wait, since a message may reset porta_ in the meantime.
    const Valor onde = dic({{"x", porta_->x}, {"y", porta_->y}});
    co_await rede().pedir("esgoto:visto", onde);
    avisando_ = false, avisar_em_ = JS::agora() + REPETIR_MS;
}

std::vector<MarcaDeMapa> EsgotoCliente::marcas() const {
    if (fase_ != Fase::ACHADO || !porta_) return {};
    // The map counts in tiles and porta_ in pixels, hence the division.
    return {{.tile = *porta_ / TILE, .nome = regras().nome, .glifo = "$", .cor = "#ff9a2e"}};
}

// --- in and out ---

bool EsgotoCliente::dentro() const {
    // The flag comes from the building record that descer hands over; being in some other room
    // does not count.
    return jogo_.interacao->sala && JS::v(jogo_.interacao->predio["esgoto"]);
}

bool EsgotoCliente::perto() const {
    return porta_ && jogo_.cena().tipo == Cena::Tipo::Mundo &&
           jogo_.jogador->posicao.distancia(*porta_ + MEIO) < ALCANCE;
}

void EsgotoCliente::entrar() {
    if (fase_ != Fase::ACHADO) return jogo_.dizer("O esgoto já se fechou.");
    // A second press while the server is still answering is ignored.
    if (!descendo_) iniciar(descer());
}

Tarefa<void> EsgotoCliente::descer() {
    descendo_ = true;
    const Valor r = co_await rede().pedir("esgoto:entrar");
    descendo_ = false;
    if (r["erro"].eh_texto()) co_return jogo_.negar(JS::ou(r["erro"], "Não deu para entrar."));
    banca_ = r;
    // The door may have closed during the wait and porta_ be empty; then he is placed by where he
    // stands.
    const Vec2 onde = porta_.value_or(jogo_.jogador->posicao);
    // The server has already let him in, so if the room does not open it is told that he left.
    if (!jogo_.interacao->entrar(
            dic({{"room", regras().sala}, {"label", "Esgoto"}, {"x", onde.x}, {"y", onde.y}}),
            dic({{"esgoto", true}})))
        co_return rede().mandar("esgoto:sair");
    if (Hud* hud = jogo_.hud())
        relogio_ =
            hud->pendurar<Relogio>(Canto::Topo, 2, "Esgoto", JS::agora() + r["expulsa"].real(5 * MINUTO_MS),
                                   [this] { expulso(ACABOU); });
}

void EsgotoCliente::saiu() {
    rede().mandar("esgoto:sair");
    if (relogio_) relogio_->liberar();
}

void EsgotoCliente::expulso(const char* porque) {
    // Keeps the other windows and rooms alone: without it, a late message would close a shop that
    // has nothing to do with the sewer.
    if (!dentro()) return;
    if (Hud* hud = jogo_.hud()) hud->janelas->fechar("shop");
    jogo_.interacao->sair(true);
    jogo_.dizer(porque);  // a phone shows only what was said last
}
