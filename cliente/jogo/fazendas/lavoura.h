// Lavoura is the hero's work on the land: sowing, watering, harvest, on farms where he may work and on ground
// that is nobody's. F does the most useful thing at hand (`acao`); seeds are put where the player points
// (semear.cpp).
//
// Of the open world it holds what grows near the hero; the server tells of every change.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/fazendas/lote.h"
#include "cliente/jogo/fazendas/pontos_de_semear.h"
#include "cliente/jogo/obras/obras_cliente.h"

class PlantasAVista;

class Lavoura : public No {
  public:
    using Acao = FazendasCliente::Acao;

    explicit Lavoura(Jogo& jogo);

    std::optional<Acao> acao() const;
    void fazer(const Acao& a);
    // A press there; false: it meets none.
    bool tocar_fruto(Vec2 mundo);
    bool tocar_ponto(Vec2 mundo, Vec2 tela);
    bool tocar_planta(Vec2 mundo);
    void encher_balde();
    void semear(std::string item);

    const Lote& de_todos() const { return de_todos_; }
    Lote lote(std::string_view id) const;
    Lote lote_em(Quina tile) const;             // whose tile of the world that is
    void mudou(const std::string& lote) const;  // something else grows there now
    bool pode(const Lote& l) const;
    // May something be sown on that square? "" or why not.
    std::string sem_lugar(const Lote& l, Quina c, int lado) const;
    // Corner of the square in which a crop on that tile stands.
    static Quina bloco(Quina c);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

    struct Semente {
        std::string item;
        double tem = 0;
    };
    static std::vector<Semente> sementes();  // in the bag
    void escolher_semente(Quina tile, Vec2 tela);

  private:
    static Valor em_valor(const Lote& l, Quina c);
    static Valor pedido(const Valor& alvo);

    std::optional<Acao> agua_perto(bool vazio) const;
    std::optional<Acao> do_canteiro(Quina tile, bool vizinho) const;
    Vec2 onde(const Valor& alvo) const;

    void encher();
    Tarefa<void> trabalhar(std::string tipo, Valor alvo);
    void regou(const Lote& l, Quina c, const Valor& r);
    void colheu(const Lote& l, Quina c, const Valor& r);
    Tarefa<void> cortar_fruta(Valor alvo);
    Tarefa<void> pegar_raio(Valor alvo);
    Tarefa<void> arrancar(Valor alvo);
    void menu_da_arvore(const Valor& alvo);
    Tarefa<bool> plantar(std::string fazenda, Quina c, std::string semente);
    Tarefa<void> semear_varias(std::string item);
    ObrasCliente::Exame examinar(Quina tile, const Valor& cultura) const;

    void receber(const Valor& d);
    void por(const std::string& chave, const Valor& planta);
    void ver_raios();
    Tarefa<void> perguntar_raio(std::string fazenda, Quina c);
    void caiu_raio(const Lote& l, Quina c);

    const std::vector<uint8_t>& solo(const Valor& fazenda) const;
    void flutuar(const std::string& texto, Cor cor) const;

    Jogo& jogo_;
    Lote de_todos_{.fazenda = {}, .cells = dic()};
    PlantasAVista* vista_ = nullptr;
    Ref<PontosDeSemear> pontos_;
    bool ocupada_ = false;
    bool mais_uma_ = false;           // he has asked for the next one already, while an answer is on its way
    std::set<std::string> semeando_;  // beds whose seeds are on their way
    std::string arrancar_;            // asked once; the second time within a moment it is done
    double arrancar_ate_ = 0;
    double de_seguida_ate_ = 0;  // presses until then belong to the work before them
    double desde_ = 0;
    std::map<std::string, double> raios_;  // of which growth of which tree the server was asked
    mutable std::map<std::string, std::pair<Valor, std::vector<uint8_t>>> solos_;
};
