// BarcoCliente is the hero's own ship: called to the water, boarded, sailed and sent home again. It floats in his
// own game; others see it while he sails (`estado_pos`). Its hold is in porao.cpp, its cannons and its end in
// canhao.cpp.
//
// The record `ship` is the server's. Where the ship lies is told by `barcoEstacionado` {x, y, desde, dentro}; it
// follows the ship while he sails, so that whoever leaves at sea comes back aboard.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/navio.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Bolinha;
class Jogo;
class MiraNoChao;

class BarcoCliente : public No {
  public:
    explicit BarcoCliente(Jogo& jogo) : jogo_(jogo) { nome = "Barco"; }

    // --- on the water ---
    bool dentro = false;  // he stands at its point then: `jogador->posicao` is enough
    bool perto() const;
    void entrar();
    bool sair();                       // ashore; false: no ground near
    void largar();                     // off it, wherever it floats
    void deixar_esperando();           // the same, into a dungeon: he will come back aboard
    bool dele() const { return dentro || na_porta(); }  // he sails it, or it waits for him
    void esperar();  // off it, and called away: also whose line breaks meanwhile comes back aboard
    void voltar_a(Vec2 ponto);         // it comes there, and he boards
    std::optional<Vec2> onde() const;  // nothing while it does not float
    double extra() const;              // half its hull in px: added to every reach to it
    bool afunda() const { return dentro && !navio_; }  // under him, just now
    Valor navio() const;               // his ship with all its gear; null

    // --- through portals ---
    void invocar(std::string item);  // one that lies at home
    void evocar();                   // the one that is out, back to the water
    void retirar();                  // from aboard: ashore first, or it refuses; out of reach its cargo is lost
    void estrear(Vec2 ponto, const std::string& item);  // fresh from where it was built: he is aboard
    void restaurar();  // as he left it

    // --- hold and gear ---
    bool porao_perto() const;
    bool peixe_perto() const;
    std::string porao_guardar(int lugar);  // "", or why not
    std::string porao_pegar(int lugar);
    std::string peixe_guardar(int lugar);  // speaks for itself
    void peixe_pegar(int lugar);  // and so does this
    static bool carregado();      // then it never goes home by itself
    double peixe_cap() const;
    double porao_livre() const;
    std::string reparar(const std::string& item);

    // --- at his post: "leme", "canhao", "radar" or "conves" ---
    void posto(std::string qual);
    void por_posto(std::string qual);  // as the server says
    void mirar();                      // the crew too
    bool largar_mira();                // false: nobody was aiming
    Valor modo() const;                // what the bar shows while he is aboard; null ashore
    Valor estado_pos() const;          // for the presence

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    struct Centro {
        Vec2 onde;
        double frente = 0;
    };
    // What is left of the hull, under the captain's name.
    struct Casco : Visual {
        Casco() { firme = true; }
        double cheio = 1;
        void desenhar(Pintor& p) override;
        std::optional<Ret> moldura() const override { return Ret(-27, -4, 54, 8); }
    };

    std::optional<Vec2> agua_perto(Vec2 ponto, std::string_view tipo, int tiles) const;
    void criar_em(Vec2 ponto, const std::string& item);
    void subir(bool de_novo = false);
    void desprender();
    void estacionar();
    void navegar(double dt);
    Vec2 entre_os_navios(Vec2 vel, double rapidez) const;
    bool flutua(Vec2 ponto) const;
    void dica();
    Tarefa<void> fazer_invocar(std::string item);
    Tarefa<void> chamar();
    Tarefa<void> fazer_retirar(bool calado, bool perder = false);
    void avisar_garagem();
    bool na_porta() const;  // of a dungeon that he is in
    Tarefa<void> enviar();
    Tarefa<void> usar_kit(std::string item);
    Tarefa<void> ir_ao_posto(std::string qual);

    std::optional<Centro> centro() const;
    Tarefa<void> disparar(Vec2 ponto);
    void voar(Vec2 de, Vec2 ate, bool agua);
    void ver_tiro(const Valor& d);
    void dano(const Valor& d);
    Tarefa<void> afundar();
    void afundou_outro(const Valor& d);

    Jogo& jogo_;
    Ref<Navio> navio_;
    std::string dir_ = "S", posto_ = "leme";
    bool anda_ = false, evocando_ = false, atirando_ = false;
    double gravar_em_ = 0, ranger_em_ = 0;
    Monotonico canhao_pronto_;
    Jogador::Amarra amarra_;
    Ref<Casco> casco_;
    Ref<Bolinha> bolinha_;
    Ref<MiraNoChao> mira_;
};
