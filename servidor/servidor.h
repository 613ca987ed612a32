// Servidor is the whole server: the database, the line to the players, and one member for each module and each
// room of the game.
//
// A room is a plain class. It is given the house, keeps it as `s_`, and reaches every other room through it
// (`s_.itens`, `s_.vida` …), but not in its constructor: the others may not be there yet. What players may ask
// of it is the list `TIPOS`, a type beside the function that answers it:
//
//   class Comercio {
//     public:
//       explicit Comercio(Servidor& s) : s_(s) {}
//       Valor vender(const Conexao::Ref& cx, const Valor& m);    // feito({{"total", t}}) or recusa("why not")
//       static constexpr Pedido<Comercio> TIPOS[] = {{"loja:vender", &Comercio::vender}};
//
//     private:
//       Servidor& s_;
//   };
//
// To add one: a forward declaration and a member here, its place in the line `criar(…)` of criacao.cpp, its
// requests in pedidos.cpp, and a line in momentos.cpp for each moment that it must hear of.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "comum/acaso.h"
#include "comum/argumentos.h"
#include "motor/tempo/tarefa.h"
#include "motor/tempo/vida.h"
#include "servidor/admin/manutencao.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/registros.h"
#include "servidor/rede/batida.h"
#include "servidor/rede/presentes.h"
#include "servidor/rede/rede_servidor.h"
#include "servidor/rede/tentativas.h"

class AdaptadorTeste;
class AdminServidor;
class AntiBotServidor;
class Ausencia;
class Backup;
class Balanco;
class ChaoServidor;
class ChefeDiretor;
class ChefesServidor;
class Chegadas;
class ColetaServidor;
class CombateServidor;
class ConfigJogador;
class Consultas;
class Contas;
class CorreioServidor;
class DadosBanco;
class Entrada;
class Edicoes;
class EscuridaoServidor;
class EsgotoServidor;
class EventosServidor;
class FazendasServidor;
class GuildaEvoServidor;
class Guildas;
class HabilidadesServidor;
class ItensServidor;
class JusticaServidor;
class LeilaoServidor;
class Mapa;
class MasmorrasServidor;
class Mexer;
class Moderacao;
class MonstrosServidor;
class MundoServidor;
class NavalServidor;
class Obras;
class Passageiros;
class PasseServidor;
class Personagens;
class Pesca;
class PetsGuildaServidor;
class Plantas;
class PonteJson;
class ProgressoServidor;
class PvpServidor;
class Rascunho;
class ReparosServidor;
class Seguranca;
class ServicosServidor;
class ShoppingServidor;
class SocialServidor;
class SpotsServidor;
class SubclasseRanking;
class Tabelas;
class TeleServidor;
class TerceiraServidor;
class VidaServidor;
class VivoServidor;
struct SorteGuardada;

class Servidor {
  public:
    explicit Servidor(Argumentos argumentos);
    ~Servidor();
    Servidor(const Servidor&) = delete;

    // Opens the database and both ports. False when that failed; why stands on the error stream.
    bool iniciar();

    // In tests the game's clock may run ahead, by days: whatever is due by it happens on the way. Lines and
    // time-outs keep to real time. Gives {agora}.
    Tarefa<Valor> adiantar(double ms);

    int porta() const { return rede.porta(); }
    int porta_painel() const;

    Banco banco;
    RedeServidor rede;
    Batida batida;
    Tentativas tentativas;
    Manutencao manutencao{rede};
    Presentes presentes;
    Acaso acaso;  // s_.acaso() < chance
    std::map<std::pair<int64_t, std::string>, std::shared_ptr<SorteGuardada>> sortes;  // whose, with what
    Registros registros{banco};

    // In the order of criacao.cpp.
    std::unique_ptr<DadosBanco> dados_banco;
    std::unique_ptr<Contas> contas;
    std::unique_ptr<Personagens> pers;
    std::unique_ptr<Backup> backup;
    std::unique_ptr<Seguranca> seg;
    std::unique_ptr<Mapa> mapa;  // the one map of the server
    std::unique_ptr<MasmorrasServidor> masmorras;
    std::unique_ptr<MundoServidor> mundo;
    std::unique_ptr<ReparosServidor> reparos;
    std::unique_ptr<VivoServidor> vivo;
    std::unique_ptr<Entrada> entrada;
    std::unique_ptr<Ausencia> ausencia;
    std::unique_ptr<Mexer> mex;
    std::unique_ptr<TeleServidor> tele;
    std::unique_ptr<Chegadas> chegadas;
    std::unique_ptr<ConfigJogador> config_j;
    std::unique_ptr<AdminServidor> admin;
    std::unique_ptr<Consultas> consultas;
    std::unique_ptr<Moderacao> moderacao;
    std::unique_ptr<Balanco> balanco;
    std::unique_ptr<Tabelas> tabelas;
    std::unique_ptr<Edicoes> edicoes;
    std::unique_ptr<Rascunho> rascunho;

    // The rooms of the game, in the same order.
    std::unique_ptr<AntiBotServidor> antibot;
    std::unique_ptr<VidaServidor> vida;
    std::unique_ptr<ItensServidor> itens;
    std::unique_ptr<ServicosServidor> servicos;
    std::unique_ptr<ColetaServidor> coleta;
    std::unique_ptr<Plantas> plantas;
    std::unique_ptr<Pesca> pesca;
    std::unique_ptr<SpotsServidor> spots;
    std::unique_ptr<ProgressoServidor> progresso;
    std::unique_ptr<SubclasseRanking> subrank;
    std::unique_ptr<TerceiraServidor> terceira;
    std::unique_ptr<CorreioServidor> correio;
    std::unique_ptr<LeilaoServidor> leilao;
    std::unique_ptr<SocialServidor> social;
    std::unique_ptr<Guildas> guildas;
    std::unique_ptr<GuildaEvoServidor> evo;
    std::unique_ptr<PetsGuildaServidor> pets;
    std::unique_ptr<EventosServidor> eventos;
    std::unique_ptr<FazendasServidor> fazendas;
    std::unique_ptr<Obras> obras;
    std::unique_ptr<ChaoServidor> chao;
    std::unique_ptr<CombateServidor> combate;
    std::unique_ptr<HabilidadesServidor> habs;
    std::unique_ptr<MonstrosServidor> monstros;
    std::unique_ptr<PvpServidor> pvp;
    std::unique_ptr<JusticaServidor> justica;
    std::unique_ptr<NavalServidor> naval;
    std::unique_ptr<Passageiros> passageiros;
    std::unique_ptr<ShoppingServidor> shopping;
    std::unique_ptr<PasseServidor> passe;
    std::unique_ptr<ChefesServidor> chefes;
    std::unique_ptr<ChefeDiretor> diretor;
    std::unique_ptr<EscuridaoServidor> escuridao;
    std::unique_ptr<EsgotoServidor> esgoto;

  private:
    void criar_modulos();  // criacao.cpp
    // Rooms of the game, in this order: each gets the house, and reaches the others through it.
    template <class... Sala>
    void criar(std::unique_ptr<Sala>&... salas) {
        ((salas = std::make_unique<Sala>(*this)), ...);
    }
    // What happens to everyone, and who is told, in order (momentos.cpp). Rooms hear of a moment by functions of
    // its name.
    void entrou(const Conexao::Ref& cx, const Valor& posicao, const Valor& nascer);
    void saiu(const Conexao::Ref& cx);             // others still see him
    void depois_de_sair(const Conexao::Ref& cx);   // they don't; the connection still names him
    void foi_apagado(int64_t pers_id);             // gone for good, with his account or without
    void mudou_mochila(const Conexao::Ref& cx);    // the player's game reported things or money
    void completar_ficha(const Conexao::Ref& cx);  // … or the whole record, before it is stored
    void trocaram_jogadores();                     // players' data were replaced; everybody is out
    void linha_caiu(const Conexao::Ref& cx);
    // What the server itself worked out from tables, it works out again when an administrator edits them.
    void tabelas_mudaram(const std::vector<std::string>& nomes);
    void limitar_rede();
    void marcar_mundo();
    void um_segundo();  // the work that is done once a second, in its order
    void entregar_saques();
    // Takes up the saves that came too soon. Many at once would hold everybody up, so a second has many
    // turns, each for some of the players.
    void tomar_saves();
    static constexpr size_t TURNOS = 50;
    // A character that cannot be true: its player has to come in again.
    void recusar_save(const Conexao::Ref& cx, const Valor& resposta);
    void registrar_pedidos();             // pedidos.cpp
    void registrar_testes(Rotas& rotas);  // operacoes_teste.cpp; only in test mode
    void abrir_painel();
    void chamar_admins();  // tells the log how those who have no account yet get one
    std::string arquivo_do_banco() const;
    int porta_de(const char* argumento, const char* variavel, const char* chave, int padrao) const;

    Vida vida_;
    Argumentos argumentos_;
    int64_t itens_ = 0;  // in the catalogue
    int64_t segundos_ = 0;
    int relogio_do_mundo_ = 0;
    double pos_hz_ = 0;  // for which that timer was set
    size_t turno_ = 0;   // of `tomar_saves`

    std::unique_ptr<PonteJson> ponte_;
    std::unique_ptr<AdaptadorTeste> teste_;
};
