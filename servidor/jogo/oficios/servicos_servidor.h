// ServicosServidor is behind the counters of people. Each trade is a class of its own, with a list of what it
// serves; this is the frame that they share: is he alive, does this shop do that, and one change of his record
// for all that comes of it.
//
//   class BalcaoServidor {
//     public:
//       explicit BalcaoServidor(Servidor& s) : s_(s) {}
//       Valor dinheiro(const Atendimento& a);                     // fields of the answer, or recusa("why not")
//       static constexpr Servico<BalcaoServidor> TIPOS[] = {{"npc:dinheiro", &BalcaoServidor::dinheiro, "bank"}, …};
//
// `evento` in the answer is counted (ProgressoServidor::fazer). What must wait until all is stored goes into
// `banco.depois_de_gravar`. Who stands too far away never comes here: pedidos.cpp.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "servidor/jogo/oficios/balcao_servidor.h"
#include "servidor/jogo/oficios/melhoria.h"
#include "servidor/jogo/oficios/pacotes_servidor.h"
#include "servidor/jogo/oficios/producao.h"
#include "servidor/jogo/oficios/viagens.h"
#include "servidor/rede/rotas.h"

class ServicosServidor {
  public:
    explicit ServicosServidor(Servidor& s)
        : balcao(s), viagens(s), producao(s), melhoria(s), pacotes(s), s_(s) {}

    void registrar(Rotas& rotas, const std::vector<Guarda>& guardas);

    BalcaoServidor balcao;
    Viagens viagens;
    Producao producao;
    Melhoria melhoria;
    PacotesServidor pacotes;

  private:
    template <class M>
    void servir(Rotas& rotas, M& quem, const std::vector<Guarda>& guardas);
    Valor atender(const Conexao::Ref& cx, const Valor& m, std::string_view tipo, const char* exige,
                  const std::function<Valor(const Atendimento&)>& servir);

    Servidor& s_;
};
