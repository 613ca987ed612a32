// PasseServidor is the season: what heroes do brings them from level to level, and each level has a prize on the free
// track and one on the premium track. Rows belong to a hero and a season, diamonds to his account.
//
// Everything that a hero does comes here (`ao_evento`), so it is counted in memory: see Andamento.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "servidor/jogo/passe/andamento.h"
#include "servidor/jogo/passe/passe_admin.h"
#include "servidor/jogo/passe/premios_do_passe.h"
#include "servidor/rede/rotas.h"

class Servidor;

class PasseServidor {
  public:
    explicit PasseServidor(Servidor& s) : s_(s), premios_(s), admin_(s) {}
    ~PasseServidor() { esquecer(); }

    // inside a change of that character
    void ao_evento(int64_t id, const Valor& ch, const Valor& d);
    bool tem_beneficio(int64_t id, const std::string& bonus);  // claimed this season

    void tick();                // each second: some of what was counted is stored
    void esquecer();            // tables were published
    void esquecer(int64_t id);  // his rows are about to be changed
    void trocaram_jogadores() { andamentos_.clear(); }

    Andamento& andamento(int64_t id);  // good until anything else is done here
    void anotar(int64_t id, const std::string& tipo, double xp, const std::string& detalhe);

    static Barrado ligado(const Conexao::Ref&, const Valor&, const std::string&);  // a guard
    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor resgatar(const Conexao::Ref& cx, const Valor& m);
    Valor resgatar_tudo(const Conexao::Ref& cx, const Valor& m);
    Valor premium(const Conexao::Ref& cx, const Valor& m);
    Valor comprar_nivel(const Conexao::Ref& cx, const Valor& m);

    static constexpr Pedido<PasseServidor> TIPOS[] = {{"passe:ver", &PasseServidor::ver},
                                                      {"passe:resgatar", &PasseServidor::resgatar},
                                                      {"passe:resgatarTudo", &PasseServidor::resgatar_tudo},
                                                      {"passe:premium", &PasseServidor::premium},
                                                      {"passe:comprarNivel", &PasseServidor::comprar_nivel}};

  private:
    void contar_atividade(int64_t id, const Valor& ch);
    void avancar(int64_t id, const Valor& ch, const Valor& d);
    void concluir(int64_t id, const Valor& ch, size_t missao);
    void dar_xp(int64_t id, const Valor& ch, double n, const std::string& motivo);
    double pagar_extras(int64_t id, const Valor& ch);
    Andamento* lembrado(int64_t id);  // null when nothing is known of him
    void lembrar(int64_t id);         // what is changed now comes back when the change is undone
    void avisar(int64_t id, const char* tipo, const Valor& d);

    Valor dar(const Conexao::Ref& cx, const std::vector<PremiosDoPasse::Lugar>& pedidos);
    Valor vender(const Conexao::Ref& cx, int64_t preco, const char* tipo, int64_t niveis,
                 const std::function<bool()>& linhas);
    Valor estado(const Conexao::Ref& cx);
    Valor missoes(const Andamento& a) const;

    Servidor& s_;
    PremiosDoPasse premios_;
    PasseAdmin admin_;
    std::unordered_map<int64_t, Andamento> andamentos_;
    int64_t vez_ = 0;  // of `tick`
};
