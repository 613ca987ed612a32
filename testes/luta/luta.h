// Luta is a hero who fights monsters of a real server, with skills of the test or with the game's own tables.
#pragma once

#include "testes/casa/visita_inteira.h"

#include <algorithm>
#include <string>
#include <tuple>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "comum/dados.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/arquivos/arquivos.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"

class Luta : public VisitaInteira {
  protected:
    static constexpr const char* CLASSES =
        R"({"iniciante": {"ligado": true, "criarSoIniciais": true}, "classes": [
        {"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
        "attributes": {"hp1": 500, "hp60": 500, "mana1": 100, "mana60": 100, "atq1": 50, "atq60": 50, "mag1": 10,
                       "mag60": 10, "def1": 1, "def60": 1, "mdef1": 1, "mdef60": 1},
        "passives": [{"id": "FOLEGO", "efeito": {"tipo": "taticasSobrevivencia", "vida": 0.2, "cadaMs": 300000}}],
        "skills": [
            {"id": "CORTE", "name": "Corte", "cooldownMs": 1000, "coefficient": 3, "base60": 50, "rangeTiles": 5,
             "targetType": "enemy", "areaShape": "single", "fxDelayMs": 0, "costPercent": 10,
             "pdfTalents": [{"tier": 1, "efeito": {"tipo": "bxAltar", "mana": 1}}]},
            {"id": "CHUVA", "name": "Chuva", "cooldownMs": 1000, "coefficient": 3, "base60": 50, "rangeTiles": 5,
             "areaRadiusTiles": 3, "targetType": "enemy", "areaShape": "circle", "fxDelayMs": 0, "costPercent": 10},
            {"id": "CARA", "name": "Cara", "costPercent": 500, "targetType": "self"}]}]}]})";
    static constexpr const char* REGIOES =
        R"({"regions": [{"id": "campo", "levelMin": 1, "levelMax": 3, "monsters": [
        {"name": "Raiz", "level": 1, "hp": 5000, "atq": 1, "def": 0, "mdef": 0, "category": "comum"},
        {"name": "Rochedo", "level": 1, "hp": 1000000000, "atq": 1, "def": 0, "mdef": 0, "category": "comum"},
        {"name": "Broto", "level": 1, "hp": 1, "atq": 1, "def": 0, "mdef": 0, "xp": 100000, "category": "comum"}]}]})";

    static constexpr const char* PACOTE = "build/pacote/dados/";
    static constexpr double GOLPE_MS = 600,
                            LONGO_MS = 15000;  // from one cast to the next; until the last one is over

    void SetUp() override {
        dados().trocar("classes", json_ou_nulo(CLASSES));
        dados().trocar("regions", json_ou_nulo(REGIOES));
        VisitaInteira::SetUp();
    }
    MobRef nasce(double x, double y, const char* qual = "Raiz") {
        const MobRef m = servidor->monstros->criar(dic({{"r", "campo"}, {"n", qual}}), {x, y});
        EXPECT_TRUE(m && jogar_ate([&] { return jogo->monstros->do_id(m->id).existe(); }));
        return m;
    }
    // The game's own tables, where the package has been made.
    bool tabelas_do_jogo() {
        for (const char* t : {"classes", "game", "regions", "items", "animals"}) {
            const auto texto = ler_arquivo(PACOTE + std::string(t) + ".json");
            if (!texto) return false;
            const Valor tabela = json_ou_nulo(*texto);
            // Here he casts all his skills in turn, which no bar holds.
            if (const Valor h = tabela["habilidadesServidor"]; h.eh_dic()) h.por("trocaDaBarraMs", 0);
            dados().trocar(t, tabela);
        }
        jogo->net->ligar(false);  // his record is not to be saved: it becomes another one again and again
        return true;
    }
    // A monster that never falls, and hurts nobody: whoever falls rises with new mana.
    MobRef saco_de_pancada(const char* regiao = "REG_AER_10", const char* qual = "Rato-de-Rede",
                           Vec2 onde = {440, 400}) {
        const MobRef m =
            servidor->monstros->criar(dic({{"r", regiao}, {"n", qual}}), onde,
                                      [](MobDoServidor& dele) { dele.hp = dele.max = 1e9, dele.atq = 0; });
        return m && jogar_ate([&] { return jogo->monstros->do_id(m->id).existe(); }) ? m : nullptr;
    }
    // He becomes one of that class, with the first talents and passives, or with the last ones.
    void ser(const Valor& cls, size_t vez, double nivel) {
        const Valor spec = cls["specializations"][0], talentos = dic(), passivas = lista();
        for (const Valor& sk : spec["skills"].elementos()) {
            const Valor dela = talentos.dic_em(sk["id"].vista());
            for (const RegrasHab::Grupo& g : RegrasHab::grupos(sk))
                if (!g.opcoes.empty()) dela.por(g.cor, g.opcoes[std::min(vez, g.opcoes.size() - 1)].chave);
        }
        for (size_t i = 0; i < 3; ++i) passivas.juntar(spec["passives"][vez * 3 + i]["id"]);
        cx->estado<HabilidadesServidor::Estado>() = {};
        for (const Valor& ch : {cx->ch, estado().character}) {
            ch.por("cargasAte", dic());  // what another one gathered
            ch.fundir(dic({{"classId", cls["id"]},
                           {"specId", spec["id"]},
                           {"level", nivel},
                           {"talents", talentos.clonar()},
                           {"passBar", passivas.clonar()},
                           {"barSet", 0},
                           {"shield", 0},
                           {"buffs", lista()}}));
        }
        cx->ch = cx->ch.clonar();  // the server looks again only at a new record
    }
};
