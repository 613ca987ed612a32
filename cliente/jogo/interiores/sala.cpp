#include "cliente/jogo/interiores/sala.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/interacao/pessoas.h"
#include "cliente/jogo/interiores/passeio.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "motor/palco/controles/rotulo.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"
#include "motor/palco/sprite.h"
#include "motor/palco/vista.h"

namespace {

constexpr const char* DESCONHECIDA = "pescador";
constexpr double POR_CIMA_DE_TUDO = 9000, NO_CHAO = -500;  // lines beyond which nothing is sorted
constexpr double BAIXINHO = 56;                            // what is no higher lies flat: rugs
constexpr double MEIO_PE = 11, PE_ALTO = 12;
constexpr double ACIMA = 6, NOME = 14;  // of a head, for its name; and how high that is
constexpr double QUASE = 0.85;
constexpr Cor CREME = "#fff4c9", TERRA = "#2a160b";
constexpr Cor SOMBRA_DO_MOVEL{0.05, 0.04, 0.08, 0.31};

Ret retangulo(const Valor& b) {
    return {b[0].real(), b[1].real(), b[2].real() - b[0].real(), b[3].real() - b[1].real()};
}

// What one may step on to leave: a small sign on the floor.
class Marca : public Visual {
  public:
    explicit Marca(std::string_view tipo) : tipo_(tipo) {}
    void desenhar(Pintor& p) override {
        if (tipo_ == "saida")
            pintar(p, {{-7, 0}, {-7, -8}, {0, -14}, {7, -8}, {7, 0}});
        else if (tipo_ == "descer")
            pintar(p, {{-7, -12}, {7, -12}, {0, 0}});
        else if (tipo_ == "porta")
            pintar(p, {{-6, 0}, {-6, -14}, {6, -14}, {6, 0}});
        else
            pintar(p, {{-7, 0}, {0, -12}, {7, 0}});
    }
    std::optional<Ret> moldura() const override { return Ret(-9, -16, 18, 18); }

  private:
    static void pintar(Pintor& p, Serie<Vec2> pontos) {
        p.poligono(pontos, CREME);
        p.linhas(pontos, TERRA, 2, {.fechada = true});
    }
    std::string tipo_;
};

// The walls go on to the edge of the screen.
class Parede : public Visual {
  public:
    explicit Parede(Cor cor) : cor_(cor) {}
    void desenhar(Pintor& p) override { p.ret(Ret::ao_redor({}, {8000, 8000}), cor_); }

  private:
    Cor cor_;
};

}  // namespace

Sala::Sala(Mundo& mundo, std::string_view qual, Valor predio) : mundo_(mundo), predio_(std::move(predio)) {
    nome = "Sala";
    const Valor salas = dados().obter("interiors")["rooms"];
    chave = salas.tem(qual) ? qual : DESCONHECIDA;
    def = aplicar_edicoes(salas[chave], dados().obter("map_edits")["interiors"][chave]);
    tamanho = Vec2(def["w"].real(10), def["h"].real(10)).piso() * TILE;
    pecas = &criar<Visual>();
    pecas->nome = "Pecas";
    pecas->ordenar_filhos = true;
    nomes = &criar<Visual>();
    nomes->ordem = ESCRITO;
}

void Sala::ao_entrar() {
    def["type"].vista() == "mapa" ? montar_mapa() : montar_de_azulejos();
    pisos();
    criar<Muro>(paredes_);
}

// --- what others ask ---

bool Sala::eh_cela() const { return JS::v(def["cela"]); }

bool Sala::na_saida(Vec2 pe) const {
    const Valor& s = def["exit"];
    if (def["type"].vista() == "mapa")
        return s.eh_dic() && pe.y > s["y"].real() && pe.x > s["x0"].real() && pe.x < s["x1"].real();
    return pe.y > tamanho.y - TILE + 6 && std::abs(pe.x - tamanho.x / 2) < TILE;
}

Vec2 Sala::confinar(Vec2 pe) const {
    const Valor& c = def["confine"];
    if (!c.eh_lista()) return pe;
    return {std::clamp(pe.x, c[0].real(), c[2].real()), std::clamp(pe.y, c[1].real(), c[3].real())};
}

// Whole, and as large as it fits.
void Sala::enquadrar(Camera& camera, double pe) const {
    const Vec2 tela = palco().pixels() - Vec2(0, pe);
    const double cabe = std::min(tela.x / tamanho.x, tela.y / tamanho.y);
    // A little smaller, where that makes all its pixels alike.
    const double par = std::floor(cabe * 2) / 2;
    camera.zoom = par > cabe * QUASE ? par : std::max(1.0, std::round(cabe * 16)) / 16;
    camera.posicao = tamanho / 2 - Jogador::CENTRO + Vec2(0, pe / 2 / camera.zoom);  // it looks at bodies
}

// --- walls ---

bool Sala::tem_pe(Vec2 pe, double meia) const {
    return std::ranges::any_of(def["blocks"].elementos(), [&](const Valor& b) {
        return b[2].real() >= pe.x - meia && b[0].real() <= pe.x + meia && b[3].real() >= pe.y - 10 &&
               b[1].real() <= pe.y + 4;
    });
}

void Sala::pe_de_pessoa(Vec2 pe) { parede({pe.x - MEIO_PE, pe.y - PE_ALTO, 2 * MEIO_PE, PE_ALTO}); }

// --- pictures ---

void Sala::por_imagem(const Textura& t, Vec2 canto, int ordem_, double escala_) {
    if (!t) return;
    auto& s = criar<Sprite>(t);
    s.ancora = {0, 0};
    s.posicao = canto;
    s.escala = {escala_, escala_};
    s.ordem = ordem_;
}

void Sala::pisos() {
    const Valor tilesets = dados().obter("assets_catalog")["tilesets"];
    for (const auto& [onde, p] : def["pisos"].itens()) {
        const Valor& folha = tilesets[p["pack"].vista()];
        const Textura& t = textura(JS::texto(folha["image"]));
        const int colunas = static_cast<int>(folha["columns"].real(t.largura() / TILE));
        const int n = static_cast<int>(p["n"].inteiro()) - 1;
        if (!t || colunas < 1 || n < 0) continue;
        por_imagem(t.regiao({n % colunas * TILE, n / colunas * TILE, TILE, TILE}),
                   Vec2(p["i"].real(), p["j"].real()) * TILE,
                   p["cam"].vista() == "cima" ? ESCRITO + 1 : AZULEJOS);
    }
}

std::unique_ptr<Visual> Sala::movel(std::string_view id, double escala_) const {
    const auto a = mundo_.aparencia(id);
    if (!a) return nullptr;
    std::unique_ptr<Sprite> s;
    if (a->dia.size() > 1) {
        auto anda = std::make_unique<SpriteAnimado>(std::make_shared<const Quadros>(
            Quadros{{"anda", {.quadros = a->dia, .por_segundo = a->dia_fps}}}));
        anda->tocar("anda", static_cast<int>(a->inicio));
        s = std::move(anda);
    } else {
        s = std::make_unique<Sprite>(a->imagem);
    }
    s->ancora = {0.5, 1};
    s->escala = Vec2(1, 1) * (a->escala * escala_);
    return s;
}

// By which line it is sorted: small things that stand on nothing lie on the floor.
double Sala::linha_de(const Valor& sp, Vec2 medida) const {
    if (!sp["depth"].nulo()) return sp["depth"].real() >= 900 ? POR_CIMA_DE_TUDO : sp["depth"].real();
    const Vec2 pe = ponto_de(sp);
    const bool tapete =
        !JS::v(sp["talk"]) && medida.y <= BAIXINHO && !tem_pe(pe, std::max(10.0, medida.x / 2));
    return JS::v(sp["flat"]) || tapete ? NO_CHAO : pe.y;
}

Visual& Sala::por(std::unique_ptr<Visual> coisa, Vec2 pe, double linha_, const Valor& quem) {
    linha_ = quem["dabs"].nulo() ? linha_ + quem["dz"].real() : quem["dabs"].real();
    Visual& v = pecas->juntar(std::move(coisa));
    v.posicao = pe;
    if (linha_ >= POR_CIMA_DE_TUDO)
        v.ordem = POR_CIMA;
    else if (linha_ <= NO_CHAO)
        v.ordem = DEITADO;
    else
        v.adianta = linha_ - pe.y;
    return v;
}

Visual* Sala::ator(const Valor& sp, std::string_view cid) {
    if (!Ator::existe(cid)) return nullptr;
    auto a = std::make_unique<Ator>(cid, 2 * JS::ou(sp["escala"], 1));
    if (a->sprite()) a->sprite()->desvio.y -= 1;
    constexpr const char* DIRS[] = {"down", "left", "right", "up"};
    a->dir = JS::v(a->c()["oneRow"]) ? "down" : DIRS[std::clamp<int64_t>(sp["row"].inteiro(), 0, 3)];
    a->tocar("idle", true);
    return &por(std::move(a), ponto_de(sp), sp["y"].real(), sp);
}

// --- words ---

void Sala::escrever(std::string texto, Vec2 baixo) {
    if (texto.empty()) return;
    auto& l = nomes->criar<Letreiro>();
    l.linha(0, texto, Fontes::letra_do_mundo(11));
    l.posicao = baixo;
}

void Sala::marca(std::string_view tipo, Vec2 onde) {
    auto& m = criar<Marca>(tipo);
    m.posicao = onde - Vec2(0, 4);
    m.ordem = AZULEJOS + 1;
}

// --- a painted room ---

void Sala::montar_mapa() {
    const std::string base = JS::texto(def["base"]);
    if (const auto imagem = imagem_do_pacote(base)) {
        const auto canto = imagem->ler(0, 0);
        criar<Parede>(Cor(canto.r / 255.0, canto.g / 255.0, canto.b / 255.0)).ordem = CHAO - 1;
    }
    por_imagem(textura(base), {}, CHAO, def["baseScale"].real(1));
    if (JS::v(def["top"])) por_imagem(textura(JS::texto(def["top"])), {}, ESCRITO);
    for (size_t j = 0; j < def["solid"].tamanho(); ++j) {
        const std::string_view fileira = def["solid"][j].vista();
        for (size_t i = 0, fim; (i = fileira.find('#', i)) != fileira.npos; i = fim) {
            fim = std::min(fileira.find_first_not_of('#', i), fileira.size());
            parede(Ret(static_cast<double>(i), static_cast<double>(j), static_cast<double>(fim - i), 1));
            Ret& r = paredes_.back();
            r = {r.x * TILE, r.y * TILE, r.w * TILE, TILE};
        }
    }
    for (const Valor& sp : def["sprites"].elementos()) {
        if (JS::v(sp["prop"]))
            montar_movel(sp);
        else if (JS::v(sp["cid"]))
            montar_pessoa(sp);
        else
            montar_figura(sp);
    }

    const Valor& dono = predio_["npc"];
    const bool ha_dono = JS::v(dono["cid"]) && !JS::v(def["noNpc"]);
    const bool pintado = std::ranges::any_of(def["sprites"].elementos(), [&](const Valor& s) {
        return JS::v(s["talk"]) && s["talk"] == dono["cid"];
    });
    if (ha_dono && !npc_posto_ && !pintado && !JS::v(def["npcTalk"]) && JS::v(def["npcSpot"])) {
        const Vec2 pe = ponto_de(def["npcSpot"]);
        por_dono(pe, def["npcSpot"]);
    }
    for (const Valor& u : def["uses"].elementos())
        interativos.push_back({.papel = JS::texto(u["role"]),
                               .onde = ponto_de(u),
                               .bau = JS::texto(u["bau"]),
                               .rotulo = JS::texto(u["label"])});
    for (const Valor& b : def["blocks"].elementos()) parede(retangulo(b));
    if (ha_dono && JS::v(def["npcTalk"]))
        interativos.push_back({.papel = "npc", .onde = ponto_de(def["npcTalk"]), .npc = dono});
    saidas();
    if (JS::v(def["morador"])) criar<Passeio>(*this, def["morador"]);
}

void Sala::saidas() {
    entrada = JS::v(def["spawn"]) ? ponto_de(def["spawn"]) : Vec2(tamanho.x / 2, tamanho.y - TILE);
    for (const Valor& l : def["links"].elementos()) {
        const std::string rotulo = JS::texto(l["label"]);
        const bool sobe =
            rotulo.find("subir") != std::string::npos || rotulo.find("Subir") != std::string::npos;
        marca(JS::v(l["at"]) ? "porta" : sobe ? "subir" : "descer", ponto_de(l));
        interativos.push_back({.papel = "escada", .onde = ponto_de(l), .elo = l, .rotulo = rotulo});
        if (JS::v(predio_["via"]) && l["to"] == predio_["via"]) entrada = ponto_de(l);
    }
    const Valor& s = def["exit"];
    if (!s.eh_dic()) return;
    const Vec2 meio((s["x0"].real() + s["x1"].real()) / 2, s["y"].real() + 4);
    marca("saida", meio);
    escrever("Saída", meio - Vec2(0, 16));
    // Its bubble lies on the sign: above it stands who has just come in.
    interativos.push_back({.papel = "saida", .onde = meio, .alto = -30});
}

void Sala::montar_movel(const Valor& sp) {
    const std::string id = JS::texto(sp["prop"]);
    auto m = movel(id, 1);
    if (!m) return;
    const Valor c = dados().obter("assets_catalog")["props"][id];
    const Vec2 medida = Vec2(c["width"].real(), c["height"].real()) * c["scale"].real(1);
    por(std::move(m), ponto_de(sp), linha_de(sp, medida), sp);
    if (!JS::v(sp["flat"])) sombrear(id, ponto_de(sp));
    if (const Valor& luz = c["luz"]; luz.eh_dic())
        luzes.push_back({ponto_de(sp).x, ponto_de(sp).y + luz["dy"].real(), luz["raio"].real(), 0.9});
}

// It darkens the wall behind it and the floor at its feet.
void Sala::sombrear(std::string_view movel, Vec2 pe) {
    const auto a = mundo_.aparencia(movel);
    auto& s = criar<Sprite>(a->imagem);
    s.ancora = {0.5, 1};
    s.escala = Vec2(1, 1) * a->escala;
    s.posicao = pe + Vec2(6, 4);
    s.tinta = SOMBRA_DO_MOVEL;
    s.ordem = DEITADO + 1;
}

void Sala::montar_pessoa(const Valor& sp) {
    const Vec2 pe = ponto_de(sp);
    Visual* a = ator(sp, sp["cid"].vista());
    if (JS::v(sp["bicho"])) {
        if (a) criar<Passeio>(*this, *static_cast<Ator*>(a), sp["bicho"]);
        return;
    }
    pe_de_pessoa(pe);
    const Valor& dono = predio_["npc"];
    const bool eh_o_dono = dono.eh_dic() && (dono["cid"] == sp["cid"] || JS::v(sp["loja"]));
    npc_posto_ |= eh_o_dono;
    // Who trades here without being told so by the door knows it from the room itself.
    const Valor dele = dic(
        {{"cid", sp["cid"]}, {"shop", sp["loja"].eh_texto() ? sp["loja"] : Valor()}, {"label", sp["label"]}});
    const Valor npc = eh_o_dono ? dono : dele;
    const double alto = a ? static_cast<Ator*>(a)->altura() : 0;
    const double acima = JS::ou(sp["labelDy"], alto + ACIMA);
    escrever(Pessoas::nome(npc), pe - Vec2(0, acima));
    interativos.push_back({.papel = "npc", .onde = pe, .npc = npc, .alto = acima + NOME});
}

void Sala::por_dono(Vec2 pe, const Valor& lugar) {
    const Valor& dono = predio_["npc"];
    const Visual* a = ator(lugar, dono["cid"].vista());
    const double acima = (a ? static_cast<const Ator*>(a)->altura() : 0) + ACIMA;
    escrever(Pessoas::nome(dono), pe - Vec2(0, acima));
    pe_de_pessoa(pe);
    interativos.push_back({.papel = "npc", .onde = pe, .npc = dono, .alto = acima + NOME});
}

// A picture, which may show somebody.
void Sala::montar_figura(const Valor& sp) {
    const Textura& t = textura(JS::texto(sp["image"]));
    if (!t) return;
    const Vec2 medida(sp["fw"].real(t.largura()), sp["fh"].real(t.altura())), pe = ponto_de(sp);
    const int quadros = static_cast<int>(sp["frames"].inteiro(1));
    std::unique_ptr<Sprite> s;
    if (quadros > 1 && medida.x >= 1 && medida.y >= 1) {
        auto anda = std::make_unique<SpriteAnimado>(Passeio::folha(sp));
        anda->tocar("anda");
        s = std::move(anda);
    } else {
        s = std::make_unique<Sprite>(t);
    }
    s->ancora = {0.5, 1};
    Visual& posta = por(std::move(s), pe, linha_de(sp, medida), sp);
    if (!JS::v(sp["talk"])) return;
    if (sp["talk"] == def["morador"]["cid"]) posta.nome = "Caldeirao";
    if (!tem_pe(pe, MEIO_PE)) pe_de_pessoa(pe);
    const double d = sp["labelDy"].real(JS::ou(sp["fh"], 40));
    escrever(JS::texto(sp["label"]), pe - Vec2(0, d + 2));
    const Valor& dono = predio_["npc"];
    Valor npc = dic({{"cid", sp["talk"]}, {"shop", sp["shop"]}, {"label", sp["label"]}});
    if (!JS::v(sp["shop"]) && dono.eh_dic() && dono["cid"] == sp["talk"]) npc = dono;
    interativos.push_back({.papel = "npc", .onde = pe, .npc = npc, .alto = d + NOME});
}
