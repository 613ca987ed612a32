#include "ferramentas/galeria/cenas/historia.h"

#include <cstdio>
#include <cstdlib>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double T = Mapa::T;
constexpr double AO_LADO = 1.6, VE = 14;  // tiles
constexpr double RESPOSTA_S = 8, LAVRA_S = 60, PEIXE_S = 60;
constexpr int SEM_AVANCO = 12;  // tries at one goal before it gives up

std::string resumo(const std::vector<MissoesCliente::Passo>& passos) {
    std::string r;
    for (const auto& p : passos)
        if (!p.ok()) r += (r.empty() ? "" : " + ") + p.texto;
    return r;
}
double feito(const std::vector<MissoesCliente::Passo>& passos) {
    double n = 0;
    for (const auto& p : passos) n += p.fez;
    return n;
}

}  // namespace

Historia::Historia(Robo& robo) : robo_(robo), aventura_(robo), jogo_(aventura_.jogo()) {}

// --- the story ---

void Historia::cumprir(int quantas, bool com_nivel) {
    const auto entregues = [] { return static_cast<int>(estado().character["questsDone"].tamanho()); };
    const int ate = entregues() + quantas;
    std::string antes;
    int parado = 0;
    double desde = palco().tempo();
    while (entregues() < ate) {
        const Valor q = Objetivos::missao();
        const auto passos = q.nulo() ? std::vector<MissoesCliente::Passo>{} : MissoesCliente::progresso(q);
        const bool pronta = !q.nulo() && MissoesCliente::pronta(q);
        const std::string agora =
            q.nulo() ? "looks for a quest" : q["id"].texto() + " " + (pronta ? "hands in" : resumo(passos));
        const std::string quanto = agora + std::to_string(feito(passos));
        if (quanto == antes && ++parado > SEM_AVANCO) throw RoboPerdido("gets no further: " + agora);
        if (quanto != antes) {
            std::printf("%5.0f s · %s\n", palco().tempo() - desde, agora.c_str());
            std::fflush(stdout);
            antes = quanto, parado = 0;
        }
        if (q.nulo()) {
            falar("ACEITAR");
        } else if (pronta) {
            falar("ENTREGAR");
            aventura_.onde();
        } else {
            if (com_nivel && estado().nivel() < q["nivel"].real())
                aventura_.nivel(static_cast<int>(q["nivel"].real()));
            fazer(q);
        }
    }
}

void Historia::falar(const std::string& resposta) {
    DialogoNpc& conversa = *jogo_.hud()->conversa;
    // After an answer the same person may go on by himself.
    if (!conversa.aberto()) {
        seguir(AO_LADO);
        if (!tentar([&] { return conversa.aberto(); })) return;
    }
    robo_.quadros(5);
    if (!robo_.achar(resposta)) return void(conversa.fechar());
    const size_t tinha = estado().character["quests"].tamanho();
    robo_.apertar(resposta);
    for (const double ate = palco().tempo() + RESPOSTA_S;
         palco().tempo() < ate && estado().character["quests"].tamanho() == tinha;)
        robo_.quadros(1);
    robo_.esperar(0.5);
}

void Historia::fazer(const Valor& q) {
    if (jogo_.hud()->conversa->aberto()) jogo_.hud()->conversa->fechar();
    const auto passos = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    for (size_t i = 0; i < passos.size(); ++i) {
        if (passos[i].ok()) continue;
        const Valor& o = objetivos[i];
        const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
        if (tipo == "janela") return olhar_janela(alvo);
        if (tipo == "equipar") return vestir(alvo);
        if (tipo == "falar") return conversar();
        if (tipo == "matar") return matar(alvo);
        if (tipo == "coletar") return colher();
        if (tipo == "pescar") return pescar();
        if (tipo == "comprar") return comprar(alvo);
        if (tipo == "ter" && JS::v(o["onde"]["monstro"])) return matar(o["onde"]["monstro"].vista());
        if (tipo == "nivel") return aventura_.nivel(static_cast<int>(o["qtd"].real()));
        if (tipo == "chegar" || tipo == "regiao") {
            const std::string chave = Objetivos::chave(q);
            if (!seguir(1, [&] { return Objetivos::chave(q) != chave; }))
                robo_.esperar(2);  // he has to stay for a moment
            return;
        }
        throw RoboPerdido("it does not know how to do: " + passos[i].texto);
    }
}

// --- goals ---

void Historia::olhar_janela(std::string_view qual) {
    const JanelasHud::Tipo* tipo = JanelasHud::tipo(qual);
    if (!tipo) throw RoboPerdido("no such window: " + std::string(qual));
    robo_.tecla(tipo->tecla), robo_.esperar(0.4);
    if (jogo_.hud()->janelas->aberta(qual)) robo_.tecla(tipo->tecla);
    robo_.esperar(0.3);
}

void Historia::vestir(std::string_view lugar) {
    const Valor bolsa = estado().character["inventory"];
    for (const Valor& it : bolsa.elementos()) {
        const Valor def = RegrasItens::def(it["id"].vista());
        if (def["slot"].vista() != lugar) continue;
        if (!jogo_.hud()->janelas->aberta("inventory")) robo_.tecla("I"), robo_.esperar(0.4);
        robo_.apertar(def["name"].texto()), robo_.apertar("Equipar"), robo_.esperar(1);
        if (jogo_.hud()->janelas->aberta("inventory")) robo_.tecla("I");
        return robo_.esperar(0.3);
    }
    throw RoboPerdido("nothing in the bag to wear as " + std::string(lugar));
}

void Historia::conversar() {
    seguir(AO_LADO);
    Hud& hud = *jogo_.hud();
    if (!tentar([&] { return hud.conversa->aberto() || hud.janelas->aberta("shop"); })) return;
    robo_.esperar(1.5);
    hud.conversa->fechar(), hud.janelas->fechar("shop");
}

void Historia::matar(std::string_view quem) {
    const auto perto = [&]() -> std::string {
        double melhor = VE * T;
        std::string nome;
        for (const Alvo& m : jogo_.monstros->mobs)
            if (m && !m->caido() && Objetivos::serve(quem, m))
                if (const double d = m->pos.distancia(jogo_.jogador->posicao); d < melhor)
                    melhor = d, nome = m->t["name"].texto();
        return nome;
    };
    if (perto().empty()) seguir(1, [&] { return !perto().empty(); });
    if (const std::string nome = perto(); !nome.empty())
        aventura_.cacar(nome, 1);
    else
        robo_.esperar(1);  // the arrow goes on
}

void Historia::colher() {
    seguir(1, {});
    ColetaCliente& coleta = *jogo_.coleta;
    if (!tentar([&] { return coleta.ocupada(); }, 1)) return;
    for (const double ate = palco().tempo() + LAVRA_S; coleta.ocupada() && palco().tempo() < ate;)
        robo_.quadros(1);
}

void Historia::pescar() {
    PescaCliente& pesca = *jogo_.pesca;
    if (pesca.aqui().empty()) seguir(1, [&] { return !pesca.aqui().empty(); });
    if (!tentar([&] { return pesca.pescando(); })) return;
    const double ate = palco().tempo() + PEIXE_S;
    while (pesca.pescando() && !pesca.mordeu() && palco().tempo() < ate) robo_.quadros(1);
    // Whoever strikes often enough strikes the green too.
    while (pesca.pescando() && palco().tempo() < ate) robo_.tecla("F"), robo_.esperar(0.12);
}

void Historia::comprar(std::string_view item) {
    seguir(AO_LADO);
    JanelasHud& janelas = *jogo_.hud()->janelas;
    tentar([&] { return jogo_.hud()->conversa->aberto() || janelas.aberta("shop"); });
    if (!janelas.aberta("shop")) robo_.esperar(0.5), robo_.apertar("LOJA");
    robo_.apertar(RegrasItens::nome(item)), robo_.apertar("Comprar"), robo_.esperar(1);
    janelas.fechar("shop");
}

// --- hands and feet ---

std::optional<Vec2> Historia::seta() const {
    for (const auto& r : jogo_.guia->rotas())
        if (!r.pessoa) return r.alvo;
    return {};
}

bool Historia::seguir(double perto, const std::function<bool()>& chega) {
    constexpr double PROCURA_S = 3;
    for (double sem = palco().tempo();;) {
        if (chega && chega()) return true;
        const auto alvo = seta();
        if (!alvo) {
            if (palco().tempo() - sem > PROCURA_S) throw RoboPerdido("the arrow points nowhere");
            robo_.quadros(1);
            continue;
        }
        sem = palco().tempo();
        const Vec2 eu = jogo_.jogador->posicao / T;
        if (eu.distancia(*alvo) <= perto + 0.5) return false;
        bool mudou = false;
        const bool chegou = aventura_.ir(*alvo, perto, [&] {
            const auto novo = seta();
            mudou = novo && novo->distancia(*alvo) > 2;
            return mudou || (chega && chega());
        });
        if (chegou && !mudou) return false;
    }
}

bool Historia::tentar(const std::function<bool()>& deu, double segundos) {
    robo_.tecla("F");
    for (const double ate = palco().tempo() + segundos; palco().tempo() < ate; robo_.quadros(1))
        if (deu()) return true;
    return false;
}

Roteiro::Verbos Historia::verbos() {
    return {{"missao", [](Robo& r, const Roteiro::Oque& o) {
                 Historia(r).cumprir(o.empty() ? 1 : std::atoi(o[0].c_str()),
                                     o.size() > 1 && o[1] == "nivel");
             }}};
}
