// "Social": friends and the party. Who is there comes first, and each has one thing to press that opens the
// rest.
#include "cliente/jogo/hud/desenhos.h"
#include "cliente/jogo/hud/painel_unidade.h"
#include "cliente/ui/popups.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Builds the social window from fixed sample people. The entry at the bottom draws the tabs and
// then one page for the remembered tab: friends, party, or a picture with a text for the other
// two. Friends and party members go through the same card builder, which returns the card so that
// the page can fill its value side with buttons or bars. Choosing a tab stores its id in Lembrado
// and renders "social" again.
struct Lembrado {
    std::string aba = "amigos";
};

// vida and mana are fractions of the maximum, from 0 to 1. The party page reads them; the friends
// leave them at 0.
struct Pessoa {
    const char *nome, *classe;
    int nivel;
    bool online;
    double vida = 0, mana = 0;
};
// The heading on the friends page states "3/5 online" as plain text, so it has to follow a change
// to this table. The table lives as long as the program, which the Menu handlers rely on: they
// keep references to its entries.
constexpr Pessoa AMIGOS[] = {{"Brás", "warrior", 25, true},
                             {"Lia Remendo", "healer", 23, true},
                             {"Tomé", "arqueiro", 31, true},
                             {"Jurema", "druida", 18, false},
                             {"Candeia", "assassin", 24, false}};
constexpr Pessoa GRUPO[] = {{"Ariana", "mage", 24, true, 0.78, 0.55},
                            {"Brás", "warrior", 25, true, 0.46, 0.8},
                            {"Lia Remendo", "healer", 23, true, 0.92, 0.31}};

void formulario(No& em, const char* nome, const char* dica, const char* texto) {
    auto& linha = em.criar<Linha>(8);
    auto& campo = campo_win(linha, dica);
    campo.nome = nome;
    campo.crescer();
    botao(linha, texto, {});
}

// Fills the figure and text sides and leaves valor empty for the caller. The name goes in before
// the note, and grupo counts on that order when it rewrites the leader's name.
Ficha& pessoa(No& em, const Pessoa& p) {
    auto& f = ficha(em);
    f.figura.criar<Retrato>(PainelUnidade::icone_da_classe(p.classe), 44).por_presenca(p.online);
    rot(f.texto, p.nome, 15, p.online ? TEXTO : APAGADO, 800);
    nota(f.texto, frase("Nv %s · %s · %s", p.nivel, RegrasClasses::cls(p.classe)["name"],
                        p.online ? "online" : "offline"));
    return f;
}

// The menu opens at a corner of the control that was pressed. The entry saying that the person is
// a friend already is given no action, unlike the others.
void menu_de(JanelasHud& janelas, const Pessoa& p, const Controle& onde) {
    const auto nada = [] {};
    janelas.hud.popups->menu(canto_de(onde), p.nome,
                             frase("Nível %s · %s", p.nivel, RegrasClasses::cls(p.classe)["name"]),
                             {{"🔍 Inspecionar", nada},
                              {"💬 Mensagem privada", nada},
                              {"🤝 Trocar itens", nada},
                              {"✓ Já é seu amigo"},
                              {"👥 Convidar para o grupo", nada},
                              {"🚫 Bloquear", nada},
                              {"⚠ Denunciar", nada}});
}

void amigos(JanelasHud& janelas, Coluna& corpo) {
    formulario(corpo, "amigo", "Nome do jogador", "Adicionar amigo");
    h4(corpo, "Pedidos de amizade");
    // The card keeps no reference to this person, so a temporary will do here.
    auto& pedido = pessoa(corpo, {"Zeca Rédea", "berserker", 22, true});
    auto& resposta = pedido.valor.criar<Linha>(6);
    estilo_btn(botao(resposta, "Aceitar", {}, Tom::Principal), 13, 2, 8);
    estilo_btn(botao(resposta, "Recusar", {}), 13, 2, 8);

    h4(corpo, "Amigos (3/5 online)");
    for (const Pessoa& p : AMIGOS) {
        auto& botoes = pessoa(corpo, p).valor.criar<Linha>(6);
        // Someone offline gets neither message nor menu, just the button to remove them.
        if (p.online) {
            estilo_btn(botao(botoes, "💬", {}), 13, 2, 5).por_dica("Mensagem privada");
            auto& b = estilo_btn(botao(botoes, "Menu", {}), 13, 2, 8);
            // p refers into AMIGOS and b is the button that owns this handler, so both are still
            // there when it is pressed.
            b.apertou.ligar([&janelas, &p, &b] { menu_de(janelas, p, b); });
        }
        estilo_btn(botao(botoes, "✕", {}), 13, 2, 5).por_dica("Remover amigo");
    }
}

void grupo(JanelasHud& janelas, Coluna& corpo) {
    formulario(corpo, "convidado", "Nome do jogador (online)", "Convidar para o grupo");
    h4(corpo, "Grupo (3/6)");
    for (const Pessoa& p : GRUPO) {
        auto& f = pessoa(corpo, p);
        // The first entry of GRUPO leads. Comparing addresses works because p is a reference into
        // the table; with a copy the crown would not appear. The cast relies on the first child of
        // texto being the name label made by pessoa.
        if (&p == GRUPO) static_cast<Rotulo&>(*f.texto.filhos().front()).por_texto(frase("👑 %s", p.nome));
        auto& barras = f.valor;
        barras.por_minimo({200, 0});
        // Takes a fraction and turns it into points: a mana of 0.8 with a maximum of 245 is drawn
        // as 196 of 245.
        const auto barra = [&](TonsDeBarra tons, double quanto, double maximo) {
            auto& b = barras.criar<BarraV3>(tons);
            b.definir(quanto * maximo, maximo, frase("%s / %s", fmt(quanto * maximo), fmt(maximo)));
            b.por_minimo({200, 16});
        };
        barra(TonsDeBarra::VIDA, p.vida, 487);
        barra(TonsDeBarra::MANA, p.mana, 245);
    }
    auto& pe = *janelas.aberta("social")->pe;
    rot(pe, "Saque: Aleatório", 13, APAGADO).crescer();
    botao(pe, "Sair do grupo", {}, Tom::Perigo);
}

}  // namespace

void esboco_social(JanelasHud& janelas, Coluna& corpo) {
    // A reference into the window's state, not a copy, so that what the handler below writes is
    // what the next build reads.
    auto& aba = janelas.estado<Lembrado>().aba;
    abas(corpo, {{"amigos", "Amigos (1)"}, {"grupo", "Grupo"}, {"guilda", "Guilda"}, {"perto", "Perto"}}, aba,
         [&janelas, &aba](const std::string& id) {
             aba = id;
             janelas.render("social");
         });
    if (aba == "amigos") return amigos(janelas, corpo);
    if (aba == "grupo") return grupo(janelas, corpo);
    const Textura figura = textura("assets/ui/menu/ICO_MENU_SOCIAL_v02.png");
    if (aba == "perto") {
        vazio(corpo, figura, "Ninguém por perto agora.");
        return;
    }
    // Reached for "guilda" and for a tab id that matched none of the tests above. The returned
    // container takes the button below the text.
    auto& c = vazio(
        corpo, figura,
        "Você não está numa guilda. Peça um convite a um líder, oficial ou veterano — ou funde a sua com o "
        "[b]Mestre da Guilda[/b], dentro do prédio da [b]Guilda[/b] das capitais.");
    botao(
        c, "Mostrar no mapa", [&janelas] { janelas.abrir("map"); }, Tom::Principal)
        .encaixar(Encaixe::Centro, Encaixe::Preenche);
}
