// Strokes at a node: as many as the player wants, or until it is empty.
#include "cliente/jogo/coleta/lavra.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/direcao.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/coleta/raios.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"

namespace {

// Both are looked at between strokes: how far the node's foot may be from him, and how far he may
// have shifted from where the stroke began.
constexpr double ALCANCE = 2.6 * TILE, FOLGA_PX = 4;
// The label of mostrar_resto stands this far above the names; the gain floats at three times that,
// 36 pixels, clear of it.
constexpr double SOBRE_A_BARRA = 12;
constexpr Cor BARRA = "#7ed957", GANHO = "#b9f6a0";

struct Palavras {
    std::string_view tipo;
    const char *fazendo, *ferramenta, *verbo;
};
constexpr Palavras PALAVRAS[] = {{"lumber", "Cortando…", "uma machadinha", "cortar"},
                                 {"mining", "Minerando…", "uma picareta", "minerar"},
                                 {"herbs", "Colhendo…", "uma foice", "colher"}};
// The kind must be one of the three in PALAVRAS, as the entry found is used directly.
const Palavras& palavras(std::string_view tipo) {
    return *std::ranges::find(PALAVRAS, tipo, &Palavras::tipo);
}

Valor automatica() { return dados().obter("game")["coletaAutomatica"]; }

// Whole minutes until then, and at least 1: with 200 s left it gives 3, with 20 s it gives 1 and
// not 0.
double minutos(double ate) { return std::max(1.0, JS::round((ate - JS::agora()) / MINUTO_MS)); }

}  // namespace

// --- beginning and end ---

void ColetaCliente::parar() {
    if (largar()) jogo_.dizer("Coleta interrompida.");
}

bool ColetaCliente::largar() {
    if (!lavra_) return false;
    // Let go before the work is stopped, so that a coroutine waking from it finds the hands
    // already free.
    lavra_.reset();
    // Strokes and skinning share lavra_, so either may be running. Work of another kind goes on
    // undisturbed.
    for (const char* por : {"coleta", "esfolar"})
        if (jogo_.jogador->trabalho->fazendo(por)) jogo_.jogador->trabalho->parar();
    return true;
}

void ColetaCliente::bater(Vec2 onde) {
    Jogador& eu = *jogo_.jogador;
    // Set even without an actor, so that he faces the right way once there is one.
    eu.facing = direcao_de(onde - eu.posicao);
    if (!eu.ator) return;
    eu.ator->dir = eu.facing;
    eu.ator->tocar("attack", true);
}

void ColetaCliente::acabou(const LavraRef& l) {
    // A coroutine that ends late must not free hands that have meanwhile taken up something else.
    if (lavra_ == l) lavra_.reset();
}

void ColetaCliente::subiu(const Valor& prof) const {
    if (prof["subiu"].real() > 0)
        jogo_.dizer(frase("Profissão %s subiu para o nível %s!", RegrasOficios::nome(prof["id"].vista()),
                          prof["nivel"]));
}

// Why he cannot, or "".
std::string ColetaCliente::comecar(Lavra& l, bool encadeado) {
    // Besides checking, it fills `l` with what the stroke needs: duration, possible yields, the
    // request, and the place and health to compare with afterwards. colher calls it before each
    // stroke, so a tool changed or a level gained in between counts at once. After a refusal those
    // fields stay as they were.
    const Valor& ch = estado().character;
    const Prop& p = *l.no;
    const std::string regiao = jogo_.mundo->mapa.regiao_em(p.pe.x, p.pe.y, true);
    const double nivel = RegrasOficios::nivel(ch, l.oficio->prof);
    const auto no = RegrasColeta::no_de(Lugares::regiao(regiao), l.oficio->tipo, p.pid, nivel);
    if (!no.erro.empty()) return no.erro;
    const Palavras& fala = palavras(l.oficio->tipo);
    const std::string ferramenta = ch["equipment"][l.oficio->slot].texto();
    if (ferramenta.empty())
        return frase("Equipe %s para %s (Ferreiro vende as de Nv 1 e 7).", fala.ferramenta, fala.verbo);
    if (const std::string nao = RegrasColeta::ferr_falta(ferramenta, no.nivel); !nao.empty()) return nao;

    const double lenta = RegrasColeta::ferr_lenta(ferramenta, nivel);
    // Said before the first stroke and not at each one that follows. A factor of 1.25 reads as
    // +25%.
    if (lenta > 1 && !encadeado)
        jogo_.dizer(
            frase("%s está atrasada pro seu nível de %s: +%d%% de tempo. Faça uma melhor no Ferreiro.",
                  RegrasItens::def(ferramenta)["name"], l.oficio->nome, JS::round((lenta - 1) * 100)));
    // The slow tool stretches the whole stroke: 4000 ms at a factor of 1.25 become 5000.
    l.dur = RegrasColeta::work_time(l.oficio->tipo, no.nivel, nivel) * lenta;
    l.traz = no.pool;
    l.pedido = dic({{"tipo", l.oficio->tipo},
                    {"oid", p.oid},
                    {"x", JS::round(p.pe.x)},
                    {"y", JS::round(p.pe.y)},
                    {"asset", p.pid},
                    {"regiao", regiao}});
    // Start of this stroke, from which mostrar_resto reckons how much of it is over.
    l.desde = laco().agora();
    l.de = jogo_.jogador->posicao;
    l.hp = ch["hp"].real();
    return "";
}

// A trial run on a Lavra of its own: lavra_ is not touched, and passing true for `encadeado` keeps
// comecar from speaking of a slow tool.
bool ColetaCliente::pode_cortar(Prop& arvore) {
    Lavra l;
    l.no = &arvore, l.oficio = RegrasColeta::oficio(oficio(arvore.pid));
    // The order matters, since comecar reads through `oficio`, which is null for pieces that
    // belong to no trade.
    if (arvore.oid.empty() || !l.oficio || !comecar(l, true).empty()) return false;
    const Valor recursos = dados().obter("resources")[l.oficio->tipo];
    // What will come is not known beforehand, so there must be room for one of each thing that
    // may. An empty list passes.
    return std::ranges::all_of(l.traz, [&](const std::string& nome) {
        return RegrasItens::cabe(estado().character["inventory"], recursos[nome]["id"].vista(), 1);
    });
}

// Each round is one stroke and one request. It ends when comecar refuses, the work is broken off,
// golpe_dado sees no reason to go on, or lavra_ no longer holds this Lavra. That last test is how
// largar, or new work, ends a coroutine that was waiting.
Tarefa<void> ColetaCliente::colher(Ref<Prop> no) {
    const auto l = std::make_shared<Lavra>();
    l->no = no, l->oficio = RegrasColeta::oficio(oficio(no->pid));
    // A first guess by the rules; the answer in ver_cargas settles it.
    l->sozinho = rede().conectado() && RegrasColeta::sozinha(l->oficio->tipo);
    lavra_ = l;
    for (bool encadeado = false; lavra_ == l && l->no; encadeado = true) {
        if (const std::string nao = comecar(*l, encadeado); !nao.empty()) {
            jogo_.negar(nao);
            break;
        }
        if (!encadeado) {
            jogo_.dizer(palavras(l->oficio->tipo).fazendo);
            // Runs beside the first stroke, which does not wait for it. It has to come after
            // comecar, which fills the request it sends.
            if (l->sozinho) iniciar(ver_cargas(l));
        }
        bater(l->no->pe);
        som().efeito("attack_melee");
        const double ms = l->dur;
        const Textura ferramenta = kit::tex_item(estado().character["equipment"][l->oficio->slot].vista());
        const Trabalho::Feitio golpe{.por = "coleta", .ms = ms, .cor = BARRA, .na_mao = ferramenta};
        const auto fim = co_await jogo_.jogador->trabalho->fazer(golpe);
        if (fim == Trabalho::Fim::Mexeu)
            jogo_.dizer(l->sozinho ? JS::ou(automatica()["textos"]["mexeu"],
                                            "Coleta automática parada (você se mexeu).")
                                   : "Coleta interrompida.");
        if (fim != Trabalho::Fim::Feito) break;

        // Hurt or dead meanwhile: this stroke still counts, but it is the last one.
        const char* parou = jogo_.vida->morto                         ? "morreu"
                            : estado().character["hp"].real() < l->hp ? "combate"
                                                                      : "";
        // The flags go on a copy, so that l->pedido, which ver_cargas sends too, speaks of the
        // node alone.
        const Valor pedido = l->pedido.clonar();
        // Left out when he was hurt or died, so this stroke does not ask for another. "encadeada"
        // is added from the second stroke on.
        if (l->sozinho && !*parou) pedido.por("auto", true);
        if (l->sozinho && !*parou && encadeado) pedido.por("encadeada", true);
        const ComoPedir calado{.calado = true};
        const Valor r = co_await jogo_.net->pedir("coleta:coletar", pedido, calado);
        // Called even if he let go while waiting, because the server has already counted the
        // stroke.
        const bool segue = golpe_dado(l, r);
        // When lavra_ is no longer this one, `continue` reaches the loop's condition and ends
        // there without a further word.
        if (lavra_ != l || segue) continue;
        // What stopped him here comes before the server's reason. Either one is a key into the
        // texts of the game's data; "fim" is passed over, and after an error recusado has spoken
        // already.
        const std::string motivo = l->sozinho && *parou ? parou : r["auto"]["motivo"].texto();
        if (const Valor fala = automatica()["textos"][motivo];
            !r.tem("erro") && motivo != "fim" && fala.eh_texto())
            jogo_.dizer(fala.texto());
        break;
    }
    acabou(l);
}

// --- what came of it ---

void ColetaCliente::recusado(const Lavra& l, const Valor& r) {
    const double ate = r["ate"].real();
    // Without a time of return it is a plain refusal and the node stays in sight. With one the
    // node is empty, and is hidden until then.
    if (ate <= 0) return jogo_.negar(r["erro"].texto());
    jogo_.negar(frase("%s (%d min)", r["erro"], minutos(ate)));
    esconder(l.pedido["oid"].texto(), ate);
}

bool ColetaCliente::golpe_dado(const LavraRef& l, const Valor& r) {
    if (r.tem("erro")) return recusado(*l, r), false;
    if (const Valor& e = r["evento"]; e.eh_dic()) jogo_.evento(e["t"].vista(), e);
    if (JS::v(r["raioMissao"])) {
        raios_->pedir_ja();
        jogo_.dizer("Um raio caiu na árvore que você cortou! Colete o tronco energizado (F).");
    }
    const std::string ganho = frase("+%s %s", r["qtd"], r["nome"]);
    jogo_.anotar(ganho);
    // Over the bar, and over what stands there of the node.
    const Vec2 acima = jogo_.jogador->acima_dos_nomes() - Vec2(0, 3 * SOBRE_A_BARRA);
    TextoFlutuante::mostrar(*jogo_.cena().nomes, acima, ganho, GANHO);
    subiu(r["prof"]);

    const double ate = r["ate"].real(), restam = r["restam"].real();
    // The server's `continua` is not enough: the node must still stand in sight and in reach, and
    // he must be alive, with the same work in hand, and not have shifted by more than FOLGA_PX.
    const bool segue = lavra_ == l && l->sozinho && JS::v(r["auto"]["continua"]) && l->no && l->no->visivel &&
                       !jogo_.vida->morto && l->no->pe.distancia(jogo_.jogador->posicao) <= ALCANCE &&
                       jogo_.jogador->posicao.distancia(l->de) <= FOLGA_PX;
    // Kept for the label, and so that a late answer in ver_cargas does not put an older count over
    // it.
    l->restam = restam;
    if (ate > 0) {
        esconder(l->pedido["oid"].texto(), ate);
        jogo_.negar(frase("O ponto ficou sem carga: volta em %d min (1 carga de cada vez).", minutos(ate)));
    } else if (restam > 0 && !segue) {
        const std::string volta =
            r["prox"].eh_numero() ? frase(" — a próxima volta em %d min", minutos(r["prox"].real())) : "";
        // Told when he stops with charges left, for example "Cargas do ponto: 2/5 — a próxima
        // volta em 3 min."; the second half is dropped when `prox` is no number.
        jogo_.dizer(frase("Cargas do ponto: %s/%s%s.", restam, r["max"], volta));
    }
    return segue;
}

// --- how long it will take ---

Tarefa<void> ColetaCliente::ver_cargas(LavraRef l) {
    const Valor r = co_await rede().pedir("coleta:cargas", l->pedido);
    // He may have let go or begun something else during the wait; the answer is then of no use.
    if (lavra_ != l || r.tem("erro")) co_return;
    // If the server says no, the label goes and the following requests carry no "auto".
    l->sozinho = JS::v(r["auto"]);
    // A stroke may have been answered first, and its count is the newer one.
    if (l->restam < 0) l->restam = r["restam"].real();
}

// Makes, moves or removes the label according to lavra_ as it is now. It needs a known count, so
// nothing shows until ver_cargas or the first stroke has brought one.
void ColetaCliente::mostrar_resto() {
    const Valor a = automatica();
    const bool mostrar =
        lavra_ && lavra_->no && lavra_->sozinho && lavra_->restam >= 0 && a["mostrarTudo"].logico(true);
    if (!mostrar) {
        if (resto_) resto_->liberar();
        return;
    }
    // The share of the running stroke that is over. A duration of 0 counts as a finished stroke,
    // which avoids the division.
    const double parte = lavra_->dur > 0 ? (laco().agora() - lavra_->desde) / lavra_->dur : 1,
                 n = std::max(1.0, lavra_->restam);
    std::string texto = JS::ou(a["etiqueta"], "Tudo: {s}s · {n} {cargas}");
    const auto trocar = [&texto](std::string_view o_que, const std::string& por) {
        // Replaces the first place found. A label from the data may leave a mark out, and then
        // nothing happens.
        if (const size_t i = texto.find(o_que); i != std::string::npos) texto.replace(i, o_que.size(), por);
    };
    // Rounded up to whole seconds: 4200 ms show as 5.
    trocar("{s}", em_texto(std::ceil(RegrasColeta::tempo_tudo_ms(n, lavra_->dur, parte) / 1000)));
    trocar("{n}", em_texto(n));
    trocar("{cargas}", n == 1 ? "carga" : "cargas");
    if (!resto_) {
        const EstiloDeBotao plano{.letra = Fontes::letra_do_mundo(11), .cor_sobre = kit::OURO};
        // Made once and kept while it shows; a press on it stops the work as parar does.
        resto_ = jogo_.cena().nomes->criar<Botao>("", EstiloDeBotao::novo(plano), [this] { parar(); });
        resto_->ordem = 4000;
    }
    resto_->por_texto(texto + "  ✕");
    const Vec2 tamanho = resto_->minimo(), onde = jogo_.jogador->acima_dos_nomes() - Vec2(0, SOBRE_A_BARRA);
    // Centred over him and set on whole pixels: a middle of 200 and a width of 75 give 162.5, so
    // 163.
    resto_->por_lugar(
        {std::round(onde.x - tamanho.x / 2), std::round(onde.y - tamanho.y), tamanho.x, tamanho.y});
}
