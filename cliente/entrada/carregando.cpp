/*
 * Covers the screen, checks on each frame how far five conditions have come, and fades out once
 * they hold or the wait has grown too long. `ao_entrar` builds the panel, the warning and the way
 * back; `ao_quadro` then hands the result of `feitos` to the bar and decides about the end. Until
 * `conta_ok` is set it shows only the waiting bar and does not end by itself. After `fim` the
 * frames do nothing more.
 */
#include "cliente/entrada/carregando.h"

#include <cmath>

#include "cliente/entrada/quadro_vivo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "motor/palco/transicao.h"

using namespace kit;

std::string Carregando::etapa;

namespace {

constexpr int CAMADA = 100;  // over the HUD and everything else
constexpr double SUMIR_S = 0.5;
constexpr double SERVIDOR_LENTO_S = 6;

struct Passo {
    const char* texto;
    int peso;  // of 100
};
// In the same order as the array from `feitos`, which is matched by index. The weights must add up
// to 100, as 2 + 3 + 78 + 8 + 9 do, for the bar to end full.
constexpr Passo PASSOS_DO_MUNDO[] = {
    {"Conta e personagem confirmados", 2},
    {"Preparando o motor do jogo", 3},
    {"Carregando as imagens do jogo (personagens, objetos, efeitos)", 78},
    {"Desenhando o mapa à sua volta", 8},
    {"Chamando monstros e jogadores", 9},
};

double ajuste(const char* chave, double padrao) {
    return JS::ou(dados().obter("game")["carregando"][chave], padrao);
}

}  // namespace

void Carregando::ao_entrar() {
    nome = "Carregando";
    camada = CAMADA;
    t0_ = laco().agora();
    cobrir();
    ponteiro = Ponteiro::Para;
    criar<Painel>(Fundo{.caixa = {.fundo = BORDA}}).cobrir();
    criar<QuadroVivo>(QuadroVivo::Cena::Acampamento);

    std::vector<std::string> passos;
    for (const Passo& p : PASSOS_DO_MUNDO) passos.emplace_back(p.texto);
    auto& c = painel_.emplace(*this, std::move(passos)).coluna();
    aviso_ = &Estilo::rot(c, "", 13, OURO, Estilo::nun(700), Alinhar::Centro, true);
    aviso_->mostrar(false);
    // Only sends the signal; whoever listens has to take this screen away.
    voltar_ = &Estilo::btn_contorno(c, "Voltar aos personagens", [this] { desistiu.emitir(); });
    voltar_->encaixar(Encaixe::Centro, Encaixe::Inicio);
    voltar_->mostrar(false);
}

std::array<bool, Carregando::PASSOS> Carregando::feitos() const {
    const Jogo* j = jogo.get();
    const Mundo* m = j ? j->mundo : nullptr;
    const int pedacos = m ? m->carregados() : 0;
    // Asked anew on each frame, so a step can become open again when more ground is pending.
    // Nothing is pending before the first piece either, hence the test for `pedacos` > 0.
    return {conta_ok, j != nullptr, m && m->mapa.pronto(), pedacos > 0 && m->pendentes() == 0,
            pedacos >= ajuste("pedacosMin", 4) && j->jogador != nullptr};
}

void Carregando::ao_quadro(double) {
    if (feito_) return;
    const double s = static_cast<double>(ms()) / 1000;
    const auto passos = feitos();
    conta_ok ? mostrar_mundo(passos) : mostrar_espera(s);
    avisar(s);
    if (!conta_ok) return;

    // Time runs from `ao_entrar`, so a slow server uses up part of it. With 12, drawn ground is
    // enough after 12 s and any loaded piece after 24 s; without ground the way back appears then.
    const double limite = ajuste("esperaMaxSeg", 12);
    const bool tudo = std::ranges::all_of(passos, [](bool feito) { return feito; });
    const bool ha_chao = jogo && jogo->mundo && jogo->mundo->carregados() > 0;
    if (tudo || (passos[3] && s > limite) || (ha_chao && s > 2 * limite)) return fim();
    // Without any ground there is nothing to show, however long one waits.
    if (!ha_chao && s > 2 * limite) voltar_->mostrar(true);
}

void Carregando::mostrar_espera(double s) {
    // Folds a ramp of 0 to 2 into a swing: 1 s gives 0.9, and 2 s gives 1.8, thus 0.2 on the way
    // back.
    const double f = std::fmod(s * 0.9, 2);
    painel_->vaivem(f < 1 ? f : 2 - f);
    painel_->dizer(etapa.empty() ? "Conectando ao servidor…" : etapa + "…", frase("%d s", std::floor(s)));
}

void Carregando::mostrar_mundo(const std::array<bool, PASSOS>& passos) {
    int soma = 0;
    const char* atual = nullptr;
    // Finished steps count even behind an open one: with only the images and the last step open
    // the sum is 2 + 3 + 8 = 13. The first open step is named, and later open ones stay unmarked.
    for (size_t i = 0; i < PASSOS; ++i) {
        const Passo& passo = PASSOS_DO_MUNDO[i];
        if (passos[i]) soma += passo.peso;
        const bool agora = !passos[i] && !atual;
        if (agora) atual = passo.texto;
        if (!passos[i] && !agora) continue;
        painel_->marcar(i, passos[i] ? PainelDeEspera::Passo::Feito : PainelDeEspera::Passo::Agora);
    }
    painel_->encher(soma / 100.0);
    painel_->dizer(atual ? std::string(atual) + "…" : "Entrando no mundo…", std::to_string(soma) + "%");
}

void Carregando::avisar(double s) {
    const char* texto = nullptr;
    if (!conta_ok && s > SERVIDOR_LENTO_S)
        texto =
            "O jogo NÃO travou: o servidor está respondendo. No primeiro acesso ele leva mais tempo — é só "
            "aguardar.";
    else if (s > ajuste("avisoSeg", 20))
        texto = "Está demorando mais que o normal (a conexão pode estar lenta). Aguarde mais um pouco.";
    if (!texto) return;
    aviso_->por_texto(texto);
    aviso_->mostrar(true);
}

void Carregando::fim() {
    // A second call leaves here, so `pronto` is sent once.
    if (std::exchange(feito_, true)) return;
    pronto.emitir();
    // The pointer is let go before the fade, and the node is freed only when the fade has ended.
    ponteiro = Ponteiro::Ignora;
    transicao(*this).ate(opacidade, 0, SUMIR_S).chamar([this] { liberar(); });
}
