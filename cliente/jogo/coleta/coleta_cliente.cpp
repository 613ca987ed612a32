/*
 * Keeps track of which gathering nodes are emptied, hides them until they grow back, and shows the
 * player which one he can work. Emptied nodes come from two places: a list filled by the server's
 * news and answers, and the character's own record; cortado joins them and arrumar_nos carries the
 * result into the world. Five times a second at most, ao_quadro lets nodes regrow, picks the
 * nearest suitable one and hangs a key or a touch button over it. Pressing that button chooses
 * again and starts the harvest, and a press on a node tells the level it asks.
 */
#include "cliente/jogo/coleta/coleta_cliente.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

#include "cliente/atores/direcao.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/coleta/lavra.h"
#include "cliente/jogo/coleta/raios.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/bolinha.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "motor/palco/palco.h"

namespace {

// Everything in ao_quadro but mostrar_resto waits for PASSO_S, so the choice of node can be up to
// a fifth of a second old.
constexpr double ALCANCE = 2.6 * TILE, PASSO_S = 0.2;
constexpr double MEIA_LARGURA = 24, ABAIXO_DO_PE = 8;
constexpr double TODOS = 100 * TILE;      // reaches over everything that is there
constexpr int POR_CIMA = 4000;            // of everything in the world

// What others emptied, and until when. It stays out of the record: the server tells it anew.
std::unordered_map<std::string, double> vazios;

// So much farther than it lies is a node that he turns his back to, or has no tool for.
constexpr double DE_COSTAS = 1.5 * TILE, SEM_FERRAMENTA = 10 * TILE;

bool de_frente(const Jogador& eu, Vec2 onde) {
    const Vec2 para = onde - eu.posicao;
    // True within 60 degrees to either side of where he looks, as the cosine of 60 is one half.
    // Standing exactly on the node counts as facing it.
    return para.escalar(seta_de(eu.facing)) >= para.comprimento() / 2;
}

// A prop without a picture frame has no height to measure, so its foot serves as its top.
double topo(const Prop& p) { return p.moldura() ? p.para_global(p.moldura()->canto()).y : p.pe.y; }

}  // namespace

// The key that works at the node, over it.
class ColetaCliente::Tecla : public Visual {
  public:
    Tecla() {
        ordem = POR_CIMA;
        firme = true;
    }
    void desenhar(Pintor& p) override {
        const Letra letra{.fonte = Fontes::de_tecla(), .tamanho = 12, .cor = kit::TEXTO};
        // Short labels keep a key 18 wide; longer ones widen it to the text plus 10.
        const double largura = std::max(18.0, letra.largura(texto) + 10);
        const Ret tecla(-largura / 2, -20, largura, 18);
        // Painted from the largest to the smallest, each box covers the last but for a rim of one
        // pixel. In another order the rims would vanish.
        caixa_em_degraus(p, tecla.crescido(1), 1, kit::BORDA);
        caixa_em_degraus(p, tecla, 1, kit::OURO);
        caixa_em_degraus(p, tecla.crescido(-1), 1, kit::ELEVADO);
        escrever(p, texto, tecla, letra);
    }
    std::string texto;
    std::string leitura() const override { return texto; }
};

ColetaCliente::ColetaCliente(Jogo& jogo) : jogo_(jogo) {
    nome = "Coleta";
    // The list belongs to the file and outlives this object, so a new game must not begin with the
    // old one's nodes.
    vazios.clear();
}

void ColetaCliente::ao_entrar() {
    // Must exist before the first arrumar_nos, which asks it about every node.
    raios_ = &criar<RaiosCliente>(jogo_);
    rede().aviso("coleta:cortado").ligar(vida(), [this](const Valor& d) {
        marcar_cortado(d["oid"].texto(), d["ate"].real());
    });
    depois(1.5, [this] { iniciar(pedir_cortados()); });
    // News sent while the line was down did not arrive, so the whole list is asked for again a
    // second after the connection returns.
    rede().conexao_mudou.ligar(vida(), [this](bool ha) {
        if (ha) depois(1, [this] { iniciar(pedir_cortados()); });
    });
}

// --- nodes ---

bool ColetaCliente::cortado(std::string_view oid) {
    if (oid.empty()) return false;
    const auto v = vazios.find(std::string(oid));
    // The later of the two times wins: a node stays empty as long as either the shared list or his
    // own record says so.
    const double ate =
        std::max(v == vazios.end() ? 0 : v->second, estado().character["nodesCut"][oid].real());
    return ate > JS::agora();
}

std::vector<Prop*> ColetaCliente::nos_ate(double px) const {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo) return {};
    auto todos = jogo_.mundo->props_perto(jogo_.jogador->posicao, px);
    // Emptied nodes are hidden by arrumar_nos, so dropping invisible props also keeps them from
    // being chosen.
    std::erase_if(todos,
                  [](const Prop* p) { return !p->visivel || p->oid.empty() || oficio(p->pid).empty(); });
    return todos;
}

Prop* ColetaCliente::perto() const {
    if (ocupada()) return nullptr;
    const auto todos = nos_ate(ALCANCE);
    const Jogador& eu = *jogo_.jogador;
    const Valor na_mao = estado().character["equipment"];
    // The tree that he looks at with an axe, before the tuft of grass at his heels.
    const auto p = std::ranges::min_element(todos, {}, [&](const Prop* no) {
        // Whether the slot that this trade uses holds anything at all; the tool's rank does not
        // matter here.
        const bool tem = !na_mao[RegrasColeta::oficio(oficio(no->pid))->slot].texto().empty();
        // A tree 2 tiles ahead scores 2, while grass 1 tile behind him scores 2.5, so the tree
        // wins. Within a reach of 2.6 tiles the 10 for a missing tool outweigh all else: such a
        // node is chosen only when there is none he has a tool for.
        return no->pe.distancia(eu.posicao) + (de_frente(eu, no->pe) ? 0 : DE_COSTAS) +
               (tem ? 0 : SEM_FERRAMENTA);
    });
    return p == todos.end() ? nullptr : *p;
}

bool ColetaCliente::colher_perto() {
    Prop* p = perto();
    if (p) iniciar(colher(p));
    return p != nullptr;
}

void ColetaCliente::marcar_cortado(const std::string& oid, double ate) {
    if (oid.empty() || ate <= JS::agora()) return;
    double& antes = vazios[oid];
    // Only a later time counts, so repeated or belated news changes nothing. A new entry starts at
    // 0 and always passes.
    if (ate <= antes) return;
    antes = ate;
    // If he is working at this very node, the work is dropped, since there is nothing left in it.
    if (lavra_ && lavra_->no && lavra_->no->oid == oid) largar();
    arrumar_nos();
}

// By his own hand, or gone when he came: he remembers it.
void ColetaCliente::esconder(const std::string& oid, double ate) {
    estado().character.dic_em("nodesCut").por(oid, ate);
    arrumar_nos();
}

void ColetaCliente::arrumar_nos() {
    for (Prop* p : jogo_.mundo->props_perto(jogo_.mundo->centro, TODOS)) {
        if (p->oid.empty()) continue;
        // A node stands only if it is not emptied and raios_ has nothing lying in its place.
        const bool ha = !cortado(p->oid) && !raios_->no_lugar_de(p->oid);
        // The world is told only of nodes whose state really changed.
        if (ha != p->visivel) jogo_.mundo->prop_visivel(*p, ha);
    }
    jogo_.cresceu_a_mata();
}

Tarefa<void> ColetaCliente::pedir_cortados() {
    if (!rede().conectado()) co_return;
    const Valor r = co_await rede().pedir("coleta:cortados");
    // Each entry is a pair of node id and end time. Those already over are left out, and the
    // others replace what was known.
    for (const Valor& v : r["l"].elementos())
        if (v[1].real() > JS::agora()) vazios[v[0].texto()] = v[1].real();
    arrumar_nos();
}

void ColetaCliente::rebrotar() {
    const double agora = JS::agora();
    // Counts what came back from both lists, so the walk over all props happens only when
    // something did.
    size_t voltaram = std::erase_if(vazios, [agora](const auto& v) { return v.second <= agora; });
    const Valor meus = estado().character["nodesCut"];
    for (const std::string& oid : meus.chaves())
        if (meus[oid].real() <= agora) meus.tirar(oid), ++voltaram;
    if (voltaram) arrumar_nos();
}

// --- every frame ---

void ColetaCliente::ao_quadro(double dt) {
    mostrar_resto();
    if ((desde_ += dt) < PASSO_S) return;
    desde_ = 0;
    // Regrowth comes before the choice, so that a node just back can be picked in the same round,
    // and the choice comes before the hint that shows it.
    rebrotar();
    raios_->arrumar();
    ao_alcance_ = jogo_.vida->morto ? nullptr : perto();
    mostrar_dica();
    cintilar();
}

// Not where F does something else first.
void ColetaCliente::mostrar_dica() {
    const Valor dica = dados().obter("game")["coletaDica"];
    // The last condition asks whether something else is on offer here; if so, the key would do
    // that and not gather.
    const bool mostrar = ao_alcance_ && dica["ativo"].logico(true) && !jogo_.pesca->pescando() &&
                         !jogo_.obras->posicionando() && !jogo_.em_batalha() && ofertas(jogo_).empty(),
               toque = jogo_.hud() && jogo_.hud()->toque;
    if (!mostrar) {
        if (tecla_) tecla_->liberar();
        if (bolinha_) bolinha_->liberar();
        return;
    }
    const Prop& p = *ao_alcance_;
    const Vec2 onde(p.pe.x, topo(p));
    if (!toque) {
        // Made when first needed; after that it is only moved and given its text anew.
        if (!tecla_) tecla_ = jogo_.cena().nomes->criar<Tecla>();
        tecla_->posicao = onde;
        const std::string f = JS::ou(dica["texto"], "F");
        // The pad may have its own name for the key. If it gives none, the plain letter stays.
        const std::string botao = jogo_.hud() ? jogo_.hud()->pad->escrita(f) : f;
        tecla_->texto = botao.empty() ? f : botao;
        return;
    }
    const auto* o = RegrasColeta::oficio(oficio(p.pid));
    std::string ferramenta = estado().character["equipment"][o->slot].texto();
    // With an empty hand the button shows the first tool of this trade, which tells him what he
    // lacks.
    if (ferramenta.empty()) ferramenta = RegrasColeta::ferr_da_faixa(o->ferramenta, 1);
    if (!bolinha_) {
        const auto tocar = [this] {
            // Chooses afresh at the moment of the press instead of using ao_alcance_. When nothing
            // can be gathered any more, the press counts as an ordinary interaction.
            if (!colher_perto()) jogo_.interacao->interagir();
        };
        bolinha_ = jogo_.cena().nomes->criar<Bolinha>(ferramenta, tocar, JS::ou(dica["raioPx"], 17));
        bolinha_->ordem = POR_CIMA;
    }
    // An existing button may still carry the tool of another node, so its icon is set every time.
    bolinha_->por_icone(ferramenta);
    bolinha_->pendurar(onde);
}

// --- a short press on a node tells what it asks ---

bool ColetaCliente::mostrar_nivel(Vec2 ponto) const {
    const Prop* qual = nullptr;
    for (const Prop* p : nos_ate(palco().tamanho().x)) {
        // A press counts from 4 above the picture's top to 8 below its foot, and 24 to either side
        // of it. Where nodes overlap, the one whose foot is nearest wins.
        if (std::abs(p->pe.x - ponto.x) > MEIA_LARGURA || ponto.y > p->pe.y + ABAIXO_DO_PE ||
            ponto.y < topo(*p) - 4)
            continue;
        if (!qual || p->pe.distancia(ponto) < qual->pe.distancia(ponto)) qual = p;
    }
    if (!qual) return false;
    // What its region has, the easiest first, unless it is a node of its own.
    const std::string tipo = oficio(qual->pid);
    const Valor regiao = Lugares::regiao(jogo_.mundo->mapa.regiao_em(qual->pe.x, qual->pe.y, true)),
                todos = dados().obter("resources")[tipo];
    std::string nome;
    // Starts at infinity so that the first known resource always replaces it. Levels 5, 1 and 10
    // end at 1, and of two equal levels the earlier stays.
    double nivel = std::numeric_limits<double>::infinity();
    const auto olhar = [&](const std::string& n) {
        const double dele = JS::ou(todos[n]["level"], 1.0);
        if (todos[n].eh_dic() && dele < nivel) nome = n, nivel = dele;
    };
    if (const auto r = recurso(qual->pid))
        olhar(r->nome);
    else
        for (const Valor& n : regiao["resources"][tipo].elementos()) olhar(n.texto());
    // No known resource for this place means no text, and the caller learns that nothing was
    // shown.
    if (nome.empty()) return false;
    const auto* o = RegrasColeta::oficio(tipo);
    const bool sabe = RegrasOficios::nivel(estado().character, o->prof) >= nivel;
    // Beside him stand his name and the key.
    Vec2 onde = qual == ao_alcance_ ? jogo_.jogador->acima_dos_nomes() : Vec2(qual->pe.x, topo(*qual) - 6);
    // Nor does it begin behind the button that hangs there for a finger.
    constexpr double METADE = 110, SOBE = 40;
    // Text that would start within 110 to the side of the button, and between its top and 40 below
    // its lower edge, is moved up to 4 above it.
    if (bolinha_ && std::abs(bolinha_->posicao.x - onde.x) < METADE && onde.y > bolinha_->posicao.y &&
        onde.y < bolinha_->posicao.y + bolinha_->tamanho().y + SOBE)
        onde.y = bolinha_->posicao.y - 4;
    TextoFlutuante::mostrar(*jogo_.cena().nomes, onde,
                            frase("%s — Nv %s (%s)", nome, nivel, o->nome), sabe ? "#bff3ff" : "#ff8a7a");
    return true;
}

// --- trunks ---

bool ColetaCliente::raio_perto() const { return !ocupada() && raios_->perto(); }
// While he is busy the second half is not run at all, so nothing is picked up.
bool ColetaCliente::pegar_raio() { return !ocupada() && raios_->pegar(); }
