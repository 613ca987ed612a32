/*
 * Walks the inhabitants of a room about on their own, as coroutines that run while the room is
 * shown. A walk is either that of an animal around its home or that of a woman who leaves her
 * cauldron and comes back, and which one is settled by the constructor used. Both choose a goal,
 * let `caminho` find the tiles to it and take them one by one with `andar`. Any wait may outlast
 * the actor, so its reference has to be tested again after each one.
 */
#include "cliente/jogo/interiores/passeio.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <map>

#include "cliente/atores/ator.h"
#include "cliente/base/sorte.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double PASSO_DA_MORADORA = 55;

double entre(double de, double ate) { return de + (ate - de) * sorte()(); }

// Across, the middle of the tile; down, `da_beira` above its lower edge. In row 2 with 6 that is 3
// * TILE - 6, still inside the row.
Vec2 ponto(Passeio::Casa c, double da_beira) { return {c.i * TILE + TILE / 2, (c.j + 1) * TILE - da_beira}; }

}  // namespace

Passeio::Passeio(Sala& sala, Ator& bicho, Valor jeito)
    : sala_(sala), bicho_(bicho), jeito_(std::move(jeito)) {}
Passeio::Passeio(Sala& sala, Valor moradora) : sala_(sala), jeito_(std::move(moradora)) {}

// Without an animal it can only be the woman of the cauldron.
void Passeio::ao_entrar() { iniciar(bicho_ ? passear(bicho_) : sair_do_caldeirao()); }

std::shared_ptr<const Quadros> Passeio::folha(const Valor& f) {
    const int w = static_cast<int>(f["fw"].inteiro()), h = static_cast<int>(f["fh"].inteiro());
    const Textura& t = textura(JS::texto(f["image"]));
    // Without a picture, or with frames of no size, there is nothing to cut; whoever asked must
    // bear a null.
    if (!t || w < 1 || h < 1) return nullptr;
    return std::make_shared<const Quadros>(
        Quadros{{"anda",
                 {.quadros = cortar_folha(t, w, h, static_cast<int>(f["frames"].inteiro(1))),
                  .por_segundo = JS::ou(f["fps"], 7)}}});
}

// --- where one can walk ---

bool Passeio::chao(Casa c) const {
    // Must come first: cast to size_t, a -1 would become a huge index.
    if (c.j < 0 || c.i < 0) return false;
    const std::string_view fileira = sala_.def["solid"][static_cast<size_t>(c.j)].vista();
    return static_cast<size_t>(c.i) < fileira.size() && fileira[static_cast<size_t>(c.i)] == '.';
}

// The tile's middle is tested against each block, widened by 6 at the sides and 10 above and
// below. Beside a block from 100 to 120, a middle at 95 is taken and one at 93 is free.
bool Passeio::livre(Casa c) const {
    const Vec2 m(c.i * TILE + TILE / 2, c.j * TILE + TILE / 2);
    return chao(c) && std::ranges::none_of(sala_.def["blocks"].elementos(), [&](const Valor& b) {
               return m.x >= b[0].real() - 6 && m.x <= b[2].real() + 6 && m.y >= b[1].real() - 10 &&
                      m.y <= b[3].real() + 10;
           });
}

// Searches in widening rings over the four neighbours, so the way found has the fewest steps. It
// leaves out the start and ends with the goal; from a tile to itself it is empty, and nullopt
// means that there is none. The goal has to pass `livre` as well, unless it is the start.
std::optional<std::vector<Passeio::Casa>> Passeio::caminho(Casa de, Casa ate, const Livre& livre) {
    // Tells where each tile was reached from and also which were seen. The start points to itself,
    // so it is never entered again.
    std::map<Casa, Casa> antes{{de, de}};
    std::deque<Casa> fila{de};
    while (!fila.empty() && fila.front() != ate) {
        const Casa q = fila.front();
        fila.pop_front();
        for (const Casa v : {Casa{q.i + 1, q.j}, Casa{q.i - 1, q.j}, Casa{q.i, q.j + 1}, Casa{q.i, q.j - 1}})
            if (!antes.contains(v) && livre(v)) antes.emplace(v, q), fila.push_back(v);
    }
    if (fila.empty()) return std::nullopt;
    std::vector<Casa> r;
    for (Casa c = ate; c != de; c = antes.at(c)) r.push_back(c);
    std::ranges::reverse(r);
    return r;
}

// --- walking ---

Tarefa<void> Passeio::andar(Ref<Ator> quem, Vec2 para, double px_por_s, double menos_s) {
    const Vec2 d = para - quem->posicao;
    // 56 px at 28 px per second take 2 seconds. The lower limit keeps very short steps from being
    // over at once.
    const double s = std::max(menos_s, d.comprimento() / px_por_s);
    quem->virar(d.x, d.y);
    quem->tocar("walk");
    quem->andar_a(px_por_s);
    transicao(*quem).ate(quem->posicao, para, s);
    // As long as the transition, so the caller goes on when he has arrived.
    co_await espera(s);
}

Tarefa<void> Passeio::passear(Ref<Ator> bicho) {
    const int raio = static_cast<int>(JS::ou(jeito_["raio"], 3));
    const double vel = JS::ou(jeito_["vel"], 28);
    const Vec2 pe = bicho->posicao;
    // Less 1, because feet exactly on a tile's lower edge belong to that tile: at 3 * TILE the row
    // is 2, not 3.
    const Casa lar{static_cast<int>(std::floor(pe.x / TILE)),
                   static_cast<int>(std::floor((pe.y - 1) / TILE))};
    Casa aqui = lar;
    const Livre pode = [this](Casa c) { return livre(c); };
    co_await espera(entre(0.5, 4));
    while (bicho) {
        std::vector<Casa> ha;
        // Goals are sought around the home and not around where it stands, so it does not stray
        // further with each walk.
        for (int j = lar.j - raio; j <= lar.j + raio; ++j)
            for (int i = lar.i - raio; i <= lar.i + raio; ++i)
                if (const Casa c{i, j}; c != aqui && livre(c)) ha.push_back(c);
        std::optional<std::vector<Casa>> passos;
        if (!ha.empty()) passos = caminho(aqui, ha[sorte().qual(ha.size())], pode);
        // Goals near by may need a long way round. With a radius of 3, more than 9 steps are not
        // walked, and it rests until the next choice.
        if (passos && passos->size() <= static_cast<size_t>(3 * raio))
            for (const Casa c : *passos) {
                co_await andar(bicho, ponto(c, 6), vel, 0.12);
                if (!bicho) co_return;
                if (bicho->ordem < 0) bicho->ordem = 0;  // it lay on the floor
                aqui = c;
            }
        bicho->tocar("idle");
        // The settings are in milliseconds, the wait in seconds: by default 2.5 to 7.
        co_await espera(entre(JS::ou(jeito_["paradaMin"], 2500), JS::ou(jeito_["paradaMax"], 7000)) / 1000);
    }
}

// While she is out the cauldron stands empty, and one talks to her where she is.
Tarefa<void> Passeio::sair_do_caldeirao() {
    const Ref<SpriteAnimado> caldeirao = sala_.pecas->achar<SpriteAnimado>("Caldeirao");
    const std::string cid = JS::texto(jeito_["cid"]);
    const auto vazio = folha(jeito_["caldeirao"]);
    // All of this is needed for a walk; if anything is missing she stays in the cauldron.
    if (!caldeirao || !vazio || !Ator::existe(cid) || !jeito_["saida"].eh_lista()) co_return;
    // What one talks to is known by standing exactly where the cauldron does. The place in the
    // list is kept and used after waits, so the list must not be reordered meanwhile.
    size_t fala = 0;
    while (fala < sala_.interativos.size() && sala_.interativos[fala].onde != caldeirao->posicao) ++fala;
    if (fala == sala_.interativos.size()) co_return;
    // A copy of the full cauldron's frames, taken before the empty ones replace them.
    const auto cheio = std::make_shared<const Quadros>(*caldeirao->quadros());
    const auto casa = [](const Valor& v) {
        return Casa{static_cast<int>(v[0].inteiro()), static_cast<int>(v[1].inteiro())};
    };
    // Only the grid counts for her, not the blocks that animals avoid, so her stops may lie close
    // to furniture.
    const Livre pode = [this](Casa c) { return chao(c); };
    const Casa porta = casa(jeito_["saida"]);

    while (caldeirao) {
        co_await espera(JS::ou(jeito_["noCaldeiraoMs"], 9000) / 1000);
        if (!caldeirao) co_return;
        caldeirao->por_quadros(vazio), caldeirao->tocar("anda");
        const Ref<Ator> ela = sala_.pecas->criar<Ator>(cid, 2 * JS::ou(Ator::dados_de(cid)["scale"], 1));
        ela->posicao = ponto(porta, 4);

        const auto pontos = jeito_["pontos"].elementos();
        std::vector<Valor> rota(pontos.begin(), pontos.end());
        // Each place is swapped with a random one from itself onward, so the two stops kept below
        // are drawn without drawing one twice. With fewer than two points all are visited.
        for (size_t i = 0; i < rota.size(); ++i) std::swap(rota[i], rota[i + sorte().qual(rota.size() - i)]);
        rota.resize(std::min<size_t>(rota.size(), 2));
        // The last stop is the tile she came out on, facing up to the cauldron.
        rota.push_back(lista({porta.i, porta.j, "up"}));
        Casa aqui = porta;
        for (size_t k = 0; k < rota.size(); ++k) {
            const Casa la = casa(rota[k]);
            // If no way is found she goes straight to the stop in one stride, so the round still
            // comes to its end.
            const auto passos = caminho(aqui, la, pode).value_or(std::vector<Casa>{la});
            for (const Casa c : passos) {
                co_await andar(ela, ponto(c, 4), PASSO_DA_MORADORA, 0.08);
                if (!ela) co_return;
                sala_.interativos[fala].onde = ela->posicao;
            }
            aqui = la;
            ela->dir = rota[k][2].texto("down");
            ela->tocar("idle");
            // A pause at each stop, but only a moment at the last one, before she vanishes.
            co_await espera(k + 1 < rota.size() ? JS::ou(jeito_["paradaMs"], 3500) / 1000 : 0.3);
            if (!ela) co_return;
        }
        ela->liberar();
        if (!caldeirao) co_return;
        // She is gone, so the talk returns to the cauldron, which is then shown full again.
        sala_.interativos[fala].onde = caldeirao->posicao;
        caldeirao->por_quadros(cheio), caldeirao->tocar("anda");
    }
}
