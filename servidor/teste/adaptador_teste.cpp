/*
 * Serves the "teste:" requests, with which a test reads and changes the state of a running server.
 * `ligar` and `ligar_fichas` put them on the routes, and the handlers keep `this`, so the adapter
 * must outlive those routes. A test sends "teste:admin" first, since `so_admin` guards the others.
 * Modules, members and maps are looked up by name as each request comes, in tables filled through
 * the templates of the header. Connections are named by number and found by `achar`; dumps and
 * results pass through `simples` before they are sent.
 */
#include "servidor/teste/adaptador_teste.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "comum/js.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/mexer.h"

namespace {

constexpr const char* EMAIL = "adaptador@teste.invalid";
// Counts the containers already open around a value: 25 nested ones pass, and the 26th becomes
// null.
constexpr size_t FUNDO_MAX = 24;

// The casts matter: a byte of an accented letter may be a negative char, for which isupper and
// tolower are undefined.
bool maiuscula(char c) { return std::isupper(static_cast<unsigned char>(c)); }
char minuscula(char c) { return static_cast<char>(std::tolower(static_cast<unsigned char>(c))); }

// "maxAgora" is max_agora. Several capitals in a row stay together, or each gets its own "_".
std::string com_tracos(const std::string& nome, bool juntas) {
    std::string r;
    for (size_t i = 0; i < nome.size(); ++i) {
        // "abrirHUD" gives "abrir_hud" with `juntas` and "abrir_h_u_d" without. A capital at the
        // very start gets no "_".
        if (maiuscula(nome[i]) && i > 0 && !(juntas && maiuscula(nome[i - 1]))) r += '_';
        r += minuscula(nome[i]);
    }
    return r;
}

// What can be sent: nothing that holds itself, nothing endlessly deep.
Valor simples(const Valor& v, std::vector<Valor>& dentro) {
    if (!v.eh_dic() && !v.eh_lista()) return v;
    // `dentro` holds just the containers on the way down to this one, and each is taken off again
    // when done. So a container that appears twice side by side is copied twice; it is cut off
    // only inside itself.
    const bool ja = std::any_of(dentro.begin(), dentro.end(), [&](const Valor& o) { return o.mesmo(v); });
    if (ja || dentro.size() > FUNDO_MAX) return {};
    dentro.push_back(v);
    const Valor r = v.eh_dic() ? dic() : lista();
    for (const auto& [chave, valor] : v.itens()) {
        const Valor s = simples(valor, dentro);
        // A field that was cut off is left out, while one that was null from the start stays. In a
        // list the null goes in instead, so that the elements after it keep their places.
        if (!s.nulo() || valor.nulo()) r.por(chave, s);
    }
    for (const Valor& e : v.elementos()) r.juntar(simples(e, dentro));
    dentro.pop_back();
    return r;
}

Valor simples(const Valor& v) {
    std::vector<Valor> dentro;
    return simples(v, dentro);
}

// The container at the end of a path that begins in `de`, made where it is missing.
void por_no_caminho(Valor de, std::span<const Valor> caminho, const Valor& valor) {
    // A value {"$del": …} asks for removal of what the path names, and is not itself stored.
    const bool apagar = valor.tem("$del");
    for (size_t i = 0; i < caminho.size(); ++i) {
        const bool fim = i + 1 == caminho.size();
        const std::string chave = JS::texto(caminho[i]);
        if (de.eh_lista()) {
            if (fim && chave == "length") return void(de.redimensionar(static_cast<size_t>(valor.inteiro())));
            const double n = JS::num(caminho[i]);
            // Written as a negation so that NaN, for which both comparisons are false, also ends
            // here. The upper bound keeps a stray index from growing the list without limit.
            // Removing an element of a list does nothing.
            if (!(n >= 0 && n < 1e6) || (fim && apagar)) return;
            const auto indice = static_cast<size_t>(n);
            // Index 4 in a list of 2 makes it 5 long before the element is set.
            if (indice >= de.tamanho()) de.redimensionar(indice + 1);
            if (!fim && !de[indice].eh_dic() && !de[indice].eh_lista()) de.por(indice, dic());
            if (fim) return void(de.por(indice, valor));
            de = Valor(de[indice]);
        } else {
            if (fim) return void(apagar ? de.tirar(chave) : de.por(chave, valor));
            // A plain value in the way is replaced by a dictionary, even when the next step is a
            // number: lists are entered here, never made.
            if (!de[chave].eh_dic() && !de[chave].eh_lista()) de.por(chave, dic());
            de = Valor(de[chave]);
        }
    }
}

}  // namespace

// An empty Barrado lets the request through; a filled one is the answer.
Barrado AdaptadorTeste::so_admin(const Conexao::Ref& cx, const Valor&, const std::string&) {
    if (cx->manda()) return {};
    return recusa("Só o administrador.");
}

Conexao::Ref AdaptadorTeste::achar(const Valor& id) const {
    const double n = JS::num(id);
    if (id.nulo() || !std::isfinite(n)) return nullptr;
    const auto numero = static_cast<int64_t>(n);
    if (auto cx = rede_.conexao(numero)) return cx;
    // An empty std::function throws when called, so `no_mundo` is tested first; without it only
    // the network's own connections are found.
    if (no_mundo)
        for (const Conexao::Ref& cx : no_mundo())
            if (cx->id == numero) return cx;
    return nullptr;
}

// Tries the name as given, then with capitals kept together, then with each one split. The pointer
// goes into a std::map, so it stays good while other operations are added.
const AdaptadorTeste::Operacao* AdaptadorTeste::procurar(const std::string& modulo,
                                                         const std::string& nome) const {
    const auto m = operacoes_.find(modulo);
    if (m == operacoes_.end()) return nullptr;
    for (const std::string& tentativa : {nome, com_tracos(nome, true), com_tracos(nome, false)})
        if (const auto op = m->second.find(tentativa); op != m->second.end()) return &op->second;
    return nullptr;
}

// `m` is taken by value because this is a coroutine: the handler's reference may be gone by the
// time the awaited task resumes it.
Tarefa<Valor> AdaptadorTeste::chamar(Valor m) {
    const Operacao* op = procurar(JS::texto(m["mod"]), JS::texto(m["fn"]));
    if (!op) {
        const std::string falta = "Não existe " + JS::texto(m["mod"]) + "." + JS::texto(m["fn"]);
        co_return recusa(falta);
    }
    Resposta r = (*op)(m["args"], [this](const Valor& id) { return achar(id); });
    Valor valor;
    if (auto* tarefa = std::get_if<Tarefa<Valor>>(&r))
        valor = co_await *tarefa;
    else
        valor = std::get<Valor>(r);
    const Valor resposta = feito();
    resposta.por("r", simples(valor));
    co_return resposta;
}

Valor AdaptadorTeste::conexoes() {
    std::vector<Conexao::Ref> todas = rede_.conexoes();
    // The two sources overlap, so a connection already listed is not added again.
    if (no_mundo)
        for (const Conexao::Ref& cx : no_mundo())
            if (std::find(todas.begin(), todas.end(), cx) == todas.end()) todas.push_back(cx);
    const Valor lista_ = lista();
    for (const Conexao::Ref& cx : todas) {
        // A connection of the panel is listed only once it has a character.
        if (cx->painel && !cx->pers) continue;
        const Valor c = dic({{"_id", cx->id}});
        for (const auto& [nome, m] : membros_) c.por(nome, m.ler(*cx));
        if (cx->pers && cx->ch.eh_dic())
            for (const auto& [nome, f] : extras_) c.por(nome, f(cx));
        lista_.juntar(simples(c));
    }
    const Valor r = feito({{"lista", lista_}});
    for (const auto& [nome, f] : gerais_) r.por(nome, simples(f()));
    return r;
}

// The first member registered under a name is the one found. The pointer goes into a vector, so it
// must not be kept while members are still being registered.
const AdaptadorTeste::Membro* AdaptadorTeste::membro(std::string_view nome) const {
    for (const auto& [n, m] : membros_)
        if (n == nome) return &m;
    return nullptr;
}

// Whole members are written first, then single places inside them, so a path sees what `campos`
// has just set. Names that belong to no member are passed over without a refusal.
Valor AdaptadorTeste::mudar_conexao(const Valor& m) {
    const Conexao::Ref cx = achar(m["id"]);
    if (!cx) return recusa(SEM_CONEXAO);
    for (const auto& [nome, valor] : m["campos"].itens())
        if (const Membro* alvo = membro(nome)) alvo->escrever(*cx, valor);
    for (const Valor& par : m["caminhos"].elementos()) {
        const auto caminho = par[0].elementos();
        const Membro* alvo = caminho.empty() ? nullptr : membro(JS::texto(caminho[0]));
        if (!alvo) continue;
        // The change is made on the member as a value, which then goes back into it.
        const Valor em = dic({{caminho[0].vista(), alvo->ler(*cx)}});
        // For the path ["ch", "hp"] and 50, `em` is {ch: …}; the walk sets hp in it, and the whole
        // of ch is written back. Removing by a path of one step leaves nothing under the name, so
        // null is written.
        por_no_caminho(em, caminho, par[1]);
        alvo->escrever(*cx, em[caminho[0].vista()]);
    }
    return feito();
}

// The type stands in the request, or beside it.
Resposta AdaptadorTeste::tratar(const Pedidos& todos, const Valor& args, const Achar& achar) {
    const Conexao::Ref cx = achar(args[0]["$cx"]);
    if (!cx) return recusa(SEM_CONEXAO);
    Valor m = dic(), tipo;
    // After the connection, a text is the type and anything else is the request, in either order;
    // the last of each kind counts.
    for (size_t i = 1; i < args.tamanho(); ++i) (args[i].eh_texto() ? tipo : m) = args[i];
    if (tipo.nulo()) tipo = m["t"];
    // Runs before the lookup, so a barred connection gets the guard's refusal even for an unknown
    // type.
    if (const Barrado nao = guarda::personagem(cx, m, tipo.texto())) return *nao;
    const auto pedido = todos.find(tipo.texto());
    return pedido == todos.end() ? recusa("Pedido desconhecido: " + tipo.texto()) : pedido->second(cx, m);
}

Valor AdaptadorTeste::mudar_mapa(const Valor& m) {
    const std::string qual = JS::texto(m["mod"]) + "." + JS::texto(m["campo"]);
    const auto mapa = mapas_.find(qual);
    if (mapa == mapas_.end()) return recusa("Não existe " + qual);
    const Valor todo = mapa->second.ler();
    const std::string chave = JS::texto(m["chave"]);
    // Removal comes before any setting. When `sub` is given but the entry is not a dictionary,
    // nothing is changed.
    if (JS::v(m["apagar"]))
        todo.tirar(chave);
    else if (!m["sub"].nulo() && todo[chave].eh_dic())
        todo[chave].por(JS::texto(m["sub"]), m["valor"]);
    else if (m["sub"].nulo())
        todo.por(chave, m["valor"]);
    mapa->second.escrever(todo);
    return feito();
}

void AdaptadorTeste::ligar(Rotas& rotas) {
    // `-> auto&` makes each lambda give the member itself. Without it the lambda would return a
    // copy, and no write could reach the connection.
    estado(
        "id", [](Conexao & cx) -> auto& { return cx.id; });
    estado(
        "ip", [](Conexao & cx) -> auto& { return cx.ip; });
    estado(
        "painel", [](Conexao & cx) -> auto& { return cx.painel; });
    estado(
        "adaptadorTeste", [](Conexao & cx) -> auto& { return cx.adaptador_teste; });
    estado(
        "conta", [](Conexao & cx) -> auto& { return cx.conta; });
    estado(
        "pers", [](Conexao & cx) -> auto& { return cx.pers; });
    estado(
        "ch", [](Conexao & cx) -> auto& { return cx.ch; });

    rotas.um("teste:admin", {}, [](const Conexao::Ref& cx, const Valor&) {
        // Judged by `ip_direto`, not by `ip`, which tests can overwrite through the member
        // registered above.
        if (!RedeServidor::eh_local(cx->ip_direto)) return recusa("Só o administrador.");
        cx->conta = Conexao::Conta{.id = 0, .email = EMAIL, .convidado = false, .admin = true};
        cx->adaptador_teste = true;
        return feito();
    });
    rotas.um("teste:relogio", {so_admin}, [](const Conexao::Ref&, const Valor& m) {
        const double desl = JS::num(m["desl"]);
        // The offset is replaced, not added to: sending 5000 twice leaves 5000. A value that is
        // not finite leaves the clock as it was.
        if (std::isfinite(desl)) JS::desloc = desl;
        return feito();
    });
    rotas.um("teste:chamar", {so_admin}, [this](const Conexao::Ref&, const Valor& m) { return chamar(m); });
    rotas.um("teste:mapa", {so_admin}, [this](const Conexao::Ref&, const Valor& m) { return mudar_mapa(m); });
    rotas.um("teste:conexoes", {so_admin}, [this](const Conexao::Ref&, const Valor&) { return conexoes(); });
    rotas.um("teste:cx", {so_admin},
             [this](const Conexao::Ref&, const Valor& m) { return mudar_conexao(m); });
}

void AdaptadorTeste::ligar_fichas(Rotas& rotas, Mexer& mex, Personagens& pers) {
    rotas.um("teste:ch", {so_admin}, [&mex, &pers](const Conexao::Ref&, const Valor& m) {
        const auto id = static_cast<int64_t>(m["id"].real());
        const auto cx = mex.conexao_do(id);
        // Whoever is online is read from the connection, whose character may be newer than the
        // stored one; otherwise the record is opened. An id without a record ends in the refusal
        // below.
        const Valor ch = cx ? cx->ch : pers.abrir(id).value_or(Valor())["character"];
        if (!ch.eh_dic()) return recusa("Personagem não encontrado.");
        return feito({{"ch", simples(ch)}, {"online", cx != nullptr}});
    });
    rotas.um("teste:mexer", {so_admin}, [&mex](const Conexao::Ref&, const Valor& m) {
        if (!m["ch"].eh_dic()) return recusa("Só o administrador.");
        const auto id = static_cast<int64_t>(m["id"].real());
        // The character is emptied and refilled in place, so whoever holds this container sees the
        // new content. The clone keeps it from sharing containers with the request.
        const auto trocar = [&](const Valor& ch) {
            ch.esvaziar();
            ch.fundir(m["ch"].clonar());
        };
        const Valor r = mex.mexer(id, trocar, {.motivo = JS::ou(m["motivo"], "teste")});
        // The live state has its own hp and mana, which would otherwise keep the old numbers.
        // Those missing from the new character, or not finite, leave it alone.
        if (const auto cx = mex.conexao_do(id))
            if (auto* vida = cx->estado_ou_nada<EstadoVida>()) {
                if (JS::finito(m["ch"]["hp"])) vida->hp = m["ch"]["hp"].real();
                if (JS::finito(m["ch"]["mana"])) vida->mana = m["ch"]["mana"].real();
            }
        return r;
    });
    // What a module does to a character, called by its name inside a change of that character.
    rotas.um("teste:mexerChamar", {so_admin}, [this, &mex](const Conexao::Ref&, const Valor& m) {
        // Looked up before `mexer` is called, so a wrong name touches no character.
        const Operacao* op = procurar(JS::texto(m["mod"]), JS::texto(m["fn"]));
        if (!op) return recusa("Não existe " + JS::texto(m["mod"]) + "." + JS::texto(m["fn"]));
        const auto chamar = [&](const Valor& ch) {
            const Valor args = lista();
            // With args [{"$ch": 1}, 5] the operation gets the character itself and 5, so what it
            // changes is the character being edited. Its own result is dropped; the reply is that
            // of `mexer`.
            for (const Valor& a : m["args"].elementos()) args.juntar(a.tem("$ch") ? ch : a);
            (*op)(args, [this](const Valor& id) { return achar(id); });
        };
        return mex.mexer(static_cast<int64_t>(m["id"].real()), chamar, {.motivo = "teste"});
    });
}
