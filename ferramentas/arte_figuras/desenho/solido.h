// Solido draws monsters and animals out of solids: eggs, limbs and plates at real coordinates around the
// feet, times a size. So one recipe gives every size, while eyes, teeth and weapons are text grids that are
// only moved: they stay crisp.
//
// x grows to the right and y downwards, both from the point between the feet; above the ground y is negative.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "ferramentas/arte_figuras/desenho/aparencia.h"
#include "ferramentas/arte_figuras/desenho/objetos.h"

struct Vetor {
    double x = 0, y = 0;
};

class Solido {
  public:
    enum class Olho { Redondo, Obliquo, Feroz, Ponto };

    struct DoOvo {
        double n = 2;  // 2 round, 4 a boulder
        int tom = 3;
        bool sombra = true;  // darkens what it touches underneath
        bool brilho = true;
        double so_acima = 1000;  // keeps only what lies above this height
    };
    struct DaParte {
        int tom = 3;
        bool sombra = true;
    };
    // A body on two legs. Colours that are missing follow the skin.
    struct DoCorpo {
        Tinta pano = {};
        double perna = 5, tronco = 8, largura = 5, braco = 7, cabeca = 5;
        double curva = 0;  // how far it stoops
        Tinta pes = {}, ventre = {};
        double grossura_braco = 1.6, grossura_perna = 1.9;
        Tinta tanga = {};
        std::function<void(double, double, double)> atras = nullptr;  // drawn first: tail, wings
    };
    // Where the head goes, and the height of the shoulders.
    struct Pescoco {
        double x, y, ombro;
    };

    Solido(const GuardaRoupa& roupas, const Aparencia& aparencia, Lado lado, Moldura moldura = MOLDURA_COMUM);

    // One of three values by the monster's grade; a single one is for all.
    template <class... T>
    auto grau(T... valores) const {
        using U = std::common_type_t<T...>;
        const U todos[] = {static_cast<U>(valores)...};
        return todos[std::min<size_t>(static_cast<size_t>(aparencia_.grau), sizeof...(T) - 1)];
    }
    int grau() const { return aparencia_.grau; }
    // The colour of a part: what this monster wears, else what its grade wears.
    template <class... T>
    Tinta cor(std::string_view parte, T... por_grau) {
        const auto achada = aparencia_.cores.find(parte);
        const Tinta cor = achada == aparencia_.cores.end() ? Tinta(grau(por_grau...)) : achada->second;
        if (parte == "pele") pele_ = cor;
        return cor;
    }
    void tamanho(double base) { escala_ = base * aparencia_.tamanho; }
    double escala() const { return escala_; }

    // A recipe draws the front and the left side. The back is the front turned round, without the face and
    // without what is painted on the chest; the right side is the left one turned round.
    bool frente() const { return !perfil(); }
    bool perfil() const { return lado_ == Lado::Esquerda || lado_ == Lado::Direita; }
    bool costas() const { return lado_ == Lado::Cima; }

    void ovo(double x, double y, double rx, double ry, Tinta cor, DoOvo como = {2, 3, true, true, 1000});
    void face(double x, double y, double rx, double ry, Tinta cor, DoOvo como = {2, 3, true, true, 1000});
    void membro(Vetor de, Vetor ate, double grossura_de, double grossura_ate, Tinta cor,
                DaParte como = {3, true});
    // A light that shines on its own: an eye, embers. It is all that is seen of a monster in the dark.
    void brilho(double x, double y, double raio, Tinta cor);
    // Horn, ear, wing, leaf, cloth.
    void placa(const std::vector<Vetor>& pontos, Tinta cor, DaParte como = {3, true});
    void placas(const std::vector<Vetor>& pontos, Tinta cor,
                DaParte como = {3, true});  // and its mirror image
    // A text grid around a point.
    void estampa(std::string_view linhas, double x, double y, std::vector<Tinta> cores, bool sombra = false);
    void molde(std::string_view tipo, std::string_view nome, double x, double y, std::vector<Tinta> cores);
    void olhos(double x, double y, double distancia, Tinta cor, Olho olho);
    void arma(std::string_view nome, double x, double y, int direcao, std::vector<std::string> cores = {});

    Pescoco bipede(Tinta pele, const DoCorpo& corpo);
    // From the side the near arm comes after head and body. Returns the hand.
    Vetor braco_proximo(double ombro, double braco, double curva, Tinta pele, double grossura);

    // How far a foot is from where it stands, in the step that the body is taking. `qual` is 0 for the left
    // or near foot, 1 for the other; the hind legs of beasts are 2 and 3.
    Vetor passo(int qual);
    // A leg from the hip to a foot that takes steps.
    void perna(int qual, Vetor quadril, Vetor pe, double grossura_de, double grossura_ate, Tinta cor,
               int tom = 3);
    int quadro() const { return std::max(0, quadro_do_passo_); }

    // What the body is doing, each from 0 to 1.
    struct Ato {
        double fase = 0;   // how much of the animation is over
        double recuo = 0;  // drawn back for a blow
        double golpe = 0;  // the blow itself
        double dor = 0;
        double morte = 0;

        // Where something is at rest, drawn back, and at the end of the blow.
        double entre(double repouso, double recuado, double batido) const {
            return repouso + (recuado - repouso) * recuo + (batido - repouso) * golpe;
        }
        Vetor entre(Vetor repouso, Vetor recuado, Vetor batido) const {
            return {entre(repouso.x, recuado.x, batido.x), entre(repouso.y, recuado.y, batido.y)};
        }
    };
    void agir(std::string_view animacao, int quadro);
    // Whoever asks dies in a way of his own: he is not flattened.
    Ato ato() {
        morre_por_si_ = true;
        return ato_;
    }
    bool morre_por_si() const { return morre_por_si_; }
    // The trail of a blow from one angle to another: 0 right, 90 down.
    void rastro(double x, double y, double raio, double de, double ate, double largura, Tinta cor = "snow");
    // What has been drawn so far breaks into shards: whole at 0, a heap at 1.
    void ruir(double quanto, int caco, double espalhar);
    // What has been drawn so far is all of one colour.
    void tingir(Tinta cor);

    // False for what glides, hops or is rooted: it moves as a whole.
    bool tem_pernas() const { return tem_pernas_; }

    // Where a hat, a scarf and a thing would go on this body. Two-legged bodies know it by themselves.
    void marcar_cabeca(double x, double topo) { cabeca_ = {x, topo}; }
    void marcar_pescoco(double x, double y, double largura) { pescoco_ = {{x, y}, largura}; }
    void marcar_mao(double x, double y) { mao_ = {x, y}; }
    // Where a rider sits.
    void marcar_assento(double x, double y) { assento_ = no_quadro(x, y); }
    std::optional<Lugar> assento() const;
    // Moves the ground point for what is drawn next, in art pixels: a cart stands behind its horse.
    void plantar(double dx, double dy) { plantado_ = {dx, dy}; }
    // Puts on what this monster wears beyond its family. Comes last.
    void vestir();

    Camada& camada() { return camada_; }

  private:
    bool virado() const { return lado_ == Lado::Direita || lado_ == Lado::Cima; }
    Vetor no_quadro(double x, double y) const;
    void carimbar(std::span<const std::string> linhas, double x, double y, std::vector<Tinta> cores,
                  bool sombra);

    void pintar_pelagem();
    void por_chapeu(const Peca& chapeu);
    void por_oculos();

    struct Gola {
        Vetor meio;
        double largura;
    };

    const GuardaRoupa& roupas_;
    const Aparencia& aparencia_;
    const Lado lado_;
    double escala_ = 1;
    Tinta pele_;
    Camada camada_;
    std::optional<Vetor> cabeca_, mao_, olhos_, assento_;
    Vetor plantado_;
    std::optional<Gola> pescoco_;
    bool armado_ = false, tem_pernas_ = false, morre_por_si_ = false;
    int quadro_do_passo_ = -1;
    Ato ato_;
};
