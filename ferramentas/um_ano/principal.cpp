// The database of a server that has run for a year: 100,000 characters with what they carry, every plot of the
// farm land taken, 100,000 letters and as many offers at the auction. Start a server with it and measure:
//
//   build/um_ano --banco=/tmp/ano.db
//   build/orvanth --servidor --banco=/tmp/ano.db
//
// `--personagens` makes it smaller or larger. The file must not exist yet.
#include <cstdio>
#include <filesystem>
#include <functional>
#include <string>

#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "motor/valores/json.h"
#include "servidor/banco/banco.h"

namespace {

constexpr int64_t ANO_MS = 365 * DIA_MS;
constexpr int64_t POR_VEZ = 5000;  // rows in one transaction
constexpr size_t COISAS = 20;

// `itens` must be filled before `item` is called, which divides by its size. `agora` is read once,
// so that the dates in the database fit together.
struct Ano {
    Banco banco;
    int64_t personagens = 0, agora = Banco::agora();
    std::vector<std::string> itens;

    // The factor scatters neighbours over the list without chance, so two runs pick the same
    // items: of 1000 items, 1 gets number 919 and 2 gets 838.
    const std::string& item(int64_t i) const { return itens[static_cast<size_t>(i * 7919) % itens.size()]; }
    static std::string nome(int64_t i) { return "Veterano " + std::to_string(i); }

    // f(1) to f(quantos); false when a row was refused.
    bool linhas(int64_t quantos, const std::function<bool(int64_t)>& f) {
        // 12,000 rows go in as 1 to 5000, 5001 to 10,000 and 10,001 to 12,000. A refused row makes
        // its transaction's function return false, and no later batch begins.
        for (int64_t de = 1; de <= quantos; de += POR_VEZ)
            if (!banco.transacao([&] {
                    for (int64_t i = de; i <= std::min(quantos, de + POR_VEZ - 1); ++i)
                        if (!f(i)) return false;
                    return true;
                }))
                return false;
        return true;
    }

    // Account, character and items share the number i. Letters and offers use the same numbers and
    // names, which is why people are written first.
    bool pessoa(int64_t i) {
        const Valor ch = Personagem::novo(nome(i), "warrior"), bolsa = ch.lista_em("inventory");
        // Levels run from 1 to 60 and begin again: i = 59 is level 60, i = 60 is level 1.
        ch.por("level", 1 + i % 60);
        for (size_t k = 0; k < COISAS; ++k)
            bolsa.por(k, dic({{"id", item(i + static_cast<int64_t>(k))}, {"qty", 1}}));
        const Valor onde = dic({{"world", true}, {"x", 14000}, {"y", 50000}}),
                    tudo = dic({{"character", ch}, {"position", onde}});
        // The remainder is taken before the subtraction, so the last visit lies less than a year
        // back. Person 1 was here 7.9 seconds ago, person 100,000 about nine days ago.
        const int64_t visto = agora - i * 7919 % ANO_MS;
        return banco.executar("INSERT INTO contas (id, convidado, criado) VALUES (?, 1, ?)",
                              {i, agora - ANO_MS}) &&
               banco.executar(
                   "INSERT INTO personagens (id, contaId, nome, classe, nivel, dados, criado, atualizado) "
                   "VALUES (?, ?, ?, 'warrior', ?, ?, ?, ?)",
                   {i, i, nome(i), 1 + i % 60, escrever_json(tudo), agora - ANO_MS, visto}) &&
               banco.gravar_itens(i, ch, dic());
    }

    bool carta(int64_t i) {
        // Person i writes to i + 1 and the last one to the first, so everybody gets one letter and
        // nobody gets number 0.
        const int64_t para = 1 + i % personagens;
        return banco.executar(
            "INSERT INTO correio (deId, deNome, paraId, paraNome, assunto, texto, criado, expira) "
            "VALUES (?, ?, ?, ?, 'Notícias da estrada', 'Cheguei bem.', ?, ?)",
            {i, nome(i), para, nome(para), agora - DIA_MS, agora + 20 * DIA_MS});
    }

    bool oferta(int64_t i) {
        return banco.executar(
            "INSERT INTO leilao (persId, persNome, itemId, qtdInicial, qtd, precoUnit, criado, expira) "
            "VALUES (?, ?, ?, 5, 5, ?, ?, ?)",
            {i, nome(i), item(i), 10 + i % 990, agora - DIA_MS, agora + DIA_MS});
    }

    // As close as plots may lie to each other, in every area that is kept for farms.
    int64_t fazendas() {
        // Plots of 8 at steps of 10 leave two tiles between them, and the loops keep one free at
        // the area's edge. A height of 20 from y = 0 holds rows at 1 and 11; a third at 21 would
        // lie outside.
        constexpr int LADO = 8, ENTRE = 10;
        int64_t n = 0;
        for (const Valor& a : dados().obter("farm_areas")["areas"].elementos())
            for (int64_t y = a["y"].inteiro() + 1; y + LADO < a["y"].inteiro() + a["h"].inteiro(); y += ENTRE)
                for (int64_t x = a["x"].inteiro() + 1; x + LADO < a["x"].inteiro() + a["w"].inteiro();
                     x += ENTRE) {
                    // The count serves as plot number, owner's number and offset of the creation
                    // time, so no two plots share any of them.
                    ++n;
                    const Valor resto =
                        dic({{"auth", lista()}, {"taxaVence", agora + 20 * DIA_MS}, {"v2", true}});
                    banco.executar(
                        "INSERT INTO fazendas (id, donoId, donoNome, kind, x, y, size, dados, criado) "
                        "VALUES (?, ?, ?, 'P', ?, ?, ?, ?, ?)",
                        {"ano" + std::to_string(n), n, nome(n), x, y, LADO, escrever_json(resto),
                         agora - ANO_MS + n});
                }
        return n;
    }
};

}  // namespace

int main(int argc, char** argv) {
    const Argumentos a(argc, argv);
    const std::string arquivo = a.valor("banco");
    // An existing file is refused before anything is opened, so invented people cannot get into a
    // database in use.
    if (arquivo.empty() || std::filesystem::exists(arquivo)) {
        std::fprintf(stderr, "um_ano --banco=FILE: a file that does not exist yet\n");
        return 1;
    }
    Ano ano;
    ano.personagens = static_cast<int64_t>(JS::ou(Valor(JS::num(a.valor("personagens"))), 100000));
    // The ids must be here before the first person is written, since `item` chooses from them.
    for (const auto& [id, item] : dados().obter("items")["items"].itens()) ano.itens.emplace_back(id);
    const std::string erro = ano.banco.abrir(arquivo);
    const auto cada = [&](bool (Ano::*f)(int64_t)) {
        return ano.linhas(ano.personagens, [&](int64_t i) { return (ano.*f)(i); });
    };
    // The tests stop at the first failure: nothing is written when opening failed, and no letters
    // when a person was refused.
    if (!erro.empty() || !cada(&Ano::pessoa) || !cada(&Ano::carta) || !cada(&Ano::oferta)) {
        std::fprintf(stderr, "%s\n", (erro + ano.banco.erro()).c_str());
        return 1;
    }
    // The farms are written here, while the arguments of the message are worked out; without this
    // call there would be none.
    std::printf("%lld personagens, %lld fazendas\n", static_cast<long long>(ano.personagens),
                static_cast<long long>(ano.fazendas()));
    return 0;
}
