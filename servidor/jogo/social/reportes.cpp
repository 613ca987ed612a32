#include "servidor/jogo/social/reportes.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/texto.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double HORA_MS = 3600000, MINUTO_MS = 60000;
constexpr size_t FALAS = 10, APARELHO_MAX = 120, VERSAO_MAX = 40, RESUMO = 120;
constexpr const char* NAO_GRAVOU = "O servidor não conseguiu gravar: nada mudou.";

Valor lugar(const Conexao::Ref& cx) {
    const Presenca* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
    if (!p || !p->pos) return {};
    return dic(
        {{"mapa", p->pos->mapa}, {"x", JS::round(p->pos->x / TILE)}, {"y", JS::round(p->pos->y / TILE)}});
}

}  // namespace

Valor Reportes::reportar(const Conexao::Ref& cx, const Valor& m) {
    const Valor regra = dados().obter("servidor")["social"]["reporte"];
    const std::string tipo = m["tipo"].texto();
    if (tipo != "bug" && tipo != "melhoria") return recusa("Escolha: bug ou melhoria.");
    const double min = JS::ou(regra["textoMin"], 10.0);
    const std::string texto =
        s_.social->limpar_texto(m["texto"], static_cast<size_t>(JS::ou(regra["textoMax"], 1000.0)));
    if (static_cast<double>(texto::tamanho(texto)) < min)
        return recusa(frase("Escreva um pouco mais (mínimo %s letras).", Valor(min)));
    const double agora = static_cast<double>(Banco::agora());
    const Valor quantos = s_.banco.valor("SELECT COUNT(*) FROM reportes WHERE contaId IS ? AND quando > ?",
                                         {cx->conta_id(), agora - HORA_MS});
    if (quantos.real() >= JS::ou(regra["porHora"], 10.0))
        return recusa("Você já mandou muitos reportes nesta hora: espere um pouco.");

    const Valor onde = dic({{"mapa", Valor()}, {"x", Valor()}, {"y", Valor()}});
    onde.fundir(lugar(cx));
    onde.por("nivel", SocialServidor::nivel_de(cx)), onde.por("classe", cx->pers->classe);
    onde.por("aparelho", texto::ou_nulo(s_.social->limpar_texto(m["aparelho"], APARELHO_MAX)));
    onde.por("versao", texto::ou_nulo(s_.social->limpar_texto(m["versao"], VERSAO_MAX)));
    const int64_t id = s_.banco.inserir(
        "INSERT INTO reportes (quando, contaId, persId, persNome, tipo, texto, onde) VALUES (?, ?, ?, ?, ?, "
        "?, ?)",
        {agora, cx->conta_id(), cx->pers_id(), cx->pers->nome, tipo, texto, onde});
    if (!id) return recusa(NAO_GRAVOU);
    s_.banco.registrar(
        cx, "social:reporte",
        frase("%s mandou %s nº %d: %s", cx->pers->nome, tipo, Valor(id), texto::primeiros(texto, RESUMO)));
    return feito({{"id", id}});
}

Valor Reportes::denunciar(const Conexao::Ref& cx, const Valor& m) {
    const Valor regra = dados().obter("servidor")["social"]["denuncia"], alvo = s_.social->alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro(), eu = cx->pers_id();
    if (ele == eu) return recusa("Você não pode denunciar você mesmo.");
    if (!m["motivo"].eh_texto() || std::ranges::count(regra["motivos"].elementos(), m["motivo"]) == 0)
        return recusa("Escolha o motivo da denúncia.");
    const std::string texto =
        s_.social->limpar_texto(m["texto"], static_cast<size_t>(JS::ou(regra["textoMax"], 300.0)));
    const double agora = static_cast<double>(Banco::agora());
    const Valor quantas =
        s_.banco.valor("SELECT COUNT(*) FROM denuncias WHERE deId = ? AND quando > ?", {eu, agora - HORA_MS});
    if (quantas.real() >= JS::ou(regra["porHora"], 6.0))
        return recusa("Você já fez denúncias demais nesta hora: espere um pouco.");
    const double repetir = JS::ou(regra["repetirMinutos"], 10.0) * MINUTO_MS;
    if (!s_.banco
             .valor("SELECT 1 FROM denuncias WHERE deId = ? AND alvoId = ? AND quando > ?",
                    {eu, ele, agora - repetir})
             .nulo())
        return recusa(frase("Você já denunciou %s agora há pouco.", alvo["nome"]));

    const Conexao::Ref outro = s_.presentes.do_personagem(ele);
    const Valor provas = dic({{"denunciante", lugar(cx)},
                              {"denunciado", lugar(outro)},
                              {"online", outro != nullptr},
                              {"nivel", outro ? Valor(SocialServidor::nivel_de(outro)) : alvo["nivel"]},
                              {"falas", Conversas::ultimas(outro, FALAS)}});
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
