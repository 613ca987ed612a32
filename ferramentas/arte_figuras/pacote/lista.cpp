/*
 * Reads the text tables of the cast and turns each row into a Pedido. A row passes through ler,
 * which splits and trims it, then through por_pessoa or por_monstro, which append the request to
 * pedidos_. Recipes are parsed at once, so mistakes show while reading, but the pictures are drawn
 * only when the stored functions are called. Those functions hold a pointer to this Lista, which
 * therefore has to outlive its requests and stay where it is.
 */
#include "ferramentas/arte_figuras/pacote/lista.h"

#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "ferramentas/arte_figuras/desenho/pessoa.h"
#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/arte_figuras/monstros/monstro.h"

namespace {

// "idle" has to stay first here and in the lists below, because gravar_folhas measures the figure
// by the first frame of the first animation.
const std::vector<std::string_view> DE_LUTA = {"idle", "walk", "run", "attack", "hurt", "death"};
// Monsters run as they walk.
const std::vector<std::string_view> DE_MONSTRO = {"idle", "walk", "attack", "hurt", "death"};
const std::vector<std::string_view> DE_PASSEIO = {"idle", "walk"};

// Trims spaces only, not tabs, and gives an empty string when there is nothing else: "  a b "
// becomes "a b".
std::string aparado(std::string_view texto) {
    const size_t de = texto.find_first_not_of(' '), ate = texto.find_last_not_of(' ');
    return de == texto.npos ? "" : std::string(texto.substr(de, ate - de + 1));
}

}  // namespace

Lista::Lista(const std::string& pasta) : pasta_(pasta), roupas_(pasta), poses_(pasta + "/poses.txt") {
    // The key is a class, with an optional second word that chooses the young figure.
    ler("herois.txt", [&](const Linha& l) {
        std::istringstream palavras(l.chave);
        std::string classe, jovem;
        palavras >> classe >> jovem;
        por_pessoa(figura_de_heroi(classe, jovem == "jovem"), l, true);
        // The stage of the entry screens has its marks where these two once stood.
        pedidos_.back().desvio = classe == "ini_curandeiro" ? -2 : classe == "ini_arqueiro" ? 1 : 0;
    });
    // The flag can be set on back() because por_pessoa has just appended the request of this very
    // row.
    ler("trajes.txt", [&](const Linha& l) {
        por_pessoa("CHR_TRAJE_" + nome_de_figura(l.chave) + "_v01", l, true);
        pedidos_.back().icone = true;
    });
    ler("povo.txt", [&](const Linha& l) { por_pessoa(figura_de_pessoa(l.chave), l, false); });
    // Looks are numbered from 1 in the table and from 0 in the code. A key without a number keeps
    // the 1 and so gives index 0.
    ler("oficios.txt", [&](const Linha& l) {
        std::istringstream palavras(l.chave);
        std::string servico;
        int aparencia = 1;
        palavras >> servico >> aparencia;
        por_pessoa(figura_de_oficio(servico, aparencia - 1), l, false);
    });
    ler("moradores.txt",
        [&](const Linha& l) { por_pessoa(figura_de_morador(std::stoi(l.chave) - 1), l, false); });
    // The families come first: where a monster's own figure is missing, the first of its family stands in.
    for (const char* arquivo : {"familias.txt", "monstros.txt"})
        ler(arquivo, [&](const Linha& l) { por_monstro("MOB_" + nome_de_figura(l.chave) + "_v01", l); });
    // Here and for the next table the key already is the whole id, with nothing put around it.
    ler("chefes.txt", [&](const Linha& l) { por_monstro(l.chave, l); });
    ler("bichos.txt", [&](const Linha& l) {
        por_monstro(l.chave, l);
        pedidos_.back().icone = true;
    });
}

// Calls f for each row that is neither empty nor starts with '#'. Missing columns stay empty, and
// anything after a third '|' is ignored.
template <class F>
void Lista::ler(const std::string& arquivo, F f) {
    std::ifstream entrada(pasta_ + "/" + arquivo);
    if (!entrada) throw std::runtime_error("cannot read " + pasta_ + "/" + arquivo);
    int numero = 0;
    for (std::string texto; std::getline(entrada, texto);) {
        // Counted before rows are skipped, so that the number in an error message is that of the
        // line in the file.
        ++numero;
        if (texto.empty() || texto.starts_with('#')) continue;
        std::istringstream colunas(texto);
        Linha l;
        std::getline(colunas, l.chave, '|');
        std::getline(colunas, l.nome, '|');
        std::getline(colunas, l.receita, '|');
        // The key may carry a role after '@': "lobo @ olhos" gives the key "lobo" and the role
        // "olhos". Without '@' the whole column is the key.
        const size_t papel = l.chave.find('@');
        if (papel != l.chave.npos) l.papel = aparado(l.chave.substr(papel + 1));
        l.chave = aparado(l.chave.substr(0, papel));
        l.nome = aparado(l.nome);
        l.receita = aparado(l.receita);
        try {
            f(l);
        } catch (const std::exception& erro) {
            throw std::runtime_error(arquivo + ":" + std::to_string(numero) + ": " + erro.what());
        }
    }
}

void Lista::por_pessoa(std::string id, const Linha& linha, bool heroi) {
    // Shared, because the drawing functions outlive the row and both keep the same recipe.
    const auto quem = std::make_shared<const Receita>(linha.receita, roupas_);
    Pedido p{.id = std::move(id), .nome = linha.nome, .papel = linha.papel};
    p.animacoes = heroi ? DE_LUTA : DE_PASSEIO;
    p.quadro_inteiro = p.vitrine = heroi;
    p.retrato = true;
    // If a recipe has both words, "child" wins.
    p.altura_do_rosto = quem->tem("child") ? 3 : quem->tem("tall") ? -1 : 0;
    p.desenhar = [this, quem](std::string_view animacao, Lado lado, int quadro) {
        return desenhar_pessoa(roupas_, *quem, lado, poses_.de(animacao, lado, quadro, *quem)).revelar();
    };
    if (heroi)
        p.mao = [this, quem](Lado lado) {
            // Takes the hand from frame 2 of the attack, counted from 0, separately for each
            // direction.
            Lugar mao = desenhar_pessoa(roupas_, *quem, lado, poses_.de("attack", lado, 2, *quem)).mao;
            // A spell starts at the light of a staff, not at the hand.
            const std::string_view objeto = quem->maos.empty() ? "" : std::string_view(quem->maos[0].nome);
            // Heights grow downwards, so subtracting 12 goes up the shaft. "gnarl" is named apart
            // because it does not end in "staff", and only the first object held is looked at.
            if (objeto.ends_with("staff") || objeto == "gnarl") mao.y -= 12;
            return mao;
        };
    pedidos_.push_back(std::move(p));
}

// The first word of the recipe names the family and the rest describes the look. Two roles,
// "olhos" and "inteiro", change how a monster is cut; any other role makes it a standing thing.
void Lista::por_monstro(std::string id, const Linha& linha) {
    std::istringstream palavras(linha.receita);
    std::string arte, resto;
    palavras >> arte;
    std::getline(palavras, resto);
    const Familia familia = familia_de(arte);
    if (!familia) throw std::invalid_argument("unknown family \"" + arte + "\"");
    const auto aparencia = std::make_shared<const Aparencia>(resto, roupas_);
    Pedido p{.id = std::move(id), .nome = linha.nome};
    // The eyes of a monster lie on its body, so both keep the whole frame.
    const bool olhos = linha.papel == "olhos";
    p.quadro_inteiro = olhos || linha.papel == "inteiro";
    if (!p.quadro_inteiro && !linha.papel.empty()) {  // a thing that serves
        p.papel = linha.papel;
        p.animacoes = {"idle"};
        p.uma_fila = true;
        // Things ignore animation and direction, which is why one row of "idle" is enough for
        // them.
        p.desenhar = [this, familia](std::string_view, Lado, int quadro) {
            return animar_coisa(roupas_, familia, quadro).revelar();
        };
        pedidos_.push_back(std::move(p));
        return;
    }
    p.animacoes = DE_MONSTRO;
    p.moldura = familia.moldura();
    p.desenhar = [this, familia, aparencia, olhos](std::string_view animacao, Lado lado, int quadro) {
        const Camada corpo = animar_monstro(roupas_, familia, *aparencia, lado, animacao, quadro);
        return olhos ? corpo.revelar_olhos() : corpo.revelar();
    };
    // Having a seat when seen from the front is what makes a mount. It then only stands and walks,
    // and has to have a seat in the other directions too, since value() throws without one.
    if (assento_de(roupas_, familia, *aparencia, Lado::Baixo)) {
        p.animacoes = DE_PASSEIO;
        p.assento = [this, familia, aparencia](Lado lado) {
            return assento_de(roupas_, familia, *aparencia, lado).value();
        };
    } else if (familia.grande) {  // lords move with weight
        p.vagar = 1.5;
    }
    // A picture of eyes alone would give the measures of the eyes. The whole body is measured
    // instead, so that they match those of the monster they lie on.
    if (olhos)
        p.silhueta = [this, familia, aparencia] {
            return desenhar_monstro(roupas_, familia, *aparencia, Lado::Baixo).revelar();
        };
    pedidos_.push_back(std::move(p));
}
