#include "ferramentas/galeria/esbocos/lugares.h"

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/painel_regiao.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/mundo/camera_jogo.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double T = Mundo::T;
constexpr int ATRAS = -60;

class Chao : public Visual {
  public:
    explicit Chao(Valor def) : def_(std::move(def)) {
        ordem = ATRAS;
        desenho_guardado(true);
    }
    void desenhar(Pintor& p) override {
        const double largura = def_["w"].real(), altura = def_["h"].real();
        p.ret(Ret(0, 0, largura * T, altura * T).crescido(4000), PRETO);
        const Valor& folha = def_["tiles"]["tilesets"][0];
        const Textura& t = textura(JS::texto(folha["image"]));
        const auto colunas = folha["cols"].inteiro(), primeiro = folha["first"].inteiro(),
                   w = static_cast<int64_t>(largura);
        for (const Valor& camada : def_["tiles"]["camadas"].elementos()) {
            const Valor& casas = camada["cells"];
            for (size_t i = 0; i + 1 < casas.tamanho(); i += 2) {
                const int64_t onde = casas[i].inteiro(), qual = casas[i + 1].inteiro() - primeiro;
                p.imagem(t.regiao(Ret(Vec2(qual % colunas, qual / colunas) * T, {T, T})),
                         Ret(Vec2(onde % w, onde / w) * T, {T, T}));
            }
        }
    }

  private:
    Valor def_;
};

}  // namespace

Vec2 ir_a_masmorra(Hud& hud, const std::string& id, Vec2 onde) {
    Jogo& jogo = hud.jogo;
    const Valor def = dados().obter("masmorras")["masmorras"][id];
    const auto [x, y] = RegrasMasmorras::origem(id);
    const Vec2 canto(x, y);
    jogo.mundo->criar<Chao>(def).posicao = canto;
    for (const Valor& s : def["sprites"].elementos()) {
        const Textura& t = textura(JS::texto(s["image"]));
        if (!t) continue;
        auto& coisa = jogo.mundo->objetos.criar<Sprite>(t);
        coisa.ancora = {0.5, 1};
        coisa.posicao = canto + Vec2(s["x"].real(), s["y"].real());
    }
    jogo.trocar_cena({.tipo = Cena::Tipo::Masmorra,
                      .objetos = &jogo.mundo->objetos,
                      .nomes = &jogo.mundo->nomes,
                      .mapa = "masm:" + id,
                      .volta = jogo.jogador->posicao});
    jogo.jogador->posicao = canto + onde;
    jogo.camera->limites = Ret(canto, Vec2(def["w"].real(), def["h"].real()) * T);
    jogo.camera->posicao = jogo.jogador->posicao;
    jogo.clima->masmorra = true;
    const double nivel = dados().obter("bosses")["chefes"][def["chefe"].vista()]["nivel"].real();
    hud.depois(0.5, [&hud, def, nivel] { hud.regiao->nomear(def["nome"].texto(), frase("Lv %s", nivel)); });
    return canto;
}

void por_gente(Hud& hud, std::initializer_list<Gente> todos) {
    Outros& outros = *hud.jogo.outros;
    for (const Gente& g : todos) {
        Outro& o = outros.jogadores["s" + std::to_string(outros.jogadores.size())];
        o.ficha = dic(
            {{"nome", g.nome}, {"classe", g.classe}, {"nivel", g.nivel}, {"gn", g.guilda}, {"cor", g.cor}});
        o.visto = true;
        o.pos = hud.jogo.jogador->centro() + g.onde;
        o.dir = g.dir, o.anim = g.anim, o.vida = g.vida, o.mana = g.vida;
        o.rastro.receber(o.pos, false, laco().agora());
    }
}

Ator& por_figura(Hud& hud, const char* cid, Vec2 onde, const char* dir, double escala) {
    auto& a = hud.jogo.cena().objetos->criar<Ator>(cid, escala);
    a.posicao = onde;
    a.dir = dir;
    a.tocar("idle", true);
    return a;
}
