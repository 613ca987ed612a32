/*
 * Answers the requests to join, leave, list, open and stop arena games, and settles blows and
 * deaths on the field. A round in `rodadas_` keeps those signed up in `inscritos` and the fighters
 * in `lutadores`, while a connection's own `NoCampo` says which game it stands in. Fight rules
 * need both to agree, so a fighter without that state neither strikes nor scores. Changes to a
 * round are followed by `mostrar`, which sends the players concerned a fresh `ficha`. The way home
 * lies in `PosicaoSalva`, and `devolver` uses it up.
 */
#include "servidor/jogo/eventos/eventos_servidor.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/espelho.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/chao/chao_servidor.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

// Farther than this from his `posto`, a fighter counts as having moved by himself.
constexpr double PASSO_PX = 2 * TILE;
constexpr double FORCADA_S = 5;  // an operator need not wait for players

// Indexed by the number of `Fase`, so the names must stay in the order of that enum.
const char* const FASES[] = {"fechado", "inscricao", "contagem", "jogando"};
constexpr const char* DESCONHECIDO = "Evento desconhecido.";

}  // namespace

// The pointer leads into the vector: do not keep it over a change of `lutadores`. Null when he
// does not fight in this round.
EventosServidor::Lutador* EventosServidor::Rodada::de(int64_t id) {
    const auto l = std::ranges::find(lutadores, id, &Lutador::id);
    return l == lutadores.end() ? nullptr : &*l;
}
bool EventosServidor::Rodada::inscrito(int64_t id) const {
    return std::ranges::find(inscritos, id) != inscritos.end();
}

// --- who is there ---

Conexao::Ref EventosServidor::online(int64_t id) const {
    const auto cx = s_.presentes.do_personagem(id);
    return cx && cx->ch.eh_dic() ? cx : nullptr;
}
// Being in `lutadores` is not enough: the connection itself must carry `NoCampo` for this same
// game.
Conexao::Ref EventosServidor::no_campo(const std::string& tipo, int64_t id) const {
    const auto cx = online(id);
    const auto* onde = cx ? cx->estado_ou_nada<NoCampo>() : nullptr;
    return onde && onde->tipo == tipo ? cx : nullptr;
}
std::vector<Conexao::Ref> EventosServidor::online(const std::vector<int64_t>& ids) const {
    std::vector<Conexao::Ref> r;
    // Unlike the lookup of a single id, this one also drops players who are marked absent. The
    // order of `ids` is kept.
    for (const int64_t id : ids)
        if (auto cx = online(id); cx && !Ausencia::ausente(cx)) r.push_back(std::move(cx));
    return r;
}

// Looks at fighters only; somebody who is merely signed up does not count as playing.
bool EventosServidor::jogando(int64_t id) const {
    return std::ranges::any_of(rodadas_, [&](const auto& r) {
        return std::ranges::find(r.second.lutadores, id, &Lutador::id) != r.second.lutadores.end();
    });
}

// --- what players ask ---

Valor EventosServidor::ficha(const std::string& tipo, Rodada& r, const Conexao::Ref& cx) const {
    // `at` throws for an unknown game, so the requests compare the name with `jogos` before they
    // come here.
    const Arena::Jogo& j = Arena::agora().jogos.at(tipo);
    const Valor f = dic({{"tipo", tipo},
                         {"nome", j.nome},
                         {"horario", j.horario},
                         {"texto", j.texto},
                         {"como", em_valor(j.como)},
                         {"duracaoSeg", j.duracao_s},
                         {"contagemSeg", j.contagem_s},
                         {"min", j.min},
                         {"max", j.max},
                         {"premios", j.premios},
                         {"fase", FASES[static_cast<int>(r.fase)]},
                         {"ate", r.ate},
                         {"inscritos", r.inscritos.size()},
                         {"jogadores", r.lutadores.size()},
                         {"inscrito", r.inscrito(cx->pers_id())},
                         {"placar", guerra(tipo) ? em_valor(r.placar) : Valor()},
                         {"eu", Valor()}});
    // Only the connection that stands on the field gets `eu` filled in; for anybody else it stays
    // null, even if he is signed up.
    const Lutador* eu = no_campo(tipo, cx->pers_id()) == cx ? r.de(cx->pers_id()) : nullptr;
    if (!eu) return f;
    const Valor inimigos = lista(), aliados = lista();
    for (const Lutador& l : r.lutadores)
        if (const auto ele = l.id == eu->id ? nullptr : no_campo(tipo, l.id)) {
            // In the hunt only his own pair is listed: hunter 7 with `par` 9 gets 9 as an enemy,
            // and everybody else is left out, allies too. In the war the side decides, and both
            // lists may fill.
            const bool contra = caca(tipo) ? l.id == eu->par : l.lado != eu->lado;
            if (contra || !caca(tipo)) (contra ? inimigos : aliados).juntar(MundoServidor::jid(*ele));
        }
    f.por("eu", dic({{caca(tipo) ? "papel" : "time", eu->lado},
                     {"alvo", caca(tipo) ? inimigos[0] : Valor()},
                     {"pontos", eu->pontos},
                     {"inimigos", inimigos},
                     {"aliados", aliados}}));
    return f;
}

// Sorted by starting minute, then by name when two games start together. A game that nobody has
// asked for yet gets its closed round here.
Valor EventosServidor::estado(const Conexao::Ref& cx, const Valor&) {
    const Arena& a = Arena::agora();
    std::vector<std::pair<int, std::string>> pela_hora;
    for (const auto& [tipo, jogo] : a.jogos) pela_hora.emplace_back(jogo.comeca(), tipo);
    std::ranges::sort(pela_hora);
    const Valor l = lista();
    for (const auto& [comeca, tipo] : pela_hora) l.juntar(ficha(tipo, rodadas_[tipo], cx));
    return feito({{"l", l},
                  {"fuso", a.fuso},
                  {"onde", a.onde},
                  {"inscricaoOnde", a.inscricao_onde},
                  {"inscricaoMin", a.inscricao_min}});
}

Valor EventosServidor::entrar(const Conexao::Ref& cx, const Valor& m) {
    const Arena& a = Arena::agora();
    const std::string tipo = m["tipo"].texto();
    const auto jogo = a.jogos.find(tipo);
    if (jogo == a.jogos.end()) return recusa(DESCONHECIDO);
    const int64_t id = cx->pers_id();
    // One sign-up at a time over all games, so this also catches a second request for the same
    // one.
    if (jogando(id) || std::ranges::any_of(rodadas_, [&](const auto& r) { return r.second.inscrito(id); }))
        return recusa("Você já está inscrito num evento.");
    Rodada& r = rodadas_[tipo];
    if (r.fase != Fase::INSCRICAO && r.fase != Fase::CONTAGEM)
        return recusa(frase("As inscrições da %s abrem %s min antes das %s.", jogo->second.nome,
                            a.inscricao_min, jogo->second.horario));
    if (Personagem::preso(cx->ch)) return recusa("Preso não participa de eventos.");
    // A character without an account id is compared with nobody.
    if (std::ranges::any_of(online(r.inscritos), [&](const Conexao::Ref& ele) {
            return !cx->conta_id().nulo() && ele->conta_id() == cx->conta_id();
        }))
        return recusa("Outro personagem da sua conta já está inscrito nesse evento.");
    // With a `max` of 20, the twentieth still gets in, as the size is 19 then; the next one finds
    // 20 and is refused.
    if (static_cast<double>(r.inscritos.size()) >= jogo->second.max) return recusa("O evento está cheio.");
    r.inscritos.push_back(id);
    s_.banco.registrar(cx, "evento:entrar", frase("%s → %s", cx->pers->nome, jogo->second.nome));
    mostrar(tipo, r);
    const Valor f = ficha(tipo, r, cx);
    f.por("ok", true);
    // This only warns: he is already signed up and stays so.
    if (RegrasItens::leva_pacote(cx->ch))
        f.por(
            "aviso",
            "Quem leva pacotes, mesmo no transporte, não entra na Arena: entregue os seus antes do começo.");
    return f;
}

Valor EventosServidor::sair(const Conexao::Ref& cx, const Valor& m) {
    const std::string tipo = m["tipo"].texto();
    const auto r = rodadas_.find(tipo);
    // `find` keeps an unknown name from creating a round, and the look into `jogos` protects the
    // `at` in `ficha` if a round is left of a game that is no longer offered. `std::erase` counts
    // what it removed, so 0 means that he was not signed up.
    if (r == rodadas_.end() || !Arena::agora().jogos.contains(tipo) ||
        std::erase(r->second.inscritos, cx->pers_id()) == 0)
        return recusa("Você não está inscrito nesse evento.");
    mostrar(tipo, r->second);
    // He is off the list by now, so `mostrar` may not have reached him; his own answer tells him.
    const Valor f = ficha(tipo, r->second, cx);
    f.por("ok", true);
    return f;
}

Valor EventosServidor::forcar(const Conexao::Ref& cx, const Valor& m) {
    const std::string tipo = m["tipo"].texto();
    if (!Arena::agora().jogos.contains(tipo)) return recusa(DESCONHECIDO);
    Rodada& r = rodadas_[tipo];
    // A game under way is ended properly first, before its round is opened anew.
    if (r.fase == Fase::JOGANDO) terminar(tipo, r);
    const double s = JS::num(m["inscricaoSeg"]);
    r.forcada = true;
    // 30 gives 30 seconds; 0.2 and -4 are both raised to 1; zero or something that is no finite
    // number falls back to `FORCADA_S`. `ate` is in milliseconds.
    abrir(tipo, r, JS::agora() + (std::isfinite(s) && s != 0 ? std::max(1.0, s) : FORCADA_S) * SEGUNDO_MS);
    s_.admin->registrar("admin:evento", cx, frase("abriu %s", Arena::agora().jogos.at(tipo).nome));
    const Valor f = ficha(tipo, r, cx);
    f.por("ok", true);
    return f;
}

Valor EventosServidor::encerrar(const Conexao::Ref& cx, const Valor& m) {
    const std::string tipo = m["tipo"].texto();
    const auto r = rodadas_.find(tipo);
    // Stopping what does not run is no error: it answers as done and logs nothing.
    if (r == rodadas_.end() || r->second.fase != Fase::JOGANDO) return feito();
    terminar(tipo, r->second);
    s_.admin->registrar("admin:evento", cx, frase("terminou %s", Arena::agora().jogos.at(tipo).nome));
    return feito();
}

void EventosServidor::saiu(const Conexao::Ref& cx) {
    // Only sign-ups are withdrawn; a fighter keeps his entry in `lutadores`.
    for (auto& [tipo, r] : rodadas_) std::erase(r.inscritos, cx->pers_id());
    if (cx->estado<PosicaoSalva>().em_evento) s_.chao->deixar_pacotes(cx);  // he comes back elsewhere
}

// --- in the fight ---

std::optional<bool> EventosServidor::permite(const Conexao::Ref& a, const Conexao::Ref& b) {
    const auto *de = a->estado_ou_nada<NoCampo>(), *para = b->estado_ou_nada<NoCampo>();
    // With neither on a field the arena has no say; with only one there, or each in another game,
    // the blow is forbidden outright.
    if (!de && !para) return {};
    if (!de || !para || de->tipo != para->tipo) return false;
    Rodada& r = rodadas_[de->tipo];
    const Lutador *eu = r.de(a->pers_id()), *ele = r.de(b->pers_id());
    // `levanta_em` above 0 means that he is down: he can neither strike nor be struck.
    if (r.fase != Fase::JOGANDO || !eu || !ele || eu->levanta_em > 0 || ele->levanta_em > 0) return false;
    // If 7 hunts 9 and 8 hunts 10, then 7 may hit 9, but not 10 or 8. The prey may hit back, since
    // its `par` is its hunter.
    return caca(de->tipo) ? eu->par == ele->id : eu->lado != ele->lado;
}

Valor EventosServidor::morreu(const Conexao::Ref& cx, const Conexao::Ref& por) {
    const auto* onde = cx->estado_ou_nada<NoCampo>();
    if (!onde) return {};
    const std::string tipo = onde->tipo;
    Rodada& r = rodadas_[tipo];
    Lutador* ele = r.de(cx->pers_id());
    if (!ele || r.fase != Fase::JOGANDO) return {};
    const Arena::Jogo& jogo = Arena::agora().jogos.at(tipo);
    // This must come before `levanta_em` is set, because `permite` refuses a fallen fighter and
    // the kill would then count for nobody. A death with no killer, or by one who had no right to
    // strike, scores nothing but still makes him wait.
    Lutador* quem = por && permite(por, cx).value_or(false) ? r.de(por->pers_id()) : nullptr;
    ele->levanta_em = JS::agora() + jogo.renascer_s * SEGUNDO_MS;
    if (quem && guerra(tipo)) ++r.placar[quem->lado];
    // Only hunters earn by killing; a prey that fells its hunter gets no points here.
    if (quem && quem->lado == CACADOR) quem->pontos += jogo.pontos_abate;
    mostrar(tipo, r);
    return feito({{"evento", true}, {"renascerSeg", jogo.renascer_s}});
}

void EventosServidor::agiu(const Conexao::Ref& cx) {
    const auto* onde = cx->estado_ou_nada<NoCampo>();
    // Nothing happens for somebody off the field or no longer among the fighters.
    if (Lutador* eu = onde ? rodadas_[onde->tipo].de(cx->pers_id()) : nullptr) eu->jogou = true;
}

// Until his game has taken him to the field, he stands somewhere else.
bool EventosServidor::saiu_do_posto(const Conexao::Ref& cx, const Lutador& l) {
    const auto* p = cx->estado_ou_nada<Presenca>();
    if (!p || !p->pos || !p->pos->no_mundo()) return false;
    const Arena& a = Arena::agora();
    // Both must hold: near enough to the arena to have arrived, and more than `PASSO_PX` from his
    // post. With `raio` 1000 and `folga` 100 the first limit is 3300, so a position from before
    // the journey does not pass for a step.
    return a.longe(p->pos->x, p->pos->y) <= (a.campo.raio + a.campo.folga) * AUSENTE &&
           p->pos->distancia(l.posto) > PASSO_PX;
}

// --- to the field and back ---

void EventosServidor::levar(const Conexao::Ref& cx, Vec2 la, const Valor& porque) {
    s_.tele->levar(cx, la.x, la.y);
    // The coordinates are merged into the caller's own dictionary, so pass a fresh one. The
    // message carries rounded values, while the teleport gets the exact ones.
    porque.fundir(dic({{"x", JS::round(la.x)}, {"y", JS::round(la.y)}}));
    s_.rede.avisar(cx, "evento:ir", porque);
}

// Who was at sea comes back to his own ship; without one, to a harbour.
std::optional<Vec2> EventosServidor::de_volta(const Conexao::Ref& cx) const {
    const auto& aqui = cx->estado<PosicaoSalva>().mundo;
    const bool tem_navio = NavalServidor::navega(cx) || JS::v(cx->ch["barcoEstacionado"]["dentro"]);
    // The harbour matters only on open water without a ship. If none is found he gets his old spot
    // after all, and with no saved position there is nothing to return.
    if (!aqui || tem_navio || !s_.mapa->agua_aberta(aqui->x, aqui->y)) return aqui;
    const auto porto = RegrasBarcos::porto(aqui->x, aqui->y);
    return porto ? porto : aqui;
}

void EventosServidor::devolver(const Conexao::Ref& cx) {
    // Packages are dropped first, before any state of the event is cleared or he is moved.
    if (s_.chao->deixar_pacotes(cx))
        dizer({cx}, "Da Arena só você volta: os seus pacotes ficaram no chão, onde você estava.");
    auto& salva = cx->estado<PosicaoSalva>();
    // Taking the place out also empties it, so a second call cannot carry him back there again.
    // Without one he is revived and stays where he is.
    const auto volta = std::exchange(salva.volta, {});
    salva.em_evento = false;
    cx->largar_estado<NoCampo>();
    s_.vida->renascer(cx, true);
    if (!volta) return;
    levar(cx, *volta, dic({{"fim", true}}));
}

// --- what is said ---

void EventosServidor::mostrar(const std::string& tipo, Rodada& r) {
    std::vector<int64_t> quem = r.inscritos;
    // A fighter may still be on the sign-up list; he is added only if he is not, so that nobody is
    // told twice. The sheet is made anew for each, as `inscrito` and `eu` differ.
    for (const Lutador& l : r.lutadores)
        if (!r.inscrito(l.id)) quem.push_back(l.id);
    for (const auto& cx : online(quem)) s_.rede.avisar(cx, "evento:estado", ficha(tipo, r, cx));
}

void EventosServidor::dizer(const std::vector<Conexao::Ref>& a_quem, const std::string& texto) {
    s_.rede.avisar(a_quem, "aviso", dic({{"texto", texto}}));
}

void EventosServidor::anunciar(const std::string& tipo, const char* quando,
                               const std::vector<Conexao::Ref>& a_quem, double falta) {
    const Arena& a = Arena::agora();
    const Arena::Jogo& j = a.jogos.at(tipo);
    // As a view the text is compared; two `const char*` would compare addresses.
    const std::string_view q = quando;
    std::string titulo;
    Valor linhas;
    if (q == "contagem") {
        titulo = frase("%s começa em %s s!", j.nome, j.contagem_s);
        linhas = lista({"Você será levado para o campo da Arena. Não saia do jogo."});
    } else if (q == "andamento") {
        titulo = frase("%s está acontecendo agora", j.nome);
        // Minutes of the day are compared: for a game at 20:00, 1200, it says today at 1199 and
        // tomorrow from 1200 on. Today comes up when a round runs ahead of its hour. The place is
        // cut at its first full stop, or given whole if it has none.
        linhas = lista({frase("As inscrições já fecharam. A próxima rodada é %s às %s.",
                              a.hora(JS::agora()).minuto < j.comeca() ? "hoje" : "amanhã", j.horario),
                        frase("Acontece %s.", a.onde.substr(0, a.onde.find('.')))});
    } else {
        // Any other `quando` is an invitation: a positive `falta` gives the minutes left, and 0
        // says that sign-up is open.
        titulo = falta > 0 ? frase("%s começa em %d min", j.nome, falta)
                           : frase("%s: inscrições abertas!", j.nome);
        // At most the first two lines of `como` are told, and `texto` stands in when there are
        // none.
        std::string regras = j.como.empty() ? j.texto : j.como[0];
        if (j.como.size() > 1) regras += " " + j.como[1];
        // The hour told is the round's `ate`, not the timetable, so that a forced round shows its
        // real start; `ate` must be set before this is called.
        linhas = lista(
            {frase("Começa às %s. Inscreva-se com %s.", a.relogio(rodadas_[tipo].ate), a.inscricao_onde),
             frase("Acontece %s", a.onde), regras,
             frase("Precisa de %s a %s inscritos online. Prêmio em ouro e XP para quem jogar.", j.min,
                   j.max)});
    }
    s_.rede.avisar(a_quem, "evento:anuncio",
                   dic({{"tipo", tipo}, {"quando", quando}, {"titulo", titulo}, {"linhas", linhas}}));
}
