/*
 * Measures controls and gives them their places. A change goes up: `mudou_de_medida` drops the
 * kept measures of a control and its ancestors and hands the topmost to the Assistente. Places
 * come down: `assentar_solto` works out a free child's rectangle from the size of its parent, and
 * `assentar` stores it and goes on to the children, unless the control is clean and keeps its
 * size. Listeners and drag functions lie in an `Extras` that is made at first use.
 */
#include "motor/palco/controles/controle.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/assistente.h"

// The whole chain is reset because a parent's measures may be built from those of its children; -1
// stands for not measured. While `na_fila_` is set, further changes below the same top queue
// nothing.
void Controle::mudou_de_medida() {
    Controle* topo = this;
    for (Controle* c = this; c; c = c->pai_controle()) {
        c->sujo_ = true;
        c->largura_minima_ = c->altura_para_ = -1;
        topo = c;
    }
    if (topo->na_cena() && !std::exchange(topo->na_fila_, true)) Assistente::aqui().arrumar_depois(*topo);
}

void Controle::por_minimo(Vec2 minimo) {
    if (minimo_ == minimo) return;
    minimo_ = minimo;
    mudou_de_medida();
}

void Controle::crescer(double horizontal, double vertical) {
    cresce_x_ = static_cast<float>(horizontal);
    cresce_y_ = static_cast<float>(vertical);
    mudou_de_medida();
}

void Controle::encaixar(Encaixe horizontal, Encaixe vertical) {
    encaixe_x_ = horizontal;
    encaixe_y_ = vertical;
    mudou_de_medida();
}

void Controle::mostrar(bool sim) {
    if (visivel == sim) return;
    visivel = sim;
    mudou_de_medida();
}

// --- free places ---

void Controle::cobrir(const Quatro& margens) {
    // Right and lower margins are negated because offsets are added to the edges: a margin of 8 in
    // a parent 200 wide gives edges at 8 and 192.
    ancorar({0, 0, 1, 1}, {margens.esquerda, margens.cima, -margens.direita, -margens.baixo});
}

void Controle::prender(Vec2 onde, Vec2 desvio) {
    ancora_ = std::make_unique<Ancora>(Ancora{{}, {desvio.x, desvio.y, 0, 0}, onde, true});
    mudou_de_medida();
}

void Controle::ancorar(const Quatro& fracoes, const Quatro& desvios) {
    ancora_ = std::make_unique<Ancora>(Ancora{fracoes, desvios, {}, false});
    mudou_de_medida();
}

void Controle::por_lugar(const Ret& lugar) {
    posicao = lugar.canto();
    por_tamanho(lugar.tamanho());
}

void Controle::por_tamanho(Vec2 tamanho) {
    // An anchor by edges works out the size itself and would override this one, so it goes; one by
    // a point uses `fixo_` and stays.
    if (ancora_ && !ancora_->presa) ancora_.reset();
    if (fixo_ == tamanho && !sujo_) return;
    fixo_ = tamanho;
    mudou_de_medida();
}

// --- measures ---

double Controle::largura_minima() const {
    // The 0.001 keeps rounding noise from costing a whole point: 100.0004 becomes 100, while 100.2
    // becomes 101.
    if (largura_minima_ < 0) largura_minima_ = std::max(minimo_.x, std::ceil(medir_largura() - 0.001));
    return largura_minima_;
}

double Controle::altura_minima(double largura) const {
    // Only the height for the last width asked is kept; another width measures again.
    if (altura_para_ != largura) {
        altura_minima_ = std::max(minimo_.y, std::ceil(medir_altura(largura) - 0.001));
        altura_para_ = largura;
    }
    return altura_minima_;
}

Vec2 Controle::minimo() const {
    const double largura = largura_minima();
    return {largura, altura_minima(largura)};
}

double Controle::maior_largura() const {
    double maior = 0;
    cada_filho([&](Controle& c) { maior = std::max(maior, c.largura_minima()); });
    return maior;
}

double Controle::maior_altura(double largura) const {
    double maior = 0;
    cada_filho([&](Controle& c) { maior = std::max(maior, altura_em(c, largura)); });
    return maior;
}

// --- giving places ---

void Controle::assentar(const Ret& lugar) {
    // Set before the early return, so a control that only moves needs no new layout below it.
    posicao = lugar.canto();
    const bool outro = lugar.tamanho() != tamanho_;
    if (!outro && !sujo_) return;
    tamanho_ = lugar.tamanho();
    // Cleared before the children are placed, so that a change reported meanwhile leaves it marked
    // again.
    sujo_ = false;
    arrumar_filhos();
    if (outro) ao_mudar_tamanho();
}

void Controle::assentar_solto(Vec2 do_pai) {
    Ret lugar(posicao, {});
    if (ancora_ && !ancora_->presa) {
        const Quatro &f = ancora_->fracoes, &d = ancora_->desvios;
        lugar.x = f.esquerda * do_pai.x + d.esquerda;
        lugar.y = f.cima * do_pai.y + d.cima;
        // Width comes first since the height depends on it. Shares 0.5 and 1 with offsets 10 and
        // -10 in a parent 400 wide give 210 to 390, so 180; a larger minimum pushes the right edge
        // out.
        lugar.w = std::max(f.direita * do_pai.x + d.direita - lugar.x, largura_minima());
        lugar.h = std::max(f.baixo * do_pai.y + d.baixo - lugar.y, altura_minima(lugar.w));
        return assentar(lugar);
    }
    lugar.w = std::max(fixo_.x, largura_minima());
    lugar.h = std::max(fixo_.y, altura_minima(lugar.w));
    if (ancora_) {
        // The point {1, 0} in a parent 800 wide puts a control of 200 at x = 600; the offset is
        // added after rounding.
        const Vec2 canto = ancora_->ponto * (do_pai - lugar.tamanho());
        lugar.x = std::round(canto.x) + ancora_->desvios.esquerda;
        lugar.y = std::round(canto.y) + ancora_->desvios.cima;
    }
    assentar(lugar);
}

void Controle::arrumar_filhos() {
    cada_filho([this](Controle& c) { c.assentar_solto(tamanho_); });
}

void Controle::colocar(Controle& filho, const Ret& caixa) {
    Ret lugar = caixa;
    const auto encaixar = [](Encaixe como, double sobra) {
        return como == Encaixe::Fim ? sobra : como == Encaixe::Centro ? std::round(sobra / 2) : 0.0;
    };
    if (filho.encaixe_x_ != Encaixe::Preenche) {
        // Capped at the box, so the room left over is never negative. A child 41 wide in a box of
        // 100 leaves 59, and Centro moves it by 30.
        lugar.w = std::min(filho.largura_minima(), caixa.w);
        lugar.x += encaixar(filho.encaixe_x_, caixa.w - lugar.w);
    }
    if (filho.encaixe_y_ != Encaixe::Preenche) {
        lugar.h = std::min(filho.altura_minima(lugar.w), caixa.h);
        lugar.y += encaixar(filho.encaixe_y_, caixa.h - lugar.h);
    }
    filho.assentar(lugar);
}

void Controle::arrumar() {
    // Starts at the top because a control's place may depend on its ancestors.
    Controle* topo = this;
    while (Controle* c = topo->pai_controle()) topo = c;
    topo->assentar_solto(ha_palco() ? palco().tamanho() : Vec2());
}

// --- pointer ---

void Controle::por_dica(std::string texto) {
    dica_ = std::move(texto);
    if (!dica_.empty() && ponteiro == Ponteiro::Ignora) ponteiro = Ponteiro::Passa;
}

Controle::Extras& Controle::extras() {
    if (!extras_) extras_ = std::make_unique<Extras>();
    // Only Ignora is changed; a mode that the kind has chosen for itself stays.
    if (ponteiro == Ponteiro::Ignora) ponteiro = Ponteiro::Passa;
    return *extras_;
}

void Controle::escutar(std::function<void(Evento&)> f) { extras().ouvintes.push_back(std::move(f)); }

void Controle::ao_tocar(std::function<void()> f) {
    escutar([this, f = std::move(f)](Evento& e) {
        // The first finger arrives as mouse too; any other only as itself.
        const bool outro_dedo =
            e.tipo == Evento::Tipo::Toque && e.baixo && (e.dedo != 0 || !palco().toque_vira_mouse);
        // With `toque_vira_mouse` on, finger 0 counts only as a click, or `f` would run twice for
        // one tap.
        if (!e.clicou() && !outro_dedo) return;
        e.consumir();
        f();
    });
}

void Controle::ao_ponteiro(Evento& e) {
    if (!extras_) return;
    // A listener may add others.
    for (size_t i = 0; i < extras_->ouvintes.size() && !e.consumido(); ++i) {
        // A copy, because adding a listener may move the vector's storage while this one runs.
        const auto f = extras_->ouvintes[i];
        f(e);
    }
}

void Controle::arrastavel(std::function<Valor()> carga, std::function<std::unique_ptr<Controle>()> previa) {
    extras().carga = std::move(carga);
    extras().previa = std::move(previa);
}

void Controle::recebe(std::function<bool(const Valor&)> aceita, std::function<void(const Valor&)> solta) {
    extras().aceita = std::move(aceita);
    extras().solta = std::move(solta);
}
