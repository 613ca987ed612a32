// "Notas de atualização": what is new in the game, the newest first. It opens by itself when the hero enters.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr size_t PRIMEIRAS = 4;

// Without a word about it in the table, the first note is the new one.
bool eh_nova(const Valor& n, size_t qual) { return n.tem("nova") ? JS::v(n["nova"]) : qual == 0; }

void uma_nota(No& em, const Valor& n, size_t qual) {
    auto& cartao = cartao_v3(em);
    auto& topo = cartao.criar<Linha>(8);
    auto& titulo = rot(topo, n["titulo"].texto(), 16, TITULO, 800);
    titulo.quebrar(), titulo.crescer();
    if (eh_nova(n, qual)) selo(topo, "NOVO");
    rot(topo, n["data"].texto(), 12, APAGADO, 700);
    for (const Valor& item : n["itens"].elementos()) {
        auto& linha = cartao.criar<Linha>(8);
        rot(linha, "•", 14, OURO, 800).encaixar(Encaixe::Preenche, Encaixe::Inicio);
        auto& texto = rot(linha, item.texto(), 14, TEXTO, 600);
        texto.quebrar(), texto.crescer();
    }
}

// One a frame: years of notes hold nothing up.
Tarefa<void> as_anteriores(No* em, Valor notas) {
    for (size_t i = PRIMEIRAS; i < notas.tamanho(); ++i) {
        co_await proximo_quadro();
        uma_nota(*em, notas[i], i);
    }
}

}  // namespace

void win_notas(JanelasHud&, Coluna& corpo) {
    const Valor notas = dados().obter("notas")["notas"];
    const size_t quantas = notas.tamanho();
    for (size_t i = 0; i < std::min(quantas, PRIMEIRAS); ++i) uma_nota(corpo, notas[i], i);
    if (quantas <= PRIMEIRAS) return;
    auto& mais = botao(corpo, frase("Ver notas anteriores (%d)", quantas - PRIMEIRAS), {});
    mais.encaixar(Encaixe::Centro, Encaixe::Preenche);
    mais.apertou.ligar([&corpo, &mais, notas] {
        mais.liberar();
        auto& resto = corpo.criar<Coluna>(8);
        resto.iniciar(as_anteriores(&resto, notas));
    });
}
