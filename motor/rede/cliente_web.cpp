/*
 * Joins a WebSocket line to the game loop. The box's callback posts `colher`, which turns events
 * into states and calls `ao_abrir`, `ao_receber` and `ao_fechar`. Outgoing texts gather in
 * `saida_` as finished frames and leave together at the end of the game frame.
 */
#include "motor/rede/cliente_web.h"

#include "motor/rede/quadro_ws.h"
#include "motor/tempo/laco.h"

ClienteWeb::ClienteWeb() {
    laco().ao_fim_do_quadro(vida_, [this] { entregar(); });
}

ClienteWeb::~ClienteWeb() { fechar(); }

bool ClienteWeb::abrir(const std::string& endereco) {
    fechar();
    Laco& l = laco();
    // The posted job may run after this object has gone, so it looks at `viva` before touching
    // `this`.
    caixa_ = std::make_shared<CaixaWeb>([this, &l, viva = vida_.elo()] {
        l.postar([this, viva] {
            if (!viva.expired()) colher();
        });
    });
    // Tables that an administrator changed come in one answer.
    const auto regras = std::make_shared<Ligacao::Regras>();
    regras->mensagem_maxima = size_t{256} << 20;
    regras->de_ninguem = de_ninguem;
    ligacao_ = Ligacao::chamar(endereco, ++numero_, caixa_, regras);
    if (ligacao_) estado_ = Estado::ABRINDO;
    return ligacao_ != nullptr;
}

void ClienteWeb::colher() {
    if (!caixa_) return;
    for (EventoWeb& e : caixa_->colher()) {
        // If `ao_receber` calls `abrir`, `numero_` goes from 3 to 4 and the rest of this batch,
        // still marked 3, is dropped.
        if (e.id != numero_ || estado_ == Estado::FECHADO) continue;  // closed by one of the functions below
        if (e.tipo == EventoWeb::ABRIU) {
            estado_ = Estado::ABERTO;
            if (ao_abrir) ao_abrir();
        } else if (e.tipo == EventoWeb::MENSAGEM) {
            // `ao_receber` may call `fechar`, which empties `ligacao_`; this copy lets the message
            // still be reported as handled.
            const auto ligacao = ligacao_;
            if (ao_receber) ao_receber(std::move(e.valor));
            ligacao->tratadas(1, e.bytes);
        } else if (e.tipo == EventoWeb::FECHOU) {
            // Closed first, so that `ao_fechar` may call `abrir` without its new line being torn
            // down here.
            fechar();
            if (ao_fechar) ao_fechar();
        }
    }
}

void ClienteWeb::enviar(std::string_view texto) {
    // Dropped, not kept for later, while the line is not open.
    if (estado_ == Estado::ABERTO) ws::acrescentar_quadro(saida_, ws::TEXTO, texto, true);
}

void ClienteWeb::entregar() {
    if (ligacao_ && !saida_.empty()) ligacao_->enviar(std::exchange(saida_, {}));
}

void ClienteWeb::fechar() {
    if (caixa_) caixa_->fechar();
    if (ligacao_) ligacao_->enviar(std::exchange(saida_, {}), true);
    ligacao_.reset();
    saida_.clear();
    estado_ = Estado::FECHADO;
}
