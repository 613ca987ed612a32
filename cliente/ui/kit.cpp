#include "cliente/ui/kit.h"

#include <cmath>
#include <cstdio>

#include "cliente/som/som.h"
#include "cliente/ui/fontes.h"
#include "cliente/ui/tela.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/regras_itens.h"

namespace kit {

namespace {

struct Raridade {
    std::string_view nome;
    Cor moldura, letras;
};
constexpr Raridade RARIDADES[] = {
    {"Comum", "#6b6d85", TEXTO},         {"Incomum", "#6cab48", "#a3cc5e"},
    {"Raro", "#2f7bb0", "#55a9cf"},      {"Épico", "#8a4bb0", "#b878d2"},
    {"Heroico", "#d99a2b", "#ffcf6b"},   {"Lendário", "#e2692b", "#f79b3f"},
    {"Ancestral", "#d84b5c", "#f28a83"},
};
const Raridade& achar_raridade(std::string_view nome) {
    for (const Raridade& r : RARIDADES)
        if (r.nome == nome) return r;
    return RARIDADES[0];
}

void clique() { som().efeito("ui_click"); }

Letra letra(double tam, Cor cor, int peso) {
    return {.fonte = Fontes::texto(peso), .tamanho = tam, .cor = cor};
}

}  // namespace

Cor RAR(std::string_view raridade) { return achar_raridade(raridade).moldura; }
Cor RAR_NOME(std::string_view raridade) { return achar_raridade(raridade).letras; }

// --- text ---

Rotulo& rot(No& em, std::string txt, double tam, Cor cor, int peso) {
    return em.criar<Rotulo>(std::move(txt), letra(tam, cor, peso));
}

Rotulo& nota(No& em, std::string txt) {
    Rotulo& r = rot(em, std::move(txt), 12, APAGADO, 600);
    r.quebrar();
    return r;
}

Rotulo& h4(No& em, std::string txt) {
    return em.criar<Rotulo>(std::move(txt),
                            Letra{.fonte = Fontes::titulo_espacado(800, 1), .tamanho = 13, .cor = TITULO});
}

Rotulo& par(No& em, std::string nome, std::string valor, Cor cor) {
    auto& linha = em.criar<Linha>(12);
    auto& n = rot(linha, std::move(nome), 13, APAGADO);
    n.cortar(), n.crescer();
    return rot(linha, std::move(valor), 13, cor, 800);
}

Rico colorido(Cor cor, const Rico& dentro) {
    const auto canal = [](float c) { return static_cast<int>(std::lround(std::clamp(c, 0.0f, 1.0f) * 255)); };
    char marca[24];
    std::snprintf(marca, sizeof marca, "[color=#%02x%02x%02x]", canal(cor.r), canal(cor.g), canal(cor.b));
    return Rico::de_confianca(marca + dentro.texto() + "[/color]");
}
Rico negrito(const Rico& dentro) { return "[b]" + dentro + "[/b]"; }

TextoRico& texto_rico(No& em, const Rico& texto, double tam, Cor cor, bool centro) {
    auto& t = em.criar<TextoRico>(texto.texto(), letra(tam, cor, 600), Fontes::texto(800));
    if (centro) t.alinhar(Alinhar::Centro);
    return t;
}

TextoRico& vazio(No& em, const Rico& texto) {
    return texto_rico(em.criar<Margem>(Quatro(10, 22)), texto, 13, APAGADO, true);
}

// --- things to press ---

namespace {

EstiloDeBotao::Ref estilo_de(Tom tom) {
    static const EstiloDeBotao::Ref perigo = [] {
        EstiloDeBotao e = *tema().botao;
        const auto tingir = [](Fundo f, Cor fundo, Cor luz) {
            f.caixa.fundo = fundo;
            if (f.luz.a > 0) f.luz = luz, f.pe = "#3a0f2a";
            return f;
        };
        const Fundo normal = e.normal, apertado = e.apertado.value_or(e.normal);
        e.normal = tingir(normal, "#8a2340", "#d84b5c");
        e.sobre = tingir(normal, "#a32a4b", "#f28a83");
        e.apertado = tingir(apertado, "#6b1a3d", "#d84b5c");
        return EstiloDeBotao::novo(std::move(e));
    }();
    switch (tom) {
        case Tom::Principal:
            return tema().botao_ouro;
        case Tom::Segundo:
            return tema().botao_azul;
        case Tom::Perigo:
            return perigo;
        default:
            return tema().botao;
    }
}

// A row of tabs stands on a line that the chosen one covers.
class FilaDeAbas : public Fluxo {
  public:
    FilaDeAbas() : Fluxo(2) {}
    void desenhar(Pintor& p) override { p.ret({0, tamanho().y - 2, tamanho().x, 2}, ELEVADO); }
};

EstiloDeBotao::Ref estilo_da_aba() {
    const Letra l = letra(13, APAGADO, 700);
    const Quatro margem(12, 6, 12, 8);
    const Fundo nada{.margem = margem};
    return EstiloDeBotao::novo(
        {.letra = l,
         .normal = nada,
         .sobre = nada,
         .apertado = nada,
         .aceso = Fundo{.caixa = {.fundo = ELEVADO}, .pe = OURO, .pe_altura = 2, .margem = margem},
         .cor_sobre = TEXTO,
         .cor_aceso = OURO});
}

}  // namespace

Botao& botao(No& em, std::string txt, std::function<void()> ao_apertar, Tom tom) {
    auto& b = em.criar<Botao>(std::move(txt), estilo_de(tom));
    b.apertou.ligar([] { clique(); });
    if (ao_apertar) b.apertou.ligar(std::move(ao_apertar));
    return b;
}

Botao& estilo_btn(Botao& b, double fs, double pv, double ph) {
    b.mudar_estilo([&](EstiloDeBotao& e) {
        e.letra.tamanho = fs;
        const auto margem = [&](Fundo& f) { f.margem = {ph + 2, pv + 2, ph + 2, pv + 2 + f.pe_altura}; };
        margem(e.normal);
        for (auto* f : {&e.sobre, &e.apertado, &e.aceso, &e.desligado})
            if (*f) margem(**f);
    });
    return b;
}

namespace {

// A finger may miss it by a little.
class Cruz : public Botao {
  public:
    Cruz() : Botao("✕", estilo_de(Tom::Perigo)) {}
    bool contem(Vec2 local) const override { return area().crescido(em_toque() ? 12 : 0).contem(local); }
};

}  // namespace

Botao& cruz(No& em, std::function<void()> fechar) {
    auto& b = em.criar<Cruz>();
    estilo_btn(b, em_toque() ? 15 : 13, 1, 1);
    b.por_dica("Fechar");
    if (fechar) b.apertou.ligar(std::move(fechar));
    return b;
}

Botao& botao_x(Controle& painel, std::function<void()> fechar) {
    auto& b = cruz(painel, [fechar = std::move(fechar)] {
        som().efeito("ui_close");
        if (fechar) fechar();
    });
    const double lado = em_toque() ? 32 : 26;
    b.por_minimo({lado, lado});
    b.prender({1, 0}, {-4, 4});
    b.ordem = 1;
    return b;
}

Controle& abas(No& em, const std::vector<Aba>& lista, std::string_view atual,
               std::function<void(const std::string& id)> ao_trocar) {
    auto& fila = em.criar<FilaDeAbas>();
    const auto estilo = estilo_da_aba();
    for (const Aba& aba : lista) {
        auto& b = fila.criar<Botao>(aba.texto, estilo, [ao_trocar, id = aba.id] { ao_trocar(id); });
        b.acender(aba.id == atual);
    }
    return fila;
}

Botao& BtnsBox::botao(std::string txt, std::function<void()> ao_apertar, Tom tom) {
    return estilo_btn(kit::botao(*this, std::move(txt), std::move(ao_apertar), tom), 12, 1.5, 6);
}

Campo& campo_win(No& em, std::string dica) { return em.criar<Campo>(std::move(dica)); }

// --- boxes and room ---

Controle& espaco(No& em, double h) { return em.criar<Espaco>(h); }

Controle& separador(No& em) {
    auto& p = em.criar<Painel>(Fundo{.caixa = {.fundo = ELEVADO}});
    p.por_minimo({0, 2});
    p.toques_passam = true;
    return p;
}

Fundo caixa_v3(Cor fundo, Cor borda, double raio, double largura) {
    return {.caixa = {.fundo = fundo, .borda = borda, .largura = largura, .raio = raio}};
}

Coluna& cartao_v3(No& em, bool pronta) {
    auto& p = em.criar<Painel>(
        Fundo{.caixa = {.fundo = SLOT.com_alfa(0.45), .borda = pronta ? BOM : ELEVADO, .largura = 2},
              .degrau = 1,
              .margem = {12, 10}});
    p.toques_passam = true;
    return p.criar<Coluna>(6);
}

// --- things of the bag ---

Textura tex_item(std::string_view id) { return tex(RegrasItens::def(id)["icon"]); }

SlotItem& slot_item(No& em, const Valor& it, double tam, std::function<void()> ao_apertar, Textura vazio_ic) {
    auto& s = em.criar<SlotItem>(tam);
    if (ao_apertar) s.apertou.ligar(std::move(ao_apertar));
    const std::string id = it["id"].texto();
    const Valor def = id.empty() ? Valor() : RegrasItens::def(id);
    if (def.nulo()) {
        s.icone = std::move(vazio_ic);
        s.apagado = static_cast<bool>(s.icone);
        return s;
    }
    const Valor& meta = it["meta"];
    s.item = true;
    if (def["use"].vista() == "equip") s.raridade = JS::ou(JS::ou(meta["rarity"], def["rarity"]), "Comum");
    s.icone = tex(JS::ou(meta["box"], def["icon"]));
    const double qtd = JS::ou(it["qty"], 1), mel = JS::ou(meta["mel"], 0);
    if (mel != 0)
        s.canto = "+" + fmt(mel);
    else if (qtd > 1 || (!meta.eh_dic() && RegrasItens::pilha(id) > 1))
        s.canto = fmt(qtd);
    s.por_dica(def["name"].texto());
    return s;
}

Textura tex(const Valor& caminho) {
    std::string c = caminho.texto();
    if (c.empty()) return {};
    if (!c.starts_with("assets/")) {
        const Valor imagem = dados().obter("assets_catalog")["props"][c]["image"];
        c = JS::ou(imagem, dados().obter("icons")["icons"][c]["image"]).texto();
    }
    return c.empty() ? Textura() : textura(c);
}

}  // namespace kit
