// Seguranca judges what a player's game reports: can the hero have come so far since the last report, can the
// character have become that since the last save?
//
// It only tells: whoever asked does not take the step, or the save.
//
// A hero goes as far as his legs carry him. Every moment gives him a few pixels more, and he may save up some
// of them: so it makes no difference whether a slow line brings his steps one by one or all at once.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "motor/tempo/relogio.h"
#include "motor/valores/vec2.h"
#include "servidor/mundo/posicao.h"
#include "servidor/rede/conexao.h"

class Banco;
class RedeServidor;

class Seguranca {
  public:
    struct Violacao {
        std::string tipo;  // "salto", "velocidade", "corrida" or "masmorra"
        std::string detalhe;
        double violacoes = 0;  // how often in a row he was told where he stands, and did not go there
        bool fica = false;     // the step stands all the same
        bool calada = false;   // not to be written down, nor does he hear of it: he just did
    };

    // The way of one character.
    struct Movimento {
        static constexpr bool DO_PERSONAGEM = true;
        struct Ponto : Vec2 {
            std::string mapa;
            Monotonico t;
            void campos(auto&& f) { f("mapa", mapa), f("x", x), f("y", y), f("t", t); }
        };
        std::optional<Ponto> ult;    // where he stands, and when he was heard last
        std::optional<Ponto> porta;  // where he left the open world: he comes back there
        double pode = 1e9;           // pixels that he may still go at once
        Monotonico chegam_ate;       // his line had been silent: so long all his steps of that time come in
        double violacoes = 0;
        Monotonico avisado_em;  // when he was told last where he stands
        double folego = 1;      // the stamina that the player sees, as the server reckons it
        // Somebody takes him elsewhere: one step may be of any length, or end near that place.
        Monotonico salto_livre_ate;
        std::optional<Ponto> salto_para;
        Monotonico chega_ate;  // he was carried there: his game hears of it until then

        void campos(auto&& f) {
            f("ult", ult), f("porta", porta), f("pode", pode), f("chegamAte", chegam_ate),
                f("violacoes", violacoes), f("avisadoEm", avisado_em), f("folego", folego);
            f("saltoLivreAte", salto_livre_ate), f("saltoPara", salto_para), f("chegaAte", chega_ate);
        }
    };

    Seguranca(Banco& banco, RedeServidor& rede) : banco_(banco), rede_(rede) {}

    // The new position of a character; `levado`: the pixels a second of what he rides or sails, 0 on foot;
    // `por_cima`: of something that he cannot have leapt over. Nothing when he can be there. Else he still stands at
    // `Movimento::ult`.
    static std::optional<Violacao> conferir_pos(Conexao& cx, const Posicao& pos, Monotonico agora,
                                                double levado = 0, bool por_cima = false);
    static bool carrega(Conexao& cx);  // a parcel of trade, in his arms
    // There he stands, whatever step that was: he came in, or was carried.
    static void por_em(Conexao& cx, const Posicao& pos, Monotonico agora);
    // Somebody has just carried him there. What his game says of other places until it knows does not count.
    static void levar(Conexao& cx, const Posicao& la, Monotonico agora);
    static bool ainda_nao_sabe(Conexao& cx, const Posicao& pos, Monotonico agora);
    // One jump later on is no violation, within that time. Only for who is saved from the sea, and may wait for it:
    // all other ways are done when they are allowed. Whoever knows where it ends says so.
    static void liberar_salto(Conexao& cx, int64_t ms = 15000, const std::optional<Posicao>& para = {});

    // Why a character record cannot be true; empty when it can. `anterior` is the record before, null to
    // leave out how fast it grew; quantities that `base` holds already (`anterior` when null) are no
    // reproach.
    std::vector<std::string> conferir_save(const Valor& anterior, const Valor& ch, double ms_desde,
                                           const Valor& base = {}) const;

    // May it do that once more? Not oftener than `max` times within `ms` of game time.
    //
    //   if (!s_.seg->janela(cx, "coleta", 40, 60000))
    //       return s_.seg->suspeita(cx, "coleta", "coletas demais");
    static bool janela(const Conexao::Ref& cx, const std::string& nome, size_t max, double ms);
    // Something that an honest game does not do: writes "seguranca:<tipo>" down and gives the refusal, with
    // the same text for the player. Null, and only a note, for an administrator in test mode: go on then.
    Valor suspeita(const Conexao::Ref& cx, const std::string& tipo, const std::string& texto);

    // Writes a violation down, and closes the line of whose game does not listen, where the settings say so.
    void violou(const Conexao::Ref& cx, const Violacao& v);

  private:
    Banco& banco_;
    RedeServidor& rede_;
};
