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
#include "motor/arquivos/arquivos.h"
#include "motor/palco/pintor.h"
#include "motor/palco/sprite.h"
#include "motor/palco/transicao.h"
#include "motor/tempo/cronometro.h"
#include "motor/valores/json.h"

namespace {

constexpr double TILE_DE_HABILIDADE = 29;  // pixels; a tile of the map has 32
constexpr double ESCALA = 1.4;
constexpr double NA_FRENTE = 500, ATRAS = -60;  // of what stands at the same point
constexpr Vec2 PEITO{0, -25};                   // of whoever casts, from the feet
constexpr int SOBRE_OS_ATORES = 95, SOBRE_TUDO = 100;
constexpr double VOO_MAXIMO_MS = 6000;
constexpr double CHEGOU = 2;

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

// One run of pictures.
class Efeito : public Sprite {
  public:
    Efeito(std::vector<Textura> quadros, double escala_, Efeitos::Opcoes o)
        : Sprite(quadros[0]), quadros_(std::move(quadros)), o_(std::move(o)) {
        escala = {escala_, escala_};
        espelhada = o_.flipX;
        opacidade = o_.alpha;
    }
    void por(Vec2 ponto) {
        posicao = ponto;
        const bool atras = o_.behind && passo_ >= o_.frontFrames;
        linha = o_.depth ? *o_.depth - ponto.y : atras ? ATRAS : NA_FRENTE;
    }
    void ao_quadro(double) override {
        const int total = static_cast<int>(quadros_.size()) * o_.loops;
        while (relogio_.ms() >= (passo_ + 1) * o_.frameMs) {
            if (++passo_ >= total || (o_.alive && !o_.alive())) return liberar();
            textura = quadros_[static_cast<size_t>(passo_) % quadros_.size()];
        }
        if (!o_.follow) return;
        if (const auto ponto = o_.follow()) por(*ponto);
    }

  private:
    std::vector<Textura> quadros_;
    Efeitos::Opcoes o_;
    Cronometro relogio_;
    int passo_ = 0;
};

// It flies after its monster, or to where that was last, and bursts there.
class Projetil : public Sprite {
  public:
    struct Voo {
        std::vector<Textura> quadros, impacto;
        double frameMs = 70, rapidez = 290, escala = ESCALA, escala_impacto = ESCALA;
        bool gira = true;
        Vec2 alvo;
        std::function<std::optional<Efeitos::Alvo>()> seguir;
    };
    Projetil(Mundo& mundo, Vec2 de, Voo voo) : Sprite(voo.quadros[0]), mundo_(&mundo), voo_(std::move(voo)) {
        posicao = de;
        ordem = SOBRE_OS_ATORES;
        escala = {voo_.escala, voo_.escala};
        virar();
    }
    void ao_quadro(double) override {
        const double dt = relogio_.passo();
        const auto n = static_cast<size_t>(relogio_.ms() / voo_.frameMs);
        textura = voo_.quadros[n % voo_.quadros.size()];
        if (const auto m = voo_.seguir ? voo_.seguir() : std::nullopt)
            voo_.alvo = m->pe - Vec2(0, m->altura / 2);
        else
            voo_.seguir = nullptr;
        virar();
        const double d = (voo_.alvo - posicao).comprimento(), passo = voo_.rapidez * dt;
        const bool chegou = d <= passo + CHEGOU;
        if (!chegou && relogio_.ms() <= VOO_MAXIMO_MS) {
            posicao += (voo_.alvo - posicao).normal() * passo;
            return;
        }
        if (chegou)
            Efeitos::tocar(mundo_, voo_.alvo, voo_.impacto, voo_.escala_impacto, {.frameMs = voo_.frameMs});
        liberar();
    }

  private:
    void virar() {
        const Vec2 v = voo_.alvo - posicao;
        if (v.nulo()) return;
        if (voo_.gira)
            rotacao = v.angulo();
        else
            espelhada = v.x < 0;
    }
    Mundo* mundo_;
    Voo voo_;
    Cronometro relogio_;
};

class Barra : public Visual {
  public:
    Barra(Jogador& de, double ms, Cor cor) : de_(de), ms_(ms), cor_(cor) {
        ordem = SOBRE_TUDO;
        ao_quadro(0);
    }
    void ao_quadro(double) override {
        if (!de_ || relogio_.ms() >= ms_) return liberar();
        posicao = de_->posicao_global() + Vec2(0, 5);
    }
    void desenhar(Pintor& p) override {
        p.ret({-20, 8, 40, 5}, "#1a0f0a");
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
    static const auto indice = ler_indice();
    const auto i = indice.find(nome);
    return i == indice.end() ? "" : i->second;
}

Textura Efeitos::textura(std::string_view nome) {
    const std::string c = caminho(nome);
    return c.empty() ? Textura() : ::textura(c);
}

std::vector<Textura> Efeitos::validos(const Valor& nomes) {
    std::vector<Textura> r;
    for (const Valor& nome : nomes.elementos())
        if (Textura t = textura(JS::texto(nome))) r.push_back(std::move(t));
    return r;
}

std::shared_ptr<const Quadros> Efeitos::folha(std::string_view chave) {
    static std::map<std::string, std::shared_ptr<const Quadros>, std::less<>> feitas;
    if (const auto f = feitas.find(chave); f != feitas.end()) return f->second;
    const Valor e = dados().obter("assets_catalog")["effects"][chave];
    const Textura& t = ::textura(e["image"].vista());
    if (!t) return feitas[std::string(chave)] = nullptr;
    const int n = static_cast<int>(JS::ou(e["frames"], 1.0));
    const int largura = static_cast<int>(JS::ou(e["fw"], std::floor(t.largura() / n))),
              altura = static_cast<int>(JS::ou(e["fh"], t.altura()));
    const Quadros q{{"", {cortar_folha(t, largura, altura, n), 8, true}}};
    return feitas[std::string(chave)] = std::make_shared<const Quadros>(q);
}

// --- playing ---

Visual* Efeitos::tocar(Mundo* mundo, Vec2 ponto, const Valor& nomes, double escala, Opcoes o) {
    return tocar(mundo, ponto, validos(nomes), escala, std::move(o));
}

Visual* Efeitos::tocar(Mundo* mundo, Vec2 ponto, std::vector<Textura> quadros, double escala, Opcoes o) {
    if (!mundo || quadros.empty()) return nullptr;
    if (!(o.frameMs > 0)) o.frameMs = 70;
    o.loops = std::max(1, o.loops);
    auto& e = mundo->cena_objetos->criar<Efeito>(std::move(quadros), escala, std::move(o));
    e.por(ponto);
    return &e;
}

Vec2 Efeitos::cabeca(const Ator& ator, Vec2 pe) { return pe - Vec2(0, ator.altura()); }

// --- skills ---

void Efeitos::da_habilidade(Jogo& jogo, const Valor& sk, const Lugar& lugar, Ator* quem) {
    if (!na_cena(jogo)) return;
    const Valor nomes = sk["effectFrames"].tamanho() > 0 ? sk["effectFrames"] : lista({sk["icon"]});
    const std::string pedido = JS::texto(sk["fxAt"]);
    const std::string onde = pedido.empty() || pedido == "auto" ? lugar.where : pedido;

    const Ref<Visual> de = quem ? static_cast<Visual*>(quem) : jogo.jogador;
    const bool esquerda = (quem ? quem->dir : jogo.jogador->facing) == "left";
    const bool vira = sk["fxFlip"].logico() && esquerda;
    const Vec2 desvio(sk["fxOffsetX"].real() * (vira ? -1 : 1), sk["fxOffsetY"].real());
    const double escala = ESCALA * JS::ou(sk["fxScale"], 1.0) * JS::nz(sk["fxAreaEscala"], 1).real();
    const auto peito = [de] { return de->posicao_global() + PEITO; };
    std::function<std::optional<Alvo>()> monstro = lugar.follow;
    if (monstro && !monstro()) monstro = nullptr;

    Opcoes o{.frameMs = JS::ou(sk["fxFrameMs"], 70.0),
             .loops = static_cast<int>(JS::ou(sk["fxLoops"], 1.0)),
             .flipX = vira,
             .behind = sk["fxLayer"].vista() == "behind",
             .frontFrames = static_cast<int>(sk["fxFrontFrames"].inteiro())};

    if (onde == "projectile") {
        Projetil::Voo voo{.quadros = validos(sk["effectFrames"]),
                          .impacto = validos(sk["fxImpactFrames"]),
                          .frameMs = o.frameMs,
                          .rapidez = JS::ou(sk["fxProjectileSpeed"], 10.0) * TILE_DE_HABILIDADE,
                          .escala = escala,
                          .escala_impacto = ESCALA * JS::ou(sk["fxImpactScale"], JS::ou(sk["fxScale"], 1.0)),
                          .gira = sk["fxRotate"].logico(true),
                          .alvo = {},
                          .seguir = std::move(monstro)};
        if (voo.quadros.empty()) return;
        const auto mao = quem ? std::nullopt : ponto_mao(jogo, sk);
        const Vec2 saida = mao.value_or(peito() + desvio);
        voo.alvo = lugar.tgt.value_or(saida);
        jogo.mundo->cena_nomes->criar<Projetil>(*jogo.mundo, saida, std::move(voo));
        return;
    }

    Vec2 ponto(lugar.x, lugar.y);
    if (onde == "hero") {
        ponto = peito();
        o.follow = [de, peito, desvio]() -> std::optional<Vec2> {
            if (!de) return {};
            return peito() + desvio;
        };
    } else if (onde == "area" || onde == "target") {
        if (lugar.where == "hero" && lugar.tgt) ponto = *lugar.tgt;
        if (onde == "target" && monstro)
            o.follow = [monstro, desvio]() -> std::optional<Vec2> {
                const auto m = monstro();
                if (!m) return {};
                return m->pe - Vec2(0, m->altura) + desvio;
            };
    }
    tocar(jogo.mundo, ponto + desvio, nomes, escala, std::move(o));
}

void Efeitos::barra_lancar(Jogo& jogo, double ms, Cor cor) {
    if (na_cena(jogo) && ms > 0) jogo.mundo->cena_nomes->criar<Barra>(*jogo.jogador, ms, cor);
}

std::optional<Vec2> Efeitos::ponto_mao(Jogo& jogo, const Valor& sk) {
    if (!sk["fxFromHand"].logico(true) || !jogo.jogador || !jogo.jogador->ator) return {};
    const Ator& ator = *jogo.jogador->ator;
    const Valor& mao = ator.c()["castPoint"][jogo.jogador->facing];
    if (!mao.eh_lista() || !ator.sprite()) return {};
    return ator.sprite()->para_global(ator.sprite()->caixa().canto() + Vec2(mao[0].real(), mao[1].real()));
}

// --- portals ---

namespace {

constexpr double ABRE_S = 0.5, FECHA_S = 0.45, SURGE_S = 0.45;

void abrir_portal(Jogo& jogo, Vec2 ponto, double escala, double segundos) {
    auto quadros = Efeitos::validos(dados().obter("game")["construcao"]["portal"]);
    if (quadros.empty() || !jogo.mundo) return;
    constexpr double NA_FRENTE_DE_TODOS = 4000;
    const Vec2 tamanho = quadros[0].tamanho();
    auto& p = jogo.mundo->cena_objetos->criar<SpriteAnimado>(
        std::make_shared<const Quadros>(Quadros{{"gira", {std::move(quadros), 10, true}}}));
    p.tocar("gira");
    p.ancora = {0, 0};
    p.desvio = -Vec2(tamanho.x / 2, tamanho.y * 0.75);
    p.posicao = ponto;
    p.linha = NA_FRENTE_DE_TODOS;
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
    const Vec2 cheia = quem.escala;
    quem.escala = {0, 0};
    transicao(quem).espera(ABRE_S).ate(quem.escala, cheia, SURGE_S, curva::volta_sai);
}

void Efeitos::partir(Jogo& jogo, Visual& quem, double portal, double segundos) {
    abrir_portal(jogo, quem.posicao, portal, segundos);
    transicao(quem).espera(ABRE_S).ate(quem.escala, {0, 0}, segundos).chamar([&quem] { quem.liberar(); });
}
