/*
 * Builds the card of a thing in a popup and hangs it on the slots that open it. cartao_item looks
 * up the definition and fills the head, then a body that depends on the kind: attributes and a
 * comparison for pieces to wear, a description for the rest. The foot gets the sale price and the
 * buttons. The comparison reads the hero's sheet at the moment of opening, so an open card doesn't
 * follow later changes.
 */
#include "cliente/jogo/itens/cartao_item.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/material_info.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/personagem/numeros_do_heroi.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

constexpr double LARGURA = 268;
constexpr Cor DA_RUNA = "#b878d2", DO_ENCANTO = "#5cbfa1", TRAVADO = "#f0a35c";

void sinal(Coluna& em, const char* s, Cor cor, const Rico& texto) {
    auto& linha = em.criar<Linha>(6);
    rot(linha, s, 13, cor, 800).encaixar(Encaixe::Preenche, Encaixe::Inicio);
    texto_rico(linha, texto, 12, cor).crescer();
}

// --- what a piece has ---

void runas_e_encanto(Coluna& em, const Valor& meta) {
    // Empty places among the runes, and a missing enchantment, give no line.
    const auto posto = [&](const char* s, Cor cor, const Valor& id) {
        if (!JS::v(id)) return;
        const Valor def = RegrasItens::def(id.vista());
        sinal(em, s, cor,
              marcado("%s — %s", JS::ou(def["encant"]["nome"], def["name"]), bonus_do_encaixe(def)));
    };
    for (const Valor& runa : meta["gemas"].elementos()) posto("◆", DA_RUNA, runa);
    posto("✦", DO_ENCANTO, meta["encant"]);
}

// Writes the base values, then the rolled lines, then runes and enchantment, and sums up upgrade
// and places in one note at the end.
void valores(Coluna& em, std::string_view id, const Valor& def, const Valor& meta) {
    const double fator = RegrasItens::mel_fator(meta), mel = RegrasItens::mel_nivel(meta);
    auto& c = em.criar<Coluna>(2);
    for (const auto& [k, v] : def["stats"].itens()) {
        if (v.real() == 0) continue;
        // Only a piece with its own record is scaled, and rounded to one decimal: 12 with a factor
        // of 1.12 is 13.44 and is shown as 13.4.
        const double vale = meta.eh_dic() ? JS::round(v.real() * fator * 10) / 10 : v.real();
        bonus(c, "+" + fmt_curto(vale), nome_do_atributo(k));
    }
    for (const Valor& linha : meta["attrs"].elementos()) {
        const LinhaDeAtributo l = partes_da_linha(linha, id, meta);
        bonus(c, l.valor, l.nome, JS::v(linha["conj"]) ? CIANO : RAR_NOME(linha["t"].vista()));
    }
    // Asked before the runes are added, so it speaks of the values of the piece itself. Runes may
    // still follow below it.
    if (c.filhos().empty()) rot(c, "Sem status", 12, APAGADO);
    runas_e_encanto(em, meta);

    std::string pe;
    // The factor includes the base, so 1 is taken off: a factor of 1.3 is told as a gain of 0.3.
    if (mel > 0) pe = frase("Melhoria +%d: +%s nos atributos", mel, fmt_pct(fator - 1));
    if (const double lugares = RegrasItens::encaixes(meta); lugares > 0) {
        const auto runas = meta["gemas"].elementos();
        // The list may hold empty places, so only the filled ones are counted, not its length.
        const auto postas = std::ranges::count_if(runas, [](const Valor& r) { return JS::v(r); });
        pe += frase("%s%d/%d runas", pe.empty() ? "" : " · ", postas, lugares);
    }
    if (!pe.empty()) nota(em, pe);
    if (RegrasItens::travado(meta))
        rot(em, "Comprado em loja de NPC: só equipar ou jogar fora", 12, TRAVADO, 600).quebrar();
}

// --- what it would make of the hero ---

bool vestido(std::string_view slot, std::string_view id, const Valor& meta) {
    // The same id alone isn't enough: two swords of one kind may have different lines. A missing
    // record and an empty one count as equal.
    const Valor& ch = estado().character;
    const Valor& dele = ch["equipMeta"][slot];
    return ch["equipment"][slot].vista() == id && (dele == meta || (dele.vazio() && meta.vazio()));
}

void comparar(Coluna& em, const std::string& id, const Valor& def, const Valor& meta) {
    const Valor& ch = estado().character;
    const std::string slot = def["slot"].texto();
    // Nothing to compare without a class, for a costume, or for the very piece that he wears.
    if (!ch["classId"].eh_texto() || slot == "skin" || vestido(slot, id, meta)) return;

    const Prova com = provar(id, meta);
    if (!com.nao.empty()) {
        rot(em, frase("Você não pode vestir: %s.", com.nao), 12, RUIM, 700).quebrar();
        return;
    }
    // `depois` is reckoned from the sheet that provar hands back, while `antes` is what the hero
    // has now. The whole sheets are compared, so what is lost with the old piece counts too.
    const Valor antes = estado().stats(), depois = status_da_ficha(com.ch);
    const Valor velho = ch["equipment"][slot];
    auto& c = em.criar<Coluna>(2);
    rot(c,
        JS::v(velho) ? frase("No lugar de %s:", nome_do_item(velho.vista(), ch["equipMeta"][slot]))
                     : "Se vestir:",
        12, APAGADO)
        .quebrar();
    bool muda = false;
    for (const NumeroDoHeroi& n : NumeroDoHeroi::todos()) {
        const double d = depois[n.chave].real() - antes[n.chave].real();
        const bool inteiro = n.forma == NumeroDoHeroi::Inteiro;
        // Differences too small to be seen are left out, or an arrow would stand beside a zero:
        // 0.4 of a whole number, or 0.0003 of a share.
        if (std::abs(d) < (inteiro ? 0.5 : 0.0005)) continue;
        muda = true;
        const std::string quanto = inteiro ? fmt(std::abs(d)) : fmt_pct(std::abs(d));
        bonus(c, (d > 0 ? "▲ " : "▼ ") + quanto, n.nome, d > 0 ? BOM : RUIM);
    }
    if (!muda) rot(c, "Nada muda.", 12, TEXTO);
}

// --- the rest ---

// The classes that a costume is cut for.
std::string quem_veste(const Valor& skin) {
    std::string r;
    for (const Valor& classe :
         com_id(dados().obter("game")["shopping"]["gruposSkin"], skin["grupo"].vista())["classes"]
             .elementos())
        r += (r.empty() ? "Para " : ", ") + RegrasClasses::cls(classe.vista())["name"].texto();
    return r;
}

// Joins what is known into one line under the name. Empty parts leave no dot behind, and the
// definition's own level goes before that of the material.
std::string sob_o_nome(const Valor& def, const std::string& raridade, const MaterialInfo* material) {
    const bool equipa = def["use"].vista() == "equip";
    std::string sub;
    const auto parte = [&](const std::string& p) {
        // The space before the dot doesn't break and the one after it does, so a long line wraps
        // behind the dot.
        if (!p.empty()) sub += (sub.empty() ? "" : "\u00a0• ") + p;  // no line begins with a dot
    };
    if (material) parte("Material");
    if (equipa) parte(raridade);
    if (JS::v(def["level"]))
        parte(frase("Nv %s", def["level"]));
    else if (material && material->nivel)
        parte(frase("Nv %s", *material->nivel));
    parte(JS::texto(JS::ou(RegrasClasses::cls(def["class"].vista())["name"], def["conjuntoNome"])));
    // Left out when the line already ends with that word, or the place would be read twice.
    if (const std::string lugar = nome_do_lugar(def["slot"].vista()); equipa && !sub.ends_with(lugar))
        parte(lugar);
    return sub;
}

void botoes(JanelasHud& janelas, Coluna& em, std::vector<AcaoDeItem> acoes) {
    // Two rounds over the same list: first the ordinary buttons, then the small ones in a row
    // below. A row is made only when its first button comes, so no empty row is left.
    for (const bool de_lado : {false, true}) {
        Fluxo* linha = nullptr;
        for (AcaoDeItem& a : acoes) {
            if (a.de_lado != de_lado) continue;
            // Must be asked before the row is made, because a missing row is what marks the first
            // button.
            const bool primeira = !linha && !de_lado;
            if (!linha) linha = &em.criar<Fluxo>(6);
            auto& b = botao(
                *linha, a.texto,
                [&janelas, acao = std::move(a.acao)] {
                    // Closed before the action runs, or a card that the action opens would be
                    // closed with it. A button without an action only closes.
                    janelas.hud.popups->fechar("cartao");
                    if (acao) acao();
                },
                primeira ? Tom::Principal : Tom::Comum);
            if (de_lado) estilo_btn(b, 12, 2, 6);
            b.crescer();
        }
    }
}

// The window in which the thing lies: the card stands beside it, and closes with it.
std::string janela_em(JanelasHud& janelas, Vec2 ponto) {
    // The point is usually the upper right corner of a slot (canto_de), so 3 to the left and 3
    // down lands inside it. From there it climbs through the parents until one is itself an open
    // window. Outside of windows the name stays empty.
    for (const No* n = palco().sob(ponto + Vec2(-3, 3)); n; n = n->pai())
        if (janelas.aberta(n->nome) == n) return std::string(n->nome);
    return {};
}

}  // namespace

void cartao_item(JanelasHud& janelas, std::string id, const Valor& meta, Vec2 ponto,
                 std::vector<AcaoDeItem> acoes) {
    const Valor def = RegrasItens::def(id);
    if (def.nulo()) return;
    const bool equipa = def["use"].vista() == "equip";
    // The rarity of this one piece goes before that of its kind, and without either it is "Comum".
    const std::string raridade = JS::ou(JS::ou(meta["rarity"], def["rarity"]), "Comum");
    std::optional<MaterialInfo> material;
    if (!equipa && RegrasItens::eh_material(id)) material = MaterialInfo::de(id);

    auto& c = janelas.hud.popups->abrir({.especie = "cartao",
                                         .ponto = ponto,
                                         .janela = janela_em(janelas, ponto),
                                         .largura = LARGURA,
                                         .risco = equipa ? RAR(raridade) : LINHA});
    auto& pe = janelas.hud.popups->pe();
    auto& topo = c.criar<Linha>(10);
    auto& figura = slot_item(topo, dic({{"id", id}, {"meta", meta}}), 56);
    figura.encaixar(Encaixe::Preenche, Encaixe::Inicio);
    if (!JS::v(meta["mel"])) figura.canto.clear();  // the card is of the thing, not of the stack
    auto& ao_lado = topo.criar<Margem>(Quatro(0, 0, em_toque() ? 28 : 20, 0));  // the cross
    ao_lado.crescer();
    auto& nomes = ao_lado.criar<Coluna>(1);
    rot(nomes, nome_do_item(id, meta), 15, equipa ? RAR_NOME(raridade) : TEXTO, 800).quebrar();
    if (const std::string sub = sob_o_nome(def, raridade, material ? &*material : nullptr); !sub.empty())
        nota(nomes, sub);
    if (JS::v(meta["pkg"])) nota(nomes, MaterialInfo::pacote_texto(meta));

    if (equipa && (JS::v(def["ferramenta"]) || JS::v(def["skin"]))) {  // it makes nobody stronger
        rot(c, def["desc"].texto(), 13, TEXTO, 600).quebrar();
        if (const std::string quem = quem_veste(def["skin"]); !quem.empty())
            rot(c, quem, 12, TEXTO, 600).quebrar();
    } else if (equipa) {
        valores(c, id, def, meta);
        comparar(c, id, def, meta);
    } else if (JS::v(def["desc"])) {
        rot(c, def["desc"].texto(), 13, TEXTO, 600).quebrar();
        if (const std::string da = bonus_do_encaixe(def); !da.empty()) rot(c, da, 14, CIANO, 800).quebrar();
        if (const std::string mais = falta_construir(id); !mais.empty())
            rot(c, mais, 12, TEXTO, 600).quebrar();
    }
    if (material)
        for (const std::string& linha : material->linhas) rot(c, linha, 12, TEXTO, 600).quebrar();

    // Rounded down, so a thing worth less than 1 shows no price. Neither does one that shops don't
    // take back.
    if (const double vale = std::floor(RegrasItens::valor_venda(id, meta));
        vale > 0 && !RegrasItens::travado(meta)) {
        auto& linha = pe.criar<Linha>(6);
        rot(linha, "Vende por", 12, APAGADO);
        dinheiro(linha, vale);
    }
    // Added after the caller's own actions, so it stands behind them. There may be no quest
    // client, or nothing to note for this thing.
    if (MissoesCliente* missoes = janelas.hud.jogo.missoes)
        if (auto anotar = missoes->acao_anotar(id)) acoes.push_back(std::move(*anotar));
    botoes(janelas, pe, std::move(acoes));
}

SlotItem& slot_com_cartao(No& em, JanelasHud& janelas, const Valor& it, double tam) {
    auto& s = kit::slot_item(em, it, tam);
    // An empty slot gets no card.
    if (s.item) por_cartao(s, janelas, it);
    return s;
}

void por_cartao(SlotItem& lugar, JanelasHud& janelas, const Valor& it) {
    // Keeps its own handle on the thing, since the caller's may be gone at the press. The corner
    // is asked for only then, so the card stands right even if the list was scrolled.
    const auto abrir = [&janelas, &lugar, it] {
        cartao_item(janelas, it["id"].texto(), it["meta"], canto_de(lugar));
    };
    lugar.apertou.ligar(abrir);
    lugar.detalhes.ligar(abrir);
}

Vec2 canto_de(const Controle& lugar) { return lugar.para_global({lugar.tamanho().x, 0}); }
