// Processo is this program a second time, with other arguments: a game brings its own server along. It ends
// with the one that started it, however that one ends.
//
//   Processo servidor({"--servidor", "--porta=9000"}, no_usuario("servidor/registro.txt"));
//
// `virar` goes the other way: this program ends and another one, or itself anew, stands in its place.
//
// Trava is a file that one program at a time can hold, and a word that it leaves there for the others.
#pragma once

#include <string>
#include <vector>

class Processo {
  public:
    // What it prints goes to the end of a file.
    Processo(const std::vector<std::string>& argumentos, const std::string& registro);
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

class Trava {
  public:
    explicit Trava(const std::string& arquivo);
    ~Trava();
    Trava(const Trava&) = delete;

    bool minha() const { return minha_; }  // false: another program holds it
    void escrever(const std::string& recado);
    std::string recado() const;  // of whoever holds it

  private:
    std::string arquivo_;
    int aberto_ = -1;
    bool minha_ = false;
};
