// Plantas is what grows: on farms, and on public land (`publicas`). It judges every deed of those who work there,
// and knows the animals of farms too (`animais`).
//
// What somebody sows on a farm lies in his own record, `fazendaSrv.plantas`, under "farm|column,row" of its corner;
// others harvest it while he is away. Who changes such a record does it through `guardar`.
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "comum/regras/fazendas/quina.h"
#include "servidor/jogo/fazendas/animais.h"
#include "servidor/jogo/fazendas/lavradores.h"
#include "servidor/jogo/fazendas/plantas_publicas.h"
#include "servidor/rede/rotas.h"

class Servidor;

struct DaFazenda {
    bool animais = false, sementes = false, materiais = false;
};

class Plantas {
  public:
    explicit Plantas(Servidor& s);

    Lavradores lavradores;
    PlantasPublicas publicas;
    AnimaisDaFazenda animais;

    // Completes `fazendaSrv`, also of a live record; true when it changed something.
    bool garantir_fazenda(const Valor& ficha, const Valor& nova, int64_t id);
    // Plants as they were written down before: `lavradores` knows them as they are now.
    static void atualizar(const Valor& ficha);
    // That farm is gone: so are its plants and animals in this record. With `animais` one release item comes
    // back for each, with `sementes` the seeds of each plant: into the bag, else the bank.
    void devolver_da_fazenda(const Valor& ch, const std::string& fazenda, DaFazenda o = {});
    // Who has plants or animals on that farm.
    std::vector<int64_t> de_quem(const std::string& fazenda) const;
    // where a pen is to be
    bool tem_planta(const Valor& ch, const std::string& fazenda, const Valor& quadras) const;
    void arrancar(const Valor& ch, const std::string& fazenda, const Valor& quadras);

    // A farm begins there: what grew wild goes, and its seeds back to whoever sowed them.
    void limpar_terreno(Quina onde, int lado);

    void entrou(const Conexao::Ref& cx);
    void tick_publicas() { publicas.tick(); }      // each second
    void limpar_publicas() { publicas.limpar(); }  // each ten minutes
    void trocaram_jogadores();
    void foi_apagado(int64_t quem);  // what he grew and kept on others' farms

    // Inside a change of that character: his `fazendaSrv` is another one once it is stored.
    void mudou(int64_t quem, const Valor& ch, const std::string& fazenda);
    // The refusal when he does more than hands can in a minute, else null.
    Valor depressa(const Conexao::Ref& cx) const;
    // What cannot be done since that moment. Whose friend was a little quicker is refused, too, but is no cheat.
    Valor tarde(const Conexao::Ref& cx, const char* tipo, const std::string& texto, double desde) const;

    static std::set<std::string> quais(const Valor& m);  // the farms that a request names, not too many

    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor plantar(const Conexao::Ref& cx, const Valor& m);
    Valor regar(const Conexao::Ref& cx, const Valor& m);
    Valor colher(const Conexao::Ref& cx, const Valor& m);
    Valor cortar_fruta(const Conexao::Ref& cx, const Valor& m);
    Valor pedir_arrancar(const Conexao::Ref& cx, const Valor& m);
    Valor ciclo(const Conexao::Ref& cx, const Valor& m);  // has lightning struck that ripe tree?
    Valor pegar_raio(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Plantas> TIPOS[] = {{"fazenda:plantas", &Plantas::ver},
                                                {"fazenda:plantar", &Plantas::plantar},
                                                {"fazenda:regar", &Plantas::regar},
                                                {"fazenda:cortarFruta", &Plantas::cortar_fruta},
                                                {"fazenda:arrancar", &Plantas::pedir_arrancar},
                                                {"fazenda:ciclo", &Plantas::ciclo},
                                                {"fazenda:raio", &Plantas::pegar_raio}};

  private:
    // A tile to be worked, and what grows on it.
    struct Canteiro {
        std::string fid;
        Quina onde;
        Valor fazenda;  // null on public land
        int64_t dono = 0;
        Valor planta, cultura;  // a copy, to be changed and stored; null: nothing grows there
        bool publico() const { return fid == PlantasPublicas::TERRA; }
        std::string chave() const { return fid + "|" + onde.chave(); }
    };
    // Gives the refusal, else null. `sem_planta` is what he is told where nothing grows; null: that is all right.
    Valor ir(const Conexao::Ref& cx, const Valor& m, const char* sem_planta, Canteiro& c,
             bool de_perto = true);
    using Trabalho = std::function<Valor(const Valor& ch, Canteiro& c)>;
    Valor lavrar(const Conexao::Ref& cx, const Valor& m, const char* tipo, const char* sem_planta,
                 const Trabalho& trabalho);
    Valor longe(const Conexao::Ref& cx, const Canteiro& c) const;
    std::string sem_lugar(const Canteiro& c, const Valor& cultura) const;  // why nothing can be sown there
    // Inside a change of the record `ch`, if it is his own plant. Null: it is gone. Why not, or "".
    std::string guardar(const Valor& ch, const Canteiro& c, const Valor& planta);
    void mostrar(const Conexao::Ref& quem, const Canteiro& c, const Valor& planta) const;
    static bool pronta(const Canteiro& c);
    bool raio(const Canteiro& c);

    Valor colher_frutos(const Valor& ch, Canteiro& c);
    Valor colher_tudo(const Valor& ch, Canteiro& c);

    Servidor& s_;
};
