/*
 * Keeps a picture of the other players in step with what the server tells, and tells it about the
 * hero in return. Messages change the records in jogadores, and ao_quadro builds or updates one
 * Desenho from each record that has a place. The card ("jog+") has to come before the first place
 * ("vis"), which is dropped for somebody unknown. Places run through a Rastro, and the figure is
 * pulled towards its line rather than to the raw report. Records outlive a change of scene;
 * drawings do not, and are made again from the next report.
 */
#include "cliente/jogo/outros/outros.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/balao.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/classes/aura.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/pesca/linha.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/veiculos/montaria.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/ponto.h"
#include "comum/regras/monstros/regras_colisao.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "motor/palco/pintor.h"

namespace {

constexpr int DEPOIS_DO_HEROI = -2;   // but before the camera: whoever they carry is where they are
// desenhar closes dt / 0.1 of the gap per frame: with 30 px to go and a frame of 20 ms he moves 6
// px, then 4.8. From 100 ms on, the whole gap goes at once.
constexpr double ALCANCA_EM_S = 0.1;  // so fast a figure closes the gap to where it should be
constexpr double SALTO_PX = 400;      // farther than this nobody walks
constexpr int64_t SINAL_DE_VIDA_MS = 2000;
constexpr int64_t LEMBRAR_MS = 1000, ADIVINHAR_MS = 150;  // of reports; and how far beyond the last one
constexpr int64_t REPETIDO_MS = 150;                      // the same place so soon again is the same report
constexpr double FORA_DA_LINHA_PX = 24, FORA_DA_LINHA_MS = 170;  // he has turned, or stands before a wall
constexpr double BARRAS_ACIMA = 9, NOMES_ACIMA = 11;             // of the head
constexpr int64_t RESGATE_MS = 6000;                             // until who was shipwrecked is ashore
constexpr double SIMBOLO_PX = 16;                                // of a side, as high as the name

Valor faccoes() { return dados().obter("game")["faccoes"]; }

// Both ends must use the same word: enviar reports it as the animation, and pescar looks for it in
// what others report.
constexpr const char* PESCA = "pesca";  // no figure has it: he stands, and a line is out

bool repete(std::string_view anim) { return anim == "idle" || anim == "walk" || anim == "run"; }

// Life and mana over a head.
class Barras : public Visual {
  public:
    Barras() { firme = true; }
    double cheia_de_vida = 1, cheia_de_mana = 1;
    void desenhar(Pintor& p) override {
        // The dark box leaves 1 px round the bars, which are 30 px wide when full: at half life
        // the red one is 15 px.
        p.ret({-16, -3.5, 32, 7}, Cor(0.03, 0.04, 0.06, 0.85));
        p.ret({-15, -2.5, 30 * cheia_de_vida, 3}, "#d23a32");
        p.ret({-15, 0.5, 30 * cheia_de_mana, 2}, "#3a7ee0");
    }
    std::optional<Ret> moldura() const override { return Ret(-16, -4, 32, 8); }
};

}  // namespace

// Decides which of the old points still belong to the way he is going, adds the new one and lays
// the line afresh. A turn keeps one old point; standing still, or a second of silence, keeps none.
// A single point gives no speed, so somebody who stands is shown exactly where he was reported.
void Rastro::receber(Vec2 onde, std::string_view rumo, Monotonico quando) {
    if (rumo.empty() || (!pontos_.empty() && quando - pontos_.back().quando > LEMBRAR_MS)) pontos_.clear();
    if (!pontos_.empty()) {
        const Ponto ultimo = pontos_.back();
        // A repeated place taken as a new point would make him seem slower than he is, so the line
        // stays as it was.
        if (onde == ultimo.onde && quando - ultimo.quando < REPETIDO_MS) return;
        // The allowance grows with his speed, because a late report of somebody fast is off by
        // more: at 0.1 px per ms the floor of 24 px holds, at 0.2 it is 34 px.
        const double atrasado = std::max(FORA_DA_LINHA_PX, por_ms_.comprimento() * FORA_DA_LINHA_MS);
        // na_linha still gives the line from before this report. If he has left it, his last point
        // stays as the corner where the new line starts.
        if (rumo != rumo_ || na_linha(quando).distancia(onde) > atrasado) pontos_ = {ultimo};
    }
    rumo_ = rumo;
    // The new point goes in before old ones are dropped, so the deque cannot run empty in the loop
    // and alinhar has a first point to count from.
    pontos_.push_back({onde, quando});
    while (quando - pontos_.front().quando > LEMBRAR_MS) pontos_.pop_front();
    alinhar();
}

// Least squares.
void Rastro::alinhar() {
    // Times are counted from the first point to keep the sums small. Points at 0, 100 and 200 ms
    // with x 0, 10 and 20 give the middle 10 at 100 ms; the products add up to 2000, largo to
    // 20000, and the speed is 0.1 px per ms.
    const auto n = static_cast<double>(pontos_.size());
    const auto ms = [this](const Ponto& p) { return static_cast<double>(p.quando - pontos_.front().quando); };
    meio_ = {}, meio_ms_ = 0;
    for (const Ponto& p : pontos_) meio_ += p.onde / n, meio_ms_ += ms(p) / n;
    double largo = 0;
    por_ms_ = {};
    for (const Ponto& p : pontos_) {
        const double d = ms(p) - meio_ms_;
        por_ms_ += (p.onde - meio_) * d, largo += d * d;
    }
    // largo is 0 for one point, or for several of the same moment; the speed is then zero instead
    // of a division by zero.
    por_ms_ = largo > 0 ? por_ms_ / largo : Vec2();
}

// Needs at least one point, as it reads the first; both callers see to that.
Vec2 Rastro::na_linha(Monotonico quando) const {
    return meio_ + por_ms_ * (static_cast<double>(quando - pontos_.front().quando) - meio_ms_);
}

Vec2 Rastro::em(Monotonico quando) const {
    if (pontos_.empty()) return {};
    // The guess stops 150 ms after the last report, so he does not run on when reports fail to
    // come. With the last point at 200 ms, the line is followed up to 350 ms and he waits there.
    return na_linha(std::min(quando, pontos_.back().quando + ADIVINHAR_MS));
}

struct Outros::Desenho {
    Ref<Ator> a;
    Ref<Navio> navio;
    Ref<Letreiro> nomes;
    Ref<Barras> barras;
    Ref<Sprite> faccao;
    Ref<Balao> balao;
    Ref<LinhaDePesca> linha;
    Aura aura;
    std::unique_ptr<Montaria> montaria;
    std::string skin, anim;
    // What was written and drawn is up to date with this card and these tables.
    Valor ficha;
    uint64_t versao = 0;

    // These were made in layers of the scene, so they are released by hand. Ship, balloon and line
    // may be absent, hence the check. The side's symbol is not listed because it is made under
    // nomes.
    ~Desenho() {
        for (Visual* v : std::initializer_list<Visual*>{a.get(), navio.get(), nomes.get(), barras.get(),
                                                        balao.get(), linha.get()})
            if (v) v->liberar();
    }
};

Outros::Outros(Jogo& jogo) : jogo_(jogo) {
    nome = "Outros";
    por_prioridade(DEPOIS_DO_HEROI);
}
Outros::~Outros() = default;

void Outros::ao_entrar() {
    rede().mensagem.ligar(vida(), [this](const std::string& t, const Valor& d) { receber(t, d); });
    if (jogo_.jogador) jogo_.jogador->circulos = [this] { return circulos(); };
    // Who is seen elsewhere has not been told yet.
    jogo_.cena_mudou.ligar(vida(), [this] {
        // The drawings belong to the scene that was left. With visto false, ao_quadro passes a
        // player over until "vis" places him again, while his card is kept.
        desenhos_.clear();
        if (meu_balao_) meu_balao_->liberar();
        for (auto& [jid, o] : jogadores) o.visto = false;
    });
}

void Outros::ao_quadro(double dt) {
    enviar();
    for (auto& [jid, o] : jogadores)
        if (o.visto) desenhar(jid, o, dt);
    if (meu_balao_ && jogo_.jogador) meu_balao_->posicao = jogo_.jogador->acima_dos_nomes();
}

Ator* Outros::ator(std::string_view jid) const {
    const auto d = desenhos_.find(jid);
    return d == desenhos_.end() ? nullptr : d->second->a.get();
}

std::optional<Vec2> Outros::onde(std::string_view jid) const {
    const Ator* a = ator(jid);
    return a ? std::optional(a->posicao) : std::nullopt;
}

// px shrinks to the distance of the best one so far, so one pass is enough. Players without a
// drawn figure do not count, and at equal distance the later jid wins.
std::string Outros::mais_perto(Vec2 de, double px, const std::function<bool(const Outro&)>& serve) const {
    std::string quem;
    for (const auto& [jid, o] : jogadores)
        if (const auto la = onde(jid); la && la->distancia(de) <= px && serve(o))
            px = la->distancia(de), quem = jid;
    return quem;
}

bool Outros::inimigo(const Outro& o) const {
    const std::string_view dele = o.ficha["faccao"].vista();
    // Whoever has no side, he or the hero, is not an enemy, even in a war.
    return RegrasPvp::em_guerra() && !minha_faccao.empty() && !dele.empty() && minha_faccao != dele;
}

std::string Outros::skin_de(const Outro& o) const {
    const std::string_view skin = o.ficha["skin"].vista();
    if (!skin.empty() && Ator::existe(skin)) return std::string(skin);
    return Ator::heroi_de(dic({{"classId", o.ficha["classe"]}, {"level", o.ficha["nivel"]}}));
}

void Outros::naufragou(std::string_view jid) {
    if (const auto o = jogadores.find(jid); o != jogadores.end())
        o->second.sumido_ate = laco().agora() + RESGATE_MS;
}

std::vector<Circulo> Outros::circulos() const {
    std::vector<Circulo> c;
    const RegrasColisao& regras = RegrasColisao::agora();
    if (!regras.ativo || !regras.jogadores) return c;
    if (jogo_.monstros && regras.monstros)
        for (const Alvo& m : jogo_.monstros->mobs)
            if (m && !m->caido()) c.push_back({m->pos, regras.monstro(m->bw), 1, true});
    for (const auto& [jid, d] : desenhos_) {
        const auto o = jogadores.find(jid);
        // Whoever is aboard another's ship takes no room of his own. The steersman's figure is
        // hidden too, but his ship counts, which is why visivel is asked only of those without
        // one.
        if (o == jogadores.end() || !d->a || !o->second.bordo.empty()) continue;
        double raio = o->second.veic.empty() ? regras.personagem : regras.veiculo;
        if (o->second.barco.eh_dic())
            raio = regras.barco(o->second.barco["t"].vista());
        else if (!d->a->visivel)
            continue;
        // The sign comes from comparing the two jids as text, so the two games reach opposite
        // answers about the same pair: for "p17" and "p23", the first one's game gets -1 and the
        // second one's gets 1.
        c.push_back({d->a->posicao + Jogador::CENTRO, raio, jogo_.jid < jid ? -1 : 1, false});
    }
    return c;
}

// --- what the server tells ---

void Outros::receber(const std::string& tipo, const Valor& d) {
    if (tipo == "vis") {
        for (const Valor& e : d["j"].elementos()) ver(e);
    } else if (tipo == "jog+") {
        // An unknown id gets its record here. The new card is merged over the old one, so a
        // message may bring just the fields that changed. Changing the card in place would leave
        // desenhar comparing it with itself, and the names would stay old.
        Valor& ficha = jogadores[d["id"].texto()].ficha;
        const Valor nova = dic();  // another one: what was drawn from the old one is drawn anew
        nova.fundir(ficha);
        nova.fundir(d);
        ficha = nova;
    } else if (tipo == "jog-") {
        const std::string jid = d["id"].texto();
        jogadores.erase(jid);
        desenhos_.erase(jid);
    } else if (tipo == "chat") {
        falar(d);
    } else if (tipo == "pos:fica" && d["mapa"].vista() == "mundo" && jogo_.jogador) {
        // He cannot have come so far: there the server sees him.
        jogo_.levar_heroi(ponto_de(d) - Jogador::CENTRO);
    }
}

// Reads one entry by position: jid, x, y, direction, animation, ship, whose ship he is on, life,
// mana, vehicle, whose cart he is in. Missing life or mana counts as full.
void Outros::ver(const Valor& e) {
    const auto achado = jogadores.find(e[0].vista());
    if (achado == jogadores.end()) return;
    Outro& o = achado->second;
    o.visto = true;
    o.pos = {e[1].real(), e[2].real()};
    o.dir = e[3].texto("down");
    o.anim = e[4].texto("idle");
    o.barco = e[5].eh_dic() ? e[5] : Valor();
    o.bordo = e[6].texto();
    o.vida = e[7].real(100);
    o.mana = e[8].real(100);
    o.veic = e[9].texto();
    o.carona = e[10].texto();
    // On a ship the animation does not tell whether he moves, so the ship's "s" is asked as well.
    // Without movement the Rastro gets no course and starts again from this place.
    const bool anda = o.anim == "walk" || o.anim == "run" || o.barco["s"].vista() == "n";
    o.rastro.receber(o.pos, anda ? o.dir : "", laco().agora());
}

void Outros::falar(const Valor& d) {
    if (!jogo_.mundo || (JS::v(d["canal"]) && d["canal"].vista() != "local")) return;
    const std::string_view de = d["de"].vista();
    Ref<Balao>* lugar = nullptr;
    if (de == jogo_.jid)
        lugar = &meu_balao_;
    else if (const auto desenho = desenhos_.find(de); desenho != desenhos_.end())
        lugar = &desenho->second->balao;
    // Somebody who is not drawn has no place for a balloon, and his words are not shown. Otherwise
    // the new balloon replaces the old one, so nobody has two.
    if (!lugar) return;
    if (*lugar) (*lugar)->liberar();
    *lugar = jogo_.cena().nomes->criar<Balao>(d["texto"].vista());
}

// --- what the server is told ---

void Outros::enviar() {
    const Jogador* eu = jogo_.jogador;
    if (!eu || !rede().conectado()) return;
    const Aparencia aparencia{eu->ator ? eu->ator->cid() : "", eu->titulo, estado().nivel()};
    if (aparencia != aparencia_) {
        aparencia_ = aparencia;
        rede().mandar("aparencia", dic({{"skin", aparencia.skin},
                                        {"nivel", aparencia.nivel},
                                        {"titulo", eu->titulo.empty() ? Valor() : Valor(eu->titulo)}}));
    }

    const Monotonico agora = laco().agora();
    const double hz = std::max(0.1, dados().obter("servidor")["rede"]["posHz"].real(10));
    // The floor of 0.1 keeps a zero in the tables from dividing by zero below. At 10 reports a
    // second, 100 ms must pass between two.
    const int64_t passou = relatado_ ? agora - *relatado_ : SINAL_DE_VIDA_MS;
    if (static_cast<double>(passou) < 1000 / hz) return;
    // In a building the hero's place is the one within its room.
    const Vec2 onde = mapa_atual.starts_with("int:") ? eu->posicao : eu->posicao_global();
    // Whole pixels, so a move too small to change them does not count as news.
    const Vec2 centro = (onde + Jogador::CENTRO).arredondado();
    std::string anim = eu->ator ? eu->ator->anim() : "";
    // The order matters: the vehicle's state replaces the figure's animation, and fishing replaces
    // both.
    if (eu->em_veic) anim = eu->velocity.nulo() ? "idle" : "walk";
    if (jogo_.pesca && jogo_.pesca->pescando()) anim = PESCA;
    const Relato relato{static_cast<int64_t>(centro.x),
                        static_cast<int64_t>(centro.y),
                        eu->facing,
                        anim.empty() ? "idle" : anim.substr(0, anim.find(':')),
                        mapa_atual,
                        jogo_.barco->estado_pos(),
                        jogo_.veiculos->atual()["id"]};
    // An unchanged report is held back until 2 s have passed since the last one sent, then goes
    // out as a sign of life.
    if (relato == relato_ && passou < SINAL_DE_VIDA_MS) return;
    relato_ = relato;
    relatado_ = agora;
    const Valor pos = dic({{"x", relato.x},
                           {"y", relato.y},
                           {"dir", relato.dir},
                           {"anim", relato.anim},
                           {"mapa", relato.mapa}});
    // A report carries a ship or a vehicle, not both; the ship goes first.
    if (!relato.barco.nulo())
        pos.por("barco", relato.barco);
    else if (!relato.veic.nulo())
        pos.por("veic", relato.veic);
    rede().mandar("pos", pos);
}

// --- what is seen of them ---

void Outros::desenhar(const std::string& jid, Outro& o, double dt) {
    if (!jogo_.mundo) return;
    auto& lugar = desenhos_[jid];
    const Vec2 pes = o.pos - Jogador::CENTRO;
    // Names and aura are written again when the card or the tables are others. The figure itself
    // is made anew only when that leads to another skin, and the old Desenho then releases its
    // own.
    if (!lugar || lugar->versao != dados().versao() || !lugar->ficha.mesmo(o.ficha)) {
        const std::string skin = skin_de(o);
        if (!lugar || lugar->skin != skin) {
            lugar = std::make_unique<Desenho>();
            lugar->skin = skin;
            lugar->a = jogo_.cena().objetos->criar<Ator>(skin);
            // He starts at his reported place; otherwise he would glide in from the origin.
            lugar->a->posicao = pes;
            lugar->nomes = jogo_.cena().nomes->criar<Letreiro>();
            lugar->barras = jogo_.cena().nomes->criar<Barras>();
        }
        lugar->ficha = o.ficha, lugar->versao = dados().versao();
        escrever_nomes(*lugar, o);
        lugar->aura.mostrar(jogo_, o.ficha["aura"].texto(), [a = lugar->a]() -> std::optional<Vec2> {
            return a && a->visivel ? std::optional(a->posicao) : std::nullopt;
        });
    }
    Desenho& d = *lugar;
    if (!d.a) return;
    Ator& a = *d.a;

    const Vec2 antes = a.posicao, alvo = o.rastro.em(laco().agora()) - Jogador::CENTRO;
    a.posicao += (alvo - a.posicao) * std::min(1.0, dt / ALCANCA_EM_S);
    // Measured after the step: of 1000 px a 20 ms frame leaves 800, so he jumps; of 450 px it
    // leaves 360, and he glides.
    if (a.posicao.distancia(alvo) > SALTO_PX) a.posicao = alvo;
    a.dir = o.dir;
    // What does not repeat, a blow or a death, is played once each time that it begins.
    const bool a_pe = o.veic.empty();
    const std::string& anim = a_pe ? o.anim : "idle";
    if (anim != d.anim || repete(anim)) a.tocar(anim);
    d.anim = anim;
    // The speed comes from the way the figure really went on the screen, so that steps, wheels and
    // wake fit what is seen.
    const double px_por_s = dt > 0 ? a.posicao.distancia(antes) / dt : 0;
    a.andar_a(px_por_s);
    // The old mount has to go before the next line asks for one, or a change from one vehicle to
    // another would keep the first.
    if (a_pe || (d.montaria && !d.montaria->serve(&a, o.veic))) d.montaria.reset();
    if (!a_pe && !d.montaria) d.montaria = std::make_unique<Montaria>(jogo_, a, o.veic);
    if (d.montaria) d.montaria->acompanhar(a.dir, px_por_s);

    const bool aparece = o.bordo.empty() && o.carona.empty() && laco().agora() >= o.sumido_ate;
    // A steersman is hidden behind his ship, yet his name stays, since that hangs on aparece
    // alone.
    a.visivel = aparece && !o.barco.eh_dic();
    const double navio = navegar(d, o, px_por_s), montado = d.montaria ? d.montaria->altura() : 0;
    // The head is the top of the tallest thing: ship, mount or figure, whose own height does not
    // count on a ship. With feet at y 300, a figure of 40 px and a mount of 55, it is at 245 and
    // the names at 234.
    const Vec2 cabeca = a.posicao - Vec2(0, std::max({navio, montado, navio > 0 ? 0 : a.altura()}));
    d.nomes->visivel = aparece;
    d.nomes->posicao = cabeca - Vec2(0, NOMES_ACIMA);
    d.barras->visivel = aparece && !o.barco.eh_dic() && !jogo_.crime->em_sessao();  // nobody fights in court
    // The box begins 3.5 px above its own position, so taking that off puts its top edge 9 px
    // above the head.
    d.barras->posicao = cabeca - Vec2(0, BARRAS_ACIMA - 3.5);
    d.barras->cheia_de_vida = std::clamp(o.vida, 0.0, 100.0) / 100;
    d.barras->cheia_de_mana = std::clamp(o.mana, 0.0, 100.0) / 100;
    pescar(d, o, aparece);
    // Comes last, as the balloon sits on the names and needs their new place and height.
    if (d.balao) d.balao->posicao = d.nomes->posicao - Vec2(0, d.nomes->altura());
}

// The ship that he steers, and how high it is; 0 without one.
double Outros::navegar(Desenho& d, const Outro& o, double px_por_s) {
    // After a shipwreck the type reads as empty, which releases the ship below even if reports
    // still mention it.
    const std::string tipo = laco().agora() < o.sumido_ate ? "" : o.barco["t"].texto();
    if (d.navio && d.navio->tipo != tipo) d.navio->liberar(), d.navio = {};
    if (tipo.empty()) return 0;
    if (!d.navio) d.navio = jogo_.cena().objetos->criar<Navio>(tipo);
    d.navio->posicao = d.a->posicao;
    d.navio->mostrar(o.barco["d"].vista(), o.barco["s"].vista() == "n", px_por_s);
    return d.navio->altura();
}

void Outros::pescar(Desenho& d, const Outro& o, bool aparece) {
    const bool pesca = aparece && o.anim == PESCA;
    if (!pesca && d.linha) d.linha->liberar(), d.linha = {};
    // The line asks for the hand's place itself, through the figure, so it follows him without
    // further calls. It keeps the type of ship he had when it was cast.
    if (pesca && !d.linha)
        d.linha = jogo_.pesca->de_outro(d.a->posicao, [a = d.a, navio = o.barco["t"].texto()] {
            return LinhaDePesca::mao(a->posicao, a->dir, navio);
        });
}

// Writes four lines: name, guild, title and t3. The guild stands in brackets before the name
// unless it has a line of its own. An enemy's colour goes before "pk", and that before "flag".
void Outros::escrever_nomes(Desenho& d, const Outro& o) const {
    const Valor game = dados().obter("game"), &f = o.ficha;
    const bool guilda_acima =
        JS::v(f["gn"]) && dados().obter("servidor")["social"]["guilda"]["nomeAcima"].logico(true);
    std::string quem = JS::ou(f["nome"], "?");
    if (JS::v(f["guilda"]) && !guilda_acima) quem = "[" + JS::texto(f["guilda"]) + "] " + quem;

    Cor cor = "#bfe3ff";
    if (inimigo(o))
        cor = Cor::de(game["faccoes"]["corInimigo"].vista(), "#ff3b3b");
    else if (f["cor"].vista() == "pk")
        cor = Cor::de(game["pvp"]["corPk"].vista(), "#ff3b3b");
    else if (f["cor"].vista() == "flag")
        cor = Cor::de(game["pvp"]["corFlag"].vista(), "#ff7ad9");
    // The table's value counts from 3: 5 there gives 2 here, and nothing there gives 0.
    d.nomes->espaco = game["rotuloProprio"]["espaco"].real(3) - 3;
    d.nomes->linha(0, quem, Fontes::letra_do_mundo(11, cor, "#05070c"));
    d.nomes->linha(1, guilda_acima ? JS::texto(f["gn"]) : "",
                   Fontes::letra_do_mundo(10, Cor::de(f["gc"].vista(), "#b9c2cc"), "#0b1a2c"));
    d.nomes->linha(2, JS::texto(f["titulo"]), Fontes::letra_do_mundo(10, "#ffd27a", "#2a1a05"));
    d.nomes->linha(3, JS::texto(f["t3"]), Fontes::letra_do_mundo(10, "#ffc83a", "#2a1a05"));

    // Released before the checks below, so the old symbol also goes when sides are switched off or
    // he has left his.
    if (d.faccao) d.faccao->liberar();
    const Valor lados = faccoes();
    const Textura& simbolo = textura(lados["lista"][f["faccao"].vista()]["simbolo"].vista());
    if (!JS::v(lados["ativo"]) || !simbolo) return;
    auto& s = d.nomes->criar<Sprite>(simbolo.suave());
    // Large pictures shrink to 16 px, small ones are not blown up: 64 px high gives 0.25, while 20
    // px would give 0.8 and is held at 0.4, so 8 px.
    const double k = std::min(0.4, SIMBOLO_PX / simbolo.altura());
    s.escala = {k, k};
    // Left of the name with 3 px between. The name must be written by now, as its width is used:
    // 60 px of name and 16 of symbol give x = -30 - 8 - 3 = -41.
    s.posicao = {-d.nomes->largura(0) / 2 - simbolo.largura() * k / 2 - 3, -SIMBOLO_PX / 2};
    d.faccao = s;
}
