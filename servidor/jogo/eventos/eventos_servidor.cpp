#include "servidor/jogo/eventos/eventos_servidor.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/personagem.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/tempo/laco.h"
#include "motor/valores/espelho.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/teleporte/tele_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/presenca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

constexpr double MINUTO = 60000, SEGUNDO = 1000;
constexpr double FORCADA_S = 5;        // an operator need not wait for players
constexpr size_t PONTOS_DE_VOLTA = 4;  // where somebody who fell may stand again
constexpr double AUSENTE = 3;          // radii from the middle: who is there never came to the field

const char* const FASES[] = {"fechado", "inscricao", "contagem", "jogando"};
constexpr const char *VERMELHO = "vermelho", *AZUL = "azul", *CACADOR = "cacador", *PRESA = "presa";
constexpr const char *VENCEDOR = "vencedor", *PERDEDOR = "perdedor", *EMPATE = "empate";
constexpr const char* DESCONHECIDO = "Evento desconhecido.";

bool caca(std::string_view tipo) { return tipo == "cacada"; }
bool guerra(std::string_view tipo) { return tipo == "guerra"; }

}  // namespace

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
Conexao::Ref EventosServidor::no_campo(const std::string& tipo, int64_t id) const {
    const auto cx = online(id);
    const auto* onde = cx ? cx->estado_ou_nada<NoCampo>() : nullptr;
    return onde && onde->tipo == tipo ? cx : nullptr;
}
std::vector<Conexao::Ref> EventosServidor::online(const std::vector<int64_t>& ids) const {
    std::vector<Conexao::Ref> r;
    for (const int64_t id : ids)
        if (auto cx = online(id); cx && !Ausencia::ausente(cx)) r.push_back(std::move(cx));
    return r;
}

bool EventosServidor::jogando(int64_t id) const {
    return std::ranges::any_of(rodadas_, [&](const auto& r) {
        return std::ranges::find(r.second.lutadores, id, &Lutador::id) != r.second.lutadores.end();
    });
}

// --- what players ask ---

Valor EventosServidor::ficha(const std::string& tipo, Rodada& r, const Conexao::Ref& cx) const {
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
    const Lutador* eu = no_campo(tipo, cx->pers_id()) == cx ? r.de(cx->pers_id()) : nullptr;
    if (!eu) return f;
    const Valor inimigos = lista(), aliados = lista();
    for (const Lutador& l : r.lutadores)
        if (const auto ele = l.id == eu->id ? nullptr : no_campo(tipo, l.id)) {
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
    if (jogando(id) || std::ranges::any_of(rodadas_, [&](const auto& r) { return r.second.inscrito(id); }))
        return recusa("Você já está inscrito num evento.");
    Rodada& r = rodadas_[tipo];
    if (r.fase != Fase::INSCRICAO && r.fase != Fase::CONTAGEM)
        return recusa(frase("As inscrições da %s abrem %s min antes das %s.", jogo->second.nome,
                            a.inscricao_min, jogo->second.horario));
    if (Personagem::preso(cx->ch)) return recusa("Preso não participa de eventos.");
    if (static_cast<double>(r.inscritos.size()) >= jogo->second.max) return recusa("O evento está cheio.");
    r.inscritos.push_back(id);
    s_.banco.registrar(cx, "evento:entrar", frase("%s → %s", cx->pers->nome, jogo->second.nome));
    mostrar(tipo, r);
    const Valor f = ficha(tipo, r, cx);
    f.por("ok", true);
    return f;
}

Valor EventosServidor::sair(const Conexao::Ref& cx, const Valor& m) {
    const std::string tipo = m["tipo"].texto();
    const auto r = rodadas_.find(tipo);
    if (r == rodadas_.end() || !Arena::agora().jogos.contains(tipo) ||
        std::erase(r->second.inscritos, cx->pers_id()) == 0)
        return recusa("Você não está inscrito nesse evento.");
    mostrar(tipo, r->second);
    const Valor f = ficha(tipo, r->second, cx);
    f.por("ok", true);
    return f;
}

Valor EventosServidor::forcar(const Conexao::Ref& cx, const Valor& m) {
    const std::string tipo = m["tipo"].texto();
    if (!Arena::agora().jogos.contains(tipo)) return recusa(DESCONHECIDO);
    Rodada& r = rodadas_[tipo];
    if (r.fase == Fase::JOGANDO) terminar(tipo, r);
    const double s = JS::num(m["inscricaoSeg"]);
    r.forcada = true;
    abrir(tipo, r, JS::agora() + (std::isfinite(s) && s != 0 ? std::max(1.0, s) : FORCADA_S) * SEGUNDO);
    const Valor f = ficha(tipo, r, cx);
    f.por("ok", true);
    return f;
}

Valor EventosServidor::encerrar(const Conexao::Ref&, const Valor& m) {
    const std::string tipo = m["tipo"].texto();
    if (const auto r = rodadas_.find(tipo); r != rodadas_.end() && r->second.fase == Fase::JOGANDO)
        terminar(tipo, r->second);
    return feito();
}

void EventosServidor::saiu(const Conexao::Ref& cx) {
    for (auto& [tipo, r] : rodadas_) std::erase(r.inscritos, cx->pers_id());
}

// --- in the fight ---

std::optional<bool> EventosServidor::permite(const Conexao::Ref& a, const Conexao::Ref& b) {
    const auto *de = a->estado_ou_nada<NoCampo>(), *para = b->estado_ou_nada<NoCampo>();
    if (!de && !para) return {};
    if (!de || !para || de->tipo != para->tipo) return false;
    Rodada& r = rodadas_[de->tipo];
    const Lutador *eu = r.de(a->pers_id()), *ele = r.de(b->pers_id());
    if (r.fase != Fase::JOGANDO || !eu || !ele || eu->levanta_em > 0 || ele->levanta_em > 0) return false;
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
    Lutador* quem = por && permite(por, cx).value_or(false) ? r.de(por->pers_id()) : nullptr;
    ele->levanta_em = JS::agora() + jogo.renascer_s * SEGUNDO;
    if (quem && guerra(tipo)) ++r.placar[quem->lado];
    if (quem && quem->lado == CACADOR) quem->pontos += jogo.pontos_abate;
    mostrar(tipo, r);
    return feito({{"evento", true}, {"renascerSeg", jogo.renascer_s}});
}

// --- a round, from its opening to its prizes ---

void EventosServidor::tick() {
    const Arena& a = Arena::agora();
    const double agora = JS::agora();
    const Arena::Hora hora = a.hora(agora);
    // An operator may take a game out of the table while it is played.
    std::erase_if(rodadas_, [&](auto& r) {
        if (a.jogos.contains(r.first)) return false;
        for (const Lutador& l : r.second.lutadores)
            if (const auto cx = no_campo(r.first, l.id)) devolver(cx);
        return true;
    });
    for (const auto& [tipo, jogo] : a.jogos) {
        Rodada& r = rodadas_[tipo];
        if (r.fase == Fase::INSCRICAO && !r.forcada) {
            const double falta = std::ceil((r.ate - agora) / MINUTO);
            const double lembrete = falta == 1 ? 1 : falta > 1 && falta <= 5 ? 5 : 0;
            if (lembrete > 0 && (r.lembrete == 0 || lembrete < r.lembrete)) {
                r.lembrete = lembrete;
                anunciar(tipo, "lembrete", s_.presentes.todos(), falta);
            }
        }
        const int comeca = jogo.comeca();
        if (r.fase == Fase::FECHADO) {
            if (r.dia == hora.dia || hora.minuto < comeca - a.inscricao_min || hora.minuto >= comeca)
                continue;
            r.dia = hora.dia;
            abrir(tipo, r, agora + (comeca - hora.minuto) * MINUTO);
        } else if (r.fase == Fase::JOGANDO) {
            andar(tipo, r);
        } else if (agora >= r.ate) {
            r.fase == Fase::INSCRICAO ? contar(tipo, r) : comecar(tipo, r);
        }
    }
}

void EventosServidor::abrir(const std::string& tipo, Rodada& r, double ate) {
    const Arena::Jogo& jogo = Arena::agora().jogos.at(tipo);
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
    r.ate = JS::agora() + jogo.contagem_s * SEGUNDO;
    mostrar(tipo, r);
    const auto quem = online(r.inscritos);
    anunciar(tipo, "contagem", quem);
    dizer(quem, frase("%s começa em %s s!", jogo.nome, jogo.contagem_s));
}

void EventosServidor::comecar(const std::string& tipo, Rodada& r) {
    const Arena& a = Arena::agora();
    const Arena::Jogo& jogo = a.jogos.at(tipo);
    r.forcada = false;
    auto quem = online(r.inscritos);
    // Nobody is taken out of his cell or his trial.
    std::erase_if(quem, [&](const Conexao::Ref& cx) {
        return Personagem::preso(cx->ch) || s_.justica->julgamento_de(cx->pers_id());
    });
    if (static_cast<double>(quem.size()) > jogo.max) quem.resize(static_cast<size_t>(jogo.max));
    if (static_cast<double>(quem.size()) < jogo.min) {
        r.fase = Fase::FECHADO;
        r.inscritos.clear();
        dizer(quem, frase("%s: cancelada, precisa de pelo menos %s inscritos online.", jogo.nome, jogo.min));
        for (const auto& cx : quem) s_.rede.avisar(cx, "evento:estado", ficha(tipo, r, cx));
        s_.banco.registrar("evento:cancelado", {}, {}, frase("%s: %d inscritos", jogo.nome, quem.size()));
        return;
    }
    for (size_t i = quem.size(); i > 1; --i) std::swap(quem[i - 1], quem[s_.acaso.qual(i)]);
    if (caca(tipo) && quem.size() % 2 != 0) {
        dizer({quem.back()},
              frase("%s: número ímpar de inscritos, você ficou de fora desta rodada.", jogo.nome));
        quem.pop_back();
    }
    const double agora = JS::agora();
    r.fase = Fase::JOGANDO, r.ate = agora + jogo.duracao_s * SEGUNDO, r.pontos_em = agora;
    r.lutadores.clear(), r.placar = {{VERMELHO, 0}, {AZUL, 0}};
    const size_t metade = quem.size() / 2;
    for (size_t i = 0; i < quem.size(); ++i) {
        const int64_t id = quem[i]->pers_id();
        if (caca(tipo))
            r.lutadores.push_back({.id = id,
                                   .lado = i < metade ? CACADOR : PRESA,
                                   .par = quem[(i + metade) % quem.size()]->pers_id()});
        else
            r.lutadores.push_back({.id = id, .lado = i % 2 == 0 ? VERMELHO : AZUL});
    }
    for (size_t i = 0; i < quem.size(); ++i) {
        const Conexao::Ref& cx = quem[i];
        auto& salva = cx->estado<PosicaoSalva>();
        salva.volta = de_volta(cx), salva.em_evento = true;
        cx->estado<NoCampo>().tipo = tipo;
        s_.vida->renascer(cx, true);
        levar(cx, a.nascer(jogo, r.lutadores[i].lado, i), dic({{"inicio", true}, {"tipo", tipo}}));
    }
    s_.banco.registrar("evento:comecar", {}, {}, frase("%s: %d jogadores", jogo.nome, quem.size()));
    mostrar(tipo, r);
    auto outros = s_.presentes.todos();
    std::erase_if(outros, [](const auto& cx) { return cx->template estado_ou_nada<NoCampo>() != nullptr; });
    anunciar(tipo, "andamento", outros);
}

void EventosServidor::andar(const std::string& tipo, Rodada& r) {
    const Arena& a = Arena::agora();
    const Arena::Jogo& jogo = a.jogos.at(tipo);
    const double agora = JS::agora();
    bool alguem = false;
    for (Lutador& l : r.lutadores) {
        const auto cx = no_campo(tipo, l.id);
        alguem = alguem || cx;
        if (!cx || l.levanta_em == 0 || agora < l.levanta_em) continue;
        s_.vida->renascer(cx, true);
        if (Ausencia::ausente(cx)) continue;  // nobody is there to go on: let him be
        l.levanta_em = 0;
        levar(cx, a.nascer(jogo, l.lado, s_.acaso.qual(PONTOS_DE_VOLTA)), dic({{"renascer", true}}));
    }
    if (caca(tipo) && agora - r.pontos_em >= jogo.pontos_s * SEGUNDO) {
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
        const bool veio = p->pos->no_mundo() && longe <= borda * AUSENTE;
        const double ganha = l.levanta_em > 0 ? jogo.pontos_morto
                             : veio           ? std::floor(std::min(longe, borda) / jogo.pontos_divisor)
                                              : 0;
        l.pontos = std::max(0.0, l.pontos + ganha);
    }
    mostrar(tipo, r);
}

std::string EventosServidor::resultado(const std::string& tipo, Rodada& r, const Lutador& l) const {
    if (caca(tipo)) {
        const Lutador* outro = r.de(l.par);
        if (!outro || l.pontos > outro->pontos) return VENCEDOR;
        return l.pontos == outro->pontos && l.lado == PRESA ? VENCEDOR : PERDEDOR;
    }
    const int meu = r.placar.at(l.lado), dele = r.placar.at(l.lado == AZUL ? VERMELHO : AZUL);
    return meu == dele ? EMPATE : meu > dele ? VENCEDOR : PERDEDOR;
}

void EventosServidor::pagar(const std::string& tipo, const Lutador& l, const std::string& resultado) {
    const Valor premio = Arena::agora().jogos.at(tipo).premio(resultado);
    s_.mex->mexer(l.id,
                  [&](const Valor& ch) {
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
    const Arena::Jogo& jogo = Arena::agora().jogos.at(tipo);
    // Closed first: whatever prizes set off, the game is over.
    Rodada fim = std::exchange(r, {.dia = r.dia});
    std::string diz;
    for (const Lutador& l : fim.lutadores) {
        const std::string como = resultado(tipo, fim, l);
        const auto cx = online(l.id);
        pagar(tipo, l, como);
        diz += (diz.empty() ? "" : ", ") + (cx ? cx->pers->nome : std::to_string(l.id)) + "=" + como;
        if (!no_campo(tipo, l.id)) continue;
        s_.rede.avisar(cx, "evento:fim",
                       dic({{"tipo", tipo},
                            {"nome", jogo.nome},
                            {"resultado", como},
                            {"premio", jogo.premio(como)},
                            {"pontos", l.pontos},
                            {"placar", guerra(tipo) ? em_valor(fim.placar) : Valor()}}));
        devolver(cx);
    }
    if (guerra(tipo)) diz += frase(" (Vermelho %d × %d Azul)", fim.placar[VERMELHO], fim.placar[AZUL]);
    s_.banco.registrar("evento:fim", {}, {}, frase("%s: %s", jogo.nome, diz));
}

// --- to the field and back ---

void EventosServidor::levar(const Conexao::Ref& cx, Arena::Ponto la, const Valor& porque) {
    s_.tele->levar(cx, la.x, la.y);
    porque.fundir(dic({{"x", JS::round(la.x)}, {"y", JS::round(la.y)}}));
    s_.rede.avisar(cx, "evento:ir", porque);
}

// Who was at sea comes back to his own ship; without one, to a harbour.
std::optional<Arena::Ponto> EventosServidor::de_volta(const Conexao::Ref& cx) const {
    const auto& aqui = cx->estado<PosicaoSalva>().mundo;
    if (!aqui || NavalServidor::navega(cx) || !s_.mapa->agua_aberta(aqui->x, aqui->y)) return aqui;
    const auto porto = RegrasBarcos::porto(aqui->x, aqui->y);
    return porto ? Arena::Ponto{porto->first, porto->second} : aqui;
}

void EventosServidor::devolver(const Conexao::Ref& cx) {
    auto& salva = cx->estado<PosicaoSalva>();
    const auto volta = std::exchange(salva.volta, {});
    salva.em_evento = false;
    cx->largar_estado<NoCampo>();
    s_.vida->renascer(cx, true);
    if (!volta) return;
    salva.mundo = volta, salva.mundo_em = laco().agora();  // also for who is gone before his game obeys
    levar(cx, *volta, dic({{"fim", true}}));
}

// --- what is said ---

void EventosServidor::mostrar(const std::string& tipo, Rodada& r) {
    std::vector<int64_t> quem = r.inscritos;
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
    const std::string_view q = quando;
    std::string titulo;
    Valor linhas;
    if (q == "contagem") {
        titulo = frase("%s começa em %s s!", j.nome, j.contagem_s);
        linhas = lista({"Você será levado para o campo da Arena. Não saia do jogo."});
    } else if (q == "andamento") {
        titulo = frase("%s está acontecendo agora", j.nome);
        linhas = lista({frase("As inscrições já fecharam. A próxima rodada é %s às %s.",
                              a.hora(JS::agora()).minuto < j.comeca() ? "hoje" : "amanhã", j.horario),
                        frase("Acontece %s.", a.onde.substr(0, a.onde.find('.')))});
    } else {
        titulo = falta > 0 ? frase("%s começa em %d min", j.nome, falta)
                           : frase("%s: inscrições abertas!", j.nome);
        std::string regras = j.como.empty() ? j.texto : j.como[0];
        if (j.como.size() > 1) regras += " " + j.como[1];
        linhas = lista(
            {frase("Começa às %s. Inscreva-se com %s.", a.relogio(rodadas_[tipo].ate), a.inscricao_onde),
             frase("Acontece %s", a.onde), regras,
             frase("Precisa de %s a %s inscritos online. Prêmio em ouro e XP para todos.", j.min, j.max)});
    }
    s_.rede.avisar(a_quem, "evento:anuncio",
                   dic({{"tipo", tipo}, {"quando", quando}, {"titulo", titulo}, {"linhas", linhas}}));
}
