#include "motor/palco/controles/assistente.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/arranjos.h"
#include "motor/palco/controles/campo.h"
#include "motor/palco/controles/rolagem.h"
#include "motor/palco/controles/rotulo.h"
#include "motor/palco/controles/tema.h"

namespace {

constexpr int CAMADA = 4000;  // over every screen of the game
constexpr int VOLTAS = 4;     // who changes sizes because its size has changed gets so many turns a frame

constexpr double ESPERA_DA_DICA = 0.45, MAIOR_DICA = 320;
constexpr double DICA_AO_LADO = 160;  // of higher things it lies over them
constexpr double COMECO_DO_ARRASTE = 8;  // points of way before a press becomes a drag
constexpr double SEGURAR = 0.35;  // seconds a finger rests on something in a list before it can drag it

constexpr double COMECO_DA_ROLAGEM = 10;
constexpr double MENOR_EMBALO = 20, EMBALO_QUE_RESTA = 0.05;  // points a second; after one second

bool tem_rolagem(const Rolagem* r) { return r && r->pode_rolar(); }

}  // namespace

Assistente& Assistente::aqui() {
    static thread_local Ref<Assistente> atual;
    // Each stage has its own.
    if (!atual || atual->pai() != &palco().raiz()) atual = &palco().raiz().criar<Assistente>();
    return *atual;
}

bool Assistente::por_dedo() { return ha_palco() && aqui().por_dedo_; }

Assistente::Assistente() {
    nome = "Assistente";
    camada = CAMADA;
}

void Assistente::ao_entrar() {
    fontes_ = Fonte::mudancas();
    palco().antes_de_desenhar.ligar(vida(), [this] {
        arrumar();
        olhar_ponteiro();
    });
    palco().redimensionou.ligar(vida(), [this] {
        std::erase_if(na_tela_, [](const auto& c) { return !c; });
        for (const auto& c : na_tela_) c->mudou_de_medida();
    });
}

// --- layout ---

void Assistente::arrumar_depois(Controle& topo) { fila_.emplace_back(topo); }

void Assistente::medir_tudo(No& no) {
    if (Controle* c = Controle::de(no)) c->mudou_de_medida();
    for (const auto& f : no.filhos()) medir_tudo(*f);
}

void Assistente::arrumar() {
    if (std::exchange(fontes_, Fonte::mudancas()) != fontes_) medir_tudo(palco().raiz());
    const bool mexeu = !fila_.empty();
    for (int volta = 0; volta < VOLTAS && !fila_.empty(); ++volta) {
        for (const auto& topo : std::exchange(fila_, {})) {
            if (!topo) continue;
            topo->na_fila_ = false;
            // Since then it may have left, or found a place inside another control.
            if (!topo->na_cena() || topo->pai_controle()) continue;
            if (topo->ancora_ && std::ranges::find(na_tela_, topo) == na_tela_.end())
                na_tela_.push_back(topo);
            topo->assentar_solto(palco().tamanho());
        }
    }
    // What came to lie under a resting mouse shows it at once.
    if (mexeu && ponteiro_visto_ && !por_dedo_ && palco().sob(palco().ponteiro()) != palco().apontado())
        palco().enviar(Evento::do_movimento(palco().ponteiro()));
}

// --- pointer: shape and tips ---

void Assistente::olhar_ponteiro() {
    Palco::Seta seta = Palco::Seta::Comum;
    Controle* com_dica = nullptr;
    for (No* n = palco().apontado(); n; n = n->pai()) {
        Controle* c = Controle::de(*n);
        if (!c) continue;
        if (seta == Palco::Seta::Comum) seta = c->seta;
        if (!com_dica && !c->dica().empty()) com_dica = c;
    }
    if (carga_) seta = alvo_do_arraste(palco().ponteiro()) ? Palco::Seta::Mao : Palco::Seta::Proibido;
    // Only what a control wants is changed: over the world the shape belongs to the game.
    if (std::exchange(seta_, seta) != seta) palco().por_seta(seta);

    if (com_dica && (palco().botao() || palco().botao(Mouse::Direito))) calada_ = com_dica->dica();
    if (!com_dica || com_dica->dica() != calada_) calada_.clear();
    if (por_dedo_ || carga_ || !calada_.empty()) com_dica = nullptr;
    if (!com_dica) {
        if (dica_) dica_->liberar();
        com_dica_ = nullptr;
        return;
    }
    if (com_dica_ != com_dica) {
        com_dica_ = com_dica;
        dica_desde_ = palco().tempo();
    }
    // A window that was built anew under the mouse keeps its tip; one that tells something else by now is drawn anew.
    if (dica_ ? dica_->leitura() != com_dica->dica() : palco().tempo() - dica_desde_ >= ESPERA_DA_DICA)
        mostrar_dica(*com_dica);
}

namespace {

class BalaoDeDica : public Painel {
  public:
    explicit BalaoDeDica(const std::string& texto) : Painel(tema().dica) {
        ponteiro = Ponteiro::Ignora;
        auto& r = criar<Rotulo>(texto, tema().letra);
        r.quebrar();
        r.por_minimo({std::min(MAIOR_DICA, std::ceil(medir(texto, tema().letra).x)), 0});
        texto_ = texto;
    }
    std::string leitura() const override { return texto_; }

  private:
    std::string texto_;
};

}  // namespace

void Assistente::mostrar_dica(Controle& de_quem) {
    if (dica_) dica_->liberar();
    auto& balao = criar<BalaoDeDica>(de_quem.dica());
    const Vec2 medida = balao.minimo(), tela = palco().tamanho(), p = palco().ponteiro();
    // Beside what it speaks of, so that both can be read, unless that is as large as a window.
    const Vec2 cima = de_quem.para_global({}), baixo = de_quem.para_global(de_quem.tamanho());
    const bool pequeno = baixo.y - cima.y <= DICA_AO_LADO;
    const double sob = std::max(p.y + 20, pequeno ? baixo.y + 4 : 0),
                 sobre = std::min(p.y - 8, pequeno ? cima.y - 4 : p.y);
    const double y = sob + medida.y <= tela.y ? sob : sobre - medida.y;
    balao.por_lugar(
        {std::clamp(p.x + 10, 4.0, std::max(4.0, tela.x - medida.x - 4)), std::max(4.0, y), 0, 0});
    balao.arrumar();
    dica_ = &balao;
}

// --- drag and drop ---

Controle* Assistente::alvo_do_arraste(Vec2 pos) const {
    for (No* n = palco().sob(pos); n && carga_; n = n->pai()) {
        Controle* c = Controle::de(*n);
        if (c && c->extras_ && c->extras_->aceita && c->extras_->aceita(*carga_)) return c;
    }
    return nullptr;
}

void Assistente::comecar_arraste(Vec2 pos) {
    const Ref<Controle> fonte = std::exchange(fonte_, nullptr);
    Valor carga = fonte->extras_->carga();
    if (carga.nulo() || !fonte) return;
    carga_ = std::move(carga);
    palco().soltar_ponteiro();
    if (fonte->extras_->previa) {
        if (auto previa = fonte->extras_->previa()) {
            previa->ponteiro = Ponteiro::Ignora;
            previa_ = &juntar(std::move(previa));
            previa_->arrumar();
        }
    }
    mover_arraste(pos);
}

void Assistente::mover_arraste(Vec2 pos) {
    if (previa_) previa_->posicao = (pos - previa_->tamanho() / 2).arredondado();
}

void Assistente::terminar_arraste(bool soltar, Vec2 pos) {
    const Ref<Controle> alvo = soltar ? alvo_do_arraste(pos) : nullptr;
    const Valor carga = *std::exchange(carga_, std::nullopt);
    if (previa_) previa_->liberar();
    if (!alvo) return;
    // A copy: the target may be built anew by what it does.
    const auto solta = alvo->extras_->solta;
    if (solta) solta(carga);
}

// --- fingers ---

void Assistente::dedo(Evento& e) {
    if (e.tipo == Evento::Tipo::Toque && e.baixo) {
        por_dedo_ = true;
        if (auto* campo = dynamic_cast<Campo*>(palco().foco());
            campo && !campo->contem(campo->para_local(e.pos)))
            palco().focar(nullptr);
        toque_ = e.pos;
        lista_ = embalada_ = nullptr;
        velocidade_ = {};
        rolando_ = false;
        for (No* n = palco().sob(e.pos); n; n = n->pai()) {
            const Controle* c = Controle::de(*n);
            if (c && c->dedo_livre) break;
            auto* r = dynamic_cast<Rolagem*>(n);
            if (!tem_rolagem(r)) continue;
            lista_ = r;
            break;
        }
        return;
    }
    if (e.tipo == Evento::Tipo::Arrasto) {
        if (lista_) rolar_com(e);
        return;
    }
    if (rolando_) {
        e.consumir();
        embalada_ = lista_;
        engolir_ = true;
    }
    lista_ = nullptr;
    rolando_ = false;
}

void Assistente::rolar_com(Evento& e) {
    const Vec2 maximo = lista_->maximo(), andou = e.pos - toque_;
    if (!rolando_) {
        // What was pressed may have made up its mind that this finger is its own.
        Visual* seguro = palco().segurando();
        if (const Controle* c = seguro ? Controle::de(*seguro) : nullptr; c && c->dedo_livre) return;
        const bool por_y = maximo.y > 1 && std::abs(andou.y) > COMECO_DA_ROLAGEM;
        const bool por_x = maximo.x > 1 && std::abs(andou.x) > COMECO_DA_ROLAGEM;
        // Who rested on something before moving wants to carry it away.
        if ((!por_x && !por_y) || carga_ || (fonte_ && palco().tempo() - apertado_desde_ >= SEGURAR)) return;
        rolando_ = true;
        fonte_ = nullptr;
        palco().soltar_ponteiro();
        ultimo_arrasto_ = palco().tempo();
    }
    const Vec2 passo = -(e.movimento / std::max(0.01, lista_->transforma_global().escala()));
    lista_->rolar(passo);
    const double dt = std::max(0.001, palco().tempo() - ultimo_arrasto_);
    velocidade_ = misturar(velocidade_, passo / dt, 0.4);
    ultimo_arrasto_ = palco().tempo();
    e.consumir();
}

void Assistente::ao_quadro(double dt) {
    if (!embalada_ || velocidade_.comprimento() < MENOR_EMBALO) return;
    embalada_->rolar(velocidade_ * dt);
    velocidade_ *= std::pow(EMBALO_QUE_RESTA, dt);
}

void Assistente::ao_evento_cru(Evento& e) {
    using T = Evento::Tipo;
    if ((e.tipo == T::Toque || e.tipo == T::Arrasto) && e.dedo == 0) return dedo(e);
    if (carga_ && e.apertou(Tecla::Esc)) {
        terminar_arraste(false, {});
        return e.consumir();
    }
    if (e.tipo != T::Botao && e.tipo != T::Movimento) return;
    ponteiro_visto_ = true;
    if (!e.vem_do_dedo && !(e.tipo == T::Movimento && e.movimento.nulo())) por_dedo_ = false;
    // While a finger scrolls, its copies as mouse press nothing.
    if (e.vem_do_dedo && (rolando_ || engolir_)) {
        if (e.soltou()) engolir_ = false;
        return e.consumir();
    }
    if (carga_) {
        mover_arraste(e.pos);
        if (e.soltou()) terminar_arraste(true, e.pos);
        return e.consumir();
    }
    if (e.clicou()) {
        fonte_ = nullptr;
        aperto_ = e.pos;
        apertado_desde_ = palco().tempo();
        for (No* n = palco().sob(e.pos); n && !fonte_; n = n->pai())
            if (Controle* c = Controle::de(*n); c && c->extras_ && c->extras_->carga) fonte_ = c;
        // A click into the world ends writing; buttons leave the keyboard where it is.
        if (!palco().sob(e.pos) && dynamic_cast<Campo*>(palco().foco())) palco().focar(nullptr);
    } else if (e.soltou()) {
        fonte_ = nullptr;
    } else if (e.tipo == T::Movimento && fonte_) {
        const Vec2 andou = e.pos - aperto_;
        const bool lista_rola = e.vem_do_dedo && lista_ && std::abs(andou.y) >= std::abs(andou.x) &&
                                palco().tempo() - apertado_desde_ < SEGURAR;
        if (andou.comprimento() < COMECO_DO_ARRASTE || lista_rola) return;
        comecar_arraste(e.pos);
        if (carga_) e.consumir();
    }
}
