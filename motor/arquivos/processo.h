// Processo is this program a second time, with other arguments: a game brings its own server along. It ends
// with the one that started it, however that one ends.
//
//   Processo servidor({"--servidor", "--porta=9000"}, no_usuario("servidor/registro.txt"));
//
// `virar` goes the other way: this program ends and another one, or itself anew, stands in its place.
//
// Trava is a file that one program at a time can hold, and a word that it leaves there for the others. A
// Processo that is given one holds it too: it is free again when both have ended.
#pragma once

#include <string>
#include <system_error>
#include <vector>

class Trava {
  public:
    explicit Trava(const std::string& arquivo);
    ~Trava();
    Trava(const Trava&) = delete;

    bool minha() const { return minha_; }
    // Why the file cannot be opened. Without an error, and not mine: another program holds it.
    std::error_code erro() const { return erro_; }
    void escrever(const std::string& recado) const;
    std::string recado() const;  // of whoever holds it

  private:
    friend class Processo;
    std::string arquivo_;
    std::error_code erro_;
    int aberto_ = -1;
    bool minha_ = false;
};

class Processo {
  public:
    // What it prints goes to the end of a file.
    Processo(const std::vector<std::string>& argumentos, const std::string& registro,
             const Trava* segura = nullptr);
    ~Processo();  // asks it to end, and insists after a while
    Processo(const Processo&) = delete;

    bool vivo();

  private:
    int numero_ = -1;
};

// The file that this program was started from. It can be read even when another one has taken its place.
inline constexpr const char* ESTE_PROGRAMA = "/proc/self/exe";

// Goes on as another program, with the same arguments. Comes back only when that one cannot be started.
void virar(const std::string& programa);
