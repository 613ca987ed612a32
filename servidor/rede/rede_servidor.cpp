#include "servidor/rede/rede_servidor.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/rede/ponte_json.h"
#include "servidor/rede/resultado.h"

namespace {

// The moment between the last notice and the end, so that the player can read why.
constexpr double ANTES_DE_FECHAR_S = 0.05;
constexpr double FOLGA_DO_SALVAR = 1024;
constexpr std::string_view SALVAR[] = {"salvar", "pers:estado", "pers:dono"};
constexpr size_t TIPO_NO_ERRO = 40, IP_MIN = 3, IP_MAX = 64;

enum Codigo { INUNDACAO = 4008, VAGAS = 4013 };

// A proxy on this machine passes the player's address in the path: "/?ip=…".
std::string ip_do_caminho(std::string_view caminho) {
    for (size_t i = caminho.find_first_of("?&"); i != caminho.npos; i = caminho.find_first_of("?&", i + 1)) {
        std::string_view resto = caminho.substr(i + 1);
        if (!resto.starts_with("ip=")) continue;
        resto.remove_prefix(3);
        const auto fim = std::find_if_not(resto.begin(), resto.end(), [](unsigned char c) {
            return std::isxdigit(c) || c == ':' || c == '.';
        });
        const auto tamanho = static_cast<size_t>(fim - resto.begin());
        if (tamanho >= IP_MIN && tamanho <= IP_MAX) return std::string(resto.substr(0, tamanho));
    }
    return {};
}

std::string primeiros(const std::string& t, size_t n) {
    size_t i = 0;
    for (; i < t.size(); ++i)
        if ((t[i] & 0xC0) != 0x80 && n-- == 0) break;
    return t.substr(0, i);
}

}  // namespace

struct RedeServidor::Balde {
    static constexpr bool DA_CONEXAO = true;
    double fichas = 0;
    Monotonico t;
};

double RedeServidor::Limites::maior_mensagem() const {
    return std::max(mensagem_max_bytes, salvar_max_bytes + FOLGA_DO_SALVAR);
}

RedeServidor::RedeServidor() {
    limitar(limites_);
    jogo_.ao_abrir = [this](int64_t id, const CabecaHttp& cabeca, const std::string& ip) {
        const auto cx = std::make_shared<Conexao>();
        cx->id = id;
        cx->ip = cx->ip_direto = ip;
        if (eh_local(ip))
            if (const std::string dito = ip_do_caminho(cabeca.caminho); !dito.empty()) cx->ip = dito;
        receber(cx);
    };
    jogo_.ao_receber = [this](int64_t id, const Valor& m, size_t bytes) {
        // What is no request counts as one all the same: a flood is a flood.
        tratar_pedido(id, m[0].inteiro(), m[1].texto(), m[2].eh_dic() ? m[2] : dic(), bytes);
    };
    jogo_.ao_fechar = [this](int64_t id) { perder(id); };
}

RedeServidor::~RedeServidor() = default;

bool RedeServidor::eh_local(std::string_view ip) {
    return ip == "127.0.0.1" || ip == "::1" || ip == "::ffff:127.0.0.1";
}

void RedeServidor::limitar(const Limites& limites) {
    limites_ = limites;
    jogo_.limitar_mensagem(static_cast<size_t>(limites_.maior_mensagem()));
}

bool RedeServidor::escutar(int porta) { return jogo_.abrir(porta); }

Conexao::Ref RedeServidor::conexao(int64_t id) const {
    const auto it = conexoes_.find(id);
    return it == conexoes_.end() ? nullptr : it->second;
}

std::vector<Conexao::Ref> RedeServidor::conexoes() const {
    std::vector<Conexao::Ref> r;
    r.reserve(conexoes_.size());
    for (const auto& [id, cx] : conexoes_) r.push_back(cx);
    std::ranges::sort(r, {}, [](const Conexao::Ref& cx) { return cx->id; });
    return r;
}

void RedeServidor::receber(const Conexao::Ref& cx) {
    cx->estado<Balde>() = {limites_.rajada, laco().agora()};
    conexoes_[cx->id] = cx;
    if (ip_tem_vaga(cx)) entrou.emitir(cx);
}

bool RedeServidor::ip_tem_vaga(const Conexao::Ref& cx) {
    if (limites_.conexoes_por_ip <= 0) return true;
    const auto n = 1 + std::count_if(conexoes_.begin(), conexoes_.end(), [&](const auto& par) {
                       const Conexao& outra = *par.second;
                       return outra.id != cx->id && outra.ip == cx->ip && !outra.adaptador_teste;
                   });
    if (static_cast<double>(n) <= limites_.conexoes_por_ip) return true;
    if (ao_registrar) ao_registrar("seguranca:conexoes", {}, cx->ip, std::to_string(n) + " conexões");
    derrubar(cx->id, "", VAGAS);
    return false;
}

void RedeServidor::perder(int64_t id) {
    const auto no = conexoes_.extract(id);
    if (no) saiu.emitir(no.mapped());
}

bool RedeServidor::balde_ok(Conexao& cx) {
    auto& balde = cx.estado<Balde>();
    const Monotonico agora = laco().agora();
    const double passou = static_cast<double>(agora - balde.t) / 1000;
    balde.fichas = std::min(limites_.rajada, balde.fichas + passou * limites_.mensagens_por_segundo);
    balde.t = agora;
    if (balde.fichas < 1) {
        if (!em_pausa || !em_pausa()) return false;
        balde.fichas = limites_.rajada;
    }
    balde.fichas -= 1;
    return true;
}

void RedeServidor::tratar_pedido(int64_t id, int64_t numero, const std::string& tipo, const Valor& dados,
                                 size_t bytes) {
    const Conexao::Ref cx = conexao(id);
    if (!cx || cx->fechando) return;
    if (!balde_ok(*cx)) {
        if (ao_excesso) ao_excesso(cx);
        return derrubar(id, "Mensagens demais: conexão encerrada.", INUNDACAO);
    }
    // A character's record, or what an administrator edited in a table.
    const bool longa = std::find(std::begin(SALVAR), std::end(SALVAR), tipo) != std::end(SALVAR) ||
                       (cx->admin() && tipo.starts_with("admin:"));
    if (static_cast<double>(bytes) > (longa ? limites_.maior_mensagem() : limites_.mensagem_max_bytes)) {
        if (ao_registrar)
            ao_registrar("seguranca:mensagem-grande", cx->conta_id(), cx->ip,
                         std::to_string(bytes) + " bytes");
        return derrubar(id, "", INUNDACAO);
    }

    auto it = tratadores_.find(tipo);
    Valor m = dados;
    if (it == tratadores_.end() && tipo.starts_with("admin:")) {
        it = tratadores_.find("admin:*");
        if (!m.tem("t")) m.por("t", tipo);
    }
    if (it == tratadores_.end())
        return responder(id, numero, recusa("Pedido desconhecido: " + primeiros(tipo, TIPO_NO_ERRO)));

    try {
        Resposta r = it->second(cx, m);
        if (auto* tarefa = std::get_if<Tarefa<Valor>>(&r))
            laco().iniciar(vida_, esperar_resposta(id, numero, tipo, std::move(*tarefa)));
        else
            responder(id, numero, std::get<Valor>(r));
    } catch (...) {
        responder(id, numero, falha(tipo));
    }
}

Tarefa<void> RedeServidor::esperar_resposta(int64_t id, int64_t numero, std::string tipo,
                                            Tarefa<Valor> tarefa) {
    Valor r;
    try {
        r = co_await tarefa;
    } catch (...) {
        r = falha(tipo);
    }
    responder(id, numero, r);
}

Valor RedeServidor::falha(const std::string& tipo) {
    std::string motivo = "?";
    try {
        throw;
    } catch (const std::exception& e) {
        motivo = e.what();
    } catch (...) {
    }
    std::fprintf(stderr, "[servidor] o pedido \"%s\" falhou: %s\n", tipo.c_str(), motivo.c_str());
    return recusa("Erro no servidor.");
}

// Thousands of these a second: the text keeps its memory.
const std::string& RedeServidor::escrever(const Valor& primeiro, const Valor& dados) {
    texto_ = "[";
    acrescentar_json(texto_, primeiro);
    texto_ += ',';
    acrescentar_json(texto_, dados);
    texto_ += ']';
    return texto_;
}

void RedeServidor::responder(int64_t id, int64_t numero, const Valor& resposta) {
    if (!resposta.eh_dic()) return;
    if (id < 0 && ponte_)
        ponte_->responder(id, numero, resposta);
    else if (numero > 0 && conexoes_.contains(id))
        jogo_.enviar(id, escrever(numero, resposta));
}

void RedeServidor::avisar(int64_t id, std::string_view tipo, const Valor& dados) {
    if (!conexoes_.contains(id)) return;
    if (id < 0 && ponte_)
        ponte_->avisar(id, tipo, dados);
    else
        jogo_.enviar(id, escrever(tipo, dados));
}

void RedeServidor::avisar(const std::vector<Conexao::Ref>& cxs, std::string_view tipo, const Valor& dados) {
    const std::string texto = escrever(tipo, dados);
    for (const Conexao::Ref& cx : cxs) {
        if (cx->id < 0)
            avisar(cx->id, tipo, dados);
        else if (conexoes_.contains(cx->id))
            jogo_.enviar(cx->id, texto);
    }
}

void RedeServidor::avisar_escrito(const Conexao::Ref& cx, std::string_view mensagem) {
    if (cx->id > 0) return jogo_.enviar(cx->id, mensagem);
    const Valor m = json_ou_nulo(mensagem);
    avisar(cx, m[0].vista(), m[1]);
}

void RedeServidor::derrubar(int64_t id, const std::string& texto, int codigo) {
    const Conexao::Ref cx = conexao(id);
    if (!cx) return;
    cx->fechando = true;
    if (!texto.empty()) avisar(id, "aviso", dic({{"texto", texto}, {"codigo", codigo}}));
    laco().depois(vida_, ANTES_DE_FECHAR_S, [this, id, codigo] {
        if (id < 0 && ponte_)
            ponte_->fechar(id, codigo);
        else
            jogo_.fechar(id, codigo);
        perder(id);
    });
}
