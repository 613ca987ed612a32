/*
 * Takes what a player's game says about his hero and lets into the live record what the server can
 * accept. `dono` judges things and money, `salvar` the rest; a save that comes too soon waits in
 * `Estado` until `tick` or `gravar_pendente` takes it up. Both ways build a new record, put it at
 * `cx->ch` and end in `guardar`, which brings back the old record and the allowances when storing
 * fails. These allowances are the buckets in `Ritmo`, so they have to be copied before a check
 * draws from them.
 */
#include "servidor/ficha/vivo_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/personagem.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/ficha/limites_da_ficha.h"
#include "comum/regras/habilidades/fragmentos.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "servidor/banco/banco.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/conferir_dono.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/mesmas_partes.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/resultado.h"
#include "servidor/teste/modo_teste.h"

namespace {

using Motivos = std::vector<std::string>;

constexpr size_t FORCADOS = 10;  // saves in as many seconds: each of them is long to read and to write
constexpr double MINUTOS_GUARDADOS = 10;  // of what a bucket gets, beyond its slack
constexpr int64_t ATE_SABER_MS = 10000;   // a line may hang, and then his save waits for its turn
constexpr size_t MOTIVO_MAX = 30, CHAVE_MAX = 40, PERDIDAS_MAX = 50;
constexpr const char* NAO_BATE = "O servidor recusou dados que não batem com o jogo.";

std::string n(double numero) { return texto_de_numero(numero); }

Valor em_lista(const Motivos& motivos) {
    const Valor r = lista();
    for (const std::string& m : motivos) r.juntar(m);
    return r;
}

// Gives the bucket as it stands now. A new one starts with `folga` and gains `por_min` each
// minute, up to ten minutes' worth above `folga`. With 6 a minute and a slack of 20, one that held
// 5 holds 8 after thirty seconds and stops at 80. A clock that was set back adds nothing.
VivoServidor::Ritmo::Balde& balde(const Conexao::Ref& cx, const std::string& nome, double por_min,
                                  double folga) {
    const double agora = JS::agora();
    auto& b = cx->estado<VivoServidor::Ritmo>().baldes.try_emplace(nome, folga, agora).first->second;
    b.v =
        std::min(folga + MINUTOS_GUARDADOS * por_min, b.v + std::max(0.0, agora - b.t) / MINUTO_MS * por_min);
    // Also when the clock went back: with the later time kept, nothing would flow in until the
    // clock had caught up with it.
    b.t = agora;
    return b;
}

// Missing, infinite or negative experience counts as 0, so that the sums and comparisons below can
// rely on it.
double xp_de(const Valor& ch) { return JS::finito(ch["xp"]) ? std::max(0.0, ch["xp"].real()) : 0; }

// How far a character may have come in a trade that its player's game keeps account of.
void juntar_profissoes(const Valor& viva, const Valor& novo, bool teste) {
    if (!viva["professions"].eh_dic()) return;
    // A clone, since the live record has to stay as it is in case the save is refused or can't be
    // stored.
    const Valor juntas = viva["professions"].clonar(),
                meus = dados().obter("servidor")["coleta"]["profsDoAparelho"];
    const auto do_aparelho = meus.elementos();
    const double teto = RegrasColeta::teto_prof();
    for (const auto& [id, dita] : novo["professions"].itens()) {
        // Other trades keep the server's figures, whatever the game says, except in a test that
        // only measures.
        const bool conta = teste || std::any_of(do_aparelho.begin(), do_aparelho.end(),
                                                [&](const Valor& p) { return p.vista() == id; });
        if (!conta || !dita.eh_dic()) continue;
        const Valor& velha = juntas[id];
        const double nivel = dita["level"].real(), xp = xp_de(dita);
        // It only goes forward: from level 5 with 200 points, level 5 with 150 is passed over,
        // while level 6 with 0 is taken.
        if (nivel < velha["level"].real() || (nivel == velha["level"].real() && xp <= velha["xp"].real()))
            continue;
        juntas.por(id, dic({{"level", std::clamp(std::floor(nivel), 1.0, teto)}, {"xp", xp}}));
    }
    novo.por("professions", juntas);
}

// The record as the server has it, with what the player's game may write.
Valor por_o_que_vale(const Valor& viva, const Valor& dita) {
    const Valor novo = Valor::novo_dic(viva.tamanho());
    novo.fundir(viva);
    // A key outside this list is never read from `dita`. One that the game left out is removed
    // from the record too, save for the animals, which then stay as the server has them.
    for (const char* chave : Personagem::DO_JOGADOR) {
        if (dita.tem(chave))
            novo.por(chave, dita[chave]);
        else if (chave != Personagem::ANIMAIS)
            novo.tirar(chave);
    }
    // Nobody loads or rides what he has not learned to drive.
    const auto alheio = [&](const Valor& vid) {
        // Asked of the server's record, not of the one being built, which already holds what the
        // player sent.
        return JS::v(vid) && !contem(viva["veiculos"], vid.vista());
    };
    if (alheio(novo["vehicle"])) novo.por("vehicle", Valor());
    if (alheio(novo["veicEstacionado"]["vid"])) novo.por("veicEstacionado", Valor());
    // Nor calls himself what has been taken from him.
    if (const Valor& titulo = novo["titulo"];
        JS::v(titulo) && !RegrasMissoes::ganhou_titulo(viva, titulo.vista()))
        novo.por("titulo", Valor());
    return novo;
}

}  // namespace

Valor VivoServidor::dono(const Conexao::Ref& cx, const Valor& m) {
    if (!cx->ch.eh_dic()) return recusa("Personagem ainda não carregado.");
    const Valor atual = Personagem::parte_dono(cx->ch);
    const int64_t versao = cx->estado<EstadoFicha>().versao;
    // Answered before anything is judged: a change made on an older version would bring back
    // things that have gone since. The game gets the present state to go on from.
    if (m["versao"].eh_numero() && m["versao"].real() != static_cast<double>(versao))
        return dic(
            {{"erro", "desatualizado"}, {"corrigir", atual}, {"versao", versao}, {"silencioso", true}});
    if (!m["dono"].eh_dic()) return recusa("Dados inválidos.");

    const Valor nova = Personagem::parte_dono(m["dono"]);  // nobody else holds what a request brought
    // An amount that isn't a finite number becomes 0 before any check reckons with it.
    nova.por("bronze", JS::finito(m["dono"]["bronze"]) ? m["dono"]["bronze"] : Valor(0));
    Motivos motivos;
    // May move things about in `nova` itself; the answer at the end then has to carry them back.
    const bool ajustou = conferir_dono::ajustar_lugares(cx->ch, nova, motivos);
    conferir_dono::conferir(seg_, cx->ch, nova, motivos);
    // Only a store whose contents differ needs to be within reach, so a request that repeats a
    // distant one unchanged passes.
    if (alcanca && !modo_teste().isento(cx->admin()))
        for (const char* onde : {"shipHold", "boatFish", "vehicleCargo", "bankItems", "houseChest", "bank"})
            if (!conferir_dono::mesmas_coisas(atual[onde], nova[onde]) && !alcanca(cx, onde))
                motivos.push_back(std::string("mexeu de longe em ") + onde);
    // A copy, taken before `conferir_ritmo` draws from the buckets; `guardar` puts it back if
    // storing fails.
    const Ritmo ritmo = cx->estado<Ritmo>();
    // Comes last and only without other reasons, so that a change already refused costs him no
    // allowance.
    if (motivos.empty() && !modo_teste().isento(cx->admin())) conferir_ritmo(cx, atual, nova, motivos);

    // Here the refusal is only measured: the log tells what would have been turned down, and the
    // change goes on.
    if (!motivos.empty() && modo_teste().so_mede(cx->admin())) {
        banco_.registrar("seguranca:teste-teria-recusado", cx->conta_id(), {},
                         cx->pers->nome + " (dono): " + texto::juntos(motivos, "; "));
        motivos.clear();
    }
    if (!motivos.empty()) {
        const std::string motivo(texto::primeiros(JS::ou(m["motivo"], "jogo"), MOTIVO_MAX));
        banco_.registrar("seguranca:dono-recusado", cx->conta_id(), cx->ip,
                         cx->pers->nome + " (" + motivo + "): " + texto::juntos(motivos, "; "));
        return dic({{"erro", "O servidor não aceitou essa mudança."},
                    {"corrigir", atual},
                    {"motivos", em_lista(motivos)}});
    }

    // The record is replaced, not altered in place: `antes` must still hold the old state, both
    // for `gravar` and for the way back.
    const Valor antes = cx->ch;
    cx->ch = dic();
    cx->ch.fundir(antes);
    Personagem::por_dono(cx->ch, nova);
    if (!guardar(cx, antes, ritmo)) return dic({{"erro", NAO_GRAVOU}, {"corrigir", atual}});
    if (mudou_mochila) laco().depois(vida_, 0, [this, cx] { mudou_mochila(cx); });  // once he has his answer
    // Without adjustment his game already shows what was stored; otherwise it needs `nova`, or the
    // next request would start from other places.
    if (!ajustou) return feito();
    return feito({{"corrigir", nova}, {"versao", versao}, {"silencioso", true}});
}

// Stores what has become the live record. When that fails, all is as it was before: its allowances too.
bool VivoServidor::guardar(const Conexao::Ref& cx, const Valor& antes, const Ritmo& ritmo) {
    // Whoever calls this has already put the new record at `cx->ch` and passes the old one with
    // the allowances as they were before the checks.
    if (pers_.gravar(cx, antes)) return true;
    cx->ch = antes;
    cx->estado<Ritmo>() = ritmo;
    return false;
}

void VivoServidor::conferir_ritmo(const Conexao::Ref& cx, const Valor& atual, const Valor& nova,
                                  Motivos& motivos) {
    const LimitesDaFicha& r = LimitesDaFicha::agora();
    const auto ganho = conferir_dono::ganhos(atual, nova);
    // Both references are held at once, so `baldes` has to be a map whose elements stay valid when
    // another is added.
    auto& itens = balde(cx, "itens", r.itens_minuto, r.itens_folga);
    auto& bronze = balde(cx, "bronze", r.bronze_minuto, r.bronze_folga);
    if (ganho.itens > itens.v)
        motivos.push_back("ganhou " + n(ganho.itens) +
                          " itens de uma vez (possível agora: " + n(std::floor(itens.v)) + ")");
    if (ganho.bronze > bronze.v)
        motivos.push_back("ganhou " + n(ganho.bronze) +
                          " de ouro de uma vez (possível agora: " + n(std::floor(bronze.v)) + ")");
    // Both gains are judged before either bucket is touched: too much gold must not use up the
    // allowance for items.
    if (!motivos.empty()) return;
    itens.v -= ganho.itens;
    // Gold that was spent is a negative gain, and must not fill the bucket.
    bronze.v -= std::max(0.0, ganho.bronze);
}

Valor VivoServidor::salvar(const Conexao::Ref& cx, const Valor& m) {
    const Valor regras = dados().obter("servidor")["personagem"];
    // Measured before the text is parsed, so that an oversized one costs no more than its length.
    if (!m["dados"].eh_texto() ||
        static_cast<double>(texto::tamanho(m["dados"].vista())) > JS::ou(regras["salvarMaxBytes"], 400000.0))
        return recusa("Dados grandes demais.");
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    const double entre = JS::ou(regras["salvarMinSegundos"], 5.0) * 1000;
    // With five seconds between saves and the last one two seconds ago, three remain. If the last
    // one seems to lie a minute ahead, `min` makes the wait five seconds instead of sixty-five.
    const double espera = std::min(e.ultimo, agora) + entre - agora;  // the clock may have been set back
    const bool ja = JS::v(m["forcar"]) && Seguranca::janela(cx, "salvar", FORCADOS, FORCADOS * SEGUNDO_MS);
    if (espera > 0 && !ja) {
        // The newest save takes the place of one that was waiting. `ultimo` doesn't move here, so
        // `em` stays at the same moment and frequent saving can't put it off for ever.
        e.pendente = {m["dados"].texto(), cx->admin(), agora, agora + espera};
        return feito({{"adiado", true}});
    }
    // What was waiting is older than this save and would later overwrite it.
    e.pendente.reset();
    // Set before the save is judged, so a refused one starts the wait as well.
    e.ultimo = agora;
    return estado_de(cx, m["dados"].vista(), cx->admin());
}

void VivoServidor::deu_nivel(const Conexao::Ref& cx) {
    // Until then `reconciliar_xp` keeps the server's level and experience, since a save may have
    // been written before the game heard of the new level. Both places must read the clock of
    // `laco()`.
    cx->estado<Estado>().nivel_velho_ate = laco().agora() + ATE_SABER_MS;
}

Valor VivoServidor::gravar_pendente(const Conexao::Ref& cx) {
    auto* e = cx->estado_ou_nada<Estado>();
    if (!e || !e->pendente || !cx->pers) return {};
    // Moved out before the slot is emptied: `estado_de` works on a view of this text, so `p` has
    // to live until it returns. `admin` is what he was when he sent it.
    const Estado::Pendente p = std::move(*e->pendente);
    e->pendente.reset();
    e->ultimo = JS::agora();
    return estado_de(cx, p.dados, p.admin);
}

std::vector<Conexao::Ref> VivoServidor::tick(std::span<const Conexao::Ref> no_mundo) {
    std::vector<Conexao::Ref> vencidos, recusados;
    const double agora = JS::agora();
    // The due ones are gathered before any is stored, so that `no_mundo` isn't being walked while
    // the callbacks of a save run. A save that began to wait in the future shows a clock set back,
    // and is due at once.
    for (const Conexao::Ref& cx : no_mundo)
        if (const auto* e = cx->estado_ou_nada<Estado>();
            e && e->pendente && (e->pendente->em <= agora || e->pendente->desde > agora))
            vencidos.push_back(cx);
    for (const Conexao::Ref& cx : vencidos)
        if (JS::v(gravar_pendente(cx)["recusado"])) recusados.push_back(cx);
    // Those whose record failed the check, for the caller to deal with; a save that merely
    // couldn't be stored doesn't carry that mark.
    return recusados;
}

Valor VivoServidor::estado_de(const Conexao::Ref& cx, std::string_view texto, bool admin) {
    const Valor salvo = json_ou_nulo(texto);
    if (!salvo.eh_dic() || !salvo["character"].eh_dic()) return recusa("Dados inválidos.");
    return estado(cx, salvo["character"], admin);
}

// `dita` comes from the player's game, and nobody else holds it.
Valor VivoServidor::estado(const Conexao::Ref& cx, const Valor& dita, bool admin) {
    if (!cx->ch.eh_dic()) return recusa("Personagem ainda não carregado.");
    const auto registrar = [&](const char* tipo, const std::string& detalhe) {
        banco_.registrar(tipo, cx->conta_id(), {}, detalhe);
    };
    const std::string& nome = cx->pers->nome;
    if (JS::texto(dita["name"]) != nome || JS::texto(dita["classId"]) != cx->pers->classe) {
        registrar("save:recusado", "nome/classe trocados (" + nome + ")");
        return recusa("Nome e classe não podem mudar.");
    }

    auto& e = cx->estado<Estado>();
    const Valor viva = cx->ch;
    // Copied before `reconciliar_xp` draws from the bucket for experience.
    const Ritmo ritmo = cx->estado<Ritmo>();
    const Valor novo = por_o_que_vale(viva, dita);
    reconciliar_xp(cx, novo, admin);
    // Where the server keeps health and mana itself, its figures replace whatever the game sent.
    if (const auto* vida = cx->estado_ou_nada<EstadoVida>()) {
        novo.por("hp", JS::round(vida->hp));
        novo.por("mana", JS::round(vida->mana));
    }
    if (reconciliar_fazendas) reconciliar_fazendas(cx, novo);
    juntar_profissoes(viva, novo, modo_teste().so_mede(admin));
    anotar_perdidas(cx, dita, novo);
    // Crystals that he can't have paid for stay as they were.
    if (!admin && !(novo["talents"] == viva["talents"]) &&
        fragmentos::gastos(novo) > fragmentos::ganhos(novo))
        novo.por("talents", viva["talents"]);

    if (!admin) {
        // Judges the record after the corrections above, so experience that was cut down is no
        // longer a reason to refuse. The live record hasn't been replaced yet and needs no way
        // back.
        if (const Motivos motivos = conferir(cx, novo); !motivos.empty()) {
            registrar("seguranca:save-recusado", nome + ": " + texto::juntos(motivos, "; "));
            return dic({{"erro", NAO_BATE}, {"recusado", true}, {"motivos", em_lista(motivos)}});
        }
    }

    // Only after the checks: they measure the time since the last accepted save, and would find
    // none if this came first.
    e.aceito = JS::agora();
    manter_mesmas_partes(viva, novo);
    cx->ch = novo;
    // Runs on the new record before it is stored, so what it changes there is stored with it.
    if (ao_estado) ao_estado(cx);
    if (!guardar(cx, viva, ritmo)) return recusa(NAO_GRAVOU);
    return feito();
}

// Whoever forgot to name a key in `Personagem::DO_JOGADOR` reads here why nobody finds again what he had set.
void VivoServidor::anotar_perdidas(const Conexao::Ref& cx, const Valor& dita, const Valor& novo) {
    const Valor coisas = Personagem::parte_dono(novo);  // come by themselves
    for (const auto& [chave, valor] : dita.itens()) {
        // The names are shared by all players and limited in number, so that invented keys can't
        // fill the log.
        if (valor.nulo() || novo.tem(chave) || coisas.tem(chave) || perdidas_.size() >= PERDIDAS_MAX)
            continue;
        if (std::ranges::any_of(Personagem::DO_SERVIDOR, [&](const char* k) { return chave == k; })) continue;
        const std::string nome(texto::primeiros(chave, CHAVE_MAX));
        if (perdidas_.insert(nome).second)
            banco_.registrar("save:chave-ignorada", cx->conta_id(), {}, cx->pers->nome + ": " + nome);
    }
}

// Things and money are judged when they come by themselves.
Motivos VivoServidor::conferir(const Conexao::Ref& cx, const Valor& novo) const {
    const Valor sem_coisas = dic({{"level", novo["level"]},
                                  {"xp", novo["xp"]},
                                  {"currency", novo["currency"]},
                                  {"bank", novo["bank"]},
                                  {"inventory", lista()},
                                  {"bankItems", lista()},
                                  {"houseChest", lista()},
                                  {"equipment", dic()}});
    const double aceito = cx->estado<Estado>().aceito;
    // Without an accepted save on this connection the elapsed time is given as 0.
    return seg_.conferir_save(cx->ch, sem_coisas, aceito > 0 ? JS::agora() - aceito : 0);
}

void VivoServidor::reconciliar_xp(const Conexao::Ref& cx, const Valor& novo, bool admin) {
    const Valor servidor = dados().obter("servidor");
    const Valor& regra = servidor["combate"]["xpEstado"];
    const LimitesDaFicha& save = LimitesDaFicha::agora();
    const double nivel = Personagem::nivel(cx->ch), xp = xp_de(cx->ch);
    if (laco().agora() < cx->estado<Estado>().nivel_velho_ate) {
        novo.por("level", nivel), novo.por("xp", xp);
        return;
    }
    // A level that isn't a finite number counts as 1, which can't raise anything.
    const double dito = JS::finito(novo["level"]) ? std::floor(novo["level"].real()) : 1;
    const double nivel_dito = std::clamp(dito, 1.0, RegrasCombate::nivel_max()), xp_dito = xp_de(novo);

    // Far too many levels: the save stays as it is, and is refused for them.
    const double folga_niveis = save.niveis_folga, aceito = cx->estado<Estado>().aceito;
    const double desde = std::max(save.minutos_min * MINUTO_MS, aceito > 0 ? JS::agora() - aceito : 0);
    // With 6 levels an hour, half an hour since the last save and a slack of 2, up to 5 levels
    // pass: 3 and the 2. `minutos_min` keeps the span from shrinking to nothing between quick
    // saves.
    const double niveis = std::ceil(save.niveis_hora * desde / HORA_MS) + folga_niveis;
    if (!admin && nivel_dito - nivel > niveis) return;

    // Starts from the server's figures, so a save that claims less changes nothing: it can't take
    // a level away.
    const Valor vale = dic({{"level", nivel}, {"xp", xp}, {"nivelTrava", cx->ch["nivelTrava"]}});
    const double excesso = RegrasCombate::xp_entre(nivel, xp, nivel_dito, xp_dito);
    if (excesso > 0) {
        const double por_nivel = RegrasCombate::xp_nivel(nivel);
        // The larger of the two counts. With the defaults and no multiplier, a level of 500 points
        // gives 1500, one of 1000 gives 2000.
        const double folga =
            std::max(regra["folgaMin"].real(1500) * JS::ou(dados().obter("game")["xpMult"], 1.0),
                     regra["niveisFolga"].real(2) * por_nivel);
        auto& b = balde(cx, "xpEstado", regra["niveisPorMinuto"].real(1) * por_nivel / 60, folga);
        double concedido = excesso;
        // With 120.7 in the bucket, a claim of 300 is granted 120 and leaves it empty; a claim of
        // 100 is granted whole and leaves 20.7. An admin who isn't exempt gets the full claim, and
        // the log tells of it.
        if (excesso > b.v && !modo_teste().isento(admin)) {
            const std::string relato = cx->pers->nome;
            if (admin) {
                banco_.registrar("seguranca:teste-teria-recusado", cx->conta_id(), {},
                                 relato + " (xp): +" + n(excesso) +
                                     " XP no estado (possível agora: " + n(std::floor(b.v)) + ")");
            } else {
                concedido = std::floor(b.v);
                banco_.registrar(
                    "seguranca:xp-recusado", cx->conta_id(), cx->ip,
                    relato + ": +" + n(excesso) + " XP vindo do aparelho (aceito " + n(concedido) + ")");
            }
        }
        b.v = concedido < excesso ? 0 : std::max(0.0, b.v - excesso);
        // The levels come from adding the granted points to the server's own state, not from the
        // level that the game named.
        RegrasCombate::somar_xp(vale, concedido);
    }
    // Never more levels at once than a save may bring: then one point short of the next.
    if (const double teto = nivel + folga_niveis;
        !modo_teste().isento(admin) && vale["level"].real() > teto) {
        // From level 10 with a slack of 3, reaching 13 is allowed; 15 becomes 12 with one point
        // missing to 13. Without slack the level stays, and so does the server's experience.
        vale.por("level", std::max(nivel, teto - 1));
        vale.por("xp", folga_niveis > 0 ? RegrasCombate::xp_nivel(teto - 1) - 1 : xp);
    }
    novo.por("level", vale["level"]);
    novo.por("xp", vale["xp"]);
}
