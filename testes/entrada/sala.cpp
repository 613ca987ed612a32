/*
 * Sets up what each test starts from. At program start it points the data directory at a fresh
 * temporary folder. Each test then empties that folder, resets the shared settings and tables, and
 * opens a server on the local machine. A request reaches the server as a JSON list, is noted down,
 * and is answered from the test's own table or with a plain ok. Simulated time advances through
 * `us`, moved by the robot's clock or by `passar`.
 */
#include "testes/entrada/sala.h"

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/rede/rede.h"
#include "motor/arquivos/arquivos.h"

namespace {

namespace fs = std::filesystem;

// Made before anything asks for the user's folder.
const std::string CASA = [] {
    // `mkdtemp` writes the final name over the X's in place, so the string must be writable.
    std::string modelo = (fs::temp_directory_path() / "orvanth-entrada-XXXXXX").string();
    const std::string pasta = mkdtemp(modelo.data());
    setenv("XDG_DATA_HOME", pasta.c_str(), 1);
    // Without a sound device sounds last as long as the test says, not the clock.
    setenv("ALSOFT_DRIVERS", "none", 1);
    // A handler for `atexit` cannot capture anything, so it reads the path back from the
    // environment.
    std::atexit([] { fs::remove_all(std::getenv("XDG_DATA_HOME")); });
    return pasta;
}();

// The first subclass of `ini_mago` is `mage`: the sound tests rely on this link to give a beginner
// the sounds of `mage`.
constexpr const char* CLASSES = R"({"iniciante": {"criarSoIniciais": true, "nivelEscolha": 10}, "classes": [
    {"id": "ini_mago", "name": "Mago", "familia": "Magia", "inicial": true, "subclasses": ["mage"]},
    {"id": "mage", "name": "Arcanista", "familia": "Magia", "specializations": [{"role": "Mago: fogo e gelo",
        "skills": [{"name": "Bola de Fogo", "type": "Ataque", "description": "Causa {dano} de dano."}]}]},
    {"id": "ini_ladino", "name": "Ladino", "inicial": true},
    {"id": "ini_velho", "name": "Aposentado", "inicial": true, "habilitada": false}]})";

}  // namespace

ServidorFalso::ServidorFalso() {
    porta.ao_abrir = [this](int64_t id, const CabecaHttp&, const std::string&) { linha = id; };
    // A request is `[number, type, body]`, and its answer carries the same number back. With a
    // number of 0 or less it is still noted in `pedidos`, but nothing is sent.
    porta.ao_receber = [this](int64_t id, const Valor& m, size_t) {
        const std::string tipo = m[1].texto();
        pedidos.push_back(tipo + " " + escrever_json(m[2]));
        const auto r = respostas.find(tipo);
        const Valor resposta = r == respostas.end() ? dic({{"ok", true}}) : r->second(m[2]);
        if (m[0].inteiro() > 0) porta.enviar(id, escrever_json(lista({m[0], resposta})));
    };
    // Port 0 lets the system choose a free one, and `endereco()` reads which it was.
    porta.abrir(0);
}

void ServidorFalso::responder(const std::string& tipo, const char* json) {
    respostas[tipo] = [r = json_ou_nulo(json)](const Valor&) { return r; };
}

void ServidorFalso::avisar(const char* tipo, const char* json) {
    porta.enviar(linha, escrever_json(lista({tipo, json_ou_nulo(json)})));
}

Sala::Sala() {
    fs::remove_all(pasta_do_usuario());
    fs::create_directories(pasta_do_usuario());
    config().s = dic();
    estado().character = dic();
    for (const char* t : {"servidor", "regions", "characters", "audio"}) dados().trocar(t, dic());
    dados().trocar("classes", json_ou_nulo(CLASSES));
    dados().trocar("game", json_ou_nulo(R"({"faccoes": {"ativo": true, "lista": {
        "zavivu": {"titulo": "Povo do Rio", "nome": "Zavivu"}, "rerez": {"titulo": "Povo do Sal", "nome": "Rerez"}}}})"));
    robo.paciencia_s = 300;
    robo.passo = QUADRO;
    robo.relogio = [](double segundos) {
        us += std::llround(segundos * 1e6);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the line has threads of its own
    };
}

// This body runs before the members are destroyed, so the line is closed while `servidor` still
// exists.
Sala::~Sala() { rede().desconectar(); }

std::string Sala::guardado(const std::string& arquivo) {
    return ler_arquivo(no_usuario(arquivo)).value_or("");
}

// Runs whole steps, so time may overshoot: 0.25 in steps of 0.1 runs three frames and ends at 0.3.
// The clock moves before each frame, so the frame already sees the new time.
void Sala::passar(double segundos, double passo) {
    for (double s = 0; s < segundos; s += passo) {
        us += std::llround(passo * 1e6);
        palco.quadro(passo);
    }
}
