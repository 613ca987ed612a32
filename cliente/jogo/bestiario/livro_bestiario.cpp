// "Bestiário": a book, not a frame. Everything has its place on a drawing of 302 by 207 art pixels, shown a
// whole number of times as large. Who was never defeated is a shadow in it.
#include "cliente/jogo/bestiario/livro_bestiario.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/kit.h"
#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/bestiario/regras_bestiario.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

using Criatura = RegrasBestiario::Criatura;

constexpr Vec2 LIVRO{302, 207};
// Held upright, a phone shows the right page below the left one, and both are twice as large.
constexpr Vec2 EM_PE{127, 346}, FOLHA_ESQUERDA{36, 20}, FOLHA_DIREITA{160, 20}, EM_CIMA{8, 8},
    EMBAIXO{8, 178};
constexpr Cor TINTA = "#4a2230", VINHO = "#6b2a35", FOLHA = "#2f6b2a", AMBAR = "#b0661c", CLARA = "#fff3d6";
// One sheet of the compendium is two pages of 12 places, as the tables in vaga lay them out. Seven
// rows hold the names on the left and also the drops and milestones on the right.
constexpr size_t POR_FOLHA = 24, NA_LISTA = 7;
// The drop chances come from 3000 simulated kills, made 5 at a time between two looks at the
// clock.
constexpr int MORTES = 3000, POR_VEZ = 5;
constexpr double POR_QUADRO_MS = 2;

// The order matters: the arrow of the register adds one to this value and wraps after the third,
// and its hints are indexed by it.
enum class Lado : uint8_t { Ficha, Drops, Marcos };

// The page at which it lies open, and what was worked out for it.
struct Lembrado {
    std::string escolhida;
    bool registro = false;
    Lado lado = Lado::Ficha;
    size_t folha = 0;
    // Empty until a list page has been shown; then the page that holds the chosen monster is used.
    std::optional<size_t> lista;
    // Null until the server has answered; Livro::mortes falls back to the local count meanwhile.
    Valor mortes;  // {monster: how often}, as the server counts
    // Kept by name outside the book, so that a count once finished is not run again when the
    // window is rebuilt.
    std::map<std::string, RegrasBestiario::Achados> achados;
};

// How a page turns: pictures on a sheet, four in a row.
struct Virada {
    std::string_view folha;
    int quadros;
    double ms;
};
// The number of pictures times the milliseconds of each is the length of a turn: 540 ms for
// opening, 510 ms for a page.
constexpr Virada ABRIR{"LIVRO_ABRIR", 12, 45}, ADIANTE{"VIRAR_D", 15, 34}, ATRAS{"VIRAR_E", 15, 34};

Textura arte(std::string_view parte) {
    return textura(frase("assets/ui/bestiario/UI_BES_%s_v01.png", parte));
}

// Takes a part of one and uses more decimals the rarer it is: 0.25 is "25%", 0.0456 is "4,6%",
// 0.0034 is "0,34%", and below 0.001 it is "RARO". From 0.995 on it says "100%".
std::string chance(double c) {
    const auto com_virgula = [](double n, int casas) {
        const double escala = casas == 1 ? 10 : 100;
        // Rounding happens on the scaled whole number, before it is split at the comma, so a carry
        // reaches the part before it: 0.999 with two places becomes 100 and then "1,00". That
        // carry is the case in which the second zero has to be added.
        const auto inteiro = static_cast<int64_t>(std::llround(n * escala));
        std::string resto = std::to_string(inteiro % static_cast<int64_t>(escala));
        if (casas == 2 && resto.size() < 2) resto = "0" + resto;
        return frase("%s,%s%%", inteiro / static_cast<int64_t>(escala), resto);
    };
    if (c >= 0.995) return "100%";
    if (c >= 0.1) return frase("%s%%", JS::round(c * 100));
    return c >= 0.01 ? com_virgula(c * 100, 1) : c >= 0.001 ? com_virgula(c * 100, 2) : "RARO";
}

// Plays one turn and then frees itself. Livro holds it through a Ref and takes the empty Ref as
// the sign to write the page.
class Folhas : public Controle {
  public:
    static constexpr double LADO = 272;  // of one picture

    Folhas(const Virada& v, Textura folha) : v_(v), folha_(std::move(folha)) {}
    bool abrindo() const { return v_.folha == ABRIR.folha; }
    void ao_quadro(double dt) override {
        if ((ms_ += dt * 1000) >= v_.quadros * v_.ms) liberar();
    }
    void desenhar(Pintor& p) override {
        // The last picture is held if a draw comes after the time is up. At 200 ms a page of 34 ms
        // per picture is at picture 5, which lies in column 1 and row 1 of the sheet, at 272, 272.
        const int i = std::min(v_.quadros - 1, static_cast<int>(ms_ / v_.ms));
        p.imagem(folha_.regiao({i % 4 * LADO, std::floor(i / 4) * LADO, LADO, LADO}), area());
    }

  private:
    const Virada v_;
    Textura folha_;
    double ms_ = 0;
};

// The book keeps no page of its own: what is shown follows from Lembrado, and each change alters
// that state first and then has montar build all the controls anew. A turn sits between the two
// where there is a picture for it, with the page left empty until it ends.
class Livro : public Controle {
  public:
    Livro(JanelasHud& janelas, Lembrado& m, double k, bool em_pe)
        : janelas_(janelas), m_(m), todas_(RegrasBestiario::criaturas()), k_(k), em_pe_(em_pe) {
        ponteiro = Ponteiro::Para;
        por_minimo((em_pe ? EM_PE : LIVRO) * k);
        if (todas_.empty()) return;
        // The remembered name may be empty or no longer in the list. The first monster already
        // defeated takes its place, or else the first of all, so that qual always finds an entry.
        if (std::ranges::none_of(todas_, [&](const Criatura& c) { return c.nome == m_.escolhida; })) {
            const auto conhecida =
                std::ranges::find_if(todas_, [&](const Criatura& c) { return mortes(c) > 0; });
            m_.escolhida = (conhecida == todas_.end() ? todas_.front() : *conhecida).nome;
        }
        // Without an opening picture the page is written at once; otherwise ao_quadro writes it
        // when the turn is over.
        if (!virar(ABRIR)) montar();
    }

    void ao_entrar() override {
        if (rede().conectado()) iniciar(contar());
        // Another screen, another size.
        palco().redimensionou.ligar(vida(), [this] { depois(0, [this] { janelas_.render("bestiary"); }); });
    }

    void desenhar(Pintor& p) override {
        // While it opens, the sheet in the air shows the book itself, so no pages are drawn
        // beneath it.
        if (todas_.empty() || (folhas_ && folhas_->abrindo())) return;
        if (em_pe_)
            return p.imagem(arte(!m_.registro             ? "PE_COMP"
                                 : m_.lado == Lado::Ficha ? "PE_REG"
                                                          : "PE_REG2"),
                            area());
        p.imagem(arte(!m_.registro             ? "FUNDO_COMP"
                      : m_.lado == Lado::Ficha ? "FUNDO_REG"
                                               : "FUNDO_REG2"),
                 area());
        p.imagem(arte(m_.registro ? "FRENTE_REG" : "FRENTE_COMP"), area());
    }

    void ao_sair() override {
        // The turning sheet is a child of the window and not of the book, so it does not go with
        // the book's own children.
        if (folhas_) folhas_->liberar();
    }
    void ao_quadro(double) override {
        // virando_ still holds the state of the last frame here. Only the frame in which the sheet
        // has just gone sees true before and false now, so the page is written once per turn.
        if (std::exchange(virando_, static_cast<bool>(folhas_)) && !virando_) montar();
        procurar_achados();
    }

  private:
    // --- the drawing ---

    Ret em(double x, double y, double w, double h) const {
        // Places are given as on the lying book. Upright, what lies left of x = 160 moves by (-28,
        // -12) and the rest by (-152, +158), so that (204, 34) lands at (52, 192), before k_
        // enlarges it.
        Vec2 onde(x, y);
        if (em_pe_) onde += x < FOLHA_DIREITA.x ? EM_CIMA - FOLHA_ESQUERDA : EMBAIXO - FOLHA_DIREITA;
        return {onde.x * k_, onde.y * k_, w * k_, h * k_};
    }
    Letra letra(double tam, Cor cor) const {
        return {.fonte = Fontes::arquivo("Cinzel.ttf", 800), .tamanho = tam * k_, .cor = cor};
    }
    // Centred texts wrap within their place, all others are cut at its edge.
    Rotulo& escrito(const Ret& onde, std::string txt, double tam, Cor cor, Alinhar h = Alinhar::Centro) {
        auto& r = criar<Rotulo>(std::move(txt), letra(tam, cor));
        r.alinhar(h);
        if (h == Alinhar::Centro)
            r.quebrar();
        else
            r.cortar();
        r.por_minimo({1, 0});  // on a phone the places are narrower than a text likes to be
        r.por_lugar(onde);
        return r;
    }
    // A button without text or ground of its own that lights up under the pointer. It is laid over
    // pictures and texts already made, and returned so that the caller can switch it off or give
    // it words.
    Botao& area_de(const Ret& onde, std::string dica, std::function<void()> f) {
        auto& b = criar<Botao>(
            "",
            EstiloDeBotao::novo({.sobre = Fundo{.caixa = {.fundo = BRANCO.com_alfa(0.2), .raio = 2 * k_}}}),
            std::move(f));
        b.por_lugar(onde);
        b.por_dica(std::move(dica));
        b.seta = Palco::Seta::Mao;
        return b;
    }
    void palavra(const Ret& onde, const char* txt, std::function<void()> f) {
        auto& b = area_de(onde, "", std::move(f));
        b.mudar_estilo([this](EstiloDeBotao& e) { e.letra = letra(7, VINHO); });
        b.por_texto(txt);
    }
    // A missing texture draws nothing, so callers need not ask first. For an unknown monster the
    // dark tint leaves only its shape.
    void figura(const Ret& onde, const Textura& t, bool conhecida = true) {
        if (!t) return;
        auto& f = criar<Figura>(t, onde.tamanho());
        f.por_lugar(onde);
        if (!conhecida) f.como.cor = Cor(0.16, 0.1, 0.12, 0.75);
    }

    // --- turning pages ---

    // False: there is no picture of it. Else the page behind is written once it has turned.
    bool virar(const Virada& v) {
        // Upright there is no turning at all: the caller gets false and writes the page at once.
        if (em_pe_ || !arte(v.folha)) return false;
        liberar_filhos();
        // The old page is gone by now, but the book can still be closed while the sheet is in the
        // air.
        montar_fechar();
        // It turns over the whole window: pages in the air reach beyond the book.
        if (folhas_) folhas_->liberar();
        folhas_ = janelas_.aberta("bestiary")->criar<Folhas>(v, arte(v.folha));
        folhas_->por_lugar(em(19, -68, Folhas::LADO, Folhas::LADO));
        // Set here and not left to the next frame: an answer that reaches contar before then must
        // already see that a turn is under way.
        return virando_ = true;
    }
    void mudar(const Virada& v, const std::function<void()>& f) {
        // The state changes before virar frees the children, among them the button whose press led
        // here.
        f();
        if (!virar(v)) montar();
    }

    // Needs at least one monster, which each caller sees to: the page counts below take size() -
    // 1, and that would wrap round for an empty list. The close button is made last and so comes
    // after everything on the page.
    void montar() {
        liberar_filhos();
        m_.registro ? montar_registro() : montar_compendio();
        montar_fechar();
    }
    void montar_fechar() {
        auto& x = criar<Botao>(
            "✕",
            EstiloDeBotao::novo({.letra = letra(8, CLARA),
                                 .normal = {.caixa = {.fundo = VINHO, .borda = "#3a1420", .largura = k_}}}),
            [this] { janelas_.fechar("bestiary"); });
        x.por_lugar(em_pe_ ? Ret((EM_PE.x - 16) * k_, 0, 16 * k_, 16 * k_) : em(272, 12, 14, 12));
    }

    // --- what he knows ---

    Tarefa<void> contar() {
        const Valor r = co_await rede().pedir("bestiario:ver");
        // An answer without a table of kills leaves the earlier counts as they are.
        if (!r["kills"].eh_dic()) co_return;
        m_.mortes = r["kills"];
        // During a turn nothing is written here; ao_quadro does it at the end and finds the new
        // counts in place.
        if (!virando_ && !todas_.empty()) montar();
    }
    // The server's number wins for each monster that it names; the local count serves for the
    // others.
    double mortes(const Criatura& c) const {
        return m_.mortes.tem(c.nome) ? m_.mortes[c.nome].real() : estado().kills(c.nome);
    }
    // Gives the size of the list if the name is not found. The constructor and escolher only ever
    // leave names from todas_ in escolhida, so the index can be used directly.
    size_t qual() const {
        return static_cast<size_t>(std::ranges::find(todas_, m_.escolhida, &Criatura::nome) - todas_.begin());
    }

    static Textura da_familia(const char* molde, const Criatura& c) {
        return textura(preencher(molde, {c.familia}));
    }
    // The first picture of the monster itself, facing us.
    static Textura retrato(const Criatura& c) {
        // One picture is cut from the top left of the idle sheet. Its height is 32 if the data
        // give none, and its width equals the height unless they say otherwise.
        const LookDeMonstro look = MonstrosCliente::desenho(c.modelo, c.regiao);
        const Valor dele = Ator::dados_de(look.id);
        const double h = dele["frame"].real(32), w = dele["frameW"].real(h);
        return textura(dele["anims"]["idle"]["image"].vista()).regiao({0, 0, w, h});
    }
    void escolher(size_t i) {
        m_.escolhida = todas_[i].nome;
        // The list on the left follows the choice: monster 16 is on list page 2, counted from
        // zero.
        m_.lista = i / NA_LISTA;
    }

    // --- the compendium ---

    void montar_compendio() {
        // Sheets count from zero: 50 monsters give 49 / 24 = 2, which is three sheets. The
        // remembered sheet is held to that in case the list has become shorter.
        const size_t ultima = (todas_.size() - 1) / POR_FOLHA;
        m_.folha = std::min(m_.folha, ultima);
        escrito(em(52, 30, 94, 12), "COMPÊNDIO", 9, TINTA);
        palavra(em(204, 34, 58, 13), "REGISTRO ▸",
                [this] { mudar(ADIANTE, [this] { m_.registro = true, m_.lado = Lado::Ficha; }); });
        seta_de_folha(em(40, 99, 14, 20), "Folha anterior", ATRAS, m_.folha > 0, -1);
        seta_de_folha(em(256, 99, 14, 20), "Folha seguinte", ADIANTE, m_.folha < ultima, 1);
        const size_t de = m_.folha * POR_FOLHA;
        for (size_t i = de; i < std::min(de + POR_FOLHA, todas_.size()); ++i) vaga(i, i - de);
    }
    // A step of -1 becomes the largest size_t, and adding it wraps round to one less. That holds
    // only above sheet 0, which is why ha switches the button off at either end.
    void seta_de_folha(const Ret& onde, const char* dica, const Virada& v, bool ha, int passo) {
        area_de(onde, dica, [this, v, passo] {
            mudar(v, [this, passo] { m_.folha += static_cast<size_t>(passo); });
        }).por_ativo(ha);
    }
    void vaga(size_t i, size_t lugar) {
        // Places run three to a row, the first 12 on the left page and the rest on the right.
        // Place 17 takes column 17 / 12 * 3 + 17 % 3 = 5 and row 17 % 12 / 3 = 1, so it lies at
        // 229, 79.
        constexpr double COLUNAS[] = {53, 84, 115, 167, 198, 229}, LINHAS[] = {48, 79, 110, 141};
        const Criatura& c = todas_[i];
        const double x = COLUNAS[lugar / 12 * 3 + lugar % 3], y = LINHAS[lugar % 12 / 3];
        const bool conhece = mortes(c) > 0;
        if (c.nome == m_.escolhida)
            criar<Painel>(Fundo{.caixa = {.borda = CLARA, .largura = k_, .raio = 2 * k_}})
                .por_lugar(em(x, y, 28, 28));
        const Textura icone = da_familia("assets/ui/bestiario/icones/UI_BES_ICO_%s_v01.png", c);
        // A family without an icon shows the monster's own sprite instead.
        figura(em(x + 3, y + 3, 22, 22), icone ? icone : retrato(c), conhece);
        // The index can be kept for the press because todas_ never changes during the life of the
        // book.
        area_de(em(x, y, 28, 28), conhece ? frase("%s (Nv %s)", c.nome, c.nivel()) : "???", [this, i] {
            mudar(ADIANTE, [this, i] {
                escolher(i);
                m_.registro = true, m_.lado = Lado::Ficha;
            });
        });
    }

    // --- the register ---

    void montar_registro() {
        escrito(em(60, 30, 78, 12), "REGISTRO", 9, TINTA);
        palavra(em(46, 160, 74, 13), "◂ COMPÊNDIO",
                [this] { mudar(ATRAS, [this] { m_.registro = false, m_.lado = Lado::Ficha; }); });
        montar_lista();
        const Criatura& c = todas_[qual()];
        const std::string nome = mortes(c) > 0 ? utf8::maiusculas(c.nome) : "???";
        // Letters are counted, not bytes, so accents do not make a name look longer than it is.
        // Above 14 it is written smaller.
        escrito(em(174, 30, 88, 22), nome, utf8::contar(nome) > 14 ? 7 : 8, TINTA);
        figura(em(260, 103, 7, 11), arte("SETA_D"));
        constexpr const char* DICAS[] = {"Ver o que se acha nele", "Ver os marcos", "Ver a ficha"};
        // The hint names the side that the press leads to, not the one that is open: the card's
        // entry already speaks of the drops.
        area_de(em(256, 99, 14, 20), DICAS[static_cast<size_t>(m_.lado)], [this] {
            mudar(ADIANTE, [this] { m_.lado = static_cast<Lado>((static_cast<int>(m_.lado) + 1) % 3); });
        });
        if (m_.lado == Lado::Ficha) return montar_ficha(c);
        m_.lado == Lado::Drops ? montar_drops(c) : montar_marcos(c);
    }

    void montar_lista() {
        const size_t ultima = (todas_.size() - 1) / NA_LISTA;
        // The arrows may have moved the list away from the chosen monster, and that page is kept.
        // Without one it opens where the chosen monster stands.
        const size_t pagina = std::min(m_.lista.value_or(qual() / NA_LISTA), ultima);
        m_.lista = pagina;
        for (size_t i = 0; i < NA_LISTA && pagina * NA_LISTA + i < todas_.size(); ++i) {
            const size_t n = pagina * NA_LISTA + i;
            const Criatura& c = todas_[n];
            const Ret linha = em(58, 53 + 15 * static_cast<double>(i), 82, 12);
            const bool esta = c.nome == m_.escolhida;
            if (esta) figura(linha, arte("SEL"));
            escrito({linha.x + 4 * k_, linha.y, linha.w - 6 * k_, linha.h},
                    mortes(c) > 0 ? utf8::maiusculas(c.nome) : "???", 5.4, esta ? VINHO : TINTA,
                    Alinhar::Inicio);
            area_de(linha, "", [this, n] {
                // Picking from the list rewrites both pages without a turn and leaves lado alone,
                // so the drops of several monsters can be compared one after the other.
                escolher(n);
                montar();
            });
        }
        // With a single list page there is nothing to divide by, and the slider stays at the top.
        // On page 1 of 0 to 4 it stands at 55 + 88 * 0.25 = 77.
        const double parte = ultima ? static_cast<double>(pagina) / static_cast<double>(ultima) : 0;
        figura(em(50, std::round(55 + 88 * parte), 6, 12), arte("SLIDER"));
        const auto seta = [&](double x, const char* desenho, const char* dica, bool ha, size_t para) {
            auto& f = criar<Figura>(arte(desenho), em(0, 0, 7, 11).tamanho());
            f.por_lugar(em(x + 1, 160, 7, 11));
            f.opacidade = ha ? 1 : 0.3;
            area_de(em(x, 158, 10, 16), dica, [this, para] {
                m_.lista = para;
                montar();
            }).por_ativo(ha);
        };
        // On page 0 the number before it wraps round, but the button that holds it is off, so it
        // never reaches lista.
        seta(123, "SETA_E", "Anteriores", pagina > 0, pagina - 1);
        seta(134, "SETA_D", "Seguintes", pagina < ultima, pagina + 1);
    }

    void montar_ficha(const Criatura& c) {
        const double abates = mortes(c);
        const bool conhece = abates > 0;
        Textura t = da_familia("assets/ui/bestiario/monstros/UI_BES_MON_%s_v01.png", c);
        // The picture is looked for in three places: the drawing of the family, the portrait named
        // in the game data, and last the sprite from the map.
        if (!t) t = textura(dados().obter("game")["bestiario"]["retratos"][c.familia].vista());
        if (!t) t = retrato(c);
        if (t) {
            // It stands on the lower edge of its box.
            const double cabe = std::min(49.0 / t.largura(), 56.0 / t.altura());
            const Vec2 lado = Vec2(t.largura(), t.altura()) * cabe;
            figura(em(187.5 - lado.x / 2, 116 - lado.y, lado.x, lado.y), t, conhece);
        }
        montar_resumo(c, abates);
        const Valor s = RegrasBestiario::status(c);
        const double de = c.nivel(), ate = c.nivel_max();
        const std::pair<const char*, std::string> linhas[] = {
            {"VIDA", fmt(s["hp"].real())},
            {"DEFESA", fmt(s["def"].real())},
            {"ATAQUE", fmt(s["atq"].real())},
            {"NÍVEL", de == ate ? frase("%s", de) : frase("%s-%s", de, ate)}};
        constexpr double ALTURAS[] = {121, 135, 148, 161};
        for (size_t i = 0; i < 4; ++i) {
            escrito(em(192, ALTURAS[i], 40, 11), linhas[i].first, 6, TINTA, Alinhar::Inicio);
            // The labels are there from the start, but the values need one kill.
            escrito(em(220, ALTURAS[i], 36, 11), conhece ? linhas[i].second : "?", 8, VINHO, Alinhar::Fim);
        }
    }

    void montar_resumo(const Criatura& c, double abates) {
        if (abates <= 0) return void(escrito(em(220, 70, 37, 46), "DERROTE 1 PARA ATIVAR", 5.4, TINTA));
        // Null once there is no further step to reach.
        const Valor proximo = RegrasBestiario::proximo(abates);
        const RegrasBestiario::Bonus b = RegrasBestiario::bonus(abates);
        struct Linha {
            std::string texto;
            double tam;
            Cor cor;
        };
        std::vector<Linha> linhas = {
            {"ABATES", 6, TINTA},
            {fmt(abates), 11, VINHO},
            {proximo.nulo() ? "COMPLETO!" : "PRÓX. " + fmt(proximo["kills"].real()), 5.4, TINTA}};
        // The bonuses are parts of one: 0.05 reads "+5%". A bonus of zero takes no line.
        if (b.dano > 0) linhas.push_back({frase("+%s%% DANO", JS::round(b.dano * 100)), 5.4, FOLHA});
        if (b.drop > 0) linhas.push_back({frase("+%s%% DROP", JS::round(b.drop * 100)), 5.4, FOLHA});
        if (c.elite) linhas.push_back({"ELITE", 5.4, AMBAR});
        double altura = 0;
        for (const Linha& l : linhas) altura += l.tam * 1.35;
        // The lines are centred in a height of 50 that starts at 68. The three that are always
        // there need 22.4 * 1.35 = 30.24 and start at 77.88; all six need 52.11 and so begin
        // slightly above 68.
        double y = 68 + (50 - altura) / 2;
        for (const Linha& l : linhas) {
            escrito(em(220, y, 37, l.tam * 1.35), l.texto, l.tam, l.cor);
            y += l.tam * 1.35;
        }
    }

    // --- what is found on it ---

    // Some thousand kills for one list: a few in each frame.
    void procurar_achados() {
        // Runs on each frame but works only while the drops are open, no page is turning and the
        // monster has been defeated.
        if (!m_.registro || m_.lado != Lado::Drops || virando_ || todas_.empty()) return;
        const Criatura& c = todas_[qual()];
        if (mortes(c) <= 0) return;
        // The simulation is made at the first visit and found again at later ones, so leaving the
        // page halfway loses nothing.
        auto& achados = m_.achados.try_emplace(c.nome, c).first->second;
        if (achados.mortes() >= MORTES) return;
        const int64_t comeco = monotonico_us();
        // The clock is asked after each batch of 5, which keeps the overshoot past the 2 ms small.
        while (achados.mortes() < MORTES &&
               static_cast<double>(monotonico_us() - comeco) < POR_QUADRO_MS * 1000)
            achados.matar(POR_VEZ, acaso_);
        // Reached in the one frame that completes the count; after that the test above returns
        // early, and the page is not rebuilt again and again.
        if (achados.mortes() >= MORTES) montar();
    }

    Ret linha_da_direita(size_t i) const { return em(171, 70 + 14 * static_cast<double>(i), 82, 12); }

    void montar_drops(const Criatura& c) {
        escrito(em(171, 56, 82, 11), "DROPS", 7, TINTA);
        for (size_t i = 0; i < NA_LISTA; ++i) figura(linha_da_direita(i), arte("BARRA"));
        const auto diz = [&](const char* txt) { escrito(linha_da_direita(0), txt, 5, TINTA); };
        if (mortes(c) <= 0) return diz("DERROTE 1 PARA VER");
        const auto achados = m_.achados.find(c.nome);
        // Half a count would show chances that still jump about. procurar_achados calls montar
        // when it is complete.
        if (achados == m_.achados.end() || achados->second.mortes() < MORTES) return diz("…");
        size_t i = 0;
        for (const auto& a : achados->second.lista()) {
            const Valor def = RegrasItens::def(a.id);
            // An item without a definition takes no row: i does not move, and the next one fills
            // the place.
            if (def.nulo()) continue;
            const Ret linha = linha_da_direita(i);
            figura({linha.x + 2 * k_, linha.y + k_, 10 * k_, 10 * k_}, tex_item(a.id));
            const std::string nome = utf8::maiusculas(def["name"].vista());
            // Long names get smaller letters and may still be cut, so the hint carries the whole
            // name. The box ends 13 art pixels before the row does, which leaves room for the
            // chance.
            escrito({linha.x + 14 * k_, linha.y, linha.w - 27 * k_, linha.h}, nome,
                    utf8::contar(nome) > 18   ? 3.1
                    : utf8::contar(nome) > 14 ? 3.6
                                              : 4.6,
                    TINTA, Alinhar::Inicio)
                .por_dica(def["name"].texto());
            escrito({linha.x, linha.y, linha.w - 3 * k_, linha.h}, chance(a.chance), 5, VINHO, Alinhar::Fim);
            if (++i == NA_LISTA) break;
        }
        if (i == 0) diz("NADA");
    }

    // --- milestones, and the titles that they give ---

    void montar_marcos(const Criatura& c) {
        const double abates = mortes(c);
        escrito(em(171, 56, 82, 11), "MARCOS · " + fmt(abates), 7, TINTA);
        const auto marcos = RegrasBestiario::marcos();
        // No more milestones than rows are shown, in the order in which the rules give them.
        for (size_t i = 0; i < std::min(NA_LISTA, marcos.size()); ++i) {
            const Valor& m = marcos[i];
            const bool chegou = abates >= m["kills"].real();
            const Ret linha = linha_da_direita(i);
            figura(linha, arte(chegou ? "SEL" : "BARRA"));
            escrito({linha.x, linha.y, 20 * k_, linha.h}, fmt(m["kills"].real()), 5, VINHO, Alinhar::Fim);
            const std::string curto =
                JS::v(m["curto"]) ? m["curto"].texto() : RegrasBestiario::texto(m, c.nome);
            escrito({linha.x + 24 * k_, linha.y, linha.w - 26 * k_, linha.h}, utf8::maiusculas(curto), 5,
                    TINTA, Alinhar::Inicio);
            const std::string titulo = RegrasBestiario::titulo(m, c.nome).texto();
            // The row becomes a button only if its milestone is reached and gives a title.
            if (!chegou || titulo.empty()) continue;
            const bool usa = estado().character["titulo"].vista() == titulo;
            area_de(linha, usa ? "Tirar o título" : "Usar o título", [this, titulo] {
                // The same call is made whether or not the title is worn; only the hint differs
                // here.
                janelas_.hud.jogo.missoes->conquistas.usar_titulo(titulo);
                montar();
            });
        }
    }

    JanelasHud& janelas_;
    // Belongs to the windows' state and not to the book, so the open page is still there after a
    // render.
    Lembrado& m_;
    const std::vector<Criatura> todas_;
    const double k_;
    const bool em_pe_;
    Acaso acaso_;
    Ref<Folhas> folhas_;
    // Whether a sheet was in the air at the last frame, or has just been sent up by virar.
    bool virando_ = false;
};

}  // namespace

void ler_livro_bestiario() {
    for (const Virada& v : {ABRIR, ADIANTE, ATRAS}) arte(v.folha);
}

void win_bestiario(JanelasHud& janelas, Coluna& corpo) {
    // The screen in the units of the windows, so that their scale is not counted twice.
    const Vec2 tela = palco().tamanho() / janelas.hud.escala_janelas();
    const auto cabe = [&](Vec2 livro) { return std::min(tela.x * 0.96 / livro.x, tela.y * 0.94 / livro.y); };
    // The shape that can be shown larger wins. A screen of 1280 by 720 allows 3.27 lying and 1.96
    // upright; one of 390 by 844 allows 1.24 and 2.29, so there it is held upright.
    const bool em_pe = cabe(EM_PE) > cabe(LIVRO);
    const Vec2 livro = em_pe ? EM_PE : LIVRO;
    // Whole steps keep its pixels even, where a point is one; a phone's screen is too fine to show it.
    const double k = cabe(livro) >= 2 && !janelas.hud.toque ? std::floor(cabe(livro)) : cabe(livro);
    janelas.aberta("bestiary")->por_largura(livro.x * k);
    corpo.criar<Livro>(janelas, janelas.estado<Lembrado>(), k, em_pe);
}
