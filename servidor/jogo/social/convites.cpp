/*
 * Keeps open offers in memory under a running number, from mandar, which shows the invited player
 * a card, to responder, which takes the offer out and hands it to trades, parties or guilds.
 * Expired ones are not removed by a timer: mandar sweeps them out, and the readers check the time
 * themselves.
 */
#include "servidor/jogo/social/convites.h"

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

bool venceu(const Valor& c) { return c["expira"].real() <= JS::agora(); }
// The direction matters: an offer from A to B is not one from B to A.
bool entre(const Valor& c, int64_t de, int64_t para) {
    return c["de"].inteiro() == de && c["para"].inteiro() == para;
}

// What the invited player's game shows.
Valor cartao(const Valor& c) {
    return dic({{"id", c["id"]},
                {"tipo", c["tipo"]},
                {"de", dic({{"persId", c["de"]}, {"nome", c["deNome"]}, {"classe", c["deClasse"]}})},
                {"expira", c["expira"]},
                {"guildaId", c["guildaId"]},
                {"guilda", c["guilda"]}});
}

// Begins with a space because it follows the word "convite" in the sentence. As in responder, what
// is neither trade nor party counts as guild.
const char* para_que(std::string_view tipo) {
    return tipo == "troca" ? " de troca" : tipo == "grupo" ? " para o grupo" : " para a guilda";
}

}  // namespace

Valor Convites::mandar(const std::string& tipo, const Conexao::Ref& de, const Conexao::Ref& para,
                       const Valor& extra) {
    // Swept first, so that an expired offer does not stand in the way of a new one of the same
    // type.
    std::erase_if(convites_, [](const auto& c) { return venceu(c.second); });
    const int64_t quem = de->pers_id(), a_quem = para->pers_id();
    if (const Valor nao = s_.social->bloqueios.barra(quem, a_quem, "convites"); !nao.nulo()) return nao;
    // Only the same type in the same direction is a repeat; a trade and a party may be offered
    // side by side.
    for (const auto& [id, c] : convites_)
        if (entre(c, quem, a_quem) && c["tipo"].vista() == tipo)
            return recusa("Você já mandou esse convite: espere a resposta.");
    const double segundos = JS::ou(dados().obter("servidor")["social"]["conviteSegundos"], 60.0);
    const Valor c = dic({{"id", ++ultimo_},
                         {"tipo", tipo},
                         {"de", quem},
                         {"deNome", de->pers->nome},
                         {"deClasse", de->pers->classe},
                         {"para", a_quem},
                         {"expira", JS::agora() + segundos * SEGUNDO_MS}});
    // What the type adds goes into the same record, where cartao looks for guildaId and guilda.
    c.fundir(extra);
    convites_[ultimo_] = c;
    s_.rede.avisar(para, "social:convite", cartao(c));
    return feito({{"convite", ultimo_}});
}

Valor Convites::para(int64_t id) const {
    const Valor r = lista();
    for (const auto& [numero, c] : convites_)
        if (c["para"].inteiro() == id && !venceu(c)) r.juntar(cartao(c));
    return r;
}

void Convites::esquecer(int64_t id) {
    std::erase_if(convites_, [&](const auto& c) {
        return c.second["de"].inteiro() == id || c.second["para"].inteiro() == id;
    });
}

void Convites::esquecer(int64_t a, int64_t b) {
    // Both directions, so the order of the two ids makes no difference.
    std::erase_if(convites_, [&](const auto& c) { return entre(c.second, a, b) || entre(c.second, b, a); });
}

Valor Convites::responder(const Conexao::Ref& cx, const Valor& m) {
    // An id that is not a number becomes 0, which is never found, since the numbering starts at 1.
    // Somebody else's invitation gets the same answer as a missing one.
    const auto it = convites_.find(SocialServidor::inteiro(m["id"]).value_or(0));
    if (it == convites_.end() || it->second["para"].inteiro() != cx->pers_id())
        return recusa("Esse convite não existe mais.");
    // Held here because the entry goes next, and tipo below is a view into it. Erasing before
    // anything is decided means that a second answer finds nothing, even if joining is then
    // refused.
    const Valor c = it->second;
    convites_.erase(it);
    if (venceu(c)) return recusa("O convite venceu.");
    const std::string_view tipo = c["tipo"].vista();
    if (!JS::v(m["aceitar"])) {
        s_.social->dizer(c["de"].inteiro(),
                         frase("%s recusou o seu convite%s.", cx->pers->nome, para_que(tipo)));
        return feito({{"recusado", true}});
    }
    if (tipo == "troca") return s_.social->trocas.abrir(cx, c);
    if (tipo == "grupo") return s_.social->grupos.aceitar(cx, c);
    return s_.guildas->aceitar(cx, c);
}
