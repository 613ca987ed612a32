/*
 * Decides what gives light in the dark dungeon and which of its mobs a blow can reach. `entrou`
 * keeps the room, hands the weather its callbacks and puts up the camp and the bar; until then,
 * and again after `sair`, a null `sala_` makes the rest idle. Each frame `luzes` is worked out
 * once into `luzes_`, and `apagado` and `bloqueia` judge by that stored list. `fator` dims the
 * hero's own light, both in that list and for the weather. During an eclipse the sparks replace
 * all other lights.
 */
#include "cliente/jogo/masmorras/escuridao_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/fagulha.h"
#include "cliente/jogo/masmorras/masmorra_sala.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

// Positions are at the feet; lights carried by players shine from 20 higher.
constexpr Vec2 ACIMA_DOS_PES{0, -20};
// AVISO_MS is in milliseconds, FALA in squares of the room; FORCA is the fourth number of every
// hole handed to the weather.
constexpr double AVISO_MS = 1100, FALA = 2.6, FORCA = 0.95, BRILHO_DA_FAGULHA = 1.2;

// Asked anew at each call, since the answer depends on the time as well as on the buffs.
double raio_do_heroi() { return RegrasEsc::raio_luz(estado().character["buffsServidor"], JS::agora()); }

// Goes by the start of the name in the mob's record. Mobs with other names are never held to be
// dark, so they can be hit anywhere.
bool da_escuridao(const Mob& m) {
    const std::string_view nome = m.t["name"].vista();
    return nome.starts_with("Lycan") || nome.starts_with("Morvath");
}

// "MOB_LYCAN_01_v01" has "MOB_LYCAN_OLHOS_01_v01", "BOSS_MORVATH_v01" "BOSS_MORVATH_OLHOS_v01".
std::string olhos_de(const std::string& cid) {
    for (const std::string_view quem : {"MOB_LYCAN", "BOSS_MORVATH"})
        if (cid.starts_with(quem)) return std::string(quem) + "_OLHOS" + cid.substr(quem.size());
    // Empty means that this kind has no eyes, and `olhos` then draws none.
    return {};
}

// Kept in the mob's own memory. The eyes are made in the world and not under the mob, so the
// destructor has to release them.
struct Olhos {
    Ref<Ator> a;
    ~Olhos() {
        if (a) a->liberar();
    }
};

}  // namespace

void EscuridaoCliente::ao_entrar() {
    // The notice can also come while the hero is elsewhere; `chefe_veio` drops it then.
    rede().aviso("esc:boss").ligar(vida(), [this](const Valor& d) { chefe_veio(d); });
}

Valor EscuridaoCliente::cfg() const { return sala_ ? sala_->def["escuridao"] : Valor(); }

// --- in and out ---

void EscuridaoCliente::entrou(MasmorraSala& sala) {
    // The room goes first, because `cfg` and all that follows read it. A second call without
    // `sair` in between would put up a second camp and bar.
    sala_ = sala;
    Clima& c = *jogo_.clima;
    c.esc = cfg();
    c.esc_fator = [this] { return fator(); };
    c.luzes = [this] { return furos(); };
    por_acampamento();
    por_barra();
    // Filled at once, so that a blow before the first frame is already judged by real lights.
    luzes_ = luzes();
}

void EscuridaoCliente::sair() {
    if (!sala_) return;
    Clima& c = *jogo_.clima;
    c.esc = {}, c.esc_fator = {};
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m) m->lembrar<Olhos>() = {};
    // A spark releases itself when its time is over, so each reference is tested before use.
    for (const Ref<Visual>& v : coisas_)
        if (v) v->liberar();
    coisas_.clear(), luzes_.clear(), fagulhas_.clear();
    eclipse_ini_ = eclipse_fim_ = 0;
    if (Hud* hud = jogo_.hud()) hud->janelas->fechar("ghorn");
    sala_ = nullptr;
}

void EscuridaoCliente::por_acampamento() {
    const Valor c = cfg();
    Mundo& mundo = *jogo_.mundo;
    // The fire is optional, in the picture here as well as in `luzes` and `furos`; the seller is
    // always placed.
    if (c["fogueira"].eh_dic())
        if (Prop* fogo = mundo.por_prop("OBJ_FOGUEIRA_01_v01", sala_->ponto(c["fogueira"])))
            coisas_.emplace_back(fogo);
    const Vec2 onde = sala_->ponto(c["vendedor"]);
    auto& ghorn = mundo.objetos.criar<Ator>("CHR_GHORN_v01");
    ghorn.posicao = onde, ghorn.dir = "down";
    ghorn.tocar("idle", true);
    auto& nome_dele = mundo.nomes.criar<Letreiro>();
    nome_dele.linha(0, c["vendedor"]["nome"].texto(), Fontes::letra_do_mundo(12));
    nome_dele.posicao = onde - Vec2(0, ghorn.altura() + 6);
    // Actor and name hang in different layers of the world, so both are noted down for `sair`.
    for (Visual* v : std::initializer_list<Visual*>{&ghorn, &nome_dele}) coisas_.emplace_back(v);
}

void EscuridaoCliente::por_barra() {
    Hud* hud = jogo_.hud();
    // Without a HUD neither the count nor the warning is made, which is why `ao_quadro` tests
    // both.
    if (!hud) return;
    auto& l = hud->pendurar<Linha>(Canto::Dicas, 2, 8, Alinhar::Centro);
    auto& chip = l.criar<Painel>(moldura_hud({10, 5, 14, 6})).criar<Linha>(8);
    chip.criar<Figura>(tex_item(cfg()["fragmento"].vista()), Vec2(28, 28));
    conta_ = rot(chip, "", 19, TEXTO, 900);
    rot(chip, "fragmentos", 13, APAGADO, 700);
    botao(l, "Teleportar para fora", [this] {
        jogo_.masmorras->sair();
    }).encaixar(Encaixe::Inicio, Encaixe::Centro);
    aviso_ = hud->pendurar<Rotulo>(Canto::Meio, 3, "Escuro! Chegue perto da luz para acertar.",
                                   Letra{.fonte = Fontes::texto(900),
                                         .tamanho = 20,
                                         .cor = "#ffe08a",
                                         .contorno = BORDA,
                                         .contorno_largura = 3});
    aviso_->alinhar(Alinhar::Centro), aviso_->quebrar();
    // Starts hidden; `bloqueia` only sets a time, and `ao_quadro` shows the text until then.
    aviso_->mostrar(false);
    for (Visual* v : std::initializer_list<Visual*>{&l, aviso_.get()}) coisas_.emplace_back(v);
}

// --- light ---

void EscuridaoCliente::eclipse(const Valor& e) {
    if (!sala_) return;
    eclipse_ini_ = e["ini"].real(), eclipse_fim_ = e["fim"].real();
    // A new eclipse replaces the points of the one before. The sparks are drawn as soon as the
    // message is handled, but count as light only from `ini` on.
    fagulhas_.clear();
    for (const Valor& p : e["pts"].elementos()) {
        const Luz luz{p[0].real(), p[1].real(), e["r"].real()};
        fagulhas_.push_back(luz);
        auto& f = jogo_.mundo->criar<Fagulha>(luz.r, eclipse_fim_);
        f.posicao = {luz.x, luz.y}, f.ordem = MasmorraSala::SOBRE_A_NOITE;
        coisas_.emplace_back(f);
    }
}

bool EscuridaoCliente::eclipse_ativo() const {
    const double agora = JS::agora();
    // The end is not included: with `ini` 1000 and `fim` 5000 it holds at 1000 and at 4999, and
    // the usual lights are back at 5000.
    return sala_ && eclipse_ini_ <= agora && agora < eclipse_fim_;
}

std::vector<EscuridaoCliente::Luz> EscuridaoCliente::luzes() const {
    if (!sala_) return {};
    if (eclipse_ativo()) return fagulhas_;
    std::vector<Luz> r;
    const auto por = [&](Vec2 onde, double raio) { r.push_back({onde.x, onde.y, raio}); };
    if (const Valor f = cfg()["fogueira"]; f.eh_dic()) por(sala_->ponto(f), f["raio"].real());
    // The hero's reach shrinks with `fator`: a radius of 200 at 0.75 counts as 150.
    por(jogo_.jogador->posicao + ACIMA_DOS_PES, raio_do_heroi() * fator());
    // Other players are counted with the radius that empty buffs give, whatever they carry.
    const double deles = RegrasEsc::raio_luz({}, JS::agora());
    for (const auto& [jid, o] : jogo_.outros->jogadores)
        if (const auto onde = jogo_.outros->onde(jid)) por(*onde + ACIMA_DOS_PES, deles);
    return r;
}

// Each hole is x, y, radius and strength. A spark of radius 100 is shown as 120, while `luzes`
// still judges by 100. The hero's light is not listed, as the weather gets `fator` for it. Outside
// the dungeon `cfg` is null and the list is empty.
std::vector<std::array<double, 4>> EscuridaoCliente::furos() const {
    std::vector<std::array<double, 4>> r;
    if (eclipse_ativo()) {
        for (const Luz& l : fagulhas_) r.push_back({l.x, l.y, l.r * BRILHO_DA_FAGULHA, FORCA});
    } else if (const Valor f = cfg()["fogueira"]; f.eh_dic()) {
        const Vec2 onde = sala_->ponto(f);
        r.push_back({onde.x, onde.y, f["raio"].real(), FORCA});
    }
    return r;
}

// From 1, all of the light is left, down to 0. Only a boss who is present and fighting eats any:
// of a radius of 200 with 50 eaten 0.75 remains, and with 250 eaten the result stops at 0.
double EscuridaoCliente::fator() const {
    if (!sala_) return 1;
    if (eclipse_ativo()) return 0;
    const Alvo chefe = jogo_.monstros->do_id("ch:" + sala_->def["chefe"].texto());
    const double raio = raio_do_heroi();
    // The test of the radius also keeps the division below from dividing by zero.
    if (!chefe || !jogo_.chefe->lutando() || !(raio > 0)) return 1;
    const double comida =
        RegrasEsc::fome_de_luz(raio, chefe->pos.distancia(jogo_.jogador->posicao), cfg()["fome"]);
    return std::max(0.0, raio - comida) / raio;
}

bool EscuridaoCliente::apagado(const Mob& m) const {
    return sala_ && da_escuridao(m) && !RegrasEsc::iluminado(luzes_, m.pos.x, m.pos.y, m.boss);
}

// Asking has an effect: a blocked blow at 5000 keeps the warning up until 6100, and another one
// moves that on. No target means nothing is blocked.
bool EscuridaoCliente::bloqueia(const Alvo& m) {
    if (!m || !apagado(*m)) return false;
    avisa_ate_ = JS::agora() + AVISO_MS;
    return true;
}

// --- every frame ---

void EscuridaoCliente::ao_quadro(double) {
    if (!sala_) return;
    luzes_ = luzes();
    if (conta_) conta_->por_texto(fmt(fragmentos()));
    if (aviso_) aviso_->mostrar(JS::agora() < avisa_ate_);
    for (const Alvo& m : jogo_.monstros->mobs) olhos(m);
}

// They are seen in the deepest dark, and do what their owner does.
void EscuridaoCliente::olhos(const Alvo& m) {
    if (!m || !m->a) return;
    auto& o = m->lembrar<Olhos>();
    // Returning here keeps a fallen mob from being given new eyes further down.
    if (m->caido()) {
        if (o.a) o.a->liberar();
        return;
    }
    const Ator& dono = *m->a;
    if (!o.a) {
        const std::string cid = olhos_de(dono.cid());
        if (cid.empty() || !Ator::existe(cid)) return;
        o.a = jogo_.mundo->criar<Ator>(cid);
        o.a->ordem = MasmorraSala::SOBRE_A_NOITE;
        if (o.a->sprite()) o.a->sprite()->aditivo = true;
    }
    Ator& a = *o.a;
    a.posicao = dono.posicao, a.escala = dono.escala, a.dir = dono.dir;
    // An owner faded to 0.05 or less counts as unseen, and its eyes go out with it.
    a.visivel = dono.visivel && dono.opacidade > 0.05;
    // Only the part before a colon is played: "andar:2" gives "andar". Without a colon `find`
    // returns npos and the whole name is taken.
    a.tocar(std::string_view(dono.anim()).substr(0, dono.anim().find(':')));
    // A frame number means the same only within the same animation, so it is copied only when both
    // play the same one.
    if (a.sprite() && dono.sprite() && a.sprite()->animacao() == dono.sprite()->animacao())
        a.sprite()->por_quadro(dono.sprite()->quadro());
}

// --- its lord comes and goes ---

void EscuridaoCliente::chefe_veio(const Valor& d) {
    if (!sala_) return;
    const std::string id = sala_->def["chefe"].texto();
    const bool aqui = jogo_.monstros->do_id("ch:" + id).existe(), vem = JS::v(d["ativo"]);
    // Acts only on a change, so a repeated notice neither calls the boss twice nor shows the
    // message again.
    if (vem == aqui) return;
    if (!vem) return jogo_.chefe->sumir();
    jogo_.chefe->chamar(id, sala_->ponto(sala_->def["chefePos"]), sala_->arena());
    if (Hud* hud = jogo_.hud())
        hud->toast_mostrar("Morvath, o Devorador de Luz",
                           "Ele acordou na clareira da ilha. Mantenha a luz perto dele.");
}

// --- Ghorn ---

bool EscuridaoCliente::vendedor_perto() const {
    // With squares of 50 he hears whoever is nearer than 130. The shop window asks this too, and
    // so closes when the hero leaves the dungeon.
    return sala_ && jogo_.jogador->posicao.distancia(sala_->ponto(cfg()["vendedor"])) < FALA * sala_->casa;
}

void EscuridaoCliente::loja() {
    Hud* hud = jogo_.hud();
    if (!hud) return;
    // Before he sells anything he has a question for whoever was sent to answer it.
    if (MissoesCliente::pedem(dic({{"t", "falar"}, {"npc", "ghorn"}})))
        return hud->conversa->falar({"CHR_GHORN_v01", "ghorn", {}, {}, {}});
    hud->janelas->abrir("ghorn");
}

// The bar and the shop both take their number from here, so they count the same item.
double EscuridaoCliente::fragmentos() const {
    return RegrasItens::contar(estado().character["inventory"], cfg()["fragmento"].vista());
}
