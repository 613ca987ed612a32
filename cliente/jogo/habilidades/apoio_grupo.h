// ApoioGrupo carries help between party members. The server checks each message and passes it on.
//
//   const auto perto = jogo.apoio->aliados_lista(onde, 8 * M);
//   jogo.apoio->barreira(perto, 0.15, 5000);
#pragma once

#include <map>
#include <vector>

#include "cliente/jogo/combate/na_luta.h"

struct Aliado {
    std::string jid;
    Vec2 pos;  // where he was seen last
};
using Aliados = std::vector<Aliado>;

class Jogo;

class ApoioGrupo : public No, public NaLuta {
  public:
    explicit ApoioGrupo(Jogo& jogo) : jogo_(jogo) { nome = "ApoioGrupo"; }

    Aliados grupo() const;                                                     // all others of his party
    Aliados aliados_lista(Vec2 onde, double px, size_t no_maximo = 99) const;  // nearest first
    std::optional<Aliado> alvo_aliado(double alcance_px) const;

    // Nothing is sent to nobody. Heals are summed and sent at most four times a second.
    void curar(const Aliados& a, double vida, bool instantanea = false);
    void curar_parte(const Aliados& a, double parte);  // of each one's own full life
    void barreira(const Aliados& a, double parte, double ms);
    void buff(const Aliados& a, std::string_view id, double ms, double n = 1);
    void enviar(std::string_view tipo, const Aliados& a, const Valor& dados);  // "buff:grito" …
    void enviar(std::string_view tipo, const Valor& dados);                    // to the whole party
    double cura_aliado_mult() const;                         // what his passives make of heals for others

    double reduzir(double dano, const Ferida& f) override;
    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void receber(std::string_view tipo, const Valor& dados, const std::string& de);
    void aplicar(std::string_view tipo, const Valor& d);
    void curado(const Valor& d);
    void mandar_curas();
    struct Desvio {
        std::string para;
        double dano = 0;
    };
    std::optional<Desvio> protetor(double dano) const;

    Jogo& jogo_;
    std::vector<std::pair<std::string, Valor>> pendentes_;  // they wait while he lies dead
    struct Oferta {
        Valor d;
        double em = 0;
    };
    std::map<std::string, Oferta> protetores_;  // by who offers
    struct Soma {
        double vida = 0;
        bool instantanea = false;
    };
    std::map<std::string, Soma> curas_;  // by who is healed
    double curas_em_ = 0, sumiu_ate_ = 0;
};
