// Juri leads the trials. Whoever is in the queue is called; one of those who come is drawn as judge. They talk, the
// jurors vote, the accused may offer the judge something, and the judge decides. Whoever says nothing lets his time
// run out: a trial always ends.
//
// Trials live in memory. A restart ends them, and the accused, who is still marked, is tried when he falls again.
// Who leaves keeps his part in the trial, and finds his place again when he comes back.
#pragma once

#include <map>
#include <string>

#include "servidor/jogo/justica/fila_de_jurados.h"
#include "servidor/jogo/justica/julgamento.h"

class Juri {
  public:
    explicit Juri(Servidor& s) : fila(s), s_(s) {}

    FilaDeJurados fila;

    // `cidade`: where he is set free again; "" when nobody knows.
    void iniciar(const Conexao::Ref& reu, const std::string& cidade);
    // The running one with him as accused or member; null.
    const Julgamento* de(int64_t id) const;

    void entrou(const Conexao::Ref& cx);
    void saiu(const Conexao::Ref& cx);
    void tick();  // each second
    void esquecer();

    Valor estado(const Conexao::Ref& cx, const Valor& m);
    Valor responder(const Conexao::Ref& cx, const Valor& m);
    Valor votar(const Conexao::Ref& cx, const Valor& m);
    Valor oferecer(const Conexao::Ref& cx, const Valor& m);
    Valor responder_suborno(const Conexao::Ref& cx, const Valor& m);
    Valor decidir(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Juri> TIPOS[] = {{"juri:estado", &Juri::estado},
                                             {"juri:responder", &Juri::responder},
                                             {"juri:votar", &Juri::votar},
                                             {"juri:oferecer", &Juri::oferecer},
                                             {"juri:suborno", &Juri::responder_suborno},
                                             {"juri:decidir", &Juri::decidir}};

  private:
    using Fase = Julgamento::Fase;
    Julgamento* em_fase(int64_t quem, Fase fase);  // his trial, when it stands there
    std::vector<Conexao::Ref> participantes(const Julgamento& j) const;
    void contar(const Julgamento& j, const Valor& mais = dic());  // all in it are told how it stands
    void passar(Julgamento& j, Fase fase);

    // --- its course ---
    void convocar(Julgamento& j, int64_t menos = 0);  // as many as are missing; not `menos`, who is leaving
    void comecar(Julgamento& j);
    void apurar(Julgamento& j);
    void tempo_esgotado(Julgamento& j);
    void terminar(Julgamento& j, bool culpado, double pena_min);
    void chamar(const Conexao::Ref& cx) const;
    void sentenciar(const Julgamento& j, double preso_ate);
    void pagar(Julgamento& j);
    void arquivar(const Julgamento& j);

    // --- the bribe (suborno.cpp) ---
    std::string entregar(const Julgamento& j);  // "", or why nothing has changed hands

    Servidor& s_;
    std::map<int64_t, Julgamento> julgamentos_;
    int64_t ultimo_ = 0;
};
