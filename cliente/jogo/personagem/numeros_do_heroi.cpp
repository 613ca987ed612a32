#include "cliente/jogo/personagem/numeros_do_heroi.h"

#include <algorithm>
#include <utility>

#include "cliente/base/estado.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

using N = NumeroDoHeroi;
// A row that names no form gets Parte, the plain percentage. The labels are also the search keys
// of de_nome(), so a changed label is no longer found under its old text.
constexpr N NUMEROS[] = {{"Vida", "maxHp", N::Inteiro},
                         {"Mana", "maxMana", N::Inteiro},
                         {"Poder de Ataque", "atq", N::Inteiro},
                         {"Poder da Habilidade", "mag", N::Inteiro},
                         {"Armadura", "def", N::Inteiro},
                         {"Resistência", "mdef", N::Inteiro},
                         {"Acerto Crítico", "crit"},
                         {"Poder de Acerto Crítico", "critDmg", N::ParteInteira},
                         {"Precisão", "precisao"},
                         {"Esquiva", "evasao"},
                         {"Velocidade de Ataque", "velAtaque", N::Ganho},
                         {"Velocidade de Movimento", "velocidade", N::Ganho},
                         {"Tempo de Recarga da Habilidade", "recargaHab"},
                         {"Penetração de Armadura", "penetracao"},
                         {"Redução de Resistência", "reducaoResist"},
                         {"Combate Corpo a Corpo", "corpoACorpo"},
                         {"Combate à Distância", "distancia"},
                         {"Compostura", "compostura"},
                         {"Tenacidade", "tenacidade"},
                         {"Resiliência", "resiliencia"},
                         {"Bravura", "bravura"},
                         {"Aparar", "aparar"},
                         {"Bloqueio", "bloqueio"},
                         {"Resistência a Controle", "resistControle"},
                         {"Serenidade", "serenidade"},
                         {"Equilíbrio", "equilibrio"},
                         {"Resistência a Queimadura", "resFogo"},
                         {"Resistência a Queimadura de Frio", "resGelo"},
                         {"Resistência a Sangramento", "resSangue"},
                         {"Resistência a Veneno e Toxina", "resVeneno"},
                         {"Surto de Cura", "curaRecebida", N::Ganho},
                         {"Regeneração de Vida", "regenVida", N::PorSegundo},
                         {"Regeneração de Mana", "manaPorDano", N::DoDano},
                         // of some classes only
                         {"Frenesi", "frenesi"},
                         {"Cilada", "cilada"},
                         {"Concentração", "concentracao"},
                         {"Energia do Caos", "energiaCaos"},
                         {"Instinto", "instinto"},
                         {"Balanço", "balanco"},
                         {"Ressonância", "ressonancia"},
                         {"Sangue Quente", "magiaSangue"},
                         {"Corrupção", "corrupcao"},
                         {"Pólvora Seca", "magiaFogo"},
                         {"Artes Venenosas", "artesVenenosas"}};

}  // namespace

std::span<const N> N::todos() { return NUMEROS; }

// The match is exact, accents and capitals included. It gives null when no row fits; otherwise the
// pointer leads into the static table, so it stays valid and nobody frees it.
const N* N::de_nome(std::string_view nome) {
    const auto n = std::ranges::find(NUMEROS, nome, [](const N& um) { return std::string_view(um.nome); });
    return n == std::end(NUMEROS) ? nullptr : &*n;
}

// The value is a fraction in each form but Inteiro: as ParteInteira, 1.5 becomes round(150) and
// then "150%". Ganho puts a plus before zero and gains; a loss gets no prefix here.
std::string N::escrito(double v) const {
    if (forma == Inteiro) return fmt(v);
    if (forma == ParteInteira) return fmt(JS::round(v * 100)) + "%";
    const std::string parte = fmt_pct(v);
    return forma == Ganho        ? (v < 0 ? "" : "+") + parte
           : forma == PorSegundo ? parte + "/s"
           : forma == DoDano     ? parte + " do dano"
                                 : parte;
}

Valor status_da_ficha(const Valor& ch) {
    if (ch.mesmo(estado().character)) return estado().stats();
    // The swap is complete before stats() runs, since declarators are evaluated from left to
    // right. Until the next line puts the hero back, whatever reads estado().character sees the
    // other record.
    const Valor minha = std::exchange(estado().character, ch), st = estado().stats();
    estado().character = minha;
    return st;
}

Prova provar(const std::string& id, const Valor& meta) {
    // The & belongs to ch alone, so com is a new dictionary. Its const covers only the variable:
    // por() and fundir() still change what it holds.
    const Valor &ch = estado().character, com = dic();
    com.fundir(ch);
    // What is worn and its details are cloned, so that dressing the copy leaves the hero's own
    // alone. If either is no dictionary, an empty one takes its place.
    com.por("equipment", ch["equipment"].eh_dic() ? ch["equipment"].clonar() : dic());
    com.por("equipMeta", ch["equipMeta"].eh_dic() ? ch["equipMeta"].clonar() : dic());
    com.por("inventory", lista({dic({{"id", id}, {"qty", 1}, {"meta", meta}})}));  // so there is room
    // Braces evaluate from left to right: com has already been through equipar() when it is put
    // beside the answer.
    return {RegrasItens::equipar(com, id), com};
}
