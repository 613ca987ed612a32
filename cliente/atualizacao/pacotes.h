// Pacotes are the updates of a released client: archives signed by the publisher that lie over the game
// package. One holds pictures and sounds ("arte"); the other one ("codigo") holds the rest of the game, the
// program too. When that is another one than the installed program, it takes its place at every start. What
// was installed stays as it is, so deleting the folder "atualizacao" leads back to it.
//
// Main opens them before anything reads the package. The update screen then hands in what it has downloaded.
//
//   pacotes().abrir(argumentos);        // the game goes on with the newest files, and the newest program
//   if (!pacotes().instalar(novos, versoes)) pacotes().pedir_reinicio();
//   pacotes().vingou();                 // the game stands: what was installed last can stay
//   pacotes().reiniciar();              // at the end: only when it was asked for
//
// An update that needs a new start is on trial until the game shows itself. If it never does, or cannot be
// mounted, the next start goes back to what was there before, and `falhou` remembers the versions.
#pragma once

#include <string>
#include <string_view>

#include "comum/argumentos.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/valor.h"

class Pacotes {
  public:
    // Kinds, in the order in which they are mounted: what both hold comes from the later one.
    static constexpr const char* TIPOS[] = {"arte", "codigo"};
    static constexpr std::string_view FIM = ".tar", PARTE = ".parte";  // ends of names; still on its way

    void abrir(const Argumentos& argumentos);
    // Only a released client updates itself: the publisher's tool has written versions into its package.
    bool ligado() const { return ligado_; }
    // Of "arte", "codigo", or "classes", which only a new installation changes. "dev" when there is none.
    static std::string versao(std::string_view qual);

    // --- for the update screen ---

    // Names come from outside and become paths: a plain name of an archive, or it is none.
    static bool nome_simples(std::string_view nome);
    static std::string arquivo(std::string_view nome);  // in the folder of the updates
    bool assinado(const std::string& arquivo) const;    // by the publisher

    // A pack of a release before the one that is played now: whoever offers it may want an old hole back.
    static bool mais_velho(const std::string& arquivo, std::string_view tipo);

    Valor instalados() const;  // kind to file name, as the next start will mount them
    // Pronto: the game goes on with them at once. Reabrir: something that is in use has changed, so they wait
    // for the next start. Falhou: nothing has changed.
    enum class Fim : uint8_t { Pronto, Reabrir, Falhou };
    // From now on these are the installed ones. `versoes` says which kinds are new, and in which version.
    Fim instalar(const Valor& novos, const Valor& versoes);
    bool falhou(const Valor& versoes) const;
    void esquecer_falha();
    void vingou();

    void pedir_reinicio() { reiniciar_ = true; }
    void reiniciar();

  private:
    bool comecar(const Valor& quais);
    bool montar(const Valor& quais);
    bool por_programa();
    Fim trocar_ja(const Valor& novos);
    Valor voltar_atras();
    void limpar();

    bool ligado_ = false, reiniciar_ = false;
    std::string chave_;
    Pacote::Camadas base_;  // without any update
    Valor aplicados_ = dic();  // kind to file name, of those that this run of the game has mounted
};

Pacotes& pacotes();
