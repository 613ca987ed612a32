/*
 * Turns samples from the package into OpenAL stereo buffers and plays them through one source per
 * voice. Small files are decoded at once and stay cached; large ones get an empty Som that a
 * background task fills later, and a voice waits for its `lido` before it starts. From then on
 * ao_quadro has to run each frame: it passes on volume, bus gain and pitch, advances the position
 * and notices the end. Without a device the same path runs on that position alone.
 */
#include "motor/palco/audio.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <cmath>
#include <cstdio>
#include <map>

#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/onda.h"

namespace {

// Larger files are music: minutes long, read in the background.
constexpr size_t BYTES_DE_MUSICA = 400'000;

// Clamped before scaling, because 1.2 * 32767 would not fit into 16 bits; 0.5 becomes 16384.
std::vector<int16_t> em_16_bits(const Onda& onda) {
    std::vector<int16_t> a(onda.amostras.size());
    for (size_t i = 0; i < a.size(); ++i)
        a[i] = static_cast<int16_t>(std::lround(std::clamp(onda.amostras[i], -1.0F, 1.0F) * 32767));
    return a;
}

}  // namespace

// The floor of 1e-4 keeps log10 away from 0; a volume of 0.5 gives about -6 dB.
double linear_para_db(double volume) { return 20 * std::log10(std::max(volume, 1e-4)); }
double db_para_linear(double db) { return std::pow(10, db / 20); }

struct Mesa::Aparelho {
    ALCdevice* aparelho = nullptr;
    ALCcontext* contexto = nullptr;
    struct Canal {
        double db = 0;
    };
    std::map<std::string, Canal, std::less<>> canais;
};

Mesa::Mesa() : aparelho_(std::make_unique<Aparelho>()) {
    aparelho_->aparelho = alcOpenDevice(nullptr);
    if (aparelho_->aparelho) aparelho_->contexto = alcCreateContext(aparelho_->aparelho, nullptr);
    if (aparelho_->contexto)
        alcMakeContextCurrent(aparelho_->contexto);
    else
        std::fprintf(stderr, "[som] no sound device: the game stays silent\n");
}
// The context must stop being current before it is destroyed, and be gone before its device is
// closed.
Mesa::~Mesa() {
    alcMakeContextCurrent(nullptr);
    if (aparelho_->contexto) alcDestroyContext(aparelho_->contexto);
    if (aparelho_->aparelho) alcCloseDevice(aparelho_->aparelho);
}
Mesa& mesa() {
    // Lives until the program's very end: voices and recordings may go after everything else.
    static Mesa* uma = new Mesa();
    return *uma;
}

bool Mesa::tem_aparelho() const { return aparelho_->contexto != nullptr; }
void Mesa::por_volume(std::string_view canal, double db) { aparelho_->canais[std::string(canal)].db = db; }
// A bus without a set volume counts as factor 1. With -6 dB on the bus and -6 on "" the result is
// about 0.25. The break keeps "" from counting twice when it is itself asked for.
double Mesa::ganho(std::string_view canal) const {
    double g = 1;
    for (const std::string_view nome : {canal, std::string_view()}) {
        const auto c = aparelho_->canais.find(nome);
        if (c != aparelho_->canais.end()) g *= db_para_linear(c->second.db);
        if (canal.empty()) break;
    }
    return g;
}

// --- recordings ---

struct Gravacao::Som {
    ALuint pronto = 0;  // OpenAL's buffer
    double duracao = 0;
    bool lido = false;

    // The length is set before the device is asked for, since silent voices end by it. It counts
    // the samples of all channels: 88200 in 2 channels at 44100 last 1 second.
    void encher(const std::vector<int16_t>& amostras, int canais, int taxa) {
        lido = true;
        duracao = static_cast<double>(amostras.size()) / canais / taxa;
        if (!mesa().tem_aparelho()) return;
        // OpenAL would put a single channel between the ears, 4.5 dB softer than it was made.
        std::vector<int16_t> dois(canais == 1 ? amostras.size() * 2 : 0);
        for (size_t i = 0; i < dois.size(); ++i) dois[i] = amostras[i / 2];
        const auto& todas = canais == 1 ? dois : amostras;
        alGenBuffers(1, &pronto);
        alBufferData(pronto, AL_FORMAT_STEREO16, todas.data(), static_cast<ALsizei>(todas.size() * 2), taxa);
    }
    ~Som() {
        if (pronto) alDeleteBuffers(1, &pronto);
    }
};

double Gravacao::duracao() const { return som_ ? som_->duracao : 0; }

Gravacao nova_gravacao(const Onda& onda) {
    auto som = std::make_shared<Gravacao::Som>();
    som->encher(em_16_bits(onda), onda.canais, onda.taxa);
    return Gravacao(std::move(som));
}

namespace {

// The defaults serve a file that could not be decoded: 0 samples / 1 / 44100 is a length of 0,
// with no division by zero.
struct Lida {
    std::vector<int16_t> amostras;
    int canais = 1, taxa = 44100;
};

// The weak pointer lets the recording go while it is being read; the result is then dropped.
Tarefa<void> ler_musica(std::string bytes, std::weak_ptr<Gravacao::Som> para) {
    const auto ler = [b = std::move(bytes)] {
        const auto onda = decodificar_onda(b);
        return onda ? Lida{em_16_bits(*onda), onda->canais, onda->taxa} : Lida{};
    };
    const Lida lida = co_await laco().em_fio(ler);
    if (const auto som = para.lock()) som->encher(lida.amostras, lida.canais, lida.taxa);
}

}  // namespace

// A missing or unreadable effect is cached as empty too, so it is not tried again. Music is kept
// only weakly: asked for while somebody holds it, even half read, it is the same Som; afterwards
// it is read anew.
Gravacao gravacao(std::string_view caminho) {
    static std::map<std::string, Gravacao, std::less<>> efeitos;
    static std::map<std::string, std::weak_ptr<Gravacao::Som>, std::less<>> musicas;
    if (const auto e = efeitos.find(caminho); e != efeitos.end()) return e->second;
    if (const auto m = musicas.find(caminho); m != musicas.end())
        if (auto som = m->second.lock()) return Gravacao(std::move(som));
    auto bytes = pacote().ler(caminho);
    if (bytes && bytes->size() > BYTES_DE_MUSICA) {
        auto som = std::make_shared<Gravacao::Som>();
        musicas.insert_or_assign(std::string(caminho), som);
        laco().iniciar(ler_musica(std::move(*bytes), som));
        return Gravacao(std::move(som));
    }
    const auto onda = bytes ? decodificar_onda(*bytes) : std::nullopt;
    return efeitos.emplace(caminho, onda ? nova_gravacao(*onda) : Gravacao()).first->second;
}

// --- voices ---

Voz::~Voz() {
    if (fonte_) alDeleteSources(1, &fonte_);
}

void Voz::tocar(const Gravacao& g, bool repetir) {
    parar();
    if (!g) return;
    gravacao_ = g;
    repetir_ = repetir;
    tocando_ = true;
    posicao_ = 0;
    if (g.som()->lido) comecar();
}

void Voz::comecar() {
    comecou_ = true;
    if (!gravacao_.som()->pronto) return;
    if (!fonte_) {
        alGenSources(1, &fonte_);
        alSourcei(fonte_, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    alSourcei(fonte_, AL_BUFFER, static_cast<ALint>(gravacao_.som()->pronto));
    alSourcei(fonte_, AL_LOOPING, repetir_);
    alSourcef(fonte_, AL_GAIN, static_cast<float>(db_para_linear(volume) * mesa().ganho(canal_)));
    alSourcef(fonte_, AL_PITCH, static_cast<float>(tom));
    alSourcePlay(fonte_);
}

void Voz::parar() {
    if (fonte_) {
        // The buffer is detached before `gravacao_` is cleared below: that may drop the last
        // reference, and OpenAL does not delete a buffer still attached to a source.
        alSourceStop(fonte_);
        alSourcei(fonte_, AL_BUFFER, 0);
    }
    tocando_ = comecou_ = false;
    gravacao_ = {};
}

void Voz::ao_quadro(double dt) {
    if (!tocando_) return;
    if (!comecou_) {
        if (gravacao_.som()->lido) comecar();
        return;
    }
    const double duracao = gravacao_.duracao();
    posicao_ += dt * tom;
    bool fim = posicao_ >= duracao;
    if (repetir_ && duracao > 0) posicao_ = std::fmod(posicao_, duracao), fim = false;
    // With a source OpenAL's state decides the end, not the estimated position. A source may be
    // left from an earlier sound, so the buffer is checked as well.
    if (fonte_ && gravacao_.som()->pronto) {
        alSourcef(fonte_, AL_GAIN, static_cast<float>(db_para_linear(volume) * mesa().ganho(canal_)));
        alSourcef(fonte_, AL_PITCH, static_cast<float>(tom));
        ALint estado = 0;
        alGetSourcei(fonte_, AL_SOURCE_STATE, &estado);
        fim = estado == AL_STOPPED;
    }
    if (!fim) return;
    // Stopped before the signal, so that a listener can start the next sound on this voice without
    // it being cut off.
    parar();
    terminou.emitir();
}
