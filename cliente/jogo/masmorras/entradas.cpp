/*
 * Puts the doors of dungeons into the world and takes them away again. There are three kinds: the
 * one of the hero's quest, extra ones that the server names, and those that open and close by
 * turns. A round fills a queue with one step per door, and ao_quadro runs at most one step a
 * frame; a step that returns false still waits for land to be read and is repeated. When the queue
 * is empty, contar tells what changed and lets go of the map reader. A door owns its visuals, so
 * dropping it from its list also clears it from the world.
 */
#include "cliente/jogo/masmorras/entradas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/espiral.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/texto.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double OLHAR_S = 5;
constexpr double ALCANCE = 1.6, NO_MAR = 3 * TILE, NIVEIS = 10;
// Extras placed in one round, and how many failed searches for a place an extra may have before it
// is given up.
constexpr int POR_VEZ = 3, FALHAS = 6;
constexpr int EM_VOLTA = 42;  // tiles: so far a search for the nearest place may go
constexpr double ALTO_SEM_IMAGEM = 96, ALTO = 120, SOBRE = 16;
constexpr Cor LUZ = "#ffe3a0";

Valor tabela() { return dados().obter("masmorras"); }
Valor masmorra(std::string_view id) { return tabela()["masmorras"][id]; }
std::string nome_de(std::string_view id) { return JS::ou(masmorra(id)["nome"], "masmorra"); }
Valor chefe(std::string_view id) { return dados().obter("bosses")["chefes"][masmorra(id)["chefe"].vista()]; }
// Whom it would be a pity to miss.
bool para_ele(const std::string& id) {
    // The level of the boss may lie up to NIVEIS away from what nivel_comum makes of the hero's
    // level, upwards or downwards.
    return std::abs(chefe(id)["nivel"].real(1) - RegrasCombate::nivel_comum(estado().nivel())) <= NIVEIS;
}
double aberta_min() { return tabela()["geral"]["abertaMin"].real(10); }

std::string da(std::string_view id) { return texto::com_artigo("de", nome_de(id)); }

std::string todas(const std::vector<std::string>& ids, std::string (*nome)(std::string_view)) {
    std::string r;
    // Three names become "a, b e c", and two become "a e b".
    for (size_t i = 0; i < ids.size(); ++i)
        r += (i == 0 ? "" : i + 1 < ids.size() ? ", " : " e ") + nome(ids[i]);
    return r;
}

// The dungeon of the quest that he follows, else of the first that he has accepted and that has one.
Valor de_missao() {
    if (const Valor propria = Conselheiro::seguida()["masmorraMissao"]; propria.eh_dic()) return propria;
    const Valor missoes = dados().obter("quests")["quests"];
    const auto aceitas = estado().character["quests"].elementos();
    // Goes by the order of the quest table, not by the order in which he accepted them.
    for (const Valor& m : missoes.elementos())
        if (m["masmorraMissao"].eh_dic() && std::ranges::find(aceitas, m["id"]) != aceitas.end())
            return m["masmorraMissao"];
    return {};
}

// Light that comes out of a door, and goes up.
class Claridade : public Visual {
  public:
    explicit Claridade(double alto) : alto_(alto) { aditivo = true; }
    void desenhar(Pintor& p) override {
        // Swells and fades once in 1.8 seconds. The origin is the foot of the door, so everything
        // above it has a negative y.
        const double k = 0.5 + 0.5 * std::sin(palco().tempo() * PI / 0.9);
        p.disco({0, -alto_ / 2}, misturar(46, 58, k), LUZ.com_alfa(misturar(0.16, 0.3, k)), LUZ.com_alfa(0));
        p.degrade({-13, -alto_ - 90, 26, 90 + alto_ / 2}, LUZ.com_alfa(0), LUZ.com_alfa(0.16));
        p.degrade({-6, -alto_ - 70, 12, 70 + alto_ / 2}, LUZ.com_alfa(0), LUZ.com_alfa(0.2));
    }

  private:
    double alto_;
};

}  // namespace

// What is to be seen of a door; it goes with it.
struct Entradas::Desenho {
    std::vector<Ref<Visual>> nos;
    // Runs when the last copy of the door is gone. A visual may have been freed before that, hence
    // the test.
    ~Desenho() {
        for (const Ref<Visual>& n : nos)
            if (n) n->liberar();
    }
};

Entradas::Entradas(Jogo& jogo) : jogo_(jogo) {}
Entradas::~Entradas() = default;

void Entradas::ao_entrar() {
    // Who has just taken such a quest on is led to its door at once.
    jogo_.missoes->mudou.ligar(vida(), [this] {
        // Only shortens the wait: a round that is already running is finished first.
        if (!minha_ && !de_missao().nulo()) espera_ = 0;
    });
    rede().aviso("masm:extras").ligar(vida(), [this](const Valor& d) { ouvir(d["lista"], d["novos"]); });
    // Fetches the extras that were open before he came; with no list of new ones, none of them is
    // announced. The object comes in as a parameter because a coroutine keeps its parameters,
    // while captures would go with the lambda.
    iniciar([](Entradas& eu) -> Tarefa<void> {
        const Valor r = co_await rede().pedir("masm:extras");
        if (r["lista"].eh_lista()) eu.ouvir(r["lista"], {});
    }(*this));
}

Entradas::Porta Entradas::abrir(Qual qual, const std::string& nivel) const {
    Mundo& mundo = *jogo_.mundo;
    const Vec2 pe(qual.onde.x, qual.onde.y);
    const Valor entrada = masmorra(qual.id)["entrada"], imagem = JS::ou(entrada["image"], entrada["imagem"]);
    const std::string_view tipo = entrada["tipo"].vista();
    const auto desenho = std::make_shared<Desenho>();
    const double escala = JS::ou(entrada["escala"], 1.0);
    const bool mar = qual.onde.mar;  // a whirl lies flat: ships sail over it
    double alto = ALTO_SEM_IMAGEM;

    if (const Textura& t = textura(JS::texto(imagem))) {
        // Without a frame size in the table the whole picture is one frame.
        const int fw = static_cast<int>(JS::ou(entrada["fw"], t.tamanho().x)),
                  fh = static_cast<int>(JS::ou(entrada["fh"], t.tamanho().y));
        Visual& onde = mar ? mundo : mundo.objetos;
        auto& porta = onde.criar<SpriteAnimado>(std::make_shared<const Quadros>(
            Quadros{{"aberta",
                     {.quadros = cortar_folha(t, fw, fh, static_cast<int>(entrada["frames"].inteiro(1))),
                      .por_segundo = JS::ou(entrada["fps"], 6.0)}}}));
        porta.tocar("aberta");
        // One above the spiral that is made below, so the picture lies on top of the water.
        if (mar) porta.ordem = Espiral::NO_CHAO + 1;
        porta.ancora = {0.5, 1}, porta.posicao = pe, porta.escala = {escala, escala};
        desenho->nos.emplace_back(porta);
        // The label's height above the foot: frames 96 high at scale 1.5 give 144 + 16 = 160.
        // Without a picture it stays at ALTO_SEM_IMAGEM.
        alto = JS::ou(entrada["fh"], ALTO) * escala + SOBRE;
    }
    if (tipo == "portao_luz") {
        // SOBRE is only the gap below the label; without it, this is the height of the door.
        auto& luz = mundo.nomes.criar<Claridade>(alto - SOBRE);
        luz.posicao = pe;
        desenho->nos.emplace_back(luz);
    } else if (tipo == "redemoinho_mar") {
        auto& agua = mundo.criar<Espiral>();
        // The middle of the whirl lies one tile above the foot. alcanca measures from the same
        // point, so both have to be changed together.
        agua.posicao = pe - Vec2(0, TILE), agua.ordem = Espiral::NO_CHAO;
        desenho->nos.emplace_back(agua);
    }
    const char* sopro = tipo == "redemoinho_vento" ? "tornado" : tipo == "redemoinho_mar" ? "redemoinho" : "";
    // The condition of the effect stays true, so it does not end by itself: the Desenho frees it
    // with the door.
    if (*sopro)
        if (Visual* v =
                Fx::tocar(jogo_, dados().obter("bosses")["efeitos"][sopro], pe - Vec2(0, mar ? TILE : 24),
                          {.ms = 100,
                           .enquanto = [] { return true; },
                           .camada = mar ? CamadaDeFx::CHAO : CamadaDeFx::EM_PE,
                           .escala = (mar ? 2.8 : 1.3) * Fx::PIXEL,
                           .alfa = mar ? 1 : 0.95}))
            desenho->nos.emplace_back(v);

    auto& l = mundo.nomes.criar<Letreiro>();
    const Valor dele = chefe(qual.id);
    const std::string embaixo = qual.missao
                                    ? frase("só você vê · Nv %s", nivel)
                                    : frase("♛ %s · Nv %s", dele["nome"], JS::ou(dele["nivel"], Valor("?")));
    l.linha(0, embaixo, Fontes::letra_do_mundo(11, "#ffe9b0"));
    l.linha(1, qual.missao ? frase("%s — portal da missão", nome_de(qual.id)) : nome_de(qual.id),
            Fontes::letra_do_mundo(14, "#ffd24a"));
    l.posicao = pe - Vec2(0, alto);
    desenho->nos.emplace_back(l);
    return {std::move(qual), desenho};
}

// --- who stands before one ---

bool Entradas::alcanca(const Porta& p) const {
    const BarcoCliente& barco = *jogo_.barco;
    // A door at sea counts only from aboard and one on land only on foot, however near he is.
    if (p.onde.mar != barco.dentro) return false;
    const Vec2 pe(p.onde.x, p.onde.y);
    // Three tiles, and whatever the ship adds to it.
    if (p.onde.mar) return jogo_.jogador->posicao.distancia(pe - Vec2(0, TILE)) < NO_MAR + barco.extra();
    // The radius in the table is in tiles, positions are in pixels.
    return jogo_.jogador->posicao.distancia(pe) < tabela()["geral"]["raioEntrada"].real(ALCANCE) * TILE;
}

std::optional<Entradas::Qual> Entradas::perto() const {
    // Where several are in reach his own goes first, then extras, then those that open by turns.
    // The caller gets only the Qual part, without the visuals, and so does not keep a door alive.
    if (minha_ && alcanca(*minha_)) return minha_;
    for (const Extra& e : extras_)
        if (e.porta && alcanca(*e.porta)) return e.porta;
    for (const auto& [id, v] : da_vez_)
        if (v.porta && alcanca(*v.porta)) return v.porta;
    return {};
}

std::optional<Entradas::Qual> Entradas::ate(std::string_view chefe) const {
    const auto leva = [&](const std::optional<Porta>& p) {
        return p && masmorra(p->id)["chefe"].vista() == chefe;
    };
    if (leva(minha_)) return minha_;
    // His own opens in a moment: he is not sent to another meanwhile.
    if (masmorra(de_missao()["id"].vista())["chefe"].vista() == chefe) return {};
    // Here those that open by turns come before the extras, unlike in perto.
    for (const auto& [id, v] : da_vez_)
        if (leva(v.porta)) return v.porta;
    for (const Extra& e : extras_)
        if (leva(e.porta)) return e.porta;
    return {};
}

std::vector<MarcaDeMapa> Entradas::marcas() const {
    std::vector<MarcaDeMapa> r;
    // The door of his own quest is not among these marks. They are given in tiles, hence the
    // division.
    const auto marcar = [&](const Porta& p) {
        r.push_back({.tile = Vec2(p.onde.x, p.onde.y) / TILE, .nome = nome_de(p.id)});
    };
    for (const Extra& e : extras_)
        if (e.porta) marcar(*e.porta);
    for (const auto& [id, v] : da_vez_)
        if (v.porta) marcar(*v.porta);
    return r;
}

// --- they come and go ---

void Entradas::ao_quadro(double dt) {
    // Outside the open world, or while its map is not ready, the waiting time stands still and a
    // round begun stays where it is.
    if (!jogo_.mundo || !jogo_.mundo->mapa.pronto() || jogo_.cena().tipo != Cena::Tipo::Mundo) return;
    if (por_ver_.empty()) {
        // Runs down only while the queue is empty, so OLHAR_S lies between the end of one round
        // and the start of the next.
        if ((espera_ -= dt) <= 0) comecar_volta();
        return;
    }
    // A step that is not ready stays in front, and the ones behind it wait, too.
    if (!por_ver_.front()()) return;
    por_ver_.pop_front();
    if (por_ver_.empty()) contar();
}

void Entradas::comecar_volta() {
    espera_ = OLHAR_S;
    // Before the queue is filled, so that no step is spent on an extra whose time is up.
    acabar_extras();
    por_ver_.emplace_back([this] { return da_missao(); });
    int quantas = 0;
    // Only those without a door count towards the limit. The step remembers the uid and not the
    // entry, since ouvir may change the list before its turn comes.
    for (const Extra& e : extras_)
        if (!e.porta && quantas++ < POR_VEZ)
            por_ver_.emplace_back([this, uid = e.uid] { return por_extra(uid); });
    const Valor masmorras = tabela()["masmorras"];
    for (const auto& [id, def] : masmorras.itens())
        por_ver_.emplace_back([this, qual = std::string(id)] { return rever(qual); });
}

bool Entradas::lido(int tx, int ty, int em_volta) {
    // Made at the first need of a round, as contar throws it away at the end.
    if (!mapa_) mapa_ = std::make_unique<Mapa>(Mapa::Uso::REGRAS);
    mapa_->recolher();
    const int lado = mapa_->CH * mapa_->bloco;
    bool tudo = true;
    // Every block that the square around the tile touches. With blocks of 256 tiles, tile 250 and
    // a margin of 42, it reaches from 208 to 292: blocks 0 and 1.
    for (int by = std::max(0, ty - em_volta) / lado; by <= (ty + em_volta) / lado; ++by)
        for (int bx = std::max(0, tx - em_volta) / lado; bx <= (tx + em_volta) / lado; ++bx) {
            if (mapa_->lido(bx * mapa_->bloco, by * mapa_->bloco)) continue;
            // Does not stop at the first gap: all that is missing is asked for in one go, and the
            // caller comes back next frame.
            mapa_->pre_carregar(bx, by);
            tudo = false;
        }
    return tudo;
}

bool Entradas::rever(const std::string& id) {
    const auto ja = da_vez_.find(id);
    // Known and standing are two things: an entry without a door means that this cycle had no
    // place for it.
    const bool havia = ja != da_vez_.end(), de_pe = havia && ja->second.porta;
    if (!RegrasMasmorras::aberta(id)) {
        // Only a door that stood is reported as gone.
        if (de_pe) sumiram_.push_back(id);
        if (havia) da_vez_.erase(ja);
        return true;
    }
    const int64_t ciclo = RegrasMasmorras::ciclo();
    // Within a cycle the door stays where it is, so the search runs once for each.
    if (havia && ja->second.ciclo == ciclo) return true;
    bool falta = false;
    // The answer does not matter here: the call makes sure that mapa_ exists before it is
    // dereferenced below.
    lido(0, 0);
    // The search asks about the land before it looks at it. A refusal sets falta, and the whole
    // search is done again in a later frame.
    const auto onde =
        RegrasMasmorras::porta(*mapa_, id, 0, [&](int tx, int ty) { return !(falta = !lido(tx, ty)); });
    if (falta) return false;
    DaVez nova{ciclo, {}};
    if (onde) nova.porta = abrir({.id = id, .onde = *onde});
    // Also stored when no place was found, or the search would start again in every round. The old
    // door and its visuals go with this assignment.
    da_vez_[id] = std::move(nova);
    if (de_pe)
        (onde ? mudaram_ : sumiram_).push_back(id);
    else if (onde && !havia && !primeira_)
        abriram_.push_back(id);
    return true;
}

// All that changed at once is told at once, and only what is for him.
void Entradas::contar() {
    // Doors found in the first round were open already, so they are not announced; from the next
    // round on, new ones are.
    primeira_ = false;
    mapa_.reset();
    // Keeps those near his level and empties the member, so that the next round starts with
    // nothing to tell.
    const auto dele = [](std::vector<std::string>& ids) {
        std::erase_if(ids, [](const std::string& id) { return !para_ele(id); });
        return std::exchange(ids, {});
    };
    const auto abriram = dele(abriram_), sumiram = dele(sumiram_), mudaram = dele(mudaram_);
    const Valor volta = Valor(tabela()["geral"]["fechadaMin"].real(60));
    if (sumiram.size() == 1)
        jogo_.dizer(frase("A entrada %s sumiu. Ela volta em ~%s min, em outro lugar do continente.",
                          da(sumiram[0]), volta));
    else if (!sumiram.empty())
        jogo_.dizer(frase("As entradas %s sumiram. Elas voltam em ~%s min, em outro lugar.",
                          todas(sumiram, da), volta));
    for (const std::string& id : mudaram) jogo_.dizer(frase("A entrada %s mudou de lugar.", da(id)));
    // An id gets into abriram_ only after its door was stored in the same round, so there is one
    // to dereference.
    if (abriram.size() == 1) anunciar(*da_vez_[abriram[0]].porta);
    if (abriram.size() > 1) anunciar_varias(abriram);
}

void Entradas::anunciar_varias(const std::vector<std::string>& ids) const {
    const Valor min = Valor(aberta_min());
    // The toast needs a Hud; the note below is written either way.
    if (Hud* hud = jogo_.hud())
        hud->toast_mostrar(
            "Entradas de masmorra",
            frase("%s — abertas por %s min. Veja as marcas roxas no mapa.", todas(ids, nome_de), min));
    jogo_.anotar(frase("Apareceram as entradas %s! Ficam abertas %s min.", todas(ids, da), min));
}

void Entradas::anunciar(const Porta& p) const {
    const Valor def = masmorra(p.id), min = Valor(aberta_min());
    const std::string regiao = Lugares::nome_da_regiao(p.onde.regiao);
    if (Hud* hud = jogo_.hud())
        hud->toast_mostrar(frase("Entrada de masmorra: %s", nome_de(p.id)),
                           frase("%s%s — aberta por %s min. Veja a marca roxa no mapa.",
                                 regiao.empty() ? "" : regiao + " · ", def["continente"], min));
    jogo_.anotar(frase("A entrada %s apareceu (%s)! Fica aberta %s min.", da(p.id), def["continente"], min));
}

bool Entradas::da_missao() {
    const Valor cfg = de_missao(), &ponto = cfg["ponto"];
    const std::string id = cfg["id"].texto();
    // Another quest, or none, takes the old door away before anything else is looked at.
    if (minha_ && minha_->id != id) minha_.reset();
    if (minha_ || masmorra(id).nulo() || !ponto.eh_lista()) return true;
    const int tx = static_cast<int>(ponto[0].inteiro()), ty = static_cast<int>(ponto[1].inteiro());
    // The margin has to cover as far as porta_perto may search, or it would look at land that has
    // not been read.
    if (!lido(tx, ty, EM_VOLTA)) return false;
    // If no place is found minha_ stays empty, and the next round tries again.
    if (const auto onde = RegrasMasmorras::porta_perto(*mapa_, tx, ty))
        minha_ = abrir({.id = id, .missao = true, .onde = *onde}, em_texto(JS::ou(cfg["nivel"], Valor("?"))));
    return true;
}

// --- extra ones ---

void Entradas::ouvir(const Valor& lista, const Valor& novos) {
    const auto ha = lista.elementos();
    // The list is the full state: what it no longer names goes without a message, door and all.
    std::erase_if(extras_, [&](const Extra& e) {
        return std::ranges::none_of(ha, [&](const Valor& v) { return v["uid"].inteiro() == e.uid; });
    });
    const auto nova = novos.elementos();
    for (const Valor& v : ha) {
        const int64_t uid = v["uid"].inteiro();
        // One already known keeps its door, its end and its count of failures.
        if (std::ranges::find(extras_, uid, &Extra::uid) != extras_.end()) continue;
        // The end is the local clock plus the time left, so it does not matter whether the
        // server's clock agrees.
        extras_.push_back({.uid = uid,
                           .id = v["k"].texto(),
                           .tx = static_cast<int>(v["tx"].inteiro()),
                           .ty = static_cast<int>(v["ty"].inteiro()),
                           .mar = v["mar"].logico(),
                           .nova = std::ranges::find(nova, v["uid"]) != nova.end(),
                           .ate = JS::agora() + v["resta"].real()});
    }
    espera_ = 0;
}

void Entradas::acabar_extras() {
    std::erase_if(extras_, [&](const Extra& e) {
        if (e.ate > JS::agora()) return false;
        // One that never got a door was never seen, so nothing is said of it.
        if (e.porta) jogo_.dizer(frase("A entrada extra %s sumiu.", da(e.id)));
        return true;
    });
}

bool Entradas::por_extra(int64_t uid) {
    const auto e = std::ranges::find(extras_, uid, &Extra::uid);
    // The server may have withdrawn it since the round began; then the step is simply done.
    if (e == extras_.end()) return true;
    if (!lido(e->tx, e->ty, EM_VOLTA)) return false;
    if (const auto onde = RegrasMasmorras::porta_perto(*mapa_, e->tx, e->ty, e->mar)) {
        e->porta = abrir({.id = e->id, .extra = uid, .onde = *onde});
        // An operator opens up to twenty at once: one notice is enough.
        int novas = 0;
        // Takes the mark from all extras of the same dungeon at once. If five are new, the first
        // to get its door counts 5 and announces them together; the other four count 0 later and
        // stay silent.
        for (Extra& x : extras_)
            if (x.id == e->id) novas += std::exchange(x.nova, false);
        if (novas == 1) anunciar(*e->porta);
        if (novas > 1) anunciar_varias({e->id});
    } else if (++e->falhou > FALHAS) {
        // Reached at the seventh search without a place. Until then it takes up one of the POR_VEZ
        // turns in a round; dropping it lets the ones behind it move up.
        extras_.erase(e);
    }
    return true;
}
