// Obras leads from a scroll to a farm or a boat: it marks the place, takes materials in three phases, and hands
// over what has been built. Guilds build together.
//
// A work is a record as RegrasObras tells, and belongs to `obras` of who began it. Where anybody builds a farm,
// also while he is away, `todas` tells. Materials lie in entregas.cpp, and in prazos.cpp what ends unfinished.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/vec2.h"
#include "servidor/jogo/obras/canteiros.h"
#include "servidor/jogo/obras/garagem.h"
#include "servidor/rede/rotas.h"

class Servidor;
struct Retangulo;

class Obras {
  public:
    explicit Obras(Servidor& s);

    Garagem garagem;

    using Quadrado = Canteiros::Canteiro;
    std::vector<Quadrado> todas() const { return canteiros_.todos(); }
    // the scroll that claims such a plot, or ""
    static std::string pergaminho_de(const std::string& tipo);
    static Valor treino_de(int x, int y, int n);  // training ground of a quest there
    static bool treino_ativo(const Valor& ch, const Valor& area);  // for him
    // its work is gone; gives the scroll that began it, or ""
    std::string esquecer_guilda(int64_t guilda);
    void foi_apagado(int64_t dono) { canteiros_.seguir(dono, {}); }  // his ground is free again
    // a quest's ship; false when he has it
    static bool dar_barco(const Valor& ch, const std::string& barco) {
        return Garagem::ganhar_barco(ch, barco);
    }

    // Could such a plot be built there? Whether the ground is free is another question.
    bool tem_lugar(std::string_view lote, int x, int y, int n) const;
    void mudar_de_mapa();  // works that an earlier server left where none can be

    // a farm's work on training ground: his scroll and what he brought return to him
    void recolher_treino(const Quadrado& canteiro);

    void entrou(const Conexao::Ref& cx);
    void relogio();  // each minute
    void trocaram_jogadores() { canteiros_.ler(); }

    Valor iniciar(const Conexao::Ref& cx, const Valor& m);
    Valor entregar(const Conexao::Ref& cx, const Valor& m);
    Valor canteiros(const Conexao::Ref& cx, const Valor& m);  // farms that are built near him
    static constexpr Pedido<Obras> TIPOS[] = {{"obra:iniciar", &Obras::iniciar},
                                              {"obra:canteiros", &Obras::canteiros},
                                              {"obra:entregar", &Obras::entregar}};

  private:
    static void tirar(const Valor& ch, const std::function<bool(const Valor&)>& qual);
    static bool perto(const Conexao::Ref& cx, const Valor& obra, double px);

    Valor barco(const Conexao::Ref& cx, const std::string& item, Vec2 onde);
    Valor fazenda(const Conexao::Ref& cx, const std::string& item, Vec2 onde);
    std::string nao_cabe(const Conexao::Ref& cx, const Valor& pergaminho, int x, int y, const Valor& area);
    std::string guilda_nao(const Conexao::Ref& cx);
    Valor comecar(const Conexao::Ref& cx, const Valor& obra, const std::string& item);

    static bool de_treino(const Valor& ch, const Valor& obra);
    Valor entregar_guilda(const Conexao::Ref& cx, const Valor& obra);
    Valor fundar(const Valor& obra, int64_t dono, const std::string& nome);
    static bool copiar(const Valor& ch, const Valor& da_guilda);
    void espelhar(int64_t guilda);

    struct Despedida;
    void encerrar(int64_t dono, const std::function<bool(const Valor&)>& qual, const Despedida& d);
    void ficou_pronta(const Retangulo& fazenda, std::string_view obra);
    void perdeu_lugar(const Quadrado& canteiro, const std::string& porque);
    void encerrar_da_guilda(int64_t guilda, const std::string& parou, bool materiais = false);
    void vencer_barcos(const Conexao::Ref& cx);
    void vencer_canteiros();

    Servidor& s_;
    Canteiros canteiros_;
};
