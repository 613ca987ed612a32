// A hero casts at a monster: what his game shows is what the server counts.
#include "testes/luta/luta.h"

#include <random>

#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/regras/habilidades/rendimento.h"
#include "motor/palco/palco.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"

namespace {

using LutaDeUmaClasse = DeUmaClasse<Luta>;
PARA_CADA_CLASSE(LutaDeUmaClasse);

}  // namespace

TEST_F(Luta, ASkillHurtsAMonsterOfTheServerAndIsPaidOnce) {
    const MobRef m = nasce(440, 400);
    ASSERT_TRUE(m);
    const double mana = estado().character["mana"].real();
    jogo->habilidades->usar(0);  // it finds its target itself
    EXPECT_EQ(jogo->monstros->selecionado, jogo->monstros->do_id(m->id));
    ASSERT_TRUE(jogar_ate([&] { return m->hp < m->max; }));
    jogar(0.5);
    EXPECT_EQ(jogo->monstros->do_id(m->id)->hp, m->hp);
    const double custo = mana - estado().character["mana"].real();
    EXPECT_GT(custo, 0);
    EXPECT_NEAR(servidor->vida->estado(cx).mana, mana - custo, 1);

    // Pressed again and again it goes off as often as it may, and the server agrees each time.
    const double falta = jogo->habilidades->falta(jogo->habilidades->skill_da_barra(0));
    EXPECT_GT(falta, 0);
    const auto usos = [&] { return cx->estado<HabilidadesServidor::Estado>().usos["CORTE"].size(); };
    jogo->habilidades->usar(0);
    jogar(0.02);
    EXPECT_EQ(usos(), 1u);
    jogar(falta / 1000);
    jogo->habilidades->usar(0);
    EXPECT_TRUE(jogar_ate([&] { return usos() == 2; }));
    for (const char* tipo : {"seguranca:habilidade", "seguranca:combate", "seguranca:suspeito"})
        EXPECT_EQ(registros(tipo), 0) << tipo;
}

TEST_F(Luta, WhoHasEatenForItWalksFasterAndNobodyHoldsHimBack) {
    const Valor regras = dados().obter("servidor").clonar();
    regras.dic_em("seguranca").por("movimento", dic({{"folgaAPe", 1.65}}));
    dados().trocar("servidor", regras);
    Heroi lia;
    lia.id = cx->pers_id();
    mudar(lia, [](const Valor& ch) {
        const Valor cafe = dic({{"comida", "velocidade"}, {"value", 0.07}, {"until", JS::agora() + 60000}});
        ch.por("buffsServidor", lista({cafe}));
    });
    viver(1500);
    // To and fro, twelve seconds long.
    double andou = 0;
    for (int ida = 0; ida < 6; ++ida) {
        const double de = jogo->jogador->posicao.x;
        jogo->jogador->joystick = {ida % 2 ? -1.0 : 1.0, 0};
        viver(2000);
        andou += std::abs(jogo->jogador->posicao.x - de);
    }
    EXPECT_NEAR(andou, 12 * 140 * 1.07, 12);
    jogo->jogador->correr_toque = true;
    viver(2900);
    EXPECT_EQ(registros("seguranca:velocidade"), 0);
    EXPECT_LT(cx->estado<Presenca>().pos->distancia(jogo->jogador->centro()), 60);
}

TEST_F(Luta, AnAreaIsCastWhereTheTargetStandsElseThePlayerAims) {
    HabilidadesCliente& habs = *jogo->habilidades;
    const Valor chuva = habs.skill_da_barra(1);
    habs.usar(1);
    EXPECT_EQ(habs.falta(chuva), 0);  // nobody there: he aims
    EXPECT_TRUE(habs.largar_mira());
    habs.usar(1), habs.usar(1);  // pressed twice
    EXPECT_FALSE(habs.largar_mira());
    habs.usar(1);
    EXPECT_TRUE(habs.soltar_mira());  // Space: where it lies
    EXPECT_GT(habs.falta(chuva), 0);
    jogar(habs.falta(chuva) / 1000);

    const MobRef um = nasce(450, 400), outro = nasce(470, 410), longe = nasce(700, 400);
    habs.usar(1);
    EXPECT_GT(habs.falta(chuva), 0);
    EXPECT_TRUE(jogar_ate([&] { return um->hp < um->max && outro->hp < outro->max; }));
    EXPECT_EQ(longe->hp, longe->max);
}

TEST_F(Luta, HeWalksUpToWhatHeHasChosenAndSaysWhatIsMissing) {
    std::vector<std::string> dito;
    jogo->dito.ligar(jogo->No::vida(), [&](const Dito& d) { dito.push_back(d.texto); });
    const auto ouviu = [&](std::string_view parte) {
        return std::ranges::any_of(dito, [&](const std::string& t) { return t.find(parte) != t.npos; });
    };
    jogo->habilidades->usar(0);
    EXPECT_TRUE(ouviu("Corte: toque no monstro."));
    jogo->habilidades->usar(2);
    EXPECT_TRUE(ouviu("Mana insuficiente para Cara."));

    const MobRef m = nasce(700, 400);
    jogo->monstros->selecionado = jogo->monstros->do_id(m->id);
    jogo->habilidades->usar(0);
    EXPECT_EQ(m->hp, m->max);
    EXPECT_TRUE(jogar_ate([&] { return m->hp < m->max; }));
    EXPECT_GT(jogo->jogador->posicao.x, 500);
}

// One stands in the water and does not come out: whoever strikes it from here does nothing to it.
TEST_F(Luta, HeChoosesNobodyWhoCannotStrikeBack) {
    jogo->jogador->posicao = {400, 1000};
    jogar(0.5);
    const MobRef na_agua = nasce(400, 1120), em_terra = nasce(530, 1000);
    ASSERT_TRUE(na_agua && em_terra);
    jogo->habilidades->usar(0);
    EXPECT_EQ(jogo->monstros->selecionado, jogo->monstros->do_id(em_terra->id));
}

TEST_F(Luta, ControlsWearOff) {
    const MobRef m = nasce(440, 400);
    const Alvo alvo = jogo->monstros->do_id(m->id);
    for (const double parte : {1.0, 0.5, 0.25, 0.0}) {
        alvo->estados.tirar(Estado::Atordoamento);
        EXPECT_EQ(jogo->habilidades->atordoar(alvo, 2000), parte > 0);
        EXPECT_NEAR(alvo->estados.resta(Estado::Atordoamento), 2000 * parte, 1);
    }
}

TEST_F(Luta, ShortHelpDoesNotEndALongOne) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    const double fim = jogo->buffs->talent_buff("pressa", 9000)["until"].real();
    EXPECT_GE(jogo->buffs->talent_buff("pressa", 600)["until"].real(), fim);
}

// His game and the server tell each other of mana that comes and goes, and each hears of it late. What the
// one lets him cast the other grants.
TEST_F(Luta, NoCastIsRefusedForManaThatHisGameShows) {
    ASSERT_TRUE(nasce(440, 400, "Rochedo"));
    for (const Valor& ch : {cx->ch, estado().character})
        ch.por("talents", dic({{"CORTE", dic({{"verde", "T10"}})}}));
    std::minstd_rand sorte(7);
    const auto uma_em = [&](unsigned n) { return sorte() / 64 % n == 0; };
    const auto um_pouco = [&] { return 3 + sorte() / 64 % 20; };
    size_t soltas = 0, sem_mana = 0;
    jogo->dito.ligar(jogo->No::vida(),
                     [&](const Dito& d) { sem_mana += d.texto.find("Mana insuficiente") != d.texto.npos; });
    jogo->habilidades->usou.ligar(jogo->No::vida(), [&](const Uso&) { ++soltas; });
    for (int i = 0; i < 3000; ++i) {
        const Valor& ch = estado().character;
        // Potions and what his blows bring are the server's gifts, some talents his game's.
        if (uma_em(30)) servidor->vida->dar_mana(cx, um_pouco());
        if (uma_em(30)) ch.por("mana", std::min(100.0, ch["mana"].real() + um_pouco()));
        if (uma_em(2)) jogo->habilidades->usar(uma_em(2));
        rede().segurar_avisos(!uma_em(5));
        viver(QUADRO_MS);
    }
    rede().segurar_avisos(false);
    EXPECT_GT(soltas, 100u);
    EXPECT_GT(sem_mana, 100u);
    for (const char* tipo : {"seguranca:habilidade", "seguranca:mana"}) EXPECT_EQ(registros(tipo), 0) << tipo;
}

TEST_F(Luta, WhoIsSavedFromDeathGetsThatLifeOnce) {
    for (const Valor& ch : {cx->ch, estado().character}) ch.por("passBar", lista({"FOLEGO"}));
    const Valor golpe = dic({{"dano", 5000}});
    golpe.por("id", servidor->vida->golpe(cx, golpe, "um teste"));
    servidor->rede.avisar(cx, "jog:golpe", golpe);
    const double vida = status_vivo(cx)["maxHp"].real(), salva = 0.2 * vida;
    ASSERT_TRUE(jogar_ate([&] { return estado().character["hp"].real() < vida / 2; }));
    jogar(1);
    EXPECT_NEAR(estado().character["hp"].real(), salva, 0.05 * vida);
    EXPECT_NEAR(servidor->vida->estado(cx).hp, salva, 0.05 * vida);
}

TEST_F(Luta, WhoHasGrownCastsAtOnce) {
    const MobRef m = nasce(430, 400, "Broto");
    ASSERT_TRUE(m && nasce(460, 400));
    ASSERT_TRUE(servidor->vida->gastar_mana(cx, 88));
    ASSERT_TRUE(jogar_ate([] { return estado().character["mana"].real() < 20; }));
    jogo->monstros->selecionado = jogo->monstros->do_id(m->id);
    const double nivel = estado().nivel();
    jogo->habilidades->usar(0);
    ASSERT_TRUE(jogar_ate([&] { return estado().nivel() > nivel; }));
    EXPECT_GT(estado().character["mana"].real(), 90);
    jogo->habilidades->usar(1);
    EXPECT_GT(jogo->habilidades->falta(jogo->habilidades->skill_da_barra(1)), 0);
    pedir("ping");
    EXPECT_EQ(registros("seguranca:habilidade"), 0);
}

// What a game that was changed wins, where it casts as an honest one does and reports whatever the server takes: as many
// hits as large as can be, on all who are near. Each class tries it with another level, kit and crowd, until the mana
// with which both begin is long gone. Luck decides by a tenth or two: the bounds leave room for it.
TEST_P(LutaDeUmaClasse, ACheatDealsLittleMoreThanWhoPlaysWell) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    regras_de_combate();
    const auto [c, cls] = classe();
    const double nivel = JS::v(cls["inicial"]) ? 10 : c % 3 == 1 ? 30 : 50;
    const std::vector<MobRef> bando = bando_de(nivel, c / 2 % 2 ? 5 : 1);
    ASSERT_TRUE(std::ranges::all_of(bando, [](const MobRef& m) { return m != nullptr; }));
    const std::vector<Valor> skills = skills_para(cls, bando.size());
    viver(GOLPE_MS);
    ser(cls, c % 2, nivel);
    const double honesto = lutar_bem(bando, skills);
    const double perdido = cx->estado<HabilidadesServidor::Estado>().perdido;
    EXPECT_LT(perdido, honesto / 20) << cls["id"].vista() << " " << nivel;
    jogo->combate->limpar_alvo();
    viver(LONGO_MS);  // what still flies and burns

    ser(cls, c % 2, nivel);
    std::map<std::string, double> pronta;
    servidor->vida->dar_mana(cx, 1e9);
    const double trapaca = lutar(bando, QUADRO_MS, [&] {  // he needs no game
        for (const Valor& sk : skills) {
            double& quando = pronta[sk["id"].texto()];
            if (JS::agora() < quando || !RegrasHab::aberta(cx->ch, sk)) continue;
            if (!servidor->habs->usar(cx, dic({{"id", sk["id"]}})).tem("recusa"))
                quando = JS::agora() + RegrasHab::recarga(cx->ch, sk);
        }
        const Valor g = lista(), l = lista();
        for (const double parte : {1.0, 1.0, 0.5, 0.25, 0.1, 0.1})
            g.juntar(servidor->combate->max_de(cx) * parte);
        for (const MobRef& m : bando) l.juntar(dic({{"id", m->id}, {"d", dic({{"sv", 1}})}, {"g", g}}));
        servidor->combate->golpes(cx, dic({{"l", l}}));
    });
    EXPECT_LT(trapaca, honesto * 1.5) << nivel;
}

// With the game's own tables, where the package has been made.
TEST_P(LutaDeUmaClasse, HonestPlayersAreNeverRefused) {
    if (!tabelas_do_jogo()) GTEST_SKIP() << "no package in build/pacote";
    const MobRef m = saco_de_pancada();
    ASSERT_TRUE(m);
    const Valor cls = classe().second;
    const Valor skills = cls["specializations"][0]["skills"],
                passivas = cls["specializations"][0]["passives"];
    for (size_t vez = 0; vez * RegrasHab::PASSIVAS < passivas.tamanho(); ++vez) {
        ser(cls, vez, 50);
        const auto apertar = [&](const Valor& sk) {
            estado().character.por("barSets", lista({lista({sk["id"]})}));
            estado().character.por("barSet", 0);
            jogo->jogador->posicao = aqui;  // some leap away from whom they strike, again and again
            jogo->monstros->selecionado = jogo->monstros->do_id(m->id);
            jogo->habilidades->usar(0);
            jogo->habilidades->largar_mira();
        };
        // Each as soon as his game lets him, and all once more.
        for (size_t i = 0; i < 2 * skills.tamanho(); ++i) {
            const Valor sk = skills.elementos()[i % skills.tamanho()];
            viver(std::max(GOLPE_MS, jogo->habilidades->falta(sk)));
            servidor->vida->curar(cx, 1e9), servidor->vida->dar_mana(cx, 1e9);
            apertar(sk);
        }
        viver(LONGO_MS);
        // All keys at once, again and again: some skills make others ready.
        for (double ms = 0; ms < LONGO_MS; ms += QUADRO_MS) {
            servidor->vida->curar(cx, 1e9), servidor->vida->dar_mana(cx, 1e9);
            viver(QUADRO_MS);
            for (const Valor& sk : skills.elementos()) apertar(sk);
        }
        viver(LONGO_MS);
    }
    const auto deste_nivel = std::ranges::count_if(
        skills.elementos(), [&](const Valor& sk) { return RegrasHab::aberta(cx->ch, sk); });
    EXPECT_GE(std::ssize(cx->estado<HabilidadesServidor::Estado>().usos), deste_nivel - 1)
        << cls["id"].vista();
    const Valor nao =
        linha("SELECT tipo, detalhe FROM registros WHERE tipo LIKE 'seguranca:%' ORDER BY id DESC");
    EXPECT_TRUE(nao.nulo()) << cls["id"].vista() << ": " << escrever_json(nao);
}
