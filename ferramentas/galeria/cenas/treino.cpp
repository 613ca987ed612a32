/*
 * Measures skills in the running game: it puts a skill on the bar, presses its key, watches frame
 * by frame what monsters and hero lose or gain, and prints the result. `Contagem` and `Resto` take
 * their first reading when they are built, so they have to be made before the key is pressed.
 * `soltar` tries one skill as things stand; `provar` goes through its talents and `passivas`
 * through the passives, both starting each trial from `recomecar`. `ritmo` fights with the whole
 * bar and gives damage a second.
 */
#include "ferramentas/galeria/cenas/treino.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/habilidades/texto_de_skill.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/som/som.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "motor/palco/texto/marcacao.h"
#include "motor/tempo/laco.h"

namespace {

constexpr double PERTO = 2 * TILE;

// What the monsters around lose, blow by blow.
class Contagem {
  public:
    explicit Contagem(Jogo& jogo) : jogo_(jogo) { olhar(0); }

    void olhar(double agora_s) {
        for (const Alvo& m : jogo_.monstros->mobs) {
            // A monster seen for the first time is only noted. Later falls are summed and rises
            // move the mark, so 100, 70, 80, 60 gives a loss of 50 in two blows. Several hits
            // between two looks are one blow.
            const auto [antes, novo] = vida_.try_emplace(&*m, m->hp);
            if (!novo && m->hp < antes->second) {
                levou_[&*m] += antes->second - m->hp;
                if (++golpes_ == 1) primeiro_ = agora_s;
                ultimo_ = agora_s;
            }
            antes->second = m->hp;
        }
    }
    // The loss of the one hurt most, not the sum over all, so a skill that hits many does not look
    // stronger against one.
    double mais() const {
        double mais = 0;
        for (const auto& [quem, quanto] : levou_) mais = std::max(mais, quanto);
        return mais;
    }
    std::string dizer() const {
        char texto[120];
        std::snprintf(texto, sizeof texto, "one lost %6.0f · %zu hurt · %2d blows from %.1f to %.1f s",
                      mais(), levou_.size(), golpes_, primeiro_, ultimo_);
        return texto;
    }

  private:
    Jogo& jogo_;
    std::map<const Mob*, double> vida_, levou_;
    int golpes_ = 0;
    double primeiro_ = 0, ultimo_ = 0;
};

// What a skill does beside damage: to those around, and to the hero himself.
class Resto {
  public:
    explicit Resto(Jogo& jogo) : jogo_(jogo), aqui_(jogo.jogador->centro()) {
        for (const Valor& b : estado().character["buffs"].elementos()) antes_.insert(nome(b));
        ler(hp_, mana_, escudo_);
    }
    void olhar() {
        for (const Alvo& m : jogo_.monstros->mobs)
            for (const RegraDeEstado& r : ESTADOS)
                if (const double n = m->estados[r.estado]) {
                    Marca& e = estados_[std::string(r.nome)];
                    // Strength and time left are the highest seen on the monsters around, and need
                    // not come from the same one.
                    e.n = std::max(e.n, n), e.ms = std::max(e.ms, m->estados.resta(r.estado));
                    e.quem.insert(&*m);
                }
        for (const Valor& b : estado().character["buffs"].elementos()) {
            if (antes_.contains(nome(b))) continue;
            Marca& e = buffs_[nome(b)];
            const double agora = JS::agora();
            e.n = std::max(e.n, b["stacks"].real(1)), e.ms = std::max(e.ms, b["until"].real() - agora);
            e.de = e.de > 0 ? e.de : agora, e.visto = agora;
        }
        olhou_ = JS::agora();
        double hp, mana, escudo;
        // Life and mana are compared from look to look, gains apart from losses, so a heal does
        // not hide a wound unless both fall between the same two looks.
        ler(hp, mana, escudo);
        (hp > hp_ ? curou_ : perdeu_) += std::abs(hp - hp_);
        (mana > mana_ ? ganhou_ : gastou_) += std::abs(mana - mana_);
        escudou_ += std::max(0.0, escudo - escudo_);
        hp_ = hp, mana_ = mana, escudo_ = escudo;
        // The greatest distance from the start, so a leap there and back still shows.
        andou_ = std::max(andou_, jogo_.jogador->centro().distancia(aqui_));
    }
    std::string dizer() const {
        std::string r;
        const auto por = [&](const char* que, double n) {
            if (n >= 1) r += frase(" · %s %s", que, std::to_string(std::lround(n)));
        };
        por("healed", curou_), por("lost life", perdeu_), por("shield", escudou_);
        por("mana −", gastou_), por("mana +", ganhou_), por("moved", andou_);
        const auto lista = [&](const char* de, const std::map<std::string, Marca>& todas) {
            for (const auto& [n, e] : todas) {
                r += frase(" · %s%s×%s %sms", de, n, std::to_string(std::lround(e.n)),
                           e.ms > 1e7 ? "∞" : std::to_string(std::lround(e.ms / 100) * 100)) +
                     (e.quem.size() > 1 ? frase(" on %s", std::to_string(e.quem.size())) : "");
                // What ended before its time, and before he stopped looking.
                if (e.de > 0 && e.visto < std::min(olhou_, e.de + e.ms) - CEDO_MS)
                    r += frase(" (ended after %sms)", std::to_string(std::lround(e.visto - e.de)));
            }
        };
        lista("", estados_), lista("+", buffs_);
        std::set<std::string> sons;
        for (const Som::Registro& s : som().log)
            if (s.t >= desde_.ms) sons.insert(s.id);
        for (const std::string& s : sons) r += " ♪" + s;
        return r;
    }

  private:
    struct Marca {
        double n = 0, ms = 0;
        std::set<const Mob*> quem;
        double de = 0, visto = 0;
    };
    static std::string nome(const Valor& b) { return b["talentBuff"].texto() + "/" + b["name"].texto(); }
    static void ler(double& hp, double& mana, double& escudo) {
        const Valor& ch = estado().character;
        hp = ch["hp"].real(), mana = ch["mana"].real(), escudo = ch["shield"].real();
    }
    Jogo& jogo_;
    Vec2 aqui_;
    Monotonico desde_ = laco().agora();
    std::set<std::string> antes_;
    std::map<std::string, Marca> estados_, buffs_;
    // Tolerance for what ended early. A buff first seen at 1000 with 6000 left should last until
    // 7000; if he looked until 9000 and last saw it at 3000, that is before 6500, and it is
    // reported as ended after 2000ms. States of monsters keep `de` at 0 and are not tested.
    static constexpr double CEDO_MS = 500;
    double hp_ = 0, mana_ = 0, escudo_ = 0, olhou_ = 0;
    double curou_ = 0, perdeu_ = 0, ganhou_ = 0, gastou_ = 0, escudou_ = 0, andou_ = 0;
};

}  // namespace

Treino::Treino(Robo& robo) : robo_(robo), jogo_(Aventura(robo).jogo()) {}

// Makes sure the skill can be pressed: gives it back with its key, or a null value if he has none
// of that name. A name beginning with ULT_ also becomes his chosen ultimate.
Valor Treino::por_na_barra(const std::string& qual, std::string& tecla) const {
    const Valor& ch = estado().character;
    if (qual.starts_with("ULT_")) ch.dic_em("terceira").por("ult", qual);
    if (qual == "U" || qual.starts_with("ULT_")) return tecla = "U", RegrasTerceira::no_espaco(ch);
    for (const Valor& sk : RegrasHab::spec(ch)["skills"].elementos()) {
        if (sk["combatProfile"].vista() != qual && sk["id"].vista() != qual) continue;
        const Valor barra = ch["barSets"][ch["barSet"].inteiro()];
        // Looks through the first four places; if it lies in none, `lugar` ends at 4 and the fifth
        // place is overwritten. A skill in the second place stays there and has the key 2.
        int lugar = 0;
        while (lugar < 4 && barra[lugar] != sk["id"]) ++lugar;
        barra.por(lugar, sk["id"]);
        tecla = std::to_string(lugar + 1);
        return sk;
    }
    return {};
}

double Treino::falta(const Valor& sk) const {
    const Valor& ch = estado().character;
    if (JS::v(sk["ult"])) return RegrasTerceira::recarga_restante(ch);
    // Above zero means not yet. Milliseconds of recharge and missing mana are compared as bare
    // numbers, so the waiting loops ask only for the sign; `provar` reads it as time, after
    // filling his mana.
    return std::max(jogo_.habilidades->falta(sk), jogo_.habilidades->custo_mana(sk) - ch["mana"].real());
}

Alvo Treino::mais_perto() const {
    Alvo melhor;
    const Vec2 eu = jogo_.jogador->posicao;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && !m->caido() && (!melhor || m->pos.distancia(eu) < melhor->pos.distancia(eu))) melhor = m;
    return melhor;
}

// Walks one key at a time along the longer axis: for (30, -50) that is W. After three seconds he
// gives up without a word, so callers cannot rely on his being near.
void Treino::achegar(Vec2 px, double perto) {
    constexpr double LIMITE_S = 3;
    const double ate = palco().tempo() + LIMITE_S;
    while (jogo_.jogador->posicao.distancia(px) > perto && palco().tempo() < ate) {
        const Vec2 v = px - jogo_.jogador->posicao;
        robo_.tecla(std::abs(v.x) > std::abs(v.y) ? (v.x > 0 ? "D" : "A") : (v.y > 0 ? "S" : "W"), 0.1);
    }
}

void Treino::soltar(const std::string& qual, double segundos, const std::string& fotos) {
    constexpr double PACIENCIA_S = 90, PRIMEIRA_FOTO_S = 0.35, ENTRE_FOTOS_S = 0.6;
    constexpr int FOTOS = 5;
    std::string tecla;
    const Valor sk = por_na_barra(qual, tecla);
    if (sk.nulo()) throw RoboPerdido("he has no skill " + qual);
    const double paciencia = palco().tempo() + PACIENCIA_S;
    while (falta(sk) > 0 && palco().tempo() < paciencia) jogo_.combate->limpar_alvo(), robo_.quadros(1);
    const Alvo m = mais_perto();
    if (m) achegar(m->pos, PERTO);
    jogo_.monstros->selecionado = m;

    Contagem contagem(jogo_);
    Resto resto(jogo_);
    robo_.tecla(tecla);
    // Still ready after the key means that nothing was cast and the game wants a place, so he taps
    // on the monster. An ultimate gets no tap here.
    if (m && !JS::v(sk["ult"]) && falta(sk) <= 0) robo_.apertar(palco().para_tela(m->pos));  // asked where
    // A busy machine draws too few pictures for the stage's own clock.
    const double comeco = JS::agora();
    bool saiu = false;
    int n = 0;
    for (double t = 0; t < segundos; t = (JS::agora() - comeco) / 1000) {
        jogo_.combate->auto_alvo = {};  // nothing but the skill is to be counted
        // Photos come once t is past 0.35, 0.95, 1.55, 2.15 and 2.75 seconds, one a frame at the
        // most, and are numbered from 1.
        if (!fotos.empty() && n < FOTOS && t > PRIMEIRA_FOTO_S + ENTRE_FOTOS_S * n)
            robo_.foto(fotos + "_" + std::to_string(++n) + ".png");
        robo_.quadros(1);
        saiu = saiu || falta(sk) > 0;
        contagem.olhar(t), resto.olhar();
    }
    std::printf("%s %s: %s%s%s\n", sk["id"].texto().c_str(), sk["name"].texto().c_str(),
                contagem.dizer().c_str(), resto.dizer().c_str(), saiu ? "" : " · NOT CAST");
}

// Gives each trial the same beginning. The dummies are set to none and time passes before his
// values are written, so that late effects do not change them. Half life leaves room for healing
// to show.
void Treino::recomecar(Vec2 onde, int bonecos) {
    constexpr double DESCANSO_S = 12;
    const Valor& ch = estado().character;
    Aventura(robo_).bonecos("Rato", 0);
    robo_.esperar(DESCANSO_S);  // whoever helped him before is gone
    jogo_.jogador->posicao = onde;
    ch.por("buffs", lista({})), ch.por("shield", 0);
    ch.por("hp", std::floor(estado().stats()["maxHp"].real() / 2));
    ch.por("mana", estado().stats()["maxMana"]);
    Aventura(robo_).bonecos("Rato", bonecos);
}

// No luck: no critical hit, and only what happens at least every other time.
void Treino::provar(const std::string& qual, double segundos, const std::vector<std::string>& antes) {
    constexpr double ENTRE_S = 1.5;
    std::string tecla;
    const Valor sk = por_na_barra(qual, tecla), &ch = estado().character;
    if (sk.nulo()) throw RoboPerdido("he has no skill " + qual);
    const Vec2 aqui = jogo_.jogador->posicao;
    const auto uma = [&](const std::string& rotulo) {
        recomecar(aqui, 5);
        // The recharge is set to zero by hand, since trials may follow each other sooner than it
        // ends.
        jogo_.habilidades->por_recarga(sk, 0);
        for (const std::string& dela : antes) {
            std::string outra;
            jogo_.habilidades->por_recarga(por_na_barra(dela, outra), 0);
            jogo_.monstros->selecionado = mais_perto();
            robo_.tecla(outra), robo_.esperar(ENTRE_S);
            // A skill used before may have taken the fifth place, so the tested one is put back
            // and `tecla` found anew.
            por_na_barra(qual, tecla);
        }
        const Alvo m = mais_perto();
        jogo_.monstros->selecionado = m;
        // Set only now, after the skills that go before, so that the tested skill starts with the
        // same luck in each trial.
        sorte() = Acaso({0.55});
        Contagem contagem(jogo_);
        Resto resto(jogo_);
        robo_.tecla(tecla);
        if (falta(sk) <= 0) robo_.apertar(palco().para_tela(aqui + Vec2(30, -70)));  // asked where
        // Read at once after the cast, while nearly the full recharge still stands, as talents may
        // change it.
        const double recarga = falta(sk), comeco = JS::agora();
        for (double t = 0; t < segundos; t = (JS::agora() - comeco) / 1000) {
            jogo_.combate->auto_alvo = {};
            robo_.quadros(1);
            contagem.olhar(t), resto.olhar();
        }
        std::printf("  %s\n      %s%s · again in %.1f s\n", rotulo.c_str(), contagem.dizer().c_str(),
                    resto.dizer().c_str(), recarga / 1000);
        std::fflush(stdout);
    };
    const auto liso = [](const kit::Rico& r) { return ler_marcas(r.texto()).texto; };
    // The first trial is without a talent, as a measure for the others. In the end the skill is
    // left without one, whatever was chosen before.
    ch.dic_em("talents").tirar(sk["id"].vista());
    std::printf("%s %s (%s)\n", sk["id"].texto().c_str(), sk["name"].texto().c_str(), qual.c_str());
    uma(liso(descricao_de_skill(jogo_, sk)));
    for (const auto& grupo : RegrasHab::grupos(sk))
        for (const auto& o : grupo.opcoes) {
            // The new dictionary replaces the whole entry of this skill, so it has exactly one
            // talent in each of these trials.
            ch.dic_em("talents").por(sk["id"].vista(), dic({{grupo.cor, o.chave}}));
            const std::string texto = liso(texto_de_talento(jogo_, sk, o.talento));
            uma(o.talento["name"].texto() + ": " + texto);
            if (texto.starts_with("Um uso")) uma("… and once more");
        }
    ch.dic_em("talents").tirar(sk["id"].vista());
}

// One passive after the other on his bar, the first time none.
void Treino::passivas(double segundos) {
    const Valor &ch = estado().character, todas = RegrasHab::spec(ch)["passives"];
    const Vec2 aqui = jogo_.jogador->posicao;
    // Signed on purpose: against an unsigned size, -1 would be huge and the loop would not run at
    // all. The turn at -1 puts a null on the bar, to compare with.
    for (int64_t i = -1; i < static_cast<int64_t>(todas.tamanho()); ++i) {
        const Valor p = i < 0 ? Valor() : todas[i];
        ch.por("passBar", lista({p["id"]}));
        recomecar(aqui, 3);
        std::printf("%s: %s\n  ", p["name"].texto("none").c_str(), p["text"].texto().c_str());
        ritmo(segundos);
        std::fflush(stdout);
    }
}

void Treino::ritmo(double segundos) {
    constexpr double ENTRE_SKILLS_S = 0.4;
    const Alvo m = mais_perto();
    if (!m) throw RoboPerdido("nobody to fight with");
    achegar(m->pos, PERTO);
    jogo_.combate->tocar_monstro(m);
    Contagem contagem(jogo_);
    Resto resto(jogo_);
    const double comeco = JS::agora();
    double usou = 0, t = 0;
    for (; t < segundos && !m->caido(); t = (JS::agora() - comeco) / 1000) {
        // `usou` becomes t at the first key, so the difference is 0 for the rest of the loop: one
        // skill a frame at the most, and the lower place on the bar goes first.
        for (int i = 0; i < 5 && t - usou > ENTRE_SKILLS_S; ++i) {
            const Valor sk = jogo_.habilidades->skill_da_barra(i);
            if (!sk.nulo() && falta(sk) <= 0) robo_.tecla(std::to_string(i + 1)), usou = t;
        }
        if (jogo_.combate->auto_alvo != m) jogo_.combate->tocar_monstro(m);
        robo_.quadros(1);
        contagem.olhar(t), resto.olhar();
    }
    std::printf("%.0f damage a second over %.0f s%s\n", contagem.mais() / t, t, resto.dizer().c_str());
}

void Treino::ao_lado(const std::string& nome) {
    for (const auto& [jid, o] : jogo_.outros->jogadores)
        if (o.visto && o.ficha["nome"].vista() == nome) return achegar(o.pos, PERTO);
    throw RoboPerdido(nome + " is not in sight");
}

Roteiro::Verbos Treino::verbos() {
    using Oque = Roteiro::Oque;
    return {
        {"soltar",
         [](Robo& r, const Oque& o) {
             if (o.empty()) throw RoboPerdido("which skill?");
             Treino(r).soltar(o[0], o.size() > 1 ? std::atof(o[1].c_str()) : 5, o.size() > 2 ? o[2] : "");
         }},
        {"provar",
         [](Robo& r, const Oque& o) {
             if (o.empty()) throw RoboPerdido("which skill?");
             // With a single word the start would lie beyond the end, so it is held at the number
             // of words; from the third word on they are skills to be used before.
             Treino(r).provar(o[0], o.size() > 1 ? std::atof(o[1].c_str()) : 6,
                              {o.begin() + std::min<ptrdiff_t>(2, std::ssize(o)), o.end()});
         }},
        {"passivas",
         [](Robo& r, const Oque& o) { Treino(r).passivas(o.empty() ? 20 : std::atof(o[0].c_str())); }},
        {"ritmo", [](Robo& r, const Oque& o) { Treino(r).ritmo(o.empty() ? 20 : std::atof(o[0].c_str())); }},
        {"ao_lado", [](Robo& r, const Oque& o) {
             if (o.empty()) throw RoboPerdido("beside whom?");
             Treino(r).ao_lado(o[0]);
         }}};
}
