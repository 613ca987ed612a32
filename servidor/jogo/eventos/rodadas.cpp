// A round of a game, from its opening to its prizes.
#include <algorithm>
#include <cmath>
#include <utility>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/espelho.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/ficha/ouro_por_casa.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/tentativas.h"
#include "servidor/servidor.h"

namespace {

constexpr size_t PONTOS_DE_VOLTA = 4;  // where somebody who fell may stand again
// resultado answers with one of these words; terminar then looks up the prize under it, writes it
// to the log and sends it to the player's client.
constexpr const char *VENCEDOR = "vencedor", *PERDEDOR = "perdedor", *EMPATE = "empate";

}  // namespace

// Moves each game of the table along FECHADO, INSCRICAO, CONTAGEM and JOGANDO, by at most one
// change of phase per call. `ate` is the deadline of whichever phase is running; abrir, contar and
// comecar each set it anew.
void EventosServidor::tick() {
    const Arena& a = Arena::agora();
    const double agora = JS::agora();
    const Arena::Hora hora = a.hora(agora);
    // An operator may take a game out of the table while it is played.
    std::erase_if(rodadas_, [&](auto& r) {
        if (a.jogos.contains(r.first)) return false;
        // The fighters are known only through this entry, so they must be sent back before it is
        // erased.
        for (const Lutador& l : r.second.lutadores)
            if (const auto cx = no_campo(r.first, l.id)) devolver(cx);
        return true;
    });
    for (const auto& [tipo, jogo] : a.jogos) {
        Rodada& r = rodadas_[tipo];
        if (r.fase == Fase::INSCRICAO && !r.forcada) {
            // Minutes left, rounded up, choose between two reminders: 4.2 minutes give 5 and fall
            // under reminder 5, half a minute gives 1 and falls under reminder 1. Since a reminder
            // goes out only if it is lower than the last one, each is sent at most once per
            // opening, while the text still carries the true number of minutes.
            const double falta = std::ceil((r.ate - agora) / MINUTO_MS);
            const double lembrete = falta == 1 ? 1 : falta > 1 && falta <= 5 ? 5 : 0;
            if (lembrete > 0 && (r.lembrete == 0 || lembrete < r.lembrete)) {
                r.lembrete = lembrete;
                anunciar(tipo, "lembrete", s_.presentes.todos(), falta);
            }
        }
        const int comeca = jogo.comeca();
        if (r.fase == Fase::FECHADO) {
            // Opens once a day, within the sign-up window only. With a start at minute 1200 and 10
            // minutes of sign-up, that is from minute 1190 up to, but not including, 1200; a
            // server that comes up later than that leaves the game closed until another day.
            if (r.dia == hora.dia || hora.minuto < comeca - a.inscricao_min || hora.minuto >= comeca)
                continue;
            r.dia = hora.dia;
            abrir(tipo, r, agora + (comeca - hora.minuto) * MINUTO_MS);
        } else if (r.fase == Fase::JOGANDO) {
            andar(tipo, r);
        } else if (agora >= r.ate) {
            r.fase == Fase::INSCRICAO ? contar(tipo, r) : comecar(tipo, r);
        }
    }
}

void EventosServidor::abrir(const std::string& tipo, Rodada& r, double ate) {
    const Arena::Jogo& jogo = Arena::agora().jogos.at(tipo);
    // Wipes what the last round left (sign-ups, fighters, score, reminders). `dia` must be carried
    // over, or tick would take the game for one not yet opened today; `forcada` too, as it
    // silences the reminders.
    r = {.fase = Fase::INSCRICAO, .ate = ate, .dia = r.dia, .forcada = r.forcada};
    dizer(s_.presentes.todos(),
          frase("Evento %s: inscrições abertas com o Mestre da Arena nas capitais (começa às %s).", jogo.nome,
                Arena::agora().relogio(ate)));
    anunciar(tipo, "abriu", s_.presentes.todos());
    s_.banco.registrar("evento:abrir", {}, {}, frase("%s (%s)", jogo.nome, jogo.horario));
}

void EventosServidor::contar(const std::string& tipo, Rodada& r) {
    const Arena::Jogo& jogo = Arena::agora().jogos.at(tipo);
    r.fase = Fase::CONTAGEM;
    r.ate = JS::agora() + jogo.contagem_s * SEGUNDO_MS;
    mostrar(tipo, r);
    const auto quem = online(r.inscritos);
    anunciar(tipo, "contagem", quem);
    dizer(quem, frase("%s começa em %s s!", jogo.nome, jogo.contagem_s));
}

// Turns the sign-ups into a running round, or closes it if too few are left. The order matters:
// first drop those who may not play, then apply the maximum and minimum, then shuffle, and only
// then deal out sides and posts by position in the list.
void EventosServidor::comecar(const std::string& tipo, Rodada& r) {
    const Arena& a = Arena::agora();
    const Arena::Jogo& jogo = a.jogos.at(tipo);
    r.forcada = false;
    auto quem = online(r.inscritos);
    // Nobody is taken out of his cell or his trial.
    std::erase_if(quem, [&](const Conexao::Ref& cx) {
        return Personagem::preso(cx->ch) || s_.justica->julgamento_de(cx->pers_id());
    });
    std::erase_if(quem, [&](const Conexao::Ref& cx) {
        if (!RegrasItens::leva_pacote(cx->ch)) return false;
        dizer({cx}, frase("%s: você ficou de fora desta rodada. Quem leva pacotes, mesmo no transporte, não "
                          "entra na Arena.",
                          jogo.nome));
        return true;
    });
    if (static_cast<double>(quem.size()) > jogo.max) quem.resize(static_cast<size_t>(jogo.max));
    // The minimum is checked against those still online and allowed to play, not against all who
    // signed up. The round is closed and its sign-ups cleared before ficha is called, so that the
    // players are shown the cancelled state.
    if (static_cast<double>(quem.size()) < jogo.min) {
        r.fase = Fase::FECHADO;
        r.inscritos.clear();
        dizer(quem, frase("%s: cancelada, precisa de pelo menos %s %{inscrito|inscritos} online.", jogo.nome,
                          jogo.min));
        for (const auto& cx : quem) s_.rede.avisar(cx, "evento:estado", ficha(tipo, r, cx));
        s_.banco.registrar("evento:cancelado", {}, {}, frase("%s: %d inscritos", jogo.nome, quem.size()));
        return;
    }
    // A Fisher-Yates shuffle from the back. Sides and pairs below follow from the index alone, so
    // this draw is what makes them random; it also decides who is left over when a hunt has an odd
    // number.
    for (size_t i = quem.size(); i > 1; --i) std::swap(quem[i - 1], quem[s_.acaso.qual(i)]);
    if (caca(tipo) && quem.size() % 2 != 0) {
        dizer({quem.back()},
              frase("%s: número ímpar de inscritos, você ficou de fora desta rodada.", jogo.nome));
        quem.pop_back();
    }
    const double agora = JS::agora();
    r.fase = Fase::JOGANDO, r.ate = agora + jogo.duracao_s * SEGUNDO_MS, r.pontos_em = agora;
    // Both sides need an entry from the start, since resultado reads the score with `at`, which
    // throws on a missing key.
    r.lutadores.clear(), r.placar = {{VERMELHO, 0}, {AZUL, 0}};
    const size_t metade = quem.size() / 2;
    for (size_t i = 0; i < quem.size(); ++i) {
        const int64_t id = quem[i]->pers_id();
        // In a hunt the first half hunts the second. With 6 players metade is 3: index 1 hunts
        // index 4, and 4 finds its way back to (4 + 3) % 6 = 1, so each names the other as `par`.
        // Otherwise sides alternate, and 5 players make 3 red and 2 blue.
        if (caca(tipo))
            r.lutadores.push_back({.id = id,
                                   .lado = i < metade ? CACADOR : PRESA,
                                   .par = quem[(i + metade) % quem.size()]->pers_id()});
        else
            r.lutadores.push_back({.id = id, .lado = i % 2 == 0 ? VERMELHO : AZUL});
    }
    // `lutadores` was filled in the order of `quem`, so index i is the same player in both. The
    // way back has to be noted before levar moves him to the field.
    for (size_t i = 0; i < quem.size(); ++i) {
        const Conexao::Ref& cx = quem[i];
        auto& salva = cx->estado<PosicaoSalva>();
        salva.volta = de_volta(cx), salva.em_evento = true;
        cx->estado<NoCampo>().tipo = tipo;
        s_.vida->renascer(cx, true);
        r.lutadores[i].posto = a.nascer(jogo, r.lutadores[i].lado, i);
        r.lutadores[i].rede = rede_de(cx->ip);
        levar(cx, r.lutadores[i].posto, dic({{"inicio", true}, {"tipo", tipo}}));
    }
    s_.banco.registrar("evento:comecar", {}, {}, frase("%s: %d jogadores", jogo.nome, quem.size()));
    mostrar(tipo, r);
    auto outros = s_.presentes.todos();
    // Leaves out whoever is on the field of any game, not just of this one.
    std::erase_if(outros, [](const auto& cx) { return cx->template estado_ou_nada<NoCampo>() != nullptr; });
    anunciar(tipo, "andamento", outros);
}

// One step of a running round: raises the fallen, scores a hunt, and ends the round when its time
// is up or when nobody on the field has an opponent there any more. In a hunt only one's own `par`
// counts as an opponent, in a war anybody of the other side.
void EventosServidor::andar(const std::string& tipo, Rodada& r) {
    const Arena& a = Arena::agora();
    const Arena::Jogo& jogo = a.jogos.at(tipo);
    const double agora = JS::agora();
    const auto tem_contra_quem = [&](const Lutador& l) {
        return std::ranges::any_of(r.lutadores, [&](const Lutador& outro) {
            return (caca(tipo) ? outro.id == l.par : outro.lado != l.lado) && no_campo(tipo, outro.id);
        });
    };
    bool alguem = false;  // has still somebody to play with
    for (Lutador& l : r.lutadores) {
        const auto cx = no_campo(tipo, l.id);
        alguem = alguem || (cx && tem_contra_quem(l));
        // Once true it stays true. Whoever never left his post gets no prize in terminar.
        l.jogou = l.jogou || (cx && saiu_do_posto(cx, l));
        if (!cx || l.levanta_em == 0 || agora < l.levanta_em) continue;
        s_.vida->renascer(cx, true);
        // `levanta_em` keeps its value here, so an absent player is tried again on the next tick
        // and goes on counting as fallen in pontuar until he is back.
        if (Ausencia::ausente(cx)) continue;  // nobody is there to go on: let him be
        l.levanta_em = 0;
        l.posto = a.nascer(jogo, l.lado, s_.acaso.qual(PONTOS_DE_VOLTA));
        levar(cx, l.posto, dic({{"renascer", true}}));
    }
    if (caca(tipo) && agora - r.pontos_em >= jogo.pontos_s * SEGUNDO_MS) {
        r.pontos_em = agora;
        pontuar(tipo, r);
    }
    if (!alguem || agora >= r.ate) terminar(tipo, r);
}

// The farther from the middle, the better for a prey: as far as the field goes.
void EventosServidor::pontuar(const std::string& tipo, Rodada& r) {
    const Arena& a = Arena::agora();
    const Arena::Jogo& jogo = a.jogos.at(tipo);
    const double borda = a.campo.raio + a.campo.folga;
    for (Lutador& l : r.lutadores) {
        const auto cx = l.lado == PRESA ? no_campo(tipo, l.id) : nullptr;
        const auto* p = cx ? cx->estado_ou_nada<Presenca>() : nullptr;
        if (!p || !p->pos) continue;
        const double longe = a.longe(p->pos->x, p->pos->y);
        // Past the border the distance still counts, but as if he stood on it; beyond `borda *
        // AUSENTE`, or outside the world map, it earns nothing. With a border of 1000 and a
        // divisor of 100, a prey at 250 gains floor(2.5) = 2 and one slightly past 1000 gains 10.
        // The total never drops below 0, even if `pontos_morto` is negative.
        const bool veio = p->pos->no_mundo() && longe <= borda * AUSENTE;
        const double ganha = l.levanta_em > 0 ? jogo.pontos_morto
                             : veio           ? std::floor(std::min(longe, borda) / jogo.pontos_divisor)
                                              : 0;
        l.pontos = std::max(0.0, l.pontos + ganha);
    }
    mostrar(tipo, r);
}

// In a hunt, leaving the field loses whatever the points say, so if both are gone both lose.
// Otherwise the one who stayed wins against a missing partner, and a tie goes to the prey: 10 to
// 10 is a win for the prey and a loss for the hunter. Only a war can end in EMPATE.
std::string EventosServidor::resultado(const std::string& tipo, Rodada& r, const Lutador& l) const {
    if (caca(tipo)) {
        // Who leaves the field has lost.
        if (!no_campo(tipo, l.id)) return PERDEDOR;
        const Lutador* outro = r.de(l.par);
        if (!outro || !no_campo(tipo, l.par) || l.pontos > outro->pontos) return VENCEDOR;
        return l.pontos == outro->pontos && l.lado == PRESA ? VENCEDOR : PERDEDOR;
    }
    const int meu = r.placar.at(l.lado), dele = r.placar.at(l.lado == AZUL ? VERMELHO : AZUL);
    return meu == dele ? EMPATE : meu > dele ? VENCEDOR : PERDEDOR;
}

void EventosServidor::pagar(const std::string& tipo, const Lutador& l, const std::string& resultado,
                            const Valor& premio) {
    s_.mex->mexer(l.id,
                  [&](const Valor& ch) {
                      // Gold is cut to what the purse can still hold. XP is given afterwards,
                      // outside the change of the record, and only to a player who is online.
                      RegrasItens::receber(ch, std::min(premio["ouro"].real(), cabe_no_bolso(ch)));
                      const Valor conta = ch.dic_em("eventosSrv");
                      conta.por("participacoes", conta["participacoes"].real() + 1);
                      conta.por("vitorias", conta["vitorias"].real() + (resultado == VENCEDOR));
                      s_.progresso->evento(ch, dic({{"t", "evento"}, {"tipo", tipo}}));
                  },
                  {.motivo = "evento"});
    if (const auto cx = online(l.id); cx && premio["xp"].real() > 0)
        s_.combate->dar_xp(cx, premio["xp"].real(), "evento");
}

void EventosServidor::terminar(const std::string& tipo, Rodada& r) {
    // `r` is reset at once and the rest works on `fim`, so anything that asks for this game
    // meanwhile finds no round running. `dia` is kept, or the game could open a second time today.
    const Arena::Jogo& jogo = Arena::agora().jogos.at(tipo);
    // Closed first: whatever prizes set off, the game is over.
    Rodada fim = std::exchange(r, {.dia = r.dia});
    std::map<int64_t, std::string> resultados;  // all of them before anybody is taken off the field
    // A hunt's result depends on who is on the field, and devolver below takes players off it one
    // by one; worked out inside that loop, later players would win merely because their partner
    // had already been sent back.
    for (const Lutador& l : fim.lutadores) resultados[l.id] = resultado(tipo, fim, l);
    std::string diz;
    OuroPorCasa ouro;
    for (const Lutador& l : fim.lutadores) {
        const std::string& como = resultados[l.id];
        const auto cx = online(l.id);
        // Cloned because the gold may be set to 0 just below, which must not reach the prize table
        // shared by all rounds.
        const Valor premio = l.jogou ? jogo.premio(como).clonar() : dic();
        // The house is asked only about those who played, so an idle fighter is never put to that
        // count.
        const bool sem_ouro = l.jogou && !ouro.cabe(l.rede);
        if (sem_ouro) premio.por("ouro", 0);
        if (l.jogou) pagar(tipo, l, como, premio);
        diz += (diz.empty() ? "" : ", ") + (cx ? cx->pers->nome : std::to_string(l.id)) + "=" +
               (l.jogou ? como : "parado");
        if (const double ouro = premio["ouro"].real(); ouro > 0)
            s_.correio->se_nao_soube(
                l.id, "Arena",
                frase("%s acabou enquanto você estava fora. Seu prêmio: %s.", jogo.nome, Moeda::fmt(ouro)));
        if (!cx) continue;
        s_.rede.avisar(cx, "evento:fim",
                       dic({{"tipo", tipo},
                            {"nome", jogo.nome},
                            {"resultado", como},
                            {"premio", premio},
                            {"pontos", l.pontos},
                            {"placar", guerra(tipo) ? em_valor(fim.placar) : Valor()}}));
        if (sem_ouro) dizer({cx}, "O ouro de cada jogo da Arena vai para até quatro heróis da mesma casa.");
        if (no_campo(tipo, l.id)) devolver(cx);  // who dropped out and came back stays where he is
    }
    if (guerra(tipo)) diz += frase(" (Vermelho %d × %d Azul)", fim.placar[VERMELHO], fim.placar[AZUL]);
    s_.banco.registrar("evento:fim", {}, {}, frase("%s: %s", jogo.nome, diz));
}
