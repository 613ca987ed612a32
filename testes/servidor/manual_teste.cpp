// The lines that an operator copies out of the manual, on folders of a test.
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <regex>

#include "motor/arquivos/arquivos.h"
#include "servidor/admin/backup.h"
#include "testes/casa/casa.h"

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

// The fixture of a manual's reader: it runs a block of the manual's commands on folders below the
// test's own.
struct Manual : Casa {
    // The block of indented lines in which this stands.
    bool copiar_linhas(const std::string& com) {
        const std::string texto = ler_arquivo("ferramentas/lancamento/LEIAME.md").value_or("");
        // A block is a run of lines indented by four spaces, at the start of the text or after an
        // empty line. An unreadable manual gives an empty text, so nothing matches and the failure
        // below is reported.
        const std::regex bloco("(?:^|\n\n)((?:    [^\n]+\n)+)");
        for (std::sregex_iterator b(texto.begin(), texto.end(), bloco), fim; b != fim; ++b)
            if ((*b)[1].str().find(com) != std::string::npos) {
                // "$&" stands for the whole match, so /srv/orvanth becomes the test folder
                // followed by /srv/orvanth.
                const std::string aqui = std::regex_replace((*b)[1].str(), std::regex("/(opt|srv|var/lib)/"),
                                                            raiz.string() + "$&");
                // The shell functions go in front, so that they stand in for the real systemctl,
                // chown and rsync.
                gravar_arquivo(raiz / "linhas.sh", MAQUINA + aqui);
                return std::system(
                           ("HOME=" + raiz.string() + " bash " + (raiz / "linhas.sh").string()).c_str()) == 0;
            }
        ADD_FAILURE() << "the manual no longer says " << com;
        return false;
    }

    // A copy, so it still names the test's folder after a test points pasta_ elsewhere.
    const fs::path raiz = pasta_;
};

TEST_F(Manual, EveryUpgradeTakesThePlaceOfTheLastOne) {
    for (const char* pasta :
         {"orvanth/orvanth-linux", "orvanth/site", "orvanth/atualizacao", "opt/orvanth", "srv/orvanth"})
        fs::create_directories(raiz / pasta);
    // The folders keep what the last round left, so lines that work only on a clean machine would
    // fail from the second round on.
    for (const char* versao : {"1", "2", "3", "4"}) {
        gravar_arquivo(raiz / "orvanth/orvanth-linux/versao", versao);
        ASSERT_TRUE(copiar_linhas("orvanth.new"));
        EXPECT_EQ(ler_arquivo(raiz / "opt/orvanth/versao"), versao);
    }
}

TEST_F(Manual, NobodyComesIntoADamagedWorldUntilACopyTakesItsPlace) {
    const fs::path pasta = raiz / "var/lib/orvanth", banco = pasta / "orvanth.db",
                   diario = pasta / "orvanth.db-wal";
    pasta_ = pasta;
    abrir();
    Banco& b = servidor->banco;
    for (int64_t i = 1; i <= 50; ++i)
        ASSERT_TRUE(
            b.executar("INSERT INTO contas (id, criado) VALUES (?, 1)", {i}) &&
            b.executar("INSERT INTO personagens (contaId, nome, classe, dados, criado, atualizado) "
                       "VALUES (?, ?, 'mago', ?, 1, 1)",
                       {i, "Mago " + std::to_string(i), "{\"diario\": \"" + std::string(3000, 'm') + "\"}"}));
    // It asks whichever server is running now, so it serves before and after the restart; b
    // belongs to the first server alone.
    const auto todos = [&] {
        std::string r;
        for (const Valor& l : servidor->banco.linhas("SELECT nome, dados FROM personagens ORDER BY id"))
            r += l["nome"].texto() + l["dados"].texto();
        return r;
    };
    const std::string antes = todos();
    ASSERT_TRUE(esperar(servidor->backup->fazer("manual"))["ok"].logico());
    b.registrar("later than the copy");
    laco().quadro();
    // Taken while the server still runs, since SQLite removes the log when its last connection
    // closes cleanly.
    fs::copy_file(diario, raiz / "diario");
    servidor.reset();

    // The 3000 letters in each character hold this run of 2000.
    estragar(banco, std::string(2000, 'm'));
    testing::internal::CaptureStderr();
    servidor = std::make_unique<Servidor>(Argumentos({"--porta=0", "--banco=" + banco.string()}));
    EXPECT_FALSE(servidor->iniciar());
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("está danificado"));
    EXPECT_EQ(servidor->porta(), 0);
    servidor.reset();

    fs::copy_file(raiz / "diario", diario);  // the log of a server that fell
    ASSERT_TRUE(copiar_linhas("orvanth.db-wal"));
    abrir();
    // Compared as a truth value, so a failure does not print some 150,000 letters.
    EXPECT_TRUE(todos() == antes);
}

}  // namespace
