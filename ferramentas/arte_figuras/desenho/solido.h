// Solido draws monsters and animals out of solids: eggs, limbs and plates at real coordinates around the
// feet, times a size. So one recipe gives every size, while eyes, teeth and weapons are text grids that are
// only moved: they stay crisp.
//
// x grows to the right and y downwards, both from the point between the feet; above the ground y is negative.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "ferramentas/arte_figuras/desenho/objetos.h"

struct Vetor {
    double x = 0, y = 0;
};

// What makes one monster of a family another one: its colours and its size.
struct Aparencia {
    int grau = 0;  // 0, 1, 2: young, seasoned, leader
    double tamanho = 1;
    std::map<std::string, Tinta, std::less<>> cores;  // by part: "pele", "pano", "enfeite", …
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

    // One of three values by the monster's grade.
    template <class... T>
    auto grau(T... valores) const {
        using U = std::common_type_t<T...>;
        const U todos[] = {static_cast<U>(valores)...};
        return todos[aparencia_.grau];
    }
    int grau() const { return aparencia_.grau; }
    // The colour of a part: what this monster wears, else what its grade wears.
    template <class... T>
    Tinta cor(std::string_view parte, T... por_grau) const {
        const auto achada = aparencia_.cores.find(parte);
        return achada == aparencia_.cores.end() ? Tinta(grau(por_grau...)) : achada->second;
    }
    void tamanho(double base) { escala_ = base * aparencia_.tamanho; }
    double escala() const { return escala_; }

    // Front and back share a body; the back leaves out the face and everything painted on the chest.
    bool frente() const { return lado_ != Lado::Esquerda; }
    bool perfil() const { return lado_ == Lado::Esquerda; }
    bool costas() const { return lado_ == Lado::Cima; }

    void ovo(double x, double y, double rx, double ry, Tinta cor, DoOvo como = {2, 3, true, true, 1000});
    void face(double x, double y, double rx, double ry, Tinta cor, DoOvo como = {2, 3, true, true, 1000});
    void membro(Vetor de, Vetor ate, double grossura_de, double grossura_ate, Tinta cor,
                DaParte como = {3, true});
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

    Camada& camada() { return camada_; }

  private:
    Vetor no_quadro(double x, double y) const;
    void carimbar(std::span<const std::string> linhas, double x, double y, std::vector<Tinta> cores,
                  bool sombra);

    const GuardaRoupa& roupas_;
    const Aparencia& aparencia_;
    const Lado lado_;
    double escala_ = 1;
    Camada camada_;
};
