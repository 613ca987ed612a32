// Descarga fetches one file of a web server while the game goes on: onto the disk, or, when it is small, into
// memory.
//
//   Descarga d({.endereco = "https://…/versao.json", .maximo = 65536, .prazo_s = 12});
//   while (!d.acabou()) co_await proximo_quadro();
//   if (d.certo()) usar(d.conteudo());
//
// It is right only when all of it came and the server answered with 200. What came of a file that broke off
// is deleted; so it is when the Descarga itself ends early.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

class Descarga {
  public:
    struct Pedido {
        std::string endereco;      // "http://…", or "https://…" with a certificate that the system trusts
        std::string arquivo = {};  // where it goes; without one, into `conteudo`
        uint64_t maximo = 0;       // bytes; a longer answer is a failure
        double prazo_s = 0;        // for all of it; 0: as long as something keeps coming
    };
    explicit Descarga(Pedido pedido);
    ~Descarga();
    Descarga(const Descarga&) = delete;

    bool acabou() const;
    uint64_t baixados() const;  // bytes so far
    uint64_t total() const;     // as the server announced it; 0 while unknown

    // Once it has ended.
    bool certo() const;
    const std::string& conteudo() const;

  private:
    struct Andamento;
    std::shared_ptr<Andamento> a_;
};
