/*
 * Plays the quests of the game as a player would, by walking, talking and pressing what is on the
 * screen. Three loops drive it: cumprir for a number of quests, contar for a single one, guiar up
 * to a level. Each turn they look at the state of the quest afresh and hand it to passo, which
 * accepts, works on one goal or hands in. Walking goes from seguir, after the guide's arrow, to
 * ir; talking goes from abordar to responder. The mode in como_ decides whether long ways are
 * leapt over. What cannot go on throws, and guiar alone catches that and tries something else.
 */
#include "ferramentas/galeria/cenas/historia.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <memory>
#include <set>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/vida/pocoes.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "ferramentas/galeria/cenas/oficios.h"

namespace {

// MARGEM is how far from a goal in the water the shore is looked for. SALTO is both the distance
// from which he leaps and the one that tells a leap from a walk. Only ways longer than LONGO are
// reported.
constexpr double MARGEM = 12, SALTO = 40, LONGO = 30;  // tiles
constexpr double RESPOSTA_S = 8;
constexpr int SEM_AVANCO = 30;  // tries at one goal before it gives up: some things drop seldom

// Empty once all steps are done.
std::string resumo(const std::vector<MissoesCliente::Passo>& passos) {
    std::string r;
    for (const auto& p : passos)
        if (!p.ok()) r += (r.empty() ? "" : " + ") + p.texto;
    return r;
}
// Only good for comparing: any step that moves on changes the sum.
double feito(const std::vector<MissoesCliente::Passo>& passos) {
    double n = 0;
    for (const auto& p : passos) n += p.fez;
    return n;
}

}  // namespace

// The game comes from aventura_, so that member has to be declared before jogo_ in the class,
// whatever the order here.
Historia::Historia(Robo& robo) : robo_(robo), aventura_(robo), jogo_(aventura_.jogo()) {}

// --- the story ---

void Historia::cumprir(int quantas, Como como) {
    como_ = como;
    // Closes one thing after another until nothing is left open that could lie over the game.
    while (jogo_.hud()->voltar()) {
    }
    if (como_ == Como::Salto) fortalecer();
    const auto entregues = [] { return static_cast<int>(estado().character["questsDone"].tamanho()); };
    // Counted from what he has already done: with 7 handed in and 3 asked for, it ends at 10.
    const int ate = entregues() + quantas;
    std::string antes;
    int parado = 0;
    double desde = palco().tempo();
    while (entregues() < ate) {
        const Valor q = Conselheiro::seguida();
        const auto passos = q.nulo() ? std::vector<MissoesCliente::Passo>{} : MissoesCliente::progresso(q);
        const bool pronta = !q.nulo() && MissoesCliente::pronta(q);
        const std::string agora =
            q.nulo() ? "looks for a quest" : q["id"].texto() + " " + (pronta ? "hands in" : resumo(passos));
        // The sum is added because the text may stay the same while he gets on: the third of five
        // kills changes only the number, and that alone sets parado back to 0.
        const std::string quanto = agora + std::to_string(feito(passos));
        // The first turn with a new state sets the count to 0, so the 31st repeat of it throws.
        if (quanto == antes && ++parado > SEM_AVANCO) throw RoboPerdido("gets no further: " + agora);
        if (quanto != antes) {
            const Vec2 eu = jogo_.jogador->posicao / TILE;
            std::printf("%5.0f s · %.0f, %.0f · %s\n", palco().tempo() - desde, eu.x, eu.y, agora.c_str());
            std::fflush(stdout);
            antes = quanto, parado = 0;
        }
        // In this mode he hunts up to the quest's level first, and only then turns to its goals.
        if (como_ == Como::Nivel && !q.nulo() && !pronta && estado().nivel() < q["nivel"].real())
            aventura_.nivel(static_cast<int>(q["nivel"].real()));
        // The arrow is for that one, whoever else has something to tell on the way.
        if (!q.nulo()) config().mudar("guiaMissao", q["id"]);
        // The next quest is looked for only when he follows none, since proxima throws when there
        // is nothing left.
        passo(q, q.nulo() ? proxima() : Valor());
        // What pronta says is from before the step, so this comes after a hand-in and clears the
        // bag again.
        if (pronta && como_ == Como::Salto) fortalecer();
    }
}

void Historia::contar(const std::string& id) {
    constexpr double PACIENCIA_S = 600;
    const auto em = [&](const char* lista) {
        return std::ranges::count(estado().character[lista].elementos(), Valor(id)) > 0;
    };
    // Ten minutes for the whole quest, not for each goal; the time is looked at only between two
    // steps.
    for (const double ate = palco().tempo() + PACIENCIA_S; !em("questsDone");) {
        if (palco().tempo() > ate) throw RoboPerdido("gets no further: " + id);
        const Valor q = RegrasMissoes::missao(id);
        if (em("quests")) {
            config().mudar("guiaMissao", id), robo_.esperar(0.5);  // the arrow looks anew
            passo(q, {});
        } else {
            // He asks for this very quest, without the choice that proxima makes.
            passo({}, q);
        }
    }
}

// One step and back to the caller, who reads the state anew. With no quest at hand it is the offer
// that counts.
void Historia::passo(const Valor& q, const Valor& oferta) {
    // He grew old enough on the way.
    if (jogo_.hud()->janelas->aberta("subclasse")) escolher_subclasse();
    if (jogo_.hud()->janelas->aberta("terceira")) robo_.apertar("Tornar-me "), robo_.esperar(2);
    // The order decides: no quest means accepting, an unfinished one means working on it, and only
    // a finished one goes on to the hand-in below.
    if (q.nulo()) return aceitar(oferta);
    if (!MissoesCliente::pronta(q)) return fazer(q);
    entregar();
    aventura_.onde();
    // After the hand-in, so that a level or a piece that it brought is already there to be used.
    escolher_subclasse();
    vestir_o_melhor();
}

// What became of his time, looked at four times a second. These hands do not read: what he was told counts as if they
// did. Who goes from one monster to the next that the arrow sees hunts, and does not walk.
class Historia::Tempo {
  public:
    explicit Tempo(const Jogo& jogo) : jogo_(jogo) {
        // Runs by itself while frames pass. The callback holds this object's address, so it must
        // stay where it was made.
        laco().cada(vida_, OLHAR_S, [this] { olhar(); });
    }
    std::string texto() const {
        // Reading takes no time on the stage, so it is worked out from the letters, 20 a second,
        // and added to the whole. With 300 s walked, 240 hunted and 1200 letters, the whole is 600
        // s: 50, 40 and 10 percent. The least of 1 keeps the division sound at the very start.
        const double le = lidas() / LETRAS_POR_S,
                     todos = std::max(1.0, anda_ + caca_ + faz_ + descansa_ + le);
        const auto parte = [todos](double s) { return std::round(100 * s / todos); };
        return frase("walked %s %%, hunted %s %%, talked %s %%, worked %s %%, rested %s %%", parte(anda_),
                     parte(caca_), parte(le), parte(faz_), parte(descansa_));
    }

    // For what he walked most, in seconds.
    std::string caminhos() const {
        constexpr size_t QUANTOS = 12;
        std::vector<std::pair<double, std::string>> todos;
        for (const auto& [para, s] : para_) todos.emplace_back(s, para);
        // The seconds stand first in each pair, so the longest ways come to the top.
        std::ranges::sort(todos, std::greater{});
        std::string r;
        for (size_t i = 0; i < std::min(QUANTOS, todos.size()); ++i)
            r += frase("    %s s for %s\n", std::round(todos[i].first), todos[i].second);
        return r;
    }

  private:
    static constexpr double OLHAR_S = 0.25, LETRAS_POR_S = 20, A_VISTA = 30 * TILE, ALVEJA = 10 * TILE;

    void olhar() {
        const Vec2 eu = jogo_.jogador->posicao;
        // A quarter of a tile in a quarter of a second: slower than one tile a second does not
        // count as walking.
        const bool andou = std::exchange(antes_, eu).distancia(eu) > TILE / 4;
        const auto& seta = jogo_.guia->rumo().alvo;
        const Alvo& alvo = jogo_.combate->auto_alvo;
        // Either he has a living target himself, or a living monster in state 'a' is within ten
        // tiles of him.
        const bool luta =
            (alvo && !alvo->caido()) || std::ranges::any_of(jogo_.monstros->mobs, [&](const Alvo& m) {
                return m && !m->caido() && m->st == 'a' && m->pos.distancia(eu) < ALVEJA;
            });
        // Walking towards a monster that the arrow has found, or something that must come before
        // the goal, within 30 tiles: this is booked as hunting.
        const bool ao_proximo =
            andou && seta && (seta->mob.existe() || seta->antes) && seta->pe.distancia(eu) < A_VISTA;
        const bool faz = jogo_.jogador->trabalho->fazendo() || jogo_.pesca->pescando();
        const bool anda = andou && !faz && !luta && !ao_proximo;
        (faz ? faz_ : luta || ao_proximo ? caca_ : anda ? anda_ : descansa_) += OLHAR_S;
        if (anda) para_[jogo_.guia->rumo().chave] += OLHAR_S;
    }
    static double lidas() {
        double letras = 0;
        const Valor& ch = estado().character;
        // A quest that he has counts with its opening words; one that is done counts with its
        // closing words as well.
        for (const char* lista : {"quests", "questsDone"})
            for (const Valor& id : ch[lista].elementos()) {
                const Valor q = RegrasMissoes::missao(id.vista());
                for (const Valor& fala : q["falaInicio"].elementos()) letras += fala.texto().size();
                if (lista == std::string_view("questsDone"))
                    for (const Valor& fala : q["falaFim"].elementos()) letras += fala.texto().size();
            }
        return letras;
    }

    const Jogo& jogo_;
    Vec2 antes_;
    double anda_ = 0, caca_ = 0, faz_ = 0, descansa_ = 0;  // seconds
    std::map<std::string, double> para_;                   // by the arrow's goal
    // The last member, and so the first to go: no look can come once the sums above are gone.
    Vida vida_;
};

// Follows the arrow wherever it leads until he has the level. Quests that these hands cannot do
// are given up on the way, and being lost is borne ten times.
void Historia::guiar(int nivel) {
    while (jogo_.hud()->voltar()) {
    }
    const Tempo tempo(jogo_);
    std::string antes;
    const double desde = palco().tempo();
    constexpr int PACIENCIA = 10;
    int perdido = 0;
    std::set<std::string> deixadas;
    for (double contado = estado().nivel(); estado().nivel() < nivel;) {
        // Prints at a change of level only, since contado takes on the new level in the same
        // breath.
        if (std::exchange(contado, estado().nivel()) != contado)
            retratar(palco().tempo() - desde), std::printf("    %s\n", tempo.texto().c_str());
        try {
            // Before each step: bag, supplies and clothes. If one of them fails the rest is left
            // for the next turn, and the windows are closed so that they do not stand in the way.
            esvaziar(), abastecer(), comprar_roupa();
        } catch (const RoboPerdido&) {  // somebody else stands before the counter
            jogo_.hud()->conversa->fechar(), jogo_.hud()->voltar();
        }
        robo_.esperar(0.5);  // the arrow looks anew
        // A copy, because the guide's own goal moves on while he acts on this one.
        const Conselheiro::Rumo r = jogo_.guia->rumo();
        const std::string agora =
            frase("%s %s until %s: %s", r.missao["id"], r.oferta["id"], r.ate_nivel, r.chave);
        if (std::exchange(antes, agora) != agora) {
            std::printf("%5.0f s · %s\n", palco().tempo() - desde, agora.c_str());
            aventura_.onde();
            std::fflush(stdout);
        }
        // The arrow still offers what he has given up before. Following it would bring him back to
        // the same quest for ever.
        if (r.missao.nulo() && deixadas.contains(r.oferta["id"].texto())) {
            try {  // he asks somebody else
                const Valor outra = proxima(deixadas);
                // One level above his own is still taken; for anything higher he hunts first.
                if (outra["nivel"].real() <= estado().nivel() + 1)
                    aceitar(outra);
                else
                    aventura_.cacar("*", 5);
            } catch (const RoboPerdido& e) {
                std::printf("        %s\n", e.what());
                aventura_.cacar("*", 5);
            }
        } else if (r.missao.nulo() && r.oferta.nulo()) {
            aventura_.defender(), aventura_.descansar();
            // With neither a quest nor an offer, the key of the arrow is handed on as what to
            // hunt.
            matar(r.chave);
        } else {
            try {
                passo(r.missao, r.oferta);
                responder("ACEITAR");     // who has just paid him has another one for him
            } catch (const NaoSabe& e) {  // he leaves it to others, and hunts instead
                std::printf("        %s\n", e.what());
                const std::string qual = r.missao["id"].texto();
                jogo_.missoes->abandonar(qual);
                // Where the server lets him, the quest counts as done and the guide goes on by
                // itself. Elsewhere it is remembered, and the branch above steers round it.
                if (!dispensar(qual)) deixadas.insert(qual);
            } catch (const RoboPerdido& e) {
                std::printf("        %s\n", e.what());
                // Counted over the whole run and never set back: the eleventh time ends it. Until
                // then, closing all windows gives the next turn a clean start.
                if (++perdido > PACIENCIA) throw;
                while (jogo_.hud()->voltar()) {
                }
            }
        }
    }
    std::printf("level %d after %.0f s: %s\n%s", nivel, palco().tempo() - desde, tempo.texto().c_str(),
                tempo.caminhos().c_str());
}

// What he has come to, at each new level.
void Historia::retratar(double segundos) const {
    const Valor& ch = estado().character;
    std::string veste;
    for (const auto& [lugar, peca] : ch["equipment"].itens()) {
        // A worn piece is either a dictionary with an id or the bare id; empty places are left
        // out.
        const Valor id = peca.eh_dic() ? peca["id"] : peca;
        if (JS::v(id)) veste += frase(" %s %s", lugar, RegrasItens::def(id.vista())["level"]);
    }
    const auto potes = [&](const char* para) {
        double n = 0;
        for (const std::string& id : Pocoes::para(para)) n += RegrasItens::contar(ch["inventory"], id);
        return n;
    };
    std::printf("=== level %.0f after %.0f s · bronze %.0f · potions %.0f, %.0f · worn:%s\n",
                estado().nivel(), segundos, RegrasItens::bronze(ch), potes("hp"), potes("mana"),
                veste.c_str());
}

// Turns a question to the server into a plain call. Frames go on meanwhile, and it waits until an
// answer has come, however long that takes.
Valor Historia::pedir(const std::string& tipo, const Valor& dados) {
    // Shared with the coroutine, so the place for the answer lives as long as either of them needs
    // it.
    const auto r = std::make_shared<std::optional<Valor>>();
    // Captures nothing and takes all by value: parameters are kept in the coroutine's frame, while
    // captures would belong to a lambda that may be gone when the answer comes.
    const auto guardar = [](auto onde, std::string qual, Valor com) -> Tarefa<void> {
        *onde = co_await rede().pedir(qual, com);
    };
    laco().iniciar(guardar(r, tipo, dados));
    while (!*r) robo_.quadros(1);
    return **r;
}

// Fetches the character from the server, lets f change it and sends the whole of it back. False
// means that the server gave no character, and f was not called.
bool Historia::mexer(const std::function<void(const Valor& ch)>& f) {
    // The number begins after the first character of jid.
    const Valor quem = dic({{"id", std::atof(jogo_.jid.c_str() + 1)}});
    const Valor ch = pedir("teste:ch", quem)["ch"];
    if (!ch.eh_dic()) return false;
    f(ch);
    quem.por("ch", ch);
    pedir("teste:mexer", quem);
    robo_.esperar(1);
    return true;
}

// It counts as done, and the guide goes on.
bool Historia::dispensar(const std::string& missao) {
    // Marks it among the quests that the server has paid, making the dictionaries on the way there
    // if need be.
    return mexer([&](const Valor& ch) { ch.dic_em("missoesSrv").dic_em("pagas").por(missao, 1); });
}

// Looks through the goals of all quests, not just his own, so that a thing which a later one asks
// for is not thrown away.
bool Historia::pedido(std::string_view item) {
    const Valor todas = dados().obter("quests")["quests"];
    for (const Valor& q : todas.elementos())
        for (const Valor& e : q["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos())
                if (o["t"].vista() == "ter" && RegrasMissoes::serve(o["alvo"], item)) return true;
    return false;
}

// At the highest level nothing on the way holds him up, nor does a bag full of worn-out things.
void Historia::fortalecer() {
    const auto mais_forte = [](const Valor& ch) {
        ch.por("level", RegrasCombate::nivel_max());
        const Valor bolsa = ch["inventory"];
        for (size_t i = 0; i < bolsa.tamanho(); ++i) {
            const std::string id = bolsa[i]["id"].texto();
            // Tools stay, and so does what some quest wants. The slot is emptied rather than taken
            // out, so the numbers of the others do not shift during the loop.
            if (RegrasItens::def(id)["grupo"].vista() != "ferramenta" && !pedido(id)) bolsa.por(i, Valor());
        }
    };
    if (!mexer(mais_forte))
        throw RoboPerdido("leaps ask for a test server, where everybody is an administrator");
}

// What the story has next for him. What is told beside it waits until that has ended; then it is whatever
// these hands know how to do.
Valor Historia::proxima(const std::set<std::string>& menos) const {
    constexpr std::string_view SABE[] = {"janela", "equipar", "falar",    "matar",         "coletar",
                                         "pescar", "comprar", "chegar",   "regiao",        "nivel",
                                         "pacote", "barco",   "embarcar", "guardarVeiculo"};
    // One goal of an unknown kind, in any stage, is enough to rule the quest out.
    const auto sabe = [&](const Valor& q) {
        return std::ranges::all_of(q["etapas"].elementos(), [&](const Valor& e) {
            return std::ranges::all_of(e["objetivos"].elementos(), [&](const Valor& o) {
                return std::ranges::count(SABE, o["t"].vista()) > 0;
            });
        });
    };
    const Valor todas = dados().obter("quests")["quests"];
    // First round the story itself, second round what is told beside it. Only the second asks what
    // these hands can do: a quest of the story is returned all the same, and fazer throws if it
    // does not know how.
    for (const bool ao_lado : {false, true})
        for (const Valor& q : todas.elementos())
            if (JS::v(q["paralela"]) == ao_lado && jogo_.missoes->liberada(q) && (!ao_lado || sabe(q)) &&
                !menos.contains(q["id"].texto()))
                return q;
    throw RoboPerdido("nobody has anything more for him");
}

void Historia::aceitar(const Valor& q) {
    const std::string nome = q["nome"].texto();
    DialogoNpc& conversa = *jogo_.hud()->conversa;
    // If the talk is open and shows this quest already, he neither walks nor speaks to anybody
    // again.
    if (!conversa.aberto() || !robo_.achar(nome)) {
        conversa.fechar();
        const auto quem = Objetivos::pessoa(q["npc"].vista());
        if (!quem) throw RoboPerdido("nobody gives " + nome);
        // The arrow can be followed only if it leads to this very offer; otherwise, and when
        // leaping, he goes straight to where the person stands.
        if (jogo_.guia->rumo().oferta["id"] == q["id"] && como_ != Como::Salto)
            seguir(AO_LADO);
        else
            ir(quem->pe / TILE, AO_LADO);
        // Nobody answered. The loops above come back here on their next turn.
        if (!abordar(quem->pe)) return;
        robo_.quadros(5);
        // A person with several quests shows one at a time, so he leafs on until the name is there
        // or there is nothing more to leaf through.
        for (int i = 0; i < SEM_AVANCO && !robo_.achar(nome) && robo_.achar("OUTRA MISSÃO"); ++i)
            robo_.apertar("OUTRA MISSÃO"), robo_.quadros(5);
    }
    if (robo_.achar(nome)) responder("ACEITAR");
}

void Historia::entregar() {
    jogo_.hud()->conversa->fechar();
    // On foot first: F has to bring him out of the boat before it can be put away.
    if (jogo_.barco->dentro && tentar([&] { return !jogo_.barco->dentro; })) guardar_barco();
    seguir(AO_LADO);
    // Asked anew after the walk, since the arrow may have turned meanwhile. It gives tiles, while
    // abordar wants pixels.
    const auto quem = seta();
    if (quem && abordar(*quem * TILE)) robo_.quadros(5), responder("ENTREGAR");
}

void Historia::responder(const std::string& resposta) {
    if (!robo_.achar(resposta)) return;
    // Taken before the press. Accepting makes 3 into 4 and handing in makes 4 into 3, so any
    // change of the number is the answer. After 8 s he goes on without one.
    const size_t tinha = estado().character["quests"].tamanho();
    robo_.apertar(resposta);
    for (const double ate = palco().tempo() + RESPOSTA_S;
         palco().tempo() < ate && estado().character["quests"].tamanho() == tinha;)
        robo_.quadros(1);
    robo_.esperar(0.5);  // more may follow
}

// Works on the first goal that is still open, and on that one only; the next call looks again.
// Most kinds have hands of their own, and the rest falls through to the end.
void Historia::fazer(const Valor& q) {
    aventura_.defender();
    aventura_.descansar();
    if (jogo_.hud()->conversa->aberto()) jogo_.hud()->conversa->fechar();
    // Both lists have the same order: the step at i tells how far the goal at i has come.
    const auto passos = MissoesCliente::progresso(q);
    const Valor objetivos = MissoesCliente::etapa(q)["objetivos"];
    for (size_t i = 0; i < passos.size(); ++i) {
        if (passos[i].ok()) continue;
        const Valor& o = objetivos[i];
        const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
        if (tipo == "janela") return olhar_janela(alvo);
        if (tipo == "equipar") return vestir(alvo);
        if (tipo == "falar") return conversar();
        if (tipo == "matar") return matar(alvo);
        // Only a quest with a dungeon of its own gets in here; any other boss goes on down and
        // ends as something that he cannot do.
        if (tipo == "chefe" && q.tem("masmorraMissao"))
            return vencer_masmorra(q["masmorraMissao"]["id"].texto());
        if (tipo == "coletar") return colher();
        // The monster named with the place goes first; without one the target itself is taken.
        if (tipo == "esfolar") return esfolar(JS::ou(o["onde"]["monstro"], o["alvo"]).vista());
        if (tipo == "pescar") return pescar();
        if (tipo == "comprar") return comprar(alvo);
        // Has to stand before the general case: while the arrow points at something needed first,
        // he gathers that, and only then goes to the workshop.
        if (const auto& r = jogo_.guia->rumo(); tipo == "craft" && r.alvo && r.alvo->antes) return colher();
        if (tipo == "craft" || tipo == "melhorar" || tipo == "troca" || tipo == "encantar")
            return fabricar(alvo.starts_with("ITM_TABUA") ? "serraria" : o["onde"]["loja"].vista(), tipo);
        if (tipo == "banco") return depositar();
        if (tipo == "terreno") return ter_terreno();
        if (tipo == "barco") return ter_barco(std::string(alvo));
        if (tipo == "embarcar") return embarcar();
        if (tipo == "guardarVeiculo") return guardar_barco();
        if (tipo == "fazenda") return lavrar(alvo);
        if (tipo == "animal") return criar_bichos();
        // Without a pack on him there is nothing to deliver, so he makes one even if the goal
        // speaks of delivery.
        if (tipo == "pacote")
            return alvo == "fazer" || !RegrasItens::leva_pacote(estado().character) ? embalar()
                                                                                    : levar_pacote();
        // Things to have are hunted for if the goal names a monster; without one it goes on to the
        // tests below.
        if (tipo == "ter" && JS::v(o["onde"]["monstro"])) return matar(o["onde"]["monstro"].vista());
        if (tipo == "nivel") return aventura_.nivel(static_cast<int>(o["qtd"].real()));
        if (Objetivos::no_mar(o)) return navegar(Objetivos::chave(q));
        if (tipo == "chegar" || tipo == "regiao") {
            const std::string chave = Objetivos::chave(q);
            // The key of the goal changes when the place counts as reached, and that ends the walk
            // early.
            const bool deu = seguir(1, [&] { return Objetivos::chave(q) != chave; });
            return robo_.esperar(deu ? 0.5 : 2);  // the arrow turns; else he has to stay for a moment
        }
        throw NaoSabe("it does not know how to do: " + passos[i].texto);
    }
}

// --- hands and feet ---

std::optional<Vec2> Historia::seta() const {
    // Routes that lead to a person beside the quest are passed over. The place is in tiles.
    for (const auto& r : jogo_.guia->rotas())
        if (!r.pessoa) return r.alvo;
    return {};
}

// Along the way that is drawn on the map.
std::optional<Vec2> Historia::proximo_passo() const {
    constexpr double PASSOU = 4;
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    // Point 0 is where the route begins. Points within four tiles count as passed, except for the
    // last one, which is always good.
    for (const auto& r : jogo_.guia->rotas())
        for (size_t i = 1; !r.pessoa && i < r.pontos.size(); ++i)
            if (i + 1 == r.pontos.size() || r.pontos[i].distancia(eu) > PASSOU) return r.pontos[i];
    return {};
}

std::optional<Vec2> Historia::curva() const {
    constexpr double DESVIO = 1.4, PASSOU = 4;
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    for (const auto& r : jogo_.guia->rotas()) {
        // Only a real detour counts. With 40 tiles as the crow flies the limit is 56: a route of
        // 70 is followed bend by bend, one of 50 is walked straight.
        if (r.pessoa || falta() < DESVIO * r.alvo.distancia(eu)) continue;
        // The last point is left out: nothing returned means that he may go for the goal itself.
        for (size_t i = 1; i + 1 < r.pontos.size(); ++i)
            if (r.pontos[i].distancia(eu) > PASSOU) return r.pontos[i];
    }
    return {};
}

double Historia::falta() const {
    double tiles = 0;
    for (const auto& r : jogo_.guia->rotas())
        for (size_t i = 1; !r.pessoa && i < r.pontos.size(); ++i)
            tiles += r.pontos[i].distancia(r.pontos[i - 1]);
    return tiles;
}

// True only if chega says so; false means that he stands at the goal. Each round asks the arrow
// again, because it can turn while he walks.
bool Historia::seguir(double perto, const std::function<bool()>& chega) {
    constexpr double PROCURA_S = 3;
    // The moment when the arrow was last seen: it may be gone for up to 3 s, and each sight of it
    // starts the count anew.
    for (double sem = palco().tempo();;) {
        if (!jogo_.guia->alem_mar().empty()) atravessar();
        if (chega && chega()) return true;
        const auto alvo = seta();
        if (!alvo) {
            if (palco().tempo() - sem > PROCURA_S) throw RoboPerdido("the arrow points nowhere");
            robo_.quadros(1);
            continue;
        }
        sem = palco().tempo();
        // Shoals lie in the water: he goes to the shore.
        const Vec2 pe = jogo_.mundo->terra_perto(*alvo * TILE, MARGEM).value_or(*alvo * TILE) / TILE;
        if (pe.distancia(jogo_.jogador->posicao / TILE) <= perto + 0.5) return false;
        bool mudou = false;
        // Measured before he sets out, to be compared with what he really walked.
        const double metros = falta();
        const auto dobra = curva();
        double andou = 0;
        Vec2 antes = jogo_.jogador->posicao;
        // The function is asked on the way and stops the walk as soon as it says true, so goal and
        // route can be chosen anew.
        const bool chegou = ir(dobra.value_or(pe), dobra ? 2 : perto, [&] {
            const double foi = antes.distancia(jogo_.jogador->posicao) / TILE;
            andou += foi, antes = jogo_.jogador->posicao;
            const auto novo = seta();
            // Who has fallen wakes elsewhere: another way leads from there.
            mudou = foi > SALTO || (novo && novo->distancia(*alvo) > 2);
            return mudou || (chega && chega());
        });
        // A bend is not the goal, so the way is looked at again from there.
        if (dobra) continue;
        if (metros > LONGO && !mudou && como_ != Como::Salto)
            std::printf("        the arrow said %.0f m, he walked %.0f\n", metros, andou);
        if (chegou && !mudou) return false;
    }
}

// Over the water only a totem leads. It knows already where he wants to go.
void Historia::atravessar() {
    const std::string la = jogo_.guia->alem_mar();
    const auto totem = seta();
    // Without an arrow there is no totem to walk to; seguir, which called, deals with that itself.
    if (!totem) return;
    ir(*totem, AO_LADO);
    abordar(*totem * TILE);
    robo_.esperar(0.5);
    // The totem may open its window at once; only if it talks first does he have to ask for the
    // journey.
    if (!jogo_.hud()->janelas->aberta("shop")) robo_.apertar("VIAJAR"), robo_.esperar(0.5);
    std::printf("        by totem to %s\n", Lugares::nome_da_regiao(la).c_str());
    robo_.apertar("Viajar ("), robo_.esperar(3);
}

bool Historia::ir(Vec2 tile, double perto, const std::function<bool()>& chega) {
    // Leaps only over more than 40 tiles. The server is asked before the hero is moved here, and
    // what is left of the way is walked as usual.
    if (como_ == Como::Salto && tile.distancia(jogo_.jogador->posicao / TILE) > SALTO) {
        pedir("teste:levar", dic({{"id", std::atof(jogo_.jid.c_str() + 1)}}));
        jogo_.levar_heroi(tile * TILE), robo_.esperar(1);
    }
    return aventura_.ir(tile, perto, chega);
}

// Where several stand together F takes the nearest: he goes to the side where that is this one.
bool Historia::abordar(Vec2 pe) {
    // How much nearer this one is than the nearest other, so F takes him when it is above 0. With
    // another at 2 tiles and him at 1 it is +1; with the other at half a tile it is -0.5. Others
    // count up to 3 tiles away.
    const auto vantagem = [&](Vec2 onde) {
        double outro = 3 * TILE;
        for (const NpcRef& n : jogo_.mundo->npcs) {
            const Vec2 dele = ponto_de(n->dados);
            // Whoever stands within half a tile of the place is the person meant, not a rival.
            if (dele.distancia(pe) > TILE / 2) outro = std::min(outro, dele.distancia(onde));
        }
        return outro - pe.distancia(onde);
    };
    Vec2 melhor = jogo_.jogador->posicao;
    const bool longe = pe.distancia(jogo_.jogador->posicao) > AO_LADO * TILE;
    // Eight sides, 45 degrees apart. If he is near already and nobody is nearer, he stays where he
    // is.
    for (int i = 0; i < 8 && (longe || vantagem(jogo_.jogador->posicao) < 0); ++i) {
        const Vec2 lado = pe + Vec2::do_angulo(i * PI / 4, AO_LADO * TILE);
        if (!jogo_.mundo->bloqueado(lado) && vantagem(lado) > vantagem(melhor)) melhor = lado;
    }
    ir(melhor / TILE, 0.4);
    return tentar([&] { return jogo_.hud()->conversa->aberto() || jogo_.hud()->janelas->aberta("shop"); });
}

// Presses F once and then looks at each frame whether it has worked, until the time is up.
bool Historia::tentar(const std::function<bool()>& deu, double segundos) {
    robo_.tecla("F");
    for (const double ate = palco().tempo() + segundos; palco().tempo() < ate; robo_.quadros(1))
        if (deu()) return true;
    return false;
}

Roteiro::Verbos Historia::verbos() {
    return {{"guiar",
             [](Robo& r, const Roteiro::Oque& o) {
                 Historia(r).guiar(o.empty() ? 10 : std::atoi(o[0].c_str()));
             }},
            {"missao", [](Robo& r, const Roteiro::Oque& o) {
                 // Anything that does not read as a number other than 0 is taken for the name of a
                 // quest, and that one alone is played.
                 if (!o.empty() && std::atoi(o[0].c_str()) == 0) return Historia(r).contar(o[0]);
                 const std::string como = o.size() > 1 ? o[1] : "";
                 Historia(r).cumprir(o.empty() ? 1 : std::atoi(o[0].c_str()), como == "nivel" ? Como::Nivel
                                                                              : como == "salto"
                                                                                  ? Como::Salto
                                                                                  : Como::Andando);
             }}};
}
