// Seguranca judges what a player's game reports: can the hero have come so far since the last report, can the
// character have become that since the last save?
//
// It only tells. A wrong step is written down and stands all the same (a slow line looks like a jump); a
// wrong save is refused by whoever asked.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "motor/tempo/relogio.h"
#include "servidor/mundo/posicao.h"
#include "servidor/rede/conexao.h"

class Banco;
class RedeServidor;

class Seguranca {
  public:
    struct Violacao {
        std::string tipo;  // "salto", "velocidade", "corrida" or "masmorra"
        std::string detalhe;
        double violacoes = 0;  // of "velocidade": how often of late
    };

    // The way of one character, as far back as the checks look.
    struct Movimento {
        struct Ponto {
            std::string mapa;
            double x = 0, y = 0;
            Monotonico t;
            void campos(auto&& f) { f("mapa", mapa), f("x", x), f("y", y), f("t", t); }
        };
        struct Passo {
            Monotonico t;
            double d = 0;
            void campos(auto&& f) { f("t", t), f("d", d); }
        };
        std::optional<Ponto> ult;
        std::optional<Ponto> porta;  // where he left the open world: he comes back there
        std::deque<Passo> janela;
        double violacoes = 0;
        double saltos = 0;  // that nobody had allowed; each is forgotten after a while
        Monotonico saltou_em;
        double folego = 1;  // the stamina that the player sees, as the server reckons it
        Monotonico salto_livre_ate;

        // The next report is the first one again: after a ride.
        void recomecar() { ult.reset(), janela.clear(); }

        void campos(auto&& f) {
            f("ult", ult), f("porta", porta), f("janela", janela), f("violacoes", violacoes),
                f("folego", folego), f("saltos", saltos), f("saltouEm", saltou_em);
            f("saltoLivreAte", salto_livre_ate);
        }
    };

    Seguranca(Banco& banco, RedeServidor& rede) : banco_(banco), rede_(rede) {}

    // The new position of a character; `veic` while it rides or sails. Nothing when it is plausible.
    static std::optional<Violacao> conferir_pos(Conexao& cx, const Posicao& pos, Monotonico agora,
                                                bool veic = false);
    // The server stood still meanwhile: whatever step that was, the next one counts from here.
    static void perdoar(Conexao& cx, const Posicao& pos, Monotonico agora);
    // After a teleport one jump is no violation, within that time.
    static void liberar_salto(Conexao& cx, int64_t ms = 15000);

    // Why a character record cannot be true; empty when it can. `anterior` is the record before, null to
    // leave out how fast it grew; quantities that `base` holds already (`anterior` when null) are no
    // reproach.
    std::vector<std::string> conferir_save(const Valor& anterior, const Valor& ch, double ms_desde,
                                           const Valor& base = {}) const;

    // May it do that once more? Not oftener than `max` times within `ms` of game time.
    //
    //   if (!s_.seg->janela(cx, "coleta", 40, 60000)) return s_.seg->suspeita(cx, "coleta", "coletas
    //   demais");
    static bool janela(const Conexao::Ref& cx, const std::string& nome, size_t max, double ms);
    // Something that an honest game does not do: writes "seguranca:<tipo>" down and gives the refusal, with
    // the same text for the player. Null, and only a note, for an administrator in test mode: go on then.
    Valor suspeita(const Conexao::Ref& cx, const std::string& tipo, const std::string& texto);

    // Writes a violation down, and closes the line of who keeps running too fast, where the settings say so.
    void violou(const Conexao::Ref& cx, const Violacao& v);

  private:
    Banco& banco_;
    RedeServidor& rede_;
};
