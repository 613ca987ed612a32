// AdminServidor is the counter at which administrators are served: every request "admin:…" that has no
// handler of its own comes here. It checks who asks, and writes down who tried without the right.
//
// The commands themselves belong to classes in servidor/admin/, each of which adds its own:
//
//   admin.comando("admin:banir", [this](const Conexao::Ref& cx, const Valor& m) { return banir(cx, m); });
//
// What changes something writes a line into the log, by `registrar`. Answers that only tell carry no `ok`.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "servidor/rede/rede_servidor.h"

class Banco;
class Presentes;

class AdminServidor {
  public:
    AdminServidor(Banco& banco, RedeServidor& rede, Presentes& presentes)
        : banco_(banco), rede_(rede), presentes_(presentes) {}

    // Set in criacao.cpp: ends the stay of a character whose player has left already.
    std::function<void(const Conexao::Ref&)> acabar_ausencia;

    template <class F>
    void comando(const std::string& tipo, F f) {
        comandos_.insert_or_assign(tipo, tratador(std::move(f)));
    }
    // The same for what changes the hero m["id"]: one who was deleted stays as he was.
    template <class F>
    void muda_heroi(const std::string& tipo, F f) {
        comando(tipo, [this, f = std::move(f)](const Conexao::Ref& cx, const Valor& m) -> Valor {
            const Valor nao = recusar_apagado(m["id"]);
            return nao.nulo() ? f(cx, m) : nao;
        });
    }
    Resposta tratar(const Conexao::Ref& cx, const Valor& m);  // the type stands in m["t"]

    // --- for the commands ---

    const std::vector<Conexao::Ref>& online() const;  // everyone in the world; the page itself is not
    bool joga(int64_t pers_id) const;                 // who was shown the door a moment ago does not
    void registrar(std::string_view tipo, const Conexao::Ref& cx, const std::string& detalhe);
    // A character reads it, if it is in the world.
    void dizer(int64_t pers_id, const std::string& texto);
    void derrubar(const Conexao::Ref& cx, const std::string& texto);
    // Tables were edited: the players' games fetch them. A crowd is told one group after the other.
    void avisar_tabelas(const Valor& arquivos);
    // How the log and the lists name an administrator.
    static std::string autor(const Conexao::Ref& cx);
    static std::optional<int64_t> inteiro(const Valor& v);  // nothing for what is no whole number

  private:
    Valor recusar_apagado(const Valor& id);
    Tarefa<void> avisar_aos_poucos(Valor arquivos);

    Vida vida_;
    Banco& banco_;
    RedeServidor& rede_;
    Presentes& presentes_;
    std::map<std::string, Tratador, std::less<>> comandos_;
};
