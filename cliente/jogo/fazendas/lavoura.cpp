#include "cliente/jogo/fazendas/lavoura.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/coleta/coleta_cliente.h"
#include "cliente/jogo/coleta/raios.h"
#include "cliente/jogo/fazendas/plantas_a_vista.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/pesca/pesca_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/fazendas/terra_publica.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/texto.h"
#include "motor/palco/palco.h"

namespace {

constexpr double POCO_PX = 1.9 * TILE, LONGE_PX = 3.5 * TILE;
constexpr int MARGEM = 3;  // tiles from which one reaches water
constexpr double REGAR_MS = 800, COLHER_MS = 1000, CONFIRMAR_MS = 3000, RAIOS_S = 0.5;
constexpr double CAP = 20;
constexpr Cor AGUA = "#7ec8ff", GANHO = "#b9f5cf", AVISO = "#ffb070", MADEIRA = "#e0c080", TRONCO = "#9fe8ff",
              BROTO = "#9be07a";
constexpr const char* SEM_BALDE =
    "Você precisa de um Balde de Água para pegar água e regar: compre com o Vendedor da Fazenda (dentro da casa "
    "da fazenda) ou com o Mestre de Obras na vila.";

Valor farm() { return dados().obter("farm"); }

// --- the bucket: how much is in it only the player's game knows ---

double cap() { return JS::ou(farm()["agua"]["cap"], CAP); }
double agua() { return ficha()["agua"].real(cap()); }
bool tem_balde() {
    const Valor balde = farm()["agua"]["balde"];
    return !JS::v(balde) || RegrasItens::contar(ficha()["inventory"], balde.vista()) >= 1;
}

double nivel_prof(const Valor& cultura) {
    return RegrasOficios::nivel(ficha(), JS::ou(cultura["prof"], "agricultura"));
}
std::string nome_do_item(const Valor& id, const Valor& senao) {
    return JS::ou(RegrasItens::def(id.vista())["name"], senao).texto();
}
std::string em_minusculas(const Valor& nome) { return texto::minusculo(nome.vista()); }

Quina tile_em(Vec2 p) {
    return {static_cast<int>(std::floor(p.x / TILE)), static_cast<int>(std::floor(p.y / TILE))};
}

RegrasColeta::Crescimento agora_em(const Valor& planta) {
    return RegrasColeta::crescimento(planta, JS::agora());
}

}  // namespace

Lavoura::Lavoura(Jogo& jogo) : jogo_(jogo) { nome = "Lavoura"; }

void Lavoura::ao_entrar() {
    vista_ = &criar<PlantasAVista>(jogo_, *this);
    for (const char* tipo : {"pub:add", "pub:cell", "pub:del"})
        rede().aviso(tipo).ligar(vida(), [this](const Valor& d) { receber(d); });
}

// --- what grows where ---

Lote Lavoura::lote(std::string_view id) const {
    for (const Valor& h : jogo_.fazendas->todas())
        if (h["id"].vista() == id) return {h, h["cells"]};
    return de_todos_;
}

Lote Lavoura::lote_em(Quina tile) const {
    for (const Valor& h : jogo_.fazendas->a_vista()) {
        const double i = tile.i - h["x"].real(), j = tile.j - h["y"].real(), n = h["size"].real();
        if (i >= 0 && j >= 0 && i < n && j < n) return {h, h["cells"]};
    }
    return de_todos_;
}

bool Lavoura::pode(const Lote& l) const { return l.publico() || jogo_.fazendas->pode(l.fazenda); }

const std::vector<uint8_t>& Lavoura::solo(const Valor& fazenda) const {
    auto& [de, usos] = solos_[fazenda["id"].texto()];
    if (!de.mesmo(fazenda)) de = fazenda, usos = RegrasCercado::mascara(fazenda);
    return usos;
}

Quina Lavoura::bloco(Quina c) {
    while (!RegrasColeta::alinhado(c.i, 0)) --c.i;
    while (!RegrasColeta::alinhado(0, c.j)) --c.j;
    return c;
}

std::string Lavoura::sem_lugar(const Lote& l, Quina c, int lado) const {
    if (!pode(l)) return "Fazenda sem autorização";
    const auto n = static_cast<int>(l.fazenda["size"].real());
    for (int i = c.i; i < c.i + lado; ++i)
        for (int j = c.j; j < c.j + lado; ++j) {
            if (l.publico()) {
                // One tile around farms is nobody's, but for their owners to walk on.
                const bool de_alguem = std::ranges::any_of(jogo_.fazendas->a_vista(), [&](const Valor& h) {
                    const double x = i - h["x"].real(), y = j - h["y"].real(), m = h["size"].real();
                    return x >= -2 && y >= -2 && x < m + 2 && y < m + 2;
                });
                if (de_alguem || l.planta({i, j}) || !terra_publica(jogo_.mundo->mapa, i, j))
                    return "Aqui não dá para plantar (água, objeto, vila ou área de fazenda)";
            } else if (i < 0 || j < 0 || i >= n || j >= n) {
                return "A planta não pode atravessar a cerca da fazenda";
            } else if (l.planta({i, j}) ||
                       solo(l.fazenda)[static_cast<size_t>(j * n + i)] != RegrasCercado::TERRA_ARADA) {
                return "Canteiro ocupado ou sem terra arada";
            }
        }
    return "";
}

void Lavoura::mudou(const std::string& lote) const { vista_->mudou(lote); }

// "farm|column,row", as the server names a plant.
void Lavoura::por(const std::string& chave, const Valor& planta) {
    const size_t barra = chave.find('|');
    if (barra == std::string::npos) return;
    const std::string id = chave.substr(0, barra);
    const Lote l = lote(id);
    const auto c = Quina::ler(std::string_view(chave).substr(barra + 1));
    if (l.id() != id || !c || !l.cells.eh_dic()) return;
    l.por(*c, planta.clonar());
    mudou(l.id());
}

void Lavoura::receber(const Valor& d) {
    if (d.tem("k")) return por(d["k"].texto(), d["rec"]);
    for (const Valor& v : d["l"].elementos()) v.eh_texto() ? por(v.texto(), {}) : por(v[0].texto(), v[1]);
}

// --- what F does ---

Valor Lavoura::em_valor(const Lote& l, Quina c) { return dic({{"fazenda", l.id()}, {"key", c.chave()}}); }

Vec2 Lavoura::onde(const Valor& alvo) const {
    const Lote l = lote(alvo["fazenda"].vista());
    const Quina c = Quina::ler(alvo["key"].vista()).value_or(Quina());
    const auto p = l.planta(c);
    return l.meio(c, p ? p->lado : 1);
}

// An empty bucket is filled before anything else, a half full one where nothing else is to be done.
std::optional<Lavoura::Acao> Lavoura::agua_perto(bool vazio) const {
    const double ha = agua(), max = cap();
    if (ha >= max || (vazio && ha > 0)) return {};
    const Vec2 eu = jogo_.jogador->posicao;
    for (const Valor& h : jogo_.fazendas->a_vista()) {
        const Vec2 canto = Vec2(h["x"].real(), h["y"].real()) * TILE;
        const double n = h["size"].real() * TILE;
        if (eu.x < canto.x - TILE || eu.y < canto.y - TILE || eu.x > canto.x + n + TILE ||
            eu.y > canto.y + n + TILE)
            continue;
        const Valor pocos = farm()["plots"][h["kind"].vista()]["layout"]["agua"];
        for (const Valor& w : pocos.elementos()) {
            const Vec2 poco = canto + Vec2(w["x"].real(), w["y"].real()) * TILE - Vec2(0, 10);
            if (poco.distancia(eu) > POCO_PX || !jogo_.fazendas->pode(h)) continue;
            if (!tem_balde())
                return Acao{.tipo = "semBalde",
                            .texto = "Encher — precisa de um Balde de Água",
                            .onde = poco,
                            .alvo = {}};
            return Acao{.tipo = "agua",
                        .texto = frase("Encher o balde no poço (%d/%d)", ha, max),
                        .onde = poco,
                        .alvo = {}};
        }
    }
    if (!JS::v(farm()["agua"]["balde"]) || !tem_balde()) return {};
    for (int i = -MARGEM; i <= MARGEM; ++i)
        for (int j = -MARGEM; j <= MARGEM; ++j)
            if (jogo_.mundo->mapa.agua(eu.x + i * TILE, eu.y + j * TILE))
                return Acao{.tipo = "agua",
                            .texto = frase("Encher o balde na água (%d/%d)", ha, max),
                            .onde = {},
                            .alvo = {}};
    return {};
}

std::optional<Lavoura::Acao> Lavoura::do_canteiro(Quina tile, bool vizinho) const {
    const Lote l = lote_em(tile);
    const Quina c = l.do_mundo(tile);
    const auto p = l.planta(c);
    const auto acao = [&](const char* tipo, std::string texto) {
        const Quina canto = p ? p->canto : c;
        return Acao{.tipo = tipo,
                    .texto = std::move(texto),
                    .onde = l.meio(canto, p ? p->lado : 1),
                    .alvo = em_valor(l, canto)};
    };
    if (!l.publico()) {
        const auto n = static_cast<int>(l.fazenda["size"].real());
        if (solo(l.fazenda)[static_cast<size_t>(c.j * n + c.i)] != RegrasCercado::TERRA_ARADA) return {};
        if (!pode(l)) {
            if (vizinho) return {};
            return acao("negado",
                        frase("Fazenda de %s — sem autorização", JS::ou(l.fazenda["ownerNick"], "?")));
        }
    }
    if (!p) {
        const auto tem = sementes();
        if (vizinho || l.publico() || tem.empty()) return {};
        return acao("plantar",
                    frase("Plantar %s",
                          RegrasColeta::cultura(RegrasItens::def(tem[0].item)["crop"].vista())["name"]));
    }
    if (JS::v(p->planta["raio"])) return acao("raio", "Coletar tronco energizado");
    const Valor& cultura = p->cultura;
    const std::string nome = em_minusculas(cultura["name"]), de_todos = l.publico() ? " · público" : "";
    const auto g = agora_em(p->planta);
    if (g.pronta && JS::v(cultura["cargas"]))
        return acao("arvoreMenu", frase("Colher frutos de %s ou cortar%s", nome, de_todos));
    if (g.pronta)
        return acao("colher", frase("%s %s%s",
                                    JS::v(cultura["corte"])    ? "Cortar"
                                    : JS::v(cultura["perene"]) ? "Colher frutos de"
                                                               : "Colher",
                                    nome, de_todos));
    if (g.regavel) {
        if (!tem_balde()) return acao("semBalde", "Regar — precisa de um Balde de Água");
        if (agua() <= 0) {
            const bool poco = !farm()["plots"][l.fazenda["kind"].vista()]["layout"]["agua"].vazio();
            return acao("regar", frase("Regar — regador vazio (encha %s)", poco ? "no poço" : "no lago"));
        }
        return acao("regar",
                    frase("Regar (fase %d de %d) · água %d/%d", g.fase + 1, g.fases - 1, agua(), cap()));
    }
    if (vizinho) return {};
    if (arrancar_ == l.id() + p->canto.chave() && JS::agora() < arrancar_ate_)
        return acao("arrancar", frase("Confirmar: arrancar %s — perde a semente e não colhe nada", nome));
    return acao("arrancar", frase("%s crescendo — arrancar perde a semente", cultura["name"]));
}

std::optional<Lavoura::Acao> Lavoura::acao() const {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo || jogo_.barco->dentro || jogo_.pesca->pescando() ||
        jogo_.obras->posicionando())
        return {};
    if (auto a = agua_perto(true)) return a;
    const Vec2 eu = jogo_.jogador->posicao;
    const Quina aqui = tile_em(eu);
    auto meu = do_canteiro(aqui, false);
    if (meu && meu->tipo != "plantar" && meu->tipo != "arrancar" && meu->tipo != "negado") return meu;
    std::optional<Acao> melhor;
    double menor = std::numeric_limits<double>::infinity();
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            if (!i && !j) continue;
            const Quina tile{aqui.i + i, aqui.j + j};
            const double longe = eu.distancia(Vec2(tile.i + 0.5, tile.j + 0.5) * TILE);
            if (longe >= menor) continue;
            if (auto a = do_canteiro(tile, true)) melhor = std::move(a), menor = longe;
        }
    if (melhor) return melhor;
    if (meu && meu->tipo == "plantar") return meu;
    if (auto a = agua_perto(false)) return a;
    return meu;
}

void Lavoura::flutuar(const std::string& texto, Cor cor) const {
    TextoFlutuante::mostrar(*jogo_.cena().nomes, jogo_.jogador->acima_dos_nomes(), texto, cor);
}

void Lavoura::fazer(const Acao& a) {
    if (ocupada_) return;
    const Lote l = lote(a.alvo["fazenda"].vista());
    if (a.tipo == "negado")
        return jogo_.negar(frase(
            "Esta fazenda é de %s. Só o dono e quem ele autorizar no espantalho podem plantar, colher e mexer.",
            JS::ou(l.fazenda["ownerNick"], "?")));
    if (a.tipo == "semBalde") return jogo_.negar(SEM_BALDE);
    if (a.tipo == "agua") return encher();
    if (a.tipo == "arvoreMenu") return menu_da_arvore(a.alvo);
    if (a.tipo == "raio") return iniciar(pegar_raio(a.alvo));
    if (a.tipo == "arrancar") return iniciar(arrancar(a.alvo));
    if (a.tipo == "cortarFruta") return iniciar(cortar_fruta(a.alvo));
    if (a.tipo == "plantar") {
        const auto tem = sementes();
        const Quina c = Quina::ler(a.alvo["key"].vista()).value_or(Quina());
        if (tem.empty()) return jogo_.negar("Você não tem sementes. Compre com o Mestre de Obras na vila.");
        return iniciar([](Lavoura& eu, std::string fazenda, Quina onde, std::string semente) -> Tarefa<void> {
            co_await eu.plantar(std::move(fazenda), onde, std::move(semente));
        }(*this, l.id(), bloco(c), tem[0].item));
    }
    if (a.tipo == "regar" && agua() <= 0) {
        const bool poco = !farm()["plots"][l.fazenda["kind"].vista()]["layout"]["agua"].vazio();
        return jogo_.dizer(
            frase("Regador vazio: encha %s.", poco ? "no poço da fazenda"
                                                   : "perto de qualquer água (ou clique no Balde → "
                                                     "Encher balde)"));
    }
    iniciar(trabalhar(a.tipo, a.alvo));
}

// --- water ---

void Lavoura::encher() {
    ficha().por("agua", cap());
    flutuar("regador cheio", AGUA);
    som().efeito("SFX_REGAR");
    jogo_.dizer(frase("Regador cheio: %d regas.", cap()));
}

void Lavoura::encher_balde() {
    if (!tem_balde()) return jogo_.negar("Você precisa de um Balde de Água.");
    if (jogo_.vida->morto || jogo_.barco->dentro || jogo_.cena().tipo != Cena::Tipo::Mundo)
        return jogo_.dizer("Desça do barco / levante-se para encher o balde.");
    if (agua() >= cap()) return jogo_.negar(frase("O balde já está cheio (%d/%d).", agua(), cap()));
    if (!agua_perto(false))
        return jogo_.dizer("Vá para perto da água (lago, rio, mar ou poço) para coletar água.");
    encher();
}

// --- work with a bar: watering and harvest ---

Valor Lavoura::pedido(const Valor& alvo) { return dic({{"fazenda", alvo["fazenda"]}, {"key", alvo["key"]}}); }

Tarefa<void> Lavoura::trabalhar(std::string tipo, Valor alvo) {
    const bool regar = tipo == "regar";
    const Quina c = Quina::ler(alvo["key"].vista()).value_or(Quina());
    const auto p = lote(alvo["fazenda"].vista()).planta(c);
    if (!p) {
        jogo_.negar("Não há mais nada aqui para colher.");
        co_return;
    }
    if (!regar && !agora_em(p->planta).pronta) {
        jogo_.negar(
            frase("%s ainda não cresceu: espere chegar ao último estágio para colher.", p->cultura["name"]));
        co_return;
    }
    const double ms = regar
                          ? REGAR_MS
                          : RegrasColeta::work_time(JS::v(p->cultura["corte"]) ? "lumber" : "fazenda",
                                                    JS::ou(p->cultura["level"], 1.0), nivel_prof(p->cultura));
    const Textura na_mao = regar ? kit::tex_item(farm()["agua"]["balde"].vista()) : Textura();
    jogo_.coleta->bater(onde(alvo));
    ocupada_ = true;
    const Trabalho::Feitio feitio{.por = "fazenda", .ms = ms > 0 ? ms : COLHER_MS, .na_mao = na_mao};
    const auto fim = co_await jogo_.jogador->trabalho->fazer(feitio);
    if (fim == Trabalho::Fim::Feito) {
        const Valor d = pedido(alvo);
        const Valor r = co_await jogo_.net->pedir(regar ? "fazenda:regar" : "fazenda:colher", d);
        const Lote l = lote(alvo["fazenda"].vista());
        if (!r.tem("erro")) regar ? regou(l, c, r) : colheu(l, c, r);
    } else if (fim == Trabalho::Fim::Mexeu) {
        jogo_.dizer("Interrompido.");
    }
    ocupada_ = false;
}

void Lavoura::regou(const Lote& l, Quina c, const Valor& r) {
    l.por(c, r["planta"].clonar());
    mudou(l.id());
    vista_->molhar(l, c);
    ficha().por("agua", std::max(0.0, agua() - 1));
    jogo_.evento("fazenda", r["evento"]);
    flutuar(frase("falta %s", duracao::cronometro(r["faltaMs"].real())), AGUA);
}

void Lavoura::colheu(const Lote& l, Quina c, const Valor& r) {
    if (JS::v(r["raio"])) return caiu_raio(l, c);
    const Valor cultura = RegrasColeta::cultura(r["crop"].vista());
    const std::string item = nome_do_item(r["item"], cultura["name"]);
    jogo_.coleta->subiu(r["prof"]);
    jogo_.evento("fazenda", r["evento"]);
    flutuar(frase("+%s %s", r["qtd"], item), GANHO);
    const double restam = r["restam"].real(), sementes = r["semente"].real();
    if (JS::v(r["frutos"]) && restam > 0) {
        jogo_.dizer(frase("Colheu %s× %s. Restam %s colheita%s de frutos nesta árvore.", r["qtd"], item,
                          restam, restam > 1 ? "s" : ""));
    } else if (!r["planta"].nulo()) {
        jogo_.dizer(frase("Colheu %s× %s. %s voltou a crescer: novos frutos em %s (regar as fases adianta).",
                          r["qtd"], item, cultura["name"],
                          duracao::cronometro(RegrasColeta::cresce_ms(cultura, true))));
    } else {
        const bool corte = JS::v(cultura["corte"]);
        jogo_.dizer(
            frase("%s %s× %s%s.%s", corte ? "Cortou" : "Colheu", r["qtd"], item,
                  sementes > 0 ? frase(" + %d semente%s de volta", sementes, sementes > 1 ? "s" : "") : "",
                  corte ? "" : " Para plantar de novo, use outra semente."));
    }
    // Stubble tells for a while what stood there.
    const bool resto = r["planta"].nulo() && !l.publico() && JS::v(cultura["resto"]);
    l.por(c, resto ? dic({{"resto", r["crop"]}, {"t0", JS::agora()}}) : r["planta"].clonar());
    mudou(l.id());
}

// --- trees ---

void Lavoura::menu_da_arvore(const Valor& alvo) {
    const auto p = lote(alvo["fazenda"].vista()).planta(Quina::ler(alvo["key"].vista()).value_or(Quina()));
    if (!p || !jogo_.hud()) return;
    std::vector<Popups::Item> itens;
    if (agora_em(p->planta).pronta)
        itens.push_back({frase("Colher %s", nome_do_item(p->cultura["harvest"], "fruto")),
                         [this, alvo] { iniciar(trabalhar("colher", alvo)); }});
    itens.push_back(
        {frase("Cortar a madeira (%s) — a árvore some", nome_do_item(p->cultura["madeira"], "madeira")),
         [this, alvo] { iniciar(cortar_fruta(alvo)); }});
    jogo_.hud()->popups->menu(palco().para_tela(jogo_.jogador->posicao) - Vec2(0, 40),
                              p->cultura["name"].texto(), "frutífera madura", std::move(itens));
}

Tarefa<void> Lavoura::cortar_fruta(Valor alvo) {
    const Valor d = pedido(alvo);
    const Valor r = co_await jogo_.net->pedir("fazenda:cortarFruta", d);
    if (r.tem("erro")) co_return;
    const Lote l = lote(alvo["fazenda"].vista());
    l.por(Quina::ler(alvo["key"].vista()).value_or(Quina()), {});
    mudou(l.id());
    som().efeito("attack_heavy");
    jogo_.coleta->subiu(r["prof"]);
    jogo_.evento("fazenda", r["evento"]);
    flutuar(frase("+%s %s", r["qtd"], r["nome"]), MADEIRA);
    jogo_.dizer(frase("Cortou %s %s: +%s %s. A árvore saiu.", l.publico() ? "a" : "a sua",
                      em_minusculas(RegrasColeta::cultura(r["crop"].vista())["name"]), r["qtd"], r["nome"]));
}

Tarefa<void> Lavoura::arrancar(Valor alvo) {
    const Quina c = Quina::ler(alvo["key"].vista()).value_or(Quina());
    const Lote l = lote(alvo["fazenda"].vista());
    const auto p = l.planta(c);
    if (!p) co_return;
    const std::string qual = l.id() + c.chave(), nome = p->cultura["name"].texto();
    if (arrancar_ != qual || JS::agora() > arrancar_ate_) {
        arrancar_ = qual, arrancar_ate_ = JS::agora() + CONFIRMAR_MS;
        flutuar("perde a semente", AVISO);
        jogo_.dizer(frase(
            "Atenção: se arrancar %s antes de crescer, você perde a semente plantada e não coleta nada. "
            "Aperte F de novo para confirmar (ou saia de perto para cancelar).",
            texto::minusculo(nome)));
        co_return;
    }
    arrancar_.clear();
    const Valor d = pedido(alvo);
    const Valor r = co_await jogo_.net->pedir("fazenda:arrancar", d);
    if (r.tem("erro")) co_return;
    lote(alvo["fazenda"].vista()).por(c, {});
    mudou(l.id());
    jogo_.dizer(frase("%s arrancada.", nome));
}

// --- lightning ---

Tarefa<void> Lavoura::pegar_raio(Valor alvo) {
    const Valor d = pedido(alvo);
    const Valor r = co_await jogo_.net->pedir("fazenda:raio", d);
    if (r.tem("erro")) co_return;
    const Lote l = lote(alvo["fazenda"].vista());
    l.por(Quina::ler(alvo["key"].vista()).value_or(Quina()), {});
    mudou(l.id());
    som().efeito("heal");
    flutuar(frase("+%s %s!", r["qtd"], r["nome"]), TRONCO);
    jogo_.dizer(frase("Você coletou %s! (raríssimo)", r["nome"]));
    jogo_.coleta->subiu(r["prof"]);
}

void Lavoura::caiu_raio(const Lote& l, Quina c) {
    const auto p = l.planta(c);
    if (!p || JS::v(p->planta["raio"])) return;
    const Valor planta = p->planta.clonar();
    planta.por("raio", true);
    l.por(p->canto, planta);
    mudou(l.id());
    RaiosCliente::clarao(
        jogo_, l.pe(p->canto, p->lado),
        frase("Um raio atingiu %s %s %s! Colete o tronco energizado.", l.publico() ? "uma" : "a",
              em_minusculas(p->cultura["name"]), l.publico() ? "plantada no mapa" : "da sua fazenda"));
}

// Once for each growth of a ripe tree, on his own land and on everybody's.
void Lavoura::ver_raios() {
    const auto olhar = [&](const Lote& l) {
        for (const auto& [k, casa] : l.cells.itens()) {
            const Valor cultura = RegrasColeta::cultura(casa["crop"].vista());
            if (!JS::v(cultura["arvore"]) || JS::v(casa["raio"])) continue;
            const auto g = agora_em(casa);
            double& perguntei = raios_[l.id() + "|" + std::string(k)];
            if (!g.pronta || perguntei == casa["t0"].real()) continue;
            perguntei = casa["t0"].real();
            if (const auto c = Quina::ler(k)) iniciar(perguntar_raio(l.id(), *c));
        }
    };
    for (const Valor& h : jogo_.fazendas->todas())
        if (jogo_.fazendas->minha(h)) olhar({h, h["cells"]});
    olhar(de_todos_);
}

Tarefa<void> Lavoura::perguntar_raio(std::string fazenda, Quina c) {
    const Valor d = dic({{"fazenda", fazenda}, {"key", c.chave()}});
    const Valor r = co_await rede().pedir("fazenda:ciclo", d);
    if (JS::v(r["raio"])) caiu_raio(lote(fazenda), c);
}

void Lavoura::ao_quadro(double dt) {
    if ((desde_ += dt) < RAIOS_S) return;
    desde_ = 0;
    if (!pontos_) pontos_ = jogo_.mundo->nomes.criar<PontosDeSemear>(jogo_, *this);
    if (rede().conectado() && dados().obter("resources")["raio"].eh_dic()) ver_raios();
}

// --- presses ---

bool Lavoura::tocar_fruto(Vec2 mundo) {
    const auto alvo = vista_->icone_em(mundo);
    if (!alvo) return false;
    const Lote l = lote((*alvo)["fazenda"].vista());
    const auto p = l.planta(Quina::ler((*alvo)["key"].vista()).value_or(Quina()));
    if (!p || !pode(l) || ocupada_) return true;
    if (l.pe(p->canto, p->lado).distancia(jogo_.jogador->posicao) > LONGE_PX)
        jogo_.negar("Chegue mais perto para colher.");
    else
        iniciar(trabalhar("colher", *alvo));
    return true;
}

bool Lavoura::tocar_ponto(Vec2 mundo, Vec2 tela) {
    const auto tile = pontos_ ? pontos_->em(mundo) : std::nullopt;
    if (tile) escolher_semente(*tile, tela);
    return tile.has_value();
}

bool Lavoura::tocar_planta(Vec2 mundo) {
    const Quina tile = tile_em(mundo);
    const Lote l = lote_em(tile);
    const auto p = l.planta(l.do_mundo(tile));
    if (p) vista_->olhar(l, p->canto);
    return p.has_value();
}
