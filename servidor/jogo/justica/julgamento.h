// Julgamento is one trial while it runs: who sits in it, how far it is, and what has been said. `Juri` leads it.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

struct Julgamento {
    enum class Fase : uint8_t { Convocando, Conversa, Voto, Oferta, Suborno, Decide, Fim };
    struct Membro {
        int64_t id = 0;
        std::string nome, rede;  // from where he came
        bool juiz = false;
        std::optional<bool> voto = {};  // guilty?
        double recebe = 0;              // at the end
    };
    struct Suborno {
        double bronze = 0;
        Valor itens;  // [{slot, id, qtd, meta}]
        std::optional<bool> aceito = {};
    };

    int64_t id = 0, reu = 0;
    std::string reu_nome, cidade;           // the town where a guilty one is set free; "" when unknown
    std::vector<Membro> membros;            // in the order in which they said yes
    std::set<int64_t> convites, recusados;  // asked, and not to be asked again
    Fase fase = Fase::Convocando;
    double fim = 0;  // of this phase, in game time
    bool contado = false, empate = false;
    std::optional<bool> culpado = {};
    double pena_min = 0;
    std::optional<Suborno> suborno = {};
    Valor ata = lista();  // [{tag, txt}]

    std::string sala() const { return "j" + std::to_string(id); }  // of its chat
    Membro* membro(int64_t quem);
    const Membro* juiz() const;
    double recebe(int64_t quem) const;           // for his part in it
    std::string_view papel(int64_t quem) const;  // "reu", "juiz", "juri"; "" of who has no part in it
    int64_t votos(std::optional<bool> quais = {}) const;  // how many were cast; for that alone
    void anotar(const std::string& texto);
    Valor publico() const;  // as everybody in it may read it
};
