// NascerMonstros fills the land around players with life, a few chunks at a time, and forgets what everybody
// has left behind. It also sends the elites that a quest asks for.
#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "comum/mapa.h"
#include "servidor/jogo/monstros/mob.h"

class MonstrosServidor;
class Servidor;

class NascerMonstros {
  public:
    NascerMonstros(Servidor& s, MonstrosServidor& m) : s_(s), m_(m) {}

    void tick(double agora);
    void elites_de_missao(double agora);

    // Is the chunk that it belongs to still there?
    bool casa_existe(const std::string& casa) const { return ativos_.contains(casa); }
    // One that is dead comes back in its place, or its elite in the same chunk.
    void renascer(const MobRef& m);
    void talvez_elite(const MobDoServidor& m, const Conexao::Ref& matador, double agora);  // or nobody
    void morreu_elite(const MobDoServidor& m, double agora);
    int ativos() const { return static_cast<int>(ativos_.size()); }

  private:
    void ativar(int cx, int cy, double agora, int& sobram);
    void povoar(const std::string& casa, const Mapa::Pedaco& p);
    void caca(const std::string& casa, const Mapa::Pedaco& p, const std::vector<uint16_t>& terra);
    void bando(const std::string& casa, const Mapa::Pedaco& p, const std::vector<uint16_t>& terra);
    Valor modelo_em(const std::string& regiao_do_pedaco, Vec2 onde, std::string& regiao);
    bool longe_de_todos(Vec2 onde) const;
    bool ja_veio_elite(Vec2 onde) const;
    static bool subzona_elite(Vec2 onde, std::string_view regiao);
    std::optional<Vec2> lugar_de_missao(const Valor& elite) const;

    struct DeMissao {
        std::string id;   // of its monster
        double caiu = 0;  // when the last one fell
    };
    // `ha_ms` after the last one fell
    void mandar_elite(const std::string& missao, DeMissao& vaga, const std::vector<Conexao::Ref>& quem,
                      double ha_ms);
    void ajudou(int64_t quem, const Valor& elite);  // it came sooner for him
    Servidor& s_;
    MonstrosServidor& m_;
    std::unordered_map<std::string, size_t> ativos_;  // chunks where monsters live, by what these call home
    std::vector<double> visto_;  // by chunk: when somebody was near it last; 0: nobody lives there
    std::map<std::string, DeMissao> missoes_;  // by quest
    double elites_em_ = 0;
};
