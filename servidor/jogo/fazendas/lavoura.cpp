// Plantas: what hands do with crops and trees.
#include <algorithm>
#include <cmath>
#include <set>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/lida.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/coleta/ganho.h"
#include "servidor/jogo/coleta/limites_de_coleta.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/limites_da_lavoura.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"

namespace {

// Sows, waters, harvests, fells and uproots plants, on farms and on public ground, and lists them
// for players' games. A deed runs inside `lavrar`: `ir` finds the bed and fills a Canteiro with a
// clone of its plant, the deed checks and changes that clone, `guardar` stores it and `mostrar`
// tells who stands near. A null Valor from a check means go on; anything else is handed back as
// the answer. Lightning is drawn by `raio`, and `ciclo` stores the draw before a harvest or the
// taking of a struck trunk begins.
constexpr double XP_FRUTA = 10, XP_TRONCO = 40, CHANCE_DE_RAIO = 0.01;
constexpr size_t FAZENDAS_POR_VEZ = 40;
constexpr double ATE_SABER_MS = 40000;  // players' games ask for animals every half a minute, and lines hang
constexpr const char* NAO_HA = "Não há planta aqui.";

Valor do_raio() { return dados().obter("resources")["raio"]; }
std::string profissao(const Valor& cultura) { return JS::ou(cultura["prof"], "agricultura"); }

Valor nova(const Valor& crop) { return dic({{"crop", crop}, {"t0", JS::agora()}, {"v", 2}}); }
// Starts the growth over on a fresh record, so `readyAt`, `frutos`, `vel` and the lightning marks
// of the last growth are gone. What goes over is the crop and, for a public plant, `dono`, which
// stands nowhere else.
Valor rebrota(const Valor& planta) {
    const Valor r = nova(planta["crop"]);
    r.por("colhida", true);
    if (!planta["dono"].nulo()) r.por("dono", planta["dono"]);
    return r;
}

Valor colhido(const char* acao, const Valor& crop, const Valor& item, double qtd) {
    return dic({{"t", "fazenda"}, {"acao", acao}, {"crop", crop}, {"item", item}, {"qtd", qtd}});
}
Valor colhido(const Valor& cultura, const Valor& crop, double qtd) {
    return colhido(JS::v(cultura["corte"]) ? "cortar" : "colher", crop, cultura["harvest"], qtd);
}

// A whole number drawn from a range in the data. An end that the data leaves out falls back to
// `de` or `ate`; fractions are cut off before the draw.
double entre(const Valor& faixa, double de, double ate, Acaso& acaso) {
    return static_cast<double>(
        acaso.inteiro(static_cast<int64_t>(faixa[0].real(de)), static_cast<int64_t>(faixa[1].real(ate))));
}

}  // namespace

// --- where he works ---

Valor Plantas::ir(const Conexao::Ref& cx, const Valor& m, const char* sem_planta, Canteiro& c,
                  bool de_perto) {
    // Fills `c` step by step and answers null when the work may go on. The plant is cloned from
    // either store, so a deed that is refused halfway leaves the stored record as it was.
    const auto onde = Quina::ler(m["key"].vista());
    if (!onde) return recusa("Canteiro inválido.");
    c.fid = m["fazenda"].texto(), c.onde = *onde;
    if (c.publico()) {
        c.planta = publicas.achar(onde->chave()).clonar();
    } else if (const auto p = lavradores.planta(c.fid, c.chave())) {
        // `dono` is who sowed, who need be neither the farm's owner nor the one at work now.
        // `guardar` needs him to find the record in which the plant lies.
        c.dono = p->dono, c.planta = p->planta.clonar();
    }
    // Looked up before the farm is checked, and for an empty bed as well: callers that pass no
    // `sem_planta` get a `cultura` that may not be a dictionary.
    c.cultura = RegrasLavoura::cultura(c.planta["crop"].vista());
    if (!c.publico()) {
        c.fazenda = s_.fazendas->fazenda(c.fid);
        if (c.fazenda.nulo()) return recusa("Fazenda desconhecida.");
        if (!s_.fazendas->pode_trabalhar(cx->pers_id(), c.fazenda))
            return recusa("Sem autorização nesta fazenda.");
    }
    // Without `sem_planta` neither an empty bed nor an unknown crop is refused. Sowing needs the
    // first, and uprooting can so clear away a plant whose crop the data no longer has.
    if (sem_planta && c.planta.nulo()) return recusa(sem_planta);
    if (sem_planta && !c.cultura.eh_dic()) return recusa("Planta desconhecida.");
    return de_perto ? longe(cx, c) : Valor();
}

Valor Plantas::longe(const Conexao::Ref& cx, const Canteiro& c) const {
    // The middle of the bed's first tile, in world pixels: on a farm at x 100, column 4 is
    // measured at 104.5 tiles.
    const double x = (c.fazenda["x"].real() + c.onde.i + 0.5) * TILE,
                 y = (c.fazenda["y"].real() + c.onde.j + 0.5) * TILE;
    if (MundoServidor::perto_de(cx, Posicao::MUNDO, x, y, LimitesDaLavoura::agora().distancia_px)) return {};
    const auto& pos = cx->estado<Presenca>().pos;
    const std::string px = pos ? JS::texto(JS::round(std::hypot(pos->x - x, pos->y - y))) : "?";
    // `suspeita` may answer null, and then the deed goes on although he stood too far away. So the
    // result has to be tested by the caller, not taken for a refusal.
    return s_.seg->suspeita(cx, "fazenda-longe", frase("longe demais (%s px)", px));
}

Valor Plantas::depressa(const Conexao::Ref& cx) const {
    // One window of a minute, shared by the deeds that call this. They call it after their other
    // checks and before they take or give anything, so that a request refused for a plain reason
    // does not use up the allowance.
    if (Seguranca::janela(cx, "fazenda", LimitesDaLavoura::agora().por_minuto, MINUTO_MS)) return {};
    return s_.seg->suspeita(cx, "fazenda-rapida", "ações de fazenda demais por minuto");
}

Valor Plantas::tarde(const Conexao::Ref& cx, const char* tipo, const std::string& texto, double desde) const {
    // `desde` is when the present growth began. A bed sown 10 seconds ago may not have reached his
    // game yet, so he is just refused; after 60 seconds he should have known, and `suspeita`
    // decides, which may let him pass with null.
    return JS::agora() - desde < ATE_SABER_MS ? recusa(texto) : s_.seg->suspeita(cx, tipo, texto);
}

std::string Plantas::sem_lugar(const Canteiro& c, const Valor& cultura) const {
    // Answers why the plant does not fit, or an empty text when it does. A crop takes a square of
    // `n` by `n` tiles, with `onde` as its lowest corner.
    const int n = RegrasLavoura::lado(cultura);
    if (c.publico()) {
        if (publicas.ocupado(c.onde, n)) return "Já tem uma planta ocupando esse lugar.";
        return publicas.terra_livre(c.onde, n)
                   ? ""
                   : "Aqui não se planta: é cidade, água, pedra ou terra de alguém.";
    }
    // Its whole square on tilled soil, and on nobody else's.
    const auto tamanho = static_cast<int>(c.fazenda["size"].real());
    // The mask lies row after row: on a farm of size 20, column 4 of row 6 is at 6 * 20 + 4 = 124.
    const std::vector<uint8_t> solo = RegrasCercado::mascara(c.fazenda);
    // The bounds are tested before the mask is read, and the order matters: a square that reaches
    // over the edge would otherwise read outside the vector, or the tile of a neighbouring row.
    for (int i = c.onde.i; i < c.onde.i + n; ++i)
        for (int j = c.onde.j; j < c.onde.j + n; ++j)
            if (i < 0 || j < 0 || i >= tamanho || j >= tamanho ||
                solo[static_cast<size_t>(j * tamanho + i)] != RegrasCercado::TERRA_ARADA)
                return frase("%s precisa de terra arada livre.", cultura["name"]);
    // Goes through all who may have plants here, not just the one who sows: plants on one farm can
    // lie in the records of several people.
    for (const int64_t quem : lavradores.de(c.fid)) {
        const Valor plantas = lavradores.srv(quem)["plantas"];
        for (const auto& [chave, planta] : plantas.itens()) {
            // The bar after the id has to match, too, or farm "faz1" would count the plants of
            // "faz12" as its own.
            if (!chave.starts_with(c.fid) || chave[c.fid.size()] != '|') continue;
            const auto o = Quina::ler(chave.substr(c.fid.size() + 1));
            const int m = RegrasLavoura::lado(RegrasLavoura::cultura(planta["crop"].vista()));
            // Two squares overlap when on both axes each begins before the other ends. With sides
            // of 2, plants at columns 4 and 6 stand side by side (6 < 4 + 2 is false), while 4 and
            // 5 collide if their rows do, too.
            if (o && c.onde.i < o->i + m && o->i < c.onde.i + n && c.onde.j < o->j + m && o->j < c.onde.j + n)
                return "Já tem uma planta ocupando esse bloco.";
        }
    }
    return "";
}

// --- what is stored ---

std::string Plantas::guardar(const Valor& ch, const Canteiro& c, const Valor& planta) {
    // An empty text means stored. A null `planta` clears the bed, on public ground as on a farm.
    if (c.publico()) return publicas.guardar(c.onde.chave(), planta) ? "" : NAO_GRAVOU;
    // Changes the record of who sowed, whoever is at work now: a helper who harvests another's
    // plant changes the other's `fazendaSrv`.
    const auto por = [&](const Valor& do_dono) {
        if (!garantir_fazenda(do_dono, false, c.dono)) atualizar(do_dono);
        const Valor plantas = do_dono["fazendaSrv"]["plantas"];
        planta.nulo() ? plantas.tirar(c.chave()) : plantas.por(c.chave(), planta);
        mudou(c.dono, do_dono, c.fid);
    };
    // When the sower is the very character being changed, `ch` is that open record and is written
    // directly; anybody else's is opened through `mexer`. `ciclo` hands over an empty `ch`, so it
    // must run while nobody's record is open.
    if (s_.mex->atual() == c.dono) return por(ch), "";
    return s_.mex->mexer(c.dono, por, {.motivo = "fazenda", .sem_aviso = true})["erro"].texto();
}

// Who stands near sees it change, too.
void Plantas::mostrar(const Conexao::Ref& quem, const Canteiro& c, const Valor& planta) const {
    if (c.publico()) return;  // `publicas` tells of its own
    // Waits for the commit, so that neighbours are not shown a change that is rolled back. The
    // lambda holds copies, because it may run after the caller's Canteiro is gone.
    s_.banco.depois_de_gravar([this, quem, c, planta] {
        const double x = (c.fazenda["x"].real() + c.onde.i) * TILE,
                     y = (c.fazenda["y"].real() + c.onde.j) * TILE;
        // A null `rec` tells the games that the bed is empty now. Who did the deed is left out
        // below, as he has the plant in his answer.
        const Valor d = dic({{"k", c.chave()}, {"rec", planta}});
        for (const Conexao::Ref& cx :
             s_.mundo->em_volta(Posicao::MUNDO, x, y, LimitesDaLavoura::agora().publicas_px))
            if (cx != quem) s_.rede.avisar(cx, "pub:cell", d);
    });
}

bool Plantas::pronta(const Canteiro& c) {
    // Once noted, ripeness stays: the growth is not worked out again until `rebrota` drops
    // `readyAt`.
    if (JS::v(c.planta["readyAt"])) return true;
    const double agora = JS::agora();
    const auto g = RegrasLavoura::crescimento(c.planta, agora, LimitesDaLavoura::agora().folga_ms);
    // With the leeway of `folga_ms` a plant can count as ripe a little before its time. The
    // smaller of the two keeps `readyAt` from lying in the future: due in 500 ms, it is noted as
    // now. This changes the clone, so it lasts if the caller goes on to `guardar`.
    if (g.pronta) c.planta.por("readyAt", std::min(g.pronta_em, agora));
    return g.pronta;
}

// Drawn once for each growth of a tree; the record remembers it.
bool Plantas::raio(const Canteiro& c) {
    if (!JS::v(c.cultura["arvore"]) || !JS::v(do_raio()["item"])) return false;
    if (JS::v(c.planta["raio"])) return true;
    // `pronta` has to come first, since it writes the `readyAt` that is compared here. When
    // `raioCiclo` equals it, this growth has had its draw and is not drawn again, however often
    // somebody asks.
    if (!pronta(c) || c.planta["raioCiclo"] == c.planta["readyAt"]) return false;
    // Noted before the draw, so that a miss is remembered just like a hit. A regrown tree has
    // neither mark and gets a new draw.
    c.planta.por("raioCiclo", c.planta["readyAt"]);
    // Where the data gives no `chanceFazenda`, one growth in a hundred is struck on average.
    if (s_.acaso() < do_raio()["chanceFazenda"].real(CHANCE_DE_RAIO)) c.planta.por("raio", true);
    return JS::v(c.planta["raio"]);
}

// One deed at a bed where he stands and may work. Whose plant it was stands in the log, if it was not his.
Valor Plantas::lavrar(const Conexao::Ref& cx, const Valor& m, const char* tipo, const char* sem_planta,
                      const Trabalho& trabalho) {
    // Filled inside the deed and read after it: by then the plant may be gone from the bed, and
    // the log still has to name it.
    std::string o_que;
    const Valor r =
        s_.progresso->fazer(cx, tipo,
                            [&](const Valor& ch) {
                                Canteiro c;
                                // The bed is looked up inside `fazer`, so that what is checked and
                                // what is stored belong to the same change.
                                if (const Valor nao = ir(cx, m, sem_planta, c); !nao.nulo()) return nao;
                                // The plant that stands there names the deed; on an empty bed, as
                                // when sowing, the crop asked for does.
                                const Valor crop = JS::nz(c.planta["crop"], m["crop"]);
                                o_que = JS::ou(RegrasLavoura::cultura(crop.vista())["name"], "nada");
                                if (const int64_t dono = c.publico() ? c.planta["dono"].inteiro() : c.dono;
                                    dono && dono != cx->pers_id())
                                    o_que += " de " + s_.pers->nome(dono);
                                return trabalho(ch, c);
                            },
                            {.sem_registro = true});
    // Written here instead of by `fazer` (hence `sem_registro`), as the crop's name and its owner
    // are known here. A deed without `qtd`, such as watering, is logged as 1.
    if (!r.tem("erro")) anotar_lida(s_.banco, cx, tipo, o_que, JS::ou(r["qtd"], 1.0));
    return r;
}

// --- sowing and watering ---

Valor Plantas::plantar(const Conexao::Ref& cx, const Valor& m) {
    return lavrar(cx, m, "fazenda:plantar", nullptr, [&](const Valor& ch, Canteiro& c) -> Valor {
        // Taken from the request and not from `c.cultura`, which belongs to whatever grows there
        // already.
        const Valor cultura = RegrasLavoura::cultura(m["crop"].vista());
        if (!cultura.eh_dic()) return recusa("Planta desconhecida.");
        const std::string prof = profissao(cultura);
        const double nivel = JS::ou(cultura["level"], 1.0), tem = RegrasOficios::nivel(ch, prof);
        // An admin who sends `liberado` is spared the level and nothing else: place, pace and
        // seeds are still asked of him.
        if (tem < nivel && !(cx->admin() && JS::v(m["liberado"])))
            return recusa(frase("%s exige %s Nv %s (você: %s).", cultura["name"], prof, nivel, tem));
        // His game may show the bed empty when somebody has just sown it. Even if `tarde` lets him
        // go on, `sem_lugar` below still has to find the place free.
        if (!c.planta.nulo())
            if (const Valor nao = tarde(cx, "fazenda-ocupado", frase("canteiro %s já plantado", c.chave()),
                                        c.planta["t0"].real());
                !nao.nulo())
                return nao;
        if (!RegrasLavoura::alinhado(c.onde.i, c.onde.j))
            return recusa("Plante no bloco 2×2 (toque no \"+\" no meio do bloco).");
        if (const std::string nao = sem_lugar(c, cultura); !nao.empty()) return recusa(nao);
        if (const Valor nao = depressa(cx); !nao.nulo()) return nao;

        const Valor bolsa = ch.lista_em("inventory"), semente = cultura["seed"];
        const double precisa = RegrasLavoura::sementes(cultura);
        // Seeds go last, when place and pace are settled. Needing 4 and holding 3, he is told both
        // numbers; holding none, he is told where to buy.
        if (!RegrasItens::tirar(bolsa, semente.vista(), precisa)) {
            const double ha = RegrasItens::contar(bolsa, semente.vista());
            if (ha <= 0 || precisa <= 1)
                return recusa("Você não tem sementes. Compre com o Mestre de Obras na vila.");
            return recusa(frase("O bloco 2×2 precisa de %d sementes de %s (você tem %d).", precisa,
                                JS::ou(RegrasItens::def(semente.vista())["name"], cultura["name"]), ha));
        }
        const Valor planta = nova(m["crop"]);
        const Valor colheita = colhido(cultura, m["crop"], 1);
        // Asked with the event that the later harvest will report, not with that of the sowing.
        // `vel` is written for a real gain alone, so a plant without it grows at the usual pace.
        const double vel = RegrasMissoes::acelera(ch, "fazenda", colheita);
        if (vel > 1) planta.por("vel", vel), RegrasMissoes::ajudou(ch, colheita);
        // The plant becomes the sower's, also on a farm that is not his; `guardar` then writes
        // into the open `ch`. A public plant lies in nobody's record and has to carry its `dono`
        // itself.
        c.dono = cx->pers_id();
        if (c.publico()) planta.por("dono", c.dono);
        if (const std::string nao = guardar(ch, c, planta); !nao.empty()) return recusa(nao);
        mostrar(cx, c, planta);

        const auto g = RegrasLavoura::crescimento(planta, JS::agora());
        return dic({{"crop", m["crop"]},
                    {"semente", semente},
                    {"sementes", precisa},
                    {"t0", planta["t0"]},
                    {"fases", g.fases},
                    {"faltaMs", g.falta_ms},
                    {"planta", planta},
                    {"evento", dic({{"t", "fazenda"},
                                    {"acao", "plantar"},
                                    {"crop", m["crop"]},
                                    {"arvore", JS::v(cultura["arvore"])}})}});
    });
}

Valor Plantas::regar(const Conexao::Ref& cx, const Valor& m) {
    return lavrar(cx, m, "fazenda:regar", NAO_HA, [&](const Valor& ch, Canteiro& c) -> Valor {
        // The bucket is counted and not taken: one is enough for any number of waterings. If the
        // data names none, none is asked for.
        const Valor balde = dados().obter("farm")["agua"]["balde"];
        if (JS::v(balde) && RegrasItens::contar(ch["inventory"], balde.vista()) < 1)
            return recusa(
                "Você precisa de um Balde de Água para regar (Vendedor da Fazenda ou Mestre de Obras).");
        const double agora = JS::agora();
        // Taken before `regar` changes the plant, so the answer names the phase that was watered,
        // while `faltaMs` is worked out anew from the watered plant.
        const auto antes = RegrasLavoura::crescimento(c.planta, agora);
        if (const std::string nao = RegrasLavoura::regar(c.planta, agora, LimitesDaLavoura::agora().folga_ms);
            !nao.empty())
            return recusa(nao);
        if (const Valor nao = depressa(cx); !nao.nulo()) return nao;
        if (const std::string nao = guardar(ch, c, c.planta); !nao.empty()) return recusa(nao);
        mostrar(cx, c, c.planta);
        return dic({{"crop", c.planta["crop"]},
                    {"fase", antes.fase},
                    {"fases", antes.fases},
                    {"faltaMs", RegrasLavoura::crescimento(c.planta, agora).falta_ms},
                    {"planta", c.planta},
                    {"evento", dic({{"t", "fazenda"}, {"acao", "regar"}, {"crop", c.planta["crop"]}})}});
    });
}

// --- harvest ---

Valor Plantas::colher(const Conexao::Ref& cx, const Valor& m) {
    // The answer is dropped on purpose: whatever stopped `ciclo` is met again by `lavrar`, which
    // refuses in its own words.
    ciclo(cx, m);
    return lavrar(cx, m, "fazenda:colher", NAO_HA, [&](const Valor& ch, Canteiro& c) -> Valor {
        if (!pronta(c)) {
            if (const Valor nao = tarde(cx, "fazenda-cedo", frase("colheu %s antes de crescer", c.chave()),
                                        c.planta["t0"].real());
                !nao.nulo())
                return nao;
            // Reached when the plant is not ripe by the server's count but `tarde` let it pass. It
            // has to count as ripe from here on, or `raio` would skip its draw.
            c.planta.por("readyAt", JS::agora());
        }
        if (const Valor nao = depressa(cx); !nao.nulo()) return nao;
        // A struck tree gives no harvest: the answer just says `raio`, and the tree stays for
        // `pegar_raio`. Mostly this reads what `ciclo` has drawn; for a plant that became ripe
        // just above, it draws now.
        const bool caiu = raio(c);
        const Valor r = caiu                         ? dic({{"raio", true}, {"crop", c.planta["crop"]}})
                        : JS::v(c.cultura["cargas"]) ? colher_frutos(ch, c)
                                                     : colher_tudo(ch, c);
        // Must come before `guardar`: with a full bag, say, the plant stays as it was.
        if (r.tem("erro")) return r;
        if (const std::string nao = guardar(ch, c, c.planta); !nao.empty()) return recusa(nao);
        mostrar(cx, c, c.planta);
        r.por("planta", c.planta);
        return r;
    });
}

// A fruit tree is picked several times before it grows new ones.
Valor Plantas::colher_frutos(const Valor& ch, Canteiro& c) {
    // A tree without `frutos` has not been picked in this growth and counts as full: with a `max`
    // of 5 the first picking leaves 4. The smaller of the two holds a stored count down if the
    // tree's `max` is now lower.
    const double nivel_dela = JS::ou(c.cultura["level"], 1.0), max = RegrasColeta::cargas_de(nivel_dela).max,
                 restavam = std::min(max, c.planta["frutos"]["n"].real(max));
    if (restavam <= 0) return recusa(frase("%s está sem frutos.", c.cultura["name"]));
    const std::string prof = profissao(c.cultura);
    const double chance = RegrasColeta::chance_dobro(RegrasOficios::nivel(ch, prof), "", nivel_dela,
                                                     RegrasCombate::bonus_comida(ch, "coleta")),
                 qtd = RegrasColeta::qtd_golpe(chance, s_.acaso), restam = restavam - 1;
    const Valor item = c.cultura["harvest"], crop = c.planta["crop"];
    // The fruit has to find its place before experience is given and a picking is counted off.
    if (const std::string nao = guardar_ganho(ch, item.vista(), qtd); !nao.empty()) return recusa(nao);
    const Valor r =
        dic({{"crop", crop},
             {"item", item},
             {"qtd", qtd},
             {"frutos", true},
             {"restam", restam},
             {"max", max},
             {"prof", s_.progresso->dar_xp_prof(ch, prof, JS::ou(c.cultura["xpCarga"], XP_FRUTA))},
             {"evento", colhido("colher", crop, item, qtd)}});
    // The last picking starts a new growth instead of storing 0. The new record has no `frutos`,
    // so the tree is full again when it has grown.
    if (restam > 0) {
        c.planta.por("frutos", dic({{"n", restam}}));
    } else {
        c.planta = rebrota(c.planta);
        r.por("rebrota", true);
        r.por("faltaMs", RegrasLavoura::cresce_ms(c.cultura, true));
    }
    return r;
}

Valor Plantas::colher_tudo(const Valor& ch, Canteiro& c) {
    const std::string prof = profissao(c.cultura);
    // `vezes` multiplies crop, seeds and experience alike: with `cada` 3 and `vezes` 4 he gets 12
    // of the crop, the experience of 3 four times over and, if the seed comes back, 4 seeds.
    const double vezes = RegrasLavoura::colheita_mult(c.cultura),
                 cada = RegrasLavoura::qtd_colheita(c.cultura, RegrasOficios::nivel(ch, prof), s_.acaso);
    const Valor item = c.cultura["harvest"], crop = c.planta["crop"];
    if (const std::string nao = guardar_ganho(ch, item.vista(), cada * vezes); !nao.empty())
        return recusa(nao);
    double sementes = 0;
    // Checked after the crop has taken its room. Seeds that do not fit are lost without a word,
    // and the harvest stands.
    if (RegrasLavoura::semente_volta(c.planta, s_.acaso) &&
        RegrasItens::cabe(ch["inventory"], c.cultura["seed"].vista(), vezes)) {
        sementes = vezes;
        RegrasItens::por(ch["inventory"], c.cultura["seed"].vista(), sementes);
    }
    // A null plant makes `guardar` empty the bed. `crop` was read above because the old record is
    // let go here.
    c.planta = JS::v(c.cultura["perene"]) ? rebrota(c.planta) : Valor();
    return dic(
        {{"crop", crop},
         {"item", item},
         {"qtd", cada * vezes},
         {"semente", sementes},
         {"prof", s_.progresso->dar_xp_prof(ch, prof, RegrasLavoura::xp_colheita(c.cultura, cada) * vezes)},
         {"evento", colhido(c.cultura, crop, cada * vezes)}});
}

Valor Plantas::cortar_fruta(const Conexao::Ref& cx, const Valor& m) {
    return lavrar(
        cx, m, "fazenda:cortarFruta", "Não há árvore aqui.", [&](const Valor& ch, Canteiro& c) -> Valor {
            const Valor madeira = c.cultura["madeira"], def = RegrasItens::def(madeira.vista());
            if (!JS::v(c.cultura["cargas"]) || !def.eh_dic()) return recusa("Essa planta não dá madeira.");
            // `frutos` is written when somebody picks, so a tree that has it was ripe in this
            // growth and needs no second look.
            if (!c.planta["frutos"].eh_dic() && !pronta(c))
                return recusa(frase("%s ainda está crescendo.", c.cultura["name"]));
            // On a farm `ir` has settled who may work; public ground has no such check, so felling
            // is kept to who planted.
            if (c.publico() && c.planta["dono"].inteiro() != cx->pers_id())
                return recusa("Só quem plantou pode cortar a árvore pública. Você pode colher os frutos.");
            if (const Valor nao = depressa(cx); !nao.nulo()) return nao;
            const double qtd = entre(c.cultura["madeiraQtd"], 2, 4, s_.acaso);
            if (const std::string nao = guardar_ganho(ch, madeira.vista(), qtd); !nao.empty())
                return recusa(nao);
            // `{}` clears the bed in the store. `c.planta` keeps the old clone, from which the
            // answer still takes the crop.
            if (const std::string nao = guardar(ch, c, {}); !nao.empty()) return recusa(nao);
            mostrar(cx, c, {});
            return dic(
                {{"crop", c.planta["crop"]},
                 {"item", madeira},
                 {"nome", def["name"]},
                 {"qtd", qtd},
                 {"prof", s_.progresso->dar_xp_prof(ch, "lenhador", JS::ou(c.cultura["xpCarga"], XP_FRUTA))},
                 {"evento", colhido("cortar", c.planta["crop"], madeira, qtd)}});
        });
}

Valor Plantas::pedir_arrancar(const Conexao::Ref& cx, const Valor& m) {
    return lavrar(cx, m, "fazenda:arrancar", nullptr, [&](const Valor& ch, Canteiro& c) -> Valor {
        // An empty bed is no error: what he wants is so already, and a repeated request does no
        // harm.
        if (c.planta.nulo()) return dic();
        if (c.publico() && c.planta["dono"].inteiro() != cx->pers_id())
            return recusa("Só quem plantou pode arrancar uma planta pública. Você pode regar e colher.");
        if (const std::string nao = guardar(ch, c, {}); !nao.empty()) return recusa(nao);
        mostrar(cx, c, {});
        return dic();
    });
}

// --- lightning ---

// In a change of its own, also before anybody lays hands on the tree: a refused harvest would forget what was drawn.
Valor Plantas::ciclo(const Conexao::Ref& cx, const Valor& m) {
    Canteiro c;
    if (const Valor nao = ir(cx, m, NAO_HA, c, false); !nao.nulo()) return nao;
    if (!JS::v(c.cultura["arvore"])) return feito({{"raio", false}});
    // `raio` and `pronta` write into `c.planta`, so a clone is needed to see whether anything was
    // drawn. If not, nothing is stored and nobody is told.
    const Valor antes = c.planta.clonar();
    const bool caiu = raio(c);
    if (c.planta != antes) {
        std::string nao;
        // Runs outside `lavrar`, so it needs its own transaction; a text from `guardar` makes it
        // roll back.
        s_.banco.transacao([&] {
            nao = guardar({}, c, c.planta);
            return nao.empty();
        });
        if (!nao.empty()) return recusa(nao);
        mostrar(cx, c, c.planta);
    }
    return feito({{"raio", caiu}, {"crop", c.planta["crop"]}});
}

Valor Plantas::pegar_raio(const Conexao::Ref& cx, const Valor& m) {
    ciclo(cx, m);
    return lavrar(cx, m, "fazenda:raio", "Não há árvore aqui.", [&](const Valor& ch, Canteiro& c) -> Valor {
        const Valor regra = do_raio(), item = regra["item"];
        if (!JS::v(c.cultura["arvore"]) || !JS::v(item)) return recusa("Isso não é uma árvore.");
        if (!raio(c)) return recusa("O raio não caiu nessa árvore.");
        // Beyond the hour's allowance `suspeita` decides, and on null he gets the trunk all the
        // same.
        if (!Seguranca::janela(cx, "raio", LimitesDeColeta::agora().raios_por_hora, HORA_MS))
            if (const Valor nao = s_.seg->suspeita(cx, "raio-rapido", "troncos energizados demais por hora");
                !nao.nulo())
                return nao;
        const double qtd = JS::ou(regra["qtd"], 1.0);
        if (const std::string nao = guardar_ganho(ch, item.vista(), qtd); !nao.empty()) return recusa(nao);
        // The whole tree goes with the trunk, fruit and regrowth included, so one strike pays
        // once.
        if (const std::string nao = guardar(ch, c, {}); !nao.empty()) return recusa(nao);
        mostrar(cx, c, {});
        return dic({{"item", item},
                    {"nome", RegrasItens::def(item.vista())["name"]},
                    {"qtd", qtd},
                    {"prof", s_.progresso->dar_xp_prof(ch, "lenhador", JS::ou(regra["xp"], XP_TRONCO))}});
    });
}

// --- what players' games ask, to show it ---

std::set<std::string> Plantas::quais(const Valor& m) {
    std::set<std::string> r;
    const auto pedidas = m["fazendas"].elementos();
    // Looks at the first 40 names at most, to bound the work of one request, and the set drops
    // repeated ones. `first` must not be asked for more than there are, hence the `min`.
    for (const Valor& fid : pedidas.first(std::min(pedidas.size(), FAZENDAS_POR_VEZ))) r.insert(fid.texto());
    return r;
}

Valor Plantas::ver(const Conexao::Ref&, const Valor& m) {
    const Valor l = lista(), fids = lista();
    for (const std::string& fid : quais(m)) {
        if (s_.fazendas->fazenda(fid).nulo()) continue;
        // Tells which farms were answered. A known farm without plants is listed here with nothing
        // in `l`, so a game can tell it from one that was skipped.
        fids.juntar(fid);
        for (const int64_t quem : lavradores.de(fid)) {
            const Valor plantas = lavradores.srv(quem)["plantas"];
            for (const auto& [chave, planta] : plantas.itens())
                if (chave.starts_with(fid) && chave[fid.size()] == '|') l.juntar(lista({chave, planta}));
        }
    }
    return feito({{"l", l}, {"fids", fids}});
}
