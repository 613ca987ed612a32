// Every window of the game, by the name under which it is opened. One without a builder is not there yet:
// players are told so.
#include "cliente/jogo/janelas/janelas.h"

// Who fills them; each stands in the file of its own.
JanelasHud::Construtor win_config, win_notas, win_profissoes;

namespace {

constexpr bool DA_FICHA = true;  // shows the hero's record: built anew when the server changes that
using enum Janela::Feitio;

constexpr JanelasHud::Tipo TIPOS[] = {
    {"inventory", "Inventário", "I", 302, nullptr, DA_FICHA},
    {"character", "Personagem", "C", 320, nullptr, DA_FICHA},
    {"skills", "Skills", "K", 780, nullptr, DA_FICHA},
    {"professions", "Profissões", "P", 560, win_profissoes, DA_FICHA},
    {"quests", "Missões e conquistas", "L", 560, nullptr, DA_FICHA},
    {"bestiary", "Bestiário", "B"},
    {"map", "Mapa do mundo", "M", 1100, nullptr, false, Mapa},
    {"social", "Social", "O"},
    {"veiculos", "Veículos", "V"},
    {"shopping", "Loja", "H", 640},
    {"settings", "Configurações", "Esc", 560, win_config},
    {"farm", "Fazenda", "F"},
    {"shop", "Loja", "F", 1000, nullptr, false, Loja},
    {"obra", "Construção"},
    {"julgamento", "Julgamento"},
    {"subclasse", "Escolha a subclasse"},
    {"terceira", "Escolha da 3ª classe"},
    {"mapaMonstros", "Monstros por nível"},
    {"controlePad", "Configuração do controle"},
    {"carga", "Carga do transporte"},
    {"barco", "Inventário do barco"},
    {"lugares", "Lugares do navio"},
    {"notas", "Notas de atualização", "", 560, win_notas},
    {"reporte", "Reportar bug ou melhoria"},
    {"troca", "Troca", "", 780},
    {"inspecionar", "Inspecionar"},
    {"denuncia", "Denunciar jogador"},
};

}  // namespace

std::span<const JanelasHud::Tipo> JanelasHud::tipos() { return TIPOS; }
