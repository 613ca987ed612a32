/*
 * Lets the player look through classes, paths and skills, takes a name and asks the server for the
 * hero. The choices live in entrada.novo and not in the widgets: a press writes there and calls
 * refazer, and montar reads them back. montar first settles classe_ and caminhos_, on which the
 * rest relies, then picks one of three layouts that arrange the same pieces. Path and skill only
 * steer what is shown; the request carries name, class and side.
 */
#include "cliente/entrada/pagina_criacao.h"

#include <algorithm>

#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr Vec2 DESENHO(1280, 720);
constexpr double CHAO = 412;
constexpr size_t HABILIDADES = 5, DESCRICAO = 96;
constexpr std::string_view SEM_CLASSE = "mage";

Valor iniciante() { return dados().obter("classes")["iniciante"]; }
int nivel_da_escolha() { return static_cast<int>(JS::nz(iniciante()["nivelEscolha"], 20).real()); }
int do_nome(const char* chave, double padrao) {
    return static_cast<int>(JS::ou(dados().obter("servidor")["personagem"][chave], padrao));
}

// A class without the flag counts as offered, while one without "inicial" does not count as a
// starting class.
bool oferecida(const Valor& c) { return c["habilitada"].logico(true); }
bool inicial(const Valor& c) { return c["inicial"].logico(); }

std::string papel(const Valor& c) {
    const std::string curto = Estilo::role_curto(c["id"].vista());
    return curto.empty() && inicial(c) ? "Classe inicial" : curto;
}

// "Mago do gelo: controla e congela" is about the path "controla e congela".
std::string papel_do_caminho(const Valor& c) {
    const std::string papel = c["specializations"][0]["role"].texto();
    const size_t de = papel.find(": ");
    if (de == std::string::npos) return papel;
    // Takes the part between the first and second ": ", so "A: b: c" gives "b". Without a second
    // one the length comes out huge and substr stops at the end of the text.
    return papel.substr(de + 2, papel.find(": ", de + 2) - de - 2);
}

// Without room around it, and single spaces inside.
std::string nome_limpo(std::string_view t) {
    // "  Ana   Luz " becomes "Ana Luz": a space is taken only after another sign, which leaves at
    // most one at the end for the last loop to remove. Tabs and other blanks are kept.
    std::string nome;
    for (const char c : t)
        if (c != ' ' || (!nome.empty() && nome.back() != ' ')) nome += c;
    while (!nome.empty() && nome.back() == ' ') nome.pop_back();
    return nome;
}

}  // namespace

std::vector<Valor> PaginaCriacao::classes() {
    const Valor todas = dados().obter("classes")["classes"], regra = iniciante();
    const auto tabela = todas.elementos();
    // The limit to starting classes holds only if at least one of them is offered; otherwise the
    // list would come out empty and nobody could choose.
    const bool so_iniciais =
        regra["ligado"].logico(true) && regra["criarSoIniciais"].logico() &&
        std::ranges::any_of(tabela, [](const Valor& c) { return inicial(c) && oferecida(c); });
    // A vector of pairs instead of a map, so families keep the order in which they first appear.
    // Classes of the families A, B, A come out as A, A, B. A class without a family goes by its
    // own name.
    std::vector<std::pair<std::string, std::vector<Valor>>> familias;
    for (const Valor& c : tabela) {
        if (!oferecida(c) || (so_iniciais && !inicial(c))) continue;
        const std::string familia = JS::nz(c["familia"], c["name"]).texto();
        auto f = std::ranges::find(familias, familia, &std::pair<std::string, std::vector<Valor>>::first);
        // Inserting may move the whole vector, so f is taken anew from the result before it is
        // used.
        if (f == familias.end()) f = familias.insert(f, {familia, {}});
        f->second.push_back(c);
    }
    std::vector<Valor> lista;
    for (const auto& [nome, dela] : familias) lista.insert(lista.end(), dela.begin(), dela.end());
    return lista;
}

void PaginaCriacao::montar() {
    const auto todas = classes();
    TelaEntrada::Novo& novo = entrada.novo;
    classe_ = RegrasClasses::cls(novo.classe);
    // The stored class may be unset or unknown; then the first one offered is taken, and the fixed
    // one only when none is.
    if (classe_.nulo()) classe_ = todas.empty() ? RegrasClasses::cls(SEM_CLASSE) : todas[0];
    novo.classe = JS::ou(classe_["id"], SEM_CLASSE);
    // montar runs again after each choice, so the paths of the class before have to go.
    caminhos_.clear();
    for (const Valor& id : classe_["subclasses"].elementos())
        if (const Valor c = RegrasClasses::cls(id.vista()); !c.nulo()) caminhos_.push_back(c);
    // A class without paths stands in as its own, so the list has at least one entry. The
    // subtraction below and the lookup in habilidades rely on that.
    if (caminhos_.empty()) caminhos_.push_back(classe_);
    // Brings an index from another class back into range: 2 becomes 1 where there are two paths.
    novo.caminho = std::min(novo.caminho, caminhos_.size() - 1);

    escurecer(0.7);
    em_pe() ? montar_em_pe() : deitada() ? montar_deitado() : montar_largo();
}

// The wide layout uses fixed places in a drawing of 1280 by 720, with 28 units free at both sides:
// the right column ends at 814 + 438 = 1252.
void PaginaCriacao::montar_largo() {
    auto& e = estagio(DESENHO);
    auto& cima = e.criar<Controle>();
    cima.por_lugar({28, 14, DESENHO.x - 56, 56});
    titulo(cima, 27);

    auto& esquerda = e.criar<Coluna>(8);
    esquerda.por_lugar({28, 88, 262, 0});
    fileira_de_classes(esquerda, false);
    auto& volta = e.criar<Coluna>();
    volta.por_lugar({28, DESENHO.y - 66, 170, 0});
    botao_de_volta(volta);

    // 552 is the middle of the card below (312 + 480 / 2), and the feet stand 48 units above its
    // upper edge.
    heroi(e, {552, CHAO - 48}, 8);
    auto& quem = e.criar<Coluna>();
    quem.por_lugar({312, CHAO, 480, 0});
    auto& sobre = Estilo::cartao(quem);
    quem_e(sobre, 28);
    caminhos(sobre);

    auto& direita = e.criar<Coluna>(6);
    direita.por_lugar({814, 88, 438, 0});
    habilidades(direita, false);
    Fundo quadro = tema().moldura;
    quadro.margem = {14, 10, 14, 14};
    // The panel begins at 720 - 252 = 468, which leaves 380 units below 88 for the skills. Five
    // rows of 64 with four gaps of 6 take 344 of them, besides the heading; raising HABILIDADES
    // would run into this panel.
    auto& fim = e.criar<Painel>(quadro);
    fim.por_lugar({814, DESENHO.y - 252, 438, 0});
    nome(fim.criar<Coluna>(6));
}

void PaginaCriacao::montar_em_pe() {
    auto& e = estagio_em_pe();
    auto& c = e.criar<Coluna>(8);
    c.cobrir({14, 12});
    titulo(c, 14);
    fileira_de_classes(c, true);
    auto& figura = c.criar<Controle>();
    figura.por_minimo({0, 154});
    heroi(figura, {206, 134}, 4);
    auto& sobre = Estilo::cartao(c);
    // cartao gives back the inner column, so it is the parent that has to be told to take the
    // height left over.
    static_cast<Controle&>(*sobre.pai()).crescer(0, 1);
    quem_e(sobre, 22);
    caminhos(sobre);
    // Only the skills scroll; the name and its button stay outside, in sight however long the list
    // is.
    auto& rolagem = sobre.criar<Rolagem>();
    rolagem.crescer(0, 1);
    habilidades(rolagem.criar<Coluna>(6), true);
    nome(sobre);
    botao_de_volta(c);
}

void PaginaCriacao::montar_deitado() {
    auto& tudo = estagio_deitado();
    auto& cima = tudo.criar<Linha>(12);
    auto& t = cima.criar<Controle>();
    t.crescer();
    t.por_minimo({0, 44});
    titulo(t, 17);
    botao_de_volta(cima);

    auto& meio = tudo.criar<Linha>(12);
    meio.crescer(0, 1);
    // Column widths are shares of the window as it is now: at 800 points the classes get 136, the
    // hero 240, and the skills what remains.
    const double janela = palco().tamanho().x;
    const auto coluna = [&](double parte) -> Coluna& {
        auto& rolagem = meio.criar<Rolagem>();
        rolagem.por_minimo({janela * parte, 0});
        return rolagem.criar<Coluna>(6);
    };
    fileira_de_classes(coluna(0.17), true);

    auto& lugar = coluna(0.3);
    auto& figura = lugar.criar<Controle>();
    figura.por_minimo({0, 96});
    // 0.15 is half of the column's share of 0.3, which puts the hero in its middle.
    heroi(figura, {janela * 0.15, 86}, 2.5);
    Fundo quadro = tema().moldura;
    quadro.margem = {10, 6, 10, 10};
    auto& quem = lugar.criar<Painel>(quadro).criar<Coluna>(4);
    quem_e(quem, 18);
    caminhos(quem);

    auto& direita = meio.criar<Coluna>(6);
    direita.crescer();
    auto& rolagem = direita.criar<Rolagem>();
    rolagem.crescer(0, 1);
    habilidades(rolagem.criar<Coluna>(6), true);
    nome(direita);
}

void PaginaCriacao::heroi(No& em, Vec2 pes, double k) {
    // The stone comes first so that the hero is drawn over it. Its width follows the scale: 288 at
    // k = 8, 90 at 2.5.
    Estilo::pedestal(em, pes, k, 36 * k);
    Estilo::heroi(em, classe_["id"].vista(), pes, k);
}

void PaginaCriacao::titulo(No& em, double tam) {
    auto& l = em.criar<Linha>(10);
    l.cobrir();
    const Valor lados = TelaEntrada::lados();
    std::string texto = "NOVO PERSONAGEM";
    // The emblem and the side's name appear only if the world has sides and one has been chosen.
    if (!lados.nulo() && !entrada.lado.empty()) {
        const Valor& lado = lados[entrada.lado];
        l.criar<Figura>(Estilo::tex("entrada_emblema_" + entrada.lado + ".png"), Vec2(tam, tam) * 1.8)
            .encaixar(Encaixe::Centro, Encaixe::Centro);
        texto += frase(" — %s", utf8::maiusculas(JS::ou(lado["titulo"], lado["nome"]).texto()));
    }
    auto& t = Estilo::rot(l, texto, tam, TITULO, Estilo::cin(900, 1), Alinhar::Inicio, em_pe(), true);
    t.crescer();
    // The strip of steps needs the wide layout. Its colours are fixed, since this page is always
    // the second step: the first is done, the third still dull.
    if (em_pe() || deitada()) return;
    const auto passo = [&](const char* nome, Cor fundo, Cor letras) {
        auto& p = l.criar<Painel>(Fundo{.caixa = {.fundo = fundo}, .degrau = 2, .margem = {14, 5}});
        p.encaixar(Encaixe::Centro, Encaixe::Centro);
        Estilo::rot(p, nome, 13, letras, Estilo::nun(800));
    };
    passo("1 · LADO", "#3c6b2f", TEXTO);
    passo("2 · CLASSE", "#dd9b2b", "#3a1f08");
    passo("3 · NOME", ELEVADO, APAGADO);
}

void PaginaCriacao::fileira_de_classes(No& em, bool em_quadros) {
    const auto todas = classes();
    if (!em_quadros) {
        // More than six classes go into a scrolling list held to 540 units. Starting at 88 it ends
        // at 628, above the back button at 654.
        const bool muitas = todas.size() > 6;
        Controle* onde = static_cast<Controle*>(em.visual());
        if (muitas) {
            auto& rolagem = em.criar<Rolagem>();
            rolagem.ate(540);
            onde = &rolagem.criar<Coluna>(8);
        }
        // Each handler holds its own Valor, because todas ends with this call while the buttons
        // live on.
        for (const Valor& c : todas)
            Estilo::linha(*onde,
                          {.icone = Estilo::icone_classe(c["id"].vista()),
                           .nome = c["name"].texto(),
                           .sub = papel(c),
                           .ligado = c["id"] == classe_["id"],
                           .tam_ico = 42,
                           .altura = muitas ? 56.0 : 58.0},
                          [this, c] { escolher(c); });
        return;
    }
    auto& fila = em.criar<Grade>(deitada() ? 1 : 5, 6);
    for (const Valor& c : todas) {
        auto& b = Estilo::quadro(fila, Estilo::icone_classe(c["id"].vista()), c["name"].texto(),
                                 c["id"] == classe_["id"], [this, c] { escolher(c); });
        b.crescer();
    }
}

void PaginaCriacao::escolher(const Valor& classe) {
    entrada.novo.classe = classe["id"].texto();
    // Both indices count within the old class, so they start again at the first path and first
    // skill.
    entrada.novo.caminho = entrada.novo.habilidade = 0;
    refazer();
}

void PaginaCriacao::quem_e(No& em, double tam) {
    Estilo::rot(em, utf8::maiusculas(classe_["name"].texto()), tam, TITULO, Estilo::cin(900, 2),
                Alinhar::Centro, false, true);
    std::string sobre = papel(classe_);
    if (!classe_["subclasses"].vazio())
        sobre += frase(" · escolhe o caminho no nível %d", nivel_da_escolha());
    Estilo::rot(em, sobre, 14, TEXTO, Estilo::nun(700), Alinhar::Centro, true, true);
}

void PaginaCriacao::caminhos(Coluna& em) {
    // Here caminhos_ holds just the class itself, which is no choice to offer.
    if (classe_["subclasses"].vazio()) return;
    Estilo::rot(em, frase("CAMINHOS · ESCOLHA NO NÍVEL %d", nivel_da_escolha()), 12, OURO, Estilo::nun(900),
                Alinhar::Centro, deitada(), true);
    auto& fila = deitada() ? static_cast<Controle&>(em.criar<Coluna>(6)) : em.criar<Linha>(10);
    for (size_t i = 0; i < caminhos_.size(); ++i) {
        const Valor& c = caminhos_[i];
        Estilo::linha(fila,
                      {.icone = Estilo::icone_classe(c["id"].vista()),
                       .nome = c["name"].texto(),
                       .sub = papel_do_caminho(c),
                       .ligado = i == entrada.novo.caminho,
                       .cor_on = CIANO,
                       .tam_ico = 34},
                      [this, i] {
                          // The skill index belongs to the list of the path before, so it goes
                          // back to the first.
                          entrada.novo.caminho = i, entrada.novo.habilidade = 0;
                          refazer();
                      })
            .crescer();
    }
}

// What he learns on that path, as he will learn it: what his first class teaches too comes at its level.
std::vector<std::pair<double, Valor>> PaginaCriacao::por_nivel(const Valor& caminho) const {
    std::vector<std::pair<double, Valor>> r;
    const Valor& cedo = classe_["specializations"][0]["skills"];
    for (const Valor& h : caminho["specializations"][0]["skills"].elementos()) {
        // A skill that the first class teaches too takes its level from there: listed at 20 on the
        // path but at 4 in the first class, it counts as 4. If the class is its own path, each
        // skill finds itself and nothing changes.
        const auto ja = std::ranges::find_if(
            cedo.elementos(), [&](const Valor& c) { return c["id"].vista() == h["id"].vista(); });
        r.emplace_back(JS::ou((ja == cedo.elementos().end() ? h : *ja)["unlockLevel"], 1.0), h);
    }
    // Stable, so skills of the same level keep the order of the table. The cut comes after the
    // sorting, so the earliest ones remain and not the first ones listed.
    std::ranges::stable_sort(r, {}, &std::pair<double, Valor>::first);
    r.resize(std::min(r.size(), HABILIDADES));
    return r;
}

void PaginaCriacao::habilidades(Coluna& em, bool curtas) {
    const Valor& caminho = caminhos_[entrada.novo.caminho];
    Estilo::rot(em, frase("HABILIDADES · %s", utf8::maiusculas(caminho["name"].texto())), 12, OURO,
                Estilo::nun(900), Alinhar::Inicio, false, true);
    const auto mostradas = por_nivel(caminho);
    // A reference, so the corrected index is stored in entrada.novo as well and not just used for
    // this drawing.
    size_t& qual = entrada.novo.habilidade;
    qual = std::min(qual, mostradas.empty() ? 0 : mostradas.size() - 1);
    for (size_t i = 0; i < mostradas.size(); ++i) {
        const auto& [nivel, h] = mostradas[i];
        // In the short form only the chosen skill is opened with its description; pressing another
        // one rebuilds the page with that one open.
        const bool inteira = !curtas || i == qual;
        Estilo::habilidade(em,
                           {.icone = kit::tex("assets/icones_v3/habilidades/" + h["icon"].texto() + ".png"),
                            .nome = h["name"].texto(),
                            .sub = inteira ? Estilo::limpa_desc(h["description"].texto(), DESCRICAO) : "",
                            .ligado = i == qual,
                            .tam_ico = inteira ? 40.0 : 32.0,
                            .altura = inteira ? 64.0 : 46.0},
                           h["type"].texto(), frase("Nv %d", nivel), [this, i] {
                               entrada.novo.habilidade = i;
                               refazer();
                           });
    }
}

void PaginaCriacao::nome(No& em) {
    linha_de_erro(em);
    auto& campo = Estilo::campo(em, "", false, do_nome("nomeMax", 16), "Nome do personagem");
    nome_ = campo.edit;
    nome_->por_texto(entrada.novo.nome);
    // Written back at each change, because choosing a class, path or skill rebuilds the field and
    // would otherwise lose the name.
    nome_->mudou.ligar(vida(), [this](const std::string& t) { entrada.novo.nome = t; });
    nome_->enviou.ligar(vida(), [this](const std::string&) { criar_heroi(); });
    Estilo::btn_ouro(
        em, "CRIAR PERSONAGEM", [this] { criar_heroi(); }, 17);
}

// The way back depends on whether this is the first hero. With sides it leads to the choice of
// side, though the label says so only when na_conta_ is 0; without sides it leaves the account. In
// all other cases it returns to the list of heroes.
void PaginaCriacao::botao_de_volta(No& em) {
    const bool com_lados = !TelaEntrada::lados().nulo();
    const char* texto = "Voltar";
    std::function<void()> acao = [this] { iniciar(entrada.personagens()); };
    if (com_lados && primeiro_) {
        if (na_conta_ == 0) texto = "Trocar de lado";
        acao = [this] { entrada.trocar_de_lado(); };
    } else if (primeiro_) {
        texto = "Sair da conta";
        acao = [this] { entrada.iniciar(entrada.querer_sair()); };
    }
    Estilo::btn_contorno(em, texto, acao);
}

void PaginaCriacao::criar_heroi() {
    if (ocupada()) return;
    // Cleaned before it is counted, so spaces do not help to reach the minimum: " A  " is one
    // letter. The count is of characters, which makes "Zoé" three and not four.
    const std::string nome = nome_limpo(nome_->texto());
    const int minimo = do_nome("nomeMin", 3);
    if (utf8::contar(nome) < static_cast<size_t>(minimo))
        return erro(frase("O nome precisa de pelo menos %d letras.", minimo), nome_);
    iniciar(pedir(nome));
}

Tarefa<void> PaginaCriacao::pedir(std::string nome) {
    ocupado(true);
    // The connection may have been closed while the player was choosing, so it is renewed before
    // the request.
    co_await entrada.religar();
    // Without a chosen side an empty value is sent, not an empty text.
    const Valor novo = dic({{"nome", nome},
                            {"classe", classe_["id"]},
                            {"faccao", entrada.lado.empty() ? Valor() : Valor(entrada.lado)}});
    const Valor r = co_await rede().pedir("pers:criar", novo);
    ocupado(false);
    // On an error the page stays with the name still in its field; otherwise the new hero goes
    // straight into the world by the id in the answer, without passing the list.
    if (r["erro"].eh_texto())
        erro(r["erro"].texto(), nome_);
    else
        entrada.entrar(r["personagem"]["id"].inteiro());
}
