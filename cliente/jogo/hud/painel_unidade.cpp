/*
 * Draws the hero's own frame from `estado().character`: `personagem` refreshes name, class, level,
 * emblem and bars, and `buffs` the row of effects below. Both leave the frame as it is while there
 * is no character. `buffs` first sums up what would be visible in a text and rebuilds the cells
 * just when that text has changed, so it can be called often at little cost. `personagem` also
 * passes the character on to the experience bar, which must exist by then.
 */
#include "cliente/jogo/hud/painel_unidade.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/barra_xp.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/tabelas.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr double ROSTO = 68;  // the emblem at twice its art size
constexpr double BUFF = 28;
constexpr double VAO_DOS_BUFFS = 4;
// Ten pictures at seven a row make two rows at most.
constexpr size_t BUFFS_MAX = 10, POR_FILEIRA = 7;
constexpr double LONGO_S = 100 * 60;  // from here on nobody counts minutes

// "12", "30m", "5h", "88d": no more fits below its picture.
std::string falta(double s) {
    // Times are rounded up: 61 s reads "2m", 6000 s reads "2h", and 48 hours read "2d".
    if (s < 60) return em_texto(s);
    if (s < LONGO_S) return frase("%sm", std::ceil(s / 60));
    const double horas = std::ceil(s * SEGUNDO_MS / HORA_MS);
    return horas < 48 ? frase("%sh", horas) : frase("%sd", std::ceil(horas / 24));
}

// The picture of a skill, whichever class it belongs to.
Valor icone_da_habilidade(const std::string& id) {
    // Walks through all classes, specializations and skills, and ends with null if none fits. A
    // skill that matches but has no picture does not end the search.
    for (const Valor& classe : dados().obter("classes")["classes"].elementos())
        for (const Valor& spec : classe["specializations"].elementos())
            for (const Valor& h : spec["skills"].elementos())
                if (h["id"].vista() == id && JS::v(h["icon"])) return h["icon"];
    return {};
}

Valor icone_do_buff(const Valor& buff, const Valor& talento) {
    // From the most particular to the most general: the effect's own picture, that of its talent,
    // that of the skill, and last the one for the attribute it changes.
    for (const char* k : {"icone", "icon"})
        if (JS::v(buff[k])) return buff[k];
    if (JS::v(talento["icone"])) return talento["icone"];
    const std::string habilidade = buff["skillId"].texto();
    // Ids that begin with "talento:" are spared the search through the skills.
    if (!habilidade.empty() && !habilidade.starts_with("talento:"))
        if (const Valor icone = icone_da_habilidade(habilidade); !icone.nulo()) return icone;
    return dados().obter("game")["buffIconesStat"][buff["stat"].texto()];
}

double segundos(const Valor& buff, double agora) {
    // `until` is in milliseconds. Rounding up means that an effect still running shows at least 1:
    // with 300 ms left it is 1, not 0.
    return std::ceil((JS::ou(buff["until"], 0) - agora) / 1000);
}

// An effect without either name gives a false value, by which `buffs` leaves it out.
Valor nome_do_buff(const Valor& buff) { return JS::ou(buff["nome"], buff["talentBuff"]); }

}  // namespace

PainelUnidade::PainelUnidade(Hud& hud) : hud_(hud) {
    por_minimo(TAMANHO);
    auto& painel = criar<Painel>(moldura_hud({46, 5, 8, 4}));
    // The panel begins under the emblem, which reaches from 4 to 72; the inner margin of 46 moves
    // its content to 82, clear of it.
    painel.por_lugar({36, 0, TAMANHO.x - 36, 78});
    auto& coluna = painel.criar<Coluna>(3);
    auto& titulo = coluna.criar<Linha>(8);
    nome_ = &rot(titulo, "", 15, TEXTO, 800);
    nome_->cortar(), nome_->crescer();
    classe_ = &rot(titulo, "", 12, CIANO, 700);
    vida_ = &coluna.criar<BarraV3>(TonsDeBarra::VIDA);
    vida_->por_minimo({0, 18});
    mana_ = &coluna.criar<BarraV3>(TonsDeBarra::MANA);
    mana_->por_minimo({0, 16});

    rosto_ = &criar<Figura>(Textura(), Vec2(ROSTO, ROSTO));
    rosto_->por_lugar({4, 1, ROSTO, ROSTO});
    // The callback is looked up at the touch, so it may be set after construction or not at all.
    rosto_->ao_tocar([this] {
        if (ao_apertar_rosto) ao_apertar_rosto();
    });
    auto& placa = criar<Painel>(plaqueta());
    // Centred on the emblem: its middle is at 4 + 34 = 38, so the plate runs from 18 to 58.
    placa.ancorar({0, 0, 0, 0}, {4 + ROSTO / 2 - 20, 60, 4 + ROSTO / 2 + 20, 84});
    nivel_ = &rot(placa, "1", 12, TEXTO, 900);
    nivel_->alinhar(Alinhar::Centro);

    buffs_ = &criar<Fluxo>(VAO_DOS_BUFFS, 0);
    // Starts at 82 like the text above. Seven cells of 28 with six gaps of 4 make 220, so the
    // eighth goes to the next row.
    buffs_->por_lugar({82, TAMANHO.y, POR_FILEIRA * (BUFF + VAO_DOS_BUFFS) - VAO_DOS_BUFFS, 0});
}

double PainelUnidade::altura() const {
    // Rounded up, so 8 effects count as 2 rows. At least one row is counted, which keeps the
    // height from jumping when the first effect comes or the last one goes.
    const auto fileiras = (buffs_->filhos().size() + POR_FILEIRA - 1) / POR_FILEIRA;
    return TAMANHO.y + (BUFF + 14) * static_cast<double>(std::max<size_t>(1, fileiras));
}

Textura PainelUnidade::icone_da_classe(std::string_view classe) {
    static const std::map<std::string_view, const char*> ICO_DE{
        {"ini_mago", "MAGO"},
        {"mage", "ARCANISTA"},
        {"ini_guerreiro", "GUERREIRO"},
        {"warrior", "CRUZADO"},
        {"ini_curandeiro", "CURANDEIRO"},
        {"healer", "ALQUIMISTA"},
        {"ini_arqueiro", "ARQUEIRO"},
        {"arqueiro", "DOMADOR"},
        {"ini_ladino", "LADINO"},
        {"assassin", "ASSASSINO"},
        {"vibora", "VIBORA"},
        {"bruxo", "BRUXO"},
        {"sobrevivente", "SOBREVIVENTE"},
        {"druida", "DRUIDA"},
        {"berserker", "BERSERKER"},
    };
    const auto i = ICO_DE.find(classe);
    // A class that is not in the table gets an empty picture.
    return i == ICO_DE.end() ? Textura()
                             : textura(frase("assets/ui/classes/ICO_CLASSE_%s_v01.png", i->second));
}

void PainelUnidade::personagem() {
    const Valor& ch = estado().character;
    if (ch.vazio()) return;
    const Valor st = estado().stats();
    const std::string classe = ch["classId"].texto();

    nome_->por_texto(ch["name"].texto());
    Valor titulo = st["spec"]["name"];
    // Before a specialization is chosen, the name of the class takes its place.
    if (!JS::v(titulo)) titulo = RegrasClasses::cls(classe)["name"];
    classe_->por_texto(titulo.texto());
    nivel_->por_texto(em_texto(std::floor(Personagem::nivel(ch))));
    rosto_->por_imagem(icone_da_classe(classe));

    // A missing or zero maximum becomes 1, which keeps the bars from dividing by zero.
    const double vida_max = JS::ou(st["maxHp"], 1), mana_max = JS::ou(st["maxMana"], 1);
    // A missing value counts as full, and one above the maximum, as when the maximum has just
    // dropped, is cut to it.
    const double vida = std::min(ch["hp"].real(vida_max), vida_max),
                 mana = std::min(ch["mana"].real(mana_max), mana_max);
    const double escudo = std::max(0.0, JS::round(JS::ou(ch["shield"], 0)));
    // The shield goes along as a share of the maximum: 80 of 100 life with a shield of 25 gives
    // "80 / 100 +25" and 0.25.
    vida_->definir(vida, vida_max,
                   frase("%s / %s%s", fmt(vida), fmt(vida_max), escudo > 0 ? " +" + fmt(escudo) : ""),
                   escudo / std::max(1.0, vida_max));
    mana_->definir(mana, mana_max, frase("%s / %s", fmt(mana), fmt(mana_max)));
    hud_.xp->mostrar_de(ch);
}

void PainelUnidade::buffs() {
    const Valor& ch = estado().character;
    if (ch.vazio()) return;
    // One moment for the whole pass, so that the filter, the summary and the cells agree on the
    // seconds left.
    const double agora = JS::agora();
    std::vector<Valor> ativos;
    std::string assinatura;
    for (const char* de_quem : {"buffs", "buffsServidor"})
        for (const Valor& b : ch[de_quem].elementos()) {
            // Left out are effects that have run out, hidden ones and those without a name; one
            // without `until` counts as run out.
            if (!b.eh_dic() || JS::ou(b["until"], 0) <= agora || JS::v(b["oculto"]) ||
                !JS::v(nome_do_buff(b)))
                continue;
            // The seconds are part of the summary, so a running effect causes a rebuild about once
            // a second, and a change of stacks at once.
            assinatura += frase("%s,%s,%s,", nome_do_buff(b), JS::ou(b["stacks"], 1), segundos(b, agora));
            ativos.push_back(b);
        }
    if (assinatura == assinatura_) return;
    assinatura_ = std::move(assinatura);
    buffs_->liberar_filhos();
    // Effects beyond the tenth are not drawn, though they still count in the summary.
    for (size_t i = 0; i < std::min(ativos.size(), BUFFS_MAX); ++i) mostrar_buff(ativos[i], agora);
}

void PainelUnidade::mostrar_buff(const Valor& b, double agora) {
    const Valor talento = tabelas::buff(b["talentBuff"].texto());
    const double s = segundos(b, agora), pilhas = JS::ou(b["stacks"], 1);
    // What he gathers has no end of its own: it says what it is good for.
    const std::string dica = talento["dica"].texto();
    // A talent's tip has the same effect as `semTempo`: no time is written, neither in the tip nor
    // below the picture.
    const bool sem_tempo = JS::v(b["semTempo"]) || !dica.empty();

    auto& celula = buffs_->criar<Controle>();
    celula.por_minimo({BUFF, BUFF + 14});
    // Below 100 minutes the tip gives exact seconds: 90 s reads "90s" here and "2m" under the
    // picture.
    celula.por_dica(JS::texto(nome_do_buff(b)) + (sem_tempo     ? dica.empty() ? "" : "\n" + dica
                                                  : s < LONGO_S ? frase(" — %ss", s)
                                                                : " — " + duracao::curta(s * SEGUNDO_MS)));
    auto& quadro =
        celula.criar<Painel>(Fundo{.caixa = {.fundo = FILL.com_alfa(1),
                                             .borda = JS::v(talento["negativo"]) ? "#d84b5c" : METAL_ESCURO,
                                             .largura = 2},
                                   .degrau = 1,
                                   .margem = 3});
    // Otherwise the picture would take the touch, and the tip hangs on the cell around it.
    quadro.toques_passam = true;
    quadro.por_lugar({0, 0, BUFF, BUFF});
    if (const Textura icone = tex(icone_do_buff(b, talento))) {
        quadro.criar<Figura>(icone, Vec2(22, 22));
    } else {
        // Cut by letters and not by bytes, so that an accented first letter stays whole.
        const std::string nome = b["nome"].texto();
        rot(quadro, nome.empty() ? "?" : std::string(utf8::cortar(nome, 1)), 14, TEXTO, 800)
            .alinhar(Alinhar::Centro);
    }
    const auto numero = [&](std::string texto, Cor cor, const Ret& onde, Alinhar como) {
        // Made after the picture and placed in the cell, not in the frame, whose margin would
        // confine it.
        auto& r = rot(celula, std::move(texto), 11, cor, 900);
        Letra l = r.letra();
        l.tamanho = hud_.toque ? 13 : 11;
        l.contorno = BORDA, l.contorno_largura = 1.5;
        r.por_letra(l);
        r.alinhar(como);
        r.por_lugar(onde);
    };
    if (pilhas > 1) numero(fmt(pilhas), OURO, {0, -3, BUFF + 2, 14}, Alinhar::Fim);
    // The field is 36 wide and starts at -4, so its middle is at 14, that of the picture, and
    // "100m" has room beyond the edges. It ends at 41, within the cell's 42.
    if (!sem_tempo) numero(falta(s), TEXTO, {-4, BUFF - 1, BUFF + 8, 14}, Alinhar::Centro);
}
