// Som is everything that the player hears. Whoever calls it says what happened, never which file to play: the
// table `audio` turns a sound's name into files, volume and pitch, and a place into its music.
//
//   som().efeito("ui_click");
//   som().evento("q:matar", dic({{"alvo", "lobo"}}));
//   som().lugar({.cena = "mundo", .regiao = "vale", .mar = navegando});   // music follows by itself
//   som().clima("chuva");
//
// Effects share twelve voices. One track of music plays at a time and changes at leisure, so that a walk
// along a border does not tear it to pieces. Each kind has its bus, whose volume the player sets.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/audio.h"
#include "motor/palco/transicao.h"

// Where the player is, as far as music cares.
struct LugarDoSom {
    std::string cena = "mundo";  // or "titulo", "interior", "masmorra"
    std::string masmorra = {}, regiao = {}, bioma = {}, cidade = {};
    bool mar = false, fazenda = false, chefe = false;
    double escuro = 0;
};

class Som : public No {
  public:
    void efeito(std::string_view id);
    void evento(std::string_view chave, const Valor& d = dic());
    void passo(std::string_view lugar);
    void voz(std::string_view familia, bool morte = false);  // of a monster

    // --- music ---
    void lugar(const LugarDoSom& i);
    void chefe(bool ligado);  // its music holds everywhere until the fight is over
    void tocar_previa(std::string_view id);
    void retoma();  // from the preview back to the place's music

    void clima(std::string_view tipo);  // "" for none
    void volumes();                     // takes over what the player has set

    std::string resolve(std::string_view id) const;
    std::string musica_do_lugar(const LugarDoSom& i) const;

    LugarDoSom lugar_atual;
    bool previa = false;

    // What was asked for last, and what came of it: "arquivo", "musica", "sem som", "sem arquivo", "na fila",
    // "falhou".
    struct Registro {
        int64_t t;
        std::string id, som, como;
    };
    std::deque<Registro> log;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Tocado {
        Monotonico quando{-1000};
        int64_t arquivo = -1;
    };

    void anotar(std::string_view id, std::string_view som, const char* como);
    Voz& voz_livre();
    int64_t escolher_arquivo(int64_t quantos, int64_t ultimo) const;

    void pedir_musica(const std::string& id);
    void comecar_musica(const std::string& id);
    void soar_musica(const std::string& id, const Gravacao& g);
    void sumir_musica(double segundos);
    void musica_acabou();
    void comecar_clima();
    void trovejar(double dt);
    // One fade at a time for each player; the new one takes over where the old one stands.
    static Transicao& mover(std::optional<Transicao>& qual, Voz& v);

    static constexpr int VOZES = 12;
    std::array<Voz*, VOZES> vozes_{};
    Voz *musica_ = nullptr, *tempo_ = nullptr;
    std::optional<Transicao> movendo_musica_, movendo_tempo_;

    std::map<std::string, Tocado, std::less<>> tocados_;
    Monotonico aviso_livre_;

    std::string tocando_, querida_;  // tracks
    bool sumindo_ = false;           // the track that plays is on its way out
    std::optional<Monotonico> musica_desde_;
    int troca_ = 0;  // timer of the next change
    LugarDoSom relatado_;
    bool chefe_ = false;

    std::string clima_;
    double trovao_ms_ = 0;
};

// The client's one; it comes with the stage.
Som& som();
