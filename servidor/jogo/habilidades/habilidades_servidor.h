// HabilidadesServidor knows which skills a player cast, and what each allows for how long.
//
//   if (!s_.habs->golpe_grande(cx, dano)) …           // no skill of his pays for such a hit
//
// Players' games work out what their skills do and report it. Each cast is announced ("hab:usar"), judged and
// paid for; then it opens windows in which large hits, heals, strong protection and the like are believed.
// What honest skills do beyond their numbers stands in their records (vale.h). Help between party members is judged here
// too (apoio.cpp). How hard and how far he strikes stands in golpes.cpp, what keeps him alive in protecao.cpp
// and Amparos.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "comum/regras/habilidades/amparo.h"
#include "comum/regras/habilidades/janelas.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/rendimento.h"
#include "servidor/jogo/habilidades/amparos.h"
#include "servidor/jogo/monstros/mob.h"
#include "servidor/rede/rotas.h"

class Servidor;

class HabilidadesServidor {
  public:
    explicit HabilidadesServidor(Servidor& s);

    double max_agora(const Conexao::Ref& cx);  // largest hit now
    // Is it a plain blow, or does a skill pay for it? Then it has paid.
    bool golpe_grande(const Conexao::Ref& cx, double v);
    // How much of a blow that he says he dealt he has strength for, before any armour: it is used up. His
    // hands gather it at their own pace, each cast brings what it is good for. Less of it gathers for a player:
    // he could fall before he has seen who strikes.
    // What his hands gathered is of no use where they do not reach (`perto`).
    double forca(const Conexao::Ref& cx, const std::string& alvo, Vec2 la, double cru, bool jogador = false,
                 bool perto = true);
    // A monster fell to him, and so much strength of his had gone into it. …
    static void derrubou(const Conexao::Ref& cx, double custou);
    // … Or it fell to another. Heroes waste some on each: half a strong blow, what was still to burn it. Whoever claims
    // hits that fit exactly pays for that as well.
    static void desperdicou(const Conexao::Ref& cx, double custou);
    static bool maos_alcancam(const Conexao::Ref& cx, double x, double y);  // a monster there
    // From how far his hands have just struck a monster that he saw nearer than it was, by a slow line; 0: they have not.
    // Its blows reach as far: else he could fight without ever being struck.
    static double esticou(const Conexao::Ref& cx);
    // Does his weapon reach that place on his map, or a skill that is still at work?
    // `monstro`: who stands there is no faster than monsters are, and cannot be far from where he sees it.
    bool alcanca(const Conexao::Ref& cx, const std::string& alvo, double x, double y, bool monstro = false);
    double ameaca(const Conexao::Ref& cx) const;  // how much more monsters mind his blows
    // How much of what his game took off a blow his skills do take off: this share of it at most.
    double apara(const Conexao::Ref& cx, double dano, double pede, double no_maximo);
    // How much of what his game says that it healed, or that shields held off, somebody paid for: a cast, a
    // passive, others' help. It is used up.
    double ampara(const Conexao::Ref& cx, double pede, const char* anota);
    // Some skills drink of the blows that he deals, …
    void bateu(const Conexao::Ref& cx, double dano);
    static void bloqueou(const Conexao::Ref& cx);  // … and some heroes gather strength when they block
    // His game says that no blow took this life: it may be the price of a cast.
    void perdeu(const Conexao::Ref& cx, double vida);
    // How much of the mana that his game says he gained his casts bring back. It is used up.
    static double ganha_mana(const Conexao::Ref& cx, double pede);
    bool imune(const Conexao::Ref& cx);
    // What strengthens him by his game's own word: only after a cast or another's help, and no more than the
    // table gives.
    void conferir_buffs(const Conexao::Ref& cx);
    static bool cresceu(const Conexao::Ref& cx);  // does a skill make his life larger just now?
    bool nao_morre(const Conexao::Ref& cx);
    // A save from death that his game names: the life it leaves him, and it is used up; 0 when not his or not
    // ready.
    double salva(const Conexao::Ref& cx, const std::string& licenca);
    // How much of the time that his game names monsters really lose him: that skill pays for it, or without one a
    // passive or his party.
    double some(const Conexao::Ref& cx, double ms, std::string_view por = {});
    // He strikes monsters while he hides by a skill that ends with his own blow. False, too, when all of it was thrown
    // before: poison, traps and companions go on. They have the strength that was theirs when he hid.
    bool se_mostra(const Conexao::Ref& cx, bool de_antes);
    // The last skill, whichever: his hands did nothing else then.
    static double usou_em(const Conexao::Ref& cx);
    bool usou_ha_pouco(const Conexao::Ref& cx);  // any skill, within the time that it may go on working
    bool provoca(const Conexao::Ref& cx);        // has he just used a skill that may draw monsters to him?
    bool esfria(const Conexao::Ref& cx);         // … that may make them cold?
    double atrai(const Conexao::Ref& cx);        // … so many px nearer his skills may draw them just now
    // For how long his casts may still leave that state on monsters (its key in "mob:efeito"), and how many stacks of
    // it. Without end where no skill in particular does it.
    struct Deixa {
        double ms = 0, n = 0;
    };
    static Deixa deixa(const Conexao::Ref& cx, std::string_view estado);
    // For how much of the time that his game names his casts may keep a monster from fighting. What they bring is for
    // all monsters together, and used up.
    double gastar_controle(const Conexao::Ref& cx, double ms);
    // how much of this hit a protector took, used up with it
    double desviado(const Conexao::Ref& cx, double dano);
    // what a protector took over and his game has not taken off his life; used up with it
    static double devido(const Conexao::Ref& cx);

    // {ok, max, ef} or {erro}; `ef` only with the first hit of a use
    Valor pvp_hab(const Conexao::Ref& cx, const std::string& hab, const std::string& alvo);
    double alcance_px(const Conexao::Ref& cx, const std::string& hab);

    // May this help go to his party? Takes out of `dados` whom it cannot reach and what is too much.
    bool apoio(const Conexao::Ref& cx, const std::string& tipo, const Valor& dados);
    bool mostra(const Conexao::Ref& cx, const Valor& dados);  // may strangers see that blow or skill?

    Valor usar(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<HabilidadesServidor> TIPOS[] = {{"hab:usar", &HabilidadesServidor::usar}};

    // What one cast lets him deal until then.
    struct Janela {
        static constexpr size_t ALVOS_DE_UM = 3, ALVOS_DE_AREA = 8;  // whom it may strike
        std::string id;
        double ate = 0, max = 0;
        int64_t golpes = 0, usados = 0;     // large hits that are left, and that were paid
        double alcance = 0, x = 0, y = 0;   // how far, from where
        double para_outros = 0;             // what it brings for each further monster, …
        double junto_px = 0, junto_ms = 0;  // … so near to the first and so soon after it
        Vec2 primeiro;
        double junto_ate = 0;
        std::map<std::string, double> atingidos;  // whom it struck, and what it still has for each
        double no_jogador = 0;                    // its damage to one player, …
        size_t jogadores = 0;                     // … to so many at most …
        std::map<std::string, double> deu;        // … and what it dealt to each
        void campos(auto&& f) {
            f("id", id), f("ate", ate), f("max", max), f("golpes", golpes), f("usados", usados);
        }
    };
    // What his plain blows may deal now, and since when.
    struct Maos {
        double tem = 0, desde = 0;
    };
    struct Desvio {
        double dano = 0, ate = 0;
        void campos(auto&& f) { f("dano", dano), f("ate", ate); }
    };
    static constexpr double SEGURA_MAX_MS = 12000;  // saved up for a crowd
    static constexpr double SEGURA_SEM_USO_MS = 2500;
    struct Estado {
        static constexpr bool DO_PERSONAGEM = true;
        std::map<std::string, std::vector<double>, std::less<>> usos;  // the last three of each skill
        std::map<std::string, double, std::less<>> pronta;             // when each may be used again
        std::map<std::string, double, std::less<>> vale_desde;         // since when each gathers its next one
        double trocou = 0;  // until when his changes of the bar have taken him
        double segura = SEGURA_SEM_USO_MS, segura_em = 0;  // for how long he may still hold monsters, …
        double segurando_ate = 0;                          // … and until when he holds some
        std::vector<Janela> janelas;
        double imune_ate = 0, nao_morre_ate = 0, some_ate = 0;
        // What hides him, by the skill's id, and whether his own blow ends it.
        struct Sumico {
            double ate = 0;
            bool revela = false;
        };
        std::map<std::string, Sumico, std::less<>> sumicos;
        std::string sumiu_por;  // the one by which he hides
        double sumiu_em = 0;
        bool atirou = false;  // has since cast what strikes at once
        double ameaca = 1, ameaca_ate = 0;
        int64_t recusas = 0;
        std::map<std::string, double, std::less<>> salvou;  // when each licence saved him last
        std::vector<Desvio> desvios;                        // damage that protectors take over
        std::vector<Desvio> deve;                           // … and what he took over, until he has lost it
        std::map<int64_t, double> curados;                  // whom he heals, and until when that was enough
        std::map<int64_t, double> restaurados;              // the same, by shares of their full life
        std::vector<std::pair<std::string, int>> pvp;       // hits of one use on one player, oldest first
        GolpeComum basico;
        double basico_em = 0;
        Maos maos, maos_em_jogadores;
        double guardado = 0;     // what his casts may still deal to monsters
        double esticou = 0, esticou_em = 0;
        double luta_desde = 0;   // the first blow since a monster fell to him; 0: none yet
        double traz_mana = 0;    // what his casts may still give back, a share of all his mana
        std::map<std::string, double, std::less<>> emprestou;    // each buff that he lent, by skill: the cast
        std::map<std::string, double, std::less<>> emprestados;  // those that he was lent: until when
        double perdido = 0;      // damage that he had no strength for
        std::map<std::string, double, std::less<>> mostrou;      // the use of each skill that others were shown last
        Amparos amparos;
        double medido_basico = 0, medido_hab = 0;
        int64_t medidos_usos = 0;
        void campos(auto&& f) {
            f("usos", usos), f("pronta", pronta), f("janelas", janelas);
            f("imuneAte", imune_ate), f("naoMorreAte", nao_morre_ate), f("someAte", some_ate);
            f("recusas", recusas);
            f("salvou", salvou), f("desvios", desvios), f("amparos", amparos), f("perdido", perdido);
            f("basico", basico.max), f("basicoT", basico_em);
        }
    };

  private:
    struct Falta {
        std::string motivo;
        double ms = -1;  // of a cooldown: what is left
    };
    std::vector<Falta> faltas(const Conexao::Ref& cx, const Valor& sk, const Valor& m, double custo);
    static double quanto_vale(const Conexao::Ref& cx, const Valor& sk, double agora);  // of a whole cast
    void abrir(const Conexao::Ref& cx, const Valor& sk, double agora, double parte);
    void abrir_ultimate(const Conexao::Ref& cx, const Valor& sk, double agora);
    void abrir_protecao(const Conexao::Ref& cx, const Valor& sk, double agora);
    void abrir_sumico(const Conexao::Ref& cx, const Valor& sk, double agora);
    static double do_monstro(Estado& e, const std::string& alvo, Vec2 la, double cru);
    static double de_skills_no_jogador(Estado& e, const std::string& alvo, double cru);
    const GolpeComum& basico(const Conexao::Ref& cx, double agora);
    bool carregado(const Conexao::Ref& cx, double agora);
    void medir(const Conexao::Ref& cx, double v, double agora);
    static double ritmo(const Conexao::Ref& cx, const Valor& sk);
    static double& pronta_em(const Conexao::Ref& cx, const Valor& sk);
    static bool outra_barra(const Conexao::Ref& cx, const Valor& sk);
    static double ultimo_uso(const Estado& e, std::string_view id);
    static bool tem_emprestado(const Conexao::Ref& cx, std::string_view buff);
    static double parte_do_protetor(const Conexao::Ref& cx);
    static const Estado::Sumico* escondido(const Conexao::Ref& cx);  // by a skill; null: by none
    static double fonte_do_buff(const Conexao::Ref& cx, const Dadiva& d);

    static double empresta(const Conexao::Ref& cx, const std::string& buff);
    bool golpeia(const Conexao::Ref& cx, const Valor& dados);
    std::vector<Conexao::Ref> alvos_de(const Conexao::Ref& cx, const std::string& tipo, const Valor& dados);
    bool curado_demais(const Conexao::Ref& cx, const Conexao::Ref& alvo, const Valor& dados);
    void curar(const Conexao::Ref& cx, const std::vector<Conexao::Ref>& alvos, const Valor& dados);
    void anotar_apoio(const Conexao::Ref& cx, const std::string& tipo, const std::string& nota);

    Servidor& s_;
};
