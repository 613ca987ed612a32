/*
 * Keeps the farm animals near the hero, walks them about and carries out what he does with them.
 * `ao_quadro` asks the server for the list from time to time, and `perguntar` merges the answer
 * into `bichos_`, keyed by farm id plus animal id; all else reads that map. A record outlives its
 * body: actor and label exist while the animal is in sight, position and data stay. The actions
 * are coroutines that wait for the server, and as the map may change meanwhile, they look the
 * animal up again by its key after each wait. A refusal leads to a fresh question.
 */
#include "cliente/jogo/fazendas/animais_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/fazendas/icone_pronto.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/texto.h"

namespace {

// The first four are distances in the world's pixels; `SOLTAR` stays in tiles, because `sem_lugar`
// compares tiles.
constexpr double A_VISTA = 50 * TILE, PERTO = 2 * TILE, MENU = 3 * TILE, ICONE = 3.5 * TILE, SOLTAR = 7;
constexpr double LINHA = 26, PERGUNTAR_S = 30, LEMBRAR_S = 5, APRESSAR_S = 1, PX_POR_S = 30;
constexpr int PASSEIO = 5, TENTATIVAS = 12;  // tiles; for a way without a fence
constexpr Cor FOME = "#ff7a6a", GANHO = "#b9f5cf", CARNE = "#f4a08a", AMOR = "#ff8fa3";

Valor tabela() { return dados().obter("animals"); }
std::string em_minusculas(const Valor& nome) { return texto::minusculo(nome.vista()); }

}  // namespace

// --- one of them ---

Valor AnimaisCliente::Bicho::tipo() const { return tabela()["farm"][dados["cid"].vista()]; }

// It needs a product, food left and a full `produz_ms` since `t`. With `t` at 10:00 and one hour
// to produce, it gives from 11:00 on; with food at zero it gives nothing, however long ago `t`
// was.
bool AnimaisCliente::Bicho::da_algo() const {
    const Valor t = tipo();
    return JS::v(t["product"]) && dados["food"].real() > 0 && JS::agora() - dados["t"].real() >= produz_ms;
}
// Kept in a field because it depends on the player's record as well as on the kind, and is read
// for each animal in every frame.
void AnimaisCliente::Bicho::apressar() { produz_ms = RegrasCercado::produz_ms(tipo(), ficha()); }
// A kind that neither gives nor grows has no use for food and does not count as hungry.
bool AnimaisCliente::Bicho::com_fome() const {
    const Valor t = tipo();
    return dados["food"].real() <= 0 && (JS::v(t["product"]) || JS::v(t["growsInto"]));
}
// Takes away what is seen and leaves the record, so that `ao_quadro` can give it a new body at the
// same place.
void AnimaisCliente::Bicho::tirar() const {
    if (ator) ator->liberar();
    if (letreiro) letreiro->liberar();
}

// Over its head: what it gives.
class AnimaisCliente::Corpo : public Ator {
  public:
    using Ator::Ator;
    IconePronto icone;
    std::optional<Ret> moldura() const override { return {}; }

    class Sobre : public Visual {
      public:
        // The reference is to its own parent: `por_ator` creates this as a child of the very body
        // that it draws for.
        explicit Sobre(const Corpo& de) : de_(de) {}
        void desenhar(Pintor& p) override {
            if (de_.icone) de_.icone.desenhar(p);
        }

      private:
        const Corpo& de_;
    };
};

AnimaisCliente::~AnimaisCliente() {
    // The bodies and labels hang in the world's layers, not under this node, so they would stay
    // behind if not freed here.
    for (const auto& [id, b] : bichos_) b.tirar();
}

// --- who is there ---

void AnimaisCliente::ao_entrar() {
    rede().conexao_mudou.ligar(vida(), [this](bool ha) {
        if (ha) conferir();
    });
    // What the player's record says may change at any time, so the pace is worked out again each
    // second.
    cada(APRESSAR_S, [this] {
        for (auto& [qual, b] : bichos_) b.apressar();
    });
    cada(LEMBRAR_S, [this] {
        // Before the first answer the map is empty or partial, and writing it down would wipe the
        // places remembered from the last visit.
        if (soube_) lembrar();
    });
}

// Sends nothing itself: it fills the clock, and `ao_quadro` asks when there is a connection and no
// question under way. Several calls in one frame thus make one request.
void AnimaisCliente::conferir() { desde_ = PERGUNTAR_S; }

// Where his own stand, for the next visit and for the farm's window.
void AnimaisCliente::lembrar() const {
    const Valor l = lista();
    for (const auto& [qual, b] : bichos_)
        if (b.meu)
            l.juntar(dic({{"id", b.id},
                          {"cid", b.dados["cid"]},
                          {"home", b.dados["home"]},
                          {"x", std::round(b.pos.x)},
                          {"y", std::round(b.pos.y)}}));
    // Compared before the old list is replaced. Only a change in number is told to the farm's
    // window; positions change all the time and would redraw it every five seconds.
    const bool outros = l.tamanho() != ficha()["animals"].tamanho();
    ficha().por("animals", l);
    if (const Hud* hud = jogo_.hud(); hud && outros) hud->janelas->mudou("farm");
}

Tarefa<void> AnimaisCliente::perguntar() {
    perguntando_ = true;
    const Valor fazendas = lista();
    for (const Valor& h : jogo_.fazendas->todas()) {
        const Vec2 canto = ponto_de(h) * TILE;
        // The distance is taken from the farm's corner, so its size is added to reach the far
        // side: a farm of 8 tiles is asked for within 58.
        if (canto.distancia(jogo_.jogador->posicao) < A_VISTA + h["size"].real() * TILE)
            fazendas.juntar(h["id"]);
    }
    const Valor d = dic({{"fazendas", fazendas}});
    const Valor r = co_await rede().pedir("fazenda:animais", d);
    perguntando_ = false;
    // Without a list everything known stays as it was. The flag is already down, so the next round
    // can ask again.
    if (!r["l"].eh_lista()) co_return;
    // The old map is set aside so that what the answer does not name can be told apart at the end.
    std::map<std::string, Bicho> antes = std::move(bichos_);
    bichos_.clear();
    const auto cada = [&](const Valor& todos, bool meu) {
        for (const Valor& a : todos.elementos()) {
            const std::string qual = a["home"].texto() + a["id"].texto();
            // Moves the whole node over, and with it body, position and a pending request. For an
            // unknown key `extract` gives an empty node, inserting it does nothing, and `anotar`
            // makes the record.
            bichos_.insert(antes.extract(qual));
            anotar(a, meu);
        }
    };
    cada(r["l"], true), cada(r["outros"], false);
    // What is left was not in the answer: its body goes now, its record with `antes`.
    for (const auto& [qual, b] : antes) b.tirar();
    soube_ = true;
    lembrar();
}

void AnimaisCliente::anotar(const Valor& a, bool meu) {
    const std::string qual = a["home"].texto() + a["id"].texto();
    const bool novo = !bichos_.contains(qual);
    Bicho& b = bichos_[qual];
    // Another kind under the same key means that it grew. The old name must be read before `dados`
    // is replaced below; the old body is freed so that `ao_quadro` makes one of the new kind.
    if (!novo && b.dados["cid"] != a["cid"]) {
        if (meu)
            jogo_.dizer(frase("%s cresceu: agora é %s!", b.tipo()["name"],
                              tabela()["farm"][a["cid"].vista()]["name"]));
        b.tirar();
    }
    // A copy of its own, since feeding and collecting write into `dados` later.
    b.id = a["id"].texto(), b.dados = a.clonar(), b.meu = meu;
    b.apressar();
    // One already known keeps its place, or it would jump at each answer.
    if (!novo) return;
    for (const Valor& h : jogo_.fazendas->todas())
        if (h["id"] == a["home"]) b.pos = lugar_no_pasto(h);
    // Comes after the random place and overrides it: his own animal stands where it was last
    // remembered.
    for (const Valor& antes : ficha()["animals"].elementos())
        if (meu && antes["id"] == a["id"] && antes["x"].eh_numero()) b.pos = ponto_de(antes);
}

// --- where they may walk ---

bool AnimaisCliente::pasto(const Valor& fazenda, int i, int j) const {
    const auto n = static_cast<int>(fazenda["size"].real());
    const bool sem_cercados = !RegrasCercado::grade(fazenda["kind"].vista(), n);
    // Without a grid of fences all but the outer ring is pasture: with a size of 8, tiles 1 to 6
    // both ways.
    if (sem_cercados) return i > 0 && j > 0 && i < n - 1 && j < n - 1;
    static Valor de;
    static std::vector<uint8_t> uso;  // they ask for the same farm again and again
    // The mask is worked out again only when the farm is another than the last one asked about.
    if (!de.mesmo(fazenda)) de = fazenda, uso = RegrasCercado::mascara(fazenda);
    // The tile and its four neighbours must all be pasture, which keeps the animals a tile away
    // from the fence. The bounds are tested before the mask is read; its index goes row by row, so
    // tile (3, 2) of a farm of 8 is 2 * 8 + 3 = 19.
    for (const auto& [x, y] : {std::pair(0, 0), {1, 0}, {-1, 0}, {0, 1}, {0, -1}})
        if (i + x < 0 || j + y < 0 || i + x >= n || j + y >= n ||
            uso[static_cast<size_t>((j + y) * n + i + x)] != RegrasCercado::PASTO)
            return false;
    return true;
}

Vec2 AnimaisCliente::lugar_no_pasto(const Valor& h) const {
    const auto n = static_cast<int>(h["size"].real());
    const Vec2 canto = ponto_de(h) * TILE;
    for (int vez = 0; vez < 200; ++vez) {
        const auto i = static_cast<int>(sorte().qual(static_cast<size_t>(n))),
                   j = static_cast<int>(sorte().qual(static_cast<size_t>(n)));
        if (pasto(h, i, j)) return canto + Vec2(i + 0.5, j + 0.5) * TILE;
    }
    // After 200 misses it settles for the middle of the farm, pasture or not, so that a farm
    // without pasture cannot hold the loop.
    return canto + Vec2(n, n) * TILE / 2;
}

// Somewhere near, in a straight line that crosses no fence.
std::optional<Vec2> AnimaisCliente::passeio(const Bicho& b) const {
    const Valor h = jogo_.fazendas->fazenda(b.dados["home"].vista());
    if (h.nulo()) return {};
    const Vec2 canto = ponto_de(h) * TILE;
    const auto livre = [&](Vec2 ponto) {
        const Vec2 p = (ponto - canto) / TILE;
        // Rounded down before the cast, which alone would turn -0.3 into 0 and take a point
        // outside the farm for its first tile.
        return pasto(h, static_cast<int>(std::floor(p.x)), static_cast<int>(std::floor(p.y)));
    };
    for (int vez = 0; vez < TENTATIVAS; ++vez) {
        // Up to five tiles either way on each axis.
        const Vec2 vai = Vec2(2 * sorte()() - 1, 2 * sorte()() - 1) * (PASSEIO * TILE);
        // Ten points along the way are tried, at most half a tile apart on each axis, so no fence
        // tile is stepped over unseen. `passo` reaches 11 when all ten are free; one blocked point
        // discards the whole way.
        int passo = 1;
        while (passo <= 2 * PASSEIO && livre(b.pos + vai * (passo / (2.0 * PASSEIO)))) ++passo;
        if (passo > 2 * PASSEIO) return b.pos + vai;
    }
    return {};
}

void AnimaisCliente::por_ator(Bicho& b) {
    // A kind without a drawing gets no body; its record stays, and the code that needs an actor
    // passes it by.
    if (!Ator::existe(b.dados["cid"].vista())) return;
    auto& corpo = jogo_.mundo->objetos.criar<Corpo>(b.dados["cid"].vista());
    corpo.posicao = b.pos;
    corpo.criar<Corpo::Sobre>(corpo);
    corpo.virar(sorte()() < 0.5 ? -1 : 1, 0);
    b.ator = corpo;
    b.letreiro = jogo_.mundo->nomes.criar<Letreiro>();
}

void AnimaisCliente::andar(Bicho& b, double dt) {
    if (laco().agora() >= b.decide) {
        // It makes up its mind again after 1.5 to 5.5 seconds, even in the middle of a walk.
        b.decide = laco().agora() + 1500 + sorte().inteiro(0, 4000);
        // In six of ten cases it looks for a way, and stands still if none is found.
        b.alvo = sorte()() < 0.6 ? passeio(b) : std::nullopt;
    }
    const Vec2 falta = b.alvo ? *b.alvo - b.pos : Vec2();
    // Without a goal `falta` is zero and ends here as well, so the division below has a length of
    // at least 4.
    if (falta.comprimento() < 4) {
        b.alvo.reset();
        return b.ator->tocar("idle");
    }
    // The share of the way done in this frame, at most all of it, so that it does not overshoot:
    // with 60 pixels to go and `dt` 0.5 it is 30 * 0.5 / 60 = 0.25, a step of 15.
    b.pos = b.pos + falta * (std::min(1.0, PX_POR_S * dt / falta.comprimento()));
    b.ator->posicao = b.pos;
    b.ator->virar(falta.x, falta.y);
    b.ator->tocar("walk");
}

// What it lacks, or how long it still takes.
void AnimaisCliente::marcar(Bicho& b) const {
    const Valor tipo = b.tipo(), regra = dados().obter("farm")["cronometro"];
    const double altura = b.ator->altura(), letra = regra["fontePx"].real(9);
    auto& corpo = static_cast<Corpo&>(*b.ator);
    const bool da = b.da_algo(), mostra = da && dados().obter("farm")["iconePronta"]["animais"].logico(true);
    // The icon is changed only when its state does: it gets a random number when made, which would
    // be drawn anew in every frame otherwise.
    if (mostra != static_cast<bool>(corpo.icone))
        corpo.icone = mostra ? IconePronto::de(tipo["product"].vista(), {0, -altura - 6}, 7 * sorte()())
                             : IconePronto();
    b.letreiro->posicao = b.pos - Vec2(0, altura + 4);
    // Hidden while there is something to collect. Hunger shows at any distance at which the animal
    // has a body, a countdown only within `raioTiles` of the hero.
    b.letreiro->visivel =
        regra["ligado"].logico(true) && !da &&
        (b.com_fome() || b.pos.distancia(jogo_.jogador->posicao) <= JS::nz(regra["raioTiles"], 12).real() * TILE);
    if (!b.letreiro->visivel) return;
    const double agora = JS::agora();
    const bool cresce = JS::v(tipo["growsInto"]);
    // One that grows counts from `growT`, or from `t` while that is unset; the others count their
    // production from `t`.
    const double espera = cresce ? RegrasCercado::cresce_ms(tipo) : b.produz_ms,
                 desde = cresce ? JS::ou(b.dados["growT"], b.dados["t"]).real() : b.dados["t"].real();
    if (b.com_fome())
        b.letreiro->linha(0, JS::ou(regra["textoFome"], "fome"), Fontes::letra_do_mundo(letra, FOME));
    else
        b.letreiro->linha(0, duracao::cronometro(std::max(0.0, espera - (agora - desde))),
                          Fontes::letra_do_mundo(letra));
}

void AnimaisCliente::ao_quadro(double dt) {
    if (!jogo_.jogador || jogo_.cena().tipo == Cena::Tipo::Predio) return;
    // The clock runs on while offline or waiting, so the question goes out in the first frame that
    // allows it.
    if ((desde_ += dt) >= PERGUNTAR_S && !perguntando_ && rede().conectado()) {
        desde_ = 0;
        iniciar(perguntar());
    }
    for (auto& [qual, b] : bichos_) {
        // Out of sight it neither walks nor has a body; it resumes from the same `pos` when he
        // comes back.
        if (b.pos.distancia(jogo_.jogador->posicao) > A_VISTA) {
            b.tirar();
            continue;
        }
        if (!b.ator) por_ator(b);
        if (!b.ator) continue;
        andar(b, dt);
        marcar(b);
    }
}

// --- what can be done with them ---

AnimaisCliente::Bicho* AnimaisCliente::achar(const std::string& qual) {
    // The pointer holds until the record is erased, which may happen during any `co_await`; keep
    // the key across one, not the pointer.
    const auto b = bichos_.find(qual);
    return b == bichos_.end() ? nullptr : &b->second;
}

bool AnimaisCliente::pode(const Bicho& b) const {
    const Valor h = jogo_.fazendas->fazenda(b.dados["home"].vista());
    return !h.nulo() && jogo_.fazendas->pode(h);
}

const AnimaisCliente::Bicho* AnimaisCliente::perto() const {
    const Bicho* melhor = nullptr;
    // Starts at the limit of reach, so one comparison serves both for "near enough" and for
    // "nearer than the best".
    double menor = PERTO;
    for (const auto& [qual, b] : bichos_)
        if (const double d = b.pos.distancia(jogo_.jogador->posicao); b.ator && d < menor && pode(b))
            melhor = &b, menor = d;
    return melhor;
}

std::string AnimaisCliente::comida(const Bicho& b) const {
    const Valor bolsa = ficha()["inventory"], regra = tabela()["feeding"], favorita = b.tipo()["favorita"];
    const auto tem = [&](const Valor& id) {
        return JS::v(id) && RegrasItens::contar(bolsa, id.vista()) >= 1;
    };
    // His own stock decides, in this order: the favourite, then the feeding list as it is written,
    // then the first thing in the bag that feeds. Empty when he has none of them.
    if (tem(favorita)) return favorita.texto();
    for (const Valor& id : regra["items"].elementos())
        if (tem(id)) return id.texto();
    for (const Valor& it : bolsa.elementos())
        if (!it.nulo() && RegrasLavoura::alimenta(it["id"].vista())) return it["id"].texto();
    return {};
}

// The nearest that has something to give, else the nearest that can be fed.
std::optional<AnimaisCliente::Acao> AnimaisCliente::acao() const {
    const Bicho* melhor = nullptr;
    // Pairs compare their first part first, and false comes before true: one with a product 1.9
    // tiles away wins over a hungry one at 0.3. Distance decides within each group.
    std::pair<bool, double> menor{true, PERTO};
    for (const auto& [qual, b] : bichos_) {
        const double d = b.pos.distancia(jogo_.jogador->posicao);
        if (!b.ator || b.pedindo || d >= PERTO) continue;
        const bool da = b.da_algo();
        if (std::pair(!da, d) < menor && (da || (b.com_fome() && !comida(b).empty())) && pode(b))
            melhor = &b, menor = {!da, d};
    }
    if (!melhor) return {};
    const Valor tipo = melhor->tipo();
    const bool da = !menor.first;
    // `alvo` carries the key of the map, which `fazer` hands on to `pegar` or `alimentar`.
    return Acao{
        .tipo = da ? "coletar" : "alimentar",
        .texto = da ? frase("Coletar %s", em_minusculas(RegrasItens::def(tipo["product"].vista())["name"]))
                    : frase("Alimentar %s", em_minusculas(tipo["name"])),
        .onde = melhor->pos,
        .alvo = melhor->dados["home"].texto() + melhor->id};
}

void AnimaisCliente::fazer(const Acao& a) {
    iniciar(a.tipo == "coletar" ? pegar(a.alvo.texto()) : alimentar(a.alvo.texto()));
}

void AnimaisCliente::ganhou(const Valor& r, Cor cor) {
    Vec2 onde = jogo_.jogador->acima_dos_nomes();
    const auto flutuar = [&](const Valor& e) {
        const std::string ganho = frase("+%s %s", e["qtd"], e["nome"]);
        TextoFlutuante::mostrar(*jogo_.cena().nomes, onde, ganho, cor);
        // Each further gain floats 26 pixels above the last, so the texts do not cover each other.
        onde.y -= LINHA;
        return ganho;
    };
    flutuar(r);
    // The extras also go to the log; the main gain does not, as the callers word that one
    // themselves.
    for (const Valor& e : r["extras"].elementos()) jogo_.anotar(flutuar(e));
    jogo_.coleta->subiu(r["prof"]);
}

// One thing after the other; null when it was refused: then that animal fares otherwise than was thought.
Tarefa<Valor> AnimaisCliente::pedir(std::string qual, std::string tipo, Valor d) {
    // While this is set, the animal is left out of `acao` and a second request for it ends at
    // once. It is looked up anew to clear it, since an answer to `perguntar` may have removed it
    // during the wait.
    if (Bicho* b = achar(qual)) b->pedindo = true;
    const Valor r = co_await jogo_.net->pedir(std::move(tipo), d);
    if (Bicho* b = achar(qual)) b->pedindo = false;
    if (!r.tem("erro")) co_return r;
    conferir();
    co_return Valor();
}

Tarefa<void> AnimaisCliente::pegar(std::string qual) {
    const Bicho* b = achar(qual);
    if (!b || b->pedindo) co_return;
    // All that is needed after the wait is taken out now, because `b` may no longer be valid then.
    const Valor d = dic({{"id", b->id}, {"fazenda", b->dados["home"]}}), cid = b->dados["cid"];
    const Valor r = co_await pedir(qual, "fazenda:produto", d);
    if (r.nulo()) co_return;
    // The production starts over from this moment, ahead of the next list from the server.
    if (b = achar(qual); b) b->dados.por("food", r["food"]), b->dados.por("t", JS::agora());
    jogo_.evento("animal", dic({{"item", r["item"]}, {"alvo", cid}}));
    jogo_.dizer(frase("Coletou %s %s.", r["qtd"], r["nome"]));
    ganhou(r, GANHO);
}

Tarefa<void> AnimaisCliente::alimentar(std::string qual) {
    const Bicho* b = achar(qual);
    if (!b || b->pedindo) co_return;
    const std::string item = comida(*b);
    if (item.empty()) {
        jogo_.negar("Sem alimento: compre Ração com o Mestre de Obras ou use uma colheita da fazenda.");
        co_return;
    }
    const Valor d = dic({{"id", b->id}, {"fazenda", b->dados["home"]}, {"item", item}}),
                nome_dele = b->tipo()["name"];
    const Valor r = co_await pedir(qual, "fazenda:alimentar", d);
    if (r.nulo()) co_return;
    if (b = achar(qual); b) {
        b->dados.por("food", r["food"]), b->dados.por("t", r["t"]);
        // Growth counts from the first meal; later meals leave `growT` as it is.
        if (JS::v(b->tipo()["growsInto"]) && !JS::v(b->dados["growT"])) b->dados.por("growT", JS::agora());
        TextoFlutuante::mostrar(*jogo_.cena().nomes, b->pos - Vec2(0, 40), "❤", AMOR);
    }
    if (JS::v(r["favorita"])) jogo_.dizer("Comida favorita: vale o dobro!");
    jogo_.dizer(frase("%s %s com %s (%s %{produção|produções}).", nome_dele,
                      texto::concorda("alimentado", nome_dele.vista()), RegrasItens::def(item)["name"],
                      r["food"]));
    jogo_.coleta->subiu(r["prof"]);
}

Tarefa<void> AnimaisCliente::abater(std::string qual) {
    const Bicho* b = achar(qual);
    if (!b || b->pedindo) co_return;
    const Valor d = dic({{"id", b->id}}), cid = b->dados["cid"], nome_dele = b->tipo()["name"];
    const Valor r = co_await pedir(qual, "fazenda:abater", d);
    if (r.nulo()) co_return;
    // The body is freed before the record that holds it, and `lembrar` comes last, so that the
    // list it writes lacks this animal and the farm's window hears of it. If a new list removed it
    // during the wait, nothing is left to do.
    if (Bicho* morto = achar(qual)) morto->tirar(), bichos_.erase(qual), lembrar();
    som().efeito("attack_melee");
    for (const char* tipo : {"animal", "abater"})
        jogo_.evento(tipo, dic({{"item", r["item"]}, {"alvo", cid}}));
    jogo_.anotar(frase("Abateu %s: +%s %s.", nome_dele, r["qtd"], r["nome"]));
    ganhou(r, CARNE);
}

// --- presses ---

void AnimaisCliente::menu(const Bicho& b, Vec2 tela) {
    const Valor tipo = b.tipo();
    // The menu's actions carry the key and not `b`, as the map may change while the menu is open.
    const std::string qual = b.dados["home"].texto() + b.id;
    if (!pode(b) || !jogo_.hud()) return;
    if (b.pos.distancia(jogo_.jogador->posicao) > MENU)
        return jogo_.negar(frase("Chegue perto %s.", texto::com_artigo("de", tipo["name"].vista())));
    std::vector<Popups::Item> itens;
    if (b.da_algo())
        itens.push_back(
            {frase("Coletar %s", JS::ou(RegrasItens::def(tipo["product"].vista())["name"], "produto")),
             [this, qual] { iniciar(pegar(qual)); }});
    // Food is offered here even to one that is not hungry, unlike in `acao`.
    if (const std::string item = comida(b);
        !item.empty() && (JS::v(tipo["product"]) || JS::v(tipo["growsInto"])))
        itens.push_back({frase("Alimentar (%s)%s", RegrasItens::def(item)["name"],
                               tipo["favorita"].vista() == item ? " ★" : ""),
                         [this, qual] { iniciar(alimentar(qual)); }});
    // Leave to use the farm is not enough here: the animal must be his own, and full-grown.
    if (b.meu && JS::v(tipo["carne"]) && !JS::v(tipo["growsInto"]))
        itens.push_back(
            {frase("Abater (%s)", JS::ou(RegrasItens::def(tipo["carne"].vista())["name"], "carne")),
             [this, qual] { iniciar(abater(qual)); }});
    if (itens.empty()) return jogo_.dizer(frase("%s: nada para fazer agora.", tipo["name"]));
    jogo_.hud()->popups->menu(tela, tipo["name"].texto(), "animal da fazenda", std::move(itens));
}

bool AnimaisCliente::tocar_fruto(Vec2 mundo) {
    for (const auto& [qual, b] : bichos_) {
        if (!b.ator || !static_cast<Corpo&>(*b.ator).icone) continue;
        // The icon's place is relative to the animal, so it is moved to it, with 6 pixels more on
        // each side for the finger.
        if (!static_cast<Corpo&>(*b.ator).icone.lugar().movido(b.pos).crescido(6).contem(mundo)) continue;
        if (b.pos.distancia(jogo_.jogador->posicao) > ICONE)
            jogo_.negar("Chegue mais perto para coletar.");
        else if (pode(b))
            iniciar(pegar(qual));
        // The press is used up even when he is too far away or has no leave, so that nothing
        // behind the icon answers it.
        return true;
    }
    return false;
}

bool AnimaisCliente::tocar(Vec2 mundo, Vec2 tela) {
    for (const auto& [qual, b] : bichos_)
        if (b.ator && Ret(b.pos.x - 18, b.pos.y - 40, 36, 44).contem(mundo)) return menu(b, tela), true;
    return false;
}

void AnimaisCliente::alimentar_perto() {
    const Bicho* b = perto();
    if (!b) return jogo_.dizer("Chegue perto de um animal da sua fazenda para alimentar.");
    iniciar(alimentar(b->dados["home"].texto() + b->id));
}

// --- a new one ---

std::string AnimaisCliente::sem_lugar(int i, int j) const {
    const auto& todas = jogo_.fazendas->todas();
    const auto h = std::ranges::find_if(todas, [&](const Valor& f) { return ret_de(f).contem(Vec2(i, j)); });
    if (h == todas.end()) return "Solte dentro de uma fazenda sua (ou de quem te autorizou)";
    if (!jogo_.fazendas->pode(*h))
        return frase("Fazenda de %s: precisa da autorização dele", JS::ou((*h)["ownerNick"], "?"));
    // Only his own are counted: `meu` leaves out the animals of others on the same farm.
    const auto ha = std::ranges::count_if(
        bichos_, [&](const auto& b) { return b.second.meu && b.second.dados["home"] == (*h)["id"]; });
    if (const double limite = RegrasCercado::limite_fazenda(*h); static_cast<double>(ha) >= limite)
        return frase("Esta fazenda já tem %d animais: o limite é %d (10 a cada 8×8)", Valor(ha),
                     Valor(limite));
    // From the world's tiles to the farm's own: tile 105 on a farm at 100 is its 5.
    const int x = i - static_cast<int>((*h)["x"].real()), y = j - static_cast<int>((*h)["y"].real());
    if (!pasto(*h, x, y)) {
        const auto n = static_cast<int>((*h)["size"].real());
        // `pasto` also refuses pasture next to a fence, so the mask is read again to tell him
        // which of the two it was. The index is within the mask because the farm was found by this
        // very tile.
        return RegrasCercado::mascara(*h)[static_cast<size_t>(y * n + x)] == RegrasCercado::PASTO
                   ? "Perto demais da cerca: escolha um quadrado mais para dentro do cercado"
                   : "Fora do cercado: na janela da fazenda escolha Cercado";
    }
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    // Measured from tile to tile: from (10, 10), the square (17, 10) is at exactly 7 and allowed,
    // while (15, 15) is at 7.07 and too far.
    return std::hypot(std::floor(eu.x) - i, std::floor(eu.y) - j) > SOLTAR ? "Longe demais: chegue mais perto"
                                                                           : "";
}

void AnimaisCliente::soltar(std::string item) { iniciar(soltar_um(std::move(item))); }

Tarefa<void> AnimaisCliente::soltar_um(std::string item) {
    const Valor cid = RegrasItens::def(item)["animal"], tipo = tabela()["farm"][cid.vista()];
    ObrasCliente::Posicionar modo;
    modo.nome = JS::ou(tipo["name"], "Animal");
    // Called for the square being looked at; an empty reason is what makes it valid, so
    // `sem_lugar` alone holds the rules.
    modo.olhar = [this](int i, int j) {
        ObrasCliente::Exame e;
        e.motivo = sem_lugar(i, j), e.ok = e.motivo.empty();
        e.casas.push_back({i, j, e.ok});
        e.contorno = Ret(i * TILE, j * TILE, TILE, TILE);
        return e;
    };
    const auto casa = co_await jogo_.obras->posicionar(std::move(modo));
    if (!casa) co_return;
    // The farm is looked up only after he has chosen, as the list may have changed in the
    // meantime.
    Valor fazenda;
    for (const Valor& h : jogo_.fazendas->todas())
        if (ret_de(h).contem(Vec2(casa->i, casa->j))) fazenda = h;
    if (fazenda.nulo()) co_return;
    // The id is made here from the clock, so the animal can be noted under the same key as soon as
    // the server agrees.
    const std::string id = "A" + em_base_36(static_cast<uint64_t>(JS::agora()));
    const Valor d = dic({{"item", item}, {"id", id}, {"fazenda", fazenda["id"]}});
    const Valor r = co_await jogo_.net->pedir("fazenda:soltar", d);
    if (r.tem("erro")) co_return;
    anotar(dic({{"id", id}, {"cid", cid}, {"food", 0}, {"t", JS::agora()}, {"home", fazenda["id"]}}), true);
    // Must follow `anotar`, which puts a new animal at a random place; this one belongs in the
    // square he chose. The key is farm id first, as everywhere.
    bichos_[fazenda["id"].texto() + id].pos = Vec2(casa->i + 0.5, casa->j + 0.5) * TILE;
    lembrar();
    const bool com_cercado =
        RegrasCercado::grade(fazenda["kind"].vista(), fazenda["size"].real()).has_value();
    jogo_.dizer(frase("%s %s %s.", tipo["name"], texto::concorda("solto", tipo["name"].vista()),
                      com_cercado ? "no cercado" : "na fazenda"));
}

std::optional<Vec2> AnimaisCliente::primeiro(const std::string& fazenda) const {
    // The first in the order of the keys, not the nearest, and its position is in pixels.
    for (const auto& [qual, b] : bichos_)
        if (b.meu && b.dados["home"].vista() == fazenda) return b.pos;
    return {};
}
