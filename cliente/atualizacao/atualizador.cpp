/*
 * Looks for a newer version before the game opens, fetches the packs that differ, has them
 * installed and then lets the game start or restart. procurar leads the way as a coroutine: it
 * asks the server, weighs the answer, calls baixar for each pack and ends in instalar. pronto is
 * the signal that the game may open, and it is also given when the server offers nothing. Where
 * something fails, the player is asked through escolha and either starts procurar again or plays
 * on.
 */
#include "cliente/atualizacao/atualizador.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <memory>

#include "cliente/atualizacao/pacotes.h"
#include "cliente/base/tela.h"
#include "cliente/entrada/quadro_vivo.h"
#include "cliente/principal.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/processo.h"
#include "motor/arquivos/resumo.h"
#include "motor/palco/palco.h"
#include "motor/rede/descarga.h"

using namespace kit;

namespace {

// The larger limit, 4 GiB, holds only for a pack that is offered without its size.
constexpr uint64_t DOCUMENTO_MAX = 1 << 16, PACOTE_MAX = uint64_t{4} << 30;
constexpr double PROCURAR_S = 12, OUTRO_BAIXA_S = 0.5, LER_S = 0.4, LER_ANTES_DE_REABRIR_S = 0.8;
constexpr int QUADROS = 60;
constexpr double MEGA = 1024 * 1024;
constexpr const char* NAO_VEIO = "Não deu para baixar a atualização agora.";
constexpr std::string_view PASTA = "/atualizacao/";

std::string com_outro_comeco(const std::string& texto, std::string_view de, std::string_view para) {
    return texto.starts_with(de) ? std::string(para) + texto.substr(de.size()) : texto;
}

}  // namespace

std::string Atualizador::plataforma() {
#if defined(__ANDROID__)
    return "android";
#elif defined(_WIN32)
    // The name becomes the last folder of the address, so it must match the server's. Whatever is
    // neither Android nor Windows asks for linux.
    return "windows";
#else
    return "linux";
#endif
}

std::string Atualizador::endereco() {
    // The last address that is not empty wins: the one saved on the entry screen goes before the
    // environment, and that before the settings.
    std::string base = dados().motor()["cliente"]["servidorUrl"].texto();
    if (const std::string dito = ambiente("ORV_ATUALIZACAO"); !dito.empty()) base = dito;
    if (const std::string salvo = TelaEntrada::endereco_salvo(); !salvo.empty()) base = salvo;
    base = com_outro_comeco(com_outro_comeco(base, "wss://", "https://"), "ws://", "http://");
    if (base.ends_with('/')) base.pop_back();
    return base + std::string(PASTA) + plataforma() + "/";
}

void Atualizador::ao_entrar() {
    nome = "Atualizador";
    palco().por_escala(Principal::densidade());
    palco().limitar_quadros(QUADROS);
    cobrir();
    criar<Painel>(Fundo{.caixa = {.fundo = BORDA}}).cobrir();
    criar<QuadroVivo>(QuadroVivo::Cena::Acampamento);
    // The labels stand in the order of Passo, because mostrar marks them by that number.
    painel_.emplace(
        *this, std::vector<std::string>{"Procurando atualização", "Baixando a atualização", "Instalando"});
    botoes_ = &painel_->coluna().criar<Fluxo>(12, Alinhar::Centro);
    botoes_->mostrar(false);
    iniciar(procurar());
}

void Atualizador::mostrar(Passo passo, const std::string& texto, double fracao) {
    using P = PainelDeEspera::Passo;
    // With TUDO as the step, each line is marked as done.
    for (size_t i = 0; i < TUDO; ++i)
        painel_->marcar(i, i < passo ? P::Feito : i == passo ? P::Agora : P::Falta);
    const double certa = std::clamp(fracao, 0.0, 1.0);
    painel_->encher(certa);
    painel_->dizer(texto, frase("%d%%", std::round(certa * 100)));
}

// --- looking ---

Tarefa<Valor> Atualizador::versao_oferecida() {
    Descarga d({.endereco = endereco() + "versao.json", .maximo = DOCUMENTO_MAX, .prazo_s = PROCURAR_S});
    while (!d.acabou()) co_await proximo_quadro();
    // A failed or late answer becomes a null value. procurar then finds no codigo in it and opens
    // the game, so playing does not depend on this server.
    co_return d.certo() ? json_ou_nulo(d.conteudo()) : Valor();
}

std::vector<Atualizador::Novo> Atualizador::o_que_falta(const Valor& oferta) {
    std::vector<Novo> novos;
    for (const std::string tipo : Pacotes::TIPOS) {
        Novo n{.tipo = tipo,
               .versao = oferta[tipo].texto(),
               .arquivo = oferta[tipo + "_arquivo"].texto(),
               .sha256 = oferta[tipo + "_sha256"].texto(),
               .bytes = oferta[tipo + "_bytes"].real()};
        // Any difference counts here, newer or older; vale refuses an older pack once the file is
        // there. An entry without version or file name is left out.
        if (!n.versao.empty() && !n.arquivo.empty() && n.versao != Pacotes::versao(tipo))
            novos.push_back(std::move(n));
    }
    return novos;
}

Tarefa<void> Atualizador::procurar() {
    mostrar(PROCURAR, "Procurando atualização…", 0);
    const Valor oferta = co_await versao_oferecida();
    if (oferta["codigo"].texto().empty()) {
        pronto.emitir();
        co_return;
    }
    const std::string instalador = oferta["classes"].texto(), meu = Pacotes::versao("classes");
    // classes is compared first, since a difference there calls for a new installer and no pack is
    // fetched. A build marked dev is not asked to do so.
    if (!instalador.empty() && meu != "dev" && instalador != meu) {
        pedir_instalador();
        co_return;
    }
    const std::vector<Novo> novos = o_que_falta(oferta);
    if (novos.empty()) {
        pronto.emitir();
        co_return;
    }
    const Valor versoes = dic(), instalados = pacotes().instalados();
    for (const Novo& n : novos) versoes.por(n.tipo, n.versao);
    // Versions that failed to open before are not fetched again by themselves, which would repeat
    // the failure at each start. Only the button for a new try clears that mark.
    if (pacotes().falhou(versoes)) {
        oferecer_de_novo("A atualização não abriu da última vez.");
        co_return;
    }
    if (const double falta = falta_espaco(novos); falta > 0) {
        oferecer_de_novo(
            frase("Falta espaço no disco para a atualização (faltam %d MB).", std::ceil(falta / MEGA)));
        co_return;
    }
    // Nothing is installed until all packs have come. If the second one fails, the first stays on
    // the disk, and the next try can take it from there if the offer has a digest.
    for (size_t i = 0; i < novos.size(); ++i) {
        const std::string quantos = novos.size() > 1 ? frase("%d de %d", i + 1, novos.size()) : "";
        const bool veio = co_await baixar(novos[i], quantos);
        if (!veio) {
            oferecer_de_novo(NAO_VEIO);
            co_return;
        }
        instalados.por(novos[i].tipo, novos[i].arquivo);
    }
    co_await instalar(instalados, versoes);
}

// --- fetching ---

// Bytes that the disk lacks for all that is new. The program lies in its pack, and once more beside it.
double Atualizador::falta_espaco(const std::vector<Novo>& novos) {
    double precisa = 0;
    std::error_code erro;
    for (const Novo& n : novos) {
        const bool ja_veio =
            Pacotes::nome_simples(n.arquivo) && std::filesystem::exists(Pacotes::arquivo(n.arquivo), erro);
        // A codigo pack of 100 MB needs 200 when it is still to come and 100 when it is already
        // here; a fetched pack of another type needs nothing more.
        precisa += n.bytes * ((ja_veio ? 0 : 1) + (n.tipo == "codigo" ? 1 : 0));
    }
    const auto disco = std::filesystem::space(no_usuario(""), erro);
    // If the disk gives no answer the result is 0, so the update goes on. A result below 0 means
    // that there is room to spare.
    return erro ? 0 : precisa - static_cast<double>(disco.available);
}

// Is it the file that was offered, the publisher's, and no older one than what is here? Without a digest its
// signature is enough.
Tarefa<bool> Atualizador::vale(std::string arquivo, std::string tipo, std::string sha256) {
    // The strings are copied into the task, and the parameters come by value, because both must
    // last while this coroutine waits.
    const auto conferir = [arquivo, sha256] {
        return (sha256.empty() || sha256_de_arquivo(arquivo) == sha256) && pacotes().assinado(arquivo);
    };
    const bool certo = co_await laco().em_fio(conferir);
    co_return certo && !Pacotes::mais_velho(arquivo, tipo);
}

Tarefa<bool> Atualizador::baixar(Novo novo, std::string quantos) {
    // The name comes from the server and becomes part of a path on this disk, so anything but a
    // simple name ends here.
    if (!Pacotes::nome_simples(novo.arquivo)) co_return false;
    const std::string destino = Pacotes::arquivo(novo.arquivo), parte = destino + std::string(Pacotes::PARTE);
    const char* o_que = novo.tipo == "arte" ? "desenhos e sons" : "jogo";
    mostrar(BAIXAR, frase("Baixando a atualização (%s)… %s", o_que, quantos), 0);
    co_await proximo_quadro();
    // Who has started two games: the second one waits, and finds what the first one has fetched.
    auto vez = std::make_unique<Trava>(no_usuario("atualizando"));
    // An error of the lock itself ends the waiting too, and the download goes on without it.
    // Otherwise the lock is let go and tried anew every half second. It is held until this
    // coroutine ends.
    while (!vez->minha() && !vez->erro()) {
        vez.reset();
        co_await espera(OUTRO_BAIXA_S);
        vez = std::make_unique<Trava>(no_usuario("atualizando"));
    }
    // Only with a digest can the file on the disk be known as the one offered; without one it is
    // fetched anew.
    if (!novo.sha256.empty()) {
        const bool ja_esta = co_await vale(destino, novo.tipo, novo.sha256);
        if (ja_esta) co_return true;
    }

    std::error_code erro;
    std::filesystem::create_directories(std::filesystem::path(destino).parent_path(), erro);
    const uint64_t maximo = novo.bytes > 0 ? static_cast<uint64_t>(novo.bytes) : PACOTE_MAX;
    Descarga d({.endereco = endereco() + novo.arquivo, .arquivo = parte, .maximo = maximo});
    while (!d.acabou()) {
        const auto vieram = static_cast<double>(d.baixados());
        // At least 1, so that the division below holds even when neither the offer nor the server
        // tells the size.
        const double todos = std::max(1.0, novo.bytes > 0 ? novo.bytes : static_cast<double>(d.total()));
        if (vieram > 0)
            mostrar(BAIXAR,
                    frase("Baixando a atualização (%s)… %s de %s MB", o_que, fmt1(vieram / MEGA),
                          fmt1(todos / MEGA)),
                    vieram / todos);
        co_await proximo_quadro();
    }
    if (!d.certo()) co_return false;
    const bool certo = co_await vale(parte, novo.tipo, novo.sha256);
    // The pack gets its final name only after the check, so a broken download does not lie there
    // under that name. Whatever fails from here on removes the partial file.
    if (certo) std::filesystem::rename(parte, destino, erro);
    if (certo && !erro) co_return true;
    std::filesystem::remove(parte, erro);
    co_return false;
}

// --- installing ---

Tarefa<void> Atualizador::instalar(Valor instalados, Valor versoes) {
    mostrar(INSTALAR, "Instalando a atualização…", 1);
    // The frames in between let the message appear, as the installation that follows holds up this
    // loop until it is done.
    co_await proximo_quadro();
    co_await proximo_quadro();
    const Pacotes::Fim fim = pacotes().instalar(instalados, versoes);
    if (fim == Pacotes::Fim::Falhou) {
        oferecer_de_novo("Não deu para instalar a atualização.");
    } else if (fim == Pacotes::Fim::Reabrir) {
        co_await reabrir(instalados);
    } else {
        mostrar(TUDO, "Atualização instalada! Abrindo o jogo…", 1);
        std::printf("[atualizacao] instalada sem reabrir: %s\n", escrever_json(instalados).c_str());
        co_await espera(LER_S);
        pronto.emitir();
    }
}

Tarefa<void> Atualizador::reabrir(Valor instalados) {
    // With this setting the game opens at once with what is loaded now, and the restart is left
    // out.
    if (ambiente("ORV_SEM_REINICIAR") == "1") {
        std::printf("[atualizacao] instalada (reabrir): %s\n", escrever_json(instalados).c_str());
        pronto.emitir();
        co_return;
    }
    // On a phone the player must open the game again, so nothing closes until the button is
    // pressed. pronto is not given here, nor before the restart below.
    if (em_telefone()) {
        auto& botoes = escolha(
            "Atualização instalada! Esta precisa abrir o Orvanth de novo: toque no botão e abra o jogo.");
        Estilo::btn_ouro(botoes, "Fechar o jogo", [] { palco().fechar(); });
        co_return;
    }
    mostrar(INSTALAR, "Atualização instalada! Abrindo o jogo de novo…", 1);
    co_await espera(LER_ANTES_DE_REABRIR_S);
    // The restart is asked for before closing, so that the wish is already known when the program
    // ends.
    pacotes().pedir_reinicio();
    palco().fechar();
}

// --- what only the player can decide ---

Fluxo& Atualizador::escolha(const std::string& texto) {
    painel_->perguntar(texto);
    // The same row serves each question, so the buttons of the one before must go first.
    botoes_->liberar_filhos();
    botoes_->mostrar(true);
    return *botoes_;
}

void Atualizador::pedir_instalador() {
    auto& botoes = escolha(
        "Esta atualização precisa da versão nova do jogo. Baixe e instale de novo pelo site (os seus "
        "personagens continuam).");
    Estilo::btn_ouro(botoes, "Abrir o site para baixar", [] {
        const std::string onde = endereco();
        // Cuts the update folder and the platform off the address, which leaves the server's own
        // address for the page.
        palco().abrir_pagina(onde.substr(0, onde.find(PASTA)) + "/site/#/baixar");
    });
    Estilo::btn_contorno(botoes, "Jogar assim mesmo", [this] { pronto.emitir(); });
}

void Atualizador::oferecer_de_novo(const std::string& motivo) {
    auto& botoes = escolha(motivo + " Você pode tentar de novo ou jogar assim mesmo.");
    Estilo::btn_ouro(botoes, "Tentar de novo", [this] {
        botoes_->mostrar(false);
        // Without this, procurar would stop at the remembered failure again and ask the same
        // question.
        pacotes().esquecer_falha();
        iniciar(procurar());
    });
    Estilo::btn_contorno(botoes, "Jogar assim mesmo", [this] { pronto.emitir(); });
}
