// The lines that an operator copies out of the manual, on folders of a test: the server itself is elsewhere.
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <regex>

#include "motor/arquivos/arquivos.h"
#include "motor/banco/sqlite.h"

namespace fs = std::filesystem;

namespace {

// What the operator's and the server's machine have, with both of them in one folder.
constexpr const char* MAQUINA = R"(set -e
systemctl() { :; }
chown() { :; }
rsync() {
    para=${@: -1}; para=${para#*:}; mkdir -p "$para"
    for de in "${@:1:$#-1}"; do case $de in -*) ;; */) cp -r "$de." "$para" ;; *) cp -r "$de" "$para" ;; esac; done
}
)";

// A folder that plays both machines. raiz is also the home folder, so "~/orvanth" of the manual is
// raiz/orvanth.
struct Manual : testing::Test {
    Manual() {
        std::string modelo = fs::temp_directory_path() / "orvanth-manual-XXXXXX";
        raiz = mkdtemp(modelo.data());
    }
    ~Manual() override { fs::remove_all(raiz); }

    // The block of indented lines in which this stands.
    bool copiar_linhas(const std::string& com) {
        // The path is relative, so the test has to run from the top of the source tree. A manual
        // that cannot be read counts as empty and ends in the failure below.
        const std::string texto = ler_arquivo("ferramentas/lancamento/LEIAME.md").value_or("");
        // A block is a run of lines indented by four spaces, at the start of the text or after an
        // empty line; the next empty line ends it.
        const std::regex bloco("(?:^|\n\n)((?:    [^\n]+\n)+)");
        for (std::sregex_iterator b(texto.begin(), texto.end(), bloco), fim; b != fim; ++b)
            if ((*b)[1].str().find(com) != std::string::npos) {
                // Puts the root in front of the server's folders: "/opt/orvanth" becomes raiz +
                // "/opt/orvanth".
                const std::string aqui =
                    std::regex_replace((*b)[1].str(), std::regex("/(opt|srv|var/lib)/"), raiz.string() + "$&");
                // The shell functions in MAQUINA come first and so stand in for the real commands.
                // Its "set -e" makes the first failing line the result.
                gravar_arquivo(raiz / "linhas.sh", MAQUINA + aqui);
                return std::system(("HOME=" + raiz.string() + " bash " + (raiz / "linhas.sh").string()).c_str()) == 0;
            }
        ADD_FAILURE() << "the manual no longer says " << com;
        return false;
    }

    fs::path raiz;
};

// One upgrade would prove little: only from the second on do the lines meet what an earlier one
// left behind.
TEST_F(Manual, EveryUpgradeTakesThePlaceOfTheLastOne) {
    for (const char* pasta : {"orvanth/orvanth-linux", "orvanth/site", "orvanth/atualizacao", "opt/orvanth", "srv/orvanth"})
        fs::create_directories(raiz / pasta);
    for (const char* versao : {"1", "2", "3", "4"}) {
        gravar_arquivo(raiz / "orvanth/orvanth-linux/versao", versao);
        ASSERT_TRUE(copiar_linhas("orvanth.new"));
        EXPECT_EQ(ler_arquivo(raiz / "opt/orvanth/versao"), versao);
    }
}

// SQLite replays a log that it finds beside a database. If the manual's lines left the old log
// there, the restored copy would not be what gets opened.
TEST_F(Manual, ACopyTakesThePlaceOfTheWholeDatabase) {
    const fs::path pasta = raiz / "var/lib/orvanth", banco = pasta / "orvanth.db", diario = pasta / "orvanth.db-wal";
    fs::create_directories(pasta / "backups");
    Sqlite s;
    ASSERT_TRUE(s.abrir(banco));
    ASSERT_TRUE(s.roteiro("PRAGMA journal_mode = WAL; CREATE TABLE herois (nome); INSERT INTO herois VALUES ('Lia')"));
    ASSERT_EQ(Sqlite::copiar(banco, pasta / "backups/1.db"), "");
    ASSERT_TRUE(s.roteiro("DROP TABLE herois; CREATE TABLE lixo (x)"));
    // The server fell: its log is left.
    fs::copy_file(diario, raiz / "diario");
    s.fechar();
    fs::copy_file(raiz / "diario", diario);

    ASSERT_TRUE(copiar_linhas("orvanth.db-wal"));
    ASSERT_TRUE(s.abrir(banco));
    const auto herois = s.linhas("SELECT nome FROM herois", {});
    ASSERT_TRUE(herois) << s.erro();
    EXPECT_EQ((*herois)[0]["nome"].texto(), "Lia");
}

}  // namespace
