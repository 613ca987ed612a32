// What the game's windows are built from.
#include "cliente/ui/kit.h"

#include "cliente/jogo/habilidades/pecas_de_skills.h"
#include "cliente/jogo/personagem/boneco.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/oficina.h"
#include "cliente/ui/retrato.h"
#include "ferramentas/galeria/galeria.h"

using namespace kit;

namespace {

void textos(Controle& c) {
    h4(c, "Atributos");
    par(c, "Ataque", fmt(1248));
    // fmt_pct gets a fraction, 0.025 and not 2.5, and the plus is put in front by hand.
    par(c, "Crítico", "+" + fmt_pct(0.025), BOM);
    // The name has brackets of its own, like those of the tags, to show what marcado does with
    // such a value. The money goes through esc before colorido puts its colour around it.
    texto_rico(c, marcado("[b]%s[/b] espera por você em %s, com %s.", "Mestre do [Porto]", "Vila Rasa",
                          colorido(OURO, esc(Moeda::fmt(12480)))));
    separador(c);
    nota(c, "Menos quadros por segundo gastam menos bateria.");
    vazio(c, "Nenhuma carta por aqui.");
}

void botoes(Controle& c) {
    auto& marca = rot(c, "Nada foi apertado.", 13, APAGADO);
    // Makes the action of a button. The text is copied into it, since the action lives longer than
    // this call; the label is held by reference and stays in the same card as the buttons.
    const auto dizer = [&marca](std::string t) { return [&marca, t] { marca.por_texto(t); }; };
    auto& linha = c.criar<Fluxo>(8);
    botao(linha, "Equipar", dizer("Equipou."), Tom::Principal);
    botao(linha, "Guardar", dizer("Guardou."), Tom::Segundo);
    botao(linha, "Vender", dizer("Vendeu."));
    botao(linha, "Destruir", dizer("Destruiu."), Tom::Perigo);
    // Without an action and switched off, to show the look of a button that cannot be used.
    botao(linha, "Sem nível", {}).por_ativo(false);
    auto& pequenos = c.criar<BtnsBox>();
    // Here the label repeats the name of the button pressed.
    for (const char* t : {"Convidar", "Sussurrar", "Trocar", "Inspecionar"}) pequenos.botao(t, dizer(t));
    pequenos.botao("Denunciar", dizer("Denunciou."), Tom::Perigo);
    campo_win(c, "Nome do jogador");
}

void fichas(Controle& c) {
    auto& corpo = c.criar<Coluna>(8);
    // A window would store the tab and build itself anew.
    abas(corpo, {{"a", "Ativas"}, {"b", "Disponíveis"}, {"c", "Feitas"}}, "a", [](const std::string&) {});
    // The same card twice, first finished and then under way; one flag picks both the look and the
    // words.
    for (const bool pronta : {true, false}) {
        auto& cartao = cartao_v3(corpo, pronta);
        rot(cartao, pronta ? "Lobos na ponte" : "Couro para o curtume", 14, TEXTO, 800);
        nota(cartao, pronta ? "Volte ao guarda da ponte." : "3 / 8 peles de lobo");
    }
}

void escolhas(Controle& c) {
    c.criar<Marca>("Mostrar FPS", true, [](bool) {});
    c.criar<Marca>("Modo leve", false, [](bool) {});
    // The caption is at least 90 wide, so the controls of the rows begin at the same place as long
    // as no name is wider. The row is returned to take its control, which then grows into the
    // rest.
    const auto linha = [&](const char* nome) -> Linha& {
        auto& l = c.criar<Linha>(12);
        rot(l, nome, 13, APAGADO).por_minimo({90, 0});
        return l;
    };
    linha("Volume geral").criar<Deslizador>(0, 1, 0.05, 0.8).crescer();
    linha("Câmera").criar<Escolha>(std::vector<std::string>{"Perto", "Médio", "Longe"}, 1).crescer();
    auto& barra = linha("Vida").criar<BarraV3>(TonsDeBarra::VIDA);
    // The text is written apart from the numbers, so the two must be changed together: 1248 of
    // 1600 is 78% of the bar.
    barra.definir(1248, 1600, "1.248 / 1.600", 0.12);
    barra.por_minimo({0, 18});
    barra.crescer();
}

void lugares(Controle& c) {
    auto& grade = c.criar<Grade>(5, 4);
    // Fills in what the places have in common and returns the place, so that a single mark can be
    // set on it afterwards.
    const auto por = [&](const char* icone, const char* raridade, const char* canto) -> SlotItem& {
        auto& s = grade.criar<SlotItem>(52);
        s.icone = textura(std::string("assets/ui/") + icone + "_v01.png");
        // Whether the place counts as full follows from the picture. With an empty name the path
        // becomes "assets/ui/_v01.png", and item is false when the texture comes back empty.
        s.item = static_cast<bool>(s.icone);
        s.raridade = raridade;
        s.canto = canto;
        return s;
    };
    // The first seven go through the rarities, one each. Those after them have none and show
    // amounts, marks and kinds of empty place.
    por("UI_ICONE_ESPADA", "Comum", "");
    por("UI_ICONE_ELMO", "Incomum", "+1");
    por("UI_ICONE_PEITORAL", "Raro", "");
    por("UI_ICONE_ESCUDO", "Épico", "+7");
    por("UI_ICONE_ANEL", "Heroico", "");
    por("UI_ICONE_AMULETO", "Lendário", "");
    por("UI_ICONE_BOTAS", "Ancestral", "+12");
    por("UI_ICONE_OURO", "", "1.250");
    por("UI_ICONE_PERGAMINHO", "", "3").escolhido = true;
    por("UI_ICONE_ELMO", "", "").apagado = true;
    // A place to be bought: no icon, a sign in the middle and the price below.
    auto& comprar = por("", "", "");
    comprar.canto_meio = "+", comprar.rodape = "250 ouro";
    por("", "", "").pessoa = true;
    por("", "", "");
}

// One of several, with what belongs to the chosen one.
void fileiras(Controle& c) {
    auto& corpo = c.criar<Coluna>(8);
    for (const bool escolhida : {false, true}) {
        // The row comes back with separate places for picture, words, value and what stands below,
        // and each is filled by itself.
        auto& f = ficha(corpo, escolhida, [] {});
        f.figura.criar<Retrato>(textura("assets/ui/classes/ICO_CLASSE_DRUIDA_v01.png"), 44)
            .por_presenca(escolhida);
        rot(f.texto, escolhida ? "Lia Remendo" : "Jurema", 15, TEXTO, 800);
        nota(f.texto, "Nv 23 · Druida");
        dinheiro(f.valor, escolhida ? 1250 : 80, 14);
        // The chosen row alone gets the choice of how many, so the two rows differ in height.
        if (escolhida) quantidade(f.baixo, "quantos", 3, 12, [](double) {});
    }
    // One aim half way, 18 of 30, and one that is reached, 1 of 1.
    objetivo(corpo, "Colha 30 ervas", 18, 30);
    objetivo(corpo, "Chegue à praça de Zavivu", 1, 1);
    bonus(corpo, "+17,3", "Poder da Habilidade");
    bonus(corpo, "+2,2%", "Acerto Crítico (Raro)", RAR_NOME("Raro"));
    auto& linha = corpo.criar<Linha>(8);
    selo(linha, "NOVO"), selo(linha, "ELITE", PERIGO);
    // The empty piece takes the spare width and pushes the button to the end of the row.
    linha.criar<Espaco>().crescer();
    // The second text asks for another touch, so that giving up does not hang on a single one.
    botao_certeza(linha, "Abandonar", "Toque de novo", [] {});
    vazio(corpo, textura("assets/ui/menu/ICO_MENU_SOCIAL_v02.png"), "Ninguém por perto agora.");
}

// What is made, risked and changed at counters.
void oficina(Controle& c) {
    auto& linha = c.criar<Linha>(12, Alinhar::Centro);
    // Returns the Vitrine, so that each can be put in another state: waiting with its chance,
    // after a success and after a failure.
    const auto por = [&](const char* icone, Cor luz) -> Vitrine& {
        return linha.criar<Vitrine>(textura(std::string("assets/ui/UI_ICONE_") + icone + "_v01.png"), luz,
                                    84);
    };
    auto& escudo = por("ESCUDO", METAL);
    escudo.chance = 0.65, escudo.placa = "+6";
    por("ANEL", RAR("Épico")).tocar(Vitrine::Momento::Feito, 0.8);
    por("ESPADA", METAL).tocar(Vitrine::Momento::Falhou, 1);
    espaco(c, 4);
    filtros(c, {{"a", "Todos"}, {"b", "Vida"}, {"c", "Ataque"}}, "b", [](const std::string&) {});
    // The last function is asked about a number and answers whether it may be chosen: 13 to 33
    // pass and 40 does not.
    regua(
        c, {13, 20, 26, 33, 40}, 26, [](double) {}, [](double n) { return n < 40; });
    // The pairs 24 with 12 and 2 with 6 lie on opposite sides of enough, so both looks are seen.
    ingrediente(c, "ITM_BARRA_N20_v01", 24, 12);
    ingrediente(c, "ITM_TABUA_N20_v01", 2, 6);
    desfecho(c, marcado("✔ Deu certo! Agora está em [b]+%s[/b].", 7), Desfecho::Bom);
}

// The action bar: places for the mouse, and round ones for the thumb.
void acoes(Controle& c) {
    // The same four states are built for both shapes, so that they can be compared one above the
    // other.
    for (const bool redondo : {false, true}) {
        auto& linha = c.criar<Linha>(redondo ? 14 : 4, Alinhar::Centro);
        for (int i = 0; i < 4; ++i) {
            auto& s = linha.criar<SlotV3>(redondo);
            s.por_minimo({52, 52});
            s.icone = textura(i == 0 ? "assets/ui/UI_ICONE_ESPADA_v01.png"
                                     : "assets/ui/menu/ICO_MENU_SKILLS_v02.png");
            // Each place shows one thing: the first the attack, the second being ready, the third
            // a recharge and the fourth an amount.
            s.ataque = i == 0, s.pronta = i == 1;
            // The keys are 1 to 4, counted from the index, and the round places go without them.
            if (!redondo) s.tecla = std::to_string(i + 1);
            // The share of the recharge and the text of the wait are set apart; nothing here
            // reckons one from the other.
            if (i == 2) s.recarga = 0.6, s.espera = "4";
            if (i == 3) s.quantos = "12";
        }
    }
}

void heroi(Controle& c) {
    auto& linha = c.criar<Linha>(12);
    linha.criar<Boneco>("CHR_HEROI_INI_MAGO_v01");
    auto& lado = linha.criar<Coluna>(12, Alinhar::Centro);
    lado.criar<Emblema>();
    auto& bolotas = lado.criar<Linha>(6);
    for (int i = 0; i < 3; ++i) {
        auto& b = bolotas.criar<Bolota>(44);
        // The first is lit, the second dimmed although it has an icon, and the third has a plus
        // instead of a picture.
        b.ligada = i == 0;
        if (i < 2) b.icone = textura("assets/ui/menu/ICO_MENU_SKILLS_v02.png");
        b.apagada = i == 1;
        if (i == 2) b.texto = "+";
    }
    auto& cristais = lado.criar<Linha>(4);
    for (int i = 0; i < 4; ++i) {
        auto& x = cristais.criar<Cristal>();
        // The second is the chosen one, and the last two replace the usual pair of colours by a
        // light and a dark red.
        x.escolhido = i == 1;
        if (i > 1) x.claro = "#ff9a8b", x.escuro = "#8a2340";
    }
}

}  // namespace

std::vector<Cartao> cartoes_do_kit() {
    return {{"Janelas: textos", 1, textos},
            {"Janelas: botões", 1, botoes},
            {"Janelas: abas e fichas", 1, fichas},
            {"Janelas: listas e objetivos", 1, fileiras},
            {"Janelas: escolher e medir", 1, escolhas},
            {"Janelas: oficina", 1, oficina},
            {"HUD: barra de ações", 1, acoes},
            {"Janelas: lugares de itens", 1, lugares},
            {"Janelas: herói e skills", 1, heroi}};
}
