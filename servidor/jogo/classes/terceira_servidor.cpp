/*
 * Raises a hero to his third class, then switches its aura and picks its ultimate. The checks read
 * the sheet at hand, the writes go through `mex->mexer`, and nobody is told of a change before its
 * answer is found free of `erro`. The constructor hands `pub` to the world, and so a hero's card
 * can show the title and aura that the other methods set.
 */
#include "servidor/jogo/classes/terceira_servidor.h"

#include <cctype>
#include <cmath>

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_terceira.h"
#include "servidor/ficha/mexer.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* AINDA_NAO = "Você ainda não tem a 3ª classe.";

}  // namespace

TerceiraServidor::TerceiraServidor(Servidor& s) : s_(s) {
    // The world keeps a lambda that holds `this`, so this object must stay alive and in place as
    // long as the world may call it.
    s_.mundo->terceira_pub = [this](const Conexao::Ref& cx) { return pub(cx); };
}

Valor TerceiraServidor::pub(const Conexao::Ref& cx) const {
    if (!RegrasTerceira::tem(cx->ch)) return {};
    const Valor def = RegrasTerceira::def(cx->ch["classId"].vista());
    return dic({{"t3", JS::ou(def["titulo"], def["nome"])},
                {"aura", RegrasTerceira::aura_ligada(cx->ch) ? def["aura"] : Valor()}});
}

Valor TerceiraServidor::tornar(const Conexao::Ref& cx, const Valor&) {
    Valor def;
    const Valor r =
        s_.mex->mexer(cx->pers_id(),
                      [&](const Valor& ch) -> std::string {
                          // The check runs inside the change, on the very sheet that is about to
                          // be written. A reason comes back as a bare phrase: "falta ouro" would
                          // leave as "Falta ouro.". The cast to unsigned char is needed because
                          // `toupper` is undefined for a negative char.
                          if (std::string nao = RegrasTerceira::pode(ch).value_or(""); !nao.empty()) {
                              nao[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(nao[0])));
                              return nao + ".";
                          }
                          // `def` lives outside the lambda, since the log and the answer need it
                          // later. A refusal leaves it null, which is why `erro` is looked at
                          // before it is used.
                          def = RegrasTerceira::def(ch["classId"].vista());
                          ch.por("terceira", dic({{"on", true},
                                                  {"aura", true},
                                                  {"ult", def["ultimates"][0]["id"]},
                                                  {"cdAte", 0},
                                                  {"desde", JS::agora()}}));
                          return {};
                      },
                      {.motivo = "terceira"});
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "pers:terceira",
                       frase("%s: %s → %s (nível %s)", cx->pers->nome, cx->pers->classe, def["nome"],
                             Personagem::nivel(cx->ch)));
    s_.mundo->anunciar(cx);
    return feito({{"terceira", cx->ch["terceira"]}, {"nome", def["nome"]}});
}

// Writes one key into a `terceira` that must exist already; both callers ask `tem` first.
Valor TerceiraServidor::mudar(const Conexao::Ref& cx, const char* motivo, const char* chave,
                              const Valor& valor) {
    return s_.mex->mexer(cx->pers_id(), [&](const Valor& ch) { ch["terceira"].por(chave, valor); },
                         {.motivo = motivo});
}

Valor TerceiraServidor::aura(const Conexao::Ref& cx, const Valor& m) {
    if (!RegrasTerceira::tem(cx->ch)) return recusa(AINDA_NAO);
    const bool liga = JS::v(m["on"]);
    // Asking for the state he already has succeeds without a write or an announcement.
    if (liga != RegrasTerceira::aura_ligada(cx->ch)) {
        if (const Valor r = mudar(cx, "aura", "aura", liga); r.tem("erro")) return r;
        s_.mundo->anunciar(cx);
    }
    return feito({{"aura", liga}});
}

Valor TerceiraServidor::por_ultimate(const Conexao::Ref& cx, const Valor& m) {
    if (!RegrasTerceira::tem(cx->ch)) return recusa(AINDA_NAO);
    const std::string id = m["id"].texto();
    if (RegrasTerceira::ult(cx->ch, id).nulo()) return recusa("Essa Ultimate não é da sua classe.");
    // Stands before the recharge check, so naming the ultimate he already has succeeds even while
    // it recharges.
    if (cx->ch["terceira"]["ult"].vista() == id) return feito({{"ult", id}});
    if (const double ms = RegrasTerceira::recarga_restante(cx->ch); ms > 0) {
        // Seconds are rounded up, so 1200 ms reads as 2 s and he is not told to come too early;
        // `ms` carries the unrounded time.
        const Valor nao =
            recusa(frase("Ultimate em recarga: espere %d s para trocar.", std::ceil(ms / 1000)));
        nao.por("ms", ms);
        return nao;
    }
    if (const Valor r = mudar(cx, "ultimate", "ult", id); r.tem("erro")) return r;
    return feito({{"ult", id}});
}
