/*
 * Keeps the farms known to the client in step with the server and fetches what grows on those near
 * the hero. Notices replace records in `todas_`, carrying over the `cells` already known. Twice a
 * second ao_quadro picks the farms in reach into `a_vista_`, hands them to the drawing and queues
 * those whose plants have to be asked for. The answers are merged into the same `cells`, put in
 * `memoria_` and announced through `plantas_mudaram`. ao_entrar has to come first, since it makes
 * the children that the other methods reach by pointer.
 */
#include "cliente/jogo/fazendas/fazendas_cliente.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/fazendas/animais_cliente.h"
#include "cliente/jogo/fazendas/cercas.h"
#include "cliente/jogo/fazendas/desenho.h"
#include "cliente/jogo/fazendas/lavoura.h"
#include "cliente/jogo/fazendas/lote.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/social_hud.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/quina.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/texto.h"

namespace {

constexpr double OLHAR_S = 0.5;             // between two looks around
constexpr double PERGUNTAR_MS = 60e3;       // again, while a farm is in sight
constexpr double ESQUECER_MS = 20e3;        // who comes back later is told anew what grows there
constexpr double RECEM_PLANTADA_MS = 15e3;  // the server may not know it yet
// The most farms named in one question; a longer queue goes out as several, one after another.
constexpr size_t DE_UMA_VEZ = 40;

double alcance() { return JS::ou(dados().obter("game")["fazenda"]["desenhaRaioTiles"], 90.0) * TILE; }

}  // namespace

FazendasCliente::FazendasCliente(Jogo& jogo) : jogo_(jogo) {}

void FazendasCliente::ao_entrar() {
    desenho_ = &criar<DesenhoDeFazendas>(jogo_);
    lavoura_ = &criar<Lavoura>(jogo_);
    animais_ = &criar<AnimaisCliente>(jogo_);
    plantas_mudaram.ligar(vida(), [this](const std::string& fazenda) { lavoura_->mudou(fazenda); });
    rede().aviso("fazenda:lista").ligar(vida(), [this](const Valor& d) { receber_lista(d); });
    rede().aviso("fazenda:mudou").ligar(vida(), [this](const Valor& d) { mudou(d); });
    rede().aviso("fazenda:lotes").ligar(vida(), [this](const Valor& d) {
        // A notice without a list means that no auction is open, and the windows are told either
        // way.
        lotes_ = d["l"].eh_lista() ? d["l"].clonar() : lista();
        mostrar_nas_janelas();
    });
    // Changed plants are handed to `memoria_` farm by farm as answers come; gravar runs on this
    // timer and not after each of them.
    cada(3, [this] { memoria_.gravar(); });
}

// --- whose land is where ---

void FazendasCliente::receber_lista(const Valor& d) {
    // The list replaces all that was known, so a farm missing from it is gone. The old records
    // have to stay alive in `antes`, because the keys of `cells` below are views of their ids.
    const std::vector<Valor> antes = std::move(todas_);
    todas_.clear();
    std::map<std::string_view, Valor> cells;
    for (const Valor& h : antes) cells[h["id"].vista()] = h["cells"];
    for (const Valor& f : d["l"].elementos()) {
        const Valor h = f.clonar();
        if (const auto c = cells.find(f["id"].vista()); c != cells.end()) h.por("cells", c->second);
        todas_.push_back(h);
    }
    // A farm that brought no plants along starts from what this device remembers, or from nothing.
    // Either way `cells` is a dictionary afterwards, which aplicar needs to write into.
    for (const Valor& h : todas_)
        if (!h["cells"].eh_dic()) h.por("cells", JS::nz(memoria_.de(h["id"].texto()), dic()));
    // Here a missing list leaves the auctions as they were, unlike in the notice of its own.
    if (d["lotes"].eh_lista()) lotes_ = d["lotes"].clonar();
    por_homes();
    animais_->conferir();  // a device that does not know him yet has none to count
}

// The record is a new one each time, which shows that it changed; what grows there stays the same.
void FazendasCliente::mudou(const Valor& d) {
    const auto velha =
        std::ranges::find_if(todas_, [&](const Valor& h) { return h["id"].vista() == d["id"].vista(); });
    // A notice without a record in `f` says that the farm is gone.
    if (!d["f"].eh_dic()) {
        if (velha != todas_.end()) todas_.erase(velha);
        animais_->conferir();
    } else {
        const Valor h = d["f"].clonar();
        h.por("cells",
              velha != todas_.end() ? (*velha)["cells"] : JS::nz(memoria_.de(h["id"].texto()), dic()));
        if (velha != todas_.end()) {
            // A new pen has cost plants, and land is sold empty: what lives there is asked again now.
            const bool vendida = (*velha)["ownerId"] != h["ownerId"];
            // Without its entry the farm counts as not asked about, so the next look asks at once
            // and doesn't wait for the rest of the minute.
            if (vendida || (*velha)["quadras"] != h["quadras"]) vistas_.erase(h["id"].texto());
            if (vendida) animais_->conferir();
            *velha = h;
        } else {
            todas_.push_back(h);
        }
    }
    por_homes();
    // Lets the next look happen without waiting: until then `a_vista_` and the drawing still hold
    // the old record.
    desde_ = OLHAR_S;
    mostrar_nas_janelas();
}

void FazendasCliente::mostrar_nas_janelas() const {
    if (Hud* hud = jogo_.hud())
        for (const char* janela : {"farm", "shop"}) hud->janelas->mudou(janela);
}

// What the hero's record says of his land, for quests and limits: the server writes the same into its own.
void FazendasCliente::por_homes() const {
    const Valor minhas = lista();
    for (const Valor& h : todas_) {
        if (!minha(h)) continue;
        // `cells` is taken from a copy; taking it from the record itself would lose the plants in
        // `todas_`.
        const Valor casa = h.clonar();
        casa.tirar("cells");
        minhas.juntar(casa);
    }
    estado().character.por("homes", minhas);
}

Valor FazendasCliente::fazenda(std::string_view id) const { return com_id(todas_, id); }

// Searches the farms found by the last look around, so land out of the hero's reach gives null
// even if it is someone's.
Valor FazendasCliente::fazenda_em(Vec2 tile) const {
    const auto h = std::ranges::find_if(a_vista_, [&](const Valor& f) { return ret_de(f).contem(tile); });
    return h == a_vista_.end() ? Valor() : *h;
}

Valor FazendasCliente::tipo(const Valor& h) {
    const Valor tipos = dados().obter("farm")["plots"], dela = tipos[h["kind"].vista()];
    // A kind that the table doesn't have is treated as "P".
    return dela.eh_dic() ? dela : tipos["P"];
}

bool FazendasCliente::minha(const Valor& h) const { return h["ownerId"].vista() == jogo_.jid; }

bool FazendasCliente::da_guilda(const Valor& h) {
    // The hero's guild id has a "g" before the number that the farm carries: `guildId` 12 belongs
    // to guild "g12".
    return !h["guildId"].nulo() && estado().character["guild"]["id"].vista() == "g" + JS::texto(h["guildId"]);
}

bool FazendasCliente::pode(const Valor& h) const { return pode_mudar(h) || da_guilda(h); }

bool FazendasCliente::paga(const Valor& h) const {
    const Hud* hud = jogo_.hud();
    // The officer's right is read from the social part of the HUD; while there is no HUD, only the
    // owner counts.
    return minha(h) || (hud && da_guilda(h) && JS::v(hud->social->guilda()["permissoes"]["taxa"]));
}

bool FazendasCliente::vencida(const Valor& h) { return JS::agora() >= h["taxaVence"].real(); }

bool FazendasCliente::pode_mudar(const Valor& h) const {
    if (minha(h)) return true;
    if (h["auth"].vazio()) return false;
    // Friends are listed by nick, and compared without regard to upper and lower case.
    const std::string eu = texto::minusculo(estado().character["name"].vista());
    return std::ranges::any_of(h["auth"].elementos(),
                               [&](const Valor& nick) { return texto::minusculo(nick.vista()) == eu; });
}

std::optional<Vec2> FazendasCliente::espantalho_pos(const Valor& h) const {
    const auto pe = cercas::espantalho(h);
    return pe ? std::optional(*pe * TILE - Vec2(0, 4)) : std::nullopt;
}

Valor FazendasCliente::espantalho_perto(double tiles) const {
    if (!jogo_.jogador || jogo_.cena().tipo != Cena::Tipo::Mundo) return {};
    const Vec2 eu = jogo_.jogador->posicao;
    for (const Valor& h : todas_) {
        // A rough test spares most farms the search for their scarecrow. With `x` 10, `size` 8 and
        // a reach of 1.7, the hero has to be between columns 6.3 and 21.7. The two extra tiles
        // leave room for a scarecrow beside the land. The first farm that fits is returned, not
        // the nearest.
        const double lado = h["size"].real() + tiles + 2, x = eu.x / TILE - h["x"].real(),
                     y = eu.y / TILE - h["y"].real();
        if (x < -tiles - 2 || y < -tiles - 2 || x > lado || y > lado) continue;
        if (const auto pe = espantalho_pos(h); pe && pe->distancia(eu) < tiles * TILE) return h;
    }
    return {};
}

// --- what grows there ---

void FazendasCliente::ao_quadro(double dt) {
    if (!jogo_.jogador || !jogo_.mundo) return;
    desde_ += dt;
    // Time goes on adding up inside a building, so the first frame outside looks around at once.
    if (desde_ < OLHAR_S || jogo_.cena().tipo == Cena::Tipo::Predio) return;
    desde_ = 0;
    olhar_em_volta();
}

void FazendasCliente::olhar_em_volta() {
    const Vec2 eu = jogo_.jogador->posicao;
    const double agora = JS::agora(), r = alcance();
    a_vista_.clear();
    std::vector<std::string> quais;
    for (const Valor& h : todas_) {
        const Ret aqui = ret_de(h) * TILE;
        // The distance is taken to the middle of the land; adding its width lets a big farm count
        // before its middle is in reach.
        if (aqui.meio().distancia(eu) > r + aqui.w) continue;
        a_vista_.push_back(h);
        // A farm seen for the first time gets an entry of zeros, and is therefore asked about
        // right away. One that was out of sight for ten seconds keeps its entry and the rest of
        // its minute.
        auto& v = vistas_[h["id"].texto()];
        if (agora - v.perguntei > PERGUNTAR_MS) v.perguntei = agora, quais.push_back(h["id"].texto());
        v.vi = agora;
    }
    std::erase_if(vistas_, [&](const auto& v) { return agora - v.second.vi > ESQUECER_MS; });
    desenho_->mostrar(a_vista_);
    if (!quais.empty()) iniciar(reconciliar(std::move(quais)));
}

Tarefa<void> FazendasCliente::reconciliar(std::vector<std::string> quais) {
    // Being a set, the queue asks once for a farm that several callers want. The names come by
    // value because the coroutine may outlive its caller's.
    perguntar_.insert(quais.begin(), quais.end());
    if (perguntando_) co_return;  // whoever asks now takes these along
    perguntando_ = true;
    // Farms added during the wait for an answer are taken up by the next round. If the connection
    // drops, what is left stays queued for the next call.
    while (!perguntar_.empty() && rede().conectado()) {
        const Valor ids = lista();
        while (!perguntar_.empty() && ids.tamanho() < DE_UMA_VEZ)
            ids.juntar(perguntar_.extract(perguntar_.begin()).value());
        const Valor d = dic({{"fazendas", ids}});
        const Valor r = co_await rede().pedir("fazenda:plantas", d);
        // When the reply says in `fids` which farms it covers, only those are touched; otherwise
        // all that were asked for. A reply without a list changes nothing, so a failed question
        // doesn't clear the fields.
        if (r["l"].eh_lista()) plantas_aplicar(r["l"], r["fids"].eh_lista() ? r["fids"] : ids);
    }
    perguntando_ = false;
}

void FazendasCliente::plantas_aplicar(const Valor& plantas, const Valor& quais) {
    std::map<std::string, Valor> novas;
    // Each farm starts with an empty dictionary, so one without any plant in the answer is still
    // gone through and loses its old ones.
    for (const Valor& fid : quais.elementos()) novas[fid.texto()] = dic();
    for (const Valor& par : plantas.elementos()) {
        const std::string_view k = par[0].vista();
        // "f7|12,5" is split into farm "f7" and place "12,5". Pairs without the bar, or of a farm
        // not in `quais`, are passed over.
        const size_t corte = k.find('|');
        if (corte == k.npos) continue;
        if (const auto f = novas.find(std::string(k.substr(0, corte))); f != novas.end())
            f->second.por(k.substr(corte + 1), par[1]);
    }
    for (const auto& [fid, dela] : novas) {
        // The farm may have gone while the question was under way. If it is there, aplicar changes
        // its `cells` in place, which is how the record in `todas_` gets its plants.
        const Valor h = fazenda(fid);
        if (h.nulo() || !aplicar(h["cells"], dela)) continue;
        memoria_.guardar(fid, h["cells"]);
        plantas_mudaram.emitir(fid);
        mostrar_nas_janelas();
    }
}

// True when something has changed.
bool FazendasCliente::aplicar(const Valor& cells, const Valor& novas) {
    bool mudou = false;
    for (const std::string& onde : cells.chaves()) {
        const Valor c = cells[onde];
        // Covered tiles are all dropped and laid again at the end, so none is left pointing at a
        // plant that went; this alone is no change. A plant missing from the answer goes only when
        // it is old enough: planted 5 seconds ago it stays, 20 seconds ago it goes.
        if (c.tem("parte"))
            cells.tirar(onde);
        else if (!novas.tem(onde) && !c.tem("resto") && c["t0"].real() < JS::agora() - RECEM_PLANTADA_MS)
            cells.tirar(onde), mudou = true;
    }
    for (const auto& [onde, planta] : novas.itens()) {
        if (RegrasLavoura::cultura(planta["crop"].vista()).nulo()) continue;
        // The fields are brought to one form before comparing, so that a plant which is still the
        // same isn't taken for a change. It is ready when it has a `readyAt` and no `raio`.
        const Valor c = planta.clonar();
        if (!c["regadas"].eh_lista()) c.por("regadas", lista());
        c.por("ready", JS::v(c["readyAt"]) && !JS::v(c["raio"]));
        c.por("late", JS::v(c["late"]));
        if (cells[onde] == c) continue;
        Lote::limpar_restos(cells, Quina::ler(onde).value_or(Quina()), c);
        cells.por(onde, c), mudou = true;
    }
    for (const std::string& onde : cells.chaves()) {
        const auto canto = Quina::ler(onde);
        if (!canto || cells[onde].tem("parte")) continue;
        // A crop with a side of 2 and its corner at "4,7" puts {parte: "4,7"} at "5,7", "4,8" and
        // "5,8". The corner, and any tile that already holds something, is left alone.
        const int lado = RegrasLavoura::lado(RegrasLavoura::cultura(cells[onde]["crop"].vista()));
        for (int j = 0; j < lado; ++j)
            for (int i = 0; i < lado; ++i)
                if (const std::string k = Quina{canto->i + i, canto->j + j}.chave(); !cells.tem(k))
                    cells.por(k, dic({{"parte", onde}}));
    }
    return mudou;
}
