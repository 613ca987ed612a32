// Luta is a hero who fights monsters of a real server, with skills of the test or with the game's own tables.
#pragma once

#include "testes/casa/visita_inteira.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <string>
#include <tuple>
#include <vector>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "comum/dados.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "motor/arquivos/arquivos.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"

class Luta : public VisitaInteira {
  public:
    // The ids of all classes; "" alone where the package has not been made.
    static std::vector<std::string> classes_do_jogo() {
        const auto texto = ler_arquivo(PACOTE + std::string("classes.json"));
        std::vector<std::string> r;
        const Valor tabela = texto ? json_ou_nulo(*texto) : Valor();
        for (const Valor& cls : tabela["classes"].elementos()) r.push_back(cls["id"].texto());
        return r.empty() ? std::vector<std::string>{""} : r;
    }

  protected:
    static constexpr const char* CLASSES =
        R"({"iniciante": {"ligado": true, "criarSoIniciais": true}, "classes": [
        {"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
        "attributes": {"hp1": 500, "hp60": 500, "mana1": 100, "mana60": 100, "atq1": 50, "atq60": 50, "mag1": 10,
                       "mag60": 10, "def1": 1, "def60": 1, "mdef1": 1, "mdef60": 1},
        "passives": [{"id": "FOLEGO", "efeito": {"tipo": "taticasSobrevivencia", "vida": 0.2, "cadaMs": 300000, "vale": {"ampara": [{"de": "vida", "parte": "barreiraFrac", "vezes": "barreiraN", "duraMs": "cadaMs"}], "licencas": [{"o": "salva", "quanto": "vida", "cada": "cadaMs"}]}}}],
        "skills": [
            {"id": "CORTE", "name": "Corte", "cooldownMs": 1000, "coefficient": 3, "base60": 50, "rangeTiles": 5,
             "targetType": "enemy", "areaShape": "single", "fxDelayMs": 0, "costPercent": 10,
             "pdfTalents": [{"tier": 1, "efeito": {"tipo": "bxAltar", "mana": 1, "vale": {"licencas": [{"o": "mana", "quanto": "mana", "mais": ["bxDuracaoMais", "ms"]}]}}}]},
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

    static constexpr int LISO_MS = 40;  // between two frames of a game that runs well
    Vec2 aqui;                          // where he begins
    size_t quadros = 0;

    void SetUp() override {
        dados().trocar("classes", json_ou_nulo(CLASSES));
        dados().trocar("regions", json_ou_nulo(REGIOES));
        VisitaInteira::SetUp();
        if (jogo) aqui = jogo->jogador->posicao;
    }
    MobRef nasce(double x, double y, const char* qual = "Raiz") {
        const MobRef m = servidor->monstros->criar(dic({{"r", "campo"}, {"n", qual}}), {x, y});
        EXPECT_TRUE(m && jogar_ate([&] { return jogo->monstros->do_id(m->id).existe(); }));
        return m;
    }
    // The game's own tables, where the package has been made.
    bool tabelas_do_jogo() {
        for (const char* t : {"classes", "game", "regions", "items", "animals", "characters", "rendimentos"}) {
            const auto texto = ler_arquivo(PACOTE + std::string(t) + ".json");
            if (!texto) return false;
            const Valor tabela = json_ou_nulo(*texto);
            // Here he casts all his skills in turn, which no bar holds, and hunts for hours without a check.
            if (const Valor h = tabela["habilidadesServidor"]; h.eh_dic()) h.por("trocaDaBarraMs", 0);
            if (const Valor a = tabela["antiBot"]; a.eh_dic()) a.por("ativo", false);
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
    // He becomes one of that class, with the first talents and passives, or with those that follow.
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

    // A minute's fight with a crowd, or until all have fallen, on the mana that he has: what it took off their life.
    double lutar(const std::vector<MobRef>& bando, int quadro_ms, const std::function<void()>& passo) {
        constexpr double LUTA_MS = 60000;
        const auto vida = [&] {
            return std::accumulate(bando.begin(), bando.end(), 0.0,
                                   [](double soma, const MobRef& m) { return soma + m->hp; });
        };
        servidor->vida->curar(cx, 1e9);
        viver(QUADRO_MS);  // his game hears of it
        double deu = 0;
        for (double ms = 0; ms < LUTA_MS && vida() > 0; ms += quadro_ms) {
            const double antes = vida();
            servidor->vida->curar(cx, 1e9);
            estado().character.por("hp", servidor->vida->estado(cx).hp);  // who falls rises with new mana
            jogo->jogador->posicao =
                aqui;  // leaps would decide who is in reach when the next one's turn comes
            passo();
            demorar(quadro_ms);
            laco().quadro();
            for (const MobRef& m : bando) m->pos = m->lar;
            deu += std::max(0.0, antes - vida());
        }
        return deu;
    }
    // … by somebody who plays well: each of these skills as soon as he may, and plain blows between them.
    double lutar_bem(const std::vector<MobRef>& bando, const std::vector<Valor>& skills) {
        servidor->vida->dar_mana(cx, 1e9);
        return lutar(bando, LISO_MS, [&] { jogar_bem(bando[0], skills); });
    }
    void jogar_bem(const MobRef& alvo, const std::vector<Valor>& skills) {
        constexpr size_t LINHA = 8;  // frames: so far may the line lag behind his game
        jogo->combate->tocar_monstro(jogo->monstros->do_id(alvo->id));
        const Valor& ch = estado().character;
        const auto sk = std::ranges::find_if(skills, [&](const Valor& uma) {
            return RegrasHab::aberta(ch, uma) && jogo->habilidades->falta(uma) <= 0 &&
                   ch["mana"].real() >= RegrasHab::custo(ch, uma, estado().stats());
        });
        if (sk != skills.end()) {
            ch.por("barSets", lista({lista({(*sk)["id"]})}));
            jogo->habilidades->usar(0);
            if (!jogo->habilidades->soltar_mira()) jogo->habilidades->largar_mira();
        }
        palco->quadro(LISO_MS / 1000.0);
        if (++quadros % LINHA == 0) pedir("ping");
    }
    // Those of his class that he would use on so many: among many first what strikes many.
    static std::vector<Valor> skills_para(const Valor& cls, size_t quantos) {
        const auto dela = cls["specializations"][0]["skills"].elementos();
        std::vector<Valor> r(dela.begin(), dela.end());
        if (quantos > 1) std::ranges::stable_partition(r, de_area);
        return r;
    }
    // Monsters of his own level, who never fall: what armour leaves of blows, burns and bleeding is not alike.
    std::vector<MobRef> bando_de(double nivel, size_t quantos) {
        static const std::map<double, std::pair<const char*, const char*>> VIZINHOS = {
            {10, {"REG_AER_11", "Rato de Feira"}},
            {30, {"REG_AER_17", "Náufrago de Osso"}},
            {50, {"REG_VYR_49", "Testemunha Ausente"}}};
        const auto& [regiao, qual] = VIZINHOS.at(nivel);
        std::vector<MobRef> r(quantos);
        for (size_t i = 0; i < quantos; ++i)
            r[i] = saco_de_pancada(regiao, qual, {440.0 + 24 * (i % 3), 400.0 + 24 * (i % 2)});
        return r;
    }
    // What the server believes of fights.
    static void regras_de_combate() {
        const Valor regras = dados().obter("servidor").clonar();
        regras.por("combate", json_ou_nulo(*ler_arquivo(PACOTE + std::string("servidor.json")))["combate"]);
        dados().trocar("servidor", regras);
    }
};

// One class of the game's own tables: each is a test by itself, so that they can be played side by side.
template <class Base>
class DeUmaClasse : public Base, public ::testing::WithParamInterface<std::string> {
  protected:
    // Its number decides at which level and with what it fights.
    std::pair<size_t, Valor> classe() const {
        const auto todas = dados().obter("classes")["classes"].elementos();
        const auto ela = std::ranges::find_if(
            todas, [this](const Valor& cls) { return cls["id"].vista() == this->GetParam(); });
        return {static_cast<size_t>(ela - todas.begin()), *ela};
    }
};
#define PARA_CADA_CLASSE(teste)                                                         \
    INSTANTIATE_TEST_SUITE_P(Jogo, teste, ::testing::ValuesIn(Luta::classes_do_jogo()), \
                             [](const auto& qual) { return qual.param.empty() ? "nenhuma" : qual.param; })
