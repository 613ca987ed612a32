/*
 * Brings in extra players for a trial, each with his own connection, guest account and character,
 * waiting in the jury queue. Once there, they act on the server's messages: ouvir answers the
 * invitation, takes a seat and makes one move per phase, by the role he was given. chamar brings
 * them in one after another and runs frames until each is queued. They outlive the verb that made
 * them, in one shared list, until dispensar disconnects them.
 */
#include "ferramentas/galeria/cenas/corte.h"

#include <cstdlib>
#include <memory>
#include <vector>

#include "cliente/jogo/interiores/sala.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/cenas/mestre.h"

namespace {

constexpr const char* NOMES[] = {"Tomé",   "Jurema", "Nico",   "Rosa Vento", "Candeia", "Custódia",
                                 "Mirela", "Zeca",   "Olinto", "Firmina",    "Severo"};
constexpr const char* CLASSES[] = {"ini_guerreiro", "ini_mago", "ini_arqueiro", "ini_ladino",
                                   "ini_curandeiro"};

class Jurado {
  public:
    Jurado(size_t n, bool culpado) : n_(n), culpado_(culpado) {
        rede_.mensagem.ligar(vida_, [this](const std::string& tipo, const Valor& d) { ouvir(tipo, d); });
    }
    Tarefa<void> entrar(std::string servidor) {
        // Each from a house of his own: a court has gold for four of one.
        const std::string de_casa = frase("%s/?ip=10.0.0.%d", servidor, n_ + 1);
        // A failed connection sets neither pronto nor falha, so chamar waits out its whole
        // patience; a refused character fills falha and ends the wait at once.
        if (!co_await rede_.conectar(de_casa)) co_return;
        co_await rede_.pedir("conta:convidado");
        // Names and classes wrap separately: the twelfth player, n_ 11, is Tomé again, but as
        // ini_mago, since 11 % 5 is 1.
        const Valor quem = dic({{"nome", NOMES[n_ % std::size(NOMES)]},
                                {"classe", CLASSES[n_ % std::size(CLASSES)]},
                                {"faccao", "zavivu"}});
        const Valor r = co_await rede_.pedir("pers:criar", quem);
        if (!r["ok"].logico()) {
            falha = JS::texto(r["erro"]);
            co_return;
        }
        id_ = r["personagem"]["id"].inteiro();
        const Valor eu = dic({{"id", id_}});
        co_await rede_.pedir("pers:entrar", eu);
        co_await rede_.pedir("juri:cadastrar");
        pronto = true;
    }
    // Needs the id_ that entrar stored. The changed character goes back to the server before he
    // reports his death; the 800 bronze covers the 600 he offers in ouvir.
    Tarefa<void> cair() {
        co_await rede_.pedir("juri:sairFila");
        co_await rede_.pedir("teste:admin");
        const Valor eu = dic({{"id", id_}});
        const Valor ch = (co_await rede_.pedir("teste:ch", eu))["ch"];
        ch.dic_em("pkSrv").por("marcado", true);
        ch.dic_em("currency").por("bronze", 800);
        RegrasItens::por(ch["inventory"], "ITM_PERGAMINHO_REDENCAO_v01", 2);
        const Valor troca = dic({{"id", id_}, {"ch", ch}});
        co_await rede_.pedir("teste:mexer", troca);
        co_await rede_.pedir("jogador:morri");
    }
    void sair() { rede_.desconectar(); }
    bool pronto = false;
    std::string falha;

  private:
    void pedir(const char* tipo, const Valor& d) { laco().iniciar(vida_, mandar(tipo, d)); }
    // Takes both by value: a coroutine can go on after its caller has returned, and ouvir hands
    // over temporaries.
    Tarefa<void> mandar(std::string tipo, Valor d) { co_await rede_.pedir(tipo, d); }

    void ouvir(const std::string& tipo, const Valor& d) {
        const Valor& j = d["j"];
        const std::string_view fase = j["fase"].vista(), papel = d["papel"].vista();
        if (tipo == "juri:convite" && !JS::v(d["fim"]))
            pedir("juri:responder", dic({{"id", d["id"]}, {"aceitar", true}}));
        if (tipo == "juri:inicio") sentar(j, papel);
        // Only a change of phase gets past here, so the same state sent again brings no second
        // vote or offer. The short circuit keeps other messages from touching fase_.
        if (tipo != "juri:estado" || fase == std::exchange(fase_, std::string(fase))) return;
        if (fase == "conversa" && papel == "reu") pedir("jog:renascer", dic());
        if (fase == "oferta" && papel == "reu")
            pedir("juri:oferecer", dic({{"bronze", 600}, {"itens", lista({dic({{"slot", 0}})})}}));
        if (fase == "voto" && papel == "juri") pedir("juri:votar", dic({{"culpado", culpado_}}));
        if (fase == "suborno" && papel == "juiz") pedir("juri:suborno", dic({{"aceitar", true}}));
        if (fase == "decide" && papel == "juiz")
            pedir("juri:decidir", dic({{"culpado", culpado_}, {"pena", 30}}));
    }

    // Where his own game would seat him.
    void sentar(const Valor& j, std::string_view papel) {
        const Valor sala = dados().obter("interiors")["rooms"]["julgamento"];
        // Counts the jurors listed before him: in judge, juror, juror, the last one gets 1. The
        // remainder below wraps when there are more jurors than seats; other roles have one place
        // each.
        size_t lugar = 0;
        for (const Valor& m : j["membros"].elementos()) {
            if (m["persId"].inteiro() == id_) break;
            if (m["papel"].vista() == "juri") ++lugar;
        }
        const Valor& p = papel == "juri" ? sala["juri"][lugar % sala["juri"].tamanho()] : sala[papel];
        // From a y of 100 the judge goes to 105, everybody else to 95.
        rede_.mandar("pos", dic({{"mapa", frase("int:julgamento_1_%d", j["id"])},
                                 {"x", p[0]},
                                 {"y", p[1].real() + (papel == "juiz" ? 10 : 0) - 5}}));
    }

    Vida vida_;
    Rede rede_;
    size_t n_;
    bool culpado_;
    int64_t id_ = 0;
    std::string fase_;
};

// They stay until the robot is through.
std::vector<std::unique_ptr<Jurado>>& jurados() {
    // Held by pointer because the message handler and running coroutines keep `this`: the vector
    // may move its elements as it grows, but the players stay put.
    static std::vector<std::unique_ptr<Jurado>> todos;
    return todos;
}

void chamar(Robo& r, const std::string& servidor, int quantos, bool culpado) {
    for (int i = 0; i < quantos; ++i) {
        auto& j = *jurados().emplace_back(std::make_unique<Jurado>(jurados().size(), culpado));
        laco().iniciar(j.entrar(servidor));
        const double ate = palco().tempo() + r.paciencia_s;
        while (!j.pronto) {
            if (!j.falha.empty() || palco().tempo() > ate)
                throw RoboPerdido("a juror does not come: " + j.falha);
            r.quadros(1);
        }
    }
}

}  // namespace

void Corte::dispensar() {
    for (const auto& j : jurados()) j->sair();
}

Roteiro::Verbos Corte::verbos(const std::string& servidor) {
    using Oque = Roteiro::Oque;
    return {{"corte",
             [servidor](Robo& r, const Oque& o) {
                 if (o.empty()) throw RoboPerdido("how many jurors?");
                 chamar(r, servidor, std::atoi(o[0].c_str()), o.size() < 2 || o[1] != "inocente");
             }},
            {"acusado",
             [servidor](Robo& r, const Oque&) {
                 chamar(r, servidor, 1, true);
                 // chamar has returned, so the last in the list is the accused, and his id_ is
                 // set.
                 laco().iniciar(jurados().back()->cair());
             }},
            {"juiz", [servidor](Robo& r, const Oque& o) {
                 const Valor sorte = o.empty() ? lista() : lista({o[0] == "ultimo" ? 0.999 : 0.0});
                 // `ultimo` fixes one draw at 0.999, any other word at 0.0; without a word the
                 // list goes out empty.
                 Mestre(r, servidor).mandar("teste:acaso", dic({{"sorteios", sorte}}));
             }}};
}
