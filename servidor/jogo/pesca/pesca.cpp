/*
 * Takes a fish from the cast to the bag. lancar checks rod, spot, distance and pace, draws the
 * fish and hangs it on the connection's Linha; fisgar checks the timing and lets pagar store the
 * fish and give the XP; perder only empties the line. Besides Linha, the connection keeps Sorte,
 * the numbers of the draw, which survive a lost fish, and Ritmo, the pace of the landings. A call
 * of suspeita stops the request only when it returns something that is not null.
 */
#include "servidor/jogo/pesca/pesca.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/jogo/coleta/coleta_servidor.h"
#include "servidor/jogo/coleta/ganho.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/pesca/spots_servidor.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

namespace {

constexpr double FOLGA_TILES = 6, BEIRA_TILES = 3, VALIDADE_MS = 120000, POR_MINUTO = 40;
constexpr size_t SORTEIOS = 5;  // four of `roll_fish`, and when it bites
constexpr double MORDE_MS = 2200, MORDE_ATE_MS = 7200;
// Few land a fish sooner after its bite. Luck with some is no offence, luck with all is.
constexpr double LUTA_MS = 2200, SORTE_MS = 4000;
constexpr double POR_PESSOA = 1;

constexpr const char* SO_UM =
    "Peixe de alto mar: só 1 por vez na mochila. O resto vai para os espaços do barco (só o Bote e o Barco "
    "de Pesca guardam peixe). Guarde o peixe no barco (mochila → peixe → Guardar no barco) ou venda no cais.";
constexpr const char* SEM_ESPACO =
    "Peixe de alto mar: sem espaço. Só 1 na mochila e o barco está sem vaga (só o Bote e o Barco de Pesca "
    "guardam peixe). Venda ou guarde antes de pescar de novo.";

// A share of 0 bites after 2200 ms, one of 0.5 after 4700.
double morde_em(double sorte) { return JS::round(MORDE_MS + sorte * (MORDE_ATE_MS - MORDE_MS)); }

Valor regras() { return dados().obter("servidor")["coleta"]; }

// A bag holds one of all that is carried in the arms: fish of the sea and packages of trade.
bool carregado(const Valor& ch) {
    const double max = JS::ou(dados().obter("fishing")["personal"], POR_PESSOA);
    // Counts entries of the bag, not their quantities.
    const auto n = std::ranges::count_if(ch["inventory"].elementos(), RegrasItens::nos_bracos);
    return static_cast<double>(n) >= max;
}

}  // namespace

bool Pesca::embarcado(const Conexao::Ref& cx) {
    const auto& pos = cx->estado<Presenca>().pos;
    return pos && (!pos->barco.nulo() || !pos->bordo.empty());
}

bool Pesca::cabe_a_bordo(const Conexao::Ref& cx, const Valor& ch) const {
    constexpr const char* PORAO = "boatFish";
    // The hold must have room and also be within reach, because pagar puts the fish straight into
    // it.
    return embarcado(cx) && RegrasItens::vagas_de_carga(ch, PORAO) > 0 && poroes::alcanca(cx, PORAO, *s_.mapa);
}

// --- the cast ---

std::string Pesca::pode(const Conexao::Ref& cx, const Valor& spot) const {
    // An empty text means he may cast; otherwise it is the reason shown to the player. The first
    // failing check decides which reason he reads.
    const Valor& ch = cx->ch;
    const std::string vara = ch["equipment"]["vara"].texto();
    const Valor def = RegrasItens::def(vara);
    if (!def.eh_dic()) return "Equipe uma vara de pesca.";
    const double nivel = RegrasOficios::nivel(ch, "pesca"), pede_vara = JS::ou(def["minPesca"], 1.0),
                 pede = JS::ou(spot["minFishing"], 1.0);
    if (nivel < pede_vara) return frase("%s exige Pesca Nv %s (você tem %s).", def["name"], pede_vara, nivel);
    if (!spot.eh_dic()) return "Ponto de pesca desconhecido.";

    const bool mar = spot["env"].vista() == "Mar";
    if (mar && !embarcado(cx) && !modo_teste().so_mede(cx->admin()))
        return "No mar só se pesca de barco. A pé, pesque nos lagos e rios.";
    if (const std::string nao = RegrasColeta::ferr_falta(vara, pede); !nao.empty()) return nao;
    if (nivel < pede) return frase("Este spot pede Pesca nível %s (você tem %s).", pede, nivel);
    if (!s_.spots->aberto(spot["id"].texto()) && !modo_teste().so_mede(cx->admin()))
        return "Este cardume está fechado (no mar use a Ração para Peixe) ou foi embora.";
    const bool cabe_no_barco = cabe_a_bordo(cx, ch),
               cozinha = !mar && RegrasPesca::da_comida(spot);
    // Full arms alone do not forbid the cast: the boat may take the fish, or the spot, away from
    // the sea, may give food. What was really caught is judged again in pagar.
    return carregado(ch) && !cabe_no_barco && !cozinha ? SO_UM : "";
}

Valor Pesca::lancar(const Conexao::Ref& cx, const Valor& m) {
    const Valor spot = RegrasPesca::spot(m["spot"].vista());
    if (const std::string nao = pode(cx, spot); !nao.empty()) return recusa(nao);

    // The school may have moved on while the player's game still showed it where it was.
    const double tile = JS::ou(dados().obter("game")["tileSize"], TILE),
                 px = (RegrasPesca::raio(spot) + BEIRA_TILES +
                       JS::ou(regras()["pesca"]["folgaTiles"], FOLGA_TILES)) *
                      tile;
    // One place of the spot within range is enough. Places are in tiles and px in pixels: with a
    // radius of 2 and the default slack he may stand 2 + 3 + 6 = 11 tiles away.
    if (std::ranges::none_of(RegrasPesca::lugares_spot(spot), [&](const Valor& l) {
            return MundoServidor::perto_de(cx, Posicao::MUNDO, l[0].real() * tile, l[1].real() * tile, px);
        }))
        if (const Valor nao = s_.seg->suspeita(cx, "pesca-longe", frase("longe do ponto %s", spot["id"]));
            !nao.nulo())
            return nao;
    // Counts the casts, not the catches, so casting and giving up over and over uses up the minute
    // as well.
    if (!Seguranca::janela(cx, "pesca", static_cast<size_t>(JS::ou(regras()["porMinuto"], POR_MINUTO)),
                           MINUTO_MS))
        if (const Valor nao = s_.seg->suspeita(cx, "pesca-rapida", "pescarias demais por minuto");
            !nao.nulo())
            return nao;

    const auto peixe = sortear(cx, spot);
    if (!peixe.especie.eh_dic()) return recusa("Nada morde aqui com o seu nível de Pesca.");
    // Must follow sortear, which makes sure that the numbers are there; the last of them decides
    // the bite.
    const double morde = morde_em(cx->estado<Sorte>().numeros.back());
    // A new cast replaces whatever still hung on the line, and its time starts anew.
    cx->estado<Linha>() = {spot["id"].texto(), peixe, JS::agora(), morde};
    return feito({{"peixe", peixe.especie["id"]},
                  {"kg", peixe.kg},
                  {"lv", peixe.nivel},
                  {"value", peixe.valor},
                  {"morde", morde}});
}

RegrasPesca::Peixe Pesca::sortear(const Conexao::Ref& cx, const Valor& spot) {
    Sorte& sorte = cx->estado<Sorte>();
    // The empty test comes first because back() needs an element. The numbers hold for bite plus
    // fight, counted from when they were drawn and not from the latest cast: with a last share of
    // 0.5 that is 4700 + 2200 = 6900 ms.
    if (sorte.numeros.empty() || JS::agora() - sorte.t >= morde_em(sorte.numeros.back()) + LUTA_MS) {
        sorte = {std::vector<double>(SORTEIOS), JS::agora()};
        std::ranges::generate(sorte.numeros, [this] { return s_.acaso(); });
    }
    // Spot and level are taken afresh, so the same numbers may mean another fish at another spot.
    Acaso dele(sorte.numeros);
    return RegrasPesca::roll_fish(spot, RegrasOficios::nivel(cx->ch, "pesca"), dele);
}

// --- the catch ---

Valor Pesca::fisgar(const Conexao::Ref& cx, const Valor&) {
    const Linha& linha = cx->estado<Linha>();
    if (linha.spot.empty()) return recusa("Nenhum peixe na linha.");
    const double passou = JS::agora() - linha.t;
    const Valor r = regras()["pesca"];
    if (passou > JS::ou(r["validadeMs"], VALIDADE_MS)) {
        // `linha` refers to the state dropped here and must not be read afterwards.
        cx->largar_estado<Linha>();
        return recusa("O peixe escapou (tempo demais).");
    }
    // Using a skill or gathering after the cast does not fit with holding the rod.
    if (std::max(HabilidadesServidor::usou_em(cx), ColetaServidor::trabalhou_em(cx)) > linha.t)
        if (const Valor nao = s_.seg->suspeita(cx, "pesca-maos", "fez outra coisa com a linha na água");
            !nao.nulo())
            return nao;
    // Counted from the last landing and not from this cast. With ult at 10000 and a bite of 4700
    // the fish is due at 16900, and accepted without suspicion from 12900 on.
    const double pronto = cx->estado<Ritmo>().ult + linha.morde + LUTA_MS;
    if (passou < linha.morde || JS::agora() < pronto - SORTE_MS)
        if (const Valor nao =
                s_.seg->suspeita(cx, "pesca-rapida", frase("fisgou em %s ms", JS::round(passou)));
            !nao.nulo())
            return nao;
    return s_.progresso->fazer(cx, "pesca:fisgar", [&](const Valor& ch) { return pagar(cx, ch); });
}

Valor Pesca::pagar(const Conexao::Ref& cx, const Valor& ch) {
    // A copy, since the line is dropped at the end while these values are still needed.
    const Linha linha = cx->estado<Linha>();
    const RegrasPesca::Peixe& peixe = linha.peixe;
    const Valor& e = peixe.especie;
    const Valor r =
        dic({{"item", e["itemId"]}, {"nome", e["name"]}, {"raridade", e["rarity"]}, {"onde", "inv"}});
    const bool material = JS::v(e["material"]);
    // Materials go the way of gathered goods: no weight, no value, and the limit for what is
    // carried in the arms does not apply.
    if (material) {
        if (const std::string nao = guardar_ganho(ch, e["itemId"].vista(), 1); !nao.empty())
            return recusa(nao);
        r.por("material", true);
    } else {
        const std::string_view item = e["itemId"].vista();
        if (!RegrasItens::def(item).eh_dic()) return recusa("Item desconhecido.");
        const Valor meta = dic({{"kg", peixe.kg}, {"value", peixe.valor}, {"spot", linha.spot}});
        // The bag comes first and needs both free arms and room; the hold is only the second
        // choice.
        if (!carregado(ch) && RegrasItens::cabe(ch.lista_em("inventory"), item, 1, meta)) {
            RegrasItens::por(ch["inventory"], item, 1, meta);
        } else {
            // Asked again because bag and boat may have changed since the cast, and because a spot
            // that gives food lets him cast with full arms.
            if (!cabe_a_bordo(cx, ch)) return recusa(SEM_ESPACO);
            ch.lista_em("boatFish").juntar(dic({{"id", item}, {"qty", 1}, {"meta", meta}}));
            r.por("onde", "porao");
        }
        r.por("kg", peixe.kg), r.por("value", peixe.valor);
    }
    // Reached only once the fish has its place, so a refused catch gives neither XP nor event.
    r.por("prof", s_.progresso->dar_xp_prof(ch, "pesca", RegrasPesca::xp_pesca(e["rarity"].vista())));
    r.por("evento", dic({{"t", "pescar"},
                         {"item", e["itemId"]},
                         {"raridade", e["rarity"]},
                         {"kg", material ? 0 : peixe.kg}}));
    // Line and luck are dropped here and not before, so a refusal above leaves the fish on the
    // line and he can try again after making room.
    s_.banco.depois_de_gravar([cx, dura = linha.morde + LUTA_MS] {
        double& ult = cx->estado<Ritmo>().ult;
        // The pace moves on by the full duration even after a quick landing, so being early uses
        // up the slack. With ult at 10000 and 6900 ms for the fish, landing at 15000 sets ult to
        // 16900; 1900 of the 4000 ms are spent. Whoever is slower starts again from now and saves
        // up nothing.
        ult = std::max(ult + dura, JS::agora());
        cx->largar_estado<Linha>(), cx->largar_estado<Sorte>();
    });
    return r;
}

Valor Pesca::perder(const Conexao::Ref& cx, const Valor&) {
    // Sorte and Ritmo stay, so throwing back a poor fish brings no new draw.
    cx->largar_estado<Linha>();
    return feito();
}
