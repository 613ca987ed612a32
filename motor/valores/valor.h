// Valor is the JSON-shaped value that data tables, character records, messages and database rows are made of:
// null, bool, 64-bit integer, 64-bit real, text, list or dictionary.
//
// Lists and dictionaries are shared by reference: copying a Valor copies the reference, only `clonar` makes a
// second one. So what one holder writes, every holder sees, and writing works through a const Valor.
// Dictionaries keep the order in which keys were put.
//
// Reading is total: a missing key, a wrong type or an index out of range give null or the default; nothing is
// inserted by reading and nothing throws. A value belongs to one thread; a tree that nobody else holds may be
// moved to another thread.
//
//   Valor ficha = dic({{"nome", "Lia"}, {"nivel", 3}, {"bolsa", lista({1, 2})}});
//   ficha["nivel"].inteiro();                  // 3
//   ficha["bolsa"][9].texto("nada");           // "nada"
//   ficha.por("nivel", 4);
//   for (const auto& [chave, valor] : ficha.itens()) …
#pragma once

#include <concepts>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Valor {
  public:
    enum class Tipo : uint8_t { Nulo, Logico, Inteiro, Real, Texto, Lista, Dicionario };
    struct Item;

    Valor() noexcept { zerar(); }
    Valor(std::nullptr_t) noexcept { zerar(); }
    template <std::same_as<bool> B>  // a template, so that no pointer turns into true
    Valor(B v) noexcept { zerar(), b_.tipo = Tipo::Logico, b_.u.logico = v; }
    Valor(double v) noexcept { zerar(), b_.tipo = Tipo::Real, b_.u.real = v; }
    template <std::integral I>
        requires(!std::same_as<I, bool>)
    Valor(I v) noexcept {
        zerar(), b_.tipo = Tipo::Inteiro, b_.u.inteiro = static_cast<int64_t>(v);
    }
    Valor(const char* v) : Valor(std::string_view(v)) {}
    Valor(const std::string& v) : Valor(std::string_view(v)) {}
    Valor(std::string_view v);

    Valor(const Valor& o) noexcept : b_(o.b_) {
        if (contado()) ++*contador();
    }
    Valor(Valor&& o) noexcept : b_(o.b_) { o.zerar(); }
    Valor& operator=(const Valor& o) noexcept {
        Valor copia(o);
        std::swap(b_, copia.b_);
        return *this;
    }
    Valor& operator=(Valor&& o) noexcept {
        Valor velho(std::move(*this));  // keeps what held `o` alive until `o` is taken
        b_ = o.b_;
        o.zerar();
        return *this;
    }
    ~Valor() {
        if (contado() && --*contador() == 0) destruir();
    }

    Tipo tipo() const { return b_.tipo; }
    bool nulo() const { return tipo() == Tipo::Nulo; }
    bool eh_logico() const { return tipo() == Tipo::Logico; }
    bool eh_numero() const { return tipo() == Tipo::Inteiro || tipo() == Tipo::Real; }
    bool eh_texto() const { return tipo() == Tipo::Texto; }
    bool eh_lista() const { return tipo() == Tipo::Lista; }
    bool eh_dic() const { return tipo() == Tipo::Dicionario; }

    // The value as a C++ type. Only a number is a number here and only a text a text; anything else gives the
    // default. A real is cut towards zero for `inteiro`, and held within its range. For the game's loose
    // conversions see JS in comum/js.h.
    bool logico(bool padrao = false) const { return eh_logico() ? b_.u.logico : padrao; }
    int64_t inteiro(int64_t padrao = 0) const;
    double real(double padrao = 0) const;
    std::string texto(std::string_view padrao = {}) const {
        return std::string(eh_texto() ? vista() : padrao);
    }
    // The text without a copy: valid only until this Valor or the container that holds it changes.
    std::string_view vista() const;

    // Number of elements or keys; 0 for anything else.
    size_t tamanho() const;
    bool vazio() const { return tamanho() == 0; }

    const Valor& operator[](std::string_view chave) const;
    const Valor& operator[](const char* chave) const { return (*this)[std::string_view(chave)]; }
    template <std::integral I>
    const Valor& operator[](I i) const {
        return elemento(static_cast<int64_t>(i));
    }
    bool tem(std::string_view chave) const;  // also true when the key holds null

    // For range loops; empty for other types. The container must not change its size meanwhile: loop over a
    // copy of the keys (`chaves`) for that. What they give keeps the container alive, so a loop may run over a
    // value that a function has just made.
    template <class T>
    class Faixa;
    Faixa<Valor> elementos() const;
    Faixa<Item> itens() const;
    std::vector<std::string> chaves() const;

    // Writing, through the shared reference. On a value of another type these do nothing and say false.
    bool por(std::string_view chave, Valor valor) const;
    bool tirar(std::string_view chave) const;
    bool por(size_t indice, Valor valor) const;  // within the list only
    bool juntar(Valor valor) const;              // at the end of a list
    bool inserir(size_t indice, Valor valor) const;
    bool tirar_em(size_t indice) const;
    bool redimensionar(size_t tamanho) const;  // new places hold null
    void esvaziar() const;
    // The dictionary or list under a key, put there first when the key holds anything else.
    Valor dic_em(std::string_view chave) const;
    Valor lista_em(std::string_view chave) const;
    // Every key of `outro` put into this dictionary, overwriting.
    void fundir(const Valor& outro) const;

    // A deep copy that shares nothing changeable with this one. Numbers stay what they are.
    Valor clonar() const;
    // The same, with every number a finite real or null: what a trip through JSON text gives.
    Valor clonar_com_reais() const;
    // The same list or dictionary, not an equal one.
    bool mesmo(const Valor& o) const { return contado() && b_.tipo == o.b_.tipo && b_.u.no == o.b_.u.no; }
    // Equal in content; 5 equals 5.0; dictionaries regardless of the order of keys.
    bool operator==(const Valor& o) const;

    static Valor nova_lista(size_t reserva = 0);
    static Valor novo_dic(size_t reserva = 0);

  private:
    struct NoTexto;
    struct NoLista;
    struct NoDic;
    // Texts up to 14 bytes live inside the value: most keys and ids never touch the heap.
    static constexpr uint8_t CURTO = 14, LONGO = 255;
    struct Corpo {
        union U {
            bool logico;
            int64_t inteiro;
            double real;
            void* no;
            char curto[8];
        } u;
        char mais[6];
        uint8_t tamanho;
        Tipo tipo;
    } b_;
    static_assert(sizeof(Corpo) == 16);

    void zerar() noexcept { std::memset(static_cast<void*>(&b_), 0, sizeof b_); }
    bool contado() const { return b_.tipo >= Tipo::Lista || (b_.tipo == Tipo::Texto && b_.tamanho == LONGO); }
    // Every counted node begins with its count.
    uint32_t* contador() const { return static_cast<uint32_t*>(b_.u.no); }
    void destruir() noexcept;
    template <class F>
    Valor copiar(F folha) const;
    const Valor& elemento(int64_t i) const;
    NoLista* no_lista() const { return static_cast<NoLista*>(b_.u.no); }
    NoDic* no_dic() const { return static_cast<NoDic*>(b_.u.no); }
};

struct Valor::Item {
    Valor texto_chave;
    Valor valor;

    std::string_view chave() const { return texto_chave.vista(); }
    // So that `for (const auto& [chave, valor] : v.itens())` gives a view and the value.
    template <size_t N>
    decltype(auto) get() const {
        if constexpr (N == 0)
            return chave();
        else
            return (valor);
    }
};
template <class T>
class Valor::Faixa {
  public:
    Faixa() = default;
    Faixa(const Valor& dono, std::span<const T> vista) : dono_(dono), vista_(vista) {}
    const T* begin() const { return vista_.data(); }
    const T* end() const { return vista_.data() + vista_.size(); }
    size_t size() const { return vista_.size(); }
    bool empty() const { return vista_.empty(); }
    const T& operator[](size_t i) const { return vista_[i]; }
    const T& front() const { return vista_.front(); }
    const T& back() const { return vista_.back(); }
    Faixa first(size_t n) const { return {dono_, vista_.first(n)}; }
    operator std::span<const T>() const { return vista_; }

  private:
    Valor dono_;
    std::span<const T> vista_;
};
// What an algorithm found in it stays there as long as the container does.
template <class T>
inline constexpr bool std::ranges::enable_borrowed_range<Valor::Faixa<T>> = true;
template <>
struct std::tuple_size<Valor::Item> : std::integral_constant<size_t, 2> {};
template <>
struct std::tuple_element<0, Valor::Item> {
    using type = std::string_view;
};
template <>
struct std::tuple_element<1, Valor::Item> {
    using type = const Valor;
};

Valor dic(std::initializer_list<std::pair<std::string_view, Valor>> itens = {});
Valor lista(std::initializer_list<Valor> elementos = {});
