/*
 * Moves a character between its stored record and the list of those present. `entrar` clears out
 * whatever this connection or another one still plays, reads the record, fills the connection and
 * only then announces it. `deixar` goes the other way: store, `sair` with its hooks, let go of the
 * character; `largar` and `expulsar` are built on it. What modules remember goes from the
 * connection into `lembrancas_` on leaving and back on entering.
 */
#include "servidor/ficha/entrada.h"

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/banco/banco.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/rede/presentes.h"
#include "servidor/rede/rede_servidor.h"
#include "servidor/rede/resultado.h"

namespace {

constexpr int OUTRO_APARELHO = 4009;
// Until then every allowance that could be used up is full again.
constexpr int64_t LEMBRAR_MS = 2 * HORA_MS;
constexpr size_t VEZES_POR_VOLTA = 120;  // of `gravar_alguns`, until everyone was stored

std::string segundos(const char* chave, double padrao) {
    return texto_de_numero(dados().obter("servidor")["combate"][chave].real(padrao));
}
std::string sem_dano() {
    return "Você está em combate: espere " + segundos("emCombateS", 15) + " s sem levar dano";
}

}  // namespace

Valor Entrada::nascer_de(const Valor& faccao) {
    const Valor net = dados().obter("world")["net"];
    // The side names a town and `towns` gives its tile. An unknown side or town falls through to
    // `start`, and without a list there to 0, 0.
    const Valor cidade = dados().obter("game")["faccoes"]["lista"][faccao.vista()]["nascer"];
    for (const Valor& onde : {net["towns"][cidade.vista()], net["start"]})
        if (onde.eh_lista()) return onde;
    return lista({0, 0});
}

bool Entrada::vale(const Valor& posicao) const {
    const Valor &x = posicao["x"], &y = posicao["y"];
    return JS::finito(x) && JS::finito(y) && (!no_mapa || no_mapa(x.real(), y.real()));
}

Valor Entrada::entrar(const Conexao::Ref& cx, const Valor& m) {
    const int64_t conta = cx->conta->id;
    const auto pedido = pers_.achar(conta, m["id"]);
    if (!pedido) return recusa("Personagem não encontrado.");
    const int64_t id = pedido->id;
    // Only a switch to another character is refused in a fight; entering again with the same one
    // goes on.
    if (cx->pers && cx->pers->id != id && em_luta::apanhou(cx))
        return recusa(sem_dano() + " para trocar de personagem.");

    deixar(cx);
    if (const auto outra = presentes_.do_personagem(id)) {
        if (acabar_ausencia) {
            // Pending changes are stored before the absence ends, while the character still stands
            // on that connection.
            vivo_.gravar_pendente(outra);
            acabar_ausencia(outra);
        }
        // Asked again, because the hook above may have taken the character out already.
        if (presentes_.tem(outra))
            expulsar(outra, OUTRO_APARELHO, "Este personagem entrou em outro aparelho.");
    }

    // Read only now: `deixar` and `expulsar` above may just have stored this character, and
    // `pedido` dates from before that.
    const auto pers = pers_.achar(conta, id);
    const auto guardado = pers_.abrir(id);
    // A new record would take the place of a damaged one that can be mended.
    if (!pers || !guardado) return recusa("Erro no servidor.");
    Valor registro = *guardado;
    const bool novo = !registro["character"].eh_dic();
    if (novo) {
        registro = dic({{"character", Personagem::novo(pers->nome, pers->classe)}, {"position", Valor()}});
        if (!pers_.gravar(id, registro)) return recusa("Erro no servidor.");
    }
    // `pers` and `ch` must be in place before `por` and `ao_entrar`, which show the connection to
    // others.
    cx->pers = pers;
    cx->ch = registro["character"];
    // `extract` takes the memory out of the map, so that it lives in one place: on the connection,
    // until `sair` puts it back.
    if (const auto lembrado = lembrancas_.extract(id)) cx->lembrar(lembrado.mapped().estados);
    auto& ficha = cx->estado<EstadoFicha>();
    ficha.nova = novo;
    // No number of an earlier visit: what was sent then must not pass for what is true now.
    ficha.versao = Banco::agora();
    auto& posicao = cx->estado<PosicaoSalva>();
    // A position that fails `vale` is not taken over; the hook gets the tile of birth beside it
    // for that case.
    if (vale(registro["position"])) posicao.guardada = registro["position"];

    presentes_.por(cx);
    if (ao_entrar) ao_entrar(cx, posicao.guardada, nascer_de(cx->pers->faccao));

    // A side can be chosen here only while there is none, and the live copy follows only once
    // `por_faccao` has accepted it. The answer below works out `nascer` afterwards and so fits the
    // new side.
    if (Personagens::com_faccoes() && cx->pers->faccao.empty() && !m["faccao"].nulo() &&
        Personagens::faccao_valida(m["faccao"]) && pers_.por_faccao(id, m["faccao"]))
        cx->pers->faccao = m["faccao"].texto();

    return feito({{"personagem", cx->pers->valor()},
                  {"dados", dic({{"character", cx->ch}, {"position", posicao.guardada}})},
                  {"versao", ficha.versao},  // of the things and money in `dados`
                  {"nascer", nascer_de(cx->pers->faccao)},
                  {"admin", cx->admin()},
                  {"faccoes", dados().obter("game")["faccoes"]}});
}

void Entrada::gravar_alguns() {
    const auto& todos = presentes_.todos();
    // Rounded up, so that a few are served too: 250 present give 3 per call, 1 gives 1. With
    // nobody there it is 0, and the modulo by zero below is never reached.
    const size_t quantos = (todos.size() + VEZES_POR_VOLTA - 1) / VEZES_POR_VOLTA;
    // `proximo_` runs on from call to call; the modulo wraps it, also when the list has become
    // shorter since.
    for (size_t i = 0; i < quantos; ++i) pers_.gravar(todos[proximo_++ % todos.size()]);
    std::erase_if(lembrancas_, [agora = laco().agora()](const auto& l) { return l.second.ate <= agora; });
}

void Entrada::sair(const Conexao::Ref& cx) {
    // Makes a second call harmless: the hooks run once for each stay.
    if (!presentes_.tem(cx)) return;
    if (ao_sair) ao_sair(cx);
    presentes_.tirar(cx);
    if (depois_de_sair) depois_de_sair(cx);
    // Taken last, so that what the hooks changed on the connection is remembered as well.
    lembrancas_[cx->pers_id()] = {cx->lembrancas(), laco().agora() + LEMBRAR_MS};
}

// A line that has closed may still hold the character as it was: by now it plays on another one.
void Entrada::deixar(const Conexao::Ref& cx) {
    if (presentes_.tem(cx)) {
        vivo_.gravar_pendente(cx);
        pers_.gravar(cx);
        sair(cx);
    }
    cx->largar_personagem();
}

Valor Entrada::largar(const Conexao::Ref& cx) {
    if (cx->pers && em_luta::apanhou(cx))
        return dic({{"erro", sem_dano() + " (ou feche o jogo: o personagem fica no mundo por " +
                                 segundos("ficarAoSairS", 30) + " s)."},
                    {"emCombate", true}});
    deixar(cx);
    return feito();
}

void Entrada::expulsar(const Conexao::Ref& cx, int codigo, const std::string& texto) {
    // Stored and out of the world before the line closes; `cx->id` is still needed after that.
    deixar(cx);
    rede_.derrubar(cx->id, texto, codigo);
}
