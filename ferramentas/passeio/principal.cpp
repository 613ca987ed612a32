// A walk through the world as players see it, without a server:
//
//   passeio 430,1540                            a window; walk with the arrow keys, Shift runs
//   passeio --fotos=/tmp/f 430,1540,12 600,700,14,chuva 1880,1330,21,,1
//                                               pictures, one for each place
//
// A place is tile x, tile y, hour, weather ("chuva", "neve", "areia", "seco"; the hour's own when left out),
// zoom.
//   --tamanho=1280x720    of the picture or window
//   --escala=2.6          screen pixels a point, as on a phone
//   --heroi=CHR_…         who walks; "nenhum" for nobody
//   --sem-cores           the colours as they are drawn
//   --andar=dx,dy         before the picture the hero rides so many tiles, and holes in the ground are
//   counted
//   --efeito=FX_CUSTOM_…  plays the effect whose pictures begin so, without their numbers
#include <cstdio>
#include <cstdlib>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/mundo/clima.h"
#include "cliente/mundo/cores_vivas.h"
#include "cliente/mundo/mundo.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/palco.h"
#include "motor/palco/vista.h"

namespace {

constexpr double QUADRO = 1.0 / 60;

std::vector<std::string> partes(const std::string& texto, char onde) {
    std::vector<std::string> r(1);
    for (const char c : texto)
        if (c == onde)
            r.emplace_back();
        else
            r.back() += c;
    return r;
}

struct Lugar {
    Vec2 tile;
    double hora = 12, zoom = 2;
    std::string tempo;

    static Lugar ler(const std::string& texto) {
        auto p = partes(texto, ',');
        p.resize(5);
        Lugar l;
        l.tile = {std::atof(p[0].c_str()), std::atof(p[1].c_str())};
        if (!p[2].empty()) l.hora = std::atof(p[2].c_str());
        l.tempo = p[3];
        if (!p[4].empty()) l.zoom = std::atof(p[4].c_str());
        return l;
    }
};

// The weather that somebody wants to see, everywhere and always; "" gives it back to the hour.
void forcar_tempo(const std::string& qual) {
    static const Valor do_pacote = dados().obter("game");
    if (qual.empty()) return dados().trocar("game", do_pacote);
    const Valor game = do_pacote.clonar(), clima = game.dic_em("clima");
    for (const char* tipo : {"chuva", "neve", "areia"}) {
        const Valor biomas = lista();
        for (const char* b :
             {"campo", "floresta", "praia", "deserto", "neve", "pantano", "mortos", "rochoso", "amaldicoada"})
            if (qual == tipo) biomas.juntar(b);
        clima.por(tipo, dic({{"biomas", biomas}, {"horas", lista({lista({0, 24})})}}));
    }
    dados().trocar("game", game);
}

class Passeio : public Visual {
  public:
    Passeio(const Argumentos& a, const Lugar& l)
        : lugar_(l), heroi_(a.valor("heroi")), cores_(!a.tem("sem-cores")) {}

    void ao_entrar() override {
        forcar_tempo(lugar_.tempo);
        mundo_ = &criar<Mundo>();
        jogador_ = &mundo_->objetos.criar<Jogador>(heroi_.empty() ? "CHR_HEROI_ESPADA_v01" : heroi_);
        jogador_->visivel = heroi_ != "nenhum";
        jogador_->posicao = lugar_.tile * TILE + Vec2(16, 16);
        camera_ = &criar<Camera>();
        camera_->zoom = lugar_.zoom;
        camera_->tornar_atual();
        auto& clima = criar<Clima>(*mundo_, jogador_);
        clima.hora_fixa = lugar_.hora;
        if (cores_) CoresVivas::aplicar(*this);
        seguir();
        mundo_->atualizar(true);
    }
    void ao_quadro(double) override { seguir(); }

    Mundo& mundo() { return *mundo_; }
    Jogador& jogador() { return *jogador_; }

    // Is there a chunk in view that is not there yet?
    bool com_buraco() const {
        const Ret v = camera_->visivel();
        const double lado = mundo_->mapa.CH * TILE;
        for (int y = static_cast<int>(v.y / lado); y * lado < v.baixo(); ++y)
            for (int x = static_cast<int>(v.x / lado); x * lado < v.direita(); ++x)
                if (!mundo_->achar("P_" + std::to_string(x) + "_" + std::to_string(y))) return true;
        return false;
    }
    void tocar(const std::string& efeito) {
        if (efeito.empty()) return;
        const Vec2 onde = jogador_->posicao - Vec2(0, 25);
        std::vector<Textura> quadros;
        for (const std::string& nome : Fx::parte(efeito, "")) quadros.push_back(Efeitos::textura(nome));
        if (!Fx::tocar(mundo_->objetos, quadros, onde, {.voltas = 10000, .escala = 0.7}))
            std::fprintf(stderr, "no pictures of %s\n", efeito.c_str());
    }

  private:
    void seguir() {
        camera_->posicao = mundo_->centro = jogador_->posicao;
        jogador_->encoberto = mundo_->heroi_encoberto;
    }

    Lugar lugar_;
    std::string heroi_;
    bool cores_;
    Mundo* mundo_ = nullptr;
    Jogador* jogador_ = nullptr;
    Camera* camera_ = nullptr;
};

void fotografar(Palco& janela, const Argumentos& a, const Lugar& lugar, const std::string& arquivo) {
    auto& passeio = janela.raiz().criar<Passeio>(a, lugar);
    if (const std::string caminho = a.valor("andar"); !caminho.empty()) {
        const Vec2 passo = Lugar::ler(caminho).tile * TILE;
        const int quadros =
            static_cast<int>(passo.comprimento() / 400 / QUADRO);  // as fast as anybody travels
        int buracos = 0;
        for (int i = 0; i < quadros; ++i) {
            passeio.jogador().posicao += passo / quadros;
            janela.quadro(QUADRO);
            buracos += passeio.com_buraco();
        }
        std::printf("%d of %d frames on the way had holes\n", buracos, quadros);
    }
    passeio.tocar(a.valor("efeito"));
    for (int i = 0; i < 30; ++i) janela.quadro(QUADRO);
    const auto& c = janela.contas();
    std::printf("%s  %d chunks, %d draw calls, %d things drawn, %.2f ms\n", arquivo.c_str(),
                passeio.mundo().carregados(), c.chamadas, c.visuais, c.trabalho_ms);
    if (!gravar_imagem(janela.foto(), arquivo)) std::fprintf(stderr, "could not write %s\n", arquivo.c_str());
    passeio.liberar();
    janela.quadro(QUADRO);
}

}  // namespace

int main(int argc, char** argv) {
    const Argumentos a(argc, argv);
    std::vector<Lugar> lugares;
    for (int i = 1; i < argc; ++i)
        if (argv[i][0] != '-') lugares.push_back(Lugar::ler(argv[i]));
    if (lugares.empty()) {
        std::fprintf(stderr, "passeio [--fotos=FOLDER] TILE_X,TILE_Y[,HOUR[,WEATHER[,ZOOM]]] …\n");
        return 2;
    }
    const std::string fotos = a.valor("fotos");
    if (!fotos.empty()) setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const auto tamanho = partes(a.valor("tamanho").empty() ? "1280x720" : a.valor("tamanho"), 'x');
    Palco janela({.titulo = "Passeio",
                  .largura = std::atoi(tamanho[0].c_str()),
                  .altura = std::atoi(tamanho.back().c_str()),
                  .sincronizar = fotos.empty()});
    if (const std::string escala = a.valor("escala"); !escala.empty())
        janela.por_escala(std::atof(escala.c_str()));
    if (fotos.empty()) {
        janela.raiz().criar<Passeio>(a, lugares[0]).tocar(a.valor("efeito"));
        while (janela.quadro()) {
        }
        return 0;
    }
    for (size_t i = 0; i < lugares.size(); ++i)
        fotografar(janela, a, lugares[i], fotos + "/" + std::to_string(i + 1) + ".png");
    return 0;
}
