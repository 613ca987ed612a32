// A plain struct that names its members once can be read and written as a Valor: by tests, tools and logs.
//
//   struct EstadoDeVida {
//       double hp = 0, mana = 0;
//       bool morto = false;
//       void campos(auto&& f) { f("hp", hp), f("mana", mana), f("morto", morto); }
//   };
//   em_valor(vida);                                   // {"hp": 10, "mana": 3, "morto": false}
//   de_valor(vida, dic({{"hp", 5}}));                 // the other members stay
//
// Numbers, texts, Valor, optional, and lists, sets and maps of such things work too. What has no such form (a
// function, a pointer) is null, and stays as it is when written; so does a number for which there is a text.
// `f.ou("hp", hp)` names a member that also stays when it would become 0 or "".
#pragma once

#include <concepts>
#include <cstdlib>
#include <optional>
#include <string>
#include <type_traits>

#include "motor/tempo/relogio.h"
#include "motor/valores/valor.h"

template <class T>
Valor em_valor(const T& t);
template <class T>
void de_valor(T& t, const Valor& v);

namespace espelho {

template <class T>
concept Struct = requires(T& t) {
    t.campos([](const char*, auto&) {});
};
template <class T>
concept Mapa = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template <class T>
concept Conjunto = !Mapa<T> && requires {
    typename T::key_type;
};
template <class T>
concept Fila = requires(T& t, typename T::value_type v) {
    t.push_back(v);
};
template <class T>
concept Talvez = std::is_same_v<T, std::optional<typename T::value_type>>;

inline std::string chave_de(const std::string& s) { return s; }
template <std::integral I>
std::string chave_de(I i) {
    return std::to_string(i);
}
template <class K>
K de_chave(std::string_view texto) {
    if constexpr (std::is_integral_v<K>)
        return static_cast<K>(std::strtoll(std::string(texto).c_str(), nullptr, 10));
    else
        return K(texto);
}

// What `campos` is called with.
struct Leitor {
    const Valor& de;

    void operator()(const char* nome, auto& membro) const {
        if (de.tem(nome)) de_valor(membro, de[nome]);
    }
    void ou(const char* nome, auto& membro) const {
        const Valor& v = de[nome];
        if (v.eh_texto() ? !v.vista().empty() : v.eh_numero() ? v.real() != 0 : !v.nulo())
            de_valor(membro, v);
    }
};
struct Escritor {
    const Valor& em;

    void operator()(const char* nome, auto& membro) const { em.por(nome, em_valor(membro)); }
    void ou(const char* nome, auto& membro) const { (*this)(nome, membro); }
};

}  // namespace espelho

template <class T>
Valor em_valor(const T& t) {
    if constexpr (std::is_constructible_v<Valor, const T&>) {
        return Valor(t);
    } else if constexpr (std::is_same_v<T, Monotonico>) {
        return t.ms;
    } else if constexpr (requires {
                             { t.valor() } -> std::same_as<Valor>;
                         }) {
        return t.valor();  // has a form of its own
    } else if constexpr (espelho::Struct<T>) {
        const Valor r = dic();
        const_cast<T&>(t).campos(espelho::Escritor{r});
        return r;
    } else if constexpr (espelho::Mapa<T>) {
        const Valor r = dic();
        for (const auto& [chave, valor] : t) r.por(espelho::chave_de(chave), em_valor(valor));
        return r;
    } else if constexpr (espelho::Conjunto<T>) {
        const Valor r = dic();
        for (const auto& chave : t) r.por(espelho::chave_de(chave), true);
        return r;
    } else if constexpr (espelho::Fila<T>) {
        const Valor r = lista();
        for (const auto& e : t) r.juntar(em_valor(e));
        return r;
    } else if constexpr (espelho::Talvez<T>) {
        return t ? em_valor(*t) : Valor();
    } else {
        return {};
    }
}

template <class T>
void de_valor(T& t, const Valor& v) {
    if constexpr (std::is_same_v<T, Valor>) {
        t = v;
    } else if constexpr (std::is_same_v<T, bool>) {
        t = v.logico(t);
    } else if constexpr (std::is_integral_v<T>) {
        t = static_cast<T>(v.inteiro(static_cast<int64_t>(t)));
    } else if constexpr (std::is_floating_point_v<T>) {
        t = static_cast<T>(v.real(t));
    } else if constexpr (std::is_same_v<T, std::string>) {
        t = v.texto(t);
    } else if constexpr (std::is_same_v<T, Monotonico>) {
        t.ms = v.inteiro();
    } else if constexpr (espelho::Struct<T>) {
        t.campos(espelho::Leitor{v});
    } else if constexpr (espelho::Mapa<T>) {
        t.clear();
        for (const auto& [chave, valor] : v.itens())
            de_valor(t[espelho::de_chave<typename T::key_type>(chave)], valor);
    } else if constexpr (espelho::Conjunto<T>) {
        t.clear();
        for (const auto& [chave, valor] : v.itens()) t.insert(espelho::de_chave<typename T::key_type>(chave));
    } else if constexpr (espelho::Fila<T>) {
        t.clear();
        for (const Valor& e : v.elementos()) de_valor(t.emplace_back(), e);
    } else if constexpr (espelho::Talvez<T>) {
        if (v.nulo())
            t.reset();
        else
            de_valor(t ? *t : t.emplace(), v);
    }
}
