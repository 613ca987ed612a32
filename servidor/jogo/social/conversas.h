// Conversas carries what players say: aloud, to everyone, to the guild, the party, one person, or in the room
// of a trial. Who is muted says nothing anywhere; who is in jail speaks in his trial alone.
#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class Conversas {
  public:
    explicit Conversas(Servidor& s) : s_(s) {}

    // The chat of a trial: members {persId, papel} with "reu", "juri", "juiz".
    void abrir_sala(const std::string& sala, const Valor& membros);
    void fechar_sala(const std::string& sala);
    bool entrar_na_sala(const std::string& sala, int64_t id, const std::string& papel);
    void sair_da_sala(int64_t id);
    Valor sala_de(int64_t id) const;  // its name, or null
    void esquecer() { salas_.clear(), sala_de_.clear(); }

    static Valor ultimas(const Conexao::Ref& cx, size_t quantas);  // [{t, canal, texto}], for an accusation

    Valor falar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Conversas> TIPOS[] = {{"chat", &Conversas::falar}};

  private:
    struct Linha {
        Valor aviso;
        std::vector<Conexao::Ref> ouvintes;
    };
    std::string mudo(const Conexao::Ref& cx);
    Valor em_voz_alta(const Conexao::Ref& cx, const Valor& m);
    // Who hears it; the refusal when nobody can.
    Valor destinar(const Conexao::Ref& cx, const std::string& canal, const Valor& m, Linha& linha);
    Valor com_nome_inteiro(const Valor& m);
    Valor a_um(const Conexao::Ref& cx, const Valor& m, Linha& linha);
    void juntar(Linha& linha, int64_t id) const;

    Servidor& s_;
    std::map<std::string, std::map<int64_t, std::string>> salas_;  // room: character and his role
    std::unordered_map<int64_t, std::string> sala_de_;
};
