/*
 * Draws a whole person from a recipe, a side and a pose. Each part becomes a layer of its own,
 * which `por` turns, mirrors, lights and lays on the shared canvas, so the order of the calls
 * decides what covers what. The constructor works out how far trunk and head are shifted, and the
 * parts add these shifts to their fixed places. `braco` records where each fist ends up; the
 * shield and the finished figure read it, so the arms must be drawn before them. The canvas is
 * moved out at the end, so a Pintor paints once.
 */
#include "ferramentas/arte_figuras/desenho/pessoa.h"

#include <algorithm>
#include <cmath>

namespace {

// Places are points of the common frame. The feet stand on the corner (31, 44), so the middle runs
// between columns 30 and 31 and the soles fill row 43.
constexpr int MEIO = MOLDURA_COMUM.pe.x;
constexpr int TOPO_DO_CRANIO = 23, TOPO_DO_TRONCO = 33, SOLA = 43;

// Two by two points of the viewer's left eye; the other is its mirror image.
// K dark, W white, i iris, k colour of the hair.
struct Olhar {
    // Each row goes from the outer point to the inner one; a dot leaves the skin as it is.
    std::string_view cima, baixo;
};
Olhar olhar(std::string_view nome) {
    if (nome == "bold") return {"WK", "Wi"};
    if (nome == "keen") return {"KK", "Wi"};
    if (nome == "old") return {"kk", ".K"};
    if (nome == "shut") return {"..", "KK"};
    if (nome == "hurt") return {"K.", ".K"};
    if (nome == "glow") return {"ii", "iW"};
    return {"K.", "i."};
}

// With both at 0 the part is not lit and keeps its own shades.
struct Luz {
    int claro = 1, escuro = 1;
};

// Draws one person, part by part, from back to front.
class Pintor {
  public:
    // Members are set in the order in which the class declares them, and each builds on earlier
    // ones: side, then profile, then height, trunk and head. Moving a declaration would read a
    // value that is not set yet.
    Pintor(const GuardaRoupa& roupas, const Receita& quem, Lado lado, const Pose& pose)
        : roupas_(roupas),
          quem_(quem),
          pose_(pose),
          direita_(lado == Lado::Direita),
          lado_(direita_ ? Lado::Esquerda : lado),
          perfil_(lado_ == Lado::Esquerda),
          frente_(lado == Lado::Baixo),
          crianca_(quem.tem("child")),
          largo_(quem.tem("stout") ? 1 : 0),
          altura_(crianca_           ? 3
                  : quem.tem("tall") ? -1
                                     : 0),
          corpo_{pose.tronco.x, pose.tronco.y + altura_},
          cabeca_{corpo_.x + pose.cabeca.x, corpo_.y + pose.cabeca.y} {
        // An old head hangs one row lower and, in profile, one point forward, which is to the
        // left.
        if (quem.tem("old")) cabeca_.y += 1, cabeca_.x -= perfil_;
    }

    Figura pintar() {
        if (lado_ == Lado::Baixo)
            de_frente();
        else if (lado_ == Lado::Cima)
            de_costas();
        else
            de_perfil();

        // Mirroring takes point x to 61 - x, so 30 and 31 change places. A corner takes 62 - x
        // instead: the corner between points 20 and 21 is 21 and goes to 41, between 40 and 41.
        const int eixo = 2 * MEIO - 1;
        // A fist is stored as the upper left of its two by two points; one further each way is the
        // corner in its middle.
        const Lugar mao = {punhos_[0].x + 1, punhos_[0].y + 1};
        Figura figura{std::move(tela_), pose_.centelhas, {direita_ ? eixo + 1 - mao.x : mao.x, mao.y}};
        if (direita_)
            for (Centelha& c : figura.centelhas) c.x = eixo - c.x;
        return figura;
    }

  private:
    // The second arm comes before the shield, which hangs on its fist. The first arm goes over the
    // trunk and, unless it is raised, over the head.
    void de_frente() {
        costas();
        pernas();
        tronco();
        braco(1);
        // A raised hand passes behind the head.
        const bool mao_alta = pose_.maos[0].punho && pose_.maos[0].punho->y < 32;
        if (mao_alta) braco(0);
        ombreiras();
        cabeca();
        if (!mao_alta) braco(0);
        escudo();
    }

    // From behind, the arms and the shield lie beyond the body and so come first, while cape,
    // quiver and pack cover the trunk.
    void de_costas() {
        braco(0);
        braco(1);
        escudo();
        pernas();
        tronco();
        ombreiras();
        costas();
        cabeca();
    }

    // The far arm and its shield go under the body, the near arm over everything but the shoulder
    // piece.
    void de_perfil() {
        costas();
        braco(1);
        escudo();
        pernas();
        tronco();
        cabeca();
        braco(0);
        ombreiras();
    }

    // Turns the part as the figure is turned, and lights it only then: light stays at the upper left.
    void por(Camada parte, bool sombra = true, Luz luz = {}) {
        // Lying down comes before mirroring: the fall puts the head to the left, and a figure that
        // looks right then gets it to the right.
        if (pose_.deitado) parte = parte.tombada();
        if (direita_) parte = parte.espelhada();
        if (luz.claro || luz.escuro) parte.iluminar(luz.claro, luz.escuro);
        tela_.assentar(parte, sombra);
    }

    const Molde& molde(std::string_view tipo, std::string_view nome) const {
        // Asks with the side as drawn, so never for "right". A side without a grid gets the front
        // one.
        return roupas_.achar(tipo, nome, nome_do_lado(lado_));
    }
    // Measures the first row only, so that row must have the full width of the grid.
    static int largura(const Molde& m) { return static_cast<int>(m.linhas[0].size()); }
    // For what sits on the head, the first number is the row counted from the top of the skull.
    int linha_da_cabeca(const Molde& m) const { return TOPO_DO_CRANIO + m.numeros[0] + cabeca_.y; }
    static Camada carimbo(std::span<const std::string> linhas, int x, int y, std::span<const Tinta> cores) {
        Camada parte;
        parte.carimbar(linhas, x, y, cores);
        return parte;
    }

    // ---------------------------------------------------------------- head

    void ponto_do_rosto(Camada& p, int x, int y, std::string_view cor, int tom) const {
        // Points of the face are fixed: neither the light nor the shadow of a hood in `cranio`
        // changes them.
        p.ponto(x + cabeca_.x, y + cabeca_.y, tinta(cor), tom, true);
    }

    void ponto_do_olho(Camada& p, int x, int y, char letra) const {
        const std::string_view cabelo = quem_.cabelo ? std::string_view(quem_.cabelo->cores[0]) : "wood";
        if (letra == 'K') ponto_do_rosto(p, x, y, "ink", 1);
        if (letra == 'W') ponto_do_rosto(p, x, y, "snow", quem_.pele.starts_with("skinA") ? 5 : 4);
        if (letra == 'i') ponto_do_rosto(p, x, y, quem_.iris, 3);
        if (letra == 'k') ponto_do_rosto(p, x, y, cabelo, 2);
    }

    void rosto_de_frente(Camada& p) const {
        // Eyes given by the pose go before those of the recipe.
        const Olhar olho = olhar(pose_.olhos.empty() ? quem_.olhos : pose_.olhos);
        for (int j : {0, 1}) {
            for (int i : {0, 1}) {
                const char letra = (j ? olho.baixo : olho.cima)[i];
                // Both eyes read the same letters, one from the left and one from the right: i = 0
                // is column 28 here and 33 there.
                ponto_do_olho(p, 28 + i, 28 + j, letra);
                ponto_do_olho(p, 33 - i, 28 + j, letra);
            }
        }
        if (!quem_.tem("shadow"))
            for (int x : {30, 31}) ponto_do_rosto(p, x, 31, quem_.pele, 2);
        if (quem_.tem("blush"))
            for (int x : {27, 34}) ponto_do_rosto(p, x, 30, "rose", 4);
        if (quem_.tem("smile"))
            for (int x : {29, 32}) ponto_do_rosto(p, x, 30, quem_.pele, 2);
        if (quem_.tem("patch")) {
            // Drawn after the eyes, so that it covers the one on the viewer's right; the last
            // three points are the strap across the forehead.
            static constexpr Lugar tapa_olho[] = {{32, 27}, {33, 27}, {32, 28}, {33, 28}, {34, 28},
                                                  {32, 29}, {33, 29}, {31, 26}, {30, 25}, {29, 24}};
            for (Lugar l : tapa_olho) ponto_do_rosto(p, l.x, l.y, "ink", 1);
        }
        if (quem_.tem("glasses")) {
            const int aro = quem_.pele.starts_with("skinA") ? 3 : 1;
            for (int x : {27, 30, 31, 34}) ponto_do_rosto(p, x, 28, "ink", 2);
            for (int x : {28, 29, 32, 33}) ponto_do_rosto(p, x, 30, "ink", aro);
        }
    }

    void rosto_de_perfil(Camada& p) const {
        if (!pose_.olhos.empty()) {  // shut, or hurt
            for (int x : {27, 28}) ponto_do_rosto(p, x, 29, "ink", 1);
        } else {
            const Olhar olho = olhar(quem_.olhos);
            for (int j : {0, 1}) {
                const std::string_view linha = j ? olho.baixo : olho.cima;
                // In profile each row shrinks to one dark or iris point in column 28, with white
                // behind it if the row has any. "bold" gives K and W above, i and W below; the
                // usual eye gives K above i.
                ponto_do_olho(p, 28, 28 + j, j && linha.find('i') != linha.npos ? 'i' : 'K');
                if (linha.find('W') != linha.npos) ponto_do_olho(p, 29, 28 + j, 'W');
            }
        }
        if (!quem_.tem("shadow"))
            for (int x : {26, 27}) ponto_do_rosto(p, x, 31, quem_.pele, 2);
        // The ear is not fixed, so unlike the face it takes light and shadow.
        if (!cabelo_coberto() && !quem_.usa_chapeu({"helm"}))
            for (int y : {29, 30}) p.ponto(32 + cabeca_.x, y + cabeca_.y, tinta(quem_.pele), 2);  // ear
    }

    bool cabelo_coberto() const {
        // Under these no hair grid is drawn; some of them still let the bangs show, see `cabelo`.
        return quem_.usa_chapeu({"hood", "greathelm", "wolf", "coif", "veil", "cobra"});
    }

    void cranio() {
        const Molde& m = molde("skull", "skull");
        const Tinta pele[] = {tinta(quem_.pele)};
        Camada p = carimbo(m.linhas, MEIO - largura(m) / 2 + cabeca_.x, linha_da_cabeca(m), pele);
        if (frente_) rosto_de_frente(p);
        if (perfil_) rosto_de_perfil(p);
        // Comes after the face, so that everything but its fixed points goes dark and the eyes
        // still stand out.
        if (quem_.tem("shadow"))
            for (auto& ponto : p.pontos())
                if (ponto.cheio() && !ponto.fixo) ponto.rampa = 0, ponto.tom = 1;
        // Only the lower right edges are darkened; the skin gets no lighter rim.
        por(std::move(p), true, {0, 1});
    }

    void barba() {
        if (!quem_.barba || lado_ == Lado::Cima) return;
        const Molde& m = molde("beard", quem_.barba->nome);
        const Peca cabelo = quem_.cabelo.value_or(Peca{"", {"wood"}});
        // A beard takes its own colour, else that of the hair, else wood.
        const Tinta cor[] = {(quem_.barba->cores.empty() ? cabelo : *quem_.barba).cores_ou({"wood"})[0]};
        // The half is rounded up, so a grid of odd width sits further left: 5 points start at
        // column 28, not 29.
        por(carimbo(m.linhas, MEIO - (largura(m) + 1) / 2 + cabeca_.x, linha_da_cabeca(m), cor));
    }

    void cabelo() {
        if (!quem_.cabelo) return;
        const Tinta cor = tinta(quem_.cabelo->cores[0]);
        if (!cabelo_coberto()) {
            const Molde& m = molde("hair", quem_.cabelo->nome);
            const auto fita = quem_.vestes.find("ribbon");
            const Tinta cores[] = {
                cor, fita == quem_.vestes.end() ? tinta("rose") : fita->second.cores_ou({"rose"})[0]};
            Camada p = carimbo(m.linhas, 25 + cabeca_.x, linha_da_cabeca(m), cores);
            aparar(p);
            por(std::move(p));
        }
        if (lado_ != Lado::Cima && quem_.usa_chapeu({"hood", "wolf", "veil", "cobra"})) {
            const Molde& m = molde("bangs", "bangs");
            const Tinta cores[] = {cor};
            // The bangs start one point further forward in profile.
            por(carimbo(m.linhas, (perfil_ ? 26 : 27) + cabeca_.x, linha_da_cabeca(m), cores));
        }
    }

    // Cuts off the hair that would stick out of the hats.
    void aparar(Camada& p) const {
        // The second number of a hat is the row, from the top of the skull, down to which hair is
        // cut; -9 or less cuts nothing. It is read from the front grid on every side, and of
        // several hats the deepest cut wins. With 2 and an unmoved head, rows 0 to 24 are emptied.
        int corte = -9;
        for (const Peca& c : quem_.chapeus) corte = std::max(corte, roupas_.achar("hat", c.nome).numeros[1]);
        if (corte <= -9) return;
        for (int y = 0; y < TOPO_DO_CRANIO + corte + cabeca_.y; ++y)
            for (auto& ponto : p.linha(y)) ponto.rampa = -1;
    }

    void chapeus() {
        // Sorted in a copy, as the recipe must not change. Masks go first and so lie under the
        // hats, which keep their order among themselves.
        auto ordem = quem_.chapeus;
        std::ranges::stable_partition(ordem, [](const Peca& c) { return c.nome == "mask"; });
        for (const Peca& c : ordem) {
            const Molde& m = molde("hat", c.nome);
            por(carimbo(m.linhas, MEIO - largura(m) / 2 + cabeca_.x, linha_da_cabeca(m),
                        c.cores_ou({"violet", "gold", "gold", "gold"})));
        }
    }

    void cabeca() {
        cranio();
        barba();
        cabelo();
        chapeus();
    }

    // ---------------------------------------------------------------- legs and trunk

    void perna(int qual) {
        const auto [adiante, erguida] = pose_.pernas[qual];
        // A lifted foot shortens the leg from below. Seen from the front or the back, a trunk that
        // rises pulls the top of the leg up with it, so that no gap opens between them.
        const int fim = SOLA - erguida, inicio = perfil_ ? 39 : 39 + std::min(0, corpo_.y - altura_);
        const int longe = perfil_ ? qual : 0;  // the far leg is one step darker
        Camada p;
        for (int y = inicio; y <= fim; ++y) {
            // The last two rows are the boot, wherever the foot ends.
            const Tinta cor = tinta(y > fim - 2 ? quem_.bota : quem_.calca);
            // Only the rows above 41 go sideways with the trunk; the foot stays where the step put
            // it.
            int x = (qual ? 32 + largo_ : 27 - largo_) + adiante + (y < 41 ? corpo_.x : 0);
            if (perfil_) {
                // In profile the leg slants from the hip, which follows the trunk, to the foot.
                // With a step of 4 and the trunk at rest, the near leg is at column 29 in row 38,
                // 27 in row 40 and 25 in row 43. The 1 keeps a leg lifted by five rows from
                // dividing by zero.
                const double t = (y - 38) / static_cast<double>(std::max(1, fim - 38));
                x = 29 + qual + static_cast<int>(std::nearbyint(-adiante * t + (1 - t) * corpo_.x));
            }
            for (int i = 0; i < 3; ++i) p.ponto(x + i, y, cor, 3 - longe);
            if (perfil_ && y == fim) p.ponto(x - 1, y, cor, 3 - longe);  // toe
        }
        por(std::move(p));
    }

    void pernas() {
        // The far leg comes first, so that the near one covers it.
        perna(perfil_ ? 1 : 0);
        perna(perfil_ ? 0 : 1);
    }

    // Rows from the belt down stay with the ground while the trunk moves; the hem sways.
    void roupa_longa(const std::vector<Tinta>& cores) {
        auto linhas = molde("long", quem_.roupa.nome).linhas;
        // A child's trunk starts three rows lower, so three rows are left out and the hem still
        // ends on row 42. The grid needs at least ten rows.
        if (crianca_) linhas = {linhas[0], linhas[1], linhas[4], linhas[5], linhas[7], linhas[8], linhas[9]};
        if (largo_)
            for (auto& l : linhas) l = l.substr(0, 6) + l.substr(5, 2) + l.substr(6);
        const int n = static_cast<int>(linhas.size()), x = 25 - largo_;
        Camada p;
        // Goes from the hem upwards, so that a trunk that sinks covers the skirt and not the other
        // way round.
        for (int j = n - 1; j >= 0; --j) {
            const int y = TOPO_DO_TRONCO + altura_ + j;
            const std::span linha(&linhas[j], 1);
            if (j >= 5) {
                // The last three rows swing with the pose instead of following the trunk.
                p.carimbar(linha, x + (j >= n - 3 ? pose_.balanco : corpo_.x), y, cores);
                continue;
            }
            p.carimbar(linha, x + corpo_.x, y + corpo_.y - altura_, cores);
            // When the trunk rises, the row it leaves open above the skirt is filled with the
            // skirt's first row.
            if (j == 4 && corpo_.y < altura_) p.carimbar(std::span(&linhas[5], 1), x + corpo_.x, y, cores);
        }
        por(std::move(p));
    }

    void roupa_curta(const std::vector<Tinta>& cores) {
        auto linhas = molde("top", quem_.roupa.nome).linhas;
        if (crianca_) {
            // A child's top loses its third row and keeps five at most.
            linhas.erase(linhas.begin() + 2);
            linhas.resize(std::min<size_t>(5, linhas.size()));
        }
        if (largo_)
            for (auto& l : linhas) l = l.substr(0, 3) + l.substr(2, 3) + l[5] + l.substr(5);
        Camada p = carimbo(linhas, (perfil_ ? 28 : 27) - largo_ + corpo_.x, TOPO_DO_TRONCO + corpo_.y, cores);
        if (const auto listras = quem_.vestes.find("stripes"); listras != quem_.vestes.end()) {
            const Tinta cor = listras->second.cores_ou({"sea"})[0];
            for (int y : {34 + corpo_.y, 36 + corpo_.y})
                for (int i = 0; i < p.lado(); ++i)
                    if (p.em(i, y).rampa == cores[0].rampa) p.ponto(i, y, cor, 3);
        }
        por(std::move(p));
    }

    void tronco() {
        // The fourth colour is skin unless the recipe names one, so a grid can leave parts of the
        // body bare.
        const auto cores = quem_.roupa.cores_ou({"sea", "wood", "gold", quem_.pele});
        // The kind of grid picks the way of drawing; whatever is not "long" is looked up as a top.
        if (roupas_.tipo_de(quem_.roupa.nome) == "long")
            roupa_longa(cores);
        else
            roupa_curta(cores);
        // The later ones lie over the earlier ones.
        veste("apron", false, perfil_ ? -largo_ : 0);
        veste("tabard", false);
        veste("scarf");
        veste("fur");
        veste("chain", false);
    }

    // ---------------------------------------------------------------- worn on top

    void veste(const std::string& nome, bool sombra = true, int dx = 0, std::string_view usual = "gold") {
        const auto achada = quem_.vestes.find(nome);
        if (achada == quem_.vestes.end()) return;
        // Without a grid for this side, `molde` would give the front one and show it on the back
        // or in profile. Only the fur accepts that.
        if (!frente_ && !roupas_.procurar("worn", nome, nome_do_lado(lado_)) && nome != "fur") return;
        const Molde& m = molde("worn", nome);
        const bool sem_cor = achada->second.cores.empty();
        // If the recipe names no colours at all, the second slot becomes a lighter wood instead of
        // the usual colour.
        const auto cores = achada->second.cores_ou({"wood", sem_cor ? "wood+1" : usual, usual, usual});
        // For things worn on the body the two numbers are column and row in the frame, unlike
        // those of the head.
        por(carimbo(m.linhas, m.numeros[0] + corpo_.x + dx, m.numeros[1] + corpo_.y, cores), sombra);
    }

    void ombreiras() {
        const auto achada = quem_.vestes.find("pauldron");
        if (achada == quem_.vestes.end()) return;
        const Molde& m = molde("worn", "pauldron");
        const auto cores = achada->second.cores_ou({"ink+2", "gold", "gold", "gold"});
        const int x = m.numeros[0] + corpo_.x, y = m.numeros[1] + corpo_.y;
        if (perfil_) {
            por(carimbo(m.linhas, x, y, cores));
            return;
        }
        // One grid serves both shoulders, 11 points apart; a stout body pushes each one point
        // outwards.
        por(carimbo(m.linhas, x - largo_, y, cores));
        por(carimbo(m.linhas, x + 11 + largo_, y, cores));
    }

    void capa() {
        const auto achada = quem_.vestes.find("cape");
        if (achada == quem_.vestes.end()) return;
        const Molde& m = molde("worn", "cape");
        const auto cores = achada->second.cores_ou({"rose", "gold", "gold", "gold"});
        Camada p;
        for (int j = 0; j < static_cast<int>(m.linhas.size()); ++j)
            p.carimbar(std::span(&m.linhas[j], 1), m.numeros[0] + corpo_.x + (j > 5 ? pose_.balanco : 0),
                       m.numeros[1] + corpo_.y + j, cores);
        por(std::move(p));
    }

    void costas() {
        capa();
        veste("quiver");
        veste("pack", true, 0, "wood");
    }

    // ---------------------------------------------------------------- arms

    // Where arm and fist are when nothing moves them.
    struct Braco {
        Lugar ombro, punho;
    };
    Braco em_repouso(int qual, const Peca* objeto) const {
        if (perfil_) {
            const Lugar ombro = {qual == 0 ? 30 : 29, 34};
            if (!objeto) return {ombro, qual == 0 ? Lugar{28, 38} : Lugar{26, 37}};
            // In profile forward is left, so reach is negative: a spear with -4 puts the near fist
            // in column 22, an axe with -5 in column 21.
            return {ombro,
                    qual == 0 ? Lugar{26 + empunhadura(objeto->nome).alcance_lado, 37} : Lugar{25, 37}};
        }
        // Hand 0 is on the viewer's left from the front and on the right from behind.
        const bool a_esquerda = (qual == 0) == frente_;
        const Lugar ombro = {a_esquerda ? 25 - largo_ : 35 + largo_, 34};
        if (!objeto) return {ombro, {ombro.x, 38}};
        // A fist that holds something stands at least one point outside the shoulder. The reach
        // adds to that: an axe with -1 gives -2, so column 23 on the left and 37 on the right.
        const int fora = empunhadura(objeto->nome).alcance_frente - 1;
        return {ombro, {ombro.x + (a_esquerda ? fora : -fora), 37}};
    }

    Lugar achar_punho(int qual, Lugar repouso) const {
        const Pose::Mao& mao = pose_.maos[qual];
        // A fist at rest follows the trunk, and a child's sits one row higher. A fist placed by
        // the pose ignores the trunk's movement and is only fitted to the width and height of the
        // body.
        if (!mao.punho)
            return {repouso.x + mao.desvio.x + corpo_.x, repouso.y + mao.desvio.y + corpo_.y - crianca_};
        const int fora = perfil_ ? 0 : mao.punho->x < MEIO ? -largo_ : largo_;
        return {mao.punho->x + fora, mao.punho->y + altura_};
    }

    int direcao_do_objeto(int qual, const Peca& objeto) const {
        if (pose_.maos[qual].direcao) return *pose_.maos[qual].direcao;
        const int direcao = empunhadura(objeto.nome).em_repouso(lado_);
        if (qual == 0 || perfil_) return direcao;
        // Direction 7 becomes 1, and 8, which is up mirrored, becomes plain up. In profile both
        // hands hold things the same way.
        return direcao < 8 ? (8 - direcao) % 8 : 0;  // the other hand holds it mirrored
    }

    Tinta cor_da_manga() const {
        if (quem_.roupa.nome == "bare") return tinta(quem_.pele);
        return quem_.manga ? tinta(*quem_.manga) : quem_.roupa.cores_ou({"sea"})[0];
    }

    void braco(int qual) {
        // The recipe may name fewer things than there are hands.
        const Peca* objeto = static_cast<size_t>(qual) < quem_.maos.size() ? &quem_.maos[qual] : nullptr;
        const Braco repouso = em_repouso(qual, objeto);
        const Lugar ombro = {repouso.ombro.x + corpo_.x, repouso.ombro.y + corpo_.y};
        const Lugar punho = achar_punho(qual, repouso.punho);
        // Kept even when the hand is empty, since the shield and the finished figure need it.
        punhos_[qual] = punho;
        // Drawn before sleeve and hand, so that the fingers close over it. With `maos_vazias` the
        // thing is missing, but the arm still rests as if it held it.
        if (objeto && !pose_.maos_vazias)
            por(desenhar_objeto(roupas_, *objeto, {punho.x + 1, punho.y + 1},
                                direcao_do_objeto(qual, *objeto)),
                true, {0, 0});

        const Tinta pano = cor_da_manga();
        const int dx = punho.x - ombro.x, dy = punho.y - ombro.y;
        // One step for each point of the longer distance leaves no holes: from (25, 34) to (29,
        // 37) there are 4 steps, and the first lands on (26, 35). The 1 avoids dividing by zero
        // when the fist lies on the shoulder.
        const int passos = std::max({std::abs(dx), std::abs(dy), 1});
        Camada manga;
        for (int k = 0; k <= passos; ++k) {
            const int x = static_cast<int>(std::nearbyint(ombro.x + dx * k / static_cast<double>(passos)));
            const int y = static_cast<int>(std::nearbyint(ombro.y + dy * k / static_cast<double>(passos)));
            for (int i : {0, 1})
                for (int j : {0, 1}) manga.ponto(x + i, y + j, pano, perfil_ && qual ? 2 : 3);
            // A wide sleeve grows by one point on each side over the last three steps before the
            // fist.
            if (quem_.tem("wide") && passos - 3 <= k && k < passos)
                for (int i : {-1, 2}) manga.ponto(x + i, y + 1, pano, 3);
        }
        por(std::move(manga));

        Camada mao;
        for (int i : {0, 1})
            for (int j : {0, 1})
                mao.ponto(punho.x + i, punho.y + j, tinta(quem_.luva.value_or(quem_.pele)),
                          quem_.luva ? 3 : 4);
        // Without shadow, or the hand would draw a dark line on its own sleeve.
        por(std::move(mao), false);
    }

    void escudo() {
        if (!quem_.escudo) return;
        // Has no view from behind of its own: there the front grid is used.
        const Molde& m = roupas_.achar("shield", quem_.escudo->nome, perfil_ ? "left" : "down");
        const Lugar punho = punhos_[1];
        por(carimbo(m.linhas, punho.x + 1 - largura(m) / 2 + frente_, punho.y - 4,
                    quem_.escudo->cores_ou({"ink+1", "sea", "gold"})),
            true, {0, 0});
    }

    const GuardaRoupa& roupas_;
    const Receita& quem_;
    // Recipe, pose and wardrobe are only referred to, so they must outlive the painter.
    const Pose& pose_;
    const bool direita_;
    const Lado lado_;  // right is drawn as left and mirrored part by part
    const bool perfil_, frente_, crianca_;
    // `altura_` counts rows downwards: 3 for a child, -1 for somebody tall.
    const int largo_, altura_;
    // Already contains `altura_`; code that needs the pose's movement alone subtracts it again.
    const Lugar corpo_;
    Lugar cabeca_;
    std::array<Lugar, 2> punhos_{};
    Camada tela_;
};

}  // namespace

Figura desenhar_pessoa(const GuardaRoupa& roupas, const Receita& quem, Lado lado, const Pose& pose) {
    return Pintor(roupas, quem, lado, pose).pintar();
}
