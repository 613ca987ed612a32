/*
 * Turns a gamepad's stick and buttons into the mouse, wheel, key and text events that the stage
 * already understands. A derived class reads the pad each frame and passes its state to mover,
 * apertar, rolar, pegar or escrever_com; these keep the pointer's place and timers and send events
 * through the stage. The same events are watched in ao_evento_cru, where real mouse and keyboard
 * input must be told from its own: by position for the mouse, by a count for keys. That is why
 * state is updated before an event is sent.
 */
#include "cliente/ui/ponteiro_pad.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/controles/campo.h"

using namespace kit;

namespace {

enum { X = 2, CIMA = 12, BAIXO, ESQUERDA, DIREITA };
constexpr double ANTES_DE_REPETIR_S = 0.35, ENTRE_LETRAS_S = 0.09;
constexpr std::string_view LETRAS = "abcdefghijklmnopqrstuvwxyz0123456789@.-_ ";
constexpr const char* COMO_SE_ESCREVE = "Cruz: ↑ ↓ troca a letra · → próxima · ← apaga · X envia";
constexpr Vec2 NOTA(372, 24);

constexpr double PASSO_DO_CURSOR = 1.6 * 60;  // points a second, for each point of speed
constexpr double ENTRE_PASSOS_S = 0.08;       // while a list is scrolled
constexpr double SALTO_PX = 14;               // onto a button that it has nearly reached

}  // namespace

PonteiroPad::PonteiroPad() {
    ordem = 30;  // it lies over everything
    cobrir();
}

// --- the gamepad ---

Valor PonteiroPad::do_jogador() { return config().s["gamepad"]; }

Valor PonteiroPad::opcao(std::string_view chave, const Valor& padrao) {
    return JS::nz(do_jogador()[chave], JS::nz(dados().obter("game")["controleGamepad"][chave], padrao));
}

// The player's switch goes before everything, even a borrowed pad. The result points into
// emprestado or the stage's list, so it lasts no longer than they do.
const Palco::Pad* PonteiroPad::pad() const {
    if (JS::v(do_jogador()["desligado"])) return nullptr;
    if (emprestado) return &*emprestado;
    const auto& pads = palco().pads();
    return pads.empty() ? nullptr : &pads.front();
}

// Relies on pad.botoes holding exactly BOTOES states: fewer would leave the rest of r unset, more
// would run past its end.
PonteiroPad::Estados PonteiroPad::botoes_de(const Palco::Pad& pad) {
    Estados r;
    std::ranges::copy(pad.botoes, r.begin());
    return r;
}

Vec2 PonteiroPad::alavanca(const Palco::Pad& pad, bool direita) {
    const double morta = opcao("zonaMorta", 0.25).real();
    const auto vivo = [&](double v) { return std::abs(v) > morta ? v : 0.0; };
    const double* eixo = pad.eixos + (direita ? 2 : 0);
    return {vivo(eixo[0]), vivo(eixo[1])};
}

// --- the pointer ---

std::optional<Vec2> PonteiroPad::cursor() const { return mostrando_ ? std::optional(cursor_) : std::nullopt; }

void PonteiroPad::usar() { ate_ = palco().tempo() + opcao("cursorSegundos", 5).real(); }

// The further the stick is bent, the faster it goes: half way, a quarter as fast.
void PonteiroPad::mover(Vec2 alavanca, double dt) {
    if (alavanca.nulo()) {
        // exchange makes the landing happen once, in the first frame at rest. While a button is
        // held it is left out, since a jump would move what is being dragged.
        if (std::exchange(andando_, false) && !segurando_) pousar();
        if (segurando_) usar();
        mostrando_ = mostrando_ && palco().tempo() < ate_;
        // What was laid out meanwhile may have looked for it where it was before.
        if (mostrando_ && palco().ponteiro() != cursor_) palco().enviar(Evento::do_movimento(cursor_));
        return;
    }
    andando_ = true;
    const double rapidez = opcao("cursorVel", 9).real() * PASSO_DO_CURSOR * dt;
    const Vec2 de = posto_ ? cursor_ : palco().tamanho() / 2;
    // Multiplying by the absolute value keeps the sign. At the default speed of 9, full bend gives
    // 864 points a second and half bend 216.
    ir(de + Vec2(alavanca.x * std::abs(alavanca.x), alavanca.y * std::abs(alavanca.y)) * rapidez);
}

void PonteiroPad::ir(Vec2 onde) {
    const Vec2 tela = palco().tamanho(), antes = cursor_;
    // Set before the event goes out, because ao_evento_cru compares the event's place with cursor_
    // and would otherwise take it for a mouse. The clamp needs a screen at least 2 points wide and
    // high.
    cursor_ = {std::clamp(onde.x, 0.0, tela.x - 2), std::clamp(onde.y, 0.0, tela.y - 2)};
    posto_ = mostrando_ = true;
    usar();
    palco().enviar(Evento::do_movimento(cursor_, cursor_ - antes));  // what lies under it lights up
}

// Stays put if something under the pointer, or a parent of it, already has a special arrow; else
// picks the nearest visible control with a hand, measured to its edge.
void PonteiroPad::pousar() {
    const auto aperta = [](const No* n) {
        for (; n; n = n->pai())
            if (const auto* c = dynamic_cast<const Controle*>(n); c && c->seta != Palco::Seta::Comum)
                return true;
        return false;
    };
    if (aperta(palco().sob(cursor_))) return;
    Vec2 melhor;
    double menor = SALTO_PX;
    for (const auto& [visual, onde] : palco().vistos()) {
        const auto* c = dynamic_cast<const Controle*>(visual);
        if (!c || c->seta != Palco::Seta::Mao || !onde.crescido(SALTO_PX).contem(cursor_)) continue;
        // The landing point lies 14 points inside the edge, or in the middle of a small button:
        // for one from x 100 to 180 and a pointer at 92, the distance is 8 and the target 114.
        const Vec2 dentro(std::min(SALTO_PX, onde.w / 2), std::min(SALTO_PX, onde.h / 2));
        const Vec2 ali(std::clamp(cursor_.x, onde.x + dentro.x, onde.direita() - dentro.x),
                       std::clamp(cursor_.y, onde.y + dentro.y, onde.baixo() - dentro.y));
        const Vec2 beira(std::clamp(cursor_.x, onde.x, onde.direita()),
                         std::clamp(cursor_.y, onde.y, onde.baixo()));
        // The landing point must really hit this control or something within it, so a button
        // covered by a window is not chosen.
        const Visual* sob = palco().sob(ali);
        if (beira.distancia(cursor_) < menor && sob && sob->esta_em(*visual))
            menor = beira.distancia(cursor_), melhor = ali;
    }
    if (menor < SALTO_PX) ir(melhor);
}

void PonteiroPad::ficar() {
    if (!mostrando_) ir(posto_ ? cursor_ : palco().tamanho() / 2);
    usar();
}

void PonteiroPad::apertar(bool baixo) {
    // Sends changes only, so presses and releases come in pairs. A hidden pointer cannot press,
    // but it can still release.
    if (baixo == segurando_ || (baixo && !mostrando_)) return;
    segurando_ = baixo;
    usar();
    palco().enviar(Evento::do_botao(cursor_, baixo));
}

void PonteiroPad::rolar(int para_cima, double dt) {
    // Rest clears the wait, so the next scroll steps at once. While held, it steps every 0.08 s,
    // which at 60 frames a second is every fifth frame.
    if (para_cima == 0) return void(rolou_ = 0);
    usar();
    rolou_ -= dt;
    if (rolou_ > 0) return;
    rolou_ = ENTRE_PASSOS_S;
    palco().enviar(Evento::da_roda(cursor_, para_cima));
}

void PonteiroPad::recolher() {
    // Released before hiding, so that whatever was pressed does not stay held.
    apertar(false);
    mostrando_ = false;
}

// --- keys ---

void PonteiroPad::tecla(Tecla t, bool baixo) {
    // Counted before sending, since the event may reach ao_evento_cru while enviar still runs.
    ++enviadas_;
    palco().enviar(Evento::da_tecla(t, baixo, t == Tecla::ShiftEsq && baixo));
}

// An idle pad changes nothing here: once in hand, it stays so until the pad is gone or a mouse or
// key is used.
void PonteiroPad::pegar(const Palco::Pad* p) {
    if (!p)
        na_mao_ = false;
    else if (botoes_de(*p) != Estados() || !alavanca(*p, false).nulo() || !alavanca(*p, true).nulo())
        na_mao_ = true;
}

void PonteiroPad::ao_evento_cru(Evento& e) {
    // What the pointer sends lies where it stands; a mouse lies elsewhere.
    const bool mouse =
        e.tipo == Evento::Tipo::Botao || (e.tipo == Evento::Tipo::Movimento && !e.movimento.nulo());
    if (mouse && e.pos.distancia(cursor_) > 1) na_mao_ = mostrando_ = false;
    if (e.tipo != Evento::Tipo::Tecla) return;
    if (enviadas_ > 0)
        --enviadas_;
    else
        na_mao_ = false;
}

// --- writing ---

Campo* PonteiroPad::campo() const {
    auto* c = dynamic_cast<Campo*>(palco().foco());
    return c && !c->segredo() ? c : nullptr;  // nobody could see which letter he has chosen
}

// Call it only while campo() is not null. At most one direction acts in a frame, and of several
// held the first in the loop's order wins.
void PonteiroPad::escrever_com(const Estados& agora, const Estados& antes, double dt) {
    const std::string texto = campo()->texto();
    if (agora[X] && !antes[X]) return tecla(Tecla::Enter);
    for (const int b : {CIMA, BAIXO, ESQUERDA, DIREITA}) {
        const auto i = static_cast<size_t>(b);
        if (!agora[i]) continue;
        // A fresh press acts at once, repeats after 0.35 s, and then every 0.09 s.
        segurada_ = antes[i] ? segurada_ - dt : 0;
        if (segurada_ > 0) return;
        segurada_ = antes[i] ? ENTRE_LETRAS_S : ANTES_DE_REPETIR_S;
        if (b == ESQUERDA) return tecla(Tecla::Apagar);
        if (b == DIREITA) {
            const std::string& so = campo()->signos();
            return palco().enviar(Evento::do_texto(!so.empty() ? so.substr(0, 1) : texto.empty() ? "A" : "a"));
        }
        // The old letter is erased first; texto was copied before that, so outra_letra still knows
        // which one it was.
        if (!texto.empty()) tecla(Tecla::Apagar);
        return outra_letra(texto, b == CIMA ? 1 : -1);
    }
}

// In place of the last one. Names begin with a capital.
void PonteiroPad::outra_letra(const std::string& texto, int passo) {
    const bool comeca = texto.size() < 2 || texto[texto.size() - 2] == ' ';
    const std::string& so = campo()->signos();
    const std::string_view letras = so.empty() ? LETRAS : std::string_view(so);
    const int todas = static_cast<int>(letras.size());
    // Where there is no letter to start from, up must give the first sign and down the last: -1 +
    // 1 is 0, and 0 - 1 wraps to the end.
    int qual = passo > 0 ? -1 : 0;
    if (!texto.empty()) {
        const auto letra = static_cast<char>(std::tolower(static_cast<unsigned char>(texto.back())));
        if (const size_t onde = letras.find(letra); onde != letras.npos) qual = static_cast<int>(onde);
    }
    // Adding todas keeps the sum from going negative: with the 41 signs of LETRAS, down from 'a'
    // gives 40, the space.
    const char nova = letras[static_cast<size_t>((qual + passo + todas) % todas)];
    palco().enviar(Evento::do_texto(
        {comeca ? static_cast<char>(std::toupper(static_cast<unsigned char>(nova))) : nova}));
}

// --- what is seen of it ---

void PonteiroPad::desenhar(Pintor& p) {
    if (const Campo* c = na_mao_ ? campo() : nullptr) {
        const Vec2 canto = c->para_global({});
        // The inner max keeps the clamp's upper bound from falling below 0 on a screen narrower
        // than the note.
        const Ret nota(std::clamp(canto.x, 0.0, std::max(0.0, palco().tamanho().x - NOTA.x)), canto.y - 32,
                       NOTA.x, NOTA.y);
        p.caixa(nota, {.fundo = BORDA.com_alfa(0.92), .raio = 4});
        escrever(p, COMO_SE_ESCREVE, nota, {.tamanho = 12, .cor = TEXTO}, Alinhar::Centro, Alinhar::Centro);
    }
    if (!mostrando_) return;
    const auto guarda = p.com(Transforma::mover(cursor_));
    const std::array<Vec2, 7> seta{Vec2(0, 0),     Vec2(0, 16), Vec2(4.5, 12), Vec2(8, 18),
                                   Vec2(10.5, 17), Vec2(7, 11), Vec2(12, 11)};
    p.poligono(seta, BRANCO);
    p.linhas(seta, PRETO, 1.5, {.fechada = true});
}
