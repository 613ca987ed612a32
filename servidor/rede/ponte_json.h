// PonteJson is the administration port: the page that administrators open in a browser, with pictures of the
// game, a sign of life for monitors ("/saude"), downloads of backups, and at "/ws" a WebSocket whose requests
// go the same way as those of the game.
//
// The page sends {"t": type, "r": number, …data}; answers carry "t": "resp" and the same number, notices
// their type in "t".
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "motor/rede/porta_web.h"
#include "motor/valores/valor.h"
#include "servidor/rede/rede_servidor.h"

class PonteJson {
  public:
    // The file behind a download address, when its ticket is good; else "".
    std::function<std::string(const std::string& caminho)> servir_backup;

    explicit PonteJson(RedeServidor& rede);
    ~PonteJson();

    bool escutar(int porta);
    int porta() const { return porta_.porta(); }
    void limitar_mensagem(double bytes) { porta_.limitar_mensagem(static_cast<size_t>(bytes)); }

    void responder(int64_t id, int64_t numero, const Valor& resposta);
    void avisar(int64_t id, std::string_view tipo, const Valor& dados);
    void fechar(int64_t id, int codigo);
    void conhecer(int64_t id) { porta_.conhecer(-id); }

  private:
    void abrir(int64_t id, const CabecaHttp& cabeca, const std::string& ip);
    void receber(int64_t id, const Valor& m, size_t bytes);
    void pagina(int64_t id, const CabecaHttp& cabeca);

    RedeServidor& rede_;
    PortaWeb porta_;
};
