/*
 * Holds the settings in one dictionary, `s`, which is filled from the device's file and later
 * overlaid with the account's copy. A change goes into `s` at once, while the write waits for a
 * timer and then goes to both places. `do_heroi` has to run before `carregar_servidor`, which
 * measures the account's copy against the hero noted in `s`.
 */
#include "cliente/base/config_jogo.h"

#include <algorithm>

#include "cliente/base/fontes.h"
#include "cliente/rede/rede.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"

namespace {

constexpr const char* ARQUIVO = "config.json";
constexpr double SILENCIO_S = 0.4;
// Development keys never leave the device.
constexpr std::string_view FORA[] = {"infiniteMoney", "allSkillsUnlocked", "devSpeed", "devInvincible"};

// These end with the hero who chose them; all else is the player's.
constexpr std::string_view DO_HEROI[] = {"guiaMissao", "npcRastreado", "pacoteDestino"};

// A dictionary without "heroi" counts as another hero's, so it loses these keys too. A
// "guiaMissao" of "off" stays.
void so_do_heroi(const Valor& config, const Valor& heroi) {
    if (config["heroi"] == heroi) return;
    config.por("heroi", heroi);
    // Who wants no arrow at all wants none for the next one either.
    for (const std::string_view chave : DO_HEROI)
        if (config[chave].vista() != "off") config.tirar(chave);
}

// Lists and dictionaries stay on the device as well.
bool vai_ao_servidor(std::string_view chave, const Valor& v) {
    return (v.eh_numero() || v.eh_logico() || v.eh_texto()) &&
           std::ranges::find(FORA, chave) == std::end(FORA);
}

}  // namespace

ConfigJogo& config() {
    static ConfigJogo unica;
    return unica;
}

ConfigJogo::ConfigJogo()
    : s(dic({{"master", 0.8}, {"music", 0.5}, {"ambient", 0.6}, {"sfx", 0.8}, {"uiScale", 1.0}})) {}

void ConfigJogo::carregar_local() {
    const auto texto = ler_arquivo(no_usuario(ARQUIVO));
    if (texto) s.fundir(json_ou_nulo(*texto));
}

void ConfigJogo::do_heroi(int64_t id) { so_do_heroi(s, static_cast<double>(id)); }

Tarefa<void> ConfigJogo::carregar_servidor() {
    if (!rede().conectado()) co_return;
    const Valor r = co_await rede().pedir("config:ver");
    const Valor guardada = r["config"];
    if (!JS::v(r["ok"]) || !guardada.eh_dic() || guardada.vazio()) co_return;
    // The account's copy may have been saved by another hero; cleaned after the merge, it would
    // already have brought his quest into `s`.
    so_do_heroi(guardada, s["heroi"]);
    s.fundir(guardada);
    aplicar();
}

Valor ConfigJogo::get_(std::string_view k, const Valor& padrao) const { return JS::nz(s[k], padrao); }

void ConfigJogo::mudar(std::string_view k, const Valor& v) {
    s.por(k, v);
    salvar();
}

void ConfigJogo::salvar() {
    laco().cancelar(espera_);
    // Each call starts the wait anew: changes at 0.0 s and 0.3 s give one write, at 0.7 s.
    espera_ = laco().depois(vida_, SILENCIO_S, [this] { gravar(); });
}

void ConfigJogo::concluir() {
    if (espera_ != 0) gravar();
}

void ConfigJogo::gravar() {
    // Back to 0 first, so that a later `concluir` finds nothing waiting.
    laco().cancelar(std::exchange(espera_, 0));
    gravar_arquivo(no_usuario(ARQUIVO), escrever_json(s));
    const Valor copia = dic();
    for (const auto& [chave, v] : s.itens())
        if (vai_ao_servidor(chave, v)) copia.por(chave, v);
    rede().mandar("config:salvar", dic({{"config", copia}}));
}

void ConfigJogo::aplicar() {
    const std::string fonte = s["fonte"].texto();
    if (!fonte.empty() && fonte != Fontes::modo) {
        Fontes::modo = fonte;
        Fontes::recarregar();
    }
    ao_mudar.emitir();
}
