#include "ferramentas/galeria/cenas/historia.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/personagem/numeros_do_heroi.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "comum/regras/obras/regras_obras.h"
#include "ferramentas/galeria/cenas/oficios.h"

namespace {

struct NaoSabe : RoboPerdido {
    using RoboPerdido::RoboPerdido;
};

constexpr double AO_LADO = 1.6, VE = 14, MARGEM = 12, SALTO = 40, LONGO = 30;  // tiles
constexpr int VAI = 9;                                                         // tiles
constexpr double RESPOSTA_S = 8, LAVRA_S = 60, CRESCE_S = 15;
constexpr int SEM_AVANCO = 30;  // tries at one goal before it gives up: some things drop seldom

std::string resumo(const std::vector<MissoesCliente::Passo>& passos) {
    std::string r;
    for (const auto& p : passos)
        if (!p.ok()) r += (r.empty() ? "" : " + ") + p.texto;
    return r;
}
// Some quest wants to see it.
bool pedido(std::string_view item) {
    const Valor todas = dados().obter("quests")["quests"];
    for (const Valor& q : todas.elementos())
        for (const Valor& e : q["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos())
                if (o["t"].vista() == "ter" && RegrasMissoes::serve(o["alvo"], item)) return true;
    return false;
}
// Neither used nor worn, nor asked for or lent by a quest.
bool sobra(const Valor& it) {
    const std::string_view id = it["id"].vista();
    const Valor def = RegrasItens::def(id);
    const bool serve = JS::v(def["heal"]) || JS::v(def["comida"]) || JS::v(def["ferramenta"]) ||
                       (JS::v(def["use"]) && def["use"].vista() != "equip");
    const Valor minhas = estado().character["quests"];
    return !def.nulo() && !serve && !RegrasItens::travado(it["meta"]) && !pedido(id) &&
           std::ranges::none_of(minhas.elementos(), [&](const Valor& q) {
               return RegrasMissoes::missao(q.vista())["aoAceitar"]["itens"].tem(id);
           });
}
// He may wear it, and it is of a higher level than what he wears there; what he buys also of the same kind.
bool melhora(const std::string& id, const Valor& meta, bool compra = false) {
    const Valor def = RegrasItens::def(id), usa = estado().character["equipment"];
    const std::string_view lugar = def["slot"].vista();
    if (def["use"].vista() != "equip" || def["grupo"].vista() == "ferramenta" || !usa.tem(lugar) ||
        !provar(id, meta).nao.empty())
        return false;
    const Valor tem = usa[lugar].eh_dic() ? usa[lugar]["id"] : usa[lugar];
    if (!JS::v(tem)) return true;
    const Valor velha = RegrasItens::def(tem.vista());
    const bool qualquer = !compra || lugar == "arma" || lugar == "offhand";
    return (qualquer || velha["conjunto"] == def["conjunto"]) && velha["level"].real() < def["level"].real();
}
bool forte_demais(const Mob& m) { return m.t["level"].real() > estado().nivel() + 1; }
double feito(const std::vector<MissoesCliente::Passo>& passos) {
    double n = 0;
    for (const auto& p : passos) n += p.fez;
    return n;
}

}  // namespace

Historia::Historia(Robo& robo) : robo_(robo), aventura_(robo), jogo_(aventura_.jogo()) {}

// --- the story ---

void Historia::cumprir(int quantas, Como como) {
    como_ = como;
    while (jogo_.hud()->voltar()) {
    }
    if (como_ == Como::Salto) fortalecer();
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
            const Vec2 eu = jogo_.jogador->posicao / TILE;
            std::printf("%5.0f s · %.0f, %.0f · %s\n", palco().tempo() - desde, eu.x, eu.y, agora.c_str());
            std::fflush(stdout);
            antes = quanto, parado = 0;
        }
        if (como_ == Como::Nivel && !q.nulo() && !pronta && estado().nivel() < q["nivel"].real())
            aventura_.nivel(static_cast<int>(q["nivel"].real()));
        passo(q, q.nulo() ? proxima() : Valor());
        if (pronta && como_ == Como::Salto) fortalecer();
    }
}

void Historia::passo(const Valor& q, const Valor& oferta) {
    // He grew old enough on the way.
    if (jogo_.hud()->janelas->aberta("subclasse")) escolher_subclasse();
    if (jogo_.hud()->janelas->aberta("terceira")) robo_.apertar("Tornar-me "), robo_.esperar(2);
    if (q.nulo()) return aceitar(oferta);
    if (!MissoesCliente::pronta(q)) return fazer(q);
    entregar();
    aventura_.onde();
    escolher_subclasse();
    vestir_o_melhor();
}

void Historia::guiar(int nivel) {
    while (jogo_.hud()->voltar()) {
    }
    std::string antes;
    const double desde = palco().tempo();
    constexpr int PACIENCIA = 10;
    int perdido = 0;
    std::set<std::string> deixadas;
    for (double contado = estado().nivel(); estado().nivel() < nivel;) {
        if (std::exchange(contado, estado().nivel()) != contado) retratar(palco().tempo() - desde);
        try {
            esvaziar(), abastecer(), comprar_roupa();
        } catch (const RoboPerdido&) {  // somebody else stands before the counter
            jogo_.hud()->conversa->fechar(), jogo_.hud()->voltar();
        }
        robo_.esperar(0.5);  // the arrow looks anew
        const Objetivos::Rumo r = jogo_.guia->rumo();
        const std::string agora =
            frase("%s %s until %s: %s", r.missao["id"], r.oferta["id"], r.ate_nivel, r.chave);
        if (std::exchange(antes, agora) != agora) {
            std::printf("%5.0f s · %s\n", palco().tempo() - desde, agora.c_str());
            aventura_.onde();
            std::fflush(stdout);
        }
        if (r.missao.nulo() && deixadas.contains(r.oferta["id"].texto())) {
            try {  // he asks somebody else
                const Valor outra = proxima(deixadas);
                if (outra["nivel"].real() <= estado().nivel() + 1)
                    aceitar(outra);
                else
                    aventura_.cacar("*", 5);
            } catch (const RoboPerdido& e) {
                std::printf("        %s\n", e.what());
                aventura_.cacar("*", 5);
            }
        } else if (r.missao.nulo() && r.oferta.nulo()) {
            aventura_.defender(), aventura_.descansar();
            matar(r.chave);
        } else {
            try {
                passo(r.missao, r.oferta);
            } catch (const NaoSabe& e) {  // he leaves it to others, and hunts instead
                std::printf("        %s\n", e.what());
                const std::string qual = r.missao["id"].texto();
                jogo_.missoes->abandonar(qual);
                if (!dispensar(qual)) deixadas.insert(qual);
            } catch (const RoboPerdido& e) {
                std::printf("        %s\n", e.what());
                if (++perdido > PACIENCIA) throw;
            }
        }
    }
    std::printf("level %d after %.0f s\n", nivel, palco().tempo() - desde);
}

// What he has come to, at each new level.
void Historia::retratar(double segundos) const {
    const Valor& ch = estado().character;
    std::string veste;
    for (const auto& [lugar, peca] : ch["equipment"].itens()) {
        const Valor id = peca.eh_dic() ? peca["id"] : peca;
        if (JS::v(id)) veste += frase(" %s %s", lugar, RegrasItens::def(id.vista())["level"]);
    }
    const auto potes = [&](const char* para) {
        double n = 0;
        for (const std::string& id : Pocoes::para(para)) n += RegrasItens::contar(ch["inventory"], id);
        return n;
    };
    std::printf("=== level %.0f after %.0f s · bronze %.0f · potions %.0f, %.0f · worn:%s\n",
                estado().nivel(), segundos, RegrasItens::bronze(ch), potes("hp"), potes("mana"),
                veste.c_str());
}

Valor Historia::pedir(const std::string& tipo, const Valor& dados) {
    const auto r = std::make_shared<std::optional<Valor>>();
    const auto guardar = [](auto onde, std::string qual, Valor com) -> Tarefa<void> {
        *onde = co_await rede().pedir(qual, com);
    };
    laco().iniciar(guardar(r, tipo, dados));
    while (!*r) robo_.quadros(1);
    return **r;
}

bool Historia::mexer(const std::function<void(const Valor& ch)>& f) {
    const Valor quem = dic({{"id", std::atof(jogo_.jid.c_str() + 1)}});
    const Valor ch = pedir("teste:ch", quem)["ch"];
    if (!ch.eh_dic()) return false;
    f(ch);
    quem.por("ch", ch);
    pedir("teste:mexer", quem);
    robo_.esperar(1);
    return true;
}

// It counts as done, and the guide goes on.
bool Historia::dispensar(const std::string& missao) {
    return mexer([&](const Valor& ch) { ch.dic_em("missoesSrv").dic_em("pagas").por(missao, 1); });
}

// At the highest level nothing on the way holds him up, nor does a bag full of worn-out things.
void Historia::fortalecer() {
    const auto mais_forte = [](const Valor& ch) {
        ch.por("level", RegrasCombate::nivel_max());
        const Valor bolsa = ch["inventory"];
        for (size_t i = 0; i < bolsa.tamanho(); ++i) {
            const std::string id = bolsa[i]["id"].texto();
            if (RegrasItens::def(id)["grupo"].vista() != "ferramenta" && !pedido(id)) bolsa.por(i, Valor());
        }
    };
    if (!mexer(mais_forte))
        throw RoboPerdido("leaps ask for a test server, where everybody is an administrator");
}

// What the story has next for him. What is told beside it waits until that has ended; then it is whatever
// these hands know how to do.
Valor Historia::proxima(const std::set<std::string>& menos) const {
    constexpr std::string_view SABE[] = {"janela", "equipar", "falar",    "matar",         "coletar",
                                         "pescar", "comprar", "chegar",   "regiao",        "nivel",
                                         "pacote", "barco",   "embarcar", "guardarVeiculo"};
    const auto sabe = [&](const Valor& q) {
        return std::ranges::all_of(q["etapas"].elementos(), [&](const Valor& e) {
            return std::ranges::all_of(e["objetivos"].elementos(), [&](const Valor& o) {
                return std::ranges::count(SABE, o["t"].vista()) > 0;
            });
        });
    };
    const Valor todas = dados().obter("quests")["quests"];
    for (const bool ao_lado : {false, true})
        for (const Valor& q : todas.elementos())
            if (JS::v(q["paralela"]) == ao_lado && jogo_.missoes->liberada(q) && (!ao_lado || sabe(q)) &&
                !menos.contains(q["id"].texto()))
                return q;
    throw RoboPerdido("nobody has anything more for him");
}

void Historia::aceitar(const Valor& q) {
    const std::string nome = q["nome"].texto();
    DialogoNpc& conversa = *jogo_.hud()->conversa;
    if (!conversa.aberto() || !robo_.achar(nome)) {
        conversa.fechar();
        const auto quem = Objetivos::pessoa(q["npc"].vista());
        if (!quem) throw RoboPerdido("nobody gives " + nome);
        if (jogo_.guia->rumo().oferta["id"] == q["id"] && como_ != Como::Salto)
            seguir(AO_LADO);
        else
            ir(quem->pe / TILE, AO_LADO);
        if (!abordar(quem->pe)) return;
        robo_.quadros(5);
        for (int i = 0; i < SEM_AVANCO && !robo_.achar(nome) && robo_.achar("OUTRA MISSÃO"); ++i)
            robo_.apertar("OUTRA MISSÃO"), robo_.quadros(5);
    }
    if (robo_.achar(nome)) responder("ACEITAR");
}

void Historia::entregar() {
    jogo_.hud()->conversa->fechar();
    if (jogo_.barco->dentro && tentar([&] { return !jogo_.barco->dentro; })) guardar_barco();
    seguir(AO_LADO);
    const auto quem = seta();
    if (quem && abordar(*quem * TILE)) robo_.quadros(5), responder("ENTREGAR");
}

void Historia::responder(const std::string& resposta) {
    if (!robo_.achar(resposta)) return;
    const size_t tinha = estado().character["quests"].tamanho();
    robo_.apertar(resposta);
    for (const double ate = palco().tempo() + RESPOSTA_S;
         palco().tempo() < ate && estado().character["quests"].tamanho() == tinha;)
        robo_.quadros(1);
    robo_.esperar(0.5);  // more may follow
}

void Historia::fazer(const Valor& q) {
    aventura_.defender();
    aventura_.descansar();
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
        if (tipo == "craft" && o["onde"]["loja"].vista() == "cozinha") return cozinhar();
        if (tipo == "terreno") return ter_terreno();
        if (tipo == "barco") return ter_barco(std::string(alvo));
        if (tipo == "embarcar") return embarcar();
        if (tipo == "guardarVeiculo") return guardar_barco();
        if (tipo == "fazenda") return lavrar(alvo);
        if (tipo == "animal") return criar_bichos();
        if (tipo == "pacote")
            return alvo == "fazer" || !RegrasMasmorras::leva_pacote(estado().character) ? embalar()
                                                                                        : levar_pacote();
        if (tipo == "ter" && JS::v(o["onde"]["monstro"])) return matar(o["onde"]["monstro"].vista());
        if (tipo == "nivel") return aventura_.nivel(static_cast<int>(o["qtd"].real()));
        if (alvo.starts_with("REG_MAR")) return navegar(Objetivos::chave(q));
        if (tipo == "chegar" || tipo == "regiao") {
            const std::string chave = Objetivos::chave(q);
            if (!seguir(1, [&] { return Objetivos::chave(q) != chave; }))
                robo_.esperar(2);  // he has to stay for a moment
            return;
        }
        throw NaoSabe("it does not know how to do: " + passos[i].texto);
    }
}

// --- goals ---

void Historia::olhar_janela(std::string_view qual) {
    const JanelasHud::Tipo* tipo = JanelasHud::tipo(qual);
    if (!tipo) throw NaoSabe("no key opens " + std::string(qual));
    robo_.tecla(tipo->tecla), robo_.esperar(0.4);
    if (jogo_.hud()->janelas->aberta(qual)) robo_.tecla(tipo->tecla);
    robo_.esperar(0.3);
}

void Historia::da_mochila(const Valor& item, const std::string& que) {
    JanelasHud& janelas = *jogo_.hud()->janelas;
    if (!janelas.aberta("inventory")) robo_.tecla("I"), robo_.esperar(0.4);
    robo_.apertar(RegrasItens::nome(item["id"].vista())), robo_.apertar(que), robo_.esperar(1);
    janelas.fechar("inventory"), robo_.esperar(0.3);
}
void Historia::vestir(const Valor& item) { da_mochila(item, "Equipar"); }

void Historia::vestir(std::string_view lugar) {
    const Valor bolsa = estado().character["inventory"];
    for (const Valor& it : bolsa.elementos())
        if (RegrasItens::def(it["id"].vista())["slot"].vista() == lugar) return vestir(it);
    throw RoboPerdido("nothing in the bag to wear as " + std::string(lugar));
}

// The first of the two: this robot has no taste.
void Historia::escolher_subclasse() {
    robo_.esperar(1);  // the window opens by itself
    if (!jogo_.hud()->janelas->aberta("subclasse")) return;
    robo_.apertar("Escolher "), robo_.apertar("Confirmar "), robo_.esperar(2);
    jogo_.hud()->janelas->fechar("subclasse");
}

void Historia::vestir_o_melhor() {
    const Valor bolsa = estado().character["inventory"].clonar();
    for (const Valor& it : bolsa.elementos())
        if (melhora(it["id"].texto(), it["meta"])) vestir(it);
}

// What shops near by have for him, while that leaves him half of his money.
void Historia::comprar_roupa() {
    const Valor lojas = dados().obter("items")["shops"];
    for (const NpcRef& n : jogo_.mundo->npcs) {
        const Vec2 pe(n->dados["x"].real(), n->dados["y"].real());
        if (pe.distancia(jogo_.jogador->posicao) > LONGO * TILE) continue;
        const std::string loja = n->dados["shop"].texto();
        for (const Valor& id : lojas[loja]["items"].elementos()) {
            const auto oferta = RegrasItens::loja_vende(loja, id.vista());
            if (!oferta || !melhora(id.texto(), {}, true) ||
                oferta->preco * 2 > RegrasItens::bronze(estado().character))
                continue;
            ir(pe / TILE, AO_LADO);
            if (!abordar(pe)) break;
            comprar_no_balcao(id.vista());
            vestir_o_melhor();
        }
    }
}

void Historia::abastecer() {
    constexpr double POUCAS = 6, TROCO = 150;
    for (const char* pote : {"ITM_POCAO_VIDA_P_v01", "ITM_POCAO_MANA_P_v01"}) {
        const Valor& ch = estado().character;
        if (RegrasItens::contar(ch["inventory"], pote) >= POUCAS || RegrasItens::bronze(ch) < TROCO) continue;
        for (const NpcRef& n : jogo_.mundo->npcs) {
            const Vec2 pe(n->dados["x"].real(), n->dados["y"].real());
            if (pe.distancia(jogo_.jogador->posicao) > LONGO * TILE ||
                !RegrasItens::loja_vende(n->dados["shop"].texto(), pote))
                continue;
            ir(pe / TILE, AO_LADO);
            if (abordar(pe)) comprar_no_balcao(pote, 10);
            break;
        }
    }
}

// What monsters left lies in purses.
void Historia::abrir_bolsas() {
    const Valor bolsa = estado().character["inventory"].clonar();
    for (const Valor& it : bolsa.elementos())
        if (it["id"].vista().starts_with("ITM_BOLSA_"))
            da_mochila(it, it["qty"].real() > 1 ? "Abrir tod" : "Abrir");
    vestir_o_melhor();
}

void Historia::esvaziar() {
    constexpr int POUCOS = 4;
    const auto vagos = [] {
        return std::ranges::count_if(estado().character["inventory"].elementos(), &Valor::nulo);
    };
    if (vagos() <= POUCOS) abrir_bolsas();
    if (vagos() > POUCOS || vagos() >= sobraram_) return;
    const Valor bolsa = estado().character["inventory"].clonar();
    const auto vende = [&](std::string_view loja) {
        return std::ranges::any_of(bolsa.elementos(), [&](const Valor& it) {
            return sobra(it) && RegrasItens::loja_compra(loja, it["id"].vista());
        });
    };
    const Vec2 eu = jogo_.jogador->posicao;
    std::optional<Vec2> quem;
    const Valor pessoas = Lugares::npcs();
    for (const Valor& n : pessoas.elementos())
        if (const Vec2 pe(n["x"].real(), n["y"].real());
            (!quem || pe.distancia(eu) < quem->distancia(eu)) && vende(n["shop"].vista()))
            quem = pe;
    if (!quem) return;
    const auto vender = [&](const std::string& nome) {
        robo_.apertar(nome), robo_.quadros(3);
        for (const char* botao : {"Vender todos ·", "Vender ·"})
            if (robo_.achar(botao)) return robo_.apertar(botao), robo_.esperar(0.5);
    };
    const double paciencia = std::exchange(robo_.paciencia_s, 1);
    try {
        ir(*quem / TILE, AO_LADO);
        if (!abordar(*quem)) return;
        robo_.esperar(0.5), robo_.apertar("VENDER"), robo_.esperar(0.5);
        for (const Valor& it : bolsa.elementos()) try {
                if (sobra(it)) vender(RegrasItens::nome(it["id"].vista()));
            } catch (const RoboPerdido&) {  // it lies further down
                robo_.mover(palco().tamanho() / 2);
                palco().enviar(Evento::da_roda(palco().tamanho() / 2, -4)), robo_.esperar(0.3);
            }
    } catch (const RoboPerdido& e) {
        std::printf("        %s\n", e.what());
    }
    robo_.paciencia_s = paciencia;
    jogo_.hud()->conversa->fechar(), jogo_.hud()->janelas->fechar("shop");
    const Valor resta = estado().character["inventory"];
    sobraram_ = std::ranges::count_if(resta.elementos(), &Valor::nulo);
    std::printf("        sold; %d places are free\n", static_cast<int>(sobraram_));
}

void Historia::conversar() {
    seguir(AO_LADO);
    Hud& hud = *jogo_.hud();
    const auto quem = seta();
    if (!quem || !abordar(*quem * TILE)) return;
    robo_.esperar(1.5);
    hud.conversa->fechar(), hud.janelas->fechar("shop");
}

void Historia::matar(std::string_view quem) {
    const bool de_nivel = quem.starts_with("nivel:");  // he may choose whom
    const auto perto = [&] {
        // The arrow still points at whoever has just fallen.
        if (const auto& r = jogo_.guia->rumo();
            r.alvo && r.alvo->mob && !r.alvo->mob->caido() && como_ != Como::Salto)
            return r.alvo->mob;
        double melhor = VE * TILE;
        Alvo r;
        for (const Alvo& m : jogo_.monstros->mobs)
            if (m && !m->caido() && Objetivos::serve(quem, m) && !(de_nivel && forte_demais(*m)))
                if (const double d = m->pos.distancia(jogo_.jogador->posicao); d < melhor) melhor = d, r = m;
        return r;
    };
    try {
        if (!perto()) seguir(1, [&] { return static_cast<bool>(perto()); });
        if (const Alvo m = perto()) return aventura_.derrubar(m);
        const Vec2 eu = jogo_.jogador->posicao / TILE;
        std::printf("        nothing to hunt at %.0f, %.0f\n", eu.x, eu.y);
    } catch (const RoboPerdido& e) {  // behind water or a fence, or something lies open before him
        std::printf("        %s\n", e.what());
        jogo_.hud()->conversa->fechar(), jogo_.hud()->voltar();
    }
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
    if (pesca.aqui().empty()) return;  // meanwhile the arrow may lead elsewhere
    Oficios(robo_).pescar(1);
}

void Historia::cozinhar() {
    seguir(AO_LADO);
    JanelasHud& janelas = *jogo_.hud()->janelas;
    if (const auto quem = seta()) abordar(*quem * TILE);
    if (!janelas.aberta("shop")) robo_.esperar(0.5), robo_.apertar("COZINHAR");
    robo_.esperar(0.5);
    const bool falta = robo_.achar("Falta ") != nullptr;
    if (!falta) robo_.apertar("🍲 COZINHAR"), robo_.esperar(1);
    janelas.fechar("shop");
    if (falta) throw NaoSabe("he has nothing to cook");
}

void Historia::comprar(std::string_view item) {
    seguir(AO_LADO);
    if (const auto quem = seta()) abordar(*quem * TILE);
    comprar_no_balcao(item);
}
void Historia::comprar_no_balcao(std::string_view item, int mais) {
    JanelasHud& janelas = *jogo_.hud()->janelas;
    if (!janelas.aberta("shop")) robo_.esperar(0.5), robo_.apertar("COMPRAR"), robo_.esperar(0.5);
    constexpr int PAGINAS = 12;
    for (int i = 0; i < PAGINAS && !robo_.achar(RegrasItens::nome(item)) && robo_.achar("Nv "); ++i)
        robo_.rolar("Nv ", -4), robo_.esperar(0.3);
    robo_.apertar(RegrasItens::nome(item));
    if (mais > 0) robo_.apertar("+" + std::to_string(mais));
    // The button knows how many it was last time; of what one wears there is only one, and its tab reads the same.
    const double havia = RegrasItens::bronze(estado().character);
    for (const char* botao : {"× · ", "Comprar", "Comprar#2"})
        if (robo_.achar(botao) && RegrasItens::bronze(estado().character) == havia)
            robo_.apertar(botao), robo_.esperar(1);
    janelas.fechar("shop");
}

// He is asked where to put something.
void Historia::por_aqui() {
    constexpr Vec2 EM_VOLTA[] = {
        {0, 20}, {120, 20}, {-120, 20}, {0, -100}, {0, 140}};  // points of the screen
    for (const Vec2 ali : EM_VOLTA)
        if (jogo_.obras->posicionando()) robo_.apertar(palco().tamanho() / 2 + ali), robo_.esperar(1);
}

bool Historia::entregar_materiais() {
    constexpr double OBRA_S = 4;
    if (!tentar([&] { return robo_.achar("Entregar materiais") != nullptr; }, 1)) return false;
    while (robo_.achar("Entregar materiais")) robo_.apertar("Entregar materiais"), robo_.esperar(OBRA_S);
    jogo_.hud()->voltar();
    return true;
}

// The deed asks for a place, and what is built there for materials.
void Historia::ter_terreno() {
    seguir(1);
    if (entregar_materiais()) return;
    const Valor bolsa = estado().character["inventory"].clonar();
    for (const Valor& it : bolsa.elementos())
        if (it["id"].vista().starts_with("ITM_ESCRITURA_")) {
            da_mochila(it, "Usar"), por_aqui();
            entregar_materiais();
            return;
        }
    throw NaoSabe("he has no deed");
}

std::optional<Vec2> Historia::agua_para(const std::string& barco) const {
    const std::string tipo = dados().obter("items")["ships"][barco]["tipo3"].texto();
    const Vec2 eu = (jogo_.jogador->posicao / TILE).arredondado();
    std::optional<Vec2> agua;
    for (int y = -VAI; y <= VAI; ++y)
        for (int x = -VAI; x <= VAI; ++x) {
            const Vec2 ali = (eu + Vec2(x + 0.5, y + 0.5)) * TILE;
            if (jogo_.mundo->terra_perto(ali, 2) &&
                std::ranges::all_of(RegrasObras::casco(jogo_.mundo->mapa, tipo, ali.x, ali.y),
                                    &RegrasObras::Tile::livre) &&
                (!agua || ali.distancia(eu * TILE) < agua->distancia(eu * TILE)))
                agua = ali;
        }
    return agua;
}

// On the nearest open water beside the master of the port; then he steps ashore again.
void Historia::ter_barco(const std::string& pergaminho) {
    seguir(AO_LADO);
    const auto obra = [] {
        const Valor todas = estado().character["obras"];
        const auto o = std::ranges::find_if(todas.elementos(), RegrasObras::barco);
        return o == todas.elementos().end() ? Valor() : *o;
    };
    if (obra().nulo()) {
        const auto agua = agua_para(pergaminho);
        if (!agua || !RegrasItens::contar(estado().character["inventory"], pergaminho))
            throw NaoSabe("he cannot build a boat here");
        da_mochila(dic({{"id", pergaminho}}), "Usar");
        robo_.apertar(palco().para_tela(*agua)), robo_.esperar(1);
    }
    const Valor o = obra();
    if (const auto beira = jogo_.mundo->terra_perto({o["x"].real(), o["y"].real()}, VAI))
        ir(*beira / TILE, 0.5);
    entregar_materiais();
    if (jogo_.barco->dentro) tentar([&] { return !jogo_.barco->dentro; });
}

void Historia::embarcar() {
    if (!jogo_.barco->onde()) {  // it comes when he calls it from the water's edge
        constexpr double CHEGA_S = 8;
        seguir(AO_LADO);
        const Valor dele = estado().character["barcosFeitos"];
        const auto agua = agua_para(dele[0].texto());
        if (dele.vazio() || !agua) throw NaoSabe("he has no boat, or no water for it");
        ir(*jogo_.mundo->terra_perto(*agua, VAI) / TILE, 0.5);
        robo_.tecla("V"), robo_.esperar(0.5), robo_.apertar("Invocar");
        jogo_.hud()->janelas->fechar("veiculos"), robo_.esperar(CHEGA_S);
    }
    const auto barco = jogo_.barco->onde();
    if (!barco) throw NaoSabe("he has no boat here");
    if (const auto beira = jogo_.mundo->terra_perto(*barco, VE)) ir(*beira / TILE, 0.5);
    tentar([&] { return jogo_.barco->dentro; });
}

// Where the arrow points until that counts, and back to the quay.
void Historia::navegar(const std::string& chave) {
    constexpr double TRECHO = 8;  // tiles
    if (!jogo_.barco->dentro) embarcar();
    const auto aqui = [this] { return jogo_.jogador->posicao / TILE; };
    std::vector<Vec2> volta{aqui()};
    while (Objetivos::chave(Objetivos::missao()) == chave) {
        const auto la = proximo_passo();
        if (!la) throw NaoSabe("no arrow leads over the sea");
        const double falta = la->distancia(aqui());
        aventura_.navegar(misturar(aqui(), *la, std::min(1.0, TRECHO / std::max(falta, 1.0))));
        volta.push_back(aqui()), robo_.esperar(0.5);
    }
    while (!volta.empty()) aventura_.navegar(volta.back()), volta.pop_back();
    tentar([&] { return !jogo_.barco->dentro; });
    guardar_barco();
}

void Historia::guardar_barco() {
    robo_.tecla("V"), robo_.esperar(0.5);
    robo_.apertar("Retirar"), robo_.esperar(2);
    jogo_.hud()->janelas->fechar("veiculos");
}

Valor Historia::sua_terra() const {
    for (const Valor& h : jogo_.fazendas->todas())
        if (jogo_.fazendas->minha(h)) return h;
    throw NaoSabe("he has no land");
}

// From bed to bed of his own land, until that has been done once.
void Historia::lavrar(std::string_view como) {
    const Valor terra = sua_terra();
    if (como != "plantar" && terra["cells"].vazio()) throw NaoSabe("nothing grows on his land");
    const double lado = terra["size"].real();
    for (double y = 1; y < lado; y += 2)
        for (double x = 1; x < lado; x += 2) {
            ir(Vec2(terra["x"].real() + x, terra["y"].real() + y), 0.5);
            if (trabalhar({como})) return;
        }
    robo_.esperar(CRESCE_S);
}

// His whole land becomes a pen for the animals that he was given. They are fed, and asked for what they give.
void Historia::criar_bichos() {
    const Valor terra = sua_terra();
    const double meia = terra["size"].real() / 2;
    const Vec2 meio(terra["x"].real() + meia, terra["y"].real() + meia);
    const Valor bolsa = estado().character["inventory"].clonar();
    const auto bicho = std::ranges::find_if(bolsa.elementos(), [](const Valor& it) {
        return JS::v(RegrasItens::def(it["id"].vista())["animal"]);
    });
    if (bicho == bolsa.elementos().end() || !estado().character["animals"].vazio()) {  // one will do
        const auto onde = jogo_.fazendas->onde("animal");
        ir(onde ? onde->tile : meio, 0.5);
        if (!trabalhar({"coletar", "alimentar"})) robo_.esperar(CRESCE_S);
        return;
    }
    if (RegrasCercado::parte_atual(terra) != 1) {
        const Vec2 espantalho = jogo_.fazendas->espantalho_pos(terra).value_or(meio * TILE) / TILE;
        ir(espantalho + Vec2(0, 1), 0.4);  // out of reach of the beds, or the key F would work on them
        robo_.tecla("F"), robo_.apertar("Tudo"), robo_.esperar(1);
        if (robo_.achar("Confirmar")) robo_.apertar("Confirmar"), robo_.esperar(1);
        jogo_.hud()->voltar();
    }
    ir(meio, 0.5);
    da_mochila(*bicho, "Usar"), por_aqui();
}

// With the key F, what lies at hand on his land.
bool Historia::trabalhar(std::initializer_list<std::string_view> como) {
    constexpr double TRABALHA_S = 1.5;
    const auto a = jogo_.fazendas->acao();
    if (!a || std::ranges::find(como, a->tipo) == como.end()) return false;
    return robo_.tecla("F"), robo_.esperar(TRABALHA_S), true;
}

// At the machine, to whoever stands first in its list.
void Historia::embalar() {
    seguir(AO_LADO);
    if (const auto maquina = seta(); !maquina || !abordar(*maquina * TILE)) return;
    const std::string pronto = "Retirar";
    robo_.esperar(0.5);
    if (!robo_.achar(pronto)) robo_.apertar("PRODUZIR");
    for (const double ate = palco().tempo() + LAVRA_S; !robo_.achar(pronto) && palco().tempo() < ate;)
        robo_.quadros(1);
    if (!robo_.achar(pronto)) throw NaoSabe("he has nothing left to pack");
    robo_.apertar(pronto), robo_.esperar(1);
    jogo_.hud()->janelas->fechar("shop");
}
void Historia::levar_pacote() {
    seguir(AO_LADO);
    if (const auto quem = seta(); !quem || !abordar(*quem * TILE)) return;
    robo_.esperar(0.5);
    for (const char* botao : {"ENTREGAR", "Entregar"})
        if (robo_.achar(botao)) robo_.apertar(botao), robo_.esperar(1);
    jogo_.hud()->conversa->fechar(), jogo_.hud()->janelas->fechar("shop");
}

// --- hands and feet ---

std::optional<Vec2> Historia::seta() const {
    for (const auto& r : jogo_.guia->rotas())
        if (!r.pessoa) return r.alvo;
    return {};
}

// Along the way that is drawn on the map.
std::optional<Vec2> Historia::proximo_passo() const {
    constexpr double PASSOU = 4;
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    for (const auto& r : jogo_.guia->rotas())
        for (size_t i = 1; !r.pessoa && i < r.pontos.size(); ++i)
            if (i + 1 == r.pontos.size() || r.pontos[i].distancia(eu) > PASSOU) return r.pontos[i];
    return {};
}

std::optional<Vec2> Historia::curva() const {
    constexpr double DESVIO = 1.4, PASSOU = 4;
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    for (const auto& r : jogo_.guia->rotas()) {
        if (r.pessoa || falta() < DESVIO * r.alvo.distancia(eu)) continue;
        for (size_t i = 1; i + 1 < r.pontos.size(); ++i)
            if (r.pontos[i].distancia(eu) > PASSOU) return r.pontos[i];
    }
    return {};
}

double Historia::falta() const {
    double tiles = 0;
    for (const auto& r : jogo_.guia->rotas())
        for (size_t i = 1; !r.pessoa && i < r.pontos.size(); ++i)
            tiles += r.pontos[i].distancia(r.pontos[i - 1]);
    return tiles;
}

bool Historia::seguir(double perto, const std::function<bool()>& chega) {
    constexpr double PROCURA_S = 3;
    for (double sem = palco().tempo();;) {
        if (!jogo_.guia->alem_mar().empty()) atravessar();
        if (chega && chega()) return true;
        const auto alvo = seta();
        if (!alvo) {
            if (palco().tempo() - sem > PROCURA_S) throw RoboPerdido("the arrow points nowhere");
            robo_.quadros(1);
            continue;
        }
        sem = palco().tempo();
        // Shoals lie in the water: he goes to the shore.
        const Vec2 pe = jogo_.mundo->terra_perto(*alvo * TILE, MARGEM).value_or(*alvo * TILE) / TILE;
        if (pe.distancia(jogo_.jogador->posicao / TILE) <= perto + 0.5) return false;
        bool mudou = false;
        const double metros = falta();
        const auto dobra = curva();
        double andou = 0;
        Vec2 antes = jogo_.jogador->posicao;
        const bool chegou = ir(dobra.value_or(pe), dobra ? 2 : perto, [&] {
            andou += antes.distancia(jogo_.jogador->posicao) / TILE, antes = jogo_.jogador->posicao;
            const auto novo = seta();
            mudou = novo && novo->distancia(*alvo) > 2;
            return mudou || (chega && chega());
        });
        if (dobra) continue;
        if (metros > LONGO && !mudou && como_ != Como::Salto)
            std::printf("        the arrow said %.0f m, he walked %.0f\n", metros, andou);
        if (chegou && !mudou) return false;
    }
}

// Over the water only a totem leads. It knows already where he wants to go.
void Historia::atravessar() {
    const std::string la = jogo_.guia->alem_mar();
    const auto totem = seta();
    if (!totem) return;
    ir(*totem, AO_LADO);
    abordar(*totem * TILE);
    robo_.esperar(0.5);
    if (!jogo_.hud()->janelas->aberta("shop")) robo_.apertar("VIAJAR"), robo_.esperar(0.5);
    std::printf("        by totem to %s\n", Lugares::nome_da_regiao(la).c_str());
    robo_.apertar("Viajar ("), robo_.esperar(3);
}

bool Historia::ir(Vec2 tile, double perto, const std::function<bool()>& chega) {
    if (como_ == Como::Salto && tile.distancia(jogo_.jogador->posicao / TILE) > SALTO)
        jogo_.levar_heroi(tile * TILE), robo_.esperar(1);
    return aventura_.ir(tile, perto, chega);
}

// Where several stand together F takes the nearest: he goes to the side where that is this one.
bool Historia::abordar(Vec2 pe) {
    const auto vantagem = [&](Vec2 onde) {
        double outro = 3 * TILE;
        for (const NpcRef& n : jogo_.mundo->npcs) {
            const Vec2 dele(n->dados["x"].real(), n->dados["y"].real());
            if (dele.distancia(pe) > TILE / 2) outro = std::min(outro, dele.distancia(onde));
        }
        return outro - pe.distancia(onde);
    };
    Vec2 melhor = jogo_.jogador->posicao;
    for (int i = 0; i < 8 && vantagem(jogo_.jogador->posicao) < 0; ++i) {
        const Vec2 lado = pe + Vec2::do_angulo(i * PI / 4, AO_LADO * TILE);
        if (!jogo_.mundo->bloqueado(lado) && vantagem(lado) > vantagem(melhor)) melhor = lado;
    }
    ir(melhor / TILE, 0.4);
    return tentar([&] { return jogo_.hud()->conversa->aberto() || jogo_.hud()->janelas->aberta("shop"); });
}

bool Historia::tentar(const std::function<bool()>& deu, double segundos) {
    robo_.tecla("F");
    for (const double ate = palco().tempo() + segundos; palco().tempo() < ate; robo_.quadros(1))
        if (deu()) return true;
    return false;
}

Roteiro::Verbos Historia::verbos() {
    return {{"guiar",
             [](Robo& r, const Roteiro::Oque& o) {
                 Historia(r).guiar(o.empty() ? 10 : std::atoi(o[0].c_str()));
             }},
            {"missao", [](Robo& r, const Roteiro::Oque& o) {
                 const std::string como = o.size() > 1 ? o[1] : "";
                 Historia(r).cumprir(o.empty() ? 1 : std::atoi(o[0].c_str()), como == "nivel" ? Como::Nivel
                                                                              : como == "salto"
                                                                                  ? Como::Salto
                                                                                  : Como::Andando);
             }}};
}
