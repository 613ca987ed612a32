/*
 * Filters a player's settings by a table of known names and stores them as JSON in the account's
 * row. `salvar` and `do_banco` both go through `limpar`, which visits `CHAVES` and lets `Filtro`
 * judge each value by the kind that the name accepts. So the filter holds for rows stored earlier,
 * too, and what the player gets back is what passed it.
 */
#include "servidor/contas/config_jogador.h"

#include <algorithm>
#include <string>
#include <variant>

#include "comum/js.h"
#include "comum/texto.h"
#include "servidor/banco/banco.h"

namespace {

constexpr size_t TEXTO_MAX = 4000;

struct Faixa {
    double minimo, maximo;
};
struct Logico {};
struct Padrao {
    const char* forma;  // of the whole text
};
struct Chave {
    const char* nome;
    std::variant<Faixa, Logico, Padrao> aceita;
};

constexpr Padrao PALAVRA{"^[A-Za-z0-9_-]{1,40}$"};
constexpr Faixa PARTE{0, 1}, LADO{-1, 1}, PONTO{-200, 6000};

// A new setting needs a line here, or it is dropped in silence on saving. The patterns are
// anchored at both ends: `autoPocao` takes exactly three groups, such as
// `1:50,3,0|0:0,0,0|1:99,10,5`.
const Chave CHAVES[] = {
    {"master", PARTE},
    {"music", PARTE},
    {"ambient", PARTE},
    {"sfx", PARTE},
    {"showCollision", Logico{}},
    {"showFps", Logico{}},
    {"uiScale", Faixa{0.5, 2}},
    {"colorFx", PARTE},
    {"colorPreset", PALAVRA},
    {"zoomNivel", PALAVRA},
    {"fonte", PALAVRA},
    {"zoom", Faixa{0.15, 4}},
    {"chatW", Faixa{0.3, 3}},
    {"chatH", Faixa{0.3, 4}},
    {"chatX", PONTO},
    {"chatY", PONTO},
    {"chatTrava", Logico{}},
    {"controle", Padrao{"^(auto|teclado|toque)$"}},
    {"hudJoyX", LADO},
    {"hudJoyY", LADO},
    {"hudAcoesX", LADO},
    {"hudAcoesY", LADO},
    {"hudBolasX", LADO},
    {"hudBolasY", LADO},
    {"guiaMissao", PALAVRA},
    {"heroi", Faixa{0, 1e15}},  // who follows that quest and that person
    {"npcRastreado", Padrao{"^[A-Za-z0-9_.:-]{1,90}$"}},
    // Three potions: on or off, and three numbers.
    {"autoPocao",
     Padrao{"^[01]:[0-9]{1,2},[0-9]{1,2},[0-9]{1,2}(\\|[01]:[0-9]{1,2},[0-9]{1,2},[0-9]{1,2}){2}$"}},
};

// Null when the value is not acceptable.
struct Filtro {
    const Valor& v;
    Valor operator()(const Faixa& f) const {
        // Numbers out of range are moved to its edge, not refused: `uiScale` 3 becomes 2. A value
        // of the wrong kind gives null, and its setting is left out.
        return JS::finito(v) ? Valor(std::clamp(v.real(), f.minimo, f.maximo)) : Valor();
    }
    Valor operator()(Logico) const { return v.eh_logico() ? v : Valor(); }
    Valor operator()(const Padrao& p) const {
        return v.eh_texto() && texto::casa(v.vista(), p.forma) ? v : Valor();
    }
};

}  // namespace

Valor ConfigJogador::limpar(const Valor& config) {
    const Valor r = dic();
    for (const Chave& chave : CHAVES)
        if (const Valor certo = std::visit(Filtro{config[chave.nome]}, chave.aceita); !certo.nulo())
            r.por(chave.nome, certo);
    return r;
}

Valor ConfigJogador::do_banco(int64_t conta_id) {
    const Valor guardado = banco_.valor("SELECT config FROM contas WHERE id = ?", {conta_id});
    return limpar(json_ou_nulo(guardado.vista()));
}

Valor ConfigJogador::ver(const Conexao::Ref& cx, const Valor&) {
    return feito({{"config", do_banco(cx->conta->id)}});
}

Valor ConfigJogador::salvar(const Conexao::Ref& cx, const Valor& m) {
    // Measured before the filter, unknown settings included: a text that is too long is refused
    // whole, not trimmed.
    if (texto::tamanho(escrever_json(m["config"])) > TEXTO_MAX)
        return recusa("Configurações grandes demais.");
    const Valor config = limpar(m["config"]);
    if (!banco_.executar("UPDATE contas SET config = ? WHERE id = ?", {escrever_json(config), cx->conta->id}))
        return recusa("Erro no servidor.");
    return feito({{"config", config}});
}
