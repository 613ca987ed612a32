/*
 * Prints what changes on the screen and in the sound log, frame by frame, to show in which order a
 * blow's effects come. Escrivao keeps the last state of the hero, of monsters near him and of the
 * texts and shots in view; each frame it compares them with the present and turns the differences
 * into notes. quadro prints the notes as one line and empties them. A second verb just lists the
 * sounds logged since the log was last cleared.
 */
#include "ferramentas/galeria/cenas/cronica.h"

#include <cstdio>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/som/som.h"
#include "comum/js.h"
#include "ferramentas/galeria/cenas/aventura.h"

namespace {

constexpr double PERTO = 10 * 32;
constexpr double PARADO_PX = 12, PARADO_S = 2;

// One body as the last frame showed it.
struct Corpo {
    bool golpeia = false, sofre = false, cai = false, aceso = false;
    double cedeu = 0, hp = 0;
    char st = 'i';
    // Where the monster last counted as moving, not where it is now; encalhou measures from here.
    Vec2 onde;
    double parado_desde = 0;
};

class Escrivao {
  public:
    // The first look only sets the baseline: its notes are thrown away, so what was already going
    // on is not told as news. Sounds logged earlier are skipped by starting at the log's end.
    explicit Escrivao(Jogo& jogo) : jogo_(jogo) {
        sons_ = som().log.size();
        olhar();
        notas_.clear();
    }

    void quadro(double ms, int n) {
        olhar();
        if (notas_.empty()) return;
        std::printf("[%5.0f ms, frame %d]", ms, n);
        for (size_t i = 0; i < notas_.size(); ++i) std::printf("%s %s", i ? " ·" : "", notas_[i].c_str());
        std::printf("\n");
        notas_.clear();
    }

  private:
    void olhar() {
        corpo("hero", jogo_.jogador->ator, estado().character["hp"].real(), ' ', heroi_);
        for (const Alvo& m : std::vector(jogo_.monstros->mobs)) {
            // A monster out of range keeps its old entry: if it left with 40 life and comes back
            // with 25, it is noted as losing 15.
            if (m->pos.distancia(jogo_.jogador->posicao) > PERTO) continue;
            const auto [quem, novo] = mobs_.try_emplace(&*m);
            const std::string nome = m->t["name"].texto() + " " + m->sid;
            // A copy, because corpo writes the new state over this entry and encalhou needs the
            // old one beside it.
            const Corpo antes = quem->second;
            corpo(nome, m->a.get(), m->hp, m->st, quem->second);
            encalhou(nome, *m, antes, quem->second);
        }
        ouvir();
        ler();
    }

    void corpo(const std::string& quem, const Ator* a, double hp, char st, Corpo& antes) {
        if (!a || !a->sprite()) return;
        const SpriteAnimado& s = *a->sprite();
        // Starts from the old state so that onde and parado_desde, which only encalhou changes,
        // are carried over.
        Corpo agora = antes;
        agora.golpeia = a->tocando("attack"), agora.sofre = a->tocando("hurt");
        agora.cai = a->tocando("death"), agora.aceso = s.cor.r > 1.2 || s.cor.g < 0.8;
        agora.cedeu = s.posicao.comprimento(), agora.hp = hp, agora.st = st;
        std::string que;
        // Only the first change names the body, so one frame reads like "hero loses 5, winces".
        const auto dizer = [&](const std::string& o) { que += (que.empty() ? quem + " " : ", ") + o; };
        if (agora.golpeia && !antes.golpeia) dizer("swings");
        if (!agora.golpeia && antes.golpeia) dizer("has swung");
        if (agora.hp < antes.hp) dizer("loses " + JS::texto(JS::round(antes.hp - agora.hp)));
        if (agora.aceso && !antes.aceso) dizer("lights up");
        if (agora.cedeu > 1 && antes.cedeu <= 1) dizer("gives way");
        if (agora.sofre && !antes.sofre) dizer("winces");
        if (agora.cai && !antes.cai) dizer("falls");
        if (agora.st != antes.st) dizer(std::string("goes from ") + antes.st + " to " + agora.st);
        if (!que.empty()) notas_.push_back(que);
        antes = agora;
    }

    // Who runs after somebody and gets nowhere.
    void encalhou(const std::string& nome, const Mob& m, const Corpo& antes, Corpo& agora) {
        const double t = palco().tempo();
        // Small steps add up, as onde stays until the distance passes 12: at 5 px a frame, the
        // third frame, with 15, counts as moving. Any state but 'c' restarts the clock too.
        const bool anda = m.st != 'c' || m.alvo_pos.distancia(antes.onde) > PARADO_PX;
        agora.onde = anda ? m.alvo_pos : antes.onde, agora.parado_desde = anda ? t : antes.parado_desde;
        if (t - agora.parado_desde < PARADO_S) return;
        notas_.push_back(nome + " gets nowhere at " + JS::texto(JS::round(m.pos.x / 32)) + ", " +
                         JS::texto(JS::round(m.pos.y / 32)));
        // Starts the count again, so a monster that stays stuck is reported about every two
        // seconds, not every frame.
        agora.parado_desde = t;
    }

    void ouvir() {
        // The log forgets its oldest line for each new one once it is full.
        const auto& log = som().log;
        while (!log.empty() && sons_ < log.size()) {
            const Som::Registro& r = log[sons_++];
            notas_.push_back("sound " + r.som + (r.como == "arquivo" ? "" : " (" + r.como + ")"));
        }
    }

    void ler() {
        std::set<const No*> agora;
        for (const auto& filho : jogo_.cena().nomes->filhos()) {
            const auto* v = dynamic_cast<const Visual*>(filho.get());
            const bool meu = filho->nome == "Voo", dele = filho->nome == "VooDeMonstro";
            if (!v || (v->ordem < 100 && !meu && !dele)) continue;
            agora.insert(v);
            if (lidos_.contains(v)) continue;
            if (meu || dele) {
                notas_.emplace_back(meu ? "a shot flies" : "a monster's shot flies");
                continue;
            }
            std::string texto;
            for (const auto& letra : filho->filhos())
                if (const auto* l = dynamic_cast<const Visual*>(letra.get()); l && !l->leitura().empty())
                    texto += (texto.empty() ? "" : " ") + l->leitura();
            notas_.push_back("reads \"" + texto + "\"");
        }
        // Keeps just the nodes present now, so a text that stays for thirty frames is read once.
        // The old pointers are only compared, never followed, as their nodes may be gone.
        lidos_ = std::move(agora);
    }

    Jogo& jogo_;
    Corpo heroi_;
    std::map<const Mob*, Corpo> mobs_;
    std::set<const No*> lidos_;
    size_t sons_ = 0;
    std::vector<std::string> notas_;
};

void escrever_tudo(Robo& r, double segundos, bool bate) {
    Jogo& jogo = Aventura(r).jogo();
    // Must come before Escrivao, which takes the log's size as its starting point; cleared
    // afterwards, new sounds would be missed until the log outgrew that number.
    som().log.clear();
    Escrivao e(jogo);
    // The key goes down and up after the baseline is taken and before the first frame, so the
    // times count from the blow.
    if (bate)
        for (const bool desce : {true, false}) palco().enviar(Evento::da_tecla(Tecla::Espaco, desce));
    const double comeca = palco().tempo();
    for (int n = 1; palco().tempo() < comeca + segundos; ++n) {
        r.quadros(1);
        e.quadro((palco().tempo() - comeca) * 1000, n);
    }
}

void dizer_o_que_soou() {
    std::string tudo;
    for (const Som::Registro& s : som().log)
        tudo += " " + s.id + (s.como == "arquivo" ? "" : "(" + s.como + ")");
    std::printf("heard:%s\n", tudo.c_str());
    som().log.clear();
}

}  // namespace

Roteiro::Verbos Cronica::verbos() {
    return {{"ouvido", [](Robo&, const Roteiro::Oque&) { dizer_o_que_soou(); }},
            {"cronica", [](Robo& r, const Roteiro::Oque& o) {
                 // Three seconds unless told otherwise; any second word means watching without
                 // striking.
                 escrever_tudo(r, o.empty() ? 3 : std::atof(o[0].c_str()), o.size() < 2);
             }}};
}
