// FazendasServidor says whose land is where. All farms stand in memory (`todas`), and every player's game knows
// them. A farm is never changed in place:
//
//   const Valor f = s_.fazendas->fazenda(fid);
//   if (!s_.fazendas->pode_trabalhar(cx->pers_id(), f)) return recusa("Sem autorização nesta fazenda.");
//
// The `homes` of a character are a copy of what the register says of him: `sincronizar_homes` writes them anew,
// and no save of a player's game changes them. A guild's farm belongs to whoever leads the guild.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "servidor/jogo/fazendas/imposto.h"
#include "servidor/jogo/fazendas/leiloes.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/fazendas/registro.h"
#include "servidor/jogo/fazendas/terra_de_treino.h"
#include "servidor/rede/rotas.h"

class Servidor;

// In tiles.
struct Retangulo {
    int x = 0, y = 0, w = 0, h = 0;
};

// One tile around both is nobody's.
bool encostam(const Retangulo& a, const Retangulo& b);

class FazendasServidor {
  public:
    explicit FazendasServidor(Servidor& s);

    Imposto imposto;
    LeiloesDeFazendas leiloes;
    TerraDeTreino treino;

    Valor fazenda(const std::string& fid);  // null for an unknown one
    const std::vector<Valor>& todas() const { return registro_.todas(); }
    std::vector<Valor> minhas(int64_t id) const { return registro_.de(id); }
    // owner, guest: they change the land itself
    bool pode_mudar(int64_t id, const Valor& fazenda);
    // … and members of its guild: they plant, harvest and keep animals
    bool pode_trabalhar(int64_t id, const Valor& fazenda);
    // Does a square of n tiles touch land or works, one tile around both included?
    bool encosta(int x, int y, int n, const std::string& menos = "", bool com_obras = true);
    // A farm as works end in one. Its first tax falls due when a term has gone by.
    static Valor nova(const std::string& fid, const std::string& tipo, const Retangulo& onde, int64_t dono,
                      const std::string& nome);
    std::string novo_id(const std::string& prefixo);
    bool salvar(const Valor& fazenda) { return registro_.salvar(fazenda); }  // a new farm: stored …
    void avisar(const std::string& fid, const Valor& fazenda);  // … and shown to all; null: gone
    static Valor publica(const Valor& fazenda);                 // as players' games know it
    // `homes` anew and `f` in one change. A text that `f` returns refuses it.
    Valor sincronizar_homes(int64_t id, const std::function<std::string(const Valor&)>& f = {},
                            const std::string& motivo = "fazenda");
    std::vector<Retangulo> retangulos();  // no monster is born there
    bool tem_porta(int x, int y) const;   // of a house on a farm, on that tile
    // puts the true `homes` into what his game sent
    void reconciliar(const Conexao::Ref& cx, const Valor& novo);
    // {fazendas, obra, pergaminhos} or {erro}
    Valor desfazer_guilda(int64_t guilda, int64_t lider);
    bool guilda_tem_terra(int64_t guilda);

    // All that grows and lives on it is gone. Guests get their animals back as things.
    void esvaziar(const Valor& fazenda);
    // Where his bag has no room for the scroll it lies in the bank, or the answer says `sobrou`, or all stays.
    enum class Cheia { Cofre, Sobra, Recusa };
    // The farm ends: its scroll comes back to its owner, and of what he had there what `volta` says.
    Valor devolver(const Valor& fazenda, DaFazenda volta, const std::string& motivo = "fazenda",
                   Cheia cheia = Cheia::Cofre);
    Valor ficha_de(int64_t id);  // of who is away, too
    // His farms end, but for those of a guild, which go to whoever leads it now.
    void foi_apagado(int64_t dono);
    void tomaram_nome(const std::string& nome);  // who is authorised by it was somebody else

    // Once in a database of the earlier server, whose map was another one: land and works that have no place here
    // go back to who had them.
    void mudar_de_mapa();
    void entrou(const Conexao::Ref& cx);
    void relogio();  // each minute
    void trocaram_jogadores();

    Valor pedir_lista(const Conexao::Ref& cx, const Valor& m);
    Valor remover(const Conexao::Ref& cx, const Valor& m);
    Valor autorizar(const Conexao::Ref& cx, const Valor& m);
    Valor mudar_quadra(const Conexao::Ref& cx, const Valor& m);
    Valor mudar_cercado(const Conexao::Ref& cx, const Valor& m);
    Valor virar_porteira(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<FazendasServidor> TIPOS[] = {
        {"fazenda:lista", &FazendasServidor::pedir_lista},
        {"fazenda:remover", &FazendasServidor::remover},
        {"fazenda:autorizar", &FazendasServidor::autorizar},
        {"fazenda:quadra", &FazendasServidor::mudar_quadra},
        {"fazenda:cercado", &FazendasServidor::mudar_cercado},
        {"fazenda:porteira", &FazendasServidor::virar_porteira}};

  private:
    Valor seguir_lider(const Valor& fazenda);
    static Valor sem_convidado(const Valor& fazenda, const std::string& nome);  // its other guests
    Valor lista_de_todas();
    std::string barrado(const Conexao::Ref& cx, const Valor& fazenda);
    Valor trocar(const Valor& nova, const Valor& resposta);
    bool tem_planta(const Valor& fazenda, const Valor& quadras);
    bool tem_lugar(const Valor& fazenda) const;
    bool devolver_de_antes(const Valor& fazenda);
    void esquecer_apagadas();
    Valor homes(int64_t id) const;  // as they stand in his record

    Servidor& s_;
    RegistroDeFazendas registro_;
};
