// Trocas is two players who stand together and exchange things and money. Both lay open what they give, and
// each change takes back both agreements; so nobody agrees to what he has not seen. When both have agreed to
// the same version, everything changes hands at once or nothing does.
#pragma once

#include <array>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class Trocas {
  public:
    explicit Trocas(Servidor& s) : s_(s) {}

    bool proibido(const Valor& item) const;  // may not change hands
    Valor estado(int64_t id) const;          // the trade as he sees it, or null
    Valor abrir(const Conexao::Ref& cx, const Valor& convite);
    void separar(int64_t a, int64_t b);  // ends their trade, if they have one

    void mudou_mochila(const Conexao::Ref& cx);
    void tick();  // each second: what he offers may be eaten, sold or stored by now
    void saiu(const Conexao::Ref& cx);
    void esquecer() { trocas_.clear(), de_quem_.clear(); }

    Valor pedir(const Conexao::Ref& cx, const Valor& m);
    Valor oferta(const Conexao::Ref& cx, const Valor& m);
    Valor confirmar(const Conexao::Ref& cx, const Valor& m);
    Valor cancelar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Trocas> TIPOS[] = {{"troca:pedir", &Trocas::pedir},
                                               {"troca:oferta", &Trocas::oferta},
                                               {"troca:confirmar", &Trocas::confirmar},
                                               {"troca:cancelar", &Trocas::cancelar}};

  private:
    struct Lado {
        int64_t id = 0;
        std::string nome;
        Valor itens = lista();  // [{slot, id, qtd, meta}]
        double bronze = 0;
        bool ok = false;  // agrees to the version as it stands
        Valor valor() const;
        bool vale(const Valor& ch) const;  // he still has all of it
        void aparar(const Valor& ch);      // … what is left of it
    };
    struct Troca {
        int64_t id = 0, ver = 1;
        std::array<Lado, 2> lados;  // first who asked
        Lado& lado(int64_t quem) { return lados[lados[0].id == quem ? 0 : 1]; }
    };

    Troca* troca(int64_t quem);
    void contar(const Troca& t, const std::string& aviso = "");
    void rever(Troca& t, const std::string& aviso);  // both have to agree anew
    void acabar(const Troca& t, const Valor& fim);
    Valor executar(Troca& t);
    bool gravar(const Troca& t, int64_t& numero, std::string& motivo);
    static std::string aplicar(const Valor& ch, const Lado& meu, const Lado& dele);

    Servidor& s_;
    std::map<int64_t, Troca> trocas_;
    std::unordered_map<int64_t, int64_t> de_quem_;  // character to trade
    int64_t ultima_ = 0;
};
