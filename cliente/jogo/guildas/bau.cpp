// The guild's chest: everybody puts in, and who may takes out. The log below says who did.
#include "cliente/jogo/guildas/janela_guilda.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/social/social_hud.h"
#include "comum/duracao.h"
#include "comum/js.h"

using namespace kit;

// AbaNpc is a function type, so these lines declare functions. aba_bau is defined at the end and
// has to keep that signature.
AbaNpc aba_bau;
AbaNpc bau_da_casa;

namespace {
constexpr double SLOT_PX = 40;
constexpr int COLUNAS = 10, NO_DEDO = 8;
}  // namespace

// Serves both chests of the guild. da_fazenda picks the slots, the log and the word sent to the
// server, and these three must agree, or a press would act on the other chest.
void bau_da_guilda(JanelasHud& janelas, Coluna& em, bool da_fazenda) {
    const Valor& g = janelas.hud.social->guilda();
    if (g.nulo()) {
        vazio(em,
              "O baú da guilda é dos membros de uma guilda. Funde uma guilda com o Mestre da Guilda (ao lado "
              "do prédio da Guilda nas capitais) ou aceite um convite.");
        return;
    }
    const Valor &lugares = g[da_fazenda ? "bauFaz" : "bau"], &diario = g[da_fazenda ? "bauFazLog" : "bauLog"];
    const char* onde = da_fazenda ? "fazenda" : "cidade";
    const int colunas = janelas.hud.toque ? NO_DEDO : COLUNAS;
    const double tam = janelas.hud.toque ? SLOT_NO_DEDO : SLOT_PX;
    // Empty slots are null entries in the list, so its length is the capacity and the others are
    // what lies in it.
    size_t cheios = 0;
    for (const Valor& l : lugares.elementos()) cheios += !l.nulo();
    // Side by side where there is room: what lies in it, and what the hero carries.
    auto& metades = grade_auto(em, colunas * (tam + 4), 20);
    auto &no_bau = metades.criar<Coluna>(8), &na_bolsa = metades.criar<Coluna>(8);
    h4(no_bau, frase("Baú da guilda%s (%d/%d)%s", da_fazenda ? " (fazenda)" : "", Valor(cheios),
                     Valor(lugares.tamanho()),
                     JS::v(g["permissoes"]["retirar"]) ? " — toque para retirar"
                                                       : " — só retira quem o líder escolher"));
    auto& grade = no_bau.criar<Fluxo>(4);
    for (size_t j = 0; j < lugares.tamanho(); ++j) {
        const Valor it = lugares[j];
        auto& s = slot_item(grade, it, tam);
        // An empty slot is drawn but answers no press. It still uses up its index, because j tells
        // the server which slot is meant.
        if (it.nulo()) continue;
        // The handler may hold s by reference as it belongs to that very slot, while the item is
        // kept as a value of its own.
        s.detalhes.ligar(
            [&janelas, &s, it] { cartao_item(janelas, it["id"].texto(), it["meta"], canto_de(s)); });
        s.apertou.ligar([&janelas, dados = dic({{"j", j}, {"onde", onde}})] {
            pedir_na_guilda(janelas, "guilda:bauRetirar", dados);
        });
    }
    h4(na_bolsa, JS::v(g["permissoes"]["guardar"]) ? "Mochila — toque para guardar" : "Mochila");
    grade_de_itens(
        na_bolsa, janelas,
        {.apertou =
             [&janelas, onde](int slot) {
                 pedir_na_guilda(janelas, "guilda:bauGuardar", dic({{"slot", slot}, {"onde", onde}}));
             },
         .tam = SLOT_PX});
    for (const Valor& l : diario.elementos())
        nota(em, frase("%s · %s %s %s ×%s", duracao::data(l["quando"].real()), l["persNome"], l["acao"],
                       nome_do_item(l["itemId"].vista()), l["qtd"]));
}

void aba_bau(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    const std::string_view chave = b.ficha["bauKey"].vista();
    // Both guild chests share the prefix, and the full name tells the farm's from the city's. Any
    // other key opens the chest of the house.
    if (chave.starts_with("guildChest")) return bau_da_guilda(janelas, corpo, chave == "guildChestFazenda");
    bau_da_casa(janelas, corpo, b);
}
