// GuildaEvoServidor grows guilds. What members do anyway (hunt, gather, craft) and what they give by hand are
// contributions: experience for the guild, coins for themselves. Levels bring places and points for talents;
// talents, a raised banner and old renown are bonuses that every member carries.
//
// A guild's row, as `ler` gives it, holds `talentos` ({id: grade}), `estandarte` and `pedidos` as values.
//
// Its sources: guilda_evo_servidor (points and bonuses), guilda_evo_pedidos (what players ask).
#pragma once

#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class GuildaEvoServidor {
  public:
    explicit GuildaEvoServidor(Servidor& s) : s_(s) {}

    void evento(int64_t id, const Valor& d);  // he did something; inside the change of his record
    int vagas(int64_t guilda);
    int bau_espacos(int64_t guilda);
    std::string cor(int64_t guilda);                // of its name
    Valor info(int64_t guilda, int64_t id = 0);     // for the window, with his own part
    Valor proprio(int64_t guilda, int64_t id);      // that part alone
    void aplicar(int64_t id, bool sempre = false);  // writes his bonuses anew; pushes them when changed
    // Who leads has been away for too long, or was deleted. True: the leadership has passed on this moment.
    bool lider_inativo(int64_t guilda);

    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor talento(const Conexao::Ref& cx, const Valor& m);
    Valor trocar_talentos(const Conexao::Ref& cx, const Valor& m);
    Valor doar(const Conexao::Ref& cx, const Valor& m);
    Valor entregar(const Conexao::Ref& cx, const Valor& m);
    Valor estandarte(const Conexao::Ref& cx, const Valor& m);
    Valor comprar(const Conexao::Ref& cx, const Valor& m);
    Valor ranking(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<GuildaEvoServidor> TIPOS[] = {
        {"guilda:evo", &GuildaEvoServidor::ver},
        {"guilda:talento", &GuildaEvoServidor::talento},
        {"guilda:talentosTrocar", &GuildaEvoServidor::trocar_talentos},
        {"guilda:doar", &GuildaEvoServidor::doar},
        {"guilda:pedido", &GuildaEvoServidor::entregar},
        {"guilda:estandarte", &GuildaEvoServidor::estandarte},
        {"guilda:lojaComprar", &GuildaEvoServidor::comprar},
        {"guilda:ranking", &GuildaEvoServidor::ranking}};

  private:
    Valor ler(int64_t guilda);
    Valor contribuicao(int64_t id, int64_t guilda);  // his row, of today and of this guild
    // Gives the points that counted. By hand there is no limit for a day.
    enum class Como { SOZINHO, A_MAO };
    double contribuir(int64_t id, double pontos, Como como, double fundos = 0);
    double hoje_da_conta(int64_t id);  // what all heroes of a person have earned today without giving
    bool render(const Valor& guilda, double pontos, double fundos);  // experience, or renown at the top
    void subiu(const Valor& guilda, double niveis);
    Valor bonus(int64_t guilda);
    void aplicar_todos(int64_t guilda);
    Valor pedidos(const Valor& guilda);  // of this week
    double moedas_de(int64_t id);
    Valor pet_a_venda(const Conexao::Ref& cx, const Valor& oferta, const Valor& pet);  // the refusal, or null

    Servidor& s_;
};
