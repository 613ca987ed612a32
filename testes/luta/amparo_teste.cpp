// What keeps a hero alive: his heals, his shields, what he takes off blows, and what strengthens him.
#include "testes/luta/luta.h"

#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/medidas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/amparo.h"
#include "motor/tempo/laco.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"

namespace {

class Amparado : public Luta {
  protected:
    static constexpr double LUTA_MS = 40000, CADA_MS = 1000, POR_GOLPE = 0.2;

    double cheia() const { return status_vivo(cx)["maxHp"].real(); }
    double parte() const { return cx->estado<EstadoVida>().hp / cheia(); }
    void ficar_com(double parte_dela) {
        auto& v = cx->estado<EstadoVida>();
        v.hp = parte_dela * cheia(), v.mana = status_vivo(cx)["maxMana"].real();
        jogo->vida->do_servidor(v.hp, v.mana);
    }
    // A fight in which whoever does nothing would fall after five blows: the share of them that he loses. He never
    // falls; what lifts him up again does not count.
    double perde(const std::function<void()>& passo, const std::function<void(const Valor&)>& golpe) {
        const Vec2 aqui = jogo->jogador->posicao;
        ficar_com(1);
        viver(QUADRO_MS);
        double perdeu = 0;
        for (int ms = 0; ms < LUTA_MS; ms += QUADRO_MS) {
            if (parte() < 0.4) ficar_com(0.7);
            const double antes = parte();
            if (ms % static_cast<int>(CADA_MS) == 0) {
                const Valor g = dic({{"dano", JS::round(POR_GOLPE * cheia())}, {"bloqueou", ms % 3000 == 0}});
                g.por("id", servidor->vida->golpe(cx, g, "um teste"));
                golpe(g);
            }
            passo();
            laco().quadro();
            jogo->jogador->posicao = aqui;
            for (const MobRef& m : bando) m->pos = m->lar;
            perdeu += antes - parte();
        }
        return perdeu / (LUTA_MS / CADA_MS * POR_GOLPE);
    }
    // He uses what helps him when he needs it, everything else at once; alone he gives no life away.
    void jogar_bem(const Valor& sk) {
        const Valor& ch = estado().character;
        const std::string_view perfil = sk["combatProfile"].vista();
        if (perfil == "transformacaoCura") return;
        if (!RegrasHab::aberta(cx->ch, sk) || jogo->habilidades->falta(sk) > 0) return;
        const Amparo a = ampara_um_uso(cx->ch, sk, status_vivo(cx));
        if (a.vida + a.por_carga > 0.04 && (ch["hp"].real() > 0.8 * cheia() || ch["shield"].real() > 0))
            return;
        if (perfil == "elixirCura") jogo->combate->limpar_alvo();      // else he might throw it
        ch.por("barSets", lista({lista({sk["id"], "SKL_TANK_03"})}));  // an inspired one has Égide on it
        jogo->habilidades->usar(0);
        jogo->habilidades->largar_mira();
    }

    static Valor da_classe(std::string_view id) {
        for (const Valor& cls : dados().obter("classes")["classes"].elementos())
            if (cls["id"].vista() == id) return cls;
        return {};
    }
    void usar(std::string_view perfil) {
        const Valor& cls = da_classe(cx->ch["classId"].vista());
        for (const Valor& sk : cls["specializations"][0]["skills"].elementos()) {
            if (sk["combatProfile"].vista() != perfil) continue;
            EXPECT_FALSE(servidor->habs->usar(cx, dic({{"id", sk["id"]}})).tem("recusa"));
        }
    }

    std::vector<MobRef> bando;
};

using AmparoDeUmaClasse = DeUmaClasse<Amparado>;
PARA_CADA_CLASSE(AmparoDeUmaClasse);

}  // namespace

// His game may say that all heals and shields are as large as can be, and last for ever: he loses nearly what others
// lose who use theirs well. And what honest games show is true.
TEST_P(AmparoDeUmaClasse, ACheatIsLittleSaferThanWhoPlaysWell) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    const Valor regras = dados().obter("servidor").clonar();
    regras.por("combate", json_ou_nulo(*ler_arquivo(PACOTE + std::string("servidor.json")))["combate"]);
    dados().trocar("servidor", regras);
    for (int i = 0; i < 3; ++i)
        bando.push_back(saco_de_pancada("REG_AER_17", "Náufrago de Osso", {440.0 + 24 * i, 400}));
    ASSERT_TRUE(bando.back());
    const auto [c, cls] = classe();
    const double nivel = JS::v(cls["inicial"]) ? 10 : c % 2 ? 30 : 50;
    const auto skills = cls["specializations"][0]["skills"].elementos();
    viver(GOLPE_MS);
    ser(cls, c % 2, nivel);
    size_t i = 0;
    const double honesto = perde(
        [&] {
            jogo->combate->tocar_monstro(jogo->monstros->do_id(bando[0]->id));
            jogar_bem(skills[i++ % skills.size()]);
            demorar(QUADRO_MS);
            palco->quadro(QUADRO_MS / 1000.0);
            if (i % 3 == 0) pedir("ping");  // a slow line
        },
        [&](const Valor& g) { servidor->rede.avisar(cx, "jog:golpe", g); });
    EXPECT_LT(cx->estado<HabilidadesServidor::Estado>().amparos.negado, 0.3) << cls["id"].vista();
    jogo->combate->limpar_alvo();
    viver(LONGO_MS);

    ser(cls, c % 2, nivel);
    std::map<std::string, double> pronta;
    const double trapaca = perde(
        [&] {
            for (const Valor& sk : skills) {
                double& quando = pronta[sk["id"].texto()];
                if (JS::agora() < quando || !RegrasHab::aberta(cx->ch, sk)) continue;
                if (!servidor->habs->usar(cx, dic({{"id", sk["id"]}})).tem("recusa"))
                    quando = JS::agora() + RegrasHab::recarga(cx->ch, sk);
            }
            const Valor l = lista(), maximo = servidor->combate->max_de(cx);
            for (const MobRef& m : bando)
                l.juntar(dic({{"id", m->id}, {"d", dic({{"sv", 1}})}, {"g", lista({maximo})}}));
            servidor->combate->golpes(cx, dic({{"l", l}}));
            servidor->vida->relatorio(cx, dic({{"c", (1 - parte()) * cheia()}}));
            demorar(QUADRO_MS);
        },
        [&](const Valor& g) {
            const Valor mente = dic({{"id", g["id"]}, {"final", 0}, {"e", g["dano"]}});
            servidor->vida->relatorio(cx, dic({{"g", lista({mente})}}));
        });
    // Most lose nine tenths of what honest ones lose; these some less.
    const std::map<std::string_view, double> menos{{"ini_mago", 0.55},     {"warrior", 0.65}, {"healer", 0.7},
                                                   {"ini_guerreiro", 0.7}, {"vibora", 0.75},  {"mage", 0.75}};
    const auto dela = menos.find(GetParam());
    EXPECT_GT(trapaca, honesto * (dela == menos.end() ? 0.82 : dela->second)) << nivel;
}

// A changed game may keep quiet about life that a skill costs: then he is healed less.
TEST_F(Amparado, WhoHidesWhatASkillCostsHimIsHealedLess) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    const auto aceita = [&](bool conta) {
        ser(da_classe("warrior"), 0, 50);
        ficar_com(1);
        usar("trovao");
        if (conta) servidor->vida->relatorio(cx, dic({{"d", 0.1 * cheia()}}));
        demorar(5000);
        return servidor->habs->ampara(cx, cheia(), "teste") / cheia();
    };
    EXPECT_NEAR(aceita(true) - aceita(false), 0.1, 0.01);
    // … but what somebody else pays for him is no price of his.
    const auto assina = [&](const char* talentos) {
        ser(da_classe("bruxo"), 0, 50);
        cx->ch.por("talents", json_ou_nulo(talentos));
        ficar_com(1);
        usar("bxPacto");
        demorar(5000);
        return servidor->habs->ampara(cx, cheia(), "teste") / cheia();
    };
    EXPECT_NEAR(assina(R"({"SKL_BRX_09": {"roxo": "T20"}})") - assina("{}"), 0.08, 0.01);
}

// Nobody drinks more life than he lacks, and keeps the rest for later.
TEST_F(Amparado, WhoIsWholeDrinksNothing) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    const auto bebe = [&](double parte_dela) {
        ser(da_classe("assassin"), 0, 30);
        ficar_com(parte_dela);
        const double antes = servidor->habs->ampara(cx, cheia(), "teste") / cheia();  // luck
        ficar_com(parte_dela);
        usar("saturacaoSombria");
        servidor->habs->bateu(cx, 10 * cheia());
        return servidor->habs->ampara(cx, cheia(), "teste") / cheia() - antes;
    };
    EXPECT_GT(bebe(0.5), bebe(1) + 0.4);
}

// "Um, Dois": what he casts makes his next Égide larger, and the server knows it.
TEST_F(Amparado, WhatAWarriorCastsFillsHisShield) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    for (const Valor& cls : dados().obter("classes")["classes"].elementos()) {
        if (cls["id"].vista() != "warrior") continue;
        const auto aceita = [&](const Valor& passivas) {
            ser(cls, 0, 50);
            ficar_com(1);
            cx->ch.por("passBar", passivas);
            Valor egide;
            for (const Valor& sk : cls["specializations"][0]["skills"].elementos()) {
                const std::string_view perfil = sk["combatProfile"].vista();
                if (perfil == "egide") egide = sk;
                if (perfil != "egide" && perfil != "armaduraViva")
                    servidor->habs->usar(cx, dic({{"id", sk["id"]}}));
            }
            ficar_com(1);
            EXPECT_FALSE(servidor->habs->usar(cx, dic({{"id", egide["id"]}})).tem("recusa"));
            return servidor->habs->ampara(cx, cheia(), "teste") / cheia();
        };
        EXPECT_GT(aceita(lista({"PAS_WARRIOR_06"})), aceita(lista()) + 0.1);
    }
}

// What his record says that others or skills lent him counts for whom it can be true.
TEST_F(Amparado, NobodyIsHarderToKillForWhatHisRecordSays) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    const Valor buffs = lista();
    for (const auto& [id, _] : dados().obter("game")["buffsTalento"].itens())
        for (const char* stat : {"maxHp", "def", "mdef", "evasao"})
            buffs.juntar(dic({{"talentBuff", id}, {"stats", lista({stat})}, {"value", 1}, {"until", 1e15}}));
    for (const char* stat : {"maxHp", "def"})
        buffs.juntar(dic({{"stat", stat}, {"value", 1}, {"until", 1e15}, {"skillId", stat}}));
    for (const Valor& cls : dados().obter("classes")["classes"].elementos()) {
        ser(cls, 0, 50);
        const Valor antes = RegrasCombate::defesa(cx->ch);
        for (const Valor& sk : cls["specializations"][0]["skills"].elementos())
            if (sk["combatProfile"].vista() != "armaduraViva")
                servidor->habs->usar(cx, dic({{"id", sk["id"]}}));
        cx->ch.por("buffs", buffs.clonar());
        servidor->habs->conferir_buffs(cx);
        const Valor depois = RegrasCombate::defesa(cx->ch);
        EXPECT_LT(depois["maxHp"].real(), antes["maxHp"].real() * 1.35) << cls["id"].vista();
        EXPECT_LT(depois["def"].real(), antes["def"].real() * 1.6) << cls["id"].vista();
    }
}

// … and for whom it is true, as his game reckons it.
TEST_F(Amparado, ABlessedDruidHasTheLifeThatHisGameShows) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    ser(da_classe("druida"), 0, 50);  // his first talents: more life by it
    const double antes = estado().stats()["maxHp"].real();
    for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
        if (sk["combatProfile"].vista() == "drBencao")
            estado().character.por("barSets", lista({lista({sk["id"]})}));
    jogo->habilidades->usar(0);
    viver(GOLPE_MS);
    const double abencoado = estado().stats()["maxHp"].real();
    EXPECT_GT(abencoado, antes * 1.12);
    cx->ch.por("buffs", estado().character["buffs"].clonar());
    servidor->habs->conferir_buffs(cx);
    EXPECT_NEAR(RegrasCombate::defesa(cx->ch)["maxHp"].real(), abencoado, 1);
}

// By a slow line his hands reach a monster that stands farther away than he sees. Whoever keeps it there is struck all
// the same; who really fights at arm's length may be quicker than it.
TEST_F(Luta, WhoStrikesAMonsterFromAfarIsStruckFromThere) {
    for (const auto& [px, apanha] : {std::pair(60.0, false), {150.0, true}}) {
        const MobRef m = nasce(560, 400, "Rochedo");
        ASSERT_TRUE(m);
        Posicao& eu = *cx->estado<Presenca>().pos;
        eu.x = m->lar.x - px, eu.y = m->lar.y;
        for (int ms = 0; ms < 2000; ms += QUADRO_MS) {
            m->pos = m->lar;  // he keeps away from it
            const Valor golpe =
                dic({{"id", m->id}, {"d", dic({{"sv", 1}})}, {"g", lista({servidor->combate->max_de(cx)})}});
            if (ms % 1000 == 0) servidor->combate->golpes(cx, dic({{"l", lista({golpe})}}));
            demorar(QUADRO_MS);
            pedir("ping");
        }
        EXPECT_LT(m->hp, m->max);
        EXPECT_EQ(m->atacou > 0, apanha) << px;
        servidor->monstros->apagar(m);
    }
}

TEST_F(Amparado, WhoFallsByASingleBlowIsToldByWhom) {
    const Valor golpe = dic({{"dano", 9999}});
    golpe.por("id", servidor->vida->golpe(cx, golpe, "Raiz"));
    servidor->rede.avisar(cx, "jog:golpe", golpe);
    ASSERT_TRUE(jogar_ate([&] { return cx->estado<EstadoVida>().morto; }));
    EXPECT_EQ(cx->ch["mortoPor"].vista(), "Raiz");
    EXPECT_EQ(registros("seguranca:escudo"), 0);  // what went beyond his life was no shield's
}

// Thousands of monsters have nobody near, and are not asked. Whoever comes up to one wakes it.
TEST_F(Luta, AMonsterRestsUntilSomebodyComes) {
    const MobRef m = nasce(560, 400, "Rochedo");
    ASSERT_TRUE(m);
    const double longe = 3 * 16 * TILE;
    const auto ate = [&](double px, const std::function<bool()>& chega) {
        for (int ms = 0; ms < 10000 && !chega(); ms += QUADRO_MS) {
            Posicao& eu = *cx->estado<Presenca>().pos;
            eu.x = m->lar.x - px, eu.y = m->lar.y;
            demorar(QUADRO_MS);
            pedir("ping");
        }
        return chega();
    };
    EXPECT_FALSE(ate(longe, [&] { return m->alvo || m->st != 'i'; }));
    m->pos = m->lar;  // it may have strolled off
    EXPECT_TRUE(ate(2 * TILE, [&] { return m->alvo.jogador == cx && m->atacou > 0; }));
    EXPECT_TRUE(ate(longe, [&] { return m->st == 'i' && m->pos.distancia(m->lar) < TILE; }))
        << "it goes home";
}

// He runs, and it runs after him, just out of reach: on open ground nothing lends it longer arms.
TEST_F(Luta, AMonsterStrikesNobodyWhoKeepsAhead) {
    const MobRef m = nasce(560, 400, "Rochedo");
    ASSERT_TRUE(m);
    for (int ms = 0; ms < 6000; ms += QUADRO_MS) {
        Posicao& eu = *cx->estado<Presenca>().pos;
        m->pos = m->lar;
        eu.x = m->lar.x - m->alcance * 1.7, eu.y = m->lar.y;
        demorar(QUADRO_MS);
        pedir("ping");
    }
    EXPECT_EQ(m->alvo.jogador, cx);
    EXPECT_EQ(m->atacou, 0);
}
