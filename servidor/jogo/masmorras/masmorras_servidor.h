// MasmorrasServidor knows which dungeons can be entered now. They take turns: by the clock, one opens for
// some minutes, closes, and the next one follows. An administrator may open extra portals anywhere; a quest
// may give a player a dungeon of his own, whose map bears his character's number ("masm:cripta_q12").
//
// Nobody is told where a door stands: his game finds it by the same search as the server, which lets in only
// who stood there.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/valores/valor.h"
#include "servidor/rede/conexao.h"

class Mapa;
class Presentes;
class RedeServidor;

class MasmorrasServidor {
  public:
    struct DeMissao {
        std::string id;  // of the dungeon
        int64_t pers_id = 0;
        Valor cfg;  // `masmorraMissao` of the owner's quest: {id, nivel, vidaChefe}
    };

    MasmorrasServidor(RedeServidor& rede, Presentes& presentes, Mapa& mapa)
        : rede_(rede), presentes_(presentes), mapa_(mapa) {}

    bool masmorra_aberta(std::string_view id) const;
    // Why somebody may not be in that map; nothing when he may.
    const char* barrado(const Conexao::Ref& cx, const std::string& mapa);

    // Whose dungeon that map is; nothing for any other map. Without `cfg`.
    static std::optional<DeMissao> masm_missao(std::string_view mapa);
    // The dungeon of a quest that the character has accepted, or null.
    static Valor masm_missao_cfg(const Valor& ch, std::string_view id);
    // The same with `cfg`, also when its owner is away.
    std::optional<DeMissao> masm_missao_de(std::string_view mapa) const;

    // Extra portals: {uid, k, tx, ty, mar, resta}. They end with the server.
    Valor masm_extras_lista();
    Valor masm_invocar(const std::string& k, const Valor& qtd);
    int64_t masm_remover();

  private:
    struct Portal {
        int64_t uid = 0;
        std::string k;  // the dungeon
        int64_t tx = 0, ty = 0;
        bool mar = false;
        double ate = 0;
    };
    using Porta = std::optional<RegrasMasmorras::Porta>;
    // Searched once: a dungeon's own in each cycle, the others for good.
    const Porta& porta(const std::string& id);
    const Porta& porta_perto(int64_t tx, int64_t ty, bool mar);
    void avisar_todos(const Valor& novos);

    RedeServidor& rede_;
    Presentes& presentes_;
    Mapa& mapa_;
    std::map<std::string, std::pair<int64_t, Porta>> portas_;
    std::map<std::tuple<int64_t, int64_t, bool>, Porta> de_perto_;
    std::vector<Portal> extras_;
    int64_t ultimo_uid_ = 0;
};
