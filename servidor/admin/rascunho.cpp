/*
 * Keeps one shared draft of map edits in row 1 of `mapa_rascunho` and moves it into the table
 * `map_edits` when it is published. `gravar` replaces the whole draft after checking its form, and
 * `ler` hands it out with the time it was stored. Publishing and discarding compare that time,
 * through `viu`, with the one the administrator last saw. Publishing then builds a patch by place,
 * passes it to `Balanco` and empties the draft.
 */
#include "servidor/admin/rascunho.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "motor/valores/json.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/balanco.h"
#include "servidor/banco/banco.h"
#include "servidor/rede/resultado.h"

namespace {

constexpr size_t TEXTO_MAX = 8000000, SALA_MAX = 60;
constexpr std::string_view CASA = "casa:", GERAL = "geral";
constexpr const char *INVALIDO = "Rascunho inválido.",
                     *MUDOU = "Outro administrador acaba de mudar o rascunho: veja de novo.";
constexpr const char* ENTRE_DE_NOVO =
    "O mapa foi atualizado pelo administrador: entre de novo para ver as mudanças.";

// Takes "casa:sala_1" but neither "casa:" alone nor a key with spaces, accents or more than 60
// characters.
bool eh_casa(std::string_view lugar) {
    if (!lugar.starts_with(CASA)) return false;
    lugar.remove_prefix(CASA.size());
    const auto serve = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
               c == '-';
    };
    return !lugar.empty() && lugar.size() <= SALA_MAX && std::ranges::all_of(lugar, serve);
}

// A lone "-" fails, since nothing is left after the sign. The number's size is not checked, only
// its form.
bool inteiro(std::string_view t) {
    if (t.starts_with('-')) t.remove_prefix(1);
    return !t.empty() && std::ranges::all_of(t, [](char c) { return c >= '0' && c <= '9'; });
}

// "-3,12" is a piece. "1,2,3" is not: it is split at the first comma, and "2,3" is no integer.
bool eh_pedaco(std::string_view lugar) {
    const size_t virgula = lugar.find(',');
    return virgula != lugar.npos && inteiro(lugar.substr(0, virgula)) && inteiro(lugar.substr(virgula + 1));
}

// What is published already, and the new edits after it.
Valor somar(const Valor& publicadas, const Valor& novas) {
    // Cloned, because the published list belongs to the live table: appending to it directly would
    // change the game's data before `Balanco` has accepted anything. Two published edits and three
    // new ones give a `$replace` list of five, the old ones first.
    const Valor r = publicadas.eh_lista() ? publicadas.clonar() : lista();
    for (const Valor& e : novas.elementos()) r.juntar(e);
    return dic({{"$replace", r}});
}

}  // namespace

Rascunho::Rascunho(AdminServidor& admin, Banco& banco, Balanco& balanco, RedeServidor& rede)
    : admin_(admin), banco_(banco), balanco_(balanco), rede_(rede) {
    using Cx = const Conexao::Ref&;
    admin.comando("admin:mapa:ler", [this](Cx, const Valor&) { return ler(); });
    admin.comando("admin:mapa:gravar", [this](Cx cx, const Valor& m) { return gravar(cx, m); });
    admin.comando("admin:mapa:publicar", [this](Cx cx, const Valor& m) { return publicar(cx, m); });
    admin.comando("admin:mapa:descartar", [this](Cx cx, const Valor& m) { return descartar(cx, m); });
}

Valor Rascunho::ler() {
    const Valor l = banco_.linha("SELECT ops, atualizado, autor FROM mapa_rascunho WHERE id = 1");
    // With no draft stored, `ops` is an empty dictionary, so callers can walk through it without
    // asking.
    return dic({{"ops", JS::nz(json_ou_nulo(l["ops"].vista()), dic())},
                {"atualizado", l["atualizado"]},
                {"autor", l["autor"]}});
}

Valor Rascunho::gravar(const Conexao::Ref& cx, const Valor& m) {
    const Valor& ops = m["ops"];
    if (!ops.eh_dic()) return recusa(INVALIDO);
    const std::string escrito = escrever_json(ops);
    // Measured on the JSON as it will be stored, not on the number of edits.
    if (texto::tamanho(escrito) > TEXTO_MAX)
        return recusa("Rascunho grande demais: publique uma parte primeiro.");
    // One bad place refuses the whole draft, and the stored one stays. `publicar` relies on this
    // check: a place that is neither "geral" nor a piece is taken for a room, and its prefix is
    // cut off unseen.
    for (const auto& [lugar, edicoes] : ops.itens())
        if (!edicoes.eh_lista() || !(lugar == GERAL || eh_casa(lugar) || eh_pedaco(lugar)))
            return recusa(INVALIDO);
    const bool ok = banco_.executar(
        "INSERT OR REPLACE INTO mapa_rascunho (id, ops, atualizado, autor) VALUES (1, ?, ?, ?)",
        {escrito, Banco::agora(), AdminServidor::autor(cx)});
    return ok ? feito() : recusa(NAO_GRAVOU);
}

// Nobody publishes, or throws away, what somebody else has drawn since he looked.
bool Rascunho::viu(const Valor& m) { return !m.tem("atualizado") || m["atualizado"] == ler()["atualizado"]; }

Valor Rascunho::publicar(const Conexao::Ref& cx, const Valor& m) {
    if (!viu(m)) return recusa(MUDOU);
    const Valor ops = ler()["ops"], vivas = dados().obter("map_edits");
    const Valor remendo = dic({{"world", dic()}, {"interiors", dic()}});
    size_t edicoes = 0;
    int64_t pedacos = 0, casas = 0;
    bool se_ve = false;
    for (const auto& [lugar, novas] : ops.itens()) {
        // A place whose edits were all taken back is skipped, so it enters neither the patch nor
        // the counts. A draft made up of such places is refused below as empty.
        if (novas.vazio()) continue;
        edicoes += novas.tamanho();
        // Turns true for "geral" or a room. If the draft touches nothing but pieces of the world,
        // players are not asked to enter again.
        se_ve |= !eh_pedaco(lugar);
        if (lugar == GERAL) {
            remendo.por(GERAL, somar(vivas[GERAL], novas));
        } else if (eh_pedaco(lugar)) {
            remendo["world"].por(lugar, somar(vivas["world"][lugar], novas));
            ++pedacos;
        } else {
            const std::string_view sala = lugar.substr(CASA.size());
            remendo["interiors"].por(sala, somar(vivas["interiors"][sala], novas));
            ++casas;
        }
    }
    if (edicoes == 0) return recusa("O rascunho está vazio.");

    Valor r;
    banco_.transacao([&] {
        // An edit that `Balanco` refuses makes this step return false before the DELETE, so the
        // draft stays for another try. The error itself leaves through `r`.
        r = balanco_.editar(cx, dic({{"map_edits", remendo}}), frase("mapa: %d edições", edicoes));
        return !r.tem("erro") && banco_.executar("DELETE FROM mapa_rascunho");
    });
    if (r.tem("erro")) return r;
    admin_.registrar(
        "admin:mapa-publicar", cx,
        frase("%d edições em %d pedaços do mapa e %d casas por dentro", edicoes, pedacos, casas));
    if (se_ve) rede_.avisar(admin_.online(), "aviso", dic({{"texto", ENTRE_DE_NOVO}}));
    return feito({{"edicoes", static_cast<int64_t>(edicoes)}, {"pedacos", pedacos}, {"casas", casas}});
}

Valor Rascunho::descartar(const Conexao::Ref& cx, const Valor& m) {
    if (!viu(m)) return recusa(MUDOU);
    banco_.executar("DELETE FROM mapa_rascunho");
    admin_.registrar("admin:mapa-descartar", cx, "");
    return feito();
}
