/*
 * Makes, lists, prunes and hands out copies of the player database, and resets or restores all
 * players from it. Copies, integrity checks and counts run in another thread while the coroutine
 * waits, so state may change across each co_await. `copiando_` lets one copy run at a time, and
 * `manutencao_.ocupado` keeps resets and restores apart. Both of these go through `preparar`,
 * which makes a fresh copy before players are put out. The file name is the only record of a
 * copy's kind and day, so writing and reading it must agree.
 */
#include "servidor/admin/backup.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <set>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/banco/sqlite.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"
#include "servidor/admin/dados_jogadores.h"
#include "servidor/admin/manutencao.h"
#include "servidor/banco/banco.h"
#include "servidor/banco/datas.h"
#include "servidor/banco/registros.h"
#include "servidor/banco/reserva.h"
#include "servidor/rede/resultado.h"

namespace {

namespace fs = std::filesystem;

// orvanth-20261231-235959-auto.db
constexpr std::string_view PREFIXO = "orvanth-", FIM = ".db", PARCIAL = ".parcial";
// Offsets into the name above: the prefix takes 8 characters, the day 8, then a dash, six digits
// of time and another dash, so the kind begins at 24.
constexpr size_t DIA_EM = 8, DIA_TAMANHO = 8, TIPO_EM = 24, TIPO_MAX = 30;
constexpr const char *AUTO = "auto", *MANUAL = "manual";
constexpr const char *FEITO = "admin:backup", *FALHOU = "admin:backup-falhou";  // in the log
constexpr std::string_view LINK = "/admin/backup/";
constexpr int64_t BILHETE_MS = 120000;
constexpr size_t BILHETE_BYTES = 18;
constexpr double ESPERAR_A_VEZ_S = 0.05;
constexpr int64_t KIB = 1024, MIB = 1024 * KIB;
constexpr int64_t LUGAR_PARA = 2;  // copies: the game goes on writing while one is made
const std::string RESTAURACAO_FALHOU = "A restauração falhou (nada mudou): ";

bool do_tipo(char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-'; }

// The kind of a copy, read from its file's name; empty for every other file.
std::string tipo_de(std::string_view nome) {
    constexpr std::string_view FORMA = "orvanth-00000000-000000-";
    static_assert(FORMA.size() == TIPO_EM);
    // Demands at least one character of kind, and keeps the subtraction below from wrapping round
    // on short names.
    if (nome.size() <= TIPO_EM + FIM.size() || !nome.ends_with(FIM)) return "";
    for (size_t i = 0; i < TIPO_EM; ++i)
        if (FORMA[i] == '0' ? !std::isdigit(static_cast<unsigned char>(nome[i])) : nome[i] != FORMA[i])
            return "";
    const std::string_view tipo = nome.substr(TIPO_EM, nome.size() - TIPO_EM - FIM.size());
    return tipo.size() <= TIPO_MAX && std::all_of(tipo.begin(), tipo.end(), do_tipo) ? std::string(tipo) : "";
}

// Drops what `tipo_de` would not accept, so that a finished copy is found again by its name.
// Capitals go too: "Meu Teste" becomes "eueste".
std::string tipo_limpo(const std::string& tipo) {
    std::string r;
    for (const char c : tipo)
        if (do_tipo(c) && r.size() < TIPO_MAX) r += c;
    return r.empty() ? MANUAL : r;
}

Tarefa<bool> inteiro(std::string arquivo) {
    // The lambda holds its own copy of the path, as it runs in another thread.
    const auto ler = [arquivo] { return Sqlite::inteiro(arquivo); };
    co_return co_await laco().em_fio(ler);
}

int64_t mudado_em(const fs::path& arquivo) {
    std::error_code erro;
    const auto t = fs::last_write_time(arquivo, erro);
    if (erro) return 0;
    // The file clock may count from another epoch than the system clock, so the time is converted
    // before it is compared with the game's milliseconds.
    const auto sistema = std::chrono::file_clock::to_sys(t).time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(sistema).count() * 1000;
}

// Turns "%2D" into "-". A percent sign without two hex digits after it stays as it is, so
// std::stoi never sees text it would throw on.
std::string sem_porcento(std::string_view t) {
    std::string r;
    for (size_t i = 0; i < t.size(); ++i) {
        const std::string hexa(t.substr(i + 1, 2));
        if (t[i] == '%' && hexa.size() == 2 &&
            hexa.find_first_not_of("0123456789abcdefABCDEF") == hexa.npos) {
            r += static_cast<char>(std::stoi(hexa, nullptr, 16));
            i += 2;
        } else {
            r += t[i];
        }
    }
    return r;
}

// Set while something lasts, also when that ends by an exception. A server that is shut down in the middle
// has gone by then.
template <class T>
struct Enquanto {
    Enquanto(const Vida& dono, T& onde, T valor) : dono(dono.elo()), onde(onde) { onde = std::move(valor); }
    ~Enquanto() {
        // `onde` may be a member of the owner. When the owner has gone before this coroutine's
        // frame, writing there would touch freed memory.
        if (!dono.expired()) onde = T();
    }
    // A copy would clear the mark at its own end, while the work still goes on.
    Enquanto(const Enquanto&) = delete;
    const Vida::Elo dono;
    T& onde;
};

}  // namespace

Valor Backup::Copia::valor() const {
    return dic({{"arquivo", arquivo}, {"bytes", bytes}, {"quando", quando}, {"tipo", tipo}});
}

// The interval counts from the start of the server, so the first automatic copy comes one whole
// interval later.
Backup::Backup(Banco& banco, Manutencao& manutencao)
    : banco_(banco), manutencao_(manutencao), desde_(laco().agora()) {
    for (const Copia& c : listar()) so_do_dono(caminho_de(c.arquivo));
}

Backup::Cfg Backup::cfg() {
    const Valor c = dados().obter("servidor")["backup"];
    // A default Cfg supplies the value for every number that is missing or of another type in the
    // table.
    const Cfg p;
    return {c["pasta"].texto(), c["intervaloMin"].real(p.intervalo_min),
            c["manterHoras"].real(p.manter_horas), c["manterDias"].real(p.manter_dias),
            c["manterManuais"].real(p.manter_manuais)};
}

// Without a setting the copies lie in "backups" beside the database; an absolute path is taken as
// it stands, and a relative one goes through `no_usuario`.
std::string Backup::pasta() const {
    const std::string dita = cfg().pasta;
    if (dita.empty()) return (fs::path(banco_.arquivo()).parent_path() / "backups").string();
    return fs::path(dita).is_absolute() ? dita : no_usuario(dita);
}

std::string Backup::carimbo(double ms) { return data_utc(ms, "%Y%m%d-%H%M%S"); }

std::string Backup::caminho_de(const std::string& arquivo) const {
    return (fs::path(pasta()) / arquivo).string();
}

// The name may come from a request. The form that `tipo_de` demands has no room for a slash or a
// dot before the ending, so the path cannot leave the folder.
bool Backup::existe(const std::string& arquivo) const {
    std::error_code erro;
    return !tipo_de(arquivo).empty() && fs::is_regular_file(caminho_de(arquivo), erro);
}

// Newest first, by file time and then by name. `estado`, `falta_lugar` and `podar` rely on this
// order. A missing folder gives an empty list.
std::vector<Backup::Copia> Backup::listar() const {
    std::vector<Copia> r;
    std::error_code erro;
    for (const auto& e : fs::directory_iterator(pasta(), erro)) {
        const std::string nome = e.path().filename().string(), tipo = tipo_de(nome);
        // A file may vanish between the listing and the question for its size; it is then left
        // out.
        std::error_code sumiu;
        const auto bytes = e.file_size(sumiu);
        if (!tipo.empty() && !sumiu)
            r.push_back({nome, tipo, static_cast<int64_t>(bytes), mudado_em(e.path())});
    }
    std::sort(r.begin(), r.end(), [](const Copia& a, const Copia& b) {
        return a.quando != b.quando ? a.quando > b.quando : a.arquivo > b.arquivo;
    });
    return r;
}

Tarefa<Valor> Backup::contar() {
    // The count opens the file by its path in another thread, so the pending frame is written
    // first.
    banco_.gravar_quadro();
    const auto contar = [arquivo = banco_.arquivo()] { return jogadores::contar(arquivo); };
    co_return co_await laco().em_fio(contar);
}

Tarefa<Valor> Backup::estado() {
    // Awaited before anything else is read, so that settings, list and `ocupado` all belong to the
    // moment of the answer.
    const Valor quantos = co_await contar();
    const Cfg c = cfg();
    const Valor todas = lista();
    for (const Copia& copia : listar()) todas.juntar(copia.valor());
    co_return feito({{"pasta", pasta()},
                     {"intervaloMin", c.intervalo_min},
                     {"manterHoras", c.manter_horas},
                     {"manterDias", c.manter_dias},
                     {"manterManuais", c.manter_manuais},
                     {"ultimo", JS::nz(ultimo_, todas[0])},
                     {"falha", falha(banco_)},
                     {"livres", livres()},
                     {"discoCheio", reserva::gasta(banco_.arquivo())},
                     {"backups", todas},
                     {"jogadores", quantos},
                     {"ocupado", manutencao_.ocupado}});
}

// The log knows it after a restart, too.
Valor Backup::falha(Banco& banco) {
    // The name of a failure begins with that of a success, so the newest entry under FEITO may be
    // either. A success after a failure therefore ends the warning.
    const auto ultimo = Registros(banco).ultimos(FEITO, 1);
    return !ultimo.empty() && ultimo[0]["tipo"].vista() == FALHOU ? ultimo[0] : Valor();
}

void Backup::tick() {
    const double intervalo = cfg().intervalo_min * MINUTO_MS;
    const Monotonico agora = laco().agora();
    if (intervalo <= 0 || static_cast<double>(agora - desde_) < intervalo) return;
    // Set even when maintenance is going on and no copy is started: with an interval of 60 minutes
    // the next attempt comes 60 minutes later, not at the next tick. An interval of 0 or less
    // switches automatic copies off.
    desde_ = agora;
    if (manutencao_.ocupado.empty()) laco().iniciar(vida_, fazer_sozinho());
}

Tarefa<void> Backup::fazer_sozinho() { co_await fazer(AUTO); }

Tarefa<Valor> Backup::fazer(std::string tipo, Valor conta_id) {
    while (copiando_) co_await espera(ESPERAR_A_VEZ_S);
    // Nothing is awaited between the end of the loop above and this line, so two waiting calls
    // cannot both go on.
    const Enquanto ocupado(vida_, copiando_, true);
    const double agora = JS::agora();
    tipo = tipo_limpo(tipo);
    const std::string arquivo = std::string(PREFIXO) + carimbo(agora) + "-" + tipo + std::string(FIM),
                      caminho = caminho_de(arquivo);
    std::error_code erro;
    const auto bytes = [&] { return static_cast<int64_t>(fs::file_size(caminho, erro)); };
    // Names are exact to the second. A second request of the same kind within that second gets the
    // copy that is already there.
    if (fs::exists(caminho, erro))
        co_return feito({{"arquivo", arquivo}, {"bytes", bytes()}, {"repetido", true}});

    // An error here is not looked at, because `nao_grava` then finds the folder missing and says
    // so in words.
    fs::create_directories(pasta(), erro);
    podar();  // first of all: old copies must not be the reason why there is no new one
    std::string falha = nao_grava();
    if (falha.empty()) falha = falta_lugar();
    if (falha.empty()) {
        banco_.gravar_quadro();
        // Only values are captured, so the thread does not reach into this object while the game
        // goes on.
        const auto copiar = [de = banco_.arquivo(), caminho] {
            return Sqlite::copiar(de, caminho, {{"registros", Registros::ficam()}});
        };
        falha = co_await laco().em_fio(copiar);
        // There would never be another one, and all that is played from now on would be lost.
        if (!falha.empty() && !co_await inteiro(banco_.arquivo())) banco_.estragou();
    }
    if (!falha.empty()) {
        // Clears away the partial file that a failed copy may have left.
        podar();
        std::fprintf(stderr, "[backup] falhou: %s\n", falha.c_str());
        banco_.registrar(FALHOU, conta_id, {}, falha);
        co_return recusa("O backup falhou: " + falha);
    }

    const int64_t tamanho = bytes();
    ultimo_ = Copia{arquivo, tipo, tamanho, static_cast<int64_t>(agora)}.valor();
    banco_.registrar(FEITO, conta_id, {}, arquivo + " (" + std::to_string(tamanho / KIB) + " KB)");
    // Once more, since the new copy counts now: with ten manual copies allowed and ten there, the
    // oldest goes.
    podar();
    co_return feito({{"arquivo", arquivo}, {"bytes", tamanho}});
}

Valor Backup::livres() const {
    std::error_code erro;
    const fs::path onde = pasta();
    // Before the first copy the folder may not exist yet, so its parent is asked. Null means that
    // the room is unknown.
    const auto disco = fs::space(fs::exists(onde, erro) ? onde : onde.parent_path(), erro);
    return erro ? Valor() : Valor(static_cast<int64_t>(disco.available));
}

// Why nothing can be written into the folder, which an administrator may have named; empty when it can.
std::string Backup::nao_grava() const {
    // Making a file in a folder takes both the right to write and the right to enter it.
    if (access(pasta().c_str(), W_OK | X_OK) == 0) return "";
    const passwd* eu = getpwuid(geteuid());
    return frase("a pasta %s não existe, ou o usuário %s, com que o servidor roda, não pode gravar nela",
                 pasta(), eu ? eu->pw_name : std::to_string(geteuid()));
}

// Why there is no room for another copy; empty when there is. A full disk would end the game itself.
std::string Backup::falta_lugar() const {
    std::error_code erro;
    const Valor ha = livres();
    const std::vector<Copia> copias = listar();
    const auto do_banco = static_cast<int64_t>(fs::file_size(banco_.arquivo(), erro));
    // The database holds the log, too; a copy does not.
    const int64_t precisa = LUGAR_PARA * (copias.empty() ? do_banco : std::min(do_banco, copias[0].bytes));
    // When the free room or the database's size cannot be read, the copy is tried all the same.
    if (ha.nulo() || erro || ha.inteiro() >= precisa) return "";
    return frase("falta espaço no disco (há %d MB livres, e uma cópia precisa de %d MB)", ha.inteiro() / MIB,
                 precisa / MIB + 1);
}

// Called only from `fazer`, while `copiando_` is set, so a partial file found here belongs to no
// running copy.
void Backup::podar() {
    const Cfg c = cfg();
    const double agora = JS::agora();
    std::set<std::string> dias;
    double manuais = 0;
    // Keeps count from call to call, so it must be asked once for each copy, newest first.
    const auto fica = [&](const Copia& copia) {
        // Every kind but "auto" shares this one limit, also the copies made before a reset or a
        // restore.
        if (copia.tipo != AUTO) return ++manuais <= c.manter_manuais;
        const double idade = agora - static_cast<double>(copia.quando);
        if (idade <= c.manter_horas * HORA_MS) return true;
        // The insertion succeeds only for the first copy of a day, which is the newest: of
        // automatic ones at 06, 12 and 18 h, 18 h stays. Days are those of the name, in UTC.
        // Copies young enough for the rule above do not take their day's place.
        return idade <= c.manter_dias * DIA_MS &&
               dias.insert(copia.arquivo.substr(DIA_EM, DIA_TAMANHO)).second;
    };
    std::error_code erro;
    // The list was read beforehand, so removing files does not disturb the loop. `poupado_` is the
    // copy being restored, which the pruning around the preceding backup could otherwise remove.
    for (const Copia& copia : listar())
        if (!fica(copia) && copia.arquivo != poupado_) fs::remove(caminho_de(copia.arquivo), erro);
    // Left behind by a server that was ended in the middle of a copy: the file, and what SQLite lays beside it.
    for (const auto& e : fs::directory_iterator(pasta(), erro)) {
        const std::string nome = e.path().filename().string();
        // Searched for anywhere in the name, because SQLite adds its own endings, such as
        // "-journal", behind it.
        const size_t fim = nome.find(PARCIAL);
        if (fim != nome.npos && !tipo_de(nome.substr(0, fim)).empty()) fs::remove(e.path(), erro);
    }
}

// The way into every change of all players: a copy of what is there now, then everyone out. Nobody is thrown
// out when the copy fails.
Tarefa<Valor> Backup::preparar(std::string tipo, Valor conta_id, std::string aviso) {
    // Comes before the copy, so that it holds what the players have reached by now.
    if (manutencao_.gravar_todos) manutencao_.gravar_todos();
    const Valor copia = co_await fazer(tipo, conta_id);
    if (!copia.tem("erro")) co_await manutencao_.tirar_todos(aviso);
    co_return copia;
}

Tarefa<Valor> Backup::resetar(Valor conta_id) {
    if (!manutencao_.ocupado.empty()) co_return recusa("Já está " + manutencao_.ocupado + ".");
    // Set before the first co_await, so a second request finds it and is refused. It is cleared on
    // every way out.
    const Enquanto ocupado(vida_, manutencao_.ocupado, std::string("resetando os jogadores"));
    const std::string aviso =
        "O servidor está sendo reiniciado pelo administrador. Entre de novo daqui a pouco.";
    // Evaluated from left to right: the count is what the log and the answer later report as
    // deleted.
    const Valor antes = co_await contar(), copia = co_await preparar("antes-do-reset", conta_id, aviso);
    if (copia.tem("erro")) co_return copia;

    const std::string erro = jogadores::apagar(banco_);
    if (!erro.empty()) co_return recusa("O reset falhou (nada foi apagado): " + erro);
    // Only after the deletion has succeeded; on a failure the old players still stand.
    manutencao_.trocou_jogadores(aviso);
    banco_.registrar("admin:reset-jogadores", conta_id, {},
                     "apagado: " + escrever_json(antes) + " · backup antes: " + copia["arquivo"].texto());
    co_return feito({{"apagado", antes}, {"backup", copia["arquivo"]}});
}

Tarefa<Valor> Backup::restaurar(Valor arquivo, Valor conta_id) {
    if (!manutencao_.ocupado.empty()) co_return recusa("Já está " + manutencao_.ocupado + ".");
    const std::string nome = arquivo.texto();
    if (!existe(nome)) co_return recusa("Backup não encontrado.");
    const Enquanto ocupado(vida_, manutencao_.ocupado, std::string("restaurando os jogadores"));
    // Must stand before `preparar`, whose backup prunes the folder.
    const Enquanto poupar(vida_, poupado_, nome);
    // Read through the server's own database, a damaged copy would pass for damage there.
    if (!co_await inteiro(caminho_de(nome))) co_return recusa(RESTAURACAO_FALHOU + "a cópia está danificada");
    // All checks of the copy come before `preparar`, so a copy that does not fit costs no player
    // the connection.
    if (const std::string erro = jogadores::conferir(banco_, caminho_de(nome)); !erro.empty())
        co_return recusa(RESTAURACAO_FALHOU + erro);
    const std::string aviso =
        "O administrador está restaurando os jogadores de um backup. Entre de novo daqui a pouco.";
    const Valor copia = co_await preparar("antes-de-restaurar", conta_id, aviso);
    if (copia.tem("erro")) co_return copia;

    // The path is built anew from the name; the file is still there thanks to `poupado_`.
    const std::string erro = jogadores::trazer(banco_, caminho_de(nome));
    if (!erro.empty()) co_return recusa(RESTAURACAO_FALHOU + erro);
    manutencao_.trocou_jogadores(aviso);
    const Valor agora = co_await contar();
    banco_.registrar(
        "admin:restaurar-jogadores", conta_id, {},
        "de " + nome + ": " + escrever_json(agora) + " · backup antes: " + copia["arquivo"].texto());
    co_return feito({{"restaurado", agora}, {"backup", copia["arquivo"]}});
}

Valor Backup::bilhete(const Valor& arquivo) {
    const std::string nome = JS::texto(arquivo);
    if (!existe(nome)) return recusa("Backup não encontrado.");
    const Monotonico agora = laco().agora();
    // Tickets that nobody used are removed here, whenever a new one is made.
    std::erase_if(bilhetes_, [&](const auto& b) { return b.second.ate < agora; });
    // 18 bytes give exactly 24 characters of base64, without "=" at the end. The two replacements
    // keep out "+" and "/", which have a meaning of their own in a link.
    std::string chave = em_base64(bytes_aleatorios(BILHETE_BYTES));
    std::replace(chave.begin(), chave.end(), '+', '-');
    std::replace(chave.begin(), chave.end(), '/', '_');
    bilhetes_[chave] = {nome, agora + BILHETE_MS};
    return feito({{"link", std::string(LINK) + nome + "?k=" + chave}});
}

// Gives the path of the file to send, or an empty text when the request is not for here or its
// ticket does not hold.
std::string Backup::servir(const std::string& caminho) {
    if (!caminho.starts_with(LINK)) return "";
    const size_t pergunta = std::min(caminho.find('?'), caminho.size());
    const std::string nome =
        sem_porcento(std::string_view(caminho).substr(LINK.size(), pergunta - LINK.size()));
    std::string chave;
    // i stands on the "?" or "&" before a pair: in "?k=ab&x=1" the first round reads "k=ab", the
    // second "x=1". Without a question mark i starts at the end and nothing is read.
    for (size_t i = pergunta; i < caminho.size();) {
        const size_t fim = std::min(caminho.find('&', i + 1), caminho.size());
        const std::string_view par = std::string_view(caminho).substr(i + 1, fim - i - 1);
        if (par.starts_with("k=")) chave = sem_porcento(par.substr(2));
        i = fim;
    }
    const auto it = bilhetes_.find(chave);
    // The ticket opens only the file it was made for, and only until its time is over.
    if (it == bilhetes_.end() || it->second.arquivo != nome || it->second.ate < laco().agora() ||
        !existe(nome))
        return "";
    // Spent only after every check has passed: a link works once, and a request with the wrong
    // name does not use it up.
    bilhetes_.erase(it);
    return caminho_de(nome);
}
