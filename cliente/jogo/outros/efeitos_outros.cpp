/*
 * Shows what other players do in a fight, and tells them what this one does. enviar packs an
 * action into a small record whose k gives its kind; receber takes such a record from the net,
 * drops it when its author is not drawn or something lies too far away, and hands it on as a Cena
 * to tiro, golpe, habilidade or ultimate. Targets travel as functions rather than points, so an
 * effect can ask again where somebody is. Looks come from the skill, the class or the skin, and
 * otherwise from the fxRemoto settings.
 */
#include "cliente/jogo/outros/efeitos_outros.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/combate/tiro.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/trajeto.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/outros/vestigios.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/classes/regras_terceira.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

// Pixels. The first is the height given to a target that is only a place, so that it has a middle
// like any other; the rest are heights above the feet.
constexpr double ALTURA_DE_UM_PONTO = 40, MAO = 22, PEITO = 25, CINTURA = 20;

// What a skin may change of an attack's look.
constexpr const char* VISUAL[] = {"fxForma", "fxVoo",   "fxRastro",  "fxEstouro",
                                  "gira",    "frameMs", "estouroMs", "voOrigemX"};

Valor cfg() { return dados().obter("game")["fxRemoto"]; }
// Without the setting the effects are on.
bool ativo() { return cfg()["ativo"].logico(true); }

// Null when no skin is worn or the skin says nothing of attacks; callers then keep the look of the
// class.
Valor ataque_da_skin(const Valor& id) {
    return id.eh_texto() ? dados().obter("items")["items"][id.vista()]["skin"]["ataqueFx"] : Valor();
}

// Walks every class, specialization and skill, since the record carries only the id. An unknown id
// gives null, and habilidade then goes by the settings.
Valor achar_habilidade(const Valor& id) {
    const Valor tabela = dados().obter("classes");
    for (const Valor& c : tabela["classes"].elementos())
        for (const Valor& s : c["specializations"].elementos())
            for (const Valor& sk : s["skills"].elementos())
                if (sk["id"] == id) return sk;
    return {};
}

// Skills that say how they look are shown by that; the others by the settings of this module.
bool tem_efeito_proprio(const Valor& sk) {
    // One of the four keys is enough, but without effectFrames there would be nothing to play.
    bool diz = false;
    for (const char* k : {"fxScale", "fxAt", "fxCastFrames", "fxFrameMs"}) diz |= sk.tem(k);
    return diz && !sk["effectFrames"].vazio();
}

// Whatever lies further away is not drawn, wherever he says he aims.
bool longe_demais(Vec2 a, Vec2 b) { return !(a.distancia(b) <= cfg()["raioPx"].real(1400)); }

// Who aims in a direction tells where he stands and which way: it ends as far away as the skill reaches.
std::optional<Vec2> mira_de(const Valor& p, const Valor& sk) {
    // px has two meanings: the place aimed at or, for a skill with targetType "direcao", the place
    // where he stands. Without it there is no aim at all.
    if (!p["px"].eh_numero()) return {};
    const Vec2 onde(p["px"].real(), p["py"].real());
    if (sk["targetType"].vista() != "direcao") return onde;
    return onde + Vec2::do_angulo(p["ang"].real(), sk["rangeTiles"].real() * METRO);
}

// A part of an ultimate may say more of itself: how long it stays (`ms`), how wide it is in radii of the
// ultimate (`raio`), that it lies on the ground (`chao`) or behind him (`atras`), that it is there while he
// still charges (`ja`), that it comes `vezes` times anywhere in the circle, or flies there in its time, `de`
// his hand or so far from the point.
void parte_dela(Jogo& jogo, const Valor& p, Vec2 onde, Vec2 mao, double raio, OpcoesDeFx o) {
    // o is a copy, so the delay added for each repetition does not reach the next part of the
    // ultimate.
    if (p["ms"].real() > 0) o.dur = p["ms"].real();
    o.raio = p["raio"].real() * raio, o.escala = p["escala"].real(1), o.desloca.x = p["dx"].real();
    if (JS::v(p["chao"])) o.camada = CamadaDeFx::CHAO;
    if (JS::v(p["atras"])) o.camada = CamadaDeFx::ATRAS;
    if (JS::v(p["ja"])) o.atraso = 0;
    if (const Valor daqui = p["de"]; !daqui.nulo()) {
        // A list is an offset from the goal, as for something that falls from above; any other
        // value means his hand.
        const Vec2 de = daqui.eh_lista() ? onde + ponto_de(daqui) : mao;
        o.camada = CamadaDeFx::FRENTE, o.some = 1;
        const double arco = p["arco"].real();
        o.cada = arco > 0 ? trajeto(de, onde, o.dur, arco) : queda(de, onde, o.dur);
    }
    const int64_t n = std::max<int64_t>(1, p["vezes"].inteiro());
    for (int64_t k = 0; k < n; ++k) {
        // The square root spreads the pieces evenly over the circle instead of crowding them in
        // the middle: with a radius of 100, a draw of 0.25 lands 50 away. A single piece falls on
        // the point itself.
        const double longe = n > 1 ? raio * std::sqrt(Fx::acaso(static_cast<double>(k))) : 0;
        // Each piece turns 2.4 further than the one before, so that successive ones do not fall
        // side by side. The factors flatten the circle to look as if it lay on the ground: 50
        // sideways becomes 45, 50 in depth becomes 20.
        const Vec2 ao_lado = Vec2::do_angulo(static_cast<double>(k) * 2.4, longe) * Vec2(0.9, 0.4);
        UltimatesCliente::parte(jogo, p["parte"].vista(), onde + ao_lado, o);
        // With entreMs 100, three pieces start 0, 100 and 200 ms after the part's own delay.
        o.atraso += p["entreMs"].real();
    }
}

}  // namespace

struct EfeitosOutros::Cena {
    // Only a reference to the record: a Cena must not outlive receber. Whatever runs later copies
    // what it needs out of it.
    const Valor& p;
    Ref<Ator> quem;
    Onde alvo;  // null without a target

    // The point `acima` the feet of whoever did it, as long as he is there.
    std::function<std::optional<Vec2>()> nele(double acima) const {
        // Takes the Ref and not the Cena, so it can be asked after the Cena is gone; it gives
        // nothing once the figure no longer exists.
        return [q = quem, acima]() -> std::optional<Vec2> {
            return q ? std::optional(q->posicao - Vec2(0, acima)) : std::nullopt;
        };
    }
    // Empty both when there was no target and when the target has vanished since.
    std::optional<Fx::Alvo> agora() const { return alvo ? alvo() : std::nullopt; }
    PontoDeFx meio_dele() const {
        return [onde = alvo] {
            const auto a = onde ? onde() : std::nullopt;
            return a ? std::optional(a->meio()) : std::nullopt;
        };
    }
};

EfeitosOutros::EfeitosOutros(Jogo& jogo) : jogo_(jogo) { nome = "EfeitosOutros"; }

void EfeitosOutros::ao_entrar() {
    rede().mensagem.ligar(vida(), [this](const std::string& tipo, const Valor& d) {
        // Messages of type "rede" carry more than effects, so the inner tipo is looked at too. de
        // is the sender's id, by which his figure is found.
        if (tipo == "rede" && d["tipo"].vista() == "fx") receber(d["dados"], d["de"].vista());
    });
}

void EfeitosOutros::enviar(std::string_view k, const Alvo& alvo, const Valor& sk,
                           const std::optional<Mira>& mira) {
    const Valor& ch = estado().character;
    if (!ativo() || ch.vazio()) return;
    const Valor p = dic({{"k", k}, {"c", ch["classId"]}, {"sp", ch["specId"]}});
    const auto ponto = [&](const char* x, const char* y, Vec2 onde) {
        p.por(x, static_cast<int64_t>(std::lround(onde.x)));
        // Whole pixels are enough for drawing and keep the record short.
        p.por(y, static_cast<int64_t>(std::lround(onde.y)));
    };
    // At most one target is sent: a player goes before a monster, a monster before a bare place.
    // alvo_de tells them apart by which key is there.
    if (!alvo.jid.empty())
        p.por("j", alvo.jid);
    else if (!alvo.sid.nulo())
        p.por("sid", alvo.sid);
    else if (alvo.onde)
        ponto("x", "y", *alvo.onde);
    if (sk.eh_dic()) {
        p.por("s", sk["id"]);
        if (k == "u" && JS::v(sk["conjura"])) p.por("cj", sk["conjura"]);
    }
    const Valor& skin = ch["equipment"]["skin"];
    // The skin goes along only for "a" and "m", and only if it changes the look of attacks. The
    // receiver reads that look from his own item table.
    if ((k == "a" || k == "m") && ataque_da_skin(skin).eh_dic()) p.por("sk", skin);
    if (mira) {
        ponto("px", "py", mira->onde);
        // Two decimals are kept: 1.2345 is sent as 1.23.
        if (mira->ang) p.por("ang", std::round(*mira->ang * 100) / 100);
    }
    rede().mandar("rede", dic({{"tipo", "fx"}, {"dados", p}}));
}

void EfeitosOutros::receber(const Valor& p, std::string_view de) {
    if (!ativo() || !jogo_.jogador || !jogo_.outros || !jogo_.mundo) return;
    Ator* quem = jogo_.outros->ator(de);
    // First the author is measured against this player, then each place named in the record
    // against the author. A place that is not given is passed over.
    if (!quem || longe_demais(quem->posicao, jogo_.jogador->posicao)) return;
    for (const auto& [x, y] : {std::pair("x", "y"), std::pair("px", "py")})
        if (p[x].eh_numero() && longe_demais(quem->posicao, {p[x].real(), p[y].real()})) return;
    const Cena c{p, quem, alvo_de(p)};
    const std::string_view k = p["k"].vista();
    // The kinds are a shot, a blow, a skill and an ultimate; any other k shows nothing.
    if (k == "a") tiro(c);
    if (k == "m") golpe(c);
    if (k == "h") habilidade(c);
    if (k == "u") ultimate(c);
}

void EfeitosOutros::ultimate(const Cena& c) const {
    const Valor def = RegrasTerceira::def(c.p["c"].vista());
    // The charging art is the one sent with the record, else the one of the class family, else
    // that of MAGO.
    const std::string arte = JS::ou(c.p["cj"], std::string_view("CONJURA_" + JS::ou(def["familia"], "MAGO")));
    UltimatesCliente::parte(
        jogo_, arte, c.quem->posicao,
        {.voltas = 3, .segue = c.nele(0), .fica = false, .camada = CamadaDeFx::CHAO, .escala = 1.3});
    for (const Valor& u : def["ultimates"].elementos()) {
        // An id that the class does not know leaves only the charging circle, with neither name
        // nor outcome.
        if (!(u["id"] == c.p["s"])) continue;
        TextoFlutuante::mostrar(*jogo_.cena().nomes, c.quem->posicao - Vec2(0, c.quem->altura() + 24),
                                u["name"].vista(), "#ffc83a");
        desfecho(c, u);
    }
}

// What comes of it once he has charged: on him, beside him, where he aimed, or running that way.
void EfeitosOutros::desfecho(const Cena& c, const Valor& ult) const {
    constexpr double CARGA_MS = 1200, ENTRE_MS = 350, CORRE_MS = 2000;
    constexpr Vec2 AO_LADO(46, 6);
    const Valor como = cfg()["ultimates"][ult["id"].vista()], regra = RegrasTerceira::cfg();
    const std::string_view lugar = como["onde"].vista();
    const auto alvo = c.agora();
    Vec2 onde = c.quem->posicao;
    // Minus one when the target stands to his left; without a target he faces right.
    const double lado = alvo && alvo->pe.x < onde.x ? -1 : 1, corre = como["corre"].real(),
                 raio = ult["areaRadiusTiles"].real() * METRO;
    OpcoesDeFx o;
    // Nothing may appear before the charge is over. Its length is the ultimate's own, else that of
    // its kind in the rules, else 1200 ms; with atrasoMs 200 and no other setting the first part
    // starts at 1400 ms.
    o.atraso = como["atrasoMs"].real() +
               JS::ou(ult["cargaMs"],
                      JS::ou(regra[ult["ult"].vista() == "atk" ? "cargaAtkMs" : "cargaDefMs"], CARGA_MS));
    o.desloca.x = como["dx"].real();
    // A "ponto" without a target falls through to the other cases and is shown on him or on his
    // way.
    if (lugar == "ponto" && alvo) {
        onde = alvo->pe;
    } else if (corre > 0) {
        o.dur = CORRE_MS, o.vira = lado < 0;
    } else {
        // What protects him is shown for as long as the longest of its effects lasts.
        for (const char* k : {"imuneMs", "naoMorreMs", "duraMs", "imuneControleMs"})
            o.dur = std::max(o.dur, ult[k].real());
        if (lugar == "lado")
            onde += AO_LADO;
        else
            o.segue = c.nele(0), o.fica = false;
    }
    int fila = 0;
    for (const Valor& p : como["partes"].elementos()) {
        OpcoesDeFx desta = o;
        // The runners start 90 pixels behind him in four lanes, at -75, -25, 25 and 75, and the
        // fifth takes the first lane again. With corre 600 each has gone 300 pixels after 1000 ms.
        if (corre > 0)
            desta.cada = [de = onde + Vec2(-90 * lado, 50 * (fila++ % 4) - 75), para = corre * lado](
                             Visual& v, double ms) { v.posicao = de + Vec2(para * ms / CORRE_MS, 0); };
        if (!p.eh_dic()) {
            UltimatesCliente::parte(jogo_, p.vista(), onde, desta);
            // Parts given by name alone follow one another: with the default gap they start 0, 350
            // and 700 ms after the charge.
            o.atraso += como["entreMs"].real(ENTRE_MS);
            continue;
        }
        // The hand can be read without asking because receber has just found the figure and this
        // runs within the same call.
        parte_dela(jogo_, p, onde, *c.nele(MAO)(), raio, desta);
        // The next part waits until the flying one has arrived; parts that do not fly start
        // together with the one after them.
        if (!p["de"].nulo()) o.atraso += p["ms"].real();
    }
}

EfeitosOutros::Onde EfeitosOutros::alvo_de(const Valor& p) const {
    if (!p["sid"].nulo()) {
        // Looks the monster up by id at each call, since it may have moved or died. One that is
        // unknown already at the start gives no target at all.
        const auto monstro = [this, sid = p["sid"].texto()]() -> std::optional<Fx::Alvo> {
            const ::Alvo m = jogo_.monstros->do_id(sid);
            if (!m) return {};
            return Fx::Alvo{m->pos, m->altura()};
        };
        if (!monstro()) return {};
        return monstro;
    }
    if (p["j"].eh_texto()) {
        const std::string jid = p["j"].texto();
        return [this, jid]() -> std::optional<Fx::Alvo> {
            // This player is not among the others, so his own figure and place come from jogador.
            const bool eu = jid == jogo_.jid;
            const Ator* a = eu ? jogo_.jogador->ator : jogo_.outros->ator(jid);
            if (!a) return {};
            return Fx::Alvo{eu ? jogo_.jogador->posicao : a->posicao, a->altura()};
        };
    }
    if (!p["x"].eh_numero()) return {};
    return [a = Fx::Alvo{ponto_de(p), ALTURA_DE_UM_PONTO}] { return std::optional(a); };
}

void EfeitosOutros::tiro(const Cena& c) const {
    const Valor da_classe = cfg()["classes"][c.p["c"].vista()]["tiro"];
    Valor ataque = RegrasHab::spec(dic({{"classId", c.p["c"]}, {"specId", c.p["sp"]}}))["ataquePadrao"];
    // A shot needs somebody who can be followed; a bare place is not enough.
    if (!c.alvo || !c.agora() || c.p["x"].eh_numero()) return;
    if (ataque["fxVoo"].vazio() && !da_classe.eh_dic()) return;
    // Cloned because the lines below write into it, and the settings and skin of one shot must not
    // end up in the class data.
    ataque = ataque.clonar();
    if (!ataque.eh_dic()) ataque = dic();
    if (ataque["fxVoo"].vazio()) ataque.fundir(da_classe);
    const Valor skin = ataque_da_skin(c.p["sk"]);
    // The skin comes last and so wins over class and settings, but only in the keys of VISUAL.
    for (const char* k : VISUAL)
        if (skin.tem(k)) ataque.por(k, skin[k]);
    // If the shooter vanishes before the shot has left, it starts from where he stood when the
    // record came.
    const auto mao = [onde = c.nele(MAO), ultima = c.quem->posicao]() { return onde().value_or(ultima); };
    Tiro::atirar(jogo_, ataque, mao, c.meio_dele());
}

void EfeitosOutros::golpe(const Cena& c) {
    if (const auto alvo = c.agora()) mostrar_golpe(c.p["c"], c.p["sk"], *alvo);
}

// One's own blow takes the same path as that of the others, so both look alike.
void EfeitosOutros::meu_golpe(const Fx::Alvo& alvo) {
    const Valor& ch = estado().character;
    mostrar_golpe(ch["classId"], ch["equipment"]["skin"], alvo);
}

// The skin replaces frames, speed and size together, so the scale of the class is not applied to a
// skin's art. vira_ is turned over at each blow, so successive ones are mirrored; all players
// share this one flag.
void EfeitosOutros::mostrar_golpe(const Valor& classe, const Valor& veste, const Fx::Alvo& alvo) {
    const Valor skin = ataque_da_skin(veste), da_classe = cfg()["classes"][classe.vista()]["golpe"];
    const bool da_skin = !skin["golpe"].vazio();
    Fx::tocar(jogo_, da_skin ? skin["golpe"] : da_classe["frames"], alvo.meio(),
              {.ms = da_skin ? JS::ou(skin["golpeMs"], 60) : JS::ou(da_classe["frameMs"], 55),
               .camada = CamadaDeFx::FRENTE,
               .escala = (da_skin ? 1 : JS::ou(da_classe["escala"], 1)) * Fx::PIXEL,
               .vira = vira_ = !vira_});
}

void EfeitosOutros::habilidade(const Cena& c) {
    const Valor sk = achar_habilidade(c.p["s"]);
    const auto alvo = c.agora();
    const auto mira = mira_de(c.p, sk);
    if (tem_efeito_proprio(sk)) {
        conjurar(c, sk);
        // The answer decides when the effect follows: above zero it waits that many milliseconds,
        // at zero it comes at once, and below zero neither line runs.
        const double ms = Vestigios::mostrar(jogo_, sk, *c.quem,
                                             mira   ? mira
                                             : alvo ? std::optional(alvo->pe)
                                                    : std::nullopt,
                                             c.meio_dele());
        ++desenhados;
        // What flies into a direction bursts where it meets somebody.
        const bool encontra = alvo && sk["targetType"].vista() == "direcao" && sk["fxAt"].vista() == "area";
        const auto onde = encontra ? std::optional(alvo->pe) : mira;
        // The target is asked again when the effect starts; if it is gone by then, the place it
        // had at the beginning serves. Nothing is shown if the caster himself has gone.
        const auto efeito = [this, sk, onde, alvo, segue = c.alvo, quem = c.quem] {
            if (quem) mostrar(sk, *quem, onde, segue && segue() ? segue() : alvo, segue);
        };
        if (ms > 0) depois(ms / 1000, efeito);
        if (ms == 0) efeito();
        return;
    }
    const Valor daqui = cfg()["habilidades"][c.p["s"].vista()];
    if (daqui["frames"].vazio()) return;
    const std::string_view qual = daqui["onde"].vista();
    // His waist is the fallback for every case, so ponto holds a value below even when a target or
    // an aim is missing.
    std::optional<Vec2> ponto = c.nele(CINTURA)();
    if (qual == "alvo" && alvo) ponto = alvo->meio();
    if (qual == "ponto") ponto = mira ? mira : alvo ? std::optional(alvo->pe) : ponto;
    OpcoesDeFx o{.ms = JS::ou(daqui["frameMs"], 60),
                 .camada = CamadaDeFx::FRENTE,
                 .escala = JS::ou(daqui["escala"], 1) * Fx::PIXEL};
    if (qual == "heroi") o.segue = c.nele(CINTURA);
    if (Fx::tocar(jogo_, daqui["frames"], *ponto, o)) ++desenhados;
}

// The circle he stands on while he casts.
void EfeitosOutros::conjurar(const Cena& c, const Valor& sk) const {
    constexpr double ESCALA_DE_REGISTRO = 0.7, PADRAO_MS = 60, RAPIDO_MS = 40;
    const auto quadros = Fx::nomes(sk["fxCastFrames"]);
    // The circle turns once within the casting time: 900 ms over 10 frames gives 90 each, while
    // 200 ms over 10 would give 20 and is held at 40. Without castMs a frame lasts 60, and the
    // lower bound of one avoids dividing by zero when there are no frames.
    const double ms = JS::ou(sk["castMs"], 0.0) / std::max<double>(1, static_cast<double>(quadros.size()));
    Fx::tocar(jogo_, quadros, c.quem->posicao,
              {.ms = ms > 0 ? std::max(RAPIDO_MS, ms) : PADRAO_MS,
               .segue = c.nele(0),
               .fica = false,
               .camada = CamadaDeFx::ATRAS,
               .escala = ESCALA_DE_REGISTRO * JS::ou(sk["fxScale"], 1.0)});
}

void EfeitosOutros::mostrar(const Valor& sk, Ator& quem, const std::optional<Vec2>& mira,
                            const std::optional<Fx::Alvo>& alvo, const Onde& segue) const {
    Fx::Lugar onde;
    if (mira) {  // a place was chosen, whoever stands selected
        onde = {.where = "area", .onde = *mira, .tgt = mira, .follow = {}};
    } else if (alvo && sk["targetType"].vista() == "enemy") {
        // An "area" effect lies at the target's feet, any other at the top of the figure: feet at
        // 300 and a height of 50 give 250. It follows the target while it moves.
        const bool no_chao = sk["fxAt"].vista() == "area";
        const Vec2 ponto = alvo->pe - Vec2(0, no_chao ? 0 : alvo->altura);
        onde = {.where = "target", .onde = ponto, .tgt = ponto, .follow = segue};
    } else {
        // Reached without an aim when there is no target or the skill is not meant for an enemy;
        // the effect then shows on the caster himself.
        const Vec2 peito = quem.posicao - Vec2(0, PEITO);
        onde = {.where = "hero", .onde = peito, .tgt = {}, .follow = {}};
    }
    Fx::da_habilidade(jogo_, sk, onde, &quem);
}
