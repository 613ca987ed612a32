// Tentativas counts what was tried lately: logins, new accounts, guest entries. Who tries something takes a
// place first. What must not count in the end (a new account that was refused) gives it back by itself.
//
//   Tentativas::Vaga vaga = tentativas.pegar("c:" + rede_de(cx->ip), 6, HORA);
//   if (!vaga) co_return recusa(…);
//   …                                  // leaves early: the place is free again
//   vaga.ficar();
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "motor/tempo/relogio.h"
#include "motor/valores/dispersao.h"

// An address as attempts are counted: whoever has one of IPv6 has 2^64 of them, so their network counts.
std::string rede_de(const std::string& ip);

class Tentativas {
    struct Lista {
        std::unordered_map<std::string, std::vector<Monotonico>, Dispersao> feitas;
        size_t limpar_em = 1024;
    };

  public:
    class Vaga {
      public:
        Vaga() = default;
        Vaga(Vaga&&) = default;
        Vaga& operator=(Vaga&& o) noexcept {
            std::swap(lista_, o.lista_), std::swap(chave_, o.chave_), std::swap(t_, o.t_);
            return *this;
        }
        ~Vaga();
        explicit operator bool() const { return !lista_.expired(); }
        void ficar() { lista_.reset(); }

      private:
        friend class Tentativas;
        Vaga(std::weak_ptr<Lista> lista, std::string chave, Monotonico t)
            : lista_(std::move(lista)), chave_(std::move(chave)), t_(t) {}
        std::weak_ptr<Lista> lista_;
        std::string chave_;
        Monotonico t_;
    };

    // Nothing when `maximo` places were taken in the last `janela_ms`.
    Vaga pegar(const std::string& chave, double maximo, double janela_ms);
    // The same for what counts whatever comes of it. A refused attempt is not counted.
    bool permitido(const std::string& chave, double maximo, double janela_ms);

  private:
    void esquecer_velhas();
    std::shared_ptr<Lista> lista_ = std::make_shared<Lista>();
};
