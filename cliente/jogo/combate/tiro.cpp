#include "cliente/jogo/combate/tiro.h"

#include <cmath>

#include "cliente/mundo/mundo.h"
#include "comum/js.h"
#include "motor/palco/palco.h"

namespace {

constexpr double DESISTE_MS = 3000, CHEGOU_PX = 2;

// For attacks without pictures: a small glow.
const Textura& brilho() {
    static thread_local Textura t;
    static thread_local Vida::Elo janela;
    if (!janela.expired()) return t;
    Imagem i(18, 18);
    for (int y = 0; y < 18; ++y)
        for (int x = 0; x < 18; ++x) {
            const double d = std::hypot(x - 8.5, y - 8.5);
            if (d <= 9) i.em(x, y) = {255, 255, 255, static_cast<uint8_t>(d <= 5 ? 255 : 89)};
        }
    janela = palco().raiz().vida().elo();
    return t = nova_textura(i);
}

}  // namespace

void Tiro::atirar(Mundo& mundo, const Valor& ataque, Mao mao, Alvo alvo, std::function<void()> acertou) {
    mundo.cena_nomes->criar<Tiro>(mundo, ataque, std::move(mao), std::move(alvo), std::move(acertou));
}

Tiro::Tiro(Mundo& mundo, Valor ataque, Mao mao, Alvo alvo, std::function<void()> acertou)
    : mundo_(mundo),
      ataque_(std::move(ataque)),
      mao_(std::move(mao)),
      alvo_(std::move(alvo)),
      acertou_(std::move(acertou)),
      forma_(Efeitos::validos(ataque_["fxForma"])),
      voo_(Efeitos::validos(ataque_["fxVoo"])) {
    if (forma_.empty() && voo_.empty()) {
        voo_ = {brilho()};
        cor = ataque_["tint"].eh_numero() ? Cor::rgb(ataque_["tint"].inteiro()) : Cor("#ffb060");
    }
    if (ataque_["voOrigemX"].eh_numero()) ancora.x = ataque_["voOrigemX"].real();
    posicao = mao_();
}

void Tiro::ao_quadro(double) {
    const double ms_de_forma = JS::ou(ataque_["formaMs"], 170), passou = relogio_.passo();
    if (relogio_.ms() < ms_de_forma)
        formar(ms_de_forma);
    else
        voar(passou);
}

void Tiro::formar(double ms) {
    posicao = mao_();
    if (forma_.empty()) return;
    const auto i = static_cast<size_t>(relogio_.ms() / ms * static_cast<double>(forma_.size()));
    textura = forma_[std::min(i, forma_.size() - 1)];
}

void Tiro::voar(double dt) {
    const auto alvo = alvo_();
    if (!alvo) return liberar();
    const Vec2 meio = alvo->pe - Vec2(0, alvo->altura / 2), falta = meio - posicao;
    const double passo = JS::ou(ataque_["velM"], 9) * JS::ou(ataque_["metroPx"], 29) * dt;
    if (falta.comprimento() <= passo + CHEGOU_PX || relogio_.ms() > DESISTE_MS) return estourar(meio);
    posicao += falta.normal() * passo;

    const bool gira = JS::v(ataque_["gira"]);
    if (gira) rotacao = falta.angulo();
    if (!voo_.empty())
        textura = voo_[static_cast<size_t>(relogio_.ms() / JS::ou(ataque_["frameMs"], 70)) % voo_.size()];
    rastro_ms_ += dt * 1000;
    if (!ataque_["fxRastro"].eh_lista() || rastro_ms_ < JS::ou(ataque_["rastroMs"], 40)) return;
    rastro_ms_ = 0;
    const Vec2 atras = gira ? falta.normal() * JS::ou(ataque_["rastroTrasPx"], 10) : Vec2();
    Efeitos::tocar(&mundo_, posicao - atras, ataque_["fxRastro"], 1,
                   {.frameMs = JS::ou(ataque_["rastroFrameMs"], 70), .depth = posicao.y + 499});
}

void Tiro::estourar(Vec2 onde) {
    const auto seguir = [alvo = alvo_]() -> std::optional<Vec2> {
        const auto a = alvo();
        return a ? std::optional(a->pe - Vec2(0, a->altura / 2)) : std::nullopt;
    };
    Efeitos::tocar(&mundo_, onde, ataque_["fxEstouro"], 1,
                   {.frameMs = JS::ou(ataque_["estouroMs"], 40), .follow = seguir});
    if (acertou_) acertou_();
    liberar();
}
