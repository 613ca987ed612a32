// VivoServidor keeps the server's copy of a character in step with the player's game.
//
// The game sends its whole record every few seconds: of that the server keeps its own word on things, money
// and all that only it may write, and grants experience up to an allowance. Each change to things or money
// comes by itself: it stands, or the answer tells the game what to go back to. A save that cannot be true
// ends the connection.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "motor/tempo/relogio.h"
#include "motor/tempo/vida.h"
#include "servidor/rede/conexao.h"

class Banco;
class Personagens;
class Seguranca;

class VivoServidor {
  public:
    // What the player's game reported lately.
    struct Estado {
        struct Pendente {
            std::string dados;
            bool admin = false;
            double desde = 0, em = 0;  // when it came, and when it is its turn
            void campos(auto&& f) { f("dados", dados), f("admin", admin), f("desde", desde), f("em", em); }
        };
        double aceito = 0, ultimo = 0;     // game time of the last save that was accepted, and taken up
        std::optional<Pendente> pendente;  // came too soon and waits for its turn
        Monotonico nivel_velho_ate;        // until then it may not know the level that he was given

        void campos(auto&& f) { f("estadoT", aceito), f("ultSave", ultimo), f("savePend", pendente); }
    };
    // How much may still be gained. Whoever could fill these up by leaving and coming back would print money.
    struct Ritmo {
        static constexpr bool DO_PERSONAGEM = true;
        // Fills by the minute, is drained by gains.
        struct Balde {
            double v = 0, t = 0;
            void campos(auto&& f) { f("v", v), f("t", t); }
        };
        std::unordered_map<std::string, Balde> baldes;
        void campos(auto&& f) { f("baldes", baldes); }
    };

    VivoServidor(Banco& banco, const Seguranca& seg, Personagens& pers)
        : banco_(banco), seg_(seg), pers_(pers) {}

    // Set in criacao.cpp; one that is missing is skipped.
    // The farms in a record that came from the player's game, as the server knows them.
    std::function<void(const Conexao::Ref&, const Valor& ch)> reconciliar_fazendas;
    // Into his ship, his cart, his vault: by the key of the record.
    std::function<bool(const Conexao::Ref&, std::string_view onde)> alcanca;
    std::function<void(const Conexao::Ref&)> mudou_mochila;  // his game reported things or money
    std::function<void(const Conexao::Ref&)> ao_estado;      // may complete the record before it is stored

    Valor dono(const Conexao::Ref& cx, const Valor& m);    // "pers:dono"
    Valor salvar(const Conexao::Ref& cx, const Valor& m);  // "pers:estado" and "salvar"

    // An administrator has changed his level: what his game tells before it has heard of that is no lie.
    void deu_nivel(const Conexao::Ref& cx);

    // Takes up the save that waits; null when there is none.
    Valor gravar_pendente(const Conexao::Ref& cx);
    // Everyone's turn comes once a second. Gives those whose save was refused.
    std::vector<Conexao::Ref> tick(std::span<const Conexao::Ref> no_mundo);

  private:
    bool guardar(const Conexao::Ref& cx, const Valor& antes, const Ritmo& ritmo);
    void conferir_ritmo(const Conexao::Ref& cx, const Valor& atual, const Valor& nova,
                        std::vector<std::string>& motivos);
    Valor estado_de(const Conexao::Ref& cx, std::string_view texto, bool admin);
    Valor estado(const Conexao::Ref& cx, const Valor& dita, bool admin);
    void anotar_perdidas(const Conexao::Ref& cx, const Valor& dita, const Valor& novo);
    std::vector<std::string> conferir(const Conexao::Ref& cx, const Valor& novo) const;
    void reconciliar_xp(const Conexao::Ref& cx, const Valor& novo, bool admin);

    Vida vida_;
    Banco& banco_;
    const Seguranca& seg_;
    Personagens& pers_;
    std::set<std::string> perdidas_;  // keys of saves that nobody keeps, each told once
};
