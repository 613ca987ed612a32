/*
 * Plays effects, music and weather, choosing files and volumes from the audio table. An effect
 * goes from its id through resolve to one of several shared voices, while music and weather have a
 * voice each and are faded in and out. For music, querida_ is what is wanted and tocando_ what
 * sounds; they differ while a change waits or fades, and the delayed steps compare them before
 * they act. The place, the boss flag and the preview all end in pedir_musica.
 */
#include "cliente/som/som.h"

#include <algorithm>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "motor/palco/palco.h"
#include "motor/palco/texto/utf8.h"

namespace {

// The lower end of the fades: -60 dB is a thousandth of the amplitude.
constexpr double CALADO_DB = -60;
constexpr size_t REGISTROS = 300;
constexpr int64_t REPETE_MS = 40;  // the same sound twice within this sounds once
// Notices wait for each other, but what comes too late is no news any more.
constexpr int64_t AVISO_FOLGA_MS = 30, AVISO_DESISTE_MS = 4000, AVISO_PAUSA_MS = 60, AVISO_VOLTA_MS = 20;
constexpr double SUMIR_S = 1.5, SUMIR_MUDO_S = 0.5;
constexpr double CLIMA_SUMIR_S = 1.5, CLIMA_ESPERA_S = 1.6, CLIMA_ENTRAR_S = 2;

Valor tabela() { return dados().obter("audio"); }

double volume_de(std::string_view chave, double padrao) { return config().get_(chave, padrao).real(); }

}  // namespace

Som& som() {
    static Ref<Som> unico;
    if (!unico) unico = palco().raiz().criar<Som>();
    return *unico;
}

void Som::ao_entrar() {
    nome = "Som";
    for (Voz*& v : vozes_) v = &criar<Voz>("Efeitos");
    musica_ = &criar<Voz>("Musica");
    tempo_ = &criar<Voz>("Ambiente");
    musica_->terminou.ligar(vida(), [this] { musica_acabou(); });
    volumes();
}

void Som::ao_quadro(double dt) { trovejar(dt); }

void Som::anotar(std::string_view id, std::string_view som, const char* como) {
    log.push_back({laco().agora().ms, std::string(id), std::string(som), como});
    if (log.size() > REGISTROS) log.pop_front();
}

void Som::volumes() {
    mesa().por_volume("", linear_para_db(volume_de("master", 0.8)));
    mesa().por_volume("Musica", linear_para_db(volume_de("music", 0.5)));
    mesa().por_volume("Efeitos", linear_para_db(volume_de("sfx", 0.8)));
    mesa().por_volume("Ambiente", linear_para_db(volume_de("ambient", 0.6)));
    // Music wanted at volume 0 was not started but is still in querida_, so it begins when the
    // player turns the volume up.
    if (!querida_.empty() && tocando_.empty() && volume_de("music", 0.5) > 0) comecar_musica(querida_);
}

// --- effects ---

std::string Som::resolve(std::string_view id) const {
    // The hero's specialisation goes before his class, and that before its base class. If none has
    // a sound of its own, the general shortcut counts, and at last the id itself.
    const Valor audio = tabela(), por_classe = audio["porClasse"], ch = estado().character;
    const std::string classe = ch["classId"].texto();
    for (const std::string& de : {ch["specId"].texto(), classe, RegrasClasses::base(classe)})
        if (const Valor& proprio = por_classe[de][id]; JS::v(proprio)) return proprio.texto();
    return JS::ou(audio["atalhos"][id], id);
}

Voz& Som::voz_livre() {
    const auto livre = std::ranges::find_if(vozes_, [](const Voz* v) { return !v->tocando(); });
    // When all voices are busy the first one is taken, and what it was playing gives way.
    return livre == vozes_.end() ? *vozes_[0] : **livre;
}

int64_t Som::escolher_arquivo(int64_t quantos, int64_t ultimo) const {
    // Avoids the same file twice running: of 3 files with 2 played last, a draw of 2 becomes 0.
    // There must be at least one file.
    const auto qual = sorte().inteiro(0, quantos - 1);
    return quantos > 1 && qual == ultimo ? (qual + 1) % quantos : qual;
}

void Som::efeito(std::string_view id) {
    const std::string qual = resolve(id);
    const Valor s = tabela()["sons"][qual];
    if (!s.eh_dic()) return anotar(id, qual, "sem som");

    const Monotonico agora = laco().agora();
    const bool aviso = s["grupo"].vista() == "avisos";
    // With 500 ms left, the notice is tried again after 520 ms and goes through all the checks
    // anew. From 4000 ms on it is dropped, and an overlap of up to 30 ms is let through.
    if (const int64_t falta = aviso_livre_ - agora; aviso && falta > AVISO_FOLGA_MS) {
        if (falta < AVISO_DESISTE_MS)
            depois(static_cast<double>(falta + AVISO_VOLTA_MS) / 1000,
                   [this, de = std::string(id)] { efeito(de); });
        return anotar(id, qual, "na fila");
    }

    // Kept by resolved name, so two ids that lead to the same sound count as one.
    Tocado& tocado = tocados_[qual];
    if (agora - tocado.quando < REPETE_MS) return;
    tocado.quando = agora;

    const Valor& arquivos = s["arquivos"];
    if (arquivos.vazio()) return anotar(id, qual, "sem arquivo");
    tocado.arquivo = escolher_arquivo(static_cast<int64_t>(arquivos.tamanho()), tocado.arquivo);
    const Gravacao g = gravacao(arquivos[tocado.arquivo].vista());
    if (!g) return anotar(id, qual, "falhou");

    Voz& v = voz_livre();
    v.volume = linear_para_db(JS::ou(s["volume"], 1.0));
    // Spreads the pitch evenly around 1: with tom 0.1, a draw of 0 gives 0.9 and one of 0.5 gives
    // 1.
    v.tom = 1 + s["tom"].real() * (2 * sorte()() - 1);
    v.tocar(g);
    // A notice of 1.2 s keeps the next one waiting until 1260 ms from now.
    if (aviso) aviso_livre_ = agora + (static_cast<int64_t>(g.duracao() * 1000) + AVISO_PAUSA_MS);
    anotar(id, qual, "arquivo");
}

void Som::evento(std::string_view chave, const Valor& d) {
    const Valor eventos = tabela()["eventos"];
    // Keys with this prefix may have a finer sound, named by the key, a colon and the value of a
    // field. The first field that leads to a sound wins; without one the plain key is used.
    if (chave.starts_with("q:"))
        for (const char* campo : {"acao", "tipo", "loja", "alvo"}) {
            if (d[campo].nulo()) continue;
            const Valor& s = eventos[std::string(chave) + ":" + JS::texto(d[campo])];
            if (JS::v(s)) return efeito(s.vista());
        }
    if (const Valor& s = eventos[chave]; JS::v(s)) efeito(s.vista());
}

void Som::passo(std::string_view lugar) {
    const Valor passos = tabela()["passos"];
    // An unknown place takes the default ground, and without that grama, which gives
    // SFX_PASSO_GRAMA. If the table lacks that sound, footstep is played.
    const std::string tipo = JS::ou(JS::ou(passos[lugar], passos["padrao"]), "grama");
    const std::string id = "SFX_PASSO_" + utf8::maiusculas(tipo);
    efeito(tabela()["sons"].tem(id) ? id : "footstep");
}

void Som::voz(std::string_view familia, bool morte) {
    const std::string id = "SFX_VOZ_" + utf8::maiusculas(familia) + (morte ? "_MORTE" : "");
    // A family without a voice stays silent and leaves no line in the log.
    if (tabela()["sons"].tem(id)) efeito(id);
}

// --- music ---

std::string Som::musica_do_lugar(const LugarDoSom& i) const {
    const Valor audio = tabela();
    const Valor& l = audio["lugares"];
    const auto faixa = [&](const char* chave) { return l[chave].texto(); };
    const auto propria = [&](const char* lista, std::string_view qual) { return l[lista][qual].texto(); };

    // The order is the rule: a boss drowns out everything, then come scene, town, farm and sea,
    // then the night, and only then region and biome. So a town keeps its music in the dark.
    if (i.chefe) return faixa("chefe");
    if (i.cena == "titulo" || i.cena == "interior") return faixa(i.cena.c_str());
    if (i.cena == "masmorra") {
        for (const std::string& m : {propria("masmorras", i.masmorra), faixa("masmorra")})
            if (!m.empty()) return m;
        return faixa("interior");
    }
    if (!i.cidade.empty()) {
        const std::string m = propria("cidades", i.cidade);
        return m.empty() ? faixa("vila") : m;
    }
    if (i.fazenda) return faixa("fazenda");
    if (i.mar) return faixa("mar");
    if (i.escuro >= JS::ou(audio["musica"]["noiteEscuro"], 0.55)) return faixa("noite");
    for (const std::string& m : {propria("regioes", i.regiao), propria("biomas", i.bioma)})
        if (!m.empty()) return m;
    return faixa("padrao");
}

void Som::lugar(const LugarDoSom& i) {
    // Whoever left the world left the fight, and the window in which he listened to other music.
    if (i.cena == "titulo") chefe_ = previa = false;
    // relatado_ keeps the place as it was reported, without chefe_ mixed in. Otherwise the end of
    // a fight would still find the boss in it, and his music would go on.
    relatado_ = lugar_atual = i;
    lugar_atual.chefe = i.chefe || chefe_;
    if (!previa) pedir_musica(musica_do_lugar(lugar_atual));
}

void Som::chefe(bool ligado) {
    chefe_ = ligado;
    lugar(LugarDoSom(relatado_));
}

void Som::tocar_previa(std::string_view id) {
    previa = true;
    // Without a start time the minimum playing time does not apply, and with querida_ empty even
    // the track already wanted is asked for again.
    musica_desde_.reset();
    querida_.clear();
    pedir_musica(std::string(id));
}

void Som::retoma() {
    previa = false;
    // The return need not wait either. If the place wants the very track of the preview, it simply
    // plays on.
    musica_desde_.reset();
    pedir_musica(musica_do_lugar(lugar_atual));
}

void Som::pedir_musica(const std::string& id) {
    if (id == querida_) return;
    querida_ = id;
    // Only the newest wish may come true. Going from A to B and back to A within the wait cancels
    // B, and A plays on undisturbed.
    laco().cancelar(troca_);
    const auto trocar = [this, id] { id.empty() ? sumir_musica(SUMIR_S) : comecar_musica(id); };
    double espera_s = 0;
    if (!tocando_.empty() && musica_desde_) {
        const double tocou_s = static_cast<double>(laco().agora() - *musica_desde_) / 1000;
        // With a minimum of 4 s and 1.5 s played, the change waits 2.5 s.
        espera_s = JS::ou(tabela()["musica"]["minTroca"], 4.0) - tocou_s;
    }
    if (espera_s > 0)
        troca_ = depois(espera_s, trocar);
    else
        trocar();
}

Transicao& Som::mover(std::optional<Transicao>& qual, Voz& v) {
    // The old movement is stopped first, so that two never pull at the same volume.
    if (qual) qual->parar();
    return qual.emplace(v);
}

void Som::comecar_musica(const std::string& id) {
    // The wish stays in querida_, from where volumes can take it up again.
    if (volume_de("music", 0.5) == 0 || volume_de("master", 0.8) == 0) return sumir_musica(SUMIR_MUDO_S);
    const Valor audio = tabela();
    const Valor& faixa = audio["musicas"][id];
    if (!faixa.eh_dic()) return sumir_musica(SUMIR_S);

    const double troca_s = JS::ou(audio["musica"]["troca"], 2.0);
    if (id == tocando_) {
        // It was on its way out when the player turned back.
        if (std::exchange(sumindo_, false))
            mover(movendo_musica_, *musica_)
                .ate(musica_->volume, linear_para_db(JS::ou(faixa["volume"], 0.8)), troca_s);
        return;
    }
    const Gravacao g = gravacao(faixa["arquivo"].vista());
    if (!g) return anotar(id, id, "falhou");
    // There is one voice for music, so tracks do not overlap: the old one fades out completely
    // before soar_musica starts the next.
    if (tocando_.empty()) return soar_musica(id, g);
    sumindo_ = true;
    mover(movendo_musica_, *musica_)
        .ate(musica_->volume, CALADO_DB, troca_s, curva::cubo_entra)
        .chamar([this, id, g] { soar_musica(id, g); });
}

void Som::soar_musica(const std::string& id, const Gravacao& g) {
    const Valor audio = tabela();
    sumindo_ = false;
    tocando_ = id;
    musica_desde_ = laco().agora();
    musica_->volume = CALADO_DB;
    musica_->tocar(g);
    mover(movendo_musica_, *musica_)
        .ate(musica_->volume, linear_para_db(JS::ou(audio["musicas"][id]["volume"], 0.8)),
             JS::ou(audio["musica"]["troca"], 2.0), curva::cubo_sai);
    anotar(id, id, "musica");
}

void Som::sumir_musica(double segundos) {
    if (tocando_.empty()) return;
    // tocando_ is kept until the fade has ended, so that comecar_musica can recognise the track
    // and bring it back up.
    sumindo_ = true;
    mover(movendo_musica_, *musica_).ate(musica_->volume, CALADO_DB, segundos).chamar([this] {
        musica_->parar();
        tocando_.clear();
        sumindo_ = false;
    });
}

void Som::musica_acabou() {
    // Emptied at once, so that a track asked for during the pause starts without a fade or a wait.
    // After the pause the old one returns only if it is still wanted and nothing else plays.
    const std::string qual = std::exchange(tocando_, {});
    depois(JS::ou(tabela()["musica"]["pausa"], 6.0), [this, qual] {
        if (querida_ == qual && tocando_.empty()) comecar_musica(qual);
    });
}

// --- weather ---

void Som::clima(std::string_view tipo) {
    if (tipo == clima_) return;
    clima_ = tipo;
    const bool tocava = tempo_->tocando();
    if (tocava)
        mover(movendo_tempo_, *tempo_).ate(tempo_->volume, CALADO_DB, CLIMA_SUMIR_S).chamar([this] {
            tempo_->parar();
        });
    if (!tocava) return comecar_clima();
    // The wait of 1.6 s outlasts the fade of 1.5 s. If the weather has changed again meanwhile,
    // this start does nothing and leaves it to the later one.
    depois(CLIMA_ESPERA_S, [this, de = clima_] {
        if (clima_ == de && !tempo_->tocando()) comecar_clima();
    });
}

void Som::comecar_clima() {
    const Valor laco_do_clima = tabela()["climaSom"]["laco"][clima_];
    const Gravacao g = gravacao(laco_do_clima["arquivo"].vista());
    // Weather without a loop in the table is silent.
    if (!g) return;
    tempo_->volume = CALADO_DB;
    tempo_->tocar(g, true);
    mover(movendo_tempo_, *tempo_)
        .ate(tempo_->volume, linear_para_db(JS::ou(laco_do_clima["volume"], 0.5)), CLIMA_ENTRAR_S);
}

void Som::trovejar(double dt) {
    if (clima_ != "chuva") return;
    const Valor cfg = tabela()["climaSom"];
    trovao_ms_ += dt * 1000;
    // One draw for each interval, not for each frame, so the frame rate does not matter. With 2300
    // ms and a chance of 0.08, thunder comes about every 29 s on average.
    if (trovao_ms_ < JS::ou(cfg["cadaMs"], 2300.0)) return;
    trovao_ms_ = 0;
    if (JS::v(cfg["trovao"]) && sorte()() < JS::ou(cfg["chanceTrovao"], 0.08)) efeito(cfg["trovao"].vista());
}
