// "Escolha a subclasse": what the hero becomes at his first crossroads. All that he may be stand side by side
// with what they can do at once; the choice is asked for twice, since it is for good.
#include <algorithm>
#include <utility>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/encruzilhadas.h"
#include "cliente/jogo/habilidades/barra.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/texto_de_skill.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/personagem/boneco.h"
#include "cliente/som/som.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"

using namespace kit;

namespace {

constexpr const char* ID = "subclasse";
constexpr double NIVEL_DA_FIGURA = 20;  // as it looks when it is new
constexpr Vec2 LUGAR_DA_FIGURA{110, 126};

// Kept by janelas and shared by the functions below, so it outlasts a render: confirmar carries
// the question from one drawing to the next, and voando blocks a second request while one is on
// its way.
struct Escolha {
    std::string confirmar;  // it is being asked for a second time
    bool voando = false;
};

// Falls back to the id itself when the class has no name.
std::string nome_de(const std::string& classe) {
    return JS::ou(RegrasClasses::cls(classe)["name"], std::string_view(classe));
}

// Runs once the server has agreed. The character is changed first, because the looks and the bar
// are rebuilt afterwards from what he now is.
void virou(JanelasHud& janelas, const Valor& r, const std::string& alvo) {
    Hud& hud = janelas.hud;
    const Valor& ch = estado().character;
    // The class in the answer goes before the one that was asked for.
    const std::string classe = JS::ou(r["classId"], std::string_view(alvo));
    const Valor mudou = RegrasClasses::aplicar_escolha(ch, classe);
    if (JS::v(r["specId"])) ch.por("specId", r["specId"]);
    // What the other path gathers in a fight would stay for minutes, with nobody to spend it.
    constexpr std::pair<const char*, const char*> RECURSOS[] = {
        {"berserker", "colera"}, {"bruxo", "almaCativa"}, {"druida", "seiva"}};
    // A new berserker keeps colera and loses almaCativa and seiva; a class outside this list loses
    // all three.
    for (const auto& [de, recurso] : RECURSOS)
        if (classe != de) hud.jogo.buffs->tirar_buff(recurso);
    janelas.estado<Escolha>().confirmar.clear();
    janelas.fechar(ID);
    som().efeito("SFX_NIVEL");
    // Picks singular or plural in the message: 1 gives "1 habilidade nova", 3 gives "3 habilidades
    // novas", and 0 leaves the second line empty.
    const size_t novas = mudou["novas"].tamanho();
    hud.toast_mostrar(frase("Agora você é %s!", nome_de(classe)),
                      novas ? frase("%d %{habilidade nova|habilidades novas} na barra", novas) : "");
    hud.jogo.anotar(frase("Você escolheu a subclasse %s.%s", nome_de(classe),
                          mudou["removidas"].vazio() ? "" : " As habilidades da outra subclasse saíram."));
    hud.jogo.trocar_skin();
    hud.acoes->refazer();
    hud.jogo.net->mudou.emitir();
}

void escolher(JanelasHud& janelas, const std::string& alvo) {
    auto& e = janelas.estado<Escolha>();
    // Reads and sets the flag in one step, so a double click sends one request.
    if (std::exchange(e.voando, true)) return;
    janelas.pedir(ID, "classe:escolher", dic({{"classe", alvo}}),
                  [&janelas, alvo](const Valor& r) {
                      // Lowered before the answer is looked at, so that he can try again after a
                      // refusal.
                      janelas.estado<Escolha>().voando = false;
                      // Only a text in erro counts as a refusal; anything else is taken as
                      // agreement.
                      if (!r["erro"].eh_texto()) return virou(janelas, r, alvo);
                      janelas.hud.jogo.negar(frase("Subclasse: %s", r["erro"]));
                      som().efeito("SFX_UI_ERRO");
                  },
                  {.calado = true});
}

// The skills that come at once, each with its card; how many are still to come.
void habilidades(JanelasHud& janelas, Coluna& em, const Valor& spec) {
    rot(em, "Habilidades que entram agora:", 12, APAGADO);
    auto& figuras = em.criar<Fluxo>(6);
    std::string nomes;
    int depois = 0;
    for (const Valor& sk : spec["skills"].elementos()) {
        // A skill without unlockLevel counts as level 1 and so comes at once. At level 20, one of
        // 20 gets a slot and one of 25 only adds to the number at the end.
        if (JS::ou(sk["unlockLevel"], 1.0) > estado().nivel()) {
            ++depois;
            continue;
        }
        auto& s = figuras.criar<SlotV3>();
        s.por_minimo({40, 40});
        s.icone = tex(sk["icon"]);
        s.por_dica(sk["name"].texto());
        // The skill is copied, since the loop variable is gone by the time of the press; the slot
        // may be a reference, because the signal is its own.
        s.apertou.ligar([&janelas, &s, sk] { cartao_de_skill(janelas, ID, canto_de(s), sk); });
        nomes += (nomes.empty() ? "" : ", ") + sk["name"].texto();
    }
    // With nothing to show now the names become a dash, and the count of later skills appears only
    // if there are some.
    texto_rico(em,
               esc(nomes.empty() ? "—" : nomes) +
                   (depois ? colorido(APAGADO, marcado(" (+%d nos próximos níveis)", depois)) : Rico()),
               12);
}

// One card per subclass: figure, name, role, button, skills. Without pode it is only for looking
// at. The card whose choice is being confirmed loses its button, as the question in the foot takes
// over.
void cartao(JanelasHud& janelas, No& em, const std::string& id, bool pode) {
    auto& e = janelas.estado<Escolha>();
    const Valor spec = RegrasClasses::spec_viva(RegrasClasses::cls(id));
    const std::string nome = nome_de(id);
    auto& c = cartao_v3(em);
    // The figure is built from class and a fixed level alone, so it does not show the hero's own
    // level.
    auto& b =
        c.criar<Boneco>(Ator::heroi_de(dic({{"classId", id}, {"level", NIVEL_DA_FIGURA}})), LUGAR_DA_FIGURA);
    b.encaixar(Encaixe::Centro, Encaixe::Inicio);
    rot(c, nome, 17, TITULO, 800).alinhar(Alinhar::Centro, Alinhar::Inicio);
    const std::string papel = spec["role"].texto();  // "Víbora: toxina que se acumula"
    // The role may repeat the name in front; size + 2 also skips the colon and the space. "Víbora:
    // toxina" becomes "toxina", and a role without that start stays whole.
    nota(c, papel.starts_with(nome + ": ") ? papel.substr(nome.size() + 2) : papel)
        .alinhar(Alinhar::Centro, Alinhar::Inicio);
    // Before the skills: their list may be longer than the window.
    if (pode && e.confirmar != id)
        botao(c, frase("Escolher %s", nome), [&janelas, &e, id] {
            // Nothing is sent yet: the press only notes the class and draws again, which brings up
            // the question. Pressing another card moves the question to that class.
            e.confirmar = id;
            janelas.render(ID);
        });
    habilidades(janelas, c, spec);
}

// In the foot, which is always in sight.
void pergunta(JanelasHud& janelas) {
    auto& e = janelas.estado<Escolha>();
    if (e.confirmar.empty()) return;
    // Follows the pointer without a test, so this may only be called while the window is open, as
    // it is when its body is being drawn.
    auto& pe = janelas.aberta(ID)->pe->criar<Coluna>(8);
    pe.crescer();
    const std::string nome = nome_de(e.confirmar);
    texto_rico(pe,
               marcado("Virar [b]%s[/b]? As habilidades da outra subclasse saem (os Fragmentos gastos nelas "
                       "voltam). Não dá para voltar atrás.",
                       nome),
               12);
    auto& respostas = pe.criar<Linha>(12);
    // The id is copied into the button, because confirmar is cleared by going back and by virou.
    botao(
        respostas, frase("Confirmar %s", nome), [&janelas, id = e.confirmar] { escolher(janelas, id); },
        Tom::Principal)
        .crescer();
    botao(respostas, "Voltar", [&janelas, &e] {
        e.confirmar.clear();
        janelas.render(ID);
    });
}

}  // namespace

// Draws from scratch at each render, out of the character and Escolha. An empty list means that he
// is past this crossroads. Otherwise the cards are shown in any case, so that he can look ahead
// before he may choose.
void win_subclasse(JanelasHud& janelas, Coluna& corpo) {
    const auto subclasses = Encruzilhadas::subclasses();
    if (subclasses.empty()) {
        vazio(corpo, marcado("Você já é %s.", nome_de(estado().character["classId"].texto())));
        return;
    }
    // Asked once, so the note, the buttons and the question agree within one drawing.
    const bool pode = Encruzilhadas::subclasse_pendente();
    nota(corpo,
         pode
             ? frase("Nível %d: escolha a sua subclasse. Ela decide as habilidades daqui para a frente; o "
                     "nível, o XP e os Fragmentos do Caos continuam.",
                     estado().nivel())
             : frase("No nível %d você escolhe uma destas subclasses.", Encruzilhadas::nivel_da_subclasse()));
    auto& grade = grade_auto(corpo, 230, 12);
    for (const std::string& id : subclasses) cartao(janelas, grade, id, pode);
    if (pode) pergunta(janelas);
}
