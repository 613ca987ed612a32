// Illusions: how many, and what passives make of them.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/tabelas.h"

Mago::Mago(Jogo& j) : Kit(j, {.magico = true}) {
    nome = "Mago";
    // The second argument is the method that runs the skill, often under another name than its id;
    // the third is the section of the skill's data that holds its numbers, as "ilusao" in arte()
    // and "tele" in em_batalha() show.
    habilidade("bolaFogo", &Mago::bola_fogo, "bolaFogo");
    habilidade("esferaGelo", &Mago::esfera_gelo, "esferaGelo");
    habilidade("relampago", &Mago::relampago, "relampago");
    habilidade("destruicao", &Mago::destruicao, "destruicao");
    habilidade("cometaGelo", &Mago::cometa, "cometa");
    habilidade("singularidade", &Mago::poco, "singularidade");
    habilidade("ifrite", &Mago::genio, "ifrite");
    habilidade("ondaEnergia", &Mago::onda, "onda");
    habilidade("sosia", &Mago::sosia, "ilusao");
    habilidade("teletransporte", &Mago::teleporte, "tele");
    habilidade("translocacao", &Mago::troca, "translocacao");
    habilidade("lagrima", &Mago::portais, "lagrima");
}

// --- fused monsters take more ---

double Mago::mult_dano(const Alvo& m, double raw, const Golpe&) {
    // Four stacks at 0.03 make 100 damage into 112; without stacks the damage passes unchanged.
    // Damage over time goes by the same rule through mult_continuo.
    const double n = m->estados[Estado::Fusao];
    return n > 0 ? raw * (1 + n * tabelas::efeito("fusao")["danoPorAcumulo"].real(0.03)) : raw;
}
double Mago::mult_continuo(const Alvo& m, double raw, bool) { return mult_dano(m, raw, {}); }

void Mago::mandinga(const Alvo& m, double ms) {
    m->estados.estender(Estado::Mandinga, ms);
    jogo.buffs->icone(m->cabeca() - Vec2(0, 22), "mandinga", {}, "Mandinga");
}

// --- illusions ---

std::vector<Ilusao*> Mago::ilusoes() const {
    // Leaves out those already on their way out, which may still be in ilusoes_. The order is
    // oldest first. The pointers are bare, so they should not be kept across a wait.
    std::vector<Ilusao*> r;
    for (const Ref<Ilusao>& i : ilusoes_)
        if (i && i->viva()) r.push_back(i.get());
    return r;
}

// The well draws them in: he has one or the other.
bool Mago::poco_na_barra() const {
    // Looks only at the bar now in use, not at his other sets; if he does not have the skill at
    // all, the answer is no.
    const Uso p = de("singularidade");
    const Valor& ch = estado().character;
    const auto barra = ch["barSets"][ch["barSet"].inteiro()].elementos();
    return p && std::ranges::any_of(barra, [&](const Valor& id) { return id == p.sk["id"]; });
}

// True means the use is stopped here and he has been told why; false lets it go on.
bool Mago::antes_de_usar(const Valor& sk) {
    if (sk["combatProfile"].vista() == "translocacao") return sem_quem_correr(sk);
    if (sk["combatProfile"].vista() != "sosia" || !poco_na_barra()) return false;
    jogo.dizer(frase("%s: o %s na barra impede evocar ilusões.", sk["name"],
                     JS::ou(de("singularidade").sk["name"], "Poço Gravitacional")));
    return true;
}

// Without illusions only some of its talents do anything.
bool Mago::sem_quem_correr(const Valor& sk) const {
    // Death, a running wait or a living illusion are no concern of this message, so they return
    // false.
    if (jogo.vida->morto || jogo.habilidades->falta(sk) > 0 || !ilusoes().empty()) return false;
    const Uso u = jogo.habilidades->uso(sk);
    // Any of these talents makes the skill worth using alone, because troca pays them out before
    // it looks for illusions.
    if (u.talento("potencialLatente") || u.talento("efeitoColateral") || u.talento("energiaResidual"))
        return false;
    jogo.negar(frase("%s: você está sem ilusões.", sk["name"]));
    return true;
}

bool Mago::em_batalha() const {
    const Uso t = de("teletransporte");
    const Valor& b = t.sk["tele"];
    // Either sign is enough: no peace for the last 5 seconds, or a monster in state 'c' or 'a'
    // within 10 metres, unless the data give other numbers. The values are those of teletransporte
    // even when the doors ask.
    if (!jogo.vida->em_paz(JS::ou(b["batalhaMs"], 5000.0))) return true;
    return std::ranges::any_of(vivos(P(), JS::ou(b["batalhaRaioM"], 10.0) * METRO),
                               [](const Alvo& m) { return m->st == 'c' || m->st == 'a'; });
}

// Others make one by a trick, and have it plain.
Uso Mago::arte() const {
    if (const Uso s = jogo.habilidades->de("sosia", "ilusao")) return s;
    const Valor surge = lista();
    for (const std::string& quadro : Fx::parte("FX_SOSIA_", "SURGE")) surge.juntar(quadro);
    return {dic({{"fxSurgeFrames", surge},
                 {"ilusao", dic({{"vida", 0.5}, {"dano", 0.17}, {"buscaM", 10}, {"fimBatalhaMs", 5000}})}}),
            "ilusao",
            {}};
}

Ilusao* Mago::criar_ilusao(const Ilusao::Feitio& pedido) {
    // Swept first, so that the size below counts only those still here and dead references take no
    // place.
    std::erase_if(ilusoes_, [](const Ref<Ilusao>& i) { return !i || !i->viva(); });
    const Uso d = de("destruicao"), s = arte();
    // The talent's max goes before the skill's own, and 2 holds where neither gives one.
    const double limite = d.talento("ilusionista").ou("max", d.sk["ilusoes"]["max"].real(2));
    // Returns null here, so a caller that wants to use the result must test it.
    if (jogo.vida->morto || limite < 1 || poco_na_barra()) return nullptr;
    // The oldest makes room and is paid for through absorver: with a limit of 2 and two present,
    // one goes. It is a loop because the limit may have dropped by more than one since.
    while (static_cast<double>(ilusoes_.size()) >= limite) {
        ilusoes_.front()->sumir();
        ilusoes_.erase(ilusoes_.begin());
        absorver();
    }
    Ilusao::Feitio f = pedido;
    f.lugar = static_cast<int>(ilusoes_.size());
    auto& i = criar<Ilusao>(jogo, s, f);
    ilusoes_.push_back(&i);
    // Counts as a sign of battle, so a new illusion gets the full fimBatalhaMs even if nobody is
    // near.
    batalha_em_ = JS::agora();
    fx_de(s, "fxSurgeFrames", i.pos - Vec2(0, 14), {.ms = 60});

    if (const auto p = passiva("apoioEspelhado"); p && sorteio() < p["chance"]) {
        jogo.buffs->talent_buff("forca", p["forcaMs"], p["acumulos"]);
        // Comes after the new one was added to the list, so it is strengthened with the others.
        for (Ilusao* outra : ilusoes()) outra->fortalecer(p["forcaMs"], p["acumulos"]);
    }
    if (const auto p = passiva("calorBatalha")) {
        const Valor& chances = p.valor()["chances"];
        // The chance is picked by how many he has, the new one included, and held to the last
        // entry: with three entries and four illusions it is index 2. An empty table gives 0
        // instead of running below it, and the chance is then 1.
        const size_t n = std::min(ilusoes_.size(), chances.tamanho() > 0 ? chances.tamanho() - 1 : 0);
        if (sorteio() < JS::ou(chances[n], 1.0)) barreira_mental(p["frac"], p["ms"]);
    }
    return &i;
}

void Mago::barreira_mental(double parte, double ms) {
    const Uso s = de("sosia");
    jogo.barreira->dar(st("maxHp") * parte, ms, {.nome = "Barreira Mental"});
    // The picture lasts as long as there is anything left in the barrier, so it goes when that is
    // used up and not at a fixed time.
    fx_de(s, "fxMenteFrames", P(),
          {.ms = 80,
           .enquanto = [this] { return jogo.barreira->resta() > 0; },
           .segue = eu({0, -18}),
           .alfa = 0.8});
}

// What was an illusion becomes life and quickness.
void Mago::absorver() {
    // Called once for each illusion that is pushed out or loses interest, but not when troca uses
    // them up or he dies.
    const auto p = passiva("absorcaoEnergia");
    if (!p) return;
    jogo.vida->curar(JS::round(st("maxHp") * p["cura"]));
    // The healing above is certain; strength and shorter waits depend on this one draw, together.
    if (sorteio() >= p["chance"]) return;
    jogo.buffs->talent_buff("forca", p["forcaMs"]);
    // Takes off a share of what remains, not of the whole: with 10000 ms left and recarga at 0.1,
    // 1000 go. Every skill of his specialization is included.
    for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
        jogo.habilidades->adiantar(sk, jogo.habilidades->falta(sk) * p["recarga"]);
}

// Now and then he strengthens himself and who is near, without lifting a hand.
void Mago::aura() {
    const auto t = de("destruicao").talento("auraPeriodica");
    const double agora = JS::agora();
    // Cleared while he lacks the talent, so that it works at once when he has it again.
    if (!t) aura_em_ = 0;
    if (!t || jogo.vida->morto || agora < aura_em_) return;
    aura_em_ = agora + t["cadaMs"];
    const std::string buff = t.valor()["buff"].texto();
    jogo.buffs->talent_buff(buff, t["duracaoMs"]);
    jogo.apoio->buff(jogo.apoio->aliados_lista(P(), t["raioM"] * METRO, static_cast<size_t>(t["aliados"])),
                     buff, t["duracaoMs"]);
}

// Without a fight they lose interest.
void Mago::ao_quadro(double) {
    // Comes before the test for an empty list, since the aura needs no illusions.
    aura();
    if (ilusoes_.empty()) return;
    const double agora = JS::agora();
    const auto todas = ilusoes();
    const Uso s = arte();
    // On his death they go without absorver, so nothing is healed or gained.
    if (jogo.vida->morto) {
        for (Ilusao* i : todas) i->sumir();
        return ilusoes_.clear();
    }
    // An illusion with a target is enough for a fight, even if no monster near the hero is in
    // state 'c' or 'a'.
    const bool luta = std::ranges::any_of(todas, [](const Ilusao* i) { return bool(i->alvo); }) ||
                      std::ranges::any_of(vivos(P(), s["buscaM"] * METRO),
                                          [](const Alvo& m) { return m->st == 'c' || m->st == 'a'; });
    if (luta) batalha_em_ = agora;
    // Any sign of a fight sets the clock back: with fimBatalhaMs at 5000, they stay until 5
    // seconds have passed without one.
    if (agora - batalha_em_ <= s["fimBatalhaMs"]) return;
    ilusoes_.clear();
    for (Ilusao* i : todas) i->sumir(), absorver();
}

Tarefa<void> Mago::sosia(Uso u) {
    golpear(P() + frente() * METRO);
    fx_de(u, "effectFrames", P(), {.ms = 60, .segue = eu({0, -18})});
    const std::string tipo = u.talento("espelho").valor()["ilusao"].texto("basica");
    for (int i = 0; i < u["qtd"]; ++i) {
        // Sides alternate, beginning on the left: -30, 30, -30. If qtd goes beyond the limit,
        // criar_ilusao sends the oldest away as the new ones come.
        const double lado = i % 2 ? 1 : -1;
        criar_ilusao({.tipo = tipo, .origem = P() + Vec2(lado * 30, 8), .sosia = true});
    }
    if (const auto t = u.talento("furtividade")) {
        // The rogue's art, borrowed with its numbers.
        Valor arte;
        // Goes through all classes, since the skill is not his own. The duration comes from his
        // talent: 5000 ms with cilada at 0.1 make 5500.
        for (const Valor& c : dados().obter("classes")["classes"].elementos())
            for (const Valor& s : c["specializations"].elementos())
                for (const Valor& sk : s["skills"].elementos())
                    if (s["id"].vista() == "rogue" && sk["combatProfile"].vista() == "invisibilidade")
                        arte = sk;
        jogo.furtividade->entrar(arte, JS::round(t["ms"] * (1 + st("cilada"))), u.sk["id"]);
    }
    if (const auto t = u.talento("barreiraMental")) barreira_mental(t["frac"], t["ms"]);
    if (const auto t = u.talento("remocao")) {
        const double raio = t["raioM"] * METRO;
        fx_de(u, "fxRemocaoFrames", P(), {.camada = CamadaDeFx::CHAO, .raio = raio});
        // Each is pushed just as far as it needs to end 6 beyond the circle: with raio 100, one at
        // distance 40 is moved by 66.
        for (const Alvo& m : vivos(P(), raio))
            empurrar(m, m->pos - P(), raio + 6 - m->pos.distancia(P()), 250);
        jogo.buffs->talent_buff("forca", t["forcaMs"], t["acumulos"]);
        // After the loop that makes them, so the new illusions get their share too.
        for (Ilusao* i : ilusoes()) i->fortalecer(t["forcaMs"], t["acumulos"]);
    }
    if (const auto t = u.talento("desorientar")) {
        jogo.buffs->talent_buff("defesa", t["defesaMs"]);
        // Skips the 500 ms that a new illusion would otherwise wait before its first taunt.
        for (Ilusao* i : ilusoes()) i->chamar_atencao();
    }
    // Nothing is awaited here, so this is what makes the function a coroutine and lets it return a
    // Tarefa.
    co_return;
}
