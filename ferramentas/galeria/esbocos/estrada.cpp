// What rolls and trots: the garage, the cargo, and the road with a cart under oneself.
#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/cifras.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/lugares.h"
#include "ferramentas/galeria/esbocos/navios.h"
#include "ferramentas/galeria/esbocos/terra_mar.h"

using namespace kit;

namespace {

// --- the garage ---

struct NaGaragem {
    // One id for both lists, land and water, so a click in one takes the mark away from the other.
    // It starts on the vehicle that da_terra marks as out.
    std::string escolhido = "carroca";
};

// The one shape into which land vehicles and ships are brought, so that lista_de can draw both
// without knowing their data. `como` is the way to get it, read only while it is locked.
struct Veiculo {
    std::string id, nome, como;
    Textura figura;
    double nivel = 1;
    std::vector<std::pair<std::string, std::string>> cifras;  // what players compare
    bool liberado = false, fora = false;
};

// Numbers are written with a point, as in JavaScript, and shown with a comma: 1.5 becomes "1,5".
// It is meant for plain numbers, as it would change each point in a longer text.
std::string com_virgula(const Valor& n) {
    std::string t = JS::texto(n);
    std::ranges::replace(t, '.', ',');
    return t;
}

std::vector<Veiculo> da_terra() {
    // What she owns is fixed here and not read from the state; an id missing from this list is
    // drawn dark.
    const std::string_view liberados[] = {"burro", "cavalo", "carroca_leve", "carroca"};
    std::vector<Veiculo> r;
    for (const Valor& v : dados().obter("game")["vehicles"].elementos()) {
        const std::string id = v["id"].texto();
        if (id == "personagem") continue;
        const Valor c = Ator::dados_de(v["sprite"].vista());
        const Textura& folha = textura(JS::texto(c["anims"]["idle"]["image"]));
        // From the side, which is the third row of its sheet; whoever pulls a cart stands at the right of it.
        const double w = c["frameW"].real(), h = c["frame"].real(),
                     vazio_ = w > 50 ? std::round(w * 0.23) : 0;
        // The named fields must keep the order in which the struct declares them, or this does not
        // compile.
        r.push_back({.id = id,
                     .nome = v["name"].texto(),
                     .como = "Leia o pergaminho deste veículo para liberar.",
                     .figura = folha.regiao({vazio_, 2 * h, w - vazio_, h}),
                     .nivel = v["level"].real(1),
                     .cifras = {{fmt(v["packages"].real()), v["packages"].real() == 1 ? "pacote" : "pacotes"},
                                {"×" + com_virgula(v["speedMult"]), "velocidade"}},
                     .liberado = std::ranges::find(liberados, id) != std::end(liberados),
                     .fora = id == "carroca"});
    }
    return r;
}

std::vector<Veiculo> da_agua() {
    std::vector<Veiculo> r;
    // The key is the ship's item id and gives the level; `tipo3` gives the name, the picture and
    // whether she owns it.
    for (const auto& [id, s] : dados().obter("items")["ships"].itens()) {
        const std::string tipo = s["tipo3"].texto();
        Veiculo v{.id = std::string(id),
                  .nome = tipo_de_navio(tipo)["nome"].texto(),
                  .como = "Use o pergaminho e termine a construção na água para liberar.",
                  .figura = quadro_do_navio(tipo, "L"),
                  .nivel = RegrasItens::def(id)["level"].real(1),
                  .cifras = {{fmt(s["hp"].real()), "casco"}},
                  .liberado = tipo == "bote" || tipo == "pesqueiro"};
        // Guns and packages are listed only where there are some, so a ship shows one to three
        // figures, the hull first.
        if (s["cannonSlots"].real() > 0)
            v.cifras.emplace_back(fmt(s["cannonSlots"].real()),
                                  s["cannonSlots"].real() == 1 ? "canhão" : "canhões");
        if (s["packages"].real() > 0)
            v.cifras.emplace_back(fmt(s["packages"].real()),
                                  s["packages"].real() == 1 ? "pacote" : "pacotes");
        r.push_back(std::move(v));
    }
    return r;
}

// A place to stand on: grass, or the sea.
class Chao : public Controle {
  public:
    Chao(Textura t, bool agua, bool apagado) : t_(std::move(t)), agua_(agua), apagado_(apagado) {
        por_minimo({122, 68});
    }
    void desenhar(Pintor& p) override {
        // Brought to whole pixels before anything is drawn. The inner box is then 2 smaller on
        // each side, and what stays uncovered is the border.
        const Ret r = p.em_pixels(area());
        caixa_em_degraus(p, r, 2, BORDA);
        const Ret d = r.crescido(-2);
        agua_ ? p.degrade(d, "#2f7bb0", "#23588c") : p.degrade(d, "#6fae4a", "#4c8a38");
        // The clip lasts as long as `g` does, so it needs a name even though nobody reads it.
        // Unnamed, it would end on this line and the picture could spill over the border.
        const auto g = p.recortado(d);
        // Small land figures are doubled, ships and wide ones get 1.5. A cart cut to 77 comes to
        // 115.5 and just fits the 118 inside the border at the least width of 122; doubled, it
        // would be 154.
        const double k = agua_ || t_.largura() > 50 ? 1.5 : 2;
        const Ret onde = Ret::ao_redor(d.meio() - Vec2(0, agua_ ? 10 : 4), t_.tamanho() * k).arredondado();
        // The shadow goes under the figure, so it is drawn before it; ships have none.
        if (!agua_) p.elipse({d.meio().x, d.baixo() - 8}, {onde.w * 0.4, 4}, Cor(0, 0, 0, 0.25));
        // For a locked vehicle the tint is almost black, which leaves little more than its
        // outline.
        p.imagem(t_, onde, {.cor = apagado_ ? Cor(0.08, 0.08, 0.12, 0.75) : BRANCO});
    }

  private:
    Textura t_;
    bool agua_, apagado_;
};

void lista_de(JanelasHud& janelas, Coluna& corpo, const std::vector<Veiculo>& todos, bool agua) {
    auto& e = janelas.estado<NaGaragem>();
    auto& g = grade_auto(corpo, 330);
    for (const Veiculo& v : todos) {
        auto& f = ficha(g, e.escolhido == v.id,
                        [&janelas, &e, id = v.id] { e.escolhido = id, janelas.render("obra"); });
        f.figura.criar<Chao>(v.figura, agua, !v.liberado);
        auto& nome = f.texto.criar<Linha>(8);
        rot(nome, v.nome, 14, v.liberado ? TEXTO : APAGADO, 800);
        rot(nome, "Nv " + fmt(v.nivel), 12, APAGADO, 600).encaixar(Encaixe::Inicio, Encaixe::Fim);
        // Being out is asked first, for such a vehicle is owned as well. Of the rest, an owned one
        // like the burro says that another is out, and a locked one says how to get it.
        if (v.fora)
            rot(f.texto, "Veículo invocado · parado no mapa", 12, "#ffd27a", 800).quebrar();
        else
            rot(f.texto, v.liberado ? "Outro veículo está fora" : v.como, 12, APAGADO, 600).quebrar();
        auto& n = f.texto.criar<Linha>(12);
        for (const auto& [valor, diz] : v.cifras) {
            auto& c = n.criar<Linha>(4);
            rot(c, valor, 13, v.liberado ? CIANO : APAGADO, 900);
            rot(c, diz, 12, APAGADO, 600);
        }
    }
}

void win_veiculos(JanelasHud& janelas, Coluna& corpo) {
    // Expects the window to be open already under this name; the foot filled further down belongs
    // to it too.
    Janela& j = *janelas.aberta("obra");
    j.titulo_trocar("Veículos");
    j.por_largura(760);
    texto_rico(corpo, Rico("Um veículo por vez. Terra: invoca na terra · Barco: invoca na beira da água."),
               12, APAGADO);
    h4(corpo, "Terra");
    lista_de(janelas, corpo, da_terra(), false);
    espaco(corpo, 4);
    h4(corpo, "Água");
    lista_de(janelas, corpo, da_agua(), true);
    texto_rico(corpo,
               Rico("[b]Sair[/b] (na barra do veículo, ou F) = você desce e ele fica parado; [b]Retirar[/b] "
                    "= ele some e volta para cá. Parado e esquecido mais de 30 min, ele volta sozinho."),
               12, APAGADO);

    // The foot speaks of the cart that is out, in fixed words. Choosing another card moves the
    // mark alone.
    auto& pe = *j.pe;
    auto& quem = pe.criar<Coluna>(0, Alinhar::Centro);
    quem.por_minimo({janelas.hud.toque ? 300.0 : 190.0, 0}), quem.crescer();
    rot(quem, "Carroça", 15, TITULO, 900);
    rot(quem, "volta sozinho em 24 min", 12, APAGADO, 600);
    auto& b = pe.criar<Linha>(8);
    if (janelas.hud.toque) b.crescer();
    botao(b, "Retirar", {});
    botao(b, "Carga", {});
    auto& segue = botao(b, "Rastrear", {}, Tom::Principal);
    segue.por_minimo({120, 0}), segue.crescer();
}

// --- the cargo ---

Valor pacote(const char* caixa, const char* nome, const char* de) {
    // Packages share one item id; name and origin in `meta` tell them apart.
    return dic({{"id", "ITM_PACOTE_v01"},
                {"qty", 1},
                {"meta", dic({{"box", caixa}, {"name", nome}, {"originName", de}})}});
}

void win_carga(JanelasHud& janelas, Coluna& corpo) {
    janelas.aberta("carga")->por_largura(560);
    auto& topo = corpo.criar<Linha>(14);
    // Taken by place, the fourth vehicle left after da_terra has skipped "personagem". Adding or
    // moving one in the data changes which picture stands here.
    topo.criar<Chao>(da_terra()[3].figura, false, false);
    auto& c = topo.criar<Coluna>(2, Alinhar::Centro);
    c.crescer();
    rot(c, "Carroça", 19, TITULO, 900);
    auto& n = c.criar<Linha>(8);
    rot(n, "carga", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    // Must agree with the list below, four things and two empty places, and with the "4/6" that
    // esboco_montada writes twice.
    rot(n, "4/6", 20, TEXTO, 900);

    const double lado = em_toque() ? 64 : 72;
    auto& g = corpo.criar<Fluxo>(8, 8);
    const Valor dentro[] = {pacote("", "Mel da Serra", "Costa das Colmeias"),
                            pacote("", "Mel da Serra", "Costa das Colmeias"),
                            dic({{"id", "ITM_PEIXE_F05_v01"}, {"qty", 1}, {"meta", dic({{"kg", 3.4}})}}),
                            pacote("", "Lona de Viagem", "Zavivu"),
                            Valor(),
                            Valor()};
    for (const Valor& it : dentro) {
        // A null value stands for an empty place. Looking into it gives null again, so it needs no
        // case of its own here and gets no corner text.
        auto& s = slot_item(g, it, lado);
        // The weight is written by hand, not made from `kg`: change the fish's 3.4 above and this
        // text has to follow.
        s.canto = it["meta"]["kg"].nulo() ? "" : "3,4 kg";
        if (it.nulo()) s.por_dica("Espaço vazio");
    }
    nota(corpo, "Toque num item da carga para pegar (no inventário cabe 1 pacote ou 1 peixe).");

    espaco(corpo, 2);
    h4(corpo, "NO INVENTÁRIO");
    auto& f = ficha(corpo);
    slot_item(f.figura, pacote("", "Mel da Serra", "Costa das Colmeias"), 48).canto.clear();
    rot(f.texto, "Pacote Mel da Serra", 14, TEXTO, 800);
    rot(f.texto, "a pé, com pacote ou peixe no inventário você anda 30% mais devagar", 12, APAGADO, 600)
        .quebrar();
    botao(f.valor, "Guardar na carga", {}, Tom::Principal);
    nota(corpo,
         "Pegue um pacote na Máquina de Pacotes, guarde aqui e pegue o próximo. Na Guilda de Transportes dá "
         "para entregar direto da carga (montado).");
}

// --- the road ---

// The hero in the seat, cut at the waist, as the vehicle module will do it for good.
void montar(Hud& hud, const char* veiculo, const char* dir, std::string placa) {
    // The hold on the hidden hero has to outlast this function, hence static. There is one of it,
    // so a second call replaces the first hold.
    static Jogador::Amarra sentado;
    Jogador& eu = *hud.jogo.jogador;
    sentado = eu.prender({.por = "veiculo", .escondido = true});
    Ator& v = por_figura(hud, veiculo, eu.posicao, dir);
    v.tocar("walk", true);
    // mostrar_esboco gave the player a name. The plate made below writes it again as its second
    // line, so without this it would be seen twice.
    eu.nome.clear();
    hud.jogo.naval->a_bordo = dic({{"tipo", ""}});  // quiets the way to the next quest
    // A second actor with the hero's own look takes the seat, since the real one is hidden. It
    // stands still while the vehicle below plays its walk.
    auto& h = hud.jogo.mundo->objetos.criar<Ator>(eu.ator->cid());
    h.dir = dir, h.tocar("idle", true);
    // Lifted 22 above the point where the vehicle stands, as y grows downwards.
    h.posicao = eu.posicao + Vec2(-1, -22), h.linha = 30;
    auto& l = hud.jogo.mundo->nomes.criar<Letreiro>();
    l.linha(0, placa, Fontes::letra_do_mundo(12));
    l.linha(1, "Ariana", Fontes::letra_do_mundo(12, "#bfe3ff", "#05070c"));
    l.posicao = eu.posicao - Vec2(0, 78);
}

}  // namespace

void esboco_veiculos(Hud& hud) {
    // While the game has no vehicles their own window does not open: this one lends its frame.
    hud.janelas->provar("obra", win_veiculos);
    // Opens only after provar has put the body in place; the name is the one that win_veiculos and
    // its cards look up.
    hud.janelas->abrir("obra");
}

void esboco_carga(Hud& hud) {
    // The cart stands 226 to the left of the hero and 40 further down, as y grows downwards.
    por_figura(hud, "CHR_CARROCA_v01", hud.jogo.jogador->posicao + Vec2(-226, 40), "right");
    hud.janelas->provar("carga", win_carga);
    hud.janelas->abrir("carga");
}

void esboco_montada(Hud& hud) {
    gente_de_ariana(hud);
    estado().character.por("buffs", lista());
    // Both are switched off for the ride, so that what lies beside the road offers her nothing.
    hud.jogo.interacao->ligar(false);
    hud.jogo.coleta->ligar(false);
    // Puts everything at the player's place as it is now, so move the hero before this call and
    // not after.
    montar(hud, "CHR_CARROCA_v01", "right", "Carroça 4/6");
    por_gente(hud, {{"Brás", "warrior", {96, 46}, "right", 100, "Sete Pontes", "", "run"}});
    // The load is given here as text once more; keep it equal to the one on the plate.
    por_barra_do_veiculo(hud, {"acelerar", "sair", "guardar", "comando"}, "4/6");
}
