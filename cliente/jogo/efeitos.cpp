/*
 * Turns effect names into pictures and plays the few effects many rooms share. A name goes through
 * the index that ler_indice builds once, then to a texture; folha takes its sheets straight from
 * the effects catalogue instead. The cast bar and the portals are visuals put into the world's
 * scene that free themselves when their time is up. Arrivals and departures run two independent
 * transitions, one on the portal and one on the traveller, kept in step only by the shared
 * durations.
 */
#include "cliente/jogo/efeitos.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "motor/arquivos/arquivos.h"
#include "motor/palco/pintor.h"
#include "motor/palco/sprite.h"
#include "motor/palco/transicao.h"
#include "motor/tempo/cronometro.h"
#include "motor/valores/json.h"

namespace {

constexpr int SOBRE_TUDO = 100;

// Where sources share a name, their order decides: emplace leaves an existing entry alone, so the
// index file wins over the icons, while insert_or_assign lets the effects catalogue win over both.
std::map<std::string, std::string, std::less<>> ler_indice() {
    std::map<std::string, std::string, std::less<>> r;
    const Valor arquivo = json_ou_nulo(pacote().ler("comum/fx_indice.json").value_or(""));
    for (const auto& [nome, caminho] : arquivo.itens()) r.emplace(nome, JS::texto(caminho));
    const auto da_tabela = [](const Valor& v) { return JS::texto(v["image"]); };
    const Valor icones = dados().obter("icons")["icons"],
                efeitos = dados().obter("assets_catalog")["effects"];
    for (const auto& [nome, v] : icones.itens())
        if (JS::v(v["image"])) r.emplace(nome, da_tabela(v));
    for (const auto& [nome, v] : efeitos.itens())
        if (JS::v(v["image"])) r.insert_or_assign(std::string(nome), da_tabela(v));
    return r;
}

class Barra : public Visual {
  public:
    // The first ao_quadro call gives the bar its place under the player before any frame has
    // passed.
    Barra(Jogador& de, double ms, Cor cor) : de_(de), ms_(ms), cor_(cor) {
        ordem = SOBRE_TUDO;
        ao_quadro(0);
    }
    void ao_quadro(double) override {
        // The reference is tested before it is used below, so a player who is gone ends the bar
        // just as the elapsed time does.
        if (!de_ || relogio_.ms() >= ms_) return liberar();
        posicao = de_->posicao_global() + Vec2(0, 5);
    }
    void desenhar(Pintor& p) override {
        p.ret({-20, 8, 40, 5}, "#1a0f0a");
        // The fill is the elapsed share of 38 pixels: 300 ms of 1200 gives 9.5. The cap keeps it
        // inside the frame if it is drawn once more after its time.
        p.ret({-19, 9, 38 * std::min(1.0, relogio_.ms() / ms_), 3}, cor_);
    }

  private:
    Ref<Jogador> de_;
    double ms_;
    Cor cor_;
    Cronometro relogio_;
};

bool na_cena(const Jogo& jogo) { return jogo.na_cena() && jogo.mundo && jogo.jogador; }

}  // namespace

// --- pictures by name ---

std::string Efeitos::caminho(std::string_view nome) {
    // Read at the first call and kept from then on, so data that changes later is not seen here.
    static const auto indice = ler_indice();
    const auto i = indice.find(nome);
    return i == indice.end() ? "" : i->second;
}

Textura Efeitos::textura(std::string_view nome) {
    // A slash marks a package path, which skips the index; a bare name must be listed there or
    // yields an empty texture.
    const std::string c = nome.find('/') == nome.npos ? caminho(nome) : std::string(nome);
    return c.empty() ? Textura() : ::textura(c);
}

std::vector<Textura> Efeitos::validos(const Valor& nomes) {
    std::vector<Textura> r;
    for (const Valor& nome : nomes.elementos())
        if (Textura t = textura(JS::texto(nome))) r.push_back(std::move(t));
    return r;
}

std::shared_ptr<const Quadros> Efeitos::folha(std::string_view chave) {
    // Failures are remembered as null too, so a missing picture is not looked up again at each
    // call.
    static std::map<std::string, std::shared_ptr<const Quadros>, std::less<>> feitas;
    if (const auto f = feitas.find(chave); f != feitas.end()) return f->second;
    const Valor e = dados().obter("assets_catalog")["effects"][chave];
    const Textura& t = ::textura(e["image"].vista());
    if (!t) return feitas[std::string(chave)] = nullptr;
    const int n = static_cast<int>(JS::ou(e["frames"], 1.0));
    // Without a width of its own, a frame gets an equal share rounded down: a sheet 250 wide with
    // 4 frames is cut at 62, and the last 2 pixels stay unused.
    const int largura = static_cast<int>(JS::ou(e["fw"], std::floor(t.largura() / n))),
              altura = static_cast<int>(JS::ou(e["fh"], t.altura()));
    const Quadros q{{"", {cortar_folha(t, largura, altura, n), 8, true}}};
    return feitas[std::string(chave)] = std::make_shared<const Quadros>(q);
}

// --- what many rooms show ---

void Efeitos::barra_lancar(Jogo& jogo, double ms, Cor cor) {
    if (na_cena(jogo) && ms > 0) jogo.mundo->cena_nomes->criar<Barra>(*jogo.jogador, ms, cor);
}

std::optional<Vec2> Efeitos::ponto_mao(Jogo& jogo, const Valor& sk) {
    if (!sk["fxFromHand"].logico(true) || !jogo.jogador || !jogo.jogador->ator) return {};
    const Ator& ator = *jogo.jogador->ator;
    const Valor& mao = ator.c()["castPoint"][jogo.jogador->facing];
    if (!mao.eh_lista() || !ator.sprite()) return {};
    // The cast point is measured from the corner of the sprite's box, so that corner is added
    // before converting to world coordinates.
    return ator.sprite()->para_global(ator.sprite()->caixa().canto() + ponto_de(mao));
}

// --- portals ---

namespace {

constexpr double ABRE_S = 0.5, FECHA_S = 0.45, SURGE_S = 0.45;

void abrir_portal(Jogo& jogo, Vec2 ponto, double escala, double segundos) {
    auto quadros = Efeitos::validos(dados().obter("game")["construcao"]["portal"]);
    if (quadros.empty() || !jogo.mundo) return;
    constexpr double NA_FRENTE_DE_TODOS = 4000;
    // Must be read before the frames are moved into the sprite below.
    const Vec2 tamanho = quadros[0].tamanho();
    auto& p = jogo.mundo->cena_objetos->criar<SpriteAnimado>(
        std::make_shared<const Quadros>(Quadros{{"gira", {std::move(quadros), 10, true}}}));
    p.tocar("gira");
    p.ancora = {0, 0};
    // Puts the point at the middle of the width and three quarters down the picture: a frame of
    // 100 by 80 is shifted by (-50, -60).
    p.desvio = -Vec2(tamanho.x / 2, tamanho.y * 0.75);
    p.posicao = ponto;
    p.adianta = NA_FRENTE_DE_TODOS;
    p.opacidade = 0.95;
    p.escala = {0, 0};
    transicao(p)
        .ate(p.escala, Vec2(1.4, 0.9) * escala, ABRE_S, curva::volta_sai)
        .espera(segundos)
        .ate(p.escala, {0, 0}, FECHA_S)
        .junto()
        .ate(p.opacidade, 0, FECHA_S)
        .chamar([&p] { p.liberar(); });
}

}  // namespace

void Efeitos::chegar(Jogo& jogo, Visual& quem, double portal) {
    abrir_portal(jogo, quem.posicao, portal, SURGE_S);
    // The full scale has to be saved before it is set to zero, since the growth below ends at it.
    const Vec2 cheia = quem.escala;
    quem.escala = {0, 0};
    // Waits until the portal is open; with the portal held for SURGE_S, it begins to close just as
    // the visual reaches full size, 0.95 s after the call.
    transicao(quem).espera(ABRE_S).ate(quem.escala, cheia, SURGE_S, curva::volta_sai);
}

// The visual shrinks for as long as the portal is held open: by default from 0.5 s to 1.4 s, when
// it is freed and the portal starts to close. Callers must not use it after that, and it is freed
// even when no portal picture exists.
void Efeitos::partir(Jogo& jogo, Visual& quem, double portal, double segundos) {
    abrir_portal(jogo, quem.posicao, portal, segundos);
    transicao(quem).espera(ABRE_S).ate(quem.escala, {0, 0}, segundos).chamar([&quem] { quem.liberar(); });
}
