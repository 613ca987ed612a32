// BauDaGuilda is the two chests that members of a guild share: one in town, one on the guild's farm. Each
// keeps a log of who put in and who took out, and by that log everything finds its way back when the guild
// ends.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class BauDaGuilda {
  public:
    explicit BauDaGuilda(Servidor& s) : s_(s) {}

    enum class Qual { CIDADE, FAZENDA };
    Valor ler(int64_t guilda, Qual qual);       // its places
    Valor registro(int64_t guilda, Qual qual);  // the last lines of its log, the newest first

    // To whom what lies in both chests belongs: who put it in, else (and for who was deleted) the leader. In the order
    // of their first share.
    struct Parte {
        int64_t de_quem = 0;
        Valor coisas = lista();  // [{id, qty, meta?}]
    };
    using Partes = std::vector<Parte>;
    Partes repartir(int64_t guilda, int64_t lider);

    Valor guardar(const Conexao::Ref& cx, const Valor& m);
    Valor retirar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<BauDaGuilda> TIPOS[] = {{"guilda:bauGuardar", &BauDaGuilda::guardar},
                                                    {"guilda:bauRetirar", &BauDaGuilda::retirar}};

  private:
    bool gravar(int64_t guilda, Qual qual, const Valor& lugares);
    bool anotar(const Conexao::Ref& cx, int64_t guilda, Qual qual, const char* acao, const Valor& item,
                double qtd);
    void avisar(int64_t guilda, Qual qual);
    void repartir(int64_t guilda, int64_t lider, Qual qual, Partes& partes);

    Servidor& s_;
};
