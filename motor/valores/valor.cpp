/*
 * Implements a value that keeps numbers, booleans and short texts within itself, and long texts,
 * lists and dictionaries in heap nodes with a count of owners. The changing methods are const
 * because they alter the node and not the handle, so a change shows in every Valor that shares the
 * node; clonar() gives separate containers. Dictionaries keep insertion order in a vector and find
 * keys by a scan while small, later through an index built on demand. Asking a value of the wrong
 * kind gives null, a default, false or an empty range. Replaced or removed values die only after
 * the container is consistent again.
 */
#include "motor/valores/valor.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

#include "motor/valores/dispersao.h"

namespace {
// Failed lookups return a reference to this one, so it has to outlive every call.
const Valor NULO;
// Up to here looking at every key is as fast as a table of hashes.
constexpr size_t SEM_INDICE = 12;
}  // namespace

// Header of a long text; its characters follow directly behind it in the same allocation.
struct Valor::NoTexto {
    uint32_t donos = 1;
    uint32_t tamanho = 0;
    char* dados() { return reinterpret_cast<char*>(this + 1); }
};

struct Valor::NoLista {
    uint32_t donos = 1;
    std::vector<Valor> elementos;
};

struct Valor::NoDic {
    uint32_t donos = 1;
    std::vector<Item> itens;
    // Open addressing: position + 1 in `itens`, 0 for free. Empty while small or out of date.
    std::vector<uint32_t> indice;

    static size_t dispersao(std::string_view chave) { return Dispersao{}(chave); }

    // The size is a power of two, so a mask can replace the modulo, and at least twice the number
    // of items: 13 items take 32 places, 17 take 64. Free places therefore remain, and every probe
    // comes to an end.
    void indexar() {
        size_t casas = 32;
        while (casas < itens.size() * 2) casas *= 2;
        indice.assign(casas, 0);
        for (size_t i = 0; i < itens.size(); ++i) anotar(i);
    }
    // Takes the first free place from the hash on. It does not look for an equal key.
    void anotar(size_t posicao) {
        const size_t mascara = indice.size() - 1;
        size_t casa = dispersao(itens[posicao].chave()) & mascara;
        while (indice[casa]) casa = (casa + 1) & mascara;
        indice[casa] = static_cast<uint32_t>(posicao + 1);
    }
    // The pointer holds only until the items change.
    Item* achar(std::string_view chave) {
        if (itens.size() <= SEM_INDICE) {
            for (Item& item : itens)
                if (item.chave() == chave) return &item;
            return nullptr;
        }
        // The index is missing after a removal, or when the dictionary has just outgrown the plain
        // scan.
        if (indice.empty()) indexar();
        const size_t mascara = indice.size() - 1;
        for (size_t casa = dispersao(chave) & mascara; indice[casa]; casa = (casa + 1) & mascara) {
            Item& item = itens[indice[casa] - 1];
            if (item.chave() == chave) return &item;
        }
        return nullptr;
    }
    // The key must not be present yet: achar() has to have been asked first.
    void acrescentar(Valor chave, Valor valor) {
        itens.push_back({std::move(chave), std::move(valor)});
        // Without an index there is nothing to update; the next achar() builds it if the size
        // calls for one.
        if (indice.empty()) return;
        if (itens.size() * 2 > indice.size())
            indexar();
        else
            anotar(itens.size() - 1);
    }
};

Valor::Valor(std::string_view v) {
    zerar();
    b_.tipo = Tipo::Texto;
    // A short text lies in b_ from its first byte, with its length in `tamanho`; LONGO there marks
    // a pointer to a node instead.
    if (v.size() <= CURTO) {
        b_.tamanho = static_cast<uint8_t>(v.size());
        if (!v.empty()) std::memcpy(reinterpret_cast<char*>(&b_), v.data(), v.size());
        return;
    }
    void* memoria = ::operator new(sizeof(NoTexto) + v.size());
    auto* no = new (memoria) NoTexto;
    no->tamanho = static_cast<uint32_t>(v.size());
    std::memcpy(no->dados(), v.data(), v.size());
    b_.u.no = no;
    b_.tamanho = LONGO;
}

// Frees the node without looking at `donos`, so it is for the last owner. Deleting a list or
// dictionary destroys its children in turn.
void Valor::destruir() noexcept {
    switch (b_.tipo) {
        case Tipo::Texto:
            ::operator delete(b_.u.no);
            break;
        case Tipo::Lista:
            delete no_lista();
            break;
        case Tipo::Dicionario:
            delete no_dic();
            break;
        default:
            break;
    }
}

// For a short text the view points into this Valor itself, so it must not outlive it, even if a
// copy does.
std::string_view Valor::vista() const {
    if (!eh_texto()) return {};
    if (b_.tamanho != LONGO) return {reinterpret_cast<const char*>(&b_), b_.tamanho};
    auto* no = static_cast<NoTexto*>(b_.u.no);
    return {no->dados(), no->tamanho};
}

// Drops the fraction towards zero, so -2.7 gives -2. NaN gives the default, and reals out of
// range, infinities included, are clamped because casting them would be undefined.
int64_t Valor::inteiro(int64_t padrao) const {
    if (tipo() == Tipo::Inteiro) return b_.u.inteiro;
    if (tipo() != Tipo::Real || std::isnan(b_.u.real)) return padrao;
    constexpr double LIMITE = 9223372036854774784.0;  // the largest real below 2^63
    return static_cast<int64_t>(std::clamp(b_.u.real, -LIMITE, LIMITE));
}

double Valor::real(double padrao) const {
    if (tipo() == Tipo::Real) return b_.u.real;
    return tipo() == Tipo::Inteiro ? static_cast<double>(b_.u.inteiro) : padrao;
}

size_t Valor::tamanho() const {
    if (eh_lista()) return no_lista()->elementos.size();
    return eh_dic() ? no_dic()->itens.size() : 0;
}

// The reference is good until the dictionary changes.
const Valor& Valor::operator[](std::string_view chave) const {
    const Item* item = eh_dic() ? no_dic()->achar(chave) : nullptr;
    return item ? item->valor : NULO;
}

// A negative index gives null; it does not count from the end.
const Valor& Valor::elemento(int64_t i) const {
    if (!eh_lista() || i < 0 || i >= static_cast<int64_t>(no_lista()->elementos.size())) return NULO;
    return no_lista()->elementos[static_cast<size_t>(i)];
}

bool Valor::tem(std::string_view chave) const { return eh_dic() && no_dic()->achar(chave); }

Valor::Faixa<Valor> Valor::elementos() const {
    if (!eh_lista()) return {};
    return {*this, no_lista()->elementos};
}

Valor::Faixa<Valor::Item> Valor::itens() const {
    if (!eh_dic()) return {};
    return {*this, no_dic()->itens};
}

// Copies the keys, so the caller may change the dictionary while going through them.
std::vector<std::string> Valor::chaves() const {
    std::vector<std::string> todas;
    todas.reserve(tamanho());
    for (const Item& item : itens()) todas.emplace_back(item.chave());
    return todas;
}

// An existing key keeps its position; a new one goes to the end.
bool Valor::por(std::string_view chave, Valor valor) const {
    if (!eh_dic()) return false;
    if (Item* item = no_dic()->achar(chave)) {
        // The old value may hold `chave` or this dictionary itself: it goes only after the new one stands.
        std::swap(item->valor, valor);
    } else {
        no_dic()->acrescentar(Valor(chave), std::move(valor));
    }
    return true;
}

bool Valor::tirar(std::string_view chave) const {
    Item* item = eh_dic() ? no_dic()->achar(chave) : nullptr;
    if (!item) return false;
    // Held until the return: `chave` may be a view into this very item, and destroying the value
    // may reach back to this dictionary.
    const Item velho = std::move(*item);
    auto& itens = no_dic()->itens;
    itens.erase(itens.begin() + (item - itens.data()));
    // Later items have moved down by one, so the stored positions are wrong; achar() rebuilds
    // them.
    no_dic()->indice.clear();
    return true;
}

bool Valor::por(size_t indice, Valor valor) const {
    if (!eh_lista() || indice >= no_lista()->elementos.size()) return false;
    // The old value leaves through the parameter, after the list holds the new one.
    std::swap(no_lista()->elementos[indice], valor);
    return true;
}

bool Valor::juntar(Valor valor) const {
    if (!eh_lista()) return false;
    no_lista()->elementos.push_back(std::move(valor));
    return true;
}

bool Valor::inserir(size_t indice, Valor valor) const {
    // An index equal to the size is allowed and appends.
    if (!eh_lista() || indice > no_lista()->elementos.size()) return false;
    auto& e = no_lista()->elementos;
    e.insert(e.begin() + static_cast<std::ptrdiff_t>(indice), std::move(valor));
    return true;
}

bool Valor::tirar_em(size_t indice) const {
    if (!eh_lista() || indice >= no_lista()->elementos.size()) return false;
    auto& e = no_lista()->elementos;
    // Kept until the list is closed up again, as its destruction may come back to this list.
    const Valor velho = std::move(e[indice]);
    e.erase(e.begin() + static_cast<std::ptrdiff_t>(indice));
    return true;
}

bool Valor::redimensionar(size_t tamanho) const {
    if (!eh_lista()) return false;
    // Growing adds null values, shrinking drops elements from the end.
    no_lista()->elementos.resize(tamanho);
    return true;
}

void Valor::esvaziar() const {
    if (eh_lista()) {
        // The node is already empty when the old contents are destroyed, so whatever that sets off
        // finds a valid list.
        const auto velhos = std::exchange(no_lista()->elementos, {});
    } else if (eh_dic()) {
        no_dic()->indice.clear();
        const auto velhos = std::exchange(no_dic()->itens, {});
    }
}

// Returns the dictionary under `chave`, putting a new one there if the key is missing or holds
// another kind. Changes to the result show in this dictionary. If this is no dictionary, the
// result is attached to nothing.
Valor Valor::dic_em(std::string_view chave) const {
    if (const Valor& atual = (*this)[chave]; atual.eh_dic()) return atual;
    Valor novo = novo_dic();
    por(chave, novo);
    return novo;
}

Valor Valor::lista_em(std::string_view chave) const {
    if (const Valor& atual = (*this)[chave]; atual.eh_lista()) return atual;
    Valor nova = nova_lista();
    por(chave, nova);
    return nova;
}

// Merges one level only: {"a": {"x": 1}} merged with {"a": {"y": 2}} ends as {"a": {"y": 2}}.
void Valor::fundir(const Valor& outro) const {
    if (mesmo(outro)) return;
    for (const Item& item : outro.itens()) por(item.chave(), item.valor);
}

// Rebuilds lists and dictionaries at every depth and passes all else through `folha`. Keys are
// already unique, so items are pushed without a lookup and the index waits for the first search.
// The value must not contain itself, since the recursion follows every child.
template <class F>
Valor Valor::copiar(F folha) const {
    if (eh_lista()) {
        Valor copia = nova_lista(tamanho());
        for (const Valor& e : elementos()) copia.no_lista()->elementos.push_back(e.copiar(folha));
        return copia;
    }
    if (eh_dic()) {
        Valor copia = novo_dic(tamanho());
        for (const Item& item : itens())
            copia.no_dic()->itens.push_back({item.texto_chave, item.valor.copiar(folha)});
        return copia;
    }
    return folha(*this);
}

Valor Valor::clonar() const {
    return copiar([](const Valor& v) { return v; });
}

// Turns integers into reals, rounding beyond 2^53, and non-finite numbers into null.
Valor Valor::clonar_com_reais() const {
    return copiar([](const Valor& v) -> Valor {
        if (!v.eh_numero()) return v;
        return std::isfinite(v.real()) ? Valor(v.real()) : Valor();
    });
}

bool Valor::operator==(const Valor& o) const {
    if (eh_numero() && o.eh_numero()) {
        // Two integers are compared as such, because as reals 2^53 and 2^53 + 1 would be equal. In
        // a mixed pair 1 equals 1.0.
        if (tipo() == Tipo::Inteiro && o.tipo() == Tipo::Inteiro) return b_.u.inteiro == o.b_.u.inteiro;
        return real() == o.real();
    }
    if (tipo() != o.tipo()) return false;
    switch (tipo()) {
        case Tipo::Logico:
            return b_.u.logico == o.b_.u.logico;
        case Tipo::Texto:
            return vista() == o.vista();
        case Tipo::Lista:
            // Sharing a node settles it without a walk, so a list holding NaN equals itself
            // although NaN does not.
            return mesmo(o) || std::ranges::equal(elementos(), o.elementos());
        case Tipo::Dicionario:
            if (mesmo(o)) return true;
            // With equal sizes and unique keys, finding every key of one side in the other is
            // enough; order does not count. It also keeps i within the other's items.
            if (tamanho() != o.tamanho()) return false;
            return std::ranges::all_of(itens(), [&, i = size_t{0}](const Item& item) mutable {
                const Item* par = &o.no_dic()->itens[i++];  // mostly one is a copy of the other
                if (par->texto_chave != item.texto_chave) par = o.no_dic()->achar(item.chave());
                return par && par->valor == item.valor;
            });
        default:
            return true;
    }
}

// `reserva` only sets memory aside; the list starts empty. The node begins with one owner, which
// is `v`.
Valor Valor::nova_lista(size_t reserva) {
    Valor v;
    auto* no = new NoLista;
    no->elementos.reserve(reserva);
    v.b_.tipo = Tipo::Lista;
    v.b_.u.no = no;
    return v;
}

Valor Valor::novo_dic(size_t reserva) {
    Valor v;
    auto* no = new NoDic;
    no->itens.reserve(reserva);
    v.b_.tipo = Tipo::Dicionario;
    v.b_.u.no = no;
    return v;
}

Valor dic(std::initializer_list<std::pair<std::string_view, Valor>> itens) {
    Valor v = Valor::novo_dic(itens.size());
    // Going through por() means that of two equal keys the last value wins.
    for (const auto& [chave, valor] : itens) v.por(chave, valor);
    return v;
}

Valor lista(std::initializer_list<Valor> elementos) {
    Valor v = Valor::nova_lista(elementos.size());
    for (const Valor& e : elementos) v.juntar(e);
    return v;
}
