#include "cliente/jogo/janelas/janelas.h"

#include <algorithm>

#include "cliente/jogo/hud/hud.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"

namespace {

bool loja_fechada() {
    const Valor ativo = dados().obter("game")["shopping"]["ativo"];
    return ativo.eh_logico() && !ativo.logico();
}

}  // namespace

JanelasHud::JanelasHud(Hud& h) : hud(h) { nome = "JanelasHud"; }

const JanelasHud::Tipo* JanelasHud::tipo(std::string_view id) {
    const auto achado = std::ranges::find(tipos(), id, &Tipo::id);
    return achado == tipos().end() ? nullptr : &*achado;
}

JanelasHud::Construtor* JanelasHud::construtor(const Tipo& t) const {
    const auto prova = provas_.find(t.id);
    return prova == provas_.end() ? t.win : prova->second;
}

Janela* JanelasHud::aberta(std::string_view id) const {
    const auto achada = abertas_.find(id);
    return achada == abertas_.end() ? nullptr : achada->second;
}

void JanelasHud::abrir(const std::string& id) {
    if (id == "shopping" && loja_fechada()) return hud.sys("Indisponível no momento.");
    if (!aberta(id) && vetada && vetada(id)) return;
    const Tipo* t = tipo(id);
    if (!t || !construtor(*t))
        return hud.sys(frase("%s: esta janela ainda está sendo feita.", t ? t->titulo : id), true);
    abriu.emitir(id);
    if (!aberta(id)) {
        som().efeito("ui_open");
        auto& j = criar<Janela>(std::string(t->titulo), std::string(t->tecla), t->feitio, t->largura);
        j.nome = id;
        j.em_cascata = static_cast<int>(abertas_.size());
        j.fechar.ligar([this, id] { fechar(id); });
        abertas_.emplace(id, &j);
    }
    aberta(id)->para_frente();
    render(id);
}

void JanelasHud::fechar(const std::string& id) {
    if (Janela* j = aberta(id)) {
        som().efeito("ui_close");
        abertas_.erase(id);
        j->liberar();
    }
    fechou.emitir(id);
}

void JanelasHud::alternar(const std::string& id) { aberta(id) ? fechar(id) : abrir(id); }

bool JanelasHud::fechar_da_frente() {
    const auto todos = copia_dos_filhos();
    for (auto n = todos.rbegin(); n != todos.rend(); ++n)
        if (aberta((*n)->nome)) return fechar(std::string((*n)->nome)), true;
    return false;
}

void JanelasHud::render(const std::string& id) {
    velhas_.erase(id);
    Janela* j = aberta(id);
    if (!j) return;
    j->limpar();
    construtor (*tipo(id))(*this, *j->corpo);
}

void JanelasHud::atualizar() {
    for (const Tipo& t : tipos())
        if (t.da_ficha && aberta(t.id)) velhas_.emplace(t.id);
}

// Once a frame, however often the record changed in it, and never under the player's hand: what is pressed
// must still be there when the button lifts.
void JanelasHud::ao_quadro(double) {
    if (velhas_.empty()) return;
    const Visual* seguro = palco().segurando();
    for (const std::string& id : std::set(velhas_)) {
        const Janela* j = aberta(id);
        if (!j || !seguro || !seguro->esta_em(*j)) render(id);
    }
}

// Whatever is pressed in a window, the window comes to the front.
void JanelasHud::ao_evento_cru(Evento& e) {
    if (!e.clicou() && !(e.tipo == Evento::Tipo::Toque && e.baixo)) return;
    for (No* n = palco().sob(e.pos); n && n != this; n = n->pai())
        if (n->pai() == this) return n->para_frente();
}

void JanelasHud::ao_mudar_tamanho() {
    for (const auto& [id, j] : abertas_) j->ajustar();
}
