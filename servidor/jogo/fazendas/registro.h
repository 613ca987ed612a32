// RegistroDeFazendas is the land register: every farm, in memory and as rows of the database. Both change
// together, and go back together when the transaction around a change is undone.
//
// A farm in it is never written to. Who changes one clones it, and `salvar` puts the clone in its place:
//
//   const Valor nova = f.clonar();
//   nova.por("porteira", "cima");
//   if (!registro.salvar(nova)) return recusa(NAO_GRAVOU);
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "motor/valores/valor.h"

class Banco;

class RegistroDeFazendas {
  public:
    explicit RegistroDeFazendas(Banco& banco) : banco_(banco) { ler(); }

    void ler();                                                 // anew, from the database
    const std::vector<Valor>& todas() const { return todas_; }  // the oldest first
    Valor achar(std::string_view id) const;                     // null for an unknown one
    std::vector<Valor> de(int64_t dono) const;

    // Kind, place and size stay what they were when the farm was founded.
    bool salvar(const Valor& fazenda);
    bool apagar(const std::string& id);

  private:
    bool mudar(const std::string& id, const Valor& por, const std::function<bool()>& linha);
    void trocar(const std::string& id, const Valor& por);  // null: it is gone
    void indexar();

    Banco& banco_;
    std::vector<Valor> todas_;
    std::unordered_map<std::string, size_t> por_id_;
    std::unordered_map<int64_t, std::vector<size_t>> por_dono_;
};
