// "Configurações": how the game sounds, looks and is steered. Every control acts at once and is kept by
// ConfigJogo. From here one also leaves the world.
#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/base/fontes.h"
#include "cliente/entrada/sessoes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/cores_vivas.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr double DESPEDIDA_S = 2.5;  // to read that the hero stays behind

// --- rows ---

// Name and control share the row, so that all controls begin below each other. These fit the narrowest phone with the
// largest interface.
constexpr double DO_NOME = 120, DO_CONTROLE = 145, DO_NUMERO = 48;

// Returns the inner row, into which the caller puts the control. Both halves grow, but never below
// 120 and 145, so a row needs 265 plus the gap between them.
Linha& linha_cfg(No& em, std::string rotulo) {
    auto& linha = em.criar<Linha>(12);
    auto& r = rot(linha, std::move(rotulo), 13, TEXTO, 600);
    r.quebrar(), r.crescer();
    r.por_minimo({DO_NOME, 0});
    auto& controle = linha.criar<Linha>(12);
    controle.por_minimo({DO_CONTROLE, 0});
    controle.crescer();
    return controle;
}

// A setting between two bounds. The slider shows it times `vezes`, and its number beside it.
struct Faixa {
    // Bounds and step are in the slider's units, while `padrao` is in those of the stored setting.
    // The chat width is kept as 1.3 and shown, times 100, as 130 between 60 and 200.
    double de, ate, passo, padrao, vezes = 1;
    const char* numero = "%s%%";  // of the share in percent
};

void deslizar(No& em, std::string rotulo, const char* chave, const Faixa& f, std::function<void()> ao = {},
              bool ao_soltar = false) {
    auto& linha = linha_cfg(em, std::move(rotulo));
    const double valor = JS::ou(config().get_(chave, f.padrao), 0.0);
    auto& d = linha.criar<Deslizador>(f.de, f.ate, f.passo, valor * f.vezes);
    d.por_minimo({0, 20});
    d.crescer();
    d.encaixar(Encaixe::Preenche, Encaixe::Centro);
    auto& n = rot(linha, "", 13, OURO, 800);
    n.por_minimo({DO_NUMERO, 0});
    n.alinhar(Alinhar::Fim);
    // A range that ends at 3 or less is taken for a share and written in percent: 0.8 reads "80%".
    // A wider one, such as 60 to 200, is written as it is.
    const double por_cento = f.ate <= 3 ? 100 : 1;
    const auto escrever = [&n, por_cento, numero = f.numero](double v) {
        n.por_texto(preencher(numero, {fmt(v * por_cento)}));
    };
    escrever(valor * f.vezes);
    // Divides by the factor that was applied on the way in: 150 on the slider is stored as 1.5.
    // The label is held by reference and lives in the same row as the slider.
    d.mudou.ligar([escrever, chave, vezes = f.vezes](double v) {
        escrever(v);
        config().mudar(chave, v / vezes);
    });
    // `ao_soltar` delays only `ao`. The number and the stored setting follow the finger all the
    // same.
    if (!ao) return;
    (ao_soltar ? d.soltou : d.mudou).ligar([ao = std::move(ao)](double) { ao(); });
}

void marcar(No& em, std::string rotulo, const char* chave, std::function<void(bool)> ao) {
    em.criar<Marca>(std::move(rotulo), JS::v(config().s[chave]), [chave, ao = std::move(ao)](bool sim) {
        // Stored before `ao` runs, since aplicar takes no argument and can only work from what
        // config() holds.
        config().mudar(chave, sim);
        ao(sim);
    });
}

struct Opcao {
    std::string valor, texto;
};

void escolher(No& em, std::string rotulo, const char* chave, const std::vector<Opcao>& opcoes,
              std::string_view atual, std::function<void(const std::string&)> ao) {
    // The control gets the texts and answers with an index; the handler turns it back into the id
    // to store. It copies the options because callers pass a list that is gone after the call.
    std::vector<std::string> textos;
    for (const Opcao& o : opcoes) textos.push_back(o.texto);
    const auto qual = std::ranges::find(opcoes, atual, &Opcao::valor) - opcoes.begin();
    linha_cfg(em, std::move(rotulo))
        .criar<Escolha>(std::move(textos), static_cast<int>(qual),
                        [chave, opcoes, ao = std::move(ao)](int i) {
                            const std::string valor = opcoes[static_cast<size_t>(i)].valor;
                            config().mudar(chave, valor);
                            ao(valor);
                        })
        .crescer();
}

void aplicar() { config().aplicar(); }

// The ids of a table's entries, with the names that are known for some of them.
std::vector<Opcao> opcoes_de(const Valor& tabela, const std::vector<Opcao>& nomes) {
    // Keeps the table's order. An entry added there appears at once, under its id until a name is
    // given for it.
    std::vector<Opcao> opcoes;
    for (const auto& [id, v] : tabela.itens()) {
        const auto nome = std::ranges::find(nomes, id, &Opcao::valor);
        opcoes.push_back({std::string(id), nome == nomes.end() ? std::string(id) : nome->texto});
    }
    return opcoes;
}

// --- sounds to listen to ---

struct GrupoDeSom {
    std::string id, titulo;
};
// The order here is the order on screen. A group in the sound table that is not listed comes after
// these, under its own id.
const GrupoDeSom GRUPOS_SOM[] = {
    {"interface", "Interface"},
    {"itens", "Itens e dinheiro"},
    {"movimento", "Movimento"},
    {"combate", "Combate"},
    {"avisos", "Avisos e conquistas"},
    {"trabalho", "Coleta, fazenda, pesca e criação"},
    {"monstros", "Vozes dos monstros"},
    {"clima", "Clima"},
    {"fazenda", "Fazenda"},
    {"pesca", "Pesca"},
    {"oficios", "Ofícios"},
    {"navegacao", "Mar e navios"},
    {"passos", "Passos"},
    {"mundo", "Mundo"},
};

// The handler makes its own string of the id, as it runs long after the view was passed in.
template <class F>
void um_som(BtnsBox& em, std::string nome, std::string_view id, const Valor& som, F tocar) {
    em.botao(std::move(nome), [tocar, id = std::string(id)] {
          tocar(id);
      }).por_dica(frase("%s — %s", id, som["onde"]));
}

void montar_teste_de_som(No& em) {
    const Valor audio = dados().obter("audio"), sons = audio["sons"];
    std::vector<GrupoDeSom> grupos(std::begin(GRUPOS_SOM), std::end(GRUPOS_SOM));
    // Adds each unlisted group once: after the first of its sounds it is found in `grupos` like
    // the others.
    for (const auto& [id, s] : sons.itens())
        if (const std::string g = s["grupo"].texto();
            std::ranges::find(grupos, g, &GrupoDeSom::id) == grupos.end())
            grupos.push_back({g, g});
    for (const GrupoDeSom& g : grupos) {
        // Heading and box are made at the first sound that belongs to the group, so a group
        // without sounds leaves no empty title.
        BtnsBox* botoes = nullptr;
        for (const auto& [id, s] : sons.itens()) {
            if (s["grupo"].vista() != g.id) continue;
            if (!botoes) h4(em, g.titulo), botoes = &em.criar<BtnsBox>();
            um_som(*botoes, JS::ou(s["nome"], id), id, s,
                   [](const std::string& qual) { som().efeito(qual); });
        }
    }
    h4(em, "Músicas (toque para ouvir)");
    auto& musicas = em.criar<BtnsBox>();
    for (const auto& [id, m] : audio["musicas"].itens())
        um_som(musicas, "♪ " + JS::ou(m["nome"], id), id, m,
               [](const std::string& qual) { som().tocar_previa(qual); });
    musicas.botao("■ Voltar à música do lugar", [] { som().retoma(); });
}

void teste_de_som(No& em) {
    auto& abre = botao(em, "▸ Ouvir os sons do jogo", {});
    auto& caixa = em.criar<Coluna>(8);
    caixa.mostrar(false);
    abre.apertou.ligar([&abre, &caixa] {
        // Filled at the first opening and only shown or hidden after that. The music heading is
        // added whatever the tables hold, so the box is never empty once filled.
        if (caixa.filhos().empty()) montar_teste_de_som(caixa);
        caixa.mostrar(!caixa.mostrado());
        abre.por_texto((caixa.mostrado() ? "▾ " : "▸ ") + std::string("Ouvir os sons do jogo"));
    });
}

// --- sections ---

void controle(JanelasHud& janelas, No& em) {
    h4(em, "Controle");
    texto_rico(
        em, marcado("Este aparelho: [b]%s[/b]", janelas.hud.toque ? "👆 Toque · Celular" : "⌨ Teclado · PC"),
        13);
    // Read while the window is drawn, and only for the second line of the button; the window for
    // the controller opens either way.
    const bool ligado = !palco().pads().empty();
    botao(em,
          frase("🎮 Configuração do controle\n%s",
                ligado ? "controle conectado" : "GameSir, Xbox, PlayStation…"),
          [&janelas] { janelas.abrir("controlePad"); })
        .por_minimo({0, 60});
    if (janelas.hud.toque)
        deslizar(em, "Aumentar o joystick de andar", "joyTam",
                 {.de = 0, .ate = 100, .passo = 1, .padrao = 0, .numero = "+%s%%"}, aplicar);
}

void audio(No& em) {
    h4(em, "Áudio");
    // The four volumes differ in key and starting value alone. Each runs from 0 to 1 in steps of
    // 0.05, and volumes() is called as the slider moves, so a change is heard while dragging.
    const auto volume = [&](const char* rotulo, const char* chave, double padrao) {
        deslizar(em, rotulo, chave, {.de = 0, .ate = 1, .passo = 0.05, .padrao = padrao},
                 [] { som().volumes(); });
    };
    volume("Volume geral", "master", 0.8);
    volume("Som ambiente", "ambient", 0.6);
    volume("Efeitos", "sfx", 0.8);
    volume("Música", "music", 0.5);
    teste_de_som(em);
    nota(em,
         "Todos os sons são livres (CC0 / domínio público).");
}

void tela(JanelasHud& janelas, No& em) {
    Hud& hud = janelas.hud;
    const Valor game = dados().obter("game");
    h4(em, "Tela");
    // The chat's size can be set only without touch. Both sliders store a factor, not the
    // percentage they show.
    if (!hud.toque) {
        deslizar(em, "Largura do chat", "chatW",
                 {.de = 60, .ate = 200, .passo = 10, .padrao = 1.3, .vezes = 100}, aplicar);
        deslizar(em, "Altura do chat", "chatH",
                 {.de = 50, .ate = 300, .passo = 10, .padrao = 1.4, .vezes = 100}, aplicar);
    }
    // The current choice comes from Fontes and not from the setting, so the control shows the font
    // in use.
    escolher(em, "Fonte do texto", "fonte", {{"legivel", "Legível"}, {"pixel", "Pixel"}},
             Fontes::legivel() ? "legivel" : "pixel", [&hud](const std::string&) {
                 aplicar();
                 hud.jogo.dizer("Fonte do texto trocada.");
             });
    const std::string padrao = CameraJogo::cfg()["padrao"].texto("medio");
    // A camera that exists knows its level best. Without one the stored level counts, then the
    // table's default, then "medio".
    escolher(
        em, "Zoom da câmera", "zoomNivel",
        opcoes_de(CameraJogo::cfg()["niveis"], {{"perto", "Perto"}, {"medio", "Médio"}, {"longe", "Longe"}}),
        hud.jogo.camera ? hud.jogo.camera->nivel() : config().get_("zoomNivel", padrao).texto(),
        [&hud](const std::string& nivel) {
            // An existing camera is switched directly; without one the choice is just stored,
            // which `escolher` has done before calling this.
            if (hud.jogo.camera) hud.jogo.camera->trocar(nivel);
            aplicar();
        });

    const Valor cores = game["colorFilter"];
    // The strength starts at the table's intensity, or at 1 when it has none.
    deslizar(em, "Cores vivas (teste)", "colorFx",
             {.de = 0, .ate = 1, .passo = 0.05, .padrao = cores["intensity"].real(1)}, aplicar);
    // Three steps to the current tone: the stored one, the table's default, then "viva".
    escolher(em, "Tom das cores vivas", "colorPreset",
             opcoes_de(CoresVivas::presets(), {{"suave", "Suave"}, {"viva", "Viva"}, {"forte", "Bem forte"}}),
             config().get_("colorPreset", JS::ou(cores["default"], "viva")).texto(),
             [](const std::string&) { aplicar(); });
    nota(em,
         "O filtro de cores fica por cima de tudo o que aparece no mapa; em 0% ele desliga. \"Mostrar FPS\" "
         "ajuda a comparar com ele ligado e desligado no celular.");

    marcar(em, "Modo leve (celular fraco)", "modoLeve", [&hud](bool sim) {
        aplicar();
        hud.jogo.dizer(frase("Modo leve %s: feche e abra o jogo de novo para valer por completo.",
                             sim ? "ligado" : "desligado"));
    });
    nota(em,
         "Menos quadros por segundo, desenho com menos pixels e sem chuva e neve: o jogo trava menos em "
         "aparelho fraco. Vale ao abrir o jogo de novo.");
    marcar(em, "Mostrar FPS", "showFps", [](bool) { aplicar(); });
    // Under a finger the window grows with the interface: it waits until the finger lifts.
    const Valor escala = game["escalaHud"];
    // 1 is the normal size and reads "100%". Bounds and step come from the game table; a missing
    // one, or a zero, gives way to the number beside it.
    deslizar(em, "Tamanho da interface", "uiScale",
             {.de = JS::ou(escala["min"], 0.7),
              .ate = JS::ou(escala["max"], 1.4),
              .passo = JS::ou(escala["passo"], 0.05),
              .padrao = 1},
             aplicar, hud.toque);
}

void teclas(No& em) {
    // Only text for the player: changing a key here does not change what it does.
    constexpr const char* TECLAS[][2] = {
        {"WASD / setas", "Andar"},
        {"Shift", "Correr (segurar)"},
        {"Espaço", "Atacar"},
        {"1–5", "Skills"},
        {"F", "Interagir"},
        {"Q / E", "Poções"},
        {"C I K P L M", "Personagem, Inventário, Skills, Profissões, Quests, Mapa"},
        {"Enter", "Chat"},
        {"Esc", "Fechar janela / configurações"},
    };
    h4(em, "Teclas");
    // Two columns, filled in turn: each pass must add exactly the key and then its meaning, or all
    // rows after it shift.
    auto& grade = em.criar<Grade>(2, 12, 4);
    for (const auto& [tecla, faz] : TECLAS) {
        auto& tampa = grade.criar<Painel>(
            Fundo{.caixa = {.fundo = SLOT, .borda = LINHA, .largura = 2}, .degrau = 1, .margem = {8, 3}});
        tampa.toques_passam = true;
        tampa.encaixar(Encaixe::Inicio, Encaixe::Centro);
        rot(tampa, tecla, 12, TEXTO, 800);
        auto& r = rot(grade, faz, 13, TEXTO, 600);
        r.quebrar(), r.crescer();
    }
}

// --- leaving ---

Tarefa<void> guardar(Hud* hud) {
    // Settings are finished first, then the hero is saved. Both ways out wait for this before they
    // leave; without a net there is no hero to send.
    config().concluir();
    if (hud->jogo.net) co_await hud->jogo.net->salvar(true);
}

Tarefa<void> trocar_de_personagem(Hud* hud) {
    co_await guardar(hud);
    hud->sair.emitir();
}

Tarefa<void> sair_da_conta(Hud* hud) {
    // The save comes before "conta:sair", while the account is still logged in.
    co_await guardar(hud);
    // A guest leaves through `despedir` instead of `sair`, without logging out and without
    // forgetting the session.
    if (JS::v(rede().conta["convidado"])) co_return hud->despedir.emitir();
    const Valor r = co_await rede().pedir("conta:sair");
    // Whatever the server said: a login that is still valid must not open the account again by itself.
    Sessoes::esquecer();
    // The notice needs the screen that `sair` is about to leave, hence the pause of 2.5 seconds
    // before the signal.
    if (JS::v(r["emCombate"])) {
        hud->jogo.dizer(
            "Em combate: seu personagem fica no mundo por um tempo depois de sair (monstros e jogadores "
            "ainda podem atacar).");
        co_await espera(DESPEDIDA_S);
    }
    hud->sair.emitir();
}

void sair(JanelasHud& janelas, No& em) {
    h4(em, "Jogo");
    auto& botoes = em.criar<Fluxo>(8);
    // Pressed once: the tasks belong to the HUD and go on when the window closes.
    const auto ir = [&](const char* texto, Tarefa<void> (*como)(Hud*)) {
        // All the buttons go dead at the first press, so a second way out cannot start while the
        // first still waits for the save. The cast holds as long as `botoes` contains nothing but
        // buttons.
        botao(botoes, texto, [&botoes, &hud = janelas.hud, como] {
            for (const auto& b : botoes.filhos()) static_cast<Botao&>(*b).por_ativo(false);
            hud.iniciar(como(&hud));
        });
    };
    // Without a connection the same task leads back to the start screen, hence the other label,
    // and there is no account to leave.
    const bool ligado = rede().conectado();
    ir(ligado ? "Trocar de personagem" : "Tela inicial (trocar de save)", trocar_de_personagem);
    if (ligado) ir("Sair da conta", sair_da_conta);
}

}  // namespace

void win_config(JanelasHud& janelas, Coluna& corpo) {
    controle(janelas, corpo);
    audio(corpo);
    tela(janelas, corpo);
    // The list of keys is left out where the game is played by touch.
    if (!janelas.hud.toque) teclas(corpo);
    sair(janelas, corpo);
}
