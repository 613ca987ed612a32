/*
 * Runs one visit to a dungeon, from door to door. `comecar` notes the way back and the camera's
 * limits, builds the room, swaps the scene and sets up boss, clock and exit; `terminar` takes it
 * all down again and gives the node up. In between, `ao_quadro` watches the time, `portao` follows
 * the count of living monsters and `chefe_fim` opens an exit in the boss's hall. `sala_` is the
 * state they share: the handlers of time, gate, boss and exit test it first, while the helpers for
 * names and for calling the boss rely on comecar having set it.
 */
#include "cliente/jogo/masmorras/visita_masmorra.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/hud/relogio.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/masmorras/masmorra_sala.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/texto.h"
#include "motor/palco/palco.h"

namespace {

constexpr double NA_SAIDA = 2, LONGE_DA_SAIDA = 1.2;  // cells: who comes in stands at the way out, which
constexpr double SAIDA_ABRE_S = 1;                    // opens behind him: the same key led him in
constexpr int POUCOS = 3;                             // monsters: now one has to look for them
constexpr double FOLGA = 7 * TILE;                    // what is seen beyond the walls

Valor geral() { return dados().obter("masmorras")["geral"]; }

// From the weakest that waits there to the strongest.
std::pair<double, double> niveis(const Valor& def, double do_chefe) {
    // Both ends start at the boss's level, so he is within the range even if no monster is found.
    // With a boss of 20 and monsters of 12 and 16 the result is {12, 20}; a monster without a
    // level counts as the boss's.
    double menor = do_chefe, maior = do_chefe;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& m : def["monstros"].elementos())
        for (const Valor& r : regioes.elementos()) {
            if (r["id"] != m["regiao"]) continue;
            for (const Valor& t : r["monsters"].elementos())
                if (t["name"] == m["nome"]) {
                    const double nivel = t["level"].real(do_chefe);
                    menor = std::min(menor, nivel), maior = std::max(maior, nivel);
                }
        }
    return {menor, maior};
}

}  // namespace

VisitaMasmorra::VisitaMasmorra(Jogo& jogo, Entradas::Qual qual) : por(std::move(qual)), jogo_(jogo) {}

// A mission gets a map of its own for each player: for the id "colmeia" and a jid of "u42" this
// gives "masm:colmeia_q42", and without a mission plain "masm:colmeia".
std::string VisitaMasmorra::mapa() const {
    return "masm:" + por.id + (por.missao ? "_q" + jogo_.jid.substr(1) : "");
}

std::string VisitaMasmorra::chefe() const {
    return JS::ou(dados().obter("bosses")["chefes"][sala_->def["chefe"].vista()]["nome"], "o chefe");
}

// "da ♛ Rainha Melada"
std::string VisitaMasmorra::do_chefe() const {
    // The crown goes behind the first space, which is the one after the article: in "da Rainha
    // Melada" that is index 2, so it is put in at 3. Later spaces in the name don't matter.
    std::string r = texto::com_artigo("de", chefe());
    return r.insert(r.find(' ') + 1, "♛ ");
}

// --- in ---

void VisitaMasmorra::comecar() {
    Jogador& eu = *jogo_.jogador;
    de_barco_ = jogo_.barco->dentro;
    // On foot he comes back one tile below the door. By boat it is the boat's own place, or his
    // own if the boat has none; this must be read before the boat is left waiting.
    volta_ = de_barco_ ? jogo_.barco->onde().value_or(eu.posicao) : Vec2(por.onde.x, por.onde.y + TILE);
    if (de_barco_) jogo_.barco->deixar_esperando();
    som().efeito("zone_enter"), som().efeito("SFX_PORTAL");

    sala_ = jogo_.mundo->criar<MasmorraSala>(*jogo_.mundo, por.id);
    const Valor& def = sala_->def;
    jogo_.trocar_cena({.tipo = Cena::Tipo::Masmorra,
                       .objetos = &jogo_.mundo->objetos,
                       .nomes = &jogo_.mundo->nomes,
                       .mapa = mapa(),
                       .volta = volta_});
    // The weather asks for the lamps through this function, so it has to cope with a room that is
    // gone and then gives none.
    jogo_.clima->abrigar([this] { return sala_ ? sala_->luzes() : Clima::Luzes(); });
    const Vec2 porta = sala_->ponto(def["spawn"]);
    eu.posicao = porta + Vec2(0, LONGE_DA_SAIDA * sala_->casa);
    eu.facing = eu.ator->dir = "down";
    eu.ator->tocar("idle", true);
    // Kept before the room's limits replace them, since terminar puts them back.
    limites_ = jogo_.camera->limites;
    // On an upright phone the boss's bar and the thumb controls would hide who stands at a wall.
    Ret ve = sala_->tudo;
    if (const Vec2 tela = palco().tamanho(); tela.y > tela.x) ve.y -= FOLGA, ve.h += 2 * FOLGA;
    jogo_.camera->limites = ve;
    jogo_.camera->posicao = eu.posicao;
    jogo_.monstros->limpar_mapa();
    // He stands 1.2 cells from the door and an exit reaches 2 cells, so an exit put here at once
    // would already be in reach of the key that brought him in.
    depois(SAIDA_ABRE_S, [this, porta] { por_saida(porta); });
    mostrar_nome();

    const bool escura = def["escuridao"].eh_dic();
    // In a dark dungeon the boss isn't called from here; the darkness is given the room instead.
    if (!escura) chamar_chefe();
    if (!por.missao && !JS::v(def["escuridao"]["semRelogio"])) por_relogio();
    if (escura) {
        jogo_.escuridao->entrou(*sala_);
        jogo_.dizer(
            frase("Você entrou %s. Aqui é sempre noite: só dá dano em Lycan iluminado. Compre Tochas "
                  "com Ghorn, no acampamento, usando Fragmentos de Lycan.",
                  texto::com_artigo("em", def["nome"].vista())));
    } else if (sala_->fechada()) {
        jogo_.dizer(frase("Você entrou %s. Derrote todos os monstros (%d) para abrir a sala %s.",
                          texto::com_artigo("em", def["nome"].vista()), Valor(def["monstros"].tamanho()),
                          do_chefe()));
    }
    if (por.missao) jogo_.dizer("Aqui os monstros não dão XP nem itens: quem paga é a missão.");
    jogo_.evento("masmorra", dic({{"alvo", def["id"]}}));
    jogo_.net->iniciar(jogo_.net->salvar());
}

void VisitaMasmorra::mostrar_nome() const {
    Hud* hud = jogo_.hud();
    if (!hud) return;
    const Valor& def = sala_->def;
    const auto [de, ate] =
        niveis(def, dados().obter("bosses")["chefes"][def["chefe"].vista()]["nivel"].real(1));
    const std::string faixa = frase("Lv %s–%s", Valor(de), Valor(ate));
    // Whatever the land above it is.
    std::string zona = JS::ou(dados().obter("servidor")["pvp"]["zonaMasmorra"], "vermelha");
    hud->regiao->nomear(def["nome"].texto(), faixa, zona);
    // The region panel has had the zone in small letters by now; the headline wants a capital. The
    // cast to unsigned char is needed because toupper is undefined for negative values.
    zona[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(zona[0])));
    hud->avisos->manchete.dizer_lugar(def["nome"].texto(),
                                      frase("%s • Zona %s • %s", def["continente"], zona, faixa));
}

// Key and value go together: a normal opening stores the cycle's number under "colmeia", the extra
// opening 3 stores "x3" under "colmeia:x". Neither can overwrite the other, and a new cycle no
// longer equals the stored number, so the boss can be called again.
std::string VisitaMasmorra::marca() const { return por.id + (por.extra ? ":x" : ""); }
Valor VisitaMasmorra::desta_vez() const {
    return por.extra ? Valor("x" + std::to_string(por.extra)) : Valor(RegrasMasmorras::ciclo());
}

void VisitaMasmorra::chamar_chefe() {
    const Valor& def = sala_->def;
    if (!por.missao && estado().character["masmChefes"][marca()] == desta_vez()) {
        // `proximo` counts in cycles, so it is turned into milliseconds before the present is
        // taken away. The minutes are rounded up below: 90 seconds left are told as ~2 min.
        const double falta =
            static_cast<double>(RegrasMasmorras::proximo(por.id)) * RegrasMasmorras::ciclo_ms() - JS::agora();
        const bool ela = texto::feminino(chefe());
        const std::string caiu = frase("%s já foi %s aqui.", chefe(), texto::concorda("derrotado", chefe()));
        jogo_.negar(por.extra ? caiu + " Esta entrada extra não tem outro chefe."
                              : caiu + frase(" %s volta em ~%d min (na próxima abertura da masmorra).",
                                             ela ? "Ela" : "Ele", Valor(std::ceil(falta / MINUTO_MS))));
        return;
    }
    jogo_.chefe->chamar(def["chefe"].texto(), sala_->ponto(def["chefePos"]), sala_->arena());
}

void VisitaMasmorra::por_relogio() {
    const Valor g = geral();
    const double minutos = g["dentroMin"].real();
    // Written this way round so that NaN is refused as well as zero and less. `fim_em_` then stays
    // 0 and ao_quadro has nothing to count.
    if (!(minutos > 0)) return;
    fim_em_ = JS::agora() + minutos * MINUTO_MS;
    for (const Valor& a : g["avisosMin"].elementos()) avisos_.push_back(a.real());
    if (Hud* hud = jogo_.hud())
        relogio_ = hud->pendurar<Relogio>(Canto::Direita, 1, sala_->def["nome"].texto(), fim_em_);
}

// --- inside ---

void VisitaMasmorra::ao_quadro(double) {
    if (!fim_em_ || !sala_) return;
    const double falta = fim_em_ - JS::agora();
    // Each warning is spoken in the first frame in which the time left is no longer than its
    // minutes, then struck from the list so that it isn't repeated. Once time is up they keep
    // silent, as the message below says it all.
    std::erase_if(avisos_, [&](double min) {
        if (falta <= 0 || falta > min * MINUTO_MS) return false;
        jogo_.dizer(frase("%{Falta|Faltam} %s %{minuto|minutos} na masmorra.", min));
        return true;
    });
    if (falta > 0) return;
    jogo_.dizer(frase("O tempo %s acabou: você voltou para fora.",
                      texto::com_artigo("em", sala_->def["nome"].vista())));
    // Must stay last: it lets go of the room and of this node.
    terminar(false);
}

void VisitaMasmorra::portao(const Valor& d) {
    // News of another dungeon, or of a gate that is already open, is dropped.
    if (!sala_ || d["id"].vista() != por.id || !sala_->fechada()) return;
    if (!JS::v(d["aberto"])) {
        // A shut gate has at least one monster behind its count, so a missing number or a zero is
        // taken as 1.
        const int vivos = static_cast<int>(std::max<int64_t>(1, d["vivos"].inteiro(1)));
        // Equality, not "at most": the hint comes when the count stands at three and isn't
        // repeated at two and one.
        if (vivos == POUCOS)
            jogo_.dizer(
                frase("%{Falta|Faltam} %d %{monstro|monstros}. Os pontos vermelhos do minimapa mostram onde.",
                      vivos));
        return sala_->por_vivos(vivos);
    }
    sala_->abrir_portao();
    jogo_.dizer(frase("Todos os monstros caíram: o portão da sala %s abriu!", do_chefe()));
}

std::vector<Vec2> VisitaMasmorra::faltam() const {
    std::vector<Vec2> r;
    // With the gate open nobody keeps it shut, so the list is empty even if monsters still live.
    // The boss is left out because his fall isn't what opens it.
    if (sala_ && sala_->fechada())
        for (const Alvo& m : jogo_.monstros->mobs)
            if (m && !m->caido() && !m->boss) r.push_back(m->pos / TILE);
    return r;
}

void VisitaMasmorra::chefe_fim(bool venceu) {
    if (!sala_) return;
    const Valor& def = sala_->def;
    // The exit comes in both cases, also when the boss had fallen before; a room without a
    // `saidaPos` has it where he stood.
    por_saida(sala_->ponto(def["saidaPos"].eh_dic() ? def["saidaPos"] : def["chefePos"]));
    if (!venceu) return jogo_.dizer(frase("%s já caiu. A saída está na sala do chefe (F).", chefe()));
    // The same key and value that chamar_chefe compares, so coming back in this opening doesn't
    // call him again. A mission leaves no mark, just as it isn't held back by one.
    if (!por.missao) estado().character.dic_em("masmChefes").por(marca(), desta_vez());
    jogo_.dizer(frase("Você venceu %s! A saída apareceu na sala do chefe (F).",
                      texto::com_artigo("", def["nome"].vista())));
}

void VisitaMasmorra::por_saida(Vec2 onde) {
    // One exit to a place: a second call with exactly the same point changes nothing. The test of
    // the room also covers the delayed call from comecar.
    if (!sala_ || std::ranges::find(saidas_, onde, &Saida::onde) != saidas_.end()) return;
    constexpr double ALTURA = 90;
    // `enquanto` holds for good, so the portal doesn't end by itself; it is kept in `saidas_` with
    // its label for terminar to remove.
    Visual* portal =
        Fx::tocar(jogo_, dados().obter("game")["construcao"]["portal"], onde,
                  {.ms = 110, .enquanto = [] { return true; }, .linha = onde.y, .escala = 2 * Fx::PIXEL});
    auto& l = jogo_.mundo->nomes.criar<Letreiro>();
    l.linha(0, sem_teclas("Saída (F)"), Fontes::letra_do_mundo(12));
    l.posicao = onde - Vec2(0, ALTURA + 6);
    saidas_.push_back({onde, portal, l});
}

bool VisitaMasmorra::na_saida() const {
    return sala_ && std::ranges::any_of(saidas_, [&](const Saida& s) {
               return jogo_.jogador->posicao.distancia(s.onde) < NA_SAIDA * sala_->casa;
           });
}

// --- out ---

void VisitaMasmorra::terminar(bool calada) {
    if (!sala_) return;
    // Copied because the farewell is spoken after the room, which owns the definition, has been
    // let go.
    const std::string nome_dela = sala_->def["nome"].texto();
    jogo_.masmorras->dentro = {};
    jogo_.escuridao->sair();
    jogo_.clima->ao_ar_livre();
    jogo_.chefe->sumir();
    if (relogio_) relogio_->liberar();
    for (const Saida& s : saidas_)
        for (const Ref<Visual>& v : {s.portal, s.escrito})
            if (v) v->liberar();
    sala_->liberar();
    // No map and no way back are given here, which leaves the dungeon's scene for the world's own
    // layers. The old camera limits follow before the hero is moved.
    jogo_.trocar_cena({.objetos = &jogo_.mundo->objetos, .nomes = &jogo_.mundo->nomes});
    jogo_.camera->limites = limites_;
    jogo_.levar_heroi(volta_);
    jogo_.monstros->limpar_mapa();
    if (Hud* hud = jogo_.hud()) hud->regiao->esquecer();
    // A silent end skips the boat and the words, but the hero is still taken back and the save
    // still started.
    if (de_barco_ && !calada) jogo_.barco->voltar_a(volta_);
    if (!calada) jogo_.dizer(frase("Você saiu %s.", texto::com_artigo("de", nome_dela)));
    jogo_.net->iniciar(jogo_.net->salvar());
    liberar();
}
