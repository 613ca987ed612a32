/*
 * Builds a figure from its entry in the `characters` table and keeps its pictures, step and shadow
 * in line with what it is told to do. montar reads the entry, makes shadow and sprite and starts
 * idle; tocar then chooses animation and direction, has the sheet cut on first use and hands the
 * sprite a key such as walk:down. Cut sheets lie in a cupboard per thread, which is emptied when
 * window or tables change. Set dir before tocar, and call andar_a after it, because it adjusts the
 * step being played. heroi_de picks a hero's figure from a list of candidates.
 */
#include "cliente/atores/ator.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/atores/direcao.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/palco/palco.h"

namespace {

// These are the directions used when an entry lists none, and also the order of their rows when it
// names no other order.
constexpr const char* QUATRO[] = {"down", "left", "right", "up"};
constexpr const char* DULR[] = {"down", "up", "left", "right"};
constexpr std::string_view ULTIMO_RECURSO = "CHR_HEROI_ESPADA_v01";

// One turn of the legs carries a body so many times its own height.
constexpr double PASSADA = 1.25, PASSADA_CORRENDO = 1.6;
constexpr double MAIS_LENTO = 0.5, MAIS_RAPIDO = 2;

int64_t indice_de(const Valor& nomes, std::string_view nome) {
    for (size_t i = 0; i < nomes.tamanho(); ++i)
        if (nomes[i].vista() == nome) return static_cast<int64_t>(i);
    return -1;
}

std::vector<std::string> direcoes(const Valor& c) {
    std::vector<std::string> d;
    for (const Valor& nome : c["dirs"].elementos()) d.push_back(nome.texto());
    if (d.empty()) d.assign(std::begin(QUATRO), std::end(QUATRO));
    return d;
}

// The row of the sheet on which that direction is drawn.
int64_t fileira(const Valor& c, const Valor& anim, const std::string& dir, int64_t lugar) {
    // The first rule that fits wins: a single row for all directions, then the entry's own list,
    // then the animation's row order, then DULR. The direction left, for example, is row 1 in the
    // order of QUATRO and row 2 in that of DULR.
    if (JS::v(c["oneRow"])) return 0;
    if (c["dirs"].eh_lista()) return lugar;
    if (const int64_t propria = indice_de(anim["ordemLinhas"], dir); propria >= 0) return propria;
    if (c["dirOrder"].vista() == "DULR")
        return std::ranges::find(DULR, dir, [](const char* d) { return std::string_view(d); }) - DULR;
    return lugar;
}

// The pictures of one kind of figure. An animation is loaded when somebody first plays it.
struct Folhas {
    std::shared_ptr<Quadros> quadros = std::make_shared<Quadros>();
    std::vector<std::string> carregadas;
    Valor c;

    void carregar(std::string_view nome) {
        // The name is noted before the sheet is looked at, so an animation without picture or
        // frames is not tried again at each call.
        if (std::ranges::find(carregadas, nome) != carregadas.end()) return;
        carregadas.emplace_back(nome);
        const Valor& anim = c["anims"][nome];
        const Textura& folha = textura(anim["image"].vista());
        const int64_t n = anim["frames"].inteiro();
        if (!folha || n <= 0) return;
        const int altura = static_cast<int>(c["frame"].inteiro(32));
        const int largura = static_cast<int>(c["frameW"].inteiro(altura));
        const auto dirs = direcoes(c);
        for (size_t i = 0; i < dirs.size(); ++i) {
            const int64_t r0 = fileira(c, anim, dirs[i], static_cast<int64_t>(i));
            // The clamp needs n to be at least 1, which the test above ensures. With 8 frames at 8
            // per second and a row that uses 6, the rate becomes 6 and the row still lasts one
            // second. Rows are counted in full width all the same: row 2 starts at picture 16.
            const int64_t usados = std::clamp(anim["framesPorLinha"][r0].inteiro(n), int64_t{1}, n);
            Sequencia s;
            s.quadros =
                cortar_folha(folha, largura, altura, static_cast<int>(usados), static_cast<int>(r0 * n));
            // A row with fewer pictures takes as long as a full one.
            s.por_segundo = anim["fps"].real(8) * static_cast<double>(usados) / static_cast<double>(n);
            s.repete = anim["repeat"].inteiro(-1) == -1;
            if (!s.quadros.empty())
                quadros->insert_or_assign(std::string(nome) + ":" + dirs[i], std::move(s));
        }
    }
};

// Pictures go with the window, and figures may be described anew while the game runs.
struct Armario {
    std::map<std::string, Folhas, std::less<>> por_id;
    Vida::Elo janela;
    uint64_t versao = 0;
};

// The reference holds until the cupboard is emptied, which a later call may do, so take it afresh
// instead of storing it. Adding another figure does not move it, since a map leaves its entries in
// place.
Folhas& folhas_de(std::string_view id) {
    static thread_local Armario armario;
    if (armario.janela.expired() || armario.versao != dados().versao()) {
        armario.por_id.clear();
        armario.janela = palco().raiz().vida().elo();
        armario.versao = dados().versao();
    }
    auto achada = armario.por_id.find(id);
    if (achada == armario.por_id.end()) {
        achada = armario.por_id.emplace(id, Folhas{}).first;
        achada->second.c = Ator::dados_de(id);
    }
    return achada->second;
}

bool tem_corpo(std::string_view id) {
    if (id.empty()) return false;
    const Valor idle = Ator::dados_de(id)["anims"]["idle"];
    return idle.eh_dic() && pacote().existe(idle["image"].vista());
}

std::string maiusculas(std::string_view t) {
    std::string m(t);
    for (char& c : m)
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    return m;
}

// The first specialization that people can have now.
const Valor& primeira_viva(const Valor& cls) {
    // A reference is returned, so a null value that outlives the call must be there for a class
    // with nothing to offer.
    static const Valor nenhuma;
    for (const Valor& s : cls["specializations"].elementos())
        if (!JS::v(s["guardada"])) return s;
    return nenhuma;
}

// What a hero of this class and specialization may look like, the best first.
std::vector<std::string> candidatas(const Valor& ch) {
    // The order is the preference. An id may be empty or name no figure at all; heroi_de passes
    // over those that have no body.
    std::vector<std::string> ids;
    const auto mais = [&](const Valor& v) { ids.push_back(v.texto()); };

    const Valor& posta = ch["equipment"]["skin"];
    const Valor& skin = posta.eh_dic() ? posta["id"] : posta;
    if (skin.eh_texto()) mais(dados().obter("items")["items"][skin.vista()]["skin"]["char"]);

    const Valor tabela = dados().obter("classes");
    const Valor cls = com_id(tabela["classes"], ch["classId"]);
    const double nivel = ch["level"].real();
    // Below the final level, 40 unless the table says otherwise, the early skin goes before those
    // of the specialization: it is tried at level 12, but not at 40 and not when the record has no
    // level.
    if (nivel > 0 && nivel < JS::ou(tabela["spritesPorNivel"]["final"], 40)) mais(cls["heroSkinNv20"]);

    const Valor& viva = primeira_viva(cls);
    const Valor spec_id = JS::ou(ch["specId"], viva["id"]);
    Valor spec;
    // The search runs through all classes, so a specialization is found even if it does not belong
    // to classId.
    for (const Valor& c : tabela["classes"].elementos())
        if (spec.nulo()) spec = com_id(c["specializations"], spec_id.vista());

    if (dados().obter("game")["heroisNovos"]["ligado"].logico(true)) {
        Valor nova_viva;
        for (const Valor& s : cls["specializations"].elementos())
            if (nova_viva.nulo() && !JS::v(s["guardada"]) && JS::v(s["heroSkinNovo"]))
                nova_viva = s["heroSkinNovo"];
        // A specialization marked guardada falls back on the new skin of its class, or else on the
        // first new skin among the unmarked specializations. One without the mark gets the class's
        // new skin only if it has a heroSkin itself.
        const bool guardada = JS::v(spec["guardada"]);
        mais(spec["heroSkinNovo"]);
        if (JS::v(spec["heroSkin"]) && !guardada) mais(cls["heroSkinNovo"]);
        if (guardada) mais(JS::ou(cls["heroSkinNovo"], nova_viva));
    }
    mais(spec["heroSkin"]);
    if (JS::v(spec_id))
        for (const char* edicao : {"_v02", "_v01"})
            ids.push_back("CHR_HEROI_" + maiusculas(spec_id.vista()) + edicao);
    mais(cls["heroSkin"]);
    return ids;
}

}  // namespace

Ator::Ator(std::string_view cid, double escala) {
    firme = true;
    if (!cid.empty()) montar(cid, escala);
}

void Ator::montar(std::string_view cid, double escala_dele) {
    if (sombra_) sombra_->liberar();
    if (sprite_) sprite_->liberar();
    sombra_ = nullptr, sprite_ = nullptr;
    cid_ = cid, anim_.clear(), pedida_.clear();
    dir = "down", altura_ = 0;
    c_ = dados_de(cid);
    // Without an entry there is no sprite, and tocar, andar_a and tocando all test for that before
    // they do anything.
    if (c_.nulo()) {
        std::fprintf(stderr, "[ator] personagem sem cadastro: %s\n", cid_.c_str());
        return;
    }
    const Valor& dirs = c_["dirs"];
    if (!dirs.vazio()) dir = indice_de(dirs, "S") >= 0 ? "S" : dirs[0].texto();

    const double alto = c_["frame"].real(32), largo = c_["frameW"].real(alto);
    const Valor caixa = c_["bbox"].eh_lista() ? c_["bbox"] : lista({0, 0, largo, alto});
    const double s = escala_dele * c_["scale"].real(1);
    altura_ = (caixa[3].real() - caixa[1].real()) * s;
    if (const Textura& t = textura(c_["sombra"].vista())) {
        sombra_ = &criar<Sprite>(t);
        sombra_->desvio = {0, 1};
        sombra_->escala = {s, s};
    }
    // The set may still be empty here. The tocar at the end fills it, and the sprite sees the new
    // sequences because it was given the same set.
    sprite_ = &criar<SpriteAnimado>(folhas_de(cid).quadros);
    sprite_->nome = "Desenho";
    sprite_->ancora = {0, 0};
    // The box is left, top, right, bottom. For 8, 4, 40, 60 the drawing is shifted by -24 and -58,
    // so that the middle of the box comes over the point; at a scale of 2 the height above is 112.
    sprite_->desvio = {-(caixa[0].real() + caixa[2].real()) / 2, -(caixa[3].real() - 2)};
    sprite_->escala = {s, s};
    tocar("idle");
}

double Ator::altura_do_quadro() const {
    return sprite_ && sprite_->textura ? sprite_->textura.altura() * std::abs(sprite_->escala.y) : 64;
}

// The colon must follow the name directly, so that a longer name with the same beginning does not
// count. The size test comes first to keep the index inside the string.
bool Ator::tocando(std::string_view nome) const {
    return sprite_ && sprite_->tocando() && anim_.size() > nome.size() && anim_.starts_with(nome) &&
           anim_[nome.size()] == ':';
}

void Ator::tocar(std::string_view nome, bool forcar) {
    if (!sprite_) return;
    // The same wish costs nothing while it plays, but an animation that has run out starts again.
    if (!forcar && pedida_ == nome && dir_pedida_ == dir && sprite_->tocando()) return;

    const Valor& anims = c_["anims"];
    std::string_view qual = nome;
    if (!anims.tem(qual)) qual = qual == "run" && anims.tem("walk") ? "walk" : "idle";
    const Valor& dirs = c_["dirs"];
    // dir keeps the caller's word; only the key is translated into a direction that the sheet has.
    const std::string d = !dirs.vazio() && indice_de(dirs, dir) < 0 ? dir8(dir) : dir;
    Folhas& folhas = folhas_de(cid_);
    folhas.carregar(qual);
    deitar_sombra();
    const std::string chave = std::string(qual) + ":" + d;
    // If the sequence is missing, the former one goes on. pedida_ is left as it was, so the next
    // call tries again.
    if (!folhas.quadros->contains(chave)) return;
    // The tables may have come anew since this figure was made.
    if (sprite_->quadros() != folhas.quadros.get()) sprite_->por_quadros(folhas.quadros);
    // What was asked for is kept, not its replacement: a run shown as walk can then also leave
    // early on the next frame.
    pedida_ = nome, dir_pedida_ = dir;
    if (chave == anim_ && sprite_->tocando() && !forcar) return;

    // Turning about does not break the step.
    const bool mesmo_passo = !forcar && tocando(qual);
    const int quadro = mesmo_passo ? sprite_->quadro() : 0;
    // A mere turn keeps the speed that andar_a or an attack has set. vel_atq is used up by
    // whatever starts next, attack or not, so it cannot wait for a later blow.
    if (!mesmo_passo) sprite_->velocidade = qual == "attack" && vel_atq > 1 ? vel_atq : 1;
    vel_atq = 0;
    anim_ = chave;
    sprite_->tocar(chave, quadro);
}

// A cart and whoever pulls it are longer than broad.
void Ator::deitar_sombra() {
    const Valor& de_lado = c_["sombraDeLado"];
    if (!sombra_ || !de_lado.eh_lista()) return;
    const int frente = dir == "left" ? -1 : dir == "right" ? 1 : 0;
    sombra_->textura = textura(frente ? de_lado[0].vista() : c_["sombra"].vista());
    sombra_->desvio.x = frente * de_lado[1].real();
}

void Ator::andar_a(double px_por_s) {
    const bool correndo = tocando("run");
    if (!sprite_ || altura_ <= 0 || (!correndo && !tocando("walk"))) return;
    // tocar sets anim_ only after finding its key in the set that the sprite plays from, so this
    // find has a result.
    const Sequencia& s = sprite_->quadros()->find(anim_)->second;
    // A figure 100 high covers 125 pixels with one turn of the legs when walking. At 100 pixels
    // per second that makes 0.8 turns, and with 8 pictures at 8 per second the sprite runs at
    // speed 0.8.
    const double voltas = px_por_s / (altura_ * (correndo ? PASSADA_CORRENDO : PASSADA));
    const double fator = voltas * static_cast<double>(s.quadros.size()) / std::max(0.1, s.por_segundo);
    sprite_->velocidade = std::clamp(fator, MAIS_LENTO, MAIS_RAPIDO);
}

void Ator::virar(double dx, double dy) {
    // An arrow without length would come out as down, so a body that stands still keeps its
    // direction.
    if (dx != 0 || dy != 0) dir = direcao_de({dx, dy});
}

Valor Ator::dados_de(std::string_view id) { return dados().obter("characters")["characters"][id]; }

std::shared_ptr<const Quadros> Ator::frames_de(std::string_view id) {
    Folhas& f = folhas_de(id);
    // tocar loads one animation at a time; whoever asks for the whole set needs each one in the
    // entry loaded first.
    for (const auto& [nome, anim] : f.c["anims"].itens()) f.carregar(nome);
    return f.quadros;
}

const char* Ator::dir8(std::string_view d) {
    return d == "up" ? "N" : d == "left" ? "O" : d == "right" ? "L" : "S";
}

std::string Ator::heroi_de(const Valor& ch) {
    for (std::string& id : candidatas(ch))
        if (tem_corpo(id)) return std::move(id);
    return std::string(ULTIMO_RECURSO);
}
