// Edicoes is an administrator's hand in the game: he gives a character things, builds gear for it, takes
// things, sets its money and level. It makes no difference whether that character is in the world. Extra
// dungeon portals are opened here too.
//
// Titles and professions are given where they are earned (ProgressoServidor).
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "servidor/rede/conexao.h"

class Acaso;
class AdminServidor;
class Banco;
class Mexer;

class Edicoes {
  public:
    Edicoes(AdminServidor& admin, Banco& banco, Mexer& mex, Acaso& acaso);

    // Extra portals, which belong to the dungeons.
    struct Portais {
        std::function<Valor()> lista;
        std::function<Valor(const std::string& k, const Valor& qtd)> abrir;
        std::function<int64_t()> fechar;  // how many there were
    } portais;
    std::function<void(const Conexao::Ref&)> deu_nivel;  // to somebody in the world

    // A piece of gear as an administrator describes it: {meta}, or {erro} when there can be none like it. For
    // a preview only its rarity counts, and the lines are drawn.
    Valor validar_equip(const Valor& m, bool previa);

  private:
    std::string de_quem(const Valor& m) const;  // whom the request is about, for the log: "pers 17 (Lia)"
    Valor dar_item(const Conexao::Ref& cx, const Valor& m);
    Valor previa_equip(const Valor& m);
    Valor dar_equip(const Conexao::Ref& cx, const Valor& m);
    Valor tirar_item(const Conexao::Ref& cx, const Valor& m);
    Valor dinheiro(const Conexao::Ref& cx, const Valor& m);
    Valor nivel(const Conexao::Ref& cx, const Valor& m);
    Valor skin_testador(const Conexao::Ref& cx, const Valor& m);
    Valor masm_info();
    Valor masm_invocar(const Conexao::Ref& cx, const Valor& m);
    Valor masm_remover(const Conexao::Ref& cx);

    AdminServidor& admin_;
    Banco& banco_;
    Mexer& mex_;
    Acaso& acaso_;
};
