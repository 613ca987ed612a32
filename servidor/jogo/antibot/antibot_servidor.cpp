/*
 * Holds farming requests back until the player solves a small puzzle. conferir looks at a request
 * before it is carried out: it sets the first due time, opens a challenge once that has passed,
 * and answers in place of the work. abrir starts the clock and gerar draws the puzzle; responder,
 * novo and modo may have it redrawn, but always with the old deadline, so that a new drawing buys
 * no time. tick opens what hunting had put off, stretches deadlines during fights and puts out
 * whoever lets one pass. The due time lies under antiBotSrv in the record, the open challenge in
 * Estado, the wrong answers in Erros.
 */
#include "servidor/jogo/antibot/antibot_servidor.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <utility>
#include <vector>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/antibot/letras_tortas.h"
#include "servidor/servidor.h"

namespace {

// Only these types of request are ever held back; conferir lets others through before it looks at
// the due time.
constexpr std::string_view FARM[] = {"coleta:coletar",  "pesca:lancar", "pesca:fisgar", "fazenda:colher",
                                     "fazenda:produto", "bolsa:abrir",  "mob:golpes"};
constexpr const char* GOLPES = "mob:golpes";
// Somebody who keeps striking gets the challenge again only after more than this many
// milliseconds; a refused gathering request sends it each time.
constexpr double DE_NOVO_MS = 3000;
constexpr int EXPIROU = 4011, ERROS_DE_GENTE = 5;
// The table on which the numbers lie.
constexpr double MESA_L = 340, MESA_A = 172, PEDRA = 50, VAO = 6;

// These values stand where the data say nothing. Each character in letras needs strokes in
// letras_tortas and must be a capital or a digit: one without strokes would be asked for but not
// drawn, and confere turns the answer into capitals.
struct Regras {
    Valor intervalo = lista({50, 80});
    double prazo_s = 60, combate_s = 10, numeros = 4, iscas = 2, tam = 5;
    std::string letras = "ACDEFHJKLMNPRTUVWXY34679";
    bool ativo = false;
};

Regras ler() {
    const Valor t = dados().obter("game")["antiBot"];
    Regras r;
    // Without an antiBot section nobody is asked; a section that does not mention ativo switches
    // it on.
    r.ativo = !t.vazio() && t["ativo"].logico(true);
    if (t["intervaloMin"].tamanho() == 2) r.intervalo = t["intervaloMin"];
    r.prazo_s = JS::ou(t["prazoSeg"], r.prazo_s), r.combate_s = JS::ou(t["combateS"], r.combate_s);
    r.numeros = std::clamp(JS::ou(t["numeros"]["qtd"], r.numeros), 1.0, 9.0);
    // Digits 1 to 9 appear once each, so numbers and decoys share nine places: with 7 numbers at
    // most 2 decoys remain.
    r.iscas = std::clamp(JS::ou(t["numeros"]["iscas"], r.iscas), 0.0, 9 - r.numeros);
    r.letras = JS::ou(t["codigo"]["letras"], std::string_view(r.letras));
    r.tam = std::clamp(JS::ou(t["codigo"]["tam"], r.tam), 1.0, 8.0);
    return r;
}
const Regras& regras() {
    static thread_local Derivado<Regras> lidas(ler);
    return lidas();
}

}  // namespace

// gerar fills one half: letras for a code, pedras and quantas for numbers. What stays here is
// enough to judge an answer, while pintura shows strokes without saying what they mean.
struct AntiBotServidor::Desafio {
    struct Pedra {
        int n;
        double x, y;  // its corner
    };
    int64_t id = 0;
    bool numeros = false;
    std::string letras;         // what is to be read
    std::vector<Pedra> pedras;  // or tapped,
    // The asked numbers stand first in pedras, 1 to quantas in order, with the decoys behind them;
    // certa relies on that.
    size_t quantas = 0;         // the first of them
    Valor pintura;              // all of it that leaves the server
    // ate is the deadline and mandado the last sending, both in milliseconds. A mandado of 0 lets
    // the next blow outside a fight send the puzzle at once.
    double ate = 0, mandado = 0;

    const char* tipo() const { return numeros ? "numeros" : "codigo"; }
    Valor publico() const {
        // resta is worked out anew at each call and rounded up, so 1200 ms left are told as 2
        // seconds, and a passed deadline as 0.
        return dic({{"id", id},
                    {"tipo", tipo()},
                    {"dados", pintura},
                    {"resta", std::max(0.0, std::ceil((ate - JS::agora()) / 1000))},
                    {"prazo", regras().prazo_s}});
    }
    bool confere(const Valor& m) const {
        if (!numeros) {
            std::string lido = JS::texto(m["resp"]);
            std::erase(lido, ' ');
            // toupper is only defined for values of unsigned char, hence the cast: bytes beyond
            // ASCII may be negative as char.
            for (char& c : lido) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
            return lido == letras;
        }
        const Valor& toques = m["toques"];
        if (toques.tamanho() != quantas) return false;
        for (size_t i = 0; i < toques.tamanho(); ++i) {
            // A missing coordinate becomes -1, which lies on no stone, since their corners are at
            // least VAO from the edge.
            const double x = toques[i][0].real(-1), y = toques[i][1].real(-1);
            const auto p = std::ranges::find_if(pedras, [&](const Pedra& q) {
                return x >= q.x && x <= q.x + PEDRA && y >= q.y && y <= q.y + PEDRA;
            });
            // The first tap has i = 0 and must hit number 1. Decoys carry numbers above quantas,
            // so tapping one fails at any turn.
            if (p == pedras.end() || p->n != static_cast<int>(i) + 1) return false;
        }
        return true;
    }
};

// celular chooses the kind of puzzle that gerar draws. pausa is the fight state last told to the
// game, which lets tick speak only when it changes.
struct AntiBotServidor::Estado {
    std::optional<Desafio> aberto;
    bool celular = false, pausa = false;
    bool cacou = false;  // since it was due: he is asked when the fight is over
    double visto = 0;  // by the last `tick`
};

// Wrong answers since he last gave a right one, on whatever line.
struct AntiBotServidor::Erros {
    // Bound to the character, so that coming back on a new connection does not bring back the
    // easier puzzle.
    static constexpr bool DO_PERSONAGEM = true;
    int quantos = 0;
};

AntiBotServidor::AntiBotServidor(Servidor& s) : s_(s) {
    s_.admin->muda_heroi("admin:antibot", [this](const Conexao::Ref& cx, const Valor& m) {
        const Valor r = s_.mex->mexer(AdminServidor::inteiro(m["id"]).value_or(0),
                                      [](const Valor& ch) {
                                          // 0 lies before any clock reading, so conferir finds the
                                          // question due at his next farming request.
                                          ch.por("antiBotSrv", dic({{"prox", 0}}));
                                      },
                                      {.motivo = "antibot"});
        if (r.tem("erro")) return r;
        s_.admin->registrar("admin:antibot", cx, frase("pers %s", m["id"]));
        return feito();
    });
}

void AntiBotServidor::registrar(const Conexao::Ref& cx, const char* que, const std::string& detalhe) {
    s_.banco.registrar(cx, que, cx->pers->nome + ": " + detalhe);
}

void AntiBotServidor::marcar(const Conexao::Ref& cx) {
    const Valor& i = regras().intervalo;
    // With an interval of 50 to 80 minutes, a draw of 0.5 makes the next question due in 65.
    const double minutos = i[0].real() + s_.acaso() * (i[1].real() - i[0].real());
    cx->sinais().por("antiBotSrv", dic({{"prox", JS::agora() + minutos * MINUTO_MS}}));
}

bool AntiBotServidor::em_luta(const Conexao::Ref& cx) {
    return em_luta::lutando(cx, regras().combate_s * 1000);
}

// --- the question ---

void AntiBotServidor::gerar(const Conexao::Ref& cx, double ate) {
    // Replaces whatever puzzle was open. The caller chooses the deadline, and the errors must be
    // counted before the call, since they decide how many numbers are asked.
    const Regras& r = regras();
    auto& e = cx->estado<Estado>();
    Desafio d;
    d.id = s_.acaso.inteiro(1, 999999999), d.ate = ate, d.numeros = e.celular;
    if (!d.numeros) {
        for (int i = 0; i < r.tam; ++i) d.letras += r.letras[s_.acaso.qual(r.letras.size())];
        d.pintura = dic({{"linhas", letras_tortas::palavra(d.letras, s_.acaso)}});
        e.aberto = std::move(d);
        return;
    }
    // People err a few times. Who goes on has more to tap each time: guessing would get through in the end.
    const int a_mais = std::max(0, cx->estado<Erros>().quantos - ERROS_DE_GENTE);
    const auto pedidos = static_cast<int>(r.numeros);
    // With 4 asked as a rule, 5 errors still give 4, 6 give 5 and 9 give 8, where the growth ends.
    // The outer max keeps a configured 9 from being cut to 8.
    const int quantos = std::max(pedidos, std::min(pedidos + a_mais, 8));
    d.quantas = static_cast<size_t>(quantos);
    // Each lies in a field of its own, somewhere in it.
    std::vector<int> iscas, lugares;
    // Decoys come from the digits left over: with 8 asked only the 9 remains, so the loop that
    // lays them may run out early.
    for (int n = quantos + 1; n <= 9; ++n) iscas.push_back(n);
    const int colunas = 5, linhas = 2;
    for (int i = 0; i < colunas * linhas; ++i) lugares.push_back(i);
    // Swaps a random entry to the end and takes it off, so nothing is drawn twice. The list must
    // not be empty; ten fields for at most nine stones ensure that for lugares.
    const auto tirar = [&](std::vector<int>& de) {
        std::swap(de[s_.acaso.qual(de.size())], de.back());
        const int um = de.back();
        de.pop_back();
        return um;
    };
    const double l = MESA_L / colunas, a = MESA_A / linhas;
    const auto por = [&](int n) {
        const int onde = tirar(lugares);
        // A field is 68 by 86, which leaves the corner 6 to 12 across and 6 to 30 down.
        // Neighbouring stones therefore cannot overlap, and a tap belongs to one at most.
        const auto dentro = [&](double lado) { return VAO + s_.acaso() * (lado - PEDRA - 2 * VAO); };
        // Field 7 is column 2, row 1: x falls between 142 and 148, y between 92 and 116.
        const double x = onde % colunas * l + dentro(l), y = onde / colunas * a + dentro(a);
        d.pedras.push_back({n, std::round(x), std::round(y)});
    };
    for (int n = 1; n <= quantos; ++n) por(n);
    for (int i = 0; i < r.iscas && !iscas.empty(); ++i) por(tirar(iscas));

    const Valor pedras = lista();
    std::vector<Desafio::Pedra> ordem = d.pedras;
    std::ranges::sort(ordem, {}, &Desafio::Pedra::x);  // not the order in which they are to be tapped
    for (const auto& p : ordem)
        pedras.juntar(
            dic({{"x", p.x},
                 {"y", p.y},
                 {"linhas", letras_tortas::sinal(static_cast<char>('0' + p.n), PEDRA * 0.6, s_.acaso)}}));
    d.pintura = dic({{"pedras", pedras}, {"qtd", quantos}});
    e.aberto = std::move(d);
}

void AntiBotServidor::abrir(const Conexao::Ref& cx) {
    auto& e = cx->estado<Estado>();
    gerar(cx, JS::agora() + regras().prazo_s * 1000);
    // visto starts now, so that tick adds no time from before the opening to the deadline.
    e.visto = JS::agora(), e.pausa = e.cacou = false;
    registrar(cx, "antibot:desafio", e.aberto->tipo());
}

std::optional<Valor> AntiBotServidor::conferir(const Conexao::Ref& cx, const std::string& tipo) {
    if (!regras().ativo || !cx->pers || !cx->ch.eh_dic() || cx->manda()) return {};
    if (std::ranges::find(FARM, tipo) == std::end(FARM)) return {};
    const Valor& prox = cx->ch["antiBotSrv"]["prox"];
    // Somebody without a due time begins his wait here instead of being asked at once.
    if (!prox.eh_numero()) return marcar(cx), std::nullopt;
    auto& e = cx->estado<Estado>();
    const double agora = JS::agora();
    if (!e.aberto && agora < prox.real()) return {};

    const bool golpe = tipo == GOLPES;
    // A blow does not open the challenge itself: it is let through and noted, and tick opens it
    // once the fight is over.
    if (golpe && !e.aberto) return e.cacou = true, std::nullopt;
    if (em_luta(cx)) {  // he must be able to end it
        // During a fight blows pass even with a challenge open, and gathering passes while none
        // is. Gathering with one open is refused below.
        if (golpe || !e.aberto) return {};
        return recusa("Termine o combate e responda a verificação para continuar.");
    }
    if (!e.aberto) abrir(cx);
    const Valor desafio = e.aberto->publico();
    if (!golpe || agora - e.aberto->mandado > DE_NOVO_MS) {
        e.aberto->mandado = agora;
        s_.rede.avisar(cx, "antibot:desafio", desafio);
    }
    // An empty Valor is still an answer, unlike nullopt: the blow is not carried out, and no
    // refusal text goes with it.
    if (golpe) return Valor();
    const Valor nao = recusa("Responda a verificação para continuar.");
    nao.por("antibot", desafio);
    return nao;
}

// --- the answer ---

Valor AntiBotServidor::responder(const Conexao::Ref& cx, const Valor& m) {
    auto& e = cx->estado<Estado>();
    // An answer that comes after the challenge is gone, such as a repeated one, counts neither as
    // right nor as an error.
    if (!e.aberto) return feito();
    int& erros = cx->estado<Erros>().quantos;
    if (e.aberto->confere(m)) {
        registrar(cx, "antibot:ok", frase("%s, %d erro(s)", e.aberto->tipo(), std::exchange(erros, 0)));
        e.aberto.reset();
        // Without a new due time the old one, already past, would have him asked again at the next
        // request.
        marcar(cx);
        return feito();
    }
    // Counted before gerar, so that the next puzzle already reckons with this error.
    ++erros;
    registrar(cx, "antibot:errou", e.aberto->tipo());
    gerar(cx, e.aberto->ate);
    const Valor nao = recusa("Não confere. Tente este outro.");
    nao.por("antibot", e.aberto->publico());
    return nao;
}

Valor AntiBotServidor::certa(const Conexao::Ref& cx) const {
    const auto* e = cx->estado_ou_nada<Estado>();
    if (!e || !e->aberto) return {};
    if (!e->aberto->numeros) return dic({{"resp", e->aberto->letras}});
    const Valor toques = lista();
    for (size_t i = 0; i < e->aberto->quantas; ++i) {
        const Desafio::Pedra& p = e->aberto->pedras[i];
        // Taps the middle of each stone: a corner at 142, 92 gives 167, 117.
        toques.juntar(lista({p.x + PEDRA / 2, p.y + PEDRA / 2}));
    }
    return dic({{"toques", toques}});
}

// A redraw on request, which counts as no error. The kind changes only when modo is given.
Valor AntiBotServidor::novo(const Conexao::Ref& cx, const Valor& m) {
    auto& e = cx->estado<Estado>();
    if (!m["modo"].nulo()) e.celular = m["modo"].vista() == "celular";
    if (!e.aberto) return feito();
    gerar(cx, e.aberto->ate);
    return feito({{"antibot", e.aberto->publico()}});
}

Valor AntiBotServidor::modo(const Conexao::Ref& cx, const Valor& m) {
    auto& e = cx->estado<Estado>();
    e.celular = m["modo"].vista() == "celular";
    if (e.aberto && e.aberto->numeros != e.celular) gerar(cx, e.aberto->ate);
    // During a pause the puzzle is held back; tick sends it with the notice that the pause is
    // over.
    return feito({{"pendente", e.aberto && !e.pausa ? e.aberto->publico() : Valor()}});
}

void AntiBotServidor::tick() {
    const double agora = JS::agora();
    const std::vector<Conexao::Ref> todos = s_.presentes.todos();  // some are put out meanwhile
    for (const Conexao::Ref& cx : todos) {
        auto* e = cx->estado_ou_nada<Estado>();
        if (!e || (!e->aberto && !e->cacou)) continue;
        const bool luta = em_luta(cx);
        if (!e->aberto) {
            if (luta) continue;
            abrir(cx);
            // Marks it as sent, or the next blow would send it a second time at once.
            e->aberto->mandado = agora;
            s_.rede.avisar(cx, "antibot:desafio", e->aberto->publico());
        }
        // Gives back the time since the last look: a fight seen through eight looks a second apart
        // moves the deadline by 8000 ms. This must come before visto is renewed.
        if (luta) e->aberto->ate += agora - e->visto;
        e->visto = agora;
        if (luta != e->pausa) {
            e->pausa = luta;
            s_.rede.avisar(cx, "antibot:pausa",
                           dic({{"pausa", luta}, {"desafio", luta ? Valor() : e->aberto->publico()}}));
        }
        if (agora <= e->aberto->ate) continue;
        registrar(cx, "antibot:expirou", e->aberto->tipo());
        // Cleared first, so that it cannot expire twice. marcar is not called: the due time stays
        // in the past, and being put out earns no new wait.
        e->aberto.reset();
        s_.entrada->expulsar(
            cx, EXPIROU,
            frase("Verificação não respondida em %d s: você foi desconectado.", regras().prazo_s));
    }
}
