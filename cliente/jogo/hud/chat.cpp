#include "cliente/jogo/hud/chat.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/hud/barra_xp.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/joystick.h"
#include "cliente/jogo/hud/recados.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/desenhos.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr std::pair<const char*, const char*> CHAT_ABAS[] = {
    {"geral", "Geral"},   {"local", "Local"},     {"global", "Global"}, {"grupo", "Grupo"},
    {"guilda", "Guilda"}, {"privado", "Privado"}, {"juri", "Júri"},     {"sistema", "Sistema"},
};

constexpr double ALCA_LARGURA = 84, ALCA_ALTURA = 46;
constexpr double MAIOR_NO_DEDO = 1.35;  // a phone shows the HUD smaller than letters bear
constexpr double MENOR_ALTURA = 150;
constexpr double AO_LADO_DO_HEROI = 44;
constexpr double SOSSEGA_S = 12, SOSSEGADO = 0.75;  // without news its tabs and field fade to that
constexpr double RECADO_S = 6, TRES_RECADOS = 118;
const Quatro MARGEM_DO_LOG(8, 6, 2, 6);
const Quatro MARGEM_DO_RECADO(10, 6);
constexpr double DO_PE = 18;  // room that the bar of experience takes at the lower edge

EstiloDeBotao::Ref estilo_da_aba(double letra) {
    const Quatro margem(7, 4, 7, 5);
    const Fundo apagada{.caixa = {.fundo = SLOT.com_alfa(0.72), .raio = Quatro(4, 4, 0, 0)},
                        .margem = margem};
    Fundo acesa = apagada;
    acesa.caixa.fundo = SLOT.com_alfa(0.9);
    acesa.pe = OURO, acesa.pe_altura = 2;
    return EstiloDeBotao::novo({.letra = {.fonte = Fontes::texto(700), .tamanho = letra, .cor = APAGADO, .sombra = BORDA},
                                .normal = apagada,
                                .aceso = acesa,
                                .cor_sobre = TEXTO,
                                .cor_aceso = OURO});
}

// The handle by which the chat is pulled up from the lower edge.
class Alca : public Botao {
  public:
    Alca() : Botao("", EstiloDeBotao::novo({})) { por_minimo({ALCA_LARGURA, ALCA_ALTURA}); }
    bool aberto = false;
    int novas = 0;  // words for him that he has not seen
    std::string leitura() const override { return aberto ? "Esconder o chat" : "Mostrar o chat"; }
    void desenhar(Pintor& p) override {
        p.caixa(area(), {.fundo = FILL,
                         .borda = METAL_ESCURO,
                         .largura = Quatro(2, 2, 2, 0),
                         .raio = Quatro(8, 8, 0, 0)});
        const Vec2 meio(area().w / 2 - 21, area().h / 2 + 1);
        const double d = aberto ? -5 : 5;
        p.poligono({meio + Vec2(-8, d), meio + Vec2(0, -d), meio + Vec2(8, d)}, OURO);
        p.imagem(textura("assets/ui/menu/ICO_MENU_SOCIAL_v02.png"), Ret(area().w / 2 - 4, 5, 36, 36));
        if (novas > 0) numero_no_canto(p, area(), novas);
    }
};

// Six dots to take hold of.
class Pega : public Controle {
  public:
    Pega() {
        por_minimo({22, 26});
        seta = Palco::Seta::Mover;
        por_dica("Segure e arraste para mover o chat (destrave o cadeado antes)");
    }
    void desenhar(Pintor& p) override {
        for (int i = 0; i < 6; ++i) p.ret({6.0 + i % 2 * 6, 5.0 + i / 2 * 6, 4, 4}, APAGADO);
    }
};

class Cadeado : public Botao {
  public:
    Cadeado() : Botao("", EstiloDeBotao::novo({})) {
        por_minimo({22, 26});
        por_dica("Travar ou destravar a posição do chat");
    }
    void desenhar(Pintor& p) override {
        desenhar_cadeado(p, area().meio(), 1, aceso(), sobre() ? TEXTO : aceso() ? OURO : APAGADO);
    }
};

// The chat is a window to look through: a monster behind its tabs is what the player meant.
bool bate_atras(Jogo& jogo) {
    const Alvo m = jogo.guia ? jogo.monstros->no_ponto(palco().para_mundo(palco().ponteiro())) : Alvo();
    if (m) jogo.combate->tocar_monstro(m);
    return static_cast<bool>(m);
}

}  // namespace

Chat::Chat(Hud& hud) : hud_(hud) {
    // The dark ground reaches only as high as there are lines.
    auto& coluna = criar<Coluna>(0, Alinhar::Fim);
    coluna.cobrir();
    caixa_ = &coluna;
    montar_abas(coluna);

    auto& painel =
        coluna.criar<Painel>(Fundo{.caixa = {.fundo = SLOT.com_alfa(0.72)}, .margem = MARGEM_DO_LOG});
    rolagem_ = &painel.criar<Rolagem>();
    rolagem_->seguir_fim(true);
    log_ = &rolagem_->criar<Coluna>(2);

    montar_entrada(coluna);
    if (hud.toque) montar_alca();
    abrir_aba("geral");
    coluna.mostrar(!hud.toque);
}

void Chat::montar_abas(Controle& em) {
    // One row, whatever the width: what does not fit is scrolled to.
    auto& rola = em.criar<Rolagem>(Rolagem::Sentido::Horizontal);
    rola.mostrar_barras(false);
    fila_ = &rola;
    auto& fila = rola.criar<Linha>(2);
    const auto estilo = estilo_da_aba(hud_.toque ? 15 : 12);
    for (const auto& [id, nome] : CHAT_ABAS) {
        abas_[id] = &fila.criar<Botao>(nome, estilo, [this, id = std::string(id)] {
            if (!bate_atras(hud_.jogo)) abrir_aba(id);
        });
    }
}

void Chat::montar_entrada(Controle& em) {
    auto& fundo = em.criar<Painel>(Fundo{.caixa = {.fundo = SLOT.com_alfa(0.72)}, .margem = {4, 0, 4, 4}});
    entrada_ = &fundo;
    auto& linha = fundo.criar<Linha>(4);
    campo_ = &campo_win(linha);
    campo_->por_maximo(200);
    campo_->crescer();
    campo_->enviou.ligar([this](const std::string& t) { enviar(t); });
    if (hud_.toque) {
        botao(linha, "Enviar", [this] { enviar(campo_->texto()); });
        return;
    }
    linha.criar<Pega>().escutar([this](Evento& e) { arrastar(e); });
    montar_trava(linha);
}

void Chat::montar_trava(Controle& em) {
    trava_ = &em.criar<Cadeado>();
    trava_->acender(JS::v(config().s["chatTrava"]));
    trava_->apertou.ligar([this] {
        const bool travado = !JS::v(config().s["chatTrava"]);
        config().mudar("chatTrava", travado);
        trava_->acender(travado);
        hud_.jogo.dizer(travado ? "Chat travado nesta posição."
                                : "Chat destravado: arraste pelo ⠿ para mover.");
    });
}

void Chat::montar_alca() {
    recados_ = &criar<Recados>();
    auto& alca = criar<Alca>();
    alca_ = &alca;
    alca.apertou.ligar([this, &alca] {
        alca.aberto = !alca.aberto;
        alca.novas = 0;
        recados_->tirar();
        caixa_->mostrar(alca.aberto);
        hud_.ajustar();
    });
}

// --- moving it ---

void Chat::arrastar(Evento& e) {
    if (e.clicou()) {
        e.consumir();
        if (JS::v(config().s["chatTrava"]))
            return hud_.jogo.negar("Chat travado: {clique|toque} no cadeado para destravar.");
        arraste_ = Arraste{e.pos, posicao};
    } else if (arraste_ && (e.tipo == Evento::Tipo::Movimento || e.soltou())) {
        const bool fim = e.soltou();
        const Vec2 onde =
            fim ? posicao : arraste_->canto + (e.pos - arraste_->aperto) / std::max(0.01, hud_.escala_hud());
        config().s.por("chatX", std::round(onde.x));
        config().s.por("chatY", std::round(onde.y));
        if (fim) {
            arraste_.reset();
            config().salvar();
        } else {
            hud_.ajustar();
        }
    }
}

void Chat::posicionar(Vec2 tela) {
    const Valor& s = config().s;
    if (hud_.toque) return no_toque(tela);
    Vec2 t(std::round(330 * JS::ou(s["chatW"], 1.3)), std::round(132 * JS::ou(s["chatH"], 1.4) + 70));
    Vec2 canto(12, tela.y - DO_PE - t.y);
    // A large interface makes it reach up to the hero, who stands in the middle.
    if (canto.y < tela.y / 2) t.x = std::min(t.x, std::round(tela.x / 2 - AO_LADO_DO_HEROI - canto.x));
    if (JS::finito(s["chatX"]) && JS::finito(s["chatY"])) canto = {s["chatX"].real(), s["chatY"].real()};
    // Whole, wherever he has put it: its handle lies in the lower right corner.
    const Vec2 cabe(tela.x, tela.y - DO_PE);
    t = {std::min(t.x, cabe.x), std::min(t.y, cabe.y)};
    canto = {std::clamp(canto.x, 0.0, cabe.x - t.x), std::clamp(canto.y, 0.0, cabe.y - t.y)};
    inteiro_ = {canto, t};
    por_lugar(inteiro_);
}

void Chat::no_toque(Vec2 tela) {
    const bool aberto = caixa_->mostrado(), em_pe = tela.y > tela.x;
    // On one that lies it ends before the buttons of the right thumb.
    const double largura = em_pe ? tela.x - 24 : std::min(0.46 * tela.x, tela.x - 2 * 404);
    const Vec2 t(std::clamp(largura, 300.0, 700.0), em_pe ? 390 : 290);
    // In portrait the thumbs need the whole lower edge: the chat stays above them.
    const double pe = tela.y - BarraXp::altura() - (em_pe && aberto ? 330 : 0);
    const double altura = (aberto ? t.y : 0) + ALCA_ALTURA;
    Vec2 alca((tela.x - ALCA_LARGURA) / 2, pe - altura);
    if (em_pe) alca = aberto ? Vec2((tela.x + t.x) / 2 - ALCA_LARGURA, alca.y) : canto_da_alca(tela);
    por_lugar({std::round((tela.x - t.x) / 2), alca.y, t.x, altura});
    caixa_->escala = {MAIOR_NO_DEDO, MAIOR_NO_DEDO};
    caixa_->por_lugar({{0, ALCA_ALTURA}, t / MAIOR_NO_DEDO});
    recado_larga_ = em_pe ? tela.x - 24 : t.x;
    recado_pe_ =
        Vec2(tela.x / 2, em_pe ? tela.y - BarraXp::altura() - 330 : pe - ALCA_ALTURA - 6) - posicao;
    alca_->por_lugar({std::round(alca.x) - posicao.x, 0, ALCA_LARGURA, ALCA_ALTURA});
    por_recados();
}

// Between the thumbs of a phone that stands, or above the left one when they leave no gap.
Vec2 Chat::canto_da_alca(Vec2 tela) const {
    constexpr double BEIRA = 12, PASSO = 4;
    const double no_pe = tela.y - BarraXp::altura() - ALCA_ALTURA,
                 sobre_o_joy = tela.y - 36 - hud_.joy->tamanho().y - ALCA_ALTURA - PASSO;
    for (const double y : {no_pe, sobre_o_joy}) {
        const auto livre = [&](double x) { return !hud_.trava->ocupa({x, y, ALCA_LARGURA, ALCA_ALTURA}); };
        const double fim = tela.x - BEIRA - ALCA_LARGURA;
        double de = BEIRA;
        while (de <= fim && !livre(de)) de += PASSO;
        double ate = de;
        while (ate + PASSO <= fim && livre(ate + PASSO)) ate += PASSO;
        if (de <= fim) return {(de + ate) / 2, y};
    }
    return {BEIRA, sobre_o_joy};
}

double Chat::alto_da_alca() const {
    const Vec2 tela = hud_.tela();
    return alca_ && tela.x > tela.y ? ALCA_ALTURA + BarraXp::altura() : 0;
}

void Chat::ceder(double ate_y) {
    if (JS::finito(config().s["chatX"]) && JS::finito(config().s["chatY"])) return;
    const double y = std::clamp(ate_y, inteiro_.y, std::max(inteiro_.y, inteiro_.baixo() - MENOR_ALTURA));
    if (y != posicao.y) por_lugar({inteiro_.x, y, inteiro_.w, inteiro_.baixo() - y});
}

void Chat::ao_quadro(double dt) {
    const double largura = caixa_->tamanho().x;
    // What it was given: the box itself never gets smaller than a full log.
    const double alto = hud_.toque ? caixa_->tamanho().y : tamanho().y;
    const double cabe =
        alto - fila_->altura_minima(largura) - entrada_->altura_minima(largura) - MARGEM_DO_LOG.altura();
    if (cabe > 0 && std::exchange(cabem_, cabe) != cabe) rolagem_->ate(cabe);
    // The dark ground begins where its lines do, and the handle stands on it.
    if (alca_ && caixa_->mostrado())
        alca_->posicao.y = caixa_->posicao.y + fila_->posicao.y * MAIOR_NO_DEDO - ALCA_ALTURA;
    mostrar_dica();
    // Nothing new for a while: the world shows through. What was said stays legible, on snow too.
    const Vec2 mao = palco().ponteiro();
    const Visual* sob = transforma_global().caixa(area()).contem(mao) ? palco().sob(mao) : nullptr;
    const bool usado = escrevendo() || (sob && sob->esta_em(*this));
    sem_novas_ = usado ? 0 : sem_novas_ + dt;
    const double quer = sem_novas_ > SOSSEGA_S ? SOSSEGADO : 1;
    fila_->opacidade += std::clamp(quer - fila_->opacidade, -dt, 4 * dt);
    entrada_->opacidade = fila_->opacidade;
    caixa_->opacidade = 0.8 + 0.2 * fila_->opacidade;
}

// --- talking ---

// Asked for each frame: which key writes depends on what he plays with.
void Chat::mostrar_dica() { campo_->por_vazio(sem_teclas(fala.dica(aba_))); }

void Chat::abrir_aba(const std::string& aba) {
    aba_ = aba;
    mostrar_dica();
    for (const auto& [id, b] : abas_) b->acender(id == aba);
    desenhar_linhas();
}

void Chat::escrever() {
    if (dobrado()) alca_->apertar();
    campo_->focar();
}

bool Chat::escrevendo() const { return campo_->focado(); }
bool Chat::dobrado() const { return alca_ && !caixa_->mostrado(); }

void Chat::enviar(const std::string& texto) {
    mandar(texto, aba_);  // before the field is emptied: it may be the field's own text
    campo_->por_texto("");
    palco().focar(nullptr);
    mostrar_dica();
}

void Chat::mandar(const std::string& texto, const std::string& aba) {
    const Fala::Envio e = fala.ler(texto, aba, hud_.social->nomes());
    if (!e.aviso.empty()) return hud_.jogo.dizer(e.aviso);
    if (e.texto.empty()) return;
    if (hud_.jogo.crime && hud_.jogo.crime->bloqueia_chat(e.canal)) return;
    if (!rede().conectado()) return hud_.jogo.negar("Sem conexão com o servidor.");
    const Valor dados = dic({{"canal", e.canal}, {"texto", e.texto}});
    if (!e.para.empty()) dados.por("para", e.para), dados.por("talvez", e.talvez);
    iniciar(pedir(dados));
}

Tarefa<void> Chat::pedir(Valor dados) {
    const Valor r = co_await rede().pedir("chat", dados);
    if (r["erro"].eh_texto()) hud_.jogo.negar(r["erro"].texto());
}

// --- the log ---

void Chat::dizer(LinhaDoChat l) {
    if (!l.so_log) sem_novas_ = 0;
    if (dobrado()) chamar(l);
    juntar(l);
    if (l.canal == "privado") (l.eu ? fala.privado : fala.respondo) = l.eu ? l.para : l.nome;
    if (fala.privado.empty()) fala.privado = fala.respondo;
    linhas_.push_back(std::move(l));
    const bool cabe = cabe_na_aba(linhas_.back());
    if (cabe) mostrar_linha(linhas_.back());
    if (linhas_.size() <= LINHAS) return;
    if (cabe_na_aba(linhas_.front())) log_->filhos().front()->liberar();
    linhas_.pop_front();
}

// What is said again stands once, and last. Of the game's own lines that holds until somebody speaks: whoever presses
// in vain, or fights a boss that threatens, still reads what his friends say.
void Chat::juntar(LinhaDoChat& l) {
    const auto antes = std::find_if(linhas_.rbegin(), linhas_.rend(), [&l](const LinhaDoChat& o) {
        return o.repete(l) || o.canal != "sistema" || l.canal != "sistema";
    });
    if (antes == linhas_.rend() || !antes->repete(l)) return;
    l.vezes = antes->vezes + 1;
    const auto cabe = [this](const LinhaDoChat& o) { return cabe_na_aba(o); };
    if (cabe(*antes)) log_->filhos().end()[-1 - std::count_if(linhas_.rbegin(), antes, cabe)]->liberar();
    linhas_.erase(std::next(antes).base());
}

void Chat::por_recados() {
    const double largura = std::min(recado_larga_, recados_->largura_minima()),
                 alto = recados_->altura_minima(largura);
    const double pe = std::min(recado_pe_.y, recado_ate_ - posicao.y);
    recados_->por_lugar({recado_pe_.x - largura / 2, pe - alto, largura, alto});
}

double Chat::palavras_sob(double x) const {
    if (recados_) return para_global({0, std::min(recado_pe_.y, recado_ate_ - posicao.y) - TRES_RECADOS}).y;
    const Ret aqui = transforma_global().caixa(area());
    const bool nele = x > aqui.x - AO_LADO_DO_HEROI && x < aqui.direita() + AO_LADO_DO_HEROI;
    return nele ? aqui.y : palco().tamanho().y;
}

void Chat::recado_sobre(double y) {
    if (std::exchange(recado_ate_, y) != y) por_recados();
}

void Chat::desdizer(const std::string& texto) {
    if (recados_) recados_->desdizer(texto);
}

// What the game says is shown, but nobody has to read it later.
void Chat::chamar(const LinhaDoChat& l) {
    const bool dele = l.chama || (!l.eu && (l.canal == "privado" || l.canal == "grupo"));
    const bool do_jogo = l.canal == "sistema" && !l.so_log;
    if (!dele && !(do_jogo && hud_.jogo.em_batalha())) return;  // else it is said across the screen
    if (dele) ++static_cast<Alca*>(alca_)->novas, som().evento("chamado");
    auto& painel =
        recados_->novo({.caixa = {.fundo = SLOT.com_alfa(0.85)}, .degrau = 2, .margem = MARGEM_DO_RECADO},
                       l.nome + l.texto, l.erro, RECADO_S);
    auto& texto = texto_rico(painel, Fala::escrita(l), 17);
    texto.quebrar(false);
    const double inteira = texto.largura_minima();
    texto.quebrar();
    texto.por_minimo({std::min(inteira, recado_larga_ - MARGEM_DO_RECADO.largura()), 0});
    por_recados();
}

void Chat::desenhar_linhas() {
    log_->liberar_filhos();
    for (const LinhaDoChat& l : linhas_)
        if (cabe_na_aba(l)) mostrar_linha(l);
}

void Chat::mostrar_linha(const LinhaDoChat& l) {
    auto& t = texto_rico(*log_, Fala::escrita(l), hud_.toque ? 16 : 13);
    Letra letra = t.letra();
    letra.sombra = BORDA;
    t.por_letra(letra);
}
