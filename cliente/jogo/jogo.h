// Jogo is the game once a hero stands in the world: it makes every module of play and owns them all. They
// reach each other through its members.
//
//   auto& jogo = palco().raiz().criar<Jogo>();
//   jogo.jid = "p17";
//   jogo.iniciar(Ator::heroi_de(ficha), {320, 645}, "down");
//   jogo.jogador->nome = "Lia";
//   jogo.criar<Hud>(jogo);                  // the last child; it calls por_hud
//
// The order in which `iniciar` makes the modules is a rule of the game: in that order they get their frames
// and stand in every list of hooks, so that, for one, the party's protection is the last to reduce a blow.
// A new module is one member here and one line there. A member is null until its turn has come.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "cliente/base/cena.h"
#include "motor/palco/visual.h"
#include "motor/tempo/tarefa.h"

class ApoioGrupo;
class Assassino;
class BarcoCliente;
class Barreira;
class BuffsJogo;
class CameraJogo;
class ChaoCliente;
class ChefeCliente;
class Clima;
class ColetaCliente;
class CombateCliente;
class Companheiro;
class CrimeCliente;
class EfeitosOutros;
class EscuridaoCliente;
class EsgotoCliente;
class EventosCliente;
class FazendasCliente;
class Furtividade;
class GuiaMissao;
class HabilidadesCliente;
class Hud;
class Interacao;
class Jogador;
class Kit;
class Mago;
class MasmorrasCliente;
class MissoesCliente;
class MonstrosCliente;
class Mundo;
class NaLuta;
class NavalCliente;
class NetJogo;
class ObrasCliente;
class Outros;
class PassivasJogo;
class PescaCliente;
class PetGuilda;
class PetSeguir;
class PetsOutros;
class PvpCliente;
class Tank;
class TeleUniversal;
class UltimatesCliente;
class VeiculosCliente;
class VidaCliente;

// A line of the player's log; when it says no it is red, and stands across the screen too.
struct Dito {
    std::string texto;
    bool nega = false;
    bool so_log = false;
};

class Jogo : public Visual {
  public:
    NetJogo* net = nullptr;
    MissoesCliente* missoes = nullptr;
    Interacao* interacao = nullptr;
    ColetaCliente* coleta = nullptr;
    PescaCliente* pesca = nullptr;
    FazendasCliente* fazendas = nullptr;
    ObrasCliente* obras = nullptr;
    VeiculosCliente* veiculos = nullptr;
    BarcoCliente* barco = nullptr;
    Mundo* mundo = nullptr;
    Jogador* jogador = nullptr;
    CameraJogo* camera = nullptr;
    Clima* clima = nullptr;
    Outros* outros = nullptr;
    MonstrosCliente* monstros = nullptr;
    VidaCliente* vida = nullptr;
    CombateCliente* combate = nullptr;
    BuffsJogo* buffs = nullptr;
    HabilidadesCliente* habilidades = nullptr;
    Barreira* barreira = nullptr;
    Furtividade* furtividade = nullptr;
    PetSeguir* pet_seguir = nullptr;
    UltimatesCliente* ultimates = nullptr;
    PassivasJogo* passivas = nullptr;
    ChaoCliente* chao = nullptr;
    MasmorrasCliente* masmorras = nullptr;
    ChefeCliente* chefe = nullptr;
    NavalCliente* naval = nullptr;
    EsgotoCliente* esgoto = nullptr;
    EscuridaoCliente* escuridao = nullptr;
    EventosCliente* eventos = nullptr;
    ApoioGrupo* apoio = nullptr;
    PvpCliente* pvp = nullptr;
    PetGuilda* pet_guilda = nullptr;
    CrimeCliente* crime = nullptr;
    EfeitosOutros* fx_outros = nullptr;
    PetsOutros* pets_outros = nullptr;
    TeleUniversal* tele = nullptr;
    GuiaMissao* guia = nullptr;

    // Who has a say in the hero's fights, in their order. `iniciar` writes it down once.
    std::vector<NaLuta*> na_luta;
    // What the classes can do: the first that knows a skill casts it (`Kit::usar`).
    std::vector<Kit*> kits;
    Tank* tank = nullptr;                    // charges for a passive; takes over what allies suffer
    Mago* mago = nullptr;                    // illusions, which passives count and make
    Assassino* assassino = nullptr;          // leaps to a selected ally
    std::vector<Companheiro*> companheiros;  // who fights at the hero's side now

    std::string jid;  // this character among the players in the world: "p" and its number

    // Builds everything and mounts the world around `pos`, the hero's feet. Jogo has its place in the tree.
    void iniciar(const std::string& cid, Vec2 pos, const std::string& dir = "down");

    // --- what every module may call ---

    // The two ways to tell the player something: what has happened, and why something cannot be.
    void dizer(std::string texto);
    void negar(std::string texto);
    // Only into the log, for what a card or large letters tell already.
    void anotar(std::string texto);
    Sinal<const Dito&> dito;  // what they said
    // The player has done it: quests and statistics hear of it.
    void evento(std::string_view tipo, const Valor& d = dic());
    bool em_batalha() const;

    const Cena& cena() const { return cena_; }  // where things are put now
    void trocar_cena(Cena nova);
    Sinal<> cena_mudou;     // bring your figures over, or drop them
    Vec2 no_mundo() const;  // his point in the open world; from inside, where he will come out
    // Out of a building first; there, with camera and ground; beside water and walls.
    void levar_heroi(Vec2 pe);
    void cresceu_a_mata();  // perhaps around him
    // Out of everything that holds or carries him (soltar.cpp). Only death or a trial may still hold him
    // then.
    Tarefa<void> soltar_heroi();
    // Work of hands and fishing end; false when there was none. "dano", "habilidade" or "".
    bool interromper_coleta(std::string_view motivo);

    // Null before there is one.
    Hud* hud() const { return hud_.get(); }
    void por_hud(Ref<Hud> hud) { hud_ = std::move(hud); }

    // The hero's looks follow its class, level and skin.
    void trocar_skin();

    // The setting for weak phones.
    static bool modo_leve();
    // Sets how many frames a second are drawn at most; again whenever light mode is switched.
    static void aplicar_fps();

    void ao_quadro(double dt) override;

  private:
    // How near the world is seen and how strong its colours are, as the player has set it.
    void mostrar_como_escolhido();

    void fazer_mundo(const std::string& cid, Vec2 pos, const std::string& dir);

    Ref<Hud> hud_;
    Cena cena_;
    std::string zoom_;
    std::optional<std::tuple<std::string, double, bool>> cores_;
};
