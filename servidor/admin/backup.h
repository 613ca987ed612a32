// Backup keeps copies of the whole database: one an hour by itself, more when an administrator asks. From a
// copy the players can be restored; they can also all be wiped, for a new season. Both first make a copy of
// what is there now, and do nothing when that fails.
//
// Restored are accounts, characters and all that belongs to them. The game's tables, the log and
// administrators' accounts stay as they are.
//
// Copies are made on a worker thread: players notice nothing. They lack what the log will forget. A copy that
// fails is told in the log and on the page, and none is made that could fill the disk.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "motor/tempo/relogio.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Banco;
class Manutencao;

class Backup {
  public:
    struct Cfg {
        std::string pasta;  // "" lies beside the database
        double intervalo_min = 60, manter_horas = 48, manter_dias = 30, manter_manuais = 30;
    };
    struct Copia {
        std::string arquivo, tipo;
        int64_t bytes = 0, quando = 0;
        Valor valor() const;
    };

    Backup(Banco& banco, Manutencao& manutencao);

    static Cfg cfg();
    std::string pasta() const;
    static std::string carimbo(double ms);
    std::vector<Copia> listar() const;  // the newest first
    Tarefa<Valor> contar();             // how many players, characters, things
    Tarefa<Valor> estado();             // "admin:backups"
    static Valor falha(Banco& banco);   // the log's row when the last copy failed, else null
    void tick();                        // once a second: is it time for the next one?

    // `tipo` becomes part of the file's name.
    Tarefa<Valor> fazer(std::string tipo = "manual", Valor conta_id = {});
    void podar();
    Tarefa<Valor> resetar(Valor conta_id);
    Tarefa<Valor> restaurar(Valor arquivo, Valor conta_id);

    // A link by which a browser fetches a copy, once and soon.
    Valor bilhete(const Valor& arquivo);
    // The file behind such a link, or "".
    std::string servir(const std::string& caminho);

  private:
    struct Bilhete {
        std::string arquivo;
        Monotonico ate;
    };
    std::string caminho_de(const std::string& arquivo) const;
    bool existe(const std::string& arquivo) const;
    Valor livres() const;  // bytes on the disk of the copies
    std::string nao_grava() const;
    std::string falta_lugar() const;
    Tarefa<void> fazer_sozinho();
    Tarefa<Valor> preparar(std::string tipo, Valor conta_id, std::string aviso);

    Vida vida_;
    Banco& banco_;
    Manutencao& manutencao_;
    Valor ultimo_;
    bool copiando_ = false;
    std::string poupado_;  // being restored: never pruned
    Monotonico desde_;     // the last copy that was made by itself, or the start
    std::map<std::string, Bilhete> bilhetes_;
};
