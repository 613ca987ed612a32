/*
 * Decides which farms stand on loan in a training area, tells when their course was finished and
 * gives them back to the owner. On a slow beat abrir_vagas counts the free places for each set of
 * courses. Where they run short, recolher_de picks farms and building sites to clear, and each is
 * given back by its own routine.
 */
#include "servidor/jogo/fazendas/terra_de_treino.h"

#include <algorithm>
#include <functional>
#include <map>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/obras/regras_obras.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/servidor.h"

namespace {

constexpr int VAGAS = 10;  // of the land that the quest asks for
constexpr const char* LOTE = "P";
constexpr double OLHAR_MS = 10 * MINUTO_MS, LONGE_MS = 2 * DIA_MS;

Valor area_de(const Valor& fazenda) {
    return Obras::treino_de(static_cast<int>(fazenda["x"].real()), static_cast<int>(fazenda["y"].real()),
                            static_cast<int>(fazenda["size"].real()));
}

}  // namespace

// Three things must hold: not bought at auction, in no guild, and standing where Obras knows a
// training area.
bool TerraDeTreino::emprestada(const Valor& f) {
    return !f["viaLeilao"].logico() && f["guildId"].nulo() && !area_de(f).nulo();
}

double TerraDeTreino::curso_feito_em(const Valor& f) const {
    if (!emprestada(f)) return 0;
    const Valor pagas = s_.fazendas->ficha_de(f["donoId"].inteiro())["missoesSrv"]["pagas"];
    double quando = 0;
    const Valor area = area_de(f);
    // Only the last quest of each chain counts, and the latest of them wins. One finished chain is
    // enough: with times 500 and 0 the answer is 500.
    for (const Valor& cadeia : area["treino"]["cadeias"].elementos())
        if (!cadeia.vazio()) quando = std::max(quando, pagas[cadeia[cadeia.tamanho() - 1].vista()].real());
    return quando;
}

void TerraDeTreino::recolher(const Valor& f, bool falta_lugar) {
    // When giving back fails, the owner gets no letter and nothing is logged.
    if (s_.fazendas->devolver(f, {.animais = true, .sementes = true, .materiais = true}).tem("erro")) return;
    s_.correio->noticia(
        f["donoId"].inteiro(), "Terreno de treino",
        frase(
            "%sO terreno de treino foi para o próximo aprendiz. A escritura, os animais, as sementes e os materiais "
            "que você entregou voltaram (mochila ou banco): use o pergaminho em qualquer área de fazendas.",
            falta_lugar ? "Faltava lugar para quem está começando. " : ""),
        "Mestre de Obras");
    s_.banco.registrar("fazenda:treino", {}, {},
                       frase("%s: %s %s voltou%s", f["ownerNick"], f["kind"], f["id"],
                             falta_lugar ? " (faltava lugar)" : ""));
}

void TerraDeTreino::abrir_vagas() {
    // Called far more often than it works: the first call runs at once, later ones at most every
    // ten minutes.
    if (JS::agora() < olhar_em_) return;
    olhar_em_ = JS::agora() + OLHAR_MS;
    std::vector<Ret> ocupados;
    for (const Retangulo& q : s_.fazendas->retangulos()) ocupados.emplace_back(q.x, q.y, q.w, q.h);
    const int lado = static_cast<int>(dados().obter("farm")["plots"][LOTE]["size"].real());
    // Areas that teach the same courses share one count: 6 free places in one and 3 in another
    // make 9, so one farm is called back.
    std::map<std::string, std::pair<Valor, int>> lados;  // by its courses: how many places are free
    const Valor areas = Lugares::areas();
    for (const Valor& a : areas.elementos())
        if (const Valor cadeias = a["treino"]["cadeias"]; !cadeias.vazio()) {
            auto& [qual, livres] = lados[JS::texto(cadeias)];
            qual = cadeias, livres += RegrasObras::vagas(a, lado, ocupados);
        }
    for (const auto& [nome, l] : lados)
        if (l.second < VAGAS) recolher_de(l.first, VAGAS - l.second);
}

void TerraDeTreino::recolher_de(const Valor& cadeias, int quantas) {
    constexpr const char* VISTO =
        "SELECT c.ultimoLogin FROM personagens p JOIN contas c ON c.id = p.contaId WHERE p.id = ?";
    struct Aluno {
        bool no_meio = false;
        double desde = 0;
        std::function<void()> recolher;
    };
    std::vector<Aluno> alunos;
    // An owner who is online is left alone, and so is one whose last login is less than two days
    // old.
    const auto parou = [&](int64_t dono, std::function<void()> recolher) {
        if (s_.presentes.do_personagem(dono)) return;
        const double visto = s_.banco.valor(VISTO, {dono}).real();
        if (JS::agora() - visto >= LONGE_MS) alunos.push_back({true, visto, std::move(recolher)});
    };
    for (const Valor& f : s_.fazendas->todas()) {
        if (!emprestada(f) || area_de(f)["treino"]["cadeias"] != cadeias) continue;
        // Captures the farm by value, since it runs after the loop, when giving others back may
        // have changed the list.
        const auto recolher_esta = [this, f] { recolher(f, true); };
        // Who has finished is a candidate even while online; the rest must have been away.
        if (const double feito = curso_feito_em(f); feito > 0)
            alunos.push_back({false, feito, recolher_esta});
        else
            parou(f["donoId"].inteiro(), recolher_esta);
    }
    // Building sites on the same ground take up room too, and follow the rule for an unfinished
    // course.
    for (const Obras::Quadrado& o : s_.obras->todas())
        if (o.dono && Obras::treino_de(o.x, o.y, o.n)["treino"]["cadeias"] == cadeias)
            parou(o.dono, [this, o] { s_.obras->recolher_treino(o); });
    // False sorts before true, so one who finished yesterday goes before one who has been away for
    // a month; within each group the earliest time comes first.
    std::ranges::sort(alunos, {}, [](const Aluno& a) { return std::pair(a.no_meio, a.desde); });
    alunos.resize(std::min(alunos.size(), static_cast<size_t>(quantas)));
    // Only now is anything given back, so that the lists above are not changed while they are
    // being walked.
    for (const Aluno& a : alunos) a.recolher();
}
