// Every window of the game, by the name under which it is opened.
#include "cliente/jogo/janelas/janelas.h"

// Who fills them; each stands in its own room.
JanelasHud::Construtor win_personagem;
// `Construtor` is a function type, so each of these lines declares a function like `void
// win_notas(JanelasHud&, Coluna&)`, not a variable. The definition must have exactly that
// signature.
JanelasHud::Construtor win_inventario;
JanelasHud::Construtor win_habilidades;
JanelasHud::Construtor win_profissoes;
JanelasHud::Construtor win_missoes;
JanelasHud::Construtor win_bestiario;
JanelasHud::Construtor win_mapa;
JanelasHud::Construtor win_social;
JanelasHud::Construtor win_veiculos;
// Not to be confused with `win_loja`: both windows carry the title "Loja", but they are opened as
// "shopping" and "shop".
JanelasHud::Construtor win_shopping;
JanelasHud::Construtor win_config;
JanelasHud::Construtor win_loja;
JanelasHud::Construtor win_ghorn;
JanelasHud::Construtor win_fazenda;
JanelasHud::Construtor win_obra;
JanelasHud::Construtor win_barco;
JanelasHud::Construtor win_lugares;
JanelasHud::Construtor win_carga;
JanelasHud::Construtor win_troca;
JanelasHud::Construtor win_inspecionar;
JanelasHud::Construtor win_denuncia;
JanelasHud::Construtor win_reporte;
JanelasHud::Construtor win_julgamento;
JanelasHud::Construtor win_subclasse;
JanelasHud::Construtor win_terceira;
JanelasHud::Construtor win_mapa_monstros;
JanelasHud::Construtor win_controle;
JanelasHud::Construtor win_notas;

namespace {

// Rows that need the last field but not this one must write `false` in its place, as "bestiary"
// and "map" do.
constexpr bool DA_FICHA = true;  // shows the hero's record: built anew when the server changes that
using enum Janela::Feitio;

// Fields go by position, so their order must follow `Tipo`. The first one is the identity and has
// to be unique; titles and keys are not, as "F" stands in three rows. Other code uses these names
// as plain text: a popup opened with `.janela = "inventory"` closes with that window only while
// the spelling agrees. A new window needs a declaration above and a row here.
constexpr JanelasHud::Tipo TIPOS[] = {
    {"character", "Personagem", "C", 320, win_personagem, DA_FICHA},
    {"inventory", "Inventário", "I", 302, win_inventario, DA_FICHA},
    {"skills", "Skills", "K", 780, win_habilidades, DA_FICHA},
    {"professions", "Profissões", "P", 560, win_profissoes, DA_FICHA},
    {"quests", "Missões e conquistas", "L", 560, win_missoes, DA_FICHA},
    {"bestiary", "Bestiário", "B", 960, win_bestiario, false, Livro},
    {"map", "Mapa do mundo", "M", 1100, win_mapa, false, Mapa},
    {"social", "Social", "O", 560, win_social},
    {"veiculos", "Veículos", "V", 560, win_veiculos},
    {"shopping", "Loja", "H", 640, win_shopping, DA_FICHA},
    {"settings", "Configurações", "Esc", 560, win_config},
    {"shop", "Loja", "F", 1000, win_loja, false, Loja},
    {"ghorn", "Ghorn", "F", 560, win_ghorn, DA_FICHA},
    {"farm", "Fazenda", "F", 560, win_fazenda},
    {"obra", "Construção", "", 660, win_obra, DA_FICHA},
    {"barco", "Inventário do barco", "", 560, win_barco},
    {"lugares", "Lugares do navio", "", 560, win_lugares},
    {"carga", "Carga do transporte", "", 560, win_carga},
    {"troca", "Troca", "", 780, win_troca},
    {"inspecionar", "Inspecionar", "", 560, win_inspecionar},
    {"denuncia", "Denunciar jogador", "", 560, win_denuncia},
    {"reporte", "Reportar bug ou melhoria", "", 560, win_reporte},
    {"julgamento", "Julgamento", "", 560, win_julgamento},
    {"subclasse", "Escolha a subclasse", "", 560, win_subclasse},
    {"terceira", "Escolha da 3ª classe", "", 560, win_terceira},
    {"mapaMonstros", "Monstros por nível", "", 560, win_mapa_monstros},
    {"controlePad", "Configuração do controle", "", 560, win_controle},
    {"notas", "Notas de atualização", "", 560, win_notas},
};

}  // namespace

// The table lives as long as the program, so the span may be kept. Its length follows the array by
// itself.
std::span<const JanelasHud::Tipo> JanelasHud::tipos() { return TIPOS; }
