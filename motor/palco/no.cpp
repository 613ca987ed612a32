/*
 * Keeps the tree of nodes: who owns whom, who is in the running scene, and when a freed node dies.
 * `adotar` takes ownership and starts the branch if the parent is running. `retirar` hands
 * ownership back to the caller, while `liberar` moves it to `enterrados`, where the node waits for
 * `enterrar`. Parents hear of changes to their children through `familia_mudou`, and the stage
 * hears of changes in the scene through `mexeram_na_arvore`.
 */
#include "motor/palco/no.h"

#include <algorithm>

#include "motor/palco/palco.h"

namespace {

// What `liberar` took out of the tree in this frame.
thread_local std::vector<std::unique_ptr<No>> enterrados;

}  // namespace

No::No() = default;

No::~No() {
    if (ha_palco()) palco().esquecer(*this);
}

// The base hooks run only where a class has no override, and then switch off further calls. An
// override that calls its base version would silence itself.
void No::ao_quadro(double) { quer_quadro_ = false; }
void No::ao_evento_cru(Evento&) { quer_cru_ = false; }
void No::ao_evento(Evento&) { quer_evento_ = false; }

std::vector<No*> No::copia_dos_filhos() const {
    std::vector<No*> copia;
    copia.reserve(filhos_.size());
    for (const auto& f : filhos_) copia.push_back(f.get());
    return copia;
}

bool No::esta_em(const No& outro) const {
    for (const No* n = this; n; n = n->pai_)
        if (n == &outro) return true;
    return false;
}

void No::adotar(std::unique_ptr<No> filho, int lugar) {
    // Taken before the move, after which `filho` is empty.
    No& f = *filho;
    f.pai_ = this;
    const bool no_meio = lugar >= 0 && lugar < static_cast<int>(filhos_.size());
    filhos_.insert(no_meio ? filhos_.begin() + lugar : filhos_.end(), std::move(filho));
    familia_mudou();
    if (na_cena_) f.entrar_na_cena();
}

void No::entrar_na_cena() {
    if (na_cena_) return;
    // Set before `ao_entrar`, so that children created there enter at once through `adotar`.
    // `entrou_` outlives a stay outside the tree, so a node that returns does not run `ao_entrar`
    // again.
    na_cena_ = true;
    familia_mudou();
    palco().mexeram_na_arvore();
    palco().entrou.emitir(this);
    if (!entrou_) {
        entrou_ = true;
        ao_entrar();
    }
    // Children made by `ao_entrar` have entered already; it may also have freed some, or this node.
    for (size_t i = 0; na_cena_ && i < filhos_.size(); ++i) filhos_[i]->entrar_na_cena();
}

// The node's `vida_` is renewed first, then the children leave, and its own `ao_sair` comes last.
// The walk uses a copy because those hooks may change the list.
void No::sair_da_cena(bool para_sempre) {
    if (para_sempre) vida_.recomecar();
    const bool estava = std::exchange(na_cena_, false);
    for (No* f : copia_dos_filhos()) f->sair_da_cena(para_sempre);
    if (estava) ao_sair();
}

std::unique_ptr<No> No::retirar() {
    if (!pai_) return nullptr;
    auto& irmaos = pai_->filhos_;
    const auto eu =
        std::find_if(irmaos.begin(), irmaos.end(), [this](const auto& f) { return f.get() == this; });
    // Ownership moves out before the slot is erased; erasing first would destroy this node while
    // its function is still running.
    std::unique_ptr<No> dono = std::move(*eu);
    irmaos.erase(eu);
    std::exchange(pai_, nullptr)->familia_mudou();
    if (na_cena_) {
        palco().mexeram_na_arvore();
        sair_da_cena(false);
    }
    return dono;
}

void No::liberar() {
    if (!pai_) return;
    // In the graveyard before `ao_sair` runs: that may free other nodes.
    const bool estava = na_cena_;
    auto& irmaos = pai_->filhos_;
    const auto eu =
        std::find_if(irmaos.begin(), irmaos.end(), [this](const auto& f) { return f.get() == this; });
    enterrados.push_back(std::move(*eu));
    irmaos.erase(eu);
    std::exchange(pai_, nullptr)->familia_mudou();
    if (estava) palco().mexeram_na_arvore();
    // Runs for a branch outside the scene too: its `vida_` is renewed, but `ao_sair` is not
    // called.
    sair_da_cena(true);
}

void No::liberar_filhos() {
    while (!filhos_.empty()) filhos_.back()->liberar();
}

void No::enterrar() {
    while (!enterrados.empty()) {
        // Destructors may free more nodes. Those land in the fresh list and not in the one being
        // destroyed, and the loop goes on until none are left.
        const auto agora = std::exchange(enterrados, {});
    }
}

int No::lugar() const {
    if (!pai_) return 0;
    for (size_t i = 0; i < pai_->filhos_.size(); ++i)
        if (pai_->filhos_[i].get() == this) return static_cast<int>(i);
    return 0;
}

// A negative or too large place means the last. The rotation shifts only the nodes between: in A B
// C D, moving A to 2 gives B C A D.
void No::ir_para(int lugar_novo) {
    if (!pai_) return;
    auto& irmaos = pai_->filhos_;
    const int ultimo = static_cast<int>(irmaos.size()) - 1, de = lugar();
    const int para = lugar_novo < 0 || lugar_novo > ultimo ? ultimo : lugar_novo;
    if (de < para)
        std::rotate(irmaos.begin() + de, irmaos.begin() + de + 1, irmaos.begin() + para + 1);
    else if (para < de)
        std::rotate(irmaos.begin() + para, irmaos.begin() + de, irmaos.begin() + de + 1);
    if (de == para) return;
    pai_->familia_mudou();
    if (na_cena_) palco().mexeram_na_arvore();
}

void No::mudar_de_pai(No& novo) {
    if (novo.esta_em(*this)) return;  // nobody becomes their own ancestor
    // `retirar` gives null for a node without parent, so nothing happens. Within the scene the
    // branch runs `ao_sair` on the way.
    if (auto eu = retirar()) novo.juntar(std::move(eu));
}

void No::ligar(bool ligado) {
    if (ligado_ == ligado) return;
    ligado_ = ligado;
    if (na_cena_) palco().mexeram_na_arvore();
}

void No::por_prioridade(int prioridade) {
    prioridade_ = prioridade;
    if (na_cena_) palco().mexeram_na_arvore();
}

void No::marcar(std::string_view chave, Valor valor) {
    if (marcas_.nulo()) marcas_ = dic();
    marcas_.por(chave, std::move(valor));
}

const Valor& No::marca(std::string_view chave) const { return marcas_[chave]; }
