// Archives over the game package, and whose they are.
#include "motor/arquivos/arquivos.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>

#include "motor/arquivos/assinatura.h"
#include "motor/arquivos/tar.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

// Gives each test a fresh folder of its own and removes it with all its content at the end. pasta
// ends in a slash, so names can be put right behind it.
class Arquivos : public testing::Test {
  protected:
    Arquivos() {
        // mkdtemp writes the final name over the six X in place, so it needs a string that may be
        // changed.
        std::string modelo = (fs::temp_directory_path() / "orvanth-arquivos-XXXXXX").string();
        pasta = std::string(mkdtemp(modelo.data())) + "/";
    }
    ~Arquivos() override { fs::remove_all(pasta); }

    // Returns the full path, so that a file can be written right where a list of archive entries
    // needs its source.
    std::string escrever(const std::string& nome, const std::string& texto) {
        EXPECT_TRUE(gravar_arquivo(pasta + nome, texto));
        return pasta + nome;
    }
    std::string pasta;
};

TEST_F(Arquivos, AnArchiveLiesOverThePackage) {
    const std::string grande(100'000, 'x'), tar = pasta + "p.tar";
    escrever("base/dados/a.json", "velho");
    escrever("base/dados/b.json", "fica");
    // Each pair is the name inside the archive and the file it is read from. Among them are an
    // empty file and one of 100000 bytes, which fills many blocks of 512 and ends in the middle of
    // one.
    ASSERT_TRUE(ArquivoTar::gravar(tar, {{"dados/a.json", escrever("1", "novo")},
                                         {"dados/fundo/c.json", escrever("2", "")},
                                         {"dados/d.json", escrever("3", grande)}}));
    // The variable matters while the Pacote is being made, so it is taken away again at once and
    // does not reach other tests.
    setenv("ORV_PACOTE", (pasta + "base").c_str(), 1);
    Pacote p;
    unsetenv("ORV_PACOTE");
    const auto antes = p.camadas();
    ASSERT_TRUE(p.montar_arquivo(tar));
    fs::remove(tar);  // an update that was replaced while somebody still plays with it
    EXPECT_EQ(p.ler("dados/a.json"), "novo");
    EXPECT_EQ(p.ler("dados/b.json"), "fica");
    EXPECT_EQ(p.ler("dados/fundo/c.json"), "");
    EXPECT_EQ(p.ler("dados/d.json"), grande);
    // Both layers are merged into one sorted list: a.json appears once though both have it, and
    // the folder fundo is left out.
    EXPECT_THAT(p.listar("dados"), ElementsAre("a.json", "b.json", "d.json"));
    p.por_camadas(antes);
    EXPECT_EQ(p.ler("dados/a.json"), "velho");
    EXPECT_FALSE(p.existe("dados/d.json"));
}

TEST_F(Arquivos, ADamagedArchiveIsNone) {
    const std::string tar = pasta + "p.tar";
    ASSERT_TRUE(ArquivoTar::gravar(tar, {{"a", escrever("1", std::string(2000, 'a'))}}));
    const std::string inteiro = *ler_arquivo(tar);
    ASSERT_TRUE(ArquivoTar::abrir(tar));
    // In a tar header the size of the entry starts at byte 124, in octal digits. A leading 7
    // promises far more bytes than there are.
    std::string tamanho_falso = inteiro;
    tamanho_falso[124] = '7';
    // The whole archive is a header of 512 bytes, 2000 bytes of content padded to 2048, and the
    // closing blocks. So 300 cuts the header, 1000 cuts the content, and 2560 = 512 + 2048 loses
    // just the closing blocks, which already counts as damage.
    for (const std::string& bytes : {std::string(), inteiro.substr(0, 300), inteiro.substr(0, 1000),
                                     inteiro.substr(0, 2560), tamanho_falso, std::string(5000, 'z')}) {
        gravar_arquivo(tar, bytes);
        EXPECT_FALSE(ArquivoTar::abrir(tar)) << bytes.size();
    }
}

TEST_F(Arquivos, OnlyTheOwnersUnchangedFileIsSigned) {
    const std::string chave = nova_chave_privada(), publica = chave_publica_de(chave);
    const std::string arquivo = escrever("f", "conteúdo");
    EXPECT_FALSE(assinatura_vale(arquivo, publica));
    ASSERT_TRUE(assinar_arquivo(arquivo, chave));
    EXPECT_TRUE(assinatura_vale(arquivo, publica));
    EXPECT_FALSE(assinatura_vale(arquivo, chave_publica_de(nova_chave_privada())));
    EXPECT_FALSE(assinatura_vale(arquivo, ""));

    const std::string certo = *ler_arquivo(arquivo);
    // One flipped bit in the first or the last byte is enough. Each round starts again from the
    // signed bytes, so there is a single wrong byte at a time.
    for (const size_t onde : {size_t{0}, certo.size() - 1}) {
        std::string outro = certo;
        outro[onde] = static_cast<char>(outro[onde] ^ 1);
        gravar_arquivo(arquivo, outro);
        EXPECT_FALSE(assinatura_vale(arquivo, publica));
    }
}
