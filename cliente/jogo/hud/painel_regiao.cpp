/*
 * Keeps the panel in step with where the hero stands and with what the server says about attacking
 * there. `regiao` reads the position, compares region and ring with the ones told last, and
 * announces a change through the headline of `avisos`. The PvP label has one writer, `pvp_rotulo`,
 * which weighs war, the server's word in `area_` and the region's own zone. The PK switch takes
 * its own path: `trocar_pk` asks the server first and changes the button after it agrees.
 */
#include "cliente/jogo/hud/painel_regiao.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

constexpr std::string_view SEM_NOME = "—";
constexpr double MARGEM = 10;
constexpr double BARRA_FORA = 8;  // the tracker's bar lies in the margin, not over its numbers

Cor cor_da_zona(const Valor& zona, Cor padrao) {
    return Cor::de(dados().obter("game")["zones"][zona.texto()].vista(), padrao);
}

std::string texto_da_zona(const std::string& zona) {
    // A text in the game's data wins over the built-in ones, even an empty one. A zone that
    // neither knows gives no text.
    const Valor escrito = dados().obter("game")["pvp"]["zonasTexto"][zona];
    if (escrito.eh_texto()) return escrito.texto();
    return zona == "verde"      ? "PvP desligado"
           : zona == "amarela"  ? "PvP: risco médio"
           : zona == "vermelha" ? "PvP: alto risco"
                                : "";
}

// A green land is so within its towns. A sea has none, and is as free for fights as any other.
Valor zona_de(const Valor& regiao) {
    const Valor areas = dados().obter("game")["pvp"]["areas"];
    const std::string_view id = regiao["id"].vista();
    // All of these must hold for the conflict zone to replace the region's own: the rule is
    // switched on, the region is green, it has no town, and it is not among the exceptions. A
    // green region with a town stays green.
    const bool manda = areas["ativo"].logico() && regiao["zone"].vista() == "verde" &&
                       !dados().obter("world")["net"]["towns"][id].eh_lista() &&
                       std::ranges::none_of(areas["regioesVerdes"].elementos(),
                                            [&](const Valor& v) { return v.vista() == id; });
    return manda ? Valor(JS::ou(areas["zonaConflito"], "amarela")) : regiao["zone"];
}

std::string com_maiuscula(std::string t) {
    // `toupper` is undefined for negative values, and a byte of an accented letter may be one as a
    // plain `char`, hence the cast.
    if (!t.empty()) t[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(t[0])));
    return t;
}

EstiloDeBotao::Ref estilo_do_pk(bool ligado) {
    return estilo_redondo(ligado ? Cor(PERIGO) : Cor(SLOT), ligado ? OURO : CLARO, 11);
}

}  // namespace

PainelRegiao::PainelRegiao(Hud& hud) : hud_(hud) {
    por_minimo({LARGURA, 0});
    auto& painel = criar<Painel>(moldura_hud(MARGEM));
    painel.cobrir();
    auto& coluna = painel.criar<Coluna>(4);

    auto& topo = coluna.criar<Linha>(2);
    nome_ = &rot(topo, std::string(SEM_NOME), 13, TITULO, 800);
    nome_->quebrar(), nome_->por_linhas(2), nome_->crescer();
    nome_->por_minimo({60, 0});  // long names take two lines, not the panel's width
    botao_de_janela(topo, "NOTAS", "Notas de atualização", "notas");
    botao_de_janela(topo, "PERGAMINHO", "Reportar bug ou melhoria", "reporte");
    // Under fingers the menu alone has it: three buttons would be too small there.
    if (!hud.toque) botao_de_janela(topo, "CONFIG", "Configurações", "settings");

    // Left empty here, as is `missoes`; others fill them.
    mapa = &coluna.criar<Coluna>();

    pvp_ = &rot(coluna, std::string(SEM_NOME), 12, APAGADO, 700);
    pvp_->cortar();
    auto& meio = coluna.criar<Linha>(8);
    montar_pk(meio);
    auto& lugar = meio.criar<Coluna>(2);
    lugar.crescer();
    sub_ = &rot(lugar, std::string(SEM_NOME), 12, TEXTO, 700);
    sub_->cortar();
    auto& pe = lugar.criar<Fluxo>(6, 0);  // far in the east both are long
    niveis_ = &rot(pe, "", 12, APAGADO, 700);
    niveis_->crescer();
    coords_ = &rot(pe, "0, 0", 12, APAGADO, 600);

    // The list reaches 8 into the panel's right margin and its content is held back by the same 8.
    // The bar thus gets the margin, and the quests keep the width of the rest.
    lista_ = &coluna.criar<Margem>(Quatro(0, 0, -BARRA_FORA, 0)).criar<Rolagem>();
    lista_->barras_por_cima(true);
    missoes = &lista_->criar<Margem>(Quatro(0, 0, BARRA_FORA, 0)).criar<Coluna>(4);
}

void PainelRegiao::caber() {
    const double dentro = LARGURA - 2 * MARGEM + BARRA_FORA;
    // The measured height contains the list as it is now; taking that off leaves what the other
    // parts need.
    const double resto = altura_minima(LARGURA) - lista_->altura_minima(dentro);
    // With a ceiling of 500 and 320 for the rest, the list gets 180. It keeps at least 60 even if
    // the panel then passes the ceiling, and without a ceiling 10000 stands for no limit.
    const double cabem = teto_ > 0 ? std::max(60.0, teto_ - resto) : 10000;
    // `regiao` comes here on each call, so the limit is handed on just when it has changed.
    if (std::exchange(cabem_, cabem) != cabem) lista_->ate(cabem);
}

void PainelRegiao::botao_de_janela(Controle& em, const char* icone, const char* dica, const char* janela) {
    // One style shared by all these buttons, made at the first call.
    static const auto estilo =
        EstiloDeBotao::novo({.normal = {.margem = 2},
                             .sobre = Fundo{.caixa = {.fundo = LINHA}, .degrau = 1},
                             .apertado = Fundo{.caixa = {.fundo = SLOT}, .degrau = 1}});
    // The pointer itself is captured, not a copy of the text, so `janela` must outlive the button;
    // the callers pass literals.
    auto& b = em.criar<Botao>("", estilo, [this, janela] { hud_.abrir_janela.emitir(janela); });
    b.por_icone(textura(frase("assets/ui/UI_ICONE_%s_v01.png", icone)), {24, 24});
    if (hud_.toque) b.por_minimo({38, 38});
    b.por_dica(dica);
    b.encaixar(Encaixe::Preenche, Encaixe::Inicio);
}

void PainelRegiao::montar_pk(Controle& em) {
    pk_bola_ = &em.criar<Botao>("PK", estilo_do_pk(false), [this] { iniciar(trocar_pk()); });
    pk_bola_->por_minimo({32, 32});
    pk_bola_->por_dica("Atacar outros jogadores");
    pk_bola_->marcar("dq", "pvp");
    pk_bola_->encaixar(Encaixe::Preenche, Encaixe::Centro);
}

// --- attacking others ---

void PainelRegiao::por_pk(bool ligado) {
    // Changes the state and the look of the button, and tells the server nothing.
    pk_ = ligado;
    pk_bola_->por_estilo(estilo_do_pk(ligado));
}

Tarefa<void> PainelRegiao::trocar_pk() {
    // Fixed before the wait, so that the answer is applied to what was asked even if `pk_` has
    // changed meanwhile.
    const bool quer = !pk_;
    const Valor pedido = dic({{"on", quer}});
    const Valor r = co_await rede().pedir("pvp:estado", pedido);
    // On a refusal the switch stays as it was, and the player is given the reason.
    if (r["erro"].eh_texto()) {
        hud_.jogo.negar(r["erro"].texto());
        co_return;
    }
    por_pk(quer);
    hud_.jogo.evento("pvp", dic({{"alvo", quer ? "ligar" : "desligar"}}));
    hud_.jogo.dizer(quer ? "PK ativado: você pode atacar monstros e outros jogadores." : "PK desativado.");
}

void PainelRegiao::por_area_pvp(const Valor& area) {
    // Must be stored before the label is written, as `pvp_rotulo` reads it from there.
    area_ = area;
    pvp_rotulo({});
    const Valor anuncio = dados().obter("game")["pvp"]["areas"]["anuncio"];
    const std::string texto = JS::ou(anuncio["texto"], "Entrou em área de conflito");
    // Once he stands on green ground the conflict headline no longer holds, be it shown or still
    // waiting. It is found by its title, so this must be the same text that is announced below.
    if (JS::v(area["verde"])) hud_.avisos->manchete.esquecer(texto);
    if (!JS::v(area["entrou"]) || !JS::v(anuncio["ativo"])) return;
    // The name of a dungeon stays on the screen of whoever has just come in.
    if (hud_.jogo.cena().tipo == Cena::Tipo::Masmorra) return hud_.jogo.dizer(texto + ".");
    hud_.avisos->manchete.dizer_lugar(texto, "");
}

// The server's word comes first, then the zone of the region passed in. An empty `regiao` means to
// write the label again from `area_`; if that is missing too, the label is left as it stands.
void PainelRegiao::pvp_rotulo(const Valor& regiao) {
    const Valor areas = dados().obter("game")["pvp"]["areas"];
    std::string texto;
    if (areas["ativo"].logico() && !area_.nulo()) {
        const bool verde = JS::v(area_["verde"]);
        texto = verde ? JS::ou(areas["textos"]["verde"], "Área verde: sem PK")
                      : JS::ou(areas["textos"]["conflito"], "Área de conflito: PK");
        pvp_->por_cor(cor_da_zona(verde ? "verde" : JS::ou(area_["zona"], "amarela"), OURO));
    } else if (!regiao.nulo()) {
        texto = texto_da_zona(regiao["zone"].texto());
        pvp_->por_cor(cor_da_zona(regiao["zone"], APAGADO));
    } else {
        return;
    }
    // War replaces both text and colour, so it has to come after the choice above.
    if (guerra_) texto = "Guerra entre os lados", pvp_->por_cor(RUIM);
    pvp_->por_texto("■ " + texto);
}

// An operator declares it and ends it. No green sign holds while it lasts.
void PainelRegiao::por_guerra(bool ha) {
    // Set before the label is written, which reads it.
    guerra_ = ha;
    pvp_rotulo({});
    hud_.toast_mostrar(ha ? "Guerra entre os lados" : "Paz entre os lados",
                       ha ? "Quem é do outro lado ataca em qualquer lugar, também nas áreas verdes."
                          : "As áreas verdes voltam a valer.");
}

// --- where the hero is ---

void PainelRegiao::nomear(std::string nome, std::string niveis, const Valor& zona) {
    nome_->por_texto(std::move(nome));
    niveis_->por_texto(std::move(niveis));
    niveis_->por_cor(cor_da_zona(zona, APAGADO));
}

Valor PainelRegiao::subzona(double tx, double ty, std::string_view regiao) {
    const Valor mundo = dados().obter("world"), aneis = dados().obter("game")["regionSubzones"];
    const Valor& r = mundo["regions"][regiao];
    // An unknown region or a game without rings has no answer.
    if (!r.eh_dic() || aneis.vazio()) return {};
    const double largura = r["widthTiles"].real(), altura = r["heightTiles"].real();
    Vec2 meio(r["tileX"].real() + largura / 2, r["tileY"].real() + altura / 2);
    // Rings are drawn around the town; without one, the middle of the region's rectangle serves.
    if (const Valor& vila = mundo["net"]["towns"][regiao]; vila.eh_lista()) meio = ponto_de(vila);
    // Half the longer side, and never less than 0.5, so the division below cannot be by zero.
    const double raio = std::max({largura, altura, 1.0}) / 2;
    // In a region of 200 by 100 tiles, 45 tiles from the town give 0.45. The cap at 0.999 keeps
    // far corners inside a ring that ends at 1, since the upper bound does not belong to a ring.
    const double f = std::min(0.999, meio.distancia({tx, ty}) / raio);
    for (const Valor& anel : aneis.elementos())
        if (f >= anel["from"].real(0) && f < anel["to"].real(1)) return anel;
    // If the rings leave a gap, the last one answers for it.
    return aneis[aneis.tamanho() - 1];
}

void PainelRegiao::regiao() {
    caber();
    // Before hero and world exist there is no position to read.
    if (!hud_.jogo.jogador || !hud_.jogo.mundo) return;
    const Vec2 pos = hud_.jogo.no_mundo(), tile = (pos / TILE).piso();
    coords_->por_texto(frase("%s, %s", tile.x, tile.y));
    const std::string id(hud_.jogo.mundo->mapa.regiao_em(pos.x, pos.y));
    // The server's word may have come before this panel could take it, so the last one received is
    // fetched as long as none is stored.
    if (area_.nulo())
        if (const Valor area = rede().ultimo("pvp:area"); !area.nulo()) area_ = area, pvp_rotulo({});

    // Whoever comes reads first where he is.
    if (!regiao_id_.empty() && guerra_ != RegrasPvp::em_guerra()) por_guerra(!guerra_);

    const Valor sub = subzona(pos.x / TILE, pos.y / TILE, id);
    if (sub.eh_dic() && sub["id"].vista() != sub_id_) {
        sub_id_ = sub["id"].texto();
        sub_->por_texto(JS::ou(sub["name"], SEM_NOME));
        // Announced just within the same region. On crossing a border `nome_` still holds the old
        // region's name, and the region's own headline follows below.
        if (id == regiao_id_) hud_.avisos->manchete.dizer_lugar(sub["name"].texto(), nome_->texto());
    }
    // In a dungeon the name written by `nomear` must stay, so the region is neither shown nor
    // remembered.
    if (id == regiao_id_ || hud_.jogo.cena().tipo == Cena::Tipo::Masmorra) return;
    // `esquecer` puts "-" here, which differs from the region's id and so makes the next call
    // announce it again.
    regiao_id_ = id;
    if (const Valor r = Lugares::regiao(id); !r.nulo()) mostrar_regiao(r);
}

void PainelRegiao::mostrar_regiao(const Valor& r) {
    // The range of the monsters is preferred to the region's own levels: a list of 3 and 8 reads
    // "Lv 3–8".
    const Valor& faixa = r["faixaMonstros"];
    const std::string niveis = faixa.eh_lista() ? frase("Lv %s–%s", faixa[0], faixa[1])
                                                : frase("Lv %s–%s", r["levelMin"], r["levelMax"]);
    const Valor zona = zona_de(r);
    nomear(JS::ou(r["name"], SEM_NOME), niveis, zona);
    pvp_rotulo(r);
    // Even its weakest may be too strong for him.
    const Valor perigo =
        RegrasCombate::dificuldade(estado().nivel_ref_monstro(), r["levelMin"].real(1))["rotulo"];
    // The title is read back from the label, so it shares the fallback that `nomear` was given.
    // The last part is left out when the difficulty has no label.
    hud_.avisos->manchete.dizer_lugar(
        nome_->texto(),
        frase("%s • %s • %s%s", r["continent"], guerra_ ? "Guerra" : "Zona " + com_maiuscula(zona.texto()),
              niveis, JS::v(perigo) ? " • " + perigo.texto() : ""));
}
