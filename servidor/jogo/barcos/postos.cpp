// Places aboard: who steers, who mans which cannon, who looks through the spyglass.
#include <algorithm>
#include <cmath>

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/texto.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"

// Gives up every place he has, whichever it is. `ocupar` calls it before it hands out a new one,
// and that is what keeps anybody from holding two.
void NavalServidor::Navio::liberar(int64_t quem) {
    std::ranges::replace(canhao, quem, 0);
    if (radar == quem) radar = 0;
    if (leme == quem) leme = 0;
}

bool NavalServidor::Navio::tem(int64_t quem) const {
    // False for the owner, who is never entered in his own crew. His hold on the helm is written
    // as `leme` 0, not as his number.
    return std::ranges::find(tripulacao, quem) != tripulacao.end();
}

// What was taken off the ship meanwhile has no place any more.
NavalServidor::Navio& NavalServidor::navio(const Conexao::Ref& dono) {
    // Makes an empty entry for an owner who has none, even if the caller only wants to look.
    // Callers go through here because the places are put right on each call, not when the fittings
    // change.
    Navio& n = navios_[dono->pers_id()];
    const Valor& barco = dono->ch["ship"];
    // Fewer cannons cut places off at the end: {7, 0, 9} on a ship with two left becomes {7, 0},
    // and 9 is on deck. New ones start at 0, free.
    n.canhao.resize(static_cast<size_t>(RegrasBarcos::canhoes(barco)));
    if (!RegrasBarcos::radar(barco)) n.radar = 0;
    // The helm falls back to the owner when the leave is withdrawn or the helmsman is no longer in
    // the crew.
    if (!n.leme_livre || !n.tem(n.leme)) n.leme = 0;
    return n;
}

std::string NavalServidor::posto_de(const Conexao::Ref& dono, int64_t quem) {
    const Navio& n = navio(dono);
    // The order decides for the owner: at a cannon or the radar he does not steer, though `leme`
    // is 0. With no such place he is at the helm unless somebody else is, so an owner who asks for
    // the deck finds himself steering again.
    if (std::ranges::find(n.canhao, quem) != n.canhao.end()) return "canhao";
    if (n.radar == quem) return "radar";
    return n.leme == quem || (quem == dono->pers_id() && !n.leme) ? "leme" : "conves";
}

// "", or why he cannot have that place.
std::string NavalServidor::ocupar(const Conexao::Ref& dono, const Conexao::Ref& cx, std::string_view quer,
                                  int canhao) {
    // Each refusal returns before `liberar`, so who is turned down keeps the place he had.
    Navio& n = navio(dono);
    const int64_t eu = cx->pers_id();
    const auto com = [&](int64_t quem, const char* senao) { return nome(quem, senao); };
    // The owner needs no leave and never finds it taken: whoever steers is told and sent to the
    // deck. `leme_livre` stays as it was, so a crew member may ask for the helm again.
    if (quer == "leme" && cx == dono) {
        if (const auto de = s_.presentes.do_personagem(n.leme))
            s_.rede.avisar(
                de, "aviso",
                dic({{"texto", frase("%s voltou ao leme: você foi para o convés.", dono->pers->nome)}}));
        n.leme = 0, n.liberar(eu);
    } else if (quer == "leme") {
        if (!n.leme_livre)
            return frase(
                "O leme é de %s: só com a permissão dele (janela do barco → \"Deixar a tripulação "
                "pilotar\").",
                dono->pers->nome);
        if (n.leme && n.leme != eu) return frase("O leme está com %s.", com(n.leme, "outro tripulante"));
        n.liberar(eu), n.leme = eu;
    } else if (quer == "conves") {
        n.liberar(eu);
    } else if (quer == "canhao") {
        if (n.canhao.empty()) return "Este navio não tem canhões instalados (instale na janela do barco).";
        // With a number it is that cannon or none. Without one he keeps the cannon he mans, or
        // else gets the first free one.
        auto lugar = std::ranges::find(n.canhao, eu);
        if (canhao >= 0)
            lugar = n.canhao.begin() + std::min<std::ptrdiff_t>(canhao, std::ssize(n.canhao));
        else if (lugar == n.canhao.end())
            lugar = std::ranges::find(n.canhao, 0);
        if (lugar == n.canhao.end())
            return canhao >= 0 ? "Esse canhão não existe." : "Todos os canhões estão ocupados.";
        if (*lugar && *lugar != eu)
            return frase("O canhão %d está com %s.", lugar - n.canhao.begin() + 1,
                         com(*lugar, "outro jogador"));
        // Free first, then take. The other way round `liberar` would wipe the place just given, if
        // he already had this one or not.
        n.liberar(eu), *lugar = eu;
    } else if (quer == "radar") {
        if (!RegrasBarcos::radar(dono->ch["ship"])) return "Este navio não tem radar (luneta) instalado.";
        if (n.radar && n.radar != eu) return frase("O radar está com %s.", com(n.radar, "outro jogador"));
        n.liberar(eu), n.radar = eu;
    } else {
        return "Lugar desconhecido.";
    }
    return "";
}

// A cannon's number counts when it is a whole one.
int NavalServidor::qual_canhao(const Valor& k) {
    constexpr double MUITOS = 1000;  // no ship carries as many
    // Bounded before the cast, since a double outside the range of int must not be converted. 2
    // stays 2, 2.5 and -7 give -1, and 5000 gives 1000, which `ocupar` then refuses.
    return JS::finito(k) && k.real() == std::floor(k.real())
               ? static_cast<int>(std::clamp(k.real(), -1.0, MUITOS))
               : -1;
}

// --- what players hear and ask of it ---

Valor NavalServidor::postos(const Conexao::Ref& dono) {
    const Navio& n = navio(dono);
    const std::string tipo = RegrasBarcos::tipo(dono->ch["ship"]);
    const bool dirige = posto_de(dono, dono->pers_id()) == "leme";
    const Valor canhao = lista();
    // One entry for each cannon in its order, null where it is free; "?" stands for a gunner who
    // is not present.
    for (const int64_t quem : n.canhao) canhao.juntar(quem ? Valor(nome(quem, "?")) : Valor());
    // A crew member at the helm comes first, then the owner if he steers; null when the owner mans
    // something else and nobody has taken over.
    return dic({{"leme", texto::ou_nulo(n.leme   ? nome(n.leme)
                                        : dirige ? dono->pers->nome
                                                 : "")},
                {"lemeLivre", n.leme_livre},
                {"canhao", canhao},
                {"radar", texto::ou_nulo(nome(n.radar))},
                {"temRadar", RegrasBarcos::radar(dono->ch["ship"])},
                {"tripulantes", n.tripulacao.size()},
                {"vagas", RegrasBarcos::vagas(tipo)}});
}

Valor NavalServidor::posto(const Conexao::Ref& cx, const Valor& m) {
    // Somebody ashore is his own owner here, so it is `navega` that turns him away.
    const auto dono = dono_do_navio(cx);
    if (!dono || !navega(dono)) return recusa("Você não está num navio.");
    const std::string quer = m["posto"].texto();
    const int k = qual_canhao(m["k"]);
    if (const std::string nao = ocupar(dono, cx, quer, k); !nao.empty()) return recusa(nao);
    s_.banco.registrar(cx, "navio:posto",
                       frase("%s: %s%s no %s de %s", cx->pers->nome, quer, k >= 0 ? frase(" %d", k + 1) : "",
                             RegrasBarcos::tipo(dono->ch["ship"]), dono->pers->nome));
    avisar(dono);
    return feito({{"posto", posto_de(dono, cx->pers_id())}, {"postos", postos(dono)}});
}

Valor NavalServidor::permitir_leme(const Conexao::Ref& cx, const Valor& m) {
    if (dono_do_navio(cx) != cx || !navega(cx))
        return recusa("Só quem dirige o próprio navio decide quem pilota.");
    Navio& n = navio(cx);
    n.leme_livre = JS::v(m["on"]);
    // Only withdrawing concerns a helmsman. He is looked up while `leme` still names him, because
    // `avisar` below goes through `navio`, which sets it to 0.
    if (const auto de = n.leme_livre ? nullptr : s_.presentes.do_personagem(n.leme)) {
        const std::string diz =
            frase("%s tirou a permissão do leme: você foi para o convés.", cx->pers->nome);
        s_.rede.avisar(de, "aviso", dic({{"texto", diz}}));
    }
    avisar(cx);
    return feito({{"lemeLivre", n.leme_livre}});
}

Valor NavalServidor::lugares(const Conexao::Ref& cx, const Valor& m) {
    auto dono = s_.presentes.do_jid(JS::texto(m["dono"]));
    if (!dono) dono = dono_do_navio(cx);
    if (!dono || !navega(dono)) return recusa("Navio não encontrado.");
    // Who is aboard already, the owner included, needs neither the group nor the distance; others
    // must pass the same two tests as for boarding.
    const bool nele = dono == dono_do_navio(cx);
    if (!nele && !s_.social->mesmo_grupo(dono->pers_id(), cx->pers_id()))
        return recusa(frase("Só quem é do grupo de %s pode embarcar no navio dele.", dono->pers->nome));
    if (const std::string nao = nele ? "" : nao_chega(cx, dono); !nao.empty()) return recusa(nao);
    return feito({{"dono", MundoServidor::jid(*dono)},
                  {"donoNome", dono->pers->nome},
                  {"tipo", RegrasBarcos::tipo(dono->ch["ship"])},
                  {"postos", postos(dono)},
                  {"meu", nele ? Valor(posto_de(dono, cx->pers_id())) : Valor()},
                  {"eDono", dono == cx}});
}

void NavalServidor::remo(const Conexao::Ref& cx, const Valor& m) {
    const auto dono = dono_do_navio(cx);
    // The ship is moved by its owner's game, so the oar is only passed on to him. Anybody not at
    // the helm is ignored without an answer, and so is the owner himself.
    if (!dono || dono == cx || posto_de(dono, cx->pers_id()) != "leme") return;
    const auto eixo = [](const Valor& v) {
        const double n = JS::num(v);
        // Finite is asked first because `std::clamp` would let a NaN through. 3 becomes 1, -0.4
        // stays, and what is no number becomes 0.
        return std::isfinite(n) ? std::clamp(n, -1.0, 1.0) : 0;
    };
    s_.rede.avisar(dono, "navio:remo",
                   dic({{"ix", eixo(m["ix"])}, {"iy", eixo(m["iy"])}, {"de", MundoServidor::jid(*cx)}}));
}
