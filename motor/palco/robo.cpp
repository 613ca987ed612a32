/*
 * Plays a program through its window as a person would: it sends input events, lets frames pass
 * and reads the texts that the visuals on screen report. Gestures that name a text wait for it
 * before they act, and each leaves frames for the program to answer. A script is turned completely
 * into callable actions before the first one runs, and is then played line by line until one
 * fails. Failures travel as RoboPerdido, which gains the line number on the way and, while the
 * window is open, a picture of what was on the screen.
 */
#include "motor/palco/robo.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>
#include <utility>

#include "motor/arquivos/arquivos.h"
#include "motor/palco/pad_virtual.h"
#include "motor/palco/texto/utf8.h"

namespace {

constexpr int QUADROS_POR_SEGUNDO = 30;  // enough for a hand without eyes
// A hand does not press and lift within one frame.
constexpr int ENTRE_GESTOS = 2;
constexpr double PARADO = 1;  // points that a thing at rest may move in a frame

std::string entre_aspas(std::string_view t) { return "\"" + std::string(t) + "\""; }

std::string lista_de(const std::vector<std::string>& textos) {
    std::string l;
    for (const auto& t : textos) l += (l.empty() ? "" : " · ") + (t.size() > 60 ? t.substr(0, 60) + "…" : t);
    return l.empty() ? "nothing" : l;
}

// A label and the button around it count as one target, whichever of the two the pointer hits.
bool parentes(const Visual& a, const Visual& b) { return a.esta_em(b) || b.esta_em(a); }

}  // namespace

// --- looking ---

Visual* Robo::achar(std::string_view texto) const {
    // An ending such as "#2" picks the second match. A "#" without a whole number above zero after
    // it stays part of the text, so "C#" is searched for as it stands.
    size_t qual = 1;
    if (const size_t cerca = texto.rfind('#'); cerca != std::string_view::npos && cerca + 1 < texto.size()) {
        size_t n = 0;
        const auto [fim, erro] = std::from_chars(texto.data() + cerca + 1, texto.data() + texto.size(), n);
        if (erro == std::errc() && fim == texto.data() + texto.size() && n > 0)
            qual = n, texto = texto.substr(0, cerca);
    }
    // Each visual is read once, so that the three passes below compare the same texts. Visuals
    // without a text are left out.
    std::vector<std::pair<Visual*, std::string>> lidos;
    for (const auto& v : palco_->vistos())
        if (std::string t = v.visual->leitura(); !t.empty()) lidos.emplace_back(v.visual, std::move(t));
    const std::string grande = utf8::maiusculas(texto);
    // The whole text as it is written, else in any case, else as a part of another.
    const std::function<bool(const std::string&)> jeitos[] = {
        [&](const std::string& lido) { return lido == texto; },
        [&](const std::string& lido) { return utf8::maiusculas(lido) == grande; },
        [&](const std::string& lido) { return !texto.empty() && lido.find(texto) != std::string::npos; }};
    // Each pass counts from zero, and looser passes count the stricter matches again. With
    // "Sair#2", one "Sair" and one "SAIR" on screen, the first pass finds only one, and the second
    // finds both and returns the later.
    for (const auto& serve : jeitos) {
        size_t n = 0;
        for (const auto& [visual, lido] : lidos)
            if (serve(lido) && ++n == qual) return visual;
    }
    return nullptr;
}

// Looks only among what is seen now, so a visual that has left the screen gives a default
// rectangle and not its last place.
Ret Robo::lugar(const Visual& v) const {
    for (const auto& visto : palco_->vistos())
        if (visto.visual == &v) return visto.onde;
    return {};
}

std::vector<std::string> Robo::textos() const {
    auto vistos = palco_->vistos();
    // Reading order, with heights gathered into rows of 8 points: y = 97 and y = 99 both round to
    // row 12, so x decides between them.
    std::ranges::stable_sort(vistos, [](const auto& a, const auto& b) {
        const double ya = std::round(a.onde.y / 8), yb = std::round(b.onde.y / 8);
        return ya != yb ? ya < yb : a.onde.x < b.onde.x;
    });
    std::vector<std::string> textos;
    for (const auto& v : vistos)
        if (auto t = v.visual->leitura(); !t.empty()) textos.push_back(std::move(t));
    return textos;
}

// --- waiting ---

void Robo::quadros(int n) {
    // All waiting and all gestures come through here. With passo set, time moves by that fixed
    // step and nothing sleeps; without it, a short sleep follows each frame.
    for (int i = 0; i < n; ++i) {
        if (relogio && passo) relogio(*passo);
        if (!palco_->quadro(passo)) throw RoboPerdido("the program has ended");
        if (!passo) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (cada_s_ > 0 && palco_->tempo() >= proxima_s_) {
            // The next time is set before the picture is taken, because foto may run frames itself
            // and would come back here with the old time still due.
            proxima_s_ = palco_->tempo() + cada_s_;
            foto(album_ + "/t" + std::to_string(std::lround(palco_->tempo())) + ".png");
        }
    }
}

void Robo::esperar(double segundos) {
    const double ate = palco_->tempo() + segundos;
    // At least one frame passes, even for zero or negative seconds.
    do quadros(1);
    while (palco_->tempo() < ate);
}

// Looks only after a frame has run, so that events already sent can take effect. The reference
// holds just as long as the program keeps the visual, and any later frame may end that.
Visual& Robo::esperar(std::string_view texto) {
    const double ate = palco_->tempo() + paciencia_s;
    for (;;) {
        quadros(1);
        if (Visual* v = achar(texto)) return *v;
        if (palco_->tempo() > ate)
            throw RoboPerdido("no " + entre_aspas(texto) + " on the screen; it shows: " + lista_de(textos()));
    }
}

// A text that was never there counts as gone after the first frame.
void Robo::esperar_sumir(std::string_view texto) {
    const double ate = palco_->tempo() + paciencia_s;
    do {
        quadros(1);
        if (!achar(texto)) return;
    } while (palco_->tempo() <= ate);
    throw RoboPerdido(entre_aspas(texto) + " is still there");
}

// --- hands ---

Visual& Robo::alvo(std::string_view texto) {
    const double ate = palco_->tempo() + paciencia_s;
    // The first place to compare with lies far away, so a target needs two looks, a frame or more
    // apart, to count as being at rest. When patience has run out, an uncovered target is returned
    // even if it still moves, and a covered one is an error. Each call of esperar starts a
    // patience of its own, so the whole wait can last longer than paciencia_s.
    for (Vec2 antes(-1e9, 0), meio;; antes = meio) {
        Visual& v = esperar(texto);
        meio = lugar(v).meio();
        const Visual* tocado = palco_->sob(meio);
        const bool aberto = tocado && parentes(*tocado, v), esgotou = palco_->tempo() > ate;
        // A list that was just turned still moves.
        if (aberto && (esgotou || (meio - antes).comprimento() < PARADO)) return v;
        if (!esgotou) continue;
        if (!tocado) throw RoboPerdido(entre_aspas(texto) + " cannot be pressed");
        throw RoboPerdido("something lies over " + entre_aspas(texto) + ": " +
                          entre_aspas(tocado->leitura()));
    }
}

void Robo::mover(Vec2 ponto) {
    // The event also carries the way from the pointer's present place, so the pointer must be read
    // before the event is sent.
    palco_->enviar(Evento::do_movimento(ponto, ponto - palco_->ponteiro()));
    quadros(1);
}

void Robo::apertar(std::string_view texto) {
    Ref<Visual> v = alvo(texto);
    mover(lugar(*v).meio());
    // An answer may have come just then, and the window have grown, or been built anew.
    if (!v) v = alvo(texto);
    // The place is read a second time, because the frame inside mover may have shifted it.
    clicar(lugar(*v).meio(), Mouse::Esquerdo);
}
void Robo::apertar(Vec2 ponto, Mouse b) {
    mover(ponto);
    clicar(ponto, b);
}
void Robo::clicar(Vec2 ponto, Mouse b) {
    palco_->enviar(Evento::do_botao(ponto, true, b));
    quadros(ENTRE_GESTOS);
    palco_->enviar(Evento::do_botao(ponto, false, b));
    quadros(ENTRE_GESTOS);
}

void Robo::arrastar(Vec2 de, Vec2 para) {
    mover(de);
    palco_->enviar(Evento::do_botao(de, true));
    quadros(ENTRE_GESTOS);
    constexpr int PASSOS = 8;
    // Eight moves of one frame each, the last exactly on the end: from 0 to 80 the pointer passes
    // 10, 20 and so on. The button stays down until the moves are over.
    for (int i = 1; i <= PASSOS; ++i) mover(misturar(de, para, static_cast<double>(i) / PASSOS));
    palco_->enviar(Evento::do_botao(para, false));
    quadros(ENTRE_GESTOS);
}

void Robo::rolar(std::string_view texto, double passos) {
    // Unlike apertar, this asks only that the text is seen. It may still move, or lie under
    // something else.
    const Vec2 onde = lugar(esperar(texto)).meio();
    mover(onde);
    palco_->enviar(Evento::da_roda(onde, passos));
    quadros(ENTRE_GESTOS);
}

// The text must lie open and at rest, as for a click, but no pointer move comes before the touch.
void Robo::tocar(std::string_view texto) { tocar(lugar(alvo(texto)).meio()); }
void Robo::tocar(Vec2 ponto, int dedo) {
    palco_->enviar(Evento::do_toque(dedo, ponto, true));
    quadros(ENTRE_GESTOS);
    palco_->enviar(Evento::do_toque(dedo, ponto, false));
    quadros(ENTRE_GESTOS);
}

void Robo::deslizar(Vec2 de, Vec2 para, double segundos) {
    constexpr int dedo = 0;
    palco_->enviar(Evento::do_toque(dedo, de, true));
    quadros(ENTRE_GESTOS);
    constexpr int PASSOS = 8;
    for (int i = 1; i <= PASSOS; ++i) {
        // Each step carries the same part of the way, an eighth of the whole, beside the new place
        // of the finger.
        palco_->enviar(Evento::do_arrasto(dedo, misturar(de, para, static_cast<double>(i) / PASSOS),
                                          (para - de) / PASSOS));
        quadros(1);
    }
    // The finger rests at the end while still down, so the lift comes only after this pause.
    if (segundos > 0) esperar(segundos);
    palco_->enviar(Evento::do_toque(dedo, para, false));
    quadros(ENTRE_GESTOS);
}

void Robo::digitar(std::string_view texto) {
    for (size_t i = 0; i < texto.size();) {
        // Takes one whole UTF-8 letter: bytes of the form 10xxxxxx continue the one before, so the
        // two bytes of "é" are sent together.
        size_t fim = i + 1;
        while (fim < texto.size() && (static_cast<unsigned char>(texto[fim]) & 0xC0) == 0x80) ++fim;
        const std::string_view letra = texto.substr(i, fim - i);
        // Letters with accents come without a key of their own.
        const Tecla t = letra == " " ? Tecla::Espaco : tecla_de_nome(letra);
        // The text goes between press and release, as from a keyboard. A letter without a key
        // sends the text alone.
        if (t != Tecla::Nenhuma) palco_->enviar(Evento::da_tecla(t, true));
        palco_->enviar(Evento::do_texto(std::string(letra)));
        if (t != Tecla::Nenhuma) palco_->enviar(Evento::da_tecla(t, false));
        quadros(1);
        i = fim;
    }
}

void Robo::tecla(std::string_view nome, double segundos) {
    const Tecla t = tecla_de_nome(nome);
    // An unknown name stops here, before a press has been sent that nothing would release.
    if (t == Tecla::Nenhuma) throw RoboPerdido("no key is called " + entre_aspas(nome));
    palco_->enviar(Evento::da_tecla(t, true));
    segundos > 0 ? esperar(segundos) : quadros(ENTRE_GESTOS);
    palco_->enviar(Evento::da_tecla(t, false));
    quadros(ENTRE_GESTOS);
}

PadVirtual& Robo::na_mao() {
    // The pad appears at its first use and is kept for later calls. Both halves of this line
    // belong to the condition, so the frames for the program to notice it pass only once.
    if (!pad_) pad_ = std::make_shared<PadVirtual>(), quadros(ENTRE_GESTOS);
    return *pad_;
}

void Robo::pad(int botao, double segundos) {
    na_mao().botao(botao, true);
    segundos > 0 ? esperar(segundos) : quadros(ENTRE_GESTOS);
    na_mao().botao(botao, false);
    quadros(ENTRE_GESTOS);
}

void Robo::alavanca(bool direita, Vec2 para, double segundos) {
    // Axes 0 and 1 are the left stick, 2 and 3 the right one.
    const int x = direita ? 2 : 0;
    na_mao().eixo(x, para.x), na_mao().eixo(x + 1, para.y);
    // Even with zero seconds one frame runs while the stick is bent.
    esperar(segundos);
    na_mao().eixo(x, 0), na_mao().eixo(x + 1, 0);
    quadros(ENTRE_GESTOS);
}

void Robo::mirar(Vec2 ponto) {
    // The aim ends within 3 points. Farther than 160 points the stick is bent fully, and nearer in
    // proportion but never below 0.3: 80 points away gives 0.5.
    constexpr double PERTO = 3, LONGE = 160, DEVAGAR = 0.3;
    alavanca(true, {DEVAGAR, 0}, 0);  // now the pointer is on the screen
    const double ate = palco_->tempo() + paciencia_s;
    // The frame runs after the stick is set, so each turn measures where the last bend has brought
    // the pointer. The loop ends before the distance reaches zero, which keeps the division below
    // sound.
    for (Vec2 falta; (falta = ponto - palco_->ponteiro()).comprimento() > PERTO; quadros(1)) {
        if (palco_->tempo() > ate) throw RoboPerdido("no stick moves the pointer there");
        const double quanto = std::clamp(falta.comprimento() / LONGE, DEVAGAR, 1.0);
        const Vec2 v = falta / falta.comprimento() * quanto;
        // A stick counts only when it is bent a little; so small steps go along one side after the other.
        const bool de_lado = std::abs(v.x) >= std::abs(v.y);
        // With (30, 40) still to go, the length is 50 and quanto 0.3125, so v is (0.1875, 0.25).
        // The longer side alone is kept, and k = 1.2 lifts its 0.25 to 0.3. Above 0.6 the stick
        // takes the slanting way, and there k is 1.
        const Vec2 para = quanto > 0.6 ? v : de_lado ? Vec2(v.x, 0) : Vec2(0, v.y);
        const double k = std::max(1.0, DEVAGAR / std::max(std::abs(para.x), std::abs(para.y)));
        na_mao().eixo(2, para.x * k), na_mao().eixo(3, para.y * k);
    }
    na_mao().eixo(2, 0), na_mao().eixo(3, 0);
    quadros(ENTRE_GESTOS);
}

void Robo::album(const std::string& pasta, double cada_s) {
    // A next time of zero makes the first picture due on the next frame. Zero or negative seconds
    // turn the album off.
    album_ = pasta, cada_s_ = cada_s, proxima_s_ = 0;
}

void Robo::foto(const std::string& arquivo) {
    // Drawing is switched on for the picture and then put back as it was. If it was on already, no
    // further frames are needed.
    const bool as_cegas = std::exchange(palco_->as_cegas, false);
    if (as_cegas) quadros(2);  // maps and mirrors are painted before what they hang in
    const Imagem imagem = palco_->foto();
    palco_->as_cegas = as_cegas;
    if (imagem.vazia()) throw RoboPerdido("there is no window to take a picture of");
    if (!gravar_imagem(imagem, arquivo)) throw RoboPerdido("cannot write " + arquivo);
}

// --- scripts ---

namespace {

using Palavras = std::vector<std::string>;
using Acao = std::function<void(Robo&, const std::string&)>;

// Words, and texts in quotes, where \" is a quote.
Palavras separar(std::string_view linha) {
    Palavras p;
    for (size_t i = 0; i < linha.size();) {
        if (linha[i] == ' ' || linha[i] == '\t') {
            ++i;
            continue;
        }
        // A comment starts only where a word would, so the "#" in Jogar#2 stays in its word.
        if (linha[i] == '#') break;
        std::string palavra;
        if (linha[i] == '"') {
            for (++i; i < linha.size() && linha[i] != '"'; ++i) {
                // A backslash is dropped and the character after it is taken as it is, so \" does
                // not end the text.
                if (linha[i] == '\\' && i + 1 < linha.size()) ++i;
                palavra += linha[i];
            }
            if (i == linha.size()) throw RoboPerdido("a quote does not end");
            ++i;
            palavra.insert(palavra.begin(), '"');  // marks it as a text, not a number
        } else {
            while (i < linha.size() && linha[i] != ' ' && linha[i] != '\t') palavra += linha[i++];
        }
        p.push_back(std::move(palavra));
    }
    return p;
}

std::optional<double> numero(const std::string& palavra) {
    char* fim = nullptr;
    const double n = std::strtod(palavra.c_str(), &fim);
    // The word must be a number to its last character: "12px" is none, and neither is a text in
    // quotes, because of its leading mark.
    if (palavra.empty() || *fim) return {};
    return n;
}
double numero_certo(const Palavras& p, size_t qual) {
    const auto n = qual < p.size() ? numero(p[qual]) : std::nullopt;
    if (!n) throw RoboPerdido("a number is missing");
    return *n;
}
std::string texto_de(const Palavras& p, size_t qual) {
    if (qual >= p.size()) throw RoboPerdido("a text is missing");
    // Takes the mark off again. A word without quotes is accepted as a text too.
    return p[qual].starts_with('"') ? p[qual].substr(1) : p[qual];
}
Vec2 ponto_de(const Palavras& p, size_t qual) { return {numero_certo(p, qual), numero_certo(p, qual + 1)}; }
bool eh_ponto(const Palavras& p, size_t qual) {
    return p.size() > qual + 1 && numero(p[qual]) && numero(p[qual + 1]);
}

// Two numbers are a point on the screen; after a text they say how far from its middle.
std::function<Vec2(Robo&)> lugar_de(const Palavras& p) {
    // Numbers are read while the script is parsed, so a missing one is found before anything is
    // played. A text is looked up anew each time the action runs, since its place is known only
    // then.
    if (eh_ponto(p, 1)) return [v = ponto_de(p, 1)](Robo&) { return v; };
    const Vec2 desvio = eh_ponto(p, 2) ? ponto_de(p, 2) : Vec2();
    return [t = texto_de(p, 1), desvio](Robo& r) { return r.lugar(r.esperar(t)).meio() + desvio; };
}
// Where a drag begins and ends: two points, or a text and how far it goes.
std::function<void(Robo&)> puxar(const Palavras& p, std::function<void(Robo&, Vec2, Vec2)> como) {
    // The words 10 10 50 10 are two points. A text followed by 0 -80 starts at the middle of that
    // text and ends where y is 80 less.
    if (eh_ponto(p, 1)) return [=, a = ponto_de(p, 1), b = ponto_de(p, 3)](Robo& r) { como(r, a, b); };
    return [=, t = texto_de(p, 1), d = ponto_de(p, 2)](Robo& r) {
        const Vec2 a = r.lugar(r.esperar(t)).meio();
        como(r, a, a + d);
    };
}

// What a key costs, or a click on a text in quotes: the program's own work in the frames after it.
void medir(Robo& r, const std::string& que, double segundos) {
    // Drawing must be on here, or the frames would leave out part of the work being measured. The
    // old setting returns before the result is printed.
    const bool as_cegas = std::exchange(palco().as_cegas, false);
    const bool clique = que.starts_with('"');
    // The pointer goes there first and frames pass, so what the program does on hovering is not
    // charged to the click.
    if (clique) r.mover(r.lugar(r.esperar(que.substr(1))).meio());
    r.quadros(ENTRE_GESTOS);
    // Press and release are sent with no frame between, so the answers to both fall within the
    // measured frames.
    for (const bool desce : {true, false})
        palco().enviar(clique ? Evento::do_botao(palco().ponteiro(), desce)
                              : Evento::da_tecla(tecla_de_nome(que), desce));
    double pior = 0, soma = 0;
    int n = 0;
    for (const double ate = palco().tempo() + segundos; palco().tempo() < ate; ++n) {
        r.quadros(1);
        const double ms = palco().contas().trabalho_ms;
        pior = std::max(pior, ms), soma += ms;
    }
    palco().as_cegas = as_cegas;
    // Adding the bool skips the quote mark in front of a text and leaves the name of a key whole.
    std::printf("%s: %.1f ms at worst, %.1f on average, in %d frames\n", que.c_str() + clique, pior, soma / n,
                n);
}

// So many pictures of the middle of the screen, evenly over those seconds, beside each other in one file.
void filmar(Robo& r, const std::string& arquivo, double segundos, int n, int largura, int altura) {
    constexpr int POR_LINHA = 4, RISCO = 2;
    // Rounded up, so 13 pictures take four rows.
    const int linhas = (n + POR_LINHA - 1) / POR_LINHA;
    // Every cell is RISCO pixels wider and higher than its picture, and the white left uncovered
    // there parts the pictures.
    Imagem folha(POR_LINHA * (largura + RISCO), linhas * (altura + RISCO), {255, 255, 255, 255});
    const bool as_cegas = std::exchange(palco().as_cegas, false);
    // Picture i is due at segundos * i / n after this moment: 12 pictures over 1.5 seconds come
    // every 0.125, the last at 1.375.
    const double inicio = palco().tempo();
    for (int i = 0; i < n; ++i) {
        // Only what is kept is drawn: a busy machine would miss the rest.
        palco().as_cegas = true;
        while (palco().tempo() < inicio + segundos * i / n) r.quadros(1);
        palco().as_cegas = false;
        // One drawn frame after the blind ones, so the picture shows the present state.
        r.quadros(1);
        const Imagem tudo = palco().foto();
        // Cuts the middle out of the window and puts it in its cell: picture 5 goes to the second
        // column of the second row.
        folha.colar(
            tudo.recorte((tudo.largura() - largura) / 2, (tudo.altura() - altura) / 2, largura, altura),
            i % POR_LINHA * (largura + RISCO), i / POR_LINHA * (altura + RISCO));
    }
    palco().as_cegas = as_cegas;
    if (!gravar_imagem(folha, arquivo)) throw RoboPerdido("cannot write " + arquivo);
}

Acao acao_de(const Palavras& p) {
    // The caller must pass at least one word. Each action copies what it needs, since the words
    // are gone by the time it is played.
    const std::string& que = p[0];
    if (que == "esperar") {
        // A bare number is a time. In quotes, "3" is awaited as a text, because its mark keeps it
        // from being read as a number.
        if (p.size() > 1)
            if (const auto s = numero(p[1])) return [s = *s](Robo& r, auto&) { r.esperar(s); };
        return [t = texto_de(p, 1)](Robo& r, auto&) { r.esperar(t); };
    }
    if (que == "sumir") return [t = texto_de(p, 1)](Robo& r, auto&) { r.esperar_sumir(t); };
    if (que == "paciencia") return [s = numero_certo(p, 1)](Robo& r, auto&) { r.paciencia_s = s; };
    // A text alone must lie open to the hand.
    const bool so_texto = p.size() == 2;
    if (que == "apertar" && so_texto) return [t = texto_de(p, 1)](Robo& r, auto&) { r.apertar(t); };
    // With a point, or an offset from a text, the click goes straight to that place, whatever lies
    // there.
    if (que == "apertar") return [l = lugar_de(p)](Robo& r, auto&) { r.apertar(l(r)); };
    if (que == "direito") return [l = lugar_de(p)](Robo& r, auto&) { r.apertar(l(r), Mouse::Direito); };
    if (que == "mover") return [l = lugar_de(p)](Robo& r, auto&) { r.mover(l(r)); };
    if (que == "tocar" && so_texto) return [t = texto_de(p, 1)](Robo& r, auto&) { r.tocar(t); };
    if (que == "tocar") return [l = lugar_de(p)](Robo& r, auto&) { r.tocar(l(r)); };
    if (que == "arrastar")
        return [f = puxar(p, [](Robo& r, Vec2 a, Vec2 b) { r.arrastar(a, b); })](Robo& r, auto&) { f(r); };
    if (que == "deslizar") {
        // The optional hold comes after the places: two points fill words 1 to 4, while a text and
        // its distance fill words 1 to 3.
        const size_t depois = eh_ponto(p, 1) ? 5 : 4;
        const double s = p.size() > depois ? numero_certo(p, depois) : 0;
        return
            [f = puxar(p, [s](Robo& r, Vec2 a, Vec2 b) { r.deslizar(a, b, s); })](Robo& r, auto&) { f(r); };
    }
    if (que == "rolar")
        return [t = texto_de(p, 1), n = numero_certo(p, 2)](Robo& r, auto&) { r.rolar(t, n); };
    if (que == "digitar") return [t = texto_de(p, 1)](Robo& r, auto&) { r.digitar(t); };
    if (que == "tecla") return [t = texto_de(p, 1)](Robo& r, auto&) { r.tecla(t); };
    if (que == "segurar")
        return [t = texto_de(p, 1), s = numero_certo(p, 2)](Robo& r, auto&) { r.tecla(t, s); };
    // The word keeps its quote mark here, because medir tells a click from a key by it.
    if (que == "medir")
        return [t = p.size() > 1 ? p[1] : "", s = numero_certo(p, 2)](Robo& r, auto&) { medir(r, t, s); };
    if (que == "pad")
        return [b = static_cast<int>(numero_certo(p, 1)), s = p.size() > 2 ? numero_certo(p, 2) : 0](
                   Robo& r, auto&) { r.pad(b, s); };
    // Any word other than direita means the left stick.
    if (que == "alavanca")
        return [direita = texto_de(p, 1) == "direita", v = ponto_de(p, 2), s = numero_certo(p, 4)](
                   Robo& r, auto&) { r.alavanca(direita, v, s); };
    if (que == "mirar") return [l = lugar_de(p)](Robo& r, auto&) { r.mirar(l(r)); };
    // The folder is known only when the script is played, so it comes in as an argument and is not
    // captured.
    if (que == "foto")
        return [t = texto_de(p, 1)](Robo& r, const std::string& pasta) { r.foto(pasta + "/" + t + ".png"); };
    if (que == "album")
        return [s = numero_certo(p, 1)](Robo& r, const std::string& pasta) { r.album(pasta, s); };
    if (que == "filme") {
        // Values are told apart by their order alone, so to give the number of pictures the
        // seconds must be given too.
        const auto n = [&](size_t i, double padrao) { return p.size() > i ? numero_certo(p, i) : padrao; };
        return [t = texto_de(p, 1), s = n(2, 1.5), q = n(3, 12), l = n(4, 360), a = n(5, 280)](
                   Robo& r, const std::string& pasta) {
            filmar(r, pasta + "/" + t + ".png", s, static_cast<int>(q), static_cast<int>(l),
                   static_cast<int>(a));
        };
    }
    if (que == "textos")
        return [](Robo& r, auto&) {
            for (const auto& t : r.textos()) std::printf("%s\n", t.c_str());
        };
    if (que == "tela")
        return [v = ponto_de(p, 1)](Robo& r, auto&) {
            palco().por_tamanho(static_cast<int>(v.x), static_cast<int>(v.y));
            r.quadros(3);
        };
    if (que == "escala")
        return [k = numero_certo(p, 1)](Robo& r, auto&) {
            palco().por_escala(k);
            r.quadros(3);
        };
    // Reached while the script is being read, so a misspelt action stops it before the first line
    // is played.
    throw RoboPerdido("no action is called " + entre_aspas(que));
}

}  // namespace

Roteiro Roteiro::ler(std::string_view texto, const Verbos& verbos) {
    Roteiro roteiro;
    int numero = 0;
    while (!texto.empty()) {
        const size_t fim = texto.find('\n');
        const std::string linha(texto.substr(0, fim));
        texto = fim == std::string_view::npos ? std::string_view() : texto.substr(fim + 1);
        // Empty lines and comments count too, so the number matches what an editor shows.
        ++numero;
        try {
            Palavras p = separar(linha);
            // Needs another word after it; talvez alone is looked up as an action of that name.
            const bool talvez = p.size() > 1 && texto_de(p, 0) == "talvez";
            if (talvez) p.erase(p.begin());
            if (p.empty()) continue;
            Acao acao;
            // The scene's own verbs come first, so one of them can take the place of a built-in
            // action of the same name. Their arguments arrive without quote marks.
            if (const auto v = verbos.find(p[0]); v != verbos.end()) {
                Oque oque;
                for (size_t i = 1; i < p.size(); ++i) oque.push_back(texto_de(p, i));
                acao = [f = v->second, oque](Robo& r, auto&) { f(r, oque); };
            } else {
                acao = acao_de(p);
            }
            if (talvez)
                acao = [certo = std::move(acao)](Robo& r, auto& pasta) {
                    try {
                        certo(r, pasta);
                    } catch (const RoboPerdido&) {
                        // An optional action may fail without ending the script, but not once the
                        // window has closed, as nothing after it could work. Mistakes in how the
                        // line is written are not forgiven, since they are thrown before this
                        // wrapper exists.
                        if (!palco().aberto()) throw;
                    }
                };
            roteiro.linhas_.push_back({numero, linha, std::move(acao)});
        } catch (const RoboPerdido& e) {
            throw RoboPerdido("line " + std::to_string(numero) + ": " + e.what());
        }
    }
    return roteiro;
}

bool Roteiro::tocar(Robo& robo, const std::string& pasta) const {
    for (const Linha& l : linhas_) {
        try {
            // The first failure ends the script, so later lines never run on a screen they did not
            // expect.
            l.acao(robo, pasta);
        } catch (const RoboPerdido& e) {
            std::fprintf(stderr, "line %d, %s\n  %s\n", l.numero, l.texto.c_str(), e.what());
            // With the window closed there is nothing to photograph, and only the message is left.
            if (palco().aberto()) {
                robo.foto(pasta + "/perdido.png");
                std::fprintf(stderr, "  what it saw: %s/perdido.png\n", pasta.c_str());
            }
            return false;
        }
    }
    return true;
}

int robo_principal(int argc, char** argv, const std::vector<CenaDoRobo>& cenas,
                   const std::function<void(Robo&)>& preparar) {
    // There must be at least one scene: the first is the default, and an empty list throws here,
    // outside the try below.
    std::string roteiro, pasta = "fotos", cena = cenas.at(0).nome;
    Palco::Opcoes opcoes{.titulo = "robo"};
    double escala = 1;
    bool certo = true;
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        const auto valor = [&](std::string_view nome) { return std::string(a.substr(nome.size())); };
        if (a.starts_with("--fotos="))
            pasta = valor("--fotos=");
        else if (a.starts_with("--cena="))
            cena = valor("--cena=");
        else if (a.starts_with("--escala="))
            escala = std::atof(valor("--escala=").c_str());
        else if (a.starts_with("--tela="))
            certo &= std::sscanf(valor("--tela=").c_str(), "%dx%d", &opcoes.largura, &opcoes.altura) == 2;
        else if (!a.starts_with("--") && roteiro.empty())
            roteiro = a;
        // Anything else is for the program that is played.
    }
    const auto qual = std::ranges::find(cenas, cena, &CenaDoRobo::nome);
    const auto texto = ler_arquivo(roteiro);
    if (!certo || !texto || qual == cenas.end()) {
        std::fprintf(stderr, "robo ROTEIRO [--fotos=PASTA] [--tela=1280x720] [--escala=1] [--cena=");
        for (const auto& c : cenas) std::fprintf(stderr, "%s%s", &c == &cenas[0] ? "" : "|", c.nome.c_str());
        std::fprintf(stderr, "]\n");
        if (!texto && !roteiro.empty()) std::fprintf(stderr, "cannot read %s\n", roteiro.c_str());
        // The exit code is 2 when the script could not be started or an exception ended the run, 1
        // when a line failed, and 0 when all were played.
        return 2;
    }
#ifdef __linux__
    // Without a display SDL is told to draw offscreen. A driver that is already set is kept, and
    // this must happen before the window is made.
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
#endif
    try {
        // The script is read before the window opens, so a mistake in it is reported without
        // starting the scene.
        const Roteiro lido = Roteiro::ler(*texto, qual->verbos);
        Palco janela(opcoes);
        janela.limitar_quadros(QUADROS_POR_SEGUNDO);
        janela.por_escala(escala);
        janela.as_cegas = true;  // but for pictures
        // The scene is built before preparar and the script run, so both find its visuals in
        // place. The robot is declared after the window and therefore goes first at the end.
        qual->montar(janela.raiz());
        Robo robo(janela);
        if (preparar) preparar(robo);
        return lido.tocar(robo, pasta) ? 0 : 1;
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 2;
    }
}
