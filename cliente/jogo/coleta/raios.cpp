/*
 * Keeps the struck trunks in the world in step with the server's list, and lets the hero take one.
 * arrumar has to be called again and again: it asks for the list from time to time, then compares
 * raios_, what the server told, with troncos_, what is drawn. Trunks no longer listed go; new ones
 * are placed by por, either at once or through cair, with a bolt, when the strike is fresh and
 * near. Taking one removes it from both maps and notes in `nodesCut` when the tree returns, which
 * arrumar_nos then acts upon.
 */
#include "cliente/jogo/coleta/raios.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "motor/palco/particulas.h"
#include "motor/palco/pintor.h"
#include "motor/palco/sprite.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double CONSULTA_S = 20;
// A strike less than 90 s old and within QUEDA_PX is played out. The flash and the words need
// AVISO_PX, so at 17 tiles the bolt falls without them.
constexpr double RECENTE_MS = 90000, QUEDA_PX = 20 * TILE, AVISO_PX = 14 * TILE, ALCANCE = 2 * TILE;
constexpr double TODOS = 100 * TILE, ACIMA_DO_PE = 8;
constexpr int SOBRE_OS_NOMES = 5000;

Valor regra() { return dados().obter("resources")["raio"]; }

// The bolt: a jagged line from the sky.
class Relampago : public Visual {
  public:
    explicit Relampago(Vec2 pe) {
        Acaso acaso;
        ordem = SOBRE_OS_NOMES;
        aditivo = true;
        // Goes down from 260 pixels above the foot in steps of 18 to 34, swaying up to 14 to
        // either side. The last step is cut to end 20 above the foot, and is added inside the loop
        // because the condition fails right after it.
        for (Vec2 p = pe - Vec2(0, 260); p.y < pe.y - 20;) {
            pontos_.push_back(p);
            p.x += static_cast<double>(acaso.inteiro(-14, 14));
            p.y = std::min(pe.y - 20, p.y + static_cast<double>(acaso.inteiro(18, 34)));
            if (p.y >= pe.y - 20) pontos_.push_back(p);
        }
        // Fades within 0.45 s and then frees itself, so whoever makes one need not keep it.
        transicao(*this).ate(opacidade, 0, 0.45).chamar([this] { liberar(); });
    }
    void desenhar(Pintor& p) override { p.linhas(pontos_, "#dff8ff", 3); }

  private:
    std::vector<Vec2> pontos_;
};

}  // namespace

// --- how they look ---

Visual& RaiosCliente::tronco(Visual& em, Vec2 pe, const Textura& figura, double escala) {
    // Glow, trunk and sparks hang on this one node, so freeing it removes all three.
    auto& no = em.criar<Visual>();
    no.posicao = pe;
    auto& brilho = no.criar<Sprite>(figura);
    brilho.ancora = {0.5, 0.95};
    brilho.posicao = {0, 1};
    brilho.aditivo = true;
    brilho.cor = "#9fe8ff";
    brilho.opacidade = 0.12;
    brilho.escala = Vec2(1, 1) * escala * 1.05;
    // One beat takes 1.3 s: brighter and larger for 0.65 s, then back to the starting values, so
    // that it repeats without a jump.
    transicao(brilho)
        .ate(brilho.opacidade, 0.55, 0.65, curva::seno)
        .junto()
        .ate(brilho.escala, Vec2(1, 1) * escala * 1.12, 0.65, curva::seno)
        .ate(brilho.opacidade, 0.12, 0.65, curva::seno)
        .junto()
        .ate(brilho.escala, Vec2(1, 1) * escala * 1.05, 0.65, curva::seno)
        .repetir();
    auto& tronco = no.criar<Sprite>(figura);
    tronco.ancora = {0.5, 0.95};
    tronco.escala = Vec2(1, 1) * escala;

    auto& faiscas = no.criar<Particulas>();
    faiscas.posicao = {0, -10 * escala};
    faiscas.aditivo = true;
    faiscas.quantas = 7, faiscas.vida_s = 0.9;
    faiscas.area = {0.4 * figura.largura() * escala, 6};
    faiscas.direcao = {0, -1}, faiscas.abertura = 10, faiscas.velocidade = {12, 30};
    faiscas.tamanho = 3 * 1.4, faiscas.tamanho_final = 0;
    faiscas.cor = "#bff4ff", faiscas.cor_final = Cor("#7fd8ff").com_alfa(0);
    return no;
}

void RaiosCliente::clarao(Jogo& jogo, Vec2 pe, std::string_view aviso) {
    jogo.mundo->nomes.criar<Relampago>(pe);
    if (pe.distancia(jogo.jogador->posicao) > AVISO_PX) return;
    if (jogo.hud()) jogo.hud()->clarao("#cfe9ff");
    if (!aviso.empty()) jogo.dizer(std::string(aviso));
}

// --- where they are ---

Tarefa<void> RaiosCliente::pedir() {
    pedindo_ = true;
    const Valor r = co_await rede().pedir("coleta:raios");
    // Cleared before the answer is looked at, so a failed one does not block the next request.
    pedindo_ = false;
    // Without a proper list the old one stays; an empty one would make arrumar take every trunk
    // for gone.
    if (!r["raios"].eh_dic()) co_return;
    raios_.clear();
    for (const auto& [oid, desde] : r["raios"].itens()) raios_[std::string(oid)] = desde.real();
}

void RaiosCliente::arrumar() {
    const double cada_s = JS::ou(regra()["consultaSeg"], CONSULTA_S);
    // The first call asks at once, later ones after the interval. The time is noted on asking, so
    // a slow answer does not bring the next request forward.
    if (regra().eh_dic() && rede().conectado() && !pedindo_ &&
        (!pedido_em_ || laco().agora() - *pedido_em_ >= cada_s * 1000)) {
        pedido_em_ = laco().agora();
        iniciar(pedir());
    }
    // Somebody took it: the tree takes its time to grow again.
    bool mudou = false;
    const Valor cortados = estado().character.dic_em("nodesCut");
    for (auto t = troncos_.begin(); t != troncos_.end();) {
        const bool levado = !raios_.contains(t->first);
        // Two ways to lose a trunk: it left the list, or its tree is no longer in the world. The
        // second frees just the picture, and it can be placed again when the tree is back.
        if (!levado && t->second.arvore) {
            ++t;
            continue;
        }
        // A time already on record is kept.
        if (levado && !cortados.tem(t->first)) {
            cortados.por(t->first, JS::agora() + RegrasColeta::rebrota_ms());
        }
        if (t->second.visual) t->second.visual->liberar();
        t = troncos_.erase(t);
        mudou = true;
    }
    if (mudou) jogo_.coleta->arrumar_nos();
    if (raios_.empty()) return;
    for (Prop* p : jogo_.mundo->props_perto(jogo_.mundo->centro, TODOS)) {
        const auto r = raios_.find(p->oid);
        // Those falling are passed over too, or each call during the half second would start
        // another bolt.
        if (r == raios_.end() || troncos_.contains(p->oid) || caindo_.contains(p->oid)) continue;
        if (ColetaCliente::oficio(p->pid) != "lumber") continue;
        const bool agora_mesmo =
            JS::agora() - r->second < RECENTE_MS && p->pe.distancia(jogo_.jogador->posicao) <= QUEDA_PX;
        agora_mesmo ? cair(*p) : por(*p);
    }
}

// Before the player's eyes: the tree stands for a moment, then it is struck.
void RaiosCliente::cair(Prop& arvore) {
    caindo_[arvore.oid] = JS::agora();
    // The tree may be hidden as cut, and he should see it whole before it is struck.
    jogo_.mundo->prop_visivel(arvore, true);
    // In that half second the tree may leave the world or the trunk be taken, hence the Ref and
    // the copied oid. The entry in caindo_ goes first, so that it does not stay behind either way.
    depois(0.5, [this, a = Ref<Prop>(arvore), oid = arvore.oid] {
        caindo_.erase(oid);
        if (!a || !raios_.contains(oid)) return;
        por(*a);
        clarao(jogo_, a->pe, "Um raio atingiu uma árvore aqui perto!");
    });
}

void RaiosCliente::por(Prop& arvore) {
    const auto figura = jogo_.mundo->aparencia(regra()["prop"].vista());
    // Without a picture nothing is noted in troncos_, so a later arrumar tries again.
    if (!figura) return;
    auto& t = tronco(jogo_.mundo->objetos, arvore.pe, figura->imagem, figura->escala);
    troncos_[arvore.oid] = {arvore, t, arvore.pe};
    jogo_.mundo->prop_visivel(arvore, false);
    if (arvore.toco) arvore.toco->liberar();
}

// --- taking one ---

std::string RaiosCliente::achar_perto() const {
    if (jogo_.barco->dentro || jogo_.pesca->pescando()) return {};
    std::string qual;
    // Starting from the reach itself, a trunk must be nearer than 2 tiles to count, and then
    // nearer than the best so far.
    double melhor = ALCANCE;
    for (const auto& [oid, t] : troncos_)
        if (const double d = (t.pe - Vec2(0, ACIMA_DO_PE)).distancia(jogo_.jogador->posicao); d < melhor)
            qual = oid, melhor = d;
    return qual;
}

bool RaiosCliente::pegar() {
    const std::string oid = achar_perto();
    if (oid.empty()) return false;
    // True even while a request is on its way: the press has found its trunk, but a second request
    // is not sent.
    if (!pegando_) iniciar(pedir_um(oid));
    return true;
}

Tarefa<void> RaiosCliente::pedir_um(std::string oid) {
    pegando_ = true;
    // Copied before the wait, during which arrumar may change troncos_.
    const Vec2 pe = troncos_[oid].pe;
    const Valor qual = dic({{"oid", oid}, {"x", JS::round(pe.x)}, {"y", JS::round(pe.y)}});
    const Valor r = co_await jogo_.net->pedir("coleta:raio", qual);
    pegando_ = false;
    if (r.tem("erro")) co_return;
    // Out of raios_ as well, or the next arrumar would draw it again from the old list.
    raios_.erase(oid);
    // Looked up anew, since arrumar may have removed it meanwhile.
    if (const auto t = troncos_.find(oid); t != troncos_.end()) {
        if (t->second.visual) t->second.visual->liberar();
        troncos_.erase(t);
    }
    if (r["ate"].real() > 0) estado().character.dic_em("nodesCut").por(oid, r["ate"]);
    // Must follow the entry in `nodesCut`, so that the tree is already known as cut when the nodes
    // are put in order.
    jogo_.coleta->arrumar_nos();
    som().efeito("heal");
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->acima_dos_nomes(),
                            frase("+%s %s!", r["qtd"], r["nome"]), "#9fe8ff");
    jogo_.dizer(frase("Você coletou %s! (raríssimo)", r["nome"]));
    jogo_.coleta->subiu(r["prof"]);
    if (const Valor& e = r["evento"]; e.eh_dic()) jogo_.evento(e["t"].vista(), e);
}
