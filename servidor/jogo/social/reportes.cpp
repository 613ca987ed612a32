/*
 * Takes what players write to the staff: reportar stores a bug or an idea, denunciar an accusation
 * against another player. Both clean the text, count in the database what the account sent in the
 * last hour, write one row with the circumstances of the moment and log it. The limits are counted
 * from the stored rows, so they outlast a restart and cover all characters of an account.
 */
#include "servidor/jogo/social/reportes.h"

#include <algorithm>

#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/texto.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

// FALAS is how many of the accused's last lines go along as proof. RESUMO shortens the text in the
// log only; the row has all of it.
constexpr size_t FALAS = 10, APARELHO_MAX = 120, VERSAO_MAX = 40, RESUMO = 120;

struct DeUmReporte {
    double min = 10, por_hora = 10;  // letters
    size_t max = 1000;
    void campos(auto&& f) { f.ou("textoMin", min), f.ou("textoMax", max), f.ou("porHora", por_hora); }
};
struct DeUmaDenuncia {
    Valor motivos;
    size_t max = 300;
    double por_hora = 6, repetir_min = 10;
    void campos(auto&& f) {
        f("motivos", motivos), f.ou("textoMax", max), f.ou("porHora", por_hora),
            f.ou("repetirMinutos", repetir_min);
    }
};

// Where he stands, in tiles instead of pixels, or null when he is not connected or has no place.
Valor lugar(const Conexao::Ref& cx) {
    const Presenca* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
    if (!p || !p->pos) return {};
    return dic(
        {{"mapa", p->pos->mapa}, {"x", JS::round(p->pos->x / TILE)}, {"y", JS::round(p->pos->y / TILE)}});
}

}  // namespace

Valor Reportes::reportar(const Conexao::Ref& cx, const Valor& m) {
    const auto& regra = ajustes<DeUmReporte>("servidor", "social", "reporte");
    const std::string tipo = m["tipo"].texto();
    if (tipo != "bug" && tipo != "melhoria") return recusa("Escolha: bug ou melhoria.");
    const std::string texto = s_.social->limpar_texto(m["texto"], regra.max);
    // Measured after cleaning and in letters, so bytes of accented letters do not help to reach
    // the minimum.
    if (static_cast<double>(texto::tamanho(texto)) < regra.min)
        return recusa(frase("Escreva um pouco mais (mínimo %s letras).", Valor(regra.min)));
    const double agora = static_cast<double>(Banco::agora());
    // IS instead of = because it also matches when the account is null, where = would count
    // nothing.
    const Valor quantos = s_.banco.valor("SELECT COUNT(*) FROM reportes WHERE contaId IS ? AND quando > ?",
                                         {cx->conta_id(), agora - HORA_MS});
    // With 10 an hour, the eleventh is refused until the oldest of them is more than an hour old.
    if (quantos.real() >= regra.por_hora)
        return recusa("Você já mandou muitos reportes nesta hora: espere um pouco.");

    // The three keys are there from the start, so the record has them as null when he has no
    // place; lugar then fills them in.
    const Valor onde = dic({{"mapa", Valor()}, {"x", Valor()}, {"y", Valor()}});
    onde.fundir(lugar(cx));
    onde.por("nivel", SocialServidor::nivel_de(cx)), onde.por("classe", cx->pers->classe);
    onde.por("aparelho", texto::ou_nulo(s_.social->limpar_texto(m["aparelho"], APARELHO_MAX)));
    onde.por("versao", texto::ou_nulo(s_.social->limpar_texto(m["versao"], VERSAO_MAX)));
    const int64_t id = s_.banco.inserir(
        "INSERT INTO reportes (quando, contaId, persId, persNome, tipo, texto, onde) VALUES (?, ?, ?, ?, ?, "
        "?, ?)",
        {agora, cx->conta_id(), cx->pers_id(), cx->pers->nome, tipo, texto, onde});
    // No id means that the row was not written, so he is told and nothing is logged.
    if (!id) return recusa(NAO_GRAVOU);
    s_.banco.registrar(
        cx, "social:reporte",
        frase("%s mandou %s nº %d: %s", cx->pers->nome, tipo, Valor(id), texto::primeiros(texto, RESUMO)));
    return feito({{"id", id}});
}

Valor Reportes::denunciar(const Conexao::Ref& cx, const Valor& m) {
    const auto& regra = ajustes<DeUmaDenuncia>("servidor", "social", "denuncia");
    const Valor alvo = s_.social->alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro(), eu = cx->pers_id();
    if (ele == eu) return recusa("Você não pode denunciar você mesmo.");
    // Has to be text and equal to an entry of the list, so free words do not get into the column
    // of reasons.
    if (!m["motivo"].eh_texto() || std::ranges::count(regra.motivos.elementos(), m["motivo"]) == 0)
        return recusa("Escolha o motivo da denúncia.");
    // Unlike in reportar there is no minimum here: the reason alone is enough.
    const std::string texto = s_.social->limpar_texto(m["texto"], regra.max);
    const double agora = static_cast<double>(Banco::agora());
    const Valor quantas =
        s_.banco.valor("SELECT COUNT(*) FROM denuncias WHERE deContaId IS ? AND quando > ?",
                       {cx->conta_id(), agora - HORA_MS});
    if (quantas.real() >= regra.por_hora)
        return recusa("Você já fez denúncias demais nesta hora: espere um pouco.");
    // With 10 minutes this is 600000 ms. It is counted for each accused character, whatever the
    // reason, on top of the limit per hour.
    const double repetir = regra.repetir_min * MINUTO_MS;
    if (!s_.banco
             .valor("SELECT 1 FROM denuncias WHERE deContaId IS ? AND alvoId = ? AND quando > ?",
                    {cx->conta_id(), ele, agora - repetir})
             .nulo())
        return recusa(frase("Você já denunciou %s agora há pouco.", alvo["nome"]));

    const Conexao::Ref outro = s_.presentes.do_personagem(ele);
    // Taken now, since his last lines are held only in memory with his connection. If he is
    // offline, the list is empty, his place is null and the level comes from the stored record.
    const Valor provas = dic({{"denunciante", lugar(cx)},
                              {"denunciado", lugar(outro)},
                              {"online", outro != nullptr},
                              {"nivel", outro ? Valor(SocialServidor::nivel_de(outro)) : alvo["nivel"]},
                              {"falas", Conversas::ultimas(outro, FALAS)}});
    // The names are stored beside the ids, so the row still shows what both were called at that
    // time.
    const int64_t id = s_.banco.inserir(
        "INSERT INTO denuncias (quando, deId, deNome, deContaId, alvoId, alvoNome, alvoContaId, motivo, "
        "texto, "
        "provas) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        {agora, eu, cx->pers->nome, cx->conta_id(), ele, alvo["nome"], alvo["contaId"], m["motivo"], texto,
         provas});
    if (!id) return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "social:denuncia",
                       frase("%s denunciou %s: %s%s (nº %d)", cx->pers->nome, alvo["nome"], m["motivo"],
                             texto.empty() ? "" : " — " + texto, Valor(id)));
    return feito({{"id", id}});
}
