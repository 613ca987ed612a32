// Conexao is the server's record of one player's line: who is there, which character is open, and what each
// module remembers about it. All modules share it by `Conexao::Ref`.
//
// The members below are what several modules read. Everything else belongs to one module, which keeps it in a
// struct of its own and fetches it by type:
//
//   struct EstadoDeVida { double hp = 0, mana = 0; bool morto = false; };
//   auto& vida = cx->estado<EstadoDeVida>();          // made at the first use
//   if (const auto* v = cx->estado_ou_nada<EstadoDeVida>()) …
//
// Such a state ends when the character leaves. One that must outlast that says so in the struct:
//
//   static constexpr bool DO_PERSONAGEM = true;  // still there when the character comes back,
//                                                // on whatever line: for all that somebody could
//                                                // shake off by leaving
//   static constexpr bool DA_CONEXAO = true;     // belongs to the line, whoever plays on it
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "motor/valores/valor.h"

struct Conexao {
    using Ref = std::shared_ptr<Conexao>;

    // The account that logged in.
    struct Conta {
        int64_t id = 0;  // 0 only for the test adapter, which has no row
        std::string email;
        bool convidado = false;
        bool admin = false;
        bool ordena = false;  // on a test server: gives an administrator's orders, and is judged as a player

        void campos(auto&& f) {
            f("id", id), f("email", email), f("convidado", convidado), f("admin", admin);
        }
        Valor valor() const {
            return dic({{"id", id ? Valor(id) : Valor()},
                        {"email", email.empty() ? Valor() : Valor(email)},
                        {"convidado", convidado},
                        {"admin", admin}});
        }
    };
    // The open character, as its row in the database tells.
    struct Pers {
        int64_t id = 0;
        std::string nome, classe;
        int64_t nivel = 1;
        std::string faccao;  // empty before a side was chosen
        int64_t atualizado = 0;

        void campos(auto&& f) {
            f("id", id), f("nome", nome), f("classe", classe), f("nivel", nivel), f("faccao", faccao);
            f("atualizado", atualizado);
        }
        Valor valor() const {
            return dic({{"id", id},
                        {"nome", nome},
                        {"classe", classe},
                        {"nivel", nivel},
                        {"faccao", faccao.empty() ? Valor() : Valor(faccao)},
                        {"atualizado", atualizado}});
        }
    };

    int64_t id = 0;         // above 0 on the game port, below 0 on the panel port
    std::string ip;         // the player's address, as a proxy on this machine may have named it
    std::string ip_direto;  // the address at the other end of the socket
    bool painel = false;
    bool fechando = false;         // whatever still arrives is ignored
    bool adaptador_teste = false;  // a test drives this line; the cap for its address leaves it out

    std::optional<Conta> conta;
    std::string token;  // of the login, to resume it later
    std::optional<Pers> pers;
    Valor ch;  // the live character record (`Ficha`); null until it is in the world. Read it; `Mexer` writes
    // The same to be written at once, for what changes with every blow and comes back if a crash loses it:
    // life, mana, cooldowns, the guild's pet. The room tells the player; it is stored with the next change.
    // Never inside a change of `Mexer`, which works on a copy.
    const Valor& sinais() const { return ch; }

    // What the rules of the game ask: he may do what he likes.
    bool admin() const { return conta && conta->admin; }
    // What orders ask ("admin:…", "teste:…"), and who wants to know whether a person plays.
    bool manda() const { return conta && (conta->admin || conta->ordena); }
    // For database columns that are null without an account.
    Valor conta_id() const { return conta && conta->id ? Valor(conta->id) : Valor(); }
    int64_t pers_id() const { return pers ? pers->id : 0; }

    template <class T>
    T& estado() {
        const size_t n = numero_de<T>();
        if (n >= achados_.size() || !achados_[n]) guardar(n, {std::make_shared<T>(), dono_de<T>()});
        return *static_cast<T*>(achados_[n]);
    }
    template <class T>
    T* estado_ou_nada() const {
        const size_t n = numero_de<T>();
        return n < achados_.size() ? static_cast<T*>(achados_[n]) : nullptr;
    }
    template <class T>
    void largar_estado() {
        guardar(numero_de<T>(), {});
    }
    // When the character has left: the next one starts afresh.
    void largar_personagem() {
        pers.reset();
        ch = {};
        for (size_t n = 0; n < estados_.size(); ++n)
            if (estados_[n].dono != Dono::CONEXAO) guardar(n, {});
    }
    // What modules remember about the character, to be given back when it returns (`Entrada`).
    using Lembrancas = std::vector<std::pair<size_t, std::shared_ptr<void>>>;
    Lembrancas lembrancas() const {
        Lembrancas r;
        for (size_t n = 0; n < estados_.size(); ++n)
            if (estados_[n].dono == Dono::PERSONAGEM) r.emplace_back(n, estados_[n].estado);
        return r;
    }
    void lembrar(const Lembrancas& lembrancas) {
        for (const auto& [n, estado] : lembrancas) guardar(n, {estado, Dono::PERSONAGEM});
    }

  private:
    enum class Dono : uint8_t { VISITA, PERSONAGEM, CONEXAO };
    struct Lugar {
        std::shared_ptr<void> estado;
        Dono dono = Dono::VISITA;  // with whom it ends
    };
    static size_t proximo_numero() {
        static size_t n = 0;
        return n++;
    }
    template <class T>
    static size_t numero_de() {
        static const size_t n = proximo_numero();
        return n;
    }
    template <class T>
    static constexpr Dono dono_de() {
        if constexpr (requires { T::DA_CONEXAO; })
            return Dono::CONEXAO;
        else if constexpr (requires { T::DO_PERSONAGEM; })
            return Dono::PERSONAGEM;
        else
            return Dono::VISITA;
    }
    void guardar(size_t n, Lugar lugar) {
        if (n >= estados_.size()) estados_.resize(n + 1), achados_.resize(n + 1);
        achados_[n] = lugar.estado.get();
        std::swap(estados_[n], lugar);  // the old one goes last: it may ask for others
    }

    std::vector<Lugar> estados_;
    // The same, close together: rooms ask thousands of connections for them, many times a second.
    std::vector<void*> achados_;
};
