/*
 * Keeps the crew of each sailing ship and answers the world's questions about who is carried, what
 * boat somebody may show and how fast he may go. Who is aboard is held twice: in `navios_` under
 * the owner's character, and as `ABordo` in the crew member's own connection. `embarcar` fills
 * both and `desembarcar` clears both, so they have to change together. The constructor hangs the
 * checks on `MundoServidor`; through them a landing or a lost owner also ends the voyage. Sinking,
 * leaving the game and landing meet in `encerrar`, which puts the crew off before it forgets the
 * ship.
 */
#include "servidor/jogo/barcos/naval_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/texto.h"
#include "motor/tempo/laco.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/veiculos/passageiros.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

constexpr double PES = 5;                // below the point that is reported
constexpr int64_t RESGATE_MS = 8000;     // so long the sea spares who has lost the planks under him
// Half the side of the square that `em_terra` searches, so it looks at 25 by 25 tiles at most.
constexpr double PRAIA_TILES = 12;       // from a harbour's point, for who comes in again at sea
// The least time between two notices that the same owner's ship went down.
constexpr int64_t AVISAR_AFUNDOU_MS = 5000;
// The first stands in for a ship whose item names no speed; the second is the margin that
// `rapidez` grants on top of any speed.
constexpr double NAVIO_PX_S = 190, COM_PRESSA = 1.25;

struct Regras {
    double embarcar_tiles = 5, afundou_ver_px = 1600;
    void campos(auto&& f) { f("embarcarTiles", embarcar_tiles), f("afundouVerPx", afundou_ver_px); }
};
struct Folga {
    double embarcar = 1.5;
    void campos(auto&& f) { f("embarcarFolga", embarcar); }
};

// Aboard somebody else's ship; 0: nobody's.
struct ABordo {
    int64_t dono = 0;
};
// `salvo_ate` counts for anybody rescued, owner or crew, and is what `resgatado` reads;
// `avisado_em` is used for owners only, to space out the notices of `naufragar`.
struct Naufragio {
    Monotonico salvo_ate, avisado_em;
};

// Who has never boarded has no `ABordo` at all, and counts the same as one who has left: 0.
int64_t a_bordo_de_quem(const Conexao::Ref& cx) {
    const auto* b = cx->estado_ou_nada<ABordo>();
    return b ? b->dono : 0;
}

// Dereferences without asking, so there must be a position already. `navega` being true is enough
// to know that.
const Posicao& pos(const Conexao::Ref& cx) { return *cx->estado<Presenca>().pos; }

std::optional<Posicao> porto(double x, double y) {
    const auto p = RegrasBarcos::porto(x, y);
    if (!p) return {};
    Posicao la;
    la.x = p->x, la.y = p->y;
    return la;
}

// The tile to stand on that is nearest to that point.
Vec2 em_terra(Mapa& mapa, Vec2 la) {
    // Starts from the middle of the tile, so that every candidate is a tile's middle too: a point
    // at 10.3 tiles is searched from 10.5.
    const Vec2 tile = (la / TILE).piso() + Vec2(0.5, 0.5);
    // One more than the reach, so the corners of the square fall out: an offset of (12, 4) is
    // about 12.6 away and may win, (12, 5) is exactly 13 and may not.
    double perto = PRAIA_TILES + 1;
    for (double j = -PRAIA_TILES; j <= PRAIA_TILES; ++j)
        for (double i = -PRAIA_TILES; i <= PRAIA_TILES; ++i) {
            const Vec2 p = (tile + Vec2(i, j)) * TILE;
            const double longe = Vec2(i, j).comprimento();
            // Walkable and dry are both asked for. Of tiles equally far the first one met stays,
            // because only a shorter distance replaces it.
            if (longe < perto && !mapa.bloqueado(p.x, p.y) && !mapa.agua(p.x, p.y)) perto = longe, la = p;
        }
    // If no tile would do, this is still the point that came in.
    return la;
}

}  // namespace

// The hooks capture `this`, so `s_.mundo` must exist before this object is built, and this object
// must stay where it is for as long as the hooks may be called.
NavalServidor::NavalServidor(Servidor& s) : aparelhos(s), canhoes(s), s_(s) {
    s_.mundo->a_bordo = [this](const Conexao::Ref& cx) { return levado(cx); };
    s_.mundo->veic_ok = [this](const Conexao::Ref& cx, const std::string& v) { return veic_ok(cx, v); };
    s_.mundo->barco_ok = [this](const Conexao::Ref& cx, const Valor& b, const Posicao& onde) {
        return barco_ok(cx, b, onde);
    };
    s_.mundo->rapidez = [this](const Conexao::Ref& cx, const Posicao& onde) { return rapidez(cx, onde); };
    s_.mundo->ao_mover = [this](const Conexao::Ref& cx) { moveu(cx); };
    s_.mundo->resgatado = [](const Conexao::Ref& cx) {
        const auto* n = cx->estado_ou_nada<Naufragio>();
        return n && laco().agora() < n->salvo_ate;
    };
}

// --- who is aboard ---

bool NavalServidor::navega(const Conexao::Ref& cx) {
    // A crew member is not sailing in this sense: `levado` empties `barco` in the place it gives
    // him, so only who has a boat of his own passes.
    const auto* p = cx->estado_ou_nada<Presenca>();
    return p && p->pos && !p->pos->barco.nulo();
}

Conexao::Ref NavalServidor::dono_do_navio(const Conexao::Ref& cx) {
    // Null comes out when `ABordo` still names an owner who is no longer present, which is why
    // callers test for it before they use the result.
    const int64_t dono = a_bordo_de_quem(cx);
    return dono ? s_.presentes.do_personagem(dono) : cx;
}

std::string NavalServidor::nome(int64_t quem, const char* senao) const {
    const auto cx = s_.presentes.do_personagem(quem);
    return cx && cx->pers ? cx->pers->nome : senao;
}

// --- what players hear of it ---

std::vector<Conexao::Ref> NavalServidor::a_bordo_de(const Conexao::Ref& dono) {
    // A list of its own, not a view of `tripulacao`: `encerrar` walks it while `desembarcar` takes
    // people out of the crew. Members who are not present are passed over.
    std::vector<Conexao::Ref> r;
    if (const auto n = navios_.find(dono->pers_id()); n != navios_.end())
        for (const int64_t quem : n->second.tripulacao)
            if (auto cx = s_.presentes.do_personagem(quem)) r.push_back(std::move(cx));
    return r;
}

Valor NavalServidor::quem_esta(const Conexao::Ref& dono) {
    const std::string tipo = RegrasBarcos::tipo(dono->ch["ship"]);
    const Valor l = lista();
    for (const Conexao::Ref& cx : a_bordo_de(dono))
        l.juntar(dic({{"id", MundoServidor::jid(*cx)}, {"nome", cx->pers->nome}}));
    return dic({{"dono", MundoServidor::jid(*dono)},
                {"donoNome", dono->pers->nome},
                {"tipo", tipo},
                {"vagas", RegrasBarcos::vagas(tipo)},
                {"canhoes", RegrasBarcos::canhoes(dono->ch["ship"])},
                {"l", l}});
}

void NavalServidor::avisar(const Conexao::Ref& dono) {
    const Valor todos = quem_esta(dono);
    todos.por("postos", postos(dono));
    auto ouvem = a_bordo_de(dono);
    ouvem.push_back(dono);
    // The shared part is built once; each listener gets his own dictionary, because `meu` differs
    // from one to the next. The owner had to be added, as `a_bordo_de` leaves him out.
    for (const Conexao::Ref& cx : ouvem) {
        const Valor dele = dic();
        dele.fundir(todos);
        dele.por("meu", posto_de(dono, cx->pers_id()));
        s_.rede.avisar(cx, "navio:tripulacao", dele);
    }
}

void NavalServidor::mudou(const Conexao::Ref& dono) {
    // Telling them also brings the places up to date, since `avisar` goes through `navio`, which
    // drops whoever manned something no longer fitted. Ashore nothing is sent, and the next call
    // of `navio` does it.
    if (navega(dono)) avisar(dono);
}

// --- coming aboard and leaving ---

std::string NavalServidor::nao_chega(const Conexao::Ref& cx, const Conexao::Ref& dono) const {
    // With the values given above the reach is 5 * 1.5 = 7.5 tiles, and exactly that far still
    // counts as near.
    const double ate =
        ajustes<Regras>("game", "naval").embarcar_tiles * TILE * ajustes<Folga>("servidor", "naval").embarcar;
    const Posicao &eu = pos(cx), &la = pos(dono);
    if (eu.mapa != la.mapa || eu.distancia(la) > ate) return "Chegue mais perto do navio.";
    return "";
}

Valor NavalServidor::embarcar(const Conexao::Ref& cx, const Valor& m) {
    const auto dono = s_.presentes.do_jid(JS::texto(m["dono"]));
    if (!dono || dono == cx) return recusa("Navio não encontrado.");
    if (a_bordo_de_quem(cx)) return recusa("Você já está a bordo de um navio.");
    if (navega(cx)) return recusa("Saia do seu barco antes de embarcar em outro.");
    const std::string& capitao = dono->pers->nome;
    // The order matters: only after this is it certain that the owner has a position, and the next
    // line tests for the other's before it compares maps.
    if (!navega(dono)) return recusa(frase("%s não está navegando.", capitao));
    if (!cx->estado<Presenca>().pos || pos(cx).mapa != pos(dono).mapa) return recusa("Longe demais.");
    if (s_.vida->morto(cx)) return recusa("Você está caído.");
    if (const std::string nao = nao_chega(cx, dono); !nao.empty()) return recusa(nao);
    const std::string tipo = RegrasBarcos::tipo(dono->ch["ship"]);
    const int vagas = RegrasBarcos::vagas(tipo);
    if (vagas <= 0) return recusa("Este navio não leva tripulação.");
    if (!s_.social->mesmo_grupo(dono->pers_id(), cx->pers_id()))
        return recusa(frase("Só quem é do grupo de %s pode embarcar no navio dele.", capitao));
    Navio& n = navio(dono);
    // The owner is not in `tripulacao`, so a ship with 3 places carries 3 besides him.
    if (std::ssize(n.tripulacao) >= vagas)
        return recusa(frase("O navio está cheio (%d %{tripulante|tripulantes}).", vagas));

    // He has to leave any vehicle first: `levado` asks the passengers before the ships, so a seat
    // kept would go on deciding where he is.
    s_.passageiros->descer_veic(cx, "");
    // Both records come before `ocupar`: `navio` takes the helm from anybody who is not in the
    // crew, so a helmsman entered too late would lose it at the next call.
    n.tripulacao.push_back(cx->pers_id());
    cx->estado<ABordo>().dono = dono->pers_id();
    const std::string quer = m["posto"].texto();
    // A place refused does not undo the boarding. He stays on deck, and the reason goes back to
    // him in `aviso`.
    const std::string nao =
        quer.empty() || quer == "conves" ? "" : ocupar(dono, cx, quer, qual_canhao(m["k"]));
    s_.mundo->posicao(cx, {});  // he is there already
    s_.banco.registrar(cx, "navio:embarcar",
                       frase("%s embarcou no %s de %s (%d/%d)", cx->pers->nome, tipo, capitao,
                             n.tripulacao.size(), vagas));
    avisar(dono);
    s_.progresso->contar(cx, dic({{"t", "embarcar"}}), "embarque");
    return feito(
        {{"dono", MundoServidor::jid(*dono)},
         {"donoNome", capitao},
         {"tipo", tipo},
         {"canhoes", RegrasBarcos::canhoes(dono->ch["ship"])},
         {"x", pos(dono).x},
         {"y", pos(dono).y},
         {"posto", posto_de(dono, cx->pers_id())},
         {"aviso", texto::ou_nulo(nao.empty() ? "" : nao + " Você entrou como tripulante (convés).")},
         {"postos", postos(dono)},
         {"livres", dic({{"canhao", std::ranges::count(n.canhao, 0)},
                         {"radar", RegrasBarcos::radar(dono->ch["ship"]) && !n.radar}})}});
}

// From here on he goes by himself. In the middle of the sea he is taken to the next harbour.
bool NavalServidor::desembarcar(const Conexao::Ref& cx, const std::string& motivo, bool em_terra) {
    // Taken and cleared in one step, so a second call finds 0 and returns false without telling or
    // recording anything twice.
    const int64_t id = std::exchange(cx->estado<ABordo>().dono, 0);
    if (!id) return false;
    if (const auto n = navios_.find(id); n != navios_.end())
        std::erase(n->second.tripulacao, cx->pers_id()), n->second.liberar(cx->pers_id());
    // Only for those put off against their will. With `em_terra` true the caller answers for where
    // he goes next, and no leap is allowed here.
    if (!em_terra) resgatar(cx);
    s_.rede.avisar(cx, "navio:fora", dic({{"motivo", motivo}}));
    if (const auto dono = s_.presentes.do_personagem(id); dono && navega(dono)) avisar(dono);
    s_.banco.registrar(cx, "navio:desembarcar", cx->pers->nome + ": " + motivo);
    return true;
}

void NavalServidor::resgatar(const Conexao::Ref& cx) const {
    // Without a known place there is no harbour to look for, and nothing is granted. Otherwise he
    // gets 8 seconds in which `resgatado` says yes, and leave to leap for as long.
    const auto& aqui = cx->estado<Presenca>().pos;
    if (!aqui) return;
    cx->estado<Naufragio>().salvo_ate = laco().agora() + RESGATE_MS;
    Seguranca::liberar_salto(*cx, RESGATE_MS, porto(aqui->x, aqui->y));
}

void NavalServidor::encerrar(const Conexao::Ref& dono, const std::string& motivo) {
    // `navios_` is erased last: the crew is found through it, and while the owner still sails each
    // `desembarcar` calls `avisar`, whose `navio` would make the entry anew. With the entry goes
    // the leave to steer.
    for (const Conexao::Ref& cx : a_bordo_de(dono)) desembarcar(cx, motivo, false);
    navios_.erase(dono->pers_id());
}

void NavalServidor::soltar(const Conexao::Ref& cx, const std::string& motivo) {
    desembarcar(cx, motivo);
    s_.passageiros->descer_veic(cx, motivo);
}

Valor NavalServidor::pedir_desembarque(const Conexao::Ref& cx, const Valor&) {
    const auto dono = dono_do_navio(cx);
    // Read before he leaves, because afterwards `dono_do_navio` would give himself and the ship's
    // place would be lost to him.
    const Valor x = dono && dono != cx ? Valor(pos(dono).x) : Valor(),
                y = dono && dono != cx ? Valor(pos(dono).y) : Valor();
    if (!desembarcar(cx, "Você desembarcou.")) return recusa("Você não está a bordo de outro navio.");
    return feito({{"x", x}, {"y", y}});
}

void NavalServidor::naufragar(const Conexao::Ref& dono, const std::string& motivo) {
    auto& n = dono->estado<Naufragio>();
    // Only the notice is held back when it comes again within 5 seconds; rescue and the end of the
    // voyage below happen each time.
    if (navega(dono) && laco().agora() - n.avisado_em >= AVISAR_AFUNDOU_MS) {
        n.avisado_em = laco().agora();
        const Posicao& la = pos(dono);
        auto veem = s_.mundo->em_volta(la.mapa, la.x, la.y, ajustes<Regras>("game", "naval").afundou_ver_px);
        std::erase(veem, dono);
        s_.rede.avisar(veem, "navio:afundouPerto",
                       dic({{"jid", MundoServidor::jid(*dono)},
                            {"tipo", la.barco["t"]},
                            {"d", la.barco["d"]},
                            {"x", la.x},
                            {"y", la.y},
                            {"nome", dono->pers->nome}}));
    }
    resgatar(dono);
    encerrar(dono, motivo);
}

// --- the other requests ---

// His game says that it sank; only a hull that is gone here too lets him leap ashore.
Valor NavalServidor::afundei(const Conexao::Ref& cx, const Valor&) {
    // The answer is the same either way, so a game that reports a sinking too early is not told
    // that nothing happened.
    if (!RegrasBarcos::inteiro(cx->ch["ship"])) naufragar(cx, "O navio afundou!");
    return feito();
}

Valor NavalServidor::tripulacao(const Conexao::Ref& cx, const Valor&) {
    const auto dono = dono_do_navio(cx);
    const bool no_mar = dono && navega(dono);
    // These values remain only if the owner is gone; otherwise `quem_esta` overwrites them.
    // Somebody ashore is his own owner here, so he gets his ship's data with `postos` and `meu`
    // null.
    const Valor r = feito({{"dono", Valor()}, {"vagas", 0}, {"canhoes", 0}, {"l", lista()}});
    if (dono) r.fundir(quem_esta(dono));
    r.por("postos", no_mar ? postos(dono) : Valor());
    r.por("meu", no_mar ? Valor(posto_de(dono, cx->pers_id())) : Valor());
    return r;
}

// --- where somebody is who says that he is carried ---

std::optional<Posicao> NavalServidor::levado(const Conexao::Ref& cx) {
    if (auto p = s_.passageiros->a_bordo(cx)) return p;
    const int64_t id = a_bordo_de_quem(cx);
    if (!id) return {};
    const auto dono = s_.presentes.do_personagem(id);
    // A ship that lands or vanishes is noticed here, when the world asks about one of its crew. He
    // is put off with leave to reach a harbour, and the empty result says that nobody carries him
    // now.
    if (!dono || !navega(dono)) {
        desembarcar(cx, "O navio parou de navegar.", false);
        return {};
    }
    // A copy of the owner's place with the boat taken out, or else he would count as sailing
    // himself; `bordo` says whose ship it is.
    Posicao p = pos(dono);
    p.anim = "idle", p.barco = {}, p.bordo = MundoServidor::jid(*dono);
    return p;
}

std::string NavalServidor::veic_ok(const Conexao::Ref& cx, const std::string& veic) const {
    return a_bordo_de_quem(cx) ? "" : s_.passageiros->montado(cx, veic);
}

// Monsters leave alone who is aboard, and nobody drowns there: it takes a hull, and the sea under it.
Valor NavalServidor::barco_ok(const Conexao::Ref& cx, const Valor& barco, const Posicao& onde) const {
    // A null answer means no boat. The type claimed must be that of the ship he owns, and who is
    // aboard another's cannot sail his own meanwhile.
    const std::string tipo = RegrasBarcos::tipo(cx->ch["ship"]);
    if (tipo.empty() || barco["t"].vista() != tipo || a_bordo_de_quem(cx) || !onde.no_mundo()) return {};
    if (!RegrasBarcos::inteiro(cx->ch["ship"]) || !s_.mapa->agua_aberta(onde.x, onde.y + PES)) return {};
    // Who sails already may go on; only setting out has to pass `poroes::embarca`.
    if (!navega(cx) && !poroes::embarca(cx, onde)) return {};
    // The answer is put together from known values: the heading comes out of `RUMOS`, and any
    // other `s` than "n" becomes "p", so no text of the player's reaches the others.
    const std::string_view s = barco["s"].vista();
    return dic({{"t", tipo},
                {"d", RegrasBarcos::RUMOS[static_cast<size_t>(RegrasBarcos::rumo(barco["d"].vista()))]},
                {"s", s == "n" ? "n" : "p"}});
}

// Skills may hurry him on, and he may have been driven hard.
double NavalServidor::rapidez(const Conexao::Ref& cx, const Posicao& onde) const {
    // Judged by the place he claims now, not the stored one. A ship without a speed, with no hurry
    // from skills, may do 190 * 1.25 = 237.5 pixels a second.
    const double inteira = onde.barco.nulo() ? Passageiros::rapidez(cx, onde.veic)
                                             : RegrasBarcos::item(cx->ch["ship"])["speed"].real(NAVIO_PX_S);
    return inteira * Passageiros::acelerado(cx) * COM_PRESSA;
}

void NavalServidor::moveu(const Conexao::Ref& cx) {
    const Posicao& p = pos(cx);
    // While he sails the mooring follows him; once the boat is gone from his position, a ship that
    // still has an entry has landed, and its crew is put off.
    if (!p.barco.nulo()) poroes::ancorar(cx, p);
    if (p.barco.nulo() && !navios_.empty() && navios_.contains(cx->pers_id()))
        encerrar(cx, "O capitão desembarcou.");
    if (p.veic.empty() && s_.passageiros->leva(cx))
        s_.passageiros->encerrar_veic(cx,
                                      frase("%s desceu do veículo: você desceu também.", cx->pers->nome));
}

// --- coming in and leaving ---

void NavalServidor::antes_de_entrar(const Conexao::Ref& cx) {
    auto& onde = cx->estado<PosicaoSalva>();
    const Valor p = onde.guardada;
    const double x = p["x"].real(), y = p["y"].real();
    const Valor& estacionado = cx->ch["barcoEstacionado"];
    // No saved place, one outside the world or one not on open water: he needs no ship under him.
    // A missing `world` counts as the world.
    if (!p.eh_dic() || !p["world"].logico(true) || !s_.mapa->agua_aberta(x, y + PES)) {
        if (!JS::v(estacionado["dentro"])) return;
        // He has died since, or was moved: the ship floats where it was.
        const Valor la = estacionado.clonar();
        la.tirar("dentro");
        cx->sinais().por("barcoEstacionado", la);
        return;
    }
    // From here on he was at sea. With a whole ship under him he stays there; with a wreck or none
    // he is moved to the harbour.
    const bool a_bordo = JS::v(estacionado["dentro"]) && poroes::embarca(cx, {x, y});
    if (a_bordo && RegrasBarcos::inteiro(cx->ch["ship"])) {
        // The record of the ship may be some seconds older than that of its owner's place.
        const Valor aqui = estacionado.clonar();
        // The ship is recorded at his feet, `PES` below the point saved for him.
        aqui.por("x", x), aqui.por("y", y + PES);
        cx->sinais().por("barcoEstacionado", aqui);
        return;
    }
    const auto la = RegrasBarcos::porto(x, y);
    if (!la) return;
    const auto [px, py] = em_terra(*s_.mapa, *la);
    if (a_bordo) poroes::ancorar(cx, {px, py});  // the wreck drifts ashore with him
    onde.guardada = p.clonar();
    // Takes off what the water test adds: for a shore point at y 1000 he is saved at 995, and his
    // feet are at 1000 again.
    onde.guardada.por("x", px), onde.guardada.por("y", py - PES);
}

void NavalServidor::saiu(const Conexao::Ref& cx) {
    // First he leaves another's ship, then his own crew is put off. He himself gets no rescue
    // here, as `antes_de_entrar` settles his place when he returns.
    desembarcar(cx, "saiu do jogo");
    encerrar(cx, "O capitão saiu do jogo.");
}

void NavalServidor::trocaram_jogadores() {
    // Both records go at once and without notices; an `ABordo` left behind would still name an
    // owner whose crew list is gone.
    navios_.clear();
    for (const Conexao::Ref& cx : s_.presentes.todos()) cx->largar_estado<ABordo>();
}
