/*
 * Lets the player write, select and copy text in one line or several. The text is UTF-8, and
 * cursor_ and ancora_ are byte offsets into it that must lie between signs; what is between them
 * is selected. Keys and pointer end in mover, inserir or apagar, and the latter two report through
 * mudou_pelo_jogador, which marks the layout as old. bloco() lays the text out again when needed,
 * and whatever reads bloco_ directly relies on that call having come first. A password is laid out
 * as dots, so para_mostrado and do_mostrado translate between offsets in the text and in what is
 * shown.
 */
#include "motor/palco/controles/campo.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/assistente.h"
#include "motor/palco/controles/tema.h"
#include "motor/palco/texto/utf8.h"

namespace {

constexpr std::string_view PONTO = "•";
constexpr double CURSOR = 1.5, PISCAR = 0.53;
constexpr double LARGURA_COMUM = 60;
constexpr int LINHAS_COMUNS = 3;

// Looks at single bytes. The separators are all ASCII and the bytes of longer UTF-8 signs never
// are, so a word step cannot stop inside a sign.
bool de_palavra(char c) { return c != ' ' && c != '\n' && c != ',' && c != '.' && c != ';' && c != ':'; }

}  // namespace

Campo::Campo(std::string dica, EstiloDeCampo::Ref estilo)
    : Campo(std::move(dica), std::move(estilo), false) {}

Campo::Campo(std::string dica, EstiloDeCampo::Ref estilo, bool longo)
    : estilo_(estilo ? std::move(estilo) : tema().campo), vazio_(std::move(dica)), longo_(longo) {
    ponteiro = Ponteiro::Passa;
    seta = Palco::Seta::Texto;
}

CampoLongo::CampoLongo(std::string dica, EstiloDeCampo::Ref estilo)
    : Campo(std::move(dica), std::move(estilo), true) {}

void Campo::por_texto(std::string texto) {
    // Set even when the text is the same: it records that the text was given from outside, which
    // continuar respects. An equal text leaves caret and selection alone. No mudou is sent.
    posto_ = true;
    if (texto == texto_) return;
    texto_ = std::move(texto);
    cursor_ = ancora_ = texto_.size();
    velho_ = true;
}

void Campo::comecar_com(std::string texto) {
    por_texto(texto);
    comeco_ = std::move(texto);
    // Must come after por_texto, which has just set posto_ to true.
    posto_ = false;
}

void Campo::continuar(const Andamento& a) {
    // Unfinished writing is taken over only if it began from the same text and nobody has set
    // another since. If both began with "Ana" and "Anab" was written, "Anab" returns; a field that
    // now begins with "Rui" keeps "Rui".
    if (!posto_ && a.comeco == comeco_) por_texto(a.texto);
    // The offsets are valid only in the text they were taken from, hence the comparison.
    if (texto_ == a.texto) cursor_ = a.cursor, ancora_ = a.ancora;
    if (a.focado) focar();
}

void Campo::por_vazio(std::string dica) { vazio_ = std::move(dica); }
// Counts signs, not bytes, and 0 or less means no limit. Only inserir applies it; text already
// there is not cut.
void Campo::por_maximo(int signos) { maximo_ = signos; }
void Campo::por_segredo(bool sim) { segredo_ = sim, velho_ = true; }

void Campo::por_estilo(EstiloDeCampo::Ref estilo) {
    if (!estilo || estilo == estilo_) return;
    estilo_ = std::move(estilo);
    velho_ = true;
    mudou_de_medida();
}

void Campo::selecionar_tudo() { ancora_ = 0, cursor_ = texto_.size(); }

std::string Campo::selecionado() const {
    // The caret may stand before or after the anchor, so the two are put in order first.
    const auto [de, ate] = std::minmax({cursor_, ancora_});
    return texto_.substr(de, ate - de);
}

// --- changing the text ---

void Campo::mudou_pelo_jogador() {
    // Only apagar and inserir come through here, so a listener of mudou may call por_texto without
    // setting off another mudou.
    velho_ = true;
    mexeu_ = palco().tempo();
    mudou.emitir(texto_);
}

void Campo::apagar(size_t de, size_t ate) {
    texto_.erase(de, ate - de);
    cursor_ = ancora_ = de;
    mudou_pelo_jogador();
}

void Campo::inserir(std::string_view novo) {
    if (!editavel_) return;
    // Who copies a line often takes its end along. In a password nobody would see the space.
    if (!longo_) {
        // If there is nothing but line ends, the search finds npos and min turns that into the
        // whole length. In the next line npos + 1 wraps to 0, which gives an empty text again.
        novo.remove_prefix(std::min(novo.find_first_not_of("\r\n"), novo.size()));
        novo = novo.substr(0, novo.find_last_not_of("\r\n") + 1);
    }
    std::string limpo;
    for (size_t i = 0; i < novo.size();) {
        char32_t c = utf8::proximo(novo, i);
        // Runs before the filter, so a line end inside a pasted text is checked as the space it
        // becomes.
        if (c == '\t' || (c == '\n' && !longo_)) c = ' ';
        // The list of allowed signs is compared byte by byte, so with a list set nothing beyond
        // ASCII gets in.
        if (!signos_.empty() && (c > 0x7F || signos_.find(static_cast<char>(c)) == std::string::npos)) continue;
        // Control characters are dropped except the line end. "a\r\nb" thus becomes "a\nb" in a
        // long field and "a b" in a short one.
        if (c >= 0x20 ? c != 0x7F : c == '\n') utf8::juntar(limpo, c);
    }
    const auto [de, ate] = std::minmax({cursor_, ancora_});
    // Works on a copy without the selection, so replaced signs make room: with a limit of 10, 8
    // signs and 3 of them selected, 5 more fit. If nothing remains to insert, the text and its
    // selection stay untouched.
    std::string resto = texto_;
    resto.erase(de, ate - de);
    if (maximo_ > 0) {
        const size_t cheios = utf8::contar(resto), ha = static_cast<size_t>(maximo_);
        // The comparison keeps the unsigned subtraction from wrapping when por_texto has set more
        // than the limit.
        limpo = std::string(utf8::cortar(limpo, ha > cheios ? ha - cheios : 0));
    }
    if (limpo.empty()) return;
    resto.insert(de, limpo);
    texto_ = std::move(resto);
    cursor_ = ancora_ = de + limpo.size();
    mudou_pelo_jogador();
}

// --- the caret ---

void Campo::mover(size_t para, bool selecionando) {
    cursor_ = para;
    // Without selecting, the anchor goes along and the selection is gone; otherwise it stays and
    // the selection grows or shrinks.
    if (!selecionando) ancora_ = para;
    mexeu_ = palco().tempo();
}

size_t Campo::palavra(size_t de, int sentido) const {
    size_t i = de;
    const auto letra = [&] { return de_palavra(texto_[sentido > 0 ? i : i - 1]); };
    const auto fim = [&] { return sentido > 0 ? i >= texto_.size() : i == 0; };
    const auto andar = [&](bool letras) {
        while (!fim() && letra() == letras) i += static_cast<size_t>(sentido);
    };
    // Forward skips the word and then the separators, backward the other way round, so both stop
    // at the start of a word. In "um dois", 0 goes forward to 3, 7 goes back to 3 and 3 goes back
    // to 0.
    andar(sentido > 0), andar(sentido < 0);
    return i;
}

size_t Campo::linha_ao_lado(int sentido) const {
    const Trecho t = trecho();
    const auto aqui = bloco_.cursor({&t, 1}, para_mostrado(cursor_));
    const auto linha = static_cast<int>(aqui.linha) + sentido;
    // Up from the first line goes to the start of the text, down from the last to its end. In
    // between the caret keeps its x, and topo + 1 makes sure the point lies within the line.
    if (linha < 0) return 0;
    if (linha >= static_cast<int>(bloco_.linhas().size())) return texto_.size();
    const auto& l = bloco_.linhas()[static_cast<size_t>(linha)];
    return do_mostrado(bloco_.byte_em({&t, 1}, aqui.x, l.topo + 1));
}

bool Campo::atalho(const Evento& e) {
    switch (e.simbolo) {
        case 'a':
            return selecionar_tudo(), true;
        case 'c':
        case 'x':
            // Still reported as handled, but the clipboard keeps what it had: a password is never
            // copied, nor is an empty selection.
            if (segredo_ || cursor_ == ancora_) return true;
            palco().copiar(selecionado());
            if (e.simbolo == 'x' && editavel_) apagar(std::min(cursor_, ancora_), std::max(cursor_, ancora_));
            return true;
        case 'v':
            return inserir(palco().area_de_transferencia()), true;
        default:
            return false;
    }
}

void Campo::ao_tecla(Evento& e) {
    if (e.tipo == Evento::Tipo::Texto) {
        inserir(e.texto);
        return e.consumir();
    }
    // Keys above the letters belong to the program, whoever writes.
    if (e.tecla >= Tecla::F1 && e.tecla <= Tecla::F12) return;
    // Every press from here on is consumed, even one that does nothing in this field; releases are
    // not.
    if (e.baixo) e.consumir();
    // Ctrl together with Alt is not a shortcut, since AltGr can arrive that way. Ctrl with a key
    // that atalho does not know goes on to the switch below, where it widens steps to words or to
    // the whole text.
    if (!e.baixo || (e.ctrl && !e.alt && atalho(e))) return;

    // The arrows, Home and End below read bloco_ directly, so it has to match the text first.
    bloco();
    const auto [de, ate] = std::minmax({cursor_, ancora_});
    const bool marcado = de != ate;
    switch (e.tecla) {
        case Tecla::Esquerda:
            // With a selection, an arrow without Shift goes to that edge instead of one sign
            // further.
            if (marcado && !e.shift) return mover(de, false);
            return mover(e.ctrl ? palavra(cursor_, -1) : utf8::signo_anterior(texto_, cursor_), e.shift);
        case Tecla::Direita:
            if (marcado && !e.shift) return mover(ate, false);
            return mover(e.ctrl ? palavra(cursor_, 1) : utf8::fim_do_signo(texto_, cursor_), e.shift);
        case Tecla::Cima:
        case Tecla::Baixo:
            if (longo_) mover(linha_ao_lado(e.tecla == Tecla::Cima ? -1 : 1), e.shift);
            return;
        case Tecla::Inicio:
        case Tecla::Fim: {
            const Trecho t = trecho();
            const auto& l = bloco_.linhas()[bloco_.cursor({&t, 1}, para_mostrado(cursor_)).linha];
            const bool no_fim = e.tecla == Tecla::Fim;
            if (e.ctrl) return mover(no_fim ? texto_.size() : 0, e.shift);
            // The large x lies beyond the end of the line, so the nearest place is its last. Both
            // results are offsets in what is shown and have to be translated back.
            return mover(do_mostrado(no_fim ? bloco_.byte_em({&t, 1}, 1e6f, l.topo + 1) : l.byte_de),
                         e.shift);
        }
        case Tecla::Apagar:
            if (!editavel_) return;
            if (marcado) return apagar(de, ate);
            if (cursor_ > 0)
                apagar(e.ctrl ? palavra(cursor_, -1) : utf8::signo_anterior(texto_, cursor_), cursor_);
            return;
        case Tecla::Delete:
            if (!editavel_) return;
            if (marcado) return apagar(de, ate);
            if (cursor_ < texto_.size())
                apagar(cursor_, e.ctrl ? palavra(cursor_, 1) : utf8::fim_do_signo(texto_, cursor_));
            return;
        case Tecla::Enter:
        case Tecla::PadEnter:
            // Goes through inserir, so a read-only field and the limit of signs hold for Enter
            // too.
            if (longo_) return inserir("\n");
            // A copy: who gets it may empty the field.
            return enviou.emitir(std::string(texto_));
        case Tecla::Esc:
            return palco().focar(nullptr);
        case Tecla::Tab:
            return ir_ao_proximo(e.shift);
        default:
            return;
    }
}

void Campo::ir_ao_proximo(bool para_tras) {
    // Climbs to the ancestor directly below the root, so Tab goes round only among the visible
    // fields of that branch, in tree order.
    No* tela = this;
    while (tela->pai() && tela->pai() != &palco().raiz()) tela = tela->pai();
    std::vector<Campo*> campos;
    const auto juntar = [&](const auto& eu, No& no) -> void {
        if (auto* c = dynamic_cast<Campo*>(&no); c && c->visivel_na_cena()) campos.push_back(c);
        for (const auto& f : no.filhos()) eu(eu, *f);
    };
    juntar(juntar, *tela);
    const auto eu = static_cast<size_t>(std::ranges::find(campos, this) - campos.begin());
    if (eu == campos.size()) return;
    // Going back adds size - 1 instead of subtracting 1, which keeps the unsigned sum from
    // wrapping. With three fields, back from 0 gives 2 and forward from 2 gives 0.
    Campo* outro = campos[(eu + (para_tras ? campos.size() - 1 : 1)) % campos.size()];
    outro->focar();
    outro->selecionar_tudo();
}

void Campo::ao_focar(bool sim) {
    mexeu_ = palco().tempo();
    // A read-only field can have the focus for selecting, but does not ask for the keyboard.
    palco().teclado_de_texto(sim && editavel_, {posicao_global(), tamanho()});
    if (!sim) ancora_ = cursor_;
    focou.emitir(sim);
}

void Campo::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    if (e.consumido()) return;
    if (e.tipo == Evento::Tipo::Roda && longo_) {
        const double sobra = std::max(0.0, bloco().altura() - dentro().h);
        const double y = std::clamp(rolado_.y - e.roda.y * 3 * estilo_->letra.altura(), 0.0, sobra);
        // At either end the wheel is not consumed, so something around the field can still use it.
        if (y != rolado_.y) e.consumir();
        rolado_.y = y;
        return;
    }
    if (e.clicou()) {
        focar();
        const size_t onde = byte_em(e.local);
        if (e.cliques >= 3) {
            selecionar_tudo();
        } else if (e.cliques == 2) {
            // Goes past the word and its separators, then steps back over these to the word's end.
            // In "um dois", a double click at 1 goes to 3, back to 2, and the anchor lands on 0.
            mover(palavra(onde, 1), false);
            while (cursor_ > 0 && !de_palavra(texto_[cursor_ - 1])) --cursor_;
            ancora_ = palavra(cursor_, -1);
        } else {
            mover(onde, e.shift);
            // Set only by a single click, so a slight movement after a double click does not spoil
            // the selected word.
            arrastando_ = true;
        }
        e.consumir();
    } else if (e.tipo == Evento::Tipo::Movimento && arrastando_ && palco().botao()) {
        mover(byte_em(e.local), true);
        e.consumir();
    } else if (e.soltou()) {
        arrastando_ = false;
        e.consumir();
    }
}

// --- what is shown ---

uint32_t Campo::para_mostrado(size_t byte) const {
    // In a password each sign becomes one dot of PONTO.size() bytes, which is 3. In "añb" the
    // place after ñ is byte 3, two signs in, and so byte 6 of what is shown.
    if (!segredo_) return static_cast<uint32_t>(byte);
    uint32_t pontos = 0;
    for (size_t i = 0; i < byte; i = utf8::fim_do_signo(texto_, i)) ++pontos;
    return pontos * static_cast<uint32_t>(PONTO.size());
}

size_t Campo::do_mostrado(uint32_t byte) const {
    if (!segredo_) return std::min<size_t>(byte, texto_.size());
    size_t i = 0;
    // The division rounds down, so an offset inside a dot counts as its start: both 6 and 7 give
    // two signs.
    for (uint32_t pontos = byte / static_cast<uint32_t>(PONTO.size()); pontos > 0 && i < texto_.size();
         --pontos)
        i = utf8::fim_do_signo(texto_, i);
    return i;
}

Trecho Campo::trecho() const { return estilo_->letra.trecho(segredo_ ? mostrado_ : texto_); }

const BlocoDeTexto& Campo::bloco() {
    // Laid out again only when the text or style has changed or the fonts have.
    if (!velho_ && fontes_ == Fonte::mudancas()) return bloco_;
    mostrado_.clear();
    if (segredo_)
        for (size_t i = 0; i < texto_.size(); i = utf8::fim_do_signo(texto_, i)) mostrado_ += PONTO;
    const Trecho t = trecho();
    // A width of 0 means no wrapping, which is right for a single line; a long field therefore
    // never goes below 1.
    bloco_.dispor({&t, 1}, {.largura = longo_ ? static_cast<float>(std::max(1.0, dentro().w)) : 0});
    velho_ = false;
    fontes_ = Fonte::mudancas();
    return bloco_;
}

Ret Campo::dentro() const { return estilo_->normal.margem.dentro(area()); }

size_t Campo::byte_em(Vec2 local) {
    bloco();
    const Vec2 p = local - dentro().canto() + rolado_;
    const Trecho t = trecho();
    return do_mostrado(bloco_.byte_em({&t, 1}, static_cast<float>(p.x), static_cast<float>(p.y)));
}

// Scrolls so far that the caret can be seen.
void Campo::trazer_cursor() {
    const Ret d = dentro();
    const Trecho t = trecho();
    const auto c = bloco_.cursor({&t, 1}, para_mostrado(cursor_));
    const auto& l = bloco_.linhas()[c.linha];
    const auto trazer = [](double onde, double de, double ate, double vista, double tudo) {
        // Moves no further than needed. With a view of 100 and the caret at 130 to 131.5, the
        // scroll goes from 0 to 31.5. The final clamp pulls it back when text was deleted, so no
        // empty space stays behind the end.
        if (de < onde) onde = de;
        if (ate > onde + vista) onde = ate - vista;
        return std::clamp(onde, 0.0, std::max(0.0, tudo - vista));
    };
    rolado_.x = longo_ ? 0 : trazer(rolado_.x, c.x, c.x + CURSOR, d.w, bloco_.largura() + CURSOR);
    // Who turns the wheel may look elsewhere; writing comes back to the caret.
    if (palco().tempo() - mexeu_ < 0.1)
        rolado_.y = longo_ ? trazer(rolado_.y, l.topo, l.topo + l.altura, d.h, bloco_.altura()) : 0;
}

// Neither measure depends on the text, so writing never makes the field ask for a new layout.
double Campo::medir_largura() const { return LARGURA_COMUM + estilo_->normal.margem.largura(); }
double Campo::medir_altura(double) const {
    return estilo_->letra.altura() * (longo_ ? LINHAS_COMUNS : 1) + estilo_->normal.margem.altura();
}

void Campo::desenhar(Pintor& p) {
    const EstiloDeCampo& e = *estilo_;
    const bool meu = focado();
    (meu && e.focado ? *e.focado : e.normal).desenhar(p, area());
    bloco();
    if (meu) trazer_cursor();

    const Ret d = dentro();
    // The clipping lasts as long as guarda lives, here to the end of the function. It is a pixel
    // wider on both sides so that a caret at the edge is not cut.
    const auto guarda = p.recortado({d.x - 1, d.y, d.w + 2, d.h});
    const double alto = longo_ ? 0 : std::floor((d.h - bloco_.altura()) / 2);
    const Vec2 canto = d.canto() + Vec2(0, alto) - rolado_.arredondado();
    const Trecho t = trecho();
    if (meu && cursor_ != ancora_) {
        const auto [de, ate] = std::minmax({para_mostrado(cursor_), para_mostrado(ancora_)});
        const auto a = bloco_.cursor({&t, 1}, de), b = bloco_.cursor({&t, 1}, ate);
        for (size_t i = a.linha; i <= b.linha; ++i) {
            const auto& l = bloco_.linhas()[i];
            // The first line starts at the selection and the last ends with it; lines between are
            // filled whole. The extra 4 make a selected empty line visible.
            const double x0 = i == a.linha ? a.x : 0, x1 = i == b.linha ? b.x : l.largura + 4;
            p.ret({canto.x + x0, canto.y + l.topo, x1 - x0, l.altura}, e.selecao);
        }
    }
    if (texto_.empty()) {
        Letra dica = e.letra;
        dica.cor = e.dica;
        escrever(p, vazio_, canto, dica);
    } else {
        escrever(p, bloco_, {&t, 1}, canto, d.w, e.letra);
    }
    // Time runs from the last movement, so the caret is lit right after a key and goes dark after
    // 0.53 seconds. At 0.7 it is dark, at 1.2 lit again.
    const bool aceso = std::fmod(palco().tempo() - mexeu_, 2 * PISCAR) < PISCAR;
    if (!meu || !editavel_ || !aceso) return;
    const auto c = bloco_.cursor({&t, 1}, para_mostrado(cursor_));
    const auto& l = bloco_.linhas()[c.linha];
    p.ret({std::round(canto.x + c.x), canto.y + l.topo, CURSOR, l.altura}, e.letra.cor);
}
