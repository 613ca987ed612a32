// Andamento is how far one hero has come in the season. The server holds it while he plays: an event must cost next to
// nothing. Rows hold what has been reached, paid or claimed at once, and all else a few seconds later.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Banco;
class Temporada;

struct Andamento {
    struct Missao {
        std::string tipo;  // of SorteioDoPasse::Vaga
        int64_t periodo = 0, lugar = 0;
        Valor def;  // as the table tells it
        double progresso = 0;
        Valor vistos;  // what was counted, where each thing counts once
        bool feita = false, mudou = false;
    };

    std::string temporada;
    int64_t dia = 0;
    bool ativa = false;  // the season ran when this was read
    int64_t nivel = 0, xp = 0, xp_total = 0, comprados = 0;
    int64_t extras = 0, extras_pagos = 0;  // levels beyond the last one
    bool premium = false;
    std::vector<Missao> missoes;  // today's and those of all weeks

    // Plain play is paid by the quarter of an hour in which he did enough.
    int64_t janela = 0, acoes = 0, blocos_hoje = 0;
    bool janela_paga = false, acoes_mudaram = false;

    // Makes his row and missions where they are missing.
    static Andamento ler(Banco& banco, int64_t quem, const Temporada& t);
    bool vale(const Temporada& t) const;  // false on the next day: to be read anew
    void contar_extras(const Temporada& t);  // what he has at the last level brings more of them
    void gravar(Banco& banco, int64_t quem);
    void gravar_nivel(Banco& banco, int64_t quem) const;

    // The missions that such an event may move on, all at once.
    const std::vector<size_t>& abertas_para(std::string_view evento) const;
    void arrumar();  // after a mission was done

    // By how much an event moves a mission of that rule on; 0: not at all.
    static double casa(const Valor& regra, const Valor& evento, const Valor& ch);

  private:
    std::map<std::string, std::vector<size_t>, std::less<>> por_evento_;
};

// What counts as plain play, and what it pays (`passe.xp`).
struct Atividade {
    double minutos = 15, acoes = 8, xp = 20, xp_por_dia = 100;
    void campos(auto&& f) {
        f.ou("atividadeMinutos", minutos), f.ou("atividadeAcoesBloco", acoes);
        f.ou("atividadeBloco", xp), f.ou("atividadeMaxDia", xp_por_dia);
    }
    static const Atividade& regras();
    int64_t janela(double quando) const;
    int64_t blocos_por_dia() const { return static_cast<int64_t>(xp_por_dia / xp); }
};
