// EsgotoServidor is a merchant who sells what nobody should buy, twice a day, somewhere in the sewers. Nobody is
// told where the way down lies. Who comes near hears of it, and then his game shows it to him; the first to see
// it gives it away to everybody. From then on players have a few minutes to go in, and a few more to buy.
//
// Players' games find the way down by themselves from the tile that they are told, all the same one
// (RegrasMasmorras::esgoto_perto). Only `agenda_` is stored: a server that ends takes the sewer with it.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "servidor/jogo/eventos/agenda_do_esgoto.h"
#include "servidor/jogo/eventos/banca_ilegal.h"
#include "servidor/rede/rotas.h"

class Servidor;

class EsgotoServidor {
  public:
    explicit EsgotoServidor(Servidor& s) : s_(s) { ler(); }

    Valor comprar(const Conexao::Ref& cx, const Valor& m);  // "loja:comprar" at his counter: {ok, total}

    Valor visto(const Conexao::Ref& cx, const Valor& m);
    Valor entrar(const Conexao::Ref& cx, const Valor& m);
    Valor sair(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<EsgotoServidor> TIPOS[] = {{"esgoto:visto", &EsgotoServidor::visto},
                                                       {"esgoto:entrar", &EsgotoServidor::entrar},
                                                       {"esgoto:sair", &EsgotoServidor::sair}};
    // The administrator's page asks as well, and it has no character.
    Valor estado(const Conexao::Ref& cx, const Valor& m);
    Valor operar(const Conexao::Ref& cx,
                 const Valor& m);  // {acao}: "aparecer", "fechar", "encerrar", "estado"

    void tick();  // each second
    void trocaram_jogadores();

  private:
    enum class Fase { OCULTO, ACHADO, FECHADO };
    struct Tile {
        int x = 0, y = 0;
    };
    struct Esgoto {
        int64_t id = 0;
        Fase fase = Fase::OCULTO;
        double some_em = 0;  // when nobody finds it
        std::string regiao, continente;
        Tile tile;  // near which it lies
        BancaIlegal banca;
        std::set<int64_t> dentro = {}, avisados = {};  // who is in there; who was told where to look
        // Since it was found:
        double x = 0, y = 0, fecha_em = 0, expulsa_em = 0;
        std::string por = {};
    };

    void ler();
    void planejar();
    Valor aparecer(std::optional<Tile> onde = {});
    static std::optional<Tile> lugar_pedido(const Conexao::Ref& cx, const Valor& m);
    std::optional<Tile> sortear_lugar(std::string& regiao);
    void chamar_quem_passa();
    void fechar();
    void encerrar(const char* motivo);
    double distancia(const Conexao::Ref& cx, double x, double y) const;  // none but in the open world
    bool la_dentro(const Conexao::Ref& cx) const;
    std::vector<Conexao::Ref> os_de_dentro() const;

    Servidor& s_;
    AgendaDoEsgoto agenda_;
    int64_t ultimo_ = 0;
    std::optional<Esgoto> ev_;
};
