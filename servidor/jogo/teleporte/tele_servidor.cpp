/*
 * Handles a teleport in two requests that meet in the `Carga` kept on the connection. `iniciar`
 * notes when and where the charge began. `ir` checks that enough time has passed and that he was
 * left in peace, picks the totem and writes the recharge into his record. Only then does it move
 * him. Both requests pass the same refusals first, and these also prove that the states read
 * afterwards exist.
 */
#include "servidor/jogo/teleporte/tele_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr double FOLGA_DA_CARGA_MS = 500;  // the message was on its way
constexpr double CHEIA_MS = 5000;          // so long a full charge waits for him
constexpr double PASSO_PX = 2 * TILE;      // his last step is reported after the charge began
constexpr double ALIVIO_MAX = 0.6;

// The table holds seconds, the rest of the code counts in milliseconds: 5 becomes 5000. `padrao_s`
// is in seconds too.
double ajuste_ms(const char* chave, double padrao_s) {
    return dados().obter("game")["teleporteUniversal"][chave].real(padrao_s) * 1000;
}

// What keeps him from charging the scroll, its own rest included; null when nothing does.
Valor nao_carrega(const Conexao& cx, double agora) {
    // `impedido` has to come first: it refuses when there is no loaded record, and the next test
    // reads that record.
    if (const std::string nao = TeleServidor::impedido(cx); !nao.empty()) return recusa(nao);
    // Rounded up, so that 1200 ms left is told as 2 s and he is not sent back too early.
    if (const double falta = JS::num(cx.ch["teleUniAte"]) - agora; falta > 0)
        return dic({{"erro", "Teleporte em recarga: " + JS::texto(std::ceil(falta / 1000)) + " s."},
                    {"recAte", cx.ch["teleUniAte"]}});
    return {};
}

// Reads his position without a check, so call it only after `nao_carrega` has found nothing. The
// map is compared before the distance, which means nothing between two maps.
bool perturbado(const Conexao& cx, const TeleServidor::Carga& carga) {
    const auto* vida = cx.estado_ou_nada<EstadoVida>();
    const Posicao& aqui = *cx.estado_ou_nada<Presenca>()->pos;
    return (vida && vida->ult_dano > carga.inicio) || aqui.mapa != carga.onde.mapa ||
           aqui.distancia(carga.onde) > PASSO_PX;
}

// Relief from several running buffs adds up, but only to the maximum: 0.4 and 0.4 give 0.6, so a
// recharge of 60 s never falls below 24 s.
double alivio(const Valor& ch, double agora) {
    double soma = 0;
    for (const Valor& b : ch["buffsServidor"].elementos())
        if (b["bonus"].vista() == "teleporte" && JS::num(b["until"]) > agora) soma += b["value"].real();
    return std::min(ALIVIO_MAX, soma);
}

// The saved totem counts only while the table still knows it; otherwise the one nearest to `de` is
// taken.
std::string destino(const Valor& ch, const Vec2& de) {
    const std::string salvo = JS::texto(ch["tpSalvo"]);
    return !salvo.empty() && RegrasBalcao::totens().tem(salvo) ? salvo : RegrasBalcao::totem_perto(de);
}

}  // namespace

std::string TeleServidor::impedido(const Conexao& cx) {
    const Valor& ch = cx.ch;
    const auto* pos = cx.estado_ou_nada<Presenca>();
    const auto* salva = cx.estado_ou_nada<PosicaoSalva>();
    const auto* vida = cx.estado_ou_nada<EstadoVida>();
    if (!ch.eh_dic()) return "Personagem ainda não carregado.";
    if (!salva || !salva->mundo || !pos || !pos->pos || pos->pos->mapa.starts_with("masm:"))
        return "Na masmorra não dá: o teleporte é só no mundo aberto.";
    if (salva->em_evento) return "Da Arena não se foge: no fim do evento você volta para onde estava.";
    if (vida && vida->morto) return "Você está caído.";
    if (RegrasItens::leva_pacote(ch)) return "Teleporte bloqueado: você está levando um pacote.";
    if (JS::v(ch["vehicle"])) return "Desça do transporte antes de usar o teleporte.";
    if (Personagem::preso(ch)) return "Preso: sem teleporte até o fim da pena.";
    return "";
}

void TeleServidor::levar(const Conexao::Ref& cx, double x, double y) {
    s_.naval->soltar(cx);
    Posicao la;
    la.x = x, la.y = y;
    s_.mundo->levar(cx, std::move(la));
}

Valor TeleServidor::iniciar(const Conexao::Ref& cx, const Valor&) {
    const double agora = JS::agora();
    if (Valor nao = nao_carrega(*cx, agora); !nao.nulo()) return nao;
    // Asking again while charging starts the charge anew, with a new time and a new place.
    cx->estado<Carga>() = {agora, *cx->estado<Presenca>().pos};
    return feito({{"seg", ajuste_ms("carregarSeg", 5) / 1000}});
}

Valor TeleServidor::ir(const Conexao::Ref& cx, const Valor&) {
    const double agora = JS::agora();
    if (Valor nao = nao_carrega(*cx, agora); !nao.nulo()) return nao;
    Carga& carga = cx->estado<Carga>();
    const double ha = agora - carga.inicio, cheia = ajuste_ms("carregarSeg", 5);
    // With a charge of 5 s, he may go from 4.5 s to 10 s after it began. Coming too early leaves
    // the charge as it is, so he can simply ask again.
    if (carga.inicio <= 0 || ha < cheia - FOLGA_DA_CARGA_MS || ha > cheia + CHEIA_MS)
        return recusa("Carregue o teleporte primeiro.");
    if (perturbado(*cx, carga)) {
        carga.inicio = 0;
        return recusa("Teleporte cancelado: você se mexeu ou levou um golpe.");
    }
    // Nearness is measured from his place in the open world, as he may be on another map now.
    // `impedido` has made sure that this place is known.
    const std::string id = destino(cx->ch, *cx->estado<PosicaoSalva>().mundo);
    if (id.empty()) return recusa("Nenhum Teleportador no mundo.");

    // A recharge of 60 s with a relief of 0.25 ends 45 s from now.
    const double pronto = agora + ajuste_ms("recargaSeg", 60) * (1 - alivio(cx->ch, agora));
    // The recharge is stored before he moves. When that fails he stays where he is, and his charge
    // remains for another try.
    const Valor r = s_.mex->mexer(cx->pers_id(), [&](const Valor& ch) { ch.por("teleUniAte", pronto); },
                                  {.motivo = "teleporte"});
    if (r.tem("erro")) return r;
    carga.inicio = 0;
    const Vec2 la = RegrasBalcao::no_totem(id);
    levar(cx, la.x, la.y);
    return feito({{"regiao", id}, {"x", la.x}, {"y", la.y}, {"recAte", pronto}});
}
