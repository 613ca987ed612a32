/*
 * Builds the running game around one hero and then keeps hero, world, camera and scene in
 * agreement. `iniciar` makes the modules in a fixed order, with the world in the middle, because
 * the later ones may need hero and world while they are made. After that `ao_quadro` moves the
 * world's centre along each frame, and `trocar_cena` tells everybody when the hero goes in or out.
 * `cena_` decides which position counts: his own in the open world, `volta` elsewhere.
 */
#include "cliente/jogo/jogo.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/chao/chao_cliente.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/classes/alquimista/alquimista.h"
#include "cliente/jogo/classes/arqueiro/arqueiro.h"
#include "cliente/jogo/classes/assassino/assassino.h"
#include "cliente/jogo/classes/barreira.h"
#include "cliente/jogo/classes/berserker/berserker.h"
#include "cliente/jogo/classes/bruxo/bruxo.h"
#include "cliente/jogo/classes/druida/druida.h"
#include "cliente/jogo/classes/furtividade.h"
#include "cliente/jogo/classes/ladino/ladino.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/jogo/classes/sobrevivente/sobrevivente.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/classes/vibora/vibora.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/eventos/eventos_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/fazendas/lembrete_da_taxa.h"
#include "cliente/jogo/habilidades/apoio_grupo.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/habilidades/passivas_jogo.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/outros/efeitos_outros.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/pets/pet_guilda.h"
#include "cliente/jogo/pets/pet_seguir.h"
#include "cliente/jogo/pets/pets_outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/som_jogo.h"
#include "cliente/jogo/teleporte/tele_universal.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/cores_vivas.h"
#include "cliente/mundo/mundo.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/palco.h"

namespace {

constexpr double SAIR_ATE_TILES = 24;
constexpr double CHEGAR_A_TILES = 8;  // so far from where he is sent there may be firm ground

// The collision box is kept relative to the hero and must be moved to where he stands before the
// walls are asked.
bool no_muro(const Jogador& j) { return Muro::bloqueia(j.caixa.movido(j.posicao), j.bate_em); }

// Who leapt so deep into a wood or a rock that he finds no way out by himself.
void sair_da_mata(Jogador& jogador, Mundo& mundo) {
    if (jogador.sair_dos_muros()) return;
    // The search starts from his centre and its answer is a centre too, hence the subtraction. If
    // there is no ground within reach he stays put, and the next frame tries again.
    if (const auto fora = mundo.terra_perto(jogador.centro(), SAIR_ATE_TILES))
        jogador.posicao = *fora - Jogador::CENTRO;
}

}  // namespace

bool Jogo::modo_leve() { return config().get_("modoLeve").logico(); }

void Jogo::aplicar_fps() {
    // With this variable set the limit is left as it is, whatever the settings say.
    if (ambiente("ORV_SEM_LIMITE_FPS") == "1") return;
    const Valor r = dados().obter("game")["render"];
    double fps = r["fpsMax"].real();
    // Light mode goes before touch. With 60 in general, 30 for light mode and 45 for phones, a
    // phone in light mode gets 30, another phone 45 and a desktop 60. A light value of 0 or none
    // counts as not set.
    if (const double leve = r["modoLeve"]["fpsMax"].real(); modo_leve() && leve > 0)
        fps = leve;
    else if (em_toque() && r["fpsMaxCelular"].eh_numero())
        fps = r["fpsMaxCelular"].real();
    palco().limitar_quadros(static_cast<int>(fps));
}

// The order is a rule of the game.
void Jogo::iniciar(const std::string& cid, Vec2 pos, const std::string& dir) {
    aplicar_fps();
    net = &criar<NetJogo>(*this);
    // May fire before there is a hero; `trocar_skin` does nothing then.
    net->mudou.ligar(No::vida(), [this] { trocar_skin(); });
    missoes = &criar<MissoesCliente>(*this);
    interacao = &criar<Interacao>(*this);
    coleta = &criar<ColetaCliente>(*this);
    pesca = &criar<PescaCliente>(*this);
    fazendas = &criar<FazendasCliente>(*this);
    obras = &criar<ObrasCliente>(*this);
    veiculos = &criar<VeiculosCliente>(*this);
    barco = &criar<BarcoCliente>(*this);

    // Everything above is made while `mundo`, `jogador` and `camera` are still null, so those
    // constructors can't use them; everything below can.
    fazer_mundo(cid, pos, dir);
    outros = &criar<Outros>(*this);

    monstros = &criar<MonstrosCliente>(*this);
    vida = &criar<VidaCliente>(*this);
    combate = &criar<CombateCliente>(*this);
    buffs = &criar<BuffsJogo>(*this);
    habilidades = &criar<HabilidadesCliente>(*this);
    barreira = &criar<Barreira>(*this);
    furtividade = &criar<Furtividade>(*this);

    pet_seguir = &criar<PetSeguir>(*this);
    // The kits of all classes, each for every hero.
    auto& berserker = criar<Berserker>(*this);
    // Only the kits that other modules address directly get a member. The rest are reached through
    // `kits`.
    tank = &criar<Tank>(*this);
    mago = &criar<Mago>(*this);
    auto& bruxo = criar<Bruxo>(*this);
    auto& alquimista = criar<Alquimista>(*this);
    auto& druida = criar<Druida>(*this);
    auto& arqueiro = criar<Arqueiro>(*this);
    auto& sobrevivente = criar<Sobrevivente>(*this);
    auto& ladino = criar<Ladino>(*this);
    assassino = &criar<Assassino>(*this);
    auto& vibora = criar<Vibora>(*this);
    // The first kit that knows a skill casts it, so the order matters where two know the same one.
    kits = {&berserker, tank,          mago,    &bruxo,    &alquimista, &druida,
            &arqueiro,  &sobrevivente, &ladino, assassino, &vibora};
    ultimates = &criar<UltimatesCliente>(*this);
    passivas = &criar<PassivasJogo>(*this);
    chao = &criar<ChaoCliente>(*this);
    masmorras = &criar<MasmorrasCliente>(*this);
    chefe = &criar<ChefeCliente>(*this);
    naval = &criar<NavalCliente>(*this);
    esgoto = &criar<EsgotoCliente>(*this);
    escuridao = &criar<EscuridaoCliente>(*this);
    eventos = &criar<EventosCliente>(*this);
    // No member keeps this one: the tree owns it, and nobody reaches it through Jogo.
    criar<SomJogo>(*this);
    apoio = &criar<ApoioGrupo>(*this);
    pvp = &criar<PvpCliente>(*this);
    pet_guilda = &criar<PetGuilda>(*this);
    crime = &criar<CrimeCliente>(*this);
    criar<LembreteDaTaxa>(*this);
    fx_outros = &criar<EfeitosOutros>(*this);
    pets_outros = &criar<PetsOutros>(*this);
    tele = &criar<TeleUniversal>(*this);
    guia = &criar<GuiaMissao>(*this);

    // Written out by hand and not in the order of making: `crime` is made late but stands first,
    // `barreira` comes after `tank`. A module that is only created above has no say in fights
    // until it is added here.
    na_luta = {crime,     &berserker,    tank,    barreira,    mago,      &bruxo,    &alquimista, &druida,
               &arqueiro, &sobrevivente, &ladino, furtividade, assassino, ultimates, &vibora,     passivas,
               apoio};

    barco->restaurar();  // who left at sea has it under him before anyone asks where he stands
    mundo->centro = pos;
    mundo->atualizar(true);
    // Comes last, since the ground around him must be there before it can be asked whether he
    // stands in a wall.
    cresceu_a_mata();
}

void Jogo::fazer_mundo(const std::string& cid, Vec2 pos, const std::string& dir) {
    mundo = &criar<Mundo>();
    // The world knows nothing of gathering and asks through these two hooks. The second reads
    // `coleta` when it is called, so that module has to exist by then.
    mundo->cortado = ColetaCliente::cortado;
    mundo->pode_cortar = [this](Prop& arvore) { return coleta->pode_cortar(arvore); };
    // The first scene is the open world itself: new things go straight into its own lists.
    cena_ = {.objetos = &mundo->objetos, .nomes = &mundo->nomes};
    jogador = &mundo->objetos.criar<Jogador>(cid);
    jogador->facing = jogador->ator->dir = dir;
    jogador->posicao = pos;
    camera = &criar<CameraJogo>(jogador);
    // The map counts in tiles, the camera in world units.
    camera->limites = Ret(0, 0, mundo->mapa.largura_tiles() * TILE, mundo->mapa.altura_tiles() * TILE);
    camera->posicao = pos;
    camera->tornar_atual();
    clima = &criar<Clima>(*mundo, jogador);
    // Needs the camera, which it may switch to another zoom.
    mostrar_como_escolhido();
    // Fires for changes of any setting; `mostrar_como_escolhido` compares with what it last
    // applied, so unrelated ones leave camera and colours alone.
    config().ao_mudar.ligar(No::vida(), [this] {
        aplicar_fps();
        mostrar_como_escolhido();
    });
}

// --- what every module may call ---

void Jogo::dizer(std::string texto) { dito.emitir({.texto = sem_teclas(std::move(texto))}); }

void Jogo::negar(std::string texto) { dito.emitir({.texto = sem_teclas(std::move(texto)), .nega = true}); }

void Jogo::anotar(std::string texto) { dito.emitir({.texto = sem_teclas(std::move(texto)), .so_log = true}); }

void Jogo::evento(std::string_view tipo, const Valor& d) { missoes->evento(tipo, d); }

// Also with somebody at his heels who has not struck yet.
bool Jogo::em_batalha() const {
    // Asked before these modules exist, the answer is no.
    if (!vida || !monstros) return false;
    // Whose skill tells both apart says how.
    const Valor regra = habilidades->de("teletransporte").sk["tele"];
    // The defaults, 10 tiles and 5000 ms, hold where the skill's table gives no value.
    const double cercado = JS::ou(regra["batalhaRaioM"], 10.0) * TILE;
    const Vec2 eu = jogador->centro();
    return !vida->em_paz(JS::ou(regra["batalhaMs"], 5000.0)) ||
           std::ranges::any_of(monstros->mobs, [=](const Alvo& m) {
               // Passive monsters never count, nor do those in a state other than 'c' or 'a',
               // however near they are.
               return m && !m->passivo() && (m->st == 'c' || m->st == 'a') && m->pos.distancia(eu) <= cercado;
           });
}

void Jogo::trocar_cena(Cena nova) {
    cena_ = std::move(nova);
    // World and other players get the new scene before the signal goes out, so that whoever
    // listens finds them already switched.
    mundo->cena_objetos = cena_.objetos, mundo->cena_nomes = cena_.nomes;
    outros->mapa_atual = cena_.mapa;
    cena_mudou.emitir();
}

Vec2 Jogo::no_mundo() const { return cena_.tipo == Cena::Tipo::Mundo ? jogador->posicao : cena_.volta; }

void Jogo::levar_heroi(Vec2 pe) {
    // Must come first: inside a building `posicao` belongs to the building's scene, and leaving it
    // later could overwrite the new place.
    if (cena_.tipo == Cena::Tipo::Predio) interacao->sair(true);
    // Without firm ground within 8 tiles he is put exactly where he was sent.
    jogador->posicao = mundo->terra_perto(pe, CHEGAR_A_TILES).value_or(pe);
    camera->posicao = jogador->posicao;
    mundo->centro = jogador->posicao;
    // Done at once and not left to the next frame, so that the ground is there when he arrives.
    mundo->atualizar(true);
}

void Jogo::cresceu_a_mata() {
    if (cena_.tipo != Cena::Tipo::Mundo || jogador->preso() || !no_muro(*jogador)) return;
    // Finding no edge is no failure: he stays, and `ao_quadro` goes on looking for a way out.
    if (const auto fora = mundo->beira_da_mata(jogador->centro())) jogador->posicao = *fora;
}

bool Jogo::interromper_coleta(std::string_view motivo) {
    // No early return: each kind of work is ended in turn, and `havia` gathers whether there was
    // one.
    bool havia = coleta->largar();
    if (jogador->trabalho->fazendo("fazenda")) {
        jogador->trabalho->parar(motivo == "dano" ? Trabalho::Fim::Ferido : Trabalho::Fim::Parado);
        havia = true;
    }
    // Only damage breaks a teleport, and it doesn't touch `havia`. Hurt during nothing but a
    // teleport, the hero gets no message from here and the caller gets false.
    if (motivo == "dano" && jogador->trabalho->fazendo("teleporte"))
        jogador->trabalho->parar(Trabalho::Fim::Ferido);
    if (pesca->pescando()) pesca->fim(), havia = true;
    if (havia && motivo == "dano") dizer("Coleta interrompida: você levou dano.");
    if (havia && motivo == "habilidade") dizer("Coleta interrompida: você usou uma habilidade.");
    return havia;
}

// Only what was set anew: the wheel may have moved the camera since.
void Jogo::mostrar_como_escolhido() {
    const Valor& s = config().s;
    // `exchange` stores the new value and hands back the old one, so comparing and remembering are
    // one step.
    if (const std::string zoom = s["zoomNivel"].texto(); std::exchange(zoom_, zoom) != zoom)
        camera->trocar(zoom);
    // Light mode is part of the comparison though it isn't passed on: switching it has to apply
    // the colours again. `cores_` starts out empty, so the first call applies them in any case.
    const std::tuple cores(s["colorPreset"].texto(), s["colorFx"].real(-1), modo_leve());
    if (std::exchange(cores_, cores) != cores)
        CoresVivas::aplicar(*this, std::get<0>(cores), std::get<1>(cores));
}

void Jogo::ao_quadro(double dt) {
    // Frames may come before `iniciar` has made these two.
    if (!mundo || !jogador) return;
    if (cena_.tipo == Cena::Tipo::Mundo && !jogador->preso()) sair_da_mata(*jogador, *mundo);
    // Indoors his position says nothing about the open world, so the world stays centred on the
    // point where he will come out.
    mundo->centro = cena_.tipo == Cena::Tipo::Predio ? cena_.volta : jogador->posicao;
    // Set to 0 indoors, or the cover of the last tree outside would cling to him.
    jogador->encoberto = cena_.tipo == Cena::Tipo::Predio ? 0 : mundo->heroi_encoberto;
    Letreiro::acalmar(*cena_.nomes, jogador->letreiro(), dt);
}

void Jogo::trocar_skin() {
    if (!jogador) return;
    const std::string cid = Ator::heroi_de(estado().character);
    // The drawing is exchanged only when the id differs, so calling this at every change from the
    // server costs little.
    if (!jogador->ator || jogador->ator->cid() != cid) jogador->trocar_desenho(cid);
}
