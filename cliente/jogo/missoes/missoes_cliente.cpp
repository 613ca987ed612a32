#include "cliente/jogo/missoes/missoes_cliente.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/mundo/mundo.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/numeros.h"
#include "comum/rede.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double LUGAR_S = 0.5, AGENDA_S = 0.12, SINCRONIZAR_S = 4, DE_VOLTA_S = 1.5;
constexpr double RAIO_TILES = 4;
constexpr int ETAPAS_DE_UMA_VEZ = 20;
constexpr std::string_view SEM_LINHA = "sem conexão com o servidor: espere voltar e tente de novo";

const Valor& ficha() { return estado().character; }

bool contem(const Valor& lista, std::string_view texto) {
    return std::ranges::any_of(lista.elementos(), [&](const Valor& v) { return v.vista() == texto; });
}
void tirar(const Valor& lista, std::string_view texto) {
    for (size_t i = lista.tamanho(); i-- > 0;)
        if (lista[i].vista() == texto) lista.tirar_em(i);
}

Valor nova_conta() { return dic({{"e", 0}, {"c", lista()}}); }
size_t ultima(const Valor& q) { return q["etapas"].tamanho() - 1; }
size_t etapa_de(const Valor& q) {
    return std::min(ultima(q), static_cast<size_t>(ficha()["questProg"][q["id"].vista()]["e"].real()));
}

std::string nome_do_item(std::string_view id) { return JS::ou(RegrasItens::def(id)["name"], id); }

// What the character is or has, whatever it did.
double valor_de(const Valor& o) {
    const Valor& ch = ficha();
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    if (tipo == "ter") {
        double soma = 0;
        for (const Valor& lugar : ch["inventory"].elementos())
            if (lugar["id"].eh_texto() && RegrasMissoes::serve(o["alvo"], lugar["id"].vista()))
                soma += JS::ou(lugar["qty"], 1.0);
        return soma;
    }
    if (tipo == "equipar") {
        const Valor& usa = ch["equipment"];
        if (usa.tem(alvo)) return JS::v(usa[alvo]);
        return std::ranges::any_of(usa.chaves(), [&](const std::string& lugar) {
            const Valor& item = usa[lugar].eh_dic() ? usa[lugar]["id"] : usa[lugar];
            return item.eh_texto() && RegrasMissoes::serve(o["alvo"], item.vista());
        });
    }
    if (tipo == "nivel") return JS::ou(ch["level"], 1.0);
    if (tipo == "profissao") return JS::ou(ch["professions"][alvo]["level"], 0.0);
    if (tipo == "bronze") return RegrasItens::bronze(ch);
    if (tipo == "missao") return MissoesCliente::feita(alvo);
    if (tipo == "regiao") return JS::v(ch["visitou"][alvo]);
    const auto contou = [&](const std::string& conta) {
        return std::max(JS::ou(ch["stats"][conta], 0.0), JS::ou(ch["statsSrv"][conta], 0.0));
    };
    if (tipo == "barco") {
        const Valor& meu = ch["ship"]["type"];
        if (JS::v(meu) && (alvo.empty() || meu.vista() == alvo)) return 1;
        return contou(alvo.empty() ? "barcos" : "barco:" + std::string(alvo)) > 0;
    }
    if (tipo == "terreno") {
        const auto casas = std::ranges::count_if(ch["homes"].elementos(),
                                                 [](const Valor& casa) { return !JS::v(casa["guildId"]); });
        return std::max(contou("terrenos"), static_cast<double>(casas));
    }
    const auto cheios = [&](const char* onde, auto vale) {
        return static_cast<double>(std::ranges::count_if(ch[onde].elementos(), vale));
    };
    if (tipo == "carga") return cheios("vehicleCargo", [](const Valor& l) { return JS::v(l["id"]); });
    if (tipo == "retirar")
        return cheios("inventory", [](const Valor& l) { return l["id"].vista() == "ITM_PACOTE_v01"; });
    return 0;
}

std::string texto_de(const Valor& o) {
    if (JS::v(o["texto"])) return o["texto"].texto();
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    const double quer = JS::ou(o["qtd"], 1.0);
    if (tipo == "matar") {
        constexpr std::string_view FAMILIA = "familia:";
        const std::string quem = alvo == "elite" ? "monstro de elite"
                                 : alvo.starts_with(FAMILIA)
                                     ? "monstros da família " + std::string(alvo.substr(FAMILIA.size()))
                                 : alvo.empty() ? "monstros"
                                                : std::string(alvo);
        return frase("Derrote %s× %s", quer, quem);
    }
    if (tipo == "chefe")
        return "Derrote " + JS::ou(dados().obter("bosses")["chefes"][alvo]["nome"], "um chefe de masmorra");
    if (tipo == "ter") return frase("Tenha %s× %s", quer, nome_do_item(alvo));
    if (tipo == "nivel") return frase("Chegue ao nível %s", quer);
    return frase("%s %s ×%s", tipo, alvo, quer);
}

// Places missing in the bag for these things, once `sai` has left it.
int faltam_lugares(const Valor& itens, const Valor& sai = {}) {
    const Valor bolsa = ficha()["inventory"].clonar();
    for (const Valor& o : sai.elementos())
        if (o["t"].vista() == "ter" && JS::v(o["entrega"]))
            RegrasItens::tirar(bolsa, o["alvo"].vista(), JS::ou(o["qtd"], 1.0));
    double faltam = 0;
    for (const auto& [id, n] : itens.itens())
        if (const double sobra = n.real() - RegrasItens::por(bolsa, id, n.real()); sobra > 0)
            faltam += std::ceil(sobra / RegrasItens::pilha(id));
    return static_cast<int>(faltam);
}

std::string texto_da_recompensa(const Valor& r) {
    std::string tudo;
    const auto mais = [&](const std::string& t) { tudo += (tudo.empty() ? "" : " · ") + t; };
    if (r["xp"].real() > 0) mais(frase("%s XP", r["xp"]));
    if (r["bronze"].real() > 0) mais(Moeda::fmt(r["bronze"].real()));
    for (const auto& [id, n] : r["itens"].itens()) mais(frase("%s× %s", n, nome_do_item(id)));
    return tudo;
}

}  // namespace

// --- what is there ---

Valor MissoesCliente::pessoa(std::string_view npc) { return dados().obter("quests")["npcs"][npc]; }
bool MissoesCliente::ativa(std::string_view id) { return contem(ficha()["quests"], id); }
bool MissoesCliente::feita(std::string_view id) {
    return contem(ficha()["questsDone"], id) || JS::v(ficha()["missoesSrv"]["pagas"][id]);
}

RegrasMissoes::Quem MissoesCliente::quem() const {
    const Valor& ch = ficha();
    const Valor faccoes = dados().obter("game")["faccoes"], &aprendiz = ch["missoesSrv"]["tutorial"];
    const std::string faccao = jogo_.outros ? jogo_.outros->minha_faccao : "";
    const Valor nome = JS::v(faccoes["ativo"]) ? faccoes["lista"][faccao]["nome"] : Valor();
    return {JS::ou(JS::ou(nome, ch["lado"]), "Zavivu"),
            aprendiz.nulo() ? RegrasClasses::inicial(ch["classId"].vista()) : JS::v(aprendiz),
            [](const std::string& id) { return feita(id); }};
}

bool MissoesCliente::liberada(const Valor& q) const {
    const std::string id = q["id"].texto();
    if (ficha().vazio() || feita(id) || ativa(id)) return false;
    const RegrasMissoes::Quem ele = quem();
    if ((JS::v(q["lado"]) && q["lado"].vista() != ele.lado) || !RegrasMissoes::visivel(q, ele.tutorial))
        return false;
    const Valor game = dados().obter("game");
    const auto nao = [&](const char* regra) { return game[regra].eh_logico() && !game[regra].logico(); };
    const double nivel = JS::ou(ficha()["level"], 1.0);
    if (!nao("missoesSequencia") && !RegrasMissoes::anterior_pendente(q, ele).nulo()) return false;
    if (JS::v(q["paralela"]) && nivel < JS::ou(q["nivelMin"], 1.0)) return false;
    if (nao("missoesSemNivel") && nivel < JS::ou(q["nivel"], 1.0)) return false;
    return std::ranges::all_of(q["requer"].elementos(),
                               [&](const Valor& r) { return RegrasMissoes::requer_feito(r.texto(), ele); });
}

std::string MissoesCliente::falta_para(const Valor& q) const {
    const RegrasMissoes::Quem ele = quem();
    const auto depois = [](const Valor& nome) { return frase("depois de “%s”", nome); };
    for (const Valor& r : q["requer"].elementos())
        if (!RegrasMissoes::requer_feito(r.texto(), ele))
            return depois(JS::ou(RegrasMissoes::missao(r.vista())["nome"], r));
    const Valor antes = RegrasMissoes::anterior_pendente(q, ele);
    return antes.nulo() ? "" : depois(antes["nome"]);
}

bool MissoesCliente::eh_caca(const Valor& q) {
    return q["cadeia"].vista() ==
           JS::ou(dados().obter("game")["missoesCaca"]["cadeia"], "Caçador de Orvanth");
}

MissoesCliente::DoNpc MissoesCliente::do_npc(std::string_view npc) const {
    DoNpc r;
    if (npc.empty()) return r;
    const Valor todas = dados().obter("quests")["quests"];
    for (const Valor& q : todas.elementos()) {
        if (ativa(q["id"].vista())) {
            if (JS::ou(q["npcFim"], q["npc"]).vista() == npc) (pronta(q) ? r.prontas : r.ativas).push_back(q);
        } else if (q["npc"].vista() == npc && liberada(q)) {
            r.disponiveis.push_back(q);
        }
    }
    return r;
}

std::string MissoesCliente::marca(std::string_view npc) const {
    const DoNpc r = do_npc(npc);
    return !r.prontas.empty() ? "?" : !r.disponiveis.empty() ? "!" : !r.ativas.empty() ? "…" : "";
}

// --- how far he is ---

Valor MissoesCliente::etapa(const Valor& q) { return q["etapas"][etapa_de(q)]; }

std::vector<MissoesCliente::Passo> MissoesCliente::progresso(const Valor& q) {
    const Valor objetivos = etapa(q)["objetivos"], contas = ficha()["questProg"][q["id"].vista()]["c"];
    std::vector<Passo> r;
    for (size_t i = 0; i < objetivos.tamanho(); ++i) {
        const Valor& o = objetivos[i];
        Passo p{.texto = texto_de(o), .quer = JS::ou(o["qtd"], 1.0)};
        const double fez =
            RegrasMissoes::de_estado(o["t"].vista())
                ? valor_de(o)
                : std::max(contas[i].real(), RegrasMissoes::no_inventario(o, ficha()["inventory"]));
        p.fez = std::min(p.quer, fez);
        r.push_back(std::move(p));
    }
    return r;
}

bool MissoesCliente::pronta(const Valor& q) {
    return ativa(q["id"].vista()) && ficha()["questProg"].tem(q["id"].vista()) && etapa_de(q) >= ultima(q) &&
           std::ranges::all_of(progresso(q), &Passo::ok);
}

Valor MissoesCliente::recompensa(const Valor& q) {
    const Valor game = dados().obter("game"), &paga = q["recompensa"], &segue = game["missoesXpSegueMult"];
    const double mult = segue.eh_logico() && !segue.logico() ? 1 : JS::ou(game["xpMult"], 1.0);
    const Valor itens = paga["itens"].eh_dic() ? paga["itens"].clonar() : dic();
    const std::string classe = ficha()["classId"].texto();
    const Valor& dela = paga["porClasse"][classe].vazio() ? paga["porClasse"][RegrasClasses::base(classe)]
                                                          : paga["porClasse"][classe];
    for (const auto& [id, n] : dela.itens()) itens.por(id, JS::ou(itens[id], 0.0) + n.real());
    return dic({{"xp", JS::round(paga["xp"].real() * mult)},
                {"bronze", JS::ou(paga["bronze"], 0.0)},
                {"itens", itens}});
}

// Every quest goes on as far as it is done; who has all of it hears where to take it.
void MissoesCliente::conferir() {
    if (conferindo_ || ficha().vazio()) return;
    conferindo_ = true;
    for (const Valor& id : ficha()["quests"].clonar().elementos()) avancar(id.texto());
    conferindo_ = false;
    mudou.emitir();
}

bool MissoesCliente::avancar(const std::string& id) {
    const Valor q = RegrasMissoes::missao(id), conta = ficha()["questProg"][id];
    if (q.nulo() || !conta.eh_dic()) return false;
    for (int vezes = 0; vezes < ETAPAS_DE_UMA_VEZ && etapa_de(q) < ultima(q); ++vezes) {
        if (!std::ranges::all_of(progresso(q), &Passo::ok)) break;
        conta.por("e", etapa_de(q) + 1), conta.por("c", lista());
        jogo_.dizer(frase("%s: %s.", q["nome"], JS::ou(etapa(q)["titulo"], "próxima etapa")));
    }
    const bool pronto = pronta(q), disse = JS::v(conta["ok"]);
    if (pronto == disse) return pronto;
    conta.por("ok", pronto);
    if (!pronto) return false;
    if (JS::v(q["auto"])) return entregar(id).empty();
    const std::string a_quem = JS::ou(pessoa(JS::ou(q["npcFim"], q["npc"]).vista())["nome"], "quem pediu");
    jogo_.dizer(frase("Missão pronta: %s. Volte a falar com %s.", q["nome"], a_quem));
    return true;
}

void MissoesCliente::evento(std::string_view tipo, const Valor& d) {
    const Valor& ch = ficha();
    if (ch.vazio()) return;
    const Valor feito = d.eh_dic() ? d.clonar() : dic();
    feito.por("t", tipo);
    if (tipo == "craft" && !feito.tem("daClasse"))
        feito.por("daClasse",
                  RegrasClasses::pode_usar(ch["classId"].vista(),
                                           RegrasItens::def(feito["item"].vista())["class"].vista()));
    RegrasMissoes::estatistica(ch.dic_em("stats"), feito);
    // Only the stage that he sees; the server counts them all.
    for (const Valor& id : ch["quests"].elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista()), conta = ch["questProg"][id.vista()];
        if (q.nulo() || !conta.eh_dic()) continue;
        const Valor objetivos = etapa(q)["objetivos"], contas = conta.lista_em("c");
        if (contas.tamanho() < objetivos.tamanho()) contas.redimensionar(objetivos.tamanho());
        for (size_t i = 0; i < objetivos.tamanho(); ++i) {
            const Valor& o = objetivos[i];
            const double n = RegrasMissoes::de_estado(o["t"].vista()) ? 0 : RegrasMissoes::casa(o, feito);
            if (n > 0) contas.por(i, std::min(JS::ou(o["qtd"], 1.0), contas[i].real() + n));
        }
    }
    conferir();
}

// --- what he does ---

std::string MissoesCliente::aceitar(const std::string& id) {
    const Valor q = RegrasMissoes::missao(id);
    if (q.nulo() || !liberada(q)) return "missão indisponível";
    const bool com_kit = !q["aoAceitar"]["itens"].vazio();
    if (com_kit && !JS::v(ficha()["missoesSrv"]["kits"][id]))
        if (const int faltam = faltam_lugares(q["aoAceitar"]["itens"]))
            return frase("inventário cheio: libere %s espaço(s) para receber o material da missão", faltam);
    if (!rede().conectado()) return std::string(SEM_LINHA);
    if (pedindo_.insert(id).second) iniciar(pedir_aceite(id, com_kit));
    return {};
}

Tarefa<void> MissoesCliente::pedir_aceite(std::string id, bool com_kit) {
    const Valor qual = dic({{"id", id}});
    const Valor r = co_await jogo_.net->pedir("missao:aceitar", qual, {.dono = true, .antes = "Missão"});
    pedindo_.erase(id);
    if (r.tem("erro") || ativa(id)) co_return;
    ficha().lista_em("quests").juntar(id);
    ficha().dic_em("questProg").por(id, nova_conta());
    jogo_.dizer(frase("Missão aceita: %s.%s", RegrasMissoes::missao(id)["nome"],
                      com_kit && JS::v(r["kitJa"])
                          ? " O material desta missão já foi entregue antes: não vem de novo."
                          : ""));
    conferir();
}

std::string MissoesCliente::abandonar(const std::string& id) {
    if (!ativa(id)) return "missão não está ativa";
    tirar(ficha()["quests"], id);
    ficha()["questProg"].tirar(id);
    if (rede().conectado()) rede().mandar("missao:abandonar", dic({{"id", id}}));
    jogo_.dizer(
        frase("Missão abandonada: %s.", JS::ou(RegrasMissoes::missao(id)["nome"], std::string_view(id))));
    mudou.emitir();
    return {};
}

std::string MissoesCliente::entregar(const std::string& id) {
    const Valor q = RegrasMissoes::missao(id);
    if (q.nulo() || !ativa(id)) return "missão não está ativa";
    if (!pronta(q)) return "ainda falta cumprir os objetivos";
    if (const int faltam = faltam_lugares(recompensa(q)["itens"], etapa(q)["objetivos"]))
        return frase("inventário cheio: libere %s espaço(s) para receber a recompensa", faltam);
    if (!rede().conectado()) return std::string(SEM_LINHA);
    if (pedindo_.insert(id).second) iniciar(pedir_entrega(id));
    return {};
}

Tarefa<void> MissoesCliente::pedir_entrega(std::string id) {
    const double antes = JS::ou(ficha()["level"], 1.0);
    const Valor q = RegrasMissoes::missao(id), paga = recompensa(q);
    const Valor qual = dic({{"id", id}});
    const Valor r = co_await jogo_.net->pedir("missao:entregar", qual, {.dono = true, .antes = "Missão"});
    pedindo_.erase(id);
    const Valor& ch = ficha();
    if (r.tem("erro")) {
        if (r["erro"].texto().find("ainda não viu") != std::string::npos) co_await sincronizar();
        co_return;
    }
    tirar(ch["quests"], id);
    ch["questProg"].tirar(id);
    if (!contem(ch["questsDone"], id)) ch.lista_em("questsDone").juntar(id);
    if (r["barcosFeitos"].eh_lista()) {
        ch.por("barcosFeitos", r["barcosFeitos"]);
        jogo_.dizer("Seu barco está na janela de Veículos (V): abra e toque em Invocar perto da água.");
    }
    if (r.tem("nivelTrava")) ch.por("nivelTrava", r["nivelTrava"]);
    if (r["fragmentosExtra"].eh_numero()) ch.por("fragmentosExtra", r["fragmentosExtra"]);
    jogo_.net->xp_do_servidor(r["nivel"], r["xp"]);
    jogo_.dizer(frase("Missão concluída: %s! %s", q["nome"], texto_da_recompensa(paga)));
    subiu_nivel(antes);
    if (JS::v(r["subclasse"])) subclasse_liberada.emitir(id);
    conferir();
}

void MissoesCliente::subiu_nivel(double antes) {
    if (JS::ou(ficha()["level"], 1.0) <= antes) return;
    const Valor st = estado().stats();
    if (st.tem("maxHp")) ficha().por("hp", st["maxHp"]), ficha().por("mana", st["maxMana"]);
    som().efeito("level_up");
    conferir();
}

// --- the server's word ---

// Its counts win. A stage that only this device saw done opens again.
Tarefa<void> MissoesCliente::sincronizar() {
    if (!rede().conectado()) co_return;
    const Valor r = co_await rede().pedir("missao:progresso");
    const Valor& ch = ficha();
    if (ch.vazio() || !r["prog"].eh_dic()) co_return;
    const auto conta_la = [](const Valor& o) {
        return RegrasMissoes::conta_servidor(o["t"].vista()) && !RegrasMissoes::de_estado(o["t"].vista());
    };
    for (const Valor& id : ch["quests"].clonar().elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista()), conta = ch["questProg"][id.vista()],
                    la = r["prog"][id.vista()];
        if (r["aceitas"].eh_lista() && !contem(r["aceitas"], id.vista())) {
            if (!q.nulo()) iniciar(aceitar_de_novo(id.texto()));
            continue;
        }
        if (q.nulo() || !conta.eh_dic() || !la.eh_dic()) continue;
        const auto viu = [&](size_t e, size_t i) {
            return la[std::to_string(e) + ":" + std::to_string(i)].real();
        };
        const size_t esta = etapa_de(q);
        size_t e = 0;
        for (; e < esta; ++e) {
            const Valor& objetivos = q["etapas"][e]["objetivos"];
            bool falta = false;
            for (size_t i = 0; i < objetivos.tamanho(); ++i)
                falta = falta || (conta_la(objetivos[i]) && viu(e, i) < JS::ou(objetivos[i]["qtd"], 1.0) &&
                                  RegrasMissoes::no_inventario(objetivos[i], ch["inventory"]) <
                                      JS::ou(objetivos[i]["qtd"], 1.0));
            if (falta) break;
        }
        if (e != esta) conta.por("e", e), conta.por("c", lista()), conta.por("ok", false);
        const Valor& objetivos = q["etapas"][e]["objetivos"];
        const Valor contas = conta.lista_em("c");
        if (contas.tamanho() < objetivos.tamanho()) contas.redimensionar(objetivos.tamanho());
        for (size_t i = 0; i < objetivos.tamanho(); ++i)
            if (conta_la(objetivos[i])) contas.por(i, std::min(JS::ou(objetivos[i]["qtd"], 1.0), viu(e, i)));
    }
    conferir();
}

Tarefa<void> MissoesCliente::aceitar_de_novo(std::string id) {
    const Valor qual = dic({{"id", id}});
    const Valor r = co_await rede().pedir("missao:aceitar", qual);
    const Valor& ch = ficha();
    if (JS::v(r["ok"])) {
        ch.dic_em("questProg").por(id, nova_conta());
    } else if (r["erro"].texto().find("já foi concluída") != std::string::npos) {
        tirar(ch["quests"], id);
        ch["questProg"].tirar(id);
        if (!contem(ch["questsDone"], id)) ch.lista_em("questsDone").juntar(id);
    }
    mudou.emitir();
}

void MissoesCliente::ao_entrar() {
    const Valor& ch = ficha();
    for (const char* qual : {"quests", "questsDone"}) ch.lista_em(qual);
    for (const char* qual : {"questProg", "stats", "visitou"}) ch.dic_em(qual);
    for (const Valor& id : ch["quests"].clonar().elementos())
        if (RegrasMissoes::missao(id.vista()).nulo()) tirar(ch["quests"], id.vista());
    for (const std::string& id : ch["questProg"].chaves())
        if (!ativa(id)) ch["questProg"].tirar(id);

    // Several notices at once are one look.
    const auto agendar = [this](const Valor&) {
        if (agendado_) return;
        agendado_ = true;
        depois(AGENDA_S, [this] { agendado_ = false, conferir(); });
    };
    rede().aviso("pers:atualizar").ligar(vida(), agendar);
    rede().aviso("mob:mortes").ligar(vida(), agendar);
    const auto sincronizar_em = [this](double s) { depois(s, [this] { iniciar(sincronizar()); }); };
    rede().conexao_mudou.ligar(vida(), [sincronizar_em](bool ligado) {
        if (ligado) sincronizar_em(DE_VOLTA_S);
    });
    sincronizar_em(SINCRONIZAR_S);
    conferir();
}

void MissoesCliente::ao_quadro(double dt) {
    desde_ += dt;
    if (desde_ < LUGAR_S) return;
    desde_ = 0;
    ver_lugar();
}

// Another region, or a place that a quest sends him to.
void MissoesCliente::ver_lugar() {
    if (!jogo_.jogador || !jogo_.mundo || ficha().vazio()) return;
    const Vec2 pe = jogo_.no_mundo();
    const std::string regiao(jogo_.mundo->mapa.regiao_em(pe.x, pe.y));
    if (!regiao.empty() && regiao != regiao_) {
        regiao_ = regiao;
        Valor continente;
        const Valor todas = dados().obter("regions")["regions"];
        for (const Valor& r : todas.elementos())
            if (r["id"].vista() == regiao) continente = r["continent"];
        const Valor visitou = ficha().dic_em("visitou");
        visitou.por(regiao, true);
        if (JS::v(continente)) visitou.por("cont:" + continente.texto(), true);
        evento("regiao", dic({{"id", regiao}, {"continente", continente}}));
    }
    std::vector<std::string> chegou;
    for (const Valor& id : ficha()["quests"].elementos()) {
        const Valor q = RegrasMissoes::missao(id.vista());
        if (q.nulo()) continue;
        const std::vector<Passo> passos = progresso(q);
        const Valor objetivos = etapa(q)["objetivos"];
        for (size_t i = 0; i < objetivos.tamanho(); ++i) {
            const Valor &o = objetivos[i], &ponto = o["ponto"];
            if (o["t"].vista() == "chegar" && ponto.eh_lista() && !passos[i].ok() &&
                std::hypot(pe.x / Mapa::T - ponto[0].real(), pe.y / Mapa::T - ponto[1].real()) <=
                    JS::ou(o["raio"], RAIO_TILES))
                chegou.push_back(o["alvo"].texto());
        }
    }
    for (const std::string& alvo : chegou) evento("chegar", dic({{"alvo", alvo}}));
}
