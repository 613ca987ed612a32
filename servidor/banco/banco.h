// Banco is the server's memory: accounts, characters, mail, guilds and the log of what matters, in one SQLite
// file. Nothing here throws: a failed statement is logged and gives the neutral result (false, null, 0, no
// rows), and `erro` holds the reason until the next statement.
//
//   const Valor linha = banco.linha("SELECT nome FROM personagens WHERE id = ?", {id});
//   if (linha.nulo()) return dic({{"erro", "Personagem não encontrado."}});
//
// What must land together goes into `transacao`, which nests: an inner one that fails undoes only itself.
//
//   const bool ok = banco.transacao([&] {
//       if (!banco.executar("UPDATE …", {…})) return false;            // rolls back
//       banco.ao_desfazer([cx, antes] { cx->ch = antes; });              // memory follows the database
//       banco.depois_de_gravar([this, cx] { avisar(cx); });              // only once it is stored for good
//       return true;
//   });
//
// Never wait (`co_await`) inside a transaction: other players' requests would fall into it.
//
// A running server stores by frames (`por_quadro`): what a frame brings is written at its end at once, just
// before players hear of it. Hundreds of small changes then cost little more than one, and who was told of
// something finds it again after a crash; only a power cut may take the last moments.
//
// "No rows" would be a lie about a damaged file, and somebody would write over what is still there. So from the
// first read that fails by it nothing is stored any more, and the server ends.
#pragma once

#include <functional>
#include <future>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "motor/banco/sqlite.h"
#include "motor/tempo/vida.h"
#include "motor/valores/valor.h"
#include "servidor/rede/conexao.h"

class Banco {
  public:
    Banco();
    ~Banco() { fechar(); }

    // Now in game time, for every time stamp that is stored.
    static int64_t agora();

    // Opens the file ("user://…" lies in the user's data folder) and brings its tables up to date. Gives an
    // error text, or "". Only one server at a time may have it: each keeps players in its own memory.
    std::string abrir(const std::string& caminho);
    void fechar();
    // Is nothing of the file damaged? All of it is read while the server starts: ask before anybody comes in.
    bool inteiro();
    void estragou();  // somebody who reads the file itself has found it damaged
    // Stores by frames from now on. When the disk refuses a frame, all memory is ahead of the store and
    // `perdido` is called: the server must end then, before it tells anybody. So it must when the file is damaged.
    void por_quadro(std::function<void()> perdido) { perdido_ = std::move(perdido); }
    // What this frame has brought until now, for whoever reads the file itself.
    void gravar_quadro();
    const std::string& arquivo() const { return arquivo_; }
    const std::string& erro() const { return erro_; }

    // With no values the text may hold several statements.
    bool executar(std::string_view sql, const std::vector<Valor>& valores = {});
    std::vector<Valor> linhas(std::string_view sql, const std::vector<Valor>& valores = {});
    Valor linha(std::string_view sql, const std::vector<Valor>& valores = {});      // the first row, or null
    Valor valor(std::string_view sql, const std::vector<Valor>& valores = {});      // its first column
    int64_t inserir(std::string_view sql, const std::vector<Valor>& valores = {});  // the new row's id, or 0
    int64_t mudancas() const { return db_.mudancas(); }  // rows that the last statement changed

    // Runs `f`; false when it returned false or could not be stored, and then nothing of it remains. An
    // exception rolls back and goes on to the caller.
    template <class F>
    bool transacao(F f) {
        if (!comecar()) return false;
        bool fica = true;
        try {
            if constexpr (std::is_convertible_v<std::invoke_result_t<F>, bool>)
                fica = f();
            else
                f();
        } catch (...) {
            terminar(false);
            throw;
        }
        return terminar(fica);
    }
    bool em_transacao() const { return !abertas_.empty(); }
    // Runs after the outermost transaction was stored; at once when none is open.
    void depois_de_gravar(std::function<void()> f);
    // Runs, the newest first, when the transaction that is open now, or one around it, is undone.
    void ao_desfazer(std::function<void()> f);

    Valor tabelas();  // {name: true}

    // The log of what matters: a family, a colon and an event ("seguranca:dono-recusado"). What is told of
    // the family "seguranca" stays also when the transaction around it is undone.
    void registrar(std::string_view tipo, const Valor& conta_id = {}, const Valor& ip = {},
                   const Valor& detalhe = {});
    // What a player did. `texto` is the whole text; what is known by the hero's name begins with it ("Lia:
    // cavalo"). The player's address is kept only for "seguranca:…", "antibot:…" and "jog:morte".
    void registrar(const Conexao::Ref& cx, std::string_view tipo, const std::string& texto);
    // The item catalogue, so that administrators can search by item. Gives the number of items.
    int64_t cadastrar_itens(const Valor& itens);
    // The index of what a character carries and where. `antes` is the record for which it was made last; when
    // it is unknown the index is read.
    bool gravar_itens(int64_t personagem_id, const Valor& ch, const Valor& antes = {});

    // (place, slot) to {item, quantity, what is special about it}.
    using Indice = std::map<std::pair<std::string, std::string>, Valor>;

  private:
    struct Aberta {
        std::vector<std::function<void()>> depois, desfazer;
    };
    bool desfeita();
    bool abrir_quadro();
    void perder();
    bool comecar();
    bool terminar(bool fica);
    bool repetido(std::string_view tipo, const Valor& conta_id, const Valor& ip);
    Indice indice_guardado(int64_t personagem_id);
    std::string migrar();
    bool conferir(bool certo, std::string_view sql);

    std::shared_ptr<class Trava> trava_;
    Sqlite db_;
    std::string arquivo_, erro_;
    std::vector<Aberta> abertas_;
    std::function<void()> perdido_;  // set: by frames
    bool quadro_ = false;            // something of this frame waits to be written
    bool estragado_ = false;
    std::future<bool> exame_;
    int64_t minuto_ = 0;
    std::unordered_map<std::string, int> neste_minuto_;  // rows of the log by type and player
    Vida vida_;
};
